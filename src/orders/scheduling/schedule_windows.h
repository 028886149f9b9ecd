#pragma once

#include <QDateTime>
#include <QString>

struct ScheduleDays;

void PlanOrder(const QString& order, const QDate& from); // its days, and the people needed on them
void PlanMatch(const QString& order);                    // days that only its match looks for
void PlanPerson(const ScheduleDays& days);               // the days on which an assignment works

void ShowPeopleOfDay(const QString& order, const QDateTime& start, const QString& about);
void ShowDaysOfAssignment(const QString& assignment);

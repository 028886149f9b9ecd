#pragma once

#include <QDate>
#include <QSet>

class TQORCombo;

// What the task list and the calendar share.

void OfferAgendaUsers(TQORCombo& users);    // and all of them together; the current one is chosen
void AllowOtherAgendas(TQORCombo& users);   // by the user's rights
QString AgendaUser(const TQORCombo& users); // the last argument of the planner's procedures: ", 'jdoe'"; none for all
QSet<QDate> BusyDays(const QDate& first, const QDate& last, const TQORCombo& users);
bool MayChangeAgenda(); // some only look

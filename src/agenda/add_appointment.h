#pragma once

#include <QDateTime>

// Asks for a new appointment, proposed for that time, and writes it into the user's calendar.
void AddAppointment(const QString& user, const QDateTime& start);

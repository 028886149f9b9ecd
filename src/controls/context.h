#pragma once

#include <QString>

// The kinds of records, known by the two letters that begin the ids of their screens.
enum class TQORContext { Link, Employee, Customer, Division, Contact, Order, Assignment, CareerOrder };

TQORContext StringToQORContext(const QString& letters); // "EM" is Employee; unknown letters are Link
QString ContextLetters(TQORContext kind);
QString ContextTitle(TQORContext kind); // "Career Order"

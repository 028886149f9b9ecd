#pragma once

#include <QDate>

class QWidget;

// Lets the user choose a range on the calendar of a year; false when he gives up.
bool pickRange(QWidget* parent, QDate& start, QDate& end);

#pragma once

#include <QString>
#include <functional>

class QColor;
class QLabel;
class QWidget;

QString shownCaption(QString caption);                    // an ampersand before a blank is to be read and underlines nothing
void setLabelColour(QLabel* label, const QColor& colour); // an invalid one: as the house style has it

// The customer's own captions for group boxes and plain labels; fields see to theirs themselves.
void applyLabel(QWidget* widget, const QString& screen);
void watchLabel(QWidget* widget,
                std::function<QString()> screen); // a right click changes it while labels are assigned

#pragma once

#include <QString>
#include <functional>

class QWidget;

QString shownCaption(QString caption); // an ampersand before a blank is to be read and underlines nothing

// The customer's own captions for group boxes and plain labels; fields see to theirs themselves.
void applyLabel(QWidget* widget, const QString& screen);
void watchLabel(QWidget* widget,
                std::function<QString()> screen); // a right click changes it while labels are assigned

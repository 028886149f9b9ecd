#pragma once

#include <QString>
#include <functional>

class QWidget;

// The shared spell checker, set at login for users who may use it: takes a text and gives it back corrected.
using SpellChecker = std::function<QString(QWidget* window, const QString& text)>;
void setSpellChecker(SpellChecker checker);

bool spellingAllowed();
void checkSpelling(QWidget* edit); // of a line edit or a memo, in place

#pragma once

#include <QColor>
#include <QStringList>

class QTextEdit;

// Colours the background of every occurrence of the words, whatever their letter case; the text stays as it is.
// Gives the first place found, -1 when there is none.
int HighLightKeyWords(QTextEdit& edit, const QStringList& words, const QColor& colour = QColor(0xff, 0xf0, 0x8a));

#pragma once

#include <QByteArray>
#include <QList>
#include <QString>

// A line of a document and what its looks say.
struct DocumentLine {
    static constexpr QChar Seam{0x1F}; // in the text, where its looks change between two words

    QString text;
    bool isItem = false;   // of a list
    bool isStrong = false; // all of it is bold, underlined or coloured
    double size = 0;
    QString look;      // the same for lines that look alike
    QString labelLook; // of the first cell in a row, where it alone stands out
};

// In the order of reading: the row of a table is one line with gaps, but cells that hold several follow one another.
// What stands at the head of each page comes first.
QList<DocumentLine> DocumentLines(const QByteArray& richText);

// What reading into and writing from a text document share.
#pragma once

#include <QByteArray>
#include <QColor>
#include <QSizeF>
#include <QTextFormat>

class QTextCursor;
class QTextDocument;

namespace rtf {

// A text document counts in pixels of 96 to an inch.
inline double toPixels(int twips) { return twips / 15.0; }
inline int toTwips(double pixels) { return int(pixels * 15 + (pixels < 0 ? -0.5 : 0.5)); }

constexpr int paperProperty = QTextFormat::UserProperty + 10; // of the root frame: a QPageLayout

// Of the root frame: what stands above and below the text of each page, as RTF.
enum MarginText : int { HeaderText = QTextFormat::UserProperty + 11, FooterText, FirstHeaderText, FirstFooterText };

constexpr int headerDistance = QTextFormat::UserProperty + 15, footerDistance = headerDistance + 1; // of the root frame, in pixels

constexpr int ruleColor = QTextFormat::UserProperty + 30;  // of a paragraph with a line below
constexpr int rowHeights = QTextFormat::UserProperty + 31; // of a table: twips, as they were written
constexpr int rowPadding = QTextFormat::UserProperty + 32;
inline const QColor usualBorder(0xa0, 0xa6, 0xad); // where the text names no colour

// Of letters that are a field's result: its instruction, and a number that tells neighbours apart.
enum FieldProperty : int { FieldInstruction = QTextFormat::UserProperty + 20, FieldNumber };

// A picture keeps the bytes that it came with, so that storing it again loses nothing.
void insertPicture(QTextCursor& cursor, const QByteArray& data, const QByteArray& kind, QSizeF size);

struct PictureData {
    QByteArray bytes, kind;
    QSizeF size;
};
PictureData pictureData(const QTextDocument& document, const QTextImageFormat& format);

} // namespace rtf

#pragma once

#include <QColor>
#include <QIcon>

class QApplication;
class QWidget;

// One look for every window: font, palette and the style sheet house_style.qss.
void applyHouseStyle(QApplication& application);
// Marks it for the style sheet, [required="true"]: a font set by hand would not outlast that.
void setHouseMark(QWidget* widget, const char* mark, bool on);
QString inTipLines(const QString& text); // a tip breaks no long text by itself
QIcon houseIcon(const char* name);       // of icons/: "lookup", "calendar", ...

namespace house {
inline const QColor text(0x1f, 0x29, 0x33), quiet(0x62, 0x62, 0x62), blue(0x4a, 0x77, 0xa8), line(0xd9, 0xde, 0xe3);
inline const QColor stripe(0xf3, 0xf4, 0xf6), selection(0xd6, 0xe5, 0xf5), missing(0xb4, 0x23, 0x18);
inline const QColor ended(0xa0, 0x48, 0x10);                             // an orange that can be read on each of them
inline const QColor typed(0xff, 0xfb, 0xf0), reckoned(0xdf, 0xdb, 0xd0); // cells of a list that is typed in place
inline constexpr int shortEdit = 130;                                    // of a date, an amount, a telephone number
inline constexpr int rowHeight = 24, rowGap = 6, columnGap = 12;         // of fields
} // namespace house

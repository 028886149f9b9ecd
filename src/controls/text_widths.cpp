/*
 * Remembers text widths per font for as long as the program runs, and uses them to find the best
 * space for a line break.
 */
#include "controls/text_widths.h"

#include <QHash>

#include <algorithm>
#include <vector>

int KnownWidth(const QFont& font, const QString& text) {
    struct Known {
        QFont font;
        QHash<QString, int> widths;
    };
    static std::vector<Known> fonts; // a few
    auto known = std::ranges::find(fonts, font, &Known::font);
    if (known == fonts.end()) known = fonts.insert(known, {font, {}});
    if (known->widths.size() > 10'000) known->widths.clear(); // a long day
    const auto width = known->widths.constFind(text);
    return width != known->widths.cend() ? *width : known->widths[text] = QFontMetrics(font).horizontalAdvance(text);
}

QString inTwoLines(const QFont& font, const QString& text) {
    QString folded = text;
    int narrowest = KnownWidth(font, text);
    for (qsizetype at = text.indexOf(u' '); at > 0; at = text.indexOf(u' ', at + 1)) {
        // A break is as wide as its wider half, and only a gain counts: of equal breaks the first
        // stays, and without a gain the text remains in one line.
        const int width = std::max(KnownWidth(font, text.left(at)), KnownWidth(font, text.mid(at + 1)));
        if (width >= narrowest || at + 2 == text.size()) continue; // "Email ?" is one word
        narrowest = width;
        folded = QString(text).replace(at, 1, u'\n');
    }
    return folded;
}

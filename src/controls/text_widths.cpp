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

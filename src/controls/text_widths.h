#pragma once

#include <QFontMetricsF>
#include <array>
#include <cmath>

// Of a caption or a choice. Layouts ask for the same ones again and again, so they are measured once: that takes a
// quarter of the time off opening a record.
int KnownWidth(const QFont& font, const QString& text);
QString inTwoLines(const QFont& font, const QString& text); // where that makes it narrowest

// How wide texts are at most, letter by letter: to lay out every text of a long list takes longer than its query.
class TextWidths {
public:
    explicit TextWidths(const QFont& font) : font_(font), metrics_(font) { letters_.fill(-1); }
    const QFont& font() const { return font_; }

    int operator()(const QString& text) {
        qreal width = 0;
        for (const QChar letter : text) width += of(letter);
        return int(std::ceil(width));
    }

private:
    qreal of(QChar letter) {
        if (letter.unicode() >= letters_.size()) return metrics_.horizontalAdvance(letter);
        qreal& width = letters_[letter.unicode()];
        if (width < 0) width = metrics_.horizontalAdvance(letter);
        return width;
    }

    const QFont font_;
    const QFontMetricsF metrics_;
    std::array<qreal, 0x250> letters_; // the Latin ones
};

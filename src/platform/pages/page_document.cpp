/*
 * Records texts and lines as marks, page by page, and replays them on any painter. begin opens the
 * document, the drawing calls append to the last page, and end closes it; what is drawn while it
 * is closed is dropped without a word. Texts are measured with the same unhinted font that is
 * stored in their marks, so widths fit what paint draws later. Single marks don't emit changed.
 */
#include "platform/pages/page_document.h"

#include <QPainter>

#include <algorithm>
#include <cmath>

QFont fontForPaper(const QString& family, double points) {
    QFont font(family);
    // 12 points become 31.75 here, which setFont turns into 42 units, or 4.2 mm: a sixth of an
    // inch.
    font.setPointSizeF(points * PageDocument::unitsPerInch / 96);
    return font;
}

void PageDocument::begin(QSize paper) {
    paper_ = paper;
    pages_.clear();
    pages_.emplace_back();
    open_ = true;
    setFont(font_);
    colour_ = Qt::black;
    Q_EMIT changed();
}

void PageDocument::newPage() {
    if (!open_) return;
    pages_.emplace_back();
    Q_EMIT changed();
}

void PageDocument::end() {
    if (!std::exchange(open_, false)) return;
    if (pages_.back().empty()) pages_.pop_back();
    Q_EMIT changed();
}

void PageDocument::setFont(const QFont& font) {
    // The second condition lets the very first call through even for an equal font, since
    // drawnFont_ has not been prepared by then.
    if (font == font_ && drawnFont_.hintingPreference() == QFont::PreferNoHinting) return; // finding one takes long
    font_ = drawnFont_ = font;
    // A font given in pixels has no point size (-1) and keeps its pixels as units. 10 points
    // become 13.
    if (font.pointSizeF() > 0) drawnFont_.setPixelSize(std::max(1, int(std::lround(font.pointSizeF() * 96 / 72))));
    // The same letters at every zoom and on every printer, never fitted to a screen's dots.
    drawnFont_.setHintingPreference(QFont::PreferNoHinting);
    metrics_ = QFontMetricsF(drawnFont_);
}

int PageDocument::textWidth(const QString& text) const { return int(std::lround(metrics_.horizontalAdvance(text))); }
int PageDocument::textHeight() const { return int(std::lround(metrics_.height())); }

int PageDocument::textAscent() const { return int(std::lround(metrics_.ascent())); }

void PageDocument::drawText(int x, int y, const QString& text) {
    if (text.trimmed().isEmpty() && !font_.underline()) return;
    // The caller gives the top of the text, but QPainter draws from the baseline.
    const QPoint baseline(x, y + textAscent());
    add({.kind = Mark::Text, .from = baseline, .text = text, .font = drawnFont_, .colour = colour_});
}

void PageDocument::drawLine(int x1, int y1, int x2, int y2, int width) {
    add({.kind = Mark::Line, .from = {x1, y1}, .to = {x2, y2}, .width = width, .colour = colour_});
}

void PageDocument::add(Mark mark) {
    if (open_) pages_.back().push_back(std::move(mark));
}

void PageDocument::paint(QPainter& painter, int page) const {
    if (page < 0 || page >= pageCount()) return;
    for (const Mark& mark : pages_[size_t(page)]) {
        // A pen of width 0 would be one device dot wide at every scale.
        painter.setPen(QPen(mark.colour, std::max(mark.width, 1), Qt::SolidLine, Qt::FlatCap));
        switch (mark.kind) {
        case Mark::Text:
            painter.setFont(mark.font);
            painter.drawText(mark.from, mark.text);
            break;
        case Mark::Line: painter.drawLine(mark.from, mark.to); break;
        }
    }
}

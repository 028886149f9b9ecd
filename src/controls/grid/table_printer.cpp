/*
 * Divides a table into pages and draws any one of them on demand. setTable() works out scale, rows
 * per page and strips of columns; paint() derives from the page number alone which strip and rows
 * to draw, and asks for the texts of just these. So the table's text function must stay usable as
 * long as pages are drawn.
 */
#include "controls/grid/table_printer.h"

#include "core/dates.h"

#include <QPainter>

// All but the last are in pixels of the screen; "pixel" turns them into units of the page.
static constexpr double row = 20, captions = 32 /* two lines */, top = 34, margin = 5, pixel = PageDocument::unitsPerInch / 96.0;
static constexpr int edge = 127; // of the paper

QSize TablePages::paper() const { return table_.landscape ? letterPaper.transposed() : letterPaper; }

void TablePages::setTable(PrintedTable table) {
    table_ = std::move(table);
    const QSizeF inside = QSizeF(paper() - QSize(2 * edge, 2 * edge)) / pixel;
    double all = 0;
    for (const auto& column : table_.columns) all += column.width;
    // Only ever makes smaller: 1000 pixels of columns in a room of 500 give 0.5.
    scale_ = table_.shrinkToFit ? std::min(1.0, inside.width() / all) : 1.0;
    // Measured before scaling, so at 0.5 twice as many pixels fit each way, and more rows with
    // them.
    room_ = inside / scale_;
    rowsOnPage_ = std::max(1, int((room_.height() - top - captions) / row));
    // Rounded up: 45 rows at 44 a page take 2. An empty table still gets one page with its
    // captions.
    down_ = std::max(1, (table_.rows + rowsOnPage_ - 1) / rowsOnPage_);

    strips_.clear();
    double width = 0;
    for (int i = 0; i < table_.columns.size(); ++i) {
        // Columns of 300, 300 and 300 in a room of 700 give strips of two and one. A column wider
        // than the room gets a strip to itself instead of being refused.
        if (strips_.isEmpty() || (!table_.shrinkToFit && width + table_.columns[i].width > room_.width())) {
            strips_.append({i, 0});
            width = 0;
        }
        width += table_.columns[i].width;
        ++strips_.last().count;
    }
    Q_EMIT changed();
}

void TablePages::paint(QPainter& painter, int page) const {
    // Also covers a table without columns: it has no strips, so no pages, and the division by
    // their number below isn't reached.
    if (page < 0 || page >= pageCount()) return;
    painter.translate(edge, edge);
    painter.scale(pixel * scale_, pixel * scale_);
    QFont font("Liberation Sans");
    font.setPixelSize(12);
    font.setHintingPreference(QFont::PreferNoHinting);
    QFont bold = font;
    bold.setBold(true);

    const QRectF head(0, 0, room_.width(), row);
    painter.setPen(Qt::black);
    painter.setFont(font);
    painter.drawText(head, Qt::AlignLeft, DateText(QDate::currentDate()));
    painter.drawText(head, Qt::AlignRight, QString("Page %1 / %2").arg(page + 1).arg(pageCount()));
    painter.setFont(bold);
    painter.drawText(head, Qt::AlignHCenter, table_.title);

    // All strips of the same rows come first, then the next rows. With 2 strips and 44 rows a
    // page, page 3 (from 0) shows the second strip from row 44.
    const Strip& strip = strips_[page % strips_.size()];
    const int first = page / int(strips_.size()) * rowsOnPage_, last = std::min(first + rowsOnPage_, table_.rows);
    const double body = top + captions, bottom = body + row * (last - first);
    double x = 0;
    if (table_.lines) painter.drawLine(QPointF(0, top), QPointF(0, bottom));
    for (int i = strip.first; i < strip.first + strip.count; ++i) {
        const auto& column = table_.columns[i];
        const double inside = column.width - 2 * margin;
        painter.setFont(bold);
        painter.drawText(QRectF(x + margin, top, inside, captions), int(column.align | Qt::AlignVCenter | Qt::TextWordWrap),
                         column.caption);
        painter.setFont(font);
        for (int r = first; r < last; ++r)
            painter.drawText(QRectF(x + margin, body + row * (r - first), inside, row), int(column.align | Qt::AlignVCenter),
                             painter.fontMetrics().elidedText(table_.text(r, i), Qt::ElideRight, int(inside)));
        x += column.width;
        if (table_.lines) painter.drawLine(QPointF(x, top), QPointF(x, bottom));
    }
    // After the loop x is the right edge of the strip, where the horizontal lines end.
    painter.drawLine(QPointF(0, body), QPointF(x, body));
    if (table_.lines) painter.drawLine(QPointF(0, top), QPointF(x, top));
    for (int r = first; table_.lines && r < last; ++r)
        painter.drawLine(QPointF(0, body + row * (r - first + 1)), QPointF(x, body + row * (r - first + 1)));
}

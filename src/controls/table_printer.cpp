/*
 * Prints a table in pages, first across the strips of columns and then down the rows. The painter
 * is scaled so that measures are screen pixels at 96 to the inch, and width and height give the
 * page in those units. strips() decides which columns share a page; the page count is the pages
 * needed for the rows times the strips.
 */
#include "controls/table_printer.h"

#include "core/dates.h"

#include <QPainter>
#include <QPrinter>

namespace {

struct Strip { // columns that stand side by side on one page
    int first, count;
};

// Fills each strip until the next column would pass the room: widths 300, 300 and 200 in 700 give
// columns 0 and 1, then 2. A column wider than the room still gets a strip of its own.
QList<Strip> strips(const PrintedTable& table, double room) {
    QList<Strip> strips;
    double width = 0;
    for (int column = 0; column < table.columns.size(); ++column) {
        if (strips.isEmpty() || width + table.columns[column].width > room) {
            strips.append({column, 0});
            width = 0;
        }
        width += table.columns[column].width;
        ++strips.last().count;
    }
    return strips;
}

} // namespace

void printTable(QPrinter& printer, const PrintedTable& table) {
    QPainter painter(&printer);
    // From here on a unit is a pixel of the screen, made smaller when the table has to fit.
    const double perPixel = printer.resolution() / 96.0;
    const QRectF paper = printer.pageLayout().paintRectPixels(printer.resolution());
    double all = 0;
    for (const auto& column : table.columns) all += column.width;
    // Shrinks but never enlarges: 700 for columns of 1000 gives 0.7, and the page then measures
    // 700 / 0.7 = 1000 units.
    const double pageWidth = paper.width() / perPixel,
                 shrink = table.shrinkToFit ? std::min(1.0, pageWidth / all) : 1.0;
    painter.scale(perPixel * shrink, perPixel * shrink);
    const double width = pageWidth / shrink, height = paper.height() / perPixel / shrink;

    QFont font(QStringLiteral("Liberation Sans"));
    font.setPixelSize(12);
    QFont bold = font;
    bold.setBold(true);
    constexpr double row = 20, top = 34, margin = 5;
    // The title area and the caption row take 54, so a height of 1000 has room for 47 rows. At
    // least one, or the division below would fail.
    const int perPage = std::max(1, int((height - top - row) / row));
    // The extra 1 keeps rounding from splitting a table that was shrunk to fit.
    const QList<Strip> parts = strips(table, table.shrinkToFit ? all + 1 : width);
    // Rounded up, 95 rows at 47 a page make 3; a table without rows still gets a page with its
    // captions.
    const int pagesDown = std::max(1, (table.rows + perPage - 1) / perPage), pages = pagesDown * int(parts.size());

    int page = 0;
    for (int down = 0; down < pagesDown; ++down) {
        for (const Strip& strip : parts) {
            // The painter has already begun the first page.
            if (page++) printer.newPage();
            painter.setFont(font);
            painter.drawText(QRectF(0, 0, width, row), Qt::AlignLeft, DateText(QDate::currentDate()));
            painter.drawText(QRectF(0, 0, width, row), Qt::AlignRight,
                             QStringLiteral("Page %1 / %2").arg(page).arg(pages));
            painter.setFont(bold);
            painter.drawText(QRectF(0, 0, width, row), Qt::AlignHCenter, table.title);

            const int first = down * perPage, last = std::min(first + perPage, table.rows);
            double x = 0;
            for (int i = strip.first; i < strip.first + strip.count; ++i) {
                const auto& column = table.columns[i];
                const double inside = column.width - 2 * margin;
                painter.setFont(bold);
                painter.drawText(QRectF(x + margin, top, inside, row), int(column.align | Qt::AlignVCenter),
                                 painter.fontMetrics().elidedText(column.caption, Qt::ElideRight, int(inside)));
                painter.setFont(font);
                for (int r = first; r < last; ++r)
                    painter.drawText(QRectF(x + margin, top + row * (r - first + 1), inside, row),
                                     int(column.align | Qt::AlignVCenter),
                                     painter.fontMetrics().elidedText(table.text(r, i), Qt::ElideRight, int(inside)));
                x += column.width;
                if (table.lines) painter.drawLine(QPointF(x, top), QPointF(x, top + row * (last - first + 1)));
            }
            painter.drawLine(QPointF(0, top + row), QPointF(x, top + row));
            for (int r = first; table.lines && r < last; ++r)
                painter.drawLine(QPointF(0, top + row * (r - first + 2)), QPointF(x, top + row * (r - first + 2)));
        }
    }
}

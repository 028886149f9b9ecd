/*
 * Paints a text document onto paper, page by page, with its headers and footers. It works on a
 * copy in pixels of 96 to an inch: the page height is first cut by what headers and footers need
 * beyond the margins, then the copy is laid out, and each page is a strip of it, moved up and
 * clipped. The painter's scale turns these pixels into the dots of the device.
 */
#include "platform/rich_text/rich_text_output.h"

#include "platform/printer.h"
#include "platform/rich_text/page_margins.h"
#include "platform/rich_text/rtf_document.h"

#include <QAbstractTextDocumentLayout>
#include <QPainter>
#include <QPrinter>
#include <QTextDocument>
#include <QTextFrame>

#include <algorithm>
#include <memory>

QPageLayout paperOf(const QTextDocument& document) {
    const QVariant given = document.rootFrame()->frameFormat().property(rtf::paperProperty);
    if (given.isValid()) return given.value<QPageLayout>();
    // In points: 0.9 inch at the sides, 0.8 above and below, the same as the defaults of
    // rtf::Paper.
    return {QPageSize(QPageSize::Letter), QPageLayout::Portrait, {64.8, 57.6, 64.8, 57.6}, QPageLayout::Point};
}

bool paintRichText(const QTextDocument& document, QPagedPaintDevice& device) {
    constexpr double dots = 96;
    const std::unique_ptr<QTextDocument> copy(document.clone());
    const QRectF inches = device.pageLayout().paintRect(QPageLayout::Inch);
    const QMarginsF margins = device.pageLayout().margins(QPageLayout::Inch) * dots;
    PageMargins around(document, inches.width() * dots);
    // Headers and footers begin where the text says, else half an inch from the edge or in the middle of a small margin.
    // The text makes room.
    const auto distance = [&document](double margin, int place) {
        const double given = document.rootFrame()->frameFormat().doubleProperty(place);
        return given > 0 ? given : std::min(dots / 2, margin / 2);
    };
    const double toHeader = distance(margins.top(), rtf::headerDistance), toFooter = distance(margins.bottom(), rtf::footerDistance);
    // Eight pixels stay free between header and text. With 38.4 pixels of room, a header of 50
    // takes 50 + 8 - 38.4 = 19.6 from the page.
    const auto needed = [](double height, double room) { return height > 0 ? std::max(0.0, height + 8 - room) : 0; };
    const double above = needed(around.headerHeight(), margins.top() - toHeader),
                 below = needed(around.footerHeight(), margins.bottom() - toFooter);
    copy->setDocumentMargin(0);
    copy->setUseDesignMetrics(true);
    copy->setPageSize(inches.size() * dots - QSizeF(0, std::min(above + below, inches.height() * dots / 2)));
    // A table 750 wide on a page of 600 gives 1.25: the page grows by this factor in both
    // directions and is painted at 1 / 1.25, so that the table fits.
    const double tooWide = std::max(1.0, copy->size().width() / copy->pageSize().width()); // a table or a picture
    copy->setPageSize(copy->pageSize() * tooWide);

    const QPalette ink = inkOn(document);
    QPainter painter;
    if (!painter.begin(&device)) return false;
    painter.scale(device.logicalDpiX() / dots, device.logicalDpiY() / dots);
    const double height = copy->pageSize().height();
    for (int page = 0; page < copy->pageCount(); ++page) {
        // The first page is there once the painter has begun.
        if (page > 0 && !device.newPage()) return false;
        const auto drawAt = [&](double y, const auto& draw) {
            painter.save();
            painter.translate(0, y);
            draw();
            painter.restore();
        };
        // y counts from the top of the print area, so a header in the margin has a negative one.
        drawAt(toHeader - margins.top(), [&] { around.drawHeader(painter, page, copy->pageCount()); });
        drawAt(inches.height() * dots + margins.bottom() - toFooter - around.footerHeight(),
               [&] { around.drawFooter(painter, page, copy->pageCount()); });
        drawAt(above, [&] {
            const QRectF part(QPointF(0, page * height), copy->pageSize());
            painter.scale(1 / tooWide, 1 / tooWide);
            painter.translate(0, -part.top());
            painter.setClipRect(part);
            QAbstractTextDocumentLayout::PaintContext context;
            context.palette = ink;
            context.clip = part.adjusted(0, 1, 0, -1); // not the first line of the next page
            copy->documentLayout()->draw(&painter, context);
        });
    }
    return painter.end();
}

bool printRichText(const QTextDocument& document, const QString& jobName) {
    return printOnDefaultPrinter(jobName, paperOf(document), [&](QPrinter& printer) { return paintRichText(document, printer); });
}

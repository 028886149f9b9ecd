/*
 * Sends the pages of a PageDocument to a printer or into a PDF file. Both ways give the device the
 * layout from wholePage and then go through paintAll, which scales the document's units to the
 * device's dots. For a printer the pages are also fitted into the area it reaches, and its answer
 * is asked for after painting. A refusal by goesOn leaves paintAll as EAbort and not as false.
 */
#include "platform/pages/page_output.h"

#include "core/errors.h"
#include "core/messages.h"
#include "platform/pages/page_document.h"
#include "platform/printer.h"

#include <QPageSize>
#include <QPagedPaintDevice>
#include <QPainter>
#include <QPdfWriter>
#include <QPrinter>
#include <QSaveFile>

#include <algorithm>

// Pages leave three eighths of an inch free. Where a printer reaches less far, they are drawn a little smaller.
static QTransform within(const QRectF& reached, const PageDocument& document) {
    constexpr double free = 0.375 * PageDocument::unitsPerInch;
    const QRectF used = QRectF(QPointF(), document.paper()).adjusted(free, free, -free, -free);
    QTransform place;
    if (reached.isEmpty() || reached.contains(used)) return place;
    const double scale = std::min({1.0, reached.width() / used.width(), reached.height() / used.height()});
    // QTransform applies the last step first: the middle of the used area goes to the origin, is
    // scaled there and then moves to the middle of the reached area.
    place.translate(reached.center().x(), reached.center().y());
    place.scale(scale, scale);
    return place.translate(-used.center().x(), -used.center().y());
}

static bool paintAll(const PageDocument& document, QPagedPaintDevice& device, int dotsPerInch, const std::function<bool()>& goesOn = {},
                     int first = 0, int last = 0) {
    QPainter painter;
    if (!painter.begin(&device)) return false;
    const double scale = double(dotsPerInch) / PageDocument::unitsPerInch;
    QTransform place;
    auto* printer = dynamic_cast<QPrinter*>(&device);
    if (printer) {
        QPageLayout layout = printer->pageLayout();
        layout.setMode(QPageLayout::StandardMode);
        // Standard mode with the smallest margins makes paintRect give the area that the printer
        // reaches. This is a copy, so the printer itself keeps its full page mode.
        layout.setMargins(layout.minimumMargins());
        const QRectF inches = layout.paintRect(QPageLayout::Inch);
        place = within({inches.topLeft() * PageDocument::unitsPerInch, inches.size() * PageDocument::unitsPerInch}, document);
    }
    // first counts from 0 and last from 1, with 0 for the document's end: pages 2 to 4 come as 1
    // and 4 and paint the indexes 1, 2 and 3.
    for (int page = first; page < (last ? last : document.pageCount()); ++page) {
        if (goesOn && !goesOn()) {
            // Must come before the throw, since the painter's destructor would end the painting
            // and so send the pages drawn so far.
            if (printer) endUnsent(painter, *printer);
            throw EAbort();
        }
        if (page > first && !device.newPage()) return false;
        painter.save();
        painter.scale(scale, scale);
        painter.setTransform(place, true);
        document.paint(painter, page);
        painter.restore();
    }
    return painter.end();
}

static QPageLayout wholePage(const PageDocument& document) {
    const bool wide = document.paper().width() > document.paper().height();
    // Tenths of a millimetre become millimetres, 2159 x 2794 giving 215.9 x 279.4. Wide paper is
    // described upright, and Landscape turns it again.
    const QSizeF millimetres = QSizeF(wide ? document.paper().transposed() : document.paper()) / 10;
    const QPageSize size(millimetres, QPageSize::Millimeter, QString(), QPageSize::FuzzyMatch);
    QPageLayout layout(size, wide ? QPageLayout::Landscape : QPageLayout::Portrait, QMarginsF());
    layout.setMode(QPageLayout::FullPageMode);
    return layout;
}

bool printPages(const PageDocument& document, const QString& jobName, const std::function<bool()>& goesOn) {
    return printOnDefaultPrinter(jobName, wholePage(document),
                                 [&](QPrinter& printer) { return paintAll(document, printer, printer.resolution(), goesOn); });
}

bool printPages(const PageDocument& document, QPrinter& printer, const std::function<bool()>& goesOn) {
    setPaper(printer, wholePage(document));
    // A dialog without a page range leaves both numbers 0, which gives all pages.
    return paintAll(document, printer, printer.resolution(), goesOn, std::max(printer.fromPage() - 1, 0), printer.toPage()) &&
           wasTaken(printer);
}

bool writePdf(const PageDocument& document, const QString& name, const QString& title) {
    QSaveFile file(name);
    bool written = file.open(QIODevice::WriteOnly);
    if (written) {
        // The writer lives in this block so that it is gone before the file is committed. Until
        // commit, QSaveFile leaves an older file of that name untouched.
        QPdfWriter writer(&file);
        writer.setTitle(title);
        writer.setResolution(1200);
        writer.setPageLayout(wholePage(document));
        written = paintAll(document, writer, writer.resolution());
    }
    if (written && file.flush() && file.commit()) return true;
    showError(QString("The file \"%1\" could not be written.").arg(name));
    return false;
}

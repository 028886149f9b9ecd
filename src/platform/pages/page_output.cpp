#include "platform/pages/page_output.h"

#include "core/messages.h"
#include "platform/pages/page_document.h"
#include "platform/printer.h"

#include <QPageSize>
#include <QPagedPaintDevice>
#include <QPainter>
#include <QPdfWriter>
#include <QPrinter>
#include <QSaveFile>

static bool paintAll(const PageDocument& document, QPagedPaintDevice& device, int dotsPerInch, int first = 0, int last = 0) {
    QPainter painter;
    if (!painter.begin(&device)) return false;
    const double scale = double(dotsPerInch) / PageDocument::unitsPerInch;
    for (int page = first; page < (last ? last : document.pageCount()); ++page) {
        if (page > first && !device.newPage()) return false;
        painter.save();
        painter.scale(scale, scale);
        document.paint(painter, page);
        painter.restore();
    }
    return painter.end();
}

static QPageLayout wholePage(const PageDocument& document) {
    const bool wide = document.paper().width() > document.paper().height();
    const QSizeF millimetres = QSizeF(wide ? document.paper().transposed() : document.paper()) / 10;
    const QPageSize size(millimetres, QPageSize::Millimeter, QString(), QPageSize::FuzzyMatch);
    QPageLayout layout(size, wide ? QPageLayout::Landscape : QPageLayout::Portrait, QMarginsF());
    layout.setMode(QPageLayout::FullPageMode);
    return layout;
}

bool printPages(const PageDocument& document, const QString& jobName) {
    return printOnDefaultPrinter(jobName, wholePage(document),
                                 [&](QPrinter& printer) { return paintAll(document, printer, printer.resolution()); });
}

bool printPages(const PageDocument& document, QPrinter& printer) {
    setPaper(printer, wholePage(document));
    return paintAll(document, printer, printer.resolution(), std::max(printer.fromPage() - 1, 0), printer.toPage()) && wasTaken(printer);
}

bool writePdf(const PageDocument& document, const QString& name, const QString& title) {
    QSaveFile file(name);
    bool written = file.open(QIODevice::WriteOnly);
    if (written) {
        QPdfWriter writer(&file);
        writer.setTitle(title);
        writer.setResolution(1200);
        writer.setPageLayout(wholePage(document));
        written = paintAll(document, writer, writer.resolution());
    }
    if (written && file.flush() && file.commit()) return true;
    showError(QStringLiteral("The file \"%1\" could not be written.").arg(name));
    return false;
}

#include "platform/rich_text/rich_text_output.h"

#include "platform/printer.h"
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
    return {QPageSize(QPageSize::Letter), QPageLayout::Portrait, {64.8, 57.6, 64.8, 57.6}, QPageLayout::Point};
}

bool paintRichText(const QTextDocument& document, QPagedPaintDevice& device) {
    constexpr double dots = 96;
    const std::unique_ptr<QTextDocument> copy(document.clone());
    const QRectF inches = device.pageLayout().paintRect(QPageLayout::Inch);
    copy->setDefaultTextOption(document.defaultTextOption());
    copy->setDocumentMargin(0);
    copy->setUseDesignMetrics(true);
    copy->setPageSize(inches.size() * dots);
    const double tooWide = std::max(1.0, copy->size().width() / copy->pageSize().width()); // a table or a picture
    copy->setPageSize(copy->pageSize() * tooWide);

    QPainter painter;
    if (!painter.begin(&device)) return false;
    painter.scale(device.logicalDpiX() / dots / tooWide, device.logicalDpiY() / dots / tooWide);
    const double height = copy->pageSize().height();
    for (int page = 0; page < copy->pageCount(); ++page) {
        if (page > 0 && !device.newPage()) return false;
        const QRectF part(QPointF(0, page * height), copy->pageSize());
        painter.save();
        painter.translate(0, -part.top());
        painter.setClipRect(part);
        QAbstractTextDocumentLayout::PaintContext context;
        context.palette.setColor(QPalette::Text, Qt::black);
        context.clip = part;
        copy->documentLayout()->draw(&painter, context);
        painter.restore();
    }
    return painter.end();
}

bool printRichText(const QTextDocument& document, const QString& jobName) {
    return printOnDefaultPrinter(jobName, paperOf(document),
                                 [&](QPrinter& printer) { return paintRichText(document, printer); });
}

#include "platform/rich_text/rich_text_output.h"

#include "platform/printer.h"

#include <QAbstractTextDocumentLayout>
#include <QPainter>
#include <QPdfWriter>
#include <QPrinter>
#include <QTextDocument>

#include <memory>

bool paintRichText(const QTextDocument& document, QPagedPaintDevice& device) {
    constexpr double dots = 96;
    const std::unique_ptr<QTextDocument> copy(document.clone());
    const QRectF inches = device.pageLayout().paintRect(QPageLayout::Inch);
    copy->setDefaultTextOption(document.defaultTextOption());
    copy->setDocumentMargin(0);
    copy->setUseDesignMetrics(true);
    copy->setPageSize(inches.size() * dots);

    QPainter painter;
    if (!painter.begin(&device)) return false;
    painter.scale(device.logicalDpiX() / dots, device.logicalDpiY() / dots);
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

static QPageLayout letterLayout() {
    return QPageLayout(QPageSize(QPageSize::Letter), QPageLayout::Portrait, QMarginsF(0.9, 0.8, 0.9, 0.8),
                       QPageLayout::Inch);
}

bool writeRichTextPdf(const QTextDocument& document, const QString& file) {
    QPdfWriter writer(file);
    writer.setPageLayout(letterLayout());
    return paintRichText(document, writer);
}

bool printRichText(const QTextDocument& document, const QString& jobName) {
    return printOnDefaultPrinter(jobName, letterLayout(),
                                 [&](QPrinter& printer) { return paintRichText(document, printer); });
}

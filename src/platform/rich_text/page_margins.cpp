/*
 * Keeps the headers and footers of a text as small documents of their own and paints them page by
 * page. The constructor reads them as RTF from the properties of the root frame and lays them out
 * for the given width, which also gives their heights. Drawing picks the text for the page, writes
 * the page's numbers into it and paints it, so drawing changes these documents: the numbers of one
 * page replace those of the page before.
 */
#include "platform/rich_text/page_margins.h"

#include "platform/rich_text/rich_text.h"
#include "platform/rich_text/rtf_document.h"

#include <QAbstractTextDocumentLayout>
#include <QTextBlock>
#include <QTextCursor>
#include <QTextDocument>
#include <QTextFrame>

#include <algorithm>

using namespace rtf;

QPalette inkOn(const QTextDocument& document) {
    QPalette ink;
    ink.setColor(QPalette::Text, Qt::black);
    ink.setColor(QPalette::Dark, Qt::black);
    for (QTextBlock block = document.begin(); block.isValid(); block = block.next())
        if (const QVariant color = block.blockFormat().property(ruleColor); color.isValid()) {
            ink.setColor(QPalette::Dark, color.value<QColor>());
            break;
        }
    return ink;
}

// The caller passes the same height for the usual text and the first page's, so it ends as that of
// the higher one.
static std::unique_ptr<QTextDocument> laidOut(const QTextFrameFormat& format, MarginText place, double width, double& height) {
    if (!format.hasProperty(place)) return {};
    auto text = std::make_unique<QTextDocument>();
    loadRichText(*text, format.property(place).toByteArray());
    text->setDocumentMargin(0);
    text->setUseDesignMetrics(true);
    text->setTextWidth(width);
    height = std::max(height, text->size().height());
    return text;
}

PageMargins::PageMargins(const QTextDocument& document, double width) {
    const QTextFrameFormat format = document.rootFrame()->frameFormat();
    header_ = laidOut(format, HeaderText, width, headerHeight_);
    firstHeader_ = laidOut(format, FirstHeaderText, width, headerHeight_);
    footer_ = laidOut(format, FooterText, width, footerHeight_);
    firstFooter_ = laidOut(format, FirstFooterText, width, footerHeight_);
    // Either of the two is enough: with a first header but no first footer, page 0 has no footer
    // at all.
    firstIsOwn_ = firstHeader_ || firstFooter_;
}

PageMargins::~PageMargins() = default;

// Puts the numbers of this page into the fields that stand for them.
static void number(QTextDocument& text, int page, int pages) {
    for (QTextBlock block = text.begin(); block.isValid(); block = block.next())
        for (auto at = block.begin(); !at.atEnd(); ++at) {
            const QTextFragment fragment = at.fragment();
            const QString verb = fragment.charFormat().stringProperty(FieldInstruction).trimmed().section(u' ', 0, 0).toUpper();
            if (verb != u"PAGE" && verb != u"NUMPAGES") continue;
            const QString number = QString::number(verb == u"PAGE" ? page + 1 : pages);
            if (fragment.text() == number) continue;
            QTextCursor cursor(&text);
            cursor.setPosition(fragment.position());
            cursor.setPosition(fragment.position() + fragment.length(), QTextCursor::KeepAnchor);
            // The field's format goes along, so that the next page finds the field again.
            // Inserting makes the iterator stale; the walk starts over and passes the numbers that
            // are already right.
            cursor.insertText(number, fragment.charFormat());
            at = block.begin();
        }
}

void PageMargins::draw(QPainter& painter, int page, int pages, const Text& usual, const Text& first) {
    QTextDocument* const text = page == 0 && firstIsOwn_ ? first.get() : usual.get();
    if (!text) return;
    number(*text, page, pages);
    QAbstractTextDocumentLayout::PaintContext context;
    context.palette = inkOn(*text);
    text->documentLayout()->draw(&painter, context);
}

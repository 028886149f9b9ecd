/*
 * Shows a rich text as a white sheet on a grey ground, as one long page. setContent() loads the
 * text and has layOutMargins() measure header and footer and keep room for them in the root
 * frame's margins; paintEvent() then draws them into that room, with dashed lines where a new page
 * begins. resizeEvent() centers the sheet and, once there are margins, has them measured again for
 * the new width. Changes made for the layout alone must not count as the user's edits.
 */
#include "platform/rich_text/page_edit.h"

#include "platform/desktop.h"
#include "platform/rich_text/page_margins.h"
#include "platform/rich_text/rich_text.h"

#include <QAbstractTextDocumentLayout>
#include <QDragEnterEvent>
#include <QKeyEvent>
#include <QPainter>
#include <QScrollBar>
#include <QTextBlock>
#include <QTextFrame>
#include <QTextTable>

#include <algorithm>

static constexpr int paperWidth = 816, paperLine = 624, smallestBorder = 20; // 8.5 and 6.5 inches on a usual screen

PageEdit::PageEdit(QWidget* parent) : QTextEdit(parent) {
    setFrameShape(NoFrame);
    // The house's grey and coloured boxes are for fields, and so is their least height.
    setStyleSheet("PageEdit, PageEdit:focus, PageEdit:read-only"
                  " { background: #e9edf0; border: none; padding: 0; border-radius: 0; min-height: 120px; }");
    QPalette white = viewport()->palette();
    white.setColor(QPalette::Base, Qt::white);
    white.setColor(QPalette::Window, Qt::white);
    viewport()->setPalette(white);
    viewport()->setStyleSheet("background: white;");
    QFont standard("Arial");
    standard.setPointSize(10);
    document()->setDefaultFont(standard);
    document()->setDocumentMargin(64);
}

PageEdit::~PageEdit() = default;

void PageEdit::setContent(const QByteArray& rtf) {
    // The margin follows isReadOnly() at this moment, so read-only has to be set before the
    // content.
    document()->setDocumentMargin(isReadOnly() ? 24 : 64);
    loadRichText(*document(), rtf);
    // Without this, layOutMargins() would return early at an unchanged width and keep the previous
    // text's header and footer.
    margins_.reset();
    layOutMargins();
    moveCursor(QTextCursor::Start);
}

// Turns fixed column widths into shares of the line, or of the table's own width if that is
// greater, so that tables follow the sheet. A column of 312 alone gets 312 / 624 = 50 %; two of
// 400 add up to 800 and get 50 % each. Tables within tables are left as they are.
void PageEdit::fitTables() {
    for (QTextFrame* frame : document()->rootFrame()->childFrames()) {
        auto* table = qobject_cast<QTextTable*>(frame);
        if (!table) continue;
        QTextTableFormat format = table->format();
        QList<QTextLength> widths = format.columnWidthConstraints();
        double all = paperLine;
        for (double sum = 0; const QTextLength& width : widths) all = std::max(all, sum += width.rawValue());
        for (QTextLength& width : widths)
            if (width.type() == QTextLength::FixedLength) width = QTextLength(QTextLength::PercentageLength, 100 * width.rawValue() / all);
        format.setColumnWidthConstraints(widths);
        table->setFormat(format);
    }
}

// On the screen the text is one long page: its header stands at the top, its footer at the end.
void PageEdit::layOutMargins() {
    const double margin = document()->documentMargin(), width = viewport()->width() - 2 * margin;
    if (width < 100 || (margins_ && width == marginWidth_)) return;
    marginWidth_ = width;
    margins_ = std::make_unique<PageMargins>(*document(), width);
    QTextFrameFormat frame = document()->rootFrame()->frameFormat();
    // With a margin of 64 and a header 40 high, the text begins at 104.
    const double top = margin + margins_->headerHeight(), bottom = margin + margins_->footerHeight();
    if (frame.topMargin() == top && frame.bottomMargin() == bottom) return;
    frame.setTopMargin(top);
    frame.setBottomMargin(bottom);
    // Setting the frame's format would mark the document as modified and add an undo step. Turning
    // undo off prevents the step but also clears the history, so that is done only while the
    // history is empty.
    const bool isModified = document()->isModified(), isNew = !document()->isUndoAvailable() && !document()->isRedoAvailable();
    if (isNew) document()->setUndoRedoEnabled(false); // the user has nothing to take back yet
    document()->rootFrame()->setFrameFormat(frame);
    document()->setUndoRedoEnabled(true);
    document()->setModified(isModified);
}

void PageEdit::highlight(const QStringList& words, const QColor& color) {
    QList<ExtraSelection> places;
    QTextCharFormat look;
    look.setBackground(color);
    int first = -1;
    const QString text = toPlainText();
    const auto isLetter = [&](qsizetype at) { return at >= 0 && at < text.size() && text[at].isLetterOrNumber(); };
    for (const QString& word : words)
        for (qsizetype at = 0; !word.isEmpty() && (at = text.indexOf(word, at, Qt::CaseInsensitive)) >= 0; at += word.size()) {
            if (isLetter(at - 1) || (word.size() == 1 && isLetter(at + 1))) continue; // a part of another word
            QTextCursor place(document());
            place.setPosition(int(at));
            place.setPosition(int(at + word.size()), QTextCursor::KeepAnchor);
            places << ExtraSelection{place, look};
            if (first < 0 || at < first) first = int(at);
        }
    // Replaces the earlier marks, even when nothing was found.
    setExtraSelections(places);
    if (first < 0) return;
    QTextCursor start(document());
    start.setPosition(first);
    setTextCursor(start);
    // Scrolls on by the cursor's distance from the top edge, which brings the first place found to
    // the top as far as the text allows.
    verticalScrollBar()->setValue(verticalScrollBar()->value() + cursorRect(start).top());
}

void PageEdit::dragEnterEvent(QDragEnterEvent* event) {
    if (!bringsFiles(*event)) QTextEdit::dragEnterEvent(event);
}

// A new paragraph looks like the one before it, but doesn't begin another page.
void PageEdit::keyPressEvent(QKeyEvent* event) {
    // Counted before the key is handled: only Enter that adds exactly one paragraph goes on, not
    // one that replaces a selection across paragraphs.
    const int count = document()->blockCount();
    QTextEdit::keyPressEvent(event);
    QTextCursor cursor = textCursor();
    if (!event->matches(QKeySequence::InsertParagraphSeparator) || document()->blockCount() != count + 1 ||
        !(cursor.blockFormat().pageBreakPolicy() & QTextFormat::PageBreak_AlwaysBefore))
        return;
    // Joined to the typing, so one undo takes back the paragraph and this change.
    cursor.joinPreviousEditBlock();
    QTextBlockFormat format = cursor.blockFormat();
    format.clearProperty(QTextFormat::PageBreakPolicy);
    // Sets the whole format, since merging can't remove a property.
    cursor.setBlockFormat(format);
    cursor.endEditBlock();
}

void PageEdit::paintEvent(QPaintEvent* event) {
    QTextEdit::paintEvent(event);
    QPainter painter(viewport());
    if (margins_) {
        const double margin = document()->documentMargin(), end = document()->size().height();
        painter.translate(margin, margin - verticalScrollBar()->value());
        margins_->drawHeader(painter, 0, 1);
        // Adds to the first shift. With a margin of 64, an end of 1000 and a footer of 30, the
        // footer starts at 64 + 1000 - 128 - 30 = 906 and ends at 936, one margin above the end.
        painter.translate(0, end - 2 * margin - margins_->footerHeight());
        margins_->drawFooter(painter, 0, 1);
        painter.resetTransform();
    }
    painter.setPen(QPen(QColor(0xa9, 0xb4, 0xbe), 1, Qt::DashLine));
    const int bottom = viewport()->height(), scrolled = verticalScrollBar()->value();
    // Begins at the first paragraph in view and stops below the last, so a long text costs no more
    // to paint.
    for (QTextBlock block = cursorForPosition({0, 0}).block(); block.isValid(); block = block.next()) {
        const int top = int(document()->documentLayout()->blockBoundingRect(block).top()) - scrolled;
        if (top > bottom) break;
        // A break before the very first paragraph separates nothing and gets no line.
        if (block.position() > 0 && block.blockFormat().pageBreakPolicy() & QTextFormat::PageBreak_AlwaysBefore)
            painter.drawLine(0, top, viewport()->width(), top);
    }
}

void PageEdit::resizeEvent(QResizeEvent* event) {
    // A width of 1000 leaves 92 on each side; 840 would leave 12 and gets 20.
    const int border = std::max((width() - paperWidth) / 2, smallestBorder);
    // Setting the margins resizes the viewport and leads back here, so it is done only when the
    // border differs.
    if (viewportMargins().left() != border) setViewportMargins(border, 14, border, 0);
    QTextEdit::resizeEvent(event);
    if (margins_) layOutMargins();
}

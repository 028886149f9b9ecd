#include "platform/rich_text/page_edit.h"

#include "platform/rich_text/rich_text.h"

#include <algorithm>

static constexpr int paperWidth = 816, smallestBorder = 20; // 8.5 inches on a usual screen

PageEdit::PageEdit(QWidget* parent) : QTextEdit(parent) {
    setObjectName(QStringLiteral("page"));
    setFrameShape(NoFrame);
    // The house's grey and coloured boxes are for fields.
    setStyleSheet(QStringLiteral("QTextEdit#page, QTextEdit#page:focus, QTextEdit#page:read-only"
                                 " { background: #e9edf0; border: none; padding: 0; border-radius: 0; }"));
    QPalette white = viewport()->palette();
    white.setColor(QPalette::Base, Qt::white);
    white.setColor(QPalette::Window, Qt::white);
    viewport()->setPalette(white);
    viewport()->setStyleSheet(QStringLiteral("background: white;"));
    QFont standard(QStringLiteral("Arial"));
    standard.setPointSize(10);
    document()->setDefaultFont(standard);
    document()->setDocumentMargin(64);
}

void PageEdit::setContent(const QByteArray& rtf) {
    document()->setDocumentMargin(isReadOnly() ? 24 : 64);
    loadRichText(*document(), rtf);
    moveCursor(QTextCursor::Start);
}

void PageEdit::resizeEvent(QResizeEvent* event) {
    const int border = std::max((width() - paperWidth) / 2, smallestBorder);
    if (viewportMargins().left() != border) setViewportMargins(border, 14, border, 0);
    QTextEdit::resizeEvent(event);
}

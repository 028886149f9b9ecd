/*
 * Draws the pages of a PageDocument in a scrolled column and follows the document as it grows.
 * Zoom and scroll bars are the whole state of the view: pageSize and pageTop derive each page's
 * place from them, and paintEvent, currentPage and showPage build on that. arrange has to run
 * after a change of document, page count, zoom or window size, as it sets the scroll ranges anew.
 * tellPage emits pageChanged when the page or the total differs from what was told last.
 */
#include "platform/pages/page_preview.h"

#include "platform/pages/page_document.h"

#include <QKeyEvent>
#include <QPainter>
#include <QScrollBar>
#include <QWheelEvent>

#include <algorithm>
#include <utility>

static constexpr int gap = 16; // around and between the pages

PagePreview::PagePreview(QWidget* parent) : QAbstractScrollArea(parent) {
    setFrameShape(NoFrame);
    setFocusPolicy(Qt::StrongFocus);
    verticalScrollBar()->setSingleStep(40);
    horizontalScrollBar()->setSingleStep(40);
}

void PagePreview::setDocument(const PageDocument* document) {
    if (document_) document_->disconnect(this);
    document_ = document;
    if (document_) {
        connect(document_, &PageDocument::changed, this, &PagePreview::arrange);
        connect(document_, &QObject::destroyed, this, [this] {
            // destroyed comes when the PageDocument part is already gone, so arrange must not ask
            // it for pages any more.
            document_ = nullptr;
            arrange();
        });
    }
    arrange();
}

void PagePreview::setZoom(int percent) {
    // From now on arrange no longer fits the zoom to the window's width.
    isChosen_ = true;
    // Keeps the place in the document: 600 at 100 percent becomes about 900 at 150. It isn't
    // exact, because the gaps don't grow. The new value can be set only after arrange, which
    // widens the range.
    const double place = double(verticalScrollBar()->value()) / std::exchange(zoom_, std::clamp(percent, 25, 400));
    arrange();
    verticalScrollBar()->setValue(int(place * zoom_));
}

int PagePreview::wholeWidth() const {
    const QSize paper = document_ ? document_->paper() : PageDocument::letterPaper;
    const double width = double(paper.width()) / PageDocument::unitsPerInch * logicalDpiX();
    // At 96 dots to an inch letter paper is 816 wide, so a viewport of 644 gives (644 - 32) * 100
    // / 816 = 75 percent.
    return std::clamp(int((viewport()->width() - 2 * gap) * 100 / width), 25, 100);
}

QSize PagePreview::pageSize() const {
    const QSize paper = document_ ? document_->paper() : PageDocument::letterPaper;
    return paper * (double(logicalDpiX()) * zoom_ / 100 / PageDocument::unitsPerInch);
}

int PagePreview::pageTop(int page) const { return gap + page * (pageSize().height() + gap); }

void PagePreview::arrange() {
    if (!isChosen_) zoom_ = wholeWidth();
    const int pages = document_ ? document_->pageCount() : 0;
    verticalScrollBar()->setPageStep(viewport()->height());
    // The top of the page after the last one is the height of the whole column, with the gap below
    // it.
    verticalScrollBar()->setRange(0, std::max(0, pageTop(pages) - viewport()->height()));
    horizontalScrollBar()->setPageStep(viewport()->width());
    horizontalScrollBar()->setRange(0, std::max(0, pageSize().width() + 2 * gap - viewport()->width()));
    viewport()->update();
    tellPage();
}

int PagePreview::currentPage() const {
    const int pages = document_ ? document_->pageCount() : 0;
    // The page in the middle of the view counts. With pages 1056 high and a view of 800, a scroll
    // value of 600 gives 1000 / 1072 + 1 = 1, and 700 gives 2. For pages smaller than the view,
    // half a page is taken, so that page 1 is current at the top.
    const int middle = verticalScrollBar()->value() + std::min(viewport()->height(), pageSize().height()) / 2;
    return std::min(pages, middle / (pageSize().height() + gap) + 1);
}

void PagePreview::showPage(int page) { verticalScrollBar()->setValue(pageTop(page - 1) - gap); }

void PagePreview::tellPage() {
    const int page = currentPage(), total = document_ ? document_->pageCount() : 0;
    if (page == toldPage_ && total == toldTotal_) return;
    toldPage_ = page;
    toldTotal_ = total;
    Q_EMIT pageChanged(page, total);
}

void PagePreview::paintEvent(QPaintEvent*) {
    QPainter painter(viewport());
    painter.fillRect(viewport()->rect(), QColor(0xe3, 0xe7, 0xeb));
    if (!document_) return;
    painter.setRenderHints(QPainter::Antialiasing | QPainter::TextAntialiasing | QPainter::SmoothPixmapTransform);
    const QSize size = pageSize();
    // Centred while there is room; otherwise it starts at the gap and moves with the scroll bar.
    const int left = std::max((viewport()->width() - size.width()) / 2, gap - horizontalScrollBar()->value());
    for (int page = 0; page < document_->pageCount(); ++page) {
        const QRect place(QPoint(left, pageTop(page) - verticalScrollBar()->value()), size);
        if (!place.intersects(viewport()->rect())) continue;
        painter.fillRect(place.translated(2, 3), QColor(0, 0, 0, 28));
        painter.fillRect(place, Qt::white);
        painter.save();
        painter.setClipRect(place);
        painter.translate(place.topLeft());
        // pageSize is rounded to whole dots, so each direction gets its own scale to fill the
        // sheet exactly.
        painter.scale(double(size.width()) / document_->paper().width(), double(size.height()) / document_->paper().height());
        document_->paint(painter, page);
        painter.restore();
    }
}

void PagePreview::resizeEvent(QResizeEvent*) { arrange(); }

void PagePreview::scrollContentsBy(int, int) {
    // Nothing is shifted here; paintEvent works out all places anew from the scroll bars.
    viewport()->update();
    tellPage();
}

void PagePreview::keyPressEvent(QKeyEvent* event) {
    switch (event->key()) {
    case Qt::Key_Home: return showPage(1);
    case Qt::Key_End: return verticalScrollBar()->setValue(verticalScrollBar()->maximum());
    case Qt::Key_Plus: return setZoom(zoom_ + 25);
    case Qt::Key_Minus: return setZoom(zoom_ - 25);
    default: QAbstractScrollArea::keyPressEvent(event);
    }
}

void PagePreview::wheelEvent(QWheelEvent* event) {
    if (event->modifiers() & Qt::ControlModifier)
        setZoom(zoom_ + (event->angleDelta().y() > 0 ? 10 : -10));
    else
        QAbstractScrollArea::wheelEvent(event);
}

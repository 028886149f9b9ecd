#pragma once

#include <QAbstractScrollArea>

class PageDocument;

// Shows the pages of a document one below the other, also while they are still being drawn. Page Up and Page Down,
// the wheel and the arrows move; the wheel with Ctrl, "+" and "-" change the size. Until then a page is seen in its
// whole width.
class PagePreview : public QAbstractScrollArea {
    Q_OBJECT
public:
    explicit PagePreview(QWidget* parent = nullptr);

    void setDocument(const PageDocument* document); // not owned; it must outlive the preview or be taken away
    const PageDocument* document() const { return document_; }

    void setZoom(int percent); // of the paper's size

    int currentPage() const; // from 1; 0 when there is none
    void showPage(int page);

Q_SIGNALS:
    void pageChanged(int current, int total);

protected:
    void paintEvent(QPaintEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void wheelEvent(QWheelEvent* event) override;
    void scrollContentsBy(int dx, int dy) override;

private:
    QSize pageSize() const; // on the screen
    int pageTop(int page) const;
    int wholeWidth() const; // the zoom for it
    void arrange();
    void tellPage();

    const PageDocument* document_ = nullptr;
    int zoom_ = 100;
    bool isChosen_ = false; // the zoom
    int toldPage_ = -1, toldTotal_ = -1;
};

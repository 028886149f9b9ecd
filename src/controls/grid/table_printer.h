#pragma once

#include "platform/pages/page_document.h"

#include <functional>

// A table on paper: title, date and page number on top of each page, captions repeated, long texts cut.
struct PrintedTable {
    struct Column {
        QString caption;
        int width = 0; // in pixels of the screen
        Qt::Alignment align = Qt::AlignLeft;
    };
    QString title;
    QList<Column> columns;
    int rows = 0;
    std::function<QString(int row, int column)> text; // both from 0
    bool shrinkToFit = true;                          // else columns that have no room go to pages of their own
    bool lines = false;
    bool landscape = false;
};

// Its pages, each drawn when it is looked at or printed: the first of thousands is there at once.
class TablePages : public PageDocument {
public:
    void setTable(PrintedTable table);

    QSize paper() const override;
    int pageCount() const override { return down_ * int(strips_.size()); }
    void paint(QPainter& painter, int page) const override;

private:
    struct Strip { // columns that stand side by side on one page
        int first, count;
    };

    PrintedTable table_;
    QList<Strip> strips_;
    double scale_ = 1;
    QSizeF room_; // within the margins, in pixels of the screen, before the table is made smaller
    int rowsOnPage_ = 1, down_ = 0;
};

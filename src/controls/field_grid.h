#pragma once

#include "controls/panel.h"

#include <QLayout>

class QLabel;

// Places the fields and free widgets of a group in one or two straight columns. What a screen leaves open goes down
// the left column and then down the right one; hidden fields leave no hole. Several fields may share a cell.
class FieldGrid : public QLayout {
public:
    explicit FieldGrid(QWidget* group);
    ~FieldGrid() override;

    void add(QWidget* widget); // a TQORPanel says where it stands; anything else takes the whole width
    void setTwoColumns(bool two) { two_ = two; }
    int fieldCount() const; // that could stand in either column

    // With heads the cells make a table: their fields stand below one another, each as wide as its head's widest.
    void addHead(QLabel* head);
    void nameCells(); // messages name a field without caption by its row and head

    // The room that captions need in each column, for all groups of a page to agree on.
    struct Captions {
        int left = 0, right = 0;
        void include(const Captions& other);
    };
    Captions captions() const;
    void setCaptions(const Captions& captions);

    void addItem(QLayoutItem* item) override { items_.append(item); }
    int count() const override { return int(items_.size()); }
    QLayoutItem* itemAt(int index) const override { return items_.value(index); }
    QLayoutItem* takeAt(int index) override { return index < items_.size() ? items_.takeAt(index) : nullptr; }
    Qt::Orientations expandingDirections() const override;
    QSize sizeHint() const override { return size(false); }
    QSize minimumSize() const override { return size(true); }
    void setGeometry(const QRect& rect) override;

private:
    using Cell = QList<QLayoutItem*>;
    struct Row {
        Cell left, right;
        bool wide = false;
    };
    struct Span {
        int from, to;
    };
    QList<Cell> cells() const;
    QList<Row> rows() const;
    bool inTable(const Cell& cell) const;
    QList<Span> tableColumns(int room) const;
    QSize size(bool minimum) const;
    static QSize sizeOf(const Cell& cell, bool minimum);
    static void placeCell(const Cell& cell, const QRect& place);

    QList<QLayoutItem*> items_;
    QList<QLabel*> heads_;
    bool two_ = false;
};

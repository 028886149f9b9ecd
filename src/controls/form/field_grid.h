#pragma once

#include "controls/fields/panel.h"

#include <QLayout>
#include <optional>

class QLabel;

// What the groups of a page agree on, so that their edits stand in straight columns: the room for captions and for
// edits, in the left column of fields and in the right one. A box needs all its room, the choices that are shown have
// theirs where the other column can spare it, and a text may get less than it asks.
struct FieldColumns {
    int caption[2] = {0, 0}, edit[2] = {0, 0}, box[2] = {0, 0}, choice[2] = {0, 0};
    void include(const FieldColumns& other);
    bool operator==(const FieldColumns&) const = default;
};

// Places the fields and free widgets of a group in one or two straight columns. What a screen leaves open goes down
// the left column and then down the right one; hidden fields leave no hole. Several fields may share a cell.
class FieldGrid : public QLayout {
public:
    explicit FieldGrid(QWidget* group);
    ~FieldGrid() override;

    void add(QWidget* widget); // a TQORPanel says where it stands; anything else takes the whole width
    void setTwoColumns(bool two);
    int fieldCount() const;      // that could stand in either column
    void setHalved(bool halved); // its second half stands beside the first one: a group too high for the screen
    bool isHalved() const { return halved_; }
    void setFieldRoom(int room) { fieldRoom_ = room; } // for two columns; a list or a note may be wider
    static constexpr int halfGap = 28;

    // With heads the cells make a table: their fields stand below one another, each as wide as its head's widest.
    void addHead(QLabel* head);
    void nameCells(); // messages name a field without caption by its row and head

    FieldColumns columns() const; // as its own fields need them
    void setColumns(const FieldColumns& columns);

    void addItem(QLayoutItem* item) override;
    int count() const override { return int(items_.size()); }
    QLayoutItem* itemAt(int index) const override { return items_.value(index); }
    QLayoutItem* takeAt(int index) override;
    Qt::Orientations expandingDirections() const override;
    QSize sizeHint() const override { return knownSize(false); }
    QSize minimumSize() const override { return knownSize(true); }
    void invalidate() override;
    // Grows whenever a group or a page anywhere wants another size: what was reckoned at the same count still holds.
    static inline int changes = 0;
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
    QSize knownSize(bool minimum) const;
    static int heightOf(const Row& row, bool minimum);
    static bool grows(const Row& row);
    qsizetype rowsAtLeft(const QList<Row>& rows) const;
    FieldColumns fitted(int room) const;
    static int widthOf(const FieldColumns& columns);
    static int editsWidth(const Cell& cell);
    static QSize sizeOf(const Cell& cell, bool minimum);
    static void placeCell(const Cell& cell, const QRect& place);

    QList<QLayoutItem*> items_;
    QList<QLabel*> heads_;
    FieldColumns columns_;
    int shared_ = 0;         // the width that the fields of the page take together
    int ownBox_[2] = {0, 0}; // the widest check box of its own in each column, which is never cut
    int fieldRoom_ = QWIDGETSIZE_MAX;
    bool two_ = false, halved_ = false;
    mutable std::optional<QSize> sizes_[2]; // asked for many times before anything is shown
    mutable std::optional<Qt::Orientations> expands_;
};

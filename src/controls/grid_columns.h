#pragma once

class GridModel;
class QTableView;
struct GridColumn;
struct GridLayout;

// The columns of a list in its view: which of them are seen and how wide they are. The last one takes the room that
// is left.
class GridColumns {
public:
    GridColumns(QTableView& view, GridModel& model, GridLayout& layout)
        : view_(view), model_(model), layout_(layout) {}

    void show(bool timeSheetColumns); // as the layout says
    void fitToTexts();                // those without a width of their own, or all
    void fitLast();
    void keepWidths(); // in the layout
    int last() const;  // that is seen; -1: none
    int width() const; // of all

private:
    int leastWidth(const GridColumn& column) const;

    QTableView& view_;
    GridModel& model_;
    GridLayout& layout_;
    int lastWidth_ = 0; // that the last column asks for
};

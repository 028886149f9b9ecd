#pragma once

class GridModel;
class QTableView;
struct GridColumn;
struct GridLayout;

// The columns of a list in its view: which of them are seen and how wide they are. One takes the room that is left:
// the last one, or before numbers, which stay above one another at the edge, the last text.
class GridColumns {
public:
    GridColumns(QTableView& view, GridModel& model, GridLayout& layout)
        : view_(view), model_(model), layout_(layout) {}

    void show(bool timeSheetColumns); // as the layout says
    void fitToTexts();                // those without a width of their own, or all
    void fitElastic();
    void keepWidths();   // in the layout
    int elastic() const; // -1: no column is seen
    int width() const;   // of all

private:
    int leastWidth(const GridColumn& column) const;

    QTableView& view_;
    GridModel& model_;
    GridLayout& layout_;
    int elasticWidth_ = 0; // that this column asks for
};

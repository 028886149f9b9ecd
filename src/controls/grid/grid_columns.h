#pragma once

#include <QList>

class GridHeader;
class GridModel;
class QTableView;
struct GridLayout;

// The columns of a list in its view: which of them are seen and how wide they are. Each has room for its texts, and
// as much as its layout gives it where the window is wide enough. One takes what is left: the last text, so that
// numbers and boxes behind it stay together at the edge. Widths that the user has set are kept.
class GridColumns {
public:
    GridColumns(QTableView& view, GridModel& model, GridLayout& layout) : view_(view), model_(model), layout_(layout) {}

    void show(bool timeSheetColumns);   // as the layout says
    void measure();                     // the texts that are there now; columns only grow, so that a list stays calm
    void fit();                         // to the room there is
    bool widenNext(int column, int by); // so that the elastic one's edge can be moved; false: they don't all fit
    void keepWidths();                  // in the layout
    int elastic() const;                // -1: no column is seen
    int width() const;                  // that all would like to have
    bool isFitting() const { return fitting_; }

private:
    GridHeader& header() const;
    int leastWidth(int column, bool folded) const;
    int leastWidth(int column) const;
    void fold(int room);
    int wantedWidth(int column) const;

    QTableView& view_;
    GridModel& model_;
    GridLayout& layout_;
    QList<int> texts_; // the widest of each column
    bool measured_ = false, fitting_ = false;
};

#pragma once

#include <QList>
#include <QObject>
#include <functional>

class GridModel;
class QKeyEvent;
class QTableView;
class TQORGridSQL;
class TQORPanel;

// Lets people type into the cells of a list. Each typed column has a field, which stands in the current cell while
// the list has the focus. What is typed is in the list at once, so nothing can be lost; leaving the cell shows it in
// its usual form. Rows and columns count from 0.
class GridTyping : public QObject {
public:
    explicit GridTyping(TQORGridSQL& grid);

    void add(int column, TQORPanel* field, std::function<bool(int row)> allowed); // asked about rows from 1

    bool isTyped(int column) const { return of(column); }
    bool mayType(int row, int column) const;
    bool isOpen(int row, int column) const { return field_ && cell_.row == row && cell_.column == column; }

    bool begin(int row, int column); // there or in the next cell that may be typed; false: there is none
    void begin();                    // at the current one
    bool leave();                    // false: the cell refuses what it holds
    void drop();                     // without asking it, since its line goes
    bool invalidCell();              // or one that is required and empty: says so, there

    bool keyInList(QKeyEvent& event); // that no field has taken; true: done
    bool eventFilter(QObject* edit, QEvent* event) override;

private:
    struct Column {
        int column;
        TQORPanel* field;
        std::function<bool(int row)> allowed;
    };
    struct Cell {
        int row = -1, column = -1;
        explicit operator bool() const { return row >= 0; }
    };
    const Column* of(int column) const;
    QString spokenName(Cell cell) const;
    Cell beside(Cell cell, int step) const; // the next one in its line
    Cell below(Cell cell) const;
    Cell above(Cell cell) const;
    Cell afterEnter(Cell cell) const;
    bool key(QKeyEvent& event);
    void tab(bool back);
    bool atEdge(int arrow) const; // of the text, so that the arrow leads to another cell
    void go(Cell cell);
    void store();
    void left();
    void place();

    TQORGridSQL& grid_;
    QTableView& view_;
    GridModel& model_;
    QList<Column> columns_; // from left to right
    TQORPanel* field_ = nullptr;
    Cell cell_;
    QString before_; // what the cell held when it was entered
    bool touched_ = false, moving_ = false;
};

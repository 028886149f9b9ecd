#pragma once

#include "controls/grid/grid_layout.h"
#include "database/result_set.h"

#include <QColor>
#include <QElapsedTimer>
#include <QWidget>
#include <functional>
#include <memory>
#include <optional>

class GridColumns;
class GridDelegate;
class GridModel;
class GridTotals;
class GridTyping;
class QContextMenuEvent;
class QKeyEvent;
class QLabel;
class QMenu;
class QMouseEvent;
class QTableView;
class TQORDatabase;
class TQORPanel;
template <class T>
class Field;

// A list that one stored procedure fills. The procedure is called with the sort order, "3 DESC,1", and the parameter
// text of the screen; its layout says which result columns are seen and how. Screens name columns by their captions
// and count rows from 1; row 0 is the selected one.
class TQORGridSQL : public QWidget {
    Q_OBJECT

public:
    explicit TQORGridSQL(QWidget* parent = nullptr);
    explicit TQORGridSQL(const char* procedure, QWidget* parent = nullptr) : TQORGridSQL(parent) {
        SetQORSQLProcedure(QString::fromLatin1(procedure));
    }
    ~TQORGridSQL() override;

    // What fills it.
    void SetQORSQLProcedure(const QString& procedure);
    void SetQORSQLParameters(const QString& parameters) { parameters_ = parameters; } // SQL literals: "'JDOE', 1"
    void RefreshSQL(); // keeps the selected row, its place and what is ticked; errors have been shown and are raised
    void RefreshSQL(const QString& parameters) {
        SetQORSQLParameters(parameters);
        RefreshSQL();
    }
    // Asks for one row alone, which these parameters find: it is shown anew at its place, or goes. False: it isn't
    // listed.
    bool RefreshRow(const QString& key, const QString& parameters);
    bool IsFilled() const { return !filledBy_.isEmpty(); }
    bool CancelGrid(); // true: it was just being filled and stops
    void Clear();
    void SetQORGridSQLDatabase(TQORDatabase& database) { database_ = &database; }
    void SetRows(ResultSet rows); // that it sorts by itself from then on; a procedure only names the layout then

    // Order: up to five columns, by their place in the result, from 1.
    void SetQORSortOrder(const QString& order);
    const QString& QORSortOrder() const { return sortOrder_; }
    bool IsSortedByColumn(const QString& caption, std::optional<Qt::SortOrder> direction = {}) const; // first of all
    void SetSortAllowed(bool allowed);
    void SetSaveCurrentSortOrder(bool save) { saveSortOrder_ = save; }

    // Rows
    int GetRowCount() const;
    int GetRow() const; // 0: none
    void SetRow(int row);
    bool IncRow();
    bool SelectRow(const QStringList& captions, const QStringList& values, bool select = true); // false: no such row
    void SaveCurrentRow(const QStringList& captions); // tell rows apart when it is filled again, instead of its layout's key
    QList<int> KeyColumns() const;                    // that do so, from 0
    int AddBlankRow();
    void DeleteRow(int row = 0);

    // Cells, as they are shown; empty without a current row. An unknown caption is a mistake of the screen and aborts.
    QString CellText(const QString& caption, int row = 0) const;
    void SetCellText(const QString& caption, const QString& value, int row = 0);
    QString CellAt(int column, int row = 0) const; // by the column's place in the result, from 1
    QString RowKey(int row = 0) const;             // the last column of every list; empty without rows
    QString GridAsString() const;                  // all texts: tells whether anything was changed

    // Tick columns hold 1 or 0. No caption: the first one.
    void SetCheckbox(const QString& caption, bool checked);
    int ColumnCheckCount(const QString& caption = {}) const;
    QStringList CheckedValues(const QString& caption, const QString& boxCaption = {}) const; // of another column
    QStringList CheckedKeys() const;

    // Cells that are typed into. A column's field is declared as on a screen and stands in the current cell; the rule
    // says in which rows:
    //     TQORNumEdit& units = lines.typed<TQORNumEdit>("Units", [this](int row) { return !isFixed(row);
    //     }).decimals(2);
    template <class T>
    Field<T> typed(const char* caption, std::function<bool(int row)> allowed = {}) {
        auto* field = new T(cellArea());
        addTyped(QString::fromLatin1(caption), field, std::move(allowed));
        return Field<T>(*field);
    }
    void SetTotals(const QStringList& captions,               // sums below their columns
                   std::function<bool(int row)> counts = {}); // of these rows only
    void EditCell(const QString& caption, int row = 0);
    bool InvalidCell(); // before a save: a cell refuses its value or has to be filled; has said why, there

    // Columns
    const GridLayout& Layout() const { return layout_; }
    void SetColumnCaption(const QString& caption, const QString& other);                        // screens still find it by its own
    void SetColumnLook(const QString& caption, const QString& domain, GridColumn::Align align); // of its texts
    void SetColumnHidden(const QString& caption, bool hidden);
    void HideNullColumns();
    void RestoreDefaults(); // of what the user may set; what the screen has set and the rows stay
    void WriteIni();
    bool EnableTempBuddy = false; // shows the columns of the outside time-sheet service

    // Look
    void SetRowColour(std::function<QColor(int row)> colour); // of a row's text; an invalid colour: the usual one
    void SetAgenda(int column = 3);                           // rows whose time in this column has passed are red
    void SetRowMenu(std::function<void(QMenu& menu)> fill) { fillRowMenu_ = std::move(fill); } // of the right click
    // Above what every list offers on its captions.
    void SetColumnMenu(std::function<void(QMenu& menu, const QString& caption)> fill) { fillColumnMenu_ = std::move(fill); }
    void SetEmptyText(const QString& text); // why nothing is listed

    void SetQORPrintOK(bool allowed) { printAllowed_ = allowed; } // on this screen
    bool MayPrint() const;                                        // by the user's rights, too
    void PrintGridClick();
    void AdvancedSortClick();
    bool ExportCSV(const QString& fileName) const; // visible columns, every value quoted

    QTableView& view() const { return *view_; }
    GridModel& model() const { return *model_; }
    QSize sizeHint() const override; // its columns in full, as far as a window may be wide

Q_SIGNALS:
    void clicked(); // another row is selected, by whatever means
    void doubleClicked();
    void sqlDone();
    void checked(int row, int column, bool on); // by the user

protected:
    bool eventFilter(QObject* object, QEvent* event) override;

private:
    virtual void nameColumns(QList<GridColumn>&) const {} // of an answer that has no layout
    QWidget* cellArea() const;
    void addTyped(const QString& caption, TQORPanel* field, std::function<bool(int row)> allowed);
    GridTyping& typing();
    int columnOf(const QString& caption) const; // aborts
    int rowOf(int row) const { return (row > 0 ? row : GetRow()) - 1; }
    int checkColumn(const QString& caption) const;
    QString question() const { return layout_.procedure + u' ' + parameters_; }
    QString command(const QString& parameters) const;
    QStringList checkedTexts(int column, const QString& boxCaption) const;
    void applyLayout();
    void readRows();
    void sortBy(int column, bool descending);
    void fillHeaderMenu(QMenu& menu, int column);
    bool keyPressed(QKeyEvent& key); // true: done
    void mouseReleased(const QMouseEvent& mouse);
    bool menuByMouse(const QContextMenuEvent& click);
    void menuByKey();
    void toggle(const QModelIndex& index);
    void copyRow();
    bool toggleInRow();
    bool goToBox(int step);
    int firstText() const;
    void findTyped(const QString& letter);
    void showSortOrder();

    GridLayout layout_;
    QString parameters_, sortOrder_, filledBy_;
    TQORDatabase* database_;
    GridModel* model_;
    QTableView* view_;
    GridDelegate* delegate_;
    std::unique_ptr<GridColumns> columns_;
    QLabel* empty_;
    GridTyping* typing_ = nullptr;
    GridTotals* totals_ = nullptr;
    std::optional<ResultSet> ownRows_;
    QList<int> nullColumns_; // hidden while they hold nothing
    QString typed_;          // to find a row
    QElapsedTimer letter_;   // since its last one
    std::function<void(QMenu&)> fillRowMenu_;
    std::function<void(QMenu&, const QString&)> fillColumnMenu_;
    QList<int> rowColumns_; // that tell rows apart
    bool printAllowed_ = true, sortAllowed_ = true, saveSortOrder_ = true, refreshing_ = false, widthsChanged_ = false, hasMaster_ = false;
};

// Forgets what the user has set for his lists; open ones follow at once.
void ResetGridSettings();

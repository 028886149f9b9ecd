/*
 * Shows a grid as printed pages in a dialog, from which all rows or the marked ones are printed or
 * the grid is exported. table() describes columns, options and texts for both the preview and the
 * printer, so the two follow the same choices. A changed option is stored first and then a new
 * table is given to the preview. The cells are read from the grid's own model when a page asks for
 * them, so grid and dialog must live as long as the pages are used.
 */
#include "controls/grid/grid.h"
#include "controls/grid/grid_dialogs.h"
#include "controls/grid/grid_model.h"
#include "controls/grid/table_printer.h"
#include "controls/long_work.h"
#include "controls/session.h"
#include "core/messages.h"
#include "database/configuration.h"
#include "database/database.h"
#include "platform/desktop.h"
#include "platform/pages/page_output.h"
#include "platform/pages/page_preview.h"
#include "platform/printer.h"

#include <QCheckBox>
#include <QDialog>
#include <QGroupBox>
#include <QListView>
#include <QPrinter>
#include <QPushButton>
#include <QRadioButton>
#include <QTableView>
#include <QVBoxLayout>

namespace {

// Kept while the program runs.
struct {
    // Portrait or landscape isn't among them: each preview chooses that anew from the shape of its
    // grid.
    bool shrinkToFit = true, lines = false, maximised = true;
} settings;

// The layout's, or that of the screen, which may be a page of the main window.
QString titleOf(const TQORGridSQL& grid) {
    QString title = grid.Layout().caption;
    // Goes outwards from the grid to the first widget with a window title; if none has one, the
    // title stays empty.
    for (const QWidget* around = &grid; around && title.isEmpty(); around = around->parentWidget()) title = around->windowTitle();
    return title;
}

class GridPreview : public QDialog {
public:
    // Landscape needs a grid more than 50 pixels wider than high: 800 by 740 is landscape, 800 by
    // 760 portrait.
    explicit GridPreview(TQORGridSQL& grid) : QDialog(grid.window()), grid_(grid), landscape_(grid.width() > grid.height() + 50) {
        setObjectName("frmGridSQLPreview");
        setWindowTitle(titleOf(grid));
        resize(900, 640);

        auto* row = new QHBoxLayout(this);
        auto* side = new QVBoxLayout;
        // Must come before the buttons are made: they get the dialog as parent through this
        // layout, and without a parent setVisible on the Export button would open it as a window
        // of its own.
        row->addLayout(side);
        row->addWidget(preview_, 1);
        const auto button = [&](const char* caption, auto onClick) {
            auto* button = new QPushButton(QString::fromLatin1(caption));
            connect(button, &QPushButton::clicked, this, onClick);
            side->addWidget(button);
            return button;
        };
        button("Close", [this] { close(); });
        button("All", [this] { print(false); });
        button("Select", [this] { print(true); });
        button("Export", [this] { exportFile(); })->setVisible(mayExport());

        auto* options = new QGroupBox("Options");
        auto* column = new QVBoxLayout(options);
        const auto option = [&](QAbstractButton* box, bool on, auto onToggle) {
            // Set before the signal is connected, so the starting value doesn't build the pages.
            box->setChecked(on);
            connect(box, &QAbstractButton::toggled, this, [this, onToggle](bool checked) {
                // Has to run before table(), which reads the value that it sets.
                onToggle(checked);
                pages_.setTable(table(false));
            });
            column->addWidget(box);
        };
        option(new QCheckBox("Shrink To &Fit"), settings.shrinkToFit, [](bool on) { settings.shrinkToFit = on; });
        // Choosing one radio button unticks the other, so this one hears of both choices and alone
        // sets landscape_. The other one needs no action of its own.
        option(new QRadioButton("&Portrait"), !landscape_, [this](bool on) { landscape_ = !on; });
        option(new QRadioButton("&Landscape"), landscape_, [](bool) {});
        option(new QCheckBox("Show &Grid Lines"), settings.lines, [](bool on) { settings.lines = on; });
        side->addWidget(options);
        side->addWidget(rows_, 1);
        showRows();

        pages_.setTable(table(false));
        preview_->setDocument(&pages_);
        if (settings.maximised) setWindowState(Qt::WindowMaximized);
    }

    // Options are stored as they are toggled, but the state of the window is taken here, when the
    // dialog goes.
    ~GridPreview() override { settings.maximised = isMaximized(); }

private:
    // By the first text of each row; Select prints the marked ones.
    void showRows() {
        // Looks for the first column that is shown and isn't a check box. If there is none it ends
        // at the last column.
        int column = 0;
        while (column < grid_.Layout().columns.size() - 1 &&
               (grid_.view().isColumnHidden(column) || grid_.Layout().columns[column].isCheckBox()))
            ++column;
        // The grid's own model, so a row marked here has the same number as in the grid.
        rows_->setModel(&grid_.model());
        rows_->setModelColumn(column);
        rows_->setSelectionMode(QAbstractItemView::ExtendedSelection);
        // Qt then measures one item for all, which matters in long lists.
        rows_->setUniformItemSizes(true);
        rows_->setFixedWidth(190);
        // GetRow() counts from 1, the model from 0.
        rows_->setCurrentIndex(grid_.model().index(grid_.GetRow() - 1, column));
    }

    PrintedTable table(bool selected) const {
        PrintedTable table{.title = windowTitle(), .shrinkToFit = settings.shrinkToFit, .lines = settings.lines, .landscape = landscape_};
        QList<int> columns;
        for (int i = 0; i < grid_.Layout().columns.size(); ++i) {
            if (grid_.view().isColumnHidden(i)) continue;
            const GridColumn& column = grid_.Layout().columns[i];
            // Leads from a printed column to its place in the layout: with column 1 of four hidden
            // it holds 0, 2, 3, and printed column 1 reads column 2.
            columns.append(i);
            table.columns.append({column.heading(), grid_.view().columnWidth(i), column.alignment()});
        }
        QModelIndexList marked;
        if (selected) marked = rows_->selectionModel()->selectedIndexes();
        // The selection comes in no promised order; sorted, the rows are printed as they stand in
        // the list.
        std::sort(marked.begin(), marked.end());
        table.rows = selected ? int(marked.size()) : grid_.GetRowCount();
        // Called after this method has returned, so marked and columns are copied into it. The
        // indexes are plain ones: the model's rows must not change while they are in use.
        table.text = [this, selected, marked, columns](int row, int column) {
            const QString text = grid_.model().text(selected ? marked[row].row() : row, columns[column]);
            if (!grid_.Layout().columns[columns[column]].isCheckBox()) return text;
            // A ticked box is printed as X, any other content of such a column as nothing.
            return text == "1" ? "X" : QString();
        };
        return table;
    }

    static bool mayExport() { return fieldSession().mayExportLists(); }

    void print(bool selected) {
        // Pages of their own, so that printing the marked rows leaves the preview as it is.
        TablePages pages;
        pages.setTable(table(selected));
        QPrinter printer(usualPrinter(), QPrinter::HighResolution);
        if (!choosePrinter(printer, pages.pageCount(), mayExport())) return;
        LongWork work("Printing", pages.pageCount());
        if (!printPages(pages, printer, [&work] { return work.Step(); })) showError("The list could not be printed.");
    }

    void exportFile() {
        const QString file =
            chooseSaveFile(this, "Export Grid to a CSV File", GetReadWritePathConfigUserDSN(db1), "CSV files (*.csv);;All Files (*)");
        // An empty name means that no file was chosen, which is no error.
        if (!file.isEmpty() && !grid_.ExportCSV(file)) showError(QString("Unable to write the file %1").arg(file));
    }

    TQORGridSQL& grid_;
    bool landscape_;
    TablePages pages_;
    // Made without a parent; the layouts in the constructor hand this and the list of rows to the
    // dialog, which deletes them.
    PagePreview* preview_ = new PagePreview;
    QListView* rows_ = new QListView;
};

} // namespace

// Returns when the dialog is closed; its destructor then keeps the state of the window for the
// next preview.
void showGridPreview(TQORGridSQL& grid) { GridPreview(grid).exec(); }

/*
 * Runs SQL queries that are stored in the table CustomQueries and shows their results as a file in
 * another program. TfrmselQuery lists the queries, offers administrators the commands to change
 * them, and opens TfrmQueryAE for a single one. To execute, it reads the stored text and passes it
 * to CustomQuery(), which has CustomQueryText() lay out the result, replaces the output file and
 * opens it. The last selected query and the meaning of a double click are kept in two variables
 * until the program ends.
 */
#include "admin/custom_queries.h"

#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/memo.h"
#include "controls/fields/text_edit.h"
#include "controls/grid/grid.h"
#include "controls/widgets/side_menu.h"
#include "core/dates.h"
#include "core/files.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/sql.h"
#include "core/text.h"
#include "database/configuration.h"
#include "database/database.h"
#include "database/exports.h"
#include "database/logs.h"
#include "platform/desktop.h"
#include "platform/run_program.h"
#include "screens/forms/dialog_form.h"
#include "screens/records/record_save.h"
#include "screens/session/user.h"
#include "screens/wait_cursor.h"

#include <QAction>
#include <QKeyEvent>
#include <QRadioButton>
#include <QTableView>

// Without headers, the text is just the rows of one result. The other formats begin with title and
// time, and then write every result set of the query with its column names and padded columns.
QString CustomQueryText(const QString& title, const QString& query, TCustomQueryFormat format) {
    const QString lineEnd = "\r\n";
    QString text;
    if (format == TCustomQueryFormat::PlainTextNoHeaders) {
        const ResultSet set = db1.Query(query);
        for (int row = 0; row < set.rowCount(); ++row) text += set.joined(row, {}) + lineEnd;
        return text;
    }
    text = title + " - " + DateTimeText(QDateTime::currentDateTime()) + lineEnd + lineEnd;
    for (const ResultSet& set : db1.QueryAll(query)) {
        // Used for measuring and for writing, so that the widths fit the text as converted for a
        // spreadsheet.
        const auto valueOf = [&](int row, int column) {
            return format == TCustomQueryFormat::Excel ? SpreadsheetText(set.value(row, column)) : set.value(row, column);
        };
        // Each column is as wide as its longest text, name included: "ID" above 7 and 1042 gives
        // 4, and the 7 is followed by three blanks.
        std::vector<qsizetype> widths;
        for (int column = 0; column < set.columnCount(); ++column) {
            qsizetype width = set.column(column).name.size();
            for (int row = 0; row < set.rowCount(); ++row) width = std::max(width, valueOf(row, column).size());
            widths.push_back(width);
        }
        // Row -1 stands for the column names, which so get the same padding as the values.
        for (int row = -1; row < set.rowCount(); ++row) {
            for (int column = 0; column < set.columnCount(); ++column) {
                QString value = row < 0 ? set.column(column).name : valueOf(row, column);
                // Each sign is replaced by exactly one blank, so the widths measured above still
                // hold.
                for (QChar& c : value)
                    if (c < u' ') c = u' '; // a row stays one line, and a value in its column
                text += u'\t' + value.leftJustified(widths[column]);
            }
            text += lineEnd;
        }
    }
    return text;
}

// All queries write to the same file, so each run replaces the result of the one before. That
// fails while another program holds the file, and then nothing is opened.
void CustomQuery(const QString& title, const QString& query, TCustomQueryFormat format) {
    static const QString name = "CustomQuery.txt";
    const QString path = GetReadWritePathConfigUserDSN(db1) + name;
    {
        // The inner block ends the wait cursor before another program is started.
        const WaitCursor wait;
        const QString text = CustomQueryText(title, query, format);
        const QByteArray content = format == TCustomQueryFormat::Excel ? SpreadsheetFile(text) : text.toUtf8();
        // ReplaceFile() returns the reason of a failure, and an empty text if the file was
        // written.
        if (const QString reason = ReplaceFile(path, content); !reason.isEmpty())
            return showError(QString("The Custom Query output file ('%1') is busy.\n\n"
                                     "Please close any external programs (such as Excel or Notepad) that\n"
                                     "might be using this file before trying to run a query.\n\n"
                                     "You may want to save the results of these programs into a different file\n"
                                     "on your hard disk before continuing with another query.\n\n%2")
                                 .arg(name, reason));
    }
    // Without a spreadsheet program, an Excel result is opened like the others by whatever the
    // system has for the file. If that fails too, the user at least learns where it is.
    if (const QString spreadsheet = spreadsheetProgram(); format == TCustomQueryFormat::Excel && !spreadsheet.isEmpty())
        RunProgram(spreadsheet, {path});
    else if (!openFile(path))
        inform(QString("No program was found that shows the result. It is in the file\n\n%1").arg(path));
}

namespace {

const QString deletedMeanwhile = "This query no longer exists. Another user may have deleted it.";

// Serves new and stored queries alike; a negative number means that there is no row yet. After an
// insert the number becomes that of the new row, so the caller can select it.
class TfrmQueryAE : public TBaseOKCancelForm {
    TQORxEdit& qoredesc = field<TQORxEdit>("qoredesc", "Description", "QueryDescription").required().wide();
    TQORxMemo& qormsql = field<TQORxMemo>("qormsql", "SQL", "TheQuery").required().lines(0).wide().refuses([this] { return tooLong(); });
    TQORCheckbox& qorcbpublic = field<TQORCheckbox>("qorcbpublic", "&Public", "IsPublic").left();
    TQORCombo& pdcbQueryFormat = field<TQORCombo>("pdcbQueryFormat", "&Format", "Format").codes("CodeQueryFormat").required().right();

public:
    explicit TfrmQueryAE(int queryID) : TBaseOKCancelForm("UT11"), FQueryID(queryID) {
        setTable("CustomQueries");
        qormsql.A_QORSecret = true; // it is stored as it was typed, and leaves no row in the audit
        resize(760, 460);
    }
    int QueryID() const { return FQueryID; } // of a new one once it is saved

protected:
    void FormCreate() override {
        FCheckForChanges = true;
        // A new query only gets the default format; a stored one fills all its fields from its
        // row.
        if (FQueryID < 0)
            pdcbQueryFormat.SelectDefault();
        else
            GetFields(SelectStatement(table(), QString("query_id=%1").arg(FQueryID)));
    }

    void FormShow() override {
        setWindowTitle(FQueryID < 0 ? "Add a Custom Query" : "Edit a Custom Query");
        qormsql.SetMaxLength(0); // other notes are cut; a query would ask something else then
    }

    void bSaveClick() override {
        if (!InitializeSaveVariables() || MissingRequired()) return;
        // Logging is off as long as quiet lives. The destructor puts the old value back on each
        // way out, be it the early return, an exception or the normal end.
        struct WithoutAudit {
            QString before = std::exchange(SERVER_ADMIN_LOGGING, {});
            ~WithoutAudit() { SERVER_ADMIN_LOGGING = before; }
        } quiet;
        // The query text goes in as a parameter, so quotes in it need no doubling. The identity
        // has to be asked for right after the insert, before another statement can change it.
        if (FQueryID < 0) {
            db1.ExecuteWith("INSERT INTO CustomQueries (QueryDescription, TheQuery, IsPublic, UseExcel, "
                            "Format) VALUES (?, ?, ?, 0, ?)",
                            {qoredesc.GetEditText(), qormsql.GetEditText(), SQLBit(qorcbpublic.GetChecked()), pdcbQueryFormat.GetCDCode()});
            FQueryID = QORStrToInt(db1.GetIdentity());
        } else if (!PutFields(false, {{"query_id", QString::number(FQueryID), true}}, *this)) {
            return;
        }
        // Reached only when the row is stored; a failed update has returned before and leaves the
        // form open.
        TBaseOKCancelForm::bSaveClick();
    }

private:
    // The box counts a line break as one sign, but two are stored. A text of 7990 signs with 19
    // line breaks comes to 8009 and is refused, although the box shows fewer than 8000.
    QString tooLong() const {
        const QString query = qormsql.GetEditText();
        const qsizetype length = query.size() + query.count(u'\n'); // a line is stored with two signs at its end
        return length <= 8000 ? QString() : QString("This query has %1 characters. Only 8000 can be stored.").arg(length);
    }

    int FQueryID; // negative: a new one
};

// What the user chose last, for the next time within this run.
QString previousQuery;
bool doubleClickEdits = false;

class TfrmselQuery : public TBaseOKCancelForm {
public:
    TfrmselQuery() : TBaseOKCancelForm("UT12") { resize(880, 500); }

protected:
    void FormCreating() override {
        grid = &widget("viewGridSQL", new TQORGridSQL("GRID_CUSTOMQUERIES"));
        rbDoubleClickExecute = &widget("rbDoubleClickExecute", new QRadioButton("Double Click to Execu&te"));
        rbDoubleClickEdit = &widget("rbDoubleClickEdit", new QRadioButton("Double Clic&k to Edit"));

        // Calls the scroll form directly and so passes by anything TBaseOKCancelForm might do at
        // this point. The widgets are made before it, the menu entries after it.
        TBaseScrollForm::FormCreating();
        menu().addGap();
        mnuAdd = menu().addItem("&Add", [this] { edit(-1); });
        // Another user may have deleted the query since the list was read, so it is looked up
        // before the form opens.
        mnuEdit = menu().addItem("&Edit", [this] {
            if (isThere()) edit(QORStrToInt(selected()));
        });
        mnuDelete = menu().addItem("Delete...", [this] { remove(); });
        menu().addGap();
        mnuExecute = menu().addItem("Execute &Query", [this] { execute(); });

        for (QAction* action : {mnuAdd, mnuEdit, mnuDelete}) action->setVisible(User.IsAdministrator);
        rbDoubleClickEdit->setVisible(User.IsAdministrator);
        // Other users do not see the choice; for them a double click executes, whatever was
        // remembered.
        rbDoubleClickExecute->setVisible(User.IsAdministrator);
        (doubleClickEdits && User.IsAdministrator ? rbDoubleClickEdit : rbDoubleClickExecute)->setChecked(true);
        // The menu action is triggered instead of calling its method, because a disabled action
        // ignores that: without a selected query, a double click does nothing.
        connect(grid, &TQORGridSQL::doubleClicked, this,
                handler([this] { (rbDoubleClickEdit->isChecked() ? mnuEdit : mnuExecute)->trigger(); }));
        // Comes last, as it enables the actions created above, and returns to the query used
        // before.
        refresh(previousQuery);
    }

    void FormShow() override { grid->view().setFocus(); }

    bool FormCloseQuery() override {
        // Has to be read while the grid still exists; the next window starts from these two
        // values.
        previousQuery = selected();
        doubleClickEdits = rbDoubleClickEdit->isChecked();
        return true;
    }

    // F9 also goes through the action and so has no effect while it is disabled.
    bool FormKeyDown(QKeyEvent& key) override {
        if (key.key() != Qt::Key_F9) return TBaseScrollForm::FormKeyDown(key);
        mnuExecute->trigger();
        return true;
    }

private:
    // Empty when no row is selected, which enable() relies on.
    QString selected() const { return grid->CellText("Query ID"); }

    void enable() {
        const bool any = !selected().isEmpty();
        for (QAction* action : {mnuEdit, mnuDelete, mnuExecute}) action->setEnabled(any);
    }

    // With an empty argument no particular row is looked for. The actions are set last because
    // they depend on the row that is selected after the list was read again.
    void refresh(const QString& query) {
        grid->RefreshSQL(QuotedStr(User.ID));
        if (!query.isEmpty()) grid->SelectRow({"Query ID"}, {query});
        enable();
    }

    void edit(int query) {
        TfrmQueryAE form(query);
        // After adding, QueryID() is the number of the new row, so the list comes back with it
        // selected.
        if (form.ShowModal() == Accepted) refresh(QString::number(form.QueryID()));
    }

    void remove() {
        if (!confirm(QString("Delete query \"%1\" ?").arg(grid->CellText("Description")))) return;
        // No look-up is needed before: if the query is already gone, the statement deletes nothing
        // and the new list shows that.
        db1.Execute(QString("DELETE FROM customqueries where query_id = ") + QuotedStr(selected()));
        refresh({});
    }

    // If the query is gone, the list is read again as well, so the user does not keep choosing a
    // row that no longer exists.
    bool isThere() {
        if (db1.DoesTableRowExist("CustomQueries", QString("Query_ID = ") + QuotedStr(selected()))) return true;
        showError(deletedMeanwhile);
        refresh({});
        return false;
    }

    void execute() {
        if (!isThere()) return;
        // Text and format come from the table and not from the list, so a change saved by another
        // user in the meantime counts.
        const ResultSet query = db1.Query(QString("select TheQuery, Format from CustomQueries where Query_ID = ") + QuotedStr(selected()));
        // 0 stands for plain text; any other number is taken as a TCustomQueryFormat as it is, so
        // the codes offered in the edit form and the values of that type must agree.
        const int format = QORStrToInt(query.value(0, 1));
        CustomQuery(grid->CellText("Description"), query.value(0, 0),
                    format == 0 ? TCustomQueryFormat::PlainText : TCustomQueryFormat(format));
    }

    // These pointers have no value until FormCreating() sets them, so nothing may use them
    // earlier.
    TQORGridSQL* grid;
    QRadioButton *rbDoubleClickEdit, *rbDoubleClickExecute;
    QAction *mnuAdd, *mnuEdit, *mnuDelete, *mnuExecute;
};

} // namespace

void ShowCustomQueryForm() {
    TfrmselQuery form;
    form.ShowModal();
}

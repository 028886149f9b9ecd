/*
 * Shows the hot list, puts employees on it and takes them off. RegisterHotList registers a single
 * opener that goes by the request: without an owner the list opens, with the detail REMOVE the
 * owner is taken off, and otherwise a modal dialog asks for date and comment. Being on the list is
 * kept as Hotdate and HotComment in EmployeeMaster. Dialog and removal write these columns first
 * and then tell recordChanges, and the list has asked through ShowChangesOf for news of that
 * table.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/house_style.h"
#include "controls/widgets/side_menu.h"
#include "core/dates.h"
#include "core/handler.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "database/record_facts.h"
#include "employees/row_actions.h"
#include "screens/forms/dialog_form.h"
#include "screens/forms/list_form.h"
#include "screens/history/new_entry.h"
#include "screens/openers.h"
#include "screens/records/record_actions.h"
#include "screens/records/record_changes.h"
#include "screens/records/record_context.h"

#include <QAction>
#include <QGroupBox>
#include <QLabel>
#include <QTableView>

namespace {

const QString listKey = "HOTLIST";

// Employees that the recruiters want to place soon.
class TfrmViewHotList : public TBaseViewGridForm {
public:
    TfrmViewHotList() : TBaseViewGridForm("UT01") { setWindowTitle("Hot List"); }
    QString Key() const override { return listKey; }

private:
    void mnuRefreshClick() override {
        TBaseViewGridForm::mnuRefreshClick();
        ShowCount("employee on the hot list", "employees on the hot list");
    }

    void FormCreate() override {
        viewGridSQL().SetQORSQLProcedure("GRID_LOOKUP_HOTLIST");
        viewGridSQL().SetQORSQLParameters(QuotedStr("!1"));
        // The label only informs; the removal itself doesn't happen on this screen.
        if (db1.Config(Key::RemoveHotOnAssign))
            widget("lblNote", new QLabel("Assigned employees are automatically removed from the hotlist."));
        ShowChangesOf("EmployeeMaster OrderAssignment"); // who gets work leaves it
        SetRowActions([this](QMenu& menu) {
            // The key is handed over as a function, so it is read when that is called and not
            // fixed while the menu is filled.
            AddRecordActions(menu, TQORContext::Employee, [this] { return RowKey(); });
            // Without a current row there is no status to read and no payroll history to look up,
            // so the greying is skipped.
            if (viewGridSQL().GetRow()) GreyEmployeeActions(menu, viewGridSQL().CellText("Status"), EmployeeHasPayrollHistory(RowKey()));
        });
    }

    void FormShow() override {
        mnuRefreshClick();
        viewGridSQL().view().setFocus();
    }

    void mnuSelectClick() override {
        if (const QString id = RowKey(); !id.isEmpty()) OpenMaster(TQORContext::Employee, id);
    }
};

// Begins with a blank, so that it can be appended directly to a statement.
QString whereEmployee(const QString& id) { return QString(" WHERE EMPLOYEE_ID = ") + QuotedStr(id); }

void removeFromHotList(const QString& id) {
    // The employee's record stays; only the two hot list columns are emptied. The notice follows
    // the update, so whoever reads again because of it finds the new state.
    db1.Execute(QString("UPDATE EmployeeMaster SET Hotdate = NULL, HotComment = NULL") + whereEmployee(id));
    recordChanges.Tell("EmployeeMaster", id);
}

// Puts one employee on the list, and a note into his history.
class TfrmHotList : public TBaseOKCancelForm {
public:
    explicit TfrmHotList(const QString& employeeID) : TBaseOKCancelForm("HL01"), id_(employeeID) { FCheckForChanges = true; }

private:
    const QString id_;
    TQORxDate& pdmeHotDate = field<TQORxDate>("pdmeHotDate", "Hot Date").required();
    TQORxEdit& hotreason = field<TQORxEdit>("hotreason", "Comment").length(50);
    QLabel& lblLastHot = widget("lblLastHot", new QLabel);
    QLabel& lblInactive =
        widget("lblInactive", new QLabel("Inactive employees can't be added to the hot list. Please activate employee and try again."));

    QGroupBox& historyGroup = group("History");
    TQORCheckbox& pdckHistory = field<TQORCheckbox>("pdckHistory", "Add to History").onChange([this] { historyChanged(); });
    TQORCombo& pdcbEvent = field<TQORCombo>("pdcbEvent", "Event").codes("IO_HistoryEvent").keyType("EM");
    TQORCombo& pdcbMethod = field<TQORCombo>("pdcbMethod", "Method").codes("IO_HistoryMethod");

    void FormShow() override {
        setWindowTitle(QString("Add %1 to Hot List").arg(EmployeeName(id_)));
        // cell() fetches by position: 0 is the status, 1 the date as month/day/year text, 2 the
        // comment without trailing blanks.
        const ResultSet row = db1.Query(
            QString("SELECT Status, CONVERT(VARCHAR(15), Hotdate, 101), RTRIM(HotComment) FROM EmployeeMaster") + whereEmployee(id_));
        // If no row came back, each cell reads as empty, which then counts as a first time and as
        // a status other than "1".
        const auto cell = [&row](int column) { return row.isEmpty() ? QString() : row.value(0, column); };
        lblLastHot.setText(cell(1).isEmpty() ? "First time in Hot List" : QString("Last Hot Info: [%1] - %2").arg(cell(1), cell(2)));
        // Both must hold: with the setting off, an employee of another status can be added too.
        const bool refused = cell(0) != "1" && db1.Config(Key::HotListFilterInactive);
        lblInactive.setVisible(refused);
        lblInactive.setStyleSheet(QString("color: %1").arg(house::missing.name()));
        menu().SaveMenu()->setEnabled(!refused && MaySave());

        // Emptying comes first, because it would wipe out the defaults loaded below.
        for (TQORPanel* field : fields()) field->LoadNothing();
        pdmeHotDate.Load(DateText(QDate::currentDate()));
        pdckHistory.Load(SQLBit(db1.Config(Key::AddHotlistToHistory)));
        historyChanged();
        // Comes last, since historyChanged() may just have moved the focus to the event.
        hotreason.FocusEdit();
    }

    void historyChanged() {
        for (TQORCombo* code : {&pdcbEvent, &pdcbMethod}) {
            // Enabled and required go together, so that no code is demanded from a combo the user
            // can't reach.
            code->SetEn(pdckHistory.GetChecked());
            code->SetRequired(pdckHistory.GetChecked());
        }
        if (pdckHistory.GetChecked()) pdcbEvent.FocusEdit();
    }

    void bSaveClick() override {
        // Returning here skips the base's bSaveClick(), and nothing has been written yet.
        if (!InitializeSaveVariables() || MissingRequired()) return;
        // GetSQLText() gives text ready for SQL, so only the ID is quoted here. Both values go in
        // with one arg() call, so a "%1" typed into the comment isn't replaced.
        db1.Execute(
            QString("UPDATE EmployeeMaster SET hotdate = %1, hotComment = %2").arg(pdmeHotDate.GetSQLText(), hotreason.GetSQLText()) +
            whereEmployee(id_));
        if (pdckHistory.GetChecked()) runHandler([this] { addHistory(); }); // without it he is on the list all the same
        recordChanges.Tell("EmployeeMaster", id_, this);
        TBaseOKCancelForm::bSaveClick();
    }

    void addHistory() {
        // The history takes what the fields show, not their SQL text: the comment "Welder" ends up
        // as the date in brackets followed by "-Welder".
        NewEntry entry{.comment = QString("(%1)-%2").arg(pdmeHotDate.GetEditText(), hotreason.GetEditText()),
                       .event = pdcbEvent.GetCDCode(),
                       .method = pdcbMethod.GetCDCode()};
        entry.links[TQORContext::Employee] = id_;
        entry.Insert();
    }
};

} // namespace

void RegisterHotList() {
    RegisterOpener(listKey, [](const Opening& opening) {
        // The order matters: looking at the list needs no right here, while removing and adding
        // are reached only after both the right to change employees and the branch check.
        if (opening.owner.isEmpty())
            ShowScreen<TfrmViewHotList>(listKey);
        else if (!MayChangeEmployees())
            inform("You may see the hot list, but not change it.");
        else if (!CheckBranchSecurity("EM", opening.owner))
            return;
        else if (opening.detail == "REMOVE")
            removeFromHotList(opening.owner);
        else
            TfrmHotList(opening.owner).ShowModal();
    });
}

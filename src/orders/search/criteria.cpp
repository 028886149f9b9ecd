/*
 * Lets the user edit which orders a saved search finds, and on saving runs the search again if
 * GroupsAreChoices agrees. Both kinds of criteria are rows of OrderSearchCriteria: type 'Q' for
 * the fixed questions, type 'A' for the list. load fills the questions from their rows and
 * storeQuickCriteria writes them back as a whole on saving, while Store writes one criterion of
 * the list in its own transaction. EditOrderSearch holds a lock on the search for as long as the
 * dialog is open.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/key_edit.h"
#include "core/dates.h"
#include "core/messages.h"
#include "core/questions.h"
#include "core/sql.h"
#include "core/text.h"
#include "criteria/criteria_list.h"
#include "database/row_lock.h"
#include "orders/search/search.h"
#include "screens/lists/record_picks.h"
#include "screens/openers.h"
#include "screens/wait_cursor.h"

#include <QGroupBox>

namespace {

// Which orders a saved search finds: the usual questions here, and whatever else is asked for in a list.
class TfrmOrderSearchCriteria : public CriteriaList {
public:
    explicit TfrmOrderSearchCriteria(const QString& search)
        : CriteriaList("OS03",
                       {"OrderSearchCriteria", "SearchKey = " + QuotedStr(search) + " AND Criteria_Type = 'A'", "OS04", "for this search"}),
          search_(QuotedStr(search)), key_(search) {}

private:
    // Saved as Column_ID, running from 1 to 5, so a new question goes at the end and none changes
    // its place.
    enum { Created = 1, Status, Type, Branch, Customer }; // columns that searches know by these numbers

    QGroupBox& orders = group("Orders");
    TQORxDate& pdedStartDate = field<TQORxDate>("pdedStartDate", "Orders Created Between").required().left();
    TQORxDate& pdedEndDate = field<TQORxDate>("pdedEndDate", "and").required().right();
    TQORxEditKey& pdeCustomerID = field<TQORxEditKey>("pdeCustomerID", "Customer ID")
                                      .keyOf("CUSTOMERMASTER")
                                      .length(8)
                                      .wide()
                                      .lookup([this] { LookUpCustomer(pdeCustomerID); })
                                      .jump([this] { OpenScreen({.screen = "CM02", .record = pdeCustomerID.GetEditText()}); });
    QGroupBox& statusGroup = group("Order Status");
    TQORCheckbox& pdckUnfilled = field<TQORCheckbox>("pdckUnfilled", "Unfilled").wide();
    TQORCheckbox& pdckActive = field<TQORCheckbox>("pdckActive", "Active").beside();
    TQORCheckbox& pdckInquiry = field<TQORCheckbox>("pdckInquiry", "Inquiry").beside();
    TQORCheckbox& pdckClosed = field<TQORCheckbox>("pdckClosed", "Closed").beside();
    QGroupBox& typeGroup = group("Order Types");
    TQORRadioButton& rbAllTypes = field<TQORRadioButton>("rbAllTypes", "All", "Types").wide();
    TQORRadioButton& rbTempOnly = field<TQORRadioButton>("rbTempOnly", "Temp Orders Only", "Types").beside();
    TQORRadioButton& rbCareerOnly = field<TQORRadioButton>("rbCareerOnly", "Career Orders Only", "Types").beside();
    QGroupBox& branchGroup = group("Branch");
    TQORRadioButton& rbAll = field<TQORRadioButton>("rbAll", "All", "Branches").wide().onChange([this] { follow(); });
    TQORRadioButton& rbSpecific = field<TQORRadioButton>("rbSpecific", "Specific", "Branches").beside().onChange([this] { follow(); });
    TQORCombo& pdcbBranch = field<TQORCombo>("pdcbBranch", "").codes("cfg_branchProfile").beside();
    QGroupBox& advancedGroup = group("Advanced Criteria");

    // search_ is quoted for use in SQL, key_ is the plain key that RunOrderSearch takes.
    const QString search_, key_;
    // The codes carry their quotes, so they can be joined for an IN list and found again in the
    // stored text by show.
    const std::pair<TQORCheckbox&, const char*> states_[4] = {
        {pdckUnfilled, "'1'"}, {pdckActive, "'2'"}, {pdckInquiry, "'3'"}, {pdckClosed, "'4'"}};

    void FormCreate() override {
        columns = OfferedColumns(searchedOrders, "SELECT * FROM OSColumn ORDER BY Category, Label, ColumnKey");
        viewGridSQL().SetQORSQLProcedure("GRID_vwOrderSearchCriteriaAdvanced");
        viewGridSQL().SetQORSQLParameters(search_);
        viewGridSQL().SetColumnCaption("Condition Text", "Condition");
    }
    void FormShow() override {
        load();
        resize(1020, 620); // as wide as its questions, which stand side by side
        pdedStartDate.FocusEdit();
    }
    void mnuRefreshClick() override {
        // Reading again drops unsaved answers, hence the prompt first.
        if (RefreshPrompt()) load();
    }
    void follow() { pdcbBranch.SetEn(rbSpecific.GetChecked()); }

    // --- The usual questions

    void load() {
        // The defaults come first, because "All" is never stored: a missing Type or Branch row
        // means all of them.
        ClearFields();
        rbAllTypes.SetChecked(true);
        rbAll.SetChecked(true);
        const ResultSet rows =
            db1.Query("SELECT Column_ID, DataValue FROM OrderSearchCriteria WHERE SearchKey = " + search_ + " AND Criteria_Type = 'Q'");
        for (int row = 0; row < rows.rowCount(); ++row) show(QORStrToInt(rows.value(row, 0)), rows.value(row, 1));
        // No usable start date, as in a search without criteria yet, gives the last 365 days up to
        // today.
        if (!pdedStartDate.GetDate().isValid()) {
            pdedStartDate.SetDate(QDate::currentDate().addDays(-365));
            pdedEndDate.SetDate(QDate::currentDate());
        }
        if (chosenStates().isEmpty())
            for (TQORCheckbox* usual : {&pdckUnfilled, &pdckActive}) usual->SetChecked(true);
        // Has to follow the filling above, so that loaded values do not count as changes by the
        // user.
        ClearChanges(); // Esc brings them back
        ShowCriteria();
    }

    // Reads what storeQuickCriteria wrote; a column number it does not know is ignored.
    void show(int column, const QString& value) {
        switch (column) {
        case Created: {
            const ValueRange range = ParseDataValue(value);
            pdedStartDate.SetDate(QORStrToDate(range.first));
            pdedEndDate.SetDate(QORStrToDate(range.second));
            break;
        }
        case Status:
            for (const auto& [box, code] : states_) box.SetChecked(value.contains(code));
            break;
        // Only T and C are stored, so whatever is not T is career.
        case Type: (value == "T" ? rbTempOnly : rbCareerOnly).SetChecked(true); break;
        case Branch:
            rbSpecific.SetChecked(true);
            pdcbBranch.Load(value); // also one that was closed since
            break;
        case Customer: pdeCustomerID.Load(value); break;
        }
    }

    QStringList chosenStates() const {
        QStringList codes;
        for (const auto& [box, code] : states_)
            if (box.GetChecked()) codes += code;
        return codes;
    }

    bool refuses() {
        // Reject's result is dropped by the comma, and true is what returns.
        if (!pdedStartDate.GetDate().isValid() || !pdedEndDate.GetDate().isValid())
            return pdedStartDate.Reject("Please enter a date range in which the orders were created"), true;
        if (pdedEndDate.RefusesToEndBefore(pdedStartDate.GetDate())) return true;
        if (chosenStates().isEmpty()) return pdckUnfilled.Reject("Please select at least one order status"), true;
        // Passes when branches are not restricted or one is chosen; only Specific without a branch
        // is left.
        if (!rbSpecific.GetChecked() || !pdcbBranch.GetCDCode().isEmpty()) return false;
        return pdcbBranch.Reject("Please select a branch"), true;
    }

    // Replaces the 'Q' rows as a whole, in a single batch, so a question that no longer applies
    // simply gets no row.
    void storeQuickCriteria() {
        QString statements = "DELETE FROM OrderSearchCriteria WHERE SearchKey = " + search_ + " AND Criteria_Type = 'Q'";
        // At most five rows, numbered 0 to 4, which keeps them below the 21 at which Store begins.
        int sequence = 0;
        const auto ask = [&](int column, const char* condition, const QString& value) {
            statements += QString(" INSERT INTO OrderSearchCriteria (SearchKey, Sequence, Column_ID, Criteria_Type, "
                                  "Group_Number, Condition, DataValue) VALUES (%1, %2, %3, 'Q', 0, %4, %5)")
                              .arg(search_, QString::number(sequence++), QString::number(column), QuotedStr(condition), QuotedStr(value));
        };
        // The end runs to 23:59:59, so that orders created during the last day are found too. The
        // @ separates the two ends for ParseDataValue.
        ask(Created, "BETWEEN", DateText(pdedStartDate.GetDate()) + " 00:00:00.000@" + DateText(pdedEndDate.GetDate()) + " 23:59:59");
        // Unfilled and Active give ('1','2').
        ask(Status, "IN", '(' + chosenStates().join(',') + ')');
        if (!rbAllTypes.GetChecked()) ask(Type, "=", rbTempOnly.GetChecked() ? "T" : "C");
        if (rbSpecific.GetChecked()) ask(Branch, "=", pdcbBranch.GetCDCode());
        if (pdeCustomerID.HasValue()) ask(Customer, "=", pdeCustomerID.GetEditText());
        Transaction transaction;
        db1.Execute(statements);
        transaction.commit();
    }

    // --- All of them

    // An edited criterion goes to the end of its group. Numbers below 21 belong to the usual questions.
    void Store(const SearchColumn& column, const Criterion& criterion, bool isNew) override {
        // Removal and insertion share a transaction, so an edited criterion is not lost between
        // them.
        Transaction transaction;
        if (!isNew) db1.Execute("DELETE FROM OrderSearchCriteria WHERE " + ThisRow());
        // MAX runs over both types: with questions up to 4 the first criterion gets 25 and the
        // next 46. Without rows the aggregate still returns one row, and ISNULL makes the number
        // 21.
        db1.Execute(QString("INSERT INTO OrderSearchCriteria (SearchKey, Sequence, Column_ID, Criteria_Type, "
                            "Group_Number, Condition, DataValue) SELECT %1, ISNULL(MAX(Sequence), 0) + 21, %2, 'A', "
                            "%3, %4, %5 FROM OrderSearchCriteria WHERE SearchKey = %1")
                        .arg(search_, QString::number(column.key), QString::number(criterion.group), QuotedStr(criterion.condition),
                             QuotedStr(criterion.value)));
        transaction.commit();
    }

    void Save() override {
        if (!InitializeSaveVariables() || refuses()) return;
        // Written before the search runs, since RunOrderSearch is given just the key.
        storeQuickCriteria();
        if (GroupsAreChoices()) {
            const WaitCursor wait;
            RunOrderSearch(key_);
        }
        setResult(Accepted);
        close();
    }
};

} // namespace

bool EditOrderSearch(const QString& search) {
    if (g_wq.NewWindow() < 0) return false;
    // Lives until the function returns, so it covers the whole time of the modal dialog. True
    // comes back only after a save, and is what tells the results screen to read its rows again.
    RowLock lock; // its criteria are replaced as a whole
    if (lock.Take("OrderSearches", search)) return TfrmOrderSearchCriteria(search).ShowModal() == QDialog::Accepted;
    inform(lock.HolderName() + " is changing the criteria of this order search. Use Refresh a little later.");
    return false;
}

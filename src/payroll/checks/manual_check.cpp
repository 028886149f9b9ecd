/*
 * Lets a user enter a check that was written by hand and stores it as payroll history. Three lists
 * collect earnings, taxes and deductions in memory; each change reports back to the form, which
 * refreshes the totals and locks the branch while there are earnings. On saving, the form checks
 * the entries and writes header, lines and register entries in one transaction, tied together by
 * the key of the new PRHist row. Only after the commit is the batch offered to the general ledger,
 * so a failure there leaves the check in place.
 */
#include "payroll/checks/manual_check.h"

#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/number_edit.h"
#include "controls/grid/grid.h"
#include "core/domains.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/sql.h"
#include "core/text_parts.h"
#include "database/code_texts.h"
#include "database/configuration.h"
#include "payroll/checks/header.h"
#include "payroll/checks/lines.h"
#include "screens/forms/dialog_form.h"
#include "screens/records/record_changes.h"
#include "screens/records/record_context.h"
#include "screens/session/user.h"
#include "screens/wait_cursor.h"

#include <QPushButton>

namespace {

// The lines of one kind on the new check.
class CheckLines : public FormPart {
public:
    using Edit = std::function<bool(CheckLine& line)>;
    // The handlers keep this, so the object must stay where it is built. The parameter edit hides
    // the method of the same name, hence this->edit for Add, whose row 0 stands for a new line.
    CheckLines(FormFields& form, const char* name, const char* procedure, Edit edit, std::function<void()> onChange)
        : FormPart(form), list_(form.widget(("viewGridSQL" + QByteArray(name)).constData(), new TQORGridSQL(procedure))),
          add(button(form, "Add", name, "Add...", [this] { this->edit({}, 0); })),
          ofRow_{&button(form, "Edit", name, "Edit", [this] { editRow(); }), &button(form, "Delete", name, "Delete", [this] { remove(); })},
          edit_(std::move(edit)), changed_(std::move(onChange)) {
        // Row n of the grid is lines_[n - 1]. Sorting would break that match, and an edit or
        // delete would hit another line.
        list_.SetSortAllowed(false);
        list_.SetEmptyText("Add enters the first line");
        enable();
        QObject::connect(&list_, &TQORGridSQL::doubleClicked, &list_, handler([this] { editRow(); }));
    }

    const QList<CheckLine>& Lines() const { return lines_; }
    // A new check starts without lines, so having one is a change, and removing the last one
    // undoes it.
    bool Changed() const override { return !lines_.isEmpty(); }

    Currency Total() const { // that the employee gets, or gives
        Currency sum;
        // What the employer bears (M) is left out, and an amount that can't be read counts as
        // zero. Lines of 50 for E and 30 for M give 50.
        for (const CheckLine& line : lines_)
            if (line.value("Responsible") != "M") sum += PlainCurrency(line.value("Amount")).value_or(Currency{});
        return sum;
    }

private:
    template <class F>
    static QPushButton& button(FormFields& form, const char* verb, const char* name, const char* caption, F click) {
        // Verb and list name make the widget's name: Add and Taxes give btnAddTaxes, which keeps
        // the buttons of the three lists apart.
        return form.button(("btn" + QByteArray(verb) + name).constData(), caption, click);
    }

    void editRow() {
        // Rows count from 1; 0 means that none is selected, as can happen on a double click.
        if (const int row = list_.GetRow()) edit(lines_[row - 1], row);
    }

    // The line comes by value, so giving up in the dialog leaves the stored one as it was. Row 0
    // appends, another row replaces.
    void edit(CheckLine line, int row) {
        if (!edit_(line)) return;
        if (row)
            lines_[row - 1] = line;
        else
            lines_.append(line);
        // A new line needs its grid row at the end too, to match its place in lines_.
        show(row ? row : list_.AddBlankRow(), line);
        enable();
        changed_();
        Edited();
    }

    void remove() {
        const int row = list_.GetRow();
        if (!row) return;
        // List and grid lose the same row together, so that the rows below move up in both.
        lines_.removeAt(row - 1);
        list_.DeleteRow(row);
        enable();
        changed_();
        Edited();
    }

    // Looks only at whether there are lines, not at a selected row, so editRow and remove check
    // the row themselves.
    void enable() {
        for (QPushButton* button : ofRow_) button->setEnabled(!lines_.isEmpty());
    }

    void show(int row, const CheckLine& line) {
        const auto cell = [&](const char* caption, const QString& text) { list_.SetCellText(caption, text, row); };
        cell("Amount", DomainFormat(Domain::Money, line.value("Amount")));
        cell("Week Ending", line.value("WeekEnding"));
        // The presence of an EarningsKey picks the columns, so a tax or deduction line must not
        // hold that key.
        if (line.contains("EarningsKey")) {
            cell("Customer", line.value("CMName"));
            cell("Pay Code", GetCodeDescription(line.value("EarningsKey"), "CodePayBill"));
            cell("Units", DomainFormat(Domain::Float2, line.value("Units")));
            cell("Rate", DomainFormat(Domain::Money, line.value("Rate")));
        } else {
            cell("Description", db1.ExecuteCommand("SELECT Description50 FROM PR_DEDUCTION WHERE DeductionKey = " +
                                                   QuotedStr(line.value("DeductionKey"))));
            cell("Paid By", line.value("Responsible") == "M" ? "Employer" : "Employee");
            cell("Comment", line.value("Comment50"));
        }
    }

    TQORGridSQL& list_;
    QList<CheckLine> lines_;

public:
    QPushButton& add;

private:
    QPushButton* const ofRow_[2];
    const Edit edit_;
    const std::function<void()> changed_;
};

void insert(const char* table, const CheckLine& row) { // what is empty becomes NULL
    // The loop and keys() both follow the key order of the map, so values and column names pair
    // up. Keys go into the statement just as they stand.
    QStringList values;
    for (const QString& value : row) values.append(NULLorQuotedStr(value));
    // The values are added after arg has run; a %1 within a value would otherwise be replaced as a
    // placeholder.
    db1.Execute(QString("INSERT INTO %1 (%2) VALUES (").arg(table, row.keys().join(", ")) + values.join(", ") + ')');
}

class TfrmNewCheck : public TBaseOKCancelForm {
public:
    explicit TfrmNewCheck(const QString& employeeID) : TBaseOKCancelForm("EM27-CreateManualCheck"), employee_(employeeID) {
        setWindowTitle("New Manual Check - " + EmployeeName(employeeID));
        FCheckForChanges = true;
    }

private:
    const QString employee_;
    // Members are built in the order of their declaration, so header and each page exist before
    // the lists that come after them.
    CheckHeader header{*this};
    QWidget& tsEarnings = page("Earnings");
    CheckLines earnings = lines("Earnings", "GRID_EMP_PR_CheckEarnings", [this](CheckLine& line) { return editEarnings(line); });
    QWidget& tsTaxes = page("Taxes");
    CheckLines taxes = lines("Taxes", "GRID_EMP_PR_CheckTaxes", [](CheckLine& line) { return EditTax(line) && asEntered(line); });
    QWidget& tsDeductions = page("Deductions");
    CheckLines deductions =
        lines("Deductions", "GRID_EMP_PR_CheckDeductions", [](CheckLine& line) { return EditDeduction(line) && asEntered(line); });

    CheckLines lines(const char* name, const char* procedure, CheckLines::Edit edit) {
        // The result is built straight into the member, without a copy or move, so the this that
        // its handlers have captured stays valid.
        return CheckLines(*this, name, procedure, std::move(edit), [this] { showTotals(); });
    }

    // Gives true only so that it can follow the dialog in the && chain; when the user gives up, it
    // isn't reached. Editing a line again sets the same two values once more.
    static bool asEntered(CheckLine& line) {
        line.insert({{"Source", "-"}, {"Comment50", "(Manually Entered Deduction)"}});
        return true;
    }

    bool editEarnings(CheckLine& line) {
        // The dialog is given the branch's code and tax group, so the branch has to be chosen
        // first.
        if (!header.branch.HasValue()) {
            header.branch.FocusEdit();
            inform("Please select a branch before adding earnings records.");
            return false;
        }
        if (!EditEarnings(line, header.branch.GetCDCode(), header.TaxGroup())) return false;
        line.insert({{"Frequency", "W"}, {"CMName", "(Manually Entered Earnings)"}});
        return true;
    }

    void FormShow() override {
        header.Begin(employee_);
        // The lists report only changes, so the first totals are shown from here.
        showTotals();
        header.branch.FocusEdit();
    }

    // Runs after each change to a list; deleting the last earnings line opens the branch again.
    void showTotals() {
        header.branch.SetIsReadOnly(!earnings.Lines().isEmpty()); // their rates and states are the branch's
        header.ShowTotals(earnings.Total(), taxes.Total(), deductions.Total());
    }

    // After a successful save the lists still hold their lines, which must not count as unsaved
    // changes.
    bool ChangesMade() override { return !FSavingSuccess && TBaseOKCancelForm::ChangesMade(); }

    void bSaveClick() override {
        if (!InitializeSaveVariables() || MissingRequired()) return;
        if (earnings.Lines().isEmpty()) {
            openPage("Earnings");
            earnings.add.setFocus();
            return inform("Please enter earnings before saving.");
        }
        // A net of zero is allowed: earnings of 500 pass against taxes of 120 and deductions of
        // 380, but not against deductions of 381.
        if (earnings.Total() < taxes.Total() + deductions.Total()) {
            openPage("Earnings");
            return inform("The manual check net amount cannot be less than zero.");
        }
        if (!store()) return;
        // Told only after the commit, when the new check can be read.
        recordChanges.Tell("PRHist", employee_);
        TBaseOKCancelForm::bSaveClick();
    }

    // False keeps bSaveClick from going on, so the entries remain in the form for another try.
    bool store() {
        const WaitCursor wait;
        // Declared outside the try block because posting needs it after the transaction has ended.
        QString batch;
        try {
            const QuietErrors quiet;
            Transaction transaction;
            batch = storeCheck();
            transaction.commit();
        } catch (const EAbort& error) {
            // Leaving the try block has already ended quiet and transaction before this message
            // appears.
            showError("Problem encountered during save operation.\r\n\r\n" + error.text);
            return false;
        }
        // Whatever becomes of this, the check is stored: who saved it again would pay twice.
        runHandler([&] { ExecuteGLBatchPrepare(header.TaxGroup(), batch); });
        return true;
    }

    // Runs within the transaction of store, since its rows depend on each other and must not stay
    // behind half done. It changes copies of the lines, not the form's own, so a failed save can
    // be repeated.
    QString storeCheck() { // gives its batch
        const QString branchID = header.branch.GetCDCode(), taxGroup = header.TaxGroup(), assignment = header.assignment.GetEditText();
        // The joins drop a branch whose department, tax group or corporation has no match. Column
        // 0 is the department, column 1 the corporation. This is asked before a batch is opened,
        // so that such a branch stops the save early.
        const ResultSet ledger =
            db1.Query("SELECT a.Department, d.Corporation FROM CFG_BRANCHPROFILE a, GL_DEPARTMENT b, GL_CORPORATION c, "
                      "PR_TAX_GROUP d WHERE a.Department = b.Department AND a.PRTaxGroupKey = d.PRTaxGroupKey AND "
                      "d.Corporation = c.Corporation AND a.Branch_ID = " +
                      QuotedStr(branchID));
        if (ledger.isEmpty()) throw EAbort("The branch " + branchID + " has no department or no corporation.");

        const QString batch = db1.ExecuteCommand("EXECUTE PR_OPEN_MANUAL_CHECK_BATCH");
        // The check number is padded with zeros to 15 digits: 1234 becomes 000000000001234.
        insert("PRHist", {{"BatchKey", batch},
                          {"PRTaxGroupKey", taxGroup},
                          {"EmployeeKey", employee_},
                          {"CheckbookKey", header.checkbook.GetCDCode()},
                          {"CheckDate", header.date.GetEditText()},
                          {"CheckNumber", LeftPad('0', 15, QString::number(qint64(header.number.GetValue())))},
                          {"AssignmentKey", assignment},
                          {"HandlingCode", db1.ExecuteCommand("SELECT CheckHandlingCode FROM EmployeePRMaster WHERE "
                                                              "Employee_ID = " +
                                                              QuotedStr(employee_))}});
        // Read at once, because a later insert could produce another identity. This key ties the
        // following rows to the check.
        const QString check = db1.GetIdentity(), whereCheck = " WHERE PRHistoryKey = " + check;
        // Needs a statement of its own, as the key is known only after the insert.
        db1.Execute("UPDATE PRHist SET OriginalPRHistoryKey = PRHistoryKey" + whereCheck);
        insert("PRHistPaid", {{"PRHistoryKey", check}, {"CheckMethod", "P"}, {"DDPrenoteAmount", "0"}});

        // Adds the columns that earnings and deductions have in common. A key that the row already
        // holds gets the value given here.
        const auto line = [&](const char* table, CheckLine row, int number) {
            row.insert({{"PRHistoryKey", check},
                        {"LineKey", QString::number(number)},
                        {"BranchKey", branchID},
                        {"PR_Corporation", ledger.value(0, 1)},
                        {"PR_Department", ledger.value(0, 0)}});
            for (const char* account :
                 {"PR_DR_Account", "PR_DR_Subaccount", "PR_DR_Amount", "PR_CR_Account", "PR_CR_Subaccount", "PR_CR_Amount"})
                row[account] = "0";
            insert(table, row);
        };
        int number = 0;
        for (CheckLine row : earnings.Lines()) {
            row.insert({{"Branch_ID_EM", branchID}, {"AssignmentKey", assignment}});
            line("PRHistEarn", row, ++number);
        }
        number = 0;
        for (CheckLine row : taxes.Lines() + deductions.Lines()) {
            // take removes the two healthcare values from the row, because each key that remains
            // is written as a column of PRHistDed.
            const QString amount = row["Amount"], cost = row.take("HealthcareCost");
            const bool isEmployees = row["Responsible"] == "E";
            // The amount goes to the side that bears the line. An E line of 40 with a cost of 60
            // stores 40 for the employee and 60 for the employer; an M line of 100 stores 0 and
            // 100, and its cost isn't used.
            if (row.take("IsHealthcareCostRelated") == "True")
                insert("PRHistHealthcare", {{"Payroll_ID", check},
                                            {"Deduction_ID", row["DeductionKey"]},
                                            {"WeekEnding", row["WeekEnding"]},
                                            {"Employee_Amount", isEmployees ? amount : "0"},
                                            {"Employer_Amount", isEmployees ? cost : amount},
                                            {"Origin", "M"}});
            row["DedEff"] = row["DeductionKey"];
            line("PRHistDed", row, ++number);
        }
        // One statement fills the type on all earnings lines of the check, so it has to follow
        // their inserts.
        db1.Execute("UPDATE PRHistEarn SET EarningsType = (SELECT EarningsType FROM CodePayBill WHERE Code = "
                    "EarningsKey)" +
                    whereCheck);
        // Customer, division, order and billing profile come from the assignment; without one
        // there is nothing to look up.
        if (!assignment.isEmpty())
            db1.Execute("UPDATE PRHistEarn SET CustomerKey = OA.Customer_ID, DivisionKey = OA.Division_ID, "
                        "BillingProfileKey = OM.BillingProfileKey, OrderKey = OA.Order_ID FROM PRHistEarn INNER JOIN "
                        "OrderAssignment OA ON OA.Assignment_ID = PRHistEarn.AssignmentKey INNER JOIN OrderMaster OM "
                        "ON OM.Order_ID = OA.Order_ID WHERE PRHistEarn.PRHistoryKey = " +
                        check);

        // The back office adds it up and enters it into the register, as if it had printed it.
        db1.Execute("EXECUTE PR_CLEANUP_MANUAL " + check);
        // No insert above sets CheckAmount, so the row is copied only after the cleanup has run.
        // @@SPID is the server's number for this connection and marks the work row as its own.
        db1.Execute("INSERT INTO PR_WORK_BUILD_CHECK_PRINT (PRHistoryKey, PRTaxGroupKey, BatchKey, Operation, "
                    "CheckbookKey, CheckDate, CheckAmount, CheckNumber, PrintUserKey, PrintDateTime, EMNameLastFirst, "
                    "Process_ID) SELECT PRHistoryKey, PRTaxGroupKey, BatchKey, 0, CheckbookKey, CheckDate, "
                    "CheckAmount, CheckNumber, " +
                    QuotedStr(User.ID.toUpper()) + ", GETDATE(), EMNameLastFirst, @@SPID FROM PRHist" + whereCheck);
        // Gets the same @@SPID, so it must run on the connection that wrote the work row.
        db1.Execute(QString("EXECUTE PR_UPDATE_CHECKS %1, %2, %3, @@SPID, %4")
                        .arg(batch, QuotedStr(taxGroup), QuotedStr(header.checkbook.GetCDCode()), check));
        db1.Execute("UPDATE BATCH SET Status = 'C' WHERE BatchKey = " + batch);
        db1.Execute("EXECUTE PR_UPDATE_TOTALS 'S', " + QuotedStr(employee_) + ", " + batch);
        return batch;
    }
};

} // namespace

// The form is a temporary that lives until ShowModal returns.
void EnterManualCheck(const QString& employeeID) { TfrmNewCheck(employeeID).ShowModal(); }

// Today is passed for both dates, whatever the date of the checks.
void ExecuteGLBatchPrepare(const QString& taxGroup, const QString& batch) {
    if (!db1.Config(Key::AutoPostPR)) return;
    const QString today = SQLDate(QDate::currentDate());
    const QuietErrors quiet;
    try {
        db1.Execute("EXECUTE GL_BATCH_PREPARE_PR " + QStringList{QuotedStr(taxGroup), today, today, "NULL", QuotedStr(batch)}.join(", "));
    } catch (const ESQLError& error) {
        // The error ends here: it is shown, and the caller goes on.
        showError("Error posting to General Ledger: \n\n" + error.text);
    }
}

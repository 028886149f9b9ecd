/*
 * Lists the employees who resemble a new one and merges the new record into a chosen one. The
 * stored procedure gets the new employee's names and ID and the state of the first checkbox; the
 * second checkbox unlocks the Merge button. merge() checks, asks, saves the review, closes open
 * screens and keeps the old résumé, and only then runs the merge in the database. A return before
 * that point leaves the two records separate.
 */
#include "employees/intake/duplicates.h"

#include "controls/fields/check_box.h"
#include "controls/widgets/side_menu.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/record_facts.h"
#include "employees/intake/quick_application.h"
#include "employees/master.h"
#include "employees/row_actions.h"
#include "people/employee_form.h"
#include "screens/forms/list_form.h"
#include "screens/forms/record_use.h"
#include "screens/history/resume.h"
#include "screens/records/record_changes.h"
#include "screens/session/user.h"
#include "screens/wait_cursor.h"

#include <QLabel>
#include <QPushButton>
#include <QTableView>
#include <QToolButton>

namespace {

class TfrmEmployeeCheckDuplicates : public TBaseViewGridForm {
public:
    explicit TfrmEmployeeCheckDuplicates(const EmployeeRef& employee) : TBaseViewGridForm("EA01"), employee_(employee) {}
    QString Key() const override { return employee_.id; }

private:
    // The new employee, whose record is merged away. The one who remains is the selected row,
    // called known in merge().
    const EmployeeRef employee_;
    QLabel* title_ = nullptr;
    TQORCheckbox *showBoth_ = nullptr, *merges_ = nullptr;
    QPushButton* merge_ = nullptr;

    void FormCreating() override {
        title_ = &widget("lblTitle", new QLabel);
        showBoth_ = &static_cast<TQORCheckbox&>(
            field<TQORCheckbox>("pdckShowBoth", "Show Both Approved and Unapproved Employees").notSaved().wide().onChange([this] {
                mnuRefreshClick();
            }));
        TBaseViewGridForm::FormCreating();
        viewGridSQL().SetQORSQLProcedure("GRID_vwEmpDuplicates");
        merges_ = &static_cast<TQORCheckbox&>(
            field<TQORCheckbox>("pdckMerge", "Merge Information with Selected Employee").notSaved().wide().onChange([this] {
                SecurityChanged();
            }));
        merge_ = &widget("bMerge", new QPushButton("&Merge"));
        connect(merge_, &QPushButton::clicked, this, handler([this] { merge(); }));
        QWidget* last = merge_; // the menu comes after what belongs to the list
        for (auto* item : menu().findChildren<QToolButton*>()) {
            // Each button is chained behind the previous one, starting at Merge: with the buttons
            // A and B the order is Merge, A, B.
            setTabOrder(last, item);
            last = item;
        }
        ShowChangesOf("EmployeeMaster");
    }

    void FormShow() override {
        mnuRefreshClick();
        viewGridSQL().view().setFocus();
    }

    void mnuRefreshClick() override {
        // With the box unticked the title reads "Approved Employees with Similar Names", with it
        // ticked the first word is missing.
        title_->setText((showBoth_->GetChecked() ? QString() : "Approved ") + "Employees with Similar Names");
        // The procedure takes its parameters by position: last name, first name, ID, then the
        // flag, which is SQL text already and isn't quoted.
        viewGridSQL().SetQORSQLParameters(
            QStringList{QuotedStr(employee_.lastName), QuotedStr(employee_.firstName), QuotedStr(employee_.id), showBoth_->GetSQLText()}
                .join(", "));
        TBaseViewGridForm::mnuRefreshClick();
        ShowCount("employee may be the same person", "employees may be the same person");
    }

    void EnableDisable() override {
        // merge_ is made after merges_, so once it is set both can be used.
        if (!merge_) return; // still being made
        const bool rows = viewGridSQL().GetRowCount() > 0;
        // Without rows there is nobody to merge with, so the tick goes. It goes without an event,
        // to keep the box's change handler from running out of this method.
        if (!rows) merges_->SetStateWithNoEvent(false);
        merges_->SetEn(rows && MaySave() && MayChangeEmployees());
        // Follows the tick alone, and therefore has to come after the line that may clear it.
        merge_->setEnabled(merges_->GetChecked());
    }

    void mnuSelectClick() override {
        if (const QString id = RowKey(); !id.isEmpty()) LoadEmployeeMasterForm(id);
    }

    void merge() {
        const QString known = viewGridSQL().CellText("Employee ID");
        if (known.isEmpty() || !CheckBranchSecurity("EM", known)) return;
        // Both employees must not be in use. Unsaved typing is looked for only with the known one,
        // because the open screens of the new one are dealt with further down.
        const auto isFree = [&] {
            return !IsInUse(TQORContext::Employee, {employee_.id, known}) && !IsBeingTyped(TQORContext::Employee, {known});
        };
        const QString question = QString("Merge the new record of %1 into that of\r\r     %2, %3 ?\r\r%4This can't be undone.")
                                     .arg(employee_.fullName(), EmployeeRef::Read(known).fullName(), known, atTheSameTime(known));
        if (!isFree() || !confirm(question) || !isFree()) return; // the question may wait long
        const WaitCursor wait;
        // Saved before the screens of the new employee are closed, and before the merge reads his
        // record. If required data is missing, this list closes too and nothing is merged.
        if (!SaveReview(employee_.id)) {
            showError("All required data must be entered before you can merge these employee's records.\r\n");
            return void(close());
        }
        for (TBaseEmployeeForm* screen : ScreensOf(employee_.id)) // what is still open of the new one goes with him
            if (!g_wq.CloseForm(screen)) return;                  // the user stays there
        // The old résumé must be put away before the merge, which replaces it.
        if (!keepResume(known)) return void(close());
        // The order counts: first the one who is merged away, then the one who remains.
        db1.Execute(QString("EXECUTE QOREM_MERGE_SANCTRA %1, %2").arg(QuotedStr(employee_.id), QuotedStr(known)));
        HistoryStartJob("1");
        // Screens that show either of the two have to hear of it, as the merge concerns both
        // records.
        for (const QString& id : {employee_.id, known}) recordChanges.Tell("EmployeeMaster", id, this);
        LoadEmployeeMasterForm(known);
        close();
    }

    // The orders for which one person would work at once.
    QString atTheSameTime(const QString& known) const {
        // Two assignments overlap when each begins before the other ends: 8 to 12 and 11 to 15 do,
        // 8 to 12 and 12 to 16 don't. Work that has already ended on either side is left out. Each
        // pair comes back as "A and B", the new one's order first.
        const QString orders =
            db1.Query(
                   QString("SELECT DISTINCT HERE.Order_ID + ' and ' + THERE.Order_ID FROM EmployeeWork HERE INNER JOIN EmployeeWork THERE "
                           "ON THERE.Employee_ID = %2 AND THERE.Start_DateTime < HERE.End_DateTime AND THERE.End_DateTime > "
                           "HERE.Start_DateTime WHERE HERE.Employee_ID = %1 AND HERE.End_DateTime > GETDATE() AND THERE.End_DateTime > "
                           "GETDATE()")
                       .arg(QuotedStr(employee_.id), QuotedStr(known)))
                .texts()
                .join(", ");
        return orders.isEmpty() ? QString() : "Both work at the same time, for the orders " + orders + ".\r\r";
    }

    // The résumé that the new one brings takes the place of the old one; false: rather not.
    bool keepResume(const QString& employee) {
        const QByteArray resume = ReadResume(employee);
        // Nothing to keep, or the setting doesn't ask for it: the merge may go on.
        if (resume.isEmpty() || !ReplacedIsKept()) return true;
        // A failure in the archive doesn't stop the merge by itself; the user decides whether to
        // go on without a copy.
        if (runHandler([&] { ArchiveResume(employee, resume, employee + ".rtf", ResumeSource::Sanctra); })) return true;
        return confirm("Unable to save current resume in history.\r\n\r\nDo you want to load the new resume anyway?");
    }
};

} // namespace

void CheckForDuplicates(const EmployeeRef& employee) { ShowScreen<TfrmEmployeeCheckDuplicates>(employee.id, employee); }

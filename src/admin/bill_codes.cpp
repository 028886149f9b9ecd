/*
 * Maintains billing codes together with the rates that each branch has for them, in one window
 * over two tables. The flag rates_ says which half is being worked on; it decides which fields are
 * open, which are required and which table is saved. The branch combo chooses whose rates are
 * shown, and each load of a code reads the row for that code and branch_. Rates can also be copied
 * from the shown branch to others, which a stored procedure does.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/check_list.h"
#include "controls/fields/combo.h"
#include "controls/fields/memo.h"
#include "controls/fields/number_edit.h"
#include "controls/fields/text_edit.h"
#include "controls/widgets/side_menu.h"
#include "controls/widgets/warning_label.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/shown_codes.h"
#include "core/sql.h"
#include "screens/forms/dialog_form.h"
#include "screens/forms/maintenance_form.h"
#include "screens/forms/modal_screen.h"
#include "screens/records/record_changes.h"
#include "screens/wait_cursor.h"
#include "terms/markup_question.h"

#include <QAction>
#include <QGroupBox>
#include <QLabel>

namespace {

// Shows the branches with their full text but hands back only the codes of those ticked.
class TBranchMultiSelectForm : public TBaseOKCancelForm {
public:
    explicit TBranchMultiSelectForm(const QStringList& branches) : TBaseOKCancelForm("UT01") {
        setWindowTitle("Copy Bill Rate Information");
        addSaveItem("OK");
        for (const QString& branch : branches) BranchList.Add(branch, false, CodeOf(branch));
    }
    QStringList chosen() const { return BranchList.CheckedKeys(); }

private:
    QLabel& line = widget("line", new QLabel("Select branches to copy rate information to."));
    TQORCheckListBox& BranchList = widget("BranchList", new TQORCheckListBox);
};

// The jobs that the agency bills, and what each branch pays and takes for them. A code and its rates are worked on one
// after the other: a new code has none yet.
class TfrmJobBillCode : public TBaseMaintenanceForm {
public:
    TfrmJobBillCode()
        : TBaseMaintenanceForm("AD05", {"JobBillCode", "Billing_Code"},
                               {.procedure = "GRID_LIST_JobBillCode",
                                .key = "Code",
                                .title = "Manage Billing Code",
                                .one = "billing code and its rates",
                                .none = "No Billing codes currently entered."}) {
        resize(1150, 690);
    }

private:
    QGroupBox& codeGroup = group("Bill Code");
    TQORxEdit& pdeCode =
        field<TQORxEdit>("pdeCode", "Bill Code", "Billing_Code").required().refuses([this] { return RefusedKey(pdeCode, "Bill Codes"); });
    TQORxEdit& pdeJob = field<TQORxEdit>("pdeJob", "Job", "Billing_Description").required();
    TQORCombo& pdcbServiceArea = field<TQORCombo>("pdcbServiceArea", "Service Area", "Service_Area").codes("IO_ServiceArea").required();
    TQORCheckbox& pdckVisible = field<TQORCheckbox>("pdckVisible", "Visible", "IsVisible");
    TQORxMemo& pdmemoDescription = field<TQORxMemo>("pdmemoDescription", "Description", "Job_Description").lines(2);

    QGroupBox& branchGroup = group("Rates");
    // Belongs to neither table's saved fields: it selects the rates and supplies the second half
    // of their key.
    TQORCombo& pdcbBranch =
        field<TQORCombo>("pdcbBranch", "Branch").codes("CFG_BranchProfile").notSaved().onChange([this] { branchChosen(); });
    QLabel& lblNoRates = widget("lblNoRates", new WarningLabel("No Rates exist for this job code in this branch"));

    QGroupBox& gradeGroup = group("", {"Pay", "Bill"});
    TQORNumEdit& payA = rate("payA", "Pay Grade A", "Pay_Rate_A").money();
    TQORNumEdit& billA = rate("billA", "", "Bill_Rate_A").money().beside();
    TQORNumEdit& payB = rate("payB", "Pay Grade B", "Pay_Rate_B").money();
    TQORNumEdit& billB = rate("billB", "", "Bill_Rate_B").money().beside();
    TQORNumEdit& payC = rate("payC", "Pay Grade C", "Pay_Rate_C").money();
    TQORNumEdit& billC = rate("billC", "", "Bill_Rate_C").money().beside();

    QGroupBox& marginGroup = group("", {"Regular", "Overtime", "Double", "Warning"});
    TQORNumEdit& marginRG = rate("marginRG", "Margin (%)", "MarginRG").decimals(4);
    TQORNumEdit& marginOT = rate("marginOT", "", "MarginOT").decimals(4).beside();
    TQORNumEdit& marginDT = rate("marginDT", "", "MarginDT").decimals(4).beside();
    TQORNumEdit& marginWarn = rate("marginWarn", "", "MarginWarn").decimals(4).beside();
    TQORNumEdit& markupRG = rate("markupRG", "Markup (factor)", "MarkupRG").decimals(4);
    TQORNumEdit& markupOT = rate("markupOT", "", "MarkupOT").decimals(4).beside();
    TQORNumEdit& markupDT = rate("markupDT", "", "MarkupDT").decimals(4).beside();

    QGroupBox& compensationGroup = group("");
    TQORCombo& pdcbPolicy =
        field<TQORCombo>("pdcbPolicy", "WC Policy", "WCPolicyKey").table("JobBillRate").codes("WCPolicy").onChange([this] { fillCodes(); });
    TQORCombo& pdcbWCCode = field<TQORCombo>("pdcbWCCode", "WC Code", "WCCode").table("JobBillRate");
    TQORCheckbox& pdckRateVisible = field<TQORCheckbox>("pdckRateVisible", "Visible", "IsVisible").table("JobBillRate");
    TQORCheckbox& pdckCareer = field<TQORCheckbox>("pdckCareer", "Show Career Orders", "IsCareer").table("JobBillRate");

    QAction *editRates_ = nullptr, *copy_ = nullptr;
    bool rates_ = false;    // are worked on, not the code
    bool hasRates_ = false; // in the branch

    // The table name given here is what isRate goes by. A rate field made without it would be
    // opened, required and saved as part of the code.
    Field<TQORNumEdit> rate(const char* name, const char* caption, const char* column) {
        return field<TQORNumEdit>(name, caption, column).table("JobBillRate");
    }
    static bool isRate(const TQORPanel& field) { return field.A_QORTable == "JobBillRate"; }

    RecordKey rateKey() const { return {{"Billing_Code", PrimaryID()}, {"Branch_ID", pdcbBranch.GetCDCode()}}; }

    // --- The window

    void MakeMenu() override {
        TBaseMaintenanceForm::MakeMenu();
        menu().addGap();
        editRates_ = menu().addItem("Edit Rates", [this] {
            // Set before editing begins, and the base class's click is called directly, because
            // this class's own bEditClick would set it back to false.
            rates_ = true;
            TBaseMaintenanceForm::bEditClick();
            // Editing may not have started, and then the focus stays where it is.
            if (mode() == Mode::Edit) payA.FocusEdit();
        });
        copy_ = menu().addItem("Copy Rates...", [this] { copyRates(); });
    }

    void FormCreate() override {
        // The pointer is captured by value, since the loop variable is gone by the time a field is
        // left.
        for (TQORNumEdit* markup : {&markupRG, &markupOT, &markupDT}) markup->OnLeave([markup] { AskAboutMarkup(*markup); });
        // This removes every double-click connection from the list to this window, so it must come
        // before the new one is made.
        disconnect(&list(), &TQORGridSQL::doubleClicked, this, nullptr); // rates change more often than codes
        connect(&list(), &TQORGridSQL::doubleClicked, this, handler([this] { editRates_->trigger(); }));
    }

    void FormShowing() override {
        pdcbBranch.AllowClear = false;
        // Setting the combo would otherwise call branchChosen and load too early. With its signals
        // blocked, branch_ has to be set by hand below, before the base class shows the window.
        const QSignalBlocker quiet(pdcbBranch); // no code is shown yet
        pdcbBranch.SetItemIndex(0);
        branch_ = pdcbBranch.GetCDCode();
        TBaseMaintenanceForm::FormShowing();
    }

    void bNewClick() override {
        // If it were still true from an earlier edit of rates, the new code would be written to
        // JobBillRate.
        rates_ = false;
        TBaseMaintenanceForm::bNewClick();
    }
    void bEditClick() override {
        rates_ = false;
        TBaseMaintenanceForm::bEditClick();
    }

    void SecurityChanged() override {
        TBaseMaintenanceForm::SecurityChanged();
        // Rates can be edited only while browsing, on a code that exists and with the right to
        // save. Copying also needs rates to copy.
        const bool may = mode() == Mode::Browse && !PrimaryID().isEmpty() && MaySave();
        editRates_->setEnabled(may);
        copy_->setEnabled(may && hasRates_);
    }

    // The whole record is loaded again, and readRates then finds the row of the new branch.
    void branchChosen() {
        branch_ = pdcbBranch.GetCDCode();
        Load();
    }

    // --- The code and its rates

    bool ReadRecord() override {
        if (!TBaseMaintenanceForm::ReadRecord()) return false;
        readRates();
        return true;
    }

    // Reading the rates here also empties their fields when no row is found, so those of the code
    // shown before don't remain.
    void LoadNew() override {
        readRates();
        pdckVisible.SetChecked(true);
    }

    void readRates() {
        // The branch is no column of the record, so a load puts it back from branch_.
        pdcbBranch.Load(branch_);
        const ResultSet row = db1.Query(SelectStatement(
            "JobBillRate", QString("Billing_Code = %1 AND Branch_ID = %2").arg(QuotedStr(PrimaryID()), QuotedStr(branch_))));
        // No row is an ordinary case: this branch has no rates for the code yet, and saving them
        // will add the row.
        hasRates_ = !row.isEmpty();
        const auto load = [&row](TQORPanel& field) {
            if (row.isEmpty())
                field.Load({});
            else
                field.Load(row.value(0, row.indexOf(field.A_QORTColumn)));
        };
        // The policy is loaded ahead of the others because fillCodes reads it. Only when the combo
        // holds that policy's codes can the loop below set the WC code; it loads the policy a
        // second time, with the same value.
        load(pdcbPolicy);
        fillCodes();
        for (TQORPanel* field : fields())
            if (isRate(*field)) load(*field);
        // Rates that don't exist yet start out visible.
        if (!hasRates_) pdckRateVisible.SetChecked(true);
    }

    void fillCodes() {
        // Gives texts of the form "code - description" for the chosen policy only, so it has to
        // run again whenever the policy changes.
        pdcbWCCode.FillComboCommand(
            QString("SELECT RTRIM(WCCode) + ' - ' + RTRIM(DescriptionShort) FROM WCRate WHERE WCPolicyKey = %1 ORDER BY WCCode")
                .arg(QuotedStr(pdcbPolicy.GetCDCode())));
    }

    void AfterLoad() override {
        TBaseMaintenanceForm::AfterLoad();
        lblNoRates.setVisible(!hasRates_ && !PrimaryID().isEmpty());
        const bool works = mode() != Mode::Browse;
        for (TQORPanel* field : fields()) {
            if (field == &pdcbBranch) continue;
            // Opens one half and closes the other. With rates_ true, payA is a rate (true == true)
            // and opens, while pdeJob is not (false == true) and closes. The branch combo is left
            // out above.
            if (works) field->SetEn(isRate(*field) == rates_);
            const bool alwaysKnown =
                field == &pdckRateVisible || field == &pdckCareer || field == &billA || field == &billB || field == &billC;
            // Rates are required only while they are being edited; otherwise a code without rates
            // could not be saved. The two check boxes and the three bill amounts are never made
            // required here.
            if (isRate(*field) && !alwaysKnown) field->SetRequired(works && rates_);
        }
    }

    bool SaveRecord() override {
        // The first argument says whether a row is to be added. For rates that depends on the
        // branch having none, not on FWasNew, as an existing code may still lack them.
        return rates_ ? PutFields(!hasRates_, rateKey(), *this, "JobBillRate") : PutFields(FWasNew, recordKey(), *this, table());
    }

    bool DeleteRecord() override {
        // One transaction covers both tables, so that a failure can't leave rates without their
        // code. They go first, while the code is still there.
        Transaction transaction;
        db1.Execute(QString("DELETE FROM JobBillRate WHERE Billing_Code = ") + QuotedStr(PrimaryID()));
        TBaseMaintenanceForm::DeleteRecord();
        transaction.commit();
        return true;
    }

    void copyRates() {
        QStringList others = pdcbBranch.Items();
        // The shown branch is the source and so is not offered as a target. Items are whole texts,
        // hence the comparison with the combo's text and not with its code.
        others.removeAll(pdcbBranch.GetEditText());
        TBranchMultiSelectForm form(others);
        if (form.ShowModal() != QDialog::Accepted || form.chosen().isEmpty()) return;
        {
            // The inner block ends the wait cursor and the transaction before the message below
            // waits for the user.
            const WaitCursor wait;
            Transaction transaction;
            // The copies are committed together, so an error at the third branch doesn't leave two
            // of them done.
            for (const QString& branch : form.chosen())
                db1.Execute(
                    QString("EXECUTE CopyJobBillRate %1, %2, %3").arg(QuotedStr(branch_), QuotedStr(branch), QuotedStr(PrimaryID())));
            transaction.commit();
        }
        recordChanges.Tell(table(), PrimaryID(), this);
        // Asked after the copying and for every branch that has this code, so it can also name
        // branches that weren't chosen now. NULL and an empty WCCode count alike.
        const QStringList uninsured =
            db1.Query(QString("SELECT Branch_ID FROM JobBillRate WHERE Billing_Code = %1 AND ISNULL(WCCode, '') = ''")
                          .arg(QuotedStr(PrimaryID())))
                .texts();
        inform(QString("Rate information for billing code %1 in branch %2 was copied to selected branches.").arg(PrimaryID(), branch_) +
               (uninsured.isEmpty() ? QString() : "\r\rThese branches have no WC policy for it yet: " + uninsured.join(", ")));
    }

    QString branch_; // whose rates are shown
};

} // namespace

void RegisterBillCodes() { RegisterModalScreen<TfrmJobBillCode>("AD05"); }

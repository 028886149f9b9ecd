/*
 * Maintains the list of banks and provides the field in which other forms enter a routing number.
 * The dialog loads the row of the number it is given, or starts a new one where there is none, and
 * saves or deletes it. The field reaches that dialog through EditBank, on a jump or when a number
 * without a bank is left, and then shows its number anew. BK02 opens the same dialog from
 * elsewhere.
 */
#include "customers/billing/bank.h"

#include "controls/fields/phone_edit.h"
#include "controls/widgets/side_menu.h"
#include "core/messages.h"
#include "core/questions.h"
#include "core/sql.h"
#include "database/database.h"
#include "screens/forms/dialog_form.h"
#include "screens/forms/record_use.h"
#include "screens/lists/lookup_list.h"
#include "screens/openers.h"
#include "screens/places/postal_address.h"
#include "screens/records/record_changes.h"
#include "screens/records/record_save.h"
#include "screens/wait_cursor.h"

#include <QAction>
#include <algorithm>

namespace {

// A bank stands under its routing number.
class TfrmBankMaster : public TBaseOKCancelForm {
public:
    explicit TfrmBankMaster(const QString& number) : TBaseOKCancelForm("BK02") {
        setTable("BankMaster");
        FPrimaryID = number;
        FCheckForChanges = true;
    }

private:
    TQORxEdit& pdeBank_RTN = field<TQORxEdit>("pdeBank_RTN", "Bank RTN", "Bank_RTN").readOnly().notSaved();
    TQORxEdit& pdeBank_Name = field<TQORxEdit>("pdeBank_Name", "Bank Name", "Bank_Name").required().right();
    PostalAddress address{*this};
    TQORxPhone& pdmePhone = field<TQORxPhone>("pdmePhone", "Phone", "Phone").left();
    TQORxFax& pdmeFacsimile = field<TQORxFax>("pdmeFacsimile", "Facsimile", "Facsimile").right();

    QString whereBank() const { return "Bank_RTN = " + QuotedStr(PrimaryID()); }

    void FormCreate() override {
        menu().addItem("Delete...", [this] { remove(); });
        address.postalCode.SetRequired(true);
    }

    void FormShow() override {
        SetIDVariablesAndLockRow(PrimaryID(), PrimaryID());
        // Finding no row is what makes the bank a new one; title, address and the Delete item all
        // go by this flag.
        FWasNew = !GetFields(SelectStatement(table(), whereBank()));
        address.Loaded(FWasNew ? QString() : PrimaryID());
        // A new bank has no row that could fill this field, so the number is put in here.
        pdeBank_RTN.Load(PrimaryID());
        setWindowTitle(FWasNew ? "Add Bank Master - Bank Routing Number " + PrimaryID()
                               : "Update Bank Master - " + pdeBank_Name.GetEditText());
        pdeBank_Name.FocusEdit();
    }

    void SecurityChanged() override {
        // Without the lock on the row the fields can be read but not changed.
        for (TQORPanel* field : fields()) field->SetFrozen(!FbLocked);
        menu().SaveMenu()->setEnabled(FbLocked);
        menu().Enable("Delete", FbLocked && !FWasNew);
        TBaseOKCancelForm::SecurityChanged();
    }

    void bSaveClick() override {
        if (!InitializeSaveVariables() || MissingRequired()) return;
        const WaitCursor wait;
        // The field of the number is notSaved, so the key is handed over separately.
        if (!PutFields(FWasNew, {{"Bank_RTN", PrimaryID()}}, *this)) return;
        finish();
    }

    void remove() {
        if (!CodeMayBeDeleted(table(), PrimaryID()) || !MessageDeleteSingle()) return;
        db1.Execute("DELETE FROM BankMaster WHERE " + whereBank());
        inform("Delete successful");
        finish();
    }

    // Saving and deleting both end here. The base's bSaveClick is named in full because the
    // override would save the record again, even one just deleted.
    void finish() {
        recordChanges.Tell(table(), PrimaryID(), this);
        ClearChanges();
        TBaseOKCancelForm::bSaveClick();
    }
};

} // namespace

// The first two digits name the district of the Federal Reserve, from 21 on that of a thrift.
bool IsRoutingNumber(const QString& number) {
    const bool digits = std::all_of(number.begin(), number.end(), [](QChar c) { return c >= '0' && c <= '9'; });
    // A number starting with 07 gives 7 and passes; 00, 13 to 20 and 33 upwards fail.
    const int district = number.left(2).toInt();
    return number.size() == 9 && digits && ((district >= 1 && district <= 12) || (district >= 21 && district <= 32));
}

bool EditBank(const QString& routingNumber) { return TfrmBankMaster(routingNumber).ShowModal() == QDialog::Accepted; }

TQORxEditBankRTN::TQORxEditBankRTN(QWidget* parent) : TQORxEditKey(parent) {
    SetKeyTable("BankMaster");
    ValidationErrorMessage = "Invalid Bank Routing Transit Number";
    SetLookup([this] { lookUpBank(); });
    SetJump([this] {
        if (EditBank(GetEditText())) showAnew();
    });
    OnLeave([this] { addMissingBank(); });
}

// An empty field is valid: the bank may be left out.
bool TQORxEditBankRTN::ValidDataValue() const { return GetEditText().isEmpty() || IsRoutingNumber(GetEditText()); }

void TQORxEditBankRTN::lookUpBank() {
    if (const auto bank = PickRecord({.screen = "BK01", .record = GetEditText()})) SetEditText(bank->id);
    FocusEdit();
}

void TQORxEditBankRTN::addMissingBank() {
    // A number that was only passed, or whose bank is known by its description, raises no
    // question.
    if (GetEditText().isEmpty() || !GetDataValueChanged() || !KeyDescription().isEmpty()) return;
    const bool added = confirm("Unable to locate this bank identifier.\r\rWould you like to add this bank identifier "
                               "to\rthe list of valid bank identifiers?\r\r") &&
                       EditBank(GetEditText());
    if (added)
        showAnew();
    else
        Load(loaded_);
}

void TQORxEditBankRTN::showAnew() {
    const QString number = GetEditText();
    // The number is read first because this overwrites it. Setting it again afterwards keeps it as
    // a change from what was loaded.
    Load(loaded_);
    SetEditText(number);
}

void RegisterBanks() {
    RegisterOpener("BK02", [](const Opening& opening) {
        if (EditBank(opening.record) && opening.added) opening.added(opening.record);
    });
}

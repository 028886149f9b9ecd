/*
 * Shows an employee's state or local taxes as a list in a form, and edits one of them in a modal
 * dialog. The two kinds share their code; a TaxKind supplies the table, the key column and the
 * names, and the dialogs derived from TaxDialog add their own fields. A dialog writes its row at
 * once when it is saved, and the list then refreshes and reports the edit to its form. Places
 * added while the form has no record yet are noted in added_, so that TakeBack can delete them.
 */
#include "payroll/setup/taxes.h"

#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/number_edit.h"
#include "controls/grid/grid.h"
#include "core/errors.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/database.h"
#include "screens/forms/dialog_form.h"
#include "screens/records/record_save.h"
#include "screens/wait_cursor.h"
#include "terms/pay_bill_rates.h"

#include <QGroupBox>
#include <QPushButton>

// Code further down tells the kinds apart by the address of these two objects and not by their
// content. A copy of stateTax would therefore be treated as a local tax.
const TaxKind stateTax{"EM19", "State", "EmployeePRState", "StateCode", "State", "CodePRState", "pdcbState"};
const TaxKind localTax{"EM20", "Local", "EmployeePRLocal", "LocalCode", "Local Code", "CodePRLocal", "pdcbLocal"};

namespace {

// One place that taxes the employee. Each has filing statuses of its own.
class TaxDialog : public TBaseOKCancelForm {
public:
    QString Place() const { return place.GetCDCode(); }

protected:
    // An empty code means a new tax. Spaces around a stored code are trimmed before it goes into
    // the query.
    TaxDialog(const TaxKind& kind, const QString& employeeID, const QString& code)
        : TBaseOKCancelForm(kind.screen), kind_(kind), employee_(employeeID), code_(code.trimmed()) {
        setTable(kind.table);
        FCheckForChanges = true;
    }

    // These members must stand before the fields, whose initializers already read kind_.
    const TaxKind& kind_;
    const QString employee_, code_;
    TQORCombo& place =
        field<TQORCombo>(kind_.placeField, kind_.placeName, kind_.key).codes(kind_.places).required().wide().onChange([this] {
            placeChanged();
        });
    TQORCombo& pdcbStatus = field<TQORCombo>("pdcbStatus", "Filing Status", "FilingStatus").required().wide();

private:
    QString employeesRows() const { return "Employee_ID = " + QuotedStr(employee_); }

    void FormShow() override {
        // The statuses belong to the place, so they are offered before the row is read; the stored
        // status then finds its entry in the list.
        offerStatuses(code_);
        // An empty code skips the query. A row that can no longer be read is treated like a new
        // one, and only a new one lets the place be chosen, as it is part of the key.
        FWasNew = code_.isEmpty() || !GetFields(SelectStatement(table(), employeesRows() + " AND " + kind_.key + " = " + QuotedStr(code_)));
        if (FWasNew) {
            LoadNothing();
            // Places already on file leave the list before one is proposed, so that the home state
            // is not offered a second time.
            offerOtherPlaces();
            proposePlace();
        }
        place.SetEn(FWasNew);
        for (TQORPanel* field : fields()) field->SetFrozen(!MaySave());
        (FWasNew ? place : pdcbStatus).FocusEdit();
    }

    void proposePlace() { // where he lives, if that isn't there yet
        if (&kind_ != &stateTax) return;
        place.SelectCode(db1.ExecuteCommand("SELECT StateCode FROM EmployeeMaster WHERE " + employeesRows()));
        // Called directly so that the statuses fit the proposed state.
        placeChanged();
    }

    void offerOtherPlaces() {
        const QStringList taken = db1.Query(QString("SELECT %1 FROM %2 WHERE ").arg(kind_.key, kind_.table) + employeesRows()).texts();
        // The position is looked up afresh for every code, because each removal shifts the items
        // behind it: with A, B and C, taking out A moves B from 1 to 0. Codes that are not in the
        // list are skipped.
        for (const QString& code : taken)
            if (const int item = place.IndexOfCode(code); item >= 0) {
                QStringList others = place.Items();
                others.removeAt(item);
                place.SetItems(others);
            }
    }

    void offerStatuses(const QString& code) {
        pdcbStatus.SetItems(db1.Query("SELECT RTRIM(FilingStatus) + ' - ' + RTRIM(Description) FROM "
                                      "CodePRFilingStatus WHERE TaxCode = " +
                                      QuotedStr(code) + " ORDER BY FilingStatus")
                                .texts());
    }

    // A status chosen for the former place may not exist for the new one, so the choice is
    // cleared. A single status is chosen at once; with several the user has to pick.
    void placeChanged() {
        offerStatuses(place.GetCDCode());
        pdcbStatus.ClearItemIndex();
        if (pdcbStatus.Items().size() == 1) pdcbStatus.SetItemIndex(0);
    }

    void bSaveClick() override {
        if (!InitializeSaveVariables() || MissingRequired()) return;
        const WaitCursor wait;
        // An existing row without changes is not written, yet the save still goes through to the
        // base class. If the write fails, the method ends here and the base class is not reached.
        if ((FWasNew || AnyChanges()) && !PutFields(FWasNew, {{"Employee_ID", employee_}, {kind_.key, place.GetCDCode()}}, *this)) return;
        TBaseOKCancelForm::bSaveClick();
    }
};

class TfrmStateTax : public TaxDialog {
public:
    // The fields are members and so are already built when this body runs, which makes it the
    // place to set a rule on one of them.
    TfrmStateTax(const QString& employeeID, const QString& code) : TaxDialog(stateTax, employeeID, code) {
        RefuseNegative(pdnumAdditionalAmount, "An amount to withhold");
    }

private:
    TQORNumEdit& pdnumDepend = field<TQORNumEdit>("pdnumDepend", "Number of Dependents", "Dependents").whole().required();
    TQORNumEdit& pdnumAllowances = field<TQORNumEdit>("pdnumAllowances", "Additional Allowances", "AdditionalAllowance").whole().required();
    TQORNumEdit& pdnumAdditionalAmount =
        field<TQORNumEdit>("pdnumAdditionalAmount", "Additional State Withholding", "AdditionalAmount").money().required();
    TQORNumEdit& pdnumEstimatedState =
        field<TQORNumEdit>("pdnumEstimatedState", "Estimated State Withholding", "EstimatedWithholding").money().required();
    TQORNumEdit& pdnumWithholding =
        field<TQORNumEdit>("pdnumWithholding", "Withholding Percentage", "ETPRAdditionalWithPercent").decimals(1).required();
    TQORNumEdit& pdnumEstimateDeduction =
        field<TQORNumEdit>("pdnumEstimateDeduction", "Estimated Deduction Allowances", "EstimatedAllowance").whole().required();
    TQORNumEdit& pdnumSpecial = field<TQORNumEdit>("pdnumSpecial", "Special Exemption Amount", "ExemptionAmount").money().required();
    TQORCheckbox& pdckInactive = field<TQORCheckbox>("pdckInactive", "Inactive", "Inactive");

    QGroupBox& exemptions = group(" Personal Exemptions ");
    TQORCheckbox& pdckSelf = field<TQORCheckbox>("pdckSelf", "Self", "IsExemptSelf");
    TQORCheckbox& pdckSpouse = field<TQORCheckbox>("pdckSpouse", "Spouse", "IsExemptSpouse");
    TQORCheckbox& pdckBlind = field<TQORCheckbox>("pdckBlind", "Blind", "IsExemptBlind");
    TQORCheckbox& pdckBlindSpouse = field<TQORCheckbox>("pdckBlindSpouse", "Blind Spouse", "IsExemptBlindSpouse");
    TQORCheckbox& pdckOver65 = field<TQORCheckbox>("pdckOver65", "Over 65", "IsExemptOver65");
    TQORCheckbox& pdckSpouse65 = field<TQORCheckbox>("pdckSpouse65", "Spouse Over 65", "IsExemptSpouse65");
    TQORCheckbox& pdckSpecial = field<TQORCheckbox>("pdckSpecial", "Special Allowance", "IsExemptSpecial");
};

class TfrmLocalTax : public TaxDialog {
public:
    TfrmLocalTax(const QString& employeeID, const QString& code) : TaxDialog(localTax, employeeID, code) {
        RefuseNegative(pdnumAdditionalAmount, "An amount to withhold");
    }

private:
    TQORCheckbox& pdckAuto = field<TQORCheckbox>("pdckAuto", "Auto Calculate", "IsAutomatic");
    TQORNumEdit& pdnumExemptions = field<TQORNumEdit>("pdnumExemptions", "Exemptions", "Exemptions").whole().required();
    // Unlike the same amount for a state, this one may be left empty.
    TQORNumEdit& pdnumAdditionalAmount = field<TQORNumEdit>("pdnumAdditionalAmount", "Additional Withholding", "AdditionalAmount").money();
    TQORCheckbox& pdckInactive = field<TQORCheckbox>("pdckInactive", "Inactive", "Inactive");
};

} // namespace

// Widget and query names are made from the caption: State gives gridStateTaxes,
// GRID_EMP_PRListStateTax and btnAddState. Changing a caption therefore also changes which grid
// query is used. The grid is not filled here; Loaded does that.
TaxList::TaxList(FormFields& form, const TaxKind& kind, const QString& employeeID)
    : FormPart(form), kind_(kind), employee_(employeeID),
      list_(form.widget(("grid" + QByteArray(kind.caption) + "Taxes").constData(),
                        new TQORGridSQL(("GRID_EMP_PRList" + QByteArray(kind.caption) + "Tax").constData()))),
      add_(form.button(("btnAdd" + QByteArray(kind.caption)).constData(), "Add...", [this] { edit({}); })),
      edit_(form.button(("btnEdit" + QByteArray(kind.caption)).constData(), "Edit", [this] { edit(chosen()); })),
      delete_(form.button(("btnDelete" + QByteArray(kind.caption)).constData(), "Delete...", [this] { remove(); })) {
    list_.SetQORSQLParameters(QuotedStr(employee_));
    list_.SetEmptyText(QString("No %1 tax on file").arg(QString(kind.caption).toLower()));
    for (const auto& [button, verb] : {std::pair(&add_, "Add"), std::pair(&edit_, "Edit"), std::pair(&delete_, "Delete")})
        button->setToolTip(QString("%1 %2 Tax").arg(verb, kind.caption));
    // A double click does not pass through the Edit button, so the button's state is tested here
    // to hold both ways to the same right.
    QObject::connect(&list_, &TQORGridSQL::doubleClicked, &list_, handler([this] {
        if (edit_.isEnabled()) edit(chosen());
    }));
}

// An empty master means that the form has no record yet; edit then notes the places it adds.
void TaxList::Loaded(const QString& master) {
    isNew_ = master.isEmpty();
    refresh();
}

void TaxList::refresh() {
    list_.RefreshSQL();
    enable();
}

// The comparisons rely on the rights being ordered from most to least. A user with Read gets no
// Add but may still open a row with Edit, and Delete needs the full right. If MayChange says no,
// the grid and Edit are disabled and the other two buttons are hidden.
void TaxList::enable() {
    const TQORSecurityType right = QORSecurityManager.GetFormIDSecurity(kind_.screen);
    const bool held = MayChange();
    list_.setEnabled(held);
    add_.setVisible(held && right < TQORSecurityType::Read);
    delete_.setVisible(held && right == TQORSecurityType::ReadWriteChangeDelete);
    delete_.setEnabled(list_.GetRowCount() > 0);
    edit_.setEnabled(held && right < TQORSecurityType::NoAccess && list_.GetRowCount() > 0); // a reader looks at it
}

// Without a current row this tells the user and throws, so edit and remove never go on with an
// empty place.
QString TaxList::chosen() {
    if (list_.GetRow()) return list_.CellText("Code");
    inform("The select table is empty; there is nothing to select\r\rInformational Message 5037");
    throw EAbort();
}

// Callers append this to text whose own placeholders are already filled, so a percent sign in a
// code is not taken for one.
QString TaxList::where(const QString& place) const {
    return QString("Employee_ID = %1 AND %2 = %3").arg(QuotedStr(employee_), kind_.key, QuotedStr(place));
}

void TaxList::edit(const QString& place) {
    // The dialog is a temporary that lives until this call ends, so its place can still be read
    // after ShowModal returns. An empty place stands for an addition, and only additions are
    // noted; changes to an existing row are not.
    const auto store = [&](TaxDialog&& dialog) {
        if (dialog.ShowModal() != QDialog::Accepted) return;
        if (place.isEmpty() && isNew_) added_.append(dialog.Place());
        refresh();
        Edited();
    };
    if (&kind_ == &stateTax)
        store(TfrmStateTax(employee_, place));
    else
        store(TfrmLocalTax(employee_, place));
}

void TaxList::remove() {
    const QString place = chosen();
    if (!confirm(QString("Delete this %1 tax information ?").arg(QString(kind_.caption).toLower()))) return;
    const WaitCursor wait;
    db1.Execute(QString("DELETE FROM %1 WHERE ").arg(kind_.table) + where(place));
    // A place deleted by hand is struck from the list, so TakeBack does not try to delete it
    // again. Nothing happens if it was not noted.
    added_.removeOne(place);
    refresh();
    Edited();
}

// Clearing the list makes a second call do nothing.
void TaxList::TakeBack() {
    for (const QString& place : added_) db1.Execute(QString("DELETE FROM %1 WHERE ").arg(kind_.table) + where(place));
    added_.clear();
}

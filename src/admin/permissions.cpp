/*
 * Shows many permission columns of a record as one list with ticks. The values live in hidden
 * checkbox fields, and row n of the list belongs to boxes_[n]. Ticks and boxes are connected both
 * ways, so commands such as Check All change the boxes and the list follows. After a record is
 * loaded, Loaded() brings captions and ticks into line.
 */
#include "admin/permissions.h"

#include "controls/fields/check_box.h"
#include "controls/fields/check_list.h"
#include "controls/form/form_fields.h"
#include "controls/house_style.h"
#include "controls/widgets/side_menu.h"

namespace {

// The order here is the order of the list. Row numbers are not stored, so entries can be inserted
// anywhere, but each column may appear only once, as of() finds a box by its column.
constexpr std::pair<const char*, const char*> permissions[] = {
    {"Approve Orders for Web Publishing", "IsWebPublisher"},
    {"Approve Timecard Batches", "IsTallyrowStatus"},
    {"Can Use Twitter", "IsTwitterUser"},
    {"Change Roles", "IsChangeRoles"},
    {"Edit ACA Fees", "IsACAFeeEdit"},
    {"Edit and Delete History", "IsHistoryEdit"},
    {"Edit Customer Billing and Credit", "IsBillingEdit"},
    {"Edit Employee Payroll Settings", "IsPayrollEdit"},
    {"Edit Internet Passwords", "IsInternetPasswordEdit"},
    {"Edit/View SSNs", "IsFullSSNVisible"},
    {"Enter and Edit Timecards", "IsTallyrowEdit"},
    {"Have a Personal Role", ""},
    {"Manage Enhanced Invoices", "IsEnhancedInvoicing"},
    {"Manage System Message Log", "IsLogViewable"},
    {"Manage/View Flash Report", "IsDynamicsControl"},
    {"Payroll and Accounting is Pre-Payroll only", "PrePayrollOnly"},
    {"PeopleSoft - Commissionable", "IsCommission"},
    {"PeopleSoft - Communication Link", "IsCommAllowed"},
    {"PeopleSoft - History Update Utility", "IsUtilityAllowed"},
    {"Perform Administrative Operations", "IsAdministrator"},
    {"Perform Automatic Update Checks", "IsAutoUpdate"},
    {"Print Dossiers", "IsPrintDossier"},
    {"Print Reports", "IsPrintReporter"},
    {"Send Background Check Requests", "IsBackgroundCheckRequestAllowed"},
    {"View Background Check Results", "IsBackgroundCheckResultsAllowed"},
    {"View Customer Sales History", "IsBillingView"},
    {"View Employee Pay History", "IsPayrollView"},
};

} // namespace

Permissions::Permissions(FormFields& form, const char* personalRole)
    : FormPart(form), list_(form.widget("permissions", new TQORCheckListBox)) {
    list_.setSelectionMode(QAbstractItemView::ExtendedSelection);
    for (const auto& [caption, column] : permissions) {
        // The entry without a column takes the one given to the constructor, so each form can keep
        // its personal role under a different column.
        const char* stored = *column ? column : personalRole;
        TQORCheckbox& box = form.field<TQORCheckbox>(stored, caption, stored);
        box.setVisible(false);
        // Taken before the box is appended, so it is the index that the box is about to get: 0 for
        // the first. The handler keeps a copy of it.
        const int row = int(boxes_.size());
        list_.Add(QLatin1String(caption));
        box.OnChange([this, &box, row] { list_.SetChecked(row, box.GetChecked()); });
        boxes_.append(&box);
    }
    QObject::connect(&list_, &TQORCheckListBox::toggled, &list_, [this](int row, bool checked) { boxes_[row]->SetChecked(checked); });
}

// The column must be one of the table's, or the personal role column given to the constructor; the
// result of the search is used without a test for an unknown name.
TQORCheckbox& Permissions::of(const char* column) const {
    return **std::find_if(boxes_.begin(), boxes_.end(),
                          [column](const TQORCheckbox* one) { return one->A_QORTColumn == QLatin1String(column); });
}

void Permissions::CheckAll(bool on) {
    for (TQORCheckbox* one : boxes_) one->SetChecked(on);
}

void Permissions::ToggleSelected() {
    // Each selected row is turned round on its own, so a mixed selection stays mixed: on and off
    // become off and on.
    for (const QModelIndex& one : list_.selectionModel()->selectedRows()) boxes_[one.row()]->SetChecked(!boxes_[one.row()]->GetChecked());
}

// The same three actions serve the side menu and the list's context menu, so enabling them in
// SecurityChanged() covers both. Before this call the list has no actions of its own and that loop
// has nothing to do.
void Permissions::AddTo(TQORSmoothMenu& menu) {
    QAction* all = menu.addItem("Permissions");
    list_.setContextMenuPolicy(Qt::ActionsContextMenu);
    list_.addActions({menu.addSubItem(all, "Check All", [this] { CheckAll(true); }),
                      menu.addSubItem(all, "Uncheck All", [this] { CheckAll(false); }),
                      menu.addSubItem(all, "Toggle Check for Selected Permissions", [this] { ToggleSelected(); })});
}

void Permissions::SecurityChanged() {
    list_.AllowChecking = MayChange();
    setHouseMark(&list_, "quiet", !MayChange());
    for (QAction* one : list_.actions()) one->setEnabled(MayChange());
}

void Permissions::Loaded(const QString&) {
    for (int row = 0; row < boxes_.size(); ++row) {
        list_.item(row)->setText(boxes_[row]->GetLabel()); // as the customer calls it
        list_.SetChecked(row, boxes_[row]->GetChecked());
    }
}

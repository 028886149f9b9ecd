#include "admin/permissions.h"

#include "controls/check_box.h"
#include "controls/form_fields.h"
#include "screens/desk_roles.h"

namespace {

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

QList<TQORCheckbox*> AddPermissions(FormFields& form, const char* personalRole) {
    QList<TQORCheckbox*> boxes;
    for (const auto& [caption, column] : permissions) {
        const char* stored = *column ? column : personalRole;
        TQORCheckbox& box = form.field<TQORCheckbox>(stored, caption, stored);
        boxes.append(&box);
    }
    return boxes;
}

QStringList RoleTabNames() {
    QStringList names;
    for (const DeskRole& role : deskRoles) names.append(QLatin1String(role.name));
    return names;
}

/*
 * Maintains the rows of USERROLE: general fields, permissions and the access to each branch. The
 * fields name the columns they belong to, while branch access lives in a table of its own and is
 * written by a callback. Saving and deleting are both followed by SECURITY_RECONCILE, which has to
 * run after the role itself has been changed.
 */
#include "admin/marked_rows.h"
#include "admin/permissions.h"
#include "admin/security_groups.h"
#include "controls/fields/combo.h"
#include "controls/fields/text_edit.h"
#include "controls/widgets/side_menu.h"
#include "core/sql.h"
#include "screens/forms/maintenance_form.h"
#include "screens/forms/modal_screen.h"
#include "screens/session/desk_roles.h"

#include <QAction>
#include <QLabel>
#include <QStatusBar>

namespace {

// What somebody may do who comes with a Windows login: its groups at the server lead to a role.
class TfrmManageRoles : public TBaseMaintenanceForm {
public:
    TfrmManageRoles()
        : TBaseMaintenanceForm("AD01", {"USERROLE", "UserRoleKey"},
                               {.procedure = "GRID_LOOKUP_ManageRoles",
                                .key = "Role Key",
                                .title = "Manage Role",
                                .one = "role",
                                .none = "No Roles currently entered"}) {
        resize(1100, 640);
    }

private:
    QLabel& lblTitle = heading("Manage Roles");
    // Members are built in the order they stand in, so each page is made before the fields and
    // grids that follow it.
    QWidget& generalPage = page("General");
    TQORxEdit& pdeROLEID =
        field<TQORxEdit>("pdeROLEID", "Role ID", "UserRoleKey").required().refuses([this] { return RefusedKey(pdeROLEID, "Role IDs"); });
    TQORCombo& cbLabelGroup = field<TQORCombo>("cbLabelGroup", "Label Group", "LabelGroup").labelGroups().required().left();
    // The groups are read once, while the window is being built.
    TQORCombo& cbScreenGroup = field<TQORCombo>("cbScreenGroup", "Screen Group", "ScreenGroupKey").items(SecurityGroups()).required();
    TQORCombo& cbBranch = field<TQORCombo>("cbBranch", "Branch", "BranchKey").codes("CFG_BranchProfile").required();
    TQORCombo& cbRoleTab = field<TQORCombo>("cbRoleTab", "Default Tab", "DefaultRoleTab").items(DeskRoleNames()).required();
    TQORxEdit& edLoginGroup = field<TQORxEdit>("edLoginGroup", "Windows Group", "LoginGroup").wide();

    QWidget& permissionsPage = page("Permissions");
    Permissions permissions{*this, "IsPersonalRole"};

    QWidget& branchesPage = page("Branch Access");
    // The first callback gives the value that follows the present one in a row, the second stores
    // one branch. The first refers to the member being built here, so it may run only once
    // construction is over.
    MarkedRows branches{
        *this,
        {"gridBranchAccess", "GRID_ROLE_SECURITY", "Branch ID", "Access"},
        [this](int row) { return OtherAccess(branches.grid.CellText("Access", row)); },
        [](const QString& role, const QString& branch, const QString& access) {
            const QString row = QString("UserRoleKey = %1 AND BranchKey = %2").arg(QuotedStr(role), QuotedStr(branch));
            // Deleting first lets one statement serve both for a branch that has a row and for one
            // that has none, and leaves a single row for each pair of role and branch. Only the
            // text "Yes" sets the bit.
            db1.Execute(QString("DELETE FROM USERROLEBRANCH WHERE %1 INSERT INTO USERROLEBRANCH (UserRoleKey, BranchKey, IsAccessList) "
                                "VALUES (%2, %3, %4)")
                            .arg(row, QuotedStr(role), QuotedStr(branch), SQLBit(access == "Yes")));
        }};

    // The base comes first, so that the gap and the permissions follow its own entries.
    void MakeMenu() override {
        TBaseMaintenanceForm::MakeMenu();
        menu().addGap();
        permissions.AddTo(menu());
    }

    void SecurityChanged() override {
        TBaseMaintenanceForm::SecurityChanged();
        // Permissions can be changed only while a role is being added or edited, not while
        // browsing.
        menu().Enable("Permissions", mode() != Mode::Browse);
    }

    void ListShown() override {
        const int roles = list().GetRowCount();
        status().showMessage(QString::number(roles) + (roles == 1 ? " role" : " roles"));
    }

    QString RecordName() const override { return pdeROLEID.GetEditText(); }

    void LoadNew() override { cbLabelGroup.SetEditText("DEFAULT"); }

    // The argument is ignored: new and changed roles are reconciled alike.
    void AfterSave(bool) override { db1.Execute("EXECUTE SECURITY_RECONCILE"); }

    bool DeleteRecord() override {
        // When the base reports that nothing was deleted, the reconciling is skipped as well.
        if (!TBaseMaintenanceForm::DeleteRecord()) return false;
        db1.Execute("EXECUTE SECURITY_RECONCILE");
        return true;
    }
};

} // namespace

void RegisterRoles() { RegisterModalScreen<TfrmManageRoles>("AD01"); }

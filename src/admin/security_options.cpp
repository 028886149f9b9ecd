/*
 * Builds the screen from which security is administered: a table of options, each with a group, a
 * button, a line of text and a function, becomes boxes of buttons when the form is created. A
 * click runs the option's function through handler(). Two of the options open forms defined here,
 * for a user's branches and for a user's label group, and both start at whoever is logged in. The
 * others call the functions for groups, open screen AD01 or run a report query. While
 * Trusted.FActive is set, the options marked byServer stay visible but can't be used.
 */
#include "admin/administrator.h"
#include "admin/chosen_record.h"
#include "admin/custom_queries.h"
#include "admin/marked_rows.h"
#include "admin/security_groups.h"
#include "controls/widgets/side_menu.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "database/login_modes.h"
#include "screens/forms/modal_screen.h"
#include "screens/forms/scroll_form.h"
#include "screens/openers.h"
#include "screens/session/user.h"

#include <QAction>
#include <QGridLayout>
#include <QGroupBox>
#include <QLabel>
#include <QMenu>
#include <QPushButton>

namespace {

// Access is kept in the grid as a word, "Yes" or "-". Toggling and the two menu items for all rows
// only change the marks, and the second function given to MarkedRows turns a mark into the bit for
// the database.
class TfrmMgBrSec : public ChosenRecordForm {
public:
    TfrmMgBrSec() : ChosenRecordForm("Manage User Branch Security", "User", {"CFG_UserProfile", "User_ID"}) { resize(760, 560); }

private:
    QLabel& note = widget("note", new QLabel("The user is always granted access to their default branch as specified in Manage Users"));
    MarkedRows branches{*this,
                        {"gridBranches", "GRID_USER_SECURITY", "Branch ID", "Access"},
                        [this](int row) { return OtherAccess(branches.grid.CellText("Access", row)); },
                        [](const QString& user, const QString& branch, const QString& access) {
                            // Whatever isn't "-" after trimming counts as access, so "Yes" passes
                            // true and " - " passes false.
                            db1.Execute(QString("EXECUTE SECURITY_BRANCH_HELPER %1, %2, %3")
                                            .arg(QuotedStr(user), QuotedStr(branch), SQLBit(access.trimmed() != "-")));
                        }};

    QStringList Items() const override { return ActiveUsers(); }
    // A No leaves without saving. After a Yes the form can be left only if Save() succeeds.
    bool MayLeave() override { return !confirm("Apply the pending security changes ?\r\n") || Save(); }

    void MakeMenu() override {
        ChosenRecordForm::MakeMenu();
        menu().addGap();
        menu()
            .addItem("Toggle Current Branch Access",
                     [this] {
                         // Steps the mark and then goes down a row, so that pressing Ctrl+T again
                         // and again works through the list.
                         branches.StepOn(branches.grid.GetRow());
                         branches.grid.IncRow();
                     })
            ->setShortcut(Qt::CTRL | Qt::Key_T);
        menu().addItem("Access All", [this] { setAll("Yes"); })->setShortcut(Qt::CTRL | Qt::Key_A);
        menu().addItem("Access None", [this] { setAll("-"); })->setShortcut(Qt::CTRL | Qt::Key_N);
        // The menu of a row offers the very actions of the side menu, shortcuts included. They are
        // found by caption, so a caption changed above has to be changed here too.
        branches.grid.SetRowMenu([this](QMenu& rows) {
            for (const char* caption : {"Toggle Current Branch Access", "Access All", "Access None"})
                rows.addAction(menu().MenuItemByCaption(QLatin1String(caption)));
        });
        menu().addGap();
        menu().addItem("Change Branch Password", [] { ChangeBranchPassword(); });
    }

    void setAll(const char* access) {
        // Rows count from 1, and the last one is GetRowCount() itself.
        for (int row = 1; row <= branches.grid.GetRowCount(); ++row) branches.Set(row, QLatin1String(access));
    }
};

class Tfrmculg : public ChosenRecordForm {
public:
    Tfrmculg() : ChosenRecordForm("User Label Group", "User", {"CFG_UserProfile", "User_ID"}) {}

private:
    QLabel& note = widget("note", new QLabel("Please select a user and their label group"));
    TQORCombo& cbGroup = field<TQORCombo>("cbGroup", "Label Group", "LabelGroup").labelGroups().wide();

    QStringList Items() const override { return ActiveUsers(); }

    // Names TBaseForm outright, so a ReadRecord of ChosenRecordForm doesn't run for this form.
    bool ReadRecord() override { return TBaseForm::ReadRecord(); }
    void AfterLoad() override {
        // A code that the list doesn't have is shown as DEFAULT, the counterpart of SaveRecord,
        // which stores DEFAULT as NULL.
        if (cbGroup.IndexOfCode(cbGroup.GetCDCode()) < 0) cbGroup.SelectCode("DEFAULT");
    }
    bool SaveRecord() override {
        const QString group = cbGroup.GetCDCode();
        // NULL goes in as a bare word and other groups as quoted text. Both arguments are in one
        // arg() call, so a "%2" within a group's code isn't taken for a placeholder.
        db1.Execute(QString("UPDATE CFG_UserProfile SET LabelGroup = %1 WHERE User_ID = %2")
                        .arg(group == "DEFAULT" ? "NULL" : QuotedStr(group), QuotedStr(PrimaryID())));
        return true;
    }
};

// The form lives on the stack, so it is gone as soon as ShowModal() returns. Each instance is a
// plain function without arguments and fits Option::open as it is.
template <class Form>
void openForMyself() {
    Form form;
    form.Choose(User.ID);
    form.ShowModal();
}

void report(const char* title, const char* query) {
    CustomQuery(QLatin1String(title), QLatin1String(query), TCustomQueryFormat::PlainText);
}

struct Option {
    const char *group, *button, *line;
    // A bare function pointer, so a lambda in the table can't capture anything.
    void (*open)();
    bool byServer = false; // a Windows login has it from the server
};
// Options of the same group have to stand together: FormCreate starts a new box whenever the group
// differs from that of the option before.
const Option options[] = {
    {"Security Groups", "New Screen Group", "Create a new screen security group", NewSecurityGroup},
    {"Security Groups", "Edit Screen Group", "Edit an existing screen security group", [] { ManageSecurityGroups(); }},
    {"Security Groups", "Delete Screen Group", "Delete a screen security group", DeleteSecurityGroup},
    {"User Security", "Screen Security", "Edit a user's screen security", ManageGroupsOfUsers, true},
    {"User Security", "Branch Security", "Edit a user's branch security",
     [] {
         if (MayChangeBranchSecurity()) openForMyself<TfrmMgBrSec>();
     },
     true},
    {"User Security", "Label Group", "Change a user's label group", openForMyself<Tfrmculg>, true},
    {"User Security", "Active Directory Roles", "Edit Active Directory security roles", [] { OpenScreen({.screen = "AD01"}); }},
    {"Security Reports", "Xref Report", "A cross reference report of which users are in which security groups",
     [] { report("Security Cross Reference", "EXECUTE SECURITY_REPORT_XREF"); }},
    {"Security Reports", "Content Report", "Report of the settings in your security groups",
     [] { report("Security Settings", "EXECUTE SECURITY_REPORT_GROUPS"); }},
};

class Tfrmselsecopt : public TBaseScrollForm {
public:
    Tfrmselsecopt() : TBaseScrollForm("UT01") { setWindowTitle("Security Options"); }

private:
    QLabel& lblMode = widget("lblMode", new QLabel);

    void FormCreate() override {
        lblMode.setText(QString("System Security Mode: ") + db1.Config(Key::BranchFilter).toUpper());
        QGridLayout* lines = nullptr;
        QLatin1String title;
        for (const Option& option : options) {
            // The title is empty at first, so the first option always makes a box and lines is set
            // before a button needs it.
            if (title != QLatin1String(option.group)) {
                title = QLatin1String(option.group);
                auto& rows = widget(option.group, new QGroupBox(title));
                lines = new QGridLayout(&rows);
                lines->setContentsMargins(0, 0, 0, 0);
                lines->setColumnMinimumWidth(0, 160);
                lines->setColumnStretch(1, 1);
            }
            auto* button = new QPushButton(QLatin1String(option.button));
            button->setObjectName(QLatin1String(option.button));
            button->setAutoDefault(false);
            const bool works = !option.byServer || !Trusted.FActive;
            button->setEnabled(works);
            // Taken once for both widgets: adding the button raises rowCount(), and the label
            // would land a row lower. An empty QGridLayout already counts one row, so the first
            // button stands in row 1.
            const int row = lines->rowCount();
            lines->addWidget(button, row, 0);
            lines->addWidget(new QLabel(works ? QLatin1String(option.line) : QLatin1String("Inactive with Active Directory Integration")),
                             row, 1);
            // The captured option is an entry of the constant table, not a copy in the loop, so it
            // is still there when the click comes.
            connect(button, &QPushButton::clicked, this, handler([&option] { option.open(); }));
        }
    }
};

} // namespace

void RegisterSecurityOptions() { RegisterModalScreen<Tfrmselsecopt>("SECURITY"); }

#include "admin/screens.h"
#include "controls/check_box.h"
#include "controls/grid.h"
#include "screens/command_line.h"
#include "screens/openers.h"
#include "support/person.h"
#include "support/session.h"
#include "support/windows.h"

namespace {

class Users : public testing::Test {
protected:
    Users() {
        RegisterAdminScreens();
        CLOptions.SAPassword = QStringLiteral("demo"); // proved at the desk
    }
    ~Users() override { CLOptions.SAPassword.clear(); }

    static void open(const char* screen, const std::function<void(TBForm&)>& work) {
        const InNextDialog next([&](QDialog& dialog) {
            work(dynamic_cast<TBForm&>(dialog));
            Click(dynamic_cast<TBForm&>(dialog), "Close");
        });
        OpenScreen({.screen = QLatin1String(screen)});
    }

    bool enters(const char* user, const char* password) const {
        TQORDatabase other;
        const QuietErrors quiet(other);
        try {
            other.DSNConnect(session.source(), QLatin1String(user), QLatin1String(password));
            return other.DoesTableRowExist(QStringLiteral("CFG_UserProfile"), QStringLiteral("1 = 1"));
        } catch (const EAbort&) {
            return false;
        }
    }
    static void check(TBForm& form, const char* name, bool on) {
        static_cast<TQORCheckbox*>(form.fieldNamed(QString::fromLatin1(name)))->SetChecked(on);
    }
    static void select(TBForm& form, const char* key, const char* caption = "User ID") {
        ASSERT_TRUE(form.findChild<TQORGridSQL*>()->SelectRow({QLatin1String(caption)}, {QLatin1String(key)}));
    }

    Session session;
};

} // namespace

// Who has a profile can log in, and who leaves can't any more.
TEST_F(Users, ComeAndGoWithTheirLogins) {
    const auto warned = [&] {
        session.answers.expect(QStringLiteral("recommended to use the \"Manage Security\" option"));
    };
    open("USERS", [&](TBForm& form) {
        Click(form, "New");
        session.answers.expect(QStringLiteral("User ID demo already exists."));
        Type(form, "pdedUserID", QStringLiteral("demo"));
        Type(form, "pdedUserID", QStringLiteral("HELEN"));
        Type(form, "pdedFirstName", QStringLiteral("Helen"));
        Type(form, "pdedLastName", QStringLiteral("O'Hara"));
        form.fieldNamed(u"pdcbBranch")->SetEditText(QStringLiteral("CHI"));
        form.fieldNamed(u"pdcbRoleTab")->SetEditText(QStringLiteral("Sales"));
        session.answers.expect(QStringLiteral("Please enter a new password"));
        Click(form, "Save");
        Type(form, "edNewPassword", QStringLiteral("it's [secret]"));
        check(form, "IsPayrollView", true);
        shoot(form, "user");
        Click(form, "Save");
        EXPECT_EQ(form.windowTitle(), "Manage User - Helen O'Hara");
        EXPECT_TRUE(enters("HELEN", "it's [secret]"));

        Click(form, "Edit");
        Type(form, "edNewPassword", QStringLiteral("another"));
        session.answers.expect(QStringLiteral("The login password of Helen O'Hara has been reset."));
        Click(form, "Reset Password");
        EXPECT_TRUE(enters("HELEN", "another"));
        check(form, "pdckActive", false);
        session.answers.expect(QStringLiteral("Do you want to change ZentraMATCHes"), Answer::No);
        session.answers.expect(QStringLiteral("Are you sure you want to continue?"), Answer::Yes);
        Click(form, "Save");
        EXPECT_FALSE(enters("HELEN", "another"));
        warned();
    });
    EXPECT_EQ(db1.Query(QStringLiteral("SELECT Active, IsPayrollView, IsPayrollEdit, TeamKey, LabelGroup FROM "
                                       "CFG_UserProfile WHERE User_ID = 'HELEN'"))
                  .joined(0, QStringLiteral("|")),
              "0|1|0|TEAMLESS|DEFAULT|");

    open("USERS", [&](TBForm& form) {
        select(form, "GRACE");
        session.answers.expect(QStringLiteral("Delete this user ?"), Answer::Yes);
        Click(form, "Delete");
        EXPECT_FALSE(enters("GRACE", "demo"));
        EXPECT_TRUE(enters("BOB", "demo"));
        warned();
    });
    EXPECT_EQ(db1.ExecuteCommand(QStringLiteral("SELECT COUNT(*) FROM SecurityGroupMember WHERE User_ID = 'GRACE'")),
              "0");
}

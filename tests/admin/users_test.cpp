/*
 * Plays the administrator's work on users, roles, groups, branches and passwords through the real
 * screens, then checks the outcome in the database and, where access is the point, by connecting
 * as the user concerned. The fixture's open hands each screen to a lambda, and session.answers
 * holds the messages that are to come, with the reply to give. A dialog opened by a click is
 * handled by an InNextDialog that has to exist before that click. Tests that change who is logged
 * in do so through logIn, which renews the connection and the global User and security data
 * together.
 */
#include "admin/fixture.h"
#include "admin/security_groups.h"
#include "controls/fields/check_box.h"
#include "controls/fields/check_list.h"
#include "controls/fields/combo.h"
#include "controls/fields/text_edit.h"
#include "controls/grid/grid.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "database/login_modes.h"
#include "database/logs.h"
#include "database/record_facts.h"
#include "database/row_lock.h"
#include "orders/screens.h"
#include "screens/forms/record_form.h"
#include "screens/records/record_changes.h"
#include "screens/session/command_line.h"
#include "support/days.h"
#include "support/played_service.h"
#include "support/row_menu.h"

#include <QLabel>
#include <QPushButton>
#include <QTabWidget>
#include <QTableView>

namespace {

// Adds to the administration fixture what tests about people need: trying a login, ticking a
// field, choosing a grid row, founding a branch and changing the session's user.
class Users : public Administration {
protected:
    explicit Users(TestDatabase::Content content = TestDatabase::Content::Seeded) : Administration(content) {
        CLOptions.SAPassword = "demo"; // proved at the desk
    }
    // The option is global and outlives the fixture, so it is emptied again for whatever test runs
    // next.
    ~Users() override { CLOptions.SAPassword.clear(); }

    // Tries the login on a connection of its own, so the session stays as it is. Connecting isn't
    // enough: a row of CFG_UserProfile must be readable, too. Only EAbort counts as "no"; another
    // kind of exception goes through to the test.
    bool enters(const char* user, const char* password) const {
        TQORDatabase other;
        const QuietErrors quiet(other);
        try {
            other.DSNConnect(session.source(), QLatin1String(user), QLatin1String(password));
            return other.DoesTableRowExist("CFG_UserProfile", "1 = 1");
        } catch (const EAbort&) {
            return false;
        }
    }
    static void check(TBForm& form, const char* name, bool on) {
        static_cast<TQORCheckbox*>(form.fieldNamed(QString::fromLatin1(name)))->SetChecked(on);
    }
    // The assertion ends only this helper, not the test that called it. If the row is missing, the
    // failure is recorded but the steps that follow still run, on whatever row is current. Screens
    // that list something other than users pass their own caption.
    static void select(TBForm& form, const char* key, const char* caption = "User ID") {
        ASSERT_TRUE(form.findChild<TQORGridSQL*>()->SelectRow({QLatin1String(caption)}, {QLatin1String(key)}));
    }
    // The branch has to be saved before anything else can refer to LAK. The message is announced
    // after the save because it comes up only once the work on the screen is over.
    void foundLakeside() {
        open("AD02", [&](TBForm& form) {
            typeLakeside(form);
            Click(form, "Save");
            session.answers.expect("check your security definitions");
        });
    }
    // The order matters: the old connection is closed first, the new one opened, and User.ID set
    // before ReadSettings, which reads the profile of that ID over db1. The security manager is
    // initialized last, so that it starts from the new user. Without the last two steps the
    // program would go on with the rights of the one before.
    void logIn(const char* user, const char* password) const {
        db1.SetActive(false);
        db1.DSNConnect(session.source(), QLatin1String(user), QLatin1String(password));
        User.ID = QLatin1String(user);
        User.ReadSettings(db1);
        QORSecurityManager.Initialize();
    }
};

// Takes the demo content instead of the seeded one and registers the order screens, without which
// OM01 couldn't be opened by its ID.
class UsersAtWork : public Users { // with customers who order
protected:
    UsersAtWork() : Users(TestDatabase::Content::Demo) { RegisterOrderScreens(); }
};

} // namespace

TEST_F(Users, GetOnePasswordUpToTheChosenOne) {
    open("USERS", [&](TBForm& form) {
        auto& users = *form.findChild<TQORGridSQL*>();
        // Row 2 is the chosen user, and with ckRange ticked the reset runs from the first row down
        // to him: rows 1 and 2, hence "2 users". Row 3 is tried as well, to show that the range
        // ends there.
        users.SetRow(2);
        Click(form, "Edit");
        Type(form, "edNewPassword", "shared");
        check(form, "ckRange", true);
        session.answers.expect("Reset the passwords for 2 users ?", Answer::Yes);
        session.answers.expect("The login passwords of the users from");
        Click(form, "Reset Password");
        for (int row = 1; row <= 3; ++row) EXPECT_EQ(enters(users.CellText("User ID", row).toUtf8().constData(), "shared"), row < 3) << row;

        // The database user goes before the login it belongs to. Anna is still listed on the
        // screen, so the next reset meets a login that no longer exists.
        Define("EXECUTE sp_dropuser 'ANNA' EXECUTE sp_droplogin 'ANNA'"); // by somebody at the server
        Type(form, "edNewPassword", "better");
        session.answers.expect("Reset the passwords for 2 users ?", Answer::Yes);
        session.answers.expect("ANNA");
        // Yes goes on to the next user in spite of the error, so BOB gets the new password
        // although ANNA, before him, failed. Since one reset is still owed, the field keeps its
        // text.
        session.answers.expect("Error resetting the password for Anna", Answer::Yes);
        Click(form, "Reset Password");
        EXPECT_TRUE(enters("BOB", "better"));
        EXPECT_EQ(shown(form, "edNewPassword"), "better") << "it isn't done yet";
        Click(form, "Cancel");
    });
}

TEST_F(Users, BeginWithThePasswordOfTheOffice) {
    // Stored before the screen opens. No password is typed below, so the login can have it only
    // from this setting; without the setting, saving a new user asks for one, as the next test
    // shows.
    StoreSetting(QLatin1String(Key::NewLoginPassword.key), "start-42");
    open("USERS", [&](TBForm& form) {
        Click(form, "New");
        // The first entry names std::pair because the type of the list can't be deduced from bare
        // braces; the entries after it take their type from it.
        for (const auto& [field, text] : {std::pair{"pdedUserID", "OTTO"}, {"pdedFirstName", "Otto"}, {"pdedLastName", "Lake"}})
            Type(form, field, text);
        form.fieldNamed(u"pdcbBranch")->SetEditText("CHI");
        Click(form, "Save");
        // This reminder comes once, when the screen is left after users were saved, not at each
        // save. That is why it is announced as the last thing in the work.
        session.answers.expect("recommended to use the \"Manage Security\" option");
    });
    EXPECT_TRUE(enters("OTTO", "start-42"));
}

// Who has a profile can log in, and who leaves can't any more.
TEST_F(Users, ComeAndGoWithTheirLogins) {
    // Called at the end of the work on each screen, however many users were saved or deleted
    // there.
    const auto warned = [&] { session.answers.expect(QString("recommended to use the \"Manage Security\" option")); };
    open("USERS", [&](TBForm& form) {
        auto& pages = *form.findChild<QTabWidget*>();
        // Starts on the second page, so that New has to turn back to the first one by itself.
        pages.setCurrentIndex(1);
        Click(form, "New");
        EXPECT_EQ(pages.currentIndex(), 0) << "where his name is typed";
        // The clash is reported as soon as the ID is typed, not at the save, so the message must
        // be expected before typing. HELEN then replaces it without another message.
        session.answers.expect("User ID demo already exists.");
        Type(form, "pdedUserID", "demo");
        Type(form, "pdedUserID", "HELEN");
        Type(form, "pdedFirstName", "Helen");
        Type(form, "pdedLastName", "O'Hara");
        form.fieldNamed(u"pdcbBranch")->SetEditText("CHI");
        form.fieldNamed(u"pdcbRoleTab")->SetEditText("Sales");
        session.answers.expect("Please enter a new password");
        Click(form, "Save");
        // The apostrophe and the brackets have a meaning in SQL. The login works with exactly this
        // text only if it is quoted properly on its way to the server.
        Type(form, "edNewPassword", "it's [secret]");
        for (const char* right : {"IsPayrollView", "IsPayrollEdit"}) check(form, right, true);
        shoot(form, "user");
        Click(form, "Save");
        EXPECT_EQ(form.windowTitle(), "Manage User - Helen O'Hara");
        EXPECT_TRUE(enters("HELEN", "it's [secret]"));
        // Ticking the payroll rights must make her a member of the database role for payroll and
        // of nothing more: 0 for administrator, 1 for payroll, 0 for SSN. The rights in the
        // profile alone wouldn't show that the server enforces them.
        EXPECT_EQ(rowOf("SELECT IS_ROLEMEMBER('CALVANE_ADMINISTRATOR', 'HELEN'), IS_ROLEMEMBER('CALVANE_PAYROLL', 'HELEN'), "
                        "IS_ROLEMEMBER('CALVANE_SSN', 'HELEN')"),
                  "0|1|0|");

        Click(form, "Edit");
        Type(form, "edNewPassword", "another");
        session.answers.expect("The login password of Helen O'Hara has been reset.");
        Click(form, "Reset Password");
        EXPECT_TRUE(enters("HELEN", "another"));
        Type(form, "edNewPassword", "third");
        session.answers.expect("The login password of Helen O'Hara has been reset.");
        Click(form, "Save"); // sets it, too
        EXPECT_TRUE(enters("HELEN", "third"));
        EXPECT_EQ(shown(form, "edNewPassword"), "") << "the next user doesn't get it";
        Click(form, "Edit");
        check(form, "pdckActive", false);
        // Whoever is made inactive may leave searches behind. No means that nobody takes them
        // over, so a second question makes sure before the login is removed.
        session.answers.expect("Do you want to change ZentraMATCHes", Answer::No);
        session.answers.expect("Are you sure you want to continue?", Answer::Yes);
        Click(form, "Save");
        EXPECT_FALSE(enters("HELEN", "third"));

        Click(form, "Edit"); // who comes back needs a password again
        check(form, "pdckActive", true);
        // Emptied on purpose: her former login was dropped with the deactivation, so there is no
        // password to fall back on. The save is refused and no login comes to life.
        Type(form, "edNewPassword", {});
        session.answers.expect("Please enter a new password");
        Click(form, "Save");
        EXPECT_FALSE(enters("HELEN", ""));
        // No drops the changes, so the profile keeps Active = 0. The row read after the screen has
        // closed shows this, as well as the team and label group that were never typed and come by
        // default.
        session.answers.expect("Changes have not been saved.", Answer::No);
        Click(form, "Cancel");
        warned();
    });
    EXPECT_EQ(rowOf("SELECT Active, IsVisible, IsPayrollView, IsPayrollEdit, TeamKey, LabelGroup FROM "
                    "CFG_UserProfile WHERE User_ID = 'HELEN'"),
              "0|1|1|1|TEAMLESS|DEFAULT|");

    // Grace has a search and an open task, Frank a search and a task that is completed. Each
    // deletion below therefore meets a different set of questions.
    db1.Execute("INSERT INTO ZentraMATCHSearches (ZentraMATCHKey, UserKey) VALUES ('M0000001', 'GRACE'), ('M0000002', 'FRANK') "
                "INSERT INTO Planner (PlannerKey, UserOwner, IsCompleted) VALUES ('P0000001', 'GRACE', 0), ('P0000002', 'FRANK', 1)");
    open("USERS", [&](TBForm& form) {
        select(form, "GRACE");
        session.answers.expect("Delete this user ?", Answer::Yes);
        // No stops the deletion at the first obstacle, before the question about the searches is
        // asked.
        session.answers.expect("still has 1 open task", Answer::No);
        Click(form, "Delete");
        // Gives both tasks to Anna, so that the question about tasks doesn't come again and the
        // one about searches is reached.
        db1.Execute("UPDATE Planner SET UserOwner = 'ANNA'");
        session.answers.expect("Delete this user ?", Answer::Yes);
        // Cancel differs from No: it gives up the whole deletion, so Grace can still log in. No,
        // in the next attempt, goes on without an heir, and her search is deleted with her.
        session.answers.expect("Do you want to change ZentraMATCHes", Answer::Cancel);
        Click(form, "Delete");
        EXPECT_TRUE(enters("GRACE", "demo"));
        session.answers.expect("Delete this user ?", Answer::Yes);
        session.answers.expect("Do you want to change ZentraMATCHes", Answer::No);
        session.answers.expect("Are you sure you want to continue?", Answer::Yes);
        Click(form, "Delete");
        EXPECT_FALSE(enters("GRACE", "demo"));
        // Saving a user who stays active must ask nothing and leave his search alone; M0000002 is
        // still there afterwards.
        select(form, "FRANK");
        Click(form, "Edit");
        Type(form, "pdedTitle", "Recruiter");
        Click(form, "Save");
        EXPECT_EQ(rowOf("SELECT ZentraMATCHKey, UserKey FROM ZentraMATCHSearches"), "M0000002|FRANK|") << "only hers are given up";
        QObject list;
        bool isTold = false;
        // The listener is set before the deletion, since the notice is sent while the search
        // changes hands.
        recordChanges.Listen(&list, "ZentraMATCHSearches", [&isTold](const QString&, QObject*) { isTold = true; });
        session.answers.expect("Delete this user ?", Answer::Yes);
        session.answers.expect("Do you want to change ZentraMATCHes", Answer::Yes);
        {
            // Only Yes brings up this list of people. The handler goes through its rows for ERIN,
            // selects her and presses Return, which takes her as the heir.
            const InNextDialog heir([](QDialog& dialog) {
                auto& people = *dialog.findChild<QTableView*>();
                for (int row = 0; row < people.model()->rowCount(); ++row)
                    if (people.model()->index(row, 0).data().toString().contains("ERIN")) people.selectRow(row);
                QTest::keyClick(&people, Qt::Key_Return);
            });
            Click(form, "Delete");
        }
        EXPECT_EQ(rowOf("SELECT ZentraMATCHKey, UserKey FROM ZentraMATCHSearches"), "M0000002|ERIN|") << "handed over";
        EXPECT_SOON(isTold) << "whoever lists them";
        // Carla's search is given up with No while Erin holds an inherited one. Only M0000003 may
        // go; a deletion that took more than the leaver's own rows would lose M0000002 as well.
        db1.Execute("INSERT INTO ZentraMATCHSearches (ZentraMATCHKey, UserKey) VALUES ('M0000003', 'CARLA')");
        select(form, "CARLA");
        session.answers.expect("Delete this user ?", Answer::Yes);
        session.answers.expect("Do you want to change ZentraMATCHes", Answer::No);
        session.answers.expect("Are you sure you want to continue?", Answer::Yes);
        Click(form, "Delete");
        EXPECT_EQ(rowOf("SELECT ZentraMATCHKey, UserKey FROM ZentraMATCHSearches"), "M0000002|ERIN|") << "nor does she get these";
        EXPECT_TRUE(enters("BOB", "demo"));
        select(form, "demo");
        session.answers.expect("Delete this user ?", Answer::Yes);
        session.answers.expect("You are editing your own Calvane user id", Answer::No);
        Click(form, "Delete");
        EXPECT_TRUE(enters("demo", "demo"));
        // Each of these would shut the administrator out of his own work, so each brings the same
        // warning. No stops the save but leaves the form in editing; Cancel then asks once more,
        // and No there drops the change before the next round.
        for (const char* needed : {"pdckActive", "pdckVisible", "IsAdministrator"}) {
            Click(form, "Edit");
            check(form, needed, false);
            session.answers.expect("You are editing your own Calvane user id", Answer::No);
            Click(form, "Save");
            session.answers.expect("Changes have not been saved.", Answer::No);
            Click(form, "Cancel");
        }
        warned();
    });
    // Deleting a user must also clear her group memberships, which are kept in a table of their
    // own.
    EXPECT_EQ(db1.ExecuteCommand("SELECT COUNT(*) FROM SecurityGroupMember WHERE User_ID = 'GRACE'"), "0");
}

// A back office that is down keeps nobody's login alive.
TEST_F(Users, LeaveWhileTheBackOfficeIsDown) {
    // Together the two settings make the deletion turn to the back office, whose database doesn't
    // exist here. The error is shown, but Grace's login must be gone all the same.
    Configure(Key::PayrollType, "DYN-QUEL");
    db1.Execute("UPDATE CFG_Configuration SET DynamicsServerName = 'BACK'");
    open("USERS", [&](TBForm& form) {
        select(form, "GRACE");
        session.answers.expect("Delete this user ?", Answer::Yes);
        session.answers.expect("Invalid object name 'QUEL_DYNAMICS_MSTR.dbo.sysusers'");
        Click(form, "Delete");
        EXPECT_FALSE(enters("GRACE", "demo"));
        session.answers.expect("recommended to use the \"Manage Security\" option");
    });
}

// He logs in at the job-posting service with the password that the office gave him.
TEST_F(Users, WhoPublishAreSavedOnceTheServiceTakesThem) {
    // Each pair is a text to look for in the request and the answer to it. "abc" is followed by
    // the start of the closing tag, so the refusal fits the password "abc" but not "abcdefgh",
    // which goes on to the answer for BOB.
    PlayedService service({{"<Branch_", "<Branch_AddResponse/>"},
                           {"<ContactPassword>abc</", "<a><Contact_AddResponse/><ErrorMessage>Too short</ErrorMessage></a>"},
                           {"<ContactCode>BOB</", "<Contact_AddResponse/>"}});
    Configure(Key::JobPosting, "Yes");
    Configure(Key::CompanyCode, "17");
    Configure(Key::ServiceURL, qPrintable(service.address("/admin.asmx")));
    // Adds the two flags to one number: 0 when neither is set, 2 when both are. A result of 1
    // would mean that only half of the change was saved.
    const auto stored = [] {
        return db1.ExecuteCommand("SELECT CONVERT(int, IsWebPublisher) + IsUserInDataFrenzy FROM CFG_UserProfile WHERE User_ID = 'BOB'");
    };
    open("USERS", [&](TBForm& form) {
        select(form, "BOB");
        Click(form, "Edit");
        check(form, "IsWebPublisher", true);
        form.fieldNamed(u"pdedEmail")->SetEditText("bob@example.com");
        form.fieldNamed(u"pdedFrenzyPassword")->SetEditText("abc");
        session.answers.expect("Data Frenzy Error: Too short");
        Click(form, "Save");
        EXPECT_EQ(stored(), "0");
        form.fieldNamed(u"pdedFrenzyPassword")->SetEditText("abcdefgh");
        Click(form, "Save");
        EXPECT_EQ(stored(), "2");
        // The password isn't in the column as plain text, but TUser, reading the same profile,
        // gets it back in full.
        EXPECT_TRUE(db1.Query("SELECT User_ID FROM CFG_UserProfile WHERE DataFrenzy_Password = 'abcdefgh'").isEmpty());
        TUser bob;
        bob.ID = "BOB";
        bob.ReadSettings(db1);
        EXPECT_EQ(bob.DataFrenzyPassword, "abcdefgh");
        // Counts the requests so far. A change of title alone must add none, since he is already
        // registered at the service.
        const qsizetype told = service.requests.size();
        Click(form, "Edit");
        form.fieldNamed(u"pdedTitle")->SetEditText("Manager");
        Click(form, "Save");
        EXPECT_EQ(service.requests.size(), told) << "it knows him already";
        session.answers.expect("recommended to use the \"Manage Security\" option");
    });
}

// One who has an account there may lend it to the whole office.
TEST_F(Users, ShareAnAccountThatOneOfThemHas) {
    // The credentials are put in over Bob's own connection, because the procedure takes them only
    // for the user who calls it; another test here shows that Bob can't store any for ANNA.
    TQORDatabase bob;
    bob.DSNConnect(session.source(), "BOB", "demo");
    bob.ExecuteWith("EXECUTE TW_INSERT_TWITTER_CREDENTIALS 'BOB', ?, ?, ?",
                    {SealedSetting(bob, "token"), SealedSetting(bob, "key"), SealedSetting(bob, "pin")});
    // Opens the screen anew for each user, so the menu is judged by the current state. A disabled
    // action ignores trigger, so the calls with false need no answers.
    const auto edit = [&](const char* user, const char* command, bool enabled) {
        open("USERS", [&](TBForm& form) {
            select(form, user);
            Click(form, "Edit");
            QAction* item = form.findChild<TQORSmoothMenu*>()->SubItemByCaption("Twitter", QLatin1String(command));
            EXPECT_EQ(item->isEnabled(), enabled) << user << command;
            item->trigger();
            Click(form, "Cancel");
        });
    };
    edit("ANNA", "Save for All Users...", false);
    session.answers.expect("so they are shared by all users?", Answer::Yes);
    session.answers.expect("The Twitter config keys have been updated");
    edit("BOB", "Save for All Users...", true);
    TUser anna;
    anna.ID = "ANNA";
    anna.ReadSettings(db1);
    // The values come out in the order they were stored: token, key as the secret, pin. Anna has
    // never entered any, so they can only be the shared ones.
    EXPECT_EQ(QStringList({anna.TwitterAccessToken, anna.TwitterAccessSecret, anna.TwitterAuthorizationPin}).join(u' '), "token key pin");
    EXPECT_FALSE(anna.TwitterConfigurationEnabled) << "she can't give it up for all";
    // Once the account is shared, Bob can't reset it for himself either.
    edit("BOB", "Reset", false);
}

// Rights also hold for somebody who goes to the database with a program of his own.
TEST_F(Users, GiveThemselvesNoRights) {
    // Each statement runs on a new connection, so a right just given or taken is already in force.
    // Connecting stands outside the try: a failed login ends the test instead of passing for a
    // refused statement.
    const auto may = [&](const char* user, const char* sql) {
        TQORDatabase other;
        other.DSNConnect(session.source(), QLatin1String(user), "demo");
        const QuietErrors quiet(other);
        try {
            other.Execute(QString::fromLatin1(sql));
            return true;
        } catch (const ESQLError&) {
            return false;
        }
    };
    // Refused to Bob as an ordinary user, then run again once he is an administrator, when each
    // must succeed. The statements really take effect, so a new one has to be able to run after
    // those above it.
    const char* const administration[] = {
        "UPDATE CFG_UserProfile SET IsPayrollView = 1 WHERE User_ID = 'BOB'",
        "INSERT INTO SecurityGroupMember (GroupName, User_ID) VALUES ('Everything', 'BOB')",
        "EXECUTE SECURITY_GROUP_HELPER 'USERADD', 'Accounting', 'BOB'",
        "EXECUTE SECURITY_BRANCH_HELPER 'BOB', 'CHI', 1",
        "EXECUTE QORConfigWriteString 'Security\\BranchFilter', 'NONE'",
        "EXECUTE TW_UPDATE_TWITTER_CREDENTIALS 'ANNA'",
        "DELETE FROM QORSysWorkstationFiles",
        "UPDATE JobBillRate SET Pay_Rate_A = 99",
        "INSERT INTO IO_Title (Literal) VALUES ('King')",
        "INSERT INTO TABROLES (SequenceKey, UserKey, LineData) VALUES (1060000, 'ANNA', 'Calendar')",
        "INSERT INTO UserProfileSettings (UserKey, LineData) VALUES ('DEMO', 'ELINKS-Web=http://example.com')",
        "INSERT INTO CustomQueries (QueryDescription, TheQuery, IsPublic) VALUES ('Look', 'DELETE FROM History', 1)",
        "UPDATE ZMColumn SET SearchClause = '1 = 1'",
    };
    // Storing credentials for ANNA is refused here even to an administrator, while the next list
    // has the same call for BOB himself.
    const char* const never[] = {
        // not as an administrator either
        "DELETE FROM HISTORY_SYSTEM",
        "UPDATE PRHist SET Gross = 1",
        "EXECUTE BACKOFFICE_PAY 1",
        "CREATE PROCEDURE MINE AS UPDATE CFG_UserProfile SET IsAdministrator = 1",
        "EXECUTE TW_INSERT_TWITTER_CREDENTIALS 'ANNA', 'a', 'b', 'c'",
    };
    // What everybody may do for himself. The two KEEP_OWN procedures take no user, so they leave
    // no way to name somebody else, unlike the direct inserts above. The password is changed from
    // "demo" to "demo", so that the connections that follow still get in.
    const char* const own[] = {
        "EXECUTE KEEP_OWN_TAB 1060000, 'Calendar'",
        "EXECUTE KEEP_OWN_SETTING 'WORK-[Grid]'",
        "EXECUTE TW_INSERT_TWITTER_CREDENTIALS 'BOB', 'a', 'b', 'c'",
        "EXECUTE sp_password 'demo', 'demo'",
    };
    for (const char* sql : administration) EXPECT_FALSE(may("BOB", sql)) << sql;
    for (const char* sql : never) EXPECT_FALSE(may("BOB", sql)) << sql;
    for (const char* sql : own) EXPECT_TRUE(may("BOB", sql)) << sql;

    TQORDatabase bob; // seals his own secrets, be it the first ones of the office
    bob.DSNConnect(session.source(), "BOB", "demo");
    // Sealed over Bob's connection and opened over the administrator's, so both must arrive at the
    // same key.
    EXPECT_EQ(OpenedSetting(db1, SealedSetting(bob, "his pin")), "his pin");

    // Goes through the screen rather than an UPDATE, because saving is what has to bring the
    // server's rights in line with the tick.
    const auto promote = [&](bool administrator) {
        open("USERS", [&](TBForm& form) {
            select(form, "BOB");
            Click(form, "Edit");
            check(form, "IsAdministrator", administrator);
            Click(form, "Save");
            session.answers.expect("recommended to use the \"Manage Security\" option");
        });
    };
    promote(true);
    for (const char* sql : administration) EXPECT_TRUE(may("BOB", sql)) << sql;
    for (const char* sql : never) EXPECT_FALSE(may("BOB", sql)) << sql;
    promote(false);
    // One statement from the list is enough to show that the rights are withdrawn along with the
    // tick.
    EXPECT_FALSE(may("BOB", administration[0]));
}

// The program goes on with the new one, also when the connection comes back.
TEST_F(Users, ChangeTheirPasswords) {
    // Fills in the password screen once. The new password is typed the same both times, so only
    // the old one or an empty new one can be at fault. After a refusal the screen stays open, and
    // closes is false so that it is shut here.
    const auto change = [&](const char* screen, const char* before, const char* after, const char* says, bool closes) {
        const InNextDialog next([&](QDialog& dialog) {
            auto& form = dynamic_cast<TBForm&>(dialog);
            Type(form, "pdeOld", QLatin1String(before));
            Type(form, "pdeNew", QLatin1String(after));
            Type(form, "pdeConfirm", QLatin1String(after));
            if (*says) session.answers.expect(QLatin1String(says));
            Click(form, "OK");
            if (!closes) Click(form, "Close");
        });
        OpenScreen({.screen = QLatin1String(screen)});
    };
    change("PASSWORD", "guess", "new one", "Old (current) password incorrect", false);
    change("PASSWORD", "demo", "", "at least 1 character long", false);
    change("PASSWORD", "demo", "it's new", "Your password has been changed", true);
    EXPECT_FALSE(enters("demo", "demo"));
    EXPECT_TRUE(enters("demo", "it's new"));
    EXPECT_EQ(User.Password, "it's new") << "other programs are started with it";
    // Reconnects without naming a password, so db1 must have taken over the new one. With the old
    // one it would fail here, as the server no longer accepts "demo".
    db1.SetActive(false);
    db1.SetActive(true);
    EXPECT_TRUE(db1.Active());
}

// Whoever belongs to a group may open what it may.
TEST_F(Users, AreMembersOfGroupsThatMayOpenScreens) {
    // Reads the stored level of a group for one screen or report; the result is empty when there
    // is no such row. For EM01, 1 goes with R/W and 0 with R/W/D.
    const auto level = [](const char* group, const char* object) {
        return db1.ExecuteCommand(QString("SELECT AccessLevel FROM SecurityGroupObject WHERE GroupName = '%1' AND Object_ID = '%2'")
                                      .arg(QLatin1String(group), QLatin1String(object)));
    };
    open("SECURITY", [&](TBForm& options) {
        shoot(options, "security");
        for (const auto& [button, title] :
             {std::pair{"Xref Report", "Security Cross Reference"}, {"Content Report", "Security Settings"}}) {
            // The message concerns only showing the result; the file is written before that. Both
            // reports use the same name, so each is read right after its button, before the next
            // one overwrites it.
            session.answers.expect("No program was found that shows the result.");
            ClickButton(options, button);
            QFile report(GetReadWritePathConfigUserDSN(db1) + "CustomQuery.txt");
            EXPECT_TRUE(report.open(QIODevice::ReadOnly) && report.readAll().startsWith(title)) << button;
        }
        {
            // Declared outside the first handler because the group window may come after the entry
            // dialog is done. Were it local there, it would be gone before it was needed.
            std::unique_ptr<InNextDialog> levels;
            const InNextDialog entry([&](QDialog& dialog) {
                auto& form = dynamic_cast<TBForm&>(dialog);
                form.fieldNamed(u"cbBase")->SetEditText("Recruiting");
                // Differs from the existing group only in its capital, which isn't enough to make
                // a new name, so Save stays grey until "Trainees" is typed.
                Type(form, "edName", "recruiting");
                EXPECT_FALSE(form.findChild<TQORSmoothMenu*>()->SaveMenu()->isEnabled()); // there is one already
                Type(form, "edName", "Trainees");
                levels = std::make_unique<InNextDialog>([&](QDialog& next) {
                    auto& group = dynamic_cast<TBForm&>(next);
                    EXPECT_EQ(group.fieldNamed(u"chooser")->GetEditText(), "Trainees");
                    auto& items = *group.findChild<TQORGridSQL*>("QORGridSQL1");
                    // Remembers the first report, since its row depends on how many screens come
                    // before it. The rows of the grid count from 1, so 0 means that none was
                    // found.
                    const int report = items.SelectRow({"Type"}, {"Report"}) ? items.GetRow() : 0;
                    items.SetCellText("Select", "1", 1);
                    // The commands run one after another on the same grid, and each result is the
                    // start of the next. At first only row 1 is selected, so "No Access" changes
                    // it alone; after "Select All" the same command sets all three to None.
                    for (const auto& [command, expected] : // the first one, the second, and a report, which is printed or not
                         {std::pair{"Selected Items:  No Access", "None 1, R/W 0, None 0"},
                          {"Selected Screens:  Read / Write / Delete", "R/W/D 1, R/W 0, None 0"},
                          {"Selected Screens:  Read Only", "R 1, R/W 0, None 0"},
                          {"Select All", "R 1, R/W 1, None 1"},
                          {"Selected Items:  No Access", "None 1, None 1, None 1"},
                          {"Selected Items:  Read / Write / Print", "R/W 1, R/W 1, R/W 1"},
                          {"Unselect All", "R/W 0, R/W 0, R/W 0"}}) {
                        Choose(items.view(), command);
                        QStringList levels;
                        for (const int row : {1, 2, report}) levels += items.CellText("Access", row) + u' ' + items.CellText("Select", row);
                        EXPECT_EQ(levels.join(", "), expected) << command;
                    }
                    ASSERT_TRUE(items.SelectRow({"Name"}, {"EM01"}));
                    const int column = items.Layout().indexOf("Access"), row = items.GetRow();
                    EXPECT_EQ(items.CellText("Access", row), "R/W");
                    // The grid counts rows from 1, its model from 0, hence the minus one. The
                    // current column has to be Access, because a double click changes the level
                    // there; for EM01 it goes from R/W to R/W/D, which is stored as 0 further
                    // down.
                    items.view().setCurrentIndex(items.view().model()->index(row - 1, column));
                    Q_EMIT items.doubleClicked();
                    EXPECT_EQ(items.CellText("Access", row), "R/W/D");
                    ASSERT_TRUE(items.SelectRow({"Type"}, {"Report"})); // is printed or not
                    // A report stands at R/W before this and knows no level for deleting, so it
                    // only goes back and forth: None, R/W, None.
                    for (const char* next : {"None", "R/W", "None"}) {
                        items.view().setCurrentIndex(items.view().model()->index(report - 1, column));
                        Q_EMIT items.doubleClicked();
                        EXPECT_EQ(items.CellText("Access", report), next);
                    }
                    shoot(group, "group_items");
                    // F10 on row 1 and F12 on row 3 mark the two ends of a range: rows 1 to 3 are
                    // selected, and row 4 must not be.
                    items.SetRow(1);
                    QTest::keyClick(&items.view(), Qt::Key_F10);
                    items.SetRow(3);
                    QTest::keyClick(&items.view(), Qt::Key_F12);
                    for (const int each : {1, 2, 3, 4}) EXPECT_EQ(items.CellText("Select", each) == "1", each < 4) << each;

                    auto& outside = *group.findChild<TQORGridSQL*>("dstList");
                    // Grace is taken from the list of those outside and moved left, into the
                    // group. The save writes her membership together with the levels.
                    ASSERT_TRUE(outside.SelectRow({"User ID"}, {"GRACE"}));
                    ClickButton(group, "MoveLeft");
                    Click(group, "Save");
                    Click(group, "Close");
                });
                Click(form, "Save");
            });
            ClickButton(options, "New Screen Group");
        }
        // The new group has its own copy of the levels: the double click brought EM01 to 0 for the
        // trainees, while Recruiting, on which they are based, keeps its 1.
        EXPECT_EQ(level("Trainees", "EM01"), "0");
        EXPECT_EQ(level("Recruiting", "EM01"), "1");
        EXPECT_EQ(db1.ExecuteCommand("SELECT MAX(User_ID) FROM SecurityGroupMember WHERE GroupName = 'Trainees'"), "GRACE");
        {
            const InNextDialog user([&](QDialog& dialog) {
                auto& form = dynamic_cast<TBForm&>(dialog);
                form.fieldNamed(u"chooser")->SetEditText("BOB");
                ASSERT_TRUE(form.findChild<TQORGridSQL*>("srcList")->SelectRow({"Group"}, {"Recruiting"}));
                ClickButton(form, "MoveRight");
                // Bob has been moved out of Recruiting but not saved. No refuses to give that up,
                // so the chooser must go back to him, and the save that follows is still his.
                session.answers.expect("There are security group changes pending on this user.", Answer::No);
                form.fieldNamed(u"chooser")->SetEditText("ANNA");
                EXPECT_TRUE(form.fieldNamed(u"chooser")->GetEditText().startsWith("BOB"));
                shoot(form, "user_groups");
                Click(form, "Save");
                Click(form, "Close");
            });
            ClickButton(options, "Screen Security");
        }
        EXPECT_EQ(db1.ExecuteCommand("SELECT COUNT(*) FROM SecurityGroupMember WHERE User_ID = 'BOB' AND GroupName = 'Recruiting'"), "0");
        {
            const InNextDialog gone([&](QDialog& dialog) {
                auto& form = dynamic_cast<TBForm&>(dialog);
                form.fieldNamed(u"cbGroup")->SetEditText("Recruiting"); // a role needs it: nobody could log in by that
                session.answers.expect("Delete this security group?", Answer::Yes);
                // The refusal leaves the dialog open, so the same window goes on to the second
                // group. Trainees belongs to no role and can go.
                session.answers.expect("The role RECRUIT still gives this group to its users.");
                Click(form, "OK");
                form.fieldNamed(u"cbGroup")->SetEditText("Trainees");
                session.answers.expect("Delete this security group?", Answer::Yes);
                Click(form, "OK");
            });
            ClickButton(options, "Delete Screen Group");
        }
        // Empty means that the levels went with the group, not just its name.
        EXPECT_EQ(level("Trainees", "EM01"), "");
    });
}

// Nor does anybody move what a colleague is at: he couldn't save it.
TEST_F(Users, MoveOnlyWhatTheyMaySave) {
    const QString area = db1.ExecuteCommand("SELECT TOP 1 Code FROM IO_ServiceArea ORDER BY Description");
    // Makes an opener for a screen ID. It keeps only the pointer, which is enough because the IDs
    // below are literals.
    const auto screen = [](const char* id) { return [id] { OpenScreen({.screen = QLatin1String(id)}); }; };
    // Each entry gives a window, and the table and key of the record it changes. The key must be
    // the record that the window shows first, since the lock of the other desk is put on exactly
    // that one.
    const struct {
        std::function<void()> open;
        const char* table;
        QString key;
    } windows[] = {{screen("DIRECTEDADDSETUP"), "CFG_ScreenSequence", "1"},
                   {screen("FERROWMULTICHOICE"), "Ferrow_MultiChoice", "Shift Availability"},
                   {screen("FERROWSERVICEAREAS"), "IO_ServiceArea", area},
                   {[] { ManageSecurityGroups("Recruiting"); }, "SecurityGroup", "Recruiting"},
                   {ManageGroupsOfUsers, "CFG_UserProfile", "ANNA"}};
    // Shared with the handler by reference and switched between the two rounds, so the same moves
    // are tried on a free record and on one in use.
    bool isFree = true;
    const auto move = [&isFree](QDialog& dialog) {
        auto& form = dynamic_cast<TBForm&>(dialog);
        EXPECT_TRUE(isFree || !form.findChild<TQORSmoothMenu*>()->SaveMenu()->isEnabled());
        const TQORPanel* chooser = form.fieldNamed(u"chooser");
        EXPECT_FALSE(chooser && chooser->IsReadOnly()) << "another one may be free";
        if (QAction* modify = form.findChild<TQORSmoothMenu*>()->MenuItemByCaption("Modify Directed Add Sequence")) modify->trigger();
        for (auto* grid : form.findChildren<TQORGridSQL*>()) {
            if (grid->GetRowCount() == 0) continue;
            grid->SetRow(grid->GetRowCount()); // the first ones may be fixed
            // Where the grid has levels of access, a double click acts on that column, so it is
            // made the current one first.
            if (const int access = int(grid->Layout().indexOf("Access")); access >= 0)
                grid->view().setCurrentIndex(grid->view().model()->index(grid->GetRow() - 1, access));
            Q_EMIT grid->doubleClicked();
            if (grid->objectName() == "srcList") break; // else it would come back
        }
        Click(form, "Close");
    };
    for (const auto& [open, table, key] : windows) {
        SCOPED_TRACE(table);
        const auto work = [&] {
            const InNextDialog window(move);
            open();
        };
        // In the first round the moves change something, and closing must ask about it. That
        // proves that they work at all; in the second round no such question is expected, so any
        // change would show itself by asking.
        session.answers.expect("Changes have not been saved.", Answer::No);
        isFree = true;
        work();
        // Holds the record as BOB until the end of this turn of the loop, and so is gone before
        // the next window is tried.
        const OtherDesk bob(table, key, "BOB");
        session.answers.expect("is in use by BOB");
        isFree = false;
        work();
    }
}

// The branches whose records somebody sees, behind a password of their own.
TEST_F(Users, SeeTheBranchesThatTheyAreGiven) {
    // Puts the password in as plain text. It has to be accepted in that form once, and the last
    // check shows that it doesn't stay so.
    db1.Execute("UPDATE CFG_CONFIGURATION SET BranchSecurityPassword = 'Sesame'"); // from older times
    // Goes through the security screen and its password dialog. Without work nothing is prepared
    // for a second window, which is how a wrong password is tried. The handler for the branches is
    // held outside the first one, so that it is still there when the window opens.
    const auto enter = [&](const char* password, const std::function<void(TBForm&)>& work = {}) {
        open("SECURITY", [&](TBForm& options) {
            std::unique_ptr<InNextDialog> branches;
            const InNextDialog entry([&](QDialog& dialog) {
                Type(dynamic_cast<TBForm&>(dialog), "pdePassword", QLatin1String(password));
                if (work) branches = std::make_unique<InNextDialog>([&](QDialog& next) { work(dynamic_cast<TBForm&>(next)); });
                Click(dynamic_cast<TBForm&>(dialog), "OK");
            });
            ClickButton(options, "Branch Security");
        });
    };
    enter("guess");
    enter("Sesame", [&](TBForm& form) {
        EXPECT_TRUE(form.fieldNamed(u"chooser")->GetEditText().startsWith("demo")) << "his own at first";
        form.fieldNamed(u"chooser")->SetEditText("BOB");
        select(form, "CHI", "Branch ID");
        // Bob's access to CHI is switched on and saved; the count of 1 after the screen has closed
        // belongs to this step.
        Click(form, "Toggle Current Branch Access");
        shoot(form, "branch_security");
        Click(form, "Save");
        TQORDatabase colleague;
        colleague.DSNConnect(session.source(), "ANNA", "demo");
        RowLock lock(colleague);
        // The lock is taken over a colleague's connection before Grace is chosen, because the
        // message comes when the window turns to her.
        ASSERT_TRUE(lock.Take("CFG_UserProfile", "GRACE"));
        session.answers.expect("This record is in use by ANNA.");
        form.fieldNamed(u"chooser")->SetEditText("GRACE");
        const auto access = [&form] { return form.findChild<TQORGridSQL*>()->CellText("Access", 1); };
        const QString before = access();
        // Both commands are tried, since one of them might just happen to agree with what row 1
        // already shows. Whatever it was before, the other one would change it if the lock didn't
        // hold.
        for (const char* all : {"Access All", "Access None"}) {
            Click(form, all);
            EXPECT_EQ(access(), before) << "a colleague is changing her";
        }
        Click(form, "Close");
    });
    EXPECT_EQ(db1.ExecuteCommand("SELECT COUNT(*) FROM PHYSICAL_SS_BRANCH_PRIVILEGE WHERE UserKey = 'BOB' AND BranchKey = 'CHI'"), "1");
    EXPECT_FALSE(db1.ExecuteCommand("SELECT BranchSecurityPassword FROM CFG_CONFIGURATION").contains("Sesame"));
}

TEST_F(Users, TakeTheirRightsFromARoleUnderAWindowsLogin) {
    // A global switch, put back before the role is edited below.
    Trusted.FActive = true;
    open("USERS", [&](TBForm& form) { // are shown only
        select(form, "GRACE");
        // Neither key may start editing: the field for the first name stays read-only. The grid
        // remains usable, so the users can still be looked through.
        for (const Qt::Key key : {Qt::Key_F3, Qt::Key_F4}) {
            QTest::keyClick(&form, key);
            EXPECT_TRUE(form.fieldNamed(u"pdedFirstName")->edit()->property("readOnly").toBool()) << key;
        }
        EXPECT_TRUE(form.findChild<TQORGridSQL*>()->isEnabled());
    });
    open("SECURITY", [&](TBForm& form) {
        // Gathers the captions of the disabled buttons into one text, so a button that is grey by
        // mistake fails the check as much as one that isn't grey and should be.
        QStringList grey;
        for (const QPushButton* button : form.findChildren<QPushButton*>())
            if (!button->isEnabled()) grey += button->text();
        EXPECT_EQ(grey.join(", "), "Screen Security, Branch Security, Label Group");
    });
    Trusted.FActive = false;
    open("AD01", [&](TBForm& form) {
        Click(form, "New");
        Type(form, "pdeROLEID", "TRAINEE");
        form.fieldNamed(u"cbScreenGroup")->SetEditText("Recruiting");
        form.fieldNamed(u"cbBranch")->SetEditText("CHI");
        form.fieldNamed(u"cbRoleTab")->SetEditText("Reception");
        auto& rights = *form.findChild<TQORCheckListBox*>();
        for (const char* right : {"Print Dossiers", "Print Reports"})
            rights.findItems(QLatin1String(right), Qt::MatchExactly).value(0)->setSelected(true);
        check(form, "IsPrintReporter", true);
        // The toggle turns each selected right around rather than ticking it. Print Dossiers goes
        // from off to on, but Print Reports, ticked just before through IsPrintReporter, goes off
        // again, so only the first is left.
        form.findChild<TQORSmoothMenu*>()->SubItemByCaption("Permissions", "Toggle Check for Selected Permissions")->trigger();
        EXPECT_EQ(rights.CheckedItems(u','), "Print Dossiers");
        auto& branches = *form.findChild<TQORGridSQL*>("gridBranchAccess");
        ASSERT_TRUE(branches.SelectRow({"Branch ID"}, {"MKE"}));
        branches.view().setCurrentIndex(branches.view().model()->index(branches.GetRow() - 1, branches.Layout().indexOf("Access")));
        Q_EMIT branches.doubleClicked();
        Click(form, "Save");
        shoot(form, "role");
    });
    // CHI is the branch of the role itself, and MKE the one opened by the double click, kept in a
    // table of its own. Reading both in one row shows that neither was written in place of the
    // other.
    EXPECT_EQ(rowOf("SELECT IsPrintDossier, IsAdministrator, BranchKey, (SELECT MAX(BranchKey) "
                    "FROM USERROLEBRANCH WHERE UserRoleKey = 'TRAINEE' AND IsAccessList = 1) "
                    "FROM USERROLE WHERE UserRoleKey = 'TRAINEE'"),
              "1|0|CHI|MKE|");
}

// An administrator's first day: a branch, a group, somebody who works there, and what he may from then on.
TEST_F(Users, SeeWhatTheyMayAndNothingElse) {
    // Switched on for the set-up only and cleared before anybody else logs in, so that the audit
    // read below covers the making of the new login.
    SERVER_ADMIN_LOGGING = "desk"; // as at the administration desk
    foundLakeside();
    const auto edit = [&](const std::function<void(TBForm&)>& work) {
        open("USERS", [&](TBForm& form) {
            work(form);
            Click(form, "Save");
            session.answers.expect("recommended to use the \"Manage Security\" option");
        });
    };
    edit([&](TBForm& form) {
        Click(form, "New");
        Type(form, "pdedUserID", "NORA");
        Type(form, "pdedFirstName", "Nora");
        Type(form, "pdedLastName", "Lake");
        form.fieldNamed(u"pdcbBranch")->SetEditText("LAK");
        form.fieldNamed(u"pdcbRoleTab")->SetEditText("Sales");
        Type(form, "edNewPassword", "pearl-42");
        Type(form, "pdedAuthKey", "coral-43");
        check(form, "IsPrintReporter", true);
    });
    // The group is made first, with the levels of Recruiting, since a user can only be added to
    // one that exists.
    for (const char* change : {"'ADD', 'Trainees', '', 'Recruiting'", "'USERADD', 'Trainees', 'NORA'"})
        db1.Execute(QString("EXECUTE SECURITY_GROUP_HELPER ") + QLatin1String(change));
    // One employee in Nora's branch and one outside it; with the filter set to USER she may see
    // only the first.
    db1.Execute("INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name, Branch_ID) VALUES "
                "('E0000001', 'Ann', 'Smith', 'LAK'), ('E0000002', 'Ben', 'Smith', 'CHI')");
    Configure(Key::BranchFilter, "USER");
    SERVER_ADMIN_LOGGING.clear();

    const QString audit = db1.Query("SELECT SQLCommand FROM HISTORY_SYSTEM_SM").texts().join(u'\n') + InternalLog().join(u'\n');
    // Proves that the audit did record the new login. Without this the check for the passwords
    // would also pass on an empty log.
    EXPECT_TRUE(audit.contains("CREATE LOGIN [NORA]"));
    for (const char* secret : {"pearl-42", "coral-43"}) EXPECT_FALSE(audit.contains(QLatin1String(secret))) << secret;

    // A small form of one field on a fixed employee. It takes any screen ID, so whether it opens
    // depends on the rights to that ID and not on what the real screen would need.
    struct Screen : TBaseForm {
        explicit Screen(const char* id) : TBaseForm(id, {"EmployeeMaster", "Employee_ID"}, "E0000001") {}
        TQORxEdit& name = field<TQORxEdit>("name", "Last Name", "Last_Name");
    };
    const auto opens = [&](const char* screen) {
        // The refusal is announced only if the security manager predicts it. Opening must then
        // agree: a screen that opens after all leaves its message unanswered, and one that is
        // refused unexpectedly brings a message nobody awaits.
        if (QORSecurityManager.GetFormIDSecurity(QLatin1String(screen)) == TQORSecurityType::NoAccess)
            session.answers.expect(QString("You do not have sufficient access rights to see screen ") + QLatin1String(screen));
        auto* form = new Screen(screen);
        const bool opened = form->Open();
        if (opened) form->close();
        // Lets the events left by closing run before the next screen is tried.
        QTest::qWait(0);
        return opened;
    };
    logIn("NORA", "pearl-42");
    EXPECT_TRUE(User.IsPrintReporter);
    EXPECT_FALSE(User.IsAdministrator || User.IsPayrollView);
    EXPECT_TRUE(opens("EM01"));
    for (const char* screen : {"EM18", "AD01", "AD02"}) EXPECT_FALSE(opens(screen)) << screen;
    // The same check for both employees: Ann is in LAK and passes, Ben is in CHI and is refused
    // with a message.
    EXPECT_TRUE(CheckBranchSecurity("EM", "E0000001"));
    session.answers.expect("due to branch security settings");
    EXPECT_FALSE(CheckBranchSecurity("EM", "E0000002"));

    // What is taken away is gone at the next login.
    logIn("demo", "demo");
    edit([&](TBForm& form) {
        select(form, "NORA");
        Click(form, "Edit");
        check(form, "IsPrintReporter", false);
    });
    db1.Execute("EXECUTE SECURITY_GROUP_HELPER 'REMOVE', 'Trainees'");
    // A new login is needed here, as User and the security manager keep what they read at the last
    // one.
    logIn("NORA", "pearl-42");
    EXPECT_FALSE(User.IsPrintReporter);
    EXPECT_FALSE(opens("EM01"));
    // Gives the session back to the user it began with.
    logIn("demo", "demo");
}

// What the administrator has settled for a new branch is what its first order is paid and billed by.
TEST_F(UsersAtWork, TakeOrdersAtTheRatesOfTheirBranch) {
    foundLakeside();
    // The rates for one code at the new branch. The billing rate 35.70 is the pay of 21 times the
    // markup of 1.7, and the policy and code at the end are what the order must show as WCState
    // and WCCode.
    open("AD05", [&](TBForm& form) {
        form.fieldNamed(u"pdcbBranch")->SetEditText("LAK");
        select(form, "WHSE", "Code");
        Click(form, "Edit Rates");
        for (const char* name : {"payA", "payB", "payC"}) Type(form, name, "21");
        Type(form, "billA", "35.70");
        for (const char* name : {"marginRG", "marginOT", "marginDT", "marginWarn"}) Type(form, name, "20");
        for (const char* name : {"markupRG", "markupOT", "markupDT"}) Type(form, name, "1.7");
        form.fieldNamed(u"pdcbPolicy")->SetEditText("IL");
        form.fieldNamed(u"pdcbWCCode")->SetEditText("8292");
        Click(form, "Save");
    });
    // Done before Bob logs in, since his branch is read with his profile and decides which rates
    // the order takes.
    db1.Execute("UPDATE CFG_UserProfile SET Branch_ID = 'LAK' WHERE User_ID = 'BOB'");
    db1.Execute("UPDATE DivisionMaster SET Alert_Message = NULL");
    // With no markup and no code of the customer's own, only the branch's settings are left to
    // fill the order.
    db1.Execute("UPDATE CustomerBillingProfile SET MarkupRG = 0, MarkupOT = 0, MarkupDT = 0, "
                "OverrideWC = NULL"); // nothing else was agreed
    logIn("BOB", "demo");
    Settings.markup = true; // and no multiples of the regular rate
    Settings.rateBasisOT = Settings.rateBasisDT = {};

    ASSERT_TRUE(OpenScreen({.screen = "OM01", .owner = db1.ExecuteCommand("SELECT MIN(Division_ID) FROM DivisionMaster")}));
    auto& order = dynamic_cast<TBaseForm&>(*OpenScreenWithID("OM01"));
    order.fieldNamed(u"pddtStart")->SetEditText(DayText(9) + " 08:00 AM");
    Type(order, "pdmeEstimateDate", DayText(13));
    Type(order, "pdeSchedule", "Monday to Friday");
    // Any valid choice will do for these, so the first of each list is taken.
    for (const char* choice : {"pdcbOrderReason", "pdcbSalesType", "pdcbPerformance", "pdcbServiceArea"})
        static_cast<TQORCombo*>(order.fieldNamed(QString::fromLatin1(choice)))->SetItemIndex(0);
    {
        // Prepared before F2 opens the list of codes. Inside it F2 goes to the search field,
        // Return searches and F9 takes the hit, so the order of the keys matters.
        const InNextDialog codes([&](QDialog& dialog) {
            auto& form = dynamic_cast<TBForm&>(dialog);
            Press(Qt::Key_F2);
            Type(form, "dfFind", "HOUSE W");
            Press(Qt::Key_Return);
            shoot(form, "billing_codes");
            Press(Qt::Key_F9);
        });
        // Press sends keys to whatever has the focus, so the field must have it before F2.
        order.fieldNamed(u"pdeBillingCode")->FocusEdit();
        Press(Qt::Key_F2);
    }
    EXPECT_EQ(order.fieldNamed(u"pdeBillingCode")->GetEditText(), "WHSE");
    Type(order, "pdnumPayRate", "20");
    // The label follows a little later, hence the wait. It shows the branch's own rate A, 21.00
    // and 35.70, although 20 was typed as the pay.
    EXPECT_SOON(order.findChild<QLabel*>("lblPayGrade")->text().startsWith("Rate A: 21.00 / 35.70"));
    shoot(order, "branch_order");
    session.answers.expect("Informational message 5142");
    Click(order, "Save");
    // Billing follows the typed pay, not the rate on the label: 20 times 1.7 is 34. Overtime is
    // one and a half times that, 51, and double time twice, 68. LAK, IL and 8292 all come from the
    // branch.
    EXPECT_EQ(rowOf(QString("SELECT Branch_ID, WCState, WCCode, RateRGBill, RateOTBill, RateDTBill FROM "
                            "OrderMaster WHERE Order_ID = ") +
                    QuotedStr(order.PrimaryID())),
              "LAK|IL|8292|34.0000|51.0000|68.0000|");
}

/*
 * Checks the lookups and small rules that screens rely on: keys and descriptions of records,
 * closed orders, registration codes, settings and branch limits. Most of the functions tested take
 * no connection, so the fixture points the global db1 at a demo database and the tests change or
 * read rows there to compare with the answers. Other globals, such as the trusted login and the
 * service settings, are put back by the tests that fill them. Parsing of setting values needs no
 * database and stands outside the fixture.
 */
#include "core/screen_table.h"
#include "core/sql.h"
#include "database/code_texts.h"
#include "database/configuration.h"
#include "database/login_modes.h"
#include "database/outside_services.h"
#include "database/record_facts.h"
#include "database/screen_rows.h"

#include <QDir>
#include <QRegularExpression>
#include <QScopedValueRollback>
#include <gtest/gtest.h>

#include "support/heard.h"
#include "support/print_text.h"
#include "support/test_database.h"

namespace {

// db1 outlives the fixture, so the destructor deactivates it while agency still exists; members
// are destroyed after the destructor body.
class Facts : public testing::Test {
protected:
    Facts() { db1.DSNConnect(QString::fromStdString(agency.source()), "sa", "demo"); }
    ~Facts() override { db1.SetActive(false); }

    TestDatabase agency{TestDatabase::Content::Demo};
};

} // namespace

TEST_F(Facts, AreThoseOfTheRecord) {
    // Sample keys are looked up in the demo data with conditions that make the expected answer
    // true, such as a timecard whose batch has payroll status 9 for an employee with payroll
    // history.
    const QString
        order = db1.ExecuteCommand("SELECT MIN(OrderKey) FROM ZentraMATCHSearches WHERE OrderKey <> ''"),
        match = db1.ExecuteCommand("SELECT ZentraMATCHKey FROM ZentraMATCHSearches WHERE OrderKey = '" + order + "'"),
        paid = db1.ExecuteCommand(
            "SELECT MIN(EmployeeKey) FROM AIM_Timecard T, AIM_Batch B WHERE T.BatchKey = B.BatchKey AND PayrollStatus = '9'"),
        billed = db1.ExecuteCommand(
            "SELECT MIN(CustomerKey) FROM CustomerBillingProfile P, AR_DOCUMENT D WHERE P.BillingProfileKey = D.BillingProfileKey");
    // Without this, an order missing from the data could give two empty strings and the next
    // comparison would prove nothing.
    EXPECT_FALSE(match.isEmpty());
    EXPECT_EQ(GetZentraMATCHKeyFromOrder(order), match);
    EXPECT_TRUE(EmployeeHasPayrollHistory(paid) && AnyBillingDataForCust(billed));
    EXPECT_FALSE(EmployeeHasPayrollHistory("x") || AnyBillingDataForCust("x"));
    EXPECT_EQ(PRTaxGroupKeyFromBranchID("MKE"), "CALVWI");
    EXPECT_EQ(WCCodeDescription("IL", "8292"), "Warehouse");
    // The table name decides how a code is read, so one function has to serve states, months,
    // branches, users and the rest. The table is printed when a row fails.
    const std::tuple<const char*, const char*, const char*> codes[] = {{"CodeGeoState", "TX", "Texas"},
                                                                       {"IO_Month", "03", "March"},
                                                                       {"CFG_BranchProfile", "MKE", "Milwaukee"},
                                                                       {"CFG_UserProfile", "BOB", "Robert Alvarez"},
                                                                       {"IO_DOTCode", "201362030", "Secretary"},
                                                                       {"PR_Tax_Group", "CALV", "Calvane Staffing, Inc."},
                                                                       {"WorksiteSupplement", "00000001", "Picking and loading"}};
    for (const auto& [table, code, text] : codes) EXPECT_EQ(GetCodeDescription(code, table), text) << table;
    EXPECT_EQ(GetDefaultOrMin("CodeGeoState"), "AK");
    // Fills ScreenInfo, so it has to come before the search.
    ReadScreenIDs();
    QStringList screens;
    // A screen that is not found is left out, so the list comparison fails instead of a null
    // pointer being followed.
    for (const char* id : {"EM01", "EM02"})
        if (const ScreenRow* screen = ScreenInfo.Find(id))
            screens += QString("%1 %2 %3 %4 %5 %6")
                           .arg(screen->ContextID)
                           .arg(screen->ScreenID)
                           .arg(screen->Required)
                           .arg(screen->Position)
                           .arg(screen->Description, screen->FormName);
    EXPECT_EQ(screens, QStringList({"1 EM01 1 1 Employee Master EmployeeMaster", "2 EM02 0 1 Employee Lookup TfrmEmpLookup"}));
}

TEST_F(Facts, AnotherConnectionIsThatOfTheSameUser) {
    TQORDatabase beside;
    ConnectLikeSession(beside);
    EXPECT_EQ(beside.DataSource(), db1.DataSource());
    EXPECT_EQ(beside.ExecuteCommand("SELECT SYSTEM_USER"), "sa");
    // The user and source are the same, but the differing host IDs show that this is a second
    // connection and not the first one shared.
    EXPECT_NE(beside.GetHostID(), db1.GetHostID());

    const QString offices = QDir::homePath() + "/.local/share/calvane"; // where the driver looks for them by name
    QDir().mkpath(offices);
    // QFile::copy does not overwrite, so an Office.db left in the folder would stop the test here;
    // the folder is removed at the end.
    ASSERT_TRUE(QFile::copy(QString::fromStdString(agency.file()), offices + "/Office.db"));
    // With the global filled in, ConnectLikeSession takes the trusted route and the user is no
    // longer sa. The rollback restores the old value when the test ends, which also undoes the
    // change of FDatabase below.
    const QScopedValueRollback kept(Trusted, {"(local)", "Office", "SALES", true});
    TQORDatabase trusted;
    ConnectLikeSession(trusted);
    // Equal order counts show that the connection landed in the copied database.
    EXPECT_EQ(trusted.ExecuteCommand("SELECT COUNT(*) FROM OrderMaster"), db1.ExecuteCommand("SELECT COUNT(*) FROM OrderMaster"));
    EXPECT_NE(trusted.ExecuteCommand("SELECT SYSTEM_USER"), "sa");
    trusted.SetActive(false);
    // Just the database name changes, so the failure must come from that name and not from the
    // server or the login.
    Trusted.FDatabase = "Nowhere";
    Heard heard;
    EXPECT_THROW(ConnectLikeSession(trusted), ESQLError) << "it works in the session's database or in none";
    EXPECT_TRUE(heard.texts.join(' ').contains("'Nowhere' does not exist")) << heard.texts.join(' ').toStdString();
    trusted.SetActive(false);
    QDir(offices).removeRecursively();
}

TEST_F(Facts, AnOrderIsClosedFromItsLastDayOn) {
    // Days are counted from today: an order that ended yesterday or ends today is closed, one that
    // ends tomorrow still takes people.
    for (const auto& [days, closed] : {std::pair{-1, true}, {0, true}, {1, false}}) {
        db1.Execute(QString("UPDATE OrderMaster SET End_Actual_Date = %1 WHERE Order_ID = '00000002'")
                        .arg(SQLDate(QDate::currentDate().addDays(days))));
        // Created anew in each round, so a message from a closed case cannot be counted for the
        // open one.
        Heard heard;
        EXPECT_EQ(OrderTakesPeople("00000002"), !closed) << days;
        EXPECT_EQ(heard.texts, closed ? QStringList("You can't assign someone to a closed order.") : QStringList());
    }
}

TEST_F(Facts, ARegistrationCodeIsThatOfOnePerson) {
    // Both cases use the number 00000003, so the flag alone decides whether the employee or the
    // contact gets the code.
    for (const auto& [isEmployee, codes] :
         {std::pair{true, "SELECT WebRegistrationCode FROM EmployeeMaster WHERE Employee_ID = '00000003'"},
          {false, "SELECT WebRegistrationCode FROM ContactMaster WHERE Contact_ID = '00000003'"}}) {
        const QString before = db1.ExecuteCommand(codes);
        CreateLinqoRegistrationCode(isEmployee, "00000003");
        // Turning "_ID = " into "_ID <> " makes the same query return the codes of the other
        // records in that table, among which the new one must not appear.
        const QString code = db1.ExecuteCommand(codes), others = QString(codes).replace("_ID = ", "_ID <> ");
        // Employees get an E and contacts a C, followed by groups of six, six and four digits.
        EXPECT_TRUE(code.contains(QRegularExpression(isEmployee ? "^E\\d{6}-\\d{6}-\\d{4}$" : "^C\\d{6}-\\d{6}-\\d{4}$")))
            << code.toStdString();
        EXPECT_NE(code, before);
        EXPECT_FALSE(db1.Query(others).texts().contains(code));
    }
}

TEST_F(Facts, TellWhichServicesAnOfficeHas) {
    using Info = TempBuddySystemInfo;
    // Pairs a setting with the field it must end up in, as a pointer to member, so one loop can
    // check and blank them all.
    const std::pair<const char*, QString Info::*> settings[] = {
        {Key::VextraAPIUsername.key, &Info::apiUser}, {Key::VextraAPIPassword.key, &Info::apiPassword},
        {Key::VextraURL.key, &Info::hubAddress},      {Key::VextraPassword.key, &Info::hubPassword},
        {Key::VextraUsername.key, &Info::hubUser},    {Key::VextraAPIURL.key, &Info::apiAddress},
        {Key::VextraAPIKey.key, &Info::hubKey},       {Key::TempBuddyURL.key, &Info::serviceAddress}};
    // The key is stored as its own value, so two settings read into each other's fields would be
    // noticed.
    for (const auto& [key, place] : settings) StoreSetting(key, QString(key));
    GetTempBuddySystemInfo();
    EXPECT_TRUE(EnableTempBuddyMenu());
    for (const auto& [key, place] : settings) {
        EXPECT_EQ(TempBuddy.*place, key);
        // Empties one field for one round and then restores it, so the menu is shown to depend on
        // each of the eight fields by itself.
        const QScopedValueRollback missing(TempBuddy.*place, QString());
        EXPECT_FALSE(EnableTempBuddyMenu()) << key;
    }
    // The structure is global; values left in it would reach later tests.
    TempBuddy = {};
}

// The type of the usual value picks the overload, so the same text can be read as a flag, a
// number, an amount, a text or a list.
TEST(Settings, MeanTheSameHoweverTheyWereTyped) {
    for (const char* yes : {"Yes", "y", "1", "True", "t"}) EXPECT_TRUE(SettingValue(yes, false)) << yes;
    // Text that is not a known yes, such as "on", counts as no even where the usual value is true;
    // just an empty text falls back to it.
    for (const char* no : {"No", "n", "0", "False", "on"}) EXPECT_FALSE(SettingValue(no, true)) << no;
    for (const bool usual : {true, false}) EXPECT_EQ(SettingValue("", usual), usual);
    // With a usual value of 7, the texts 0, -1 and none all give 7, since a positive default
    // accepts positive numbers only. With 0 or -1 as the default, -1 and 0 are taken as typed.
    for (const auto& [text, usual, number] : {std::tuple{"12", 7, 12},
                                              {"", 7, 7},
                                              {"0", 7, 7},
                                              {"-1", 7, 7},
                                              {"none", 7, 7},
                                              {"1", 7, 1},
                                              {"0", 0, 0},
                                              {"-1", 0, -1},
                                              {"", -1, -1},
                                              {"0", -1, 0}})
        EXPECT_EQ(SettingValue(text, usual), number) << text << " for " << usual;
    // Currency signs and thousands separators are dropped. Unlike the whole numbers above, a typed
    // 0 stays 0 although the usual amount is 3.
    for (const auto& [text, amount] : {std::pair{"", "3"}, {"1.25", "1.25"}, {"$1,200.50", "1200.5"}, {"0", "0"}})
        EXPECT_EQ(SettingValue(text, *PlainCurrency("3")), *PlainCurrency(amount)) << text;
    EXPECT_EQ(SettingValue("", "MARGIN") + SettingValue("MARKUP", "MARGIN"), "MARGINMARKUP");
    // Commas, semicolons, hyphens, slashes, bars and blanks all separate. Empty entries, as
    // between the two semicolons, vanish and letters become capitals.
    EXPECT_EQ(SettingValue("hs, A1-b;;c /d|", ListedCodes()).join(' '), "HS A1 B C D");
}

// BOB works in Schaumburg. The first record of each pair belongs to another branch.
TEST_F(Facts, AreOpenToTheirBranch) {
    db1.Execute("EXECUTE QORConfigWriteString 'Security\\BranchFilter', 'USER'");
    // Picked while db1 is still connected as sa: the lowest profile that the database does not
    // hide from BOB.
    const QString profile = db1.ExecuteCommand("SELECT MIN(BillingProfileKey) FROM CustomerBillingProfile WHERE "
                                               "dbo.IsHidden('CUSTOMERBILLINGPROFILE', 'BOB', BillingProfileKey) <> 1");
    // The checks below are given no user, so the connection itself has to be BOB's.
    db1.DSNConnect(QString::fromStdString(agency.source()), "BOB", "demo");
    // The kind decides which record a number means: 00000002 is BOB's own under EM but another
    // branch's under OM.
    const std::tuple<const char*, const char*, QString> cases[] = {
        {"EM", "00000001", "00000002"}, {"DV", "00000001", "00000014"}, {"CT", "00000001", "00000026"}, {"OM", "00000002", "00000007"},
        {"OC", "00000002", "00000007"}, {"OA", "00000001", "00000053"}, {"CBP", "00000001", profile}};
    for (const auto& [kind, other, own] : cases) {
        // Both answers are checked for each kind, since a function that always gave the same one
        // would pass half of them.
        EXPECT_TRUE(IsOfAnotherBranch(kind, other)) << kind;
        EXPECT_FALSE(IsOfAnotherBranch(kind, own)) << kind;
    }
}

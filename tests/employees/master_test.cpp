/*
 * Checks the employee master screen, its header and the past employer screen against what the
 * database holds. A test usually gets a stored employee from add(), changes fields through the
 * form or rows through db1, and then compares rows, logged statements or recorded changes. Rows
 * changed behind an open form count only after a refresh or a new load, so several tests close the
 * form and flush its deferred delete first. Expected messages are announced before the action that
 * raises them.
 */
#include "controls/widgets/side_menu.h"
#include "core/dates.h"
#include "core/ini_file.h"
#include "core/sql.h"
#include "database/custom_captions.h"
#include "employees/fixture.h"
#include "employees/summary.h"
#include "screens/records/record_changes.h"
#include "screens/session/security.h"
#include "support/changes.h"
#include "support/windows.h"

#include <QElapsedTimer>
#include <QLabel>

TEST_F(Employees, BeginInTheirUsersBranchWithWhatTheOfficeProposes) {
    // Made before add(), so the new rows themselves are the difference it reports. The next test
    // makes it after add() and therefore sees just the edit.
    const Changes changes(session.database);
    add("Ann", "Lee");
    EXPECT_EQ(changes.text(), unwrapped(R"(
        new EmployeeMaster: Employee_ID 00000001, EmployeeNumber 1001, First_Name Ann, Last_Name Lee, Status 1, Branch_ID CHI,
            UserOwner demo, Classification T, Service_Area CL, Specialty GEN, ResidencePostalCode 60601, ResidenceGeoLocationKey 60601,
            ResidenceCity Chicago, ResidenceStateCode IL, ResidenceCounty 17031, ResidenceCountry US, PostalCode 60601,
            GeoLocationKey 60601, City Chicago, StateCode IL, County 17031, Country US, PlacementTemporary 1, Source WLK,
            WebRegistrationCode 00000001, CreateDatetime now, CreateUser demo, ModifyDatetime now
        new EmployeeServiceArea: Employee_ID 00000001, Service_Area CL
        new EmployeeSpecialty: EmployeeKey 00000001, SpecialtyCode GEN)"));
}

TEST_F(Employees, OneChangedFieldIsOneUpdateOfItsColumn) {
    TBaseScrollForm& master = add("Ann", "Lee");
    const Changes changes(session.database);
    Type(master, "pdeNickName", "Annie");
    // Marked after typing, so that only the statements of the save are counted.
    const QString start = logMark();
    Click(master, "Save");
    EXPECT_TRUE(areFew(statementsSince(start), 4));
    const QStringList updates = statementsSince(start).filter("UPDATE EMPLOYEEMASTER");
    ASSERT_EQ(updates.size(), 1);
    // The column list must end right after nickname. ModifyDatetime still shows up among the
    // changes below, although this statement doesn't name it.
    EXPECT_TRUE(updates[0].startsWith("UPDATE EMPLOYEEMASTER SET nickname='Annie' WHERE")) << updates[0].toStdString();
    EXPECT_EQ(changes.text(), unwrapped(R"(
        EmployeeMaster 00000001: NickName Annie, ModifyDatetime now
        new HISTORY_SYSTEM: Context EM, RecordKey 00000001, Change_DateTime now, Change_User demo, Changes Nickname: Annie;)"));
}

TEST_F(Employees, OpenWithFewStatements) {
    TBaseScrollForm& master = add("Ann", "Lee");
    const QString id = master.PrimaryID();
    master.close();
    // The form has to be gone before the log is marked. Otherwise its closing could add statements
    // to the count, and the load might find the record still open.
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    const QString start = logMark();
    QElapsedTimer clock;
    clock.start();
    LoadEmployeeMasterForm(id);
    EXPECT_TRUE(areFew(statementsSince(start), 10));
    // The time is only recorded, not checked, as it depends on the machine. The number of
    // statements is what can fail the test.
    RecordProperty("milliseconds", int(clock.elapsed()));
}

TEST_F(Employees, GoToContactsAndTheHotListByThoseWhoMayStoreThem) {
    const Opened contacts({"CT03"});
    const QString id = add("Ann", "Lee").PrimaryID();
    // Sets one access level for both screens, reads the rights again and reopens the employee,
    // then lists the entries that are enabled. The first call closes the form that add() left
    // open. Level 0 leaves all three entries, 1 takes away Delete, and 2 takes away the rest.
    const auto offered = [&](int level) {
        g_wq.forms().last()->close();
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        db1.Execute(QString("UPDATE SecurityGroupObject SET AccessLevel = %1 WHERE Object_ID IN ('EM01', 'CT03')").arg(level));
        QORSecurityManager.Initialize();
        LoadEmployeeMasterForm(id);
        auto& menu = *g_wq.forms().last()->findChild<TQORSmoothMenu*>();
        QStringList enabled;
        for (const char* caption : {"Add to Hot List", "Create as Contact"})
            if (menu.SubItemByCaption("Options", QLatin1String(caption))->isEnabled()) enabled.append(QLatin1String(caption));
        if (menu.MenuItemByCaption("Delete")->isEnabled()) enabled.append("Delete");
        return enabled.join(u',');
    };
    EXPECT_EQ(offered(0), "Add to Hot List,Create as Contact,Delete");
    EXPECT_EQ(offered(1), "Add to Hot List,Create as Contact");
    EXPECT_EQ(offered(2), "");
}

TEST_F(Employees, HaveAPayrollInquiryFromTheirFirstCheckOn) {
    const Opened inquiries({"EM18"});
    User.IsPayrollView = true;
    TBaseScrollForm& master = add("Ann", "Lee");
    const QAction* inquiry = master.findChild<TQORSmoothMenu*>()->SubItemByCaption("Options", "Payroll Inquiry");
    EXPECT_FALSE(inquiry->isEnabled());
    // Both inserts go in one batch. The second takes PRHistoryKey from the row just stored, so the
    // test needn't know the key; this works because PRHist holds no other row that matters here.
    db1.Execute(
        "INSERT INTO PRHist (EmployeeKey, CheckDate) VALUES (" + QuotedStr(master.PrimaryID()) +
        ", GETDATE()) INSERT INTO PRHistEarn (PRHistoryKey, LineKey, EarningsType, Amount) SELECT PRHistoryKey, 1, 'RG', 10 FROM PRHist");
    recordChanges.Tell("PRHist"); // as the run does
    // The entry may be enabled only once events have run, so this waits instead of checking at
    // once. The pointer was taken before the check existed, so the same action has to change in
    // place.
    EXPECT_TRUE(QTest::qWaitFor([&] { return inquiry->isEnabled(); }));
}

// Why somebody no longer works is asked where the office wants to know.
TEST_F(Employees, AskWhyTheirStatusHasChanged) {
    const QString id = add("Ann", "Lee").PrimaryID();
    const Opened entries({"HT02"});
    // A new employee has status 1, so 2 is a change and 1 is a change back. The count runs over
    // both rounds: 0 after "No", then 1 after "Yes". In the other order the second check would
    // fail, as the first entry would still be counted.
    for (const auto& [status, asks] : {std::pair{"2", "No"}, {"1", "Yes"}}) {
        Configure(Key::HistoryOnStatusChange, asks);
        LoadEmployeeMasterForm(id);
        OpenScreenWithID("EM01")->fieldNamed(u"pdcbStatus")->SetEditText(status);
        Click(*OpenScreenWithID("EM01"), "Save");
        EXPECT_EQ(entries.size(), *asks == 'Y') << asks;
    }
}

// A code that doesn't exist takes the whole save back, and what was typed stays; one that was typed twice counts once.
TEST_F(Employees, AWrongServiceAreaStoresNothing) {
    TBaseScrollForm& master = add("Ann", "Lee");
    Type(master, "pdeNickName", "Annie");
    Type(master, "pdeServiceArea", "CL/NOPE");
    session.answers.expect("Code - NOPE isn't a valid service area");
    Click(master, "Save");
    // rowOf ends each column with a bar, so this is an empty nickname followed by CL. The nickname
    // was valid, and its absence shows that the whole save was taken back.
    EXPECT_EQ(rowOf("SELECT nickname, service_area FROM EmployeeMaster"), "|CL|");
    EXPECT_EQ(master.fieldNamed(u"pdeNickName")->GetEditText(), "Annie");
    EXPECT_TRUE(master.AnyChanges());
    EXPECT_TRUE(master.fieldNamed(u"pdeServiceArea")->edit()->hasFocus());
    Type(master, "pdeServiceArea", "IN/TE/in");
    Click(master, "Save");
    // "IN/TE/in" gives two rows, as case doesn't make a new code. MIN also proves that CL is gone,
    // because it would sort before IN.
    EXPECT_EQ(rowOf("SELECT COUNT(*), MIN(Service_Area) FROM EmployeeServiceArea"), "2|IN|") << "he gives up the first one";
}

TEST(EmployeeSummary, SaysInOneLineWhatHoldsHim) {
    const Session session;
    EmployeeSummary held;
    EXPECT_EQ(held.statusLine(), "");
    held.softBooked = 1;
    EXPECT_EQ(held.statusLine(), "In Processing ");
    Configure(Key::IncludeSoftBookIntoCounts, "Yes");
    // The same summary now gives an empty line, so the setting is looked up when the line is built
    // and not when the summary is made.
    EXPECT_EQ(held.statusLine(), "") << "he counts among the others";
    held.active = held.approved = false;
    held.softBooked = 0;
    held.assignments = 1;
    held.assignmentEnds = "05/31/2024";
    EXPECT_EQ(held.statusLine(), "Inactive  - Not Approved  - On Assignment - Ends 05/31/2024");

    Configure(Key::HotListDaysInRed, "3");
    // The limit counts as inside: with 3 configured, a date 3 days back is styled and one 4 days
    // back is plain. The last label is the one with the hot date, so a label added after it would
    // break this check.
    for (const int days : {3, 4}) {
        held.hotDate = DateText(QDate::currentDate().addDays(-days));
        EmployeeHeader header;
        header.Show(held);
        EXPECT_EQ(header.findChildren<QLabel*>().last()->styleSheet().isEmpty(), days == 4);
    }
}

// Each thing in its place.
TEST_F(Employees, SayAboveAllWhatHoldsThem) {
    const QString id = add("Ann", "Lee").PrimaryID();
    // The dates all differ, so a value in the wrong label shows up. Two ResumeStatus rows share
    // the order O1, which must give 2 sendouts but 1 order.
    db1.Execute("UPDATE EmployeeMaster SET ApprovalPending = '01/02/2024', Assignment_Active_Count = 1, "
                "Assignment_Active_SoftBooked_Count = 2, CALC_Estimated_End = '03/04/2024', HotDate = '05/06/2024', HotComment = 'Welds' "
                "INSERT INTO ONBOARDING_REQUESTS (Employee_ID, Last_Status) SELECT Employee_ID, '100' FROM EmployeeMaster "
                "INSERT INTO Resume (Employee_ID, ModifyDatetime) SELECT Employee_ID, '07/08/2024' FROM EmployeeMaster "
                "INSERT INTO ResumeStatus (EmployeeKey, OrderKey) SELECT Employee_ID, 'O1' FROM EmployeeMaster "
                "INSERT INTO ResumeStatus (EmployeeKey, OrderKey) SELECT Employee_ID, 'O1' FROM EmployeeMaster");
    EmployeeHeader header;
    header.Show(EmployeeSummary::Read(id));
    QStringList texts;
    // Text and tooltip are joined without a space, hence "NoneResume" in the expected string. The
    // labels come in the order of the header's children, so rearranging them changes the result.
    for (const QLabel* label : header.findChildren<QLabel*>()) texts += label->text() + label->toolTip();
    EXPECT_EQ(texts.join(" | ").toStdString(),
              "Lee, Ann |  | Not Approved  - On Assignment - Ends 03/04/2024 - In Processing    100 - Initial Request - Waiting to Send | "
              "Pending Since 01/02/2024 | Sendouts: 2, Orders: 1, Last Contact: NoneResume last updated: 07/08/2024 | "
              "Last Hot Info: [05/06/2024] - Welds");
}

// The office's names stand on the screen. A telephone that it leaves open is named in each record.
TEST_F(Employees, HaveFieldsThatTheOfficeNames) {
    TIniFile captions(CustomLabelINIFileName());
    // The captions must be saved before add() builds the form. The numbers are shifted by one:
    // Employee_UD_Phone_1 names pdmePhone2, and Employee_UD_Phone_2 names pdmePhone3. The empty
    // name leaves "Phone 3" standing and its label open to typing in each record.
    captions.WriteString("CustomLabel", "Employee_UD_1", "Shirt Size");
    captions.WriteString("CustomLabel", "Employee_UD_Phone_1", "Evening");
    captions.WriteString("CustomLabel", "Employee_UD_Phone_2", "");
    ASSERT_TRUE(captions.Save());
    Configure(Key::MaximizeMasterScreen, "Yes");
    TBaseScrollForm& master = add("Ann", "Lee");
    EXPECT_TRUE(master.isMaximized());
    EXPECT_EQ(master.fieldNamed(u"pdeUser1")->GetLabel(), "Shirt Size");
    EXPECT_EQ(master.fieldNamed(u"pdmePhone2")->GetLabel(), "Evening");
    EXPECT_TRUE(master.fieldNamed(u"pdePhone2Label")->isHidden());
    EXPECT_EQ(master.fieldNamed(u"pdmePhone3")->GetLabel(), "Phone 3");
    Type(master, "pdePhone3Label", "Neighbour");
    Click(master, "Save");
    EXPECT_EQ(rowOf("SELECT Phone3Label FROM EmployeeMaster"), "Neighbour|");
}

// Most do, and what is typed after the postal code belongs to both addresses.
TEST_F(Employees, LiveWhereTheirMailGoes) {
    TBaseScrollForm& master = add("Ann", "Lee");
    // The second street differs only in the case of one letter, and even that has to reach the
    // residence address.
    for (const char* street : {"12 Oak street", "12 Oak Street"}) {
        Type(master, "pdeMAddress1", QLatin1String(street));
        Type(master, "pdeMPostalPlus", "1234");
        Press(Qt::Key_F12, Qt::ShiftModifier);
        EXPECT_EQ(rowOf("SELECT ResidenceAddress1, ResidencePostalCodePlus FROM EmployeeMaster"), street + QStringLiteral("|1234|"));
    }
    db1.Execute("UPDATE EmployeeMaster SET ResidencePostalCodePlus = '9876'"); // another end of the street
    Press(Qt::Key_F5);
    Type(master, "pdeNickName", "Annie");
    // Only the nickname has changed, so the save must not copy the mailing address again: 9876
    // stays although the mailing side has 1234.
    Click(master, "Save");
    EXPECT_EQ(rowOf("SELECT ResidencePostalCodePlus FROM EmployeeMaster"), "9876|");
    session.answers.expect("copy the mailing", Answer::Cancel);
    master.fieldNamed(u"ckResidence")->SetEditText("1");
    // Cancelling the question also takes back the tick that raised it.
    EXPECT_EQ(master.fieldNamed(u"ckResidence")->GetEditText(), "0");
}

// Only some give certain classifications. Who has one keeps it, whoever saves him.
TEST_F(Employees, AreClassifiedByThoseWhoMay) {
    TBaseScrollForm& master = add("Ann", "Lee");
    Configure(Key::RestrictiveClassifications, "S");
    Configure(Key::RestrictiveClassificationUsers, "ANNA");
    master.fieldNamed(u"pdcbClassification")->SetEditText("S");
    session.answers.expect("Your user ID does not have access to change this classification to S");
    Click(master, "Save");
    // Stores the restricted classification past the form. After the refresh S is what the record
    // already has, so saving a nickname raises no objection, whereas choosing S did.
    db1.Execute("UPDATE EmployeeMaster SET Classification = 'S'");
    session.answers.expect("discard any changes", Answer::Yes);
    Click(master, "Refresh");
    Type(master, "pdeNickName", "Annie");
    Click(master, "Save");
    EXPECT_EQ(rowOf("SELECT NickName FROM EmployeeMaster"), "Annie|");
}

TEST_F(Employees, SayWhatMustBeKnownOfThem) {
    const QString id = add("Ann", "Lee").PrimaryID();
    OpenScreenWithID("EM01")->close();
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    db1.Execute("UPDATE EmployeeMaster SET alert_message = 'No night shifts'");
    int alerts = 0;
    const auto read = [&alerts](QDialog& dialog) {
        ++alerts;
        QStringList said;
        for (const QLabel* label : dialog.findChildren<QLabel*>()) said += label->text();
        EXPECT_TRUE(said.join(u' ').contains("No night shifts")) << said.join(u' ').toStdString();
        dialog.close();
    };
    for (const char* page : {"", "Resume"}) { // who goes on in the same record has read it
        InNextDialog alert(read);
        LoadEmployeeMasterForm(id, QLatin1String(page));
        // Gives the alert time to appear. On the second round the record is already open and none
        // should come, so Forget() drops the handler that is still waiting.
        QTest::qWait(50);
        if (*page) alert.Forget();
    }
    EXPECT_EQ(alerts, 1);
}

// An import stores the town as the résumé has it.
TEST_F(Employees, LiveInTownsThatTheOfficeDoesNotKnow) {
    TBaseScrollForm& master = add("Ann", "Lee");
    const QString id = master.PrimaryID();
    master.close();
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    // Without a GeoLocationKey, the place shown has to come from the town and state in the row.
    // Saving another field must leave these columns as they were.
    db1.Execute("UPDATE EmployeeMaster SET GeoLocationKey = NULL, PostalCode = 'M5V2T6', City = 'Toronto', StateCode = 'ON'");
    LoadEmployeeMasterForm(id);
    auto& open = dynamic_cast<TBaseScrollForm&>(*g_wq.forms().last());
    EXPECT_EQ(open.fieldNamed(u"pdeMPlace")->GetEditText(), "Toronto / ON");
    Type(open, "pdeNickName", "Annie");
    Click(open, "Save");
    EXPECT_EQ(rowOf("SELECT PostalCode, City, StateCode FROM EmployeeMaster"), "M5V2T6|Toronto|ON|");
}

TEST_F(Employees, HaveWorkedInATownAsLongAsItsPostalCodeStands) {
    OpenScreen({.screen = "EM04", .owner = add("Ann", "Lee").PrimaryID()});
    auto& employer = dynamic_cast<TBaseScrollForm&>(*g_wq.forms().last());
    Type(employer, "pdeCompName", "Dock & Yard");
    session.answers.expect("Unable to locate Postal Code", Answer::No); // of the second one, abroad
    // Both codes go into the same record, so the second round also shows that Milwaukee is cleared
    // and not left beside a code it doesn't belong to. Answering No still stores 99-301, with an
    // empty town.
    for (const auto& [code, stored] : {std::pair{"53202", "53202|Milwaukee|"}, {"99-301", "99-301||"}}) {
        Type(employer, "pdePostal", QLatin1String(code));
        Click(employer, "Save");
        EXPECT_EQ(rowOf("SELECT PostalCode, City FROM EmployeePastEmployer"), stored);
    }
}

/*
 * Tests the screens that hang on one stored employee: availability, application, test scores,
 * skills, occupations, credentials and requirements, then the hot list, the quick lookup and the
 * branch rules. The fixture adds the employee once for each test and keeps only the key, which is
 * passed as owner whenever a screen is opened. A typical test types into a form, provokes a
 * refusal, saves, and reads the row back with SQL, then opens the screen again where loading
 * matters. Refusals and questions are announced before the input that causes them. Where settings,
 * rights or codes are changed directly in the database, what the program holds of them is reloaded
 * before the next screen opens.
 */
#include "controls/fields/combo.h"
#include "controls/grid/grid.h"
#include "controls/session.h"
#include "core/dates.h"
#include "employees/fixture.h"
#include "screens/openers.h"
#include "screens/records/record_actions.h"
#include "screens/session/field_session.h"
#include "support/changes.h"
#include "support/days.h"
#include "support/windows.h"

#include <QCheckBox>
#include <QComboBox>
#include <QHeaderView>
#include <QLabel>
#include <QLineEdit>
#include <QTabWidget>

// What an employee's menu opens about him.
class Satellites : public Employees {
protected:
    // The master form is closed again so that each test starts with a stored employee and no open
    // screen of hers. Her key is read before that, while the form can still be used.
    Satellites() {
        TBaseScrollForm& master = add("Ann", "Lee");
        id = master.PrimaryID();
        master.close();
    }

    // Opens one of her screens and returns it as the wanted type. The result is dereferenced, so
    // this suits only screens that are sure to open; the test of the branch rules calls OpenScreen
    // itself and expects a null pointer.
    template <class Form = TBaseScrollForm>
    Form& open(const char* screen, const QString& record = {}) {
        // Qt carries out a deferred deletion only when such events are delivered. Without this
        // call the search by ID could still come upon the form that was closed before.
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete); // what was closed is gone
        OpenScreen({.screen = QLatin1String(screen), .record = record, .owner = id});
        return *OpenScreenWithID<Form>(QLatin1String(screen));
    }

    // The message comes when the focus has arrived at the next field.
    void typeRefused(TBForm& form, const char* field, const QString& text, const char* message) {
        // The answer is announced first because the message may come while Type moves the focus or
        // only when the waiting events are processed.
        session.answers.expect(QLatin1String(message));
        Type(form, field, text);
        QCoreApplication::processEvents();
    }

    // Her key, such as 00000001, used both as the owner of screens and in the SQL of the tests.
    QString id;
};

TEST_F(Satellites, KeepWhenHeIsAvailable) {
    TBForm& form = open("EM12");
    shoot(form, "availability");
    EXPECT_EQ(shown(form, "pdcbMonday"), "# - Any shift");
    Type(form, "pdmeFirstDate", DateText(QDate::currentDate()));
    Type(form, "pdmeLastDate", "1/1"); // of next year
    // The end date is emptied before the start moves, so that the new start is not measured
    // against the old end.
    form.fieldNamed(u"pdmeLastDate")->Clear();
    Type(form, "pdmeFirstDate", DayText(52, 1));
    typeRefused(form, "pdmeLastDate", DayText(52), "Last date available cannot be before the start date");
    // Start and end may be the same day. Only an end before the start is refused.
    Type(form, "pdmeLastDate", DayText(52, 1));
    Type(form, "pdnumWage", "15");
    // A year counts 2,080 hours: 15 times 2,080 is 31,200.
    EXPECT_EQ(shown(form, "pdnumSalary"), "$31,200.00");
    Type(form, "pdneSalaryDesired", "40000");
    // The other way round, 40,000 divided by 2,080 is 19.2307..., shown as 19.23.
    EXPECT_EQ(shown(form, "pdneWageDesired"), "$19.23");
    // Typing the shown wage again must not start a new calculation. 19.23 times 2,080 would be
    // 39,998.40, but the salary expected in the table is still 40,000.
    Type(form, "pdneWageDesired", "19.23"); // he only passes by
    Type(form, "pdmemoRestriction", "Not on the 1st; it's his mother's birthday");
    Click(form, "Save");
    // The shift is stored as its code "#" alone, although the field shows the code with its
    // description.
    EXPECT_EQ(rowOf("SELECT Wage_Required, Salary_Required, SalaryDesired, Monday_Shift, Comment FROM EmployeeAvailability"),
              "15.0000|31200.0000|40000.0000|#|Not on the 1st; it's his mother's birthday|");
}

// Hours of single days take the place of the weekly shifts, unless the old back office is in use.
TEST_F(Satellites, ShowAScheduleOfSingleDays) {
    // The weekly record gets a start date other than the single day used below, so the date shown
    // tells which of the two sources the form has read.
    TBForm& stored = open("EM12");
    Type(stored, "pdmeFirstDate", "01/10/2026");
    Type(stored, "pdnumWage", "15");
    Click(stored, "Save");
    stored.close();
    const QString day = DateText(QDate::currentDate().addDays(3));
    // The mask has 96 characters, one for each quarter of an hour. Forty marked ones make 10 hours
    // from midnight, and the shift of 150 minutes from 7:30 ends exactly with them at 10:00. That
    // leaves 7.5 hours free and 2.5 scheduled.
    db1.Execute(QString("INSERT INTO EMPLOYEE_MICRO_AVAILABILITY (Employee_ID, Start_Date, Bitmask) "
                        "VALUES ('%1', '%2', '%3%4')")
                    .arg(id, day, QString(40, u'A'), QString(56, u'-')));
    addShift(id, day, "7:30 AM", 150);
    for (const bool oldBackOffice : {false, true}) {
        Configure(Key::BackOfficeCompatibility, oldBackOffice ? "Yes" : "No");
        TBForm& form = open("EM12");
        EXPECT_EQ(form.fieldNamed(u"pdcbMonday")->isVisible(), oldBackOffice);
        // Two truths are compared: the date equals the single day exactly when the old back office
        // is not in use. With only one day in the schedule, the first and the last date are both
        // that day.
        for (const char* date : {"pdmeFirstDate", "pdmeLastDate"}) EXPECT_EQ(shown(form, date) == day, !oldBackOffice) << date;
        if (!oldBackOffice) {
            EXPECT_EQ(shown(form, "lblTotalHoursUnscheduled") + u' ' + shown(form, "lblTotalHoursScheduled"), "7.5 2.5");
            shoot(form, "availability_days");
        }
        EXPECT_TRUE(form.close()); // without a question: he has only looked
    }
}

TEST_F(Satellites, KeepHisApplication) {
    TBForm& form = open("EM13");
    shoot(form, "application");
    EXPECT_EQ(shown(form, "pdmeAppDate"), DateText(QDate::currentDate()));
    for (const char* past : {"pdmeAppDate", "pdmeDate"}) Type(form, past, "12/31"); // of last year
    form.fieldNamed(u"pdmeDate")->Clear();
    typeRefused(form, "pdmeDate", DateText(QDate::currentDate().addDays(1)),
                "Please enter a value for Drug Test Date\rthat is on or before today");
    // The same wrong date again, but saved with F9 while the focus is still in the field. The
    // check has to run before the save, and the field has to go back to being empty.
    session.answers.expect("Please enter a value for Drug Test Date");
    form.fieldNamed(u"pdmeDate")->FocusEdit();
    QTest::keyClicks(QApplication::focusWidget(), DateText(QDate::currentDate().addDays(1)));
    Press(Qt::Key_F9);
    EXPECT_EQ(shown(form, "pdmeDate"), "") << "as it was, also when it is saved at once";
    Type(form, "pdmeMonthYear", "052019");
    shoot(form, "application_criminal");
    Type(form, "pdmemoContract5", "Signed");
    shoot(form, "application_contracts");
    Type(form, "pdmemoAccomodation", "A higher desk");
    shoot(form, "application_compliance");
    Click(form, "Save");
    // The recruiting source and the disability code were not typed. They come from the defaults of
    // the form, while the refused drug test date is stored empty.
    EXPECT_EQ(rowOf("SELECT Recruiting_Source, Drug_Test_Taken_Date, Conviction_Date, Contract_Comment_5, "
                    "Disability_OFCCP, Disability_Accommodation FROM EmployeeApplication"),
              "WLK||052019|Signed|X|A higher desk|");
}

// Who may not see the compliance answers can still take an application: he is not asked for them.
TEST_F(Satellites, GuardThePagesOfTheApplication) {
    // Without a default the disability question has no answer. The save at the end must succeed
    // all the same, since the page that holds it is closed. The codes are kept in memory, so they
    // have to be forgotten after a direct change.
    db1.Execute("UPDATE OFCCP_DISABILITY_CODES SET IsDefault = 0");
    forgetLookups();
    QStringList closed;
    // The rights are taken away one after the other and stay away, so the list of closed pages
    // grows from one to three. Pages not in the list must stay enabled in each round.
    for (const auto& [object, title] : {std::pair{"CRIME", "Criminal"}, {"CONTRACT", "Contracts"}, {"COMPLY", "Compliance"}}) {
        db1.Execute(QString("DELETE FROM SecurityGroupObject WHERE Object_ID = 'EM13-%1'").arg(QLatin1String(object)));
        QORSecurityManager.Initialize();
        closed += QLatin1String(title);
        TBForm& form = open("EM13");
        const auto& pages = *form.findChild<QTabWidget*>("pages");
        for (int page = 0; page < pages.count(); ++page) EXPECT_EQ(pages.isTabEnabled(page), !closed.contains(pages.tabText(page)));
        // The first two forms are deleted so that the next one is built with the new rights. The
        // third stays open for the save that follows.
        if (closed.size() < 3) delete &form;
    }
    Click(*OpenScreenWithID("EM13"), "Save");
    EXPECT_EQ(rowOf("SELECT COUNT(*) FROM EmployeeApplication"), "1|");
    forgetLookups();
}

TEST_F(Satellites, KeepFiftyTestScores) {
    TBForm& form = open("EM08");
    shoot(form, "test_scores");
    // The first and the last score are used, and one between them is read back empty, so a shifted
    // column would show. Scores are free text: "95%" and "Passed" are both kept as typed.
    Type(form, "pdeScore1", "95%");
    Type(form, "pdeScore50", "Passed");
    Click(form, "Save");
    EXPECT_EQ(rowOf("SELECT Score_1, Score_2, Score_50 FROM EmployeeTestScore"), "95%||Passed|");
    session.answers.expect("Continue with DELETE ?", Answer::Yes);
    Click(form, "Delete");
    EXPECT_EQ(shown(open("EM08"), "pdeScore1"), "");
}

TEST_F(Satellites, KeepHisSkills) {
    TBForm& form = open("EM05");
    {
        // The block ends the life of this handler before the next one for another dialog is set
        // up.
        const InNextDialog skill([&](QDialog& dialog) {
            auto& row = dynamic_cast<TBForm&>(dialog);
            typeRefused(row, "pdeSkillCode", "NOPE", "This skill code is not valid. Please enter a valid skill code.");
            // Typed in small letters, the code is stored as F01.
            Type(row, "pdeSkillCode", "f01");
            Type(row, "pdnumYears", "4");
            row.fieldNamed(u"pdckJob")->SetEditText("1");
            row.fieldNamed(u"pdcbConfidence")->SetEditText("3");
            Type(row, "pdmemoComments", "It's aluminium, too");
            shoot(row, "skill");
            Press(Qt::Key_F9);
        });
        Click(form, "Add New Skill");
    }
    // Years may be months; what is there already is changed, what nobody knows is counted.
    {
        const InNextDialog codes([&](QDialog& dialog) {
            // F01 is in the grid already with 4 years, so its row is changed and not doubled. Six
            // months count as 0 whole years, while the job mark, the confidence and the comment
            // entered before stay.
            dynamic_cast<TBForm&>(dialog).fieldNamed(u"Memo1")->SetEditText("a01=18m, b03=3y; c01 a0 2\nF01=6M [nope]");
            shoot(dialog, "many_codes");
            session.answers.expect("2 invalid skill codes were encountered.");
            Press(Qt::Key_F9);
        });
        Click(form, "Add Many Skills");
    }
    shoot(form, "skills");
    EXPECT_EQ(rowOf("SELECT COUNT(*) FROM EmployeeSkill"), "0|") << "only a save stores rows";
    Click(form, "Save");
    EXPECT_EQ(rowOf("SELECT COUNT(*), SUM(Years_Experience) FROM EmployeeSkill"), "3|5|");
    EXPECT_EQ(rowOf("SELECT Years_Experience, Actual_Job_Experience, Confidence, Comment, Status FROM EmployeeSkill "
                    "WHERE Skill_ID = 'F01'"),
              "0|1|3|It's aluminium, too|1|");

    TBForm& again = open("EM05");
    auto& skills = *again.findChild<TQORGridSQL*>();
    EXPECT_EQ(skills.CellText("Confidence", 3), "3 - Proficient");
    Click(again, "Delete Current Skill");
    // The signal stands for a click on the first column header. The row that was taken out but is
    // still in the table must not return with the sorting.
    Q_EMIT skills.view().horizontalHeader()->sectionClicked(0);
    EXPECT_EQ(skills.GetRowCount(), 2) << "sorting would bring it back";
    // Deleting the current skill changes only the grid. With the answer No the form closes without
    // storing, and all three rows are still there.
    session.answers.expect("Changes have not been saved", Answer::No);
    again.close();
    EXPECT_EQ(rowOf("SELECT COUNT(*) FROM EmployeeSkill"), "3|");
    TBForm& last = open("EM05");
    session.answers.expect("Continue with DELETE ?", Answer::Yes);
    // Unlike the deletion of a single row, this one reaches the table as soon as the question is
    // answered. No save is needed, and closing has nothing to ask.
    Click(last, "Delete All Skills");
    EXPECT_EQ(rowOf("SELECT COUNT(*) FROM EmployeeSkill"), "0|");
    last.close(); // asks nothing
}

// An occupation may be there once for each industry.
TEST_F(Satellites, KeepHisOccupations) {
    TBForm& form = open("EM15");
    const auto add = [&](const char* industry, const char* years) {
        const InNextDialog row([&](QDialog& dialog) {
            auto& code = dynamic_cast<TBForm&>(dialog);
            Type(code, "pdeDOTCode", "819384010");
            Type(code, "pdeIndustryCode", QLatin1String(industry));
            Type(code, "pdnumYears", QLatin1String(years));
            shoot(code, "occupation");
            Press(Qt::Key_F9);
            // A refused entry leaves the dialog open after F9. It is closed here so that the click
            // which opened it can return.
            if (dialog.isVisible()) dialog.done(QDialog::Rejected);
        });
        Click(form, "Add New DOT");
    };
    // Traced through: 371 gets 1 year, 3714 gets 2, the second 371 replaces 1 by 7, and the row
    // without an industry gets 3. The 4 is refused, so three rows with 7 + 2 + 3 = 12 years
    // remain. As 371 is the beginning of 3714, the industry has to be compared as a whole.
    add("371", "1");
    add("3714", "2");
    add("371", "7"); // is there: its row is changed
    add("", "3");
    session.answers.expect("This DOT Code already exists."); // of no industry, too
    add("", "4");
    Click(form, "Save");
    EXPECT_EQ(rowOf("SELECT COUNT(*), SUM(Years_Experience), COUNT(DISTINCT EmployeeDOT_ID) FROM EmployeeDOT WHERE "
                    "DOT_Code = '819384010'"),
              "3|12|3|");
}

// A code that he has already shows its record. Who looks it up and picks none goes on with what he has typed.
TEST_F(Satellites, KeepEachCredentialOnce) {
    // The defaults are set at the code itself. A new credential has to take them over, as the
    // restriction and the alert to BOB in the stored row show.
    db1.Execute("UPDATE IO_Credential SET DefaultRestrictAssignment = 1, DefaultUserToAlert = 'BOB' WHERE Code = 'T01'");
    TBForm& form = open("EM33");
    Front(form);
    // The keys go straight to the focused field so that the focus stays there for F2. Leaving the
    // field would have the unknown code checked first.
    QTest::keyClicks(QApplication::focusWidget(), "weld");
    session.answers.expect("The credential code file was not found");
    Press(Qt::Key_F2);
    EXPECT_EQ(shown(form, "pdeCredentialCode"), "weld");
    Type(form, "pdeCredentialCode", "T01"); // a welder's certificate has both dates
    shoot(form, "credential");
    Type(form, "pdmeIssueDate", "02/01/2026");
    session.answers.expect("\"Expiration Date\"  is required");
    Click(form, "Save");
    typeRefused(form, "pdmeExpirationDate", "01/31/2026", "It can't expire before it was issued.");
    // An expiration on the day of issue is accepted. The waiting events are processed at once, so
    // a late message would come here and not after the next date.
    Type(form, "pdmeExpirationDate", "02/01/2026"); // good for one day
    QCoreApplication::processEvents();
    Type(form, "pdmeExpirationDate", DayText(52));
    Click(form, "Save");
    EXPECT_EQ(rowOf("SELECT Credential_ID, RestrictAssignmentIfExpired, AlertUponExpiration, "
                    "AlertDaysBeforeExpiration, UserToAlert FROM EmployeeCredentials"),
              "T01|1|1|30|BOB|");
    form.close();

    TBForm& other = open("EM33");
    // On a fresh form the code finds the stored record, also in small letters. Showing that record
    // takes the one lock that is counted below.
    Type(other, "pdeCredentialCode", "t01");
    EXPECT_EQ(shown(other, "pdmeExpirationDate"), DayText(52));
    EXPECT_EQ(rowOf("SELECT COUNT(*) FROM CFG_Lock"), "1|");
    shoot(other, "credential_stored");
    session.answers.expect("Continue with DELETE ?", Answer::Yes);
    Click(other, "Delete");
    EXPECT_EQ(rowOf("SELECT COUNT(*) FROM EmployeeCredentials"), "0|");
}

TEST_F(Satellites, KeepTheRequirementsThatHeMeets) {
    for (const char* code : {"D01", "B01"}) {
        TBForm& form = open("EM34");
        Type(form, "pdeAssignmentRequirement", QLatin1String(code));
        Type(form, "pdmeDateMet", "03/04/2026");
        Click(form, "Save");
        shoot(form, "requirement");
        form.close();
    }
    // The record has a key of two parts, joined by an asterisk: the employee and the requirement.
    // D01 is opened although B01 was stored last, so the code passed as record must decide which
    // one comes.
    EXPECT_EQ(open("EM34", "D01").PrimaryID(), id + "*D01");
    // Only the first three characters are compared, which leaves the date and its format out.
    EXPECT_EQ(rowOf("SELECT Assignment_Requirement, Date_Met FROM EmployeeAssignmentRequirements WHERE "
                    "Assignment_Requirement = 'B01'")
                  .left(3),
              "B01");
}

// They are steps of a directed add as well. One that is left as it is stores nothing.
TEST_F(Satellites, AreStepsOfTheDirectedAdd) {
    TBForm& master = beginDirectedAdd("Grace", "Hopper", {"EM12", "EM05"});
    Click(master, "Next to Employee Availability");
    TBForm& availability = *OpenScreenWithID("EM12");
    // Nothing is typed, so going on must not store the shift that the form shows by default.
    Click(availability, "Next to Employee Skills");
    TBForm& skills = *OpenScreenWithID("EM05");
    {
        const InNextDialog codes([](QDialog& dialog) {
            Type(dynamic_cast<TBForm&>(dialog), "Memo1", "f01=3");
            Press(Qt::Key_F9);
        });
        Click(skills, "Add Many Skills");
    }
    session.answers.expect("Directed add for Grace Hopper has been completed");
    Click(skills, "Save");
    EXPECT_TRUE(allScreensClosed());
    EXPECT_EQ(rowOf("SELECT COUNT(*) FROM EmployeeAvailability"), "0|");
    EXPECT_EQ(rowOf("SELECT Skill_ID, Years_Experience FROM EmployeeSkill"), "F01|3|");
}

TEST_F(Satellites, ComeToTheHotListAndLeaveIt) {
    // The master form closed by the fixture has to be gone, because the next lines take the last
    // form in the queue to be the hot list.
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    OpenScreen({.screen = "HOTLIST"});
    TBForm* list = g_wq.forms().last();
    const auto rows = [&] { return list->findChild<TQORGridSQL*>()->GetRowCount(); };
    EXPECT_EQ(rows(), 0);
    const QDate tomorrow = QDate::currentDate().addDays(1); // here the day begins before the server's
    // Both spellings of the date are replaced by one word, so the expected texts hold on whichever
    // day the test runs.
    const QList<std::pair<QString, QString>> names{{tomorrow.toString(Qt::ISODate), "tomorrow"}, {DateText(tomorrow), "tomorrow"}};
    // It is created before the first change, so its text covers all that the action writes.
    const Changes adding(session.database);
    {
        const InNextDialog hot([&](QDialog& dialog) {
            shoot(dialog, "hot_list_add");
            auto& form = dynamic_cast<TBForm&>(dialog);
            Type(form, "hotreason", "Can't wait");
            Type(form, "pdmeHotDate", DateText(tomorrow));
            // The event is emptied first to show that the form insists on it. The dialog stays
            // open after the refusal and is saved with HL.
            dynamic_cast<TQORCombo&>(*form.fieldNamed(u"pdcbEvent")).ClearItemIndex();
            session.answers.expect("\"Event\"  is required");
            Click(form, "Save");
            form.fieldNamed(u"pdcbEvent")->SetEditText("HL");
            Click(form, "Save");
        });
        DoRecordAction(TQORContext::Employee, id, 28);
    }
    EXPECT_EQ_SOON(rows(), 1);
    EXPECT_EQ(list->findChild<TQORGridSQL*>()->CellText("Days"), "0");
    shoot(*list, "hot_list");
    EXPECT_EQ(adding.text(names), unwrapped(R"(
        EmployeeMaster 00000001: HotDate tomorrow, HotComment Can't wait, ModifyDatetime now
        new HISTORY_SYSTEM: Context EM, RecordKey 00000001, Change_DateTime now, Change_User demo, Changes Hot List: Can't wait;
        new History: History_ID 00000001, Event HL, Event_Method V, Comment (tomorrow)-Can't wait, Actual_DateTime now,
            Actual_User DEMO, AutoPlanningStatus NO, Employee_ID 00000001, Employee_Name Lee, Ann, CreateDatetime now,
            ModifyDatetime now)"));
    // At this level she may be looked at but not changed, so the request is refused and the row
    // stays. The rights are read again after each direct change.
    db1.Execute("UPDATE SecurityGroupObject SET AccessLevel = 2 WHERE Object_ID = 'EM01'");
    QORSecurityManager.Initialize();
    session.answers.expect("You may see the hot list, but not change it.");
    DoRecordAction(TQORContext::Employee, id, 29);
    db1.Execute("UPDATE SecurityGroupObject SET AccessLevel = 0 WHERE Object_ID = 'EM01'");
    QORSecurityManager.Initialize();
    EXPECT_EQ(rows(), 1);
    const Changes removal(session.database);
    const auto labels = open("EM01", id).findChildren<QLabel*>();
    // The label is found by how its text begins. It must exist, as the result is used without a
    // check.
    const auto hot = std::ranges::find_if(labels, [](const QLabel* label) { return label->text().startsWith("Last Hot Info"); });
    // The comment is read before each answer, so the second round proves that No has changed
    // nothing. Only after Yes is the row gone.
    for (const Answer answer : {Answer::No, Answer::Yes}) {
        EXPECT_EQ(rowOf("SELECT HotComment FROM EmployeeMaster"), "Can't wait|");
        session.answers.expect("Clear Hot List status?", answer);
        QTest::mouseDClick(*hot, Qt::LeftButton);
    }
    EXPECT_EQ_SOON(rows(), 0);
    // Leaving the list is recorded with the old values in brackets. Unlike the adding, it makes no
    // new History row.
    EXPECT_EQ(removal.text(names), unwrapped(R"(
        EmployeeMaster 00000001: HotDate  (was tomorrow), HotComment  (was Can't wait), ModifyDatetime now
        new HISTORY_SYSTEM: Context EM, RecordKey 00000001, Change_DateTime now, Change_User demo, Changes Hot List:  (was Can't wait);)"));

    db1.Execute("UPDATE EmployeeMaster SET Status = '2'");
    // For an inactive employee the dialog still opens, but its save is disabled.
    const InNextDialog inactive([&](QDialog& dialog) {
        EXPECT_FALSE(dialog.findChild<TQORSmoothMenu*>()->SaveMenu()->isEnabled());
        dialog.close();
    });
    DoRecordAction(TQORContext::Employee, id, 28);
}

// Each sign leads to its own kind of search, and a row to its own record.
TEST_F(Satellites, AreFoundQuickly) {
    // The data overlap on purpose: "lee" is both her surname and the beginning of Leeds Foundry.
    // The customer, the order and the assignment have keys of their own for the searches with a
    // slash.
    db1.Execute(QString("INSERT INTO EmployeeSkill (Employee_ID, Skill_ID) VALUES ('%1', 'F01')").arg(id));
    db1.Execute("INSERT INTO CustomerMaster (Customer_ID, Customer_Name) VALUES ('C1', 'Leeds Foundry')");
    db1.Execute("INSERT INTO OrderMaster (Order_ID, Customer_ID, OrderType, Position_Title, "
                "PurchaseOrder) VALUES ('O1', 'C1', 'T', 'Welder', 'PO-9')");
    db1.Execute(QString("INSERT INTO OrderAssignment (Assignment_ID, Order_ID, Employee_ID, Customer_ID, "
                        "Start_DateTime) VALUES ('A1', 'O1', '%1', 'C1', '03/04/2026 08:00')")
                    .arg(id));
    db1.Execute(QStringLiteral( // an assignment would take him off the hot list
        "UPDATE EmployeeMaster SET Phone = '3125551234', UserDefined1 = 'Badge 7', HotDate = GETDATE()"));
    OpenScreen({.screen = "QUICKLOOKUP"});
    TBForm& lookup = *g_wq.forms().last();
    auto& grid = *lookup.findChild<TQORGridSQL*>();
    auto& box = *lookup.findChild<QComboBox*>("pdcbSearch");
    // Each pair is what is typed and the kinds expected in the rows, in their order. "lee, a"
    // wants a first name beginning with A and finds Ann, "lee, b" finds nobody. "#555-12" and
    // "555-1234" both match the phone 3125551234, so the hyphen does not count.
    const std::pair<const char*, const char*> cases[] = {{"lee", "Customer Employee"},
                                                         {"lee, a", "Employee"},
                                                         {"lee, b", ""},
                                                         {"ann lee", "Employee"},
                                                         {"ann", "Employee"},
                                                         {"~badge", "Employee"},
                                                         {"#555-12", "Employee"},
                                                         {"555-1234", "Employee"},
                                                         {"$f0", "Employee"},
                                                         {"^T01", ""},
                                                         {"&weld", "Order"},
                                                         {"/C1", "Customer"},
                                                         {"/O1", "Order"},
                                                         {"/A1", "Assignment"},
                                                         {"!", "Employee"},
                                                         {"ann lee", "Employee"},
                                                         {")&&PO-9", "Order"},
                                                         {")&weld", "Assignment"},
                                                         {")S3/4/2026", "Assignment"},
                                                         {")a", "Assignment"},
                                                         {")V", ""},
                                                         {"~", ""},
                                                         {")v", ""},
                                                         {")v", ""},
                                                         {"LEE", "Customer Employee"}};
    for (const auto& [text, kinds] : cases) {
        Front(lookup);
        box.setFocus();
        box.lineEdit()->selectAll();
        QTest::keyClicks(&box, QLatin1String(text));
        Press(Qt::Key_Return);
        QStringList found;
        for (int row = 1; row <= grid.GetRowCount(); ++row) found.append(grid.CellText("Kind", row));
        EXPECT_EQ(found.join(u' '), QLatin1String(kinds)) << text;
        EXPECT_EQ(g_wq.CurrentForm(), &lookup) << text << " opens nothing yet";
    }
    shoot(lookup, "quick_lookup");
    // The tips are shown at first, so the first click hides them and the second brings them back.
    // Each time the focus has to return from the grid to the search box.
    for (const bool shows : {false, true}) {
        grid.view().setFocus();
        lookup.findChild<QCheckBox*>("pdckShowSearchTipsWindow")->click();
        EXPECT_EQ(box.toolTip().contains("Phone numbers"), shows);
        EXPECT_TRUE(box.hasFocus()) << "to go on";
    }
    const Opened customers({"CM02"});
    Front(lookup);
    box.setFocus();
    // The text has not changed since the last search, so Return opens the current row, the
    // customer, and does not search again.
    Press(Qt::Key_Return); // it has been found already
    EXPECT_EQ(customers.value(0).record, "C1");
    // Of 25 searches 21 are different if case is ignored, so one is dropped to keep 20. The newest
    // come first: LEE, )v, ~, )a. That )a has index 3 shows that )V and )v are one entry.
    EXPECT_EQ(box.count(), 20) << "older ones are forgotten";
    EXPECT_EQ(box.itemText(3), ")a") << "the same text is kept once";
    const Opened histories({"HT03"});
    // One row down is the employee, so F6 opens a history with her as owner and F3 her own record.
    Press(Qt::Key_Down);
    Press(Qt::Key_F6);
    ASSERT_EQ(histories.size(), 1);
    EXPECT_EQ(histories[0].owner, id);
    Press(Qt::Key_F3);
    EXPECT_EQ(OpenScreenWithID<TBaseScrollForm>("EM01")->PrimaryID(), id);
    box.setCurrentIndex(box.findText("&weld"));
    // Setting the index from code does not send this signal in Qt. It is emitted by hand to act as
    // a choice made by the user.
    Q_EMIT box.activated(box.currentIndex());
    EXPECT_EQ(grid.CellText("Kind"), "Order") << "what was searched for before is found again";
    const QAction* print = lookup.findChild<TQORSmoothMenu*>()->MenuItemByCaption("Print Grid");
    EXPECT_TRUE(print->isEnabled());
    box.setEditText({});
    Click(lookup, "Refresh");
    EXPECT_FALSE(print->isEnabled()) << "nothing is found any more";
}

// Who may not see an employee of another branch may not see his skills either.
TEST_F(Satellites, AreClosedToOtherBranches) {
    // The branch settings are changed first. The new connection and PrepareFields come before the
    // user is switched, so that the screens work with the changed settings.
    db1.Execute("UPDATE QORSysConfig SET ValueString = 'USER' WHERE ConfigKey LIKE '%BranchFilter'");
    db1.DSNConnect(session.source(), "demo", "demo");
    db1.Execute("UPDATE EmployeeMaster SET Branch_ID = 'HAM'");
    PrepareFields();
    fieldSession().userID = "FRANK"; // of Joliet
    for (const char* screen : {"EM05", "EM11"}) {
        session.answers.expect("Security Access Problem.");
        OpenScreen({.screen = QLatin1String(screen), .owner = id});
        // The refused screen must not exist at all, not even hidden.
        EXPECT_EQ(OpenScreenWithID(QLatin1String(screen)), nullptr);
    }
    // The extra branch privileges go and each user belongs to JOL, while the employee is in HAM.
    // Now the lists about her are refused as well as her record.
    db1.Execute("DELETE FROM PHYSICAL_SS_BRANCH_PRIVILEGE UPDATE CFG_UserProfile SET Branch_ID = 'JOL'");
    for (const char* screen : {"HOTLIST", "RESUMESTATUS", "EM01"}) {
        session.answers.expect("branch security settings");
        OpenScreen({.screen = QLatin1String(screen), .record = id, .owner = id, .context = "EM"});
    }
    EXPECT_TRUE(allScreensClosed());
    // A refused opening must not leave a lock behind, or others could not work with her record.
    EXPECT_EQ(rowOf("SELECT COUNT(*) FROM CFG_Lock"), "0|");
}

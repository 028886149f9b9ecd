/*
 * Plays an office worker at the candidate match window ZM01 and the screens that belong to it, and
 * checks the grid, the screens that open and the rows that are stored. A test opens a match for an
 * order, or by its own key, finds the controls by object name, and then presses keys, clicks or
 * picks menu entries. What the window asks of other parts arrives as a request, and a handler
 * registered in the test notes it and answers in their place. Handlers, expected messages and the
 * scripts for dialogs have to be set up before the step that calls for them. Changes that others
 * make are written straight to the database, so it matters whether a test refreshes the window
 * afterwards.
 */
#include "controls/grid/grid.h"
#include "controls/planner/planner_view.h"
#include "controls/widgets/side_menu.h"
#include "core/ini_file.h"
#include "core/paths.h"
#include "core/sql.h"
#include "database/record_facts.h"
#include "matching/fill_match.h"
#include "matching/match_record.h"
#include "matching/screens.h"
#include "schema/demo/cast.h"
#include "screens/history/resume.h"
#include "screens/lists/lookup_list.h"
#include "screens/records/record_changes.h"
#include "screens/requests.h"
#include "screens/session/security.h"
#include "support/days.h"
#include "support/demo.h"
#include "support/person.h"
#include "support/played_office.h"
#include "support/row_menu.h"
#include "support/shown.h"
#include "support/windows.h"
#include "terms/requests.h"

#include <QAction>
#include <QCheckBox>
#include <QLabel>
#include <QListWidget>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QTabWidget>

namespace {

// The test framework builds a new fixture for each test. session is a member, so it exists before
// the constructor body sends its first statement, and it goes only after the destructor body is
// through.
class MatchWindow : public testing::Test {
protected:
    MatchWindow() {
        RegisterMatchingScreens();
        // Has no WHERE on purpose: no employee carries an alert into a test, whichever row it goes
        // to.
        db1.Execute("UPDATE EmployeeMaster SET Alert_Message = NULL");
    }
    // The handlers for offers capture locals of the test by reference, and those are gone once its
    // body ends. An empty handler takes their place here. Handlers of other requests aren't
    // covered, so a test that registers one has to take it back itself.
    ~MatchWindow() override { RegisterRequest<OfferAssignment>({}); }

    // Throws instead of handing out a null reference, which ends the test at once with a failure.
    // The window is looked up by its ID and not by its order, so tests with several matches open
    // take the last form of g_wq where they need a certain one.
    TBForm& open(const Opening& opening) {
        if (!OpenScreen(opening) || !OpenScreenWithID("ZM01")) throw std::runtime_error("No match opened.");
        return *OpenScreenWithID("ZM01");
    }
    TvwL& library() { // with all of them
        RegisterLookups();
        auto& opened = Open<TvwL>({.screen = "ZM09"});
        // Clicks a box only if it isn't in the wanted state yet, so the result is the same
        // whatever state it opens in. click() also emits clicked, which setChecked() wouldn't, so
        // the screen reacts as it does to a user.
        for (const auto& [box, on] : {std::pair{"chkKeepListOpen", true}, {"pdckMineOnly", false}})
            if (auto& check = *opened.findChild<QCheckBox*>(box); check.isChecked() != on) check.click();
        return opened;
    }
    // The grid is found by its object name and dereferenced at once, so this is for windows that
    // have a viewGridSQL, such as a match.
    static TQORGridSQL& list(TBForm& window) { return *window.findChild<TQORGridSQL*>("viewGridSQL"); }
    // The row of somebody who could begin at once.
    static int free(const TQORGridSQL& people, int row = 1) {
        // Looks from the given row on, that row included, and compares the cells as text: nothing
        // assigned, nothing in processing, payroll on file. Pass the last hit plus one to get the
        // next. The search has no end of its own, so the demo list must hold such a row from there
        // on.
        while (people.CellText("Assigned", row) != "0" || people.CellText("In Processing", row) != "0" ||
               people.CellText("Payroll", row) != "1")
            ++row;
        return row;
    }
    static QString notes(TBForm& window) { return window.findChild<QPlainTextEdit*>("Memo1")->toPlainText(); }
    // For queries that give a single value, which comes back as text. Numbers are therefore
    // compared as strings, such as "2", or converted by the test.
    static QString one(const QString& sql) { return db1.ExecuteCommand(sql); }

    // Holds the answers to messages: a test names a part of the expected text, and where there is
    // a choice the answer too, before the step that brings the message up.
    DemoSession session;
};

} // namespace

// An afternoon's work: one after the other is read and offered the job, without the mouse.
TEST_F(MatchWindow, OffersWithKeysAndKeepsItsPlace) {
    TBForm& window = open({.screen = "ZM01", .owner = cast::openOrder, .context = "OM"});
    const int rows = list(window).GetRowCount();
    // The count stands between two spaces on either side. RemovesARange looks for the same pattern
    // after it has removed people.
    EXPECT_EQ(window.windowTitle(), QString("ZentraMATCH -  %1  candidates qualify for order 00000002 (Midway Plastics)").arg(rows));
    // Keys go to the window in front, so it has to be brought there before the first one is
    // pressed.
    Front(window);
    Press(Qt::Key_Down);
    Press(Qt::Key_Down);
    // Two steps down from row 1 lead to row 3. The number is kept because the row is read again
    // below, and the statements need the person and not the place.
    const QString third = list(window).CellText("Employee ID", 3);
    // Changed behind the window's back: the note about payroll can only come from reading again
    // with F5, which must also leave the list at row 3 instead of going back to the top.
    db1.Execute("DELETE FROM EmployeePRMaster WHERE Employee_ID = " + QuotedStr(third));
    Press(Qt::Key_F5);
    EXPECT_EQ(list(window).GetRow(), 3);
    EXPECT_TRUE(notes(window).contains("No payroll information on file")) << notes(window).toStdString();

    QStringList offered;
    // Plays the part that makes the offer: it notes who was asked, stores a response as that part
    // would, and returns true. Handlers in other tests that store nothing return false.
    RegisterRequest<OfferAssignment>([&](const OfferAssignment& offer) {
        offered += offer.order + ' ' + offer.employee;
        db1.Execute(QString("EXECUTE ZentraMatchAssignResponse %1, %2, 2, '%3', '', ''")
                        .arg(QuotedStr(offer.order), QuotedStr(offer.employee), DayText(-1, 2)));
        return true;
    });
    Press(Qt::Key_F3);
    // Compares the whole list, so a second offer from the one key press would fail as well. The
    // order number is written out here, and it has to be the one behind cast::openOrder.
    EXPECT_EQ(offered, QStringList{QString("00000002 ") + third});
    EXPECT_EQ(list(window).GetRow(), 3);
    EXPECT_TRUE(list(window).CellText("Response").startsWith("Considering"));

    // The person was just offered the job, so the same row is now refused only because of the
    // pending approval. The count of offers stays at 1, which shows that the refusal comes before
    // the request is sent.
    db1.Execute("UPDATE EmployeeMaster SET ApprovalPending = 1 WHERE Employee_ID = " + QuotedStr(third));
    Press(Qt::Key_F5);
    session.answers.expect("must be approved before being assigned");
    Press(Qt::Key_F3);
    EXPECT_EQ(offered.size(), 1);
    Click(window, "Close");
    // After closing, the order is found as the first entry of the user's list of orders. The text
    // is compared with its inner quotes, as the entry consists of three parts separated by commas.
    EXPECT_EQ(TIniFile(GetReadWritePathUser() + "elinks.ini").ReadString("ORDERS", "myord0"),
              "0,\"T-Midway Plastics / Molding Plant\",\"00000002\"");
}

// Each is offered the job in turn, and keeps no mark. A mail to them knows the order that it is about.
TEST_F(MatchWindow, WorksWithWhomItMarks) {
    // Collects the openings of both screens in one sequence, so the sizes checked below count
    // mails and the other screen together.
    const Opened opened({"EMAIL", "HT02"});
    TBForm& window = open({.screen = "ZM01", .owner = cast::openOrder, .context = "OM"});
    TQORGridSQL& people = list(window);
    QStringList offered, marked;
    RegisterRequest<OfferAssignment>([&](const OfferAssignment& offer) {
        EXPECT_TRUE(offer.isOneOfMany);
        offered += offer.employee;
        // Nothing is stored for these offers. The marks are expected to go all the same, so
        // clearing them doesn't depend on the answer.
        return false;
    });
    // Marks the first two free rows. With free rows 1, 4 and 6 it marks 1 and 4. The step of the
    // loop runs once more before the size is checked, so it also looks for the third, and the demo
    // list has to have one.
    for (int row = free(people); marked.size() < 2; row = free(people, row + 1)) {
        people.SetCellText("Assign", "1", row);
        marked += people.CellText("Employee ID", row);
    }
    // The marks have to outlast a new reading of the list, or the mass assignment would find
    // nobody.
    Click(window, "Refresh");
    Click(window, "Mass Assign");
    EXPECT_EQ(offered, marked);
    EXPECT_EQ(people.ColumnCheckCount("Assign"), 0);
    people.SetCellText("Assign", "1");
    // Refreshed before the order is closed, not after. The window still shows an open order, so
    // the message has to come from a fresh look at the order when the assignment begins. That
    // offered hasn't grown shows that nobody was asked.
    Click(window, "Refresh");
    db1.Execute("UPDATE OrderMaster SET End_Actual_Reason = '1' WHERE Order_ID = " + QuotedStr(cast::openOrder));
    session.answers.expect("You can't assign someone to a closed order.");
    Click(window, "Mass Assign");
    EXPECT_EQ(offered, marked);

    Choose(people.view(), "Select All for Email");
    Click(window, "Email All Selected");
    // One mail for all who are marked, not one for each. Its owner is the order with OM- before
    // it, by which the mail is tied to the order.
    ASSERT_EQ(opened.size(), 1);
    EXPECT_EQ(opened[0].owner, QString("OM-") + cast::openOrder);

    // The office decides whether the order remembers what was said, too.
    RegisterRequest<CareerStep>([&](const CareerStep& step) { offered += step.order + ' ' + step.employee; });
    // F7 is pressed once under each setting. Just one of the two presses opens a screen for the
    // person, which makes two openings with the mail from above, and a request that names both
    // order and person is the last entry in offered.
    for (const char* type : {"EMPLOYEE", "Both"}) {
        Configure(Key::TypeForOrderZentraMATCH, type);
        Front(window);
        Press(Qt::Key_F7);
    }
    // The handler writes to a local list and isn't covered by the fixture's destructor. It has to
    // be gone before F8 too, which is expected to open a screen here.
    RegisterRequest<CareerStep>({});
    EXPECT_EQ(offered.last(), QString(cast::openOrder) + ' ' + people.CellText("Employee ID"));
    EXPECT_EQ(opened.size(), 2);
    EXPECT_EQ(opened.last().owner, people.CellText("Employee ID"));
    Press(Qt::Key_F8);
    EXPECT_EQ(opened.last().detail, "APPOINTMENT");
}

// Sends twice, by fax and then by mail, to one person each time, and checks that the dialog
// remembers the way that was used last.
TEST_F(MatchWindow, SendsTheResumesOfWhomItMarks) {
    // Set before the window is opened. WaitsForAResume sets it on an open window and refreshes
    // that afterwards.
    User.MSWordAccessOK = true;
    QString asked;
    RegisterRequest<SendResumes>([&](const SendResumes& all) {
        asked = all.order + (all.byFax ? " by fax: " : " by mail: ") + all.employees.join(' ');
        // Reports back that the sending is done. The marks in the Resume column are expected to be
        // gone after that.
        all.sent();
    });
    TBForm& window = open({.screen = "ZM01", .owner = cast::openOrder, .context = "OM"});
    TQORGridSQL& people = list(window);
    for (const char* way : {"rbFax", "rbEmail"}) {
        // Goes on from row 1, so the fax is for row 2 and the mail for row 3. If the mark of the
        // first were left, the second request would name two people.
        people.SetRow(people.GetRow() + 1);
        Choose(people.view(), "Select for Fax");
        const InNextDialog how([way](QDialog& dialog) {
            // The third letter of the name tells the two ways apart, F in rbFax and E in rbEmail.
            // In the first pass mail is still the preset; in the second it is off, because the
            // first pass has sent a fax.
            EXPECT_EQ(shown(dynamic_cast<TBForm&>(dialog), "rbEmail"), *(way + 2) == 'F' ? "1" : "0") << "as it was sent last";
            dynamic_cast<TBForm&>(dialog).fieldNamed(QString::fromLatin1(way))->SetEditText("1");
            Click(dynamic_cast<TBForm&>(dialog), "Send");
        });
        Click(window, "Send Current Resume");
        EXPECT_EQ(asked, QString(cast::openOrder) + (*(way + 2) == 'F' ? " by fax: " : " by mail: ") + people.CellText("Employee ID"));
        EXPECT_EQ(people.ColumnCheckCount("Resume"), 0);
    }
    RegisterRequest<SendResumes>({});
}

// One of the three columns that the office leaves free.
TEST_F(MatchWindow, ShowsWhatItsUserWantsToKnow) {
    TBForm& window = open({.screen = "ZM01", .owner = cast::openOrder, .context = "OM"});
    // Changes column B through its dialog. The script for the dialog is set up first and stays
    // alive until Choose returns, as the dialog is worked through while the menu entry is being
    // carried out.
    const auto change = [&](const std::function<void(TBForm & columns)>& choose) {
        const InNextDialog next([&](QDialog& dialog) {
            choose(dynamic_cast<TBForm&>(dialog));
            Click(dynamic_cast<TBForm&>(dialog), "Save");
        });
        Choose(list(window).view(), "Change Column B");
    };
    // Finds the column by its field name, which stays the same while the heading changes. Trimmed,
    // so that a heading of mere blanks counts as none.
    const auto heading = [&] {
        const GridLayout& layout = list(window).Layout();
        return layout.columns[layout.indexOf("ChangeColumn B")].heading().trimmed();
    };
    change([](TBForm& columns) {
        // The category has to come first: the second search is for a column that belongs to it. If
        // nothing matches, value(0) is null and no entry is chosen, and the check of the heading
        // below fails.
        for (const auto& [name, text] : {std::pair{"ListBoxCategory", "Availability"}, {"ListBoxColumn", "Travel Miles"}}) {
            auto* choices = columns.findChild<QListWidget*>(name);
            choices->setCurrentItem(choices->findItems(text, Qt::MatchExactly).value(0));
        }
    });
    EXPECT_EQ(heading(), "Travel Miles");
    // The cell has to show what is stored for the person in the current row, not just carry the
    // right heading.
    EXPECT_EQ(list(window).CellText("ChangeColumn B"), one("SELECT Maximum_Travel_Mileage FROM EmployeeAvailability WHERE Employee_ID = " +
                                                           QuotedStr(list(window).CellText("Employee ID"))));
    // Sort orders count columns from 1 while indexOf counts from 0, hence the plus one: index 12
    // becomes "13". Sorting by the column before it is emptied is what makes the fall back to the
    // name visible.
    list(window).SetQORSortOrder(QString::number(list(window).Layout().indexOf("ChangeColumn B") + 1));
    change([](TBForm& columns) { columns.fieldNamed(u"pdcbZMClearColumn")->SetEditText("1"); });
    EXPECT_EQ(heading(), "");
    EXPECT_TRUE(list(window).IsSortedByColumn("Employee Name")) << "there is nothing to sort by any more";
}

// What the office allows is settled in the list, before anybody is called.
TEST_F(MatchWindow, OffersToWhomTheOfficeAllows) {
    TBForm& window = open({.screen = "ZM01", .owner = cast::openOrder, .context = "OM"});
    Front(window);
    TQORGridSQL& people = list(window);
    // Begins with somebody whom nothing else holds back, so that a refusal comes from the fault
    // under test alone.
    people.SetRow(free(people));
    const QString employee = people.CellText("Employee ID");
    int offers = 0;
    // The comma counts the offer first and then answers false, so that nothing is taken as
    // assigned.
    RegisterRequest<OfferAssignment>([&](const OfferAssignment&) { return ++offers, false; });
    // Each case has a statement that creates the fault, with %1 for the employee, the setting that
    // governs it, the values that refuse and allow, and a part of the message. The first setting
    // forbids and the second permits, so "Yes" refuses in one and "No" in the other.
    const struct {
        const char* fault;
        Key::YesNo rule;
        const char *refuses, *allows, *says;
    } cases[] = {
        {"INSERT INTO OrderAssignment (Assignment_ID, Order_ID, Employee_ID, Customer_ID, End_Actual_Date, DNSBCode) "
         "SELECT 'C0000001', Order_ID, %1, Customer_ID, '01/09/2026', 2 FROM OrderMaster WHERE Order_ID = '00000002'",
         Key::StopDNSBToCustomer, "Yes", "No", "DNSB at this customer"},
        {"UPDATE EmployeeMaster SET Status = '2' WHERE Employee_ID = %1", Key::AllowHistoryInactiveEmployee, "No", "Yes", "is inactive"}};
    for (const auto& one : cases) {
        db1.Execute(QString(one.fault).arg(QuotedStr(employee)));
        // Refusing comes first and allowing last. The faults aren't undone, so the person still
        // has the first one while the second is tried, and only the allowing value left behind
        // keeps it from getting in the way.
        for (const char* value : {one.refuses, one.allows}) {
            Configure(one.rule, value);
            Press(Qt::Key_F5);
            const int before = offers;
            // Compares pointers, not text. That works because value is a copy of one of the two
            // pointers in the same case.
            if (value == one.refuses) session.answers.expect(one.says);
            Press(Qt::Key_F3);
            // The comparison gives 0 or 1, which is just the number of offers expected from this
            // press: none when refused, one when allowed.
            EXPECT_EQ(offers - before, value == one.allows) << one.says;
        }
    }
}

// A career order has one place.
TEST_F(MatchWindow, PlacesOnlyOne) {
    TBForm& window = open({.screen = "ZM01", .owner = cast::careerOpen, .context = "OM"});
    const QString employee = list(window).CellText("Employee ID");
    const Opened steps({"OC09"});
    QString planned;
    // Keeps order and person only if the step is planned and empties the text otherwise, so a step
    // of another kind would fail the check below.
    RegisterRequest<CareerStep>([&](const CareerStep& step) { planned = step.isPlanned ? step.order + ' ' + step.employee : QString(); });
    Front(window);
    Press(Qt::Key_F8);
    // From here on no handler answers for career steps, and F3 is checked by the openings of OC09
    // instead.
    RegisterRequest<CareerStep>({});
    EXPECT_EQ(planned, QString(cast::careerOpen) + ' ' + employee);
    Press(Qt::Key_F3);
    ASSERT_EQ(steps.size(), 1);
    // Checks three things in one: the record is the employee, the owner is the order, and nothing
    // is left over for the detail.
    EXPECT_EQ(steps[0].record + steps[0].owner + steps[0].detail, employee + cast::careerOpen);
    // Places the person without refreshing the window. F3 on the same row now has to lead to
    // FALLOFF, while on the next row it brings a message and opens nothing, so the number of
    // openings stays at 2.
    db1.Execute("UPDATE OrderCareer SET Employee_ID = " + QuotedStr(employee) + " WHERE Order_ID = " + QuotedStr(cast::careerOpen));
    Press(Qt::Key_F3);
    EXPECT_EQ(steps.last().detail, "FALLOFF");
    Press(Qt::Key_Down);
    session.answers.expect("Someone is already placed on this career order.");
    Press(Qt::Key_F3);
    EXPECT_EQ(steps.size(), 2);
}

// Two recruiters have the same match open; what one has done isn't in the list of the other yet.
TEST_F(MatchWindow, TellsWhomAColleagueHasAssignedMeanwhile) {
    TBForm& window = open({.screen = "ZM01", .owner = cast::openOrder, .context = "OM"});
    TQORGridSQL& people = list(window);
    people.SetRow(free(people));
    Front(window);
    int offers = 0;
    RegisterRequest<OfferAssignment>([&](const OfferAssignment& offer) {
        EXPECT_EQ(offer.openAssignments, 1) << "she knows of this one, and of no other";
        ++offers;
        return false;
    });
    // Comes after the list was read and isn't followed by a refresh. The grid still shows 0
    // assigned, so the question can only arise if the window asks the database again at the moment
    // of the offer.
    db1.Execute("INSERT INTO OrderAssignment (Assignment_ID, Order_ID, Employee_ID) VALUES ('C0000001', '" + QString(cast::openOrder) +
                "', '" + people.CellText("Employee ID") + "')");
    session.answers.expect("is currently assigned.", Answer::No);
    Press(Qt::Key_F3);
    EXPECT_EQ(offers, 0);
    // The same press is repeated with the other answer: No sends no request, Yes sends just one.
    // The request carries the count of 1 that the user has agreed to.
    session.answers.expect("is currently assigned.", Answer::Yes);
    Press(Qt::Key_F3);
    EXPECT_EQ(offers, 1);
}

// The view beside the list goes from one to the next, and the list with it, not that of another match.
TEST_F(MatchWindow, LeadsItsQuickView) {
    // The match of the career order is opened first, so that a second list exists which the view
    // could move by mistake. The last form is the match of cast::openOrder.
    for (const char* order : {cast::careerOpen, cast::openOrder}) open({.screen = "ZM01", .owner = order, .context = "OM"});
    TBForm& window = *g_wq.forms().last();
    Click(window, "Employee View");
    TBForm& view = *OpenScreenWithID("ZM05");
    Front(view);
    // Two steps forward and one back, from row 1 over 2 and 3 to 2. Ending at row 2 shows that
    // both keys work; ending where it began would also hold if neither did.
    Press(Qt::Key_F12);
    Press(Qt::Key_F12);
    Press(Qt::Key_F11);
    EXPECT_EQ(list(window).GetRow(), 2);
    EXPECT_EQ(view.fieldNamed(u"dfEmployeeID")->GetEditText(), list(window).CellText("Employee ID", 2));
    list(window).SetRow(4); // somebody goes on in the list and comes back
    // The view isn't told of the new row as such. Both windows come to the front in turn, and on
    // its return the view has to show the person in row 4.
    Front(window);
    Front(view);
    EXPECT_EQ(view.fieldNamed(u"dfEmployeeID")->GetEditText(), list(window).CellText("Employee ID", 4));
}

// Each subject has its own text, and who has everything on file has them all.
TEST_F(MatchWindow, TellsEachSubjectInItsQuickView) {
    // Opened by the person alone, without a match behind it.
    OpenScreen({.screen = "ZM05", .record = cast::fullRecord});
    TBForm& view = *OpenScreenWithID("ZM05");
    const auto& text = *view.findChild<QPlainTextEdit*>("memoSummary");
    // Goes from the text to the subject, not the other way round, so that two subjects with the
    // same text meet under one key. The lookup then finds the earlier subject instead of the
    // default, and the failure names both.
    QMap<QString, QString> subjects;
    for (auto* subject : view.findChild<QWidget*>("topics")->findChildren<QPushButton*>()) {
        subject->click();
        // The ampersand marks the shortcut letter of the button and isn't part of the name on the
        // tab.
        const QString of = subject->text().remove('&');
        EXPECT_EQ(subjects.value(text.toPlainText(), "nothing else"), "nothing else") << "is told of " << of.toStdString();
        subjects[text.toPlainText()] = of;
        EXPECT_EQ(view.findChild<QTabWidget*>("pages")->tabText(0), of);
    }
    EXPECT_EQ(subjects.size(), 12);
    // A subject that shows nothing would be entered under the empty text, which the count of
    // twelve different texts alone wouldn't reveal.
    EXPECT_FALSE(subjects.contains({})) << subjects.value({}).toStdString();
}

// Three days of the order: he can come on the first, works elsewhere on the second, and somebody else has the third.
TEST_F(MatchWindow, OffersTheDaysThatSuit) {
    const QString another = one(QString("SELECT MIN(Assignment_ID) FROM OrderAssignment WHERE Order_ID = '%1'").arg(cast::openOrder));
    // Assigned to another order, and to its shift on day 201 below. That makes the second day
    // unsuitable for him, and it is also why the offer further down asks about a current
    // assignment.
    db1.Execute(QString("INSERT INTO OrderAssignment (Assignment_ID, Order_ID, Employee_ID) VALUES ('C0000001', '%1', '%2')")
                    .arg(cast::dayOrder, cast::hot));
    // Days are counted from today. The order has a shift on 200, 201 and 202; his own work is on
    // 201, at the same hour, and the last shift is given to somebody who already works for the
    // order.
    const struct {
        int day;
        const char* order;
        QString worker;
    } shifts[] = {{200, cast::openOrder}, {201, cast::openOrder}, {201, cast::dayOrder, "C0000001"}, {202, cast::openOrder, another}};
    for (const auto& [day, order, worker] : shifts)
        db1.Execute(QString("DECLARE @Day datetime = DATEADD(day, %1, CONVERT(date, GETDATE())), @Start datetime "
                            "SET @Start = DATEADD(hour, 8, @Day) EXECUTE ORDER_SCHEDULE_INSERT '%2', @Day, @Start, 480, 1 "
                            "INSERT INTO ORDER_ASSIGNMENT_SCHEDULE (Order_ID, Start_DateTime, Assignment_ID) "
                            "SELECT Order_ID, @Start, Assignment_ID FROM OrderAssignment WHERE Assignment_ID = '%3'")
                        .arg(day)
                        .arg(order, worker));
    TBForm& window = open({.screen = "ZM01", .owner = cast::openOrder, .context = "OM"});
    ASSERT_TRUE(list(window).SelectRow({"Employee ID"}, {cast::hot}));
    Click(window, "Employee View");
    TBForm& view = *OpenScreenWithID("ZM05");
    view.openPage("Overlay");
    // The calendar is read only after the pending events have run, since opening the page needn't
    // have filled it yet.
    QCoreApplication::processEvents();
    QStringList days;
    for (const PlannerItem& item : view.findChild<PlannerView*>("calOverlay")->items())
        days += item.caption + (item.filled ? " (taken)" : "");
    EXPECT_EQ(days.join(", "), "Unassigned, Matching, No Match, Filled By Someone Else (taken)");
    // One day matched, one not and one filled make three, and 1 of 3 is the 33 percent.
    // simplified() turns line breaks and runs of blanks into single blanks, so only the words are
    // compared.
    EXPECT_EQ(view.findChild<QLabel*>("lblMatched")->text().simplified(),
              "Percent Matched: 33 Not matched: 1 Matched: 1 Assigned: 0 Filled: 1 Has a shift for order 00000004 Do not assign Ferrante, "
              "Lucia - "
              "Missing Order Requirements (Steel-toed shoes)");
    QString offered;
    RegisterRequest<OfferAssignment>([&](const OfferAssignment& offer) {
        offered = offer.employee + (offer.fromQuickView ? " from here" : "");
        return false;
    });
    session.answers.expect("is currently assigned.", Answer::Yes);
    auto& offer = *view.findChild<QPushButton*>("btnOffer");
    offer.click();
    EXPECT_EQ(offered, QString(cast::hot) + " from here");

    Front(view);
    // Only the first day suits him, so whether it still needs somebody decides about the button.
    // isNeeded enters the statement as 0 or 1, and DATEDIFF picks the day that was set up as 200.
    for (const bool isNeeded : {false, true}) { // on the first day
        db1.Execute(
            QString("UPDATE ORDER_SCHEDULE SET Quantity_Needed = %1 WHERE Order_ID = '%2' AND DATEDIFF(day, GETDATE(), Start_Date) = 200")
                .arg(isNeeded)
                .arg(cast::openOrder));
        // Goes to the next person and back again, so that the view reads him anew after the
        // change.
        for (const Qt::Key next : {Qt::Key_F12, Qt::Key_F11}) Press(next);
        QCoreApplication::processEvents();
        EXPECT_EQ(offer.isEnabled(), isNeeded) << "he can't come on any other";
    }

    db1.Execute(QString("UPDATE EmployeeMaster SET ApprovalPending = 1 WHERE Employee_ID = '%1'").arg(cast::hot));
    Click(window, "Refresh");
    session.answers.expect("must be approved before being assigned");
    // click() does nothing on a disabled button, so this relies on the last pass above having left
    // it enabled. Only the refused offer turns it off.
    offer.click();
    QCoreApplication::processEvents();
    EXPECT_FALSE(offer.isEnabled());
}

// Marks a range with F10 and F12 from the bottom up, then lets the database refuse one removal,
// and last makes sure that a forgotten start of a range removes nobody.
TEST_F(MatchWindow, RemovesARange) {
    TBForm& window = open({.screen = "ZM01", .owner = cast::openOrder, .context = "OM"});
    Front(window);
    const int rows = list(window).GetRowCount();
    // The range ends at row 8, and one more is needed to see who moves up.
    ASSERT_GE(rows, 9);
    const QString follows = list(window).CellText("Employee ID", 9);
    list(window).SetRow(8);
    Press(Qt::Key_F10);
    list(window).SetRow(3);
    Press(Qt::Key_F12);
    // Rows 3 to 8, both included, are 8 - 3 + 1 = 6. Who stood in row 9 is now in row 3, and the
    // list stays there. One entry in the audit trail covers all six, and their column data has to
    // go with them.
    EXPECT_EQ(list(window).GetRowCount(), rows - 6);
    EXPECT_EQ(list(window).GetRow(), 3);
    EXPECT_EQ(list(window).CellText("Employee ID"), follows);
    EXPECT_EQ(one("SELECT COUNT(*) FROM ZMAuditTrail WHERE Action_Performed LIKE 'Removed 6 Employees - %'"), "1");
    EXPECT_EQ(one("SELECT COUNT(DISTINCT Employee_ID) FROM ZMColumnData WHERE ZentraMATCHKey = " + QuotedStr(window.Key())),
              QString::number(rows - 6));
    EXPECT_TRUE(window.windowTitle().contains(QString("  %1  candidates").arg(rows - 6)));

    // One of them can't go. Who stood before him is gone, he and all others stay, and the list says so.
    const QString kept = list(window).CellText("Employee ID", 2), name = list(window).CellText("Employee Name", 2);
    // Refuses the deletion of this one person with an error and a rollback. The person in row 1
    // stays gone, so the earlier removal isn't part of what is rolled back.
    Define("CREATE TRIGGER Refusal ON ZMDetail AFTER DELETE AS IF EXISTS (SELECT * FROM deleted WHERE "
           "Employee_ID = " +
           QuotedStr(kept) + ") BEGIN RAISERROR ('He stays.', 16, 1) ROLLBACK END");
    session.answers.expect("Error deleting employee " + name);
    // The list is at row 3, so rows 1 to 3 are meant. Row 1 goes, row 2 is refused, and row 3 is
    // no longer tried: rows - 6 becomes rows - 7. The caption ends with a blank, which belongs to
    // the name of the entry.
    Click(window, "Remove Candidates from Start of List ");
    EXPECT_EQ(list(window).GetRowCount(), rows - 7);
    EXPECT_EQ(list(window).CellText("Employee ID", 1), kept);

    // Another order of the rows forgets where a range began.
    Press(Qt::Key_F10);
    list(window).RefreshSQL();
    Press(Qt::Key_F12);
    EXPECT_EQ(list(window).GetRowCount(), rows - 7);
}

// Empties a list that belongs to no order, from its first row to its end, and looks for each
// person in the audit trail.
TEST_F(MatchWindow, NamesEachWhomItRemoves) {
    TBForm& window = open({.screen = "ZM01", .record = one("SELECT ZentraMATCHKey FROM ZentraMATCHSearches WHERE OrderKey IS NULL")});
    // Collected before the removal, as the grid can't tell afterwards who was in it.
    QStringList people;
    for (int row = 1; row <= list(window).GetRowCount(); ++row) people += list(window).CellText("Employee ID", row);
    ASSERT_GT(people.size(), 20) << "one entry doesn't hold them";
    Click(window, "Remove Candidates to End of List");
    // All entries are joined before the search, because the names are spread over several. The
    // brackets keep a number from being found inside a longer one.
    const QString told = db1.Query("SELECT Action_Performed FROM ZMAuditTrail").texts().join(' ');
    for (const QString& person : people) EXPECT_TRUE(told.contains('(' + person + ')')) << person.toStdString();
}

// With read access the keys and menu entries that change the list have no effect, while those that
// only look things up still work, and no match is created for an order without one.
TEST_F(MatchWindow, StaysAsItIsForWhoMayOnlyRead) {
    db1.Execute("UPDATE SecurityGroupObject SET AccessLevel = 2 WHERE Object_ID = 'ZM01'");
    // Rights are read again here, after the change and before the window opens; otherwise it would
    // still have the old ones.
    QORSecurityManager.Initialize();
    TBForm& window = open({.screen = "ZM01", .owner = cast::openOrder, .context = "OM"});
    Front(window);
    const int rows = list(window).GetRowCount();
    // Start of a range, one row down, end of the range: with full access this would remove two
    // people.
    for (const Qt::Key key : {Qt::Key_F10, Qt::Key_Down, Qt::Key_F12}) Press(key);
    EXPECT_EQ(list(window).GetRowCount(), rows);
    auto& menu = *window.findChild<TQORSmoothMenu*>();
    for (const char* change : {"Set Criteria", "Add Candidate", "Remove Current Candidate"})
        EXPECT_FALSE(menu.MenuItemByCaption(change)->isEnabled()) << change;
    EXPECT_TRUE(menu.MenuItemByCaption("Employee Master")->isEnabled());
    session.answers.expect("This order has no ZentraMATCH yet.");
    OpenScreen({.screen = "ZM01", .owner = cast::yearOrder, .context = "OM"});
    // An empty key means that the order has no match. The message alone wouldn't show that none
    // was stored.
    EXPECT_EQ(GetZentraMATCHKeyFromOrder(cast::yearOrder), "");
}

// Only the screen with the detailed criteria is read-only here. The quick criteria can still be
// filled in, and the detailed screen has to show them in words but offer no way to change them.
TEST_F(MatchWindow, ShowsItsCriteriaToWhoMayOnlyReadThem) {
    db1.Execute("UPDATE SecurityGroupObject SET AccessLevel = 2 WHERE Object_ID = 'ZM07'");
    QORSecurityManager.Initialize();
    TBForm& window = open({.screen = "ZM01", .owner = cast::openOrder, .context = "OM"});
    const InNextDialog ask([&](QDialog& quick) {
        // Filled in but never saved, so the text below shows that the other screen gets what
        // stands in the fields, not only what is stored.
        for (const auto& [field, text] : {std::pair{u"pdeSkill2", "E03"},
                                          {u"pdeDOT", "600280022"},
                                          {u"pdeQuickSearch", "press"},
                                          {u"pdcbService", "IN"},
                                          {u"pdcbCareer", "1"},
                                          {u"pdcbTemporary", "1"},
                                          {u"pdcbTempToHire", "1"},
                                          {u"pdcbContract", "1"},
                                          {u"pdcbOther", "1"},
                                          {u"rbSpecific", "1"},
                                          {u"pdcbBranch", "MKE"},
                                          {u"rbNeverAssigned", "1"}})
            dynamic_cast<TBForm&>(quick).fieldNamed(field)->SetEditText(text);
        const InNextDialog read([](QDialog& criteria) {
            // E02 isn't among the values set above; it comes from the criteria that the match
            // already had. The lines have an order of their own, different from that of the
            // fields, and blanks count, such as the two before the number of the occupation.
            EXPECT_EQ(shown(dynamic_cast<TBForm&>(criteria), "memoQuickCriteria").toStdString(),
                      R"(This or more detailed skill E02 - Machine operation
This or more detailed skill E03 - Quality inspection
Active Statuses Only
Resume search criteria press
Career Placement is required.
Temporary Placement is required.
Temp To Hire Placement is required.
Contract Placement is required.
Other Placement is required.
Service Area equals IN - Industrial
This or more detailed DOT  600280022 - Machinist
Branch Equals MKE - Milwaukee
Never assigned)");
            for (const char* change : {"Save", "Add Criteria", "Edit Criteria", "Delete Criteria", "Delete All Criteria",
                                       "ACA Waiting Period Search...", "Eligibility Report Search..."})
                EXPECT_FALSE(criteria.findChild<TQORSmoothMenu*>()->MenuItemByCaption(change)->isEnabled()) << change;
            Click(dynamic_cast<TBForm&>(criteria), "Close");
        });
        quick.findChild<QPushButton*>("cmdAdvanced")->click();
        // Closing with unsaved entries brings up a question, and No lets them go.
        session.answers.expect("Changes have not been saved", Answer::No);
        Click(dynamic_cast<TBForm&>(quick), "Close");
    });
    Click(window, "Set Criteria");
}

// While a colleague holds the criteria of this match, only a message appears. No script for a
// dialog is set up, since none is meant to open.
TEST_F(MatchWindow, LeavesItsCriteriaToWhoIsAtThem) {
    TBForm& window = open({.screen = "ZM01", .owner = cast::openOrder, .context = "OM"});
    // Holds the record as BOB until the end of the test, so it has to be in place before the
    // click.
    const OtherDesk bob("ZentraMATCHSearches", window.Key(), "BOB");
    session.answers.expect("is changing the criteria");
    Click(window, "Set Criteria");
}

// What others do to its order, and to the list itself, counts from the next look on.
TEST_F(MatchWindow, HearsThatItsOrderWasClosedAndThatItWasDeleted) {
    TBForm& window = open({.screen = "ZM01", .owner = cast::openOrder, .context = "OM"});
    Front(window);
    db1.Execute("UPDATE OrderMaster SET End_Actual_Reason = '1' WHERE Order_ID = " + QuotedStr(cast::openOrder));
    Press(Qt::Key_F5);
    session.answers.expect("You can't assign someone to a closed order.");
    Press(Qt::Key_F3);
    // Kept now, since the window closes itself below and the key is needed to open the deleted
    // match once more.
    const QString key = window.Key();
    db1.Execute("EXECUTE DELETE_ZENTRAMATCH " + QuotedStr(key));
    session.answers.expect("This ZentraMATCH no longer exists.");
    Press(Qt::Key_F5);
    EXPECT_FALSE(window.isVisible());
    QObject library;
    QString gone;
    // Stands in for the library and has to listen before the match is opened. Trying to open a
    // match that is gone must spread the news of it.
    recordChanges.Listen(&library, "ZentraMATCHSearches", [&](const QString& match, QObject*) { gone = match; });
    session.answers.expect("This ZentraMATCH no longer exists.");
    OpenScreen({.screen = "ZM01", .record = key});
    // Gives the event loop a turn, so that news sent by way of it can arrive.
    QTest::qWait(0);
    EXPECT_EQ(gone, key) << "it may still be listed there";
}

// Marked people of one list go into the match of an order; who is there already stays as he is.
TEST_F(MatchWindow, GivesItsPeopleToAnOrder) {
    const QString pool = one("SELECT ZentraMATCHKey FROM ZentraMATCHSearches WHERE OrderKey IS NULL"),
                  order = one("SELECT MIN(Order_ID) FROM OrderMaster WHERE Order_ID NOT IN "
                              "(SELECT OrderKey FROM ZentraMATCHSearches WHERE OrderKey IS NOT NULL)");
    TBForm& window = open({.screen = "ZM01", .record = pool});
    // Two are marked here, and one of them is put into the target beforehand.
    for (const int row : {1, 2}) list(window).SetCellText("Select", "1", row);
    OpenScreen({.screen = "ZM01", .owner = cast::openOrder, .context = "OM"}); // whom somebody has marked there stays there
    list(*g_wq.forms().last()).SetCellText("Select", "1", 1);
    // The title is cut to 50 of its 60 letters. A second call for the same order returns the match
    // that exists and leaves its title alone, which is why the x's are still there.
    const QString match = InitializeZentraMATCH(order, QString(60, 'x'));
    EXPECT_EQ(InitializeZentraMATCH(order, "Another one"), match);
    EXPECT_EQ(ReadMatch(match).title, QString(50, 'x'));
    db1.Execute(QString("INSERT INTO ZMDetail (ZentraMATCHKey, Employee_ID, PercentMatch) VALUES (%1, %2, 33)")
                    .arg(QuotedStr(match), QuotedStr(list(window).CellText("Employee ID", 1))));
    Request(SeedMatch{.order = order, .match = pool, .all = true});
    // One was there and two are sent, but the first of them is the same person: 2 rows, not 3. His
    // 33 must still be the highest value, so he wasn't overwritten.
    EXPECT_EQ(one("SELECT COUNT(*) FROM ZMDetail WHERE ZentraMATCHKey = " + QuotedStr(match)), "2");
    EXPECT_EQ(one("SELECT MAX(PercentMatch) FROM ZMDetail WHERE ZentraMATCHKey = " + QuotedStr(match)), "33");

    // Somebody has looked for a saved list meanwhile.
    for (const auto& [answer, percent] : {std::pair{Answer::No, "33"}, {Answer::Yes, "100"}}) {
        session.answers.expect("This order has a ZentraMATCH by now, with 2 candidates.", answer);
        OpenScreen({.screen = "ZM01", .record = pool, .owner = order, .detail = "ASSIGN"});
        EXPECT_EQ(one("SELECT MAX(PercentMatch) FROM ZMDetail WHERE ZentraMATCHKey = " + QuotedStr(match)), percent);
        EXPECT_TRUE(g_wq.FindForm<TBForm>(match));
    }
}

// Changes data behind an open match, tells of the change, and waits until something on the screen
// differs.
TEST_F(MatchWindow, FollowsTheNews) {
    // The third case changes the planner but tells of OrderCareer, so either piece of news must
    // lead to a new reading. It writes "her" instead of "him", because after the second case the
    // same text would make no visible difference.
    const struct {
        const char *order, *change, *table;
    } news[] = {{cast::openOrder, "UPDATE EmployeeMaster SET Phone = '3125550199'", "EmployeeMaster"},
                {cast::careerOpen, "UPDATE Planner SET Subject = 'Call him'", "Planner"},
                {cast::careerOpen, "UPDATE Planner SET Subject = 'Call her'", "OrderCareer"},
                {cast::openOrder, "DELETE FROM ZMDetail", "ZentraMATCHSearches"}};
    for (const auto& each : news) {
        TBForm& window = open({.screen = "ZM01", .owner = each.order, .context = "OM"});
        const QStringList before = Shown(window).lines();
        db1.Execute(each.change);
        // News of the match itself names its key; the other tables are told of without one.
        recordChanges.Tell(each.table, each.table == QLatin1String("ZentraMATCHSearches") ? window.Key() : QString());
        EXPECT_SOON(Shown(window).lines() != before) << each.change;
        // Each case begins with a new window, and no earlier one is left to hear the news.
        delete &window;
    }
}

// Follows the number of candidates in the library through each way in which a match grows or
// shrinks: removing, adding by hand, and taking people over from another list.
TEST_F(MatchWindow, IsCountedByTheLibrary) {
    TvwL& all = library();
    TBForm& window = open({.screen = "ZM01", .owner = cast::openOrder, .context = "OM"});
    const int rows = list(window).GetRowCount();
    // Selects the row of the match each time before reading, since a refreshed library may be at
    // another row.
    const auto counted = [&] {
        QCoreApplication::processEvents();
        EXPECT_TRUE(all.viewGridSQL().SelectRow({"ZentraMATCH Key"}, {window.Key()}));
        return all.viewGridSQL().CellText("Candidates").toInt();
    };
    const QString gone = list(window).CellText("Employee ID");
    EXPECT_EQ(counted(), rows);
    Click(window, "Remove Current Candidate");
    EXPECT_EQ_SOON(counted(), rows - 1);
    {
        const InNextDialog pick([&](QDialog& people) {
            people.findChild<QLineEdit*>("pdeCriteria")->setText(gone);
            Press(Qt::Key_Return);
            // A double click on the row found chooses the person. It is the one removed above, so
            // the count returns to its old value.
            Q_EMIT people.findChild<TQORGridSQL*>()->doubleClicked();
        });
        Click(window, "Add Candidate");
    }
    EXPECT_EQ_SOON(counted(), rows);
    OpenScreen({.screen = "ZM01", .record = one("SELECT ZentraMATCHKey FROM ZentraMATCHSearches WHERE OrderKey IS NULL")});
    TBForm& pool = *g_wq.forms().last();
    list(pool).SetCheckbox("Select", true);
    Request(SeedMatch{.order = cast::openOrder, .match = pool.Key(), .all = true});
    // Only growth is checked, not a number, as people who are already in the match aren't added
    // twice.
    EXPECT_SOON(counted() > rows);
}

// Delete and Rename mean the row that the library is at.
TEST_F(MatchWindow, LeavesTheLibraryAtTheNewOne) {
    TvwL& library = this->library();
    ASSERT_GT(library.viewGridSQL().GetRowCount(), 3);
    // The name given to the new match doesn't contain this text. The library has to show the new
    // one in spite of the filter, and be at its row.
    library.findChild<QLineEdit*>("pdeCriteria")->setText("Plant"); // it isn't among those
    Click(library, "Refresh");
    {
        const InNextDialog name([](QDialog& dialog) {
            Type(dynamic_cast<TBForm&>(dialog), "pdeDescription", "Packers");
            Press(Qt::Key_F9);
        });
        Click(library, "New");
    }
    // The new match opens over the library. The library is looked at only after that has closed
    // and the event loop has had a turn.
    OpenScreenWithID("ZM01")->close();
    QTest::qWait(0);
    EXPECT_EQ(library.viewGridSQL().CellText("Description"), "Packers");
}

// From the first criterion to the list: proposals, a range in a group, the question about a group of one.
TEST_F(MatchWindow, AsksForWhomItLooks) {
    const QString match = InitializeZentraMATCH(cast::yearOrder, "Packers");
    // Inactive, so the criteria alone wouldn't find him. He can get into the list only through his
    // response.
    const QString responder = cast::inactive; // who has said that he would come
    db1.Execute(QString("INSERT INTO ZMResponse (ZentraMATCHKey, Employee_ID, State) VALUES (%1, %2, 'Accepted')")
                    .arg(QuotedStr(match), QuotedStr(responder)));
    TBForm& window = open({.screen = "ZM01", .owner = cast::yearOrder, .context = "OM"});
    EXPECT_EQ(list(window).GetRowCount(), 0);
    // Scripts for dialogs lie inside each other as the dialogs do: each one serves the next dialog
    // that opens and is set up just before the click that opens it.
    const InNextDialog ask([&](QDialog& dialog) {
        auto& quick = dynamic_cast<TBForm&>(dialog);
        EXPECT_EQ(quick.fieldNamed(u"pdcbStatus")->GetEditText(), "1 - Active Statuses Only");
        quick.fieldNamed(u"rbAll")->SetEditText("1");
        quick.fieldNamed(u"pdeSkill1")->SetEditText("E");
        quick.fieldNamed(u"pdeSkill2")->SetEditText("E01");
        quick.fieldNamed(u"ckInclude")->SetEditText("1");
        auto* advanced = quick.findChild<QPushButton*>("cmdAdvanced");
        {
            const InNextDialog first([](QDialog& dialog) { // there are none yet: it begins with one, and is back with it
                auto& editor = dynamic_cast<TBForm&>(dialog);
                EXPECT_EQ(editor.fieldNamed(u"pdcbConditions")->GetEditText(), "RADIUS - Radius Of") << "who lives near the order";
                const auto choose = [&](const char* name, const char* text) {
                    auto* choices = editor.findChild<QListWidget*>(name);
                    choices->setCurrentItem(choices->findItems(text, Qt::MatchExactly).value(0));
                };
                choose("ListBoxCategory", "Availability");
                choose("ListBoxColumn", "Travel Miles");
                editor.fieldNamed(u"pdcbConditions")->SetEditText("BETWEEN");
                Type(editor, "vnumNumber", "10");
                Type(editor, "vnumNumber2", "20");
                Click(editor, "Save");
            });
            advanced->click();
        }
        const InNextDialog editAll([](QDialog& criteria) {
            const InNextDialog editOne([](QDialog& dialog) {
                auto& editor = dynamic_cast<TBForm&>(dialog);
                // Moves the single criterion into group 1, which leads to the question about a
                // group of one.
                editor.fieldNamed(u"rb1")->SetEditText("1");
                Click(editor, "Save");
            });
            Click(dynamic_cast<TBForm&>(criteria), "Edit Criteria");
            Click(dynamic_cast<TBForm&>(criteria), "Save");
        });
        // Answered with Yes, the criterion is kept but without its group: the stored row further
        // down has 0 as its group number, not 1. Both limits share one value, 10 and 20 as 10@20.
        session.answers.expect("Group 1 advanced search has only one criterion.", Answer::Yes);
        advanced->click();
        Click(quick, "Save");
    });
    Click(window, "Set Criteria");
    EXPECT_EQ(db1.Query("SELECT Column_ID, Group_Number, Condition, DataValue FROM ZMCriteriaAdvance WHERE "
                        "ZentraMATCHKey = " +
                        QuotedStr(match))
                  .joined(0, "|"),
              "24|0|BETWEEN|10@20|");
    // The same search as a single statement. E01 is enough here, as whoever has a skill under it
    // also has one under E. AND binds more closely than OR, so the part for the responder needs a
    // join of its own to count him once.
    const QString found = one("SELECT COUNT(*) FROM EmployeeMaster EM, EmployeeAvailability A WHERE EM.Status = '1' "
                              "AND EM.Assignment_Active_Count = 0 AND A.Employee_ID = EM.Employee_ID "
                              "AND A.Maximum_Travel_Mileage BETWEEN 10 AND 20 "
                              "AND EM.Employee_ID IN (SELECT Employee_ID FROM EmployeeSkill WHERE Skill_ID LIKE 'E01%') "
                              "OR EM.Employee_ID = A.Employee_ID AND EM.Employee_ID = " +
                              QuotedStr(responder));
    EXPECT_EQ(one("SELECT COUNT(*) FROM ZMDetail WHERE ZentraMATCHKey = " + QuotedStr(match)), found);
    // The rows are in the database by now, but the grid may get them a little later.
    EXPECT_TRUE(QTest::qWaitFor([&] { return QString::number(list(window).GetRowCount()) == found; }));
}

// Once the days are named there is nothing more to answer.
TEST_F(MatchWindow, IsBackWithTheDaysOnWhichSomebodyIsFree) {
    // Plays the screen on which the days are named and answers that it was done, though only for
    // the right order.
    RegisterRequest<ScheduleMatch>([](const ScheduleMatch& match) { return match.order == cast::yearOrder; });
    const QString match = InitializeZentraMATCH(cast::yearOrder, "Packers");
    TBForm& window = open({.screen = "ZM01", .owner = cast::yearOrder, .context = "OM"});
    const InNextDialog ask([](QDialog& quick) {
        const InNextDialog criterion([](QDialog& editor) {
            auto* categories = editor.findChild<QListWidget*>("ListBoxCategory");
            categories->setCurrentItem(categories->findItems("Calendar", Qt::MatchExactly).value(0));
            // Neither the editor nor the criteria are saved by a click of their own. The one
            // stored row shows that naming the days is enough, and the quick criteria close
            // without a question.
            editor.findChild<QPushButton*>("btnSchedule")->click();
        });
        quick.findChild<QPushButton*>("cmdAdvanced")->click();
        Click(dynamic_cast<TBForm&>(quick), "Close");
    });
    Click(window, "Set Criteria");
    EXPECT_EQ(one("SELECT Column_ID FROM ZMCriteriaAdvance WHERE ZentraMATCHKey = " + QuotedStr(match)), "281");
    RegisterRequest<ScheduleMatch>({});
}

// A branch that can't be picked any more must survive when the criteria are opened and saved
// unchanged, and the empty list has to name it.
TEST_F(MatchWindow, KeepsAskingForABranchThatWasClosed) {
    const QString match = InitializeZentraMATCH(cast::yearOrder, "Packers");
    db1.Execute("INSERT INTO ZMCriteriaQuick (ZentraMATCHKey, Sequence, Column_ID, Group_Number, Condition, DataValue) "
                "VALUES (" +
                QuotedStr(match) + ", 0, 62, 0, '=', 'OLD')");
    TBForm& window = open({.screen = "ZM01", .owner = cast::yearOrder, .context = "OM"});
    const InNextDialog ask([&](QDialog& dialog) { Click(dynamic_cast<TBForm&>(dialog), "Save"); });
    Click(window, "Set Criteria");
    EXPECT_EQ(one("SELECT DataValue FROM ZMCriteriaQuick WHERE Column_ID = 62 AND ZentraMATCHKey = " + QuotedStr(match)), "OLD");
    // Joins the labels that lie over the grid, each only up to its first colon, so that further
    // explanations don't matter.
    const auto note = [&] {
        QString text;
        for (const QLabel* label : list(window).findChildren<QLabel*>()) text += label->text().section(u':', 0, 0);
        return text;
    };
    EXPECT_EQ(note(), "Nobody of branch OLD is listed who meets the criteria");
    // With no criterion left there is no branch to name, and the shorter note has to take over
    // after a refresh.
    db1.Execute("DELETE FROM ZMCriteriaQuick WHERE ZentraMATCHKey = " + QuotedStr(match));
    Click(window, "Refresh");
    EXPECT_EQ(note(), "Nobody is listed");
}

// What was asked for when the order still named single days would be taken for another criterion.
TEST_F(MatchWindow, ChangesNoCriterionThatIsNotOfferedAnyLonger) {
    const QString match = InitializeZentraMATCH(cast::yearOrder, "Packers");
    db1.Execute("INSERT INTO ZMCriteriaAdvance (ZentraMATCHKey, Sequence, Column_ID, Group_Number, Condition, "
                "DataValue, IsSpecialCriteria) VALUES (" +
                QuotedStr(match) + ", 1, 266, 0, '>=', '50', 1)");
    TBForm& window = open({.screen = "ZM01", .owner = cast::yearOrder, .context = "OM"});
    const InNextDialog ask([&](QDialog& dialog) {
        const InNextDialog editAll([&](QDialog& criteria) {
            // The message takes the place of the editor, so there is no script for a third dialog.
            // Nothing was changed, and so both screens close without a question.
            session.answers.expect("This criterion is no longer offered, so it can only be deleted.");
            Click(dynamic_cast<TBForm&>(criteria), "Edit Criteria");
            Click(dynamic_cast<TBForm&>(criteria), "Close");
        });
        dialog.findChild<QPushButton*>("cmdAdvanced")->click();
        Click(dynamic_cast<TBForm&>(dialog), "Close");
    });
    Click(window, "Set Criteria");
}

// An order like an earlier one has its candidates at once.
TEST_F(MatchWindow, AsksWhatAnEarlierOneAsked) {
    const QString order = one("SELECT MIN(Order_ID) FROM OrderMaster WHERE Order_ID NOT IN "
                              "(SELECT OrderKey FROM ZentraMATCHSearches WHERE OrderKey IS NOT NULL)");
    Request(MatchLike{.order = order, .pattern = cast::openOrder, .title = "Machine operators"});
    const QString match = GetZentraMATCHKeyFromOrder(order);
    EXPECT_GT(one("SELECT COUNT(*) FROM ZMDetail WHERE ZentraMATCHKey = " + QuotedStr(match)).toInt(), 0);
    // E02 is the skill that the match of the earlier order asks for, so the criteria were copied
    // and not just the people.
    EXPECT_EQ(one("SELECT DataValue FROM ZMCriteriaQuick WHERE Column_ID = 87 AND ZentraMATCHKey = " + QuotedStr(match)), "E02");
}

// The agency's lists were made by statements of their own; what the saved criteria find is the same.
TEST_F(MatchWindow, FindsAgainWhomItListed) {
    const QStringList matches = db1.Query("SELECT ZentraMATCHKey FROM ZentraMATCHSearches").texts();
    // Makes sure that the loop below has something to compare.
    EXPECT_GE(matches.size(), 6);
    for (const QString& match : matches) {
        // The same sorted query runs before and after, so the lists can be compared as they are,
        // whatever order the people were stored in.
        const QString people = "SELECT Employee_ID FROM ZMDetail WHERE ZentraMATCHKey = " + QuotedStr(match) + " ORDER BY Employee_ID";
        const QStringList listed = db1.Query(people).texts();
        EXPECT_TRUE(FillMatch({.match = match, .withNotWantedBack = true}));
        EXPECT_EQ(db1.Query(people).texts(), listed) << match.toStdString();
    }
}

// While a résumé is changed in the word processor the list waits; then it is stored, if the user may change employees.
TEST_F(MatchWindow, WaitsForAResume) {
    PlayedOffice office;
    TBForm& window = open({.screen = "ZM01", .owner = cast::openOrder, .context = "OM"});
    // Read before the résumé is opened, to find the same person again later.
    const QString employee = list(window).CellText("Employee ID");
    User.MSWordAccessOK = true;
    // Lets the open window take in the right to use the word processor, which was given only after
    // it had opened.
    Click(window, "Refresh");
    Click(window, "View Current Resume");
    ASSERT_FALSE(list(window).isEnabled());
    Front(window);
    Press(Qt::Key_F10);
    Press(Qt::Key_F12); // would remove him
    // News that would otherwise make the window read its list again. The wait gives it time to do
    // so, and afterwards the person must still be in the list.
    recordChanges.Tell("ZentraMATCHSearches", GetZentraMATCHKeyFromOrder(cast::openOrder));
    QTest::qWait(10);
    EXPECT_TRUE(list(window).SelectRow({"Employee ID"}, {employee}));
    EXPECT_FALSE(window.findChild<TQORSmoothMenu*>()->MenuItemByCaption("Remove Current Candidate")->isEnabled());
    session.answers.expect("Please complete working on the resume currently open in Word");
    // Refused while the résumé is open: the window stays and is used further below.
    window.close();
    office.TypeAndClose("Welds pipes under water");
    // The end of the work in the word processor reaches the window through the event loop, so this
    // waits until the grid is usable again.
    EXPECT_TRUE(QTest::qWaitFor([&] { return list(window).isEnabled(); }));
    const QString stored = "SELECT Resume_Text FROM Resume WHERE Employee_ID = " + QuotedStr(employee);
    EXPECT_TRUE(one(stored).contains("pipes", Qt::CaseInsensitive));

    // Taken away while the match is already open. The second text must not be stored, so the word
    // from the first one is still found.
    db1.Execute("UPDATE SecurityGroupObject SET AccessLevel = 2 WHERE Object_ID = 'EM01'");
    QORSecurityManager.Initialize();
    Click(window, "View Current Resume");
    ASSERT_FALSE(list(window).isEnabled());
    office.TypeAndClose("Knows nothing");
    EXPECT_TRUE(QTest::qWaitFor([&] { return list(window).isEnabled(); }));
    EXPECT_TRUE(one(stored).contains("pipes", Qt::CaseInsensitive)) << "he may only read it";
}

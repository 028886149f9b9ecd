/*
 * Tests the evaluation forms and the lists from which they are printed and sent. The fixture
 * supplies one employee with one assignment, 00000009, and the tests open their screens through
 * one helper. Ratings are entered in a form or inserted by SQL, and the score is read back. For
 * mail the test registers its own handler of the request, so it can refuse a delivery and see what
 * would have gone out.
 */
#include "controls/captions/screen_labels.h"
#include "controls/grid/grid.h"
#include "controls/widgets/side_menu.h"
#include "employees/fixture.h"
#include "screens/forms/list_form.h"
#include "screens/requests.h"
#include "support/row_menu.h"
#include "terms/requests.h"

#include <QMenu>
#include <QScopedValueRollback>

namespace {

class Evaluations : public Employees {
protected:
    // The employee is declared below but created before this body, which already needs the number.
    Evaluations() {
        addShift(employee, "2026-01-05", "08:00", 480); // makes assignment 00000009 of order 00000005
        // The fixed date of the shift is replaced by yesterday, so it stays recent whenever the
        // test runs. The owner "demo" is what the list's user box finds later.
        db1.Execute("UPDATE EmployeeMaster SET InternetSMTPEmail = 'ann@example.com' "
                    "INSERT INTO DivisionMaster (Division_ID, Customer_ID, Division_Name) VALUES ('00000004', '00000003', 'Docks') "
                    "UPDATE OrderAssignment SET Start_DateTime = DATEADD(day, -1, GETDATE()), Division_ID = '00000004' "
                    "UPDATE OrderMaster SET User_Owner = 'demo'");
        // Closes the form left from creating the employee, so that each test begins with the
        // screen it opens itself.
        g_wq.CurrentForm()->close();
    }
    static TBaseScrollForm& open(const char* screen, const QString& record = {}) {
        OpenScreen({.screen = QLatin1String(screen), .record = record});
        // Casting to a reference throws if another kind of form is in front.
        return dynamic_cast<TBaseScrollForm&>(*g_wq.CurrentForm());
    }
    const QString employee = add("Ann", "Lee").PrimaryID();
};

} // namespace

// The mean of the ratings is stored, and follows them.
TEST_F(Evaluations, ScoreWhatHasBeenRated) {
    TBaseScrollForm* form = &open("PM01");
    session.answers.expect("Assignment ID 77 was not found.");
    Type(*form, "pdeAssignmentID", "77");
    QCoreApplication::processEvents(); // it is said once the focus has arrived
    Type(*form, "pdeAssignmentID", "00000009");
    EXPECT_EQ(form->windowTitle(), "Assignment Merit - Ann Lee at Dock & Yard");
    Type(*form, "pdmeDateSent", "01/07/2026");
    Type(*form, "pdmeAppraisalDate", "01/09/2026");
    Click(*form, "Save"); // stays open, now as the stored record
    // Nothing is rated yet, so the score is stored empty and not as 0.
    EXPECT_EQ(rowOf("SELECT Employee_ID, Order_ID, Score FROM RAVL_AssignmentMerit"), employee + "|00000005||");

    const auto rate = [&](const char* field, const char* code) {
        form->fieldNamed(QString::fromLatin1(field))->SetEditText(QLatin1String(code));
    };
    // 100 and 85 give 92.5, stored as 92; 85 and 70 give 77.5, stored as 78. An empty rating isn't
    // counted as 0, so 70 alone stays 70.
    const struct {
        const char *first, *second, *score;
    } cases[] = {{"100", "85", "92"}, {"85", "70", "78"}, {"70", "", "70"}}; // halves go to the even number
    for (const auto& [first, second, score] : cases) {
        rate("pdcbQuality", first);
        rate("pdcbAttendance", second);
        EXPECT_EQ(form->fieldNamed(u"pdlblScore")->GetEditText(), score);
    }
    Click(*form, "Save");
    EXPECT_EQ(rowOf("SELECT Score, Quality, Attendance FROM RAVL_AssignmentMerit"), "70|70||");
}

TEST_F(Evaluations, ShowOnlyTheAgencysOwnRatingsThatAreUsed) {
    // The only ratings are 100 and 50, so the agency's own one must count for the score to be 75.
    db1.Execute(
        "INSERT INTO RAVL_EmployeeSatisfaction (Satisfaction_ID, Assignment_ID, Date_Sent, Appraisal_Date, Custom_Code_3, Skill_Usage) "
        "VALUES ('00000001', '00000009', GETDATE(), GETDATE(), 100, 50)");
    const TBaseScrollForm& form = open("PS01", "00000001");
    // A field of the agency's own shows up once it holds a score, under its column name if need
    // be.
    EXPECT_TRUE(form.fieldNamed(u"pdcbCustomCode2")->isHidden());
    EXPECT_FALSE(form.fieldNamed(u"pdcbCustomCode3")->isHidden());
    EXPECT_EQ(form.fieldNamed(u"pdcbCustomCode3")->GetLabel(), "Custom_Code_3");
    EXPECT_EQ(form.fieldNamed(u"pdlblScore")->GetEditText(), "75");
    session.answers.expect("Showing the dropdown for Custom_Code_3 because there is\r1 score for it");
    LabelList().ChangeLabels(true); // all can be named
    EXPECT_FALSE(form.fieldNamed(u"pdcbCustomCode2")->isHidden());
    // The labels don't belong to this form, so the switch is set back before the test ends.
    LabelList().ChangeLabels(false);
}

TEST_F(Evaluations, FormsArePrintedAndSent) {
    QList<MailEvaluations::Form> sent;
    // Returns the assignments that were sent. The first call returns none, as a refusal, and this
    // is decided before the forms are noted.
    RegisterRequest<MailEvaluations>([&](const MailEvaluations& mail) {
        EXPECT_TRUE(mail.ofEmployees);
        const bool refused = sent.isEmpty();
        sent = mail.forms;
        return refused ? QStringList() : QStringList{mail.forms[0].assignment};
    });
    User.MSWordAccessOK = User.MSOutlookAccessOK = true;
    // Copies the one assignment under a second number, which gives the list its two rows.
    db1.Execute("INSERT INTO OrderAssignment (Assignment_ID, Order_ID, Employee_ID, Customer_ID, Division_ID, Start_DateTime) "
                "SELECT '00000010', Order_ID, Employee_ID, Customer_ID, Division_ID, Start_DateTime FROM OrderAssignment");
    auto* list = &dynamic_cast<TBaseViewGridForm&>(open("PS02"));
    ASSERT_EQ(list->viewGridSQL().GetRowCount(), 2);
    // Refreshes first, so that the menu is judged by the rights and the user set just before.
    const auto may = [&](const char* command) {
        Click(*list, "Refresh");
        return list->findChild<TQORSmoothMenu*>()->MenuItemByCaption(QLatin1String(command))->isEnabled();
    };
    for (bool* right : {&User.IsPrintDossier, &User.MSWordAccessOK, &User.MSOutlookAccessOK}) {
        // Takes away one right at a time and gives it back at the end of the round.
        const QScopedValueRollback without(*right, false);
        EXPECT_FALSE(may("Email Selected"));
    }
    list->fieldNamed(u"pdcbUser")->SetEditText("ANNA");
    for (const char* command : {"Select All", "Print Grid"}) EXPECT_FALSE(may(command)) << "she has nobody to ask about";
    list->fieldNamed(u"pdcbUser")->SetEditText("demo");
    EXPECT_TRUE(may("Select All"));
    EXPECT_FALSE(Offers(list->viewGridSQL().view(), "Unselect for Email"));
    session.answers.expect("Nothing selected for email");
    Click(*list, "Email Selected");
    // The single commands act on the current row, 00000010. The ticks go 1, 0, 2, 1, and the last
    // step leaves only 00000009 ticked.
    list->viewGridSQL().SelectRow({"Assignment ID"}, {"00000010"});
    for (const auto& [command, ticked] :
         {std::pair{"Select for Email", 1}, {"Unselect All for Email", 0}, {"Select All for Email", 2}, {"Unselect for Email", 1}}) {
        Choose(list->viewGridSQL().view(), command);
        EXPECT_EQ(list->viewGridSQL().ColumnCheckCount("Email ?"), ticked) << command;
    }
    Click(*list, "Email Selected"); // it isn't delivered, and stays ticked
    // This delivery succeeds, and only then does the list close.
    Click(*list, "Email Selected");
    EXPECT_FALSE(g_wq.FindForm<TBaseViewGridForm>("PS02"));
    // The handler refers to a local variable and must not outlive the test.
    RegisterRequest<MailEvaluations>({});
    ASSERT_EQ(sent.size(), 1);
    EXPECT_EQ(sent[0].assignment + u' ' + sent[0].address, "00000009 ann@example.com");

    // With one assignment left, Select All picks just 00000009 for printing.
    db1.Execute("DELETE FROM OrderAssignment WHERE Assignment_ID = '00000010'");
    const Opened opened({"DOSSIER"});
    for (const auto& [screen, form] : {std::pair{"PM02", "frmPrepareMeritEvaluation"}, {"PS02", "frmPrepareEmployeeSatisfaction"}}) {
        list = &dynamic_cast<TBaseViewGridForm&>(open(screen));
        Click(*list, "Select All");
        Click(*list, "Print Selected");
        EXPECT_EQ(opened.last().detail + u' ' + opened.last().owner, QLatin1String(form) + " 00000009");
        EXPECT_FALSE(g_wq.FindForm<TBaseViewGridForm>(screen));
    }
}

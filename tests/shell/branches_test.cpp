/*
 * Checks that a user sees and reaches only records of his own branch while branch security is on.
 * The fixture logs Bob in and presents messages itself, so what he is told lands in one list that
 * the tests clear before a step and read after it. Two views of the same database are compared:
 * db1 is Bob's filtered one, and the fixture's all() asks as somebody who sees everything and also
 * moves records between branches behind his back. Refusals are run through refuses(), which
 * expects one fixed message and no open window. The last test visits screen after screen and
 * searches what they show for a name given only to foreign records.
 */
#include "controls/grid/grid.h"
#include "controls/planner/planner_view.h"
#include "core/sql.h"
#include "employees/intake/duplicates.h"
#include "employees/intake/quick_application.h"
#include "matching/fill_match.h"
#include "matching/outside_resume.h"
#include "matching/text_search/search.h"
#include "orders/search/search.h"
#include "people/delete_employee.h"
#include "people/employee_form.h"
#include "schema/demo/cast.h"
#include "screens/forms/list_form.h"
#include "screens/openers.h"
#include "screens/records/record_actions.h"
#include "screens/session/field_session.h"
#include "shell/screens.h"
#include "support/days.h"
#include "support/demo.h"
#include "support/person.h"
#include "support/row_menu.h"
#include "support/windows.h"

#include <QAbstractButton>
#include <QAbstractItemView>
#include <QComboBox>
#include <QLabel>
#include <QLineEdit>
#include <QPointer>
#include <QStatusBar>
#include <QTabBar>
#include <QTableView>
#include <QTextEdit>

namespace {

// All that somebody can read in a window, on all its pages.
QStringList textsIn(QWidget& window) {
    // Goes through the pages first and collects texts afterwards, when the pages have been filled.
    // The bar's visibility is asked before each step, so bars that lie on a page out of sight are
    // left alone.
    for (QTabBar* tabs : window.findChildren<QTabBar*>()) // each page is filled when it is seen
        for (int tab = 0; tab < tabs->count() && tabs->isVisible(); ++tab) {
            // Hidden and disabled pages are passed over, since a user couldn't get to them. Events
            // are processed after each step to let the page fill itself.
            if (tabs->isTabVisible(tab) && tabs->isTabEnabled(tab)) tabs->setCurrentIndex(tab);
            QCoreApplication::processEvents();
        }
    QStringList texts{window.windowTitle()};
    // Takes in widgets on pages that are no longer in front, as they stay children of the window.
    for (const QWidget* widget : window.findChildren<QWidget*>()) {
        if (auto* label = qobject_cast<const QLabel*>(widget)) texts += label->text();
        if (auto* edit = qobject_cast<const QLineEdit*>(widget)) texts += edit->text();
        if (auto* memo = qobject_cast<const QTextEdit*>(widget)) texts += memo->toPlainText();
        // Includes the choices of a box that aren't selected: a foreign name in the list is as bad
        // as one on view.
        if (auto* box = qobject_cast<const QComboBox*>(widget))
            for (int item = 0; item < box->count(); ++item) texts += box->itemText(item);
        if (auto* view = dynamic_cast<const PlannerView*>(widget))
            for (const PlannerItem& item : view->items()) texts += item.caption + item.text + item.hint;
        // Reads the model and not the picture, so rows scrolled out of sight and hidden columns
        // are included. Views without a model have nothing to read.
        const auto* list = qobject_cast<const QAbstractItemView*>(widget);
        if (!list || !list->model()) continue;
        const QAbstractItemModel& model = *list->model();
        for (int row = 0; row < model.rowCount(); ++row)
            for (int column = 0; column < model.columnCount(); ++column) texts += model.index(row, column).data().toString();
    }
    return texts;
}

// Bob of Schaumburg at work while branch security is on. All that he is told is kept.
class Branches : public testing::Test, public MessagePresenter {
protected:
    // The filter is set and the screens are registered before Bob logs in. From then on the
    // fixture takes the place of the session's own answers.
    Branches() {
        Configure(Key::BranchFilter, "USER");
        Configure(Key::OnboardingProvider, "EF");
        RegisterAllScreens();
        LogIn(session.source(), "BOB");
        setMessagePresenter(this);
    }
    // Gives the presenter back before the fixture is gone. The session is a member and is still
    // alive while this body runs.
    ~Branches() override { setMessagePresenter(&session.answers); }

    // Agrees to nothing: Cancel where it is offered, otherwise No. The question is kept beside the
    // messages.
    Answer ask(const Question& question) override {
        told += question.text;
        return question.buttons.contains(Answer::Cancel) ? Answer::Cancel : Answer::No;
    }
    void show(const TMessageList& messages) override {
        for (const TMessageRecord& message : messages) told += message.MessageString;
    }

    // What somebody sees who sees everything.
    QString all(const QString& sql) {
        // A connection of its own with the owner's login, so the filter on Bob's doesn't apply. It
        // is used for changes too, such as moving records he could no longer touch. The setting
        // has to be made before connecting.
        TQORDatabase owner;
        owner.FRunClientConnect = false;
        owner.DSNConnect(session.source(), "sa", "demo");
        return owner.ExecuteCommand(sql);
    }

    // The joined texts must equal the message, so a second message fails as much as none. The list
    // of forms can hold null entries, hence the test of each pointer instead of the list's size.
    void refuses(const std::function<void()>& open) {
        told.clear();
        runHandler(open);
        EXPECT_EQ(told.join('|'), "You are not allowed to see this screen due to branch security settings");
        EXPECT_TRUE(std::ranges::none_of(g_wq.forms(), [](TBForm* form) { return form; }));
    }

    DemoSession session;
    QStringList told;
};

} // namespace

// Whatever a record of another branch offers, and each screen by itself, says the same and shows nothing.
TEST_F(Branches, NothingOpensARecordOfAnother) {
    using enum TQORContext;
    // The order matters: the tables further down refer to these by position, from 0 for the
    // employee to 5 for the assignment. The queries run as the owner, because Bob's connection
    // wouldn't find the rows.
    constexpr std::pair<TQORContext, const char*> masters[] = {
        {Employee, "SELECT MIN(Employee_ID) FROM EmployeeMaster WHERE Branch_ID <> 'SCH'"},
        {Division, "SELECT MIN(Division_ID) FROM DivisionMaster WHERE Branch_ID <> 'SCH'"},
        {Contact,
         "SELECT MIN(Contact_ID) FROM ContactMaster CT, DivisionMaster DV WHERE DV.Division_ID = CT.Division_ID AND DV.Branch_ID <> 'SCH'"},
        {Order, "SELECT MIN(Order_ID) FROM OrderMaster WHERE Branch_ID <> 'SCH' AND OrderType = 'T'"},
        {CareerOrder, "SELECT MIN(Order_ID) FROM OrderMaster WHERE Branch_ID <> 'SCH' AND OrderType = 'C'"},
        {Assignment,
         "SELECT MIN(Assignment_ID) FROM OrderAssignment OA, OrderMaster OM WHERE OM.Order_ID = OA.Order_ID AND OM.Branch_ID <> 'SCH'"}};
    for (const auto& [kind, sql] : masters) {
        const QString key = all(sql);
        ASSERT_NE(key, "");
        // Leaves out actions without a screen, with a negative tag or with a screen that can't be
        // opened, since they couldn't give the expected refusal.
        for (const RecordAction& action : ActionsFor(kind)) {
            SCOPED_TRACE(ContextLetters(kind).toStdString() + ' ' + action.screen + ' ' + key.toStdString());
            if (*action.screen && action.tag >= 0 && CanOpen(action.screen))
                refuses([&, kind = kind] { DoRecordAction(kind, key, action.tag); });
        }
        // The foreign key is passed as the owner of each known screen, also of those that no menu
        // connects with this kind of record.
        for (const QString& screen : KnownScreens()) {
            SCOPED_TRACE(ContextLetters(kind).toStdString() + " as owner of " + screen.toStdString());
            refuses([&, kind = kind] { OpenScreen({.screen = screen, .owner = key, .context = ContextLetters(kind)}); });
        }
    }
    // Here the record itself is asked for, without an owner. The number picks its query: OA02 with
    // 5 gets an assignment whose order belongs to another branch.
    for (const auto& [screen, kind] :
         {std::pair{"EM01", 0}, {"ZM05", 0}, {"DV02", 1}, {"CT03", 2}, {"OM01", 3}, {"OM08", 4}, {"OA02", 5}}) {
        SCOPED_TRACE(screen);
        refuses([&, screen = screen, kind = kind] { OpenScreen({.screen = screen, .record = all(masters[kind].second)}); });
    }
    // These two kinds of evaluation hang on an assignment. The order is foreign in both cases; the
    // employee decides whether Bob may see them.
    for (const auto& [screen, table, key] :
         {std::tuple{"PM01", "RAVL_AssignmentMerit", "Merit_ID"}, {"PS01", "RAVL_EmployeeSatisfaction", "Satisfaction_ID"}}) {
        SCOPED_TRACE(screen);
        // The second value is the comparison for the employee's branch. "<>" makes an evaluation
        // of somebody else's employee, "=" one of Bob's own employee who worked on a foreign
        // order.
        const auto add = [&, table = table, key = key](const char* evaluation, const char* whose) {
            all(QString(
                    "INSERT INTO %1 (%2, Assignment_ID, Date_Sent, Appraisal_Date) SELECT '%3', MIN(Assignment_ID), GETDATE(), GETDATE() "
                    "FROM OrderAssignment OA, OrderMaster OM, EmployeeMaster EM WHERE OM.Order_ID = OA.Order_ID AND "
                    "EM.Employee_ID = OA.Employee_ID AND OM.Branch_ID <> 'SCH' AND EM.Branch_ID %4 'SCH'")
                    .arg(QLatin1String(table), QLatin1String(key), QLatin1String(evaluation), QLatin1String(whose)));
        };
        add("X0000001", "<>");
        refuses([&, screen = screen] { OpenScreen({.screen = screen, .record = "X0000001"}); });
        add("X0000002", "="); // one of his people, who worked elsewhere
        told.clear();
        // Opens the screen and removes it at once; only the lack of a message counts here.
        delete &Open({.screen = screen, .record = "X0000002"});
        EXPECT_EQ(told.join('|'), "");
    }

    // A lookup that is asked for its number, and a field that it is typed into, say why it isn't there.
    for (const auto& [screen, kind] : {std::pair{"EM02", 0}, {"DV01", 1}, {"CT02", 2}}) {
        SCOPED_TRACE(screen);
        OpenScreen({.screen = screen});
        TBForm& lookup = *g_wq.CurrentForm();
        // The number is typed where the lookup has its focus and searched with Enter. An empty
        // list alone wouldn't do, the reason has to be readable in the window.
        QTest::keyClicks(lookup.focusWidget(), all(masters[kind].second));
        QTest::keyClick(lookup.focusWidget(), Qt::Key_Return);
        EXPECT_TRUE(textsIn(lookup).contains("This record belongs to another branch"));
        delete &lookup;
    }
    PrepareFields();
    OpenScreen({.screen = "OM01"});
    TBForm& order = *g_wq.CurrentForm();
    told.clear();
    // Here the answer arrives as a message and may take a moment, hence the check that waits.
    Type(order, "pdeDivisionID", all(masters[1].second));
    EXPECT_SOON(told.join('|').contains("belongs to another branch"));
    delete &order;

    refuses([&] { ReviewEmployee(all(masters[0].second)); }); // a list that was read before he moved still names him
}

// His own open as ever; what he has moved to another branch is there, and no longer his.
TEST_F(Branches, HisOwnRecordsOpen) {
    using enum TQORContext;
    // Read through Bob's connection, so the smallest key is one of his. It is fetched now, because
    // he couldn't find it once the person has moved.
    const QString person = db1.ExecuteCommand("SELECT MIN(Employee_ID) FROM EmployeeMaster");
    for (const auto& [kind, sql] : {std::pair{Employee, "SELECT MIN(Employee_ID) FROM EmployeeMaster"},
                                    {Division, "SELECT MIN(Division_ID) FROM DivisionMaster"},
                                    {Contact, "SELECT MIN(Contact_ID) FROM ContactMaster"},
                                    {Order, "SELECT MIN(Order_ID) FROM OrderMaster"},
                                    {Assignment, "SELECT MIN(Assignment_ID) FROM OrderAssignment OA, OrderMaster OM, EmployeeMaster EM "
                                                 "WHERE OM.Order_ID = OA.Order_ID AND EM.Employee_ID = OA.Employee_ID"}}) {
        SCOPED_TRACE(sql);
        told.clear();
        EXPECT_TRUE(OpenMaster(kind, db1.ExecuteCommand(sql)));
        EXPECT_EQ(told.join('|'), "");
        TBForm* const form = g_wq.forms().first();
        ASSERT_TRUE(form);
        form->close();
        // Closing only schedules the deletion. It is carried out here, so that the first form in
        // the next round is the one just opened.
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    }
    // Bob makes this change himself, and from then on his own former record is refused like a
    // stranger's.
    db1.Execute("UPDATE EmployeeMaster SET Branch_ID = 'CHI' WHERE Employee_ID = " + QuotedStr(person));
    refuses([&] { OpenMaster(Employee, person); });
}

// Who is on assignment has one, though its order isn't Bob's to see: no list may say that there is none.
TEST_F(Branches, AssignmentsElsewhereAreCounted) {
    // Moves the employees to one branch, and the divisions with their orders to another. Either
    // side of an assignment can thus be hidden from Bob while he sees the other.
    const auto move = [&](const char* people, const char* work) {
        all(QString(
                "UPDATE EmployeeMaster SET Branch_ID = '%1' UPDATE DivisionMaster SET Branch_ID = '%2' UPDATE OrderMaster SET Branch_ID = "
                "'%2'")
                .arg(QLatin1String(people), QLatin1String(work)));
    };
    // Gives back what the status bar says. The order's screen has that text on its assignments
    // page, which must be opened first. The text is a copy and outlives the list.
    const auto says = [](const Opening& opening) {
        TBForm& list = Open(opening);
        if (opening.screen == u"OM01") list.openPage("Assignments");
        const QString text = list.findChild<QStatusBar*>()->currentMessage();
        delete &list;
        return text;
    };
    const QString employee = all("SELECT MIN(Employee_ID) FROM OrderAssignment"), order = all("SELECT MIN(Order_ID) FROM OrderAssignment"),
                  division = all("SELECT Division_ID FROM OrderMaster WHERE Order_ID = " + QuotedStr(order));
    // Counted as the owner and without regard to branches, so the numbers hold for whatever is
    // moved later.
    const auto count = [&](const QString& where) {
        return all("SELECT COUNT(*) FROM OrderAssignment OA, OrderMaster OM WHERE OM.Order_ID = OA.Order_ID AND " + where);
    };
    const QString his = count("Employee_ID = " + QuotedStr(employee)), its = count("OM.Order_ID = " + QuotedStr(order));
    // His people, others' orders: the employee's list must be empty and still say how many
    // assignments there are elsewhere.
    move("SCH", "CHI");
    EXPECT_EQ(says({.screen = "VW66", .owner = employee}), QString("0 items on file, and %1 of other branches").arg(his));
    // The other way round: the orders are his and the people are not. The order's own page has to
    // say the same as the list.
    move("CHI", "SCH");
    EXPECT_EQ(says({.screen = "VW62", .owner = order}), QString("0 items on file, and %1 of other branches").arg(its));
    EXPECT_EQ(says({.screen = "OM01", .record = order}), QString("0 assignments on this order, and %1 of other branches").arg(its));
    const QString placed = all("SELECT MIN(Employee_ID) FROM OrderCareer");
    move("SCH", "CHI");
    EXPECT_EQ(says({.screen = "VW67", .owner = placed}), "0 items on file, and 1 of other branches");
    move("CHI", "SCH");
    const QString ofDivision = QString("0 items on file, and %1 of other branches").arg(count("OM.Division_ID = " + QuotedStr(division)));
    EXPECT_EQ(says({.screen = "VW48", .owner = division}), ofDivision);
    // With both sides in his branch the plain number returns and nothing is said of others.
    move("SCH", "SCH");
    EXPECT_EQ(says({.screen = "VW62", .owner = order}), its + " items on file");
    // Moves only the orders, while the division stays with Bob. The orders decide, so the count is
    // the one from before.
    all("UPDATE OrderMaster SET Branch_ID = 'CHI'");
    EXPECT_EQ(says({.screen = "VW48", .owner = division}), ofDivision) << "their orders are";
}

// A list that was read before somebody moved to another branch still names him, and reaches him no more.
TEST_F(Branches, WhatALongOpenListNamesIsNoLongerHis) {
    all("UPDATE SecurityGroupObject SET AccessLevel = 0");
    // The access levels were changed after the login, so the manager is set up again to work with
    // the new ones.
    QORSecurityManager.Initialize();
    const QString order = db1.ExecuteCommand("SELECT MIN(Order_ID) FROM OrderMaster WHERE OrderType = 'T'");
    // Moves two people and one order together. Bob is their owner and the order is in the library,
    // so that they are listed for him at first.
    const auto move = [&](const char* branch) {
        all(QString("UPDATE EmployeeMaster SET Branch_ID = '%1', UserOwner = 'BOB' WHERE Employee_ID IN ('%2', '%3') "
                    "UPDATE OrderMaster SET Branch_ID = '%1', IsJobLibrary = 1 WHERE Order_ID = '%4'")
                .arg(branch, cast::applicant, cast::knownApplicant, order));
    };
    // Picks the row in the list opened last and hands the list on. It stays open, so the row is
    // still selected when the branch changes.
    const auto listed = [](const QStringList& columns, const QStringList& texts) -> TBaseViewGridForm& {
        auto& list = dynamic_cast<TBaseViewGridForm&>(*g_wq.CurrentForm());
        EXPECT_TRUE(list.viewGridSQL().SelectRow(columns, texts));
        return list;
    };
    // Each entry works in two steps: read opens the list or takes the reference while the person
    // is Bob's, and returns the action to be tried after the move. The row is therefore selected
    // when the action is made, not when it is run.
    const struct {
        const char* name;
        std::function<std::function<void()>()> read; // gives back what is done later
    } lists[] = {
        {"approval queue",
         [&] {
             OpenScreen({.screen = "SANCTRA"});
             return [&list = listed({"Type", "Employee ID"}, {"EM", cast::applicant})] {
                 Choose(list.viewGridSQL().view(), "Approve Changes Without Review");
             };
         }},
        {"onboarding",
         [&] {
             OpenScreen({.screen = "ONBOARDING"});
             return [&list = listed({"Employee ID"}, {cast::applicant})] { Choose(list.viewGridSQL().view(), "Mark Request Over Due"); };
         }},
        {"duplicates",
         [&] {
             CheckForDuplicates(EmployeeRef::Read(cast::applicant));
             return [&list = listed({"Employee ID"}, {cast::knownApplicant})] {
                 list.fieldNamed(u"pdckMerge")->SetEditText("1");
                 ClickButton(list, "bMerge");
             };
         }},
        {"deleting him", [] { return [who = EmployeeRef::Read(cast::applicant)] { DeleteEmployee(who); }; }},
        {"résumé outside", [] { return [] { OutsideResume().Edit(cast::applicant); }; }},
    };
    // The onboarding list needs a request to show. It is added as the owner, before the lists are
    // read.
    all(QString("INSERT INTO ONBOARDING_REQUESTS (Employee_ID, Last_Status, Last_Status_DateTime) VALUES ('%1', '100', GETDATE())")
            .arg(cast::applicant));
    // The number of employees waiting for approval, as the owner sees it. It must be the same
    // after the refused action, which shows that nothing was changed behind the message.
    const QString people = "SELECT COUNT(*) FROM EmployeeMaster WHERE ApprovalPending IS NOT NULL";
    for (const auto& list : lists) {
        SCOPED_TRACE(list.name);
        move("SCH");
        const auto act = list.read();
        const QString before = all(people);
        // Comes between reading and acting, the very moment that the test is about.
        move("CHI");
        told.clear();
        runHandler(act);
        EXPECT_EQ(told.join('|'), "You are not allowed to see this screen due to branch security settings");
        EXPECT_EQ(all(people), before);
        // The lists are closed and then deleted at once, so the next round finds its own list as
        // the current form.
        for (TBForm* form : g_wq.forms())
            if (form) form->close();
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    }

    move("SCH");
    told.clear();
    {
        // The library is modal, so the move has to happen inside the handler, after the order was
        // selected and the dates were filled in.
        const InNextDialog library([&](QDialog& dialog) {
            auto& form = dynamic_cast<TBForm&>(dialog);
            form.fieldNamed(u"rbAll")->SetEditText("1");
            ASSERT_TRUE(form.findChild<TQORGridSQL*>()->SelectRow({"Order ID"}, {order}));
            form.fieldNamed(u"pddtStart")->SetEditText(DayText(9) + " 08:00 AM");
            Type(form, "pdmeEstimateDate", DayText(13));
            move("CHI");
            Click(form, "Create Order Only");
            // The refusal must leave the dialog open and not throw away what was entered.
            EXPECT_TRUE(form.isVisible()) << "he may pick another one";
            form.close();
        });
        OpenScreen({.screen = "JOBLIBRARY"});
    }
    EXPECT_EQ(told.join('|'), "You are not allowed to see this screen due to branch security settings");
}

TEST_F(Branches, SearchesAndMatchesFindHisOwn) {
    // Follows directly on a column's name and is true for people outside SCH: "Employee_ID" with
    // this added reads "Employee_ID NOT IN (...)".
    const QString others = " NOT IN (SELECT Employee_ID FROM EmployeeMaster WHERE Branch_ID = 'SCH')";
    db1.Execute("INSERT INTO ZentraMATCHSearches (ZentraMATCHKey, UserKey) VALUES ('M1', 'BOB') "
                "INSERT INTO ZMCriteriaQuick (ZentraMATCHKey, Sequence, Column_ID, Group_Number, Condition, DataValue) VALUES ('M1', 1, "
                "59, 0, '=', '0')");
    EXPECT_TRUE(FillMatch({.match = "M1"}));
    // There must be some result, or the next check for foreign ones would succeed on an empty
    // list.
    EXPECT_NE(all("SELECT COUNT(*) FROM ZMDetail WHERE ZentraMATCHKey = 'M1'"), "0");
    const QString foreign = "SELECT COUNT(*) FROM ZMDetail WHERE ZentraMATCHKey = 'M1' AND Employee_ID" + others;
    EXPECT_EQ(all(foreign), "0");
    // Puts a foreign candidate into the same match by hand, as a colleague of another branch would
    // have.
    db1.Execute(QString("INSERT INTO ZMDetail (ZentraMATCHKey, Employee_ID) VALUES ('M1', %1)")
                    .arg(QuotedStr(all("SELECT MIN(Employee_ID) FROM EmployeeMaster WHERE Branch_ID <> 'SCH'"))));
    // Filling again must add no foreigner and remove none, so the count of foreign ones is exactly
    // 1.
    EXPECT_TRUE(FillMatch({.match = "M1"}));
    EXPECT_EQ(all(foreign), "1") << "a colleague's candidate stays in the list that both use";

    const QString texts = AddUpdateRecentSearch({.words = "warehouse", .places = "/ACTRES/"});
    EXPECT_TRUE(ExecuteSearch(texts));
    EXPECT_NE(all("SELECT COUNT(*) FROM WORK_ZentraSearchResults"), "0");
    EXPECT_EQ(all("SELECT COUNT(*) FROM WORK_ZentraSearchResults WHERE RecordKey" + others), "0");

    // The doubled quotes belong to SQL: the stored value is ('1','2').
    db1.Execute("INSERT INTO OrderSearches (SearchKey, SearchDescription) VALUES ('90000000', 'Open work') "
                "INSERT INTO OrderSearchCriteria (SearchKey, Sequence, Column_ID, Criteria_Type, Group_Number, Condition, DataValue) "
                "VALUES ('90000000', 1, 2, 'Q', 0, 'IN', '(''1'',''2'')')");
    EXPECT_TRUE(RunOrderSearch("90000000"));
    EXPECT_NE(all("SELECT COUNT(*) FROM OrderSearchResults WHERE SearchKey = '90000000'"), "0");
    EXPECT_EQ(all("SELECT COUNT(*) FROM OrderSearchResults R, OrderMaster OM WHERE SearchKey = '90000000' AND OM.Order_ID = R.OrderKey AND "
                  "OM.Branch_ID <> 'SCH'"),
              "0");

    // What belongs to others is neither merged nor deleted.
    const QString own = db1.ExecuteCommand("SELECT MIN(Employee_ID) FROM EmployeeMaster"),
                  other = all("SELECT MIN(Employee_ID) FROM EmployeeMaster WHERE Branch_ID <> 'SCH'"),
                  division = all("SELECT MIN(Division_ID) FROM DivisionMaster WHERE Branch_ID <> 'SCH'"),
                  contact = all("SELECT MIN(Contact_ID) FROM ContactMaster WHERE Division_ID = " + QuotedStr(division)),
                  order = all("SELECT MIN(Order_ID) FROM OrderMaster WHERE Branch_ID <> 'SCH'"),
                  assignment = all("SELECT MIN(Assignment_ID) FROM OrderAssignment WHERE Order_ID = " + QuotedStr(order)),
                  people = all("SELECT COUNT(*) FROM EmployeeMaster");
    // The merge is tried both ways round, because either of the two people may be the foreign one.
    for (const QString& work : {"QOREM_MERGE_SANCTRA '" + other + "', '" + own + "'", "QOREM_MERGE_SANCTRA '" + own + "', '" + other + "'",
                                "DELETE_EMPLOYEE '" + other + "'", "DELETE_DIVISION '" + division + "'", "DELETE_CONTACT '" + contact + "'",
                                "DELETE_ORDER '" + order + "'", "DELETE_ASSIGNMENT '" + assignment + "'"}) {
        SCOPED_TRACE(work.toStdString());
        told.clear();
        // The procedure's message reaches the presenter, and the call ends in EAbort. Both are
        // needed: the text for the user and the stop for the code that called.
        EXPECT_THROW(db1.Execute("EXECUTE " + work), EAbort);
        EXPECT_TRUE(told.join('|').contains("another branch")) << told.join('|').toStdString();
    }
    EXPECT_EQ(all("SELECT COUNT(*) FROM EmployeeMaster"), people);
}

// Whatever his own records offer names nobody whom he may not see, though they have to do with all branches.
TEST_F(Branches, ScreensNameNobodyOfAnother) {
    // Kept open for the whole test, since the keys below are read through it too.
    TQORDatabase owner;
    owner.FRunClientConnect = false;
    owner.DSNConnect(session.source(), "sa", "demo");
    // Gives foreign records one name that can be searched for. The contacts come before the
    // history, because the last statement finds them by their new name.
    owner.Execute(R"(
        UPDATE EmployeeMaster SET Last_Name = 'Foreign' WHERE Branch_ID <> 'SCH'
        UPDATE DivisionMaster SET Division_Name = 'Foreign' WHERE Branch_ID <> 'SCH'
        UPDATE OrderMaster SET Position_Title = 'Foreign' WHERE Branch_ID <> 'SCH'
        UPDATE ContactMaster SET Last_Name = 'Foreign' WHERE Division_ID IN (SELECT Division_ID FROM DivisionMaster WHERE Branch_ID <> 'SCH')
        UPDATE History SET Employee_Name = 'Foreign' WHERE Employee_ID IN (SELECT Employee_ID FROM EmployeeMaster WHERE Branch_ID <> 'SCH')
        UPDATE History SET Contact_Name = 'Foreign' WHERE Contact_ID IN (SELECT Contact_ID FROM ContactMaster WHERE Last_Name = 'Foreign'))");

    // Screens that this tour leaves out. The empty name stands for actions that open no screen.
    const QStringList elsewhere{"", "DATABASEFOLDER", "LETTER", "PROBLEMREPORT", "ROUTEMAP", "USERFOLDER", "WEB", "WELCOMELETTER"};
    QString name;
    int seen = 0;
    // Counts what was read and names the screen with up to five of the texts found. The name comes
    // from the visit under way.
    const auto read = [&](QWidget& window) {
        QStringList texts = textsIn(window);
        seen += texts.size();
        texts = texts.filter("Foreign");
        EXPECT_TRUE(texts.isEmpty()) << name.toStdString() << " shows " << texts.mid(0, 5).join('|').toStdString();
    };
    // A modal dialog would hold up the visit that opened it. The timer goes on running meanwhile,
    // reads the dialog and dismisses it.
    QTimer look;
    QObject::connect(&look, &QTimer::timeout, &look, [&] {
        // Reading turns pages and processes events, so the dialog may be gone afterwards. The
        // pointer is therefore tested a second time.
        const QPointer<QDialog> dialog(qobject_cast<QDialog*>(QApplication::activeModalWidget()));
        if (dialog) read(*dialog);
        if (dialog) dialog->done(QDialog::Rejected);
    });
    look.start(1);
    // One stop of the tour: opens something, looks at the messages, reads the windows and removes
    // them, so that no window is read again at the next stop.
    const auto visit = [&](const QString& what, const std::function<void()>& open) {
        name = what;
        told.clear();
        runHandler(open);
        if (told.join('|').contains("Foreign")) ADD_FAILURE() << what.toStdString() << " says " << told.join('|').toStdString();
        // The loop copies a guarded pointer, because reading one form processes events that may
        // delete another.
        for (const QPointer<TBForm> form : g_wq.forms())
            if (form) read(*form);
        for (TBForm* form : g_wq.forms()) delete form;
        QApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    };

    using enum TQORContext;
    // Bob's records are chosen for their ties to other branches: employees who worked on foreign
    // orders, and orders on which foreign employees worked. A foreign name is most likely to turn
    // up there.
    const QString his = "SELECT TOP 2 %1 FROM %2 WHERE Branch_ID = 'SCH'",
                  worksAtOthers = " AND Employee_ID IN (SELECT Employee_ID FROM OrderAssignment WHERE Order_ID IN (SELECT Order_ID FROM "
                                  "OrderMaster WHERE Branch_ID <> 'SCH'))",
                  takesOthers = " AND Order_ID IN (SELECT Order_ID FROM OrderAssignment WHERE Employee_ID IN (SELECT Employee_ID FROM "
                                "EmployeeMaster WHERE Branch_ID <> 'SCH'))";
    // For the employee the pieces give SELECT TOP 2 Employee_ID FROM EmployeeMaster WHERE
    // Branch_ID = 'SCH', followed by the condition on foreign orders. Customers have no such
    // condition; those with the most divisions are taken.
    const std::pair<TQORContext, QString> records[] = {
        {Employee, his.arg("Employee_ID", "EmployeeMaster") + worksAtOthers},
        {Order, his.arg("Order_ID", "OrderMaster") + takesOthers},
        {CareerOrder, his.arg("Order_ID", "OrderMaster") + " AND OrderType = 'C'"},
        {Assignment,
         "SELECT TOP 2 Assignment_ID FROM OrderAssignment WHERE Order_ID IN (SELECT Order_ID FROM OrderMaster WHERE Branch_ID = "
         "'SCH') AND Employee_ID IN (SELECT Employee_ID FROM EmployeeMaster WHERE Branch_ID = 'SCH')"},
        {Division, his.arg("Division_ID", "DivisionMaster")},
        {Contact, "SELECT TOP 2 Contact_ID FROM ContactMaster WHERE Division_ID IN (" + his.arg("Division_ID", "DivisionMaster") + ")"},
        {Customer, "SELECT TOP 4 Customer_ID FROM DivisionMaster GROUP BY Customer_ID ORDER BY COUNT(*) DESC"}}; // they are everybody's
    for (const auto& [kind, sql] : records) {
        const QStringList keys = owner.Query(sql).texts();
        // Without keys the loops below would do nothing and find no fault.
        EXPECT_FALSE(keys.isEmpty()) << sql.toStdString();
        for (const QString& key : keys)
            for (const RecordAction& action : ActionsFor(kind))
                if (CanOpen(action.screen) && !elsewhere.contains(QLatin1String(action.screen)))
                    visit(ContextLetters(kind) + key + ' ' + action.screen + ' ' + action.detail,
                          [&, kind = kind] { DoRecordAction(kind, key, action.tag); });
    }
    // Then the known screens by themselves, with neither a record nor an owner.
    for (const QString& screen : KnownScreens())
        if (!elsewhere.contains(screen)) visit(screen, [&] { OpenScreen({.screen = screen}); });
    // Guards the whole tour: had the screens stayed empty, no foreign name would have been found
    // either.
    EXPECT_GT(seen, 10000);
}

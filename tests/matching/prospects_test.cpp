/*
 * Plays a user who makes prospect lists out of criteria, opens them in the SO01 window, and mails
 * or calls the people found. The dialogs are answered by handlers that are set up before the step
 * that opens them, and expected messages are queued in the session just before the click or key
 * that brings them up. What comes of it is read from the database, the grid, the window title and
 * the ini file of recent lists. The last test opens the criterion editor once for each kind of
 * criterion in the database and checks its codes and its condition.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/grid/grid.h"
#include "controls/widgets/context_browser.h"
#include "controls/widgets/side_menu.h"
#include "core/ini_file.h"
#include "database/row_lock.h"
#include "matching/prospects/criteria.h"
#include "matching/screens.h"
#include "support/changes.h"
#include "support/demo.h"
#include "support/person.h"
#include "support/windows.h"

#include <QListWidget>
#include <QTreeWidget>

namespace {

// The session is a member, so it stands before the constructor's body registers the screens, and
// each test gets a fresh one.
class Prospects : public testing::Test {
protected:
    Prospects() { RegisterMatchingScreens(); }

    // As its user makes one: the item, the group, and the values.
    void add(TBForm& list, int item, const char* group, const std::vector<std::pair<const char*, const char*>>& values) {
        // Must exist before New Criteria is clicked at the end, for that click opens the dialog it
        // answers. It is nested: the criteria dialog is itself being handled at that moment.
        const InNextDialog criterion([&](QDialog& dialog) {
            auto& form = dynamic_cast<TBForm&>(dialog);
            auto& items = *dialog.findChild<QListWidget*>("lbxItems");
            // The item is found by the key kept in its user data, so neither the order nor the
            // wording of the list matters.
            for (int row = 0; row < items.count(); ++row)
                if (items.item(row)->data(Qt::UserRole).toInt() == item) items.setCurrentRow(row);
            dialog.findChild<TQORRadioButton*>(group)->SetChecked(true);
            // Before each value a save is tried and must be refused. For a range with 60601 and
            // 60699 that happens twice: once with both fields empty, once with only the first
            // filled. Only after the last value does F9 save.
            for (const auto& [field, value] : values) {
                session.answers.expect("Please enter a value for the criteria");
                Click(form, "Save");
                Type(form, field, value);
            }
            shoot(dialog, "prospect_criterion");
            Press(Qt::Key_F9);
        });
        Click(list, "New Criteria");
    }

    DemoSession session;
};

} // namespace

TEST_F(Prospects, AreFoundByCriteria) {
    // Taken before anything is edited, so that its text tells only what this test has written.
    const Changes changes(session.database);
    QString list;
    {
        const InNextDialog criteria([&](QDialog& dialog) {
            auto& form = dynamic_cast<TBForm&>(dialog);
            Type(form, "dfListName", "O'Hare \"plants\"");
            form.fieldNamed(u"ckPublic")->SetEditText("1");
            add(form, 24, "rbGroup1", {{"dfText", "abc"}});
            // So far there is only a criterion of group 1, so F9 is refused and the dialog stays
            // open for two more.
            session.answers.expect("At least one item must be in the required group.");
            Front(dialog);
            Press(Qt::Key_F9);
            add(form, 8, "rbRequired", {{"dfCompareValue1", "60601"}, {"dfCompareValue2", "60699"}});
            add(form, 27, "rbGroup1", {{"dfText", "chi"}});
            // The required criterion was added second but has to stand in the first row.
            EXPECT_EQ(dialog.findChild<QTreeWidget*>("lvCriteria")->topLevelItem(0)->text(4), "Required");
            shoot(dialog, "prospect_criteria");
            Front(dialog);
            Press(Qt::Key_F9);
        });
        list = EditProspectList({});
    }
    // Both texts were typed in small letters and are stored in capitals. Item 24 becomes CONTAINS
    // and item 27 BEGINS, though the same field was filled for both, and the required range
    // carries no Grouping.
    EXPECT_EQ(changes.text(), unwrapped(R"(
        new ZSList: ZSListKey 3, ListName O'Hare "plants", IsPublic 1, CreateDatetime now, UserOwner demo
        new ZSListCriteria: ZSListKey 3, ZSCriteriaKey 8, Condition BETWEEN, ConditionValue 60601, ConditionValue2 60699
        new ZSListCriteria: ZSListKey 3, ZSCriteriaKey 24, Grouping 1, Condition CONTAINS, ConditionValue ABC
        new ZSListCriteria: ZSListKey 3, ZSCriteriaKey 27, Grouping 1, Condition BEGINS, ConditionValue CHI)"));
    {
        // A second connection under another user holds the lock. The lock is declared after its
        // connection, so at the end of the block it goes first, while the connection still lives.
        TQORDatabase colleague;
        colleague.DSNConnect(session.source(), "ANNA", "demo");
        RowLock criteria(colleague);
        ASSERT_TRUE(criteria.Take("ZSList", list));
        session.answers.expect("ANNA is changing the criteria");
        // An empty key tells the caller that nothing was edited.
        EXPECT_EQ(EditProspectList(list), "");
        const InNextDialog lists([&](QDialog& dialog) {
            ASSERT_TRUE(dialog.findChild<TQORGridSQL*>("lvLists")->SelectRow({"List Name"}, {"O'Hare \"plants\""}));
            // The question is answered with Yes and the delete is still refused, because the lock
            // is met only after that. The list has to survive, as the steps below open it.
            session.answers.expect("Delete the list", Answer::Yes);
            session.answers.expect("is in use by ANNA");
            Click(dynamic_cast<TBForm&>(dialog), "Delete");
            dialog.reject();
        });
        (void)ManageProspectLists();
    }

    // Rights changed by a plain statement reach the program only when the manager is initialised
    // again, and that must be done before the window opens.
    db1.Execute("UPDATE SecurityGroupObject SET AccessLevel = 3 WHERE Object_ID = 'SY05'");
    QORSecurityManager.Initialize();
    OpenScreen({.screen = "SO01", .record = list});
    TBForm& window = *OpenScreenWithID("SO01");
    EXPECT_EQ(window.windowTitle(), "ZentraSOURCE - O'Hare \"plants\"");
    EXPECT_GT(window.findChild<TQORGridSQL*>("viewGridSQL")->GetRowCount(), 0);
    EXPECT_FALSE(window.findChild<TQORSmoothMenu*>()->MenuItemByCaption("Export")->isVisible()) << "who may not take lists away";
    // The quotes within the name are not doubled in the ini file, so the key is the last quoted
    // part of the entry.
    EXPECT_EQ(TIniFile(GetReadWritePathUser() + "elinks.ini").ReadString("ZENTRASOURCE", "myzs0"),
              "0,\"O'Hare \"plants\"\",\"" + list + "\"");
    OpenScreen({.screen = "SO01", .record = "1"});
    // A second list goes into the window that is already open; the addresses are compared to prove
    // it.
    EXPECT_EQ(OpenScreenWithID("SO01"), &window);
    EXPECT_EQ(window.windowTitle(), "ZentraSOURCE - " + db1.ExecuteCommand("SELECT ListName FROM ZSList WHERE ZSListKey = 1"));
    // Deleted behind the window's back: Refresh has to notice it, empty the grid and take the name
    // out of the title.
    db1.Execute("EXECUTE ZSListMaintain 'DELETE', '1'");
    session.answers.expect("This list no longer exists.");
    Click(window, "Refresh");
    EXPECT_EQ(window.findChild<TQORGridSQL*>("viewGridSQL")->GetRowCount(), 0);
    EXPECT_EQ(window.windowTitle(), "ZentraSOURCE");
    // The deleted list 1 must not stand first among the recent ones; the entry ends with the key
    // of the list made above.
    EXPECT_TRUE(TIniFile(GetReadWritePathUser() + "elinks.ini").ReadString("ZENTRASOURCE", "myzs0").endsWith('"' + list + '"'));

    const InNextDialog lists([&](QDialog& dialog) {
        ASSERT_TRUE(dialog.findChild<TQORGridSQL*>("lvLists")->SelectRow({"List Name"}, {"O'Hare \"plants\""}));
        // The row was picked while the list still existed, and it vanishes between the choice and
        // the click on Copy.
        db1.Execute("EXECUTE ZSListMaintain 'DELETE', " + list);
        session.answers.expect("This list no longer exists.");
        Click(dynamic_cast<TBForm&>(dialog), "Copy");
    });
    Click(window, "Manage Lists");
}

TEST_F(Prospects, AreWrittenToAndCalled) {
    // Notes what is opened under these three names, in order: the mail becomes opened[0], the
    // noted call opened[1].
    const Opened opened({"EMAIL", "HT02", "CT03"});
    {
        const InNextDialog lists([](QDialog& dialog) {
            shoot(dialog, "prospect_lists");
            Press(Qt::Key_F9);
        });
        // No record is given, so the dialog of lists comes up first and F9 takes the list that is
        // marked there.
        OpenScreen({.screen = "SO01"});
        QTest::qWait(0);
        EXPECT_SOON(OpenScreenWithID("SO01")->windowTitle().startsWith("ZentraSOURCE - "));
    }
    TBForm& window = *OpenScreenWithID("SO01");
    auto& list = *window.findChild<TQORGridSQL*>("viewGridSQL");
    ASSERT_GT(list.GetRowCount(), 1);
    Front(window);
    shoot(window, "prospects");
    EXPECT_FALSE(window.findChild<TQORSmoothMenu*>()->MenuItemByCaption("Send Email")->isEnabled());
    EXPECT_TRUE(window.findChild<TQORSmoothMenu*>()->MenuItemByCaption("Export")->isVisible());
    // Without a row number this ticks the whole column. Row 2 is then made the current one, for
    // the call below.
    list.SetCheckbox("Email ?", true);
    list.SetRow(2);
    Click(window, "Send Email");
    Press(Qt::Key_F9); // a call is noted
    ASSERT_EQ(opened.size(), 2);
    // Keys are joined with semicolons, so three ticked people make two of them.
    EXPECT_EQ(opened[0].record.count(';'), list.ColumnCheckCount("Email ?") - 1);
    // Reporting the first key as done clears the tick of row 1 alone: "0" and "1" read together
    // give "01".
    opened[0].added(opened[0].record.section(';', 0, 0)); // he has got it
    EXPECT_EQ(list.CellText("Email ?", 1) + list.CellText("Email ?", 2), "01");
    EXPECT_EQ(opened[1].detail, "HISTORY");
    // The history belongs to a contact in the context CT and otherwise to an order, so the column
    // to compare with depends on it.
    EXPECT_EQ(opened[1].owner, list.CellText(opened[1].context == "CT" ? "Contact Key" : "Order Key", 2));
    Q_EMIT window.findChild<TQORLabelContextBrowser*>()->jumpToContext(TQORContext::Contact, "00000012");
    EXPECT_EQ(opened.last().screen + opened.last().record, "CT0300000012");
}

// Whatever stands in a column that is chosen from a list can be asked for.
TEST_F(Prospects, CanBeAskedForByEachCodeThatRecordsHave) {
    // Serves the criteria that name no table: a column such as CM.X is looked up under CM, and the
    // alias behind the table name makes that prefix valid in the statement.
    const QHash<QString, QString> masters{
        {"CM", "CustomerMaster CM"}, {"DM", "DivisionMaster DM"}, {"CT", "ContactMaster CT"}, {"OM", "OrderMaster OM"}};
    const ResultSet items = db1.Query("SELECT ZSCriteriaKey, SearchTable, SearchColumn FROM ZSCriteria");
    QStringList asked;
    for (int row = 0; row < items.rowCount(); ++row) {
        const QString column = items.value(row, 2), table = items.value(row, 1);
        // The comparison with '' also drops NULL, so only codes that are really in use remain.
        const QStringList held = db1.Query(QString("SELECT DISTINCT %1 FROM %2 WHERE %1 <> ''")
                                               .arg(column, table.isEmpty() ? masters[column.section('.', 0, 0)] : table))
                                     .texts();
        const InNextDialog editor([&](QDialog& dialog) {
            auto& form = dynamic_cast<TBForm&>(dialog);
            auto& codes = dynamic_cast<TQORCombo&>(*form.fieldNamed(u"dfCombo"));
            // If the combo is hidden, the criterion has no codes to choose from and the loop runs
            // over an empty list.
            for (const QString& code : codes.isVisible() ? held : QStringList())
                EXPECT_GE(codes.IndexOfCode(code), 0) << column.toStdString() << ' ' << code.toStdString();
            codes.SetItemIndex(0);
            // One table serves all the editors, since each value is typed only where its field is
            // shown.
            for (const auto& [field, value] : {std::pair{u"dfSkill", "E02"},
                                               {u"dfIndustry", "0"},
                                               {u"dfDOT", "600280022"},
                                               {u"dfCompareValue1", "60601"},
                                               {u"dfCompareValue2", "60699"},
                                               {u"dfTitle", "Manager"},
                                               {u"dfText", "x"}})
                if (form.fieldNamed(field)->isVisible()) form.fieldNamed(field)->SetEditText(value);
            Click(form, "Save");
        });
        const auto criterion = EditProspectCriterion({.item = items.value(row, 0).toInt()});
        asked += criterion->description + ' ' + criterion->condition;
    }
    // One line for each row of the criteria table, in the order of the query. A criterion that is
    // added, renamed or given another condition has to be changed here too.
    EXPECT_EQ(asked.join('\n').toStdString(), R"(Skill Code BEGINS
Industry Code BEGINS
DOT Code BEGINS
Service Area EQUAL TO
Contact Last Name BEGINS
Postal Code BEGINS
Postal Code Range BETWEEN
Contact Event EQUAL TO
Contact Title CONTAINS
Contact Owner EQUAL TO
Division Level EQUAL TO
Division Branch EQUAL TO
Division Service User EQUAL TO
Division Sales User EQUAL TO
Division User Defined 1 CONTAINS
Division User Defined 2 CONTAINS
Division User Defined 3 CONTAINS
Division City BEGINS
Division State EQUAL TO
Division Name BEGINS
Order Client Job Title CONTAINS
Order Billing Code EQUAL TO
Order Position Title CONTAINS
Order WC Code EQUAL TO
Order Owner EQUAL TO
Order Job Description CONTAINS
Order PO Number CONTAINS
Customer Name CONTAINS
Customer Source EQUAL TO
Customer Source Comment CONTAINS
Customer Competitor Comment CONTAINS
Division Project Month EQUAL TO
Division Project Comment CONTAINS)");
}

/*
 * Stores a few resumes, history entries and biographies, searches them by full text, and follows
 * the found people through the results window. A search is first kept as a recent one, which gives
 * its key; running it fills a work table with the record keys found, and the window shows those
 * rows. Some tests call these steps directly, others type into the ZS01 dialog and read the ZS02
 * window. Further tests cover refused conditions, the library of kept searches, the way from an
 * entry to its record, and the rebuilding of the indexes after a text is changed.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/text_edit.h"
#include "controls/grid/grid.h"
#include "controls/widgets/side_menu.h"
#include "core/sql.h"
#include "matching/screens.h"
#include "matching/search_words.h"
#include "matching/text_search/search.h"
#include "screens/history/resume.h"
#include "screens/records/record_changes.h"
#include "screens/requests.h"
#include "support/demo.h"
#include "support/person.h"
#include "support/played_office.h"
#include "support/row_menu.h"
#include "support/statements.h"
#include "support/windows.h"
#include "terms/requests.h"

#include <QAction>
#include <QColorDialog>
#include <QGroupBox>
#include <QLabel>
#include <QTabBar>
#include <QTextEdit>

namespace {

// Three people get a resume and the fourth gets none, so that a test can give him the only entry
// or biography that matches.
class TextSearches : public testing::Test {
protected:
    TextSearches() {
        RegisterMatchingScreens();
        // Texts of the demo data would turn up as further hits, so they go before the new ones are
        // stored.
        db1.Execute("DELETE FROM Resume DELETE FROM Biography DELETE FROM ZentraSEARCHLibrary");
        // The sort ends with the key, so the order is fixed even for people of the same name.
        people = db1.Query("SELECT TOP 4 Employee_ID FROM EmployeeMaster WHERE Status = '1' ORDER BY Last_Name, "
                           "First_Name, Employee_ID")
                     .texts();
        StoreResume(people[0], "Tax accountant, wrote programs in C++ and C");
        StoreResume(people[1], "Cost accountant, tax and audit");
        StoreResume(people[2], "Programs in Java; the tax on forklifts, 401(k) plans at AT&T. O'Hare airport");
    }

    // Gives the key of the stored search, or an empty text if it was refused.
    static QString add(const TextSearch& search) { return AddUpdateRecentSearch(search); }
    // Sorted by key just as those() sorts, so the two lists can be compared directly.
    static QStringList hits(const QString& key) {
        return db1.Query("SELECT RecordKey FROM WORK_ZentraSearchResults WHERE SearchKey = " + QuotedStr(key) + " ORDER BY RecordKey")
            .texts();
    }
    // Turns places among the people into their keys: {0, 2} gives the first and the third.
    QStringList those(std::initializer_list<int> places) const {
        QStringList keys;
        for (const int place : places) keys += people[place];
        keys.sort();
        return keys;
    }
    // Asks for it as its user does, and gives the window with what was found.
    TBForm& find(const char* words, const QStringList& places = {"ckActiveResumes"}) {
        const InNextDialog ask([&](QDialog& dialog) {
            // Each box is set either way, so what an earlier search left ticked does not count.
            for (const char* box : {"ckActiveResumes", "ckBiography", "ckHistoryComments"})
                dialog.findChild<TQORCheckbox*>(box)->SetChecked(places.contains(box));
            QTest::keyClicks(QApplication::focusWidget(), words);
            Press(Qt::Key_Return);
        });
        OpenScreen({.screen = "ZS01"});
        // Throws because the fatal assertions of GoogleTest work only in functions that return
        // nothing, and this one owes its caller a window.
        if (!OpenScreenWithID("ZS02")) throw std::runtime_error("No results opened.");
        return *OpenScreenWithID("ZS02");
    }
    static TQORGridSQL& list(TBForm& window) { return *window.findChild<TQORGridSQL*>("viewGridSQL"); }
    static QTextEdit& text(TBForm& window) { return *window.findChild<QTextEdit*>("pdeResumeBIORTF"); }

    DemoSession session;
    QStringList people;
};

} // namespace

TEST_F(TextSearches, FindWhatWasMeant) {
    // The plain cases take + as a must and - as a must not: "tax" stands in all three resumes, and
    // "-audit" takes the second away. In the advanced ones "(401(k) OR audit) AND NOT java" first
    // allows the second and third, then drops the third for Java. Free text is content with either
    // word.
    const struct {
        const char* words;
        bool advanced, freeText;
        QStringList found;
    } cases[] = {{"+tax +accountant", false, false, those({0, 1})},
                 {"tax -audit", false, false, those({0, 2})},
                 {"\"cost accountant\" tax", false, false, those({1})},
                 {"C++", false, false, those({0})},
                 {"tax, c", false, false, those({0})},
                 {"java, forklifts", false, false, those({2})},
                 {"401(k) AT&T o'hare", false, false, those({2})},
                 {"forklift*", false, false, those({2})},
                 {"(401(k) OR audit) AND NOT java", true, false, those({1})},
                 {"tax accountant", true, false, those({0})}, // one phrase
                 {"java OR audit", true, false, those({1, 2})},
                 {"cost near audit", true, false, those({1})},
                 {"java audit", true, true, those({1, 2})}};
    for (const auto& test : cases) {
        // The key ties the two halves together: it is what gets executed, and the hits are read
        // back under it.
        const QString key = add({.words = test.words, .places = "/ACTRES/", .advanced = test.advanced, .freeText = test.freeText});
        EXPECT_TRUE(ExecuteSearch(key)) << test.words;
        EXPECT_EQ(hits(key), test.found) << test.words;
    }
    // Signs, brackets, operators and the closing star fall away, while C++ keeps its plus signs. A
    // quoted phrase stays one entry, even an excluded one.
    EXPECT_EQ(KeyWordsOf("(+tax AND -\"cost accountant\") or C++ forklift*"), (QStringList{"tax", "cost accountant", "C++", "forklift"}));
}

TEST_F(TextSearches, SayWhatIsWrongWithThem) {
    // Counted before and after, to show that a refused search is not kept among the recent ones.
    const QString before = db1.ExecuteCommand("SELECT COUNT(*) FROM ZentraSearchRecentSearches");
    // Nothing but an excluded word gives no word to look for, which brings another message than an
    // empty search.
    session.answers.expect("contains only ignored words");
    EXPECT_EQ(add({.words = "-audit", .places = "/ACTRES/"}), "");
    session.answers.expect("This search is not valid");
    EXPECT_EQ(add({.places = "/ACTRES/"}), "");
    EXPECT_EQ(db1.ExecuteCommand("SELECT COUNT(*) FROM ZentraSearchRecentSearches"), before);

    session.answers.expect("This search is not valid");
    EXPECT_FALSE(ExecuteSearch(add({.words = "tax AND", .places = "/ACTRES/", .advanced = true})));

    // The first Return is refused and the dialog stays open with its text, so typing goes on at
    // the end: "tax AND" becomes "tax AND java". That fits the third person alone.
    session.answers.expect("This search is not valid");
    const InNextDialog mend([](QDialog& dialog) {
        QTest::keyClicks(QApplication::focusWidget(), "tax AND");
        Press(Qt::Key_Return);
        ASSERT_TRUE(dialog.isVisible());
        QTest::keyClicks(QApplication::focusWidget(), " java");
        Press(Qt::Key_Return);
    });
    OpenScreen({.screen = "ZS01", .detail = "ADVANCED"});
    ASSERT_TRUE(OpenScreenWithID("ZS02"));
    EXPECT_EQ(list(*OpenScreenWithID("ZS02")).CellText("Employee ID", 1), people[2]);
    EXPECT_FALSE(db1.DoesTableRowExist("ZentraSearchRecentSearches", "PrettySearchText = 'tax AND'")) << "nobody wants it again";

    // "the" is an ignored word, which makes the strict condition fail. After the Yes the search
    // runs as free text, and that choice is stored with it, as the criteria read back by key show.
    const QString key = add({.words = "the AND java", .places = "/ACTRES/", .advanced = true});
    session.answers.expect("Would you like to run this as a Free Text search ?", Answer::Yes);
    EXPECT_TRUE(ExecuteSearch(key));
    EXPECT_TRUE(GetZentraSearchCriteria(key).freeText);
    EXPECT_EQ(hits(key), those({2}));
}

// Found, read, thinned out, written to, and taken over into the match of an order.
TEST_F(TextSearches, ShowPeopleToWorkWith) {
    // The address is needed at the end, where this person is the only one left to be mailed.
    db1.Execute("UPDATE EmployeeMaster SET InternetSMTPEmail = 'a@b.example' WHERE Employee_ID = " + QuotedStr(people[1]));
    const Opened mails({"EMAIL"});
    TBForm& window = find("tax");
    EXPECT_EQ(window.findChild<QLabel*>("lblCount")->text(), "\"tax\" found 3 matches");
    EXPECT_EQ(window.findChild<QTabBar*>("MainPager")->tabText(0), "Resume / BIO");
    Front(window);
    EXPECT_EQ(list(window).CellText("Employee ID"), people[0]);
    // The text may arrive after the row has been chosen, so it is waited for rather than read
    // once.
    EXPECT_SOON(text(window).toPlainText().startsWith("Tax accountant"));
    EXPECT_EQ(text(window).extraSelections().size(), 1);
    shoot(window, "text_search");
    // The first round accepts green from the menu of the list, the second picks red but cancels
    // from the menu of the text. done() takes 1 as accepted and 0 as rejected, so green must stay
    // both times.
    for (const bool picks : {true, false}) {
        const InNextDialog colour([picks](QDialog& picker) {
            dynamic_cast<QColorDialog&>(picker).setCurrentColor(picks ? Qt::green : Qt::red);
            picker.done(picks);
        });
        Choose(picks ? static_cast<QWidget&>(list(window).view()) : text(window), "KeyWord Highlight Color");
        EXPECT_EQ(text(window).extraSelections()[0].format.background().color(), QColor(Qt::green));
    }
    Front(window);

    Press(Qt::Key_F11); // from the first to the last
    EXPECT_EQ(list(window).GetRow(), 3);
    EXPECT_SOON(text(window).toPlainText().contains("forklifts"));
    // Takes away the third person, whose row F11 has just reached, so the count falls from 3 to 2.
    Click(window, "Delete Employee");
    EXPECT_EQ(window.findChild<QLabel*>("lblCount")->text(), "\"tax\" found 2 matches");

    // Everybody is ticked and then the first row is cleared, so deleting the unselected leaves
    // just the second person.
    list(window).SetCheckbox("Select", true);
    list(window).SetCellText("Select", "0", 1);
    Choose(list(window).view(), "Delete All Unselected");
    db1.Execute("UPDATE EmployeeMaster SET NickName = 'Zed' WHERE Employee_ID = " + QuotedStr(people[1]));
    // The nickname was changed by a plain statement, so the change has to be announced by hand
    // before the window can read the row again.
    recordChanges.Tell("EmployeeMaster", people[1]);
    EXPECT_SOON(list(window).CellText("NickName") == "Zed");
    EXPECT_EQ(list(window).ColumnCheckCount("Select"), 1); // who stays is still marked
    auto& mail = *window.findChild<TQORSmoothMenu*>()->MenuItemByCaption("Email All Selected");
    // Waited for only here; after the two menu choices below the button must follow at once.
    EXPECT_SOON(mail.isEnabled());
    Choose(list(window).view(), "Unselect Candidate");
    EXPECT_FALSE(mail.isEnabled());
    Choose(list(window).view(), "Select Candidate");
    EXPECT_TRUE(mail.isEnabled());
    Click(window, "Email All Selected");
    ASSERT_EQ(mails.size(), 1);
    EXPECT_EQ(mails[0].record, people[1]);
    EXPECT_EQ(mails[0].detail, "a@b.example");

    // The order must not have a match yet, or the count below would include people of an older
    // one. The inner query leaves out NULL because NOT IN gives no row at all once a NULL is in
    // the list.
    const QString order = db1.ExecuteCommand("SELECT MAX(Order_ID) FROM OrderMaster WHERE Order_ID NOT IN (SELECT OrderKey "
                                             "FROM ZentraMATCHSearches WHERE OrderKey IS NOT NULL)"),
                  search = db1.ExecuteCommand("SELECT MAX(SearchKey) FROM WORK_ZentraSearchResults");
    // Takes over all that the search still holds. Two of the three people found were removed in
    // the window, so one detail row is expected.
    Request(SeedMatch{.order = order, .title = "tax", .search = search, .all = true});
    EXPECT_EQ(db1.ExecuteCommand("SELECT COUNT(*) FROM ZMDetail D INNER JOIN ZentraMATCHSearches M ON M.ZentraMATCHKey "
                                 "= D.ZentraMATCHKey WHERE M.OrderKey = " +
                                 QuotedStr(order)),
              "1");
    // Opening by the key of a search shows its kept rows and does not search afresh, which would
    // bring the removed people back.
    OpenScreen({.screen = "ZS02", .record = search}); // from the recent ones: who was removed stays away
    EXPECT_EQ(hits(search), QStringList{people[1]});
    // Closing the window deletes its rows from the work table, so anything that needs them must
    // come before.
    window.close();
    EXPECT_EQ(hits(search), QStringList());
}

TEST_F(TextSearches, ReadEntriesAndAreKeptInTheLibrary) {
    // This person has no resume, so only the comment can lead to him.
    db1.Execute(QString("INSERT INTO History (History_ID, Employee_ID, Event, Actual_DateTime, Comment) VALUES "
                        "('H9999999', %1, 'CL', GETDATE(), 'Asked about zeppelins')")
                    .arg(QuotedStr(people[3])));
    TBForm& window = find("zeppelins", {"ckActiveResumes", "ckHistoryComments"});
    // With history comments among the places the first tab is the summary, not the resume.
    EXPECT_EQ(window.findChild<QTabBar*>("MainPager")->tabText(0), "Summary");
    EXPECT_SOON(text(window).toPlainText().contains("Asked about zeppelins"));
    EXPECT_EQ(text(window).extraSelections().size(), 1);
    shoot(window, "text_search_entries");

    // Read while the window is open, because the rows of the search go when it closes.
    const QString key = db1.ExecuteCommand("SELECT MAX(SearchKey) FROM WORK_ZentraSearchResults");
    const QString library = AddUpdateSearchLibrary(GetZentraSearchCriteria(key), "Airships");
    window.close();
    OpenScreen({.screen = "ZS03"});
    TBForm& kept = *OpenScreenWithID("ZS03");
    EXPECT_EQ(list(kept).CellText("Description"), "Airships");
    Front(kept);
    Press(Qt::Key_F9);
    ASSERT_TRUE(OpenScreenWithID("ZS02"));
    EXPECT_EQ(list(*OpenScreenWithID("ZS02")).GetRowCount(), 1);
    // The search knows the library entry made from it; that link decides which command the menu
    // offers below.
    EXPECT_EQ(GetZentraSearchCriteria(key).library, library);
    // Opens the Search submenu, notes whether a command of exactly this text is there and enabled,
    // and leaves with Escape so that nothing is run.
    const auto offers = [&](const QString& command) {
        bool isOffered = false;
        InMenuOf(list(*OpenScreenWithID("ZS02")).view(), "Search", [&](QMenu& menu, const QAction* search) {
            for (const QAction* action : search->menu()->actions()) isOffered |= action->isEnabled() && action->text() == command;
            QTest::keyClick(&menu, Qt::Key_Escape);
        });
        return isOffered;
    };
    EXPECT_TRUE(offers("Update This Search in Library"));
    // The search still carries the key of its entry, but the entry is gone, so the menu has to
    // look in the table and offer to add it.
    db1.Execute("DELETE FROM ZentraSEARCHLibrary");
    EXPECT_TRUE(offers("Add This Search to Library")) << "nothing there could be updated";
}

// An entry is about whatever it names last.
TEST_F(TextSearches, LeadToWhatAnEntryIsAbout) {
    const QString ofDivision = "Customer_ID, Division_ID", itsKeys = "'00000004', '00000007'";
    // Each case gives the columns to fill in the entry, their values, and the screen and record
    // that must open. With customer, division and contact filled it is the contact, 00000012 in
    // CT03; with the customer alone it is CM02.
    const struct {
        QString columns, keys;
        const char *screen, *record;
    } entries[] = {{"Customer_ID", "'00000004'", "CM02", "00000004"},
                   {ofDivision, itsKeys, "DV02", "00000007"},
                   {ofDivision + ", Contact_ID", itsKeys + ", '00000012'", "CT03", "00000012"},
                   {ofDivision + ", Order_ID", itsKeys + ", '00000002'", "OM01", "00000002"},
                   {"Order_ID", "'00000005'", "OM08", "00000005"},
                   {"Order_ID, Assignment_ID", "'00000002', '00000001'", "OA02", "00000001"},
                   {"Employee_ID", "'00000001'", "EM01", "00000001"}};
    QStringList screens;
    for (const auto& entry : entries) {
        screens += entry.screen;
        // The screen name goes into both the key and the comment, as in 'HCM02' and 'zeppelin
        // CM02', which keeps the keys distinct and lets the loop below find the row by its
        // summary.
        db1.Execute(QString("INSERT INTO History (History_ID, Event, Actual_DateTime, Comment, %1) VALUES ('H%2', 'GC', GETDATE(), "
                            "'zeppelin %2', %3)")
                        .arg(entry.columns, entry.screen, entry.keys));
    }
    const Opened masters(screens);
    TBForm& window = find("zeppelin", {"ckHistoryComments"});
    EXPECT_EQ(list(window).GetRowCount(), int(screens.size()));
    for (const auto& entry : entries) {
        // The same button is clicked for every row; where it leads depends on the keys of the
        // entry.
        ASSERT_TRUE(list(window).SelectRow({"Summary"}, {QString("zeppelin ") + entry.screen}));
        Click(window, "Employee Master");
        EXPECT_EQ(masters.last().screen + ' ' + masters.last().record, QString(entry.screen) + ' ' + entry.record);
    }
}

// What a text tells can be corrected at once; the window waits for it.
TEST_F(TextSearches, ChangeABiography) {
    db1.Execute("INSERT INTO Biography (Employee_ID) VALUES (" + QuotedStr(people[3]) + ')');
    StoreBiography(people[3], "Steers zeppelins");
    // Editing needs this right, and the played office stands in for Word, so the test itself
    // decides when the text is finished.
    User.MSWordAccessOK = true;
    PlayedOffice office;
    // Picks from the logged statements since a mark only those that start an index job, in the
    // order they ran.
    const auto indexed = [](const QString& since) { return statementsSince(since).filter("_START_JOB").join(", "); };
    // All three indexes are started before the search, although only biographies are asked for.
    Configure(Key::RebuildFullTextIndexes, "2"); // before each search
    QString before = logMark();
    TBForm& window = find("zeppelins", {"ckBiography"});
    EXPECT_EQ(indexed(before), "EXECUTE HISTORY_START_JOB, EXECUTE RESUME_START_JOB, EXECUTE BIOGRAPHY_START_JOB");
    // From here on only the index of the changed text may be started. The mark is set anew so that
    // the three jobs above are not counted again.
    Configure(Key::RebuildFullTextIndexes, "1"); // after each change
    before = logMark();
    Choose(list(window).view(), "Edit Biography");
    // While the text is open in Word the list is locked and closing the window is refused with a
    // message, so the window is still there to take the text back.
    EXPECT_FALSE(list(window).isEnabled());
    session.answers.expect("Please complete working on the text currently open in Word");
    window.close();
    office.TypeAndClose("Steers O'Hara's zeppelins and balloons");
    EXPECT_SOON(list(window).isEnabled());
    EXPECT_TRUE(text(window).toPlainText().contains("balloons"));
    EXPECT_EQ(indexed(before), "EXECUTE BIOGRAPHY_START_JOB");
    // Asks the full-text index itself, so this holds only if the job has really taken in the new
    // word.
    EXPECT_EQ(db1.ExecuteCommand("SELECT COUNT(*) FROM Biography WHERE CONTAINS(BIO_Text, 'balloons')"), "1");
}

TEST_F(TextSearches, AskForAConditionWithoutTheMouse) {
    {
        const InNextDialog ask([&](QDialog& dialog) {
            // The digits are the ticks of the three boxes in the order read below. Selecting comes
            // again at the end so that the search covers all places.
            for (const auto& [offer, ticked] : {std::pair{"Select &All", "111"}, {"&Unselect All", "000"}, {"Select &All", "111"}}) {
                // The commands are triggered on the group box itself, without opening its menu;
                // their text has to match with its ampersand.
                for (const auto* group : dialog.findChildren<QGroupBox*>())
                    for (QAction* each : group->actions())
                        if (each->text() == offer) each->trigger();
                QString boxes;
                for (const char* box : {"ckActiveResumes", "ckBiography", "ckHistoryComments"})
                    boxes += shown(dynamic_cast<TBForm&>(dialog), box);
                EXPECT_EQ(boxes, ticked) << offer;
            }
            // Alt+A goes to the option and Space sets it; after that the focus must be in the
            // larger text field, where the condition is typed.
            Press(Qt::Key_A, Qt::AltModifier); // advanced
            Press(Qt::Key_Space);
            EXPECT_TRUE(QApplication::focusWidget()->inherits("QPlainTextEdit"));
            QTest::keyClicks(QApplication::focusWidget(), "java OR audit");
            shoot(dialog, "text_search_criteria");
            Press(Qt::Key_Return);
        });
        OpenScreen({.screen = "ZS01"});
    }
    ASSERT_TRUE(OpenScreenWithID("ZS02"));
    // "audit" stands in the second resume and "Java" in the third, which makes two rows.
    EXPECT_EQ(list(*OpenScreenWithID("ZS02")).GetRowCount(), 2);
}

/*
 * Exercises the report explorer, the running, previewing and printing of reports, the choice of a
 * usual printer and the dBASE tables of extracts, by working the real windows against demo data.
 * Most tests change rows through db1, then open the explorer or call RunReport, and read the
 * outcome from the form that g_wq names as current. Handlers for dialogs and the messages in
 * session.answers have to be set up before the action that brings them up. A preview must be
 * closed before the next one is examined, which pagesOfPreview does. Many tests store a small
 * layout as report 7, T1, to match what reportWith describes.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/date_range.h"
#include "controls/widgets/hover_label.h"
#include "core/dates.h"
#include "platform/office/office.h"
#include "platform/pages/page_document.h"
#include "platform/pages/page_output.h"
#include "platform/pages/page_preview.h"
#include "platform/rich_text/rich_text.h"
#include "printing/reports/extract_table.h"
#include "printing/reports/favorites.h"
#include "printing/reports/parameters.h"
#include "printing/reports/report_list.h"
#include "printing/reports/run_report.h"
#include "printing/screens.h"
#include "screens/session/security.h"
#include "support/demo.h"
#include "support/files.h"
#include "support/own_programs.h"
#include "support/person.h"
#include "support/print_server.h"
#include "support/row_menu.h"

#include <QAction>
#include <QFile>
#include <QLabel>
#include <QLineEdit>
#include <QListWidget>
#include <QPrintDialog>
#include <QPrinter>
#include <QPushButton>
#include <QSplitter>
#include <QStatusBar>
#include <QTabWidget>
#include <QTemporaryDir>

namespace {

// Registers the screens before opening one of them, then takes the form that became current.
// Waiting for activation matters because several tests type into QApplication::focusWidget(),
// which is null as long as no window of the program is active. A window that stays inactive is
// reported, but the test goes on.
TBForm& explorer() {
    RegisterPrintingScreens();
    OpenScreen({.screen = "REPORTER"});
    TBForm& window = *g_wq.CurrentForm();
    window.activateWindow();
    EXPECT_TRUE(QTest::qWaitForWindowActive(&window));
    return window;
}

// The tree is itself a page of the tab widget, so making it current brings it to the front, where
// it can take focus and keys. Because of this side effect, a check of which page the window chose
// by itself has to come before this call.
ReportTree& treeOf(TBForm& window, const char* name) {
    auto& tree = dynamic_cast<ReportTree&>(*window.findChild<QTreeWidget*>(name));
    window.findChild<QTabWidget*>()->setCurrentWidget(&tree);
    return tree;
}

// Gives the page count of the current preview and closes it, so that the form below is current
// again for the next run. A form without a PagePreview gives -1, which differs from a report that
// ran and found nothing, with 0 pages. Text is optional and stays untouched when there are no
// pages to read.
int pagesOfPreview(const char* title, QString* text = nullptr) {
    TBForm& preview = *g_wq.CurrentForm();
    EXPECT_EQ(preview.windowTitle(), title);
    const auto* pages = preview.findChild<PagePreview*>();
    const int count = pages ? pages->document()->pageCount() : -1;
    if (const QTemporaryDir folder; text && pages) {
        // The words are read back from a PDF written for the purpose, so they are what the paper
        // would show. simplified() turns line breaks and runs of blanks into single blanks, which
        // lets callers search for phrases such as "none 12" whatever the layout. It has to happen
        // before the close below, while the document is in use.
        EXPECT_TRUE(writePdf(*pages->document(), folder.filePath("a.pdf"), title));
        *text = plainText(readRichTextFile(folder.filePath("a.pdf")).content).simplified();
    }
    shoot(preview, title);
    preview.close();
    return count;
}

// Favorites have one in the whole list.
bool hasStar(TBForm& window) {
    // QIcon has no comparison of its own, so both icons are drawn at 16 pixels and compared as
    // images. Only the first node of report 2 is looked at, the report that KeepsFavorites adds
    // and removes.
    const auto& all = dynamic_cast<const ReportTree&>(*window.findChild<QTreeWidget*>("ReportTreeView"));
    return all.nodesOf(2).first()->icon(0).pixmap(16).toImage() == reportIcon("favorite").pixmap(16).toImage();
}

// The id and number have to match the CFG_Reports row that a test inserts, and the title is what
// pagesOfPreview("Test") expects to see. No row is written here, so a test that wants a layout
// found must insert it itself.
TReportData reportWith(std::vector<TReportParameterData> parameters) {
    return {.id = 7, .number = "T1", .title = "Test", .parameters = std::move(parameters)};
}

} // namespace

// Chosen in the tree, asked for its parameters, looked at; criteria narrow what is printed.
TEST(Reporter, ShowsAReportWithItsParameters) {
    DemoSession session;
    // Group 901 holds no report and 900 holds only 901. Leaving out 901 makes 900 empty as well,
    // so both have to go for the loop below to find children in every folder.
    db1.Execute("INSERT INTO CFG_REPORT_GROUP (Group_ID, Parent_Group_ID, Description) VALUES (900, NULL, 'Old'), (901, 900, 'Older')");
    TBForm& window = explorer();
    ReportTree& tree = treeOf(window, "ReportTreeView");
    for (const QTreeWidgetItem* folder : tree.all(ReportTree::FolderItem))
        EXPECT_GT(folder->childCount(), 0) << folder->text(0).toStdString();
    tree.setCurrentItem(tree.nodesOf(50001).value(0));
    const QDate today = QDate::currentDate();
    // A wide range gives the baseline that later runs are measured against. It needs more than one
    // page, since the run for one branch must come out above 0 and still below it.
    window.findChild<TDateRange*>()->SetRange(today.addDays(-300), today);
    shoot(window, "reporter");
    QTest::keyClick(&tree, Qt::Key_F9);
    const int all = pagesOfPreview("Assignments in Detail");
    EXPECT_GT(all, 1);

    auto* customer = window.findChild<TQORPanel*>("pdCustomer");
    // Positions are compared in window coordinates, as the two fields need not share a parent.
    // Equal points would mean that one field lies on top of the other.
    EXPECT_NE(customer->mapTo(&window, QPoint()), window.findChild<TQORCombo*>("pdBranch_ID")->mapTo(&window, QPoint()));
    Front(window);
    customer->FocusEdit();
    // One digit is enough: the paper has to name customer 00000001, so the run must complete the
    // entry even though the field was not left before F9.
    QTest::keyClicks(QApplication::focusWidget(), "1"); // and he stays there
    Press(Qt::Key_F9);
    QString his;
    EXPECT_LT(pagesOfPreview("Assignments in Detail", &his), all);
    EXPECT_TRUE(his.contains("Customer: 00000001 Lakeshore Distribution")) << his.left(200).toStdString();
    // Without this the customer would go on narrowing the branch runs, and their counts would say
    // nothing about the branch.
    customer->Clear();

    window.findChild<TQORCombo*>("pdBranch_ID")->SetItemIndex(1);
    QString whole, customers;
    QTest::keyClick(&tree, Qt::Key_F9);
    const int ofBranch = pagesOfPreview("Assignments in Detail", &whole);
    EXPECT_GT(ofBranch, 0);
    EXPECT_LT(ofBranch, all);
    EXPECT_TRUE(whole.contains("Branch: " + window.findChild<TQORCombo*>("pdBranch_ID")->GetEditText())) << whole.left(200).toStdString();
    // The branch stays chosen, so this run differs from the one in whole by the suppressed details
    // alone. "Employee Position" serves as the sign of a detail line.
    window.findChild<TQORCheckbox*>("cbSuppressDetails")->SetEditText("1");
    QTest::keyClick(&tree, Qt::Key_F9);
    pagesOfPreview("Assignments in Detail", &customers);
    EXPECT_TRUE(whole.contains("Employee Position") && !customers.contains("Employee Position")) << customers.left(200).toStdString();

    // All branches are those that he may see.
    db1.Execute("DELETE FROM PHYSICAL_SS_BRANCH_PRIVILEGE WHERE UserKey = 'demo' "
                "UPDATE QORSysConfig SET ValueString = 'ALL' WHERE ConfigKey = 'Security\\BranchFilter'");
    // The explorer was opened before the rights were changed, so the run has to heed them as they
    // are now. Index 0 then covers fewer branches than it did in the first run.
    window.findChild<TQORCombo*>("pdBranch_ID")->SetItemIndex(0);
    QTest::keyClick(&tree, Qt::Key_F9);
    EXPECT_LT(pagesOfPreview("Assignments in Detail"), all);
}

// Until a key is pressed.
TEST(Reporter, TellsDetailsOfAReport) {
    DemoSession session;
    // Report 3 gets both optional facts and report 2 gets neither, so the popup is seen once with
    // its full set of labels and once with the fewest.
    db1.Execute("UPDATE CFG_Reports SET Data_Used = 'Time slips', Sorted_By = 'Customer' WHERE Report_ID = 3 "
                "UPDATE CFG_Reports SET Data_Used = NULL, Sorted_By = NULL WHERE Report_ID = 2");
    TBForm& window = explorer();
    ReportTree& tree = treeOf(window, "ReportTreeView");
    tree.setCurrentItem(tree.nodesOf(3).value(0));
    Q_EMIT window.findChild<TQORHoverLabel*>("DetailLinkLabel")->clicked();
    QWidget* details = QApplication::activePopupWidget();
    // An assertion that ends the test, because the lines after it use the popup.
    ASSERT_TRUE(details);
    QStringList texts;
    for (const QLabel* label : details->findChildren<QLabel*>()) texts += label->text();
    EXPECT_EQ(texts.join(u'|'), "Details|Hours and sales of a period, customer by customer|Data Used|Time slips|Sorted By|Customer");
    QTest::keyClick(details, Qt::Key_Escape);
    EXPECT_FALSE(QApplication::activePopupWidget());

    tree.setCurrentItem(tree.nodesOf(2).value(0)); // of which less is known
    Q_EMIT window.findChild<TQORHoverLabel*>("DetailLinkLabel")->clicked();
    // Facts that are NULL leave out their caption too. Six labels for report 3 become two here,
    // the heading and the description.
    EXPECT_EQ(QApplication::activePopupWidget()->findChildren<QLabel*>().size(), 2);
    QTest::mouseClick(QApplication::activePopupWidget(), Qt::LeftButton);
    EXPECT_FALSE(QApplication::activePopupWidget());
    // Third way of closing: after Escape and a click on the popup itself, its button has to do it
    // as well.
    Q_EMIT window.findChild<TQORHoverLabel*>("DetailLinkLabel")->clicked();
    QApplication::activePopupWidget()->findChild<QPushButton*>()->click();
    EXPECT_FALSE(QApplication::activePopupWidget());
}

// The database may have something to say before a report runs, or refuse it.
TEST(Reporter, AsksTheDatabaseFirst) {
    DemoSession session;
    const QByteArray paper = "paper T1 Test\n  text\n    | Hello\n";
    db1.ExecuteWith("INSERT INTO CFG_Reports (Report_ID, Report_Number, File_Data) VALUES (7, 'T1', ?)", {{paper, true}});
    for (const char* answer : {"IIt takes a while.", "WSome hours are missing.", "FClose the month first.", ""}) {
        // Dropped in each round so that the next answer can be defined under the same name; in the
        // last round it simply stays away. Drop and create are separate calls because T-SQL wants
        // CREATE PROCEDURE at the start of its batch.
        Define("DROP PROCEDURE RP_PRECHECK");
        if (*answer) Define(QString("CREATE PROCEDURE RP_PRECHECK @Report varchar(20) AS SELECT '%1'").arg(answer).toUtf8().constData());
        // Skips the letter: for "WSome hours are missing." the user is to read "Some hours are
        // missing."
        if (*answer) session.answers.expect(answer + 1);
        if (*answer == 'F') {
            EXPECT_THROW(RunReport(reportWith({}), {}), EAbort);
        } else {
            RunReport(reportWith({}), {});
            EXPECT_EQ(pagesOfPreview("Test"), 1);
        }
    }
}

// A preview offers the file only to those who may take reports out of the house.
TEST(Reporter, ExportsWithTheRightToIt) {
    DemoSession session;
    db1.ExecuteWith("INSERT INTO CFG_Reports (Report_ID, Report_Number, File_Data) VALUES (7, 'T1', ?)",
                    {{"paper T1 Test\n  text\n    | Hello\n", true}});
    const QTemporaryDir folder;
    // Plays through one access level and tells whether a file came out. The level is written,
    // taken over by the security manager, and only then is a preview opened, since the Export
    // action is there or not according to it. Printing at once is tried on the way, because its
    // dialog can lead to a file too.
    const auto exported = [&](int level) {
        db1.Execute(QString("UPDATE SecurityGroupObject SET AccessLevel = %1 WHERE Object_ID = 'ExportReport'").arg(level));
        QORSecurityManager.Initialize();
        RunReport(reportWith({}), {});
        TBForm& preview = *g_wq.CurrentForm();
        QAction* item = nullptr;
        for (QAction* action : preview.findChildren<QAction*>())
            if (action->text() == "Export") item = action;
        // One name per level, 1.pdf and 3.pdf, so that a file left by the first call cannot count
        // for the second.
        const QString name = folder.filePath(QString("%1.pdf").arg(level));
        {
            // No printer exists here. With the right to export, the dialog still appears, as a
            // file can be chosen in it, and is turned down. Without the right nothing is left to
            // choose, so a message comes instead and a dialog handler would wait in vain. The
            // optional allows either case, and the block ends the handler before the next one is
            // set up.
            std::optional<InNextDialog> choose; // a printer, or a file
            if (item)
                choose.emplace([](QDialog& dialog) { dialog.reject(); });
            else
                session.answers.expect("No printer is set up");
            RunReport(reportWith({}), {.printsAtOnce = true});
        }
        if (item) {
            const InNextDialog choose([&](QDialog& dialog) {
                // fileNameEdit is the name that Qt's own file dialog gives to its entry line.
                dialog.findChild<QLineEdit*>("fileNameEdit")->setText(name);
                dialog.accept();
            });
            item->trigger();
        }
        preview.close();
        return QFile::exists(name);
    };
    EXPECT_TRUE(exported(1));
    EXPECT_FALSE(exported(3));
}

// Goes through the print dialog twice, with a server that takes the job and one that refuses it.
// Printer and dialog handler live for one round, so the second round meets only the refusing
// server.
TEST(Reporter, PrintsWhereTheUserWants) {
    DemoSession session;
    db1.ExecuteWith("INSERT INTO CFG_Reports (Report_ID, Report_Number, File_Data) VALUES (7, 'T1', ?)",
                    {{"paper T1 Test\n  text\n    | Hello\n", true}});
    for (const auto jobs : {PrintServer::Taken, PrintServer::Refused}) {
        const PrintServer printer("Desk", jobs);
        const InNextDialog choose([](QDialog& dialog) {
            // The title of the report has to reach the printer as the name of the job, which is
            // what a user sees in the queue.
            EXPECT_EQ(dynamic_cast<QPrintDialog&>(dialog).printer()->docName(), "Test");
            dialog.accept();
        });
        // Only a refusal has something to say. The message must be awaited before the run, because
        // it comes up during it.
        if (jobs == PrintServer::Refused) session.answers.expect("The report could not be printed.");
        RunReport(reportWith({}), {.printsAtOnce = true});
        // Printing at once leaves no preview behind, neither after success nor after a refusal.
        EXPECT_FALSE(g_wq.CurrentForm());
    }
}

// The one that is used now is marked, and the dialog stays while the computer refuses another.
TEST(Printers, TheUsualOneIsPickedFromAList) {
    Session session;
    const PrintServer server("Desk");
    const OwnPrograms folder;
    // Writes an lpoptions program of the test's own, which notes its arguments in the file asked
    // and ends with the given exit code. The single > replaces the note with each call, so only
    // the last call can be read afterwards.
    const auto computer = [&](const QByteArray& answer) {
        folder.Add("lpoptions", "echo $* > '" + folder.path().toUtf8() + "/asked'\nexit " + answer);
    };
    // Runs while OpenScreen shows the dialog, so it has to be in place before that call.
    const InNextDialog list([&](QDialog& dialog) {
        auto& printers = *dialog.findChild<QListWidget*>("lbxPrinters");
        EXPECT_EQ(printers.count(), 1);
        EXPECT_EQ(printers.currentItem() ? printers.currentItem()->text() : "none", "Desk");
        printers.setCurrentRow(0);
        // Exit code 1 plays the computer that refuses: a message comes and the dialog stays open.
        // With 0, further down, a double click on the same row succeeds and closes it.
        computer("1");
        session.answers.expect("could not be made the default");
        QTest::keyClick(&dialog, Qt::Key_F9);
        EXPECT_TRUE(dialog.isVisible());
        computer("0");
        Q_EMIT printers.itemDoubleClicked(printers.item(0));
        EXPECT_FALSE(dialog.isVisible());
    });
    RegisterPrintingScreens();
    OpenScreen({.screen = "PRINTERS"});
    // lpoptions -d is how CUPS sets the default printer, so the note must hold exactly that option
    // and the name from the list.
    QFile asked(folder.filePath("asked"));
    EXPECT_TRUE(asked.open(QIODevice::ReadOnly) && asked.readAll() == "-d Desk\n");
}

// Follows one favorite from being added into a new folder, through a reopened explorer, to its
// removal, and then renames the folder that is left. A row of user BOB is there from the start to
// show that another user's favorites are not touched.
TEST(Reporter, KeepsFavorites) {
    DemoSession session;
    TBForm& window = explorer();
    const char* others = "SELECT COUNT(*) FROM CFG_REPORT_FAVORITE_MEMBERS WHERE User_ID = 'BOB'";
    db1.Execute("INSERT INTO CFG_REPORT_FAVORITE_MEMBERS (User_ID, Report_ID) SELECT 'BOB', MIN(Report_ID) FROM CFG_Reports");
    ReportTree& tree = treeOf(window, "ReportTreeView");
    tree.setCurrentItem(tree.nodesOf(2).value(0));
    tree.setFocus();
    {
        const InNextDialog choose([](QDialog& dialog) {
            shoot(dialog, "add favorite");
            {
                // The dialog for the name opens on top of the one for the favorite, so its handler
                // is set up inside the outer handler. The inner block ends it before OK is pressed
                // in the outer dialog.
                const InNextDialog name([](QDialog& folder) {
                    QTest::keyClicks(QApplication::focusWidget(), "Mondays");
                    ClickButton(folder, "btnOK");
                });
                ClickButton(dialog, "btnNewFolder");
            }
            ClickButton(dialog, "btnOK");
        });
        QTest::keyClick(&tree, Qt::Key_Insert);
    }
    EXPECT_TRUE(hasStar(window));
    // Closed and opened anew, so that the star and the folder seen next come from what was stored
    // and not from the old window.
    window.close();

    TBForm& again = explorer();
    Front(again);
    // Has to be checked before treeOf is called for the favorites, which would bring this page to
    // the front itself.
    EXPECT_TRUE(again.findChild<QTreeWidget*>("MyFavoritesTree")->isVisible()) << "what is looked for most comes first";
    EXPECT_TRUE(hasStar(again));
    ReportTree& favorites = treeOf(again, "MyFavoritesTree");
    ASSERT_EQ(favorites.nodesOf(2).size(), 1);
    QTreeWidgetItem* kept = favorites.nodesOf(2).first();
    EXPECT_EQ(kept->parent()->text(0), "Mondays");
    // The favorite lies two levels deep, Favorite Reports and then Mondays, and both have to be
    // open for it to be seen.
    EXPECT_TRUE(kept->parent()->isExpanded() && kept->parent()->parent()->isExpanded());
    EXPECT_EQ(kept->parent()->parent()->text(0), "Favorite Reports");
    // The folder is tried first, while the report is still in it. If Delete worked on folders, the
    // favorite would be lost along with Mondays and the steps below would have nothing to work on.
    favorites.setCurrentItem(kept->parent());
    favorites.setFocus();
    QTest::keyClick(&favorites, Qt::Key_Delete); // a folder goes by the menu only
    favorites.setCurrentItem(kept);
    QTest::keyClick(&favorites, Qt::Key_Delete);
    EXPECT_FALSE(hasStar(again));
    EXPECT_EQ(db1.ExecuteCommand("SELECT COUNT(*) FROM CFG_REPORT_FAVORITE_MEMBERS WHERE User_ID = 'demo'"), "0");
    EXPECT_EQ(db1.ExecuteCommand(others), "1");
    // Removing the last report from Mondays leaves the folder in place, as the dialog opened next
    // also shows.
    EXPECT_EQ(db1.ExecuteCommand("SELECT COUNT(*) FROM CFG_REPORT_GROUP_FAVORITES"), "2");

    ReportTree& reports = treeOf(again, "ReportTreeView");
    reports.setCurrentItem(reports.nodesOf(2).value(0));
    reports.setFocus();
    const InNextDialog chosenBefore([](QDialog& dialog) {
        // The folder used last is offered again, even though it is empty by now. Closing the
        // dialog adds nothing.
        EXPECT_EQ(dialog.findChild<QTreeWidget*>("FavTree")->currentItem()->text(0), "Mondays");
        dialog.close();
    });
    QTest::keyClick(&reports, Qt::Key_Insert);

    ReportTree& renamed = treeOf(again, "MyFavoritesTree");
    QTreeWidgetItem* folder = renamed.all(ReportTree::FolderItem).last();
    renamed.setCurrentItem(folder);
    // A blank is no name, so typing it leaves Mondays as it was; Tuesdays then replaces the whole
    // old name and is not appended to it. Tree and table are compared after each entry.
    for (const auto& [typed, name] : {std::pair{" ", "Mondays"}, {"Tuesdays", "Tuesdays"}}) {
        Choose(renamed, "Rename");
        auto* edit = renamed.findChild<QLineEdit*>();
        ASSERT_TRUE(edit);
        QTest::keyClicks(edit, typed);
        QTest::keyClick(edit, Qt::Key_Return);
        // Qt removes the editor of an item only once events are processed. Without the wait, the
        // next round could find the old line edit and type into that.
        EXPECT_TRUE(QTest::qWaitFor([&] { return !renamed.findChild<QLineEdit*>(); }));
        EXPECT_EQ(folder->text(0), name);
        EXPECT_TRUE(db1.DoesTableRowExist("CFG_REPORT_GROUP_FAVORITES", QString("Description = '%1'").arg(name)));
    }
    QTest::mouseDClick(renamed.viewport(), Qt::LeftButton, {}, renamed.visualItemRect(folder).center());
    EXPECT_FALSE(renamed.findChild<QLineEdit*>()) << "it opens or closes";
}

// Searches with F3, goes to the single hit, and opens the search once more to see that its result
// was kept. The handler holds the checks on the dialog; what follows F3 runs after btnGo has
// closed it.
TEST(Reporter, FindsAReportAndGoesThere) {
    DemoSession session;
    TBForm& window = explorer();
    const InNextDialog find([](QDialog& dialog) {
        QTest::keyClicks(QApplication::focusWidget(), "tc1");
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
        EXPECT_EQ(dialog.findChild<QTreeWidget*>()->topLevelItemCount(), 1);
        EXPECT_EQ(dialog.findChild<QStatusBar*>()->currentMessage(), "1 Reports Found");
        shoot(dialog, "find report");
        Q_EMIT dialog.findChild<TQORHoverLabel*>("DetailLinkLabel")->clicked();
        ASSERT_TRUE(QApplication::activePopupWidget());
        QTest::keyClick(QApplication::activePopupWidget(), Qt::Key_Escape);
        ClickButton(dialog, "btnGo");
    });
    QTest::keyClick(&window, Qt::Key_F3);
    // The cast gives null if the page in front is not a tree of reports, so the assertion also
    // covers landing on a wrong page.
    const auto* tree = dynamic_cast<ReportTree*>(window.findChild<QTabWidget*>()->currentWidget());
    ASSERT_TRUE(tree);
    EXPECT_EQ(tree->currentItem()->text(0), "Hours by Customer");

    const InNextDialog again([](QDialog& dialog) {
        EXPECT_EQ(dialog.findChild<QTreeWidget*>()->topLevelItemCount(), 1) << "as it was left";
        dialog.close();
    });
    QTest::keyClick(&window, Qt::Key_F3);
}

// An administrator looks up the numbers of all reports, by whose they are.
TEST(Reporter, ListsEveryReport) {
    DemoSession session;
    // The new numbers lie on both sides of the two borders: system reports end at 49999, custom
    // ones run from 50000 to 99999, and those of users begin at 100000. A border off by one would
    // change one of the ranges below.
    db1.Execute("INSERT INTO CFG_Reports (Report_ID, Title) VALUES (49999, 'S'), (50000, 'C'), (99999, 'C'), (100000, 'U')");
    const InNextDialog list([](QDialog& dialog) {
        const auto& reports = *dialog.findChild<QTreeWidget*>("ReportListView");
        const auto& form = dynamic_cast<const TBForm&>(dialog);
        // First and last row stand for the whole list. This works only while rows are in numeric
        // order; sorted as text, 100000 would come before 49999.
        const auto shown = [&] {
            return reports.topLevelItem(0)->text(0) + " to " + reports.topLevelItem(reports.topLevelItemCount() - 1)->text(0);
        };
        const QStringList boxes{"cbSystem", "cbCustom", "cbUser"};
        // With no box ticked the list is not filtered at all, so it shows everything and not
        // nothing.
        for (const QString& box : boxes) form.fieldNamed(box)->SetEditText("0");
        EXPECT_EQ(shown(), "1 to 100000");
        for (const auto& [box, those] :
             {std::pair("cbSystem", "1 to 49999"), {"cbCustom", "50000 to 99999"}, {"cbUser", "100000 to 100000"}}) {
            form.fieldNamed(QString(box))->SetEditText("1");
            EXPECT_EQ(shown(), those);
            // Unticked again so that the next box is judged alone; two ticked boxes would show a
            // range that fits neither.
            form.fieldNamed(QString(box))->SetEditText("0");
        }
        dialog.close();
    });
    ShowReportList();
}

// Other editions and what the user may not see stay out; a file is fetched when the office has another one.
TEST(Reporter, KnowsTheCatalogue) {
    DemoSession session;
    // Three changes for three rules: report 1 now belongs to another edition, report 2 has a
    // number that the user may not see, and report 3 is marked as an extract. Find gives null for
    // the first two.
    db1.Execute("UPDATE CFG_Reports SET Product_Code = 'L' WHERE Report_ID = 1 "
                "UPDATE CFG_Reports SET Report_Number = 'SECRET' WHERE Report_ID = 2 "
                "UPDATE CFG_Reports SET Is_DBF = 1 WHERE Report_ID = 3");
    ReportCatalogue catalogue;
    catalogue.Load();
    EXPECT_TRUE(catalogue.Find(3)->isExtract && !catalogue.Find(50001)->isExtract);
    EXPECT_FALSE(catalogue.Find(1));
    EXPECT_FALSE(catalogue.Find(2));
    EXPECT_THROW(catalogue.codes("NOTHING"), std::runtime_error);
    // Either of the two settings alone is enough to bring in the reports of code L. Each is
    // cleared before the next is tried, and a new catalogue is loaded for each, since the one
    // above was filled under the old settings.
    for (const auto* key : {&Key::BillingType, &Key::PayrollType}) {
        Configure(*key, "LINTOR");
        ReportCatalogue other;
        other.Load();
        EXPECT_TRUE(other.Find(1)) << "of the other edition";
        Configure(*key, "");
    }

    // A copy, because its date is moved further down to make the file on disk look outdated.
    TReportData report = *catalogue.Find(3);
    const QString name = VerifyGetReport(report);
    // Changes the content but not what the file is recognized by. ReadWrite does not cut the file
    // off, so five letters over the five of "paper" keep its size. The flush has to come before
    // the date is set, or the write on closing would give the file a new time.
    const auto overwrite = [&](const QByteArray& text) {
        QFile file(name);
        EXPECT_TRUE(file.open(QIODevice::ReadWrite));
        file.write(text);
        file.flush();
        file.setFileTime(report.fileDateTime, QFileDevice::FileModificationTime);
    };
    const auto begins = [&] {
        QFile file(VerifyGetReport(report));
        return file.open(QIODevice::ReadOnly) ? file.read(5) : QByteArray();
    };
    EXPECT_EQ(begins(), "paper");
    overwrite("known");
    EXPECT_EQ(begins(), "known"); // the same date and size: not fetched again
    // A single millisecond is enough to count as another file, and the fetched one replaces
    // "known".
    report.fileDateTime = report.fileDateTime.addMSecs(1);
    EXPECT_EQ(begins(), "paper");
}

TEST(Reporter, RefusesWrongParameters) {
    DemoSession session;
    ReportCatalogue catalogue;
    catalogue.Load();
    // One fault in each: a range with an end but no start, a control that does not exist, and a
    // list of codes that does not exist.
    const TReportParameterData wrong[] = {{.name = "A", .control = "DATE_RANGE", .type = "DATE_RANGE_END"},
                                          {.name = "A", .control = "SLIDER"},
                                          {.name = "A", .control = "DROP_DOWN", .codes = "NOTHING"}};
    for (const TReportParameterData& parameter : wrong)
        EXPECT_THROW(ReportParameters(reportWith({parameter}), catalogue), std::runtime_error);
    db1.Execute("UPDATE CFG_Report_Params SET Dropdown_Type = 'NOTHING' WHERE Report_ID = 2");
    ReportTree& tree = treeOf(explorer(), "ReportTreeView");
    // The same fault in a stored report reaches the user as a message instead of an exception. It
    // is awaited before the report is chosen, since choosing it is what builds the fields.
    session.answers.expect("No codes available for NOTHING");
    tree.setCurrentItem(tree.nodesOf(2).value(0));
    QTest::keyClick(&tree, Qt::Key_F9); // runs nothing

    const ReportParameters right(reportWith({{.name = "Day", .control = "DATE", .type = "DATE"},
                                             {.name = "Count", .control = "INTEGER", .standard = "1200"},
                                             {.name = "Rate", .control = "FLOAT", .standard = "12.5"},
                                             {.name = "Least", .control = "FLOAT", .standard = "0"},
                                             {.name = "Most", .control = "FLOAT"},
                                             {.name = "Text", .control = "TEXT", .standard = " x "},
                                             {.name = "Yes", .control = "CHECKBOX", .type = "YesNo"},
                                             {.name = "Branch", .control = "DROP_DOWN", .codes = "branch", .includesAll = true}}),
                                 catalogue);
    // Shows what fields give that nobody touched. A date without a value comes out as 12/29/1899,
    // a standard of 0 stays "0" while no standard gives "", text loses its outer blanks, an
    // unticked YesNo box says NO, and a list that includes all begins with (ALL). The list
    // "branch" and the type "YesNo" are found in spite of their case.
    EXPECT_EQ(right.values(), QStringList({"12/29/1899", "1200", "12.5", "0", "", "x", "NO", "(ALL)"}));
    TQORPanel& rate = *right.fieldNamed(u"pdRate");
    // Clearing the line edit changes only what is shown; the field takes it over when it is left.
    // The standard of 12.5 must not come back then.
    qobject_cast<QLineEdit*>(rate.edit())->clear();
    rate.leave();
    EXPECT_EQ(right.values().value(2), "") << "it may be left out";
}

// Also for who wants it printed, and without the check before other reports.
TEST(Reporter, ShowsTheAccountingSummary) {
    DemoSession session;
    Define("UPDATE QORSysConfig SET ValueString = 'LINTOR' WHERE ConfigKey = 'Accounting\\BillingType' "
           "DROP PROCEDURE RP_PRECHECK");
    // Refuses whatever it is asked about, as answers with F end a run. The summary opening all the
    // same proves that the check was passed over.
    Define("CREATE PROCEDURE RP_PRECHECK @Report varchar(20), @A varchar(20), @B varchar(20) AS SELECT 'FNo'");
    ReportCatalogue catalogue;
    catalogue.Load();
    const TReportData* summary = catalogue.Find(4);
    ASSERT_TRUE(summary);
    ReportParameters asked(*summary, catalogue);
    const QDate today = QDate::currentDate();
    // In the first half of the year the last day of the year before is asked for, from July on
    // today; either way one page is expected. Nine years back there is nothing to sum up, which
    // gives 0 pages and not an error.
    for (const auto& [day, pages] : {std::pair(today.month() < 7 ? QDate(today.year() - 1, 12, 31) : today, 1), {today.addYears(-9), 0}}) {
        asked.fieldNamed(u"pdDay")->SetEditText(DateText(day));
        RunReport(*summary, {.values = asked.values(), .printsAtOnce = true});
        // Read before pagesOfPreview, which closes the preview and its document with it. The
        // summary is laid out across, wider than high.
        const QSize paper = g_wq.CurrentForm()->findChild<PagePreview*>()->document()->paper();
        EXPECT_GT(paper.width(), paper.height());
        EXPECT_EQ(pagesOfPreview("Accounting Summary for Department"), pages) << qPrintable(DateText(day));
    }
}

// A double click on what parts the trees from the report gives them their usual width again.
TEST(Reporter, RestoresTheWidthOfItsTrees) {
    DemoSession session;
    auto* both = explorer().findChild<QSplitter*>();
    const QList<int> usual = both->sizes();
    // What one side gains the other loses, so the sum stays the same and the splitter has no
    // reason to spread the sizes anew.
    both->setSizes({usual[0] + 100, usual[1] - 100});
    // Makes sure that the sizes really moved. Otherwise the last check would hold even if the
    // double click did nothing.
    ASSERT_NE(both->sizes(), usual);
    // Handle 1 lies between the first two parts. QSplitter also counts a handle 0, at its outer
    // edge, but keeps that one hidden.
    QTest::mouseDClick(both->handle(1), Qt::LeftButton);
    EXPECT_EQ(both->sizes(), usual);
}

TEST(Reporter, TakesSeveralSkills) {
    DemoSession session;
    const ReportParameters asked(reportWith({{.name = "Skill", .control = "LOOK_UP", .type = "SKILLKEY", .codes = "IO_SKILL"}}),
                                 ReportCatalogue());
    TQORPanel& skill = *asked.fieldNamed(u"pdSkill");
    // A known key shows its description, an unknown one is invalid and empties the label, and keys
    // joined by a slash count as valid if they are known, with one general text in place of the
    // descriptions.
    const struct {
        QString text;
        bool isValid;
        QString said;
    } cases[] = {{"E02", true, "Machine operation"}, {"NOSUCH", false, ""}, {"E02/E01", true, "Multiple skills selected"}};
    for (const auto& [text, isValid, said] : cases) {
        skill.SetEditText(text);
        EXPECT_EQ(skill.ValidDataValue(), isValid) << text.toStdString();
        EXPECT_EQ(asked.findChild<QLabel*>("lblSkills")->text(), said);
    }
    // The last case is still in the field, and both keys are handed on as one value with the
    // slash.
    EXPECT_EQ(asked.values(), QStringList("E02/E01"));
}

// The paper says for whom and when; an order is more than its number.
TEST(Reporter, SaysWhatItWasAskedFor) {
    DemoSession session;
    // Looks for an order with a description, because the text on the paper is expected to carry it
    // after the number.
    const QString order = db1.ExecuteCommand("SELECT MIN(Order_ID) FROM OrderMaster WHERE Job_Description > ''");
    const QString job = db1.ExecuteCommand("SELECT Job_Description FROM OrderMaster WHERE Order_ID = '" + order + "'").simplified();
    ReportCatalogue catalogue;
    catalogue.Load();
    const ReportParameters parameters(
        reportWith({{.name = "Order", .prompt = "Order", .control = "LOOK_UP", .type = "TEMPORDERKEY", .codes = "ORDERMASTER"},
                    {.name = "Day", .prompt = "Day", .control = "DATE", .type = "DATE"},
                    {.name = "First", .prompt = "Weeks", .control = "DATE_RANGE", .type = "DATE_RANGE_START"},
                    {.name = "Last", .prompt = "Weeks", .control = "DATE_RANGE", .type = "DATE_RANGE_END"},
                    {.name = "Branch", .prompt = "Branch", .control = "DROP_DOWN", .codes = "BRANCH", .showsCode = true},
                    {.name = "Open", .prompt = "Open", .control = "CHECKBOX", .type = "YESNO"},
                    {.name = "Late", .prompt = "Late", .control = "CHECKBOX"},
                    {.name = "Paid", .prompt = "Paid", .control = "CHECKBOX"},
                    {.name = "Own", .prompt = "Own", .control = "LOOK_UP", .type = "OFFICEKEY", .codes = "CUSTOMERMASTER"},
                    {.name = "Text", .prompt = "Text", .control = "TEXT", .standard = "x"}}),
        catalogue);
    parameters.fieldNamed(u"pdOrder")->SetEditText(order);
    // The two parameters prompted Weeks share this one field. The start is left open to see both
    // results: the paper shows "- 01/03/2026" and the report gets 12/29/1899 as its first value.
    parameters.findChild<TDateRange*>()->SetRange({}, QDate(2026, 1, 3));
    for (const char16_t* box : {u"pdOpen", u"pdLate"}) parameters.fieldNamed(box)->SetEditText("1");
    // Only what was asked appears: the empty day, the unticked Paid and the empty Own are missing.
    // A ticked box gives just its prompt, the two dates make one entry, and showsCode puts CHI
    // before the name of the branch.
    EXPECT_EQ(parameters.asked(),
              QString("Order: %1 %2  ·  Weeks: - 01/03/2026  ·  Branch: CHI - Chicago Loop  ·  Open  ·  Late  ·  Text: x").arg(order, job));
    // Skips order and day. The values, unlike the text, keep a place for everything: a box of type
    // YESNO gives YES, while boxes without a type give 1 or 0.
    EXPECT_EQ(parameters.values().mid(2), QStringList({"12/29/1899", "01/03/2026", "CHI", "YES", "1", "0", "", "x"}));
}

// The rows of an extract come from its procedure, and stay as a table. The database may stop a run.
TEST(Reporter, RunsExtracts) {
    DemoSession session;
    // Named rp_ and the number of the report, which is how the run finds it. The columns cover
    // text, whole number, single letter, bit and float, so each meets its own kind of field in the
    // table.
    Define("CREATE PROCEDURE rp_T1 @Name varchar(20) AS SELECT ISNULL(@Name, 'none') AS CustomerNumber, 12 AS N, "
           "'y' AS C, CAST(1 AS bit) AS B, CAST(1.5 AS float) AS F");
    db1.ExecuteWith("INSERT INTO CFG_Reports (Report_ID, Report_Number, File_Data) VALUES (7, 'T1', ?)",
                    {{"paper T1 Test\n  rows Extract;\n    text\n      | {CustomerNumber} {N}\n", true}});
    TReportData report = reportWith({{.name = "Name"}});
    report.isExtract = true;
    // The apostrophe would end an SQL string early, so the value has to reach the procedure
    // intact.
    RunReport(report, {.values = {"O'Hara"}});
    EXPECT_EQ(pagesOfPreview("Test"), 1);
    QFile table(GetReadWritePathConfigUserDSN(db1) + "T1.dbf");
    ASSERT_TRUE(table.open(QIODevice::ReadOnly));
    const QByteArray bytes = table.readAll();
    // A dBASE field name has 11 bytes including its closing zero, so CustomerNumber is cut to ten
    // letters. The length is given to QByteArray because it would otherwise stop at that zero.
    EXPECT_EQ(bytes.mid(32, 11), QByteArray("CustomerNu\0", 11));
    // Six descriptors of 32 bytes follow the 32 bytes of the file header, five for the columns and
    // one named PAD. Type and width can be read from them: C of 20, N of 12, C of 1, N of 1, N of
    // 24 and C of 1. Zeros are shown as dots to keep this legible.
    EXPECT_EQ(bytes.mid(32, 192).replace('\0', '.'), "CustomerNu.C....\x14...............N..........N....\x0c\x02.............."
                                                     "C..........C....\x01...............B..........N....\x01\x02..............F.........."
                                                     "N....\x18\x02..............PAD........C....\x01...............");
    // The record begins after header, six descriptors and one closing byte, at 32 * 7 + 1 = 225.
    // It has a leading blank as its mark for not deleted, then text filled up on the right and
    // numbers on the left, 1 + 20 + 12 + 1 + 1 + 24 + 1 = 60 bytes.
    EXPECT_EQ(bytes.mid(32 * 7 + 1), " O'Hara                        12y1                     1.5 ");
    QString text;
    // A blank value arrives as NULL, which ISNULL in the procedure turns into "none".
    RunReport(report, {.values = {" "}});
    pagesOfPreview("Test", &text);
    EXPECT_TRUE(text.contains("none 12")) << text.toStdString();
    // The procedure takes only @Name, so a criterion has to work on the rows it returned. N is 12:
    // "12" and "(ALL)" keep the row, while "13" and the choice of unspecified items drop it and
    // leave no page.
    report.parameters.push_back({.name = "T.N", .isCriterion = true});
    for (const auto& [number, pages] : {std::pair("12", 1), {"13", 0}, {"(ALL)", 1}, {"* Unspecified Items", 0}}) {
        RunReport(report, {.values = {"O'Hara", number}});
        EXPECT_EQ(pagesOfPreview("Test"), pages) << number;
    }
    report.parameters.back().name = "T.CustomerNumber";
    // Text is matched without regard to case or a blank at the end, so this still finds O'Hara.
    RunReport(report, {.values = {"O'Hara", "o'hara "}});
    EXPECT_EQ(pagesOfPreview("Test", &text), 1);
    EXPECT_TRUE(text.contains("O'Hara 12")) << text.toStdString();
    // No column of the extract has this name. Leaving the criterion aside would print more than
    // was asked for, so the run fails.
    report.parameters.back().name = "T.Size";
    EXPECT_THROW(RunReport(report, {.values = {"O'Hara", "12"}}), std::runtime_error);
    report.parameters.pop_back();

    // With the layout gone the user gets a message and the run ends with EAbort, like a refusal by
    // the database.
    db1.Execute("UPDATE CFG_Reports SET File_Data = NULL WHERE Report_ID = 7");
    session.answers.expect("The file of this report is missing");
    EXPECT_THROW(RunReport(report, {.values = {""}}), EAbort);
}

// A part would look like the whole.
TEST(Reporter, ShowsNothingOfAReportThatFails) {
    DemoSession session;
    // The first line can be set and only the second fails, as no value is called Nothing. This is
    // the case in which half a page could have been shown.
    db1.ExecuteWith("INSERT INTO CFG_Reports (Report_ID, Report_Number, File_Data) VALUES (7, 'T1', ?)",
                    {{"paper T1 Test\n  text\n    | Hello\n    | {Nothing}\n", true}});
    EXPECT_THROW(RunReport(reportWith({}), {}), std::runtime_error);
    EXPECT_FALSE(g_wq.CurrentForm());
}

// A criterion that is no number narrows nothing.
TEST(Reporter, LeavesNumbersOpen) {
    DemoSession session;
    // The value enters the query twice, through :selection and as :Amount. Empty text must
    // therefore neither narrow the first nor spoil the comparison in the second, for FLOAT as for
    // INTEGER.
    db1.ExecuteWith(
        "INSERT INTO CFG_Reports (Report_ID, Report_Number, File_Data) VALUES (7, 'T1', ?)",
        {{"paper T1 Test\n  rows SELECT Amount FROM AR_DOCUMENT WHERE :selection AND CONVERT(decimal(18, 2), Amount) > :Amount;\n"
          "    text\n      | {count}\n",
          true}});
    for (const char* control : {"FLOAT", "INTEGER"}) {
        const TReportData report = reportWith({{.name = "Amount", .control = control, .isCriterion = true}});
        RunReport(report, {.values = {""}});
        EXPECT_EQ(pagesOfPreview("Test"), 1) << control;
        RunReport(report, {.values = {"1"}}); // nothing costs that
        EXPECT_EQ(pagesOfPreview("Test"), 0) << control;
    }
}

// What has no value is a choice of its own.
TEST(Reporter, FindsWhatIsUnspecified) {
    DemoSession session;
    db1.ExecuteWith(
        "INSERT INTO CFG_Reports (Report_ID, Report_Number, File_Data) VALUES (7, 'T1', ?)",
        {{"paper T1 Test\n  rows SELECT Employee_ID FROM EmployeeMaster WHERE :selection;\n    text\n      | {count}\n", true}});
    // Nobody is without a nickname at first, so the first round gives 0 pages. The end of that
    // round sets one to NULL, and the second round finds that employee.
    db1.Execute("UPDATE EmployeeMaster SET Nickname = 'Joe'");
    for (const int pages : {0, 1}) {
        RunReport(reportWith({{.name = "Nickname", .isCriterion = true}}), {.values = {"* Unspecified Items"}});
        EXPECT_EQ(pagesOfPreview("Test"), pages);
        db1.Execute("UPDATE EmployeeMaster SET Nickname = NULL WHERE Employee_ID = '00000001'");
    }
}

// Checks the bytes of a small table without database or windows: a text outside ASCII, an empty
// one, and one that is longer than a field can be.
TEST(Reporter, WritesDBaseTables) {
    const QTemporaryDir folder;
    QFile file(folder.filePath("a.dbf"));
    WriteExtractTable(file.fileName(), ResultSet::ofTexts({"ABCDE"}, {{"Zoë’s"}, {""}, {QString(300, 'x')}}));
    ASSERT_TRUE(file.open(QIODevice::ReadOnly));
    const QByteArray bytes = file.readAll();
    // Header 32, two descriptors of 32 and the closing 0x0D make 97 bytes, and three records of
    // 256 make 768, together 865. Nothing follows the last record.
    EXPECT_EQ(bytes.size(), 865);
    EXPECT_EQ(bytes[0], 3);
    // Low byte first: 3 records, a header of 0x61 = 97 bytes and records of 0x0100 = 256 bytes.
    // These are the mark for deletion, 254 for the text and 1 more byte.
    EXPECT_EQ(bytes.mid(4, 8), QByteArray("\3\0\0\0\x61\0\0\1", 8));
    EXPECT_EQ(bytes[96], 0x0D);
    // Text is stored in Windows-1252, with one byte for each of these letters: ë is 0xEB and the
    // curved apostrophe 0x92.
    EXPECT_EQ(bytes.mid(97, 7), " Zo\xeb\x92s ");
    EXPECT_EQ(bytes.right(256), ' ' + QByteArray(254, 'x') + ' '); // cut to its field
    // The limit lies here: 127 columns can be written, even with no rows, and 128 are refused.
    WriteExtractTable(file.fileName(), ResultSet::ofTexts(QStringList(127, "A"), {}));
    EXPECT_THROW(WriteExtractTable(file.fileName(), ResultSet::ofTexts(QStringList(128, "A"), {})), std::runtime_error);
}

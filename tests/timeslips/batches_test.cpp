/*
 * Drives time slip batches through their list, the batch window, the proof reports, the payroll
 * files and the expected slips, against a demo database with known batches. Typically a test
 * brings the tables into some state by SQL, announces the messages and dialogs to come, presses
 * keys or triggers commands, and reads the result back from the tables. The order counts: answers
 * and dialog handlers have to be in place before the key or call that brings up the window.
 * Payroll and billing have a status of their own, which the tests compare as a pair such as "7 7".
 */
#include "controls/grid/grid.h"
#include "core/deferred_command.h"
#include "core/paths.h"
#include "platform/pages/page_document.h"
#include "platform/pages/page_output.h"
#include "platform/pages/page_preview.h"
#include "screens/forms/scroll_form.h"
#include "screens/lists/lookup_list.h"
#include "screens/records/record_changes.h"
#include "screens/requests.h"
#include "screens/session/command_line.h"
#include "screens/session/security.h"
#include "screens/session/user.h"
#include "support/changes.h"
#include "support/days.h"
#include "support/demo.h"
#include "support/files.h"
#include "support/person.h"
#include "support/row_menu.h"
#include "support/windows.h"
#include "terms/requests.h"
#include "timeslips/batch.h"
#include "timeslips/batches/batch_properties.h"
#include "timeslips/batches/batch_window.h"
#include "timeslips/batches/expected_slips.h"
#include "timeslips/batches/payroll_export.h"
#include "timeslips/batches/proof_reports.h"
#include "timeslips/entry/slip_entry.h"
#include "timeslips/screens.h"

#include <QDir>
#include <QFile>
#include <QLineEdit>
#include <QProcess>
#include <QScopedValueRollback>
#include <QTableView>

namespace {

// The tests rely on how the demo data leaves these batches, payroll first and billing second: 56
// has 0 0, 55 has 8 8, 54 has 7 7 and 53 has 1 1. A change of the demo data has to keep that.
constexpr int editing = 56, withErrors = 55, proofed = 54, approved = 53, // of the last weeks
    career = 67;

class Batches : public testing::Test {
protected:
    // The body runs after the members are built, so the demo session exists before the screens are
    // registered.
    Batches() { RegisterTimeslipScreens(); }

    // Payroll comes first and billing second, with one blank between them: "1 7" is approved for
    // payroll but merely proofed for billing.
    static QString status(int batch) {
        const BatchStatus now = BatchStatus::Read(batch);
        return now.payroll + ' ' + now.billing;
    }
    static TBaseScrollForm& open() {
        OpenScreen({.screen = "TC02"});
        return *OpenScreenWithID<TBaseScrollForm>("TC02");
    }
    static void select(TBaseScrollForm& list, int batch) {
        auto& rows = *list.findChild<TQORGridSQL*>();
        // Rows count from 1. The batch is looked up by its number, so that the tests don't depend
        // on the order of the list.
        for (int row = 1; row <= rows.GetRowCount(); ++row)
            if (rows.CellText("Batch", row).toInt() == batch) return rows.SetRow(row);
        // FAIL returns from this helper alone. The test is marked as failed but goes on with the
        // row that was selected before.
        FAIL() << "There is no batch " << batch;
    }
    QString textOf(TBForm& report) const {
        const QString file = session.folder() + "/proof.pdf";
        EXPECT_TRUE(writePdf(*report.findChild<PagePreview*>()->document(), file, ""));
        QProcess reader;
        // This needs pdftotext on the machine; the dash sends its text to standard output. Since
        // simplified() turns runs of blanks and line breaks into one blank, the expected texts can
        // ignore the layout of the page.
        reader.start("pdftotext", {"-layout", file, "-"});
        EXPECT_TRUE(reader.waitForFinished());
        return QString::fromUtf8(reader.readAllStandardOutput()).simplified();
    }
    // The space bar toggles, so a second call for the same batch takes its mark back. Marks also
    // leave rows in CFG_Lock, where a test can see whether they are gone.
    static void mark(TBaseScrollForm& list, int batch) {
        select(list, batch);
        QTest::keyClick(&list.findChild<TQORGridSQL*>()->view(), Qt::Key_Space);
    }

    DemoSession session;
};

} // namespace

TEST(BatchRights, FollowFromBothSidesAndTheUser) {
    // The first right is needed for both approvals, the second for payroll and the third for
    // invoicing: at 7 7, {true, false, true} leaves invoicing and {false, true, true} leaves
    // neither. The fourth lets a payroll status of 351 be changed. Slips and statuses may be
    // changed without the first three, as the row with none shows.
    const BatchRights all{true, true, true}, service{true, true, true, true}, none;
    struct {
        BatchStatus status;
        BatchRights rights;
        const char* may; // add and delete slips, change a status, approve
    } const cases[] = {
        {{"0", "0"}, all, "slips pay bill"},
        {{"7", "0"}, all, "slips pay bill payroll"},
        {{"7", "7"}, all, "slips pay bill payroll invoicing"},
        {{"7", "7"}, none, "slips pay bill"},
        {{"7", "7"}, {true, true, false}, "slips pay bill payroll"},
        {{"7", "7"}, {true, false, true}, "slips pay bill invoicing"},
        {{"7", "7"}, {false, true, true}, "slips pay bill"},
        {{"1", "7"}, all, "pay bill invoicing"},
        {{"7", "9"}, all, "pay payroll"}, // billed already
        {{"N/A", "7", true}, all, "slips bill invoicing"},
        {{"351", "1"}, all, "bill"},
        {{"351", "1"}, service, "pay bill"},
        {{"3", "5"}, service, ""}, // no part of another code
        {{"", ""}, all, ""},       // deleted meanwhile
    };
    // The row with 3 and 5 holds characters that also occur in 351. It expects nothing at all, so
    // a status has to be compared as a whole and not searched for within a longer code.
    for (const auto& each : cases) {
        const BatchActions may = MayDo(each.status, each.rights);
        QStringList words;
        // The words are joined in this order, so the expected strings have to name them in the
        // same order.
        for (const auto& [is, word] : {std::pair{may.changeSlips, "slips"},
                                       {may.changePayrollStatus, "pay"},
                                       {may.changeBillingStatus, "bill"},
                                       {may.approvePayroll, "payroll"},
                                       {may.approveInvoicing, "invoicing"}})
            if (is) words.append(word);
        EXPECT_EQ(words.join(' '), each.may) << each.status.payroll.toStdString() << '/' << each.status.billing.toStdString();
    }
}

TEST_F(Batches, AreApprovedTogetherAndEachIsJudgedByItself) {
    TBaseScrollForm& list = open();
    // The batch that can be approved is marked last, after two that can't. Their refusals must not
    // keep it from being approved.
    for (int batch : {editing, withErrors, proofed}) mark(list, batch);
    shoot(list, "batches");
    session.answers.expect("Batch 55 can't be approved for payroll because it has not been proofed or it has already "
                           "been sent over to Dynamics.");
    session.answers.expect("Batch 56 can't be approved for payroll");
    list.findChild<TQORSmoothMenu*>()->SubItemByCaption("Approve Batch", "Approve for Payroll")->trigger();
    // Payroll alone was approved, so the billing side stays at 7. The refused batch 55 keeps both
    // of its statuses.
    EXPECT_EQ(status(proofed), "1 7");
    EXPECT_EQ(status(withErrors), "8 8");
    EXPECT_TRUE(db1.Query("SELECT * FROM CFG_Lock").isEmpty()) << "all marks are taken back";
    // Typing into the list searches for a name. The blank in the middle is the same key that marks
    // a row, and a mark would show up as a lock.
    QTest::keyClicks(&list.findChild<TQORGridSQL*>()->view(), "week e");
    EXPECT_TRUE(db1.Query("SELECT * FROM CFG_Lock").isEmpty()) << "a blank within a name marks none";
}

TEST_F(Batches, AreChangedFromOneDeskAtATime) {
    // Holds the lock on batch 54 in the name of ANNA for as long as the test runs, so that each of
    // the attempts below runs into it.
    const OtherDesk anna("TIMESLIP_BATCH", QString::number(proofed));
    TBaseScrollForm& list = open();
    select(list, proofed);
    const auto& menu = *list.findChild<TQORSmoothMenu*>();
    const std::function<void()> attempts[] = {[&] { QTest::keyClick(&list, Qt::Key_Return); }, [&] { mark(list, proofed); },
                                              [&] { menu.MenuItemByCaption("Print Proofing Report")->trigger(); },
                                              [&] { menu.SubItemByCaption("Approve Batch", "Approve for Payroll")->trigger(); },
                                              [&] { QTest::keyClick(&list, Qt::Key_Delete); }};
    for (const auto& attempt : attempts) {
        // Deleting asks its question before it finds the lock, so the last attempt needs one more
        // answer. It is recognised by its address, which works because the loop takes the elements
        // by reference; with a copy the comparison would fail.
        if (&attempt == std::end(attempts) - 1) session.answers.expect("Delete the highlighted batch?", Answer::Yes);
        session.answers.expect("number 54 is in use by ANNA since ");
        attempt();
    }
    EXPECT_EQ(status(proofed), "7 7");
}

TEST_F(Batches, OfferForARowWhatAllMarkedOnesAllow) {
    TBaseScrollForm& list = open();
    QTableView& rows = list.findChild<TQORGridSQL*>()->view();
    const char* const both = "Approve for Payroll And Invoicing";
    for (int batch : {editing, proofed}) mark(list, batch);
    // The menu of a row has to go by the marked batches together. Batch 54 is the selected row and
    // could be approved on both sides, but 56 is marked as well and has not been proofed.
    EXPECT_FALSE(Offers(rows, both)) << "though the selected one does";
    mark(list, editing); // no longer
    select(list, proofed);
    EXPECT_TRUE(Offers(rows, both));
    Choose(rows, "Approve For Payroll");
    // After payroll is approved the batch stands at 1 7, so the command for both sides must go
    // while the one for invoicing stays.
    EXPECT_FALSE(Offers(rows, both));
    Choose(rows, "Approve For Invoicing"); // which is left
    EXPECT_EQ(status(proofed), "1 1");
}

// Its hours are paid, but the customer hasn't agreed to all of them.
TEST_F(Batches, AreBilledOnTheirOwn) {
    // With payroll at 9 the two sides differ: what is paid is fixed, while the billed hours can
    // still be corrected and approved.
    db1.Execute("UPDATE AIM_Batch SET PayrollStatus = '9' WHERE BatchKey = 54");
    // The handler works inside the window that ShowBatch opens at the end of the test, so it has
    // to be set up first. The dialogs within it are nested in the same way.
    const InNextDialog work([&](QDialog& window) {
        auto& form = dynamic_cast<TBForm&>(window);
        auto& slips = *window.findChild<TQORGridSQL*>();
        slips.SetRow(1);
        // The paid units are kept from before the change. rowOf ends each field with a bar, so
        // after typing 7 the row has to read as the old pay units, a bar, 7.0000 and a bar.
        const QString units = "SELECT TOP 1 PayUnits, BillUnits FROM AIM_TimecardLine WHERE TimecardKey = " + slips.CellAt(3),
                      paid = rowOf(units).section('|', 0, 0);
        {
            const InNextDialog slip([](QDialog&) {
                // The focused widget is asked for again with each key, since the first key may
                // have moved the focus.
                for (const char* key : {"7", "*"}) QTest::keyClicks(QApplication::focusWidget(), key);
            });
            Press(Qt::Key_Return);
        }
        EXPECT_EQ(rowOf(units), paid + "|7.0000|");
        // Adding and deleting a slip would change the paid hours too, so both are refused. Press
        // names no window, which is why the batch window is brought to the front before each key.
        for (const Qt::Key key : {Qt::Key_Insert, Qt::Key_Delete}) {
            Front(window);
            session.answers.expect("because it is currently being processed in Dynamics.");
            Press(key);
        }
        // A side can be approved at 7 but not at 0, so the batch is proofed again before the
        // approval. Payroll stays disabled even then, because it is at 9.
        Click(form, "Preview Proofing Report");
        auto& menu = *window.findChild<TQORSmoothMenu*>();
        EXPECT_FALSE(menu.SubItemByCaption("Approve Batch", "Approve for Payroll")->isEnabled());
        menu.SubItemByCaption("Approve Batch", "Approve for Billing")->trigger();
        window.close();
    });
    ShowBatch(proofed, Day(-1, 6));
    EXPECT_EQ(status(proofed), "9 1");
}

TEST_F(Batches, ProposeTheDaysOfTheLastSlip) {
    const QString begin = DayText(-1, 2);
    const InNextDialog work([&](QDialog& window) {
        // The first pass finds the Monday of the week as the start and stores a slip that begins
        // on Wednesday. The second pass has to propose that Wednesday, and stores its own slip
        // with an empty week.
        for (const bool again : {false, true}) {
            const InNextDialog slip([&](QDialog& entry) {
                auto& form = dynamic_cast<TBForm&>(entry);
                TQORPanel &start = *form.fieldNamed(u"pddtStartDate"), &week = *form.fieldNamed(u"pddtWeekEnding");
                EXPECT_EQ(start.GetEditText(), again ? begin : DayText(-1));
                QTest::keyClicks(QApplication::focusWidget(), "161");
                for (int i = 0; i < 2; ++i) Press(Qt::Key_Return); // his number, his assignment
                again ? week.SetEditText({}) : start.SetEditText(begin);
                for (const char* key : {"8", "*"}) QTest::keyClicks(QApplication::focusWidget(), key);
                // The star has stored the slip by now, so this reads the week proposed for the one
                // after it. In the second pass the week had been cleared, and the proposal must
                // still be the Sunday.
                EXPECT_EQ(week.GetEditText(), DayText(-1, 6)) << "also after a slip without a week";
                Press(Qt::Key_Escape);
            });
            Click(dynamic_cast<TBForm&>(window), "New Timecard");
        }
        window.close();
    });
    ShowBatch(editing, Day(-1, 6));
}

TEST_F(Batches, ChangedSinceTheyWereListedAreNotApproved) {
    TBaseScrollForm& list = open();
    select(list, proofed);
    // The list still shows 54 as proofed while the table has changed beneath it. Deleting a slip
    // puts both sides back to 0, and approval has to go by that. The key goes through a variable
    // because EXECUTE takes no subquery as an argument.
    db1.Execute("DECLARE @Slip int = (SELECT MIN(TimecardKey) FROM AIM_Timecard WHERE BatchKey = 54) "
                "EXECUTE QORAIM_TimeCardDelete @Slip"); // by a colleague
    session.answers.expect("Batch 54 can't be approved for payroll and invoicing");
    list.findChild<TQORSmoothMenu*>()->SubItemByCaption("Approve Batch", "Approve for Payroll and Invoicing")->trigger();
    EXPECT_EQ(status(proofed), "0 0");

    select(list, withErrors);
    db1.Execute("UPDATE AIM_Batch SET PayrollStatus = '9' WHERE BatchKey = 55"); // paid by now
    // The question comes first and the status is checked after the Yes, so a batch that has been
    // paid in the meantime is still refused.
    session.answers.expect("Delete the highlighted batch?", Answer::Yes);
    session.answers.expect("This batch can't be deleted because it is currently being processed in Dynamics.");
    QTest::keyClick(&list, Qt::Key_Delete);
    EXPECT_EQ(status(withErrors), "9 8");

    // The count is taken before the window opens and compared after it has closed, which shows
    // that the refused deletion left the slips alone.
    const QString slips = "SELECT COUNT(*) FROM AIM_Timecard WHERE BatchKey = 56", before = db1.ExecuteCommand(slips);
    {
        const InNextDialog work([&](QDialog& window) {
            // The status changes while the window is already open, so what the window read on
            // opening no longer holds when the key is pressed.
            db1.Execute("UPDATE AIM_Batch SET PayrollStatus = '9' WHERE BatchKey = 56");
            session.answers.expect("Delete the selected timecard?", Answer::Yes);
            session.answers.expect("Timecards cannot be deleted from this batch");
            Press(Qt::Key_Delete);
            window.close();
        });
        ShowBatch(editing, Day(-1, 6));
    }
    EXPECT_EQ(db1.ExecuteCommand(slips), before);

    db1.Execute("DELETE FROM AIM_Batch");
    // F5 comes first so that the list is empty for the other two keys. No answer is announced
    // here, as opening or deleting without a row has to stay silent.
    for (const Qt::Key key : {Qt::Key_F5, Qt::Key_Return, Qt::Key_Delete}) QTest::keyClick(&list, key); // there is nothing to say of
}

TEST_F(Batches, AreNeitherOpenedOnceTheyAreGoneNorChangedByReaders) {
    // The two dates differ from each other and from the week passed to ShowBatch elsewhere, so the
    // checks below can tell which of them a field shows.
    db1.Execute("UPDATE AIM_Batch SET LastWeekEnding = '" + DayText(-3, 6) + "', InvoiceDate = '" + DayText(-2) + "' WHERE BatchKey = 56");
    TBaseScrollForm& list = open();
    select(list, editing);
    {
        const InNextDialog batch([&](QDialog& window) {
            // While its window is open the batch is locked, and it is the one batch with such a
            // lock.
            EXPECT_EQ(db1.ExecuteCommand("SELECT ID FROM CFG_Lock WHERE Table_Name = 'TIMESLIP_BATCH'"), QString::number(editing));
            EXPECT_EQ(shown(dynamic_cast<TBForm&>(window), "lblInvoiceDate"), DayText(-2));
            {
                const InNextDialog slip([](QDialog& entry) {
                    // A new slip takes its week from the batch's LastWeekEnding.
                    EXPECT_EQ(shown(dynamic_cast<TBForm&>(entry), "pddtWeekEnding"), DayText(-3, 6));
                    entry.close();
                });
                Press(Qt::Key_Insert);
            }
            const auto& slips = *window.findChild<TQORGridSQL*>();
            // The selected slip is deleted behind the window's back. Return must then say so and
            // leave a list that agrees with the table; the 64 rows depend on the demo data.
            db1.Execute("EXECUTE QORAIM_TimeCardDelete " + slips.CellText("Time Slip Number"));
            session.answers.expect("This timecard no longer exists.");
            QTest::keyClick(&window, Qt::Key_Return);
            EXPECT_EQ(slips.GetRowCount(), 64);
            window.close();
        });
        QTest::keyClick(&list, Qt::Key_Return);
    }
    select(list, proofed);
    // The demo batch is given a deduction first, so that the check below has a row in that table
    // to miss.
    db1.Execute("INSERT INTO AIM_Deduction (BatchKey, EmployeeKey, Amount) VALUES (54, '00000001', 5) EXECUTE QORAIM_BatchDelete 54");
    for (const char* part : {"AIM_Timecard", "AIM_Deduction", "AID_BatchError"}) // another batch may get the number
        EXPECT_FALSE(db1.DoesTableRowExist(part, "BatchKey = 54")) << part;
    session.answers.expect("This batch no longer exists.");
    QTest::keyClick(&list, Qt::Key_Return);
    select(list, 55);
    db1.Execute("EXECUTE QORAIM_BatchDelete 55");
    // Opening a batch that is gone gives the message at once, while deleting it asks first and
    // finds out after the Yes.
    session.answers.expect("Delete the highlighted batch?", Answer::Yes);
    session.answers.expect("This batch no longer exists.");
    QTest::keyClick(&list, Qt::Key_Delete);

    // The security manager has to be initialized again, or it would go on with the rights it has
    // loaded. Level 1 forbids deleting; level 2 leaves nothing but reading.
    const auto may = [&](int level) {
        db1.Execute(QString("UPDATE SecurityGroupObject SET AccessLevel = %1 WHERE Object_ID = 'TC02'").arg(level));
        QORSecurityManager.Initialize();
        select(list, editing);
    };
    may(1);
    // Without the right the question whether to delete isn't asked at all.
    session.answers.expect("You are not allowed to delete");
    QTest::keyClick(&list, Qt::Key_Delete);
    may(2);
    for (const Qt::Key key : {Qt::Key_Delete, Qt::Key_Insert}) {
        session.answers.expect("You may see the time slips, but not change them.");
        QTest::keyClick(&list, key);
    }
    session.answers.expect("You may see the time slips, but not change them.");
    list.findChild<TQORSmoothMenu*>()->SubItemByCaption("Import Timecards", "Import Timecards - CSV/Comma Delimited File")->trigger();
    QAction* preview = list.findChild<TQORSmoothMenu*>()->MenuItemByCaption("Preview Proofing Report");
    // The command is made visible first so that it can be triggered. A reader may look at the
    // report, but the statuses must stay at 0 0, so looking doesn't count as proofing.
    preview->setVisible(true);
    preview->trigger(); // as it was proofed last
    EXPECT_EQ(status(editing), "0 0");
    // The list was opened with full rights. It is closed and opened again so that its commands are
    // set up under level 2.
    list.close();
    EXPECT_FALSE(open().findChild<TQORSmoothMenu*>()->SubItemByCaption("Approve Batch", "Approve for Payroll")->isEnabled());
}

// He is told of it in the main window.
TEST_F(Batches, MayBringTheUserSomethingToApproveOnceTheyAreProofed) {
    QObject mainWindow;
    QList<DeferredCommand> told;
    // Takes the place of the main window and collects the commands sent to it. They arrive later,
    // through the event loop, so the checks below wait for them.
    setDeferredCommandReceiver(&mainWindow, [&](DeferredCommand command, const QString&) { told += command; });
    TBaseScrollForm& list = open();
    select(list, proofed);
    // Even without a printer the batch counts as proofed, and the notice is sent.
    session.answers.expect("No printer is set up on this workstation.");
    Click(list, "Print Proofing Report");
    EXPECT_EQ_SOON(told, QList{DeferredCommand::ApprovalNotice});
    const InNextDialog work([](QDialog& window) {
        Click(dynamic_cast<TBForm&>(window), "Preview Proofing Report");
        window.close();
    });
    ShowBatch(proofed, Day(-1, 6));
    // The preview in the batch window sends a second notice, though the batch had been proofed
    // before.
    EXPECT_EQ_SOON(told.size(), 2);
}

TEST_F(Batches, AreProofedOnPaper) {
    // Moves the slips of 54 into the week of batch 53, so that both have slips for the same
    // assignment and week. The warning looked for further down comes from this.
    db1.Execute("UPDATE AIM_Timecard SET WeekEnding = '" + DayText(-4, 6) + "' WHERE BatchKey = 54"); // which is approved already
    EXPECT_TRUE(ProcessBatch(proofed));
    EXPECT_FALSE(ProcessBatch(withErrors));
    EXPECT_TRUE(ProcessBatch(career)) << "by its billing side";
    const ProofReports reports{{"54", "55", "67"}, "multiple batches", true};
    // A report that is set up but can't be found is named in a message, and yet an error report of
    // at least one page has to come out.
    Configure(Key::ProofErrorReport, "ours"); // which nobody has brought yet
    session.answers.expect("File name ours.RPT can't be found.");
    reports.Print(false);
    const auto pages = [](const char* title) {
        for (TBForm* form : g_wq.forms())
            if (form->windowTitle() == QString(title) + " report for multiple batches")
                return form->findChild<PagePreview*>()->document()->pageCount();
        // Zero stands for a window that isn't there, so a missing report fails the comparison
        // below instead of stopping the run.
        return 0;
    };
    EXPECT_GE(pages("Proof"), 9);
    EXPECT_GE(pages("Error"), 1);

    Configure(Key::SuppressWarningReportIfNoError, "No"); // so that what may be wrong is printed, too
    session.answers.expect("File name ours.RPT can't be found.");
    reports.Print(true);

    Configure(Key::SuppressWarningReportIfNoError, "Yes");
    const auto words = [&] {
        // Makes a new report with each call and reads the window opened last, so a test can change
        // the paper between two calls.
        ProofReports{{"54"}, "Batch 54", true}.Print(true);
        return textOf(*g_wq.forms().last());
    };
    EXPECT_TRUE(words().contains("in batch 53 is for the same assignment and week")) << "a single report warns, too";

    QFile usual(":/timeslips/PROOF.RPT");
    EXPECT_TRUE(usual.open(QIODevice::ReadOnly));
    const QByteArray paper = usual.readAll();
    // The application path is global. The guard puts it back when the test ends, also after an
    // early return, so that later tests don't look for files in this session's folder.
    const auto back = qScopeGuard([] { SetApplicationPath({}); });
    SetApplicationPath(session.folder());
    Configure(Key::ProofReport, "ours");
    for (const char* caption : {"To be billed on", "Billed on"}) { // the office goes on with it
        // The copy is needed because replace() changes the array it is called on. The file keeps
        // its name and gets another caption in the second round, so the paper must be read again
        // each time. "Billed on" with its capital doesn't occur in "To be billed on", so the old
        // paper couldn't pass.
        writeFile(session.folder() + "/ours.RPT", QByteArray(paper).replace("Invoice date", caption));
        EXPECT_TRUE(words().contains(caption));
    }
}

TEST_F(Batches, SayOnPaperWhatTheyPayAndBill) {
    // One slip of one employee is kept, so that the whole text of both reports can be compared.
    const QString slip = db1.ExecuteCommand("SELECT MIN(TimecardKey) FROM AIM_Timecard WHERE BatchKey = 56 AND EmployeeKey = '00000161'");
    db1.Execute(
        QString(
            "DELETE FROM AIM_Timecard WHERE BatchKey = 56 AND TimecardKey <> %1 DELETE FROM AIM_TimecardLine WHERE TimecardKey = %1 "
            "UPDATE AIM_Timecard SET DocumentNumber = 'D-7' WHERE TimecardKey = %1 "
            "INSERT INTO AIM_TimecardLine (TimecardKey, PayBillCode, PayUnits, PayRate, PayAmount, VendorUnits, VendorRate, VendorAmount, "
            "BillUnits, BillRate, BillAmount) VALUES (%1, 'REG', 40, 27, 1080, 0, 0, 0, 38, 42.5, 1615), (%1, 'OT', 0, 0, 0, 3, 16, 48, 2, "
            "60, "
            "120), (%1, 'ACA', 0, 0, 0, 0, 0, 0, 38, 0.5, 19) "
            "UPDATE AIM_Batch SET InvoiceDate = '%2' WHERE BatchKey = 56 DELETE FROM AID_BatchError INSERT INTO AID_BatchError (BatchKey, "
            "TimecardKey, Severity, Message) VALUES (56, %1, 'W', 'Paid "
            "late'), (56, NULL, 'E', 'Not proofed')")
            .arg(slip, DayText(1)));
    // The proof is opened first and the list of errors after it, so they are the last two windows.
    ProofReports{{"56"}, "Batch 56", true}.Print(false);
    const QList<TBForm*> windows = g_wq.forms();
    const auto text = [&](TBForm& report) {
        // Dates and slip numbers differ from run to run and are replaced by fixed words. The dates
        // go first, so that a slip number can't match a part of one.
        return textOf(report).replace(DayText(1), "Monday").replace(DayText(-1, 6), "Sunday").replace(slip, "SLIP");
    };
    // Pay and vendor amounts share one column: 40 + 3 units and 1,080 + 48 = 1,128. On the billing
    // side 1,615 + 120 + 19 = 1,754, but the units are 38 + 2 = 40: those of the ACA line are left
    // out of the sum, though its amount counts. The finding without a slip stands there without a
    // name.
    EXPECT_EQ(
        text(*windows[windows.size() - 2]),
        "Batch 56 Invoice date Monday Week ending Sunday Employee What was found Not proofed Adams, Joan Paid late Employee Customer Week "
        "Code "
        "Pay Rate Amount Bill Rate Amount Adams, Joan Vantage Logistics Sunday REG 40.00 27.00 1,080.00 38.00 42.50 1,615.00 Adams, Joan "
        "Vantage Logistics Sunday OT 3.00 16.00 48.00 2.00 60.00 120.00 Adams, Joan Vantage Logistics Sunday ACA 0.00 0.00 0.00 38.00 0.50 "
        "19.00 Units 43.00 40.00 Total $1,128.00 $1,754.00 Proof of batch 56 Page 1");
    EXPECT_EQ(text(*windows.last()),
              "Batch 56 Week ending Sunday Slip Document Week Employee What was found Error Not proofed Warning SLIP D-7 Sunday "
              "Adams, Joan Paid late");
}

TEST_F(Batches, ArePaidByWhoMayPayAndOnlyIfTheyStillCanBe) {
    // Both are global settings; the rollbacks restore them when the test ends, however it ends.
    const QScopedValueRollback offered(CLOptions.ProofingPreview, true), right(User.IsPayrollEdit, false);
    const auto command = [](QDialog& window, const char* caption) {
        return window.findChild<TQORSmoothMenu*>()->MenuItemByCaption(caption);
    };
    const auto transfer = [&](QDialog& window) { return command(window, "Total and Transfer from Dynamics"); };
    const auto may = [](int level, bool paysPeople) {
        db1.Execute(QString("UPDATE SecurityGroupObject SET AccessLevel = %1 WHERE Object_ID = 'TC01'").arg(level));
        QORSecurityManager.Initialize();
        User.IsPayrollEdit = paysPeople;
    };
    // Transferring needs both full access and the right to pay. The first pair lacks the right and
    // loses that command alone; the second has it but may just read, and loses the other two as
    // well.
    for (const auto& [level, paysPeople] : {std::pair{0, false}, {2, true}}) {
        may(level, paysPeople);
        const InNextDialog look([&](QDialog& window) {
            EXPECT_FALSE(transfer(window)->isEnabled());
            for (const char* caption : {"Approve Batch", "Synchronize Changes with Dynamics"})
                EXPECT_EQ(command(window, caption)->isEnabled(), level == 0) << caption;
            window.close();
        });
        ShowBatch(proofed, Day(-4, 6));
    }
    may(0, true);
    {
        const QScopedValueRollback paperless(CLOptions.NoProofPrint, true);
        // An error left over from a batch that no longer exists has to be cleared away by the next
        // proofing.
        db1.Execute("INSERT INTO AID_BatchError (BatchKey, Severity, Message) VALUES (999, 'E', 'Of a batch that is gone')");
        for (const auto& [batch, isShown] : {std::pair{proofed, false}, {withErrors, true}}) {
            const auto windows = g_wq.forms().size();
            const InNextDialog proof([&, isShown = isShown](QDialog& window) {
                Click(dynamic_cast<TBForm&>(window), "Preview Proofing Report");
                // The batch window itself adds one to the count, so more than that means a report
                // was opened. The clean batch 54 opens none and 55, with its errors, does.
                EXPECT_EQ(g_wq.forms().size() > windows + 1, isShown) << "only what is wrong is worth a paper there";
                EXPECT_FALSE(db1.DoesTableRowExist("AID_BatchError", "BatchKey = 999"));
                window.close();
            });
            ShowBatch(batch, Day(-1, 6));
        }
    }
    const InNextDialog work([&](QDialog& window) {
        // A No must leave the approval as it was, before the same command is confirmed below.
        session.answers.expect("This pays and bills all approved batches", Answer::No);
        transfer(window)->trigger();
        EXPECT_EQ(status(approved), "1 1");
        // Without a billing profile the approved batch 53 has an error at the moment of the
        // transfer. It is checked again then, named in the message and put back to 8 8, while the
        // others still go through.
        db1.Execute("UPDATE OrderMaster SET BillingProfileKey = NULL");
        session.answers.expect("This pays and bills all approved batches", Answer::Yes);
        session.answers.expect("approved, but have errors now: 53.");
        QWidget history;
        bool hasHeard = false; // that others have been paid
        recordChanges.Listen(&history, "PRHist", [&](const QString&, QObject*) { hasHeard = true; });
        transfer(window)->trigger();
        EXPECT_SOON(hasHeard);
        EXPECT_EQ(status(approved), "8 8");
        window.close();
    });
    ShowBatch(approved, Day(-4, 6));
}

TEST_F(Batches, HandedToThePayrollServiceAreExactlyThoseInItsFiles) {
    Configure(Key::PayrollType, "ADP");
    Configure(Key::AutoExportPerCompanyCode, "Yes");
    // Somebody with pay in batch 53 is chosen, as a slip without an amount would give the file
    // nothing to show.
    const QString someone = db1.ExecuteCommand("SELECT MIN(EmployeeKey) FROM AIM_Timecard SLIP, AIM_TimecardLine LINE WHERE "
                                               "LINE.TimecardKey = SLIP.TimecardKey AND BatchKey = 53 AND PayAmount <> 0");
    // First everyone is taken out of the service, then the one person is put back with a company
    // code and file number. That leaves 54 with people the service doesn't know, so it has to
    // fail, and 53 is cut down to the one who is known.
    db1.Execute("UPDATE EmployeePRMaster SET ADPIsActive = 0, ADPCompanyCode = NULL");
    db1.Execute("UPDATE EmployeePRMaster SET ADPIsActive = 1, ADPCompanyCode = 'AB1', ADPFileNumber = '000777' WHERE Employee_ID = '" +
                someone + "'");
    db1.Execute("DELETE FROM AIM_Timecard WHERE BatchKey = 53 AND EmployeeKey <> '" + someone + "'");
    db1.Execute("UPDATE AIM_Batch SET PayrollStatus = '1' WHERE BatchKey = 54"); // since then people there have left the service

    const QString folder = session.folder() + "/export";
    QDir().mkpath(folder);
    const auto name = [](QDialog& dialog, const QString& file) {
        auto& edit = *dialog.findChild<QLineEdit*>("fileNameEdit");
        edit.setText(file);
        QTest::keyClick(&edit, Qt::Key_Return);
    };
    // Qt's own file dialog is needed here, as a native one has no child widget called fileNameEdit
    // to type into.
    QApplication::setAttribute(Qt::AA_DontUseNativeDialogs);
    // Opens the list afresh for each question, because the command is judged on opening. The list
    // stays open, and the click on the current form further down relies on it.
    const auto offersExport = [] { return open().findChild<TQORSmoothMenu*>()->MenuItemByCaption("ADP Export")->isEnabled(); };
    EXPECT_TRUE(offersExport());
    session.answers.expect("approved, but have errors now: 54.");
    session.answers.expect("Export complete.");
    {
        const InNextDialog choose([&](QDialog& dialog) { name(dialog, folder); });
        Click(*g_wq.CurrentForm(), "ADP Export");
    }
    // Ten characters are just enough for the company code and the batch number, quotes and comma
    // included. In the file of employees they end within the file number. A file that isn't there
    // gives words that no real line would match.
    const auto firstLine = [&](const char* name) {
        QFile file(folder + name);
        return file.open(QIODevice::ReadOnly) ? QString(file.readLine().left(10)) : QString("no file");
    };
    EXPECT_EQ(firstLine("/prab1epi.csv"), "\"AB1\",\"53\"");
    EXPECT_EQ(firstLine("/prab1emp.csv"), "\"AB1\",\"000");
    // The payroll side goes to 351 and billing keeps its approval. Batch 54, which failed, goes to
    // 8 on both sides.
    EXPECT_EQ(status(approved), "351 1");
    EXPECT_EQ(status(proofed), "8 8");
    EXPECT_FALSE(offersExport()) << "what is approved for invoicing alone";
    g_wq.CurrentForm()->close();
    {
        // This second export finds nothing left to pay. It must also remove the file of the first
        // one, or the same hours could be handed over twice.
        const InNextDialog choose([&](QDialog& dialog) { name(dialog, folder); });
        session.answers.expect("Export complete.");
        ExportForPayrollService();
    }
    EXPECT_EQ(firstLine("/prab1epi.csv"), "no file") << "the old hours aren't paid again";

    // One file for all companies.
    Configure(Key::AutoExportPerCompanyCode, "No");
    Configure(Key::ADPFormat, "FORMAT6");
    // The batch has to be approved again to be exported again. This time a file is named in the
    // dialog, not a folder.
    db1.Execute("UPDATE AIM_Batch SET PayrollStatus = '1' WHERE BatchKey = 53");
    const InNextDialog choose([&](QDialog& dialog) { name(dialog, folder + "/hours.csv"); });
    ExportForPayrollService();
    EXPECT_EQ(firstLine("/hours.csv"), "\"AB1\",\"53\"");
    EXPECT_EQ(status(approved), "351 1");

    // And one of whom the service has to know more.
    Configure(Key::ADPFormat, "");
    session.answers.expect("No timecards were sent over to Dynamics.");
    QTimer look;
    // Several dialogs may follow one another here, so a timer looks for the one in front, which
    // works because timers go on during a modal dialog. It names a file for the employee changes
    // and rejects the others, so no hours are exported and the message about no timecards is
    // expected.
    QObject::connect(&look, &QTimer::timeout, &look, [&] {
        auto* dialog = qobject_cast<QDialog*>(QApplication::activeModalWidget());
        if (!dialog) return;
        dialog->windowTitle().contains("Employee Changes") ? name(*dialog, folder + "/people.csv") : dialog->reject();
    });
    look.start(5);
    ExportForPayrollService();
    EXPECT_EQ(firstLine("/people.csv"), "\"AB1\",\"000");
}

// Whoever changes hours takes back what was approved of them, and nothing of what is paid or billed.
TEST_F(Batches, AreOpenAgainWhereTheyWereApproved) {
    // A side at 1 falls back to 0, whereas 7 and 9 stay, and the two sides don't affect each
    // other: 9 1 becomes 9 0.
    for (const auto& [before, after] : {std::pair{"1 7", "0 7"}, {"7 1", "7 0"}, {"1 1", "0 0"}, {"9 1", "9 0"}, {"1 9", "0 9"}}) {
        // section() cuts the pair at its blank: "9 1" gives 9 for payroll and 1 for billing.
        db1.Execute(QString("UPDATE AIM_Batch SET PayrollStatus = '%1', BillingStatus = '%2' WHERE BatchKey = 54")
                        .arg(QString(before).section(' ', 0, 0), QString(before).section(' ', 1)));
        ReopenBatch(proofed);
        EXPECT_EQ(status(proofed), after) << before;
    }
}

TEST_F(Batches, TellWhoListsPlacementsWhichOfThemAreBilled) {
    QWidget list;
    int heard = 0;
    // Counts the notices for the list of placements. They come later, so the counts are waited
    // for: one for the fee, one for the deleted slip and one for the deleted batch.
    recordChanges.Listen(&list, "OrderCareer", [&](const QString&, QObject*) { ++heard; });
    {
        const InNextDialog work([&](QDialog& window) {
            {
                // The fee goes straight into the field that has the focus when the slip opens,
                // without a key to reach it first; the star stores it.
                const InNextDialog slip([](QDialog&) { QTest::keyClicks(QApplication::focusWidget(), "9000*"); });
                Press(Qt::Key_Return);
            }
            EXPECT_EQ_SOON(heard, 1);
            EXPECT_EQ(db1.ExecuteCommand("SELECT BillRate FROM AIM_TimecardLine LINE, AIM_Timecard SLIP WHERE SLIP.TimecardKey = "
                                         "LINE.TimecardKey AND BatchKey = 67"),
                      "9000.0000")
                << "the fee is typed at once";
            Front(window);
            session.answers.expect("Delete the selected timecard?", Answer::Yes);
            Press(Qt::Key_Delete);
            window.close();
        });
        ShowBatch(career, Day(-1, 6));
    }
    EXPECT_EQ_SOON(heard, 2);
    TBaseScrollForm& batches = open();
    select(batches, career);
    session.answers.expect("Delete the highlighted batch?", Answer::Yes);
    QTest::keyClick(&batches, Qt::Key_Delete);
    EXPECT_EQ_SOON(heard, 3);
}

TEST_F(Batches, AreMadeAndDescribed) {
    // With no code set up for it, the type Career has to be refused, and the field must fall back
    // to Temp.
    Configure(Key::CareerCode, "");
    // Made before the edits, since it reports how the database differs from the state it started
    // with.
    const Changes changes(session.database);
    int batch = 0;
    {
        session.answers.expect("No Career billing code has been selected");
        const InNextDialog make([](QDialog& window) {
            auto& form = dynamic_cast<TBForm&>(window);
            form.fieldNamed(u"pdcbBatchType")->SetEditText("C - Career");
            EXPECT_EQ(form.fieldNamed(u"pdcbBatchType")->GetEditText(), "T - Temp");
            form.fieldNamed(u"memComment")->FocusEdit();
            QTest::keyClicks(QApplication::focusWidget(), "Late slips");
            Press(Qt::Key_Return);
        });
        // Without a number a new batch is made and its key returned; with one, as below, that
        // batch is edited and the same number comes back.
        batch = EditBatchProperties();
    }
    const InNextDialog approve([](QDialog& window) {
        auto& form = dynamic_cast<TBForm&>(window);
        form.fieldNamed(u"pdcbPayrollStatus")->SetEditText("1 - Approved");
        Press(Qt::Key_F9);
    });
    EXPECT_EQ(EditBatchProperties(proofed), proofed);
    // The new key and the date change with each run and are replaced by words. The pattern takes
    // either the word today or the written date for Sunday.
    EXPECT_EQ(
        changes.text({{"BatchKey " + QString::number(batch), "the new one"}, {"today|" + Day(-1, 6).toString(Qt::ISODate), "Sunday"}}),
        unwrapped(R"(
        AIM_Batch 54: PayrollStatus 1 (was 7)
        new AIM_Batch: the new one, BatchType T, InvoiceDate Sunday, Comment Late slips, CreateUser demo, LastWeekEnding Sunday)"));
}

TEST_F(Batches, EndTheirWeekOnTheDayThatTheOfficeNames) {
    const QDate today = QDate::currentDate();
    for (int day = 1; day <= 7; ++day) { // 1 is Sunday
        StoreSetting(Key::DayWeekending.key, QString::number(day));
        const QDate last = LastDayOfPreviousTimecardWeek();
        // Qt counts Monday as 1 and Sunday as 7. The remainder turns that into the office's count:
        // Sunday gives 7 % 7 + 1 = 1 and Saturday 6 % 7 + 1 = 7.
        EXPECT_EQ(last.dayOfWeek() % 7 + 1, day);
        // Today itself counts if the week ends on it, so the distance runs from 0 to 6 days.
        EXPECT_TRUE(last <= today && last.daysTo(today) < 7) << day;
    }
}

TEST_F(Batches, ChooseAmongTheGroupsOfTheirBranch) {
    // CHI gets one group and the other branches another, so a list that ignored the branch would
    // show two rows instead of one.
    db1.Execute("UPDATE OrderMaster SET UserDefined3 = CASE Branch_ID WHEN 'CHI' THEN 'Night' ELSE 'Day' END");
    const InNextDialog choose([](QDialog& window) {
        auto& form = dynamic_cast<TBForm&>(window);
        {
            // Setting the choice opens the list of groups at once, so its handler has to be there
            // before.
            const InNextDialog pick([](QDialog& groups) {
                EXPECT_EQ(groups.findChild<QAbstractItemView*>()->model()->rowCount(), 1);
                QTest::keyClick(&groups, Qt::Key_Return);
            });
            form.fieldNamed(u"rbGroup")->SetEditText("1");
        }
        Click(form, "Select");
    });
    const auto group = ChooseExpectedGroup("CHI");
    ASSERT_TRUE(group);
    EXPECT_EQ(group->kind + ' ' + group->key, "GR Night");
    // The minus is applied before the remainder: Wednesday gives -3 % 7 = -3 and Sunday -7 % 7 =
    // 0, so a Sunday is its own end of the week.
    const QDate today = QDate::currentDate(), end = today.addDays(-today.dayOfWeek() % 7); // the last Sunday, which may be today
    EXPECT_EQ(DateText(group->first) + ' ' + DateText(group->last), DateText(end.addDays(-6)) + ' ' + DateText(end));
}

TEST_F(Batches, AreOfferedForWhateverIsLookedUp) {
    RegisterLookups();
    // Answers the request for an order with a fixed one, so no window opens for it. The guard
    // takes the answer out again for later tests.
    RegisterRequest<ChooseOrder>([](const ChooseOrder&) { return ChosenOrder{"00000005", "Acme", "Packer", {}, {}}; });
    const auto back = qScopeGuard([] { RegisterRequest<ChooseOrder>({}); });
    const auto pickDivision = [](QDialog& list) {
        QTest::keyClicks(list.findChild<QLineEdit*>("pdeCriteria"), "Lakeshore");
        QTest::keyClick(list.findChild<QLineEdit*>("pdeCriteria"), Qt::Key_Return);
        QTest::keyClick(&list, Qt::Key_F9);
    };
    const auto pickBranch = [](QDialog& list) { QTest::keyClick(&list, Qt::Key_Return); };
    const struct {
        const char *choice, *found;
        std::function<void(QDialog&)> pick;
    } cases[] = {{"rbDivision", "DV 00000001 Customer/Division:  Lakeshore Distribution / Elk Grove Warehouse", pickDivision},
                 {"rbOrder", "OM 00000005 Acme / Order 00000005 / Packer", {}},
                 {"rbBranch", "PC CHI Branch:  CHI - Chicago Loop", pickBranch}};
    for (const auto& one : cases) {
        const InNextDialog choose([&](QDialog& window) {
            auto& form = dynamic_cast<TBForm&>(window);
            std::optional<InNextDialog> list;
            // The first list, opened by making the choice, is cancelled; F2 has to bring it up
            // again, and this time something is picked. The order has no pick function and needs
            // no list.
            if (one.pick) list.emplace([](QDialog& dialog) { dialog.reject(); });
            form.fieldNamed(QString(one.choice))->SetEditText("1");
            if (one.pick) list.emplace(one.pick);
            QTest::keyClick(&form, Qt::Key_F2);
            // The handler for the list is dropped before the choice is confirmed, so it isn't left
            // waiting for another dialog.
            list.reset();
            Click(form, "Select");
        });
        const auto group = ChooseExpectedGroup({});
        ASSERT_TRUE(group) << one.choice;
        EXPECT_EQ(group->kind + ' ' + group->key + ' ' + group->name, one.found);
    }
}

TEST_F(Batches, GetTheMissingSlipsOfAWeek) {
    ExpectedGroup week{.kind = "CM", .key = "00000001", .name = "Customer:  Lakeshore"};
    week.first = Day(-1);
    week.last = Day(-1, 6);
    const Opened opened({"EMAIL", "SMS"});
    const QString sunday = db1.ExecuteCommand("SELECT MAX(Assignment_ID) FROM OrderAssignment WHERE Customer_ID = '00000001' AND "
                                              "End_Actual_Date IS NULL AND IsBookedSoft = 0");
    // Moves one assignment's start to the morning of the week's last day, to check that the end of
    // the range is included.
    db1.Execute("UPDATE OrderAssignment SET Start_DateTime = '" + DayText(-1, 6) + " 08:00 AM' WHERE Assignment_ID = '" + sunday + "'");
    QList<int> rows; // that were asked for
    const InNextDialog work([&](QDialog& window) {
        auto& list = *window.findChild<TQORGridSQL*>();
        shoot(window, "expected");
        const int count = list.GetRowCount();
        ASSERT_GT(count, 5);
        EXPECT_TRUE(list.SelectRow({"Assignment ID"}, {sunday})) << "who begins on the last day has hours, too";
        list.SetRow(1);
        // Leaves rows 1, 3 and 4 without a slip. The others count as entered, and F9 has to pass
        // over them.
        for (int row = 1; row <= count; ++row) list.SetCellText("Entered", row == 2 || row > 4 ? "Yes" : "", row);
        QTest::keyClick(&window, Qt::Key_F9);
        EXPECT_EQ(rows, (QList{1, 3, 4}));
        EXPECT_EQ(list.CellText("Entered", 1) + list.CellText("Entered", 3), "Yes") << "one of them didn't work";

        const Opened records({"OA02", "OM01"});
        for (const char* view : {"View Assignment", "View Order"}) Choose(list.view(), view);
        ASSERT_EQ(records.size(), 2);
        // The records come in the order of the two commands, and both have to belong to the
        // selected row.
        EXPECT_EQ(records[0].record + records[1].record, list.CellText("Assignment ID") + list.CellText("Order ID"));

        for (const auto& [tick, command, address] :
             {std::tuple{"Email ?", "EMail Selected", "Email Address"}, {"SMS ?", "SMS Selected", "SMS Address"}}) {
            // Row 2 is ticked without being selected, so the address must come from the tick and
            // not from the current row.
            list.SetCellText(tick, "1", 2);
            Click(dynamic_cast<TBForm&>(window), command);
            ASSERT_FALSE(opened.empty());
            EXPECT_EQ(opened.back().record, list.CellText("Employee ID", 2));
            EXPECT_EQ(opened.back().detail, list.CellText(address, 2));
        }
        EXPECT_EQ(opened.size(), 2);
        window.close();
    });
    // Stands in for the window where slips are entered: it is called once and moves on by itself
    // through next().
    ShowExpectedSlips(week, [&](SlipEntry& entry) {
        const auto& list = *QApplication::activeModalWidget()->findChild<TQORGridSQL*>();
        // The first row is noted here and the rest in the loop. At row 3 next() is told false, so
        // that row isn't marked as entered, but row 4 still follows. After it there is none left
        // and the loop ends with 1, 3 and 4.
        rows.append(list.GetRow());
        EXPECT_EQ(entry.person.employee, list.CellText("Employee ID"));
        while (entry.next(list.GetRow() != 3)) rows.append(list.GetRow());
    });
}

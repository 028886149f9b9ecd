/*
 * Drives the entry forms as a user would, by keys, clicks and field texts, and then checks what
 * they have stored in the History, Planner and ResumeStatus tables. A typical test opens a form on
 * a key, edits its fields, saves, and reads the first row back as text. The database and the
 * current user's rights are shared through globals, while the message boxes a step will raise are
 * announced to the session before that step runs. The second fixture builds on the first and adds
 * email addresses and a mail server, so its tests can also check who was written to. The last
 * tests need no form and check the arithmetic of appointment times.
 */
#include "controls/fields/combo.h"
#include "controls/fields/date_time.h"
#include "controls/grid/grid.h"
#include "controls/widgets/context_browser.h"
#include "core/dates.h"
#include "core/files.h"
#include "core/sql.h"
#include "history/choice_row.h"
#include "history/screens.h"
#include "papers/values/record_values.h"
#include "platform/mail_account.h"
#include "platform/mime.h"
#include "platform/rich_text/rich_text.h"
#include "screens/forms/list_form.h"
#include "screens/history/appointment_time.h"
#include "screens/history/attachment_row.h"
#include "screens/history/entry_files.h"
#include "screens/history/planned_item.h"
#include "screens/history/resume.h"
#include "screens/openers.h"
#include "screens/records/record_changes.h"
#include "screens/requests.h"
#include "support/changes.h"
#include "support/days.h"
#include "support/mail_servers.h"
#include "support/person.h"
#include "support/played_office.h"
#include "support/session.h"
#include "support/windows.h"
#include "terms/requests.h"

#include <QTabWidget>

#include <thread>

// Ann works for Acme, where Carl answers the telephone.
class EntryEditor : public testing::Test {
protected:
    // The keys inserted here are used as literals throughout: employee 00000007, customer
    // 00000001, its division 00000002 and contact 00000003. The contact has no customer of his
    // own; Acme is reached through the division, so the chain must stay whole for the tests that
    // expect Acme in a contact's entry.
    EntryEditor() {
        RegisterHistoryScreens();
        db1.Execute("INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name, Status) VALUES "
                    "('00000007', 'Ann', 'Lee', '1')");
        db1.Execute("INSERT INTO CustomerMaster (Customer_ID, Customer_Name) VALUES ('00000001', 'Acme')");
        db1.Execute("INSERT INTO DivisionMaster (Division_ID, Customer_ID, Division_Name) VALUES "
                    "('00000002', '00000001', 'Works')");
        db1.Execute("INSERT INTO ContactMaster (Contact_ID, Division_ID, First_Name, Last_Name) "
                    "VALUES ('00000003', '00000002', 'Carl', 'Poe')");
    }

    // Dereferences the current form right after opening, so it is meant for openings that do bring
    // up a form. Where an opening is expected to be refused, the test calls OpenScreen itself.
    static TBForm& open(const Opening& opening) {
        OpenScreen(opening);
        return *g_wq.CurrentForm();
    }
    // Starts a new entry: the key goes in as owner and no record is given. The key may also be a
    // list separated by semicolons, in which a part such as CT-00000003 names its own context.
    static TBForm& add(const char* mode, const char* context = "EM", const char* key = "00000007") {
        return open({.screen = "HT02", .owner = QLatin1String(key), .detail = QLatin1String(mode), .context = QLatin1String(context)});
    }
    // Opens a stored entry by its History_ID, which goes in as record instead of owner.
    static TBForm& edit(const QString& entry) { return open({.screen = "HT02", .record = entry, .detail = "HISTORY", .context = "EM"}); }
    static void choose(TBForm& form, const char* combo, const char* code) {
        form.fieldNamed(QString::fromLatin1(combo))->SetEditText(QLatin1String(code));
    }
    // Returns the first row with a bar after every value, the last one included: one column
    // holding 00000001 gives "00000001|". That is why expected texts end in a bar and why keys are
    // cut with chopped(1). The table name is pasted in behind FROM, so it can carry a WHERE
    // clause.
    static QString rowOf(const char* columns, const char* table = "History") {
        return db1.Query(QString("SELECT %1 FROM %2").arg(QLatin1String(columns), QLatin1String(table))).joined(0, "|");
    }

    // As a member it is built before the constructor body runs, so it already stands when the rows
    // are inserted there.
    Session session;
};

// A call is written down without the mouse, stands in the history at once, is corrected there and taken back.
TEST_F(EntryEditor, KeepsACall) {
    TBForm& view = open({.screen = "HT03", .owner = "00000007", .context = "EM"});
    TQORGridSQL& grid = dynamic_cast<TBaseViewGridForm&>(view).viewGridSQL();
    Click(view, "Add History");
    TBForm& entry = *g_wq.CurrentForm();
    EXPECT_EQ(entry.windowTitle(), "Add History Item - Ann Lee");
    // Taken before the entry is saved, so that the text compared below contains just what this
    // save has written.
    const Changes changes(session.database);
    // The keys below go to whichever widget has the focus, so the form must be in front first. The
    // first text lands in the subject, and Tab leads on to the comment.
    Front(entry);
    QTest::keyClicks(QApplication::focusWidget(), "Ann's raise");
    Press(Qt::Key_Tab);
    QTest::keyClicks(QApplication::focusWidget(), "Wouldn't say \"yes\"");
    choose(entry, "pdcbEvent", "FU");
    choose(entry, "pdcbMethod", "P");
    entry.fieldNamed(u"pdchkPayrollRelated")->SetEditText("1");
    // The second of the mood choices, counted from 0, is stored as A.
    entry.findChild<ChoiceRow*>("gbMood")->Choose(1);
    shoot(entry, "entry_new");
    Press(Qt::Key_F9);
    EXPECT_EQ(changes.text(), unwrapped(R"(
        new History: History_ID 00000001, Event FU, Event_Method P, InternetSMTPSubject Ann's raise, Comment Wouldn't say "yes",
            Actual_DateTime now, Actual_User demo, MoodIndicator A, AutoPlanningStatus NO, IsPayrollRelated 1, Employee_ID 00000007,
            Employee_Name Lee, Ann, CreateDatetime now, ModifyDatetime now)"));
    // The view is another window that hears of the new entry, so its grid is given time to catch
    // up.
    EXPECT_EQ_SOON(grid.GetRowCount(), 1);

    Front(view);
    Press(Qt::Key_F3);
    TBForm& again = *g_wq.CurrentForm();
    // If F3 had opened nothing, the current form would still be the view, and the steps below
    // would close that instead of an entry.
    ASSERT_NE(&again, &view);
    EXPECT_EQ(again.windowTitle(), "Edit History Item - Ann Lee");
    EXPECT_TRUE(again.close()) << "nothing has changed";
    Press(Qt::Key_F3);
    TBForm& changed = *g_wq.CurrentForm();
    Type(changed, "pdmemoComment", "Said yes");
    // Answering Yes saves before closing, so close() still succeeds. The mood chosen earlier has
    // to survive, although only the comment was typed.
    session.answers.expect("Changes have not been saved", Answer::Yes);
    EXPECT_TRUE(changed.close());
    EXPECT_EQ(rowOf("Comment, MoodIndicator"), "Said yes|A|");

    Front(view);
    Press(Qt::Key_F3);
    // Deleting asks first and reports afterwards; both messages are announced in the order in
    // which they come.
    session.answers.expect("You are about to remove this record.", Answer::Yes);
    session.answers.expect("Delete successful");
    Click(*g_wq.CurrentForm(), "Delete");
    EXPECT_EQ_SOON(grid.GetRowCount(), 0);
}

// With the setting on, the creation time is that of the opening and the modification time that of
// the saving, so their distance tells the duration.
TEST_F(EntryEditor, TellsHowLongItWasOpen) {
    Configure(Key::TrackHistoryDuration, "Yes");
    TBForm& entry = add("HISTORY");
    // Waiting until a full second has passed makes the two times differ even if they are stored
    // without fractions. Were they equal, the CASE would yield NULL and the row would read "|".
    const QDateTime nextSecond = QDateTime::currentDateTime().addSecs(1);
    Type(entry, "pdmemoComment", "A long call");
    EXPECT_SOON(QDateTime::currentDateTime() > nextSecond);
    Press(Qt::Key_F9);
    EXPECT_EQ(rowOf("CASE WHEN CreateDateTime < ModifyDateTime THEN 'yes' END"), "yes|");
}

// Goes through the ways in which a save can fail and checks after them that the form stays open
// with its text.
TEST_F(EntryEditor, LosesNoText) {
    // Opened with neither owner nor context, so there is no record to which the entry could
    // belong.
    TBForm& lost = open({.screen = "HT02", .detail = "HISTORY"});
    choose(lost, "pdcbEvent", "GC");
    session.answers.expect("This entry belongs to no record");
    Click(lost, "Save");
    EXPECT_TRUE(lost.isVisible());
    // Deleted directly, because close() would ask about the unsaved event.
    delete &lost;
    for (const char* mode : {"HISTORY", "TASK"}) EXPECT_TRUE(add(mode).close()) << "nobody has written anything";
    TBForm& entry = add("HISTORY");
    Type(entry, "pdmemoComment", "Important");
    // An entry without a date is refused. A valid date is then put back so that the next save
    // fails for the missing employee and not for this again.
    entry.fieldNamed(u"pddtActualDateTime")->SetEditText({});
    session.answers.expect("Date");
    Click(entry, "Save");
    entry.fieldNamed(u"pddtActualDateTime")->SetEditText("03/04/2026 09:00 AM");
    // The employee disappears while the form is open. The save must write no row, and the memo
    // must stay enabled so that the words can still be copied or changed.
    db1.Execute("DELETE FROM EmployeeMaster");
    session.answers.expect("no longer exists");
    Click(entry, "Save");
    ASSERT_TRUE(entry.isVisible());
    EXPECT_TRUE(entry.fieldNamed(u"pdmemoComment")->edit()->isEnabled());
    EXPECT_EQ(rowOf("COUNT(*)"), "0|");
    // Cancel keeps the form open, hence close() returns false. It also shows that the failed saves
    // haven't marked the text as stored.
    session.answers.expect("Changes have not been saved", Answer::Cancel);
    EXPECT_FALSE(entry.close());
}

// Planner items without an employee, contact or order are completed in the Planner itself, since
// there is nobody in whose history the result could stand.
TEST_F(EntryEditor, KeepsWhatCameOfAnItemAboutNobody) {
    for (const char* subject : {"Count the chairs", "Count the tables"})
        db1.Execute(QString("EXECUTE PLANNER_INSERT @Subject = '%1', @UserOwner = 'demo', @EventCode = 'GC', @Comment = '', "
                            "@IsCompleted = 0, @IsTimeless = 0, @DatetimeSuggested = '03/04/2026'")
                        .arg(QLatin1String(subject)));
    // The record may be a list of keys separated by commas; both items are then completed by one
    // form.
    TBForm& entry = open({.screen = "HT02", .record = db1.Query("SELECT PlannerKey FROM Planner").texts().join(u',')});
    Type(entry, "pdmemoComment", "Two are missing");
    Click(entry, "Save");
    EXPECT_EQ(rowOf("COUNT(*)"), "0|");
    // NULLIF turns 0 into NULL, which COUNT skips, so the first value is the number of completed
    // items. Both get the common comment, but each keeps its own subject.
    EXPECT_EQ(rowOf("COUNT(NULLIF(IsCompleted, 0)), MIN(Comment), MIN(Subject), MAX(Subject)", "Planner"),
              "2|Two are missing|Count the chairs|Count the tables|");

    // Making one item open again lets the query in the next line pick just that one. Edited alone,
    // an item does take over a changed subject and event.
    db1.Execute("UPDATE Planner SET IsCompleted = 0 WHERE Subject = 'Count the chairs'");
    TBForm& again = open({.screen = "HT02", .record = rowOf("PlannerKey", "Planner WHERE IsCompleted = 0").chopped(1)});
    Type(again, "pdeEmailSubject", "Counted the chairs");
    choose(again, "pdcbEvent", "FU");
    Click(again, "Save");
    EXPECT_EQ(rowOf("IsCompleted, EventCode", "Planner WHERE Subject = 'Counted the chairs'"), "1|FU|");
}

// Some tasks are done at once. The second can't be written down, so the first isn't either, until both can. The third one a colleague
// has done meanwhile.
TEST_F(EntryEditor, IsSavedAgainAfterAFailure) {
    User.IsHistoryDelete = false; // he may write new entries only
    // The three tasks differ in their comment alone, by which the trigger and the update below
    // tell them apart.
    PlannedItem task{.event = "FU", .user = User.ID, .suggested = QDateTime::currentDateTime()};
    task.links[TQORContext::Employee] = "00000007";
    QStringList tasks;
    for (const char* comment : {"First", "Second", "Third"}) {
        task.comment = QLatin1String(comment);
        tasks.append(InsertPlannedItem(task));
    }
    // Refuses the row with the comment Second and rolls back, which stands for a database error in
    // the middle of a series.
    Define("CREATE TRIGGER Refusal ON History AFTER INSERT AS IF EXISTS (SELECT * FROM inserted "
           "WHERE Comment = 'Second') BEGIN RAISERROR ('No room.', 16, 1) ROLLBACK END");
    TBForm& entry = open({.screen = "HT02", .record = tasks.join(u',')});
    // Done after the form has read the tasks, so the form has to notice at saving time that this
    // one is already completed.
    db1.Execute("UPDATE Planner SET IsCompleted = 1 WHERE Comment = 'Third'");
    session.answers.expect("No room.");
    Click(entry, "Save");
    const QString stored = "SELECT COUNT(*) FROM History";
    // The entry for First had been inserted before Second failed. The count of 0 shows that the
    // series is written as a whole or not at all.
    EXPECT_EQ(db1.ExecuteCommand(stored), "0");
    Define("DROP TRIGGER Refusal");
    // The same form is saved again without being reopened. First and Second are written and Third
    // is left out, which makes 2. As the user may write new entries only, the retry must still
    // count as new.
    Click(entry, "Save");
    EXPECT_EQ(db1.ExecuteCommand(stored), "2");
}

// When the row vanishes behind an open form, neither refreshing nor saving may take away the text
// on the screen.
TEST_F(EntryEditor, KeepsTheTextOfADeletedEntry) {
    db1.Execute("EXECUTE HISTORY_INSERT @EventCode = 'GC', @Comment = 'Met', @EmployeeKey = '00000007'");
    // Records the openings of this screen, so that the print request can be examined by its detail
    // and owner.
    const Opened papers({"DOSSIER"});
    TBForm& entry = edit(rowOf("History_ID").chopped(1));
    Click(entry, "Print");
    EXPECT_EQ(papers[0].detail + u' ' + papers[0].owner, "frmHistory " + rowOf("History_ID").chopped(1));
    db1.Execute("DELETE FROM History");
    // Refresh asks first whether to drop changes and only then finds that the row is gone. It must
    // not clear the fields before it knows that there is something to load.
    session.answers.expect("discard any changes", Answer::Yes);
    session.answers.expect("no longer exists");
    Click(entry, "Refresh");
    EXPECT_EQ(entry.fieldNamed(u"pdmemoComment")->GetEditText(), "Met");
    Type(entry, "pdmemoComment", "Met twice");
    session.answers.expect("no longer exists");
    Click(entry, "Save");
    EXPECT_TRUE(entry.isVisible());
}

// Ticking the calendar box makes Save go on to a new calendar item, which takes over the subject
// and the comment.
TEST_F(EntryEditor, GoesOnToTheCalendar) {
    TBForm& entry = add("HISTORY");
    entry.fieldNamed(u"pdeEmailSubject")->SetEditText("Call back");
    entry.fieldNamed(u"pdmemoComment")->SetEditText("After three");
    entry.fieldNamed(u"pbcbAutoCreateCalendar")->SetEditText("1");
    // Another page than the first is on top when Save is pressed; the texts must reach the
    // calendar item all the same.
    entry.findChild<QTabWidget*>()->setCurrentIndex(1); // where he has looked for an address
    Click(entry, "Save");
    TBForm& item = *g_wq.CurrentForm();
    EXPECT_EQ(item.GetScreenID(), "AG04");
    EXPECT_EQ(shown(item, "pdeEmailSubject") + ", " + shown(item, "pdmemoComment"), "Call back, After three");
}

// A call with a class is a sales call; it belongs to the contact and to all that he stands for.
TEST_F(EntryEditor, KnowsSalesCalls) {
    TBForm& entry = add("HISTORY", "CT", "00000003");
    // The classification can be filled in only once the entry is marked as a sales call, and from
    // then on it is required.
    EXPECT_FALSE(entry.fieldNamed(u"pdcbClassification")->edit()->isEnabled());
    entry.fieldNamed(u"pbcbIsContactCallReport")->SetEditText("1");
    shoot(entry, "entry_contact");
    choose(entry, "pdcbEvent", "GC");
    session.answers.expect("Classification");
    Click(entry, "Save");
    // The lowest code is read from the table, so that the test doesn't depend on which codes are
    // set up. The method is chosen in the same way.
    choose(entry, "pdcbClassification", qPrintable(db1.ExecuteCommand("SELECT MIN(Code) FROM IO_ContactCallClass")));
    choose(entry, "pdcbMethod", qPrintable(db1.ExecuteCommand("SELECT MIN(Code) FROM IO_HistoryMethod")));
    Click(entry, "Save");
    // Only the contact was given. Division, customer and the customer's name have been found
    // through him.
    EXPECT_EQ(rowOf("Contact_ID, Division_ID, Customer_ID, Customer_Name, AutoPlanningStatus"), "00000003|00000002|00000001|Acme|NO|");
    // Although HT02 is asked for, a stored sales call opens in CR01.
    EXPECT_EQ(edit(rowOf("History_ID").chopped(1)).GetScreenID(), "CR01");

    // The same kind of entry can be started from its own screen. No event is chosen here, as a
    // report needs just its classification to be saved.
    TBForm& report = open({.screen = "CR01", .owner = "00000003", .context = "CT"});
    EXPECT_EQ(report.windowTitle(), "Sales Call Report - Carl Poe");
    shoot(report, "entry_report");
    choose(report, "pdcbClassification", qPrintable(db1.ExecuteCommand("SELECT MIN(Code) FROM IO_ContactCallClass")));
    Click(report, "Save");
    EXPECT_EQ(db1.ExecuteCommand("SELECT COUNT(*) FROM CallReport WHERE Contact_ID = '00000003'"), "2");

    // Marks both calls as payroll matters, whose text is shown only to those with the payroll
    // right.
    db1.Execute("UPDATE History SET Comment = 'Pays 50', IsPayrollRelated = 1");
    for (const char* said : {"Pays 50", ""}) { // by who may edit payroll, and by who may not
        EXPECT_EQ(db1.ExecuteCommand("SELECT MAX(Summary) FROM CallReport"), said);
        // The grid's procedure and CallReport have to hide the same text. Both calls carry the
        // same comment by now, so it doesn't matter which one is the first row.
        EXPECT_EQ(db1.Query(QString("EXECUTE GRID_vwHistoryCallReport '1', '%1'").arg(rowOf("History_ID").chopped(1))).value(0, u"Comment"),
                  said);
        // Takes the right away at the end of the first round, so the second round expects the text
        // to be empty.
        db1.Execute("UPDATE CFG_UserProfile SET IsPayrollEdit = 0");
    }
}

// An entry about Ann turns out to be about Carl as well.
TEST_F(EntryEditor, IsLinkedToOthers) {
    // Stands in for the order list and at once reports order 00000009 as the one added, without
    // any window. The order itself is inserted further down, before the link is triggered.
    RegisterOpener("OM02", [](const Opening& list) { list.added("00000009"); });
    db1.Execute("EXECUTE HISTORY_INSERT @EventCode = 'GC', @Comment = 'Met', @EmployeeKey = '00000007'");
    TBForm& entry = edit(rowOf("History_ID").chopped(1));
    auto* menu = entry.findChild<TQORSmoothMenu*>();
    // Looks the item up anew at each call, so the enabled state read is the one after the latest
    // link.
    const auto link = [menu](const char* to) { return menu->SubItemByCaption(QString("Add Link"), QLatin1String(to)); };
    EXPECT_FALSE(link("Link to Employee")->isEnabled());
    const Opened masters({"EM01"});
    // Emits the signal that a click on the employee's name would send; the master screen should
    // then be asked for once.
    Q_EMIT entry.findChild<TQORLabelContextBrowser*>()->jumpToContext(TQORContext::Employee, "00000007");
    EXPECT_EQ(masters.size(), 1);
    // Must be in place before the menu item is triggered, because the trigger is what brings up
    // the dialog. It searches for Poe and takes the row found with F3.
    const InNextDialog pick([](QDialog&) {
        QTest::keyClicks(QApplication::focusWidget(), "Poe");
        Press(Qt::Key_Return);
        Press(Qt::Key_F3);
    });
    link("Link to Contact")->trigger();
    EXPECT_FALSE(link("Link to Contact")->isEnabled());
    // The order gets its customer and division from the division Works, so it belongs to the same
    // customer as the contact linked just before.
    db1.Execute("INSERT INTO OrderMaster (Order_ID, Customer_ID, Division_ID) SELECT '00000009', "
                "Customer_ID, Division_ID FROM DivisionMaster WHERE Division_Name = 'Works'");
    ASSERT_TRUE(link("Link to Order")->isEnabled());
    link("Link to Order")->trigger();
    RegisterOpener("OM02", {});
    // After an employee, a contact and an order have been linked, the parent item itself is
    // expected to be off.
    EXPECT_FALSE(menu->MenuItemByCaption("Add Link")->isEnabled());
    Click(entry, "Save");
    // Division and customer were not linked by hand; they came along with the contact and the
    // order.
    EXPECT_EQ(rowOf("Employee_Name, Contact_Name, Division_Name, Customer_Name, Order_ID"), "Lee, Ann|Carl Poe|Works|Acme|00000009|");
}

// Who asks for an entry from another window says what it is about.
TEST_F(EntryEditor, KnowsWhomItIsAbout) {
    // The row in OrderCareer places Ann on the order. This is what later lets an entry opened on
    // the order alone find her.
    db1.Execute("INSERT INTO OrderMaster (Order_ID, Customer_ID, Division_ID, OrderType) VALUES ('00000009', '00000001', '00000002', 'C') "
                "INSERT INTO OrderCareer (Order_ID, Employee_ID) VALUES ('00000009', '00000007')");
    // Which event is taken doesn't matter here, but an entry needs one, so the first is picked.
    const auto save = [](TBForm& entry) {
        dynamic_cast<TQORCombo&>(*entry.fieldNamed(u"pdcbEvent")).SetItemIndex(0);
        Click(entry, "Save");
    };
    for (const bool isPlanned : {true, false}) {
        // The planned step ends up in Planner and the other one in History, both with the same
        // three keys.
        Request(CareerStep{.order = "00000009", .employee = "00000007", .contact = "00000003", .isPlanned = isPlanned});
        save(*g_wq.CurrentForm());
    }
    const char* about = "Employee_Name, Contact_Name, Order_ID";
    EXPECT_EQ(rowOf(about), "Lee, Ann|Carl Poe|00000009|");
    EXPECT_EQ(rowOf("EmployeeKey, ContactKey, OrderKey", "Planner"), "00000007|00000003|00000009|");

    // rowOf reads the first row, so the earlier entry has to go before the next one is checked.
    db1.Execute("DELETE FROM History");
    save(add("HISTORY", "OM", "00000009"));
    EXPECT_EQ(rowOf(about), "Lee, Ann||00000009|") << "he was placed there";

    db1.Execute("DELETE FROM History");
    // The bare key takes the context EM, while the prefix CT- makes the second one a contact. Two
    // separate entries result, one for each person.
    save(add("HISTORY", "EM", "00000007;CT-00000003"));
    // Each row has just one of the two names, and ISNULL picks the one that is there. Sorting puts
    // Carl Poe before Lee, Ann.
    EXPECT_EQ(db1.Query("SELECT ISNULL(Employee_Name, Contact_Name) FROM History ORDER BY 1").texts().join(", "), "Carl Poe, Lee, Ann");
}

// Three limits in turn: the entry is held by a colleague, the user may not change stored entries,
// and the user may not see payroll matters.
TEST_F(EntryEditor, IsOnlyForThoseWhoMay) {
    db1.Execute("EXECUTE HISTORY_INSERT @EventCode = 'GC', @Comment = 'Earns 50', @EmployeeKey = "
                "'00000007', @IsPayrollRelated = '1'");
    const QString entry = rowOf("History_ID").chopped(1);
    {
        // Holds the entry for ANNA until the end of the block. The block is there so that the lock
        // is gone when the entry is opened again below.
        const OtherDesk anna("History", entry);
        session.answers.expect("in use by ANNA");
        TBForm& held = edit(entry);
        for (const char* change : {"Save", "Delete", "Add Link"})
            EXPECT_FALSE(held.findChild<TQORSmoothMenu*>()->MenuItemByCaption(change)->isEnabled()) << change;
        held.close();
    }
    // Without this right a stored entry can still be read, but its text can't be edited and Save
    // and Delete are off.
    User.IsHistoryDelete = false;
    TBForm& reading = edit(entry);
    const auto* menu = reading.findChild<TQORSmoothMenu*>();
    EXPECT_FALSE(menu->SaveMenu()->isEnabled());
    EXPECT_TRUE(reading.fieldNamed(u"pdmemoComment")->IsReadOnly()) << "nobody types in vain";
    EXPECT_FALSE(menu->MenuItemByCaption("Delete")->isEnabled());
    EXPECT_TRUE(g_wq.CurrentForm()->close());
    // The entry is a payroll matter, so it isn't opened at all and a message names the screen.
    // OpenScreen is called directly because there will be no form to return.
    User.IsPayrollEdit = false;
    session.answers.expect("HT02");
    OpenScreen({.screen = "HT02", .record = entry, .context = "EM"});
}

// Follows a file from choosing it through storing it to a later change of its kind, with its
// content unchanged at the end.
TEST_F(EntryEditor, CarriesAFile) {
    const QString path = session.folder() + "/cv.Docx", table = session.folder() + "/pay.xlsx";
    for (const QString& name : {path, table}) {
        QFile file(name);
        // The length is given because the content begins with a zero byte, at which a plain C
        // string would end. Reading the same 5 bytes back shows that the file is handled as binary
        // data.
        ASSERT_TRUE(file.open(QIODevice::WriteOnly) && file.write("\0text", 5) == 5);
    }
    TBForm& entry = add("HISTORY");
    auto* row = entry.findChild<AttachmentRow*>();
    auto* isResume = row->findChild<QWidget*>("cbIsResume");
    session.answers.expect("80 characters or less");
    // This name has 81 characters, one more than the message allows.
    row->Attach(session.folder() + u'/' + QString(81, u'a'), false);
    // A spreadsheet can't be a resume, so the box is disabled even though true is passed. The
    // document chosen next replaces it and enables the box, in spite of the capital letter in its
    // extension.
    row->Attach(table, true);
    EXPECT_FALSE(isResume->isEnabled());
    row->Attach(path, true);
    EXPECT_TRUE(isResume->isEnabled());
    // A chosen file counts as a change, even when nothing has been typed.
    session.answers.expect("Changes have not been saved", Answer::Cancel);
    EXPECT_FALSE(entry.close()) << "he has chosen a file";
    choose(entry, "pdcbEvent", "GC");
    Click(entry, "Save");
    EXPECT_EQ(rowOf("AttachType, IsAttachResume"), "cv.Docx|1|");
    const QString key = rowOf("History_ID").chopped(1);
    EXPECT_EQ(ReadEntryFile(key), QByteArray("\0text", 5));

    TBForm& again = edit(key); // another kind, the same file
    // Clicks at a point near the left edge, where the check box has its mark. Only the flag goes
    // from 1 to 0; the file isn't chosen again and must still be there after saving.
    QTest::mouseClick(again.findChild<QWidget*>("cbIsResume"), Qt::LeftButton, {}, {8, 8});
    Click(again, "Save");
    EXPECT_EQ(rowOf("AttachType, IsAttachResume"), "cv.Docx|0|");
    EXPECT_EQ(ReadEntryFile(key).size(), 5);
}

// What is planned today is moved, becomes an appointment and is done in the end.
TEST_F(EntryEditor, PlansAndCompletes) {
    const QString monday = DayText(9), tuesday = DayText(9, 1);
    TBForm& task = add("TASK");
    EXPECT_EQ(task.GetScreenID(), "AG04");
    Type(task, "pdeEmailSubject", "Ask Ann");
    choose(task, "pdcbEvent", "FU");
    task.fieldNamed(u"pddtActualDateTime")->SetEditText(monday + " 09:00 AM");
    choose(task, "pdcbActualUser", "ANNA"); // she has asked for it
    shoot(task, "entry_task");
    Click(task, "Save");
    // A task has only a suggested time; DatetimeActual stays empty until it becomes an
    // appointment.
    EXPECT_EQ(rowOf("Subject, EventCode, DatetimeSuggested, DatetimeActual, EmployeeKey, UserOwner, IsCompleted", "Planner"),
              "Ask Ann|FU|" + monday + " 09:00 AM||00000007|ANNA|0|");

    const QString key = rowOf("PlannerKey", "Planner").chopped(1);
    // The mode decides what the same Planner row is opened for: rescheduling, scheduling or
    // editing, and with an empty mode completing it.
    const auto planned = [&key](const char* mode) -> TBForm& {
        return open({.screen = "HT02", .record = key, .detail = QLatin1String(mode)});
    };
    // No such user exists, yet rescheduling must leave the name as it is and not replace it by the
    // current user.
    db1.Execute("UPDATE Planner SET UserOwner = 'GONE'"); // a colleague who has left
    TBForm& moved = planned("RESCHEDULETASK");
    EXPECT_EQ(moved.windowTitle(), "Reschedule Task - Ann Lee");
    moved.fieldNamed(u"pddtActualDateTime")->SetEditText(tuesday + " 10:50 AM");
    // Changed after the form has read the row. The first Save therefore stops and shows the
    // colleague's version, and the row keeps the old time.
    db1.Execute("UPDATE Planner SET Subject = 'Ask Ann again'"); // by a colleague
    session.answers.expect("09:00 AM, GONE: \"Ask Ann again\"");
    Click(moved, "Save");
    EXPECT_EQ(rowOf("Subject, DatetimeSuggested", "Planner"), "Ask Ann again|" + monday + " 09:00 AM|");
    // Saving a second time overwrites the colleague's change, so the subject is Ask Ann again and
    // the new time is stored.
    Click(moved, "Save"); // on purpose
    EXPECT_EQ(rowOf("Subject, DatetimeSuggested, UserOwner", "Planner"), "Ask Ann|" + tuesday + " 10:50 AM|GONE|");

    TBForm& appointment = planned("SCHEDULEAPPOINTMENT");
    // An appointment is offered with a length of 15 minutes: it starts at the planned 10:50, so it
    // ends at 11:05.
    EXPECT_EQ(appointment.fieldNamed(u"etime")->GetEditText(), tuesday + " 11:05 AM");
    appointment.fieldNamed(u"alarm")->SetEditText("1 Hour");
    choose(appointment, "pdcbActualUser", "ANNA"); // takes over from him
    // Focus and leaving are played as well, since the end is moved along when the start field is
    // left. The start goes to 11:50, and the length of 15 minutes is kept.
    appointment.fieldNamed(u"pddtActualDateTime")->FocusEdit();
    appointment.fieldNamed(u"pddtActualDateTime")->SetEditText(tuesday + " 11:50 AM");
    appointment.fieldNamed(u"pddtActualDateTime")->leave();
    shoot(appointment, "entry_appointment");
    Click(appointment, "Save");
    // The two times of 10:50 have different origins: the suggested time is still that of the
    // rescheduled task, while the alarm is one hour before the new start at 11:50.
    EXPECT_EQ(rowOf("UserOwner, DatetimeSuggested, DatetimeActual, DurationMinutes, DatetimeAlarm, IsCompleted", "Planner"),
              "ANNA|" + tuesday + " 10:50 AM|" + tuesday + " 11:50 AM|15|" + tuesday + " 10:50 AM|0|");

    // Neither value comes from this form: an alarm at 11:17 is 33 minutes before 11:50, and 4320
    // minutes are three days. Saving a changed comment must leave both as they are.
    db1.Execute(QString("UPDATE Planner SET DatetimeAlarm = '%1 11:17 AM', DurationMinutes = 4320").arg(tuesday)); // from another calendar
    TBForm& edited = planned("OPENAPPOINTMENT");
    EXPECT_EQ(edited.fieldNamed(u"alarm")->GetEditText(), "33 Minutes");
    Type(edited, "pdmemoComment", "Bring the papers");
    Click(edited, "Save");
    EXPECT_EQ(rowOf("Comment, DatetimeAlarm, DurationMinutes", "Planner"), "Bring the papers|" + tuesday + " 11:17 AM|4320|");

    // Makes 7 + 10 × 15 = 157 characters. Completing the item must carry all of them into the
    // history.
    const QString whole = QString("Ask Ann") + QString(" and all others").repeated(10);
    db1.Execute(QString("UPDATE Planner SET Subject = ") + QuotedStr(whole)); // more than anybody may type here
    Click(planned(""), "Save");
    EXPECT_EQ(rowOf("IsCompleted", "Planner"), "1|");
    // The entry takes its Agenda_DateTime from the actual start, not from the suggested time of
    // 10:50.
    EXPECT_EQ(rowOf("InternetSMTPSubject, Event, Employee_ID, Agenda_DateTime"), whole + "|FU|00000007|" + tuesday + " 11:50 AM|");

    TBForm& late = planned("OPENAPPOINTMENT");
    Type(late, "pdmemoComment", "Bring the plans");
    // The item is gone before the save, so the form reports it and stays open with the text just
    // typed.
    db1.Execute("DELETE FROM Planner");
    session.answers.expect("This calendar item no longer exists.");
    Click(late, "Save");
    EXPECT_TRUE(late.isVisible());
}

namespace {

QString addressOf(const char* kind) { return QString::fromLatin1(kind).toLower() + "@example.com"; }

// Everybody has an address, and there is a server that takes mail for all but "refused".
class MailedEntry : public EntryEditor {
protected:
    // Runs after the base constructor, whose people have to exist before the updates can give them
    // addresses.
    MailedEntry() {
        storeMailAccount(server.account());
        for (const char* table : {"Employee", "Customer", "Contact"})
            db1.Execute(QString("UPDATE %1Master SET InternetSMTPEmail = '%2'").arg(QLatin1String(table), addressOf(table)));
        // The same address as the customer's but for the capital letter, so that one person
        // reached in two ways should still get one mail.
        db1.Execute("UPDATE DivisionMaster SET InternetSMTPEmail = 'Customer@example.com'");
    }
    static void tick(TBForm& form, const char* who) { form.fieldNamed(QString::fromLatin1(who))->SetEditText("1"); }
    QStringList taken() const { // who got one
        QStringList all;
        for (const QByteArray& mail : server.taken())
            all.append(QString::fromUtf8(mail.left(mail.indexOf('\r'))).section(u' ', 1).section(u'@', 0, 0));
        return all;
    }

    OutgoingServer server;
};

} // namespace

// A template writes the note; it goes to everybody once, and the history names those who got it.
TEST_F(MailedEntry, GoesToThePeopleAroundIt) {
    TBForm& entry = add("HISTORY", "CT", "00000003");
    choose(entry, "qorcmbEmailTemplate", "Thank you for your order");
    EXPECT_TRUE(entry.fieldNamed(u"pdmemoComment")->GetEditText().startsWith("Dear Carl,"));
    entry.openPage("Options");
    for (const char* who :
         {"pdcbVisibleEmailContact1", "pdcbVisibleEmailCustomer1", "pdcbVisibleEmailDivision1", "pdcbVisibleEmailOtherContact"})
        tick(entry, who);
    EXPECT_FALSE(entry.fieldNamed(u"pdcbVisibleEmailEmployee1")->edit()->isEnabled()) << "no employee has to do with it";
    // Includes an empty part and a trailing semicolon, which must be skipped, and one address that
    // the server turns down.
    entry.fieldNamed(u"pdeVisibleOtherEmailAddress")->SetEditText("boss@example.com; ; refused@example.com;");
    shoot(entry, "entry_options");
    const QString text = entry.fieldNamed(u"pdmemoComment")->GetEditText();
    // Appends a placeholder that nobody has filled in. Save asks about it, and after No nothing
    // has been sent. The text without it is then put back for the real attempt.
    entry.fieldNamed(u"pdmemoComment")->SetEditText(text + "$$$OrderID$$$");
    session.answers.expect("Values are still missing", Answer::No);
    Click(entry, "Save");
    EXPECT_EQ(taken().size(), 0);
    entry.fieldNamed(u"pdmemoComment")->SetEditText(text);
    session.answers.expect("refused@example.com");
    Click(entry, "Save");
    EXPECT_EQ(taken().join(u' '), "contact customer boss") << "the division has the customer's address";
    // The division is marked although its mail was merged with the customer's. The refused address
    // is missing from SMTPOther, because only those who were reached are noted.
    EXPECT_EQ(rowOf("Event, IsSMTPContact, IsSMTPCustomer, IsSMTPDivision, IsSMTPEmployee, SMTPOther"), "GC|1|1|1|0|boss@example.com|");

    // The text alone sends nothing, however another program has written the addresses.
    db1.Execute("UPDATE History SET SMTPOther = 'boss@example.com;' + CHAR(13) + CHAR(10) + 'carl@example.com'");
    TBForm& again = edit(rowOf("History_ID").chopped(1));
    for (const char16_t* second : {u"pdcbVisibleEmailContact2", u"pdcbVisibleEmailCustomer2", u"pdcbVisibleEmailDivision2"})
        EXPECT_EQ(again.fieldNamed(second)->GetEditText(), "0") << "only the first address is known to have got it";
    Type(again, "pdmemoComment", "Thanks");
    Click(again, "Save");
    // Still the three mails from the first save.
    EXPECT_EQ(taken().size(), 3);
    TBForm& sent = edit(rowOf("History_ID").chopped(1));
    // Sending again goes to contact, customer, boss and carl, since SMTPOther now holds two
    // addresses. That makes 3 + 4 = 7 and then 7 + 4 = 11.
    for (const int mails : {7, 11}) {
        session.answers.expect("sent again");
        Click(sent, "Resend Email");
        EXPECT_EQ(taken().size(), mails);
    }
}

// This mode writes a note to the owner of an order. Event, subject and recipient are filled in
// beforehand, so typing the text and pressing F9 is enough.
TEST_F(MailedEntry, TellsTheOwnerOfAnOrder) {
    db1.Execute("INSERT INTO OrderMaster (Order_ID, Customer_ID, User_Owner) VALUES ('00000005', '00000001', 'BOB') "
                "UPDATE CFG_UserProfile SET InternetSMTPEmail = 'bob@example.com' WHERE User_ID = 'BOB'");
    Front(add("L3OOHISTORY", "OM", "00000005"));
    QTest::keyClicks(QApplication::focusWidget(), "Two more people");
    Press(Qt::Key_F9);
    EXPECT_EQ(taken().join(u' '), "bob");
    EXPECT_EQ(rowOf("Event, InternetSMTPSubject, Comment, SMTPOther, Order_ID"),
              "FU|Re: 00000005|Two more people|bob@example.com|00000005|");
}

// An entry linked to several people can be mailed to each of them, and ticking one more later
// sends it to all of them anew.
TEST_F(MailedEntry, KnowsAllWhoAreLinked) {
    db1.Execute("EXECUTE HISTORY_INSERT @EventCode = 'GC', @Comment = 'Met', @EmployeeKey = "
                "'00000007', @ContactKey = '00000003'");
    TBForm& entry = edit(rowOf("History_ID").chopped(1));
    // The second box for the employee stands for an address that she doesn't have. This is
    // reported, but the other two mails go out and the entry is saved.
    for (const char* who : {"pdcbVisibleEmailEmployee1", "pdcbVisibleEmailContact1", "pdcbVisibleEmailEmployee2"}) tick(entry, who);
    session.answers.expect("Other Employee\rThere is no email address.");
    Click(entry, "Save");
    EXPECT_EQ(taken().join(u' '), "employee contact");
    // The form has closed in spite of the message.
    EXPECT_FALSE(OpenScreenWithID("HT02"));
    TBForm& again = edit(rowOf("History_ID").chopped(1));
    tick(again, "pdcbVisibleEmailCustomer1");
    Click(again, "Save");
    EXPECT_EQ(taken().join(u' '), "employee contact employee contact customer") << "it goes to all of them again";
    EXPECT_EQ(rowOf("IsSMTPEmployee, IsSMTPContact, IsSMTPCustomer, IsSMTPDivision"), "1|1|1|0|");

    // A planned appointment can be mailed as well. The page title changes once an address has been
    // entered; the tick alone leaves it at Options.
    TBForm& plan = add("APPOINTMENT", "CT", "00000003");
    tick(plan, "pdcbVisibleEmailOtherContact");
    auto& pages = *plan.findChild<QTabWidget*>();
    EXPECT_EQ(pages.tabText(1), "Options");
    plan.fieldNamed(u"pdeVisibleOtherEmailAddress")->SetEditText("refused@example.com;boss@example.com");
    EXPECT_EQ(pages.tabText(1), "Options (Set)");
    // One of the two addresses is refused, but the item is stored by then, and the message says
    // so.
    session.answers.expect("The calendar item has been saved.");
    Click(plan, "Save");
    TBForm& planned = open({.screen = "HT02", .record = rowOf("PlannerKey", "Planner").chopped(1), .detail = "OPENAPPOINTMENT"});
    Type(planned, "pdmemoComment", "Bring the plans");
    Click(planned, "Save");
    EXPECT_EQ(rowOf("Comment", "Planner"), "Bring the plans|");
    // Only boss has been added since the last check, by the first save of the appointment.
    EXPECT_EQ(taken().join(u' '), "employee contact employee contact customer boss") << "the text alone sends nothing";
}

// Escape in the template list takes the template back, but only as long as its text hasn't been
// touched.
TEST_F(MailedEntry, GivesBackOnesOwnWordsForATemplate) {
    TBForm& entry = add("HISTORY");
    TQORPanel &comment = *entry.fieldNamed(u"pdmemoComment"), &choice = *entry.fieldNamed(u"qorcmbEmailTemplate");
    comment.SetEditText("My own note");
    choose(entry, "qorcmbEmailTemplate", "First day");
    EXPECT_NE(comment.GetEditText(), "My own note");
    // Escape is sent to the edit of the template list, which has to have the focus for it.
    choice.FocusEdit();
    QTest::keyClick(choice.edit(), Qt::Key_Escape);
    EXPECT_EQ(comment.GetEditText(), "My own note");
    choose(entry, "qorcmbEmailTemplate", "First day");
    // From here on the comment contains new words, so Escape must not put the earlier text in
    // their place.
    comment.SetEditText("Changed since");
    choice.FocusEdit();
    QTest::keyClick(choice.edit(), Qt::Key_Escape);
    EXPECT_EQ(comment.GetEditText(), "Changed since");
}

// A value that is missing is shown where it is missing, and left out if the user likes.
TEST_F(MailedEntry, ShowsWhatATemplateMisses) {
    TBForm& entry = add("HISTORY");
    choose(entry, "qorcmbEmailTemplate", "Thank you for your order"); // an employee is no contact
    TQORPanel& comment = *entry.fieldNamed(u"pdmemoComment");
    ASSERT_TRUE(comment.GetEditText().startsWith("Dear Error - reference"));
    auto* errors = entry.findChild<ChoiceRow*>("lblReplaceError");
    ASSERT_TRUE(errors->isVisible());
    shoot(entry, "entry_errors");
    // This choice removes the greeting with the missing name altogether, so the text begins with
    // the sentence after it.
    errors->Choose(1);
    EXPECT_TRUE(comment.GetEditText().trimmed().startsWith("thank you"));
    EXPECT_FALSE(errors->isVisible());

    TQORPanel& subject = *entry.fieldNamed(u"pdeEmailSubject");
    subject.SetEditText("For $$$EmployeeFirstName$$$ alone");
    // The button fills in both fields at once: the employee's name is known, while the contact's
    // is missing and gives a marker.
    comment.SetEditText("Dear $$$ContactFirstName$$$, hello");
    ClickButton(entry, "sbReplace");
    EXPECT_EQ(subject.GetEditText(), "For Ann alone");
    EXPECT_TRUE(comment.GetEditText().startsWith("Dear Error - "));
    // Puts a marker into the subject too, to show that the choice below works on both fields. It
    // takes out the marker alone: the comment becomes "Dear , hello", and of the two spaces left
    // in the subject one remains.
    subject.SetEditText("For " + MissingValue + " alone");
    errors->Choose(2);
    EXPECT_EQ(subject.GetEditText() + u'|' + comment.GetEditText(), "For alone|Dear , hello");
    EXPECT_FALSE(errors->isVisible());
}

// One entry for each of many people, with a mail to each; who can't have one holds up nobody.
TEST_F(MailedEntry, IsWrittenForMany) {
    db1.Execute("INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name, Status, InternetSMTPEmail) VALUES "
                "('00000008', 'Bob', 'Ray', '1', 'refused@example.com'), ('00000009', 'Cid', 'Fox', '1', "
                "'cid@example.com')");
    // Four keys, of which 00000010 belongs to nobody. The title counts the keys, not the people
    // found.
    TBForm& entry = add("HISTORY", "EM", "00000007;00000008;00000010;00000009");
    EXPECT_EQ(entry.windowTitle(), "Add History Event - 4 Items");
    Type(entry, "pdmemoComment", "Closed on Friday");
    choose(entry, "pdcbEvent", "GC");
    entry.openPage("Options");
    EXPECT_EQ(entry.fieldNamed(u"pdcbVisibleEmailEmployee1")->toolTip(), "All selected employees with email addresses");
    tick(entry, "pdcbVisibleEmailEmployee1");
    shoot(entry, "entry_many");
    session.answers.expect("Nothing could be saved for");
    session.answers.expect("refused@example.com");
    Click(entry, "Save");
    EXPECT_EQ(taken().join(u' '), "employee cid");
    // Each word is the employee's key followed by the mark for a mail sent: 000000071 is 00000007
    // with 1. Bob's address was refused, so he has an entry with 0, and the unknown key has none.
    EXPECT_EQ(
        db1.Query("SELECT RTRIM(Employee_ID) + CONVERT(char(1), IsSMTPEmployee) FROM History ORDER BY Employee_ID").texts().join(u' '),
        "000000071 000000080 000000091");
    for (const char* mode : {"HISTORY", "TASK"}) { // all of them have been deleted meanwhile
        // With no person left to write for, the form must stay open, or the text would be lost.
        TBForm& nobody = add(mode, "EM", "00000010;00000011");
        Type(nobody, "pdmemoComment", "Closed on Friday");
        choose(nobody, "pdcbEvent", "GC");
        session.answers.expect("Nothing could be saved for");
        Click(nobody, "Save");
        EXPECT_TRUE(nobody.isVisible()) << mode;
    }
}

// A résumé is mailed, and everybody who looks for it finds that it was; but not before somebody has got it.
TEST_F(MailedEntry, SendsResumes) {
    // The same key is written out in the insert below, where the contact who took the order is
    // Carl.
    const QString order = "00000009";
    db1.Execute("INSERT INTO OrderMaster (Order_ID, Customer_ID, Division_ID, OrderType, TakenContactKey) VALUES "
                "('00000009', '00000001', '00000002', 'T', '00000003')");
    db1.Execute("INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name, Status) VALUES "
                "('00000008', 'Bob', 'Ray', '1'), ('00000010', 'Cid', 'Fox', '1')");
    // The only one asked for has no resume, so there is nothing to send yet.
    session.answers.expect("There is no resume of:\r\rAnn Lee");
    Request(SendResume{.employee = "00000007"});
    ASSERT_TRUE(StoreResume("00000007", "Ann: ten years at sea"));
    ASSERT_TRUE(StoreResume("00000008", "Bob: ten years on land"));
    db1.Execute(
        "INSERT INTO OrderMaster (Order_ID) VALUES ('00000005') "
        "INSERT INTO ResumeStatus (EmployeeKey, OrderKey) VALUES ('00000008', '00000005'), ('00000010', '00000005')"); // which stay as they
                                                                                                                       // are

    ASSERT_TRUE(QDir().mkpath(DocumentTemplates()));
    // The cover sheet has placeholders for the customer and the employee. Which of them can be
    // filled depends on whether the resumes go out for an order.
    ASSERT_EQ(ReplaceFile(DocumentTemplates() + "Email Coversheet.rtf", "{\\rtf1 Confidential $$$CustomerName$$$ $$$EmployeeFirstName$$$}"),
              "");
    Configure(Key::SendResumesIndividually, "YES");
    Configure(Key::IgnoreIndividualEmailTemplate, "Yes");
    // The delay is in minutes: 1440 are one day, which is why the planned items further down are
    // expected one day ahead.
    Configure(Key::ResumeAgendaDelay, "1440");
    int sent = 0;
    session.answers.expect("There is no resume of:\r\rCid Fox");
    // Cid has no resume and is reported by name; the other two go on. The callback counts how
    // often the caller is told that something was sent.
    Request(SendResumes{.order = order, .employees = {"00000007", "00000010", "00000008"}, .sent = [&] { ++sent; }});
    TBForm& entry = *g_wq.CurrentForm();
    EXPECT_TRUE(entry.fieldNamed(u"pdcbVisibleEmailOtherContact")->isVisible()) << "somebody has to be chosen";
    session.answers.expect("No recipient's email address has been set.");
    Click(entry, "Save");
    // The box that takes the focus is the first one somebody can really be reached by.
    EXPECT_EQ(entry.focusWidget()->parentWidget()->objectName(), "pdcbVisibleEmailCustomer1") << "who can get it";
    tick(entry, "pdcbVisibleEmailOtherContact");
    // The only address is one that the server refuses. As nobody gets the mail, there may be no
    // history and no call back.
    entry.fieldNamed(u"pdeVisibleOtherEmailAddress")->SetEditText("refused@example.com; ;");
    shoot(entry, "entry_resumes");
    session.answers.expect("Nothing has been written into the history.");
    Click(entry, "Save");
    EXPECT_EQ(rowOf("COUNT(*)"), "0|");
    EXPECT_EQ(sent, 0);

    // The refused address is still set, but now one mail arrives, and that is enough for
    // everything that follows.
    tick(entry, "pdcbVisibleEmailTakenContact");
    session.answers.expect("refused@example.com");
    session.answers.expect("Schedule followup planner item?", Answer::Yes);
    Click(entry, "Save");
    ASSERT_EQ(taken(), QStringList{"contact"});
    EXPECT_EQ(sent, 1);
    const ReceivedMail mail = readMail(server.taken().first());
    // One file for each resume; the cover sheet is not put in front of either.
    ASSERT_EQ(mail.files.size(), 2u);
    EXPECT_EQ(plainText(mail.files[1].content).trimmed(), "Bob: ten years on land") << "without a cover sheet of its own";
    EXPECT_TRUE(mail.body.contains("Candidate names: Ann Lee, Bob Ray"));
    // Three entries: one without an employee, which holds the cover letter as its file, and one
    // for each of the two people sent.
    EXPECT_EQ(db1.Query("SELECT Event + RTRIM(ISNULL(Employee_ID, '')) + ISNULL(AttachType, '') FROM "
                        "History ORDER BY History_ID")
                  .texts()
                  .join(u' '),
              "RSemail.rtf RS00000007 RS00000008");
    EXPECT_TRUE(plainText(ReadEntryFile(rowOf("MIN(History_ID)").chopped(1))).startsWith("Confidential Acme"));
    // The lowest and the highest comment are the same, so both people's entries have the same
    // text.
    EXPECT_EQ(rowOf("MIN(Comment), MAX(Comment)", "History WHERE Employee_ID IS NOT NULL"),
              "Resume sent via email to Acme / Order ID: 00000009|Resume sent via email to Acme / Order ID: 00000009|");
    // The rows inserted for order 00000005 have no contact, so the condition leaves them out and
    // counts just the two new ones.
    EXPECT_EQ(rowOf("COUNT(*), MIN(OrderKey), MIN(ContactKey), MIN(Status)", "ResumeStatus WHERE ContactKey IS NOT NULL"),
              "2|00000009|00000003|SNT|");
    EXPECT_EQ(
        rowOf(
            "COUNT(*), MIN(OrderKey), MAX(EmployeeKey), MIN(ContactKey), MIN(UserOwner), MIN(DATEDIFF(day, GETDATE(), DatetimeSuggested))",
            "Planner"),
        "2|00000009|00000008|00000003|demo|1|");

    for (int times = 0; times < 2; ++times) { // he has one status, however often it is sent
        Request(SendResume{.employee = "00000007"});
        tick(*g_wq.CurrentForm(), "pdcbVisibleEmailEmployee1");
        session.answers.expect("Schedule followup planner item?", Answer::No);
        Click(*g_wq.CurrentForm(), "Save");
        EXPECT_EQ(rowOf("COUNT(*)", "ResumeStatus WHERE OrderKey IS NULL"), "1|");
    }
    // A single resume comes with its cover sheet in one file. No order is involved, so the
    // customer's name stays empty, and simplified() closes the gap it leaves.
    const ReceivedMail alone = readMail(server.taken().last());
    ASSERT_EQ(alone.files.size(), 1u);
    EXPECT_EQ(plainText(alone.files[0].content).simplified(), "Confidential Ann Ann: ten years at sea");
    // Removes the two entries from the loop above and leaves the three from sending for the order.
    // The answer adds one for each of the two people, which makes the 5 counted below.
    db1.Execute("DELETE FROM History WHERE AttachType = 'email.rtf' AND Employee_ID IS NOT NULL");

    // Somebody asks what became of them.
    const Opened lists({"RESUMESTATUS"});
    // Only one of the two planned items is opened, but the answer is written down for both people.
    TBForm& answer = open({.screen = "HT02", .record = rowOf("MIN(PlannerKey)", "Planner").chopped(1)});
    answer.fieldNamed(u"pdmemoComment")->SetEditText("They want to see both");
    Click(answer, "Save");
    EXPECT_EQ(rowOf("COUNT(*)"), "5|");
    EXPECT_EQ(db1.Query("SELECT Employee_ID + ISNULL(MoodIndicator, '') FROM History WHERE Comment = 'They want to see both' ORDER BY 1")
                  .texts()
                  .join(u' '),
              "00000007 00000008B");
    EXPECT_EQ(lists.size(), 1);
}

// The caller speaks for an order, else whom people report to, else their supervisor: in all that is sent, planned and noted.
TEST_F(MailedEntry, NamesWhoSpeaksForTheOrder) {
    // With Dora, Ed and Carl there is a different contact for each role, so the key found tells
    // which role was used.
    db1.Execute("INSERT INTO ContactMaster (Contact_ID, Division_ID, First_Name, Last_Name) VALUES "
                "('00000004', '00000002', 'Dora', 'Ash'), ('00000005', '00000002', 'Ed', 'Moss') "
                "INSERT INTO OrderMaster (Order_ID, Customer_ID, Division_ID, OrderType) VALUES ('00000009', '00000001', '00000002', 'T') "
                "INSERT INTO OrderAssignment (Assignment_ID, Order_ID, Employee_ID) VALUES ('00000006', '00000009', '00000007')");
    ASSERT_TRUE(StoreResume("00000007", "Welder"));
    // The updates add up: the first round sets all three contacts, and each later round takes away
    // the one that spoke before. The expected speaker goes from 00000005 to 00000004 to 00000003.
    for (const auto& [contacts, speaker] : {std::pair{"TakenContactKey = '00000005', StartContactKey = '00000004', "
                                                      "SupervisorContactKey = '00000003'",
                                                      "00000005"},
                                            {"TakenContactKey = NULL", "00000004"},
                                            {"StartContactKey = NULL", "00000003"}}) {
        // Clears what the round before has written, so that the first row read is the new one.
        // There is only one order, so the update needs no condition.
        db1.Execute(QString("DELETE FROM Planner DELETE FROM ResumeStatus UPDATE OrderMaster SET ") + contacts);
        Request(SendResumes{.order = "00000009", .employees = {"00000007"}});
        TBForm& entry = *g_wq.CurrentForm();
        tick(entry, "pdcbVisibleEmailOtherContact");
        entry.fieldNamed(u"pdeVisibleOtherEmailAddress")->SetEditText("boss@example.com");
        session.answers.expect("Schedule followup planner item?", Answer::Yes);
        Click(entry, "Save");
        EXPECT_EQ(rowOf("ContactKey", "ResumeStatus"), speaker + QString("|"));
        EXPECT_EQ(rowOf("ContactKey", "Planner"), speaker + QString("|"));
        // The stored rows, the lookup by order, the lookup by assignment and the database
        // procedure must agree on the same person.
        EXPECT_EQ(KeysAround(TQORContext::Order, "00000009")["Contact"], speaker);
        EXPECT_EQ(KeysAround(TQORContext::Assignment, "00000006")["Contact"], speaker);
        EXPECT_EQ(db1.Query("EXECUTE OM_CAREER_GET_CONTACT '00000009'").value(0, 1), speaker);
    }
}

// What was written on its cover sheet by hand is kept, too. Only the user knows whether it went out.
TEST_F(EntryEditor, KeepsWhatWasFaxed) {
    ASSERT_TRUE(StoreResume("00000007", "Welder"));
    PlayedOffice office;
    // After No there is no form at all; after Yes the form for the entry is open, and the steps
    // below the loop go on with it.
    for (const Answer went : {Answer::No, Answer::Yes}) {
        session.answers.expect("Continue with history/planner process ?", went);
        // Started before the request, because the request waits for the document to be closed and
        // somebody has to type meanwhile. It is joined in the same round, as a running thread may
        // not be destroyed.
        std::thread desk([&office] { office.TypeAndClose("Dear Carl, Welder"); });
        Request(SendResume{.employee = "00000007", .byFax = true});
        desk.join();
        EXPECT_EQ(bool(g_wq.CurrentForm()), went == Answer::Yes);
    }
    QObject list;
    bool isTold = false;
    // Listens from before the save, so that the notice about the changed status can't be missed.
    // It may arrive later, hence the waiting check.
    recordChanges.Listen(&list, "ResumeStatus", [&isTold](const QString&, QObject*) { isTold = true; });
    session.answers.expect("Schedule followup planner item?", Answer::Yes);
    Click(*g_wq.CurrentForm(), "Save");
    EXPECT_SOON(isTold);
    EXPECT_EQ(rowOf("InternetSMTPSubject, Comment, Event, Event_Method, AttachType, IsAttachResume, Employee_ID"),
              "Resume sent via FAX|Resume sent via FAX.|RS|W|FAX.rtf|1|00000007|");
    // The stored file is what was left after typing, not the sheet as it was first made.
    EXPECT_EQ(ReadEntryFile(rowOf("History_ID").chopped(1)), "Dear Carl, Welder");
    EXPECT_EQ(rowOf("Comment, EventCode, EmployeeKey", "Planner"), "Followup on resume sent from Employee Master|RS|00000007|");
    // The resume was sent without an order, so the status has no OrderKey.
    EXPECT_EQ(rowOf("EmployeeKey, OrderKey", "ResumeStatus"), "00000007||");
}

// This event brings its own fields, which are required with it and emptied when the entry becomes
// another kind of event.
TEST_F(EntryEditor, AsksWhatHealthCareNeeds) {
    TBForm& entry = add("HISTORY");
    Type(entry, "pdmemoComment", "Left the plan");
    choose(entry, "pdcbEvent", "HCC");
    entry.openPage("ACA");
    shoot(entry, "entry_aca");
    EXPECT_EQ(entry.fieldNamed(u"pdehealthcaredate")->GetLabel(), "Coverage End Date");
    const QString reason = db1.ExecuteCommand("SELECT MIN(Code) FROM HEALTHCARE_HCC_REASONS");
    // A reason without a date isn't enough; the message names the missing field by its label.
    choose(entry, "pdcmbhealthcarereason", qPrintable(reason));
    session.answers.expect("Coverage End Date");
    Click(entry, "Save");
    entry.fieldNamed(u"pdehealthcaredate")->SetEditText("03/04/2026");
    Click(entry, "Save");
    EXPECT_EQ(rowOf("healthcare_date, healthcare_reason"), "03/04/2026|" + reason + u'|');
    TBForm& again = edit(rowOf("History_ID").chopped(1));
    // The list shows the code followed by its description, whereas only the code is stored.
    EXPECT_TRUE(again.fieldNamed(u"pdcmbhealthcarereason")->GetEditText().startsWith(reason + " - "));
    choose(again, "pdcbEvent", "GC");
    Click(again, "Save");
    EXPECT_EQ(rowOf("healthcare_date, healthcare_reason"), "||");
    // The fields must appear for an entry about several people, too.
    TBForm& many = add("HISTORY", "EM", "00000007;00000008");
    choose(many, "pdcbEvent", "HCC");
    EXPECT_EQ(many.fieldNamed(u"pdehealthcaredate")->GetLabel(), "Coverage End Date");
}

// In the night in which summer time begins there is no clock that shows half past two.
TEST(AppointmentTime, EndsByTheClockOnTheWall) {
    // The zone is changed for the whole process, so the old value is kept and put back at the end.
    // A null value means that the variable wasn't set, and then it is removed again instead of
    // being set to nothing.
    const QByteArray zone = qgetenv("TZ");
    qputenv("TZ", "America/Chicago");
    const QDateTime start(QDate(2027, 3, 14), QTime(1, 30));
    // The minutes are added to the clock time: 01:30 and 60 minutes give 02:30, though that hour
    // is skipped. By elapsed time it would be 03:30.
    EXPECT_EQ(DateTimeText(MinutesLater(start, 60)), "03/14/2027 02:30 AM");
    EXPECT_EQ(DateTimeText(MinutesLater(start, 120)), "03/14/2027 03:30 AM");
    zone.isNull() ? qunsetenv("TZ") : qputenv("TZ", zone);
}

// Checks how the end follows a moved start, how an appointment is cut to fit its day, and how
// alarms are turned into choices and back.
TEST(AppointmentTime, KeepsItsLengthAndItsDay) {
    const auto at = [](int day, int hour, int minute) { return QDateTime(QDate(2027, 3, day), QTime(hour, minute)); };
    // The arguments are the old start, the old end and the new start. The length of 20 minutes is
    // kept, so 11:50 gives 12:10.
    EXPECT_EQ(MovedEnd(at(4, 10, 50), at(4, 11, 10), at(4, 11, 50)), at(4, 12, 10));
    EXPECT_EQ(MovedEnd(at(4, 23, 30), at(5, 0, 30), at(4, 23, 45)), at(5, 0, 45));
    // An end before its start is read as lying on the next day: 23:30 to 0:30 is one hour, so
    // 22:00 gives 23:00.
    EXPECT_EQ(MovedEnd(at(4, 23, 30), at(4, 0, 30), at(4, 22, 0)), at(4, 23, 0)) << "a night whose end was typed without its day";
    // Here the end at 13:00 comes after the new start on the same day, so it is left alone.
    EXPECT_EQ(MovedEnd(at(4, 16, 0), at(4, 13, 0), at(4, 12, 0)), at(4, 13, 0)) << "the start was wrong";
    // The new start is on another day, so the end is read as one on the next day again: 16:00 to
    // 13:00 is 21 hours, which counted from 12:00 on the 3rd gives 9:00 on the 4th.
    EXPECT_EQ(MovedEnd(at(4, 16, 0), at(4, 13, 0), at(3, 12, 0)), at(4, 9, 0)) << "not on another day";

    // An end before the start gives a length of 0, and an end on the next day is cut at 23:59:
    // from 23:30 that leaves 29 minutes. A start at 23:59 would leave nothing, so it is moved to
    // 23:55 and gets 4.
    const struct {
        QDateTime start, end, storedStart;
        int minutes;
    } lengths[] = {{at(4, 9, 0), at(4, 10, 0), at(4, 9, 0), 60},
                   {at(4, 9, 0), at(4, 8, 0), at(4, 9, 0), 0},
                   {at(4, 23, 30), at(5, 0, 30), at(4, 23, 30), 29},
                   {at(4, 23, 58), at(5, 0, 30), at(4, 23, 58), 1},
                   {at(4, 23, 59), at(5, 0, 30), at(4, 23, 55), 4}};
    for (const auto& each : lengths) {
        const AppointmentTime stored = WithinItsDay(each.start, each.end);
        EXPECT_EQ(stored.start, each.storedStart);
        EXPECT_EQ(stored.minutes, each.minutes);
    }

    const QStringList choices = AlarmChoices();
    ASSERT_EQ(choices.size(), 20);
    // The list's text ends in a space here, and indexOf compares whole entries, so the space
    // belongs to the search. Going back one hour from 0:20 crosses into the day before.
    EXPECT_EQ(AlarmTime(at(4, 0, 20), int(choices.indexOf("1 Hour "))), at(3, 23, 20));
    EXPECT_EQ(AlarmTime(at(4, 0, 20), int(choices.indexOf("2 Days"))), at(2, 0, 20));
    // The first choice stands for no alarm and gives an invalid time.
    EXPECT_FALSE(AlarmTime(at(4, 0, 20), 0).isValid());
    EXPECT_EQ(choices[AlarmChoice(at(4, 12, 0), at(4, 0, 0))], "0.5 Day");
    // An alarm 45 minutes ahead matches no entry, and the result is the same 0 as for no alarm. A
    // caller who must not lose such an alarm has to keep its time apart from the choice.
    EXPECT_EQ(AlarmChoice(at(4, 12, 0), at(4, 11, 15)), 0) << "no such choice";
}

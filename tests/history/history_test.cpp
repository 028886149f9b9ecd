/*
 * Runs the history screens against a live session and database: writing notes, listing entries,
 * storing files and showing the audit trail. The fixture registers the screens and inserts one
 * employee, and a test then adds rows by SQL or through the entry functions, opens a window by its
 * screen code and reads back its title, grid and memo text. The windows, the database connection
 * and the user's rights are globals, so a test sets rights and rows before it opens the window
 * that should show them. Prompts are answered from a queue in the session, filled before the
 * action that raises them.
 */
#include "controls/grid/grid.h"
#include "core/sql.h"
#include "history/screens.h"
#include "screens/forms/list_form.h"
#include "screens/history/entry_files.h"
#include "screens/history/new_entry.h"
#include "screens/openers.h"
#include "support/person.h"
#include "support/row_menu.h"
#include "support/session.h"
#include "support/windows.h"

#include <QDesktopServices>
#include <QLabel>
#include <QMenu>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QRadioButton>
#include <QTableView>
#include <QTimer>

// Ann, and what is written about her.
class History : public testing::Test {
protected:
    // The session member is complete before this body runs, so the insert already has it to work
    // with. The ID given here is the one that open() and addEntry() use.
    History() {
        RegisterHistoryScreens();
        db1.Execute("INSERT INTO EmployeeMaster (Employee_ID, First_Name, Middle_Name, Last_Name, Status) "
                    "VALUES ('00000007', 'Ann', 'Mary', 'Lee', '1')");
    }

    // Returns whatever form is current after the opening, so it relies on the opened window coming
    // to the front, also when a window for that record was there already. The reference is good
    // only as long as that window lives.
    static TBForm& open(const char* screen, const char* detail = "") {
        OpenScreen({.screen = QLatin1String(screen), .owner = "00000007", .detail = QLatin1String(detail), .context = "EM"});
        return *g_wq.CurrentForm();
    }
    // The cast is to a reference, so a form without a grid throws std::bad_cast here instead of
    // giving a null pointer.
    static TQORGridSQL& grid(TBForm& view) { return dynamic_cast<TBaseViewGridForm&>(view).viewGridSQL(); }
    // Finds the memo by its object name; the name must exist in the window, as the result is used
    // without a check.
    static QString text(TBForm& window, const char* memo = "Memo1") {
        return window.findChild<QPlainTextEdit*>(QLatin1String(memo))->toPlainText();
    }

    // Inserts through the stored procedure and takes the highest History_ID as the new entry's,
    // which holds as long as IDs grow and nobody else inserts meanwhile. The three arguments go in
    // with one arg() call, so a percent sign in the comment isn't taken for a placeholder.
    static QString addEntry(const char* comment, int payroll = 0, const char* day = "03/04/2026") {
        db1.Execute(QString("EXECUTE HISTORY_INSERT @EventCode = 'GC', @Comment = '%1', @ActualDateTime = "
                            "'%3', @EmployeeKey = '00000007', @IsPayrollRelated = '%2'")
                        .arg(QLatin1String(comment), QString::number(payroll), QLatin1String(day)));
        return db1.ExecuteCommand("SELECT MAX(History_ID) FROM History");
    }
    // Gives the first row with a bar after each value, the last one included: a count of 0 reads
    // "0|" and two empty columns read "||".
    static QString rowOf(const QString& sql) { return db1.Query(sql).joined(0, "|"); }

    Session session;
};

// Somebody calls; the note is in the record's history, and stands above the next one.
TEST_F(History, HoldsWhatWasNoted) {
    TBForm& notes = open("HT05");
    EXPECT_EQ(notes.windowTitle(), "Employee - Ann Mary Lee");
    EXPECT_EQ(&open("HT05"), &notes) << "one window for each record";
    Front(notes);
    // Typing goes to whichever widget has the focus, so this also checks that a fresh window puts
    // the cursor into the note. The quotes and the percent sign must come through the saving
    // unharmed.
    QTest::keyClicks(QApplication::focusWidget(), "O'Brien called: \"50% more\"");
    Press(Qt::Key_Return, Qt::ControlModifier);
    // Ctrl+Return has saved and closed the window, so none with this code is left.
    EXPECT_FALSE(OpenScreenWithID("HT05"));

    TBForm& view = open("HT03");
    EXPECT_EQ(view.windowTitle(), "History View - Ann Lee");
    EXPECT_EQ(grid(view).CellText("Event"), "General comment");
    EXPECT_TRUE(text(view).contains("O'Brien called: \"50% more\"")) << text(view).toStdString();
    EXPECT_TRUE(text(view).contains("Lee, Ann"));
    // Both get the same date, so the date can't tell them apart; the one added later must stand
    // higher, "second" in row 2 and "first" in row 3.
    for (const char* next : {"first", "second"}) addEntry(next);
    // The rows were added behind the grid's back, so it has to read them again.
    grid(view).RefreshSQL();
    EXPECT_EQ(grid(view).CellText("Comment", 2) + grid(view).CellText("Comment", 3), "secondfirst") << "of the same minute";
    db1.Execute("DELETE FROM History WHERE Comment IN ('first', 'second')");
    // The right-hand sides see the old values, so one statement can move the text to the subject
    // and blank the comment.
    db1.Execute("UPDATE History SET InternetSMTPSubject = Comment, Comment = NULL");
    EXPECT_TRUE(text(open("HT05"), "MemoHistory").contains("O'Brien called")) << "a subject says it, too";
}

TEST_F(History, SaysWhoseItIs) {
    db1.Execute("INSERT INTO CustomerMaster (Customer_ID, Customer_Name) VALUES ('00000002', 'Acme') "
                "INSERT INTO DivisionMaster (Division_ID, Customer_ID, Division_Name) VALUES ('00000003', '00000002', 'Works') "
                "INSERT INTO ContactMaster (Contact_ID, Division_ID, First_Name, Last_Name) VALUES ('00000011', '00000003', 'Cy', 'Own') "
                "INSERT INTO OrderMaster (Order_ID, Customer_ID, Division_ID, OrderType) VALUES ('00000005', '00000002', '00000003', 'T'), "
                "('00000006', '00000002', '00000003', 'C') "
                "INSERT INTO OrderAssignment (Assignment_ID, Order_ID, Customer_ID, Employee_ID) "
                "VALUES ('00000008', '00000005', '00000002', '00000007')");
    // CM and BP name the same customer and must give the same titles. The two orders differ in
    // type: 'C' makes the notes window say "Career Order", while the entry list says "Order" and
    // the number for both.
    const struct {
        const char *kind, *record, *notes, *entries;
    } cases[] = {{"EM", "00000007", "Employee - Ann Mary Lee", "Ann Lee"},
                 {"CM", "00000002", "Customer - Acme", "Acme"},
                 {"BP", "00000002", "Customer - Acme", "Acme"},
                 {"DV", "00000003", "Division - Works", "Acme - Works"},
                 {"CT", "00000011", "Contact - Cy Own", "Cy Own"},
                 {"OM", "00000005", "Order - Acme", "Order 00000005"},
                 {"OM", "00000006", "Career Order - Acme", "Order 00000006"},
                 {"OA", "00000008", "Assignment - Ann Mary Lee at Acme", "Assignment 00000008"}};
    for (const auto& each : cases)
        for (const auto& [screen, title] : {std::pair{"HT05", QString(each.notes)}, {"HT03", QString("History View - ") + each.entries}}) {
            OpenScreen({.screen = QLatin1String(screen), .owner = QLatin1String(each.record), .context = QLatin1String(each.kind)});
            EXPECT_EQ(g_wq.CurrentForm()->windowTitle(), title);
            // Left open, the windows would pile up over the sixteen openings, and one could be
            // found again by a later one.
            g_wq.CurrentForm()->close();
        }

    addEntry("Met");
    // The entry needs a link to each kind of record, or the menu choices below would have no
    // record to open.
    db1.Execute("UPDATE History SET Customer_ID = '00000002', Division_ID = '00000003', Contact_ID = '00000011', Order_ID = '00000005', "
                "Assignment_ID = '00000008'");
    // Must stand before the choices are made, as it collects the openings of these screens for the
    // comparison at the end.
    const Opened records({"EM01", "CM02", "DV02", "CT03", "OM01", "OA02", "ZM01", "WS02"});
    TQORGridSQL& entries = grid(open("HT03"));
    for (const char* caption : {"Employee Master", "Customer Master", "Division Master", "Contact Master", "Order Master",
                                "Assignment Master", "ZentraMATCH", "Worksite Master"})
        Choose(entries.view(), caption);
    QStringList opened;
    // The ID may come as the record or as the owner; joining both accepts either, and two filled
    // ones would show up as a double ID.
    for (const Opening& each : records) opened += each.screen + ' ' + each.record + each.owner;
    // The order is that of the captions above. The last two have no link of their own in the
    // entry: ZM01 gets the order's ID and WS02 the division's.
    EXPECT_EQ(opened.join(u'|').toStdString(),
              "EM01 00000007|CM02 00000002|DV02 00000003|CT03 00000011|OM01 00000005|OA02 00000008|ZM01 00000005|WS02 00000003");
}

TEST_F(History, ShowsAsManyNotesAsWanted) {
    // The blank at the end keeps the 101 statements apart in the batch. 101 is one more than the
    // middle choice shows, so "100" and "everything" give different counts.
    db1.Execute(QString("EXECUTE HISTORY_INSERT @EventCode = 'GC', @Comment = 'Called', @EmployeeKey = '00000007' ").repeated(101));
    TBForm& notes = open("HT05");
    const auto buttons = notes.findChildren<QRadioButton*>();
    for (const auto& [choice, count] : {std::pair{2, 101}, {1, 100}, {0, 50}}) {
        buttons[choice]->click();
        EXPECT_EQ(text(notes, "MemoHistory").count("Called"), count) << buttons[choice]->text().toStdString();
    }
}

TEST_F(History, LosesNoNote) {
    // Leaves GC out of the filter, so that saving a general comment raises the question below.
    db1.Execute("UPDATE QORSysConfig SET ValueString = 'FU/IN' WHERE ConfigKey = 'Calvane\\QuickHistory\\FilterList'");
    TBForm& notes = open("HT05");
    Type(notes, "pdmemoComment", "Wants to work");
    // With No the save is given up, and the window must stay with its text.
    session.answers.expect("Event GC isn't in the filter list.", Answer::No);
    Click(notes, "Save");
    ASSERT_TRUE(notes.isVisible());

    // Now the save itself must fail: after Yes to the filter question comes the message that the
    // employee is gone. The two answers are queued in the order in which they are asked.
    db1.Execute("DELETE FROM EmployeeMaster");
    session.answers.expect("Event GC isn't in the filter list.", Answer::Yes);
    session.answers.expect("no longer exists");
    Click(notes, "Save");
    ASSERT_TRUE(notes.isVisible());
    // The failed save still counts as unsaved text, so closing asks, and Cancel makes close()
    // return false.
    session.answers.expect("Changes have not been saved", Answer::Cancel);
    EXPECT_FALSE(notes.close());

    Type(notes, "pdmemoComment", {});
    Press(Qt::Key_Return, Qt::ControlModifier);
    EXPECT_FALSE(OpenScreenWithID("HT05")) << "a blank note only closes the window";
    // Neither the refused save, the failed one nor the blank note has left a row.
    EXPECT_EQ(rowOf("SELECT COUNT(*) FROM History"), "0|");
}

// What a screen doesn't give is told by the login and the clock.
TEST_F(History, TakesAnEntryFromAnybody) {
    // User, time and planning status aren't given, yet the row must hold DEMO, the present time
    // and NO. The caller flag is left out and must be stored as 0, between the employee's and the
    // supervisor's 1.
    NewEntry entry{.subject = "Ann's coverage",
                   .comment = "She'll \"think\" about it",
                   .event = "GC",
                   .mailed = {.employee = true, .supervisor = true, .others = "hr@acme.test"},
                   .healthCare = {.reason = "NEW", .date = {2026, 3, 4}}};
    entry.links[TQORContext::Employee] = "00000007";
    const QString key = entry.Insert();
    // Halving the minutes as whole numbers turns both 0 and 1 into 0, so an insert just before the
    // minute changes still passes.
    EXPECT_EQ(rowOf(QString("SELECT InternetSMTPSubject, Comment, Actual_User, AutoPlanningStatus, IsSMTPEmployee, "
                            "IsSMTPOrderTaken, IsSMTPOrderSupervisor, SMTPOther, Healthcare_Reason, Healthcare_Date, "
                            "DATEDIFF(minute, Actual_DateTime, GETDATE()) / 2 FROM History WHERE History_ID = ") +
                    QuotedStr(key)),
              "Ann's coverage|She'll \"think\" about it|DEMO|NO|1|0|1|hr@acme.test|NEW|03/04/2026|0|");
}

// Each of an order's contacts may be somebody else.
TEST_F(History, TellsAllOfAnEntry) {
    // Four different contacts, 11 for the entry and 12 to 14 for the order's roles, so a name in
    // the "Emailed" line shows which link it was taken from.
    db1.Execute(
        "INSERT INTO CustomerMaster (Customer_ID, Customer_Name) VALUES ('00000002', 'Acme') "
        "INSERT INTO DivisionMaster (Division_ID, Customer_ID, Division_Name) VALUES ('00000003', '00000002', 'Works') "
        "INSERT INTO ContactMaster (Contact_ID, Division_ID, First_Name, Last_Name) VALUES ('00000011', '00000003', 'Cy', 'Own'), "
        "('00000012', '00000003', 'Di', 'Taken'), ('00000013', '00000003', 'Ed', 'Start'), ('00000014', '00000003', 'Flo', 'Super') "
        "INSERT INTO OrderMaster (Order_ID, Customer_ID, Division_ID, TakenContactKey, StartContactKey, SupervisorContactKey) "
        "VALUES ('00000005', '00000002', '00000003', '00000012', '00000013', '00000014')");
    for (const auto& [mailed, names] : {std::pair{MailedTo{.employee = true, .customer = true}, "Lee, Ann / Acme"},
                                        {MailedTo{.contact = true, .division = true}, "Works / Cy Own"},
                                        {MailedTo{.caller = true}, "Di Taken"},
                                        {MailedTo{.reportTo = true}, "Ed Start"},
                                        {MailedTo{.supervisor = true, .others = "hr@acme.test"}, "Flo Super"}}) {
        NewEntry entry{.subject = "Shift", .comment = "Begins at six", .event = "GC", .mailed = mailed};
        // Customer and division aren't linked here, but the text below must name Acme and Works
        // all the same.
        entry.links[TQORContext::Employee] = "00000007";
        entry.links[TQORContext::Order] = "00000005";
        entry.links[TQORContext::Contact] = "00000011";
        const QString key = entry.Insert();
        // Replaces the clock's time by a fixed one, before the view opens, so the "Actual" line
        // can be compared word for word.
        db1.Execute("UPDATE History SET Actual_DateTime = '3/4/2026 10:00' WHERE History_ID = " + QuotedStr(key));
        TBForm& view = open("HT03");
        const QStringList lines = text(view).split('\n');
        // Skips the third line, index 2, and compares the rest, with tabs turned to blanks. Other
        // addresses are empty in four of the five cases, which leaves "Other Email " with nothing
        // behind it.
        EXPECT_EQ(
            (lines.mid(0, 2) + lines.mid(3)).join('|').replace('\t', ' '),
            QString("Shift|Begins at six|Actual 03/04/2026 10:00 AM DEMO|Event [GC] General comment |Classification |Employee Lee, Ann|"
                    "Customer Acme|Division Works|Contact Cy Own|Emailed %1|Other Email %2|Order 00000005|Assignment ")
                .arg(names, mailed.others));
        view.close();
        // The next round must find its own entry as the single one, since the memo shows the row
        // the grid stands on.
        db1.Execute("DELETE FROM History");
    }
}

TEST_F(History, TellsOnlyWhoMayKnowAboutPay) {
    // Dated a day after the other entry, so the pay entry is row 1 and "Was late" is row 2.
    const QString paid = addEntry("Earns 50 an hour", 1, "03/05/2026");
    addEntry("Was late");
    StoreEntryFile({paid, "raise.txt"}, "60");
    TBForm& view = open("HT03");
    EXPECT_TRUE(text(view).contains("Earns"));
    view.close();

    // Taken away only after the first view has shown the entry, which proves that it is hidden by
    // the right and not by missing data.
    User.IsPayrollEdit = false;
    TBForm& notes = open("HT05");
    EXPECT_TRUE(text(notes, "MemoHistory").contains("late"));
    EXPECT_FALSE(text(notes, "MemoHistory").contains("Earns"));

    TBForm& narrow = open("HT03");
    // The pay entry keeps its row but loses its words, so the count stays 2.
    ASSERT_EQ(grid(narrow).GetRowCount(), 2);
    EXPECT_EQ(grid(narrow).CellText("Comment", 1), "");
    EXPECT_EQ(text(narrow), "");
    grid(narrow).SetRow(2);
    EXPECT_TRUE(text(narrow).contains("late"));
    // Going back from row 2 must empty the memo; a view that merely skipped the hidden entry would
    // still show "late".
    grid(narrow).SetRow(1);
    EXPECT_EQ(text(narrow), "") << "what another entry says stands beside it";
}

// A resume is a text; another file may become an attachment.
TEST_F(History, KeepsFiles) {
    // Asked for as a resume, rtf and txt stay one; doc, and a name without extension, are stored
    // as attachments. The bare name "cv" is kept with a dot, as "cv.".
    const struct {
        const char* file;
        bool asResume;
        const char *stored, *kind;
    } cases[] = {{"cv.rtf", true, "cv.rtf", "Resume"},
                 {"cv.txt", true, "cv.txt", "Resume"},
                 {"cv.doc", true, "cv.doc", "Attchmnt"},
                 {"cv", true, "cv.", "Attchmnt"},
                 {"a.txt", false, "a.txt", "Attchmnt"}};
    for (const auto& each : cases) {
        const QString path = session.folder() + u'/' + QLatin1String(each.file);
        QFile file(path);
        // The length is given because the data starts with a zero byte, which would end a plain C
        // string: 1 + 1 + 5 characters make 7.
        ASSERT_TRUE(file.open(QIODevice::WriteOnly) && file.write("\0\xff text", 7) == 7);
        // Closing writes the buffered bytes out, so the file is whole when it is read for storing.
        file.close();
        const QString entry = addEntry(each.file);
        // Only this case asks; Yes lets it be stored as an attachment.
        if (QLatin1String(each.file) == "cv.doc") session.answers.expect("Resumes must be either RTF format", Answer::Yes);
        EXPECT_TRUE(StoreFileInEntry(entry, path, each.asResume));
        EXPECT_EQ(ReadEntryFile(entry), QByteArray("\0\xff text", 7));
        EXPECT_EQ(rowOf(QString("SELECT [File Name], Attachment FROM HistoryOfRecord WHERE [History ID] = ") + entry),
                  QString("%1|%2|").arg(QLatin1String(each.stored), QLatin1String(each.kind)));
    }
    // The sixth entry, whose file is taken away again: it must lose its type and resume mark and
    // drop out of the lists of files below.
    const QString emptied = addEntry("nothing here");
    StoreEntryFile({emptied, "cv.rtf", true}, "text");
    DeleteEntryFile(emptied);
    EXPECT_EQ(rowOf("SELECT AttachType, IsAttachResume FROM History WHERE History_ID = " + emptied), "||");

    TBForm& view = open("HT03");
    const auto buttons = view.findChildren<QRadioButton*>();
    // Six entries in all, five with a file, and two resumes, cv.rtf and cv.txt.
    for (const int rows : {6, 5, 2}) {
        buttons[rows == 6 ? 0 : rows == 5 ? 1 : 2]->click();
        EXPECT_EQ(grid(view).GetRowCount(), rows);
    }

    // Who asks for a resume is told which one.
    QString chosen;
    // With a callback given, the list starts with the two resumes. F3 then hands the chosen
    // entry's ID to the callback and leaves the list, where it otherwise opens a file.
    OpenScreen({.screen = "HT03", .owner = "00000007", .context = "EM", .added = [&chosen](const QString& entry) { chosen = entry; }});
    TBForm& resumes = *g_wq.CurrentForm();
    EXPECT_EQ(grid(resumes).GetRowCount(), 2);
    Front(resumes);
    Press(Qt::Key_F3);
    EXPECT_EQ(ReadEntryFile(chosen).size(), 7);
    EXPECT_NE(g_wq.CurrentForm(), &resumes);
}

// Stands for the program that shows a picture.
class Viewer : public QObject {
    Q_OBJECT
public:
    // Qt now passes file URLs to show() instead of starting a program. The handler is found by its
    // name through the meta-object, so show() has to stay a slot.
    Viewer() { QDesktopServices::setUrlHandler("file", this, "show"); }
    // Qt keeps a pointer to this object, so it must be taken back before the object goes.
    ~Viewer() override { QDesktopServices::unsetUrlHandler("file"); }
    // Must be set before a file is opened, as calling an empty std::function throws.
    std::function<void(const QString&)> work;
public Q_SLOTS:
    void show(const QUrl& url) { work(url.toLocalFile()); }
};

// What is changed in the other program goes back to where it came from, although the user has looked further.
TEST_F(History, TakesAChangedFileBack) {
    // The later date puts "second" in row 1 and "first" in row 2.
    const QString first = addEntry("first"), second = addEntry("second", 0, "03/05/2026");
    StoreEntryFile({second, "../photo.png"}, "before");
    TBForm& view = open("HT03");
    Viewer viewer;
    viewer.work = [&](const QString& path) {
        QFile file(path);
        ASSERT_TRUE(file.open(QIODevice::WriteOnly) && file.write("after") == 5);
        // Runs from the event loop once show() has returned, while the file still counts as open.
        // The grid then moves to the other entry, closing is refused, and the button ends the
        // wait.
        QTimer::singleShot(0, &view, [&] {
            grid(view).SetRow(2);
            session.answers.expect("An attachment is still open");
            EXPECT_FALSE(view.close());
            view.findChild<QPushButton*>("bolekill")->click();
        });
    };
    const GridColumn* columns = grid(view).Layout().columns.constData();
    // Guards the fixed column index used next: F3 opens the attachment when the current cell is in
    // that column.
    ASSERT_EQ(columns[2].caption, "Attachment");
    grid(view).view().setCurrentIndex(grid(view).view().model()->index(0, 2));
    Front(view);
    Press(Qt::Key_F3);
    // The changed bytes belong to the entry the file was opened from, not to the row the grid
    // stands on by now.
    EXPECT_EQ(ReadEntryFile(second), "after");
    EXPECT_EQ(ReadEntryFile(first), "");
    EXPECT_TRUE(view.close());
}

// Who may only read it sees the entry and its file; what his other program writes goes nowhere.
TEST_F(History, IsChangedOnlyByThoseWhoMay) {
    const QString entry = addEntry("seen");
    StoreEntryFile({entry, "photo.png"}, "before");
    Viewer viewer;
    // The copy is handed out without write permission. Removing it and making a new one under the
    // same name gets round that, so the test shows that the content isn't taken back even then.
    viewer.work = [](const QString& path) {
        QFile file(path);
        EXPECT_FALSE(file.permissions() & QFile::WriteOwner);
        file.remove();
        ASSERT_TRUE(file.open(QIODevice::WriteOnly) && file.write("after") == 5);
        QTimer::singleShot(0, qApp, [] { g_wq.CurrentForm()->findChild<QPushButton*>("bolekill")->click(); });
    };
    for (const bool may : {true, false}) {
        User.IsHistoryDelete = may;
        TBForm& view = open("HT03");
        QMenu offers;
        QStringList changes;
        // Queued before the menu opens, since the menu holds up sendEvent() until it is closed;
        // this reads the offers and closes it.
        QTimer::singleShot(0, &view, [&] {
            auto* menu = qobject_cast<QMenu*>(QApplication::activePopupWidget());
            ASSERT_TRUE(menu);
            for (const QAction* offer : menu->actions())
                if (offer->text().startsWith("Edit") || offer->text().startsWith("Delete")) changes += offer->text();
            menu->close();
        });
        // A context menu event carries the place twice, within the widget and on the screen.
        QContextMenuEvent click(QContextMenuEvent::Keyboard, {5, 5}, grid(view).view().mapToGlobal(QPoint(5, 5)));
        QApplication::sendEvent(&grid(view).view(), &click);
        EXPECT_EQ(changes.join(','), may ? "Edit History Item,Edit Attachment,Delete Attachment" : "");
        if (!may) {
            grid(view).view().setCurrentIndex(grid(view).view().model()->index(0, 2));
            Front(view);
            Press(Qt::Key_F3);
        }
        view.close();
        // Lets what the closing has queued run before the next round opens the same screen.
        QTest::qWait(0);
    }
    EXPECT_EQ(ReadEntryFile(entry), "before");
}

TEST_F(History, KnowsWhoChangedWhat) {
    // The first update gives the phone number that the second one must report as the old value.
    db1.Execute("UPDATE EmployeeMaster SET Phone = '3125550101', Assignment_Active_Count = 0, CreateDatetime = '01/02/2020'");
    db1.Execute("UPDATE EmployeeMaster SET Phone = '7735550102', Last_Name = 'O''Lee'");
    // The detail "AUDIT" turns the request for HT03 into the HT01 window.
    TBForm& trail = open("HT03", "AUDIT");
    EXPECT_EQ(trail.GetScreenID(), "HT01");
    ASSERT_EQ(grid(trail).GetRowCount(), 2);
    // Both rows are joined so that the check doesn't depend on their order. The two fields changed
    // by one statement must stand together in one row.
    const QString changes = grid(trail).CellText("Changes", 1) + grid(trail).CellText("Changes", 2);
    EXPECT_TRUE(changes.contains("Last Name: O'Lee (was Lee); Phone: 7735550102 (was 3125550101)")) << changes.toStdString();
    EXPECT_EQ(grid(trail).CellText("User"), "DEMO");
    const QString stamp = trail.findChild<QLabel*>("lblAudit")->text();
    // The creation date must appear as such and not also as the date of the last change, which the
    // updates have moved on.
    EXPECT_TRUE(stamp.contains("created on 01/02/2020") && !stamp.contains("modified on 01/02/2020")) << stamp.toStdString();
}

#include "history_test.moc"

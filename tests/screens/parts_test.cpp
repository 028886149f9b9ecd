/*
 * Runs record forms, their parts, rows typed in a grid and attached files through whole user
 * actions, and compares what is shown, which hooks were called and what the tables hold. News of
 * changed records goes through recordChanges and arrives only when the event loop runs, so the
 * tests wait before they look for it. Opening a menu, a modal dialog or an attached file holds up
 * the caller until it is closed; whatever has to happen meanwhile is therefore set up beforehand,
 * with a timer or InNextDialog.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/number_edit.h"
#include "controls/fields/text_edit.h"
#include "controls/form/form_part.h"
#include "controls/grid/grid.h"
#include "core/sql.h"
#include "database/custom_captions.h"
#include "screens/forms/record_form.h"
#include "screens/history/attachment_row.h"
#include "screens/history/new_entry.h"
#include "screens/lists/owned_rows.h"
#include "screens/lists/related_list.h"
#include "screens/records/named_fields.h"
#include "screens/records/record_changes.h"
#include "screens/requests.h"
#include "support/demo.h"
#include "support/files.h"
#include "support/played_office.h"
#include "support/row_menu.h"
#include "support/windows.h"

#include <QApplication>
#include <QCheckBox>
#include <QFileDialog>
#include <QGroupBox>
#include <QLabel>
#include <QTableView>
#include <QTest>

namespace {

// A part that keeps a remark in a table of its own, and notes what it is called for.
struct Remark : FormPart {
    Remark(FormFields& form, QStringList& said) : FormPart(form), said(said) {}
    void Loaded(const QString& key) override { said.append("Loaded " + (key.isEmpty() ? "new" : key)); }
    // Any text counts as a change, so a remark alone is enough for the form to have something to
    // save.
    bool Changed() const override { return !text.isEmpty(); }
    bool Refuses() override { return text == "bad"; }
    void Store(const QString& key) override {
        said.append("Store " + key);
        // The call is noted before the error is raised, so the list shows that the save got as far
        // as the part although nothing of it was kept.
        if (text == "fails") db1.Execute("RAISERROR('Not today', 16, 1)");
        db1.Execute(QString("INSERT INTO Remarks VALUES (%1, '%2')").arg(key, text));
    }
    // Clearing the text makes Changed() false again. Otherwise each later save would insert the
    // same remark once more, and the form would go on counting as edited.
    void Stored(bool added) override {
        said.append(added ? "Stored new" : "Stored");
        text.clear();
    }
    // Shared with the form that owns the part, so the calls of both stand in one list in the order
    // in which they came.
    QStringList& said;
    QString text;
};

// The form stays open after a save, which lets the test see it load the record again.
struct ThingForm : TBaseForm {
    ThingForm(const QString& key, QStringList& said) : TBaseForm("UT01", {"Things", "K"}, key), said(said), remark(*this, said) {
        FCloseWindow = false;
    }
    TQORxEdit& name = field<TQORxEdit>("name", "Name", "Name").length(20);
    QStringList& said;
    Remark remark;
    // A fixed key, so the test can ask for the new record as 1 before it exists.
    QString NewKey() override { return "1"; }
    // The name given here is stored although nobody types it: the test finds "A thing" in the
    // table.
    void LoadNew() override { said.append("LoadNew"), name.SetEditText("A thing"); }
    void AfterLoad() override { said.append("AfterLoad"); }
    void AfterSave(bool) override { said.append("AfterSave"); }
    using TBaseForm::bSaveClick;
    using TBaseForm::FSavingSuccess;
};

} // namespace

TEST(NamedFields, AreThoseThatTheOfficeHasANameFor) {
    const DemoSession session;
    // A caption that is present but empty counts as no name, so only Order_UD_1 has one.
    writeFile(CustomLabelINIFileName(), "[CustomLabel]\r\nOrder_UD_1=Badge\r\nOrder_UD_2=\r\nOrder_UD_3=\r\n"); // as published
    // The order of the members makes the layout: a field belongs to the group opened before it. So
    // badge and third lie in used, second alone in unused, and loose in no group.
    struct : TBForm {
        TQORxEdit& loose = field<TQORxEdit>("loose", "");
        QGroupBox& used = group("Used");
        TQORxEdit& badge = field<TQORxEdit>("badge", "");
        TQORxEdit& third = field<TQORxEdit>("third", "");
        QGroupBox& unused = group("Unused");
        TQORxEdit& second = field<TQORxEdit>("second", "");
    } form;
    NameFields({{form.badge, "Order_UD_1"}, {form.second, "Order_UD_2"}, {form.third, "Order_UD_3"}, {form.loose, "Order_UD_3"}});
    EXPECT_TRUE(form.loose.isHidden());
    EXPECT_FALSE(form.badge.isHidden() || form.used.isHidden());
    EXPECT_TRUE(form.third.isHidden());
    // A group goes with its last visible field: unused loses its only one, while used keeps badge
    // and stays although third is hidden.
    EXPECT_TRUE(form.second.isHidden() && form.unused.isHidden());
}

// A part has its turn in everything that happens to the record, and fails with it.
TEST(Parts, ShareTheLifeOfTheirRecord) {
    DemoSession session;
    Define("CREATE TABLE Things (K varchar(8) PRIMARY KEY, Name varchar(20))");
    Define("CREATE TABLE Remarks (K int, Text varchar(20) NOT NULL)");
    QTest::qWait(1); // news of earlier tests
    QStringList said, news;
    QObject listener;
    recordChanges.Listen(&listener, "Remarks Things", [&](const QString& key, QObject*) { news.append(key); });

    auto* form = new ThingForm({}, said);
    ASSERT_TRUE(form->Open());
    // Taking the list and emptying it in one step means that each check sees only the calls since
    // the one before.
    EXPECT_EQ(std::exchange(said, {}), QStringList({"LoadNew", "Loaded new", "AfterLoad"}));
    form->remark.text = "bad";
    form->bSaveClick();
    // A part that refuses stops the save before any part is asked to store.
    EXPECT_EQ(said, QStringList());
    form->remark.text = "fails";
    session.answers.expect("Not today");
    form->bSaveClick();
    EXPECT_EQ(std::exchange(said, {}), QStringList("Store 1"));
    // The thing and its remark are saved in one transaction: when the part fails, the new row of
    // Things goes too, and nobody is told of it.
    EXPECT_EQ(db1.ExecuteCommand("SELECT COUNT(*) FROM Things"), "0");
    EXPECT_TRUE(news.isEmpty());

    form->remark.text = "new";
    form->bSaveClick();
    EXPECT_EQ(std::exchange(said, {}), QStringList({"Store 1", "Stored new", "AfterSave", "Loaded 1", "AfterLoad"}))
        << "and it is shown again";
    EXPECT_EQ(db1.ExecuteCommand("SELECT Name + '/' + Text FROM Things JOIN Remarks ON Things.K = Remarks.K"), "A thing/new");
    EXPECT_TRUE(news.isEmpty()) << "at the next quiet moment";
    QTest::qWait(1);
    EXPECT_EQ(std::exchange(news, {}), QStringList({"", "1"})) << "of its remarks, and of the thing itself";

    form->remark.text = "two"; // without any field
    form->bSaveClick();
    EXPECT_EQ(db1.ExecuteCommand("SELECT COUNT(*) FROM Remarks"), "2");

    // Somebody else changes the record: it is shown at once, but never over what is being typed.
    for (const auto& [typed, shown] : {std::pair{"", "Theirs"}, std::pair{"Mine", "Mine"}}) {
        // The plain UPDATE tells nobody, so Tell has to announce it. In the first round nothing is
        // typed and the form takes over "Theirs"; in the second "Mine" is in the field and stays.
        db1.Execute("UPDATE Things SET Name = 'Theirs'");
        if (*typed) form->name.SetEditText(typed);
        recordChanges.Tell("Things", "1");
        QTest::qWait(1);
        EXPECT_EQ(form->name.GetEditText(), shown);
    }

    // Once "Mine" is stored nothing is unsaved, which the next step needs: a form with typed text
    // would not take over "Meanwhile".
    form->bSaveClick();

    // Put away it follows once it is seen again.
    g_wq.MinimizeForm(form);
    db1.Execute("UPDATE Things SET Name = 'Meanwhile'");
    recordChanges.Tell("Things", "1");
    QTest::qWait(1);
    g_wq.ShowForm(form);
    EXPECT_EQ_SOON(form->name.GetEditText(), "Meanwhile");

    // Nothing changes while a question is open: the window that it belongs to might go.
    db1.Execute("DELETE FROM Things");
    // open() returns at once, unlike exec(), so the test can go on while the question is on the
    // screen.
    auto* question = new QDialog(form);
    question->open();
    recordChanges.Tell("Things", "1");
    QTest::qWait(1);
    EXPECT_TRUE(form->isVisible());
    question->close();
    // Forgets the news of the steps above, so that the "1" below can only come from the form
    // finding its record gone.
    news.clear();
    session.answers.expect("This record no longer exists.");
    // Becoming active again makes the form catch up on the news it held back. The row is gone by
    // now, so it gives its message and closes.
    form->activateWindow();
    EXPECT_TRUE(QTest::qWaitFor([&] { return g_wq.forms().isEmpty(); }));
    EXPECT_EQ_SOON(news, QStringList("1")) << "a list may still show it";

    // One that has to be left first follows, too.
    db1.Execute("INSERT INTO Things VALUES ('1', 'Here')");
    ThingForm first("1", said);
    // Has to be in place before ShowModal(), which returns only after the handler has closed the
    // dialog. The new name must arrive while the form is still modal.
    const InNextDialog follow([&](QDialog& dialog) {
        db1.Execute("UPDATE Things SET Name = 'There'");
        recordChanges.Tell("Things", "1");
        EXPECT_EQ_SOON(first.name.GetEditText(), "There");
        dialog.close();
    });
    first.ShowModal();
}

// What a record has once for each code is asked for by the code and its owner, and needs one window.
TEST(Records, AreFoundByTheirCodeAndOwner) {
    QStringList said;
    // The key joins owner and code with a star. Shows() takes them joined or apart, but apart both
    // must match: neither A01 of owner 8 nor A02 of owner 7 is this window.
    const ThingForm form("7*A01", said);
    EXPECT_TRUE(form.Shows({.record = "A01", .owner = "7"}) && form.Shows({.record = "7*A01"}));
    EXPECT_FALSE(form.Shows({.record = "A01", .owner = "8"}) || form.Shows({.record = "A02", .owner = "7"}));
}

TEST(Entries, TellWhenSomebodyHasGotThem) {
    const Session session;
    QString news;
    QObject others;
    recordChanges.Listen(&others, "History", [&news](const QString& key, QObject*) { news += key; });
    // The number has to arrive as it was given, with its leading zeros.
    KeepMailed("00000012", {});
    EXPECT_EQ_SOON(news, "00000012");
}

namespace {
struct PurchaseForm : TBaseForm {
    PurchaseForm() : TBaseForm("UT01", {"Purchases", "K"}, "1") { FCloseWindow = false; }
    using TBaseForm::bSaveClick;
    TQORxEdit& name = field<TQORxEdit>("name", "Name", "Name").length(20);
    // The rows are read through the procedure GALLERY_PURCHASES but written to the table
    // PurchaseLines, where K holds the key of the purchase. The names of the columns must agree in
    // both.
    OwnedRows lines{*this,
                    "lines",
                    {"PurchaseLines",
                     "K",
                     "GALLERY_PURCHASES",
                     {{"Article", "Article"},
                      {"Needed", "Needed"},
                      {"Quantity", "Quantity"},
                      {"Price", "Price"},
                      {"Taxable", "Taxable", RowTable::Tick}}}};
    // Each column gets a field of its own kind as its cell editor, so a cell takes and formats its
    // input as that field would on a form.
    TQORxEdit& article = lines.grid.typed<TQORxEdit>("Article").length(30);
    TQORxDate& needed = lines.grid.typed<TQORxDate>("Needed");
    TQORNumEdit& quantity = lines.grid.typed<TQORNumEdit>("Quantity").whole();
    TQORNumEdit& price = lines.grid.typed<TQORNumEdit>("Price").money();
    TQORCheckbox& taxable = lines.grid.typed<TQORCheckbox>("Taxable");
};
} // namespace

// Lines typed in place are stored with their record, also from the cell in which one still types.
TEST(Parts, StoreTheLinesThatWereTyped) {
    DemoSession session;
    Define("CREATE TABLE Purchases (K varchar(8) PRIMARY KEY, Name varchar(20)) INSERT INTO Purchases VALUES ('1', '')");
    Define("CREATE TABLE PurchaseLines (K varchar(8), Article varchar(30), Needed datetime, Quantity int, Price "
           "money, Taxable bit)");
    Define("CREATE PROCEDURE GALLERY_PURCHASES @SortOrder varchar(100), @K varchar(8) AS SELECT '' AS Branch, Article, "
           "CONVERT(varchar(10), Needed, 101) AS Needed, Quantity, Price, Taxable FROM PurchaseLines WHERE K = @K");
    auto* form = new PurchaseForm;
    ASSERT_TRUE(form->Open());
    // The keys go to the widget that has the focus, and without an active window there is none.
    QApplication::setActiveWindow(form);
    // Asks for the focus anew at every key, since typing into a cell may open an editor that takes
    // it over.
    const auto type = [](const char* keys) {
        for (; *keys; ++keys) QTest::keyClick(QApplication::focusWidget(), *keys);
    };
    // Starts a new row at Article and leaves each cell with Tab, which moves on to the next
    // column.
    const auto enter = [&](std::initializer_list<const char*> cells) {
        form->lines.grid.EditCell("Article", form->lines.grid.AddBlankRow());
        for (const char* cell : cells) {
            type(cell);
            QTest::keyClick(QApplication::focusWidget(), Qt::Key_Tab);
        }
    };
    // The apostrophe and the percent sign must survive the SQL. The date is typed without slashes,
    // 1234.5 becomes 1234.50, and the space ticks Taxable.
    enter({"O'Fallon, 50%", "12272026", "1200", "1234.5", " "});
    enter({"Ink", "12282026", "2"});
    // The price is not left with Tab: F9 has to take the 3 out of the open cell before it saves,
    // or the row would be stored without it.
    type("3");
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_F9);
    const ResultSet rows = db1.Query("SELECT Article + ' ' + CONVERT(varchar(10), Needed, 101) + ' ' + CONVERT(varchar(10), "
                                     "Quantity) + ' ' + CONVERT(varchar(10), Price) + ' ' + CONVERT(varchar(1), Taxable) "
                                     "FROM PurchaseLines");
    EXPECT_EQ(rows.texts(), QStringList({"O'Fallon, 50% 12/27/2026 1200 1234.50 1", "Ink 12/28/2026 2 3.00 0"}));

    // Sets the stored quantity of the second row, Ink, then types another and saves; what it
    // returns is the one that has won.
    const auto change = [&](const char* stored, const char* quantity) { // behind his back, while he types the quantity
        db1.Execute(QString("UPDATE PurchaseLines SET Quantity = %1 WHERE Article = 'Ink'").arg(QLatin1String(stored)));
        form->lines.grid.SetCellText("Quantity", quantity, 2);
        form->bSaveClick();
        return db1.ExecuteCommand("SELECT Quantity FROM PurchaseLines WHERE Article = 'Ink'");
    };
    // The row no longer holds the 2 that was loaded, but it holds just what is being saved, so
    // there is nothing to ask.
    EXPECT_EQ(change("5", "5"), "5") << "his own save, whose answer was lost";
    session.answers.expect("7");
    // Here 5 was last known, 7 is stored and 6 is typed. The message names the 7 and the save
    // leaves it alone; only the next save, after he has seen it, writes the 6.
    EXPECT_EQ(change("7", "6"), "7") << "a colleague's";
    form->bSaveClick();
    EXPECT_EQ(db1.ExecuteCommand("SELECT Quantity FROM PurchaseLines WHERE Article = 'Ink'"), "6") << "he has read it";
    EXPECT_TRUE(form->close()) << "nothing is left to be saved";
}

namespace {
// Result names the type of the answer, so Request(Sum{2, 3}) can be compared with an int.
struct Sum {
    int one, other;
    using Result = int;
};
} // namespace

TEST(Requests, AreAnsweredByWhoeverHasRegistered) {
    EXPECT_FALSE(CanRequest<Sum>());
    RegisterRequest<Sum>([](const Sum& sum) { return sum.one + sum.other; });
    EXPECT_TRUE(CanRequest<Sum>());
    EXPECT_EQ(Request(Sum{2, 3}), 5);
    // Registering an empty function takes the handler away again, and a request without one
    // throws.
    RegisterRequest<Sum>({});
    EXPECT_THROW(Request(Sum{2, 3}), std::logic_error);
}

// Who may only look at the entry changes nothing of it.
TEST(AttachedFiles, AreStoredAsTheirProgramHasLeftThem) {
    DemoSession session;
    PlayedOffice office;
    const QString entry = db1.ExecuteCommand("SELECT MIN(History_ID) FROM History");
    // The second round stores no file of its own: it finds "Eleven packers" from the first, and
    // "None", typed without the right to change, must not replace it.
    for (const auto& [mayChange, typed, stored] :
         {std::tuple{true, "Eleven packers", "Eleven packers"}, {false, "None", "Eleven packers"}}) {
        if (mayChange) StoreEntryFile({entry, "plan.txt", false}, "Ten packers");
        AttachmentRow row;
        row.Load({entry, "plan.txt", false});
        row.AllowChanges(mayChange);
        static_cast<QWidget&>(row).show();
        const QWidget *attach = row.findChild<QWidget*>("bAttach"), *release = row.findChild<QWidget*>("bolekill");
        bool wasOpen = false;
        // Set before the file is opened, because the double click below returns only when the
        // program has been closed. wasOpen stays false if this never ran, so the check afterwards
        // notices.
        QTimer::singleShot(100, &row, [&] { // the menu has gone by then
            wasOpen = row.IsOpen();
            QTest::mouseDClick(row.findChild<QLabel*>("lblAFileName"), Qt::LeftButton); // once is enough
            EXPECT_TRUE(release->isVisible());
            EXPECT_FALSE(attach->isEnabled());
            EXPECT_FALSE(row.findChild<QCheckBox*>()->isChecked()) << "a plan is no resume";
            office.TypeAndClose(typed);
        });
        auto& name = *row.findChild<QLabel*>("lblAFileName");
        if (mayChange)
            QTest::mouseDClick(&name, Qt::LeftButton);
        else
            Choose(name, "View / Edit");
        EXPECT_TRUE(wasOpen && !row.IsOpen());
        EXPECT_FALSE(release->isVisible());
        EXPECT_EQ(attach->isEnabled(), mayChange);
        row.Store(entry);
        EXPECT_EQ(ReadEntryFile(entry), stored);
    }
    AttachmentRow row;
    row.Load({entry, "plan.txt", false});
    QTimer::singleShot(100, &row, [&] {
        // The row was opened with "Eleven packers" and is closed with the same text, so it has
        // nothing to store. Writing it anyway would undo the colleague's "Twelve packers".
        StoreEntryFile({entry, "plan.txt", false}, "Twelve packers"); // by a colleague
        office.TypeAndClose("Eleven packers");
    });
    QTest::mouseDClick(row.findChild<QLabel*>("lblAFileName"), Qt::LeftButton);
    EXPECT_FALSE(row.Changed()) << "he has only looked at it";
    row.Store(entry);
    EXPECT_EQ(ReadEntryFile(entry), "Twelve packers");
}

TEST(AttachedFiles, StayResumesWhenTheyAreEdited) {
    DemoSession session;
    PlayedOffice office;
    RegisterRelatedLists();
    const ResultSet report =
        db1.Query("SELECT MIN(History_ID), MIN(Contact_ID) FROM History WHERE Contact_ID = '00000001' AND Event = 'CR'");
    const QString entry = report.value(0, 0);
    StoreEntryFile({entry, "cv.txt", true}, "Welder");
    OpenScreen({.screen = "VW10", .owner = report.value(0, 1), .context = "CT"});
    auto& rows = *g_wq.forms().last()->findChild<TQORGridSQL*>();
    ASSERT_TRUE(rows.SelectRow({"Attachment"}, {"Resume"}));
    // The outer timer fires once Choose() runs the event loop, so the 100 ms are counted from
    // there and the file is open when the inner one looks.
    QTimer::singleShot(0, &rows, [&] {
        QTimer::singleShot(100, &rows, [&] {
            EXPECT_TRUE(rows.window()->findChild<QWidget*>("release")->isVisible()) << "he can take it back";
            office.TypeAndClose("Welder, nights");
        });
    });
    Choose(rows.view(), "Edit Resume");
    EXPECT_FALSE(rows.window()->findChild<QWidget*>("release")->isVisible());
    EXPECT_EQ(ReadEntryFile(entry), "Welder, nights");
    // The file is opened as "Welder, nights" and closed unchanged, while a colleague has stored
    // "Welder, days" in between; his text has to stay.
    QTimer::singleShot(0, &rows, [&] {
        QTimer::singleShot(100, &rows, [&] {
            StoreEntryFile({entry, "cv.txt", true}, "Welder, days");
            office.TypeAndClose("Welder, nights");
        });
    });
    Choose(rows.view(), "View Resume");
    EXPECT_EQ(ReadEntryFile(entry), "Welder, days") << "who only looks at it takes nobody's change back";
    // User is shared by all screens, so the right is given back below before attachments are
    // added.
    User.IsHistoryDelete = false;
    QTimer::singleShot(0, &rows, [&] { QTimer::singleShot(100, &rows, [&] { office.TypeAndClose("Manager"); }); });
    Choose(rows.view(), "View Resume");
    EXPECT_EQ(ReadEntryFile(entry), "Welder, days") << "who may only read it changes nothing";
    User.IsHistoryDelete = true;
    // Each round begins without a file and reads the list again with F5, or the row would still
    // show the old one. The resume comes last because the steps after the loop need one.
    for (const auto& [command, kind] : {std::pair{"Add Attachment", "ATTCHMNT"}, {"Add Resume", "RESUME"}}) {
        DeleteEntryFile(entry);
        QTest::keyClick(rows.window(), Qt::Key_F5);
        ASSERT_TRUE(rows.SelectRow({"History ID"}, {entry}));
        writeFile(session.folder() + "/own.txt", "Welder, days");
        const InNextDialog file(File(session.folder() + "/own.txt"));
        Choose(rows.view(), command);
        ASSERT_TRUE(rows.SelectRow({"History ID"}, {entry}));
        EXPECT_EQ(rows.CellText("Attachment").toUpper(), kind);
    }
    QFile copy(session.folder() + "/copy.txt");
    {
        const InNextDialog save(File(copy.fileName()));
        Choose(rows.view(), "Save Resume As...");
    }
    EXPECT_TRUE(copy.open(QIODevice::ReadOnly) && copy.readAll() == "Welder, days");
    session.answers.expect("This attachment is locked");
    // A folder can't be written as a file, so saving fails with this message, and the entry has to
    // keep its resume.
    SaveEntryFileAs(entry, session.folder());
    EXPECT_TRUE(db1.DoesTableRowExist("History", "IsAttachResume = 1 AND History_ID = " + QuotedStr(entry)));
}

TEST(AttachedFiles, AreResumesInTheirFormatsOnly) {
    DemoSession session;
    const QString entry = db1.ExecuteCommand("SELECT MIN(History_ID) FROM History"), folder = session.folder() + '/';
    const auto stored = [&] {
        // Each value is followed by a bar, so "own.txt|1|" is the name and the resume mark, and
        // "||" an entry without either.
        return db1.Query("SELECT AttachType, IsAttachResume FROM History WHERE History_ID = '" + entry + "'").joined(0, "|");
    };
    for (const char* name : {"own.txt", "scan.pdf", "plain"}) writeFile(folder + name, "Welder");
    EXPECT_TRUE(StoreFileInEntry(entry, folder + "own.txt", true));
    EXPECT_EQ(stored(), "own.txt|1|");
    // No leaves the entry as it was; Yes, below, stores the same file as an ordinary attachment,
    // with the mark at 0.
    session.answers.expect("Resumes must be either RTF format or TXT format", Answer::No);
    EXPECT_FALSE(StoreFileInEntry(entry, folder + "scan.pdf", true));
    EXPECT_EQ(stored(), "own.txt|1|");
    session.answers.expect("Resumes must be either RTF format or TXT format", Answer::Yes);
    EXPECT_TRUE(StoreFileInEntry(entry, folder + "scan.pdf", true));
    EXPECT_EQ(stored(), "scan.pdf|0|");
    EXPECT_TRUE(StoreFileInEntry(entry, folder + "scan.pdf", false));
    EXPECT_TRUE(StoreFileInEntry(entry, folder + "plain", false));
    // A name without an extension is stored with a dot at its end.
    EXPECT_EQ(stored(), "plain.|0|");
    session.answers.expect("gone.txt\" can't be read");
    EXPECT_FALSE(StoreFileInEntry(entry, folder + "gone.txt", false));

    AttachmentRow row;
    row.Attach(folder + "plain", true);
    row.Store(entry);
    EXPECT_EQ(stored(), "plain.|0|");
    row.Attach(folder + "own.txt", true);
    // Neither file may replace own.txt, which is waiting in the row: the first does not exist, the
    // second has 77 + 4 = 81 letters where 80 are allowed.
    for (const QString& name : {QString("gone.txt"), QString(77, u'x') + ".txt"}) { // 81 letters
        session.answers.expect(name.size() > 80 ? "must be 80 characters or less" : "can't be read");
        row.Attach(folder + name, false);
    }
    row.Store(entry);
    EXPECT_EQ(stored(), "own.txt|1|");
    row.Attach(folder + "own.txt", false);
    // Only the tick changes between the rounds, and the file is not attached again; Store() has to
    // write the mark all the same.
    for (const char* kind : {"0", "1", "0"}) {
        row.Store(entry);
        EXPECT_EQ(stored(), QString("own.txt|%1|").arg(kind)) << "as he says";
        row.findChild<QCheckBox*>()->click();
    }

    for (const auto& [name, mayBe] :
         {std::pair{"cv.rtf", true}, {"cv.pdf", true}, {"cv.doc", true}, {"cv.docx", true}, {"cv.png", false}}) {
        writeFile(folder + name, "Welder");
        row.Attach(folder + name, true);
        EXPECT_EQ(row.findChild<QCheckBox*>()->isChecked(), mayBe) << name;
        EXPECT_EQ(row.findChild<QCheckBox*>()->isEnabled(), mayBe) << name;
    }

    // Picks a file through the button, stores the row and returns what the entry then holds.
    const auto choose = [&](const std::function<void(QDialog&)>& file) {
        const InNextDialog dialog(file);
        row.findChild<QPushButton*>("bAttach")->click();
        row.Store(entry);
        return stored();
    };
    EXPECT_EQ(choose(File(folder + "own.txt")), "own.txt|0|");
    EXPECT_EQ(choose(File(folder + "plain")), "plain.|0|");
    // Cancelling the file dialog leads to the question whether to clear: No keeps plain, Yes
    // empties both the name and the mark.
    for (const auto& [clear, left] : {std::pair{Answer::No, "plain.|0|"}, {Answer::Yes, "||"}}) {
        session.answers.expect("Clear the existing attachment?", clear);
        EXPECT_EQ(choose([&](QDialog& again) {
                      EXPECT_EQ(dynamic_cast<QFileDialog&>(again).directory().path(), session.folder()) << "where the last one was";
                      again.reject();
                  }),
                  left);
    }
}

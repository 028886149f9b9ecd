/*
 * Drives record screens with keystrokes and menu items, then reads the tables directly to see what
 * was stored. A prompt is announced through session.answers before the action that raises it, so
 * the order of expect and action matters. PersonForm spreads its fields over two tables, which
 * lets a test tell a whole save from half a one; KindsForm and ArticleForm work on small tables
 * that their tests create. Triggers put on those tables make the forms' own saves and locks fail
 * at a chosen place.
 */
#include "controls/fields/combo.h"
#include "controls/fields/memo.h"
#include "controls/fields/text_edit.h"
#include "controls/planner/planner_pages.h"
#include "controls/widgets/side_menu.h"
#include "database/row_lock.h"
#include "screens/forms/maintenance_form.h"
#include "screens/openers.h"
#include "screens/records/planner_links.h"
#include "screens/records/record_changes.h"
#include "support/demo.h"
#include "support/person.h"
#include "support/windows.h"

#include <QAction>
#include <QMenu>
#include <QProcess>
#include <iostream>
#include <unistd.h>

namespace {

const QString anEmployee = "00000001";

// A screen as any other, over two tables that share their key.
struct PersonForm : TBaseForm {
    // An empty id opens a new record instead of a stored one.
    explicit PersonForm(const QString& id = anEmployee) : TBaseForm("EM01", {"EmployeeMaster", "Employee_ID"}, id) {
        FCloseWindow = false;
        FFormName = "frmEmployeeMaster";
    }
    TQORxEdit& lastName = field<TQORxEdit>("pdeLName", "Last Name", "Last_Name").required().length(30);
    TQORxEdit& firstName = field<TQORxEdit>("pdeFName", "First Name", "First_Name").length(30);
    TQORxEdit& payGrade = field<TQORxEdit>("pdePayGrade", "Pay Grade", "PayGrade").table("EmployeePRMaster");

    QAction* item(const char* caption) { return menu().MenuItemByCaption(caption); }
    void AfterLoad() override { payGrade.Load(stored("PayGrade FROM EmployeePRMaster")); }
    // The argument is what goes between SELECT and WHERE: "PayGrade FROM EmployeePRMaster" is
    // completed with the key of anEmployee. The query goes past the form, so it tells what was
    // stored and not what is on the screen.
    static QString stored(const char* what) {
        return db1.ExecuteCommand(QString("SELECT %1 WHERE Employee_ID = '%2'").arg(what, anEmployee));
    }
};

// Ctrl+A selects the old text, so the keys replace it instead of adding to it. Text entered this
// way counts as typed by somebody, which a value set by Propose does not.
void type(TQORPanel& field, const QString& text) {
    field.FocusEdit();
    QTest::keyClick(field.edit(), Qt::Key_A, Qt::ControlModifier);
    QTest::keyClicks(field.edit(), text);
}

PersonForm* open() {
    auto* form = new PersonForm;
    EXPECT_TRUE(form->Open());
    EXPECT_TRUE(QTest::qWaitForWindowActive(form));
    return form;
}

} // namespace

// Another workstation that edits the record, until it is killed.
TEST(Records, DISABLED_OtherClient) {
    // The test that starts this process passes its own database in SOURCE, so both contend for the
    // same lock. The DISABLED_ prefix keeps it out of ordinary runs.
    db1.DSNConnect(qEnvironmentVariable("SOURCE"), "demo", "demo");
    RowLock lock;
    // The parent waits for this word on a pipe. endl flushes it; otherwise it could stay in the
    // buffer while this process sleeps, and the parent would give up.
    std::cout << (lock.Take("EmployeeMaster", anEmployee) ? "taken" : "refused") << std::endl;
    sleep(60);
}

// Two who save at the same moment can lock each other out. The server sends one of them back, who has typed nothing since.
TEST(Records, AreSavedAgainWhenAnotherSaveGotInTheWay) {
    struct RivalForm : PersonForm {
        int lost = 0;
        QString refusal; // of what is stored after the fields
        bool SaveRecord() override {
            // The count drops with each attempt. With lost = 1 the first attempt sets the mark and
            // fails, and the second sees 0 and passes; with lost = 2 both fail. The mark has to go
            // with the rollback, or the repeat would meet it again.
            if (lost-- > 0) db1.Execute("UPDATE EmployeePRMaster SET PayGrade = 'Rival'"); // until it is rolled back
            const bool isSaved = PersonForm::SaveRecord();
            // exchange empties refusal before the throw, so the error comes once. By then the
            // fields have been written, and that has to be undone.
            if (!refusal.isEmpty()) throw ESQLError(std::exchange(refusal, {}));
            return isSaved;
        }
    };
    DemoSession session;
    // 1205 is the number SQL Server gives to the victim of a deadlock, so one connection can meet
    // what otherwise takes two. The trigger raises it only while some pay grade reads 'Rival';
    // other saves pass.
    Define("CREATE TRIGGER Rival ON EmployeeMaster FOR UPDATE AS "
           "IF EXISTS(SELECT * FROM EmployeePRMaster WHERE PayGrade = 'Rival') RAISERROR 1205 'In the way'");
    auto* form = new RivalForm;
    ASSERT_TRUE(form->Open());
    const auto save = [&](const char* name, int lost) {
        type(form->firstName, name);
        form->lost = lost;
        form->item("Save")->trigger();
        return PersonForm::stored("First_Name FROM EmployeeMaster");
    };
    EXPECT_EQ(save("Lu", 1), "Lu");
    session.answers.expect("Somebody else was saving at the same moment");
    // One loss was repeated silently above; the second in a row is reported, and the name of the
    // earlier save stays in the table.
    EXPECT_EQ(save("Bo", 2), "Lu");
    EXPECT_EQ(save("Bo", 0), "Bo");
    form->refusal = "Not today";
    session.answers.expect("Not today");
    EXPECT_EQ(save("Al", 0), "Bo");
    form->item("Save")->trigger();
    EXPECT_EQ(PersonForm::stored("First_Name FROM EmployeeMaster"), "Al") << "it was still to be saved";
    {
        // The mark is set in a transaction begun outside PutFields, which knows its own fields but
        // not that earlier work and so couldn't repeat it. The loss is told and comes back as
        // false.
        const Transaction others; // of somebody who leaves it to the server to tell
        db1.Execute("UPDATE EmployeePRMaster SET PayGrade = 'Rival'");
        type(form->firstName, "Cy");
        session.answers.expect("Somebody else was saving at the same moment");
        EXPECT_FALSE(PutFields(false, {{"Employee_ID", anEmployee}}, *form));
    }
    session.answers.expect("Changes have not been saved.", Answer::No);
    form->close();
}

TEST(Records, BelongToWhoOpenedThemFirst) {
    DemoSession session;
    const QString name = PersonForm::stored("Last_Name FROM EmployeeMaster");
    QProcess other;
    QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
    environment.insert("SOURCE", session.source());
    other.setProcessEnvironment(environment);
    other.start("/proc/self/exe", {"--gtest_also_run_disabled_tests", "--gtest_filter=Records.DISABLED_OtherClient"});
    // The word may arrive in pieces, so the output is gathered. Twenty seconds of silence or the
    // end of the process stops the loop, and the assertion shows what was said.
    QByteArray said;
    while (!said.contains("taken") && other.waitForReadyRead(20000)) said += other.readAll();
    ASSERT_TRUE(said.contains("taken")) << said.toStdString();

    session.answers.expect("This record is in use by ");
    PersonForm* form = open();
    EXPECT_FALSE(form->item("Save")->isEnabled());
    EXPECT_FALSE(form->item("Delete")->isEnabled());
    type(form->lastName, "Mine");
    QTest::keyClick(form, Qt::Key_F9);
    EXPECT_TRUE(form->close()) << "without a question: there is nothing to save";
    EXPECT_EQ(PersonForm::stored("Last_Name FROM EmployeeMaster"), name);

    session.answers.expect("This record is in use by ");
    form = open();
    // The other process gets no chance to release its lock, and still the record must become free.
    // Waiting for its end keeps F5 from asking for the lock too early.
    other.kill();
    other.waitForFinished();
    QTest::keyClick(form, Qt::Key_F5);
    type(form->lastName, "Mine");
    QTest::keyClick(form, Qt::Key_F9);
    EXPECT_EQ(PersonForm::stored("Last_Name FROM EmployeeMaster"), "Mine");
    form->close();
    // Taking a lock inserts a row into CFG_Lock, so refusing that insert makes the locking itself
    // fail. The form then opens for reading, as it does when somebody else holds the record.
    Define("CREATE TRIGGER Refuse ON CFG_Lock FOR INSERT AS RAISERROR('The disk is full', 16, 1) ROLLBACK");
    session.answers.expect("The disk is full");
    form = open();
    EXPECT_EQ(form->lastName.GetEditText(), "Mine") << "it can still be read";
    EXPECT_FALSE(form->item("Save")->isEnabled());
    form->close();
}

TEST(Records, AreStoredCompletelyOrNotAtAll) {
    DemoSession session;
    const auto stored = [] {
        return PersonForm::stored("Last_Name + First_Name FROM EmployeeMaster") + '/' +
               PersonForm::stored("PayGrade FROM EmployeePRMaster");
    };
    const QString before = stored();
    PersonForm* form = open();
    type(form->lastName, "Typed");
    type(form->firstName, "Long");
    type(form->payGrade, "G7");
    // Whichever table the form writes first, in one of the two rounds the failure comes after the
    // other table was written, and that write must be undone too.
    for (const char* table : {"EmployeeMaster", "EmployeePRMaster"}) {
        SCOPED_TRACE(table);
        Define(QString("CREATE TRIGGER Refuse ON %1 FOR UPDATE AS RAISERROR('Not today', 16, 1) ROLLBACK").arg(table));
        session.answers.expect("Not today");
        QTest::keyClick(form, Qt::Key_F9);
        EXPECT_EQ(stored(), before);
        EXPECT_EQ(form->lastName.GetEditText() + form->firstName.GetEditText() + form->payGrade.GetEditText(), "TypedLongG7");
        EXPECT_TRUE(form->AnyChanges());
        // The next round creates a trigger of the same name, and the save after the loop must meet
        // none.
        Define("DROP TRIGGER Refuse");
    }
    QTest::keyClick(form, Qt::Key_F9);
    EXPECT_EQ(stored(), "TypedLong/G7");
    EXPECT_FALSE(form->AnyChanges());

    // Somebody has deleted it meanwhile.
    db1.Execute(QString("UPDATE AIM_Batch SET PayrollStatus = '9' DELETE FROM EmployeePRMaster WHERE Employee_ID = '%1'").arg(anEmployee));
    // The row in EmployeeMaster is still there, so the name alone could be stored. That "Typed"
    // remains afterwards shows that a row missing from the second table undoes the change in the
    // first.
    type(form->lastName, "Later");
    type(form->payGrade, "G8");
    session.answers.expect("This record no longer exists. Another user may have deleted it.");
    QTest::keyClick(form, Qt::Key_F9);
    EXPECT_EQ(PersonForm::stored("Last_Name FROM EmployeeMaster"), "Typed");
    session.answers.expect("Changes have not been saved.", Answer::Cancel);
    EXPECT_FALSE(form->close());
    session.answers.expect("Changes have not been saved.", Answer::No);
    EXPECT_TRUE(form->close());
}

// What nobody typed is no loss. A save stores it all the same: it was seen.
TEST(Records, AskOnlyAboutWhatSomebodyTyped) {
    DemoSession session;
    auto* added = new PersonForm(QString());
    ASSERT_TRUE(added->Open());
    EXPECT_TRUE(added->close()) << "a new one in which nothing was typed";
    added = new PersonForm(QString());
    ASSERT_TRUE(added->Open());
    type(added->firstName, "Ann");
    session.answers.expect("Changes have not been saved.", Answer::No);
    EXPECT_TRUE(added->close());

    PersonForm* form = open();
    form->payGrade.Propose("G9");
    EXPECT_TRUE(form->close());
    form = open();
    form->payGrade.Propose("G9");
    type(form->payGrade, "G8");
    session.answers.expect("Changes have not been saved.", Answer::No);
    EXPECT_TRUE(form->close());
    form = open();
    form->payGrade.Propose("G9");
    QTest::keyClick(form, Qt::Key_F9);
    EXPECT_EQ(PersonForm::stored("PayGrade FROM EmployeePRMaster"), "G9");
    type(form->payGrade, "G7");
    // The order counts, for one form goes through all four rounds with G7 typed over the stored
    // G9. Cancel and No both leave G9 in the table, but No must also leave G7 in the form, or Yes
    // would have nothing to save. After Yes nothing is unsaved, so the last round expects no
    // question and its OK is not given as an answer.
    for (const auto& [wish, goesOn, stored] :
         {std::tuple{Answer::Cancel, false, "G9"}, {Answer::No, true, "G9"}, {Answer::Yes, true, "G7"}, {Answer::OK, true, "G7"}}) {
        if (wish != Answer::OK) session.answers.expect("Only what is saved gets printed.", wish); // then there is nothing to ask
        EXPECT_EQ(TBaseForm::StoredFirst(anEmployee), goesOn);
        EXPECT_EQ(PersonForm::stored("PayGrade FROM EmployeePRMaster"), stored);
    }
    form->close();
}

namespace {
struct KindsForm : TBaseForm {
    explicit KindsForm(const QString& key) : TBaseForm("UT01", {"Kinds", "K"}, key) { FCloseWindow = false; }
    TQORxEdit& text = field<TQORxEdit>("text", "Text", "Plain").length(80);
    TQORxEdit& secret = field<TQORxEdit>("secret", "Secret", "Secret").length(80);
    TQORxMemo& memo = field<TQORxMemo>("memo", "Memo", "Memo");
    TQORCombo& combo = field<TQORCombo>("combo", "Combo", "Combo");
    // A fixed key keeps the table at one row: the first text is inserted under it, and the later
    // ones overwrite it.
    QString NewKey() override { return "1"; }
};
} // namespace

TEST(Records, KeepEveryText) {
    Session session;
    Define("CREATE TABLE Kinds (K varchar(8) PRIMARY KEY, Plain varchar(80), Secret varchar(80), Memo "
           "varchar(max), Combo varchar(80))");
    // These hold what has a meaning in SQL, in QString::arg or in ODBC: quotes, comment dashes,
    // %1, a date escape, question marks, backslashes and brackets. They must come back as plain
    // text.
    const QStringList texts{"O'Fallon", "''", "100% \"real\"; DELETE FROM Kinds --", "50%s %1 {d '2000-01-01'} ? ?x", "C:\\temp\\ [a_b]"};
    QString key;
    for (const QString& text : texts) {
        SCOPED_TRACE(text.toStdString());
        auto* form = new KindsForm(key);
        // The form that reads the record back doesn't set this flag, and yet it must show the text
        // as it was typed.
        form->secret.A_QORSecret = true;
        form->combo.SetItems(texts);
        ASSERT_TRUE(form->Open());
        for (TQORPanel* field : std::initializer_list<TQORPanel*>{&form->text, &form->secret}) type(*field, text);
        form->memo.FocusEdit();
        QTest::keyClick(form->memo.edit(), Qt::Key_A, Qt::ControlModifier);
        QTest::keyClicks(form->memo.edit(), text);
        QTest::keyClick(form->memo.edit(), Qt::Key_Return);
        QTest::keyClicks(form->memo.edit(), "second line");
        form->combo.SetItemIndex(int(texts.indexOf(text)));
        QTest::keyClick(form, Qt::Key_F9);
        ASSERT_FALSE(form->AnyChanges());
        form->close();
        QTest::qWait(0);

        key = "1"; // first an INSERT, then UPDATEs
        auto* again = new KindsForm(key);
        again->combo.SetItems(texts);
        ASSERT_TRUE(again->Open());
        EXPECT_EQ(again->text.GetEditText(), text);
        EXPECT_EQ(again->secret.GetEditText(), text);
        EXPECT_EQ(again->combo.GetEditText(), text);
        // The line break may come back as \r\n, so \r is dropped before comparing with the text,
        // \n and "second line".
        EXPECT_EQ(again->memo.GetEditText().remove('\r'), text + "\nsecond line");
        Front(*again);
        again->text.FocusEdit();
        QTest::keyClick(again->text.edit(), Qt::Key_A, Qt::ControlModifier);
        QTest::keyClick(again, Qt::Key_F5);
        QTest::keyClicks(again->text.edit(), "anew");
        EXPECT_EQ(again->text.GetEditText(), "anew") << "typing replaces what was selected before the refresh";
        // This equals what is stored, so closing finds no change to ask about.
        again->text.SetEditText(text);
        again->close();
        QTest::qWait(0);
    }
}

namespace {
struct ArticleForm : TBaseMaintenanceForm {
    ArticleForm()
        : TBaseMaintenanceForm("UT01", {"Articles", "Article"}, {"GALLERY_PURCHASES", "Article", "Articles", "article", "No articles"}) {}
    TQORxEdit& article = field<TQORxEdit>("article", "Article", "Article").required().length(30);
    TQORxEdit& name = field<TQORxEdit>("name", "Name", "Name").length(20);
    using TBaseMaintenanceForm::list;
};
} // namespace

// A list beside its record: what others change doesn't touch what is being typed, and they hear of every change here.
TEST(Maintenance, ListsWhatIsThereAndTellsWhatIsChanged) {
    Session session;
    Define("CREATE TABLE Articles (Article varchar(30) PRIMARY KEY, Name varchar(20))");
    Define("CREATE PROCEDURE GALLERY_PURCHASES @SortOrder varchar(100) AS SELECT Name AS Branch, Article, NULL AS Needed, 1 AS Quantity, "
           "1 AS Price, 0 AS Taxable FROM Articles ORDER BY Article");
    auto* form = new ArticleForm;
    ASSERT_TRUE(form->Open());
    QApplication::setActiveWindow(form);
    int heard = 0;
    QObject others;
    // Notices from the form and those the test sends with Tell are counted alike, so the expected
    // number grows by one with each step, from 1 to 5.
    recordChanges.Listen(&others, "Articles", [&heard](const QString&, QObject*) { ++heard; });
    const auto offers = [form](const char* caption) { return form->findChild<TQORSmoothMenu*>()->MenuItemByCaption(caption)->isEnabled(); };
    EXPECT_TRUE(offers("New"));
    EXPECT_FALSE(offers("Edit") || offers("Delete")) << "nothing is there";

    QTest::keyClick(form, Qt::Key_F4);
    form->article.SetEditText("Ink");
    QTest::keyClick(form, Qt::Key_F9);
    EXPECT_EQ(form->list().GetRowCount(), 1);
    EXPECT_EQ_SOON(heard, 1);
    EXPECT_TRUE(offers("Edit") && offers("Delete"));

    QTest::keyClick(form, Qt::Key_F3);
    form->name.SetEditText("Black");
    recordChanges.Tell("Articles", "Paper");
    EXPECT_EQ_SOON(heard, 2);
    EXPECT_EQ(form->name.GetEditText(), "Black");
    QTest::keyClick(form, Qt::Key_F9);
    EXPECT_EQ(rowOf("SELECT * FROM Articles"), "Ink|Black|");
    EXPECT_EQ_SOON(heard, 3);

    // Behind the form's back Ink gets another name, and Eraser comes to stand before it in the
    // list. The deletion must still hit Ink, so the choice has to follow the key and neither the
    // row's position nor its old contents.
    db1.Execute("UPDATE Articles SET Name = 'Blue' INSERT INTO Articles VALUES ('Eraser', 'Soft')");
    recordChanges.Tell("Articles");
    EXPECT_EQ_SOON(heard, 4);
    session.answers.expect("Delete this article ?", Answer::Yes);
    form->findChild<TQORSmoothMenu*>()->MenuItemByCaption("Delete")->trigger();
    EXPECT_EQ_SOON(heard, 5);
    EXPECT_EQ(rowOf("SELECT * FROM Articles"), "Eraser|Soft|") << "the chosen one is gone, though others had changed it";

    QTest::keyClick(form, Qt::Key_F4);
    form->article.SetEditText("Pens");
    QTest::keyClick(form, Qt::Key_F9);
    // Nobody tells of this deletion, so the form learns of it only when F3 goes to edit Pens.
    // Afterwards the list must be empty as well.
    db1.Execute("DELETE FROM Articles"); // by a colleague
    session.answers.expect("This article no longer exists. Another user may have deleted it.");
    QTest::keyClick(form, Qt::Key_F3);
    EXPECT_EQ(form->list().GetRowCount(), 0);
    form->close();
}

// What stands in a calendar of shifts, to be clicked, pressed or chosen from its menu.
TEST(PlannerLinks, LeadToTheirRecordsAndToAvailability) {
    const DemoSession session;
    const QString order = db1.ExecuteCommand("SELECT MIN(Order_ID) FROM OrderMaster"),
                  division = db1.ExecuteCommand("SELECT MIN(Division_ID) FROM DivisionMaster");
    const Opened opened({"OM01", "DV02"});
    int asked = 0; // for what he can do when
    PlannerPages calendar;
    // Adding item.available counts free time but not a shift handed over by mistake. The 2
    // expected below are the activation and the choice from the menu.
    OfferPlannerLinks(calendar, [&asked](const PlannerItem& item) { asked += item.available; });
    PlannerView& view = calendar.shown();
    const PlannerItem work{.text = QString("<a href=\"Division:%1\">Docks</a> <a href=\"Order:%2\">Packers</a>").arg(division, order)},
        free{.available = true};
    Q_EMIT view.linkActivated(work, "Division:" + division);
    Q_EMIT view.itemActivated(work);
    Q_EMIT view.itemActivated(free);
    for (const auto& [item, command] : {std::pair(work, "View Division Docks|View Order Packers"), {free, "Update Availability"}}) {
        QStringList commands;
        // The menu holds up menuRequested until it is closed, so a timer has to work it from
        // within: it looks every 5 ms, and once a menu is up it stops, notes the entries and
        // chooses the last with Return.
        QTimer look;
        QObject::connect(&look, &QTimer::timeout, &look, [&] {
            auto* menu = qobject_cast<QMenu*>(QApplication::activePopupWidget());
            if (!menu) return;
            look.stop();
            for (const QAction* action : menu->actions()) commands += action->text();
            menu->setActiveAction(menu->actions().last());
            QTest::keyClick(menu, Qt::Key_Return);
        });
        look.start(5);
        Q_EMIT view.menuRequested(item, {5, 5});
        EXPECT_EQ(commands.join(u'|'), command);
    }
    QStringList records;
    for (const Opening& one : opened) records += one.screen + ' ' + one.record;
    // The division comes from its link, the order from activating the shift as a whole, and the
    // order again from the last menu entry, "View Order Packers".
    EXPECT_EQ(records.join(u'|'), QString("DV02 %1|OM01 %2|OM01 %2").arg(division, order));
    EXPECT_EQ(asked, 2);

    PlannerPages ofOrder; // where nobody's availability is changed
    OfferPlannerLinks(ofOrder);
    Q_EMIT ofOrder.shown().itemActivated(free);
    bool offers = false;
    // Should a menu appear, this closes it after 20 ms and remembers it. If none does,
    // menuRequested returns at once, and the wait of 40 ms below lets the look take place before
    // offers is judged.
    QTimer::singleShot(20, &ofOrder, [&offers] {
        QWidget* menu = QApplication::activePopupWidget();
        offers = menu && menu->close();
    });
    Q_EMIT ofOrder.shown().menuRequested(free, {5, 5});
    QTest::qWait(40);
    EXPECT_FALSE(offers);
}

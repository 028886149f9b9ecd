/*
 * Plays two people at one database: the screens work through the program's own connection, while a
 * second one, colleague, changes or locks the same rows behind them. Most tests open a screen, let
 * the colleague act, then type and save, and read in listener.said what the user was told. Saving
 * must refuse once to replace what the user hasn't seen, deleting and merging must stop while
 * somebody works on the record, and a deleted record must not come back. The fixture connects the
 * colleague as ANNA, the name expected in the messages; some tests connect again as demo.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/date_time.h"
#include "controls/fields/key_edit.h"
#include "controls/fields/memo.h"
#include "controls/fields/phone_edit.h"
#include "controls/grid/grid.h"
#include "controls/widgets/side_menu.h"
#include "core/handler.h"
#include "core/shown_codes.h"
#include "core/sql.h"
#include "database/row_lock.h"
#include "employees/intake/duplicates.h"
#include "people/employee_form.h"
#include "platform/rich_text/rich_text.h"
#include "schema/demo/cast.h"
#include "screens/forms/list_form.h"
#include "screens/forms/maintenance_form.h"
#include "screens/forms/record_use.h"
#include "screens/history/resume.h"
#include "screens/lists/owned_rows.h"
#include "screens/openers.h"
#include "screens/records/record_changes.h"
#include "screens/session/command_line.h"
#include "shell/every_screen.h"
#include "shell/told.h"
#include "support/heard.h"
#include "support/person.h"
#include "support/same_day.h"
#include "support/windows.h"

#include <QAction>
#include <QMenu>
#include <QPointer>
#include <QPushButton>
#include <QTextEdit>

// One record, two people. All screens are found by their registration, so a new one is asked the same.

namespace {

// What only the screens themselves know.
struct Inside : TBaseForm {
    // Naming the member through Inside gives access to what is protected in TBaseForm, and the
    // pointer then works on any form. No Inside is ever created here.
    static const RecordTable& recordOf(const TBaseForm& form) { return (form.*&Inside::record)(); }
    static QString whereIs(const TBaseForm& form) { return (form.*&Inside::whereRecord)(); }
};

// Notes what is said, and says yes only where that is expected.
class Listener : public MessagePresenter {
public:
    // The presenter is set for the whole program, so it is taken back in the destructor, before
    // the pointer can outlive the object.
    Listener() { setMessagePresenter(this); }
    ~Listener() override { setMessagePresenter(nullptr); }
    // What is said piles up until a test clears it, so a test that asks about one step clears it
    // just before. An empty agreesTo agrees to nothing.
    QString said, agreesTo;
    std::function<void()> meanwhile; // before he says yes

private:
    Answer ask(const Question& question) override {
        said += question.text + '\n';
        const bool agrees = !agreesTo.isEmpty() && question.text.contains(agreesTo);
        // Runs after the question is put and before the answer goes back, which is the moment when
        // a colleague can still slip in between a check and the deletion.
        if (agrees && meanwhile) meanwhile();
        // Without a No among the buttons there is nothing to refuse, and the first button is
        // taken. With one, the answer is Yes only if the question contains agreesTo.
        return question.buttons.contains(Answer::No) ? agrees ? Answer::Yes : Answer::No : question.buttons.first();
    }
    void show(const TMessageList& messages) override {
        for (const TMessageRecord& message : messages) said += message.MessageString + '\n';
    }
};

// Members are built in the order of their declaration and destroyed in reverse: the session is
// there before the colleague connects to its source, and is still there when the colleague and the
// listener go.
class Sharing : public testing::Test {
protected:
    Sharing() {
        RegisterAllScreens();
        colleague.DSNConnect(session.source(), "ANNA", "demo");
    }

    DemoSession session;
    Listener listener;
    TQORDatabase colleague;
};

void closeAll() {
    // Closing one form may delete others, so the list is walked with pointers that turn null.
    // Forms that refuse to close, for instance over unsaved text, are deleted next, and the last
    // line carries out deletions that were put off.
    for (const QPointer<TBForm> form : g_wq.forms())
        if (form) form->close();
    for (TBForm* form : g_wq.forms()) delete form;
    QApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
}

// Two texts that somebody could type there; none where there is no choice.
QStringList twoValues(TQORPanel& field) {
    // The current code is left out, because choosing it again would change nothing. With fewer
    // than two others the field can't show two different changes and counts as having no choice.
    if (auto* combo = qobject_cast<TQORCombo*>(&field)) {
        QStringList codes;
        for (const QString& item : combo->Items())
            if (const QString code = CodeOf(item); !code.isEmpty() && code != combo->GetCDCode()) codes.append(code);
        return codes.size() < 2 ? QStringList() : codes.first(2);
    }
    if (qobject_cast<TQORCheckbox*>(&field) || qobject_cast<TQORxEditKey*>(&field)) return {};
    if (qobject_cast<TQORxDate*>(&field)) return {"01/04/2021", "01/05/2021"};
    if (qobject_cast<TQORDateTime*>(&field) || qobject_cast<TQORMaskEdit*>(&field)) return {};
    // Digits fit a text column and a number column alike.
    return {"71", "72"};
}

} // namespace

TEST_F(Sharing, NoScreenReplacesWhatItsUserHasNotSeen) {
    colleague.DSNConnect(session.source(), "demo", "demo"); // an administrator as well
    CLOptions.SAPassword = "demo";
    listener.agreesTo = "Refreshing the screen";
    int asked = 0;
    bool wasDialog = false;

    const auto share = [&](TBaseForm& form) {
        if (form.PrimaryID().isEmpty()) return; // it always begins a new one
        // One list of usable fields for each table the form stores into. Fields of the record's
        // own key are left out, since changing them would make it another record. Upper case
        // brings different spellings of one table together.
        QMap<QString, QList<TQORPanel*>> tables;
        for (TQORPanel* field : form.fields())
            if (!field->A_QORTable.isEmpty() && !field->A_QORTColumn.isEmpty() && field->A_IncludeWhenSave && field->takesTyping() &&
                field->A_QORTColumn.compare(Inside::recordOf(form).key, Qt::CaseInsensitive) != 0 && !twoValues(*field).isEmpty())
                tables[field->A_QORTable.toUpper()].append(field);
        // A save that goes through may close the form, so it is checked before going on to the
        // next table.
        const QPointer<TBForm> open(&form);
        for (const auto& [table, fields] : tables.asKeyValueRange()) {
            if (!open || !open->isVisible()) break; // it was saved
            const auto isText = [](const TQORPanel* field) {
                // typeid asks for exactly TQORxEdit and leaves out classes derived from it, while
                // the cast accepts those derived from TQORxMemo.
                return qobject_cast<const TQORxMemo*>(field) || typeid(*field) == typeid(TQORxEdit);
            };
            // The search runs from the end and finds the last plain text; if there is none, the
            // last field of the table is used.
            const auto text = std::find_if(fields.rbegin(), fields.rend(), isText); // the least that follows from it
            TQORPanel& field = text == fields.rend() ? *fields.last() : **text;
            SCOPED_TRACE((table + '.' + field.A_QORTColumn).toStdString());
            const QStringList values = twoValues(field);
            const QString stored = "SELECT " + field.A_QORTColumn + " FROM " + table + " WHERE " + Inside::whereIs(form);
            const auto change = [&, table = table](const QString& literal) {
                colleague.Execute(QString("UPDATE %1 SET %2 = %3 WHERE ").arg(table, field.A_QORTColumn, literal) + Inside::whereIs(form));
            };
            const ResultSet before = colleague.Query(stored);
            if (before.isEmpty()) continue; // this one has no such row
            change(QuotedStr(values[0]));
            // Read back rather than taken from values[0], because the column may hold it in
            // another form than it was written. The next line makes sure that something has
            // changed at all.
            const QString theirs = colleague.ExecuteCommand(stored);
            EXPECT_NE(theirs, before.value(0, 0));

            // The user types the second value, different from the colleague's first one, so a save
            // that went through would show in the row.
            field.SetEditText(values[1]);
            listener.said.clear();
            Click(form, "Save");
            EXPECT_TRUE(listener.said.contains("Somebody else has changed")) << listener.said.toStdString();
            EXPECT_EQ(colleague.ExecuteCommand(stored), theirs) << "lost";
            // F5 asks whether to refresh, which the listener agrees to, and the field must then
            // hold the colleague's text. Other kinds of field may show a value differently from
            // how it is stored and are not compared.
            Press(Qt::Key_F5);
            if (isText(&field)) {
                EXPECT_EQ(field.GetEditText(), theirs) << "not taken";
            }
            // Puts the old value back, with NULL kept apart from an empty text, so that later
            // tables and screens find the row as it was.
            change(before.isNull(0, 0) ? "NULL" : QuotedStr(before.value(0, 0)));
            ++asked;
        }
    };

    QTimer look;
    // OpenScreen doesn't return while a modal dialog is open, so such screens are tried from this
    // timer. wasDialog tells the loop below that there was one.
    QObject::connect(&look, &QTimer::timeout, &look, [&] {
        const QPointer<QDialog> dialog(qobject_cast<QDialog*>(QApplication::activeModalWidget()));
        if (!dialog) return;
        // Stopped while the dialog is worked on, since the events handled meanwhile would call
        // this function again inside itself. It starts again at the end.
        look.stop();
        wasDialog = true;
        auto* form = dynamic_cast<TBaseMaintenanceForm*>(dialog.get());
        if (form && form->findChild<TQORGridSQL*>()->GetRowCount() > 0) {
            Click(*form, "Edit");
            runHandler([&] { share(*form); });
        }
        if (dialog) dialog->done(QDialog::Rejected);
        look.start(1);
    });
    look.start(1);

    // A screen is first opened empty to learn which table it shows, and with made-up keys if
    // nothing opens that way. After that it is opened on a row that exists, and share() does its
    // work there.
    for (const QString& screen : KnownScreens()) {
        SCOPED_TRACE(screen.toStdString());
        wasDialog = false;
        runHandler([&] { OpenScreen({.screen = screen}); });
        if (!wasDialog && !OpenScreenWithID(screen)) // nothing begins there
            runHandler([&] { OpenScreen({.screen = screen, .record = "00000001", .owner = "00000001"}); });
        auto* empty = OpenScreenWithID<TBaseForm>(screen);
        // Copied, because closeAll() deletes the form before the table's names are used.
        const RecordTable record = empty ? Inside::recordOf(*empty) : RecordTable{};
        closeAll();
        if (!empty) continue;
        // A record without an owner column uses its own key there, so the query has two columns in
        // either case.
        const QString owner = QLatin1String(*record.owner ? record.owner : record.key);
        // OM08 accepts orders that are in OrderCareer; the first row of the table alone might be
        // another kind.
        const QString kind = screen == "OM08" ? " WHERE Order_ID IN (SELECT Order_ID FROM OrderCareer)" : "";
        const ResultSet one = db1.Query(QString("SELECT TOP 1 %1, %2 FROM %3%4 ORDER BY 1").arg(record.key, owner, record.name, kind));
        if (one.isEmpty()) continue;
        runHandler([&] { OpenScreen({.screen = screen, .record = one.value(0, 0), .owner = one.value(0, 1)}); });
        auto* form = OpenScreenWithID<TBaseForm>(screen);
        EXPECT_TRUE(form) << listener.said.toStdString();
        if (form) runHandler([&] { share(*form); });
        closeAll();
    }
    // Screens and tables can be skipped at many points above. This keeps the test from passing
    // after having tried next to nothing.
    EXPECT_GT(asked, 40);
}

TEST_F(Sharing, SavingAgainReplacesAndRefreshTakesTheirs) {
    const QString stored = QString("SELECT First_Name FROM EmployeeMaster WHERE Employee_ID = ") + QuotedStr(cast::hot);
    const auto rename = [&](const char* name) {
        colleague.Execute(QString("UPDATE EmployeeMaster SET First_Name = '%1' WHERE Employee_ID = %2").arg(name, QuotedStr(cast::hot)));
    };
    OpenScreen({.screen = "EM01", .record = cast::hot});
    TBForm& master = *OpenScreenWithID("EM01");
    // The first save is refused because Lucy came after the screen was read, and the typed "Lu"
    // stays. When the colleague changes it again to Luz, the next save is refused too: having seen
    // Lucy is no leave to replace Luz.
    rename("Lucy");
    Type(master, "pdeFName", "Lu");
    Click(master, "Save");
    EXPECT_TRUE(listener.said.contains("First Name is now \"Lucy\"")) << listener.said.toStdString();
    EXPECT_EQ(shown(master, "pdeFName"), "Lu");
    rename("Luz");
    Click(master, "Save");
    EXPECT_TRUE(listener.said.contains("\"Luz\"")) << "changed once more";
    Type(master, "pdeFName", "Luz");
    listener.agreesTo = "Refreshing";
    // Something else than Luz must stand in the field before the refresh, or it couldn't be told
    // whether the text came from the database.
    Type(master, "pdeFName", "Lulu");
    Click(master, "Refresh");
    EXPECT_EQ(shown(master, "pdeFName"), "Luz");
    // Two columns are changed this time. The message must name the phone as well, written as its
    // field shows it, and the second save goes through because nothing has changed since the
    // first.
    rename("Lucia");
    colleague.Execute(QString("UPDATE EmployeeMaster SET Phone = '3125550199' WHERE Employee_ID = ") + QuotedStr(cast::hot));
    Type(master, "pdeFName", "Lulu");
    Type(master, "pdmePhone", "3125550100");
    Click(master, "Save");
    EXPECT_TRUE(listener.said.contains("Phone is now \"(312) 555-0199\"")) << listener.said.toStdString();
    Click(master, "Save");
    EXPECT_EQ(colleague.ExecuteCommand(stored), "Lulu");
}

// Codes of a record are rows of their own: each stays whoever stored it.
TEST_F(Sharing, ListsOfCodesKeepWhatBothHaveDone) {
    struct Case {
        // Here key is the value of the owner column, code the column that holds the codes, and
        // remove the caption of the command that deletes the current row.
        const char *screen, *table, *owner, *code, *key, *remove;
    };
    const Case cases[] = {
        {"EM05", "EmployeeSkill", "Employee_ID", "Skill_ID", cast::fullRecord, "Delete Current Skill"},
        {"EM15", "EmployeeDOT", "Employee_ID", "DOT_Code", cast::fullRecord, "Delete Current DOT"},
        {"OM03", "OrderSkill", "Order_ID", "Skill_ID", cast::openOrder, "Delete Current Skill"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.screen);
        const QString rows = QString("FROM %1 WHERE %2 = %3").arg(c.table, c.owner, QuotedStr(c.key));
        const auto codes = [&] { return colleague.Query(QString("SELECT %1 %2 ORDER BY 1").arg(c.code, rows)).texts(); };
        // The codes come sorted, and the colleague's ZZ9 is expected after all of them, so it can
        // simply be added at the end of the list.
        QStringList expected = codes();
        ASSERT_FALSE(expected.isEmpty());
        OpenScreen({.screen = c.screen, .owner = c.key});
        auto& form = *OpenScreenWithID<TBaseForm>(c.screen);
        auto& grid = *form.findChild<TQORGridSQL*>("viewGridSQL");
        grid.SetRow(1);
        const QString removed = grid.CellText(QString(c.code) == "DOT_Code" ? "DOT Code" : "Skill ID");

        // EmployeeDOT has a key column of its own to fill; the other two tables take the owner and
        // the code.
        colleague.Execute(QString(c.screen) == "EM15"
                              ? QString("INSERT INTO EmployeeDOT (EmployeeDOT_ID, Employee_ID, DOT_Code) VALUES ('99999999', %1, 'ZZ9')")
                                    .arg(QuotedStr(c.key))
                              : QString("INSERT INTO %1 (%2, %3) VALUES (%4, 'ZZ9')").arg(c.table, c.owner, c.code, QuotedStr(c.key)));
        // The colleague changes the very row that the user is about to remove. The 77 years are
        // what the message must show him before it goes.
        colleague.Execute(QString("UPDATE %1 SET Years_Experience = 77 WHERE %2 = %3 AND %4 = %5")
                              .arg(c.table, c.owner, QuotedStr(c.key), c.code, QuotedStr(removed)));
        listener.said.clear();
        Click(form, c.remove);
        Click(form, "Save");
        EXPECT_TRUE(listener.said.contains(", 77")) << listener.said.toStdString();
        // The first save removes nothing. The second removes the one chosen row and still leaves
        // ZZ9, which the user never touched; replacing the whole list would have lost it.
        EXPECT_EQ(codes(), expected + QStringList("ZZ9"));
        Click(form, "Save"); // on purpose
        expected.removeOne(removed);
        EXPECT_EQ(codes(), expected + QStringList("ZZ9")) << listener.said.toStdString();
        closeAll();
    }
}

// A merge or an import brings another résumé while somebody works on the old one.
TEST_F(Sharing, AResumeIsNotReplacedUnseen) {
    OpenScreen({.screen = "EM01", .record = cast::fullRecord});
    TBForm& master = *OpenScreenWithID("EM01");
    master.openPage("Resume");
    // Set up before the button is pressed, because the editor is expected as a dialog and the
    // press returns after it is closed. The return ends the search at the first button with "Save"
    // in it.
    const InNextDialog editor([](QDialog& window) {
        QTest::keyClicks(window.findChild<QTextEdit*>(), "Mine");
        for (QPushButton* button : window.findChildren<QPushButton*>())
            if (button->text().contains("Save")) return button->click();
    });
    ClickButton(master, "btnEditResume");
    // The colleague's text arrives after the editor was closed and before the employee is saved,
    // so it is the save of the form that has to notice it.
    StoreResume(cast::fullRecord, "Theirs");
    Click(master, "Save");
    EXPECT_TRUE(listener.said.contains("Resume is now \"Theirs\"")) << listener.said.toStdString();
    EXPECT_TRUE(plainText(ReadResume(cast::fullRecord)).contains("Theirs"));
}

// Somebody doesn't want to be seen any more, while a colleague finishes what is said about him.
TEST_F(Sharing, OnlyTheChosenTickIsStored) {
    const QString his = " WHERE Employee_ID = " + QuotedStr(cast::fullRecord);
    // The screen reads 0 and 1. Then the colleague takes the picture's tick away and the user sets
    // the one for the text. The result must be 1 and 0; a save that wrote both columns would
    // publish the picture again.
    colleague.Execute("UPDATE Biography SET OkToPublishBio = 0, OkToPublishPicture = 1" + his);
    OpenScreen({.screen = "EM01", .record = cast::fullRecord});
    TBForm& master = *OpenScreenWithID("EM01");
    master.openPage("Biography");
    colleague.Execute("UPDATE Biography SET OkToPublishPicture = 0" + his);
    master.fieldNamed(u"pdckOkToPublishBio")->SetEditText("1");
    Click(master, "Save");
    EXPECT_EQ(colleague.Query("SELECT OkToPublishBio, OkToPublishPicture FROM Biography" + his).joinedRows("/"), QStringList("1/0/"))
        << listener.said.toStdString();
}

// Where codes stand in one text, or rows are moved between two lists, it is the same.
TEST_F(Sharing, ChosenCodesAndEventsAreAddedToTheirs) {
    const auto texts = [&](const QString& sql) { return colleague.Query(sql + " ORDER BY 1").texts().join('/'); };
    const QString areas = "SELECT Service_Area FROM EmployeeServiceArea WHERE Employee_ID = " + QuotedStr(cast::hot);
    const QString before = texts(areas);
    OpenScreen({.screen = "EM01", .record = cast::hot});
    TBForm& master = *OpenScreenWithID("EM01");
    // Added after the screen was read, so the user's text doesn't contain ZZ. Typing CL replaces
    // the codes he saw, and the result is CL and ZZ together.
    colleague.Execute(QString("INSERT INTO EmployeeServiceArea VALUES (%1, 'ZZ')").arg(QuotedStr(cast::hot))); // as a merge does
    Type(master, "pdeServiceArea", "CL");
    Click(master, "Save");
    // Makes sure that the save had something to do; with CL as the only code from the start the
    // next line would prove less.
    EXPECT_NE(before, "CL");
    EXPECT_EQ(texts(areas), "CL/ZZ") << listener.said.toStdString();
    closeAll();

    colleague.DSNConnect(session.source(), "demo", "demo");
    for (const char* event : {"Golf", "Lunch", "Opera"})
        colleague.Execute(QString("INSERT INTO ContactEventMaster (Event_ID, Description) VALUES ('%1', '%1')").arg(event));
    colleague.Execute("INSERT INTO ContactEventDetail (Contact_ID, Event_ID) VALUES ('00000001', 'Golf')");
    OpenScreen({.screen = "CT04", .owner = "00000001"});
    TBForm& events = *OpenScreenWithID("CT04");
    // The screen knows of Golf alone when this happens. The user then picks Lunch, which the
    // colleague has just stored too, and it must end up there once, beside Opera.
    colleague.Execute("INSERT INTO ContactEventDetail (Contact_ID, Event_ID) VALUES ('00000001', 'Opera'), ('00000001', 'Lunch')");
    events.findChild<TQORGridSQL*>("dstList")->SelectRow({"Event ID"}, {"Lunch"});
    Click(events, "Select Event");
    Click(events, "Save");
    EXPECT_EQ(texts("SELECT Event_ID FROM ContactEventDetail WHERE Contact_ID = '00000001'"), "Golf/Lunch/Opera")
        << listener.said.toStdString();
}

TEST_F(Sharing, AnOrderOfRowsIsReplacedOnlyOnceItWasSeen) {
    colleague.DSNConnect(session.source(), "demo", "demo");
    // Reads through the colleague's connection, so it shows what is really stored and not what the
    // dialog displays.
    const auto order = [&] {
        return colleague
            .Query("SELECT ScreenID FROM CFG_ScreenSequence WHERE ContextID = 1 AND Required = 1 AND Fixed <> 1 ORDER BY Position")
            .texts();
    };
    // The whole exchange happens inside this function, while OpenScreen at the end of the test
    // waits for the dialog to close.
    const InNextDialog arrange([&](QDialog& dialog) {
        auto& form = dynamic_cast<TBForm&>(dialog);
        Click(form, "Modify Directed Add Sequence");
        QStringList mine = order();
        // Taking the positions from 100 turns the order round and keeps them distinct: 10, 20, 30
        // become 90, 80, 70.
        colleague.Execute("UPDATE CFG_ScreenSequence SET Position = 100 - Position WHERE ContextID = 1 AND Required = 1 AND Fixed <> 1");
        const QStringList theirs = order();
        // Also stops here if there are fewer than two rows, since reversing would change nothing;
        // mine[1] can then be used.
        ASSERT_NE(mine, theirs);
        // Moving the second row up swaps the first two, which the list mine repeats so that it can
        // be compared after the second save.
        form.findChild<TQORGridSQL*>("srcList")->SelectRow({"ScreenID"}, {mine[1]});
        ClickButton(form, "MoveUp");
        mine.swapItemsAt(0, 1);
        Click(form, "Save");
        EXPECT_TRUE(listener.said.contains(theirs.join(", "))) << listener.said.toStdString();
        EXPECT_EQ(order(), theirs);
        // The user has now been shown the colleague's order, so the same command replaces it with
        // his own.
        Click(form, "Save");
        EXPECT_EQ(order(), mine);
        Click(form, "Close");
    });
    OpenScreen({.screen = "DIRECTEDADDSETUP"});
}

TEST_F(Sharing, ANewRecordHasAWindowForItsOwnerAlone) {
    for (const char* screen : {"OM01", "OM08", "CT03", "DV02", "BP03", "DV04", "CM04", "EM04", "EM11"}) {
        SCOPED_TRACE(screen);
        // Opens the screen without a record, so it begins a new one for this owner. Opening it
        // again for the first owner must bring back the unfinished window and not a third.
        const auto open = [&](const char* owner) {
            OpenScreen({.screen = screen, .owner = owner});
            return g_wq.CurrentForm();
        };
        TBForm* first = open("00000001");
        TBForm* second = open("00000002");
        ASSERT_TRUE(first && second);
        EXPECT_NE(first, second);
        EXPECT_EQ(open("00000001"), first) << "it is still unfinished";
        closeAll();
    }

    // One after the other: each begins empty, and none is typed over another.
    const QString count = "SELECT COUNT(*) FROM EmployeeEducation WHERE Employee_ID = " + QuotedStr(cast::hot);
    const int before = db1.ExecuteCommand(count).toInt();
    for (const char* school : {"North High", "South College"}) {
        OpenScreen({.screen = "EM11", .owner = cast::hot});
        TBForm& education = *g_wq.CurrentForm();
        EXPECT_EQ(shown(education, "pdeInstiName"), "");
        education.fieldNamed(u"pdeInstiName")->SetEditText(school);
        // The kind of institution is filled with whatever code the list offers first; the test
        // depends on the name alone.
        education.fieldNamed(u"pdcbInstType")->SetEditText(twoValues(*education.fieldNamed(u"pdcbInstType")).value(0));
        Click(education, "Save");
    }
    // Both schools must be rows of their own. Had the second taken over the first one's window or
    // key, the count would have grown by one.
    EXPECT_EQ(db1.ExecuteCommand(count).toInt(), before + 2) << listener.said.toStdString();
}

TEST_F(Sharing, NobodyIsDeletedWhileSomebodyTypesAboutHim) {
    const QString there = QString("SELECT COUNT(*) FROM EmployeeMaster WHERE Employee_ID = ") + QuotedStr(cast::inactive);
    // What was said is cleared after opening, so the checks read what the deletion itself says.
    // The form may still be open from the attempt before, which then goes on with the same window.
    const auto remove = [&] {
        OpenScreen({.screen = "EM01", .record = cast::inactive});
        listener.said.clear();
        listener.agreesTo = "Continue with DELETE";
        Click(*OpenScreenWithID("EM01"), "Delete");
    };
    {
        // The lock lives as long as this block, so the next case begins without it.
        RowLock availability(colleague);
        ASSERT_TRUE(availability.Take("EmployeeAvailability", cast::inactive, QString("EM") + cast::inactive));
        remove();
        EXPECT_TRUE(listener.said.contains("is in use by ANNA in \"Employee Availability\"")) << listener.said.toStdString();
    }
    {
        RowLock begins(colleague);
        // Nobody is in the way when the question comes up; ANNA begins while it is being answered.
        // The check must therefore be made again after the yes.
        listener.meanwhile = [&] { begins.Take("EmployeeAvailability", cast::inactive, QString("EM") + cast::inactive); };
        remove();
        EXPECT_TRUE(listener.said.contains("is in use by ANNA")) << listener.said.toStdString();
        // The function refers to begins, which ends with this block, so it must not be called
        // afterwards.
        listener.meanwhile = {};
    }
    OpenScreen({.screen = "EM11", .owner = cast::inactive});
    TBForm& education = *OpenScreenWithID("EM11");
    // Unsaved text in the user's own window stops the deletion as well, with a message of its own
    // that names no colleague.
    education.fieldNamed(u"pdeInstiName")->SetEditText("Night School");
    remove();
    EXPECT_TRUE(listener.said.contains("You are still typing in")) << listener.said.toStdString();
    // Turns the lock of the unfinished record into one of ANNA at another computer, as if she had
    // begun it there. No row is stored for it yet, so the lock is the only sign of her work.
    colleague.Execute("UPDATE CFG_Lock SET Host_ID = " + QuotedStr(colleague.GetHostID()) +
                      ", User_ID = 'ANNA' WHERE Table_Name = 'EmployeeEducation'");
    remove();
    EXPECT_TRUE(listener.said.contains("is in use by ANNA")) << "a new one at another desk";
    EXPECT_EQ(db1.ExecuteCommand(there), "1");
}

TEST_F(Sharing, ListsDeleteNothingThatSomebodyWorksOn) {
    db1.Execute("INSERT INTO OrderSearches (SearchKey, SearchDescription, UserKey) VALUES ('90000001', 'Bridge', 'demo') "
                "INSERT INTO ZentraMATCHSearches (ZentraMATCHKey, ZentraMATCHDescription, UserKey) VALUES ('90000001', 'Bridge', 'demo') "
                "INSERT INTO VendorAffiliated (Vendor_ID, Vendor_Name) VALUES ('90000001', 'Bridge') "
                "INSERT INTO Planner (PlannerKey, Subject, DatetimeSuggested, UserOwner, IsTimeless) "
                "VALUES ('90000001', 'Call', GETDATE(), 'demo', 1)");
    // field names what to type into in the window of the record. Where it is empty, the step with
    // unsaved text is left out.
    const struct {
        const char *screen, *owner, *table, *key, *record, *field = ""; // to type in
    } cases[] = {{"AV02", "", "VendorAffiliated", "Vendor_ID", "AV01", "pdeContactName"},
                 {"OS01", "", "OrderSearches", "SearchKey", "OS02"},
                 {"ZM09", "", "ZentraMATCHSearches", "ZentraMATCHKey", "ZM01"},
                 {"TS01", "demo", "Planner", "PlannerKey", "HT02", "pdeEmailSubject"}};
    listener.agreesTo = "Continue with delete";
    const auto remove = [&](const char* screen, const char* owner) {
        OpenScreen({.screen = screen, .owner = owner});
        auto& list = *OpenScreenWithID<TBaseViewGridForm>(screen);
        Front(list);
        // Only some lists have a search field; there the row is found by its text "Bridge".
        if (auto* find = list.findChild<QLineEdit*>("pdeCriteria")) {
            find->setText("Bridge");
            QTest::keyClick(find, Qt::Key_Return);
        }
        // The key is looked for in the last column of the list's layout.
        ASSERT_TRUE(list.viewGridSQL().SelectRow({list.viewGridSQL().Layout().columns.last().caption}, {"90000001"}));
        list.viewGridSQL().SetCheckbox({}, true);
        listener.said.clear();
        Click(list, "Delete");
    };
    for (const auto& [screen, owner, table, key, record, field] : cases) {
        SCOPED_TRACE(screen);
        const auto isThere = [&] { return db1.DoesTableRowExist(table, QString(key) + " = '90000001'"); };
        {
            // First a colleague's lock and then the user's own unsaved text must keep the row. The
            // lock ends with its block, before the record is opened.
            RowLock lock(colleague);
            ASSERT_TRUE(lock.Take(table, "90000001"));
            remove(screen, owner);
            EXPECT_TRUE(listener.said.contains("is in use by ANNA")) << listener.said.toStdString();
            EXPECT_TRUE(isThere());
        }
        OpenScreen({.screen = record, .record = "90000001"});
        if (*field) {
            Type(*g_wq.CurrentForm(), field, "Rosa");
            remove(screen, owner);
            EXPECT_TRUE(listener.said.contains("You are still typing in")) << listener.said.toStdString();
            EXPECT_TRUE(isThere());
            // Throws the typed text away, so that the last attempt finds nothing in its way.
            closeAll();
        }
        remove(screen, owner);
        EXPECT_FALSE(isThere()) << listener.said.toStdString();
        // Where no field was typed into, the window of the record is still open at this point and
        // has to disappear together with the row.
        EXPECT_FALSE(OpenScreenWithID(record)) << "it shows what is gone";
    }
}

TEST_F(Sharing, ARecordIsInUseWithWhatHangsOnIt) {
    using enum TQORContext;
    // kind is the record asked about, owner the column that points to it, and table and key tell
    // which row hanging on it gets locked. The letters stand before that key in the name given to
    // the lock.
    const struct {
        TQORContext kind;
        const char *owner, *letters, *table, *key;
    } cases[] = {{Employee, "Employee_ID", "OA", "OrderAssignment", "Assignment_ID"},
                 {Order, "Order_ID", "OA", "OrderAssignment", "Assignment_ID"},
                 {Division, "Division_ID", "OM", "OrderMaster", "Order_ID"},
                 {Division, "Division_ID", "CT", "ContactMaster", "Contact_ID"},
                 {Customer, "Customer_ID", "OM", "OrderMaster", "Order_ID"},
                 {Customer, "Customer_ID", "DV", "DivisionMaster", "Division_ID"},
                 {Customer, "CustomerKey", "BP", "CustomerBillingProfile", "BillingProfileKey"}};
    for (const auto& [kind, owner, letters, table, key] : cases) {
        const ResultSet row = db1.Query(QString("SELECT TOP 1 %1, %2 FROM %3").arg(owner, key, table));
        // Asked before the lock as well, since a row that counted as used from the start would
        // make the later answer worthless. The lock ends with each turn of the loop.
        EXPECT_FALSE(IsInUse(kind, {row.value(0, 0)})) << table;
        RowLock lock(colleague);
        ASSERT_TRUE(lock.Take(table, row.value(0, 1), letters + row.value(0, 1)));
        EXPECT_TRUE(IsInUse(kind, {row.value(0, 0)})) << table;
    }
}

// An applicant turns out to be somebody whom colleagues know and work on.
TEST_F(Sharing, AMergeWaitsForWhoTypesAndKeepsWhatIsOpen) {
    // Opens the list of similar people for the applicant, picks the known one and merges the two.
    // The applicant's row must be gone after a merge and still be there after a refused one.
    const auto merge = [&] {
        listener.said.clear();
        listener.agreesTo = "This can't be undone";
        CheckForDuplicates(EmployeeRef::Read(cast::applicant));
        auto& similar = *OpenScreenWithID<TBaseViewGridForm>("EA01");
        Front(similar);
        ASSERT_TRUE(similar.viewGridSQL().SelectRow({"Employee ID"}, {cast::knownApplicant}));
        similar.fieldNamed(u"pdckMerge")->SetEditText("1");
        ClickButton(similar, "bMerge");
    };
    const QString left = QString("SELECT COUNT(*) FROM EmployeeMaster WHERE Employee_ID = ") + QuotedStr(cast::applicant);
    {
        RowLock skills(colleague);
        ASSERT_TRUE(skills.Take("EmployeeSkill", cast::knownApplicant, QString("EM") + cast::knownApplicant));
        merge();
        EXPECT_TRUE(listener.said.contains("is in use by ANNA in \"Employee Skills\"")) << listener.said.toStdString();
    }
    OpenScreen({.screen = "EM12", .owner = cast::knownApplicant});
    TBForm& availability = *OpenScreenWithID("EM12");
    // Typed and not saved yet, so the merge has to wait. Once it is saved, the same text must
    // still be found under the known employee at the end.
    availability.fieldNamed(u"pdmemoRestriction")->SetEditText("Mornings only");
    merge();
    EXPECT_TRUE(listener.said.contains("You are still typing in")) << listener.said.toStdString();
    EXPECT_EQ(db1.ExecuteCommand(left), "1");
    Click(availability, "Save");
    QObject listens;
    QStringList told;
    // Set up just before the merge that succeeds, so it doesn't hear of the attempts before.
    recordChanges.Listen(&listens, "EmployeeMaster", [&](const QString& key, QObject*) { told += key; });
    merge();
    EXPECT_EQ(db1.ExecuteCommand(left), "0") << listener.said.toStdString();
    // The news may arrive later through the event loop, so the check waits for it. Both must be
    // named: the one who is gone and the one who has taken over his data.
    EXPECT_SOON(told.contains(cast::applicant) && told.contains(cast::knownApplicant)); // who shows them
    EXPECT_EQ(
        db1.ExecuteCommand(QString("SELECT Comment FROM EmployeeAvailability WHERE Employee_ID = ") + QuotedStr(cast::knownApplicant)),
        "Mornings only");
}

TEST_F(Sharing, WhoWaitsInVainIsToldForWhom) {
    const QString change = "UPDATE EmployeeMaster SET First_Name = 'Lu' WHERE Employee_ID = " + QuotedStr(cast::hot);
    // The open transaction keeps the changed row locked, so the same update through db1 has to
    // wait for it.
    Transaction open(colleague);
    colleague.Execute(change);
    // SQL Server waits without limit unless told otherwise; after 50 milliseconds it gives up with
    // an error, which db1 throws as ESQLError.
    db1.Execute("SET LOCK_TIMEOUT 50");
    EXPECT_THROW(db1.Execute(change), ESQLError);
    EXPECT_TRUE(listener.said.startsWith("ANNA is saving something")) << listener.said.toStdString();
}

// Whoever still shows a record that a colleague has deleted is told so by whatever he does with it, and no save brings it back.
TEST(DeletedRecords, AreSaidToBeGone) {
    const SameDay day;
    AllScreens session;
    TQORDatabase colleague;
    colleague.DSNConnect(session.source(), "demo", "demo"); // an administrator as well
    Heard heard;
    const DialogsAside aside;
    Configure(Key::KeepListOpenBox, "Yes");
    const QStringList tables = db1.Query("SELECT name FROM SYSOBJECTS WHERE type = 'U'").texts();
    QString free;
    // With triggers and constraints off, a key can be changed although other rows still refer to
    // it.
    for (const QString& table : tables)
        free += QString("ALTER TABLE %1 DISABLE TRIGGER ALL ALTER TABLE %1 NOCHECK CONSTRAINT ALL ").arg(table);
    Define(free);
    Told file("gone");
    // For each record visited, the steps are tried one after the other. A step opens the record,
    // lets the colleague take its row away, acts, notes what was said and puts the row back for
    // the next one.
    VisitRecords([&](const std::function<TBaseForm*()>& open) {
        QPointer<TBaseForm> record;
        QString screen, key, table;
        // A command that is missing or disabled is passed over, and the step then records whatever
        // was said without it.
        const auto press = [&](const char* caption) {
            QAction* command = record->findChild<TQORSmoothMenu*>()->MenuItemByCaption(caption);
            if (command && command->isEnabled()) command->trigger();
        };
        QList<std::pair<QString, std::function<void()>>> steps{
            {"Open",
             [&] {
                 delete record;
                 record = open();
             }},
            {"Refresh", [&] { press("Refresh"); }},
            {"Save",
             [&] {
                 // Types into the first plain field that can be written to, so that there is
                 // something to save. Fields whose status line mentions F2 are left alone.
                 for (TQORPanel* field : record->fields())
                     if ((typeid(*field) == typeid(TQORxEdit) || qobject_cast<TQORxMemo*>(field)) && !field->IsReadOnly() &&
                         !field->StatusMsg().contains("F2")) {
                         field->SetEditText("7");
                         break;
                     }
                 press("Save");
             }},
            {"Delete", [&] { press("Delete"); }},
            {"News", [&] { recordChanges.Tell(table, key); }}};
        const QPointer<TBForm> list = g_wq.CurrentForm();
        // Menus are told that they are about to show, so that they can bring their commands up to
        // date before these are judged. Commands that don't concern a single row are left out.
        const auto commands = [&] { // of its row, by their captions
            QMap<QString, QAction*> all;
            static const QStringList general{"Close", "Help", "New", "Print Grid", "Refresh", "Select"};
            const auto* menu = list ? list->findChild<TQORSmoothMenu*>() : nullptr;
            for (QAction* item : menu ? menu->items() : QList<QAction*>()) {
                if (item->menu()) Q_EMIT item->menu()->aboutToShow();
                for (QAction* command : item->menu() ? item->menu()->actions() : QList{item})
                    if (command->isEnabled() && command->isVisible() && !command->isSeparator() && !general.contains(command->text()))
                        all[command->text().remove(u'&')] = command;
            }
            return all;
        };
        // The step keeps the caption and looks up the command again when its turn comes, as the
        // menu may have changed by then.
        for (const QString& caption : commands().keys())
            steps += {"List, " + caption, [&, caption] {
                          delete record;
                          if (QAction* command = commands().value(caption)) command->trigger();
                      }};
        QStringList told;
        for (const auto& [step, act] : steps) {
            record = open();
            // Nothing is stored for a record without a key, so there is nothing to delete; this
            // leaves the whole visit and not just the step.
            if (!record || record->Key().isEmpty()) return delete record;
            screen = record->GetScreenID(), key = record->Key(), table = record->table();
            // The row isn't deleted but given a key that nobody looks for, cut to the length of
            // the old one: eight characters give 99999977, four give 9977. That way it can be put
            // back unchanged. A key of several parts, joined by asterisks, has its last part
            // replaced.
            const QString where = Inside::whereIs(*record), column = QLatin1String(Inside::recordOf(*record).key),
                          gone = column + " = '" + QString("99999977").right(key.section(u'*', -1).size()) + '\''; // nobody finds it there
            SCOPED_TRACE((table + ' ' + where).toStdString());
            if (!tables.contains(table, Qt::CaseInsensitive) || !db1.DoesTableRowExist(table, where)) return delete record;
            colleague.Execute(QString("UPDATE %1 SET %2 WHERE %3").arg(table, gone, where));
            heard.texts.clear();
            runHandler(act);
            // What the action has put off, such as news to other windows, gets its chance to run
            // before the row is looked for.
            for (int i = 0; i < 3; ++i) QCoreApplication::processEvents();
            EXPECT_FALSE(db1.DoesTableRowExist(table, where)) << screen.toStdString() << ' ' << step.toStdString() << " brings it back";
            QStringList read = heard.texts;
            // Titles of windows still visible are noted together with the messages. All but the
            // list are deleted, so the next step opens the record afresh.
            for (const QPointer<TBForm> form : g_wq.forms())
                if (form && form != list) {
                    if (form->isVisible()) read += form->windowTitle();
                    delete form;
                }
            told += step + ": " + read.join("; ").simplified();
            colleague.Execute(QString("UPDATE %1 SET %2 = '%3' WHERE %4").arg(table, column, key.section(u'*', -1), gone));
            // The list has to read its rows again, or the next step might not find the one that
            // was put back.
            if (list) QTest::keyClick(list, Qt::Key_F5);
        }
        file.Add(screen, {}, told);
    });
}

/*
 * Exercises fields, grids, captions and custom fields against a real database, through the global
 * connection db1. A fixture opens a test database for one test; the test fills it by SQL, drives
 * the widgets with simulated keys and clicks, and compares what they show or store. Modal dialogs
 * block their caller, so a test first queues its work with inDialog and then makes the call that
 * opens the dialog; the work runs in the dialog's own event loop and has to close it. The
 * connection, the cached lookups, fieldSession(), LabelList(), Visual and the custom field mode
 * outlive a single widget, so tests that change them put them back.
 */
#include "controls/captions/screen_labels.h"
#include "controls/colours.h"
#include "controls/dialogs/code_pickers.h"
#include "controls/dialogs/label_groups.h"
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/key_edit.h"
#include "controls/fields/lookup_rules.h"
#include "controls/fields/number_edit.h"
#include "controls/fields/phone_edit.h"
#include "controls/fields/text_edit.h"
#include "controls/form/custom_fields.h"
#include "controls/form/form_fields.h"
#include "controls/grid/grid.h"
#include "controls/grid/grid_totals.h"
#include "controls/painted.h"
#include "controls/session.h"
#include "controls/widgets/context_browser.h"
#include "controls/widgets/hover_label.h"
#include "core/dates.h"
#include "core/ini_file.h"
#include "core/messages.h"
#include "core/paths.h"
#include "core/sql.h"
#include "core/text.h"
#include "database/database.h"
#include "platform/pages/page_output.h"
#include "platform/pages/page_preview.h"
#include "support/answers.h"
#include "support/heard.h"
#include "support/row_menu.h"
#include "support/test_database.h"

#include <QAccessible>
#include <QApplication>
#include <QClipboard>
#include <QColorDialog>
#include <QComboBox>
#include <QDir>
#include <QFile>
#include <QGroupBox>
#include <QHeaderView>
#include <QLabel>
#include <QLineEdit>
#include <QListView>
#include <QProcess>
#include <QPushButton>
#include <QRegularExpression>
#include <QScopedValueRollback>
#include <QScrollBar>
#include <QSignalSpy>
#include <QTableView>
#include <QTableWidget>
#include <QTemporaryDir>
#include <QTest>
#include <QTimer>
#include <QToolButton>
#include <QTreeWidget>
#include <gtest/gtest.h>

#include <ranges>

namespace {

// Members are built before the constructor's body runs, so database already has a source to
// connect to there, although it is declared further down. A fixture derived from this one can use
// db1 from the first line of its own constructor.
struct WithDatabase : testing::Test {
    WithDatabase() {
        db1.DSNConnect(QString::fromStdString(database.source()), "sa", "demo");
        // Lookup lists are kept outside the fixture. Without this, a test could be answered with
        // codes that were read from the database of the test before.
        forgetLookups();
    }
    // The body of a destructor runs before the members are destroyed, so the connection is closed
    // while the test database still exists.
    ~WithDatabase() override { db1.SetActive(false); }
    Answers answers; // nobody expects to be told anything, unless the test has its own
    TestDatabase database;
};

// Works in a dialog that the next call opens.
void inDialog(std::function<void(QWidget& dialog)> work) {
    // The timer only fires once an event loop runs, which is normally the one of the dialog that
    // the caller opens next. The work is copied into the timer, because inDialog has returned by
    // then. What the work captures by reference must live until that dialog has closed.
    QTimer::singleShot(5, [work] {
        QWidget* dialog = QApplication::activeModalWidget();
        // Waiting has no limit, and the work takes whichever modal dialog is in front. When a
        // second dialog is expected from within the first, queue its work directly before the step
        // that opens it, or the first dialog, still in front, would be taken for it.
        if (!dialog) return inDialog(work); // a slow query lets others work before the dialog is there
        work(*dialog);
        // The dialog can still be asked here, since its loop is what called this timer and it
        // can't return to its caller before we do. One that was left open is reported and closed,
        // so that the test fails instead of hanging.
        if (!dialog->isVisible()) return;
        ADD_FAILURE() << "Still open: " << dialog->windowTitle().toStdString();
        dialog->close();
    });
}

// Mnemonic signs are taken out of the button's text before it is compared, so "&Save" is found as
// "Save". The first match is clicked.
void press(QWidget& dialog, const char* caption) {
    for (auto* button : dialog.findChildren<QPushButton*>())
        if (button->text().remove('&') == caption) return button->click();
    // This fails the test but returns only from press; the caller's next lines still run.
    FAIL() << "no button " << caption;
}

struct Lookups : WithDatabase {};

// Runs the list query and the single text query of every known lookup. Failures are collected, so
// that one run names all lookups whose query doesn't work instead of stopping at the first.
TEST_F(Lookups, find_their_tables) {
    QStringList failed;
    for (const QString& name : knownLookups()) {
        const QuietErrors quiet;
        try {
            // The same "A" goes to all of them as the second key, and "999" as the code. Whether
            // anything is found doesn't matter here, only that the server accepts the query.
            lookupItems({name, ioCodeDescription, "A"});
            lookupText({name, ioCodeDescription, "A"}, "999");
        } catch (const ESQLError& error) {
            failed.append(name + ": " + db1.lastErrors.value(0).MessageString);
        }
    }
    EXPECT_TRUE(failed.isEmpty()) << failed.join('\n').toStdString();
}

// A list for new entries leaves out Q1, which is inactive, yet a record that already holds Q1 has
// to show it with its description. The second half repeats this for a user who is neither active
// nor visible any more.
TEST_F(Lookups, show_codes_also_when_they_are_no_longer_offered) {
    db1.Execute("INSERT INTO CodeSick (Code, Description50, Inactive, IsDefault) VALUES ('Q1', 'Old plan', 1, 0), "
                "('Q2', 'New plan', 0, 1)");
    TQORCombo combo;
    combo.SetCodes("CODESICK_ACTIVE_ONLY");
    EXPECT_TRUE(combo.Items().contains("Q2 - New plan"));
    EXPECT_FALSE(combo.Items().contains("Q1 - Old plan"));
    // The code is given in small letters and still finds Q1, which isn't among the items.
    combo.Load("q1");
    EXPECT_EQ(combo.GetEditText(), "Q1 - Old plan");
    EXPECT_EQ(combo.findChild<QComboBox*>()->accessibleDescription(), "Q1 - Old plan") << "read aloud";
    // Q2 is marked IsDefault, so an empty record begins with it. The field doesn't count as
    // changed by this, or leaving a new record untouched would ask to save it.
    combo.LoadNothing();
    EXPECT_EQ(combo.GetSQLText(), "'Q2'");
    EXPECT_FALSE(combo.GetDataValueChanged()) << "a default is no change";

    // The name is read from the data rather than written here, and before the update below, so the
    // expected text doesn't depend on who the demo user is.
    const QString name =
        db1.ExecuteCommand("SELECT RTRIM(First_Name) + ' ' + RTRIM(Last_Name) FROM CFG_UserProfile WHERE User_ID = 'demo'");
    db1.Execute("UPDATE CFG_UserProfile SET Active = 0, IsVisible = 0 WHERE User_ID = 'demo'");
    TQORCombo user;
    user.SetCodes("CFG_USERPROFILE");
    user.Load("demo");
    EXPECT_EQ(user.GetEditText(), "demo - " + name) << "of somebody who has left";

    combo.SetDescriptions("CODESICK_ACTIVE_ONLY");
    combo.Load("Q2");
    EXPECT_EQ(combo.GetEditText(), "New plan");
    EXPECT_EQ(combo.GetSQLText(), "'Q2'") << "the code is stored, whatever is shown";
}

// Goes through the same steps with an optional and a required field. Both begin with the choices A
// and B: the required one takes 'A' by itself, the optional one stays NULL, and neither counts as
// changed.
TEST_F(Lookups, begin_with_the_first_one_where_one_is_needed) {
    for (const bool isRequired : {false, true}) {
        TQORCombo combo;
        combo.SetRequired(isRequired);
        combo.FillComboCommand("SELECT 'B - Zinc' UNION SELECT 'A - Lead' ORDER BY 1");
        EXPECT_EQ(combo.GetSQLText(), isRequired ? "'A'" : "NULL");
        EXPECT_FALSE(combo.GetDataValueChanged());
        // Position 0 puts C in front. The next item has the code A, which is there already, so it
        // is not added and the first text for A stays: three items, not four.
        combo.AddItem("C - Iron", 0);
        combo.AddItem("A - Lead again");
        EXPECT_EQ(combo.Items().join(", "), "C - Iron, A - Lead, B - Zinc");
        // Index 2 is "B - Zinc" in the order checked above. The Delete key then empties the
        // optional field, while the required one keeps 'B'.
        combo.SetItemIndex(2);
        combo.FocusEdit();
        QTest::keyClick(combo.findChild<QComboBox*>(), Qt::Key_Delete);
        EXPECT_EQ(combo.GetSQLText(), isRequired ? "'B'" : "NULL");
        // Emptying by code works on a required field too; the rule against it applies to the
        // user's Delete key.
        combo.ClearItemIndex();
        EXPECT_EQ(combo.GetSQLText(), "NULL") << "the screen may";
        combo.SelectCode("B");
        EXPECT_FALSE(combo.GetDataValueChanged());
        combo.LoadNothing();
        EXPECT_EQ(combo.GetSQLText(), "NULL") << "nothing of the record before";
    }
}

// New codes have to reach a field that is already on screen, in three ways: after forgetLookups
// for one table, after the cached list has grown too old, and after forgetLookups for everything.
TEST_F(Lookups, offer_a_new_code_in_open_fields) {
    TQORCombo combo;
    combo.SetCodes("IO_Skill");
    combo.show();
    combo.activateWindow();
    QApplication::processEvents();
    combo.FocusEdit();
    auto* box = combo.findChild<QComboBox*>();
    QTest::keyClick(box, Qt::Key_Down);
    const int before = box->count();
    db1.Execute("INSERT INTO IO_Skill (Code, Description) VALUES ('ZZ9', 'Zipping')");
    // Only this table's list is dropped. The name is written in small letters here and as
    // "IO_Skill" in SetCodes, so the match can't depend on capitals.
    forgetLookups("io_skill");
    QTest::keyClicks(box, "zz");
    EXPECT_EQ(combo.GetCDCode(), "ZZ9");
    EXPECT_EQ(box->currentText(), "ZZ9 - Zipping") << "is read aloud";
    EXPECT_EQ(box->count(), before + 1);

    // With zero seconds a cached list is out of date at once, so ZY1 is found without
    // forgetLookups, as long as the field is entered anew. That is why the focus is taken away and
    // given back before typing.
    const QScopedValueRollback later(lookupSeconds, 0);
    db1.Execute("INSERT INTO IO_Skill (Code, Description) VALUES ('ZY1', 'Added by a colleague')");
    box->clearFocus();
    combo.FocusEdit();
    QTest::keyClicks(box, "zy");
    EXPECT_EQ(combo.GetCDCode(), "ZY1");

    // This is the second rollback on the same variable. They are undone in reverse order: first
    // back to 0, then to the value from before the test.
    const QScopedValueRollback notSoon(lookupSeconds, 60);
    db1.Execute("INSERT INTO IO_Skill (Code, Description) VALUES ('ZX1', 'Of another office')");
    EXPECT_FALSE(combo.Items().contains("ZX1 - Of another office"));
    forgetLookups(); // he has logged in there
    EXPECT_TRUE(combo.Items().contains("ZX1 - Of another office"));

    combo.SetItems({"None"});
    combo.SetCodes("IO_Month"); // by its code, or by its name; what was typed an hour ago doesn't count
    // The rounds build on each other, as the box keeps its choice. "m" finds 03, the first month
    // whose name begins so; "0" then goes on from 03 to 04; "2" fits no code or name and leaves
    // 04. Were the earlier "0" still remembered, "02" would be found instead. Leaving and entering
    // the field is what makes it forget.
    for (const auto& [typed, found] :
         {std::pair{"11", "11"}, std::pair{"may", "05"}, std::pair{"m", "03"}, std::pair{"0", "04"}, std::pair{"2", "04"}}) {
        box->clearFocus();
        combo.FocusEdit();
        QTest::keyClicks(box, typed);
        EXPECT_EQ(combo.GetCDCode(), found) << typed;
    }

    combo.SetCodes("IO_ShiftAvailability"); // "12 - First or second" stands before "1 - First shift"
    // The first "1" takes the exact code, although "12" comes earlier in the list. Pressing it
    // again goes on to the other code that begins with 1, and a third time comes back.
    for (const char* found : {"1", "12", "1"}) {
        QTest::keyClicks(box, "1");
        EXPECT_EQ(combo.GetCDCode(), found);
    }
    combo.SetCodes("CodeGeoState");
    box->clearFocus();
    combo.FocusEdit();
    // The blank belongs to what is searched: "new" alone would fit several states, and "new m"
    // fits New Mexico.
    QTest::keyClicks(box, "new m");
    EXPECT_EQ(combo.GetCDCode(), "NM");
}

// Follows a key field through leave(), which tells whether the field may be left. A known key is
// accepted and takes its stored spelling, an unknown one is refused with a message and the last
// good key returns, and an empty one is stored as NULL.
TEST_F(Lookups, keys_have_to_exist) {
    db1.Execute("INSERT INTO IO_Skill (Code, Description) VALUES ('A1', 'Arc & gas welding')");
    Heard heard;
    TQORxEditKey key;
    key.SetKeyTable("IO_SKILL");
    EXPECT_EQ(key.StatusMsg(), "Enter a standard skill code");
    // A box that has not been given any codes must bear LoadNothing and simply stay empty.
    TQORCombo later; // its choices come with the record
    later.LoadNothing();
    EXPECT_EQ(later.GetEditText(), "");
    key.show();
    key.FocusEdit();
    auto* line = key.findChild<QLineEdit*>();
    QTest::keyClicks(line, "a1");
    EXPECT_TRUE(key.leave());
    EXPECT_EQ(key.GetSQLText(), "'A1'");
    EXPECT_EQ(key.KeyDescription(), "Arc & gas welding");

    line->selectAll();
    QTest::keyClicks(line, "zz");
    EXPECT_FALSE(key.leave());
    EXPECT_EQ(heard.texts, QStringList("This Skill Code is not valid. Please enter a valid Skill Code."));
    EXPECT_EQ(key.GetEditText(), "A1") << "the key from before comes back";

    db1.Execute("INSERT INTO IO_Skill (Code, Description) VALUES ('B2', 'Baking')");
    // The key that comes back must be the latest good one, however it got there: B2 is set and
    // then marked as saved with ClearChange, A1 is loaded. In both cases the typed "zz" gives way
    // to it.
    for (const auto& [before, isSaved] : {std::pair{"B2", true}, {"A1", false}}) {
        isSaved ? key.SetEditText(before) : key.Load(before);
        if (isSaved) key.ClearChange();
        EXPECT_FALSE(key.CheckChange());
        line->selectAll();
        QTest::keyClicks(line, "zz");
        EXPECT_FALSE(key.leave());
        EXPECT_EQ(key.GetEditText(), before);
    }

    // The number 390 exists as a skill and, with leading zeros, as a customer. Skill codes are
    // taken as typed; a customer number is filled up to eight digits, so "390" becomes "00000390".
    // With both rows there, neither round can fail for want of a record.
    db1.Execute("INSERT INTO CustomerMaster (Customer_ID, Customer_Name) VALUES ('00000390', 'Works') "
                "INSERT INTO IO_Skill (Code, Description) VALUES ('390', 'Counting')");
    for (const auto& [table, whole] : {std::pair{"IO_SKILL", "390"}, {"CUSTOMERMASTER", "00000390"}}) {
        key.SetKeyTable(table);
        line->selectAll();
        QTest::keyClicks(line, "390");
        EXPECT_TRUE(key.leave());
        EXPECT_EQ(key.GetEditText(), whole);
    }
    // Without a lookup the text is cut at eight characters, "Bread an". With one, a whole name may
    // be typed, longer than the key it stands for. The round without comes first, since the lookup
    // is not taken away again.
    for (const bool looksUp : {false, true}) {
        if (looksUp) key.SetLookup([] {});
        key.SetMaxLength(8);
        line->selectAll();
        QTest::keyClicks(line, "Bread and Butter");
        EXPECT_EQ(key.GetEditText(), looksUp ? "Bread and Butter" : "Bread an") << "a name leads to its key";
    }
    line->clear();
    EXPECT_TRUE(key.leave());
    EXPECT_EQ(key.GetSQLText(), "NULL");
}

// The states' filing status, and the deductions of a branch's company.
TEST_F(Lookups, are_narrowed_by_a_second_key) {
    // One string holds several statements, which the server tells apart without separators. The
    // tables are emptied first, so that the expected lists hold these rows and nothing else.
    db1.Execute("DELETE FROM CodePRFilingStatus INSERT INTO CodePRFilingStatus (TaxCode, FilingStatus, Description, IsDefault) VALUES "
                "('IL', 'S', 'Single', 1), "
                "('WI', 'H', 'Head of household', 1)"
                "DELETE FROM DYNCLONE_UPR40900_UPR_SETP_Deduction INSERT INTO DYNCLONE_UPR40900_UPR_SETP_Deduction "
                "(DEDUCTON, DSCRIPTN, VARDEDTN, CompanyID) VALUES ('BOOTS', 'Boots', 1, 1), ('BUS', 'Bus ticket', 1, 2)"
                "DELETE FROM NARB_QUEL_COMPANY_BRANCH_LINK INSERT INTO NARB_QUEL_COMPANY_BRANCH_LINK (CompanyID, BranchID) "
                "VALUES (1, 'CHI'), (2, 'MKE')");
    const LookupList& states = lookupItems({"CodePRFilingStatus", ioFilingStatusDescription, "WI"});
    EXPECT_EQ(states.texts.join(", "), "H - Head of household");
    // The WI row is marked as a default in the table, but the list reports none: -1 means that
    // nothing is chosen beforehand.
    EXPECT_EQ(states.defaultIndex, -1);
    // Branch MKE belongs to company 2, whose only deduction is BUS. When payroll isn't split by
    // company, the branch is ignored and BOOTS of company 1 is offered too.
    for (const bool byCompany : {false, true}) {
        fieldSession().payrollByCompany = byCompany;
        // The session is not part of what was cached, so the list from the other round has to be
        // dropped before asking again.
        forgetLookups();
        EXPECT_EQ(lookupItems({"DYNCLONE_UPR40900_UPR_SETP_DEDUCTION", ioCode, "MKE"}).texts.join(' '), byCompany ? "BUS" : "BOOTS BUS");
        EXPECT_EQ(lookupItems({"IO_Month"}).texts.size(), 12) << "is the same everywhere";
    }
    fieldSession().payrollByCompany = false;

    db1.Execute("INSERT INTO CFG_BranchProfile (Branch_ID, Branch_Name) VALUES ('OWN', 'Own') "
                "INSERT INTO CFG_UserProfile (User_ID, Branch_ID, IsVisible) VALUES ('FUNDER', 'OWN', 1) "
                "INSERT INTO IO_HistoryEvent (Code, Description, CodeClass) VALUES ('ZZZ', 'Classified', 'EM') "
                "DELETE FROM DYNCLONE_UPR40600_UPR_SETP_Pay_Type");
    // Returns the texts by value, so a list can still be compared after lookups have been
    // forgotten or read again.
    const auto codes = [](const char* table, const char* type) { return lookupItems({table, ioCode, type}).texts; };
    EXPECT_TRUE(codes("IO_HISTORYEVENT", "EM").contains("ZZZ"));
    // The settings name what the lists below depend on: OWN as the funding branch, which leaves
    // FUNDER as its only user, and ZZZ as an event that is then no longer offered. For the first
    // list, the second key passed is the path of the setting, not the branch itself.
    db1.Execute("EXECUTE QORConfigWriteString 'Funding\\Branch', 'OWN' "
                "EXECUTE QORConfigWriteString 'Healthcare\\Events\\EmployeeACAClassificationUpdate', 'ZZZ'");
    forgetLookups();
    EXPECT_FALSE(codes("IO_HISTORYEVENT", "EM").contains("ZZZ")) << "only the system adds it";
    EXPECT_EQ(codes("CFG_UserProfile Funding", "Funding\\Branch"), QStringList("FUNDER"));
    EXPECT_EQ(codes("CodePayBillHourlyTypesOnlyQuova", ""), codes("CodePayBillNoACAFee", "")) << "until pay types are set up";
}

// Checks that the description beside a key follows it at each step: loaded, set by code, picked
// with F2, typed over. At the end it removes the table to see that a failing check is reported and
// the program goes on.
TEST_F(Lookups, a_picked_key_is_described_and_an_error_ends_nothing) {
    db1.Execute("INSERT INTO IO_Skill (Code, Description) VALUES ('A1', 'Welding'), ('A2', 'Painting')");
    Heard heard;
    QWidget window;
    auto* key = new TQORxEditKey(&window);
    // A second field gives the focus somewhere to go, since it is leaving the key field that
    // triggers its check.
    auto* next = new QLineEdit(&window);
    key->SetKeyTable("IO_SKILL");
    key->resize(400, 24);
    window.show();
    window.activateWindow();
    QApplication::processEvents();
    key->Load("A1");
    // Looks through all labels inside the field, as it doesn't matter which of them shows the
    // description.
    const auto shows = [key](const char* text) {
        for (const auto* label : key->findChildren<QLabel*>())
            if (label->text() == text) return true;
        return false;
    };
    EXPECT_TRUE(shows("Welding"));
    db1.Execute("UPDATE IO_Skill SET Description = 'Arc welding' WHERE Code = 'A1'");
    // Loading the same key again must read its description from the server and not reuse the one
    // shown before.
    key->Load("A1");
    EXPECT_TRUE(shows("Arc welding")) << "as it is called now";
    db1.Execute("UPDATE IO_Skill SET Description = 'Welding' WHERE Code = 'A1'");
    key->SetEditText("A2"); // as a lookup does
    EXPECT_TRUE(shows("Painting"));

    key->SetLookup([key] { key->SetEditText("A1"); });
    key->FocusEdit();
    // F2 runs the lookup set above, which enters A1 as if it had been picked. The text then stands
    // as though marked, so typing "a2" replaces it instead of giving "A1a2".
    QTest::keyClick(key->edit(), Qt::Key_F2);
    EXPECT_TRUE(shows("Welding"));
    QTest::keyClicks(key->edit(), "a2");
    EXPECT_EQ(key->GetEditText(), "a2") << "takes the place of what was picked";
    EXPECT_TRUE(key->leave());
    key->FocusEdit();
    // The description of A2 has to disappear with the first character typed, before the field is
    // left; otherwise "Painting" would stand beside a different key.
    QTest::keyClicks(QApplication::focusWidget(), "9");
    EXPECT_FALSE(shows("Painting")) << "not the name of another key";
    // Without its table the typed key can't be checked. Moving the focus starts that check from
    // within event handling, so the error has to end up as a message there.
    db1.Execute("DROP TABLE IO_Skill");
    next->setFocus(Qt::TabFocusReason);
    QApplication::processEvents();
    EXPECT_FALSE(heard.texts.isEmpty());
}

// BOB works in Schaumburg, as does the second employee.
TEST(Keys, lead_to_no_record_of_another_branch) {
    // This test has no fixture: it opens its own database with the demo content and has to close
    // the connection itself at the end.
    const TestDatabase agency(TestDatabase::Content::Demo);
    db1.DSNConnect(QString::fromStdString(agency.source()), "sa", "demo");
    // The setting is written as sa before BOB connects, so it is in force for the whole of his
    // connection.
    db1.Execute("EXECUTE QORConfigWriteString 'Security\\BranchFilter', 'USER'");
    db1.DSNConnect(QString::fromStdString(agency.source()), "BOB", "demo");
    fieldSession().userID = "BOB";
    QStringList refused, opened;
    // The callback notes the context and the key and ignores the third argument. "EMN" followed by
    // the number is what the check below expects.
    fieldSession().securityViolation = [&](const QString& context, const QString& key, const QString&) { refused += context + key; };
    for (const char* id : {"00000001", "00000002"}) {
        TQORxEditKey key;
        key.SetKeyTable("EMPLOYEEMASTER-NAME");
        key.SetJump([&] { opened += key.GetEditText(); });
        key.Load(id);
        auto& button = *key.findChild<QToolButton*>();
        // Clicking twice shows the difference: the refused key reports one violation, because its
        // button is disabled after the first click, while the permitted one opens its record both
        // times.
        for (int time = 0; time < 2; ++time) button.click();
        // Character 7 is the last digit of the eight, which tells the two employees apart: 1 is
        // refused, 2 is allowed.
        EXPECT_EQ(button.isEnabled(), id[7] == '2');
        EXPECT_EQ(key.KeyDescription().isEmpty(), id[7] == '1');
    }
    EXPECT_EQ(lookupText({"CFG_BRANCHPROFILE"}, "MKE"), "MKE - Milwaukee") << "though nobody offers it to him";
    EXPECT_EQ(refused.join(' '), "EMN00000001") << "and can't be pressed again";
    EXPECT_EQ(opened.join(' '), "00000002 00000002");
    // The session still holds a callback that refers to local lists of this test. It must be
    // emptied before they go out of scope.
    fieldSession() = {};
    db1.SetActive(false);
}

TEST_F(Lookups, a_text_is_never_longer_than_its_column) {
    // The column sizes are what the test is about. Text is cut to the smaller of the column's size
    // and the field's own length: a length of 8 on varchar(50) gives 8 characters, and on
    // varchar(5) it still gives 5.
    db1.Execute("CREATE TABLE Notes (Short varchar(5), Title varchar(50), Phone varchar(9), Rate money, Small tinyint, Medium smallint, "
                "Large int, Share decimal(5, 2))");
    struct Form : QWidget, FormFields {
        Form() : FormFields(this) { setTable("Notes"); }
    } form;
    const struct {
        TQORPanel& field;
        const char *text, *shown;
    } cases[] = {{form.field<TQORxEdit>("a", "", "Short"), "abcdefghij", "abcde"},
                 {form.field<TQORxEdit>("b", "", "Title").length(8), "abcdefghij", "abcdefgh"},
                 {form.field<TQORxEdit>("c", "", "Short").length(8), "abcdefghij", "abcde"},
                 {form.field<TQORxPhone>("d", "", "Phone"), "5550142111", "(555) 014-2111"}, // its signs aren't stored
                 {form.field<TQORNumEdit>("e", "", "Rate").money(), "123456.5", "$123,456.50"}};
    // The first whole number that no longer fits each column. Each is tried just below, such as
    // 255.99 for the tinyint, which must pass, and exactly, such as 256, which must not.
    const std::pair<const char*, double> limits[] = {{"Small", 256}, {"Medium", 32768}, {"Large", 2147483648}, {"Share", 1000}};
    for (const auto& [column, limit] : limits) form.field<TQORNumEdit>(column, "", column).decimals(2);
    form.arrange();
    for (const auto& one : cases) {
        one.field.SetEditText(one.text);
        EXPECT_EQ(one.field.findChild<QLineEdit*>()->text(), one.shown) << one.field.objectName().toStdString();
    }
    for (const auto& [column, limit] : limits)
        for (const double value : {limit - 0.01, limit}) {
            // Fixed notation is needed: by default QString::number keeps six digits, and
            // 2147483648 would become 2.14748e+09.
            form.fieldNamed(QString(column))->SetEditText(QString::number(value, 'f', 2));
            EXPECT_EQ(form.fieldNamed(QString(column))->ValidDataValue(), value < limit) << column;
        }
}

// Gives the grid tests a small table behind a procedure named like a known grid, and a temporary
// folder for the settings that grids save. Without that folder, widths and sort orders of one test
// would show up in the next.
struct Grid : WithDatabase {
    Grid() {
        SetForcedPath(folder.path());
        // Tick holds the three states a box can have: '0' is empty, '1' is ticked and 'NOCHECK' is
        // a row without a box. Anna's note has quotation marks in it for the export.
        db1.Execute("CREATE TABLE People (ID int, Name varchar(20), Rate money, Note varchar(20), Tick varchar(7)) "
                    "INSERT INTO People VALUES (1, 'Berta', 12.5, '', '0'), (2, 'Anna', 9, 'say \"hi\"', '1'), "
                    "(3, 'Carl', 30, '', 'NOCHECK')");
        // The six columns appear under the captions Select, Name, City, Phone, Pay Rate and Last
        // Contact, so "City" in a test means Note here. Only the orders '2' and '2 DESC' sort by
        // name; with others the rows come by ID. Each call notes its sort order in Asked, from
        // which tests read how often and how the grid has asked. That table may be created later,
        // since the server looks for it when the procedure runs.
        db1.Execute("CREATE PROCEDURE GALLERY @SortOrder varchar(100), @Least money = 0 AS "
                    "INSERT INTO Asked VALUES (@SortOrder) "
                    "SELECT Tick, Name, Note, ID, Rate, ID FROM People WHERE Rate > @Least ORDER BY "
                    "CASE WHEN @SortOrder = '2' THEN Name END, CASE WHEN @SortOrder = '2 DESC' THEN Name END DESC, People.ID");
        db1.Execute("CREATE TABLE Asked (Sorting varchar(100))");
    }
    ~Grid() override { SetForcedPath({}); }

    // Rows count from 1 here and in the grid's other methods, while the model and the header
    // behind them count from 0.
    QStringList names(const TQORGridSQL& grid) {
        QStringList names;
        for (int row = 1; row <= grid.GetRowCount(); ++row) names.append(grid.CellText("Name", row));
        return names;
    }
    // Clicks 20 pixels into the column, away from its edge, where the press would begin a change
    // of width. The column counts from 0, so clicking column 1 sorts by "2".
    void clickHeader(TQORGridSQL& grid, int column) {
        QHeaderView* header = grid.view().horizontalHeader();
        QTest::mouseClick(header->viewport(), Qt::LeftButton, {}, {header->sectionViewportPosition(column) + 20, 10});
    }
    QTemporaryDir folder;
};

// Sorting is done by the procedure, so each click on a caption runs it again, and the grid has to
// find its current row in the new order. SaveCurrentRow names the column by which it does that.
TEST_F(Grid, sorts_through_its_procedure_and_keeps_the_row) {
    TQORGridSQL grid("GALLERY");
    grid.resize(800, 300);
    grid.show();
    grid.SaveCurrentRow({"Name"});
    grid.RefreshSQL();
    EXPECT_EQ(names(grid), QStringList({"Anna", "Berta", "Carl"}));
    EXPECT_EQ(grid.CellText("Pay Rate", 1), "9.0000") << "no domain: as it is stored";
    EXPECT_FALSE(QApplication::overrideCursor());
    grid.SetRow(2);
    clickHeader(grid, 1);
    EXPECT_EQ(names(grid), QStringList({"Carl", "Berta", "Anna"}));
    EXPECT_EQ(grid.CellText("Name"), "Berta");
    const QHeaderView& header = *grid.view().horizontalHeader();
    EXPECT_TRUE(header.isSortIndicatorShown() && header.sortIndicatorSection() == 1 && header.sortIndicatorOrder() == Qt::DescendingOrder);
    clickHeader(grid, 0); // ticks can't be sorted
    EXPECT_EQ(header.sortIndicatorSection(), 1);
    // Two calls in all: the first filling and the click on Name. The click on the tick column has
    // asked for nothing.
    EXPECT_EQ(db1.Query("SELECT Sorting FROM Asked").texts(), QStringList({"2", "2 DESC"}));

    // The parameter becomes @Least, so Anna with a rate of 9 drops out. The descending order and
    // the current row stay.
    grid.SetQORSQLParameters("10");
    grid.RefreshSQL();
    EXPECT_EQ(names(grid), QStringList({"Carl", "Berta"}));
    EXPECT_EQ(grid.CellText("Name"), "Berta");

    // The order is tidied when it is set: "desc" is written in capitals, column 3 counts where it
    // was named first, and its second mention and the last column, 6, are left out.
    grid.SetQORSortOrder("3,1 desc,3 desc,2,4,5,6");
    EXPECT_EQ(grid.QORSortOrder(), "3,1 DESC,2,4,5");
}

// A server may give them in any order.
TEST_F(Grid, leaves_rows_that_are_alike_at_their_places) {
    // Two rows now have the same name and the same tick, so they are equal in either sort order
    // used below and differ by their rate alone.
    db1.Execute("UPDATE People SET Name = 'Anna', Tick = '0' WHERE ID < 3");
    TQORGridSQL grid("GALLERY");
    // In the second round the server returns the two Annas the other way round. The grid must
    // still show 12.5000 above 9.0000, as it did before the refresh.
    for (const char* order : {"", " DESC"}) {
        grid.SetQORSortOrder(*order ? "1" : "2");
        db1.Execute(QString("ALTER PROCEDURE GALLERY @SortOrder varchar(100) AS SELECT Tick, Name, Note, ID, Rate, ID FROM People "
                            "ORDER BY Name, People.ID") +
                    order);
        grid.RefreshSQL();
        EXPECT_EQ(grid.CellText("Pay Rate", 1) + grid.CellText("Pay Rate", 2), "12.50009.0000");
        EXPECT_EQ(grid.CellText("Name", 3), "Carl");
    }
}

// Its window closes with the whole program.
TEST_F(Grid, stops_being_filled) {
    // The delay keeps the query running long enough to be stopped; had the cancelling failed, the
    // test would take twenty seconds and get a row.
    db1.Execute("ALTER PROCEDURE GALLERY @SortOrder varchar(100) AS WAITFOR DELAY '00:00:20' SELECT '0', 'Late'");
    TQORGridSQL grid("GALLERY");
    EXPECT_FALSE(grid.CancelGrid());
    bool isStopped = false;
    // Queued, so that it runs while RefreshSQL is waiting for the server and lets events through.
    // CancelGrid returns true if there was a query to stop, and false before and after, when the
    // grid is idle.
    QMetaObject::invokeMethod(
        &grid, [&] { isStopped = grid.CancelGrid(); }, Qt::QueuedConnection);
    EXPECT_THROW(grid.RefreshSQL(), EUserAbort);
    EXPECT_TRUE(isStopped);
    EXPECT_EQ(grid.GetRowCount(), 0);
    EXPECT_FALSE(grid.CancelGrid());
}

TEST_F(Grid, has_a_menu_for_the_row_that_is_clicked) {
    TQORGridSQL grid("GALLERY");
    grid.resize(800, 300);
    grid.show();
    grid.RefreshSQL();
    QString offered;
    // The menu is built when it is asked for, after the clicked row has become the current one.
    // The text is noted on the way: "Berta" shows that the second row was meant, although the
    // first was current.
    grid.SetRowMenu([&](QMenu& menu) { menu.addAction(offered = grid.CellText("Name")); });
    for (const char* name : {"Berta", ""}) {
        offered.clear();
        // In the second round there are no rows. The callback must not be called then, so the text
        // stays as empty as it was cleared.
        if (!*name) grid.Clear();
        // An open menu waits in a loop of its own, so closing it has to be queued before the click
        // that opens it.
        QTimer::singleShot(0, [] {
            if (QWidget* menu = QApplication::activePopupWidget()) menu->close();
        });
        // One and a half row heights down is the middle of the second row.
        const QPoint second(100, grid.view().rowHeight(0) * 3 / 2);
        QContextMenuEvent click(QContextMenuEvent::Mouse, second, grid.view().viewport()->mapToGlobal(second));
        QApplication::sendEvent(grid.view().viewport(), &click);
        EXPECT_EQ(offered, name);
    }
}

TEST_F(Grid, finds_a_name_with_capitals_in_its_middle) {
    db1.Execute("INSERT INTO People VALUES (100, 'McAllen', 20, '', '0') INSERT INTO People VALUES (101, 'McDonald', 20, '', '0')");
    TQORGridSQL grid("GALLERY");
    grid.show();
    grid.RefreshSQL();
    for (const char* keys : {"M", "c", "D"}) {
        // A keyboard sends Shift as a key of its own before a capital, and that must not end the
        // word being typed. Capitals come before 'a' in the character set, which is how M and D
        // are recognised. "McD" has to pass McAllen and reach McDonald.
        if (*keys < 'a') QTest::keyPress(&grid.view(), Qt::Key_Shift);
        QTest::keyClicks(&grid.view(), keys);
    }
    EXPECT_EQ(grid.CellText("Name"), "McDonald");
}

// Follows one row through renaming, deletion and the refreshing of single rows. A row is
// recognised by its key and not by its name, so its selection, its tick and its distance from the
// top of the view survive what others change.
TEST_F(Grid, shows_what_has_changed_and_stays_at_its_row_and_place) {
    for (int id = 100; id < 200; ++id) db1.Execute(QString("INSERT INTO People VALUES (%1, 'P%1', 20, '', '0')").arg(id));
    TQORGridSQL grid("GALLERY");
    grid.resize(800, 300);
    grid.show();
    grid.RefreshSQL();
    grid.SelectRow({"Name"}, {"P150"});
    // Without a row number the cell of the current row is set, here the box of P150.
    grid.SetCellText("Select", "1");
    QScrollBar* bar = grid.view().verticalScrollBar();
    // Scrolling a little further puts the row at a place that selecting alone would not have
    // given, so keeping it can't happen by chance.
    bar->setValue(bar->value() + 2);
    const int place = grid.GetRow() - bar->value();
    // Aaron sorts before everybody else, so all row numbers move by one while P150 is renamed.
    // Staying at the same row number or searching for the old name would both go wrong.
    db1.Execute("UPDATE People SET Name = 'P150 Renamed' WHERE ID = 150 INSERT INTO People VALUES (1, 'Aaron', 20, '', '0')");
    grid.RefreshSQL();
    EXPECT_EQ(grid.CellText("Name"), "P150 Renamed");
    EXPECT_EQ(grid.GetRow() - bar->value(), place);
    EXPECT_EQ(grid.CheckedValues("Name"), QStringList({"Anna", "P150 Renamed"}));
    const int row = grid.GetRow();
    db1.Execute("DELETE FROM People WHERE ID = 150");
    grid.RefreshSQL();
    EXPECT_EQ(grid.GetRow(), row) << "of a deleted record";
    const int rows = grid.GetRowCount();
    const QString chosen = grid.CellText("Name");
    db1.Execute("UPDATE People SET Name = 'P160 Renamed' WHERE ID = 160 DELETE FROM People WHERE ID = 161");
    // RefreshRow takes a key and the parameters for the procedure. It is true for 160, which is
    // read anew, and for 161, which no longer exists and is removed; it is false for 999, which
    // the grid doesn't show. One row fewer is left.
    EXPECT_TRUE(grid.RefreshRow("160", "0"));
    EXPECT_TRUE(grid.RefreshRow("161", "0"));
    EXPECT_FALSE(grid.RefreshRow("999", "0"));
    EXPECT_TRUE(names(grid).contains("P160 Renamed"));
    EXPECT_EQ(grid.GetRowCount(), rows - 1);
    EXPECT_EQ(grid.CellText("Name"), chosen);
    const QString next = grid.CellText("Name", grid.GetRow() + 1);
    // The row's rate is 20 and the procedure wants more than 20, so it returns nothing for this
    // key. The grid then drops the row and the next one takes its place as the current one.
    EXPECT_TRUE(grid.RefreshRow(grid.RowKey(), "20")) << "which leaves it out";
    EXPECT_EQ(grid.CellText("Name"), next) << "he goes on from there";
    grid.SetRow(1);
    // Aaliyah sorts before Aaron, so the current row moves from 1 to 2. A view that stood at the
    // top stays there instead of following its row down.
    db1.Execute("INSERT INTO People VALUES (2000, 'Aaliyah', 20, '', '0')");
    grid.RefreshSQL();
    EXPECT_EQ(grid.GetRow(), 2);
    EXPECT_EQ(bar->value(), 0) << "what is new at the top is seen";
    grid.SelectRow({"Name"}, {"Anna"});
    EXPECT_GT(grid.GetRow(), 1);
    // With other parameters these are different rows, so the place from before has no meaning and
    // the grid starts again at row 1.
    grid.SetQORSQLParameters("10");
    grid.RefreshSQL();
    EXPECT_EQ(grid.GetRow(), 1) << "other rows begin at the top";
    EXPECT_EQ(TQORGridSQL("GRID_TIMECARD_IMPORT_PAYCODE_MAPPINGS").KeyColumns(), QList{0}) << "where another column knows them";
}

// When the name column is scrolled out of sight, a widget over the left edge repeats it. The test
// finds that widget by its place, checks what is painted in it, and clicks it as if it were the
// list.
TEST_F(Grid, keeps_in_sight_whom_a_row_is_about) {
    TQORGridSQL grid("GALLERY");
    db1.Execute("UPDATE People SET Name = '3M Company SA'");
    grid.resize(260, 300);
    grid.show();
    grid.RefreshSQL();
    QScrollBar* bar = grid.view().horizontalScrollBar();
    const QPoint left = grid.view().viewport()->geometry().topLeft() + QPoint(5, 5);
    // Before scrolling, nothing lies over the list at this point, so the viewport itself is found.
    // Afterwards the same point has to give another widget.
    EXPECT_EQ(grid.view().childAt(left), grid.view().viewport());
    bar->setValue(bar->maximum());
    QWidget& pinned = *grid.view().childAt(left);
    ASSERT_NE(&pinned, grid.view().viewport());
    EXPECT_TRUE(Painted(pinned).text().contains("Name")) << Painted(pinned).text().toStdString();
    EXPECT_TRUE(Painted(pinned).text().contains("3M Company"));
    // The pinned widget covers the header too, so the viewport's distance from the top is added to
    // reach the middle of the second row. A click 10 pixels from its top hits the caption and
    // turns the sorting round.
    QTest::mouseClick(&pinned, Qt::LeftButton, {}, {20, grid.view().viewport()->y() + grid.view().rowHeight(0) * 3 / 2});
    EXPECT_EQ(grid.GetRow(), 2);
    QTest::mouseClick(&pinned, Qt::LeftButton, {}, {20, 10});
    EXPECT_EQ(grid.QORSortOrder(), "2 DESC");
    // The narrow width comes first: at 200 pixels the pinned column would leave too little room
    // and hides, and at 260 it has to come back.
    for (const int width : {200, 260}) { // it leaves room for the others
        grid.resize(width, 300);
        EXPECT_EQ_SOON(pinned.isHidden(), width == 200);
    }
}

TEST_F(Grid, ticks_with_mouse_and_space_where_there_is_a_box) {
    TQORGridSQL grid("GALLERY");
    // Carl's long name makes the columns wider than the grid, so that it could scroll sideways at
    // all. After filling, it must still stand at the left.
    db1.Execute("UPDATE People SET Name = 'WWWWWWWWWWWWWWWWWWWW' WHERE ID = 3");
    grid.resize(200, 300);
    grid.show();
    grid.RefreshSQL();
    EXPECT_EQ(grid.view().horizontalScrollBar()->value(), 0) << "the boxes are in sight";
    grid.resize(800, 300);
    EXPECT_EQ(grid.CheckedValues("Name"), QStringList("Anna"));
    // One click on each box: Anna's tick is taken away, Berta gets one, and Carl's row has no box,
    // so nothing happens. Berta alone remains.
    for (int row : {0, 1, 2}) {
        const QPoint box = grid.view().visualRect(grid.view().model()->index(row, 0)).center();
        QTest::mouseClick(grid.view().viewport(), Qt::LeftButton, {}, box);
    }
    EXPECT_EQ(grid.CheckedValues("Name"), QStringList("Berta"));
    grid.SetRow(1);
    QSignalSpy told(&grid, &TQORGridSQL::checked);
    // The space bar ticks the current row, Anna again, which makes two. The signal must come once
    // for it, not once for the key and again for the change of the cell.
    QTest::keyClick(&grid.view(), Qt::Key_Space);
    EXPECT_EQ(grid.ColumnCheckCount(), 2);
    ASSERT_EQ(told.size(), 1);
    EXPECT_EQ(told[0], QVariantList({1, 1, true}));
    const QPoint name = grid.view().visualRect(grid.view().model()->index(0, 1)).center();
    // A click with Ctrl would normally take a selected row out of the selection. Here the current
    // row has to stay marked.
    QTest::mouseClick(grid.view().viewport(), Qt::LeftButton, Qt::ControlModifier, name);
    EXPECT_TRUE(grid.view().selectionModel()->isSelected(grid.view().currentIndex()));
    EXPECT_EQ(grid.CellText("Select", 3), "NOCHECK");

    // Asks the accessibility interface what a screen reader would be told. A row with NOCHECK must
    // not be announced as a box at all, rather than as an empty one.
    const QAccessibleTableInterface* spoken = QAccessible::queryAccessibleInterface(&grid.view())->tableInterface();
    const auto isRead = [&](int row) {
        const QAccessible::State state = spoken->cellAt(row, 0)->state();
        return std::pair(bool(state.checkable), bool(state.checked));
    };
    EXPECT_EQ(isRead(0), std::pair(true, grid.CellText("Select", 1) == "1"));
    EXPECT_EQ(isRead(1), std::pair(true, grid.CellText("Select", 2) == "1"));
    EXPECT_EQ(isRead(2), std::pair(false, false)) << "no box";

    db1.Execute("UPDATE People SET Tick = 'NOCHECK' WHERE Name = 'Berta'"); // a colleague has taken her address away
    grid.RefreshSQL();
    EXPECT_EQ(grid.CheckedValues("Name"), QStringList("Anna"));
}

// Takes hold of the last pixel of the Name column, just before the next one begins, and pulls it
// 30 pixels to the right. Without automatic fitting this makes 200 out of the designed 170.
static void dragEdgeOfName(TQORGridSQL& grid) {
    QHeaderView* header = grid.view().horizontalHeader();
    const QPoint edge(header->sectionViewportPosition(2) - 1, 10);
    QTest::mousePress(header->viewport(), Qt::LeftButton, {}, edge);
    QTest::mouseMove(header->viewport(), edge + QPoint(30, 0));
    QTest::mouseRelease(header->viewport(), Qt::LeftButton, {}, edge + QPoint(30, 0));
}

TEST_F(Grid, remembers_what_the_user_set_for_its_columns) {
    {
        // This grid lives in a block of its own, so that it is gone before the next one is built,
        // which can then know the width and the order from the settings alone.
        TQORGridSQL grid("GALLERY");
        grid.resize(800, 300);
        grid.show();
        grid.RefreshSQL();
        clickHeader(grid, 1);
        dragEdgeOfName(grid);
    }
    TQORGridSQL grid("GALLERY");
    EXPECT_EQ(grid.QORSortOrder(), "2 DESC");
    EXPECT_EQ(grid.Layout().columns[1].width, 200);
    EXPECT_EQ(grid.Layout().columns[1].toLine(), "0200 L T                     Name");
    EXPECT_TRUE(grid.Layout().isUsers);
    const QDir own(folder.filePath("Calvane"));
    const QString file = own.filePath(own.entryList({"Grid*"}).value(0));
    // A saved line counts only while everything but its width agrees with the design. Each of
    // these differs in one other part, the letter, the format or the caption, and so the designed
    // width of 170 is used.
    for (const char* line :
         {"0200 L C                     Name", "0200 L T MONEY               Name", "0200 L T                     Title"}) {
        TIniFile(file).WriteString("GALLERY", "2", line);
        EXPECT_EQ(TQORGridSQL("GALLERY").Layout().columns[1].toLine(), "0170 L T                     Name") << "an update has changed it";
    }
    grid.RestoreDefaults();
    EXPECT_EQ(grid.Layout().columns[1].width, 170);
    {
        TQORGridSQL sorted("GALLERY");
        sorted.resize(800, 300);
        sorted.show();
        sorted.RefreshSQL();
        clickHeader(sorted, 1);
    }
    // Setting the procedure reads the settings again, so the order that the other grid has just
    // saved arrives here.
    grid.SetQORSQLProcedure("GALLERY");
    EXPECT_EQ(grid.QORSortOrder(), "2 DESC");
    EXPECT_FALSE(grid.Layout().isUsers); // the columns still follow their texts
    // The command switches between on and off, hence first true and then false. A newly built grid
    // has to agree, which shows that the choice was saved at once.
    for (const bool fits : {true, false}) {
        Choose(grid.view(), "AutoFit Columns");
        EXPECT_TRUE(TQORGridSQL("GALLERY").Layout().autoSize == fits && grid.Layout().autoSize == fits);
    }
    Choose(grid.view(), "AutoFit Columns");
    grid.resize(800, 300);
    grid.show();
    grid.RefreshSQL();
    // Dragging an edge switches the automatic fitting off, since otherwise the next fitting would
    // undo the width just given.
    dragEdgeOfName(grid);
    EXPECT_FALSE(grid.Layout().autoSize) << "he has said how wide it is";
    const int dragged = grid.view().columnWidth(1);
    Choose(grid.view(), "AutoFit Columns");
    EXPECT_LT(grid.view().columnWidth(1), dragged) << "at once";
}

// The column that takes what is left has an edge as well, where numbers stand behind it.
TEST_F(Grid, every_edge_stays_where_it_was_dragged) {
    TQORGridSQL grid("GALLERY_SLIP");
    grid.resize(800, 300);
    grid.show();
    grid.AddBlankRow();
    QHeaderView* header = grid.view().horizontalHeader();
    const int right = header->length(), before = header->sectionViewportPosition(2);
    const QPoint edge(before - 1, 10);
    QTest::mousePress(header->viewport(), Qt::LeftButton, {}, edge);
    // Moves in several steps, as a hand does. Each is measured from where the drag began, so the
    // edge ends up 30 pixels to the left and not the 60 that the steps would add up to.
    for (int by : {10, 20, 30}) QTest::mouseMove(header->viewport(), edge - QPoint(by, 0));
    QTest::mouseRelease(header->viewport(), Qt::LeftButton, {}, edge - QPoint(30, 0));
    // One more pixel of width goes to the column that takes what is left. It stands before the
    // dragged edge, so the edge moves by one, and so does the end of the last column.
    grid.resize(801, 300);
    EXPECT_EQ(header->sectionViewportPosition(2), before - 30 + 1);
    EXPECT_EQ(header->length(), right + 1);
}

TEST_F(Grid, is_read_with_the_keyboard) {
    TQORGridSQL grid("GALLERY");
    grid.resize(800, 300);
    grid.show();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&grid));
    grid.view().clearFocus();
    // Focus arrives while the grid is still finishing its refresh. The first row has to be marked
    // even then.
    QObject::connect(&grid, &TQORGridSQL::sqlDone, [&] { grid.view().setFocus(); }); // as soon as there are rows
    grid.RefreshSQL();
    EXPECT_TRUE(grid.view().selectionModel()->isRowSelected(0)) << "it is marked for whom the commands are";
    QStringList shown; // beside the list
    QObject::connect(&grid, &TQORGridSQL::clicked, [&] { shown.append(grid.CellText("Name")); });
    // Each key starts from the row where the one before has ended: C finds Carl, Home goes to
    // Anna, Down to Berta, Up back to Anna and End to Carl. The comparison with a list of one name
    // also shows that clicked was sent exactly once per key.
    for (const auto& [key, name] :
         {std::pair(Qt::Key_C, "Carl"), {Qt::Key_Home, "Anna"}, {Qt::Key_Down, "Berta"}, {Qt::Key_Up, "Anna"}, {Qt::Key_End, "Carl"}}) {
        shown.clear();
        QTest::keyClick(&grid.view(), key);
        QApplication::processEvents();
        EXPECT_EQ(shown, QStringList(name));
    }
    QSignalSpy opened(&grid, &TQORGridSQL::doubleClicked);
    for (const auto mode : {QAbstractItemView::ExtendedSelection, QAbstractItemView::SingleSelection}) {
        grid.view().setSelectionMode(mode);
        // At a height of 200 pixels there is nothing but empty space below the three rows. Such a
        // double click must neither clear the selection nor open the current record, in both
        // selection modes.
        QTest::mouseDClick(grid.view().viewport(), Qt::LeftButton, {}, QPoint(50, 200));
        EXPECT_TRUE(grid.view().selectionModel()->hasSelection()) << "a click beside the rows leaves the marked one";
    }
    EXPECT_TRUE(opened.isEmpty());
    const QPoint carl = grid.view().visualRect(grid.view().model()->index(2, 1)).center();
    QTest::mouseClick(grid.view().viewport(), Qt::LeftButton, {}, carl);
    QTest::mouseDClick(grid.view().viewport(), Qt::LeftButton, {}, carl);
    EXPECT_EQ(opened.size(), 1);
    // Copying gives the cells with tabs between them, leaving out the box; the empty city still
    // has its place, hence two tabs after Carl. In an empty grid the clipboard must keep what it
    // had.
    for (const bool isEmpty : {false, true}) {
        if (isEmpty) grid.Clear();
        QApplication::clipboard()->setText("before");
        QTest::keyClick(&grid.view(), Qt::Key_C, Qt::ControlModifier);
        EXPECT_EQ(QApplication::clipboard()->text(), isEmpty ? "before" : "Carl\t\t3\t30.0000\t3") << "the whole row without its box";
        EXPECT_NE(grid.IsFilled(), isEmpty);
    }
}

TEST_F(Grid, is_arranged_from_its_captions) {
    TQORGridSQL grid("GALLERY");
    grid.resize(800, 300);
    grid.show();
    grid.RefreshSQL();
    QString ticked;
    // Opens the menu of a caption, picks a command and returns the sort order afterwards. The
    // picking is queued first, because the menu blocks until it is closed. A command that is
    // greyed out is not triggered, so an unchanged result can mean that it wasn't available.
    const auto choose = [&](int column, const char* command) {
        QTimer::singleShot(0, [command, &ticked] {
            auto* menu = qobject_cast<QMenu*>(QApplication::activePopupWidget());
            ticked.clear();
            // Ticks are read in a loop of their own before anything is triggered, as triggering
            // changes them. What is noted is the state in which the menu came up.
            for (QAction* action : menu->actions())
                if (action->isChecked()) ticked += action->text();
            for (QAction* action : menu->actions())
                if (action->text().simplified() == QLatin1String(command) && action->isEnabled()) action->trigger();
            menu->close();
        });
        QHeaderView& header = *grid.view().horizontalHeader();
        // Sends the header's own signal instead of a mouse event. The position lies 5 pixels
        // inside the wanted column.
        Q_EMIT header.customContextMenuRequested({header.sectionViewportPosition(column) + 5, 5});
        return grid.QORSortOrder();
    };
    QString about;
    grid.SetColumnMenu(
        [&](QMenu& menu, const QString& caption) { menu.addAction("Average", &grid, [&about, caption] { about = caption; }); });
    choose(4, "Average");
    EXPECT_EQ(about, "Pay Rate");
    EXPECT_EQ(choose(1, "Sort Descending: Name"), "2 DESC");
    EXPECT_EQ(choose(4, "Sort Ascending: Pay Rate"), "5");
    EXPECT_EQ(choose(0, "Sort Descending: Select"), "5") << "boxes aren't sorted";
    // The first time nothing is ticked, and this choice switches the fitting on; the second time
    // its tick is seen, and the choice switches it off again.
    for (const char* before : {"", "AutoFit Columns"}) {
        choose(1, "AutoFit Columns");
        EXPECT_EQ(ticked, before);
    }
    choose(1, "AutoFit Columns");
    EXPECT_EQ(choose(0, "Restore Default Settings"), "2");
    EXPECT_FALSE(grid.Layout().autoSize);
    const QString asked = db1.ExecuteCommand("SELECT COUNT(*) FROM Asked");
    // A grid that was never filled may change and restore its order, but this must not make it run
    // its query.
    TQORGridSQL unread("GALLERY");
    unread.SetQORSortOrder("5");
    unread.RestoreDefaults();
    EXPECT_EQ(db1.ExecuteCommand("SELECT COUNT(*) FROM Asked"), asked) << "nobody has asked for its rows yet";
    grid.SetSortAllowed(false);
    EXPECT_EQ(choose(1, "Sort Descending: Name"), "2");
    clickHeader(grid, 4);
    EXPECT_EQ(grid.QORSortOrder(), "2");
    // Sorting is forbidden by now, so restoring the defaults has no reason to read the rows in
    // another order, and the count of queries stays the same.
    grid.SetQORSortOrder("5");
    grid.RestoreDefaults();
    EXPECT_EQ(db1.ExecuteCommand("SELECT COUNT(*) FROM Asked"), asked) << "its rows stay as they are";
    const QString own = "SELECT 0, 'Anna', '', '', '', 1 UNION ALL SELECT 1, 'Bert', '', '', '', 2";
    // Rows can be handed over instead of coming from the procedure; RefreshSQL then shows these.
    // The first column carries the ticks.
    unread.SetRows(db1.Query(own));
    unread.RefreshSQL();
    // Takes all ticks away. When the same rows are given once more, Bert's tick must come from
    // them and not from what the grid remembered, which would leave none.
    unread.SetCheckbox({}, false);
    unread.SetRows(db1.Query(own));
    unread.RefreshSQL();
    EXPECT_EQ(unread.ColumnCheckCount(), 1) << "as it is given now";
    EXPECT_EQ(unread.GetRowCount(), 2);
    // This result has two columns while the grid shows six. The others stay empty.
    unread.SetRows(db1.Query("SELECT 0, 'Anna' UNION ALL SELECT 1, 'Bert'"));
    unread.RefreshSQL();
    EXPECT_EQ(unread.CellText("City", 1) + unread.CellText("City", 2), "") << "nothing was returned for it";
    EXPECT_FALSE(GridColumn::fromLine("0100 L T NOSORT              Pay Units").isSortable());

    // Writes the state of the six columns as a picture, with x for a hidden one. It calls
    // HideNullColumns afresh each time, so a column hidden before has to come back when the rule
    // no longer applies.
    const auto hidden = [&] {
        grid.HideNullColumns();
        QString columns;
        for (int column = 0; column < 6; ++column) columns += grid.view().isColumnHidden(column) ? 'x' : '-';
        return columns;
    };
    EXPECT_EQ(hidden(), "------") << "one row has a city";
    db1.Execute("UPDATE People SET Note = ''");
    grid.RefreshSQL();
    EXPECT_EQ(hidden(), "--x---");
    db1.Execute("DELETE FROM People WHERE ID > 1");
    grid.RefreshSQL();
    EXPECT_EQ(hidden(), "------") << "a single row tells nothing about the others";
}

TEST_F(Grid, finds_what_is_typed_in_the_sorted_column_or_the_first) {
    db1.Execute("UPDATE People SET Note = 'Troy' WHERE ID = 3 UPDATE People SET Note = 'Tulsa' WHERE ID = 2");
    TQORGridSQL grid("GALLERY");
    grid.RefreshSQL();
    // "tu" finds Tulsa in the sorted city column, which is Anna's. In "tt" the same letter twice
    // means the next one with T, so it passes Troy and also ends at Tulsa. No city begins with
    // "ber", so the search falls back to the names.
    const struct {
        const char *order, *keys, *name;
    } cases[] = {{"2", "ber", "Berta"}, {"3", "tu", "Anna"}, {"3", "tt", "Anna"}, {"3", "ber", "Berta"}};
    for (const auto& one : cases) {
        grid.SetQORSortOrder(one.order);
        grid.SetRow(1);
        // Escape ends the word typed so far. Otherwise these letters would be added to those of
        // the case before.
        QTest::keyClick(&grid.view(), Qt::Key_Escape);
        for (const char* key = one.keys; *key; ++key) QTest::keyClick(&grid.view(), *key);
        EXPECT_EQ(grid.CellText("Name"), one.name) << one.keys;
    }
    // Carl's city is Troy, but with its column hidden "tr" finds nothing there, and the current
    // row stays where it was.
    grid.SetColumnHidden("City", true);
    grid.SetQORSortOrder("2");
    grid.SetRow(1);
    QTest::keyClick(&grid.view(), Qt::Key_Escape);
    QTest::keyClicks(&grid.view(), "tr");
    EXPECT_EQ(grid.CellText("Name"), "Anna") << "nobody sees the others' towns";
    QTest::keyClick(&grid.view(), Qt::Key_Escape);
    const int usual = QApplication::keyboardInputInterval();
    // The pause that ends a word belongs to the whole application. It is shortened so that the
    // test needn't wait long, and has to be set back below.
    QApplication::setKeyboardInputInterval(20);
    for (const auto& [key, name] : {std::pair{'b', "Berta"}, {'c', "Carl"}}) {
        QTest::keyClick(&grid.view(), key);
        EXPECT_EQ(grid.CellText("Name"), name) << "behind a pause another word begins";
        QTest::qWait(40);
    }
    QApplication::setKeyboardInputInterval(usual);
}

TEST_F(Grid, leads_to_each_box_of_a_row) {
    // The rows are built from the layout itself, with "0" for a box and "x" for other columns, so
    // the test doesn't depend on where the two boxes stand.
    TQORGridSQL grid("GRID_LOOKUP_BIO"); // has two
    QStringList captions, cells;
    QList<int> boxes;
    for (const GridColumn& column : grid.Layout().columns) {
        if (column.isCheckBox()) boxes += int(captions.size());
        captions += column.caption;
        cells += column.isCheckBox() ? "0" : "x";
    }
    ASSERT_EQ(boxes.size(), 2);
    grid.SetRows(ResultSet::ofTexts(captions, {cells, cells}));
    grid.show();
    grid.RefreshSQL();
    grid.SetRow(2);
    const struct {
        std::vector<Qt::Key> keys;
        // Holds both boxes of the second row after the keys. Space ticks the first box; moving
        // right reaches the second; moving left comes back and unticks the first; moving left once
        // more finds no other box, stays, and ticks it again.
        const char* ticked;
    } cases[] = {{{Qt::Key_Space}, "10"},
                 {{Qt::Key_Home, Qt::Key_End, Qt::Key_Right, Qt::Key_Right, Qt::Key_Space}, "11"},
                 {{Qt::Key_Left, Qt::Key_Space}, "01"},
                 {{Qt::Key_Left, Qt::Key_Space}, "11"}};
    for (const auto& [keys, ticked] : cases) {
        for (const Qt::Key key : keys) QTest::keyClick(&grid.view(), key);
        EXPECT_EQ(grid.CellAt(boxes[0] + 1, 2) + grid.CellAt(boxes[1] + 1, 2), ticked) << keys.size();
    }
    // The column numbers of CellAt begin at 1, while those collected from the layout begin at 0.
    // The first row must not have been touched by keys meant for the second.
    EXPECT_EQ(grid.CellAt(boxes[0] + 1, 1), "0");
    EXPECT_FALSE(grid.IncRow()) << "it is the last";
    grid.SetRow(1);
    EXPECT_TRUE(grid.IncRow());
    EXPECT_EQ(grid.GetRow(), 2);
}

TEST_F(Grid, ticks_nobody_for_a_blank_within_a_name) {
    db1.Execute("UPDATE People SET Name = 'Anna Zulu' WHERE ID = 1");
    TQORGridSQL grid("GALLERY");
    grid.RefreshSQL();
    // The space bar normally ticks a row. Within a word being typed it belongs to the search, so
    // the one tick left is Anna's from the table, as before.
    QTest::keyClicks(&grid.view(), "anna z");
    EXPECT_EQ(grid.CellText("Name"), "Anna Zulu");
    EXPECT_EQ(grid.ColumnCheckCount(), 1);
}

// Sets things in two ways: the program hides a column and renames another, and the user sorts by a
// click and ticks a row. ResetGridSettings may undo the sorting only; ticks are the user's work
// and the rest belongs to the program.
TEST_F(Grid, restores_only_what_the_user_has_set) {
    TQORGridSQL grid("GALLERY");
    grid.resize(800, 300);
    grid.show();
    grid.SetColumnHidden("Pay Rate", true);
    grid.SetColumnCaption("City", "Town");
    grid.RefreshSQL();
    grid.SetCellText("Select", "1", 2);
    clickHeader(grid, 1);
    // This grid lasts for one statement, long enough to save its order. Resetting must therefore
    // clear the stored settings too, and not just the grids that are open.
    TQORGridSQL("GALLERY_PURCHASES").SetQORSortOrder("3"); // is remembered
    EXPECT_EQ(TQORGridSQL("GALLERY_PURCHASES").QORSortOrder(), "3");
    ResetGridSettings();
    EXPECT_NE(TQORGridSQL("GALLERY_PURCHASES").QORSortOrder(), "3") << "also where no list is open";
    EXPECT_EQ(names(grid), QStringList({"Anna", "Berta", "Carl"}));
    EXPECT_EQ(grid.CheckedValues("Name"), QStringList({"Anna", "Berta"}));
    EXPECT_TRUE(grid.view().isColumnHidden(4)) << "perhaps because this user may not see it";
    EXPECT_EQ(grid.view().model()->headerData(2, Qt::Horizontal), "Town");
}

TEST_F(Grid, sums_up_the_rows_that_count) {
    TQORGridSQL grid("GALLERY");
    grid.RefreshSQL();
    // The function decides row by row what is counted. Without Carl the sum is 12.5 + 9 = 21.5,
    // the same as the query below gives.
    grid.SetTotals({"Pay Rate"}, [&grid](int row) { return grid.CellText("Name", row) != "Carl"; });
    const auto children = grid.findChildren<QWidget*>();
    const auto totals = std::ranges::find_if(children, [](QWidget* child) { return dynamic_cast<GridTotals*>(child); });
    ASSERT_NE(totals, children.end());
    const double sum = db1.ExecuteCommand("SELECT SUM(Rate) FROM People WHERE Name <> 'Carl'").toDouble();
    EXPECT_EQ(QORStrToFloat(static_cast<GridTotals*>(*totals)->total(4)), sum);
    grid.SetColumnLook("Pay Rate", "MONEY", GridColumn::Right);
    EXPECT_EQ(static_cast<GridTotals*>(*totals)->total(4), "$21.50");

    // Counts the paint events of the totals line and returns false, so that they are still carried
    // out. What it counts shows whether a change in the grid has led to new painting.
    struct : QObject {
        int painted = 0;
        bool eventFilter(QObject*, QEvent* event) override {
            painted += event->type() == QEvent::Paint;
            return false;
        }
    } eye;
    (*totals)->installEventFilter(&eye);
    // At 300 pixels the columns don't fit, so the step that moves sideways has somewhere to go.
    grid.resize(300, 300);
    grid.show();
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"a cell", [&] { grid.SetCellText("Pay Rate", "3"); }},
        {"a new row", [&] { grid.AddBlankRow(); }},
        {"a row less", [&] { grid.DeleteRow(); }},
        {"other rows", [&] { grid.RefreshSQL(); }},
        {"moved sideways", [&] { grid.view().horizontalScrollBar()->setValue(1 + grid.view().horizontalScrollBar()->value()); }},
        {"a wider column", [&] { grid.view().setColumnWidth(1, 200); }}};
    for (const auto& [what, change] : changes) {
        // Waits until earlier painting is over and only then sets the count to zero; otherwise a
        // late paint event from the step before would pass for this one's.
        QTest::qWait(20);
        eye.painted = 0;
        change();
        EXPECT_SOON(eye.painted > 0) << what;
    }
}

TEST_F(Grid, exports_every_value_in_quotes) {
    TQORGridSQL grid("GALLERY");
    grid.RefreshSQL();
    ASSERT_TRUE(grid.ExportCSV(folder.filePath("list.csv")));
    QFile file(folder.filePath("list.csv"));
    ASSERT_TRUE(file.open(QIODevice::ReadOnly));
    // Lines end with a carriage return and a line feed. Splitting at the line feed leaves the
    // carriage return at the end of each, which the checks include. Quotation marks within a value
    // are doubled.
    const QList<QByteArray> lines = file.readAll().split('\n');
    EXPECT_EQ(lines[0], "\"Select\",\"Name\",\"City\",\"Phone\",\"Pay Rate\",\"Last Contact\"\r");
    EXPECT_EQ(lines[1], "\"1\",\"Anna\",\"say \"\"hi\"\"\",\"2\",\"9.0000\",\"2\"\r");
}

TEST_F(Grid, has_the_colours_of_its_office) {
    const QScopedValueRollback usual(Visual);
    TQORHoverLabel link("Open");
    link.show();
    Visual.rowOdd = Qt::yellow;
    Visual.WriteColors();
    // The number has red in its lowest byte: 0x0000ff is painted as #ff0000. It is the other way
    // round from how Qt writes colours.
    db1.Execute("EXECUTE QORConfigWriteString 'Calvane\\Visual\\General\\HoverLabelColor', '0x0000ff'");
    db1.DSNConnect(QString::fromStdString(database.source()), "sa", "demo");
    // Emptied first, so that the colours checked below can have come only from the database.
    Visual = {};
    Visual.ReadColors();
    EXPECT_TRUE(Painted(link).text().contains("#ff0000: Open")) << Painted(link).text().toStdString();
    TQORGridSQL grid("GALLERY");
    grid.show();
    grid.RefreshSQL();
    EXPECT_TRUE(Painted(grid).text().contains("#ffff00"));
}

// The fields are made by the initializers of the members, after FormFields has its widget and
// before the constructor's body. So arrange already finds all three, in the order in which they
// stand here.
struct LabeledForm : QWidget, FormFields {
    LabeledForm() : FormFields(this) { arrange(); }
    TQORxEdit& name = field<TQORxEdit>("pdeName", "Name");
    TQORxEdit& city = field<TQORxEdit>("pdeCity", "City");
    TQORxEdit& phone = field<TQORxEdit>("pdePhone", "Phone");
};

struct Labels : WithDatabase {
    // LabelList() is shared by the whole program, so a group chosen by one test would still be in
    // force for the next.
    ~Labels() override { LabelList().SetGroupName({}); }
    Heard heard;
};

// Takes a group from being written, over being read into an open screen, to being left again. A
// caption of the group covers the one the screen sets itself, but the screen's own is kept and
// comes back.
TEST_F(Labels, of_a_group_change_its_screens) {
    LabelList().SetGroupName("Default");
    EXPECT_EQ(LabelList().GroupName(), "");
    LabelList().SetGroupName("Sales");
    // After the caption come the colour, visible, read-only and required, as the stored rows show.
    // The screen's name is stored without the "_2", so further windows of the same screen share
    // their captions. The 70 characters given for the city are cut to 60.
    LabelList().AddLabel("LabeledForm_2", "pdeName", {"Client's name", Qt::blue, true, false, true});
    LabelList().AddLabel("LabeledForm", "pdeCity", {QString(70, 'x'), {}, false});
    LabelList().AddLabel("LabeledForm", "pdePhone", {"Call", {}, true, true});
    LabelList().SetPassword("open");
    EXPECT_TRUE(LabelList().PasswordFits("open") && !LabelList().PasswordFits("sesame")) << "before it is saved";
    // Stands for what a colleague has saved in the same group meanwhile. Writing our labels must
    // not remove rows that we never knew of, which the count below checks.
    db1.Execute(
        "INSERT INTO QORScreenLabels (ScreenName, FieldName, Caption, LabelGroup) VALUES ('frmOther', 'pdeName', '{A colleague''s}', "
        "'Sales')");
    LabelList().WriteQORScreenLabels();
    EXPECT_FALSE(LabelList().LabelsChanged());
    EXPECT_EQ(db1.ExecuteCommand("SELECT COUNT(*) FROM QORScreenLabels WHERE ScreenName = 'frmOther'"), "1");
    EXPECT_EQ(db1.Query("SELECT FieldName, Caption, FontColor, Visible, ReadOnly, UserRequired FROM QORScreenLabels WHERE ScreenName = "
                        "'LabeledForm' AND LabelGroup = 'Sales' ORDER BY FieldName")
                  .joinedRows("|"),
              QStringList({"pdeCity|{" + QString(60, 'x') + "}|clWindowText|0|0|0|", "pdeName|{Client's name}|clBlue|1|0|1|",
                           "pdePhone|{Call}|clWindowText|1|1|0|"}));

    LabelList().SetGroupName({});
    LabelList().ReadQORScreenLabels();
    LabeledForm form;
    EXPECT_EQ(form.name.GetLabel(), "Name");
    QLabel& caption = *form.name.findChild<QLabel*>();
    // The colour of the group takes the place of this style while it is in force. It has to be
    // back, unchanged, once the group is left.
    caption.setStyleSheet("font-size: 22px"); // a screen's own look
    LabelList().SetGroupName("Sales");
    LabelList().ReadQORScreenLabels();
    EXPECT_EQ(form.name.GetLabel(), "Client's name") << "an open screen follows";
    EXPECT_EQ(caption.styleSheet(), "color: #0000ff");
    EXPECT_TRUE(form.name.A_QORRequired() && !form.phone.A_QORRequired());
    EXPECT_TRUE(form.phone.IsReadOnly() && !form.name.IsReadOnly());
    EXPECT_FALSE(form.name.isHidden());
    EXPECT_TRUE(form.city.isHidden());
    EXPECT_EQ(form.city.GetLabel().size(), 60);
    // The new caption is remembered but not shown while the group has its own. The same holds for
    // showing the city, which the group hides. Both come to light when the group's labels are
    // taken off.
    form.name.SetLabel("Name & Address");
    form.city.show();
    EXPECT_EQ(form.name.GetLabel(), "Client's name") << "the customer's caption stays";
    EXPECT_TRUE(form.city.isHidden());
    EXPECT_TRUE(LabelList().PasswordFits("open"));
    EXPECT_FALSE(LabelList().PasswordFits("sesame"));

    // Cancelling the question for the password leaves the group's captions as they are, without a
    // message.
    inDialog([](QWidget& dialog) { press(dialog, "Cancel"); });
    ResetChangedLabelsWithPassword(form);
    EXPECT_EQ(form.name.GetLabel(), "Client's name");
    // The wrong password is tried first and changes nothing. The right one brings back the
    // screen's captions, here the one that was set while it was covered.
    for (const char* password : {"sesame", "open"}) { // whoever has to see the designed captions knows it
        inDialog([=](QWidget& dialog) {
            EXPECT_EQ(dialog.windowTitle(), "Label Group \"Sales\" Password");
            dynamic_cast<FormFields&>(dialog).fieldNamed(u"qorxpassword")->SetEditText(password);
            press(dialog, "OK");
            EXPECT_FALSE(dialog.isVisible());
        });
        heard.texts.clear();
        ResetChangedLabelsWithPassword(form);
        EXPECT_EQ(heard.texts.join(' '), *password == 'o' ? "" : "Invalid Password");
        EXPECT_EQ(form.name.GetLabel(), *password == 'o' ? "Name & Address" : "Client's name");
    }

    LabelList().SetGroupName({});
    LabelList().ReadQORScreenLabels();
    EXPECT_EQ(form.name.GetLabel(), "Name & Address") << "as the screen calls it by now";
    form.name.SetLabel("Full Name");
    EXPECT_EQ(form.name.GetLabel(), "Full Name") << "and may call it otherwise again";
    form.name.SetLabel("Name & Address");
    EXPECT_EQ(caption.text(), "Name && Address") << "where a single one would underline";
    EXPECT_EQ(caption.styleSheet(), "font-size: 22px") << "the customer's colour is gone, and nothing else";
    EXPECT_FALSE(form.name.A_QORRequired() || form.city.isHidden() || form.phone.IsReadOnly());

    LabelList().SetGroupName("Sales");
    LabelList().ReadQORScreenLabels();
    // Removing a label only changes the list in memory; the row disappears from the table with the
    // next writing.
    LabelList().DeleteLabel("LabeledForm", "pdePhone");
    LabelList().WriteQORScreenLabels();
    EXPECT_EQ(db1.ExecuteCommand("SELECT COUNT(*) FROM QORScreenLabels WHERE FieldName = 'pdePhone'"), "0");
    // This password is not saved. Changing the group drops it, so it can't be written for a group
    // it wasn't meant for.
    LabelList().SetPassword("sesame");
    LabelList().SetGroupName("Others");
    EXPECT_FALSE(LabelList().LabelsChanged()) << "it was meant for the group before";
    LabelList().ReadQORScreenLabels();
}

// As an administrator does it, on a field, a text and a group of fields.
TEST_F(Labels, are_changed_with_a_right_click) {
    struct BoxForm : QWidget, FormFields {
        BoxForm() : FormFields(this) { arrange(); }
        QGroupBox& box = group("Address");
        TQORxEdit& name = field<TQORxEdit>("pdeName", "Name");
        QLabel& note = widget("lblNote", new QLabel("Two\nlines"));
        QLabel& link = widget("lblMore", new TQORHoverLabel("More"));
        QGroupBox& rates = group("Rates", {"Pay"});
    } form;
    // The names say what is meant: "gb" and the title for a group box, and for a heading in a
    // small table the box's name followed by the heading, "gbRatesPay".
    LabelList().AddLabel(form.FormName(), "gbAddress", {"Address", {}, false});
    LabelList().AddLabel(form.FormName(), "lblMore", {"Details", Qt::green});
    LabelList().AddLabel(form.FormName(), "gbRatesPay", {"Wage"});
    LabelList().AddLabel(form.FormName(), "pdeName", {"Name", {}, false});
    // False applies the labels as users see them, true as an administrator sees them while
    // changing them. In the second mode hidden parts are shown.
    LabelList().ChangeLabels(false);
    EXPECT_EQ(form.link.text() + form.link.styleSheet(), "Detailscolor: #00ff00");
    EXPECT_FALSE(form.link.isHidden());
    EXPECT_EQ(form.rates.findChild<QLabel*>()->text(), "Wage") << "the head of a small table";
    EXPECT_TRUE(form.box.isHidden() && form.name.isHidden());
    // A field that the screen can't do without is shown even if its label hides it. Taking the
    // mark away hides it again with the next ChangeLabels.
    form.name.A_QORMustBeVisible = true;
    LabelList().ChangeLabels(false);
    EXPECT_FALSE(form.name.isHidden());
    form.name.A_QORMustBeVisible = false;
    LabelList().ChangeLabels(false);
    form.box.show();
    EXPECT_TRUE(form.box.isHidden()) << "whatever the screen thinks";
    LabelList().ChangeLabels(true);
    EXPECT_FALSE(form.box.isHidden() || form.name.isHidden()) << "or nobody could bring them back";
    for (const char* changed : {"gbAddress", "lblMore", "gbRatesPay", "pdeName"}) LabelList().DeleteLabel(form.FormName(), changed);
    // Takes the label off the field itself, so that the changes below begin with the designed
    // caption.
    form.name.setOverride(nullptr);
    // Queues the work for the dialog and then sends the right click that opens it. An empty text
    // leaves the suggested caption alone; the suggestion itself must not be empty.
    const auto change = [&](QWidget& clicked, const char* to, const char* button) {
        inDialog([=](QWidget& dialog) {
            auto& fields = dynamic_cast<FormFields&>(dialog);
            EXPECT_NE(fields.fieldNamed(u"edNewLabel")->GetEditText(), "");
            if (*to) fields.fieldNamed(u"edNewLabel")->SetEditText(to);
            press(dialog, button);
        });
        QContextMenuEvent click(QContextMenuEvent::Mouse, {5, 5}, {5, 5});
        QCoreApplication::sendEvent(&clicked, &click);
    };
    inDialog([](QWidget& dialog) { // a longer text is coloured, not renamed
        const auto& fields = dynamic_cast<FormFields&>(dialog);
        EXPECT_TRUE(fields.fieldNamed(u"edNewLabel")->isHidden() && !fields.fieldNamed(u"cbvisible")->isHidden());
        EXPECT_TRUE(fields.fieldNamed(u"cbReadOnly")->isHidden() && fields.fieldNamed(u"cbRequired")->isHidden()) << "nobody types there";
        press(dialog, "Save");
    });
    QContextMenuEvent onNote(QContextMenuEvent::Mouse, {5, 5}, {5, 5});
    QCoreApplication::sendEvent(&form.note, &onNote);
    EXPECT_EQ(form.note.text(), "Two\nlines");
    LabelList().DeleteLabel(form.FormName(), "lblNote");
    change(*form.name.caption(), "Client", "Save");
    EXPECT_EQ(form.name.GetLabel(), "Client");
    change(form.box, "Where", "Save");
    EXPECT_EQ(form.box.title(), "Where");
    const QString screen = form.FormName();
    // Later lines use the label through its pointer, so the test ends here if one of the two
    // wasn't made.
    ASSERT_TRUE(LabelList().InstanceLabel(screen, "pdeName") && LabelList().InstanceLabel(screen, "gbAddress"));
    // An invalid colour stands for the usual one. The work for the colour dialog is queued inside
    // the first dialog, right before the button that opens it, and runs while both are open.
    for (const QColor& colour : {QColor(0x112233), QColor()}) { // or the usual one again
        inDialog([&](QWidget& dialog) {
            if (colour.isValid())
                inDialog([&](QWidget& colours) {
                    dynamic_cast<QColorDialog&>(colours).setCurrentColor(colour);
                    dynamic_cast<QColorDialog&>(colours).accept();
                });
            press(dialog, colour.isValid() ? "New Color..." : "Restore Default Color");
            press(dialog, "Save");
        });
        QContextMenuEvent click(QContextMenuEvent::Mouse, {5, 5}, {5, 5});
        QCoreApplication::sendEvent(form.name.caption(), &click);
        EXPECT_EQ(LabelList().InstanceLabel(screen, "pdeName")->colour.name(), colour.name());
    }
    heard.texts.clear();
    // A caption of blanks is refused with one message, and the one from before stays.
    change(form.box, " ", "Save");
    EXPECT_EQ(form.box.title(), "Where") << "without a name nobody could find it again";
    EXPECT_EQ(heard.texts.size(), 1);
    // Restoring removes the label instead of storing the designed text as a new one. That is why
    // the count is zero afterwards.
    change(form.box, "", "Restore Original Label");
    change(*form.name.caption(), "", "Restore Original Label");
    EXPECT_EQ(form.box.title(), "Address");
    EXPECT_EQ(form.name.GetLabel(), "Name");
    EXPECT_EQ(LabelList().Count(), 0);
    change(*form.name.caption(), "Other", "Close");
    EXPECT_EQ(form.name.GetLabel(), "Name");
    inDialog([](QWidget& dialog) {
        const auto& fields = dynamic_cast<FormFields&>(dialog);
        EXPECT_TRUE(fields.fieldNamed(u"edNewLabel")->IsReadOnly());
        EXPECT_FALSE(fields.fieldNamed(u"cbRequired")->edit()->isEnabled()) << "it is so by design";
        press(dialog, "Save");
    });
    EXPECT_EQ(askLabel(nullptr, " ", {}, true, true, false).label.caption, "(xx)") << "what has no name gets none";

    // Who may leave it out decides the office.
    for (const bool mayHide : {false, true}) {
        // Decides whether a required field may be hidden. If not, the box for "visible" is greyed
        // out as soon as the field is required.
        fieldSession().requiredMayBeHidden = mayHide;
        // Each round changes one more box of the same label, and the earlier ones stay: first
        // read-only, then required as well, and in the last round no longer visible. The three
        // expected values below follow from this order.
        for (const char* tick : {"cbReadOnly", "cbRequired", "cbvisible"}) {
            inDialog([&](QWidget& dialog) {
                const auto& fields = dynamic_cast<FormFields&>(dialog);
                TQORPanel& box = *fields.fieldNamed(QString(tick));
                EXPECT_FALSE(box.isHidden());
                EXPECT_EQ(fields.fieldNamed(u"cbvisible")->edit()->isEnabled(), mayHide || !form.name.A_QORRequired()) << tick;
                box.SetEditText(box.GetEditText() == "1" ? "0" : "1");
                press(dialog, "Save");
            });
            QContextMenuEvent click(QContextMenuEvent::Mouse, {5, 5}, {5, 5});
            QCoreApplication::sendEvent(form.name.caption(), &click);
            const LabelOverride& now = *LabelList().InstanceLabel(screen, "pdeName");
            EXPECT_EQ((QList{now.readOnly, now.required, now.visible}),
                      (QList{true, QLatin1String(tick) != u"cbReadOnly", QLatin1String(tick) != u"cbvisible"}));
        }
        LabelList().DeleteLabel(screen, "pdeName");
        form.name.setOverride(nullptr);
    }
    fieldSession().requiredMayBeHidden = false;
    LabelList().ChangeLabels(false);
    bool isAsked = false;
    for (QWidget* clicked : std::initializer_list<QWidget*>{&form.box, form.name.caption()}) {
        // If a dialog does open, this closes it and notes that it was there, so the test fails
        // rather than hangs. If none opens, processEvents below lets the timer run out before the
        // next click.
        QTimer::singleShot(0, [&] {
            if (QWidget* dialog = QApplication::activeModalWidget()) isAsked = dialog->close();
        });
        QContextMenuEvent click(QContextMenuEvent::Mouse, {5, 5}, {5, 5});
        QCoreApplication::sendEvent(clicked, &click);
        QCoreApplication::processEvents();
    }
    EXPECT_FALSE(isAsked) << "only an administrator, while he changes captions";
}

TEST_F(Labels, of_a_box_leave_the_columns_where_they_are) {
    struct BoxForm : QWidget, FormFields {
        BoxForm() : FormFields(this) { arrange(); }
        // This form is made before the long caption exists, so it keeps the designed one and
        // serves as the measure for the other.
        TQORCheckbox& box = field<TQORCheckbox>("pdcbPrimary", "Same Residence Address");
    } designed;
    const QString longer = "This person decides about every new contract";
    LabelList().AddLabel("BoxForm", "pdcbPrimary", {longer});
    BoxForm renamed;
    LabelList().DeleteLabel("BoxForm", "pdcbPrimary");
    EXPECT_EQ(renamed.box.GetLabel(), longer);
    // A caption about twice as long may make the box at most half as wide again. It has to break
    // into lines instead of pushing the neighbouring columns aside.
    EXPECT_LT(renamed.box.sizeHint().width(), designed.box.sizeHint().width() * 3 / 2);
    renamed.box.resize(renamed.box.sizeHint());
    // Taking a picture makes Qt carry out the layout, although the box is never shown. Before that
    // its caption would have no proper height to check.
    renamed.box.grab(); // lays it out
    EXPECT_GE(renamed.box.caption()->height(), renamed.box.caption()->sizeHint().height()) << "both lines are seen";
}

// With the table gone, writing fails. The labels must stay in memory and still count as changed,
// so that they can be saved later. The last line removes the label, as the list outlives this
// test.
TEST_F(Labels, that_cannot_be_saved_are_kept) {
    LabelList().AddLabel("LabeledForm", "pdeName", {"Client"});
    db1.Execute("DROP TABLE QORScreenLabels");
    LabelList().WriteQORScreenLabels();
    EXPECT_TRUE(LabelList().LabelsChanged());
    EXPECT_NE(LabelList().InstanceLabel("LabeledForm", "pdeName"), nullptr);
    LabelList().DeleteLabel("LabeledForm", "pdeName");
}

TEST_F(Labels, that_nobody_wants_to_save_are_as_before) {
    LabelList().SetPassword("open");
    LabelList().AddLabel("LabeledForm", "pdeName", {"Client"});
    // The first password and caption are saved; those that follow are not. Answering No must bring
    // back both from what was saved.
    LabelList().WriteQORScreenLabels();
    LabelList().SetPassword("sesame");
    LabelList().AddLabel("LabeledForm", "pdeName", {"Customer"});
    // Answers every question with No and swallows messages, which stands for a user who declines
    // to save.
    struct No : MessagePresenter {
        Answer ask(const Question&) override { return Answer::No; }
        void show(const TMessageList&) override {}
    } no;
    setMessagePresenter(&no);
    LabelList().WriteQORScreenLabels();
    EXPECT_TRUE(LabelList().PasswordFits("open"));
    EXPECT_EQ(LabelList().InstanceLabel("LabeledForm", "pdeName")->caption, "Client");
}

struct CustomFieldsTest : WithDatabase {};

TEST_F(CustomFieldsTest, are_made_loaded_and_saved_with_the_record) {
    // The number of a field consists of four characters for its screen and six digits for its
    // place, in steps of ten. What a kind needs besides is packed into items: "/TRUE" is a box
    // that is ticked on a new record, and for a combo the choices are separated by slashes.
    storeCustomField({.componentID = "AA01000010", .type = CustomFieldDefinition::CheckBox, .column = 1, .items = "/TRUE"});
    storeCustomField({.componentID = "AA01000020", .type = CustomFieldDefinition::Number, .column = 2, .items = "NTCURRENCY"});
    storeCustomField({.componentID = "AA01000030",
                      .type = CustomFieldDefinition::Combo,
                      .lookupTable = "CUSTOMITEMS",
                      .lookupType = ioCodeDescription,
                      .items = "S - Small/L - It's large"});
    // Belongs to another screen. It must neither appear among the three fields made below nor
    // count for the next number.
    storeCustomField({.componentID = "AA02000010", .type = CustomFieldDefinition::Edit});
    EXPECT_EQ(newCustomField("AA01").componentID, "AA01000040");
    const int below = newCustomField("AA01").top;
    // Storing a number that exists replaces its definition. Although this field is now 900 high,
    // it stands in the second column, so the place suggested for a new field in the first stays
    // the same.
    storeCustomField(
        {.componentID = "AA01000020", .type = CustomFieldDefinition::Number, .column = 2, .height = 900, .items = "NTCURRENCY"});
    EXPECT_EQ(newCustomField("AA01").top, below) << "those at the right are no reason for a gap";

    struct Form : QWidget, FormFields {
        Form() : FormFields(this) { page("Main"), arrange(); }
    } form;
    CustomFields custom(form, "AA01");
    custom.Make();
    custom.Make(); // as after an edit: nothing is there twice
    ASSERT_EQ(form.fields().size(), 3);
    // Nothing is stored for this record yet. Filling the fields with their defaults must not count
    // as a change.
    custom.Loaded("R1");
    EXPECT_FALSE(form.AnyChanges());
    form.fieldNamed(u"AA01000010")->SetEditText("0");
    form.fieldNamed(u"AA01000030")->SetEditText("L");
    custom.Store("R1");
    const QString all = "SELECT ComponentID + '=' + Value FROM QORCustomFieldValues WHERE ComponentKey = 'R1' ORDER BY ComponentID";
    // Two rows for three fields: the number was left empty, so no value is stored for it.
    EXPECT_EQ(db1.Query(all).texts(), QStringList({"AA01000010=FALSE", "AA01000030=L"}));

    // Loading another record has to clear what R1 left behind, and then R1's own FALSE has to win
    // over the default of being ticked.
    custom.Loaded("R2");
    EXPECT_EQ(form.fieldNamed(u"AA01000010")->GetEditText(), "1") << "as it is for a new record";
    custom.Loaded("R1");
    EXPECT_EQ(form.fieldNamed(u"AA01000010")->GetEditText(), "0");
    EXPECT_EQ(form.fieldNamed(u"AA01000030")->GetEditText(), "L - It's large");

    bool isRenewed = false;
    // A function given here switches on the editing of the fields and is called when they have to
    // be made again. It refers to a local variable, so it is taken away before the test ends.
    setCustomFieldMode([&] { isRenewed = true; });
    inDialog([](QWidget& editor) { press(editor, "Save"); });
    QContextMenuEvent click(QContextMenuEvent::Mouse, {5, 5}, {5, 5});
    QCoreApplication::sendEvent(form.fieldNamed(u"AA01000010"), &click);
    EXPECT_TRUE(QTest::qWaitFor([&] { return isRenewed; }));
    setCustomFieldMode({});
}

TEST_F(CustomFieldsTest, of_every_kind_come_back_as_they_were_typed) {
    using enum CustomFieldDefinition::Type;
    // For each kind, what is typed, what the table then holds, and what the field shows after
    // loading. Masked fields are stored without their signs, so "123-45-6789" becomes "123456789".
    // Rounding happens before storing: 1234.567 to quarters is 1234.5, since 1234.50 is nearer
    // than 1234.75. NTWORD has no sign, so the minus is not taken.
    const struct {
        CustomFieldDefinition field;
        const char *typed, *stored, *shown;
    } cases[] = {
        {{.type = Edit}, "O'Hare", "O'Hare", "O'Hare"},
        {{.type = RichText}, "two\nlines", "two\r\nlines", "two\nlines"},
        {{.type = CheckBox}, "1", "TRUE", "1"},
        {{.type = Combo, .lookupTable = "IO_Month", .lookupType = ioCodeDescription}, "03", "03", "03 - March"},
        {{.type = Combo, .lookupTable = "CUSTOMITEMS", .lookupType = ioCode, .items = "S - Small/L - Large"}, "L", "L", "L"},
        {{.type = Combo, .lookupTable = "CUSTOMITEMS", .lookupType = ioDescription, .items = "S - Small/L - Large"},
         "Large",
         "Large",
         "Large"},
        {{.type = Masked, .items = "SSN"}, "123-45-6789", "123456789", "123456789"},
        {{.type = Masked, .items = "PHONE"}, "(773) 555-0151", "7735550151", "7735550151"},
        {{.type = Masked, .items = "PHONEEXT"}, "x123", "123", "123"},
        {{.type = Masked, .items = "PHONEEXT5"}, "x12345", "12345", "12345"},
        {{.type = Masked, .items = "MONTHYEAR"}, "9/2026", "092026", "092026"},
        {{.type = Masked, .items = "MONTHDAYYEAR"}, "9/1/2026", "09012026", "09012026"},
        {{.type = Masked, .items = "TIMEFIELD"}, "8:30", "0830AM", "0830AM"},
        {{.type = Masked, .items = "FEDERALID"}, "12-3456789", "123456789", "123456789"},
        {{.type = Masked, .items = "NONE"}, "Row 1", "Row 1", "Row 1"},
        {{.type = Date}, "9/1/2026", "09/01/2026", "09/01/2026"},
        {{.type = DateTime}, "9/1/2026 8:30 AM", "09/01/2026 08:30 AM", "09/01/2026 08:30 AM"},
        {{.type = Number, .items = "NTINTEGER"}, "-1234.567", "-1235", "-1235"},
        {{.type = Number, .items = "NTWORD"}, "-1234.567", "1235", "1235"},
        {{.type = Number, .items = "NTFLOAT/TOWHOLE"}, "1234.567", "1235", "1,235"},
        {{.type = Number, .items = "NTFLOAT/TOTENTHS"}, "1234.567", "1234.6", "1,234.6"},
        {{.type = Number, .items = "NTFLOAT/TOHUNDREDTHS"}, "1234.567", "1234.57", "1,234.57"},
        {{.type = Number, .items = "NTFLOAT/TOTHOUSANDTHS"}, "1234.5678", "1234.568", "1,234.568"},
        {{.type = Number, .items = "NTFLOAT/TOQUARTERS"}, "1234.567", "1234.5", "1,234.50"},
        {{.type = Number, .items = "NTCURRENCY"}, "1234.567", "1234.57", "$1,234.57"},
    };
    struct Form : QWidget, FormFields {
        Form() : FormFields(this) { page("Main"), arrange(); }
    } form;
    int number = 100000;
    // Each definition is copied out of the table, so that it can be given its number. The first is
    // 100010 and the next ones follow in tens, in the order of the cases.
    for (CustomFieldDefinition field : cases | std::views::transform([](const auto& one) { return one.field; })) {
        field.componentID = "AA01" + QString::number(number += 10);
        storeCustomField(field);
    }
    CustomFields custom(form, "AA01");
    custom.Make();
    // Works out the field from the place of the case in the array, so it has to be given a
    // reference to an element of cases; a copy would have another address.
    const auto fieldOf = [&](const auto& one) -> TQORPanel& {
        return *form.fieldNamed("AA01" + QString::number(100010 + 10 * (&one - cases)));
    };
    custom.Loaded("R1");
    for (const auto& one : cases) {
        auto* line = qobject_cast<QLineEdit*>(fieldOf(one).edit());
        // These kinds filter what is typed, so they get real key presses over the marked old text.
        // The others may be set in one go.
        if (one.field.type == Masked || one.field.type == Number)
            line->selectAll(), QTest::keyClicks(line, one.typed);
        else
            fieldOf(one).SetEditText(one.typed);
        fieldOf(one).leave();
    }
    custom.Store("R1");
    // Another record in between empties the fields. What R1 shows afterwards has therefore come
    // from the table and isn't merely left over.
    custom.Loaded("R2");
    custom.Loaded("R1");
    for (const auto& one : cases) {
        const QString stored =
            db1.ExecuteCommand("SELECT Value FROM QORCustomFieldValues WHERE ComponentID = " + QuotedStr(fieldOf(one).objectName()));
        EXPECT_EQ(stored.toStdString(), one.stored) << one.field.items.toStdString() << ' ' << one.typed;
        EXPECT_EQ(fieldOf(one).GetEditText().toStdString(), one.shown) << one.field.items.toStdString() << ' ' << one.typed;
    }

    const auto definitions = [] { return db1.Query("SELECT * FROM QORCustomFieldDefinitions ORDER BY ComponentID").joinedRows("|"); };
    const QStringList before = definitions();
    QStringList read;
    // Opens the editor for every definition and saves without touching anything. The definitions
    // must be the same afterwards, so the editor has to understand and write back each form of
    // items.
    for (const CustomFieldDefinition& one : customFieldDefinitions("AA01")) {
        inDialog([&](QWidget& dialog) {
            // Hidden fields may still hold something that doesn't apply to the kind, so only the
            // visible ones are read.
            for (const char* field : {"fieldtype", "entryrequired", "numberrounding"})
                if (const auto* chosen = dynamic_cast<FormFields&>(dialog).fieldNamed(QString(field)); !chosen->isHidden())
                    read += chosen->GetEditText();
            press(dialog, "Save");
        });
        EXPECT_TRUE(editCustomField(nullptr, one));
    }
    read.removeAll({});
    EXPECT_EQ(read.join(", ").toStdString(),
              "Edit, Rich Text Memo Field, Checkbox, Combo Box, Combo Box, Combo Box, SSN, 10 digit Phone Number, 3 digit Phone Extension, "
              "5 digit Phone Extension, Month / Year, Month / Day / Year, Time, Federal ID, None, Date, DateTime, Number, Integer, Number, "
              "Word, Number, Floating Point, Round to Whole Numbers (0), Number, Floating Point, Round to Tenths (0.10), Number, Floating "
              "Point, Round to Hundredths (0.00), Number, Floating Point, Round to Thousandths (0.000), Number, Floating Point, Round to "
              "Quarters (0.25), Number, Currency");
    EXPECT_EQ(definitions().join('\n').toStdString(), before.join('\n').toStdString()) << "as they were, where nothing was edited";
}

// Changes the kind again and again within one dialog and lists the fields that are then visible,
// in the order of the form. This also shows that the fields of one kind are gone when the next is
// chosen.
TEST_F(CustomFieldsTest, ask_only_for_what_their_kind_needs) {
    const struct {
        const char *kind, *asked;
    } cases[] = {{"Edit", "fieldwidth"}, // as it begins
                 {"Checkbox", ""},
                 {"Combo Box", "lookuptable lookuptype customitems fieldwidth"},
                 {"SSN", ""},
                 {"Number", "entryrequired numberrounding"},
                 {"A Text Label", "labelvalue"},
                 {"Rich Text Memo Field", "fieldheight"}};
    inDialog([&](QWidget& dialog) {
        const auto& form = dynamic_cast<FormFields&>(dialog);
        for (const auto& [kind, asked] : cases) {
            form.fieldNamed(u"fieldtype")->SetEditText(kind);
            QStringList shown;
            for (const TQORPanel* field : form.fields())
                if (!field->isHidden() && field->objectName() != u"fieldtype") shown += field->objectName();
            EXPECT_EQ(shown.join(' ').toStdString(), asked) << kind;
        }
        EXPECT_EQ(form.fieldNamed(u"fieldheight")->GetEditText(), "100");
        form.fieldNamed(u"fieldtype")->SetEditText("Combo Box");
        form.fieldNamed(u"lookuptable")->SetEditText("IO_Skill");
        // The choices are typed in for the field's own list alone. With a table as the source
        // there is nothing to type.
        EXPECT_TRUE(form.fieldNamed(u"customitems")->isHidden()) << "it has its codes";
        press(dialog, "Cancel");
    });
    EXPECT_FALSE(editCustomField(nullptr, newCustomField("AA01")));
}

TEST_F(CustomFieldsTest, keep_their_place_when_they_are_edited) {
    storeCustomField({.componentID = "AA01000010", .column = 1});
    storeCustomField({.componentID = "AA01000020", .column = 1});
    // Opens the last field of the screen, changes one entry and saves. The field is looked up anew
    // each time, so after a move the calls go to whichever is then the last.
    const auto edit = [](const char* field, const char* value) {
        inDialog([=](QWidget& dialog) {
            dynamic_cast<FormFields&>(dialog).fieldNamed(QString(field))->SetEditText(value);
            press(dialog, "Save");
        });
        EXPECT_TRUE(editCustomField(nullptr, customFieldDefinitions("AA01").last()));
    };
    edit("fieldtype", "Rich Text Memo Field");
    EXPECT_EQ(customFieldDefinitions("AA01").last().componentID, "AA01000020");
    EXPECT_EQ(customFieldDefinitions("AA01").last().type, CustomFieldDefinition::RichText);
    EXPECT_EQ(customFieldDefinitions("AA01").last().column, 1);
    edit("fieldheight", "150");
    EXPECT_EQ(customFieldDefinitions("AA01").last().height, 150);
    edit("fieldtype", "Edit");
    edit("fieldwidth", "250");
    EXPECT_EQ(customFieldDefinitions("AA01").last().width, 250);
    edit("fieldtype", "A Text Label");
    edit("labelvalue", "Read this");
    // A distance of 200 from the left puts the field into the right column; it is not kept as a
    // free position.
    edit("customleft", "200");
    EXPECT_TRUE(customFieldDefinitions("AA01").last().isRight());
    // Moving the field up puts it first in the order, while it keeps its own number, 20. So the
    // last field is now 10, and that is the one the following lines edit.
    edit("customtop", "5");
    EXPECT_EQ(customFieldDefinitions("AA01").last().componentID, "AA01000010") << "it was moved above the other";
    EXPECT_EQ(customFieldDefinitions("AA01").first().items, "Read this");
    // A number whose kind wasn't chosen is stored as an integer.
    edit("fieldtype", "Number");
    EXPECT_EQ(customFieldDefinitions("AA01").last().items, "NTINTEGER") << "unless it is said";
    // Deleting asks first, and this takes the question. Field 10 is the one deleted, which leaves
    // 20.
    const Heard agrees;
    inDialog([](QWidget& dialog) { press(dialog, "Delete"); });
    EXPECT_TRUE(editCustomField(nullptr, customFieldDefinitions("AA01").last()));
    EXPECT_EQ(customFieldDefinitions("AA01").last().componentID, "AA01000020");
}

TEST_F(CustomFieldsTest, are_dragged_among_the_others_and_edited_with_a_right_click) {
    for (const char* id : {"AA01000010", "AA01000020", "AA01000030"}) storeCustomField({.componentID = id, .column = 1});
    struct Form : QWidget, FormFields {
        Form() : FormFields(this) { page("Main"), arrange(); }
    } form;
    CustomFields custom(form, "AA01");
    custom.Make();
    form.resize(600, 400);
    form.openPage("Custom Fields");
    form.show();
    QWidget& first = *form.fieldNamed(u"AA01000010");
    // A point just inside the second field, 5 pixels below where the first was taken hold of,
    // expressed in the coordinates of the first, since that is the widget the mouse events go to.
    const QPoint below = QPoint(5, 5) + form.fieldNamed(u"AA01000020")->pos() - first.pos() + QPoint(0, 5);
    const auto drag = [&] {
        QTest::mousePress(&first, Qt::LeftButton, {}, {5, 5});
        QTest::mouseMove(&first, below);
        QTest::mouseRelease(&first, Qt::LeftButton, {}, below);
    };
    // The part from the ninth character on is enough to tell the fields apart: "AA01000010" gives
    // "10".
    const auto order = [] {
        QStringList keys;
        for (const CustomFieldDefinition& one : customFieldDefinitions("AA01")) keys.append(one.componentID.mid(8));
        return keys.join(' ');
    };
    drag();
    EXPECT_EQ(order(), "10 20 30") << "only while fields are edited";
    // With the mode set, a drag saves the new order and the fields are made again. The text typed
    // into the third must outlive that.
    setCustomFieldMode([&] { custom.MakeAgain({}); });
    form.fieldNamed(u"AA01000030")->SetEditText("typed");
    drag();
    EXPECT_EQ(order(), "20 10 30");
    // The fields must stand below each other without gaps. The exchange compares with the place
    // expected now and moves on by the height of this field for the next.
    int top = CustomFieldDefinition::firstTop;
    for (const CustomFieldDefinition& one : customFieldDefinitions("AA01")) EXPECT_EQ(one.top, std::exchange(top, top + one.height));
    QCoreApplication::processEvents();
    EXPECT_EQ(form.fieldNamed(u"AA01000030")->GetEditText(), "typed");
    // The fields have been made again meanwhile, so the widget is looked up once more; the
    // reference from before the drag no longer serves.
    QWidget& again = *form.fieldNamed(u"AA01000010");
    const QPoint place = again.pos();
    QTest::mousePress(&again, Qt::LeftButton, {}, {5, 5});
    // One pixel is less than a drag, so this counts as a click and the field stays.
    QTest::mouseMove(&again, {6, 6});
    QTest::mouseRelease(&again, Qt::LeftButton, {}, {5, 5});
    EXPECT_EQ(again.pos(), place) << "a click moves nothing";
    QTest::mousePress(&again, Qt::LeftButton, {}, {5, 5});
    // Letting go 250 pixels further right puts the field into the right column. The other two stay
    // on the left.
    QTest::mouseRelease(&again, Qt::LeftButton, {}, {255, 5});
    QCoreApplication::processEvents();
    for (const CustomFieldDefinition& one : customFieldDefinitions("AA01")) EXPECT_EQ(one.isRight(), one.componentID.endsWith("10"));
    QString edited;
    inDialog([&](QWidget& dialog) {
        edited = dialog.windowTitle();
        press(dialog, "Cancel");
    });
    QContextMenuEvent rightClick(QContextMenuEvent::Mouse, {5, 5}, {5, 5});
    QCoreApplication::sendEvent(form.fieldNamed(u"AA01000010")->caption(), &rightClick);
    EXPECT_EQ(edited, "Edit Custom Field - AA01000010");
    setCustomFieldMode({});

    // Stores a value for field 30 and then deletes its definition. The next new field gets 40
    // although 30 is free, because with the old number it would show that value.
    custom.Store("R1");
    deleteCustomField("AA01000030");
    EXPECT_EQ(newCustomField("AA01").componentID, "AA01000040") << "the values of the deleted one aren't its own";
}

TEST_F(Lookups, pick_several_codes_or_one_row) {
    // What refers to the service areas is cleared first, and then three known ones are put in, so
    // the lists and counts below are certain.
    db1.Execute("UPDATE JobBillCode SET Service_Area = NULL DELETE FROM ChartToServiceArea DELETE FROM IO_ServiceArea INSERT INTO "
                "IO_ServiceArea (Code, Description, Type) VALUES "
                "('IN', 'Industry', 'T'), ('CL', 'Clerical', 'T'), ('TE', 'Technical', 'T')");
    TQORxEdit edit;
    // The codes stand in the field in another order than in the list. The dialog ticks both, and
    // writing back uses the order of the list.
    edit.Load("TE/CL");
    inDialog([](QWidget& dialog) {
        auto& grid = *dialog.findChild<TQORGridSQL*>();
        EXPECT_EQ(grid.CheckedValues("Code"), QStringList({"CL", "TE"}));
        grid.SelectRow({"Code"}, {"CL"});
        // Unticks CL, and the same key ticks IN below. TE was left alone, which makes "IN/TE".
        QTest::keyClick(&grid.view(), Qt::Key_Space);
        grid.SelectRow({"Code"}, {"IN"});
        QTest::keyClick(&grid.view(), Qt::Key_Space);
        press(dialog, "Save");
    });
    EXPECT_TRUE(LookUpServiceArea(edit));
    EXPECT_EQ(edit.GetEditText(), "IN/TE");
    inDialog([](QWidget& dialog) {
        EXPECT_EQ(dialog.findChild<TQORGridSQL*>()->CellText("Code"), "IN") << "a long list begins with one that is ticked";
        // Clear only takes the ticks away within the dialog. Refresh brings back those that the
        // field still holds; nothing has been given to the field until Save.
        press(dialog, "Clear");
        EXPECT_EQ(dialog.windowTitle(), "3 Service Area codes");
        // Gives the button the focus, as a real click would, so that it can be seen moving on to
        // the list.
        for (auto* button : dialog.findChildren<QPushButton*>())
            if (button->text() == u"Refresh") button->setFocus();
        press(dialog, "Refresh"); // as it was before
        EXPECT_TRUE(dialog.findChild<TQORGridSQL*>()->isAncestorOf(dialog.focusWidget())) << "he goes on in the list";
        EXPECT_EQ(dialog.findChild<TQORGridSQL*>()->CheckedValues("Code"), QStringList({"IN", "TE"}));
        press(dialog, "Clear");
        press(dialog, "Save");
    });
    EXPECT_TRUE(LookUpServiceArea(edit));
    EXPECT_EQ(edit.GetEditText(), "");
    inDialog([](QWidget& dialog) {
        // Ticks all rows. The double click then closes the dialog like Save, and the field gets
        // all three codes.
        dialog.findChild<TQORGridSQL*>()->SetCheckbox({}, true);
        Q_EMIT dialog.findChild<TQORGridSQL*>()->doubleClicked();
    });
    EXPECT_TRUE(LookUpServiceArea(edit));
    EXPECT_EQ(edit.GetEditText(), "CL/IN/TE");

    db1.Execute("DELETE FROM EmployeeSpecialty DELETE FROM CodeEmployeeSpecialty INSERT INTO CodeEmployeeSpecialty (Code, Description) "
                "VALUES ('ICU', 'Intensive care'), ('ER', 'Emergency room'), ('OR', 'Operating room')");
    // The years stand beside the codes and are changed with them. They come back with two
    // decimals, so "2" becomes "2.00" even for the code that wasn't touched.
    SpecialtyYears years{{"ER", "2"}};
    edit.Load("ER");
    inDialog([](QWidget& dialog) {
        auto& grid = *dialog.findChild<TQORGridSQL*>();
        EXPECT_EQ(grid.CellText("Code") + grid.CellText("Years"), "ER2.00");
        grid.SelectRow({"Code"}, {"ICU"});
        // Ticking a specialty asks for its years in a second dialog. Its work is queued right
        // before the key that opens it.
        inDialog([](QWidget& question) {
            EXPECT_TRUE(question.findChild<QLabel*>()->text().contains("Intensive care"));
            question.findChild<QLineEdit*>()->setText("3.5");
            press(question, "OK");
        });
        QTest::keyClick(&grid.view(), Qt::Key_Space);
        press(dialog, "Save");
    });
    EXPECT_TRUE(LookUpSpecialty(edit, years, {}));
    EXPECT_EQ(edit.GetEditText(), "ER/ICU");
    EXPECT_EQ(years, (SpecialtyYears{{"ER", "2.00"}, {"ICU", "3.50"}}));
    inDialog([](QWidget& dialog) {
        auto& grid = *dialog.findChild<TQORGridSQL*>();
        grid.SelectRow({"Code"}, {"OR"});
        Q_EMIT grid.doubleClicked(); // asks nothing: it isn't chosen
        grid.SelectRow({"Code"}, {"ER"});
        // A double click on a chosen row changes its years, with the present ones filled in. As
        // the list is then left with Close, the call returns false and the codes stay as they
        // were.
        inDialog([](QWidget& question) {
            EXPECT_EQ(question.findChild<QLineEdit*>()->text(), "2.00") << "as it was";
            question.findChild<QLineEdit*>()->setText("5");
            press(question, "OK");
        });
        Q_EMIT grid.doubleClicked();
        EXPECT_EQ(grid.CellText("Years"), "5.00");
        press(dialog, "Close");
    });
    EXPECT_FALSE(LookUpSpecialty(edit, years, {}));
    inDialog([](QWidget& dialog) { // which asks nothing
        dialog.findChild<TQORGridSQL*>()->SelectRow({"Code"}, {"ICU"});
        QTest::keyClick(&dialog.findChild<TQORGridSQL*>()->view(), Qt::Key_Space);
        press(dialog, "Save");
    });
    EXPECT_TRUE(LookUpSpecialty(edit, years, {}));
    EXPECT_EQ(edit.GetEditText(), "ER");

    // Describes a list for picking one row: the procedure, its parameters and the entry it opens
    // at, here IN. The result is code and description together, or the first column alone when
    // firstColumnOnly is set.
    const RowLookup lookup{.procedure = "GRID_LOOKUP_IOCODE", .parameters = "'IO_ServiceArea'", .current = "*IN"};
    inDialog([](QWidget& dialog) {
        EXPECT_EQ(dialog.findChild<TQORGridSQL*>()->CellAt(1), "IN");
        EXPECT_EQ(dialog.findChild<QLabel*>("lblCount")->text(), "3 Items");
        press(dialog, "Select");
    });
    EXPECT_EQ(pickRow(nullptr, lookup), "IN - Industry");
    RowLookup word = lookup;
    word.firstColumnOnly = true;
    inDialog([](QWidget& dialog) { press(dialog, "Select"); });
    EXPECT_EQ(pickRow(nullptr, word), "IN");
    inDialog([](QWidget& dialog) {
        // With a plain list of items Clear is greyed out, while the other buttons can be used.
        for (const auto* button : dialog.findChildren<QPushButton*>()) EXPECT_EQ(button->isEnabled(), button->text() != u"Clear");
        Q_EMIT dialog.findChild<TQORGridSQL*>()->doubleClicked();
    });
    EXPECT_EQ(pickItem(nullptr, "Which one?", {"Lead", "Zinc"}, "Zinc"), "Zinc");
    inDialog([](QWidget& dialog) { press(dialog, "Clear"); });
    // An empty string means that the entry should be cleared, and nullopt that nothing should
    // change. Callers have to tell the two apart.
    EXPECT_EQ(pickRow(nullptr, lookup), "");
    inDialog([](QWidget& dialog) { press(dialog, "Close"); });
    EXPECT_EQ(pickRow(nullptr, lookup), std::nullopt);
}

TEST_F(Lookups, fill_in_the_words_themselves) {
    // These lookups put a word into the field instead of the code with its description. The first
    // row is taken, whatever it is, and the result only has to be found in the table as a code or
    // a description.
    const std::pair<bool (*)(TQORxEdit&), const char*> cases[] = {
        {&LookupTitle, "IO_Title"}, {&LookupSalutation, "IO_Salutation"}, {&LookUpCreditSource, "IO_CreditSource"}};
    for (const auto& [lookup, table] : cases) {
        TQORxEdit edit;
        QString first;
        inDialog([&](QWidget& dialog) {
            first = dialog.findChild<TQORGridSQL*>()->CellAt(1);
            press(dialog, "Select");
        });
        EXPECT_TRUE(lookup(edit));
        EXPECT_EQ(edit.GetEditText(), first) << table;
        EXPECT_GT(db1.Query(QString("SELECT * FROM %1 WHERE '%2' IN (Code, Description)").arg(table, first)).rowCount(), 0) << table;
    }
}

TEST_F(Lookups, show_a_fields_codes_in_a_list_that_can_be_sorted) {
    TQORCombo combo;
    // "C - Iron - raw" is divided at the first dash alone, so its description is "Iron - raw".
    combo.SetItems({"B - Zinc", "C - Iron - raw", "A - Lead"});
    combo.Load("C");
    inDialog([](QWidget& dialog) {
        auto& grid = *dialog.findChild<TQORGridSQL*>();
        EXPECT_EQ(grid.GetRow(), 2) << "as they are given, the chosen one selected";
        grid.SetQORSortOrder("2");
        grid.RefreshSQL();
        EXPECT_EQ(grid.CellText("Description", 1), "Iron - raw");
        EXPECT_EQ(grid.GetRow(), 1) << "it is still selected";
        // Sorted by description the rows are Iron, Lead and Zinc, so the third is B.
        grid.SetRow(3);
        press(dialog, "Select");
    });
    combo.LoadLookupSelection();
    EXPECT_EQ(combo.GetEditText(), "B - Zinc");
    EXPECT_TRUE(combo.focusWidget()) << "one goes on there";
    inDialog([](QWidget& dialog) { press(dialog, "Clear"); });
    combo.LoadLookupSelection();
    EXPECT_EQ(combo.GetSQLText(), "NULL");
}

TEST_F(Grid, sorts_by_several_columns_each_named_once) {
    TQORGridSQL grid("GALLERY");
    grid.SetQORSortOrder("5 DESC,2");
    inDialog([](QWidget& dialog) {
        auto& form = dynamic_cast<FormFields&>(dialog);
        EXPECT_EQ(form.fieldNamed(u"pdcbSort1")->GetEditText(), "Pay Rate");
        EXPECT_EQ(dynamic_cast<TQORCombo&>(*form.fieldNamed(u"pdcbSort1")).Items().first(), "Name") << "boxes aren't sorted";
        EXPECT_EQ(form.fieldNamed(u"pdrbDescending1")->GetEditText(), "1");
        EXPECT_EQ(form.fieldNamed(u"pdcbSort2")->GetEditText(), "Name");
        // Pay Rate is already the first column. The second box is emptied again and a hint
        // appears, and the third stays disabled because the second has no column.
        form.fieldNamed(u"pdcbSort2")->SetEditText("Pay Rate"); // is taken
        EXPECT_EQ(form.fieldNamed(u"pdcbSort2")->GetEditText(), "");
        EXPECT_FALSE(form.fieldNamed(u"pdcbSort3")->edit()->isEnabled());
        // Only a label that can be seen counts, since the hint may exist all the time and just be
        // hidden.
        const auto isRefused = [&dialog] {
            return std::ranges::any_of(dialog.findChildren<QLabel*>(),
                                       [](const QLabel* one) { return one->isVisible() && one->text().contains("already being used"); });
        };
        EXPECT_TRUE(isRefused());
        form.fieldNamed(u"pdcbSort2")->SetEditText("City");
        form.fieldNamed(u"pdcbSort2")->SetEditText("");
        EXPECT_FALSE(isRefused()) << "two may be empty";
        form.fieldNamed(u"pdcbSort2")->SetEditText("City");
        EXPECT_TRUE(form.fieldNamed(u"pdcbSort3")->edit()->isEnabled());
        form.fieldNamed(u"pdcbSort3")->SetEditText("Name");
        form.fieldNamed(u"pdrbDescending3")->SetEditText("1");
        EXPECT_TRUE(QTest::qWaitForWindowActive(&dialog));
        // F9 does what the button for saving would do, but needs the dialog to be the active
        // window, hence the wait before.
        QTest::keyClick(&dialog, Qt::Key_F9);
    });
    grid.AdvancedSortClick();
    EXPECT_EQ(grid.QORSortOrder(), "5 DESC,3,2 DESC");
    EXPECT_EQ(db1.ExecuteCommand("SELECT Sorting FROM Asked"), "5 DESC,3,2 DESC") << "and is so at once";
}

// Whatever the paper's way, and also where columns have no room beside each other.
TEST_F(Grid, prints_every_row_and_column_once) {
    db1.Execute("DELETE FROM People");
    // 120 rows, more than a page holds, with numbers of three digits, so no name is part of
    // another. Row 100 alone is ticked, which makes exactly one X on paper.
    for (int i = 100; i < 220; ++i)
        db1.Execute(QString("INSERT INTO People VALUES (%1, 'Name%1', 9, 'Note%1', '%2')").arg(i).arg(i == 100 ? 1 : 0));
    TQORGridSQL grid("GALLERY");
    grid.RefreshSQL();
    // Two columns of 500 pixels have no room side by side on an upright page and force the
    // printing to divide them.
    grid.view().setColumnWidth(1, 500);
    grid.view().setColumnWidth(2, 500);
    QStringList printed;
    inDialog([&](QWidget& preview) {
        // Prints once as the preview opens and once after each further option. The options stay
        // set from one round to the next, so the last round is upright with the changed fitting.
        for (const char* change : {"", "&Landscape", "Shrink To &Fit", "&Portrait"}) {
            for (auto* option : preview.findChildren<QAbstractButton*>())
                if (option->text() == QLatin1String(change)) option->click();
            const QString file = folder.filePath("list.pdf");
            EXPECT_TRUE(writePdf(*preview.findChild<PagePreview*>()->document(), file, "List"));
            QProcess reader;
            // The program pdftotext turns the file back into text, with a form feed at the end of
            // each page, which is how pages are counted below.
            reader.start("pdftotext", {"-layout", file, "-"});
            EXPECT_TRUE(reader.waitForFinished());
            printed.append(QString::fromUtf8(reader.readAllStandardOutput()));
        }
        for (auto* option : preview.findChildren<QAbstractButton*>())
            if (option->text() == u"Shrink To &Fit") option->click(); // is remembered
        press(preview, "Close");
    });
    grid.PrintGridClick();
    ASSERT_EQ(printed.size(), 4);

    // Two rows are marked.
    for (const auto& [button, count] : {std::pair{"Select", 2}, {"All", 120}}) {
        const QString file = folder.filePath(QString(button) + ".pdf");
        inDialog([&](QWidget& preview) {
            auto& rows = *preview.findChild<QListView*>();
            rows.selectionModel()->clearSelection();
            // Marked from the bottom up, but printed in the order of the list. Rows count from 0
            // here, so these are Name107 and Name103.
            for (const int row : {7, 3}) {
                const QModelIndex index = rows.model()->index(row, rows.modelColumn());
                rows.scrollTo(index);
                QTest::mouseClick(rows.viewport(), Qt::LeftButton, Qt::ControlModifier, rows.visualRect(index).center());
            }
            // The printer dialog opens on top of the preview. Its work is queued before the button
            // is pressed, and the test prints to a file, so no printer is needed.
            inDialog([&](QWidget& printer) {
                auto& printers = *printer.findChild<QComboBox*>("printers");
                printers.setCurrentIndex(printers.findText("Print to File (PDF)")); // whatever stands in this room
                printer.findChild<QLineEdit*>("filename")->setText(file);
                press(printer, "Print");
            });
            press(preview, button);
            press(preview, "Close");
        });
        grid.PrintGridClick();
        QProcess reader;
        reader.start("pdftotext", {"-layout", file, "-"});
        EXPECT_TRUE(reader.waitForFinished());
        const QString text = QString::fromUtf8(reader.readAllStandardOutput());
        EXPECT_EQ(text.count(QRegularExpression("Name\\d")), count) << button << ": " << text.toStdString();
        EXPECT_LT(text.indexOf("Name103"), text.indexOf("Name107")) << "in their order";
        EXPECT_TRUE(text.contains("Name103"));
    }

    for (const bool may : {true, false}) {
        // Whether lists may be exported is asked of the session. If not, the button is not shown
        // at all, and the others stay.
        fieldSession().mayExportLists = [may] { return may; };
        const QString file = folder.filePath("printed.csv");
        inDialog([&](QWidget& preview) {
            for (const auto* button : preview.findChildren<QPushButton*>())
                EXPECT_EQ(button->isVisible(), may || button->text() != u"Export") << button->text().toStdString();
            if (may) {
                inDialog([&](QWidget& dialog) { File(file)(dynamic_cast<QDialog&>(dialog)); });
                press(preview, "Export");
            }
            press(preview, "Close");
        });
        grid.PrintGridClick();
        EXPECT_TRUE(QFile::exists(file));
    }
    for (const bool onThisScreen : {false, true}) {
        grid.SetQORPrintOK(onThisScreen);
        EXPECT_EQ(grid.MayPrint(), onThisScreen);
    }
    fieldSession().mayPrintLists = [] { return false; };
    EXPECT_FALSE(Offers(grid.view(), "Print Grid..."));
    // Removes the functions set above, so that the next test prints and exports under the usual
    // rules.
    fieldSession() = {};
    for (const QString& text : printed) {
        for (int i = 100; i < 220; ++i)
            for (const char* column : {"Name%1", "Note%1"}) EXPECT_EQ(text.count(QString(column).arg(i)), 1) << column << i;
        EXPECT_EQ(text.count(QRegularExpression("\\bX\\b")), 1) << "the tick";
    }
    EXPECT_GT(printed.last().count('\f'), printed.first().count('\f')) << "columns that have no room go to pages of their own";
}

struct Browser : WithDatabase {};

// Given a customer's key alone, the browser finds the name and shows the buttons that apply. The
// three ways of opening an entry must then all lead to the same customer.
TEST_F(Browser, completes_what_an_item_is_about) {
    db1.Execute("INSERT INTO CustomerMaster (Customer_ID, Customer_Name) VALUES ('C1', 'Summit Software')");
    TQORLabelContextBrowser browser;
    browser.SetKey(TQORContext::Customer, "C1");
    browser.DBPopulate();
    browser.show();
    const auto shown = [&browser] {
        QStringList captions;
        for (auto* button : browser.findChildren<QToolButton*>())
            if (button->isVisible()) captions.append(button->text());
        return captions;
    };
    EXPECT_EQ(shown(), QStringList({"General Information", "Customer"}));
    QSignalSpy jumps(&browser, &TQORLabelContextBrowser::jumpToContext);
    QTest::mouseDClick(browser.findChildren<QToolButton*>()[2], Qt::LeftButton);
    QTest::keyClick(browser.findChildren<QToolButton*>()[2], Qt::Key_Return);
    // Another entry is made the current one before the right click. The jump must go to the button
    // that was clicked and not to the one selected.
    browser.SetContextSelected(TQORContext::Link);
    QContextMenuEvent rightClick(QContextMenuEvent::Mouse, {5, 5}, {5, 5});
    QApplication::sendEvent(browser.findChildren<QToolButton*>()[2], &rightClick);
    ASSERT_EQ(jumps.size(), 3);
    EXPECT_EQ(browser.findChildren<QLabel*>().value(0)->text(), "Customer - Summit Software");
    for (const QVariantList& jump : jumps) {
        EXPECT_EQ(jump[0].value<TQORContext>(), TQORContext::Customer);
        EXPECT_EQ(jump[1].toString(), "C1");
    }
    // Clearing leaves General Information, which needs no key, and empties both the key and the
    // text.
    browser.Clear();
    EXPECT_EQ(shown(), QStringList("General Information"));
    EXPECT_EQ(browser.GetKey(TQORContext::Customer), "");
    EXPECT_EQ(browser.findChildren<QLabel*>().value(1)->text(), "");
}

TEST(Context, NamesAllThatAnAssignmentIsAbout) {
    TestDatabase agency(TestDatabase::Content::Demo);
    db1.DSNConnect(QString::fromStdString(agency.source()), "sa", "demo");
    // Only the assignment's number is set. Employee, customer, division, contact and order are
    // found from it, as the text below shows.
    TQORLabelContextBrowser browser(nullptr, true);
    browser.SetKey(TQORContext::Assignment, "00000053");
    browser.DBPopulate();
    const auto* details = browser.findChildren<QLabel*>().value(1);
    EXPECT_EQ(details->text(), "Employee:  Tamika Kim\nCustomer:  First Prairie Bank\nDivision:  Loan Operations\n"
                               "Contact:  Gregory Gonzalez\nOrder:  Accounting Clerk\nAssignment:  Accounting Clerk");
    auto& history = *browser.findChild<QTreeWidget*>();
    const QStringList events = db1.Query("SELECT Description FROM IO_HistoryEvent").texts();
    QString comments;
    const QTreeWidgetItem& heads = *history.headerItem();
    EXPECT_EQ(heads.text(0) + heads.text(1) + heads.text(2), "DateEventComment");
    // Presses each visible button twice. The history has to be replaced and not added to, and it
    // is hidden where it has no entries, as under General Information.
    for (auto* button : browser.findChildren<QToolButton*>()) {
        if (button->isHidden()) continue;
        button->click();
        const QString title = browser.findChildren<QLabel*>().value(0)->text();
        EXPECT_TRUE(title.startsWith(button->text()) && title.contains(" - ") == (button->text() != u"General Information"))
            << title.toStdString();
        const int entries = history.topLevelItemCount();
        EXPECT_EQ(entries > 0, button->text() != u"General Information") << button->text().toStdString();
        EXPECT_EQ(history.isHidden(), entries == 0);
        button->click();
        EXPECT_EQ(history.topLevelItemCount(), entries) << "each once";
        for (int i = 0; i < entries; ++i) {
            const QTreeWidgetItem& entry = *history.topLevelItem(i);
            // The column for the date must hold something that can be read as one, and the event
            // must be a description from the table of events rather than its code.
            EXPECT_TRUE(QORStrToDate(entry.text(0)).isValid());
            EXPECT_TRUE(events.contains(entry.text(1))) << entry.text(1).toStdString();
            comments += entry.text(2);
        }
    }
    EXPECT_TRUE(comments.contains("Tamika"));
    db1.SetActive(false);
}

TEST_F(Labels, are_managed_in_groups) {
    // This row names no label group, which makes it part of the one shown as DEFAULT.
    db1.Execute("INSERT INTO QORScreenLabels (ScreenName, FieldName, Caption, FontColor, Visible, ReadOnly, UserRequired) "
                "VALUES ('LabeledForm', 'pdeName', '{Client}', 'clRed', 1, 0, 0)");
    // Names the fields that can be used at the moment, in the order of the form. The choice at the
    // left decides which they are, so one string shows the whole state.
    const auto usable = [](const FormFields& form) {
        QStringList names;
        for (const TQORPanel* field : form.fields())
            if (field->takesTyping()) names += field->objectName();
        return names.join(' ').toStdString();
    };
    inDialog([&](QWidget& manager) {
        auto& form = dynamic_cast<FormFields&>(manager);
        EXPECT_EQ(usable(form), "rbSelect pdcbCurrentGroups rbDelete rbCreate rbDone");
        EXPECT_EQ(form.fieldNamed(u"pdcbCurrentGroups")->GetEditText(), "DEFAULT");
        form.fieldNamed(u"rbDelete")->SetEditText("1");
        EXPECT_EQ(usable(form), "rbSelect rbDelete pdcbDeleteGroup rbCreate rbDone");
        form.fieldNamed(u"rbCreate")->SetEditText("1");
        // Leaving the dialog for a new group brings the manager back instead of closing it too.
        inDialog([](QWidget& group) { press(group, "Close"); });
        press(manager, "Close");
        EXPECT_TRUE(manager.isVisible()) << "he chooses again";
        inDialog([&](QWidget& group) {
            auto& form = dynamic_cast<FormFields&>(group);
            EXPECT_EQ(form.fieldNamed(u"ExistingGroup")->GetEditText(), "DEFAULT");
            EXPECT_TRUE(form.fieldNamed(u"groupname")->isAncestorOf(group.focusWidget()));
            // Neither an empty name nor that of an existing group is accepted. "Default" is
            // refused although the list writes it in capitals.
            for (const char* name : {"", "Default"}) {
                form.fieldNamed(u"groupname")->SetEditText(name);
                press(group, "Save");
                EXPECT_TRUE(group.isVisible()) << "there is such a group";
            }
            form.fieldNamed(u"groupname")->SetEditText("Sales");
            // The first round has a slip in the repeated password: a message comes, both entries
            // are emptied and the focus returns to the first. In the second round they agree and
            // the group is saved.
            for (const QString again : {"opne", "open"}) {
                form.fieldNamed(u"NewPass")->SetEditText("open");
                form.fieldNamed(u"AgainPass")->SetEditText(again);
                heard.texts.clear();
                press(group, "Save");
                EXPECT_EQ(heard.texts.join(' '), again == "open" ? "" : "The passwords do not match each other");
                EXPECT_TRUE(form.fieldNamed(u"NewPass")->isAncestorOf(group.focusWidget()));
                for (const char* typed : {"NewPass", "AgainPass"})
                    EXPECT_EQ(form.fieldNamed(QString(typed))->GetEditText(), again == "open" ? "open" : "") << "typed again";
            }
        });
        press(manager, "Close");
    });
    // Only this call opens the manager and runs all that was queued above. Afterwards the new
    // group is in force and has taken over the caption from the default one, and labels can be
    // assigned.
    CustomizeLabels(nullptr);
    EXPECT_TRUE(LabelList().Assigning());
    EXPECT_EQ(LabelList().GroupName(), "Sales");
    EXPECT_EQ(LabelList().InstanceLabel("LabeledForm", "pdeName")->caption, "Client");
    EXPECT_TRUE(LabelList().PasswordFits("open"));
    LabelList().AddLabel("LabeledForm", "pdeName", {"Clients", Qt::red}); // is saved before the manager opens again

    // Ends the assigning through the manager. The box cbremain decides whether the group stays in
    // force for trying it out or gives way to the user's own; it has to open with the answer given
    // last.
    const auto stop = [](const char* remain) {
        inDialog([=](QWidget& manager) {
            auto& form = dynamic_cast<FormFields&>(manager);
            form.fieldNamed(u"rbDone")->SetEditText("1");
            EXPECT_EQ(form.fieldNamed(u"cbremain")->GetEditText() == u"1", LabelList().StaysForTesting);
            form.fieldNamed(u"cbremain")->SetEditText(remain);
            press(manager, "Close");
        });
        CustomizeLabels(nullptr);
        EXPECT_FALSE(LabelList().Assigning());
    };
    inDialog([&](QWidget& manager) {
        const auto& form = dynamic_cast<FormFields&>(manager);
        EXPECT_EQ(usable(form), "rbSelect rbDone cbremain") << "until that is over";
        EXPECT_EQ(manager.findChild<QLabel*>("lblCurrentState")->text(), "You are currently managing the label group \"Sales\"");
        form.fieldNamed(u"rbSelect")->SetEditText("1");
        EXPECT_EQ(usable(form), "rbSelect NewPass AgainPass rbDone");
        // One of the two passwords is missing, so the manager stays open and the entry is emptied.
        form.fieldNamed(u"NewPass")->SetEditText("sesame");
        press(manager, "Close");
        EXPECT_TRUE(manager.isVisible() && form.fieldNamed(u"NewPass")->GetEditText().isEmpty()) << "typed again";
        inDialog([](QWidget& group) {
            const auto& table = *group.findChild<QTableWidget*>();
            QStringList shown;
            // The table shows the label as a person would read it, with the colour by its name and
            // Yes or No for visible, read-only and required.
            for (int column = 0; column < table.columnCount(); ++column) shown += table.item(0, column)->text();
            EXPECT_EQ(shown.join('|').toStdString(), "LabeledForm|pdeName|Clients|clRed|Yes|No|No");
            EXPECT_EQ(table.rowCount(), 1);
            EXPECT_EQ(group.findChild<QLabel*>("lblTitle")->text(), "1 label in group");
            press(group, "Close");
        });
        press(manager, "Show Group");
        manager.close();
    });
    CustomizeLabels(nullptr);
    stop("1");
    EXPECT_TRUE(LabelList().StaysForTesting);
    EXPECT_EQ(LabelList().GroupName(), "Sales");
    fieldSession().userID = "demo";
    for (const char* own : {"Own", ""}) {
        // The user's profile names the group to return to, first "Own" and then none at all.
        db1.Execute(QString("UPDATE CFG_UserProfile SET LabelGroup = %1 WHERE User_ID = 'demo'").arg(NULLorQuotedStr(own)));
        stop("0");
        EXPECT_FALSE(LabelList().StaysForTesting);
        EXPECT_EQ(LabelList().GroupName(), own) << "the user's own again";
    }
    fieldSession() = {};
    EXPECT_EQ(LabelList().InstanceLabel("LabeledForm", "pdeName")->caption, "Client");
    // Two rows exist for the name, one in each group. Deleting Sales leaves the default one, so
    // one row is found; deleting DEFAULT leaves none. DEFAULT is still offered in the list when no
    // group is left beside it.
    for (const char* group : {"Sales", "DEFAULT"}) {
        LabelList().SetGroupName(group);
        inDialog([=](QWidget& manager) {
            auto& form = dynamic_cast<FormFields&>(manager);
            form.fieldNamed(u"rbDelete")->SetEditText("1");
            auto& groups = dynamic_cast<TQORCombo&>(*form.fieldNamed(u"pdcbDeleteGroup"));
            EXPECT_EQ(groups.Items().join(' '), *group == 'S' ? "DEFAULT Sales" : "DEFAULT");
            groups.SetEditText(group);
            press(manager, "Close");
        });
        CustomizeLabels(nullptr);
        EXPECT_EQ(db1.Query("SELECT * FROM QORScreenLabels WHERE FieldName = 'pdeName'").rowCount(), *group == 'S');
        EXPECT_EQ(LabelList().GroupName(), "");
    }
    EXPECT_FALSE(LabelList().InstanceLabel("LabeledForm", "pdeName"));
}

} // namespace

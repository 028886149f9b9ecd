/*
 * Exercises the fields of a form, and then the form around them, as someone at the keyboard meets
 * them. A value is loaded as it is stored, typed over with key events, left or taken back with
 * Esc, and then read as shown text and as SQL text. The small Form class joins a window with the
 * set of fields, and typed() moves the focus into a field and hands back the widget that got it.
 * Messages are collected by Heard, and processEvents() lets pending work, such as a refusal after
 * a change of focus, take place before the checks. The session that fieldSession() returns is
 * shared by the tests, so those that switch its flags put them back.
 */
#include "controls/captions/spoken_names.h"
#include "controls/colours.h"
#include "controls/fields/check_box.h"
#include "controls/fields/check_list.h"
#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/date_range.h"
#include "controls/fields/date_time.h"
#include "controls/fields/field_button.h"
#include "controls/fields/key_edit.h"
#include "controls/fields/label.h"
#include "controls/fields/link_edit.h"
#include "controls/fields/masked_line_edit.h"
#include "controls/fields/memo.h"
#include "controls/fields/number_edit.h"
#include "controls/fields/phone_edit.h"
#include "controls/fields/spelling.h"
#include "controls/fields/text_edit.h"
#include "controls/form/form_fields.h"
#include "controls/form/form_part.h"
#include "controls/form/their_changes.h"
#include "controls/house_style.h"
#include "controls/session.h"
#include "controls/widgets/hover_label.h"
#include "controls/widgets/status_bar.h"
#include "core/dates.h"
#include "platform/rich_text/page_edit.h"
#include "support/files.h"
#include "support/heard.h"
#include "support/own_programs.h"
#include "support/row_menu.h"

#include <QAbstractItemView>
#include <QAccessible>
#include <QApplication>
#include <QClipboard>
#include <QComboBox>
#include <QContextMenuEvent>
#include <QDesktopServices>
#include <QDragEnterEvent>
#include <QGroupBox>
#include <QLabel>
#include <QLineEdit>
#include <QMimeData>
#include <QPlainTextEdit>
#include <QRadioButton>
#include <QSignalSpy>
#include <QTabBar>
#include <QTemporaryDir>
#include <QTest>
#include <QTimer>
#include <QToolButton>
#include <QToolTip>
#include <gtest/gtest.h>

namespace {

// QWidget is the first base and so is complete when FormFields receives this. The order of the
// bases must stay as it is.
struct Form : QWidget, FormFields {
    Form() : FormFields(this) {}
    // Called after the fields are declared, as arrange() places what is there. The window has to
    // be shown and active, and the events handled, before a field can hold the keyboard focus.
    void open() {
        arrange();
        resize(700, 500);
        show();
        activateWindow();
        QApplication::processEvents();
    }
};

// Returns the widget that really took the focus, which for a field of two halves is one of its
// edits. After a Tab the result is out of date, so loops that type Tab ask for the focus widget
// again.
QWidget* typed(TQORPanel& field) {
    field.FocusEdit();
    return QApplication::focusWidget();
}

TEST(Fields, show_and_write_what_was_loaded) {
    Form form;
    TQORxEdit& text = form.field<TQORxEdit>("text", "Text");
    TQORxEdit& number = form.field<TQORxEdit>("number", "Number").numeric();
    TQORCombo& combo = form.field<TQORCombo>("combo", "Combo").items({"TX - Texas", "OH - Ohio"});
    TQORCheckbox& check = form.field<TQORCheckbox>("check", "Check");
    TQORRadioButton& weekly = form.field<TQORRadioButton>("weekly", "Weekly").selects(2);
    TQORNumEdit& money = form.field<TQORNumEdit>("money", "Money").money();
    TQORNumEdit& noMoney = form.field<TQORNumEdit>("noMoney", "Money").money().nullable();
    TQORNumEdit& tenths = form.field<TQORNumEdit>("tenths", "Tenths").decimals(1);
    TQORxDate& date = form.field<TQORxDate>("date", "Date");
    TQORDateTime& dateTime = form.field<TQORDateTime>("dateTime", "Date and time");
    TQORxMemo& memo = form.field<TQORxMemo>("memo", "Memo");
    TQORxPhone& phone = form.field<TQORxPhone>("phone", "Phone");
    TQORxSSN& ssn = form.field<TQORxSSN>("ssn", "SSN");
    TQORMaskEdit& month = form.field<TQORMaskEdit>("month", "Month");
    // The mask shows four digits, but SQL gets the year in full. Years up to 50 belong to this
    // century and later ones to the last: 1250 becomes 122050 and 1251 becomes 121951.
    month.SetMaskType(TQORMaskEdit::MonthYear);
    TQORMaskEdit& time = form.field<TQORMaskEdit>("time", "Time").mask(TQORMaskEdit::TimeField);
    TQORLinkEdit& mail = form.field<TQORLinkEdit>("mail", "Mail").mail();

    // What is loaded, what is shown for it and what a save would write are three different texts.
    // A combo loads the code OH, shows it with its name and writes the code; a radio button that
    // selects 2 shows 1 when it is chosen and writes 2. Empty text is NULL, while an empty check
    // box is 0.
    const struct {
        TQORPanel& field;
        const char *loaded, *shown, *sql;
    } cases[] = {
        {text, "O'Neil ", "O'Neil", "'O''Neil'"},
        {text, "", "", "NULL"},
        {number, "12", "12", "12"},
        {combo, "OH", "OH - Ohio", "'OH'"},
        {combo, "ZZ", "ZZ", "'ZZ'"}, // no longer offered, but not lost
        {combo, "", "", "NULL"},
        {check, "1", "1", "1"},
        {check, "", "0", "0"},
        {weekly, "2", "1", "2"},
        {money, "1234.5", "$1,234.50", "1234.5"},
        {money, "-3", "($3.00)", "-3"},
        {money, "12345678901.55", "$12,345,678,901.55", "12345678901.55"},
        {money, "1.005", "$1.01", "1.005"}, // shown rounded, kept as it is
        {noMoney, "0", "$0.00", "NULL"},
        {tenths, "2.25", "2.3", "2.25"},
        {date, "013115", "01/31/2015", "'01/31/2015'"},
        {date, "", "", "NULL"},
        {dateTime, "1/31/2024 2:05:00 PM", "01/31/2024 02:05 PM", "'01/31/2024 02:05 PM'"},
        {dateTime, "", "", "NULL"},
        {memo, "It's\r\ntwo", "It's\ntwo", "'It''s\r\ntwo'"},
        {memo, "", "", "NULL"},
        {phone, "5550142111", "5550142111", "'5550142111'"},
        {ssn, "123-45-6789", "123456789", "'123456789'"},
        {month, "1249", "1249", "'122049'"},
        {month, "1250", "1250", "'122050'"},
        {month, "1251", "1251", "'121951'"},
        {time, "8:30 AM", "0830AM", "'0830AM'"},
        {mail, "a@b.com", "a@b.com", "'a@b.com'"},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.field.objectName().toStdString() + " " + one.loaded);
        one.field.Load(QString::fromUtf8(one.loaded));
        EXPECT_EQ(one.field.GetEditText(), QString::fromUtf8(one.shown));
        EXPECT_EQ(one.field.GetSQLText(), QString::fromUtf8(one.sql));
        // Loading is no change, not even where the shown text differs from the loaded one, as for
        // a rounded amount. Otherwise opening a record would already ask for a save.
        EXPECT_FALSE(one.field.GetDataValueChanged());
    }
    // The line shows brackets and a hyphen, while GetEditText() gives bare digits. The number is
    // still there from the table.
    EXPECT_EQ(phone.findChild<QLineEdit*>()->text(), "(555) 014-2111");
}

// Whatever its kind, a save relies on it.
TEST(Fields, know_what_is_typed_proposed_and_stored_meanwhile) {
    Form form;
    // The last column is the value as a parameter: without outer quotes but with inner ones
    // doubled, a code instead of the whole entry, an amount without its sign. A time alone is sent
    // with the day 01/01/1900.
    const struct {
        TQORPanel& field;
        const char *loaded, *typed, *theirs, *parameter; // as it is shown; what a procedure gets of what was typed
    } cases[] = {
        {form.field<TQORxEdit>("text", "Text"), "Ann", "O'Hara", "Bob", "O''Hara"},
        {form.field<TQORxEdit>("number", "Number").numeric(), "1", "2", "3", "2"},
        {form.field<TQORCombo>("combo", "Combo").items({"A - Ash", "B - Beech", "C - Cedar"}), "A - Ash", "B - Beech", "C - Cedar", "B"},
        {form.field<TQORNumEdit>("money", "Money").money(), "$1.00", "$2.50", "$3.00", "2.5"},
        {form.field<TQORxDate>("date", "Date"), "01/05/2026", "01/06/2026", "01/07/2026", "01/06/2026"},
        {form.field<TQORDateTime>("time", "Time"), "01/05/2026 08:00 AM", "01/05/2026 09:00 AM", "01/05/2026 10:00 AM",
         "01/05/2026 09:00 AM"},
        {form.field<TQORDateTime>("from", "From").timeOnly(), "08:00 AM", "09:00 AM", "10:00 AM", "01/01/1900 09:00 AM"},
        {form.field<TQORxMemo>("memo", "Memo"), "one", "two", "three", "two"},
        {form.field<TQORxPhone>("phone", "Phone"), "5550142000", "5550142111", "5550142222", "5550142111"},
        {form.field<TQORCheckbox>("check", "Check"), "0", "1", "0", "1"}};
    form.open();
    for (const auto& [field, loaded, typed, theirs, parameter] : cases) {
        SCOPED_TRACE(field.objectName().toStdString());
        // Emptying a field is a person's act even though nothing is left in it, so it must not
        // count as a proposal.
        field.Load(typed);
        field.Clear();
        EXPECT_FALSE(field.IsProposal()) << "who has emptied it would lose that";
        // The spy is made after the first Load and Clear, so what it counts comes from the next
        // Load, which must be silent, and then from SetEditText, which must not.
        QSignalSpy changes(&field, &TQORPanel::changed);
        field.Load(loaded);
        EXPECT_EQ(field.GetEditText(), loaded);
        EXPECT_TRUE(changes.isEmpty());
        field.SetEditText(typed);
        EXPECT_FALSE(changes.isEmpty());
        EXPECT_TRUE(field.CheckChange() && !field.IsProposal());
        EXPECT_EQ(field.GetParamSQLText(), parameter);
        // Exchanges the stored value underneath while the typed text stays in view. The change is
        // then measured against the new value: it goes on as long as the two differ, and ends as
        // soon as the stored one equals what is typed.
        field.LoadBeneath(theirs);
        EXPECT_EQ(field.GetEditText(), typed) << "stays";
        EXPECT_TRUE(field.CheckChange());
        field.LoadBeneath(typed);
        EXPECT_FALSE(field.CheckChange()) << "somebody else has typed the same";
        field.Load(loaded);
        // A proposal is a change as well, but one that is marked as not typed. Setting the text
        // back to the loaded value ends both the change and the mark.
        field.Propose(typed);
        EXPECT_TRUE(field.CheckChange() && field.IsProposal());
        field.SetEditText(loaded);
        EXPECT_FALSE(field.CheckChange() || field.IsProposal());
        field.SetEditText(typed);
        field.ClearChange();
        EXPECT_FALSE(field.CheckChange()) << "it was saved";
        // The flag set by hand and the comparison with the stored value are separate.
        // GetDataValueChanged() reports the flag, CheckChange() doesn't.
        field.SetDataValueChanged(true);
        EXPECT_TRUE(field.GetDataValueChanged() && !field.CheckChange()) << "the screen says so";
        field.SetDataValueChanged(false);
        for (const bool frozen : {true, false}) {
            field.SetFrozen(frozen);
            EXPECT_EQ(field.IsReadOnly(), frozen);
        }
        // Frozen and read-only are two reasons for the same effect. Lifting one must leave the
        // other in force, so the field stays read-only until SetIsReadOnly(false).
        field.SetIsReadOnly(true);
        field.SetFrozen(false);
        EXPECT_TRUE(field.IsReadOnly()) << "for another reason";
        field.SetIsReadOnly(false);
    }
}

TEST(Fields, typing_changes_and_escape_brings_back) {
    Form form;
    TQORxEdit& text = form.field<TQORxEdit>("text", "Text");
    TQORCombo& combo = form.field<TQORCombo>("combo", "Combo").items({"TX - Texas", "IA - Ottumwa", "OH - Ohio"});
    TQORNumEdit& money = form.field<TQORNumEdit>("money", "Money").money();
    TQORNumEdit& whole = form.field<TQORNumEdit>("whole", "Whole").whole();
    TQORxDate& date = form.field<TQORxDate>("date", "Date");
    TQORDateTime& dateTime = form.field<TQORDateTime>("dateTime", "Date and time");
    TQORxPhone& phone = form.field<TQORxPhone>("phone", "Phone");
    TQORLinkEdit& web = form.field<TQORLinkEdit>("web", "Web");
    TQORLinkEdit& mail = form.field<TQORLinkEdit>("mail", "Mail").mail();
    TQORMaskEdit& time = form.field<TQORMaskEdit>("time", "Time").mask(TQORMaskEdit::TimeField);
    form.open();

    // Letters in an amount are dropped, and so is a second point: "1.2.3" is 1.23. A comma before
    // one digit is a decimal point, while before three digits it groups thousands, so "7,5" is 7.5
    // and "1,234" is 1234. "O" picks OH by its code, though Ottumwa stands earlier in the list.
    const struct {
        TQORPanel& field;
        const char *loaded, *keys, *shown, *sql;
    } cases[] = {
        {text, "abc", "xyz", "xyz", "'xyz'"},
        {combo, "TX", "O", "OH - Ohio", "'OH'"}, // codes come before names
        {money, "5", "12.505", "$12.51", "12.51"},
        {money, "5", "a1b2", "$12.00", "12"},
        {money, "5", "1.2.3", "$1.23", "1.23"},
        {money, "5", "7,5", "$7.50", "7.5"}, // the key beside the point
        {money, "5", ",5", "$0.50", "0.5"},
        {money, "5", "1,234", "$1,234.00", "1234"},
        {whole, "0", "21474836478", "2147483647", "2147483647"}, // one digit too many is refused
        {whole, "0", "1.5", "2", "2"},
        {date, "12/31/2026", "01312005", "01/31/2005", "'01/31/2005'"},
        {date, "", "1/5/2004", "01/05/2004", "'01/05/2004'"},
        {date, "12/31/2026", "March 4, 2026", "03/04/2026", "'03/04/2026'"},
        {dateTime, "12/31/2026 8:00 AM", "01312005\t230p", "01/31/2005 02:30 PM", "'01/31/2005 02:30 PM'"},
        {phone, "", "5550142000", "5550142000", "'5550142000'"},
        {web, "", "example.com", "http://example.com", "'http://example.com'"},
        {web, "", "http://example.com", "http://example.com", "'http://example.com'"},
        {web, "", "HTTPS://example.com", "HTTPS://example.com", "'HTTPS://example.com'"},
        {mail, "", "ann@example.com", "ann@example.com", "'ann@example.com'"},
        {time, "130PM", "2:45a", "0245AM", "'0245AM'"}, // "245A" would come back as 24:5
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.field.objectName().toStdString() + " " + one.keys);
        one.field.Load(one.loaded);
        QSignalSpy changes(&one.field, &TQORPanel::changed);
        QWidget* edit = typed(one.field);
        // Selects the old text so that the first key replaces it. A combo's focus widget is no
        // line edit and goes without.
        if (auto* line = qobject_cast<QLineEdit*>(edit)) line->selectAll();
        for (const char* key = one.keys; *key; ++key) {
            // A Tab in the keys leads from the day to the time of the same field. That is why each
            // key goes to the current focus widget and not to the edit found at the start.
            if (*key == '\t')
                QTest::keyClick(QApplication::focusWidget(), Qt::Key_Tab);
            else
                QTest::keyClick(QApplication::focusWidget(), *key);
        }
        // Checked before Return: the field must know of the change while the entry is still
        // unfinished. Return then brings the text into its usual form, and Esc must still find the
        // loaded value after that.
        EXPECT_TRUE(one.field.GetDataValueChanged() && !changes.isEmpty());
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
        EXPECT_EQ(one.field.GetEditText(), one.shown);
        EXPECT_EQ(one.field.GetSQLText(), one.sql);
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Escape);
        EXPECT_FALSE(one.field.GetDataValueChanged());
        QTest::keyClick(QApplication::focusWidget(), '1', Qt::AltModifier); // a missed shortcut isn't typing
        EXPECT_FALSE(one.field.GetDataValueChanged());
    }
}

// An end before the start is corrected rather than kept, and someone has to see the correction
// before it is saved.
TEST(Fields, a_save_waits_when_a_range_was_corrected) {
    Heard heard;
    Form form;
    TDateRange& range = form.widget("range", new TDateRange);
    form.field<TQORxEdit>("next", "Next");
    form.open();
    range.SetRange({2026, 1, 2}, {2026, 1, 3});
    range.findChildren<TQORxDate*>().last()->FocusEdit();
    QWidget* end = QApplication::focusWidget();
    // Esc during the entry restores January 3. The same wrong end is then typed again and left,
    // this time to be corrected.
    QTest::keyClicks(end, "01012026");
    QTest::keyClick(end, Qt::Key_Escape);
    EXPECT_EQ(range.GetEndDate(), QDate(2026, 1, 3));
    QTest::keyClicks(end, "01012026");
    form.fieldNamed(u"next")->FocusEdit();
    // The focus has moved, but the correction is still pending, so a save has to wait. Once the
    // events are handled, the end has been raised from January 1 to the start, January 2, one
    // message was given, and the form is valid again.
    EXPECT_TRUE(form.InvalidField());
    QApplication::processEvents();
    EXPECT_FALSE(form.InvalidField());
    EXPECT_EQ(range.GetEndDate(), QDate(2026, 1, 2));
    EXPECT_EQ(heard.texts.size(), 1);
}

TEST(Fields, wrong_input_is_refused_at_the_field) {
    Heard heard;
    Form form;
    TQORxDate& date = form.field<TQORxDate>("date", "Date");
    TQORxDate& empty = form.field<TQORxDate>("empty", "Empty");
    TQORxPhone& phone = form.field<TQORxPhone>("phone", "Phone");
    TQORLinkEdit& mail = form.field<TQORLinkEdit>("mail", "Mail").mail();
    TQORMaskEdit& day = form.field<TQORMaskEdit>("day", "Day").mask(TQORMaskEdit::MonthDayYear);
    TQORMaskEdit& time = form.field<TQORMaskEdit>("time", "Time").mask(TQORMaskEdit::TimeField);
    TQORMaskEdit& month = form.field<TQORMaskEdit>("month", "Month").monthYear();
    TDateRange& range = form.widget("range", new TDateRange);
    form.field<TQORxEdit>("next", "Next");
    form.open();
    date.Load("12/31/2026");
    range.SetRange({2026, 1, 2}, {2026, 1, 3});

    // The last column is what stays in the field after the refusal. A date field returns to its
    // last valid day, or to nothing if it had none. Phone, mail and masked fields keep the wrong
    // text.
    const struct {
        TQORPanel& field;
        const char *keys, *message, *left;
    } cases[] = {
        {date, "12311899", "Invalid Date", "12/31/2026"}, // the last valid one comes back
        {empty, "13452026", "Invalid Date", ""},
        {phone, "555014", "Invalid phone number", "555014"},
        {phone, "+49 30 1234567", "Invalid phone number", "+49 30 1234567"}, // not (493) 012-3456
        {mail, "nobody", "Invalid email address", "nobody"},
        {day, "02302026", "Invalid Date", "02302026"},
        {time, "99", "Invalid Time", "99"},
        {month, "1326", "The month / year entered is invalid", "1326"},
        {*range.findChild<TQORxDate*>(), "13452026", "Invalid Date", "01/02/2026"},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.keys);
        heard.texts.clear();
        auto* line = qobject_cast<QLineEdit*>(typed(one.field));
        line->selectAll();
        QTest::keyClicks(line, one.keys);
        // The first way to be refused: the form is asked while the focus is still in the field.
        // That may speak already, so the messages are cleared before the second way, leaving the
        // field, is counted.
        EXPECT_TRUE(form.InvalidField()); // a save that comes before the focus goes
        line->selectAll();
        QTest::keyClicks(line, one.keys);
        heard.texts.clear();
        form.fieldNamed(u"next")->FocusEdit();
        QApplication::processEvents();
        // Stops the test here on a wrong count, as the next line reads the first message.
        ASSERT_EQ(heard.texts.size(), 1);
        EXPECT_TRUE(heard.texts[0].startsWith(one.message)) << heard.texts[0].toStdString();
        EXPECT_EQ(one.field.GetEditText(), one.left);
        // The focus has to be back in the edit it left, so that the wrong entry can be replaced at
        // once.
        EXPECT_EQ(QApplication::focusWidget(), line);
        if (&one.field != &mail) { // whoever types on after the message begins anew
            QTest::keyClicks(line, "12");
            EXPECT_TRUE(line->text().contains("12") && !line->text().contains('5')) << line->text().toStdString();
        }
        // Empties the field so that a wrong entry doesn't hold the focus again in the next case.
        one.field.Clear();
    }
}

TEST(Fields, know_which_numbers_there_are) {
    Form form;
    TQORxPhone& phone = form.field<TQORxPhone>("phone", "Phone");
    TQORxSSN& ssn = form.field<TQORxSSN>("ssn", "SSN");
    TQORMaskEdit& birthday = form.field<TQORMaskEdit>("birthday", "Birthday").mask(TQORMaskEdit::MonthDay);
    // Whether a number is valid depends on what was on file. With a foreign number loaded, another
    // foreign one passes; over a domestic one the same kind is refused. A birthday has no year, so
    // February 29 is valid and February 30 isn't.
    const struct {
        TQORMaskEdit& field;
        const char *onFile, *typed;
        bool isValid;
    } cases[] = {{phone, "+49 30 1234567", "+49 30 7654321", true}, // one on file may be corrected
                 {phone, "5550142111", "+49 30 1234567", false},
                 {phone, "5550142111", "(555) 014-2111 ext. 12", true},
                 {ssn, "", "12345678", false},
                 {ssn, "", "123-45-6789", true},
                 {birthday, "", "0229", true},
                 {birthday, "", "0230", false}};
    for (const auto& [field, onFile, typed, isValid] : cases) {
        field.Load(onFile);
        field.SetEditText(typed);
        EXPECT_EQ(field.ValidDataValue(), isValid) << typed;
    }
}

// People type "9/2019" as readily as "092019"; one that nobody touched stays as it was stored.
TEST(Fields, a_month_is_typed_with_one_digit_or_two) {
    Form form;
    TQORMaskEdit& month = form.field<TQORMaskEdit>("month", "Month").monthYear();
    form.field<TQORxEdit>("next", "Next");
    form.open();
    // Each round starts from the stored four digits. A typed month gets two digits and its year
    // four, so "9/19" becomes 092019. With no keys the field is merely entered and left, and must
    // keep 1249 instead of being rewritten in the longer form.
    for (const auto& [keys, stored] : {std::pair{"9/2019", "092019"}, {"092019", "092019"}, {"9/19", "092019"}, {"", "1249"}}) {
        month.Load("1249");
        month.FocusEdit();
        QTest::keyClicks(typed(month), keys);
        form.fieldNamed(u"next")->FocusEdit();
        QApplication::processEvents();
        EXPECT_EQ(month.GetEditText(), stored) << keys;
    }
}

TEST(Fields, the_wrong_half_of_a_date_and_time_is_typed_anew) {
    Heard heard;
    Form form;
    TQORDateTime& start = form.field<TQORDateTime>("start", "Start");
    form.field<TQORxEdit>("next", "Next");
    form.open();
    // Puts the focus elsewhere first, so that entering a half below is a real change of focus.
    form.fieldNamed(u"next")->FocusEdit();
    start.Load("12/31/2026 8:00 AM");
    // Index 0 is the day and index 1 the time.
    const auto half = [&](int index) { return start.findChildren<QLineEdit*>().at(index); };
    // The second case builds on the first: the day is January 11 by then, and just the time is
    // wrong. The half that was right must survive the correction of the other.
    const struct {
        int half;
        const char *wrong, *message, *right, *shown;
    } cases[] = {{0, "02302027", "Invalid Date", "01112027", "01/11/2027 08:00 AM"},
                 {1, "2599", "Invalid Time", "930a", "01/11/2027 09:30 AM"}};
    for (const auto& one : cases) {
        SCOPED_TRACE(one.message);
        heard.texts.clear();
        half(one.half)->setFocus();
        QTest::keyClicks(half(one.half), one.wrong);
        form.fieldNamed(u"next")->FocusEdit();
        QApplication::processEvents();
        EXPECT_EQ(heard.texts, QStringList(one.message));
        ASSERT_EQ(QApplication::focusWidget(), half(one.half));
        // The wrong text isn't selected or deleted by the test. The first key has to replace it,
        // which shows that the field has marked it.
        QTest::keyClicks(half(one.half), one.right);
        form.fieldNamed(u"next")->FocusEdit();
        QApplication::processEvents();
        EXPECT_EQ(start.GetEditText(), one.shown);
        EXPECT_EQ(half(0)->text() + ' ' + half(1)->text(), one.shown) << "in their usual form";
    }
    // Now nothing is stored in either half. A wrong time must be refused all the same and not be
    // dropped because its day is missing, and Esc leads back to the empty half.
    start.Load({});
    heard.texts.clear();
    half(1)->setFocus();
    QTest::keyClicks(half(1), "2599");
    form.fieldNamed(u"next")->FocusEdit();
    QApplication::processEvents();
    EXPECT_EQ(heard.texts, QStringList("Invalid Time")) << "also where there was none";
    EXPECT_EQ(QApplication::focusWidget(), half(1));
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Escape);
    EXPECT_EQ(half(1)->text(), "");
    half(0)->setFocus();
    QTest::keyClicks(half(0), "02302027");
    form.fieldNamed(u"next")->FocusEdit();
    QApplication::processEvents();
    EXPECT_EQ(heard.texts.last(), "Invalid Date");
}

// With a right click. What can't be done just now is grey.
TEST(Fields, have_a_menu_for_their_text) {
    Heard heard;
    Form form;
    TQORxEdit& line = form.field<TQORxEdit>("line", "Line");
    TQORxMemo& memo = form.field<TQORxMemo>("memo", "Memo");
    TQORxPhone& phone = form.field<TQORxPhone>("phone", "Phone");
    form.open();
    // Joins the entries that can be used just now into one text. The menu is closed from within
    // the callback, after it has been read.
    const auto offered = [](const TQORPanel& field) {
        QStringList commands;
        InMenuOf(*field.edit(), "", [&](QMenu& menu, const QAction*) {
            for (const QAction* action : menu.actions())
                if (action->isEnabled() && !action->isSeparator()) commands += action->text();
            menu.close();
        });
        return commands.join(", ").toStdString();
    };
    // The list's type is written out because pointers to different classes don't agree on one by
    // themselves.
    for (TQORPanel* field : std::initializer_list<TQORPanel*>{&line, &memo, &phone}) {
        const bool dials = field == &phone;
        const char* remove = dials ? "Clear" : "Delete";
        const std::string name = field->objectName().toStdString(), all = dials ? ", Select All, Dial" : ", Select All";
        const QString number = "5550142111";
        // Strips what isn't a digit, so that a number copied with brackets and hyphen compares
        // equal to the bare one.
        const auto clipboard = [] { return QApplication::clipboard()->text().remove(QRegularExpression("\\D")); };
        QApplication::clipboard()->clear();
        field->Load(number);
        field->FocusEdit();
        Choose(*field->edit(), "Select All");
        EXPECT_EQ(offered(*field), (dials ? "Cut, Copy, Clear" : "Cut, Copy, Delete") + all) << name;
        Choose(*field->edit(), "Copy");
        // Field and clipboard are compared as one text. After Copy the number is in both, so it
        // appears twice; after Cut it appears once, and the menu that follows shows that the field
        // is empty.
        EXPECT_EQ(field->GetEditText() + clipboard(), number + number) << name;
        QApplication::clipboard()->clear();
        Choose(*field->edit(), "Cut");
        EXPECT_EQ(field->GetEditText() + clipboard(), number) << name;
        // An emptied field offers Paste, since the clipboard is full. The phone field also keeps
        // Clear and Select All, but without a number Dial is grey.
        EXPECT_EQ(offered(*field), dials ? "Paste, Clear, Select All" : "Paste") << name;
        Choose(*field->edit(), "Paste");
        EXPECT_EQ(field->GetEditText(), number) << name;
        Choose(*field->edit(), "Select All");
        Choose(*field->edit(), remove);
        EXPECT_EQ(field->GetEditText(), "") << name;
        field->Load(number);
        field->SetIsReadOnly(true);
        EXPECT_TRUE(field->edit()->isEnabled()) << "a long one is read to its end";
        Choose(*field->edit(), "Select All");
        EXPECT_EQ(offered(*field), "Copy" + all) << name;
    }
    // The memo is still read-only from the loop, so spelling must not be offered though it is
    // switched on. Below it may be edited again.
    fieldSession().checksSpelling = true;
    EXPECT_EQ(offered(memo), "Copy, Select All");
    // The page is no panel and has no command here, so its check is started directly. With the two
    // fields that makes three checks, and each must end with its own message.
    PageEdit page(&form);
    for (TQORPanel* field : std::initializer_list<TQORPanel*>{&line, &memo}) {
        field->SetIsReadOnly(false);
        field->Load("A good day");
        Choose(*field->edit(), "Check Spelling");
    }
    page.setPlainText("A good day");
    checkSpelling(&page);
    EXPECT_EQ(heard.texts.join('\n').count("Spell Check Complete\n\n0 words changed"), 3);
    fieldSession().checksSpelling = false;
}

TEST(Fields, a_day_and_its_time_have_menus_of_their_own) {
    Form form;
    TQORDateTime& start = form.field<TQORDateTime>("start", "Start");
    form.open();
    fieldSession().setTimePresets("7:30 AM,9:00 AM");
    const QString today = DateText(QDate::currentDate());
    // The rows continue from one another. A time picked in an empty field brings today with it,
    // Tomorrow keeps the time that is there, and Clear on the time empties the day as well.
    const struct {
        int half;
        const char* command;
        QString shown;
    } cases[] = {{1, "9:00 AM", today + " 09:00 AM"},
                 {0, "Tomorrow", DateText(QDate::currentDate().addDays(1)) + " 09:00 AM"},
                 {1, "7:30 AM", DateText(QDate::currentDate().addDays(1)) + " 07:30 AM"},
                 {1, "Clear", ""}};
    for (const auto& [half, command, shown] : cases) {
        QLineEdit* edit = start.findChildren<QLineEdit*>().at(half);
        edit->setFocus(Qt::MouseFocusReason);
        Choose(*edit, command);
        EXPECT_EQ(start.GetEditText(), shown) << command;
    }
    Choose(*start.findChildren<QLineEdit*>().at(1), "Now");
    EXPECT_TRUE(start.time().isValid());
    start.SetIsReadOnly(true);
    for (QLineEdit* edit : start.findChildren<QLineEdit*>()) EXPECT_FALSE(edit->isEnabled() || Offers(*edit, "Clear"));
    start.SetIsReadOnly(false);
    start.SetEnableDateField(false);
    // Switching read-only back and forth must not wake the day half, which was disabled on its own
    // account. The time half follows read-only each time.
    for (const bool readOnly : {true, false, true}) {
        EXPECT_FALSE(start.findChildren<QLineEdit*>()[0]->isEnabled()) << "only its time is asked for";
        start.SetIsReadOnly(readOnly);
        EXPECT_NE(start.findChildren<QLineEdit*>()[1]->isEnabled(), readOnly);
    }
}

TEST(Fields, a_day_without_a_time_is_not_shown_as_if_it_were_stored) {
    Form form;
    TQORDateTime& start = form.field<TQORDateTime>("start", "Start");
    form.field<TQORxEdit>("next", "Next");
    form.open();
    // After the first Tab the focus is in the time half: the day is still shown, but SQL already
    // gets NULL because half a value can't be stored. The second Tab leaves the field, and the
    // lone day is dropped from view, too.
    QTest::keyClicks(typed(start), "01312027");
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Tab);
    EXPECT_EQ(start.GetEditText(), "01/31/2027") << "its time is still to come";
    EXPECT_EQ(start.GetSQLText(), "NULL");
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Tab);
    EXPECT_EQ(start.GetEditText(), "");
    EXPECT_EQ(start.GetSQLText(), "NULL");
    start.Load("12/31/2026 8:00 AM");
    // The opposite half: Delete removes the day and leaves 8:00 AM alone, which must also be
    // written as NULL.
    QTest::keyClick(typed(start), Qt::Key_Delete);
    form.fieldNamed(u"next")->FocusEdit();
    QApplication::processEvents();
    EXPECT_EQ(start.GetSQLText(), "NULL") << "nor is a time without its day";
    // In a required field the lone day stays in view, since the person will be sent back to
    // complete it.
    start.SetRequired(true);
    start.Load({});
    QTest::keyClicks(typed(start), "01312027");
    form.fieldNamed(u"next")->FocusEdit();
    QApplication::processEvents();
    EXPECT_EQ(start.GetEditText(), "01/31/2027") << "its time will be asked for";
}

TEST(Fields, a_day_without_its_year_in_an_empty_field_is_the_nearest_of_what_has_happened) {
    Form form;
    TQORxDate& end = form.field<TQORxDate>("end", "End Actual Date");
    form.field<TQORxEdit>("next", "Next");
    form.open();
    // Typed as month and day alone, each must come back as the very day it was made from. On
    // January 10 the day 60 days back is November 11 of the year before; read with the current
    // year it would be ten months ahead.
    for (const int days : {-60, -2, 0, 60}) { // one of them crosses the year when it matters
        const QDate day = QDate::currentDate().addDays(days);
        end.Load({});
        end.FocusEdit();
        QTest::keyClicks(typed(end), day.toString("MMdd"));
        EXPECT_EQ(end.GetEditText(), DateText(day)) << "for whoever reads it meanwhile";
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Tab);
        EXPECT_EQ(end.GetDate(), day);
    }
    TDateRange& range = form.widget("range", new TDateRange);
    const QDate today = QDate::currentDate();
    range.show();
    QSignalSpy told(&range, &TDateRange::changed);
    // Both ends of a new range are typed without their years. The report must come once for each
    // end, although eight keys and two changes of focus are involved.
    for (const auto& [edit, days] : {std::pair{0, -70}, {1, -40}}) {
        told.clear();
        range.findChildren<TQORxDate*>().at(edit)->FocusEdit();
        QTest::keyClicks(QApplication::focusWidget(), today.addDays(days).toString("MMdd"));
        form.fieldNamed(u"next")->FocusEdit();
        EXPECT_EQ(told.size(), 1);
    }
    EXPECT_EQ(range.GetStartDate(), today.addDays(-70));
    EXPECT_EQ(range.GetEndDate(), today.addDays(-40));
}

TEST(Fields, a_click_selects_what_is_typed_anew) {
    Form form;
    TQORNumEdit& money = form.field<TQORNumEdit>("money", "Money").money();
    TQORxDate& date = form.field<TQORxDate>("date", "Date");
    TQORDateTime& dateTime = form.field<TQORDateTime>("dateTime", "Date and time");
    TQORxPhone& phone = form.field<TQORxPhone>("phone", "Phone");
    TQORxEdit& key = form.field<TQORxEdit>("key", "Key").length(8);
    TQORxEdit& text = form.field<TQORxEdit>("text", "Text").length(30);
    form.field<TQORxEdit>("next", "Next");
    form.open();
    // Kept in a variable because the table holds a bare pointer into it. A temporary would be gone
    // before the loop reads the text.
    const QByteArray fourthOfJuly = "07/04/" + QByteArray::number(QDate::currentDate().year());
    // These fields are usually typed anew and not corrected, so a click must select their whole
    // content. A leading +1 is dropped from a phone number, and a day without its year over a
    // loaded one gets the current year.
    const struct {
        TQORPanel& field;
        const char *loaded, *keys, *shown;
    } cases[] = {{money, "0", "25", "$25.00"},
                 {date, "12/31/2026", "01052027", "01/05/2027"},
                 {date, "12/31/2026", "7/4", fourthOfJuly.data()},
                 {dateTime, "12/31/2026 8:00 AM", "01052027", "01/05/2027 08:00 AM"},
                 {phone, "5550142000", "5550142111", "5550142111"},
                 {phone, "5550142000", "+1 555 014 2111", "5550142111"},
                 {key, "00000004", "00000012", "00000012"}};
    for (const bool isThere : {false, true}) // Tab has brought him already
        for (const auto& one : cases) {
            SCOPED_TRACE(one.field.objectName().toStdString());
            one.field.Load(one.loaded);
            (isThere ? one.field : *form.fieldNamed(u"next")).FocusEdit();
            auto* line = one.field.findChild<QLineEdit*>();
            // Clicks close to the right edge, where the caret would land behind the text. Without
            // the selection the keys would be added to the old value.
            QTest::mouseClick(line, Qt::LeftButton, {}, QPoint(line->width() - 4, 10));
            QTest::keyClicks(line, one.keys);
            form.fieldNamed(u"next")->FocusEdit();
            EXPECT_EQ(one.field.GetEditText(), one.shown);
        }
    key.Load("00000004");
    // Having typed "1", he clicks and goes on with "5": the field must hold "15". In the second
    // round FocusEdit() selects that text again, so "23" replaces it and the click before the "5"
    // must not select anything.
    for (const char* keys : {"1", "23"}) {
        key.FocusEdit();
        QTest::keyClicks(key.edit(), keys);
        QTest::mouseClick(key.edit(), Qt::LeftButton, {}, QPoint(key.edit()->width() - 4, 10));
        QTest::keyClicks(key.edit(), "5");
        EXPECT_EQ(key.GetEditText(), QLatin1String(keys) + u'5') << "what he has begun himself goes on";
    }
    key.FocusEdit();
    auto* edit = key.findChild<QLineEdit*>();
    // A selection made by dragging is wanted as it is. Letting go of the button must leave the one
    // character selected and not widen it to the whole text.
    QTest::mousePress(edit, Qt::LeftButton, {}, QPoint(10, 10));
    edit->setSelection(0, 1); // as the mouse moves on
    QTest::mouseRelease(edit, Qt::LeftButton, {}, QPoint(20, 10));
    EXPECT_EQ(edit->selectedText().size(), 1);
    // With room for 30 characters the field is treated as text. The click sets the caret at the
    // end, the keys are added there, and Backspace takes off just the last character.
    text.Load("Lake Street");
    auto* line = text.findChild<QLineEdit*>();
    QTest::mouseClick(line, Qt::LeftButton, {}, QPoint(line->width() - 4, 10));
    QTest::keyClicks(line, " 5");
    EXPECT_EQ(text.GetEditText(), "Lake Street 5") << "a longer text is corrected where one clicks";
    QTest::keyClick(line, Qt::Key_Backspace);
    EXPECT_EQ(line->text(), "Lake Street ");
}

TEST(Fields, a_number_that_nobody_can_call_is_not_dialled) {
    Heard heard;
    Form form;
    TQORxPhone& phone = form.field<TQORxPhone>("phone", "Phone");
    form.open();
    // An empty second text means that nothing is said: without a number F3 does nothing at all.
    // The others name their reason, a leading 0 or fewer than ten digits.
    for (const auto& [number, said] :
         {std::pair{"", ""}, {"0551234567", "Area code can not start"}, {"5550142", "cannot be less than 10"}}) {
        heard.texts.clear();
        phone.Load(number);
        QTest::keyClick(typed(phone), Qt::Key_F3);
        EXPECT_EQ(heard.texts.size(), *said ? 1 : 0);
        EXPECT_TRUE(heard.texts.join(' ').contains(said)) << number;
    }
}

TEST(Fields, a_number_stays_within_its_range) {
    Form form;
    TQORNumEdit& percent = form.field<TQORNumEdit>("percent", "Percent").whole().range(0, 100);
    form.open();
    // A value set by the program is brought into the range at once; a typed one once it is
    // finished with Return. The arrows also stop at the edge, so Up at 100 stays 100.
    percent.SetEditText("150");
    EXPECT_EQ(percent.GetValue(), 100);
    QTest::keyClicks(typed(percent), "250");
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
    EXPECT_EQ(percent.GetValue(), 100);
    for (const auto& [key, value] : {std::pair{Qt::Key_Up, 100}, {Qt::Key_Down, 99}, {Qt::Key_Down, 98}, {Qt::Key_Up, 99}}) {
        QTest::keyClick(typed(percent), key);
        EXPECT_EQ(percent.GetValue(), value);
    }
    percent.SetEditText("-1");
    EXPECT_EQ(percent.GetValue(), 0);
    // The limit works otherwise than the range. The value 50 is kept but reported as invalid with
    // a message, and the limit itself is already too large.
    percent.SetColumnLimit(50);
    for (const int value : {49, 50}) {
        percent.SetValue(value);
        EXPECT_EQ(percent.ValidDataValue(), value == 49);
    }
    EXPECT_EQ(percent.InvalidDataMessage(), "50 is too large a number for \"Percent\". It has to be below 50.");

    TQORNumEdit number;
    QTest::keyClick(number.edit(), Qt::Key_Up);
    EXPECT_EQ(number.GetValue(), 0) << "without a range nobody counts";
    const struct {
        TNumberEditType type;
        const char *most, *tooMuch;
    } cases[] = {{ntWord, "65535", "65536"}, {ntInteger, "2147483647", "2147483648"}, {ntInteger, "-2147483648", "-2147483649"}};
    // The largest number of a kind is accepted to its last digit. The one that is greater by one
    // must lose a digit while it is typed, so the line no longer equals the keys.
    for (const auto& one : cases) {
        number.SetEntry(one.type);
        auto* line = qobject_cast<QLineEdit*>(number.edit());
        for (const char* keys : {one.most, one.tooMuch}) {
            line->selectAll();
            QTest::keyClicks(line, keys);
            EXPECT_EQ(line->text() == QLatin1String(keys), keys == one.most) << keys;
        }
    }
}

TEST(Fields, numbers_without_quotes_hold_nothing_but_digits) {
    Form form;
    TQORxEdit& years = form.field<TQORxEdit>("years", "Years").numeric();
    form.open();
    // The value goes into SQL without quotes, so nothing but digits may get in. Of these keys 1, 0
    // and 9 remain, and they make 109.
    QTest::keyClicks(typed(years), "10, Status = 9--");
    EXPECT_EQ(years.GetSQLText(), "109");
}

TEST(Fields, take_a_pasted_value_however_it_is_written) {
    Form form;
    TQORxPhone& phone = form.field<TQORxPhone>("phone", "Phone");
    TQORxDate& date = form.field<TQORxDate>("date", "Date");
    TQORNumEdit& money = form.field<TQORNumEdit>("money", "Money").money();
    TQORNumEdit& whole = form.field<TQORNumEdit>("whole", "Whole").whole();
    TQORxEdit& line = form.field<TQORxEdit>("line", "Line");
    TQORxEdit& years = form.field<TQORxEdit>("years", "Years").numeric();
    form.open();
    // An empty last column means that the paste is refused as a whole. Ends of lines become blanks
    // inside a text and vanish at its end, an extension is left off a phone number, and a time is
    // left off a date.
    const struct {
        TQORPanel& field;
        const char *pasted, *text;
    } cases[] = {{money, "1234.50\n", "1234.50"}, // a cell of a spreadsheet
                 {whole, "12.00", "12"},
                 {line, "two\nlines\n", "two lines"},
                 {years, " 12\n", "12"},
                 {phone, "555-014-2111", "5550142111"},
                 {phone, "+1 (555) 014-2111", "5550142111"},
                 {phone, "555.014.2111 x12", "5550142111"},
                 {phone, "+49 30 1234567", ""}, // it would be another number
                 {date, "1/5/2027", "01/05/2027"},
                 {date, "March 4, 2026", "03/04/2026"},
                 {date, "4 M\u00e4rz 2026", ""},
                 {date, "3/4/2026 5:30 PM", "03/04/2026"}};
    for (const auto& one : cases) {
        one.field.Load("");
        QApplication::clipboard()->setText(one.pasted);
        QTest::keyClick(typed(one.field), Qt::Key_V, Qt::ControlModifier);
        EXPECT_EQ(one.field.GetEditText(), one.text) << one.pasted;
        // A refused paste must leave the field unchanged, not merely empty.
        EXPECT_EQ(one.field.GetDataValueChanged(), *one.text != 0) << one.pasted;
    }
    // Removes an older hint, so that the text checked below comes from these fields. The phone's
    // hint must still be there after the date was typed, which shows that the date field gave none
    // for its dropped time.
    QToolTip::hideText();
    phone.Load("");
    QTest::keyClicks(typed(phone), "555.014.2111 x1");
    date.Load("");
    QTest::keyClicks(typed(date), "3/4/2026 5:30 PM"); // a day has no use for its time, and nobody misses it
    EXPECT_EQ(QToolTip::text(), "Not all of \"(555) 014-21111\" fits here");
    // Starts from 5 each time, so that a refused text shows as 5. The text comes from the
    // clipboard or key by key, as the two are not treated alike.
    const auto amount = [&](const char* text, bool pasted) {
        money.Load("5");
        money.FocusEdit();
        QApplication::clipboard()->setText(text);
        if (pasted)
            QTest::keyClick(typed(money), Qt::Key_V, Qt::ControlModifier);
        else
            QTest::keyClicks(typed(money), text);
        return money.GetValue();
    };
    // Two cells of a sheet must not run together into one amount: "40" and "8" would make 408. The
    // hint names the text with its tabs and line ends turned into blanks.
    for (const char* cells : {"40\t8", "40\n8\n", "40 8", "12.50\t3", "$40.00\t800"}) {
        QToolTip::hideText();
        EXPECT_EQ(amount(cells, true), 5) << "several: " << cells;
        EXPECT_EQ(QToolTip::text(), '"' + QString(cells).simplified() + "\" doesn't fit here");
    }
    // The shortcut reaches a read-only edit as well, which stays enabled so that its text can be
    // selected. It must not change the number.
    for (TQORPanel* field : std::initializer_list<TQORPanel*>{&phone, &line}) {
        field->Load("7735550151");
        field->SetIsReadOnly(true);
        QApplication::clipboard()->setText("5550142111");
        QTest::keyClick(field->edit(), Qt::Key_V, Qt::ControlModifier);
        EXPECT_EQ(field->GetEditText(), "7735550151") << "may only be read";
    }
    for (const char* none : {"1.2.3", "12-3", "USD"}) EXPECT_EQ(amount(none, true), 5) << none;
    // A blank is taken as grouping when three digits follow it, so this is 1234.5, while "40 8"
    // above is refused. Pasted brackets make an amount negative; a typed one is dropped.
    EXPECT_EQ(amount("1 234.50", true), 1234.5);
    EXPECT_EQ(amount("($12.50)", true), -12.5);
    EXPECT_EQ(amount("(5", false), 5) << "a 9 with the Shift key";
}

// Whatever has brought the focus there: a window that opens with it, or the mouse.
TEST(Fields, have_their_number_replaced_by_typing) {
    Form form;
    TQORNumEdit& money = form.field<TQORNumEdit>("money", "Money").money();
    money.Load("21");
    // The focus is set before the window is shown, and then asked for again. The click after
    // opening must still find the amount selected, so that "25" replaces 21 and isn't added to it.
    money.edit()->setFocus();
    money.FocusEdit();
    form.open();
    QTest::mouseClick(typed(money), Qt::LeftButton, {}, QPoint(typed(money)->width() - 20, 8));
    QTest::keyClicks(typed(money), "25");
    EXPECT_EQ(money.GetValue(), 25);
    QWidget* edit = typed(money);
    money.Load("1234567");
    // A double click in a plain line edit marks one word, which in an amount is a group between
    // separators. Here the whole amount must be replaced, or digits of 1234567 would remain around
    // the 100.
    QTest::mouseDClick(edit, Qt::LeftButton, {}, QPoint(edit->width() - 45, 8));
    QTest::keyClicks(edit, "100");
    EXPECT_EQ(money.GetValue(), 100);
}

TEST(Fields, keep_old_values_that_nobody_touched) {
    Heard heard;
    Form form;
    TQORxDate& date = form.field<TQORxDate>("date", "Date");
    TQORDateTime& dateTime = form.field<TQORDateTime>("dateTime", "Date and time");
    TQORLinkEdit& mail = form.field<TQORLinkEdit>("mail", "Mail").mail();
    TQORxEdit& other = form.field<TQORxEdit>("other", "Other");
    form.open();
    // These three would be refused if they were typed. They are stored already, so entering and
    // leaving the field must neither complain nor change them.
    date.Load("12/31/1899");
    dateTime.Load("12/31/1899 8:00 AM");
    mail.Load("n/a");
    const QString text = QString::fromUtf8("Two\u00a0words\rand more");
    // Both texts are longer than their fields allow. The limit applies to typing, so Load keeps
    // them whole.
    TQORxEdit& code = form.field<TQORxEdit>("code", "Code").length(5);
    TQORxMemo& memo = form.field<TQORxMemo>("memo", "Memo").length(5);
    code.Load("as long as it was");
    memo.Load(text);
    // Passes the focus through the fields, so that those entered earlier are left again, as by
    // someone who tabs through the form.
    for (TQORPanel* field : form.fields()) field->FocusEdit();
    other.SetEditText("x");
    EXPECT_FALSE(form.InvalidField());
    EXPECT_FALSE(date.GetDataValueChanged() || dateTime.GetDataValueChanged() || mail.GetDataValueChanged());
    EXPECT_FALSE(code.GetDataValueChanged() || memo.GetDataValueChanged());
    EXPECT_EQ(code.GetEditText(), "as long as it was");
    // The special blank and the single carriage return are shown in a common form. That difference
    // comes from showing the text and must not count as an edit.
    EXPECT_EQ(memo.GetEditText(), "Two words\nand more");
    EXPECT_TRUE(date.HasValue() && dateTime.HasValue()); // where one is required
    EXPECT_EQ(date.findChild<QLineEdit*>()->text(), "12/31/1899");
    EXPECT_EQ(dateTime.findChild<QLineEdit*>()->text(), "12/31/1899");
    EXPECT_TRUE(heard.texts.isEmpty()) << heard.texts.join('\n').toStdString();
}

TEST(Fields, a_full_note_keeps_its_end_and_escape_keeps_the_note) {
    Form form;
    TQORxMemo& memo = form.field<TQORxMemo>("memo", "Memo").length(12);
    TQORxEdit& next = form.field<TQORxEdit>("next", "Next");
    form.open();
    // Tab moves on from a memo instead of being written into it.
    QTest::keyClick(typed(memo), Qt::Key_Tab);
    EXPECT_EQ(QApplication::focusWidget(), next.edit());
    memo.Load("one two end");
    auto* edit = qobject_cast<QPlainTextEdit*>(typed(memo));
    QTextCursor cursor = edit->textCursor();
    // The text has 11 of 12 characters and the caret stands in the middle. "!" fills the last
    // place, and "?" has to be refused instead of pushing the final "d" out.
    cursor.setPosition(3);
    edit->setTextCursor(cursor);
    QTest::keyClicks(edit, "!?"); // there is room for one more
    EXPECT_EQ(memo.GetEditText(), "one! two end");
    QTest::keyClick(edit, Qt::Key_Escape);
    EXPECT_EQ(memo.GetEditText(), "one! two end");
    edit->selectAll();
    // The line's end counts twice, so 5 and 2 leave room for 5 more of the 12: "secon". One undo
    // must bring back the whole note, not a part of the paste.
    QApplication::clipboard()->setText("first\nsecond line");
    edit->paste();
    EXPECT_EQ(memo.GetEditText(), "first\nsecon") << "a line's end is stored as two signs";
    edit->undo();
    EXPECT_EQ(memo.GetEditText(), "one! two end");
    edit->selectAll();
    for (const Qt::Key key : {Qt::Key_A, Qt::Key_Return, Qt::Key_B}) QTest::keyClick(edit, key);
    EXPECT_EQ(memo.GetEditText(), "a\nb") << "Enter is a new line";
    memo.Load("one! two end");
    // Text set by the program goes through the undo history, unlike Load. A template put in by
    // mistake can therefore be undone like something typed.
    memo.SetEditText("A template");
    EXPECT_EQ(memo.GetEditText(), "A template");
    EXPECT_EQ(edit->textCursor().position(), 0) << "it is read from its beginning";
    edit->undo();
    EXPECT_EQ(memo.GetEditText(), "one! two end");
}

TEST(Fields, a_choice_that_is_taken_back_gives_back_what_it_replaced_elsewhere) {
    Form form;
    TQORCombo& state = form.field<TQORCombo>("state", "State", "State").items({"IL - Illinois", "TX - Texas", "WI - Wisconsin"});
    TQORCheckbox& exempt = form.field<TQORCheckbox>("exempt", "Exempt", "Exempt");
    TQORxEditKey& customer = form.field<TQORxEditKey>("customer", "Customer", "Customer_ID");
    TQORxEdit& county = form.field<TQORxEdit>("county", "County", "County");
    TQORxEdit& tax = form.field<TQORxEdit>("tax", "Tax", "Tax");
    TQORxEdit& note = form.field<TQORxEdit>("note", "Note", "Note");
    // Makes a handler that fills other fields from the given choice: it empties one, puts the
    // choice's text into another and writes a fixed word into the third.
    const auto fill = [&](TQORPanel& choice) {
        return [&] {
            county.Clear();
            tax.SetEditText(choice.GetEditText() + " tax");
            note.SetEditText("filled");
        };
    };
    // The first two fill while they change, the customer once its field is left. The customer has
    // two handlers on leaving, and both must run: the second notes the value for something that
    // isn't a field.
    state.OnChange(fill(state));
    exempt.OnChange(fill(exempt));
    customer.OnLeave(fill(customer));
    QString followed;
    customer.OnLeave([&] { followed = customer.GetEditText(); }); // by what is no field
    form.open();
    // The combo is changed twice before Esc: "t" picks Texas and "w" Wisconsin. Esc must lead back
    // to what was there before the first of these, not to what Texas had filled in.
    const struct {
        TQORPanel& choice;
        const char *loaded, *typed, *fills;
    } cases[] = {{state, "IL", "tw", "WI - Wisconsin tax"}, // one choice after the other
                 {exempt, "0", " ", "1 tax"},
                 {customer, "00000007", "8\r", "8 tax"}};
    for (const auto& one : cases) {
        one.choice.Load(one.loaded);
        const QString before = one.choice.GetEditText();
        county.Load("Cook");
        // An edit that isn't saved yet. Taking back the choice must restore this "none" and not
        // the stored value of the field.
        tax.SetEditText("none");
        one.choice.FocusEdit();
        for (const char* key = one.typed; *key; ++key)
            QTest::keyClick(typed(one.choice), *key == '\r' ? Qt::Key_Return : Qt::Key(std::toupper(*key)), Qt::NoModifier);
        EXPECT_EQ(tax.GetEditText(), one.fills);
        // The note was filled by the handler but changed by hand afterwards. Esc must leave it,
        // because it no longer holds what the choice wrote.
        note.SetEditText("typed since");
        QTest::keyClick(typed(one.choice), Qt::Key_Escape);
        EXPECT_EQ(one.choice.GetEditText(), before);
        EXPECT_EQ(county.GetEditText(), "Cook") << one.fills;
        EXPECT_EQ(tax.GetEditText(), "none") << one.fills;
        EXPECT_EQ(note.GetEditText(), "typed since") << one.fills;
        EXPECT_TRUE(&one.choice != &customer || followed == before);
    }
    // The lookup writes the county itself after it has set the customer. For another customer that
    // value stays. Picking the stored customer again counts as taking the choice back, so Cook
    // returns although the lookup has written something else.
    for (const char* picked : {"00000009", "00000007"}) { // another one, and the stored one again
        customer.SetLookup([&] {
            customer.SetEditText(picked);
            county.SetEditText("that of 9");
        });
        QTest::keyClick(typed(customer), Qt::Key_F2);
        EXPECT_EQ(county.GetEditText(), picked[7] == '9' ? "that of 9" : "Cook");
    }
    // Ticked, cleared, ticked, then Esc. The second Space cleared the box by hand and filled "0
    // tax", which is what stood there before the last tick, so Esc brings that back.
    for (const Qt::Key key : {Qt::Key_Space, Qt::Key_Space, Qt::Key_Space, Qt::Key_Escape}) QTest::keyClick(typed(exempt), key);
    EXPECT_EQ(tax.GetEditText(), "0 tax") << "as the empty box had filled it";
}

TEST(Fields, a_tick_that_is_taken_back_fills_what_it_hides) {
    Form form;
    TQORxEdit& mailing = form.field<TQORxEdit>("mailing", "Mailing Address", "Address1");
    TQORCheckbox& same = form.field<TQORCheckbox>("same", "Same Residence Address", "IsSame");
    TQORxEdit& residence = form.field<TQORxEdit>("residence", "Residence Address", "ResidenceAddress1");
    // While the box is ticked, the residence is hidden and copies the mailing address.
    same.OnChange([&] {
        residence.setVisible(!same.GetChecked());
        if (same.GetChecked()) residence.SetEditText(mailing.GetEditText());
    });
    form.open();
    mailing.SetEditText("1 Mail Street");
    same.Load("1");
    same.SetChecked(false);
    residence.SetEditText("9 Home Road");
    same.FocusEdit();
    // Esc ticks the box again, which runs the handler. Its copy has to win: "9 Home Road" would
    // otherwise stay in a field that nobody can see, and it isn't the old content that returns but
    // the current mailing address.
    QTest::keyClick(typed(same), Qt::Key_Escape);
    EXPECT_EQ(residence.GetEditText(), "1 Mail Street");
}

TEST(Fields, one_of_several_stays_chosen_after_escape_and_a_second_click) {
    Form form;
    TQORRadioButton& yes = form.field<TQORRadioButton>("yes", "Yes").selects(1);
    TQORRadioButton& no = form.field<TQORRadioButton>("no", "No").selects(0);
    TQORRadioButton& other = form.field<TQORRadioButton>("other", "Of another column", "Other").selects(2);
    // Belongs to another column, so choosing Yes or No must not clear it, which the last line
    // checks.
    other.Load("2");
    TQORCombo& when = form.field<TQORCombo>("when", "When", "").items({"today", "tomorrow"});
    form.open();
    // The choice can't be emptied and nothing was loaded, so Esc has nowhere to go back to and
    // keeps "tomorrow". The letter D begins neither entry and changes nothing either.
    when.AllowClear = false;
    when.SetItemIndex(1);
    when.FocusEdit();
    for (const Qt::Key key : {Qt::Key_Escape, Qt::Key_D}) { // with which none begins
        QTest::keyClick(typed(when), key);
        EXPECT_EQ(when.GetItemIndex(), 1);
    }
    when.Load("today");
    when.SetItemIndex(1);
    QTest::keyClick(typed(when), Qt::Key_Escape);
    EXPECT_EQ(when.GetItemIndex(), 0) << "the one from before";
    // The stored 0 chooses No, the button that selects 0. Yes is then chosen, and Esc must not
    // leave the group without a choice.
    for (TQORRadioButton* choice : {&yes, &no}) choice->Load("0");
    yes.SetChecked(true);
    QTest::keyClick(typed(yes), Qt::Key_Escape);
    EXPECT_TRUE(yes.GetChecked() && !no.GetChecked());
    // Set after the choice was made, so the handler would be called for the second click alone. A
    // click on the chosen button is no change and mustn't report one.
    yes.OnChange([] { ADD_FAILURE() << "nothing has changed"; });
    QTest::mouseClick(typed(yes), Qt::LeftButton);
    EXPECT_TRUE(yes.GetChecked());
    EXPECT_TRUE(other.GetChecked());
}

TEST(Fields, a_save_takes_what_is_marked_in_an_open_list) {
    Form form;
    TQORxEdit& before = form.field<TQORxEdit>("before", "Before");
    TQORCombo& choice = form.field<TQORCombo>("choice", "Choice").items({"One", "Two"});
    TQORxEdit& next = form.field<TQORxEdit>("next", "Next");
    form.open();
    // The letter merely marks an entry in the open list. F1 and F12 may belong to the window and
    // leave the focus where it is, while Tab and Backtab also move it, yet each of the four must
    // first take the marked entry and close the list.
    const std::tuple<char, Qt::Key, const char*, TQORPanel*> cases[] = {{'t', Qt::Key_F1, "Two", &choice},
                                                                        {'o', Qt::Key_F12, "One", &choice},
                                                                        {'t', Qt::Key_Tab, "Two", &next},
                                                                        {'o', Qt::Key_Backtab, "One", &before}};
    for (const auto& [letter, key, chosen, then] : cases) {
        choice.FocusEdit();
        auto* box = qobject_cast<QComboBox*>(typed(choice));
        box->showPopup();
        QTest::keyClick(box->view(), letter);
        QTest::keyClick(box->view(), key);
        EXPECT_EQ(choice.GetEditText(), chosen);
        EXPECT_FALSE(box->view()->isVisible());
        EXPECT_EQ(QApplication::focusWidget(), then->edit()) << "Tab goes on, or back";
    }
}

// Who scrolls a page, or means a command of the window, chooses nothing. Codes that are numbers may lack their zeros.
TEST(Fields, a_choice_changes_only_on_purpose) {
    Form form;
    TQORCombo& choice = form.field<TQORCombo>("choice", "Choice").items({"01 - One", "02 - Two", "10 - Ten"}).numeric();
    form.open();
    choice.Load("2");
    EXPECT_EQ(choice.GetEditText(), "02 - Two");
    QWidget* box = typed(choice);
    // A turn of the wheel over the box while it has the focus. It must scroll on and not pick the
    // next entry.
    QWheelEvent wheel({5, 5}, {5, 5}, {}, {0, -120}, Qt::NoButton, Qt::NoModifier, Qt::NoScrollPhase, false);
    QApplication::sendEvent(box, &wheel);
    for (const Qt::KeyboardModifier with : {Qt::ControlModifier, Qt::AltModifier}) QTest::keyClick(box, Qt::Key_1, with);
    QTest::keyClick(box, 'x');
    EXPECT_EQ(choice.GetEditText(), "02 - Two");
    QTest::keyClick(box, Qt::Key_Delete);
    EXPECT_EQ(choice.GetEditText(), "");
    QTest::keyClick(box, Qt::Key_Escape);
    EXPECT_EQ(choice.GetEditText(), "02 - Two");
    // After "1" Backspace empties what was typed, so the 0 starts a new search and finds "01 -
    // One". If the 1 had remained, the two would make "10" and pick Ten.
    for (const Qt::Key key : {Qt::Key_1, Qt::Key_Backspace, Qt::Key_0}) QTest::keyClick(box, key);
    EXPECT_EQ(choice.GetEditText(), "01 - One") << "what was typed before went, too";
    // With nothing loaded, Esc has to lead back to nothing, not to the first entry.
    choice.Load("");
    for (const Qt::Key key : {Qt::Key_1, Qt::Key_Escape}) QTest::keyClick(box, key);
    EXPECT_EQ(choice.GetEditText(), "") << "as it was";
}

// Tab takes them as one, arrows choose; a letter does so before the next key.
TEST(Fields, one_of_several_is_chosen_by_keys) {
    applyHouseStyle(*qApp);
    Form form;
    TQORxEdit& before = form.field<TQORxEdit>("before", "Before");
    TQORRadioButton& yes = form.field<TQORRadioButton>("yes", "&Yes").selects(1);
    TQORRadioButton& no = form.field<TQORRadioButton>("no", "&No").selects(0);
    TQORRadioButton& later = form.field<TQORRadioButton>("later", "&Later").selects(2);
    TQORxEdit& after = form.field<TQORxEdit>("after", "After");
    int saved = 0;
    form.button("save", "&Save", [&] { ++saved; });
    form.open();
    // The value 0 chooses No, since that button selects 0. Tab must therefore stop at No, the
    // chosen one, though Yes comes before it.
    for (TQORRadioButton* choice : {&yes, &no, &later}) choice->Load("0");
    const auto press = [](Qt::Key key, Qt::KeyboardModifiers with = {}) { QTest::keyClick(QApplication::focusWidget(), key, with); };
    before.FocusEdit();
    press(Qt::Key_Tab);
    EXPECT_EQ(QApplication::focusWidget(), no.edit());
    // The arrows go round: from No to Later, then from the last to the first. Right and Down go
    // on, Left and Up go back, and the button that is reached is chosen at once.
    press(Qt::Key_Right);
    EXPECT_TRUE(later.GetChecked() && !no.GetChecked());
    press(Qt::Key_Right);
    EXPECT_TRUE(yes.GetChecked());
    press(Qt::Key_Up);
    EXPECT_TRUE(later.GetChecked());
    press(Qt::Key_Down);
    EXPECT_TRUE(yes.GetChecked());
    press(Qt::Key_Left);
    EXPECT_TRUE(later.GetChecked());
    press(Qt::Key_Tab);
    EXPECT_EQ(QApplication::focusWidget(), after.edit());
    // The letter with Alt works from another field and moves the focus to its button. The next Tab
    // has to leave the group as a whole.
    press(Qt::Key_Y, Qt::AltModifier);
    EXPECT_TRUE(yes.GetChecked() && !later.GetChecked());
    press(Qt::Key_Tab);
    EXPECT_EQ(QApplication::focusWidget(), after.edit()) << "past the others";
    press(Qt::Key_S, Qt::AltModifier);
    EXPECT_EQ(saved, 1) << "at once";
    yes.FocusEdit();
    // A button that is disabled, or hidden as below, is passed over by the arrows, so Right leads
    // from Yes to Later in both cases.
    no.SetEn(false);
    press(Qt::Key_Right);
    EXPECT_TRUE(later.GetChecked()) << "the next that can be chosen";
    no.SetEn(true);
    no.hide();
    yes.FocusEdit();
    press(Qt::Key_Right);
    EXPECT_EQ(QApplication::focusWidget(), later.edit()) << "or seen";
}

TEST(Fields, the_start_of_a_range_can_be_typed) {
    TDateRange range;
    range.SetRange({2026, 12, 1}, {2026, 12, 31});
    range.show();
    range.activateWindow();
    QApplication::processEvents();
    int reports = 0;
    QObject::connect(&range, &TDateRange::changed, [&] { ++reports; });
    QWidget* start = typed(*range.findChild<TQORxDate*>());
    // Eight keys, but one report, as the date is complete with the last digit. January 5 lies
    // after the old end, December 31, so the end is moved up to the start.
    QTest::keyClicks(start, "01052027");
    EXPECT_EQ(range.GetStartDate(), QDate(2027, 1, 5));
    EXPECT_EQ(range.GetEndDate(), QDate(2027, 1, 5)) << "not before the start";
    EXPECT_EQ(reports, 1);
    QTest::keyClick(start, Qt::Key_Tab);
    QTest::keyClick(typed(*range.findChild<TQORxDate*>()), Qt::Key_Escape);
    EXPECT_EQ(range.GetStartDate(), QDate(2027, 1, 5)) << "Esc takes back what is being typed, not what was there before";
}

TEST(Fields, a_picked_day_comes_back_for_a_wrong_one) {
    Form form;
    TQORxDate& date = form.field<TQORxDate>("date", "Date");
    form.open();
    date.FocusEdit();
    // A day set by the program counts as the last valid one. It is what returns when the typed
    // text is refused, though it was never loaded.
    date.SetDate(QDate(2027, 1, 5)); // as the calendar does
    QTest::keySequence(date.edit(), QKeySequence::SelectAll);
    QTest::keyClicks(date.edit(), "13452026");
    const Heard heard;
    // leave() answers false when it has refused the text, and by then the day is back in the
    // field.
    EXPECT_FALSE(date.leave());
    EXPECT_EQ(date.GetEditText(), "01/05/2027");
    // An empty date refuses nothing, and the same day is allowed as an end. The day before is not.
    for (const auto& [day, endsBefore] : {std::pair{"", false}, {"01/05/2027", false}, {"01/04/2027", true}}) {
        date.Load(day);
        EXPECT_EQ(date.RefusesToEndBefore({2027, 1, 5}), endsBefore) << day;
    }
    // Today is not yet the future; tomorrow gives a message, so the answer is no longer empty.
    for (const int days : {0, 1}) {
        date.SetDate(QDate::currentDate().addDays(days));
        EXPECT_EQ(date.RefusedFuture("Hired").isEmpty(), days == 0);
    }
}

TEST(Fields, that_are_picked_cannot_be_typed_and_enter_may_move_on) {
    Form form;
    form.EnterMovesOn = true;
    int lookups = 0;
    // A field whose value comes from a list: letters are ignored, F2 and a right click open the
    // lookup, and Backspace or Delete empties it as a whole.
    TQORxEdit& picked = form.field<TQORxEdit>("picked", "Picked").pickedOnly().lookup([&] { ++lookups; });
    TQORNumEdit& hours = form.field<TQORNumEdit>("hours", "Hours").decimals(2);
    TQORxDate& date = form.field<TQORxDate>("date", "Date");
    form.field<TQORxEdit>("next", "Next");
    form.open();
    picked.Load("IL - 8292");
    QTest::keyClicks(typed(picked), "x");
    EXPECT_EQ(picked.GetEditText(), "IL - 8292");
    QTest::keyClick(picked.edit(), Qt::Key_F2);
    EXPECT_EQ(lookups, 1);
    QContextMenuEvent rightClick(QContextMenuEvent::Mouse, {5, 5}, {5, 5});
    QApplication::sendEvent(picked.edit(), &rightClick);
    EXPECT_EQ(lookups, 2);
    for (const Qt::Key empties : {Qt::Key_Backspace, Qt::Key_Delete}) {
        picked.Load("IL - 8292");
        QTest::keyClick(picked.edit(), empties);
        EXPECT_EQ(picked.GetSQLText(), "NULL");
    }
    QTest::keyClick(picked.edit(), Qt::Key_Return);
    EXPECT_EQ(QApplication::focusWidget(), hours.edit());
    Heard heard;
    // The wrong day comes first: Return refuses it with a message and stays in the field. The
    // right one moves on, and the count of messages remains one. The second character tells the
    // two apart, 3 in the wrong one and 1 in the other.
    for (const char* day : {"13452026", "01052026"}) { // not from a wrong one
        QTest::keyClicks(typed(date), day);
        QTest::keyClick(date.edit(), Qt::Key_Return);
        EXPECT_EQ(QApplication::focusWidget() == date.edit(), day[1] == '3') << day;
        EXPECT_EQ(heard.texts.size(), 1);
    }
    picked.SetIsReadOnly(true);
    // On a read-only field the right click may open a menu that waits for an answer. The timer is
    // started before the click, so it fires while the menu is open and closes it.
    QTimer::singleShot(0, [] {
        if (QWidget* menu = QApplication::activePopupWidget()) menu->close();
    });
    QApplication::sendEvent(picked.edit(), &rightClick);
    QTest::keyClick(picked.edit(), Qt::Key_F2);
    EXPECT_EQ(lookups, 2) << "who may only read it chooses nothing";
}

TEST(Fields, say_nothing_when_their_form_goes) {
    int left = 0;
    // The form goes once by being closed and then deleted, and once by being deleted while it is
    // open. The field holds the focus and an unfinished entry both times, yet its handler must not
    // run, since what it refers to may be half gone.
    for (bool deleted : {false, true}) {
        auto* form = new Form;
        form->field<TQORxEdit>("text", "Text").onLeave([&] { ++left; }).operator TQORxEdit&().Load("a");
        form->open();
        QTest::keyClicks(typed(*form->fields()[0]), "b");
        if (!deleted) form->close();
        delete form;
        // Gives anything that was queued for later a chance to run after the form has gone.
        QApplication::processEvents();
    }
    EXPECT_EQ(left, 0);
}

TEST(Fields, ticks_in_a_list_follow_space_and_a_click_on_their_box) {
    TQORCheckListBox list;
    for (const char* key : {"a", "b", "c"}) list.Add("Choice " + QString(key), false, key);
    list.show();
    list.activateWindow();
    list.setFocus(Qt::TabFocusReason);
    QApplication::processEvents();
    EXPECT_EQ(list.selectedItems().size(), 1) << "which one Space would tick";
    QStringList told;
    QObject::connect(&list, &TQORCheckListBox::toggled, [&](int row, bool on) { told += QString::number(row) + (on ? "on" : "off"); });
    // Clicks in a row at a distance from its left edge: 10 hits the box and 60 the text.
    const auto click = [&](int row, int x) {
        const QRect place = list.visualItemRect(list.item(row));
        QTest::mouseClick(list.viewport(), Qt::LeftButton, {}, {place.left() + x, place.center().y()});
    };
    click(1, 10);
    click(2, 60); // the text is only selected
    QTest::mouseClick(list.viewport(), Qt::RightButton, {}, list.visualItemRect(list.item(0)).topLeft() + QPoint(10, 5));
    list.setCurrentRow(2);
    // Three keys switch the same row, so "c" goes on, off and on again. The right click on the
    // first row must not appear among the reports.
    for (const auto key : {Qt::Key_Space, Qt::Key_Return, Qt::Key_Enter}) QTest::keyClick(&list, key);
    EXPECT_EQ(told.join(' '), "1on 2on 2off 2on");
    EXPECT_EQ(list.CheckedKeys().join(' '), "b c");
    // Entries are quoted when they contain the separator or a quote, and inner quotes are doubled.
    // "Choice b" needs quotes in a list separated by blanks but none in one separated by commas.
    EXPECT_EQ(list.CheckedItems(u' '), "\"Choice b\" \"Choice c\"");
    EXPECT_EQ(list.CheckedItems(u','), "Choice b,Choice c");
    list.item(2)->setText("6\" pipes");
    EXPECT_EQ(list.CheckedItems(u','), "Choice b,\"6\"\" pipes\"");
    // Stops clicks from changing the ticks; those already set stay and are still counted.
    list.AllowChecking = false;
    click(0, 10);
    EXPECT_EQ(list.CheckedCount(), 2);
}

// The window's own message comes back behind it.
TEST(Fields, say_in_the_status_bar_what_they_take) {
    Form form;
    TQORxEdit& code = form.field<TQORxEdit>("code", "Code").length(5);
    auto& button = form.widget("button", new QToolButton);
    button.setFocusPolicy(Qt::TabFocus);
    auto& bar = form.widget("bar", new TQORStatusBar);
    form.open();
    button.setFocus();
    bar.showMessage("3 tasks");
    // Done twice, so that the window's message must survive being covered more than once, and the
    // hint must not be mistaken for that message.
    for (int time = 0; time < 2; ++time) {
        code.FocusEdit();
        EXPECT_EQ(bar.currentMessage(), "Enter up to 5 characters");
        button.setFocus();
        EXPECT_EQ(bar.currentMessage(), "3 tasks");
    }
}

TEST(Fields, share_their_state_with_the_button_beside_them) {
    TQORxEdit field;
    field.SetIsReadOnly(true);
    QToolButton button;
    // Sets the button's state at once, as the field is already read-only, and lets it follow each
    // later change.
    EnableWith(button, field);
    EXPECT_FALSE(button.isEnabled());
    for (const bool may : {false, true}) {
        field.SetIsReadOnly(!may);
        EXPECT_EQ(button.isEnabled(), may);
    }
}

TEST(Fields, lead_to_what_they_name) {
    TQORxEdit field;
    int jumps = 0;
    // Gives the field a button that leads to the record it names. The button is grey while the
    // field is empty or disabled, as there is nothing to go to or nobody may.
    field.SetJump([&] { ++jumps; });
    auto& button = *field.findChild<QToolButton*>();
    field.Load("");
    EXPECT_FALSE(button.isEnabled());
    field.SetEditText("00000001");
    button.click();
    field.SetEn(false);
    EXPECT_FALSE(button.isEnabled());
    EXPECT_EQ(jumps, 1);
    field.SetLookup([] {});
    for (const QToolButton* one : field.findChildren<QToolButton*>()) EXPECT_FALSE(one->isEnabled());
    // This field stands in no form. A right click beside its edit and Return, which in a form may
    // move on, have to do without one and leave the value alone.
    field.SetEn(true); // and do without a form
    QContextMenuEvent beside(QContextMenuEvent::Mouse, {1, 1}, {1, 1});
    QApplication::sendEvent(&field, &beside);
    QTest::keyClick(field.edit(), Qt::Key_Return);
    EXPECT_EQ(field.GetEditText(), "00000001");
}

// Stands for the desktop's programs.
struct Programs : QObject {
    Q_OBJECT
public:
    // From here on QDesktopServices hands addresses of these three kinds to open() instead of
    // starting a program. The slot is found by its name, hence the Q_OBJECT macro and the moc file
    // included at the end.
    Programs() {
        for (const char* kind : {"http", "https", "tel"}) QDesktopServices::setUrlHandler(kind, this, "open");
    }
    // The handlers are set for the whole process and refer to this object, so they have to be
    // taken back before it goes.
    ~Programs() override {
        for (const char* kind : {"http", "https", "tel"}) QDesktopServices::unsetUrlHandler(kind);
    }
    Q_SLOT void open(const QUrl& url) { opened += url.toString(); }
    QStringList opened;
};

TEST(Fields, call_and_browse) {
    Programs programs;
    Heard heard;
    Form form;
    TQORxPhone& phone = form.field<TQORxPhone>("phone", "Phone");
    TQORLinkEdit& web = form.field<TQORLinkEdit>("web", "Web");
    TQORLinkEdit& mail = form.field<TQORLinkEdit>("mail", "Mail").mail();
    form.open();
    phone.Load("5550142111");
    QTest::keyClick(typed(phone), Qt::Key_F3);
    Choose(*phone.edit(), "Dial");
    web.Load("example.com");
    web.findChild<QToolButton*>()->click();
    web.Load("https://example.com/a");
    web.findChild<QToolButton*>()->click();
    // The number is dialled once by F3 and once from the menu, with +1 put before it. An address
    // without a scheme gets http, and one that has its own is opened as it is.
    EXPECT_EQ(programs.opened.join(' '), "tel:+15550142111 tel:+15550142111 http://example.com https://example.com/a");
    // A browser field opens no other kind of address, even though a handler for tel exists here.
    // The invalid mail address gives the same message as leaving the field would.
    web.Load("tel:5550142111");
    web.findChild<QToolButton*>()->click();
    mail.Load("nobody");
    mail.findChild<QToolButton*>()->click();
    EXPECT_EQ(heard.texts, QStringList({"Unable to launch browser\nNo registered default browser", mail.InvalidDataMessage()}));
    // Switched off for the session, the button explains itself instead of opening anything. The
    // count of opened addresses, checked further down, must still be four.
    fieldSession().urlsDisabled = true;
    web.Load("example.com");
    web.findChild<QToolButton*>()->click();
    EXPECT_TRUE(heard.texts.last().contains("disabled by your administrator"));
    fieldSession().urlsDisabled = false;
    // What the session holds about the look of mail is copied into a message that has none of it.
    fieldSession().mailTemplate = "page";
    fieldSession().mailSignature = "name";
    fieldSession().mailBackgrounds = QStringList("picture");
    const MailMessage dressed = InStationery({});
    EXPECT_EQ((QStringList{dressed.htmlTemplate, dressed.signature} + dressed.backgrounds).join(' '), "page name picture");
    // Resets the whole shared session, so later tests find none of these settings.
    fieldSession() = {};
    EXPECT_EQ(programs.opened.size(), 4);
    const OwnPrograms folder;
    // A script in the place of the desktop's mail program. It writes its arguments to a file
    // beside itself, so the test can read what it was called with.
    folder.Add("xdg-email", "echo \"$@\" > \"$0.seen\"\n");
    mail.Load("ann@example.com");
    mail.findChild<QToolButton*>()->click();
    QFile seen(folder.filePath("xdg-email.seen"));
    EXPECT_TRUE(seen.open(QIODevice::ReadOnly) && seen.readAll() == "--utf8 ann@example.com\n");
    for (const auto& [address, is] : {std::pair{"ann@example.com", true}, {"ann", false}, {"", true}}) {
        mail.SetEditText(address);
        EXPECT_EQ(mail.ValidDataValue(), is) << address;
    }
    // Blanks around an address are tolerated, one inside it isn't. There has to be something on
    // both sides of the @.
    for (const auto& [address, is] :
         {std::pair{"a@b.com", true}, {" a@b.com ", true}, {"a b@c.com", false}, {"a@", false}, {"b.com", false}})
        EXPECT_EQ(validMailAddress(address), is) << address;
}

TEST(Fields, tell_what_others_have_changed_meanwhile) {
    Form form;
    TQORxEdit& name = form.field<TQORxEdit>("name", "&Name");
    TQORxEdit& key = form.field<TQORxEdit>("key", "Key").password();
    TQORxEdit& city = form.field<TQORxEdit>("city", "");
    TQORCheckbox& active = form.field<TQORCheckbox>("active", "Active");
    TQORxPhone& phone = form.field<TQORxPhone>("phone", "Phone");
    // The name is still told, but neither value is shown in the message.
    key.A_QORSecret = true;
    city.A_QORErrorLabel = "Home City";
    form.open();
    // The columns are the value read at first, the one typed here, the one stored by now and the
    // line to be told. Nothing is told if the stored value is still the one read, or if both have
    // typed the same. Long text is cut to 80 characters with its dots: 6 for "Flint ", 71 and 3.
    const struct {
        TQORPanel& field;
        const char *read, *typed;
        QString now, told;
    } cases[] = {{name, "Ann", "Anna", "Bo\n Lee", "\r     Name is now \"Bo Lee\""},
                 {name, "Ann", "Anna", "", "\r     Name is now empty"},
                 {name, "Ann", "Anna", "Ann", ""},
                 {name, "Ann", "Bo", "Bo", ""},
                 {city, "Troy", "Alma", "Flint " + QString(90, 'x'), "\r     Home City is now \"Flint " + QString(71, 'x') + "...\""},
                 {key, "a", "b", "c", "\r     Key is now another value"},
                 {phone, "5550142111", "5550142000", "5550142222", "\r     Phone is now \"(555) 014-2222\""},
                 {active, "0", "1", "0", ""},
                 {name, "Ann", "", "Bo", "\r     Name is now \"Bo\""}, // emptied here
                 {phone, "5550142111", "", "5550142222", "\r     Phone is now \"(555) 014-2222\""}};
    // TheirChange compares the value read with the one stored now and remembers the latter, so
    // asking again gives an empty text. It must not touch what is typed.
    for (const auto& [field, read, typed, now, told] : cases) {
        field.Load(read);
        field.A_QORStored = read;
        field.SetEditText(typed);
        const QString shown = field.GetEditText();
        EXPECT_EQ(TheirChange(field, now).toStdString(), told.toStdString());
        EXPECT_EQ(field.GetEditText(), shown) << "what is typed stays";
        EXPECT_EQ(TheirChange(field, now), "") << "it is known by now";
    }
    active.Load("1");
    active.A_QORStored = "1";
    // With the last argument set, the value is told although nothing was typed over it here. A
    // check box is put into words, as 0 and 1 would say little.
    EXPECT_EQ(TheirChange(active, "0", true), "\r     Active is now not ticked") << "of a record that is being removed";
    EXPECT_EQ(TheirChange(active, "1", true), "\r     Active is now ticked");
}

TEST(Fields, give_away_the_text_that_they_only_show) {
    Form form;
    TQORLabel& city = form.field<TQORLabel>("city", "City");
    form.open();
    // The text is taken literally: marks that look like HTML are shown and copied as characters,
    // and just the outer blanks go.
    city.Load(" <b>Troy</b> & Co ");
    EXPECT_EQ(city.GetEditText(), "<b>Troy</b> & Co");
    EXPECT_FALSE(form.AnyChanges()) << "nobody is asked to save it";
    Choose(*city.edit(), "Copy Text");
    EXPECT_EQ(QApplication::clipboard()->text(), "<b>Troy</b> & Co");
}

TEST(Colours, are_read_as_the_office_has_stored_them) {
    // The last column is how the colour is written again. Numbers hold blue in the highest and red
    // in the lowest byte, so $332211 is 0x112233 and 255 is red. Where several texts mean one
    // colour, one of them is written. A name without a fixed colour gives an invalid QColor and
    // comes back as clWindowText.
    const std::tuple<const char*, QColor, const char*> cases[] = {{"clred", 0xff0000, "clRed"},
                                                                  {"clMoneyGreen", 0xc0dcc0, "clMoneyGreen"},
                                                                  {"clGrayText", 0x808080, "clGray"},
                                                                  {"$00332211", 0x112233, "$00332211"},
                                                                  {"$332211", 0x112233, "$00332211"},
                                                                  {"255", 0xff0000, "clRed"},
                                                                  {"clWindowText", QColor(), "clWindowText"}};
    // Collects the names' colours in a set, where two equal ones would count once. Fewer than 21
    // would mean that some names can't be told apart.
    QSet<QRgb> all;
    for (const char* name : {"clBlack", "clMaroon", "clGreen",      "clOlive",   "clNavy",   "clPurple",  "clTeal",
                             "clGray",  "clSilver", "clRed",        "clLime",    "clYellow", "clBlue",    "clFuchsia",
                             "clAqua",  "clWhite",  "clMoneyGreen", "clSkyBlue", "clCream",  "clMedGray", "clHotLight"})
        all += colourFromText(name).rgb();
    EXPECT_EQ(all.size(), 21) << "each is another one";
    for (const auto& [text, colour, again] : cases) {
        EXPECT_EQ(colourFromText(text), colour) << text;
        EXPECT_EQ(colourToText(colour), again);
        // An invalid colour isn't sent through its key, as there is nothing to bring back.
        if (colour.isValid()) {
            EXPECT_EQ(colourFromKey(colourToKey(colour)), colour);
        }
    }
}

TEST(Fields, links_are_pressed_by_mouse_key_and_voice) {
    TQORHoverLabel link("3 tasks");
    link.resize(80, 20);
    link.show();
    QSignalSpy pressed(&link, &TQORHoverLabel::clicked);
    for (const auto key : {Qt::Key_Space, Qt::Key_Return, Qt::Key_Enter}) QTest::keyClick(&link, key);
    EXPECT_EQ(pressed.size(), 3);
    QTest::keyClick(&link, Qt::Key_A);
    EXPECT_EQ(pressed.size(), 3);
    QTest::mouseClick(&link, Qt::LeftButton);
    EXPECT_EQ(pressed.size(), 4);
    QTest::mouseClick(&link, Qt::RightButton);
    // Pressed on the link but let go outside it, which must not count. The right button doesn't
    // either, so the count stays at four.
    QTest::mousePress(&link, Qt::LeftButton);
    QTest::mouseRelease(&link, Qt::LeftButton, {}, {200, 10}); // who has second thoughts leaves it first
    EXPECT_EQ(pressed.size(), 4);
    // The way a screen reader presses the link, without key or mouse.
    QAccessible::queryAccessibleInterface(&link)->actionInterface()->doAction(QAccessibleActionInterface::pressAction());
    EXPECT_EQ(pressed.size(), 5);
}

TEST(Form, names_and_marks_what_is_missing) {
    Heard heard;
    Form form;
    TQORxEdit& first = form.field<TQORxEdit>("first", "First").required();
    TQORxEdit& hidden = form.field<TQORxEdit>("hidden", "Hidden").required();
    form.page("Main");
    QWidget& page = form.page("More");
    TQORxEdit& last = form.field<TQORxEdit>("last", "Last").required();
    form.open();
    // Hidden after the form is open. It is required and empty, yet it must not hold up a save,
    // since nobody could fill it.
    hidden.hide();

    EXPECT_TRUE(form.AnyChanges()) << "a record that lacks something asks to be completed";
    EXPECT_FALSE(form.AnyChangesInsertModeOnly());
    // One message is given though two fields are missing, and both captions are marked. The field
    // that is named lies on the second page, which has to come forward.
    EXPECT_TRUE(form.MissingRequired());
    EXPECT_EQ(heard.texts, QStringList("Field  \"Last\"  is required"));
    EXPECT_TRUE(first.caption()->property("missing").toBool() && last.caption()->property("missing").toBool());
    EXPECT_FALSE(hidden.caption()->property("missing").toBool());
    EXPECT_TRUE(last.isVisible()) << "its page comes forward";

    last.SetEditText("x");
    EXPECT_FALSE(last.caption()->property("missing").toBool()) << "it isn't missing any more";
    // First is still missing, so the answer is yes again, but the second check must not put back
    // the mark on Last, which is filled by now.
    EXPECT_TRUE(form.MissingRequired());
    EXPECT_FALSE(last.caption()->property("missing").toBool());
    first.SetEditText("x");
    EXPECT_FALSE(form.MissingRequired());
    last.Clear();
    // In the first round the page is grey but there, in the second it is enabled but taken away.
    // Either is enough to excuse its empty field.
    for (const bool isGrey : {true, false}) {
        form.enablePage(page, !isGrey);
        form.showPage(page, isGrey);
        EXPECT_FALSE(form.MissingRequired()) << "nobody can fill a page that isn't there, or is grey";
    }
    // A refusal has to be seen where it belongs, so the hidden field is shown again together with
    // its message.
    hidden.Reject("It is needed now");
    EXPECT_TRUE(hidden.isVisible());
    EXPECT_EQ(heard.texts.last(), "It is needed now");
}

TEST(Form, edits_stand_in_two_straight_columns) {
    Form form;
    QList<TQORPanel*> left, right;
    for (const char* title : {"One", "Two"}) {
        form.group(title);
        for (const char* caption : {"A", "A much longer caption", "B", "C", "D", "E"})
            form.field<TQORxEdit>(caption, caption).operator TQORxEdit&();
    }
    form.open();
    // Positions are measured from the form and not from the group, so that edits in different
    // groups can be compared. Twelve fields in two groups may have just two left edges.
    QSet<int> lefts;
    for (TQORPanel* field : form.fields()) lefts.insert(field->edit()->mapTo(&form, QPoint()).x());
    EXPECT_EQ(lefts.size(), 2);

    const int before = form.fields()[0]->edit()->x();
    // Index 6 is the first field of the second group, as each has six. Its longer caption must
    // also push the edits of the first group to the right.
    form.fields()[6]->SetLabel("The longest caption of the whole page");
    QApplication::processEvents();
    EXPECT_GT(form.fields()[0]->edit()->x(), before) << "a caption moves the column in the other group, too";
}

TEST(Form, groups_stand_side_by_side_on_all_pages) {
    Form form;
    QList<QGroupBox*> groups;
    for (const char* page : {"Main", "Other"}) {
        form.page(page);
        for (const char* title : {"One", "Two", "Three"}) {
            groups.append(&form.group(title));
            for (const char* caption : {"A caption of quite some length", "B", "C"})
                form.field<TQORxEdit>(caption, caption).length(40).lookup([] {}).operator TQORxEdit&();
        }
    }
    form.page("Long");
    // Sixty lines make this page the highest one, and it decides the height of the form.
    for (int i = 0; i < 60; ++i) form.field<TQORxEdit>("line", "Line").length(40).operator TQORxEdit&();
    form.arrange();
    const int height = form.sizeHint().height();
    // Allows 500 pixels less than the form needs. The long group then has to be divided, which
    // brings the height below two thirds.
    form.putSideBySide(height - 500);
    EXPECT_LT(form.sizeHint().height(), height * 2 / 3) << "a long group is halved";
    form.open();
    // One and Two stay above each other and Three goes beside them at the same height. The first
    // three entries of the list are the groups of the first page.
    EXPECT_EQ(groups[0]->x(), groups[1]->x());
    EXPECT_GT(groups[2]->x(), groups[1]->geometry().right()) << "two are higher than one";
    EXPECT_EQ(groups[2]->y(), groups[0]->y());
    QSet<int> lefts, rights;
    for (const char* page : {"Main", "Other"}) {
        form.openPage(page);
        QApplication::processEvents();
        for (const TQORPanel* field : form.fields()) {
            // Fields of the page that isn't open have no place of their own to measure, so each
            // round collects those of its own page. The sets then show whether both pages share
            // the same edges.
            if (!field->isVisible()) continue;
            const int left = field->edit()->mapTo(field->window(), QPoint()).x();
            lefts.insert(left);
            rights.insert(left + field->edit()->width());
        }
    }
    EXPECT_EQ(lefts.size(), 4) << "two columns at each side, the same ones on all pages";
    EXPECT_EQ(rights.size(), 4);
}

TEST(Form, the_keyboard_follows_to_another_page) {
    Form form;
    form.page("Main");
    TQORxEdit& first = form.field<TQORxEdit>("first", "First");
    form.page("Other");
    form.field<TQORxEdit>("shown", "Shown").readOnly();
    form.field<TQORxEdit>("hidden", "Hidden").hidden();
    TQORxEdit& second = form.field<TQORxEdit>("second", "Second");
    TQORxEdit& third = form.field<TQORxEdit>("third", "Third");
    TQORCombo& choice = form.field<TQORCombo>("choice", "Choice").items({"One", "Two"});
    form.open();
    // Ctrl and Tab open the next page and enter the first field there that can be typed into. That
    // is the third one, since the first is read-only and the second hidden.
    QTest::keyClick(typed(first), Qt::Key_Tab, Qt::ControlModifier);
    QApplication::processEvents();
    EXPECT_EQ(QApplication::focusWidget(), second.edit());
    choice.FocusEdit(); // whose box looks for what is typed
    // From the last page it goes round to the first. The combo must pass the key on instead of
    // treating it as text to look for.
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Tab, Qt::ControlModifier);
    QApplication::processEvents();
    EXPECT_EQ(QApplication::focusWidget(), first.edit());
    // Twice round, back to where it began, before the combo brings the second page forward again.
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Tab, Qt::ControlModifier);
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Tab, Qt::ControlModifier);
    choice.FocusEdit();
    for (const Qt::KeyboardModifier with : {Qt::ControlModifier, Qt::NoModifier}) {
        // Sent by hand, because the test needs to see whether the event was accepted. A plain
        // combo box would take F4 to open its list.
        QKeyEvent press(QEvent::KeyPress, Qt::Key_F4, with);
        QCoreApplication::sendEvent(QApplication::focusWidget(), &press);
        EXPECT_FALSE(press.isAccepted()) << "is the window's";
    }
    QTabBar& names = *form.findChild<QTabWidget*>()->tabBar();
    QApplication::processEvents();
    names.setFocus();
    // With the arrows on the row of tabs the focus must stay there, or the second arrow would end
    // up in a field.
    for (const Qt::Key key : {Qt::Key_Left, Qt::Key_Right}) {
        QTest::keyClick(&names, key);
        QApplication::processEvents();
        EXPECT_EQ(QApplication::focusWidget(), &names) << "who walks through the pages goes on";
    }
    for (const auto& [page, begins] : {std::pair{0, &first}, {1, &second}}) { // with the mouse
        names.setFocus();
        names.setCurrentIndex(page);
        QApplication::processEvents();
        EXPECT_EQ(QApplication::focusWidget(), begins->edit());
    }
    // Names a certain field on the page. The focus must stay with it and not be moved to the first
    // one by the rule for new pages.
    third.FocusEdit(); // as for a message about what is missing
    QApplication::processEvents();
    EXPECT_EQ(QApplication::focusWidget(), third.edit());
}

TEST(Fields, a_check_box_is_clicked_on_its_text_and_not_behind_it) {
    Form form;
    TQORCheckbox& check = form.field<TQORCheckbox>("check", "Check").wide();
    form.open();
    const int middle = check.height() / 2;
    // The widget is wider than its text. A click at its far right edge must do nothing.
    QTest::mouseClick(&check, Qt::LeftButton, {}, {check.width() - 5, middle});
    EXPECT_FALSE(check.GetChecked());
    const QPoint text(check.edit()->geometry().right() + 15, middle);
    QTest::mouseClick(&check, Qt::LeftButton, {}, text);
    EXPECT_TRUE(check.GetChecked());
    // The box is ticked by now. Neither the right button nor a click on it while read-only may
    // change that.
    QTest::mouseClick(&check, Qt::RightButton, {}, text);
    check.SetIsReadOnly(true);
    QTest::mouseClick(&check, Qt::LeftButton, {}, text);
    EXPECT_TRUE(check.GetChecked());
}

TEST(Form, long_check_boxes_widen_only_their_own_group) {
    Form form;
    const QGroupBox& choices = form.group("Return");
    form.field<TQORCheckbox>("division", "Do Not Send Back to Division").left();
    form.field<TQORCheckbox>("customer", "Do Not Send Back to Customer").right();
    const QGroupBox& others = form.group("End");
    form.field<TQORxEdit>("date", "End Actual Date").left();
    form.field<TQORxEdit>("reason", "End Reason").right();
    form.open();
    // The long texts need their room in their own group alone. The other group, with short
    // captions, must be able to stay narrower.
    EXPECT_LT(others.minimumSizeHint().width(), choices.minimumSizeHint().width());
}

TEST(Form, a_text_below_nothing_but_choices_takes_the_width_there_is) {
    Form form;
    // Six radio buttons without any edit leave no column of edits to go by. The label below them
    // must still get the width its text wants.
    for (const char* caption : {"A", "B", "C", "D", "E", "F"}) form.field<TQORRadioButton>(caption, caption);
    const QLabel& chosen = form.widget("chosen", new QLabel("Marlow Foods / Packing / Order 00000277 / Bread packer"));
    form.open();
    EXPECT_GE(chosen.width(), chosen.sizeHint().width());
}

TEST(Form, tells_when_there_is_something_to_save) {
    // Records each call of ShowChanged, so that the list holds the changes of state in their
    // order.
    struct Telling : Form {
        void ShowChanged(bool any) override { told.append(any); }
        QList<bool> told;
    } form;
    TQORxEdit& text = form.field<TQORxEdit>("text", "Text");
    form.open();
    // Two keys, but one report: it is the step from unchanged to changed that is told. Esc reports
    // the way back.
    QTest::keyClicks(typed(text), "ab");
    QApplication::processEvents();
    QTest::keyClick(text.edit(), Qt::Key_Escape);
    QApplication::processEvents();
    EXPECT_EQ(form.told, QList<bool>({true, false}));
    QTest::keyClicks(typed(text), "ab");
    QApplication::processEvents();
    form.ClearChanges(); // it was saved
    QApplication::processEvents();
    // A proposal isn't reported, as nobody here has typed it, so the list doesn't grow.
    // AnyChanges() must still be true for a save to include it.
    text.Propose("What others do");
    QApplication::processEvents();
    EXPECT_EQ(form.told, QList<bool>({true, false, true, false}));
    EXPECT_TRUE(form.AnyChanges()) << "a save takes it along";
    // A part without fields that claims to be changed at all times. Edited() makes the form ask
    // again, and the report becomes true.
    struct Part : FormPart {
        using FormPart::Edited, FormPart::FormPart;
        bool Changed() const override { return true; }
    } part(form); // without a field
    part.Edited();
    QApplication::processEvents();
    EXPECT_EQ(form.told, QList<bool>({true, false, true, false, true}));
}

TEST(Form, fields_share_a_cell_or_stand_below_heads) {
    Form form;
    auto& hours = form.field<TQORNumEdit>("hours", "Hours").whole().operator TQORNumEdit&();
    auto& comment = form.field<TQORxEdit>("comment", "Comment").beside().operator TQORxEdit&();
    form.group("Rates", {"Pay", "Bill", "Margin"});
    QList<TQORPanel*> cells;
    // Nine cells, counted row by row: the index is three times the row plus the column. The first
    // of a row carries the caption, and the other two stand beside it and are required.
    for (const char* row : {"Regular", "Overtime", "Double Time"})
        for (const char* caption : {row, "", ""}) {
            auto one = form.field<TQORNumEdit>(row, caption).money();
            cells.append(&(*caption ? one : one.beside().required()).operator TQORNumEdit&());
        }
    form.open();
    const auto place = [&form](const TQORPanel& field) { return QRect(field.edit()->mapTo(&form, QPoint()), field.edit()->size()); };
    EXPECT_EQ(place(hours).top(), place(comment).top());
    EXPECT_GT(place(comment).left(), place(hours).right());
    EXPECT_GT(place(comment).width(), place(hours).width()) << "who asks for more gets more";

    // Index 4 is the middle of the second row. The others are compared with the first row by the
    // remainder of their index: 3 and 6 belong below 0, 5 and 8 below 2.
    cells[4]->hide(); // what follows it stays below its head
    QApplication::processEvents();
    for (int cell : {3, 6, 5, 8}) {
        EXPECT_EQ(place(*cells[cell]).left(), place(*cells[cell % 3]).left()) << cell;
        EXPECT_EQ(place(*cells[cell]).width(), place(*cells[cell % 3]).width()) << cell;
    }
    EXPECT_LT(place(*cells[3]).right(), place(*cells[5]).left()) << "none lies over another";
    // A cell without a caption is named by its row and its head, as its own name would be empty.
    EXPECT_EQ(cells[7]->MissingDataMessage(), QString("Field  \"Double Time Bill\"  is required"));
    const int third = place(*cells[6]).top();
    // With the middle one already hidden, this empties the second row, and the third has to move
    // up.
    for (const int cell : {3, 5}) cells[cell]->hide();
    QApplication::processEvents();
    EXPECT_LT(place(*cells[6]).top(), third) << "a line without fields takes no room";
    TQORDateTime time;
    // A field for a time alone asks with a sentence of its own as long as it has no label. With
    // one it uses the common message.
    time.HideDate();
    EXPECT_TRUE(time.MissingDataMessage().startsWith("Please enter the start time for each day"));
    time.Load("8:30 AM");
    EXPECT_TRUE(time.HasValue());
    time.SetLabel("From");
    EXPECT_EQ(time.MissingDataMessage(), "Field  \"From\"  is required");
}

TEST(Form, says_to_screen_readers_what_the_eye_sees) {
    Form form;
    form.page("Pay / Bill");
    form.group("Rates", {"Pay", "Bill"});
    TQORNumEdit& pay = form.field<TQORNumEdit>("pay", "Regular");
    TQORNumEdit& bill = form.field<TQORNumEdit>("bill", "").beside();
    form.group("Fee");
    TQORRadioButton& percent = form.field<TQORRadioButton>("percent", "Percent");
    TQORCombo& user = form.field<TQORCombo>("user", "").items({"A - Ann"});
    form.page("Biography");
    auto& text = form.widget("text", new QPlainTextEdit);
    auto& row = form.widget("row", new QWidget);
    // The text has a doubled and a single ampersand and a colon. What is spoken must be "Dun &
    // Co", without the mark for the shortcut and the colon.
    new QLabel("Dun && &Co:", &row);
    auto *copies = new QLineEdit(&row), *more = new QLineEdit(&row);
    auto& link = form.widget("link", new TQORHoverLabel("3 tasks"));
    link.setToolTip("Opens the list");
    auto& choice = form.widget("choice", new QWidget);
    new QRadioButton("By mail to", &choice);
    auto* address = new QLineEdit(&choice);
    form.open();
    giveSpokenNames(form);

    // An edit takes its name from what stands nearest: row and head, the radio button before it or
    // the label before it. The second edit behind a label doesn't repeat that name and falls back
    // to that of the page. A link is named by its text, not by its tooltip.
    const std::tuple<QWidget*, const char*, QAccessible::Role> heard[] = {
        {pay.edit(), "Regular Pay", QAccessible::EditableText}, {bill.edit(), "Regular Bill", QAccessible::EditableText},
        {percent.edit(), "Percent", QAccessible::RadioButton},  {&text, "Biography", QAccessible::EditableText},
        {address, "By mail to", QAccessible::EditableText},     {copies, "Dun & Co", QAccessible::EditableText},
        {more, "Biography", QAccessible::EditableText},         {&link, "3 tasks", QAccessible::Link}};
    EXPECT_EQ(user.caption()->accessibleName(), "Fee");
    for (const auto& [widget, name, role] : heard) {
        QAccessibleInterface* reader = QAccessible::queryAccessibleInterface(widget);
        EXPECT_EQ(reader->text(QAccessible::Name), name);
        EXPECT_EQ(reader->role(), role) << name;
        // A reader may also speak the label that belongs to a widget. It has to be empty or the
        // same as the name, so that nobody hears two different ones.
        for (const auto& [label, relation] : reader->relations(QAccessible::Label))
            EXPECT_TRUE(QStringList({"", name}).contains(label->text(QAccessible::Name))) << name;
    }
}

TEST(Fields, take_dragged_text_but_no_files) {
    Form form;
    TQORxEdit& edit = form.field<TQORxEdit>("edit", "Edit");
    TQORxMemo& memo = form.field<TQORxMemo>("memo", "Memo");
    PageEdit page(&form);
    form.open();
    QMimeData text, file;
    text.setText("Ann");
    file.setUrls({QUrl::fromLocalFile("/tmp/ann.txt")});
    // The files come with a text as well, as a file manager may send it. Looking for text alone
    // would let them in, so the addresses must count first.
    file.setText("file:///tmp/ann.txt");
    // The two larger edits take drops at their viewport, so the event has to go there and not to
    // the edit itself.
    for (QWidget* target :
         std::initializer_list<QWidget*>{edit.findChild<QLineEdit*>(), memo.findChild<QPlainTextEdit*>()->viewport(), page.viewport()})
        for (const QMimeData* dragged : {&text, &file}) {
            QDragEnterEvent event({3, 3}, Qt::CopyAction, dragged, Qt::LeftButton, {});
            QApplication::sendEvent(target, &event);
            EXPECT_EQ(event.isAccepted(), dragged == &text) << target->metaObject()->className();
        }
}

} // namespace

#include "fields_test.moc"

#include "controls/fields/date_edit.h"
#include "controls/fields/date_time.h"
#include "controls/fields/number_edit.h"
#include "controls/fields/phone_edit.h"
#include "controls/form/form_fields.h"
#include "support/heard.h"

#include <QApplication>
#include <QClipboard>
#include <QLineEdit>
#include <QTest>
#include <gtest/gtest.h>

namespace {

struct Form : QWidget, FormFields {
    Form() : FormFields(this) {}
    void open() {
        arrange();
        show();
        activateWindow();
        QApplication::processEvents();
    }
};

// People write as they have learned it, and copy from mails and spreadsheets. What is typed and what is pasted mean the same.
TEST(Written, in_any_way_means_the_same) {
    Heard heard;
    Form form;
    using enum TQORMaskEdit::TMaskType;
    TQORxPhone& phone = form.field<TQORxPhone>("phone", "Phone");
    TQORxSSN& ssn = form.field<TQORxSSN>("ssn", "SSN");
    TQORMaskEdit& federal = form.field<TQORMaskEdit>("federal", "Federal ID").mask(FederalID);
    TQORMaskEdit& extension = form.field<TQORMaskEdit>("extension", "Ext").mask(PhoneExt);
    TQORMaskEdit& month = form.field<TQORMaskEdit>("month", "Month").monthYear();
    TQORMaskEdit& birthday = form.field<TQORMaskEdit>("birthday", "Birthday").mask(MonthDay);
    TQORxDate& date = form.field<TQORxDate>("date", "Date");
    TQORxDate& born = form.field<TQORxDate>("born", "Born").past();
    TQORDateTime& start = form.field<TQORDateTime>("start", "Start").timeOnly();
    TQORNumEdit& money = form.field<TQORNumEdit>("money", "Money").money();
    TQORNumEdit& hours = form.field<TQORNumEdit>("hours", "Hours").decimals(2);
    TQORNumEdit& whole = form.field<TQORNumEdit>("whole", "Quantity").whole();
    form.field<TQORxEdit>("next", "Next");
    form.open();

    const struct {
        TQORPanel& field;
        const char* sql;
        std::initializer_list<const char*> ways;
    } cases[] = {
        {phone,
         "'7735550151'",
         {"7735550151", "773-555-0151", "(773) 555-0151", "(773)555-0151", "(773) 555 0151", "773.555.0151", "773 555 0151", "773/555-0151",
          "773 5550151", "773-5550151", "17735550151", "1-773-555-0151", "1 (773) 555-0151", "+1 773 555 0151", "+17735550151",
          "773-555-0151 x12"}},
        {phone, "'2015550151'", {"2015550151", "(201) 555-0151"}}, // no year
        {ssn, "'123456789'", {"123456789", "123-45-6789", "123 45 6789", "123.45.6789"}},
        {federal, "'123456789'", {"123456789", "12-3456789", "12 3456789"}},
        {extension, "'123'", {"123", "x123", "ext. 123"}},
        {month, "'092019'", {"092019", "0919", "9/2019", "9/19", "09/2019", "9-2019", "9.19"}},
        {birthday, "'0704'", {"0704", "7/4", "07/04", "7-4", "7.4", "7/4/1980"}},
        {date,
         "'01/05/2027'",
         {"01052027", "010527", "1/5/27", "1-5-27", "1.5.27", "1 5 27", "1/5/2027", "01/05/2027", "2027-01-05", "1 / 5 / 27",
          "1/5/27 8:30 AM", "01/05/2027 00:00:00", "January 5, 2027", "5 Jan 2027", "Tue, Jan. 5 2027"}},
        {born, "'07/04/1970'", {"7/4/70", "070470", "7-4-1970"}},
        {start, "'01/01/1900 08:30 AM'", {"8:30", "830", "0830", "8.30", "8 30", "8:30a", "8:30 AM", "8:30 a.m.", "08:30:00"}},
        {start, "'01/01/1900 08:30 PM'", {"20:30", "830p", "8:30 pm", "8.30 p.m."}},
        {money, "1234.5", {"1234.50", "1234.5", "1,234.50", "$1,234.50", "1234,50", "1.234,50", "1,234.50 USD", "+1234.5"}},
        {money, "-12.5", {"-12.50", "-$12.50"}},
        {hours, "7.5", {"7.5", "7,5", "07.50", "7.50 h"}},
        {whole, "12", {"12", "12.00", "012"}},
    };
    for (const bool pasted : {false, true})
        for (const auto& [field, sql, ways] : cases)
            for (const char* way : ways) {
                field.Load({});
                field.FocusEdit();
                QApplication::clipboard()->setText(way);
                if (pasted)
                    QTest::keyClick(QApplication::focusWidget(), Qt::Key_V, Qt::ControlModifier);
                else
                    QTest::keyClicks(QApplication::focusWidget(), way);
                form.fieldNamed(u"next")->FocusEdit();
                QApplication::processEvents();
                EXPECT_EQ(field.GetSQLText(), sql) << (pasted ? "pasted " : "typed ") << way;
            }
    EXPECT_TRUE(heard.texts.isEmpty()) << heard.texts.join('\n').toStdString();
}

TEST(Written, is_corrected_in_its_middle) {
    Form form;
    TQORxPhone& phone = form.field<TQORxPhone>("phone", "Phone");
    form.open();
    auto* line = qobject_cast<QLineEdit*>(phone.edit());
    const struct {
        int cursor;
        const char *keys, *shown;
    } cases[] = {{1, "31", "(313) 555-0151"},      // digits take the place of others
                 {4, "6", "(773) 655-0151"},       // past the signs
                 {2, "-6", "(773) 655-0151"},      // to the next part
                 {9, "\b6", "(773) 556-0151"},     // what was taken away is filled again
                 {14, "\b\b99", "(773) 555-0199"}, //
                 {14, "7", "(773) 555-0151"},      // there is no room
                 {10, "x", "(773) 555-0151"}};     // nor for letters
    for (const auto& [cursor, keys, shown] : cases) {
        phone.Load("7735550151");
        phone.FocusEdit();
        line->setCursorPosition(cursor);
        for (const char* key = keys; *key; ++key) *key == '\b' ? QTest::keyClick(line, Qt::Key_Backspace) : QTest::keyClick(line, *key);
        EXPECT_EQ(line->text(), shown) << cursor << keys;
    }
}

} // namespace

/*
 * Opens a list of screens one after another, puts 9000 characters into their visible text fields
 * and compares what stays there with the length of the column behind each. The keys that the
 * screens need are asked from the database first. A field passes if it has cut the text to its
 * column, or if it keeps more but calls it unacceptable.
 */
#include "controls/fields/memo.h"
#include "controls/fields/text_edit.h"
#include "screens/openers.h"
#include "shell/screens.h"
#include "support/demo.h"

#include <QTest>

// A server that is told to be quiet cuts what is too long for its column. So no field may take more than that.
TEST(Fields, TakeNoMoreThanTheirColumnsHold) {
    DemoSession session;
    RegisterAllScreens();
    const auto first = [](const char* column, const char* table) {
        return db1.ExecuteCommand(QString("SELECT MIN(%1) FROM %2").arg(QLatin1String(column), QLatin1String(table)));
    };
    // MIN gives the lowest key in use, so the test depends on no fixed key numbers.
    const QString employee = first("Employee_ID", "EmployeeMaster"), customer = first("Customer_ID", "CustomerMaster"),
                  division = first("Division_ID", "DivisionMaster"), contact = first("Contact_ID", "ContactMaster"),
                  order = first("Order_ID", "OrderMaster"), career = first("Order_ID", "OrderCareer"),
                  assignment = first("Assignment_ID", "OrderAssignment");
    const Opening screens[] = {
        {"EM01", employee},     {"EM04", {}, employee}, {"EM08", {}, employee},
        {"EM11", {}, employee}, {"EM12", {}, employee}, {"EM13", {}, employee},
        {"EM33", {}, employee}, {"EM34", {}, employee}, {"CM02", customer},
        {"CM03", {}, customer}, {"CM04", {}, customer}, {"CM07", {}, customer},
        {"BP03", {}, customer}, {"DV02", division},     {"WS01", {}, customer},
        {"WS02", division},     {"CT03", contact},      {"AV01"},
        {"OM01", order},        {"OM08", career},       {"OA02", assignment},
        {"DV04", {}, division}, {"DV07", {}, division}, {"HT02", {}, employee, "HISTORY", "EM"},
    };
    int checked = 0;
    for (const Opening& opening : screens) {
        SCOPED_TRACE(opening.screen.toStdString());
        ASSERT_TRUE(OpenScreen(opening));
        ASSERT_FALSE(g_wq.forms().isEmpty());
        TBForm* form = g_wq.forms().last();
        for (TQORPanel* field : form->fields()) {
            // Masks and dates have a length of their own, and nobody types into a hidden field.
            const QByteArray kind = field->metaObject()->className();
            // These names are compared exactly: a derived class that reports a name of its own is
            // passed over until it is added here.
            const bool text = kind == "TQORxEdit" || kind == "TQORxEditKey" || kind == "TQORLinkEdit" || kind == "TQORxMemo";
            if (!text || field->A_QORTColumn.isEmpty() || field->A_QORNumeric || !field->A_IncludeWhenSave || field->isHidden()) continue;
            // A column without a character length, such as a number, gives NULL and so 0. Its
            // field has to refuse the nines or stay empty.
            const int room = db1.ExecuteCommand(QString("SELECT ISNULL(CHARACTER_MAXIMUM_LENGTH, 0) FROM INFORMATION_SCHEMA.COLUMNS "
                                                        "WHERE TABLE_NAME = '%1' AND COLUMN_NAME = '%2'")
                                                    .arg(field->A_QORTable, field->A_QORTColumn))
                                 .toInt();
            // The server reports -1 for a column without a limit (MAX), where nothing is too long.
            if (room < 0) continue;
            // More than the 8000 bytes that a column with a stated length can have, so each of
            // them would overflow.
            field->SetEditText(QString(9000, u'9'));
            const bool fits = field->GetEditText().size() <= room;
            EXPECT_TRUE(fits || !field->Acceptable()) << field->A_QORTColumn.toStdString(); // a name that is looked up is no key
            field->ClearChange();
            ++checked;
        }
        delete form;
    }
    // Fails if the conditions above skip so much that the loop proves little.
    EXPECT_GT(checked, 150);
}

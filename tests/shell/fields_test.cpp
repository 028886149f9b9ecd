/*
 * Works the fields of the record screens as a user would: fills them in, leaves them, saves,
 * deletes, jumps, looks up and exports, then checks what the windows show. Most of the tests hand
 * a callback to VisitRecords, which passes it a function that opens the record; the callback opens
 * it as often as it needs and deletes the window itself. takesTyping, fill and nameAnother decide
 * which fields are changed and to what. Windows are held in a QPointer where a command may close
 * them, and the messages collected in Heard are cleared just before the step they are to explain.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/label.h"
#include "controls/fields/link_edit.h"
#include "controls/fields/number_edit.h"
#include "controls/fields/phone_edit.h"
#include "controls/widgets/side_menu.h"
#include "core/dates.h"
#include "screens/forms/list_form.h"
#include "screens/forms/record_form.h"
#include "screens/records/record_actions.h"
#include "screens/records/record_summary.h"
#include "shell/every_screen.h"
#include "shell/told.h"
#include "support/heard.h"
#include "support/person.h"
#include "support/same_day.h"
#include "support/windows.h"

#include <QAction>
#include <QDirIterator>
#include <QPointer>
#include <QRegularExpression>
#include <QToolButton>

namespace {

// Tells which fields the tests may change: bound to a column, writable and not hidden. isHidden is
// true only for a widget that was hidden itself, not for one inside a hidden panel, so the direct
// parent is asked too. Higher ancestors are not, which leaves in a field whose panel is not hidden
// but stands in something that is.
bool takesTyping(const TQORPanel& field) {
    const bool follows = field.A_QORTable == "OrderMaster" && field.objectName() == "pdcbStatus"; // from its people and dates
    return !field.A_QORTColumn.isEmpty() && !field.IsReadOnly() && !field.isHidden() && !field.parentWidget()->isHidden() &&
           !qobject_cast<const TQORLabel*>(&field) && !follows;
}

// Another value than it has, as long as it may be. A key stays where there is one.
void fill(TQORPanel& field, int number) {
    // Looked up by column in lower case and ahead of any type of field, so these values win over
    // the general ones below. The four percentages come to 100 together.
    static const QMap<QString, QString> given{{"assignment_requirement", "B02"}, // nobody has it yet
                                              {"birthday", "0520"},
                                              {"employee_id", ""}, // of a career order: who has accepted it
                                              {"pipeline_probability", "0"},
                                              {"recruit1pct", "25"},
                                              {"recruit2pct", "25"},
                                              {"sales1pct", "25"},
                                              {"sales2pct", "25"}};
    // The number makes the values of one record differ from each other: field 7 gets the digits
    // 107, so a phone becomes 3125550107. They stay three digits long up to number 899, which
    // keeps phones at ten digits and the nine-digit numbers at nine.
    const QString before = field.GetEditText(), column = field.A_QORTColumn.toLower(), digits = QString::number(100 + number);
    if (given.contains(column)) return field.SetEditText(given[column]);
    // The comparison serves as the index: a combo on its first item goes to the second (1), one on
    // another item or on none goes to the first (0).
    if (auto* combo = qobject_cast<TQORCombo*>(&field)) return combo->SetItemIndex(combo->GetItemIndex() == 0);
    if (qobject_cast<TQORCheckbox*>(&field)) return field.SetEditText(before == "1" ? "0" : "1");
    // Stays between 1 and 50: number 49 gives 50, and number 50 starts again at 1.
    if (qobject_cast<TQORNumEdit*>(&field)) return field.SetEditText(QString::number(number % 50 + 1));
    if (qobject_cast<TQORxPhone*>(&field)) return field.SetEditText("3125550" + digits);
    if (qobject_cast<TQORxSSN*>(&field)) return field.SetEditText("312555" + digits);
    if (qobject_cast<TQORMaskEdit*>(&field)) return field.SetEditText("052019"); // a month
    // The day before the one it holds, or yesterday if it holds no valid date, so the value
    // changes in both cases.
    if (const auto* date = qobject_cast<TQORxDate*>(&field))
        return field.SetEditText(DateText((date->GetDate().isValid() ? date->GetDate() : QDate::currentDate()).addDays(-1)));
    // A status text with F2 marks a field with a lookup, where made-up text would name no record.
    // A filled one is left alone; an empty one gets the highest value already in its own column.
    if (field.StatusMsg().contains("F2")) {
        if (before.isEmpty()) field.SetEditText(db1.ExecuteCommand(QString("SELECT MAX(%1) FROM %2").arg(column, field.A_QORTable)));
        return;
    }
    // The longest comes first: 9000 digits, which a field may cut to its own length. If it finds
    // them unacceptable, three digits, a mail address and a web address follow, and the first that
    // it accepts stays. If it accepts none, the old text returns.
    for (const QString& text : {digits.repeated(3000), digits, "a" + digits + "@example.com", "www.example" + digits + ".com"}) {
        field.SetEditText(text);
        if (field.Acceptable()) return;
    }
    field.SetEditText(before);
}

// Another record than the one whose key it holds: the last that is in use.
void nameAnother(TQORPanel& field) {
    // Eight digits are a record key here. Other content, such as a name or nothing, is left as it
    // is, because the query below could not exclude the present record by it.
    static const QRegularExpression key("^\\d{8}$");
    const QString now = field.GetEditText();
    if (!key.match(now).hasMatch() || !field.StatusMsg().contains("F2")) return;
    const QString other =
        db1.ExecuteCommand(QString("SELECT MAX(%1) FROM %2 WHERE %1 <> '%3'").arg(field.A_QORTColumn, field.A_QORTable, now));
    // MAX over no rows is NULL, so with a single record in use the field keeps its key.
    if (!other.isEmpty()) field.SetEditText(other);
}

} // namespace

// Also as long as they may be, and empty; of a new record as well.
TEST(Fields, ComeBackAsTheyWereSaved) {
    // Each record is opened twice, once to be filled and once to be emptied, and saved both times.
    // The texts are noted just before the save and compared with what the window shows afterwards.
    AllScreens session;
    Heard heard;
    const DialogsAside aside;
    Configure(Key::KeepListOpenBox, "Yes");
    const QStringList ofSeveral{"DV02", "OM01", "OM08"}; // begin with keys that have to go together
    int compared = 0;
    VisitRecords([&](const std::function<TBaseForm*()>& open) {
        for (const bool fills : {true, false}) {
            QPointer<TBaseForm> record = open();
            ASSERT_TRUE(record);
            const bool isNew = record->Key().isEmpty();
            SCOPED_TRACE(record->GetScreenID().toStdString() + (isNew ? " new" : fills ? " filled" : " emptied"));
            QAction* save = record->findChild<TQORSmoothMenu*>()->MenuItemByCaption("Save");
            // Leaves the callback and not just this pass: a record that can't be saved is done
            // with, and a new one gets only the filling pass, since without any values there would
            // be nothing to save.
            if (!save || !save->isEnabled() || (isNew && (!fills || ofSeveral.contains(record->GetScreenID())))) return delete record;
            int number = 0;
            // In a new record only the empty fields are filled, so what the screen has preset
            // stays. When emptying, required fields and radio buttons keep their values, as the
            // save would otherwise be refused or no choice be left.
            for (TQORPanel* field : record->fields())
                if (!takesTyping(*field) || (isNew && !field->GetEditText().isEmpty()))
                    continue;
                else if (fills)
                    fill(*field, ++number);
                else if (!field->A_QORRequired() && !qobject_cast<TQORRadioButton*>(field))
                    field->Clear();
            if (QWidget* last = record->focusWidget()) last->clearFocus(); // or a window that comes forward late does it while it saves
            QMap<QString, QString> typed;
            // Read only after all fields have been changed, since a field may cut its text and a
            // later one may change an earlier one. This is what the save really gets.
            for (const TQORPanel* field : record->fields())
                if (takesTyping(*field)) typed[field->objectName()] = field->GetEditText();
            heard.texts.clear();
            save->trigger();
            const std::string said = heard.texts.join(u'\n').toStdString();
            // A new record whose window is still open must have received its key.
            EXPECT_FALSE(isNew && record && record->Key().isEmpty()) << said;
            // An existing record is opened afresh, so that the comparison doesn't read back the
            // text still standing in the old window. A new one is compared in the window that
            // saved it, if that is still there.
            if (!isNew) {
                delete record;
                record = open();
                EXPECT_TRUE(record);
            }
            for (const auto& [name, text] : typed.asKeyValueRange()) {
                if (!record) break; // a new one that has closed
                // Only the first 300 characters count, which keeps a failure readable when a field
                // holds thousands.
                EXPECT_EQ(record->fieldNamed(name)->GetEditText().left(300).toStdString(), text.left(300).toStdString())
                    << name.toStdString() << ' ' << said;
                ++compared;
            }
            delete record;
        }
    });
    EXPECT_GT(compared, 2000);
}

// What the server refuses stays in its window, and nobody is told that it is stored or gone.
TEST(Fields, AreKeptWhereTheServerRefusesThem) {
    // Puts a trigger that throws on nearly every table, then saves and deletes in each window. A
    // refusal has to leave the window open and the changes pending, with no word of success.
    AllScreens session;
    Heard heard;
    const DialogsAside aside;
    Configure(Key::KeepListOpenBox, "Yes");
    QString refuse;
    // An AFTER trigger runs even for a statement that touches no row, so that is refused too.
    // CREATE TRIGGER has to stand first in its batch, hence an EXECUTE for each table; the quotes
    // are doubled because the text lies inside a string. The two tables named here can still be
    // written to.
    for (const QString& table :
         db1.Query("SELECT name FROM SYSOBJECTS WHERE type = 'U' AND name NOT IN ('CFG_Lock', 'UserProfileSettings')").texts())
        refuse += QString("EXECUTE ('CREATE TRIGGER [%1_Refuses] ON [%1] AFTER INSERT, UPDATE, DELETE AS THROW 50000, ''Not today.'', 1') ")
                      .arg(table);
    // These two rows have to be in before the triggers, which would refuse them as well.
    db1.Execute("INSERT INTO CustomerMaster (Customer_ID, Customer_Name) VALUES ('19999999', 'Elm') "
                "INSERT INTO DivisionMaster (Division_ID, Customer_ID, Division_Name) VALUES ('29999999', '10000004', 'Elm')");
    Define(refuse);
    int refused = 0;
    const auto ask = [&](const std::function<TBaseForm*()>& open) {
        for (const char* command : {"Save", "Delete"}) {
            const QPointer<TBaseForm> record = open();
            ASSERT_TRUE(record);
            // Runs at each way out of the pass, also at continue. If the command has closed the
            // window, the pointer is null and delete does nothing.
            const auto ends = qScopeGuard([&] { delete record; });
            SCOPED_TRACE(record->GetScreenID().toStdString() + ' ' + command);
            QAction* action = record->findChild<TQORSmoothMenu*>()->MenuItemByCaption(command);
            if (record->Key().isEmpty() || !action || !action->isEnabled()) continue;
            // A save needs a change to send, and one plain text field is enough. typeid takes
            // exactly this class, so derived fields with formats of their own are left out.
            if (*command == 'S')
                for (TQORPanel* field : record->fields())
                    if (takesTyping(*field) && typeid(*field) == typeid(TQORxEdit) && !field->StatusMsg().contains("F2")) {
                        fill(*field, 1);
                        break;
                    }
            heard.texts.clear();
            action->trigger();
            const QString said = heard.texts.join(u'\n');
            // Without the text of the trigger no statement was refused, for instance because the
            // screen itself stopped the command. Such a pass proves nothing and isn't counted.
            if (!said.contains("Not today")) continue; // it wasn't asked
            ++refused;
            EXPECT_TRUE(record && record->isVisible()) << said.toStdString();
            EXPECT_FALSE(said.contains("success") || said.contains("Record deleted")) << said.toStdString();
            // After a refused save the window must still know that it has changes. A window that
            // is gone has already failed above.
            EXPECT_TRUE(*command == 'D' || !record || record->AnyChanges()) << said.toStdString();
        }
    };
    VisitRecords(ask);
    for (const auto& [screen, free] : {std::pair{"EM01", "00000160"}, // nothing else keeps them
                                       {"CM02", "19999999"},
                                       {"DV02", "29999999"},
                                       {"CT03", "30000006"},
                                       {"AV01", "00000003"},
                                       {"OM01", "40000010"}})
        ask([screen = screen, free = free] { return &Open<TBaseForm>({.screen = screen, .record = free}); });
    EXPECT_GT(refused, 40);
}

// What others show when a field has been filled in and left, from the top of a record to its end.
TEST(Fields, ShowWhatFollowsFromThem) {
    // Takes a picture of the whole window before and after each field is filled in, and records
    // the differences by screen and field. Changes add up, as the window isn't reopened between
    // fields, so the order of the fields is part of the result.
    const SameDay day;
    AllScreens session;
    Heard heard;
    const DialogsAside aside;
    Configure(Key::KeepListOpenBox, "Yes");
    Told file("follows");
    VisitRecords([&](const std::function<TBaseForm*()>& open) {
        const QPointer<TBaseForm> record = open();
        ASSERT_TRUE(record);
        const auto shown = [&] {
            // A read-only, required field with the text Elm is noted as "Elm, kept, required", so
            // a change of state shows even when the text stays the same.
            QMap<QString, QString> all;
            for (const TQORPanel* field : record->fields())
                all[field->objectName()] = field->isHidden()
                                               ? "hidden"
                                               : field->GetEditText().simplified().left(40) + (field->IsReadOnly() ? ", kept" : "") +
                                                     (field->A_QORRequired() ? ", required" : "");
            all["title"] = record->windowTitle();
            for (const RecordSummary* other : record->findChildren<RecordSummary*>())
                all[other->objectName()] = other->Text().simplified().left(60);
            return all;
        };
        const QString name = record->GetScreenID() + (record->Key().isEmpty() ? " new" : "");
        QStringList told;
        int number = 0;
        for (const QPointer<TQORPanel> field : record->fields()) {
            if (!takesTyping(*field)) continue;
            const QMap<QString, QString> before = shown();
            heard.texts.clear();
            const QString had = field->GetEditText();
            fill(*field, ++number);
            // fill leaves a key that is already there, and then nothing would follow. Another
            // record's key is tried instead.
            if (field->GetEditText() == had) nameAnother(*field);
            field->leave();
            // Lets work that was queued on leaving run before the second picture is taken. It may
            // also close the window, hence the check after it.
            QCoreApplication::processEvents();
            if (!record) break;
            QStringList others = heard.texts;
            // The field itself is left out, since its own change is no consequence. A name missing
            // from the first picture compares as empty, so one that has appeared since is noted if
            // it shows something.
            for (const auto& [other, text] : shown().asKeyValueRange())
                if (other != field->objectName() && text != before[other]) others += other + ' ' + text;
            if (!others.isEmpty()) told += field->objectName() + ": " + others.join("; ").simplified();
        }
        delete record;
        if (!told.isEmpty()) file.Add(name, {}, told);
    });
}

// A key jumps to its own record, and its lookup gives it that of the row that was chosen.
TEST(Fields, LeadToTheRecordsThatTheyName) {
    // A click on a lookup doesn't return while its modal dialog is open, so a timer acts inside
    // the dialog. The callback below steers it with chooses and reads the result from chosen and
    // empty.
    AllScreens session;
    const Heard agree;
    Configure(Key::KeepListOpenBox, "Yes");
    const QStringList mayBeEmpty{"Customer Order PO Tracking", "Lookup Selection", "Worksite Supplement Lookup"}; // few customers have any
    QString chosen, empty;
    bool chooses = true;
    QTimer choose;
    QObject::connect(&choose, &QTimer::timeout, &choose, [&] {
        const QPointer<QDialog> dialog(qobject_cast<QDialog*>(QApplication::activeModalWidget()));
        auto* rows = dialog ? dialog->findChild<TQORGridSQL*>() : nullptr;
        // While chooses is false each dialog is turned down at once, which tests that cancelling
        // changes nothing.
        if (dialog && !chooses) return dialog->done(QDialog::Rejected);
        if (rows && rows->GetRowCount() == 0) QTest::keyClick(dialog, Qt::Key_F5); // it waits for a name
        // Still no rows after F5: the title is kept so that the failure can name the dialog.
        if (rows && rows->GetRowCount() == 0 && !mayBeEmpty.contains(dialog->windowTitle())) empty = dialog->windowTitle();
        if (rows && rows->GetRowCount() > 1) {
            rows->SetRow(2);
            chosen = rows->RowKey();
            QTest::keyClick(dialog, Qt::Key_F3);
        }
        // Whatever happened above, the dialog must not stay open, or the click that opened it
        // would never return.
        if (dialog && dialog->isVisible()) dialog->done(QDialog::Rejected);
    });
    choose.start(1);
    static const QRegularExpression key("^\\d{8}$");
    int jumps = 0, lookups = 0;
    VisitRecords([&](const std::function<TBaseForm*()>& open) {
        const std::unique_ptr<TBaseForm> record(open());
        for (TQORPanel* field : record->fields())
            for (QToolButton* button : field->findChildren<QToolButton*>()) {
                const QString before = field->GetEditText();
                // A jump counts only from a field with an eight-digit key. Other jump buttons are
                // skipped, while lookups are tried with any content.
                const bool isJump = button->toolTip() == "Jump" && key.match(before).hasMatch();
                if (!button->isEnabled() || button->isHidden() || (!isJump && button->toolTip() != "Lookup")) continue;
                SCOPED_TRACE(record->GetScreenID().toStdString() + ' ' + field->objectName().toStdString());
                if (!isJump) {
                    chooses = false;
                    // Gives an empty field something to lose, so a cancelled lookup that clears it
                    // is noticed. The old text is put back before the second click, the one that
                    // chooses.
                    if (before.isEmpty() && typeid(*field) == typeid(TQORxEdit)) field->SetEditText("77");
                    const QString typed = field->GetEditText();
                    button->click();
                    EXPECT_EQ(field->GetEditText().toStdString(), typed.toStdString()) << "though nothing was chosen";
                    field->SetEditText(before);
                    chooses = true;
                }
                chosen.clear();
                empty.clear();
                button->click();
                EXPECT_EQ(empty.toStdString(), "") << "offers nothing";
                if (isJump) {
                    TBForm* there = g_wq.CurrentForm();
                    EXPECT_EQ(there->Key(), before);
                    // A key may name the very record it stands in. That window belongs to the
                    // unique_ptr and would be deleted twice.
                    if (there != record.get()) delete there;
                    ++jumps;
                } else if (key.match(chosen).hasMatch() && field->objectName() != "pdePlaced") { // he is made an offer
                    const QString now = field->GetEditText();
                    // Some fields show the name of the contact in place of the key, so either will
                    // do.
                    EXPECT_TRUE(now == chosen || now == ContactName(chosen)) << now.toStdString() << ", not " << chosen.toStdString();
                    ++lookups;
                }
            }
    });
    EXPECT_GT(jumps, 50);
    EXPECT_GT(lookups, 30);
}

// The card says in each place which field stands there.
TEST(Fields, GoIntoTheAddressBook) {
    // Fills each field with a text made from its own label, exports the record and compares the
    // card byte for byte. A field that lands in the wrong place shows there under its label.
    AllScreens session;
    User.MSOutlookAccessOK = true;
    const std::pair<Opening, const char*> cards[] = {
        {{"EM01", "00000001"},
         "FN:Its First Name Its Last Name\r\nN:Its Last Name;Its First Name;;Its Salutation;\r\n"
         "NICKNAME:Its Nickname\r\nADR;TYPE=WORK:;;Its Address 1\\nIts Address 2;Chicago;IL;60632;\r\n"
         "TEL;TYPE=WORK,VOICE:3125550101\r\nTEL;TYPE=WORK,FAX:3125550105\r\nEMAIL:ann@example.com\r\n"
         "URL:www.example.com\r\nX-CUSTOMERID:[Calvane-E:00000001]\r\n"},
        {{"CT03", "30000001"},
         "FN:Its First Name Its Last Name\r\nN:Its Last Name;Its First Name;;Its Salutation;\r\n"
         "NICKNAME:Its Nickname\r\nTITLE:Its Title\r\nORG:Lakeshore Distribution - Elk Grove Warehouse\r\n"
         "ADR;TYPE=WORK:;;Its Address 1\\nIts Address 2;Oak Park;IL;60301;\r\nTEL;TYPE=WORK,VOICE:3125550101-Its\r\n"
         "TEL;TYPE=WORK,FAX:3125550103\r\nTEL;TYPE=CELL:3125550102\r\nEMAIL:ann@example.com\r\n"
         "URL:www.example.com\r\nX-CUSTOMERID:[Calvane:30000001]\r\n"}};
    for (const auto& [person, card] : cards) {
        TBForm& form = Open(person);
        int phones = 0;
        for (TQORPanel* field : form.fields())
            if (field->IsReadOnly() || field->isHidden())
                continue;
            else if (qobject_cast<TQORxPhone*>(field))
                field->SetEditText(QString::number(3125550101 + phones++));
            else if (qobject_cast<TQORLinkEdit*>(field))
                field->SetEditText(field->GetEditText().contains('@') ? "ann@example.com" : "www.example.com");
            else if (typeid(*field) == typeid(TQORxEdit))
                field->SetEditText("Its " + field->GetLabel());
        Click(form, "Export to Outlook");
        // If no file with the key in its name was written, next gives an empty path and the open
        // below fails the test.
        QDirIterator files(session.folder(), {"*" + person.record + "*.vcf"}, QDir::Files, QDirIterator::Subdirectories);
        QFile file(files.next());
        ASSERT_TRUE(file.open(QIODevice::ReadOnly));
        EXPECT_EQ(file.readAll().toStdString(), std::string("BEGIN:VCARD\r\nVERSION:3.0\r\n") + card + "END:VCARD\r\n");
    }
}

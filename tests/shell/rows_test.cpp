/*
 * Walks through the program's screens with the demo data and checks that lists, the records they
 * open and the commands that lead to them agree. A screen is opened by OpenScreen or
 * DoRecordAction, found as g_wq.CurrentForm(), examined and then closed with CloseEverything, so
 * that the next one starts from an empty desk. The helpers at the top find a list with rows,
 * compare a row with a form field by field, and compare a table before and after a save. Several
 * tests count what they examined, because a walk that met nothing would otherwise pass.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/date_range.h"
#include "controls/fields/key_edit.h"
#include "controls/grid/grid.h"
#include "controls/widgets/side_menu.h"
#include "core/handler.h"
#include "screens/forms/list_form.h"
#include "screens/forms/maintenance_form.h"
#include "screens/records/record_context.h"
#include "screens/records/record_summary.h"
#include "screens/session/command_line.h"
#include "shell/every_screen.h"
#include "shell/screens.h"
#include "support/demo.h"
#include "support/heard.h"
#include "support/row_menu.h"
#include "support/windows.h"

#include <QAction>
#include <QPointer>
#include <QTabBar>
#include <QTableView>

namespace {

// A list with rows, whoever's they are; null where the demo agency has none.
TBaseViewGridForm* filled(const QString& screen) {
    // Owners are tried as keys of eight digits, so 7 becomes 00000007. The first list with rows is
    // returned still open, and the caller has to close it. If the screen isn't a list at all,
    // another owner wouldn't change that and the search ends at once.
    for (int owner = 1; owner <= 20; ++owner) {
        runHandler([&] { OpenScreen({.screen = screen, .owner = QString("%1").arg(owner, 8, 10, QChar('0'))}); });
        auto* list = dynamic_cast<TBaseViewGridForm*>(g_wq.CurrentForm());
        if (list && list->viewGridSQL().GetRowCount() == 0) QTest::keyClick(list, Qt::Key_F5); // a lookup waits for a name
        if (list && list->viewGridSQL().GetRowCount() > 0) return list;
        CloseEverything();
        if (!list) return nullptr;
    }
    return nullptr;
}

// Makes texts comparable that differ in punctuation and case: "REG - Regional agency" becomes
// "regregionalagency". A lone 0 counts as empty.
QString plain(const QString& text) { return text == "0" ? QString() : QString(text).remove(QRegularExpression("\\W")).toLower(); }

ResultSet rowsOf(const QString& table) { return db1.Query("SELECT * FROM " + table); }

// Columns that hold something else by now. A day has lost its time, and nothing may be 0.
QStringList differences(const ResultSet& before, const ResultSet& now) {
    const auto plainly = [](const QString& text) {
        return text.contains(u'/')                                                   ? text.section(u' ', 0, 0)
               : text.toDouble() == 0 && !text.contains(QRegularExpression("[^0.]")) ? QString()
                                                                                     : text;
    };
    // Rows are paired by their position, so with a different number of them a comparison by column
    // would mean nothing.
    if (before.rowCount() != now.rowCount()) return {"its rows"};
    QStringList columns;
    for (int column = 0; column < now.columnCount(); ++column) {
        const QString name = now.column(column).name;
        if (name == "ModifyDatetime" || name == "End_Estimate_Date") continue; // a career order's follows from its start
        for (int row = 0; row < now.rowCount(); ++row) {
            const QString was = before.value(row, column), is = now.value(row, column);
            // An entry reads like "City Boston is Austin", so a failed test shows the column with
            // its old and its new value.
            if (was != is && plainly(was) != plainly(is)) columns += name + u' ' + was + " is " + is;
        }
    }
    return columns;
}

// What a row says of its record is what the record says.
void compare(const TQORGridSQL& rows, const TBForm& record) {
    for (const TQORPanel* field : record.fields()) {
        QString caption = field->GetLabel().remove(u':');
        // The list may shorten a label: "Customer Name" is looked up as "Customer" if there is no
        // column of the full name. The five characters taken off are " Name".
        if (rows.Layout().indexOf(caption) < 0 && caption.endsWith(" Name")) caption.chop(5);
        if (rows.Layout().indexOf("Employee " + caption) >= 0) caption.prepend("Employee "); // beside that of a request
        // A field without a column in this list can't be compared and is passed over, and so are
        // check boxes.
        if (rows.Layout().indexOf(caption) < 0 || dynamic_cast<const TQORCheckbox*>(field)) continue;
        const QString listed = plain(rows.CellText(caption)), shown = plain(field->GetEditText()); // "REG - Regional agency"
        // Both sides must be filled or both empty. Beyond that one text has to contain the other,
        // so a row with "REG" agrees with a field that shows "REG - Regional agency". For a key
        // field the first condition is enough.
        const bool isSame = listed.isEmpty() == shown.isEmpty() &&
                            (dynamic_cast<const TQORxEditKey*>(field) || shown.contains(listed) || listed.contains(shown));
        EXPECT_TRUE(isSame) << caption.toStdString() << ": " << listed.toStdString() << " or " << shown.toStdString();
    }
}

} // namespace

// A row opens its own record, which says the same as the row. A save of all that it shows changes nothing, and the list hears of it.
TEST(Rows, OpenTheirRecordsAndFollowThem) {
    const AllScreens session;
    const Heard agree;
    const DialogsAside aside;
    // The list must stay open when its record opens, because rows refers to its grid until the end
    // of the round.
    Configure(Key::KeepListOpenBox, "Yes");
    const QStringList chosenOnly{// or ticked
                                 "BK01", "CONVERT", "EM22", "EM39", "PM02", "PS02", "RESUMESTATUS", "SNAPSHOT", "ZM10", "ZS04"};
    const QStringList queues{"ONBOARDING", "SANCTRA"}; // of what has to be done about records
    QSet<QString> seen;
    for (const QString& screen : KnownScreens()) {
        if (elsewhere.contains(screen) || screen == "TASKLIST") continue; // a task is completed there, not changed
        TBaseViewGridForm* list = filled(screen);
        if (!list) continue;
        SCOPED_TRACE(screen.toStdString());
        const TQORGridSQL& rows = list->viewGridSQL();
        // CurrentForm() gives the list itself when a key opens nothing. Comparing with the windows
        // from before tells a new one from that.
        const QList<TBForm*> before = g_wq.forms();
        QTest::keyClick(list, Qt::Key_F4);
        if (TBForm* added = g_wq.CurrentForm(); added && !before.contains(added)) { // "Employee Education - Rosa Quintero"
            const QString owner = list->windowTitle().section(" - ", 1), its = added->windowTitle();
            // Titles may end in the name of the owner. The two are compared only if both have such
            // a part, and one common word is enough.
            EXPECT_TRUE(owner.isEmpty() || !its.contains(" - ") || WordsOf(its).intersects(WordsOf(owner)))
                << "New leads to " << its.toStdString();
            // Removed at once, so that F9 is tried from the list and the form for a new record
            // isn't taken for the one the row opens.
            delete added;
        }
        QTest::keyClick(list, Qt::Key_F9);
        TBForm* record = g_wq.CurrentForm();
        // Holds when exactly one of the two is true: a row opens a record, or its screen is among
        // those where a row is just chosen. A listed screen that starts to open records fails as
        // well.
        EXPECT_NE(record && !before.contains(record), chosenOnly.contains(screen)) << "a row opens its record";
        if (record && !before.contains(record)) {
            EXPECT_TRUE(queues.contains(screen) ||
                        WordsOf(list->windowTitle().section(" - ", 0, 0)).intersects(WordsOf(record->windowTitle().section(" - ", 0, 0))))
                << list->windowTitle().toStdString() << " leads to " << record->windowTitle().toStdString();
            // The key of the row has to appear in the record's key or title, so a record of the
            // right kind but of another row is noticed.
            EXPECT_TRUE((record->Key() + record->windowTitle()).contains(rows.RowKey())) << record->GetScreenID().toStdString();
            compare(rows, *record);
            QMap<QString, ResultSet> stored; // one record tells enough of its screen
            // Every field that belongs to a column is marked as changed, so the save writes all of
            // them and not just what a user touched. The tables are read in the same loop, before
            // anything is written.
            for (TQORPanel* field : record->fields()) {
                if (field->A_QORTColumn.isEmpty()) continue;
                field->SetDataValueChanged(true);
                const QString table = field->A_QORTable.toUpper();
                // Upper case keeps one table from being read twice under two spellings.
                if (!seen.contains(record->GetScreenID()) && !table.isEmpty() && !stored.contains(table)) stored[table] = rowsOf(table);
            }
            // Must come after the loop: with the screen already in seen, no table would be kept
            // and the comparison after the save would have nothing to do.
            seen.insert(record->GetScreenID());
            bool hasHeard = false;
            // Connected before the save is triggered, so the reload that follows it can't be
            // missed. The tables are read again only after that wait.
            QObject::connect(&rows, &TQORGridSQL::sqlDone, &rows, [&] { hasHeard = true; });
            if (QAction* save = record->findChild<TQORSmoothMenu*>()->MenuItemByCaption("Save")) {
                save->trigger();
                EXPECT_SOON(hasHeard) << "the list is as before";
                for (const auto& [table, before] : stored.asKeyValueRange())
                    EXPECT_EQ(differences(before, rowsOf(table)).join(", ").toStdString(), "")
                        << table.toStdString() << " was saved as it was";
            }
        }
        CloseEverything();
    }
}

// What a record's lists show isn't in those of another one; and somebody has something.
TEST(Rows, BelongToOneRecord) {
    AllScreens session;
    const Desktop desktop;
    const Heard agree;
    const DialogsAside aside;
    const QStringList shared{"CM VW82", "CT CT04", "DV CM08", "DV VW23", "DV VW45", "EM EM03", "EM VW72", "EM VW73"}; // codes, one customer
    const QStringList mayBeEmpty{"DV VW83", "EM EM01", "EM VW67", "EM VW74", "OC OM08", "OC VW45", "OC VW84", "OM VW84"};
    // Goes from list to row text to the record that the row was last seen for. The text of all its
    // cells, joined by bars, serves as the identity of a row.
    QMap<QString, QMap<QString, QString>> lists; // whose each row is
    // Goes through every grid in the window, with rows and columns counted from 1. Pending events
    // are handled first, so that a page just turned to can fill its lists.
    const auto read = [&](const QString& list, const TBForm& window, const QString& record) {
        QCoreApplication::processEvents();
        for (const TQORGridSQL* rows : window.findChildren<TQORGridSQL*>())
            for (int row = 1; row <= rows->GetRowCount(); ++row) {
                QString text;
                for (int column = 1; column <= rows->Layout().columns.size(); ++column) text += rows->CellAt(column, row) + u'|';
                // A row met for the first time gets an empty owner here. Seeing it again for the
                // same record is fine, as happens when several pages are read; for another record
                // it is a failure unless the list is a shared one.
                QString& owner = lists[list][text];
                EXPECT_TRUE(owner.isEmpty() || owner == record || shared.contains(list))
                    << list.toStdString() << " shows " << text.toStdString() << " for " << owner.toStdString() << " and "
                    << record.toStdString();
                owner = record;
            }
    };
    using enum TQORContext;
    // Each kind has its own first number, and four are tried from there: customers 10000001 to
    // 10000004, for example. Numbers without a record are skipped. Orders and career orders share
    // a range, but the letters of the kind in the list's name keep their rows apart.
    constexpr std::pair<TQORContext, int> kinds[] = {{Employee, 1},     {Customer, 10000001},    {Division, 20000001},  {Contact, 30000001},
                                                     {Order, 40000001}, {CareerOrder, 40000001}, {Assignment, 50000001}};
    for (const auto& [kind, first] : kinds)
        for (int number = first; number < first + 4; ++number) {
            const QString record = QString("%1").arg(number, 8, 10, QChar('0'));
            if (!RecordExists(kind, record)) continue;
            for (const RecordAction& action : ActionsFor(kind)) {
                const QString screen = action.screen, list = ContextLetters(kind) + ' ' + screen;
                if (screen.isEmpty() || (elsewhere + showNothing + QStringList{"DOSSIER"}).contains(screen)) continue;
                DoRecordAction(kind, record, action.tag);
                if (const QPointer<TBForm> window = g_wq.CurrentForm()) {
                    // Creates the entry even if no row follows. Without it a list that is empty
                    // for everybody would be absent from the last loop and go unnoticed.
                    if (window->findChild<TQORGridSQL*>()) lists[list];
                    read(list, *window, record);
                    for (QTabBar* pages : window->findChildren<QTabBar*>())
                        for (int page = 1; page < pages->count() && pages->isVisible(); ++page) {
                            pages->setCurrentIndex(page);
                            read(list, *window, record);
                        }
                }
                CloseEverything();
            }
        }
    for (const auto& [list, owners] : lists.asKeyValueRange())
        EXPECT_TRUE(!owners.isEmpty() || mayBeEmpty.contains(list)) << list.toStdString() << " shows nothing for anybody";
}

// Another choice above a list fills it anew.
TEST(Rows, FollowWhatIsChosenAboveThem) {
    AllScreens session;
    const Desktop desktop;
    const Heard agree;
    const DialogsAside aside;
    int choices = 0;
    VisitEveryScreen([&](const QString& name, const std::function<void()>& open) {
        runHandler(open);
        auto* list = dynamic_cast<TBaseViewGridForm*>(g_wq.CurrentForm());
        bool isFilled = false;
        // For a window that isn't a list nothing is connected, and both loops below run over empty
        // lists.
        if (list) QObject::connect(&list->viewGridSQL(), &TQORGridSQL::sqlDone, list, [&] { isFilled = true; });
        const auto choose = [&](const QString& what, const std::function<void()>& choice) {
            // Reset right before the choice, so the filling at the opening of the screen or after
            // an earlier choice doesn't count for this one.
            isFilled = false;
            choice();
            EXPECT_SOON(isFilled) << name.toStdString() << " doesn't mind its " << what.toStdString();
            ++choices;
        };
        for (TDateRange* days : list ? list->findChildren<TDateRange*>() : QList<TDateRange*>())
            choose("days", [&] { days->SetYear(2020); });
        for (TQORPanel* field : list ? list->fields() : QList<TQORPanel*>())
            if (auto* combo = qobject_cast<TQORCombo*>(field); combo && !combo->isHidden())
                choose(combo->GetLabel(), [&] { combo->SetItemIndex(combo->GetItemIndex() == 0); });
        // The comparison gives the new index: 1 if item 0 was chosen and 0 otherwise. The choice
        // is therefore a different one each time, which a reload depends on.
        CloseEverything();
    });
    EXPECT_GT(choices, 5);
}

// Whom a mail goes to: one or all of them.
TEST(Rows, AreTickedForMail) {
    const AllScreens session;
    const Heard agree;
    Configure(Key::RavlsCustom, "Yes");
    User.MSWordAccessOK = User.MSOutlookAccessOK = true;
    int ticked = 0;
    for (const QString& screen : KnownScreens()) {
        if (elsewhere.contains(screen) || showNothing.contains(screen)) continue;
        // Held by pointer so that it can end before its scope does: dialogs are put aside while a
        // list is searched for, but no longer when the menu commands run.
        std::unique_ptr<DialogsAside> aside(new DialogsAside);
        TBaseViewGridForm* list = filled(screen);
        aside.reset();
        for (const QString way : {"Email", "SMS"}) {
            if (!list || list->viewGridSQL().Layout().indexOf(way + " ?") < 0) continue;
            TQORGridSQL& rows = list->viewGridSQL();
            // One character for each row, so three ticked rows give "111". The length of the text
            // then stands for the number of rows.
            const auto ticks = [&] {
                QString all;
                for (int row = 1; row <= rows.GetRowCount(); ++row) all += rows.CellText(way + " ?", row);
                return all;
            };
            SCOPED_TRACE((screen + ' ' + way).toStdString());
            // The order matters, since each command starts from what the last one left. Of three
            // rows, all are ticked, then none, then one, then none again; a single Select before
            // Unselect All would still find all three ticked.
            for (const auto& [command, all, on] : {std::tuple{"Select All for ", true, true},
                                                   {"Unselect All for ", true, false},
                                                   {"Select for ", false, true},
                                                   {"Unselect for ", false, false}}) {
                const QByteArray caption = (command + way).toLatin1();
                // A list may have the column without offering every command for it. Those it lacks
                // are passed over and not counted.
                if (!Offers(rows.view(), caption.constData())) continue;
                Choose(rows.view(), caption.constData());
                EXPECT_EQ(ticks().count(u'1'), !on ? 0 : all ? ticks().size() : 1) << caption.constData();
                ++ticked;
            }
        }
        CloseEverything();
    }
    EXPECT_GT(ticked, 10);
}

// A maintenance window shows the record beside its row.
TEST(Rows, StandBesideTheirRecords) {
    const AllScreens session;
    const Heard agree;
    CLOptions.SAPassword = "demo"; // some screens are the administrator's
    int compared = 0;
    QTimer look;
    // A maintenance window is modal, so OpenScreen doesn't return while it is open. The timer
    // fires inside the window's own event loop, compares what it finds there and closes it.
    QObject::connect(&look, &QTimer::timeout, &look, [&] {
        auto* dialog = qobject_cast<QDialog*>(QApplication::activeModalWidget());
        const auto* window = dynamic_cast<TBaseMaintenanceForm*>(dialog);
        const TQORGridSQL* rows = window ? window->findChild<TQORGridSQL*>() : nullptr;
        // Without a row there is nothing to compare. If no window is open, both casts give null
        // and this round of the timer does nothing.
        if (rows && rows->GetRowCount() > 0 && window->GetScreenID() != "AD05") { // its list describes a code by the name of the job
            compare(*rows, *window);
            ++compared;
        }
        // Closes any dialog, also one without a grid or without rows. One that stayed open would
        // hold up the walk for good.
        if (dialog) dialog->done(QDialog::Rejected);
    });
    look.start(1);
    for (const QString& screen : KnownScreens()) {
        if (elsewhere.contains(screen)) continue;
        SCOPED_TRACE(screen.toStdString());
        runHandler([&] { OpenScreen({.screen = screen}); });
        CloseEverything();
    }
    EXPECT_GT(compared, 5);
}

// What opens is what the command says, and about that record.
TEST(RecordActions, LeadWhereTheySay) {
    DemoSession session;
    const Desktop desktop;
    const Heard agree;
    const DialogsAside aside;
    RegisterAllScreens();
    using enum TQORContext;
    // The key has to belong to a division alone. With a number that a customer has too, a title
    // with the customer's name could pass unnoticed.
    const QString division = db1.ExecuteCommand("SELECT MAX(Division_ID) FROM DivisionMaster"); // no customer has this key
    // The name beside each key is what the title of an opened window is expected to mention.
    const std::tuple<TQORContext, QString, QString> records[] = {
        {Employee, "00000001", EmployeeName("00000001")},
        {Customer, "00000001", CustomerName(Customer, "00000001")},
        {Division, division, CustomerName(Division, division)},
        {Contact, "00000001", ContactName("00000001")},
        {Order, "00000002", CustomerName(Order, "00000002")},
        {CareerOrder, "00000005", CustomerName(CareerOrder, "00000005")},
        {Assignment, "00000001", CustomerName(Assignment, "00000001")},
    };
    const QStringList others{"CONVERT", "CT05", "DOSSIER", "HOTLIST", "HT05", "JOBLIBRARY", "QUICKASSIGN"}; // have titles of their own
    for (const auto& [kind, key, name] : records)
        for (const RecordAction& action : ActionsFor(kind)) {
            // Leaves out entries without a positive tag, a caption or a screen, for there is no
            // command to carry out or no words to compare. The asterisk tests the first character,
            // so an empty text counts as missing.
            if (action.tag < 1 || !*action.caption || !*action.screen || (others + elsewhere + showNothing).contains(action.screen))
                continue;
            SCOPED_TRACE(ContextLetters(kind).toStdString() + ' ' + action.caption);
            DoRecordAction(kind, key, action.tag);
            // If nothing has opened, the title is empty and shares no word with anything, so both
            // checks below fail with a message and the walk goes on.
            const QString title = g_wq.CurrentForm() ? g_wq.CurrentForm()->windowTitle() : QString();
            EXPECT_TRUE(WordsOf(title).intersects(WordsOf(action.caption))) << title.toStdString();
            // A title may give the key instead of the name. One of the two has to be there, since
            // a window of the right kind could still be about another record.
            EXPECT_TRUE(WordsOf(title).intersects(WordsOf(name)) || title.contains(key)) << title.toStdString();
            CloseEverything();
        }
}

/*
 * Checks that a setting has its effect in a window: with the listed value a certain text is seen
 * there, and with the other value it is not. seenIn() turns a window into a set of short texts,
 * and the table names the key, the value, the window and the text to look for. A round stores a
 * pattern of settings, logs in again, opens the windows and compares. Modal dialogs hold up the
 * call that opens them, so a timer reads and closes them meanwhile.
 */
#include "controls/fields/panel.h"
#include "controls/grid/grid.h"
#include "controls/widgets/side_menu.h"
#include "core/handler.h"
#include "screens/session/field_session.h"
#include "shell/every_screen.h"
#include "shell/screens.h"
#include "support/demo.h"
#include "support/heard.h"
#include "support/windows.h"

#include <QAction>
#include <QCheckBox>
#include <QLabel>
#include <QMenu>
#include <QPointer>
#include <QPushButton>
#include <QTabBar>
#include <QTableView>

namespace {

// Settings of different value types can't stand in one column of the table, so only the text of
// the key is kept. It isn't copied and must outlive the table.
struct KeyName : QLatin1String {
    template <class T>
    KeyName(const Setting<T>& setting) : QLatin1String(setting.key) {}
};

// What somebody sees in a window and can use: "Vendor", "Temporary=1", "Address 1*" if it is required, "Page Calendar",
// "Column Cell", "Add Link".
QSet<QString> seenIn(const QDialog& window) {
    QSet<QString> seen;
    for (const TQORPanel* field : window.findChildren<TQORPanel*>()) {
        // isHidden() asks about the widget itself and not its parents, so a field on a page at the
        // back still counts.
        if (field->isHidden() || !field->edit()->isEnabled()) continue;
        const QString caption = field->GetLabel();
        // Where a field isn't required, the third text equals the first, and the set keeps it
        // once.
        seen += QSet{caption, caption + '=' + field->GetEditText(), caption + (field->A_QORRequired() ? "*" : "")};
    }
    for (const QPushButton* button : window.findChildren<QPushButton*>())
        if (!button->isHidden() && button->isEnabled()) seen += button->text().remove('&');
    for (const QLabel* label : window.findChildren<QLabel*>()) // "Sendouts: 1, Last Contact: 12/10/2026"
        for (const QString& part : label->isHidden() ? QStringList() : label->text().split(", "))
            seen += "Says " + part.section(u':', 0, 0);
    for (const auto* box : window.findChildren<QCheckBox*>())
        if (!box->isHidden()) seen += box->text().remove('&') + (box->isChecked() ? "=1" : "=0");
    // The page in front is entered only with " in front" added. A case that expects plain "Page
    // Calendar" therefore fails if that page is the current one.
    for (const auto* pages : window.findChildren<QTabBar*>())
        for (int page = 0; page < pages->count(); ++page)
            if (pages->isTabVisible(page)) seen += "Page " + pages->tabText(page) + (page == pages->currentIndex() ? " in front" : "");
    for (const TQORGridSQL* grid : window.findChildren<TQORGridSQL*>())
        for (int column = 0; column < grid->view().model()->columnCount(); ++column)
            if (!grid->view().isColumnHidden(column))
                seen += "Column " + grid->view().model()->headerData(column, Qt::Horizontal).toString();
    for (const TQORSmoothMenu* menu : window.findChildren<TQORSmoothMenu*>())
        for (const QAction* item : menu->items())
            for (const QAction* command : item->menu() ? item->menu()->actions() : QList{const_cast<QAction*>(item)})
                if (command->isVisible() && command->isEnabled()) seen += command->text().remove('&');
    return seen;
}

} // namespace

// What a key of the office holds, and what is seen then and not otherwise.
TEST(Settings, ShowInTheirWindows) {
    DemoSession session;
    const Desktop desktop;
    const Heard agree;
    RegisterAllScreens();
    const Opening employee{"EM01", "00000001"}, order{"OM01", "00000002"}, career{"OM08", "00000005"}, assignment{"OA02", "00000001"},
        newCareer{"OM08"}, offer{"QUICKASSIGN", "00000002", "00000013", {}, "EM"}, note{"HT02", {}, "00000001", "HISTORY", "EM"},
        mail{"EMAIL", "00000001", "", "ann@example.com", "EM"};
    const struct {
        KeyName key;
        const char* value;
        Opening window;
        // A text as seenIn() makes it, or "Stored " and an SQL condition that the newest order
        // must meet after saving.
        const char* seen;
        // Commands to trigger once the window is open, parted by a comma and a blank. "Save" is
        // taken from the save menu, anything else from the submenu "Options".
        const char* press = "";
    } cases[] = {
        {Key::AddEmailToHistory, "Yes", mail, "Add To History=1"},
        {Key::AddHotlistToHistory, "Yes", {"HOTLIST", {}, "00000001", "ADD", "EM"}, "Add to History=1"},
        {Key::AssignmentCommissions, "Yes", assignment, "Page Commissions"},
        {Key::BackOfficeCompatibility, "No", employee, "Page Calendar"},
        {Key::BackOfficeCompatibility, "No", {"EM12", {}, "00000001"}, "Says Use MicroAvailability"},
        {Key::BackOfficeCompatibility, "No", {"ZM05", "00000001", "00000002"}, "Page Calendar"},
        {Key::BackOfficeCompatibility, "No", {"ZM05", "00000001", "00000002"}, "Page Overlay"},
        {Key::BIOFirst, "Yes", employee, "Page Biography in front"},
        {Key::CheckStubEnabled, "Yes", {"EM18", {}, "00000001"}, "Print Check Stub"},
        {Key::DefaultEmailAddress, "Yes", {"DV02", {}, "00000001"}, "Primary Email=office@lakeshoredistribution.example.com"},
        {Key::DefaultEventOK, "Yes", note, "Event=GC - General comment"},
        {Key::DefaultToTemp, "Yes", {"EN02"}, "Temporary=1"},
        {Key::FinanceCharge, "7.5", {"CM05"}, "Finance %=7.500"},
        {Key::ForceContactInformationOnInsert, "No", {"CM05"}, "Add Contact Information"},
        {Key::CompanySearchURL, "https://network.example", {"CM02", "00000001"}, "View Customer LinkedIn Profile"},
        {Key::HideDOT, "No", employee, "DOT Codes"},
        {Key::HotListFilterInactive,
         "Yes",
         {"HOTLIST", {}, "00000002", "ADD", "EM"},
         "Says Inactive employees can't be added to the hot list. Please activate employee and try again."},
        {Key::HistoryAddsCalendar, "Yes", note, "Also create a calendar item=1"},
        {Key::IncludeSoftBookIntoCounts, "Yes", assignment, "Soft Booked"},
        {Key::IncludeSoftBookIntoCounts, "Yes", assignment, "Convert To Career Order"},
        {Key::JobPosting, "Yes", {"OM02"}, "Column Posted"},
        {Key::KeepListOpenBox, "Yes", {"VW66", {}, "00000001"}, "Keep List Open=1"},
        {Key::ManualLinkAllow, "Yes", note, "Link to Order"},
        {Key::OptimisticSkillMapping, "Yes", {"RESUMESKILLS"}, "Always Accept New Skill Mappings=1"},
        {Key::PictureOn, "Yes", {"EM22"}, "Column Picture"},
        {Key::QuickHistoryEvent, "IN", {"HT05", {}, "00000001", "", "EM"}, "Event=IN - Interview"},
        {Key::RavlsCustom, "Yes", {"PM02"}, "Column Email ?"},
        {Key::RequireAddress, "Yes", {"DV02", "00000001"}, "Address 1*"},
        {Key::RequireAssignmentKey, "Yes", {"EM27", {}, "00000001"}, "Assignment ID*"},
        {Key::ShowCommissionPlan, "Yes", {"OM01", "00000002"}, "Column Commission Plan"},
        {Key::ShowCommissions, "Yes", career, "Page Commissions"},
        {Key::ShowExtraNumbers, "Yes", {"TASKLIST"}, "Column Cell"},
        {Key::ShowServiceAreaFields, "Yes", career, "Service Area"},
        {Key::ShowVendor, "Yes", career, "Vendor"},
        {Key::DuplicateBillingProfile, "No", order, "Billing Profile=", "Duplicate Order"},
        {Key::DuplicateBillingProfile, "No", career, "Billing Profile=", "Duplicate Order"},
        {Key::DefaultRatesToZero, "Yes", order, "Regular=0.00", "Duplicate Order"},
        {Key::RemoveHotOnAssign, "Yes", {"HOTLIST"}, "Says Assigned employees are automatically removed from the hotlist."},
        {Key::ShowLastContact, "Yes", employee, "Says Last Contact"},
        {Key::PrognosServer, "prognos", assignment, "Export to Prognos..."},
        {Key::StartDateFromOrder, "No", offer, "Start Date/Time="},
        {Key::AddEmailToHistory, "Yes", offer, "&History/Email=1"},
        {Key::OfferAddsCalendar, "Yes", offer, "Calenda&r=1"},
        {Key::TempOrderDuplicatesHistory, "Yes", order, "Stored Order_ID IN (SELECT Order_ID FROM History)", "Duplicate Order, Save"},
        {Key::CareerOrderDuplicatesHistory, "Yes", career, "Stored Order_ID IN (SELECT Order_ID FROM History)", "Duplicate Order, Save"},
        {Key::DefaultStateUC, "TX", newCareer, "Stored UCState = 'TX'", "Save"},
    };
    Configure(Key::StopWrongCareerBillCode, "No"); // what is filled in is another order's
    // Employee 00000002 is the one the hot list has to refuse as inactive, and assignment 00000001
    // the one that has to show "Soft Booked".
    db1.Execute("UPDATE EmployeeMaster SET Status = '2' WHERE Employee_ID = '00000002' "
                "UPDATE OrderAssignment SET IsBookedSoft = 1 WHERE Assignment_ID = '00000001'");
    QSet<QString> seen;
    QTimer look;
    // A dialog is looked at while OpenScreen still waits for it. The pointer is asked again after
    // each step because ticking rbAccepted may already have closed the window.
    QObject::connect(&look, &QTimer::timeout, &look, [&] {
        const QPointer<QDialog> dialog(qobject_cast<QDialog*>(QApplication::activeModalWidget()));
        if (auto* form = qobject_cast<TBForm*>(dialog); form && form->fieldNamed(u"rbAccepted"))
            form->fieldNamed(u"rbAccepted")->SetEditText("1");
        if (dialog) seen += seenIn(*dialog);
        if (dialog) dialog->done(QDialog::Rejected);
    });
    look.start(1);
    QStringList keys;
    for (const auto& one : cases)
        if (!keys.contains(one.key)) keys += one.key;
    // Keys are numbered from 1, and a key holds its value in the rounds whose bit is set in its
    // number: key 3, binary 11, in rounds 0 and 1 and not later. Counting from 1 means that no key
    // goes without its value in all rounds. The 40 keys here take six rounds.
    for (int round = 0; keys.size() >> round; ++round) { // any two keys differ in one of them, so that none is asked for another
        const auto holds = [&](QLatin1String key) { return bool((keys.indexOf(key) + 1) >> round & 1); };
        for (const auto& one : cases) {
            // Yes and No change places; for a value of another kind, such as "7.5", the other is
            // an empty text.
            const QString value = one.value, other = value == "Yes" ? "No" : value == "No" ? "Yes" : "";
            StoreSetting(one.key, holds(one.key) ? value : other);
        }
        // The settings are stored before the login, so the windows of this round are opened by a
        // session that begins with them.
        LogIn(session.source(), "demo");
        PrepareFields();
        User.MSWordAccessOK = User.MSOutlookAccessOK = true;
        QMap<QString, QSet<QString>> windows;
        for (const auto& one : cases) {
            // A window is opened once a round, and cases with the same screen, owner and commands
            // share what was seen. The record is not part of this name, so cases that differ in
            // the record alone would share a window too.
            const QString window = one.window.screen + one.window.owner + QLatin1String(one.press);
            if (!windows.contains(window)) {
                seen.clear();
                runHandler([&] { OpenScreen(one.window); });
                for (const QString& command : QString(one.press).split(", ", Qt::SkipEmptyParts)) {
                    // Asked for again before each command, since "Duplicate Order" may bring
                    // another form to the front and "Save" has to go there.
                    TBForm& form = *g_wq.CurrentForm();
                    if (command == "Save") FillIn(form);
                    const auto* menu = form.findChild<TQORSmoothMenu*>();
                    (command == "Save" ? menu->SaveMenu() : menu->SubItemByCaption("Options", command))->trigger();
                }
                if (QString(one.press).endsWith("Save"))
                    for (const auto& each : cases)
                        if (const QString what = each.seen;
                            what.startsWith("Stored ") &&
                            db1.DoesTableRowExist("OrderMaster", "Order_ID = (SELECT MAX(Order_ID) FROM OrderMaster) AND " + what.mid(7)))
                            seen += what;
                for (const TBForm* form : g_wq.forms()) seen += seenIn(*form);
                windows[window] = seen;
                CloseEverything();
            }
            // Both directions count: the text must be there when the key holds its value and must
            // be absent when it doesn't.
            EXPECT_EQ(windows[window].contains(one.seen), holds(one.key)) << one.key.data() << ": " << one.seen;
        }
    }
}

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

// What somebody sees in a window and can use: "Vendor", "Temporary=1", "Address 1*" if it is required, "Page Calendar",
// "Column Cell", "Add Link".
QSet<QString> seenIn(const QDialog& window) {
    QSet<QString> seen;
    for (const TQORPanel* field : window.findChildren<TQORPanel*>()) {
        if (field->isHidden() || !field->edit()->isEnabled()) continue;
        const QString caption = field->GetLabel();
        seen += QSet{caption, caption + '=' + field->GetEditText(), caption + (field->A_QORRequired() ? "*" : "")};
    }
    for (const QPushButton* button : window.findChildren<QPushButton*>())
        if (!button->isHidden() && button->isEnabled()) seen += button->text().remove('&');
    for (const QLabel* label : window.findChildren<QLabel*>()) // "Sendouts: 1, Last Contact: 12/10/2026"
        for (const QString& part : label->isHidden() ? QStringList() : label->text().split(", "))
            seen += "Says " + part.section(u':', 0, 0);
    for (const auto* box : window.findChildren<QCheckBox*>())
        if (!box->isHidden()) seen += box->text().remove('&') + (box->isChecked() ? "=1" : "=0");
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
        QLatin1String key;
        const char* value;
        Opening window;
        const char* seen;
        const char* press = "";
    } cases[] = {
        {QLatin1String(Key::AddEmailToHistory.key), "Yes", mail, "Add To History=1"},
        {QLatin1String(Key::AddHotlistToHistory.key), "Yes", {"HOTLIST", {}, "00000001", "ADD", "EM"}, "Add to History=1"},
        {QLatin1String(Key::AssignmentCommissions.key), "Yes", assignment, "Page Commissions"},
        {QLatin1String(Key::BackOfficeCompatibility.key), "No", employee, "Page Calendar"},
        {QLatin1String(Key::BIOFirst.key), "Yes", employee, "Page Biography in front"},
        {QLatin1String(Key::CheckStubEnabled.key), "Yes", {"EM18", {}, "00000001"}, "Print Check Stub"},
        {QLatin1String(Key::DefaultEmailAddress.key),
         "Yes",
         {"DV02", {}, "00000001"},
         "Primary Email=office@lakeshoredistribution.example.com"},
        {QLatin1String(Key::DefaultEventOK.key), "Yes", note, "Event=GC - General comment"},
        {QLatin1String(Key::DefaultToTemp.key), "Yes", {"EN02"}, "Temporary=1"},
        {QLatin1String(Key::FinanceCharge.key), "7.5", {"CM05"}, "Finance %=7.500"},
        {QLatin1String(Key::ForceContactInformationOnInsert.key), "No", {"CM05"}, "Add Contact Information"},
        {QLatin1String(Key::CompanySearchURL.key), "https://network.example", {"CM02", "00000001"}, "View Customer LinkedIn Profile"},
        {QLatin1String(Key::HideDOT.key), "No", employee, "DOT Codes"},
        {QLatin1String(Key::HistoryAddsCalendar.key), "Yes", note, "Also create a calendar item=1"},
        {QLatin1String(Key::IncludeSoftBookIntoCounts.key), "Yes", assignment, "Soft Booked"},
        {QLatin1String(Key::JobPosting.key), "Yes", {"OM02"}, "Column Posted"},
        {QLatin1String(Key::KeepListOpenBox.key), "Yes", {"VW66", {}, "00000001"}, "Keep List Open=1"},
        {QLatin1String(Key::ManualLinkAllow.key), "Yes", note, "Link to Order"},
        {QLatin1String(Key::OptimisticSkillMapping.key), "Yes", {"RESUMESKILLS"}, "Always Accept New Skill Mappings=1"},
        {QLatin1String(Key::PictureOn.key), "Yes", {"EM22"}, "Column Picture"},
        {QLatin1String(Key::QuickHistoryEvent.key), "IN", {"HT05", {}, "00000001", "", "EM"}, "Event=IN - Interview"},
        {QLatin1String(Key::RavlsCustom.key), "Yes", {"PM02"}, "Column Email ?"},
        {QLatin1String(Key::RequireAddress.key), "Yes", {"DV02", "00000001"}, "Address 1*"},
        {QLatin1String(Key::RequireAssignmentKey.key), "Yes", {"EM27", {}, "00000001"}, "Assignment ID*"},
        {QLatin1String(Key::ShowCommissionPlan.key), "Yes", {"OM01", "00000002"}, "Column Commission Plan"},
        {QLatin1String(Key::ShowCommissions.key), "Yes", career, "Page Commissions"},
        {QLatin1String(Key::ShowExtraNumbers.key), "Yes", {"TASKLIST"}, "Column Cell"},
        {QLatin1String(Key::ShowServiceAreaFields.key), "Yes", career, "Service Area"},
        {QLatin1String(Key::ShowVendor.key), "Yes", career, "Vendor"},
        {QLatin1String(Key::DuplicateBillingProfile.key), "No", order, "Billing Profile=", "Duplicate Order"},
        {QLatin1String(Key::DuplicateBillingProfile.key), "No", career, "Billing Profile=", "Duplicate Order"},
        {QLatin1String(Key::DefaultRatesToZero.key), "Yes", order, "Regular=0.00", "Duplicate Order"},
        {QLatin1String(Key::RemoveHotOnAssign.key),
         "Yes",
         {"HOTLIST"},
         "Says Assigned employees are automatically removed from the hotlist."},
        {QLatin1String(Key::ShowLastContact.key), "Yes", employee, "Says Last Contact"},
        {QLatin1String(Key::PrognosServer.key), "prognos", assignment, "Export to Prognos..."},
        {QLatin1String(Key::StartDateFromOrder.key), "No", offer, "Start Date/Time="},
        {QLatin1String(Key::AddEmailToHistory.key), "Yes", offer, "&History/Email=1"},
        {QLatin1String(Key::OfferAddsCalendar.key), "Yes", offer, "Calenda&r=1"},
        {QLatin1String(Key::TempOrderDuplicatesHistory.key), "Yes", order, "Stored Order_ID IN (SELECT Order_ID FROM History)",
         "Duplicate Order, Save"},
        {QLatin1String(Key::CareerOrderDuplicatesHistory.key), "Yes", career, "Stored Order_ID IN (SELECT Order_ID FROM History)",
         "Duplicate Order, Save"},
        {QLatin1String(Key::DefaultStateUC.key), "TX", newCareer, "Stored UCState = 'TX'", "Save"},
    };
    Configure(Key::StopWrongCareerBillCode, "No"); // what is filled in is another order's
    QSet<QString> seen;
    QTimer look;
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
    for (int round = 0; keys.size() >> round; ++round) { // any two keys differ in one of them, so that none is asked for another
        const auto holds = [&](QLatin1String key) { return bool((keys.indexOf(key) + 1) >> round & 1); };
        for (const auto& one : cases) {
            const QString value = one.value, other = value == "Yes" ? "No" : value == "No" ? "Yes" : "";
            StoreSetting(one.key, holds(one.key) ? value : other);
        }
        LogIn(session.source(), "demo");
        PrepareFields();
        User.MSWordAccessOK = User.MSOutlookAccessOK = true;
        QMap<QString, QSet<QString>> windows;
        for (const auto& one : cases) {
            const QString window = one.window.screen + one.window.owner + QLatin1String(one.press);
            if (!windows.contains(window)) {
                seen.clear();
                runHandler([&] { OpenScreen(one.window); });
                for (const QString& command : QString(one.press).split(", ", Qt::SkipEmptyParts)) {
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
            EXPECT_EQ(windows[window].contains(one.seen), holds(one.key)) << one.key.data() << ": " << one.seen;
        }
    }
}

/*
 * Turns two constant tables into the side menus of the main window and keeps their items in step
 * with what the current user may do. A row that names a screen opens it through OpenScreen, and a
 * row without one is handed to the callback of the window. Filling is done once per menu and
 * stores each screen on its action, so that RefreshMenus can later decide from the action alone.
 * RefreshMenus works in passes that build on each other: rights per screen, then special rights,
 * then the parent items. RefreshPayrollMenu afterwards overrides six payroll entries with what the
 * database reports.
 */
#include "shell/main_window/main_menus.h"

#include "controls/widgets/side_menu.h"
#include "database/database.h"
#include "database/login_modes.h"
#include "screens/openers.h"
#include "screens/records/record_actions.h"
#include "screens/session/security.h"
#include "screens/session/user.h"

#include <QAction>
#include <QMenu>
#include <QRegularExpression>
#include <span>

namespace {

// The empty item is what fill tests for; the other fields of a gap are not looked at.
constexpr MenuEntry gap{"", ""};

// Rows of one item must stand next to each other, since fill compares a row only with the submenu
// item it made last. Captions are also keys: applyRights, RefreshPayrollMenu and the main window
// look items up by these texts, so a new wording has to be carried over there.
constexpr MenuEntry userMenu[] = {
    {"Employee", "Find", "", "EM02"},
    {"Employee", "Add", "", "EN02"},
    {"Employee", "Add - Directed", "", "EM01", "DIRECTED"},
    {"Employee", "Add - Résumé Import", "", "EM35"},
    {"Employee", "Enter Employee Satisfaction", "", "PS01"},
    {"Employee", "Print Employee Satisfaction", "", "PS02"},
    {"Employee", "Biography / Picture Lookup", "", "EM22"},
    {"Employee", "Sanctra", "", "SANCTRA"},
    {"Employee", "Onboarding", "", "ONBOARDING"},
    {"Order", "Find", "", "OM02"},
    {"Order", "Search by Criteria", "", "OS01"},
    {"Order", "New Temp Order", "", "OM01"},
    {"Order", "New Career Order", "", "OM08"},
    {"Order", "New Job Library Order", "", "JOBLIBRARY"},
    {"Assignment", "Find", "", "OM02", "ASSIGNMENT"},
    {"Assignment", "Enter Assignment Merit", "", "PM01"},
    {"Assignment", "Print Assignment Merit", "", "PM02"},
    {"Customer", "Find", "", "CM01"},
    {"Customer", "Add", "", "CM05"},
    {"Division", "Find", "", "DV01"},
    {"Division", "Add", "", "DV02"},
    {"Contact", "Find", "", "CT02"},
    {"Contact", "Add", "", "CT03"},
    {"Vendor", "Find", "", "AV02"},
    {"Vendor", "Add", "", "AV01"},
    gap,
    {"Advanced Scheduling", "", "", "AS01"},
    {"ZentraMATCH Library", "", "", "ZM09"},
    {"ZentraSearch", "Library", "Options", "ZS03"},
    {"ZentraSearch", "Basic", "Options", "ZS01", "BASIC"},
    {"ZentraSearch", "Advanced", "Options", "ZS01", "ADVANCED"},
    {"ZentraSearch", "Tips", "Options", "SEARCHTIPS"},
    {"Marketing Search", "Manage Lists", "", "SO01"},
    {"Job Publishing", "Create HTML for Upload", "", "OM09"},
    {"Job Publishing", "Data Frenzy Progress Update", "", "DATAFRENZY"},
    gap,
    {"Payroll and Accounting", "Timecard Entry", "", "TC02"},
    {"Payroll and Accounting", "Microsoft Dynamics GP", "", "DYNAMICS"},
    {"Payroll and Accounting", "Print Career Order Invoices", "", "OM10"},
    {"Payroll and Accounting", "Payroll Processing Report", "", "OA01"},
    {"Payroll and Accounting", "Payroll Processing Exceptions", "", "DOSSIER", "frmOAProcessException"},
    {"Payroll and Accounting", "Flash Report", "", "FLASHREPORT"},
    {"Miscellaneous", "Task List", "Screens", "TASKLIST"},
    {"Miscellaneous", "Hot List", "Screens", "HOTLIST"},
    {"Miscellaneous", "Quick Lookup", "Screens", "QUICKLOOKUP"},
    {"Miscellaneous", "Sanctra", "Screens", "SANCTRA"},
    {"Miscellaneous", "Calendar", "Screens", "AA01"},
    {"Miscellaneous", "Performance Snapshot", "Screens", "SNAPSHOT"},
    {"Miscellaneous", "Import Diskette", "Ferrow", "FERROWIMPORT"},
    {"Miscellaneous", "Create Diskette", "Ferrow", "FERROWBUILDER"},
    {"Reporter", "", "", "REPORTER"},
    gap,
    {"Close", ""},
};

// "Login as New User" and "Help" name no screen, so a click on them ends in TeDesk2::menuClick,
// which knows them by caption.
constexpr MenuEntry adminMenu[] = {
    {"Screen List", "", "", "UT16"},
    {"Setup", "", "", "SETUP"},
    {"Printer", "Setup", "", "PRINTERSETUP"},
    {"Printer", "Default Printers", "", "PRINTERS"},
    {"Templates", "History", "", "HISTORYTEMPLATES"},
    {"Templates", "Invoice", "", "INVOICETEMPLATES"},
    {"Custom Queries", "", "", "UT12"},
    gap,
    {"Change Password", "", "", "PASSWORD"},
    {"Login as New User", ""},
    {"Back Office Server Manager", "", "", "BACKOFFICE"},
    {"Administration", "", "", "ADMINISTRATION"},
    gap,
    {"Tip of the Day", "", "", "UT18"},
    {"Help", ""},
    {"About Calvane", "Details", "", "HE03"},
    {"About Calvane", "Send Problem Report", "", "PROBLEMREPORT"},
    {"About Calvane", "Explore User Folder", "", "USERFOLDER"},
    {"About Calvane", "Explore Database Folder", "", "DATABASEFOLDER"},
};

constexpr char opens[] = "opens"; // the screen, as a property of its action

// Walks the table once and keeps the submenu item and section in hand from row to row. The order
// of the rows is therefore the order on the screen.
void fill(TQORSmoothMenu& menu, std::span<const MenuEntry> entries, const MainWindowAction& own) {
    QAction* item = nullptr;
    QLatin1String section;
    for (const MenuEntry& entry : entries) {
        if (!*entry.item) {
            menu.addGap();
            continue;
        }
        // The row is captured by reference, which holds because both tables live as long as the
        // program. The callback is copied, as the caller's object may be gone by the time of a
        // click.
        const auto click = [&entry, own] {
            if (!*entry.screen) return own(entry);
            OpenScreen({.screen = QLatin1String(entry.screen), .detail = QLatin1String(entry.detail)});
        };
        const QString caption = QString::fromUtf8(entry.item);
        if (!*entry.subItem) {
            menu.addItem(caption, click)->setProperty(opens, entry.screen);
            continue;
        }
        // The nine Employee rows make one item: the first creates it and the next eight find the
        // same caption. A new item forgets the section, so that it gets a heading of its own even
        // if the name is the same as before.
        if (!item || item->text() != caption) {
            item = menu.addItem(caption);
            section = {};
        }
        // A heading is added only where the section changes. Under Miscellaneous, six rows of
        // "Screens" give one heading and the two of "Ferrow" a second one.
        if (*entry.section && section != QLatin1String(entry.section))
            menu.addSection(item, QLatin1String(section = QLatin1String(entry.section)));
        menu.addSubItem(item, QString::fromUtf8(entry.subItem), click)->setProperty(opens, entry.screen);
    }
}

QAction* subItem(const TQORSmoothMenu& menu, const char* item, const char* caption) {
    return menu.SubItemByCaption(QString::fromUtf8(item), QString::fromUtf8(caption));
}

// Two conditions: the screen can be opened at all, and the user's security for it is not NoAccess.
bool mayLookAt(const QString& screen) {
    return CanOpen(screen) && QORSecurityManager.GetFormIDSecurity(screen) != TQORSecurityType::NoAccess;
}

// Looks at the offers of a submenu, or at the item itself if it has none. What carries no screen,
// such as "Help", keeps its state. The state is set both ways, so a later user gets back what an
// earlier one was refused.
void enableOpeners(TQORSmoothMenu& menu) { // captions change with the user
    for (QAction* item : menu.items())
        for (QAction* offer : item->menu() ? item->menu()->actions() : QList{item})
            if (const QString screen = offer->property(opens).toString(); !screen.isEmpty()) {
                // The first word decides which right is asked for. "Add - Directed" and "Import
                // Diskette" need the right to add, "Find" and "Print Assignment Merit" the right
                // to look. The word boundary keeps a caption like "Newsletter" from counting as
                // "New".
                static const QRegularExpression adds("^(Add|New|Enter|Import)\\b");
                offer->setEnabled(offer->text().contains(adds) ? MayAdd(screen) : mayLookAt(screen));
            }
}

// Has to follow enableOpeners: it takes enabled states away and never gives one back, so in the
// reverse order its refusals would be overwritten. Visibility is set both ways and needs no such
// reset.
void applyRights(TQORSmoothMenu& user, TQORSmoothMenu& admin) {
    const auto mayOpen = [](const char* object) { return QORSecurityManager.HasObjectSecurity(QLatin1String(object)); };
    const std::tuple<TQORSmoothMenu&, const char*, bool> visible[] = {
        {admin, "Administration", User.IsAdministrator}, {admin, "Custom Queries", mayOpen("UT12")},
        {admin, "About Calvane", mayOpen("HE03")},       {admin, "Change Password", !Trusted.FActive},
        {user, "Reporter", User.IsPrintReporter},        {user, "Job Publishing", User.IsWebPublisher},
    };
    for (const auto& [menu, item, shown] : visible) menu.MenuItemByCaption(QString::fromLatin1(item))->setVisible(shown);

    if (!QORSecurityManager.HasFullObjectSecurity("EM01-DIRECTEDADD")) subItem(user, "Employee", "Add - Directed")->setEnabled(false);
    if (!User.MSWordAccessOK) subItem(user, "ZentraSearch", "Tips")->setEnabled(false);
    if (!User.IsAdministrator) {
        subItem(user, "Miscellaneous", "Performance Snapshot")->setEnabled(false);
        subItem(admin, "Templates", "Invoice")->setEnabled(false);
    }
    if (IsSA(User.ID)) admin.MenuItemByCaption("Change Password")->setEnabled(false);

    const char *send = "Send Problem Report", *collect = "Collect Problem Information";
    // An earlier login may have left either caption on this entry, so it is sought under both.
    // After a user without Outlook it reads "Collect Problem Information", the first search finds
    // nothing, and the second one does.
    QAction* report = subItem(admin, "About Calvane", send);
    if (!report) report = subItem(admin, "About Calvane", collect);
    report->setText(QLatin1String(User.MSOutlookAccessOK ? send : collect));
}

// Comes last, because it reads the states that the other passes leave behind. Separators don't
// count as offers, and a submenu without an enabled offer turns its item grey.
void greyWithoutOffer(TQORSmoothMenu& menu) {
    for (QAction* item : menu.items()) {
        if (!item->menu()) continue;
        const QList<QAction*> offers = item->menu()->actions();
        item->setEnabled(
            std::any_of(offers.begin(), offers.end(), [](const QAction* offer) { return offer->isEnabled() && !offer->isSeparator(); }));
    }
}

} // namespace

void FillUserMenu(TQORSmoothMenu& menu, const MainWindowAction& own) { fill(menu, userMenu, own); }
void FillAdminMenu(TQORSmoothMenu& menu, const MainWindowAction& own) { fill(menu, adminMenu, own); }

void RefreshMenus(TQORSmoothMenu& user, TQORSmoothMenu& admin) {
    enableOpeners(user);
    enableOpeners(admin);
    applyRights(user, admin);
    greyWithoutOffer(user);
    greyWithoutOffer(admin);
}

// The main window calls this each time the payroll submenu is about to show, so the answer is as
// fresh as the menu.
void RefreshPayrollMenu(TQORSmoothMenu& user) {
    // The number is the column in the one row that MENU_STATUS_BO returns. Columns 2 to 4 have no
    // entry here, hence the jump from 1 to 5.
    static const std::pair<int, const char*> places[] = {{0, "Timecard Entry"},
                                                         {1, "Microsoft Dynamics GP"},
                                                         {5, "Print Career Order Invoices"},
                                                         {6, "Payroll Processing Report"},
                                                         {7, "Payroll Processing Exceptions"},
                                                         {8, "Flash Report"}};
    const ResultSet states = db1.Query("EXECUTE MENU_STATUS_BO");
    for (const auto& [column, caption] : places) {
        const bool possible = states.value(0, column) == u"1";
        // The table supplies the screen and the parent item for a caption. Each caption in places
        // must stand in userMenu, and its first occurrence there counts.
        const auto entry = std::find_if(std::begin(userMenu), std::end(userMenu), [caption = caption](const MenuEntry& each) {
            return QLatin1String(each.subItem) == QLatin1String(caption);
        });
        // The server's yes does not replace the user's right: "Flash Report" needs a "1" in column
        // 8 and access to its screen.
        subItem(user, entry->item, caption)->setEnabled(possible && mayLookAt(QLatin1String(entry->screen)));
    }
}

#include "shell/main_window/main_menus.h"

#include "controls/side_menu.h"
#include "screens/openers.h"

#include <QAction>
#include <QMenu>
#include <span>

namespace {

constexpr MenuEntry gap{"", ""};

constexpr MenuEntry userMenu[] = {
    {"Employee", "Find", "", "EM02"},
    {"Employee", "Add", "", "EN02"},
    {"Employee", "Add - Directed", "", "EM01", "DIRECTED"},
    {"Employee", "Add - Résumé Import", "", "RESUMEIMPORT"},
    {"Employee", "Enter Employee Satisfaction", "", "PS01"},
    {"Employee", "Print Employee Satisfaction", "", "PS02"},
    {"Employee", "Biography / Picture Lookup", "", "EM27"},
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
    {"Advanced Scheduling", "", "", "OM14"},
    {"ZentraMATCH Library", "", "", "ZM09"},
    {"ZentraSearch", "Library", "Options", "ZS01"},
    {"ZentraSearch", "Basic", "Options", "ZS02", "BASIC"},
    {"ZentraSearch", "Advanced", "Options", "ZS02", "ADVANCED"},
    {"ZentraSearch", "Tips", "Options", "SEARCHTIPS"},
    {"Marketing Search", "Manage Lists", "", "ZENTRASOURCE"},
    {"Job Publishing", "Create HTML for Upload", "", "OM09"},
    {"Job Publishing", "Data Frenzy Progress Update", "", "DATAFRENZY"},
    gap,
    {"Payroll and Accounting", "Timecard Entry", "", "TC01"},
    {"Payroll and Accounting", "Microsoft Dynamics GP", "", "DYNAMICS"},
    {"Payroll and Accounting", "Print Career Order Invoices", "", "CAREERINVOICES"},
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

constexpr MenuEntry adminMenu[] = {
    {"Screen List", "", "", "SCREENLIST"},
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

void fill(TQORSmoothMenu& menu, std::span<const MenuEntry> entries, const MainWindowAction& own) {
    QAction* item = nullptr;
    QLatin1String section;
    for (const MenuEntry& entry : entries) {
        if (!*entry.item) {
            menu.addGap();
            continue;
        }
        const auto click = [&entry, own] {
            if (!*entry.screen) return own(entry);
            OpenScreen({.screen = QLatin1String(entry.screen), .detail = QLatin1String(entry.detail)});
        };
        const QString caption = QString::fromUtf8(entry.item);
        if (!*entry.subItem) {
            menu.addItem(caption, click);
            continue;
        }
        if (!item || item->text() != caption) {
            item = menu.addItem(caption);
            section = {};
        }
        if (*entry.section && section != QLatin1String(entry.section))
            menu.addSection(item, QLatin1String(section = QLatin1String(entry.section)));
        menu.addSubItem(item, QString::fromUtf8(entry.subItem), click);
    }
}

void refresh(TQORSmoothMenu& menu, std::span<const MenuEntry> entries) {
    for (const MenuEntry& entry : entries) {
        if (!*entry.screen) continue;
        const QString item = QString::fromUtf8(entry.item);
        QAction* action = *entry.subItem ? menu.SubItemByCaption(item, QString::fromUtf8(entry.subItem))
                                         : menu.MenuItemByCaption(item);
        action->setEnabled(CanOpen(QLatin1String(entry.screen)));
    }
    for (QAction* item : menu.items()) { // an item with nothing to offer is grey itself
        if (!item->menu()) continue;
        const QList<QAction*> offers = item->menu()->actions();
        item->setEnabled(std::any_of(offers.begin(), offers.end(), [](const QAction* offer) {
            return offer->isEnabled() && !offer->isSeparator();
        }));
    }
}

} // namespace

void FillUserMenu(TQORSmoothMenu& menu, const MainWindowAction& own) { fill(menu, userMenu, own); }
void FillAdminMenu(TQORSmoothMenu& menu, const MainWindowAction& own) { fill(menu, adminMenu, own); }

void RefreshMenus(TQORSmoothMenu& user, TQORSmoothMenu& admin) {
    refresh(user, userMenu);
    refresh(admin, adminMenu);
}

#pragma once

#include <functional>

class QString;
class TQORSmoothMenu;

// The two menus of the main window, each a table: what an item is called and what it opens. An item whose screen
// nobody has registered is grey.
struct MenuEntry {
    const char* item;    // "Employee"; a gap for ""
    const char* subItem; // "Find"; "" when the item itself acts
    const char* section = "";
    const char* screen = ""; // opened by openers.h; "" when the main window acts itself
    const char* detail = "";
};

using MainWindowAction = std::function<void(const MenuEntry&)>;

void FillUserMenu(TQORSmoothMenu& menu, const MainWindowAction& own);
void FillAdminMenu(TQORSmoothMenu& menu, const MainWindowAction& own);

// What can be opened and what this user may see, after each login.
void RefreshMenus(TQORSmoothMenu& user, TQORSmoothMenu& admin);
void RefreshPayrollMenu(TQORSmoothMenu& user); // the server knows which steps are possible now

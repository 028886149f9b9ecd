#pragma once

#include "shell/main_menus.h"

#include <QMainWindow>

class QComboBox;
class QLabel;
class QTabWidget;
class RoleTabs;
class TBForm;
class TQORSmoothMenu;

// The frame of a working day: the user's menu on the left, administration and help on the right, the roles' pages in
// the middle, and above them who is logged in, the role and the open screens.
class TeDesk2 : public QMainWindow {
    Q_OBJECT

public:
    TeDesk2();
    ~TeDesk2() override;

    void SessionStarted(); // after every login: menus, caption, rights, the role's pages
    void SetDesktopCaption();
    void SetRoleTabs(const QString& role = {}); // empty: the chosen one, or the user's own
    void ClearRoleTabs();
    bool CloseOpenScreens(); // each asks about its own changes; false when one stays open

Q_SIGNALS:
    void newLogin(); // "Login as New User"
    void closing(bool* mayClose);
    void chosen(const MenuEntry& entry); // an item that opens no registered screen

protected:
    void closeEvent(QCloseEvent* event) override;
    void changeEvent(QEvent* event) override;

private:
    void menuClick(const MenuEntry& entry);
    void payrollMenuStates();
    void fillOpenScreens();
    void minimizeAll();

    TQORSmoothMenu &mnuUser_, &mnuAdmin_;
    QLabel &lblUser_, &lblDate_;
    QComboBox &pdcbUserRole_, &pdcbOpenScreens_;
    QTabWidget& pcRoles_;
    QString currentRole_;
    bool buildingTabs_ = false;
};

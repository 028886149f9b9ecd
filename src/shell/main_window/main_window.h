#pragma once

#include <QMainWindow>

class DeferredCommands;
class MicroBloggingPanel;
class QComboBox;
class QLabel;
class RoleTabs;
class TBForm;
class TDeskTop;
class TQORHoverLabel;
class TQORSmoothMenu;
struct MenuEntry;

// The frame of a working day: the user's menu on the left, administration and help on the right, the role's pages in
// the middle, and above them who is logged in, the role and the open screens.
class TeDesk2 : public QMainWindow {
    Q_OBJECT

public:
    explicit TeDesk2(TDeskTop& session);
    ~TeDesk2() override;

    void SetDesktopCaption();
    void SetRoleTabs(const QString& role = {}); // empty: the chosen one, or the user's own
    void ShowApprovals(int waiting);            // records that somebody has to approve
    void AdministrationChanged();               // what a session is made of is read again
    void PersonalTabsChanged();                 // pages of another role stay as they are
    bool CloseSession();                        // each screen asks about its changes; false: the user goes on working

protected:
    void showEvent(QShowEvent* event) override;
    void closeEvent(QCloseEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    bool eventFilter(QObject* box, QEvent* event) override;

private:
    QWidget* topBar();
    void sessionStarted(); // after every login: menus, caption, rights, the role's pages
    void menuClick(const MenuEntry& entry);
    void newLogin();
    void afterLogin(); // what the office and the workstation want done then
    void fillOpenScreens();
    bool closeOpenScreens();
    void giveUpOpenScreens();
    void endAtOnce();

    TDeskTop& session_;
    TQORSmoothMenu &mnuUser_, &mnuAdmin_;
    QLabel& lblUser_;
    TQORHoverLabel& lblApprovals_;
    QComboBox &pdcbUserRole_, &pdcbOpenScreens_;
    RoleTabs& pcRoles_;
    MicroBloggingPanel& pcTwitter_;
    DeferredCommands* commands_;
    QString currentRole_;
    bool buildingTabs_ = false, shown_ = false, closed_ = false;
};

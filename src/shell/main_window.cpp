/*
 * Builds the main window once and fits it to the user after every login. The constructor lays out
 * the menus, role pages and top bar; SessionStarted() then sets names, rights and caption and has
 * the role's pages built. The list of open screens follows the global window queue g_wq through
 * its changed signal. buildingTabs_ is the guard they share: while pages are being built or
 * closed, menu clicks, another change of role and closing the window are refused. What the window
 * doesn't handle itself goes out as signals.
 */
#include "shell/main_window.h"

#include "controls/side_menu.h"
#include "core/dates.h"
#include "core/handler.h"
#include "core/messages.h"
#include "database/database.h"
#include "screens/form.h"
#include "screens/help.h"
#include "screens/settings.h"
#include "screens/user.h"
#include "shell/role_tabs.h"

#include <QAction>
#include <QBoxLayout>
#include <QCloseEvent>
#include <QComboBox>
#include <QLabel>
#include <QPushButton>
#include <QScopedValueRollback>
#include <QStatusBar>
#include <QTabWidget>

// The members are references to widgets made with new. The layouts and the status bar give them a
// parent, and Qt deletes them with it, so nothing here may delete them.
TeDesk2::TeDesk2()
    : mnuUser_(*new TQORSmoothMenu), mnuAdmin_(*new TQORSmoothMenu), lblUser_(*new QLabel), lblDate_(*new QLabel),
      pdcbUserRole_(*new QComboBox), pdcbOpenScreens_(*new QComboBox), pcRoles_(*new QTabWidget) {
    setObjectName(QStringLiteral("TeDesk2"));
    setWindowTitle(QStringLiteral("Calvane"));
    resize(1366, 768);

    auto* top = new QWidget;
    top->setObjectName(QStringLiteral("pnlTop"));
    auto* brand = new QLabel(QStringLiteral("Calvane"));
    brand->setObjectName(QStringLiteral("lblBrand"));
    auto* home = new QPushButton(QStringLiteral("Home"));
    home->setToolTip(QStringLiteral("Minimize all open screens"));
    connect(home, &QPushButton::clicked, this, handler([this] { minimizeAll(); }));
    pdcbUserRole_.setMinimumWidth(150);
    pdcbOpenScreens_.setMinimumWidth(260);
    pdcbOpenScreens_.setPlaceholderText(QStringLiteral("None"));
    auto* bar = new QHBoxLayout(top);
    bar->setContentsMargins(16, 7, 16, 7);
    bar->setSpacing(10);
    bar->addWidget(brand);
    bar->addSpacing(20);
    bar->addWidget(&lblUser_);
    bar->addWidget(home);
    bar->addStretch();
    bar->addWidget(new QLabel(QStringLiteral("Role")));
    bar->addWidget(&pdcbUserRole_);
    bar->addSpacing(10);
    bar->addWidget(new QLabel(QStringLiteral("Open Screens")));
    bar->addWidget(&pdcbOpenScreens_);

    pcRoles_.setDocumentMode(true);
    mnuUser_.setProperty("side", "left");
    mnuUser_.setFixedWidth(178);
    mnuAdmin_.setProperty("side", "right");
    mnuAdmin_.setFixedWidth(150);
    const auto own = [this](const MenuEntry& entry) { menuClick(entry); };
    FillUserMenu(mnuUser_, own);
    FillAdminMenu(mnuAdmin_, own);

    auto* middle = new QHBoxLayout;
    middle->setSpacing(0);
    middle->addWidget(&mnuUser_);
    // The stretch of 1 gives the pages all the width that the two fixed menus leave.
    middle->addWidget(&pcRoles_, 1);
    middle->addWidget(&mnuAdmin_);
    auto* centre = new QWidget;
    auto* all = new QVBoxLayout(centre);
    all->setContentsMargins(0, 0, 0, 0);
    all->setSpacing(0);
    all->addWidget(top);
    all->addLayout(middle, 1);
    setCentralWidget(centre);
    statusBar()->addPermanentWidget(&lblDate_);

    connect(&g_wq, &TWindowQueue::changed, this, [this] { fillOpenScreens(); });
    // activated comes only from the user's own choice. fillOpenScreens() and SetRoleTabs() can
    // therefore set these boxes without setting off the handlers.
    connect(&pdcbOpenScreens_, &QComboBox::activated, this, handler([this] {
        // With no entry chosen the data is empty, the cast gives null and nothing happens.
        if (auto* form = qobject_cast<TBForm*>(pdcbOpenScreens_.currentData().value<QObject*>()))
            form->BringForward();
    }));
    connect(&pdcbUserRole_, &QComboBox::activated, this, handler([this] {
        // Choosing the present role again doesn't rebuild its pages.
        if (pdcbUserRole_.currentText() != currentRole_) SetRoleTabs(pdcbUserRole_.currentText());
    }));
}

// The base class deletes the child widgets before Qt would cut this connection by itself. A change
// in the queue during that time would run fillOpenScreens() on a box that is gone.
TeDesk2::~TeDesk2() { disconnect(&g_wq, nullptr, this, nullptr); }

void TeDesk2::SessionStarted() {
    RefreshMenus(mnuUser_, mnuAdmin_);
    lblUser_.setText(User.Name);
    lblUser_.setToolTip(QStringLiteral("User Name: %1, DSN: %2").arg(User.Name, User.DataSourceName));
    lblDate_.setText(DateText(QDate::currentDate()));
    SetDesktopCaption();

    const auto show = [](TQORSmoothMenu& menu, const char* item, bool visible) {
        // The caption is the key to the item, so a renamed menu entry has to be renamed here as
        // well.
        menu.MenuItemByCaption(QString::fromLatin1(item))->setVisible(visible);
    };
    show(mnuAdmin_, "Administration", User.IsAdministrator);
    show(mnuAdmin_, "Custom Queries", QORSecurityManager.HasObjectSecurity(QStringLiteral("UT12")));
    show(mnuAdmin_, "About Calvane", QORSecurityManager.HasObjectSecurity(QStringLiteral("HE03")));
    show(mnuUser_, "Reporter", User.IsPrintReporter);
    show(mnuUser_, "Job Publishing", User.IsWebPublisher);
    payrollMenuStates();

    pdcbUserRole_.clear();
    // Filling the box selects its first role but builds no pages. It has to be done before
    // SetRoleTabs(), which falls back on that selection if the user has no role of his own.
    pdcbUserRole_.addItems(Roles());
    pdcbUserRole_.setEnabled(User.IsChangeRoles);
    SetRoleTabs();
}

void TeDesk2::SetDesktopCaption() {
    QString caption = db1.ConfigString(QStringLiteral("Calvane\\BrandCaption"));
    if (caption.isEmpty()) {
        setWindowTitle(Settings.productName);
        return;
    }
    // Taken once, so that date, time and day belong to the same moment even around midnight.
    const QDateTime now = QDateTime::currentDateTime();
    const std::pair<const char*, QString> marks[] = {
        {"%DATE%", DateText(now.date())},
        {"%TIME%", QLocale::c().toString(now, QStringLiteral("h:mm AP"))},
        {"%DAY%", QLocale::c().toString(now, QStringLiteral("dddd"))},
        {"%DB%", User.DatabaseName},
        {"%SERVER%", User.ServerName},
        {"%USER%", User.ID},
        {"%VER%", QStringLiteral("17")},
    };
    // With the ID ANNA and the database Staff, "%USER% on %DB%" becomes "ANNA on Staff".
    for (const auto& [mark, text] : marks) caption.replace(QLatin1String(mark), text);
    setWindowTitle(caption);
}

void TeDesk2::SetRoleTabs(const QString& role) {
    // A request that comes while pages are being built or closed is dropped, not kept for later.
    if (buildingTabs_) return;
    QString wanted = role;
    // The role asked for goes first, then the user's default, then the one shown in the box.
    if (wanted.isEmpty()) wanted = User.DefaultRoleTab.isEmpty() ? pdcbUserRole_.currentText() : User.DefaultRoleTab;
    // No painting until the new pages stand, so that the change doesn't flicker.
    setUpdatesEnabled(false);
    ClearRoleTabs();
    {
        const QScopedValueRollback building(buildingTabs_, true);
        // runHandler() keeps a failure from leaving this method, which still has to switch
        // painting on again. currentRole_ then keeps its old value.
        runHandler([&] { currentRole_ = BuildRoleTabs(pcRoles_, wanted); });
    }
    // Shows the role that BuildRoleTabs() returned, which needn't be the one that was wanted.
    pdcbUserRole_.setCurrentText(currentRole_);
    pcRoles_.setCurrentIndex(0);
    setUpdatesEnabled(true);
}

void TeDesk2::ClearRoleTabs() {
    const QScopedValueRollback building(buildingTabs_, true);
    CloseRoleTabs(pcRoles_);
}

void TeDesk2::fillOpenScreens() {
    pdcbOpenScreens_.clear();
    for (TBForm* form : g_wq.forms())
        if (!form->isModal()) pdcbOpenScreens_.addItem(form->windowTitle(), QVariant::fromValue<QObject*>(form));
    // If the current form isn't in the list, being modal for instance, findData() gives -1 and the
    // box shows its placeholder "None".
    pdcbOpenScreens_.setCurrentIndex(pdcbOpenScreens_.findData(QVariant::fromValue<QObject*>(g_wq.CurrentForm())));
}

void TeDesk2::menuClick(const MenuEntry& entry) {
    if (buildingTabs_) return;
    const QLatin1String item(entry.item);
    if (item == QLatin1String("Close"))
        close();
    else if (item == QLatin1String("Help"))
        ShowManual(Manual::User);
    else if (item == QLatin1String("Login as New User"))
        Q_EMIT newLogin();
    else
        Q_EMIT chosen(entry);
}

// The server knows which payroll steps are possible now.
void TeDesk2::payrollMenuStates() {
    // Each number is the column of the server's answer that decides about the item beside it.
    static const std::pair<int, const char*> places[] = {{0, "Timecard Entry"},
                                                         {5, "Print Career Order Invoices"},
                                                         {6, "Payroll Processing Report"},
                                                         {7, "Payroll Processing Exceptions"},
                                                         {8, "Flash Report"}};
    const ResultSet states = db1.Query(QStringLiteral("EXECUTE MENU_STATUS_BO"));
    for (const auto& [column, caption] : places) {
        QAction* item =
            mnuUser_.SubItemByCaption(QStringLiteral("Payroll and Accounting"), QString::fromLatin1(caption));
        // No row, a missing column or anything other than "1" counts as not possible.
        const bool possible =
            !states.isEmpty() && column < states.columnCount() && states.value(0, column) == QLatin1String("1");
        // This can take an item away but not give it back: one that is already disabled stays so,
        // whatever the server says.
        item->setEnabled(item->isEnabled() && possible);
    }
}

void TeDesk2::minimizeAll() {
    for (TBForm* form : g_wq.forms())
        if (!form->IsDocked()) form->showMinimized();
}

// The first screen that refuses ends the round; those closed before it stay closed.
bool TeDesk2::CloseOpenScreens() {
    for (TBForm* form : g_wq.forms())
        if (!form->IsDocked() && !form->close()) return false;
    return true;
}

void TeDesk2::changeEvent(QEvent* event) {
    QMainWindow::changeEvent(event);
    // The screens are windows of their own and would otherwise stay behind on the desktop.
    if (event->type() == QEvent::WindowStateChange && isMinimized()) minimizeAll();
}

void TeDesk2::closeEvent(QCloseEvent* event) {
    bool mayClose = !buildingTabs_;
    // Whoever is connected may set mayClose to false. The pointer is to a local variable, so the
    // connection must be a direct one that answers before this returns.
    if (mayClose) Q_EMIT closing(&mayClose);
    event->setAccepted(mayClose);
}

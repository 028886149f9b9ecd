#include "shell/main_window/main_window.h"

#include "controls/screen_labels.h"
#include "controls/side_menu.h"
#include "core/constants.h"
#include "core/dates.h"
#include "core/handler.h"
#include "core/messages.h"
#include "database/database.h"
#include "database/login_modes.h"
#include "screens/command_line.h"
#include "screens/form.h"
#include "screens/help.h"
#include "screens/openers.h"
#include "screens/settings.h"
#include "screens/user.h"
#include "shell/help/tips.h"
#include "shell/login/session.h"
#include "shell/login/shut_down.h"
#include "shell/main_window/deferred_commands.h"
#include "shell/main_window/main_menus.h"
#include "shell/main_window/micro_blogging_panel.h"
#include "shell/main_window/outside_programs.h"
#include "shell/main_window/recent_searches.h"
#include "shell/main_window/role_tabs.h"

#include <QAction>
#include <QApplication>
#include <QBoxLayout>
#include <QCloseEvent>
#include <QComboBox>
#include <QKeyEvent>
#include <QLabel>
#include <QMenu>
#include <QPushButton>
#include <QScopedValueRollback>
#include <QTimer>

static constexpr char look[] = R"(
    TeDesk2 > QWidget > #pnlTop { background: white; border-bottom: 1px solid #d9dee3; }
    #lblBrand { color: #4a77a8; font-size: 15px; font-weight: bold; }
    #quiet { color: #8b959e; padding: 0 10px; }
)";

static QLabel* quiet(const QString& text) {
    auto* label = new QLabel(text);
    label->setObjectName(QStringLiteral("quiet"));
    return label;
}

TeDesk2::TeDesk2(TDeskTop& session)
    : session_(session), mnuUser_(*new TQORSmoothMenu), mnuAdmin_(*new TQORSmoothMenu), lblUser_(*new QLabel),
      lblApprovals_(*quiet({})), lblDate_(*quiet({})), pdcbUserRole_(*new QComboBox),
      pdcbOpenScreens_(*new QComboBox), pcRoles_(*new RoleTabs), pcTwitter_(*new MicroBloggingPanel) {
    setObjectName(QStringLiteral("TeDesk2"));
    setStyleSheet(QString::fromLatin1(look));
    resize(1366, 768);
    if (CLOptions.NOFRAME) setWindowFlag(Qt::FramelessWindowHint);

    const auto own = [this](const MenuEntry& entry) { menuClick(entry); };
    FillUserMenu(mnuUser_, own);
    FillAdminMenu(mnuAdmin_, own);
    mnuUser_.setObjectName(QStringLiteral("mnuUser"));
    mnuAdmin_.setObjectName(QStringLiteral("mnuAdmin"));
    mnuUser_.setProperty("side", "left");
    mnuUser_.setFixedWidth(178);
    mnuUser_.layout()->addWidget(quiet(QStringLiteral("Build ") + gCalvaneBuild));
    mnuAdmin_.setProperty("side", "right");
    mnuAdmin_.setFixedWidth(150);
    mnuAdmin_.layout()->addWidget(&pcTwitter_);
    mnuAdmin_.layout()->addWidget(&lblDate_);
    connect(mnuUser_.MenuItemByCaption(QStringLiteral("Payroll and Accounting"))->menu(), &QMenu::aboutToShow, this,
            handler([this] { payrollMenuStates(); }));

    OfferRecentSearches(mnuUser_);

    auto* middle = new QHBoxLayout;
    middle->setSpacing(0);
    middle->addWidget(&mnuUser_);
    middle->addWidget(&pcRoles_, 1);
    middle->addWidget(&mnuAdmin_);
    auto* centre = new QWidget;
    auto* all = new QVBoxLayout(centre);
    all->setContentsMargins(0, 0, 0, 0);
    all->setSpacing(0);
    all->addWidget(topBar());
    all->addLayout(middle, 1);
    setCentralWidget(centre);

    connect(&g_wq, &TWindowQueue::changed, this, [this] { fillOpenScreens(); });
    connect(&LabelList(), &TQORCustomLabelList::changed, this, handler([this] { SetDesktopCaption(); }));
    connect(&pcRoles_, &QTabWidget::currentChanged, this, [this] { fillOpenScreens(); });
    commands_ = new DeferredCommands(*this, session);
    commands_->setParent(this);
    sessionStarted();
}

TeDesk2::~TeDesk2() { disconnect(&g_wq, nullptr, this, nullptr); }

QWidget* TeDesk2::topBar() {
    auto* top = new QWidget;
    top->setObjectName(QStringLiteral("pnlTop"));
    top->setAttribute(Qt::WA_StyledBackground);
    auto* brand = new QLabel(EXE_NAME);
    brand->setObjectName(QStringLiteral("lblBrand"));
    auto* home = new QPushButton(QStringLiteral("Home"));
    home->setToolTip(QStringLiteral("Minimize all open screens"));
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
    bar->addWidget(&lblApprovals_);
    bar->addStretch();
    bar->addWidget(new QLabel(QStringLiteral("Role")));
    bar->addWidget(&pdcbUserRole_);
    bar->addSpacing(10);
    bar->addWidget(new QLabel(QStringLiteral("Open Screens")));
    bar->addWidget(&pdcbOpenScreens_);

    connect(home, &QPushButton::clicked, this, handler([this] {
                minimizeAll();
                pdcbOpenScreens_.setFocus();
            }));
    connect(&pdcbOpenScreens_, &QComboBox::activated, this, handler([this] {
        if (auto* form = qobject_cast<TBForm*>(pdcbOpenScreens_.currentData().value<QObject*>()))
            form->BringForward();
    }));
    connect(&pdcbUserRole_, &QComboBox::activated, this, handler([this] {
        if (pdcbUserRole_.currentText() != currentRole_) SetRoleTabs(pdcbUserRole_.currentText());
    }));
    return top;
}

void TeDesk2::sessionStarted() {
    showByRights();
    lblUser_.setText(User.Name);
    lblUser_.setToolTip(QStringLiteral("User Name: %1, DSN: %2").arg(User.Name, User.DataSourceName));
    lblDate_.setText(DateText(QDate::currentDate()));
    SetDesktopCaption();
    pcTwitter_.SessionStarted();
    pdcbUserRole_.clear();
    pdcbUserRole_.addItems(RoleTabs::Roles());
    pdcbUserRole_.setEnabled(User.IsChangeRoles);
    SetRoleTabs(User.DefaultRoleTab);
}

void TeDesk2::showByRights() {
    RegisterOutsidePrograms();
    RefreshMenus(mnuUser_, mnuAdmin_);
    const auto mayOpen = [](const char* object) {
        return QORSecurityManager.HasObjectSecurity(QLatin1String(object));
    };
    const std::tuple<TQORSmoothMenu&, const char*, bool> visible[] = {
        {mnuAdmin_, "Administration", User.IsAdministrator},
        {mnuAdmin_, "Custom Queries", mayOpen("UT12")},
        {mnuAdmin_, "About Calvane", mayOpen("HE03")},
        {mnuAdmin_, "Change Password", !Trusted.FActive},
        {mnuAdmin_, "Back Office Server Manager", CanOpen(QStringLiteral("BACKOFFICE"))},
        {mnuUser_, "Reporter", User.IsPrintReporter},
        {mnuUser_, "Job Publishing", User.IsWebPublisher},
    };
    for (const auto& [menu, item, shown] : visible)
        menu.MenuItemByCaption(QString::fromLatin1(item))->setVisible(shown);

    const bool directedAdd = QORSecurityManager.GetObjSecurity(QStringLiteral("EM01-DIRECTEDADD")) ==
                             TQORSecurityType::ReadWriteChangeDelete;
    const std::tuple<const char*, const char*, bool> allowed[] = {
        {"Employee", "Add - Directed", directedAdd},
        {"ZentraSearch", "Tips", User.MSWordAccessOK},
        {"Miscellaneous", "Performance Snapshot", User.IsAdministrator},
    };
    for (const auto& [item, subItem, may] : allowed)
        if (!may)
            mnuUser_.SubItemByCaption(QString::fromLatin1(item), QString::fromLatin1(subItem))->setEnabled(false);
    if (!User.MSOutlookAccessOK)
        if (QAction* report =
                mnuAdmin_.SubItemByCaption(QStringLiteral("About Calvane"), QStringLiteral("Send Problem Report")))
            report->setText(QStringLiteral("Collect Problem Information"));
}

void TeDesk2::SetDesktopCaption() {
    if (LabelList().Assigning())
        return setWindowTitle(Settings.productName + QStringLiteral(" - Label Customization Mode - Group: ") +
                              LabelList().ShownGroupName());
    QString caption = db1.ConfigString(QStringLiteral("Calvane\\BrandCaption"));
    const QDateTime now = QDateTime::currentDateTime();
    const auto formatted = [&now](const char* format) { return QLocale::c().toString(now, QLatin1String(format)); };
    if (caption.isEmpty())
        return setWindowTitle(QStringLiteral("Calvane - Today's date is ") +
                              formatted("dddd, MMMM d, yyyy  h:mm AP"));
    const std::pair<const char*, QString> marks[] = {
        {"%DATE%", DateText(now.date())}, {"%TIME%", formatted("h:mm AP")}, {"%DAY%", formatted("dddd")},
        {"%DB%", User.DatabaseName},      {"%SERVER%", User.ServerName},    {"%USER%", User.ID},
        {"%VER%", gCalvaneBuild},
    };
    for (const auto& [mark, text] : marks) caption.replace(QLatin1String(mark), text);
    setWindowTitle(caption);
}

void TeDesk2::SetRoleTabs(const QString& role) {
    if (buildingTabs_) return;
    const QString wanted = !role.isEmpty() ? role : currentRole_.isEmpty() ? User.DefaultRoleTab : currentRole_;
    const QScopedValueRollback building(buildingTabs_, true);
    if (pcRoles_.CloseScreens()) {
        pcRoles_.setUpdatesEnabled(false);
        pcRoles_.Clear();
        runHandler([&] { currentRole_ = pcRoles_.Build(wanted); });
        pcRoles_.setCurrentIndex(0);
        pcRoles_.setUpdatesEnabled(true);
    }
    pdcbUserRole_.setCurrentText(currentRole_);
}

void TeDesk2::fillOpenScreens() {
    pdcbOpenScreens_.clear();
    for (TBForm* form : g_wq.forms()) {
        if (form->isModal()) continue;
        if (!form->parentWidget()) form->setParent(this, form->windowFlags()); // it stays above this window
        pdcbOpenScreens_.addItem(form->windowTitle(), QVariant::fromValue<QObject*>(form));
    }
    const QWidget* shown = pcRoles_.currentWidget();
    TBForm* current = shown ? shown->findChild<TBForm*>() : nullptr;
    if (TBForm* last = g_wq.CurrentForm(); last && !last->IsDocked()) current = last;
    pdcbOpenScreens_.setCurrentIndex(pdcbOpenScreens_.findData(QVariant::fromValue<QObject*>(current)));
}

void TeDesk2::menuClick(const MenuEntry& entry) {
    if (buildingTabs_) return;
    const QLatin1String item(entry.item);
    if (item == QLatin1String("Close"))
        close();
    else if (item == QLatin1String("Help"))
        ShowManual(Manual::User);
    else if (item == QLatin1String("Login as New User"))
        newLogin();
}

void TeDesk2::newLogin() {
    for (const TBForm* form : g_wq.forms())
        if (form->isVisible() && !form->IsDocked())
            return showError(QStringLiteral("All Calvane windows must be closed before you can change\r"
                                            "the database or %1")
                                 .arg(Trusted.FActive ? QStringLiteral("role") : QStringLiteral("user ID")));
    if (!pcRoles_.CloseScreens()) return;
    pcRoles_.Clear();
    if (session_.LoginAsNewUser()) {
        sessionStarted();
        return warnAfterLogin();
    }
    closed_ = true; // neither login works: there is nothing left to store
    close();
}

void TeDesk2::ShowApprovals(int waiting) {
    lblApprovals_.setText(waiting == 0   ? QString()
                          : waiting == 1 ? QStringLiteral("1 record awaits approval")
                                         : QStringLiteral("%1 records await approval").arg(waiting));
}

void TeDesk2::AdministrationChanged() {
    if (!session_.ReadAgain()) return (void)close();
    showByRights();
    SetDesktopCaption();
    SetRoleTabs();
}

// The server knows which payroll steps are possible now.
void TeDesk2::payrollMenuStates() {
    static const std::pair<int, const char*> places[] = {{0, "Timecard Entry"},
                                                         {1, "Microsoft Dynamics GP"},
                                                         {5, "Print Career Order Invoices"},
                                                         {6, "Payroll Processing Report"},
                                                         {7, "Payroll Processing Exceptions"},
                                                         {8, "Flash Report"}};
    RefreshMenus(mnuUser_, mnuAdmin_);
    const ResultSet states = db1.Query(QStringLiteral("EXECUTE MENU_STATUS_BO"));
    for (const auto& [column, caption] : places)
        if (states.isEmpty() || column >= states.columnCount() || states.value(0, column) != QLatin1String("1"))
            mnuUser_.SubItemByCaption(QStringLiteral("Payroll and Accounting"), QString::fromLatin1(caption))
                ->setEnabled(false);
}

void TeDesk2::minimizeAll() {
    for (TBForm* form : g_wq.forms())
        if (!form->IsDocked()) form->showMinimized();
}

void TeDesk2::keyPressEvent(QKeyEvent* event) {
    if (event->key() == Qt::Key_F1) return (void)runHandler([] { ShowManual(Manual::User); });
    QMainWindow::keyPressEvent(event);
}

void TeDesk2::changeEvent(QEvent* event) {
    QMainWindow::changeEvent(event);
    if (event->type() == QEvent::WindowStateChange && isMinimized()) minimizeAll();
}

bool TeDesk2::closeOpenScreens() {
    bool all = true;
    for (TBForm* form : g_wq.forms())
        if (!form->IsDocked() && !form->close()) all = false;
    return all && pcRoles_.CloseScreens();
}

bool TeDesk2::CloseSession() {
    if (closed_) return true;
    if (buildingTabs_) return false;
    if (!closeOpenScreens() && !confirm(QStringLiteral("Some Calvane windows may still be open.\r\n\r\n"
                                                       "Do you want to exit Calvane now?\r\n")))
        return false;
    closed_ = true;
    EndSession();
    return true;
}

void TeDesk2::showEvent(QShowEvent* event) {
    QMainWindow::showEvent(event);
    if (std::exchange(shown_, true)) return;
    QTimer::singleShot(0, this, handler([this] {
                           warnAfterLogin();
                           if (ShouldShowTipOfTheDay()) ShowTipOfTheDay();
                       }));
}

void TeDesk2::warnAfterLogin() {
    const QString text = db1.ConfigString(QStringLiteral("Calvane\\LoginWarning"));
    if (!text.isEmpty()) ask({.text = text, .type = MessageType::Warning});
}

void TeDesk2::closeEvent(QCloseEvent* event) {
    bool mayClose = false;
    runHandler([&] { mayClose = CloseSession(); });
    event->setAccepted(mayClose);
    if (mayClose) QApplication::quit();
}

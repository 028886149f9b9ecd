/*
 * Builds the main window and carries a session from login to exit. Construction fills the menus,
 * lays out the bar and pages, hooks up the window queue, the screens and the desktop's signals,
 * and ends in sessionStarted, which a new login runs again. The queue g_wq holds the open forms:
 * the Open Screens box mirrors it, and the ways out of a session walk through it. Three flags
 * steer the rest: buildingTabs_ keeps role pages from being rebuilt within a rebuild, shown_ lets
 * the first showing alone trigger the steps after login, and closed_ marks a session that needs no
 * more questions.
 */
#include "shell/main_window/main_window.h"

#include "controls/captions/screen_labels.h"
#include "controls/captions/spoken_names.h"
#include "controls/widgets/hover_label.h"
#include "controls/widgets/side_menu.h"
#include "core/afterwards.h"
#include "core/constants.h"
#include "core/dates.h"
#include "core/files.h"
#include "core/handler.h"
#include "core/local_settings.h"
#include "core/messages.h"
#include "database/configuration.h"
#include "database/database.h"
#include "database/login_modes.h"
#include "platform/desktop.h"
#include "platform/end_request.h"
#include "platform/window_in_front.h"
#include "screens/forms/form.h"
#include "screens/help.h"
#include "screens/openers.h"
#include "screens/records/record_changes.h"
#include "screens/session/command_line.h"
#include "screens/session/settings.h"
#include "screens/session/user.h"
#include "shell/help/tips.h"
#include "shell/login/session.h"
#include "shell/login/shut_down.h"
#include "shell/main_window/deferred_commands.h"
#include "shell/main_window/main_menus.h"
#include "shell/main_window/micro_blogging_panel.h"
#include "shell/main_window/orderly_end.h"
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
#include <QScopeGuard>
#include <QScopedValueRollback>
#include <QScreen>
#include <QSessionManager>
#include <QShortcut>
#include <QTimer>
#include <QToolButton>
#include <QWindow>
#include <utility>

// The selectors are object names, so renaming a widget silently loses its look. "quiet" is shared
// by several labels.
static constexpr char look[] = R"(
    TeDesk2 > QWidget > #pnlTop { background: white; border-bottom: 1px solid #d9dee3; }
    #lblBrand { color: #4a77a8; font-size: 15px; font-weight: bold; }
    #quiet { color: #5f6b76; padding: 0 7px; }
)";

static QLabel* quiet(const QString& text) {
    auto* label = new QLabel(text);
    label->setObjectName("quiet");
    return label;
}

// As the workstation is set up. The dialog is the planner's.
static void synchronizeCalendar(const Local::YesNo& when) {
    if (LocalConfig(when)) OpenScreen({.screen = "CALENDARSYNC"});
}

// Xfce leaves it where its monitor was, also a dialog that all others wait for.
static void bringBack(QWidget& window) {
    const QRect screen = window.screen()->availableGeometry();
    // Hidden, maximised and minimised windows are left alone, and so is one whose whole frame lies
    // on its screen. A window that sticks out by one pixel is moved.
    if (!window.isVisible() || window.isMaximized() || window.isMinimized() || screen.contains(window.frameGeometry())) return;
    const QSize frame = window.frameGeometry().size() - window.size();
    // The size of a window excludes its frame, so the frame is taken off the limit. On a screen of
    // 1280 by 800 with a frame that adds 8 by 30, the window gets at most 1272 by 770.
    window.resize(window.size().boundedTo(screen.size() - frame));
    // Read again because the resize may have changed it. The frame is what gets centred, and move
    // also takes the corner of the frame.
    QRect place = window.frameGeometry();
    place.moveCenter(screen.center());
    window.move(place.topLeft());
}

namespace {

class Today : public QLabel { // a session may last past midnight
public:
    Today() {
        setObjectName("quiet");
        setText(DateText(day_));
        startTimer(60 * 1000);
    }

protected:
    void timerEvent(QTimerEvent*) override {
        const QDate today = QDate::currentDate();
        // The label shows the new date at once, even while the notice below still has to wait.
        setText(DateText(today));
        // A question is about what is listed behind it, and a server may rest at night: both are waited for.
        if (today == day_ || db1.InTransaction() || QApplication::activeModalWidget()) return;
        // The query goes first, and day_ moves on only when the arguments of Tell are evaluated.
        // If the query throws, day_ is still the old day and the timer tries again a minute later.
        // Tell is given the day that has ended, not the one that begins.
        runHandler([&] {
            const QuietErrors quiet;
            db1.Query("SELECT 1");
            recordChanges.Tell(DayOver, DateText(std::exchange(day_, today)));
        });
    }
    bool event(QEvent* event) override {
        // Set just before the base class shows it, so the tip has the time of this moment. The C
        // locale keeps the day's name English on any workstation.
        if (event->type() == QEvent::ToolTip) setToolTip(QLocale::c().toString(QDateTime::currentDateTime(), "dddd  h:mm AP"));
        return QLabel::event(event);
    }

private:
    QDate day_ = QDate::currentDate();
};

} // namespace

// The widgets are held by reference but are made with new and get their parents through the
// layouts below, which is how they are deleted with the window.
TeDesk2::TeDesk2(TDeskTop& session)
    : session_(session), mnuUser_(*new TQORSmoothMenu), mnuAdmin_(*new TQORSmoothMenu), lblUser_(*new QLabel),
      lblApprovals_(*new TQORHoverLabel), pdcbUserRole_(*new QComboBox), pdcbOpenScreens_(*new QComboBox), pcRoles_(*new RoleTabs),
      pcTwitter_(*new MicroBloggingPanel) {
    setObjectName("TeDesk2");
    setStyleSheet(QString::fromLatin1(look));
    resize(1366, 768);
    if (CLOptions.NOFRAME) setWindowFlag(Qt::FramelessWindowHint);

    const auto own = [this](const MenuEntry& entry) { menuClick(entry); };
    FillUserMenu(mnuUser_, own);
    FillAdminMenu(mnuAdmin_, own);
    mnuUser_.setObjectName("mnuUser");
    mnuAdmin_.setObjectName("mnuAdmin");
    for (TQORSmoothMenu* menu : {&mnuUser_, &mnuAdmin_}) menu->setFixedWidth(130); // as in a record's window
    mnuUser_.setProperty("side", "left");
    auto* build = quiet(QString("Build ") + gCalvaneBuild);
    build->setToolTip(QString("Application Date:  ") + DateText(ApplicationDate()));
    mnuUser_.layout()->addWidget(quiet("MN01"));
    mnuUser_.layout()->addWidget(build);
    mnuAdmin_.setProperty("side", "right");
    mnuAdmin_.layout()->addWidget(&pcTwitter_);
    mnuAdmin_.layout()->addWidget(new Today);
    // Needs the filled menu, as the item is found by its caption. Asking when the submenu opens
    // spares the database a query until somebody wants the answer.
    connect(mnuUser_.MenuItemByCaption("Payroll and Accounting")->menu(), &QMenu::aboutToShow, this,
            handler([this] { RefreshPayrollMenu(mnuUser_); }));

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
    for (QWidget* next : std::initializer_list<QWidget*>{&mnuUser_, &mnuAdmin_, &pcRoles_})
        next->setParent(centre); // Tab goes from a page's name into the page
    all->addLayout(middle, 1);
    setCentralWidget(centre);

    g_wq.MainWindow = this;
    connect(&g_wq, &TWindowQueue::changed, this, [this] { fillOpenScreens(); });
    connect(&LabelList(), &TQORCustomLabelList::changed, this, handler([this] { SetDesktopCaption(); }));
    connect(&pcRoles_, &QTabWidget::currentChanged, this, [this] { fillOpenScreens(); });
    // When this window itself becomes active the cast yields null, and the box goes on showing the
    // form chosen last.
    connect(qApp, &QGuiApplication::focusWindowChanged, this, [this] { // a dialog above it may just have closed
        if (auto* form = qobject_cast<TBForm*>(QApplication::activeWindow()); form && !form->isModal())
            pdcbOpenScreens_.setCurrentIndex(pdcbOpenScreens_.findData(QVariant::fromValue<QObject*>(form)));
    });
    commands_ = new DeferredCommands(*this, session);
    commands_->setParent(this);
    const auto callUser = [this] { // to what it will ask
        const QWidget* front = windowInFront();
        comeForward(front ? *front : *this); // all of them may be minimised
    };
    onEndRequest(this, [this, callUser](EndRequest request) {
        if (request == EndRequest::Must)
            EndOrderly(*this);
        else if (!QApplication::activeModalWidget()) { // what the user is at comes first
            callUser();
            close();
        }
    });
    // Forms have their own way of fitting a screen; other top-level windows, this one and plain
    // dialogs included, go through bringBack.
    const auto fit = [this] {
        afterwards(this, [] {
            for (QWidget* window : QApplication::topLevelWidgets())
                if (auto* form = qobject_cast<TBForm*>(window))
                    form->FitScreen();
                else
                    bringBack(*window);
        });
    };
    // The signal belongs to one screen, so a monitor plugged in later needs its own connection,
    // which screenAdded makes.
    const auto watch = [this, fit](QScreen* screen) { connect(screen, &QScreen::availableGeometryChanged, this, fit); };
    for (QScreen* screen : QGuiApplication::screens()) watch(screen);
    connect(qApp, &QGuiApplication::screenAdded, this, watch);
    connect(qApp, &QGuiApplication::screenRemoved, this, fit);
    connect(qApp, &QGuiApplication::commitDataRequest, this, [this, callUser](QSessionManager& desktop) { // he logs out
        if (closed_ || !desktop.allowsInteraction()) return;
        callUser();
        // Stays false unless closeOpenScreens comes back with true, so an open dialog or a refused
        // question keeps the user logged in. The notice about the dialog is put off, so that the
        // desktop gets its answer before the message waits for a click.
        bool mayEnd = false;
        if (const QWidget* dialog = QApplication::activeModalWidget()) // what the user is at comes first
            afterwards(this, [title = dialog->windowTitle()] { inform("Please close \"" + title + "\" before you log out."); });
        else
            runHandler([&] { mayEnd = closeOpenScreens(); });
        mayEnd ? desktop.release() : desktop.cancel(); // both at once let him go
    });
    // On the application, not on the two boxes alone, because the Quit event is sent to the
    // application object.
    qApp->installEventFilter(this);
    // Needs the menus, the boxes, the pages and commands_ in place, since it fills or uses them.
    sessionStarted();
    giveSpokenNames(*this);
}

TeDesk2::~TeDesk2() {
    // The queue outlives this window. QObject would cut the connection only in its own destructor,
    // and a form that goes with the child widgets before that could still call fillOpenScreens on
    // a half-destroyed object.
    disconnect(&g_wq, nullptr, this, nullptr);
    g_wq.MainWindow = nullptr;
}

QWidget* TeDesk2::topBar() {
    auto* top = new QWidget;
    top->setObjectName("pnlTop");
    // Has the background and the border from the style sheet drawn on this plain widget.
    top->setAttribute(Qt::WA_StyledBackground);
    auto* brand = new QLabel(EXE_NAME);
    brand->setObjectName("lblBrand");
    auto* home = new QPushButton("Home");
    home->setToolTip("Minimize all open screens");
    lblUser_.setMinimumWidth(60); // all of it fits a small screen at 150 percent, with approvals and a long name, too
    pdcbUserRole_.setMinimumWidth(120);
    pdcbOpenScreens_.setMinimumWidth(120);
    pdcbOpenScreens_.setMaximumWidth(480);
    pdcbOpenScreens_.setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
    pdcbOpenScreens_.setPlaceholderText("None");
    auto* bar = new QHBoxLayout(top);
    bar->setContentsMargins(16, 7, 16, 7);
    bar->setSpacing(10);
    bar->addWidget(brand);
    bar->addSpacing(20);
    bar->addWidget(&lblUser_);
    bar->addWidget(home);
    bar->addWidget(&lblApprovals_);
    bar->addStretch();
    for (const auto& [caption, box] : {std::pair{"Role", &pdcbUserRole_}, {"Open Screens", &pdcbOpenScreens_}}) {
        auto* label = new QLabel(caption);
        label->setBuddy(box); // screen readers say it before what is chosen
        bar->addWidget(label);
        // The comparison serves as the stretch factor: 1 for Open Screens, 0 for Role.
        bar->addWidget(box, box == &pdcbOpenScreens_); // which takes the room for whole captions
        if (box == &pdcbUserRole_) bar->addSpacing(10);
    }

    lblApprovals_.hide();
    connect(&lblApprovals_, &TQORHoverLabel::clicked, this, handler([] { OpenScreen({.screen = "SANCTRA"}); }));
    connect(home, &QPushButton::clicked, this, handler([this] {
                for (TBForm* form : g_wq.forms()) g_wq.MinimizeForm(form);
                pdcbOpenScreens_.setFocus();
            }));
    // The signal activated comes from a choice by the user, not from setCurrentIndex, so refilling
    // the box doesn't bring a form to the front.
    connect(&pdcbOpenScreens_, &QComboBox::activated, this, handler([this] {
        if (auto* form = qobject_cast<TBForm*>(pdcbOpenScreens_.currentData().value<QObject*>())) form->BringForward();
    }));
    connect(&pdcbUserRole_, &QComboBox::activated, this, handler([this] {
        // Choosing the role that is already shown must not close and rebuild its pages.
        if (pdcbUserRole_.currentText() != currentRole_) SetRoleTabs(pdcbUserRole_.currentText());
    }));
    for (QComboBox* box : {&pdcbUserRole_, &pdcbOpenScreens_})
        for (const Qt::Key arrow : {Qt::Key_Down, Qt::Key_Up}) // a choice leaves the box, so all of them are shown first
            connect(new QShortcut(arrow, box, nullptr, nullptr, Qt::WidgetShortcut), &QShortcut::activated, box, &QComboBox::showPopup);
    return top;
}

// Runs for the first login and for each later one, so it replaces what the last user left. The
// outside programs are registered before the menus are refreshed, because an item is enabled only
// if its screen can be opened.
void TeDesk2::sessionStarted() {
    RegisterOutsidePrograms();
    RefreshMenus(mnuUser_, mnuAdmin_);
    lblUser_.setText(User.Name);
    FormDestroyCommandWithFlag({}, DeferredCommand::ApprovalNotice);
    lblUser_.setToolTip(QString("User Name: %1, DSN: %2").arg(User.Name, User.DataSourceName));
    setWindowRole(User.Name + ", " + User.DataSourceName); // tells several clients apart before an update
    SetDesktopCaption();
    pcTwitter_.SessionStarted();
    pdcbUserRole_.clear();
    pdcbUserRole_.addItems(RoleTabs::Roles());
    pdcbUserRole_.setEnabled(User.IsChangeRoles);
    SetRoleTabs(User.DefaultRoleTab);
}

// Three cases in this order: label customization, no caption configured, and a configured caption
// whose marks are filled in.
void TeDesk2::SetDesktopCaption() {
    if (LabelList().Assigning())
        return setWindowTitle(Settings.productName + " - Label Customization Mode - Group: " + LabelList().ShownGroupName());
    QString caption = db1.Config(Key::BrandCaption);
    const QDateTime now = QDateTime::currentDateTime();
    const auto formatted = [&now](const char* format) { return QLocale::c().toString(now, QLatin1String(format)); };
    if (caption.isEmpty()) return setWindowTitle(QString("Calvane - Today's date is ") + formatted("dddd, MMMM d, yyyy  h:mm AP"));
    const std::pair<const char*, QString> marks[] = {
        {"%DATE%", DateText(now.date())}, {"%TIME%", formatted("h:mm AP")}, {"%DAY%", formatted("dddd")},
        {"%DB%", User.DatabaseName},      {"%SERVER%", User.ServerName},    {"%USER%", User.ID},
        {"%VER%", gCalvaneBuild},
    };
    // Each mark is replaced wherever it occurs. "%USER% on %DB%" with the user ID K7 and the
    // database Test becomes "K7 on Test". Text put in by an earlier row is searched for the marks
    // of later rows, too.
    for (const auto& [mark, text] : marks) caption.replace(QLatin1String(mark), text);
    setWindowTitle(caption);
}

void TeDesk2::SetRoleTabs(const QString& role) {
    // A call that arrives while the pages are being built is dropped. menuClick and CloseSession
    // respect the same flag, as the pages are incomplete until then.
    if (buildingTabs_) return;
    // The role asked for wins, then the one shown now, then the user's default.
    const QString wanted = !role.isEmpty() ? role : currentRole_.isEmpty() ? User.DefaultRoleTab : currentRole_;
    const QScopedValueRollback building(buildingTabs_, true);
    // If a page refuses to close, nothing is torn down, and the last line puts the box back to the
    // role still shown.
    if (pcRoles_.CloseScreens()) {
        pcRoles_.setUpdatesEnabled(false);
        pcRoles_.Clear();
        // What Build returns becomes the current role, not what was wanted. Painting is off
        // meanwhile, so the pages don't flicker past one by one.
        runHandler([&] { currentRole_ = pcRoles_.Build(wanted); });
        pcRoles_.ShowFirst();
        pcRoles_.setUpdatesEnabled(true);
    }
    pdcbUserRole_.setCurrentIndex(pdcbUserRole_.findText(currentRole_)); // none if he may no longer choose it
}

// Rebuilds the list from the queue instead of patching it, as a form's title may have changed as
// well. Modal forms are left out: they can't be left for another screen.
void TeDesk2::fillOpenScreens() {
    pdcbOpenScreens_.clear();
    for (TBForm* form : g_wq.forms()) {
        if (form->isModal()) continue;
        pdcbOpenScreens_.addItem(form->windowTitle(), QVariant::fromValue<QObject*>(form));
    }
    const QWidget* shown = pcRoles_.currentWidget();
    TBForm* current = shown ? shown->findChild<TBForm*>() : nullptr;
    // A form in a window of its own takes precedence over the one on the shown page. The position
    // is tested first, so last is followed only if the queue lists it.
    if (TBForm* last = g_wq.CurrentForm(); g_wq.IndexOfObject(last) > 0 && !last->IsDocked()) current = last; // not one that closes
    // Without a current form findData gives -1, which clears the choice and lets the placeholder
    // "None" appear.
    pdcbOpenScreens_.setCurrentIndex(pdcbOpenScreens_.findData(QVariant::fromValue<QObject*>(current)));
}

void TeDesk2::menuClick(const MenuEntry& entry) {
    if (buildingTabs_) return;
    const QLatin1String item(entry.item);
    if (item == "Close")
        close();
    else if (item == "Help")
        ShowManual();
    else if (item == "Login as New User")
        newLogin();
}

void TeDesk2::newLogin() {
    // Held in a QPointer because the message lets events run, and the form may be deleted before
    // it is brought forward.
    for (const QPointer<TBForm> form : g_wq.forms())
        if (!form->IsDocked()) {
            showError(QString("All Calvane windows must be closed before you can change\r"
                              "the database or %1")
                          .arg(Trusted.FActive ? "role" : "user ID"));
            if (form) form->BringForward(); // it may lie behind this one
            return;
        }
    // The last chance to stay in the old session: a refusal leaves the pages and the login as they
    // were.
    if (!pcRoles_.CloseScreens()) return;
    pcRoles_.Clear();
    commands_->Hold(true);
    // Releases the deferred commands on leaving, so they stay held until afterLogin is through,
    // and are freed if something throws. The failure path dismisses the guard, since the window is
    // about to close and no command should start.
    auto goOn = qScopeGuard([this] { commands_->Hold(false); });
    if (session_.LoginAsNewUser()) {
        sessionStarted();
        return afterLogin();
    }
    goOn.dismiss();
    // CloseSession returns true at once when this is set, so closeEvent accepts without asking.
    closed_ = true; // neither login works: there is nothing left to store
    close();
}

void TeDesk2::ShowApprovals(int waiting) {
    // 1 gives "1 record awaits approval", 3 gives "3 records await approval"; with 0 the label is
    // hidden and its text doesn't matter.
    lblApprovals_.setText(waiting == 1 ? "1 record awaits approval" : QString("%1 records await approval").arg(waiting));
    lblApprovals_.setVisible(waiting > 0);
}

void TeDesk2::AdministrationChanged() {
    // If the session can't be read again, the window closes the ordinary way, with the questions
    // that CloseSession asks.
    if (!session_.ReadAgain()) return (void)close();
    RegisterOutsidePrograms();
    RefreshMenus(mnuUser_, mnuAdmin_);
    SetDesktopCaption();
    SetRoleTabs();
}

void TeDesk2::PersonalTabsChanged() {
    if (currentRole_ == "Personal") SetRoleTabs();
}

bool TeDesk2::eventFilter(QObject* to, QEvent* event) {
    // A Quit from outside is swallowed and answered by endAtOnce. CloseSession sets closed_ before
    // closeEvent calls quit, so the program's own Quit passes.
    if (event->type() == QEvent::Quit && !closed_) return endAtOnce(), true;
    // A box would search its choices for what leads to the next page.
    const bool isBox = to == &pdcbUserRole_ || to == &pdcbOpenScreens_;
    // Only keys pressed with Ctrl in the two boxes are diverted to the window; the rest goes its
    // usual way.
    if (!isBox || event->type() != QEvent::KeyPress || !(static_cast<QKeyEvent*>(event)->modifiers() & Qt::ControlModifier)) return false;
    keyPressEvent(static_cast<QKeyEvent*>(event));
    return true;
}

void TeDesk2::keyPressEvent(QKeyEvent* event) {
    if (event->key() == Qt::Key_F1) return (void)runHandler([] { ShowManual(); });
    if (event->key() == Qt::Key_F10) return mnuUser_.findChild<QToolButton*>()->setFocus(Qt::TabFocusReason);
    const bool tab = event->key() == Qt::Key_Tab || event->key() == Qt::Key_Backtab;
    // With a single page a tab widget ignores Ctrl+Tab, and an ignored key travels up to its
    // parents and so back to this window. The count prevents that circle. If the focus is inside
    // the pages, the key has passed the tab widget already.
    if (tab && event->modifiers() & Qt::ControlModifier && pcRoles_.count() > 1 && !pcRoles_.isAncestorOf(focusWidget()))
        return (void)QCoreApplication::sendEvent(&pcRoles_, event); // from the menus, too
    QMainWindow::keyPressEvent(event);
}

// A screen that another one has put aside goes with it.
bool TeDesk2::closeOpenScreens() {
    // One refusal doesn't stop the loop, so the other screens still get their turn. The pages are
    // closed only when no separate screen has refused.
    bool all = true;
    for (TBForm* form : g_wq.forms())
        if (g_wq.IndexOfObject(form) > 0 && !form->IsDocked() && !g_wq.CloseForm(form)) all = false;
    return all && pcRoles_.CloseScreens();
}

// The desktop goes and waits for nobody, so every question takes the answer that it has for this.
void TeDesk2::endAtOnce() {
    // Has to come first, as closing the screens below may raise questions that nobody is there to
    // answer.
    setMessagePresenter(nullptr);
    const QWidget* open = QApplication::activeModalWidget();
    if (auto* answer = open ? open->findChild<QPushButton*>("Unattended") : nullptr) answer->click(); // who asked saves behind this
    runHandler([&] { closeOpenScreens(); });
    // exit ends the event loop without a new Quit event, which eventFilter would send straight
    // back here. Whether a screen refused to close makes no difference any more.
    QCoreApplication::exit();
}

// They have been asked; asking again as the program ends could only be answered wrongly.
void TeDesk2::giveUpOpenScreens() {
    for (TBForm* form : g_wq.forms()) {
        // Taken out of the queue before it is hidden, so the rest of the program no longer meets
        // it. deleteLater leaves the object alive until control is back in the event loop. Docked
        // forms go as well.
        g_wq.NilForm(form);
        form->hide();
        form->deleteLater();
    }
}

bool TeDesk2::CloseSession() {
    if (closed_) return true;
    if (buildingTabs_) return false;
    // Comes while the session is still open, because the calendar screen is opened like any other.
    // A user who then decides to stay has synchronized all the same.
    synchronizeCalendar(Local::SynchAtExit);
    if (!closeOpenScreens()) {
        if (!confirm("Some Calvane windows may still be open.\r\n\r\n"
                     "Do you want to exit Calvane now?\r\n"))
            return false;
        giveUpOpenScreens();
    }
    // Set before the session ends, so a second close or a Quit during EndSession doesn't start the
    // questions over.
    closed_ = true;
    EndSession();
    return true;
}

void TeDesk2::showEvent(QShowEvent* event) {
    QMainWindow::showEvent(event);
    // Show events also come when a window is shown again; the exchange lets the first one alone
    // through.
    if (std::exchange(shown_, true)) return;
    afterwards(this, [this] {
        afterLogin();
        if (ShouldShowTipOfTheDay()) ShowTipOfTheDay();
    });
}

// Called after the first showing and after a new login. The office's warning is put before the
// reminders open.
void TeDesk2::afterLogin() {
    const QString text = db1.Config(Key::LoginWarning);
    if (!text.isEmpty()) ask({.text = text, .type = MessageType::Warning});
    synchronizeCalendar(Local::SynchAtLogin);
    OpenScreen({.screen = "REMINDERS"});
}

void TeDesk2::closeEvent(QCloseEvent* event) {
    bool mayClose = false;
    // mayClose is false to begin with, so a handler that fails midway leaves the window open.
    runHandler([&] { mayClose = CloseSession(); });
    event->setAccepted(mayClose);
    if (mayClose) QApplication::quit();
}

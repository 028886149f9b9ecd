#include "screens/forms/form.h"

#include "controls/captions/spoken_names.h"
#include "controls/colours.h"
#include "controls/dialogs/label_groups.h"
#include "controls/fields/number_edit.h"
#include "controls/grid/grid.h"
#include "controls/house_style.h"
#include "controls/widgets/hover_label.h"
#include "controls/widgets/page_names.h"
#include "controls/widgets/scroll_area.h"
#include "controls/widgets/side_menu.h"
#include "controls/widgets/status_bar.h"
#include "core/handler.h"
#include "core/messages.h"
#include "database/logs.h"
#include "database/read_together.h"
#include "platform/window_in_front.h"
#include "screens/forms/list_splitter.h"

#include <QAction>
#include <QApplication>
#include <QBoxLayout>
#include <QCloseEvent>
#include <QContextMenuEvent>
#include <QKeyEvent>
#include <QLabel>
#include <QPainter>
#include <QPushButton>
#include <QScopeGuard>
#include <QScreen>
#include <QScrollArea>
#include <QScrollBar>
#include <QTabBar>
#include <QTabWidget>
#include <QToolButton>
#include <QWindow>

// The colour that the office has given to the screens of a kind.
static QColor contextColour(const QString& letters) {
    static const QHash<QString, QColor TQORVisual::*> colours{
        {"EM", &TQORVisual::employee}, {"TC", &TQORVisual::employee},   {"CM", &TQORVisual::customer},   {"BP", &TQORVisual::customer},
        {"DV", &TQORVisual::division}, {"CT", &TQORVisual::contact},    {"CR", &TQORVisual::contact},    {"OM", &TQORVisual::order},
        {"ZM", &TQORVisual::order},    {"OA", &TQORVisual::assignment}, {"PM", &TQORVisual::assignment}, {"PS", &TQORVisual::assignment},
        {"AV", &TQORVisual::vendor},   {"AP", &TQORVisual::vendor}};
    const auto colour = colours.constFind(letters);
    return colour == colours.constEnd() ? QColor() : Visual.*colour.value();
}

// Names the screen to whoever asks for help. A double click shows the designed captions instead of the customer's
// own.
class ScreenIDLabel : public QLabel {
public:
    explicit ScreenIDLabel(TBForm& form) : QLabel(form.GetScreenID().section(u'-', 0, 0)), form_(form) {
        setObjectName("lblScreenID");
        setProperty("quiet", true);
        setContentsMargins(colour_.isValid() ? 22 : 10, 0, 10, 0);
    }

protected:
    void paintEvent(QPaintEvent* event) override {
        QLabel::paintEvent(event);
        if (colour_.isValid()) QPainter(this).fillRect(10, (height() - 14) / 2, 4, 14, colour_);
    }
    void mouseDoubleClickEvent(QMouseEvent*) override {
        runHandler([this] { ResetChangedLabelsWithPassword(form_); });
    }

private:
    TBForm& form_;
    const QColor colour_ = contextColour(text().left(2));
};

TBForm::TBForm(const char* screenID) : TBForm(screenID, new QWidget) {}

TBForm::TBForm(const char* screenID, QWidget* content)
    : FormFields(content), screenID_(QString::fromLatin1(screenID)), content_(content), middle_(new QHBoxLayout),
      scroll_(new FittingScrollArea(content)), status_(new TQORStatusBar) {
    setParent(g_wq.MainWindow, Qt::Window); // while it is empty: later all its widgets would be styled again
    setAttribute(Qt::WA_DeleteOnClose);
    content_->setContentsMargins(14, 8, 14, 6);
    middle_->setSpacing(0);
    middle_->addWidget(scroll_, 1);

    auto* all = new QVBoxLayout(this);
    all->setContentsMargins(0, 0, 0, 0);
    all->setSpacing(0);
    all->addLayout(middle_, 1);
    all->addWidget(status_);
}

TBForm::~TBForm() {
    if (created_) LogCmd(QString("Destroying: %1, %2").arg(screenID_, windowTitle()));
    g_wq.NilForm(this);
}

TQORSmoothMenu& TBForm::menu() {
    if (!menu_) {
        menu_ = new TQORSmoothMenu;
        menu_->setProperty("side", IsDocked() ? "top" : "left");
        menu_->setFixedWidth(130);
        if (screenID_ != "UT01") menu_->layout()->addWidget(new ScreenIDLabel(*this));
        middle_->insertWidget(0, menu_);
    }
    return *menu_;
}

QLabel& TBForm::heading(const char* text) {
    auto& label = widget("lblTitle", new TQORHoverLabel(QLatin1String(text)));
    label.setProperty("heading", true);
    label.SetColour(house::blue); // as all headings
    QFont font = label.font();
    font.setUnderline(false);
    label.setFont(font);
    label.setFocusPolicy(Qt::NoFocus);
    connect(&label, &TQORHoverLabel::clicked, this, handler([this] { ResetChangedLabelsWithPassword(*this); }));
    return label;
}

void TBForm::placeBeside(QWidget& list) {
    auto* both = new ListSplitter;
    delete middle_->replaceWidget(scroll_, both);
    both->Hold(list, *scroll_);
}

// True when groups had to go side by side, as there isn't the height for all of them.
bool TBForm::fitInto(const QSize& room) {
    constexpr int forFourColumns = 1200; // a smaller one scrolls
    const int excess = sizeHint().height() - room.height();
    if (excess <= 0 || room.width() < forFourColumns) return false;
    putSideBySide(excess);
    scroll_->updateGeometry();
    layout()->activate(); // it remembers what its content asked for
    return true;
}

// On a small screen long captions take two lines, the names of the pages stand closer, and a wide list scrolls by itself,
// not with the whole page.
static void narrow(const TBForm& form, QWidget& content, int room) {
    for (TQORPanel* field : form.fields()) field->foldCaption();
    for (QWidget* wide : content.findChildren<QWidget*>())
        if (wide->minimumWidth() > room) wide->setMinimumWidth(room);
    if (auto* pages = content.findChild<QTabWidget*>("pages")) fitPageNames(*pages, room);
    QCoreApplication::sendPostedEvents(nullptr, QEvent::LayoutRequest);
}

// With its title on the screen.
static QRect within(const QRect& area, QRect place) {
    place.setSize(place.size().boundedTo(area.size()));
    place.moveLeft(qBound(area.left(), place.left(), area.right() + 1 - place.width()));
    place.moveTop(qBound(area.top(), place.top(), area.bottom() + 1 - place.height()));
    return place;
}

// Above records the bar of the main window stays in sight, which leads home and to the others. A small screen lacks the room.
static QRect roomFor(const TBForm& form) {
    const QRect screen = form.screen()->availableGeometry();
    const QWidget* main = g_wq.MainWindow;
    const int title = main ? main->geometry().top() - main->frameGeometry().top() : 25; // which the record has, too
    const int bar = form.windowType() == Qt::Window && screen.height() > 700 ? title + 30 : 10;
    return screen.adjusted(10, title + bar, -10, -6);
}

void TBForm::FitScreen() {
    if (isMaximized() || !isVisible()) return; // one that is still being read gets its place afterwards
    unfitted_ = isMinimized();                 // to move it would bring it back
    if (unfitted_) return;
    if (geometry() != fitted_) wanted_ = geometry(); // the user has placed it since
    setGeometry(fitted_ = within(roomFor(*this), wanted_));
}

// As large as its fields want, over the window that the user works in.
void TBForm::place() {
    QCoreApplication::sendPostedEvents(nullptr, QEvent::LayoutRequest); // what was loaded has changed sizes
    if (testAttribute(Qt::WA_Moved)) return void(fitInto(size()));      // it takes the place of another
    const QRect area = roomFor(*this);
    auto* both = dynamic_cast<ListSplitter*>(scroll_->parentWidget());
    if (both) both->GiveRoomToFields();
    if (sizeHint().width() > area.width()) narrow(*this, *content_, area.width() - (menu_ ? menu_->width() : 0) - 40);
    QSize wanted = testAttribute(Qt::WA_Resized) ? size() : sizeHint();
    if (both) wanted.setWidth(std::max(wanted.width(), menu().width() + both->WidthForAll()));
    if (testAttribute(Qt::WA_Resized))
        fitInto(wanted);
    else if (fitInto(area.size()))
        wanted = sizeHint();
    if (const auto* pages = findChild<QTabWidget*>("pages")) // their names don't ask for room by themselves
        wanted.rwidth() += std::max(0, pages->tabBar()->sizeHint().width() - pages->sizeHint().width());
    if (wanted.height() > area.height()) wanted.rwidth() += scroll_->verticalScrollBar()->sizeHint().width(); // it will scroll
    wanted = {(wanted.width() + 3) / 4 * 4, (wanted.height() + 3) / 4 * 4}; // whole pixels also at 125 and 150 %
    QRect place(QPoint(), wanted.boundedTo(area.size()));
    const QWidget* over = windowInFront();
    place.moveCenter((over ? over->geometry() : area).center());
    setGeometry(within(area, place));
}

bool TBForm::start() {
    opening_ = std::make_unique<ReadTogether>();
    auto refused = qScopeGuard([this] { opening_.reset(); });
    const bool first = !created_;
    if (first) {
        created_ = true;
        FormCreating();
        FormCreate();
        FormCreated();
        arrange();
        g_wq.AddForm(this);
    }
    const TQORSecurityType level = Security();
    if (level == TQORSecurityType::NoAccess) {
        showError(TQORSecurityManager::ErrorMessage(screenID_));
        return false;
    }
    if (level == TQORSecurityType::Unknown)
        showError(QString("Programmer error\r\n\r\nUnsecure Screen Name: %1\r\n\r\n'ThisScreenID' is not "
                          "initialized on the form.\r\n\r\nPlease contact Calvane support.")
                      .arg(screenID_));
    if (!runHandler([this] {
            ShowAgain();
            FormShown();
            SecurityChanged();
        }))
        return false;
    if (first) giveSpokenNames(*this);
    if (first && isWindow()) place(); // what it shows decides how large it is
    refused.dismiss();
    return true;
}

void TBForm::ShowAgain() {
    FormShowing();
    FormShow();
}

bool TBForm::Open() {
    if (QWidget* page = DockNextScreen::TakePage()) return OpenIn(page);
    if (QApplication::activeModalWidget()) { // it couldn't be used otherwise
        setWindowModality(Qt::ApplicationModal);
        stayAbove();
    }
    if (!start()) {
        deleteLater();
        g_wq.NilForm(this);
        return false;
    }
    g_wq.ShowForm(this);
    opening_.reset();
    return true;
}

int TBForm::ShowModal() {
    setAttribute(Qt::WA_DeleteOnClose, false); // its caller still reads the result
    stayAbove();
    return start() ? exec() : int(Rejected);
}

// Other screens are windows by themselves, which may lie below the main window and be minimised.
void TBForm::stayAbove() {
    const QWidget* front = windowInFront();
    const Qt::WindowFlags frame = windowFlags() & Qt::FramelessWindowHint;
    setWindowFlags(Qt::Dialog | (frame ? frame : Qt::WindowMaximizeButtonHint | Qt::WindowCloseButtonHint));
    winId(); // makes it
    if (front && front != this) windowHandle()->setTransientParent(front->windowHandle());
}

bool TBForm::OpenIn(QWidget* page) {
    setParent(page, Qt::Widget);
    if (QLayout* layout = page->layout()) layout->addWidget(this);
    if (!start()) {
        deleteLater();
        return false;
    }
    if (menu_) { // the main window has a menu at its side already
        if (QAction* close = menu_->CloseMenu()) close->setVisible(false);
        menu_->setMinimumWidth(0);
        menu_->setMaximumWidth(QWIDGETSIZE_MAX);
        menu_->setRow(true);
        static_cast<QBoxLayout*>(layout())->insertWidget(0, menu_);
    }
    show();
    opening_.reset();
    return true;
}

bool TBForm::IsBehindDialog() const {
    const QWidget* dialog = QApplication::activeModalWidget();
    return dialog && !isModal();
}

void TBForm::BringForward() {
    QWidget* page = DockNextScreen::TakePage();
    if (page && !IsDocked()) return void(OpenIn(page));
    g_wq.ShowForm(this);
}

bool TBForm::CloseDocked() {
    leavingPage_ = true;
    const bool closed = close();
    leavingPage_ = false;
    return closed;
}

void TBForm::closeEvent(QCloseEvent* event) {
    const bool allowed = !IsDocked() || leavingPage_; // a page stays until the main window takes it away
    bool closes = false;
    if (allowed) runHandler([&] { closes = FormCloseQuery(); });
    if (!closes) return event->ignore();
    if (isModal() && !testAttribute(Qt::WA_DeleteOnClose)) {
        event->ignore(); // done() hides it and ends exec()
        return done(result());
    }
    event->accept();
    if (testAttribute(Qt::WA_DeleteOnClose)) g_wq.NilForm(this); // who looks for it now must not find a closed one
}

void TBForm::showEvent(QShowEvent* event) { // all that lies in it has had its own
    QDialog::showEvent(event);
    opening_.reset();
}

// GNOME maximises a new window that fills most of a small screen, if it may be maximised. Qt also makes one anew when the
// main window shows its first web page.
bool TBForm::event(QEvent* event) {
    if (event->type() == QEvent::WinIdChange && windowHandle()) windowHandle()->setFlag(Qt::WindowMaximizeButtonHint, false);
    return QDialog::event(event);
}

void TBForm::changeEvent(QEvent* event) {
    QDialog::changeEvent(event);
    if (event->type() == QEvent::WindowStateChange && unfitted_) FitScreen();
    if (event->type() == QEvent::ActivationChange && windowHandle()) windowHandle()->setFlags(windowFlags()); // now it may
    if (event->type() == QEvent::WindowTitleChange && g_wq.IndexOfObject(this) > 0) Q_EMIT g_wq.changed();
}

// Where the window has no other use for it, Enter presses the button that one is at, and does in a list what a double
// click does.
static bool enters(const QKeyEvent& key) {
    if ((key.key() != Qt::Key_Return && key.key() != Qt::Key_Enter) || key.isAutoRepeat() || key.modifiers() & ~Qt::KeypadModifier)
        return false;
    QWidget* view = QApplication::focusWidget();
    if (auto* button = qobject_cast<QPushButton*>(view)) return button->click(), true;
    auto* list = view ? qobject_cast<TQORGridSQL*>(view->parentWidget()) : nullptr;
    if (!list || list->GetRow() < 1) return false;
    Q_EMIT list->doubleClicked();
    return true;
}

// What the menu key does, for keyboards without one.
static bool opensRowMenu(const QKeyEvent& key) {
    QWidget* at = QApplication::focusWidget();
    if (key.keyCombination() != (Qt::SHIFT | Qt::Key_F10) || !at) return false;
    const QPoint place = at->inputMethodQuery(Qt::ImCursorRectangle).toRect().center();
    QContextMenuEvent menu(QContextMenuEvent::Keyboard, place, at->mapToGlobal(place));
    return QCoreApplication::sendEvent(at, &menu);
}

// As in other programs; a page leads to the menu of the main window.
static bool entersMenu(const QKeyEvent& key, const TBForm& form, QWidget* menu) {
    auto* first = menu && !form.IsDocked() ? menu->findChild<QToolButton*>() : nullptr;
    if (key.keyCombination() != QKeyCombination(Qt::Key_F10) || !first) return false;
    first->setFocus(Qt::TabFocusReason);
    return true;
}

void TBForm::keyPressEvent(QKeyEvent* event) {
    bool handled = false;
    runHandler([&] { handled = opensRowMenu(*event) || FormKeyDown(*event) || enters(*event) || entersMenu(*event, *this, menu_); });
    event->setAccepted(handled); // and not QDialog's: Enter must not press a button that nobody chose
}

bool TBForm::FormKeyDown(QKeyEvent& key) {
    if ((key.key() != Qt::Key_Escape && key.keyCombination() != (Qt::CTRL | Qt::Key_F4)) || IsDocked()) return false;
    bExitClick();
    return true;
}

void TBForm::bExitClick() { close(); }

TQORSecurityType TBForm::Security() const {
    return screenID_ == "UT01" ? TQORSecurityType::ReadWriteChangeDelete : QORSecurityManager.GetFormIDSecurity(screenID_);
}

bool TBForm::MaySave() const { return Security() <= TQORSecurityType::ReadWriteChange; }
bool TBForm::MayDelete() const { return Security() == TQORSecurityType::ReadWriteChangeDelete; }

void TBForm::allowDelete(bool now) {
    QAction* remove = menu().MenuItemByCaption("Delete");
    if (!remove) return;
    remove->setEnabled(now && MayDelete());
    remove->setToolTip(MayDelete() ? QString() : "You are not allowed to delete");
}

void TBForm::SecurityChanged() {
    const bool mayPrint = QORSecurityManager.MayPrintGrids() && MaySave();
    for (auto* grid : content().findChildren<TQORGridSQL*>()) grid->SetQORPrintOK(mayPrint);
    if (!menu_) return;
    if (!MaySave())
        if (QAction* save = menu_->SaveMenu()) save->setEnabled(false);
    if (QAction* remove = menu_->MenuItemByCaption("Delete")) allowDelete(remove->isEnabled());
    if (QAction* print = menu_->MenuItemByCaption("Print Grid")) print->setEnabled(print->isEnabled() && mayPrint);
}

TBForm::SaveAnswer TBForm::Message5185() {
    if (!MaySave()) return SaveAnswer::No;
    g_wq.ShowForm(this);
    const QWidget* at = focusWidget();
    while (at && !qobject_cast<const TQORNumEdit*>(at)) at = at->parentWidget();
    const bool isHalfNumber = at && static_cast<const TQORNumEdit*>(at)->GetDataValueChanged(); // 1 of 18.50
    const Answer answer = ask({.text = QString("Changes have not been saved.\r\rWould you like to save these "
                                               "changes now? \r\rScreen  [ %1 ]  has changed.\r")
                                           .arg(windowTitle()),
                               .type = MessageType::Confirmation,
                               .buttons = {Answer::Yes, Answer::No, Answer::Cancel},
                               .preferred = Answer::No,
                               .unattended = isHalfNumber ? Answer::No : Answer::Yes});
    return answer == Answer::Yes ? SaveAnswer::Yes : answer == Answer::No ? SaveAnswer::No : SaveAnswer::Cancel;
}

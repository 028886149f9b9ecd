/*
 * Carries what list screens have in common around one SQL grid: the side menu, the keys, the
 * window's size and the following of changes stored elsewhere. When the grid reports sqlDone, the
 * commands are fitted to the rows, and a window not yet visible is sized again. News of a stored
 * record goes to RefreshRow for a single row of a long list, or else to the timer news_, which
 * ends in catchUp and one refill. A list that is hidden then only marks itself stale and catches
 * up in showEvent. Derived screens switch on extras through helpers such as NewItem, SetRowActions
 * and ShowChangesOf.
 */
#include "screens/forms/list_form.h"

#include "controls/widgets/side_menu.h"
#include "core/handler.h"
#include "core/house_locale.h"
#include "database/configuration.h"
#include "screens/openers.h"
#include "screens/records/record_actions.h"
#include "screens/records/record_changes.h"

#include <QAction>
#include <QCheckBox>
#include <QHeaderView>
#include <QKeyEvent>
#include <QMenu>
#include <QShortcut>
#include <QStatusBar>
#include <QTableView>
#include <QTimer>
#include <algorithm>

// What the user chose last holds for all lists until the program ends.
static bool keepListOpen = false;

static const QString selectName = "mnuSelect";

TBaseViewGridForm::TBaseViewGridForm(const char* screenID) : TBaseScrollForm(screenID), grid_(new TQORGridSQL), news_(new QTimer(this)) {
    // Starting a pending single-shot timer only restarts it, so ten changes told within one turn
    // of the event loop end in one catchUp, not ten.
    news_->setSingleShot(true);
    connect(news_, &QTimer::timeout, this, handler([this] { catchUp(); }));
}

void TBaseViewGridForm::FormCreating() {
    TBaseScrollForm::FormCreating();
    connect(grid_, &TQORGridSQL::sqlDone, this, [this] { nameBookings(); });
    widget("viewGridSQL", grid_);
    connect(grid_, &TQORGridSQL::doubleClicked, this, handler([this] { mnuSelectClick(); }));
    connect(grid_, &TQORGridSQL::sqlDone, this, handler([this] { SecurityChanged(); }));

    menu().addItem("Select", [this] { mnuSelectClick(); })->setObjectName(selectName); // some lists call it "View"
    menu().addItem("Options")->setVisible(false);                                      // until it has something to offer
    menu().addItem("Refresh", [this] { mnuRefreshClick(); });
    menu().addItem("Print Grid", [this] { grid_->PrintGridClick(); });
    new_ = menu().addItem("New", [this] { mnuNewClick(); });
    new_->setVisible(false);
}

void TBaseViewGridForm::FormShown() { ClearChanges(); }

void TBaseViewGridForm::SetRowActions(std::function<void(QMenu& menu)> fill) {
    auto* offers = new QMenu(this);
    renewRowActions_ = [this, offers, fill] { // what is offered may depend on the row
        // QMenu::clear() deletes only actions that the menu owns and no other widget shows. Taken
        // off the form first, the old ones go; otherwise they would live on with their shortcuts.
        for (QAction* offer : offers->actions()) removeAction(offer);
        offers->clear();
        runHandler([&] { fill(*offers); });
        addActions(offers->actions()); // their shortcuts work while the menu is closed
    };
    // Run once at once, or the shortcuts would not work until the menu had been opened for the
    // first time.
    renewRowActions_();
    connect(offers, &QMenu::aboutToShow, this, renewRowActions_);
    menu().OptionsMenu()->setMenu(offers);
    menu().OptionsMenu()->setVisible(true);
    // Moved only here, at the last use: the lambda above keeps its own copy.
    grid_->SetRowMenu(std::move(fill));
}

// A list uses the screen: all its columns and what stands above them, and as many rows as there are or may be.
void TBaseViewGridForm::FormCreated() {
    TBaseScrollForm::FormCreated();
    nameBookings();
    // Once the window is visible its size belongs to the user, so later fills leave it alone.
    connect(grid_, &TQORGridSQL::sqlDone, this, [this] {
        if (!isVisible()) fitWindow();
    });
    fitWindow();
}

void TBaseViewGridForm::nameBookings() {
    if (!db1.Config(Key::IncludeSoftBookIntoCounts)) grid_->SetColumnCaption("Soft Booked", "In Processing");
}

// Does nothing for a form that sits inside another window. A grid not yet filled counts as 1000
// rows and so reaches for the greatest height; a filled one counts as 8 at least, so 3 rows get
// the room of 8. With 1040 pixels available the height ends at int(1040 * 0.94) = 977.
void TBaseViewGridForm::fitWindow() {
    if (!isWindow()) return;
    const QSize available = screen()->availableSize(), most(available.width() - 20, int(available.height() * 0.94));
    const int rows = grid_->IsFilled() ? std::max(grid_->GetRowCount(), 8) : 1000;
    // What stands above and below the grid: the content's height without the grid's own, not less
    // than zero, and a fixed allowance.
    const int around = std::max(content().sizeHint().height() - grid_->sizeHint().height(), 0) + 130;
    const int width = std::max(grid_->sizeHint().width(), content().sizeHint().width());
    resize(std::clamp(width + menu().width() + 50, 700, most.width()),
           std::clamp(around + rows * grid_->view().verticalHeader()->defaultSectionSize(),
                      std::min(content().minimumSizeHint().height() + 50, most.height()), most.height()));
}

void TBaseViewGridForm::NewItem(const QString& screen) {
    newScreen_ = screen;
    new_->setVisible(true);
}

void TBaseViewGridForm::KeepListOpenBox() {
    keepOpen_ = &widget("chkKeepListOpen", new QCheckBox("&Keep List Open"));
    keepOpen_->setChecked(keepListOpen || db1.Config(Key::KeepListOpenBox));
    // Connected after setChecked, so that a tick that comes from the configuration isn't recorded
    // as the user's own choice.
    connect(keepOpen_, &QCheckBox::toggled, this, [](bool on) { keepListOpen = on; });
}

void TBaseViewGridForm::StepRowsFrom(QWidget& box) {
    // A WidgetShortcut fires only while the box itself has the focus, so the arrow keys keep their
    // meaning elsewhere. From row 4, Down asks for row 5 and Up for row 3.
    for (const auto& [key, step] : {std::pair{Qt::Key_Down, 1}, std::pair{Qt::Key_Up, -1}})
        connect(new QShortcut(key, &box, nullptr, nullptr, Qt::WidgetShortcut), &QShortcut::activated, this, [this, step = step] {
            grid_->SetRow(grid_->GetRow() + step);
            rowChosen = true;
        });
}

// A true from OpenScreen isn't enough: another form must have become the current one as well. The
// old pointer is only compared, not followed.
bool TBaseViewGridForm::Opens(const Opening& record) {
    const TBForm* before = g_wq.CurrentForm();
    return OpenScreen(record) && g_wq.CurrentForm() != before;
}

void TBaseViewGridForm::ActionDone(bool accepted) {
    if (keepOpen_ && keepOpen_->isChecked()) return;
    setResult(accepted ? Accepted : Rejected);
    close();
}

void TBaseViewGridForm::mnuSelectClick() {
    setResult(Accepted);
    close();
}

void TBaseViewGridForm::mnuRefreshClick() { grid_->RefreshSQL(); }

void TBaseViewGridForm::SecurityChanged() {
    if (keepOpen_) keepOpen_->setVisible(!IsDocked()); // a page stays anyway
    const bool rows = grid_->GetRowCount() > 0;
    for (const char* caption : {"Print Grid", "Options"}) menu().Enable(caption, rows);
    TBaseScrollForm::SecurityChanged();
    if (!newScreen_.isEmpty()) new_->setEnabled(MayAdd(newScreen_));
    if (QAction* select = menu().findChild<QAction*>(selectName)) select->setEnabled(rows); // also for readers: it only opens
    // Comes last, so that an override has the final word on the commands enabled above.
    EnableDisable();
}

// The three texts are kept so that catchUp and ShowChangesOf can show the count again after the
// rows have changed. For the empty grid an explicit reason goes first, then the hint at the "New"
// item for those who may add, and then "No " before the singular text.
void TBaseViewGridForm::ShowCount(const QString& one, const QString& several, const QString& none) {
    one_ = one;
    several_ = several;
    none_ = none;
    grid_->SetEmptyText(!none.isEmpty()      ? none
                        : MayAdd(newScreen_) ? "None yet: begin with " + new_->text().replace("<br>", " ")
                                             : "No " + one);
    const int rows = grid_->GetRowCount();
    status().showMessage(houseLocale.toString(rows) + u' ' + (rows == 1 ? one : several));
}

void TBaseViewGridForm::ShowChangesOf(const QString& tables, const QString& others) {
    recordChanges.Listen(this, others, [this] {
        if (grid_->GetRowCount() < 1000) news_->start(0); // nobody waits for a long list because of what it only names
    });
    recordChanges.Listen(this, tables, [this](const QString& key, QObject*) {
        // Below 1000 rows the whole list is filled again. From 1000 on, RefreshRow is tried first,
        // and the refill follows only if the key is empty or RefreshRow returns false. With 1500
        // rows and a row that could be renewed, only the count is shown again.
        if (grid_->GetRowCount() < 1000 || key.isEmpty() || !RefreshRow(key)) return news_->start(0);
        if (!one_.isEmpty()) ShowCount(one_, several_, none_);
    });
}

// Nobody waits for a list that isn't seen; it follows when it is shown.
void TBaseViewGridForm::catchUp() {
    stale_ = !isVisible();
    // A grid that has not been filled yet has nothing to bring up to date.
    if (stale_ || !grid_->IsFilled()) return;
    grid_->RefreshSQL();
    if (!one_.isEmpty()) ShowCount(one_, several_, none_);
}

void TBaseViewGridForm::showEvent(QShowEvent* event) {
    TBaseScrollForm::showEvent(event);
    // Goes through the timer, so that showEvent has returned before the refill begins.
    if (stale_) news_->start(0);
}

bool TBaseViewGridForm::FormCloseQuery() {
    return !grid_->CancelGrid(); // the fill stops first; the user closes again
}

bool TBaseViewGridForm::FormKeyDown(QKeyEvent& key) {
    if (key.modifiers() == Qt::NoModifier) switch (key.key()) {
        case Qt::Key_F3:
        case Qt::Key_F9:
            // The key counts as handled even when the list is empty, so it doesn't travel on to
            // the base form.
            if (grid_->GetRowCount() > 0) mnuSelectClick();
            return true;
        case Qt::Key_F4:
            if (new_->isEnabled()) mnuNewClick();
            return true;
        case Qt::Key_F5: mnuRefreshClick(); return true;
        default: break;
        }
    return TBaseScrollForm::FormKeyDown(key);
}

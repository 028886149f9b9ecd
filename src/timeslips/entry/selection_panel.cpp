/*
 * Lays the assignment selection over the window that asks for it, as a hidden child that Ask
 * brings to the front. While it is open the widgets below are disabled; a pick, Close or Escape
 * all lead to end(), which restores them, hides the panel and calls the stored answer. Ask returns
 * at once, so callers must carry on in the answer.
 */
#include "timeslips/entry/selection_panel.h"

#include "controls/widgets/side_menu.h"
#include "core/handler.h"
#include "timeslips/entry/assignment_selection.h"

#include <QAction>
#include <QKeyEvent>

#include <utility>

SelectionPanel::SelectionPanel(QWidget& window, const QString& branch) : QFrame(&window), selection_(new AssignmentSelection(branch)) {
    setObjectName("selectionPanel");
    setStyleSheet("#selectionPanel { background: white; border: 1px solid #4a77a8; } "
                  "#selectionTitle { background: #4a77a8; color: white; font-weight: bold; padding: 4px; }");
    auto* title = new QLabel("Select Employee and Assignment" + (branch.isEmpty() ? QString() : " for " + branch));
    title->setObjectName("selectionTitle");
    title->setAlignment(Qt::AlignCenter);
    auto* menu = new TQORSmoothMenu;
    menu->setProperty("side", "left");
    menu->setFixedWidth(110);
    menu->addItem("Close", [this] { end(nullptr); });
    QAction* select = menu->addItem("Se&lect", [this] { selection_->Pick(); });

    auto* row = new QHBoxLayout;
    row->setSpacing(0);
    row->addWidget(menu);
    row->addWidget(selection_, 1);
    selection_->layout()->setContentsMargins(14, 8, 14, 8);
    auto* all = new QVBoxLayout(this);
    all->setContentsMargins(1, 1, 1, 1);
    all->setSpacing(0);
    all->addWidget(title);
    all->addLayout(row, 1);
    connect(selection_, &AssignmentSelection::pickable, select, &QAction::setEnabled);
    connect(selection_, &AssignmentSelection::picked, this, [this](const ChosenAssignment& picked) { end(&picked); });
    hide();
}

void SelectionPanel::Ask(const QString& search, const QDate& weekEnding, const QList<QWidget*>& below, Answer answer) {
    answer_ = std::move(answer);
    below_ = below;
    // Leaves a margin of the window in sight: in one of 1000 by 700 the panel starts at 50, 50 and
    // measures 930 by 620.
    setGeometry(parentWidget()->rect().adjusted(50, 50, -20, -30));
    raise();
    show();
    // Must precede the search, which uses the date to preselect an assignment.
    selection_->weekEnding = weekEnding;
    selection_->Search(search);
    // Comes last, when the search has moved the focus into the panel. Qt takes the focus from a
    // widget that is disabled and would pass it on to another.
    for (QWidget* widget : below_) widget->setEnabled(false);
}

// The widgets are enabled and the panel hidden before the answer runs, because the answer may set
// the focus in the window. Both members are emptied first, so the answer may call Ask again, and a
// second end() answers nobody twice.
void SelectionPanel::end(const ChosenAssignment* picked) {
    for (QWidget* widget : std::exchange(below_, {})) widget->setEnabled(true);
    hide();
    if (const Answer answer = std::exchange(answer_, {})) answer(picked);
}

// Key events arrive accepted, so leaving out the base class is what keeps the other keys from
// reaching the window.
void SelectionPanel::keyPressEvent(QKeyEvent* key) { // none is the window's
    if (key->key() == Qt::Key_Escape) runHandler([this] { end(nullptr); });
}

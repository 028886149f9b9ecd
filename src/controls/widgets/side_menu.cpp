/*
 * Builds a menu of captions, in a column or a row, on buttons that paint themselves. Each item is
 * a QAction with its own SideButton: callers work with the action, and the button follows its
 * changes. An item with a QMenu opens that list. Items are looked up by caption, after
 * QORConvertMenuCaption has levelled out capitals, mnemonics and mark-up. setRow switches the
 * direction of the layout and the size policies of the buttons, which read their direction from
 * the latter.
 */
#include "controls/widgets/side_menu.h"

#include "controls/house_style.h"
#include "controls/widgets/scroll_area.h"
#include "controls/widgets/wrapping_box.h"
#include "core/afterwards.h"
#include "core/handler.h"

#include <QAction>
#include <QApplication>
#include <QKeyEvent>
#include <QLabel>
#include <QMenu>
#include <QPointer>
#include <QRegularExpression>
#include <QScreen>
#include <QScrollBar>
#include <QStyle>
#include <QStyleOptionToolButton>
#include <QStylePainter>
#include <QTimer>
#include <QToolButton>
#include <QVBoxLayout>
#include <QWidgetAction>

QString QORConvertMenuCaption(const QString& caption) {
    static const QRegularExpression markUp("<[^>]*>");
    QString text = caption.toLower();
    // The break tag becomes a space before markUp removes the other tags, or two words would run
    // together. The text is in lower case by now, so a break tag in capitals is found too. "&Print
    // List..." gives "print list".
    text.remove(QLatin1Char('&')).remove("...").replace("<br>", " ");
    return text.remove(markUp).trimmed();
}

void fitMenu(QMenu& menu) {
    const QList<QAction*> actions = menu.actions();
    const auto shown = std::count_if(actions.begin(), actions.end(), [](QAction* one) { return one->isVisible(); });
    // Counts 24 pixels for each visible entry and leaves 40 free. With 1080 available, 43 entries
    // need 1032 of 1040 and are not long; 44 need 1056 and are.
    const bool isLong = shown * 24 > menu.screen()->availableSize().height() - 40;
    if (menu.property("long").toBool() == isLong) return;
    menu.setProperty("long", isLong);
    // Style sheet rules that depend on a property are not applied again when it changes, so the
    // menu is polished anew.
    menu.style()->unpolish(&menu);
    menu.style()->polish(&menu);
}

QAction* addMenuSection(QMenu& menu, const QString& title) {
    if (title.isEmpty()) return menu.addSeparator();
    if (!menu.isEmpty()) menu.addSeparator();
    auto* label = new QLabel(title);
    label->setStyleSheet(QString("color: %1; padding: 4px 12px; font-weight: bold;").arg(house::quiet.name()));
    auto* heading = new QWidgetAction(&menu);
    heading->setDefaultWidget(label);
    // Disabled, so that it can't be chosen and the keyboard start in keyPressEvent passes over it.
    heading->setEnabled(false);
    menu.addAction(heading);
    return heading;
}

// Its caption stands at the left, in full: a long one takes several lines.
class SideButton : public QToolButton {
public:
    using QToolButton::QToolButton;

    // Beside the item, on the side where there is room; below it in a row.
    void openMenu() {
        QMenu* menu = defaultAction()->menu();
        if (!menu) return;
        const bool row = inRow();
        QPoint at = mapToGlobal(row ? rect().bottomLeft() : rect().topRight() + QPoint(6, -4));
        // In a column the list starts 6 to the right of the item. If it would pass the right edge
        // of the screen, it goes to the left instead, by its own width and 6 more.
        if (!row && at.x() + menu->sizeHint().width() > screen()->availableGeometry().right())
            at = mapToGlobal(QPoint(-menu->sizeHint().width() - 6, -4));
        setDown(true);
        menu->installEventFilter(this);
        fitMenu(*menu);
        // exec waits in its own event loop until the list closes, and what was chosen may delete
        // this button meanwhile. After it, members may be touched only if self still stands.
        const QPointer self(this);
        const bool chosen = menu->exec(at);
        if (!self) return;
        menu->removeEventFilter(this);
        if (chosen) giveBack();
    }

    // Whoever came here by keys goes on where he was, once he has chosen something.
    static void FollowKeyboard() {
        // Connected once, however many menus there are, as before_ is shared by them all. Only a
        // step from a widget that is neither an item nor a menu counts, so moving among the items
        // keeps the place to return to.
        static const auto follows = connect(qApp, &QApplication::focusChanged, qApp, [](QWidget* old, QWidget* now) {
            if (old && dynamic_cast<SideButton*>(now) && !dynamic_cast<SideButton*>(old) && !qobject_cast<QMenu*>(old)) before_ = old;
        });
    }

    QSize sizeHint() const override {
        int width = QWIDGETSIZE_MAX;
        // The narrowest limit among the parents decides where a caption wraps. At 200, an item in
        // a column has 200 - 16 - 10 - 14 = 160 for its text if it has a list, and 170 if not.
        for (const QWidget* menu = parentWidget(); menu; menu = menu->parentWidget()) width = std::min(width, menu->maximumWidth());
        const QRect room(0, 0, width - 16 - before - behind(), QWIDGETSIZE_MAX);
        const int height = fontMetrics().boundingRect(room, alignment, lines()).height();
        QSize size(QToolButton::sizeHint().width(), height + 14);
        if (inRow()) size.setWidth(fontMetrics().size(Qt::TextShowMnemonic, lines()).width() + before + after + 6);
        return size;
    }

    // No minimum width in a column: a long caption wraps instead of forcing the menu wider.
    QSize minimumSizeHint() const override { return inRow() ? sizeHint() : QSize(0, sizeHint().height()); }

protected:
    // Another item at the side answers to the click that closes this one's list.
    bool eventFilter(QObject* menu, QEvent* event) override {
        if (event->type() == QEvent::Hide) setDown(false); // what was chosen may take its time
        if (event->type() != QEvent::MouseButtonPress) return false;
        const QPoint at = static_cast<QMouseEvent*>(event)->globalPosition().toPoint();
        // SideButton has no Q_OBJECT, so dynamic_cast tells it from other buttons. A press on this
        // same item, on a disabled one or elsewhere is left to the menu.
        auto* other = dynamic_cast<SideButton*>(QApplication::widgetAt(at));
        if (!other || other == this || !other->isEnabled()) return false;
        static_cast<QMenu*>(menu)->close();
        afterwards(other, [other] { other->defaultAction()->menu() ? other->openMenu() : other->click(); });
        return true;
    }
    void actionEvent(QActionEvent* event) override { // who is read to hears no ends of lines
        QToolButton::actionEvent(event);
        setAccessibleName(event->action()->text().remove(u'&').replace("<br>", " "));
        setAccessibleDescription(event->action()->toolTip().replace("<br>", " ")); // it has the caption, unless it explains it
    }
    void mousePressEvent(QMouseEvent* event) override {
        // The list opens on the press and the base class isn't told of it, so no click follows on
        // release. Items without a list act on the click as usual.
        if (defaultAction()->menu() && event->button() == Qt::LeftButton) return openMenu();
        QToolButton::mousePressEvent(event);
    }
    void mouseDoubleClickEvent(QMouseEvent*) override {} // meant once: the second click would act on what the first has left
    void keyPressEvent(QKeyEvent* event) override {
        const bool enter = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
        if (QMenu* menu = defaultAction()->menu(); menu && (enter || event->key() == Qt::Key_Space || event->key() == Qt::Key_Right)) {
            // Queued before openMenu, because that returns only when the list has closed. An entry
            // that is active by then is left alone.
            QTimer::singleShot(0, menu, [menu] { // as soon as it is open
                const QList<QAction*> all = menu->actions();
                const auto first = std::ranges::find_if(all, [](QAction* one) { return one->isEnabled() && !one->isSeparator(); });
                if (first != all.end() && !menu->activeAction()) menu->setActiveAction(*first);
            });
            return openMenu();
        }
        if (enter) {
            const QPointer self(this);
            click();
            return self ? giveBack() : void();
        }
        if (SideButton* named = itemNamed(event->text())) return named->setFocus(Qt::TabFocusReason);
        const bool next = event->key() == Qt::Key_Down || event->key() == Qt::Key_Right;
        if (!next && event->key() != Qt::Key_Up && event->key() != Qt::Key_Left) return QToolButton::keyPressEvent(event);
        // Calls the base version, as the override below would leave the items altogether. If this
        // one step has led out of them, the focus comes back here, so the arrows stop at both
        // ends.
        QToolButton::focusNextPrevChild(next);
        if (!besideMe(QApplication::focusWidget())) setFocus(Qt::OtherFocusReason);
    }
    // Arrows go from item to item, Tab past all of them.
    bool focusNextPrevChild(bool next) override {
        bool moved = true;
        // Each round moves on from the widget that has the focus now, until that is outside the
        // items. The number of children is the limit, so that it ends even where nothing else
        // takes the focus.
        for (auto left = parentWidget()->children().size(); moved && left > 0; --left) {
            moved = QToolButton::focusNextPrevChild(next);
            if (!besideMe(QApplication::focusWidget())) break;
        }
        return moved;
    }

    void changeEvent(QEvent* event) override {
        QToolButton::changeEvent(event);
        if (event->type() == QEvent::ActivationChange) update();
    }

    void paintEvent(QPaintEvent*) override {
        QStylePainter painter(this);
        QStyleOptionToolButton option;
        initStyleOption(&option);
        // The style draws only the button itself; the caption is drawn below, wrapped within the
        // same margins that sizeHint reckons with.
        option.text.clear();
        // A menu or dialog that was opened from here took the pointer away without a word.
        if (!rect().contains(mapFromGlobal(QCursor::pos()))) option.state &= ~QStyle::State_MouseOver;
        painter.drawComplexControl(QStyle::CC_ToolButton, option);
        const bool current = property("current").toBool();
        QFont bold = font();
        bold.setBold(current);
        painter.setFont(bold);
        painter.setPen(!isEnabled() ? QColor(0x84, 0x8e, 0x97) : current ? QColor(0x2f, 0x5f, 0x93) : house::text);
        painter.drawText(rect().adjusted(before, 0, -behind(), 0), alignment, lines());
        if (!defaultAction()->menu() || inRow()) return;
        painter.setPen(QColor(0x76, 0x81, 0x8c));
        painter.drawText(rect().adjusted(0, 0, -after, 0), Qt::AlignVCenter | Qt::AlignRight, "\u203a");
    }

private:
    void giveBack() {
        // If the chosen item has put the focus elsewhere, or the earlier widget is gone, hidden or
        // in another window, nothing moves.
        if (before_ && before_->isVisible() && before_->window() == window() && window()->focusWidget() == this)
            before_->setFocus(Qt::OtherFocusReason);
    }
    inline static QPointer<QWidget> before_;

    static constexpr int before = 10, after = 4;
    static constexpr int alignment = Qt::AlignVCenter | Qt::TextShowMnemonic | Qt::TextWordWrap;
    // The next item that begins with the letter.
    SideButton* itemNamed(const QString& letter) const {
        if (letter.isEmpty() || !letter[0].isLetter()) return nullptr;
        const QLayout* all = parentWidget()->layout();
        const int here = all->indexOf(const_cast<SideButton*>(this));
        // Starts behind this item and goes round past the end: at place 3 of 6 it tries 4, 5, 0,
        // 1, 2. Gaps and the stretch have no widget and are passed over.
        for (int i = 1; i < all->count(); ++i) {
            auto* other = dynamic_cast<SideButton*>(all->itemAt((here + i) % all->count())->widget());
            if (other && other->isVisible() && other->isEnabled() &&
                QString(other->defaultAction()->text()).remove(u'&').startsWith(letter, Qt::CaseInsensitive))
                return other;
        }
        return nullptr;
    }

    bool besideMe(const QWidget* widget) const { return widget && widget->parentWidget() == parentWidget(); }
    int behind() const { return defaultAction()->menu() && !inRow() ? after + 10 : after; } // the arrow stands apart from the text
    // The size policy, set in add and setRow, is the only sign of the direction: painting, size
    // and the place of the list all hang on it.
    bool inRow() const { return sizePolicy().horizontalPolicy() != QSizePolicy::Expanding; }
    QString lines() const { // below one another they find their own lines
        return defaultAction()->text().replace("<br>", inRow() ? "\n" : " ");
    }
};

// One with more items than the window is high scrolls.
TQORSmoothMenu::TQORSmoothMenu(QWidget* parent)
    : QWidget(parent), all_(new QVBoxLayout(this)), list_(new QWidget), area_(new FittingScrollArea(list_)),
      layout_(new WrappingBox(list_, area_)) {
    setAttribute(Qt::WA_StyledBackground);
    all_->addWidget(area_, 1);
    layout_->setSpacing(1);
    // Has to stay the last entry of the layout: the places reckoned with count() - 1 count on it.
    layout_->addStretch();
    setRow(false);
    SideButton::FollowKeyboard();
    // When there is something to scroll, most is above 0 and the scroll bar gets the room of the
    // right margin.
    const auto makeRoom = [this](int, int most) { layout_->setContentsMargins(0, 0, isRow_ || most ? 0 : edge, 0); };
    connect(area_->verticalScrollBar(), &QScrollBar::rangeChanged, this, makeRoom);
}

QAction* TQORSmoothMenu::addItem(const QString& caption, std::function<void()> onClick) {
    return add(layout_->count() - 1, caption, std::move(onClick));
}

QAction* TQORSmoothMenu::insertAfter(const QString& item, const QString& caption, std::function<void()> onClick) {
    // An unknown item leaves the place at the end. A hit sets it to i + 1, which also ends the
    // loop: found at 2 among 6 entries, it drops from 5 to 3.
    int place = layout_->count() - 1;
    for (int i = 0; i < place; ++i)
        if (auto* button = qobject_cast<QToolButton*>(layout_->itemAt(i)->widget());
            button && button->defaultAction() == MenuItemByCaption(item))
            place = i + 1;
    return add(place, caption, std::move(onClick));
}

QAction* TQORSmoothMenu::add(int place, const QString& caption, std::function<void()> onClick) {
    auto* action = new QAction(caption, this);
    if (onClick) connect(action, &QAction::triggered, this, handler(std::move(onClick)));

    auto* button = new SideButton(list_);
    button->setDefaultAction(action);
    button->setShortcut(QKeySequence::mnemonic(caption)); // an action's caption gives its button none
    button->setToolButtonStyle(Qt::ToolButtonTextOnly);
    button->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
    const auto follow = [this, action, button] {
        // Equal means that the two disagree, as one asks for visible and the other for hidden;
        // then the area has to measure anew.
        if (action->isVisible() == button->isHidden()) area_->updateGeometry();
        button->setVisible(action->isVisible());
        button->setShortcut(QKeySequence::mnemonic(action->text())); // Qt takes the letter away with the text
    };
    connect(action, &QAction::changed, button, follow);
    // Serves the mnemonic and other clicks that don't come as a mouse press; openMenu returns at
    // once for an item without a list.
    connect(button, &QToolButton::clicked, button, [button] { button->openMenu(); });
    layout_->insertWidget(place, button);
    area_->updateGeometry();
    while (place > 0 && !layout_->itemAt(place - 1)->widget()) --place;       // a gap
    if (place > 0) setTabOrder(layout_->itemAt(place - 1)->widget(), button); // the keyboard goes on as the eye does
    // In the order of adding, not of place: of two items with the same caption, the one added
    // first is found.
    items_.append(action);
    return action;
}

QAction* TQORSmoothMenu::addSubItem(QAction* item, const QString& caption, std::function<void()> onClick) {
    if (!item->menu()) item->setMenu(new QMenu(this));
    QAction* action = item->menu()->addAction(caption);
    if (onClick) connect(action, &QAction::triggered, this, handler(std::move(onClick)));
    return action;
}

QAction* TQORSmoothMenu::addSection(QAction* item, const QString& title) {
    if (!item->menu()) item->setMenu(new QMenu(this));
    return addMenuSection(*item->menu(), title);
}

// Gives its room before the items have to scroll.
static void shapeGap(QSpacerItem& gap, bool inRow) {
    constexpr int size = 11;
    // A row keeps the 11 pixels fixed; in a column they are the most, and may shrink to nothing.
    inRow ? gap.changeSize(size, 0, QSizePolicy::Fixed, QSizePolicy::Minimum)
          : gap.changeSize(0, size, QSizePolicy::Minimum, QSizePolicy::Maximum);
}

void TQORSmoothMenu::addGap() {
    auto* gap = new QSpacerItem(0, 0);
    shapeGap(*gap, isRow_);
    layout_->insertSpacerItem(layout_->count() - 1, gap);
}

void TQORSmoothMenu::setRow(bool row) {
    // Set first, because makeRoom reads it when the range of the scroll bar changes.
    isRow_ = row;
    for (QBoxLayout* layout : {all_, layout_}) layout->setDirection(row ? QBoxLayout::LeftToRight : QBoxLayout::TopToBottom);
    all_->setContentsMargins(row ? QMargins(6, 4, 6, 4) : QMargins(edge, 10, 0, 10));
    layout_->setContentsMargins(0, 0, row ? 0 : edge, 0);
    area_->setVerticalScrollBarPolicy(row ? Qt::ScrollBarAlwaysOff : Qt::ScrollBarAsNeeded);
    area_->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    area_->setSizePolicy(QSizePolicy::Preferred, row ? QSizePolicy::Fixed : QSizePolicy::Expanding);
    for (auto* button : list_->findChildren<QToolButton*>(QString(), Qt::FindDirectChildrenOnly))
        button->setSizePolicy(row ? QSizePolicy::Fixed : QSizePolicy::Expanding, QSizePolicy::Fixed);
    for (int i = 0; i < layout_->count() - 1; ++i) // behind them is what keeps them together
        if (QSpacerItem* gap = layout_->itemAt(i)->spacerItem()) shapeGap(*gap, row);
    area_->updateGeometry(); // it doesn't follow its content by itself
}

static QAction* findAction(const QList<QAction*>& actions, const QString& caption, bool contains) {
    const QString wanted = QORConvertMenuCaption(caption);
    for (QAction* action : actions) {
        const QString text = QORConvertMenuCaption(action->text());
        if (contains ? text.contains(wanted) : text == wanted) return action;
    }
    return nullptr;
}

QAction* TQORSmoothMenu::MenuItemByCaption(const QString& caption, bool contains) const { return findAction(items_, caption, contains); }

// Null if the item is unknown, has no list, or has no entry whose caption matches in full.
QAction* TQORSmoothMenu::SubItemByCaption(const QString& item, const QString& caption) const {
    const QAction* parent = MenuItemByCaption(item);
    return parent && parent->menu() ? findAction(parent->menu()->actions(), caption, false) : nullptr;
}

void TQORSmoothMenu::Enable(const QString& caption, bool enabled) const {
    if (QAction* action = MenuItemByCaption(caption)) action->setEnabled(enabled);
}

void TQORSmoothMenu::Enable(const QString& item, const QString& subItem, bool enabled) const {
    if (QAction* action = SubItemByCaption(item, subItem)) action->setEnabled(enabled);
}

QAction* TQORSmoothMenu::CloseMenu() const {
    // The order here decides, not the one in the menu. A disabled or hidden item is returned too.
    for (const char* caption : {"Close", "Cancel", "Reject"})
        if (QAction* action = MenuItemByCaption(QLatin1String(caption))) return action;
    return nullptr;
}

QAction* TQORSmoothMenu::SaveMenu() const {
    struct Name {
        const char* caption;
        bool contains = false;
    };
    // Print is also found inside a longer caption; the others must match in full, hence both Send
    // and Send Email. A menu with Print and OK gives OK, which stands earlier here.
    static const Name names[] = {{"Save"},  {"Select"},  {"Apply"},  {"OK"},       {"Next"}, {"Print", true}, {"Update"},     {"Add"},
                                 {"Build"}, {"Approve"}, {"Submit"}, {"Continue"}, {"View"}, {"Send"},        {"Send Email"}, {"Recast"}};
    for (const Name& name : names)
        if (QAction* action = MenuItemByCaption(QLatin1String(name.caption), name.contains)) return action;
    return nullptr;
}

void TQORSmoothMenu::setCurrent(QAction* item) {
    for (auto* button : list_->findChildren<QToolButton*>(QString(), Qt::FindDirectChildrenOnly)) {
        // Null marks none, as the buttons all have an action. paintEvent reads the property for
        // the bold caption.
        button->setProperty("current", button->defaultAction() == item);
        button->style()->unpolish(button);
        button->style()->polish(button);
    }
}

/*
 * Gives a field its shared behaviour: the SQL text, the enabled state, the layout and the answers
 * to keys, mouse and focus. setEdit puts an event filter on the edit, so these events pass through
 * answer before the edit sees them. Leaving, by focus or by Enter, goes through leave, which
 * either accepts the value or shows a message and takes the focus back. Virtual methods such as
 * key, enter, accept and refuse are the points where a kind of field adds its part. A derived
 * class has to call setEdit before the field is used, because methods such as showEnabled and
 * FocusEdit go straight to edit_.
 */
#include "controls/fields/panel.h"

#include "controls/captions/screen_labels.h"
#include "controls/fields/edit_menu.h"
#include "controls/fields/replacing_line_edit.h"
#include "controls/house_style.h"
#include "core/afterwards.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/sql.h"
#include "platform/desktop.h"

#include <QAbstractScrollArea>
#include <QApplication>
#include <QComboBox>
#include <QContextMenuEvent>
#include <QDragEnterEvent>
#include <QKeyEvent>
#include <QLabel>
#include <QLineEdit>
#include <QMenu>
#include <QScrollArea>
#include <QStatusTipEvent>
#include <QStyle>
#include <QTabWidget>
#include <QToolButton>

static constexpr int captionGap = 10, buttonGap = 2, wordGap = 6;

TQORPanel::TQORPanel(QWidget* parent) : QWidget(parent), caption_(new QLabel(this)) {
    // The fixed height makes layouts take it from sizeHint, so updateGeometry has to follow
    // whatever changes the caption's size.
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
    caption_->setTextFormat(Qt::PlainText);
    caption_->hide();
}

void TQORPanel::setEdit(QWidget* edit, bool captionFirst) {
    edit_ = edit;
    captionFirst_ = captionFirst;
    edit_->installEventFilter(this);
    if (auto* memo = qobject_cast<QAbstractScrollArea*>(edit_)) memo->viewport()->installEventFilter(this); // there the mouse clicks
    // With the buddy set, the underlined letter of the caption leads to the edit.
    caption_->setBuddy(edit_);
    setFocusProxy(edit_);
}

void TQORPanel::valueShown() {
    // Depends on the text as well as on enabled_, but not on read-only: a locked field that shows
    // a value can still open its record.
    if (jumpButton_) jumpButton_->setEnabled(!jumpDisabled_ && enabled_ && !GetEditText().isEmpty());
}

void TQORPanel::Propose(const QString& text) {
    SetEditText(text);
    // Read back instead of keeping the argument, since the edit may reshape the text and
    // IsProposal compares with what is shown. If nothing is shown, there is no proposal.
    proposal_ = GetEditText();
}

QString TQORPanel::LoadBeneath(const QString& value) {
    // Load and SetEditText only swap values here, so nobody may hear a change. With A loaded, B
    // typed and C stored meanwhile, the field ends up showing B, compares it with C from now on,
    // and returns C.
    const QSignalBlocker quiet(this);
    const QString typed = GetEditText();
    Load(value);
    const QString theirs = GetEditText();
    SetEditText(typed);
    return theirs;
}

QString TQORPanel::InvalidDataMessage() const {
    return QString("Invalid data in ") + (GetLabel().trimmed().isEmpty() ? objectName() : GetLabel().trimmed());
}

QString TQORPanel::MissingDataMessage() const {
    return QString("Field  \"%1\"  is required").arg(label_.isEmpty() ? A_QORErrorLabel : label_);
}

// --- SQL

QString TQORPanel::GetSQLText() const {
    const QString text = GetEditText();
    if (text.isEmpty()) return "NULL";
    return A_QORNumeric ? dquote(text) : QuotedStr(text);
}

QString TQORPanel::GetParamSQLText() const {
    // Cuts the outer quotes only: 'abc' has five characters, and mid(1, 3) leaves abc. Quotes that
    // were doubled inside stay doubled, as the text still goes into a statement.
    const QString sql = GetSQLText();
    if (sql == "NULL") return {};
    return sql.startsWith(u'\'') ? sql.mid(1, sql.size() - 2) : sql;
}

// --- State

void TQORPanel::SetRequired(bool required) {
    if (required == required_) return;
    required_ = required;
    setHouseMark(caption_, "required", required);
    updateGeometry();
}

void TQORPanel::markMissing(bool missing) {
    for (QWidget* part : {static_cast<QWidget*>(caption_), edit_}) setHouseMark(part, "missing", missing);
    // An edit made of several line edits needs the mark on each of them. A combo box is left out,
    // because its inner line edit is part of its own look.
    if (!qobject_cast<QComboBox*>(edit_)) // a day and its time
        for (QLineEdit* part : edit_->findChildren<QLineEdit*>()) setHouseMark(part, "missing", missing);
}

// Asked as a property because edit_ may be any widget: one without a readOnly property yields
// false and counts as taking text.
bool TQORPanel::takesTyping() const { return edit_->isEnabled() && !edit_->property("readOnly").toBool(); }

void TQORPanel::SetIsReadOnly(bool readOnly) {
    readOnly_ = readOnly;
    showEnabled(mayChange());
}

void TQORPanel::SetFrozen(bool frozen) {
    if (frozen == frozen_) return;
    // Kept apart from readOnly_ and enabled_, so that lifting one lock leaves the others: a
    // read-only field that was frozen is still read-only afterwards. mayChange combines the three.
    frozen_ = frozen;
    showEnabled(mayChange());
}

void TQORPanel::SetEn(bool enabled) {
    enabled_ = enabled;
    showEnabled(mayChange());
}

void TQORPanel::showEnabled(bool enabled) {
    edit_->setEnabled(enabled);
    // The caption follows enabled_ alone: in a read-only field the edit is disabled, but the
    // caption isn't greyed.
    caption_->setEnabled(enabled_);
    if (lookupButton_) lookupButton_->setEnabled(enabled);
    valueShown();
}

QToolButton* TQORPanel::button(const char* icon, const QString& hint, std::function<void()> onClick) {
    auto* button = new QToolButton(this);
    button->setIcon(houseIcon(icon));
    button->setToolTip(hint);
    // A click must not take the focus from the edit, or it would count as leaving and check a
    // half-typed value before the lookup starts.
    button->setFocusPolicy(Qt::NoFocus);
    connect(button, &QToolButton::clicked, this, handler(std::move(onClick)));
    // A child made after its parent was shown stays hidden until it is told to show.
    button->show();
    return button;
}

void TQORPanel::SetLookup(std::function<void()> onLookup) {
    onLookup_ = std::move(onLookup);
    // Made once. The click goes to lookupNow, which reads onLookup_ at that moment, so a later
    // call replaces the handler without a second connection. An empty handler hides the button.
    if (!lookupButton_) lookupButton_ = button("lookup", "Lookup", [this] { lookupNow(); });
    lookupButton_->setVisible(bool(onLookup_));
    showEnabled(mayChange());
    // After the button's visibility is settled, since place gives room only to buttons that aren't
    // hidden.
    place();
}

void TQORPanel::SetJump(std::function<void()> onJump) {
    onJump_ = std::move(onJump);
    if (!jumpButton_) jumpButton_ = button("jump", "Jump", [this] { jumpNow(); });
    jumpButton_->setVisible(bool(onJump_));
    valueShown();
    place();
}

void TQORPanel::SetJumpLook(const char* icon, const QString& hint) {
    // SetJump must have been called before, as it creates the button.
    jumpButton_->setIcon(houseIcon(icon));
    jumpButton_->setToolTip(hint);
}

void TQORPanel::SetJumpAlwaysDisable() {
    jumpDisabled_ = true;
    valueShown();
}

// Each call adds a handler beside the earlier ones, unlike SetLookup and SetJump, which replace
// theirs.
void TQORPanel::OnChange(std::function<void()> body) { connect(this, &TQORPanel::changed, this, handler(std::move(body))); }

void TQORPanel::OnLeave(std::function<void()> body) { connect(this, &TQORPanel::left, this, handler(std::move(body))); }

// --- Place

int TQORPanel::captionWidth() const { return caption_->text().isEmpty() ? 0 : caption_->sizeHint().width() + captionGap; }

void TQORPanel::setCaptionWidth(int width) {
    if (width == captionSpace_) return;
    captionSpace_ = width;
    updateGeometry();
    place();
}

int TQORPanel::editHeight() const { return house::rowHeight; }

int TQORPanel::captionHeight() const { return caption_->text().contains(u'\n') ? caption_->sizeHint().height() : house::rowHeight; }

QSize TQORPanel::sizeHint() const {
    // With the caption first, its space and the edit add up: a column space of 120, an own width
    // of 90 and an edit of 200 ask for 320. Behind the edit, captionSpace_ is only an indent, and
    // the caption's width comes on top.
    const int width =
        captionFirst_ ? std::max(captionSpace_, captionWidth()) + editWidth() : captionSpace_ + editWidth() + wordGap + captionWidth();
    return {width, std::max(editHeight(), captionHeight())};
}

QSize TQORPanel::minimumSizeHint() const {
    // Only the edit gives way, by two thirds of its width: of 200 it loses 133, so 320 may shrink
    // to 187. The caption keeps its room.
    return captionFirst_ ? QSize(sizeHint().width() - editWidth() * 2 / 3, sizeHint().height()) : sizeHint();
}

void TQORPanel::placeEdit(const QRect& place) { edit_->setGeometry(place); }

void TQORPanel::place() {
    // A resize or a new caption width may arrive before setEdit.
    if (!edit_) return;
    const int row = house::rowHeight;
    if (!captionFirst_) {
        const int size = editWidth();
        placeEdit({captionSpace_, 0, size, row});
        caption_->setGeometry(captionSpace_ + size + wordGap, 0, width() - captionSpace_ - size - wordGap, captionHeight());
        return;
    }
    QList<QToolButton*> buttons;
    // isHidden and not isVisible: in a window that isn't shown yet no button is visible, but its
    // room is needed already.
    for (QToolButton* button : {lookupButton_, jumpButton_})
        if (button && !button->isHidden()) buttons.append(button);
    const int taken = int(buttons.size()) * (row + buttonGap);
    // They stand in a line of text, so that all fields end on one line; behind other edits.
    auto* line = fixedEditWidth() ? nullptr : qobject_cast<QLineEdit*>(edit_);
    // A line edit keeps the whole width and has the buttons inside it; another edit gives up their
    // room. If a row were 24, two buttons would take 52.
    const int all = width() - captionSpace_ - (line ? 0 : taken);
    const int edit = fixedEditWidth() ? std::min(fixedEditWidth(), all) : all;
    caption_->setGeometry(0, 0, captionSpace_ - captionGap / 2, captionHeight());
    const int top = editHeight() > row ? 0 : (height() - row) / 2; // of two lines in the caption it faces the middle
    // The same space above and below: at a height of 40 and a row of 24, top is 8 and the edit
    // gets 24.
    placeEdit({captionSpace_, top, edit, height() - 2 * top});
    // Keeps the text from running beneath the buttons. The margin is set back to 0 when there are
    // none, as they may have been hidden since the last call.
    if (line) line->setTextMargins(0, 0, taken ? taken - wordGap : 0, 0);
    int left = captionSpace_ + edit - (line ? taken : 0);
    for (QToolButton* button : buttons) {
        button->setGeometry(line ? left : left + buttonGap, top, row, row);
        left += buttonGap + row;
    }
    placeRest({left, top, width() - left, row});
}

void TQORPanel::resizeEvent(QResizeEvent*) { place(); }

// --- Keys, mouse, focus

void TQORPanel::showStatus(const QString& text) {
    QStatusTipEvent event(text);
    // Sent to the field itself; Qt passes a status tip on to the parents until a window shows it.
    QApplication::sendEvent(this, &event);
}

void TQORPanel::FocusEdit() {
    if (isHidden()) show();
    if (auto* left = qobject_cast<QLineEdit*>(window()->focusWidget()); left && !left->hasFocus())
        left->deselect(); // nobody tells it in a window that is still inactive
    SetControlFocus(edit_);
    // Typing replaces what it holds, also after a message about it: then it may have the focus already, or its window
    // may still be inactive.
    QWidget* inner = edit_->focusProxy() ? edit_->focusProxy() : edit_;
    if (auto* line = qobject_cast<ReplacingLineEdit*>(inner)) line->BeginAnew();
    // Without the focus, as in an inactive window, no FocusIn has shown the status text yet.
    if (!inner->hasFocus()) showStatus(StatusMsg());
}

// What nobody touched is accepted: old records hold values that can't be entered any more.
bool TQORPanel::Acceptable() const { return !GetDataValueChanged() || (ValidDataValue() && (!rule_ || rule_().isEmpty())); }

bool TQORPanel::leave() {
    // A field that can't be changed may always be left. While a refusal is under way, the message
    // and the returning focus can lead here again; that inner call answers false and does nothing,
    // or messages would pile up.
    if (!mayChange() || refusing_) return !refusing_;
    if (Acceptable()) {
        // Before tellLeft, so that the handlers of left find the value in its usual form.
        accept();
        return runHandler([this] { tellLeft(); });
    }
    refusing_ = true;
    // A value that is valid in itself was refused by the rule, so the rule's text is shown;
    // otherwise the kind of field explains.
    runHandler([this] { ValidDataValue() ? showError(rule_()) : explainRefusal(); });
    // Before FocusEdit, because refuse may bring back another value, and typing should then
    // replace that one.
    refuse();
    FocusEdit();
    refusing_ = false;
    return false;
}

void TQORPanel::Reject(const QString& reason) {
    showError(reason);
    FocusEdit();
}

void TQORPanel::explainRefusal() { showError(InvalidDataMessage()); }

void TQORPanel::fillMenu(QMenu& menu) { fillEditMenu(menu, edit_); }

void TQORPanel::rightClick(const QPoint& globalPosition) {
    if (!edit_->isAncestorOf(QApplication::focusWidget())) edit_->setFocus(Qt::MouseFocusReason); // else one of its parts has it
    // A field that can't be changed gets the menu even if it has a lookup.
    if (mayChange() && !menuOnRightClick()) {
        runHandler([this] { lookupNow(); });
        return;
    }
    QMenu menu;
    fillMenu(menu);
    if (!menu.isEmpty()) menu.exec(globalPosition);
}

void TQORPanel::contextMenuEvent(QContextMenuEvent*) { // one beside the edit is none of the form's
    runHandler([this] {
        // Captions are kept by form name, so without an owner or a name there is nothing to store
        // one under.
        if (owner_ && !owner_->FormName().isEmpty() && LabelList().Assigning()) customize();
    });
}

bool TQORPanel::eventFilter(QObject* object, QEvent* event) {
    bool done = false;
    // If answer fails, done is still false and the edit handles the event as usual.
    runHandler([&] { done = answer(*event); }); // checks may ask the database, and that may fail
    return done || QWidget::eventFilter(object, event);
}

bool TQORPanel::answer(QEvent& event) {
    switch (event.type()) {
    case QEvent::FocusIn: {
        const auto reason = static_cast<QFocusEvent&>(event).reason();
        // The window came back or a popup closed: the user was in this field all along, so enter
        // must not run again.
        if (reason == Qt::ActiveWindowFocusReason || reason == Qt::PopupFocusReason) return false;
        showStatus(StatusMsg());
        // The focus was fetched back by leave, so this is no new visit.
        if (refusing_) return false;
        enter();
        Q_EMIT entered();
        return false;
    }
    case QEvent::FocusOut: {
        const auto reason = static_cast<QFocusEvent&>(event).reason();
        // A menu or another window takes the focus only for a while, so the value isn't checked
        // yet.
        if (reason == Qt::ActiveWindowFocusReason || reason == Qt::PopupFocusReason || reason == Qt::MenuBarFocusReason) return false;
        showStatus({});
        // The focus has to arrive at its next place before a message may ask for it back. If it is here again, nobody has left.
        if (Acceptable())
            leave();
        else
            afterwards(this, [this] {
                // Asked again because things may have changed since: a field that is hidden, has
                // the focus again or holds an acceptable value by now needs no message.
                if (isVisible() && !isAncestorOf(QApplication::focusWidget()) && !Acceptable()) leave();
            });
        return false;
    }
    case QEvent::ContextMenu: return rightClick(static_cast<QContextMenuEvent&>(event).globalPos()), true;
    case QEvent::DragEnter: return bringsFiles(static_cast<QDragEnterEvent&>(event));
    case QEvent::KeyPress: return mayChange() && answerKey(static_cast<QKeyEvent&>(event));
    default: return false;
    }
}

bool TQORPanel::answerKey(QKeyEvent& press) {
    // The kind of field comes first and can take over any key, even Enter or Esc.
    if (key(press)) return true;
    switch (press.key()) {
    case Qt::Key_F2:
        if (press.modifiers() != Qt::NoModifier || !looksUp()) return false;
        lookupNow();
        return true;
    case Qt::Key_Escape: // with nothing to bring back it is the window's
        if (!CheckChange() || !escapeRestores()) return false;
        restore();
        if (auto* line = qobject_cast<ReplacingLineEdit*>(QApplication::focusWidget()); line && line->isShort()) line->BeginAnew();
        return true;
    case Qt::Key_Return:
    case Qt::Key_Enter:
        // The message has been shown and the focus is back, so Enter is used up and must not reach
        // a default button.
        if (!leave()) return true;
        if (onEnterKey_)
            onEnterKey_();
        else if (owner_ && owner_->EnterMovesOn)
            focusNextChild();
        return true;
    default:
        // Alt and a letter that no caption underlines must not replace what the field holds.
        if (press.modifiers() != Qt::AltModifier || press.text().isEmpty()) return false;
        // Returning true keeps the key from the edit, while ignoring it lets Qt offer it to the
        // parent widgets.
        press.ignore();
        return true;
    }
}

void SetControlFocus(QWidget* widget) {
    // A page's parent is the stack inside the tab widget, hence the look at the grandparent: child
    // is then the page itself. Going up to the top also turns the pages of outer tab widgets.
    for (QWidget *child = widget, *parent = widget->parentWidget(); parent; child = parent, parent = parent->parentWidget())
        if (auto* tabs = qobject_cast<QTabWidget*>(parent->parentWidget())) tabs->setCurrentWidget(child);
    // After the pages have been turned, since a widget on a hidden page can't receive the focus.
    widget->setFocus(Qt::OtherFocusReason);
    for (QWidget* parent = widget->parentWidget(); parent; parent = parent->parentWidget())
        if (auto* area = qobject_cast<QScrollArea*>(parent)) area->ensureWidgetVisible(widget, 8, 8);
}

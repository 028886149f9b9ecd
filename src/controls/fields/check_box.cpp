/*
 * Yes/no boxes and radio buttons on one base. A click or SetChecked() makes the button emit
 * toggled, which toggled() turns into an undo note and changed(), while Load() sets the state with
 * signals blocked. Radio buttons keep no list of their group: they look up their siblings whenever
 * a key, the focus or a new choice needs them.
 */
#include "controls/fields/check_box.h"

#include "core/text.h"

#include <QCheckBox>
#include <QKeyEvent>
#include <QLabel>
#include <QRadioButton>
#include <QSignalBlocker>

#include <algorithm>
#include <functional>

TQORCheckbox::TQORCheckbox(QWidget* parent) : TQORCheckbox(bare, parent) { setBox(new QCheckBox(this)); }

// box_ stays null until setBox() runs, so a derived constructor has to call it before anything
// asks for the state.
TQORCheckbox::TQORCheckbox(Bare, QWidget* parent) : TQORPanel(parent) { A_QORNumeric = true; }

void TQORCheckbox::setBox(QAbstractButton* box) {
    box_ = box;
    setEdit(box, false);
    connect(box, &QAbstractButton::toggled, this, &TQORCheckbox::toggled);
}

void TQORCheckbox::toggled() {
    // With two states, differing from the loaded one now means it was equal before. Loaded as 1:
    // the first click, to 0, forgets the older notes; the second, back to 1, only adds one.
    if (CheckChange()) filled_.Forget(); // it was as loaded
    filled_.Note([this] { Q_EMIT changed(); });
}

void TQORCheckbox::restore() {
    // By SetChecked(), not the silent way, so that a state that differs passes through toggled()
    // and is reported.
    filled_.TakeBack([this] { SetChecked(loadedState_); });
}

void TQORCheckbox::Load(const QString& value) {
    loadedState_ = value.trimmed() == "1";
    SetStateWithNoEvent(loadedState_);
}

QString TQORCheckbox::GetEditText() const { return GetChecked() ? "1" : "0"; }

bool TQORCheckbox::GetChecked() const { return box_->isChecked(); }

void TQORCheckbox::SetChecked(bool checked) { box_->setChecked(checked); }

void TQORCheckbox::SetStateWithNoEvent(bool checked) {
    const QSignalBlocker quiet(box_);
    box_->setChecked(checked);
}

bool TQORCheckbox::key(QKeyEvent& event) { return event.key() == Qt::Key_F2; }

void TQORCheckbox::mouseReleaseEvent(QMouseEvent* event) {
    QRect text = caption()->geometry(); // not the free place behind it
    // A caption 200 wide with 60 of text takes clicks on those 60 only.
    text.setWidth(std::min(text.width(), caption()->fontMetrics().horizontalAdvance(caption()->text())));
    if (event->button() != Qt::LeftButton || !text.contains(event->pos())) return;
    box_->setFocus(Qt::MouseFocusReason);
    box_->click();
}

namespace {

// One that is chosen stays so when it is clicked again, and nobody hears of a change. The keyboard takes all of a group as
// one: Tab comes to the chosen one and goes on behind the last, arrows choose another.
class LastingRadioButton : public QRadioButton {
public:
    LastingRadioButton(QWidget* parent, std::function<QList<QAbstractButton*>()> group) : QRadioButton(parent), group_(std::move(group)) {}

protected:
    void nextCheckState() override { setChecked(true); }

    void focusInEvent(QFocusEvent* event) override {
        QRadioButton::focusInEvent(event);
        // Arrow keys and the calls below give OtherFocusReason and end here; otherwise an arrow's
        // step would be thrown back to the button still chosen.
        if (event->reason() != Qt::TabFocusReason && event->reason() != Qt::BacktabFocusReason) return;
        const QList<QAbstractButton*> group = group_();
        const auto chosen = std::ranges::find_if(group, &QAbstractButton::isChecked);
        if (chosen != group.end()) (*chosen)->setFocus(Qt::OtherFocusReason);
    }

    bool focusNextPrevChild(bool next) override {
        const QList<QAbstractButton*> group = group_();
        QWidget* last = group.isEmpty() ? this : next ? group.last() : group.first();
        // Qt goes on from the widget that has the focus, so it moves to the group's end first. The
        // base's version is named outright, as the virtual one would call itself forever.
        last->setFocus(Qt::OtherFocusReason);
        return static_cast<LastingRadioButton*>(last)->QRadioButton::focusNextPrevChild(next);
    }

    void keyPressEvent(QKeyEvent* event) override {
        const bool forth = event->key() == Qt::Key_Right || event->key() == Qt::Key_Down;
        if (!forth && event->key() != Qt::Key_Left && event->key() != Qt::Key_Up) return QRadioButton::keyPressEvent(event);
        const QList<QAbstractButton*> group = group_();
        if (group.size() < 2) return;
        // Wraps at both ends: of three, Left on index 0 gives (0 + 2) % 3 = 2, Right on index 2
        // gives 0.
        QAbstractButton* other = group[(group.indexOf(this) + (forth ? 1 : group.size() - 1)) % group.size()];
        other->setFocus(Qt::OtherFocusReason);
        other->click();
    }

private:
    std::function<QList<QAbstractButton*>()> group_; // those that can be chosen
};

} // namespace

TQORRadioButton::TQORRadioButton(QWidget* parent) : TQORCheckbox(bare, parent) {
    auto* button = new LastingRadioButton(this, [this] {
        QList<QAbstractButton*> boxes;
        for (TQORRadioButton* one : group())
            if (one->isVisible() && one->box()->isEnabled()) boxes.append(one->box());
        return boxes;
    });
    // Qt excludes only buttons under the same parent, and here each has a panel of its own. The
    // others are cleared silently, so only the chosen one reports a change.
    connect(button, &QAbstractButton::toggled, this, [this](bool checked) {
        if (!checked) return;
        for (TQORRadioButton* other : group())
            if (other != this) other->SetStateWithNoEvent(false);
    });
    setBox(button); // who hears of the change finds one of them checked
}

QList<TQORRadioButton*> TQORRadioButton::group() const {
    QList<TQORRadioButton*> all;
    // Without a parent the group is empty. The order of the parent's children is also the order
    // for arrows and Tab.
    if (parentWidget()) all = parentWidget()->findChildren<TQORRadioButton*>(QString(), Qt::FindDirectChildrenOnly);
    all.removeIf([this](const TQORRadioButton* one) { return one->A_QORTable != A_QORTable || one->A_QORTColumn != A_QORTColumn; });
    return all;
}

void TQORRadioButton::Load(const QString& value) {
    // Compared as numbers, so A_SelectValue has to be set before loading.
    loadedState_ = QORStrToInt(value) == A_SelectValue;
    SetStateWithNoEvent(loadedState_);
}

// The same whether checked or not; WritesValue() tells which button's answer counts.
QString TQORRadioButton::GetSQLText() const { return QString::number(A_SelectValue); }

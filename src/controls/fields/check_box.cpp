#include "controls/fields/check_box.h"

#include "core/text.h"

#include <QCheckBox>
#include <QKeyEvent>
#include <QLabel>
#include <QRadioButton>
#include <QSignalBlocker>

#include <algorithm>

TQORCheckbox::TQORCheckbox(QWidget* parent) : TQORCheckbox(bare, parent) { setBox(new QCheckBox(this)); }

TQORCheckbox::TQORCheckbox(Bare, QWidget* parent) : TQORPanel(parent) { A_QORNumeric = true; }

void TQORCheckbox::setBox(QAbstractButton* box) {
    box_ = box;
    setEdit(box, false);
    connect(box, &QAbstractButton::toggled, this, &TQORCheckbox::toggled);
}

void TQORCheckbox::toggled() {
    if (CheckChange()) filled_.Forget(); // it was as loaded
    filled_.Note([this] { Q_EMIT changed(); });
}

void TQORCheckbox::restore() {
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
    text.setWidth(std::min(text.width(), caption()->fontMetrics().horizontalAdvance(caption()->text())));
    if (event->button() != Qt::LeftButton || !box_->isEnabled() || !text.contains(event->pos())) return;
    box_->setFocus(Qt::MouseFocusReason);
    box_->click();
}

namespace {

// One that is chosen stays so when it is clicked again, and nobody hears of a change.
class LastingRadioButton : public QRadioButton {
public:
    using QRadioButton::QRadioButton;

protected:
    void nextCheckState() override { setChecked(true); }
};

} // namespace

TQORRadioButton::TQORRadioButton(QWidget* parent) : TQORCheckbox(bare, parent) {
    auto* button = new LastingRadioButton(this);
    button->setAutoExclusive(false); // each box has a parent of its own
    connect(button, &QAbstractButton::toggled, this, [this](bool checked) {
        if (checked) uncheckOthers();
    });
    setBox(button); // who hears of the change finds one of them checked
}

void TQORRadioButton::uncheckOthers() {
    if (!parentWidget()) return;
    for (auto* other : parentWidget()->findChildren<TQORRadioButton*>(QString(), Qt::FindDirectChildrenOnly))
        if (other != this && other->A_QORTable == A_QORTable && other->A_QORTColumn == A_QORTColumn) other->SetStateWithNoEvent(false);
}

void TQORRadioButton::Load(const QString& value) {
    loadedState_ = QORStrToInt(value) == A_SelectValue;
    SetStateWithNoEvent(loadedState_);
}

QString TQORRadioButton::GetSQLText() const { return QString::number(A_SelectValue); }

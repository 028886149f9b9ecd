/*
 * Stacks the field area above a row of buttons; the fields are arranged when the dialog is first
 * shown, and F9 or Enter in a field clicks the default button.
 */
#include "controls/form/field_dialog.h"

#include "controls/captions/spoken_names.h"
#include "controls/house_style.h"
#include "core/handler.h"

#include <QHBoxLayout>
#include <QPushButton>
#include <QShortcut>
#include <QVBoxLayout>

FieldDialog::FieldDialog(QWidget* parent, const char* name, const QString& title)
    : QDialog(parent ? parent->window() : nullptr), FormFields(new QWidget(this)), buttons_(new QHBoxLayout) {
    setObjectName(QLatin1String(name));
    setWindowTitle(title);
    setMinimumWidth(380);
    auto* column = new QVBoxLayout(this);
    column->setContentsMargins(18, 14, 18, 14);
    column->setSpacing(house::columnGap);
    column->addWidget(&fieldArea(), 1);
    buttons_->setSpacing(house::rowGap);
    buttons_->addStretch();
    column->addLayout(buttons_);
    new QShortcut(Qt::Key_F9, this, [this] { pressDefault(); }); // as it saves a record
}

QPushButton& FieldDialog::button(const char* caption, std::function<void()> onClick) {
    auto* button = new QPushButton(QString::fromUtf8(caption));
    connect(button, &QPushButton::clicked, this, handler(std::move(onClick)));
    // The stretch from the constructor is the one item in the row before the first button, so
    // count() is 1 for that button and 2 or more for later ones.
    button->setDefault(buttons_->count() == 1);
    buttons_->addWidget(button);
    return *button;
}

void FieldDialog::pressDefault() {
    for (auto* button : findChildren<QPushButton*>())
        if (button->isDefault()) return button->click();
}

void FieldDialog::showEvent(QShowEvent* event) {
    if (!arranged_) arrange();
    for (TQORPanel* field : fields()) field->SetOnEnterKey([this] { pressDefault(); });
    // The flag is set only here, after arrange(), so spoken names are given once, while the Enter
    // handlers above are set at each show.
    if (!std::exchange(arranged_, true)) giveSpokenNames(*this);
    QDialog::showEvent(event);
}

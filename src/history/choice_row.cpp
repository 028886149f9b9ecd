/*
 * Builds a titled row of radio buttons whose ids are their positions in the caption list, so
 * reading, setting and reporting a choice all use the same zero-based index.
 */
#include "history/choice_row.h"

#include "core/handler.h"

#include <QButtonGroup>
#include <QHBoxLayout>
#include <QRadioButton>

ChoiceRow::ChoiceRow(const QString& title, const QStringList& captions) : TitledRow(title), buttons_(new QButtonGroup(this)) {
    for (const QString& caption : captions) {
        auto* button = new QRadioButton(caption);
        // The size is taken before the button joins the group, so the first gets 0, the next 1.
        buttons_->addButton(button, int(buttons_->buttons().size()));
        row().addWidget(button);
    }
    row().addStretch();
    buttons_->button(0)->setChecked(true);
}

int ChoiceRow::Choice() const { return buttons_->checkedId(); }

void ChoiceRow::Choose(int choice) {
    QAbstractButton* button = buttons_->button(choice);
    // A click also runs the body given to OnChoice; a disabled button ignores clicks, so it is
    // checked without running it.
    button->isEnabled() ? button->click() : button->setChecked(true);
}

void ChoiceRow::OnChoice(std::function<void()> body) { connect(buttons_, &QButtonGroup::idClicked, this, handler(std::move(body))); }

void ChoiceRow::AddAtEnd(QWidget* widget) { row().addWidget(widget); }

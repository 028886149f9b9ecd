#include "history/choice_row.h"

#include "core/handler.h"

#include <QButtonGroup>
#include <QHBoxLayout>
#include <QLabel>
#include <QRadioButton>

ChoiceRow::ChoiceRow(const QString& title, const QStringList& captions) : buttons_(new QButtonGroup(this)), title_(new QLabel(title)) {
    auto* row = new QHBoxLayout(this);
    row->setContentsMargins(0, 0, 0, 0);
    row->setSpacing(16);
    row->addWidget(title_);
    for (const QString& caption : captions) {
        auto* button = new QRadioButton(caption);
        buttons_->addButton(button, int(buttons_->buttons().size()));
        row->addWidget(button);
    }
    row->addStretch();
    buttons_->button(0)->setChecked(true);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
    setMinimumHeight(24); // of an edit
}

int ChoiceRow::Choice() const { return buttons_->checkedId(); }

void ChoiceRow::Choose(int choice) { buttons_->button(choice)->click(); }

void ChoiceRow::OnChoice(std::function<void()> body) { connect(buttons_, &QButtonGroup::idClicked, this, handler(std::move(body))); }

void ChoiceRow::BeginAt(int left) { title_->setFixedWidth(std::max(left - layout()->spacing(), title_->sizeHint().width())); }

void ChoiceRow::AddAtEnd(QWidget* widget) { layout()->addWidget(widget); }

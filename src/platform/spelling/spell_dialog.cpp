#include "platform/spelling/spell_dialog.h"

#include <QBoxLayout>
#include <QLabel>
#include <QLineEdit>
#include <QListWidget>
#include <QPushButton>
#include <QScreen>

SpellDialog::SpellDialog(QWidget* parent) : QDialog(parent) {
    edit_ = new QLineEdit;
    list_ = new QListWidget;
    auto* const ignore = new QPushButton(tr("&Ignore"));
    change_ = new QPushButton(tr("&Change"));
    auto* const close = new QPushButton(tr("Clos&e"));
    status_ = new QLabel;
    change_->setDefault(true);
    for (QPushButton* button : {ignore, close}) button->setAutoDefault(false);

    auto* const buttons = new QHBoxLayout;
    buttons->setSpacing(12);
    for (QPushButton* button : {ignore, change_, close}) buttons->addWidget(button);
    auto* const page = new QVBoxLayout(this);
    page->setSpacing(8);
    page->addWidget(edit_);
    page->addWidget(list_);
    page->addLayout(buttons);
    page->addWidget(status_);
    resize(320, 300);
    showChanged(0);

    connect(ignore, &QPushButton::clicked, this, [this] { done(Ignore); });
    connect(change_, &QPushButton::clicked, this, [this] { change(edit_->text()); });
    connect(close, &QPushButton::clicked, this, [this] { done(Close); });
    connect(edit_, &QLineEdit::textChanged, this, [this](const QString& text) { change_->setEnabled(!text.trimmed().isEmpty()); });
    connect(list_, &QListWidget::currentTextChanged, this, [this](const QString& text) {
        if (!text.isEmpty()) edit_->setText(text);
    });
    connect(list_, &QListWidget::itemClicked, this, // again, after something else was typed
            [this](QListWidgetItem* item) { edit_->setText(item->text()); });
    connect(list_, &QListWidget::itemActivated, this, [this](QListWidgetItem* item) { change(item->text()); });
}

void SpellDialog::keepClearOf(const QRect& place) {
    constexpr int frame = 40; // a title bar's height and some air
    QRect own = geometry();
    if (!testAttribute(Qt::WA_Moved)) own.moveCenter(parentWidget()->geometry().center());
    if (own.adjusted(0, -frame, 0, frame).intersects(place)) {
        own.moveTop(place.bottom() + frame);
        if (own.bottom() > screen()->availableGeometry().bottom()) own.moveBottom(place.top() - frame / 2);
    }
    move(own.topLeft());
}

SpellDialog::Choice SpellDialog::ask(const QString& word, const QStringList& suggestions) {
    setWindowTitle(tr("Spell Check for \"%1\"").arg(word));
    list_->clear();
    list_->addItems(suggestions);
    list_->setEnabled(!suggestions.isEmpty());
    edit_->setText(word);
    edit_->selectAll();
    edit_->setFocus();
    return Choice(exec());
}

void SpellDialog::change(const QString& word) { // hiding the window moves the focus, and with it the edit's text
    replacement_ = word;
    done(Change);
}

void SpellDialog::showChanged(int words) { status_->setText(QString::number(words) + tr(" words changed")); }

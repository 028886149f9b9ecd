/*
 * Lets the user edit a rich text in a modal window and hands it back only when it is saved. The
 * Save button, the Save key and F9 accept at once; Cancel, Escape and closing the window all come
 * to reject(), which asks about unsaved changes first. editRichText() fills the editor before
 * exec() and reads it afterwards.
 */
#include "core/handler.h"
#include "core/messages.h"
#include "platform/rich_text/editor.h"

#include <QBoxLayout>
#include <QDialog>
#include <QPushButton>
#include <QShortcut>

namespace {

class EditWindow : public QDialog {
public:
    EditWindow(QWidget* parent, const QString& title) : QDialog(parent) {
        setWindowTitle(title);
        setWindowFlag(Qt::WindowMaximizeButtonHint);
        auto* const save = new QPushButton(tr("&Save and Exit"));
        auto* const cancel = new QPushButton(tr("Cancel"));
        // Buttons in a dialog are auto-default, so Enter pressed in a box of the tool bar could
        // otherwise press one.
        for (QPushButton* button : {save, cancel}) button->setAutoDefault(false);
        auto* const buttons = new QHBoxLayout;
        buttons->setContentsMargins(12, 8, 12, 8);
        buttons->setSpacing(8);
        buttons->addStretch();
        buttons->addWidget(save);
        buttons->addWidget(cancel);
        auto* const layout = new QVBoxLayout(this);
        layout->setContentsMargins(0, 0, 0, 0);
        layout->setSpacing(0);
        layout->addWidget(&editor);
        layout->addLayout(buttons);
        resize(900, 680);
        connect(save, &QPushButton::clicked, this, &QDialog::accept);
        connect(cancel, &QPushButton::clicked, this, &QDialog::reject);
        for (const QKeySequence& key : {QKeySequence(QKeySequence::Save), QKeySequence(Qt::Key_F9)}) // F9 as in every screen
            connect(new QShortcut(key, this), &QShortcut::activated, this, &QDialog::accept);
    }
    void reject() override {
        runHandler([this] { leave(); });
    }

    RichTextEditor editor;

private:
    // An unchanged text counts as No and closes without a question. Cancel matches neither branch,
    // so the window stays open. The base class's reject() is named because the override would ask
    // again.
    void leave() {
        Answer answer = Answer::No;
        if (editor.isModified())
            answer = ask({.text = tr("Changes have not been saved.\r\rWould you like to save these changes?"),
                          .type = MessageType::Confirmation,
                          .buttons = {Answer::Yes, Answer::No, Answer::Cancel}});
        if (answer == Answer::Yes)
            accept();
        else if (answer == Answer::No)
            QDialog::reject();
    }
};

} // namespace

bool editRichText(QWidget* parent, const QString& title, const QString& printName, QByteArray& content) {
    EditWindow window(parent, title);
    window.editor.setPrintName(printName);
    window.editor.setContent(content);
    if (window.exec() != QDialog::Accepted) return false;
    // Saving without a change leaves the caller's bytes as they were, yet still returns true. A
    // text of nothing but blanks is stored as no bytes at all.
    if (window.editor.isModified()) content = window.editor.isEmpty() ? QByteArray() : window.editor.content();
    return true;
}

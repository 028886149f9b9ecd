#include "core/handler.h"
#include "core/messages.h"
#include "platform/rich_text/editor.h"

#include <QBoxLayout>
#include <QDialog>
#include <QKeyEvent>
#include <QPointer>
#include <QPushButton>
#include <QShortcut>
#include <QTimer>
#include <QWindow>

namespace {

class EditWindow : public QDialog {
public:
    EditWindow(QWidget* parent, const QString& title) : QDialog(parent) {
        setWindowTitle(title);
        setWindowFlag(Qt::WindowMaximizeButtonHint);
        auto* const save = new QPushButton(tr("&Save and Exit"));
        auto* const cancel = new QPushButton(tr("Cancel"));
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
        editor.setFocus();
        connect(save, &QPushButton::clicked, this, &QDialog::accept);
        connect(cancel, &QPushButton::clicked, this, &QDialog::reject);
        connect(new QShortcut(QKeySequence::Save, this), &QShortcut::activated, this, &QDialog::accept);
    }
    void reject() override {
        runHandler([this] { leave(); });
    }
    void done(int result) override { // closing would take it away from the desktop, with the keys on their way to it
        setResult(result);
        hide();
    }

    // Until the desktop has moved the keyboard, what is typed still comes to this window, though the user sees it
    // closed and means the one behind. So it lives on that long, hidden, and hands the keys on; those that came
    // before its text was taken over wait for that.
    void goAfterLastKey() {
        QWidget* const behind = parentWidget() ? parentWidget()->window() : nullptr;
        if (!behind || !behind->windowHandle()) return deleteLater();
        behind_ = behind->windowHandle();
        for (QEvent* key : std::exchange(early_, {})) QCoreApplication::postEvent(behind_, key);
        QTimer::singleShot(2000, this, &QObject::deleteLater);
        behind->activateWindow();
    }
    ~EditWindow() override { qDeleteAll(early_); }

    RichTextEditor editor;

protected:
    void closeEvent(QCloseEvent* event) override {
        event->ignore();
        reject();
    }
    void showEvent(QShowEvent* event) override {
        QDialog::showEvent(event);
        windowHandle()->installEventFilter(this);
    }
    bool eventFilter(QObject* object, QEvent* event) override {
        if (isVisible() || (event->type() != QEvent::KeyPress && event->type() != QEvent::KeyRelease))
            return QDialog::eventFilter(object, event);
        if (behind_)
            QCoreApplication::postEvent(behind_, event->clone());
        else
            early_ << event->clone();
        return true;
    }

private:
    QPointer<QWindow> behind_;
    QList<QEvent*> early_;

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
    const QPointer window = new EditWindow(parent, title); // its parent may go while it is open
    window->editor.setPrintName(printName);
    window->editor.setContent(content);
    const bool saved = window->exec() == QDialog::Accepted;
    if (!window) return false;
    if (saved && window->editor.isModified())
        content = window->editor.isEmpty() ? QByteArray() : window->editor.content();
    window->goAfterLastKey();
    return saved;
}

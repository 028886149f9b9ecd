/*
 * Asks the user what led to an error, in a dialog that accepts by itself when its countdown runs
 * out. A timer counts down each second and a key pressed in the memo starts the count anew, though
 * only during the first minute, so the dialog can't stay open for good. The caller gets the lines
 * typed so far, however the dialog was closed.
 */
#include "shell/help/error_description.h"

#include <QBoxLayout>
#include <QDialog>
#include <QKeyEvent>
#include <QLabel>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QTimer>

namespace {

constexpr int Countdown = 30, MayStartAgain = 60; // seconds

class Tfrmdebug : public QDialog {
public:
    Tfrmdebug() {
        setWindowTitle("Please enter an error description");
        setWindowFlag(Qt::WindowStaysOnTopHint);
        auto* notice = new QLabel("Calvane has encountered an error.\nWhat were you doing at the time of "
                                  "this error?\nPlease enter a short description to help us diagnose the "
                                  "problem.");
        Memo1 = new QPlainTextEdit;
        Memo1->setTabChangesFocus(true);
        Memo1->installEventFilter(this);
        remaining_ = new QLabel(QString::number(Countdown));
        auto* button = new QPushButton("&Close");
        auto* below = new QHBoxLayout;
        below->addWidget(new QLabel("Seconds remaining before this screen closes:"));
        below->addWidget(remaining_);
        below->addStretch();
        below->addWidget(button);
        auto* layout = new QVBoxLayout(this);
        layout->addWidget(notice);
        layout->addWidget(Memo1, 1);
        layout->addLayout(below);
        resize(520, 300);
        connect(button, &QPushButton::clicked, this, &QDialog::accept);
        auto* timer = new QTimer(this);
        connect(timer, &QTimer::timeout, this, [this] {
            ++shown_;
            remaining_->setText(QString::number(--countdown_));
            if (countdown_ <= 0) accept();
        });
        timer->start(1000);
        Memo1->setFocus();
    }
    QPlainTextEdit* Memo1;

protected:
    // A key pressed at second 59 sets the count back to 30, so the dialog closes at second 89 at
    // the latest. False lets the memo have the key.
    bool eventFilter(QObject*, QEvent* event) override {
        if (event->type() == QEvent::KeyPress && shown_ < MayStartAgain) countdown_ = Countdown;
        return false;
    }

private:
    QLabel* remaining_;
    int countdown_ = Countdown, shown_ = 0;
};

} // namespace

QStringList AskForErrorDescription() {
    Tfrmdebug dialog;
    dialog.exec();
    const QString text = dialog.Memo1->toPlainText().trimmed();
    // Splitting an empty text would give one empty line instead of none.
    return text.isEmpty() ? QStringList() : text.split(u'\n');
}

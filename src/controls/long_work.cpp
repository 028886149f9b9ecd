/*
 * Counts the steps of a running work and opens a progress window once it has lasted over 700
 * milliseconds. The window is opened, repainted and asked for a stop only within Step() and
 * Wait(), so the work has to call them regularly. Works may be nested, and each remembers the one
 * around it.
 */
#include "controls/long_work.h"

#include "database/during_work.h"
#include "platform/window_in_front.h"

#include <QBoxLayout>
#include <QDialog>
#include <QLabel>
#include <QProgressBar>
#include <QPushButton>

class LongWork::Window : public QDialog {
public:
    Window(QWidget* caller, const QString& title, int steps)
        : QDialog(caller), what_(new QLabel), gauge_(new QProgressBar), cancel_(new QPushButton("Cancel")) {
        setObjectName("LongWork");
        setWindowTitle(title);
        what_->setTextFormat(Qt::PlainText);
        what_->setMinimumWidth(380);
        // A range of 0 to 0 makes it a busy bar.
        gauge_->setRange(0, steps);
        gauge_->setFormat("%v of %m");
        connect(cancel_, &QPushButton::clicked, this, [this] { reject(); });
        auto* all = new QVBoxLayout(this);
        all->setContentsMargins(24, 20, 24, 18);
        all->setSpacing(12);
        all->addWidget(what_);
        all->addWidget(gauge_);
        all->addWidget(cancel_, 0, Qt::AlignRight);
        allowDuringWork(this);
    }

    void tell(const QString& what, int step) {
        what_->setText(what_->fontMetrics().elidedText(what, Qt::ElideRight, what_->minimumWidth()));
        gauge_->setValue(step);
    }
    // The dialog stays open: only the flag is set, and the work learns of it from Step() or
    // Wait().
    void reject() override { // Esc and the window's cross mean the same
        stopped = true;
        cancel_->setEnabled(false);
        what_->setText("Stopping ...");
    }

    bool stopped = false;

private:
    QLabel* what_;
    QProgressBar* gauge_;
    QPushButton* cancel_;
};

static LongWork* innermost = nullptr;

LongWork* LongWork::Current() { return innermost; }

LongWork::LongWork(const QString& title, int steps) : outer_(std::exchange(innermost, this)), title_(title), steps_(steps) {
    since_.start();
}

// Nested works must end in the reverse order of their beginning, or innermost would be wrong.
LongWork::~LongWork() { innermost = outer_; }

bool LongWork::Step(const QString& what) {
    if (window_ && window_->stopped) return false;
    ++step_;
    what_ = what;
    // The step just begun is not done yet: during the third of five the bar says "2 of 5".
    if (window_) window_->tell(what_, step_ - 1);
    return Wait();
}

bool LongWork::Wait() {
    if (!window_ && since_.elapsed() > 700) {
        window_ = std::make_unique<Window>(windowInFront(), title_, steps_);
        window_->tell(what_, step_ - 1);
        window_->show();
    }
    if (!window_) return true;
    repaintDuringWork();
    return !window_->stopped;
}

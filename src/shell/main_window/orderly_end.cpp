#include "shell/main_window/orderly_end.h"

#include "database/database.h"

#include <QApplication>
#include <QElapsedTimer>
#include <QPointer>
#include <QPushButton>
#include <QTimer>

#include <algorithm>

namespace {

class OrderlyEnd : public QObject {
public:
    OrderlyEnd(QWidget& mainWindow, std::chrono::milliseconds patience)
        : QObject(&mainWindow), mainWindow_(mainWindow), patience_(patience) {
        for (QWidget* window : QApplication::topLevelWidgets())
            if (window->isModal() && window->isVisible()) before_.append(window);
        connect(&look_, &QTimer::timeout, this, [this] { look(); });
        look_.start(20);
        startTimer(patience);
    }

protected:
    void timerEvent(QTimerEvent*) override { db1.Cancel(); } // a statement that runs for ever, while other timers rest

private:
    // Runs also while a window that is being closed asks its question.
    void look() {
        if (QWidget* menu = QApplication::activePopupWidget()) return (void)menu->close();
        QWidget* front = QApplication::activeModalWidget();
        if (front != front_) {
            if (front_) front_->setWindowTitle(title_); // it may come back
            front_ = front;
            title_ = front ? front->windowTitle() : QString();
            since_.start();
        }
        if (!front) return close(mainWindow_);
        if (before_.contains(front)) return close(*front);
        QPushButton* answer = answerOf(*front);
        if (const qint64 left = patience_.count() - since_.elapsed(); left > 0)
            return front->setWindowTitle(QString("%1 in %2 s")
                                             .arg(answer ? "Answers itself: " + answer->text().remove(u'&') : "Closes itself")
                                             .arg(left / 1000 + 1));
        patience_ = {}; // nobody is there
        answer ? answer->click() : close(*front);
    }

    static QPushButton* answerOf(const QWidget& question) {
        if (auto* button = question.findChild<QPushButton*>("Unattended")) return button;
        const auto buttons = question.findChildren<QPushButton*>();
        const auto usual = std::ranges::find_if(buttons, &QPushButton::isDefault);
        return usual == buttons.end() ? nullptr : *usual;
    }

    // By another timer, because one rests as long as its own work does.
    void close(QWidget& window) {
        if (closing_.contains(&window)) return;
        closing_.append(&window);
        QTimer::singleShot(1, this, [this, window = QPointer(&window)] {
            if (window) window->close();
            closing_.removeAll(window);
            if (window && window->isVisible()) deleteLater(); // somebody wants to stay
        });
    }

    QWidget& mainWindow_;
    std::chrono::milliseconds patience_;
    QTimer look_;
    QElapsedTimer since_; // the window in front came there
    QPointer<QWidget> front_;
    QString title_;                   // its own
    QList<QPointer<QWidget>> before_; // they were open already
    QList<QPointer<QWidget>> closing_;
};

} // namespace

void EndOrderly(QWidget& mainWindow, std::chrono::milliseconds patience) {
    static QPointer<OrderlyEnd> running;
    if (running) return;
    for (QWidget* window : QApplication::topLevelWidgets())
        if (window->objectName() == "LongWork") window->close(); // it stops at its next step
    running = new OrderlyEnd(mainWindow, patience);
}

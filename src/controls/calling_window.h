#pragma once

#include "platform/typed_ahead.h"

#include <QApplication>
#include <QPointer>
#include <QWidget>

// The window from which a dialog is opened. It gets the keyboard back, whatever the desktop would choose, also when
// one dialog follows another: between the two no window is active.
class CallingWindow {
public:
    CallingWindow() : window_(Now()) {}
    ~CallingWindow() {
        if (window_ && window_->isVisible()) GoBackTo(*window_);
    }
    CallingWindow(const CallingWindow&) = delete;
    CallingWindow& operator=(const CallingWindow&) = delete;

    QWidget* get() const { return window_; }
    static void GoBackTo(QWidget& window) {
        returning_ = &window;
        typeAheadInto(window);
        window.activateWindow();
    }
    static QWidget* Now() {
        QWidget* active = QApplication::activeWindow();
        return active && active->isVisible() ? active : returning_.data();
    }

private:
    QPointer<QWidget> window_;
    inline static QPointer<QWidget> returning_;
};

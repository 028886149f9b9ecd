#pragma once

#include <QApplication>
#include <QPointer>
#include <QWidget>

// The window from which a dialog is opened. It gets the keyboard back, whatever the desktop would choose, also when
// one dialog follows another: between the two no window is active.
class CallingWindow {
public:
    CallingWindow() : window_(QApplication::activeWindow()) {
        if (!window_ || !window_->isVisible()) window_ = returning_;
    }
    ~CallingWindow() {
        if (!window_ || !window_->isVisible()) return;
        returning_ = window_;
        window_->activateWindow();
    }
    CallingWindow(const CallingWindow&) = delete;
    CallingWindow& operator=(const CallingWindow&) = delete;

    QWidget* get() const { return window_; }

private:
    QPointer<QWidget> window_;
    inline static QPointer<QWidget> returning_;
};

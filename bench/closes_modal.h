#pragma once

#include <QApplication>
#include <QTimer>
#include <QWidget>

#include <functional>
#include <iostream>

// A modal window (an alert, a list to choose from) is closed as soon as it is painted.
class ClosesModal : public QTimer {
public:
    inline static std::function<bool(QWidget&)> answer; // true: it needs no closing
    explicit ClosesModal(bool says = false) {
        callOnTimeout([says] {
            QWidget* const modal = QApplication::activeModalWidget();
            if (!modal) return;
            QApplication::processEvents();
            if (answer && answer(*modal)) return;
            if (says) std::cerr << "  (closes \"" << modal->windowTitle().toStdString() << "\")\n";
            modal->close();
        });
        start(0);
    }
};

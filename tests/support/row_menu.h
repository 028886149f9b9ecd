/*
 * Opens a widget's context menu by sending it the event, and works in the menu from a timer, which
 * counts on the widget's handler staying in an event loop until that work closes the menu.
 */
#pragma once

#include "support/windows.h"

#include <QLineEdit>
#include <QMenu>

// Right-clicks, and lets `use` work in the menu with that command, which is null where it can't be chosen.
inline void InMenuOf(QWidget& widget, const char* command, const std::function<void(QMenu& menu, QAction* found)>& use) {
    QTimer look;
    QObject::connect(&look, &QTimer::timeout, &look, [&] {
        auto* menu = qobject_cast<QMenu*>(QApplication::activePopupWidget());
        if (!menu) return;
        // Stopped first, as the work may run an event loop in which the timer would fire again.
        look.stop();
        QAction* found = nullptr;
        for (QAction* action : menu->actions())
            if (action->text().remove(u'&') == QLatin1String(command)) found = action;
        use(*menu, found && found->isEnabled() ? found : nullptr);
    });
    // Has to run before the event is sent, since sendEvent returns only when the handler does.
    look.start(5);
    QContextMenuEvent click(QContextMenuEvent::Keyboard, {5, 5}, widget.mapToGlobal(QPoint(5, 5)));
    QApplication::sendEvent(&widget, &click);
}

// What the command opens is worked in by `next`, see InNextDialog.
inline void Choose(QWidget& widget, const char* command) {
    InMenuOf(widget, command, [command](QMenu& menu, QAction* found) {
        EXPECT_TRUE(found) << command;
        menu.setActiveAction(found);
        // Escape closes the menu where the command is missing, so the failed test can go on.
        QTest::keyClick(&menu, found ? Qt::Key_Return : Qt::Key_Escape);
    });
}

inline bool Offers(QWidget& widget, const char* command) {
    bool isOffered = false;
    InMenuOf(widget, command, [&](QMenu& menu, const QAction* found) {
        isOffered = found;
        QTest::keyClick(&menu, Qt::Key_Escape);
    });
    return isOffered;
}

// Holds a copy of the path, as the function may run after the caller's string is gone.
inline std::function<void(QDialog&)> File(const QString& path) {
    return [path](QDialog& dialog) {
        dialog.findChild<QLineEdit*>("fileNameEdit")->setText(path);
        QTest::keyClick(&dialog, Qt::Key_Return);
    };
}

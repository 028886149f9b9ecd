#pragma once

#include "support/windows.h"

#include <QLineEdit>
#include <QMenu>

// Right-clicks and chooses. What the command opens is worked in by `next`, see InNextDialog.
inline void Choose(QWidget& widget, const char* command) {
    QTimer look;
    QObject::connect(&look, &QTimer::timeout, &look, [&] {
        auto* menu = qobject_cast<QMenu*>(QApplication::activePopupWidget());
        if (!menu) return;
        look.stop();
        QAction* found = nullptr;
        for (QAction* action : menu->actions())
            if (action->text().remove(u'&') == QLatin1String(command)) found = action;
        EXPECT_TRUE(found && found->isEnabled()) << command;
        menu->setActiveAction(found);
        QTest::keyClick(menu, found && found->isEnabled() ? Qt::Key_Return : Qt::Key_Escape);
    });
    look.start(5);
    QContextMenuEvent click(QContextMenuEvent::Keyboard, {5, 5}, widget.mapToGlobal(QPoint(5, 5)));
    QApplication::sendEvent(&widget, &click);
}

// Right-clicks to see whether a command can be chosen, and goes away again.
inline bool Offers(QWidget& widget, const char* command) {
    bool isEnabled = false;
    QTimer look;
    QObject::connect(&look, &QTimer::timeout, &look, [&] {
        auto* menu = qobject_cast<QMenu*>(QApplication::activePopupWidget());
        if (!menu) return;
        look.stop();
        for (const QAction* action : menu->actions())
            isEnabled |= action->text().remove(u'&') == QLatin1String(command) && action->isEnabled();
        QTest::keyClick(menu, Qt::Key_Escape);
    });
    look.start(5);
    QContextMenuEvent click(QContextMenuEvent::Keyboard, {5, 5}, widget.mapToGlobal(QPoint(5, 5)));
    QApplication::sendEvent(&widget, &click);
    return isEnabled;
}

inline std::function<void(QDialog&)> File(const QString& path) {
    return [path](QDialog& dialog) {
        dialog.findChild<QLineEdit*>("fileNameEdit")->setText(path);
        QTest::keyClick(&dialog, Qt::Key_Return);
    };
}

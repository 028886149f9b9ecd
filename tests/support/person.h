#pragma once

#include "controls/fields/panel.h"
#include "controls/widgets/side_menu.h"
#include "screens/forms/form.h"
#include "screens/openers.h"
#include "support/print_text.h"

#include <QAbstractButton>
#include <QAction>
#include <QTest>
#include <gtest/gtest.h>

#include <stdexcept>

// What a person does in a window: types into fields, presses keys, clicks commands.

template <class Form = TBForm>
Form* OpenScreenWithID(const QString& screenID) {
    for (TBForm* form : g_wq.forms())
        if (form->GetScreenID() == screenID) return dynamic_cast<Form*>(form);
    return nullptr;
}

// Opens it; without a window there is nothing to test.
template <class Form = TBForm>
Form& Open(const Opening& opening) {
    OpenScreen(opening);
    auto* form = OpenScreenWithID<Form>(opening.screen);
    if (!form) throw std::runtime_error(opening.screen.toStdString() + " was not opened.");
    return *form;
}

// The window that a person looks at; the offscreen desktop doesn't move the focus by itself.
inline void Front(QWidget& window) {
    window.activateWindow();
    ASSERT_TRUE(QTest::qWaitFor([&] { return window.isActiveWindow(); })) << window.windowTitle().toStdString();
}

inline void Press(Qt::Key key, Qt::KeyboardModifiers modifiers = {}) {
    QTest::keyClick(QApplication::focusWidget() ? QApplication::focusWidget() : QApplication::activeWindow(), key, modifiers);
}

inline QString shown(TBForm& form, const char* field) { return form.fieldNamed(QString::fromLatin1(field))->GetEditText(); }

// Goes to the field, replaces what stands in it and leaves it with Tab.
inline void Type(TBForm& form, const char* field, const QString& text) {
    TQORPanel* panel = form.fieldNamed(QString::fromLatin1(field));
    ASSERT_TRUE(panel) << field;
    Front(form);
    panel->FocusEdit();
    Press(Qt::Key_A, Qt::ControlModifier);
    Press(Qt::Key_Delete);
    QTest::keyClicks(QApplication::focusWidget(), text);
    Press(Qt::Key_Tab);
}

inline void Click(TBForm& form, const char* command) { // at the side, or among its options
    auto* menu = form.findChild<TQORSmoothMenu*>();
    QAction* action = menu ? menu->MenuItemByCaption(QString::fromLatin1(command)) : nullptr;
    if (menu && !action) action = menu->SubItemByCaption("Options", QString::fromLatin1(command));
    ASSERT_TRUE(action) << command;
    ASSERT_TRUE(action->isEnabled()) << command;
    Front(form);
    action->trigger();
}

inline void ClickButton(QWidget& window, const char* name) { // on the page itself
    auto* button = window.findChild<QAbstractButton*>(QString::fromLatin1(name));
    ASSERT_TRUE(button) << name;
    ASSERT_TRUE(button->isEnabled()) << name;
    button->click();
}

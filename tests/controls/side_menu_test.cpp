/*
 * Tries the side menu in real windows: how items are found by caption, reached by keys and mouse,
 * opened as lists and wrapped as a row. The menu hands out actions and shows them as tool buttons,
 * so the tests press or focus a button and read its defaultAction to learn which item it stands
 * for. Layout and animated presses need the event loop, hence the processEvents after showing or
 * inserting and the qWaitFor around counters. An open list holds up the call that opened it, so a
 * timer set beforehand works on it from inside.
 */
#include "controls/widgets/side_menu.h"

#include <QAction>
#include <QApplication>
#include <QLabel>
#include <QLineEdit>
#include <QMenu>
#include <QTest>
#include <QTimer>
#include <QToolButton>
#include <QVBoxLayout>
#include <gtest/gtest.h>

TEST(SideMenu, finds_its_items_and_answers_to_their_letters) {
    QWidget window;
    QLineEdit field(&window);
    TQORSmoothMenu menu(&window);
    int added = 0;
    QAction* add = menu.addItem("&Add New...", [&] { ++added; });
    QAction* print = menu.addItem("<font color=\"red\">Print</font> Grid");
    menu.addItem("Apply");
    window.show();
    window.activateWindow();
    QApplication::processEvents();

    EXPECT_EQ(menu.findChild<QToolButton*>()->accessibleName(), "Add New...");
    // The ampersand, the dots and the case of the letters do not matter here. "print" does not
    // match "Print Grid", whose markup is ignored, until the second argument allows a part of the
    // caption.
    EXPECT_EQ(menu.MenuItemByCaption("add new"), add);
    EXPECT_EQ(menu.MenuItemByCaption("print"), nullptr);
    EXPECT_EQ(menu.MenuItemByCaption("print", true), print);
    EXPECT_EQ(menu.SaveMenu()->text(), "Apply");

    QTest::keyClick(&window, Qt::Key_A, Qt::AltModifier);
    EXPECT_TRUE(QTest::qWaitFor([&] { return added == 1; })); // the button goes down first
    // Changing the text of the action must move the button's Alt letter along, from A to N.
    add->setText("&New");
    QTest::keyClick(&window, Qt::Key_N, Qt::AltModifier);
    EXPECT_TRUE(QTest::qWaitFor([&] { return added == 2; }));
    // One press each by Return and Space takes the count from 2 to 4.
    for (const auto key : {Qt::Key_Return, Qt::Key_Space}) QTest::keyClick(menu.findChild<QToolButton*>(), key);
    EXPECT_TRUE(QTest::qWaitFor([&] { return added == 4; }));
    // A double click is to count as one press: the first click makes 5 and what follows adds
    // nothing.
    QTest::mouseClick(menu.findChild<QToolButton*>(), Qt::LeftButton);
    QTest::mouseDClick(menu.findChild<QToolButton*>(), Qt::LeftButton); // its second half
    QTest::mouseRelease(menu.findChild<QToolButton*>(), Qt::LeftButton);
    EXPECT_EQ(added, 5);

    QAction* copy = menu.insertAfter("New", "Copy", [] {});
    QApplication::processEvents();
    menu.findChild<QToolButton*>()->setFocus();
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Down);
    EXPECT_EQ(qobject_cast<QToolButton*>(QApplication::focusWidget())->defaultAction(), copy);
    // Up and Left go back, Down and Right go on. Each case starts where the one before it ended,
    // so their order matters, and the last leaves the focus on Copy.
    for (const auto& [key, there] : {std::pair{Qt::Key_Up, add}, {Qt::Key_Right, copy}, {Qt::Key_Left, add}, {Qt::Key_Down, copy}}) {
        QTest::keyClick(QApplication::focusWidget(), key);
        EXPECT_EQ(qobject_cast<QToolButton*>(QApplication::focusWidget())->defaultAction(), there) << key;
    }
    // Each is put directly behind Copy, so the order becomes Copy, Clear, Compare, Close.
    menu.insertAfter("Copy", "Close", [] {});
    menu.insertAfter("Copy", "Compare", [] {})->setVisible(false);
    menu.insertAfter("Copy", "Clear", [] {})->setEnabled(false);
    QApplication::processEvents();
    // A plain letter goes to the next item that begins with it. From Copy, c passes over Clear,
    // which is disabled, and Compare, which is hidden, to Close; the next c starts again from the
    // top and finds Copy.
    for (const auto& [letter, text] : {std::pair{'c', "Close"}, {'c', "Copy"}, {'a', "Apply"}}) {
        QTest::keyClick(QApplication::focusWidget(), letter);
        EXPECT_EQ(qobject_cast<QToolButton*>(QApplication::focusWidget())->text(), text);
    }
    // Tab leaves the menu as a whole, where the arrows go from item to item.
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Tab);
    EXPECT_EQ(QApplication::focusWidget(), &field);
    menu.addGap();
    menu.addItem("Help");
    const QAction* about = menu.insertAfter("Help", "About", [] {});
    QToolButton* last = menu.findChildren<QToolButton*>().last();
    EXPECT_EQ(last->defaultAction(), about);
    for (const bool isSeen : {false, true}) {
        last->defaultAction()->setVisible(isSeen);
        EXPECT_NE(last->isHidden(), isSeen);
    }
}

TEST(SideMenu, who_chooses_from_a_list_by_keys_goes_on_where_he_was) {
    QWidget window;
    QLineEdit field(&window);
    TQORSmoothMenu menu(&window);
    int viewed = 0;
    QAction* history = menu.addItem("&History");
    menu.addSubItem(history, "Reopen", [] {})->setEnabled(false);
    menu.addSection(history, {});
    menu.addSubItem(history, "Add", [] {});
    menu.addSubItem(history, "View", [&] { ++viewed; })->setShortcut(QKeySequence("Ctrl+J"));
    QAction* older = menu.addSection(history, "Older");
    EXPECT_TRUE(history->menu()->actions().contains(older));
    // The section without a title must not have made a label, or that one would be found first.
    EXPECT_EQ(history->menu()->findChild<QLabel*>()->text(), "Older");
    window.show();
    window.activateWindow();
    QApplication::processEvents();
    for (const auto key : {Qt::Key_Return, Qt::Key_Space, Qt::Key_Right}) {
        // The field gets the focus before the button does, so that the menu has a place to return
        // to once an item has been chosen.
        field.setFocus();
        menu.findChild<QToolButton*>()->setFocus();
        // Runs while the list is open. The list begins with Add, since Reopen is disabled and a
        // section cannot be chosen, so one step down reaches View.
        QTimer::singleShot(0, [] {
            const auto list = [] { return qobject_cast<QMenu*>(QApplication::activePopupWidget()); };
            if (!QTest::qWaitFor([&] { return list() && list()->activeAction(); })) return;
            QTest::keyClick(list(), Qt::Key_Down);
            QTest::keyClick(list(), Qt::Key_Return);
        });
        QTest::keyClick(QApplication::focusWidget(), key);
        EXPECT_EQ(std::exchange(viewed, 0), 1);
        EXPECT_EQ(QApplication::focusWidget(), &field);
    }
    QTest::keyClick(&window, Qt::Key_J, Qt::ControlModifier);
    EXPECT_EQ(std::exchange(viewed, 0), 1) << "also while the list is closed";
    bool isOpen = false;
    QTimer look;
    // Looks every millisecond, as it is not known when the letter opens the list, and closes it so
    // that the test can go on.
    QObject::connect(&look, &QTimer::timeout, &look, [&] {
        if (QWidget* list = QApplication::activePopupWidget()) isOpen = list->close();
    });
    look.start(1);
    QTest::keyClick(&window, Qt::Key_H, Qt::AltModifier);
    EXPECT_TRUE(QTest::qWaitFor([&] { return isOpen; })) << "by its letter, too";
    look.stop();
    menu.addItem("Refresh", [&] { ++viewed; });
    QApplication::processEvents();
    menu.findChildren<QToolButton*>().last()->setFocus();
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
    EXPECT_EQ(viewed, 1);
    EXPECT_EQ(QApplication::focusWidget(), &field);
}

// F9 and Esc press the first of these that a window has.
TEST(SideMenu, knows_what_saves_and_what_closes) {
    TQORSmoothMenu menu;
    // Runs from the weakest caption to the strongest: each one added must take over at once from
    // all before it, so "Send" wins over "Send Email" and "Save" over the rest. A new caption has
    // to be put at its rank here. The closing captions below work the same way.
    for (const char* caption : {"Recast", "Send Email", "Send", "View", "Continue", "Submit", "Approve", "Build", "Add", "Update",
                                "Print Grid", "Next", "OK", "Apply", "Select", "Save"}) {
        const QAction* added = menu.addItem(caption);
        EXPECT_EQ(menu.SaveMenu(), added) << caption;
    }
    for (const char* caption : {"Reject", "Cancel", "Close"}) {
        const QAction* added = menu.addItem(caption);
        EXPECT_EQ(menu.CloseMenu(), added) << caption;
    }
}

// Who changes his mind presses another item once, not twice.
TEST(SideMenu, another_item_answers_while_a_list_is_open) {
    QWidget window;
    TQORSmoothMenu menu(&window);
    int refreshed = 0, added = 0;
    QAction* history = menu.addItem("History");
    menu.addSubItem(history, "Add", [&] { ++added; });
    menu.addItem("Refresh", [&] { ++refreshed; });
    window.resize(300, 300);
    window.show();
    window.activateWindow();
    QApplication::processEvents();
    // Holds History and Refresh. The entry inside the list has no button here, so Refresh is
    // number 1.
    const QList<QToolButton*> buttons = menu.findChildren<QToolButton*>();
    QTimer::singleShot(0, [&] {
        const QPoint at = buttons[1]->mapToGlobal(buttons[1]->rect().center());
        QWidget& list = *QApplication::activePopupWidget();
        // An open popup receives the mouse even outside its own area, so the press goes to the
        // list, with the place of the Refresh button as its position.
        QMouseEvent press(QEvent::MouseButtonPress, list.mapFromGlobal(at), at, Qt::LeftButton, Qt::LeftButton, Qt::NoModifier);
        QApplication::sendEvent(&list, &press);
        // Without this a list that stays open would keep the click below from returning.
        if (list.isVisible()) list.close();
    });
    QTest::mouseClick(buttons[0], Qt::LeftButton);
    EXPECT_TRUE(QTest::qWaitFor([&] { return refreshed == 1; }));
    EXPECT_EQ(added, 0);
}

TEST(SideMenu, a_row_goes_on_below_where_the_window_is_narrow) {
    QWidget window;
    auto* all = new QVBoxLayout(&window);
    // Declared after the window, which becomes its parent through the layout, so it is destroyed
    // first and the window does not try to delete an object on the stack.
    TQORSmoothMenu menu;
    all->addWidget(&menu);
    all->addStretch();
    for (const char* caption : {"New Temp Order", "New Career Order", "New Job Library Order", "Email Selected"}) menu.addItem(caption);
    menu.setRow(true);
    window.show();
    const QList<QToolButton*> buttons = menu.findChildren<QToolButton*>();
    // The wide case comes again at the end, to see that the row also returns to a single line.
    const struct { int width, lines; } cases[] = {{1000, 1}, {330, 2}, {1000, 1}};
    for (const auto& one : cases) {
        window.resize(one.width, 400);
        for (int i = 0; i < 3; ++i) QApplication::processEvents(); // the lines want their height first
        QSet<int> tops;
        for (const QToolButton* button : buttons) {
            tops.insert(button->y());
            // A button cut off because the menu did not grow for its second line would show less
            // than its whole area.
            EXPECT_EQ(button->visibleRegion().boundingRect(), button->rect()) << one.width << button->text().toStdString();
        }
        EXPECT_EQ(tops.size(), one.lines) << one.width;
    }
}

#include "controls/widgets/side_menu.h"

#include <QAction>
#include <QApplication>
#include <QLineEdit>
#include <QTest>
#include <QToolButton>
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

    EXPECT_EQ(menu.MenuItemByCaption("add new"), add);
    EXPECT_EQ(menu.MenuItemByCaption("print"), nullptr);
    EXPECT_EQ(menu.MenuItemByCaption("print", true), print);
    EXPECT_EQ(menu.SaveMenu()->text(), "Apply");

    QTest::keyClick(&window, Qt::Key_A, Qt::AltModifier);
    EXPECT_TRUE(QTest::qWaitFor([&] { return added == 1; })); // the button goes down first
    add->setText("&New");
    QTest::keyClick(&window, Qt::Key_N, Qt::AltModifier);
    EXPECT_TRUE(QTest::qWaitFor([&] { return added == 2; }));
    for (const auto key : {Qt::Key_Return, Qt::Key_Space}) QTest::keyClick(menu.findChild<QToolButton*>(), key);
    EXPECT_TRUE(QTest::qWaitFor([&] { return added == 4; }));

    QAction* copy = menu.insertAfter("New", "Copy", [] {});
    QApplication::processEvents();
    menu.findChild<QToolButton*>()->setFocus();
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Down);
    EXPECT_EQ(qobject_cast<QToolButton*>(QApplication::focusWidget())->defaultAction(), copy);
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Tab);
    EXPECT_EQ(QApplication::focusWidget(), &field);
}

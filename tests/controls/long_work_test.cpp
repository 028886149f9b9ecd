#include "controls/long_work.h"

#include <QApplication>
#include <QProgressBar>
#include <QPushButton>
#include <QTest>
#include <gtest/gtest.h>

// Short work shows nothing; longer work can be watched, and stopped between two steps.
TEST(LongWork, IsWatchedAndStopped) {
    const auto window = [] {
        for (QWidget* widget : QApplication::topLevelWidgets())
            if (widget->objectName() == "LongWork" && widget->isVisible()) return widget;
        return static_cast<QWidget*>(nullptr);
    };
    LongWork work("Sending mails", 500);
    EXPECT_TRUE(work.Step("Ann"));
    EXPECT_FALSE(window());
    int steps = 1;
    while (!window() && steps < 400) {
        QTest::qSleep(5);
        EXPECT_TRUE(work.Step("Bob")) << steps;
        ++steps;
    }
    ASSERT_TRUE(window());
    EXPECT_TRUE(work.Step("Bob")) << "who watches hasn't stopped it";
    ++steps;
    EXPECT_EQ(window()->findChild<QProgressBar*>()->value(), steps - 1);
    window()->findChild<QPushButton*>()->click();
    EXPECT_FALSE(work.Step("Carla"));
    EXPECT_EQ(work.Done(), steps - 1);
}

/*
 * Drives three helpers for slow work by hand: a status window with a gauge, a filler that waits
 * until its widget is seen, and a window that comes up when work takes long. Each expectation
 * builds on the state left by the steps before it, so their order matters. Only the last test lets
 * real time pass, polling until the window appears.
 */
#include "controls/long_work.h"
#include "controls/widgets/log_status.h"
#include "controls/widgets/when_seen.h"

#include <QApplication>
#include <QLabel>
#include <QProgressBar>
#include <QPushButton>
#include <QTest>
#include <gtest/gtest.h>

TEST(LogStatus, SaysHowFarTheWorkIs) {
    Tfrmlogstatus status;
    status.show();
    const QProgressBar& gauge = *status.findChild<QProgressBar*>();
    status.SetStatus("Reading screens");
    EXPECT_EQ(status.findChildren<QLabel*>().last()->text(), "Reading screens");
    EXPECT_FALSE(gauge.isVisible());
    // The gauge counts in thousandths: 2 of 8 shows 250, 9 of 8 stops at 1000, and a total of 0
    // shows 0.
    for (const auto& [most, done, shown] : {std::tuple{8.0, 2.0, 250}, {8.0, 9.0, 1000}, {0.0, 0.0, 0}}) {
        status.InitializeGauge(most);
        EXPECT_EQ(gauge.value(), 0);
        status.SetProgress(done);
        EXPECT_EQ(gauge.value(), shown) << done;
    }
    EXPECT_TRUE(gauge.isVisible());
}

TEST(WhenSeen, IsFilledOnceForAllChanges) {
    QWidget list;
    int filled = 0;
    WhenSeen content(list, [&] { ++filled; });
    // The number is the total of fillings after the step, not what the step adds. Two refreshes
    // while hidden leave it at 1, and the next show makes one filling of them, 2. Now adds nothing
    // when nothing is due, but fills a hidden list that is due, 3, after which showing it adds no
    // more.
    const std::pair<std::function<void()>, int> steps[] = {{[&] { list.show(); }, 0},
                                                           {[&] { content.Refresh(); }, 1},
                                                           {[&] { list.hide(), content.Refresh(), content.Refresh(); }, 1},
                                                           {[&] { list.show(); }, 2},
                                                           {[&] { list.hide(), list.show(), content.Now(); }, 2},
                                                           {[&] { list.hide(), content.Refresh(), content.Now(); }, 3},
                                                           {[&] { list.show(); }, 3}};
    for (const auto& [step, times] : steps) {
        step();
        EXPECT_EQ(filled, times);
    }
}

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
    // At most 399 rounds of 5 ms, about two seconds, so a window that never comes ends in the
    // ASSERT below and not in an endless loop.
    while (!window() && steps < 400) {
        QTest::qSleep(5);
        EXPECT_TRUE(work.Step("Bob")) << steps;
        ++steps;
    }
    ASSERT_TRUE(window());
    // Step announces work that is yet to be done, so the gauge stands one behind the calls: ten
    // calls, nine done.
    EXPECT_EQ(window()->findChild<QProgressBar*>()->value(), steps - 1);
    EXPECT_TRUE(work.Step("Bob")) << "who watches hasn't stopped it";
    ++steps;
    EXPECT_EQ(window()->findChild<QProgressBar*>()->value(), steps - 1);
    QStringList told;
    for (const QLabel* label : window()->findChildren<QLabel*>()) told += label->text();
    EXPECT_TRUE(told.join('|').contains("Bob")) << told.join('|').toStdString();
    EXPECT_EQ(window()->windowTitle(), "Sending mails");
    // The click only changes the text; the work learns of it from the next Step, which returns
    // false.
    window()->findChild<QPushButton*>()->click();
    EXPECT_EQ(window()->findChild<QLabel*>()->text(), "Stopping ...");
    EXPECT_FALSE(work.Step("Carla"));
    // The refused call doesn't raise the count.
    EXPECT_EQ(work.Done(), steps - 1);
}

#include "database/waiting.h"

#include <QApplication>
#include <QElapsedTimer>
#include <QLineEdit>
#include <QPushButton>
#include <QTest>
#include <QTimer>
#include <QVBoxLayout>
#include <atomic>
#include <gtest/gtest.h>

using namespace std::chrono_literals;

namespace {
struct CountingWindow : QWidget {
    int paints = 0;
    void paintEvent(QPaintEvent*) override { ++paints; }
};
} // namespace

// A statement of ten seconds: the window repaints, what is typed waits, timers start nothing, and Cancel ends it
// soon.
TEST(Waiting, TheWindowStaysAliveAndCancelEndsTheWork) {
    CountingWindow window;
    QLineEdit edit(&window);
    QPushButton save(QStringLiteral("Save"), &window);
    QVBoxLayout layout(&window);
    layout.addWidget(&edit);
    layout.addWidget(&save);
    window.resize(500, 300);
    window.show();
    window.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&window));

    int saves = 0, ticks = 0, paintsBefore = 0, paintsDuring = 0;
    QString typedDuring = QStringLiteral("nothing looked");
    bool sawCancel = false;
    QObject::connect(&save, &QPushButton::clicked, [&] { ++saves; });
    QTimer timer;
    QObject::connect(&timer, &QTimer::timeout, [&] { ++ticks; });
    timer.start(10);

    auto click = [&](QWidget& button) { // by the window system, as a person does
        QTest::mouseClick(window.windowHandle(), Qt::LeftButton, {}, button.mapTo(&window, button.rect().center()));
    };
    std::thread person([&] {
        auto act = [](auto&& action) {
            QMetaObject::invokeMethod(qApp, std::forward<decltype(action)>(action), Qt::BlockingQueuedConnection);
        };
        std::this_thread::sleep_for(300ms);
        act([&] { paintsBefore = window.paints, window.update(); });
        std::this_thread::sleep_for(1000ms);
        act([&] {
            paintsDuring = window.paints - paintsBefore;
            click(save);
            for (char letter : {'a', 'b'}) QTest::keyClick(window.windowHandle(), letter);
            typedDuring = edit.text();
            if (qEnvironmentVariableIsSet("SHOTS"))
                window.grab().save(qEnvironmentVariable("SHOTS") + "/working.png");
            if (auto* cancel = window.findChild<QPushButton*>(QStringLiteral("cancelWork"))) {
                sawCancel = true;
                click(*cancel);
            }
        });
    });

    Worker worker;
    std::atomic<bool> stop = false;
    QElapsedTimer clock;
    clock.start();
    const bool finished = worker.run(
        [&] {
            for (int i = 0; i < 1000 && !stop; ++i) std::this_thread::sleep_for(10ms);
        },
        [&] { stop = true; });
    const qint64 took = clock.elapsed();
    person.join();

    EXPECT_FALSE(finished);
    EXPECT_TRUE(sawCancel);
    EXPECT_LT(took, 2300);
    EXPECT_GE(paintsDuring, 1);
    EXPECT_EQ(typedDuring, QString());
    EXPECT_EQ(saves, 0);
    EXPECT_EQ(ticks, 0);
    QTest::qWait(50);
    EXPECT_EQ(edit.text(), QStringLiteral("ab")) << "what was typed meanwhile arrives afterwards";
    EXPECT_GT(ticks, 0);
    EXPECT_FALSE(window.findChild<QPushButton*>(QStringLiteral("cancelWork")));
}

TEST(Waiting, WorkOfAHandlerThatRanMeanwhileComesAfterwards) {
    Worker worker;
    QStringList order;
    std::thread other([&] {
        std::this_thread::sleep_for(150ms);
        QMetaObject::invokeMethod(
            qApp, [&] { worker.run([&] { order.append(QStringLiteral("second")); }, [] {}); },
            Qt::BlockingQueuedConnection);
    });
    worker.run(
        [&] {
            std::this_thread::sleep_for(400ms);
            order.append(QStringLiteral("first"));
        },
        [] {});
    other.join();
    EXPECT_EQ(order, (QStringList{QStringLiteral("first"), QStringLiteral("second")}));
}

/*
 * Checks that windows stay alive while a Worker is busy, and that input arriving meanwhile is held
 * back, delivered later or dropped as the case demands. Worker::run takes the work and a function
 * that ends it, keeps handling events while the work runs on another thread, and returns how it
 * ended. The test's own thread is held inside run, so the tests act through queued calls or a
 * second thread. Widgets are touched on the GUI thread, and atomics carry the state between
 * threads.
 */
#include "core/afterwards.h"
#include "database/during_work.h"
#include "database/waiting.h"
#include "database/working_panel.h"

#include <QApplication>
#include <QDialog>
#include <QLineEdit>
#include <QPushButton>
#include <QShortcut>
#include <QTest>
#include <QTimer>
#include <QVBoxLayout>
#include <atomic>
#include <gtest/gtest.h>

using namespace std::chrono_literals;

namespace {
// Counting paint events is how the test sees that the window is really redrawn during the work.
struct CountingWindow : QWidget {
    int paints = 0;
    void paintEvent(QPaintEvent*) override { ++paints; }
};
} // namespace

// A statement of a minute: the window repaints, what is typed waits, timers start nothing, and Cancel ends it
// soon.
TEST(Waiting, TheWindowStaysAliveAndCancelEndsTheWork) {
    CountingWindow window;
    QLineEdit edit(&window), next(&window);
    QPushButton save("Save", &window);
    QVBoxLayout layout(&window);
    layout.addWidget(&edit);
    layout.addWidget(&next);
    layout.addWidget(&save);
    window.resize(500, 300);
    window.show();
    window.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&window));

    int saves = 0, ticks = 0, paintsBefore = 0;
    // Starts with a text that can't pass the later check for an empty one, so the test fails if
    // nobody looked.
    QString typedDuring = "nothing looked";
    bool sawCancel = false;
    std::atomic<bool> over = false, gone = false;
    QObject::connect(&save, &QPushButton::clicked, [&] { ++saves; });
    QTimer timer;
    QObject::connect(&timer, &QTimer::timeout, [&] { ++ticks; });
    timer.start(10);
    bool laterCame = false;
    // ++ticks is never zero here, so laterCame becomes true. Sharing the counter with the timer
    // lets a single check for 0 show that neither ran too early.
    afterwards(&window, [&] { laterCame = ++ticks; });

    auto click = [&](QWidget& button) { // by the window system, as a person does
        QTest::mouseClick(window.windowHandle(), Qt::LeftButton, {}, button.mapTo(&window, button.rect().center()));
    };
    std::thread person([&] {
        // Runs the action on the GUI thread and returns when it is done, so actions may refer to
        // locals of the caller. It blocks for good if that thread stops handling events.
        auto act = [](auto&& action) {
            QMetaObject::invokeMethod(qApp, std::forward<decltype(action)>(action), Qt::BlockingQueuedConnection);
        };
        // Asks every 10 ms and gives up once over is set, so that a condition that never comes
        // true doesn't keep the thread alive.
        const auto until = [&](auto&& happened) {
            for (bool so = false; !so && !over; std::this_thread::sleep_for(10ms)) act([&] { so = happened(); });
        };
        until([&] { return WorkingPanel::current() != nullptr; });
        // The count is taken after the panel has appeared and before update, so a higher one
        // proves a repaint during the work.
        act([&] { paintsBefore = window.paints, window.update(); });
        until([&] { return window.paints > paintsBefore; });
        until([&] { return window.findChild<QPushButton*>("cancelWork") != nullptr; });
        // All of this happens in one turn on the GUI thread. The fields are read right after the
        // typing and before Cancel, when they must still be empty.
        act([&] {
            click(save);
            for (char letter : {'a', 'b'}) QTest::keyClick(window.windowHandle(), letter);
            click(next);
            QTest::keyClick(window.windowHandle(), 'c');
            typedDuring = edit.text() + next.text();
            if (qEnvironmentVariableIsSet("SHOTS")) window.grab().save(qEnvironmentVariable("SHOTS") + "/working.png");
            if (auto* cancel = window.findChild<QPushButton*>("cancelWork")) {
                sawCancel = true;
                click(*cancel);
            }
        });
        gone = true;
    });

    Worker worker;
    std::atomic<bool> stop = false;
    const auto work = [&] {
        // Left alone, the work lasts 6000 times 10 ms, a minute. With stop set it ends within
        // about 10 ms and returns false, which run reports as Cancelled.
        for (int i = 0; i < 6000 && !stop; ++i) std::this_thread::sleep_for(10ms);
        return !stop;
    };
    const Worker::End end = worker.run({work, [&] { stop = true; }});
    // Has to be read before events are handled again, because the overdue timer would tick at
    // once.
    const int ticksDuring = ticks;
    // The other thread may still be blocked in act, waiting for this one. Joining right away could
    // leave both waiting, so events are handled until gone is set.
    for (over = true; !gone;) QApplication::processEvents();
    person.join();

    EXPECT_EQ(end, Worker::End::Cancelled);
    EXPECT_TRUE(sawCancel);
    EXPECT_EQ(typedDuring, QString());
    EXPECT_EQ(saves, 0);
    EXPECT_EQ(ticksDuring, 0);
    // What was held back comes in its old order: a and b go to edit, the click moves the focus,
    // and c lands in next. More than one tick means that the timer came as well as the call made
    // through afterwards.
    EXPECT_TRUE(QTest::qWaitFor([&] { return ticks > 1 && laterCame && edit.text() == u"ab" && next.text() == u"c"; }))
        << "what was typed and was due meanwhile comes afterwards";
    EXPECT_FALSE(window.findChild<QPushButton*>("cancelWork") || QApplication::overrideCursor());
}

// The pages that are there already are read while the others are made.
TEST(Waiting, WhatBelongsToTheWorkCanBeUsedAndEscapeEndsIt) {
    QWidget window;
    QPushButton next("Next Page", &window), save("Save", &window);
    save.move(0, 50);
    window.resize(500, 300);
    window.show();
    window.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&window));
    // Exempts this one button from the hold on input; Save, which gets the same click, shows the
    // difference.
    allowDuringWork(&next);
    QStringList pressed;
    for (QPushButton* button : {&next, &save})
        QObject::connect(button, &QPushButton::clicked, [&pressed, button] { pressed += button->text(); });
    std::atomic<bool> acted = false, stop = false;
    std::thread person([&] {
        while (!acted) {
            const auto act = [&] {
                // Too early, as the panel has no Cancel button yet. The thread tries again 10 ms
                // later.
                if (!window.findChild<QPushButton*>("cancelWork")) return;
                for (QPushButton* button : {&save, &next})
                    QTest::mouseClick(window.windowHandle(), Qt::LeftButton, {}, button->geometry().center());
                QTest::keyClick(window.windowHandle(), Qt::Key_Escape);
                acted = true;
            };
            QMetaObject::invokeMethod(qApp, act, Qt::BlockingQueuedConnection);
            std::this_thread::sleep_for(10ms);
        }
    });
    // The work has no end of its own, so run returns only if Escape calls the function that sets
    // stop.
    const auto work = [&] {
        while (!stop) std::this_thread::sleep_for(10ms);
        return false;
    };
    EXPECT_EQ(Worker().run({work, [&] { stop = true; }}), Worker::End::Cancelled);
    person.join();
    QApplication::processEvents();
    // Checked after events have been handled once more: the click on Save is dropped, not merely
    // delayed.
    EXPECT_EQ(pressed, QStringList("Next Page"));
}

// Else nobody could go on.
TEST(Waiting, AMessageDuringTheWorkIsAnswered) {
    // The panel alone holds back input for as long as it exists; no Worker is needed for this.
    const WorkingPanel working([] {});
    QDialog message;
    QPushButton ok("OK", &message);
    QObject::connect(&ok, &QPushButton::clicked, &message, &QDialog::accept);
    // Queued, so that it runs inside exec, when the dialog is shown and has a window handle. If
    // the click were swallowed, reject would end exec with another result instead of leaving the
    // test hanging.
    QMetaObject::invokeMethod(
        &message,
        [&] {
            QTest::mouseClick(message.windowHandle(), Qt::LeftButton, {}, ok.geometry().center());
            if (message.isVisible()) message.reject();
        },
        Qt::QueuedConnection);
    EXPECT_EQ(message.exec(), QDialog::Accepted);
}

// It would end in the message, though it says that what was typed is still there.
TEST(Waiting, WhatWasTypedComesBehindTheMessageThatTheWorkHasFailed) {
    QLineEdit edit;
    int commands = 0;
    const QShortcut refresh(Qt::Key_F5, &edit, [&] { ++commands; });
    edit.show();
    edit.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&edit));
    // Typed text comes back only where the field was empty. The standing 12 is selected, so a late
    // key would replace it.
    for (const QString standing : {"", "12"}) {
        edit.setText(standing);
        edit.selectAll();
        std::atomic<bool> typed = false;
        QMetaObject::invokeMethod(
            qApp,
            [&] {
                // Left puts the cursor between a and b, and the space goes there, which gives "a
                // b". This shows that keys without text keep their place in the order. F5 would
                // run the shortcut and must be dropped.
                for (const Qt::Key key : {Qt::Key_A, Qt::Key_B, Qt::Key_Left, Qt::Key_Space, Qt::Key_Escape, Qt::Key_F5})
                    QTest::keyClick(edit.windowHandle(), key);
                typed = true;
            },
            Qt::QueuedConnection);
        const auto work = [&] {
            while (!typed) std::this_thread::sleep_for(10ms);
            return false;
        };
        // The work returns false although nobody cancelled, so it counts as failed.
        Worker().run({work, [] {}});
        // Two messages in a row: the typed text must not slip in between them either.
        for (const char* text : {"not saved", "nor anything else"}) {
            QDialog message;
            // The nested timers leave the dialog open for a further turn of events, in which text
            // delivered too early would arrive, before it closes.
            QTimer::singleShot(0, &message, [&] { QTimer::singleShot(0, &message, &QDialog::accept); });
            message.exec();
            EXPECT_EQ(edit.text(), standing) << text;
        }
        for (int turn = 0; turn < 3; ++turn) QApplication::processEvents();
        EXPECT_EQ(edit.text(), standing.isEmpty() ? "a b" : "12") << "it may have been meant for the next record";
        EXPECT_EQ(commands, 0) << "he has seen the message since";
    }
}

// As long as nothing tells him that he has to wait.
TEST(Waiting, ACommandDuringShortWorkComesAfterwards) {
    QLineEdit edit;
    int saves = 0;
    const QShortcut save(Qt::Key_F9, &edit, [&] { ++saves; });
    edit.show();
    edit.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&edit));
    std::atomic<bool> pressed = false;
    QMetaObject::invokeMethod(
        qApp,
        [&] {
            QTest::keyClick(edit.windowHandle(), Qt::Key_F9);
            EXPECT_EQ(saves, 0);
            pressed = true;
        },
        Qt::QueuedConnection);
    const auto work = [&] {
        while (!pressed) std::this_thread::sleep_for(10ms);
        return true;
    };
    // The work succeeds here and no message comes between, so the held F9 is carried out, exactly
    // once.
    Worker().run({work, [] {}});
    QApplication::processEvents();
    EXPECT_EQ(saves, 1);
}

// What somebody does there would meet a window that still waits for its data.
TEST(Waiting, AWindowHearsOfNothingMeanwhile) {
    struct : QWidget {
        QList<QEvent::Type> heard;
        bool event(QEvent* event) override { return heard += event->type(), QWidget::event(event); }
    } window;
    window.show();
    const std::unique_ptr<QEvent> events[] = {std::make_unique<QWheelEvent>(QPointF(), QPointF(), QPoint(), QPoint(0, 120), Qt::NoButton,
                                                                            Qt::NoModifier, Qt::NoScrollPhase, false),
                                              std::make_unique<QContextMenuEvent>(QContextMenuEvent::Mouse, QPoint()),
                                              std::make_unique<QShortcutEvent>(Qt::Key_F9, 1), std::make_unique<QCloseEvent>()};
    // The panel has to exist before heard is cleared, or events caused by its appearance would be
    // counted.
    const WorkingPanel working([] {});
    window.heard.clear();
    for (const auto& event : events) {
        QSpontaneKeyEvent::setSpontaneous(event.get()); // as the desktop sends it
        // Sending through the application lets its event filters see the event; calling the window
        // directly would bypass them.
        qApp->notify(&window, event.get());
    }
    EXPECT_EQ(window.heard, QList<QEvent::Type>());
    // Events start out accepted, so this shows that the close was actively refused, not just
    // withheld.
    EXPECT_FALSE(events[3]->isAccepted()) << "it stays open";
}

TEST(Waiting, WorkOfAHandlerThatRanMeanwhileComesAfterwards) {
    Worker worker;
    QStringList order;
    std::atomic<bool> asked = false;
    QMetaObject::invokeMethod(
        qApp,
        [&] {
            asked = true;
            worker.run({[&] { return order.append("second"), true; }, [] {}});
        },
        Qt::QueuedConnection);
    const auto work = [&] {
        while (!asked) std::this_thread::sleep_for(10ms);
        // Gives the inner run, called from the handler on the same worker, time to begin. If it
        // didn't wait for its turn, "second" would be first in the list. The list has no lock and
        // relies on the two works never overlapping.
        std::this_thread::sleep_for(50ms);
        order.append("first");
        return true;
    };
    worker.run({work, [] {}});
    EXPECT_EQ(order, (QStringList{"first", "second"}));
}

#pragma once

#include "controls/house_style.h"
#include "core/handler.h"
#include "screens/openers.h"

#include <QApplication>
#include <QDialog>
#include <QTest>
#include <QTimer>
#include <gtest/gtest.h>

// What a window shows only once its events are handled. Qt's own QTRY_ words would fail without failing the test.
#define EXPECT_SOON(condition) EXPECT_TRUE(QTest::qWaitFor([&] { return bool(condition); }))
#define EXPECT_EQ_SOON(value, expected) EXPECT_EQ((void(QTest::qWaitFor([&] { return (value) == (expected); })), (value)), expected)

// Works in the modal window that the code under test opens next; it has to close it as the user would.
//
//     const InNextDialog pick([](QDialog& list) { QTest::keyClick(&list, Qt::Key_F9); });
//     LookupTitle(title);
class InNextDialog {
public:
    explicit InNextDialog(std::function<void(QDialog&)> work) : before_(QApplication::activeModalWidget()) {
        QObject::connect(&look_, &QTimer::timeout, &look_, [this, work = std::move(work)] {
            auto* dialog = qobject_cast<QDialog*>(QApplication::activeModalWidget());
            if (!dialog || dialog == before_) return;
            look_.stop();
            dialog->activateWindow();
            EXPECT_SOON(dialog->isActiveWindow()); // not that of the window below it
            runHandler([&] { work(*dialog); });
            if (!dialog->isVisible()) return;
            ADD_FAILURE() << "Still open: " << dialog->windowTitle().toStdString();
            dialog->done(QDialog::Rejected);
        });
        look_.start(5);
    }
    ~InNextDialog() {
        if (look_.isActive()) ADD_FAILURE() << "No window was opened.";
    }

    void Forget() { look_.stop(); } // none opens, and the user knows why

private:
    QWidget* before_;
    QTimer look_;
};

// Puts away what opens by itself.
struct DialogsAside : QTimer {
    DialogsAside() {
        connect(this, &QTimer::timeout, this, [] {
            if (auto* dialog = qobject_cast<QDialog*>(QApplication::activeModalWidget())) dialog->done(QDialog::Rejected);
        });
        start(1);
    }
};

// Notes what the code under test opens, in place of the screens themselves.
class Opened : public QList<Opening> {
public:
    explicit Opened(const QStringList& screens) : screens_(screens) {
        for (const QString& screen : screens) RegisterOpener(screen, [this](const Opening& opening) { append(opening); });
    }
    ~Opened() {
        for (const QString& screen : screens_) RegisterOpener(screen, {});
    }

private:
    QStringList screens_;
};

// With SHOTS=<folder> in the environment, a picture of the window in the look of the house.
inline void shoot(QWidget& window, const char* name) {
    if (!qEnvironmentVariableIsSet("SHOTS")) return;
    applyHouseStyle(*qApp);
    QTest::qWait(60);
    window.grab().save(qEnvironmentVariable("SHOTS") + '/' + QLatin1String(name) + ".png");
}

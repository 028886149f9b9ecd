/*
 * Checks which window counts as the one in front and that typed keys reach it, or are dropped when
 * they were meant for something that has gone. The keys are made by hand with time stamps and sent
 * to a window as the desktop would do, often to the wrong one on purpose. Most tests work on any
 * platform of Qt; two need a real X desktop and start this program again under a virtual one if
 * there is none. What the desktop reports is partly made by hand as well, as xcb events or window
 * properties.
 */
#include "platform/desktop.h"
#include "platform/typing.h"
#include "platform/window_in_front.h"

#include <QAbstractEventDispatcher>
#include <QAbstractItemView>
#include <QApplication>
#include <QComboBox>
#include <QDialog>
#include <QElapsedTimer>
#include <QKeyEvent>
#include <QLineEdit>
#include <QListWidget>
#include <QProcess>
#include <QPushButton>
#include <QTest>
#include <gtest/gtest.h>
#include <xcb/xcb.h>

namespace {

// Keys carry the time at which they were pressed, so nobody has to wait. One that comes too soon does so on a busy machine, too.
class Typing {
public:
    void Press(QWidget& at, int key, const QString& text, int after = 20, bool isTooSoon = false) {
        // The stamp is the real time plus all pauses asked for so far. Normally the real time is
        // read anew, so the distance is at least "after". For a key that must come too soon it
        // stands still: behind 500 + 1020, the next one at 20 ms gets 1540, even if the machine
        // took 300 ms in between.
        if (!isTooSoon) now_ = clock().elapsed();
        skipped_ += after;
        // Qt asks with ShortcutOverride before it sends the key itself, and some things happen
        // already then, such as the closing of a list.
        for (const QEvent::Type type : {QEvent::ShortcutOverride, QEvent::KeyPress}) {
            QKeyEvent event(type, key, Qt::NoModifier, text);
            event.setTimestamp(quint64(now_ + skipped_));
            // Goes to the native window and not to the field, so that the key takes the whole way
            // on which it can be held back or led elsewhere. The widget's window must therefore
            // have been shown before.
            QApplication::sendEvent(at.windowHandle(), &event);
        }
    }
    void Type(QWidget& at, const QString& text) {
        // Qt's codes for letters are those of the capitals, while the text keeps the letter as
        // typed.
        for (const QChar letter : text) Press(at, letter.toUpper().unicode(), letter);
    }
    // Qt gives it to the field at once, before keys that were pressed earlier.
    void Compose(QWidget& field, const QString& letter, int after) {
        // An input method event carries no time. This key event, handed to the filters beforehand,
        // tells when the letter was pressed.
        xcb_key_press_event_t last{};
        last.response_type = XCB_KEY_PRESS;
        // "after" isn't added to skipped_, so keys sent later can carry an earlier time than this
        // letter.
        last.time = xcb_timestamp_t(now_ + skipped_ + after);
        EXPECT_FALSE(QAbstractEventDispatcher::instance()->filterNativeEvent("xcb_generic_event_t", &last, nullptr)) << "Qt reads it, too";
        QInputMethodEvent event;
        event.setCommitString(letter);
        QApplication::sendEvent(&field, &event);
    }

private:
    // Started at the first use and shared by all tests of the run.
    static const QElapsedTimer& clock() {
        static const QElapsedTimer since = [] {
            QElapsedTimer timer;
            timer.start();
            return timer;
        }();
        return since;
    }
    // Shared as well, so the time doesn't go back from one test to the next. Keys of a new test
    // would otherwise seem older than those already seen.
    inline static qint64 skipped_ = 1000, now_ = 0;
};

struct Window : QDialog {
    explicit Window(QWidget* parent = nullptr) : QDialog(parent) { field.setFocus(); }
    QLineEdit field{this};
};

constexpr int later = 1'000'000;

// Elsewhere the test runs once more, on a real desktop.
bool isOnDesktop() {
    // Also ends the recursion: the second run has xcb as its platform and gets no further than
    // this.
    if (QGuiApplication::platformName() == "xcb") return true;
    const auto& test = *testing::UnitTest::GetInstance()->current_test_info();
    QProcess desk;
    desk.setProcessChannelMode(QProcess::MergedChannels);
    // Runs the present test alone. The caller gets false and returns, and the exit code and output
    // of the other run stand for its result.
    desk.start("xvfb-run", {"-a", "env", "QT_QPA_PLATFORM=xcb", QCoreApplication::applicationFilePath(),
                            QString("--gtest_filter=%1.%2").arg(test.test_suite_name(), test.name())});
    EXPECT_TRUE(desk.waitForFinished());
    EXPECT_EQ(desk.exitCode(), 0) << desk.readAll().toStdString();
    return false;
}

} // namespace

// The desktop is slow: it goes on handing all keys to the window that it has activated first.
TEST(WindowInFront, gets_what_is_typed) {
    Typing keys;
    Window list, record, reminder;
    list.show();
    list.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&list));
    record.show();
    // Was opened last, but isn't meant to take the keyboard, so the record stays in front.
    reminder.setAttribute(Qt::WA_ShowWithoutActivating);
    reminder.show();
    EXPECT_EQ(windowInFront(), &record);
    // Sent to the list, which the slow desktop still takes for the active window, and expected in
    // the record.
    keys.Type(list, "ann");
    EXPECT_EQ(record.field.text(), "ann");

    QDialog question(windowInFront());
    question.setModal(true);
    question.show();
    // The question blocks the list for now. The wish is remembered and counts as soon as the
    // question has gone.
    list.raise(); // can't be used now
    EXPECT_EQ(windowInFront(), &question);
    question.hide();
    EXPECT_EQ(windowInFront(), &list) << "it was brought forward meanwhile";
    list.hide();
    EXPECT_EQ(windowInFront(), &record);
    keys.Type(list, "e");
    EXPECT_EQ(record.field.text(), "anne");
    QApplication::setActiveWindow(nullptr); // the desktop hasn't said yet whose keys these are
    keys.Type(record, "tte");
    EXPECT_TRUE(record.field.hasFocus()) << "a file dialog wouldn't take the path that was typed";
}

TEST(WindowInFront, gets_a_composed_letter_between_those_that_wait) {
    Typing keys;
    Window window;
    window.show();
    keys.Press(window, Qt::Key_C, "c");
    // Pressed 50 ms behind the "c", whereas "a" and "f" come 20 and 40 ms behind it. The letter
    // has to wait until the "s" at 60 ms shows that nothing older is to come.
    keys.Compose(window.field, "é", 50);
    QWidget hint(&window);
    hint.show(); // no dialog, which would take what was typed for another window
    keys.Press(window, Qt::Key_A, "a", 20, true);
    keys.Press(window, Qt::Key_F, "f", 20, true);
    EXPECT_EQ(window.field.text(), "caf");
    keys.Press(window, Qt::Key_S, "s", 20, true);
    EXPECT_EQ(window.field.text(), "cafés");
    window.field.setReadOnly(true);
    // The field can't be changed by now, so a letter that waits for it must be dropped and not
    // forced in.
    keys.Compose(window.field, "é", 20);
    keys.Press(window, Qt::Key_S, "s", 40, true);
    EXPECT_EQ(window.field.text(), "cafés");
}

// The desktop tells of each window that it was asked to activate, some time later.
TEST(WindowInFront, is_the_one_that_was_brought_forward_last) {
    Window list, record;
    list.show();
    record.show();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&record));
    list.raise();
    record.raise();
    // Lets the late reports of both activations come in. The one about the list must not undo that
    // the record was raised after it.
    QCoreApplication::processEvents();
    EXPECT_EQ(windowInFront(), &record);
    list.activateWindow(); // as somebody does who chooses it in the task bar
    EXPECT_TRUE(QTest::qWaitFor([&] { return windowInFront() == &list; }));
}

// On a real desktop, where no window becomes active by itself.
TEST(WindowInFront, gets_the_keyboard_of_the_desktop) {
    if (!isOnDesktop()) return;
    Window list, record;
    list.show();
    record.show();
    EXPECT_TRUE(QTest::qWaitForWindowActive(&record));
    // With the record gone, no window has the keyboard on such a desktop unless the program gives
    // it to the list itself.
    record.hide();
    EXPECT_TRUE(QTest::qWaitForWindowActive(&list));
}

// The desktop names the window of another program a while longer than that is there.
TEST(WindowInFront, waits_only_for_a_program_that_is_still_there) {
    if (!isOnDesktop()) return;
    xcb_connection_t* desktop = qApp->nativeInterface<QNativeInterface::QX11Application>()->connection();
    const xcb_window_t root = xcb_setup_roots_iterator(xcb_get_setup(desktop)).data->root, other = xcb_generate_id(desktop);
    const auto atom = [desktop](const QByteArray& name) {
        auto* found = xcb_intern_atom_reply(desktop, xcb_intern_atom(desktop, false, name.size(), name.data()), nullptr);
        const xcb_atom_t known = found->atom;
        // The reply belongs to the caller and was allocated with malloc, hence free.
        std::free(found);
        return known;
    };
    const auto tell = [&](xcb_window_t window, const char* name, quint32 value) {
        xcb_change_property(desktop, XCB_PROP_MODE_REPLACE, window, atom(name), XCB_ATOM_CARDINAL, 32, 1, &value);
    };
    // A bare window made past Qt, so the program doesn't know it as its own.
    xcb_create_window(desktop, XCB_COPY_FROM_PARENT, other, root, 0, 0, 9, 9, 0, XCB_WINDOW_CLASS_INPUT_OUTPUT, XCB_COPY_FROM_PARENT, 0,
                      nullptr);
    xcb_map_window(desktop, other);
    xcb_set_input_focus(desktop, XCB_INPUT_FOCUS_PARENT, other, XCB_CURRENT_TIME);
    // Process 1 is there on a running Linux system and isn't this one, so the window seems to
    // belong to another program.
    tell(other, "_NET_WM_PID", 1);
    tell(other, "WM_STATE", 1);
    tell(root, "_NET_ACTIVE_WINDOW", other);
    EXPECT_TRUE(othersAreActive());
    // The root window goes on naming it as active. The missing state alone must be enough to see
    // that nobody is there any more.
    xcb_delete_property(desktop, other, atom("WM_STATE"));
    EXPECT_FALSE(othersAreActive());
}

// Minimising a record takes its question along. All other windows wait for the answer, so they would seem dead.
TEST(WindowInFront, is_again_the_minimised_dialog_that_others_wait_for) {
    Window list, record, question(&record);
    list.show();
    record.show();
    question.setModal(true);
    question.show();
    question.showMinimized();
    record.showMinimized();
    // The question is minimised and the list is blocked by it, so no window can take keys.
    EXPECT_EQ(windowInFront(), nullptr);
    // Made by hand: the report that the keyboard has come to the list, as when the user clicks
    // there.
    xcb_focus_in_event_t isAtList{};
    isAtList.response_type = XCB_FOCUS_IN;
    QAbstractEventDispatcher::instance()->filterNativeEvent("xcb_generic_event_t", &isAtList, nullptr);
    EXPECT_TRUE(QTest::qWaitFor([&] { return windowInFront() == &question; }));
    // The record is the question's parent and has to come back with it.
    EXPECT_FALSE(record.isMinimized());
}

// Its caller hasn't got the result yet, so the field that the rest is meant for doesn't have the focus.
TEST(WindowInFront, gets_nothing_that_was_typed_behind_a_dialog_until_a_pause) {
    Typing keys;
    Window window;
    window.show();
    Window dialog(&window);
    dialog.setModal(true);
    dialog.show();
    keys.Type(dialog, "x");
    QWidget names(nullptr, Qt::Popup); // that a file dialog offers
    names.show();
    dialog.hide();
    // The popup has no parent, so hiding the dialog doesn't close it by itself.
    EXPECT_FALSE(names.isVisible()) << "it would take keys";
    keys.Press(dialog, Qt::Key_Tab, "\t");
    // These follow the Tab at 20 ms each, without a pause, so they still belong to what was typed
    // at the dialog.
    keys.Type(window, "lost");
    EXPECT_EQ(window.field.text(), "");
    // The long pause shows that the user has seen the window, and from here on keys count again.
    keys.Press(window, Qt::Key_A, "a", later);
    EXPECT_EQ(window.field.text(), "a");
}

// Qt closes it before the key itself comes.
TEST(WindowInFront, gets_no_key_that_closes_a_list) {
    Typing keys;
    Window window;
    QComboBox choice(&window);
    choice.addItems({"Active", "Closed"});
    window.show();
    int returns = 0;
    QObject::connect(&window.field, &QLineEdit::returnPressed, [&] { ++returns; });
    for (const int key : {Qt::Key_Escape, Qt::Key_Return}) {
        window.field.setFocus();
        choice.showPopup();
        // Sent to the list's own window. It closes at the first of the two events, and the second
        // must not reach the dialog: Escape would close that, and Return would be counted.
        keys.Press(*choice.view()->window(), key, {});
        EXPECT_FALSE(choice.view()->isVisible());
        EXPECT_TRUE(window.isVisible());
        EXPECT_EQ(returns, 0);
    }
    // The counter-check: without an open list the same key does close the dialog.
    keys.Press(window, Qt::Key_Escape, {});
    EXPECT_FALSE(window.isVisible());
}

TEST(WindowInFront, is_no_message_that_nobody_can_have_read) {
    Typing keys;
    Window window;
    QPushButton button(&window);
    QListWidget list(&window);
    window.show();
    struct Key {
        int key;
        const char* text;
        int after = 20;
        QWidget* at = nullptr; // in place of the field
    };
    // These come after a long pause and set the scene before the message; the two below follow
    // within 20 ms.
    const Key letter{Qt::Key_A, "a", later}, tab{Qt::Key_Tab, "\t", later}, save{Qt::Key_F9, "", later},
        leave{Qt::Key_Escape, "\x1b", later};
    const Key enter{Qt::Key_Return, "\r"}, no{Qt::Key_N, "n"};
    // An "n" 20 ms behind a letter in the field is the next letter, but behind Escape, or behind a
    // letter pressed on a button or list, it is an answer. Enter 250 ms behind F9 closes the
    // message, while at the same distance behind a typed letter it doesn't.
    const struct {
        const char* what;
        Key before;
        QList<Key> then;
        bool answers;
    } cases[] = {{"typed on", letter, {no}, false},
                 {"a capital begun", {Qt::Key_Shift, ""}, {no}, false},
                 {"a field left", tab, {no}, false},
                 {"a line begun", letter, {enter, no}, false},
                 {"read", letter, {{Qt::Key_N, "n", later}}, true},
                 {"closed unread", leave, {enter}, false},
                 {"pressed unread", leave, {{Qt::Key_Space, " "}}, false},
                 {"answered behind a command", leave, {no}, true},
                 {"answered behind a button", {Qt::Key_A, "a", later, &button}, {no}, true},
                 {"answered behind a list", {Qt::Key_A, "a", later, &list}, {no}, true},
                 {"closed behind a command", save, {{Qt::Key_Return, "\r", 250}}, true},
                 {"closed by who typed on", letter, {{Qt::Key_Return, "\r", 250}}, false}};
    for (const auto& one : cases) {
        // The message of the case before had become the active window.
        QApplication::setActiveWindow(&window);
        (one.before.at ? one.before.at : &window.field)->setFocus();
        keys.Press(window, one.before.key, one.before.text, one.before.after);
        Window message(&window);
        int answers = 0;
        QObject::connect(&message.field, &QLineEdit::textEdited, [&] { ++answers; });
        QObject::connect(&message.field, &QLineEdit::returnPressed, [&] { ++answers; });
        message.setModal(true);
        letBeRead(message);
        message.show();
        ASSERT_TRUE(QTest::qWaitForWindowExposed(&message));
        // Keys that are to be refused keep the exact distance, or a slow machine would turn them
        // into a read message. For those that are to count, additional time does no harm.
        for (const Key& then : one.then) keys.Press(message, then.key, then.text, then.after, !one.answers);
        EXPECT_EQ(answers > 0, one.answers) << one.what;
    }
}

TEST(WindowInFront, gets_no_rest_of_a_text_that_answered_a_message) {
    Typing keys;
    Window window;
    window.show();
    Window message(&window);
    // The first letter closes the message, as a shortcut for "No" would.
    QObject::connect(&message.field, &QLineEdit::textEdited, &message, &QDialog::hide);
    keys.Press(window, Qt::Key_F9, {});
    message.setModal(true);
    letBeRead(message);
    message.show();
    ASSERT_TRUE(QTest::qWaitForWindowExposed(&message));
    keys.Press(message, Qt::Key_N, "n", later);
    ASSERT_FALSE(message.isVisible());
    // The rest of "nancy" follows the answer without a pause. The user was typing a name and not
    // working in this window, so nothing of it may land in the field.
    keys.Type(window, "ancy");
    EXPECT_EQ(window.field.text(), "");
}

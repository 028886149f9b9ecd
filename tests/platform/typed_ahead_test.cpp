/*
 * Sends keys to a field and then to a message that comes up over it, to see which of them the
 * message accepts. The window is registered once with typeAheadInto, and each message with
 * letBeRead before it is shown. What decides is the time between the keys, the kind of key before
 * the message and whether the message is a question.
 */
#include "platform/typed_ahead.h"

#include <QApplication>
#include <QDialog>
#include <QKeyEvent>
#include <QLineEdit>
#include <QTest>
#include <gtest/gtest.h>

// Keys carry the time at which they were pressed, so nobody has to wait.
TEST(TypedAhead, a_message_is_answered_by_nobody_who_types_on) {
    QDialog window;
    QLineEdit field(&window);
    window.show();
    QApplication::setActiveWindow(&window);
    field.setFocus();
    quint64 now = 1000;
    const auto press = [&now](QWidget& at, int key, const char* text, int after) {
        QKeyEvent event(QEvent::KeyPress, key, Qt::NoModifier, text);
        // The time runs on through all cases and never goes back; "after" is the distance in
        // milliseconds from the key before, whichever widget that went to.
        event.setTimestamp(now += after);
        QApplication::sendEvent(&at, &event);
    };
    typeAheadInto(window);
    constexpr int later = 1'000'000;
    // A "y" 20 ms behind Delete answers the question that Delete called for, but the same key
    // behind a Tab belongs to the typing.
    const struct {
        const char* what;
        int keyBefore;
        const char* textBefore;
        bool isQuestion;
        int after; // the key before it
        bool answers;
    } cases[] = {{"typed on", Qt::Key_A, "a", false, 20, false},        {"typed on, slowly", Qt::Key_A, "a", false, 250, false},
                 {"a field left", Qt::Key_Tab, "\t", true, 20, false},  {"read", Qt::Key_A, "a", false, later, true},
                 {"asked for", Qt::Key_Delete, "\x7f", true, 20, true}, {"nothing was asked", Qt::Key_Delete, "\x7f", false, 20, false}};
    for (const auto& one : cases) {
        // The long pause parts this case from the keys of the one before.
        press(field, one.keyBefore, one.textBefore, later);
        QDialog message(&window);
        QLineEdit answer(&message); // takes any key
        message.setModal(true);
        letBeRead(message, one.isQuestion);
        message.show();
        press(answer, Qt::Key_Y, "y", one.after);
        EXPECT_EQ(answer.text() == "y", one.answers) << one.what;
        // After a pause the message must take keys, whether or not it refused the first; otherwise
        // it would seem dead.
        press(answer, Qt::Key_Z, "z", later);
        EXPECT_TRUE(answer.text().endsWith('z')) << one.what;
    }

    // Enter, pressed several times behind another key, until it closes the message.
    const struct {
        const char* what;
        int keyBefore;
        const char* textBefore;
        QList<int> after;
        // The number of the press that gets through, counted from 1. In "hammered" the presses
        // fall 50, 100, 150 and 250 ms behind the letter, and the fourth closes.
        qsizetype closedBy;
    } quick[] = {{"of the typing", Qt::Key_Tab, "\t", {100, 250}, 2},
                 {"hammered", Qt::Key_A, "a", {50, 50, 50, 100}, 4},
                 {"behind a save", Qt::Key_F9, "", {250}, 1},
                 {"not seen yet", Qt::Key_F9, "", {100, 150}, 2}};
    for (const auto& one : quick) {
        press(field, one.keyBefore, one.textBefore, later);
        QDialog message(&window);
        QLineEdit answer(&message);
        qsizetype presses = 0, closedBy = 0;
        // Keeps the first press that got through. The counter goes up before the key is sent, so
        // it already names the present one; 0 would mean that none did.
        QObject::connect(&answer, &QLineEdit::returnPressed, [&] { closedBy = closedBy ? closedBy : presses; });
        message.setModal(true);
        letBeRead(message, false);
        message.show();
        for (const int after : one.after) {
            ++presses;
            press(answer, Qt::Key_Return, "\r", after);
        }
        EXPECT_EQ(closedBy, one.closedBy) << one.what;
    }
}

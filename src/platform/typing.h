#pragma once

class QWidget;

// What is typed goes to the window in front, whichever the desktop and Qt mean it for. What no window can take is lost, and
// all that follows it up to a pause: the rest of a text would land in a wrong field.
void watchTyping(); // from the first window on

// To be called before a message is shown: who types on, before he can have read it, doesn't answer it.
void letBeRead(QWidget& message);

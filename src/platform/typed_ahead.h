#pragma once

class QWidget;

// What somebody types while a window opens is meant for it. The desktop gives a window the keyboard only some time after it
// was drawn; until then its letters would go to the window before, or nowhere where that one waits for a dialog.
// Alerts and reminders, which have no frame, come unasked and get none of it.
void typeAheadInto(QWidget& window); // to be called before it is shown, or before the keyboard goes back to it

// To be called before a message is shown. What somebody goes on typing, before he can have read it, doesn't answer it;
// behind an alert it waits for the window below. A question that he has just asked for himself, by a key like Delete, takes
// its answer at once.
void letBeRead(QWidget& message, bool isQuestion);

#pragma once

class QWidget;

// What somebody types while a window opens is meant for it. The desktop gives a window the keyboard only some time after it
// was drawn; until then its letters would go to the window before, or nowhere where that one waits for a dialog.
// Alerts and reminders, which have no frame, come unasked and get none of it.
void typeAheadInto(QWidget& window); // to be called before it is shown, or before the keyboard goes back to it

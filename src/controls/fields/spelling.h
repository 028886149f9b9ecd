#pragma once

class QWidget;

// The spell checker of all edits, for users who may use it; the login decides.
void allowSpelling(bool allowed);
bool spellingAllowed();

int checkSpelling(QWidget* edit); // of a line edit, a memo or a rich text, in place; the number of words changed

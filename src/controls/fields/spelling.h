#pragma once

class QWidget;

int checkSpelling(QWidget* edit); // of a line edit, a memo or a rich text, in place; the number of words changed

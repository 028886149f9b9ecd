#pragma once

class QMenu;
class QWidget;

// Cut, Copy, Paste, Delete, Select All and, where the user may use it, Check Spelling for a line edit or a memo.
void fillEditMenu(QMenu& menu, QWidget* edit);

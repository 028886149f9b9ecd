#pragma once

class QWidget;
class TQORPanel;

// A button that changes what a field holds can be pressed exactly while somebody may type there: not in a record that
// a colleague has open, and by nobody who may only read.
void EnableWith(QWidget& button, TQORPanel& field);

#pragma once

#include <QLineEdit>

// A line edit for short values that are typed anew, not corrected: entering it selects all, with the mouse, too.
class ReplacingLineEdit : public QLineEdit {
    Q_OBJECT

public:
    using QLineEdit::QLineEdit;

protected:
    void focusInEvent(QFocusEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;

private:
    bool clickedInto_ = false; // by the click that is still to be released: its place in the text would win
};

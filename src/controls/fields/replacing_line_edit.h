#pragma once

#include <QLineEdit>

// A line edit for short values that are typed anew, not corrected: entering it selects all, with the mouse, too. A
// second click finds its place in the text, a double one selects all again: a word of $0.00 is the dollar.
class ReplacingLineEdit : public QLineEdit {
    Q_OBJECT

public:
    using QLineEdit::QLineEdit;
    virtual bool isShort() const { return true; } // else it is corrected where one clicks
    void BeginAnew();                             // as if it had just been entered

public Q_SLOTS:
    virtual void paste(); // tells what doesn't fit

protected:
    void tellUnfit(const QString& pasted, bool isAll);
    void focusInEvent(QFocusEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;

private:
    bool untouched_ = false; // since the focus came: the place of the first click in the text would win
};

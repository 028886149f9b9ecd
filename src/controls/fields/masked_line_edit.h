#pragma once

#include "controls/fields/replacing_line_edit.h"

#include <QDate>

// A line edit whose pattern ("(000) 000-0000") helps while one types. Away from the focus an empty edit is just
// empty, and a stored text that doesn't fit the pattern is shown as it is until somebody edits it.
class MaskedLineEdit : public ReplacingLineEdit {
    Q_OBJECT

public:
    explicit MaskedLineEdit(const QString& pattern, QWidget* parent = nullptr); // as QLineEdit::inputMask

    void setValue(const QString& text); // digits or the formatted text
    QString typed() const;              // letters and digits only; of a text that doesn't fit, all of it
    // The year may be left out: 7/4. What was loaded stays, also if nobody could enter it today.
    QDate typedDay(const QDate& loaded, const QDate& before, bool mayBePast) const;
    bool fits() const { return fits_; }
    bool complete() const; // every place of the pattern is filled
    void setPattern(const QString& pattern);

public Q_SLOTS:
    void paste(); // replaces the value, whatever signs stand between its parts

protected:
    void focusInEvent(QFocusEvent* event) override;
    void focusOutEvent(QFocusEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;

private:
    qsizetype places() const;
    QString formatted(const QString& characters) const;
    void hidePattern();
    void focusMoved(QWidget* from, QWidget* to);

    QString pattern_;
    bool fits_ = true;
};

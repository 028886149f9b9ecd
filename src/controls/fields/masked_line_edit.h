#pragma once

#include "controls/fields/replacing_line_edit.h"

#include <QDate>

// A line edit that writes what is typed, pasted or set in its pattern, "(000) 000-0000", whatever signs somebody puts
// between its parts. A stored text that doesn't fit the pattern is shown as it is until somebody edits it.
class MaskedLineEdit : public ReplacingLineEdit {
    Q_OBJECT

public:
    explicit MaskedLineEdit(const QString& pattern, QWidget* parent = nullptr); // 0: a digit; A: also a letter, as it stands

    void setValue(const QString& text); // digits or the formatted text
    QString typed() const;              // letters and digits only; of a text that doesn't fit, all of it
    QString written(QString text) const;
    struct Near {
        QDate loaded, before;                  // what was loaded stays, also if nobody could enter it today
        bool mayBePast = true, isPast = false; // of a day that was, a year with two digits is never to come
    };
    QDate typedDay(const Near& near) const; // the year may be left out: 7/4
    bool fits() const { return fits_; }
    bool complete() const;                                          // every place of the pattern is filled
    void setPattern(const QString& pattern) { pattern_ = pattern; } // before it holds anything

    void paste() override; // replaces the value

protected:
    void keyPressEvent(QKeyEvent* event) override;

private:
    bool isFree() const { return pattern_.isEmpty() || pattern_.contains(u'A'); } // while it is typed
    bool isDate() const { return pattern_.contains(u'/'); }
    bool isDay() const { return pattern_ == "00/00/0000"; }
    bool isAbroad(const QString& text) const; // +49 30 1234567: without its sign it would be another number
    bool couldBe(const QString& text) const;
    void edited();
    bool typedWithin(QChar sign);

    QString pattern_;
    bool fits_ = true, writes_ = true; // else it deletes
};

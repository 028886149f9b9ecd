#pragma once

#include <QDate>
#include <QWidget>

class QToolButton;
class TQORRadioButton;
class TQORxDate;

// A first and a last day: free, a week from the first, or a month from it. Arrows step it, the text between them
// opens the year.
class TDateRange : public QWidget {
    Q_OBJECT

public:
    enum TDateRangeMode { drRange, drWeek, drMonth };

    explicit TDateRange(QWidget* parent = nullptr);

    QDate GetStartDate() const;
    QDate GetEndDate() const;
    QString GetStartDateSQLText() const; // NULL without a date
    QString GetEndDateSQLText() const;

    // Each reports one change, and none when nothing is other than before.
    void SetRange(const QDate& start, const QDate& end, TDateRangeMode mode = drRange);
    void SetWeek(const QDate& day) { SetRange(sunday(day), {}, drWeek); }
    void SetMonth(int year, int month) { SetRange({year, month, 1}, {}, drMonth); }
    void SetYear(int year) { SetRange({year, 1, 1}, {year, 12, 31}); }
    TDateRangeMode GetRangeMode() const;

    bool JustCorrected() const { return corrected_; } // while it was left: a save doesn't go on with days that nobody chose
    void AllowOpen();                                 // without a last day it never ends

    static QDate endOf(const QDate& start, TDateRangeMode mode); // of an automatic week or month

    QSize sizeHint() const override { return {430, 124}; }

Q_SIGNALS:
    void changed();

protected:
    void contextMenuEvent(QContextMenuEvent* event) override;

private:
    static QDate sunday(const QDate& day) { return day.addDays(-(day.dayOfWeek() % 7)); }
    void step(int direction);
    void startChanged();
    void endChanged();
    void pickFromYear();
    void report();

    QToolButton* text_;
    TQORxDate *start_, *end_;
    TQORRadioButton* modes_[3];
    bool endsBeforeStart() const { return GetEndDate() < GetStartDate() && !(mayBeOpen_ && !GetEndDate().isValid()); }

    bool mayBeOpen_ = false, corrected_ = false;
    int held_ = 0; // steps since an arrow was pressed
    QDate reportedStart_, reportedEnd_;
};

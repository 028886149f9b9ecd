#pragma once

#include "controls/form/form_part.h"

#include <QDate>
#include <QList>

#include <array>

class QGroupBox;
class TQORCheckbox;
class TQORNumEdit;
class TQORRadioButton;
class TQORxDate;

// On which days something is to happen: once, or again and again until a last day.
struct Recurrence {
    enum Pattern { Once, EveryDays, Weekdays, Weekly, Monthly } pattern = Once;
    int every = 1;                  // so many days, weeks or months
    std::array<bool, 7> weekdays{}; // from Sunday on
    int dayOfMonth = 1;

    static constexpr int Longest = 365; // days after the first
    QList<QDate> Days(const QDate& first, const QDate& last) const;
    QDate LastDay(const QDate& first, int occurrences) const; // for it to happen so often
};

// The fields that say so, with their first and last day.
class RecurrenceFields : public FormPart {
public:
    explicit RecurrenceFields(FormFields& form);

    // A new one, which happens once; `latest` is proposed for when it shall happen again.
    void Begin(const QDate& day, const Recurrence& latest = {});
    void OfferAnyWeek(); // weekdays may do without a range: they are meant for whichever week is chosen later
    bool HasRange() const;
    Recurrence Pattern() const;
    QDate First() const;
    QDate Last() const;
    bool Refuses() override; // it would happen on no day

private:
    void follow();
    int kind() const; // days, weeks or months

    TQORCheckbox& recurring_;
    QGroupBox& pattern_;
    TQORRadioButton &daily_, &weekly_, &monthly_;
    TQORNumEdit& every_;
    TQORCheckbox& onWeekdays_;
    TQORNumEdit& dayOfMonth_;
    QGroupBox& week_;
    std::array<TQORCheckbox*, 7> days_;
    QGroupBox& range_;
    TQORCheckbox& ranged_;
    TQORxDate& first_;
    TQORRadioButton& endsAfter_;
    TQORNumEdit& occurrences_;
    TQORRadioButton& endsBy_;
    TQORxDate& last_;
    std::array<int, 3> everyOf_{1, 1, 1}; // what was said for each kind
    int kind_ = 0;
    bool following_ = false, lastChosen_ = false; // the last day, by the user
};

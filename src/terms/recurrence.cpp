/*
 * Works out the days on which something recurs, and runs the form fields that describe it.
 * Recurrence does the reckoning on dates alone; RecurrenceFields reads its fields into one through
 * Pattern. Changes to most fields lead to follow, which enables and labels what the pattern needs
 * and proposes the last day. While following_ is set, changes made by the code itself aren't taken
 * for the user's, so whoever fills fields from code sets it first and calls follow afterwards.
 */
#include "terms/recurrence.h"

#include "controls/fields/check_box.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/number_edit.h"
#include "controls/form/form_fields.h"

#include <QGroupBox>
#include <QScopedValueRollback>

// --- Which days

// Weeks begin on Sunday, and months on their first; those in which the range begins count, however little of them is
// left.
QList<QDate> Recurrence::Days(const QDate& first, const QDate& last) const {
    // Something that happens once ignores the last day.
    if (pattern == Once) return {first};
    QList<QDate> days;
    int week = 0, month = 0;
    // Both ends count, so there are at most 366 days to look at. A last day before the first gives
    // an empty list.
    for (int count = 0; count <= std::min<qint64>(first.daysTo(last), Longest); ++count) {
        const QDate day = first.addDays(count);
        // Qt numbers Monday 1 to Sunday 7; the remainder makes Sunday 0, as the weekdays array has
        // it.
        const int weekday = day.dayOfWeek() % 7;
        // The first day never starts a new week, even if it is a Sunday. Every second week from a
        // Wednesday on means that Wednesday to Saturday, then the week that begins on the second
        // Sunday after it.
        if (count && weekday == 0) ++week;
        if (count && day.day() == 1) ++month;
        // `every` is a divisor here and must be at least 1, which Pattern sees to. Weekdays pay no
        // heed to it. In months that are too short, day 31 falls on their last day.
        const bool happens = pattern == EveryDays  ? count % every == 0
                             : pattern == Weekdays ? weekday != 0 && weekday != 6
                             : pattern == Weekly   ? weekdays[weekday] && week % every == 0
                                                   : day.day() == std::min(dayOfMonth, day.daysInMonth()) && month % every == 0;
        if (happens) days.append(day);
    }
    return days;
}

// Monthly it ends before the next time: 31 days for each would soon hold one more than was asked for.
QDate Recurrence::LastDay(const QDate& first, int occurrences) const {
    // The list begins at 0, so days[occurrences] is the first time too many. Once on the 31st,
    // from January 31 on, ends on the day before the last of February. If the list is too short
    // for that, the estimate below serves.
    if (pattern == Monthly)
        if (const QList<QDate> days = Days(first, first.addDays(Longest)); occurrences < days.size()) return days[occurrences].addDays(-1);
    // Weekly and on weekdays, an occurrence is a whole week, not a single day. Four times every 3
    // days spans 4 * 3 - 1 = 11 days after the first, which takes in days 0, 3, 6 and 9.
    return first.addDays(occurrences * (pattern == Weekdays  ? 7
                                        : pattern == Weekly  ? 7 * every
                                        : pattern == Monthly ? 31 * every
                                                             : every) -
                         1);
}

// --- Their fields

static constexpr int MostOccurrences = 999;

static std::array<TQORCheckbox*, 7> boxes(FormFields& form) {
    static constexpr const char* names[] = {"Sunday", "Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday"};
    std::array<TQORCheckbox*, 7> days;
    // The index is the weekday from Sunday on, and Begin and Pattern rely on it. Sunday and
    // Thursday are the two that aren't placed beside the day before.
    for (int day = 0; day < 7; ++day) {
        const auto box = form.field<TQORCheckbox>(names[day], names[day]).notSaved();
        days[day] = &static_cast<TQORCheckbox&>(day == 0 || day == 4 ? box.wide() : box.beside());
        days[day]->setMinimumWidth(100); // straight columns
    }
    return days;
}

// C++ initialises members in the order in which the class declares them, not in the order of this
// list, so the groups and fields are created in that order too.
RecurrenceFields::RecurrenceFields(FormFields& form)
    : FormPart(form), recurring_(form.field<TQORCheckbox>("cbRecurring", "&Recurring Schedule").notSaved().onChange([this] { follow(); })),
      pattern_(form.group("Recurrence Pattern")),
      daily_(form.field<TQORRadioButton>("rbDaily", "&Daily", "Pattern").notSaved().wide().onChange([this] { follow(); })),
      weekly_(form.field<TQORRadioButton>("rbWeekly", "&Weekly", "Pattern").notSaved().beside().onChange([this] { follow(); })),
      monthly_(form.field<TQORRadioButton>("rbMonthly", "&Monthly", "Pattern").notSaved().beside().onChange([this] { follow(); })),
      every_(form.field<TQORNumEdit>("neEvery", "Every").whole().range(1, 999).notSaved().left().onChange([this] { follow(); })),
      onWeekdays_(form.field<TQORCheckbox>("cbWeekdays", "Every wee&kday").notSaved().right().onChange([this] { follow(); })),
      dayOfMonth_(form.field<TQORNumEdit>("neDayOfMonth", "D&ay").whole().range(1, 31).notSaved().right().onChange([this] { follow(); })),
      week_(form.group("On These Days")), days_(boxes(form)), range_(form.group("Range of Recurrence")),
      ranged_(form.field<TQORCheckbox>("cbRange", "Only These Days")
                  .notSaved()
                  .status("Without them the schedule is for the week of each day that you double-click")
                  .wide()
                  .onChange([this] { follow(); })),
      first_(form.field<TQORxDate>("deStart", "&Start on").ahead().notSaved().onChange([this] { follow(); })),
      endsAfter_(form.field<TQORRadioButton>("rbEndAfter", "End a&fter", "End").notSaved().left().onChange([this] { follow(); })),
      occurrences_(
          form.field<TQORNumEdit>("neOccurrences", "Occurrences").whole().range(1, MostOccurrences).notSaved().right().onChange([this] {
              // Typing a number chooses this way of ending, but a number that Begin fills in must
              // not.
              if (!following_) endsAfter_.SetChecked(true);
              follow();
          })),
      endsBy_(form.field<TQORRadioButton>("rbEndBy", "End &by", "End").notSaved().left().onChange([this] { follow(); })),
      last_(form.field<TQORxDate>("deEnd", "Last Day").ahead().notSaved().right().onChange([this] {
          // follow sets this date as well. Without the check its own proposal would count as the
          // user's choice and would no longer be renewed.
          if (following_) return;
          lastChosen_ = true;
          endsBy_.SetChecked(true);
      })) {
    // Hidden but ticked by Begin, so HasRange holds unless OfferAnyWeek lets the user untick it.
    ranged_.hide();
}

void RecurrenceFields::Begin(const QDate& day, const Recurrence& latest) {
    {
        // The handlers stay quiet until all fields are filled. The block ends before follow is
        // called, which would otherwise return at once.
        const QScopedValueRollback filling(following_, true);
        using enum Recurrence::Pattern;
        const bool isDaily = latest.pattern == EveryDays || latest.pattern == Weekdays;
        ranged_.SetChecked(true);
        (isDaily ? daily_ : latest.pattern == Monthly ? monthly_ : weekly_).SetChecked(true);
        // Also ticked when the latest pattern was weekly or monthly, so that weekdays are proposed
        // if the user turns to "Daily".
        onWeekdays_.SetChecked(latest.pattern != EveryDays);
        // The kind is taken over after the radio buttons are set. Otherwise follow would see a
        // change of kind and replace the number that is filled in next.
        everyOf_[kind_ = kind()] = latest.every;
        every_.SetValue(latest.every);
        for (int i = 0; i < 7; ++i) days_[i]->SetChecked(latest.weekdays[i]);
        dayOfMonth_.SetValue(day.day());
        occurrences_.SetValue(1);
        first_.SetDate(day);
        endsBy_.SetChecked(true);
        last_.SetDate(day);
    }
    follow();
}

// The result is an index into everyOf_.
int RecurrenceFields::kind() const { return weekly_.GetChecked() ? 1 : monthly_.GetChecked() ? 2 : 0; }

void RecurrenceFields::OfferAnyWeek() { ranged_.show(); }
bool RecurrenceFields::HasRange() const { return ranged_.GetChecked(); }

Recurrence RecurrenceFields::Pattern() const {
    Recurrence all{.every = std::max(1, int(every_.GetValue())), .dayOfMonth = int(dayOfMonth_.GetValue())};
    // Without recurrence the pattern stays Once and no weekday is set, whatever the boxes below
    // show.
    if (!recurring_.GetChecked()) return all;
    all.pattern = weekly_.GetChecked()       ? Recurrence::Weekly
                  : monthly_.GetChecked()    ? Recurrence::Monthly
                  : onWeekdays_.GetChecked() ? Recurrence::Weekdays
                                             : Recurrence::EveryDays;
    for (int day = 0; day < 7; ++day) all.weekdays[day] = days_[day]->GetChecked();
    return all;
}

// Shows what the pattern needs, and the last day that follows from the number of times.
void RecurrenceFields::follow() {
    if (following_) return;
    const QScopedValueRollback following(following_, true);
    // The field still holds the number for the old kind. It is kept there, and the one for the new
    // kind is shown: 2 weeks become 1 month, and turning back to weeks brings the 2 again.
    if (const int before = std::exchange(kind_, kind()); before != kind_) { // two weeks aren't two months
        everyOf_[before] = std::max(1, int(every_.GetValue()));
        every_.SetValue(everyOf_[kind_]);
    }
    const Recurrence::Pattern pattern = Pattern().pattern;
    const bool recurs = pattern != Recurrence::Once, isDaily = daily_.GetChecked();
    ranged_.SetEn(pattern == Recurrence::Weekly);
    // Only a weekly pattern can do without a range, so the tick comes back as soon as another is
    // chosen.
    if (pattern != Recurrence::Weekly) ranged_.SetChecked(true);
    onWeekdays_.setVisible(isDaily);
    every_.SetLabel(isDaily ? "Every (days)" : weekly_.GetChecked() ? "Every (weeks)" : "Every (months)");
    dayOfMonth_.setVisible(monthly_.GetChecked());
    week_.setVisible(weekly_.GetChecked());
    for (TQORPanel* field :
         std::initializer_list<TQORPanel*>{&daily_, &weekly_, &monthly_, &onWeekdays_, &dayOfMonth_, &endsAfter_, &occurrences_, &endsBy_})
        field->SetEn(recurs);
    // Days takes no account of the number for weekdays, so it can't be entered then.
    every_.SetEn(recurs && !(isDaily && onWeekdays_.GetChecked()));
    for (TQORCheckbox* day : days_) day->SetEn(recurs);
    last_.SetEn(recurs);
    // The last day is reckoned anew until the user picks one himself, and after that only while
    // "End after" is selected. The number is clamped, as the field may hold something out of range
    // at this moment.
    if (endsAfter_.GetChecked() || !lastChosen_)
        last_.SetDate(Pattern().LastDay(first_.GetDate(), std::clamp(int(occurrences_.GetValue()), 1, MostOccurrences)));
}

QDate RecurrenceFields::First() const { return first_.GetDate(); }
QDate RecurrenceFields::Last() const { return last_.GetDate(); }

// The checks build on each other: the last day is compared with a first that is known to be valid,
// and what happens once needs neither a last day nor weekdays. The comma lets each rejection
// return true.
bool RecurrenceFields::Refuses() {
    const Recurrence all = Pattern();
    if (!First().isValid()) return first_.Reject("Please enter the first day"), true;
    if (all.pattern == Recurrence::Once) return false;
    if (!Last().isValid() || Last() < First()) return last_.Reject("Please enter a last day that isn't before the first"), true;
    if (all.pattern != Recurrence::Weekly || std::ranges::find(all.weekdays, true) != all.weekdays.end()) return false;
    return days_[0]->Reject("Please select at least one day of the week"), true;
}

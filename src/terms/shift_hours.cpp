/*
 * Lets the user type or pick a start and an end time and shows the duration between them. The form
 * saves none of these fields: the times go in through Set() and come out through From() and To().
 * A change of either time and Enable() both lead to showDuration(), which words the label and
 * marks it.
 */
#include "terms/shift_hours.h"

#include "controls/dialogs/code_pickers.h"
#include "controls/fields/date_time.h"
#include "controls/fields/label.h"
#include "controls/form/form_fields.h"
#include "core/house_locale.h"

#include <QStyle>

static QString shown(const QTime& time) { return houseLocale.toString(time, "h:mm AP"); }

ShiftHours::ShiftHours(FormFields& form)
    : FormPart(form), start_(form.field<TQORDateTime>("pdcbxStartTime", "Start Time")
                                 .timeOnly()
                                 .notSaved()
                                 .required()
                                 .left()
                                 .lookup([this] { choose(start_, QTime(0, 0)); })
                                 .onChange([this] { showDuration(); })),
      end_(form.field<TQORDateTime>("pdcbxEndTime", "End Time")
               .timeOnly()
               .notSaved()
               .required()
               .right()
               .lookup([this] { choose(end_, From()); })
               .onChange([this] { showDuration(); })),
      duration_(form.field<TQORLabel>("lblDuration", "Duration").notSaved()) {}

void ShiftHours::Set(const QTime& from, const QTime& to) {
    start_.SetTime(from);
    end_.SetTime(to);
}

QTime ShiftHours::From() const { return start_.time(); }
QTime ShiftHours::To() const { return end_.time(); }

// An end before the start belongs to the next day: 22:00 to 6:00 gives -960 minutes, and 1440 more
// make 480. Equal times come to 0, not to 24 hours, and so does an invalid time, for which
// secsTo() returns 0.
int ShiftHours::Minutes(const QTime& from, const QTime& to) {
    const int minutes = int(from.secsTo(to) / 60);
    return minutes < 0 ? minutes + 24 * 60 : minutes;
}

// The minutes are padded to two digits, so 485 becomes 8:05.
QString ShiftHours::Text(int minutes) { return QString("%1:%2").arg(minutes / 60).arg(minutes % 60, 2, 10, QChar('0')); }

void ShiftHours::Enable(bool enabled) {
    enabled_ = enabled;
    start_.SetEn(enabled);
    end_.SetEn(enabled);
    showDuration();
}

void ShiftHours::showDuration() {
    const int minutes = Minutes(From(), To()); // none while one of them is missing
    duration_.Load(enabled_ ? Text(minutes) : QString("[Clear]"));
    duration_.setToolTip(enabled_ ? QString("%1 hours, %2 minutes").arg(minutes / 60).arg(minutes % 60)
                                  : QString("Clear the day's schedule"));
    QWidget* text = duration_.edit();
    text->setProperty("warning", enabled_ && !minutes);
    // A style sheet doesn't look at a changed property by itself; polishing again makes the mark
    // appear or vanish.
    text->style()->polish(text);
}

// The quarter hours of a day, from the first one on.
void ShiftHours::choose(TQORDateTime& time, const QTime& first) {
    QStringList times;
    // 96 steps of 900 seconds make a full day. addSecs() wraps at midnight, so a list from 22:00
    // on goes from 11:45 PM to 12:00 AM and ends at 9:45 PM.
    for (int quarter = 0; quarter < 96; ++quarter) times += shown(first.addSecs(900 * quarter));
    const QString picked = pickItem(&time, time.GetLabel(), times, shown(time.time()));
    // An empty answer leaves the time as it was.
    if (!picked.isEmpty()) time.SetEditText(picked);
}

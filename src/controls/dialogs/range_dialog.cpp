/*
 * Lets the user choose a range of days on a year calendar or by typing its two ends. The calendar
 * holds the range: typed dates and the Today button are passed to it, and showRange() copies its
 * state back into the edits and the text. pickRange() hands the range out after OK.
 */
#include "controls/dates/range_dialog.h"

#include "controls/dates/year_calendar.h"
#include "controls/fields/date_edit.h"
#include "controls/form/field_dialog.h"
#include "core/dates.h"
#include "core/house_locale.h"

#include <QApplication>
#include <QLabel>
#include <QPushButton>

namespace {

class RangeDialog : public FieldDialog {
public:
    RangeDialog(QWidget* parent, const QDate& start, const QDate& end) : FieldDialog(parent, "RangeHelperDlg", "Select a Date Range") {
        const int year = QDate::currentDate().year();
        calendar.SetYears(year - 15, year + 15);
        // A missing start falls back to the end, then to today; a missing end makes it a single
        // day.
        const QDate first = start.isValid() ? start : end.isValid() ? end : QDate::currentDate();
        calendar.SetRange(first, end.isValid() ? end : first);
        text_.setAlignment(Qt::AlignCenter);
        connect(&calendar, &TYearCalendar::rangeChanged, this, [this] { showRange(); });
        // An end typed beyond the other one pulls it along. With 1 to 5 June, typing 10 June as
        // start gives 10 to 10 June.
        start_.OnLeave([this] { typed(start_, start_.GetDate(), std::max(start_.GetDate(), calendar.EndDate())); });
        end_.OnLeave([this] { typed(end_, std::min(calendar.StartDate(), end_.GetDate()), end_.GetDate()); });
        QPushButton& today = button("&Today", [this] { goToToday(); });
        today.setToolTip("Go to today, with Shift key support");
        // Otherwise Enter could press this button instead of OK.
        today.setAutoDefault(false);
        button("&OK", [this] { accept(); }).setDefault(true);
        button("&Cancel", [this] { reject(); });
        // The range was set before the signal was connected, so the first display has to be asked
        // for.
        showRange();
        resize(640, 660);
    }

private:
    void showRange() {
        const QDate start = calendar.StartDate(), end = calendar.EndDate();
        start_.Load(DateText(start));
        end_.Load(DateText(end));
        const auto shown = [](const QDate& date) { return date.toString(QString("M/d/yyyy")); };
        text_.setText(start == end ? shown(start) : shown(start) + "  to  " + shown(end));
        // Both ends count: 3 to 5 June is 2 days apart, but 3 days long.
        const qint64 days = start.daysTo(end) + 1;
        calendar.setToolTip(QString("%1 day%2").arg(houseLocale.toString(days), days == 1 ? QString() : "s"));
    }

    void typed(const TQORxDate& edit, const QDate& start, const QDate& end) {
        // Leaving an edit that is invalid or unchanged must not disturb the range.
        if (!edit.GetDate().isValid() || !edit.CheckChange()) return;
        calendar.SetRange(start, end);
        calendar.ShowDate(edit.GetDate());
        showRange();
    }

    // With Shift it becomes one end of the range.
    void goToToday() {
        const QDate today = QDate::currentDate();
        if (QApplication::keyboardModifiers() & Qt::ShiftModifier) {
            // Today becomes the end if it lies after the start, even inside the range: on 5 June,
            // 1 to 10 June shrinks to 1 to 5 June. Otherwise it becomes the start.
            const bool after = today > calendar.StartDate();
            calendar.SetRange(after ? calendar.StartDate() : today, after ? today : calendar.EndDate());
            showRange();
        }
        calendar.ShowDate(today);
    }

    TQORxDate& start_ = field<TQORxDate>("startdate", "Start").left();
    TQORxDate& end_ = field<TQORxDate>("enddate", "End").right();

public:
    // Public because pickRange() reads the result from it.
    TYearCalendar& calendar = widget("YearCalendar", new TYearCalendar);

private:
    QLabel& text_ = widget("", new QLabel);
};

} // namespace

bool pickRange(QWidget* parent, QDate& start, QDate& end) {
    RangeDialog dialog(parent, start, end);
    // After a cancel the caller's dates stay as they were.
    if (dialog.exec() != QDialog::Accepted) return false;
    start = dialog.calendar.StartDate();
    end = dialog.calendar.EndDate();
    return true;
}

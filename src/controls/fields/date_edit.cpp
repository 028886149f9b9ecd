/*
 * A date field that reads its day from the masked text whenever it is asked. Two dates are kept
 * beside it: loadedDate_ tells whether something changed and is what restore() returns to,
 * lastValid_ is what refuse() puts back.
 */
#include "controls/fields/date_edit.h"

#include "controls/dates/calendar_dialog.h"
#include "controls/dates/quick_dates.h"
#include "controls/fields/masked_line_edit.h"
#include "core/dates.h"
#include "core/sql.h"

#include <QMenu>

TQORxDate::TQORxDate(QWidget* parent) : TQORxEdit(bare, parent), masked_(new MaskedLineEdit("00/00/0000", this)) { setLine(masked_); }

QDate TQORxDate::GetDate() const { return masked_->typedDay({loadedDate_, lastValid_, !ahead_, past_}); }

void TQORxDate::Load(const QString& value) {
    QString text = value.trimmed();
    // 031524 becomes 03/15/24; anything else is parsed as it stands.
    if (text.size() == 6 && std::all_of(text.begin(), text.end(), [](QChar c) { return c.isDigit(); }))
        text = text.left(2) + u'/' + text.mid(2, 2) + u'/' + text.mid(4);
    // Both are set, or refuse() could bring back a day from the record loaded before.
    loadedDate_ = lastValid_ = QORStrToDate(text);
    masked_->setValue(DateText(loadedDate_));
}

QString TQORxDate::GetEditText() const {
    const QDate date = GetDate();
    return date.isValid() ? DateText(date) : TQORxEdit::GetEditText();
}

void TQORxDate::SetEditText(const QString& text) { SetDate(QORStrToDate(masked_->written(text))); }

void TQORxDate::SetDate(const QDate& date) {
    // Asked before the text is replaced. Clearing an unreadable entry goes from no date to no
    // date, so the second test is what reports it.
    const bool other = date != GetDate() || !ValidDataValue();
    lastValid_ = date;
    masked_->setValue(DateText(date));
    if (other) Q_EMIT changed();
}

bool TQORxDate::ValidDataValue() const { return masked_->typed().isEmpty() || GetDate().isValid(); }

bool TQORxDate::IsHalfTyped() const { return !masked_->typed().isEmpty() && !masked_->complete(); }

QString TQORxDate::RefusedFuture(const char* name) const {
    // Today passes, and so does an empty field, since Qt orders an invalid date before every valid
    // one.
    return GetDate() > QDate::currentDate() ? QString("Please enter a value for %1\rthat is on or before today").arg(QLatin1String(name))
                                            : QString();
}

bool TQORxDate::RefusesToEndBefore(QDate start) {
    if (!GetDate().isValid() || GetDate() >= start) return false;
    Reject("The end can't be before the start.");
    return true;
}

QString TQORxDate::GetSQLText() const { return SQLDate(GetDate()); }

void TQORxDate::accept() {
    // Taken before the text is rewritten in full. loadedDate_ stays, so the field still counts as
    // changed.
    lastValid_ = GetDate();
    masked_->setValue(DateText(lastValid_));
}

void TQORxDate::refuse() { masked_->setValue(DateText(lastValid_)); }

void TQORxDate::lookupNow() {
    const QDate date = pickDate(this, GetDate());
    // An invalid date from the calendar leaves the field as it was.
    if (date.isValid()) SetDate(date);
    FocusEdit();
}

void TQORxDate::fillMenu(QMenu& menu) {
    fillQuickDates(
        menu, [this] { lookupNow(); }, [this](const QDate& date) { SetDate(date); });
    for (QAction* action : menu.actions()) action->setEnabled(!IsReadOnly());
}

/*
 * Joins an edit for the day and one for the time into a single field. The edits hold the value:
 * date() and time() read the typed text anew on every call, and Load and the setters write through
 * showParts. Without the date the field works on the time alone, and its focus, status, menu and
 * stored value follow. Which of the two edits was last entered or right-clicked decides what
 * status and menu are offered.
 */
#include "controls/fields/date_time.h"

#include "controls/dates/calendar_dialog.h"
#include "controls/dates/quick_dates.h"
#include "controls/fields/masked_line_edit.h"
#include "controls/session.h"
#include "core/dates.h"
#include "core/handler.h"
#include "core/sql.h"

#include <QApplication>
#include <QEvent>
#include <QMenu>
#include <QRegularExpression>

#include <algorithm>

QTime timeFromTyped(const QString& text) {
    // The hour takes as few digits as it can: 830a gives 8 and 30, while 1405 must give 14 and 05
    // because 1 and 40 would leave a 5 over. Minutes may be left out and count as 0; seconds are
    // accepted and dropped.
    static const QRegularExpression form("^(\\d{1,2}?)(?:\\W?(\\d{2})(?::\\d{2})?)?\\s*([ap]?)\\.?m?\\.?$",
                                         QRegularExpression::CaseInsensitiveOption);
    const auto match = form.match(text.simplified());
    if (!match.hasMatch()) return {};
    int hour = match.captured(1).toInt();
    const QString half = match.captured(3).toLower();
    // With a or p the hour must be 1 to 12, so 14p is refused. Without them 14 is fine, and 25
    // gives an invalid QTime.
    if (!half.isEmpty() && (hour < 1 || hour > 12)) return {};
    // The remainder handles twelve: 12a becomes 0, 12p becomes 12, and 2p becomes 14.
    if (!half.isEmpty()) hour = hour % 12 + (half == "p" ? 12 : 0);
    return QTime(hour, match.captured(2).toInt());
}

TQORDateTime::TQORDateTime(QWidget* parent)
    : TQORPanel(parent), both_(new QWidget(this)), date_(new MaskedLineEdit("00/00/0000", both_)), time_(new ReplacingLineEdit(both_)) {
    both_->setFocusProxy(date_);
    setEdit(both_);
    for (QLineEdit* edit : {static_cast<QLineEdit*>(date_), time_}) {
        edit->installEventFilter(this);
        // textEdited comes from the user's typing and not from setText, so loading is no change;
        // the setters emit changed themselves.
        connect(edit, &QLineEdit::textEdited, this, &TQORPanel::changed);
    }
}

QDate TQORDateTime::date() const {
    const QDate loaded = dateEnabled_ ? loadedDate_ : QDate();
    return date_->typedDay({.loaded = loaded, .before = loaded});
}

QTime TQORDateTime::time() const { return timeFromTyped(time_->text()); }

void TQORDateTime::showParts(const QDate& date, const QTime& time) {
    date_->setValue(DateText(date));
    time_->setText(time.isValid() ? TimeText(time) : QString());
}

// A value without a valid time loads as empty, even if it has a day. ClearChange comes last, since
// it keeps the text the edits now give as the one to compare with.
void TQORDateTime::Load(const QString& value) {
    const DateAndTime parts = SplitDateTime(value);
    const bool isOne = parts.time.isValid(); // else it is none at all
    loadedDate_ = isOne ? parts.date : QDate();
    showParts(loadedDate_, isOne ? parts.time : QTime());
    ClearChange();
}

QString TQORDateTime::GetEditText() const {
    return QString(DateText(date()) + u' ' + (time().isValid() ? TimeText(time()) : QString())).trimmed();
}

void TQORDateTime::SetEditText(const QString& text) {
    // An unreadable time is missing from GetEditText, so equal texts aren't enough: setting an
    // empty text must still clear it.
    if (text == GetEditText() && ValidDataValue()) return;
    const DateAndTime parts = SplitDateTime(text);
    // Without a slash the text is taken as a time alone, and the day is emptied.
    const bool both = parts.time.isValid() && text.contains(u'/');
    showParts(both ? parts.date : QDate(), both ? parts.time : timeFromTyped(text));
    Q_EMIT changed();
}

void TQORDateTime::SetDate(const QDate& date) {
    showParts(date, time());
    Q_EMIT changed();
}

void TQORDateTime::SetTime(const QTime& time) {
    // A time set where no day stands yet gets today's, unless the field has no day.
    showParts(date().isValid() || !dateEnabled_ ? date() : QDate::currentDate(), time);
    Q_EMIT changed();
}

// An empty part is valid here; whether the value is complete is for HasValue to say.
bool TQORDateTime::ValidDataValue() const {
    return (date_->typed().isEmpty() || date().isValid()) && (time_->text().trimmed().isEmpty() || time().isValid());
}

QString TQORDateTime::InvalidDataMessage() const {
    return time_->text().trimmed().isEmpty() || time().isValid() ? "Invalid Date" : "Invalid Time";
}

QString TQORDateTime::MissingDataMessage() const { // a row of times has no captions
    return dateEnabled_ || !GetLabel().isEmpty() ? TQORPanel::MissingDataMessage()
                                                 : "Please enter the start time for each day that this employee is available to work.";
}

void TQORDateTime::accept() {
    // Going from the day to the time also leaves an edit. Without this test a day just typed would
    // be emptied before its time could follow.
    const bool inside = both_->isAncestorOf(QApplication::focusWidget());
    if (!inside && !time().isValid() && !A_QORRequired() && A_IncludeWhenSave)
        showParts({}, {}); // as it will be stored
    else if (ValidDataValue())
        showParts(date(), time()); // an old day that could not be entered stays
    // Undoes what refuse did, so that the field is entered at its first usable edit again.
    both_->setFocusProxy(dateEnabled_ ? static_cast<QLineEdit*>(date_) : time_);
}

void TQORDateTime::refuse() {
    // When the day is empty or right, the time must be what is wrong.
    if (date_->typed().isEmpty() || date().isValid()) both_->setFocusProxy(time_);
}

QString TQORDateTime::GetSQLText() const {
    if (!time().isValid() || (dateEnabled_ && !date().isValid())) return "NULL";
    // An invalid day gets this far only when the date is disabled; the time then needs some fixed
    // day to be stored with.
    return SQLDateTime(OnTheWall(date().isValid() ? date() : MIN_DATE, time()));
}

void TQORDateTime::SetEnableDateField(bool enabled) {
    dateEnabled_ = enabled;
    date_->setEnabled(enabled);
    both_->setFocusProxy(enabled ? static_cast<QLineEdit*>(date_) : time_);
}

void TQORDateTime::HideDate() {
    SetEnableDateField(false);
    date_->hide();
    // The same place is divided again, so that the time takes the room of the hidden day.
    placeEdit(both_->geometry());
}

void TQORDateTime::showEnabled(bool enabled) {
    TQORPanel::showEnabled(enabled);
    // In Qt nothing inside a disabled widget can be enabled, so the parent stays on and each edit
    // is set by itself.
    both_->setEnabled(true);
    date_->setEnabled(enabled && dateEnabled_);
    time_->setEnabled(enabled);
}

// In a narrow column a text comes nearer to the ends of its edit, so that all of it is seen.
static void showWhole(QLineEdit& edit, const QString& longest) {
    constexpr int usual = 11;
    const int left = (edit.width() - edit.fontMetrics().horizontalAdvance(longest)) / 2;
    // Half the spare width, less the usual 11, kept between -9 and 0. An edit of 90 with a text of
    // 84 has 3 on each side and gets -8; one of 120 has 18 and keeps 0.
    const int nearer = std::clamp(left - usual, 2 - usual, 0);
    edit.setTextMargins(nearer, 0, nearer, 0);
}

void TQORDateTime::placeEdit(const QRect& place) {
    both_->setGeometry(place);
    // The day gets 54 percent of what a gap of 4 leaves: of 204 it takes 108, and the time gets
    // the 92 from 112 on. isHidden asks whether the edit itself was hidden, so it also holds
    // before the window is shown.
    const int left = date_->isHidden() ? 0 : (place.width() - 4) * 54 / 100;
    date_->setGeometry(0, 0, left, place.height());
    time_->setGeometry(left ? left + 4 : 0, 0, place.width() - (left ? left + 4 : 0), place.height());
    showWhole(*date_, "00/00/0000 ");
    showWhole(*time_, "00:00 AM ");
}

QString TQORDateTime::usualStatus() const { return atTime_ || !dateEnabled_ ? "Enter a time" : "Enter a date - Press F2 for Calendar"; }

bool TQORDateTime::eventFilter(QObject* object, QEvent* event) {
    // A right click can reach an edit without the focus, so it must count too, or fillMenu would
    // offer the choices of the other edit.
    if (event->type() == QEvent::FocusIn || event->type() == QEvent::ContextMenu) atTime_ = object == time_;
    return TQORPanel::eventFilter(object, event);
}

void TQORDateTime::lookupNow() {
    if (!dateEnabled_) return TQORPanel::lookupNow();
    const QDate picked = pickDate(this, date());
    // An invalid day means that none was picked, and the field stays as it is.
    if (picked.isValid()) SetDate(picked);
    FocusEdit();
}

void TQORDateTime::fillMenu(QMenu& menu) {
    if (!atTime_) {
        fillQuickDates(
            menu, [this] { lookupNow(); }, [this](const QDate& date) { SetDate(date); });
    } else {
        for (const QString& preset : fieldSession().timePresets)
            menu.addAction(preset, this, handler([this, preset] { SetTime(timeFromTyped(preset)); }));
        menu.addSeparator();
        menu.addAction("&Now", this, handler([this] { SetTime(QTime::currentTime()); }));
        menu.addAction("&Clear", this, handler([this] { Clear(); }));
    }
    // Comes after both branches, so that it reaches the actions of either.
    for (QAction* action : menu.actions()) action->setEnabled(!IsReadOnly());
}

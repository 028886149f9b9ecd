/*
 * Edits values with a fixed pattern, such as dates, times, social security and phone numbers, and
 * dials the latter. The type picks a row of masks and decides how a value is completed, checked
 * and written. Text coming in passes through filled on its way to the masked edit; GetEditText
 * returns what was typed, and stored turns that into the form for the database. accept puts the
 * stored form back into the edit when the user leaves a changed field.
 */
#include "controls/fields/phone_edit.h"

#include "controls/dates/calendar_dialog.h"
#include "controls/fields/date_time.h"
#include "controls/fields/masked_line_edit.h"
#include "core/dates.h"
#include "core/messages.h"
#include "core/sql.h"
#include "core/text_parts.h"
#include "platform/desktop.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QKeyEvent>
#include <QMenu>

namespace {

struct Mask {
    const char* pattern;
    const char* status;
};

// Indexed by TMaskType, so the rows must stand in the order of its values, and a new type needs
// its row at the same place.
const Mask masks[] = {
    {"", ""},
    {"000-00-0000", "Enter a 9-digit social security number"},
    {"(000) 000-0000", "Enter a phone number including area code"},
    {"0000", "Enter a Phone Extension"},
    {"00/0000", "Enter a Month and Year in the format MMYYYY"},
    {"00/00/0000", "Enter a date - Press F2 for Calendar"},
    {"00:00 AA", "Enter a time"},
    {"00-0000000", "Enter a 9-digit federal identification number"},
    {"00000", "Enter a Phone Extension"},
    {"00/00", "Enter a month and day in the format MMDD"},
};

} // namespace

TQORMaskEdit::TQORMaskEdit(TMaskType type, QWidget* parent)
    : TQORxEdit(bare, parent), masked_(new MaskedLineEdit(QLatin1String(masks[type].pattern), this)), type_(type) {
    // The base class is built before masked_ exists, so it gets its line only here.
    setLine(masked_);
}

void TQORMaskEdit::SetMaskType(TMaskType type) {
    // Changes together with the pattern: filled, stored and the checks go by type_, the edit by
    // its pattern.
    type_ = type;
    masked_->setPattern(QLatin1String(masks[type].pattern));
}

void TQORMaskEdit::Load(const QString& value) {
    masked_->setValue(filled(value));
    // Read back from the edit, so that it has the same form as the text it is compared with later.
    loaded_ = GetEditText();
}

QString TQORMaskEdit::LoadBeneath(const QString& value) {
    const QString theirs = TQORxEdit::LoadBeneath(value);
    // The base class returns the bare typed characters; written gives them as they would be shown.
    // Nothing stays nothing instead of becoming an empty pattern.
    return theirs.isEmpty() ? theirs : masked_->written(theirs);
}

QString TQORMaskEdit::GetEditText() const { return masked_->typed(); }

void TQORMaskEdit::SetEditText(const QString& text) {
    const QString before = GetEditText();
    masked_->setValue(filled(text));
    // Compared after the mask has taken the text, so a value that comes out the same as before
    // announces nothing.
    if (GetEditText() != before) Q_EMIT changed();
}

// A time takes all places of its pattern, or 1:30 PM would come back as 13:0.
QString TQORMaskEdit::filled(const QString& text) const {
    const QTime time = type_ == TimeField ? timeFromTyped(text) : QTime();
    return time.isValid() ? TimeText(time) : text.trimmed();
}

// A month and year is stored with both digits and the century: 9/2019 is 092019, 1249 is 122049, and 1251 is 121951.
QString TQORMaskEdit::stored() const {
    const QString text = GetEditText();
    // Completed first and then stripped: 01:30 PM becomes 0130PM.
    if (type_ == TimeField) return filled(masked_->text()).remove(u':').remove(u' ');
    // Only four characters lack the century; with six, the year is complete already.
    if (type_ != MonthYear || text.size() != 4) return text;
    return text.left(2) + (text.mid(2).toInt() <= 50 ? "20" : "19") + text.mid(2);
}

void TQORMaskEdit::accept() {
    // An untouched value stays as loaded. If 1249 were rewritten as 122049 just by passing
    // through, the field would look changed.
    if (CheckChange()) masked_->setValue(stored());
}

QString TQORMaskEdit::GetSQLText() const { return NULLorQuotedStr(stored()); }

QString TQORMaskEdit::usualStatus() const { return QLatin1String(masks[type_].status); }

// Puts the slashes into bare digits: 12312019 becomes 12/31/2019.
static QString dateOf(const QString& digits) { return digits.left(2) + u'/' + digits.mid(2, 2) + u'/' + digits.mid(4); }

bool TQORMaskEdit::ValidDataValue() const {
    // An unchanged value passes even if it breaks the rules below, since old records must remain
    // savable.
    if (GetEditText().isEmpty() || !CheckChange()) return true;
    // Of the texts that don't fit the pattern, this refuses those that begin with a plus when the
    // loaded value didn't.
    if (!masked_->fits()) return !GetEditText().startsWith(u'+') || loaded_.startsWith(u'+'); // one on file may be corrected
    switch (type_) {
    case MonthDayYear: return !InvalidDate(dateOf(GetEditText()));
    case MonthYear: return ValidMonthYear(stored());
    // The added year lets February 29 pass: 0229 is checked as 02/29/2000.
    case MonthDay: return !InvalidDate(dateOf(GetEditText() + "2000")); // a leap year
    case TimeField: return timeFromTyped(masked_->text()).isValid();
    case Phone:
    // These two need every place filled; the types under default may be shorter than their
    // pattern.
    case SSN: return masked_->complete();
    default: return true;
    }
}

QString TQORMaskEdit::InvalidDataMessage() const {
    switch (type_) {
    case MonthYear: return "The month / year entered is invalid. Please enter a valid month / year.";
    case MonthDayYear:
    case MonthDay: return "Invalid Date";
    case TimeField: return "Invalid Time";
    default: break;
    }
    const char* what = type_ == SSN ? "Invalid social security number '%1'" : "Invalid phone number '%1'";
    return QString::fromLatin1(what).arg(QLatin1String(masks[type_].pattern));
}

void TQORMaskEdit::lookupNow() {
    // The calendar is for full dates only; other types use the lookup that the screen has set, if
    // any.
    if (type_ != MonthDayYear) return TQORxEdit::lookupNow();
    const QDate date = pickDate(this, QORStrToDate(dateOf(GetEditText())));
    // Without a valid date from the dialog, the field keeps what it has.
    if (date.isValid()) SetEditText(DateText(date));
    FocusEdit();
}

// --- Telephone numbers

bool TQORxPhone::key(QKeyEvent& event) {
    // Reached through answerKey, so only while the field may be changed. With Shift, Ctrl or Alt
    // the key is left to others.
    if (event.key() != Qt::Key_F3 || event.modifiers() != Qt::NoModifier) return false;
    Dial();
    return true;
}

void TQORxPhone::fillMenu(QMenu& menu) {
    QLineEdit* edit = line();
    // Paste is offered only if the clipboard holds at least one digit, since other text would
    // leave nothing to enter.
    const bool pastes = !DigitsOnly(QGuiApplication::clipboard()->text()).isEmpty();
    const bool selected = edit->hasSelectedText(), writable = !edit->isReadOnly();
    menu.addAction("Cut", edit, &QLineEdit::cut)->setEnabled(writable && selected);
    menu.addAction("Copy", edit, &QLineEdit::copy)->setEnabled(selected);
    menu.addAction("Paste", masked_, &MaskedLineEdit::paste)->setEnabled(writable && pastes);
    menu.addAction("Clear", this, [this] { Clear(); })->setEnabled(writable);
    menu.addSeparator();
    menu.addAction("Select All", edit, &QLineEdit::selectAll);
    menu.addSeparator();
    // Needs a number but not a writable field, so a number in a read-only field can be dialled,
    // too.
    menu.addAction("Dial", this, [this] { Dial(); })->setEnabled(!GetEditText().isEmpty());
}

void TQORxPhone::Dial() {
    const QString number = GetEditText();
    if (number.isEmpty()) return;
    // Checked before the length, so a short number with a leading 0 gets the message about the
    // area code.
    if (number.startsWith(u'0')) {
        showError("Area code can not start with a \"0\". \nPlease be sure to enter the full area code.\n");
    } else if (number.size() < 10) {
        showError("Phone number cannot be less than 10 digits.\n"
                  "Please include area code and all seven digits.\n");
    } else {
        // Ten digits lack the country code, so 2125550100 is dialled as +1 2125550100.
        dial(QString("+1 ") + number);
    }
}

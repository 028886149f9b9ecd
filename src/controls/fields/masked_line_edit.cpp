/*
 * Puts the letters and digits of a text into the places of a pattern while it is typed, pasted or
 * set, and reads a day back from what somebody wrote. The forming is done by written(); fits_
 * tells whether the text follows the pattern or stands as it was given, and writes_ whether the
 * key at hand adds a sign. keyPressEvent() sets both before the base class changes the text, and
 * edited(), which textEdited calls within that change, relies on them.
 */
#include "controls/fields/masked_line_edit.h"

#include "core/dates.h"
#include "core/text_parts.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QKeyEvent>
#include <QRegularExpression>
#include <QSignalBlocker>

static QString lettersAndDigits(const QString& text) {
    QString result;
    for (QChar c : text)
        if (c.isLetterOrNumber()) result += c;
    return result;
}

// Only 0 to 9, while QChar's own isDigit() also takes the digits of other scripts.
static bool isDigit(QChar c) { return c >= u'0' && c <= u'9'; }
static bool isPlace(QChar c) { return c == u'0' || c == u'A'; }

MaskedLineEdit::MaskedLineEdit(const QString& pattern, QWidget* parent) : ReplacingLineEdit(parent), pattern_(pattern) {
    connect(this, &QLineEdit::textEdited, this, &MaskedLineEdit::edited); // before anybody else hears of it
}

// Any sign but a digit ends a part. Parts of a date may be shorter than their places: 1-5-27 is 01/05/27. What follows the
// last one is something else, a time or an extension.
QString MaskedLineEdit::written(QString text) const {
    // Three digits tell that the year comes first, as no month begins with 202. 2026-3-4 is filled
    // in as 2026/03/04 and turned to 03/04/2026 once every place is taken; until then it stays in
    // its own order.
    static const QRegularExpression yearFirst("^\\D*(19|20)\\d");
    const bool turned = isDay() && yearFirst.match(text).hasMatch();
    const QString pattern = turned ? "0000/00/00" : pattern_;
    // 15551234567 has eleven digits and loses its 1; with ten or fewer the 1 stays.
    if (const QString digits = DigitsOnly(text); pattern.startsWith(u'(') && digits.size() > 10 && digits.startsWith(u'1'))
        text = digits.mid(1); // the country before the area code

    QString result;
    qsizetype at = 0, part = 0; // in the pattern
    const auto takesLetter = [&] {
        const auto next = std::find_if(pattern.begin() + at, pattern.end(), isPlace);
        return next != pattern.end() && *next == u'A';
    };
    // Copies the signs up to the next place. As long as at equals part, nothing of the new part is
    // filled.
    const auto nextPart = [&] {
        while (at < pattern.size() && !isPlace(pattern[at])) result += pattern[at++];
        part = at;
    };
    for (const QChar c : text) {
        if (at == pattern.size()) break;
        if (isDigit(c) || (c.isLetter() && takesLetter())) {
            if (!isPlace(pattern[at])) nextPart();
            result += c;
            ++at;
            continue;
        }
        // In "(555) 1" the bracket has already led to the next part, so the blank behind it
        // mustn't do so again.
        if (c.isLetter() || result.isEmpty() || at == part) continue;
        if (isPlace(pattern[at])) {
            if (!isDate()) continue;
            qsizetype end = at;
            while (end < pattern.size() && isPlace(pattern[end])) ++end;
            // The zero goes before the single digit: 1 becomes 01. A year has four places and
            // isn't filled up.
            if (end - part == 2) result.insert(result.size() - 1, u'0');
            at = end;
            // The blank keeps a short year closed: when "01/05/27 " is written again, it fills the
            // pattern, and a further digit is dropped.
            if (at == pattern.size()) result += u' ';
        }
        nextPart();
    }
    return turned && at == pattern.size() ? result.mid(5, 5) + u'/' + result.left(4) : result;
}

bool MaskedLineEdit::isAbroad(const QString& text) const {
    return pattern_.startsWith(u'(') && text.startsWith(u'+') && !DigitsOnly(text).startsWith(u'1');
}

// A phone number that begins with 1 may have one digit more than there are places, since written()
// drops it.
bool MaskedLineEdit::couldBe(const QString& text) const {
    if (isAbroad(text)) return false;
    const QString characters = lettersAndDigits(text);
    const auto places =
        std::count_if(pattern_.begin(), pattern_.end(), isPlace) + (pattern_.startsWith(u'(') && characters.startsWith(u'1'));
    return pattern_.isEmpty() ||
           (characters.size() <= places && (pattern_.contains(u'A') || std::all_of(characters.begin(), characters.end(), isDigit)));
}

void MaskedLineEdit::setValue(const QString& text) {
    const QSignalBlocker quiet(this);
    fits_ = couldBe(text);
    setText(fits_ && !pattern_.isEmpty() ? written(text) : text);
}

QString MaskedLineEdit::typed() const {
    if (!fits_ || pattern_.isEmpty()) return text().trimmed();
    // The blank ends the last part, so that 1/5/27 gives 010527.
    return lettersAndDigits(isFree() ? text() : written(text() + u' '));
}

// March 4, 2026 and 4 Mar 2026, as letters and mails write it: 3/4/2026. Empty if it isn't a day with its month's name.
static QString withMonthAsNumber(const QString& text) {
    static const QRegularExpression between("\\W+");
    const QLocale english = QLocale::c();
    QStringList parts;
    int month = 0;
    for (const QString& word : text.split(between, Qt::SkipEmptyParts)) {
        const auto begins = [&word](const QString& name) { return word.size() > 2 && name.startsWith(word, Qt::CaseInsensitive); };
        // Finds the first month or weekday that begins with the word. A weekday is passed over,
        // and any other word makes the result empty: "Wed, Mar 4" gives 3/4.
        int place = 1; // in the year, or in the week
        while (place <= 12 && !begins(english.monthName(place)) && !(place <= 7 && begins(english.dayName(place)))) ++place;
        if (isDigit(word[0]))
            parts += word;
        else if (place > 12)
            return {};
        else if (begins(english.monthName(place)))
            month = place;
    }
    // 2026 March 4 gives nothing, as its first number would be taken for the day.
    return month && !parts.isEmpty() && parts[0].size() < 3 ? QString::number(month) + u'/' + parts.join(u'/') : QString();
}

QDate MaskedLineEdit::typedDay(const Near& near) const {
    const QString named = withMonthAsNumber(text());
    if (!fits_ && named.isEmpty()) return {};
    // With the blank, 7/4 becomes 07/04/, and the last stroke is then cut off.
    QString day = written((named.isEmpty() ? text() : named) + u' ').trimmed();
    if (day.endsWith(u'/')) day.chop(1);
    if (day == DateText(near.loaded)) return near.loaded;
    if (InvalidDate(day)) return {};
    const QDate today = QDate::currentDate(), date = QORStrToDate(day);
    if (day.count(u'/') < 2) {
        QDate beside = WithYearNear(date, near.before, today, near.mayBePast);
        // Goes back year by year to a day that isn't after today; 29 February skips the years that
        // don't have it.
        for (int year = beside.year(); near.isPast && (!beside.isValid() || beside > today);)
            beside = QDate(--year, date.month(), date.day());
        return beside;
    }
    // A day of ten characters has its whole year and is taken at its word. If 01/05/80 was read as
    // 2080, it becomes 1980.
    return near.isPast && date > today && day.size() < 10 ? date.addYears(-100) : date;
}

// A year of two digits doesn't count as complete: 01/05/27 has six digits for eight places.
bool MaskedLineEdit::complete() const { return typed().size() == std::count_if(pattern_.begin(), pattern_.end(), isPlace); }

// --- Typing

void MaskedLineEdit::edited() {
    // After a deletion nothing is written anew: the blank deleted from "(555) " would come back at
    // once, and backspace would get no further.
    if (isFree() || !writes_ || (!fits_ && !couldBe(text()))) return;
    fits_ = true;
    if (!isDate() && !couldBe(DigitsOnly(text()))) tellUnfit(text(), false); // an extension, say
    const QString now = written(text());
    if (now == text()) return;
    // The cursor goes behind what stood before it, as written: a 1 typed after "(555" gives "(555)
    // 1" and position 7.
    const auto cursor = std::min(written(text().left(cursorPosition())).size(), now.size());
    const QSignalBlocker quiet(this);
    setText(now);
    setCursorPosition(int(cursor));
}

// Refuses what would become another number: one from abroad, or a day whose month has a name in another language.
void MaskedLineEdit::paste() {
    static const QRegularExpression numbers("\\d[^\\d\\p{L}]+\\d");
    const QString text = QGuiApplication::clipboard()->text().simplified(), digits = DigitsOnly(text);
    if (isReadOnly() || (!isFree() && digits.isEmpty())) return;
    const QString day = isDay() ? withMonthAsNumber(text) : QString();
    const bool refused = isDate() ? day.isEmpty() && digits != text && !numbers.match(text).hasMatch() : isAbroad(text);
    if (refused) return tellUnfit(text, true);
    if (!pattern_.isEmpty()) selectAll();
    // insert() sends textEdited, and edited() writes the text in the pattern. Were fits_ still
    // false, a number with an extension would stay as pasted.
    fits_ = true;
    insert(day.isEmpty() ? text : day);
}

// Between digits that are all there, a new one takes the place of the next, and a sign leads to the next part.
bool MaskedLineEdit::typedWithin(QChar sign) {
    qsizetype at = cursorPosition();
    if (hasSelectedText() || at == text().size() || !complete()) return false;
    if (!isDigit(sign))
        while (at < text().size() && isDigit(text()[at])) ++at;
    while (at < text().size() && !isDigit(text()[at])) ++at;
    setCursorPosition(int(at));
    // The base class replaces the selected digit. Inserted, the new one would push the others on
    // and the last one out of the pattern.
    if (isDigit(sign)) cursorForward(true);
    return !isDigit(sign);
}

void MaskedLineEdit::keyPressEvent(QKeyEvent* event) {
    // writes_ is true between keys and stays so here, as edited() has to write what is pasted.
    if (event->matches(QKeySequence::Paste)) return ReplacingLineEdit::keyPressEvent(event);
    const QString sign = event->text();
    writes_ = !sign.isEmpty() && sign[0].isPrint() && !(event->modifiers() & (Qt::ControlModifier | Qt::AltModifier));
    if (writes_ && !isReadOnly() && !isFree()) {
        const bool anew = !text().isEmpty() && selectedText() == text();
        const bool asTyped = (isDay() && sign[0].isLetter() && (anew || text().count(u'/') < 2)) || // a month's name
                             ((anew || text().isEmpty()) && isAbroad(sign));                        // what country follows
        if (!asTyped && !isDigit(sign[0]) && (anew || (fits_ && sign[0].isLetter()))) return;       // nothing begins with it
        // A month's name or a plus leaves the text as typed until edited() finds that it could be
        // a value; typing over the whole text begins a fitting one.
        fits_ = !asTyped && (fits_ || anew);
        if (fits_ && typedWithin(sign[0])) return;
    }
    ReplacingLineEdit::keyPressEvent(event);
    writes_ = true;
}

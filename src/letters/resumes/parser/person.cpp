#include "letters/resumes/parser/findings.h"

#include <QRegularExpression>

using Pattern = QRegularExpression;
static constexpr auto AnyCase = Pattern::CaseInsensitiveOption;

namespace {

QString lettersOf(const QString& text) { // as they stand in an address for mail
    QString letters;
    for (const QChar c : text.normalized(QString::NormalizationForm_KD).toLower())
        if (c.unicode() < 128 && c.isLetter()) letters += c;
    return letters;
}

class PersonFinder {
public:
    PersonFinder(const QList<ResumeLine>& lines, const ResumeWords& words) : lines_(lines), words_(words) {}

    ReadPerson Find() {
        findEmail();
        findName();
        findTelephone();
        findAddress();
        return person_;
    }

private:
    static bool isHead(const ResumeLine& line) { return line.section == ResumeSection::Head || line.section == ResumeSection::Contact; }

    void findEmail() {
        static const Pattern email("(?<![\\w.+%-])(?!no-?reply|do-?not-?reply)[\\w.+%-]+@[\\w-]+(?:\\.[\\w-]+)+",
                                   AnyCase); // not a job board's
        for (const bool inHead : {true, false})
            for (const ResumeLine& line : lines_)
                if (person_.email.isEmpty() && line.section != ResumeSection::References && isHead(line) == inHead)
                    person_.email = email.match(line.text).captured();
    }

    // --- The name

    void findName() {
        int best = 25; // standing first makes no name
        for (qsizetype i = 0; i < lines_.size(); ++i) {
            if (lines_[i].section == ResumeSection::References || lines_[i].isBullet) continue;
            QString text = lines_[i].text;
            static const Pattern label("^(?:name|candidate|applicant|resume of|r\\x{E9}sum\\x{E9} of|curriculum vitae of|from)\\b:?\\s*",
                                       AnyCase),
                lastFirst("^([\\w.' -]+), ([\\w-]+)(?: [A-Z]\\.?)?(?=$|\\t)", Pattern::UseUnicodePropertiesOption);
            const bool isLabelled = label.match(text).hasMatch();
            text.remove(label);
            if (const auto turned = lastFirst.match(text);
                turned.hasMatch() && isFirstName(turned.captured(2)) && !isFirstName(turned.captured(1).section(' ', 0, 0)))
                text = turned.captured(2) + ' ' + turned.captured(1);
            static const Pattern aside("\"[^\"]*\"|\\([^)]*\\)|\\b(?:mr|mrs|ms|dr)\\.\\s", AnyCase), between("\\t|\\||,| - | / |<");
            for (const QString& part : text.remove(aside).split(between)) tryName(part.simplified(), i, isLabelled, best);
        }
    }

    bool isFirstName(const QString& word) const { return words_.firstNames.contains(word.toLower()); }

    void tryName(const QString& text, qsizetype line, bool isLabelled, int& best) {
        static const Pattern name("^[\\p{L}][\\p{L}.'-]*(?: [\\p{L}.'-]+){1,4}$"),
            capitals("^(?:[\\p{Lu}][\\p{L}.'-]*|[\\p{Ll}]{2,3})(?: (?:[\\p{Lu}][\\p{L}.'-]*|[\\p{Ll}]{2,3}))*$");
        if (!name.match(text).hasMatch() || (text != text.toLower() && !capitals.match(text).hasMatch())) return;
        QStringList parts = text.split(' ');
        while (parts.size() > 2 && words_.letters.contains(QString(parts.last()).remove('.').toLower())) parts.removeLast();
        const QString email = lettersOf(person_.email.section('.', 0, -2));
        const auto inEmail = [&](const QString& word) { return lettersOf(word).size() > 2 && email.contains(lettersOf(word)); };

        qsizetype from = parts.size() - 1; // of the last name
        while (from > 1 && words_.particles.contains(parts[from - 1].toLower())) --from;
        if (from > 1 && words_.lastNames.contains(parts[from - 1].toLower()) && inEmail(parts[from - 1]) &&
            !inEmail(parts.mid(from).join(' ')))
            --from;
        const QString first = parts[0], last = parts.mid(from).join(' ');
        const bool isKnown = inEmail(last);
        const bool isUsual = parts.size() == 2 && isFirstName(first) && words_.lastNames.contains(last.toLower()); // "Tom Baker"
        if (!isKnown && !isUsual &&
            (WordsIn(text, words_.titles) || WordsIn(text, words_.companies) || text.contains("vitae", Qt::CaseInsensitive)))
            return;

        int points = (isFirstName(first) ? 30 : 0) + (words_.lastNames.contains(last.toLower()) ? 15 : 0) + (isLabelled ? 15 : 0) +
                     qMax(0, 25 - 5 * int(line));
        points += isKnown ? 35 : inEmail(first) ? 25 : 0;
        if (text == text.toUpper()) points += 10;
        if (!isHead(lines_[line])) points -= lines_[line].section == ResumeSection::Skills ? 10 : 20; // some begin with a list of skills
        if (points <= best) return;
        best = points;
        nameLine_ = line;
        const QString whole = AsName(first + ' ' + last);
        person_.firstName = whole.section(' ', 0, 0);
        person_.lastName = whole.section(' ', 1);
    }

    // The lines from the name on, then those above it.
    QList<qsizetype> fromName() const {
        QList<qsizetype> order;
        for (qsizetype i = nameLine_; i < lines_.size(); ++i) order.append(i);
        for (qsizetype i = nameLine_ - 1; i >= 0; --i) order.append(i);
        order.removeIf([this](qsizetype i) { return lines_[i].section == ResumeSection::References; });
        return order;
    }

    // --- Where he can be reached

    void findTelephone() {
        static const Pattern number("(?<![\\d-])(?:\\+?1[ .-]?)?\\(?(\\d{3})\\)?[ ./-]*(\\d{3})[ .-]?(\\d{4})(?!\\d)"),
            mobile("(?:\\bcell(?:ular)?|\\bmobile|\\bc)\\W*(?:phone)?\\W*$", AnyCase), fax("(?:\\bfax|\\bf)\\W*$", AnyCase),
            work("(?:\\bwork|\\boffice|\\bbusiness|\\bo|\\bw)\\W*(?:phone)?\\W*$", AnyCase),
            mobileBehind("^\\s*\\((?:cell|mobile|c|m)\\)", AnyCase), other("supervisor|manager:|reference", AnyCase);
        int best = 0;
        for (const qsizetype i : fromName()) {
            const QString& text = lines_[i].text;
            if (other.match(text).hasMatch()) continue;
            for (auto all = number.globalMatch(text); all.hasNext();) {
                const auto match = all.next();
                const QString before = text.left(match.capturedStart());
                if (fax.match(before).hasMatch()) continue;
                const bool isMobile = mobile.match(before).hasMatch() || mobileBehind.match(text.mid(match.capturedEnd())).hasMatch();
                const int sure = isMobile ? 98 : work.match(before).hasMatch() ? 65 : 95;
                if (sure <= best) continue;
                best = sure;
                person_.telephone = match.captured(1) + match.captured(2) + match.captured(3);
            }
            if (best >= 95 && i > nameLine_ + 8) return;
        }
    }

    void findAddress() {
        static const Pattern town("(?:^|[\\t|,]|\\s-)\\s*(\\p{L}[\\p{L}.' -]*?)(?:,\\s*|\\s+)\\(?(" + StatePattern() +
                                      ")\\b\\.?\\)?(?:,?\\s*(?:USA?|United States|Canada))?(?:,?\\s*(?:\\|\\s*)?(" + PostalCodePattern() +
                                      ")(?:-\\d{4})?\\b|(?=\\s*(?:$|[\\t|])))",
                                  AnyCase);
        const QList<qsizetype> order = fromName();
        for (const bool withCode : {true, false})
            for (qsizetype n = 0; n < order.size() && n < 14 && person_.town.isEmpty(); ++n) {
                const ResumeLine& line = lines_[order[n]];
                static const Pattern labels("\\b(?:city|town|state|province|zip|(?:zip|postal) code): *", AnyCase); // of a form
                const auto match = town.match(QString(line.text).remove(labels));
                if (!match.hasMatch() || match.captured(3).isEmpty() == withCode || (!withCode && !isPlace(match))) continue;
                if (!withCode && FindPeriod(line.text)) continue; // where he worked
                if (!withCode && !isHead(line) && (order[n] < nameLine_ || order[n] > nameLine_ + 3)) continue;
                person_.town = AsName(match.captured(1).trimmed());
                person_.state = StateCode(match.captured(2));
                person_.postalCode = plainCode(match.captured(3));
                townLine_ = order[n];
            }
        if (townLine_ < 0) return;
        for (const qsizetype i : {townLine_, townLine_ - 1, townLine_ - 2, townLine_ - 3, townLine_ + 1})
            if (i >= 0 && i < lines_.size() && person_.street.isEmpty()) findStreet(lines_[i].text, i);
    }

    // Without a postal code "I have worked in" would be a town in Indiana.
    static bool isPlace(const QRegularExpressionMatch& match) {
        const QString town = match.captured(1), state = match.captured(2);
        static const Pattern comma("[,(]");
        const bool isApart = match.captured().left(match.capturedStart(2) - match.capturedStart()).contains(comma);
        return town.count(' ') < 4 && (isApart || (state.size() == 2 && state == state.toUpper()));
    }

    void findStreet(const QString& text, qsizetype line) {
        static const Pattern label("^(?:(?:mailing |home |street )?address:?|street:)\\s*", AnyCase), between("\\t|\\||,|\\s-\\s|:\\s"),
            street(
                "^(?:\\d+[A-Z]?(?:-\\d+)?(?: [NSEW] \\d+)?(?: [\\p{L}\\d][\\w.'-]*){1,6}|p\\.? ?o\\.? box \\w+|(?:r\\.?r\\.?|rural route) "
                "?#?\\d+(?: box \\w+)?)$",
                AnyCase | Pattern::UseUnicodePropertiesOption),
            french("(?<=\\d),(?= (?:rue|av|avenue|boul|boulevard|ch|chemin|place|rang|route)\\b)", AnyCase), // "4521, rue Saint-Denis"
            number("\\d{3}[ .-]?\\d{4}$|^\\d+ (?:years|months)", AnyCase);
        static const Pattern rural("\\bbox\\b|^r\\.?r\\.? |^rural ", AnyCase); // its number is no unit's
        static const Pattern unitInside = [this] {
            QStringList units;
            for (const QString& unit : words_.units)
                if (unit != "#") units.append(Pattern::escape(unit));
            const QString one = "(?:(?:" + units.join('|') + ")\\b\\.?\\s*#?\\w{1,5}|#\\s*\\w{1,5})";
            return Pattern("\\s+(" + one + "(?:\\s+" + one + ")?)$", AnyCase);
        }();
        const QStringList parts = QString(text).remove(label).remove(french).split(between);
        for (qsizetype i = 0; i < parts.size(); ++i) {
            QString found = parts[i].simplified();
            if (number.match(found).hasMatch() || FindPeriod(found)) continue;
            QString unit;
            if (const auto inside = unitInside.match(found); inside.hasMatch() && !rural.match(found).hasMatch()) {
                unit = inside.captured(1);
                found.truncate(inside.capturedStart());
            }
            if (!street.match(found).hasMatch() && !(line != nameLine_ && isStreet(found))) continue;
            if (const QString next = parts.value(i + 1).simplified(); unit.isEmpty() && isUnit(next, line)) unit = next;
            if (const QString before = parts.value(i - 1).simplified(); unit.isEmpty() && namesUnit(before)) unit = before;
            if (unit.isEmpty() && line + 1 < townLine_ && namesUnit(lines_[line + 1].text)) unit = lines_[line + 1].text;
            person_.street = found == found.toLower() ? AsName(found) : found;
            person_.unit = unit == unit.toLower() ? AsName(unit) : unit;
            if (static const Pattern code('^' + PostalCodePattern() + '$'); person_.postalCode.isEmpty())
                for (const QString& part : parts)
                    if (code.match(part.trimmed()).hasMatch()) person_.postalCode = plainCode(part);
            return;
        }
    }

    static QString plainCode(const QString& text) {
        static const Pattern between("[\\s-]");
        return QString(text).remove(between).toUpper();
    }

    bool isStreet(const QString& text) const { // "One Market Plaza"
        static const Pattern inWords("^(?:one|two|three|four|five|six|seven|eight|nine|ten)\\s+\\S", AnyCase);
        return inWords.match(text).hasMatch() && WordsIn(text, words_.streets) == 3;
    }

    bool namesUnit(const QString& text) const { return text.size() <= 20 && (text.startsWith('#') || WordsIn(text, words_.units)); }

    bool isUnit(const QString& text, qsizetype line) const {
        if (text.isEmpty() || text.contains('@') || text.size() > 20) return false;
        if (namesUnit(text)) return true;
        return line + 1 == townLine_ && text.count(' ') < 3 && !text.at(0).isDigit() && !text.startsWith('('); // between street and town
    }

    const QList<ResumeLine>& lines_;
    const ResumeWords& words_;
    ReadPerson person_;
    qsizetype nameLine_ = 0, townLine_ = -1;
};

} // namespace

ReadPerson FindPerson(const QList<ResumeLine>& lines, const ResumeWords& words) { return PersonFinder(lines, words).Find(); }

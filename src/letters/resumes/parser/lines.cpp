/*
 * Turns the raw lines of a document into resume lines that know their section, and holds the
 * readers of dates, states, countries and names. ResumeLines drives the work: it cleans each line,
 * rejoins lines that were torn, takes off bullets, has FindHeadings look at the drafts, and then
 * walks them with a running section and part number. Joining comes after cleaning because its
 * patterns know only the plain hyphen, space and bullet. The larger patterns are put together from
 * month, year and date, which must be defined in that order.
 */
#include "letters/resumes/parser/headings.h"

#include <QDate>
#include <QLocale>
#include <QRegularExpression>

using Pattern = QRegularExpression;
static constexpr auto AnyCase = Pattern::CaseInsensitiveOption;

// --- Dates

// Also as they are called in Quebec and Mexico.
static const QString month =
    "(?<!\\p{L})(?:jan(?:uary|vier|v)?|feb(?:ruary|rero)?|f[\\x{E9}e]v(?:rier|r)?|mar(?:ch|s|zo)?|apr(?:il)?|avr(?:il)?|may|mai|june?|juin|"
    "july?|juil(?:l(?:et)?)?|aug(?:ust)?|ao[\\x{FB}u]t|sept?(?:ember|embre|iembre)?|oct(?:ober|obre|ubre)?|nov(?:ember|embre|iembre)?|"
    "dec(?:ember|embre)?|d\\x{E9}c(?:embre)?|enero|abr(?:il)?|mayo|junio|julio|ago(?:sto)?|dic(?:iembre)?)(?!\\p{L})\\.?";
static const QString year = "(?:19|20)\\d\\d";
// Like month and year it holds no capturing group, since FindPeriod counts its groups from 1 to 6
// and one more in here would shift them. The forms with a month and a four-digit year stand before
// the bare year, so that 2015-06 is first tried whole.
static const QString date = "(?:(?:\\d{1,2}(?:st|nd|rd|th)? )?" + month + "(?: \\d{1,2}(?:st|nd|rd|th)?)?,?(?: of| del?)? ?(?:" + year +
                            "|'\\d\\d(?!\\d))|" + month + "[-/](?:" + year +
                            "|\\d\\d(?!\\d))|(?:early|mid|late|spring|summer|fall|autumn|winter)(?:[ -]|,? of )" + year +
                            "|\\d{1,2}\\.\\d{1,2}\\." + year + "|\\d{1,2}/\\d{1,2}/(?:" + year + "|\\d\\d(?!\\d))|\\d{1,2}[-/.]" + year +
                            "|" + year + "[-/.](?:0[1-9]|1[0-2])(?!\\d)|" + year + "|(?:0?[1-9]|1[0-2])/\\d\\d(?![\\d/]))";

// Gives year-month, padded so that dates compare correctly as strings. The text must hold a
// number, as first() and last() are called unchecked; a match of date does, since each of its
// forms has a year. Without a known month, as in 2015 or early 2015, the result is 2015-01.
static QString yearMonth(QString text) {
    static const QStringList months{"jan", "feb", "mar", "apr", "may", "jun", "jul", "aug", "sep", "oct", "nov", "dec"};
    static const QHash<QString, int> others{{"spr", 3}, {"sum", 6},      {"fal", 9}, {"aut", 9},  {"ene", 1},
                                            {"fev", 2}, {"f\u00E9v", 2}, {"avr", 4}, {"abr", 4},  {"mai", 5},
                                            {"aou", 8}, {"ao\u00FB", 8}, {"ago", 8}, {"dic", 12}, {"d\u00E9c", 12}};
    static const Pattern numbers("\\d+"), dayFirst("^\\d+\\.\\d+\\."), dayOfMonth("^\\d+(?:[a-z]{2})? (?=\\p{L})", AnyCase);
    QStringList found;
    // The lookup by three letters needs the month in front: 5 May 2015 becomes May 2015.
    text.remove(dayOfMonth);
    for (auto all = numbers.globalMatch(text); all.hasNext();) found.append(all.next().captured());
    // In 12.06.2015 the day goes, which leaves 06 to be the month. In 6/12/2015 nothing is
    // dropped, so the month is 6 and the 12 is passed over.
    if (dayFirst.match(text).hasMatch()) found.removeFirst();
    const QString begin = text.trimmed().left(3).toLower();
    // indexOf gives -1 for what is no month; plus one, that makes 0, which stands for a month not
    // yet known.
    int yearIs = 0, monthIs = others.value(begin, int(months.indexOf(begin)) + 1);
    if (begin == "jui") monthIs = text.contains("juil", Qt::CaseInsensitive) ? 7 : 6;
    // Both ends are tested because in 2015-06 the last number is short too, but the year stands
    // first.
    if (found.last().size() < 3 && found.first().size() < 3) { // 4/95
        const int shortYear = found.takeLast().toInt();
        // Depends on the day the program runs: a two-digit year beyond the current one goes to the
        // 1900s, so 95 becomes 1995 and 04 becomes 2004.
        yearIs = shortYear + (shortYear > QDate::currentDate().year() % 100 ? 1900 : 2000);
    }
    for (const QString& number : std::as_const(found))
        if (number.size() == 4)
            yearIs = number.toInt();
        else if (!monthIs) // the day follows it
            monthIs = number.toInt();
    return QString("%1-%2").arg(yearIs).arg(qBound(1, monthIs, 12), 2, 10, QChar('0'));
}

// Finds the first period at or after from, with its position counted from the start of the text.
// An empty end stands for a period that goes on, as in 2014 - present or since 2014. Without a
// match the result is a default Period.
Period FindPeriod(const QString& text, qsizetype from) {
    static const QString until = "(?:\\s*(?:-|\\bto\\b:?|\\b(?:un?)?till?\\b|\\bthrough\\b|\\bthru\\b|\\x{E0}|\\bau?\\b|\\bal\\b|"
                                 "\\bhasta\\b|\\bend(?: date)?:)\\s*|\\t|\\s(?=\\d{"
                                 "1,2}/\\d|" +
                                 month + " ))",
                         today = "(?:the |till )?(?:present(?: "
                                 "day)?|heute|now|current(?:ly)?|today|date|ongoing|pr\\x{E9}sent|aujourd'hui|presente|actual(?:idad)?)\\b";
    // Groups 1 and 2 are full dates, 3 is a short end year, 4 and 5 are a month and the date whose
    // year it shares, 6 is the date after since. Words for today have no group, which leaves the
    // end empty. Backtracking matters: 2009-10 alone is first tried as October 2009, finds no
    // separator behind it, and is then read as 2009 to 2010.
    static const Pattern period("(?:\\b(?:from:?|start(?: date)?:)\\s*)?(?<![\\d/.-])(?:(" + date + ")" + until +
                                    "(?:(?:to|end date):?\\s*)?(?:(" + date + ")|" + today +
                                    "|'?(\\d\\d)(?![\\d/])|(?<=-)(?=\\s*(?:$|[\\t|)])))|(" + month + ")\\s*(?:-|to)\\s*(" + date +
                                    ")|(?:since|depuis|desde|seit) (" + date + "))(?!\\d)",
                                AnyCase);
    const auto match = period.match(text, from);
    if (!match.hasMatch()) return {};
    const auto at = [&](int part) { return match.captured(part).isEmpty() ? QString() : yearMonth(match.captured(part)); };
    QString start = at(1), end = at(2);
    if (!match.captured(3).isEmpty()) end = start.left(2) + match.captured(3) + "-01"; // 2014-16
    if (!match.captured(4).isEmpty()) {                                                // May - August 2015
        end = at(5);
        start = yearMonth(match.captured(4) + ' ' + end.left(4));
        // Nov - Feb 2015 would start in 2015-11, after its end in 2015-02, so the start moves to
        // 2014-11.
        if (start > end) start = yearMonth(match.captured(4) + ' ' + QString::number(end.left(4).toInt() - 1));
    }
    if (!match.captured(6).isEmpty()) start = at(6);
    return {match.capturedStart(), match.capturedLength(), start, end};
}

// Each match overwrites the one before, so the last date remains. It is kept as the end, with the
// start left empty.
Period FindLastDate(const QString& text) {
    static const Pattern any("(?<![\\d/.-])" + date + "(?!\\d)", AnyCase);
    Period last;
    for (auto all = any.globalMatch(text); all.hasNext();) {
        const auto match = all.next();
        last = {match.capturedStart(), match.capturedLength(), {}, yearMonth(match.captured())};
    }
    return last;
}

// --- States and provinces

static const QHash<QString, QString>& states() {
    // Keys are in lower case because StateCode lowers its text. It leaves accents alone, which is
    // why Quebec needs both spellings.
    static const QHash<QString, QString> all{{"alabama", "AL"},       {"alaska", "AK"},         {"arizona", "AZ"},
                                             {"arkansas", "AR"},      {"california", "CA"},     {"colorado", "CO"},
                                             {"connecticut", "CT"},   {"delaware", "DE"},       {"district of columbia", "DC"},
                                             {"florida", "FL"},       {"georgia", "GA"},        {"hawaii", "HI"},
                                             {"idaho", "ID"},         {"illinois", "IL"},       {"ill", "IL"},
                                             {"indiana", "IN"},       {"iowa", "IA"},           {"kansas", "KS"},
                                             {"kentucky", "KY"},      {"louisiana", "LA"},      {"maine", "ME"},
                                             {"maryland", "MD"},      {"massachusetts", "MA"},  {"michigan", "MI"},
                                             {"minnesota", "MN"},     {"mississippi", "MS"},    {"missouri", "MO"},
                                             {"montana", "MT"},       {"nebraska", "NE"},       {"nevada", "NV"},
                                             {"new hampshire", "NH"}, {"new jersey", "NJ"},     {"new mexico", "NM"},
                                             {"new york", "NY"},      {"north carolina", "NC"}, {"north dakota", "ND"},
                                             {"ohio", "OH"},          {"oklahoma", "OK"},       {"oregon", "OR"},
                                             {"pennsylvania", "PA"},  {"rhode island", "RI"},   {"south carolina", "SC"},
                                             {"south dakota", "SD"},  {"tennessee", "TN"},      {"texas", "TX"},
                                             {"utah", "UT"},          {"vermont", "VT"},        {"virginia", "VA"},
                                             {"washington", "WA"},    {"west virginia", "WV"},  {"wisconsin", "WI"},
                                             {"wyoming", "WY"},       {"alberta", "AB"},        {"british columbia", "BC"},
                                             {"manitoba", "MB"},      {"new brunswick", "NB"},  {"newfoundland and labrador", "NL"},
                                             {"newfoundland", "NL"},  {"nova scotia", "NS"},    {"northwest territories", "NT"},
                                             {"nunavut", "NU"},       {"ontario", "ON"},        {"prince edward island", "PE"},
                                             {"quebec", "QC"},        {"québec", "QC"},         {"saskatchewan", "SK"},
                                             {"yukon", "YT"},         {"puerto rico", "PR"},    {"virgin islands", "VI"},
                                             {"guam", "GU"}};
    return all;
}

// Keys lack their last period, because StateCode chops one before it looks: B.C. becomes b.c and
// gives BC.
static const QHash<QString, QString> shortStates{{"ont", "ON"},  {"que", "QC"},  {"alta", "AB"},  {"sask", "SK"}, {"b.c", "BC"},
                                                 {"n.b", "NB"},  {"n.s", "NS"},  {"d.c", "DC"},   {"n.j", "NJ"},  {"n.y", "NY"},
                                                 {"mass", "MA"}, {"conn", "CT"}, {"calif", "CA"}, {"mich", "MI"}, {"minn", "MN"},
                                                 {"wis", "WI"},  {"fla", "FL"},  {"tex", "TX"},   {"tenn", "TN"}, {"penn", "PA"},
                                                 {"ariz", "AZ"}, {"colo", "CO"}, {"okla", "OK"},  {"ala", "AL"},  {"nebr", "NE"}};

// Tries the two-letter codes, then full names, then abbreviations, so il, Illinois and Ill. give
// IL. Anything else gives an empty string.
QString StateCode(const QString& text) {
    QString name = text.trimmed();
    if (name.endsWith('.')) name.chop(1);
    static const QStringList codes = states().values();
    if (codes.contains(name.toUpper())) return name.toUpper();
    return states().value(name.toLower(), shortStates.value(name.toLower()));
}

// The codes come first and the names follow in the arbitrary order of a hash, so when case is
// ignored the pattern alone could stop at the Il of Illinois. What follows it in a larger pattern,
// such as the postal code in withTownApart, forces the match on to the whole name.
const QString& StatePattern() {
    static const QString pattern =
        "(?:" + QStringList(states().values() + states().keys() + shortStates.keys()).replaceInStrings(".", "\\.").join('|') + ")";
    return pattern;
}

const QString& PostalCodePattern() {
    static const QString pattern = "(?:\\d{5}|[A-Z]\\d[A-Z][ -]?\\d[A-Z]\\d)";
    return pattern;
}

bool IsCountry(const QString& text) {
    static const QSet<QString> all = [] {
        QSet<QString> names{"uk", "england", "scotland", "wales", "korea", "holland", "burma", "ivory coast", "czech republic"};
        for (int country = QLocale::AnyCountry + 1; country <= QLocale::LastCountry; ++country)
            names.insert(QLocale::countryToString(QLocale::Country(country)).toLower());
        return names;
    }();
    static const Pattern accents("\\p{Mn}"); // "M\u00E9xico"
    const QString name = text.trimmed().toLower();
    // Decomposing splits an accented letter into the letter and a mark, which is then removed. The
    // plain lookup comes first, as a listed name that has an accent itself would be missed without
    // it.
    return all.contains(name) || all.contains(name.normalized(QString::NormalizationForm_D).remove(accents));
}

// --- Lines

QString AsName(const QString& text) {
    if (text.size() < 5 && !text.contains(' ') && text == text.toUpper()) return text; // UPS
    if (text != text.toLower() && text != text.toUpper()) {
        QStringList words = text.split(' '); // "SIOBHAN McALLISTER", in which one word tells more than the others
        bool mixed = false;
        // Words of one or two letters do not count, so UNIVERSITY of ILLINOIS is still recased
        // below.
        for (const QString& word : std::as_const(words)) mixed |= word.size() > 2 && word.mid(1) != word.mid(1).toUpper();
        static const Pattern mac("^(Mc|Mac|De|Le|La|O')([A-Z]{3,})$");
        for (QString& word : words)
            if (const auto match = mac.match(word); match.hasMatch())
                word = match.captured(1) + match.captured(2).left(1) + match.captured(2).mid(1).toLower();
        if (mixed) return words.join(' ');
    }
    // A letter is raised when the character before it is neither letter nor digit, so o'brien
    // becomes O'Brien.
    QString name = text.toLower();
    bool begins = true;
    for (qsizetype i = 0; i < name.size(); ++i) {
        if (begins) name[i] = name[i].toUpper();
        begins = !name[i].isLetterOrNumber();
        // In men's only one letter stands between the apostrophe and the end or a space, so the s
        // stays small.
        if (name[i] == '\'' && (i + 2 >= name.size() || name[i + 2] == ' ')) begins = false; // a genitive
        // M is a capital only where a word begins, so mcallister becomes McAllister while emcee
        // keeps its small letters.
        if (name[i] == 'c' && name[i - 1] == 'M') begins = true;                             // never the first, which is a capital by now
    }
    return name;
}

QStringList PartsOf(const QString& text) {
    // A comma does not split before three digits or a company ending, so 10,000 stays whole. A
    // period needs four letters before it, or two capitals after a space, so St. Charles is not
    // cut. The (?-i:) groups make case count again where a capital is required.
    static const Pattern between(
        "\\t|\\||,(?!\\d{3}\\b|\\s*(?:inc|llc|l\\.l\\.c|llp|ltd|corp|co|pc|plc|s\\.a|gmbh)\\b)|;|:\\s|\\s-+\\s|\\s-$|^-\\s|["
        "()]|(?<=[a-z]{4})\\.(?:\\s+(?=(?-i:[A-Z]))|\\s*$)|(?-i:(?<=\\s[A-Z]{2})\\.\\s+(?=[A-Z][a-z]))",
        AnyCase);
    QStringList parts;
    for (const QString& part : text.split(between)) {
        const QString plain = part.trimmed();
        if (plain.size() > 1) parts.append(plain);
    }
    return parts;
}

namespace {

// In the result a tab means a gap between columns, and an empty string a blank line or a drawn
// rule. Dashes are unified before rules are looked for, so a row of long dashes counts as one too.
QString cleaned(QString line) {
    for (QChar& c : line) {
        const ushort code = c.unicode();
        if (code == 0x2018 || code == 0x2019 || code == '`' || code == 0xB4)
            c = '\'';
        else if (code == 0x201C || code == 0x201D)
            c = '"';
        else if ((code >= 0x2010 && code <= 0x2015) || code == 0x2212)
            c = '-';
        else if (code == 0xA0 || (code >= 0x2000 && code <= 0x200A) || code == 0x202F)
            c = ' ';
        else if (code == 0xB7 || code == 0x25AA || code == 0x25CF || code == 0x25E6 || code == 0x2023 || code == 0x25A0 || code == 0xF0B7)
            c = QChar(0x2022);
    }
    // A star with a space behind it at the start of a line is spared by marks, since ResumeLines
    // reads it as a bullet.
    static const Pattern invisible("[\\x{200B}-\\x{200F}\\x{FEFF}\\x{AD}\\r]"), rule("^[\\s_=*#~-]*$"),
        marks("^\\s*#+\\s+|\\*\\*|(?<=\\S)\\*(?=\\s|$)|(?<!\\S)\\*(?=\\S)"), gap("(?<=\\S)(?:\\s*(?:\\t|\\.{3,})\\s*|\\s{2,})(?=\\S)"),
        dashes("(?<=\\s)--+(?=\\s)");
    line.remove(invisible);
    if (rule.match(line).hasMatch()) return {};
    line.remove(marks).replace(dashes, "-");
    static const Pattern spaced("^\\s*(?:\\S )+\\S(?:(?:\\t|\\s{2,})(?:\\S\\.|(?:\\S )+\\S))*\\s*$"), wide("\\t|\\s{2,}");
    // "J O H N  D O E" has seven spaces and passes. It is split at the wide gap first, or it would
    // end up as JOHNDOE.
    if (line.count(' ') > 4 && spaced.match(line).hasMatch()) { // J O H N
        QStringList words = line.trimmed().split(wide);
        for (QString& word : words) word.remove(' ');
        return words.join(' ');
    }
    return line.trimmed().replace(gap, "\t");
}

// Tells whether next carries on line, to be joined with a space. Two lines of just a month and
// year are joined as well: FindPeriod then reads May 2014 June 2015 as a period, since it takes a
// space before a month for a separator.
bool isTorn(const QString& line, const QString& next) {
    static const Pattern endsInPeriod(date + "\\s*(?:-|to)$", AnyCase),
        goesOnInPeriod("^(?:" + date + "|present|now|current|today)\\b", AnyCase), endsInMonth("\\b" + month + "$", AnyCase),
        beginsWithYear("^" + year + "\\b"), endsInState("\\b[A-Z]{2}$"), beginsWithCode('^' + PostalCodePattern() + "\\b"),
        goesOn("\\s(?:of|and|&|for|the|at)$"), rest("^(?:College|University)$"), onlyDate('^' + month + " " + year + '$', AnyCase);
    if (next.isEmpty()) return false;
    return (endsInPeriod.match(line).hasMatch() && goesOnInPeriod.match(next).hasMatch()) ||
           (endsInMonth.match(line).hasMatch() && beginsWithYear.match(next).hasMatch()) ||
           (endsInState.match(line).hasMatch() && beginsWithCode.match(next).hasMatch()) || goesOn.match(line).hasMatch() ||
           rest.match(next).hasMatch() || (onlyDate.match(line).hasMatch() && onlyDate.match(next).hasMatch());
}

bool isTornAddress(const QString& line, const QString& next) { // for mail
    // The break lies either behind the @ or right before it. The whole pattern keeps a complete
    // address from swallowing the next line.
    static const Pattern begin("[\\w.+%-]+@[\\w.-]*$"), whole("@[\\w.-]+\\.[A-Za-z]{2,4}$"),
        end("^(?:[\\w.-]*\\.[A-Za-z]{2,4}|com|net|org|edu)$"), name("[\\w.+%-]{3,}$"), domain("^@[\\w-]+\\.[\\w.-]+$");
    return (begin.match(line).hasMatch() && !whole.match(line).hasMatch() && end.match(next).hasMatch()) ||
           (name.match(line).hasMatch() && domain.match(next).hasMatch());
}

// A paragraph in lines of its own, as plain texts have them.
bool isSentence(const QString& line, const QString& next) {
    // A next line in lower case is enough to go on; otherwise it needs more than three spaces, and
    // line must not end in punctuation or a year. ResumeLines tests the joined line again, so a
    // whole paragraph can be gathered.
    static const Pattern end("(?:[.:!?]|\\b" + year + ")$"), own("^(?:\\x{2022}|[*+>-])\\s|\\t|\\s-\\s|\\|");
    return line.size() > 65 && line.count(' ') > 8 && !next.isEmpty() && !own.match(line).hasMatch() && !own.match(next).hasMatch() &&
           !FindPeriod(next) && (next.at(0).isLower() || (next.count(' ') > 3 && !end.match(line).hasMatch()));
}

// "12 Main St Chicago, IL 60601" gets the comma before its town, and "Gary | Indiana 46402" that behind it.
QString withTownApart(QString line, const ResumeWords& words) {
    static const Pattern barred("(?<=\\p{L})\\s*[|\\x{2022}]\\s*(?=" + StatePattern() + "\\.?,? " + PostalCodePattern() + "\\b)", AnyCase);
    line.replace(barred, ", ");
    static const QString behind = ",? " + StatePattern() + "\\.?,? " + PostalCodePattern() + "\\b";
    // State and code are only looked ahead at, so capturedEnd() is where the untouched rest of the
    // line begins.
    static const Pattern stateAndCode(behind, AnyCase), place("^(.*\\d[^,\\t|\\x{2022}]* [^,\\t|\\x{2022}]+)(?=" + behind + ")", AnyCase),
        digit("^\\d+(?!\\d|(?:st|nd|rd|th)$)", AnyCase); // but "47th Street"
    static const QSet<QString> ends{"st",    "street", "ave",  "avenue", "rd",        "road", "dr",
                                    "drive", "ln",     "lane", "blvd",   "boulevard", "ct",   "court"};
    if (!stateAndCode.match(line).hasMatch()) return line; // said at once; to look for a street takes long in a paragraph
    const auto match = place.match(line);
    if (!match.hasMatch()) return line;
    QStringList parts = match.captured(1).split(' ');
    const auto word = [&](qsizetype at) { return parts[at].toLower().remove('.'); };
    // The word at 0 may be the house number and is no unit. The \d in the lookahead of digit keeps
    // 47th from matching by its 4 alone.
    const auto isUnit = [&](qsizetype at) { return at > 0 && (parts[at].startsWith('#') || parts[at].contains(digit)); };
    // Starts at the last word but one, as a word must remain for the town. In 12 Main St Park
    // Ridge, Park is skipped because it follows St; if words.streets has st, the comma goes behind
    // St. An existing comma ends the search.
    for (qsizetype at = parts.size() - 2; at > 0 && !parts[at].endsWith(','); --at) {
        const bool isTown = ends.contains(word(at - 1)) || isUnit(at - 1); // "12 Main St Park Ridge", "5 Oak Rd St. Charles"
        if (!isUnit(at) && (isTown || !words.streets.contains(word(at)))) continue;
        parts[at] += ',';
        return parts.join(' ') + line.mid(match.capturedEnd());
    }
    return line;
}

bool isHeadOfTable(const DocumentLine& line, const DocumentLine& next) {
    // The gaps are the tabs made by cleaned, so a head has at least three columns. The row below
    // may have fewer tabs but not more.
    const qsizetype gaps = line.text.count('\t');
    return gaps > 1 && next.text.contains('\t') && next.text.count('\t') <= gaps && line.isStrong && !next.isStrong &&
           !FindPeriod(line.text) && FindPeriod(next.text);
}

} // namespace

QList<ResumeLine> ResumeLines(const QList<DocumentLine>& document, const ResumeWords& words) {
    static const Pattern quote("^(?:> ?)+"); // of a mail that was answered or forwarded
    // More than a third of the lines must begin with the mark: of ten lines four are enough (12 >
    // 10), three are not. Otherwise > is left to be read as a bullet below.
    const bool isQuoted =
        std::count_if(document.begin(), document.end(), [](const DocumentLine& line) { return line.text.startsWith('>'); }) * 3 >
        document.size();
    QList<DocumentLine> raw;
    QList<qsizetype> indents;
    for (const DocumentLine& line : document) {
        static const Pattern blanks("^ *");
        raw.append(line);
        indents.append(blanks.match(line.text).capturedLength());
        raw.last().text = withTownApart(cleaned(isQuoted ? QString(line.text).remove(quote) : line.text), words);
    }
    // After a join i stays, so that the longer line is tested against the one that moved up. Blank
    // lines are not joined, which keeps paragraphs apart.
    for (qsizetype i = 0; i + 1 < raw.size();) {
        static const Pattern hyphen("\\p{L}-$"), capital("^\\p{Lu}\\p{L}+$");
        const QString &line = raw[i].text, &next = raw[i + 1].text;
        // Joined without a space: a name cut at its hyphen, as Smith- and Jones, or a mail
        // address.
        const bool isTornName = (hyphen.match(line).hasMatch() && capital.match(next).hasMatch()) || isTornAddress(line, next);
        const bool isTitle = raw[i].isStrong && !raw[i + 1].isStrong; // "Good at"
        if (line.isEmpty() || isTitle || raw[i + 1].isItem || !(isTornName || isTorn(line, next) || isSentence(line, next))) {
            ++i;
            continue;
        }
        raw[i].text += (isTornName ? QString() : QString(' ')) + raw.takeAt(i + 1).text;
        // indents runs parallel to raw and must lose the same entry, or later lines would get the
        // wrong indent.
        indents.removeAt(i + 1);
    }

    static const Pattern seam(QString(" *%1 *").arg(DocumentLine::Seam));
    QList<DraftLine> drafts;
    bool afterBlank = false;
    for (qsizetype i = 0; i < raw.size(); ++i) {
        DocumentLine& line = raw[i];
        if (line.text.isEmpty()) {
            afterBlank = true;
            continue;
        }
        static const Pattern duration(
            "^\\(?\\d+ (?:years?|yrs?|months?|mos?)(?:,? \\d+ (?:months?|mos?))?\\)?$"); // as some sites reckon it
        // Skipped without clearing afterBlank, so a blank line before it still counts for the line
        // that follows.
        if (duration.match(line.text).hasMatch()) continue;
        // A + before a digit is no bullet, as it may begin a phone number.
        static const Pattern bullet("^(?:\\x{2022}|[*>-]|\\+(?!\\d))\\s*(?=\\S)");
        if (const auto mark = bullet.match(line.text); mark.hasMatch()) {
            line.isItem = true;
            line.text.remove(0, mark.capturedLength());
        }
        line.text.replace(QChar(0x2022), '|');
        // Both readings of a seam are kept, a column gap in parted and a space in text; the last
        // loop chooses between them.
        const QString parted = QString(line.text).replace(seam, "\t");
        line.text.replace(seam, " ");
        drafts.append({line, parted, indents[i], afterBlank, {}});
        afterBlank = false;
    }
    FindHeadings(drafts, words);

    // The row that moves up to i goes untested, which loses nothing: isHeadOfTable has just found
    // it not strong, so it cannot be a head itself.
    for (qsizetype i = 0; i + 1 < drafts.size(); ++i) // "Company | What I did | When" names no job
        if (isHeadOfTable(drafts[i].line, drafts[i + 1].line)) drafts.removeAt(i);

    QList<ResumeLine> lines;
    ResumeSection section = ResumeSection::Head;
    int part = 0;
    for (const DraftLine& draft : std::as_const(drafts)) {
        QString text = draft.line.text;
        const auto& heading = draft.heading;
        const bool isEmployers = section == ResumeSection::Jobs && heading && heading->section == ResumeSection::Contact &&
                                 !heading->rest.isEmpty(); // "Address: 400 Main St"
        if (heading && !isEmployers) {
            if (heading->section == ResumeSection::References && section == ResumeSection::Head && !heading->rest.isEmpty()) {
                // Raising part before and after gives this line a part of its own, while section
                // stays Head for what follows.
                lines.append({heading->rest, heading->section, ++part, false, draft.afterBlank}); // one line before all others
                ++part;
                continue;
            }
            section = heading->section;
            ++part;
            // A heading alone on its line leaves no text and adds no line, but has still begun a
            // new part.
            text = heading->rest.trimmed();
        } else if (section == ResumeSection::Jobs || section == ResumeSection::Schools ||
                   (section == ResumeSection::Head && lines.size() > 5)) {
            // With 15 or more spaces the line is kept as running text, in which a seam is only a
            // space.
            if (text.count(' ') < 15) text = draft.parted;
        }
        if (!text.isEmpty()) lines.append({text, section, part, draft.line.isItem, draft.afterBlank, draft.line.size});
    }
    return lines;
}

/*
 * Reads the schools, the date each was finished and the field of study out of a resume's lines.
 * The Schools section comes first: schoolIn looks for a name in each of its lines, and if none has
 * one, the first likely part is taken as a guess. When that gives nothing either, the lines of the
 * whole resume are tried, if a date stands in them or just below. Each school is kept with the
 * text around it, from which complete reads a missing date and the field.
 */
#include "letters/resumes/parser/findings.h"

#include <QRegularExpression>

using Pattern = QRegularExpression;
static constexpr auto AnyCase = Pattern::CaseInsensitiveOption;

// When he finished: the end of a period; nothing while it goes on.
static QString finishedIn(const QString& text) {
    // Whichever ends further to the right in the text wins, and a tie goes to the period, so the
    // second year of "2005 - 2009" isn't taken for a date of its own.
    const Period last = FindLastDate(text), whole = FindPeriod(text);
    return whole.at + whole.length >= last.at + last.length ? whole.end : last.end;
}

static QString schoolIn(const QString& line, const ResumeWords& words) {
    // "I finished Central High School in 2009."
    static const Pattern told("\\bI (?:[a-z]+ ){0,5}?(?:the )?(\\p{Lu}[\\p{L}.'&-]+(?: (?:(?:of|and|&|the|de|at) )*\\p{Lu}[\\p{L}'&-]*)+)");
    // Without a match the captured text is empty, which names no school, and the parts of the line
    // are tried instead.
    if (const auto match = told.match(line); NamesSchool(match.captured(1), words)) return AsName(match.captured(1));
    static const Pattern in("\\s+in\\s*$"), before("^.*\\b(?:at|from)\\s+(?=[A-Z])"),
        year("\\s+(?:in\\s+)?(?:19|20)\\d\\d\\.?$|^(?:19|20)\\d\\d(?:\\s*-\\s*(?:19|20)\\d\\d)?\\s+"),
        paper("diploma|equivalen|degree|^some ", AnyCase), goesOn("\\s(?:and|in|where|when|from|since|with|to|until)\\s(?=\\p{Ll}|\\d)");
    for (QString part : PartsOf(line)) {
        if (!NamesSchool(part, words) || words.schools.contains(part.toLower()) || paper.match(part).hasMatch()) continue;
        // "Graduated from Knox College" loses its start, but only if no school word is cut away
        // and the rest still names a school.
        if (const auto match = before.match(part);
            match.hasMatch() && !WordsIn(match.captured(), words.schools) && NamesSchool(part.mid(match.capturedEnd()), words))
            part = part.mid(match.capturedEnd());
        if (part.count(' ') > 6) part = part.section(goesOn, 0, 0); // of a sentence
        // "Knox College in May 2009" loses the date first and then the "in" that is left at the
        // end.
        if (const Period date = FindLastDate(part); date && date.at + date.length == part.size())
            part = part.left(date.at).remove(in).trimmed();
        part.remove(year);
        // A single word is too little for a name, so the next part gets its turn.
        if (part.contains(' ')) return AsName(part);
    }
    return {};
}

// What he studied: behind a degree.
static QString fieldIn(QString lines, const ResumeWords& words) {
    // In "Bachelor of Science in Nursing" the words after "of" are refused because they begin with
    // "Science", so the match moves on to "Science in" and gives "Nursing".
    static const Pattern of(
        "^(?:.*?\\b(?:science|arts|business|degree|certificate|diploma|associate's|associate|bachelor's|bachelor|master's|master|[A-Z]\\.["
        "A-Z.]+|[A-Z]{2,4})) (?:in|of) (?!science|arts|applied)(.+)$",
        AnyCase),
        directly("^(?:(?:[A-Z]\\.){2,4}|BS|BA|AA|AS|AAS|MS|MA|MBA|[BM]\\.?Sc\\.?|B\\.?Comm?\\.?) ([A-Z].+)$");
    static const Pattern shortened("\\s*\\((?:[A-Z]\\.?){2,5}\\)"), where("\\s(?:from|at)\\s"),
        named("^(?:major|field of study|concentration)$", AnyCase);
    const QStringList parts = PartsOf(lines.remove(shortened)); // "Bachelor of Arts (B.A.) in Psychology from Knox College"
    for (qsizetype i = 0; i < parts.size(); ++i) {
        const QString part = parts[i].section(where, 0, 0);
        if (WordsIn(part, words.schools)) continue;
        if (const auto match = of.match(part); match.hasMatch()) return match.captured(1);
        if (const auto match = directly.match(part); match.hasMatch()) return match.captured(1);
        // A label alone in its part has its value in the next one, or nothing if it is the last.
        if (named.match(part).hasMatch()) return parts.value(i + 1);
        const QString next = parts.value(i + 1);
        // A short degree may be followed by its field, but also by a school, a date or a place.
        // The part after next is looked at too, since a state there means that this one is a city.
        if (WordsIn(parts[i], words.degrees) && parts[i].count(' ') < 4 && !next.isEmpty() && !next.at(0).isDigit() &&
            !WordsIn(next, words.schools) && !words.degrees.contains(next.toLower()) && !FindLastDate(next) && StateCode(next).isEmpty() &&
            StateCode(parts.value(i + 2)).isEmpty())
            return next;
    }
    return {};
}

QList<ReadSchool> FindSchools(const QList<ResumeLine>& lines, const ResumeWords& words, const QList<ReadJob>& jobs) {
    QList<ReadSchool> schools;
    // It runs in step with schools: whoever appends to one must append to the other, as complete
    // reads both by the same index.
    QStringList around; // the lines of each
    const auto complete = [&] {
        for (qsizetype i = 0; i < schools.size(); ++i) {
            if (schools[i].date.isEmpty()) schools[i].date = finishedIn(around[i]);
            schools[i].field = fieldIn(around[i], words);
        }
    };
    QString above;
    bool isNameFirst = false;
    int part = -1;
    for (const ResumeLine& line : lines) {
        if (line.section != ResumeSection::Schools) continue;
        const QString name = schoolIn(line.text, words);
        // The first line of each part decides the layout: if it names a school, nameless lines
        // belong to the school above them, otherwise to the one that follows, except for a line
        // that is nothing but a date.
        if (line.part != part) isNameFirst = !name.isEmpty();
        part = line.part;
        if (!name.isEmpty()) {
            schools.append({name, finishedIn(line.text), {}, true}); // beside it: what follows may have dates of its own
            around.append(above + line.text);
            above.clear();
        } else if (!schools.isEmpty() &&
                   (isNameFirst || qMax(FindLastDate(line.text).length, FindPeriod(line.text).length) == line.text.size())) {
            around.last() += '\t' + line.text;
        } else {
            above += line.text + '\t';
        }
    }
    // No school has been found if this does anything, so above still holds all lines of the
    // section. The first part that fits ends the search, because schools is no longer empty.
    for (const ResumeLine& line : lines) { // no word tells which it is
        if (line.section != ResumeSection::Schools) continue;
        for (const QString& name : PartsOf(line.text))
            if (schools.isEmpty() && name.contains(' ') && !WordsIn(name, words.degrees) && !name.at(0).isDigit()) {
                schools.append({AsName(name), {}, {}, false});
                around.append(QString(above).remove(name)); // which isn't what he studied
            }
    }
    // The dates and fields must be filled in before the list is copied out.
    if (!schools.isEmpty()) return complete(), schools;

    for (qsizetype i = 0; i < lines.size(); ++i) {
        const ResumeLine& line = lines[i];
        if (line.section == ResumeSection::References || line.isBullet || FindPeriod(line.text)) continue;
        QString text = line.text;
        // The date may stand on the line below, if that is of the same part and has no period of
        // its own.
        if (i + 1 < lines.size() && !FindPeriod(lines[i + 1].text) && lines[i + 1].part == line.part) text += '	' + lines[i + 1].text;
        if (!FindLastDate(text)) continue;
        const QString name = schoolIn(line.text, words);
        // A school where he worked is an employer, not one he attended.
        if (name.isEmpty() || std::any_of(jobs.begin(), jobs.end(), [&](const ReadJob& job) { return job.employer == name; })) continue;
        schools.append({name, {}, {}, true});
        // The line below is added only if this one has no date, or its date would be read in place
        // of the right one.
        around.append(FindLastDate(line.text) ? line.text : text);
    }
    complete();
    return schools;
}

/*
 * Finds the jobs of a resume by its periods. collect walks the lines of a section and makes one
 * entry for a period, either from a sentence with readSentences or with add, which gathers the
 * texts around it as parts. When all entries are there, Find lets the clear ones vote on whether
 * the employer or the title comes first, and told uses that to choose between the parts, hands
 * employers down to further positions, adds descriptions and sorts. The entries in found_ stay in
 * the order of the lines, and several steps look at the neighbour before or after.
 */
#include "letters/resumes/parser/findings.h"

#include <QRegularExpression>

using Pattern = QRegularExpression;
static constexpr auto AnyCase = Pattern::CaseInsensitiveOption;

namespace {

// Each period in the section is a job. Its title and employer stand around it, in every resume in another way but
// within one mostly in the same.
class JobFinder {
public:
    JobFinder(const QList<ResumeLine>& lines, const ResumeWords& words, const QString& town) : lines_(lines), words_(words), town_(town) {}

    QList<ReadJob> Find() {
        collect([](const ResumeLine& line) { return line.section == ResumeSection::Jobs; });
        // Taken before the other sections are tried: what they yield is never sure and needs an
        // employer.
        const bool inSection = !found_.isEmpty();
        // Each further place is tried only while nothing has been found. Lines in the first person
        // are left out here, as they belong to a letter.
        if (!inSection)
            collect([](const ResumeLine& line) {
                static const Pattern letter("\\b(?:I|my|me)\\b");
                return (line.section == ResumeSection::Head || line.section == ResumeSection::Summary ||
                        line.section == ResumeSection::Contact) &&
                       !letter.match(line.text).hasMatch();
            });
        if (found_.isEmpty()) // below a heading that means something else
            collect([](const ResumeLine& line) { return line.section == ResumeSection::Papers || line.section == ResumeSection::Skills; });
        // The last resort reads whole sentences only, since a bare period in an unknown section
        // may be about something else.
        if (found_.isEmpty())
            for (qsizetype i = 0; i < lines_.size(); ++i)
                if (lines_[i].section != ResumeSection::References && lines_[i].section != ResumeSection::Aim) readSentences(i);
        // Only the sign is used later. Three jobs with the employer first and one with the title
        // first give 2, and the employer is then preferred in front. Pairs below 3 points are too
        // doubtful to vote.
        int employerFirst = 0; // in most of them
        for (const Found& job : std::as_const(found_))
            if (const Pair pair = choose(job.parts, 0); pair.title >= 0 && pair.employer >= 0 && pair.points >= 3)
                employerFirst += pair.employer < pair.title ? 1 : -1;
        return told(employerFirst, inSection);
    }

private:
    // The sentences fill this by position in braces, so the order of the first six fields must
    // stay. Lines first to last belong to the job, both included; what follows last is its
    // description.
    struct Found {
        Period period;
        QStringList parts;
        QString employer, title; // by their labels
        qsizetype first, last;   // lines that tell them
        QString department = {}; // an employer when nothing else is, and so is what stands in brackets
        bool isSure = true;
        bool isTold = false; // in a sentence, which would name his employer
    };
    // Places in the list of parts, -1 for none; -100 means that no two parts have been compared.
    struct Pair {
        int title = -1, employer = -1, points = -100;
    };

    template <class In>
    void collect(const In& in) {
        // How many header lines stand above a period, measured once at the first period of a part
        // and kept for the others; -1 means not measured yet.
        int above = -1, part = -1;
        for (qsizetype i = 0; i < lines_.size(); ++i) {
            const ResumeLine& line = lines_[i];
            if (!in(line)) continue;
            if (line.part != part) above = -1;
            part = line.part;
            // A line told in sentences is done with; going on would make a second entry from the
            // same period.
            if (!line.isBullet && readSentences(i)) continue;
            // A year alone stands in for a period only within the jobs. The loop below then finds
            // nothing in this line, so it is not added twice.
            if (const Period year = line.section == ResumeSection::Jobs && !FindPeriod(line.text) ? onlyYear(line) : Period()) {
                add(i, 0, year, 0);
                found_.last().isSure = false;
            }
            qsizetype from = 0;
            // A line may hold several periods. Each search starts behind the one before, and so
            // does the text that goes to the next job.
            while (const Period period = FindPeriod(line.text, from)) {
                static const Pattern since("^(?:since|from|depuis|desde|seit)\\b", AnyCase);
                const int titled = WordsIn(PartsOf(line.text.left(period.at)).value(0), words_.titles);
                // One character behind the period, such as a full stop or a bracket, does not
                // count as going on.
                const bool goesOn = period.at + period.length + 1 < line.text.size();
                // A bullet is a job of its own only if it says so. With text behind the period its
                // first part must be a full title; at the end of the line a period that begins
                // with "since" or "from" needs at least some title word.
                if (line.isBullet && period.at > 0 && (goesOn ? titled != 3 : !titled && since.match(line.text.mid(period.at)).hasMatch()))
                    break; // what he did in that time
                if (above < 0) above = headerLines(i);
                add(i, from, period, above);
                from = period.at + period.length;
            }
        }
    }

    // "Since May 2019 I have been working as a cook at the Blue Door in Joliet."
    bool readSentences(qsizetype i) {
        // An employer is a run of capitalized words that small ones like "of" may join, as in
        // "Bank of Joliet". A title follows "as a", "was the" and the like and has up to five
        // words.
        static const QString employer = "(\\p{Lu}[^\\s,.;]*(?:\\s+(?:(?:of|by|and|&|the|de|la)\\s+)?\\p{Lu}[^\\s,.;]*)*)",
                             title =
                                 "\\b(?:as|was|am|been|became)\\s+(?:an?|the)\\s+([^\\s,;]+(?:\\s+(?!(?:at|with|for)\\s)[^\\s,;]+){0,4}?)";
        // Two small letters, digits or brackets must stand before the full stop, so "St. Paul" is
        // not cut in two. "Before that" and "after that" also begin a new job.
        static const Pattern sentences("(?<=[a-z\\d)]{2}[.!])\\s+(?=[A-Z])|,?\\s+(?:and\\s+)?(?:before|after) that,?\\s+"),
            titleFirst(title + "\\s+(?:at|with|for|in)\\s+(?:the\\s+)?" + employer),
            employerFirst("\\b(?:at|with|for)\\s+(?:the\\s+)?" + employer + "\\s+(?:in\\s+\\p{Lu}\\S*\\s+)?" + title +
                          "(?=\\s+(?:from|since|until|in|between)\\b|[.,;]|$)");
        static const Pattern onlyEmployer(
            "\\bI (?:have |had )?(?:been )?(?:work|drove|ran|serv|cook|clean)\\w*\\b.*?\\b(?:at|with|for)\\s+(?:the\\s+)?" + employer);
        static const Pattern onlyTitle("\\bI .*?" + title + "(?=\\s+(?:at|with|for|in)\\b|[.,;]|$)");
        bool found = false;
        for (QString sentence : lines_[i].text.split(sentences)) {
            const Period period = FindPeriod(sentence);
            if (!period) continue;
            // Without its dates the sentence has title and employer side by side, as the patterns
            // expect; simplified closes the gap that is left.
            sentence = sentence.remove(period.at, period.length).simplified();
            if (sentence.endsWith('.')) sentence = sentence.chopped(1).trimmed();
            const auto first = titleFirst.match(sentence), last = employerFirst.match(sentence);
            // The groups are the other way round in the two patterns: here the employer is the
            // first, in titleFirst it is the second.
            if (last.hasMatch())
                found_.append({period, {}, last.captured(1), last.captured(2), i, i});
            else if (first.hasMatch())
                found_.append({period, {}, first.captured(2), first.captured(1), i, i});
            else if (const auto only = onlyEmployer.match(sentence); only.hasMatch())
                found_.append({period, {}, only.captured(1), {}, i, i});
            else if (const auto some = onlyTitle.match(sentence); WordsIn(some.captured(1), words_.titles) == 3)
                found_.append({period, {}, {}, some.captured(1), i, i});
            else
                continue;
            found = found_.last().isTold = true;
        }
        return found;
    }

    // "Packer, Acme Logistics, 2019": as long as that year, or nobody knows.
    Period onlyYear(const ResumeLine& line) const {
        Period date = FindLastDate(line.text);
        const QStringList parts = PartsOf(line.text);
        if (line.isBullet || !date || parts.size() < 3 || parts.size() > 5 || line.text.count(' ') > 10) return {};
        // The date must open or close the line, apart from one last character; a year in the
        // middle is more likely part of a text.
        const bool isOutside = date.at == 0 || date.at + date.length + 1 >= line.text.size();
        if (!isOutside ||
            std::none_of(parts.begin(), parts.end(), [this](const QString& part) { return WordsIn(part, words_.titles) == 3; }))
            return {};
        // The same year at both ends: "2019" starts and ends in 2019.
        date.start = date.end;
        return date;
    }

    // "Company: Acme", or beside it in a table; the head of a table is none.
    static QRegularExpressionMatch labelled(const QString& text) {
        static const Pattern label("^(?:\\d+[.)]\\s*)?((?:[a-z']+ ){0,3}(?:company|employer|organi[sz]ation|position(?! "
                                   "wanted)|designation|title|role|occupation|job)"
                                   "(?: [a-z]+){0,3})\\s*(?::\\s*|\\t(?=[^\\t]+$))(.+)$",
                                   AnyCase);
        const auto match = label.match(text.trimmed());
        // The table head "Company" and "Position" fits the pattern, but its value is a label again
        // once a colon is put behind it, and so it is dropped.
        return !text.contains(':') && label.match(match.captured(2) + ":x").hasMatch() ? QRegularExpressionMatch() : match;
    }

    bool isHeader(qsizetype i, int part) const {
        // Callers ask for lines beyond both ends and rely on this.
        if (i < 0 || i >= lines_.size()) return false;
        const ResumeLine& line = lines_[i];
        // A sentence ends in a full stop after a small word or a number, has another one inside,
        // or runs to eleven words. Such lines describe the work.
        static const Pattern sentence("(?:[a-z]{2}|\\s\\d+)\\.$|[a-z]{3}\\. [A-Z]|\\S+(?:\\s+\\S+){10}"),
            other("^(?:responsibilities|duties|description)\\b|\\S@|^[^:]*\\d{3}[ .-]\\d{4}", AnyCase); // or how he is reached
        const bool isCompany = line.text.count(' ') < 5 && WordsIn(line.text, words_.companies) == 3;   // "Marlowe Inc."
        return line.part == part && !line.isBullet && !FindPeriod(line.text) && (isCompany || !sentence.match(line.text).hasMatch()) &&
               (!other.match(line.text).hasMatch() || labelled(line.text).hasMatch());
    }

    int headerLines(qsizetype line) const { // above the first period, as above all others
        // At most three, and not across an empty line, which would lead into the job before.
        int count = 0;
        while (count < 3 && !lines_[line - count].afterBlank && isHeader(line - count - 1, lines_[line].part)) ++count;
        return count;
    }

    void add(qsizetype i, qsizetype from, const Period& period, int above) {
        const ResumeLine& line = lines_[i];
        Found job{period, {}, {}, {}, i, i};
        // Only the first period of a line owns the lines above; a later one has just the text
        // between the two.
        if (from == 0)
            for (int up = 1; up <= above && isHeader(i - up, line.part); ++up) job.first = i - up;
        if (above > 0 && job.first < i) job.first = topOf(job.first, i); // this one has a line more
        // Asked after topOf, because it looks at the line above everything taken so far.
        if (job.first < i && isTitleAbove(job.first, i)) --job.first;    // the first job had none
        // The parts are gathered from top to bottom, and choose prefers the early ones, so the
        // order of these steps matters.
        for (qsizetype n = job.first; n < i; ++n) take(job, lines_[n].text);
        take(job, line.text.mid(from, period.at - from));
        if (from == 0) takeEmployerAbove(job);
        static const Pattern remark("\\(\\p{Ll}[^)]*\\)"); // "(plant closed)"
        // What stands behind the period is read only when something is lacking, as it is often a
        // place or a remark.
        if (!isComplete(job)) take(job, line.text.mid(period.at + period.length).remove(remark));
        const bool goesOn = line.text.mid(period.at + period.length).count(' ') > 4; // with what he did: what follows is no title
        // Two lines below at most, and none that belongs to the header of the next period.
        for (int down = 1; down <= 2 && !goesOn && !isComplete(job) && !line.isBullet && !isAbove(i + down, above); ++down) {
            if (!isHeader(i + down, line.part)) {
                takeTitleOf(job, i + down, line.part);
                break;
            }
            const QString& next = lines_[i + down].text;
            if (lines_[i + down].afterBlank && !job.parts.isEmpty()) break; // another one begins
            // A line below counts as a name if its words begin with capitals or have three
            // characters at most. A resume in small letters throughout cannot be judged by that,
            // so the test is left out there.
            if (static const Pattern name("^(?:(?:[\\p{Lu}(&\"][^\\s]*|\\S{1,3})(?:\\s+|$))+$");
                !labelled(next).hasMatch() && !next.contains(':') && !name.match(next).hasMatch() && line.text != line.text.toLower()) {
                takeTitleOf(job, i + down, line.part);
                break;
            }
            take(job, next);
            job.last = i + down;
        }
        // take keeps the first value of each label, so further lines of the form fill only what is
        // still empty.
        if (job.title.isEmpty() != job.employer.isEmpty()) // a form's other line may stand further below
            for (qsizetype n = i + 1; n < lines_.size() && lines_[n].part == line.part && !FindPeriod(lines_[n].text); ++n)
                if (labelled(lines_[n].text).hasMatch()) take(job, lines_[n].text);
        found_.append(job);
    }

    // Where the lines begin that stand together above a period, if they are headers all.
    qsizetype topOf(qsizetype first, qsizetype period) const {
        // Climbs to the line below an empty one, with no more than four lines above the period. If
        // it meets something else first, the old start is kept.
        qsizetype top = first;
        while (!lines_[top].afterBlank && period - top < 4 && isHeader(top - 1, lines_[first].part)) --top;
        return lines_[top].afterBlank ? top : first;
    }

    // "Prairie Foods", an empty line, and then what he was there.
    void takeEmployerAbove(Found& job) const {
        const Pair own = choose(job.parts, 0);
        // Only a job with a title and no employer looks further up. With two parts choose fills
        // both places, so those jobs end here.
        if (!job.employer.isEmpty() || own.employer >= 0 || (own.title < 0 && job.title.isEmpty())) return;
        qsizetype top = job.first;
        do {
            // One line that is no header gives up the whole block, since it then belongs to the
            // text of another job.
            if (!isHeader(top - 1, lines_[job.first].part)) return;
            --top;
        } while (!lines_[top].afterBlank && top > 0 && lines_[top - 1].part == lines_[top].part && job.first - top < 3);
        static const Pattern name("^(?:(?:[\\p{Lu}(&\"\\d][^\\s]*|\\S{1,3})(?:\\s+|$))+$");
        // The top line must be written like a name and must not be a title itself, or the last
        // position of another employer would be taken for one.
        if (!name.match(lines_[top].text).hasMatch() || WordsIn(PartsOf(lines_[top].text).value(0), words_.titles) == 3) return;
        for (qsizetype n = top; n < job.first; ++n) take(job, lines_[n].text);
        // The start moves up too, so that these lines do not end up in the description of the job
        // before.
        job.first = top;
    }

    // "Helped residents with meals" is what he did.
    bool isToldWork(const QString& part) const {
        static const Pattern words("(?:^|\\s)\\p{Ll}{4,}(?=\\s|$)"), doing("^\\p{Lu}\\p{Ll}+ing (?:an?|the|for|to|in|with) ");
        int count = 0;
        for (auto all = words.globalMatch(part); all.hasNext(); all.next()) ++count;
        // Two or more small words of four letters mark a sentence: "residents", "with" and "meals"
        // make three. Text without capitals is spared, as its names would count as well.
        return doing.match(part).hasMatch() || (count > 1 && part != part.toLower() && !WordsIn(part, words_.titles));
    }

    bool isTitleAbove(qsizetype first, qsizetype period) const {
        for (qsizetype i = first; i <= period; ++i)
            if (WordsIn(lines_[i].text, words_.titles)) return false;
        // The line above is free only if the job before does not reach down to it.
        const bool isFree = found_.isEmpty() || found_.last().last < first - 1;
        return isFree && isHeader(first - 1, lines_[first].part) && WordsIn(lines_[first - 1].text, words_.titles) == 3;
    }

    bool isAbove(qsizetype line, int above) const { // the next period
        for (qsizetype i = line + 1; i <= line + above && i < lines_.size() && lines_[i].part == lines_[line].part; ++i)
            if (FindPeriod(lines_[i].text)) return true;
        return false;
    }

    void takeTitleOf(Found& job, qsizetype i, int part) const { // "Cook. Soups and sauces for 200 guests."
        if (i >= lines_.size() || lines_[i].part != part || lines_[i].isBullet || FindPeriod(lines_[i].text)) return;
        static const Pattern sentence("^[^.]+(?=\\.(?:\\s|$))");
        // Up to the first full stop, which has to be there: a line without one gives an empty
        // title and changes nothing.
        const QString first = sentence.match(lines_[i].text).captured();
        if (first.count(' ') < 4 && WordsIn(first, words_.titles) == 3) job.title = first;
    }

    bool isComplete(const Found& job) const {
        // Labels decide alone once there is one. A labelled title is enough with some part beside
        // it, as told takes the first part for the employer.
        if (!job.title.isEmpty() || !job.employer.isEmpty())
            return !job.title.isEmpty() && (!job.employer.isEmpty() || !job.parts.isEmpty());
        const Pair pair = choose(job.parts, 0);
        // choose finds a pair among any two parts, so a word that is really a title is asked for
        // as well.
        return pair.title >= 0 && pair.employer >= 0 && WordsIn(job.parts[pair.title], words_.titles) > 0;
    }

    void take(Found& job, const QString& text) const {
        static const Pattern ofEmployer("company|employer|organi", AnyCase), otherLabel("^[A-Za-z][A-Za-z ]{2,20}:(?:\\s|$)"),
            at("\\s(?:at|with|@)\\s"), article("^the ");
        if (const auto match = labelled(text); match.hasMatch()) {
            QString& told = ofEmployer.match(match.captured(1)).hasMatch() ? job.employer : job.title;
            // The first label of a kind wins, and only the first part of its value is kept,
            // without the town behind it.
            if (told.isEmpty()) told = PartsOf(match.captured(2)).value(0);
            return;
        }
        // Other labels, such as "Location: Joliet", tell neither title nor employer.
        if (otherLabel.match(text).hasMatch()) return;
        static const Pattern beforeTown("^([^,]+ [^,-]+)-(?=\\p{Lu}[\\p{L}.' ]+, [A-Z]{2}\\b)"); // "Prairie Foods-Joliet, IL"
        QStringList parts;
        static const Pattern number("^\\d{1,2}[.)]\\s+(?=\\D)"), // of a list
            aside("^([^,\\t|(]+?)\\s*\\(([^()]{1,30})\\)");
        QString told = QString(text).remove(number).replace(beforeTown, "\\1 - ");
        if (const auto match = aside.match(told); WordsIn(match.captured(1), words_.titles) == 3) { // "Driver (CDL A)"
            if (job.department.isEmpty()) job.department = match.captured(2);
            told.replace(0, match.capturedLength(), match.captured(1));
        }
        for (const QString& part : PartsOf(told)) {
            const auto match = at.match(part);
            // "Cook at the Blue Door" becomes "Cook" and "Blue Door". Without a title in front the
            // words stay together, as they may be one name.
            if (match.hasMatch() && WordsIn(part.left(match.capturedStart()), words_.titles))
                parts << part.left(match.capturedStart()) << part.mid(match.capturedEnd()).remove(article);
            else
                parts << part;
        }
        for (qsizetype i = 0; i < parts.size(); ++i) {
            QString part = parts[i];
            static const Pattern between("\\s+from$|^(?-i:(?:at|with|@)\\s(?=\\p{Lu}))", AnyCase), townAndState("^[\\w.' ]+ [A-Z]{2}$"),
                amount("\\$\\s?\\d"),
                heads("^(?:(?:part|full)[- ]time|seasonal|company|employer|position|job|from|to|start|end|dates?|title|remote|\\d+ "
                      "(?:years?|yrs?|months?|mos?)\\b.*)$",
                      AnyCase),
                department("^(?:department of .*|.* (?:unit|department))$", AnyCase);
            if (department.match(part).hasMatch()) {
                job.department = part;
                continue;
            }
            part.remove(between);
            if (isToldWork(part)) continue;
            if (!town_.isEmpty() && part.endsWith(' ' + town_) && i + 1 < parts.size() && !StateCode(parts[i + 1]).isEmpty()) {
                job.parts.append(part.chopped(town_.size() + 1)); // "Lake Foundry Erie, PA"
                continue;
            }
            // In "Acme, Joliet, IL" the part before the state is a town and is dropped. The first
            // part of a longer line stays, because there it may be the employer itself.
            const bool beforeState = i + 1 < parts.size() && (!StateCode(parts[i + 1]).isEmpty() || IsCountry(parts[i + 1])) &&
                                     !WordsIn(part, words_.titles) && (i > 0 || !job.parts.isEmpty() || parts.size() == 2) &&
                                     !WordsIn(part, words_.companies);
            // Places, table heads, lengths of time, wages and texts of eight words or more are
            // neither title nor employer.
            if (beforeState || !StateCode(part).isEmpty() || IsCountry(part) || part.compare(town_, Qt::CaseInsensitive) == 0 ||
                heads.match(part).hasMatch() || amount.match(part).hasMatch() || part.split(' ').size() > 7)
                continue;
            if (townAndState.match(part).hasMatch() && !StateCode(part.right(2)).isEmpty()) {
                // A blank and two letters go: "Acme Foods IL" leaves "Acme Foods", and his own
                // town with its state leaves nothing to keep.
                part.chop(3);
                if (part.compare(town_, Qt::CaseInsensitive) == 0) continue;
            }
            job.parts.append(part);
        }
    }

    // Which of them is the title, and which the employer.
    Pair choose(const QStringList& parts, int employerFirst) const {
        // Above zero it leans to a title, below to an employer. A title value of 3 without a
        // company gives 6, a company value of 2 without a title gives -4.
        QList<int> leaning;
        for (const QString& part : parts) {
            int company = WordsIn(part, words_.companies);
            if (WordsIn(part, words_.titles) == 3) company = qMin(company, 1); // "Customer Service"
            // This comes after the limit for full titles, so "&" or a possessive still pulls them
            // towards an employer.
            if (part.contains('&') || part.contains("'s ")) company = qMax(company, 2);
            leaning.append(2 * (WordsIn(part, words_.titles) - company));
        }
        Pair best;
        for (int title = 0; title < parts.size() && title < 5; ++title)
            for (int employer = 0; employer < parts.size() && employer < 5; ++employer) {
                if (title == employer) continue;
                // With 6 in front and -4 behind, title first gives 6 + 4 - 0 - 1 = 9 and the
                // reverse gives -11. Taking off the places favours the parts in front.
                int points = leaning[title] - leaning[employer] - title - employer;
                // Decides between parts that no list knows: both orders have -1, and if the
                // employer mostly comes first they become -3 and 1. Without a vote the first pair
                // tried wins, with the title in front.
                if (employerFirst) points += (employer < title) == (employerFirst > 0) ? 2 : -2;
                if (points > best.points) best = {title, employer, points};
            }
        // A single part is never compared; unless it leans to a title it is taken for the
        // employer.
        if (parts.size() == 1) (leaning[0] > 0 ? best.title : best.employer) = 0;
        return best;
    }

    QList<ReadJob> told(int employerFirst, bool inSection) const {
        QList<ReadJob> jobs;
        QString before;
        Period overall; // there
        for (qsizetype n = 0; n < found_.size(); ++n) {
            const Found& job = found_[n];
            const Pair pair = choose(job.parts, employerFirst);
            // What labels say goes before what choose makes of the parts.
            ReadJob read{job.employer, job.title, job.period.start, job.period.end, {}, false};
            if (read.employer.isEmpty() && !read.title.isEmpty() && !job.parts.isEmpty())
                read.employer = job.parts[0];
            else if (read.employer.isEmpty() && read.title.isEmpty()) {
                read.employer = job.parts.value(pair.employer);
                read.title = job.parts.value(pair.title);
            }
            if (read.employer.isEmpty()) read.employer = job.department;
            const bool goesBack = n > 0 && job.period.start <= found_[n - 1].period.start; // else he has gone on to somewhere else
            // The employer is handed down only if the resume goes back in time or the period lies
            // within his time there. A sentence would have named him, so a gap in it stays.
            if (read.employer.isEmpty() && !read.title.isEmpty() && !job.isTold && (goesBack || (n > 0 && isWithin(job.period, overall))))
                read.employer = before; // another position there
            if (read.employer.isEmpty() && !inSection) continue;
            // Kept before a job may be skipped below, since the positions that follow need this
            // employer and his whole period.
            if (!read.employer.isEmpty() && read.employer != before) {
                before = read.employer;
                overall = job.period;
            }
            // "Acme 2015 - 2020" followed by "Cook 2018 - 2020" is a head for its positions: it is
            // left out, and the cook gets Acme from before.
            if (read.title.isEmpty() && n + 1 < found_.size() && isWithin(found_[n + 1].period, job.period) && !hasEmployer(found_[n + 1]))
                continue; // its positions follow
            read.employer = AsName(read.employer);
            read.title = AsName(read.title);
            // "Assistant to the Manager" is an assistant; the rest tells whose.
            static const Pattern whose(" to the .*$");
            read.title.remove(whose);
            // Having both is not enough: a listed word or a label must show that they were not
            // mistaken for each other.
            read.sure = inSection && job.isSure && !read.title.isEmpty() && !read.employer.isEmpty() &&
                        (WordsIn(read.title, words_.titles) || WordsIn(read.employer, words_.companies) || !job.title.isEmpty());
            // The description ends where the next entry begins with its header lines, even if that
            // one is left out. Of two periods in one line the first gets none.
            const qsizetype end = n + 1 < found_.size() ? found_[n + 1].first : lines_.size();
            QStringList description;
            for (qsizetype i = job.last + 1; i < end && lines_[i].part == lines_[job.last].part; ++i)
                if (const QStringList parts = PartsOf(lines_[i].text); parts.size() != 2 || StateCode(parts[1]).isEmpty()) // where it was
                    description.append(lines_[i].text);
            read.description = description.join('\n');
            jobs.append(read);
        }
        // Jobs without an end come first, then those that ended latest. Equal ones keep the order
        // of the resume, which needs the stable sort.
        std::stable_sort(jobs.begin(), jobs.end(), [](const ReadJob& a, const ReadJob& b) {
            return a.end.isEmpty() ? !b.end.isEmpty() : !b.end.isEmpty() && a.end > b.end;
        });
        return jobs;
    }

    bool hasEmployer(const Found& job) const { return !job.employer.isEmpty() || choose(job.parts, 0).employer >= 0; }

    static bool isWithin(const Period& inner, const Period& outer) {
        // An open outer period holds whatever starts in it, but an open inner one never fits into
        // one that has ended.
        return inner.start >= outer.start && (outer.end.isEmpty() || (!inner.end.isEmpty() && inner.end <= outer.end));
    }

    const QList<ResumeLine>& lines_;
    const ResumeWords& words_;
    const QString town_;
    // Grows while the lines are read and is not changed once told runs; the place of an entry
    // tells its neighbours.
    QList<Found> found_;
};

} // namespace

QList<ReadJob> FindJobs(const QList<ResumeLine>& lines, const ResumeWords& words, const QString& town) {
    // A new finder for each call, as it starts with no entries and holds lines and words only by
    // reference.
    return JobFinder(lines, words, town).Find();
}

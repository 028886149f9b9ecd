/*
 * Marks the lines that are headings and tells which section each of them opens. FindHeadings makes
 * three passes, and their order matters: known words first, then labels that stand at the same
 * indent as known ones, then lines that look like known ones or part the text as headings do. The
 * later passes leave a heading alone that an earlier one has set. Where the words of a heading say
 * nothing, sectionOf judges by what stands below or beside it.
 */
#include "letters/resumes/parser/headings.h"

#include <QRegularExpression>

using Pattern = QRegularExpression;
static constexpr auto AnyCase = Pattern::CaseInsensitiveOption;

namespace {

// Accented letters are taken apart into letter and mark, and the marks are dropped, so lists need
// only the plain spelling.
QString plainLetters(const QString& text) { // "Exp\u00E9rience" is in no list
    static const Pattern accents("\\p{Mn}");
    return text.normalized(QString::NormalizationForm_D).remove(accents);
}

// Five words have four blanks, so mostWords is the highest number of words that passes. A colon
// may stand only at the end.
bool mayBeHeading(const QString& text, int mostWords = 5) {
    static const Pattern other("[\\d,.@|\\t]|:.");
    return text.size() > 2 && text.count(' ') < mostWords && text.at(0).isUpper() && !other.match(text).hasMatch();
}

// Three tries, from the strictest to the loosest: the whole line, a label with text behind it, and
// a known stem in a line of four words at most.
std::optional<ResumeHeading> headingOf(const QString& line, const ResumeWords& words) {
    const auto listed = [&](QString text) -> std::optional<ResumeSection> {
        text = plainLetters(text.toLower()).replace("i've", "i have").trimmed();
        if (text.endsWith(':')) text.chop(1);
        // "Education / Training" counts when either half is listed, and the first one found
        // decides.
        for (const QString& one : text.split(" / "))
            if (const auto found = words.headings.constFind(one.trimmed()); found != words.headings.cend()) return *found;
        return {};
    };
    if (const auto section = listed(line)) return ResumeHeading{*section, {}};
    // If "skills" is listed, "Skills: welding, forklift" becomes a heading with the rest "welding,
    // forklift". A label that is not listed falls through to the stems.
    static const Pattern behind("^([^:\\t]{3,40})(?::\\s*|\\t)(.+)$");
    if (const auto match = behind.match(line); match.hasMatch())
        if (const auto section = listed(match.captured(1))) return ResumeHeading{*section, match.captured(2)};

    if (!mayBeHeading(line, 4)) return {};
    const QStringList all = QString(line).remove(':').split(' ', Qt::SkipEmptyParts);
    std::optional<ResumeSection> section;
    bool isLast = false;
    for (qsizetype i = 0; i < all.size(); ++i)
        if (const auto found = words.headingStems.constFind(plainLetters(all[i].toLower())); found != words.headingStems.cend()) {
            // A later stem replaces an earlier one, so section and isLast both speak of the last
            // stem in the line.
            section = *found;
            isLast = i + 1 == all.size();
        }
    // With "training" as a stem and "manager" as a title, "Training Manager" is a job and no
    // heading, because the stem does not end the line.
    if (!section || (!isLast && (WordsIn(line, words.titles) || WordsIn(line, words.companies)))) return {};
    return ResumeHeading{*section, {}};
}

bool hasOwnWords(const QString& line, const ResumeWords& words) {
    return WordsIn(line, words.titles) || WordsIn(line, words.companies) || WordsIn(line, words.schools);
}

bool tellsContact(const QString& text) {
    static const Pattern contact("@|\\d{3}\\)?[ .-]\\d{3}[ .-]\\d{4}");
    return contact.match(text).hasMatch();
}

// What the lines below a heading are about.
std::optional<ResumeSection> sectionOf(const QList<DraftLine>& drafts, qsizetype from, const ResumeWords& words) {
    int dates = 0, periods = 0, schools = 0, contacts = 0, count = 0, longOnes = 0, shortOnes = 0;
    // Counting stops at the next heading, so from must lie behind the heading in question. Nothing
    // to count gives no section.
    for (qsizetype i = from; i < drafts.size() && !drafts[i].heading; ++i, ++count) {
        const QString& text = drafts[i].line.text;
        if (FindPeriod(text)) ++periods;
        if (FindLastDate(text)) ++dates;
        const QStringList parts = PartsOf(text);
        const bool namesDegree = std::ranges::any_of(parts, [&](const QString& part) { return WordsIn(part, words.degrees) == 3; });
        if (NamesSchool(text, words) || WordsIn(text, words.degrees) == 3 || (parts.size() > 2 && namesDegree)) ++schools;
        if (tellsContact(text)) ++contacts;
        for (const QString& part : parts) ++(part.count(' ') > 4 ? longOnes : shortOnes);
    }
    if (count == 0) return {};
    if (contacts > 0 && periods == 0 && (schools == 0 || dates == 0)) return ResumeSection::Contact;
    // A school line can hold a period as well, so a tie goes to the schools: two of each are
    // schools, one school and three periods are jobs.
    if (schools > 0 && schools >= periods) return ResumeSection::Schools;
    if (periods > 0) return ResumeSection::Jobs;
    // Parts of six words or more are long. Three long and five short ones make a summary (6 > 5),
    // two and five make skills (4 < 5).
    return 2 * longOnes > shortOnes ? ResumeSection::Summary : ResumeSection::Skills;
}

// Some have their text beside them, and all other lines are indented.
void findHeadingsBeside(QList<DraftLine>& drafts, const ResumeWords& words) {
    QHash<qsizetype, qsizetype> lines, headings; // by their indent
    for (const DraftLine& draft : std::as_const(drafts)) {
        ++lines[draft.indent];
        if (draft.heading && draft.line.text.contains('\t')) ++headings[draft.indent];
    }
    for (DraftLine& draft : drafts) {
        const QString label = draft.line.text.section('\t', 0, 0), rest = draft.line.text.section('\t', 1);
        // The indent must be one where a known heading has its text beside it, and at most half of
        // the lines may share it; otherwise it is the margin of the text itself.
        if (draft.heading || rest.isEmpty() || !headings.contains(draft.indent) || lines[draft.indent] * 2 > drafts.size()) continue;
        if (mayBeHeading(label) && !hasOwnWords(label, words))
            draft.heading = ResumeHeading{sectionOf({{{rest}, {}, 0, false, {}}}, 0, words).value_or(ResumeSection::Summary), rest};
    }
}

// Headings in words that no list has are known by their looks, which nothing else has: those of the listed ones, or of
// lines that part the text as headings do.
class HeadingsByLooks {
public:
    HeadingsByLooks(QList<DraftLine>& drafts, const ResumeWords& words) : drafts_(drafts), words_(words) {}

    void Find() {
        if (drafts_.isEmpty()) return;
        QHash<double, qsizetype> letters; // of each size
        // Counted by letters and not by lines, so that many short lines in large type do not
        // outweigh the running text.
        for (const DraftLine& draft : std::as_const(drafts_)) letters[draft.line.size] += draft.line.text.size();
        for (auto size = letters.cbegin(); size != letters.cend(); ++size)
            if (size.value() > letters.value(usual_)) usual_ = size.key();
        QHash<QString, QList<qsizetype>> lines; // by their looks
        for (qsizetype i = 0; i < drafts_.size(); ++i)
            if (const QString look = lookOf(i); !look.isEmpty()) lines[look].append(i);
        QList<qsizetype> found;
        for (const QList<qsizetype>& alike : std::as_const(lines)) {
            const bool hasListed = std::ranges::any_of(alike, [this](qsizetype i) { return isListed(i); });
            // Lines that look alike stand or fall together: one that can be no title shows that
            // the look is used for other things too. Without a listed heading among them they must
            // also part the text.
            const bool areTitles = std::ranges::all_of(alike, [&](qsizetype i) { return isListed(i) || isTitle(i, !hasListed); });
            if (areTitles && (hasListed || partTheText(alike))) found.append(alike);
        }
        // The first three lines may be the name and what belongs to it, so they count only below
        // something larger.
        found.removeIf([this](qsizetype i) { return drafts_[i].heading || (i < 3 && !isBelowName(i)); });
        // The groups come out of a hash in no fixed order, but the binary search below needs them
        // sorted.
        std::ranges::sort(found);
        // Summary is only a placeholder. All must be marked before the next loop, because
        // sectionOf and besides end at the following heading.
        for (const qsizetype i : std::as_const(found)) drafts_[i].heading = ResumeHeading{ResumeSection::Summary, restOf(drafts_[i])};
        bool afterJobs = false, isKnown = false;         // how he is reached
        for (qsizetype i = 0; i < drafts_.size(); ++i) { // now that all are known
            std::optional<ResumeHeading>& heading = drafts_[i].heading;
            if (std::ranges::binary_search(found, i)) {
                auto section = heading->rest.isEmpty() ? sectionOf(drafts_, i + 1, words_) : besides(i);
                if (section == ResumeSection::Skills && WordsIn(titleOf(drafts_[i]), words_.schools)) section = ResumeSection::Schools;
                if (!section)
                    heading.reset();
                else // who is named below the jobs can tell more about him
                    heading->section = *section == ResumeSection::Contact && afterJobs && isKnown ? ResumeSection::References : *section;
            }
            // Set after the heading is judged, so a heading below the jobs becomes one for
            // references only if a contact stood above it.
            isKnown = isKnown || tellsContact(drafts_[i].line.text);
            afterJobs = afterJobs || (heading && heading->section == ResumeSection::Jobs);
        }
    }

private:
    static QString titleOf(const DraftLine& draft) {
        return draft.line.labelLook.isEmpty() ? draft.line.text : draft.line.text.section('\t', 0, 0);
    }
    static QString restOf(const DraftLine& draft) { return draft.line.labelLook.isEmpty() ? QString() : draft.line.text.section('\t', 1); }

    QString lookOf(qsizetype i) const {
        const DraftLine& draft = drafts_[i];
        const DocumentLine& line = draft.line;
        const QString title = titleOf(draft);
        // The second test keeps out text without letters: "2019" is its own upper case and its own
        // lower case.
        const bool isLoud = title == title.toUpper() && title != title.toLower();
        const bool standsOut = isLoud || line.isStrong || line.size > usual_ || !line.labelLook.isEmpty();
        if (line.isItem || title.contains('\t')) return {};
        if (!standsOut) return title.endsWith(':') ? ":" : "";
        // Capitals and a closing colon are part of the look, so a bold "SKILLS" and a bold
        // "Skills:" fall into different groups.
        return (line.labelLook.isEmpty() ? line.look : line.labelLook) + (isLoud ? " capitals" : "") + (title.endsWith(':') ? " :" : "");
    }

    bool isBelowName(qsizetype line) const { // which is larger
        return std::any_of(drafts_.begin(), drafts_.begin() + line,
                           [&](const DraftLine& above) { return above.line.size > drafts_[line].line.size; });
    }

    // Holds for headings from the earlier passes, and so is asked before Find sets its own.
    bool isListed(qsizetype i) const { return drafts_[i].heading && drafts_[i].heading->rest.isEmpty(); }

    // "At school", "THE SCHOOL", but not "Park School". Employers have their towns behind a comma.
    bool isTitle(qsizetype i, bool mayHaveCommas) const {
        QString title = titleOf(drafts_[i]);
        if (mayHaveCommas || title == title.toUpper()) title.replace(", ", " ");
        // A small word of three letters or more makes it a phrase: "Schools attended" passes
        // although it may name a school, "Park School" does not.
        static const Pattern smallWord("\\s(?!(?:and|for|the|with)\\b)\\p{Ll}{3}", Pattern::UseUnicodePropertiesOption),
            kind("^(?:(?:the|my|a|at|in) )+\\S+$", AnyCase);
        return mayBeHeading(title, 7) && (smallWord.match(title).hasMatch() || kind.match(title).hasMatch() || !hasOwnWords(title, words_));
    }

    // Employers stand above one period each, and nothing else says where that was.
    bool partTheText(const QList<qsizetype>& lines) const {
        static const Pattern place("\\bat \\p{Lu}");
        qsizetype entries = 0;
        for (qsizetype n = 0; n < lines.size(); ++n) {
            const qsizetype end = n + 1 < lines.size() ? lines[n + 1] : drafts_.size();
            // A heading has something below or beside it, so two such lines in a row, or one at
            // the very end, rule out the whole group.
            if (end == lines[n] + 1 && restOf(drafts_[lines[n]]).isEmpty()) return false;
            int periods = 0;
            bool hasPlace = false;
            for (qsizetype i = lines[n]; i < end; ++i)
                if (const QString& text = drafts_[i].line.text; FindPeriod(text)) {
                    ++periods;
                    // Overwritten by each period, which does no harm, as it is used only when
                    // there is exactly one.
                    hasPlace = place.match(text).hasMatch() || WordsIn(text, words_.companies);
                }
            entries += periods == 1 && !hasPlace;
        }
        // Of five lines two may look like entries (4 <= 5), but not three (6 > 5).
        return lines.size() > 1 && 2 * entries <= lines.size();
    }

    std::optional<ResumeSection> besides(qsizetype i) const {
        QList<DraftLine> rest{{{restOf(drafts_[i])}, {}, 0, false, {}}};
        // Up to the next heading, so text that starts beside the label and runs on below it is
        // judged as a whole.
        for (++i; i < drafts_.size() && !drafts_[i].heading; ++i) rest.append(drafts_[i]);
        return sectionOf(rest, 0, words_);
    }

    QList<DraftLine>& drafts_;
    const ResumeWords& words_;
    double usual_ = 0; // size of letters
};

} // namespace

void FindHeadings(QList<DraftLine>& lines, const ResumeWords& words) {
    for (DraftLine& draft : lines)
        if (!draft.line.isItem) draft.heading = headingOf(draft.line.text, words);
    findHeadingsBeside(lines, words);
    HeadingsByLooks(lines, words).Find();
}

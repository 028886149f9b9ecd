/*
 * Finds the skills in a resume in two steps. The text of all sections but Aim, References and
 * Schools is searched for the office's keywords, and take blanks out what it finds, so the order
 * of the search matters. Then parts of the Skills section that no skill found so far explains are
 * added as they stand, up to a limit.
 */
#include "letters/resumes/parser/findings.h"

#include <QRegularExpression>

using Pattern = QRegularExpression;
static constexpr auto AnyCase = Pattern::CaseInsensitiveOption;

// With the two signs a keyword "C" isn't found in "C++" or "C#".
static bool isPartOfWord(QChar c) { return c.isLetterOrNumber() || c == '+' || c == '#'; }

// Every place of a keyword, which then counts for no shorter one.
static bool take(QString& text, const QString& keyword) {
    // "No welding" and "without any welding" don't count: one word may stand between.
    static const Pattern refused("(?:\\bno|\\bwithout|\\bwilling to learn)\\s+(?:\\w+\\s+)?$", AnyCase);
    const bool needsCapital = !keyword.contains(' ') && keyword != keyword.toLower();
    bool found = false;
    for (qsizetype at = text.indexOf(keyword, 0, Qt::CaseInsensitive); at >= 0; at = text.indexOf(keyword, at + 1, Qt::CaseInsensitive)) {
        const qsizetype end = at + keyword.size();
        if ((at > 0 && isPartOfWord(text[at - 1])) || (end < text.size() && isPartOfWord(text[end]))) continue;
        if (needsCapital && text.mid(at, keyword.size()) == text.mid(at, keyword.size()).toLower()) continue;
        if (refused.match(text.left(at).right(40)).hasMatch()) continue;
        // As many bars as there were letters keep the length of the text, so the search can go on
        // from the same position.
        text.replace(at, keyword.size(), QString(keyword.size(), QChar('|')));
        found = true;
    }
    return found;
}

QStringList FindSkills(const QList<ResumeLine>& lines, const ResumeWords& words, const QStringList& names) {
    // Bars between bullets and cells keep a keyword of several words from being found across them,
    // while plain lines are joined by a space.
    QString text;
    for (const ResumeLine& line : lines)
        if (line.section != ResumeSection::Aim && line.section != ResumeSection::References && line.section != ResumeSection::Schools)
            text += (line.isBullet ? " | " : " ") + QString(line.text).replace('\t', " | ");
    for (const QString& name : names)
        if (!name.isEmpty()) text.replace(name, "|", Qt::CaseInsensitive);

    QStringList keywords = words.keywords, skills;
    // "forklift operator" must be taken before "forklift"; keywords of one length keep the
    // office's order.
    std::stable_sort(keywords.begin(), keywords.end(), [](const QString& a, const QString& b) { return a.size() > b.size(); });
    static const Pattern speed("(\\d\\d)\\d? ?(?:wpm|words (?:a|per) minute)", AnyCase);
    // 68 wpm is rounded down to 65 (68 / 5 = 13, times 5), and counts only if "typing 65 wpm" is a
    // keyword.
    if (const auto match = speed.match(text); match.hasMatch()) {
        const QString typing = QString("typing %1 wpm").arg(match.captured(1).toInt() / 5 * 5);
        if (keywords.contains(typing)) skills.append(typing);
    }
    for (const QString& keyword : std::as_const(keywords))
        if (take(text, keyword)) skills.append(keyword);

    // The list of names must have a first entry, though it may be a single word: then last is
    // empty and isHimself says no.
    const QString first = names[0].section(' ', 0, 0), last = names[0].section(' ', 1);
    const auto isHimself = [&](const QString& part) { // "Ann B. Lee", beside his skills
        return !last.isEmpty() && part.startsWith(first) && part.endsWith(last);
    };
    constexpr int others = 15; // what no keyword explains: somebody may
    int count = 0;
    for (const ResumeLine& line : lines) {
        if (line.section != ResumeSection::Skills) continue;
        for (const QString& part : PartsOf(line.text)) {
            const bool isExplained =
                std::any_of(skills.begin(), skills.end(), [&](const QString& skill) { return part.contains(skill, Qt::CaseInsensitive); });
            if (isExplained || count == others || part.size() > 40 || part.count(' ') > 3 || part.at(0).isDigit() ||
                !StateCode(part).isEmpty() || isHimself(part) || names.contains(part, Qt::CaseInsensitive))
                continue;
            skills.append(part);
            ++count;
        }
    }
    // The typing speed can come in twice, from the pattern and as a keyword.
    skills.removeDuplicates();
    return skills;
}

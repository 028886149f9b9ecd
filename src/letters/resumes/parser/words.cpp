/*
 * Fills the word lists from a table in the program's resources and looks texts up in them. Words
 * are stored in small letters and WordsIn lowers its text likewise, so the sets given to it must
 * be in small letters too. NamesSchool adds beginnings of words to the list, for schools in other
 * languages.
 */
#include "letters/resumes/parser/words.h"

#include <QFile>
#include <QRegularExpression>

ResumeWords::ResumeWords() {
    static const QHash<QString, ResumeSection> sections{{"jobs", ResumeSection::Jobs},     {"schools", ResumeSection::Schools},
                                                        {"skills", ResumeSection::Skills}, {"summary", ResumeSection::Summary},
                                                        {"aim", ResumeSection::Aim},       {"contact", ResumeSection::Contact},
                                                        {"papers", ResumeSection::Papers}, {"references", ResumeSection::References}};
    // The first cell of a line chooses the set, so a new kind of word needs an entry here.
    // Headings are handled apart, as they have a section in the third cell.
    const QHash<QString, QSet<QString>*> lists{
        {"job title", &titles},        {"company", &companies},           {"school", &schools}, {"unit", &units}, {"degree", &degrees},
        {"name particle", &particles}, {"letters after a name", &letters}};
    QFile file(":/resumes/words.tsv");
    // qFatal ends the program.
    if (!file.open(QIODevice::ReadOnly)) qFatal("The words of resumes are missing.");
    for (const QString& line : QString::fromUtf8(file.readAll()).split('\n', Qt::SkipEmptyParts)) {
        const QStringList cells = line.split('\t');
        const QString word = cells.value(1).toLower();
        if (cells[0] == "heading")
            headings.insert(word, sections[cells.value(2)]);
        else if (cells[0] == "heading stem")
            headingStems.insert(word, sections[cells.value(2)]);
        else
            lists[cells[0]]->insert(word);
    }
}

int WordsIn(const QString& text, const QSet<QString>& words) {
    QString plain = text.toLower();
    for (QChar& c : plain)
        if (!c.isLetterOrNumber() && c != '&' && c != '-' && c != '.' && c != '\'') c = ' ';
    const QStringList parts = plain.simplified().split(' ', Qt::SkipEmptyParts);
    int best = 0;
    for (qsizetype i = 0; i < parts.size(); ++i)
        for (qsizetype length = 1; length <= 3 && i + length <= parts.size(); ++length) {
            QString some = parts.mid(i, length).join(' ');
            // The full stop goes only if the word isn't listed with it, so both "b.a." and the end
            // of a sentence can match.
            if (!words.contains(some) && some.endsWith('.')) some.chop(1);
            // With "college" in the list, "Knox College" gives 3 and "College of Arts" gives 1.
            if (words.contains(some)) best = qMax(best, i + length == parts.size() ? 3 : 1);
        }
    return best;
}

bool NamesSchool(const QString& text, const ResumeWords& words) {
    // The stems are open at their end, so "univer" finds "University" and "Universidad". Unicode
    // properties let the word boundary work before a letter such as \x{E9}.
    static const QRegularExpression stem(
        "\\b(?:univer|uniwer|\\x{FC}niver|colleg|coll\\x{E8}g|coleg|institut|academ|akadem|polyt|polit[e\\x{E9}]|hochschul|"
        "schul|\\x{E9}cole|ecole|escuela|escola|scuola|szko|lyc[e\\x{E9}]|lic[e\\x{E9}][ou]|gymnas|gimnaz)",
        QRegularExpression::CaseInsensitiveOption | QRegularExpression::UseUnicodePropertiesOption);
    return WordsIn(text, words.schools) || stem.match(text).hasMatch();
}

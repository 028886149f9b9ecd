#include "matching/search_words.h"

#include "core/sql.h"
#include "database/database.h"

#include <QRegularExpression>
#include <algorithm>

namespace {

// The words and phrases with the signs and quotes around them. A phrase that isn't ended goes on to the end.
QStringList termsOf(QString typed) {
    typed.replace(u'“', u'"').replace(u'”', u'"'); // as letters and mails have them
    QStringList terms;
    QString term;
    bool inQuotes = false;
    for (const QChar letter : typed + (typed.count('"') % 2 ? "\" " : " ")) {
        if (letter == '"') inQuotes = !inQuotes;
        if (inQuotes || !(letter.isSpace() || letter == ',' || letter == ';'))
            term += letter;
        else if (!term.isEmpty() && term != "-" && term != "+") // a lone sign belongs to the next word
            terms += std::exchange(term, {});
    }
    return terms;
}

bool isOperator(const QString& word) {
    static const QStringList operators{"AND", "OR", "NEAR", "NOT", "&", "~"};
    return operators.contains(word, Qt::CaseInsensitive);
}

// Texts hold C under another name, which only the quoted letter gets. Signs within a word mean something else to the
// server: 401(k), AT&T.
QString asTerm(const QString& word) {
    if (word.compare('C', Qt::CaseInsensitive) == 0) return "\"C\"";
    const bool isPlain = std::ranges::all_of(word, [](QChar letter) { return letter.isLetterOrNumber(); }) && !isOperator(word);
    return isPlain ? word : '"' + word + '"';
}

struct Bracketed {
    QString before, word, behind;
};
Bracketed withoutBrackets(const QString& term) { // but for those that belong to the word: "(401(k)"
    qsizetype from = 0, to = term.size();
    while (from < to && term[from] == '(') ++from;
    const auto word = [&] { return QStringView(term).sliced(from, to - from); };
    while (to > from && term[to - 1] == ')' && word().count(u'(') < word().count(u')')) --to;
    return {term.first(from), word().toString(), term.sliced(to)};
}

} // namespace

// From the first quote on every word is quoted.
QString ExtractFromPrettySearch(const QString& typed) {
    QStringList required, excluded;
    bool quotes = false;
    for (QString term : termsOf(typed)) {
        quotes |= term.contains('"');
        term.remove('"');
        const bool isExcluded = term.startsWith('-');
        if (isExcluded || term.startsWith('+')) term.remove(0, 1);
        if (!term.isEmpty()) (isExcluded ? excluded : required) += quotes ? '"' + term + '"' : term;
    }
    if (required.isEmpty()) return {};
    const QStringList ignored = db1.Query("SELECT UPPER(IgnoredWord) FROM FullTextSearchIgnoreWords WHERE IgnoredWord IN (" +
                                          BuildSQLInList(required + excluded) + ')')
                                    .texts();
    for (QStringList* words : {&required, &excluded}) {
        words->removeIf([&](const QString& each) { return ignored.contains(each.toUpper()); });
        for (QString& each : *words)
            if (!each.startsWith('"')) each = asTerm(each);
    }
    if (required.isEmpty()) return {};
    return (QStringList(required.join(" AND ")) + excluded).join(" AND NOT ");
}

QString CheckAdvancedBooleanSearch(const QString& typed) {
    const QString text = typed.simplified(); // it may have several lines
    if (text.isEmpty()) return text;
    if (!text.contains('"') && std::ranges::none_of(text.split(' '), isOperator)) return '"' + text + '"';
    static const QRegularExpression calls("\\b(NEAR|FORMSOF|ISABOUT) ?\\(", QRegularExpression::CaseInsensitiveOption);
    if (text.contains(calls)) return text; // whoever knows these knows the rest
    QStringList terms = termsOf(text);
    for (QString& term : terms) {
        const auto [before, word, behind] = withoutBrackets(term);
        if (!word.isEmpty() && !word.contains('"') && !isOperator(word)) term = before + asTerm(word) + behind;
    }
    return terms.join(' ');
}

QStringList KeyWordsOf(const QString& words) {
    QStringList found;
    for (const QString& term : termsOf(words)) {
        QString word = withoutBrackets(term).word;
        if (isOperator(word)) continue;
        if (word.startsWith('-') || word.startsWith('+')) word.remove(0, 1);
        word.remove('"').remove('*');
        if (!word.isEmpty()) found += word;
    }
    return found;
}

int SearchError() {
    constexpr int someIgnored = 9927; // the other words were searched for
    for (const TMessageRecord& error : db1.lastErrors)
        if (error.Number != someIgnored) return error.Number ? error.Number : -1;
    return 0;
}

QString WhySearchFailed(int error) {
    switch (error) {
    case 7603:
    case 7630:
    case 7645: return "This search is not valid. Please use the search tips for help.";
    case 7619: return "This search contains only ignored words. Please use the Search Tips for help.";
    case 7601:
        return "The SQL Server Full Text Search Engine has not been enabled or the Full Text Catalog is missing or "
               "incorrect. Please contact your system administrator.";
    default: return "The server could not run this search. Please try other words, or try again later.";
    }
}

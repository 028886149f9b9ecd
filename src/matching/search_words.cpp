#include "matching/search_words.h"

#include "core/sql.h"
#include "database/database.h"

#include <algorithm>

// From the first quote on every word is quoted. A phrase that isn't ended goes on to the end.
QString ExtractFromPrettySearch(const QString& typed) {
    QStringList required, excluded;
    QString word;
    bool inQuotes = false, quotes = false;
    for (const QChar letter : typed.trimmed() + (typed.count('"') % 2 ? "\" " : " ")) {
        if (letter == '"') {
            inQuotes = !inQuotes;
            quotes = true;
        } else if (letter != ' ' || inQuotes) {
            word += letter;
        } else if (!word.isEmpty() && word != "-" && word != "+") { // a lone sign belongs to the next word
            const bool isExcluded = word.startsWith('-');
            if (isExcluded || word.startsWith('+')) word.remove(0, 1);
            (isExcluded ? excluded : required) += quotes ? '"' + word + '"' : word;
            word.clear();
        }
    }
    if (required.isEmpty()) return {};
    const QStringList ignored = db1.Query("SELECT UPPER(IgnoredWord) FROM FullTextSearchIgnoreWords WHERE IgnoredWord IN (" +
                                          BuildSQLInList(required + excluded) + ')')
                                    .texts();
    for (QStringList* words : {&required, &excluded})
        words->removeIf([&](const QString& each) { return ignored.contains(each.toUpper()); });
    if (required.isEmpty()) return {};
    return (QStringList(required.join(" AND ")) + excluded).join(" AND NOT ");
}

bool IsSearchOperator(const QString& word) {
    static const QStringList operators{"AND", "OR", "NEAR", "NOT", "&", "~"};
    return operators.contains(word, Qt::CaseInsensitive);
}

QString CheckAdvancedBooleanSearch(const QString& typed) {
    const QString text = typed.simplified(); // it may have several lines
    const bool isCondition = text.contains('"') || std::ranges::any_of(text.split(' '), IsSearchOperator);
    return isCondition || text.isEmpty() ? text : '"' + text + '"';
}

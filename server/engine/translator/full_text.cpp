/*
 * Turns the full-text predicates of T-SQL into queries over SQLite's FTS5. wordsQuery rewrites the
 * text of a condition: for CONTAINS through Condition, a recursive-descent reader, and for
 * FREETEXT by joining the forms of its words with OR. Translator::contains and containsTable write
 * the SQL around that: they find the table, make sure that it is indexed, and hand the condition,
 * the quoted columns and a flag for free text to the SQL function words_query. Both tie the words
 * to the table by rowid, so a row and its words must share one. Whatever cannot be translated is
 * thrown as an Error with its number.
 */
#include "engine/translator/full_text.h"

#include "engine/catalogue/catalogue.h"
#include "engine/errors.h"
#include "engine/translator/translator_core.h"

#include <algorithm>
#include <cctype>
#include <unordered_set>
#include <utility>

namespace engine {
namespace {

// The argument is the rest of the text from where reading stopped; 100 characters of it are enough
// to find the spot.
Error badCondition(std::string_view near) {
    return failure(7630, "Syntax error near '" + std::string(near.substr(0, 100)) + "' in the full-text search condition.");
}

// The word is lowered before the lookup, so entries must be in lower case. Single letters are not
// in the list; quoted() turns those away by their length.
bool isIgnored(const std::string& word) {
    static const std::unordered_set<std::string> ignored{
        "about",  "after", "all",     "also", "an",   "and",   "another", "any",  "are",   "as",    "at",      "be",    "because", "been",
        "before", "being", "between", "both", "but",  "by",    "came",    "can",  "come",  "could", "did",     "do",    "each",    "for",
        "from",   "get",   "got",     "has",  "had",  "he",    "have",    "her",  "here",  "him",   "himself", "his",   "how",     "if",
        "in",     "into",  "is",      "it",   "like", "make",  "many",    "me",   "might", "more",  "most",    "much",  "must",    "my",
        "never",  "now",   "of",      "on",   "only", "or",    "other",   "our",  "out",   "over",  "said",    "same",  "see",     "should",
        "since",  "some",  "still",   "such", "take", "than",  "that",    "the",  "their", "them",  "then",    "there", "these",   "they",
        "this",   "those", "through", "to",   "too",  "under", "up",      "very", "was",   "way",   "we",      "well",  "were",    "what",
        "where",  "which", "while",   "who",  "with", "would", "you",     "your"};
    return ignored.contains(lower(word));
}

Error onlyIgnored() {
    return failure(7619, "The execution of a full-text query failed. \"A clause of the query contained only "
                         "ignored words.\"");
}

// Reads a condition of CONTAINS and writes it as FTS5 has it.
class Condition {
public:
    explicit Condition(std::string_view text) : m_text(text) {}

    // The text must be used up: red blue reads "red" and then throws at blue, since two words need
    // an operator between them or quotation marks around them.
    std::string read() {
        std::string result = either();
        skip();
        if (m_at < m_text.size()) throw badCondition(m_text.substr(m_at));
        return result;
    }

private:
    void skip() {
        while (m_at < m_text.size() && std::isspace(static_cast<unsigned char>(m_text[m_at]))) ++m_at;
    }

    // Gives the next token without taking it, though it does move m_at past blanks. A token is a
    // run of other characters or one single delimiter, and it is empty only at the end of the
    // text.
    std::string_view peek() {
        skip();
        std::size_t end = m_at;
        while (end < m_text.size() && !std::isspace(static_cast<unsigned char>(m_text[end])) &&
               std::string_view("()&|!~,\"").find(m_text[end]) == std::string_view::npos)
            ++end;
        if (end == m_at && m_at < m_text.size()) ++end;
        return m_text.substr(m_at, end - m_at);
    }

    // Compares the whole token, so ORANGE is not taken for OR. Adding the length is right because
    // peek() has left m_at at the token's first character.
    bool accept(std::string_view word) {
        if (!equalsNoCase(peek(), word)) return false;
        m_at += word.size();
        return true;
    }

    // The lowest level of the grammar: OR binds weaker than AND, and AND weaker than NEAR. The
    // parentheses written here keep that grouping in FTS5: red OR green AND blue becomes ("red" OR
    // ("green" AND "blue")).
    std::string either() {
        // term() comes back here for each opening parenthesis, so this count bounds the recursion.
        // A throw leaves it raised, which does no harm as the reader is then given up.
        if (++m_depth > 100) throw badCondition(m_text.substr(m_at));
        std::string left = both();
        while (accept("OR") || accept("|")) left = "(" + left + " OR " + both() + ")";
        --m_depth;
        return left;
    }

    std::string both() {
        std::string left = near();
        while (accept("AND") || accept("&")) {
            // NOT is read only behind AND, because in FTS5 it takes two sides: red AND NOT blue
            // becomes ("red" NOT "blue").
            const bool without = accept("NOT") || accept("!");
            left = "(" + left + (without ? " NOT " : " AND ") + near() + ")";
        }
        return left;
    }

    std::string near() {
        std::string left = term();
        if (!accept("NEAR") && !accept("~")) return left;
        // A chain becomes one group rather than nested ones: cat NEAR dog ~ bird gives NEAR("cat"
        // "dog" "bird", 50).
        std::string words = left + " " + term();
        while (accept("NEAR") || accept("~")) words += " " + term();
        return "NEAR(" + words + ", 50)";
    }

    std::string term() {
        skip();
        if (accept("(")) {
            std::string inner = either();
            if (!accept(")")) throw badCondition(m_text.substr(std::min(m_at, m_text.size())));
            return inner;
        }
        if (accept("FORMSOF")) { // INFLECTIONAL or THESAURUS, then the words
            if (!accept("(")) throw badCondition(m_text.substr(m_at));
            // Only INFLECTIONAL widens the words to their forms; with another keyword they are
            // searched as they stand.
            const bool inflects = equalsNoCase(peek(), "INFLECTIONAL");
            m_at += peek().size();
            std::string words;
            while (accept(",")) {
                const std::string_view one = phrase();
                // Worked out even where the forms are used instead, since quoted() throws for a
                // phrase of nothing but ignored words.
                const std::string exact = quoted(one);
                words += (words.empty() ? "(" : " OR ") + (inflects ? formsOf(one) : exact);
            }
            // Without a comma after the keyword there is no word, and words would lack the opening
            // parenthesis that the return closes.
            if (!accept(")") || words.empty()) throw badCondition(m_text.substr(std::min(m_at, m_text.size())));
            return words + ")";
        }
        return quoted(phrase());
    }

    // A word, or what stands in quotation marks.
    std::string_view phrase() {
        skip();
        if (m_at < m_text.size() && m_text[m_at] == '"') {
            // The next quotation mark ends the phrase; a doubled one is not read as an escape. The
            // result is a view into m_text.
            const std::size_t end = m_text.find('"', m_at + 1);
            if (end == std::string_view::npos) throw badCondition(m_text.substr(m_at));
            const std::string_view inside = m_text.substr(m_at + 1, end - m_at - 1);
            m_at = end + 1;
            return inside;
        }
        const std::string_view word = peek();
        if (word.empty() || std::string_view("()&|!~,\"").find(word[0]) != std::string_view::npos)
            throw badCondition(m_text.substr(std::min(m_at, m_text.size())));
        m_at += word.size();
        return word;
    }

    // Writes a phrase as an FTS5 string and checks that something in it is worth searching. The
    // loop runs one step past the end so that the last word is judged too.
    static std::string quoted(std::string_view phrase) {
        bool any = false, prefix = false;
        std::string word;
        for (std::size_t i = 0; i <= phrase.size(); ++i) {
            // The signs join the word before it is judged: C alone is one letter and does not
            // count, C++ has three characters and does.
            if (!word.empty()) // "C++"
                for (int signs = signsBehind(phrase, i); signs > 0; --signs) word += phrase[i++];
            const bool letter =
                i < phrase.size() && (std::isalnum(static_cast<unsigned char>(phrase[i])) || static_cast<unsigned char>(phrase[i]) >= 0x80);
            if (letter) {
                word += phrase[i];
                continue;
            }
            prefix = i < phrase.size() && phrase[i] == '*';
            // In "AT&T" the first part is an ignored word and the second a single letter, so
            // without this the phrase would be refused.
            const bool isJoined = i + 1 < phrase.size() && phrase[i] == '&' && std::isalnum(static_cast<unsigned char>(phrase[i + 1]));
            any = any || (!word.empty() && isJoined) || // AT&T, R&D
                  (word.size() > 1 && !isIgnored(word)) || (!word.empty() && prefix) ||
                  (!word.empty() && std::isdigit(static_cast<unsigned char>(word[0])));
            word.clear();
            if (prefix) break;
        }
        if (!any) throw onlyIgnored();
        // The star has to stand outside the quotes to mean a prefix in FTS5: comput* becomes
        // "comput" *.
        std::string text = "\"";
        for (const char c : phrase)
            if (c != '"' && c != '*') text += c;
        return text + (prefix ? "\" *" : "\"");
    }

    std::string_view m_text;
    std::size_t m_at = 0;
    int m_depth = 0;
};

} // namespace

std::string wordsOf(const std::string& table) { return quotedName(table + ".words"); }

std::string wordsQuery(std::string_view condition, std::string_view columns, bool free) {
    if (condition.find_first_not_of(" \t\r\n") == std::string_view::npos) throw failure(7645, "Null or empty full-text predicate.");
    std::string text;
    if (free) { // any of the words in any of their forms, whatever stands between them
        std::string word;
        // Runs one step past the end to flush the last word. For "the red cars" the first word is
        // dropped and the forms of red and of cars are joined by OR.
        for (std::size_t i = 0; i <= condition.size(); ++i) {
            if (!word.empty())
                for (int signs = signsBehind(condition, i); signs > 0; --signs) word += condition[i++];
            if (i < condition.size() &&
                (std::isalnum(static_cast<unsigned char>(condition[i])) || static_cast<unsigned char>(condition[i]) >= 0x80)) {
                word += condition[i];
            } else if (!word.empty()) {
                if (!isIgnored(word)) text += (text.empty() ? "" : " OR ") + formsOf(word);
                word.clear();
            }
        }
        if (text.empty()) throw onlyIgnored();
    } else {
        text = Condition(condition).read();
    }
    // An FTS5 column filter. The parentheses make it cover the whole expression and not just its
    // first phrase; without columns the search covers the whole words table.
    return columns.empty() ? text : "{" + std::string(columns) + "} : (" + text + ")";
}

std::string Translator::contains(const Expression& expression) {
    // All columns lie in one table of the query.
    std::string alias, columns;
    std::shared_ptr<const Table> table;
    // The last argument is the condition, the ones before it are columns. The first column settles
    // the table, searched from the innermost query outwards, and later columns are checked against
    // that same table.
    for (std::size_t i = 0; i + 1 < expression.arguments.size(); ++i) {
        const Expression& column = *expression.arguments[i];
        // A star names no column, so it takes the first source that has a full-text index and
        // leaves the column list empty.
        const bool all = column.kind == Expression::Kind::Star;
        const std::string& wanted = column.qualifier.object;
        for (Scope* at = scope; at && !table; at = at->outer)
            for (const SourceInfo& source : at->sources)
                if (source.table && (wanted.empty() || equalsNoCase(source.alias, wanted)) &&
                    (all ? !source.table->fullText.empty() : source.table->find(column.name) >= 0)) {
                    table = source.table;
                    alias = source.sqlAlias;
                    break;
                }
        if (!table && !all) throw failure(207, "Invalid column name '" + column.name + "'.");
        if (!all) {
            const auto known =
                table ? std::ranges::find_if(table->fullText, [&](const std::string& name) { return equalsNoCase(name, column.name); })
                      : std::vector<std::string>::const_iterator{};
            if (table->fullText.empty() || known == table->fullText.end())
                throw failure(
                    7601, "Cannot use a CONTAINS or FREETEXT predicate on " +
                              std::string(table->fullText.empty() ? "table or indexed view '" + table->name : "column '" + column.name) +
                              "' because it is not full-text indexed.");
            columns += (columns.empty() ? "" : " ") + quotedName(*known);
        }
    }
    if (!table)
        throw failure(7601, "Cannot use a CONTAINS or FREETEXT predicate on this table because it is not full-text "
                            "indexed.");
    // The condition goes in as an SQL value for words_query to read when the statement runs, so it
    // need not be a literal.
    return "(" + alias + "._rowid_ IN (SELECT rowid FROM main." + wordsOf(table->name) + "(words_query(" +
           value(*expression.arguments.back()).sql + ", " + quotedText(columns) + ", " + (expression.name == "freetext" ? "1" : "0") +
           "))))";
}

// Writes CONTAINSTABLE or FREETEXTTABLE as a subquery with the columns KEY and RANK, and adds it
// to the scope as a source under an alias of its own.
std::string Translator::containsTable(const Source& source) {
    const Name& name = source.arguments.at(0)->qualifier;
    const std::shared_ptr<const Table> table = m_catalogue.table(name);
    if (!table) throw failure(208, "Invalid object name '" + name.object + "'.");
    if (table->fullText.empty())
        throw failure(7601, "Cannot use a CONTAINS or FREETEXT predicate on table or indexed view '" + table->name +
                                "' because it is not full-text indexed.");
    out->used.push_back({name, table, nullptr, m_inModule});
    std::string columns;
    for (const std::string& column : source.columnNames) columns += (columns.empty() ? "" : " ") + quotedName(column);
    SourceInfo info;
    info.alias = source.alias.empty() ? source.name.object : source.alias;
    info.name = source.name.object;
    info.sqlAlias = "t" + std::to_string(++m_aliases);
    // The index is used unchecked, so fullTextKey must name a column of the table.
    const TableColumn& key = table->columns[table->find(table->fullTextKey)];
    SourceColumn& keyColumn = info.columns.emplace_back();
    keyColumn.name = keyColumn.sqlName = "KEY";
    keyColumn.type = key.type;
    SourceColumn& rank = info.columns.emplace_back();
    rank.name = rank.sqlName = "RANK";
    rank.type = {Type::Int};
    // FTS5 ranks are negative, and the better the match the lower. Turned round and clamped, -2.5
    // gives 250, -0.001 gives 1 and -15 gives 1000.
    std::string sql = "(SELECT k." + quotedName(key.name) +
                      " AS \"KEY\", max(1, min(1000, CAST(-w.rank * 100 AS "
                      "INTEGER))) AS \"RANK\" FROM main." +
                      wordsOf(table->name) + "(words_query(" + value(*source.arguments.at(2)).sql + ", " + quotedText(columns) + ", " +
                      (source.name.object == "freetexttable" ? "1" : "0") + ")) w JOIN " + table->sqlName + " k ON k._rowid_ = w.rowid";
    // Sorts by the raw rank, best first, so that the limit still tells apart rows whose RANK was
    // clamped to the same number.
    if (source.arguments.size() > 3) sql += " ORDER BY w.rank LIMIT " + value(*source.arguments[3]).sql;
    sql += ") AS " + info.sqlAlias;
    // Added after the arguments are translated, so these cannot refer to the source's own columns.
    scope->sources.push_back(std::move(info));
    return sql;
}

} // namespace engine

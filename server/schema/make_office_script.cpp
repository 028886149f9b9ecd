/*
 * Writes a SQL script that can build an office's database or upgrade it, from source scripts and a
 * database already made of them. Writer first collects the batches of all scripts, because the
 * handling of one may depend on others. It then writes each batch in a form that can be repeated,
 * and after that the rows of each table in the order the tables were made. In the office's
 * database the table GivenByScript remembers which modules, tables and rows were handed out. The
 * version is set last, so it stands for a run that came to its end.
 */
#include "engine/catalogue/catalogue.h"
#include "engine/engine.h"

#include <algorithm>
#include <cstdio>
#include <exception>
#include <fstream>
#include <functional>
#include <iterator>
#include <set>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

// make_office_script OFFICE.sql VERSION office.db script.sql ...: writes the one script that makes an office's SQL Server
// database, and brings an older one up to date. It takes the definitions from the scripts and the rows from the database
// that was made of them. Whatever it says may be said again: tables and columns are only added, views and procedures are
// made anew, and a row is given once, so that an office may change and delete what it got.

namespace {

using Texts = std::vector<std::string>;

std::string quoted(std::string_view text) {
    std::string result = "'";
    for (const char c : text) result.append(c == '\'' ? 2 : 1, c);
    return result + '\'';
}

std::string joined(const Texts& texts, const std::string& between, const std::function<std::string(const std::string&)>& each) {
    std::string result;
    for (const std::string& text : texts) result += (result.empty() ? "" : between) + each(text);
    return result;
}

std::string joined(const Texts& texts) {
    return joined(texts, ", ", [](const std::string& text) { return text; });
}

std::string trimmed(std::string_view text) {
    const std::size_t first = text.find_first_not_of(" \t\r\n");
    return first == std::string_view::npos ? std::string() : std::string(text.substr(first, text.find_last_not_of(" \t\r\n") - first + 1));
}

// Counts from 1: word 3 of CREATE TABLE T(A int) is T. Past the end of the text, or once a
// parenthesis is next, the word is empty.
std::string wordOf(std::string_view text, int number) { // a parenthesis ends one, too
    std::string_view word;
    for (; number > 0; --number) {
        text.remove_prefix(std::min(text.find_first_not_of(" \t\r\n"), text.size()));
        word = text.substr(0, text.find_first_of(" \t\r\n("));
        text.remove_prefix(word.size());
    }
    return std::string(word);
}

// Changes ASCII letters only and leaves all other bytes as they are.
std::string lower(std::string text) {
    std::transform(text.begin(), text.end(), text.begin(), [](char c) { return c >= 'A' && c <= 'Z' ? char(c | 32) : c; });
    return text;
}

// The parts of a text at the lines that `isEnd` knows. Such a line itself belongs to none, or to the part that it begins.
Texts partsOf(const std::string& text, bool keepLine, const std::function<bool(const std::string&)>& isEnd) {
    // There is always a first part, which is empty if the text begins with such a line, so callers
    // have to skip empty parts.
    Texts parts(1);
    for (std::size_t at = 0; at < text.size();) {
        const std::size_t end = std::min(text.find('\n', at), text.size());
        const std::string line = text.substr(at, end - at);
        const bool begins = isEnd(line);
        if (begins) parts.emplace_back();
        if (!begins || keepLine) parts.back() += line + '\n';
        at = end + 1;
    }
    return parts;
}

// The text between the parentheses of CREATE TABLE T (...), cut at its commas.
Texts itemsOf(const std::string& statement) {
    Texts items(1);
    int depth = 0;
    bool inText = false;
    for (std::size_t at = statement.find('('); at < statement.size(); ++at) {
        const char c = statement[at];
        // Comments are skipped before quotation marks are looked at, so an apostrophe in a comment
        // can't open a text. Two dashes within a text stay.
        if (!inText && statement.compare(at, 2, "--") == 0) {
            at = std::min(statement.find('\n', at), statement.size());
            continue;
        }
        // A doubled quotation mark switches twice and so leaves the text open, as it should.
        if (c == '\'') inText = !inText;
        // Only the outermost parentheses are dropped. In Price decimal(9, 2) the comma is at depth
        // 2, so the item stays whole.
        if (!inText && c == '(' && depth++ == 0) continue;
        if (!inText && c == ')' && --depth == 0) break;
        if (!inText && c == ',' && depth == 1)
            items.emplace_back();
        else
            items.back() += c;
    }
    for (std::string& item : items) item = trimmed(item);
    return items;
}

// An empty name means that a batch makes no module.
struct Module {
    std::string kind, name;
};

class Writer {
public:
    // The script is opened, and so emptied, before the database is; main removes it if anything
    // fails afterwards.
    Writer(const std::string& file, std::string version, const char* database)
        : m_version(std::move(version)), m_out(file, std::ios::binary) {
        engine::Login login;
        login.file = database;
        login.trusted = true;
        login.application = "make_office_script";
        m_session = engine::Session::open(login);
    }

    void write(const Texts& scripts) {
        begin();
        // All batches are read before the first is written, since isKept, again and removeModules
        // search through all of them.
        for (const std::string& name : scripts) {
            std::ifstream file(name, std::ios::binary);
            if (!file) throw std::runtime_error(name + " can't be read");
            const std::string text{std::istreambuf_iterator<char>(file), {}};
            for (const std::string& part : partsOf(text, false, [](const std::string& line) { return trimmed(line) == "GO"; }))
                if (const std::string batch = trimmed(part); !batch.empty()) m_batches.push_back(batch);
        }
        for (const std::string& text : m_batches) batch(text);
        // A table comes after those its foreign keys point to, so the rows it refers to are
        // already there when its own are checked.
        for (const std::string& table : m_tables) rows(table);
        // The versions are compared as text, so a newer one must also sort later as text: 9.10
        // sorts before 9.9.
        m_out << "UPDATE QORSysConfig SET ValueString = " << quoted(m_version)
              << " WHERE ConfigKey = 'Calvane\\BuildMax' AND ValueString < " << quoted(m_version) << " -- its clients may log in\n";
        m_out << "UPDATE CFG_Configuration SET BuildVersionSQL = " << quoted(m_version) << "\nPRINT 'This database has version "
              << m_version << ".'\nGO\n";
        // Text may wait in the stream's buffer until it is closed, so only a test after that finds
        // every failed write.
        m_out.close();
        if (!m_out) throw std::runtime_error("The script can't be written");
    }

private:
    // SQL Server stores the two settings ANSI_NULLS and QUOTED_IDENTIFIER with each module it
    // creates, so they are set before anything is made.
    void begin() {
        m_out << "-- Calvane's database, version " << m_version << R"(. Run it in a new database or in an older one, while nobody else works
-- there. It may run again at any time: what the office has changed or deleted stays as it is.
SET NOCOUNT ON
SET ANSI_NULLS ON
SET QUOTED_IDENTIFIER ON
IF DB_NAME() IN ('master', 'model', 'msdb', 'tempdb') RAISERROR('This is the server''s own database. Choose that of the office.', 16, 1)
IF 'a' <> 'A' RAISERROR('This database tells capital letters from small ones. Make it with a collation that does not, such as Latin1_General_CI_AS.', 16, 1)
IF EXISTS (SELECT * FROM sys.databases WHERE name = DB_NAME() AND is_read_committed_snapshot_on = 0)
    PRINT 'In this database people wait for one another until you say: ALTER DATABASE CURRENT SET READ_COMMITTED_SNAPSHOT ON'
GO

)";
    }

    // What it does, without the comments before it.
    static std::string statementOf(const std::string& batch) {
        // A batch is trimmed and not empty, so a search that starts at its last character at the
        // latest always finds something. Of a batch that is nothing but such comments one
        // character is left, which matches no statement looked for.
        std::size_t at = 0;
        while (batch.compare(at, 2, "--") == 0) at = batch.find_first_not_of(" \t\r\n", std::min(batch.find('\n', at), batch.size() - 1));
        return batch.substr(std::min(at, batch.size()));
    }

    // The module must be the first statement of its batch. Its name is kept without dbo., so that
    // it is the same however a script writes it.
    static Module moduleOf(const std::string& batch) {
        const std::string statement = statementOf(batch);
        for (const char* kind : {"VIEW", "FUNCTION", "PROCEDURE", "TRIGGER", "SECURITY POLICY"})
            if (const std::string head = std::string("CREATE ") + kind + ' '; statement.starts_with(head)) {
                const std::string name = wordOf(std::string_view(statement).substr(head.size()), 1);
                return {kind, name.starts_with("dbo.") ? name.substr(4) : name};
            }
        return {};
    }

    // Tables hold on to the functions of their defaults, which therefore stay.
    bool isKept(const Module& module) const {
        // A function counts as used if a batch that begins with CREATE TABLE has its name with
        // dbo. before it and a parenthesis right behind it. Written otherwise it would be dropped
        // and made anew like the rest, which SQL Server refuses while a default uses it.
        return module.kind == "FUNCTION" && std::any_of(m_batches.begin(), m_batches.end(), [&](const std::string& batch) {
                   return statementOf(batch).starts_with("CREATE TABLE") && batch.find("dbo." + module.name + '(') != std::string::npos;
               });
    }

    // Modules are dropped once and made anew, batches that begin with CREATE are split into
    // statements that can be repeated, and everything else is copied, so a script must make such
    // batches repeatable itself.
    void batch(const std::string& text) {
        if (const Module module = moduleOf(text); !module.name.empty()) {
            if (isKept(module)) {
                // CREATE FUNCTION has to be the first statement of a batch and can't follow IF; as
                // a text for EXECUTE it gets a batch of its own. A kept function that exists
                // already isn't changed.
                m_out << "IF OBJECT_ID(" << quoted(module.name) << ") IS NULL EXECUTE (" << quoted(text) << ")\nGO\n\n";
                return;
            }
            // The removal stands right before the first module that is made anew. It uses
            // CFG_Configuration and GivenByScript, so the scripts must create both tables earlier.
            if (!m_hasRemoved) removeModules();
            m_hasRemoved = true;
            m_out << text << "\nGO\n\n";
            return;
        }
        if (!statementOf(text).starts_with("CREATE ")) {
            m_out << text << "\nGO\n\n";
            return;
        }
        // Statements are told apart by lines that begin with CREATE, without blanks before it.
        // What stands before the first one passes through again unchanged.
        for (const std::string& part : partsOf(text, true, [](const std::string& line) { return line.starts_with("CREATE "); }))
            if (const std::string statement = trimmed(part); !statement.empty()) m_out << again(statement) << '\n';
        m_out << "GO\n\n";
    }

    // A statement that also does right when it has been done before.
    std::string again(const std::string& statement) {
        if (statement.starts_with("CREATE TABLE ")) return tableAgain(wordOf(statement, 3), statement);
        if (statement.starts_with("CREATE ROLE ")) {
            const std::string role = wordOf(statement, 3);
            // IS_ROLEMEMBER gives NULL for a role that doesn't exist.
            return "IF IS_ROLEMEMBER(" + quoted(role) + ") IS NULL " + statement;
        }
        if (statement.starts_with("CREATE FULLTEXT CATALOG ")) {
            std::string name = wordOf(statement, 4);
            // The system's view has the name without its brackets.
            std::erase_if(name, [](char c) { return c == '[' || c == ']'; });
            return "IF NOT EXISTS (SELECT * FROM sys.fulltext_catalogs WHERE name = " + quoted(name) + ") " + statement;
        }
        if (statement.starts_with("CREATE FULLTEXT INDEX ON "))
            return "IF NOT EXISTS (SELECT * FROM sys.fulltext_indexes WHERE object_id = OBJECT_ID(" + quoted(wordOf(statement, 5)) + ")) " +
                   statement;
        const bool unique = statement.starts_with("CREATE UNIQUE INDEX ");
        // Statements of other kinds come back as they are and would fail the second time.
        if (!unique && !statement.starts_with("CREATE INDEX ")) return statement;
        // In CREATE INDEX I ON T the index is word 3 and the table word 5; UNIQUE moves both by
        // one.
        const std::string index = wordOf(statement, unique ? 4 : 3), table = wordOf(statement, unique ? 6 : 5);
        // The full-text index is recognized by the end of its batch, so KEY INDEX and the name
        // must be the last words there.
        const bool findsWords = std::any_of(m_batches.begin(), m_batches.end(),
                                            [&](const std::string& batch) { return batch.ends_with("KEY INDEX " + index); });
        if (findsWords) // it can't go while the words hang on it
            return "IF NOT EXISTS (SELECT * FROM sys.indexes WHERE name = " + quoted(index) + ") " + statement;
        // Dropping it first lets a changed definition reach older databases.
        return "DROP INDEX IF EXISTS " + index + " ON " + table + '\n' + statement;
    }

    // Where GivenByScript keeps which columns wait for their values.
    static std::string newColumnOf(const std::string& table) { return "New column of " + table; }

    // Writes a table for both cases: the whole statement where it is missing, and a test for each
    // column where it exists. Columns that were changed or removed in the scripts are left alone
    // in an older database. A new column has to suit a table with rows, so NOT NULL needs a
    // default.
    std::string tableAgain(const std::string& table, const std::string& statement) {
        m_tables.push_back(table);
        const auto known = m_session->table(table);
        const auto any = m_session->run("SELECT TOP 1 1 FROM " + table);
        // If the table comes with rows, a column added to an older database is noted in
        // GivenByScript, and rows later fills it from there. Without rows there is nothing to fill
        // in.
        const bool hasRows = any->next() == engine::Batch::Result::Rows && any->rows().next();
        std::string text = "IF OBJECT_ID(" + quoted(table) + ", 'U') IS NULL\n" + statement + "\nELSE\nBEGIN\n";
        for (const std::string& item : itemsOf(statement))
            if (const std::string column = wordOf(item, 1); known->find(column) >= 0) {
                const std::string add = "ALTER TABLE " + table + " ADD " + item;
                text += "    IF COL_LENGTH(" + quoted(table) + ", " + quoted(column) + ") IS NULL ";
                text += !hasRows ? add + '\n'
                                 : "BEGIN " + add + " INSERT INTO GivenByScript (Part, Name) VALUES (" + quoted(newColumnOf(table)) + ", " +
                                       quoted(column) + ") END\n";
            }
        return text + "END";
    }

    // What this script makes anew goes first, and what an older one made and nobody needs any more. The last made goes first.
    // What has no number stays.
    void removeModules() {
        // The version is replaced at once, so a run that breaks off leaves the database marked as
        // begun.
        m_out << "UPDATE CFG_Configuration SET BuildVersionSQL = " << quoted(m_version + " begun")
              << " -- clients stay out until the last line\nGO\n\n";
        m_out << "CREATE TABLE #Module (Number int, Kind varchar(20) COLLATE DATABASE_DEFAULT, Name varchar(128) COLLATE "
                 "DATABASE_DEFAULT)";
        int number = 0, written = 0;
        const auto write = [&](const std::string& number, const std::string& kind, const std::string& name) {
            // SQL Server takes at most 1000 rows in one VALUES, so a new INSERT begins after every
            // 500.
            m_out << (written++ % 500 ? ",\n    (" : "\nINSERT INTO #Module (Number, Kind, Name) VALUES\n    (") << number << ", "
                  << quoted(kind) << ", " << quoted(name) << ')';
        };
        for (const std::string& text : m_batches) {
            // Numbers rise in the order of creation, and the loop in the script goes down from the
            // highest. Kept functions and tables get NULL and are thus recorded but never dropped.
            if (const Module module = moduleOf(text); !module.name.empty())
                write(isKept(module) ? "NULL" : std::to_string(++number), module.kind, module.name);
            for (const std::string& part : partsOf(text, true, [](const std::string& line) { return line.starts_with("CREATE "); }))
                if (part.starts_with("CREATE TABLE ")) write("NULL", "TABLE", wordOf(part, 3));
        }
        // Modules that only an older script made get 10000 added to their numbers, so they go
        // before all others and are told apart when the new list is stored. This needs fewer than
        // 10000 modules.
        m_out << R"(
INSERT INTO #Module (Number, Kind, Name)
SELECT 10000 + Number, Part, Name FROM GivenByScript WHERE Number IS NOT NULL AND Name NOT IN (SELECT Name FROM #Module)
DECLARE @Number int, @Name varchar(128), @Text varchar(300)
SELECT @Number = MAX(Number) FROM #Module
WHILE @Number IS NOT NULL
BEGIN
    SELECT @Name = Name, @Text = 'DROP ' + Kind + ' dbo.[' + Name + ']' FROM #Module WHERE Number = @Number
    IF OBJECT_ID('dbo.[' + @Name + ']') IS NOT NULL EXECUTE (@Text)
    SELECT @Number = MAX(Number) FROM #Module WHERE Number < @Number
END
DELETE FROM GivenByScript WHERE Part IN (SELECT Kind FROM #Module)
INSERT INTO GivenByScript (Part, Name, Number) SELECT Kind, Name, Number FROM #Module WHERE ISNULL(Number, 0) < 10000
DROP TABLE #Module
GO

)";
    }

    // Writes a value so that SQL Server reads it back as it was: numbers bare, bytes in
    // hexadecimal, everything else as a quoted text.
    static std::string literal(const engine::Rows& rows, int column) {
        if (rows.isNull(column)) return "NULL";
        const engine::DataType& type = rows.columns()[column].type;
        if (type.isNumber()) return std::string(rows.text(column));
        if (type.isBinary()) {
            std::string hexadecimal = "0x";
            for (const char byte : rows.bytes(column)) {
                char digits[3];
                // Without the cast a byte above 7F could be negative and print as eight digits.
                // The bytes 0A and FF give 0x0AFF.
                std::snprintf(digits, sizeof digits, "%02X", static_cast<unsigned char>(byte));
                hexadecimal += digits;
            }
            return hexadecimal;
        }
        std::string text(rows.text(column));
        if (type.isDate() && text.size() > 10 && text[10] == ' ') text[10] = 'T'; // means the same in every language
        return quoted(text);
    }

    // The rows that a table begins with. A row is known by its key, and one without a key of its own by its first words.
    void rows(const std::string& name) {
        const auto table = m_session->table(name);
        Texts columns, key;
        for (const engine::TableColumn& column : table->columns)
            if (!column.identity && column.computedText.empty()) columns.push_back(column.name);
        for (const engine::Key& index : table->keys)
            if (index.kind == engine::Key::Kind::Primary && table->identity < 0) key = index.columns;

        const auto batch = m_session->run("SELECT " + joined(columns) + " FROM " + name + (key.empty() ? "" : " ORDER BY " + joined(key)));
        if (batch->next() != engine::Batch::Result::Rows) return;
        engine::Rows& found = batch->rows();
        std::set<std::string> known;
        std::size_t written = 0;
        while (found.next()) {
            std::string given, values;
            for (int i = 0; i < static_cast<int>(columns.size()); ++i) {
                // With a key of two columns the name is such as A|7. Without a key all columns are
                // joined and cut to 100 characters below.
                if (key.empty() || std::find(key.begin(), key.end(), columns[i]) != key.end())
                    given += (given.empty() ? "" : "|") + (found.isNull(i) ? std::string() : trimmed(found.text(i)));
                values += ", " + literal(found, i);
            }
            if (key.empty()) given = given.substr(0, 100);
            // Names are compared without regard to capitals, as the office's database does, and
            // must fit the varchar(200) of GivenName. A clash stops the whole run, because one of
            // the two rows would otherwise be taken for the other.
            if (given.size() > 200 || !known.insert(lower(given)).second)
                throw std::runtime_error("Two rows of " + name + " can't be told apart: " + given);
            if (known.size() == 1)
                m_out << "SELECT TOP 0 CONVERT(varchar(200), '') AS GivenName, " << joined(columns) << " INTO #New FROM " << name
                      << "\nGO\n";
            // A new statement begins at rows 1, 101, 201 and so on, or sooner once the last one
            // has passed 100000 characters.
            const bool first = known.size() % 100 == 1 || written > 100000; // servers take longest over long statements
            m_out << (first ? (known.size() == 1 ? "INSERT INTO #New VALUES\n    (" : "\nGO\nINSERT INTO #New VALUES\n    (") : ",\n    (")
                  << quoted(given) << values << ')';
            written = first ? 0 : written + values.size();
        }
        if (known.empty()) return;

        std::string condition;
        const auto same = [](const Texts& left, const Texts& right) {
            std::string text;
            for (std::size_t i = 0; i < left.size(); ++i) text += (i ? " AND " : "") + ("OLD." + left[i]) + " = NEW." + right[i];
            return text;
        };
        // With a key, a row goes in only if no row has that key yet, whoever made it.
        if (!key.empty())
            condition = " WHERE NOT EXISTS (SELECT * FROM " + name + " OLD WHERE " + same(key, key) + ')';
        else if (known.size() == 1) // what holds for the whole office has one row, whatever its version is called
            condition = " WHERE NOT EXISTS (SELECT * FROM " + name + ')';
        else // a database that is older than this script has them already
            condition = " WHERE (EXISTS (SELECT * FROM GivenByScript WHERE Part = " + quoted(name) + ") OR NOT EXISTS (SELECT * FROM " +
                        name + "))";
        for (const engine::Key& other : table->keys) { // what the office has deleted takes along what belonged to it
            // A table that refers to itself is left out: the row referred to may come in the same
            // INSERT and couldn't be found yet.
            if (other.kind != engine::Key::Kind::Foreign || lower(other.target) == lower(name)) continue;
            // As with the foreign key itself, a NULL in any of its columns means that there is
            // nothing to look for.
            condition += "\n  AND (" +
                         joined(other.columns, " OR ", [](const std::string& column) { return "NEW." + column + " IS NULL"; }) +
                         " OR EXISTS (SELECT * FROM " + other.target + " OLD WHERE " + same(other.targetColumns, other.columns) + "))";
        }
        // With XACT_ABORT an error undoes the whole transaction, so the rows and the record of
        // them in GivenByScript can't come apart.
        m_out << "\nGO\nSET XACT_ABORT ON\nBEGIN TRANSACTION\n";
        if (!key.empty()) // rows that were there before a column get its values, too
            m_out << "DECLARE @Set varchar(max)\nSELECT @Set = STRING_AGG(Name + ' = NEW.' + Name, ', ') FROM GivenByScript WHERE Part = "
                  << quoted(newColumnOf(name)) << "\nIF @Set <> '' EXECUTE ('UPDATE OLD SET ' + @Set + ' FROM " << name
                  << " OLD, #New NEW WHERE " << same(key, key) << "')\nDELETE FROM GivenByScript WHERE Part = " << quoted(newColumnOf(name))
                  << '\n';
        // Brings the named columns of rows that exist up to date. The table needs a key, since
        // without one the WHERE would have no condition.
        const auto update = [&](const Texts& changed, const std::string& only = {}) {
            m_out << "UPDATE OLD SET " << joined(changed, ", ", [](const std::string& column) { return column + " = NEW." + column; })
                  << "\nFROM " << name << " OLD, #New NEW WHERE " << same(key, key) << only << '\n';
        };
        const auto asGiven = [](const std::string& paper) {
            // Replaces a paper only if its hash, cut to the first 8 bytes, is among those in
            // GivenPaper; one that the office has changed has another hash and stays.
            return " AND CONVERT(binary(8), HASHBYTES('SHA2_256', CONVERT(varbinary(max), OLD." + paper +
                   "))) IN (SELECT Hash FROM GivenPaper)";
        };
        if (name == "CFG_Reports") update({"File_Data", "File_Checksum", "File_DateTime"}, asGiven("File_Data"));
        if (name == "QORSysWorkstationFiles") update({"BinaryImage"}, asGiven("BinaryImage"));
        if (name == "QORSysConfig") update({"Description", "IsQOROnly"}); // of a key only the value is the office's
        if (name == "ZMColumn") update({"SearchTable", "SearchColumn", "SearchClause", "JoinClause", "ResultExpression"});
        // Rows given before leave #New only now, because the updates above still needed them. A
        // row the office has deleted is thus not brought back. All that remain are recorded as
        // given, even those that the condition kept out, so they aren't tried again next time.
        m_out << "DELETE FROM #New WHERE GivenName IN (SELECT Name FROM GivenByScript WHERE "
                 "Part = "
              << quoted(name) << ")\nINSERT INTO " << name << " (" << joined(columns) << ")\nSELECT " << joined(columns) << " FROM #New NEW"
              << condition << "\nINSERT INTO GivenByScript (Part, Name) SELECT " << quoted(name)
              << ", GivenName FROM #New\nCOMMIT TRANSACTION\nDROP TABLE #New\nGO\n\n";
    }

    std::string m_version;
    std::ofstream m_out;
    std::unique_ptr<engine::Session> m_session;
    // The trimmed batches of all scripts in their order, and the tables in the order in which
    // tableAgain met them.
    Texts m_batches, m_tables;
    bool m_hasRemoved = false;
};

} // namespace

int main(int count, char** arguments) {
    if (count < 5) {
        std::fprintf(stderr, "make_office_script OFFICE.sql VERSION office.db script.sql ...\n");
        return 2;
    }
    try {
        // The Writer is a temporary, so on an exception it is destroyed, and its file closed,
        // before the handler removes the file.
        Writer(arguments[1], arguments[2], arguments[3]).write({arguments + 4, arguments + count});
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        // No half-written script stays behind that someone might run.
        std::remove(arguments[1]);
        return 1;
    }
}

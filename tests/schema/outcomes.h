/*
 * Runs statements against a prepared database and reduces what they show, say and store to named
 * rows that can be compared and printed. TwoRecords::after may first change a column silently,
 * then runs the statements through its client, gathers the written rows from an SQLite update
 * hook, compares each with its former state and takes it all back. Values pass through shown,
 * which turns near dates into distances from today and treats NULL, zero and empty text alike. The
 * free functions then cut an outcome down to what sets it apart from the usual one. The watched
 * connection and its notes are static, so one fixture can be at work at a time.
 */
#pragma once

#include "two_records.h"

#include <gtest/gtest.h>
#include <sqlite3.h>

#include <cmath>
#include <ctime>

// All that comes of statements about the two records: what is shown, said and stored, in words that hold on any day.

using Row = std::vector<std::pair<std::string, std::string>>; // what its columns hold
using Outcome = std::vector<std::pair<std::string, Row>>;

// "today + 3" for a date of these months.
inline std::string dayShown(int year, int month, int day, const std::string& otherwise) {
    const std::time_t now = std::time(nullptr);
    std::tm date{}, today = *std::localtime(&now);
    date.tm_year = year - 1900, date.tm_mon = month - 1, date.tm_mday = day;
    // Both ends are set to noon and mktime finds out about daylight saving itself, so a clock
    // change between them shifts the difference by an hour at most: 71 and 73 hours both round to
    // 3 days.
    date.tm_hour = today.tm_hour = 12, today.tm_min = today.tm_sec = 0, date.tm_isdst = today.tm_isdst = -1;
    const long away = std::lround(std::difftime(std::mktime(&date), std::mktime(&today)) / 86400);
    // Only dates within 500 days are told as a distance. One further off counts as fixed and comes
    // back in the caller's wording.
    if (std::abs(away) > 500) return otherwise;
    return away == 0 ? "today" : "today " + std::string(away > 0 ? "+ " : "- ") + std::to_string(std::abs(away));
}

// The order of the steps matters: "0.00" first loses its empty decimals, becomes "0" and only then
// counts as nothing. So NULL, zero and empty text give the same result, and a change from one to
// another is not reported.
inline std::string shown(std::string value) {
    while (value.ends_with(' ')) value.pop_back();
    // Bytes below zero belong to characters outside ASCII where char is signed, and they have to
    // stay.
    std::erase_if(value, [](char letter) { return letter >= 0 && letter < ' '; });
    // Only a number whose decimals are all zeros is cut: "900.0000" becomes "900", while "42.1900"
    // stays whole.
    if (const std::size_t point = value.find('.'); point != std::string::npos && value.find_first_not_of("-0123456789") == point &&
                                                   value.find_first_not_of('0', point + 1) == std::string::npos)
        value.resize(point);
    if (value == "NULL" || value == "0") return "";
    int year = 0, month = 0, day = 0;
    // A near date loses its time of day as well. A distant one loses it only if it is midnight, so
    // "2020-01-01 00:00:00" becomes "2020-01-01".
    if (value.size() >= 10 && value[4] == '-' && std::sscanf(value.c_str(), "%4d-%2d-%2d", &year, &month, &day) == 3)
        return dayShown(year, month, day, value.substr(0, value.find(" 00:00:00")));
    // Finds dates such as 12/20/2026 inside longer text. The search starts at 2 because the
    // month's two digits stand before the slash.
    for (std::size_t at = 2; (at = value.find('/', at)) != std::string::npos; ++at)
        if (value.size() > at + 7 && value[at + 3] == '/' && std::sscanf(value.c_str() + at - 2, "%2d/%2d/%4d", &month, &day, &year) == 3) {
            const std::string read = dayShown(year, month, day, value.substr(at - 2, 10));
            // Behind today's date a time of day is swallowed too, since it would differ from run
            // to run. Behind another date it stays.
            const std::size_t end = read == "today" ? std::min(value.find_first_not_of(" 0123456789:.APM", at + 8), value.size()) : at + 8;
            value.replace(at - 2, end - at + 2, read);
        }
    return value.size() > 400 ? value.substr(0, 60) + "..." : value;
}

// Callers have to compare the result with the end of the very container that they passed, since
// that is what a failed search returns.
template <class All>
auto found(All& all, const std::string& name) {
    return std::ranges::find_if(all, [&](const auto& one) { return one.first == name; });
}

inline std::string text(const Outcome& outcome) {
    std::string all;
    for (const auto& [name, row] : outcome) {
        all += (all.empty() ? "" : "; ") + name;
        for (std::size_t i = 0; i < row.size(); ++i)
            all += (i == 0 ? " " : ", ") + row[i].first + (row[i].first.empty() || row[i].second.empty() ? "" : " ") + row[i].second;
    }
    return all;
}

// What comes otherwise when something is `is` and no longer `was`, besides that itself.
inline Outcome difference(const Outcome& before, const Outcome& after, const std::string& was, const std::string& is) {
    // Tells what an old value should have become if the change alone explains it. With "4" for
    // "5", "4 CAN" is expected to be "5 CAN". An empty `was` is skipped, because it would be found
    // at the start of any text.
    const auto expected = [&](std::string value) {
        if (const std::size_t at = value.find(was); !was.empty() && at != std::string::npos) value.replace(at, was.size(), is);
        return shown(value);
    };
    Outcome result;
    for (const auto& [name, row] : after) {
        const auto former = found(before, name);
        if (former == before.end()) {
            result.emplace_back(name, row);
            continue;
        }
        Row other;
        for (const auto& [column, value] : row) {
            const auto old = found(former->second, column);
            // A column that was empty before is no news if it now holds just `is` and nothing
            // stood there earlier. Otherwise a value counts only when it has changed and the
            // replacement doesn't explain it.
            if (old == former->second.end() ? !was.empty() || value != is : old->second != value && expected(old->second) != value)
                other.emplace_back(column, value);
        }
        // Going from "1" to "0" makes a column vanish, as zero is shown as nothing. That is
        // expected and gets no "no ..." entry.
        for (const auto& [column, value] : former->second)
            if (found(row, column) == row.end() && !expected(value).empty()) other.emplace_back("no " + column, "");
        if (!other.empty()) result.emplace_back(name, other);
    }
    for (const auto& [name, row] : before)
        if (found(after, name) == after.end()) result.emplace_back("not " + name, Row());
    return result;
}

// What is otherwise, or "only" all of it where that is shorter.
inline std::string otherwise(const Outcome& usual, const Outcome& now, const std::string& was = "", const std::string& is = "") {
    // An empty difference stays empty, which told takes as "as usual". Equal lengths favour the
    // difference over the full account.
    const std::string other = text(difference(usual, now, was, is)), all = now.empty() ? "nothing" : "only " + text(now);
    const std::string& shorter = other.empty() || other.size() <= all.size() ? other : all;
    return shorter.size() > 900 ? "much else" : shorter;
}

// Whether the same has come of another record.
inline bool isAlike(const Outcome& one, const Outcome& other) {
    // Names are compared without their last word and rows by their columns alone, so keys and
    // values may differ, but the order of entries and columns must agree.
    const auto kind = [](const std::string& name) { return name.substr(0, name.find_last_of(' ')); };
    const auto isSameColumn = [](const auto& a, const auto& b) { return a.first == b.first; };
    return std::ranges::equal(one, other, [&](const auto& a, const auto& b) {
        return kind(a.first) == kind(b.first) && std::ranges::equal(a.second, b.second, isSameColumn);
    });
}

struct Change {
    std::string name, value, outcome;
};

// What comes usually, and a line for each other outcome: "@ShowHidden 0, Status '4' or '5': nothing".
inline std::string told(const std::string& statement, const Outcome& usual, const std::vector<Change>& changes) {
    // A vector keeps the outcomes in the order in which they first came, and `last` remembers
    // which name was written last for each. Status '4' and then '5' with the same outcome thus
    // become "Status '4' or '5'", whereas another name starts after a comma.
    std::vector<std::pair<std::string, std::string>> lines;
    std::map<std::string, std::string> last;
    for (const auto& [name, value, outcome] : changes) {
        if (outcome.empty()) continue;
        auto line = found(lines, outcome);
        // Inserting may move the vector's storage, so the iterator has to be taken anew from
        // insert.
        if (line == lines.end()) line = lines.insert(line, {outcome, ""});
        line->second +=
            last[outcome] == name ? " or " + value : (line->second.empty() ? "" : ", ") + name + (value.empty() ? "" : ' ' + value);
        last[outcome] = name;
    }
    if (usual.empty() && lines.empty()) return "";
    std::string all = statement + ": " + (usual.empty() ? "nothing" : text(usual)) + '\n';
    for (const auto& [outcome, when] : lines) all += "    " + when + ": " + outcome + '\n';
    return all;
}

class TwoRecords : public testing::Test {
protected:
    TwoRecords() {
        fillEveryTable(owner);
        sqlite3_open_v2(database.file().c_str(), &m_committed, SQLITE_OPEN_READONLY, nullptr);
        const auto watch = reinterpret_cast<void (*)()>(+[](sqlite3* opened, char**, const sqlite3_api_routines*) {
            s_writer = opened;
            const auto note = [](void*, int, const char*, const char* table, sqlite3_int64 row) { s_written.emplace(table, row); };
            sqlite3_update_hook(opened, note, nullptr);
            return SQLITE_OK;
        });
        // SQLite runs an auto extension for each connection that the process opens. It is
        // registered just around the client's opening, or a later connection would take over
        // s_writer.
        sqlite3_auto_extension(watch);
        client = std::make_unique<Client>(database.file());
        sqlite3_cancel_auto_extension(watch);
        write("PRAGMA synchronous = OFF");
        // Identity columns as "Table.Column". Their numbers depend on what was inserted earlier,
        // so after leaves them out of its rows.
        for (const auto& column : owner.rows("SELECT O.name + '.' + C.name FROM sysobjects O, syscolumns C "
                                             "WHERE O.type = 'U' AND C.id = O.id AND COLUMNPROPERTY(C.id, C.name, 'IsIdentity') = 1"))
            m_counted.insert(column[0]);
        // Statements that set the AUTOINCREMENT counters back to where they stood here, so that
        // each run hands out the same numbers.
        m_numbers = "DELETE FROM sqlite_sequence;" +
                    joined("SELECT 'INSERT INTO sqlite_sequence VALUES (' || quote(name) || ', ' || seq || ');' FROM sqlite_sequence");
    }
    ~TwoRecords() override { sqlite3_close(m_committed); }

    // What comes of some statements, which are taken back then. A column of a table may hold something else meanwhile, without a word
    // to its triggers.
    Outcome after(const std::string& statements, const std::string& table = "", const std::string& column = "",
                  const std::string& value = "") {
        Outcome outcome;
        client->rows("BEGIN TRANSACTION SAVE TRANSACTION Start"); // or the server would begin with its own first change
        std::string restore;
        std::map<Place, std::vector<Row>> changed;
        if (!table.empty()) {
            const std::string set = "UPDATE \"" + table + "\" SET \"" + column + "\" = ";
            // One UPDATE for each row with its old value as a literal. It has to be built before
            // the column is overwritten.
            restore =
                joined("SELECT '" + set + "' || quote(\"" + column + "\") || ' WHERE rowid = ' || rowid || ';' FROM \"" + table + '"');
            s_written.clear();
            write(set + value);
            // The read-only connection doesn't see this uncommitted change, so the rows are kept
            // as the statements will find them. The notes are cleared afterwards, or the change
            // itself would be reported as an outcome.
            for (const Place& row : s_written) changed[row] = rowAt(s_writer, row);
        }
        s_written.clear();
        try {
            const Rows rows = client->rows(statements);
            Row first;
            for (std::size_t i = 0; !rows.empty() && i < rows[0].size(); ++i)
                if (const std::string one = shown(rows[0][i]); !one.empty() && !dependsOnToday(client->columns[i]))
                    first.emplace_back(client->columns[i], one);
            if (rows.size() > 1) first.emplace_back("and", std::to_string(rows.size() - 1) + " more");
            further.clear();
            // At most eleven further rows are kept, each with only the columns that differ from
            // the row above.
            for (std::size_t row = 1; row < std::min<std::size_t>(rows.size(), 12); ++row) {
                further.emplace_back();
                for (std::size_t i = 0; i < rows[row].size(); ++i)
                    if (rows[row][i] != rows[row - 1][i] && !dependsOnToday(client->columns[i]))
                        further.back().emplace_back(client->columns[i], shown(rows[row][i]));
            }
            if (!first.empty()) outcome.emplace_back("shows", first);
        } catch (const engine::Error& error) {
            const std::string& said = error.message.text; // without the table, whose database has another name each time
            outcome.emplace_back("says", Row{{"", said.substr(0, std::min(said.find(". The conflict"), said.find(", table '")))}});
        }
        std::erase_if(s_written, [](const Place& row) {
            return row.first.starts_with("sqlite_") || row.first.starts_with("sys_") || row.first.find('.') != std::string::npos;
        });
        std::map<std::string, int> names;
        for (const Place& place : s_written) {
            // In autocommit mode the statements have ended the transaction themselves, and no
            // pending rows are left to report.
            if (sqlite3_get_autocommit(s_writer) || place.first == "KeySequence" || place.first == "CFG_Lock") continue;
            const auto before = changed.find(place);
            const std::vector<Row> was = before != changed.end() ? before->second : rowAt(m_committed, place), is = rowAt(s_writer, place);
            if (was == is) continue;
            // A row missing in the former state is new, and one missing now is gone.
            const std::string name = (was.empty() ? "new " : is.empty() ? "gone " : "") + place.first;
            const int same = ++names[name];
            if (same > 3) { // are enough
                if (same > 4) outcome.pop_back();
                outcome.emplace_back("more " + name, Row{{"", std::to_string(same - 3)}});
                continue;
            }
            Row now;
            for (std::size_t i = 0; !is.empty() && i < is[0].size(); ++i)
                if (is[0][i].first != "ModifyDatetime" && !m_counted.contains(place.first + '.' + is[0][i].first) &&
                    (was.empty() ? !is[0][i].second.empty() : is[0][i] != was[0][i]))
                    now.push_back(is[0][i]);
            // A former row is named by the old value of its first column. New ones have no former
            // key and are numbered from the second on: "new History", "new History no. 2".
            outcome.emplace_back(name + (!was.empty() ? ' ' + was[0][0].second : same > 1 ? " no. " + std::to_string(same) : ""), now);
        }
        // Nothing but the silent change is pending here, so undoing that by hand and committing is
        // enough. The other branch asks for @@TRANCOUNT because an error may have ended the
        // transaction already.
        if (s_written.empty() && !sqlite3_get_autocommit(s_writer)) { // faster than to take back what a list keeps in passing
            write(restore);
            client->rows("COMMIT TRANSACTION");
        } else {
            client->rows("IF @@TRANCOUNT > 0 ROLLBACK TRANSACTION");
            write(m_numbers);
        }
        return outcome;
    }

    // Declared first because both clients open its file. Members go in reverse order, so the
    // clients are closed before the database goes.
    const TestDatabase database;
    Client owner{database.file(), ""};
    std::unique_ptr<Client> client;
    std::vector<Row> further; // what the next rows that it has shown hold otherwise than the one above

private:
    using Place = std::pair<std::string, sqlite3_int64>;

    static bool dependsOnToday(const std::string& column) {
        return column == "Days" || column.starts_with("DaysToPay") || column.starts_with("YTD");
    }

    static void write(const std::string& statements) { sqlite3_exec(s_writer, statements.c_str(), nullptr, nullptr, nullptr); }

    // Takes SQLite's own SQL, not the client's dialect. A query that can't be prepared leaves a
    // null statement, which steps to no row and may be finalized.
    static std::vector<Row> rowsOf(sqlite3* opened, const std::string& query) {
        std::vector<Row> rows;
        sqlite3_stmt* statement = nullptr;
        sqlite3_prepare_v2(opened, query.c_str(), -1, &statement, nullptr);
        while (sqlite3_step(statement) == SQLITE_ROW) {
            Row& row = rows.emplace_back();
            for (int i = 0; i < sqlite3_column_count(statement); ++i) {
                const auto value = static_cast<const char*>(sqlite3_column_blob(statement, i));
                const std::string all(value ? value : "", std::size_t(sqlite3_column_bytes(statement, i)));
                const bool isBinary = sqlite3_column_type(statement, i) == SQLITE_BLOB;
                row.emplace_back(sqlite3_column_name(statement, i), isBinary ? std::to_string(all.size()) + " bytes" : all);
            }
        }
        sqlite3_finalize(statement);
        return rows;
    }

    // An empty result means that this connection sees no such row, and that is how after tells new
    // and gone rows.
    static std::vector<Row> rowAt(sqlite3* opened, const Place& place) {
        std::vector<Row> rows = rowsOf(opened, "SELECT * FROM \"" + place.first + "\" WHERE rowid = " + std::to_string(place.second));
        for (Row& row : rows)
            for (auto& [column, value] : row) value = shown(value);
        return rows;
    }

    std::string joined(const std::string& query) {
        std::string all;
        for (const Row& row : rowsOf(s_writer, query)) all += row[0].second;
        return all;
    }

    // Static because the hooks are lambdas without captures, as a C callback needs. The set counts
    // a row once however often it is written, and orders rows by table and rowid.
    static inline sqlite3* s_writer = nullptr;
    static inline std::set<Place> s_written;
    sqlite3* m_committed = nullptr;
    std::string m_numbers;
    std::set<std::string> m_counted; // columns that go up with each row
};

/*
 * Carries demo rows to the server by way of temporary tables. gather creates such a table at its
 * first row and fills it, and insertGathered copies the contents to the real tables and drops it.
 * Keys are counted in m_last and saved before that copy. All of it runs on one session, to which
 * the temporary tables belong.
 */
#include "database.h"

#include <algorithm>
#include <cstdio>

namespace demo {

namespace {

// floor rounds down, so moments before 1970 also land on their own day.
std::chrono::year_month_day dayOf(Moment moment) { return std::chrono::floor<days>(moment); }

} // namespace

std::string dateText(Moment moment) {
    const auto day = dayOf(moment);
    char text[16];
    std::snprintf(text, sizeof text, "%02u/%02u/%04d", unsigned(day.month()), unsigned(day.day()), int(day.year()));
    return text;
}

Cell::Cell(Moment moment) : type(engine::Type::DateTime) {
    const auto day = dayOf(moment);
    // What remains after the start of the day, hence from 0 up to 23:59:59.
    const std::chrono::hh_mm_ss time(moment - std::chrono::floor<days>(moment));
    char text[32];
    std::snprintf(text, sizeof text, "%04d-%02u-%02u %02d:%02d:%02d.000", int(day.year()), unsigned(day.month()), unsigned(day.day()),
                  int(time.hours().count()), int(time.minutes().count()), int(time.seconds().count()));
    value = std::string(text);
}

Database::Database(const std::string& file, const std::string& user, const std::string& password)
    : m_session(engine::Session::open({.file = file, .user = user, .password = password, .application = "Demo data"})) {}

// Steps over whatever comes back until Done; use rows to read results.
void Database::run(const std::string& text, std::vector<engine::Parameter> parameters) {
    const auto batch = m_session->run(text, std::move(parameters));
    while (batch->next() != engine::Batch::Result::Done) {
    }
}

void Database::gather(const char* table, std::initializer_list<Field> fields) {
    if (std::ranges::find(m_gathered, table, &Gathered::table) == m_gathered.end()) {
        std::string columns;
        for (const Field& field : fields) columns += (columns.empty() ? "" : ", ") + std::string(field.column);
        // The condition is never true, so this copies the columns with their types but no rows.
        run("SELECT " + columns + " INTO #" + table + " FROM " + table + " WHERE 1 = 0");
        m_gathered.push_back({table, columns});
    }
    std::string text = "INSERT INTO #" + std::string(table) + " (";
    std::string markers;
    std::vector<engine::Parameter> parameters;
    parameters.reserve(fields.size());
    for (const Field& field : fields) {
        // Names become part of the statement while values travel as parameters, so table and
        // column names must be plain identifiers from the code.
        text += (parameters.empty() ? "" : ", ") + std::string(field.column);
        markers += parameters.empty() ? "?" : ", ?";
        parameters.push_back({.type = {.type = field.cell.type}, .value = field.cell.value});
    }
    run(text + ") VALUES (" + markers + ")", std::move(parameters));
}

void Database::insertGathered(bool isEnd) {
    saveKeys();
    for (const auto& [table, columns] : m_gathered)
        if (isEnd || table != "History")
            run("INSERT INTO " + table + " (" + columns + ") SELECT " + columns + " FROM #" + table + " DROP TABLE #" + table);
    // Forgetting the dropped tables lets the next gather create them anew.
    std::erase_if(m_gathered, [&](const Gathered& each) { return isEnd || each.table != "History"; });
}

std::vector<std::vector<std::string>> Database::rows(const std::string& text) {
    std::vector<std::vector<std::string>> result;
    const auto batch = m_session->run(text);
    for (auto next = batch->next(); next != engine::Batch::Result::Done; next = batch->next()) {
        if (next != engine::Batch::Result::Rows) continue;
        engine::Rows& rows = batch->rows();
        const int count = int(rows.columns().size());
        while (rows.next()) {
            auto& row = result.emplace_back();
            // NULL and an empty text look the same to the caller.
            for (int column = 0; column < count; ++column)
                row.emplace_back(rows.isNull(column) ? std::string() : std::string(rows.text(column)));
        }
    }
    return result;
}

// Asks the server at the first use of a column and sequence, then counts in memory. Without a
// stored row the count starts at 0, so the first result is 1.
int Database::next(const char* column, const char* sequence) {
    const auto [last, isNew] = m_last.try_emplace({column, sequence});
    if (isNew) {
        const auto known = rows("SELECT " + std::string(column) + " FROM KeySequence WHERE SequenceName = '" + sequence + "'");
        if (!known.empty()) last->second = std::stoi(known[0][0]);
    }
    return ++last->second;
}

// A last key of 41 gives "00000042".
std::string Database::newKey(const char* sequence) {
    char text[16];
    std::snprintf(text, sizeof text, "%08d", next("LastKey", sequence));
    return text;
}

int Database::newNumber(const char* sequence) { return next("LastNumber", sequence); }

void Database::saveKeys() {
    for (const auto& [key, last] : m_last) {
        const std::string own = " WHERE SequenceName = '" + key.second + "'";
        // The row is created first, since UPDATE changes nothing where none exists.
        run("IF NOT EXISTS (SELECT * FROM KeySequence" + own + ") INSERT INTO KeySequence (SequenceName) VALUES ('" + key.second + "')");
        run("UPDATE KeySequence SET " + key.first + " = " + std::to_string(last) + own);
    }
    // Makes next read the stored numbers again.
    m_last.clear();
}

} // namespace demo

/*
 * Gives SQLite a virtual table, rows_of, whose rows come from RowSets that the server holds or
 * makes. SQLite asks chooseWay() for a plan, opens a cursor and calls filter(), which gets the
 * whole RowSet through rowsOf() and sets the range to walk; the callbacks after it only move over
 * that range and read from it. The plan's number and the order of the arguments are a contract
 * between chooseWay() and filter(). The function packed carries the values for a query of APPLY to
 * rowsOfQuery().
 */
#include "engine/runner/row_tables.h"

#include "engine/errors.h"
#include "engine/functions/function_support.h"
#include "engine/functions/functions.h"
#include "engine/runner/runner.h"

#include <sqlite3.h>

#include <algorithm>
#include <memory>
#include <new>
#include <utility>

namespace engine {
namespace {

constexpr int mostArguments = 100;
constexpr int firstHidden = mostRowColumns + 1; // behind the row's number and the columns

// SQLite knows the table by its base only, and the callbacks cast it back. Made with {}, it starts
// with a null zErrMsg.
struct RowTable : sqlite3_vtab {
    ServerSession* session = nullptr;
};

struct RowCursor : sqlite3_vtab_cursor {
    ~RowCursor() { sqlite3_finalize(query); }

    std::shared_ptr<const RowSet> rows;
    std::vector<std::uint32_t> found; // those that may fit, when a column's value is wanted
    // When set, at and end count in found, otherwise in rows.
    bool isChoice = false;
    std::size_t at = 0, end = 0;
    sqlite3_stmt* query = nullptr; // of APPLY
    std::string text;

    std::size_t row() const { return isChoice ? found[at] : at; }
};

// The arguments of a table function are hidden columns to SQLite: rows_of('kept', 3) means a0 =
// 'kept' AND a1 = 3. Together there are 1 + 1000 + 100 columns, under SQLite's default limit of
// 2000.
int connect(sqlite3* database, void* session, int, const char* const*, sqlite3_vtab** table, char**) {
    std::string sql = "CREATE TABLE x(n";
    for (int i = 1; i <= mostRowColumns; ++i) sql += ", c" + std::to_string(i) + " COLLATE SQLSERVER";
    for (int i = 0; i < mostArguments; ++i) sql += ", a" + std::to_string(i) + " HIDDEN";
    const int code = sqlite3_declare_vtab(database, (sql + ")").c_str());
    if (code != SQLITE_OK) return code;
    auto* made = new RowTable{};
    made->session = static_cast<ServerSession*>(session);
    *table = made;
    return SQLITE_OK;
}

int disconnect(sqlite3_vtab* table) {
    delete static_cast<RowTable*>(table);
    return SQLITE_OK;
}

// The arguments come first, then one value that a column is compared with.
int chooseWay(sqlite3_vtab*, sqlite3_index_info* info) {
    int arguments = 0, column = -1, lookup = -1;
    for (int i = 0; i < info->nConstraint; ++i) {
        const auto& constraint = info->aConstraint[i];
        if (constraint.op != SQLITE_INDEX_CONSTRAINT_EQ) continue;
        if (constraint.iColumn >= firstHidden) {
            // The value comes from a table that this plan reads later. SQLite drops the plan and
            // tries another order.
            if (!constraint.usable) return SQLITE_CONSTRAINT;
            info->aConstraintUsage[i].argvIndex = constraint.iColumn - firstHidden + 1;
            // giveColumn() leaves hidden columns null, so a second comparison by SQLite would drop
            // the rows.
            info->aConstraintUsage[i].omit = 1;
            ++arguments;
        } else if (constraint.usable && constraint.iColumn >= 0 && lookup < 0) {
            lookup = i;
            column = constraint.iColumn;
        }
    }
    // omit stays 0 here: SQLite compares the column again, so filter() may give rows that don't
    // fit, but must not miss one that does.
    if (lookup >= 0) info->aConstraintUsage[lookup].argvIndex = arguments + 1;
    info->idxNum = column + 1; // 0: every row
    info->estimatedCost = lookup >= 0 ? 5 : 50;
    info->estimatedRows = lookup >= 0 ? 2 : 25;
    return SQLITE_OK;
}

int open(sqlite3_vtab*, sqlite3_vtab_cursor** cursor) {
    *cursor = new RowCursor{};
    return SQLITE_OK;
}

int close(sqlite3_vtab_cursor* cursor) {
    delete static_cast<RowCursor*>(cursor);
    return SQLITE_OK;
}

// What a query of APPLY is asked with. As one argument, because SQLite compares the seventeenth and later ones of a table
// with its columns once more, and drops the rows.
struct Packed {
    // Also the tag of the pointer: sqlite3_value_pointer() gives null when asked with another one.
    static constexpr char name[] = "packed";
    std::vector<sqlite3_value*> values;
    ~Packed() {
        for (sqlite3_value* value : values) sqlite3_value_free(value);
    }
};

void pack(sqlite3_context* context, int count, sqlite3_value** values) {
    auto packed = std::make_unique<Packed>();
    // SQLite's own values end with this call; the duplicates live until SQLite destroys the
    // pointer.
    for (int i = 0; i < count; ++i) packed->values.push_back(sqlite3_value_dup(values[i]));
    sqlite3_result_pointer(context, packed.release(), Packed::name, [](void* made) { delete static_cast<Packed*>(made); });
}

// filter() runs again for each row beside the query, with other values. The statement stays
// prepared in the cursor and is only bound anew while the text is the same.
std::shared_ptr<const RowSet> rowsOfQuery(ServerSession& session, RowCursor& cursor, sqlite3_value** values) {
    if (const std::string_view text = textOf(values[0]); !cursor.query || cursor.text != text) {
        sqlite3_finalize(std::exchange(cursor.query, nullptr));
        cursor.text = text;
        if (sqlite3_prepare_v3(session.db, cursor.text.c_str(), static_cast<int>(cursor.text.size() + 1), 0, &cursor.query, nullptr) !=
            SQLITE_OK)
            throw session.errorOf(nullptr, "SELECT");
    }
    int parameter = 0;
    for (const sqlite3_value* value : static_cast<Packed*>(sqlite3_value_pointer(values[1], Packed::name))->values)
        sqlite3_bind_value(cursor.query, ++parameter, value);
    const int columns = sqlite3_column_count(cursor.query);
    auto rows = std::make_shared<RowSet>(static_cast<std::size_t>(columns));
    int code = SQLITE_ROW;
    while ((code = sqlite3_step(cursor.query)) == SQLITE_ROW)
        for (int i = 0; i < columns; ++i) rows->add(sqlite3_column_value(cursor.query, i), false);
    if (code != SQLITE_DONE) {
        const Error error = session.errorOf(nullptr, "SELECT");
        // Without a reset the next binding would fail with SQLITE_MISUSE.
        sqlite3_reset(cursor.query);
        throw error;
    }
    sqlite3_reset(cursor.query);
    return rows;
}

std::shared_ptr<const RowSet> partsOf(std::string_view text, std::string_view separator) {
    if (separator.size() != 1) throw failure(214, "Procedure expects parameter 'separator' of type 'nchar(1)/nvarchar(1)'.");
    auto rows = std::make_shared<RowSet>(1);
    // The <= gives the part behind the last separator, even an empty one: 'a,b,' has size 4 and
    // yields 'a', 'b' and, at 4, ''. An empty text yields one empty part.
    for (std::size_t at = 0; at <= text.size();) {
        const std::size_t end = std::min(text.find(separator, at), text.size());
        rows->add(std::string(text.substr(at, end - at)));
        at = end + 1;
    }
    return rows;
}

std::shared_ptr<const RowSet> rowsOf(ServerSession& session, RowCursor& cursor, int count, sqlite3_value** values) {
    const std::string_view what = count > 0 ? textOf(values[0]) : std::string_view();
    if (session.changes && what == "inserted") return session.changes->inserted;
    if (session.changes && what == "deleted") return session.changes->deleted;
    if (what == "kept" && count == 2) return session.kept.at(sqlite3_value_int(values[1]));
    // A null text gives no rows, unlike an empty one.
    if (what == "split" && count == 3)
        return sqlite3_value_type(values[1]) == SQLITE_NULL ? std::make_shared<RowSet>(1) : partsOf(textOf(values[1]), textOf(values[2]));
    // Shifted by one, so that values[0] is the query's text there and values[1] the packed values.
    if (what == "query" && count == 3) return rowsOfQuery(session, cursor, values + 1);
    if (what == "call" && count > 1) {
        const std::shared_ptr<const Module> module = session.catalogue->module(std::string(textOf(values[1])));
        std::vector<Value> arguments;
        for (int i = 2; i < count; ++i) arguments.push_back(valueOf(values[i]));
        if (module) return callTableFunction(session, *module, std::move(arguments));
    }
    throw failure(208, "Invalid object name '" + std::string(what) + "'.");
}

int filter(sqlite3_vtab_cursor* base, int way, const char*, int count, sqlite3_value** values) {
    auto& cursor = *static_cast<RowCursor*>(base);
    auto& table = *static_cast<RowTable*>(base->pVtab);
    // -1 without a lookup, 0 for n, 1 for c1.
    const int column = way - 1;
    try {
        cursor.rows = rowsOf(*table.session, cursor, way ? count - 1 : count, values);
        const std::size_t size = cursor.rows->size();
        cursor.at = 0;
        cursor.end = size;
        // Up to 8 rows are simply all given, and SQLite picks. A column that the set doesn't have
        // reads as null and can't be looked up.
        cursor.isChoice = column > 0 && size > 8 && static_cast<std::size_t>(column) <= cursor.rows->columns();
        if (cursor.isChoice) {
            cursor.found = cursor.rows->find(static_cast<std::size_t>(column) - 1, valueOf(values[count - 1]));
            cursor.end = cursor.found.size();
        } else if (column == 0) { // the row with this number
            // With 5 rows, 2 gives the range from 2 to 3, and 7 gives 5 to 5, which is empty. A
            // value like 2.5 is cut to 2, and SQLite's own comparison then drops that row.
            const auto row = static_cast<std::size_t>(sqlite3_value_int64(values[count - 1]));
            cursor.at = std::min(row, size);
            cursor.end = std::min(row + 1, size);
        }
        return SQLITE_OK;
    } catch (const Error& error) {
        // SQLite releases zErrMsg with sqlite3_free, so it must come from sqlite3_mprintf. The
        // error becomes a code here, as exceptions must not pass through SQLite's C code.
        sqlite3_free(table.zErrMsg);
        table.zErrMsg = sqlite3_mprintf("%s", errorText(error.message).c_str());
        return SQLITE_ERROR;
    } catch (const std::bad_alloc&) {
        return SQLITE_NOMEM;
    }
}

int next(sqlite3_vtab_cursor* cursor) {
    ++static_cast<RowCursor*>(cursor)->at;
    return SQLITE_OK;
}

// Not ==, because at can begin behind end: row -1 gives at = size and end = 0.
int isEnd(sqlite3_vtab_cursor* base) {
    const auto& cursor = *static_cast<RowCursor*>(base);
    return cursor.at >= cursor.end;
}

// A column beyond the set gets no result, which SQLite takes as null.
int giveColumn(sqlite3_vtab_cursor* base, sqlite3_context* context, int column) {
    const auto& cursor = *static_cast<RowCursor*>(base);
    if (column == 0)
        sqlite3_result_int64(context, static_cast<std::int64_t>(cursor.row()));
    else if (static_cast<std::size_t>(column) <= cursor.rows->columns())
        cursor.rows->give(context, cursor.row(), static_cast<std::size_t>(column) - 1);
    return SQLITE_OK;
}

int giveRow(sqlite3_vtab_cursor* cursor, sqlite3_int64* row) {
    *row = static_cast<sqlite3_int64>(static_cast<RowCursor*>(cursor)->row());
    return SQLITE_OK;
}

} // namespace

void registerRowTables(ServerSession& session) {
    // SQLite keeps the pointer, so the module must outlive the connection. Without xCreate the
    // table exists under its own name only, and CREATE VIRTUAL TABLE can't make another.
    static const sqlite3_module module = [] {
        sqlite3_module m{};
        m.xConnect = connect;
        m.xBestIndex = chooseWay;
        m.xDisconnect = disconnect;
        m.xOpen = open;
        m.xClose = close;
        m.xFilter = filter;
        m.xNext = next;
        m.xEof = isEnd;
        m.xColumn = giveColumn;
        m.xRowid = giveRow;
        return m;
    }();
    sqlite3_create_module_v2(session.db, "rows_of", &module, &session, nullptr);
    sqlite3_create_function_v2(session.db, Packed::name, -1, SQLITE_UTF8, nullptr, pack, nullptr, nullptr, nullptr);
}

std::shared_ptr<const Table> keptTable(ServerSession& session, const std::vector<Column>& columns, std::shared_ptr<const RowSet> rows) {
    const int number = ++session.keptNumber;
    session.kept.emplace(number, std::move(rows));
    auto table = std::make_shared<Table>();
    table->name = "#kept." + std::to_string(number);
    table->sqlName = "rows_of('kept', " + std::to_string(number) + ")";
    table->temporary = table->system = table->numbered = true;
    for (const Column& column : columns) {
        TableColumn& own = table->columns.emplace_back();
        // The new column is counted already: the third one, without a name, becomes c3, as rows_of
        // calls it.
        own.name = column.name.empty() ? "c" + std::to_string(table->columns.size()) : column.name;
        own.type = column.type;
    }
    return table;
}

} // namespace engine

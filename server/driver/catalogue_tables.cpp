/*
 * Answers the ODBC catalogue calls for tables, columns, keys, indexes and row-identifying columns.
 * The exported functions pass the caller's text to one template per call, which is instantiated
 * for SQLCHAR and SQLWCHAR alike. A template reads names with textFrom or wantedFrom, asks the
 * connection's session for objects, builds an answer row by row and hands it to the statement with
 * show, so the caller fetches it like a query result. The cells of a row must stand in the order
 * of the names given to answerWith. An object that is not found leaves the answer without rows for
 * it.
 */
#include "driver/catalogue_answer.h"
#include "engine/catalogue/catalogue.h"
#include "engine/values/text_order.h"

// Which tables, columns and keys there are.

namespace driver {

namespace {

using engine::DataType;
using engine::Key;
using engine::Type;

// Has four modes. With an empty but non-null table name, a catalog of "%" lists the database, a
// schema of "%" lists dbo, and a types text of "%" lists the two table types. Everything else is a
// search for tables and views by name and type. The modes are tried in that order, so a catalog of
// "%" wins when several arguments are "%".
template <class Character>
SQLRETURN tables(SQLHANDLE handle, const Character* catalog, SQLSMALLINT catalogLength, const Character* schema, SQLSMALLINT schemaLength,
                 const Character* table, SQLSMALLINT tableLength, const Character* types, SQLSMALLINT typesLength) {
    return guarded<Statement>(handle, [&](Statement& s) {
        // A name that ends in ':' or '#' here and in the calls below belongs to a column with
        // numbers; the plain names belong to text.
        auto answer = answerWith({"TABLE_CAT", "TABLE_SCHEM", "TABLE_NAME", "TABLE_TYPE", "REMARKS"});
        const std::string database = s.connection.session->database();
        // Upper case lets the types be compared with TABLE and VIEW however the caller wrote them.
        const std::string kinds = engine::upperText(textFrom(types, typesLength));
        // A null table pointer is not the same as an empty name: null means no filter and goes to
        // the search, while an empty text asks for one of the listings.
        const bool noTable = table && textFrom(table, tableLength).empty();
        if (noTable && textFrom(catalog, catalogLength) == SQL_ALL_CATALOGS)
            answer->add({database, {}, {}, {}, {}});
        else if (noTable && textFrom(schema, schemaLength) == SQL_ALL_SCHEMAS)
            answer->add({{}, "dbo", {}, {}, {}});
        else if (noTable && kinds == SQL_ALL_TABLE_TYPES) {
            // The listing of types fills TABLE_TYPE alone; the other cells stay empty.
            answer->add({{}, {}, {}, "TABLE", {}});
            answer->add({{}, {}, {}, "VIEW", {}});
        } else {
            // No types at all means the same as "%": tables and views both pass.
            const bool any = kinds.empty() || kinds == "%";
            for (const Object& object : objectsOf(s, "'U', 'V'", wantedFrom(s, table, tableLength))) {
                const char* const kind = object.kind == "U" ? "TABLE" : "VIEW";
                // The type is looked for anywhere in the caller's list, so TABLE,VIEW and
                // 'TABLE','VIEW' with quotes both work. With kinds at "VIEW", an object of kind
                // "U" gives "TABLE", is not found and is left out.
                if (any || kinds.find(kind) != std::string::npos) answer->add({database, "dbo", object.name, kind, {}});
            }
            // Positions count from zero: 3 is TABLE_TYPE and 2 is TABLE_NAME, so the tables come
            // before the views, and names are in order within each type.
            answer->sortBy({3, 2});
        }
        s.show(std::move(answer));
        return SQLRETURN(SQL_SUCCESS);
    });
}

// Gives one row for each wanted column of each wanted table or view. Two sources feed the same add
// function: the stored definition of a table, or the described result of a SELECT where there is
// none.
template <class Character>
SQLRETURN columns(SQLHANDLE handle, const Character* table, SQLSMALLINT tableLength, const Character* column, SQLSMALLINT columnLength) {
    return guarded<Statement>(handle, [&](Statement& s) {
        auto answer = answerWith({"TABLE_CAT", "TABLE_SCHEM", "TABLE_NAME", "COLUMN_NAME", "DATA_TYPE:", "TYPE_NAME", "COLUMN_SIZE#",
                                  "BUFFER_LENGTH#", "DECIMAL_DIGITS:", "NUM_PREC_RADIX:", "NULLABLE:", "REMARKS", "COLUMN_DEF",
                                  "SQL_DATA_TYPE:", "SQL_DATETIME_SUB:", "CHAR_OCTET_LENGTH#", "ORDINAL_POSITION#", "IS_NULLABLE"});
        engine::Session& session = *s.connection.session;
        const Wanted wantedTable = wantedFrom(s, table, tableLength), wantedColumn = wantedFrom(s, column, columnLength);
        std::vector<Object> objects;
        // A name that starts with '#' is a temporary table. It skips the search through objectsOf
        // and is entered as kind "U", so that the session is asked for its definition directly.
        if (wantedTable.text.starts_with('#'))
            objects.push_back({wantedTable.plain(), "U"});
        else
            objects = objectsOf(s, "'U', 'V'", wantedTable);
        for (const Object& object : objects) {
            // Stays null for a view, and also for a table the session does not know; both then
            // take the SELECT route below.
            const auto known = object.kind == "U" ? session.table(object.name) : nullptr;
            int position = 0;
            // Must be called for the columns in table order, and for the unwanted ones too, since
            // it does the counting as well as the filtering.
            const auto add = [&](const std::string& name, const DataType& type, bool nullable, bool identity,
                                 const std::string& byDefault) {
                // Counting comes before the filter so that ORDINAL_POSITION is the place in the
                // table. If only the third column matches, its row says 3 and not 1.
                ++position;
                if (!wantedColumn.has(name)) return;
                // The type cells depend on the ODBC version that the environment was set to, as
                // type codes differ between versions.
                const TypeCells cells(type, s.connection.environment.version);
                answer->add({session.database(),
                             "dbo",
                             object.name,
                             name,
                             cells.data,
                             cells.facts.name + (identity ? " identity" : ""),
                             cells.size,
                             cells.bytes,
                             cells.digits,
                             cells.radix,
                             int(nullable),
                             {},
                             orNull(byDefault),
                             cells.verbose,
                             cells.part,
                             cells.octets,
                             position,
                             nullable ? "YES" : "NO"});
            };
            // The definition is the better source, as it alone knows the identity mark and the
            // default text.
            if (known)
                for (const engine::TableColumn& one : known->columns) add(one.name, one.type, one.nullable, one.identity, one.defaultText);
            else
                for (const engine::Column& one : session.describe("SELECT * FROM [" + object.name + "]"))
                    add(one.name, one.type, one.nullable, false, {});
        }
        // There is no sort here: rows keep the order of the objects and, within an object, of its
        // columns.
        s.show(std::move(answer));
        return SQLRETURN(SQL_SUCCESS);
    });
}

// Gives one row for each column of the primary key, in key order. The name is taken as an exact
// table name, not as a pattern.
template <class Character>
SQLRETURN primaryKeys(SQLHANDLE handle, const Character* name, SQLSMALLINT length) {
    return guarded<Statement>(handle, [&](Statement& s) {
        auto answer = answerWith({"TABLE_CAT", "TABLE_SCHEM", "TABLE_NAME", "COLUMN_NAME", "KEY_SEQ:", "PK_NAME"});
        // An unknown table and a table without a primary key both give an empty answer and
        // success, not an error.
        if (const auto table = s.connection.session->table(textFrom(name, length)))
            for (const Key& key : table->keys)
                for (std::size_t i = 0; key.kind == Key::Kind::Primary && i < key.columns.size(); ++i)
                    answer->add({s.connection.session->database(), "dbo", table->name, key.columns[i], int(i + 1), key.name});
        s.show(std::move(answer));
        return SQLRETURN(SQL_SUCCESS);
    });
}

// Turns the action text of a foreign key into the ODBC rule code, without regard to letter case.
// Any other text, an empty one included, counts as NO ACTION, so a key declared without an action
// needs no case of its own.
int ruleOf(const std::string& action) {
    return engine::equalText(action, "CASCADE")       ? SQL_CASCADE
           : engine::equalText(action, "SET NULL")    ? SQL_SET_NULL
           : engine::equalText(action, "SET DEFAULT") ? SQL_SET_DEFAULT
                                                      : SQL_NO_ACTION;
}

// Works from the tables that hold the foreign keys, whichever side the caller names. With a
// foreign table only that one is read; without it all user tables are, since a key is stored with
// the table that declares it. The primary table then narrows the keys by their target. If both are
// given, the keys from the one to the other remain.
template <class Character>
SQLRETURN foreignKeys(SQLHANDLE handle, const Character* primary, SQLSMALLINT primaryLength, const Character* foreign,
                      SQLSMALLINT foreignLength) {
    return guarded<Statement>(handle, [&](Statement& s) {
        auto answer =
            answerWith({"PKTABLE_CAT", "PKTABLE_SCHEM", "PKTABLE_NAME", "PKCOLUMN_NAME", "FKTABLE_CAT", "FKTABLE_SCHEM", "FKTABLE_NAME",
                        "FKCOLUMN_NAME", "KEY_SEQ:", "UPDATE_RULE:", "DELETE_RULE:", "FK_NAME", "PK_NAME", "DEFERRABILITY:"});
        engine::Session& session = *s.connection.session;
        const std::string target = textFrom(primary, primaryLength), source = textFrom(foreign, foreignLength);
        std::vector<std::string> names;
        // A named foreign table spares the walk through all tables. The name is not checked here;
        // an unknown one is skipped in the loop below.
        if (!source.empty())
            names.push_back(source);
        else
            for (const Object& object : objectsOf(s, "'U'", {"", true})) names.push_back(object.name);
        for (const std::string& name : names) {
            const auto table = session.table(name);
            if (!table) continue;
            for (const Key& key : table->keys) {
                // An empty target lets all foreign keys of the table through; otherwise the key
                // must point to the wanted table, with letter case ignored.
                if (key.kind != Key::Kind::Foreign || (!target.empty() && !engine::equalText(key.target, target))) continue;
                // A key on two columns gives two rows with KEY_SEQ 1 and 2, which pair the columns
                // by position. If the key names fewer target columns than its own, the primary
                // column's name is left as empty text rather than read past the end. PK_NAME is
                // left empty as well.
                for (std::size_t i = 0; i < key.columns.size(); ++i)
                    answer->add({session.database(),
                                 "dbo",
                                 key.target,
                                 i < key.targetColumns.size() ? key.targetColumns[i] : "",
                                 session.database(),
                                 "dbo",
                                 table->name,
                                 key.columns[i],
                                 int(i + 1),
                                 ruleOf(key.onUpdate),
                                 ruleOf(key.onDelete),
                                 key.name,
                                 {},
                                 SQL_NOT_DEFERRABLE});
            }
        }
        // Counted from zero, 2 is PKTABLE_NAME, 6 is FKTABLE_NAME and 8 is KEY_SEQ. The sort goes
        // by the side the caller did not fix: by primary table when only the foreign one is given,
        // otherwise by foreign table.
        answer->sortBy(target.empty() ? std::initializer_list<int>{2, 8} : std::initializer_list<int>{6, 8});
        s.show(std::move(answer));
        return SQLRETURN(SQL_SUCCESS);
    });
}

// Gives a row for the table itself and then one for each column of each index. Primary keys and
// unique constraints count as indexes here, next to the plain and unique ones.
template <class Character>
SQLRETURN statistics(SQLHANDLE handle, const Character* name, SQLSMALLINT length, SQLUSMALLINT unique) {
    return guarded<Statement>(handle, [&](Statement& s) {
        auto answer =
            answerWith({"TABLE_CAT", "TABLE_SCHEM", "TABLE_NAME", "NON_UNIQUE:", "INDEX_QUALIFIER", "INDEX_NAME",
                        "TYPE:", "ORDINAL_POSITION:", "COLUMN_NAME", "ASC_OR_DESC", "CARDINALITY#", "PAGES#", "FILTER_CONDITION"});
        const std::string database = s.connection.session->database();
        if (const auto table = s.connection.session->table(textFrom(name, length))) {
            // ODBC marks the row about the table with SQL_TABLE_STAT, and its index cells stay
            // empty. It is there even if the table has no index, so an empty answer means that the
            // table is unknown.
            answer->add({database, "dbo", table->name, {}, {}, {}, SQL_TABLE_STAT, {}, {}, {}, {}, {}, {}});
            for (const Key& key : table->keys) {
                const bool isUnique = key.kind == Key::Kind::Primary || key.kind == Key::Kind::Unique || key.kind == Key::Kind::UniqueIndex;
                // Unique kinds always pass. A plain index passes unless the caller asked for
                // SQL_INDEX_UNIQUE, and the remaining kinds, such as foreign keys, never do.
                if (!isUnique && (key.kind != Key::Kind::Index || unique == SQL_INDEX_UNIQUE)) continue;
                // NON_UNIQUE is the reverse of isUnique: a primary key on (a, b) gives two rows
                // with 0, SQL_INDEX_CLUSTERED and positions 1 and 2, while a plain index gives 1
                // and SQL_INDEX_OTHER.
                for (std::size_t i = 0; i < key.columns.size(); ++i)
                    answer->add({database,
                                 "dbo",
                                 table->name,
                                 int(!isUnique),
                                 table->name,
                                 key.name,
                                 key.kind == Key::Kind::Primary ? SQL_INDEX_CLUSTERED : SQL_INDEX_OTHER,
                                 int(i + 1),
                                 key.columns[i],
                                 "A",
                                 {},
                                 {},
                                 {}});
            }
        }
        // Counted from zero these are NON_UNIQUE, TYPE, INDEX_NAME and ORDINAL_POSITION, which
        // keeps the columns of one index together and in their key order.
        answer->sortBy({3, 6, 5, 7});
        s.show(std::move(answer));
        return SQLRETURN(SQL_SUCCESS);
    });
}

// Answers two questions, told apart by kind: which columns change with each update of a row
// (SQL_ROWVER), and, for any other kind, which columns identify a row best.
template <class Character>
SQLRETURN specialColumns(SQLHANDLE handle, SQLUSMALLINT kind, const Character* name, SQLSMALLINT length) {
    return guarded<Statement>(handle, [&](Statement& s) {
        auto answer = answerWith(
            {"SCOPE:", "COLUMN_NAME", "DATA_TYPE:", "TYPE_NAME", "COLUMN_SIZE#", "BUFFER_LENGTH#", "DECIMAL_DIGITS:", "PSEUDO_COLUMN:"});
        const auto table = s.connection.session->table(textFrom(name, length));
        // Shared by both questions, so the rows have the same shape. The scope is given as the
        // whole session in either case.
        const auto add = [&](const engine::TableColumn& column) {
            const TypeCells cells(column.type, s.connection.environment.version);
            answer->add(
                {SQL_SCOPE_SESSION, column.name, cells.data, cells.facts.name, cells.size, cells.bytes, cells.digits, SQL_PC_NOT_PSEUDO});
        };
        // Columns of the timestamp type are the ones picked as row versions.
        if (table && kind == SQL_ROWVER) {
            for (const engine::TableColumn& column : table->columns)
                if (column.type.type == Type::Timestamp) add(column);
        } else if (table) {
            const Key* best = nullptr; // the primary key, or another unique one
            // A primary key replaces whatever was found before it, while a unique key or index is
            // taken only if nothing was. With keys in the order unique, unique index, primary,
            // best goes to the first, stays there, and ends at the primary. The pointer leads into
            // table->keys, so table must outlive it.
            for (const Key& key : table->keys)
                if (key.kind == Key::Kind::Primary || (!best && (key.kind == Key::Kind::Unique || key.kind == Key::Kind::UniqueIndex)))
                    best = &key;
            // With no suitable key the loop runs over an empty list and the answer has no rows.
            // Both arms of the choice yield a vector by value, which the loop keeps alive until it
            // ends.
            for (const std::string& column : best ? best->columns : std::vector<std::string>())
                if (const int index = table->find(column); index >= 0) add(table->columns[static_cast<std::size_t>(index)]);
        }
        s.show(std::move(answer));
        return SQLRETURN(SQL_SUCCESS);
    });
}

} // namespace

} // namespace driver

extern "C" {

// The narrow and the wide function differ only in the character type, from which the compiler
// picks the instance of the template. This holds for the other pairs below too.
SQLRETURN SQL_API SQLTables(SQLHSTMT statement, SQLCHAR* catalog, SQLSMALLINT catalogLength, SQLCHAR* schema, SQLSMALLINT schemaLength,
                            SQLCHAR* table, SQLSMALLINT tableLength, SQLCHAR* types, SQLSMALLINT typesLength) {
    return driver::tables(statement, catalog, catalogLength, schema, schemaLength, table, tableLength, types, typesLength);
}
SQLRETURN SQL_API SQLTablesW(SQLHSTMT statement, SQLWCHAR* catalog, SQLSMALLINT catalogLength, SQLWCHAR* schema, SQLSMALLINT schemaLength,
                             SQLWCHAR* table, SQLSMALLINT tableLength, SQLWCHAR* types, SQLSMALLINT typesLength) {
    return driver::tables(statement, catalog, catalogLength, schema, schemaLength, table, tableLength, types, typesLength);
}

// The catalog and schema arguments have no names because they do not narrow the answer; the rows
// always say the current database and dbo.
SQLRETURN SQL_API SQLColumns(SQLHSTMT statement, SQLCHAR*, SQLSMALLINT, SQLCHAR*, SQLSMALLINT, SQLCHAR* table, SQLSMALLINT tableLength,
                             SQLCHAR* column, SQLSMALLINT columnLength) {
    return driver::columns(statement, table, tableLength, column, columnLength);
}
SQLRETURN SQL_API SQLColumnsW(SQLHSTMT statement, SQLWCHAR*, SQLSMALLINT, SQLWCHAR*, SQLSMALLINT, SQLWCHAR* table, SQLSMALLINT tableLength,
                              SQLWCHAR* column, SQLSMALLINT columnLength) {
    return driver::columns(statement, table, tableLength, column, columnLength);
}

SQLRETURN SQL_API SQLPrimaryKeys(SQLHSTMT statement, SQLCHAR*, SQLSMALLINT, SQLCHAR*, SQLSMALLINT, SQLCHAR* table,
                                 SQLSMALLINT tableLength) {
    return driver::primaryKeys(statement, table, tableLength);
}
SQLRETURN SQL_API SQLPrimaryKeysW(SQLHSTMT statement, SQLWCHAR*, SQLSMALLINT, SQLWCHAR*, SQLSMALLINT, SQLWCHAR* table,
                                  SQLSMALLINT tableLength) {
    return driver::primaryKeys(statement, table, tableLength);
}

// Only the two table names are used, the primary one first. Either may be left out, which decides
// the direction of the search.
SQLRETURN SQL_API SQLForeignKeys(SQLHSTMT statement, SQLCHAR*, SQLSMALLINT, SQLCHAR*, SQLSMALLINT, SQLCHAR* primary,
                                 SQLSMALLINT primaryLength, SQLCHAR*, SQLSMALLINT, SQLCHAR*, SQLSMALLINT, SQLCHAR* foreign,
                                 SQLSMALLINT foreignLength) {
    return driver::foreignKeys(statement, primary, primaryLength, foreign, foreignLength);
}
SQLRETURN SQL_API SQLForeignKeysW(SQLHSTMT statement, SQLWCHAR*, SQLSMALLINT, SQLWCHAR*, SQLSMALLINT, SQLWCHAR* primary,
                                  SQLSMALLINT primaryLength, SQLWCHAR*, SQLSMALLINT, SQLWCHAR*, SQLSMALLINT, SQLWCHAR* foreign,
                                  SQLSMALLINT foreignLength) {
    return driver::foreignKeys(statement, primary, primaryLength, foreign, foreignLength);
}

// The last argument, by which ODBC lets a caller ask for exact or quick counts, has no effect: the
// CARDINALITY and PAGES cells are left empty.
SQLRETURN SQL_API SQLStatistics(SQLHSTMT statement, SQLCHAR*, SQLSMALLINT, SQLCHAR*, SQLSMALLINT, SQLCHAR* table, SQLSMALLINT tableLength,
                                SQLUSMALLINT unique, SQLUSMALLINT) {
    return driver::statistics(statement, table, tableLength, unique);
}
SQLRETURN SQL_API SQLStatisticsW(SQLHSTMT statement, SQLWCHAR*, SQLSMALLINT, SQLWCHAR*, SQLSMALLINT, SQLWCHAR* table,
                                 SQLSMALLINT tableLength, SQLUSMALLINT unique, SQLUSMALLINT) {
    return driver::statistics(statement, table, tableLength, unique);
}

// The wanted scope and the nullable option at the end are not looked at, so they do not change
// which key is chosen.
SQLRETURN SQL_API SQLSpecialColumns(SQLHSTMT statement, SQLUSMALLINT kind, SQLCHAR*, SQLSMALLINT, SQLCHAR*, SQLSMALLINT, SQLCHAR* table,
                                    SQLSMALLINT tableLength, SQLUSMALLINT, SQLUSMALLINT) {
    return driver::specialColumns(statement, kind, table, tableLength);
}
SQLRETURN SQL_API SQLSpecialColumnsW(SQLHSTMT statement, SQLUSMALLINT kind, SQLWCHAR*, SQLSMALLINT, SQLWCHAR*, SQLSMALLINT, SQLWCHAR* table,
                                     SQLSMALLINT tableLength, SQLUSMALLINT, SQLUSMALLINT) {
    return driver::specialColumns(statement, kind, table, tableLength);
}

} // extern "C"

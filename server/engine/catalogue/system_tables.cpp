/*
 * Presents the engine's own catalogue (sys_object, sys_column, sys_key and others) under the names
 * and columns that SQL Server clients expect. A constant list pairs each system table with its
 * typed columns and an SQLite query; systemTable looks a name up there and builds a Table whose
 * sqlName is that query in parentheses. The rest of the engine can then select from it like from
 * any other table, and the rows are computed when the query runs. Nothing is cached or written
 * here, so each call builds a new description.
 */
#include "engine/catalogue/catalogue.h"
#include "engine/values/conversions.h"

#include <array>

namespace engine {
namespace {

// One system table. The columns and the query are matched by position alone, so a column added to
// one must be added to the other at the same place; SQLite rejects the statement if their numbers
// differ, but not if two are swapped.
struct Definition {
    // In lower case, since systemTable compares it with a lowered name. Views of
    // INFORMATION_SCHEMA carry their schema as a prefix; the others have none.
    const char* name;
    // Parsed by systemTable: exactly ", " between columns and one blank between a name and its
    // type. A type may hold a comma only without a blank behind it, as in decimal(10,2), or it
    // would be split in two.
    const char* columns; // names with their types
    // The names of its own result columns don't matter, as systemTable renames them. Functions
    // such as type_size(), type_text(), db_name(), sessions() and room() are not SQLite's own, so
    // they must be registered on the connection before such a query is prepared.
    const char* query;   // gives them in this order
};

// The usual ones of every server, this one, and those that lie beside it.
#define DATABASES                                                                                                                          \
    "(SELECT db_name(value) AS name, value AS id FROM json_each('[1,2,3,4,5]') UNION ALL "                                                 \
    "SELECT value, key + 6 FROM json_each(other_databases()))"

// Constraints are objects of their own, numbered behind the tables'. A column's DEFAULT comes after the table's others, and
// is in a list of its own: it would make the one of all objects twice as long.
#define KEY_ID "k.object * 1000 + k.position + 1000000"
// Needs sys_column under the alias c. For table 7, its key at position 2 gets 7 * 1000 + 2 +
// 1000000 = 1007002, and the DEFAULT of its column at position 3 gets 1007503. The numbers stay
// apart as long as the positions in a table stay below 500. sys.columns gives the same number as
// default_object_id that sys.default_constraints gives as object_id, so that the two can be
// joined.
#define DEFAULT_ID "c.object * 1000 + c.position + 1000500"
// A DEFAULT without a name of its own is called after table and column, such as DF__Orders__Price.
// This must give the same as defaultOf in alter_tables.cpp, because a client reads the name here
// and passes it to DROP CONSTRAINT. It needs the aliases c for sys_column and o for sys_object.
#define DEFAULT_NAME "ifnull(nullif(c.default_name, ''), 'DF__' || o.name || '__' || c.name)"
// Tables, modules and constraints in one list, for sysobjects and sys.objects. The numbers of
// k.kind follow the order of Key::Kind: 0 primary, 1 unique, 2 index, 3 unique index, 4 foreign, 5
// check. Plain indexes (2 and 3) are no objects and are left out, which leaves only 5 for the
// ELSE. A constraint has no date of its own and takes that of its table.
#define ALL_OBJECTS                                                                                                                        \
    "SELECT name, id, kind AS xtype, ifnull(parent, 0) AS parent, created FROM sys_object UNION ALL "                                      \
    "SELECT k.name, " KEY_ID ", CASE k.kind WHEN 0 THEN 'PK' WHEN 1 THEN 'UQ' "                                                            \
    "WHEN 4 THEN 'F' ELSE 'C' END, k.object, o.created FROM sys_key k JOIN sys_object o ON o.id = k.object "                               \
    "WHERE k.kind NOT IN (2, 3)"

// Each column of each key: k, its place in it, and c.
#define KEY_COLUMNS                                                                                                                        \
    "sys_key k, json_each('[\"' || replace(rtrim(k.columns, char(31)), char(31), '\",\"') || '\"]') place JOIN sys_column c "              \
    "ON c.object = k.object AND c.name = place.value COLLATE NOCASE"

// sys_column.type is a packed number: the low 5 bits are the type, the 6 bits from bit 5 the
// precision, those from bit 17 the length. A length of 50 is stored as 50 * 131072, and type >> 17
// gives 50 again; a 0 becomes NULL through nullif. sys_key.columns holds names separated by
// char(31), which KEY_COLUMNS turns into a JSON array: A and B become ["A","B"], with place.key 0
// and 1, hence the + 1 for ordinals. Parameters of modules lie in sys_column too, with names that
// begin with @, so sys.columns filters them out while syscolumns keeps them.
constexpr std::array definitions{
    Definition{"sysobjects", "name nvarchar(128), id int, xtype char(2), uid smallint, parent_obj int, crdate datetime, type char(2)",
               "SELECT name, id, xtype, 1, parent, created, CASE xtype WHEN 'PK' THEN 'K' WHEN 'UQ' THEN 'K' ELSE xtype "
               "END FROM (" ALL_OBJECTS ")"},
    Definition{"objects",
               "name nvarchar(128), object_id int, schema_id int, parent_object_id int, type char(2), type_desc "
               "nvarchar(60), create_date datetime, modify_date datetime, is_ms_shipped bit",
               "SELECT name, id, 1, parent, xtype, CASE xtype WHEN 'U' THEN 'USER_TABLE' WHEN 'V' THEN 'VIEW' WHEN 'P' "
               "THEN 'SQL_STORED_PROCEDURE' WHEN 'TR' THEN 'SQL_TRIGGER' WHEN 'FN' THEN 'SQL_SCALAR_FUNCTION' ELSE "
               "'CONSTRAINT' END, created, created, 0 FROM (" ALL_OBJECTS ")"},
    Definition{"tables", "name nvarchar(128), object_id int, schema_id int, type char(2), create_date datetime",
               "SELECT name, id, 1, 'U', created FROM sys_object WHERE kind = 'U'"},
    Definition{"procedures", "name nvarchar(128), object_id int, schema_id int, type char(2), create_date datetime",
               "SELECT name, id, 1, 'P', created FROM sys_object WHERE kind = 'P'"},
    Definition{"views", "name nvarchar(128), object_id int, schema_id int, type char(2), create_date datetime",
               "SELECT name, id, 1, 'V', created FROM sys_object WHERE kind = 'V'"},
    Definition{"triggers", "name nvarchar(128), object_id int, parent_id int, type char(2), create_date datetime, is_disabled bit",
               "SELECT name, id, parent, 'TR', created, flags & 4 <> 0 FROM sys_object WHERE kind = 'TR'"},
    Definition{"schemas", "name nvarchar(128), schema_id int", "SELECT 'dbo', 1"},
    Definition{"syscolumns",
               "name nvarchar(128), id int, colid smallint, xtype tinyint, xusertype smallint, length smallint, prec "
               "smallint, scale int, isnullable int, iscomputed int, colstat smallint, usertype smallint, isoutparam int, "
               "usertypename nvarchar(128)",
               "SELECT name, object, position, type & 31, type & 31, type_size(type), type_precision(type), "
               "type_scale(type), nullable, computed <> '', identity, type & 31, name LIKE '@%' AND increment = 1, "
               "user_type "
               "FROM sys_column"},
    Definition{"columns",
               "object_id int, name nvarchar(128), column_id int, system_type_id tinyint, user_type_id int, max_length "
               "smallint, precision tinyint, scale tinyint, is_nullable bit, is_identity bit, is_computed bit, default_object_id int",
               "SELECT object, name, position, type & 31, type & 31, type_size(type), type_precision(type), "
               "type_scale(type), nullable, identity, computed <> '', CASE default_text WHEN '' THEN 0 ELSE " DEFAULT_ID
               " END FROM sys_column c "
               "WHERE name NOT LIKE '@%'"},
    Definition{"masked_columns", "object_id int, name nvarchar(128), column_id int, is_masked bit, masking_function nvarchar(4000)",
               "SELECT object, name, position, 1, mask FROM sys_column WHERE mask <> ''"},
    Definition{"systypes", "name nvarchar(128), xtype tinyint, xusertype smallint, length smallint",
               "SELECT type_text(value), value, value, type_size(value) FROM json_each('[1,2,3,4,5,6,7,8,9,10,11,12,13,"
               "14,15,16,17,18,19,20,21,22,23,24,25]') UNION ALL SELECT name, type & 31, 255 + rowid, type_size(type) "
               "FROM sys_type"},
    Definition{"sysindexes", "name nvarchar(128), id int, indid smallint, status int, rows int",
               "SELECT name, object, position, CASE WHEN kind IN (0, 1, 3) THEN 2 ELSE 0 END, 0 FROM sys_key WHERE kind "
               "IN (0, 1, 2, 3)"},
    Definition{"indexes", "name nvarchar(128), object_id int, index_id int, is_unique bit, is_primary_key bit, is_unique_constraint bit",
               "SELECT name, object, position, kind IN (0, 1, 3), kind = 0, kind = 1 FROM sys_key WHERE kind IN (0, 1, 2, 3)"},
    Definition{"index_columns",
               "object_id int, index_id int, index_column_id int, column_id int, key_ordinal tinyint, is_descending_key bit, "
               "is_included_column bit",
               "SELECT k.object, k.position, place.key + 1, c.position, place.key + 1, 0, 0 FROM " KEY_COLUMNS
               " WHERE k.kind IN (0, 1, 2, 3)"},
    Definition{"foreign_keys", "name nvarchar(128), object_id int, parent_object_id int, referenced_object_id int, type char(2)",
               "SELECT k.name, " KEY_ID ", k.object, o.id, 'F' FROM sys_key k JOIN sys_object "
               "o ON o.name = k.target WHERE k.kind = 4"},
    Definition{"key_constraints", "name nvarchar(128), object_id int, parent_object_id int, type char(2)",
               "SELECT k.name, " KEY_ID ", k.object, CASE k.kind WHEN 0 THEN 'PK' ELSE 'UQ' END FROM sys_key k WHERE k.kind IN (0, 1)"},
    Definition{"check_constraints", "name nvarchar(128), object_id int, parent_object_id int, definition nvarchar(max), is_disabled bit",
               "SELECT k.name, " KEY_ID ", k.object, k.text, k.disabled FROM sys_key k WHERE k.kind = 5"},
    Definition{"default_constraints",
               "name nvarchar(128), object_id int, parent_object_id int, parent_column_id int, definition nvarchar(max)",
               "SELECT " DEFAULT_NAME ", " DEFAULT_ID ", c.object, c.position, c.default_text FROM sys_column c JOIN sys_object o ON "
               "o.id = c.object WHERE c.default_text <> ''"},
    Definition{"fulltext_catalogs", "fulltext_catalog_id int, name nvarchar(128)", "SELECT 0, '' WHERE 0"}, // one needs none here
    Definition{"fulltext_indexes", "object_id int, is_enabled bit", "SELECT object, 1 FROM sys_fulltext"},
    Definition{"syscomments", "id int, colid smallint, text nvarchar(4000)", "SELECT id, 1, text FROM sys_object WHERE text <> ''"},
    Definition{"sql_modules", "object_id int, definition nvarchar(max)", "SELECT id, text FROM sys_object WHERE text <> ''"},
    Definition{"sysusers",
               "uid smallint, name nvarchar(128), sid varbinary(85), islogin int, issqluser int, issqlrole int, hasdbaccess "
               "int, createdate datetime",
               "SELECT u.id + 4, u.name, CAST(lower(u.login) AS BLOB), 1, 1, 0, 1, ifnull(l.created, '2000-01-01 "
               "00:00:00.000') FROM sys_user u LEFT JOIN sys_login l ON l.name = u.login UNION ALL SELECT 1, 'dbo', x'01', "
               "1, 1, 0, 1, '2000-01-01 00:00:00.000'"},
    Definition{"syslogins",
               "sid varbinary(85), name nvarchar(128), loginname nvarchar(128), dbname nvarchar(128), password "
               "nvarchar(128), denylogin int, hasaccess int, isntname int, isntgroup int, isntuser int, sysadmin int, "
               "createdate datetime",
               "SELECT CAST(lower(name) AS BLOB), name, name, db_name(), NULL, disabled, 1 - disabled, 0, 0, 0, "
               "administrator, created FROM sys_login"},
    Definition{"sql_logins", "name nvarchar(128), principal_id int, sid varbinary(85), is_disabled bit, create_date datetime",
               "SELECT name, rowid, CAST(lower(name) AS BLOB), disabled, created FROM sys_login"},
    Definition{"sysdatabases", "name nvarchar(128), dbid smallint, crdate datetime, filename nvarchar(260)",
               "SELECT name, id, '2000-01-01 00:00:00.000', '' FROM " DATABASES},
    Definition{"databases", "name nvarchar(128), database_id int, create_date datetime, is_read_committed_snapshot_on bit",
               "SELECT name, id, '2000-01-01 00:00:00.000', 1 FROM " DATABASES},
    // In pages of 8 KB, with the room on the disk that the file takes as it needs it. There is no log that could fill
    // up: what it held goes over into the data by itself.
    Definition{"database_files", "file_id int, type tinyint, type_desc nvarchar(60), name nvarchar(128), size int",
               "SELECT 1, 0, 'ROWS', db_name(), page_count * page_size / 8192 + room() FROM pragma_page_count, "
               "pragma_page_size"},
    Definition{
        "sysprocesses",
        "spid smallint, kpid smallint, blocked smallint, dbid smallint, uid smallint, login_time datetime, "
        "last_batch datetime, open_tran smallint, status nchar(30), hostname nchar(128), program_name nchar(128), "
        "hostprocess nchar(10), cmd nchar(16), loginame nchar(128)",
        "SELECT value ->> 'spid', 0, 0, 5, 1, value ->> 'since', value ->> 'since', value ->> 'writes', 'sleeping', value ->> 'host', "
        "value ->> 'program', CAST(value ->> 'process' AS TEXT), 'AWAITING COMMAND', value ->> 'login' FROM "
        "json_each(sessions())"},
    Definition{"information_schema.tables",
               "TABLE_CATALOG nvarchar(128), TABLE_SCHEMA nvarchar(128), TABLE_NAME nvarchar(128), TABLE_TYPE varchar(10)",
               "SELECT db_name(), 'dbo', name, CASE kind WHEN 'U' THEN 'BASE TABLE' ELSE 'VIEW' END FROM sys_object WHERE "
               "kind IN ('U', 'V')"},
    Definition{"information_schema.columns",
               "TABLE_CATALOG nvarchar(128), TABLE_SCHEMA nvarchar(128), TABLE_NAME nvarchar(128), COLUMN_NAME "
               "nvarchar(128), ORDINAL_POSITION int, COLUMN_DEFAULT nvarchar(4000), IS_NULLABLE varchar(3), DATA_TYPE "
               "nvarchar(128), CHARACTER_MAXIMUM_LENGTH int, NUMERIC_PRECISION tinyint, NUMERIC_SCALE int, DOMAIN_NAME "
               "nvarchar(128)",
               "SELECT db_name(), 'dbo', o.name, c.name, c.position, nullif(c.default_text, ''), CASE c.nullable WHEN 1 "
               "THEN 'YES' ELSE 'NO' END, type_text(c.type), nullif(c.type >> 17, 0), nullif(c.type >> 5 & 63, 0), "
               "type_scale(c.type), nullif(c.user_type, '') FROM sys_column c JOIN sys_object o ON o.id = c.object WHERE "
               "o.kind IN ('U', 'V')"},
    Definition{"information_schema.table_constraints",
               "CONSTRAINT_CATALOG nvarchar(128), CONSTRAINT_SCHEMA nvarchar(128), CONSTRAINT_NAME nvarchar(128), TABLE_CATALOG "
               "nvarchar(128), TABLE_SCHEMA nvarchar(128), TABLE_NAME nvarchar(128), CONSTRAINT_TYPE varchar(11)",
               "SELECT db_name(), 'dbo', k.name, db_name(), 'dbo', o.name, CASE k.kind WHEN 0 THEN 'PRIMARY KEY' WHEN 1 THEN 'UNIQUE' "
               "WHEN 4 THEN 'FOREIGN KEY' ELSE 'CHECK' END FROM sys_key k JOIN sys_object o ON o.id = k.object WHERE k.kind NOT IN (2, 3)"},
    Definition{"information_schema.key_column_usage",
               "CONSTRAINT_CATALOG nvarchar(128), CONSTRAINT_SCHEMA nvarchar(128), CONSTRAINT_NAME nvarchar(128), TABLE_CATALOG "
               "nvarchar(128), TABLE_SCHEMA nvarchar(128), TABLE_NAME nvarchar(128), COLUMN_NAME nvarchar(128), ORDINAL_POSITION int",
               "SELECT db_name(), 'dbo', k.name, db_name(), 'dbo', o.name, c.name, place.key + 1 FROM " KEY_COLUMNS
               " JOIN sys_object o ON o.id = k.object WHERE k.kind IN (0, 1, 4)"},
    Definition{"information_schema.views",
               "TABLE_CATALOG nvarchar(128), TABLE_SCHEMA nvarchar(128), TABLE_NAME nvarchar(128), VIEW_DEFINITION nvarchar(4000), "
               "CHECK_OPTION varchar(7), IS_UPDATABLE varchar(2)",
               "SELECT db_name(), 'dbo', name, text, 'NONE', 'NO' FROM sys_object WHERE kind = 'V'"},
    Definition{"information_schema.parameters",
               "SPECIFIC_CATALOG nvarchar(128), SPECIFIC_SCHEMA nvarchar(128), SPECIFIC_NAME nvarchar(128), "
               "ORDINAL_POSITION int, PARAMETER_MODE nvarchar(10), PARAMETER_NAME nvarchar(128), DATA_TYPE nvarchar(128), "
               "CHARACTER_MAXIMUM_LENGTH int, NUMERIC_PRECISION tinyint, NUMERIC_SCALE int, USER_DEFINED_TYPE_NAME "
               "nvarchar(128)",
               "SELECT db_name(), 'dbo', o.name, c.position, CASE c.increment WHEN 1 THEN 'INOUT' ELSE 'IN' END, c.name, "
               "type_text(c.type), nullif(c.type >> 17, 0), nullif(c.type >> 5 & 63, 0), type_scale(c.type), "
               "nullif(c.user_type, '') FROM sys_column c JOIN sys_object o ON o.id = c.object WHERE o.kind IN ('P', "
               "'FN')"},
    Definition{"information_schema.routines",
               "ROUTINE_CATALOG nvarchar(128), ROUTINE_SCHEMA nvarchar(128), ROUTINE_NAME nvarchar(128), ROUTINE_TYPE "
               "nvarchar(20), ROUTINE_DEFINITION nvarchar(4000)",
               "SELECT db_name(), 'dbo', name, CASE kind WHEN 'P' THEN 'PROCEDURE' ELSE 'FUNCTION' END, text FROM "
               "sys_object WHERE kind IN ('P', 'FN')"},
};

} // namespace

// Finds the definition by name, reads its column list into TableColumns and wraps its query so
// that columns have the right names and collation. Gives nullptr for a name that isn't a system
// table, so that the caller can look elsewhere or report it.
std::shared_ptr<Table> systemTable(const Name& name) {
    std::string wanted = lower(name.object);
    // INFORMATION_SCHEMA.TABLES becomes "information_schema.tables" and so can't be mistaken for
    // the entry "tables", which is sys.tables.
    if (equalsNoCase(name.schema, "information_schema")) wanted.insert(0, "information_schema.");
    for (const Definition& definition : definitions) {
        if (wanted != definition.name) continue;
        // Names that begin with "sys", such as sysobjects, are found under whatever schema was
        // written, or none. The information_schema ones got their prefix from the schema just
        // above.
        const bool old = wanted.starts_with("sys") || wanted.starts_with("information_schema.");
        // Without this a user's own table called "objects" or "views" would be hidden by the
        // system's. Returning at once is enough, since no other entry has the same name.
        if (!old && !equalsNoCase(name.schema, "sys")) // sys.objects, but not a bare "objects"
            return nullptr;
        auto table = std::make_shared<Table>();
        // Keeps the spelling of the caller, not the lowered one.
        table->name = name.object;
        // Marks it as not the user's to change: Catalogue::alterTable, for one, refuses such a
        // table with Error 4902.
        table->system = true;
        const std::string columns = definition.columns;
        std::string names;
        // Each round takes one column. In "uid smallint, name nvarchar(128)" the first has at = 0,
        // blank = 3 and end = 12, which gives "uid" and "smallint"; the next begins at 14.
        for (std::size_t at = 0; at < columns.size();) {
            std::size_t end = columns.find(", ", at);
            // Behind the last column find gives npos, which is cut down to the length of the text
            // so that the last type ends there.
            end = std::min(end, columns.size());
            // The first blank from here on is the one behind the name, as names have none.
            const std::size_t blank = columns.find(' ', at);
            TableColumn& column = table->columns.emplace_back();
            column.name = columns.substr(at, blank - at);
            // A type that typeFromText doesn't know becomes int instead of an error, so a
            // misspelled one in the list above shows only as a wrong type of the column.
            column.type = typeFromText(columns.substr(blank + 1, end - blank - 1)).value_or(DataType{Type::Int});
            // The same names in the same order as table->columns; they become the column list of
            // the WITH clause below.
            names += (names.empty() ? "" : ", ") + quotedName(column.name);
            // Steps over the comma and the blank. After the last column this lies beyond the end
            // and stops the loop.
            at = end + 2;
        }
        // collations come with the names, so that texts compare as everywhere
        std::string list;
        // Only text columns get the collation. They also need the AS, because an expression with
        // COLLATE is no longer a plain column, and SQLite doesn't promise to keep its name.
        for (const TableColumn& column : table->columns)
            list += (list.empty() ? "" : ", ") + quotedName(column.name) +
                    (column.type.isText() ? " COLLATE SQLSERVER AS " + quotedName(column.name) : "");
        // For sys.schemas this gives (WITH s("name", "schema_id") AS (SELECT 'dbo', 1) SELECT ...
        // FROM s), if quotedName uses double quotes. The list behind s names the query's columns
        // by position, and the outer SELECT adds the collations. The parentheses let the whole
        // stand in a FROM clause where a table's name would.
        table->sqlName = "(WITH s(" + names + ") AS (" + definition.query + ") SELECT " + list + " FROM s)";
        return table;
    }
    return nullptr;
}

} // namespace engine

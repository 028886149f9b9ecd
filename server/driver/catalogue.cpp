/*
 * Answers the ODBC catalogue calls with result sets built in memory. A function makes an empty
 * answer with answerWith, fills it from sysobjects or from the session's own descriptions of
 * tables and modules, and hands it to the statement with show. objectsOf and Wanted decide which
 * names match, TypeCells turns an engine type into the cells ODBC asks for. Except for typeInfo
 * the functions need an open session on the connection. Objects are reported under the current
 * database and the schema dbo, and the exported functions mostly drop the catalogue and schema
 * arguments.
 */
#include "engine/catalogue.h"
#include "driver/handles.h"
#include "driver/sql_types.h"
#include "driver/texts.h"
#include "engine/conversions.h"
#include "engine/functions.h"
#include "engine/text_order.h"
#include "engine/tree.h"

#include <algorithm>

// The catalogue functions: what tables, columns, keys, procedures and types there are.

namespace driver {

namespace {

using engine::DataType;
using engine::Key;
using engine::Type;

// The columns of an answer: a name alone is a text, "name:" a smallint, "name#" an int.
std::unique_ptr<KeptRows> answerWith(std::initializer_list<const char*> names) {
    // The order of the names is the order of the cells in later add calls, and sortBy counts the
    // same columns from 0. A change to a list must be carried through to both.
    std::vector<engine::Column> columns;
    for (std::string name : names) {
        // Needs a name that isn't empty. "KEY_SEQ:" becomes the column KEY_SEQ of type smallint,
        // "PAGES#" the column PAGES of type int.
        const char mark = name.back();
        DataType type{Type::NVarChar, 128};
        if (mark == ':')
            type = {Type::SmallInt};
        else if (mark == '#')
            type = {Type::Int};
        if (mark == ':' || mark == '#') name.pop_back();
        columns.push_back({name, type});
    }
    return std::make_unique<KeptRows>(std::move(columns));
}

// A name as programs give it: nothing, a pattern, or the exact name.
struct Wanted {
    // As the caller wrote it, with any backslash escapes still inside.
    std::string text;
    bool all = false;     // no name was given
    bool exactly = false; // % and _ stand for themselves

    // No name matches everything. Otherwise the text is either compared whole or used as a LIKE
    // pattern with backslash as escape: "a\_b" matches a_b but not axb, while "a_b" matches both.
    bool has(const std::string& name) const {
        return all || (exactly ? engine::equalText(name, text) : engine::isLike(name, text, '\\'));
    }
    // Gives the name a pattern would stand for if it had no wildcards: "a\_b" becomes "a_b". A
    // backslash at the very end has nothing to escape and is kept.
    std::string plain() const { // without the escapes
        std::string result;
        for (std::size_t i = 0; i < text.size(); ++i)
            if (text[i] != '\\' || i + 1 == text.size()) result += text[i];
        return result;
    }
};

// A null pointer means that no name was given, which differs from an empty text. The statement
// attribute SQL_ATTR_METADATA_ID switches from patterns to exact names.
template <class Character>
Wanted wantedFrom(const Statement& s, const Character* text, SQLSMALLINT length) {
    return {textFrom(text, length), text == nullptr, s.metadataId != SQL_FALSE};
}

// kind is the xtype code from sysobjects without its padding, such as U for a table or V for a
// view.
struct Object {
    std::string name, kind;
};

// Lists the objects of some kinds in order of name. kinds is pasted into the query with its
// quotes, so it must be a fixed list from the code, such as 'U', 'V'.
std::vector<Object> objectsOf(Statement& s, const char* kinds, const Wanted& wanted) {
    std::vector<Object> objects;
    // RTRIM matters because callers compare the code with "U" or "P", and a padded "U " would not
    // be equal.
    const auto batch = s.connection.session->run(
        std::string("SELECT name, RTRIM(xtype) FROM sysobjects WHERE xtype IN (") + kinds + ") ORDER BY name");
    // A batch without a result set gives an empty list, so the application sees no rows instead of
    // an error.
    if (batch->next() != engine::Batch::Result::Rows) return objects;
    engine::Rows& rows = batch->rows();
    // Names are filtered here and not in the query, so the rules of Wanted hold for them and the
    // caller's text stays out of the SQL.
    while (rows.next())
        if (wanted.has(std::string(rows.text(0))))
            objects.push_back({std::string(rows.text(0)), std::string(rows.text(1))});
    // "_" stands in most names, and who names an existing object means that one.
    const std::string plain = wanted.plain();
    // Asked for order_lines, the pattern also lets orderXlines through; if order_lines itself
    // exists, it alone is kept. A real pattern such as "ord%" normally equals no name and leaves
    // the list whole.
    const auto exact = std::find_if(objects.begin(), objects.end(),
                                    [&](const Object& o) { return engine::equalText(o.name, plain); });
    if (exact != objects.end()) objects = {*exact};
    return objects;
}

// ODBC wants NULL and not an empty text where there is no default or no literal prefix, and an
// empty Cell stands for that.
Cell orNull(const std::string& text) { return text.empty() ? Cell() : Cell(text); }

// The cells from DATA_TYPE to NUM_PREC_RADIX, and those from SQL_DATA_TYPE to CHAR_OCTET_LENGTH.
struct TypeCells {
    // Cells that don't apply to the type stay empty: digits belong to numbers and dates, the radix
    // to numbers, octets to texts and binaries.
    TypeCells(const DataType& type, SQLINTEGER version)
        : facts(factsOf(type)), data(typeForVersion(facts.sqlType, version)) {
        const bool isDate = type.isDate();
        size = static_cast<std::int64_t>(facts.size);
        bytes = static_cast<std::int64_t>(facts.bytes);
        if (type.isNumber() || isDate) digits = Cell(facts.digits);
        if (type.isNumber()) radix = Cell(10);
        verbose = verboseType(facts.sqlType);
        // Turns the full type code into the part code: SQL_TYPE_TIMESTAMP is 93, SQL_TYPE_DATE 91
        // and SQL_CODE_DATE 1, so the result is 3, SQL_CODE_TIMESTAMP. It must start from
        // facts.sqlType, as data may already be fitted to the application's version.
        if (isDate) part = Cell(facts.sqlType - SQL_TYPE_DATE + SQL_CODE_DATE);
        if (type.isText() || type.isBinary()) octets = Cell(bytes);
    }
    // Must stay before data: members are initialised in the order they are declared, and data is
    // computed from facts.
    TypeFacts facts;
    SQLSMALLINT data;
    std::int64_t size = 0, bytes = 0;
    Cell digits, radix, part, octets;
    int verbose = 0;
};

// Besides listing tables, SQLTables has three special forms that list the catalogues, the schemas
// or the table types. They are told apart by an empty table name together with "%" in one of the
// other arguments.
template <class Character>
SQLRETURN tables(SQLHANDLE handle, const Character* catalog, SQLSMALLINT catalogLength, const Character* schema,
                 SQLSMALLINT schemaLength, const Character* table, SQLSMALLINT tableLength, const Character* types,
                 SQLSMALLINT typesLength) {
    return guarded<Statement>(handle, [&](Statement& s) {
        auto answer = answerWith({"TABLE_CAT", "TABLE_SCHEM", "TABLE_NAME", "TABLE_TYPE", "REMARKS"});
        const std::string database = s.connection.session->database();
        const std::string kinds = engine::upperText(textFrom(types, typesLength));
        // The name must be given and empty. A null pointer means any table and leads to the
        // ordinary listing.
        const bool noTable = table && textFrom(table, tableLength).empty();
        // The order of the tests decides when several arguments are "%": catalogues win over
        // schemas, and schemas over types.
        if (noTable && textFrom(catalog, catalogLength) == SQL_ALL_CATALOGS)
            answer->add({database, {}, {}, {}, {}});
        else if (noTable && textFrom(schema, schemaLength) == SQL_ALL_SCHEMAS)
            answer->add({{}, "dbo", {}, {}, {}});
        else if (noTable && kinds == SQL_ALL_TABLE_TYPES) {
            answer->add({{}, {}, {}, "TABLE", {}});
            answer->add({{}, {}, {}, "VIEW", {}});
        } else {
            // No list of types, or "%", lets both kinds through.
            const bool any = kinds.empty() || kinds == "%";
            for (const Object& object : objectsOf(s, "'U', 'V'", wantedFrom(s, table, tableLength))) {
                const char* const kind = object.kind == "U" ? "TABLE" : "VIEW";
                // The list is searched as a text, so TABLE,VIEW and 'TABLE','VIEW' work alike;
                // kinds was put in upper case above for this.
                if (any || kinds.find(kind) != std::string::npos)
                    answer->add({database, "dbo", object.name, kind, {}});
            }
            // By TABLE_TYPE, then TABLE_NAME, as ODBC orders this answer.
            answer->sortBy({3, 2});
        }
        s.show(std::move(answer));
        return SQLRETURN(SQL_SUCCESS);
    });
}

// Describes the columns of the matching tables and views, one row for each column whose name is
// wanted.
template <class Character>
SQLRETURN columns(SQLHANDLE handle, const Character* table, SQLSMALLINT tableLength, const Character* column,
                  SQLSMALLINT columnLength) {
    return guarded<Statement>(handle, [&](Statement& s) {
        auto answer = answerWith(
            {"TABLE_CAT", "TABLE_SCHEM", "TABLE_NAME", "COLUMN_NAME", "DATA_TYPE:", "TYPE_NAME", "COLUMN_SIZE#",
             "BUFFER_LENGTH#", "DECIMAL_DIGITS:", "NUM_PREC_RADIX:", "NULLABLE:", "REMARKS", "COLUMN_DEF",
             "SQL_DATA_TYPE:", "SQL_DATETIME_SUB:", "CHAR_OCTET_LENGTH#", "ORDINAL_POSITION#", "IS_NULLABLE"});
        engine::Session& session = *s.connection.session;
        const Wanted wantedTable = wantedFrom(s, table, tableLength),
                     wantedColumn = wantedFrom(s, column, columnLength);
        std::vector<Object> objects;
        // A temporary table isn't looked for in sysobjects; its name, freed of escapes, goes
        // straight to the session as that of a table.
        if (wantedTable.text.starts_with('#'))
            objects.push_back({wantedTable.plain(), "U"});
        else
            objects = objectsOf(s, "'U', 'V'", wantedTable);
        for (const Object& object : objects) {
            // Null for a view, and also for a table the session doesn't know; both then go the way
            // of describe below.
            const auto known = object.kind == "U" ? session.table(object.name) : nullptr;
            int position = 0;
            // Adds one column of the current object. It reads object and position from the loop
            // around it.
            const auto add = [&](const std::string& name, const DataType& type, bool nullable, bool identity,
                                 const std::string& byDefault) {
                // Counts before the filter, so ORDINAL_POSITION is the place in the table: if only
                // the third column is wanted, its row still says 3.
                ++position;
                if (!wantedColumn.has(name)) return;
                const TypeCells cells(type, s.connection.environment.version);
                // An identity column has " identity" added to its type name. Nullability appears
                // twice, as a number in NULLABLE and as a word in IS_NULLABLE.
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
            // The table's description knows identity and default texts. For a view there are only
            // the result columns of a SELECT on it, so identity is reported as false and the
            // default as NULL.
            if (known)
                for (const engine::TableColumn& one : known->columns)
                    add(one.name, one.type, one.nullable, one.identity, one.defaultText);
            else
                for (const engine::Column& one : session.describe("SELECT * FROM [" + object.name + "]"))
                    add(one.name, one.type, one.nullable, false, {});
        }
        s.show(std::move(answer));
        return SQLRETURN(SQL_SUCCESS);
    });
}

// The name is no pattern here: it goes directly to the session. An unknown table gives an empty
// answer and still succeeds.
template <class Character>
SQLRETURN primaryKeys(SQLHANDLE handle, const Character* name, SQLSMALLINT length) {
    return guarded<Statement>(handle, [&](Statement& s) {
        auto answer = answerWith({"TABLE_CAT", "TABLE_SCHEM", "TABLE_NAME", "COLUMN_NAME", "KEY_SEQ:", "PK_NAME"});
        if (const auto table = s.connection.session->table(textFrom(name, length)))
            for (const Key& key : table->keys)
                for (std::size_t i = 0; key.kind == Key::Kind::Primary && i < key.columns.size(); ++i)
                    answer->add(
                        {s.connection.session->database(), "dbo", table->name, key.columns[i], int(i + 1), key.name});
        s.show(std::move(answer));
        return SQLRETURN(SQL_SUCCESS);
    });
}

// Maps the action text of a foreign key to its ODBC code. Whatever is none of the three, an empty
// text included, counts as NO ACTION.
int ruleOf(const std::string& action) {
    return engine::equalText(action, "CASCADE")       ? SQL_CASCADE
           : engine::equalText(action, "SET NULL")    ? SQL_SET_NULL
           : engine::equalText(action, "SET DEFAULT") ? SQL_SET_DEFAULT
                                                      : SQL_NO_ACTION;
}

// With only a foreign table it lists that table's keys, with only a primary table the keys that
// point to it, and with both the keys from one to the other. With neither, the foreign keys of the
// listed tables all come.
template <class Character>
SQLRETURN foreignKeys(SQLHANDLE handle, const Character* primary, SQLSMALLINT primaryLength, const Character* foreign,
                      SQLSMALLINT foreignLength) {
    return guarded<Statement>(handle, [&](Statement& s) {
        auto answer =
            answerWith({"PKTABLE_CAT", "PKTABLE_SCHEM", "PKTABLE_NAME", "PKCOLUMN_NAME", "FKTABLE_CAT",
                        "FKTABLE_SCHEM", "FKTABLE_NAME", "FKCOLUMN_NAME",
                        "KEY_SEQ:", "UPDATE_RULE:", "DELETE_RULE:", "FK_NAME", "PK_NAME", "DEFERRABILITY:"});
        engine::Session& session = *s.connection.session;
        const std::string target = textFrom(primary, primaryLength), source = textFrom(foreign, foreignLength);
        std::vector<std::string> names;
        // A known foreign table needs no search. Otherwise the user tables are gone through,
        // because a key is stored with the table that holds it and not with the one it points to.
        if (!source.empty())
            names.push_back(source);
        else
            for (const Object& object : objectsOf(s, "'U'", {"", true})) names.push_back(object.name);
        for (const std::string& name : names) {
            const auto table = session.table(name);
            // The caller's name may belong to no table; it is passed over and the answer stays
            // empty.
            if (!table) continue;
            for (const Key& key : table->keys) {
                if (key.kind != Key::Kind::Foreign || (!target.empty() && !engine::equalText(key.target, target)))
                    continue;
                // One row for each column pair, counted from 1. If the key names fewer target
                // columns than its own, the missing names come as empty texts.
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
        // Sorted by the table at the other end and then KEY_SEQ: column 2 is PKTABLE_NAME when no
        // primary table was named, column 6 is FKTABLE_NAME when one was.
        answer->sortBy(target.empty() ? std::initializer_list<int>{2, 8} : std::initializer_list<int>{6, 8});
        s.show(std::move(answer));
        return SQLRETURN(SQL_SUCCESS);
    });
}

// Reports the table itself in one row and then its indexes, one row for each indexed column. The
// name is taken exactly, not as a pattern.
template <class Character>
SQLRETURN statistics(SQLHANDLE handle, const Character* name, SQLSMALLINT length, SQLUSMALLINT unique) {
    return guarded<Statement>(handle, [&](Statement& s) {
        auto answer = answerWith({"TABLE_CAT", "TABLE_SCHEM", "TABLE_NAME", "NON_UNIQUE:", "INDEX_QUALIFIER",
                                  "INDEX_NAME", "TYPE:", "ORDINAL_POSITION:", "COLUMN_NAME", "ASC_OR_DESC",
                                  "CARDINALITY#", "PAGES#", "FILTER_CONDITION"});
        const std::string database = s.connection.session->database();
        if (const auto table = s.connection.session->table(textFrom(name, length))) {
            // The row for the table has no index, so the cells from NON_UNIQUE on are empty except
            // TYPE.
            answer->add({database, "dbo", table->name, {}, {}, {}, SQL_TABLE_STAT, {}, {}, {}, {}, {}, {}});
            for (const Key& key : table->keys) {
                const bool isUnique = key.kind == Key::Kind::Primary || key.kind == Key::Kind::Unique ||
                                      key.kind == Key::Kind::UniqueIndex;
                // Foreign keys and other kinds that are no index are left out. Plain indexes drop
                // out as well when the caller asks for unique ones only.
                if (!isUnique && (key.kind != Key::Kind::Index || unique == SQL_INDEX_UNIQUE)) continue;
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
        // By NON_UNIQUE, TYPE, INDEX_NAME and ORDINAL_POSITION. INDEX_QUALIFIER, column 4, isn't
        // needed, as index rows of one table hold the same value there.
        answer->sortBy({3, 6, 5, 7});
        s.show(std::move(answer));
        return SQLRETURN(SQL_SUCCESS);
    });
}

// Answers two questions: with SQL_ROWVER which columns change by themselves on an update, with any
// other kind which columns identify a row.
template <class Character>
SQLRETURN specialColumns(SQLHANDLE handle, SQLUSMALLINT kind, const Character* name, SQLSMALLINT length) {
    return guarded<Statement>(handle, [&](Statement& s) {
        auto answer = answerWith({"SCOPE:", "COLUMN_NAME", "DATA_TYPE:", "TYPE_NAME", "COLUMN_SIZE#",
                                  "BUFFER_LENGTH#", "DECIMAL_DIGITS:", "PSEUDO_COLUMN:"});
        const auto table = s.connection.session->table(textFrom(name, length));
        // Both branches below share this, so their rows have the same form. The scope is reported
        // as the session whatever was asked.
        const auto add = [&](const engine::TableColumn& column) {
            const TypeCells cells(column.type, s.connection.environment.version);
            answer->add({SQL_SCOPE_SESSION, column.name, cells.data, cells.facts.name, cells.size, cells.bytes,
                         cells.digits, SQL_PC_NOT_PSEUDO});
        };
        if (table && kind == SQL_ROWVER) {
            for (const engine::TableColumn& column : table->columns)
                if (column.type.type == Type::Timestamp) add(column);
        } else if (table) {
            const Key* best = nullptr; // the primary key, or another unique one
            // A primary key replaces what was found before; a unique one counts only while nothing
            // is found. With the keys unique a, unique b, primary c the choice goes to a, stays
            // there at b and ends at c.
            for (const Key& key : table->keys)
                if (key.kind == Key::Kind::Primary ||
                    (!best && (key.kind == Key::Kind::Unique || key.kind == Key::Kind::UniqueIndex)))
                    best = &key;
            // Without a fitting key the empty vector gives no rows, which tells the application
            // that no set of columns identifies a row.
            for (const std::string& column : best ? best->columns : std::vector<std::string>())
                if (const int index = table->find(column); index >= 0)
                    add(table->columns[static_cast<std::size_t>(index)]);
        }
        s.show(std::move(answer));
        return SQLRETURN(SQL_SUCCESS);
    });
}

// Lists procedures and scalar functions, in the order of name that objectsOf gives.
template <class Character>
SQLRETURN procedures(SQLHANDLE handle, const Character* name, SQLSMALLINT length) {
    return guarded<Statement>(handle, [&](Statement& s) {
        auto answer = answerWith({"PROCEDURE_CAT", "PROCEDURE_SCHEM", "PROCEDURE_NAME", "NUM_INPUT_PARAMS#",
                                  "NUM_OUTPUT_PARAMS#", "NUM_RESULT_SETS#", "REMARKS", "PROCEDURE_TYPE:"});
        for (const Object& object : objectsOf(s, "'P', 'FN'", wantedFrom(s, name, length)))
            answer->add({s.connection.session->database(),
                         "dbo",
                         object.name,
                         -1,
                         -1,
                         -1,
                         {},
                         object.kind == "P" ? SQL_PT_PROCEDURE : SQL_PT_FUNCTION});
        s.show(std::move(answer));
        return SQLRETURN(SQL_SUCCESS);
    });
}

// The first row of each procedure is the value it returns.
template <class Character>
SQLRETURN procedureColumns(SQLHANDLE handle, const Character* name, SQLSMALLINT length, const Character* column,
                           SQLSMALLINT columnLength) {
    // A name that fits a module is used directly; otherwise it is a pattern for the listed
    // procedures and functions. The rows come from the module's parameters, with the return value
    // put in front.
    return guarded<Statement>(handle, [&](Statement& s) {
        auto answer = answerWith({"PROCEDURE_CAT", "PROCEDURE_SCHEM", "PROCEDURE_NAME", "COLUMN_NAME",
                                  "COLUMN_TYPE:", "DATA_TYPE:", "TYPE_NAME", "COLUMN_SIZE#", "BUFFER_LENGTH#",
                                  "DECIMAL_DIGITS:", "NUM_PREC_RADIX:", "NULLABLE:", "REMARKS", "COLUMN_DEF",
                                  "SQL_DATA_TYPE:", "SQL_DATETIME_SUB:", "CHAR_OCTET_LENGTH#", "ORDINAL_POSITION#",
                                  "IS_NULLABLE"});
        engine::Session& session = *s.connection.session;
        const Wanted wanted = wantedFrom(s, name, length), wantedColumn = wantedFrom(s, column, columnLength);
        std::vector<std::string> names;
        // The escapes are removed first, so "my\_proc" finds my_proc without a search.
        if (const std::string plain = wanted.plain(); !plain.empty() && session.module(plain))
            names.push_back(plain);
        else
            for (const Object& object : objectsOf(s, "'P', 'FN'", wanted)) names.push_back(object.name);
        for (const std::string& procedure : names) {
            const auto module = session.module(procedure);
            // The direct lookup isn't limited to a kind, so modules that are neither procedure nor
            // function are passed over here.
            if (!module ||
                (module->kind != engine::Module::Kind::Procedure && module->kind != engine::Module::Kind::Function))
                continue;
            int position = 0;
            // Adds one parameter if its name is wanted; direction is the ODBC code for input,
            // input and output, or return value.
            const auto add = [&](const std::string& parameter, int direction, const DataType& type) {
                if (wantedColumn.has(parameter)) {
                    const TypeCells cells(type, s.connection.environment.version);
                    // A return value is reported as never NULL, in both NULLABLE and IS_NULLABLE;
                    // parameters accept NULL.
                    const bool isReturn = direction == SQL_RETURN_VALUE;
                    answer->add({session.database(),
                                 "dbo",
                                 module->name.object,
                                 parameter,
                                 direction,
                                 cells.data,
                                 cells.facts.name,
                                 cells.size,
                                 cells.bytes,
                                 cells.digits,
                                 cells.radix,
                                 isReturn ? SQL_NO_NULLS : SQL_NULLABLE,
                                 {},
                                 {},
                                 cells.verbose,
                                 cells.part,
                                 cells.octets,
                                 position,
                                 isReturn ? "NO" : "YES"});
                }
                // Counts after the row and outside the filter: the return value has position 0,
                // the first parameter 1, and a filtered list keeps these numbers.
                ++position;
            };
            // A procedure returns an int status; a function has a type of its own.
            add("@RETURN_VALUE", SQL_RETURN_VALUE,
                module->kind == engine::Module::Kind::Function ? module->returns : DataType{Type::Int});
            // Names are reported with one leading @ whether or not the module stores it. An output
            // parameter also takes a value in, as T-SQL allows, and so counts as input and output.
            for (const engine::ModuleParameter& parameter : module->parameters)
                add(parameter.name.starts_with('@') ? parameter.name : "@" + parameter.name,
                    parameter.output ? SQL_PARAM_INPUT_OUTPUT : SQL_PARAM_INPUT, parameter.type);
        }
        s.show(std::move(answer));
        return SQLRETURN(SQL_SUCCESS);
    });
}

// Lists the data types, or those with one type code. It needs no session, only the ODBC version of
// the environment.
SQLRETURN typeInfo(SQLHANDLE handle, SQLSMALLINT wanted) {
    return guarded<Statement>(handle, [&](Statement& s) {
        auto answer =
            answerWith({"TYPE_NAME", "DATA_TYPE:", "COLUMN_SIZE#", "LITERAL_PREFIX", "LITERAL_SUFFIX",
                        "CREATE_PARAMS", "NULLABLE:", "CASE_SENSITIVE:", "SEARCHABLE:", "UNSIGNED_ATTRIBUTE:",
                        "FIXED_PREC_SCALE:", "AUTO_UNIQUE_VALUE:", "LOCAL_TYPE_NAME",
                        "MINIMUM_SCALE:", "MAXIMUM_SCALE:", "SQL_DATA_TYPE:", "SQL_DATETIME_SUB:", "NUM_PREC_RADIX#",
                        "INTERVAL_PRECISION:"});
        const SQLINTEGER version = s.connection.environment.version;
        // Walks the numbers of the enumeration, so it depends on the order in Type: a new type is
        // listed only if it stands between Bit and UniqueIdentifier.
        for (int i = static_cast<int>(Type::Bit); i <= static_cast<int>(Type::UniqueIdentifier); ++i) {
            // Starts without a length. The sizes set below are the largest the type allows, since
            // COLUMN_SIZE is to report the maximum.
            DataType type{static_cast<Type>(i)};
            const bool isSized = type.type == Type::Char || type.type == Type::VarChar || type.type == Type::Binary ||
                                 type.type == Type::VarBinary || type.type == Type::NChar ||
                                 type.type == Type::NVarChar;
            // The national types take two bytes for a character, so 4000 characters fill the same
            // 8000 bytes as the others.
            if (isSized)
                type.length = type.type == Type::NChar || type.type == Type::NVarChar ? 4000 : 8000;
            else if (type.isText() || type.type == Type::Image)
                type.length = DataType::Max;
            else if (type.type == Type::Timestamp)
                type.length = 8;
            else if (type.type == Type::Decimal)
                type.precision = 38;
            const TypeCells cells(type, version);
            // Compared with both codes, because for some types the one fitted to the version may
            // differ from the general one. A program may ask by either.
            if (wanted != SQL_ALL_TYPES && wanted != cells.data && wanted != cells.facts.sqlType) continue;
            const bool isMoney = type.type == Type::Money || type.type == Type::SmallMoney;
            // Sized types name "length" as what CREATE TABLE needs, decimal its precision and
            // scale. Types of maximum length are reported as searchable with LIKE only, and a
            // timestamp as not taking NULL.
            answer->add({cells.facts.name,
                         cells.data,
                         cells.size,
                         orNull(cells.facts.prefix),
                         orNull(cells.facts.suffix),
                         isSized                      ? Cell("length")
                         : type.type == Type::Decimal ? Cell("precision,scale")
                                                      : Cell(),
                         type.type == Type::Timestamp ? SQL_NO_NULLS : SQL_NULLABLE,
                         0,
                         type.length == DataType::Max ? SQL_PRED_CHAR : SQL_SEARCHABLE,
                         type.isNumber() ? Cell(int(isUnsigned(type))) : Cell(),
                         int(isMoney),
                         type.isNumber() ? Cell(0) : Cell(),
                         cells.facts.name,
                         cells.digits,
                         type.type == Type::Decimal ? Cell(38) : cells.digits,
                         cells.verbose,
                         cells.part,
                         cells.radix,
                         {}});
        }
        // By DATA_TYPE, the order ODBC asks for.
        answer->sortBy({1});
        s.show(std::move(answer));
        return SQLRETURN(SQL_SUCCESS);
    });
}

} // namespace

} // namespace driver

extern "C" {

// The one function here that passes on the catalogue and schema, because the special forms of
// tables need them. The pointer type picks the narrow or wide version of the template.
SQLRETURN SQL_API SQLTables(SQLHSTMT statement, SQLCHAR* catalog, SQLSMALLINT catalogLength, SQLCHAR* schema,
                            SQLSMALLINT schemaLength, SQLCHAR* table, SQLSMALLINT tableLength, SQLCHAR* types,
                            SQLSMALLINT typesLength) {
    return driver::tables(statement, catalog, catalogLength, schema, schemaLength, table, tableLength, types,
                          typesLength);
}
SQLRETURN SQL_API SQLTablesW(SQLHSTMT statement, SQLWCHAR* catalog, SQLSMALLINT catalogLength, SQLWCHAR* schema,
                             SQLSMALLINT schemaLength, SQLWCHAR* table, SQLSMALLINT tableLength, SQLWCHAR* types,
                             SQLSMALLINT typesLength) {
    return driver::tables(statement, catalog, catalogLength, schema, schemaLength, table, tableLength, types,
                          typesLength);
}

// The unnamed arguments are the catalogue and schema; what is given there doesn't narrow the
// answer.
SQLRETURN SQL_API SQLColumns(SQLHSTMT statement, SQLCHAR*, SQLSMALLINT, SQLCHAR*, SQLSMALLINT, SQLCHAR* table,
                             SQLSMALLINT tableLength, SQLCHAR* column, SQLSMALLINT columnLength) {
    return driver::columns(statement, table, tableLength, column, columnLength);
}
SQLRETURN SQL_API SQLColumnsW(SQLHSTMT statement, SQLWCHAR*, SQLSMALLINT, SQLWCHAR*, SQLSMALLINT, SQLWCHAR* table,
                              SQLSMALLINT tableLength, SQLWCHAR* column, SQLSMALLINT columnLength) {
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

// Of the six names only the two tables are used: primary is the table pointed to, foreign the one
// holding the key.
SQLRETURN SQL_API SQLForeignKeys(SQLHSTMT statement, SQLCHAR*, SQLSMALLINT, SQLCHAR*, SQLSMALLINT, SQLCHAR* primary,
                                 SQLSMALLINT primaryLength, SQLCHAR*, SQLSMALLINT, SQLCHAR*, SQLSMALLINT,
                                 SQLCHAR* foreign, SQLSMALLINT foreignLength) {
    return driver::foreignKeys(statement, primary, primaryLength, foreign, foreignLength);
}
SQLRETURN SQL_API SQLForeignKeysW(SQLHSTMT statement, SQLWCHAR*, SQLSMALLINT, SQLWCHAR*, SQLSMALLINT,
                                  SQLWCHAR* primary, SQLSMALLINT primaryLength, SQLWCHAR*, SQLSMALLINT, SQLWCHAR*,
                                  SQLSMALLINT, SQLWCHAR* foreign, SQLSMALLINT foreignLength) {
    return driver::foreignKeys(statement, primary, primaryLength, foreign, foreignLength);
}

// The last argument asks how exact CARDINALITY and PAGES should be. It is ignored, as both stay
// NULL.
SQLRETURN SQL_API SQLStatistics(SQLHSTMT statement, SQLCHAR*, SQLSMALLINT, SQLCHAR*, SQLSMALLINT, SQLCHAR* table,
                                SQLSMALLINT tableLength, SQLUSMALLINT unique, SQLUSMALLINT) {
    return driver::statistics(statement, table, tableLength, unique);
}
SQLRETURN SQL_API SQLStatisticsW(SQLHSTMT statement, SQLWCHAR*, SQLSMALLINT, SQLWCHAR*, SQLSMALLINT, SQLWCHAR* table,
                                 SQLSMALLINT tableLength, SQLUSMALLINT unique, SQLUSMALLINT) {
    return driver::statistics(statement, table, tableLength, unique);
}

// The wanted scope and the choice about nullable columns are ignored; only kind and the table
// count.
SQLRETURN SQL_API SQLSpecialColumns(SQLHSTMT statement, SQLUSMALLINT kind, SQLCHAR*, SQLSMALLINT, SQLCHAR*,
                                    SQLSMALLINT, SQLCHAR* table, SQLSMALLINT tableLength, SQLUSMALLINT,
                                    SQLUSMALLINT) {
    return driver::specialColumns(statement, kind, table, tableLength);
}
SQLRETURN SQL_API SQLSpecialColumnsW(SQLHSTMT statement, SQLUSMALLINT kind, SQLWCHAR*, SQLSMALLINT, SQLWCHAR*,
                                     SQLSMALLINT, SQLWCHAR* table, SQLSMALLINT tableLength, SQLUSMALLINT,
                                     SQLUSMALLINT) {
    return driver::specialColumns(statement, kind, table, tableLength);
}

SQLRETURN SQL_API SQLProcedures(SQLHSTMT statement, SQLCHAR*, SQLSMALLINT, SQLCHAR*, SQLSMALLINT, SQLCHAR* procedure,
                                SQLSMALLINT procedureLength) {
    return driver::procedures(statement, procedure, procedureLength);
}
SQLRETURN SQL_API SQLProceduresW(SQLHSTMT statement, SQLWCHAR*, SQLSMALLINT, SQLWCHAR*, SQLSMALLINT,
                                 SQLWCHAR* procedure, SQLSMALLINT procedureLength) {
    return driver::procedures(statement, procedure, procedureLength);
}

SQLRETURN SQL_API SQLProcedureColumns(SQLHSTMT statement, SQLCHAR*, SQLSMALLINT, SQLCHAR*, SQLSMALLINT,
                                      SQLCHAR* procedure, SQLSMALLINT procedureLength, SQLCHAR* column,
                                      SQLSMALLINT columnLength) {
    return driver::procedureColumns(statement, procedure, procedureLength, column, columnLength);
}
SQLRETURN SQL_API SQLProcedureColumnsW(SQLHSTMT statement, SQLWCHAR*, SQLSMALLINT, SQLWCHAR*, SQLSMALLINT,
                                       SQLWCHAR* procedure, SQLSMALLINT procedureLength, SQLWCHAR* column,
                                       SQLSMALLINT columnLength) {
    return driver::procedureColumns(statement, procedure, procedureLength, column, columnLength);
}

// A type code has no characters to convert, so both versions make the same call.
SQLRETURN SQL_API SQLGetTypeInfo(SQLHSTMT statement, SQLSMALLINT type) { return driver::typeInfo(statement, type); }
SQLRETURN SQL_API SQLGetTypeInfoW(SQLHSTMT statement, SQLSMALLINT type) { return driver::typeInfo(statement, type); }

} // extern "C"

/*
 * Tells the caller what the columns of a statement's result are, and keeps the statement's cursor
 * name. Counting, describing and single attributes all start from columnsOf, so they agree on the
 * same list whether the statement has run or is only prepared. Type details come from factsOf, and
 * the calls pick from them. Column numbers start at 1, as ODBC has it, and a number outside the
 * list fails with 07009. Text goes out through textTo or textToBytes, and a cut text is reported
 * as 01004.
 */
#include "driver/handles.h"
#include "driver/sql_types.h"
#include "driver/texts.h"

// What the columns of a result are.

namespace driver {

namespace {

// Finds the columns in three steps: those of the present result, if there is one; none for a
// statement that is not prepared or is a batch; otherwise those the session gives for the prepared
// text. The reference leads into the statement or to a static empty list, so it must not be kept
// past a change of the statement.
const std::vector<engine::Column>& columnsOf(Statement& s) {
    static const std::vector<engine::Column> none;
    if (s.columns) return *s.columns;
    if (!s.prepared || s.batch) return none;
    // The session is asked once, and later calls use what was kept. The flag is set after describe
    // returns, so a describe that throws is tried again next time. Whoever changes the text must
    // also clear the flag, or the old columns stay.
    if (!s.isDescribed) {
        s.described = s.connection.session->describe(s.text);
        s.isDescribed = true;
    }
    return s.described;
}

// Each out pointer may be null, and then that fact is left out. The numbers are written before the
// name, so they are there even when the name is cut.
template <class Character>
SQLRETURN describe(SQLHANDLE handle, SQLUSMALLINT number, Character* name, SQLSMALLINT room, SQLSMALLINT* length, SQLSMALLINT* type,
                   SQLULEN* size, SQLSMALLINT* digits, SQLSMALLINT* nullable) {
    return guarded<Statement>(handle, [&](Statement& s) {
        const auto& columns = columnsOf(s);
        // Also turns away column 0, which ODBC keeps for bookmarks, and any number when there is
        // no result. The check must come before the index below, where 0 - 1 would wrap round.
        if (number < 1 || number > columns.size()) return s.fail("07009", "Invalid descriptor index");
        const engine::Column& column = columns[number - 1u];
        const TypeFacts facts = factsOf(column.type);
        if (type) *type = facts.sqlType;
        if (size) *size = facts.size;
        if (digits) *digits = facts.digits;
        if (nullable) *nullable = column.nullable ? SQL_NULLABLE : SQL_NO_NULLS;
        // textTo is called first in any case, so that it gets the length pointer even when name is
        // null. A caller who passes no buffer asks only for the length and gets no warning of a
        // cut.
        if (!textTo(column.name, name, room, length) || !name) return SQLRETURN(SQL_SUCCESS);
        s.add("01004", "String data, right truncated");
        return SQLRETURN(SQL_SUCCESS_WITH_INFO);
    });
}

// The caller's buffer is a plain void pointer, so Character cannot be deduced and the exported
// functions name it. A field is either a number, sent through give into value, or a text, sent
// through tell into the buffer.
template <class Character>
SQLRETURN attribute(SQLHANDLE handle, SQLUSMALLINT number, SQLUSMALLINT field, void* text, SQLSMALLINT room, SQLSMALLINT* length,
                    SQLLEN* value) {
    return guarded<Statement>(handle, [&](Statement& s) {
        const auto& columns = columnsOf(s);
        const auto give = [&](SQLLEN fact) {
            if (value) *value = fact;
            return SQLRETURN(SQL_SUCCESS);
        };
        // The count belongs to the whole result, not to a column, so it is answered before the
        // number is checked. It works with column 0 and gives 0 when there is no result.
        if (field == SQL_DESC_COUNT || field == SQL_COLUMN_COUNT) return give(static_cast<SQLLEN>(columns.size()));
        if (number < 1 || number > columns.size()) return s.fail("07009", "Invalid descriptor index");
        const engine::Column& column = columns[number - 1u];
        const TypeFacts facts = factsOf(column.type);
        // ODBC counts room and length in bytes for this call, unlike in describe, where they are
        // characters; hence textToBytes.
        const auto tell = [&](std::string_view fact) {
            if (!textToBytes(fact, static_cast<Character*>(text), room, length) || !text) return SQLRETURN(SQL_SUCCESS);
            s.add("01004", "String data, right truncated");
            return SQLRETURN(SQL_SUCCESS_WITH_INFO);
        };
        switch (field) {
        case SQL_DESC_NAME:
        case SQL_COLUMN_NAME:
        case SQL_DESC_LABEL: return tell(column.name);
        case SQL_DESC_BASE_COLUMN_NAME: return tell(column.baseColumn);
        case SQL_DESC_BASE_TABLE_NAME:
        case SQL_DESC_TABLE_NAME: return tell(column.table);
        // A column without a table, such as a computed expression, has no schema or catalog to
        // name either.
        case SQL_DESC_SCHEMA_NAME: return tell(column.table.empty() ? "" : "dbo");
        // The chosen text is a temporary string, which lives until tell returns; tell must
        // therefore copy it out and not keep the view.
        case SQL_DESC_CATALOG_NAME: return tell(column.table.empty() ? "" : s.connection.session->database());
        case SQL_DESC_TYPE_NAME:
        case SQL_DESC_LOCAL_TYPE_NAME: return tell(facts.name);
        case SQL_DESC_LITERAL_PREFIX: return tell(facts.prefix);
        case SQL_DESC_LITERAL_SUFFIX: return tell(facts.suffix);
        case SQL_DESC_TYPE: return give(verboseType(facts.sqlType));
        // The concise type is fitted to the ODBC version the application asked for.
        case SQL_DESC_CONCISE_TYPE: return give(typeForVersion(facts.sqlType, s.connection.environment.version));
        case SQL_DESC_LENGTH:
        // These two fields share a case but not a meaning: the older SQL_COLUMN_LENGTH wants
        // bytes, the newer SQL_DESC_LENGTH wants the size.
        case SQL_COLUMN_LENGTH: return give(field == SQL_COLUMN_LENGTH ? facts.bytes : static_cast<SQLLEN>(facts.size));
        case SQL_DESC_OCTET_LENGTH: return give(facts.bytes);
        case SQL_DESC_PRECISION:
        case SQL_COLUMN_PRECISION: return give(static_cast<SQLLEN>(facts.size));
        case SQL_DESC_SCALE:
        case SQL_COLUMN_SCALE: return give(facts.digits);
        case SQL_DESC_DISPLAY_SIZE: return give(facts.displaySize);
        case SQL_DESC_NULLABLE:
        case SQL_COLUMN_NULLABLE: return give(column.nullable ? SQL_NULLABLE : SQL_NO_NULLS);
        case SQL_DESC_UNSIGNED: return give(isUnsigned(column.type));
        case SQL_DESC_FIXED_PREC_SCALE:
            return give(column.type.type == engine::Type::Money || column.type.type == engine::Type::SmallMoney);
        case SQL_DESC_AUTO_UNIQUE_VALUE: return give(column.identity);
        case SQL_DESC_CASE_SENSITIVE: return give(SQL_FALSE);
        // SQL_PRED_CHAR says that a column of the Max length can be searched with LIKE only; the
        // others allow all comparisons.
        case SQL_DESC_SEARCHABLE: return give(column.type.length == engine::DataType::Max ? SQL_PRED_CHAR : SQL_PRED_SEARCHABLE);
        case SQL_DESC_UPDATABLE:
            // The whole chain of ors is the condition. One of the three is enough for read-only:
            // an identity, a computed column or a column from no table. For the rest ODBC's
            // "unknown" is given, as the column alone does not settle it.
            return give(column.identity || column.computed || column.table.empty() ? SQL_ATTR_READONLY : SQL_ATTR_READWRITE_UNKNOWN);
        case SQL_DESC_NUM_PREC_RADIX: return give(column.type.isNumber() ? 10 : 0);
        case SQL_DESC_UNNAMED: return give(column.name.empty() ? SQL_UNNAMED : SQL_NAMED);
        default: return give(0); // other servers' own fields
        }
    });
}

template <class Character>
SQLRETURN cursorName(SQLHANDLE handle, Character* name, SQLSMALLINT room, SQLSMALLINT* length) {
    return guarded<Statement>(handle, [&](Statement& s) {
        // A name is made on the first request and then kept, so later calls give the same one. It
        // uses the last six decimal digits of the statement's address: 140000123456 gives
        // SQL_CUR123456. Leading zeros are dropped.
        if (s.cursorName.empty()) s.cursorName = "SQL_CUR" + std::to_string(reinterpret_cast<std::uintptr_t>(&s) % 1'000'000);
        return SQLRETURN(textTo(s.cursorName, name, room, length) ? SQL_SUCCESS_WITH_INFO : SQL_SUCCESS);
    });
}

// Replaces the name, a generated one included. Setting an empty name makes the next request
// generate one again.
template <class Character>
SQLRETURN setCursorName(SQLHANDLE handle, const Character* name, SQLSMALLINT length) {
    return guarded<Statement>(handle, [&](Statement& s) {
        s.cursorName = textFrom(name, length);
        return SQLRETURN(SQL_SUCCESS);
    });
}

} // namespace

} // namespace driver

extern "C" {

// Gives 0 for a statement without a result, which is how ODBC callers tell a query from other
// statements. On a prepared statement this may be the call that makes the session describe the
// text.
SQLRETURN SQL_API SQLNumResultCols(SQLHSTMT statement, SQLSMALLINT* count) {
    return driver::guarded<driver::Statement>(statement, [&](driver::Statement& s) {
        if (count) *count = static_cast<SQLSMALLINT>(driver::columnsOf(s).size());
        return SQLRETURN(SQL_SUCCESS);
    });
}

SQLRETURN SQL_API SQLDescribeCol(SQLHSTMT statement, SQLUSMALLINT column, SQLCHAR* name, SQLSMALLINT room, SQLSMALLINT* length,
                                 SQLSMALLINT* type, SQLULEN* size, SQLSMALLINT* digits, SQLSMALLINT* nullable) {
    return driver::describe(statement, column, name, room, length, type, size, digits, nullable);
}
SQLRETURN SQL_API SQLDescribeColW(SQLHSTMT statement, SQLUSMALLINT column, SQLWCHAR* name, SQLSMALLINT room, SQLSMALLINT* length,
                                  SQLSMALLINT* type, SQLULEN* size, SQLSMALLINT* digits, SQLSMALLINT* nullable) {
    return driver::describe(statement, column, name, room, length, type, size, digits, nullable);
}

// The character type is written out because the void pointer does not show it.
SQLRETURN SQL_API SQLColAttribute(SQLHSTMT statement, SQLUSMALLINT column, SQLUSMALLINT field, SQLPOINTER text, SQLSMALLINT room,
                                  SQLSMALLINT* length, SQLLEN* value) {
    return driver::attribute<SQLCHAR>(statement, column, field, text, room, length, value);
}
SQLRETURN SQL_API SQLColAttributeW(SQLHSTMT statement, SQLUSMALLINT column, SQLUSMALLINT field, SQLPOINTER text, SQLSMALLINT room,
                                   SQLSMALLINT* length, SQLLEN* value) {
    return driver::attribute<SQLWCHAR>(statement, column, field, text, room, length, value);
}

SQLRETURN SQL_API SQLGetCursorName(SQLHSTMT statement, SQLCHAR* name, SQLSMALLINT room, SQLSMALLINT* length) {
    return driver::cursorName(statement, name, room, length);
}
SQLRETURN SQL_API SQLGetCursorNameW(SQLHSTMT statement, SQLWCHAR* name, SQLSMALLINT room, SQLSMALLINT* length) {
    return driver::cursorName(statement, name, room, length);
}
SQLRETURN SQL_API SQLSetCursorName(SQLHSTMT statement, SQLCHAR* name, SQLSMALLINT length) {
    return driver::setCursorName(statement, name, length);
}
SQLRETURN SQL_API SQLSetCursorNameW(SQLHSTMT statement, SQLWCHAR* name, SQLSMALLINT length) {
    return driver::setCursorName(statement, name, length);
}

} // extern "C"

/*
 * Answers a program's questions about the driver, the server and the SQL it may send. A question
 * goes through info to factOf, which returns a string, a 16-bit number, a 32-bit number or
 * nothing; info then writes that answer in the form its type calls for. The type chosen in factOf
 * is therefore part of the answer, because it decides how many bytes reach the program's buffer.
 * Several answers describe what the fetch calls can do and have to change along with them. The
 * narrow and wide entry points share one template for each job.
 */
#include "driver/handles.h"
#include "driver/texts.h"

#include <variant>

// What the driver says of itself and its server.

namespace driver {

namespace {

// One list without spaces, joined from adjacent literals. A piece must end in a comma or in the
// middle of a word, as IDENTITY_ and INSERT do, or two words would run together.
constexpr const char* reservedWords = "ADD,ALTER,AS,BACKUP,BEGIN,BREAK,BROWSE,BULK,CHECKPOINT,CLUSTERED,COMPUTE,"
                                      "CONTAINS,CONTAINSTABLE,DATABASE,DBCC,DENY,DISK,DUMP,"
                                      "ERRLVL,EXIT,FILE,FILLFACTOR,FREETEXT,FREETEXTTABLE,FUNCTION,HOLDLOCK,IDENTITY_"
                                      "INSERT,IDENTITYCOL,IF,KILL,LINENO,LOAD,NOCHECK,"
                                      "NONCLUSTERED,OFF,OFFSETS,OVER,PERCENT,PLAN,PRINT,PROC,PROCEDURE,RAISERROR,"
                                      "READTEXT,RECONFIGURE,REPLICATION,RESTORE,RETURN,"
                                      "ROWCOUNT,ROWGUIDCOL,RULE,SAVE,SETUSER,SHUTDOWN,STATISTICS,TEXTSIZE,TOP,TRAN,"
                                      "TRIGGER,TRUNCATE,TSEQUAL,UPDATETEXT,USE,WAITFOR,"
                                      "WHILE,WRITETEXT";

using Fact = std::variant<std::monostate, std::string, SQLUSMALLINT, SQLUINTEGER>;

// The targets promised for each source type that factOf lists under SQL_CONVERT. Plain date, plain
// time and long binary aren't among them.
constexpr SQLUINTEGER textConversions = SQL_CVT_CHAR | SQL_CVT_VARCHAR | SQL_CVT_LONGVARCHAR | SQL_CVT_WCHAR | SQL_CVT_WVARCHAR |
                                        SQL_CVT_WLONGVARCHAR | SQL_CVT_INTEGER | SQL_CVT_SMALLINT | SQL_CVT_TINYINT | SQL_CVT_BIGINT |
                                        SQL_CVT_BIT | SQL_CVT_NUMERIC | SQL_CVT_DECIMAL | SQL_CVT_FLOAT | SQL_CVT_REAL | SQL_CVT_DOUBLE |
                                        SQL_CVT_TIMESTAMP | SQL_CVT_BINARY | SQL_CVT_VARBINARY | SQL_CVT_GUID;

// Reads the connection without changing it, so it can be asked before a session exists.
Fact factOf(const Connection& c, SQLUSMALLINT what) {
    // The casts pick the variant's alternative, and with it the width that info writes: 2 bytes
    // for small, 4 for bits. A new case must use the width that ODBC gives to that question.
    const auto small = [](int value) { return Fact(static_cast<SQLUSMALLINT>(value)); };
    const auto bits = [](unsigned long value) { return Fact(static_cast<SQLUINTEGER>(value)); };
    const auto text = [](std::string value) { return Fact(std::move(value)); };
    switch (what) {
    case SQL_DRIVER_NAME: return text("libcalvanesql.so");
    case SQL_DRIVER_VER: return text("17.00.0000");
    case SQL_DRIVER_ODBC_VER: return text("03.52");
    case SQL_ODBC_VER: return text("03.52.0000");
    case SQL_DATA_SOURCE_NAME: return text(c.source);
    // Until a server name is known, the host from the login stands in for it.
    case SQL_SERVER_NAME: return text(c.server.empty() ? c.login.host : c.server);
    // Without a session there is no current database, and the answer is an empty string.
    case SQL_DATABASE_NAME: return text(c.session ? c.session->database() : "");
    // Programs often choose their SQL dialect by this name and the version below, so a change here
    // can change the statements they send.
    case SQL_DBMS_NAME: return text("Microsoft SQL Server");
    case SQL_DBMS_VER: return text("10.50.1600");
    // A login without a user name is answered as dbo.
    case SQL_USER_NAME: return text(c.login.user.empty() ? "dbo" : c.login.user);
    // A single backslash once the literal is read; the quote character below is likewise one
    // character.
    case SQL_SEARCH_PATTERN_ESCAPE: return text("\\");
    case SQL_IDENTIFIER_QUOTE_CHAR: return text("\"");
    case SQL_CATALOG_NAME_SEPARATOR: return text(".");
    case SQL_CATALOG_TERM: return text("database");
    case SQL_SCHEMA_TERM: return text("owner");
    case SQL_TABLE_TERM: return text("table");
    case SQL_PROCEDURE_TERM: return text("stored procedure");
    case SQL_SPECIAL_CHARACTERS: return text("#$@");
    case SQL_KEYWORDS: return text(reservedWords);
    case SQL_COLLATION_SEQ: return text("SQLSERVER");
    case SQL_XOPEN_CLI_YEAR: return text("1995");
    // ODBC wants these yes-or-no answers as the strings Y and N, not as numbers.
    case SQL_ACCESSIBLE_TABLES:
    case SQL_ACCESSIBLE_PROCEDURES:
    case SQL_CATALOG_NAME:
    case SQL_COLUMN_ALIAS:
    case SQL_DESCRIBE_PARAMETER:
    case SQL_EXPRESSIONS_IN_ORDERBY:
    case SQL_LIKE_ESCAPE_CLAUSE:
    case SQL_MULT_RESULT_SETS:
    case SQL_MULTIPLE_ACTIVE_TXN:
    case SQL_OUTER_JOINS:
    case SQL_PROCEDURES:
    case SQL_INTEGRITY: return text("Y");
    case SQL_DATA_SOURCE_READ_ONLY:
    case SQL_MAX_ROW_SIZE_INCLUDES_LONG:
    case SQL_NEED_LONG_DATA_LEN:
    case SQL_ORDER_BY_COLUMNS_IN_SELECT:
    case SQL_ROW_UPDATES: return text("N");

    case SQL_ACTIVE_ENVIRONMENTS:
    case SQL_MAX_DRIVER_CONNECTIONS:
    case SQL_MAX_CONCURRENT_ACTIVITIES:
    case SQL_MAX_COLUMNS_IN_GROUP_BY:
    case SQL_MAX_COLUMNS_IN_INDEX:
    case SQL_MAX_COLUMNS_IN_ORDER_BY:
    case SQL_MAX_COLUMNS_IN_SELECT:
    case SQL_MAX_COLUMNS_IN_TABLE:
    case SQL_MAX_TABLES_IN_SELECT: return small(0); // no limit
    case SQL_MAX_CATALOG_NAME_LEN:
    case SQL_MAX_COLUMN_NAME_LEN:
    case SQL_MAX_CURSOR_NAME_LEN:
    case SQL_MAX_IDENTIFIER_LEN:
    case SQL_MAX_PROCEDURE_NAME_LEN:
    case SQL_MAX_SCHEMA_NAME_LEN:
    case SQL_MAX_TABLE_NAME_LEN:
    case SQL_MAX_USER_NAME_LEN: return small(128);
    // The database comes first in a qualified name, as in database.owner.table, with the separator
    // given above.
    case SQL_CATALOG_LOCATION: return small(SQL_CL_START);
    case SQL_CONCAT_NULL_BEHAVIOR: return small(SQL_CB_NULL);
    case SQL_CORRELATION_NAME: return small(SQL_CN_ANY);
    // Tells programs that the end of a transaction closes their cursors but leaves prepared
    // statements usable.
    case SQL_CURSOR_COMMIT_BEHAVIOR:
    case SQL_CURSOR_ROLLBACK_BEHAVIOR: return small(SQL_CB_CLOSE);
    case SQL_FILE_USAGE: return small(SQL_FILE_NOT_SUPPORTED);
    case SQL_GROUP_BY: return small(SQL_GB_GROUP_BY_CONTAINS_SELECT);
    // Mixed means that case is kept as written but doesn't tell two names apart, whether they are
    // quoted or not.
    case SQL_IDENTIFIER_CASE:
    case SQL_QUOTED_IDENTIFIER_CASE: return small(SQL_IC_MIXED);
    case SQL_NON_NULLABLE_COLUMNS: return small(SQL_NNC_NON_NULL);
    // NULL sorts as the lowest value: first in ascending order, last in descending.
    case SQL_NULL_COLLATION: return small(SQL_NC_LOW);
    case SQL_TXN_CAPABLE: return small(SQL_TC_ALL);
    // This and the next two are questions from ODBC 2, with 16-bit answers. The ODBC 3 ones that
    // follow are bit masks or levels of 32 bits.
    case SQL_ODBC_API_CONFORMANCE: return small(SQL_OAC_LEVEL2);
    case SQL_ODBC_SAG_CLI_CONFORMANCE: return small(SQL_OSCC_COMPLIANT);
    case SQL_ODBC_SQL_CONFORMANCE: return small(SQL_OSC_CORE);

    case SQL_ODBC_INTERFACE_CONFORMANCE: return bits(SQL_OIC_CORE);
    case SQL_SQL_CONFORMANCE: return bits(SQL_SC_SQL92_ENTRY);
    case SQL_STANDARD_CLI_CONFORMANCE: return bits(SQL_SCC_XOPEN_CLI_VERSION1 | SQL_SCC_ISO92_CLI);
    case SQL_ASYNC_MODE: return bits(SQL_AM_NONE);
    case SQL_BATCH_ROW_COUNT: return bits(SQL_BRC_EXPLICIT | SQL_BRC_PROCEDURES);
    case SQL_BATCH_SUPPORT: return bits(SQL_BS_SELECT_EXPLICIT | SQL_BS_ROW_COUNT_EXPLICIT | SQL_BS_SELECT_PROC | SQL_BS_ROW_COUNT_PROC);
    // For an array of parameters the program is promised one row count for the whole, and no
    // result sets.
    case SQL_PARAM_ARRAY_ROW_COUNTS: return bits(SQL_PARC_NO_BATCH);
    case SQL_PARAM_ARRAY_SELECTS: return bits(SQL_PAS_NO_SELECT);
    case SQL_CURSOR_SENSITIVITY: return bits(SQL_INSENSITIVE);
    // Matches scroll in fetch.cpp: without kept rows only SQL_FETCH_NEXT works, and a static
    // cursor scrolls in the kept ones.
    case SQL_SCROLL_OPTIONS: return bits(SQL_SO_FORWARD_ONLY | SQL_SO_STATIC);
    case SQL_FORWARD_ONLY_CURSOR_ATTRIBUTES1: return bits(SQL_CA1_NEXT);
    // In ODBC the absolute bit also covers first and last, and the relative bit covers prior, so
    // these bits span the orientations that scroll handles. The position bit stands for SQLSetPos.
    case SQL_STATIC_CURSOR_ATTRIBUTES1: return bits(SQL_CA1_NEXT | SQL_CA1_ABSOLUTE | SQL_CA1_RELATIVE | SQL_CA1_POS_POSITION);
    case SQL_FORWARD_ONLY_CURSOR_ATTRIBUTES2:
    case SQL_STATIC_CURSOR_ATTRIBUTES2: return bits(SQL_CA2_READ_ONLY_CONCURRENCY | SQL_CA2_CRC_EXACT);
    // The older way to ask the same; its six bits are the six cases in scroll.
    case SQL_FETCH_DIRECTION:
        return bits(SQL_FD_FETCH_NEXT | SQL_FD_FETCH_FIRST | SQL_FD_FETCH_LAST | SQL_FD_FETCH_PRIOR | SQL_FD_FETCH_ABSOLUTE |
                    SQL_FD_FETCH_RELATIVE);
    case SQL_SCROLL_CONCURRENCY: return bits(SQL_SCCO_READ_ONLY);
    // SQLSetPos refuses any operation but SQL_POSITION, so no other bit may be set.
    case SQL_POS_OPERATIONS: return bits(SQL_POS_POSITION);
    // SQLGetData checks neither the order of columns nor whether one is bound, which is what the
    // first three bits promise. The last is about rowsets of more than one row.
    case SQL_GETDATA_EXTENSIONS: return bits(SQL_GD_ANY_COLUMN | SQL_GD_ANY_ORDER | SQL_GD_BOUND | SQL_GD_BLOCK);
    // The same level that a new Connection starts with in its isolation field; the two have to
    // agree.
    case SQL_DEFAULT_TXN_ISOLATION: return bits(SQL_TXN_READ_COMMITTED);
    case SQL_TXN_ISOLATION_OPTION:
        return bits(SQL_TXN_READ_UNCOMMITTED | SQL_TXN_READ_COMMITTED | SQL_TXN_REPEATABLE_READ | SQL_TXN_SERIALIZABLE);
    case SQL_CATALOG_USAGE: return bits(SQL_CU_DML_STATEMENTS | SQL_CU_PROCEDURE_INVOCATION);
    case SQL_SCHEMA_USAGE: return bits(SQL_SU_DML_STATEMENTS | SQL_SU_PROCEDURE_INVOCATION);
    case SQL_SUBQUERIES: return bits(SQL_SQ_COMPARISON | SQL_SQ_EXISTS | SQL_SQ_IN | SQL_SQ_QUANTIFIED | SQL_SQ_CORRELATED_SUBQUERIES);
    case SQL_UNION: return bits(SQL_U_UNION | SQL_U_UNION_ALL);
    case SQL_OJ_CAPABILITIES:
        return bits(SQL_OJ_LEFT | SQL_OJ_RIGHT | SQL_OJ_FULL | SQL_OJ_NESTED | SQL_OJ_NOT_ORDERED | SQL_OJ_INNER |
                    SQL_OJ_ALL_COMPARISON_OPS);
    case SQL_AGGREGATE_FUNCTIONS: return bits(SQL_AF_ALL);
    // These masks name the functions that a program may write in ODBC's escape syntax, so a bit
    // set here is a promise that the call will work.
    case SQL_NUMERIC_FUNCTIONS:
        return bits(SQL_FN_NUM_ABS | SQL_FN_NUM_CEILING | SQL_FN_NUM_FLOOR | SQL_FN_NUM_ROUND | SQL_FN_NUM_POWER | SQL_FN_NUM_SQRT |
                    SQL_FN_NUM_SIGN);
    case SQL_STRING_FUNCTIONS:
        return bits(SQL_FN_STR_CONCAT | SQL_FN_STR_LEFT | SQL_FN_STR_RIGHT | SQL_FN_STR_LTRIM | SQL_FN_STR_RTRIM | SQL_FN_STR_LENGTH |
                    SQL_FN_STR_SUBSTRING | SQL_FN_STR_LCASE | SQL_FN_STR_UCASE | SQL_FN_STR_REPLACE);
    case SQL_TIMEDATE_FUNCTIONS: return bits(SQL_FN_TD_NOW | SQL_FN_TD_CURDATE | SQL_FN_TD_CURTIME | SQL_FN_TD_YEAR | SQL_FN_TD_MONTH);
    case SQL_SYSTEM_FUNCTIONS: return bits(SQL_FN_SYS_DBNAME | SQL_FN_SYS_USERNAME | SQL_FN_SYS_IFNULL);
    case SQL_CONVERT_FUNCTIONS: return bits(SQL_FN_CVT_CONVERT);
    // One answer for ten source types. A source type that isn't listed, such as SQL_CONVERT_FLOAT,
    // falls to the default and reads as 0, no conversion.
    case SQL_CONVERT_CHAR:
    case SQL_CONVERT_VARCHAR:
    case SQL_CONVERT_LONGVARCHAR:
    case SQL_CONVERT_WCHAR:
    case SQL_CONVERT_WVARCHAR:
    case SQL_CONVERT_WLONGVARCHAR:
    case SQL_CONVERT_INTEGER:
    case SQL_CONVERT_SMALLINT:
    case SQL_CONVERT_DECIMAL:
    case SQL_CONVERT_NUMERIC: return bits(textConversions);
    // Zero again stands for no stated limit, but these questions take 32 bits, unlike the 16-bit
    // limits above.
    case SQL_MAX_CHAR_LITERAL_LEN:
    case SQL_MAX_STATEMENT_LEN:
    case SQL_MAX_INDEX_SIZE:
    case SQL_MAX_ROW_SIZE:
    case SQL_MAX_BINARY_LITERAL_LEN: return bits(0);
    // Holds no value, which info turns into a 32-bit zero. An unknown question thus succeeds and
    // leaves no diagnostic.
    default: return {};
    }
}

// Character matters for text only; numbers are written alike for narrow and wide callers. The room
// isn't consulted for numbers, so the buffer must hold 2 or 4 bytes by the question asked.
template <class Character>
SQLRETURN info(SQLHANDLE handle, SQLUSMALLINT what, void* value, SQLSMALLINT room, SQLSMALLINT* length) {
    return guarded<Connection>(handle, [&](Connection& c) {
        const Fact fact = factOf(c, what);
        if (const auto* text = std::get_if<std::string>(&fact)) {
            // The conversion stands first so that it gets the length pointer even without a
            // buffer. Its verdict is then disregarded: a program that passes null only asks for
            // the size, and nothing of its own was cut.
            if (!textToBytes(*text, static_cast<Character*>(value), room, length) || !value) return SQLRETURN(SQL_SUCCESS);
            c.add("01004", "String data, right truncated");
            return SQLRETURN(SQL_SUCCESS_WITH_INFO);
        }
        // Of what isn't listed the driver has nothing: no bits, no limit.
        const auto put = [&](auto number) {
            // The number keeps its own type through auto, so sizeof gives 2 or 4 here and in the
            // length. Copying bytes makes no demand on the buffer's alignment.
            if (value) std::memcpy(value, &number, sizeof number);
            if (length) *length = sizeof number;
        };
        if (const auto* small = std::get_if<SQLUSMALLINT>(&fact))
            put(*small);
        else
            put(std::holds_alternative<SQLUINTEGER>(fact) ? std::get<SQLUINTEGER>(fact) : SQLUINTEGER(0));
        return SQLRETURN(SQL_SUCCESS);
    });
}

// The text comes back as it went in, apart from the round trip through the driver's own string.
// The connection takes no part beyond the handle check and the diagnostics that guarded keeps.
template <class Character>
SQLRETURN native(SQLHANDLE handle, const Character* in, SQLINTEGER inLength, Character* out, SQLINTEGER room, SQLINTEGER* length) {
    return guarded<Connection>(handle, [&](Connection&) {
        // A true result from textTo means that the text didn't fit, which is a warning and not an
        // error.
        return SQLRETURN(textTo(textFrom(in, inLength), out, room, length) ? SQL_SUCCESS_WITH_INFO : SQL_SUCCESS);
    });
}

} // namespace

} // namespace driver

extern "C" {

// The character type is spelled out because it can't be deduced from an untyped buffer; native
// deduces it from its pointers.
SQLRETURN SQL_API SQLGetInfo(SQLHDBC connection, SQLUSMALLINT what, SQLPOINTER value, SQLSMALLINT room, SQLSMALLINT* length) {
    return driver::info<SQLCHAR>(connection, what, value, room, length);
}
// ODBC counts the room in bytes here even for wide text, but in characters for SQLNativeSqlW.
SQLRETURN SQL_API SQLGetInfoW(SQLHDBC connection, SQLUSMALLINT what, SQLPOINTER value, SQLSMALLINT room, SQLSMALLINT* length) {
    return driver::info<SQLWCHAR>(connection, what, value, room, length);
}

SQLRETURN SQL_API SQLNativeSql(SQLHDBC connection, SQLCHAR* in, SQLINTEGER inLength, SQLCHAR* out, SQLINTEGER room, SQLINTEGER* length) {
    return driver::native(connection, in, inLength, out, room, length);
}
SQLRETURN SQL_API SQLNativeSqlW(SQLHDBC connection, SQLWCHAR* in, SQLINTEGER inLength, SQLWCHAR* out, SQLINTEGER room, SQLINTEGER* length) {
    return driver::native(connection, in, inLength, out, room, length);
}

} // extern "C"

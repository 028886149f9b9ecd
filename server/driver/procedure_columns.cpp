/*
 * Answers SQLProcedureColumns with a query on the server's own INFORMATION_SCHEMA views. The
 * narrow and the wide entry point both end in one template, which puts the procedure's name into
 * the query and runs it on the statement given. The rows then come back as those of an ordinary
 * query. The return value is made up in the second half of the union, with ordinal 0, so the sort
 * by column 13 puts it before the parameters.
 */
#include "handles.h"
#include "texts.h"

namespace driver {
namespace {

// The parameters of a procedure, its return value first, in the columns that ODBC asks for.
constexpr const char* parameters = R"(
SELECT SPECIFIC_CATALOG AS PROCEDURE_CAT, SPECIFIC_SCHEMA AS PROCEDURE_SCHEM, SPECIFIC_NAME AS PROCEDURE_NAME,
       PARAMETER_NAME AS COLUMN_NAME, CASE PARAMETER_MODE WHEN 'IN' THEN 1 ELSE 2 END AS COLUMN_TYPE,
       CASE DATA_TYPE WHEN 'int' THEN 4 WHEN 'smallint' THEN 5 WHEN 'tinyint' THEN -6 WHEN 'bigint' THEN -5
            WHEN 'bit' THEN -7 WHEN 'char' THEN 1 WHEN 'text' THEN -1 WHEN 'nchar' THEN -8 WHEN 'nvarchar' THEN -9
            WHEN 'ntext' THEN -10 WHEN 'uniqueidentifier' THEN -11 WHEN 'datetime' THEN 93
            WHEN 'smalldatetime' THEN 93 WHEN 'datetime2' THEN 93 WHEN 'date' THEN 91 WHEN 'numeric' THEN 2
            WHEN 'decimal' THEN 3 WHEN 'money' THEN 3 WHEN 'smallmoney' THEN 3 WHEN 'float' THEN 6 WHEN 'real' THEN 7
            WHEN 'binary' THEN -2 WHEN 'varbinary' THEN -3 WHEN 'image' THEN -4 ELSE 12 END AS DATA_TYPE,
       ISNULL(USER_DEFINED_TYPE_NAME, DATA_TYPE) AS TYPE_NAME,
       ISNULL(CHARACTER_MAXIMUM_LENGTH, NUMERIC_PRECISION) AS COLUMN_SIZE, CHARACTER_MAXIMUM_LENGTH AS BUFFER_LENGTH,
       NUMERIC_SCALE AS DECIMAL_DIGITS, 10 AS NUM_PREC_RADIX, 1 AS NULLABLE, ORDINAL_POSITION
FROM INFORMATION_SCHEMA.PARAMETERS WHERE SPECIFIC_NAME = '?'
UNION ALL
SELECT ROUTINE_CATALOG, ROUTINE_SCHEMA, ROUTINE_NAME, '@RETURN_VALUE', 5, 4, 'int', 10, 4, 0, 10, 0, 0
FROM INFORMATION_SCHEMA.ROUTINES WHERE ROUTINE_NAME = '?'
ORDER BY 13)";

// Character picks the overload of textFrom, so from there on both entry points work with UTF-8. A
// negative length means that the name runs to its terminator.
template <class Character>
SQLRETURN procedureColumns(SQLHSTMT handle, const Character* name, SQLSMALLINT length) {
    return guarded<Statement>(handle, [&](Statement& s) {
        std::string procedure;
        // Quotes are doubled because the name lands inside a quoted text: O'Neil becomes O''Neil.
        for (const char c : textFrom(name, length)) procedure.append(c == '\'' ? 2 : 1, c);
        std::string text = parameters;
        // The name is set between the quotes of each '?'. The search goes on behind the inserted
        // name and not at its start; otherwise a procedure named ? would be found and replaced for
        // ever.
        for (std::size_t at = 0; (at = text.find("'?'", at)) != std::string::npos; at += procedure.size())
            text.replace(at + 1, 1, procedure);
        s.prepared = false;
        return s.runWithParameters(text);
    });
}

} // namespace
} // namespace driver

SQLRETURN SQL_API SQLProcedureColumns(SQLHSTMT statement, SQLCHAR*, SQLSMALLINT, SQLCHAR*, SQLSMALLINT, SQLCHAR* name,
                                      SQLSMALLINT length, SQLCHAR*, SQLSMALLINT) {
    return driver::procedureColumns(statement, name, length);
}
SQLRETURN SQL_API SQLProcedureColumnsW(SQLHSTMT statement, SQLWCHAR*, SQLSMALLINT, SQLWCHAR*, SQLSMALLINT,
                                       SQLWCHAR* name, SQLSMALLINT length, SQLWCHAR*, SQLSMALLINT) {
    return driver::procedureColumns(statement, name, length);
}

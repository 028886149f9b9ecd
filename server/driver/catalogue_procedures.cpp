/*
 * Answers the ODBC calls that list procedures, their parameters and the data types. The exported
 * functions at the end pass their arguments on to templates that take narrow and wide text alike,
 * or to typeInfo, which needs no text. Inside guarded, each call starts an answer with answerWith,
 * adds rows whose cells must stand in the order of the column names, and hands the result to show.
 * Names are resolved against the session, while types come from a loop over the engine's
 * enumeration.
 */
#include "driver/catalogue_answer.h"
#include "engine/parser/tree.h"

// Which procedures, parameters and types there are.

namespace driver {

namespace {

using engine::DataType;
using engine::Type;

template <class Character>
SQLRETURN procedures(SQLHANDLE handle, const Character* name, SQLSMALLINT length) {
    return guarded<Statement>(handle, [&](Statement& s) {
        auto answer = answerWith({"PROCEDURE_CAT", "PROCEDURE_SCHEM", "PROCEDURE_NAME", "NUM_INPUT_PARAMS#", "NUM_OUTPUT_PARAMS#",
                                  "NUM_RESULT_SETS#", "REMARKS", "PROCEDURE_TYPE:"});
        // The kinds go into the query text as they stand, so they carry their own quotes.
        // objectsOf trims xtype, which lets kind be compared with a bare "P"; whatever else
        // arrives here is an "FN".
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
SQLRETURN procedureColumns(SQLHANDLE handle, const Character* name, SQLSMALLINT length, const Character* column, SQLSMALLINT columnLength) {
    return guarded<Statement>(handle, [&](Statement& s) {
        auto answer =
            answerWith({"PROCEDURE_CAT", "PROCEDURE_SCHEM", "PROCEDURE_NAME", "COLUMN_NAME", "COLUMN_TYPE:", "DATA_TYPE:", "TYPE_NAME",
                        "COLUMN_SIZE#", "BUFFER_LENGTH#", "DECIMAL_DIGITS:", "NUM_PREC_RADIX:", "NULLABLE:", "REMARKS", "COLUMN_DEF",
                        "SQL_DATA_TYPE:", "SQL_DATETIME_SUB:", "CHAR_OCTET_LENGTH#", "ORDINAL_POSITION#", "IS_NULLABLE"});
        engine::Session& session = *s.connection.session;
        const Wanted wanted = wantedFrom(s, name, length), wantedColumn = wantedFrom(s, column, columnLength);
        std::vector<std::string> names;
        // A name that is itself a module is taken directly, without the query, so "my_proc" can't
        // bring in "myXproc". Empty text skips this lookup and goes to objectsOf.
        if (const std::string plain = wanted.plain(); !plain.empty() && session.module(plain))
            names.push_back(plain);
        else
            for (const Object& object : objectsOf(s, "'P', 'FN'", wanted)) names.push_back(object.name);
        for (const std::string& procedure : names) {
            const auto module = session.module(procedure);
            // The direct lookup above doesn't look at the kind, so it is checked here; a module
            // that is neither procedure nor function adds no rows.
            if (!module || (module->kind != engine::Module::Kind::Procedure && module->kind != engine::Module::Kind::Function)) continue;
            int position = 0;
            // Captures position by reference, so each call goes on from the count the last one
            // left. The calls must follow the order of declaration, with the return value first,
            // at 0.
            const auto add = [&](const std::string& parameter, int direction, const DataType& type) {
                if (wantedColumn.has(parameter)) {
                    const TypeCells cells(type, s.connection.environment.version);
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
                // Parameters that the column pattern leaves out are counted too: of @a and @b,
                // asking for "@b" alone gives one row with position 2.
                ++position;
            };
            // Only a function has its declared type read from the module; a procedure's return
            // value is an int. This row has to pass the column pattern as well, under the name
            // "@RETURN_VALUE".
            add("@RETURN_VALUE", SQL_RETURN_VALUE, module->kind == engine::Module::Kind::Function ? module->returns : DataType{Type::Int});
            // The "@" is added before the pattern is tested, so a parameter stored as "id" is
            // matched and shown as "@id".
            for (const engine::ModuleParameter& parameter : module->parameters)
                add(parameter.name.starts_with('@') ? parameter.name : "@" + parameter.name,
                    parameter.output ? SQL_PARAM_INPUT_OUTPUT : SQL_PARAM_INPUT, parameter.type);
        }
        s.show(std::move(answer));
        return SQLRETURN(SQL_SUCCESS);
    });
}

SQLRETURN typeInfo(SQLHANDLE handle, SQLSMALLINT wanted) {
    return guarded<Statement>(handle, [&](Statement& s) {
        auto answer = answerWith(
            {"TYPE_NAME", "DATA_TYPE:", "COLUMN_SIZE#", "LITERAL_PREFIX", "LITERAL_SUFFIX", "CREATE_PARAMS", "NULLABLE:", "CASE_SENSITIVE:",
             "SEARCHABLE:", "UNSIGNED_ATTRIBUTE:", "FIXED_PREC_SCALE:", "AUTO_UNIQUE_VALUE:", "LOCAL_TYPE_NAME",
             "MINIMUM_SCALE:", "MAXIMUM_SCALE:", "SQL_DATA_TYPE:", "SQL_DATETIME_SUB:", "NUM_PREC_RADIX#", "INTERVAL_PRECISION:"});
        const SQLINTEGER version = s.connection.environment.version;
        // Numbers are cast back to Type, so the enumerators from Bit to UniqueIdentifier must
        // follow each other without gaps. A type placed outside these two gets no row.
        for (int i = static_cast<int>(Type::Bit); i <= static_cast<int>(Type::UniqueIdentifier); ++i) {
            DataType type{static_cast<Type>(i)};
            // The two trade turns, so both still get one row; from here on type.type counts, not
            // i.
            if (type.type == Type::SmallDateTime) // programs take the first type that fits
                type.type = Type::DateTime;
            else if (type.type == Type::DateTime)
                type.type = Type::SmallDateTime;
            const bool isSized = type.type == Type::Char || type.type == Type::VarChar || type.type == Type::Binary ||
                                 type.type == Type::VarBinary || type.type == Type::NChar || type.type == Type::NVarChar;
            // Describes each type at its largest, before TypeCells reads it. Sized types are
            // tested first, so one that is also text keeps its limit instead of Max: 4000 two-byte
            // characters or 8000 single bytes, 8000 bytes either way.
            if (isSized)
                type.length = type.type == Type::NChar || type.type == Type::NVarChar ? 4000 : 8000;
            else if (type.isText() || type.type == Type::Image)
                type.length = DataType::Max;
            else if (type.type == Type::Timestamp)
                type.length = 8;
            else if (type.type == Type::Decimal)
                type.precision = 38;
            const TypeCells cells(type, version);
            // A type can be asked for by the code for the program's version or by its own sqlType;
            // the row shows cells.data in both cases. A code that fits nothing gives an answer
            // without rows, and still success.
            if (wanted != SQL_ALL_TYPES && wanted != cells.data && wanted != cells.facts.sqlType) continue;
            const bool isMoney = type.type == Type::Money || type.type == Type::SmallMoney;
            // The length set above also decides how a type can be searched: Max means
            // SQL_PRED_CHAR, which is LIKE only. Cells that apply to numbers alone stay null for
            // other types.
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
        // Rows arrive in the order of the enumeration, so sorting waits for the whole loop and
        // comes before show.
        answer->sortBy({1});
        s.show(std::move(answer));
        return SQLRETURN(SQL_SUCCESS);
    });
}

} // namespace

} // namespace driver

extern "C" {

// The catalogue and schema arguments are unnamed and don't affect the answer. The character type
// of procedure picks the template instance, here and in the wide form.
SQLRETURN SQL_API SQLProcedures(SQLHSTMT statement, SQLCHAR*, SQLSMALLINT, SQLCHAR*, SQLSMALLINT, SQLCHAR* procedure,
                                SQLSMALLINT procedureLength) {
    return driver::procedures(statement, procedure, procedureLength);
}
SQLRETURN SQL_API SQLProceduresW(SQLHSTMT statement, SQLWCHAR*, SQLSMALLINT, SQLWCHAR*, SQLSMALLINT, SQLWCHAR* procedure,
                                 SQLSMALLINT procedureLength) {
    return driver::procedures(statement, procedure, procedureLength);
}

SQLRETURN SQL_API SQLProcedureColumns(SQLHSTMT statement, SQLCHAR*, SQLSMALLINT, SQLCHAR*, SQLSMALLINT, SQLCHAR* procedure,
                                      SQLSMALLINT procedureLength, SQLCHAR* column, SQLSMALLINT columnLength) {
    return driver::procedureColumns(statement, procedure, procedureLength, column, columnLength);
}
SQLRETURN SQL_API SQLProcedureColumnsW(SQLHSTMT statement, SQLWCHAR*, SQLSMALLINT, SQLWCHAR*, SQLSMALLINT, SQLWCHAR* procedure,
                                       SQLSMALLINT procedureLength, SQLWCHAR* column, SQLSMALLINT columnLength) {
    return driver::procedureColumns(statement, procedure, procedureLength, column, columnLength);
}

SQLRETURN SQL_API SQLGetTypeInfo(SQLHSTMT statement, SQLSMALLINT type) { return driver::typeInfo(statement, type); }
// With no text among the arguments, both forms can share one plain function.
SQLRETURN SQL_API SQLGetTypeInfoW(SQLHSTMT statement, SQLSMALLINT type) { return driver::typeInfo(statement, type); }

} // extern "C"

/*
 * Turns the function calls of a parsed expression into SQLite text together with the type of the
 * result. Control enters at call, which sends functions with a schema to userFunction, those with
 * OVER to window, aggregates to aggregate, and isnull, coalesce, nullif and iif to methods of
 * their own; the rest become calls of a function of the same name. Arguments are translated before
 * the call around them is written, since their types decide conversions and result. The scope's
 * aggregateDepth is shared state that catches aggregates inside aggregates.
 */
#include "engine/conversions.h"
#include "engine/errors.h"
#include "engine/functions.h"
#include "engine/translator_core.h"
#include "engine/type_rules.h"

#include <unordered_map>
#include <unordered_set>

namespace engine {

using Kind = Expression::Kind;
using Piece = Translator::Piece;

bool isAggregate(const std::string& name) {
    static const std::unordered_set<std::string> names{"count", "count_big", "sum",    "avg", "min",
                                                       "max",   "stdev",     "stdevp", "var", "varp"};
    return names.contains(name);
}

// An aggregate with OVER or a schema doesn't count itself, but its arguments are searched: sum(x)
// OVER () gives false and sum(sum(x)) OVER () gives true. PARTITION BY and ORDER BY parts aren't
// looked into.
bool hasAggregate(const Expression& expression) {
    if (expression.kind == Kind::Call && !expression.over && expression.qualifier.schema.empty() &&
        isAggregate(expression.name))
        return true;
    for (const ExpressionPtr& argument : expression.arguments)
        if (argument && hasAggregate(*argument)) return true;
    return false;
}

// The second place where call looks, after functionType. The lookup is exact: names with @@ are in
// upper case, the others in lower case. An unknown name gives nothing, which call reports as error
// 195.
std::optional<DataType> engineFunctionType(const std::string& name) {
    static const DataType text{Type::NVarChar, 128}, number{Type::Int};
    static const std::unordered_map<std::string, DataType> types{
        {"@@SPID", {Type::SmallInt}},
        {"@@IDENTITY", {Type::Decimal, 0, 38, 0}},
        {"@@TRANCOUNT", number},
        {"@@ERROR", number},
        {"@@ROWCOUNT", number},
        {"@@FETCH_STATUS", number},
        {"@@CURSOR_ROWS", number},
        {"@@NESTLEVEL", number},
        {"@@PROCID", number},
        {"@@SERVERNAME", text},
        {"@@SERVICENAME", text},
        {"@@REMSERVER", text},
        {"@@VERSION", {Type::NVarChar, 300}},
        {"@@MICROSOFTVERSION", number},
        {"@@LANGUAGE", text},
        {"@@LANGID", {Type::SmallInt}},
        {"@@DATEFIRST", {Type::TinyInt}},
        {"@@DBTS", {Type::VarBinary, 8}},
        {"@@TEXTSIZE", number},
        {"@@OPTIONS", number},
        {"@@LOCK_TIMEOUT", number},
        {"@@MAX_CONNECTIONS", number},
        {"@@MAX_PRECISION", {Type::TinyInt}},
        {"@@CONNECTIONS", number},
        {"@@CPU_BUSY", number},
        {"@@IDLE", number},
        {"@@IO_BUSY", number},
        {"@@PACK_SENT", number},
        {"@@PACK_RECEIVED", number},
        {"@@PACKET_ERRORS", number},
        {"@@TIMETICKS", number},
        {"@@TOTAL_ERRORS", number},
        {"@@TOTAL_READ", number},
        {"@@TOTAL_WRITE", number},
        {"object_id", number},
        {"object_name", text},
        {"col_length", {Type::SmallInt}},
        {"col_name", text},
        {"columnproperty", number},
        {"objectproperty", number},
        {"databasepropertyex", text},
        {"serverproperty", text},
        {"ident_current", {Type::Decimal, 0, 38, 0}},
        {"is_srvrolemember", number},
        {"has_perms_by_name", number},
        {"is_member", number},
        {"suser_id", number},
        {"user_id", number},
        {"error_number", number},
        {"error_severity", number},
        {"error_state", number},
        {"error_line", number},
        {"error_message", {Type::NVarChar, 4000}},
        {"error_procedure", text},
        {"xact_state", {Type::SmallInt}},
        {"rowcount_big", {Type::BigInt}},
    };
    const auto it = types.find(name);
    return it == types.end() ? std::nullopt : std::optional(it->second);
}

Piece Translator::aggregate(const Expression& expression) {
    const std::string& name = expression.name;
    if (!scope || scope->sources.empty()) {
        if (!scope) throw failure(157, "An aggregate may not appear in the set list of an UPDATE statement.");
    }
    if (expression.arguments.size() != 1) throw failure(174, "The " + name + " function requires 1 argument(s).");
    Scope* const own = scope;
    // The depth is above 0 while the argument of an outer aggregate is being translated, so
    // sum(max(x)) fails at the inner max.
    if (own->aggregateDepth > 0 && !expression.over)
        throw failure(130, "Cannot perform an aggregate function on an expression containing an aggregate or a "
                           "subquery.");
    // Raises the depth while the argument is translated and lowers it again on a throw as well. An
    // aggregate with OVER doesn't raise it, so sum(sum(x)) OVER () is accepted.
    struct Inside {
        Scope* scope;
        explicit Inside(Scope* s, bool counts) : scope(counts ? s : nullptr) {
            if (scope) ++scope->aggregateDepth;
        }
        ~Inside() {
            if (scope) --scope->aggregateDepth;
        }
    } inside(own, !expression.over);
    Piece result;
    if (expression.arguments[0]->kind == Kind::Star) {
        if (name != "count" && name != "count_big") throw failure(102, "Incorrect syntax near '*'.");
        result.sql = "count(*)";
        result.type.type = name == "count" ? Type::Int : Type::BigInt;
        result.nullable = false;
        return result;
    }
    Piece argument = value(*expression.arguments[0]);
    const std::string inner = (expression.distinct ? "DISTINCT " : "") + collated(argument);
    if (name == "count" || name == "count_big") {
        result.sql = "count(" + inner + ")";
        result.type.type = name == "count" ? Type::Int : Type::BigInt;
        result.nullable = false;
        return result;
    }
    if (name == "min" || name == "max") {
        if (argument.type.isLong() || argument.type.type == Type::Bit)
            throw failure(8117, "Operand data type " + typeName(argument.type.type) + " is invalid for " + name +
                                    " operator.");
        result.sql = name + "(" + inner + ")";
        result.type = argument.type;
        return result;
    }
    if (!argument.type.isNumber() || argument.type.type == Type::Bit)
        throw failure(8117,
                      "Operand data type " + typeName(argument.type.type) + " is invalid for " + name + " operator.");
    // Widens the type to hold a total: tinyint becomes int, smallmoney money, real float, and
    // decimal(10, 2) becomes decimal(38, 2), or decimal(38, 6) for avg.
    result.type = argument.type;
    result.type.userType.clear();
    if (result.type.isInteger() && result.type.type != Type::BigInt) result.type.type = Type::Int;
    if (result.type.type == Type::SmallMoney) result.type.type = Type::Money;
    if (result.type.type == Type::Decimal) {
        result.type.precision = 38;
        if (name == "avg") result.type.scale = std::max(result.type.scale, 6);
    }
    if (result.type.type == Type::Real) result.type.type = Type::Float;
    if (name == "sum") {
        result.sql = "sum(" + inner + ")";
        // Under OVER the call stays bare, because window appends its clause directly to this text.
        if (result.type.isInteger() && !expression.over) result.sql = whole(result);
    } else if (name == "avg") {
        // Dividing two integers drops the fraction in SQLite: 1, 2 and 2 give 5 / 3 = 1, where avg
        // would give 1.67. With no values sum is NULL, and so is the result.
        result.sql = result.type.isInteger() ? "(sum(" + inner + ") / count(" + inner + "))" : "avg(" + inner + ")";
    } else {
        result.type = {Type::Float};
        result.sql = name + "(" + inner + ")";
    }
    return result;
}

// Builds the function first, then the OVER clause, then what has to wrap both. CAST and rounding
// can't come earlier, because OVER must directly follow the closing bracket of the function
// itself.
Piece Translator::window(const Expression& expression) {
    static const std::unordered_set<std::string> ranking{"row_number", "rank", "dense_rank", "ntile"};
    Piece result;
    if (ranking.contains(expression.name)) {
        result.type.type = Type::BigInt;
        result.sql = expression.name + "(";
        for (const ExpressionPtr& argument : expression.arguments) result.sql += value(*argument).sql;
        result.sql += ")";
    } else if (isAggregate(expression.name)) {
        if (expression.distinct) throw failure(10759, "Use of DISTINCT is not allowed with the OVER clause.");
        result = aggregate(expression);
        // The quotient that aggregate writes for an integer avg isn't a single function call and
        // can't take OVER. SQLite's avg replaces it here, and the CAST below cuts the fraction: 1,
        // 2 and 2 give 1.67, then 1.
        if (expression.name == "avg" && result.type.isInteger()) {
            result.sql = "avg(" + value(*expression.arguments[0]).sql + ")";
        }
    } else {
        throw failure(195, "'" + expression.name + "' is not a recognized built-in function name.");
    }
    std::string over;
    for (const ExpressionPtr& part : expression.partition)
        over += (over.empty() ? "PARTITION BY " : ", ") + collated(value(*part));
    // A separate flag is needed because a partition may already have filled the text: the first
    // key then takes " ORDER BY ", later ones a comma. Without either part the clause is OVER ().
    bool first = true;
    for (const auto& [by, descending] : expression.order) {
        over += (first ? (over.empty() ? "ORDER BY " : " ORDER BY ") : ", ") + collated(value(*by)) +
                (descending ? " DESC" : "");
        first = false;
    }
    result.sql += " OVER (" + over + ")";
    if (expression.name == "avg" && result.type.isInteger()) result.sql = "CAST(" + result.sql + " AS INTEGER)";
    if (result.type.type == Type::Money || result.type.type == Type::Decimal)
        result.sql = "round_money(" + result.sql + ", " +
                     std::to_string(result.type.type == Type::Money ? 4 : result.type.scale) + ")";
    return result;
}

// Writes a call of call_function with the lower-case name as its first argument and the converted
// values after it. The number of arguments has to match the parameters exactly; a parameter's
// default is used where DEFAULT is written, not where an argument is left out.
Piece Translator::userFunction(const Expression& expression, const Module& module) {
    if (expression.arguments.size() > module.parameters.size())
        throw failure(8144, "Procedure or function dbo." + module.name.object + " has too many arguments specified.");
    if (expression.arguments.size() < module.parameters.size())
        throw failure(313, "An insufficient number of arguments were supplied for the procedure or function dbo." +
                               module.name.object + ".");
    Piece result;
    result.sql = "call_function(" + quotedText(lower(module.name.object));
    for (std::size_t i = 0; i < expression.arguments.size(); ++i) {
        const Expression& given = *expression.arguments[i];
        const ModuleParameter& parameter = module.parameters[i];
        if (given.kind == Kind::Default)
            result.sql += ", " + converted(constant(parameter.defaultValue, parameter.type), parameter.type).sql;
        else
            result.sql += ", " + converted(value(given), parameter.type).sql;
    }
    result.sql += ")";
    result.type = module.returns;
    return result;
}

// ISNULL takes the type of its first value, COALESCE the common one.
Piece Translator::firstGiven(const Expression& expression) {
    if (expression.arguments.size() < 2 || (expression.name == "isnull" && expression.arguments.size() > 2))
        throw failure(174, "The " + expression.name + " function requires 2 argument(s).");
    std::vector<Piece> pieces;
    for (const ExpressionPtr& argument : expression.arguments) pieces.push_back(value(*argument));
    DataType type = pieces[0].type;
    // An isnull of varchar(5) and varchar(20) stays varchar(5), and the second value is converted
    // to that. If the first type is unknown, isnull falls back on the common type too.
    if (expression.name == "coalesce" || type.type == Type::Unknown)
        for (const Piece& piece : pieces) type = commonType(type, piece.type);
    Piece result;
    result.type = type;
    result.sql = "coalesce(";
    for (std::size_t i = 0; i < pieces.size(); ++i) {
        // One argument that can't be null is enough to make the result not nullable.
        result.nullable = result.nullable && pieces[i].nullable;
        result.sql += (i ? ", " : "") + converted(std::move(pieces[i]), type).sql;
    }
    result.sql += ")";
    return result;
}

Piece Translator::nullIf(const Expression& expression) {
    if (expression.arguments.size() != 2) throw failure(174, "The nullif function requires 2 argument(s).");
    Piece result = value(*expression.arguments[0]);
    const Piece other = value(*expression.arguments[1]);
    checkComparable(result, other, "equal to");
    // SQLite's own nullif serves only alike, non-binary types where the first argument has no
    // binding. Otherwise compare builds the test, and the first argument is needed a second time
    // as the result.
    if (result.binding < 0 && isAlike(result.type, other.type) && !result.type.isBinary())
        result.sql = "nullif(" + collated(result) + ", " + other.sql + ")";
    else
        result.sql = "CASE WHEN " + compare(Kind::Equal, result, other) + " THEN NULL ELSE " +
                     again(*expression.arguments[0], result).sql + " END";
    // The result is a computed expression, so what marked the first argument as a binding or a
    // column no longer holds, and equal values make it NULL even if that argument never is.
    result.binding = -1;
    result.column = false;
    result.nullable = true;
    return result;
}

Piece Translator::choice(const Expression& expression) {
    if (expression.arguments.size() != 3) throw failure(174, "The iif function requires 3 argument(s).");
    Piece yes = value(*expression.arguments[1]);
    Piece no = value(*expression.arguments[2]);
    Piece result;
    result.type = commonType(yes.type, no.type);
    result.sql = "CASE WHEN " + condition(*expression.arguments[0]) + " THEN " +
                 converted(std::move(yes), result.type).sql + " ELSE " + converted(std::move(no), result.type).sql +
                 " END";
    return result;
}

Piece Translator::call(const Expression& expression) {
    if (!expression.qualifier.schema.empty()) {
        // A schema always means a user's function here, so dbo.sum isn't taken for the aggregate.
        const std::shared_ptr<const Module> module = m_catalogue.module(expression.name);
        if (!module || module->kind != Module::Kind::Function)
            throw failure(4121, "Cannot find either column \"" + expression.qualifier.schema +
                                    "\" or the user-defined function or aggregate \"" + expression.qualifier.schema +
                                    "." + expression.name + "\", or the name is ambiguous.");
        out->used.push_back({{{}, {}, expression.name}, nullptr, module});
        return userFunction(expression, *module);
    }
    const std::string name = expression.name == "user" ? "current_user" : expression.name;
    if (expression.over) return window(expression);
    if (isAggregate(name)) {
        Piece result = aggregate(expression);
        // Done here and not in aggregate, since window needs the bare call and rounds for itself.
        // The places are 4 for money and the scale for decimal, so avg of decimal(10, 2) asks for
        // 6.
        if (result.type.type == Type::Money || result.type.type == Type::Decimal)
            if (name == "sum" || name == "avg")
                result.sql = (name == "avg" ? "cut_money(" : "round_money(") + result.sql + ", " +
                             std::to_string(result.type.type == Type::Money ? 4 : result.type.scale) + ")";
        return result;
    }
    // These four choose their own conversions, so they leave before the general path translates
    // and checks the arguments.
    if (name == "isnull" || name == "coalesce") return firstGiven(expression);
    if (name == "nullif") return nullIf(expression);
    if (name == "iif") return choice(expression);
    std::vector<Piece> pieces;
    std::vector<DataType> types;
    for (const ExpressionPtr& argument : expression.arguments) {
        pieces.push_back(value(*argument));
        types.push_back(pieces.back().type);
        static const std::unordered_set<std::string> searches{"substring", "datalength", "patindex",
                                                              "charindex", "locate",     "concat"};
        // Long types pass only for the functions in searches. types already holds this argument,
        // so its size is the argument's number counted from 1.
        if (types.back().isLong() && !searches.contains(name))
            throw failure(8116, "Argument data type " + typeName(types.back().type) + " is invalid for argument " +
                                    std::to_string(types.size()) + " of " + name + " function.");
    }
    if (name == "datalength" && pieces.size() == 1 && !types[0].isText() && !types[0].isBinary() &&
        types[0].type != Type::Unknown) {
        // The size follows from the type alone, so the value is only tested for NULL: an int gives
        // 4 or NULL. A type that passes the test above needs an entry here, as at throws for a
        // missing one.
        static const std::unordered_map<Type, int> sizes{
            {Type::Bit, 1},    {Type::TinyInt, 1}, {Type::SmallInt, 2},         {Type::Int, 4},
            {Type::BigInt, 8}, {Type::Decimal, 9}, {Type::SmallMoney, 4},       {Type::Money, 8},
            {Type::Real, 4},   {Type::Float, 8},   {Type::SmallDateTime, 4},    {Type::DateTime, 8},
            {Type::Date, 3},   {Type::Time, 5},    {Type::UniqueIdentifier, 16}};
        Piece result;
        result.type = {Type::Int};
        result.sql =
            "CASE WHEN " + pieces[0].sql + " IS NOT NULL THEN " + std::to_string(sizes.at(types[0].type)) + " END";
        return result;
    }
    // These types count two bytes a character, so the function's answer is doubled, 3 becoming 6.
    // Other text and binary values go on to the general call.
    if (name == "datalength" && pieces.size() == 1 &&
        (types[0].type == Type::NVarChar || types[0].type == Type::NChar || types[0].type == Type::NText)) {
        Piece result;
        result.type = {Type::Int};
        result.sql = "(2 * datalength(" + pieces[0].sql + "))";
        return result;
    }
    std::optional<DataType> type = functionType(name, types);
    if (!type) type = engineFunctionType(name);
    if (!type) throw failure(195, "'" + name + "' is not a recognized built-in function name.");
    // Bit i is set when argument i, counted from 0, is a date: 4 is binary 100 and marks the third
    // argument of dateadd, 6 is 110 and marks the last two of datediff.
    static const std::unordered_map<std::string, unsigned> dates{{"dateadd", 4},  {"datediff", 6}, {"datepart", 2},
                                                                 {"datename", 2}, {"day", 1},      {"month", 1},
                                                                 {"year", 1},     {"eomonth", 1}};
    const auto dated = dates.find(name);
    Piece result;
    result.type = *type;
    // The quotes let SQLite read a name such as @@SPID as a function and not as a bound parameter.
    result.sql = "\"" + name + "\"(";
    for (std::size_t i = 0; i < pieces.size(); ++i) {
        Piece& piece = pieces[i];
        // A date position goes before a text position, and values that already fit stay as they
        // are. An int given to year becomes a datetime; a number where text is read becomes
        // varchar(40).
        if (dated != dates.end() && (dated->second >> i & 1) && !piece.type.isDate())
            piece = converted(std::move(piece), {Type::DateTime});
        else if (readsText(name, static_cast<int>(i)) && !piece.type.isText() && !piece.type.isBinary())
            piece = converted(std::move(piece), {Type::VarChar, 40});
        result.sql += (i ? ", " : "") + piece.sql;
    }
    result.sql += ")";
    return result;
}

} // namespace engine

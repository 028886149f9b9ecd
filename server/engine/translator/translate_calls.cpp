/*
 * Translates function calls of T-SQL into SQL for SQLite, each as a Piece that carries the text
 * and its type. Translator::call is the entry: it sends calls with a schema to userFunction, those
 * with OVER to window, plain aggregates to aggregate, and ISNULL, NULLIF, IIF and their like to
 * methods of their own; the rest pass through a general path that checks and converts the
 * arguments. An aggregate may belong to an outer query, which scopeOf finds out, and the
 * aggregateDepth of that scope is what reveals nested aggregates. Refused calls are thrown with
 * their error number.
 */
#include "engine/at_end.h"
#include "engine/errors.h"
#include "engine/functions/functions.h"
#include "engine/translator/translator_core.h"
#include "engine/values/conversions.h"
#include "engine/values/moment.h"
#include "engine/values/type_rules.h"

#include <algorithm>
#include <unordered_map>
#include <unordered_set>

namespace engine {

using Kind = Expression::Kind;
using Piece = Translator::Piece;

// The names are compared as they are, so the caller has to pass them in lower case.
bool isAggregate(const std::string& name) {
    static const std::unordered_set<std::string> names{"count", "count_big", "sum", "avg",  "min",       "max",
                                                       "stdev", "stdevp",    "var", "varp", "string_agg"};
    return names.contains(name);
}

namespace {

// Whether it holds for the expression or a part of it; what a query in it says is that query's own.
template <class Holds>
bool anyPart(const Expression& expression, const Holds& holds) {
    // Looks at the expression itself, then into its arguments, PARTITION BY and ORDER BY, and
    // stops at the first hit. Empty parts are passed over.
    if (holds(expression)) return true;
    const auto has = [&](const auto& part) { return part && anyPart(*part, holds); };
    return std::ranges::any_of(expression.arguments, has) || std::ranges::any_of(expression.partition, has) ||
           std::ranges::any_of(expression.order, [&](const auto& by) { return has(by.first); });
}

// A column without a qualifier matches in whichever source has its name; with one, the alias must
// fit as well.
bool isIn(const Expression& column, const Translator::Scope& scope) {
    return std::ranges::any_of(scope.sources, [&](const Translator::SourceInfo& source) {
        return (column.qualifier.object.empty() || equalsNoCase(source.alias, column.qualifier.object)) &&
               std::ranges::any_of(source.columns,
                                   [&](const Translator::SourceColumn& known) { return equalsNoCase(known.name, column.name); });
    });
}

} // namespace

// The query over whose rows an aggregate runs: the innermost one that a column in it belongs to.
Translator::Scope* Translator::scopeOf(const Expression& aggregate) const {
    // Goes from the current query outwards. In a subquery, sum(o.price) belongs to the outer query
    // if o is a source there. An aggregate without a column that is found, such as count(*), stays
    // with the current query.
    for (Scope* at = scope; at; at = at->outer)
        if (anyPart(aggregate, [&](const Expression& part) { return part.kind == Kind::Column && isIn(part, *at); })) return at;
    return scope;
}

// Tells whether this query itself has to group. Windowed aggregates do not count, nor those that
// belong to an outer query, nor a function with a schema that merely shares the name.
bool Translator::aggregates(const Expression& expression) const {
    return anyPart(expression, [&](const Expression& part) {
        return part.kind == Kind::Call && !part.over && part.qualifier.schema.empty() && isAggregate(part.name) && scopeOf(part) == scope;
    });
}

// Result types of functions that report on the session, the server or its objects. Keys are
// matched exactly: the @@ names in upper case, the others in lower case.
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
        {"trigger_nestlevel", number},
        {"col_length", {Type::SmallInt}},
        {"col_name", text},
        {"columnproperty", number},
        {"objectproperty", number},
        {"databasepropertyex", text},
        {"serverproperty", text},
        {"fileproperty", number},
        {"ident_current", {Type::Decimal, 0, 38, 0}},
        {"is_srvrolemember", number},
        {"has_perms_by_name", number},
        {"applock_mode", {Type::NVarChar, 32}},
        {"applock_test", {Type::SmallInt}},
        {"is_member", number},
        {"is_rolemember", number},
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
        {"cursor_status", {Type::SmallInt}},
    };
    const auto it = types.find(name);
    return it == types.end() ? std::nullopt : std::optional(it->second);
}

Piece Translator::aggregate(const Expression& expression) {
    const std::string& name = expression.name;
    // Checked first because scopeOf returns the scope itself where no column is found, and the
    // lines below follow that pointer.
    if (!scope) throw failure(157, "An aggregate may not appear in the set list of an UPDATE statement.");
    const std::size_t wanted = name == "string_agg" ? 2 : 1;
    if (expression.arguments.size() != wanted)
        throw failure(174, "The " + name + " function requires " + std::to_string(wanted) + " argument(s).");
    Scope* const own = scopeOf(expression);
    const bool queries = anyPart(expression, [](const Expression& part) { return part.query != nullptr; });
    // A depth above zero means that an aggregate of the same query is being translated around this
    // one, as in sum(max(x)). An aggregate of an inner query around one of an outer query passes,
    // since each counts in its own scope.
    if ((own->aggregateDepth > 0 || queries) && !expression.over)
        throw failure(130, "Cannot perform an aggregate function on an expression containing an aggregate or a "
                           "subquery.");
    // A windowed aggregate runs over rows that are already grouped, so it may hold a plain one:
    // sum(sum(x)) OVER () is valid and must not raise the depth.
    const int deeper = expression.over ? 0 : 1;
    own->aggregateDepth += deeper;
    // Lowers the depth on every way out, including the throws further down; otherwise later
    // aggregates of that scope would be refused as nested.
    const AtEnd leave{[&] { own->aggregateDepth -= deeper; }};
    Piece result;
    // SQLite counts the rows of the query in which a count(*) stands, so further in it has to name a column of its own.
    std::string each;
    // Needed only where the aggregate names no column of its query; then the first column that is
    // not computed is borrowed from that query's first source.
    if (m_deeper && !own->sources.empty() &&
        !anyPart(expression, [&](const Expression& part) { return part.kind == Kind::Column && isIn(part, *own); }))
        for (const SourceColumn& column : own->sources[0].columns)
            if (each.empty() && !column.computed) each = columnPiece(own->sources[0], column).sql;
    if (expression.arguments[0]->kind == Kind::Star) {
        if (name != "count" && name != "count_big") throw failure(102, "Incorrect syntax near '*'.");
        // x IS x is true even for NULL, unlike x = x, so count() of it counts the rows and not the
        // values that are there.
        result.sql = each.empty() ? "count(*)" : "count(" + each + " IS " + each + ")";
        result.type.type = name == "count" ? Type::Int : Type::BigInt;
        result.nullable = false;
        return result;
    }
    Piece argument = value(*expression.arguments[0]);
    // The condition holds for each row, so the value stays what it was; it only makes the argument
    // mention a column of the right query.
    if (!each.empty()) argument.sql = "CASE WHEN " + each + " IS " + each + " THEN " + argument.sql + " END";
    if (name == "string_agg") return joinedRows(expression, std::move(argument));
    // Shared by the aggregates below. DISTINCT has to come first inside the parentheses.
    const std::string inner = (expression.distinct ? "DISTINCT " : "") + collated(argument);
    if (name == "count" || name == "count_big") {
        result.sql = "count(" + inner + ")";
        result.type.type = name == "count" ? Type::Int : Type::BigInt;
        // A count over no rows is 0, so it can be declared as not nullable; the other aggregates
        // give NULL there.
        result.nullable = false;
        return result;
    }
    if (name == "min" || name == "max") {
        // MIN and MAX keep the argument's type unchanged, but the long types and bit cannot be
        // compared this way in T-SQL.
        if (argument.type.isLong() || argument.type.type == Type::Bit)
            throw failure(8117, "Operand data type " + typeName(argument.type.type) + " is invalid for " + name + " operator.");
        result.sql = name + "(" + inner + ")";
        result.type = argument.type;
        return result;
    }
    if (!argument.type.isNumber() || argument.type.type == Type::Bit)
        throw failure(8117, "Operand data type " + typeName(argument.type.type) + " is invalid for " + name + " operator.");
    // The result is wider than the argument: tinyint becomes int, smallmoney money and real float.
    // For decimal(10,2) the sum is decimal(38,2) and the average decimal(38,6). The user type is
    // dropped, since the result is no longer a value of it.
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
        // With OVER the wrapping is left to window(), because the OVER clause must follow the
        // aggregate directly and not a function around it.
        if (result.type.isInteger() && !expression.over) result.sql = whole(result);
    } else if (name == "avg") {
        // SQLite's avg gives a float, while T-SQL keeps whole numbers: for 1 and 2 this is 3 / 2 =
        // 1. DISTINCT is in both halves, and without values the sum is NULL and so is the
        // quotient.
        result.sql = result.type.isInteger() ? "(sum(" + inner + ") / count(" + inner + "))" : "avg(" + inner + ")";
    } else {
        // The deviations and variances give a float whatever number goes in, under the same
        // function name.
        result.type = {Type::Float};
        result.sql = name + "(" + inner + ")";
    }
    return result;
}

// STRING_AGG(text, separator) WITHIN GROUP (ORDER BY ...): SQLite's own function knows no order.
Piece Translator::joinedRows(const Expression& expression, Piece text) {
    if (expression.over) throw failure(4113, "The function 'STRING_AGG' is not a valid windowing function.");
    Piece result;
    // A text of unlimited length gives such a result; others are held to 8000, which is also
    // passed on as the limit, with 0 standing for none.
    const bool isLong = text.type.length == DataType::Max;
    result.type = {text.type.type == Type::NVarChar || text.type.type == Type::NChar ? Type::NVarChar : Type::VarChar,
                   isLong ? DataType::Max : 8000};
    // The text is converted without a limit on its length, so that a long value is not cut before
    // the joining.
    result.sql = "string_agg(" + converted(std::move(text), {result.type.type, DataType::Max}).sql + ", " +
                 converted(value(*expression.arguments[1]), {Type::VarChar, 8000}).sql + ", " + std::to_string(isLong ? 0 : 8000);
    // Sort keys follow as pairs of a value and a flag for descending: ORDER BY a DESC, b adds a,
    // 1, b, 0.
    for (const auto& [by, descending] : expression.order) result.sql += ", " + value(*by).sql + (descending ? ", 1" : ", 0");
    result.sql += ")";
    return result;
}

// Writes a call with an OVER clause. The checks come first, then the function, then the clause,
// and last the wrapping that has to enclose both.
Piece Translator::window(const Expression& expression) {
    const std::string& name = expression.name;
    static const std::unordered_map<std::string, Type> ranking{{"row_number", Type::BigInt},  {"rank", Type::BigInt},
                                                               {"dense_rank", Type::BigInt},  {"ntile", Type::BigInt},
                                                               {"percent_rank", Type::Float}, {"cume_dist", Type::Float}};
    static const std::unordered_set<std::string> neighbours{"lag", "lead", "first_value", "last_value"};
    const bool aggregates = isAggregate(name);
    if (!aggregates && !ranking.contains(name) && !neighbours.contains(name))
        throw failure(195, "'" + name + "' is not a recognized built-in function name.");
    // Ranking and neighbour functions depend on the order of the rows; an aggregate can do without
    // and then covers its whole partition.
    if (!aggregates && expression.order.empty())
        throw failure(4112, "The function '" + upper(name) + "' must have an OVER clause with ORDER BY.");
    // A frame changes what an aggregate, FIRST_VALUE or LAST_VALUE sees; the others refuse one.
    const bool framed = aggregates || name == "first_value" || name == "last_value";
    if (!expression.frame.empty() && !framed) throw failure(10752, "The function '" + upper(name) + "' may not have a window frame.");
    if (!expression.frame.empty() && expression.order.empty())
        throw failure(10756, "Window frame with ROWS or RANGE must have an ORDER BY clause.");
    Piece result;
    if (aggregates) {
        if (expression.distinct) throw failure(10759, "Use of DISTINCT is not allowed with the OVER clause.");
        result = aggregate(expression);
        // The quotient of sum and count from aggregate() cannot take one OVER clause, as it holds
        // two calls. A single avg() can, and the cast below cuts it to a whole number: 1.5 becomes
        // 1.
        if (name == "avg" && result.type.isInteger()) result.sql = "avg(" + value(*expression.arguments[0]).sql + ")";
    } else {
        result.sql = name + "(";
        for (std::size_t i = 0; i < expression.arguments.size(); ++i) {
            Piece argument = value(*expression.arguments[i]);
            // LAG, LEAD and the two value functions return the type of their first argument, so it
            // must be known before the third is converted.
            if (i == 0) result.type = argument.type;
            if (i == 2) argument = converted(std::move(argument), result.type); // LAG's value where there is no row
            result.sql += (i ? ", " : "") + argument.sql;
        }
        result.sql += ")";
        // Replaces the type taken from the argument: NTILE(4) has an int as argument but returns a
        // bigint.
        if (const auto known = ranking.find(name); known != ranking.end()) result.type = {known->second};
    }
    std::string over;
    for (const ExpressionPtr& part : expression.partition) over += (over.empty() ? "PARTITION BY " : ", ") + collated(value(*part));
    // Whether over is empty cannot tell if this is the first sort key, since PARTITION BY may
    // already stand in it.
    bool first = true;
    for (const auto& [by, descending] : expression.order) {
        over += (first ? (over.empty() ? "ORDER BY " : " ORDER BY ") : ", ") + collated(value(*by)) + (descending ? " DESC" : "");
        first = false;
    }
    if (!expression.frame.empty()) over += " " + expression.frame;
    result.sql += " OVER (" + over + ")";
    // Wrapped only now that OVER is in place. COUNT needs no check of its range, and the average
    // of whole numbers is settled by the cast; the rest pass through checked() with the operator
    // that stands for them.
    if (name == "avg" && result.type.isInteger())
        result.sql = "CAST(" + result.sql + " AS INTEGER)";
    else if (aggregates && name != "count" && name != "count_big")
        result.sql = checked(result.sql, result.type, name == "avg" ? '/' : '+');
    return result;
}

// The number of arguments has to match exactly: even a parameter with a default value must be
// given, if only as the word DEFAULT, which is replaced here by that value in the parameter's
// type.
Piece Translator::userFunction(const Expression& expression, const Module& module) {
    if (expression.arguments.size() > module.parameters.size())
        throw failure(8144, "Procedure or function dbo." + module.name.object + " has too many arguments specified.");
    if (expression.arguments.size() < module.parameters.size())
        throw failure(313,
                      "An insufficient number of arguments were supplied for the procedure or function dbo." + module.name.object + ".");
    Piece result;
    result.sql = "call_function(" + quotedText(lower(module.name.object));
    for (std::size_t i = 0; i < expression.arguments.size(); ++i) {
        const Expression& given = *expression.arguments[i];
        const ModuleParameter& parameter = module.parameters[i];
        Piece argument = given.kind == Kind::Default ? constant(parameter.defaultValue, parameter.type) : value(given);
        // Refuses a conversion that T-SQL would want written out, before converted() writes it
        // silently.
        checkImplicit(argument.type, parameter.type);
        result.sql += ", " + converted(std::move(argument), parameter.type).sql;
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
    // ISNULL(a, b) with a varchar(2) in front converts b to varchar(2), however long it is. A bare
    // NULL in front has no type to give, so then the common one is used, as for COALESCE.
    DataType type = pieces[0].type;
    if (expression.name == "coalesce" || type.type == Type::Unknown)
        for (const Piece& piece : pieces) type = commonType(type, piece.type);
    Piece result{.sql = "coalesce(", .type = type};
    for (std::size_t i = 0; i < pieces.size(); ++i) {
        // One argument that cannot be NULL is enough to make the result not nullable.
        result.nullable = result.nullable && pieces[i].nullable;
        if (!pieces[i].null) checkImplicit(pieces[i].type, type); // ISNULL takes its first one's, whatever that is
        result.sql += (i ? ", " : "") + converted(std::move(pieces[i]), type).sql;
    }
    result.sql += ")";
    return result;
}

// NULLIF keeps the type of its first argument; the second serves just for the comparison.
Piece Translator::nullIf(const Expression& expression) {
    if (expression.arguments.size() != 2) throw failure(174, "The nullif function requires 2 argument(s).");
    Piece result = value(*expression.arguments[0]);
    const Piece other = value(*expression.arguments[1]);
    checkComparable(result, other, "equal to");
    // SQLite's nullif compares the stored values, so it is used only for types that are alike, not
    // binary, and a first value without a binding. Otherwise CASE spells the comparison out; the
    // first value then stands in it twice, and again() supplies the second occurrence.
    if (result.binding < 0 && isAlike(result.type, other.type) && !result.type.isBinary())
        result.sql = "nullif(" + collated(result) + ", " + other.sql + ")";
    else
        result.sql =
            "CASE WHEN " + compare(Kind::Equal, result, other) + " THEN NULL ELSE " + again(*expression.arguments[0], result).sql + " END";
    // The result is a computed value now, not the column or binding it was made from, and it can
    // be NULL even if the first argument cannot.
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
    // Both branches are brought to one type, so the type of the result does not depend on which is
    // taken: IIF(x > 1, 1, 2.5) is a decimal either way.
    result.type = commonType(yes.type, no.type);
    result.sql = "CASE WHEN " + condition(*expression.arguments[0]) + " THEN " + converted(std::move(yes), result.type).sql + " ELSE " +
                 converted(std::move(no), result.type).sql + " END";
    return result;
}

Piece Translator::chosen(const Expression& expression) {
    if (expression.arguments.size() < 2) throw failure(174, "The choose function requires 2 argument(s).");
    Piece result;
    std::vector<Piece> values;
    for (std::size_t i = 1; i < expression.arguments.size(); ++i) {
        values.push_back(value(*expression.arguments[i]));
        // A bare NULL says nothing about the type and is left out of the common one.
        if (!values.back().null) result.type = commonType(result.type, values.back().type);
    }
    // CHOOSE counts from 1: CHOOSE(2, 'a', 'b') becomes CASE 2 WHEN 1 THEN 'a' WHEN 2 THEN 'b'
    // END. There is no ELSE, so an index of 0, 3 or NULL gives NULL.
    result.sql = "CASE " + converted(value(*expression.arguments[0]), {Type::Int}).sql;
    for (std::size_t i = 0; i < values.size(); ++i)
        result.sql += " WHEN " + std::to_string(i + 1) + " THEN " + converted(std::move(values[i]), result.type).sql;
    result.sql += " END";
    return result;
}

namespace {

// DATALENGTH of a type whose values SQLite keeps in another length; empty for the others.
std::string lengthOf(const Piece& piece) {
    const Type type = piece.type.type;
    // National text takes two bytes a character in T-SQL, so a count of 3 becomes 6.
    if (type == Type::NVarChar || type == Type::NChar || type == Type::NText) return "(2 * datalength(" + piece.sql + "))";
    // Fixed sizes, taken from the type alone: a decimal counts as 9 bytes and a time as 5,
    // whatever their precision.
    static const std::unordered_map<Type, int> sizes{
        {Type::Bit, 1},           {Type::TinyInt, 1},    {Type::SmallInt, 2}, {Type::Int, 4},  {Type::BigInt, 8},
        {Type::Decimal, 9},       {Type::SmallMoney, 4}, {Type::Money, 8},    {Type::Real, 4}, {Type::Float, 8},
        {Type::SmallDateTime, 4}, {Type::DateTime, 8},   {Type::Date, 3},     {Type::Time, 5}, {Type::UniqueIdentifier, 16}};
    const auto size = sizes.find(type);
    if (size == sizes.end()) return {};
    // Without an ELSE a NULL keeps the length NULL, as DATALENGTH has it.
    return "CASE WHEN " + piece.sql + " IS NOT NULL THEN " + std::to_string(size->second) + " END";
}

} // namespace

Piece Translator::call(const Expression& expression) {
    // A schema marks a function of the user's own; built-in ones are called without. The module is
    // noted among what the statement uses before its call is written.
    if (!expression.qualifier.schema.empty()) {
        const std::shared_ptr<const Module> module = m_catalogue.module(expression.name);
        if (!module || module->kind != Module::Kind::Function)
            throw failure(4121, "Cannot find either column \"" + expression.qualifier.schema +
                                    "\" or the user-defined function or aggregate \"" + expression.qualifier.schema + "." +
                                    expression.name + "\", or the name is ambiguous.");
        out->used.push_back({{{}, {}, expression.name}, nullptr, module});
        return userFunction(expression, *module);
    }
    const std::string name = expression.name == "user" ? "current_user" : expression.name;
    // Has to come before the aggregates, since window() calls aggregate() itself and adds the OVER
    // clause to it.
    if (expression.over) return window(expression);
    if (isAggregate(name)) {
        Piece result = aggregate(expression);
        // SQLite gives an aggregate in a subquery to the outer query whose columns it names, so
        // the SELECT around it lets it stand where a plain aggregate would not be allowed.
        if (m_deeper || scopeOf(expression) != scope) result.sql = "(SELECT " + result.sql + ")"; // SQLite finds out whose it is
        // Brings sums and averages to the scale of their type, 4 places for money: a sum is
        // rounded, an average cut. MIN and MAX return a value that was there already and need
        // neither.
        if (result.type.type == Type::Money || result.type.type == Type::Decimal)
            if (name == "sum" || name == "avg")
                result.sql = (name == "avg" ? "cut_money(" : "round_money(") + result.sql + ", " +
                             std::to_string(result.type.type == Type::Money ? 4 : result.type.scale) + ")";
        return result;
    }
    // These work out their result type from the arguments, so they leave before the general path
    // translates and checks them.
    if (name == "isnull" || name == "coalesce") return firstGiven(expression);
    if (name == "nullif") return nullIf(expression);
    if (name == "iif") return choice(expression);
    if (name == "choose") return chosen(expression);
    std::vector<Piece> pieces;
    std::vector<DataType> types;
    for (const ExpressionPtr& argument : expression.arguments) {
        pieces.push_back(value(*argument));
        types.push_back(pieces.back().type);
        // Functions that take the long types as well; the others refuse them. The check stands
        // inside the loop so that the error names the first argument that does not fit.
        static const std::unordered_set<std::string> searches{"substring", "datalength", "patindex", "charindex", "locate", "concat"};
        // The size is 1 while the first argument is looked at: SUBSTRING refuses a number or date
        // there, though its later arguments are numbers.
        const bool isPartOfNumber = name == "substring" && types.size() == 1 && (types[0].isNumber() || types[0].isDate());
        if ((types.back().isLong() && !searches.contains(name)) || isPartOfNumber)
            throw failure(8116, "Argument data type " + typeName(types.back().type) + " is invalid for argument " +
                                    std::to_string(types.size()) + " of " + name + " function.");
    }
    // Types without a length of their own here, such as varchar, go on to the ordinary datalength
    // call.
    if (name == "datalength" && pieces.size() == 1)
        if (const std::string length = lengthOf(pieces[0]); !length.empty()) return {.sql = length, .type = {Type::Int}};
    std::optional<DataType> type = functionType(name, types);
    if (!type) type = engineFunctionType(name);
    static const std::unordered_set<std::string> missing{
        "checksum", "cube", "format", "greatest", "grouping", "least", "percentile_cont", "percentile_disc", "rollup", "translate"};
    // Tested before the unknown names, so that a function T-SQL does have is reported as not
    // supported rather than as not recognized.
    if (missing.contains(name)) throw failure(50000, upper(name) + " is not supported by the embedded server.");
    if (!type) throw failure(195, "'" + name + "' is not a recognized built-in function name.");
    // The number is a set of bits for the arguments that are dates, the lowest for the first.
    // DATEADD has 4, binary 100, its third argument; DATEDIFF has 6, binary 110, its second and
    // third.
    static const std::unordered_map<std::string, unsigned> dates{{"dateadd", 4},  {"datediff", 6}, {"datediff_big", 6},
                                                                 {"datepart", 2}, {"datename", 2}, {"day", 1},
                                                                 {"month", 1},    {"year", 1},     {"eomonth", 1}};
    const auto dated = dates.find(name);
    // For other functions this stays an empty type, and the tests on it below do not apply.
    const DataType moved = name == "dateadd" && types.size() == 3 ? types[2] : DataType(); // DATEADD keeps its date's type
    if (moved.type == Type::Date) {
        const auto* part = std::get_if<std::string>(&expression.arguments[0]->value);
        const std::optional<DatePart> known = datePart(part ? *part : "");
        // Relies on DatePart listing hours and all smaller parts after the days and larger ones. A
        // part that is not known passes here.
        if (known && *known >= DatePart::Hour)
            throw failure(9810, "The datepart " + *part + " is not supported by date function dateadd for data type date.");
    }
    Piece result;
    result.type = *type;
    // These types are finer than datetime, so they go to a variant of the function that is named
    // with _exact.
    const bool exact = moved.isDateTime2() || moved.type == Type::Time;
    static const std::unordered_set<std::string> keepsWhole{"power", "degrees", "radians"}; // whole numbers give one
    // The quotes let SQLite read a name such as left as a function even though it is also a
    // keyword.
    result.sql = "\"" + name + (name == "replicate" && type->length == DataType::Max ? "_max\"(" : exact ? "_exact\"(" : "\"(");
    for (std::size_t i = 0; i < pieces.size(); ++i) {
        Piece& piece = pieces[i];
        // Shifts the argument's bit to the lowest place: for DATEDIFF, 6 >> 0 is even and leaves
        // the first argument alone, 6 >> 1 is 3 and converts the second if it is not a date yet.
        if (dated != dates.end() && (dated->second >> i & 1) && !piece.type.isDate())
            piece = converted(std::move(piece), {Type::DateTime});
        else if (readsText(name, static_cast<int>(i)) && !piece.type.isText() && !piece.type.isBinary())
            piece = converted(std::move(piece), {Type::VarChar, 40});
        else if (i == 0 && keepsWhole.contains(name) && type->type != Type::Int && type->type != Type::BigInt)
            piece.sql = "CAST(" + piece.sql + " AS REAL)"; // a float of 2 is kept as 2
        result.sql += (i ? ", " : "") + piece.sql;
    }
    result.sql += ")";
    // Set before the conversion, so that the result is taken as a datetime2 and not as the coarser
    // type of the general rule. The other date types except datetime are then converted back to
    // what DATEADD was given.
    if (moved.isDateTime2()) result.type = moved;
    return moved.isDate() && moved.type != Type::DateTime ? converted(std::move(result), moved) : result;
}

} // namespace engine

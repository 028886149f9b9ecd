/*
 * Turns a parsed expression into a Piece: SQLite text together with the type and properties that
 * the next operation needs. value() is the way in. It calls valueOf(), which picks a method by the
 * kind of expression, and that method calls value() again for the operands, so the text is built
 * from the leaves up. Values that are not written into the text become numbered parameters
 * described in out->bindings, and converted() may still change such an entry later. The nesting
 * depth, the choice flag, the inlining flag and the pending mask are members shared by the whole
 * recursion, so whoever changes them must restore or collect them.
 */
#include "engine/at_end.h"
#include "engine/errors.h"
#include "engine/translator/translator_core.h"
#include "engine/values/conversions.h"
#include "engine/values/type_rules.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <utility>

namespace engine {

using Kind = Expression::Kind;
using Piece = Translator::Piece;

// With inlineConstants, constants and literals are written into the SQL itself; otherwise they
// become parameters. The program may be null, in which case variable() refuses variables unless
// arguments were supplied for them.
Translator::Translator(Program* program, Catalogue& catalogue, const TranslatorOptions& options, bool inlineConstants)
    : out(std::make_shared<Compiled>()), m_program(program), m_catalogue(catalogue), m_options(options), m_inline(inlineConstants) {}

namespace {

// Writes a value so that SQLite reads back the same storage class. A value of no listed kind
// becomes NULL.
std::string sqlConstant(const Value& value) {
    if (const auto* integer = std::get_if<std::int64_t>(&value)) return std::to_string(*integer);
    if (const auto* number = std::get_if<double>(&value)) {
        // to_chars writes no terminating zero, so the string has to end at the pointer it returns.
        // Seventeen significant digits are enough to read back exactly the same double.
        std::array<char, 40> buffer{};
        const std::string text(buffer.data(), std::to_chars(buffer.begin(), buffer.end(), *number, std::chars_format::general, 17).ptr);
        // Without a point or an exponent SQLite would take the number for an integer: 3 becomes
        // 3.0, while 1e+20 stays as it is.
        return text.find_first_of(".en") == std::string::npos ? text + ".0" : text;
    }
    if (const auto* text = std::get_if<std::string>(&value)) return quotedText(*text);
    if (const auto* bytes = std::get_if<Blob>(&value))
        return "x'" + hexText({reinterpret_cast<const char*>(bytes->data()), bytes->size()}) + "'";
    return "NULL";
}

// Only the step from text to something else counts as one that can fail on its value. converted()
// and conversion() use this to decide what must not be converted ahead of a CASE.
bool mayFail(const DataType& from, const DataType& to) { return from.isText() && !to.isText(); }

} // namespace

// The binding index counts from 0 and SQLite's parameter number from 1, hence one size taken
// before the push and one after it. The first parameter has binding 0 and the text ?1.
Piece Translator::parameter(Binding binding) {
    Piece piece{.type = binding.from, .binding = static_cast<int>(out->bindings.size())};
    out->bindings.push_back(std::move(binding));
    piece.sql = "?" + std::to_string(out->bindings.size());
    return piece;
}

// The type travels beside the value in both forms, so callers need not know whether the text holds
// a parameter or the constant itself.
Piece Translator::constant(const Value& value, const DataType& type) {
    if (!m_inline) {
        Piece piece = parameter({.constant = value, .from = type});
        piece.nullable = false;
        return piece;
    }
    return {.sql = sqlConstant(value), .type = type, .nullable = false};
}

// A text that is no column compares by SQLite's own rules unless it is told otherwise.
std::string Translator::collated(const Piece& piece) {
    // A column is left alone because an added COLLATE would override its own collation. Collate
    // expressions set the same flag to keep the collation they chose.
    if (piece.column || !(piece.type.isText() || piece.type.type == Type::UniqueIdentifier || piece.type.type == Type::Unknown))
        return piece.sql; // a NULL may begin a column of texts
    return piece.sql + " COLLATE SQLSERVER";
}

// The text with the meaning of each parameter in its place, to find equal expressions.
std::string Translator::signature(const std::string& sql) const {
    // Equal expressions may differ in their parameter numbers: the same variable used twice gives
    // ?1 and ?2. Replacing the number by source, index, name, target type and constant makes both
    // read alike, which is what the lookup in a scope's groups relies on.
    std::string result;
    for (std::size_t i = 0; i < sql.size(); ++i) {
        result += sql[i];
        // Quoted text is copied in one go, so that a question mark inside it is not taken for a
        // parameter. A doubled quote ends one run and at once starts the next, which gives the
        // same copy.
        if (sql[i] == '\'' || sql[i] == '"') {
            const std::size_t end = sql.find(sql[i], i + 1);
            result += sql.substr(i + 1, end - i);
            i = end;
        } else if (sql[i] == '?') {
            std::size_t end = i + 1;
            while (end < sql.size() && sql[end] >= '0' && sql[end] <= '9') ++end;
            // The number in the text is one more than the index of its binding.
            const Binding& binding = out->bindings.at(std::stoul(sql.substr(i + 1, end - i - 1)) - 1);
            result += std::to_string(static_cast<int>(binding.source)) + "." + std::to_string(binding.index) + "." + binding.name + "." +
                      std::to_string(packType(binding.to)) + "." + sqlConstant(binding.constant);
            // The loop adds one itself, so it goes on with the first character after the digits.
            i = end - 1;
        }
    }
    return result;
}

// Brings a piece to a type by the cheapest of three ways: record the conversion in the parameter's
// binding, only relabel the piece if its values already fit, or wrap the SQL in a conversion
// function. An untyped NULL and an unknown target leave it unchanged. A negative style means that
// none was given. Because the first way edits out->bindings, the call has an effect even when the
// text stays the same.
Piece Translator::converted(Piece piece, const DataType& type, bool stores, int style, bool tryOnly) {
    if (piece.null || type.type == Type::Unknown) return piece;
    if (stores) checkImplicit(piece.type, type);
    // A binding holds one conversion only. Once it has one, a further conversion must go into the
    // SQL, or it would overwrite the first.
    const bool isGiven = piece.binding >= 0 && !out->bindings[piece.binding].converts;
    // Inside a CASE or a similar choice, a variable's text may be unfit for a branch that is not
    // taken. Its conversion therefore stays in the SQL, where it happens only if the branch is
    // reached.
    const bool waits =
        m_isChoice && isGiven && mayFail(piece.type, type) && out->bindings[piece.binding].source == Binding::Source::Variable;
    if (isGiven && style < 0 && !tryOnly && !waits) {
        Binding& binding = out->bindings[piece.binding];
        binding.to = type;
        binding.converts = true;
        binding.stores = stores;
        piece.type = type;
        return piece;
    }
    const DataType& from = piece.type;
    // From here on, same means that no value could change. An explicit style rules that out, since
    // it may change the result even between equal types.
    bool same = from.type == type.type && style < 0;
    // The scale must be equal and the precision may grow: decimal(5,2) fits decimal(9,2) as it is,
    // but decimal(9,2) has to be converted to decimal(5,2).
    if (same && type.type == Type::Decimal)
        same = from.scale == type.scale && from.precision <= type.precision;
    else if (same && (type.isText() || type.isBinary()) && type.type != Type::Text && type.type != Type::NText &&
             type.type != Type::Image && type.type != Type::Timestamp)
        same = type.type == Type::Char || type.type == Type::NChar || type.type == Type::Binary
                   ? from.length == type.length
                   : type.length == DataType::Max || (from.length > 0 && from.length <= type.length);
    // A time that gains decimals keeps its value, so only a loss of decimals calls the function.
    if (same && (type.type == Type::DateTime || type.type == Type::Time)) // a finer time has to be rounded
        same = from.scale == type.scale || (type.isDateTime2() && type.secondsDecimals() >= from.secondsDecimals());
    if (!same && style < 0 && from.isText() && type.isText() && type.length == DataType::Max) same = true;
    // varchar and nvarchar pass into each other when the length suffices: varchar(10) to
    // nvarchar(20) needs nothing, varchar(20) to nvarchar(10) has to be converted.
    if (!same && style < 0 && (from.type == Type::VarChar || from.type == Type::NVarChar) &&
        (type.type == Type::VarChar || type.type == Type::NVarChar) && from.length > 0 && from.length <= type.length)
        same = true;
    // This compares enumerators, so it depends on Type listing the integer types from narrow to
    // wide.
    if (!same && from.isInteger() && type.isInteger() && from.type <= type.type) same = true;
    if (same) {
        piece.type = type;
        return piece;
    }
    // A try takes precedence over a store. Both type names go along as text because SQLite's own
    // storage classes are too coarse to tell, say, a smallint from an int.
    const char* function = tryOnly ? "try_convert(" : stores ? "store(" : "convert(";
    std::string sql = function + quotedText(typeText(type)) + ", " + quotedText(typeText(from)) + ", " + piece.sql;
    if (style >= 0 && !stores) sql += ", " + std::to_string(style);
    // The new piece starts without binding, column flag or origin, since its text is now a
    // function call. A try may give NULL even for a value that is never NULL.
    return {.sql = sql + ")", .type = type, .nullable = piece.nullable || tryOnly};
}

// A stored column becomes its quoted name, a computed one its own expression translated in place.
// Either way the type and nullability are those declared for the column, not those worked out from
// the expression.
Piece Translator::columnPiece(const SourceInfo& source, const SourceColumn& column) {
    Piece piece;
    if (column.computed) {
        // The expression may name only columns of its own source, so it gets a scope with nothing
        // else in it and sees neither the query's other tables nor its grouping.
        Scope own;
        own.sources.push_back(source);
        const InScope in(*this, own);
        // A column that reaches itself through others would recurse without end. The count is
        // shared with valueOf(), so the nesting around the column adds to it.
        if (++m_depth > 60) throw failure(1759, "Computed column '" + column.name + "' is defined by itself.");
        piece = value(*column.computed);
        --m_depth;
        // The brackets keep the expression together whatever operator follows. Since the text is
        // now more than a parameter or a name, the binding and the column flag must go too.
        piece.sql = "(" + piece.sql + ")";
        piece.column = false;
        piece.binding = -1;
    } else {
        piece.sql = source.sqlAlias.empty() ? quotedName(column.sqlName) : source.sqlAlias + "." + quotedName(column.sqlName);
        piece.column = true;
        // The mask is left in a member instead of the piece, so that it outlives every operation
        // built on the column until masked() collects it. A computed column passes on the mask of
        // the column it reads in the same way.
        if (!column.mask.empty()) m_mask = column.mask;
    }
    piece.type = column.type;
    piece.nullable = column.nullable;
    piece.identity = column.identity;
    piece.computed = column.computed != nullptr;
    piece.table = column.table;
    piece.baseColumn = column.baseColumn;
    return piece;
}

// A value that a query gives or an UPDATE stores. Who may not see a masked column gets its mask, and nothing that is worked
// out from it.
Piece Translator::masked(Piece piece) {
    // Reading the mask also clears it, so that it does not stick to the next value. This has to be
    // called after the whole value has been translated.
    const std::string mask = std::exchange(m_mask, {});
    if (mask.empty()) return piece;
    // The general mask is 0 for what is not text, and for text up to four x, cut to the declared
    // length: varchar(2) shows xx.
    std::string shown =
        !piece.type.isText() ? "0" : quotedText(std::string("xxxx").substr(0, piece.type.length > 0 ? piece.type.length : 4));
    // Only the bare column shows part of itself; anything worked out from it gets the general
    // mask. With partial(1,"xxx",2) the value abcdef has 6 characters, more than 1 + 2, and shows
    // axxxef. The value abc has just 3 and shows only xxx, as its two ends would together reveal
    // all of it.
    if (piece.column && mask.starts_with("partial")) {
        const std::size_t quote = mask.find('"'), end = mask.rfind('"');
        // Position 8 is just past the opening bracket, and end + 2 skips the closing quote and the
        // comma. Going through a number and back means that only digits reach the SQL.
        const std::string first = std::to_string(std::stoi(mask.substr(8))), last = std::to_string(std::stoi(mask.substr(end + 2)));
        const std::string pad = quotedText(mask.substr(quote + 1, end - quote - 1));
        shown = "CASE WHEN length(" + piece.sql + ") > " + first + " + " + last + " THEN substr(" + piece.sql + ", 1, " + first + ") || " +
                pad + " || substr(" + piece.sql + ", length(" + piece.sql + ") + 1 - " + last + ") ELSE " + pad + " END";
    }
    // NULL stays NULL for everyone. The permission is asked in a subquery that names no outer
    // column, which SQLite evaluates once and not again for each row.
    piece.sql = "CASE WHEN " + piece.sql + " IS NULL OR (SELECT may_unmask()) THEN " + piece.sql + " ELSE " + shown + " END";
    piece.column = false;
    piece.binding = -1;
    piece.open.clear();
    return piece;
}

// Searches from the innermost scope outwards and stops at the first that has the column, so an
// inner name hides an outer one. Two matches within one scope are ambiguous.
Piece Translator::column(const Expression& expression) {
    const std::string& table = expression.changed ? m_changed : expression.qualifier.object;
    bool tableKnown = table.empty();
    // tableKnown is kept across all scopes: it decides at the end whether the qualifier or only
    // the column name was wrong.
    for (Scope* at = scope; at; at = at->outer) {
        const SourceInfo* source = nullptr;
        const SourceColumn* found = nullptr;
        // The first sources of a scope, as many as hidden says, are passed over.
        for (std::size_t i = at->hidden; i < at->sources.size(); ++i) {
            const SourceInfo& candidate = at->sources[i];
            if (!table.empty() && !equalsNoCase(candidate.alias, table)) continue;
            tableKnown = true;
            for (const SourceColumn& column : candidate.columns) {
                if (!equalsNoCase(column.name, expression.name)) continue;
                if (found) throw failure(209, "Ambiguous column name '" + expression.name + "'.");
                found = &column;
                source = &candidate;
            }
        }
        if (!found) continue;
        checkKnown(found->table, found->baseColumn);
        Piece piece = columnPiece(*source, *found);
        // A column outside the aggregates that is not grouped is only noted here, not refused: an
        // expression around it may still prove to be what GROUP BY names, and value() then takes
        // the note back.
        if (at->grouped && at->aggregateDepth == 0 && !at->groups.contains(signature(piece.sql)))
            at->loose.push_back(source->alias + "." + found->name);
        return piece;
    }
    if (!tableKnown) throw failure(4104, "The multi-part identifier \"" + table + "." + expression.name + "\" could not be bound.");
    const auto isSystem = [](const SourceInfo& source) { return source.table && source.table->system && !source.table->temporary; };
    if (scope && std::ranges::any_of(scope->sources, isSystem)) // SQL Server's have many more
        throw failure(50000, "The embedded server's catalogue has no column '" + expression.name + "'.");
    throw failure(207, "Invalid column name '" + expression.name + "'.");
}

// Refuses a column listed in the program's added set. The key is table.column in lower case, so
// entries must be stored in that form to be found.
void Translator::checkKnown(const std::string& table, const std::string& column) const {
    if (m_program && m_program->added.contains(lower(table + '.' + column))) throw failure(207, "Invalid column name '" + column + "'.");
}

// Where a translation names a value twice, each level of nesting doubles the text.
void Translator::spend(std::size_t characters) {
    // Every call of value() pays for its whole text, so a text is counted again at each level
    // around it. The fixed 100 makes many tiny expressions count as well.
    m_spent += 100 + characters;
    if (m_spent > 100'000'000)
        throw failure(8623, "The query processor ran out of internal resources and could not produce a query plan. "
                            "Simplify the query.");
}

Piece Translator::value(const Expression& expression) {
    // What a GROUP BY names may stand outside the aggregates.
    Scope* const own = scope && scope->grouped && scope->aggregateDepth == 0 ? scope : nullptr;
    // With GROUP BY a + b, translating a and b notes both as loose. The sum then matches a group,
    // and the list is cut back to this length, which drops those two but keeps notes from earlier
    // expressions.
    const std::size_t before = own ? own->loose.size() : 0;
    Piece piece = valueOf(expression);
    spend(piece.sql.size());
    if (own && own->loose.size() > before && own->groups.contains(signature(piece.sql))) own->loose.resize(before);
    return piece;
}

// A literal is normally a parameter that refers to the program's list by index, so the SQL does
// not depend on its value.
Piece Translator::literal(const Expression& expression) {
    if (m_inline || (scope && (scope->grouped || scope->distinct))) { // what ORDER BY or GROUP BY says again must be the same
        // Marks the literal as one whose value has shaped the translation. The same mark is set
        // wherever else a literal's value is read here: for a CONVERT style and for the digits of
        // a whole number beside a decimal.
        m_program->fixed[expression.index] = true;
        const bool before = std::exchange(m_inline, true);
        Piece piece = constant(m_program->literals[expression.index].value, expression.type);
        m_inline = before;
        return piece;
    }
    Piece piece = parameter({.source = Binding::Source::Literal, .index = expression.index, .from = expression.type});
    piece.nullable = false;
    return piece;
}

// Supplied arguments come first and replace the variable by a ready piece, which also works
// without a program.
Piece Translator::variable(const Expression& expression) {
    if (m_arguments) return m_arguments->at(expression.index);
    if (!m_program) throw failure(112, "Variables are not allowed in this statement.");
    // A parameter keeps one value for the whole run of a statement. A variable that the statement
    // itself assigns must be read anew through current_value(), and accumulates records that this
    // was done.
    if (assigned.contains(expression.index)) {
        Piece piece;
        piece.sql = "current_value(" + std::to_string(expression.index) + ")";
        piece.type = m_program->variables.at(expression.index).type;
        out->accumulates = true;
        return piece;
    }
    return parameter(
        {.source = Binding::Source::Variable, .index = expression.index, .from = m_program->variables.at(expression.index).type});
}

// Returns -1 when there is no style, and also when the given one is not an integer, such as NULL.
// The style becomes part of the SQL text, so it has to be known now and cannot be a variable or an
// expression.
int Translator::styleOf(const Expression& conversion) {
    if (conversion.arguments.size() < 2) return -1;
    const Expression& given = *conversion.arguments[1];
    const Value* number = &given.value;
    if (given.kind == Kind::Literal) {
        m_program->fixed[given.index] = true;
        number = &m_program->literals[given.index].value;
    } else if (given.kind != Kind::Constant) {
        throw failure(50000, "CONVERT takes only a number as its style.");
    }
    const auto* style = std::get_if<std::int64_t>(number);
    return style ? static_cast<int>(*style) : -1;
}

Piece Translator::conversion(const Expression& expression) {
    DataType type = expression.type;
    // Must come before the length is looked at, as resolving may change the type.
    m_catalogue.resolve(type, expression.name);
    // A text or binary type without a length gets 30 in a conversion, as in SQL Server.
    if ((type.isText() || type.isBinary()) && type.length == 0) type.length = 30;
    const int style = styleOf(expression);
    Piece piece = value(*expression.arguments[0]);
    // The text stays NULL, but the piece no longer counts as untyped: from now on it has a say in
    // the common type of a CASE.
    if (piece.null) {
        piece.type = type;
        piece.null = false;
        return piece;
    }
    checkExplicit(piece.type, type);
    const bool column = piece.column;
    // Dropping the binding forces the conversion into the SQL. converted() by itself holds back
    // only variables, but an explicit conversion of a literal in a branch not taken must not fail
    // either.
    if (m_isChoice && mayFail(piece.type, type)) piece.binding = -1;
    piece = converted(std::move(piece), type, false, style, expression.tryOnly);
    // Still a column only if no function had to be wrapped around it.
    piece.column = column && piece.column;
    // The result is a new value, so it no longer carries the table, base column or identity of the
    // column it came from.
    piece.table.clear();
    piece.baseColumn.clear();
    piece.identity = false;
    return piece;
}

Piece Translator::valueOf(const Expression& expression) {
    if (++m_depth > 1200) {
        m_depth = 0;
        throw failure(191, "Some part of your SQL statement is nested too deeply.");
    }
    // Runs on every way out, exceptions included, so that siblings of this expression do not
    // inherit its choice flag.
    const AtEnd leave{[this, wasChoice = m_isChoice] {
        --m_depth;
        m_isChoice = wasChoice;
    }};
    // The flag passes down to everything nested inside a choice and is not switched off below it.
    // Names are compared as they stand, so calls have to arrive in lower case.
    m_isChoice =
        m_isChoice || expression.kind == Kind::Case ||
        (expression.kind == Kind::Call && (expression.name == "iif" || expression.name == "choose" || expression.name == "coalesce"));
    switch (expression.kind) {
    case Kind::Null: return {.sql = "NULL", .null = true};
    case Kind::Literal: return literal(expression);
    case Kind::Constant: {
        // Follows the rule of literal(): in a grouped or distinct query the constant is written
        // out, so that repeated expressions have the same text.
        const bool before = std::exchange(m_inline, m_inline || (scope && (scope->grouped || scope->distinct)));
        Piece piece = constant(expression.value, expression.type);
        m_inline = before;
        return piece;
    }
    case Kind::Variable: return variable(expression);
    case Kind::Global: {
        const auto type = engineFunctionType(expression.name);
        if (!type) throw failure(137, "Must declare the scalar variable \"" + expression.name + "\".");
        return parameter({.source = Binding::Source::Global, .name = expression.name, .from = *type});
    }
    case Kind::Column: return column(expression);
    case Kind::Star: throw failure(102, "Incorrect syntax near '*'.");
    case Kind::Minus: {
        Piece piece = value(*expression.arguments[0]);
        if (piece.type.isDate() || piece.type.isBinary())
            throw failure(8117, "Operand data type " + typeName(piece.type.type) + " is invalid for minus operator.");
        if (piece.type.isText()) piece = converted(std::move(piece), {Type::Int});
        piece.sql = "(-" + piece.sql + ")";
        // The text is now (-?1). A conversion recorded in the binding would change the operand
        // before the minus instead of the result after it.
        piece.binding = -1;
        piece.column = false;
        return piece;
    }
    case Kind::BitNot: {
        Piece piece = value(*expression.arguments[0]);
        if (piece.type.isText() || piece.type.isBinary()) piece = converted(std::move(piece), {Type::Int});
        // SQLite's ~ works on signed 64-bit integers. For the unsigned tinyint 5 it would give -6,
        // where 255 - 5 gives 250; a bit just flips between 0 and 1.
        piece.sql = piece.type.type == Type::Bit       ? "(1 - " + piece.sql + ")"
                    : piece.type.type == Type::TinyInt ? "(255 - " + piece.sql + ")"
                                                       : "(~" + piece.sql + ")";
        piece.binding = -1;
        piece.column = false;
        return piece;
    }
    case Kind::Add:
    case Kind::Subtract:
    case Kind::Multiply:
    case Kind::Divide:
    case Kind::Modulo:
    case Kind::BitAnd:
    case Kind::BitOr:
    case Kind::BitXor: return arithmetic(expression);
    case Kind::Scalar: return scalar(expression);
    case Kind::Case: return caseOf(expression);
    case Kind::Call: return call(expression);
    case Kind::Convert: return conversion(expression);
    case Kind::Collate: {
        Piece piece = value(*expression.arguments[0]);
        const std::string name = upper(expression.name);
        // Only two behaviours exist here: names with _BIN or _CS compare byte by byte, all others
        // by the SQLSERVER collation.
        const bool exact = name.find("_BIN") != std::string::npos || name.find("_CS") != std::string::npos;
        piece.sql = "(" + piece.sql + " COLLATE " + (exact ? "BINARY" : "SQLSERVER") + ")";
        piece.binding = -1;
        // Not a real column, but the flag stops collated() from adding a second COLLATE that would
        // override this one.
        piece.column = true;
        return piece;
    }
    case Kind::Default: throw failure(156, "Incorrect syntax near the keyword 'DEFAULT'.");
    default: throw failure(102, "Incorrect syntax: a condition stands where a value is expected.");
    }
}

// SQLite computes in 64 bits whatever the declared type is, so the width goes along with the
// value. bit and int both pass 32.
std::string Translator::whole(const Piece& piece) {
    const char* bits = piece.type.type == Type::BigInt     ? "64"
                       : piece.type.type == Type::SmallInt ? "16"
                       : piece.type.type == Type::TinyInt  ? "8"
                                                           : "32";
    return "whole(" + piece.sql + ", " + bits + ")";
}

// The result of an operation, kept to what its type holds.
std::string Translator::checked(const std::string& sql, const DataType& type, char operation) {
    // Decimals and money are brought to their scale after every operation, with a function of its
    // own for division. The money types have 4 decimals.
    if (type.type == Type::Decimal || type.type == Type::Money || type.type == Type::SmallMoney)
        return (operation == '/' ? "cut_money(" : "round_money(") + sql + ", " +
               std::to_string(type.type == Type::Decimal ? type.scale : 4) + ")";
    // Remainders and bit operations on integers give nothing wider than their operands, so they
    // need no check. Other types, such as float, pass unchanged too.
    if (!type.isInteger() || operation == '&' || operation == '|' || operation == '^' || operation == '%') return sql;
    return whole({.sql = sql, .type = type});
}

// The left side of a further + or -: the terms of a sum of the same type stand side by side.
std::string Translator::continued(const Piece& sum, const DataType& type) {
    // For a + b + c the left side arrives as whole((a + b), 32) with a + b in open, and the result
    // is whole((a + b + c), 32) rather than one call inside another. This keeps long sums flat.
    const bool same = sum.type.type == type.type || (sum.type.isText() && type.isText());
    const std::string inner = "(" + sum.open + ")";
    // The text is compared with what open would give because a minus, a conversion or another type
    // may have been applied since. Then open is out of date and the full text is used.
    return !sum.open.empty() && same && sum.sql == checked(inner, sum.type, '+') ? sum.open : sum.sql;
}

// The type follows the operands but is always of varying length. The lengths add up to at most
// 8000 unless one side is max: 5000 and 6000 give 8000.
Piece Translator::joinedTexts(const Piece& left, const Piece& right) const {
    Piece result;
    result.type = commonType(left.type, right.type);
    result.type.userType.clear();
    if (left.type.length == DataType::Max || right.type.length == DataType::Max)
        result.type.length = DataType::Max;
    else
        result.type.length = std::min(left.type.length + right.type.length, 8000);
    if (result.type.type == Type::Text || result.type.type == Type::Char) result.type.type = Type::VarChar;
    if (result.type.type == Type::NText || result.type.type == Type::NChar) result.type.type = Type::NVarChar;
    // When the option says that NULL does not swallow the joined text, a side that may be NULL
    // counts as an empty text.
    const auto whole = [this](const Piece& piece) {
        return piece.nullable && !m_options.concatNullYieldsNull ? "ifnull(" + piece.sql + ", '')" : piece.sql;
    };
    const bool plain = !left.nullable || m_options.concatNullYieldsNull;
    result.open = (plain ? continued(left, result.type) : whole(left)) + " || " + whole(right);
    result.sql = "(" + result.open + ")";
    // With the option off the result cannot be NULL, so a further join sees it as plain and can
    // continue the chain without another ifnull.
    result.nullable = m_options.concatNullYieldsNull && (left.nullable || right.nullable);
    return result;
}

// A datetime and a number of days, or two datetimes. The newer types know no such sums.
Piece Translator::movedDate(Piece left, const char* operation, Piece right) {
    if (left.type.isNewerDate() || right.type.isNewerDate()) {
        // Comes first so that a pair with no implicit conversion gets that error rather than the
        // one about the operator.
        checkImplicit(left.type, right.type);
        throw failure(402, "The data types " + typeName(left.type) + " and " + typeName(right.type) + " are incompatible in the " +
                               (operation[1] == '+' ? "add" : "subtract") + " operator.");
    }
    // The result is a smalldatetime only if one side is and the other is not a full datetime.
    const bool isShort = (left.type.type == Type::SmallDateTime && right.type.type != Type::DateTime) ||
                         (right.type.type == Type::SmallDateTime && left.type.type != Type::DateTime);
    const DataType number{Type::Float}, date{isShort ? Type::SmallDateTime : Type::DateTime};
    // A text is read as a date first and only then counted in days; converting it straight to a
    // number would fail on a written date.
    const auto days = [&](Piece piece) {
        if (piece.type.isText()) piece = converted(std::move(piece), date);
        return converted(std::move(piece), number).sql;
    };
    Piece result;
    result.sql = "(" + days(std::move(left)) + operation;
    result.sql += days(std::move(right)) + ")";
    result.type = number;
    return converted(std::move(result), date);
}

// The order of the cases matters: joined texts first, then dates, then binaries, and only what
// remains is calculated as numbers. Each earlier case returns, so the later ones can rely on it
// being ruled out.
Piece Translator::arithmetic(const Expression& expression) {
    Piece left = value(*expression.arguments[0]);
    Piece right = value(*expression.arguments[1]);
    const bool plus = expression.kind == Kind::Add;
    const auto mayBeText = [](const Piece& piece) { return piece.type.isText() || piece.null || piece.type.type == Type::Unknown; };
    checkComparable(left, right, plus ? "add" : "arithmetic");
    // Beside a text, a binary is turned into a varchar of the same length, so that the pair is
    // joined below.
    if (plus && left.type.isBinary() && right.type.isText()) left = converted(std::move(left), {Type::VarChar, left.type.length});
    if (plus && right.type.isBinary() && left.type.isText()) right = converted(std::move(right), {Type::VarChar, right.type.length});
    // Both sides must be able to be text. 'a' + NULL is joined, but '1' + 2 goes on and has its
    // text converted to a number.
    if (plus && (left.type.isText() || right.type.isText()) && mayBeText(left) && mayBeText(right)) return joinedTexts(left, right);
    if (left.type.isDate() || right.type.isDate()) {
        if (!plus && expression.kind != Kind::Subtract)
            throw failure(402, "The data types " + typeName(left.type.type) + " and " + typeName(right.type.type) +
                                   " are incompatible in the operator.");
        return movedDate(std::move(left), plus ? " + " : " - ", std::move(right));
    }
    if (plus && left.type.isBinary() && right.type.isBinary()) {
        Piece result;
        // SQLite's || gives text even for two blobs, so the result has to be cast back.
        result.sql = "CAST(" + left.sql + " || " + right.sql + " AS BLOB)";
        result.type = {Type::VarBinary, std::min(left.type.length + right.type.length, 8000)};
        return result;
    }
    static constexpr struct {
        Kind kind;
        char sign;
        const char* verb = nullptr; // of errors; texts and bits are no numbers
    } operations[] = {{Kind::Add, '+', "add"},
                      {Kind::Subtract, '-', "subtract"},
                      {Kind::Multiply, '*', "multiply"},
                      {Kind::Divide, '/', "divide"},
                      {Kind::Modulo, '%', "modulo"},
                      {Kind::BitAnd, '&'},
                      {Kind::BitOr, '|'},
                      {Kind::BitXor, '^'}};
    // The search always finds an entry, as valueOf() sends only these eight kinds here. A new
    // operator needs a row in the table as well as a case there.
    const auto& [kind, operation, verb] = *std::ranges::find_if(operations, [&](const auto& one) { return one.kind == expression.kind; });
    if (verb && ((left.type.isText() && right.type.isText()) || (left.type.type == Type::Bit && right.type.type == Type::Bit)))
        throw failure(8117, "Operand data type " + typeName(left.type.type) + " is invalid for " + verb + " operator.");
    // One text among numbers becomes the other's type.
    if (left.type.isText() || left.type.isBinary())
        left = converted(std::move(left), right.type.isNumber() ? right.type : DataType{Type::Int});
    // Looks at the left side after its own conversion. If neither side is a number, the left has
    // already become an int and the right follows it.
    if (right.type.isText() || right.type.isBinary())
        right = converted(std::move(right), left.type.isNumber() ? left.type : DataType{Type::Int});
    Piece result;
    result.nullable = left.nullable || right.nullable;
    // Beside a decimal, a whole number that stands in the text counts with its own digits.
    const auto digits = [&](const Expression& side, Piece& piece, const Piece& other) {
        // An int would otherwise count with the full precision of its type. Beside a decimal, the
        // literal 100 counts as decimal(3,0), which keeps the precision of the result small. Only
        // the type used for the calculation changes; the SQL of the operand does not.
        if (other.type.type != Type::Decimal || piece.type.type != Type::Int) return;
        const Value* given = &side.value;
        if (side.kind == Kind::Literal) {
            // The result's type now depends on the digits of this literal, so another value could
            // need another translation.
            m_program->fixed[side.index] = true;
            given = &m_program->literals[side.index].value;
        } else if (side.kind != Kind::Constant) {
            return;
        }
        if (const auto* whole = std::get_if<std::int64_t>(given))
            piece.type = {Type::Decimal, 0, static_cast<int>(std::to_string(*whole).size()), 0};
    };
    const Piece leftBefore = left;
    digits(*expression.arguments[0], left, right);
    digits(*expression.arguments[1], right, leftBefore);
    result.type = arithmeticType(operation, left.type, right.type);
    if (result.type.type == Type::UniqueIdentifier) throw failure(8117, "Operand data type uniqueidentifier is invalid for this operator.");
    if (operation == '/' || operation == '%') {
        // Unless the result is an integer, the left side is made real, so that a whole value held
        // as an integer, as in 7 / 2.0, does not lead to integer division.
        const bool whole = result.type.isInteger();
        result.sql = std::string(operation == '/' ? "divide(" : "modulo(") + (whole ? left.sql : "CAST(" + left.sql + " AS REAL)") + ", " +
                     right.sql + ")";
    } else if (operation == '^') {
        // SQLite has no operator for exclusive or.
        result.sql = "bit_xor(" + left.sql + ", " + right.sql + ")";
    } else {
        const bool sums = operation == '+' || operation == '-';
        // Only the left side is opened. The right keeps its brackets, as a - (b - c) would
        // otherwise turn into a - b - c.
        const std::string all = (sums ? continued(left, result.type) : left.sql) + " " + operation + " " + right.sql;
        if (sums) result.open = all;
        result.sql = "(" + all + ")";
    }
    result.sql = checked(result.sql, result.type, operation);
    return result;
}

Piece Translator::caseOf(const Expression& expression) {
    // The arguments are an optional operand, pairs of condition and result, and an optional ELSE.
    // CASE x WHEN 1 THEN 'a' ELSE 'b' END has four of them: first is 1, end is 3, and the one pair
    // starts at 1.
    const std::size_t first = expression.hasOperand ? 1 : 0;
    const std::size_t end = expression.arguments.size() - (expression.hasElse ? 1 : 0);
    std::vector<std::string> conditions;
    std::vector<Piece> results;
    DataType type;
    const Piece operand = expression.hasOperand ? value(*expression.arguments[0]) : Piece();
    for (std::size_t i = first; i < end; i += 2) {
        // The form with an operand is rewritten as one with full conditions, so that each
        // comparison goes through compare() and its rules for types.
        if (expression.hasOperand)
            conditions.push_back(compare(Kind::Equal, again(*expression.arguments[0], operand), value(*expression.arguments[i])));
        else
            conditions.push_back(condition(*expression.arguments[i]));
        results.push_back(value(*expression.arguments[i + 1]));
    }
    if (expression.hasElse) results.push_back(value(*expression.arguments.back()));
    // An untyped NULL has no say in the type. The type must be known from all the results before
    // any of them is converted, hence the two loops.
    for (const Piece& piece : results)
        if (!piece.null) type = commonType(type, piece.type);
    // Without an ELSE, a row that meets no condition gives NULL, whatever the results are.
    Piece result{.sql = "CASE", .type = type, .nullable = !expression.hasElse};
    for (std::size_t i = 0; i < results.size(); ++i) {
        result.nullable = result.nullable || results[i].nullable;
        // char values of different lengths meet as varchar: nothing is to be done to them
        const bool keeps = results[i].type.isText() && type.isText();
        const std::string sql = keeps ? results[i].sql : converted(results[i], type).sql;
        // An ELSE adds a result but no condition, so the result beyond the last condition is the
        // ELSE.
        result.sql += i < conditions.size() ? " WHEN " + conditions[i] + " THEN " + sql : " ELSE " + sql;
    }
    result.sql += " END";
    return result;
}

// Passes the current scope on as the outer one, so that the subquery can refer to columns of the
// query around it.
Piece Translator::scalar(const Expression& expression) {
    checkOrder(*expression.query);
    std::vector<Column> columns;
    Shape shape;
    shape.single = true;
    Piece piece;
    piece.sql = "(" + query(*expression.query, scope, shape, columns) + ")";
    // The number of columns is known only once the subquery has been translated, as that is what
    // fills the list.
    if (columns.size() != 1)
        throw failure(116, "Only one expression can be specified in the select list when the subquery is not "
                           "introduced with EXISTS.");
    piece.type = columns[0].type;
    return piece;
}

// Translates a single expression outside any query into a SELECT of one column. With an unknown
// type the value keeps its own.
std::shared_ptr<Compiled> translateValue(const Expression& value, const DataType& type, Program& program, Catalogue& catalogue,
                                         const TranslatorOptions& options) {
    Translator translator(&program, catalogue, options, false);
    Piece piece = translator.value(value);
    // Kept from before the conversion, because piece is moved from below and comes back with the
    // target type.
    const DataType from = piece.type;
    if (type.type != Type::Unknown) {
        // converted() checks this only for stores, and here it is called without that flag.
        checkImplicit(from, type);
        piece = translator.converted(std::move(piece), type);
    }
    translator.out->sql = "SELECT " + piece.sql;
    Column& column = translator.out->columns.emplace_back();
    column.type = type.type == Type::Unknown ? from : type;
    // out is a member, which a plain return would copy; the move hands over the translator's own
    // reference.
    return std::move(translator.out);
}

} // namespace engine

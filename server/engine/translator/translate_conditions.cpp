/*
 * Translates T-SQL conditions into SQLite's while keeping SQL Server's rules for types, NULLs and
 * texts. condition picks the form by the kind of expression and calls itself for AND, OR and NOT;
 * comparisons go through compare, which refuses, aligns and then writes its two sides. BETWEEN and
 * IN keep their short form as long as the left side can stay as it is, and are otherwise spelled
 * out as single comparisons. Translating a value may add a parameter to out->bindings, and
 * converting may settle its type, so a piece with a binding is fetched through again before its
 * second use.
 */
#include "engine/at_end.h"
#include "engine/errors.h"
#include "engine/translator/translator_core.h"
#include "engine/values/conversions.h"
#include "engine/values/type_rules.h"

#include <utility>

namespace engine {

using Kind = Expression::Kind;
using Piece = Translator::Piece;

namespace {

// Thrown by condition for an expression that yields a value instead of a truth, such as a bare
// column after WHERE.
Error notCondition() { return failure(4145, "An expression of non-boolean type specified in a context where a condition is expected."); }

} // namespace

// Long texts and pictures can be searched, not compared.
void Translator::checkComparable(const Piece& left, const Piece& right, const char* operation) {
    // One long side is enough to refuse, but not if either side is the word NULL, where no values
    // are compared.
    if ((left.type.isLong() || right.type.isLong()) && !left.null && !right.null)
        throw failure(402, "The data types " + typeName(left.type.type) + " and " + typeName(right.type.type) +
                               " are incompatible in the " + operation + " operator.");
}

// True for the word NULL and for a value bound straight from a variable. A bound literal isn't
// given, nor is an expression around a variable, which has no binding of its own.
bool Translator::isGiven(const Piece& piece) const {
    return piece.null || (piece.binding >= 0 && out->bindings[piece.binding].source == Binding::Source::Variable);
}

bool Translator::isAlike(const DataType& a, const DataType& b) {
    // Types of one family need no conversion before a comparison, such as int with decimal or char
    // with nvarchar. Outside the families only the same type is alike.
    return (a.isNumber() && b.isNumber()) || (a.isText() && b.isText()) || (a.isDate() && b.isDate()) || (a.isBinary() && b.isBinary()) ||
           a.type == b.type;
}

// Brings both sides to one type, the one of higher precedence: for a varchar against an int, the
// text becomes a number. A NULL is left alone. A parameter of unknown type takes the type of the
// other side, while an unknown piece without a binding stays as it is.
void Translator::align(Piece& left, Piece& right) {
    // Copies, since the pieces that hold these types are moved from and replaced below.
    const DataType a = left.type, b = right.type;
    if (!isAlike(a, b) && !left.null && !right.null && a.type != Type::Unknown && b.type != Type::Unknown) {
        const bool toLeft = precedenceOf(a.type) > precedenceOf(b.type);
        checkImplicit(toLeft ? b : a, toLeft ? a : b);
        if (toLeft)
            right = converted(std::move(right), a);
        else
            left = converted(std::move(left), b);
    } else if (a.type == Type::Unknown && left.binding >= 0) {
        left = converted(std::move(left), b);
    } else if (b.type == Type::Unknown && right.binding >= 0) {
        right = converted(std::move(right), a);
    }
}

// A parameter may have been given its type by what it was compared with, so it needs a new one.
Piece Translator::again(const Expression& expression, const Piece& first) { return first.binding >= 0 ? value(expression) : first; }

// Takes its pieces by value because align changes them. The result is always in parentheses, which
// allOrAny relies on when it puts the name of an aggregate straight in front.
std::string Translator::compare(Kind kind, Piece left, Piece right) {
    checkComparable(left, right, kind == Kind::Equal ? "equal to" : kind == Kind::NotEqual ? "not equal to" : "comparison");
    align(left, right);
    // Read only after align, which may have replaced the text of either side.
    std::string x = left.sql, y = right.sql;
    // Two fixed binaries of the same length are filled up alike and compare as they stand.
    // Otherwise 0x01 and 0x0100 must be equal, so both sides lose the zeros at their end.
    const bool sameSize = left.type.length == right.type.length && left.type.type != Type::VarBinary && right.type.type != Type::VarBinary;
    if (left.type.isBinary() && right.type.isBinary() && !sameSize) { // zeros at the end don't count
        x = "without_zeros(" + x + ")";
        y = "without_zeros(" + y + ")";
    }
    // With a column on either side SQLite takes the column's own collation. Between two values it
    // would compare bytes, so the collation has to be named; on the left side it holds for the
    // whole comparison.
    if (!left.column && !right.column && (left.type.isText() || right.type.isText())) x += " COLLATE SQLSERVER";
    if (!m_options.ansiNulls && (kind == Kind::Equal || kind == Kind::NotEqual)) {
        // A NULL from a variable or the word NULL finds what is NULL.
        if (isGiven(left) || isGiven(right)) {
            if (kind == Kind::Equal) return "(" + x + " IS " + y + ")";
            // IS NOT serves only if both sides are given. With a column on one side it would also
            // find the rows where the column is NULL, which c <> 5 must not do. The CASE therefore
            // asks for IS NOT NULL if the given side is NULL, and otherwise compares as usual.
            if (isGiven(left) && isGiven(right)) return "(" + x + " IS NOT " + y + ")";
            const std::string& given = isGiven(right) ? right.sql : left.sql;
            const std::string& other = isGiven(right) ? left.sql : right.sql;
            return "(CASE WHEN " + given + " IS NULL THEN " + other + " IS NOT NULL ELSE " + x + " <> " + y + " END)";
        }
    }
    const char* symbol = kind == Kind::Equal       ? " = "
                         : kind == Kind::NotEqual  ? " <> "
                         : kind == Kind::Less      ? " < "
                         : kind == Kind::LessEqual ? " <= "
                         : kind == Kind::Greater   ? " > "
                                                   : " >= ";
    return "(" + x + symbol + y + ")";
}

namespace {

// Joins many conditions evenly, as SQLite's trees may not grow too deep.
std::string balanced(const std::vector<std::string>& parts, std::size_t first, std::size_t last, const char* word) {
    // The range must not be empty, or the halving would never end. Five parts are split at 2 and
    // give ((a b) (c (d e))), three levels deep instead of four, and a thousand parts need about
    // ten levels. The order of the parts stays the same.
    if (last - first == 1) return parts[first];
    const std::size_t middle = first + (last - first) / 2;
    return "(" + balanced(parts, first, middle, word) + word + balanced(parts, middle, last, word) + ")";
}

} // namespace

// Whether a LIKE's pattern begins with letters, as far as its text says, so that an index finds what fits it.
bool Translator::beginsPlain(const Expression& pattern) const {
    const Value* given = nullptr;
    switch (pattern.kind) {
    case Kind::Add: {
        const Expression& first = *pattern.arguments[0];
        // Only the leftmost part of a sum matters. 'ab' + @x begins plain and '%' + @x doesn't,
        // while a sum that starts with something else, such as @x + '%', is taken to be plain
        // without a look at its value.
        return first.kind == Kind::Add || first.kind == Kind::Literal || first.kind == Kind::Constant ? beginsPlain(first) : true;
    }
    case Kind::Literal: given = &m_program->literals[pattern.index].value; break;
    case Kind::Constant: given = &pattern.value; break;
    // A pattern that is a lone variable or column tells nothing about its beginning, so it gets no
    // range.
    default: return false;
    }
    const auto* text = std::get_if<std::string>(given);
    // An empty text has no first letter to search by, and a literal that isn't text doesn't count
    // either.
    return text && !text->empty() && std::string_view("%_[").find((*text)[0]) == std::string_view::npos;
}

std::string Translator::between(const Expression& expression) {
    const Piece left = value(*expression.arguments[0]);
    const Piece low = value(*expression.arguments[1]), high = value(*expression.arguments[2]);
    // SQLite's BETWEEN has one left side for both bounds, so it fits only if that side needs no
    // conversion. With an int between '1' and 5.5 each bound needs its own, and compare is used
    // twice; it also handles the zeros of binaries and refuses long types.
    const bool once =
        left.binding < 0 && isAlike(left.type, low.type) && isAlike(left.type, high.type) && !left.type.isLong() && !left.type.isBinary();
    const std::string text = once ? "(" + collated(left) + " BETWEEN " + low.sql + " AND " + high.sql + ")"
                                  : "(" + compare(Kind::GreaterEqual, left, low) + " AND " +
                                        compare(Kind::LessEqual, again(*expression.arguments[0], left), high) + ")";
    // NOT goes around the whole test, so an unknown result stays unknown.
    return expression.negated ? "(NOT " + text + ")" : text;
}

std::string Translator::like(const Expression& expression) {
    const Expression& left = *expression.arguments[0];
    // A collation with _AI in its name ignores accents, so accents are taken off the subject, the
    // pattern and the escape alike.
    const bool isUnaccented = left.kind == Kind::Collate && upper(left.name).find("_AI") != std::string::npos;
    const auto textOf = [&](Piece piece) {
        const std::string text = piece.type.isText() ? piece.sql : converted(std::move(piece), {Type::VarChar, DataType::Max}).sql;
        return isUnaccented ? "unaccented(" + text + ")" : text;
    };
    const Piece subject = value(left);
    const std::string text = textOf(subject);
    const std::string pattern = textOf(value(*expression.arguments[1]));
    const bool escapes = expression.arguments.size() > 2;
    // SQLite's function takes the pattern first and the text second, the reverse of the operator's
    // order.
    const std::string sql =
        "like(" + pattern + ", " + text + (escapes ? ", " + textOf(value(*expression.arguments[2])) : std::string()) + ")";
    // Leaves before the range is added: a negated LIKE looks for rows that mostly lie outside of
    // it.
    if (expression.negated) return "(NOT " + sql + ")";
    if (escapes || isUnaccented || !subject.column || subject.type.isLong() || !beginsPlain(*expression.arguments[1])) return sql;
    // For name LIKE 'Sm%' the two bounds let an index on the column find the candidates, and
    // like() still decides on each of them. The range only narrows the search.
    return "(" + text + " BETWEEN like_from(" + pattern + ") AND like_to(" + pattern + ") AND " + sql + ")";
}

// Whether IN may compare the two as they stand. Binary values of two types may differ in the zeros at their end.
bool Translator::isSameKind(const DataType& a, const DataType& b) { return isAlike(a, b) && (!a.isBinary() || a.type == b.type); }

// The short form serves as long as nothing has to be done to the left side.
std::string Translator::inList(const Expression& expression) {
    const Piece left = value(*expression.arguments[0]);
    std::string list;
    bool simple = true;
    for (std::size_t i = 1; i < expression.arguments.size(); ++i) {
        Piece right = value(*expression.arguments[i]);
        checkComparable(left, right, "equal to");
        if (!isSameKind(left.type, right.type) && !right.null) {
            // A right side of lower precedence is converted in place. If the left side is the
            // lower one, it would have to change for this item alone: in name IN ('1', 2) a
            // varchar name is compared as text with '1' but as a number with 2.
            if (precedenceOf(left.type.type) > precedenceOf(right.type.type))
                right = converted(std::move(right), left.type);
            else
                simple = false;
        }
        if (!m_options.ansiNulls && isGiven(right)) simple = false; // a NULL finds what is NULL
        list += (i > 1 ? ", " : "") + right.sql;
    }
    std::string text = "(" + collated(left) + " IN (" + list + "))";
    if (!simple) {
        // The long form starts afresh, as each comparison aligns its own pair: the items are
        // translated again, and the left side too if it is a parameter.
        std::vector<std::string> parts;
        for (std::size_t i = 1; i < expression.arguments.size(); ++i)
            parts.push_back(compare(Kind::Equal, again(*expression.arguments[0], left), value(*expression.arguments[i])));
        text = balanced(parts, 0, parts.size(), " OR ");
    }
    return expression.negated ? "(NOT " + text + ")" : text;
}

std::string Translator::condition(const Expression& expression) {
    spend(0);
    switch (expression.kind) {
    case Kind::And:
    case Kind::Or: {
        std::vector<std::string> parts;
        // Puts the flag back when the case is left, also by an exception, so that it doesn't reach
        // the conditions outside.
        const AtEnd leave{[this, wasChoice = m_isChoice] { m_isChoice = wasChoice; }};
        for (const ExpressionPtr& argument : expression.arguments) {
            parts.push_back(condition(*argument));
            // Set only after the first argument, so the first is translated as usual and the later
            // ones as depending on it. A condition within a query that has sources keeps the flag
            // as it was.
            m_isChoice = m_isChoice || !scope || scope->sources.empty(); // IF ISDATE(@x) = 1 AND @x > ...
        }
        return balanced(parts, 0, parts.size(), expression.kind == Kind::And ? " AND " : " OR ");
    }
    case Kind::Not: return "(NOT " + condition(*expression.arguments[0]) + ")";
    case Kind::Equal:
    case Kind::NotEqual:
    case Kind::Less:
    case Kind::LessEqual:
    case Kind::Greater:
    case Kind::GreaterEqual: return compare(expression.kind, value(*expression.arguments[0]), value(*expression.arguments[1]));
    case Kind::IsNull: return "(" + value(*expression.arguments[0]).sql + " IS NULL)";
    case Kind::IsNotNull: return "(" + value(*expression.arguments[0]).sql + " IS NOT NULL)";
    case Kind::Between: return between(expression);
    case Kind::Like: return like(expression);
    case Kind::InList: return inList(expression);
    case Kind::InQuery:
    case Kind::Any:
    case Kind::All: return inQuery(expression);
    case Kind::Exists: {
        // The columns are collected only because query asks for them; EXISTS puts no limit on
        // their number. The current scope is passed on, so the sub-query can refer to the outer
        // tables.
        checkOrder(*expression.query);
        std::vector<Column> columns;
        return "EXISTS (" + query(*expression.query, scope, {.exists = true}, columns) + ")";
    }
    case Kind::Contains: return contains(expression);
    case Kind::Call:
        if (expression.name == "update") // UPDATE(column) in a trigger
            if (expression.arguments.size() == 1 && expression.arguments[0]->kind == Kind::Column) {
                const std::string& column = expression.arguments[0]->name;
                // The column is checked against the rows of the trigger's table. Where the
                // catalogue has no inserted, the name goes through unchecked. A call by another
                // name isn't a condition and ends in error 4145.
                const std::shared_ptr<const Table> rows = m_catalogue.table({.object = "inserted"});
                if (rows && rows->find(column) < 0) throw failure(207, "Invalid column name '" + column + "'.");
                return "(is_updated(" + quotedText(column) + "))";
            }
        throw notCondition();
    default: throw notCondition();
    }
}

// x > ALL (SELECT ...), x < ANY (SELECT ...): a NULL among the values leaves it open unless another decides.
std::string Translator::allOrAny(const Expression& expression) {
    checkOrder(*expression.query);
    std::vector<Column> columns;
    Shape shape;
    shape.named = true;
    const std::string rows = query(*expression.query, scope, shape, columns);
    if (columns.size() != 1)
        throw failure(116, "Only one expression can be specified in the select list when the subquery is not "
                           "introduced with EXISTS.");
    // The left side is written inside the SELECT over the sub-query's rows, one level deeper than
    // where it stood, and m_deeper says so while it is translated.
    const bool before = std::exchange(m_deeper, true);
    const std::string holds = compare(expression.comparison, value(*expression.arguments[0]), {.sql = "c1", .type = columns[0].type});
    m_deeper = before;
    const bool all = expression.kind == Kind::All;
    // With 5 > ALL over 1 and NULL, min is 1 and count is 1 of 2 rows, so the result is NULL; over
    // 7 and NULL, min is 0 and the result is 0. Without rows neither test holds, and ELSE gives 1
    // for ALL and 0 for ANY.
    return std::string("(SELECT CASE WHEN ") + (all ? "min" : "max") + holds + (all ? " = 0 THEN 0" : " = 1 THEN 1") + " WHEN count" +
           holds + " < count(*) THEN NULL ELSE " + (all ? "1" : "0") + " END FROM (" + rows + "))";
}

std::string Translator::inQuery(const Expression& expression) {
    bool negated = expression.negated;
    // <> ALL is the same as NOT IN, and = ANY the same as IN, so both use SQLite's IN. The other
    // comparisons, = ALL among them, have to look at the rows through allOrAny.
    if (expression.kind == Kind::All && expression.comparison == Kind::NotEqual)
        negated = true;
    else if (expression.kind == Kind::All || (expression.kind == Kind::Any && expression.comparison != Kind::Equal))
        return allOrAny(expression);
    checkOrder(*expression.query);
    Piece left = value(*expression.arguments[0]);
    std::vector<Column> columns;
    // The type of the sub-query's column is known only after it has been translated, so this first
    // text may be replaced below.
    std::string inner = query(*expression.query, scope, {}, columns);
    if (columns.size() != 1)
        throw failure(116, "Only one expression can be specified in the select list when the subquery is not "
                           "introduced with EXISTS.");
    const DataType right = columns[0].type;
    if (!isSameKind(left.type, right) && right.type != Type::Unknown && left.type.type != Type::Unknown) {
        // If the left side has precedence, as an int before a varchar column, the sub-query is
        // translated again with the left type as its wanted type. columns is emptied first,
        // because it still holds the result of the first pass. In the other case converting the
        // left side is enough.
        if (precedenceOf(left.type.type) > precedenceOf(right.type)) {
            const std::vector<DataType> types{left.type};
            Shape shape;
            shape.types = &types;
            columns.clear();
            inner = query(*expression.query, scope, shape, columns);
        } else {
            left = converted(std::move(left), right);
        }
    }
    const std::string text = "(" + collated(left) + " IN (" + inner + "))";
    return negated ? "(NOT " + text + ")" : text;
}

std::shared_ptr<Compiled> translateCondition(const Expression& condition, Program& program, Catalogue& catalogue,
                                             const TranslatorOptions& options) {
    Translator translator(&program, catalogue, options, false);
    // The statement yields one row if the condition holds and none if it is false or NULL, so the
    // caller has to look for a row, not at its value.
    translator.out->sql = "SELECT 1 WHERE " + translator.condition(condition); // which stops at the first that decides
    Column& column = translator.out->columns.emplace_back();
    column.type.type = Type::Bit;
    return std::move(translator.out);
}

} // namespace engine

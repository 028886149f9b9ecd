/*
 * Turns a parsed T-SQL query into the text of one SQLite SELECT and a list of the columns it
 * returns. The method query calls itself for the two sides of a UNION, EXCEPT or INTERSECT and
 * hands a simple SELECT to plain, which translates the clauses one by one. Their order matters
 * because they share the Scope: FROM fills its sources, GROUP BY its groups, and the select list
 * is checked against both. A Shape says what the caller needs, such as columns named c1, c2 or
 * values of given types. translateSelect and translateCursor each run a new Translator and move
 * its result out.
 */
#include "engine/at_end.h"
#include "engine/errors.h"
#include "engine/translator/translator_core.h"
#include "engine/values/conversions.h"
#include "engine/values/type_rules.h"

#include <algorithm>
#include <utility>

namespace engine {

using Kind = Expression::Kind;
using Piece = Translator::Piece;

namespace {

// An alias wins over the column's own name. An expression that is no plain column and has no alias
// gives an empty name, which sourceOf refuses if the query stands in FROM without a column list.
std::string itemName(const Item& item) {
    if (!item.alias.empty()) return item.alias;
    return item.expression->kind == Kind::Column ? item.expression->name : std::string();
}

// Sets `number` only when it returns true, so callers give it a start value. A Kind::Literal does
// not count here: its value sits in the program's literals, where isTopOne looks for itself.
bool isWhole(const Expression& expression, std::int64_t& number) {
    if (expression.kind != Kind::Constant) return false;
    const auto* integer = std::get_if<std::int64_t>(&expression.value);
    if (integer) number = *integer;
    return integer;
}

} // namespace

// `rows` is the query without its order and limit.
std::string Translator::limit(const Query& query, const std::string& rows) {
    // `offset` is read without a test, so a query with `fetch` must have one too. An offset alone
    // gives LIMIT -1, which SQLite takes as no limit.
    if (query.fetch || query.offset) {
        const std::string count = query.fetch ? converted(value(*query.fetch), {Type::BigInt}).sql : "-1";
        return " LIMIT " + count + " OFFSET " + converted(value(*query.offset), {Type::BigInt}).sql;
    }
    if (!query.top) return {};
    // The share is taken of the whole result, so the text of the query is repeated inside the
    // LIMIT. A part of a row counts as a row: 10 percent of 25 rows is 2.5, and ceiling makes it
    // 3.
    if (query.topPercent)
        return " LIMIT (SELECT CAST(\"ceiling\"(count(*) * " + converted(value(*query.top), {Type::Float}).sql +
               " / 100.0) AS INTEGER) FROM (" + rows + "))";
    return " LIMIT " + converted(value(*query.top), {Type::BigInt}).sql;
}

namespace {

[[noreturn]] void refuseOrder() {
    throw failure(306, "The text, ntext, and image data types cannot be compared or sorted, except when using IS NULL "
                       "or LIKE operator.");
}

} // namespace

// Each term ends with a position in the select list, counted from 1, or with position 0 and an
// expression to sort by. A whole number is a position, a name without qualifier is looked up among
// the result's names, and anything else is translated and compared with the signatures in `items`.
// `strict` refuses a term that none of these ways finds. Unless `items` is empty, it must run
// parallel to `columns`.
std::vector<Translator::Sorting> Translator::sortings(const Query& query, const std::vector<Column>& columns,
                                                      const std::vector<std::string>& items, bool strict) {
    std::vector<Sorting> result;
    for (const Order& order : query.order) {
        Sorting& sorting = result.emplace_back();
        sorting.descending = order.descending;
        std::int64_t number = 0;
        if (isWhole(*order.expression, number)) {
            if (number < 1 || number > static_cast<std::int64_t>(columns.size()))
                throw failure(108, "The ORDER BY position number " + std::to_string(number) +
                                       " is out of range of the number of items in the select list.");
            sorting.position = static_cast<std::size_t>(number);
        } else if (order.expression->kind == Kind::Column && order.expression->qualifier.empty()) {
            for (std::size_t i = 0; i < columns.size(); ++i) {
                if (!equalsNoCase(columns[i].name, order.expression->name)) continue;
                // A second column of the same name makes the term ambiguous: with SELECT a, b AS a
                // and ORDER BY a, the first match sets position 1 and the second one throws.
                if (sorting.position) throw failure(209, "Ambiguous column name '" + order.expression->name + "'.");
                if (!sorting.position) sorting.position = i + 1;
            }
        }
        if (!sorting.position) {
            if (query.set != Query::Set::None)
                throw failure(104, "ORDER BY items must appear in the select list if the statement contains a UNION, "
                                   "INTERSECT or EXCEPT operator.");
            // A name that is not in the result may still belong to a source, so it is translated
            // like any other expression. If an item has the same signature, its position is used
            // and the value need not be computed twice.
            const Piece piece = value(*order.expression);
            const std::string wanted = signature(piece.sql);
            for (std::size_t i = 0; i < items.size() && !sorting.position; ++i)
                if (items[i] == wanted) sorting.position = i + 1;
            if (!sorting.position && strict)
                throw failure(145, "ORDER BY items must appear in the select list if SELECT DISTINCT is specified.");
            if (piece.type.isLong()) refuseOrder();
            sorting.expression = collated(piece);
        }
        // A position that came from a number or a name has not had its type looked at yet, so the
        // result's column is checked here.
        if (sorting.position && columns[sorting.position - 1].type.isLong()) refuseOrder();
        // The term in hand is already in `result` and counts as one, so only a count above one
        // means a repetition.
        const auto isSame = [&](const Sorting& other) {
            return other.position == sorting.position && other.expression == sorting.expression;
        };
        if (std::count_if(result.begin(), result.end(), isSame) > 1)
            throw failure(169, "A column has been specified more than once in the order by list. Columns in the order by list must be "
                               "unique.");
    }
    return result;
}

// The position wins over the expression, because sortings fills both when it finds a term by its
// signature.
std::string Translator::orderBy(const std::vector<Sorting>& sortings) {
    std::string result;
    for (const Sorting& sorting : sortings)
        result += (result.empty() ? " ORDER BY " : ", ") + (sorting.position ? std::to_string(sorting.position) : sorting.expression) +
                  (sorting.descending ? " DESC" : "");
    return result;
}

// `rows` has its columns named c1, c2 ...; what else it is sorted by is added to it.
std::string Translator::withTies(const Query& query, const std::string& items, const std::string& rest, std::size_t columns,
                                 const std::vector<Sorting>& sortings) {
    if (sortings.empty()) throw failure(1062, "The TOP N WITH TIES clause is not allowed without a corresponding ORDER BY clause.");
    if (query.topPercent) throw failure(50000, "TOP ... PERCENT WITH TIES is not supported.");
    std::string keys, order, names;
    for (const Sorting& sorting : sortings) {
        // Sort keys outside the select list become extra columns. They are numbered by the length
        // of `order` so far, which grows with each term, so no two names are alike: two such keys
        // without DESC become k0 and k2.
        const std::string name = sorting.position ? "c" + std::to_string(sorting.position) : "k" + std::to_string(order.size());
        if (!sorting.position) keys += ", " + sorting.expression + " AS " + name;
        order += (order.empty() ? "" : ", ") + name + (sorting.descending ? " DESC" : "");
    }
    for (std::size_t i = 1; i <= columns; ++i) names += (i > 1 ? ", c" : "c") + std::to_string(i);
    // rank gives equal keys the same place and then skips: keys 9, 7, 7, 5 in descending order get
    // the places 1, 2, 2, 4, so TOP 2 returns three rows. The outer list names only c1, c2 and so
    // on, which keeps the extra keys and `place` out of the result. With DISTINCT there are no
    // extra keys, since sortings is strict then.
    return "SELECT " + names + " FROM (SELECT *, rank() OVER (ORDER BY " + order + ") AS place FROM (SELECT " +
           (query.distinct ? "DISTINCT " : "") + items + keys + rest +
           ")) WHERE place <= " + converted(value(*query.top), {Type::BigInt}).sql + " ORDER BY place";
}

// SELECT @x = @x + ... ORDER BY: the rows are sorted first, and then each one sees what the one before has left.
std::string Translator::inOrder(const std::string& items, const std::string& rest) {
    // The clauses in `rest`, with their order and limit, go into o, which yields just the source
    // columns that the items name. The items then read them from there. For "?1 || t1.c2, t1.c2"
    // the list holds t1.c2 once, and the items become "?1 || o.k0, o.k0".
    std::vector<std::string> columns;
    const std::string later = exchanged(items, scope, [&](const std::string& reference) {
        // Parameters keep their numbers, since both parts stay in one statement.
        if (reference[0] == '?') return reference;
        auto at = std::ranges::find(columns, reference) - columns.begin();
        if (at == std::ssize(columns)) columns.push_back(reference);
        return "o.k" + std::to_string(at);
    });
    // A SELECT needs at least one column, so items that name none still get one row of o for each
    // row found.
    std::string named = columns.empty() ? "1" : "";
    for (std::size_t i = 0; i < columns.size(); ++i) named += (i ? ", " : "") + columns[i] + " AS k" + std::to_string(i);
    // MATERIALIZED makes SQLite work out o on its own. Folded into the outer SELECT, the items
    // might be evaluated before the rows are sorted.
    return "WITH o AS MATERIALIZED (SELECT " + named + rest + ") SELECT " + later + " FROM o";
}

std::string Translator::query(const Query& query, Scope* outer, const Shape& shape, std::vector<Column>& columns,
                              std::vector<int>* variables) {
    // From here until this call ends, the query's common tables can be found by whatever is
    // translated inside it, the two sides of a set operation included.
    m_with.push_back(&query);
    const AtEnd leave{[this, mask = m_mask] { // what the query shows is masked already
        m_with.pop_back();
        m_mask = mask;
    }};
    // A query whose limit is 100 leaves m_deepest as it stands, so such a subquery does not undo
    // the limit that an enclosing query has set.
    if (query.recursion != 100) m_deepest = query.recursion;
    if (query.xml && !shape.elements) return xml(query, outer, shape, columns);
    if (query.set == Query::Set::None) {
        Scope own;
        own.outer = outer;
        const InScope in(*this, own);
        return plain(query, shape, columns, variables);
    }
    // The columns of both sides take a common type, so their types are found first.
    std::vector<Column> left, right;
    // `variables` is not passed on, so an assignment in either side ends in error 141 in items.
    // Only the left side gets column names, because a compound SELECT takes them from its first
    // part.
    std::string leftSql = this->query(*query.left, outer, {shape.named, shape.types, shape.stores}, left);
    std::string rightSql = this->query(*query.right, outer, {false, shape.types, shape.stores}, right);
    if (left.size() != right.size())
        throw failure(205, "All queries combined using a UNION, INTERSECT or EXCEPT operator must have an equal number "
                           "of expressions in their target lists.");
    std::vector<DataType> types;
    bool leftDiffers = false, rightDiffers = false;
    // Tells whether a side needs a conversion. Types of one family, such as two integer types, may
    // stay as they are, and so may an Unknown one. Decimals differ only by their scale: a
    // decimal(9,2) is converted if the common type has scale 4.
    const auto differs = [](const DataType& type, const DataType& common) {
        if (type.type == Type::Unknown || type.type == common.type) return type.type == Type::Decimal && type.scale != common.scale;
        return !(type.isText() && common.isText()) && !(type.isInteger() && common.isInteger()) && !(type.isDate() && common.isDate());
    };
    for (std::size_t i = 0; i < left.size(); ++i) {
        if (query.set != Query::Set::UnionAll && (left[i].type.isLong() || right[i].type.isLong()))
            throw failure(5335, "The data type " + typeName((left[i].type.isLong() ? left : right)[i].type.type) +
                                    " cannot be used as an operand to the UNION, INTERSECT or EXCEPT operators because "
                                    "it is not comparable.");
        types.push_back(commonType(left[i].type, right[i].type));
        leftDiffers = leftDiffers || differs(left[i].type, types[i]);
        rightDiffers = rightDiffers || differs(right[i].type, types[i]);
    }
    // If the caller gave types, both sides were converted to them the first time. Otherwise only a
    // side that differs is translated again, with the common types for addItem to convert to. Its
    // columns must be emptied before that, because addItem takes their number as the place of the
    // next item.
    if (!shape.types && leftDiffers) {
        left.clear();
        leftSql = this->query(*query.left, outer, {shape.named, &types}, left);
    }
    if (!shape.types && rightDiffers) {
        right.clear();
        rightSql = this->query(*query.right, outer, {false, &types}, right);
    }
    columns = left;
    for (std::size_t i = 0; i < columns.size(); ++i) {
        columns[i].type = shape.types ? (*shape.types)[i] : types[i];
        // Names come from the left side alone, but a NULL can come from either. Values from two
        // queries no longer form an identity.
        columns[i].nullable = left[i].nullable || right[i].nullable;
        columns[i].identity = false;
    }
    // SQLite allows ORDER BY and LIMIT only after the last part of a compound SELECT, and it reads
    // the parts from left to right. So a side with an order or limit of its own is enclosed, and
    // so is a compound right side: a EXCEPT (b UNION c) would otherwise be read as (a EXCEPT b)
    // UNION c.
    const auto enclosed = [](const Query& part, const std::string& sql, bool right) {
        return !part.order.empty() || part.top || part.offset || (right && part.set != Query::Set::None) ? "SELECT * FROM (" + sql + ")"
                                                                                                         : sql;
    };
    const char* word = query.set == Query::Set::Union      ? " UNION "
                       : query.set == Query::Set::UnionAll ? " UNION ALL "
                       : query.set == Query::Set::Except   ? " EXCEPT "
                                                           : " INTERSECT ";
    std::string sql = enclosed(*query.left, leftSql, false) + word + enclosed(*query.right, rightSql, true);
    sql += orderBy(sortings(query, columns, {}, true));
    // The scopes of the two sides are gone by now, so the limit is translated in an empty one that
    // leads on to the outer query.
    Scope none;
    none.outer = outer;
    const InScope in(*this, none);
    return sql + limit(query, {});
}

// Must run before the select list is translated, since addStar looks up its columns in the
// signatures that are gathered here.
std::string Translator::groupBy(const Query& query) {
    Scope& own = *scope;
    std::string sql;
    for (const ExpressionPtr& group : query.group) {
        ++own.aggregateDepth; // its own columns are in their place
        Scope* const before = scope;
        const bool inlined = std::exchange(m_inline, m_inline || m_program);
        const Piece piece = value(*group);
        if (piece.type.isLong()) refuseOrder();
        m_inline = inlined;
        scope = before;
        --own.aggregateDepth;
        own.groups.insert(signature(piece.sql));
        // a bare number would mean a column's position
        sql += (sql.empty() ? " GROUP BY " : ", ") + (piece.column ? piece.sql : "(" + collated(piece) + ")");
    }
    return sql;
}

// Adds one result column. `items` and `columns` grow together, so one index means the same item in
// the signatures, the SQL texts and the columns.
void Translator::addItem(Items& items, Piece piece, std::string name, const Query& query, const Shape& shape,
                         std::vector<Column>& columns) {
    const std::size_t at = columns.size();
    // Taken before masking and conversion, because sortings compares it with the signature of an
    // expression that has gone through neither. Without an ORDER BY, an empty string keeps the
    // vectors in step.
    items.signatures.push_back(query.order.empty() ? std::string() : signature(piece.sql));
    piece = masked(std::move(piece));
    if (shape.types) {
        if (at >= shape.types->size())
            throw failure(121, "The select list for the INSERT statement contains more items than the insert list. "
                               "The number of SELECT values must match the number of INSERT columns.");
        // Converting may turn a plain column into an expression, so the flag stays only if it held
        // both before and after.
        const bool column = piece.column;
        piece = converted(std::move(piece), (*shape.types)[at], shape.stores);
        piece.column = column && piece.column;
    }
    if (query.distinct && piece.type.isLong())
        throw failure(421, "The " + typeName(piece.type.type) + " data type cannot be selected as DISTINCT because it is not comparable.");
    Column& column = columns.emplace_back();
    column.name = std::move(name);
    column.type = piece.type;
    column.nullable = piece.nullable;
    column.identity = piece.identity;
    column.computed = piece.computed || piece.table.empty();
    column.table = piece.table;
    column.baseColumn = piece.baseColumn;
    items.sql.push_back(collated(piece));
}

// All columns, or those of one source.
void Translator::addStar(Items& items, const std::string& wanted, const Query& query, const Shape& shape, std::vector<Column>& columns) {
    Scope& own = *scope;
    bool found = false;
    for (const SourceInfo& source : own.sources) {
        if (!wanted.empty() && !equalsNoCase(source.alias, wanted)) continue;
        found = true;
        for (const SourceColumn& column : source.columns) {
            Piece piece = columnPiece(source, column);
            // In a grouped query, each column that the star stands for must be one of the groups.
            // An offender is only noted here; plain throws for the first one after the other
            // clauses are translated.
            if (own.grouped && !own.groups.contains(signature(piece.sql))) own.loose.push_back(source.alias + "." + column.name);
            addItem(items, std::move(piece), column.name, query, shape, columns);
        }
    }
    if (found) return;
    // Without a prefix, finding nothing means that the query has no sources at all.
    if (wanted.empty()) throw failure(263, "Must specify table to select from.");
    throw failure(107, "The column prefix '" + wanted + "' does not match with a table name or alias name used in the query.");
}

Translator::Items Translator::items(const Query& query, const Shape& shape, std::vector<Column>& columns, std::vector<int>* variables) {
    Items items;
    m_mask.clear(); // conditions may compare what they don't show
    // EXISTS only asks whether a row comes, so a lone star becomes the constant 1. A star with a
    // prefix or without any source is still expanded, because addStar has errors to raise for
    // these.
    if (shape.exists && query.items.size() == 1 && query.items[0].expression->kind == Kind::Star && !scope->sources.empty() &&
        query.items[0].expression->qualifier.object.empty() && !query.distinct && !scope->grouped && query.order.empty()) {
        columns.emplace_back();
        items.sql.emplace_back("1"); // to name all columns costs time with each new text
        return items;
    }
    for (const Item& item : query.items) {
        if (item.expression->kind == Kind::Star) {
            addStar(items, item.expression->qualifier.object, query, shape, columns);
        } else {
            if (item.variable >= 0 && !variables)
                throw failure(141, "A SELECT statement that assigns a value to a variable must not be combined with "
                                   "data-retrieval operations.");
            if (item.increment && query.into.empty())
                throw failure(177, "The IDENTITY function can only be used when the SELECT statement has an INTO clause.");
            Piece piece = value(*item.expression);
            // An increment of 1 keeps the text that value has made.
            if (item.increment > 1) piece.sql = nextIdentity({}, item.increment);
            addItem(items, std::move(piece), itemName(item), query, shape, columns);
            if (item.expression->kind == Kind::Literal && !shape.types)
                m_program->fixed[item.expression->index] = true; // its length is the column's
        }
        // resize fills only the new places, so `variables` stays parallel to `columns`, even when
        // a star has added several at once.
        if (variables) variables->resize(columns.size(), item.variable);
    }
    return items;
}

// TOP 1, so that no second row can come.
bool Translator::isTopOne(const Query& query) {
    if (!query.top || query.topPercent || query.topTies) return false;
    std::int64_t number = 0;
    // The literal's value now decides how the text is built, since only_one is left out for a 1,
    // so that literal is marked in `fixed`.
    if (query.top->kind != Kind::Literal) return isWhole(*query.top, number) && number == 1;
    const auto* given = std::get_if<std::int64_t>(&m_program->literals[query.top->index].value);
    const bool isOne = given && *given == 1;
    if (isOne) m_program->fixed[query.top->index] = true;
    return isOne;
}

std::string Translator::plain(const Query& query, const Shape& shape, std::vector<Column>& columns, std::vector<int>* variables) {
    Scope& own = *scope;
    // FROM comes first because it fills own.sources, which the names in the later clauses refer
    // to.
    const std::string fromSql = query.from.empty() ? std::string() : " FROM " + fromList(query.from);
    if (query.where && aggregates(*query.where))
        throw failure(147, "An aggregate may not appear in the WHERE clause unless it is in a subquery contained in a "
                           "HAVING clause or a select list, and the column being aggregated is an outer reference.");
    // The filters of the sources are added to the condition, so there may be a WHERE even if the
    // query has none.
    std::string whereSql = filtered(query.where ? condition(*query.where) : std::string(), 0, own.sources.size());
    if (!whereSql.empty()) whereSql.insert(0, " WHERE ");
    bool aggregated = !query.group.empty() || query.having;
    for (const Item& item : query.items) aggregated = aggregated || aggregates(*item.expression);
    for (const Order& order : query.order) aggregated = aggregated || aggregates(*order.expression);
    // Set after FROM and WHERE, which deal with rows before they are grouped, and before the
    // select list, where addStar reads it. One aggregate in the select list or in ORDER BY is
    // enough to make the query a grouped one.
    own.grouped = aggregated;
    own.distinct = query.distinct;
    const std::string groupSql = groupBy(query);
    const Items found = items(query, shape, columns, variables);
    if (shape.types && columns.size() < shape.types->size())
        throw failure(120, "The select list for the INSERT statement contains fewer items than the insert list. The "
                           "number of SELECT values must match the number of INSERT columns.");
    const std::string havingSql = query.having ? " HAVING " + condition(*query.having) : std::string();
    // An assigning SELECT gets no positions to sort by. inOrder puts another select list in the
    // place of this one, so a number would point to the wrong column. With no columns given, ORDER
    // BY 1 ends in error 108.
    const std::vector<Sorting> sorting =
        variables ? sortings(query, {}, {}, false) : sortings(query, columns, found.signatures, query.distinct);
    if (!own.loose.empty())
        throw failure(8120, "Column '" + own.loose.front() +
                                "' is invalid in the select list because it is not contained in either an aggregate "
                                "function or the GROUP BY clause.");
    own.grouped = own.distinct = false;
    // Without FROM, or with aggregates but no GROUP BY, at most one row can come, so there is
    // nothing for only_one to check.
    const bool one = query.from.empty() || (aggregated && query.group.empty());
    // isTopOne stands last because it may mark the literal as fixed, which should happen only if
    // its answer counts.
    const bool single = shape.single && found.sql.size() == 1 && !one && !isTopOne(query);
    // An aggregate over outer columns alone would be the outer query's.
    const auto isOwn = [&](const SourceInfo& source) { return found.sql[0].find(source.sqlAlias + ".") != std::string::npos; };
    const std::string rest = fromSql + whereSql + groupSql + havingSql;
    // Here only_one can be an aggregate straight over the rows, without a query around it. The
    // ORDER BY is dropped, since it would sort a single result row.
    if (single && !aggregated && !query.distinct && !query.top && !query.offset && std::ranges::any_of(own.sources, isOwn))
        return "SELECT only_one(" + found.sql[0] + ")" + rest;
    std::string items;
    for (std::size_t i = 0; i < found.sql.size(); ++i) {
        items += (i ? ", " : "") + found.sql[i];
        // The names are needed wherever an enclosing text refers to them: in only_one(c1), in the
        // list that withTies writes, and in the columns that sourceOf hands out.
        if (shape.named || single || query.topTies) items += " AS c" + std::to_string(i + 1);
    }
    items += furtherColumns(shape, !aggregated && !query.distinct && !query.topTies);
    const std::string start = query.distinct ? "SELECT DISTINCT " : "SELECT ";
    std::string sql;
    if (query.topTies) {
        sql = withTies(query, items, rest, found.sql.size(), sorting);
    } else {
        const std::string end = orderBy(sorting) + limit(query, query.topPercent ? start + items + rest : "");
        sql = variables && out->accumulates && !sorting.empty() && !aggregated ? inOrder(items, rest + end) : start + items + rest + end;
    }
    return single ? "SELECT only_one(c1) FROM (" + sql + ")" : sql;
}

// What a query tells beside the columns that its text names.
std::string Translator::furtherColumns(const Shape& shape, bool plain) {
    // Fills the `depth` column that recursive puts last in its WITH. The value is made from the
    // depth of the row before and the limit in m_deepest.
    if (shape.recurs) {
        for (const SourceInfo& source : scope->sources)
            if (source.recurs) return ", one_deeper(" + source.sqlAlias + ".depth, " + std::to_string(m_deepest) + ")";
        throw failure(50000, "A recursive common table expression must name itself in the FROM of its own query.");
    }
    // A result row can be traced to a stored one only if it comes from one row of a single source.
    // A query in FROM passes on the table found inside it, so this also works through several
    // levels.
    if (!shape.base || !plain || scope->sources.size() != 1) return {};
    const SourceInfo& source = scope->sources[0];
    *shape.base = source.table ? source.table : source.base;
    return *shape.base ? ", " + rowOf(source) + " AS \"row\"" : "";
}

std::shared_ptr<Compiled> translateSelect(const Query& query, Program& program, Catalogue& catalogue, const TranslatorOptions& options) {
    Translator translator(&program, catalogue, options, false);
    const Query* first = &query;
    while (first->set != Query::Set::None) first = first->left.get();
    const bool assigns = std::ranges::any_of(query.items, [](const Item& item) { return item.variable >= 0; });
    // Either all items assign or none does. `variables` is handed to query only in the first case,
    // and that is what makes items accept the assignments.
    if (assigns && std::ranges::any_of(query.items, [](const Item& item) { return item.variable < 0; }))
        throw failure(141, "A SELECT statement that assigns a value to a variable must not be combined with "
                           "data-retrieval operations.");
    // Filled before the call of query, because the expressions are translated in there.
    if (assigns && !query.from.empty())
        for (const Item& item : query.items) translator.assigned.insert(item.variable);
    std::vector<Column> columns;
    translator.out->sql = translator.query(query, nullptr, {}, columns, assigns ? &translator.out->variables : nullptr);
    translator.out->columns = std::move(columns);
    // `out` is a member and not a local variable, so without std::move the pointer would be
    // copied.
    return std::move(translator.out);
}

// The "row" column that furtherColumns adds is in the SQL but not in out->columns, so a result row
// then has one value more than the columns tell. A compound, grouped or DISTINCT query leaves
// `base` null, and the cursor has no target.
std::shared_ptr<Compiled> translateCursor(const Query& query, Program& program, Catalogue& catalogue, const TranslatorOptions& options) {
    Translator translator(&program, catalogue, options, false);
    std::shared_ptr<const Table> base;
    Translator::Shape shape;
    shape.base = &base;
    std::vector<Column> columns;
    translator.out->sql = translator.query(query, nullptr, shape, columns);
    translator.out->columns = std::move(columns);
    translator.out->target = base && !base->system ? base : nullptr;
    return std::move(translator.out);
}

} // namespace engine

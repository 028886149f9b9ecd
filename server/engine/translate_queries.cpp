/*
 * Translates a parsed T-SQL style SELECT into one SQL string plus a description of its result
 * columns. translateSelect starts the walk in query, which either recurses into both sides of a
 * set operation or opens a scope and hands the work to plain. There the FROM clause is translated
 * first, because it fills scope->sources, the list that column names in later clauses are resolved
 * against. Common table expressions, views, table functions and derived tables all end in derived,
 * which calls query again without an outer scope. Broken rules surface as failures carrying a
 * message number, and tables and modules met on the way are recorded in out->used.
 */
#include "engine/conversions.h"
#include "engine/errors.h"
#include "engine/translator_core.h"
#include "engine/type_rules.h"

#include <algorithm>
#include <utility>

namespace engine {

using Kind = Expression::Kind;
using Piece = Translator::Piece;

// Passes an empty database, the configured one and four system names, ignoring case. Passing says
// nothing about whether the object exists; table looks that up afterwards.
void Translator::checkDatabase(const Name& name) const {
    if (name.database.empty() || equalsNoCase(name.database, m_options.database)) return;
    for (const char* known : {"master", "tempdb", "msdb", "model"})
        if (equalsNoCase(name.database, known)) return;
    throw failure(208, "Invalid object name '" + name.database + "." + name.schema + "." + name.object + "'.");
}

// Describes a catalogue table as a source. The t-number comes from a counter shared by the whole
// translation, so nested queries cannot collide on an alias. For a real table the visible,
// generated and base column names are all the same, unlike in derived.
Translator::SourceInfo Translator::sourceOf(const std::shared_ptr<const Table>& table, std::string alias) {
    SourceInfo info;
    info.alias = std::move(alias);
    info.name = table->name;
    info.sqlAlias = "t" + std::to_string(++m_aliases);
    info.table = table;
    for (const TableColumn& column : table->columns) {
        SourceColumn& c = info.columns.emplace_back();
        c.name = c.sqlName = c.baseColumn = column.name;
        c.type = column.type;
        c.nullable = column.nullable;
        c.identity = column.identity;
        // A plain pointer into the table; info.table holds a share of that table, which keeps the
        // pointer valid as long as the source is.
        c.computed = column.computed.get();
        c.table = table->name;
    }
    return info;
}

const Query::Common* Translator::common(const std::string& name) const {
    // Walks from the innermost query outwards, so an inner WITH hides an outer one of the same
    // name. The returned pointer is into the query tree, and table uses that address as the
    // identity of the expression.
    for (auto it = m_with.rbegin(); it != m_with.rend(); ++it)
        for (const Query::Common& candidate : (*it)->with)
            if (equalsNoCase(candidate.name, name)) return &candidate;
    return nullptr;
}

// An inner order means something only when it decides which rows TOP or OFFSET keeps; without
// either it is refused.
void Translator::checkOrder(const Query& inner) {
    if (!inner.order.empty() && !inner.top && !inner.offset)
        throw failure(1033, "The ORDER BY clause is invalid in views, inline functions, derived tables, subqueries, "
                            "and common table expressions, unless TOP, OFFSET or FOR XML is also specified.");
}

// A query in FROM. It sees nothing of the query around it.
std::string Translator::derived(const Query& query, const std::vector<std::string>& names, const std::string& alias,
                                const std::string& name) {
    checkOrder(query);
    std::vector<Column> columns;
    Shape shape;
    // Makes the inner query label its outputs c1, c2 and so on, which the sqlName values given
    // below depend on.
    shape.named = true;
    // Also what ends a view that refers to itself: each expansion goes one level deeper until the
    // 61st fails.
    if (++m_depth > 60) throw failure(191, "Some part of your SQL statement is nested too deeply.");
    // The null outer scope is what hides the surrounding query from the inner one.
    const std::string sql = this->query(query, nullptr, shape, columns);
    --m_depth;
    if (!names.empty() && names.size() != columns.size())
        throw failure(8159, "'" + alias + "' has " + (names.size() < columns.size() ? "fewer" : "more") +
                                " columns than were specified in the column list.");
    SourceInfo info;
    info.alias = alias;
    info.name = name;
    // Taken after the inner query is translated, so inner aliases have the lower numbers: a
    // derived table over one plain table becomes t2 and the table inside it t1.
    info.sqlAlias = "t" + std::to_string(++m_aliases);
    for (std::size_t i = 0; i < columns.size(); ++i) {
        SourceColumn& c = info.columns.emplace_back();
        // A column list replaces the inner names completely; without one, each inner column must
        // already have a name, so an unaliased expression fails just below.
        c.name = names.empty() ? columns[i].name : names[i];
        if (c.name.empty())
            throw failure(8155, "No column name was specified for column " + std::to_string(i + 1) + " of '" + alias +
                                    "'.");
        for (std::size_t before = 0; before < i; ++before)
            if (equalsNoCase(info.columns[before].name, c.name))
                throw failure(8156, "The column '" + c.name + "' was specified multiple times for '" + alias + "'.");
        // The generated name goes by position, not by the visible name. With price AS p, qty
        // inside, a reference to qty outside reads c2 of this source.
        c.sqlName = "c" + std::to_string(i + 1);
        c.type = columns[i].type;
        c.nullable = columns[i].nullable;
        // The base table and column are passed on through each level, so an outer query can still
        // tell where a value came from.
        c.table = columns[i].table;
        c.baseColumn = columns[i].baseColumn;
    }
    std::string result = "(" + sql + ") AS " + info.sqlAlias;
    scope->sources.push_back(std::move(info));
    return result;
}

// Resolves a name in a fixed order: common table expression, catalogue table, then view. Each path
// adds exactly one source to the current scope and returns the matching FROM text.
std::string Translator::table(const Source& source) {
    // Without an alias the object name takes its place, so listing the same table twice without
    // aliases fails as a duplicate.
    const std::string alias = source.alias.empty() ? source.name.object : source.alias;
    for (const SourceInfo& other : scope->sources)
        if (equalsNoCase(other.alias, alias))
            throw failure(1011, "The correlation name '" + alias + "' is specified multiple times in a FROM clause.");
    // A name with a schema can never mean a common table expression, so it goes straight to the
    // catalogue.
    if (source.name.schema.empty())
        if (const Query::Common* found = common(source.name.object)) {
            // Finding the expression among those being expanded means it reached itself, directly
            // or through another one. Without this check the expansion would run on to the depth
            // limit and report nesting instead.
            if (std::find(m_openCommons.begin(), m_openCommons.end(), found) != m_openCommons.end())
                throw failure(50000, "Recursive common table expressions are not supported.");
            m_openCommons.push_back(found);
            std::string result = derived(*found->query, found->columns, alias, found->name);
            m_openCommons.pop_back();
            return result;
        }
    checkDatabase(source.name);
    if (const std::shared_ptr<const Table> found = m_catalogue.table(source.name)) {
        out->used.push_back({source.name, found, nullptr});
        SourceInfo info = sourceOf(found, alias);
        std::string result = found->sqlName + " AS " + info.sqlAlias;
        scope->sources.push_back(std::move(info));
        return result;
    }
    const std::shared_ptr<const Module> view = m_catalogue.module(source.name.object);
    if (!view || view->kind != Module::Kind::View)
        throw failure(208, "Invalid object name '" + source.name.object + "'.");
    out->used.push_back({source.name, nullptr, view});
    // A view has no parameters, so the arguments of a table function being expanded around it are
    // put aside while its body is translated and then restored.
    const std::vector<Piece>* before = std::exchange(m_arguments, nullptr);
    std::string result = derived(*view->query, view->columns, alias, view->name.object);
    m_arguments = before;
    return result;
}

// Returns the text of one FROM item and, as a side effect, appends its sources to the scope. A
// join recurses into left and then right, so sources stay in written order.
std::string Translator::from(const Source& source) {
    switch (source.kind) {
    case Source::Kind::Table: return table(source);
    case Source::Kind::Derived: return derived(*source.query, source.columnNames, source.alias, source.alias);
    case Source::Kind::Function: {
        if (source.name.object == "containstable" || source.name.object == "freetexttable")
            return containsTable(source);
        const std::shared_ptr<const Module> module = m_catalogue.module(source.name.object);
        if (!module || module->kind != Module::Kind::TableFunction)
            throw failure(208, "Invalid object name '" + source.name.object + "'.");
        out->used.push_back({source.name, nullptr, module});
        if (source.arguments.size() != module->parameters.size())
            throw failure(313, "An insufficient number of arguments were supplied for the procedure or function " +
                                   source.name.object + ".");
        // Arguments are translated before m_arguments is switched, so one that mentions a
        // parameter of an enclosing function still gets that function's value. Each is converted
        // to the declared parameter type.
        std::vector<Piece> arguments;
        for (std::size_t i = 0; i < source.arguments.size(); ++i)
            arguments.push_back(converted(value(*source.arguments[i]), module->parameters[i].type));
        // Points at a local vector, so the previous pointer has to be put back before this block
        // ends.
        const std::vector<Piece>* before = std::exchange(m_arguments, &arguments);
        std::string result =
            derived(*module->query, {}, source.alias.empty() ? source.name.object : source.alias, source.name.object);
        m_arguments = before;
        return result;
    }
    case Source::Kind::Join: break;
    }
    using Join = Source::Join;
    // The two sizes mark off the sources each side adds: first up to second for the left, second
    // up to the end for the right.
    const std::size_t first = scope->sources.size();
    const std::string left = from(*source.left);
    const std::size_t second = scope->sources.size();
    std::string right = from(*source.right);
    // What an outer join finds no row for is NULL, whatever its table says.
    const bool leftMayMiss = source.join == Join::Right || source.join == Join::Full;
    const bool rightMayMiss = source.join == Join::Left || source.join == Join::Full;
    // With one source on each side, first is 0, second is 1 and the end is 2. LEFT marks index 1,
    // RIGHT index 0, FULL both, and an inner join runs from 1 to 1 and marks nothing.
    for (std::size_t i = leftMayMiss ? first : second; i < (rightMayMiss ? scope->sources.size() : second); ++i)
        for (SourceColumn& column : scope->sources[i].columns) column.nullable = true;
    // Keeps a nested join on the right together, as in a JOIN (b JOIN c ON ...) ON ...; without
    // the parentheses the text would read from left to right and group differently.
    if (source.right->kind == Source::Kind::Join) right = "(" + right + ")";
    const char* word = " JOIN ";
    if (source.join == Source::Join::Left)
        word = " LEFT JOIN ";
    else if (source.join == Source::Join::Right)
        word = " RIGHT JOIN ";
    else if (source.join == Source::Join::Full)
        word = " FULL JOIN ";
    // The condition is translated only now, when both sides are in the scope and it can name
    // columns of either. A join without a condition is written as a bare JOIN.
    return left + word + right + (source.on ? " ON " + condition(*source.on) : "");
}

std::string Translator::fromList(const std::vector<std::unique_ptr<Source>>& sources) {
    std::string result;
    bool first = true;
    for (const std::unique_ptr<Source>& source : sources) {
        std::string sql = from(*source);
        // A RIGHT or FULL JOIN after a comma is enclosed so that the earlier items do not become
        // part of its left side: a, b RIGHT JOIN c turns into a, (b RIGHT JOIN c).
        const bool outer = source->kind == Source::Kind::Join &&
                           (source->join == Source::Join::Right || source->join == Source::Join::Full);
        if (!first && outer) sql = "(" + sql + ")";
        result += (first ? "" : ", ") + sql;
        first = false;
    }
    return result;
}

namespace {

// The alias wins over the column name. Other expressions get an empty name, which is fine for a
// final result but is refused by derived.
std::string itemName(const Item& item) {
    if (!item.alias.empty()) return item.alias;
    return item.expression->kind == Kind::Column ? item.expression->name : std::string();
}

// Accepts only a Constant holding a 64-bit integer, so a Literal, whose value sits in the program,
// does not count. The number is written only on success.
bool isWhole(const Expression& expression, std::int64_t& number) {
    if (expression.kind != Kind::Constant) return false;
    const auto* integer = std::get_if<std::int64_t>(&expression.value);
    if (integer) number = *integer;
    return integer;
}

} // namespace

// `rows` is the query without its order and limit.
std::string Translator::limit(const Query& query, const std::string& rows) {
    // The offset is read in both cases, so a fetch count must come with one. An offset alone gets
    // the limit -1, meaning no upper bound.
    if (query.fetch || query.offset) {
        const std::string count = query.fetch ? converted(value(*query.fetch), {Type::BigInt}).sql : "-1";
        return " LIMIT " + count + " OFFSET " + converted(value(*query.offset), {Type::BigInt}).sql;
    }
    if (!query.top) return {};
    if (query.topTies) throw failure(50000, "TOP ... WITH TIES is not supported.");
    // The share is taken of the counted rows of the full query and rounded up: TOP 10 PERCENT of 7
    // rows gives 0.7, hence 1 row.
    if (query.topPercent)
        return " LIMIT (SELECT CAST(\"ceiling\"(count(*) * " + converted(value(*query.top), {Type::Float}).sql +
               " / 100.0) AS INTEGER) FROM (" + rows + "))";
    return " LIMIT " + converted(value(*query.top), {Type::BigInt}).sql;
}

namespace {

[[noreturn]] void refuseOrder() {
    throw failure(306,
                  "The text, ntext, and image data types cannot be compared or sorted, except when using IS NULL "
                  "or LIKE operator.");
}

} // namespace

// Reduces each order item to an output position where it can, trying a written number, then an
// output name, then an equal select item. Only what is left is written out as an expression, and
// strict forbids that for DISTINCT.
std::string Translator::orderBy(const Query& query, const std::vector<Column>& columns,
                                const std::vector<std::string>& items, bool strict) {
    std::string result;
    for (const Order& order : query.order) {
        std::int64_t number = 0;
        std::string text;
        // Positions count from 1, so with two columns ORDER BY 0 and ORDER BY 3 both fail.
        if (isWhole(*order.expression, number)) {
            if (number < 1 || number > static_cast<std::int64_t>(columns.size()))
                throw failure(108, "The ORDER BY position number " + std::to_string(number) +
                                       " is out of range of the number of items in the select list.");
            text = std::to_string(number);
        } else if (order.expression->kind == Kind::Column && order.expression->qualifier.empty()) {
            // An unqualified name is matched to the output names before any source column is
            // considered, and the first match wins.
            for (std::size_t i = 0; i < columns.size() && text.empty(); ++i)
                if (equalsNoCase(columns[i].name, order.expression->name)) text = std::to_string(i + 1);
        }
        if (text.empty()) {
            if (query.set != Query::Set::None)
                throw failure(104, "ORDER BY items must appear in the select list if the statement contains a UNION, "
                                   "INTERSECT or EXCEPT operator.");
            const Piece piece = value(*order.expression);
            // Signatures are compared rather than raw text, and plain collects those of the items
            // in the same way, before any conversion to a target type.
            const std::string wanted = signature(piece.sql);
            for (std::size_t i = 0; i < items.size() && text.empty(); ++i)
                if (items[i] == wanted) text = std::to_string(i + 1);
            if (text.empty() && strict)
                throw failure(145, "ORDER BY items must appear in the select list if SELECT DISTINCT is specified.");
            if (piece.type.isLong()) refuseOrder();
            if (text.empty()) text = collated(piece);
        }
        // Items settled by number or by name have not had their type looked at yet, so the check
        // for long types is made here through the position.
        if (const int at = std::atoi(text.c_str()); at > 0 && columns[static_cast<std::size_t>(at) - 1].type.isLong())
            refuseOrder();
        result += (result.empty() ? " ORDER BY " : ", ") + text + (order.descending ? " DESC" : "");
    }
    return result;
}

// Appends to columns, so callers pass an empty vector. A null outer scope isolates the query;
// otherwise its names may also resolve outwards.
std::string Translator::query(const Query& query, Scope* outer, const Shape& shape, std::vector<Column>& columns,
                              std::vector<int>* variables) {
    // Keeps this query's WITH list visible to common while the query and everything nested in it
    // is translated. The destructor removes it again even when a failure is thrown.
    struct With {
        std::vector<const Query*>& with;
        With(std::vector<const Query*>& w, const Query& q) : with(w) { with.push_back(&q); }
        ~With() { with.pop_back(); }
    } const with(m_with, query);
    if (query.set == Query::Set::None) {
        Scope own;
        own.outer = outer;
        const InScope in(*this, own);
        return plain(query, shape, columns, variables);
    }
    // The columns of both sides take a common type, so their types are found first.
    std::vector<Column> left, right;
    std::string leftSql = this->query(*query.left, outer, {shape.named, shape.types, shape.stores}, left);
    // The right side is left unnamed, because the names of a combined result come from its left
    // side.
    std::string rightSql = this->query(*query.right, outer, {false, shape.types, shape.stores}, right);
    if (left.size() != right.size())
        throw failure(205,
                      "All queries combined using a UNION, INTERSECT or EXCEPT operator must have an equal number "
                      "of expressions in their target lists.");
    std::vector<DataType> types;
    bool leftDiffers = false, rightDiffers = false;
    // Tells whether a side needs converting to the common type. Unknown never does, and neither do
    // two text, two integer or two date types. Equal types differ only for decimals of unequal
    // scale, so scale 2 against a common scale 4 is converted.
    const auto differs = [](const DataType& type, const DataType& common) {
        if (type.type == Type::Unknown || type.type == common.type)
            return type.type == Type::Decimal && type.scale != common.scale;
        return !(type.isText() && common.isText()) && !(type.isInteger() && common.isInteger()) &&
               !(type.isDate() && common.isDate());
    };
    for (std::size_t i = 0; i < left.size(); ++i) {
        if (query.set != Query::Set::UnionAll && (left[i].type.isLong() || right[i].type.isLong()))
            throw failure(5335,
                          "The data type " + typeName((left[i].type.isLong() ? left : right)[i].type.type) +
                              " cannot be used as an operand to the UNION, INTERSECT or EXCEPT operators because "
                              "it is not comparable.");
        types.push_back(commonType(left[i].type, right[i].type));
        leftDiffers = leftDiffers || differs(left[i].type, types[i]);
        rightDiffers = rightDiffers || differs(right[i].type, types[i]);
    }
    // The common type is known only after both sides are translated, so a side that differs is
    // translated a second time with the types imposed and its first text dropped. Types imposed by
    // the caller were already applied in the first pass.
    if (!shape.types && leftDiffers) {
        left.clear();
        leftSql = this->query(*query.left, outer, {shape.named, &types}, left);
    }
    if (!shape.types && rightDiffers) {
        right.clear();
        rightSql = this->query(*query.right, outer, {false, &types}, right);
    }
    // Names and base columns come from the left side, while a column may be NULL if either side's
    // may. An identity does not survive the combination.
    columns = left;
    for (std::size_t i = 0; i < columns.size(); ++i) {
        columns[i].type = shape.types ? (*shape.types)[i] : types[i];
        columns[i].nullable = left[i].nullable || right[i].nullable;
        columns[i].identity = false;
    }
    // A part with its own order or limit is wrapped so that these apply to it alone. A set
    // operation on the right is wrapped to keep its grouping: a EXCEPT (b UNION c) would otherwise
    // read as (a EXCEPT b) UNION c.
    const auto enclosed = [](const Query& part, const std::string& sql, bool right) {
        return !part.order.empty() || part.top || part.offset || (right && part.set != Query::Set::None)
                   ? "SELECT * FROM (" + sql + ")"
                   : sql;
    };
    const char* word = query.set == Query::Set::Union      ? " UNION "
                       : query.set == Query::Set::UnionAll ? " UNION ALL "
                       : query.set == Query::Set::Except   ? " EXCEPT "
                                                           : " INTERSECT ";
    std::string sql = enclosed(*query.left, leftSql, false) + word + enclosed(*query.right, rightSql, true);
    sql += orderBy(query, columns, {}, true);
    // The limit is translated in a scope without sources, so its expressions cannot reach the
    // columns of either side, only those of an outer query.
    Scope none;
    none.outer = outer;
    const InScope in(*this, none);
    return sql + limit(query, {});
}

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
        // Remembered so that the select list can recognise grouped columns, which is why plain
        // calls this before it translates any item.
        own.groups.insert(signature(piece.sql));
        // a bare number would mean a column's position
        sql += (sql.empty() ? " GROUP BY " : ", ") + (piece.column ? piece.sql : "(" + collated(piece) + ")");
    }
    return sql;
}

// Translates the clauses in order of dependence rather than as written: sources, WHERE, grouping,
// items, HAVING, ORDER BY. Expects its own scope to be current already and columns to be empty,
// since output numbers are taken from its size.
std::string Translator::plain(const Query& query, const Shape& shape, std::vector<Column>& columns,
                              std::vector<int>* variables) {
    Scope& own = *scope;
    const std::string fromSql = query.from.empty() ? std::string() : " FROM " + fromList(query.from);
    if (query.where && hasAggregate(*query.where))
        throw failure(147,
                      "An aggregate may not appear in the WHERE clause unless it is in a subquery contained in a "
                      "HAVING clause or a select list, and the column being aggregated is an outer reference.");
    // Translated before grouped is set, because WHERE works on single rows and may use columns
    // that are not grouped.
    const std::string whereSql = query.where ? " WHERE " + condition(*query.where) : std::string();
    // An aggregate in the select list or the order is enough to make the query a grouped one, even
    // without GROUP BY or HAVING.
    bool aggregated = !query.group.empty() || query.having;
    for (const Item& item : query.items) aggregated = aggregated || hasAggregate(*item.expression);
    for (const Order& order : query.order) aggregated = aggregated || hasAggregate(*order.expression);
    own.grouped = aggregated;
    const std::string groupSql = groupBy(query);
    std::vector<std::string> itemSql, itemSignatures;
    const auto add = [&](Piece piece, std::string name, int variable) {
        const std::size_t at = columns.size();
        // Taken before the conversion below, since orderBy compares it with the signature of an
        // unconverted expression.
        const std::string signed_ = query.order.empty() ? std::string() : signature(piece.sql);
        if (shape.types) {
            if (at >= shape.types->size())
                throw failure(121,
                              "The select list for the INSERT statement contains more items than the insert list. "
                              "The number of SELECT values must match the number of INSERT columns.");
            const bool column = piece.column;
            piece = converted(std::move(piece), (*shape.types)[at], shape.stores);
            // The piece counts as a plain column only if it was one before the conversion and
            // still is afterwards.
            piece.column = column && piece.column;
        }
        Column& column = columns.emplace_back();
        column.name = std::move(name);
        column.type = piece.type;
        if (query.distinct && piece.type.isLong())
            throw failure(421, "The " + typeName(piece.type.type) +
                                   " data type cannot be selected as DISTINCT because it is not comparable.");
        column.nullable = piece.nullable;
        column.identity = piece.identity;
        // A value that belongs to no table, such as an expression, is reported as computed too.
        column.computed = piece.computed || piece.table.empty();
        column.table = piece.table;
        column.baseColumn = piece.baseColumn;
        std::string sql = collated(piece);
        // The new column is already in the list, so the numbering starts at c1, as derived
        // expects.
        if (shape.named) sql += " AS c" + std::to_string(columns.size());
        itemSql.push_back(std::move(sql));
        itemSignatures.push_back(signed_);
        // Stays parallel to columns: entry i holds the variable that column i is assigned to.
        if (variables) variables->push_back(variable);
    };
    for (const Item& item : query.items) {
        if (item.expression->kind != Kind::Star) {
            // Only a caller that supplies the variable list may assign, so an assignment inside a
            // subquery or derived table fails here.
            if (item.variable >= 0 && !variables)
                throw failure(141, "A SELECT statement that assigns a value to a variable must not be combined with "
                                   "data-retrieval operations.");
            add(value(*item.expression), itemName(item), item.variable);
            if (item.expression->kind == Kind::Literal && !shape.types)
                m_program->fixed[item.expression->index] = true; // its length is the column's
            continue;
        }
        const std::string& wanted = item.expression->qualifier.object;
        bool found = false;
        for (const SourceInfo& source : own.sources) {
            if (!wanted.empty() && !equalsNoCase(source.alias, wanted)) continue;
            found = true;
            for (const SourceColumn& column : source.columns) {
                // Entered as ungrouped first and taken back when its signature is among the
                // groups. Whatever remains in the list fails after ORDER BY has been translated.
                if (own.grouped) own.loose.push_back(source.alias + "." + column.name);
                Piece piece = columnPiece(source, column);
                if (own.grouped && own.groups.contains(signature(piece.sql))) own.loose.pop_back();
                add(std::move(piece), column.name, -1);
            }
        }
        if (!found) {
            if (wanted.empty()) throw failure(263, "Must specify table to select from.");
            throw failure(107, "The column prefix '" + wanted +
                                   "' does not match with a table name or alias name used "
                                   "in the query.");
        }
    }
    // Too many items are caught as they are added; too few can be seen only once the whole list,
    // stars included, is expanded.
    if (shape.types && columns.size() < shape.types->size())
        throw failure(120, "The select list for the INSERT statement contains fewer items than the insert list. The "
                           "number of SELECT values must match the number of INSERT columns.");
    const std::string havingSql = query.having ? " HAVING " + condition(*query.having) : std::string();
    const std::string orderSql = orderBy(query, columns, itemSignatures, query.distinct);
    if (!own.loose.empty())
        throw failure(8120, "Column '" + own.loose.front() +
                                "' is invalid in the select list because it is not contained in either an aggregate "
                                "function or the GROUP BY clause.");
    own.grouped = false;
    std::string sql = query.distinct ? "SELECT DISTINCT " : "SELECT ";
    // Without FROM, or with aggregates but no GROUP BY, there cannot be more than one row, so no
    // check for a single row is needed.
    const bool one = query.from.empty() || (aggregated && query.group.empty());
    std::int64_t top = 0;
    const bool topOne = query.top && query.top->kind == Kind::Literal && !query.topPercent &&
                        std::get_if<std::int64_t>(&m_program->literals[query.top->index].value) &&
                        *std::get_if<std::int64_t>(&m_program->literals[query.top->index].value) == 1;
    // The text chosen below relies on this literal being 1, so the literal is marked as fixed.
    if (topOne) m_program->fixed[query.top->index] = true;
    const bool single = shape.single && !one && !topOne && !(query.top && isWhole(*query.top, top) && top == 1);
    // An aggregate over outer columns alone would be the outer query's.
    const auto isOwn = [&](const SourceInfo& source) {
        return itemSql[0].find(source.sqlAlias + ".") != std::string::npos;
    };
    // The short form wraps the item itself in only_one. It is used only where the item names one
    // of this query's own sources and there is no grouping, DISTINCT or TOP whose effect must come
    // before the row check.
    const bool direct = single && !aggregated && !query.distinct && !query.top && itemSql.size() == 1 &&
                        std::any_of(own.sources.begin(), own.sources.end(), isOwn);
    for (std::size_t i = 0; i < itemSql.size(); ++i)
        sql += (i ? ", " : "") + (direct ? "only_one(" + itemSql[i] + ")" : itemSql[i]);
    sql += fromSql + whereSql + groupSql + havingSql;
    // The short form yields a single value, so the order is dropped there, although it was
    // translated above and its errors still count.
    if (!direct) {
        const std::string rows = query.topPercent ? sql : std::string();
        sql += orderSql + limit(query, rows);
    }
    // Otherwise the finished query is wrapped and checked from outside: SELECT a FROM t GROUP BY a
    // becomes SELECT only_one(c1) FROM (SELECT a AS c1 FROM t GROUP BY a). The item is cut out and
    // put back to insert the label, unless named already added it.
    if (single && !direct && itemSql.size() == 1)
        sql = "SELECT only_one(c1) FROM (SELECT " + std::string(query.distinct ? "DISTINCT " : "") + itemSql[0] +
              (shape.named ? "" : " AS c1") + sql.substr(sql.find(itemSql[0]) + itemSql[0].size()) + ")";
    return sql;
}

// Entry point for a whole SELECT statement. A query either assigns all its items to variables or
// none; a mixture is refused before translation starts.
std::shared_ptr<Compiled> translateSelect(const Query& query, Program& program, Catalogue& catalogue,
                                          const TranslatorOptions& options) {
    Translator translator(&program, catalogue, options, false);
    const Query* first = &query;
    while (first->set != Query::Set::None) first = first->left.get();
    const bool assigns =
        std::any_of(query.items.begin(), query.items.end(), [](const Item& item) { return item.variable >= 0; });
    if (assigns &&
        std::any_of(query.items.begin(), query.items.end(), [](const Item& item) { return item.variable < 0; }))
        throw failure(141, "A SELECT statement that assigns a value to a variable must not be combined with "
                           "data-retrieval operations.");
    // Registered before translation, so that the assigned variables are known while the items that
    // may read them are translated.
    if (assigns && !query.from.empty())
        for (const Item& item : query.items) translator.assigned.insert(item.variable);
    std::vector<Column> columns;
    translator.out->sql =
        translator.query(query, nullptr, {}, columns, assigns ? &translator.out->variables : nullptr);
    translator.out->columns = std::move(columns);
    // Tested afterwards, because whether an assignment accumulates shows only once the items have
    // been translated.
    if (translator.out->accumulates && !query.order.empty())
        throw failure(50000, "SELECT @x = @x + ... with ORDER BY is not supported: sort in a derived table.");
    return std::move(translator.out);
}

} // namespace engine

/*
 * Translates the FROM clause and records in the current Scope what the other clauses can name. The
 * method from walks the tree of joins; what it reaches is entered in scope->sources under a new
 * alias such as t1, and its SQL text goes back up to be joined. The order of these entries
 * matters, because a join remembers where its two sides begin in order to mark columns nullable,
 * limit what ON sees and place filters. Views, common tables and inline functions all pass through
 * derived or recursive, which call back into the translation of queries.
 */
#include "engine/errors.h"
#include "engine/translator/translator_core.h"
#include "engine/values/conversions.h"
#include "engine/values/type_rules.h"

#include <algorithm>
#include <utility>

// What FROM names: tables, views, functions, queries, and the joins between them.

namespace engine {

using Kind = Expression::Kind;
using Piece = Translator::Piece;

// A name may leave out the database, give the one in use, or give one of the four system
// databases. The schema plays a part only in the message.
void Translator::checkDatabase(const Name& name) const {
    if (name.database.empty() || equalsNoCase(name.database, m_options.database)) return;
    for (const char* known : {"master", "tempdb", "msdb", "model"})
        if (equalsNoCase(name.database, known)) return;
    throw failure(208, "Invalid object name '" + name.database + "." + name.schema + "." + name.object + "'.");
}

// The number in the alias rises with each source, so sources of nested queries do not share one.
// exchanged depends on this, because it knows a reference by its alias alone.
Translator::SourceInfo Translator::sourceOf(const std::shared_ptr<const Table>& table, std::string alias) {
    SourceInfo info{.alias = std::move(alias), .name = table->name, .sqlAlias = "t" + std::to_string(++m_aliases), .table = table};
    int number = 0;
    for (const TableColumn& column : table->columns) {
        SourceColumn& c = info.columns.emplace_back();
        c.name = c.sqlName = c.baseColumn = column.name;
        // In a numbered table the stored columns are called c1, c2 and so on. A computed one keeps
        // its name and uses up no number: for a, b and d with b computed, the names are c1, b and
        // c2.
        if (table->numbered && !column.computed) c.sqlName = "c" + std::to_string(++number);
        c.type = column.type;
        c.nullable = column.nullable;
        c.identity = column.identity;
        c.computed = column.computed.get();
        c.table = table->name;
        c.mask = column.mask;
    }
    return info;
}

// A table has SQLite's own _rowid_. A query in FROM has none, so it must show the key as a column
// "row", which furtherColumns adds when Shape::base is set.
std::string Translator::rowOf(const SourceInfo& source) { return source.sqlAlias + (source.table ? "._rowid_" : ".\"row\""); }

// Puts something else in the place of each parameter, and of each column of these sources, in a translated text.
std::string Translator::exchanged(const std::string& sql, const Scope* from, const std::function<std::string(const std::string&)>& other) {
    // The text is cut into quoted pieces, words, parameters and single characters, and whatever is
    // no reference is copied unchanged. In "t1.c2 = ?3 AND t9.c1 = 't1.c2'", with t1 but not t9 in
    // scope, `other` is called for t1.c2 and ?3, and the quoted string stays as it is. The text
    // must be well formed, with each quotation mark closed.
    std::unordered_set<std::string> aliases;
    for (; from; from = from->outer)
        for (const SourceInfo& source : from->sources) aliases.insert(source.sqlAlias);
    std::string result;
    for (std::size_t i = 0; i < sql.size();) {
        std::size_t end = i + 1;
        if (sql[i] == '\'' || sql[i] == '"') {
            end = sql.find(sql[i], end) + 1; // a doubled mark begins the next piece
        } else if (std::isalpha(static_cast<unsigned char>(sql[i]))) {
            while (end < sql.size() && (std::isalnum(static_cast<unsigned char>(sql[end])) || sql[end] == '_')) ++end;
            // The whole word is read before it is compared, so the alias t1 is not found at the
            // start of t12.
            const std::string word = sql.substr(i, end - i);
            if (end < sql.size() && sql[end] == '.' && aliases.contains(word)) {
                const bool quoted = sql[end + 1] == '"';
                // A quoted column name ends at its closing mark, but a doubled mark inside carries
                // it on: t1."a""b" is one reference.
                end = quoted ? sql.find('"', end + 2) + 1 : end + 1;
                while (end < sql.size() && quoted && sql[end] == '"') end = sql.find('"', end + 1) + 1;
                while (end < sql.size() && !quoted && (std::isalnum(static_cast<unsigned char>(sql[end])) || sql[end] == '_')) ++end;
                result += other(sql.substr(i, end - i));
                i = end;
                continue;
            }
        }
        if (sql[i] == '?') {
            while (end < sql.size() && std::isdigit(static_cast<unsigned char>(sql[end]))) ++end;
            result += other(sql.substr(i, end - i));
        } else {
            result.append(sql, i, end - i);
        }
        i = end;
    }
    return result;
}

// The query entered last is searched first, so an inner WITH hides an outer common table of the
// same name. The result points into the parsed query, and table compares this pointer with the
// open recursions to recognise a common table.
const Query::Common* Translator::common(const std::string& name) const {
    for (auto it = m_with.rbegin(); it != m_with.rend(); ++it)
        for (const Query::Common& candidate : (*it)->with)
            if (equalsNoCase(candidate.name, name)) return &candidate;
    return nullptr;
}

void Translator::checkOrder(const Query& inner) {
    if (!inner.order.empty() && !inner.top && !inner.offset && !inner.xml)
        throw failure(1033, "The ORDER BY clause is invalid in views, inline functions, derived tables, subqueries, "
                            "and common table expressions, unless TOP, OFFSET or FOR XML is also specified.");
}

// The columns of a query in FROM, under the names that it has there.
Translator::SourceInfo Translator::sourceOf(const std::vector<Column>& columns, const std::vector<std::string>& names,
                                            const std::string& alias, const std::string& name) {
    if (!names.empty() && names.size() != columns.size())
        throw failure(8159, "'" + alias + "' has " + (names.size() < columns.size() ? "fewer" : "more") +
                                " columns than were specified in the column list.");
    SourceInfo info{.alias = alias, .name = name, .sqlAlias = "t" + std::to_string(++m_aliases)};
    for (std::size_t i = 0; i < columns.size(); ++i) {
        SourceColumn& c = info.columns.emplace_back();
        c.name = names.empty() ? columns[i].name : names[i];
        // Tested after the column list is applied, so a list can give names to expressions that
        // have no alias.
        if (c.name.empty())
            throw failure(8155, "No column name was specified for column " + std::to_string(i + 1) + " of '" + alias + "'.");
        for (std::size_t before = 0; before < i; ++before)
            if (equalsNoCase(info.columns[before].name, c.name))
                throw failure(8156, "The column '" + c.name + "' was specified multiple times for '" + alias + "'.");
        // Matches the "AS c1" that plain writes when shape.named is set, so the query must have
        // been translated that way. The mask is not carried over, because addItem has already
        // masked the values inside.
        c.sqlName = "c" + std::to_string(i + 1);
        c.type = columns[i].type;
        c.nullable = columns[i].nullable;
        c.table = columns[i].table;
        c.baseColumn = columns[i].baseColumn;
    }
    return info;
}

// A query in FROM. It sees nothing of the tables beside it, unless it is in APPLY.
std::string Translator::derived(const Query& query, const std::vector<std::string>& names, const std::string& alias,
                                const std::string& name, Scope* outer) {
    checkOrder(query);
    std::vector<Column> columns;
    Shape shape;
    shape.named = true;
    std::shared_ptr<const Table> base;
    // The table behind the query is asked for only if this source is the one in m_changing. The
    // query then also shows the "row" column that rowOf names.
    if (equalsNoCase(alias, m_changing) || equalsNoCase(name, m_changing)) shape.base = &base;
    // This also stops a view that leads back to itself, which would otherwise be translated
    // without end.
    if (++m_depth > 60) throw failure(191, "Some part of your SQL statement is nested too deeply.");
    // Cleared so that a query nested in this one takes the outer scope of its own surroundings in
    // from, and not the left side of an APPLY further out.
    Scope* const beside = std::exchange(m_beside, nullptr);
    const std::string sql = this->query(query, outer, shape, columns);
    m_beside = beside;
    --m_depth;
    SourceInfo info = sourceOf(columns, names, alias, name);
    info.base = base;
    std::string result = "(" + sql + ") AS " + info.sqlAlias;
    // Entered once its text is finished, and in the caller's scope, since query has worked in one
    // of its own.
    scope->sources.push_back(std::move(info));
    return result;
}

namespace {

// Declared ahead because the two overloads call each other.
bool refersTo(const Source& source, const std::string& name);

// Follows FROM and both sides of a set operation, down through joins and derived tables. A name
// that stands only in a subquery of WHERE or of the select list is not found.
bool refersTo(const Query& query, const std::string& name) {
    return (query.left && refersTo(*query.left, name)) || (query.right && refersTo(*query.right, name)) ||
           std::ranges::any_of(query.from, [&](const auto& s) { return refersTo(*s, name); });
}

bool refersTo(const Source& source, const std::string& name) {
    return (source.kind == Source::Kind::Table && source.name.schema.empty() && equalsNoCase(source.name.object, name)) ||
           (source.query && refersTo(*source.query, name)) || (source.left && refersTo(*source.left, name)) ||
           (source.right && refersTo(*source.right, name));
}

} // namespace

// A common table that names itself: the first queries of its UNION ALL begin, the others go on from each row.
std::string Translator::recursive(const Query::Common& common, const std::string& alias) {
    std::vector<const Query*> members;
    const Query* first = common.query.get();
    // UNION ALL leans to the left, so ((a, b), c) is gathered as c, b, a and then turned round.
    // The first query must not name the common table, because its columns and types are the
    // measure for the others.
    for (; first->set == Query::Set::UnionAll; first = first->left.get()) members.push_back(first->right.get());
    members.push_back(first);
    std::reverse(members.begin(), members.end());
    if (members.size() == 1 || refersTo(*first, common.name))
        throw failure(252, "Recursive common table expression '" + common.name + "' does not contain a top-level UNION ALL operator.");
    const std::string name = "r" + std::to_string(++m_aliases);
    std::vector<Column> columns;
    std::vector<DataType> types;
    std::string sql;
    for (const Query* member : members) {
        const bool goesOn = refersTo(*member, common.name);
        std::vector<Column> own;
        Shape shape;
        shape.named = true;
        if (goesOn) {
            // While this entry is open, table answers the common table's name with `name`. Without
            // it, the query would be translated again inside itself and never end.
            m_recursions.push_back({&common, name, columns});
            shape.recurs = true;
            const std::string more = query(*member, nullptr, shape, own);
            m_recursions.pop_back();
            for (std::size_t i = 0; i < columns.size() && i < own.size(); ++i)
                if (own[i].type.type != Type::Unknown &&
                    (!isAlike(own[i].type, types[i]) || (own[i].type.isText() && own[i].type.length > types[i].length)))
                    throw failure(240, "Types don't match between the anchor and the recursive part in column \"" + columns[i].name +
                                           "\" of recursive query \"" + common.name + "\".");
            sql += " UNION ALL " + more;
        } else {
            // Further starting queries are converted to the types of the first one.
            if (!types.empty()) shape.types = &types;
            const std::string begin = query(*member, nullptr, shape, own);
            if (types.empty()) {
                columns = own;
                if (!common.columns.empty())
                    for (std::size_t i = 0; i < columns.size() && i < common.columns.size(); ++i) columns[i].name = common.columns[i];
                // The starting values may rule out NULL, but the rows that the recursion adds may
                // not, so each column counts as nullable.
                for (Column& column : columns) {
                    types.push_back(column.type);
                    column.nullable = true;
                }
            }
            // Starting rows have depth 0. In the members that go on, furtherColumns writes the
            // depth as the last column.
            sql += (sql.empty() ? "" : " UNION ALL ") + ("SELECT *, 0 FROM (" + begin + ")");
        }
        // The comparison of types stops at the shorter list, so a difference in number is caught
        // here.
        if (own.size() != columns.size())
            throw failure(205, "All queries combined using a UNION, INTERSECT or EXCEPT operator must have an equal "
                               "number of expressions in their target lists.");
    }
    std::string names;
    // With two columns and the name r4 this leads to r4(c1, c2, depth). The outer SELECT * still
    // yields `depth`, but `info` does not list it, so a star in the query does not show it.
    for (std::size_t i = 1; i <= columns.size(); ++i) names += "c" + std::to_string(i) + ", ";
    SourceInfo info = sourceOf(columns, common.columns, alias, common.name);
    std::string result =
        "(WITH RECURSIVE " + name + "(" + names + "depth) AS (" + sql + ") SELECT * FROM " + name + ") AS " + info.sqlAlias;
    scope->sources.push_back(std::move(info));
    return result;
}

std::string Translator::table(const Source& source) {
    const std::string alias = source.alias.empty() ? source.name.object : source.alias;
    for (const SourceInfo& other : scope->sources)
        if (equalsNoCase(other.alias, alias))
            throw failure(1011, "The correlation name '" + alias + "' is specified multiple times in a FROM clause.");
    // A name without a schema means a common table first, and a stored table or view only if there
    // is none.
    if (source.name.schema.empty())
        if (const Query::Common* found = common(source.name.object)) {
            // The common table is being translated right now, so this is the reference from
            // within. Its columns already carry their final names, so no list is given, and
            // `recurs` tells furtherColumns which source holds the depth.
            for (const Recursion& open : m_recursions)
                if (open.common == found) {
                    SourceInfo info = sourceOf(open.columns, {}, alias, found->name);
                    info.recurs = true;
                    std::string result = open.name + " AS " + info.sqlAlias;
                    scope->sources.push_back(std::move(info));
                    return result;
                }
            return refersTo(*found->query, found->name) ? recursive(*found, alias)
                                                        : derived(*found->query, found->columns, alias, found->name);
        }
    checkDatabase(source.name);
    if (const std::shared_ptr<const Table> found = m_catalogue.table(source.name)) {
        out->used.push_back({source.name, found, nullptr, m_inModule});
        SourceInfo info = sourceOf(found, alias);
        info.filter = filterOf(info);
        std::string result = found->sqlName + " AS " + info.sqlAlias;
        // After a FULL JOIN, a filter in WHERE would also drop rows that the join has filled with
        // NULL, so it is applied to the table beforehand. The alias is the same inside and
        // outside, which suits both the filter's text and later references. exchange empties the
        // filter so that it is not applied twice, and _rowid_ is written out because the star does
        // not include it.
        if (m_fullJoin && !info.filter.empty())
            result = "(SELECT _rowid_ AS _rowid_, * FROM " + result + " WHERE " + std::exchange(info.filter, {}) + ") AS " + info.sqlAlias;
        scope->sources.push_back(std::move(info));
        return result;
    }
    const std::shared_ptr<const Module> view = m_catalogue.module(source.name.object);
    if (!view || view->kind != Module::Kind::View) throw failure(208, "Invalid object name '" + source.name.object + "'.");
    out->used.push_back({source.name, nullptr, view, m_inModule});
    const InModule inside(*this, nullptr);
    return derived(*view->query, view->columns, alias, view->name.object);
}

// A function that returns a table: one query is read in its place, several statements run when their rows are asked
// for.
std::string Translator::function(const Source& source) {
    const std::string& name = source.name.object;
    if (name == "containstable" || name == "freetexttable") return containsTable(source);
    if (equalsNoCase(name, "string_split") && source.name.schema.empty() && source.arguments.size() == 2) {
        const DataType text{Type::VarChar, DataType::Max};
        Column part{.name = "value", .type = text};
        SourceInfo info = sourceOf({part}, source.columnNames, source.alias.empty() ? name : source.alias, name);
        std::string result = "rows_of('split', " + converted(value(*source.arguments[0]), text).sql + ", " +
                             converted(value(*source.arguments[1]), text).sql + ") AS " + info.sqlAlias;
        scope->sources.push_back(std::move(info));
        return result;
    }
    const std::shared_ptr<const Module> module = m_catalogue.module(name);
    if (!module || module->kind != Module::Kind::TableFunction) throw failure(208, "Invalid object name '" + name + "'.");
    out->used.push_back({source.name, nullptr, module});
    // The numbers must be equal even if a parameter has a default value; to use that, the call has
    // to say DEFAULT.
    if (source.arguments.size() != module->parameters.size())
        throw failure(source.arguments.size() < module->parameters.size() ? 313 : 8144,
                      (source.arguments.size() < module->parameters.size()
                           ? "An insufficient number of arguments were supplied for the procedure or function "
                           : "Procedure or function has too many arguments specified: ") +
                          name + ".");
    // Translated before InModule begins, since they belong to the calling query. The vector must
    // outlive the call of derived, because InModule is given its address.
    std::vector<Piece> arguments;
    for (std::size_t i = 0; i < source.arguments.size(); ++i) {
        const ModuleParameter& parameter = module->parameters[i];
        const bool isDefault = source.arguments[i]->kind == Kind::Default;
        Piece argument = isDefault ? constant(parameter.defaultValue, parameter.type) : value(*source.arguments[i]);
        checkImplicit(argument.type, parameter.type);
        arguments.push_back(converted(std::move(argument), parameter.type));
    }
    const std::string alias = source.alias.empty() ? name : source.alias;
    if (module->query) {
        const InModule inside(*this, &arguments);
        return derived(*module->query, source.columnNames, alias, name);
    }
    std::vector<Column> columns;
    // The columns of the returned table are defined in the first step of the function's program;
    // `at` throws if there are no steps.
    for (const ColumnDefinition& definition : module->program->steps.at(0).definitions) {
        Column& column = columns.emplace_back();
        column.name = definition.name;
        column.type = definition.type;
        m_catalogue.resolve(column.type, definition.typeName);
    }
    SourceInfo info = sourceOf(columns, source.columnNames, alias, name);
    std::string result = "rows_of('call', " + quotedText(lower(name));
    for (const Piece& argument : arguments) result += ", " + argument.sql;
    result += ") AS " + info.sqlAlias;
    scope->sources.push_back(std::move(info));
    return result;
}

// APPLY: what the right side names of the rows on its left becomes an argument of a query that runs for each of them.
std::string Translator::applied(const Source& source) {
    // While this is set, from gives a derived query the current scope as its outer one, so it can
    // name the sources to its left.
    Scope* const before = std::exchange(m_beside, scope);
    const std::size_t known = scope->sources.size();
    std::string sql = from(source);
    m_beside = before;
    if (scope->sources.size() != known + 1) throw failure(50000, "APPLY is supported for one query or function at a time.");
    // The tail that follows the query's text. Without the opening bracket and this tail, "(SELECT
    // 1) AS t7" becomes "SELECT 1". That works only with a single source, hence the check before.
    const std::string end = ") AS " + scope->sources.back().sqlAlias;
    // A call of rows_of can take columns of the left side as its arguments directly, and a plain
    // table names none, so both stay as they are.
    if (sql.starts_with("rows_of(") || !sql.starts_with("(")) return sql;
    std::vector<std::string> arguments;
    bool depends = false;
    // The inner query becomes a statement of its own, so outer columns and existing parameters are
    // numbered anew. "t3.c1 = t1.c2 AND t3.c2 = ?4" becomes "t3.c1 = (?1 COLLATE SQLSERVER) AND
    // t3.c2 = ?2", with t1.c2 and ?4 as arguments. The alias t3 belongs to the inner query and is
    // not in `scope`, so it is left alone.
    const std::string inner = exchanged(sql.substr(1, sql.size() - end.size() - 1), scope, [&](const std::string& name) {
        auto at = std::ranges::find(arguments, name) - arguments.begin();
        if (at == std::ssize(arguments)) arguments.push_back(name);
        depends = depends || name[0] != '?';
        const std::string parameter = "?" + std::to_string(at + 1);
        // A bare parameter has no collation, unlike the column it stands for, so one is named
        // here.
        return name[0] == '?' ? parameter : "(" + parameter + " COLLATE SQLSERVER)";
    });
    // If only parameters were found, nothing hangs on the rows to the left, and the query can stay
    // an ordinary derived table.
    if (!depends) return sql;
    if (arguments.size() > 90) throw failure(50000, "A query in APPLY may name 90 outer columns and values.");
    sql = "rows_of('query', " + quotedText(inner) + ", packed(";
    // Comparing with the front is enough to place the commas, because `arguments` holds each text
    // once.
    for (const std::string& argument : arguments) sql += (argument == arguments.front() ? "" : ", ") + argument;
    return sql + ")" + end;
}

std::string Translator::from(const Source& source) {
    switch (source.kind) {
    case Source::Kind::Table: return table(source);
    case Source::Kind::Derived:
        return derived(*source.query, source.columnNames, source.alias, source.alias, m_beside ? m_beside : scope->outer);
    case Source::Kind::Function: return function(source);
    case Source::Kind::Join: break;
    }
    using Join = Source::Join;
    // `first` and `second` are where the sources of the left and the right side begin. The left
    // side must be translated first for these ranges to hold.
    const std::size_t first = scope->sources.size();
    // Stays on for joins nested inside a FULL JOIN, since their tables can be filled with NULL as
    // well.
    const bool before = std::exchange(m_fullJoin, m_fullJoin || source.join == Join::Full);
    const std::string left = from(*source.left);
    const std::size_t second = scope->sources.size();
    std::string right = source.applies ? applied(*source.right) : from(*source.right);
    m_fullJoin = before;
    // What an outer join finds no row for is NULL, whatever its table says.
    const bool leftMayMiss = source.join == Join::Right || source.join == Join::Full;
    const bool rightMayMiss = source.join == Join::Left || source.join == Join::Full;
    // The range covers the sides that may miss: from `second` to the end for LEFT, from `first` to
    // `second` for RIGHT, both for FULL, and nothing for an inner join.
    for (std::size_t i = leftMayMiss ? first : second; i < (rightMayMiss ? scope->sources.size() : second); ++i)
        for (SourceColumn& column : scope->sources[i].columns) column.nullable = true;
    // A join on the right side is enclosed, because SQLite would otherwise take its parts from
    // left to right.
    if (source.right->kind == Source::Kind::Join) right = "(" + right + ")";
    // Rows are paired by the column n of the first source on each side, and no ON of the query is
    // read.
    if (source.join == Join::Pairs)
        return left + " JOIN " + right + " ON " + scope->sources[second].sqlAlias + ".n = " + scope->sources[first].sqlAlias + ".n";
    const char* const word = source.join == Join::Left    ? " LEFT JOIN "
                             : source.join == Join::Right ? " RIGHT JOIN "
                             : source.join == Join::Full  ? " FULL JOIN "
                                                          : " JOIN ";
    const std::size_t hidden = std::exchange(scope->hidden, first); // it sees only what it joins
    std::string on = source.on ? condition(*source.on) : std::string();
    scope->hidden = hidden;
    // A filter in WHERE would drop the rows that an outer join has filled with NULL, so the
    // filters of the side that may miss go into ON. Those of the other side are left for the WHERE
    // that plain builds.
    if (leftMayMiss || rightMayMiss)
        on = filtered(std::move(on), leftMayMiss ? first : second, rightMayMiss ? scope->sources.size() : second);
    return left + word + right + (on.empty() ? "" : " ON " + on);
}

std::string Translator::fromList(const std::vector<std::unique_ptr<Source>>& sources) {
    std::string result;
    bool first = true;
    for (const std::unique_ptr<Source>& source : sources) {
        std::string sql = from(*source);
        const bool outer =
            source->kind == Source::Kind::Join && (source->join == Source::Join::Right || source->join == Source::Join::Full);
        // The comma joins from left to right as well: "a, b RIGHT JOIN c" would keep the rows of c
        // against a and b together, and not against b alone. The first entry has nothing before it
        // and needs no brackets.
        if (!first && outer) sql = "(" + sql + ")";
        result += (first ? "" : ", ") + sql;
        first = false;
    }
    return result;
}

} // namespace engine

/*
 * Turns INSERT, UPDATE and DELETE steps into statements for SQLite. translateChange makes the
 * step's common tables known, has insert, update or deletion build the text, and moves out the
 * Compiled whose other fields were filled on the way. These three call changed first: it settles
 * which table is written and puts the sources into the current scope, which choice and
 * targetColumn then rely on. Where a change can't be written straight onto the table, a sub-query
 * picks the row ids and the outer statement follows them. Faults in the statement are thrown under
 * SQL Server's message numbers.
 */
#include "engine/errors.h"
#include "engine/translator/translator_core.h"
#include "engine/values/type_rules.h"

#include <algorithm>

namespace engine {

using Kind = Expression::Kind;
using Piece = Translator::Piece;

// Looks up a table that the step names directly; changed comes here only when no source in its
// scope matched the name. The table is noted in out->used, with a last flag that is true only if
// the step has neither a condition nor a report.
std::shared_ptr<const Table> Translator::changeable(const Step& step) {
    const Name& name = step.name;
    checkDatabase(name);
    std::shared_ptr<const Table> table = m_catalogue.table(name);
    if (!table) throw failure(208, "Invalid object name '" + name.object + "'.");
    if (table->system) throw failure(259, "Ad hoc updates to system catalogs are not allowed.");
    out->used.push_back({name, table, nullptr, !step.expression && !step.report});
    return table;
}

// Gives the position of a column that may be written, or throws. The order decides which message
// wins: an unknown name (207) comes before a computed column (271) and a timestamp (272). Identity
// columns pass here, as INSERT and UPDATE treat them differently: givenColumns lets them through
// under identityInsert, update refuses them.
int Translator::columnAt(const Table& table, const std::string& name) const {
    const int at = table.find(name);
    if (at < 0) throw failure(207, "Invalid column name '" + name + "'.");
    checkKnown(table.name, name);
    if (table.columns[at].computed)
        throw failure(271, "The column \"" + name +
                               "\" cannot be modified because it is either a computed column or "
                               "is the result of a UNION operator.");
    if (table.columns[at].type.type == Type::Timestamp) throw failure(272, "Cannot update a timestamp column.");
    return at;
}

// Serves both the word DEFAULT and the columns that an INSERT leaves out. A timestamp takes a new
// version even if it has a default, and a column without a default gives a piece marked null, so
// that insert keeps it out of the common type of its values.
Piece Translator::defaultOf(const TableColumn& column) {
    if (column.type.type == Type::Timestamp) return {.sql = "next_version()", .type = column.type};
    if (column.defaultValue) return converted(value(*column.defaultValue), column.type, true);
    return {.sql = "NULL", .null = true};
}

namespace {

// Picks the message by how the statement was written: without a column list it is 213 whichever
// side is longer, otherwise 120 or 121 for a query and 109 or 110 for VALUES. For example, INSERT
// t(a, b) VALUES(1) has given 1 and wanted 2, which is 109.
void checkCount(const Step& step, std::size_t given, std::size_t wanted) {
    if (given == wanted) return;
    if (step.columns.empty()) throw failure(213, "Column name or number of supplied values does not match table definition.");
    if (step.query)
        throw given < wanted ? failure(120, "The select list for the INSERT statement contains fewer items than the insert list. The "
                                            "number of SELECT values must match the number of INSERT columns.")
                             : failure(121, "The select list for the INSERT statement contains more items than the insert list. The "
                                            "number of SELECT values must match the number of INSERT columns.");
    throw given < wanted ? failure(109, "There are more columns in the INSERT statement than values specified in the VALUES clause. "
                                        "The number of values in the VALUES clause must match the number of columns specified in the "
                                        "INSERT statement.")
                         : failure(110, "There are fewer columns in the INSERT statement than values specified in the VALUES clause. "
                                        "The number of values in the VALUES clause must match the number of columns specified in the "
                                        "INSERT statement.");
}

} // namespace

// The columns that the statement gives values for.
std::vector<int> Translator::givenColumns(const Step& step, const Target& target) const {
    // The result keeps the order of the statement's list, not the table's, because values are
    // matched to it by position. An empty result is normal for DEFAULT VALUES, which step.flag
    // stands for.
    const Table& table = *target.table;
    std::vector<int> columns;
    for (const std::string& name : step.columns) {
        const int at = targetColumn(target, name);
        // Compares positions in the base table rather than names, so two columns of a view that
        // lead to the same base column count as a repetition too.
        if (std::ranges::find(columns, at) != columns.end())
            throw failure(264, "The column name '" + name + "' is specified more than once in the SET clause or column list of an INSERT.");
        if (at == table.identity && !m_options.identityInsert)
            throw failure(544, "Cannot insert explicit value for identity column in table '" + table.name +
                                   "' when IDENTITY_INSERT is set to OFF.");
        columns.push_back(at);
    }
    if (!step.columns.empty() || step.flag) return columns;
    // Without a list, the values belong to the columns in table order, minus those that can't be
    // given: computed ones, timestamps, and the identity unless identityInsert is on. With (id
    // identity, a, b computed, c) the values go to a and c, positions 1 and 3.
    for (std::size_t i = 0; i < table.columns.size(); ++i) {
        const TableColumn& column = table.columns[i];
        if (!column.computed && column.type.type != Type::Timestamp && (!column.identity || m_options.identityInsert))
            columns.push_back(static_cast<int>(i));
    }
    return columns;
}

std::string Translator::insert(const Step& step) {
    // Only the target is wanted from changed, so its scope ends with this block and the values
    // below are not translated inside it. Parameters that it added are cut off again, since the
    // text they belong to is thrown away and the INSERT would otherwise carry parameters that it
    // never mentions.
    Target target;
    {
        Scope own;
        const InScope in(*this, own);
        const std::size_t before = out->bindings.size();
        changed(step, target);
        out->bindings.resize(before); // what a view reads doesn't matter
    }
    const std::shared_ptr<const Table>& table = target.table;
    // A name that differs from the found table's means that the step went through a view. Its
    // columns may stand in another order than the table's, so values without a list could not be
    // matched to them by position.
    if (step.columns.empty() && !equalsNoCase(table->name, step.name.object))
        throw failure(50000, "An INSERT into a view must name its columns.");
    const std::vector<int> columns = givenColumns(step, target);
    std::string names, defaults; // what the statement leaves out takes its default
    for (const int at : columns) names += (names.empty() ? "" : ", ") + quotedName(table->columns[at].name);
    // Adds the left-out columns that need a value of their own: those with a default, timestamps,
    // and identities that don't count by 1. Other identities and columns without a default are not
    // mentioned at all. For t(id identity step 2, a, b default 5) and INSERT t(a), names becomes
    // a, id, b, and defaults holds the next identity and then 5.
    for (std::size_t i = 0; i < table->columns.size(); ++i) {
        const TableColumn& column = table->columns[i];
        const bool counts = column.identity && column.increment != 1;
        if (column.computed || (column.identity && !counts) || (!column.defaultValue && column.type.type != Type::Timestamp && !counts) ||
            std::ranges::find(columns, static_cast<int>(i)) != columns.end())
            continue;
        names += (names.empty() ? "" : ", ") + quotedName(column.name);
        // Each entry starts with a comma and a space, as do the values put together below. So the
        // two can be joined even if one is empty, and substr(2) takes off the first separator.
        defaults += ", " + (counts ? nextIdentity(table->sqlName, column.increment) : defaultOf(column).sql);
    }
    std::string sql = "INSERT INTO " + table->sqlName;
    // Reached when nothing was named and nothing needs a default. If DEFAULT VALUES meets a table
    // that has defaults, the statement falls through to a VALUES list made of defaults alone.
    if (names.empty() && step.flag) return sql + " DEFAULT VALUES";
    sql += "(" + names + ")";
    if (step.query)
        sql += insertedRows(step, *table, columns, defaults);
    else if (step.rows.empty())
        sql += " VALUES(" + defaults.substr(2) + ")";
    // Must come before the loops below, which use a value's position in its row as an index into
    // columns and types.
    for (const std::vector<ExpressionPtr>& row : step.rows) checkCount(step, row.size(), columns.size());
    // The rows are translated in full before one is written, because the common type of a position
    // is known only after the last row.
    std::vector<std::vector<Piece>> rows;
    std::vector<DataType> types(columns.size()); // several rows are one table first: a number makes numbers of the texts beside it
    for (const std::vector<ExpressionPtr>& given : step.rows) {
        std::vector<Piece>& row = rows.emplace_back();
        for (std::size_t i = 0; i < given.size(); ++i) {
            const bool isDefault = given[i]->kind == Kind::Default;
            row.push_back(isDefault ? defaultOf(table->columns[columns[i]]) : value(*given[i]));
            // DEFAULT and NULL have no say in the common type; otherwise a default of another type
            // could change how the texts beside it are read.
            if (!isDefault && !row[i].null) types[i] = commonType(types[i], row[i].type);
        }
    }
    bool first = true;
    for (std::vector<Piece>& row : rows) {
        std::string values;
        for (std::size_t i = 0; i < row.size(); ++i) {
            // Goes through the common type before the column's own. With VALUES('01'), (2) into a
            // varchar column, the common type is int, so '01' becomes 1 and is stored as '1', not
            // as '01'.
            if (row[i].type.isText() && !types[i].isText()) row[i] = converted(std::move(row[i]), types[i]);
            values += ", " + converted(std::move(row[i]), table->columns[columns[i]].type, true).sql;
        }
        sql += (first ? " VALUES(" : ", (") + (values + defaults).substr(2) + ")";
        first = false;
    }
    return sql;
}

// The query of INSERT ... SELECT, its columns made to fit the table's.
std::string Translator::insertedRows(const Step& step, const Table& table, const std::vector<int>& columns, const std::string& defaults) {
    std::vector<Column> given;
    std::vector<DataType> types;
    // The wanted types stand in the order of columns, so position i of the query's select list is
    // made to fit types[i].
    for (const int at : columns) types.push_back(table.columns[at].type);
    Shape shape;
    // In the short form the query converts its own select list. That isn't done under DISTINCT or
    // a set operator, where converting first would change which rows are equal: 1.2 and 1.4 are
    // two rows, but only one once both are the int 1. Defaults need the outer SELECT as well, to
    // be added to each row.
    if (step.query->set == Query::Set::None && !step.query->distinct && defaults.empty()) {
        shape.types = &types;
        shape.stores = true;
        try {
            return " " + query(*step.query, nullptr, shape, given);
        } catch (const Error& error) {
            // The query reports a wrong count as 120 or 121, which speak of an insert list.
            // Without such a list the message has to be 213, as checkCount gives it on the other
            // path.
            if ((error.message.number == 120 || error.message.number == 121) && step.columns.empty())
                throw failure(213, "Column name or number of supplied values does not match table definition.");
            throw;
        }
    }
    // Named columns come out as c1, c2 and so on, which the outer SELECT refers to. The count is
    // checked before the loop, because given is indexed by the positions of columns.
    shape.named = true;
    const std::string inner = query(*step.query, nullptr, shape, given);
    checkCount(step, given.size(), columns.size());
    std::string items;
    for (std::size_t i = 0; i < columns.size(); ++i) {
        items += ", " + converted({.sql = "s.c" + std::to_string(i + 1), .type = given[i].type}, types[i], true).sql;
    }
    return " SELECT " + (items + defaults).substr(2) + " FROM (" + inner + ") AS s WHERE true";
}

// Whether an UPDATE or DELETE names a query: a common table or a view.
bool Translator::isQuery(const Name& name) {
    // A common table hides a table of the same name, but only for a name without a schema. After
    // that a real table wins over a view, and modules that are not views don't count.
    if (name.schema.empty() && common(name.object)) return true;
    if (m_catalogue.table(name)) return false;
    const std::shared_ptr<const Module> view = m_catalogue.module(name.object);
    return view && view->kind == Module::Kind::View;
}

// The tables that an UPDATE or DELETE reads, with the one that it changes.
std::string Translator::changed(const Step& step, Target& target) {
    // Needs an open scope of its own, whose sources it fills, and returns the text for FROM.
    // m_changing holds the name only while the sources are translated and is cleared before the
    // target is settled.
    m_changing = step.name.object;
    std::string sql;
    const SourceInfo* found = nullptr;
    if (!step.from.empty()) {
        sql = fromList(step.from);
        // An alias goes before a table's name: in UPDATE a ... FROM t a JOIN t b, a is found here.
        // With UPDATE t and the same FROM, no alias fits and the search by name below meets t
        // twice, which is error 8154.
        for (const SourceInfo& source : scope->sources)
            if (equalsNoCase(source.alias, step.name.object)) found = &source;
        if (!found)
            for (const SourceInfo& source : scope->sources) {
                if (!(source.table || source.base) || !equalsNoCase(source.name, step.name.object)) continue;
                if (found) throw failure(8154, "The table '" + step.name.object + "' is ambiguous.");
                found = &source;
            }
    } else if (isQuery(step.name)) {
        Source source;
        source.name = step.name;
        sql = table(source);
        found = &scope->sources.back();
    }
    m_changing.clear();
    // The changed table isn't among the sources, so it is added to them. In UPDATE t SET ... FROM
    // u it follows u after a comma, a cross join that only WHERE narrows. The push_back is
    // harmless to found, which is null on this branch.
    if (!found) {
        target.table = changeable(step);
        target.source = sourceOf(target.table, step.name.object);
        target.source.filter = filterOf(target.source);
        sql += (sql.empty() ? "" : ", ") + target.table->sqlName + " AS " + target.source.sqlAlias;
        scope->sources.push_back(target.source);
    } else {
        // Copies the source, as found points into the scope's vector. A view or common table can
        // be changed only if it has a single base table, kept in base; without one the result is
        // error 4405. The check for system tables is repeated because changeable isn't called on
        // this branch.
        target.source = *found;
        target.table = found->table ? found->table : found->base;
        if (!target.table)
            throw failure(4405, "View or function '" + step.name.object +
                                    "' is not updatable because the modification affects multiple base tables.");
        if (target.table->system) throw failure(259, "Ad hoc updates to system catalogs are not allowed.");
    }
    out->target = target.table;
    return sql;
}

// The column of the table that is changed under this name.
int Translator::targetColumn(const Target& target, const std::string& name) const {
    // A plain table is asked directly. For a view, the first column of that name has to lead to a
    // column of the target table, and columnAt then checks the base column, so that computed
    // columns and timestamps are refused through a view as well.
    if (target.source.table) return columnAt(*target.table, name);
    for (const SourceColumn& column : target.source.columns)
        if (equalsNoCase(column.name, name)) {
            if (column.baseColumn.empty() || !equalsNoCase(column.table, target.table->name))
                throw failure(4406, "Update or insert of view or function '" + target.source.alias +
                                        "' failed because it contains a derived or constant field.");
            return columnAt(*target.table, column.baseColumn);
        }
    throw failure(207, "Invalid column name '" + name + "'.");
}

// Builds the WHERE for UPDATE and DELETE, or nothing if there is no condition. A step with a word
// picks its row through current_row, which replaces the condition. Needs the sources from changed,
// since the filtering runs over the whole scope.
std::string Translator::choice(const Step& step, const Target& target) {
    std::string where = step.expression ? condition(*step.expression) : std::string();
    if (!step.word.empty())
        where = rowOf(target.source) + " = current_row(" + quotedText(step.word) + ", " + quotedText(target.table->name) + ")";
    where = filtered(std::move(where), 0, scope->sources.size());
    return where.empty() ? where : " WHERE " + where;
}

// The number of rows may be any expression, so it is brought to BigInt for LIMIT. The result is
// empty if the step has none; the direct forms don't call this, as they are chosen only without a
// limit.
std::string Translator::limited(const Step& step) {
    return step.expressions.empty() ? std::string() : " LIMIT " + converted(value(*step.expressions[0]), {Type::BigInt}).sql;
}

namespace {

// Whether an expression reads tables by itself; SQLite takes care of sub-queries in WHERE, but not of functions.
bool readsTables(const Expression& expression, bool functionsOnly) {
    // A call with a schema is taken for a function that may read tables. The arguments are
    // searched to any depth, and empty places among them are skipped.
    if (expression.kind == Kind::Call && !expression.qualifier.schema.empty()) return true;
    if (expression.query && !functionsOnly) return true;
    return std::ranges::any_of(expression.arguments,
                               [&](const ExpressionPtr& argument) { return argument && readsTables(*argument, functionsOnly); });
}

// One key that contains the column is enough, even if the key spans several columns.
bool isInUniqueKey(const Table& table, const std::string& column) {
    return std::ranges::any_of(table.keys, [&](const Key& key) {
        const bool unique = key.kind == Key::Kind::Primary || key.kind == Key::Kind::Unique || key.kind == Key::Kind::UniqueIndex;
        return unique && std::ranges::any_of(key.columns, [&](const std::string& name) { return equalsNoCase(name, column); });
    });
}

} // namespace

std::string Translator::update(const Step& step) {
    Target target;
    Scope own;
    const InScope in(*this, own);
    const std::string sources = changed(step, target);
    const std::shared_ptr<const Table>& table = target.table;
    // What reads tables must see them as they were before the first row changed.
    bool direct =
        step.from.empty() && target.source.table && step.expressions.empty() && !(step.expression && readsTables(*step.expression, true));
    // Settles direct and assigned before anything is translated, since the loop below already
    // writes its text for one of the two forms. SET a = (SELECT max(a) FROM t) must not be direct:
    // the second row would see the maximum that the first one had just changed.
    for (const Assignment& assignment : step.assignments) {
        direct = direct && !readsTables(*assignment.value, false);
        if (assignment.variable >= 0 && !assignment.column.empty()) assigned.insert(assignment.variable);
    }
    out->counts = !assigned.empty();
    m_changed = target.source.alias;
    const std::string where = choice(step, target);
    std::string sets, values, reads, after, firstKey;
    std::vector<int> variables;
    std::vector<Column> readColumns;
    for (const Assignment& assignment : step.assignments) {
        // Assignments to variables alone don't touch the table. They are gathered for a SELECT of
        // their own, with the variables and the result columns in the same order.
        if (assignment.variable >= 0 && assignment.column.empty()) {
            const DataType& type = m_program->variables[assignment.variable].type;
            m_mask.clear();
            reads += (reads.empty() ? "" : ", ") + converted(masked(value(*assignment.value)), type).sql;
            variables.push_back(assignment.variable);
            readColumns.emplace_back().type = type;
        }
        if (assignment.column.empty()) continue;
        const int at = targetColumn(target, assignment.column);
        if (std::ranges::find(out->updated, at) != out->updated.end())
            throw failure(264, "The column name '" + assignment.column +
                                   "' is specified more than once in the SET "
                                   "clause or column list of an INSERT.");
        const TableColumn& column = table->columns[at];
        if (column.identity) throw failure(8102, "Cannot update identity column '" + column.name + "'.");
        // Positions are noted as they come, so the size afterwards is the number in v1, v2 and so
        // on, which ties an expression in the sub-query to its s.v in SET.
        out->updated.push_back(at);
        m_mask.clear();
        Piece piece =
            assignment.value->kind == Kind::Default ? defaultOf(column) : converted(masked(value(*assignment.value)), column.type, true);
        std::string sql = piece.sql;
        if (assignment.variable >= 0) { // @x = column = expression: each row hands its value on to the next
            // The value stands in the text twice, once for the column and once for the variable.
            // Without its binding the piece is treated as plain SQL of the column's type, so the
            // second conversion can't give a new type to a parameter that the first use already
            // relies on.
            piece.binding = -1;
            piece.type = column.type;
            sql = "assign_variable(" + std::to_string(assignment.variable) + ", " + sql + ", " +
                  converted(std::move(piece), m_program->variables[assignment.variable].type).sql + ")";
        }
        const std::string number = std::to_string(out->updated.size()), name = quotedName(column.name);
        std::string set = direct ? sql : "s.v" + number;
        // SQLite checks unique keys row by row. With keys 1 and 2, SET id = id + 1 would turn the
        // first into 2 while the old 2 is still there. So new keys are put aside, and a second
        // statement brings them back once the rows have been changed.
        if (m_options.putsKeysAside && isInUniqueKey(*table, column.name)) {
            set = "put_aside(" + set + ")";
            after += ", " + name + " = from_aside(" + name + ")";
            if (firstKey.empty()) firstKey = name;
        } else {
            after += ", " + name + " = " + name; // for the CHECKs on it
        }
        sets += (sets.empty() ? "" : ", ") + name + " = " + set;
        values += ", " + sql + " AS v" + number;
    }
    for (std::size_t i = 0; i < table->columns.size(); ++i)
        if (table->columns[i].type.type == Type::Timestamp && !sets.empty())
            sets += ", " + quotedName(table->columns[i].name) + " = next_version()";
    // The SELECT for variables uses the same sources and WHERE as the UPDATE, so it needs the same
    // parameters; they are copied because the UPDATE keeps its own.
    if (!reads.empty()) {
        auto before = std::make_unique<Compiled>();
        before->sql = "SELECT " + reads + " FROM " + sources + where;
        before->bindings = out->bindings;
        before->variables = std::move(variables);
        before->columns = std::move(readColumns);
        out->before = std::move(before);
        if (sets.empty()) throw failure(50000, "An UPDATE that sets variables only is not supported.");
    }
    // Testing the first key column is enough to find the rows, because one UPDATE put the key
    // columns of a row aside together.
    if (!firstKey.empty()) {
        out->after = std::make_shared<Compiled>();
        out->after->sql = "UPDATE " + table->sqlName + " SET " + after.substr(2) + " WHERE is_aside(" + firstKey + ")";
        out->after->target = table;
    }
    std::string sql = "UPDATE " + table->sqlName;
    // The indirect form reads ids and new values in a sub-query, then matches them by row id:
    // UPDATE t SET a = s.v1 FROM (SELECT ... AS id, ... AS v1 ...) AS s. The row id is qualified
    // with the table's name less its schema; without a dot, find gives npos, and npos + 1 is 0, so
    // the whole name stays.
    if (direct)
        sql += " AS " + target.source.sqlAlias + " SET " + sets + where;
    else
        sql += " SET " + sets + " FROM (SELECT " + rowOf(target.source) + " AS id" + values + " FROM " + sources + where + limited(step) +
               ") AS s WHERE " + table->sqlName.substr(table->sqlName.find('.') + 1) + "._rowid_ = s.id";
    return sql;
}

// Deletes directly under the same conditions as update, leaving out assignments. Otherwise the row
// ids come from a sub-query under IN, so a row that a join finds several times is still deleted
// once.
std::string Translator::deletion(const Step& step) {
    Target target;
    Scope own;
    const InScope in(*this, own);
    const std::string sources = changed(step, target);
    const std::shared_ptr<const Table>& table = target.table;
    const std::string where = choice(step, target);
    if (step.from.empty() && target.source.table && step.expressions.empty() && !(step.expression && readsTables(*step.expression, true)))
        return "DELETE FROM " + sources + where;
    return "DELETE FROM " + table->sqlName + " WHERE _rowid_ IN (SELECT " + rowOf(target.source) + " FROM " + sources + where +
           limited(step) + ")";
}

// Writes the call that yields the next value of an identity. The table's name goes in as text, not
// as an identifier, because the function receives it as an argument.
std::string nextIdentity(const std::string& sqlName, std::int64_t increment) {
    return "next_identity(" + quotedText(sqlName) + ", " + std::to_string(increment) + ")";
}

// Common tables must be known before the step is translated, since isQuery asks for them. A step
// that is neither an INSERT nor an UPDATE is translated as a DELETE, so callers must pass only
// these three kinds. The text is set last, when the other fields of out are complete.
std::shared_ptr<Compiled> translateChange(const Step& step, Program& program, Catalogue& catalogue, const TranslatorOptions& options) {
    Translator translator(&program, catalogue, options, false);
    if (step.with) translator.knowCommons(*step.with);
    std::string sql = step.kind == Step::Kind::Insert   ? translator.insert(step)
                      : step.kind == Step::Kind::Update ? translator.update(step)
                                                        : translator.deletion(step);
    translator.out->sql = std::move(sql);
    return std::move(translator.out);
}

} // namespace engine

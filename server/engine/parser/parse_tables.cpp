/*
 * Reads the statements that define tables, indexes and constraints, and those that switch triggers
 * on or off, into steps for the program. createTable() and alterTable() share columnDefinition()
 * for columns and constraint() for the rules on them, the latter handing keys and references to
 * readers of their own. A column name passed along tells a column's own constraint from one of the
 * whole table, for which it is empty. Checks, defaults, computed columns and index filters are
 * parsed for their syntax but kept as source text. Storage options are read past without being
 * recorded.
 */
#include "engine/errors.h"
#include "engine/parser/parser_core.h"

#include <regex>
#include <utility>

namespace engine {

using Kind = Step::Kind;

// default(), or partial(2, "xx", 4): the first and last characters with something between them.
static bool isMask(const std::string& function) {
    // The whole text must match, so anything before or after the call is refused. Spaces may stand
    // after the commas but not before them.
    static const std::regex known(R"re(default\(\)|partial\(\d+, *"[^"]*", *\d+\))re");
    return std::regex_match(function, known);
}

// Needs at least one name. The sort direction is read and dropped: (a DESC, b) gives a and b.
std::vector<std::string> Parser::columnList() {
    std::vector<std::string> result;
    expectSymbol("(");
    do {
        result.push_back(identifier());
        if (!accept("ASC")) accept("DESC");
    } while (acceptSymbol(","));
    expectSymbol(")");
    return result;
}

// The parsed expression is thrown away; parsing serves to check the syntax and to find where the
// text ends.
std::string Parser::expressionText() {
    const std::uint32_t begin = token().begin;
    expression();
    return textFrom(begin);
}

void Parser::keyConstraint(Constraint& result, const std::string& column) {
    result.kind = is("PRIMARY") ? Constraint::Kind::Primary : Constraint::Kind::Unique;
    ++m_at;
    if (result.kind == Constraint::Kind::Primary) expect("KEY");
    if (!accept("CLUSTERED")) accept("NONCLUSTERED");
    // A table's key must list its columns. A column's key stands for that column unless a list
    // follows.
    if (column.empty() || isSymbol("("))
        result.columns = columnList();
    else
        result.columns = {column};
    if (is("WITH") && isSymbol("(", 1)) { // how it is stored
        ++m_at;
        skipParentheses();
    } else if (is("WITH") && is("FILLFACTOR", 1)) {
        m_at += 2;
        expectSymbol("=");
        constantInteger();
    }
    // ON with a plain name after it says where the key is stored and is skipped; other uses of ON
    // are left to the caller.
    if (is("ON") && isIdentifier(1)) m_at += 2;
}

// What follows ON DELETE and ON UPDATE; empty for NO ACTION.
std::string Parser::referentialAction() {
    if (accept("CASCADE")) return "CASCADE";
    if (accept("NO")) {
        expect("ACTION");
        return {};
    }
    expect("SET");
    if (accept("NULL")) return "SET NULL";
    expect("DEFAULT");
    return "SET DEFAULT";
}

void Parser::foreignKey(Constraint& result, const std::string& column) {
    result.kind = Constraint::Kind::Foreign;
    if (accept("FOREIGN")) {
        expect("KEY");
        // After a column, FOREIGN KEY may come without a list, or the constraint may begin
        // directly with REFERENCES; both then fall back to the column itself.
        if (column.empty() || isSymbol("(")) result.columns = columnList();
    }
    if (result.columns.empty()) result.columns = {column};
    expect("REFERENCES");
    result.target = name();
    // Without a list targetColumns stays empty, which leaves the choice of the referenced columns
    // to whoever uses the constraint.
    if (isSymbol("(")) result.targetColumns = columnList();
    // The two actions may come in either order. The word after ON is checked first, so that an ON
    // for storage is not taken for an action.
    while (is("ON") && (is("DELETE", 1) || is("UPDATE", 1))) {
        std::string& action = is("DELETE", 1) ? result.onDelete : result.onUpdate;
        m_at += 2;
        action = referentialAction();
    }
}

// One of a column's or table's constraints; `column` is empty for a table's.
bool Parser::constraint(Step& step, const std::string& column) {
    // Returns false, with nothing consumed, when no constraint begins here; columnDefinition()
    // takes that as the end of the column. Once a name has been read there is no way back, so a
    // name without a constraint is refused.
    Constraint result;
    if (accept("CONSTRAINT")) result.name = identifier();
    if (is("PRIMARY") || is("UNIQUE")) {
        keyConstraint(result, column);
    } else if (is("FOREIGN") || is("REFERENCES")) {
        foreignKey(result, column);
    } else if (accept("CHECK")) {
        result.kind = Constraint::Kind::Check;
        expectSymbol("(");
        result.text = expressionText();
        expectSymbol(")");
    } else if (accept("DEFAULT")) {
        result.kind = Constraint::Kind::Default;
        const std::uint32_t begin = token().begin;
        sum();
        result.text = textFrom(begin);
        // FOR names the column when a default is added to an existing table; a default within a
        // column definition belongs to that column.
        if (accept("FOR"))
            result.columns = {identifier()};
        else
            result.columns = {column};
        const bool fills = accept("WITH");
        if (fills) expect("VALUES");
        // A column's default is stored in its definition and not among the step's constraints. The
        // definition must therefore already be the last in the list, which columnDefinition() sees
        // to.
        if (!column.empty()) {
            step.definitions.back().fills = fills;
            step.definitions.back().defaultText = result.text;
            step.definitions.back().defaultName = result.name;
            return true;
        }
    } else {
        if (!result.name.empty()) refuse();
        return false;
    }
    step.constraints.push_back(std::move(result));
    return true;
}

void Parser::mask(ColumnDefinition& column) {
    expect("WITH");
    expectSymbol("(");
    expect("FUNCTION");
    expectSymbol("=");
    const Value function = constantValue();
    // A constant that is not a string leaves the mask as it was; if that is empty, the check below
    // refuses it.
    if (const auto* text = std::get_if<std::string>(&function)) column.mask = *text;
    if (!isMask(column.mask)) throw failure(50000, "The mask '" + column.mask + "' is not supported.");
    expectSymbol(")");
}

void Parser::columnDefinition(Step& step) {
    // Added before anything is read, because constraint() writes a default into the last
    // definition. Nothing called from here adds another definition to the step, so the reference
    // holds to the end.
    ColumnDefinition& column = step.definitions.emplace_back();
    column.name = identifier();
    // A computed column has no type of its own here; it ends after the expression and an optional
    // PERSISTED.
    if (accept("AS")) {
        column.computedText = expressionText();
        accept("PERSISTED");
        return;
    }
    if (is("TIMESTAMP") && (isSymbol(",", 1) || isSymbol(")", 1))) {
        column.type = type(column.typeName);
        return;
    }
    column.type = type(column.typeName);
    // Options may come in any order, and the loop ends at the first token that begins none of
    // them.
    while (true) {
        if (accept("COLLATE")) {
            const std::string collation = upper(identifier());
            // Latin1_General_CS_AS is refused, for example, while Latin1_General_CI_AS is accepted
            // and then dropped.
            if (collation.find("_BIN") != std::string::npos || collation.find("_CS") != std::string::npos)
                throw failure(50000, "Columns compare without regard to case only; " + collation + " is not supported.");
        } else if (accept("NOT")) {
            expect("NULL");
            column.nullable = false;
            // Tells a column declared NULL or NOT NULL from one that says nothing about it.
            column.nullableGiven = true;
        } else if (accept("NULL")) {
            column.nullable = true;
            column.nullableGiven = true;
        } else if (accept("IDENTITY")) {
            column.identity = true;
            column.nullable = false;
            if (acceptSymbol("(")) {
                column.seed = constantInteger();
                expectSymbol(",");
                column.increment = constantInteger();
                expectSymbol(")");
            }
            // NOT after IDENTITY may begin NOT FOR REPLICATION as well as NOT NULL. It has to be
            // read here, as the general branch for NOT accepts only NULL.
            if (accept("NOT")) {
                if (accept("FOR"))
                    expect("REPLICATION");
                else
                    expect("NULL");
            }
        } else if (accept("ROWGUIDCOL")) {
        } else if (accept("MASKED")) {
            mask(column);
        } else if (!constraint(step, step.definitions.back().name)) {
            return;
        }
    }
}

void Parser::tableElements(Step& step) {
    expectSymbol("(");
    do {
        if (isSymbol(")")) // a trailing comma is allowed
            break;
        // A table constraint is known by its first word; anything else must be a column, whose own
        // constraints are read along with it.
        if (is("CONSTRAINT") || is("PRIMARY") || is("UNIQUE") || is("FOREIGN") || is("CHECK")) {
            if (!constraint(step, {})) refuse();
        } else {
            columnDefinition(step);
        }
    } while (acceptSymbol(","));
    expectSymbol(")");
}

void Parser::createTable() {
    // The initializers run in order, so the line is taken before name() moves on. The step is
    // built apart and joins the program only when the whole statement has been read.
    Step step{.kind = Kind::CreateTable, .line = token().line, .name = name()};
    tableElements(step);
    while ((is("ON") || is("TEXTIMAGE_ON")) && (isIdentifier(1) || is("PRIMARY", 1))) m_at += 2;
    m_program->steps.push_back(std::move(step));
}

void Parser::alterTable() {
    Step step{.kind = Kind::AlterTable, .line = token().line, .name = name()};
    if (is("WITH") && (is("CHECK", 1) || is("NOCHECK", 1))) m_at += 2;
    if (accept("ADD")) {
        step.word = "ADD";
        do {
            // DEFAULT may stand here, unlike in CREATE TABLE, for ADD DEFAULT 0 FOR c.
            if (is("CONSTRAINT") || is("PRIMARY") || is("UNIQUE") || is("FOREIGN") || is("CHECK") || is("DEFAULT")) {
                if (!constraint(step, {})) refuse();
            } else {
                accept("COLUMN");
                columnDefinition(step);
            }
        } while (acceptSymbol(","));
    } else if (accept("DROP")) {
        // What is dropped counts as a constraint unless COLUMN is said.
        step.word = "DROP CONSTRAINT";
        do {
            if (is("COLUMN") || is("CONSTRAINT")) {
                // One step holds one kind of thing. DROP COLUMN a, b, CONSTRAINT c gives a step
                // for a and b, then a second one for c on the same table.
                if (!step.columns.empty()) {
                    Step next{.kind = step.kind, .line = step.line, .name = step.name};
                    m_program->steps.push_back(std::exchange(step, std::move(next)));
                }
                step.word = "DROP " + word();
                ++m_at;
                step.flag = acceptIfExists();
            }
            step.columns.push_back(identifier());
        } while (acceptSymbol(","));
    } else if (accept("ALTER")) {
        expect("COLUMN");
        // ALTER COLUMN c ADD MASKED changes only the mask; without ADD after the name a full new
        // definition of the column follows.
        if (is("ADD", 1)) {
            step.word = "ADD MASKED";
            step.definitions.emplace_back().name = identifier();
            expect("ADD");
            expect("MASKED");
            mask(step.definitions.back());
        } else {
            step.word = "ALTER COLUMN";
            columnDefinition(step);
        }
    } else if (accept("CHECK") || accept("NOCHECK") || accept("ENABLE") || accept("DISABLE")) {
        // accept() has moved on already, so the keyword it matched is one back. ENABLE and
        // DISABLE, which end in ABLE, apply to triggers, CHECK and NOCHECK to constraints.
        step.word = m_words[m_at - 1];
        expect(step.word.ends_with("ABLE") ? "TRIGGER" : "CONSTRAINT");
        // ALL leaves the list empty, which is how the step says that every one is meant.
        if (!accept("ALL")) do
                step.columns.push_back(identifier());
            while (acceptSymbol(","));
    } else {
        refuse();
    }
    m_program->steps.push_back(std::move(step));
}

// ENABLE or DISABLE TRIGGER ... ON a table
void Parser::switchTriggers() {
    // Gives the same step as ALTER TABLE with ENABLE or DISABLE TRIGGER, so both spellings can be
    // run alike. Only the object part of each trigger's name is kept.
    Step step{.kind = Kind::AlterTable, .line = token().line, .word = word()};
    ++m_at;
    expect("TRIGGER");
    if (!accept("ALL")) do
            step.columns.push_back(name().object);
        while (acceptSymbol(","));
    expect("ON");
    step.name = name();
    m_program->steps.push_back(std::move(step));
}

void Parser::createIndex(bool unique) {
    Step step{.kind = Kind::CreateIndex, .line = token().line, .flag = unique, .word = identifier()};
    expect("ON");
    step.name = name();
    step.columns = columnList();
    // The included columns are read to get past them and then discarded.
    if (accept("INCLUDE")) columnList();
    if (accept("WHERE")) step.text = expressionText();
    if (accept("WITH")) {
        if (isSymbol("("))
            skipParentheses();
        else
            do {
                // Passes over options without parentheses, each a word with an optional value: in
                // PAD_INDEX, FILLFACTOR = 80 the first turn takes one token and the second takes
                // three.
                ++m_at;
                if (acceptSymbol("=")) ++m_at;
            } while (acceptSymbol(","));
    }
    if (is("ON") && (isIdentifier(1) || is("PRIMARY", 1))) m_at += 2;
    m_program->steps.push_back(std::move(step));
}

} // namespace engine

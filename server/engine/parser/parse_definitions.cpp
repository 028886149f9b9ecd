/*
 * Sorts CREATE, ALTER and DROP by the word that follows and reads the simpler statements on the
 * spot, handing tables, indexes, logins, full-text and security policies to methods of their own.
 * Procedures, functions, views and triggers are stored as the whole text of their batch. What has
 * no effect here, such as ALTER INDEX or CREATE STATISTICS, is read and becomes a Kind::Nothing
 * step.
 */
#include "engine/errors.h"
#include "engine/parser/parser_core.h"

namespace engine {

using Kind = Step::Kind;

void Parser::create(bool alter) {
    // The start is needed three times: to see whether the statement opens the batch, to recognise
    // OR ALTER, and to go back for securityPolicy().
    const std::size_t start = m_at;
    ++m_at;
    if (!alter && accept("OR")) {
        expect("ALTER");
    }
    if (is("PROCEDURE") || is("PROC") || is("FUNCTION") || is("VIEW") || is("TRIGGER")) {
        const std::string kind = is("PROC") ? "PROCEDURE" : word();
        if (start > 0) throw failure(111, "'CREATE " + kind + "' must be the first statement in a query batch.");
        // It is read now to find its faults, and again when it is first used.
        Step step;
        step.kind = Kind::CreateModule;
        step.line = token().line;
        // After a plain CREATE m_at is one past the start, after CREATE OR ALTER three. The flag
        // is therefore set for both ALTER forms, and target for the plain ALTER alone.
        step.flag = alter || m_at - start > 1;
        step.word = kind;
        step.text = m_text;
        step.target = alter;
        // A fault thrown here leaves no step behind. Of the result only the name and the table are
        // kept, the latter as names[0]; the rest of the batch belongs to the module and is skipped
        // below.
        std::shared_ptr<Module> read = parseModule(m_text, m_options);
        step.name = read->name;
        step.names.push_back(read->table);
        m_program->steps.push_back(std::move(step));
        while (!atEnd()) ++m_at;
        return;
    }
    if (accept("TABLE")) {
        if (alter)
            alterTable();
        else
            createTable();
        return;
    }
    if (is("LOGIN") || is("USER") || is("ROLE") || is("SCHEMA")) {
        loginStatement(alter ? "ALTER" : "CREATE");
        return;
    }
    if (is("FULLTEXT")) {
        fullText(alter ? "ALTER" : "CREATE");
        return;
    }
    if (is("SECURITY")) {
        // securityPolicy() reads the verb itself, so m_at returns to it.
        m_at = start;
        securityPolicy();
        return;
    }
    if (accept("DATABASE")) {
        // The step is already in the program and is filled in place. CREATE DATABASE travels as a
        // Kind::Login step told apart by its word; ALTER DATABASE is skipped up to the semicolon.
        Step& step = add(Kind::Nothing);
        if (!alter) {
            step.kind = Kind::Login;
            step.word = "CREATE DATABASE";
            step.name = name();
            return;
        }
        while (!atEnd() && !isSymbol(";")) ++m_at;
        return;
    }
    if (alter && accept("INDEX")) { // REBUILD, REORGANIZE
        if (!accept("ALL")) identifier();
        expect("ON");
        name();
        identifier();
        add(Kind::Nothing);
        return;
    }
    if (!alter && accept("TYPE")) {
        Step step{.kind = Kind::CreateType, .name = name()};
        expect("FROM");
        // The type behind the new name is held as a single unnamed column definition, which also
        // carries its nullability.
        ColumnDefinition& definition = step.definitions.emplace_back();
        definition.type = type(definition.typeName);
        if (accept("NOT")) {
            expect("NULL");
            definition.nullable = false;
        } else {
            accept("NULL");
        }
        m_program->steps.push_back(std::move(step));
        return;
    }
    if (!alter && accept("STATISTICS")) {
        identifier();
        expect("ON");
        name();
        columnList();
        add(Kind::Nothing);
        return;
    }
    // What remains is CREATE INDEX, so an ALTER that got this far is refused.
    if (alter) refuse();
    const bool unique = accept("UNIQUE");
    if (!accept("CLUSTERED")) accept("NONCLUSTERED");
    expect("INDEX");
    createIndex(unique);
}

// Takes both words or neither, so an IF that begins something else stays unread.
bool Parser::acceptIfExists() {
    const bool found = is("IF") && is("EXISTS", 1);
    if (found) m_at += 2;
    return found;
}

void Parser::drop() {
    // This test comes before m_at moves, because securityPolicy() expects to stand on DROP.
    if (is("SECURITY", 1)) return securityPolicy();
    Step step;
    step.line = token().line;
    ++m_at;
    if (is("LOGIN") || is("USER") || is("ROLE") || is("SCHEMA")) {
        loginStatement("DROP");
        return;
    }
    if (is("FULLTEXT")) {
        fullText("DROP");
        return;
    }
    if (accept("INDEX")) {
        step.kind = Kind::DropIndex;
        step.flag = acceptIfExists();
        do {
            Name index = name();
            if (accept("ON")) { // DROP INDEX i ON t
                Name table = name();
                // DROP INDEX i ON t is brought into the shape of the older DROP INDEX t.i: the
                // table in schema, the index in object.
                table.schema = table.object;
                table.object = index.object;
                index = std::move(table);
            }
            step.names.push_back(std::move(index));
        } while (acceptSymbol(","));
        m_program->steps.push_back(std::move(step));
        return;
    }
    step.kind = Kind::DropObject;
    // PROC is stored under its long name, so step.word has one spelling for both.
    if (accept("PROC"))
        step.word = "PROCEDURE";
    else if (is("TABLE") || is("VIEW") || is("PROCEDURE") || is("FUNCTION") || is("TRIGGER") || is("TYPE")) {
        step.word = word();
        ++m_at;
    } else {
        refuse();
    }
    step.flag = acceptIfExists();
    do step.names.push_back(name());
    while (acceptSymbol(","));
    m_program->steps.push_back(std::move(step));
}

} // namespace engine

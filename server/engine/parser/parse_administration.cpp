/*
 * Turns full-text, login, backup, DBCC and permission statements into one Step apiece, appended to
 * m_program->steps once the statement has been read. The methods walk the tokens through m_at.
 * fullText() and loginStatement() are entered with the verb already passed, while the others stand
 * on their own first word and skip it. Clauses with no effect here are read and dropped, and a
 * statement that has none at all becomes a Kind::Nothing step.
 */
#include "engine/errors.h"
#include "engine/parser/parser_core.h"

namespace engine {

using Kind = Step::Kind;

// CREATE FULLTEXT CATALOG c, CREATE FULLTEXT INDEX ON t (a, b) KEY INDEX k, DROP FULLTEXT INDEX ON t
void Parser::fullText(std::string_view verb) {
    // The current token is FULLTEXT. The line is taken before m_at moves, so it belongs to the
    // statement itself.
    Step step{.kind = Kind::FullText, .line = token().line};
    ++m_at;
    if (accept("CATALOG")) {
        // A catalog leaves no trace but an empty step: its name and options are read for their
        // syntax only.
        step.kind = Kind::Nothing;
        identifier();
        while (accept("AS") || accept("DEFAULT") || accept("REBUILD") || accept("REORGANIZE")) {
        }
    } else {
        expect("INDEX");
        expect("ON");
        step.name = name();
        step.word = verb;
        if (verb == "CREATE") {
            expectSymbol("(");
            do {
                step.columns.push_back(identifier());
                // The language is skipped as a single token, be it a number or a name.
                if (accept("LANGUAGE")) ++m_at;
            } while (acceptSymbol(","));
            expectSymbol(")");
            expect("KEY");
            expect("INDEX");
            // The key index lands in step.text. The catalog after ON and the options after WITH
            // are read and dropped.
            step.text = identifier();
            if (accept("ON")) identifier();
            if (accept("WITH")) {
                // The condition itself consumes a comma or an equals sign, and the body then takes
                // the identifier that may follow it.
                while (isIdentifier() || acceptSymbol(",") || acceptSymbol("="))
                    if (isIdentifier()) identifier();
            }
        } else if (verb == "ALTER") {
            // After ALTER the words are passed over up to the first token of another sort. DROP
            // takes neither branch and keeps just the table and the verb.
            step.kind = Kind::Nothing;
            while (isIdentifier() || is("SET") || is("ADD") || is("FULL")) ++m_at;
        }
    }
    m_program->steps.push_back(std::move(step));
}

// CREATE LOGIN n WITH PASSWORD = 'p', CHECK_POLICY = OFF; ALTER LOGIN n WITH ...; CREATE USER u FOR LOGIN n; DROP ...
void Parser::loginStatement(std::string_view verb) {
    // The word combines verb and object, for example "CREATE LOGIN", and is built before m_at
    // leaves the object's word.
    Step step{.kind = Kind::Login, .line = token().line, .word = std::string(verb) + " " + word()};
    ++m_at;
    step.name = name();
    // FROM is consumed only with LOGIN behind it, so that FROM WINDOWS still reaches its own
    // branch below.
    if (accept("FOR") || (is("FROM") && is("LOGIN", 1) && accept("FROM"))) {
        expect("LOGIN");
        step.text = identifier();
    } else if (is("WITHOUT")) {
        m_at += 2;
    } else if (is("FROM") && is("WINDOWS", 1)) {
        m_at += 2;
    }
    // ENABLE and DISABLE share step.text with the login name of FOR LOGIN.
    if (is("ENABLE") || is("DISABLE")) {
        step.text = word();
        ++m_at;
    }
    if (accept("WITH")) {
        do {
            Argument option;
            option.name = word();
            ++m_at;
            expectSymbol("=");
            // A bare word such as OFF would be looked up as a column by primary(), so its source
            // text becomes a constant instead.
            if (token().kind == Token::Kind::Word) {
                option.value = make(Expression::Kind::Constant);
                option.value->value = std::string(source(token()));
                option.value->type = {Type::VarChar, 128};
                ++m_at;
            } else if (token().kind == Token::Kind::Quoted) {
                option.value = make(Expression::Kind::Constant);
                option.value->value = identifier();
                option.value->type = {Type::VarChar, 128};
            } else {
                option.value = primary();
            }
            while (is("HASHED") || is("MUST_CHANGE") || is("UNLOCK")) ++m_at;
            // OLD_PASSWORD may follow the new password without a comma: PASSWORD = 'a'
            // OLD_PASSWORD = 'b' gives two arguments.
            step.arguments.push_back(std::move(option));
        } while (acceptSymbol(",") || is("OLD_PASSWORD"));
    }
    if (is("AUTHORIZATION")) {
        ++m_at;
        identifier();
    }
    m_program->steps.push_back(std::move(step));
}

// BACKUP DATABASE d TO DISK = 'file' WITH INIT. How it is stored and shown is no concern here.
void Parser::backup() {
    Step step{.kind = Kind::Backup, .line = token().line};
    ++m_at;
    if (!is("DATABASE")) throw failure(50000, "BACKUP " + word() + " is not supported; use BACKUP DATABASE.");
    ++m_at;
    // A database given by a variable waits here until the file has been stored.
    ExpressionPtr database;
    if (token().kind == Token::Kind::Variable)
        database = primary();
    else
        step.name = name();
    expect("TO");
    expect("DISK");
    expectSymbol("=");
    // The file is expressions[0]. A database from a variable follows as expressions[1]; one given
    // by name is in step.name and leaves a single expression.
    step.expressions.push_back(primary());
    if (database) step.expressions.push_back(std::move(database));
    if (isSymbol(",")) throw failure(50000, "A backup goes to one file.");
    if (accept("WITH")) {
        do {
            if (is("DIFFERENTIAL")) throw failure(50000, "BACKUP ... WITH DIFFERENTIAL is not supported; a backup is always whole.");
            // The flag is carried over from option to option, so that WITH INIT, STATS = 10 still
            // ends with it set.
            step.flag = step.flag || is("INIT") || is("FORMAT");
            identifier();
            if (acceptSymbol("=")) primary();
        } while (acceptSymbol(","));
    }
    m_program->steps.push_back(std::move(step));
}

// DBCC CHECKDB, DBCC CHECKDB ('database') WITH NO_INFOMSGS. The check is always a whole one.
void Parser::consistencyCheck() {
    Step step{.kind = Kind::CheckDatabase, .line = token().line};
    ++m_at;
    if (!is("CHECKDB")) throw failure(50000, "DBCC " + word() + " is not supported; use DBCC CHECKDB.");
    ++m_at;
    // Without parentheses both step.name and step.expression stay empty, which means that no
    // database was named.
    if (acceptSymbol("(")) {
        if (isIdentifier())
            step.name.object = identifier();
        else
            step.expression = primary();
        if (acceptSymbol(",")) {
            if (!is("NOINDEX")) throw failure(50000, "DBCC CHECKDB repairs nothing here; bring back the last backup.");
            ++m_at;
        }
        expectSymbol(")");
    }
    if (accept("WITH")) {
        do {
            step.flag = step.flag || is("NO_INFOMSGS");
            identifier();
        } while (acceptSymbol(","));
    }
    m_program->steps.push_back(std::move(step));
}

// GRANT INSERT, UPDATE ON t TO role, and REVOKE ... FROM role. Everybody may read what DENY SELECT doesn't keep from him. Of a
// whole schema or the server nothing is kept.
void Parser::permission() {
    // The step counts for something only after UNMASK or an object after ON turns it into
    // Kind::Permission.
    Step step{.kind = Kind::Nothing, .line = token().line, .word = word()};
    ++m_at;
    const bool denies = step.word == "DENY";
    // One token is passed in each round, commas included. The end of the text, a semicolon or a
    // column list is refused, which also keeps the loop from running past the end.
    while (!is("ON") && !is("TO") && !is("FROM")) {
        // For DENY even a comma is refused here, so SELECT must stand alone.
        if (denies && !is("SELECT")) refuse();
        if (is("ALL")) step.columns.insert(step.columns.end(), {"INSERT", "UPDATE", "DELETE", "EXECUTE"});
        // SELECT is recorded under the name of its denial whichever verb came first; step.word
        // tells what is done with it. GRANT ALL thus yields INSERT, UPDATE, DELETE, EXECUTE and
        // DENY SELECT.
        if (is("ALL") || is("SELECT"))
            step.columns.emplace_back("DENY SELECT");
        else if (is("INSERT") || is("UPDATE") || is("DELETE"))
            step.columns.emplace_back(word());
        else if (is("EXECUTE") || is("EXEC"))
            step.columns.emplace_back("EXECUTE");
        else if (is("UNMASK")) { // of the whole database
            step.columns.emplace_back("UNMASK");
            step.kind = Kind::Permission;
        } else if (atEnd() || isSymbol(";") || isSymbol("("))
            refuse();
        ++m_at;
    }
    if (accept("ON")) {
        const bool typed = isSymbol(":", 1); // SCHEMA::dbo, OBJECT::t
        // A plain name and OBJECT::t are objects. SCHEMA::dbo leaves the kind as the loop above
        // set it.
        if (!typed || is("OBJECT")) step.kind = Kind::Permission;
        if (typed) {
            ++m_at;
            while (acceptSymbol(":")) {
            }
        }
        step.name = name();
    }
    if (!accept("FROM")) expect("TO");
    do {
        step.names.emplace_back().object = accept("PUBLIC") ? "public" : identifier();
    } while (acceptSymbol(","));
    // WITH GRANT OPTION is three tokens, and it is dropped just as CASCADE is.
    if (is("WITH") && is("GRANT", 1)) m_at += 3;
    accept("CASCADE");
    m_program->steps.push_back(std::move(step));
}

} // namespace engine

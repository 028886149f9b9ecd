/*
 * Reads the data-definition statements of a SQL batch (tables, indexes, types, logins, full-text
 * indexes, permissions) and turns them into Step records on m_program. create() and drop() look at
 * the word after the verb and hand over to the matching reader, which moves m_at through the
 * tokens and pushes its finished step. Smaller readers for types, column lists and constraints are
 * shared between them. Procedures, functions, views and triggers take a second path: create() runs
 * the text through parseModule() and stores that text in a step, while module() is what builds a
 * Module from its tokens. Clauses with no effect here are still read, so that the next statement
 * starts at the right token.
 */
#include "engine/errors.h"
#include "engine/parser_core.h"

#include <algorithm>
#include <unordered_map>

namespace engine {

using Kind = Step::Kind;

namespace {

// Keys are in upper case and type() looks them up through upper(), so a new entry must be upper
// case to be found. Several spellings share one Type: DATETIME2 becomes DateTime, ROWVERSION
// becomes Timestamp and SYSNAME becomes NVarChar. The table is a function-local static, built on
// the first call and shared after that.
const std::unordered_map<std::string, Type>& typeNames() {
    static const std::unordered_map<std::string, Type> names{
        {"BIT", Type::Bit},
        {"TINYINT", Type::TinyInt},
        {"SMALLINT", Type::SmallInt},
        {"INT", Type::Int},
        {"INTEGER", Type::Int},
        {"BIGINT", Type::BigInt},
        {"DECIMAL", Type::Decimal},
        {"DEC", Type::Decimal},
        {"NUMERIC", Type::Decimal},
        {"SMALLMONEY", Type::SmallMoney},
        {"MONEY", Type::Money},
        {"REAL", Type::Real},
        {"FLOAT", Type::Float},
        {"SMALLDATETIME", Type::SmallDateTime},
        {"DATETIME", Type::DateTime},
        {"DATETIME2", Type::DateTime},
        {"DATE", Type::Date},
        {"TIME", Type::Time},
        {"CHAR", Type::Char},
        {"CHARACTER", Type::Char},
        {"VARCHAR", Type::VarChar},
        {"TEXT", Type::Text},
        {"NCHAR", Type::NChar},
        {"NVARCHAR", Type::NVarChar},
        {"NTEXT", Type::NText},
        {"SYSNAME", Type::NVarChar},
        {"BINARY", Type::Binary},
        {"VARBINARY", Type::VarBinary},
        {"IMAGE", Type::Image},
        {"TIMESTAMP", Type::Timestamp},
        {"ROWVERSION", Type::Timestamp},
        {"UNIQUEIDENTIFIER", Type::UniqueIdentifier},
    };
    return names;
}

} // namespace

// Reads a type with its optional size. A name missing from typeNames() is no error: it goes into
// userType, the result keeps its default type, and no size in parentheses is read after it.
// Callers pass a typeName field for this, so a filled typeName marks a type still to be resolved
// by name.
DataType Parser::type(std::string& userType) {
    DataType result;
    std::string name;
    if (accept("DOUBLE")) {
        expect("PRECISION");
        result.type = Type::Float;
        return result;
    }
    accept("NATIONAL");
    const bool quoted = token().kind == Token::Kind::Quoted;
    name = identifier();
    // The qualifier is read and overwritten, so dbo.QORD_YESNO is looked up, and handed back, as
    // QORD_YESNO.
    if (isSymbol(".")) { // dbo.QORD_YESNO
        ++m_at;
        name = identifier();
    }
    const auto it = typeNames().find(upper(name));
    if (it == typeNames().end()) {
        userType = std::move(name);
        return result;
    }
    (void)quoted;
    result.type = it->second;
    // VARYING is consumed just for the two fixed character types, so CHARACTER VARYING(10) ends up
    // as VarChar with length 10. This has to come before the size is read, since the word stands
    // between the name and the parenthesis.
    const bool varying = (result.type == Type::Char || result.type == Type::NChar) && accept("VARYING");
    if (varying) result.type = result.type == Type::Char ? Type::VarChar : Type::NVarChar;
    // A first of -1 means that no number was given, which the switch must tell apart from an
    // explicit 0. MAX leaves it at -1 as well and is carried by maximum instead.
    std::int64_t first = -1, second = 0;
    bool maximum = false;
    if (isSymbol("(") && result.type != Type::Text) {
        ++m_at;
        if (accept("MAX")) {
            maximum = true;
        } else {
            first = constantInteger();
            if (acceptSymbol(",")) second = constantInteger();
        }
        expectSymbol(")");
    }
    switch (result.type) {
    case Type::Decimal:
        // Without arguments a decimal gets 18 digits and scale 0. Values out of range are clamped
        // rather than refused: DECIMAL(50, 45) becomes precision 38 and scale 38. Precision must
        // be set first because it is the upper bound of the scale.
        result.precision = first < 0 ? 18 : static_cast<int>(std::clamp<std::int64_t>(first, 1, 38));
        result.scale = static_cast<int>(std::clamp<std::int64_t>(second, 0, result.precision));
        break;
    case Type::Float:
        // FLOAT(24) becomes Real, while FLOAT(25) and a plain FLOAT, where first is -1, stay
        // Float.
        if (first > 0 && first <= 24) result.type = Type::Real;
        break;
    case Type::Char:
    case Type::VarChar:
    case Type::NChar:
    case Type::NVarChar:
    case Type::Binary:
    case Type::VarBinary:
        // Sizes 1 to 8000 pass. MAX and a missing size also pass, because both leave first at -1.
        if (first == 0 || first > 8000)
            throw failure(131, "The size (" + std::to_string(first) + ") given to the type '" + name +
                                   "' exceeds the maximum allowed for any data type (8000).");
        // A missing size is stored as 0, which an explicit size can't be since 0 was refused
        // above; code using the type can thus tell that none was given. SYSNAME is the exception
        // and gets 128.
        result.length = maximum     ? DataType::Max
                        : first < 0 ? (equalsNoCase(name, "sysname") ? 128 : 0)
                                    : static_cast<int>(first);
        break;
    case Type::Text:
    case Type::NText:
    case Type::Image: result.length = DataType::Max; break;
    case Type::Timestamp: result.length = 8; break;
    // Numbers after the remaining types are read and dropped, so DATETIME2(7) gives the same type
    // as DATETIME2.
    default: break;
    }
    return result;
}

// Returns the bare names of a parenthesised list. Sort directions are accepted and dropped, so (a
// DESC, b) gives a and b. At least one name is required, because the loop reads before it tests
// for a comma.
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

// Parses an expression to find where it ends and to reject bad syntax, then discards the result
// and keeps the source text. The start must be noted before expression() moves on.
std::string Parser::expressionText() {
    const std::uint32_t begin = token().begin;
    expression();
    return textFrom(begin);
}

// One of a column's or table's constraints; `column` is empty for a table's.
bool Parser::constraint(Step& step, const std::string& column) {
    Constraint result;
    if (accept("CONSTRAINT")) result.name = identifier();
    const auto indexOptions = [this] {
        if (!accept("CLUSTERED")) accept("NONCLUSTERED");
    };
    // Index options and the filegroup are read past and not stored. ON is taken only with an
    // identifier behind it, which leaves the ON DELETE and ON UPDATE clauses of a foreign key to
    // their own loop.
    const auto storage = [this] {
        if (is("WITH") && isSymbol("(", 1)) {
            ++m_at;
            skipParentheses();
        } else if (is("WITH") && is("FILLFACTOR", 1)) {
            m_at += 2;
            expectSymbol("=");
            constantInteger();
        }
        if (is("ON") && isIdentifier(1)) m_at += 2;
    };
    if (accept("PRIMARY")) {
        expect("KEY");
        result.kind = Constraint::Kind::Primary;
        indexOptions();
        // A column's key covers that column unless a list follows, so a INT PRIMARY KEY gives the
        // single column a. A table's key must have its list.
        if (column.empty() || isSymbol("("))
            result.columns = columnList();
        else
            result.columns = {column};
        storage();
    } else if (accept("UNIQUE")) {
        result.kind = Constraint::Kind::Unique;
        indexOptions();
        if (column.empty() || isSymbol("("))
            result.columns = columnList();
        else
            result.columns = {column};
        storage();
    } else if (is("FOREIGN") || is("REFERENCES")) {
        result.kind = Constraint::Kind::Foreign;
        if (accept("FOREIGN")) {
            expect("KEY");
            if (column.empty() || isSymbol("(")) result.columns = columnList();
        }
        // Still empty when a column constraint gives no list of its own, as in b INT REFERENCES t;
        // the key is then column b. targetColumns likewise stays empty when the statement doesn't
        // name the referenced columns.
        if (result.columns.empty()) result.columns = {column};
        expect("REFERENCES");
        result.target = name();
        if (isSymbol("(")) result.targetColumns = columnList();
        // Both words are checked before anything is consumed, and the clauses may come in either
        // order. NO ACTION leaves the action string as it was, so it reads the same as a clause
        // that was left out.
        while (is("ON") && (is("DELETE", 1) || is("UPDATE", 1))) {
            std::string& action = is("DELETE", 1) ? result.onDelete : result.onUpdate;
            m_at += 2;
            if (accept("CASCADE"))
                action = "CASCADE";
            else if (accept("NO")) {
                expect("ACTION");
            } else {
                expect("SET");
                if (accept("NULL")) {
                    action = "SET NULL";
                } else {
                    expect("DEFAULT");
                    action = "SET DEFAULT";
                }
            }
        }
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
        if (accept("FOR"))
            result.columns = {identifier()};
        else
            result.columns = {column};
        const bool fills = accept("WITH");
        if (fills) expect("VALUES");
        // A column's default is kept on its ColumnDefinition and adds no Constraint, hence the
        // early return. For c INT DEFAULT 0 WITH VALUES, defaultText is 0 and fills is true. A
        // default added to a table with FOR goes on to step.constraints.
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

// Reads one column and its attributes in whatever order they come, until a token fits none of
// them. That token is left for the caller, which expects a comma or the end of its list.
void Parser::columnDefinition(Step& step) {
    // This reference lives as long as nothing else is added to step.definitions. constraint()
    // keeps to that: it appends to step.constraints and merely changes the last definition.
    ColumnDefinition& column = step.definitions.emplace_back();
    column.name = identifier();
    // A computed column has no declared type, so it returns before type() and keeps the default
    // one. The expression is stored as text.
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
    while (true) {
        if (accept("COLLATE")) {
            const std::string collation = upper(identifier());
            // Collations are not stored, but one that asks for binary or case-sensitive comparison
            // is refused instead of being silently ignored. Latin1_General_CS_AS fails on _CS,
            // while Latin1_General_CI_AS passes. The name is put in upper case first so that the
            // search finds either spelling.
            if (collation.find("_BIN") != std::string::npos || collation.find("_CS") != std::string::npos)
                throw failure(50000,
                              "Columns compare without regard to case only; " + collation + " is not supported.");
        } else if (accept("NOT")) {
            expect("NULL");
            column.nullable = false;
            column.nullableGiven = true;
        } else if (accept("NULL")) {
            column.nullable = true;
            column.nullableGiven = true;
        } else if (accept("IDENTITY")) {
            column.identity = true;
            // An identity column is made not nullable without setting nullableGiven, since the
            // statement itself said nothing about NULL.
            column.nullable = false;
            if (acceptSymbol("(")) {
                column.seed = constantInteger();
                expectSymbol(",");
                column.increment = constantInteger();
                expectSymbol(")");
            }
            // Two clauses can start with NOT here: NOT FOR REPLICATION, which is dropped, and NOT
            // NULL, which agrees with what IDENTITY has already set.
            if (accept("NOT")) {
                if (accept("FOR"))
                    expect("REPLICATION");
                else
                    expect("NULL");
            }
        } else if (accept("ROWGUIDCOL")) {
        } else if (!constraint(step, step.definitions.back().name)) {
            return;
        }
    }
}

// Reads the parenthesised body of CREATE TABLE. The first word decides between a table constraint
// and a column, so an unquoted column name can't be one of the five words tested here.
void Parser::tableElements(Step& step) {
    expectSymbol("(");
    do {
        if (isSymbol(")")) // a trailing comma is allowed
            break;
        if (is("CONSTRAINT") || is("PRIMARY") || is("UNIQUE") || is("FOREIGN") || is("CHECK")) {
            if (!constraint(step, {})) refuse();
        } else {
            columnDefinition(step);
        }
    } while (acceptSymbol(","));
    expectSymbol(")");
}

void Parser::createTable() {
    Step step;
    step.kind = Kind::CreateTable;
    step.line = token().line;
    step.name = name();
    tableElements(step);
    while ((is("ON") || is("TEXTIMAGE_ON")) && (isIdentifier(1) || is("PRIMARY", 1))) m_at += 2;
    m_program->steps.push_back(std::move(step));
}

// Fills step.word with the kind of change, and the other fields depend on it: ADD uses definitions
// and constraints, ALTER COLUMN uses definitions, and the DROP and CHECK or TRIGGER forms list
// names in step.columns.
void Parser::alterTable() {
    Step step;
    step.kind = Kind::AlterTable;
    step.line = token().line;
    step.name = name();
    if (is("WITH") && (is("CHECK", 1) || is("NOCHECK", 1))) m_at += 2;
    if (accept("ADD")) {
        step.word = "ADD";
        do {
            if (is("CONSTRAINT") || is("PRIMARY") || is("UNIQUE") || is("FOREIGN") || is("CHECK") || is("DEFAULT")) {
                if (!constraint(step, {})) refuse();
            } else {
                accept("COLUMN");
                columnDefinition(step);
            }
        } while (acceptSymbol(","));
    } else if (accept("DROP")) {
        do {
            if (accept("COLUMN")) {
                step.word = "DROP COLUMN";
            } else {
                accept("CONSTRAINT");
                // The kind carries over to later names: in DROP COLUMN a, b the word is already
                // set when b is read, so b counts as a column too. A bare name at the start of the
                // list is taken as a constraint.
                if (step.word.empty()) step.word = "DROP CONSTRAINT";
            }
            step.columns.push_back(identifier());
        } while (acceptSymbol(","));
    } else if (accept("ALTER")) {
        expect("COLUMN");
        step.word = "ALTER COLUMN";
        columnDefinition(step);
    } else if (accept("CHECK") || accept("NOCHECK") || accept("ENABLE") || accept("DISABLE")) {
        // accept() has already moved on, so the word that matched is the one just behind m_at.
        step.word = m_words[m_at - 1];
        if (step.word == "ENABLE" || step.word == "DISABLE")
            expect("TRIGGER");
        else
            expect("CONSTRAINT");
        // ALL leaves step.columns empty, so an empty list stands for all constraints or triggers
        // of the table.
        if (!accept("ALL")) do
                step.columns.push_back(identifier());
            while (acceptSymbol(","));
    } else {
        refuse();
    }
    m_program->steps.push_back(std::move(step));
}

// Expects to start at the index name, with CREATE, UNIQUE, the clustering word and INDEX already
// consumed. The index name goes into step.word and the table into step.name. INCLUDE columns are
// read but not stored, while a WHERE filter is kept as text.
void Parser::createIndex(bool unique) {
    Step step;
    step.kind = Kind::CreateIndex;
    step.line = token().line;
    step.flag = unique;
    step.word = identifier();
    expect("ON");
    step.name = name();
    step.columns = columnList();
    if (accept("INCLUDE")) columnList();
    if (accept("WHERE")) step.text = expressionText();
    if (accept("WITH")) {
        if (isSymbol("("))
            skipParentheses();
        else
            do {
                // Reads the form without parentheses, such as WITH FILLFACTOR = 80, PAD_INDEX: one
                // token for the option and, after an equals sign, one for its value.
                ++m_at;
                if (acceptSymbol("=")) ++m_at;
            } while (acceptSymbol(","));
    }
    if (is("ON") && (isIdentifier(1) || is("PRIMARY", 1))) m_at += 2;
    m_program->steps.push_back(std::move(step));
}

// Starts on the CREATE or ALTER token itself; alter tells which one it is. The order of the tests
// matters at the end: whatever is left must be CREATE INDEX.
void Parser::create(bool alter) {
    const std::size_t start = m_at;
    const std::uint32_t begin = token().begin;
    ++m_at;
    if (!alter && accept("OR")) {
        expect("ALTER");
    }
    if (is("PROCEDURE") || is("PROC") || is("FUNCTION") || is("VIEW") || is("TRIGGER")) {
        // It reaches to the end of the text, which is read now to find its faults, and again when it is first used.
        const std::string_view text = start == 0 ? m_text : m_text.substr(begin); // comments above it belong to it
        Step step;
        step.kind = Kind::CreateModule;
        step.line = token().line;
        // True when an existing module may be replaced. After a plain CREATE, m_at is 1 past
        // start; after CREATE OR ALTER it is 3 past. step.target separately records a plain ALTER,
        // which OR ALTER does not set.
        step.flag = alter || m_at - start > 1;
        step.word = is("PROC") ? "PROCEDURE" : word();
        step.text = text;
        step.target = alter;
        // parseModule() reports syntax errors now, and its result is used just for the module's
        // name and, for a trigger, the table it belongs to.
        std::shared_ptr<Module> read = parseModule(text, m_options);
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
    if (accept("DATABASE")) {
        Step& step = add(Kind::Nothing);
        if (!alter) {
            // CREATE DATABASE travels as a Login step and is told apart by step.word. ALTER
            // DATABASE keeps the Nothing kind and is skipped up to the semicolon or the end.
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
        Step step;
        step.kind = Kind::CreateType;
        step.name = name();
        expect("FROM");
        // An alias type is held as one ColumnDefinition without a name, carrying the base type and
        // nullability.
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
    if (alter) refuse();
    const bool unique = accept("UNIQUE");
    if (!accept("CLUSTERED")) accept("NONCLUSTERED");
    expect("INDEX");
    createIndex(unique);
}

void Parser::drop() {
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
        if (is("IF") && is("EXISTS", 1)) {
            m_at += 2;
            step.flag = true;
        }
        do {
            Name index = name();
            // Puts the table in schema and the index in object, which is the shape of the dotted
            // form t.i. DROP INDEX i ON t thus gives schema t and object i, and both spellings can
            // be handled alike afterwards.
            if (accept("ON")) { // DROP INDEX i ON t
                Name table = name();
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
    // The short form is stored under the full word, as create() does, so later code has one
    // spelling to compare with.
    if (accept("PROC"))
        step.word = "PROCEDURE";
    else if (is("TABLE") || is("VIEW") || is("PROCEDURE") || is("FUNCTION") || is("TRIGGER") || is("TYPE")) {
        step.word = word();
        ++m_at;
    } else {
        refuse();
    }
    if (is("IF") && is("EXISTS", 1)) {
        m_at += 2;
        step.flag = true;
    }
    do step.names.push_back(name());
    while (acceptSymbol(","));
    m_program->steps.push_back(std::move(step));
}

// CREATE FULLTEXT CATALOG c, CREATE FULLTEXT INDEX ON t (a, b) KEY INDEX k, DROP FULLTEXT INDEX ON t
void Parser::fullText(std::string_view verb) {
    Step step;
    step.kind = Kind::FullText;
    step.line = token().line;
    ++m_at;
    if (accept("CATALOG")) {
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
                if (accept("LANGUAGE")) ++m_at;
            } while (acceptSymbol(","));
            expectSymbol(")");
            expect("KEY");
            expect("INDEX");
            step.text = identifier();
            if (accept("ON")) identifier();
            if (accept("WITH")) {
                while (isIdentifier() || acceptSymbol(",") || acceptSymbol("="))
                    if (isIdentifier()) identifier();
            }
        } else if (verb == "ALTER") {
            step.kind = Kind::Nothing;
            while (isIdentifier() || is("SET") || is("ADD") || is("FULL")) ++m_at;
        }
    }
    m_program->steps.push_back(std::move(step));
}

// CREATE LOGIN n WITH PASSWORD = 'p', CHECK_POLICY = OFF; ALTER LOGIN n WITH ...; CREATE USER u FOR LOGIN n; DROP ...
void Parser::loginStatement(std::string_view verb) {
    Step step;
    step.kind = Kind::Login;
    step.line = token().line;
    step.word = std::string(verb) + " " + word();
    ++m_at;
    step.name = name();
    // FROM is consumed only when LOGIN follows, which leaves FROM WINDOWS for the branch further
    // down.
    if (accept("FOR") || (is("FROM") && is("LOGIN", 1) && accept("FROM"))) {
        expect("LOGIN");
        step.text = identifier();
    } else if (is("WITHOUT")) {
        m_at += 2;
    } else if (is("FROM") && is("WINDOWS", 1)) {
        m_at += 2;
    }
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
            // Bare words such as OFF and quoted names are turned into VarChar constants, so option
            // values are expressions whatever their spelling. Anything else, such as a string
            // literal, goes through primary().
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
            step.arguments.push_back(std::move(option));
        } while (acceptSymbol(",") || is("OLD_PASSWORD"));
    }
    if (is("AUTHORIZATION")) {
        ++m_at;
        identifier();
    }
    m_program->steps.push_back(std::move(step));
}

// Who may open the file may use all of it: permissions are read and taken as said.
void Parser::permission() {
    add(Kind::Nothing);
    const bool revoke = is("REVOKE");
    ++m_at;
    // Skips the permissions and the object up to the word before the grantees, which is TO, or
    // also FROM for REVOKE. Meeting the end or a semicolon first is refused, which also keeps the
    // loop from running past the tokens.
    while (!is("TO") && !(revoke && is("FROM"))) {
        if (atEnd() || isSymbol(";")) refuse();
        ++m_at;
    }
    ++m_at;
    do {
        if (!accept("PUBLIC")) identifier();
    } while (acceptSymbol(","));
    // Steps over the three words WITH GRANT OPTION.
    if (is("WITH") && is("GRANT", 1)) m_at += 3;
    accept("CASCADE");
}

// Reads one parameter of a procedure or function. DEFAULT NULL and no default at all both leave
// defaultValue untouched, so hasDefault is what separates them.
ModuleParameter Parser::parameter() {
    ModuleParameter result;
    if (token().kind != Token::Kind::Variable) refuse();
    result.name = source(token());
    ++m_at;
    accept("AS");
    result.type = type(result.typeName);
    if (acceptSymbol("=")) {
        result.hasDefault = true;
        // The sign is a token of its own, so = -5 is read as 5 and then negated, for integers and
        // doubles alike.
        const bool minus = acceptSymbol("-");
        if (token().kind == Token::Kind::Literal) {
            result.defaultValue = constantValue();
            if (auto* integer = std::get_if<std::int64_t>(&result.defaultValue); integer && minus)
                *integer = -*integer;
            if (auto* number = std::get_if<double>(&result.defaultValue); number && minus) *number = -*number;
        } else if (!accept("NULL")) {
            // A bare word is taken as a string: @mode VARCHAR(10) = fast has the default value
            // fast.
            result.defaultValue = identifier();
        }
    }
    if (accept("OUTPUT") || accept("OUT")) result.output = true;
    accept("READONLY");
    return result;
}

// Reads a whole module from its first token. Views and functions that return a table end in a
// single query and return early, after refusing anything left over but semicolons; procedures,
// triggers and other functions have a body read by batch().
std::shared_ptr<Module> Parser::module() {
    auto result = std::make_shared<Module>();
    result->ansiNulls = m_options.ansiNulls;
    m_program->ansiNulls = m_options.ansiNulls;
    if (!accept("CREATE")) expect("ALTER");
    if (accept("OR")) expect("ALTER");
    const std::string kind = word();
    ++m_at;
    result->name = name();
    if (kind == "VIEW") {
        result->kind = Module::Kind::View;
        if (isSymbol("(")) result->columns = columnList();
        if (accept("WITH")) do
                identifier();
            while (acceptSymbol(","));
        expect("AS");
        result->query = query();
        if (accept("WITH")) {
            expect("CHECK");
            expect("OPTION");
        }
        while (acceptSymbol(";")) {
        }
        if (!atEnd()) refuse();
        return result;
    }
    if (kind == "TRIGGER") {
        result->kind = Module::Kind::Trigger;
        expect("ON");
        result->table = name();
        if (accept("WITH")) identifier();
        if (is("INSTEAD")) {
            throw failure(50000, "INSTEAD OF triggers are not supported.");
        } else if (!accept("FOR")) {
            expect("AFTER");
        }
        do {
            if (accept("INSERT"))
                result->onInsert = true;
            else if (accept("UPDATE"))
                result->onUpdate = true;
            else {
                expect("DELETE");
                result->onDelete = true;
            }
        } while (acceptSymbol(","));
        if (accept("NOT")) {
            expect("FOR");
            expect("REPLICATION");
        }
    } else {
        if (kind != "PROCEDURE" && kind != "PROC" && kind != "FUNCTION") refuse();
        const bool function = kind == "FUNCTION";
        result->kind = function ? Module::Kind::Function : Module::Kind::Procedure;
        const bool parenthesised = acceptSymbol("(");
        if (token().kind == Token::Kind::Variable) {
            do {
                ModuleParameter& p = result->parameters.emplace_back(parameter());
                // The index is the size before the push below, so the name maps to the slot its
                // variable is about to take; the two steps must stay together. Names are lowered
                // first, which makes @Id and @ID a duplicate.
                const int index = static_cast<int>(m_program->variables.size());
                if (!m_variables.emplace(lower(p.name), index).second)
                    throw failure(134, "The variable name '" + p.name +
                                           "' has already been declared. Variable names "
                                           "must be unique within a query batch or stored procedure.");
                m_program->variables.push_back({p.name, p.type, p.typeName});
            } while (acceptSymbol(","));
        }
        if (parenthesised) expectSymbol(")");
        if (function) {
            expect("RETURNS");
            if (accept("TABLE")) {
                result->kind = Module::Kind::TableFunction;
                accept("AS");
                expect("RETURN");
                const bool open = acceptSymbol("(");
                result->query = query();
                if (open) expectSymbol(")");
                // batch() isn't run on this path, so the program is attached here; it holds the
                // variables made for the parameters.
                result->program = m_program;
                while (acceptSymbol(";")) {
                }
                if (!atEnd()) refuse();
                return result;
            }
            result->returns = type(result->returnsTypeName);
        }
        if (accept("WITH")) {
            do {
                if (accept("EXECUTE")) expect("AS");
                // Takes one token per option: the option itself, as in RECOMPILE, or the name
                // after EXECUTE AS.
                ++m_at;
            } while (acceptSymbol(","));
        }
        if (is("FOR") && is("REPLICATION", 1)) m_at += 2;
    }
    // AS may be left out before the body of a function, but procedures and triggers must have it.
    if (kind == "FUNCTION")
        accept("AS");
    else
        expect("AS");
    m_program->procedure = result->name.object;
    result->program = batch({});
    return result;
}

} // namespace engine

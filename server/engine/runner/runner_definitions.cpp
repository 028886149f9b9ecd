/*
 * Carries out statements that change definitions, SELECT INTO, the login statements and the
 * server's own procedures. A permanent change goes through define in a fixed order: check the
 * rights, open a Unit, announce the schema change, alter the catalogue, finish the Unit. An error
 * on the way skips the finish. Temporary tables need neither rights nor a Unit. New modules are
 * translated once at creation, so that their mistakes show early. The procedures read their
 * arguments by name or position and hand the work to Logins, Permissions, the named locks or
 * executeText.
 */
#include "engine/at_end.h"
#include "engine/errors.h"
#include "engine/parser/parser.h"
#include "engine/runner/runner.h"
#include "engine/runner/unit.h"
#include "engine/session/logins.h"
#include "engine/session/permissions.h"
#include "engine/values/conversions.h"

#include <sqlite3.h>

#include <algorithm>
#include <thread>
#include <unordered_set>
#include <utility>

namespace engine {

using Kind = Step::Kind;

// A server reads a batch before it runs: what follows doesn't know a new column of a table that was there.
static void noteColumns(const Step& step, Program& program) {
    const auto makesTable = [&](const Step& other) {
        return other.kind == Kind::CreateTable && equalsNoCase(other.name.object, step.name.object);
    };
    // If any step of the program creates a table of this name, its columns are not noted as added.
    if (std::ranges::any_of(program.steps, makesTable)) return;
    // The key is lower case, table and column joined by a dot: Total added to Orders becomes
    // "orders.total".
    for (const ColumnDefinition& column : step.definitions) program.added.insert(lower(step.name.object + '.' + column.name));
}

// A #table hides its caller's, but no other of its own text. A variable that a loop declares again stays as it is.
void Runner::createTable(const Step& definition, const Frame& frame) {
    Catalogue& catalogue = *m_session.catalogue;
    if (!definition.name.temporary()) return catalogue.createTable(definition);
    const bool isVariable = definition.name.object[0] == '@';
    // Scope 0 is for a #table made in a frame that doesn't own its tables. A table variable takes
    // the frame's scope in either case.
    const int scope = isVariable || frame.ownsTables ? frame.scope : 0;
    const std::shared_ptr<const Table> known = catalogue.table(definition.name);
    // A table found under another scope doesn't count as a duplicate; the new one is added beside
    // it.
    if (!known || known->scope != scope)
        catalogue.addTemporary(definition, scope);
    else if (!isVariable)
        throw failure(2714, "There is already an object named '" + definition.name.object + "' in the database.", 6);
}

// What a text says of tables that are there must be right when it is made. Others may come later, as functions may and
// SET IDENTITY_INSERT, and what this server lacks matters only where it runs.
void Runner::checkModule(const Module& module) {
    static constexpr int later[] = {195, 544, 4121, 50000};
    std::optional<Seeing> images;
    if (module.kind == Module::Kind::Trigger) images.emplace(m_session, m_session.catalogue->table(module.table), nullptr);
    // Scope -1 holds the table variables that this check makes below. It is ended on every way
    // out, also when an error leaves the function.
    const AtEnd leave{[&] { m_session.catalogue->endScope(-1); }};
    std::shared_ptr<Program> program = module.program;
    if (module.query) { // a function that is read in its place, as a view is
        std::string arguments;
        // Each parameter needs a place in the call: for two of them the text ends in (DEFAULT,
        // DEFAULT).
        for (std::size_t i = 0; i < module.parameters.size(); ++i) arguments += i ? ", DEFAULT" : "DEFAULT";
        program = parseBatch("SELECT * FROM dbo.[" + module.name.object + "](" + arguments + ")", {}, {});
    }
    for (const Step& step : program->steps) {
        try {
            // The steps are only translated, not run, so a table variable must be put in the
            // catalogue by hand before later steps can name it.
            if (step.kind == Kind::CreateTable && step.name.object[0] == '@') m_session.catalogue->addTemporary(step, -1);
            m_session.translated(step, *program);
        } catch (Error& error) {
            const int number = error.message.number;
            // Error 208, an unknown object, is passed over in a procedure or trigger but reported
            // for a function read in its place. Other errors are passed over only if their number
            // is in the list.
            if (number == 208 ? !module.query : std::ranges::find(later, number) != std::end(later)) continue;
            error.message.procedure = module.name.object;
            error.message.line = step.line;
            // The error was caught by reference, so the bare throw passes on the procedure and
            // line just set.
            throw;
        }
    }
}

void Runner::define(Step& step, Frame& frame) {
    Catalogue& catalogue = *m_session.catalogue;
    // A drop counts as temporary only if all its names are: DROP TABLE #a, b is handled as a
    // permanent change, with the check of rights and the Unit.
    const bool temporary =
        ((step.kind == Kind::CreateTable || step.kind == Kind::AlterTable || step.kind == Kind::CreateIndex) && step.name.temporary()) ||
        (step.kind == Kind::DropObject && std::ranges::all_of(step.names, [](const Name& name) { return name.temporary(); })) ||
        (step.kind == Kind::Select && step.query->into.temporary());
    if (!temporary) Permissions(m_session).checkDefinition(step);
    // Stays empty for temporary objects. Otherwise the Unit spans the whole switch, and finish is
    // reached only if nothing was thrown.
    std::optional<Unit> unit;
    if (!temporary) {
        unit.emplace(m_session);
        m_session.schemaChanged();                                         // also for the catalogue, should it fail
    } else if (step.kind == Kind::DropObject && m_session.inTransaction()) // a rollback brings its rows back
        m_session.beforeChange();
    switch (step.kind) {
    case Kind::CreateTable: createTable(step, frame); break;
    case Kind::AlterTable:
        catalogue.alterTable(step);
        if (step.word == "ADD" && !temporary) noteColumns(step, *frame.program);
        break;
    case Kind::DropObject:
        for (const Name& name : step.names) catalogue.drop(step.word, name, step.flag);
        break;
    case Kind::CreateIndex: catalogue.createIndex(step); break;
    case Kind::DropIndex:
        for (const Name& name : step.names) catalogue.dropIndex(name, step.flag);
        break;
    case Kind::CreateModule:
        catalogue.createModule(step, m_session.facts.ansiNulls, m_session.facts.quotedIdentifier);
        if (step.word == "VIEW") { // whose columns are those it has now
            // The view must be in the catalogue by now, since its columns come from translating a
            // SELECT * on it.
            const std::shared_ptr<Program> all = parseBatch("SELECT * FROM [" + step.name.object + "]", {}, {});
            catalogue.saveColumns(step.name.object,
                                  translateSelect(*all->steps.at(0).query, *all, catalogue, m_session.translatorOptions())->columns);
        } else {
            // Runs after the module is stored. An error thrown here leaves define before the Unit
            // is finished, as any other failure does.
            checkModule(*catalogue.module(step.name.object));
        }
        break;
    case Kind::CreateType: catalogue.createType(step); break;
    case Kind::FullText: catalogue.fullText(step); break;
    case Kind::SecurityPolicy: catalogue.securityPolicy(step); break;
    case Kind::Permission: Permissions(m_session).change(step); break;
    case Kind::Select: selectInto(step, frame); break;
    default: throw failure(50000, "This statement is not supported.");
    }
    if (unit) unit->finish();
}

void Runner::selectInto(Step& step, Frame& frame) {
    Catalogue& catalogue = *m_session.catalogue;
    // Translates the SELECT and derives from its columns the definition of the table to make. Both
    // sit in one Compiled, so a later run of the same step can use them again.
    const auto translate = [&] {
        std::shared_ptr<Compiled> query = translateSelect(*step.query, *frame.program, catalogue, m_session.translatorOptions());
        query->table = std::make_unique<Step>();
        query->table->kind = Kind::CreateTable;
        query->table->name = step.query->into;
        for (const Column& column : query->columns) {
            if (column.name.empty())
                throw failure(1038, "An object or column name is missing or empty. For SELECT INTO statements, verify "
                                    "each column has a name.");
            ColumnDefinition& definition = query->table->definitions.emplace_back();
            definition.name = column.name;
            definition.type = column.type;
            // A column whose type the translation couldn't tell becomes an int.
            if (definition.type.type == Type::Unknown) definition.type.type = Type::Int;
            definition.nullable = column.nullable;
            // One table's identity goes along, unless something else than its rows comes with it.
            const Query& from = *step.query;
            // A set operation, a second source, a source that is no table or a GROUP BY makes the
            // new column an ordinary one. So does selecting the identity twice, since the count is
            // then 2.
            const bool isPlain =
                from.set == Query::Set::None && from.from.size() == 1 && from.from[0]->kind == Source::Kind::Table && from.group.empty();
            const auto isIdentity = [](const Column& other) { return other.identity; };
            if (column.identity && isPlain && std::ranges::count_if(query->columns, isIdentity) == 1) {
                definition.identity = true;
                definition.nullable = false;
            }
        }
        // An item with an increment of its own makes its column the identity. It is found by its
        // alias, without regard to case, and brings its seed along.
        for (const Item& item : step.query->items)
            if (item.increment)
                for (ColumnDefinition& definition : query->table->definitions)
                    if (equalsNoCase(definition.name, item.alias)) {
                        definition.identity = true;
                        definition.nullable = false;
                        definition.seed = item.seed;
                        definition.increment = item.increment;
                    }
        // Keeps the bare SELECT, because sql is overwritten with an INSERT below. When the target
        // changes on a later run, the INSERT is built again from this text.
        query->rows = query->sql;
        return query;
    };
    std::shared_ptr<Compiled> query = compiled(frame, step.compiled, translate);
    // The outer call still steps through the shared statement, so the inner one works on a
    // translation of its own.
    if (query->busy) query = translate(); // a procedure that calls itself
    createTable(*query->table, frame);
    const std::shared_ptr<const Table> made = catalogue.table(query->table->name);
    // The prepared statement can stay only while it writes to the same SQLite table. Otherwise it
    // is finalized and set to null, and the INSERT is written for the new name. Finalizing null
    // does nothing, so the first run passes here too.
    if (!query->target || query->target->sqlName != made->sqlName) {
        sqlite3_finalize(std::exchange(query->statement, nullptr));
        std::string names;
        for (const Column& column : query->columns) names += (names.empty() ? "" : ", ") + quotedName(column.name);
        query->sql = "INSERT INTO " + made->sqlName + "(" + names + ") " + query->rows;
        query->target = made;
    }
    m_session.beforeChange();
    // One increment before the seed, so that the next step lands on the seed: seed 100 and
    // increment 5 store 95. A negative made->identity means there is no such column.
    if (made->identity >= 0) // whose name the translated query didn't know yet
        m_session.identities[{}] = made->columns[made->identity].seed - made->columns[made->identity].increment;
    Running running(m_session, query, frame);
    // The INSERT yields no rows to read; the loop only drives it to its end.
    while (running.step("INSERT")) {
    }
    // SQLite reports the rows of the last completed INSERT, so this must be read before another
    // statement changes rows.
    m_session.facts.rowCount = sqlite3_changes64(m_session.db);
}

namespace {

std::string argumentOf(const std::vector<std::pair<std::string, Value>>& arguments, const char* name, std::size_t at) {
    for (std::size_t i = 0; i < arguments.size(); ++i) {
        const auto& [given, value] = arguments[i];
        // An argument with a name is matched by it, without regard to case; one without counts by
        // its place in the whole list. The first match wins, and an argument that isn't there
        // gives an empty text.
        if (given.empty() ? i == at : equalsNoCase(given, name)) return textIn(convert(value, typeOfValue(value), {Type::VarChar, 8000}));
    }
    return {};
}

// What they set up on a server is there already.
bool hasNothingToDo(const std::string& procedure) {
    // The comparison is exact, so the name must arrive in lower case.
    static const std::unordered_set<std::string> names{
        "sp_addrole",           "sp_configure",   "sp_dboption",  "sp_fulltext_catalog", "sp_fulltext_table",    "sp_fulltext_column",
        "sp_fulltext_database", "sp_updatestats", "sp_recompile", "sp_defaultdb",        "sp_change_users_login"};
    return names.contains(procedure);
}

} // namespace

void Runner::login(Step& step, Frame& frame) {
    Logins logins(m_session);
    if (step.word == "CREATE DATABASE") throw failure(262, "CREATE DATABASE permission denied in database 'master'.");
    std::string password, name = step.text;
    std::optional<std::string> old;
    // Tells an empty password from none at all: ALTER LOGIN hands on a password only if one was
    // written.
    bool given = false;
    for (const Argument& argument : step.arguments) {
        const std::string text = textIn(evaluate(*argument.value, {Type::VarChar, 128}, frame));
        if (argument.name == "PASSWORD") {
            password = text;
            given = true;
        } else if (argument.name == "OLD_PASSWORD") {
            old = text;
        } else if (argument.name == "NAME") {
            name = text;
        }
    }
    // CREATE USER takes its login from NAME or the step's text, and falls back to the user's own
    // name when both are empty.
    if (step.word == "CREATE LOGIN")
        logins.add(step.name.object, password);
    else if (step.word == "ALTER LOGIN")
        logins.change(step.name.object, given ? std::optional(password) : std::nullopt, old, step.text);
    else if (step.word == "DROP LOGIN")
        logins.drop(step.name.object);
    else if (step.word == "CREATE USER")
        logins.addUser(name.empty() ? step.name.object : name, step.name.object, {});
    else if (step.word == "DROP USER")
        logins.dropUser(step.name.object);
}

// sp_executesql: a text, the declaration of its parameters, and their values.
void Runner::executeDeclared(const Step& step, Frame& frame) {
    if (step.arguments.empty())
        throw failure(201, "Procedure or function 'sp_executesql' expects parameter '@statement', which was not "
                           "supplied.");
    // An argument left out or given as DEFAULT reads as an empty text. The statement and the
    // declaration are taken by place, whatever names they carry.
    const auto text = [&](std::size_t at) {
        const bool given = at < step.arguments.size() && !step.arguments[at].isDefault;
        return given ? textIn(evaluate(*step.arguments[at].value, {}, frame)) : std::string();
    };
    const std::string statement = text(0), declared = text(1);
    std::vector<Parameter> parameters;
    std::vector<std::pair<int, int>> outputs;
    if (declared.find_first_not_of(" \t\r\n") != std::string::npos) {
        // The module parser reads the declaration: "@a int" becomes CREATE PROCEDURE p @a int AS
        // RETURN. Only the parameters of the result are used.
        const std::shared_ptr<Module> head = parseModule("CREATE PROCEDURE p " + declared + " AS RETURN", {});
        for (std::size_t i = 0; i < head->parameters.size(); ++i) {
            ModuleParameter& definition = head->parameters[i];
            m_session.catalogue->resolveDeclared(definition.type, definition.typeName);
            Parameter& parameter = parameters.emplace_back();
            parameter.name = definition.name;
            parameter.type = definition.type;
            parameter.value = definition.defaultValue;
            bool found = definition.hasDefault;
            // The values start at the third argument, so an unnamed one at place k belongs to
            // parameter k - 2: the argument at 3 fills the parameter at 1. A DEFAULT is skipped
            // and leaves the declared default, or error 8178 if there is none.
            for (std::size_t k = 2; k < step.arguments.size(); ++k) {
                const Argument& argument = step.arguments[k];
                if (argument.isDefault) continue;
                if (argument.name.empty() ? k - 2 != i : !equalsNoCase(argument.name, definition.name)) continue;
                found = true;
                parameter.value = evaluate(*argument.value, definition.type, frame);
                // Pairs the parameter's place with the caller's variable. Only a plain variable
                // marked as output can take a value back.
                if (argument.output && argument.value->kind == Expression::Kind::Variable)
                    outputs.emplace_back(static_cast<int>(i), argument.value->index);
            }
            if (!found)
                throw failure(8178, "The parameterized query expects the parameter '" + definition.name + "', which was not supplied.");
        }
    }
    executeText(statement, std::move(parameters));
    // The last frame is now that of the text, which needs to know where its outputs and its return
    // value go. Nothing may push another frame in between.
    m_frames.back()->outputs = std::move(outputs);
    m_frames.back()->returnTo = step.variable;
}

// Procedures of the server itself that are no plain queries.
bool Runner::systemProcedure(const std::string& name, const Step& step, Frame& frame) {
    // Leaves before the assignment at the end, because its return value travels through returnTo
    // of the new frame.
    if (name == "sp_executesql") {
        executeDeclared(step, frame);
        return true;
    }
    std::vector<std::pair<std::string, Value>> arguments;
    // Called inside each branch, so a procedure that is unknown here or has nothing to do never
    // has its arguments evaluated. A DEFAULT is read as null.
    const auto read = [&] {
        for (const Argument& argument : step.arguments)
            arguments.emplace_back(argument.name, argument.isDefault ? Value() : evaluate(*argument.value, {}, frame));
    };
    std::int64_t result = 0;
    Logins logins(m_session);
    if (name == "sp_addlogin") {
        read();
        logins.add(argumentOf(arguments, "@loginame", 0), argumentOf(arguments, "@passwd", 1));
    } else if (name == "sp_droplogin") {
        read();
        logins.drop(argumentOf(arguments, "@loginame", 0));
    } else if (name == "sp_password") {
        read();
        // The order is old, new, login. Without a login the session changes its own password.
        const std::string target = argumentOf(arguments, "@loginame", 2);
        const std::string own = target.empty() ? m_session.facts.login : target;
        // Index 3 is the alternative that raise takes for a text as well. A null as the first
        // argument therefore means that no old password is passed on.
        const bool oldGiven = !arguments.empty() && arguments[0].second.index() == 3;
        logins.change(own, argumentOf(arguments, "@new", 1), oldGiven ? std::optional(argumentOf(arguments, "@old", 0)) : std::nullopt);
    } else if (name == "sp_adduser" || name == "sp_grantdbaccess") {
        read();
        // A user without a name of his own gets that of his login.
        const std::string user = argumentOf(arguments, "@name_in_db", 1), login = argumentOf(arguments, "@loginame", 0);
        logins.addUser(login, user.empty() ? login : user, argumentOf(arguments, "@grpname", 2));
    } else if (name == "sp_dropuser" || name == "sp_revokedbaccess") {
        read();
        logins.dropUser(argumentOf(arguments, "@name_in_db", 0));
    } else if (name == "sp_addrolemember" || name == "sp_droprolemember") {
        read();
        Unit unit(m_session);
        m_session.schemaChanged(); // his open sessions look at his rights again
        Permissions(m_session).setMember(argumentOf(arguments, "@rolename", 0), argumentOf(arguments, "@membername", 1),
                                         name == "sp_addrolemember");
        unit.finish();
    } else if (name == "sp_addsrvrolemember" || name == "sp_dropsrvrolemember") {
        read();
        logins.administrator(argumentOf(arguments, "@loginame", 0), name == "sp_addsrvrolemember");
    } else if (name == "sp_getapplock") {
        read();
        const NamedLocks::Owner owner = lockOwner(argumentOf(arguments, "@LockOwner", 2));
        if (owner == NamedLocks::Owner::Transaction && !m_session.inTransaction())
            throw failure(1227, "The statement or function must be executed in the context of a user transaction.");
        const std::string timeout = argumentOf(arguments, "@LockTimeout", 3);
        // Without a timeout the one from SET LOCK_TIMEOUT holds. A negative one means to wait
        // without end, which is done as 365 days.
        std::chrono::milliseconds patience = timeout.empty() ? m_session.lockTimeout : std::chrono::milliseconds(std::stoll(timeout));
        if (patience.count() < 0) patience = std::chrono::hours(24 * 365);
        result = m_session.locks->take(lockName(argumentOf(arguments, "@DbPrincipal", 4), argumentOf(arguments, "@Resource", 0)),
                                       lockMode(argumentOf(arguments, "@LockMode", 1)), owner, patience, [&] {
                                           // The wait is a poll: each call looks whether the
                                           // session should stop and then sleeps ten milliseconds.
                                           m_session.checkStop();
                                           std::this_thread::sleep_for(std::chrono::milliseconds(10));
                                       });
    } else if (name == "sp_releaseapplock") {
        read();
        const std::string resource = argumentOf(arguments, "@Resource", 0), principal = argumentOf(arguments, "@DbPrincipal", 2);
        // The lock's name is built from principal and resource just as when it was taken; both
        // calls must build it alike or the lock isn't found. The places of the arguments differ
        // between the two procedures.
        if (!m_session.locks->release(lockName(principal, resource), lockOwner(argumentOf(arguments, "@LockOwner", 1))))
            throw failure(1223, "Process ID " + std::to_string(m_session.number()) +
                                    " cannot release the application lock (Database Principal: '" +
                                    (principal.empty() ? "public" : principal) + "', Resource: '" + resource +
                                    "') because it is not currently held.");
    } else if (!hasNothingToDo(name)) {
        // Tells the caller that the name is none of these, before anything has been evaluated or
        // changed.
        return false;
    }
    // A negative index means that the caller doesn't want the return value. Only sp_getapplock
    // sets a result other than 0.
    if (step.variable >= 0) assign(frame, step.variable, result, {Type::Int});
    return true;
}

} // namespace engine

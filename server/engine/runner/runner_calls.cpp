/*
 * Finds what an EXEC step or a function call names, binds the arguments and sets the module
 * running. Procedures and texts become a new frame on the same runner, so execute() returns before
 * their first step has run. Functions are needed in the middle of a query and cannot wait for that
 * loop: each gets a runner of its own, is run to its end at once, and has the session's facts put
 * back afterwards.
 */
#include "engine/errors.h"
#include "engine/parser/parser.h"
#include "engine/runner/runner.h"
#include "engine/session/session_functions.h"
#include "engine/values/conversions.h"

#include <algorithm>
#include <utility>

namespace engine {

using Kind = Step::Kind;

void Runner::execute(Step& step, Frame& frame) {
    if (step.kind == Kind::ExecuteText) {
        const Value text = evaluate(*step.expression, {Type::VarChar, DataType::Max}, frame);
        executeText(textIn(text), {});
        return;
    }
    std::string name = step.name.object;
    if (step.expression) {
        name = textIn(evaluate(*step.expression, {Type::VarChar, 776}, frame));
        // A name that comes from an expression may carry a schema, and only what follows the last
        // point is looked up: dbo.p gives p.
        if (const std::size_t point = name.rfind('.'); point != std::string::npos) name.erase(0, point + 1);
        name = unquote(name);
    }
    const std::string& database = step.name.database;
    // No database means the current one. The master prefix passes as well, since scripts often put
    // it before system procedures; the lookup below does not use it.
    if (!database.empty() && !equalsNoCase(database, m_session.facts.database) && !equalsNoCase(database, "master"))
        throw failure(2812, "Could not find stored procedure '" + database + "." + step.name.schema + "." + name + "'.");
    const std::shared_ptr<const Module> module = m_session.catalogue->module(name);
    // A user's procedure goes before a system one of the same name. A module of another kind falls
    // through to the system names and, if none matches, to error 2812.
    if (module && module->kind == Module::Kind::Procedure) {
        mayDo("EXECUTE", module->name.object, frame);
        call(*module, step, frame);
        return;
    }
    if (!systemProcedure(lower(name), step, frame)) throw failure(2812, "Could not find stored procedure '" + name + "'.");
}

void Runner::executeText(const std::string& text, std::vector<Parameter> parameters) {
    std::vector<Literal> literals;
    // programOf() gets an empty list of literals to fill, and these go into the frame together
    // with the program.
    std::shared_ptr<Program> program = m_session.programOf(text, parameters, literals);
    Frame& inner = push(std::move(program), std::move(literals));
    inner.ownsTables = true;
    // Parameters take the first variables in their order, so parameter 0 is variable 0. They are
    // moved only now because programOf() needed them above.
    for (std::size_t i = 0; i < parameters.size(); ++i) inner.variables[i] = std::move(parameters[i].value);
}

// Arguments are checked and evaluated in the caller's frame before anything is pushed, so a wrong
// call throws without leaving a frame behind. A parameter takes its argument or else its default;
// with neither, the call fails with error 201.
void Runner::call(const Module& module, Step& step, Frame& frame) {
    const std::vector<ModuleParameter>& parameters = module.parameters;
    std::vector<Value> values(parameters.size());
    std::vector<bool> given(parameters.size());
    std::vector<std::pair<int, int>> outputs;
    std::size_t position = 0;
    for (const Argument& argument : step.arguments) {
        // The position advances for named arguments too: in EXEC p 1, @c = 3 the second argument
        // has position 1.
        const int at = module.parameterOf(argument, position++);
        if (at < 0)
            throw argument.name.empty()
                ? failure(8144, "Procedure or function " + module.name.object + " has too many arguments specified.")
                : failure(8145, argument.name + " is not a parameter for procedure " + module.name.object + ".");
        // DEFAULT leaves given unset, so the loop below treats the parameter as if it had been
        // left out.
        if (argument.isDefault) continue;
        const ModuleParameter& parameter = parameters[at];
        try {
            values[at] = evaluate(*argument.value, parameter.type, frame);
        } catch (const Error& error) {
            // Failed conversions to a number (245) or a date (241) are told as 8114 when they
            // concern a parameter; other errors pass unchanged.
            if (error.message.number != 245 && error.message.number != 241) throw;
            throw failure(8114, "Error converting data type varchar to " + typeName(parameter.type.type) + ".");
        }
        given[at] = true;
        if (argument.output && argument.value->kind == Expression::Kind::Variable) {
            // Each pair joins the place of a parameter to the caller's variable: OUTPUT on the
            // second parameter with variable 5 gives (1, 5). If the step's flag is set, asking for
            // output from a parameter not declared so is passed over without an error.
            if (parameter.output)
                outputs.emplace_back(at, argument.value->index);
            else if (!step.flag)
                throw failure(8162, "The formal parameter \"" + parameter.name +
                                        "\" was not declared as an OUTPUT parameter, but the actual parameter passed "
                                        "in requested output.");
        }
    }
    for (std::size_t i = 0; i < parameters.size(); ++i) {
        if (given[i]) continue;
        if (!parameters[i].hasDefault)
            throw failure(201,
                          "Procedure or function '" + module.name.object + "' expects parameter '" + parameters[i].name +
                              "', which was not supplied.",
                          4);
        const Value& value = parameters[i].defaultValue;
        // The default is stored with a type of its own, so each call converts it to that of the
        // parameter.
        values[i] = convert(value, typeOfValue(value), parameters[i].type);
    }
    const int returnTo = step.variable;
    Frame& inner = push(module.program, {});
    for (std::size_t i = 0; i < values.size(); ++i) inner.variables[i] = std::move(values[i]);
    inner.outputs = std::move(outputs);
    inner.returnTo = returnTo;
    inner.isModule = inner.ownsTables = true;
    // Copied before enter(), so that the frame holds the facts of the caller and not those of the
    // module.
    inner.restore = m_session.facts;
    inner.transactions = m_session.facts.transactionCount;
    m_session.enter(module);
}

namespace {

// A function's own run, which leaves the session as it was.
class FunctionRun {
public:
    FunctionRun(ServerSession& session, const Module& module, std::vector<Value> arguments)
        : m_facts(session.facts), m_before(session.facts), runner(session, Runner::Place::Function) {
        Frame& frame = runner.push(module.program, {});
        for (std::size_t i = 0; i < arguments.size(); ++i) frame.variables[i] = std::move(arguments[i]);
        frame.isModule = frame.ownsTables = true;
        session.enter(module);
        // Keeps change() from giving Count results. callTableFunction() depends on this, because
        // it reads rows after every result that is not Done.
        m_facts.noCount = true;
    }
    FunctionRun(const FunctionRun&) = delete;
    FunctionRun& operator=(const FunctionRun&) = delete;
    // Happens on an error too, so a function that throws also leaves the caller's facts in place.
    ~FunctionRun() { m_facts = m_before; }

private:
    SessionFacts& m_facts;
    const SessionFacts m_before;

public:
    Runner runner;
};

// The first value is the function's name and the rest are its arguments. The shared pointer keeps
// the module alive for the whole run. If no frame has finished, no result is set, which SQLite
// takes as NULL.
void callUserFunction(sqlite3_context* context, int count, sqlite3_value** values) {
    ServerSession& session = sessionOf(context);
    const std::shared_ptr<const Module> module = session.catalogue->module(std::string(textOf(values[0])));
    if (!module) throw failure(208, "Invalid object name '" + std::string(textOf(values[0])) + "'.");
    std::vector<Value> arguments;
    for (int i = 1; i < count; ++i) arguments.push_back(valueOf(values[i]));
    FunctionRun run(session, *module, std::move(arguments));
    run.runner.runToEnd();
    if (run.runner.finished) give(context, run.runner.finished->returned);
}

} // namespace

void registerCalls(ServerSession& session) {
    // One SQL function serves all users' functions whatever their number of parameters, hence -1,
    // SQLite's mark for any count.
    static constexpr Function function{"call_function", -1, lenient<callUserFunction>, false};
    addSessionFunctions(session, &function, 1);
}

// Each result replaces the one before, so the rows of the last one are what the function returns.
std::shared_ptr<const RowSet> callTableFunction(ServerSession& session, const Module& module, std::vector<Value> arguments) {
    FunctionRun run(session, module, std::move(arguments));
    std::shared_ptr<RowSet> rows;
    while (run.runner.next() != Batch::Result::Done) rows = KeptResult(run.runner.rows()).rows;
    // Without any result the caller still needs the right number of columns, so an empty set is
    // made as wide as the definitions in the program's first step.
    return rows ? rows : std::make_shared<RowSet>(module.program->steps.at(0).definitions.size());
}

} // namespace engine

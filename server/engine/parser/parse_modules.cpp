/*
 * Reads CREATE and ALTER for views, triggers, procedures and functions into a Module. module()
 * takes the kind and the name and passes on to the reader of that head. A view, and a function
 * that is one query, are complete after their head; the others go on to batch(), which supplies
 * the program of the body. The readers share the cursor m_at, so the order of calls is the order
 * of the text. Parameters are entered in the program's variables before the body is read, and a
 * function is checked once its steps exist.
 */
#include "engine/errors.h"
#include "engine/parser/parser_core.h"

namespace engine {

ModuleParameter Parser::parameter() {
    ModuleParameter result;
    if (token().kind != Token::Kind::Variable) refuse();
    result.name = source(token());
    ++m_at;
    accept("AS");
    result.type = type(result.typeName);
    if (acceptSymbol("=")) {
        // Set apart from the value, because = NULL leaves defaultValue as it was made and could
        // not be told from a parameter without a default.
        result.hasDefault = true;
        const bool minus = acceptSymbol("-");
        if (token().kind == Token::Kind::Literal) {
            result.defaultValue = constantValue();
            // The literal is read without its sign, so for = -5 constantValue() gives 5 and it is
            // negated here.
            if (auto* integer = std::get_if<std::int64_t>(&result.defaultValue); integer && minus) *integer = -*integer;
            if (auto* number = std::get_if<double>(&result.defaultValue); number && minus) *number = -*number;
        } else if (!accept("NULL")) {
            result.defaultValue = identifier();
        }
    }
    if (accept("OUTPUT") || accept("OUT")) result.output = true;
    accept("READONLY");
    return result;
}

// Ends the forms that do not go through batch(): after a view or a single-query function only
// semicolons may follow.
void Parser::endOfText() {
    while (acceptSymbol(";")) {
    }
    if (!atEnd()) refuse();
}

// WITH EXECUTE AS OWNER, SCHEMABINDING
void Parser::moduleOptions(Module& module) {
    if (!accept("WITH")) return;
    do {
        if (accept("EXECUTE") || accept("EXEC")) {
            expect("AS");
            module.asOwner = is("OWNER") || is("SELF");
            if (!module.asOwner && !is("CALLER")) throw failure(50000, "A module runs as its OWNER or its CALLER only.");
        }
        // Steps over the word after AS, or over any other option, which is passed without being
        // recorded. For EXECUTE AS OWNER, SCHEMABINDING the first round skips OWNER and the second
        // SCHEMABINDING.
        ++m_at;
    } while (acceptSymbol(","));
}

void Parser::view(Module& view) {
    view.kind = Module::Kind::View;
    if (isSymbol("(")) view.columns = columnList();
    if (accept("WITH")) do
            identifier();
        while (acceptSymbol(","));
    expect("AS");
    view.query = query();
    // This WITH is still unread after query(), since hints() takes a WITH only when a parenthesis
    // follows it.
    if (accept("WITH")) {
        expect("CHECK");
        expect("OPTION");
    }
    endOfText();
}

// Up to AS.
void Parser::triggerHead(Module& trigger) {
    trigger.kind = Module::Kind::Trigger;
    expect("ON");
    trigger.table = name();
    moduleOptions(trigger);
    if (is("INSTEAD")) throw failure(50000, "INSTEAD OF triggers are not supported.");
    if (!accept("FOR")) expect("AFTER");
    do {
        // Events may come in any order, and a repeated one sets the same flag again. Whatever is
        // neither INSERT nor UPDATE must be DELETE.
        if (accept("INSERT"))
            trigger.onInsert = true;
        else if (accept("UPDATE"))
            trigger.onUpdate = true;
        else {
            expect("DELETE");
            trigger.onDelete = true;
        }
    } while (acceptSymbol(","));
    if (accept("NOT")) {
        expect("FOR");
        expect("REPLICATION");
    }
}

void Parser::parameters(Module& module) {
    const bool parenthesised = acceptSymbol("(");
    if (token().kind == Token::Kind::Variable) {
        do {
            ModuleParameter& p = module.parameters.emplace_back(parameter());
            // The index is taken before the push below, so it is the position the variable will
            // get: with no variables yet, the first parameter is 0 and the second 1. Names are
            // keyed in lower case, so @Id and @ID count as the same.
            const int index = static_cast<int>(m_program->variables.size());
            if (!m_variables.emplace(lower(p.name), index).second)
                throw failure(134, "The variable name '" + p.name +
                                       "' has already been declared. Variable names "
                                       "must be unique within a query batch or stored procedure.");
            m_program->variables.push_back({p.name, p.type, p.typeName});
        } while (acceptSymbol(","));
    }
    if (parenthesised) expectSymbol(")");
}

static Error invalid(const std::string& word) {
    return failure(443, "Invalid use of a side-effecting operator '" + word + "' within a function.");
}

// What a function returns. False when that was all of it: RETURNS TABLE AS RETURN (SELECT ...).
bool Parser::functionHead(Module& function) {
    // Goes through the words of the whole text before the rest is parsed, so these errors come
    // ahead of syntax errors further on. RAND and NEWID count only with a parenthesis after them;
    // a column named Rand passes.
    for (std::size_t i = 0; i + 1 < m_tokens.size(); ++i) {
        const std::string& word = m_words[i];
        if (word.starts_with('#')) throw failure(2772, "Cannot access temporary tables from within a function.");
        if ((word == "RAND" || word == "NEWID") && source(m_tokens[i + 1]) == "(") throw invalid(word);
    }
    expect("RETURNS");
    if (accept("TABLE")) {
        function.kind = Module::Kind::TableFunction;
        moduleOptions(function);
        accept("AS");
        expect("RETURN");
        const bool open = acceptSymbol("(");
        function.query = query();
        if (open) expectSymbol(")");
        // module() returns as soon as this method gives false and never reaches batch(), so the
        // program is attached here.
        function.program = m_program;
        endOfText();
        return false;
    }
    if (token().kind == Token::Kind::Variable) { // RETURNS @rows TABLE (...)
        function.kind = Module::Kind::TableFunction;
        Step& rows = add(Step::Kind::CreateTable);
        // The name is also kept in m_returnTable, by which checkFunction() recognises a SELECT
        // from the returned table.
        rows.name.object = m_returnTable = source(token());
        ++m_at;
        expect("TABLE");
        // The step is filled outside the vector and then put back in the last place, so it must
        // still be the last one when tableElements() returns.
        Step filled = std::move(m_program->steps.back());
        tableElements(filled);
        m_program->steps.back() = std::move(filled);
    } else {
        function.returns = type(function.returnsTypeName);
    }
    return true;
}

// A function changes nothing but its own variables, and ends with what it gives.
void Parser::checkFunction() const {
    const std::vector<Step>& steps = m_program->steps;
    bool ends = !steps.empty() && steps.back().kind == Step::Kind::Return;
    for (const Step& step : steps) {
        using enum Step::Kind;
        const bool isOwn = step.name.object.starts_with('@') || !step.from.empty();
        if (step.kind == Insert && !isOwn) throw invalid("INSERT");
        if (step.kind == Update && !isOwn) throw invalid("UPDATE");
        if (step.kind == Delete && !isOwn) throw invalid("DELETE");
        if (step.kind == Execute)
            throw failure(557, "Only functions and some extended stored procedures can be executed from within a function.");
        const auto answers = [&](const Query& query) { // neither sets variables nor is what the function gives
            return (query.items.empty() || query.items[0].variable < 0) &&
                   (m_returnTable.empty() || query.from.empty() || query.from[0]->name.object != m_returnTable);
        };
        if (step.kind == Select && answers(*step.query))
            throw failure(444, "Select statements included within a function cannot return data to a client.");
        // A last step of kind Return is not enough: a jump whose target is here(), just past the
        // steps, would get round it.
        ends = ends && step.target != here();
    }
    if (!ends) throw failure(455, "The last statement included within a function must be a return statement.");
}

// Both ansiNulls flags are set before the kinds part ways, so a view that returns early carries
// its own too.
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
        view(*result);
        return result;
    }
    const bool function = kind == "FUNCTION";
    if (kind == "TRIGGER") {
        triggerHead(*result);
    } else {
        if (!function && kind != "PROCEDURE" && kind != "PROC") refuse();
        result->kind = function ? Module::Kind::Function : Module::Kind::Procedure;
        parameters(*result);
        // The parameters come before RETURNS in the text and functionHead() before the options, so
        // these calls cannot change places.
        if (function && !functionHead(*result)) return result;
        moduleOptions(*result);
        if (is("FOR") && is("REPLICATION", 1)) m_at += 2;
    }
    // AS may be left out before the body of a function; procedures and triggers need it.
    if (!accept("AS") && !function) refuse();
    m_program->procedure = result->name.object;
    result->program = batch({});
    if (function) checkFunction();
    return result;
}

} // namespace engine

#include "engine/errors.h"
#include "engine/parser/parser_core.h"

namespace engine {

// CREATE SECURITY POLICY p ADD FILTER PREDICATE dbo.f(a, b) ON dbo.t, ... WITH (STATE = ON); ALTER ... WITH (STATE = OFF);
// DROP SECURITY POLICY IF EXISTS p. Each predicate is kept as a constraint of its table.
void Parser::securityPolicy() {
    Step step{.kind = Step::Kind::SecurityPolicy, .line = token().line, .word = word()};
    ++m_at;
    expect("SECURITY");
    expect("POLICY");
    step.flag = acceptIfExists();
    step.name = name();
    while (step.word != "DROP" && accept("ADD")) {
        if (is("BLOCK")) throw failure(50000, "BLOCK predicates are not supported.");
        expect("FILTER");
        expect("PREDICATE");
        Constraint& predicate = step.constraints.emplace_back();
        predicate.name = name().object;
        predicate.columns = columnList();
        expect("ON");
        predicate.target = name();
        acceptSymbol(",");
    }
    step.text = "ON";
    if (step.word != "DROP" && accept("WITH")) {
        expectSymbol("(");
        do {
            const bool state = is("STATE");
            ++m_at;
            expectSymbol("=");
            if (state) step.text = word();
            ++m_at;
        } while (acceptSymbol(","));
        expectSymbol(")");
    }
    m_program->steps.push_back(std::move(step));
}

} // namespace engine

/*
 * Reads procedure calls, written as EXEC, as a bare procedure name or as the ODBC escape {call
 * ...}, and the execution of a text. execute() and callEscape() find the target and the variable
 * for the return value, let arguments() fill the list, and append the step. Parameter markers get
 * their numbers from m_markers as they are met, so the marker for the return value must be read
 * before those in the arguments.
 */
#include "engine/errors.h"
#include "engine/parser/parser_core.h"

namespace engine {

using Kind = Step::Kind;

// In parentheses an argument may be a whole expression. After EXEC it is DEFAULT, a bare word or
// what unary() reads, since nothing but the next statement's first token marks the end of the
// list.
void Parser::arguments(Step& step, bool parenthesised) {
    const auto startsArgument = [this] {
        const Token& t = token();
        // An opening brace may begin an argument such as {d '...'}, but {call and {? begin another
        // statement.
        return t.kind == Token::Kind::Literal || t.kind == Token::Kind::Variable || t.kind == Token::Kind::Marker || isIdentifier() ||
               isSymbol("-") || isSymbol("+") || is("NULL") || is("DEFAULT") || (isSymbol("{") && !is("CALL", 1) && !isSymbol("?", 1));
    };
    if (!startsArgument() && !(parenthesised && !isSymbol(")"))) return;
    do {
        Argument argument;
        // Only the equals sign behind it makes the variable a parameter's name; otherwise it is
        // the value.
        if (token().kind == Token::Kind::Variable && isSymbol("=", 1)) {
            argument.name = source(token());
            m_at += 2;
        } else if (!step.arguments.empty() && !step.arguments.back().name.empty()) {
            // After EXEC p @a = 1, 2 one argument is stored, so the message names parameter number
            // 2.
            throw failure(119, "Must pass parameter number " + std::to_string(step.arguments.size() + 1) +
                                   " and subsequent parameters as '@name = value'. After the form '@name = value' has been used, all "
                                   "subsequent parameters must be passed in the form '@name = value'.");
        }
        if (parenthesised) {
            argument.value = expression();
        } else if (accept("DEFAULT")) {
            argument.isDefault = true;
        } else if (isIdentifier() || (token().kind == Token::Kind::Word && !is("NULL"))) { // a bare word is a text
            argument.value = make(Expression::Kind::Constant);
            argument.value->value = unquote(source(token()));
            // The width is that of the token in the text, quotes included: [ab] has the value ab
            // and the width 4.
            argument.value->type = {Type::VarChar, static_cast<int>(token().end - token().begin)};
            ++m_at;
        } else {
            argument.value = unary();
        }
        if (accept("OUTPUT") || accept("OUT")) argument.output = true;
        step.arguments.push_back(std::move(argument));
    } while (acceptSymbol(","));
}

// The word is false where the call begins with the procedure's name. The finished step is the last
// one appended, and insert() relies on that to take it back.
void Parser::execute(bool word) {
    const int line = token().line;
    if (word) ++m_at;
    Step step{.kind = Kind::Execute, .line = line};
    if (word && acceptSymbol("(")) { // EXEC ('text' + @x)
        step.kind = Kind::ExecuteText;
        step.expression = expression();
        expectSymbol(")");
        // AS USER = 'u' is read over: three tokens and the constant.
        if (is("AS") && (is("USER", 1) || is("LOGIN", 1))) {
            m_at += 3;
            constantValue();
        }
        m_program->steps.push_back(std::move(step));
        return;
    }
    if (token().kind == Token::Kind::Marker && isSymbol("=", 1)) {
        step.variable = variable("?" + std::to_string(++m_markers));
        m_at += 2;
    } else if (token().kind == Token::Kind::Variable) {
        // Only the next token tells whether the variable receives the result, as in EXEC @r = p,
        // or holds the procedure's name.
        const int index = variable(source(token()));
        ++m_at;
        if (acceptSymbol("="))
            step.variable = index;
        else { // EXEC @procedure
            step.expression = make(Expression::Kind::Variable);
            step.expression->index = index;
        }
    }
    if (!step.expression) {
        if (token().kind == Token::Kind::Variable) {
            step.expression = primary();
        } else {
            step.name = name();
        }
    }
    // EXEC p;1 carries a number, while in EXEC p; SELECT 1 the semicolon ends the statement and is
    // given back.
    if (acceptSymbol(";")) { // the procedure's number
        if (token().kind == Token::Kind::Literal)
            constantInteger();
        else
            --m_at;
    }
    arguments(step, false);
    if (is("WITH") && is("RECOMPILE", 1)) m_at += 2;
    m_program->steps.push_back(std::move(step));
}

void Parser::callEscape() {
    Step step{.kind = Kind::Execute, .line = token().line};
    expectSymbol("{");
    if (token().kind == Token::Kind::Marker) {
        step.variable = variable("?" + std::to_string(++m_markers));
        ++m_at;
        expectSymbol("=");
    }
    expect("CALL");
    step.name = name();
    if (acceptSymbol(";")) constantInteger();
    if (acceptSymbol("(")) {
        arguments(step, true);
        step.flag = true;
        // A marker is a Variable expression too, so {call p(?, 5)} marks the first argument as
        // output and not the second. The value can be read without a test, since arguments in
        // parentheses have an expression.
        for (Argument& argument : step.arguments) // the caller's directions decide
            argument.output = argument.value->kind == Expression::Kind::Variable;
        expectSymbol(")");
    }
    expectSymbol("}");
    m_program->steps.push_back(std::move(step));
}

} // namespace engine

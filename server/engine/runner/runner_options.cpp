/*
 * Carries out THROW, RAISERROR and SET. Both error statements evaluate their expressions in the
 * frame and build a message; THROW always leaves by an exception, while RAISERROR only does so
 * above severity 10 and otherwise speaks to the client and goes on. SET changes the facts and
 * settings of the session, which later statements and the creation of modules read.
 */
#include "engine/errors.h"
#include "engine/runner/runner.h"
#include "engine/values/conversions.h"

#include <cctype>

namespace engine {

using Kind = Step::Kind;

namespace {

int integerIn(const Value& value, int otherwise) {
    // Null and values that are no integer both give the fallback.
    const auto* integer = std::get_if<std::int64_t>(&value);
    return integer ? static_cast<int>(*integer) : otherwise;
}

// Puts the values behind the third into the places that % marks. %5d, %.*s and %I64d are rare: only the last letter counts.
std::string filled(const std::string& pattern, const std::vector<Value>& values) {
    std::string text;
    // The list holds all of RAISERROR's values, and the first three are message, severity and
    // state. With 3 and 'x' behind them, "%d of %s" becomes "3 of x".
    std::size_t next = 3;
    for (std::size_t i = 0; i < pattern.size(); ++i) {
        // A % at the very end has nothing to mark and is kept as it is.
        if (pattern[i] != '%' || i + 1 >= pattern.size()) {
            text += pattern[i];
        } else if (pattern[i + 1] == '%') {
            text += pattern[++i];
        } else {
            // Walks from the % to the next letter, so "%5d" is used up whole. The letter itself
            // isn't looked at; the value's own type decides how it is written.
            do ++i;
            while (i < pattern.size() && !std::isalpha(static_cast<unsigned char>(pattern[i])));
            // More marks than values are no error: the missing ones are written as (null).
            const Value value = next < values.size() ? values[next++] : Value();
            text += value.index() == 0 ? "(null)" : textIn(convert(value, typeOfValue(value), {Type::VarChar, 8000}));
        }
    }
    return text;
}

} // namespace

void Runner::throwError(Step& step, Frame& frame) {
    if (step.expressions.empty()) {
        if (m_session.caught.empty()) throw failure(10704, "To rethrow an error, a THROW statement must be used inside a CATCH block.");
        // A copy, so the entry in caught stays as it was for a second THROW in the same block.
        Error again(m_session.caught.back());
        again.message.ends = true;
        again.message.raised = false;
        throw again;
    }
    if (step.expressions.size() != 3) throw failure(102, "Incorrect syntax near 'THROW'.");
    // A null number becomes 50000, and a null state below becomes 1.
    const int number = integerIn(evaluate(*step.expressions[0], {Type::Int}, frame), 50000);
    const std::string text = textIn(evaluate(*step.expressions[1], {Type::VarChar, 2048}, frame));
    Error thrown = failure(number, text, integerIn(evaluate(*step.expressions[2], {Type::Int}, frame), 1));
    thrown.message.severity = 16;
    thrown.message.ends = true;
    throw thrown;
}

void Runner::raise(Step& step, Frame& frame) {
    std::vector<Value> values;
    // Evaluates everything first, in the order written, because the places in this list give each
    // value its meaning.
    for (const ExpressionPtr& expression : step.expressions) values.push_back(evaluate(*expression, {}, frame));
    const auto integer = [&](std::size_t at, int otherwise) { return at < values.size() ? integerIn(values[at], otherwise) : otherwise; };
    Message message{.number = 50000, .sqlState = "42000", .procedure = frame.program->procedure, .line = step.line, .raised = true};
    if (step.flag) { // RAISERROR 50001 'text'
        message.number = integer(0, 50000);
        if (values.size() > 1) message.text = textIn(values[1]);
    } else {
        message.severity = integer(1, 16);
        message.state = integer(2, 1);
        std::string pattern = textIn(values[0]);
        // A message given by number has no text here, so one is made: 50005 with severity 16 and
        // state 1 reads "Error 50005, severity 16, state 1 was raised."
        if (values[0].index() != 3) {
            message.number = integer(0, 50000);
            pattern = "Error " + std::to_string(message.number) + ", severity " + std::to_string(message.severity) + ", state " +
                      std::to_string(message.state) + " was raised.";
        }
        message.text = filled(pattern, values);
    }
    // Up to severity 10 it is a notice: it is sent, the error number is cleared and the batch goes
    // on.
    if (message.severity <= 10) {
        message.sqlState = "01000";
        m_session.say(std::move(message));
        m_session.facts.error = 0;
        return;
    }
    throw Error(std::move(message));
}

void Runner::option(Step& step, Frame& frame) {
    SessionFacts& facts = m_session.facts;
    // The added comma lets the last word end like the others: "A,B," gives A, then B, then an
    // empty rest that ends the loop. Without it find would return npos, end + 1 would be 0, and
    // nothing would be erased.
    std::string rest = step.word + ",";
    while (!rest.empty()) {
        const std::size_t end = rest.find(',');
        const std::string word = rest.substr(0, end);
        rest.erase(0, end + 1);
        // Evaluated only by the options that take a number. A missing or null value counts as 0.
        const auto number = [&]() -> std::int64_t {
            const Value value = step.expression ? evaluate(*step.expression, {Type::BigInt}, frame) : Value();
            return value.index() == 1 ? std::get<std::int64_t>(value) : 0;
        };
        // Each word is applied at once, so an unknown second word leaves the first in force.
        // IMPLICIT_TRANSACTIONS is the reverse of autocommit, hence the negation.
        // QUERY_GOVERNOR_COST_LIMIT evaluates its number and drops it, so an error in the
        // expression still shows. The names in the last condition are accepted without effect, and
        // DATEFORMAT mdy ends up there as well; any other word is error 195.
        if (word == "NOCOUNT")
            m_session.facts.noCount = step.flag;
        else if (word == "XACT_ABORT")
            facts.xactAbort = step.flag;
        else if (word == "ANSI_NULLS")
            facts.ansiNulls = step.flag;
        else if (word == "ANSI_PADDING")
            facts.ansiPadding = step.flag;
        else if (word == "ANSI_WARNINGS")
            facts.ansiWarnings = step.flag;
        else if (word == "CONCAT_NULL_YIELDS_NULL")
            facts.concatNullYieldsNull = step.flag;
        else if (word == "QUOTED_IDENTIFIER")
            facts.quotedIdentifier = step.flag;
        else if (word == "ANSI_DEFAULTS")
            facts.ansiNulls = facts.ansiPadding = facts.ansiWarnings = facts.quotedIdentifier = step.flag;
        else if (word == "IMPLICIT_TRANSACTIONS")
            m_session.setAutocommit(!step.flag);
        else if (word == "ROWCOUNT")
            m_session.rowLimit = number();
        else if (word == "DATEFIRST")
            facts.dateFirst = static_cast<int>(number());
        else if (word == "IDENTITY_INSERT")
            m_session.identityInsert = step.flag ? step.name.object : std::string();
        else if (word == "LOCK_TIMEOUT")
            m_session.lockTimeout = std::chrono::milliseconds(number());
        else if (word == "QUERY_GOVERNOR_COST_LIMIT")
            number();
        else if (word == "DATEFORMAT" && !equalsNoCase(step.text, "mdy"))
            throw failure(50000, "SET DATEFORMAT knows mdy only.");
        else if (word != "ISOLATION" && word != "STATISTICS" && word != "ARITHABORT" && word != "ARITHIGNORE" &&
                 word != "NUMERIC_ROUNDABORT" && word != "ANSI_NULL_DFLT_ON" && word != "ANSI_NULL_DFLT_OFF" &&
                 word != "CURSOR_CLOSE_ON_COMMIT" && word != "TEXTSIZE" && word != "LANGUAGE" && word != "DATEFORMAT" &&
                 word != "FORCEPLAN" && word != "REMOTE_PROC_TRANSACTIONS" && word != "DEADLOCK_PRIORITY")
            throw failure(195, "'" + word + "' is not a recognized SET option.");
    }
}

} // namespace engine

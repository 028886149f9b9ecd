/*
 * Runs one text for a session. The batch gets the text's program when it is made and pushes a
 * frame for it on its runner; each next() then lets the runner go on to the following result. An
 * error in getting the program or pushing the frame is kept, and the first next() throws it. At
 * the end the outermost frame, which the runner leaves in finished, gives the values of the output
 * parameters.
 */
#include "engine/errors.h"
#include "engine/runner/row_tables.h"
#include "engine/runner/runner.h"

#include <utility>

namespace engine {
namespace {

class ServerBatch : public Batch {
public:
    ServerBatch(ServerSession& session, std::string_view text, std::vector<Parameter> parameters)
        : m_session(session), m_runner(session), m_parameters(std::move(parameters)) {
        session.cancelled = false;
        session.startClock();
        session.refreshSchema();
        try {
            std::vector<Literal> literals;
            const std::shared_ptr<Program> program = session.programOf(text, m_parameters, literals);
            Frame& frame = m_runner.push(program, std::move(literals));
            // The parameters take the first variables of the program, in their order: the second
            // one is frame.variables[1].
            for (std::size_t i = 0; i < m_parameters.size(); ++i) frame.variables[i] = m_parameters[i].value;
        } catch (const Error& error) {
            session.facts.error = error.message.number;
            m_failure = error;
        }
    }

    Result next() override {
        // Thrown once. As no frame was pushed, a later call finds nothing to run.
        if (m_failure) {
            const Error error = *m_failure;
            m_failure.reset();
            throw error;
        }
        const Result result = [&] {
            try {
                return m_runner.next();
            } catch (const Error& error) {
                if (error.message.isStop()) m_session.cancelled = false; // another text's rows can still be read
                throw;
            }
        }();
        if (result == Result::Done) m_session.cancelled = false; // too late
        // A doomed transaction does not outlive the batch: it is undone here, and the caller gets
        // an error in place of Done.
        if (result == Result::Done && m_session.doomed && m_session.inTransaction()) {
            m_session.rollback();
            throw failure(3998, "Uncommittable transaction is detected at the end of the batch. The transaction is "
                                "rolled back.");
        }
        // finished is there after an abort too, so output values can still come after an error
        // that ended the text. The reset hands them out once.
        if (result == Result::Done && m_runner.finished) {
            for (std::size_t i = 0; i < m_parameters.size(); ++i)
                if (m_parameters[i].direction != Parameter::Direction::In)
                    m_parameters[i].value = std::move(m_runner.finished->variables[i]);
            m_runner.finished.reset();
        }
        return result;
    }
    Rows& rows() override { return m_runner.rows(); }
    std::int64_t count() const override { return m_runner.count(); }
    const std::vector<Parameter>& parameters() const override { return m_parameters; }

private:
    ServerSession& m_session;
    Runner m_runner;
    std::vector<Parameter> m_parameters;
    std::optional<Error> m_failure;
};

class RunningSession final : public ServerSession {
public:
    explicit RunningSession(const Login& login) : ServerSession(login) {
        registerRowTables(*this);
        registerCalls(*this);
    }
    std::unique_ptr<Batch> run(std::string_view text, std::vector<Parameter> parameters) override {
        return std::make_unique<ServerBatch>(*this, text, std::move(parameters));
    }
};

} // namespace

std::unique_ptr<Session> Session::open(const Login& login) { return std::make_unique<RunningSession>(login); }

} // namespace engine

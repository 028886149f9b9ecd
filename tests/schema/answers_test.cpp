/*
 * Plays the examples of two SQL files in their order, each file on its own fresh database, and
 * compares rows or the refusal with the expected text.
 */
#include "client.h"
#include "examples.h"

namespace {

std::string answerOf(Client& client, const std::string& statements) {
    std::string answer;
    try {
        for (const auto& row : client.rows(statements)) {
            for (std::size_t i = 0; i < row.size(); ++i) answer += (i ? ", " : "") + row[i];
            answer += '\n';
        }
    } catch (const engine::Error& refusal) {
        answer = refusal.what() + std::string("\n");
    }
    return answer;
}

} // namespace

TEST(Answers, AreWhatPeopleReckon) {
    for (const char* file : {"answers.sql", "pay.sql"}) {
        const TestDatabase seed;
        Client client(seed.file(), "sa");
        hireAnn(client);
        for (const Example& example : examples(file)) {
            if (!example.answer) {
                client.rows(example.statements);
                continue;
            }
            // A continued example leaves its transaction open for the next one, and a refusal may
            // have ended it already: hence both checks of the count.
            client.rows("IF @@TRANCOUNT = 0 BEGIN TRANSACTION");
            example.expect(answerOf(client, "DECLARE @Today datetime = CONVERT(date, GETDATE()) " + example.statements));
            if (!example.isContinued) client.rows("IF @@TRANCOUNT > 0 ROLLBACK TRANSACTION");
        }
    }
}

#include "client.h"
#include "examples.h"

TEST(Answers, AreWhatPeopleReckon) {
    const TestDatabase seed;
    Client client(seed.file(), "sa");
    hireAnn(client);
    client.rows("BEGIN TRANSACTION");
    for (const Example& example : examples("answers.sql")) {
        std::string answer;
        for (const auto& row : client.rows("DECLARE @Today datetime = CONVERT(date, GETDATE()) " + example.statements)) {
            for (std::size_t i = 0; i < row.size(); ++i) answer += (i ? ", " : "") + row[i];
            answer += '\n';
        }
        if (example.answer) example.expect(answer);
        if (!example.isContinued) client.rows(example.answer ? "ROLLBACK TRANSACTION" : "COMMIT TRANSACTION");
        if (!example.isContinued) client.rows("BEGIN TRANSACTION");
    }
}

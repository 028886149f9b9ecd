#pragma once

#include "support/changes.h"
#include "support/files.h"

#include <gtest/gtest.h>

#include <optional>
#include <regex>
#include <string>
#include <vector>

// Statements and what comes of them, in a plain file such as answers.sql:
//
//     -- what Acme owes
//     INSERT INTO AR_DOCUMENT (DocumentKey, BillingProfileKey, Amount) VALUES ('IVC0000001', 'B0000001', 60)
//     SELECT BillingProfileKey, Balance FROM DYNCLONE_SUMMARY_BILLINGPROFILE
//     --> B0000001, 60.0000
//
// Each "-->" is a line of the answer, and one that stands further in continues the line above. Further statements may
// follow at once, about the same data. Those without an answer, between empty lines, are there for all that come after them.
struct Example {
    std::string place, statements;
    std::optional<std::string> answer;
    bool isContinued = false; // by the next one, about the same data

    void expect(const std::string& text) const { // spaces at the end of a line don't count
        EXPECT_EQ(std::regex_replace(text, std::regex(" +\n"), "\n"), unwrapped(*answer)) << place << '\n' << statements;
    }
};

inline std::vector<Example> examples(const QString& name) {
    std::vector<Example> found;
    Example next;
    int number = 0;
    for (const QByteArray& line : testFileContent("schema/" + name).split('\n')) {
        ++number;
        const bool isAnswer = line.startsWith("-->");
        if (line.isEmpty() ? !next.statements.empty() : next.answer && !isAnswer) {
            next.isContinued = !line.isEmpty();
            found.push_back(std::exchange(next, {}));
        }
        if (line.isEmpty()) continue;
        if (next.statements.empty()) next.place = name.toStdString() + ':' + std::to_string(number);
        if (isAnswer)
            next.answer = next.answer.value_or("") + line.mid(3).toStdString() + '\n';
        else
            next.statements += line.toStdString() + '\n';
    }
    return found;
}

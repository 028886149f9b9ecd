#pragma once

#include "core/messages.h"
#include "database/database.h"

#include <deque>
#include <gtest/gtest.h>

// Answers the program's messages and questions. One that the test did not expect fails it, and so does an expected
// one that never came.
class Answers : public MessagePresenter {
public:
    Answers() { setMessagePresenter(this); }
    ~Answers() override {
        setMessagePresenter(nullptr);
        for (const auto& [text, answer] : expected_) ADD_FAILURE() << "Nobody said: " << text.toStdString();
    }
    // In the order in which they come; a part of the text is enough.
    void expect(const QString& text, Answer answer = Answer::OK) { expected_.push_back({text, answer}); }

    Answer ask(const Question& question) override {
        EXPECT_FALSE(question.buttons.size() > 1 && db1.InTransaction())
            << "Others wait for the answer to: " << question.text.toStdString();
        if (!expected_.empty() && question.text.contains(expected_.front().first)) {
            const Answer answer = expected_.front().second;
            expected_.pop_front();
            EXPECT_TRUE(answer == Answer::OK || question.buttons.contains(answer))
                << "It offers no such answer: " << question.text.toStdString();
            return answer;
        }
        ADD_FAILURE() << "Unexpected message: " << question.text.toStdString();
        return question.buttons.contains(Answer::Cancel) ? Answer::Cancel : Answer::No;
    }
    void show(const TMessageList& messages) override {
        QString all;
        for (const TMessageRecord& message : messages) all += message.MessageString + u'\n';
        ask({.text = all});
    }

private:
    std::deque<std::pair<QString, Answer>> expected_;
};

/*
 * Registers itself as the presenter of messages while it lives, so that tests read `texts` instead
 * of answering windows.
 */
#pragma once

#include "core/messages.h"

#include <QStringList>

// Keeps what the user would have been told, and agrees unless he declines.
struct Heard : MessagePresenter {
    Heard() {
        // The flag is shared and outlasts each object, so every new one starts agreeing.
        Declines = false;
        setMessagePresenter(this);
    }
    ~Heard() override { setMessagePresenter(nullptr); }
    Answer ask(const Question& question) override {
        texts.append(question.text);
        // No goes before Cancel; a question with neither is agreed to even now.
        for (const Answer no : {Answer::No, Answer::Cancel})
            if (Declines && question.buttons.contains(no)) return no;
        return question.buttons.contains(Answer::Yes) ? Answer::Yes : Answer::OK;
    }
    void show(const TMessageList& messages) override {
        for (const TMessageRecord& message : messages) texts.append(message.MessageString);
    }
    QStringList texts;
    static inline bool Declines = false;
};

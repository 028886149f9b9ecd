/*
 * Passes messages and questions to the registered presenter. Without one, the text goes to stderr
 * and ask picks an answer itself, so callers go on without waiting.
 */
#include "core/messages.h"

#include <cstdio>

static MessagePresenter* thePresenter = nullptr;

void setMessagePresenter(MessagePresenter* presenter) { thePresenter = presenter; }

Answer ask(const Question& question) {
    if (thePresenter) return thePresenter->ask(question);
    std::fprintf(stderr, "%s\n", qUtf8Printable(question.text));
    // The first of these that is among the buttons wins: confirm() leaves unattended at None,
    // which is no button of its, so it gives No.
    for (const Answer answer : {question.unattended, question.preferred, Answer::OK, Answer::Yes})
        if (question.buttons.contains(answer)) return answer;
    // Reached for buttons such as Retry alone; an empty list gives OK.
    return question.buttons.value(0, Answer::OK);
}

void QORMultiMessage(const TMessageList& messages) {
    if (messages.isEmpty()) return;
    if (thePresenter) return thePresenter->show(messages);
    for (const TMessageRecord& message : messages) std::fprintf(stderr, "%s\n", qUtf8Printable(message.MessageString));
}

void inform(const QString& text, const QString& caption) { ask({.caption = caption, .text = text}); }

void showError(const QString& text, const QString& caption) { ask({.caption = caption, .text = text, .type = MessageType::Error}); }

bool confirm(const QString& text, const QString& caption) {
    return ask({.caption = caption,
                .text = text,
                .type = MessageType::Confirmation,
                .buttons = {Answer::Yes, Answer::No},
                .preferred = Answer::No}) == Answer::Yes;
}

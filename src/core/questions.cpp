#include "core/questions.h"

#include "core/messages.h"

static bool yes(const QString& text, Answer preferred) {
    return ask({.text = text,
                .type = MessageType::Confirmation,
                .buttons = {Answer::Yes, Answer::No},
                .preferred = preferred}) == Answer::Yes;
}

bool RefreshPrompt() { return yes("Refreshing the screen will discard any changes.\nContinue ?", Answer::Yes); }

bool MessageDelete(const QString& dependents) {
    QString text = "You are about to remove this record. ";
    if (!dependents.isEmpty()) text += "Removing this record will also remove the following: \n\n" + dependents;
    return yes(text + "\nContinue with DELETE ?", Answer::No);
}

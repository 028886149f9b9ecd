/*
 * Words the common questions and hands back the answer of confirm unchanged.
 */
#include "core/questions.h"

#include "core/messages.h"

bool RefreshPrompt() { return confirm("Refreshing the screen will discard any changes.\nContinue ?"); }

bool MessageDelete(const QString& dependents) {
    QString text = "You are about to remove this record. ";
    // The list is put in as it comes, so the caller breaks its lines; without one the sentence is
    // left out.
    if (!dependents.isEmpty()) text += "Removing this record will also remove the following: \n\n" + dependents;
    return confirm(text + "\nContinue with DELETE ?");
}

bool MessageDeleteSingle() {
    return confirm("You are about to remove this record.\n\nThere are no related items.\n\nContinue with delete?");
}

bool AllRowsPrompt() { return confirm("No search criteria has been entered.\nDisplay all rows?"); }

#pragma once

#include <QString>

// Questions that many screens ask in the same words. All give true for Yes.
bool RefreshPrompt();                               // "Refreshing the screen will discard any changes."
bool MessageDelete(const QString& dependents = {}); // the records that go with this one, if any

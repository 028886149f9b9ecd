#pragma once

#include <QString>

// Questions that many screens ask in the same words. All give true for Yes; Enter gives No.
bool RefreshPrompt();                               // before what was typed is given up
bool MessageDelete(const QString& dependents = {}); // the records that go with this one, if any
bool MessageDeleteSingle();                         // a record that nothing else goes with
bool AllRowsPrompt();                               // before a search without criteria

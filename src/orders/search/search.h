#pragma once

#include <QString>

// Fills the list of a saved search with the orders that meet its criteria. False: the list is as it was, and the user
// knows why.
bool RunOrderSearch(const QString& search);

// Lets the user say which orders a search finds, and runs it. True: it may have another list now.
bool EditOrderSearch(const QString& search);

#pragma once

#include "controls/context.h"

// The kind of record that history is kept for: a billing profile has its customer's. Link for kinds without any.
TQORContext HistoryContext(const QString& letters);
bool IsCareerOrder(const QString& orderID);

// What the windows about a record's history call it.
QString NotesTitle(TQORContext context, const QString& key);   // "Employee - Ann Mary Smith"
QString HistoryTitle(TQORContext context, const QString& key); // "Ann Smith", "Order 00000007"
QString EntryTitle(TQORContext context, const QString& key);   // the same, but "Order 00000007 - Acme", "Ann Mary Smith at Acme"

#pragma once

#include "controls/context.h"

#include <QStringList>

// What is being typed about a record would be lost, or come back, when it is deleted, merged or changed in the mass.
// Who does that asks first. Both look at the records and at all that belongs to them, and say who is at work, and where.
// A record that no other belongs to is of the kind Link, and has its table told.
bool IsInUse(TQORContext kind, const QStringList& keys, const QString& table = {});       // by a colleague
bool IsBeingTyped(TQORContext kind, const QStringList& keys, const QString& table = {});  // in another window here: it comes forward
bool NobodyWorksOn(TQORContext kind, const QStringList& keys, const QString& table = {}); // neither: they may be deleted or changed

// A code, a place or a bank may go when no record names it. Else the user is told how many do.
bool CodeMayBeDeleted(const QString& table, const QString& key);

// Asked before somebody confirms. False: others still need the master of this context ("CM"), and the user has been told what.
bool MayBeDeleted(const char* context, const QString& key);

#pragma once

#include <QString>
#include <functional>

class MessageLog;
class TQORDatabase;

// Runs a file of statements, batch by batch, split at lines "GO". A line "--$MSG text" tells how far it is,
// "--$END" ends the script. Without a log the first error ends it; with one, errors and results go there and the rest
// still runs. False when a batch failed.
bool RunScriptFile(TQORDatabase& database, const QString& fileName, const std::function<void(const QString&)>& progress = {},
                   MessageLog* log = nullptr);

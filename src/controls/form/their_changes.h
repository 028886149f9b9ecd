#pragma once

#include <QString>

class TQORPanel;

// A save replaces only what its user has seen. Whoever stores asks inside his transaction, WITH (UPDLOCK), what the
// columns hold by now; where others have changed them he stores nothing and says so. From then on it counts as seen, so
// that saving again replaces it.

// A line about what the column of a field holds now; empty when that is what was read, or what is typed here as well,
// unless the save removes it.
QString TheirChange(TQORPanel& field, const QString& now, bool removes = false);

// The message, of such lines or others ("\r     Status is now ...").
QString ChangedByOthers(const QString& lines);

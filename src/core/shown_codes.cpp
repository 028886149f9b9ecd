/*
 * Joins a code and its description, and splits them at the first " -", so that "A-1 - Text" keeps
 * "A-1" as its code.
 */
#include "core/shown_codes.h"

Code SplitCode(const QString& shown) {
    const qsizetype at = shown.indexOf(u" -");
    if (at < 0) return {shown.trimmed(), {}};
    return {shown.left(at).trimmed(), shown.mid(at + 2).trimmed()};
}

QString CodeDashDescription(const QString& code, const QString& description) { return code + " - " + description; }

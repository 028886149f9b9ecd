#pragma once

#include <QString>

// What lists show for a code: "TX - Texas".
struct CodeAndDescription {
    QString code;
    QString description;
};
CodeAndDescription SplitCode(const QString& shown);
inline QString CodeOf(const QString& shown) { return SplitCode(shown).code; }
QString CodeDashDescription(const QString& code, const QString& description);

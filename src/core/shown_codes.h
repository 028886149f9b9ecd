#pragma once

#include <QString>

struct Code {
    QString code, description;
};

// What lists show for a code: "TX - Texas".
Code SplitCode(const QString& shown);
inline QString CodeOf(const QString& shown) { return SplitCode(shown).code; }
QString CodeDashDescription(const QString& code, const QString& description);

#pragma once

#include "database/logs.h"

// What was sent to the server since `start`, the size that InternalLog() had then.
inline QStringList statementsSince(qsizetype start) {
    QStringList statements;
    for (const QString& line : InternalLog().mid(start))
        if (line.contains(QLatin1String(">  command ["))) statements.append(line.section(u'[', 1).chopped(1));
    return statements;
}

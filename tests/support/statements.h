/*
 * Cuts the log at a numbered mark, so that a test can count the commands logged after it.
 */
#pragma once

#include "database/logs.h"

#include <gtest/gtest.h>

// Marks where the log stands now.
inline QString logMark() {
    static int marks = 0;
    const QString mark = QString("mark %1 of a test").arg(++marks);
    LogCmd(mark);
    return mark;
}

// What was sent to the server since that mark.
inline QStringList statementsSince(const QString& mark) {
    // Emptied at the mark, so a mark that isn't in the log leaves all commands in. "command
    // [SELECT 1]" gives "SELECT 1", if no bracket stands before it.
    QStringList statements;
    for (const QString& line : InternalLog())
        if (line.endsWith(mark))
            statements.clear();
        else if (line.contains(">  command ["))
            statements.append(line.section(u'[', 1).chopped(1));
    return statements;
}

inline testing::AssertionResult areFew(const QStringList& statements, int most) {
    if (statements.size() <= most) return testing::AssertionSuccess();
    return testing::AssertionFailure() << statements.size() << " instead of " << most << ":\n" << statements.join(u'\n').toStdString();
}

#pragma once

#include <QStringList>

// What an error report says about the workstation, the session and the database, section by section.
QString ReportText(const QStringList& exceptionInfo, const QStringList& userDescription);

QString ReportFolder();                   // of the server and database; the user's own when nobody can tell their names any more
QString ServerAnswer(const QString& sql); // "Error" when the server can't answer any more

#pragma once

#include <QStringList>

enum class SendReport { Show, Now, No }; // the mail is shown first, sent at once, or not made

// Writes down what product support needs to know about this workstation, the session and the database, and mails it.
// No password or key is in it.
void BugReport(const QString& title, SendReport send, const QStringList& exceptionInfo = {}, const QStringList& userDescription = {});

void ErrorHandlerBugReport(const QStringList& messages); // asks what the user was doing, then reports

#pragma once

#include <QString>
#include <QStringList>

// What the client does with the database, for error reports and for -LOG= on the command line. A log never disturbs
// the work it tells of: one that can't be written is switched off, and says so once.

void LogCmd(const QString& text);
QStringList InternalLog(); // the last 1,250 lines of the command log
void StartCommandLog(const QString& fileName);

void StartTransactionLog(const QString& fileName);
bool LogTransactions();                                  // somebody reads them
void LogTransactionStep(int level, const QString& text); // indented, without the time in front

void EndLogs();

// While an administrator works, each statement that changes something also leaves a row in HISTORY_SYSTEM_SM under
// this name. Empty: no rows.
extern QString SERVER_ADMIN_LOGGING;

// Progress and errors of scripts and administrative jobs, in a file of their own.
class MessageLog {
public:
    explicit MessageLog(QString fileName) : fileName_(std::move(fileName)) {}
    void LogMessage(const QString& text);

private:
    QString fileName_;
};

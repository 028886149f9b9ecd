/*
 * Runs a SQL script batch by batch: lines are gathered until one says GO, then sent together. With
 * a log, results and errors are written there, the run goes on after a failed batch and the answer
 * is false at the end; without one, the first ESQLError ends the run.
 */
#include "database/scripts.h"

#include "database/database.h"
#include "database/during_work.h"
#include "database/logs.h"

#include <QFile>

static void runLogged(TQORDatabase& database, const QString& batch, MessageLog& log, bool& good) {
    log.LogMessage({});
    log.LogMessage(QString("SQL -> ") + batch);
    log.LogMessage({});
    QuietErrors quiet(database);
    try {
        for (const ResultSet& set : database.QueryAll(batch))
            for (int row = 0; row < set.rowCount(); ++row) log.LogMessage(set.joined(row, "\t"));
        for (const QString& text : std::as_const(database.printed)) log.LogMessage(text);
    } catch (const ESQLError& error) {
        // Never set back to true, so one failed batch decides the answer for the whole script.
        good = false;
        log.LogMessage("[[Calvane Script Error]]");
        log.LogMessage(error.text);
    }
}

bool RunScriptFile(TQORDatabase& database, const QString& fileName, const std::function<void(const QString&)>& progress, MessageLog* log) {
    QFile file(fileName);
    if (!file.open(QIODevice::ReadOnly)) {
        const QString text = QString("Unable to run SQL script file %1.  The file could not be located.").arg(fileName);
        if (database.FDisplayErrors) showError(text);
        throw ESQLError(text);
    }
    bool good = true;
    QString batch;
    auto run = [&] {
        // Emptied before it is sent, so the next batch starts from nothing.
        const QString text = std::exchange(batch, {});
        if (text.trimmed().isEmpty()) return;
        if (log)
            runLogged(database, text, *log, good);
        else
            database.QueryAll(text);
    };
    while (!file.atEnd()) {
        const QString line = QString::fromUtf8(file.readLine()).trimmed();
        if (line.compare(u"GO", Qt::CaseInsensitive) == 0) {
            run();
        } else if (line.startsWith(u"--$MSG", Qt::CaseInsensitive)) {
            // The message goes out when its line is read, so ahead of the batch it stands in,
            // which still waits for its GO.
            const QString message = line.mid(6).trimmed();
            if (log) log->LogMessage(message);
            if (progress) progress(message);
            repaintDuringWork();
        } else if (line.startsWith(u"--$END", Qt::CaseInsensitive)) {
            break; // notes may follow
        } else {
            batch += QString("\r\n") + line;
        }
    }
    // The last batch needs no GO, also when --$END has stopped the reading.
    run();
    if (progress) progress({});
    return good;
}

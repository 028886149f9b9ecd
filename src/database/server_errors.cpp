/*
 * Turns the raw notices of driver and server into records for the user and two verdicts: whether
 * the work ends, and whether the connection is lost. readNotices() takes them in order, drops the
 * harmless ones by isIgnored() and puts the words of explained(), where there are any, before the
 * server's own text. messageOf() cuts the bracketed sources off that text first. Nothing is
 * remembered between calls; the IsDeadlock() for a caught error looks back at the database's last
 * errors instead.
 */
#include "database/server_errors.h"

#include <algorithm>

// Notes that say nothing to a user: changed database context, objects that were not there to drop, and the like.
static constexpr int SQL_IGNORE_CODES[] = {944,   951,   1805,  1809,  1918,  1923,  2528,  3009,  3014,  3701,  3738,
                                           4035,  4039,  4628,  5701,  5703,  7998,  8153,  15023, 15025, 15298, 15338,
                                           15341, 15342, 15343, 15443, 15466, 15467, 15477, 15491, 15488};
// An error numbered from here on is shown, but by itself doesn't end the work.
static constexpr int RaisesBelow = 100000;
static constexpr int Deadlock = 1205;
static constexpr int NobodyThere = 20009; // the driver's own

bool IsDeadlock(const odbc::Notice& notice) { return notice.number == Deadlock; }

bool IsNobodyThere(const TMessageRecord& error) { return error.Number == NobodyThere; }

bool IsOfDatabase(const TMessageRecord& error) {
    constexpr int noSuchDatabase = 4060, loginFailures = 184, driverFailures = 200; // 18456, 20009 ...
    // The division takes a whole family at once: 18456 gives 184 and 20009 gives 200, so both are
    // ruled out, while 9001 gives 90 and counts.
    const int hundreds = error.Number / 100;
    return error.Number > 0 && error.Number != noSuchDatabase && hundreds != loginFailures && hundreds != driverFailures;
}

static bool isIgnored(const odbc::Notice& notice) {
    auto says = [&](const char* words) { return notice.text.find(words) != std::string::npos; };
    return std::ranges::find(SQL_IGNORE_CODES, notice.number) != std::end(SQL_IGNORE_CODES) ||
           (notice.number == 22022 &&
            (says("because the job already has a pending request") || says("because the job is already running"))) ||
           says("CHECKPOINTing") || says("Job applied") || says("sp_dboption command succeeded.");
}

TMessageRecord messageOf(const odbc::Notice& notice, const QString& lead) {
    // "[vendor][driver][server]text": the last of the adjoining brackets is the source.
    const QString text = QString::fromStdString(notice.text);
    QString source;
    qsizetype start = 0;
    // "[A][B][C]Text" leaves "C" as the source and "Text" as the message. A bracket that never
    // closes ends the loop and stays in the message.
    while (start < text.size() && text[start] == u'[') {
        const qsizetype end = text.indexOf(u']', start);
        if (end < 0) break;
        source = text.mid(start + 1, end - start - 1);
        start = end + 1;
    }
    QString message = text.mid(start).trimmed();
    if (!lead.isEmpty()) message = lead + "\r\n\r\n" + message;
    return {.MessageString = message, .Source = source, .Number = notice.number, .Report = true};
}

QString logLine(const odbc::Notice& notice) {
    // One arg() with all three texts fills the places in a single pass. In a chain of calls, a
    // "%2" inside the server's text would be taken for a place.
    return QString("%1  [Native Error=%2 ODBC State Code=%3]")
        .arg(QString::fromStdString(notice.text), QString::number(notice.number), QString::fromStdString(notice.state));
}

// What a refusal means to somebody who doesn't know the tables.
static QString explained(const odbc::Notice& notice) {
    const QString text = QString::fromStdString(notice.text);
    constexpr int sameKey = 2627, sameInIndex = 2601, notGranted = 229, tooLarge = 8115, tooLargeForType = 220;
    if (notice.number == sameKey || notice.number == sameInIndex)
        return "This has already been saved. Somebody else may have done it just now.";
    if (notice.number == notGranted) return "You are not allowed to do this. Your administrator can change that.";
    if (notice.number == tooLarge || notice.number == tooLargeForType) return "One of these numbers is too large to be stored.";
    // 547 covers several kinds of constraint, so the text has to decide. What matches neither
    // phrase returns nothing, and the user sees the server's words alone.
    if (notice.number != 547) return {};
    if (text.contains(u"CHECK_DATELETODAY_", Qt::CaseInsensitive)) return "The date specified must be on or before today.";
    if (text.contains(u"DELETE statement conflicted with the REFERENCE"))
        return "This can't be removed, because other records still refer to it.";
    return {};
}

ServerErrors readNotices(const odbc::Notices& notices, bool failed) {
    ServerErrors errors;
    bool isExplained = false;
    for (const odbc::Notice& notice : notices) {
        const bool informs = notice.state.starts_with("01");
        // Noted before the filter below: an error that is then ignored has still given a reason
        // for the failure, so the general text at the end isn't added.
        isExplained |= !informs && notice.state != "00000";
        if (notice.state == "00000" || isIgnored(notice)) continue;
        if (informs && notice.number == 0) continue; // PRINT texts, and what the driver notes about its own work
        // Each statement has its own cursor: only a driver that can't go on complains of its state.
        if (notice.state.starts_with("08") || notice.state == "24000") errors.lost = true;
        errors.shown.append(messageOf(notice, explained(notice)));
        if (IsDeadlock(notice))
            errors.shown.last().MessageString = "Somebody else was saving at the same moment, and the two got in each other's way.\r\n\r\n"
                                                "What you have typed is still here. Please try again.";
        if (notice.number == NobodyThere) errors.shown.last().MessageString = "The database server does not answer.";
        if (!informs && notice.number < RaisesBelow) errors.raises = true;
    }
    // Whatever failed without a word is a failure all the same.
    if (failed && !isExplained) {
        errors.shown.append({.MessageString = "The database could not complete the statement."});
        errors.raises = true;
    }
    return errors;
}

bool IsDeadlock(const TQORDatabase& database, const EAbort& error) {
    // value(0) gives a default record when the list is empty. The text must agree as well as the
    // number, so that a deadlock isn't blamed for a different error.
    const TMessageRecord last = database.lastErrors.value(0);
    return last.Number == Deadlock && last.MessageString == error.text;
}

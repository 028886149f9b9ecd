/*
 * Holds the one session that the fields share and splits the configured start times into its menu.
 */
#include "controls/session.h"

#include <QRegularExpression>

FieldSession& fieldSession() {
    static FieldSession session;
    return session;
}

void FieldSession::setTimePresets(const QString& configured) {
    timePresets.clear();
    defaultTime.clear();
    const QString list = configured.trimmed().isEmpty() ? "7:30 AM,8:00 AM,8:30 AM,9:00 AM" : configured;
    static const QRegularExpression between("[,;/]"); // offices write any of them
    for (QString time : list.split(between, Qt::SkipEmptyParts)) {
        time = time.trimmed();
        // Of several starred times the last one wins; without a star defaultTime stays empty.
        if (time.startsWith(u'*')) defaultTime = time = time.mid(1).trimmed();
        timePresets.append(time);
    }
}

#include "controls/session.h"

FieldSession& fieldSession() {
    static FieldSession session;
    return session;
}

void FieldSession::setTimePresets(const QString& configured) {
    timePresets.clear();
    defaultTime.clear();
    const QString list = configured.trimmed().isEmpty() ? QStringLiteral("7:30 AM,8:00 AM,8:30 AM,9:00 AM") : configured;
    for (QString time : list.split(u',', Qt::SkipEmptyParts)) {
        time = time.trimmed();
        if (time.startsWith(u'*')) defaultTime = time = time.mid(1).trimmed();
        timePresets.append(time);
    }
}

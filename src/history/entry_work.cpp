/*
 * Names the screen for a piece of work and builds the key under which its editor opens.
 */
#include "history/entry_work.h"

const char* EntryWork::screen() const {
    if (job == Job::Agenda) return "AG04";
    if (isPlanned()) return "AG03";
    return callReport ? "CR01" : planner.isEmpty() ? "HT02" : "AG02";
}

QString EntryWork::key() const {
    const TQORContext about = links.Closest();
    const QString step = careerStep ? links[TQORContext::Employee] + event : QString();
    QString many;
    // For many records links stays empty, so each adds its own key.
    for (const RecordLinks& record : records) many += record[record.Closest()];
    return QLatin1String(screen()) + history + u'/' + planner + u'/' + ContextLetters(about) + links[about] + step + many;
}

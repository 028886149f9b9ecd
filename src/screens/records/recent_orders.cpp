/*
 * Rewrites a section of the user's link file with the given record in front and at most five
 * entries.
 */
#include "screens/records/recent_orders.h"

#include "core/ini_file.h"
#include "core/paths.h"

// Each value reads 0,"Name","ID".
void KeepRecent(const RecentLinks& links, const QString& id, const QString& name) {
    constexpr int Kept = 5;
    TIniFile file(GetReadWritePathUser() + "elinks.ini");
    QStringList all;
    if (!name.isEmpty()) all += QString("0,\"%1\",\"%2\"").arg(name, id);
    for (const QString& line : file.ReadSectionValues(QLatin1String(links.section))) {
        const QString link = line.section(u'=', 1);
        // From 0,"Acme","17" this takes 17" and chops the quote, leaving 17. An entry with the
        // same id is dropped, so a record opened again moves up instead of standing twice.
        const QString other = link.section("\",\"", 1).chopped(1);
        if (other.compare(id, Qt::CaseInsensitive) != 0) all.append(link);
    }
    // Erased first, or a shorter list would leave old entries at its end.
    file.EraseSection(QLatin1String(links.section));
    for (int i = 0; i < qMin<qsizetype>(Kept, all.size()); ++i)
        file.WriteString(QLatin1String(links.section), QLatin1String(links.key) + QString::number(i), all[i]);
    file.Save();
}

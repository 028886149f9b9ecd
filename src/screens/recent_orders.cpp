/*
 * Puts an opened order at the head of the user's recent ones, rewriting the section whole so that
 * its entries stay numbered without gaps.
 */
#include "screens/recent_orders.h"

#include "core/ini_file.h"
#include "core/paths.h"

// Each value reads 0,"Name","ID".
void NewOrd(const QString& orderId, const QString& orderName) {
    constexpr int Kept = 5;
    const QString section = QStringLiteral("ORDERS");
    TIniFile file(GetReadWritePathUser() + QStringLiteral("elinks.ini"));
    QStringList orders{QStringLiteral("0,\"%1\",\"%2\"").arg(orderName, orderId)};
    for (const QString& line : file.ReadSectionValues(section)) {
        const QString order = line.section(u'=', 1);
        // From 0,"Clerk","A12" the separator leaves A12", and chopping the quote gives the ID.
        const QString id = order.section(QStringLiteral("\",\""), 1).chopped(1);
        if (id.compare(orderId, Qt::CaseInsensitive) != 0) orders.append(order);
    }
    file.EraseSection(section);
    // Older entries beyond the fifth drop out here.
    for (int i = 0; i < qMin<qsizetype>(Kept, orders.size()); ++i)
        file.WriteString(section, QStringLiteral("myord%1").arg(i), orders[i]);
    file.Save();
}

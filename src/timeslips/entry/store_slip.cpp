/*
 * Turns the lines of a slip into calls of one stored procedure and sends them. An existing slip
 * gets its writes together; a new one sends its first line alone, because the answer holds the key
 * that the other lines need.
 */
#include "timeslips/entry/store_slip.h"

#include "core/sql.h"
#include "database/database.h"

static QString statement(int slip, const SlipHead& head, const SlipLine& line, const QString& vendor) {
    const auto number = [](Currency amount) { return QString::number(amount.toDouble(), 'f', 4); };
    QStringList values{"@Kind = " + QuotedStr(head.isCareer ? "CAREER" : "TEMP"),
                       "@TimecardKey = " + QString::number(slip),
                       "@LineKey = " + QString::number(slip < 0 ? 0 : line.key),
                       "@BatchKey = " + QString::number(head.batch),
                       "@DocumentNumber = " + NULLorQuotedStr(head.document),
                       "@WeekEnding = " + SQLDate(head.weekEnding),
                       "@StartDate = " + SQLDate(head.startDate),
                       "@DaysWorked = " + QString::number(head.days),
                       "@WeeksWorked = " + QString::number(head.weeks),
                       "@HasOwnFee = " + SQLBit(head.hasOwnFee),
                       "@For = " + QuotedStr(head.about),
                       "@Code = " + QuotedStr(line.code),
                       "@BillUnits = " + number(line.billUnits),
                       "@BillRate = " + number(line.billRate)};
    // The same figures go under other parameter names when a vendor employs the person.
    if (vendor.isEmpty())
        values += {"@PayUnits = " + number(line.payUnits), "@PayRate = " + number(line.payRate)};
    else
        values += {"@VendorKey = " + QuotedStr(vendor), "@VendorUnits = " + number(line.payUnits), "@VendorRate = " + number(line.payRate)};
    return "EXECUTE QORAIM_CARD_WRITE " + values.join(", ");
}

int StoreSlip(int slip, const SlipHead& head, const SlipLines& lines, BatchStatus* before) {
    QStringList writes; // that go together
    const auto send = [&] {
        const QString all = std::exchange(writes, {}).join('\n');
        QString key;
        // Only the first send reopens the batch, since before is null afterwards. A new slip with
        // three lines sends one through ReopenBatch, then two through db1.
        if (before)
            *std::exchange(before, nullptr) = ReopenBatch(head.batch, all, &key);
        else
            key = db1.ExecuteCommand(all);
        slip = key.toInt();
    };
    for (const SlipLine& line : lines.all) {
        // A stored line is written even when its figures are gone, else the old ones would stay.
        if (!(line.key && slip >= 0) && !line.IsUsed()) continue;
        writes.append(statement(slip, head, line, lines.vendor));
        if (slip < 0) send(); // the first line makes a new slip
    }
    // With no line to write nothing is sent: the batch isn't reopened and slip comes back as
    // given.
    if (!writes.isEmpty()) send();
    return slip;
}

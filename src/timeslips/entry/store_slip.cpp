#include "timeslips/entry/store_slip.h"

#include "core/sql.h"
#include "database/database.h"

static QString statement(int slip, const SlipHead& head, const SlipLine& line, const QString& vendor) {
    const auto plain = [](Currency amount) { return QString::number(amount.toDouble(), 'f', 4); };
    const QStringList pay{plain(line.payUnits), plain(line.payRate), plain(line.PayAmount())};
    QStringList values{head.isCareer ? "'CAREER'" : "'TEMP'",
                       QString::number(slip),
                       QString::number(slip < 0 ? 0 : line.key),
                       QString::number(head.batch),
                       NULLorQuotedStr(head.document),
                       SQLDate(head.weekEnding),
                       SQLDate(head.startDate),
                       QString::number(head.days),
                       QString::number(head.weeks),
                       QuotedStr(head.about),
                       QuotedStr(line.code)};
    values += pay;
    values += {plain(line.billUnits), plain(line.billRate), plain(line.BillAmount())};
    if (!vendor.isEmpty()) values += QStringList{QuotedStr(vendor)} + pay;
    return "EXECUTE QORAIM_CARD_WRITE " + values.join(", ");
}

int StoreSlip(int slip, const SlipHead& head, const SlipLines& lines, BatchStatus* before) {
    QStringList writes; // that go together
    const auto send = [&] {
        const QString all = std::exchange(writes, {}).join('\n');
        QString key;
        if (before)
            *std::exchange(before, nullptr) = ReopenBatch(head.batch, all, &key);
        else
            key = db1.ExecuteCommand(all);
        slip = key.toInt();
    };
    for (const SlipLine& line : lines.all) {
        if (!(line.key && slip >= 0) && !line.IsUsed()) continue;
        writes.append(statement(slip, head, line, lines.vendor));
        if (slip < 0) send(); // the first line makes a new slip
    }
    if (!writes.isEmpty()) send();
    return slip;
}

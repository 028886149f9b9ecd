/*
 * Queries the receivables of a billing profile or a customer and puts the first value in the
 * label, the others in its tool tip.
 */
#include "screens/records/receivable_summary.h"

#include "core/sql.h"
#include "database/database.h"

#include <QLabel>

void ReceivableSummaryOneLine(const QString& key, bool isBillingProfileKey, QLabel& label) {
    label.setToolTip({});
    if (key.isEmpty()) return label.setText("Select Billing Profile");
    // Cleared before the query, so that a failure or an empty result doesn't leave another key's
    // figures standing.
    label.clear();
    const ResultSet summary =
        db1.Query(QString("EXECUTE QORCUS_RMSummaryQuick %1, '%2'").arg(QuotedStr(key), isBillingProfileKey ? "BP" : "CM"));
    QStringList lines;
    for (int row = 0; row < summary.rowCount(); ++row)
        for (int column = 0; column < summary.columnCount(); ++column) lines.append(summary.value(row, column));
    // takeFirst() needs a list that isn't empty.
    if (lines.isEmpty()) return;
    label.setText(lines.takeFirst());
    label.setToolTip(lines.join(u'\n'));
}

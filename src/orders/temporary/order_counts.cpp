/*
 * Puts the staffing counts of an order into one short label.
 */
#include "orders/temporary/order_counts.h"

#include <algorithm>

QString ShortLabel(int needed, int assigned, int inProgress, bool countsSoftBooked) {
    if (assigned == 0 && inProgress == 0) return QString("Short %1").arg(needed);
    // Three needed and five assigned give Short 0, not Short -2.
    const QString text = QString("Short %1/Assigned %2").arg(std::max(0, needed - assigned)).arg(assigned);
    return countsSoftBooked ? text : text + QString("/In Progress %1").arg(inProgress);
}

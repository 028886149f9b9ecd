/*
 * Keeps one key for each kind of record in an array with the kind's number as index. Reading,
 * passing on and the search for the closest record all rest on the numbers of TQORContext, from
 * Employee as 1 to Assignment as 6.
 */
#include "screens/history/record_links.h"

#include "database/result_set.h"
#include "database/stored_procedure.h"

// Goes down from the assignment to the first key that isn't empty: with an employee and an order
// it answers Order. Slot 0 isn't looked at; reaching it means that there is no link.
TQORContext RecordLinks::Closest() const {
    int kind = int(TQORContext::Assignment);
    while (kind > 0 && keys_[kind].isEmpty()) --kind;
    return TQORContext(kind);
}

void RecordLinks::Read(const ResultSet& row) {
    // The kinds count from 1 and the columns from 0, so Employee comes from column 0 and
    // Assignment from column 5.
    for (const TQORContext kind : kinds) (*this)[kind] = row.value(0, int(kind) - 1).trimmed();
}

void RecordLinks::PassTo(TStoredProcedure& procedure) const {
    // Indexed by the kind; the empty name holds the place of number 0, which `kinds` leaves out.
    static constexpr const char* parameters[] = {"",           "EmployeeKey", "CustomerKey",  "DivisionKey",
                                                 "ContactKey", "OrderKey",    "AssignmentKey"};
    for (const TQORContext kind : kinds) procedure[QLatin1String(parameters[int(kind)])].SetAsString((*this)[kind]);
}

#pragma once

#include "timeslips/entry/slip_lines.h"

// Whose hours a slip has: those of an assignment, or the fee of a placement.
struct SlipSubject {
    QString name, employee, payrollID;       // no payroll ID: payroll doesn't know him yet
    QString customer, position, billingCode; // "Acme / Warehouse"
    QString comment, checkHandling;
    QString vendor, vendorName;   // who employs him; none: the agency
    QString fee, division, start; // of a placement
    std::vector<SlipLine> lines;  // of the slip, and an empty one for each other code, at the agreed rates

    // All of it with one question to the server. A placement is known by its order.
    static SlipSubject OfAssignment(const QString& assignment, int slip);
    static SlipSubject OfPlacement(const QString& order, int slip);
};

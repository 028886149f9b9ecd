#pragma once

#include <QDate>
#include <QString>
#include <QStringList>

// What speaks against putting an employee on an order. The match window fills it from the row of a candidate,
// everybody else asks LookAtAssignment.
struct AssignmentFindings {
    bool noPayroll = false, noStateTax = false, expiredCredentials = false, missingRequirements = false; // his papers
    bool doNotService = false, notApproved = false, notWantedBack = false, inactive = false, creditUnchecked = false;
    bool isGone = false;        // the order or the employee: nothing else is known then
    bool mayBeInactive = false; // the office offers work to inactive people, too
    QString alert;              // has to be seen before anything else
    int assignments = 0, inProcess = 0;
    QDate hereSince;             // he is on this very order already
    QString warning;             // what to heed, though it stops nobody
    int OpenAssignments() const; // of both kinds
};
AssignmentFindings LookAtAssignment(const QString& orderID, const QString& employeeID);

// Nobody has looked at the credit of who pays for the order, and the office fills no such orders.
bool IsCreditUnchecked(const QString& orderID);

// All reasons, in the order in which they count. First come his papers: whether they stop an offer is for the office
// to configure, and LookAtAssignment only warns of what doesn't. The match window names the employee.
QStringList PaperReasons(const AssignmentFindings& findings, const QString& name = {});
QStringList OtherReasons(const AssignmentFindings& findings, const QString& name = {});

// Says what has to be said, and asks where he works already. False: no offer; the user knows why.
bool MayBeOffered(const AssignmentFindings& findings, const QString& employeeID);
bool MayWorkThereToo(const AssignmentFindings& findings, const QString& name = {}); // only asks

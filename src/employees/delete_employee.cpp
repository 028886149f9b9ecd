/*
 * Deletes an employee through a stored procedure if the user has the full right, and supplies the
 * text that lists what goes with him.
 */
#include "employees/delete_employee.h"

#include "core/sql.h"
#include "database/database.h"
#include "screens/security.h"

bool MayDeleteEmployees() { return QORSecurityManager.GetObjSecurity(QStringLiteral("EM01-DELETE-EMPLOYEE")) == TQORSecurityType::ReadWriteChangeDelete; }

QString ItemsDeletedWithEmployee() {
    static const char* const items[] = {"Application",   "Availability", "Education",  "Interview", "Interview Summary",
                                        "Past Employer", "Payroll",      "Test Score", "Agenda",    "History"};
    QString text;
    for (const char* item : items) text += QStringLiteral("- Any related %1 items. \r").arg(QLatin1String(item));
    return text + QStringLiteral("- Any related Resumes. \r");
}

bool DeleteEmployee(const QString& employeeID) {
    // Checked again here, whatever the caller's menu allowed.
    if (!MayDeleteEmployees()) return false;
    try {
        Transaction transaction;
        db1.Execute(QStringLiteral("EXECUTE DELETE_EMPLOYEE ") + QuotedStr(employeeID));
        // Success is reported only after the commit. An ESQLError gives false; other exceptions
        // pass through to the caller.
        transaction.commit();
    } catch (const ESQLError&) { // the user has been told why
        return false;
    }
    inform(QStringLiteral("Delete successful"));
    return true;
}

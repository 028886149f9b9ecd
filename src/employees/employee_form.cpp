/*
 * Reads an employee's name from EmployeeMaster and puts it into the caption of the screens about
 * him.
 */
#include "employees/employee_form.h"

#include "core/sql.h"
#include "database/database.h"

// An ID that isn't found still comes back, with empty names, so a filled id doesn't prove that the
// employee exists.
EmployeeRef EmployeeRef::Read(const QString& id) {
    const ResultSet row = db1.Query(QStringLiteral("SELECT First_Name, Last_Name FROM EmployeeMaster WHERE EMPLOYEE_ID = ") + QuotedStr(id));
    return row.isEmpty() ? EmployeeRef{id} : EmployeeRef{id, row.value(0, 0), row.value(0, 1)};
}

TBaseEmployeeForm::TBaseEmployeeForm(const char* screenID, RecordTable record, const EmployeeRef& employee, const QString& recordKey)
    : TBaseForm(screenID, record, recordKey, employee.id), employee_(employee) {}

void TBaseEmployeeForm::AfterLoad() {
    TBaseForm::AfterLoad();
    setWindowTitle(employee_.id.isEmpty() ? FCaptionHeader : QStringLiteral("%1 - %2").arg(FCaptionHeader, employee_.fullName()));
}

#pragma once

#include "screens/record_form.h"

// Who a screen about one employee is about.
struct EmployeeRef {
    QString id, firstName, lastName;
    QString fullName() const { return firstName + u' ' + lastName; }
    static EmployeeRef Read(const QString& id);
};

// The base of the record screens about one employee: his name stands in the caption, and a jump leads to his master.
class TBaseEmployeeForm : public TBaseForm {
    Q_OBJECT

public:
    TBaseEmployeeForm(const char* screenID, RecordTable record, const EmployeeRef& employee, const QString& recordKey = {});

    const EmployeeRef& employee() const { return employee_; }

protected:
    void SetEmployeeID(const QString& id) { employee_ = EmployeeRef::Read(id); }
    void AfterLoad() override;

private:
    EmployeeRef employee_;
};

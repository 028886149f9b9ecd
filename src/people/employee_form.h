#pragma once

#include "screens/forms/record_form.h"

class TQORxEditKey;

// Who a screen about one employee is about.
struct EmployeeRef {
    QString id, firstName, lastName;
    QString fullName() const { return firstName + u' ' + lastName; }
    static EmployeeRef Read(const QString& id);
};

// The base of the record screens about one employee: his name stands in the caption. All but his master begin with
// his ID, and a jump leads there.
class TBaseEmployeeForm : public TBaseForm {
public:
    TBaseEmployeeForm(const char* screenID, RecordTable record, const EmployeeRef& employee, const QString& recordKey = {});

    const EmployeeRef& employee() const { return employee_; }
    using TBaseForm::CloseWithoutSaving; // he has been deleted

protected:
    void SetEmployee(const EmployeeRef& employee) { employee_ = employee; }
    virtual QString Title() const; // with his name, and whenever that changes
    void FormCreating() override;
    void AfterLoad() override;

private:
    void showName();
    EmployeeRef employee_;
    TQORxEditKey* pdeEmployeeID_ = nullptr;
};

QList<TBaseEmployeeForm*> ScreensOf(const QString& employeeID); // all that is open about him

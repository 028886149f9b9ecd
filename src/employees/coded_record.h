#pragma once

#include "employees/employee_form.h"
#include "screens/code_trees.h"
#include "screens/openers.h"

// Something that an employee has once for each code: a credential, a requirement that he meets. The code can be chosen
// for a new record only; one that he has already shows that record instead.
class TEmployeeCodeForm : public TBaseEmployeeForm {
    Q_OBJECT

public:
    TEmployeeCodeForm(const char* screenID, RecordTable record, const EmployeeRef& employee, const QString& code);

    QString Key() const override { return FPrimaryID.isEmpty() ? TBaseEmployeeForm::Key() : FPrimaryID; }
    static QString keyOf(const QString& employeeID, const QString& code) { return code.isEmpty() ? code : employeeID + u'*' + code; }

protected:
    // Declares the code among the fields.
    TQORxEditKey& codeField(const char* name, const char* caption, const char* table, CodeTree tree, const char* refusal);
    QString code() const;
    virtual void CodeChosen() {} // of a new record

    QString NewKey() override { return keyOf(employee().id, code()); }
    void AfterLoad() override;

private:
    void codeLeft();

    TQORxEditKey* code_ = nullptr;
    QString lastCode_;
};

template <class T>
void RegisterEmployeeCodes(const char* screenID) {
    RegisterOpener(QString::fromLatin1(screenID), [](const Opening& opening) {
        const QString key = opening.record.isEmpty() ? opening.owner : T::keyOf(opening.owner, opening.record);
        ShowScreen<T>(key, EmployeeRef::Read(opening.owner), opening.record);
    });
}

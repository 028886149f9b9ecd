#pragma once

#include "people/employee_form.h"
#include "screens/forms/show_record.h"

#include <QHash>

struct ScreenRow;

// The employee lookup shows who has just been added.
struct ShowAddedEmployee {
    EmployeeRef employee;
    using Result = void;
};

// The screens that a new employee is led through, one after the other, in the order that the office has set: "Next"
// saves, "Skip" doesn't, and leaving before the end deletes what has been entered.
class TBaseFormDirectedAdd : public TBaseEmployeeForm {
public:
    using TBaseEmployeeForm::TBaseEmployeeForm;

    void BeginWizard() { wizard_ = true; } // before it is opened
    bool WizardMode() const { return wizard_; }
    virtual QString PortalSite() const { return {}; } // that the new employee is invited to

protected:
    void MakeMenu() override;
    QString Title() const override;
    bool ChangesMade() override;
    bool FormCloseQuery() override;
    bool FormKeyDown(QKeyEvent& key) override;
    void SecurityChanged() override;

private:
    void next();
    void beginAnother(const QString& key); // or that one, if it is stored
    void leaveFor(const ScreenRow& step);
    void finish();
    bool cancel(); // false: goes on
    void closeAll();

    QAction* next_ = nullptr;
    QHash<QString, QAction*> stored_; // what leads to each record of this step
    bool wizard_ = false;
};

// Each screen that can be a step says how it is made; steps that nobody has registered are passed over.
using DirectedAddStep = TBaseFormDirectedAdd* (*)(const EmployeeRef& employee);
void RegisterDirectedAddStep(const QString& screenID, DirectedAddStep make);

// A screen for the records that belong to an employee: `owner` names him, `record` the one to show, or a new one.
template <class T>
void RegisterEmployeeRecords(const char* screenID) {
    const QString id = QString::fromLatin1(screenID);
    RegisterOpener(id, [](const Opening& opening) { ShowRecord<T>(opening, EmployeeRef::Read(opening.owner), opening.record); });
    RegisterDirectedAddStep(id, [](const EmployeeRef& employee) -> TBaseFormDirectedAdd* { return new T(employee, {}); });
}

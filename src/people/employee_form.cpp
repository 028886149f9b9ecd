/*
 * Keeps a record screen tied to one employee. The constructor gives every screen but the master's
 * a read-only ID field that jumps to the master. Once a screen is created it listens for changes
 * of EmployeeMaster, reads the name again and shows it in the caption and the field; loading a
 * record shows it too.
 */
#include "people/employee_form.h"

#include "controls/fields/key_edit.h"
#include "core/sql.h"
#include "database/database.h"
#include "people/directed_add.h"
#include "screens/openers.h"
#include "screens/records/record_changes.h"

EmployeeRef EmployeeRef::Read(const QString& id) {
    const ResultSet row = db1.Query(QString("SELECT First_Name, Last_Name FROM EmployeeMaster WHERE EMPLOYEE_ID = ") + QuotedStr(id));
    // An ID without a row is kept, with empty names, so ScreensOf still finds the screens of
    // somebody who was just deleted.
    return row.isEmpty() ? EmployeeRef{id} : EmployeeRef{id, row.value(0, 0), row.value(0, 1)};
}

static bool isMaster(const RecordTable& record) { return qstricmp(record.name, "EmployeeMaster") == 0; }

TBaseEmployeeForm::TBaseEmployeeForm(const char* screenID, RecordTable record, const EmployeeRef& employee, const QString& recordKey)
    : TBaseForm(screenID, record, recordKey, isMaster(record) ? QString() : employee.id), employee_(employee) {
    // On the master's own screen pdeEmployeeID_ stays null, which showName and AfterLoad check.
    if (isMaster(record)) return;
    pdeEmployeeID_ = &static_cast<TQORxEditKey&>(
        field<TQORxEditKey>("pdeEmployeeID", "Employee ID").keyOf("EMPLOYEEMASTER-NAME").readOnly().notSaved().wide().jump([this] {
            OpenScreen({.screen = "EM01", .record = employee_.id});
        }));
}

QString TBaseEmployeeForm::Title() const {
    return employee_.id.isEmpty() ? FCaptionHeader : QString("%1 - %2").arg(FCaptionHeader, employee_.fullName());
}

void TBaseEmployeeForm::FormCreating() {
    TBaseForm::FormCreating();
    recordChanges.Listen(this, "EmployeeMaster", [this](const QString& key, QObject*) {
        // An empty key means that any master may have changed. An employee without an ID isn't
        // stored yet, so there is nothing to read.
        if (employee_.id.isEmpty() || (!key.isEmpty() && key != employee_.id)) return;
        employee_ = EmployeeRef::Read(employee_.id);
        showName();
    });
}

void TBaseEmployeeForm::showName() {
    setWindowTitle(Title());
    if (pdeEmployeeID_) pdeEmployeeID_->Load(employee_.id);
}

void TBaseEmployeeForm::AfterLoad() {
    TBaseForm::AfterLoad();
    showName();
    if (!pdeEmployeeID_) return;
    // Asked here and not in the constructor, because BeginWizard is called between construction
    // and opening.
    const auto* step = dynamic_cast<TBaseFormDirectedAdd*>(this);
    if (step && step->WizardMode()) pdeEmployeeID_->SetJumpAlwaysDisable(); // the wizard shows one screen at a time
}

// The list is the caller's own, so he can close the screens while he goes through it.
QList<TBaseEmployeeForm*> ScreensOf(const QString& employeeID) {
    QList<TBaseEmployeeForm*> screens;
    for (TBForm* form : g_wq.forms())
        if (auto* screen = dynamic_cast<TBaseEmployeeForm*>(form); screen && screen->employee().id == employeeID) screens.append(screen);
    return screens;
}

/*
 * Deletes an employee through a stored procedure in one transaction and then tells the listening
 * screens which tables have changed. DeleteEmployee puts the checks and the question in front of
 * that and closes his screens afterwards. DiscardNewEmployee is the bare deletion, which a
 * cancelled Directed Add calls too.
 */
#include "people/delete_employee.h"

#include "core/questions.h"
#include "core/sql.h"
#include "database/database.h"
#include "database/record_facts.h"
#include "people/employee_form.h"
#include "screens/forms/record_use.h"
#include "screens/records/record_changes.h"
#include "screens/session/security.h"
#include "screens/wait_cursor.h"

bool MayDeleteEmployees() { return QORSecurityManager.HasFullObjectSecurity("EM01-DELETE-EMPLOYEE"); }

static QString whatGoesWithHim() {
    static const char* const items[] = {"Application",   "Availability", "Education",  "Interview", "Interview Summary",
                                        "Past Employer", "Payroll",      "Test Score", "Agenda",    "History"};
    QString text;
    for (const char* item : items) text += QString("- Any related %1 items. \r").arg(QLatin1String(item));
    return text + "- Any related Resumes. \r";
}

bool DeleteEmployee(const EmployeeRef& employee) {
    const auto isFree = [&] { return NobodyWorksOn(TQORContext::Employee, {employee.id}); };
    if (!MayDeleteEmployees() || !CheckBranchSecurity("EM", employee.id) || !MayBeDeleted("EM", employee.id) || !isFree()) return false;
    // Somebody may have begun to work on him while the question stood, so isFree is asked again.
    // The deletion comes last in the chain, when nothing else can refuse any more.
    if (!MessageDelete(whatGoesWithHim()) || !isFree() || !DiscardNewEmployee(employee)) return false; // the question may wait long
    for (TBaseEmployeeForm* screen : ScreensOf(employee.id)) screen->CloseWithoutSaving(); // nothing there can be saved any more
    inform("Delete successful");
    return true;
}

// Checks no right and asks nothing; the caller has done both.
bool DiscardNewEmployee(const EmployeeRef& employee) {
    const WaitCursor wait;
    try {
        Transaction transaction;
        db1.Execute(QString("EXECUTE DELETE_EMPLOYEE ") + QuotedStr(employee.id));
        transaction.commit();
    } catch (const ESQLError&) { // the user has been told why
        return false;
    }
    // Told only after the commit, so that whoever reads again finds him gone. The tables below are
    // told without a key, as records of several kinds went with him.
    recordChanges.Tell("EmployeeMaster", employee.id);
    for (const char* table : {"EmployeeCredentials", "EmployeeEducation", "EmployeePastEmployer", "EmployeeSkill", "History", "Planner",
                              "ResumeStatus", "ZentraMATCHSearches", "portal_jobs_applied"})
        recordChanges.Tell(table);
    return true;
}

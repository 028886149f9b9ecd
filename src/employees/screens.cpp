/*
 * Registers how the employee screens are opened and answers two requests that concern employees.
 * Most registrations are defined elsewhere and only declared and called here; the employee lookup
 * under EM02 and the two requests are registered directly. One request refreshes the lookup after
 * an employee was added, the other edits and saves available hours.
 */
#include "employees/screens.h"

#include "employees/lookup.h"
#include "employees/pages/availability_day.h"
#include "people/directed_add.h"
#include "screens/openers.h"
#include "screens/records/record_changes.h"
#include "screens/requests.h"
#include "terms/hours.h"
#include "terms/requests.h"

// Each stands in the file of its screen.
void RegisterEmployeeMaster();
void RegisterEducation();
void RegisterPastEmployers();
void RegisterAvailability();
void RegisterApplication();
void RegisterTestScores();
void RegisterCodes();
void RegisterCredentials();
void RegisterRequirements();
void RegisterHotList();
void RegisterQuickLookup();
void RegisterQuickApplication();
void RegisterApprovalQueue();
void RegisterOnlineIntake();
void RegisterBiographies();
void RegisterResumeStatus();
void RegisterAttachments();
void RegisterEvaluations();
void RegisterInterviews();
void RegisterHealthCare();
void RegisterOnboarding();

// A new screen needs both a declaration above and a call in here. With the declaration alone the
// program still builds, but the screen's opener isn't registered.
void RegisterEmployeeScreens() {
    RegisterEmployeeMaster();
    RegisterOpener("EM02", [](const Opening&) { LoadEmployeeLookup(); });
    RegisterRequest<ShowAddedEmployee>([](const ShowAddedEmployee& added) {
        RefreshEmployeeLookup(true, added.employee.id, added.employee.firstName, added.employee.lastName);
    });
    // The answer tells whether the hours were changed. EditAvailability works on the local hours,
    // so giving up returns false before anything is saved. Tell comes after Save, so that whoever
    // reads the hours again on being told finds the new ones.
    RegisterRequest<EditAvailableHours>([](const EditAvailableHours& asked) {
        DeclaredHours hours(asked.employee);
        if (!EditAvailability(EmployeeRef::Read(asked.employee), hours, asked.day)) return false;
        hours.Save();
        recordChanges.Tell("EMPLOYEE_MICRO_AVAILABILITY");
        return true;
    });
    RegisterEducation();
    RegisterPastEmployers();
    RegisterAvailability();
    RegisterApplication();
    RegisterTestScores();
    RegisterCodes();
    RegisterCredentials();
    RegisterRequirements();
    RegisterHotList();
    RegisterQuickLookup();
    RegisterQuickApplication();
    RegisterApprovalQueue();
    RegisterOnlineIntake();
    RegisterBiographies();
    RegisterResumeStatus();
    RegisterAttachments();
    RegisterEvaluations();
    RegisterInterviews();
    RegisterHealthCare();
    RegisterOnboarding();
}

/*
 * Offers two lists of codes owned by an employee, skills and DOT codes, each as a screen of its
 * own and as a step of the directed add. Both run on the same form class; what differs is a
 * constant that describes the table, its columns and the words used in texts. Registration ties
 * each screen ID to its small class, whose constructor passes the matching constant on.
 */
#include "employees/skill_rows.h"
#include "people/directed_add.h"
#include "screens/lists/codes_of_record.h"

namespace {

// The table description comes from employeeSkillRows, so a change to its columns is made there and
// not here.
constexpr OwnedCodes skills = {.screen = "EM05",
                               .dossier = "frmEmployeeSkillCode",
                               .rows = CodeRows::EmployeeSkills,
                               .entry = "Skill",
                               .one = "skill",
                               .whose = "employee",
                               .table = employeeSkillRows};
// EmployeeDOT_ID is marked as the key of a row, while Employee_ID names the owner.
constexpr OwnedCodes occupations = {.screen = "EM15",
                                    .dossier = "frmEmployeeDOT",
                                    .rows = CodeRows::Occupations,
                                    .entry = "DOT",
                                    .one = "DOT code",
                                    .whose = "employee",
                                    .table = {.name = "EmployeeDOT",
                                              .owner = "Employee_ID",
                                              .procedure = "GRID_vwEmployeeDOT",
                                              .columns = {{"DOT_Code", "DOT Code"},
                                                          {"EmployeeDOT_ID", "Employee DOT ID", RowTable::Key},
                                                          {"Industry_Code", "Industry Code"},
                                                          {"Years_Experience", "Years"},
                                                          {"Confidence", "Confidence", RowTable::Code},
                                                          {"Comment", "Comment"}}}};

class TfrmEmployeeCodes : public TCodesOfRecord<TBaseFormDirectedAdd> {
protected:
    using TCodesOfRecord::TCodesOfRecord;

    void SecurityChanged() override {
        TCodesOfRecord::SecurityChanged();
        // In the wizard "Delete" is enabled whatever the base class decided, which is why the base
        // runs first. The item may be absent, hence the test for null.
        if (QAction* leave = WizardMode() ? menu().MenuItemByCaption("Delete") : nullptr) leave->setEnabled(true);
    }
};

// Two classes, so that each has captions of its own.
struct TfrmEmpSkills : TfrmEmployeeCodes {
    // The second argument, a record, is ignored: the list belongs to the employee as a whole.
    TfrmEmpSkills(const EmployeeRef& employee, const QString&) : TfrmEmployeeCodes(skills, employee) {}
};
struct TfrmEmpDOTcode : TfrmEmployeeCodes {
    TfrmEmpDOTcode(const EmployeeRef& employee, const QString&) : TfrmEmployeeCodes(occupations, employee) {}
};

} // namespace

void RegisterCodes() {
    RegisterEmployeeRecords<TfrmEmpSkills>("EM05");
    RegisterEmployeeRecords<TfrmEmpDOTcode>("EM15");
}

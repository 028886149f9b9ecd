#include "controls/fields/date_edit.h"
#include "controls/fields/key_edit.h"
#include "controls/fields/memo.h"
#include "employees/coded_record.h"

namespace {

class TfrmEmpAssignReqs : public TEmployeeCodeForm {
public:
    TfrmEmpAssignReqs(const EmployeeRef& employee, const QString& requirement)
        : TEmployeeCodeForm("EM34", {"EmployeeAssignmentRequirements", "Assignment_Requirement", "Employee_ID"}, employee, requirement) {
        FFormName = "frmEmpAssignReqs";
    }

private:
    TQORxEditKey& pdeAssignmentRequirement =
        codeField("pdeAssignmentRequirement", "Requirement", "IO_AssignmentRequirements", CodeTree::AssignmentRequirement,
                  "This Requirement is not valid. Please enter a valid assignment requirement code.");
    TQORxDate& pdmeDateMet = field<TQORxDate>("pdmeDateMet", "Date Met", "Date_Met").required();
    TQORxMemo& pdeComment = field<TQORxMemo>("pdeComment", "Comment", "Comment");
};

} // namespace

void RegisterRequirements() { RegisterEmployeeCodes<TfrmEmpAssignReqs>("EM34"); }

/*
 * Opens one assignment requirement of an employee for editing, found by the employee and the
 * requirement. The opener registered under EM34 turns the opening's owner into an employee and
 * passes its record on as the requirement. To the key field that comes from its base, the form
 * adds a required date and a comment.
 */
#include "controls/fields/date_edit.h"
#include "controls/fields/key_edit.h"
#include "controls/fields/memo.h"
#include "people/employee_form.h"
#include "screens/forms/show_record.h"
#include "screens/lists/record_per_code.h"

namespace {

class TfrmEmpAssignReqs : public TRecordPerCode<TBaseEmployeeForm> {
public:
    TfrmEmpAssignReqs(const EmployeeRef& employee, const QString& requirement)
        : TRecordPerCode("EM34", {"EmployeeAssignmentRequirements", "Assignment_Requirement", "Employee_ID"}, employee, requirement) {
        FFormName = "frmEmpAssignReqs";
    }

private:
    TQORxEditKey& pdeAssignmentRequirement = requirementField();
    TQORxDate& pdmeDateMet = field<TQORxDate>("pdmeDateMet", "Date Met", "Date_Met").required();
    TQORxMemo& pdeComment = field<TQORxMemo>("pdeComment", "Comment", "Comment");
};

} // namespace

void RegisterRequirements() {
    RegisterOpener(
        "EM34", [](const Opening& opening) { ShowRecord<TfrmEmpAssignReqs>(opening, EmployeeRef::Read(opening.owner), opening.record); });
}

#include "controls/fields/memo.h"
#include "orders/order_satellite.h"
#include "orders/screens.h"
#include "screens/forms/show_record.h"
#include "screens/lists/code_list_record.h"
#include "screens/lists/coded_record.h"

// What an order asks of the people who work on it: requirements that they have met, and skills.

namespace {

class TfrmOrdAssignReqs : public TCodedRecord<TBaseOrderSatellite> {
public:
    TfrmOrdAssignReqs(const OrderRef& order, const QString& requirement)
        : TCodedRecord("OM18", {"OrderMasterAssignmentRequirements", "Assignment_Requirement", "Order_ID"}, order, requirement) {
        FFormName = "frmOrdAssignReqs";
    }

private:
    TQORxEditKey& pdeAssignmentRequirement =
        codeField("pdeAssignmentRequirement", "Requirement", "IO_AssignmentRequirements", CodeTree::AssignmentRequirement,
                  "This Requirement is not valid. Please enter a valid assignment requirement code.");
    TQORxMemo& pdeComment = field<TQORxMemo>("pdeComment", "Comment", "Comment");
};

constexpr OwnedCodes skills = {.screen = "OM03",
                               .dossier = "frmOrderSkill",
                               .rows = CodeRows::OrderSkills,
                               .entry = "Skill",
                               .one = "skill",
                               .whose = "order",
                               .table = {.name = "OrderSkill",
                                         .owner = "Order_ID",
                                         .procedure = "GRID_vwOrderSkill",
                                         .columns = {{"Skill_ID", "Skill ID"},
                                                     {"Years_Experience", "Years"},
                                                     {"Actual_Job_Experience", "AJE", RowTable::Tick},
                                                     {"Confidence", "Confidence", RowTable::Code},
                                                     {"Comment", "Comment"}}}};

struct TfrmOrderSkillCode : TCodeListRecord<TBaseOrderSatellite> {
    explicit TfrmOrderSkillCode(const OrderRef& order) : TCodeListRecord(skills, order) {}
};

} // namespace

void RegisterSkillsAndRequirements() {
    RegisterOpener("OM18", [](const Opening& opening) { ShowRecord<TfrmOrdAssignReqs>(opening, OrderRef{opening.owner}, opening.record); });
    RegisterOpener("OM03", [](const Opening& opening) { ShowScreen<TfrmOrderSkillCode>(opening.owner, OrderRef{opening.owner}); });
}

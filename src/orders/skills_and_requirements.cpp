/*
 * Provides two screens for an order: OM18 is about one assignment requirement, and OM03 lists the
 * skills of the order. Both get their behaviour from shared base templates and supply the table,
 * columns and fields. RegisterSkillsAndRequirements has to run before either code can be opened.
 */
#include "controls/fields/memo.h"
#include "orders/order_satellite.h"
#include "orders/screens.h"
#include "screens/forms/show_record.h"
#include "screens/lists/codes_of_record.h"
#include "screens/lists/record_per_code.h"

// What an order asks of the people who work on it: requirements that they have met, and skills.

namespace {

class TfrmOrdAssignReqs : public TRecordPerCode<TBaseOrderSatellite> {
public:
    TfrmOrdAssignReqs(const OrderRef& order, const QString& requirement)
        : TRecordPerCode("OM18", {"OrderMasterAssignmentRequirements", "Assignment_Requirement", "Order_ID"}, order, requirement) {
        FFormName = "frmOrdAssignReqs";
    }

private:
    // Members are initialised in the order of their declaration, after the base class, so the
    // requirement field exists before the comment field is added.
    TQORxEditKey& pdeAssignmentRequirement = requirementField();
    TQORxMemo& pdeComment = field<TQORxMemo>("pdeComment", "Comment", "Comment");
};

// C++ wants designated initialisers in the order in which OwnedCodes declares its members, so a
// new one can't be put just anywhere.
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

struct TfrmOrderSkillCode : TCodesOfRecord<TBaseOrderSatellite> {
    explicit TfrmOrderSkillCode(const OrderRef& order) : TCodesOfRecord(skills, order) {}
};

} // namespace

void RegisterSkillsAndRequirements() {
    // The owner of the opening is the order and its record is the requirement. For the skills
    // below the owner is enough, as that screen shows the list of the whole order.
    RegisterOpener("OM18", [](const Opening& opening) { ShowRecord<TfrmOrdAssignReqs>(opening, OrderRef{opening.owner}, opening.record); });
    RegisterOpener("OM03", [](const Opening& opening) { ShowScreen<TfrmOrderSkillCode>(opening.owner, OrderRef{opening.owner}); });
}

/*
 * Makes the two code fields of an order, each with a lookup in its own code tree.
 */
#include "orders/parts/job_codes.h"

#include "controls/fields/key_edit.h"
#include "controls/form/form_fields.h"
#include "screens/dialogs/code_trees.h"

// The lookups reach their fields through this when they run, as the reference members are not yet
// bound while the fields are being made.
JobCodes::JobCodes(FormFields& form)
    : FormPart(form),
      industry(form.field<TQORxEditKey>("pdeIndustryCode", "Industry Code", "Industry_Code").keyOf("IO_IndustryCode").wide().lookup([this] {
          LookUpCode(CodeTree::Industry, industry);
      })),
      dot(form.field<TQORxEditKey>("pdeDOTCode", "DOT Code", "DOT_Code").keyOf("IO_DOTCode").wide().lookup([this] {
          LookUpCode(CodeTree::DOT, dot);
      })) {}

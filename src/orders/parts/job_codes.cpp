#include "orders/parts/job_codes.h"

#include "controls/form_fields.h"
#include "controls/key_edit.h"
#include "screens/code_trees.h"

JobCodes::JobCodes(FormFields& form)
    : FormPart(form),
      industry(form.field<TQORxEditKey>("pdeIndustryCode", "Industry Code", "Industry_Code").keyOf("IO_IndustryCode").wide().lookup([this] {
          LookUpCode(CodeTree::Industry, industry);
      })),
      dot(form.field<TQORxEditKey>("pdeDOTCode", "DOT Code", "DOT_Code").keyOf("IO_DOTCode").wide().lookup([this] {
          LookUpCode(CodeTree::DOT, dot);
      })) {}

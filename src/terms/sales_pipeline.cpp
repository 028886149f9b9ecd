#include "terms/sales_pipeline.h"

#include "controls/fields/combo.h"
#include "controls/fields/number_edit.h"
#include "controls/form/form_fields.h"
#include "database/billing_codes.h"

SalesPipeline::SalesPipeline(FormFields& form)
    : FormPart(form),
      stage_(form.field<TQORCombo>("pdcbSalesPipelineStage", "Stage", "pipeline_stage").codes("CodeOrderPipelineStage").required()),
      probability_(form.field<TQORNumEdit>("pdneSalesPipelineProbability", "Probability", "pipeline_probability")
                       .required()
                       .whole()
                       .length(3)
                       .status("Enter a percentage (0-100)")) {}

void SalesPipeline::Loaded(const QString& key) {
    isNew_ = key.isEmpty();
    if (!isNew_) return;
    if (const auto range = PipelineProbability(stage_.GetCDCode())) probability_.SetValue(range->minimum);
}

bool SalesPipeline::Refuses() {
    if (!isNew_ && !stage_.CheckChange() && !probability_.CheckChange()) return false;
    if (!InvalidPipelineProbability(probability_.GetValue(), stage_.GetCDCode())) return false;
    probability_.FocusEdit();
    return true;
}

/*
 * Keeps the probability of a sale within the range that its stage allows. Loaded remembers whether
 * the record is new and, if so, proposes the lowest probability of the stage; Refuses checks the
 * entry before it is accepted. Both read the limits from the database for the stage that is
 * selected at that moment.
 */
#include "terms/sales_pipeline.h"

#include "controls/fields/combo.h"
#include "controls/fields/number_edit.h"
#include "controls/form/form_fields.h"
#include "core/sql.h"
#include "core/text.h"
#include "database/database.h"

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
    // A stored record keeps its own probability.
    if (!isNew_) return;
    if (const ResultSet range = allowed(); !range.isEmpty()) probability_.SetValue(QORStrToInt(range.value(0, 0)));
}

ResultSet SalesPipeline::allowed() const {
    return db1.Query("SELECT probability_min, probability_max FROM CodeOrderPipelineStage WHERE Code = " + QuotedStr(stage_.GetCDCode()));
}

bool SalesPipeline::Refuses() {
    // A stored record in which neither field was changed passes without a look at the range, so it
    // isn't held up if the limits of its stage were altered since.
    if (!isNew_ && !stage_.CheckChange() && !probability_.CheckChange()) return false;
    const ResultSet range = allowed();
    const int entered = int(probability_.GetValue()), least = QORStrToInt(range.value(0, 0)), most = QORStrToInt(range.value(0, 1));
    // Both limits belong to the range: with 40 to 60, an entry of 60 passes and 61 is rejected.
    if (entered >= least && entered <= most) return false;
    probability_.Reject(QString("The probability entered (%1) is outside the\nrange of the selected sales pipeline stage.\n\n"
                                "The selected stage requires a probability between %2 and %3.")
                            .arg(entered)
                            .arg(least)
                            .arg(most));
    return true;
}

/*
 * Shows the health coverage page when the chosen event is configured as such, and fits its date
 * label, reasons and required fields to the kind. ShowFor has to hear of each new event; it
 * remembers event and kind, and Value() goes by that kind.
 */
#include "history/health_care_event.h"

#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/form/form_fields.h"
#include "core/sql.h"
#include "database/database.h"

namespace {

// Which codes they are is configured.
constexpr struct {
    const char *kind, *date;
} events[] = {{"HCA", "Coverage Begin Date"}, {"HCC", "Coverage End Date"}, {"HCD", "Decline Date"},
              {"HCE", "Notification Date"},   {"HCN", "No Offer Date"},     {"HCO", "Coverage Begin Date"}};

} // namespace

HealthCareEvent::HealthCareEvent(FormFields& form)
    : FormPart(form), page_(form.page("ACA")),
      pdehealthcaredate(form.field<TQORxDate>("pdehealthcaredate", "Health Care Date", "healthcare_date").left()),
      pdcmbhealthcarereason(
          form.field<TQORCombo>("pdcmbhealthcarereason", "Sub Event", "healthcare_reason").codes("HEALTHCARE_HCA_REASONS").left()),
      pdcmbPRTaxGroupKey(form.field<TQORCombo>("pdcmbPRTaxGroupKey", "Company / Tax Group", "healthcare_tax_group_company")
                             .codes("DYNAMICS_COMPANIES")
                             .left()) {
    form.showPage(page_, false);
}

void HealthCareEvent::ShowFor(const QString& event) {
    if (event == event_) return;
    event_ = event;
    // In LIKE the "_" stands for any one character. A key that ends in HCC gives the kind "HCC"
    // and the label "Coverage End Date"; a key that is not in the table leaves the kind empty and
    // the page hidden.
    const QString key =
        event.isEmpty()
            ? QString()
            : db1.ExecuteCommand(
                  QString("SELECT ConfigKey FROM QORSysConfig WHERE ConfigKey LIKE 'Healthcare\\Events\\HC_' AND ValueString = ") +
                  QuotedStr(event));
    QString kind;
    for (const auto& each : events)
        if (key.endsWith(QLatin1String(each.kind), Qt::CaseInsensitive)) {
            kind = QLatin1String(each.kind);
            pdehealthcaredate.SetLabel(QLatin1String(each.date));
        }
    // Two events of one kind share the page, so what has been entered stays.
    if (kind == shown_) return;
    const bool isOne = !kind.isEmpty();
    if (isOne) {
        // Taken before the list is exchanged and selected again after it, so that a loaded reason
        // survives the first showing.
        const QString loaded = pdcmbhealthcarereason.GetCDCode();
        pdcmbhealthcarereason.SetCodes(QString("HEALTHCARE_%1_REASONS").arg(kind));
        pdcmbhealthcarereason.SelectCode(loaded); // now its words are known
    }
    if (!isOne || !shown_.isEmpty()) pdcmbhealthcarereason.ClearItemIndex(); // another kind has other reasons
    if (!isOne) {
        pdehealthcaredate.Clear();
        pdcmbPRTaxGroupKey.ClearItemIndex();
    }
    shown_ = kind;
    const bool companies = isOne && db1.ExecuteCommand("SELECT dbo.have_feature_dynamics_payroll()") == "1";
    pdehealthcaredate.SetRequired(isOne);
    pdcmbhealthcarereason.SetRequired(isOne);
    // Required goes together with visible, so that a hidden field cannot demand a value.
    pdcmbPRTaxGroupKey.SetRequired(companies);
    pdcmbPRTaxGroupKey.setVisible(companies);
    form().showPage(page_, isOne);
}

NewEntry::HealthCare HealthCareEvent::Value() const {
    if (shown_.isEmpty()) return {}; // what the lists propose belongs to no other event
    return {.reason = pdcmbhealthcarereason.GetCDCode(), .date = pdehealthcaredate.GetDate(), .taxGroup = pdcmbPRTaxGroupKey.GetCDCode()};
}

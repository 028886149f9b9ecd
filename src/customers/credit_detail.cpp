/*
 * Shows one credit entry of a customer as a form over a row of CustomerCreditDetail and registers
 * it as the opener of screen CM03. The customer's ID, the caption and the search for a missing
 * owner come from the base form; the fields here bind the entry's own columns.
 */
#include "controls/dialogs/code_pickers.h"
#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/number_edit.h"
#include "controls/fields/text_edit.h"
#include "core/dates.h"
#include "customers/customer_form.h"

namespace {

class TfrmCustCreditDetail : public TBaseCustomerForm {
public:
    TfrmCustCreditDetail(const QString& customerID, const QString& detailID)
        : TBaseCustomerForm("CM03", {"CustomerCreditDetail", "Credit_Detail_ID", "Customer_ID"}, customerID, detailID) {
        FFormName = "frmCustomerCreditDetail";
    }

private:
    TQORxDate& pdmeActualDate = field<TQORxDate>("pdmeActualDate", "Date", "ActualDate").required();
    TQORCombo& pdcbInformation =
        field<TQORCombo>("pdcbInformation", "Information", "Information").codes("IO_CreditInformation").required().right();
    TQORxEdit& pdeSource =
        field<TQORxEdit>("pdeSource", "Credit Source", "Source").required().lookup([this] { LookUpCreditSource(pdeSource); });
    TQORNumEdit& pdneAmount = field<TQORNumEdit>("pdneAmount", "Amount", "Amount").money().nullable().right();
    TQORxEdit& pdeComment = field<TQORxEdit>("pdeComment", "Comment", "Comment").wide();

    void AfterLoad() override {
        TBaseCustomerForm::AfterLoad();
        // Only a new entry is dated today. A stored one keeps its own date, which would otherwise
        // be replaced at each opening.
        if (FWasNew) pdmeActualDate.SetEditText(DateText(QDate::currentDate()));
    }
};

} // namespace

void RegisterCreditDetails() { RegisterOpener("CM03", OpenSmallRecord<TfrmCustCreditDetail>); }

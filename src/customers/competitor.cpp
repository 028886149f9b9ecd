/*
 * Edits one competitor met at a customer, with the date, the kind of information, the rates and a
 * comment, and registers the screen as CM04. Loading and saving are left to the base form, which
 * gets the table and its two key columns from the constructor.
 */
#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/memo.h"
#include "controls/fields/number_edit.h"
#include "core/dates.h"
#include "customers/customer_form.h"

namespace {

class TfrmCustCompetitor : public TBaseCustomerForm {
public:
    TfrmCustCompetitor(const QString& customerID, const QString& competitorID)
        : TBaseCustomerForm("CM04", {"CustomerCompetitor", "Competitor_ID", "Customer_ID"}, customerID, competitorID) {
        FFormName = "frmCustomerCompetitor";
    }

private:
    TQORxDate& pdmeActualDate = field<TQORxDate>("pdmeActualDate", "Date", "ActualDate").required();
    TQORCombo& pdcbCompetitor = field<TQORCombo>("pdcbCompetitor", "Competitor", "Competitor").codes("IO_Competitor").required();
    TQORCombo& pdcbInformation =
        field<TQORCombo>("pdcbInformation", "Information", "Information").codes("IO_CompetitorInformation").required().right();
    TQORNumEdit& pdneBill_Rate = field<TQORNumEdit>("pdneBill_Rate", "Bill Rate", "Bill_Rate").money().nullable();
    TQORNumEdit& pdnePay_Rate = field<TQORNumEdit>("pdnePay_Rate", "Pay Rate", "Pay_Rate").money().nullable().right();
    TQORxMemo& pdmComment = field<TQORxMemo>("pdmComment", "Comment", "Comment").wide();

    void AfterLoad() override {
        TBaseCustomerForm::AfterLoad();
        // Today is only a suggestion for a new record; a stored one keeps the date it was saved
        // with. It comes after the base class has finished loading.
        if (FWasNew) pdmeActualDate.SetEditText(DateText(QDate::currentDate()));
    }
};

} // namespace

void RegisterCompetitors() { RegisterOpener("CM04", OpenSmallRecord<TfrmCustCompetitor>); }

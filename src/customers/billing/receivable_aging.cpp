#include "core/sql.h"
#include "customers/answer_form.h"
#include "screens/openers.h"

namespace {

// How long a customer's invoices have been open, or those of one billing profile.
class TfrmReceivableSummary : public TAnswerForm {
public:
    TfrmReceivableSummary(const QString& customerID, const QString& billingProfile)
        : TAnswerForm("AR01"), customerID_(customerID), billingProfile_(billingProfile) {}

private:
    const QString customerID_, billingProfile_; // no profile: all of them

    void FormShow() override {
        setWindowTitle(FCaptionHeader + " - " + CustomerName(TQORContext::Customer, customerID_));
        const bool all = billingProfile_.isEmpty();
        Ask(QString("EXECUTE QORCUS_RMSummaryQuick %1, '%2'").arg(QuotedStr(all ? customerID_ : billingProfile_), all ? "CM" : "BP"));
    }
};

} // namespace

void RegisterReceivableAging() {
    RegisterOpener("AR01", [](const Opening& opening) { TfrmReceivableSummary(opening.owner, opening.record).ShowModal(); });
}

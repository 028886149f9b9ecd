#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/key_edit.h"
#include "controls/fields/memo.h"
#include "controls/fields/number_edit.h"
#include "controls/fields/phone_edit.h"
#include "core/messages.h"
#include "core/sql.h"
#include "orders/order_satellite.h"
#include "orders/screens.h"
#include "screens/lists/record_picks.h"
#include "screens/openers.h"
#include "screens/records/record_context.h"

#include <QGroupBox>

namespace {

// How a customer hires for one career order, and on which terms: begins with those of his division.
class TfrmOCSupplement : public TBaseOrderSatellite {
public:
    explicit TfrmOCSupplement(const OrderRef& order)
        : TBaseOrderSatellite("OM07", {"OrderCareerSupplement", "Order_ID"}, order, order.id, RecordSummary::OrderCareerSupplement),
          division_(RelatedKey(TQORContext::Order, order.id, TQORContext::Division)) {
        FFormName = "frmOrderCareerSupplement";
    }

private:
    struct Interview {
        TQORxEdit& name;
        TQORxPhone& phone;
        TQORxEdit& extension;
    };

    QGroupBox& feeGroup = group("Fee Scheduling Information");
    TQORCombo& pdcbFee = field<TQORCombo>("pdcbFee", "Fee Schedule", "Fee_Schedule").codes("CodeCareerFeeSchedule").required();
    TQORCombo& pdcbGuarantee = field<TQORCombo>("pdcbGuarantee", "Guarantee", "Guarantee").codes("CodeCareerGuarantee").required();
    TQORxDate& pdmeSentDate = field<TQORxDate>("pdmeSentDate", "Signed Fee Schedule Sent", "Fee_Schedule_Sent");
    TQORxDate& pdmeFeeDate = field<TQORxDate>("pdmeFeeDate", "Signed Fee Schedule Received", "Fee_Schedule_Signed");

    QGroupBox& processGroup = group("Hiring Process");
    TQORxEditKey& pdeResumes = field<TQORxEditKey>("pdeResumes", "Resumes To", "ResumeTo_Contact_ID")
                                   .keyOf("CONTACTMASTER-NAMEPHONE")
                                   .required()
                                   .wide()
                                   .lookup([this] { LookUpContactNamePerCustomer(pdeResumes, division_); })
                                   .jump([this] { OpenScreen({.screen = "CT03", .record = pdeResumes.GetEditText()}); });
    Interview first = interview(1, "1st Interview");
    Interview second = interview(2, "2nd Interview");
    Interview third = interview(3, "3rd Interview");
    TQORCombo& pdcbReferences =
        field<TQORCombo>("pdcbReferences", "References", "ReferenceCheckBy").codes("CodeCareerExtendOffer").required();
    TQORCombo& pdcbExtend = field<TQORCombo>("pdcbExtend", "Extend Offer", "Extend_Offer").codes("CodeCareerExtendOffer").required();
    TQORxMemo& pdmemoAdditional = note("pdmemoAdditional", "Additional Comments", "Hire_Process_Comment");

    QGroupBox& recruitingGroup = group("Recruiting Information");
    TQORxMemo& pdmemoPreferred = note("pdmemoPreferred", "Companies Preferred To Recruit From", "Companies_recruit_From");
    TQORxMemo& pdmemoShouldnot = note("pdmemoShouldnot", "Companies Not To Recruit From", "Companies_Not_Recruit_From");
    TQORxEdit& pdeOther = field<TQORxEdit>("pdeOther", "Other Recruiters", "Other_Recruiters_Used");

    QGroupBox& pathGroup = group("Company Career Path");
    TQORxEdit& pdeFirstReview = field<TQORxEdit>("pdeFirstReview", "Typical First Review", "Typical_First_Review");
    TQORNumEdit& pdnumPercent = field<TQORNumEdit>("pdnumPercent", "Typical Percent Increases", "Typical_Percent_Increase").decimals(2);
    TQORxMemo& pdmemoAdvancements = note("pdmemoAdvancements", "Advancement Comments", "Advancement_Comments");
    const QString division_;

    TQORxMemo& note(const char* name, const char* caption, const char* column) {
        return field<TQORxMemo>(name, caption, column).lines(2).wide();
    }

    Interview interview(int number, const char* caption) {
        const std::string digit = std::to_string(number), column = "Interview" + digit + "_Contact_";
        Interview made{field<TQORxEdit>(("pdeInterview" + digit).c_str(), caption, (column + "Name").c_str()).left(),
                       field<TQORxPhone>(("pdmePhone" + digit).c_str(), "Phone / Ext", (column + "Phone").c_str()).right(),
                       field<TQORxEdit>(("pdeExt" + digit).c_str(), "", (column + "Extension").c_str()).beside()};
        made.extension.A_QORErrorLabel = QString(caption) + " Extension";
        made.name.SetLookup([this, made] {
            const auto picked = LookUpContactNamePerCustomer(made.name, division_);
            if (!picked) return;
            made.phone.SetEditText(picked->further["Phone"]);
            made.extension.SetEditText(picked->further["Extension"]);
        });
        made.name.SetJump([this, made] { openContact(made.name); });
        return made;
    }

    void openContact(TQORxEdit& name) const {
        const QString contact = db1.ExecuteCommand(
            QString("EXECUTE FetchContactFromName %1, %2, 'CUSTOMER'")
                .arg(QuotedStr(name.GetEditText()), QuotedStr(RelatedKey(TQORContext::Division, division_, TQORContext::Customer))));
        if (!contact.isEmpty()) {
            OpenScreen({.screen = "CT03", .record = contact});
            return;
        }
        name.Reject("Cannot jump to contact \"" + name.GetEditText() + "\" because this name was not found in the database.");
    }

    void LoadNew() override { GetFields("SELECT * FROM DivisionCareerMaster WHERE DIVISION_ID = " + QuotedStr(division_)); }

    bool DeleteRecord() override {
        TBaseOrderSatellite::DeleteRecord();
        inform("Delete successful");
        return true;
    }
};

} // namespace

void RegisterCareerSupplement() {
    RegisterOpener("OM07", [](const Opening& opening) { ShowScreen<TfrmOCSupplement>(opening.owner, OrderRef{opening.owner}); });
}

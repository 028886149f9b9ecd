/*
 * Shows the one career record of a division as a form over DivisionCareerMaster and registers it
 * under DV07. The three interviewer rows are built by one helper from a running number. A lookup
 * fills a row's phone and extension from the picked contact, while a jump goes the other way and
 * has the database find the contact by the name in the box. Both work from the owner key, which
 * here is the same as the record's key.
 */
#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/key_edit.h"
#include "controls/fields/memo.h"
#include "controls/fields/number_edit.h"
#include "controls/fields/phone_edit.h"
#include "core/sql.h"
#include "customers/division_form.h"
#include "screens/lists/record_picks.h"

#include <QGroupBox>

namespace {

// On what terms a division hires people for good, and how it goes about it. A division has one, under its own key.
class TfrmDivisionCareerMaster : public TBaseDivisionForm {
public:
    explicit TfrmDivisionCareerMaster(const QString& divisionID)
        : TBaseDivisionForm("DV07", {"DivisionCareerMaster", "Division_ID"}, divisionID, divisionID) {
        FFormName = "frmDivisionCareerMaster";
    }

private:
    QGroupBox& feeGroup = group("Fee Scheduling Information");
    TQORCombo& pdcbFee_Schedule =
        field<TQORCombo>("pdcbFee_Schedule", "Fee Schedule", "Fee_Schedule").codes("CodeCareerFeeSchedule").required();
    TQORCombo& pdcbGuarantee = field<TQORCombo>("pdcbGuarantee", "Guarantee", "Guarantee").codes("CodeCareerGuarantee").required().right();
    TQORxDate& pdmeFee_Schedule_Sent = field<TQORxDate>("pdmeFee_Schedule_Sent", "Schedule Sent", "Fee_Schedule_Sent").left();
    TQORxDate& pdmeFee_Schedule_Signed =
        field<TQORxDate>("pdmeFee_Schedule_Signed", "Signed Fee Schedule Received", "Fee_Schedule_Signed").right();

    QGroupBox& pathGroup = group("Company Career Path");
    TQORNumEdit& pdneTypical_Percent_Increase =
        field<TQORNumEdit>("pdneTypical_Percent_Increase", "Typical Percent Increase", "Typical_Percent_Increase").decimals(2).left();
    TQORxEdit& pdeTypical_First_Review =
        field<TQORxEdit>("pdeTypical_First_Review", "Typical First Review", "Typical_First_Review").right();
    TQORxMemo& pdmAdvancement_Comments = note("pdmAdvancement_Comments", "Advancement Comments", "Advancement_Comments");

    QGroupBox& recruitingGroup = group("Recruiting Information");
    TQORxEdit& pdeOther_Recruiters_Used =
        field<TQORxEdit>("pdeOther_Recruiters_Used", "Other Recruiters Used", "Other_Recruiters_Used").wide();
    TQORxMemo& pdmCompanies_Not_Recruit_From =
        note("pdmCompanies_Not_Recruit_From", "Companies Shouldn't Recruit From", "Companies_Not_Recruit_From");
    TQORxMemo& pdmCompanies_Recruit_From =
        note("pdmCompanies_Recruit_From", "Companies Preferred To Recruit From", "Companies_Recruit_From");

    QGroupBox& interviewGroup = group("Hiring Process", {"Contact", "Phone", "Ext"});
    struct Interview {
        TQORxEdit& name;
        TQORxPhone& phone;
        TQORxEdit& extension;
    };
    // The callbacks made for these rows reach back into this array by index, so they may run only
    // once all three rows are built.
    Interview interviews[3] = {interview(0, "1st Interview"), interview(1, "2nd Interview"), interview(2, "3rd Interview")};

    QGroupBox& offerGroup = group("");
    // This field and the next take their codes from the same list, so a change to
    // CodeCareerExtendOffer shows in both.
    TQORCombo& pdcbReferenceCheckBy =
        field<TQORCombo>("pdcbReferenceCheckBy", "References", "ReferenceCheckBy").codes("CodeCareerExtendOffer").required();
    TQORCombo& pdcbExtend_Offer =
        field<TQORCombo>("pdcbExtend_Offer", "Extend Offer", "Extend_Offer").codes("CodeCareerExtendOffer").required().right();
    TQORxEditKey& pdeResumeTo_Contact_ID =
        field<TQORxEditKey>("pdeResumeTo_Contact_ID", "Resumes To", "ResumeTo_Contact_ID")
            .keyOf("CONTACTMASTER-NAMEPHONE")
            .required()
            .wide()
            .lookup([this] { LookUpContactNamePerCustomer(pdeResumeTo_Contact_ID, ownerKey()); })
            .jump([this] { OpenScreen({.screen = "CT03", .record = pdeResumeTo_Contact_ID.GetEditText()}); });
    TQORxMemo& pdmHire_Process_Comment = note("pdmHire_Process_Comment", "Additional Comments", "Hire_Process_Comment");

    TQORxMemo& note(const char* name, const char* caption, const char* column) {
        return field<TQORxMemo>(name, caption, column).lines(2).wide();
    }

    // Columns count from 1 and the array from 0: index 0 gives the column Interview1_Contact_Name
    // and the field pdeInterview1_Contact_Name.
    Interview interview(int index, const char* caption) {
        const QByteArray column = "Interview" + QByteArray::number(index + 1) + "_Contact_";
        const QByteArray name = column + "Name", phone = column + "Phone", extension = column + "Extension";
        // The callbacks capture the index and not the row, because the row they belong to does not
        // exist yet while its fields are being made.
        return {field<TQORxEdit>(("pde" + name).constData(), caption, name.constData())
                    .lookup([this, index] { lookUpInterviewer(interviews[index]); })
                    .jump([this, index] { openInterviewer(interviews[index].name); }),
                field<TQORxPhone>(("pdme" + phone).constData(), "", phone.constData()).beside(),
                field<TQORxEdit>(("pde" + extension).constData(), "", extension.constData()).beside()};
    }

    void lookUpInterviewer(const Interview& row) {
        // Without a pick, phone and extension stay as they are; with one, both are overwritten,
        // whatever was typed there. The focus goes back to the name either way.
        if (const auto contact = LookUpContactNamePerCustomer(row.name, ownerKey())) {
            row.phone.SetEditText(contact->further.value("Phone"));
            row.extension.SetEditText(contact->further.value("Extension"));
        }
        row.name.FocusEdit();
    }

    // Only the name is kept, so the customer's contacts are asked who that is.
    void openInterviewer(TQORxEdit& box) {
        const QString name = box.GetEditText();
        // The procedure searches among a customer's contacts, so the division's key is first
        // turned into that of its customer. Both values are filled in by a single arg call, so a
        // name that happens to contain %2 is not taken for a placeholder.
        const QString contact =
            db1.ExecuteCommand(QString("EXECUTE FetchContactFromName %1, %2, 'CUSTOMER'")
                                   .arg(QuotedStr(name), QuotedStr(RelatedKey(TQORContext::Division, ownerKey(), TQORContext::Customer))));
        if (!contact.isEmpty()) {
            OpenScreen({.screen = "CT03", .record = contact});
            return;
        }
        // No key came back, so there is nothing to open; the message repeats the name as it was
        // read before the query.
        box.Reject(QString("Cannot jump to contact \"%1\" because this name was not found in the database.").arg(name));
    }
};

} // namespace

void RegisterDivisionCareer() {
    RegisterOpener("DV07", [](const Opening& opening) {
        // The division may arrive as the owner or as the record, since both keys are the same
        // here. The owner wins if both are given, and with neither nothing opens.
        const QString& division = opening.owner.isEmpty() ? opening.record : opening.owner;
        if (!division.isEmpty()) ShowScreen<TfrmDivisionCareerMaster>(division, division);
    });
}

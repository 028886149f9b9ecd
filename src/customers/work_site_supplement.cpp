/*
 * Edits a worksite supplement of a customer on the screen WS01. The record has its own key and
 * keeps the customer in an ordinary column, so one customer can have several. A new one takes the
 * customer from the opening, while for an existing one the customer is asked from the table first.
 * Deletion goes through TSmallRecord, with the errors of the database turned into a message here.
 */
#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/key_edit.h"
#include "controls/fields/memo.h"
#include "core/messages.h"
#include "core/sql.h"
#include "customers/small_record.h"
#include "screens/forms/show_record.h"
#include "screens/lists/record_picks.h"
#include "screens/records/record_context.h"

#include <QGroupBox>

namespace {

// What a job at a customer's asks of the body, and who provides the safety equipment. Orders refer to it.
class TfrmWSSupplement : public TSmallRecord {
public:
    // Mind the order: this constructor takes the customer first, as ShowRecord passes it below,
    // while the base takes the record's key first and the owner last.
    TfrmWSSupplement(const QString& customerID, const QString& supplementID)
        : TSmallRecord("WS01", {"WorksiteSupplement", "Supplement_ID"}, supplementID, customerID) {
        FScreenContext = "CM";
        FFormName = "frmWorksiteSupplement";
    }

private:
    bool IsOnlyOne() const override { return false; }

    // Saved and open to change, unlike the division on the work site screen. The customer in this
    // field can therefore differ from the owner the form was opened with, and the jump reads the
    // field each time.
    TQORxEditKey& pdeCustomerID = field<TQORxEditKey>("pdeCustomerID", "Customer ID", "Customer_ID")
                                      .keyOf("CustomerMaster")
                                      .required()
                                      .wide()
                                      .lookup([this] { LookUpCustomer(pdeCustomerID); })
                                      .jump([this] { OpenScreen({.screen = "CM02", .record = pdeCustomerID.GetEditText()}); });
    TQORxEdit& pdeDescription = field<TQORxEdit>("pdeDescription", "Description", "Description").required();
    TQORxDate& pdmeDate = field<TQORxDate>("pdmeDate", "Date", "ActualDate").required().right();
    TQORxMemo& pdmemoJobDescription =
        field<TQORxMemo>("pdmemoJobDescription", "Job Description", "Job_Description").required().lines(3).wide();
    TQORxMemo& pdmemoEquipment = note("pdmemoEquipment", "Equipment Used", "Equipment_Used");
    TQORxMemo& pdmemoEssential = note("pdmemoEssential", "Essential Functions", "Essential_Functions");

    QGroupBox& taskGroup = group("Task Profile");
    TQORCombo& pdcbWeight = choice("pdcbWeight", "Lifting Weight", "Lifting_Weight", "IO_Weight");
    TQORCombo& pdcbPushing = choice("pdcbPushing", "Pushing/Pulling", "Pushing_Pulling", "IO_TaskFrequency");
    TQORCombo& pdcbSimpleGrasp = choice("pdcbSimpleGrasp", "Simple Grasp", "Simple_Grasp", "IO_TaskFrequency");
    TQORCombo& pdcbFirmGrasp = choice("pdcbFirmGrasp", "Firm Grasp", "Firm_Grasp", "IO_TaskFrequency");
    TQORCombo& pdcbStanding = choice("pdcbStanding", "Standing", "Standing", "IO_TaskFrequency");
    TQORCombo& pdcbSitting = choice("pdcbSitting", "Sitting", "Sitting", "IO_TaskFrequency");
    TQORCombo& pdcbBending = choice("pdcbBending", "Bending", "Bending", "IO_TaskFrequency");
    TQORCombo& pdcbReaching = choice("pdcbReaching", "Reaching", "Reaching", "IO_TaskFrequency");

    QGroupBox& safetyGroup = group("Safety");
    TQORCombo& pdcbHead = choice("pdcbHead", "Head Protection", "Head_Protection", "IO_EquipmentProvider");
    TQORCombo& pdcbEyeFace = choice("pdcbEyeFace", "Eye Face Protection", "Eye_Face_Protection", "IO_EquipmentProvider");
    TQORCombo& pdcbHearing = choice("pdcbHearing", "Hearing Protection", "Hearing_Protection", "IO_EquipmentProvider");
    TQORCombo& pdcbShoes = choice("pdcbShoes", "Safety Shoes", "Safety_Shoes", "IO_EquipmentProvider");
    TQORCombo& pdcbGloves = choice("pdcbGloves", "Work Gloves", "Work_Gloves", "IO_EquipmentProvider");
    TQORCombo& pdcbRespirator = choice("pdcbRespirator", "Respirator", "Respirator", "IO_EquipmentProvider");
    TQORxMemo& pdmemoSafetyComments = note("pdmemoSafetyComments", "Safety Comments", "Safety_Comment");

    // Leaves the field optional, as required() isn't called. Like note(), it runs while members
    // are being initialised and so uses nothing but the base form.
    TQORCombo& choice(const char* name, const char* caption, const char* column, const char* codes) {
        return field<TQORCombo>(name, caption, column).codes(codes);
    }
    TQORxMemo& note(const char* name, const char* caption, const char* column) {
        return field<TQORxMemo>(name, caption, column).lines(2).wide();
    }

    void AfterLoad() override;
    // Names TBaseForm to pass over the question that TSmallRecord would ask.
    bool ConfirmDelete() override { return TBaseForm::ConfirmDelete(); } // orders may refer to it
    bool DeleteRecord() override;
};

void TfrmWSSupplement::AfterLoad() {
    // Has to come before the title, which reads the customer from this field. A stored record
    // already has its customer, which must not be overwritten.
    if (FWasNew) pdeCustomerID.SetEditText(ownerKey());
    setWindowTitle(FCaptionHeader + " - " + CustomerName(TQORContext::Customer, pdeCustomerID.GetEditText()));
}

bool TfrmWSSupplement::DeleteRecord() {
    try {
        // Lives only inside the try block. It is gone before the catch block starts, so the
        // message there is shown without it.
        const QuietErrors quiet;
        // Tells of success itself, but only after the base call has returned. An ESQLError skips
        // that message and lands below.
        return TSmallRecord::DeleteRecord();
    } catch (const ESQLError& error) {
        // If the server still answers, the deletion itself was refused, and orders that use the
        // supplement are the likely reason. Otherwise the text of the error is shown, as it says
        // more about a lost connection.
        showError(db1.Answers() ? "Unable to delete this Worksite Supplement.\r\nIt is most likely being used in existing orders."
                                : error.text);
        return false;
    }
}

} // namespace

void RegisterWorkSiteSupplement() {
    RegisterOpener("WS01", [](const Opening& opening) {
        QString customer = opening.owner;
        // The stored customer replaces the owner of the opening whenever a record is given.
        // Without a record the owner stands, as it is the customer the new supplement is for.
        if (!opening.record.isEmpty()) // an order knows only the supplement
            customer = db1.ExecuteCommand(QString("SELECT Customer_ID FROM WorksiteSupplement WHERE Supplement_ID = ") +
                                          QuotedStr(opening.record));
        // OpenSmallRecord would pass on opening.owner as it stands, so the customer found above is
        // handed over here directly.
        ShowRecord<TfrmWSSupplement>(opening, customer, opening.record);
    });
}

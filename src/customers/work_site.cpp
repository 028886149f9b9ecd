/*
 * Edits the work site of a division on the screen WS02, spread over three pages. The division's ID
 * is the key of the record, so no separate ID is needed to open it. Fields are bound to their
 * columns as they are declared, and AfterLoad then fills what doesn't come from the WorkSite row:
 * the division shown at the top, the title and, for a new record, the inspecting user.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/key_edit.h"
#include "controls/fields/memo.h"
#include "core/sql.h"
#include "screens/forms/record_form.h"
#include "screens/lists/record_picks.h"
#include "screens/openers.h"
#include "screens/records/named_fields.h"
#include "screens/records/record_summary.h"
#include "screens/session/user.h"

#include <QGroupBox>

namespace {

// What an inspection of a division's work site has found. A division has one, under its own key.
class TfrmWSMaster : public TBaseForm {
public:
    // The ID goes in twice, as the record's own key and in the place where TfrmWSSupplement passes
    // its customer, the owner. Here the two are the same.
    explicit TfrmWSMaster(const QString& divisionID) : TBaseForm("WS02", {"WorkSite", "Division_ID"}, divisionID, divisionID) {
        FScreenContext = "DV";
        FFormName = "frmWorksite";
    }

private:
    RecordSummary& divMemo = widget("divMemo", new RecordSummary(RecordSummary::DivisionAddress));

    QWidget& tsInspection = page("Inspection");
    QGroupBox& inspectionGroup = group("Inspection");
    // Has no column of its own and isn't saved: the division is the key of the record and must not
    // be changed here. AfterLoad has to fill it, and the jump opens the division's master.
    TQORxEditKey& pdeDivisionID =
        field<TQORxEditKey>("pdeDivisionID", "Division ID").keyOf("DivisionMaster").readOnly().notSaved().jump([this] {
            OpenScreen({.screen = "DV02", .record = PrimaryID()});
        });
    TQORCombo& pdcbUser = field<TQORCombo>("pdcbUser", "Inspection User", "Inspection_User").codes("CFG_UserProfile").required();
    TQORxDate& pdmeDate = field<TQORxDate>("pdmeDate", "Inspection Date", "Inspection_Date").required();
    // The function names pdeContact while that reference is still being initialised. This works
    // because it reaches it through this, and only when the lookup runs, by which time the form is
    // complete.
    TQORxEdit& pdeContact = field<TQORxEdit>("pdeContact", "Contact Name", "Contact_Name").required().lookup([this] {
        LookUpContactNamePerCustomer(pdeContact, PrimaryID());
    });
    TQORCombo& pdcbSmoking = field<TQORCombo>("pdcbSmoking", "Smoking Policy", "Smoking_Policy").codes("IO_SmokingPolicy").required();
    TQORCombo& pdcbLevel = field<TQORCombo>("pdcbLevel", "Activity Level", "Activity_Level").codes("IO_ActivityLevel").required();
    TQORCheckbox& pdckBusLine = field<TQORCheckbox>("pdckBusLine", "Near Bus Line", "Bus_Route");

    QGroupBox& scheduleGroup = group("Shift / Break Schedule");
    // Each shift has its break to the right, saved in a column of its own. Both are plain text
    // fields, not times.
    TQORxEdit& pdeS1 = field<TQORxEdit>("pdeS1", "Shift 1", "Hours_Shift_1");
    TQORxEdit& pdeB1 = field<TQORxEdit>("pdeB1", "Break 1", "Lunch_Break_Shift_1").right();
    TQORxEdit& pdeS2 = field<TQORxEdit>("pdeS2", "Shift 2", "Hours_Shift_2");
    TQORxEdit& pdeB2 = field<TQORxEdit>("pdeB2", "Break 2", "Lunch_Break_Shift_2").right();
    TQORxEdit& pdeS3 = field<TQORxEdit>("pdeS3", "Shift 3", "Hours_Shift_3");
    TQORxEdit& pdeB3 = field<TQORxEdit>("pdeB3", "Break 3", "Lunch_Break_Shift_3").right();
    TQORxEdit& pdeOrientation = field<TQORxEdit>("pdeOrientation", "Orientation Time", "Orientation_Time");

    QGroupBox& breakGroup = group("Eating / Break Facilities");
    TQORCheckbox& pdckCafeteria = field<TQORCheckbox>("pdckCafeteria", "Cafeteria", "Cafeteria");
    TQORCheckbox& pdckRefrigerator = field<TQORCheckbox>("pdckRefrigerator", "Refrigerator", "Refrigerator");
    TQORCheckbox& pdckVending = field<TQORCheckbox>("pdckVending", "Vending Machine", "Vending_Machines");
    TQORCheckbox& pdckMicrowave = field<TQORCheckbox>("pdckMicrowave", "Microwave", "Microwave");
    TQORCheckbox& pdckLeave = field<TQORCheckbox>("pdckLeave", "Allowed to Leave Premises", "Can_Leave_Premises");

    QGroupBox& customGroup = group("Custom");
    TQORxEdit& pdeUD1 = field<TQORxEdit>("pdeUD1", "UD 1", "User_Defined_1");
    TQORxEdit& pdeUD2 = field<TQORxEdit>("pdeUD2", "UD 2", "User_Defined_2");
    TQORxEdit& pdeUD3 = field<TQORxEdit>("pdeUD3", "UD 3", "User_Defined_3");

    QWidget& tsProcedures = page("Directions and Procedures");
    // memo() is defined further down, which is allowed because member initialisers see the whole
    // class.
    TQORxMemo& pdmemoTravel = memo("pdmemoTravel", "Travel Directions", "Travel_Directions");
    TQORxMemo& pdmemoXStreet = memo("pdmemoXStreet", "Cross Street", "Cross_Streets");
    TQORxMemo& pdmemoReporting = memo("pdmemoReporting", "Reporting Procedures", "Reporting_Procedure");
    TQORxMemo& pdmemoTelephone = memo("pdmemoTelephone", "Telephone Greeting", "Telephone_Greeting");
    TQORxMemo& pdmemoDressCode = memo("pdmemoDressCode", "Dress Code", "Dress_Code");
    TQORxMemo& pdmemoContacting = memo("pdmemoContacting", "Procedure For Contacting", "Procedure_For_Contacting");
    TQORxMemo& pdmemoJudging = memo("pdmemoJudging", "Judging Quality", "Judging_Quality");
    TQORxMemo& pdmemoFirstAid = memo("pdmemoFirstAid", "Location of First Aid Station", "Location_First_Aid");
    TQORxMemo& pdmemoHAZCOM = memo("pdmemoHAZCOM", "Location of HAZCOM", "Location_HAZCOM");
    TQORxMemo& pdmemoSelection = memo("pdmemoSelection", "Selection Comment", "Selection_Comment");
    TQORxMemo& pdmemoOther = memo("pdmemoOther", "Other Comment", "Other_Comment");

    QWidget& tsDisabilities = page("Americans with Disabilities Act");
    TQORCheckbox& pdckRestroom = field<TQORCheckbox>("pdckRestroom", "Restrooms Accessible", "Disabled_Restroom").wide();
    TQORxMemo& pdmemoDisabled = memo("pdmemoDisabled", "Accessibility for Disabled", "Disabled_Accessibility");
    TQORxMemo& pdmemoAccomodations = memo("pdmemoAccomodations", "Physical Accomm.", "Disabled_Accomodation");
    TQORxMemo& pdmemoADA = memo("pdmemoADA", "Other ADA Comments", "ADA_Comment");

    // Called while the members are still being initialised, so it may use the base form, which is
    // complete by then, but no field declared after the one being made.
    TQORxMemo& memo(const char* name, const char* caption, const char* column) { return field<TQORxMemo>(name, caption, column).lines(3); }

    void FormCreate() override;
    void AfterLoad() override;
};

void TfrmWSMaster::FormCreate() {
    pdeDivisionID.SetShowDescription(false); // it stands above
    NameFields({{pdeUD1, "WorkSite_UD_1"}, {pdeUD2, "WorkSite_UD_2"}, {pdeUD3, "WorkSite_UD_3"}});
}

void TfrmWSMaster::AfterLoad() {
    // Only a new record gets the user filled in. On a stored one this would replace the person who
    // made the inspection.
    if (FWasNew) User.SelectUser(pdcbUser);
    // The field was declared without a column, so the WorkSite row has nothing for it and it is
    // loaded by hand from the key.
    pdeDivisionID.Load(PrimaryID());
    divMemo.Show(PrimaryID());
    // The name in the title comes from the server at each loading. For the division D100 the
    // command reads EXECUTE ep_get_division 'CUSTDIVNAME', 'D100'.
    setWindowTitle(FCaptionHeader + " - " +
                   db1.ExecuteCommand(QString("EXECUTE ep_get_division 'CUSTDIVNAME', ") + QuotedStr(PrimaryID())));
}

} // namespace

void RegisterWorkSite() {
    RegisterOpener("WS02", [](const Opening& opening) {
        // The division may arrive as owner or as record, and the owner wins if both are given.
        // Owner D1 with no record gives D1, and record D7 with no owner gives D7.
        const QString& division = opening.owner.isEmpty() ? opening.record : opening.owner;
        // With neither given there is no key to load or save under, so nothing is opened.
        if (!division.isEmpty()) ShowScreen<TfrmWSMaster>(division, division);
    });
}

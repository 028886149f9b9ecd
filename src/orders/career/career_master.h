/*
 * Declares the form of a career order, whose controls are created by the initialisers of its
 * members. Members are constructed in the order they are declared, so pages, groups and fields
 * come into being from top to bottom, and a part that is handed another one by reference has to
 * stand below it. What is declared or known only later is passed as a lambda and read when needed.
 * Fields belong to OrderMaster unless table("OrderCareer") says otherwise, and SaveRecord() writes
 * the two tables one after the other.
 */
#pragma once

#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/date_time.h"
#include "controls/fields/key_edit.h"
#include "controls/fields/link_edit.h"
#include "controls/fields/memo.h"
#include "controls/fields/number_edit.h"
#include "controls/fields/phone_edit.h"
#include "database/configuration.h"
#include "orders/assignments/applied_list.h"
#include "orders/career/conversion.h"
#include "orders/career/kept_columns.h"
#include "orders/career/placement.h"
#include "orders/career/placement_fee.h"
#include "orders/career/placement_invoice.h"
#include "orders/parts/chosen_people.h"
#include "orders/parts/contact_box.h"
#include "orders/parts/internal_web.h"
#include "orders/parts/job_codes.h"
#include "orders/parts/library_job.h"
#include "orders/parts/order_billing.h"
#include "orders/parts/order_deletion.h"
#include "orders/parts/order_division.h"
#include "orders/posting/job_posting.h"
#include "screens/forms/record_form.h"
#include "screens/lists/record_picks.h"
#include "screens/openers.h"
#include "screens/records/approval.h"
#include "screens/records/receivable_line.h"
#include "screens/records/record_summary.h"
#include "terms/commission_split.h"
#include "terms/placement_kinds.h"
#include "terms/sales_pipeline.h"

#include <QPushButton>

class QGroupBox;

// An order of a customer's division for a permanent position. Its record lies in two tables: OrderMaster has what all
// orders have.
class TfrmOrderCareerMaster : public TBaseForm {
public:
    // Each part may stay empty: a plain new order brings at most a division, a request brings
    // people too, and a conversion only the work.
    struct Beginning { // of a new one
        QString division;
        SeedMatch people{};
        WorkToConvert work{};
    };
    // people and conversion stand first in this list, yet they are constructed where they are
    // declared, below the controls. The table named here is the one that fields without a table()
    // of their own are saved to: Position_Title goes to OrderMaster, OpenedSince to OrderCareer.
    TfrmOrderCareerMaster(const QString& orderID, const Beginning& beginning)
        : TBaseForm("OM08", {"OrderMaster", "Order_ID"}, orderID), people(*this, beginning.people), conversion(*this, beginning.work),
          divisionID_(beginning.division) {
        FFormName = "frmOrderCareer";
    }

    static TfrmOrderCareerMaster* Show(const QString& orderID);
    bool BecomeCopy(const LibraryJob& job); // of itself, not stored yet; false: the user keeps to what he typed
    bool StoreCopy();

    void Alert() { // once the order can be seen
        if (owner.ShowAlert()) BringForward();
    }

private:
    // Stands above owner, which gets a reference to it. AfterSave() also takes the first two lines
    // of its text for the list of recent orders.
    RecordSummary& memoDivision = widget("memoDivision", new RecordSummary(RecordSummary::DivisionAddress));

    QWidget& tsMain = page("Main");
    QGroupBox& divisionGroup = group("Division");
    // Both contacts are given owner.id, so this has to be constructed before them. Its OnChanged,
    // set in FormCreate(), carries a new division to the rest of the form.
    OrderDivision owner{*this, memoDivision};
    ContactBox caller{*this, "Caller ID", "TakenContactKey", owner.id};
    TQORxFax& pdeFacsimile = field<TQORxFax>("pdeFacsimile", "Facsimile", "TakenContactFacsimile").table("OrderCareer").left();
    TQORLinkEdit& pdleEmail = field<TQORLinkEdit>("pdleEmail", "Email Address", "TakenContactEmail").table("OrderCareer").mail().right();
    ContactBox supervisor{*this, "Supervisor Name", "SupervisorContactKey", owner.id, &caller};
    // Follows the billing profile: filled after loading and again whenever billing reports another
    // one.
    ReceivableLine& receivables = widget("receivables", new ReceivableLine);

    QGroupBox& jobGroup = group("Position");
    TQORxEdit& pdePositionTitle = field<TQORxEdit>("pdePositionTitle", "Position Title", "Position_Title").required().wide();
    TQORCombo& pdcbOrderReason = field<TQORCombo>("pdcbOrderReason", "Order Reason", "Order_Reason").codes("IO_OrderReason").required();
    TQORxMemo& pdmemoDescription = field<TQORxMemo>("pdmemoDescription", "Position Description", "Job_Description").lines(5).wide();
    // The lambda names pdmeStart, which is not bound yet, and kept, which is declared far below.
    // That works because it runs only when the user leaves the field.
    TQORxDate& pdmeStart = field<TQORxDate>("pdmeStart", "Anticipated Start Date", "Start_DateTime").required().left().onLeave([this] {
        kept.BeginsOn(pdmeStart.GetDate());
    });
    TQORxDate& pdmeOpenedSince = field<TQORxDate>("pdmeOpenedSince", "Opened Since", "OpenedSince").table("OrderCareer").required().right();
    QGroupBox& salaryGroup = group("Compensation");
    // Stands above fee, which holds on to it; its OnChanged makes the fee show itself again.
    SalaryOffer salary{*this};
    QGroupBox& codesGroup = group("Codes");
    JobCodes codes{*this};
    QGroupBox& remarksGroup = group("Comments on Contacts");
    TQORxEdit& pdeTakenComment = field<TQORxEdit>("pdeTakenComment", "Caller Comment", "TakenComment").wide();
    TQORxEdit& pdeSupervisorComment = field<TQORxEdit>("pdeSupervisorComment", "Supervisor Comment", "SupervisorComment").wide();

    QWidget& tsAdditional = page("Additional");
    QGroupBox& wantedGroup = group("Candidate");
    TQORxMemo& pdmemoRequired = note("pdmemoRequired", "Required Specifications", "RequiredSpecifications", 6);
    TQORxMemo& pdmemoOther = note("pdmemoOther", "Other Specifications", "OtherSpecifications");
    TQORxEdit& pdePersonality = field<TQORxEdit>("pdePersonality", "Personality Preferred", "PersonalityPreferred").table("OrderCareer");
    QGroupBox& offeredGroup = group("Offer");
    TQORxMemo& pdmemoSizzle = note("pdmemoSizzle", "Sizzle Comments", "SizzleComments");
    TQORxMemo& pdmemoRelocation = note("pdmemoRelocation", "Relocation Comment", "RelocationComment");
    TQORCheckbox& pdckRelocate = field<TQORCheckbox>("pdckRelocate", "Company Will Relocate Employee", "WillRelocate").table("OrderCareer");
    TQORCheckbox& pdckCoop = field<TQORCheckbox>("pdckCoop", "CO-OP Order", "IsCoopOrder").table("OrderCareer");
    TQORxMemo& pdmemoSpecial = note("pdmemoSpecial", "Special Order Instruction", "SpecialOrderInstructions");
    // Puts each of these notes in OrderCareer and gives it the full width. They have 3 lines
    // unless told otherwise, as pdmemoRequired is with 6.
    TQORxMemo& note(const char* name, const char* caption, const char* column, int lines = 3) {
        return field<TQORxMemo>(name, caption, column).table("OrderCareer").lines(lines).wide();
    }

    QWidget& tsBilling = page("Billing / Invoicing");
    QGroupBox& feeGroup = group("Fee Related Information");
    // The order's ID and the division are passed as functions, since both may still change while
    // the form is open: a new order gets its ID later and the user may choose another division.
    PlacementFee fee{*this, {[this] { return PrimaryID(); }, [this] { return owner.id.GetEditText(); }, salary}};
    // Hidden together with the vendor fee when the configuration doesn't show vendors.
    TQORxEditKey& pdeVendor =
        field<TQORxEditKey>("pdeVendor", "Vendor", "VendorKey").table("OrderCareer").keyOf("VENDORAFFILIATED").left().lookup([this] {
            LookUpVendor(pdeVendor, true);
        });
    TQORNumEdit& pdnumVendorFee = field<TQORNumEdit>("pdnumVendorFee", "Vendor Fee", "VendorFee").table("OrderCareer").money().right();
    QGroupBox& invoiceGroup = group("Invoicing Information");
    // Gets its state from the placement: whenever that is shown, the invoice learns whether
    // anybody is placed. AfterLoad() refuses its approval while an assignment is being converted.
    PlacementInvoice invoice{*this};
    QGroupBox& billingGroup = group("Billing Information");
    // pdcbBranch is declared further down and doesn't exist yet, so it may be used only inside the
    // function and not handed over directly.
    OrderBilling billing{*this, {[this] { return owner.Terms().customer; }, [this] { return pdcbBranch.GetCDCode(); }, true}};
    TQORCombo& pdcbSalesType = field<TQORCombo>("pdcbSalesType", "Sales Type", "Sales_Type").codes("IO_SalesType").required();
    TQORxMemo& pdmemoProcessing = field<TQORxMemo>("pdmemoProcessing", "Billing Comment", "Processing_Comment").lines(2).wide();

    QWidget& tsPlacement = page("Placement");
    QGroupBox& kindsGroup = group("Placement Information");
    PlacementKinds kinds{*this};
    QGroupBox& placementGroup = group("Placement Details");
    // Its start, salary and fee are what BeforeSave() passes to the conversion of an assignment.
    Placement placement{*this};

    // Null when the configuration shows no commissions, so each use has to test it. Its place here
    // puts its construction between the pages Placement and Internet.
    std::unique_ptr<CommissionPage> commissions{db1.Config(Key::ShowCommissions) ? new CommissionPage(*this, "OrderCareer") : nullptr};

    QWidget& tsInternet = page("Internet");
    QGroupBox& webGroup = group("Internal Web");
    // Shares the description field of the main page, which therefore has to be declared above.
    InternalWeb web{*this, pdmemoDescription};

    QWidget& tsJobPosting = page("Job Posting");
    // The description and the salary limits are given by the names of their controls. Renaming a
    // control such as pdmemoDescription means changing the text here too, and the compiler won't
    // point it out.
    JobPosting posting{*this, {tsJobPosting, true, "pdmemoDescription", "pdnumLowerSalary", "pdnumUpperSalary"}};

    // Disabled by AfterLoad() until the order is stored.
    QWidget& tsApplied = page("Applied");
    AppliedList applied{*this, AppliedList::Career};

    QWidget& tsControl = page("Control");
    QGroupBox& controlGroup = group("Control");
    TQORCombo& pdcbBranch = field<TQORCombo>("pdcbBranch", "Branch ID", "Branch_ID").codes("cfg_branchprofile").required();
    TQORCombo& pdcbService = field<TQORCombo>("pdcbService", "Service Area", "Service_Area").codes("IO_ServiceArea").required();
    TQORCombo& pdcbStatus = field<TQORCombo>("pdcbStatus", "Order Status", "Status").codes("IO_OrderStatus").required();
    // The one field of this group's combos that lies in OrderCareer; its neighbours are saved with
    // the master.
    TQORCombo& pdcbSource =
        field<TQORCombo>("pdcbSource", "Source of Order", "OrderSource").table("OrderCareer").codes("CodeSourceOrder").required();
    // Choosing a division overwrites this when the division's terms name a service user. Changes
    // are passed on to the posting's service.
    TQORCombo& pdcbUserOwner = field<TQORCombo>("pdcbUserOwner", "User Owner", "User_Owner").codes("CFG_UserProfile").required();
    TQORCombo& pdcbUserTaken = field<TQORCombo>("pdcbUserTaken", "User Taken", "User_Taken").codes("CFG_UserProfile").required();
    TQORDateTime& pddtTaken = field<TQORDateTime>("pddtTaken", "Taken Date", "Taken_DateTime").required();
    TQORCombo& pdcbComUser = field<TQORCombo>("pdcbComUser", "Commission User", "CommissionUser").codes("CFG_UserProfile").required();
    TQORCombo& pdcbCommissionPlan =
        field<TQORCombo>("pdcbCommissionPlan", "Commission Plan", "CommissionPlan").codes("CodeCommissionPlan").required();
    TQORCheckbox& pdckEngageLetter = field<TQORCheckbox>("pdckEngageLetter", "Engage Letter Signed", "EngageLetterSigned");
    TQORCheckbox& pdckJobLibrary = field<TQORCheckbox>("pdckJobLibrary", "Show on Job Library List", "IsJobLibrary");
    Approval approval{*this};
    // Opens by the order's ID, so SecurityChanged() enables it for stored orders only.
    QPushButton& btnRequirements = button("btnRequirements", "Assignment Requirements...",
                                          [this] { OpenScreen({.screen = "VW84", .owner = PrimaryID(), .context = "OM"}); });
    QGroupBox& pipelineGroup = group("Sales Pipeline");
    SalesPipeline pipeline{*this};

    KeptColumns kept{*this};
    // CareerRow is a name given in RecordQuestion() and no column of either table, so it must stay
    // out of what is saved.
    TQORxEdit& careerRow = // empty: only the master's is there
        field<TQORxEdit>("careerRow", "", "CareerRow").notSaved().hidden();
    // If there are any, FormShow() saves the new order right away instead of waiting for the user.
    ChosenPeople people;
    // Asked in many places whether the order comes from an assignment: for the title, the
    // invoice's approval, the check before a save and the message after it. It is finished as the
    // last step of AfterSave().
    ConvertedWork conversion;
    QString divisionID_; // that a new order is begun for
    // Set only until the first save, which may copy the original's history and then clears this.
    QString original_;   // whose unsaved copy this is
    QString caller_;     // whose numbers are shown

    void FormCreate() override;
    void MakeMenu() override;
    QString RecordQuestion() const override;
    void LoadNew() override;
    void AfterLoad() override;
    void FormShow() override;
    // What its billing profile demands by now is asked for with the next save.
    bool AnythingToLose() override { return ChangesMade() && AnythingTyped(); }
    void SecurityChanged() override;
    bool BeforeSave() override;
    // False as soon as one of the two tables couldn't be written.
    bool SaveRecord() override;
    void AfterSave(bool added) override;
    QString RelatedItems() const override { return OrderRelatedItems; }
    bool DeleteRecord() override;
    void bCalendarClick() override;

    void takeFromDivision();
    void takeFromCaller();
    void proposeRest();
    void chooseServiceArea();
    void showCaption();
    void convert();
    void convertAssignment();
    void duplicate(bool quietly = false);
    // Called for changes that another window stored to this order; it must not touch fields
    // outside the placement, status and invoice, which may hold unsaved input.
    void refreshPlacement();
};

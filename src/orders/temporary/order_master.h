/*
 * Declares the order form together with its fields, which are created by the member initialisers.
 * Fields aren't told their page or group, so their place follows from the order of declaration: a
 * page, a group, then what belongs in it. The order also matters where one member is handed to
 * another, which must then exist already. Lambdas may name members declared later, provided that
 * they run only after construction. Parts such as owner, billing, time and rates look after their
 * own fields, and the private methods connect them.
 */
#pragma once

#include "controls/dialogs/code_pickers.h"
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/date_time.h"
#include "controls/fields/key_edit.h"
#include "controls/fields/label.h"
#include "controls/fields/link_edit.h"
#include "controls/fields/memo.h"
#include "controls/fields/number_edit.h"
#include "core/dates.h"
#include "core/text.h"
#include "orders/assignments/applied_list.h"
#include "orders/assignments/assignment_list.h"
#include "orders/assignments/mass_changes.h"
#include "orders/parts/chosen_people.h"
#include "orders/parts/contact_box.h"
#include "orders/parts/internal_web.h"
#include "orders/parts/job_codes.h"
#include "orders/parts/library_job.h"
#include "orders/parts/order_billing.h"
#include "orders/parts/order_deletion.h"
#include "orders/parts/order_division.h"
#include "orders/posting/job_posting.h"
#include "orders/temporary/order_copies.h"
#include "orders/temporary/specialties.h"
#include "screens/dialogs/code_trees.h"
#include "screens/forms/record_form.h"
#include "screens/openers.h"
#include "screens/records/approval.h"
#include "screens/records/receivable_line.h"
#include "screens/records/record_summary.h"
#include "terms/health_care_fee.h"
#include "terms/other_pay_codes.h"
#include "terms/pay_bill_rates.h"
#include "terms/placement_kinds.h"
#include "terms/requests.h"
#include "terms/sales_pipeline.h"
#include "terms/scheduled_days.h"
#include "terms/scheduled_time.h"

#include <QLabel>
#include <QPushButton>

class QGroupBox;

// An order of a customer's division for temporary staff.
class TfrmOrderMaster : public TBaseForm {
public:
    // An empty orderID begins a new order for divisionID, which Show leaves empty for a stored
    // one. The members people and divisionID_ are declared near the end, so they are set after the
    // fields have been created, whatever their place in this list.
    TfrmOrderMaster(const QString& orderID, const QString& divisionID, const SeedMatch& people = {})
        : TBaseForm("OM01", {"OrderMaster", "Order_ID"}, orderID), people(*this, people), divisionID_(divisionID) {
        FFormName = "frmOrderMaster";
        FDisplayMessageID = "The order has been successfully added.\rPlease use this opportunity to create an initial\r"
                            "ZentraMATCH worksheet or assign employees.\r\rInformational message 5142";
    }

    QDate calendarDay = QDate::currentDate(); // on which that of its days opens

    static TfrmOrderMaster* Show(const QString& orderID);
    bool BecomeCopy(const LibraryJob& job); // of itself, not stored yet; false: the user keeps to what he typed
    // Saves what BecomeCopy has prepared and shows it as a stored order. False: the save didn't go
    // through, and nothing after it was done.
    bool StoreCopy();

    // openOrder calls this later and only for a form that it has just opened, so an order already
    // on the screen doesn't repeat its alert.
    void Alert() { // once the order can be seen
        if (owner.ShowAlert()) BringForward();
    }

private:
    RecordSummary& memoDivision = widget("memoDivision", new RecordSummary(RecordSummary::DivisionAddress));
    QLabel& lblService = widget("lblService", new QLabel);
    TQORLabel& lblShort = field<TQORLabel>("lblShort", "").wide();

    QWidget& tsMain = page("Main");
    QGroupBox& divisionGroup = group("Division");
    // The function reads pdeTempBuddyId, which is declared far below, so it must not be called
    // while OrderDivision is being constructed.
    OrderDivision owner{*this, memoDivision, [this] { return isKnownToTempBuddy(); }};
    // The contacts are handed owner.id, and the two after this one also the caller, so neither
    // owner nor caller can move below them.
    ContactBox caller{*this, "Caller ID", "TakenContactKey", owner.id};
    ContactBox report{*this, "Report ID", "StartContactKey", owner.id, &caller};
    ContactBox supervisor{*this, "Supervisor ID", "SupervisorContactKey", owner.id, &caller};
    ReceivableLine& receivables = widget("receivables", new ReceivableLine);

    QGroupBox& jobGroup = group("Job");
    TQORxEdit& pdePositionTitle = field<TQORxEdit>("pdePositionTitle", "Position Title", "Position_Title").wide();
    // Leaving the field renews the label of counts. While the order has single days, showSchedule
    // makes this field read-only.
    TQORxEdit& pdeQuantity =
        field<TQORxEdit>("pdeQuantity", "Quantity Needed", "quantity_needed").required().numeric().length(10).onLeave([this] {
            showCounts();
        });
    TQORCombo& pdcbStatus = field<TQORCombo>("pdcbStatus", "Order Status", "status").codes("io_orderstatus").required();
    // Loaded with the order but not written back by a save. It is hidden because it only feeds
    // showCounts; assignmentsChanged brings it up to date while the form is open.
    TQORLabel& pdlblActive = field<TQORLabel>("pdlblActive", "", "Quantity_Active_Count").notSaved().hidden();
    TQORxMemo& pdmemoJobDescription = field<TQORxMemo>("pdmemoJobDescription", "Job Description", "job_description").lines(4).wide();

    QGroupBox& scheduleGroup = group("Schedule");
    // Weekly hours here and the single days below are two ways to schedule one order. showSchedule
    // switches between them, depending on whether any day is stored.
    ScheduledTime time{*this};
    QPushButton& btnCalendar = button("btnCalendar", "Calendar", [this] { openCalendar(); });
    ScheduledDays days{*this, ScheduledDays::WithPlaces};
    TQORLabel& pdlblInProcessing =
        field<TQORLabel>("pdlblInProcessing", "Assignments In Processing:", "Assignment_Active_SoftBooked_Count").notSaved().wide();

    QGroupBox& remarksGroup = group("Comments on Contacts");
    TQORxEdit& pdeTakenComment = field<TQORxEdit>("pdeTakenComment", "Caller Comment", "TakenComment").wide();
    TQORxEdit& pdeStartComment = field<TQORxEdit>("pdeStartComment", "Report Comment", "StartComment").wide();
    TQORxEdit& pdeSupervisorComment = field<TQORxEdit>("pdeSupervisorComment", "Supervisor Comment", "SupervisorComment").wide();

    QWidget& tsRates = page("Pay / Bill");
    QGroupBox& billingGroup = group("Billing");
    // Customer and branch come through functions, so billing gets what is chosen at the time of
    // asking. The branch field is declared further down and must not be read during construction.
    OrderBilling billing{*this, {[this] { return owner.Terms().customer; }, [this] { return pdcbBranch.GetCDCode(); }}};
    QGroupBox& taxGroup = group("Taxes and Commission");
    TQORCombo& pdcbUCState = field<TQORCombo>("pdcbUCState", "UC State", "UCState").codes("CodePRStateUC").required();
    TQORCombo& pdcbLocalTax = field<TQORCombo>("pdcbLocalTax", "Local Tax", "LocalTaxCode").codes("CodePRLocal");
    TQORCombo& pdcbComUser = field<TQORCombo>("pdcbComUser", "Commission User", "CommissionUser").codes("cfg_userprofile").required();
    TQORCombo& CommissionPlan =
        field<TQORCombo>("CommissionPlan", "Commission Plan", "CommissionPlan").codes("CodeCommissionPlan").required();
    TQORCombo& pdcbSalesType = field<TQORCombo>("pdcbSalesType", "Sales Type", "Sales_Type").codes("IO_SalesType").required();
    TQORCheckbox& pdckMinimumWaived = field<TQORCheckbox>("pdckMinimumWaived", "Minimum Waived", "Minumum_Hours_Waived");
    TQORxMemo& pdmemoProcessing = field<TQORxMemo>("pdmemoProcessing", "Processing", "Processing_Comment").lines(2).wide();
    // These names are also used as text elsewhere: BecomeCopy looks up pdnumPayRate and
    // pdnumBillRate, and posting is given pdnumPayRate. Renaming one here means changing it there
    // too.
    PayBillRates rates{*this,
                       {"pdnumPayRate", "pdnumBillRate", "pdnumOTPayRate", "pdnumOTBillRate", "pdnumDTPayRate", "pdnumDTBillRate"},
                       [this] { return billing.Terms(); },
                       PayBillRates::Planned};
    // The key is asked for when needed, because an order that is new now gets its own only with
    // the first save.
    OtherPayCodes otherRates{*this, [this] { return OtherPayCodes::Keys{PrimaryID(), {}}; }};
    QGroupBox& feeGroup = group("ACA Fee");
    HealthCareFee fee{*this};

    QWidget& tsAdditional = page("Additional");
    QGroupBox& workGroup = group("Work");
    TQORxMemo& pdmemoEssential = field<TQORxMemo>("pdmemoEssential", "Essential Functions", "Essential_functions").lines(3).wide();
    TQORxMemo& pdmemoWorksite = field<TQORxMemo>("pdmemoWorksite", "Worksite Comment", "worksite_comment").lines(3).wide();
    // The text that supplementIsForeign returns is the reason for refusing the entry; an empty one
    // lets it pass. Lookup and jump both use the customer of the current division, as a supplement
    // belongs to a customer.
    TQORxEditKey& pdeSupplement =
        field<TQORxEditKey>("pdeSupplement", "Worksite Supplement", "Supplement_ID")
            .keyOf("WORKSITESUPPLEMENT")
            .wide()
            .lookup([this] { lookUpSupplement(); })
            .jump([this] { OpenScreen({.screen = "WS03", .record = pdeSupplement.GetEditText(), .owner = owner.Terms().customer}); })
            .refuses([this] { return supplementIsForeign(); });
    QGroupBox& moneyGroup = group("Salary and Fees");
    TQORNumEdit& pdnumLowerSalary = field<TQORNumEdit>("pdnumLowerSalary", "Salary Range", "Lower_SalaryRange").money().nullable();
    TQORNumEdit& pdnumUpperSalary = field<TQORNumEdit>("pdnumUpperSalary", "to", "Upper_SalaryRange").money().nullable().beside();
    TQORNumEdit& pdnumHireFee = field<TQORNumEdit>("pdnumHireFee", "Liquidation Fee", "TempToHire_Billing").money().nullable();
    TQORNumEdit& pdnumCareerFee = field<TQORNumEdit>("pdnumCareerFee", "Career Fee", "Career_Fee").money().nullable();
    TQORCombo& pdcbMethodPayment = field<TQORCombo>("pdcbMethodPayment", "Method of Payment", "Method_Payment").codes("IO_MethodPayment");
    TQORxEdit& pdeClientJobTitle = field<TQORxEdit>("pdeClientJobTitle", "Client Unique Job Title", "Client_Job_Title");
    QGroupBox& customGroup = group("Custom");
    // FormCreate hands these three to NameFields under the keys Order_UD_1 to Order_UD_3.
    TQORxEdit& pdeUserDefined1 = field<TQORxEdit>("pdeUserDefined1", "User Defined 1", "UserDefined1");
    TQORxEdit& pdeUserDefined2 = field<TQORxEdit>("pdeUserDefined2", "User Defined 2", "UserDefined2");
    TQORxEdit& pdeUserDefined3 = field<TQORxEdit>("pdeUserDefined3", "User Defined 3", "UserDefined3");

    QWidget& tsCategories = page("Categories");
    QGroupBox& placementGroup = group("Placement");
    PlacementKinds kinds{*this};
    QGroupBox& codesGroup = group("Codes");
    JobCodes codes{*this};
    TQORxEditKey& pdeSOC_Code =
        field<TQORxEditKey>("pdeSOC_Code", "SOC Code", "SOC_Code").keyOf("IO_SOCCode").length(4).wide().lookup([this] {
            LookUpCode(CodeTree::SOC, pdeSOC_Code);
        });
    TQORCombo& pdcbServiceArea =
        field<TQORCombo>("pdcbServiceArea", "Service Area", "Service_Area").codes("IO_ServiceArea").keyType("T").required();
    Specialties specialties{*this};
    TQORCombo& pdcbConfidence = field<TQORCombo>("pdcbConfidence", "Confidence", "Confidence").codes("IO_SkillConfidence");
    TQORxEdit& pdeYearsExperience =
        field<TQORxEdit>("pdeYearsExperience", "Minimum Years Experience", "Years_Experience").numeric().length(10);

    QWidget& tsInternet = page("Internet");
    QGroupBox& webGroup = group("Internal Web");
    // Is handed the job description itself and not a function, so that field has to be declared
    // above.
    InternalWeb web{*this, pdmemoJobDescription};
    QGroupBox& timecardGroup = group("Web Timecard");
    // This field and the two after it make up webTimecard and are open only while the billing
    // profile has a web timecard.
    TQORCheckbox& pdckAllowExpenses = field<TQORCheckbox>("pdckAllowExpenses", "Allow Expenses", "QX4IsExpenseAllowed");
    TQORNumEdit& pdnumGroupID = field<TQORNumEdit>("pdnumGroupID", "Group ID", "QX4GroupID").whole();
    TQORLinkEdit& pdleApprover = field<TQORLinkEdit>("pdleApprover", "Approver's Email", "QX4ApproverSMTP").mail().lookup([this] {
        LoadEmailAddresses(pdleApprover, PrimaryID());
    });

    QWidget& tsControl = page("Control");
    QGroupBox& controlGroup = group("Control");
    // The branch also enters into the billing terms, so another one makes the margin show anew.
    TQORCombo& pdcbBranch = field<TQORCombo>("pdcbBranch", "Branch ID", "branch_id").codes("cfg_branchprofile").required().onChange([this] {
        rates.ShowMargin();
    });
    TQORCombo& pdcbUserTaken = field<TQORCombo>("pdcbUserTaken", "User Taken", "User_Taken").codes("cfg_userprofile").required();
    TQORCombo& pdcbUserOwner = field<TQORCombo>("pdcbUserOwner", "User Owner", "User_Owner").codes("cfg_userprofile").required();
    TQORDateTime& pddtTaken = field<TQORDateTime>("pddtTaken", "Date/Time Taken", "Taken_DateTime").required();
    TQORCombo& pdcbPerformance =
        field<TQORCombo>("pdcbPerformance", "Performance", "Performance_Call_Frequency").codes("io_PerformanceFrequency").required();
    TQORCombo& pdcbOrderReason = field<TQORCombo>("pdcbOrderReason", "Order Reason", "order_reason").codes("io_orderreason").required();
    TQORCheckbox& pdckEngageLetter = field<TQORCheckbox>("pdckEngageLetter", "Engage Letter Signed", "EngageLetterSigned");
    // BecomeCopy clears this, so that an order made from a library job doesn't join the library
    // list itself.
    TQORCheckbox& pdckJobLibrary = field<TQORCheckbox>("pdckJobLibrary", "Show on Job Library List", "IsJobLibrary");
    Approval approval{*this};
    QPushButton& btnRequirements = button("btnRequirements", "Assignment Requirements...",
                                          [this] { OpenScreen({.screen = "VW84", .owner = PrimaryID(), .context = "OM"}); });
    QGroupBox& pipelineGroup = group("Sales Pipeline");
    SalesPipeline pipeline{*this};
    QGroupBox& endGroup = group("End");
    TQORxDate& pdmeEndDate = field<TQORxDate>("pdmeEndDate", "End Actual Date", "End_Actual_date");
    // A reason without a date proposes today as the end; a date that is there already stays.
    // Clearing the reason doesn't touch the date.
    TQORCombo& pdcbEndReason = field<TQORCombo>("pdcbEndReason", "End Reason", "End_actual_reason").codes("io_orderClose").onChange([this] {
        if (!pdcbEndReason.GetCDCode().isEmpty() && !pdmeEndDate.HasValue()) pdmeEndDate.Propose(DateText(QDate::currentDate()));
    });
    TQORxMemo& pdmemoEndComment = field<TQORxMemo>("pdmemoEndComment", "End Comment", "End_actual_comment").lines(3).wide();

    QWidget& tsAssignments = page("Assignments");
    AssignmentList assignments{*this};

    QWidget& tsJobPosting = page("Job Posting");
    // The fields are given by name, so these texts must match the names used for them above.
    JobPosting posting{*this, {tsJobPosting, false, "pdmemoJobDescription", "pdnumPayRate", "pdnumPayRate"}};

    QWidget& tsApplied = page("Applied");
    AppliedList applied{*this, AppliedList::Temporary};

    // Columns that follow from what happens elsewhere.
    TQORxEdit& pdeOrderType = field<TQORxEdit>("pdeOrderType", "", "OrderType").hidden();
    TQORxEdit& pdeTempBuddyId = field<TQORxEdit>("pdeTempBuddyId", "", "TempBuddyId").numeric().hidden();

    OrderCopies copies{*this};
    // If there are any, LoadNew fills in what is still required and FormShow saves the new order
    // at once.
    ChosenPeople people;
    QString divisionID_;                 // that a new order is begun for
    // Empty until the first BeforeSave. AfterSave may use it without a check only because
    // BeforeSave has run for the same save.
    std::optional<Followers> followers_; // of what is saved

    void FormCreate() override;
    void MakeMenu() override;
    void LoadNew() override;
    void AfterLoad() override;
    void FormShow() override;
    // What its billing profile demands by now is asked for with the next save.
    bool AnythingToLose() override { return ChangesMade() && AnythingTyped(); }
    void SecurityChanged() override;
    bool BeforeSave() override;
    void AfterSave(bool added) override;
    QString RelatedItems() const override { return OrderRelatedItems; }
    bool DeleteRecord() override;

    // New orders and copies begin with 0, which means unknown; a number such as 512 opens the menu
    // entry and makes AfterSave update the time sheet service.
    bool isKnownToTempBuddy() const { return QORStrToInt(pdeTempBuddyId.GetEditText()) > 0; }
    void takeFromDivision();
    void showProfile();
    // Keeps the fields together that profileChosen clears and showProfile opens or locks.
    QList<TQORPanel*> webTimecard() { return {&pdckAllowExpenses, &pdnumGroupID, &pdleApprover}; }
    void profileChosen();
    void showCaption();
    void showCounts();
    // An order that ends today is closed already; one that ends tomorrow, or has no end date, is
    // still open. Quick Assign and the calendar button depend on this.
    bool isClosed() const { return pdmeEndDate.HasValue() && pdmeEndDate.GetDate() <= QDate::currentDate(); }
    void showSchedule();
    void assignmentsChanged();
    void openCalendar();
    void lookUpSupplement();
    QString supplementIsForeign() const;
    void proposeRest();
    // Quietly leaves out the closing message, as BecomeCopy needs it when it goes on to change the
    // copy.
    void duplicate(bool quietly = false);
};

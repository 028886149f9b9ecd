#include "controls/check_box.h"
#include "controls/code_pickers.h"
#include "controls/combo.h"
#include "controls/date_edit.h"
#include "controls/date_time.h"
#include "controls/key_edit.h"
#include "controls/label.h"
#include "controls/link_edit.h"
#include "controls/memo.h"
#include "controls/number_edit.h"
#include "controls/session.h"
#include "controls/side_menu.h"
#include "core/dates.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/sql.h"
#include "core/text.h"
#include "database/configuration.h"
#include "database/outside_services.h"
#include "database/record_facts.h"
#include "orders/parts/contact_box.h"
#include "orders/parts/internal_web.h"
#include "orders/parts/job_codes.h"
#include "orders/parts/order_billing.h"
#include "orders/parts/order_division.h"
#include "orders/screens.h"
#include "orders/temporary/assignment_list.h"
#include "orders/temporary/order_copies.h"
#include "orders/temporary/order_counts.h"
#include "orders/temporary/specialties.h"
#include "platform/desktop.h"
#include "screens/approval.h"
#include "screens/code_trees.h"
#include "screens/named_fields.h"
#include "screens/openers.h"
#include "screens/receivable_line.h"
#include "screens/recent_orders.h"
#include "screens/record_actions.h"
#include "screens/record_changes.h"
#include "screens/record_form.h"
#include "screens/record_picks.h"
#include "screens/requests.h"
#include "screens/user.h"
#include "terms/health_care_fee.h"
#include "terms/hours.h"
#include "terms/pay_bill_rates.h"
#include "terms/placement_kinds.h"
#include "terms/requests.h"
#include "terms/sales_pipeline.h"
#include "terms/scheduled_days.h"
#include "terms/scheduled_time.h"

#include <QAction>
#include <QGroupBox>
#include <QPushButton>
#include <QStatusBar>

namespace {

constexpr TQORContext customer = TQORContext::Customer, division = TQORContext::Division;
constexpr RecordAction options[] = {
    {0, "Assignment Re&quirements", "VW84"},
    {1, "&Benefits", "CM07", "", "", customer},
    {2, "Division Ca&reer Master", "DV07", "", "", division},
    {3, "Career Order Su&pplement", "OM07"},
    {4, "Past &Orders", "VW63"},
    {5, "S&kills Required", "OM03"},
    {6, "&Worksite Master", "WS02", "", "", division},
    {7, "Worksite &Supplements", "VW45", "", "", customer},
    {8, "RAVLS - Assignment &Merit", "VW64"},
    {9, "RAVLS - Employee Satis&faction", "VW65"},
    {10, "Print Order S&tatistics Report", "DOSSIER", "frmOrderConfirmation"},
    {-1, "-", ""},
    {11, "Con&vert to Career Order", "CONVERT"},
};

// An order of a customer's division for temporary staff.
class TfrmOrderMaster : public TBaseForm {
public:
    TfrmOrderMaster(const QString& orderID, const QString& divisionID)
        : TBaseForm("OM01", {"OrderMaster", "Order_ID"}, orderID), divisionID_(divisionID) {
        FFormName = "frmOrderMaster";
        FDisplayMessageID =
            "The order has been successfully added.\rPlease use this opportunity to create an initial\r"
            "ZentraMATCH worksheet or assign employees.\r\rInformational message 5142";
    }

private:
    QWidget& tsMain = page("Main");
    QGroupBox& divisionGroup = group("Division");
    OrderDivision owner{*this, [this] { return isKnownToTempBuddy(); }};
    ReceivableLine& receivables = widget("receivables", new ReceivableLine);
    ContactBox caller{*this, {"Caller ID", "TakenContactKey", "TakenComment"}, owner.id};
    ContactBox report{*this, {"Report ID", "StartContactKey", "StartComment"}, owner.id, &caller};
    ContactBox supervisor{*this, {"Supervisor ID", "SupervisorContactKey", "SupervisorComment"}, owner.id, &caller};

    QGroupBox& jobGroup = group("Job");
    TQORxEdit& pdePositionTitle = field<TQORxEdit>("pdePositionTitle", "Position Title", "Position_Title").length(50);
    TQORxEdit& pdeQuantity = field<TQORxEdit>("pdeQuantity", "Quantity Needed", "quantity_needed")
                                 .required()
                                 .numeric()
                                 .length(10)
                                 .onLeave([this] { showCounts(); });
    TQORCombo& pdcbStatus =
        field<TQORCombo>("pdcbStatus", "Order Status", "status").codes("io_orderstatus").required();
    TQORLabel& lblShort = field<TQORLabel>("lblShort", "").wide();
    TQORLabel& pdlblActive = field<TQORLabel>("pdlblActive", "", "Quantity_Active_Count").notSaved();
    TQORLabel& pdlblInProcessing =
        field<TQORLabel>("pdlblInProcessing", "", "Assignment_Active_SoftBooked_Count").notSaved();
    TQORxMemo& pdmemoJobDescription = field<TQORxMemo>("pdmemoJobDescription", "Job Description", "job_description")
                                          .nullable()
                                          .length(5000)
                                          .lines(4)
                                          .wide();

    QGroupBox& scheduleGroup = group("Schedule");
    ScheduledTime time{*this};
    ScheduledDays days{*this, ScheduledDays::WithPlaces};
    QPushButton& btnCalendar = widget("btnCalendar", new QPushButton("Calendar"));

    QWidget& tsRates = page("Pay / Bill");
    QGroupBox& billingGroup = group("Billing");
    OrderBilling billing{*this,
                         {[this] { return owner.Terms().customer; }, [this] { return pdcbBranch.GetCDCode(); }}};
    QGroupBox& taxGroup = group("Taxes and Commission");
    TQORCombo& pdcbUCState = field<TQORCombo>("pdcbUCState", "UC State", "UCState").codes("CodePRStateUC").required();
    TQORCombo& pdcbLocalTax =
        field<TQORCombo>("pdcbLocalTax", "Local Tax", "LocalTaxCode").codes("CodePRLocal").nullable();
    TQORCombo& pdcbComUser = field<TQORCombo>("pdcbComUser", "Commission User", "CommissionUser")
                                 .codes("cfg_userprofile")
                                 .required()
                                 .nullable();
    TQORCombo& CommissionPlan = field<TQORCombo>("CommissionPlan", "Commission Plan", "CommissionPlan")
                                    .codes("CodeCommissionPlan")
                                    .required()
                                    .nullable();
    TQORCombo& pdcbSalesType =
        field<TQORCombo>("pdcbSalesType", "Sales Type", "Sales_Type").codes("IO_SalesType").required();
    TQORCheckbox& pdckMinimumWaived =
        field<TQORCheckbox>("pdckMinimumWaived", "Minimum Waived", "Minumum_Hours_Waived");
    TQORxMemo& pdmemoProcessing = field<TQORxMemo>("pdmemoProcessing", "Processing", "Processing_Comment")
                                      .nullable()
                                      .length(254)
                                      .lines(2)
                                      .wide();
    PayBillRates rates{
        *this,
        {"pdnumPayRate", "pdnumBillRate", "pdnumOTPayRate", "pdnumOTBillRate", "pdnumDTPayRate", "pdnumDTBillRate"},
        [this] { return billing.Terms(); }};
    QGroupBox& feeGroup = group("ACA Fee");
    HealthCareFee fee{*this};

    QWidget& tsAdditional = page("Additional");
    QGroupBox& workGroup = group("Work");
    TQORxMemo& pdmemoEssential = field<TQORxMemo>("pdmemoEssential", "Essential Functions", "Essential_functions")
                                     .nullable()
                                     .length(254)
                                     .lines(3)
                                     .wide();
    TQORxMemo& pdmemoWorksite = field<TQORxMemo>("pdmemoWorksite", "Worksite Comment", "worksite_comment")
                                    .nullable()
                                    .length(254)
                                    .lines(3)
                                    .wide();
    TQORxEditKey& pdeSupplement =
        field<TQORxEditKey>("pdeSupplement", "Worksite Supplement", "Supplement_ID")
            .keyOf("WORKSITESUPPLEMENT")
            .nullable()
            .length(8)
            .wide()
            .lookup([this] { lookUpSupplement(); })
            .jump([this] {
                OpenScreen(
                    {.screen = "WS03", .record = pdeSupplement.GetEditText(), .owner = owner.Terms().customer});
            })
            .refuses([this] { return supplementIsForeign(); });
    QGroupBox& moneyGroup = group("Salary and Fees");
    TQORNumEdit& pdnumLowerSalary =
        field<TQORNumEdit>("pdnumLowerSalary", "Salary Range", "Lower_SalaryRange").money().nullable();
    TQORNumEdit& pdnumUpperSalary =
        field<TQORNumEdit>("pdnumUpperSalary", "to", "Upper_SalaryRange").money().nullable().beside();
    TQORNumEdit& pdnumHireFee =
        field<TQORNumEdit>("pdnumHireFee", "Liquidation Fee", "TempToHire_Billing").money().nullable();
    TQORNumEdit& pdnumCareerFee = field<TQORNumEdit>("pdnumCareerFee", "Career Fee", "Career_Fee").money().nullable();
    TQORCombo& pdcbMethodPayment = field<TQORCombo>("pdcbMethodPayment", "Method of Payment", "Method_Payment")
                                       .codes("IO_MethodPayment")
                                       .nullable();
    TQORxEdit& pdeClientJobTitle =
        field<TQORxEdit>("pdeClientJobTitle", "Client Unique Job Title", "Client_Job_Title").nullable().length(50);
    QGroupBox& customGroup = group("Custom");
    TQORxEdit& pdeUserDefined1 =
        field<TQORxEdit>("pdeUserDefined1", "User Defined 1", "UserDefined1").nullable().length(50);
    TQORxEdit& pdeUserDefined2 =
        field<TQORxEdit>("pdeUserDefined2", "User Defined 2", "UserDefined2").nullable().length(50);
    TQORxEdit& pdeUserDefined3 =
        field<TQORxEdit>("pdeUserDefined3", "User Defined 3", "UserDefined3").nullable().length(50);

    QWidget& tsCategories = page("Categories");
    QGroupBox& placementGroup = group("Placement");
    PlacementKinds kinds{*this};
    QGroupBox& codesGroup = group("Codes");
    JobCodes codes{*this};
    TQORxEditKey& pdeSOC_Code = field<TQORxEditKey>("pdeSOC_Code", "SOC Code", "SOC_Code")
                                    .keyOf("IO_SOCCode")
                                    .length(4)
                                    .wide()
                                    .lookup([this] { LoadSOCLookUp(pdeSOC_Code); });
    TQORCombo& pdcbServiceArea = field<TQORCombo>("pdcbServiceArea", "Service Area", "Service_Area")
                                     .codes("IO_ServiceArea")
                                     .keyType("T")
                                     .required();
    Specialties specialties{*this};
    TQORCombo& pdcbConfidence =
        field<TQORCombo>("pdcbConfidence", "Confidence", "Confidence").codes("IO_SkillConfidence").nullable();
    TQORxEdit& pdeYearsExperience =
        field<TQORxEdit>("pdeYearsExperience", "Minimum Years Experience", "Years_Experience")
            .numeric()
            .nullable()
            .length(10);

    QWidget& tsInternet = page("Internet");
    QGroupBox& webGroup = group("Internal Web");
    InternalWeb web{*this, pdmemoJobDescription};
    QGroupBox& timecardGroup = group("Web Timecard");
    TQORCheckbox& pdckAllowExpenses =
        field<TQORCheckbox>("pdckAllowExpenses", "Allow Expenses", "QX4IsExpenseAllowed");
    TQORNumEdit& pdnumGroupID = field<TQORNumEdit>("pdnumGroupID", "Group ID", "QX4GroupID").whole();
    TQORLinkEdit& pdleApprover =
        field<TQORLinkEdit>("pdleApprover", "Approver's Email", "QX4ApproverSMTP").mail().length(75).lookup([this] {
            LoadEmailAddresses(pdleApprover, PrimaryID());
        });

    QWidget& tsControl = page("Control");
    QGroupBox& controlGroup = group("Control");
    TQORCombo& pdcbBranch = field<TQORCombo>("pdcbBranch", "Branch ID", "branch_id")
                                .codes("cfg_branchprofile")
                                .required()
                                .onChange([this] { rates.ShowMargin(); });
    TQORCombo& pdcbUserTaken =
        field<TQORCombo>("pdcbUserTaken", "User Taken", "User_Taken").codes("cfg_userprofile").required();
    TQORCombo& pdcbUserOwner =
        field<TQORCombo>("pdcbUserOwner", "User Owner", "User_Owner").codes("cfg_userprofile").required();
    TQORDateTime& pddtTaken = field<TQORDateTime>("pddtTaken", "Date/Time Taken", "Taken_DateTime").required();
    TQORCombo& pdcbPerformance =
        field<TQORCombo>("pdcbPerformance", "Performance Frequency", "Performance_Call_Frequency")
            .codes("io_PerformanceFrequency")
            .required();
    TQORCombo& pdcbOrderReason =
        field<TQORCombo>("pdcbOrderReason", "Order Reason", "order_reason").codes("io_orderreason").required();
    TQORCheckbox& pdckEngageLetter =
        field<TQORCheckbox>("pdckEngageLetter", "Engage Letter Signed", "EngageLetterSigned");
    TQORCheckbox& pdckJobLibrary = field<TQORCheckbox>("pdckJobLibrary", "Show on Job Library List", "IsJobLibrary");
    Approval approval{*this};
    QPushButton& btnRequirements = widget("btnRequirements", new QPushButton("Assignment Requirements..."));
    QGroupBox& pipelineGroup = group("Sales Pipeline");
    SalesPipeline pipeline{*this};
    QGroupBox& endGroup = group("End");
    TQORxDate& pdmeEndDate = field<TQORxDate>("pdmeEndDate", "End Actual Date", "End_Actual_date").nullable();
    TQORCombo& pdcbEndReason =
        field<TQORCombo>("pdcbEndReason", "End Reason", "End_actual_reason").codes("io_orderClose").nullable();
    TQORxMemo& pdmemoEndComment = field<TQORxMemo>("pdmemoEndComment", "End Comment", "End_actual_comment")
                                      .nullable()
                                      .length(254)
                                      .lines(3)
                                      .wide();

    QWidget& tsAssignments = page("Assignments");
    AssignmentList assignments{*this};

    // Columns that follow from what happens elsewhere.
    TQORxEdit& pdeOrderType = carrier(field<TQORxEdit>("pdeOrderType", "", "OrderType"));
    TQORxEdit& pdeTempBuddyId = carrier(field<TQORxEdit>("pdeTempBuddyId", "", "TempBuddyId").numeric());
    static TQORxEdit& carrier(TQORxEdit& control) {
        control.hide();
        return control;
    }

    OrderCopies copies{*this};
    QString divisionID_; // that a new order is begun for

    void FormCreate() override;
    void MakeMenu() override;
    void LoadNew() override;
    void AfterLoad() override;
    void FormShow() override;
    bool FormCloseQuery() override;
    void SecurityChanged() override;
    void AfterSave(bool added) override;
    QString RelatedItems() const override {
        return "- Any related ZentraMATCH items. \r- Any related Calendar items. \r- Any related History items. \r";
    }
    bool DeleteRecord() override;

    bool isKnownToTempBuddy() const { return QORStrToInt(pdeTempBuddyId.GetEditText()) > 0; }
    void takeFromDivision();
    void profileChosen();
    void showCaption();
    void showCounts();
    void showSchedule();
    void assignmentsChanged();
    void openCalendar();
    void lookUpSupplement();
    QString supplementIsForeign() const;
    void duplicate();
};

void TfrmOrderMaster::FormCreate() {
    TBaseForm::FormCreate();
    pdeSOC_Code.ValidationErrorMessage = "This SOC Code is not valid. Please enter a valid SOC Code.";
    pdeSupplement.ValidationErrorMessage =
        "This Supplement identifier is not valid. Please enter a valid Supplement identifier.";
    NameFields({{pdeUserDefined1, "Order_UD_1"}, {pdeUserDefined2, "Order_UD_2"}, {pdeUserDefined3, "Order_UD_3"}});
    for (TQORLabel* count : {&pdlblActive, &pdlblInProcessing}) count->hide();
    for (QPushButton* button : {&btnCalendar, &btnRequirements}) button->setAutoDefault(false);
    btnCalendar.setToolTip("Schedule individual days for this order's assignments");
    connect(&btnCalendar, &QPushButton::clicked, this, handler([this] { openCalendar(); }));
    connect(&btnRequirements, &QPushButton::clicked, this,
            handler([this] { OpenScreen({.screen = "VW84", .owner = PrimaryID(), .context = "OM"}); }));
    owner.OnChanged = [this] {
        takeFromDivision();
        showCaption();
    };
    billing.OnTerms = [this] { rates.ShowMargin(); };
    billing.OnProfile = [this] { profileChosen(); };
    recordChanges.Listen(this, "OrderAssignment ORDER_SCHEDULE", [this](const QString&, QObject*) {
        if (!FWasNew) assignmentsChanged();
    });
}

void TfrmOrderMaster::MakeMenu() {
    TBaseForm::MakeMenu();
    const auto id = [this] { return PrimaryID(); };
    const auto about = [this](const char* screen) {
        return [this, screen] { OpenScreen({.screen = screen, .owner = PrimaryID(), .context = "OM"}); };
    };
    menu().insertAfter("Options", "ZentraMATCH", about("ZM01"));
    menu().insertAfter("ZentraMATCH", "Quick Assign", about("QUICKASSIGN"));
    AddRecordActions(menu(), TQORContext::Order, options, id);
    option("&Duplicate Order", [this] { duplicate(); });
    if (EnableTempBuddyMenu())
        option("Show in TempBuddy", [this] {
            openAddress(TempBuddy.serviceAddress + "/web/rec/displayJob/" + pdeTempBuddyId.GetEditText() + '/');
        });
}

void TfrmOrderMaster::SecurityChanged() {
    TBaseForm::SecurityChanged();
    const auto enable = [this](const char* item, const char* screen, bool sensible) {
        if (QAction* action = menu().MenuItemByCaption(item))
            action->setEnabled(!FWasNew && sensible && CanOpen(screen));
    };
    enable("ZentraMATCH", "ZM01", true);
    enable("Quick Assign", "QUICKASSIGN", !pdmeEndDate.GetDate().isValid() && pdcbEndReason.GetCDCode().isEmpty());
    btnRequirements.setEnabled(!FWasNew && CanOpen("VW84"));
    menu().OptionsMenu()->setEnabled(!FWasNew);
    if (QAction* copy = menu().SubItemByCaption("Options", "Duplicate Order"))
        copy->setEnabled(QORSecurityManager.HasObjectSecurity("DUPLICATEORDER"));
}

// --- Loading

void TfrmOrderMaster::LoadNew() {
    owner.Begin(divisionID_);
    pdeOrderType.Load("T");
    pdeTempBuddyId.Load("0");
    pdeQuantity.Load("1");
    time.weekly.Load("40");
    time.start.SetEditText(fieldSession().defaultTime);
    pddtTaken.Load(DateTimeText(QDateTime::currentDateTime()));
    for (TQORCombo* user : {&pdcbUserTaken, &pdcbUserOwner, &pdcbComUser}) User.SelectUser(*user);
    User.SelectBranch(pdcbBranch);
    takeFromDivision();
}

void TfrmOrderMaster::takeFromDivision() {
    const DivisionTerms& terms = owner.Terms();
    if (!terms.serviceUser.isEmpty()) pdcbUserOwner.SetEditText(terms.serviceUser);
    codes.industry.SetEditText(terms.industry);
    CommissionPlan.SetEditText(terms.commissionPlan);
    if (FWasNew) {
        pdcbUCState.SetEditText(terms.stateTax);
        pdcbLocalTax.SetEditText(terms.localTax);
    }
    billing.TakeProfile(terms.billingProfile);
}

void TfrmOrderMaster::profileChosen() {
    receivables.Show(billing.profile.GetEditText());
    if (FWasNew) fee.TakeFrom(billing.profile.GetEditText());
    for (TQORPanel* field : std::initializer_list<TQORPanel*>{&pdckAllowExpenses, &pdnumGroupID, &pdleApprover})
        field->SetEn(billing.HasWebTimecard());
}

void TfrmOrderMaster::AfterLoad() {
    profileChosen();
    approval.Show();
    showCaption();
    showCounts();
    showSchedule();
    enablePage(tsAssignments, !FWasNew);
}

void TfrmOrderMaster::FormShow() {
    TBaseForm::FormShow();
    owner.ShowAlert();
}

void TfrmOrderMaster::showCaption() {
    QString title = FCaptionHeader;
    if (!FWasNew) title += ' ' + PrimaryID();
    if (!owner.Terms().customerName.isEmpty()) title += " - " + owner.Terms().customerName;
    setWindowTitle(title);
}

void TfrmOrderMaster::showCounts() {
    lblShort.Load(ShortLabel(QORStrToInt(pdeQuantity.GetEditText()), QORStrToInt(pdlblActive.GetEditText()),
                             QORStrToInt(pdlblInProcessing.GetEditText()),
                             db1.Config(Key::IncludeSoftBookIntoCounts)));
}

// --- People and days

void TfrmOrderMaster::showSchedule() {
    const OrderSchedule schedule = FWasNew ? OrderSchedule{} : ScheduleOf(PrimaryID());
    const bool hasDays = schedule.start.isValid();
    days.Show(schedule);
    time.UseDays(hasDays);
    if (hasDays) time.total.Load(QString::number(schedule.hours));
    btnCalendar.setText(hasDays ? "Calendar" : "Use Advanced Scheduling");
    btnCalendar.setEnabled(!FWasNew && FbLocked && MaySave() && !pdmeEndDate.GetDate().isValid() &&
                           CanRequest<ScheduleDays>());
}

void TfrmOrderMaster::openCalendar() {
    Request(ScheduleDays{.order = PrimaryID(), .from = QDate::currentDate()});
    showSchedule();
}

void TfrmOrderMaster::assignmentsChanged() {
    const ResultSet now =
        db1.Query("SELECT Quantity_Active_Count, Assignment_Active_SoftBooked_Count, Status FROM OrderMaster WHERE " +
                  whereRecord());
    pdlblActive.Load(now.value(0, 0));
    pdlblInProcessing.Load(now.value(0, 1));
    pdcbStatus.Load(now.value(0, 2));
    showCounts();
    assignments.Refresh();
}

// --- The work site

void TfrmOrderMaster::lookUpSupplement() {
    if (const auto picked = LookUpWorksiteSupplement(owner.Terms().customer)) pdeSupplement.SetEditText(picked->id);
}

QString TfrmOrderMaster::supplementIsForeign() const {
    const QString id = pdeSupplement.GetEditText();
    if (id.isEmpty() || !pdeSupplement.CheckChange() ||
        db1.DoesTableRowExist(
            "WorksiteSupplement",
            QString("Supplement_ID = %1 AND Customer_ID = %2").arg(QuotedStr(id), QuotedStr(owner.Terms().customer))))
        return {};
    return "This worksite supplement does not exist for this customer.\rPlease use the lookup button for a valid "
           "supplement.";
}

// --- Saving, copying, closing

void TfrmOrderMaster::AfterSave(bool) {
    if (isKnownToTempBuddy() &&
        !OpenScreen({.screen = "TEMPBUDDY", .owner = PrimaryID(), .detail = "UPDATE", .context = "OM"}))
        inform("Order could not be sent to TempBuddy", "Information");
    const DivisionTerms& terms = owner.Terms();
    NewOrd(PrimaryID(), "T-" + terms.name);
}

bool TfrmOrderMaster::DeleteRecord() {
    Transaction transaction;
    db1.Execute("EXECUTE DELETE_ORDER " + QuotedStr(PrimaryID()));
    transaction.commit();
    inform("Delete successful");
    return true;
}

bool TfrmOrderMaster::FormCloseQuery() {
    return (FWasNew && !AnyChangesInsertModeOnly()) || TBaseForm::FormCloseQuery();
}

// Makes an unsaved copy of the order that is shown.
void TfrmOrderMaster::duplicate() {
    copies.From(PrimaryID());
    const QString before = windowTitle();
    FWasNew = true;
    SetIDVariablesAndLockRow({}, {});
    pdeTempBuddyId.SetEditText("0");
    pdcbStatus.SetEditText("1");
    User.SelectUser(pdcbUserTaken);
    pddtTaken.SetEditText(DateTimeText(QDateTime::currentDateTime()));
    time.start.SetEditText(fieldSession().defaultTime);
    for (TQORPanel* field : std::initializer_list<TQORPanel*>{&time.end, &time.endComment, &pdmeEndDate,
                                                              &pdcbEndReason, &pdmemoEndComment})
        field->Clear();
    pdckEngageLetter.SetChecked(false);
    pdeQuantity.SetEditText("1");
    for (TQORLabel* count : {&pdlblActive, &pdlblInProcessing}) count->Load("0");
    if (db1.Config(Key::DefaultRatesToZero)) rates.Set({});
    if (!db1.Config(Key::DuplicateBillingProfile)) billing.TakeProfile({});
    SetButtons(false);
    showCounts();
    showSchedule();
    enablePage(tsAssignments, false);
    setWindowTitle("--- Copied from " + before + " ---");
    time.start.FocusEdit();
    inform("Order has been duplicated");
}

void openOrder(const Opening& opening) {
    if (!opening.record.isEmpty() && !CheckBranchSecurity("OM", opening.record)) return;
    auto* order = ShowScreen<TfrmOrderMaster>(opening.record, opening.record, opening.owner);
    if (!order) return;
    if (opening.added) order->OnAdded = opening.added;
    if (!opening.detail.isEmpty()) order->openPage(opening.detail);
}

} // namespace

void RegisterOrderMaster() { RegisterOpener("OM01", openOrder); }

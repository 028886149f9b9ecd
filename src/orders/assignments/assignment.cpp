/*
 * Edits one temporary assignment: its schedule, rates, taxes, fees and end. Loading fills the
 * fields, then AfterLoad adds what depends on the employee, customer and order. Saving passes
 * through BeforeSave, which may refuse, SaveRecord, which takes a hold when dates change, and
 * AfterSave, which tells other windows and offers follow-up work. The flag isReopened_ carries the
 * taking back of an end from BeforeSave to AfterSave. The parts for days, rates and pay codes ask
 * the form for their keys through lambdas.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/date_time.h"
#include "controls/fields/key_edit.h"
#include "controls/fields/link_edit.h"
#include "controls/fields/memo.h"
#include "controls/fields/number_edit.h"
#include "controls/house_style.h"
#include "controls/widgets/side_menu.h"
#include "core/dates.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/sql.h"
#include "core/text.h"
#include "database/configuration.h"
#include "database/outside_services.h"
#include "database/record_facts.h"
#include "orders/assignments/agreed_terms.h"
#include "orders/assignments/ended_order.h"
#include "orders/assignments/mass_changes.h"
#include "orders/assignments/vendor_rates.h"
#include "orders/assignments/working_days.h"
#include "orders/screens.h"
#include "screens/dialogs/code_trees.h"
#include "screens/forms/record_form.h"
#include "screens/lists/record_list.h"
#include "screens/openers.h"
#include "screens/records/named_fields.h"
#include "screens/records/record_actions.h"
#include "screens/records/record_changes.h"
#include "screens/records/record_summary.h"
#include "screens/requests.h"
#include "screens/services/time_sheet_service.h"
#include "terms/assignment_gate.h"
#include "terms/commission_split.h"
#include "terms/health_care_fee.h"
#include "terms/hours.h"
#include "terms/other_pay_codes.h"
#include "terms/pay_bill_rates.h"
#include "terms/scheduled_time.h"

#include <QAction>
#include <QGroupBox>
#include <QLabel>
#include <QPushButton>

namespace {

// An employee on a temporary order: when, for how much, and how it ended.
class TfrmAssignment : public TBaseForm {
public:
    explicit TfrmAssignment(const QString& assignmentID) : TBaseForm("OA02", {"OrderAssignment", "Assignment_ID"}, assignmentID) {
        FFormName = "frmOrderAssignment";
    }
    QDate calendarDay; // on which that of its days opens; none: today

private:
    RecordSummary& memoEmployee = widget("memoEmployee", new RecordSummary(RecordSummary::EmployeeAddress));
    RecordSummary& memoDivision = widget("memoDivision", new RecordSummary(RecordSummary::DivisionAddress));

    // Members are initialised in the order in which they are declared, so these calls for pages,
    // groups and fields run from here down. Moving a line changes when its control is made.
    QWidget& tsMain = page("Main");
    QGroupBox& orderGroup = group("Order");
    TQORxEdit& pdeOrderID = field<TQORxEdit>("pdeOrderID", "Order ID", "Order_ID").required().readOnly().left().jump([this] {
        OpenScreen({.screen = "OM01", .record = order()});
    });
    TQORxEdit& pdeDivisionID = field<TQORxEdit>("pdeDivisionID", "Division ID", "Division_id").required().readOnly().right().jump([this] {
        OpenScreen({.screen = "DV02", .record = pdeDivisionID.GetEditText()});
    });
    QLabel& lblOrder = widget("lblOrder", new QLabel);

    QGroupBox& scheduleGroup = group("Schedule");
    QLabel& lblNumbers = widget("lblNumbers", new QLabel);
    ScheduledTime time{*this,
                       {.start = "pdStartDT",
                        .weekly = "pdeschedulehours",
                        .total = "pdnumScheduleTotalHours",
                        .comment = "pdeScheduleComment",
                        .end = "pdmeEstimateDate",
                        .endComment = "pdeEndComment"}};
    TQORCheckbox& pdckSoftAssignment = field<TQORCheckbox>("pdckSoftAssignment", "Soft Booked", "IsBookedSoft");
    QLabel& lblNoStateTax = widget("lblNoStateTax", new QLabel);
    // The keys are asked for at the time of use, because order and employee are not loaded yet
    // when this member is built.
    WorkingDays days{*this, [this] { return ScheduleDays{order(), PrimaryID(), employee(), calendarDay}; }};
    TaxesAndCommission taxes{*this};

    QWidget& tsRates = page("Rates");
    // The order's terms are fetched through terms() when the rates first need them, not when the
    // form opens.
    PayBillRates rates{*this, {"pdnumPayRate", "pdnumBillRate", "pdnumOTPayRate", "pdnumOTBillRate", "RateDTPay", "RateDTBill"}, [this] {
                           return terms();
                       }};
    // payCodes asks vendor, which is declared further down. The lambda may therefore run only
    // after the form has been built, not from within this constructor.
    OtherPayCodes otherRates{*this, [this] { return payCodes(); }};
    FeesAndInvoice fees{*this};
    TQORxEdit& pdeClassCode = field<TQORxEdit>("pdeClassCode", "Class Code", "ClassCode");
    VendorRates vendor{*this, {"pdnumVendorChargeRate", "pdnumVendorOTChargeRate"}};
    OtherPayCodes vendorRates{*this, [this] { return payCodes(); }, OtherPayCodes::OfVendor};
    QGroupBox& careGroup = group("ACA Fee");
    HealthCareFee care{*this};

    QWidget& tsAdditional = page("Additional");
    QGroupBox& endGroup = group("End");
    // A typed end date decides at once whether the calendar can still be opened.
    TQORxDate& pdmeActualDate =
        field<TQORxDate>("pdmeActualDate", "End Actual Date", "End_Actual_Date").onChange([this] { enableCalendar(); });
    // A reason without a date would be half an end, so choosing one makes the date required, and
    // clearing it lifts that again.
    TQORCombo& pdcbEndReason =
        field<TQORCombo>("pdcbEndReason", "End Reason", "End_Actual_Reason").codes("io_TerminationCode").onChange([this] {
            pdmeActualDate.SetRequired(hasEndReason());
        });
    TQORxMemo& pdmemoComment = field<TQORxMemo>("pdmemoComment", "End Comment", "End_Actual_Comment").lines(3).wide();
    QGroupBox& returnGroup = group("Return");
    TQORRadioButton& rbOK = mayReturn("rbOK", "OK to Send Back", 0);
    TQORRadioButton& rbNotToDivision = mayReturn("rbNotToDivision", "Do Not Send Back to Division", 1);
    TQORRadioButton& rbNotToCustomer = mayReturn("rbNotToCustomer", "Do Not Send Back to Customer", 2);
    TQORRadioButton& rbNotWanted = mayReturn("rbNotWanted", "Employee Request Not to Return", 3);
    // The four buttons share the column DNSBCode, and each stands for one of its values, so the
    // stored code selects one of them.
    TQORRadioButton& mayReturn(const char* name, const char* caption, int code) {
        return field<TQORRadioButton>(name, caption, "DNSBCode").selects(code);
    }
    QGroupBox& otherGroup = group("Other");
    TQORxEdit& pdeEmployeeID = field<TQORxEdit>("pdeEmployeeID", "Employee ID", "Employee_id").readOnly().jump([this] {
        OpenScreen({.screen = "EM01", .record = employee()});
    });
    TQORxEditKey& pdeSOC_Code =
        field<TQORxEditKey>("pdeSOC_Code", "SOC Code", "SOC_Code").keyOf("IO_SOCCode").length(4).wide().lookup([this] {
            LookUpCode(CodeTree::SOC, pdeSOC_Code);
        });
    TQORxEdit& pdeUserDefined1 = field<TQORxEdit>("pdeUserDefined1", "", "userdefined1");
    TQORxEdit& pdeUserDefined2 = field<TQORxEdit>("pdeUserDefined2", "", "userdefined2");
    TQORxEdit& pdeUserDefined3 = field<TQORxEdit>("pdeUserDefined3", "", "userdefined3");

    // Null when the configuration has no commissions on assignments, so it must be tested before
    // use.
    std::unique_ptr<CommissionPage> commissions{db1.Config(Key::AssignmentCommissions) ? new CommissionPage(*this, "OrderAssignment")
                                                                                       : nullptr};

    QWidget& tsCredentials = page("Credentials");
    // Shows the employee's credentials, not something of the assignment; the key is therefore the
    // employee's.
    RecordList credentials{
        *this, "gridCredentials", "GRID_vwEmployeeCredential", {"credential", "credentials", "for this employee"}, [this] {
            return employee();
        }};

    // Only read, or written by others.
    TQORxEdit& pdedCustomer = field<TQORxEdit>("pdedCustomer", "", "Customer_ID").notSaved().hidden();
    // Read with the record and kept out of the save, so that a number written by others meanwhile
    // isn't overwritten with an old one.
    TQORxEdit& pdTempBuddyId = field<TQORxEdit>("pdTempBuddyId", "", "TempBuddyId").notSaved().hidden();
    TQORLinkEdit& employeeMail = field<TQORLinkEdit>("employeeMail", "", "").notSaved().hidden();
    std::optional<RateTerms> terms_; // of the order, once somebody reckons with them
    bool isReopened_ = false;        // by this save

    QString order() const { return pdeOrderID.GetEditText(); }
    QString employee() const { return pdeEmployeeID.GetEditText(); }
    bool hasEndReason() const { return !pdcbEndReason.GetCDCode().isEmpty(); }
    // An empty or zero number means that the assignment has not been sent there.
    bool isKnownToTempBuddy() const { return QORStrToInt(pdTempBuddyId.GetEditText()) > 0; }
    OtherPayCodes::Keys payCodes() const { return {order(), PrimaryID(), vendor.HasVendor()}; }
    // The reference points into terms_ and holds until ReadRecord resets it, so callers shouldn't
    // keep it across a reload.
    const RateTerms& terms() {
        if (!terms_) terms_ = TermsOfOrder(order());
        return *terms_;
    }

    void FormCreate() override {
        time.endComment.SetMaxLength(254);
        employeeMail.SetEditType(TQORLinkEdit::edMail);
        if (!db1.Config(Key::IncludeSoftBookIntoCounts)) pdckSoftAssignment.SetLabel("In Processing");
        NameFields({{pdeUserDefined1, "Assignment_UD_1"}, {pdeUserDefined2, "Assignment_UD_2"}, {pdeUserDefined3, "Assignment_UD_3"}});
        for (QLabel* numbers : {&lblOrder, &lblNumbers}) setHouseMark(numbers, "quiet", true);
        setHouseMark(&lblNoStateTax, "warning", true);
        lblNoStateTax.setWordWrap(true);
        // Having a vendor is part of the keys that both lists of pay codes use, so both must be
        // read again when the vendor changes.
        vendor.OnVendor = [this] {
            otherRates.Refresh();
            vendorRates.Refresh();
        };
        // Runs after days have been planned. The schedule and the numbers are shown anew first;
        // then start, end and hours are taken from the planned shifts.
        days.OnPlanned = [this] {
            showSchedule();
            showNumbers(db1.Query(numbers()));
            // Read before TakeDays, which may replace the start by the first planned shift.
            const QDateTime begun = QORStrToDateTime(time.start.GetEditText());
            time.TakeDays(days.firstShift, days.lastShift, HoursOnDays(PrimaryID()));
            // The old start is put back only if it is earlier than both now and the start of the
            // order's schedule. With a schedule from 10 March and today 12 March, a start on 3
            // March is kept, while one on 11 March gives way to the first shift.
            if (begun < std::min(QDateTime::currentDateTime(), ScheduleOf(order()).start)) // he has worked there by the week
                time.start.SetEditText(DateTimeText(begun));
        };
        // The employee goes along as owner, since the row itself only gives the key of the
        // credential.
        connect(&credentials.grid, &TQORGridSQL::doubleClicked, this,
                handler([this] { OpenScreen({.screen = "EM33", .record = credentials.grid.RowKey(), .owner = employee()}); }));
    }

    // What its billing profile demands by now is asked for with the next save.
    bool AnythingToLose() override { return ChangesMade() && AnythingTyped(); }

    void MakeMenu() override {
        TBaseForm::MakeMenu();
        // Reads the key when an action is chosen, so the menu entries stay right for whatever
        // record is loaded by then.
        const auto id = [this] { return PrimaryID(); };
        menu().addSection(menu().OptionsMenu(), "RAVLS");
        AddRecordActions(menu(), TQORContext::Assignment, {2, 3, 4, 5}, id);
        menu().addSection(menu().OptionsMenu(), "Other");
        AddRecordActions(menu(), TQORContext::Assignment, {6, 15, 7}, id);
        // Needs both the right to open the export screen and a configured server; otherwise the
        // entry is there but disabled.
        option("E&xport to Prognos...", [this] {
            OpenScreen({.screen = "SY05", .record = PrimaryID()});
        })->setEnabled(CanOpen("SY05") && !db1.Config(Key::PrognosServer).isEmpty());
        // The entry is made only where the service is in use. Whether this assignment can be shown
        // there is settled in SecurityChanged.
        if (EnableTempBuddyMenu())
            option("Send To TempBuddy", [this] {
                openWebAddress(TempBuddy.serviceAddress + "/web/rec/display/assignment/" + pdTempBuddyId.GetEditText() + '/');
            });
        AddLetterActions(menu(), "OA", id, employeeMail);
    }

    // Finds the menu entries by their captions, which must stay the same as where they are made.
    void SecurityChanged() override {
        TBaseForm::SecurityChanged();
        // Where soft bookings don't count, one that is still soft can't be converted; where they
        // do count, the right alone decides.
        menu().Enable("Options", "Convert To Career Order",
                      MayAdd("CONVERT") && (db1.Config(Key::IncludeSoftBookIntoCounts) || !pdckSoftAssignment.GetChecked()));
        menu().Enable("Options", "Send To TempBuddy", isKnownToTempBuddy());
        enableCalendar();
    }

    bool ReadRecord() override {
        // The reload may bring changed data, so the terms are dropped and fetched again on the
        // next use.
        terms_.reset();
        return TBaseForm::ReadRecord();
    }

    // The order matters: showSchedule decides whether the group of days is hidden, and the last
    // step relies on that.
    void AfterLoad() override {
        memoEmployee.Show(employee());
        memoDivision.Show(pdeDivisionID.GetEditText());
        pdmeActualDate.SetRequired(hasEndReason());
        showFacts();
        showSchedule();
        // Asks isHidden and not isVisible, because Qt also reports a widget as not visible while
        // its page or window isn't shown.
        if (!days.group.isHidden()) time.total.Load(QString::number(HoursOnDays(PrimaryID()))); // they may have changed
    }

    // What follows from the employee, the customer, the order and the assignment's own numbers.
    void showFacts() {
        // Three statements go to the server in one trip, and their answers are taken by position:
        // 0 the facts, 1 the numbers, 2 the summary of the order. Another statement in between
        // would shift them. The values are passed in a single call of arg, so a percent sign in
        // one of them isn't taken for a placeholder.
        const auto answers =
            db1.QueryAll(QString("SELECT RTRIM(EM.First_Name) + ' ' + RTRIM(EM.Last_Name), EM.InternetSMTPEmail, CM.Customer_Name, "
                                 "CM.DoNotService, (SELECT COUNT(*) FROM EmployeePRState WHERE Employee_ID = EM.Employee_ID) "
                                 "FROM EmployeeMaster EM LEFT JOIN CustomerMaster CM ON CM.Customer_ID = %2 "
                                 "WHERE EM.Employee_ID = %1\n%3\nEXECUTE ep_get_order 'ASSIGNSUMMARY', %4")
                             .arg(QuotedStr(employee()), QuotedStr(pdedCustomer.GetEditText()), numbers(), QuotedStr(order())));
        const ResultSet& facts = answers.at(0);
        QString title = QString("%1 %2 - %3").arg(FCaptionHeader, PrimaryID(), facts.value(0, 0));
        // The customer comes from a LEFT JOIN, so the employee is still found if there is none;
        // the title then ends with his name.
        if (const QString customer = facts.value(0, 2); !customer.isEmpty()) title += " at " + customer;
        setWindowTitle(title);
        employeeMail.Load(facts.value(0, 1));
        showNumbers(answers.at(1));
        lblOrder.setText(answers.at(2).joined(0, "    ").trimmed());

        // Both conditions must hold: the customer is marked and an end reason is stored. Without a
        // reason the two fields stay open, so that the assignment can still be ended.
        const bool endIsFixed = facts.value(0, 3) == "1" && hasEndReason();
        for (TQORPanel* field : std::initializer_list<TQORPanel*>{&pdcbEndReason, &pdmeActualDate}) {
            field->SetEn(!endIsFixed);
            // The hint is emptied in the other case, because the same window may have shown it for
            // the record before.
            field->setToolTip(endIsFixed ? "Disabled because this customer is designated \"Do Not Service\"" : "");
        }
        // Counts the employee's state tax rows: none of them, together with the configuration
        // switch, brings the warning and locks the soft booking.
        const bool noStateTax = facts.value(0, 4) == "0" && db1.Config(Key::StopNoStateTaxHardBookAssignments);
        lblNoStateTax.setText(noStateTax ? "Can't change this assignment to hard booked or make any changes because "
                                           "the employee has no state tax information."
                                         : "");
        lblNoStateTax.setVisible(noStateTax);
        pdckSoftAssignment.SetEn(!noStateTax);
        if (noStateTax) FbLocked = false; // it may only be looked at
    }

    // The same call serves twice: as text within the larger query of showFacts, and alone after
    // days have been planned.
    QString numbers() const { return QString("EXECUTE OA_NUMBERS_MSG %1, 'L'").arg(QuotedStr(PrimaryID())); }
    void showNumbers(const ResultSet& line) { lblNumbers.setText(line.joined(0, " ").trimmed()); }

    // An order with a start in its schedule is worked by single days, others by the week. The time
    // fields are switched over in both cases; the days are loaded only if there are some.
    void showSchedule() {
        const bool hasDays = ScheduleOf(order()).start.isValid();
        time.UseDays(hasDays);
        days.group.setVisible(hasDays);
        if (hasDays) days.Show(PrimaryID(), employee());
    }
    bool isStillOpen() const { return db1.DoesTableRowExist("AssignmentToday", QString("IsOpen = 1 AND ") + whereRecord()); }
    void enableCalendar() {
        const QDate end = pdmeActualDate.GetDate();
        // An end before today closes the calendar; an end today or later, or none, leaves it open
        // to those who may change the record.
        days.open.setEnabled(MayChange() && !(end.isValid() && end < QDate::currentDate()));
    }

    // Whose end is taken back is assigned once more, and who stays longer may be expected elsewhere.
    bool BeforeSave() override {
        // Runs before the checks below, one of which may refuse the save.
        days.TakeAgain();
        // True only if an end date was there and has been cleared. It is set anew with every save,
        // so nothing is left over from the one before.
        isReopened_ = pdmeActualDate.CheckChange() && !pdmeActualDate.HasValue();
        // The order must still take people. After that the user is asked only if this assignment
        // no longer counts as open today and the employee has another open one.
        if (isReopened_)
            return OrderTakesPeople(order()) && (isStillOpen() || LookAtAssignment(order(), employee()).OpenAssignments() == 0 ||
                                                 confirm("Employee is currently assigned.\r\rOpen this assignment again ?"));
        // Dates are checked only for an assignment without an actual end whose start or estimated
        // end has changed; any other save passes straight on.
        return pdmeActualDate.HasValue() || !(time.start.CheckChange() || time.end.CheckChange()) ||
               MayLast({PrimaryID()}, time.start.GetSQLText(), time.end.GetSQLText());
    }

    bool SaveRecord() override {
        // The fields that decide whether and when the employee is taken; a change of rates or
        // comments alone needs no hold.
        const std::initializer_list<TQORPanel*> when = {&time.start, &time.end, &pdmeActualDate, &pdckSoftAssignment};
        // The hold must come before the record is written; taken afterwards it would no longer
        // keep a simultaneous booking apart from this one.
        if (std::ranges::any_of(when, &TQORPanel::GetDataValueChanged)) // who is just giving him other work learns of it
            db1.Execute(QString("EXECUTE HOLD_ORDER_AND_EMPLOYEE %1, %2").arg(QuotedStr(order()), QuotedStr(employee())));
        return TBaseForm::SaveRecord();
    }

    void AfterSave(bool) override {
        // Sent after each save, whatever was changed, so lists that show the employee may read him
        // again.
        recordChanges.Tell("EmployeeMaster", employee(), this); // knows how many assignments he has
        if (isKnownToTempBuddy()) UpdateTimeSheetService(TQORContext::Assignment, PrimaryID());
        // Asked only after a reopening, and after the save, so that the numbers already include
        // this assignment. An empty answer means there is nothing to tell.
        if (const QString tooMany = isReopened_ ? db1.ExecuteCommand("EXECUTE OA_NUMBERS_MSG " + QuotedStr(PrimaryID()) + ", 'D'") : "";
            !tooMany.isEmpty())
            inform(tooMany); // others have taken the place
        // Only for orders with single days: the dates are back, but the days given up with the
        // former end are not.
        if (isReopened_ && !days.group.isHidden() &&
            confirm("This employee was taken off the days after the former end.\r\rChoose the days anew ?")) {
            days.open.click();
            // Choosing days may change start, end and hours in the fields, which then need a save
            // of their own. That save passes through BeforeSave again, which works out isReopened_
            // afresh.
            if (ChangesMade()) Save();
        }
        // The offer to close the order makes sense only when this assignment has ended, so without
        // an end date the work stops here.
        if (!pdmeActualDate.GetDate().isValid()) return; // its order has work
        OfferToCloseOrder(order(), "There are no more open assignments for this order.\r\n"
                                   "     Would you like to also close the order?\r\n\r\n"
                                   "This will take you to the order ending fields\r\n"
                                   " on the order master if you select 'Yes'.\r\n");
    }

    // Deleting and correcting the employee's availability belong together, so both are done in one
    // transaction. Other windows hear of it after the commit, when the assignment is really gone.
    bool DeleteRecord() override {
        Transaction transaction;
        db1.Execute(QString("EXECUTE DELETE_ASSIGNMENT %1\nEXECUTE FIX_AVAILABILITY_BITMASK %2")
                        .arg(QuotedStr(PrimaryID()), QuotedStr(employee())));
        transaction.commit();
        recordChanges.Tell("EmployeeMaster", employee(), this);
        // Told without a key, since entries in both may have gone along with the assignment and
        // their keys are not known here.
        for (const char* its : {"History", "Planner"}) recordChanges.Tell(its);
        return true;
    }
};

} // namespace

void RegisterAssignment() {
    RegisterOpener("OA02", [](const Opening& opening) {
        // Without a record there is nothing to show, as this screen doesn't create assignments;
        // without the right to its branch nothing opens either.
        if (opening.record.isEmpty() || !CheckBranchSecurity("OA", opening.record)) return;
        // ShowScreen may return null. The day is set only after the window is shown, which is
        // early enough because the calendar asks for it on use.
        if (auto* assignment = ShowScreen<TfrmAssignment>(opening.record, opening.record))
            assignment->calendarDay = QORStrToDate(opening.detail);
    });
}

/*
 * Asks for changes to several assignments and writes them in one go. The dialogs return their
 * answer as SQL settings or as values to build them from, and an unset optional when cancelled;
 * ChangeAssignments() then puts the settings into a single UPDATE. AreFree() guards this path more
 * than once, at the dialog's OK and again right before writing. Followers and OfferDaysToPeople()
 * work from the order instead: they find the people whom a change of the order concerns and offer
 * to change their assignments as well.
 */
#include "orders/assignments/mass_changes.h"

#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/memo.h"
#include "controls/fields/number_edit.h"
#include "controls/widgets/side_menu.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/sql.h"
#include "platform/calculator.h"
#include "screens/forms/dialog_form.h"
#include "screens/forms/record_use.h"
#include "screens/records/record_actions.h"
#include "screens/records/record_changes.h"
#include "screens/session/user.h"
#include "screens/wait_cursor.h"
#include "terms/pay_bill_rates.h"

#include <QGroupBox>
#include <QLabel>
#include <QRadioButton>
#include <algorithm>

// Zero means different things: adjusting by 0.00 changes nothing, but setting a rate to 0.00 does.
// A rate that isn't set never counts.
bool RateChange::ChangesAny() const {
    const auto is = [this](const std::optional<Currency>& rate) { return rate && (!adjusts || *rate != Currency{}); };
    return is(pay) || std::any_of(bill.begin(), bill.end(), is);
}

// With an adjustment of 1.00 and a regular pay of 20.00, the regular pay becomes 21.00, overtime
// 31.50 and double time 42.00. The right sides all read the old RateRGPay, so the 1.00 isn't added
// twice. Overtime and double-time pay are overwritten whenever the regular pay is given, whereas
// the bill rates change one by one.
QString RateChange::Settings() const {
    const auto value = [this](const char* column, Currency amount) {
        return (adjusts ? QString(column) + " + " : QString()) + FixedText(amount, false);
    };
    QStringList settings;
    if (pay)
        settings +=
            QString("RateRGPay = %1, RateOTPay = ROUND((%1) * 1.5, 2), RateDTPay = ROUND((%1) * 2.0, 2)").arg(value("RateRGPay", *pay));
    // Indexed by the band, so the columns must stand in the order of the bands' values.
    constexpr const char* columns[] = {"RateRGBill", "RateOTBill", "RateDTBill"};
    for (const RateBand band : {RG, OT, DT})
        if (bill[band]) settings += QString("%1 = %2").arg(columns[band], value(columns[band], *bill[band]));
    return settings.join(", ");
}

namespace {

// One of the two ways to say the new rates.
struct RateFields {
    struct Words {
        const char* name;
        const char *pay, *regular, *overtime, *doubleTime;
    };
    RateFields(FormFields& form, const Words& words) : pay(form.field<TQORNumEdit>(words.name, words.pay).money().notSaved().left()) {
        const char* const captions[] = {words.regular, words.overtime, words.doubleTime};
        for (const RateBand band : {RG, OT, DT}) {
            // The prefix keeps the two sets of fields apart within one form: band value 0 gives
            // "SetBill1" with "SetBill1Box" in one, "AdjustBill1" with "AdjustBill1Box" in the
            // other.
            const std::string name = std::string(words.name) + "Bill" + char('1' + band);
            TQORCheckbox& box = form.field<TQORCheckbox>((name + "Box").c_str(), captions[band]).notSaved().left();
            TQORNumEdit& rate = form.field<TQORNumEdit>(name.c_str(), "").money().notSaved().right();
            bill[band] = {&box, &rate};
        }
    }
    void Enable(bool chosen) {
        pay.SetEn(chosen);
        for (const auto& [box, rate] : bill) {
            // Ticks of the way not chosen are dropped, so they don't come back when the user
            // switches again. The amounts stay.
            if (!chosen) box->SetChecked(false);
            box->SetEn(chosen);
            rate->SetEn(chosen);
        }
    }
    RateChange Get(bool adjusts) const {
        RateChange change{adjusts};
        for (const RateBand band : {RG, OT, DT})
            if (bill[band].first->GetChecked()) change.bill[band] = Currency::from(bill[band].second->GetValue());
        const Currency paid = Currency::from(pay.GetValue());
        // ChangesAny() sees just the bill rates here, as the pay isn't set yet. With a bill rate
        // set to 45.00 and the pay left at 0.00, the pay stays out of the change. With no box
        // ticked, 0.00 is taken as the pay, which either leads to the question in
        // Tfrmchgpaybill::bSaveClick() or, as an adjustment, to no change at all.
        if (paid != Currency{} || !change.ChangesAny()) change.pay = paid; // who only ticks a bill rate leaves the pay
        return change;
    }

    TQORNumEdit& pay;
    std::array<std::pair<TQORCheckbox*, TQORNumEdit*>, 3> bill{};
};

// Closes when the assignments are free to be changed. Until then, what was typed stays.
class MassChangeForm : public TBaseOKCancelForm {
public:
    MassChangeForm(const char* screenID, const QStringList& assignments) : TBaseOKCancelForm(screenID), assignments_(assignments) {}

protected:
    void bSaveClick() override {
        // Without the call to the base the dialog stays open, and the user can press OK again
        // later.
        if (AreFree(assignments_)) TBaseOKCancelForm::bSaveClick();
    }

private:
    const QStringList assignments_;
};

class Tfrmchgpaybill : public MassChangeForm {
public:
    explicit Tfrmchgpaybill(const QStringList& assignments) : MassChangeForm("CE03", assignments) {}
    RateChange Change() const { return rbSet.isChecked() ? set.Get(false) : adjust.Get(true); }

private:
    // Members are initialised in the order of their declaration, so the form receives its fields
    // and the group in just this order.
    QRadioButton& rbSet = widget("rbSet", new QRadioButton("Change rates to &specific amounts"));
    RateFields set{*this,
                   {"Set", "Set Regular Pay rates to:", "Set Regular Bill rates to:", "Set Overtime Bill rates to:",
                    "Set Double Time Bill rates to:"}};
    QGroupBox& adjustGroup = group("");
    QRadioButton& rbAdjust = widget("rbAdjust", new QRadioButton("&Adjust rates based on their current amounts"));
    RateFields adjust{*this,
                      {"Adjust", "Adjust Regular Pay rates by:", "Adjust Regular Bill rates by:", "Adjust Overtime Bill rates by:",
                       "Adjust Double Time Bill rates by:"}};

    void FormCreate() override {
        menu().addItem("Calculator", [] { ShowCalculator(); });
        // Only specific amounts are held to this: an adjustment may be negative, to lower the
        // rates.
        RefuseNegative(set.pay);
        for (const auto& [box, rate] : set.bill) RefuseNegative(*rate);
        for (QRadioButton* choice : {&rbSet, &rbAdjust}) {
            choice->setAutoExclusive(false); // they stand in different groups
            // Without Qt's own exclusion a click on the chosen button would switch it off.
            // choose() sets both buttons anew, so exactly one is on after each click.
            connect(choice, &QRadioButton::clicked, this, handler([this, choice] { choose(choice == &rbSet); }));
        }
        choose(true);
    }
    void choose(bool specific) {
        rbSet.setChecked(specific);
        rbAdjust.setChecked(!specific);
        set.Enable(specific);
        adjust.Enable(!specific);
        (specific ? set : adjust).pay.FocusEdit();
    }
    void bSaveClick() override {
        // An unset pay doesn't equal zero, so who changes just bill rates isn't asked. Answering
        // no leads back to the field with the dialog still open.
        if (const RateChange change = Change();
            !change.adjusts && change.pay == Currency{} && !confirm("The regular pay is $0.00.\r\rSet the pay of these people to zero?"))
            return set.pay.FocusEdit();
        MassChangeForm::bSaveClick();
    }
};

class TfrmCloseAssignments : public MassChangeForm {
public:
    TfrmCloseAssignments(const QStringList& assignments, const QDate& proposed)
        : MassChangeForm("CE01", assignments), proposed_(proposed) {}
    QString Settings() const {
        // All four columns are written for every assignment, so an empty comment or an unticked
        // box replaces what was there before.
        return QString("End_Actual_Date = %1, End_Actual_Reason = %2, End_Actual_Comment = %3, DNSBCode = %4")
            .arg(pdmeActualDate.GetSQLText(), pdcbEndReason.GetSQLText(), pdmemoComment.GetSQLText(),
                 pdckNotToReturn.GetChecked() ? "3" : "0");
    }

private:
    const QDate proposed_;
    QLabel& lblAll = widget("lblAll", new QLabel("Close All of the Selected Assignments with the following information:"));
    TQORxDate& pdmeActualDate = field<TQORxDate>("pdmeActualDate", "End Actual Date").required().left();
    TQORCombo& pdcbEndReason = field<TQORCombo>("pdcbEndReason", "End Reason").codes("io_TerminationCode").required().right();
    TQORxMemo& pdmemoComment = field<TQORxMemo>("pdmemoComment", "End Comment").length(254).lines(4).wide();
    TQORCheckbox& pdckNotToReturn = field<TQORCheckbox>("pdckNotToReturn", "Employee Request Not to Return").left();

    void FormCreate() override {
        pdcbEndReason.AllowClear = false;
        pdmeActualDate.SetDate(proposed_);
    }
    void bSaveClick() override {
        // The date is looked at first, and the first gap gets the message and the focus. The check
        // for free assignments runs only once both are filled.
        for (const auto& [field, text] : {std::pair<TQORPanel*, const char*>{&pdmeActualDate, "date"}, {&pdcbEndReason, "reason"}})
            if (!field->HasValue()) {
                inform(QString("Please enter the end actual %1.").arg(text));
                return field->FocusEdit();
            }
        MassChangeForm::bSaveClick();
    }
};

class TfrmChangePONumber : public MassChangeForm {
public:
    TfrmChangePONumber(const QStringList& assignments, const QString& before) : MassChangeForm("UA01", assignments) {
        pdeNumber.Load(before);
    }
    QString Number() const { return pdeNumber.GetEditText(); }

private:
    TQORxEdit& pdeNumber = field<TQORxEdit>("pdeNumber", "Enter New PO Number for Assignments:").length(50).wide();
};

} // namespace

std::optional<RateChange> AskRateChange(const QStringList& assignments) {
    Tfrmchgpaybill dialog(assignments);
    if (dialog.ShowModal() != QDialog::Accepted) return {};
    return dialog.Change();
}

std::optional<QString> AskEnd(const QStringList& assignments, const QDate& proposed) {
    // The answer is read from the fields after the dialog has closed, so it must be fetched while
    // this object still exists. The other two questions work alike.
    TfrmCloseAssignments dialog(assignments, proposed);
    if (dialog.ShowModal() != QDialog::Accepted) return {};
    return dialog.Settings();
}

// An emptied field is an answer too: it comes back as a set optional with an empty text, unlike
// Cancel, which comes back unset.
std::optional<QString> AskPurchaseOrder(const QStringList& assignments, const QString& before) {
    TfrmChangePONumber dialog(assignments, before);
    if (dialog.ShowModal() != QDialog::Accepted) return {};
    return dialog.Number();
}

// An empty list counts as not free. That keeps the functions below from building an IN list out of
// nothing.
bool AreFree(const QStringList& assignments) { return !assignments.isEmpty() && NobodyWorksOn(TQORContext::Assignment, assignments); }

// Both from and until are SQL expressions, evaluated for each assignment, so a column name such as
// Start_DateTime will do. Only work that the new period newly touches is listed: if an end moves
// from March 10 to March 20, a job elsewhere from March 15 to 25 is named, but one from March 5 to
// 25 isn't, as it overlapped before. The added day makes the last day count in full. Assignments
// of orders found in ORDER_SCHEDULE are not looked at.
bool MayLast(const QStringList& assignments, const QString& from, const QString& until) {
    const QStringList elsewhere =
        db1.Query(
               QString("SELECT RTRIM(EM.First_Name) + ' ' + RTRIM(EM.Last_Name) + ', order ' + THERE.Order_ID + ' from ' + "
                       "CONVERT(varchar(10), MIN(THERE.Start_DateTime), 101) "
                       "FROM (SELECT Assignment_ID, Employee_ID, Start_DateTime, End_Estimate_Date, CONVERT(datetime, %1) AS NewStart, "
                       "CONVERT(datetime, %2) AS NewEnd FROM OrderAssignment WHERE Assignment_ID IN (%3) "
                       "AND Order_ID NOT IN (SELECT Order_ID FROM ORDER_SCHEDULE)) HERE "
                       "CROSS APPLY (SELECT * FROM EmployeeWork WHERE Employee_ID = HERE.Employee_ID AND Assignment_ID <> "
                       "HERE.Assignment_ID AND Start_DateTime < DATEADD(day, 1, HERE.NewEnd) AND End_DateTime > HERE.NewStart "
                       "AND NOT (Start_DateTime < DATEADD(day, 1, HERE.End_Estimate_Date) AND End_DateTime > HERE.Start_DateTime)) THERE "
                       "INNER JOIN EmployeeMaster EM ON EM.Employee_ID = HERE.Employee_ID "
                       "GROUP BY EM.Employee_ID, EM.First_Name, EM.Last_Name, THERE.Order_ID")
                   .arg(from, until, BuildSQLInList(assignments)))
            .texts();
    // Without a conflict nobody is asked. Otherwise the user decides, seeing ten entries at the
    // most.
    return elsewhere.isEmpty() ||
           confirm("Somebody also works elsewhere during that time:\r\r" + elsewhere.mid(0, 10).join('\r') + "\r\rContinue ?");
}

static void tellChanged() {
    recordChanges.Tell("OrderAssignment"); // the order's screen refreshes its list, too
    recordChanges.Tell("EmployeeMaster");
}

// The settings go into the statement as they are, so they must be valid SQL, not empty, with texts
// already quoted by the caller. Being one statement, the UPDATE changes all of the assignments or
// none.
bool ChangeAssignments(const QStringList& assignments, const QString& settings) {
    if (!AreFree(assignments)) return false;
    const WaitCursor wait;
    db1.Execute(QString("UPDATE OrderAssignment SET %1 WHERE Assignment_ID IN (%2)").arg(settings, BuildSQLInList(assignments)));
    HistoryStartJob("1");
    tellChanged();
    return true;
}

bool DeleteAssignments(const QStringList& assignments) {
    if (!AreFree(assignments)) return false;
    const WaitCursor wait;
    Transaction transaction;
    for (const QString& assignment : assignments) db1.Execute("EXECUTE DELETE_ASSIGNMENT " + QuotedStr(assignment));
    // The commit follows the last deletion, and the lists are told after it, so that they don't
    // reload rows about to vanish.
    transaction.commit();
    tellChanged();
    for (const char* theirs : {"History", "Planner"}) recordChanges.Tell(theirs);
    return true;
}

QString HoursUntil(const QString& end) {
    return QString("Schedule_Weekly_Hours * CASE WHEN DATEDIFF(day, Start_DateTime, %1) < 11 THEN 1 "
                   "ELSE ROUND(DATEDIFF(day, Start_DateTime, %1) / 7.0, 0) END")
        .arg(end);
}

static constexpr const char* endColumn = "End_Estimate_Date";

// Compares each open assignment with what OrderMaster holds at this moment, so it must run while
// the former values are still stored there. NULL and 0 are taken as equal.
Followers::Followers(const QString& orderID, const QList<Change>& changes) : order_(orderID) {
    // Without a change the SELECT below would end its column list with a comma.
    if (changes.isEmpty()) return;
    QStringList isSame;
    for (const Change& change : changes) // who has given notice gets new rates until he leaves
        isSame += QString("CASE WHEN ISNULL(OA.%1, 0) = ISNULL(OM.%1, 0)%2 THEN 1 ELSE 0 END")
                      .arg(change.column, change.column == endColumn ? " AND OA.End_Actual_Date IS NULL" : "");
    const ResultSet open =
        db1.Query(QString("SELECT OA.Assignment_ID, %1 FROM AssignmentToday OA INNER JOIN OrderMaster OM ON OM.Order_ID = "
                          "OA.Order_ID WHERE OA.IsOpen = 1 AND OM.Order_ID = %2")
                      .arg(isSame.join(", "), QuotedStr(orderID)));
    for (int i = 0; i < changes.size(); ++i) {
        QStringList who;
        // Column 0 is the key and change i stands in column i + 1. A change that nobody follows is
        // dropped, and if none is left, Offer() does nothing.
        for (int row = 0; row < open.rowCount(); ++row)
            if (open.value(row, i + 1) == u"1") who += open.value(row, 0);
        if (!who.isEmpty()) all_.append({changes[i], who});
    }
}

void Followers::Offer() const {
    QStringList who, settings, what;
    for (const auto& [change, theirs] : all_) {
        const bool isEnd = change.column == endColumn;
        for (const QString& one : theirs)
            if (!who.contains(one)) who += one;
        if (const QString name = isEnd ? "end" : "rates"; !what.contains(name)) what += name;
        const auto set = [&](const QString& column, const QString& value) {
            // One UPDATE covers everybody in who, so each column is guarded by its own list. If
            // one person follows the pay and another the pay and the end, the first keeps his end
            // through the ELSE.
            settings += QString("%1 = CASE WHEN Assignment_ID IN (%2) THEN %3 ELSE %1 END").arg(column, BuildSQLInList(theirs), value);
        };
        set(change.column, change.value);
        if (isEnd) set("ScheduleHoursTotal", HoursUntil(change.value));
    }
    if (who.isEmpty()) return;
    const QStringList names = db1.Query("SELECT RTRIM(EM.First_Name) + ' ' + RTRIM(EM.Last_Name) FROM OrderAssignment OA INNER JOIN "
                                        "EmployeeMaster EM ON EM.Employee_ID = OA.Employee_ID WHERE OA.Assignment_ID IN (" +
                                        BuildSQLInList(who) + ") ORDER BY EM.Last_Name, EM.First_Name")
                                  .texts();
    const QString left = QString("%1 on this order still %2 the former %3:\r\r%4")
                             .arg(who.size() == 1 ? "One person" : QString("%L1 people").arg(who.size()), who.size() == 1 ? "has" : "have",
                                  what.join(" and "), names.mid(0, 10).join('\r'));
    if (!MayWriteIn("OA02")) return inform(left);
    if (!confirm(left + "\r\rWould you like to change these assignments, too?")) return;
    // Every new end is checked before anything is written, so a single no leaves all assignments
    // as they were, the rates included.
    for (const auto& [change, theirs] : all_)
        if (change.column == endColumn && !MayLast(theirs, "Start_DateTime", change.value)) return;
    ChangeAssignments(who, settings.join(", "));
}

// An order that isn't in ORDER_SCHEDULE counts zero people and ends here silently.
void OfferDaysToPeople(const QString& orderID) {
    const int people = db1.ExecuteCommand("SELECT COUNT(*) FROM AssignmentToday WHERE IsOpen = 1 AND Order_ID IN (SELECT Order_ID FROM "
                                          "ORDER_SCHEDULE) AND Order_ID = " +
                                          QuotedStr(orderID))
                           .toInt();
    if (people == 0) return;
    const QString left = people == 1 ? "One person on this order works on none of its days yet."
                                     : QString("%L1 people on this order work on none of its days yet.").arg(people);
    if (!MayWriteIn("OA02")) return inform(left);
    if (!confirm(left + "\r\rWould you like to assign the days, too?")) return;
    db1.Execute("EXECUTE ORDER_SCHEDULE_TAKE_PEOPLE " + QuotedStr(orderID));
    // The procedure bypasses ChangeAssignments(), so the lists have to be told here.
    tellChanged();
}

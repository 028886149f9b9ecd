#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/date_time.h"
#include "controls/fields/memo.h"
#include "controls/fields/number_edit.h"
#include "controls/grid/grid.h"
#include "controls/widgets/late_label.h"
#include "controls/widgets/side_menu.h"
#include "core/handler.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "database/record_facts.h"
#include "orders/career/career_master.h"
#include "orders/parts/library_job.h"
#include "orders/screens.h"
#include "orders/temporary/order_master.h"
#include "screens/forms/dialog_form.h"
#include "screens/openers.h"
#include "screens/records/record_actions.h"
#include "screens/requests.h"
#include "screens/session/user.h"
#include "screens/wait_cursor.h"

#include <QAction>
#include <QGroupBox>

namespace {

// What is listed, for as long as the program runs.
struct {
    enum Whose { Everybodys, OfUser, OfBranch } whose = OfUser;
    enum Types { Temporary, Career, Both } types = Temporary;
    bool libraryOnly = true;
} filter;

// An earlier order, picked and adjusted, becomes a new one.
class TfrmAsapOrder : public TBaseOKCancelForm {
public:
    TfrmAsapOrder(const QString& division, const QString& contact) : TBaseOKCancelForm("OM16"), division_(division), contact_(contact) {}

    std::function<void()> Next; // once it is closed: what it opens is no part of it

private:
    using Filter = decltype(filter);

    QGroupBox& whichGroup = group("Orders");
    TQORRadioButton& rbUser = choice("rbUser", "Specific &User's Orders", "Whose").wide();
    TQORRadioButton& rbBranch = choice("rbBranch", "Specific &Branch's Orders", "Whose").beside();
    TQORRadioButton& rbAll = choice("rbAll", "A&ll Orders", "Whose").beside();
    TQORCombo& pdcbUser = owner("pdcbUser", "cfg_userprofile");
    TQORCombo& pdcbBranch = owner("pdcbBranch", "cfg_branchprofile");
    TQORRadioButton& rbTemp = choice("rbTemp", "Temp Orders", "Types").wide();
    TQORRadioButton& rbCareer = choice("rbCareer", "Career Orders", "Types").beside();
    TQORRadioButton& rbBoth = choice("rbBoth", "Temp and Career Orders", "Types").beside();
    TQORCheckbox& ckLibrary =
        field<TQORCheckbox>("ckLibrary", "Show Library Orders Only").notSaved().beside().onChange([this] { refresh(); });
    TQORGridSQL& viewGridSQL = widget("viewGridSQL", new TQORGridSQL("GRID_LOOKUP_ASAPORDER"));

    QGroupBox& newGroup = group("New Order");
    TQORxEdit& pdeQuantity = field<TQORxEdit>("pdeQuantity", "Quantity Needed", "quantity_needed").numeric().length(10).left();
    TQORNumEdit& pdnumScheduledHours = field<TQORNumEdit>("pdnumScheduledHours", "Schedule Hours", "schedule_weekly_hours").whole().right();
    TQORDateTime& pddtStart = field<TQORDateTime>("pddtStart", "Start Date/Time").left();
    TQORxDate& pdmeEstimateDate = field<TQORxDate>("pdmeEstimateDate", "End Estimate Date").ahead().right();
    TQORNumEdit& pdnumPayRate = field<TQORNumEdit>("pdnumPayRate", "Pay Rate", "RateRGPay").money().left();
    TQORNumEdit& pdnumBillRate = field<TQORNumEdit>("pdnumBillRate", "Bill Rate", "RateRGBill").money().right();
    TQORxDate& pdmeAnticipated = field<TQORxDate>("pdmeAnticipated", "Anticipated Start Date", "Start_DateTime").left();
    TQORCombo& pdcbReason = field<TQORCombo>("pdcbReason", "Order Reason", "Order_Reason").codes("IO_OrderReason").right();
    TQORxEdit& pdeScheduleComment = field<TQORxEdit>("pdeScheduleComment", "Schedule Comment", "schedule").length(50).wide();
    LateLabel& BillCodeDecription = widget("BillCodeDecription", new LateLabel([this](QLabel& label) { describeBillingCode(label); }));
    TQORxMemo& pdmemoJobDescription = field<TQORxMemo>("pdmemoJobDescription", "Job Description", "job_description").lines(3).wide();

    const QString division_, contact_;
    std::optional<QString> shown_; // the picked order
    QString billingCode_, branch_; // its own
    QAction *createAndMatch_ = nullptr, *create_ = nullptr;
    bool busy_ = true; // nothing is listed before the window is shown

    Field<TQORRadioButton> choice(const char* name, const char* caption, const char* of) {
        return field<TQORRadioButton>(name, caption, of).notSaved().onChange([this] { refresh(); });
    }
    TQORCombo& owner(const char* name, const char* codes) {
        TQORCombo& combo = field<TQORCombo>(name, "").codes(codes).notSaved().beside().onChange([this] { refresh(); });
        combo.AllowClear = false;
        combo.setMaximumWidth(260);
        return combo;
    }

    void FormCreate() override {
        menu().SaveMenu()->setVisible(false);
        menu().addItem("Blank New Order", [this] { openBlank(); });
        createAndMatch_ = menu().addItem("Create Order<br>and ZentraMATCH", [this] { create(true); });
        create_ = menu().addItem("Create Order Only", [this] { create(false); });
        connect(&viewGridSQL, &TQORGridSQL::clicked, this, handler([this] {
            if (picked() != shown_) pick(); // else what has been typed for it stays
        }));
        connect(&viewGridSQL, &TQORGridSQL::doubleClicked, this, handler([this] { OpenMaster(TQORContext::Order, picked()); }));
        viewGridSQL.SetEmptyText("No order fits the choices above");
        User.SelectUser(pdcbUser);
        User.SelectBranch(pdcbBranch);
        (filter.whose == Filter::OfUser ? rbUser : filter.whose == Filter::OfBranch ? rbBranch : rbAll).SetChecked(true);
        (filter.types == Filter::Temporary ? rbTemp : filter.types == Filter::Career ? rbCareer : rbBoth).SetChecked(true);
        ckLibrary.SetChecked(filter.libraryOnly || db1.Config(Key::ShowLibraryOrdersOnly));
        busy_ = false;
    }
    void FormShow() override {
        refresh();
        viewGridSQL.setFocus();
    }

    void refresh() {
        if (busy_) return;
        const WaitCursor wait;
        filter = {rbUser.GetChecked()     ? Filter::OfUser
                  : rbBranch.GetChecked() ? Filter::OfBranch
                                          : Filter::Everybodys,
                  rbTemp.GetChecked()     ? Filter::Temporary
                  : rbCareer.GetChecked() ? Filter::Career
                                          : Filter::Both,
                  ckLibrary.GetChecked()};
        pdcbUser.setVisible(rbUser.GetChecked());
        pdcbBranch.setVisible(rbBranch.GetChecked());
        viewGridSQL.RefreshSQL(QString("%1, %2, %3, %4")
                                   .arg(rbUser.GetChecked() ? pdcbUser.GetSQLText() : "NULL",
                                        rbBranch.GetChecked() ? pdcbBranch.GetSQLText() : "NULL", SQLBit(filter.libraryOnly))
                                   .arg(filter.types));
    }

    // --- The order that is copied

    QString picked() const { return viewGridSQL.CellText("Order ID"); }
    bool isCareer() const {
        static const QString temporary = db1.ExecuteCommand("SELECT Description FROM CodeOrderType WHERE Code = 'T'");
        return !picked().isEmpty() && viewGridSQL.CellText("Type") != temporary;
    }

    void pick() {
        shown_.reset(); // if it can't be read, nothing is made of it, and the next click tries again
        for (QAction* command : {create_, createAndMatch_}) command->setEnabled(false);
        const QString id = picked();
        const bool any = !id.isEmpty();
        const ResultSet order = db1.Query("SELECT Quantity_Needed, Job_Description, Billing_Code, Branch_ID, RateRGPay, RateRGBill, "
                                          "Schedule_Weekly_Hours, Schedule FROM OrderMaster WHERE ORDER_ID = " +
                                          QuotedStr(id));
        shown_ = id;
        create_->setEnabled(any);
        createAndMatch_->setEnabled(any);
        for (TQORPanel* field : std::initializer_list<TQORPanel*>{&pdeQuantity, &pdmemoJobDescription, &pdnumPayRate, &pdnumBillRate,
                                                                  &pdnumScheduledHours, &pdeScheduleComment})
            field->Load(any ? order.value(0, field->A_QORTColumn) : QString());
        billingCode_ = any ? order.value(0, u"Billing_Code") : QString();
        branch_ = any ? order.value(0, u"Branch_ID") : QString();
        pddtStart.Clear();
        pdmeEstimateDate.Clear();
        pdmeAnticipated.SetDate(QDate::currentDate());

        const bool career = isCareer();
        for (TQORPanel* field : std::initializer_list<TQORPanel*>{&pdnumPayRate, &pdnumBillRate, &pddtStart, &pdeScheduleComment,
                                                                  &pdmeEstimateDate, &pdnumScheduledHours, &pdeQuantity})
            show(*field, !career);
        for (TQORPanel* field : std::initializer_list<TQORPanel*>{&pdmeAnticipated, &pdcbReason}) show(*field, career);
        BillCodeDecription.Refresh();
    }
    static void show(TQORPanel& field, bool needed) {
        field.setVisible(needed);
        field.SetRequired(needed);
    }

    void describeBillingCode(QLabel& label) const {
        const ResultSet rates =
            db1.Query(QString("SELECT jbc.Billing_Description, Pay_Rate_A, Bill_Rate_A, Pay_Rate_B, Bill_Rate_B, Pay_Rate_C, "
                              "Bill_Rate_C FROM JobBillCode jbc, JobBillRate jbr WHERE jbc.Billing_Code = jbr.Billing_Code "
                              "AND Branch_ID = %1 AND jbr.Billing_Code = %2")
                          .arg(QuotedStr(branch_), QuotedStr(billingCode_)));
        label.clear();
        label.setToolTip({});
        if (rates.isEmpty()) return;
        const auto pair = [&](int kind) {
            const auto amount = [&](int column) { return "$ " + FixedText(QORStrToCurr(rates.value(0, column)), false); };
            return QString("Pay %1 / Bill %2").arg(amount(1 + 2 * kind), amount(2 + 2 * kind));
        };
        const QString what = rates.value(0, 0).trimmed();
        label.setText(QString("%1 - %2 (A Rates : %3)").arg(billingCode_, what, pair(0)));
        label.setToolTip(QString("%1\n\nRate A : %2\nRate B : %3\nRate C : %4").arg(what, pair(0), pair(1), pair(2)));
    }

    // --- The new one

    LibraryJob job() const {
        LibraryJob job{.quantity = pdeQuantity.GetEditText(),
                       .description = pdmemoJobDescription.GetEditText(),
                       .weeklyHours = pdnumScheduledHours.GetEditText(),
                       .payRate = pdnumPayRate.GetEditText(),
                       .billRate = pdnumBillRate.GetEditText(),
                       .start = pddtStart.GetEditText(),
                       .schedule = pdeScheduleComment.GetEditText(),
                       .end = pdmeEstimateDate.GetDate(),
                       .division = division_,
                       .contact = contact_};
        if (isCareer()) {
            job.start = pdmeAnticipated.GetEditText();
            job.reason = pdcbReason.GetCDCode();
        }
        return job;
    }

    void create(bool withMatch) {
        if (!InitializeSaveVariables() || MissingRequired()) return;
        if (!CheckBranchSecurity("OM", picked()) || g_wq.NewWindow() < 0) return;
        const auto make = isCareer() ? makeCopy<TfrmOrderCareerMaster> : makeCopy<TfrmOrderMaster>;
        Next = [make, original = picked(), job = job(), withMatch] { make(original, job, withMatch); };
        close();
    }
    template <class Order>
    static void makeCopy(const QString& original, const LibraryJob& job, bool withMatch) {
        Order* order = Order::Show(original);
        if (!order || !order->BecomeCopy(job)) return;
        if (withMatch && order->StoreCopy()) Request(MatchLike{order->PrimaryID(), original, job.description});
    }

    void openBlank() {
        Next = [screen = isCareer() ? "OM08" : "OM01"] { OpenScreen({.screen = screen}); };
        close();
    }
};

} // namespace

void RegisterJobLibrary() {
    RegisterOpener("JOBLIBRARY", [](const Opening& opening) {
        if (g_wq.NewWindow() < 0) return;
        const TQORContext kind = StringToQORContext(opening.context);
        const bool isContact = kind == TQORContext::Contact;
        const QString division = kind == TQORContext::Division ? opening.owner
                                 : isContact                   ? RelatedKey(kind, opening.owner, TQORContext::Division)
                                                               : QString();
        TfrmAsapOrder library(division, isContact ? opening.owner : QString());
        library.ShowModal();
        if (library.Next) library.Next();
    });
}

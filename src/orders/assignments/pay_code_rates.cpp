/*
 * Shows pay and bill rates per pay code in a grid and writes them back as one SQL batch. load()
 * fills the grid and takes two copies of it: stored_ stands for the database, rates_ for what was
 * judged last. Leaving a rate field runs follow(), which compares the grid with rates_, may
 * propose a bill rate and lets judge() renew markup, margin and message. Saving runs the batch
 * through the same SeenRows that load() had read the rows with.
 */
#include "controls/fields/number_edit.h"
#include "controls/grid/grid.h"
#include "controls/house_style.h"
#include "controls/widgets/side_menu.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/questions.h"
#include "core/sql.h"
#include "orders/screens.h"
#include "platform/calculator.h"
#include "platform/window_in_front.h"
#include "screens/forms/dialog_form.h"
#include "screens/openers.h"
#include "screens/records/record_actions.h"
#include "screens/records/record_changes.h"
#include "screens/records/seen_rows.h"
#include "screens/session/settings.h"
#include "terms/pay_bill_rates.h"
#include "terms/rate_terms.h"

#include <QLabel>

namespace {

// The rates of all pay codes beside regular time, overtime and double time: an order's, or those of one assignment,
// which an offer may only be about to create.
class TfrmOMDefaultPayCodes : public TBaseOKCancelForm {
public:
    // The base is constructed before the members, so the screen code is chosen from about.record
    // and not from assignment_. kind_ reads assignment_, which therefore has to stay declared
    // ahead of it. A record "A-17" gives "ZM" on OA03, "5501" gives "OA" on OA03, and an empty one
    // gives "OM" on OM17.
    explicit TfrmOMDefaultPayCodes(const Opening& about)
        : TBaseOKCancelForm(about.record.isEmpty() ? "OM17" : "OA03"), order_(about.owner), assignment_(about.record),
          kind_(assignment_.isEmpty()          ? "OM"
                : assignment_.startsWith("A-") ? "ZM"
                                               : "OA"),
          forVendor_(about.detail == "VENDOR") {}
    // Has to build the same text as Key(), only before there is a form: order 1001 gives "1001*",
    // its assignment 5501 "1001*5501". Whether the vendor's pay is meant is no part of the key.
    static QString KeyOf(const Opening& about) { return about.owner + '*' + about.record; }
    QString Key() const override { return order_ + '*' + assignment_; }

private:
    // Has to be declared before pay and bill, whose initialisers call rate() and so already use
    // the grid.
    TQORGridSQL& lines = widget("gridPayCodes", new TQORGridSQL("QOR_GETPAYCODES_TODISPLAY"));
    TQORNumEdit& pay = rate("Pay");
    TQORNumEdit& bill = rate("Bill");
    TQORNumEdit& rate(const char* caption) {
        return lines.typed<TQORNumEdit>(caption, [this](int) { return mayType(); }).money().length(10).onLeave([this] { follow(); });
    }
    QLabel& lblMessage = widget("lblMessage", new QLabel);

    const QString order_, assignment_; // no assignment: the order's own rates
    const QString kind_;               // "OM", "OA", or "ZM" for an offer
    const bool forVendor_;             // its pay in place of the employee's
    RateTerms terms_;
    std::vector<Rate> rates_, stored_; // as they were judged last, and as they are in the database
    QStringList messages_;
    // Read by load() and used again by bSaveClick(), so both must mean the same rows.
    SeenRows seen_;

    bool isOfOrder() const { return assignment_.isEmpty(); }

    void FormCreate() override {
        FScreenContext = isOfOrder() ? "OM" : "OA";
        if (QWidget* caller = windowInFront()) // whose rates these are: both go together
            connect(caller, &QObject::destroyed, this, [this] { close(); });
        for (TQORNumEdit* rate : {&pay, &bill}) RefuseNegative(*rate);
        // Row n of the grid belongs to entry n - 1 of rates_, stored_ and messages_. Sorting would
        // tear them apart.
        lines.SetSortAllowed(false);
        // Only the heading changes; typed() and put() go on addressing the column as "Pay".
        if (forVendor_) lines.SetColumnCaption("Pay", "Vendor");
        lines.SetEmptyText("No other pay code is shown on orders and assignments");
        setHouseMark(&lblMessage, "warning", true);
        connect(&lines, &TQORGridSQL::clicked, this, handler([this] { showMessage(); }));
        menu().addItem(kind_ == "OA" ? "Show Assignment" : "Show Order", [this] {
            if (kind_ == "OA")
                OpenMaster(TQORContext::Assignment, assignment_);
            else
                OpenMaster(TQORContext::Order, order_);
        });
        menu().addItem("Refresh", [this] {
            if (!AnyEdited() || RefreshPrompt()) load();
        });
        // follow() sees the zeros as a change and judges them, but proposes no bill rates, as it
        // skips a pay of zero. Nothing is stored before a save.
        menu().addItem("Reset Rates to Zero", [this] {
            put(std::vector<Rate>(rates_.size()));
            follow();
        });
        menu().addItem("Calculator", [] { ShowCalculator(); });
    }

    void FormShow() override {
        setWindowTitle(isOfOrder()     ? QString("Order %1 Default Pay Code Rates").arg(order_)
                       : kind_ == "OA" ? QString("Assignment %1 Default Pay Code Rates").arg(assignment_)
                                       : QString("Assignment Default Pay Code Rates"));
        SetIDVariablesAndLockRow(kind_ + '*' + Key(), {});
        // The terms have to be there before load(), which ends in judge().
        terms_ = TermsOfOrder(order_);
        load();
    }

    bool mayType() const { return FbLocked && MaySave(); }
    void SecurityChanged() override {
        TBaseOKCancelForm::SecurityChanged();
        // The reset writes into the cells by itself, past the mayType() that guards typing, so its
        // menu item has to be disabled here.
        for (QAction* item : {menu().SaveMenu(), menu().MenuItemByCaption("Reset Rates to Zero")})
            if (item) item->setEnabled(mayType());
    }

    void load() {
        // Read before the grid is filled: a change by somebody else between the two reads then
        // differs from what was seen, instead of passing unnoticed. VendorPay is asked for with
        // assignments only.
        seen_.Read(table(), QString("PayCode, RatePay, RateBill") + (isOfOrder() ? "" : ", VendorPay"), ofThese());
        lines.RefreshSQL(QString("%1, %2, %3, %4").arg(QuotedStr(kind_), QuotedStr(order_), QuotedStr(assignment_), SQLBit(forVendor_)));
        // Both copies come from the cells and not from the query, so that later comparisons see
        // amounts that went through the same conversion.
        stored_ = rates_ = typed();
        // judge() assigns by index and doesn't append, so there has to be one entry per row
        // beforehand.
        messages_ = QStringList(qsizetype(rates_.size()));
        judge();
        lines.setFocus();
    }

    // Grid rows count from 1 and the vector from 0: row 3 becomes entry 2.
    std::vector<Rate> typed() const {
        const auto amount = [this](const char* column, int row) { return QORStrToCurr(lines.CellText(column, row)); };
        std::vector<Rate> rates;
        for (int row = 1; row <= lines.GetRowCount(); ++row) rates.push_back({amount("Pay", row), amount("Bill", row)});
        return rates;
    }
    void put(const std::vector<Rate>& rates) {
        for (int row = 1; row <= int(rates.size()); ++row) {
            lines.SetCellText("Pay", u'$' + FixedText(rates[row - 1].pay), row);
            lines.SetCellText("Bill", u'$' + FixedText(rates[row - 1].bill), row);
        }
    }
    // Compares values, not keystrokes: typing 12.00 over 15.00 and then 15.00 again leaves nothing
    // edited.
    bool AnyEdited() const { return typed() != stored_; }

    // A first pay has its bill rate proposed, where the office has no multiples of the regular one.
    void follow() {
        std::vector<Rate> now = typed();
        // Leaving a field without a change ends here, so a bill rate is not proposed twice.
        if (now == rates_) return;
        for (std::size_t i = 0; i < now.size(); ++i) {
            // With both settings at 0, a pay going from 0 to 20.00 gets a proposal, while one
            // going from 20.00 to 22.00 keeps its bill rate, as does one set back to 0.
            if (Settings.rateBasisOT != 0 || Settings.rateBasisDT != 0 || rates_[i].pay != Currency{} || now[i].pay == Currency{}) continue;
            // BillFromPay() works on a whole set of rates, so the pay code takes the regular
            // rate's place in a temporary one and its bill is read back from there.
            Rates proposed{now[i]};
            BillFromPay(proposed, terms_);
            now[i].bill = proposed[RG].bill;
            // The grid and rates_ must get the same bill, or the next follow() would take the
            // proposal for something typed.
            lines.SetCellText("Bill", u'$' + FixedText(now[i].bill), int(i) + 1);
        }
        rates_ = now;
        judge();
    }

    void judge() {
        const auto judged = JudgeEach(terms_, rates_);
        for (std::size_t i = 0; i < judged.size(); ++i) {
            lines.SetCellText("Markup", QString::number(judged[i].markup.toDouble(), 'f', 4), int(i) + 1);
            lines.SetCellText("Margin", QString::number(judged[i].margin.toDouble(), 'f', 4), int(i) + 1);
            messages_[qsizetype(i)] = judged[i].message;
        }
        showMessage();
        ShowChanged(AnyEdited());
    }
    // value() gives an empty text for an index out of range, so a grid without rows just clears
    // the label.
    void showMessage() { lblMessage.setText(messages_.value(lines.GetRow() - 1)); }

    // All of them are stored, also the zeros: an assignment with rows of its own no longer follows its order.
    void bSaveClick() override {
        if (lines.InvalidCell()) return;
        // Takes over an amount whose field was not left yet. replacement() writes from rates_, not
        // from the cells, and would otherwise miss it.
        follow();
        // When the replacement is refused, stored_ stays as it was: the amounts still count as
        // edited and nobody is told of a change.
        if (!seen_.Replace([this] { db1.Execute(replacement()); })) return;
        // Has to come before the base's part, so that a close query finds nothing left to ask
        // about.
        stored_ = rates_;
        recordChanges.Tell(table(), isOfOrder() ? order_ : assignment_, this);
        TBaseOKCancelForm::bSaveClick();
    }

    const char* table() const { return isOfOrder() ? "OrderMasterPayCodes" : "OrderAssignmentPayCodes"; }
    QString ofThese() const { return isOfOrder() ? "Order_ID = " + QuotedStr(order_) : "Assignment_ID = " + QuotedStr(assignment_); }
    // Slips also propose the rates of codes that aren't shown here any more: they stay.
    QString replacement() const {
        QStringList shown;
        for (int row = 1; row <= lines.GetRowCount(); ++row) shown += lines.CellText("Code", row);
        QString sql;
        // An assignment without rows first gets all of its order's, since its own rows end its
        // following the order. If the order has codes X and Y and only X is shown, both are
        // copied, X is deleted and inserted again from the grid, and Y stays. Run after the
        // DELETE, the copy could bring X back and the INSERT would double it.
        if (!isOfOrder())
            sql = QString("INSERT INTO OrderAssignmentPayCodes (Assignment_ID, Order_ID, PayCode, SortOrder, RatePay, RateBill, VendorPay) "
                          "SELECT %1, Order_ID, PayCode, SortOrder, RatePay, RateBill, 0 FROM OrderMasterPayCodes WHERE Order_ID = %2 "
                          "AND NOT EXISTS (SELECT * FROM OrderAssignmentPayCodes WHERE Assignment_ID = %1)\n")
                      .arg(QuotedStr(assignment_), QuotedStr(order_));
        // The added entry means that the list is built from at least one value, even when the grid
        // shows no rows.
        sql += QString("DELETE FROM %1 WHERE %2 AND PayCode IN (%3)").arg(table(), ofThese(), BuildSQLInList(shown + QStringList("")));
        for (int row = 1; row <= lines.GetRowCount(); ++row) {
            const Rate& rate = rates_[std::size_t(row) - 1];
            // The values follow the column list of the INSERT below, and the two appended for an
            // assignment match the columns appended there. For an assignment, a typed 25.00 goes
            // to VendorPay with RatePay 0 when the pay is the vendor's, and the other way round
            // when it isn't.
            QStringList values{QuotedStr(order_), QuotedStr(lines.CellText("Code", row)), lines.CellText("SortOrder", row),
                               FixedText(forVendor_ ? Currency{} : rate.pay, false), FixedText(rate.bill, false)};
            if (!isOfOrder()) values += {QuotedStr(assignment_), FixedText(forVendor_ ? rate.pay : Currency{}, false)};
            sql += QString("\nINSERT INTO %1 (Order_ID, PayCode, SortOrder, RatePay, RateBill%2) VALUES (%3)")
                       .arg(table(), isOfOrder() ? "" : ", Assignment_ID, VendorPay", values.join(", "));
        }
        return sql;
    }

    bool FormCloseQuery() override {
        if (isHidden() || !mayType()) return true;
        // An invalid cell keeps the window open, since its amount could be neither compared nor
        // saved.
        if (lines.InvalidCell()) return false;
        if (!AnyEdited()) return true;
        // The title of an offer's window holds no number that could tell whose rates they are.
        const QString whose = kind_ == "ZM" ? QString() : "\rfor " + windowTitle();
        if (!confirm("Pay/Bill rate information has been changed\ror new pay codes have been added" + whose +
                     ".\r\rWould you like to save the changes?"))
            return true;
        bSaveClick();
        return !AnyEdited(); // a colleague may have changed them
    }
};

void openPayCodes(const Opening& about) { ShowScreen<TfrmOMDefaultPayCodes>(TfrmOMDefaultPayCodes::KeyOf(about), about); }

} // namespace

// Both codes share one opener; which of the two screens appears depends on the record in the
// Opening, not on the code.
void RegisterPayCodeRates() {
    for (const char* screen : {"OM17", "OA03"}) RegisterOpener(screen, openPayCodes);
}

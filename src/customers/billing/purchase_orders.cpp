/*
 * Shows the purchase orders of one customer with the invoices billed under the selected one, and
 * adds, changes or deletes them. The opener for BP05 runs the list as a modal window; New and Edit
 * open a second dialog on top of it, and after that dialog or a delete the list is fetched again.
 * Both windows find a row by customer key and order number together, so the number of a stored
 * order is not changed here. The edit dialog has to load before it can save, because saving
 * compares the fields with what was loaded.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/date_range.h"
#include "controls/fields/number_edit.h"
#include "controls/grid/grid.h"
#include "controls/house_style.h"
#include "controls/widgets/side_menu.h"
#include "core/dates.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/database.h"
#include "screens/forms/dialog_form.h"
#include "screens/openers.h"
#include "screens/records/seen_rows.h"
#include "screens/wait_cursor.h"

#include <QAction>
#include <QGroupBox>
#include <QKeyEvent>
#include <QLabel>
#include <QTableView>

namespace {

// The list is read and positioned by this column name, so it has to match the one the grid's query
// returns.
const QString numberColumn = "PO Number";

// Both values go into one arg() call, so a number such as "A%2" stays as typed and is not taken
// for a placeholder.
QString whereOrder(const QString& customerID, const QString& number) {
    return QString("CustomerKey = %1 AND PurchaseOrder = %2").arg(QuotedStr(customerID), QuotedStr(number));
}

void sayGone() { showError("This purchase order no longer exists. Another user may have deleted it."); }

// A new purchase order, or one that is changed: its number stays then.
class TfrmAEPO : public TBaseOKCancelForm {
public:
    // An empty number means a new order. The title, load() and bSaveClick() all decide by it.
    TfrmAEPO(const QString& customerID, const QString& number) : customerID_(customerID), number_(number) {
        setWindowTitle(number.isEmpty() ? "Add New PO Tracking Information" : "Edit PO Tracking Information");
        FCheckForChanges = true;
    }

    // What stands in the field, not number_: for a new order the number exists nowhere else. The
    // list asks for it after the dialog has closed, to select the saved row.
    QString number() const { return pdePONumber.GetEditText(); }

private:
    QLabel& lblCustomer = widget("lblCustomer", new QLabel);
    TQORxEdit& pdePONumber = field<TQORxEdit>("pdePONumber", "PO Number").required().length(50).onChange([this] { SecurityChanged(); });
    TQORxEdit& pdeDescription = field<TQORxEdit>("pdeDescription", "Description").length(30);
    TQORNumEdit& pdneLimit = field<TQORNumEdit>("pdneLimit", "Limit").money();
    TQORCheckbox& pdckVisible = field<TQORCheckbox>("pdckVisible", "Visible");
    QGroupBox& validGroup = group("Valid Date Range");
    TDateRange& valid = widget("drValid", new TDateRange);
    const QString customerID_, number_;
    // The dates as they were loaded or last saved. The date range is not made through field(), so
    // its changes are found by comparing with this pair.
    std::pair<QDate, QDate> storedPeriod_;
    SeenRows seen_;

    std::pair<QDate, QDate> period() const { return {valid.GetStartDate(), valid.GetEndDate()}; }
    bool ChangesMade() override { return TBaseOKCancelForm::ChangesMade() || period() != storedPeriod_; }

    void FormShow() override {
        lblCustomer.setText(CustomerName(TQORContext::Customer, customerID_));
        valid.AllowOpen();
        load();
        // Taken after load(), or the dates that load() puts in would count as a change by the
        // user.
        storedPeriod_ = period();
    }

    // Fills the fields from the stored row, or with defaults for a new order: valid from today for
    // 90 days, such as 1 March to 30 May, and visible.
    void load() {
        if (number_.isEmpty()) {
            const QDate today = QDate::currentDate();
            valid.SetRange(today, today.addDays(90));
            pdckVisible.Load("1");
            return;
        }
        // The positions matter: value(0, 0) to value(0, 4) below follow this order, with the limit
        // before the visible flag.
        const QString columns = "Description30, ValidDateBegin, ValidDateEnd, LimitAmount, IsVisible";
        // Reads the same columns and the same row as the query below, so what seen_ holds covers
        // what the user sees. The update in bSaveClick() goes through it.
        seen_.Read("CUSTOMER_PO_TRACKING", columns, whereOrder(customerID_, number_));
        const ResultSet order = db1.Query("SELECT " + columns + " FROM CUSTOMER_PO_TRACKING WHERE " + whereOrder(customerID_, number_));
        pdePONumber.Load(number_);
        // The update finds its row by number_ and does not write PurchaseOrder, so the field must
        // not be edited.
        pdePONumber.SetIsReadOnly(true);
        pdeDescription.Load(order.value(0, 0));
        valid.SetRange(QORStrToDate(order.value(0, 1)), QORStrToDate(order.value(0, 2)));
        pdneLimit.Load(order.value(0, 3));
        pdckVisible.Load(order.value(0, 4));
        pdeDescription.FocusEdit();
    }

    // Also runs on each change of the number field, so Save follows whether a number is there. The
    // base runs last, and what it sets holds.
    void SecurityChanged() override {
        menu().SaveMenu()->setEnabled(pdePONumber.HasValue());
        TBaseOKCancelForm::SecurityChanged();
    }

    // Takes one of three ways: a stored order gets an update of the changed columns, a new number
    // that is already taken is rejected, and a free one is inserted. The early returns without the
    // base call write nothing and skip the normal end of a save.
    void bSaveClick() override {
        if (!InitializeSaveVariables() || MissingRequired()) return;
        // Same order as columns[] and isChanged[] below and as the column list of the INSERT, with
        // the visible flag before the limit, unlike in load(). A new column has to go into all of
        // them at the same place.
        const QString values[] = {QuotedStr(pdeDescription.GetEditText()), valid.GetStartDateSQLText(), valid.GetEndDateSQLText(),
                                  SQLBit(pdckVisible.GetChecked()), pdneLimit.GetSQLText()};
        if (!number_.isEmpty()) {
            static constexpr const char* columns[] = {"Description30", "ValidDateBegin", "ValidDateEnd", "IsVisible", "LimitAmount"};
            const bool isChanged[] = {pdeDescription.CheckChange(), period().first != storedPeriod_.first,
                                      period().second != storedPeriod_.second, pdckVisible.CheckChange(), pdneLimit.CheckChange()};
            QStringList changes;
            // With a new end date and limit, changes becomes "ValidDateEnd = ..." and "LimitAmount
            // = ...", and the other three columns keep what the database has.
            for (int i = 0; i < 5; ++i)
                if (isChanged[i]) changes.append(QLatin1String(columns[i]) + " = " + values[i]);
            // Without a changed column the UPDATE would have an empty SET list, which is no valid
            // SQL, so the save ends here without a statement.
            if (changes.isEmpty()) return TBaseOKCancelForm::bSaveClick();
            const QString update = "UPDATE CUSTOMER_PO_TRACKING SET " + changes.join(", ") + " WHERE " + whereOrder(customerID_, number_);
            // The statement is handed over as a function, for Replace() to run. If it returns
            // false the save stops, and storedPeriod_ keeps the old dates, so changed ones still
            // count as unsaved.
            if (!seen_.Replace([&] { db1.Execute(update); })) return;
        } else if (db1.DoesTableRowExist("CUSTOMER_PO_TRACKING", whereOrder(customerID_, number()))) {
            return pdePONumber.Reject(
                QString("PO Number %1 already exists for this customer. Please enter a different PO Number.").arg(number()));
        } else {
            // All seven values go into a single arg() call: with chained calls a description like
            // "up to %3" would have its text replaced by a later value.
            db1.Execute(QString("INSERT INTO CUSTOMER_PO_TRACKING (CustomerKey, PurchaseOrder, Description30, "
                                "ValidDateBegin, ValidDateEnd, IsVisible, LimitAmount) "
                                "VALUES (%1, %2, %3, %4, %5, %6, %7)")
                            .arg(QuotedStr(customerID_), QuotedStr(number()), values[0], values[1], values[2], values[3], values[4]));
        }
        // Set before the base goes on, so that ChangesMade() finds no difference in the dates from
        // here on.
        storedPeriod_ = period();
        TBaseOKCancelForm::bSaveClick();
    }
};

// The purchase orders of a customer, and what was billed under the selected one to the profile that asks. Where none is
// to be picked they are only looked at.
class Tfrmpotrack : public TBaseOKCancelForm {
public:
    // The opening brings the billing profile as record, the customer as owner and the number
    // picked before as detail. Whether it has an `added` callback decides if one can be picked.
    explicit Tfrmpotrack(const Opening& opening)
        : TBaseOKCancelForm("BP05"), billingProfile_(opening.record), customerID_(opening.owner), before_(opening.detail),
          picks_(bool(opening.added)) {
        addSaveItem("Select");
    }

    // Stays empty when the window is closed without a pick, and the opener then reports nothing.
    QString chosen; // where one is picked

private:
    TQORxEdit& pdeSearch =
        field<TQORxEdit>("pdeSearch", "&Search").length(50).lookup([this] { refresh(); }).onEnterKey([this] { refresh(); });
    TQORCheckbox& pdckShowAll = field<TQORCheckbox>("pdckShowAll", "Show All").right().onChange([this] { showAllChanged(); });
    TQORGridSQL& orders = widget("QORGridSQL1", new TQORGridSQL("GRID_LOOKUP_BILLPROFILE_PO"));
    QGroupBox& invoiceGroup = group("Invoices");
    TQORGridSQL& invoices = widget("QORGridSQL2", new TQORGridSQL("GRID_LOOKUP_BILLPROFILE_PO_INVOICEID"));
    const QString billingProfile_, customerID_, before_; // the number that was picked the last time
    const bool picks_;

    // The number in the current row, or empty when the list has no rows. The other methods take
    // empty to mean that no order is selected.
    QString number() const { return orders.GetRowCount() > 0 ? orders.CellText(numberColumn).trimmed() : QString(); }

    void FormCreate() override {
        menu().SaveMenu()->setVisible(picks_);
        menu().addItem("Refresh", [this] { refresh(); });
        menu().addItem("New", [this] { edit({}); });
        menu().addItem("Edit", [this] { edit(number()); });
        menu().addItem("Delete...", [this] { remove(); });
        // Goes by the text of the cell: an amount in parentheses is negative, so "(200.00)" is
        // coloured and "200.00" is not.
        orders.SetRowColour([this](int row) { // more was billed than it allows
            return orders.CellText("Remaining", row).startsWith('(') ? house::missing : QColor();
        });
        // New is named only where SecurityChanged() also enables it.
        orders.SetEmptyText(picks_ && MaySave() ? "No purchase order is tracked yet: begin with New" : "No purchase order is tracked here");
        invoices.SetEmptyText("Nothing was billed to this profile under the selected purchase order");
        connect(&orders, &TQORGridSQL::clicked, this, handler([this] { showInvoices(); }));
        connect(&orders, &TQORGridSQL::doubleClicked, this, handler([this] { bSaveClick(); }));
    }

    // A double click leads here even where nothing is to be picked. The number is then set but not
    // passed on, as the opener has no callback to give it to.
    void bSaveClick() override {
        chosen = number();
        close();
    }

    // The rows have to be there before the earlier number can be selected. The focus is set last,
    // because refresh() moves it into the grid when there are rows.
    void FormShow() override {
        refresh();
        if (!before_.isEmpty()) orders.SelectRow({numberColumn}, {before_});
        pdeSearch.FocusEdit();
    }

    // Closing is refused when CancelGrid() returns true for either grid; the second is not asked
    // if the first already refuses.
    bool FormCloseQuery() override { return !orders.CancelGrid() && !invoices.CancelGrid(); }

    // Maps keys to menu captions, so a key obeys the same enabling as its menu item. Return counts
    // only while the list has the focus, which leaves it to the search field otherwise. A key with
    // a modifier, such as Shift+F4, goes to the base.
    bool FormKeyDown(QKeyEvent& key) override {
        const char* item = key.modifiers() != Qt::NoModifier                         ? ""
                           : key.key() == Qt::Key_F5                                 ? "Refresh"
                           : key.key() == Qt::Key_F4                                 ? "New"
                           : key.key() == Qt::Key_F3                                 ? "Edit"
                           : key.key() == Qt::Key_Return && orders.view().hasFocus() ? "Select"
                                                                                     : "";
        if (!*item) return TBaseOKCancelForm::FormKeyDown(key);
        menu().MenuItemByCaption(item)->trigger(); // nothing while it is grey
        return true;
    }

    void SecurityChanged() override {
        // New needs no selected row and is told apart by its first letter; Edit and Delete need
        // one.
        for (const char* item : {"New", "Edit", "Delete"})
            menu().Enable(item, picks_ && MaySave() && (!number().isEmpty() || *item == 'N'));
        TBaseOKCancelForm::SecurityChanged();
        // Comes after the base call so that this setting is the one that holds.
        menu().SaveMenu()->setEnabled(picks_ && !number().isEmpty()); // also for readers: it stores nothing here
    }

    void showAllChanged() {
        pdeSearch.SetEn(!pdckShowAll.GetChecked());
        refresh();
    }

    // Show All wins over a search text, and with neither just the visible orders are asked for: an
    // empty field gives '(ONLYVISIBLE)', the text 45 gives '45', and the ticked box gives '(ALL)'
    // whatever is typed.
    void refresh() {
        const WaitCursor wait;
        const QString text = pdeSearch.GetEditText();
        const QString which = pdckShowAll.GetChecked() ? "(ALL)" : text.isEmpty() ? "(ONLYVISIBLE)" : text;
        orders.RefreshSQL(QuotedStr(billingProfile_) + ", " + QuotedStr(which));
        if (orders.GetRowCount() > 0) orders.view().setFocus();
    }

    void showInvoices() {
        // The selected row may have changed, so the menu is set anew before the invoices are
        // fetched.
        SecurityChanged();
        if (number().isEmpty()) return invoices.Clear();
        invoices.RefreshSQL(QuotedStr(billingProfile_) + ", " + QuotedStr(number()));
    }

    // An empty order opens the dialog for a new one. A number is looked up first, since the row
    // may have been deleted after the list was fetched and load() reads row 0 without a check of
    // its own.
    void edit(const QString& order) {
        if (!order.isEmpty() && !db1.DoesTableRowExist("CUSTOMER_PO_TRACKING", whereOrder(customerID_, order))) {
            sayGone();
            return refresh();
        }
        TfrmAEPO dialog(customerID_, order);
        const bool saved = dialog.ShowModal() == Accepted;
        // Also after Cancel, so the list shows what others have changed meanwhile. The selection
        // follows, as it needs the new rows.
        refresh();
        if (saved) orders.SelectRow({numberColumn}, {dialog.number()});
    }

    void remove() {
        if (!confirm("Delete this tracking information?")) return;
        // If the row is already gone, the statement deletes nothing and raises no error; the
        // refresh then drops it from the list.
        db1.Execute("DELETE FROM CUSTOMER_PO_TRACKING WHERE " + whereOrder(customerID_, number()));
        refresh();
    }
};

} // namespace

void RegisterPurchaseOrders() {
    RegisterOpener("BP05", [](const Opening& opening) { // who gives `added` is told the number that is picked
        Tfrmpotrack list(opening);
        list.ShowModal();
        if (opening.added && !list.chosen.isEmpty()) opening.added(list.chosen);
    });
}

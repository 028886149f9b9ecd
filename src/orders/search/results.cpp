/*
 * Shows the orders a saved search has found and lets the user thin them out. openSearch is the way
 * in: without a key it first asks for a description, which creates the search, and then shows the
 * results under the new key. From there setCriteria opens the criteria and rereads the list when
 * they were saved. The submenu, the row menu and F12 lead to remove, which deletes result rows by
 * order and refreshes.
 */
#include "controls/fields/text_edit.h"
#include "controls/widgets/side_menu.h"
#include "core/handler.h"
#include "core/house_locale.h"
#include "core/sql.h"
#include "orders/order_actions.h"
#include "orders/screens.h"
#include "orders/search/search.h"
#include "screens/forms/dialog_form.h"
#include "screens/forms/list_form.h"
#include "screens/openers.h"
#include "screens/records/record_actions.h"
#include "screens/records/record_changes.h"
#include "screens/records/record_save.h"
#include "screens/session/user.h"
#include "screens/wait_cursor.h"

#include <QAction>
#include <QKeyEvent>
#include <QMenu>

namespace {

// A new search begins with its description.
class TfrmOrderSearchDescription : public TBaseOKCancelForm {
public:
    TfrmOrderSearchDescription() {
        FCheckForChanges = true;
        setWindowTitle("Order Search Description");
    }
    // Stays empty until the row is inserted, which is how openSearch notices that the dialog was
    // given up.
    QString Search; // that was made

private:
    TQORxEdit& pdeDescription =
        field<TQORxEdit>("pdeDescription", "Please enter a description for this order search").length(50).onEnterKey([this] {
            bSaveClick();
        });

    void bSaveClick() override {
        const QString description = pdeDescription.GetEditText();
        if (description.isEmpty()) return pdeDescription.Reject("Please enter a description");
        const QString search = FetchNextSequence("OrderSearch");
        db1.Execute(QString("INSERT INTO OrderSearches (SearchKey, SearchDescription, UserKey, Branch_ID) "
                            "VALUES (%1, %2, %3, %4)")
                        .arg(QuotedStr(search), QuotedStr(description), QuotedStr(User.ID), NULLorQuotedStr(User.branch_id)));
        Search = search;
        recordChanges.Tell("OrderSearches", search, this);
        TBaseOKCancelForm::bSaveClick();
    }
};

// The orders that a saved search has found.
class TfrmOrderSearchResults : public TBaseViewGridForm {
public:
    explicit TfrmOrderSearchResults(const QString& search) : TBaseViewGridForm("OS02"), search_(search) {}
    QString Key() const override { return search_; }

private:
    const QString search_;
    const QString description_ = db1.ExecuteCommand("SELECT SearchDescription FROM OrderSearches WHERE SearchKey = " + QuotedStr(search_));
    QString rangeStart_; // the order from which on others are to be removed, wherever it stands after a sort

    void FormCreate() override {
        menu().insertAfter("Select", "Set<br>Criteria", [this] { setCriteria(); });
        QAction* removal = menu().addItem("Remove...");
        // first and last are functions, so the rows are worked out at the click and not while the
        // menu is built. They are captured by value because offer's arguments are gone by then.
        const auto offer = [&](const char* caption, auto first, auto last) {
            menu().addSubItem(removal, caption, [this, first, last] { remove(first(), last()); });
        };
        const auto current = [this] { return viewGridSQL().GetRow(); };
        // Rows count from 1; 0 stands for none.
        const auto beginning = [] { return 1; };
        const auto end = [this] { return viewGridSQL().GetRowCount(); };
        offer("Remove Current Order", current, current);
        offer("Remove from Current Order to Beginning", beginning, current);
        offer("Remove from Current Order to End", current, end);

        viewGridSQL().SetQORSQLProcedure("GRID_vwOrderSearchResults");
        viewGridSQL().SetQORSQLParameters(QuotedStr(search_));
        viewGridSQL().SetEmptyText("Set Criteria chooses the orders to look for");
        SetRowActions([this](QMenu& offers) { fillRowMenu(offers); });
        ShowChangesOf("OrderMaster OrderCareer OrderAssignment");
    }
    void FormShow() override {
        mnuRefreshClick();
        if (viewGridSQL().GetRowCount() == 0) resize(width(), 620); // it will be filled
        viewGridSQL().setFocus();
    }

    void mnuRefreshClick() override {
        viewGridSQL().RefreshSQL();
        // A range begun in the old rows is dropped, so F12 does nothing until a new one is begun.
        rangeStart_.clear();
        const int rows = viewGridSQL().GetRowCount();
        // One row gives "1 order matches this search", five give "5 orders match this search".
        setWindowTitle(QString("%1 %2 %3 this search - %4")
                           .arg(houseLocale.toString(rows), rows == 1 ? "order" : "orders", rows == 1 ? "matches" : "match", description_));
    }

    void mnuSelectClick() override { OpenMaster(TQORContext::Order, viewGridSQL().CellText("Order ID")); }

    void setCriteria() {
        // False when the dialog was given up or someone else holds the lock; the rows then stay as
        // they are.
        const bool mayDiffer = EditOrderSearch(search_);
        BringForward();
        if (mayDiffer) mnuRefreshClick();
    }

    void EnableDisable() override { menu().Enable("Remove", viewGridSQL().GetRowCount() > 0 && MaySave()); }

    // --- Orders that nobody wants in the list

    void fillRowMenu(QMenu& offers) {
        OfferOrderActions(offers, viewGridSQL());
        offers.addSeparator();
        const int start = rowOfStart();
        // Both ends count: from row 3 to row 7, or back, it is 5 orders. Without a range start is
        // 0 and the count is not shown.
        const int count = std::abs(viewGridSQL().GetRow() - start) + 1;
        QAction* begin = offers.addAction("Current Order = Beginning of Selection Range\tF10", this, handler([this] { beginRange(); }));
        begin->setEnabled(MaySave());
        QAction* end = offers.addAction(start > 0 ? QString("Remove %1 %2 from  [%3]  to  [%4]  \tF12")
                                                        .arg(houseLocale.toString(count), count == 1 ? "order" : "orders", rangeStart_,
                                                             viewGridSQL().CellText("Order ID"))
                                                  : QString("Remove From Beginning of Selection Range to Current Order\tF12"),
                                        this, handler([this] { removeRange(); }));
        end->setEnabled(start > 0 && MaySave());
    }
    void beginRange() { rangeStart_ = viewGridSQL().CellText("Order ID"); }
    int rowOfStart() const {
        // Searches from the last row upwards and ends at 0 when no range was begun or its order is
        // no longer listed.
        int row = rangeStart_.isEmpty() ? 0 : viewGridSQL().GetRowCount();
        while (row > 0 && viewGridSQL().CellText("Order ID", row) != rangeStart_) --row;
        return row;
    }
    // Without a range the first row is 0, and remove turns that away.
    void removeRange() { remove(rowOfStart(), viewGridSQL().GetRow()); }

    bool FormKeyDown(QKeyEvent& key) override {
        // The keys work without the menu, so its disabled entries do not stop them; remove checks
        // MaySave for itself.
        if (key.modifiers() == Qt::NoModifier && key.key() == Qt::Key_F10) return beginRange(), true;
        if (key.modifiers() == Qt::NoModifier && key.key() == Qt::Key_F12) return removeRange(), true;
        return TBaseViewGridForm::FormKeyDown(key);
    }

    void remove(int first, int last) {
        if (first < 1 || last < 1 || !MaySave()) return;
        // The range may have been begun below the current row.
        if (first > last) std::swap(first, last);
        const WaitCursor wait;
        QStringList orders;
        // Collected before the delete, as the statement goes by order and not by row.
        for (int row = first; row <= last; ++row) orders += viewGridSQL().CellText("Order ID", row);
        // Of 10 rows, removing 4 to 6 leaves the cursor on row 4, where the former row 7 moves up.
        // Removing 8 to 10 puts it on 7, the new last row, and removing all gives 0.
        const int next = last == viewGridSQL().GetRowCount() ? first - 1 : first;
        Transaction transaction;
        // Takes the orders out of this search's results only; the statement does not touch the
        // orders themselves.
        db1.Execute(QString("DELETE FROM OrderSearchResults WHERE SearchKey = %1 AND OrderKey IN (%2)")
                        .arg(QuotedStr(search_), BuildSQLInList(orders)));
        transaction.commit();
        mnuRefreshClick();
        viewGridSQL().SetRow(next);
    }
};

void openSearch(const Opening& opening) {
    QString search = opening.record;
    if (search.isEmpty()) {
        TfrmOrderSearchDescription description;
        description.ShowModal();
        search = description.Search;
        if (search.isEmpty()) return;
        if (opening.added) opening.added(search);
    }
    ShowScreen<TfrmOrderSearchResults>(search, search);
}

} // namespace

void RegisterOrderSearch() { RegisterOpener("OS02", openSearch); }

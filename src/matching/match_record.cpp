/*
 * Reads a match with what its order, division and customer say about it, and makes, finds and
 * copies matches in ZentraMATCHSearches. Both InitializeZentraMATCH and the name dialog add their
 * rows through make, which leaves at most one match for an order. FindMatch builds on ReadMatch
 * and adds the message when the row is gone. An empty key or an empty Match is the sign of
 * failure, so callers test for it before they go on.
 */
#include "matching/match_record.h"

#include "controls/fields/text_edit.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/record_facts.h"
#include "screens/forms/dialog_form.h"
#include "screens/records/record_changes.h"
#include "screens/records/record_save.h"
#include "screens/session/user.h"

namespace {

// An order has one match, also when two open it at the same moment.
QString make(const QString& order, const QString& description) {
    // The number is taken before it is known whether a row is needed; it stays unused when the
    // order already has its match.
    const QString key = FetchNextSequence("ZentraMATCH");
    // Test and insert are one statement, and its locks hold off a second user until the row is in.
    // A match without an order stores NULL, which equals nothing in the test, so such lists don't
    // block each other. All values go in with one arg call, so a "%1" typed in a description stays
    // plain text.
    const bool isNew = db1.Execute(
        QString("INSERT INTO ZentraMATCHSearches (ZentraMATCHKey, ZentraMATCHDescription, UserKey, Branch_ID, "
                "OrderKey) SELECT %1, %2, %3, (SELECT Branch_ID FROM CFG_UserProfile WHERE User_ID = %3), %4 WHERE "
                "NOT EXISTS (SELECT * FROM ZentraMATCHSearches WITH (UPDLOCK, HOLDLOCK) WHERE OrderKey = %5)")
            .arg(QuotedStr(key), QuotedStr(description.left(50)), QuotedStr(User.ID), NULLorQuotedStr(order), QuotedStr(order)));
    // Nothing was inserted, so the order has a match already: its key is the answer.
    return isNew ? key : GetZentraMATCHKeyFromOrder(order);
}

class TfrmZentraMatchDescription : public TBaseOKCancelForm {
public:
    TfrmZentraMatchDescription() {
        setWindowTitle("ZentraMATCH Description");
        FCheckForChanges = true;
    }
    QString match;

private:
    TQORxEdit& pdeDescription =
        field<TQORxEdit>("pdeDescription", "Please enter a description for this ZentraMATCH").length(50).onEnterKey([this] {
            bSaveClick();
        });

    void bSaveClick() override {
        // Leaving here skips the base class's save, and match stays empty.
        if (!pdeDescription.HasValue()) return pdeDescription.Reject("Please enter a description for this ZentraMATCH.");
        // The key must be set before the base class finishes the dialog, as NameNewMatch reads it
        // afterwards.
        match = make({}, pdeDescription.GetEditText());
        TBaseOKCancelForm::bSaveClick();
    }
};

} // namespace

// The LEFT JOINs keep a list that has no order: its order fields just come out empty. The customer
// is found through the order's division. Columns are read by position, so the SELECT and the
// numbers below must change together.
Match ReadMatch(const QString& key) {
    const ResultSet row = db1.Query("SELECT ZentraMATCHDescription, OM.Order_ID, CM.Customer_ID, CM.Customer_Name, DM.Division_ID, "
                                    "DM.Division_Name, OM.OrderType, "
                                    "(SELECT COUNT(*) FROM ORDER_SCHEDULE S WHERE S.Order_ID = OM.Order_ID) "
                                    "FROM ZentraMATCHSearches SEARCHES LEFT JOIN OrderMaster OM ON OM.Order_ID = SEARCHES.OrderKey "
                                    "LEFT JOIN DivisionMaster DM ON DM.Division_ID = OM.Division_ID "
                                    "LEFT JOIN CustomerMaster CM ON CM.Customer_ID = DM.Customer_ID WHERE ZentraMATCHKey = " +
                                    QuotedStr(key));
    if (row.isEmpty()) return {};
    const auto text = [&](int column) { return row.value(0, column).trimmed(); };
    return {.key = key,
            .title = text(0),
            .order = text(1),
            .customer = text(2),
            .customerName = text(3),
            .division = text(4),
            .divisionName = text(5),
            .isCareerOrder = text(6) == "C",
            .hasDays = text(7).toInt() > 0};
}

Match FindMatch(const QString& key) {
    const Match match = ReadMatch(key);
    if (!match.key.isEmpty()) return match;
    showError("This ZentraMATCH no longer exists. Another user may have deleted it.");
    recordChanges.Tell("ZentraMATCHSearches", key); // the library may still show it
    return match;
}

// The library finds it by its description, so it has one: else what is wanted, and by whom.
QString InitializeZentraMATCH(const QString& order, const QString& description) {
    const QString key = GetZentraMATCHKeyFromOrder(order);
    // An existing match is returned as it is; the description passed in isn't used then.
    if (!key.isEmpty()) return key;
    const QString given = description.simplified();
    // A description of blanks alone counts as none. An order whose Position_Title is NULL then
    // gets "People for " and the customer's name, cut to 50 characters in make.
    return make(order, !given.isEmpty()
                           ? given
                           : db1.ExecuteCommand("SELECT RTRIM(ISNULL(Position_Title, 'People')) + ' for ' + Customer_Name FROM "
                                                "OrderMaster OM, CustomerMaster CM WHERE CM.Customer_ID = OM.Customer_ID "
                                                "AND Order_ID = " +
                                                QuotedStr(order)));
}

QString AssignZentraMATCHKeyToOrder(const QString& match, const QString& order) {
    // The list is the order's own already, so there is nothing to copy and no lock to respect.
    if (GetZentraMATCHKeyFromOrder(order) == match) return {};
    const QString holder = db1.ExecuteCommand(
        "EXECUTE CLEAR_ABANDONED_LOCKS SELECT User_ID FROM CFG_Lock WHERE Table_Name = 'ZentraMATCHSearches' AND ID = " + QuotedStr(match));
    // Only an unlocked list is copied. The caller gets the holder's name, not a key, and has to
    // ask for the order's key again afterwards.
    if (holder.isEmpty()) db1.Execute("EXECUTE QOROM_CopyZentraMATCHToOrder " + QuotedStr(match) + ", " + QuotedStr(order));
    return holder;
}

QString NameNewMatch() {
    TfrmZentraMatchDescription dialog;
    dialog.ShowModal();
    return dialog.match;
}

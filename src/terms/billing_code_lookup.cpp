/*
 * Fetches a branch's billing codes through a stored procedure, shows them as a flat list and
 * returns the code picked, or nothing after an error message or a cancelled dialog.
 */
#include "terms/billing_code_lookup.h"

#include "core/messages.h"
#include "core/sql.h"
#include "database/database.h"
#include "screens/dialogs/code_trees.h"
#include "screens/session/user.h"

std::optional<QString> PickBillingCode(const QString& givenBranch, std::optional<bool> isCareer, const QString& current) {
    const bool career = isCareer.value_or(false);
    const QString branch = givenBranch.trimmed().isEmpty() ? User.branch_id.trimmed() : givenBranch;
    // The kind is the procedure's third argument: NULL when none is given, 1 for career orders,
    // and left off altogether for temp orders.
    const ResultSet codes = db1.Query("EXECUTE GRID_LOOKUP_BILLCODE 'Billing_Code', " + QuotedStr(branch) +
                                      (!isCareer ? ", NULL"
                                       : career  ? ", 1"
                                                 : ""));
    if (codes.isEmpty()) {
        const QString kind = career ? "career order" : "temp order";
        showError(QString("No %1 bill codes are available for this branch ('%2').\r\n\r\n"
                          "Please contact your system administrator to have appropriate \r\n"
                          "%3bill codes entered so that you can work with %1s.")
                      .arg(kind, branch, career ? "career order " : ""));
        return {};
    }
    FlatCodes list{"Billing Code Lookup", {"Code", "Description", "Rates"}, {}};
    for (int row = 0; row < codes.rowCount(); ++row) {
        const auto text = [&](int column) { return codes.value(row, column).trimmed(); };
        // Columns 2 to 4 hold the rates A, B and C, joined here into the single Rates column. The
        // first field is what the caller gets back.
        list.rows.append({text(0), text(1), QString("A: %1   B: %2   C: %3").arg(text(2), text(3), text(4))});
    }
    const std::optional<Code> picked = PickFromList(list, current);
    return picked ? std::optional(picked->code) : std::nullopt;
}

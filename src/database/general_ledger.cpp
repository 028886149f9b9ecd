/*
 * Keeps a list of branches in memory for lookups by ID, and starts the server's posting procedure
 * for a single document. The list holds what the last ReadFromDatabase found. Posting uses db1
 * throughout and depends on a configuration key for each kind of batch.
 */
#include "database/general_ledger.h"

#include "core/sql.h"
#include "core/text.h"
#include "core/text_parts.h"
#include "database/configuration.h"

#include <algorithm>

void TGLBranchList::ReadFromDatabase(TQORDatabase& database) {
    const ResultSet rows =
        database.Query("SELECT a.branch_id, a.Branch_Name, a.PRTaxGroupKey, a.Department, b.Description, d.Corporation, "
                       "c.Description, d.CompanyName1 FROM CFG_BRANCHPROFILE a, GL_DEPARTMENT b, GL_CORPORATION c, PR_TAX_GROUP d "
                       "WHERE a.Department = b.Department AND a.PRTaxGroupKey = d.PRTaxGroupKey AND d.Corporation = c.Corporation");
    // The old list goes only after the query has returned, so a query that throws leaves it
    // untouched.
    branches_.clear();
    for (int row = 0; row < rows.rowCount(); ++row)
        branches_.push_back({rows.value(row, 0), rows.value(row, 1), rows.value(row, 2), QORStrToInt(rows.value(row, 3)),
                             rows.value(row, 4), QORStrToInt(rows.value(row, 5)), rows.value(row, 6), rows.value(row, 7)});
}

const GLBranch* TGLBranchList::BranchByID(const QString& branch) const {
    const QString id = GetFirstToken(branch.trimmed(), ' ');
    const auto found = std::find_if(branches_.begin(), branches_.end(),
                                    [&](const GLBranch& candidate) { return candidate.branchID.compare(id, Qt::CaseInsensitive) == 0; });
    // The pointer leads into branches_ and is invalid once ReadFromDatabase runs again.
    return found == branches_.end() ? nullptr : &*found;
}

void ExecuteGLBatchPrepare(const QString& documentID, QString taxGroupKey, QString batchKey, BatchImport mode) {
    // Both arrays are indexed by BatchImport and must keep its order: CreditMemos is 2, which
    // picks "CM" and AutoPostCM.
    static const char* const suffixes[] = {"AR", "PR", "CM", "AP"};
    static constexpr Key::YesNo posts[] = {Key::AutoPostAR, Key::AutoPostPR, Key::AutoPostCM, Key::AutoPostAP};
    const QString suffix = suffixes[int(mode)];
    if (!db1.Config(posts[int(mode)])) return;
    const QString document = QuotedStr(documentID.trimmed());
    // The document leads to its billing profile, and that to the tax group.
    if (taxGroupKey.trimmed().isEmpty())
        taxGroupKey = db1.ExecuteCommand("SELECT PRTaxGroupKey FROM CustomerBillingProfile WHERE BillingProfileKey = "
                                         "(SELECT BillingProfileKey FROM AR_DOCUMENT WHERE DOCUMENTKEY = " +
                                         document + ")");
    if (batchKey.trimmed().isEmpty()) batchKey = db1.ExecuteCommand("SELECT BatchKey FROM AR_DOCUMENT WHERE DOCUMENTKEY = " + document);
    const QString today = SQLDate(QDate::currentDate());
    // Errors are muted from here on because the catch below shows its own message; otherwise the
    // user would see two. The lookups above still report theirs, and their exceptions reach the
    // caller.
    const QuietErrors quiet;
    try {
        db1.Execute("EXECUTE GL_BATCH_PREPARE_" + suffix + ' ' + NULLorQuotedStr(taxGroupKey) + ", " + today + ", " + today + ", NULL, " +
                    NULLorQuotedStr(batchKey));
    } catch (const ESQLError& error) {
        // The error ends here, so the caller carries on as if the posting had been done or wasn't
        // wanted.
        showError("Error posting to General Ledger: \n\n" + error.text);
    }
}

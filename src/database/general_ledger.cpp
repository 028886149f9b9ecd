#include "database/general_ledger.h"

#include "core/sql.h"
#include "database/configuration.h"
#include "database/database.h"

void ExecuteGLBatchPrepare(const QString& documentID, QString taxGroupKey, QString batchKey, BatchImport mode) {
    static const char* const suffixes[] = {"AR", "PR", "CM", "AP"};
    static constexpr Key::YesNo posts[] = {Key::AutoPostAR, Key::AutoPostPR, Key::AutoPostCM, Key::AutoPostAP};
    const QString suffix = suffixes[int(mode)];
    if (!db1.Config(posts[int(mode)])) return;
    const QString document = QuotedStr(documentID.trimmed());
    if (taxGroupKey.trimmed().isEmpty())
        taxGroupKey = db1.ExecuteCommand("SELECT PRTaxGroupKey FROM CustomerBillingProfile WHERE BillingProfileKey = "
                                         "(SELECT BillingProfileKey FROM AR_DOCUMENT WHERE DOCUMENTKEY = " +
                                         document + ")");
    if (batchKey.trimmed().isEmpty()) batchKey = db1.ExecuteCommand("SELECT BatchKey FROM AR_DOCUMENT WHERE DOCUMENTKEY = " + document);
    const QString today = SQLDate(QDate::currentDate());
    const QuietErrors quiet;
    try {
        db1.Execute("EXECUTE GL_BATCH_PREPARE_" + suffix + ' ' + NULLorQuotedStr(taxGroupKey) + ", " + today + ", " + today + ", NULL, " +
                    NULLorQuotedStr(batchKey));
    } catch (const ESQLError& error) {
        showError("Error posting to General Ledger: \n\n" + error.text);
    }
}

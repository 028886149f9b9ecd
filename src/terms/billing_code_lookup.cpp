#include "terms/billing_code_lookup.h"

#include "controls/code_pickers.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/database.h"

std::optional<QString> PickBillingCode(QWidget* parent, const QString& branch, bool career, const QString& current) {
    const QString kind = career ? "career order" : "temp order";
    const QString parameters = QuotedStr(branch) + (career ? ", 1" : ", 0");
    if (db1.Query("EXECUTE GRID_LOOKUP_BILLCODE '1', " + parameters).isEmpty()) {
        showError(QString("No %1 bill codes are available for this branch ('%2').\r\n\r\n"
                          "Please contact your system administrator to have appropriate \r\n"
                          "%3bill codes entered so that you can work with %1s.")
                      .arg(kind, branch, career ? "career order " : ""));
        return {};
    }
    return pickRow(parent, {.caption = "Lookup Billing Code",
                            .procedure = "GRID_LOOKUP_BILLCODE",
                            .parameters = parameters,
                            .current = current,
                            .firstColumnOnly = true});
}

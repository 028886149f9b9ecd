#include "orders/temporary/order_copies.h"
#include "database/configuration.h"

#include "core/sql.h"
#include "database/database.h"

void OrderCopies::Store(const QString& key) {
    if (original_.isEmpty()) return;
    const char* rates = db1.Config(Key::DefaultRatesToZero) ? "0, 0" : "RatePay, RateBill";
    db1.Execute(QString("INSERT INTO OrderMasterPayCodes (Order_ID, PayCode, SortOrder, RatePay, RateBill) "
                        "SELECT %2, PayCode, SortOrder, %3 FROM OrderMasterPayCodes WHERE Order_ID = %1 "
                        "INSERT INTO OrderMasterAssignmentRequirements (Order_ID, Assignment_Requirement, Comment) "
                        "SELECT %2, Assignment_Requirement, Comment FROM OrderMasterAssignmentRequirements "
                        "WHERE Order_ID = %1 "
                        "INSERT INTO OrderSkill (Order_ID, Skill_ID, Years_Experience, Actual_Job_Experience, "
                        "Confidence, Comment) "
                        "SELECT %2, Skill_ID, Years_Experience, Actual_Job_Experience, Confidence, Comment "
                        "FROM OrderSkill WHERE Order_ID = %1")
                    .arg(QuotedStr(original_), QuotedStr(key), rates));
    if (db1.Config(Key::TempOrderDuplicatesHistory))
        db1.Execute("EXECUTE HISTORY_ORDER_COPY " + QuotedStr(original_) + ", " + QuotedStr(key));
}

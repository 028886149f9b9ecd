#include "matching/fill_match.h"

#include "controls/long_work.h"
#include "core/messages.h"
#include "core/sql.h"
#include "core/text.h"
#include "criteria/criteria.h"
#include "database/database.h"
#include "matching/search_columns.h"
#include "matching/search_words.h"
#include "matching/weekly_hours.h"
#include "screens/records/record_changes.h"

namespace {

QList<Criterion> criteriaOf(const QString& match) {
    QList<Criterion> criteria;
    const auto add = [&](const char* from, QString (*conditionOf)(const QString& words)) {
        const ResultSet rows = db1.Query(QString("SELECT Column_ID, Group_Number, Condition, DataValue FROM %1 ORDER BY Sequence")
                                             .arg(QString(from).arg(QuotedStr(match))));
        for (int row = 0; row < rows.rowCount(); ++row) {
            Criterion criterion{QORStrToInt(rows.value(row, 0)), QORStrToInt(rows.value(row, 1)), rows.value(row, 2), rows.value(row, 3)};
            if (criterion.condition == "CONTAINS") criterion.value = conditionOf(criterion.value);
            criteria += criterion;
        }
    };
    add("ZMCriteriaQuick WHERE ZentraMATCHKey = %1", ExtractFromPrettySearch);
    add("ZMCriteriaAdvance WHERE ZentraMATCHKey = %1 AND IsSpecialCriteria = 0", CheckAdvancedBooleanSearch);
    return criteria;
}

// Who left a division or a customer so that he shall not come back there.
void removeNotWantedBack(const MatchFilling& build) {
    db1.Execute(QString("DELETE FROM #ZMDetailTemp WHERE Employee_ID IN (SELECT Employee_ID FROM OrderAssignment "
                        "WHERE Division_ID = %1 AND DNSBCode = 1 OR Customer_ID = %2 AND DNSBCode IN (2, 3))")
                    .arg(QuotedStr(build.division), QuotedStr(build.customer)));
}

void addResponders(const QString& match) {
    db1.Execute(QString("INSERT INTO #ZMDetailTemp (Employee_ID) SELECT Employee_ID FROM ZMResponse "
                        "WHERE ZentraMATCHKey = %1 AND Employee_ID NOT IN (SELECT Employee_ID FROM #ZMDetailTemp)")
                    .arg(QuotedStr(match)));
}

void store(const MatchFilling& build) {
    QString sql;
    if (!build.keepsList) // candidates of branches that this user doesn't see stay for those who do
        sql = "DELETE FROM ZMDetail WHERE ZentraMATCHKey = %1 "
              "AND EXISTS (SELECT * FROM EmployeeMaster EM WHERE EM.Employee_ID = ZMDetail.Employee_ID) "
              "DELETE FROM ZMColumnData WHERE ZentraMATCHKey = %1 "
              "AND Employee_ID NOT IN (SELECT Employee_ID FROM ZMDetail WHERE ZentraMATCHKey = %1) ";
    sql += "INSERT INTO ZMDetail (ZentraMATCHKey, Employee_ID, PercentMatch) "
           "SELECT %1, Employee_ID, PercentMatch FROM #ZMDetailTemp "
           "WHERE Employee_ID NOT IN (SELECT Employee_ID FROM ZMDetail WHERE ZentraMATCHKey = %1) "
           "EXECUTE QORZM_INSERT_AUDIT_TRAIL %1, 'Executed Search Criteria'";
    Transaction transaction;
    db1.Execute(sql.arg(QuotedStr(build.match)));
    transaction.commit();
}

bool run(const MatchFilling& build) {
    LongWork work("ZentraMATCH");
    const LateColumn weeklyHours{SearchFor::WeeklyHours, [&] { return WorkOutWeeklyHours(build.order, work); }};
    db1.lastErrors.clear();
    if (!FindRecords(searchedEmployees, criteriaOf(build.match), work, weeklyHours)) return false;
    if (SearchError()) throw ESQLError();
    if (!build.withNotWantedBack) removeNotWantedBack(build);
    if (build.withResponders) addResponders(build.match);
    if (!work.Step("Distances and schedules")) return false;
    db1.Execute("EXECUTE QORZM_EXECUTE_SPECIALCRITERIA " + QuotedStr(build.match));
    if (!work.Step("Retrieving qualified candidates...")) return false;
    store(build);
    db1.Execute("DROP TABLE #ZMDetailTemp");
    return true;
}

} // namespace

bool FillMatch(const MatchFilling& build) {
    QString reason;
    try {
        const QuietErrors quiet; // they are told in the user's words
        if (run(build)) {
            recordChanges.Tell("ZentraMATCHSearches", build.match); // its window and the library, which counts its people
            return true;
        }
    } catch (const ESQLError&) {
        reason = "\r\r" + WhySearchFailed(SearchError());
    } catch (const EAbort&) {
    } catch (const std::exception& error) {
        reason = QString("\r\r") + error.what();
    }
    inform("ZentraMATCH criteria execution failed.\r\rCancelled by user or server transaction failed." + reason);
    return false;
}

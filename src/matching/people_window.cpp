#include "matching/people_window.h"

#include "core/sql.h"
#include "database/database.h"
#include "matching/match_record.h"
#include "screens/form.h"
#include "screens/record_changes.h"

void AddCandidates(const SeedMatch& people) {
    if (people.order.isEmpty() || (people.match.isEmpty() && people.search.isEmpty())) return;
    const QString match = InitializeZentraMATCH(people.order, people.title);
    for (TBForm* form : g_wq.forms()) {
        const auto* window = dynamic_cast<PeopleWindow*>(form);
        const QStringList chosen = window && window->Shows(people) ? window->People(people.all) : QStringList();
        if (!chosen.isEmpty())
            db1.Execute(QString("INSERT INTO ZMDetail (ZentraMATCHKey, Employee_ID) SELECT %1, Employee_ID "
                                "FROM EmployeeMaster WHERE Employee_ID IN (%2) AND Employee_ID NOT IN "
                                "(SELECT Employee_ID FROM ZMDetail WHERE ZentraMATCHKey = %1)")
                            .arg(QuotedStr(match), BuildSQLInList(chosen)));
    }
    recordChanges.Tell("ZMDetail", match);
}

/*
 * Takes people from open windows into the match of an order, and opens the entry screen for notes
 * about them. AddToChosenOrder lets the user pick the order, writes it into its own copy of the
 * SeedMatch and passes that to AddCandidates. This gets the match key, asks the open windows that
 * show the same search or match for their people, and inserts them.
 */
#include "matching/people_window.h"

#include "core/sql.h"
#include "database/database.h"
#include "matching/match_record.h"
#include "screens/forms/form.h"
#include "screens/openers.h"
#include "screens/records/record_actions.h"
#include "screens/records/record_changes.h"
#include "screens/requests.h"

void AddCandidates(const SeedMatch& people) {
    // Without a key of a search or a match no window could be recognised as the source.
    if (people.order.isEmpty() || (people.match.isEmpty() && people.search.isEmpty())) return;
    const QString match = InitializeZentraMATCH(people.order, people.title);
    for (TBForm* form : g_wq.forms()) {
        const auto* window = dynamic_cast<PeopleWindow*>(form);
        const QStringList chosen = window && window->Shows(people) ? window->People(people.all) : QStringList();
        // Both %1 become the match key; the inner SELECT leaves out who is listed, so a repeated
        // call adds nobody twice.
        if (!chosen.isEmpty())
            db1.Execute(QString("INSERT INTO ZMDetail (ZentraMATCHKey, Employee_ID) SELECT %1, Employee_ID "
                                "FROM EmployeeMaster WHERE Employee_ID IN (%2) AND Employee_ID NOT IN "
                                "(SELECT Employee_ID FROM ZMDetail WHERE ZentraMATCHKey = %1)")
                            .arg(QuotedStr(match), BuildSQLInList(chosen)));
    }
    recordChanges.Tell("ZentraMATCHSearches", match); // the library counts its people, too
}

bool MayAddToOrders() { return CanRequest<ChooseOrder>() && MayWriteIn("ZM01"); }
bool MayCreateOrders() { return MayWriteIn("OM01") || MayWriteIn("OM08"); }

void AddToChosenOrder(SeedMatch people, ChooseOrder::For purpose) {
    const auto order = Request(ChooseOrder{purpose});
    if (!order) return;
    people.order = order->order;
    people.title = order->description;
    AddCandidates(people);
    OpenMaster(TQORContext::Order, order->order);
    OpenScreen({.screen = "ZM01", .owner = order->order});
}

void NoteAboutPeople(const QStringList& employees, const char* mode) {
    if (employees.isEmpty()) return;
    // One employee goes as the bare key, "A1"; two become "EM-A1;EM-B2;".
    const QString owner = employees.size() == 1 ? employees.first() : "EM-" + employees.join(";EM-") + ';';
    OpenScreen({.screen = "HT02", .owner = owner, .detail = mode, .context = "EM"});
}

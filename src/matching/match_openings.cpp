#include "core/afterwards.h"
#include "core/house_locale.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/record_facts.h"
#include "matching/match_window.h"
#include "matching/screens.h"
#include "screens/lists/lookup_list.h"
#include "screens/openers.h"
#include "screens/records/record_actions.h"
#include "screens/records/record_changes.h"
#include "screens/requests.h"

namespace {

TfrmZentraMatchOrder* show(const QString& key) {
    if (key.isEmpty()) return nullptr;
    const Match match = FindMatch(key);
    return match.key.isEmpty() ? nullptr : ShowScreen<TfrmZentraMatchOrder>(key, match);
}

// An order's own command: its match, or the library to choose one from.
void showOfOrder(const QString& order) {
    const QString key = GetZentraMATCHKeyFromOrder(order);
    if (!key.isEmpty())
        show(key);
    else if (MayWriteIn("ZM01"))
        OpenScreen({.screen = "ZM09", .owner = order, .detail = "ASSIGN"});
    else
        inform("This order has no ZentraMATCH yet.");
}

// The library is longer, and at its new row: that is what Delete and Rename mean.
void showInLibrary(const QString& key) {
    if (auto* library = g_wq.FindForm<TvwL>("ZM09")) library->GoTo("Match Key", key);
}

// While somebody chooses a list for an order, a colleague may make one there, and go on with it while the question stands.
bool mayReplace(const QString& own) {
    const auto candidates = [&] {
        return db1.ExecuteCommand("SELECT COUNT(*) FROM ZMDetail WHERE ZentraMATCHKey = " + QuotedStr(own)).toInt();
    };
    for (int asked = -1, people = candidates(); people != asked; people = candidates()) {
        asked = people;
        if (!confirm(QString("This order has a ZentraMATCH by now, with %1 %2.\rDo you want to replace it?")
                         .arg(houseLocale.toString(people), people == 1 ? "candidate" : "candidates")))
            return false;
    }
    return true;
}

// From the library: a list that was picked, or a new one; for an order it becomes the order's own.
void showPicked(const QString& picked, const QString& order) {
    if (order.isEmpty()) {
        const QString key = picked.isEmpty() ? NameNewMatch() : picked;
        if (show(key) && picked.isEmpty()) showInLibrary(key);
        return;
    }
    if (picked.isEmpty()) {
        TfrmZentraMatchOrder* match = show(InitializeZentraMATCH(
            order, db1.ExecuteCommand("SELECT SUBSTRING(Job_Description, 1, 50) FROM OrderMaster WHERE Order_ID = " + QuotedStr(order))));
        if (match && match->Candidates().GetRowCount() == 0) afterwards(match, [match] { match->SetCriteria(); });
        return;
    }
    const QString before = GetZentraMATCHKeyFromOrder(order);
    if (!before.isEmpty() && before != picked && !mayReplace(before)) {
        show(before);
        return;
    }
    const QString holder = AssignZentraMATCHKeyToOrder(picked, order);
    if (!holder.isEmpty())
        return showError("This ZentraMATCH is locked by user " + holder +
                         ". Please choose another ZentraMATCH to copy to this order or have this user release the "
                         "lock by exiting the screen.");
    const QString own = GetZentraMATCHKeyFromOrder(order);
    recordChanges.Tell("ZentraMATCHSearches", own); // its window may be open
    show(own);
}

void showLike(const MatchLike& like) {
    const QString key = InitializeZentraMATCH(like.order, like.title.left(50));
    db1.Execute(QString("EXECUTE XFER_CRITERIA %1, %2").arg(QuotedStr(like.pattern), QuotedStr(like.order)));
    TfrmZentraMatchOrder* match = show(key);
    if (!match) return;
    match->SetCriteria(true);
    match->BringForward(); // the criteria give the keyboard back to whoever had it before the match opened
}

void open(const Opening& opening) {
    if (opening.record.isEmpty() && !opening.owner.isEmpty() && opening.detail != "ASSIGN")
        showOfOrder(opening.owner);
    else
        showPicked(opening.record, opening.owner);
}

} // namespace

void RegisterMatchWindow() {
    RegisterOpener("ZM01", open);
    RegisterRequest<SeedMatch>(AddCandidates);
    RegisterRequest<MatchLike>(showLike);
}

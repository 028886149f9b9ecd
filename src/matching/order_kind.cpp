/*
 * Asks whether marked people should get a temp or a career order, and passes them on to the screen
 * that makes it. createOrder first needs a division; if none is given it has one added and starts
 * again with that. Then it gathers the people's source and title, shows the choice, and sends the
 * request that fits the answer.
 */
#include "matching/match_record.h"
#include "matching/screens.h"
#include "matching/text_search/search.h"
#include "screens/forms/form.h"
#include "screens/openers.h"
#include "screens/records/record_actions.h"
#include "screens/requests.h"
#include "terms/requests.h"

#include <QLabel>
#include <QPushButton>

namespace {

class TfrmZentraSearchTempOrCareerOrder : public TBForm {
public:
    explicit TfrmZentraSearchTempOrCareerOrder(bool fromMatch) : TBForm("ZS06") {
        setWindowTitle(QString(fromMatch ? "ZentraMATCH" : "ZentraSEARCH") + " - Temp or Career");
        // Each kind can be chosen only by a user who may write in that kind's own screen.
        temporary.setEnabled(MayWriteIn("OM01"));
        career.setEnabled(MayWriteIn("OM08"));
    }
    // Starts at 2 because Qt's dialogs use 0 for Rejected and 1 for Accepted.
    enum { Temporary = 2, Career };

private:
    QLabel& question = widget("lblQuestion", new QLabel("Would you like to create a temp order or a career order?"));
    QPushButton& temporary = button("&Temp Order", Temporary);
    QPushButton& career = button("C&areer Order", Career);
    QPushButton& cancel = button("&Cancel", Rejected);

    QPushButton& button(const char* caption, int result) {
        auto& made = widget(caption, new QPushButton(caption));
        connect(&made, &QPushButton::clicked, this, [this, result] { done(result); });
        return made;
    }
};

// `owner` is the match or the search, `detail` says which: "MATCH", or "SEARCH ALL" for all who are marked.
void createOrder(const Opening& opening) {
    if (opening.record.isEmpty()) { // for a customer who isn't known yet
        // The callback keeps its own copy of the opening, as it may run after this function has
        // returned. An empty division ends the matter; any other fills record, so the second round
        // goes past this branch.
        OpenScreen({.screen = "CM05", .detail = "DIVISION", .added = [opening](const QString& division) {
                        if (!division.isEmpty()) createOrder({.record = division, .owner = opening.owner, .detail = opening.detail});
                    }});
        return;
    }
    const bool fromMatch = opening.detail.startsWith("MATCH");
    // "MATCH" gives a match and only those chosen, "SEARCH ALL" a search and everybody marked; the
    // owner's key then goes into the one field that fits.
    SeedMatch people{.all = opening.detail.endsWith("ALL")};
    (fromMatch ? people.match : people.search) = opening.owner;
    people.title = fromMatch ? ReadMatch(opening.owner).title : GetZentraSearchCriteria(opening.owner).words;
    // The dialog is a temporary, gone at the end of this statement, before an order is requested.
    // Cancel returns Rejected, which fits neither test below, so nothing is made.
    const int kind = TfrmZentraSearchTempOrCareerOrder(fromMatch).ShowModal();
    if (kind == TfrmZentraSearchTempOrCareerOrder::Temporary) Request(OrderForThem{.people = people, .division = opening.record});
    if (kind == TfrmZentraSearchTempOrCareerOrder::Career) Request(CareerOrderForThem{.people = people, .division = opening.record});
}

} // namespace

void RegisterOrderKindChoice() { RegisterOpener("ZS06", createOrder); }

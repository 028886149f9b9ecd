/*
 * Holds the division of an order together with the terms that hang on it, such as customer,
 * billing profile and alert. Begin and Loaded take a division over without asking; a choice by the
 * user runs through changed, where mayGoTo can turn it down before accept makes it the current
 * one. accept replaces accepted_ and terms_ together, so Terms answers for the last accepted
 * division, not for what is being typed. On a save Refuses has to run before Stored, which relies
 * on the moves_ noted there.
 */
#include "orders/parts/order_division.h"

#include "controls/fields/key_edit.h"
#include "controls/form/form_fields.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/database.h"
#include "screens/dialogs/record_alert.h"
#include "screens/lists/record_picks.h"
#include "screens/openers.h"
#include "screens/records/record_changes.h"
#include "screens/records/record_summary.h"

// The columns are read by position: their order in the SELECT has to match the order of the
// members in DivisionTerms.
static DivisionTerms termsOf(const QString& divisionID) {
    const ResultSet row = db1.Query("SELECT DM.Customer_ID, Customer_Name, Division_Name, User_Service, "
                                    "DM.Industry_Code, DefaultCommissionPlan, BillingProfileKey, StateTaxCode, "
                                    "LocalTaxCode, DM.Alert_Message, dbo.service_warning(DM.Customer_ID, DM.BillingProfileKey) "
                                    "FROM DivisionMaster DM, CustomerMaster CM "
                                    "WHERE CM.Customer_ID = DM.Customer_ID AND Division_ID = " +
                                    QuotedStr(divisionID));
    // An unknown division gives empty terms.
    if (row.isEmpty()) return {};
    const auto text = [&](int column) { return row.value(0, column); };
    return {text(0), text(1), text(2), text(3), text(4), text(5), text(6), text(7), text(8), text(9), text(10)};
}

OrderDivision::OrderDivision(FormFields& form, RecordSummary& address, std::function<bool()> customerIsFixed)
    : FormPart(form), id(form.field<TQORxEditKey>("pdeDivisionID", "Division ID", "Division_ID")
                             .keyOf("DIVISIONMASTER")
                             .required()
                             .wide()
                             .lookup([this] { lookUp(); })
                             .jump([this] { OpenScreen({.screen = "DV02", .record = id.GetEditText()}); })
                             .onLeave([this] { changed(); })),
      customerIsFixed_(std::move(customerIsFixed)), address_(address) {}

void OrderDivision::Begin(const QString& divisionID) {
    id.Load(divisionID);
    accept(divisionID.isEmpty() ? DivisionTerms{} : termsOf(divisionID));
}

void OrderDivision::Loaded(const QString& key) {
    if (!key.isEmpty()) accept(termsOf(id.GetEditText()));
}

bool OrderDivision::Refuses() {
    // Nothing is refused here; the check only serves to note whether the division changes with
    // this save.
    moves_ = id.CheckChange();
    return false;
}

// Its people and tasks go with it.
void OrderDivision::Stored(bool added) {
    if (added || !moves_) return;
    for (const char* follower : {"OrderAssignment", "Planner"}) recordChanges.Tell(follower);
}

void OrderDivision::accept(const DivisionTerms& terms) {
    // Read back from the field, which must therefore already hold the division the terms belong
    // to.
    accepted_ = id.GetEditText();
    terms_ = terms;
    address_.Show(accepted_);
}

bool OrderDivision::ShowAlert() const {
    if (terms_.alert.isEmpty()) return false;
    DivisionAlert(terms_.name + "\r\n\r\n" + terms_.alert);
    return true;
}

void OrderDivision::lookUp() {
    if (LookUpDivision(id)) changed();
}

void OrderDivision::changed() {
    const QString division = id.GetEditText();
    if (division.isEmpty() && !accepted_.isEmpty() && !id.CheckChange()) accept({}); // taken back: the same one may be chosen again
    // Leaving the field without a new choice ends here, without a query or a question.
    if (division.isEmpty() || division == accepted_) return;
    const DivisionTerms terms = termsOf(division);
    // A refused choice puts the old division back; accepted_ and terms_ are still those of before.
    if (!mayGoTo(terms)) return id.SetEditText(accepted_);
    // Accepted first, so that a listener of OnChanged already reads the new Terms.
    accept(terms);
    OnChanged();
    ShowAlert();
}

bool OrderDivision::mayGoTo(const DivisionTerms& other) const {
    // A first division, or another one of the same customer, needs no question.
    if (accepted_.isEmpty() || other.customer == terms_.customer) return true;
    const bool isFixed = customerIsFixed_ && customerIsFixed_();
    Question question{.type = MessageType::Warning};
    if (isFixed) {
        question.text = "Your change in division ID is also attempting to change this order to a new customer.\r\n\r\n"
                        "The customer cannot be changed for an order created in TempBuddy.";
    } else {
        question.text = "Your change in division ID is also changing this order to a new customer.\r\n\r\n"
                        "Is this what you want to do?";
        question.buttons = {Answer::Yes, Answer::No};
    }
    return ask(question) == Answer::Yes;
}

/*
 * Once a customer has been added, asks what to go on with and opens that screen.
 * ContinueWithNewCustomer builds one list of choices, the form turns it into radio buttons, and
 * after ShowModal returns the chosen position is looked up in the same list. Buttons and choices
 * therefore have to keep the same order and number.
 */
#include "customers/quick_add_next.h"

#include "controls/widgets/side_menu.h"
#include "screens/forms/dialog_form.h"
#include "screens/openers.h"

#include <QGroupBox>
#include <QKeyEvent>
#include <QLabel>
#include <QRadioButton>
#include <QVBoxLayout>

namespace {

struct Next {
    const char* caption;
    Opening opening;
};

class TfrmAfterAdd : public TBaseOKCancelForm {
public:
    explicit TfrmAfterAdd(const QList<Next>& choices) {
        setWindowTitle("New Customer Added");
        auto* column = new QVBoxLayout(&continueWith);
        for (const Next& choice : choices) {
            auto* button = new QRadioButton(QLatin1String(choice.caption));
            // A screen that CanOpen refuses keeps its button, greyed, so the positions still match
            // the list of choices.
            button->setEnabled(CanOpen(choice.opening.screen));
            column->addWidget(button);
            buttons_.append(button);
        }
        // chosen() runs until it meets a checked button and has no other end, so one must be
        // checked from the start. The list must not be empty either, as first() needs an element.
        buttons_.first()->setChecked(true);
    }

    int chosen() const {
        int index = 0;
        while (!buttons_[index]->isChecked()) ++index;
        return index;
    }

private:
    QLabel& message = widget("lblMessage", new QLabel("This customer has been successfully added.\n\n"
                                                      "A basic customer master, division master, contact master,\n"
                                                      "customer billing profile, and credit master have been\n"
                                                      "created based on the information that you have entered.\n\n"
                                                      "Please review and update these default records."));
    QGroupBox& continueWith = widget("rgContinueWith", new QGroupBox("Continue with"));
    QList<QRadioButton*> buttons_;

    void FormCreating() override {
        menu().addItem("Continue", [this] { bSaveClick(); });
    }
    void FormCreated() override {} // there is nothing else to do here
    void FormShow() override { buttons_.first()->setFocus(Qt::TabFocusReason); }
    bool FormKeyDown(QKeyEvent& key) override {
        // Both Enter keys, the main one and the one on the keypad, accept the checked choice at
        // once. Other keys go to the base form.
        if (key.key() != Qt::Key_Return && key.key() != Qt::Key_Enter) return TBaseOKCancelForm::FormKeyDown(key);
        bSaveClick();
        return true;
    }
};

} // namespace

void ContinueWithNewCustomer(const NewCustomer& added) {
    const QString& division = added.divisionID;
    const QList<Next> choices{
        {"Customer Master", {.screen = "CM02", .record = added.customerID}},
        {"Division Master", {.screen = "DV02", .record = division, .owner = added.customerID}},
        {"Contact Master", {.screen = "CT03", .record = added.contactID, .owner = division}},
        {"Billing Profile", {.screen = "BP03", .record = added.billingProfileKey, .owner = added.customerID}},
        {"Temp Order", {.screen = "OM01", .owner = division, .context = "DV"}},
        {"Career Order", {.screen = "OM08", .owner = division, .context = "DV"}},
    };
    TfrmAfterAdd question(choices);
    question.ShowModal();
    // With "Temp Order" checked, chosen() gives 4, and OM01 opens with the division as owner, the
    // context "DV" and no record.
    OpenScreen(choices[question.chosen()].opening);
}

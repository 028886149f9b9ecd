/*
 * Holds the invoice terms of a placement and the approval to bill it. The owner tells through Show
 * whether somebody is placed; approving then locks the date, reference and amount, and withdrawing
 * the approval opens them again. The hidden request date and invoice number feed the status line.
 * Show, Clear and a click on the approval all end in enable, which derives the whole display from
 * the current values.
 */
#include "orders/career/placement_invoice.h"

#include "controls/fields/check_box.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/label.h"
#include "controls/fields/number_edit.h"
#include "controls/form/form_fields.h"
#include "core/messages.h"

PlacementInvoice::PlacementInvoice(FormFields& form)
    : FormPart(form), date_(form.field<TQORxDate>("pdmeInvoiceDate", "Invoice Date", "InvoiceDate").table("OrderCareer")),
      reference_(form.field<TQORxEdit>("pdeInvoiceReference", "Reference Number", "InvoiceReference").table("OrderCareer")),
      amount_(form.field<TQORNumEdit>("pdnumInvoiceAmount", "Invoice Amount", "InvoiceAmount").table("OrderCareer").money().nullable()),
      approved_(form.field<TQORCheckbox>("pdckInvoiceApproved", "Approved For Billing", "InvoiceIsApproved")
                    .table("OrderCareer")
                    .onChange([this] { approvalClicked(); })),
      state_(form.field<TQORLabel>("lblInvoiceState", "").notSaved().wide()),
      requested_(form.field<TQORxDate>("pdmeInvoicePrinted", "", "InvoicePrintDate").table("OrderCareer").hidden()),
      number_(form.field<TQORxEdit>("pdeInvoiceNumber", "", "InvoiceDYNInvcNmbr").table("OrderCareer").hidden()) {}

void PlacementInvoice::Show(bool placed) {
    placed_ = placed;
    if (!placed) approved_.Load("0"); // an earlier approval was for somebody who fell off
    enable();
}

void PlacementInvoice::AllowApproval(bool allow) { approved_.SetEn(allow); }

// approved_ isn't in the list because Show(false) resets it.
void PlacementInvoice::Clear() {
    for (TQORPanel* field : std::initializer_list<TQORPanel*>{&date_, &reference_, &amount_, &requested_, &number_}) field->Clear();
    Show(false);
}

void PlacementInvoice::enable() {
    const bool approved = approved_.GetChecked();
    for (TQORPanel* field : std::initializer_list<TQORPanel*>{&date_, &reference_, &amount_}) field->SetEn(placed_ && !approved);
    const QString day = requested_.GetEditText(), number = number_.GetEditText();
    // The status needs both the approval and a request date. Without a number it says that billing
    // was requested; with number 1001 it says printed and names 1001.
    const bool told = approved && requested_.GetDate().isValid();
    state_.setVisible(told);
    if (told) state_.Load(number.isEmpty() ? "Billing requested on " + day : "Printed on " + day + "    Dynamics Invoice: " + number);
}

// The box already has its new state here, so a refusal must set it back, and without the event, or
// this would run again.
void PlacementInvoice::approvalClicked() {
    if (approved_.GetChecked()) {
        if (!placed_ || !date_.GetDate().isValid() || reference_.GetEditText().isEmpty()) {
            approved_.SetStateWithNoEvent(false);
            inform("Someone must be placed on the order, and then the Invoice Date and Reference Number are required "
                   "before this career order can be approved for billing. ");
            // The focus goes to the first thing missing, the date before the reference. With
            // nobody placed those fields are disabled, so it stays where it is.
            if (placed_) (date_.GetDate().isValid() ? static_cast<TQORPanel&>(reference_) : date_).FocusEdit();
        }
    } else if (requested_.GetDate().isValid()) {
        const Question question{.text = "An Invoice for this order has already been printed.\r\n\r\nBy doing this you "
                                        "will need to reprint the invoice. Are you sure you want to \r\nunapprove this "
                                        "order for invoicing?",
                                .type = MessageType::Warning,
                                .buttons = {Answer::Yes, Answer::No}};
        if (ask(question) == Answer::Yes) {
            // Both go together, so that a later approval doesn't show the old request or number.
            requested_.Clear();
            number_.Clear();
        } else {
            approved_.SetStateWithNoEvent(true);
        }
    }
    // Needed after a refusal too, since setting the box back without the event triggers no update.
    enable();
}

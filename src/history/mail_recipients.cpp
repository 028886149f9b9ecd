/*
 * Offers tick boxes for the addresses found around a record and mails a message to those ticked.
 * ShowFor and ShowForAll only note what to show and leave it to seen_ to have read() fetch the
 * addresses and relabel the boxes. Load puts a stored choice into the controls and keeps it in
 * loaded_, with which Changed and Added compare. Send looks the addresses up again for the links
 * that it is given, so it can be called once for each record, while served_ carries over who has
 * already got the message.
 */
#include "history/mail_recipients.h"

#include "controls/fields/check_box.h"
#include "controls/fields/text_edit.h"
#include "controls/form/form_fields.h"
#include "database/stored_procedure.h"

#include <QTabWidget>

using enum TQORContext;

// A row and its box in boxes_ share an index. The caption is more than text: read() looks up what
// follows its first word. The address names both the procedure's parameter and the key in
// Addresses. Two rows may share a flag, so the flag alone can't tell a primary address from the
// other one. The size is peopleCount: with fewer rows than that, the rest would hold null
// pointers.
const MailRecipients::Person MailRecipients::people[] = {
    {"pdcbVisibleEmailEmployee1", "Primary Employee", "EmployeeEMailAddress1", &MailedTo::employee},
    {"pdcbVisibleEmailEmployee2", "Other Employee", "EmployeeEMailAddress2", &MailedTo::employee, true, true},
    {"pdcbVisibleEmailContact1", "Primary Contact", "ContactEMailAddress1", &MailedTo::contact},
    {"pdcbVisibleEmailContact2", "Other Contact", "ContactEMailAddress2", &MailedTo::contact, true, true},
    {"pdcbVisibleEmailCustomer1", "Primary Customer", "CustomerEMailAddress1", &MailedTo::customer},
    {"pdcbVisibleEmailCustomer2", "Other Customer", "CustomerEMailAddress2", &MailedTo::customer, true, true},
    {"pdcbVisibleEmailDivision1", "Primary Division", "DivisionEMailAddress1", &MailedTo::division},
    {"pdcbVisibleEmailDivision2", "Other Division", "DivisionEMailAddress2", &MailedTo::division, true, true},
    {"pdcbVisibleEmailTakenContact", "Caller Name", "TakenContactEmailAddress", &MailedTo::caller},
    {"pdcbVisibleEmailStartContact", "Report To Name", "StartContactEmailAddress", &MailedTo::reportTo, false, true},
    {"pdcbVisibleEmailSupervisorContact", "Supervisor Name", "SupervisorContactEmailAddress", &MailedTo::supervisor}};

template <class T>
static T* declared(const Field<T>& field) {
    // The pointer is to the control itself, not to the Field, which is gone at the end of each
    // turn of the constructor's loop.
    return &static_cast<T&>(field);
}

MailRecipients::MailRecipients(FormFields& form) : FormPart(form), page_(form.page("Options")) {
    for (int i = 0; i < peopleCount; ++i) {
        const Field<TQORCheckbox> box = form.field<TQORCheckbox>(people[i].box, people[i].caption).notSaved();
        boxes_[i] = declared(people[i].isRight ? box.right() : box.left());
    }
    pdcbVisibleEmailOtherContact = declared(form.field<TQORCheckbox>("pdcbVisibleEmailOtherContact", "Other").notSaved().wide());
    pdeVisibleOtherEmailAddress = declared(form.field<TQORxEdit>("pdeVisibleOtherEmailAddress", "").length(75).beside());
    seen_ = new WhenSeen(page_, [this] { read(); });
    for (TQORCheckbox* box : boxes_) box->OnChange([this] { showWhetherSet(); });
    pdcbVisibleEmailOtherContact->OnChange([this] { otherChosen(); });
    pdeVisibleOtherEmailAddress->OnChange([this] { showWhetherSet(); });
    pdeVisibleOtherEmailAddress->SetStatusMsg("Several addresses are separated by \";\"");
    pdeVisibleOtherEmailAddress->A_QORErrorLabel = "Other email address";
    pdeVisibleOtherEmailAddress->SetEn(false);
}

// --- Who is offered

// The people around the closest record, and those whom somebody has linked besides.
MailRecipients::Addresses MailRecipients::addressesOf(const RecordLinks& links) {
    // The order decides: the first address found under a name stays, and later records only fill
    // the gaps. For an order with a linked contact and employee the procedure runs for the order,
    // then the contact, then the employee. If the contact is the closest record himself, he isn't
    // asked for twice.
    QList<TQORContext> around{links.Closest()};
    for (const TQORContext linked : {Contact, Employee})
        if (!links[linked].isEmpty() && !around.contains(linked)) around.append(linked);
    Addresses all;
    for (const TQORContext kind : around) {
        TStoredProcedure find("QORSYS_GetEmailAddressesForHistory");
        find["Type"].SetAsString(ContextLetters(kind));
        find["Key"].SetAsString(links[kind]);
        find.Execute();
        for (const Person& person : people)
            if (QString& address = all[QLatin1String(person.address)]; address.isEmpty())
                address = find[QLatin1String(person.address)].GetAsString().trimmed();
    }
    return all;
}

void MailRecipients::ShowFor(const RecordLinks& links) {
    links_ = links;
    seen_->Refresh();
}

void MailRecipients::ShowForAll(TQORContext kind) {
    manyOf_ = kind;
    seen_->Refresh();
}

// The boxes of the people follow when read() runs next, which then finds no addresses for a single
// record.
void MailRecipients::Disable() {
    none_ = true;
    pdcbVisibleEmailOtherContact->SetEn(false);
}

void MailRecipients::read() {
    // Of many records only the kinds are known now: their own people, and those whom they belong to.
    static const QHash<QString, const char*> all{{"EMEmployee", "All selected employees"},
                                                 {"CMCustomer", "All selected customers"},
                                                 {"DVDivision", "All selected divisions"},
                                                 {"DVCustomer", "All customers associated with the divisions"},
                                                 {"CTContact", "All selected contacts"},
                                                 {"CTDivision", "All divisions associated with the contacts"},
                                                 {"CTCustomer", "All customers associated with the contacts"}};
    const bool many = manyOf_ != Link;
    const Addresses addresses = many || none_ ? Addresses() : addressesOf(links_);
    QString shownFor[peopleCount];
    bool isBesideAnother = false;
    for (int i = 0; i < peopleCount; ++i) {
        QString& shown = shownFor[i];
        shown = addresses.value(QLatin1String(people[i].address));
        // For contacts, "Primary Customer" gives the key "CTCustomer" and so "All customers
        // associated with the contacts with email addresses". "Caller Name" gives "CTName", which
        // isn't in the table, so that box stays without text and is disabled below.
        if (many && !people[i].isSecond)
            if (const char* text = all.value(ContextLetters(manyOf_) + QString::fromLatin1(people[i].caption).section(u' ', 1)))
                shown = QLatin1String(text) + " with email addresses";
        isBesideAnother |= people[i].isRight && !shown.isEmpty();
    }
    const int room = isBesideAnother ? 335 : 560; // long addresses don't push the second column out of the page
    // A second pass, because the room for a label in the left column depends on whether any box on
    // the right has something to show. The tooltip keeps the text that the label may cut off.
    for (int i = 0; i < peopleCount; ++i) {
        const QString& shown = shownFor[i];
        const QString label = QString::fromLatin1(people[i].caption) + (shown.isEmpty() ? QString() : QString(":  ") + shown);
        boxes_[i]->SetLabel(boxes_[i]->fontMetrics().elidedText(label, Qt::ElideRight, room));
        boxes_[i]->setToolTip(shown);
        boxes_[i]->SetEn(!shown.isEmpty());
    }
}

void MailRecipients::otherChosen() {
    const bool chosen = pdcbVisibleEmailOtherContact->GetChecked();
    pdeVisibleOtherEmailAddress->SetEn(chosen);
    pdeVisibleOtherEmailAddress->SetRequired(chosen);
    if (!chosen) pdeVisibleOtherEmailAddress->Clear();
    // The focus moves only while the page is on screen, so a tick set from code on a hidden tab
    // doesn't pull it away.
    if (chosen && page_.isVisible()) pdeVisibleOtherEmailAddress->FocusEdit();
    showWhetherSet();
}

void MailRecipients::showWhetherSet() {
    // QTabWidget keeps its pages in an inner stack, hence the parent of the parent. The page must
    // already sit in its tab widget whenever this runs.
    auto* tabs = qobject_cast<QTabWidget*>(page_.parentWidget()->parentWidget());
    tabs->setTabText(tabs->indexOf(&page_), IsSet() ? "Options (Set)" : "Options");
    Edited();
}

void MailRecipients::Focus() {
    const auto able = std::ranges::find_if(boxes_, [](const auto* box) { return box->edit()->isEnabled(); });
    (able == std::end(boxes_) ? pdcbVisibleEmailOtherContact : *able)->FocusEdit();
}

// --- Who is chosen

void MailRecipients::Load(const MailedTo& mailed) {
    loaded_ = mailed;
    // A stored flag doesn't say which of two addresses was used, so it ticks the primary box and
    // leaves the other one empty. Without events, the tab is relabelled once at the end and not
    // for each box.
    for (int i = 0; i < peopleCount; ++i) boxes_[i]->SetStateWithNoEvent(!people[i].isSecond && mailed.*people[i].flag);
    pdcbVisibleEmailOtherContact->SetChecked(!mailed.others.isEmpty());
    pdeVisibleOtherEmailAddress->Load(mailed.others);
    loaded_.others = pdeVisibleOtherEmailAddress->GetEditText(); // as a field shows blanks and line ends: nobody is added by them
    showWhetherSet();
}

MailedTo MailRecipients::Chosen() const {
    MailedTo chosen{.others = pdeVisibleOtherEmailAddress->GetEditText()};
    // Flags are joined with "or": an unticked "Other Contact" must not undo a ticked "Primary
    // Contact".
    for (int i = 0; i < peopleCount; ++i) chosen.*people[i].flag |= boxes_[i]->GetChecked();
    return chosen;
}

bool MailRecipients::Added() const {
    const MailedTo chosen = Chosen();
    if (!chosen.others.isEmpty() && chosen.others != loaded_.others) return true;
    // Not the same as Changed(): taking somebody out doesn't count here, while a ticked second
    // address does, even if its flag was already set. With customer loaded as true, ticking "Other
    // Customer" leaves Chosen() equal to loaded_ but gives true here.
    for (int i = 0; i < peopleCount; ++i)
        if (boxes_[i]->GetChecked() && (people[i].isSecond || !(loaded_.*people[i].flag))) return true;
    return false;
}

// --- Sending

MailedTo MailRecipients::Send(const MailMessage& message, const RecordLinks& links, Mailing& mailing) {
    MailedTo got;
    // True also for those served before, so they still count as having got it. A failed address
    // isn't remembered, and the next call tries it again. Employees are remembered under box name
    // plus address as well as the plain address: a contact who shares the employee's address is
    // skipped after him, but the employee's own second box isn't.
    const auto send = [&](const QString& address, const QString& remembered) { // the same address may belong to several of them
        if (served_.contains(remembered.toUpper())) return true;
        if (!mailing.Send(message, address)) return false;
        served_ += {address.toUpper(), remembered.toUpper()};
        return true;
    };
    const Addresses addresses = addressesOf(links);
    for (int i = 0; i < peopleCount; ++i) {
        const QString address = addresses.value(QLatin1String(people[i].address));
        if (!boxes_[i]->GetChecked() || (address.isEmpty() && manyOf_ != Link)) continue; // of many only those who have one
        const bool own = people[i].flag == &MailedTo::employee;                           // both addresses of an employee are his own
        // A ticked box without an address gets here only for a single record; the caption then
        // goes along in place of an address. With "or", one address that fails doesn't hide that
        // the other one of the same person worked.
        got.*people[i].flag |= address.isEmpty() ? mailing.Send(message, {}, QLatin1String(people[i].caption))
                                                 : send(address, own ? QLatin1String(people[i].box) + address : address);
    }
    QStringList others;
    // "a; ;b " gives a and b: the part that is only a blank is dropped after trimming. Only
    // addresses that were served go into the result, joined again by ";".
    for (const QString& each : pdeVisibleOtherEmailAddress->GetEditText().split(u';', Qt::SkipEmptyParts))
        if (const QString address = each.trimmed(); !address.isEmpty() && send(address, address)) others.append(address);
    got.others = others.join(u';');
    return got;
}

/*
 * Shows how an order stands on the portal and carries out a change there once the order is saved.
 * A choice in the menu only sets action_, which makes the part count as changed; Refuses then
 * checks the details the portal needs, Store takes the order's key, and Stored sends the action.
 * follow is the centre of it: besides giving the status text it sets which fields are required,
 * proposes missing answers and enables the menu entries, so refreshing the status label has
 * effects on the whole page.
 */
#include "orders/posting/portal_posting.h"

#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/number_edit.h"
#include "controls/form/form_fields.h"
#include "controls/widgets/late_label.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/database.h"
#include "orders/posting/job_details.h"
#include "screens/session/security.h"

#include <QAction>
#include <QMenu>
#include <QPushButton>

PortalPosting::PortalPosting(FormFields& form, JobDetails& details)
    : FormPart(form), begin(form.field<TQORxDate>("PostingLinqoBeginDate", "Post Date", "linqo_posting_begin_date")),
      end(form.field<TQORxDate>("PostingLinqoEndDate", "Remove Date", "linqo_posting_end_date").ahead()),
      title(form.field<TQORxEdit>("PostingLinqoTitle", "Position Title", "linqo_posting_title")),
      rateFrom(form.field<TQORNumEdit>("PostingLinqoRateFrom", "Hourly Pay Rate: From", "linqo_posting_rate_from").decimals(2).length(10)),
      rateTo(form.field<TQORNumEdit>("PostingLinqoRateTo", "To", "linqo_posting_rate_to").decimals(2).length(10).beside()),
      replyTo(form.field<TQORCombo>("PostingLinqoReplyTo", "Reply To", "linqo_posting_reply_to").codes("cfg_userprofile")),
      details_(details), place_(form.widget("PostingLinqoLocation", new LateLabel([this](QLabel& label) { showPlace(label); }))),
      status_(form.widget("PostingLinqoStatus", new LateLabel([this](QLabel& label) { label.setText(follow()); }))),
      actions_(form.widget("PostingLinqoAction", new QPushButton("Change on Portal"))) {
    // The caption "To" says too little in an error message, where the rate before it is not seen.
    rateTo.A_QORErrorLabel = "Hourly Pay Rate: To";
    // follow adds a second line while an action is pending.
    status_.SetLines(2);
    actions_.setAutoDefault(false);
    actions_.setMenu(new QMenu(&actions_));
    addAction("Submit", Submit);
    addAction("Post / Repost", Post);
    addAction("Remove", Remove);
    addAction("Clear", None);
    // The division field is looked up at once, so it has to be on the form before this part is
    // built.
    form.fieldNamed(u"pdeDivisionID")->OnLeave([this] { place_.Refresh(); });
}

void PortalPosting::addAction(const char* caption, Action action) {
    // The action is also kept as the entry's data, by which enableActions tells the entries apart.
    actions_.menu()->addAction(caption, this, handler([this, action] { choose(action); }))->setData(int(action));
}

void PortalPosting::choose(Action action) {
    // Set before the refresh, because follow reads it for the status text. Choosing None withdraws
    // what was pending.
    action_ = action;
    status_.Refresh();
    Edited();
}

void PortalPosting::Loaded(const QString& key) {
    // An empty key, as for a copied order, makes follow skip the database.
    order_ = key;
    action_ = None; // it was for what is given up now
    place_.Refresh();
    // Once the order is loaded: what is proposed then is still to be stored.
    QMetaObject::invokeMethod(&status_, &LateLabel::Refresh, Qt::QueuedConnection);
}

QString PortalPosting::follow() {
    const QString answer = order_.isEmpty() ? QString() : db1.ExecuteCommand("EXECUTE LINQO_JOB_POSTING_ACTION " + QuotedStr(order_));
    // The first three characters are the standing, the rest is for the user: "05S Waiting" gives
    // "05S" and "Waiting".
    const QString standing = answer.left(3), text = answer.mid(3).trimmed();
    // The standing counts as well as the pending action: with "10P" the details stay required even
    // if nothing is chosen now.
    demandDetails(action_ == Submit || action_ == Post || standing == "05S" || standing == "10P");
    enableActions(standing);
    switch (action_) {
    case Submit: return text + "\nChange to Submitted on Save";
    case Post: return text + "\nChange to Posted on Save";
    case Remove: return text + "\nChange to Removed on Save";
    default: return text;
    }
}

void PortalPosting::demandDetails(bool isWanted) {
    // This also lifts the requirement again, for instance after a pending action was cleared.
    for (TQORPanel* field : details_.WantedByPortal() + QList<TQORPanel*>{&begin, &end, &title, &rateFrom, &rateTo})
        field->SetRequired(isWanted);
    if (!MayChange() || !(isWanted || status_.isVisible())) return; // other orders are saved as they are
    details_.ProposeRest();
    // Only an empty title is filled, with at most the first 50 characters of the order's position
    // title.
    if (title.GetEditText().isEmpty()) title.Propose(form().fieldNamed(u"pdePositionTitle")->GetEditText().left(50));
}

void PortalPosting::enableActions(const QString& standing) {
    const TQORSecurityType right = QORSecurityManager.GetObjSecurity("LQ03");
    actions_.setEnabled(MayChange());
    // Post accepts the rights up to ReadWriteChange in the order of the enumeration, Remove
    // exactly one right, and Clear needs a pending action.
    for (QAction* action : actions_.menu()->actions()) switch (action->data().toInt()) {
        case Submit: action->setEnabled(standing != "10P"); break;
        case Post: action->setEnabled(right <= TQORSecurityType::ReadWriteChange); break;
        case Remove: action->setEnabled(right == TQORSecurityType::ReadWriteChangeDelete); break;
        default: action->setEnabled(action_ != None);
        }
}

void PortalPosting::showPlace(QLabel& label) const {
    // The division is taken from the field as it stands, so one not yet saved already shows its
    // place.
    label.setText(
        db1.ExecuteCommand("SELECT 'Location: ' + dbo.fmt_city_state_zip(DV.city, DV.statecode, DV.postalcode, DV.postalcodeplus) "
                           "FROM DivisionMaster DV (NOLOCK) WHERE division_id = " +
                           form().fieldNamed(u"pdeDivisionID")->GetSQLText()));
}

// What a job on the portal needs may have been unknown until now: its page was never looked at. One without days
// was never there.
bool PortalPosting::Refuses() {
    // A date just emptied counts too: it is no longer valid, but it is a change.
    const auto hasDay = [](const TQORxDate* date) { return date->GetDate().isValid() || date->CheckChange(); };
    if (action_ == None && !hasDay(&begin) && !hasDay(&end)) return false;
    // Called for its effects, not its text: it marks the required fields and proposes answers, on
    // which the next line depends.
    follow();
    return form().MissingRequired();
}

void PortalPosting::Stored(bool) {
    if (action_ == None) return;
    // Reset before the call, so that a later save does not send the same action again. order_ must
    // have its key from Store by now, also for a new order.
    const QString action = QChar(std::exchange(action_, None));
    const QString message =
        db1.ExecuteCommand(QString("EXECUTE LINQO_JOB_POSTING_ACTION %1, %2").arg(QuotedStr(order_), QuotedStr(action)));
    if (!message.isEmpty()) inform(message);
}

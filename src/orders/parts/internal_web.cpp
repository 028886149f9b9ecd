/*
 * Keeps the fields for publishing an order on the internal web. The order's key is remembered on
 * loading because the lookup of reply addresses needs it later. The posting text is proposed from
 * the job description only when its memo comes into view, which is why the object watches that
 * memo's events.
 */
#include "orders/parts/internal_web.h"

#include "controls/dialogs/code_pickers.h"
#include "controls/fields/check_box.h"
#include "controls/fields/date_time.h"
#include "controls/fields/link_edit.h"
#include "controls/fields/memo.h"
#include "controls/form/form_fields.h"
#include "screens/session/user.h"

#include <QEvent>

InternalWeb::InternalWeb(FormFields& form, const TQORxMemo& jobDescription)
    : FormPart(form), jobDescription_(jobDescription),
      isPublished_(form.field<TQORCheckbox>("pdckWebIsPublished", "Publish to Internal Web", "WebIsPublished")),
      replyTo_(form.field<TQORLinkEdit>("pdleWebReply", "Email Reply To", "WebSMTPEmailReply").mail().lookup([this] {
          LoadEmailAddresses(replyTo_, order_);
      })),
      date_(form.field<TQORDateTime>("pddtWebPublishDate", "Last Published", "WebPublishDate").readOnly()),
      text_(form.field<TQORxMemo>("pdmemoWebDescription", "Additional Web Posting Information", "WebPublishDescription").lines(6).wide()) {
    text_.installEventFilter(this);
}

void InternalWeb::Loaded(const QString& key) {
    order_ = key;
    // The list's type is spelled out because the two fields are of different classes and share
    // only the base pointer.
    for (TQORPanel* field : std::initializer_list<TQORPanel*>{&isPublished_, &replyTo_}) field->SetEn(User.IsWebPublisher);
}

// Clears the date alone; the publish mark stays as it is, unlike in Withdraw.
void InternalWeb::Forget() { date_.Clear(); }

void InternalWeb::Withdraw() {
    isPublished_.SetChecked(false);
    Forget();
}

bool InternalWeb::eventFilter(QObject*, QEvent* event) {
    // Waiting for the Show event means that the description is read as it stands then, not as it
    // was on loading. Text that is already there is never replaced.
    if (event->type() == QEvent::Show && text_.GetEditText().isEmpty()) text_.Propose(jobDescription_.GetEditText());
    // False lets the memo handle the event as usual.
    return false;
}

/*
 * Fills subject and notes from a template and keeps the user's own words, so that they can return
 * when the template is taken away. A new choice runs choose(), which puts those words aside,
 * writes the template with the values of the record, reports its event through the hook and has
 * showErrors offer the remedies when something is missing. The remedies work on the text in the
 * fields, not on the template, so later edits are kept.
 */
#include "history/entry_text.h"

#include "controls/fields/combo.h"
#include "controls/fields/memo.h"
#include "controls/fields/text_edit.h"
#include "controls/form/form_fields.h"
#include "core/handler.h"
#include "core/messages.h"
#include "history/choice_row.h"
#include "screens/history/message_templates.h"

#include <QPlainTextEdit>
#include <QPushButton>

EntryText::EntryText(FormFields& form, Hooks hooks)
    : FormPart(form), qorcmbEmailTemplate(form.field<TQORCombo>("qorcmbEmailTemplate", "Template").notSaved().wide()),
      pdeEmailSubject(form.field<TQORxEdit>("pdeEmailSubject", "Subject", "InternetSMTPSubject").length(100).wide()),
      pdmemoComment(form.field<TQORxMemo>("pdmemoComment", "Notes", "Comment").length(4096).lines(0).wide()), hooks_(std::move(hooks)),
      errors_(form.widget("lblReplaceError",
                          new ChoiceRow("Replace Error", {"Leave errors ", "Remove lines with errors", "Remove error strings"}))) {
    qorcmbEmailTemplate.setToolTip("Select Email Template");
    auto* again = new QPushButton("Replace again");
    again->setObjectName("sbReplace");
    again->setToolTip("Replace Fields After Changes...");
    // In a dialog a push button is auto-default, and Enter in a field could press it.
    again->setAutoDefault(false);
    errors_.AddAtEnd(again);
    errors_.AlignWith(pdeEmailSubject);
    errors_.hide();
    QObject::connect(again, &QPushButton::clicked, &errors_, handler([this] { replaceAgain(); }));
    qorcmbEmailTemplate.OnChange([this] { choose(); });
    // Typing only shows or hides the row; with true the focus would jump while somebody writes.
    pdmemoComment.OnChange([this] { showErrors(false); });
    errors_.OnChoice([this] { removeErrors(); });
}

void EntryText::OfferTemplates(bool withHealthCare) { OfferMessageTemplates(qorcmbEmailTemplate, withHealthCare); }

void EntryText::NoTemplates() {
    OfferTemplates(false);
    qorcmbEmailTemplate.SetEn(false);
}

void EntryText::ForSeveral() {
    // The property is set by name because the two editors are of different classes. A placeholder
    // is no text, so the fields still count as empty.
    for (const TQORPanel* field : {static_cast<TQORPanel*>(&pdeEmailSubject), static_cast<TQORPanel*>(&pdmemoComment)})
        field->edit()->setProperty("placeholderText", "As planned for each item");
}

void EntryText::Load(const QString& subject, const QString& comment) {
    pdeEmailSubject.Load(subject);
    pdmemoComment.Load(comment);
}

void EntryText::WithoutTemplate() {
    // Keeps the reset of the list from setting off choose(), which could write own_ over the text.
    const QSignalBlocker quiet(qorcmbEmailTemplate);
    qorcmbEmailTemplate.SetItemIndex(0);
    own_ = proposed_ = {};
}

EntryText::Words EntryText::words() const { return {pdeEmailSubject.GetEditText(), pdmemoComment.GetEditText()}; }

void EntryText::write(const Words& words) {
    pdeEmailSubject.SetEditText(words.subject);
    pdmemoComment.SetEditText(words.comment);
}

// Without a template what one has written oneself comes back, or stays.
void EntryText::choose() {
    const std::optional<MessageTemplate> chosen = ChosenTemplate(qorcmbEmailTemplate);
    // Somebody types "Hello" and picks one template, then another: own_ stays "Hello", since the
    // fields held only a proposal the second time. Had he edited the first proposal, the edited
    // text would become own_.
    const bool isProposal = words() == proposed_;
    if (!isProposal) own_ = words();
    if (chosen) {
        const RecordKeys keys = hooks_.keys();
        write({ReplaceRecordValues(chosen->subject, keys), ReplaceRecordValues(chosen->text, keys)});
        // Read back from the fields, so that the next comparison is with what they really hold.
        proposed_ = words();
    } else if (isProposal) {
        write(own_);
    }
    hooks_.proposed(chosen ? chosen->event : QString());
    errors_.Choose(0);
    showErrors(true);
    qorcmbEmailTemplate.FocusEdit(); // the arrow keys go on to the next one
}

// proposed_ stays as it was, so a text changed here counts as the user's own at the next choice of
// a template.
void EntryText::replaceAgain() {
    pdeEmailSubject.SetEditText(ReplaceRecordValues(pdeEmailSubject.GetEditText(), hooks_.keys()));
    pdmemoComment.SetEditText(ReplaceRecordValues(pdmemoComment.GetEditText(), hooks_.keys()));
    showErrors(true);
}

void EntryText::removeErrors() {
    if (errors_.Choice() == 0) return;
    QStringList lines = pdmemoComment.GetEditText().split(u'\n');
    // Choice 1 drops whole lines of the notes and leaves the subject alone, so an error there
    // keeps the row visible. Choice 2 cuts out only the markers, in both.
    if (errors_.Choice() == 1) lines.removeIf([](const QString& line) { return line.contains(MissingValue, Qt::CaseInsensitive); });
    pdmemoComment.SetEditText(lines.join(u'\n').remove(MissingValue, Qt::CaseInsensitive));
    if (errors_.Choice() == 2)
        pdeEmailSubject.SetEditText(pdeEmailSubject.GetEditText().remove(MissingValue, Qt::CaseInsensitive).simplified());
    showErrors(false);
}

// Something is missing, or a name still stands in the text.
static bool hasErrors(const QString& text) { return text.contains(MissingValue, Qt::CaseInsensitive) || text.contains("$$$"); }

bool EntryText::MayBeMailed() const {
    return (!hasErrors(words().subject) && !hasErrors(words().comment)) ||
           confirm("Values are still missing in this text.\r\rMail it all the same?");
}

void EntryText::showErrors(bool find) { // the choice is there as long as it has some
    const QString subject = pdeEmailSubject.GetEditText(), comment = pdmemoComment.GetEditText();
    errors_.setVisible(hasErrors(subject) || hasErrors(comment));
    // isHidden() and not !isVisible(), which would also be true as long as the form itself is not
    // shown.
    if (!find || errors_.isHidden()) return;
    if (hasErrors(subject)) return pdeEmailSubject.FocusEdit();
    pdmemoComment.FocusEdit();
    if (auto* memo = qobject_cast<QPlainTextEdit*>(pdmemoComment.edit())) {
        // find() searches onward from the cursor and selects what it finds, so typing replaces the
        // first gap.
        memo->moveCursor(QTextCursor::Start);
        memo->find(MissingValue);
    }
}

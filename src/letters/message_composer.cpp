#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/memo.h"
#include "controls/fields/text_edit.h"
#include "controls/long_work.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "papers/values/missing_values.h"
#include "papers/values/record_values.h"
#include "screens/forms/dialog_form.h"
#include "screens/history/attachment_row.h"
#include "screens/history/message_templates.h"
#include "screens/history/new_entry.h"
#include "screens/mailing.h"
#include "screens/openers.h"

#include <QGroupBox>
#include <QLabel>
#include <QStatusBar>
#include <QTemporaryDir>

namespace {

struct Recipient {
    TQORContext kind;
    QString key, assignment, address;
    QString listed; // his key as the list names him that he was chosen from
    bool operator==(const Recipient&) const = default;

    QString name() const {
        return kind == TQORContext::Employee ? EmployeeName(key) : kind == TQORContext::Contact ? ContactName(key) : QString();
    }
    QString nameOrCustomer() const {
        const QString own = name();
        return own.isEmpty() ? CustomerName(kind, key) : own;
    }
    RecordKeys records(const QString& order) const {
        if (!assignment.isEmpty()) return KeysAround(TQORContext::Assignment, assignment);
        RecordKeys keys = order.isEmpty() ? RecordKeys() : KeysAround(TQORContext::Order, order);
        keys.insert(KeysAround(kind, key)); // his own come first
        return keys;
    }
};

// What one of them gets. Nobody reads that a value is missing.
struct Letter {
    QString subject, body;
    QStringList missing; // names without a value
};

// One text for one or many people. Each gets a mail, or a text message, with his own name and numbers in it, and an
// entry in his history once it has gone.
class TfrmEmailItem : public TBaseOKCancelForm {
public:
    TfrmEmailItem(const Opening& opening, const QList<Recipient>& recipients, const QList<Recipient>& missing)
        : TBaseOKCancelForm("UT06"), isMail_(opening.screen != "SMS"), recipients_(recipients) {
        LabelMissingEmailAddress.setVisible(!missing.isEmpty());
        if (!missing.isEmpty()) tellMissing(missing);
        if (opening.owner.startsWith("OM-")) order_ = opening.owner.mid(3);
        addSaveItem("Send");
        sent_ = opening.added;
    }

private:
    QLabel& LabelMissingEmailAddress =
        widget("LabelMissingEmailAddress", new QLabel("Some selections were not included because the email address is missing."));
    TQORCombo& qorcmbEmailTemplate = field<TQORCombo>("qorcmbEmailTemplate", "Template").wide();
    TQORxEdit& notesubject = field<TQORxEdit>("notesubject", "Subject").length(254).wide();
    TQORxMemo& noteBody = field<TQORxMemo>("noteBody", "Message").length(4096).lines(0).wide();
    TQORCheckbox& cbAddToHistory = field<TQORCheckbox>("cbAddToHistory", "Add To History").left();
    TQORCombo& pdcbEvent = field<TQORCombo>("pdcbEvent", "Event").codes("IO_HistoryEvent").keyType("GEN").right();
    AttachmentRow& gbAttachment = widget("gbAttachment", new AttachmentRow);

    QGroupBox& gbContactCategorization = group(" Categorization ");
    TQORCheckbox& pdckSatisfiesAutoPlanning = field<TQORCheckbox>("pdckSatisfiesAutoPlanning", "Satisfies Auto Planning?").left();
    TQORCheckbox& pdckIsContactCallReport = field<TQORCheckbox>("pdckIsContactCallReport", "Sales Call?").left();
    TQORCombo& pdcbClassification = field<TQORCombo>("pdcbClassification", "Call Classification").codes("IO_ContactCallClass").right();

    void FormCreate() override {
        status().addPermanentWidget(&length_);
        OfferMessageTemplates(qorcmbEmailTemplate, true);
        qorcmbEmailTemplate.setToolTip("Select Email Template");
        qorcmbEmailTemplate.OnChange([this] { templateChosen(); });
        noteBody.OnChange([this] { countLetters(); });
        cbAddToHistory.OnChange([this] { historyChosen(); });
        pdckIsContactCallReport.OnChange([this] { salesCallChosen(); });
        if (!isMail_) noteBody.SetMaxLength(db1.Config(Key::SMSMaximumLength));
        gbContactCategorization.setVisible(hasContacts());
        cbAddToHistory.SetChecked(db1.Config(Key::AddEmailToHistory));
        historyChosen();
        countLetters();
        gbAttachment.AlignWith(notesubject);
        resize(720, 520);
    }

    void FormShow() override {
        showTitle();
        notesubject.SetEn(isMail_);
        (isMail_ ? static_cast<TQORPanel&>(notesubject) : noteBody).FocusEdit();
    }

    void tellMissing(const QList<Recipient>& people) {
        const auto names = [&people](int most, const char* between) {
            QStringList some;
            for (const Recipient& one : people.mid(0, most)) some.append(one.nameOrCustomer());
            return some.join(between) + (people.size() > most ? QString(" and %1 more").arg(people.size() - most) : QString());
        };
        LabelMissingEmailAddress.setTextFormat(Qt::PlainText);
        LabelMissingEmailAddress.setText(LabelMissingEmailAddress.text() + '\n' + names(3, ", "));
        LabelMissingEmailAddress.setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Fixed); // long names don't widen the window
        LabelMissingEmailAddress.setToolTip(names(40, "\n"));
    }

    void showTitle() {
        const QString name = recipients_.size() == 1 ? recipients_.first().name() : QString();
        setWindowTitle((isMail_ ? "Email " : "SMS ") +
                       (name.isEmpty() ? QString("All Selected - %1 Total").arg(recipients_.size()) : name));
    }

    bool FormCloseQuery() override {
        return isHidden() || recipients_.isEmpty() || noteBody.GetEditText().trimmed().isEmpty() ||
               confirm("This message has not been sent.\r\rClose it anyway?");
    }

    bool hasContacts() const {
        return std::any_of(recipients_.begin(), recipients_.end(), [](const Recipient& one) { return one.kind == TQORContext::Contact; });
    }

    // --- Fields that go together

    void countLetters() {
        const int count = int(noteBody.GetEditText().size());
        length_.setText(QLocale::c().toString(count) + (count == 1 ? " character entered" : " characters entered"));
    }

    // For one person the values are put in at once; many see their names, and each gets his own.
    void templateChosen() {
        if (qorcmbEmailTemplate.GetItemIndex() == template_) return;
        const std::optional<MessageTemplate> chosen = ChosenTemplate(qorcmbEmailTemplate);
        const Words written = words();
        if (chosen && written.text != proposed_.text && !written.text.isEmpty() && !confirm("Replace the message that you have written?")) {
            qorcmbEmailTemplate.SetItemIndex(template_);
            return;
        }
        if (written.subject != proposed_.subject) own_.subject = written.subject;
        if (written.text != proposed_.text) own_.text = written.text;
        template_ = qorcmbEmailTemplate.GetItemIndex();
        proposeText(chosen);
        proposed_ = chosen ? words() : Words{};
    }

    struct Words {
        QString subject, text;
    };
    Words words() const { return {notesubject.GetEditText(), noteBody.GetEditText()}; }

    void proposeText(const std::optional<MessageTemplate>& chosen) {
        if (!chosen) { // what one has written oneself comes back, or stays
            notesubject.SetEditText(own_.subject);
            noteBody.SetEditText(own_.text);
            if (pdcbEvent.edit()->isEnabled()) pdcbEvent.SelectDefault();
            return;
        }
        const auto text = [this](const QString& from) { // a name without a value stays, to be seen
            return recipients_.size() > 1 ? from : ReplaceRecordValues(from, recipients_.first().records(order_), nullptr, StandingName);
        };
        if (isMail_) notesubject.SetEditText(text(chosen->subject));
        const QString whole = text(chosen->text).remove('\r').trimmed();
        noteBody.SetEditText(whole);
        if (noteBody.GetEditText().size() < whole.size())
            inform("The template is longer than the message may be, and its end was cut off.");
        if (pdcbEvent.edit()->isEnabled()) pdcbEvent.SelectCode(chosen->event);
    }

    void historyChosen() {
        const bool keeps = cbAddToHistory.GetChecked();
        pdcbEvent.SetEn(keeps);
        pdcbEvent.SetRequired(keeps);
        gbAttachment.setEnabled(keeps);
        if (!keeps) {
            pdcbEvent.ClearItemIndex();
            gbAttachment.Load({});
        } else if (const std::optional<MessageTemplate> chosen = ChosenTemplate(qorcmbEmailTemplate)) {
            pdcbEvent.SelectCode(chosen->event);
        } else {
            pdcbEvent.SelectDefault();
        }
        for (TQORCheckbox* box : {&pdckSatisfiesAutoPlanning, &pdckIsContactCallReport}) {
            box->SetEn(keeps);
            if (!keeps) box->SetChecked(false);
        }
        salesCallChosen();
    }

    void salesCallChosen() {
        const bool sales = pdckIsContactCallReport.GetChecked();
        pdcbClassification.SetEn(sales);
        pdcbClassification.SetRequired(sales);
        if (!sales) pdcbClassification.ClearItemIndex();
    }

    // --- Sending

    // Who didn't get his stays in the window with the text, to be tried again.
    void bSaveClick() override {
        if (!InitializeSaveVariables() || MissingRequired()) return;
        const QList<Letter> letters = write();
        if (letters.size() < recipients_.size() || !acceptsMissing(letters)) return;
        const QTemporaryDir folder;
        MailMessage message;
        message.attachments = {gbAttachment.CopyTo(folder.path())};
        if (!isMail_) message.replyTo = db1.Config(Key::SMSReplyTo).trimmed();
        const QDateTime saved = QDateTime::currentDateTime();
        Mailing mailing(isMail_ ? Mailing::Stationery::Own : Mailing::Stationery::None); // a telephone shows bare text
        QStringList withoutEntry;
        fileIn_.clear(); // before another try he may take another file
        {
            LongWork work(isMail_ ? "Sending mail" : "Sending text messages", int(recipients_.size()));
            int next = 0;
            for (const Letter& letter : letters) {
                const Recipient one = recipients_[next];
                if (!work.Step(one.address)) break;
                message.subject = letter.subject;
                message.body = letter.body;
                if (!mailing.Send(message, one.address, one.nameOrCustomer())) {
                    ++next;
                    continue;
                }
                recipients_.removeAt(next);
                if (sent_) sent_(one.listed);
                if (cbAddToHistory.GetChecked() && !note(one, message, saved)) withoutEntry.append(one.address);
            }
        }
        if (!withoutEntry.isEmpty()) showError("These messages were sent, but are missing from the history:\r\r" + withoutEntry.join('\r'));
        const qsizetype left = recipients_.size(); // also those whose turn hadn't come when he stopped it
        mailing.TellFailures(left > 1 ? QString("These %1 people are still in this window, so that you can try again.").arg(left)
                                      : QString("The message is still in this window, so that you can try again."));
        if (recipients_.isEmpty()) return TBaseOKCancelForm::bSaveClick();
        showTitle();
    }

    // Fewer than there are recipients when the user has stopped it.
    QList<Letter> write() const {
        const QString subject = notesubject.GetEditText(), body = noteBody.GetEditText();
        if (!(subject + body).contains("$$$")) return QList<Letter>(recipients_.size(), {subject, body, {}});
        QList<Letter> letters;
        LongWork work("Writing the messages", int(recipients_.size()));
        for (const Recipient& one : recipients_) {
            if (!work.Step(one.address)) break;
            const RecordKeys records = one.records(order_);
            Letter& letter = letters.emplaceBack();
            letter.subject = ReplaceRecordValues(subject, records, &letter.missing, {});
            letter.body = ReplaceRecordValues(body, records, &letter.missing, {});
        }
        return letters;
    }

    bool acceptsMissing(const QList<Letter>& letters) const {
        QList<MissingValues> missing;
        for (qsizetype i = 0; i < letters.size(); ++i)
            if (!letters[i].missing.isEmpty()) missing.append({recipients_[i].nameOrCustomer(), letters[i].missing});
        return MayBeSentWithout(missing);
    }

    bool note(const Recipient& to, const MailMessage& message, const QDateTime& saved) {
        NewEntry entry{.subject = message.subject,
                       .comment = message.body,
                       .event = pdcbEvent.GetCDCode(),
                       .method = isMail_ ? "E" : "S",
                       .autoPlanning = pdckSatisfiesAutoPlanning.GetChecked() ? "YES" : "NO",
                       .classification = pdcbClassification.GetCDCode()};
        entry.links[to.kind] = to.key;
        entry.links[TQORContext::Order] = order_;
        entry.links[TQORContext::Assignment] = to.assignment;
        const QuietErrors quiet; // told in the end, for all of them
        try {
            Transaction transaction;
            const QString key = entry.Insert();
            KeepEntryDuration(key, opened_, saved);
            if (fileIn_.isEmpty())
                gbAttachment.Store(key);
            else
                db1.Execute("EXECUTE CopyHistoryAttachment " + QuotedStr(key) + ", " + QuotedStr(fileIn_));
            transaction.commit();
            if (!gbAttachment.IsEmpty() && fileIn_.isEmpty()) fileIn_ = key;
            return true;
        } catch (const EAbort&) {
            return false;
        }
    }

    const bool isMail_;
    QList<Recipient> recipients_;
    QString order_;
    std::function<void(const QString& key)> sent_;
    QString fileIn_;       // the entry that holds the attachment; later ones copy it
    int template_ = 0;     // the chosen one
    Words own_, proposed_; // what was written before a template; what the last one proposed
    QLabel& length_ = *new QLabel;
    const QDateTime opened_ = QDateTime::currentDateTime();
};

// The keys and addresses of the chosen people, with the kind of each where they differ; whoever has no address is left out. The owner:
// their assignments, or the order that it is about, as "OM-00000012".
void ComposeMessage(const Opening& opening) {
    const QStringList keys = opening.record.split(';'), addresses = opening.detail.split(';');
    const QStringList assignments = opening.owner.startsWith("OM-") ? QStringList() : opening.owner.split(';');
    QList<Recipient> recipients, missing;
    for (int i = 0; i < keys.size(); ++i) {
        const bool hasKind = keys[i].mid(2, 1) == u"-"; // "CT-00000012"
        const Recipient one{StringToQORContext(hasKind ? keys[i].left(2) : opening.context), keys[i].mid(hasKind ? 3 : 0),
                            assignments.value(i), addresses.value(i).trimmed(), keys[i]};
        QList<Recipient>& among = one.address.isEmpty() ? missing : recipients;
        if (!among.contains(one)) among.append(one); // a list may name him for each of his orders
    }
    if (recipients.isEmpty()) return inform("Nobody can be written to: the email address is missing.");
    ShowScreen<TfrmEmailItem>(opening.record, opening, recipients, missing);
}

} // namespace

void RegisterMessageComposer() {
    for (const char* screen : {"EMAIL", "SMS"}) RegisterOpener(screen, ComposeMessage);
}

/*
 * Fills in evaluation forms for assignments from the office's templates and mails or prints them.
 * Both ways take one assignment at a time: gather its keys, merge the form, deliver it, and only
 * then note it and add it to the result. The request handlers return that result, so the caller
 * learns which forms went out even when the run stopped halfway. Without a template nothing is
 * started and the result is empty.
 */
#include "controls/long_work.h"
#include "core/files.h"
#include "core/messages.h"
#include "core/paths.h"
#include "database/configuration.h"
#include "papers/values/record_values.h"
#include "platform/rich_text/rich_text.h"
#include "platform/rich_text/rich_text_output.h"
#include "screens/mailing.h"
#include "screens/requests.h"
#include "terms/evaluation_forms.h"
#include "terms/requests.h"

#include <QFile>
#include <QTemporaryDir>
#include <QTextDocument>

// The forms in which customers and employees say how an assignment goes, written from the office's own templates.

namespace {

// One object serves one request, for employees or for customers. The two differ in the template,
// in the key that its values are found by, and in how the delivery is noted.
class EvaluationForms {
public:
    // name_ finds the template and the mail text, record_ is the merge key. For customers they
    // differ: "Assignment Merit" and "Merit Evaluation".
    explicit EvaluationForms(bool ofEmployees)
        : name_(ofEmployees ? "Employee Satisfaction" : "Assignment Merit"),
          record_(ofEmployees ? "Employee Satisfaction" : "Merit Evaluation"), ofEmployees_(ofEmployees) {}

    // Each is made and gone before the next, however many there are.
    QStringList Mail(const QList<MailEvaluations::Form>& forms) {
        const QByteArray form = DocumentTemplate(name_);
        if (form.isEmpty()) return tellNoTemplate();
        QStringList sent;
        const QTemporaryDir folder;
        const QString text = mailText();
        Mailing mailing;
        {
            // The block ends before TellFailures, so the progress of the work is gone by the time
            // the failures are told.
            LongWork work("Sending evaluation forms", int(forms.size()));
            for (const auto& [assignment, address] : forms) {
                if (!work.Step(address)) break;
                const RecordKeys keys = keysOf(assignment);
                const QString file = folder.filePath(assignment.trimmed() + ".rtf");
                // A file that can't be written ends the run, while a mail that fails only leaves
                // its assignment out of the result.
                if (const QString failure = ReplaceFile(file, MergeRecordValues(form, keys, {})); !failure.isEmpty()) {
                    showError(failure);
                    break;
                }
                MailMessage message;
                message.replyTo = RecordValues({"EUserInternetSMTPEmail"}, keys, {}).value("EUserInternetSMTPEmail");
                message.subject = subject(keys);
                message.body = ReplaceRecordValues(text, keys, nullptr, {});
                message.attachments = {file};
                if (mailing.Send(message, address)) {
                    // Noted one by one, so a run that is broken off later keeps what has gone out.
                    NoteEvaluationForms({assignment}, ofEmployees_);
                    sent.append(assignment);
                }
                QFile::remove(file);
            }
        }
        mailing.TellFailures("Their forms don't count as sent.");
        return sent;
    }

    QStringList Print(const QStringList& assignments) {
        const QByteArray form = DocumentTemplate(name_);
        if (form.isEmpty()) return tellNoTemplate();
        QStringList printed;
        LongWork work("Printing evaluation forms", int(assignments.size()));
        for (const QString& assignment : assignments) {
            if (!work.Step(assignment)) break;
            QTextDocument document;
            loadRichText(document, MergeRecordValues(form, keysOf(assignment), {}));
            if (!printRichText(document, name_)) break; // has said why, and it would be the same for the rest
            NoteEvaluationForms({assignment}, ofEmployees_);
            printed.append(assignment);
        }
        return printed;
    }

private:
    // The assignment's ID goes in twice, once through KeysAround and once under record_.
    RecordKeys keysOf(const QString& assignment) const {
        RecordKeys keys = KeysAround(TQORContext::Assignment, assignment);
        keys[record_] = assignment;
        return keys;
    }

    // A file that can't be opened gives an empty body; the mail still goes out with the form
    // attached.
    QString mailText() const { // an office may do without
        QFile file(FindFile(DocumentTemplates() + name_ + " Ravl Email.txt"));
        return file.open(QIODevice::ReadOnly) ? QString::fromUtf8(file.readAll()) : QString();
    }

    static QString subject(const RecordKeys& keys) {
        // A setting of blanks counts as none. Dollar fields are replaced in the office's own
        // subject as well as in the default.
        const QString own = db1.Config(Key::RavlSubject).trimmed();
        return ReplaceRecordValues(own.isEmpty() ? "Request from $$$EUserFirstName$$$ $$$EUserLastName$$$ at $$$BranchName$$$" : own, keys,
                                   nullptr, {});
    }

    QStringList tellNoTemplate() const {
        showError("The template of this form is missing:\r\r" + DocumentTemplates() + name_ + ".rtf");
        return {};
    }

    const QString name_, record_;
    const bool ofEmployees_; // else of their customers
};

} // namespace

void RegisterEvaluationForms() {
    RegisterRequest<MailEvaluations>([](const MailEvaluations& mail) { return EvaluationForms(mail.ofEmployees).Mail(mail.forms); });
    RegisterRequest<PrintEvaluations>(
        [](const PrintEvaluations& print) { return EvaluationForms(print.ofEmployees).Print(print.assignments); });
}

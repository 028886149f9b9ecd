/*
 * Sends the resumes of one or more employees by email or fax and leads on to a history entry and
 * planner items. The constructor reads names, resumes and the order's contact; Run drops those
 * without a resume, writes the documents to a temporary folder and opens the entry editor. For a
 * fax it first shows the document and asks whether to go on. What follows the entry runs from the
 * work.told callback, which holds copies because the ResumeSending is a temporary of its request
 * handler. An empty order_ means a sending without an order, and texts, links and merge keys
 * branch on it.
 */
#include "core/files.h"
#include "core/messages.h"
#include "core/paths.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "history/entry_work.h"
#include "papers/values/record_values.h"
#include "platform/desktop.h"
#include "platform/office/document_session.h"
#include "platform/rich_text/rich_text.h"
#include "screens/history/planned_item.h"
#include "screens/history/resume.h"
#include "screens/records/record_context.h"
#include "screens/requests.h"
#include "screens/session/user.h"
#include "screens/wait_cursor.h"

#include <QFile>

using enum TQORContext;

namespace {

// Read once in the constructor. An empty resume marks somebody who has none, whom Run names to the
// user and then drops.
struct Candidate {
    QString id, name;
    QByteArray resume;
};

class ResumeSending {
public:
    // COALESCE takes the first key that isn't null: with no TakenContactKey and a StartContactKey
    // of 12, the contact is 12. Without an order contact_ stays empty.
    ResumeSending(const QString& order, const QStringList& employees, bool byFax) : order_(order), byFax_(byFax) {
        for (const QString& id : employees) candidates_.append({id, EmployeeName(id), ReadResume(id)});
        if (!order.isEmpty())
            contact_ = db1.ExecuteCommand(
                QString("SELECT COALESCE(TakenContactKey, StartContactKey, SupervisorContactKey) FROM OrderMaster WHERE Order_ID = ") +
                QuotedStr(order));
    }

    void Run(const std::function<void()>& sent = {}) {
        QStringList without;
        for (const Candidate& each : candidates_)
            if (each.resume.isEmpty()) without.append(each.name);
        // The names had to be gathered before this, since it removes the very candidates they come
        // from. Past the check for an empty list there is at least one left, which the calls of
        // candidates_.first() rely on.
        candidates_.removeIf([](const Candidate& each) { return each.resume.isEmpty(); });
        if (!without.isEmpty()) inform(QString("There is no resume of:\r\r") + without.join(u'\r'));
        if (candidates_.isEmpty()) return;

        // The files are written here, after the dropping, so that texts and documents cover only
        // those who have a resume. A file that can't be written throws, and then no editor opens.
        EntryWork work{.event = "RS", .subject = subject(), .comment = comment(), .resumes = documents()};
        if (byFax_ && !wasFaxed(work.resumes->file)) return;
        work.links[order_.isEmpty() ? Employee : Order] = order_.isEmpty() ? candidates_.first().id : order_;
        // followUp() is worked out now and kept by value, and Offer is static, so nothing in here
        // needs this object later.
        work.told = [follow = followUp(), sent](const QString&) {
            if (sent) sent();
            Offer(follow);
        };
        ShowEntryEditor(work);
    }

private:
    QString customer() const { return CustomerName(Order, order_); }
    QString way() const { return byFax_ ? "FAX" : "email"; }

    QString subject() const {
        if (order_.isEmpty()) return QString("Resume sent via ") + way();
        return QString("Resume sent via %1 to %2 / Order ID: %3").arg(way(), customer(), order_);
    }
    QString comment() const {
        if (order_.isEmpty()) return QString("Resume sent via %1.").arg(way());
        QStringList names;
        for (const Candidate& each : candidates_) names.append(each.name);
        return QString("Resumes sent via %1 to %2\n Candidate names: %3").arg(way(), customer(), names.join(", "));
    }

    // One document with all of them behind the cover sheet; or each of them on its own.
    EntryWork::Resumes documents() const {
        const WaitCursor wait;
        // The folder is shared by the copies of this value, and its files last until the last copy
        // is gone.
        EntryWork::Resumes resumes{
            .order = order_, .contact = contact_, .byMail = !byFax_, .text = subject(), .folder = std::make_shared<QTemporaryDir>()};
        const RecordKeys keys = order_.isEmpty() ? KeysAround(Employee, candidates_.first().id) : KeysAround(Order, order_);
        const QByteArray cover = MergedTemplate(byFax_ ? "Fax Coversheet" : "Email Coversheet", keys, {});
        // The pages come by value, so putting the cover in front leaves the caller's list as it
        // was. An empty cover is left out, and the document then starts with the first resume.
        const auto write = [&](const QString& name, QList<QByteArray> pages, bool withCover = true) {
            if (withCover && !cover.isEmpty()) pages.prepend(cover);
            const QString path = resumes.folder->filePath(SafeFileName(name));
            if (const QString failure = ReplaceFile(path, joinRichTexts(pages)); !failure.isEmpty())
                throw std::runtime_error(failure.toStdString());
            return path;
        };
        QList<QByteArray> all;
        for (const Candidate& each : candidates_) {
            resumes.employees.append(each.id);
            all.append(each.resume);
        }
        resumes.file = write(byFax_ ? "FAX.rtf" : "email.rtf", all);
        // Only a mail about an order can have separate files. They come on top of the joined one,
        // not in its place.
        if (byFax_ || order_.isEmpty() || !db1.Config(Key::SendResumesIndividually)) return resumes;
        for (const Candidate& each : candidates_)
            resumes.apart.append(
                write(QString("%1 %2.rtf").arg(each.name, each.id), {each.resume}, !db1.Config(Key::IgnoreIndividualEmailTemplate)));
        return resumes;
    }

    // Nobody but the user knows whether the fax went out.
    static bool wasFaxed(const QString& document) {
        QFile file(document);
        if (!file.open(QIODevice::ReadOnly)) return false;
        // The session gets the bytes, not the file, so changes reach the file only by the saving
        // below.
        DocumentSession session(file.readAll(), "FAX.rtf");
        if (!session.start()) return false;
        session.wait();
        if (session.hasChanged()) // the entry keeps it as it went out, with what was written on its cover sheet
            saveFile(document, session.content());
        return confirm("Continue with history/planner process ?");
    }

    // One item is filled in and appended once for each candidate. The list takes a copy, so the
    // next Employee link doesn't touch the items before it.
    QList<PlannedItem> followUp() const {
        PlannedItem ask{.comment = order_.isEmpty() ? "Followup on resume sent from Employee Master"
                                                    : QString("Followup on resumes sent to %1 / Order ID: %2").arg(customer(), order_),
                        .event = "RS",
                        .user = User.ID};
        ask.links[Order] = order_;
        ask.links[Contact] = contact_;
        QList<PlannedItem> items;
        for (const Candidate& each : candidates_) {
            ask.links[Employee] = each.id;
            items.append(ask);
        }
        return items;
    }

    static void Offer(const QList<PlannedItem>& followUp) {
        if (!confirm("Schedule followup planner item?")) return;
        QStringList left;
        for (PlannedItem item : followUp) {
            // The setting is in minutes: 90 gives 5400 seconds. It counts from the user's answer,
            // not from the sending.
            item.suggested = QDateTime::currentDateTime().addSecs(60 * db1.Config(Key::ResumeAgendaDelay));
            const QuietErrors quiet;
            try {
                // An EAbort costs only this candidate's item. The name goes on the list shown at
                // the end, and the loop carries on.
                InsertPlannedItem(item);
            } catch (const EAbort&) {
                left.append(EmployeeName(item.links[Employee]));
            }
        }
        if (!left.isEmpty()) showError(QString("No followup could be planned for:\r\r") + left.join(u'\r'));
    }

    const QString order_;
    QString contact_; // who speaks for it
    const bool byFax_;
    QList<Candidate> candidates_;
};

} // namespace

void RegisterResumeSending() {
    RegisterRequest<SendResume>([](const SendResume& one) { ResumeSending({}, {one.employee}, one.byFax).Run(); });
    RegisterRequest<SendResumes>([](const SendResumes& all) { ResumeSending(all.order, all.employees, all.byFax).Run(all.sent); });
}

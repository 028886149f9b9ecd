/*
 * Collects the people ticked in a grid, opens a composer for them and sends mail one address entry
 * at a time. The first half packs keys and addresses into an Opening and unticks whoever the
 * composer reports as reached. Mailing does the sending: Send turns each failure into a record and
 * returns false instead of throwing the mail errors it catches, so a loop over many people goes
 * on. TellFailures comes last and shows what has been gathered.
 */
#include "screens/mailing.h"

#include "controls/fields/link_edit.h"
#include "controls/grid/grid.h"
#include "controls/long_work.h"
#include "core/handler.h"
#include "core/messages.h"
#include "platform/mail_account.h"

#include <QMenu>
#include <QPointer>
#include <QRegularExpression>

QList<Addressee> TickedPeople(const TQORGridSQL& list, const QString& tick, const QString& address, const QString& key) {
    // Both lists are read with the same tick, so entry i of one belongs to entry i of the other.
    const QStringList keys = list.CheckedValues(key, tick), addresses = list.CheckedValues(address, tick);
    QList<Addressee> people;
    for (qsizetype i = 0; i < keys.size(); ++i) people.append({keys[i], addresses[i]});
    return people;
}

void OfferTickingAll(QMenu& menu, TQORGridSQL& list) {
    for (const char* way : {"Email", "SMS"})
        for (const bool on : {true, false})
            menu.addAction(QString(on ? "Select All for %1" : "Unselect All for %1").arg(way), &list,
                           handler([&list, way, on] { list.SetCheckbox(QString("%1 ?").arg(way), on); }))
                ->setEnabled(list.GetRowCount() > 0);
}

bool WriteTo(const QList<Addressee>& people, Opening composer) {
    if (people.isEmpty()) return false;
    QStringList keys, addresses;
    for (const Addressee& one : people) {
        keys.append(one.key);
        // ";" separates people here, so somebody's own two addresses are joined by a comma:
        // "a@x;b@x" and "c@x" become "a@x,b@x;c@x". The addresses thus stay in step with the keys.
        addresses.append(QString(one.address).replace(u';', u','));
    }
    composer.record = keys.join(u';');
    composer.detail = addresses.join(u';');
    OpenScreen(composer);
    return true;
}

bool WriteToTicked(TQORGridSQL& list, const QString& tick, const QString& address, Opening composer, const QString& key) {
    // The composer may outlive the list, hence the QPointer and its tests. Rows count from 1, and
    // one signal at the end covers all the ticks taken away.
    composer.added = [list = QPointer(&list), tick, key](const QString& reached) {
        for (int row = 1; list && row <= list->GetRowCount(); ++row)
            if (list->CellText(key, row) == reached) list->SetCellText(tick, "0", row);
        if (list) Q_EMIT list->checked(list->GetRow(), 0, false);
    };
    return WriteTo(TickedPeople(list, tick, address, key), composer);
}

void TellNobodyTicked(const TQORGridSQL& list, const QString& tick, const QString& nobody) {
    inform(list.ColumnCheckCount("Select") > 0 ? QString("Please tick \"%1\" for everybody you want to write to.").arg(tick) : nobody);
}

bool Mailing::Send(MailMessage message, const QString& address, const QString& name) {
    static const QRegularExpression between("\\s*[,;]\\s*");
    message.to = address.trimmed().split(between, Qt::SkipEmptyParts);
    if (message.to.isEmpty()) return failed(name, "There is no email address.");
    const QString person = name.isEmpty() ? address : name + " (" + address + ')';
    if (!gaveUp_.isEmpty()) return failed(person, gaveUp_);
    std::optional<LongWork> own; // one mail alone can be stopped, too
    LongWork* work = LongWork::Current();
    if (!work) {
        work = &own.emplace("Sending mail", 1);
        work->Step(address);
    }
    try {
        mailOut(stationery_ == Stationery::Own ? InStationery(message) : message, true, [work] { return work->Wait(); });
        lost_ = 0;
        return true;
    } catch (const MailUnconfirmed& error) {
        return failed(person, error.text, true);
    } catch (const MailServerError& error) {
        // The second server error without a success between them ends the trying: if mails 1 and 2
        // fail so, mail 3 and the rest fail at once with the same reason.
        if (++lost_ > 1) gaveUp_ = error.text;
        return failed(person, error.text);
    } catch (const MailError& error) {
        if (storedMailAccount().outgoing.name.isEmpty()) gaveUp_ = error.text; // he didn't want to set one up
        return failed(person, error.text);
    }
}

bool Mailing::failed(const QString& person, const QString& reason, bool mayHaveArrived) {
    // Neighbours with the same reason share an entry; reasons A, A, B, A make three.
    if (failures_.isEmpty() || failures_.last().reason != reason) failures_.append({mayHaveArrived, reason, {}});
    failures_.last().people.append(person);
    return false;
}

bool Mailing::TellFailures(const QString& remark) const {
    if (failures_.isEmpty()) return false;
    constexpr int shown = 15;
    QString text, head;
    for (const Failure& failure : failures_.mid(0, shown)) {
        // The limit holds for the people of an entry and for the entries: of 17 people 15 are
        // named, then "... and 2 more".
        const qsizetype more = failure.people.size() - shown;
        const QString own = failure.mayHaveArrived ? "The mail may have reached:" : "The mail was not sent to:";
        if (!text.isEmpty()) text += "\r\r";
        if (own != std::exchange(head, own)) text += own + "\r\r";
        text += failure.people.mid(0, shown).join('\r') + (more > 0 ? QString("\r... and %1 more").arg(more) : "") + "\r" + failure.reason;
    }
    if (const qsizetype more = failures_.size() - shown; more > 0) text += QString("\r\r... and %1 more").arg(more);
    showError(text + (remark.isEmpty() ? "" : "\r\r" + remark));
    return true;
}

#pragma once

#include "platform/mail.h"
#include "screens/openers.h"

class QMenu;
class TQORGridSQL;

// Somebody to whom the user writes. The key may have its kind before it, "CT-00000012"; he may have two addresses,
// "ann@work.com;ann@home.com", or none.
struct Addressee {
    QString key, address;
};
QList<Addressee> TickedPeople(const TQORGridSQL& list, const QString& tick, const QString& address, const QString& key = "Employee ID");

void OfferTickingAll(QMenu& menu, TQORGridSQL& list); // or nobody, for mail and for text messages

// Opens the composer, "EMAIL" or "SMS", for all of them; false: there is nobody. It tells `added` whom it has reached.
bool WriteTo(const QList<Addressee>& people, Opening composer);

// The same for the ticked ones of a list. Whom it has reached loses his tick.
bool WriteToTicked(TQORGridSQL& list, const QString& tick, const QString& address, Opening composer, const QString& key = "Employee ID");

// Nobody is ticked. Who has ticked "Select", which is for other work, hears which box it is.
void TellNobodyTicked(const TQORGridSQL& list, const QString& tick, const QString& nobody);

// Mail to one or many people, in the user's stationery: each gets a message of his own at once. One that fails holds
// up nobody else; who didn't get his is told in the end, in one message.
class Mailing {
public:
    enum class Stationery { Own, None };
    explicit Mailing(Stationery stationery = Stationery::Own) : stationery_(stationery) {}

    bool Send(MailMessage message, const QString& address, const QString& name = {}); // false: it didn't go
    bool TellFailures(const QString& remark = {}) const;                              // false: there were none

private:
    bool failed(const QString& person, const QString& reason, bool mayHaveArrived = false);

    struct Failure {
        bool mayHaveArrived;
        QString reason;
        QStringList people;
    };
    const Stationery stationery_;
    QList<Failure> failures_;
    QString gaveUp_; // why no other mail is tried: nobody waits for a server 500 times
    int lost_ = 0;   // how often in a row it wasn't there
};

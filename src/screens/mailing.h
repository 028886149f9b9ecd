#pragma once

#include "platform/mail.h"

// The addresses of several people as one text, which the composer takes. Somebody may have two: "ann@work.com;ann@home.com".
QString AddressPerPerson(const QStringList& addresses);

MailMessage InStationery(MailMessage message); // in the user's own, if he has one

// Mail to one or many people, in the user's stationery: each gets a message of his own at once. One that fails holds
// up nobody else; who didn't get his is told in the end, in one message.
class Mailing {
public:
    bool Send(MailMessage message, const QString& address, const QString& name = {}); // false: it didn't go
    bool TellFailures(const QString& remark = {}) const;                              // false: there were none

private:
    bool failed(const QString& person, const QString& reason);

    struct Failure {
        QString reason;
        QStringList people;
    };
    QList<Failure> failures_;
    bool hasNoServer_ = false; // the user gave up setting one up
};

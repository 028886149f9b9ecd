#pragma once

#include "platform/service_error.h"

#include <QByteArray>
#include <QStringList>

#include <functional>

// Composes mail and sends it, or shows it for editing in the user's mail program.

using MailError = ServiceError;      // nothing was sent, but for:
struct MailUnconfirmed : MailError { // the server has the whole mail, and didn't say whether it takes it
    using MailError::MailError;
};
struct MailStopped : MailError { // by the user
    using MailError::MailError;
};
struct MailServerError : MailError { // the server isn't there, or doesn't know the user: the next mail would fare the same
    using MailError::MailError;
};

struct MailMessage {
    QStringList to; // "ann@example.com" or "Ann Morgan <ann@example.com>"
    QStringList copies;
    QString replyTo;
    QString subject;
    QString body;
    QStringList attachments; // files; empty entries don't count

    // The user's stationery, as files or empty. With a template the message is HTML: the body comes at the template's
    // end, the signature after it. Without one it is plain text, and the signature's .txt twin follows the body.
    QString htmlTemplate;
    QString signature;
    QStringList backgrounds; // pictures that the template shows
};

enum class MailSecurity { None, StartTls, Tls };

struct MailServer {
    QString name;
    int port = 0; // 0: the usual one
    MailSecurity security = MailSecurity::StartTls;
};

struct MailAccount {
    QString address; // the sender: like MailMessage::to
    MailServer outgoing;
    MailServer incoming;
    QString user; // empty: the servers ask for none
    QString password;
};

QByteArray composeMail(const MailMessage& message, const QString& sender);

// Returns when the server has taken the message for every recipient; throws MailError otherwise. `goesOn` is asked all
// the time; once it says no, nothing more is waited for.
void sendMail(const MailMessage& message, const MailAccount& account, const std::function<bool()>& goesOn = {});

// Opens it in the user's mail program, which sends it when the user is done. Throws MailError when there is none.
void showMail(const MailMessage& message);

// A text that is HTML from its first tag to its last. One with a tag in it, or a name that looks like one, is plain.
bool isPage(const QString& body);

QString mailAddress(const QString& recipient); // without the name; throws MailError when it can't be one

// Both ways on one road: for screens that "send now" or "show first". Asks for the account when none is known yet.
void mailOut(const MailMessage& message, bool sendNow, const std::function<bool()>& goesOn = {});

#pragma once

#include <QByteArray>
#include <QDateTime>
#include <QString>

#include <vector>

// Mail messages as they travel.

struct MailFile {
    QString name;
    QByteArray content;
    QByteArray type = {}; // empty: told by the name
    QByteArray id = {};   // by which the HTML text shows it as a picture
};

struct ReceivedMail {
    QString from; // the name, or the address when there is none
    QString subject;
    QDateTime received;          // local time; invalid when the message doesn't say
    QString body;                // plain text
    std::vector<MailFile> files; // behind a mail that was forwarded as a file come those of it
};

bool isMail(const QByteArray& start); // of a file

// Reads what it can of any message; a damaged one gives less.
ReceivedMail readMail(const QByteArray& message);

struct MailParts {
    std::vector<std::pair<QByteArray, QByteArray>> headers; // Subject, To and the like, as encodedHeader() gives them
    QString text;
    QString html; // empty: plain text only
    std::vector<MailFile> files;
};
QByteArray writeMail(const MailParts& parts);

QByteArray encodedHeader(const QString& text); // on one line whatever the text holds
QString decodedHeader(const QByteArray& value);

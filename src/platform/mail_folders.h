#pragma once

#include "platform/mail.h"
#include "platform/mime.h"

#include <memory>

// Browses received mail in the folders of its server.

struct MailFolder {
    QString id;
    QString name;
    int count = 0; // of its messages
    std::vector<MailFolder> folders;
};

struct MailHeader {
    QString id;
    QString from;
    QString subject;
    QDateTime received;
};

class MailFolders {
public:
    virtual ~MailFolders() = default;

    // All of them throw MailError.
    virtual std::vector<MailFolder> folders() = 0;
    virtual std::vector<MailHeader> messages(const QString& folder, int limit) = 0; // the last one first; 0: all
    virtual ReceivedMail message(const QString& folder, const QString& id) = 0;
};

std::unique_ptr<MailFolders> mailOnServer(const MailAccount& account);

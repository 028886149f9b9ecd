#pragma once

#include <QByteArray>
#include <QString>

// Files of any kind that hang on a record: one store for all. `type` says what kind of record it is, `context` which.
namespace attachments {
inline const QString Credential = "ECR"; // "<employee>*<credential>"
inline const QString Invoice = "IVC";    // sent by e-mail
} // namespace attachments

struct AttachedFile {
    QString name; // without a folder
    QByteArray content;
};

void StoreAttachment(const QString& type, const QString& context, const QString& title, const AttachedFile& file);
AttachedFile ReadAttachment(const QString& attachment); // by its key
void DeleteAttachment(const QString& attachment);
int CountAttachments(const QString& type, const QString& context);

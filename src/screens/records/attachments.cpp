#include "screens/records/attachments.h"

#include "core/sql.h"
#include "database/stored_procedure.h"

void StoreAttachment(const QString& type, const QString& context, const QString& title, const AttachedFile& file) {
    TStoredProcedure insert(QStringLiteral("ATTACHMENT_INSERT"));
    insert[QStringLiteral("Attachment_ID")].SetAsInteger(-1); // the server gives one
    insert[QStringLiteral("Type")].SetAsString(type);
    insert[QStringLiteral("Context_ID")].SetAsString(context);
    insert[QStringLiteral("Title")].SetAsString(title);
    insert[QStringLiteral("FileName")].SetAsString(file.name);
    insert[QStringLiteral("Blob")].SetAsBytes(file.content);
    insert.Execute();
}

AttachedFile ReadAttachment(const QString& attachment) {
    TStoredProcedure read(QStringLiteral("ATTACHMENT_GET_BLOB"));
    read[QStringLiteral("Attachment_ID")].SetAsString(attachment);
    read.Execute();
    return {db1.ExecuteCommand(QStringLiteral("SELECT FileName FROM ATTACHMENTS WHERE Attachment_ID = ") + attachment),
            read[QStringLiteral("blob")].GetAsBytes()};
}

void DeleteAttachment(const QString& attachment) {
    db1.Execute(QStringLiteral("DELETE FROM ATTACHMENTS WHERE Attachment_ID = ") + attachment);
}

int CountAttachments(const QString& type, const QString& context) {
    return db1
        .ExecuteCommand(
            QStringLiteral("SELECT COUNT(*) FROM ATTACHMENTS WHERE Type = %1 AND Context_ID = %2").arg(QuotedStr(type), QuotedStr(context)))
        .toInt();
}

/*
 * Keeps files in one table, written and read through stored procedures, counted and deleted by
 * plain SQL. A file is stored under its type and context but read and deleted by its own key.
 */
#include "screens/records/attachments.h"

#include "core/sql.h"
#include "database/stored_procedure.h"

void StoreAttachment(const QString& type, const QString& context, const QString& title, const AttachedFile& file) {
    TStoredProcedure insert("ATTACHMENT_INSERT");
    insert["Attachment_ID"].SetAsInteger(-1); // the server gives one
    insert["Type"].SetAsString(type);
    insert["Context_ID"].SetAsString(context);
    insert["Title"].SetAsString(title);
    insert["FileName"].SetAsString(file.name);
    insert["Blob"].SetAsBytes(file.content);
    insert.Execute();
}

AttachedFile ReadAttachment(const QString& attachment) {
    TStoredProcedure read("ATTACHMENT_GET_BLOB");
    read["Attachment_ID"].SetAsString(attachment);
    read.Execute();
    // The name takes a query of its own; the content comes from the procedure's parameter, which
    // is filled only once Execute has run.
    return {db1.ExecuteCommand(QString("SELECT FileName FROM ATTACHMENTS WHERE Attachment_ID = ") + attachment), read["blob"].GetAsBytes()};
}

void DeleteAttachment(const QString& attachment) { db1.Execute(QString("DELETE FROM ATTACHMENTS WHERE Attachment_ID = ") + attachment); }

// Type and context are compared together, so the same context under another type isn't counted.
// Without a match COUNT(*) still gives a row, with 0.
int CountAttachments(const QString& type, const QString& context) {
    return db1
        .ExecuteCommand(
            QString("SELECT COUNT(*) FROM ATTACHMENTS WHERE Type = %1 AND Context_ID = %2").arg(QuotedStr(type), QuotedStr(context)))
        .toInt();
}

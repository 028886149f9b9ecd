#pragma once

#include "database/result_set.h"

class TQORDatabase;

// Results that go into files. Each is written whole, or the old one stays as it is.

// One line a row, its values joined by the delimiter. Between commas values stand in quotes, with their own doubled.
// Lines written; says why and gives -1 when the file can't be written.
int WriteRows(const ResultSet& set, const QString& fileName, QChar delimiter);

// Tab-joined rows. True when the file holds something, or need not.
bool ExecuteToFile(TQORDatabase& database, const QString& sql, const QString& fileName, bool noSizeCheck = true,
                   int retries = 0, int pauseMs = 0);
int ExecuteToFileDelimited(TQORDatabase& database, const QString& sql, const QString& fileName, QChar delimiter);

// An attachment of a record, by its number; "-1" goes by the file name. The file lands in the folder, whatever its
// stored name says.
bool ExecuteAttachmentBlobToFile(TQORDatabase& database, const QString& attachmentId, const QString& fileName,
                                 const QString& folder);

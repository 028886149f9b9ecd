#pragma once

#include <QByteArray>
#include <QString>

// An employee has one active résumé. The ones before it, and originals that were imported, lie in his history.

// How a new one came.
enum class ResumeSource { History, Disk, Generator, Sanctra };

bool HoldsWords(const QByteArray& document); // a scan doesn't

// Replaces the active résumé. `document` is RTF or plain text; without words he has none any more, and the answer is
// false. After the commit of a surrounding transaction call ResumeStartJob("1").
bool StoreResume(const QString& employee, const QByteArray& document);

// The same, with the old one kept in the history. Without words in the new one everything stays as it is.
bool ReplaceResume(const QString& employee, const QByteArray& document, ResumeSource source);

QByteArray ReadResume(const QString& employee); // RTF; empty without one

// Keeps any document of his as a résumé in his history, under the name of its file.
void ArchiveResume(const QString& employee, const QByteArray& document, const QString& fileName, ResumeSource source);

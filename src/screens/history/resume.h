#pragma once

#include <QByteArray>
#include <QStringList>

#include <functional>
#include <optional>

// An employee has one active résumé. The ones before it, and originals that were imported, lie in his history.

// How a new one came.
enum class ResumeSource { History, Disk, Generator, Sanctra };

bool HoldsWords(const QByteArray& document); // a scan doesn't

// Replaces the active résumé. `document` is RTF or plain text; without words he has none any more, and the answer is
// false. After the commit of a surrounding transaction call ResumeStartJob("1").
bool StoreResume(const QString& employee, const QByteArray& document);

// The same, with the old one kept in the history. Without words in the new one everything stays as it is. Behind the
// last of them call ResumeStartJob("1").
bool ReplaceResume(const QString& employee, const QByteArray& document, ResumeSource source);

QByteArray ReadResume(const QString& employee); // RTF; empty without one

QByteArray ReadBiography(const QString& employee);                        // the same of what is told about him
void StoreBiography(const QString& employee, const QByteArray& document); // of who has one, or a picture

bool ReplacedIsKept(); // asks whether the résumé that a new one replaces goes into the history; Enter loses nothing

// Keeps any document of his as a résumé in his history, under the name of its file.
void ArchiveResume(const QString& employee, const QByteArray& document, const QString& fileName, ResumeSource source);

// What the letters do with it, when somebody asks (requests.h).

// Writes one out of what is stored about him; the user may choose what, and give up.
struct GenerateResume {
    QString employee;
    QByteArray biography; // as it is now, perhaps not stored yet
    struct Written {
        QByteArray resume, biography;
    };
    using Result = std::optional<Written>;
};

// Sends the stored one with a cover sheet, and notes it in his history.
struct SendResume {
    QString employee;
    bool byFax = false;
    using Result = void;
};

// The same with those of several candidates, to the customer of an order; each candidate's history tells of it.
struct SendResumes {
    QString order;
    QStringList employees;
    bool byFax = false;
    std::function<void()> sent = {}; // and noted in the history
    using Result = void;
};

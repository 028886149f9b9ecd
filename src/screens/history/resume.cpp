/*
 * Stores an employee's résumé and biography, each as RTF and as plain words, and moves replaced
 * résumés into the history. What has no words counts as no document, which wordsOf decides for all
 * of them. ReplaceResume ties the parts together: it checks the new one, archives the old one as
 * an entry with a file, and stores the new one within one transaction.
 */
#include "screens/history/resume.h"

#include "core/full_text.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/stored_procedure.h"
#include "platform/rich_text/rich_text.h"
#include "screens/history/entry_files.h"
#include "screens/history/new_entry.h"
#include "screens/session/user.h"

#include <QTextDocument>

// The sentence "NO RESUME ON FILE" counts as empty, whatever its case and spacing, so "No resume
// on file" gives no words. Other text comes back untrimmed.
static QString wordsOf(const QByteArray& document) {
    const QString words = plainText(document);
    const bool isNone = words.simplified().compare("NO RESUME ON FILE", Qt::CaseInsensitive) == 0;
    return isNone || words.trimmed().isEmpty() ? QString() : words;
}

// Letters beyond ASCII are spelled out, so that the column keeps them whatever code page the document is in.
static QString asRtf(const QByteArray& document) {
    if (!isRtf(document)) {
        QTextDocument text;
        loadRichText(text, document);
        return QString::fromLatin1(toRtf(text));
    }
    QString rtf;
    rtf.reserve(document.size());
    // The byte E9 becomes \'e9. From 80 upwards the number has two hexadecimal digits, as RTF
    // wants them, and the ASCII bytes pass unchanged, so the control words stay intact.
    for (const char c : document)
        if (uchar(c) < 0x80)
            rtf += QLatin1Char(c);
        else
            rtf += QString("\\'") + QString::number(uchar(c), 16);
    return rtf;
}

bool HoldsWords(const QByteArray& document) { return !wordsOf(document).isEmpty(); }

bool StoreResume(const QString& employee, const QByteArray& document) {
    const QString words = wordsOf(document);
    // Inside somebody else's transaction the new text isn't committed yet, so the job is left to
    // the caller, who starts it after the commit.
    const bool isInside = db1.InTransaction();
    // Without words both texts go in empty, so that the RTF and its searchable words never tell
    // different things.
    db1.ExecuteWith("EXECUTE QOREM_UPDATERESUME ?, ?, ?",
                    {employee, words.isEmpty() ? QString() : asRtf(document), words.isEmpty() ? QString() : RTFasTXT(words)});
    if (!isInside) ResumeStartJob("1");
    return !words.isEmpty();
}

bool ReplaceResume(const QString& employee, const QByteArray& document, ResumeSource source) {
    // Checked before anything is written: a scan without words must not push out a good résumé.
    if (!HoldsWords(document)) return false;
    Transaction transaction;
    // The old one has to be read and archived before StoreResume overwrites it. Its file is named
    // after the employee's key: "123" gives "123.rtf". If there was none, no entry is made.
    if (const QByteArray old = ReadResume(employee); !old.isEmpty()) ArchiveResume(employee, old, employee + ".rtf", source);
    // The transaction is open here, so StoreResume doesn't start the job.
    StoreResume(employee, document);
    transaction.commit();
    return true;
}

QByteArray ReadResume(const QString& employee) {
    return rtfBytes(db1.ExecuteCommand(QString("SELECT Resume_RTF FROM Resume WHERE Employee_ID = ") + QuotedStr(employee)));
}

QByteArray ReadBiography(const QString& employee) {
    TStoredProcedure read("QOREM_GET_ADDRESSANDBIO");
    read["EmployeeID"].SetAsString(employee);
    read.Execute();
    return rtfBytes(read["BIORTF"].GetAsString());
}

// Changes an existing row and adds none. Without words both columns become NULL, where StoreResume
// passes empty texts.
void StoreBiography(const QString& employee, const QByteArray& document) {
    using Value = TQORDatabase::Value;
    const QString words = wordsOf(document);
    db1.ExecuteWith(
        "UPDATE Biography SET BIO_RTF = ?, BIO_Text = ? WHERE Employee_ID = ?",
        {words.isEmpty() ? Value(nullptr) : Value(asRtf(document)), words.isEmpty() ? Value(nullptr) : Value(RTFasTXT(words)), employee});
}

bool ReplacedIsKept() {
    return ask({.text = "Save current active resume in history?",
                .type = MessageType::Confirmation,
                .buttons = {Answer::Yes, Answer::No},
                .preferred = Answer::Yes}) == Answer::Yes;
}

void ArchiveResume(const QString& employee, const QByteArray& document, const QString& fileName, ResumeSource source) {
    // In the order of ResumeSource, whose number is the index: Disk is 1 and gives "loaded from
    // disk". A new source needs its words at the same place.
    static constexpr const char* ways[] = {"loaded from history", "loaded from disk", "created by the resume generator",
                                           "loaded from Sanctra"};
    NewEntry entry{.comment = QString("Resume automatically saved when a new one was ") + QLatin1String(ways[int(source)]),
                   .event = "?",
                   .method = "P"};
    entry.links[TQORContext::Employee] = employee;
    // Insert runs first, because the file is stored under the key of the new entry.
    StoreEntryFile({entry.Insert(), fileName, true}, document);
}

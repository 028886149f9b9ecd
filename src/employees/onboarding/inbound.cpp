/*
 * Imports what waits in two database tables: enciphered texts with employees' answers, and
 * documents. ImportOnboardingFiles drives the run. A text goes through importFile, which deciphers
 * it line by line, has InboundLine split the plain text into names and records, and hands the
 * records to store, which writes one employee in one transaction. Counts and bad file names gather
 * in a single Result, from which the closing message is built. A line that can't be deciphered or
 * a record that can't be stored makes its file bad, but the loops go on.
 */
#include "employees/onboarding/inbound.h"

#include "core/messages.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "database/stored_procedure.h"
#include "employees/onboarding/cipher.h"
#include "platform/service_error.h"
#include "screens/records/record_changes.h"

#include <optional>

// --- A line

// The length of the names tells which layout it is.
InboundLine InboundLine::Read(const QString& text) {
    // Without a '\r' indexOf gives -1, which becomes 0, so such a text is read in the oldest
    // layout of 85 fields. A header of 1600 characters means 92 fields, one of 1700 means 93;
    // hasCounty therefore implies isFrom2020.
    const qsizetype header = std::max<qsizetype>(0, text.indexOf(u'\r'));
    InboundLine line{.isFrom2020 = header > 1563, .hasCounty = header > 1685};
    const qsizetype fields = line.hasCounty ? 93 : line.isFrom2020 ? 92 : 85;

    QStringList tokens;
    QString token;
    for (qsizetype i = 0; i < text.size(); ++i) {
        // A token ends at '|' or at "\r\n". The '\n' itself falls into the next token, where
        // trimmed() removes it; a '\r' without '\n' stays part of the text.
        const bool lineEnds = text[i] == u'\r' && i + 1 < text.size() && text[i + 1] == u'\n';
        if (text[i] == u'|' || lineEnds) {
            tokens.append(token.trimmed());
            token.clear();
        } else if (!text[i].isNull()) {
            token += text[i];
        }
    }
    // Names and values are one flat list, cut by position alone: with 85 fields and 255 tokens, 0
    // to 84 are the names and two records start at 85 and 170. A remainder shorter than a record
    // is left out, so every record has as many values as there are names.
    line.names = tokens.mid(0, fields);
    for (QString& name : line.names) name.remove(u' ');
    for (qsizetype from = fields; from + fields <= tokens.size(); from += fields) line.records.push_back(tokens.mid(from, fields));
    return line;
}

// If the names lack this field, indexOf gives -1 and value() answers with an empty string instead
// of failing.
QString InboundLine::EmployeeOf(const QStringList& record) const { return record.value(names.indexOf("MORVANT_EID")); }

// --- The files

namespace {

struct Result {
    int goodEmployees = 0, badEmployees = 0, goodFiles = 0;
    QStringList badFiles;
    int unreadableDocuments = 0;
};

// One employee's answers: all of them, or none.
bool store(const InboundLine& line, const QStringList& record) {
    const QString employee = line.EmployeeOf(record), provider = db1.Config(Key::OnboardingProvider);
    // Optional, so that the transaction can be ended before the message box opens and not merely
    // when the function returns.
    std::optional<Transaction> transaction(std::in_place);
    const QString inbound =
        db1.ExecuteCommand(QString("EXECUTE ONBOARDING_INBOUND_INSERT %1, %2").arg(QuotedStr(employee), QuotedStr(provider)));
    if (inbound == "-1") {
        transaction.reset(); // colleagues needn't wait until the message is read
        showError("Employee has invalid Employee Key. File will not import and be marked as a bad file.");
        return false;
    }
    // Values may be secret; a statement's text reaches the log.
    for (qsizetype i = 0; i < record.size(); ++i)
        db1.ExecuteWith(
            QString("INSERT INTO ONBOARDING_INBOUND_VALUES (onboarding_inbound_id, onboarding_vendor_id, field_name, value) VALUES "
                    "(%1, ?, ?, ?)")
                .arg(inbound),
            {provider, line.names.value(i), record[i].isEmpty() ? TQORDatabase::Value(nullptr) : TQORDatabase::Value(record[i])});
    // The data update and the new status go in one batch within the transaction, so the request
    // can't show 500 for answers that weren't stored. 500 is also one of the codes after which
    // OnboardingStatus::canResubmit allows another submission.
    db1.Execute(QString("EXECUTE ONBOARDING_EF_UPDATE_EMPLOYEE_DATA %1, %2, %3, %4 "
                        "UPDATE ONBOARDING_REQUESTS SET last_status = '500', last_status_datetime = GETDATE() WHERE Employee_ID = %2")
                    .arg(inbound, QuotedStr(employee), SQLBit(line.isFrom2020), SQLBit(line.hasCounty)));
    transaction->commit();
    // Told after the commit, so that a screen that reads the employee again finds the new data.
    recordChanges.Tell("EmployeeMaster", employee);
    return true;
}

// Returns whether the whole file was good. Records are committed one by one, so a bad file may
// still have changed employees: of three records with the second refused, two are stored and
// counted as good, one as bad, and the file is bad.
bool importFile(const QByteArray& content, Result& result) {
    bool isGood = true;
    for (const QByteArray& enciphered : content.split('\n')) {
        if (enciphered.trimmed().isEmpty()) continue;
        InboundLine line;
        try {
            line = InboundLine::Read(QString::fromUtf8(Decipher(enciphered.trimmed())));
        } catch (const ServiceError&) {
            // No employee is known from a line that stays enciphered, so the file turns bad
            // without adding to badEmployees.
            isGood = false;
            continue;
        }
        for (const QStringList& record : line.records) {
            bool stored = false;
            try {
                stored = store(line, record);
            } catch (const ESQLError&) { // it has been shown
            }
            ++(stored ? result.goodEmployees : result.badEmployees);
            isGood &= stored;
        }
    }
    return isGood;
}

// The table name goes into the statement unquoted, so it must be one of the constants below. Empty
// contents are skipped here and left to markEmptyOnes.
QStringList waiting(const char* table) {
    return db1
        .Query(
            QString("SELECT inbound_filename FROM %1 WHERE is_processed = 0 AND IsBadFile = 0 AND value <> 0x00").arg(QLatin1String(table)))
        .texts();
}

// Sets the two flags to opposite values. Either outcome takes the name out of what waiting()
// selects, so a bad file isn't tried again at the next run.
void mark(const char* table, const QString& name, bool isGood) {
    db1.Execute(QString("UPDATE %1 SET is_processed = %2, IsBadFile = %3 WHERE inbound_filename = %4")
                    .arg(QLatin1String(table), SQLBit(isGood), SQLBit(!isGood), QuotedStr(name)));
}

// Uses the row count of the update as the number of empty files found. Its condition leaves out
// rows already marked bad, so they aren't reported twice.
int markEmptyOnes(const char* table) {
    return int(db1.Execute(
        QString("UPDATE %1 SET IsBadFile = 1 WHERE IsBadFile = 0 AND is_processed = 0 AND value = 0x00").arg(QLatin1String(table))));
}

constexpr char files[] = "ONBOARDING_INBOUND_EF", documents[] = "ONBOARDING_INBOUND_OBJECTS";

} // namespace

void ImportOnboardingFiles() {
    Result result;
    const QStringList texts = waiting(files);
    // The cipher is needed as soon as one text waits. Returning here leaves the documents
    // untouched too, and nothing has been marked yet.
    if (!texts.isEmpty() && !HasOnboardingCipher())
        return showError("The files to support secure transmissions to Efficient Forms have not been installed.");
    for (const QString& name : texts) {
        TStoredProcedure read("ONBOARDING_EF_GET_FILE");
        read["FileName"].SetAsString(name);
        read.Execute();
        const bool isGood = importFile(read["FileBody"].GetAsBytes(), result);
        mark(files, name, isGood);
        if (isGood)
            ++result.goodFiles;
        else
            result.badFiles.append(name);
    }
    for (const QString& name : waiting(documents)) {
        TStoredProcedure read("ONBOARDING_EF_GET_PDF_FILE");
        read["PDFFileName"].SetAsString(name);
        read.Execute();
        const QByteArray plain = DecipherDocument(name, read["PDFFile"].GetAsBytes());
        // An empty result is how DecipherDocument tells of failure. The document is marked bad and
        // counted, and the next one gets its turn.
        if (plain.isEmpty()) {
            mark(documents, name, false);
            ++result.unreadableDocuments;
            continue;
        }
        TStoredProcedure store("ONBOARDING_EF_SAVE_DECRYPTED_PDF");
        store["OSFilename"].SetAsString(name);
        store["BinaryImage"].SetAsBytes(plain);
        store.Execute();
    }

    const int emptyDocuments = markEmptyOnes(documents), emptyTexts = markEmptyOnes(files);
    // badEmployees needn't be in the sum, because a refused record makes its file bad and so is
    // covered by badFiles. Imported documents don't count either: a run that finds nothing else
    // ends without a message.
    if (result.goodEmployees + int(result.badFiles.size()) + result.unreadableDocuments + emptyDocuments + emptyTexts == 0) return;
    QString text = QString("Employees Successfully Imported: %1\rEmployees Not Successfully Imported: %2\r"
                           "Files Successfully Imported: %3\rFiles Not Successfully Imported: %4\r")
                       .arg(result.goodEmployees)
                       .arg(result.badEmployees)
                       .arg(result.goodFiles)
                       .arg(result.badFiles.size());
    if (!result.badFiles.isEmpty()) text += QString("Bad File names are: \r") + result.badFiles.join(u'\r') + u'\r';
    const std::pair<int, const char*> notes[] = {
        {emptyDocuments, "PDF Files have been found that are empty and likely corrupt."},
        {result.unreadableDocuments, "PDF Files have been found that are too large for decryption."},
        {emptyTexts, "Text Files have been found that are empty and likely corrupt."}};
    for (const auto& [count, note] : notes)
        if (count) text += u'\r' + QLatin1String(note) + " They will be marked as bad files.\r";
    inform(text);
}

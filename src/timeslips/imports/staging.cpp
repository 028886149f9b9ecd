#include "timeslips/imports/staging.h"

#include "controls/long_work.h"
#include "core/sql.h"
#include "database/row_lock.h"
#include "screens/wait_cursor.h"

// The line and its fields go as one statement, so that they are there together or not at all.
static QString statement(const StagedLine& line) {
    const auto number = [](const QString& text) { return text.isEmpty() ? QString("NULL") : text; };
    QString sql = "DECLARE @Line int INSERT INTO IMPORT_IIF (AssignmentKey, PayBillCode, Units, WeekEnding, "
                  "TransactionType, PayRateOverride, BillRateOverride, Reference) VALUES (" +
                  QStringList{QuotedStr(line.assignment),
                              QuotedStr(line.payCode),
                              line.units,
                              QuotedStr(line.weekEnding),
                              number(line.status),
                              number(line.payRate),
                              number(line.billRate),
                              NULLorQuotedStr(line.reference)}
                      .join(", ") +
                  ") SET @Line = SCOPE_IDENTITY() INSERT INTO IMPORT_IIF_FIELDS VALUES ";
    QStringList fields;
    for (int i = 0; i < line.fields.size(); ++i)
        if (!line.fields[i].isEmpty()) fields.append(QString("(@Line, %1, ").arg(i) + QuotedStr(line.fields[i].left(255)) + ')');
    return sql + fields.join(", ");
}

namespace {

// Usually the first error takes the whole transaction back.
class OneLineMayFail {
public:
    OneLineMayFail() { db1.Execute("SET XACT_ABORT OFF"); }
    ~OneLineMayFail() {
        const QuietErrors quiet;
        try {
            db1.Execute("SET XACT_ABORT ON");
        } catch (const EAbort&) { // the connection is gone; the next one begins with it
        }
    }
};

} // namespace

// What was refused is told after the commit: nobody else waits for somebody to read it.
static int stage(const std::vector<StagedLine>& lines, TMessageList& refused) {
    const OneLineMayFail whileStaging;
    LongWork work("Importing Timecards", int(lines.size()));
    int taken = 0;
    for (const StagedLine& line : lines) {
        if (!work.Step("Assignment " + line.assignment)) throw EAbort(); // none of them then
        db1.Execute("SAVE TRANSACTION StagedLine");
        try {
            const QuietErrors quiet;
            db1.Execute(statement(line));
            ++taken;
        } catch (const ESQLError&) {
            refused += db1.lastErrors;
            db1.Execute("ROLLBACK TRANSACTION StagedLine");
        }
    }
    return taken;
}

int ImportLines(const std::vector<StagedLine>& lines, const QString& batchName) {
    TMessageList refused;
    int taken = 0;
    {
        const WaitCursor wait;
        RowLock lock;
        lock.CheckOut("IMPORT_IIF", {}, 2, 5);
        Transaction transaction;
        db1.Execute("DELETE FROM IMPORT_IIF_FIELDS DELETE FROM IMPORT_IIF");
        taken = stage(lines, refused);
        const QString name = batchName.trimmed();
        const bool isNull = name.compare("NULL", Qt::CaseInsensitive) == 0;
        db1.Execute("EXECUTE IMPORT_IIF_BATCHES " + NULLorQuotedStr(isNull ? QString() : name));
        transaction.commit();
    }
    QORMultiMessage(refused);
    return taken;
}

/*
 * Writes the office's settings as an INI text and, if asked, the lists of resume names, and stores
 * them as named files through a procedure. PublishChanges() fixes the order: validation,
 * EW_ADMIN_Update, the settings, QORWKS_MAKESERVERFILES, the names, and at last the dirty mark. An
 * error that is raised on the way therefore leaves that mark unset by this run.
 */
#include "admin/publish_changes.h"

#include "core/dates.h"
#include "core/errors.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "database/stored_procedure.h"

namespace {

const QString lineEnd = "\r\n";

// The captions of the office's own fields, as columns of CFG_Domain.
struct Captions {
    // The number is appended to the column's name and both ends count: {"Test_UD_", 26, 50} stands
    // for Test_UD_26 to Test_UD_50.
    const char* column;
    int from, to;
};
constexpr Captions captions[] = {
    {"BillingCode_UD_", 1, 3},
    {"BillingMaster_UD_", 1, 6},
    {"Customer_UD_", 1, 3},
    {"Benefit_UD_", 1, 8},
    {"Contact_UD_", 1, 3},
    {"Credit_UD_", 1, 3},
    {"Division_UD_", 1, 3},
    {"Application_UD_", 1, 3},
    {"Availability_UD_", 1, 2},
    {"Interview_UD_", 1, 3},
    {"Payroll_UD_", 1, 3},
    {"Assignment_UD_", 1, 3},
    {"Order_UD_", 1, 3},
    {"Worksite_UD_", 1, 3},
    {"Employee_UD_", 1, 3},
    {"Test_UD_", 1, 25},
    {"Employee_UD_Phone_", 1, 2},
    {"Employee_UD_Email_Address_", 1, 2},
    {"Customer_UD_Email_Address_", 1, 2},
    {"Division_UD_Email_Address_", 1, 2},
    {"Contact_UD_Email_Address_", 1, 2},
    {"Vendor_UD_Email_Address_", 1, 2},
    {"Vendor_UD_", 1, 3},
    {"Test_UD_", 26, 50},
};

// The condition goes into the SQL as it is, right behind ConfigKey, so it has to start with an
// operator and bring its own quotes. Secret keys are left out; each other match becomes a line
// key=value.
QString keysLike(const QString& condition) {
    // The command line may hold the administrator's password.
    const ResultSet rows =
        db1.Query(QString("SELECT ConfigKey, ValueString FROM QORSysConfig WHERE IsSecret = 0 AND ConfigKey <> %1 AND ConfigKey ")
                      .arg(QuotedStr(QLatin1String(Key::CommandLine.key))) +
                  condition);
    QString lines;
    for (int row = 0; row < rows.rowCount(); ++row) lines += rows.value(row, 0).trimmed() + u'=' + rows.value(row, 1).trimmed() + lineEnd;
    return lines;
}

QString settingsFile() {
    const ResultSet domain = db1.Query("SELECT * FROM CFG_Domain WHERE Domain_ID = 'DOMAIN'");
    if (domain.isEmpty()) throw ESQLError("The office's settings in CFG_Domain are missing.");
    // Looks a value up by the name of its column, so every column that the captions table yields
    // has to exist in CFG_Domain.
    const auto value = [&domain](const QString& column) { return domain.value(0, domain.indexOf(column)).trimmed(); };
    QString text = QString("[Path]\r\nWorkstationDate=%1\r\nServerVersion=%2\r\n\r\n[CustomLabel]\r\n")
                       .arg(value("Admin_Last_Update"), value("Version"));
    for (const Captions& some : captions)
        for (int i = some.from; i <= some.to; ++i) {
            const QString column = QLatin1String(some.column) + QString::number(i);
            text += column + u'=' + value(column) + lineEnd;
        }
    // Tab settings are kept out of the general section because each record type gets a section of
    // its own below. For Employee the pattern becomes 'Calvane\Visual\Tab\Employee%', where the
    // last % is the wildcard.
    text += QString("\r\n[SystemConfiguration]\r\n") + keysLike("NOT LIKE 'Calvane\\Visual\\Tab\\%'");
    for (const char* record : {"Employee", "Customer", "Division", "Contact", "Order", "Assignment"})
        text += QString("\r\n[%1]\r\n").arg(QLatin1String(record)) +
                keysLike(QString("LIKE 'Calvane\\Visual\\Tab\\%1%'").arg(QLatin1String(record)));
    return text;
}

void publishResumeNames() {
    static constexpr std::pair<const char*, const char*> lists[] = {{"RLL", "= 'LN'"}, {"RLF", "LIKE 'F%'"}, {"RLS", "= 'AD'"}};
    for (const auto& [file, type] : lists) {
        QString names;
        // Each name is followed by a slash, the last one too: Ann and Bob give "Ann/Bob/". A type
        // without names stores an empty text.
        for (const QString& name : db1.Query(QString("SELECT RTRIM(Value) FROM ResumeLex WHERE Type ") + QLatin1String(type)).texts())
            names += name + u'/';
        StoreOfficeFile(QLatin1String(file), names);
    }
}

} // namespace

// The text is stored as UTF-8 and dated by this machine's clock.
void StoreOfficeFile(const QString& name, const QString& text) {
    TStoredProcedure store("QORSetBinaryFile");
    store["FileName"].SetAsString(name);
    store["BinaryImage"].SetAsBytes(text.toUtf8());
    store["FileDateTime"].SetAsString(DateTimeText(QDateTime::currentDateTime()));
    store.Execute();
}

void PublishChanges(bool resumeNamesChanged, bool validateSettings) {
    // Validation runs for the LINTOR payroll type alone. The try stands inside the loop, so a
    // failing first check does not keep the second from running, nor the publishing after it.
    if (validateSettings && db1.Config(Key::PayrollType) == "LINTOR")
        for (const char* check : {"EXECUTE PR_SETTINGS_VALIDATE -1", "EXECUTE AR_SETTINGS_VALIDATE"}) try {
                db1.Execute(QLatin1String(check));
            } catch (const EAbort&) { // has been shown, and keeps nobody from the rest
            }
    db1.Execute("EXECUTE EW_ADMIN_Update 'ALL'");
    StoreOfficeFile("INI", settingsFile());
    db1.Execute("EXECUTE QORWKS_MAKESERVERFILES");
    if (resumeNamesChanged) publishResumeNames();
    db1.Execute("EXECUTE QORConfigWriteString 'Dynamics\\IsSystemDirty', 'Yes'");
}

/*
 * Holds the settings for outside services in the shared TempBuddy and issues registration codes
 * for employees and contacts. EnableTempBuddyMenu judges that copy, not the configuration, so a
 * changed setting counts only after GetTempBuddySystemInfo has run again.
 */
#include "database/outside_services.h"

#include "core/sql.h"
#include "database/configuration.h"

#include <QRandomGenerator>

TempBuddySystemInfo TempBuddy;

void GetTempBuddySystemInfo() {
    // The fields are filled by position, so this order must match the struct's.
    TempBuddy = {db1.Config(Key::VextraAPIUsername), db1.Config(Key::VextraAPIPassword), db1.Config(Key::VextraURL),
                 db1.Config(Key::VextraPassword),    db1.Config(Key::VextraUsername),    db1.Config(Key::VextraAPIURL),
                 db1.Config(Key::VextraAPIKey),      db1.Config(Key::TempBuddyURL)};
}

bool EnableTempBuddyMenu() {
    const auto& [apiUser, apiPassword, hubAddress, hubPassword, hubUser, apiAddress, hubKey, serviceAddress] = TempBuddy;
    for (const QString& setting : {apiUser, apiPassword, hubAddress, hubPassword, hubUser, apiAddress, hubKey, serviceAddress})
        if (setting.isEmpty()) return false;
    return true;
}

QString NewRegistrationCode(bool employee) {
    // The system generator draws on the operating system's randomness, so codes don't follow from
    // a seed.
    QRandomGenerator& chance = *QRandomGenerator::system();
    // Leading zeros keep the length fixed at 19 characters: 42 becomes 000042, as in
    // E000042-001234-0007.
    return QString("%1%2-%3-%4")
        .arg(QChar(employee ? 'E' : 'C'))
        .arg(chance.bounded(1000000), 6, 10, QChar('0'))
        .arg(chance.bounded(1000000), 6, 10, QChar('0'))
        .arg(chance.bounded(10000), 4, 10, QChar('0'));
}

void CreateLinqoRegistrationCode(bool employee, const QString& recordID) {
    // One arg call fills in all four values together, so a "%2" within the record ID stays plain
    // text. An earlier code of the same record is overwritten.
    db1.Execute(QString("UPDATE %1 SET WebRegistrationCode = %2 WHERE %3 = %4")
                    .arg(employee ? "EmployeeMaster" : "ContactMaster", QuotedStr(NewRegistrationCode(employee)),
                         employee ? "EMPLOYEE_ID" : "CONTACT_ID", QuotedStr(recordID)));
}

bool IsDataFrenzyActivated() { return db1.Config(Key::JobPosting); }

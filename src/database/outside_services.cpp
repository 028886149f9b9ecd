#include "database/outside_services.h"

#include "core/sql.h"
#include "core/text.h"
#include "database/configuration.h"

#include <QRandomGenerator>
#include <QUrl>

TempBuddySystemInfo TempBuddy;

void GetTempBuddySystemInfo() {
    TempBuddy = {db1.Config(Key::VextraAPIUsername), db1.Config(Key::VextraAPIPassword),
                 db1.Config(Key::VextraURL),         db1.Config(Key::VextraPassword),
                 db1.Config(Key::VextraUsername),    db1.Config(Key::VextraAPIURL),
                 db1.Config(Key::VextraAPIKey),      db1.Config(Key::TempBuddyURL)};
}

bool EnableTempBuddyMenu() {
    const auto& [apiUser, apiPassword, hubAddress, hubPassword, hubUser, apiAddress, hubKey, serviceAddress] =
        TempBuddy;
    for (const QString& setting :
         {apiUser, apiPassword, hubAddress, hubPassword, hubUser, apiAddress, hubKey, serviceAddress})
        if (setting.isEmpty()) return false;
    return true;
}

QString NewRegistrationCode(bool employee) {
    QRandomGenerator& chance = *QRandomGenerator::system();
    return QString("%1%2-%3-%4")
        .arg(QChar(employee ? 'E' : 'C'))
        .arg(chance.bounded(1000000), 6, 10, QChar('0'))
        .arg(chance.bounded(1000000), 6, 10, QChar('0'))
        .arg(chance.bounded(10000), 4, 10, QChar('0'));
}

void CreateLinqoRegistrationCode(bool employee, const QString& recordID) {
    db1.Execute(QString("UPDATE %1 SET WebRegistrationCode = %2 WHERE %3 = %4")
                    .arg(employee ? "EmployeeMaster" : "ContactMaster", QuotedStr(NewRegistrationCode(employee)),
                         employee ? "EMPLOYEE_ID" : "CONTACT_ID", QuotedStr(recordID)));
}

bool IsDataFrenzyActivated() { return db1.Config(Key::JobPosting); }

int DataFrenzyCompanyCode() {
    const int code = db1.Config(Key::CompanyCode);
    if (!code)
        showError("Please enter a valid company code into config key Calvane\\JobPosting\\DataFrenzy\\CompanyCode.\n"
                  "Please contact Data Frenzy if you don't have a valid company code.");
    return code;
}

// True when the service took it.
static bool sent(const JobPostingRequest& send, const QString& operation, const QMap<QString, QString>& fields) {
    const QString error = send(operation, fields);
    if (!error.isEmpty()) showError("Data Frenzy Error: " + error);
    return error.isEmpty();
}

void SyncBranchToDataFrenzy(const QString& branchID, const JobPostingRequest& send, int companyCode) {
    if (!companyCode) return;
    const QString id = QuotedStr(branchID.trimmed());
    const ResultSet branch =
        db1.Query("SELECT Branch_Name, Address1, Address2, City, StateCode, Country, PostalCode, "
                  "IsBranchInDataFrenzy FROM CFG_BranchProfile WHERE BRANCH_ID = " +
                  id);
    if (branch.isEmpty()) return;
    const bool isNew = branch.value(0, 7) == "0";
    if (sent(send, isNew ? "Branch_Add" : "Branch_Update",
             {{"CompanyID", QString::number(companyCode)},
              {"BranchCode", branchID.trimmed()},
              {"BranchName", branch.value(0, 0)},
              {"BranchAddress1", branch.value(0, 1)},
              {"BranchAddress2", branch.value(0, 2)},
              {"BranchCity", branch.value(0, 3)},
              {"BranchState", branch.value(0, 4)},
              {"BranchCountry", branch.value(0, 5)},
              {"BranchZip", branch.value(0, 6)}}))
        db1.Execute("UPDATE CFG_BranchProfile SET IsBranchInDataFrenzy = 1 WHERE BRANCH_ID = " + id);
}

void SyncUserToDataFrenzy(const QString& userID, const JobPostingRequest& send, int companyCode,
                          const QString& defaultPassword) {
    if (!companyCode) return;
    const ResultSet user = db1.Query(
        "SELECT UP.First_Name, UP.Last_Name, UP.Branch_ID, UP.InternetSMTPEmail, UP.DataFrenzy_Password, "
        "UP.IsUserInDataFrenzy, UP.Phone, UP.Facsimile, BP.IsBranchInDataFrenzy "
        "FROM CFG_UserProfile UP, CFG_BranchProfile BP WHERE UP.Branch_ID = BP.Branch_ID AND UP.User_ID = " +
        QuotedStr(userID.trimmed()));
    if (user.isEmpty()) return;
    const QString branchID = user.value(0, 2);
    const QString password = user.value(0, 4).trimmed().isEmpty() ? defaultPassword : user.value(0, 4);
    if (user.value(0, 8) != "1") SyncBranchToDataFrenzy(branchID, send, companyCode);
    if (sent(send, user.value(0, 5) == "1" ? "Contact_Update" : "Contact_Add",
             {{"CompanyID", QString::number(companyCode)},
              {"BranchCode", branchID},
              {"ContactCode", userID.trimmed()},
              {"ContactName", user.value(0, 0) + ' ' + user.value(0, 1)},
              {"ContactPhone", user.value(0, 6)},
              {"ContactFax", user.value(0, 7)},
              {"ContactEmail", user.value(0, 3)},
              {"ContactType", "CPR"},
              {"ContactUsername", userID.trimmed() + '_' + branchID},
              {"ContactPassword", password}}))
        db1.ExecuteWith(
            "UPDATE CFG_UserProfile SET IsUserInDataFrenzy = 1, DataFrenzy_Password = ? WHERE USER_ID = ?",
            {password, userID.trimmed()});
}

QString DataFrenzyLoginAddress(const QString& site, const QString& userID, const QString& branchID,
                               const QString& password) {
    const auto encoded = [](const QString& text) { return QString::fromLatin1(QUrl::toPercentEncoding(text)); };
    return site + "Login.aspx?username=" + encoded(userID + '_' + branchID) + "&password=" + encoded(password);
}

#include "screens/services/job_posting.h"

#include "core/messages.h"
#include "database/configuration.h"
#include "screens/openers.h"
#include "screens/session/user.h"
#include "screens/wait_cursor.h"

#include <QUrl>

int DataFrenzyCompanyCode() {
    const int code = db1.Config(Key::CompanyCode);
    if (!code)
        showError("Please enter a valid company code into config key Calvane\\JobPosting\\DataFrenzy\\CompanyCode.\n"
                  "Please contact Data Frenzy if you don't have a valid company code.");
    return code;
}

QString AskJobPosting(const QString& operation, const ServiceFields& fields) {
    const WaitCursor wait;
    return callSoap(db1.Config(Key::ServiceURL), db1.Config(Key::JobPostingNamespace), operation,
                    ServiceFields{{"Username", db1.Config(Key::AccountName)},
                                  {"Password", db1.Config(Key::AccountPassword)},
                                  {"CompanyID", QString::number(db1.Config(Key::CompanyCode))}} +
                        fields);
}

static bool isTaken(const QString& error) {
    if (!error.isEmpty()) showError("Data Frenzy Error: " + error);
    return error.isEmpty();
}

bool SyncBranchToDataFrenzy(const QString& branchID) {
    const ResultSet branch = db1.QueryWith("SELECT Branch_Name, Address1, Address2, City, StateCode, Country, PostalCode, "
                                           "IsBranchInDataFrenzy FROM CFG_BranchProfile WHERE Branch_ID = ?",
                                           {branchID});
    if (branch.isEmpty() || !DataFrenzyCompanyCode()) return false;
    const bool isTold =
        isTaken(AskJobPosting(branch.value(0, 7) == "0" ? "Branch_Add" : "Branch_Update", {{"BranchCode", branchID.trimmed()},
                                                                                           {"BranchName", branch.value(0, 0)},
                                                                                           {"BranchAddress1", branch.value(0, 1)},
                                                                                           {"BranchAddress2", branch.value(0, 2)},
                                                                                           {"BranchCity", branch.value(0, 3)},
                                                                                           {"BranchState", branch.value(0, 4)},
                                                                                           {"BranchCountry", branch.value(0, 5)},
                                                                                           {"BranchZip", branch.value(0, 6)}}));
    if (isTold) db1.ExecuteWith("UPDATE CFG_BranchProfile SET IsBranchInDataFrenzy = 1 WHERE Branch_ID = ?", {branchID});
    return isTold;
}

bool SyncUserToDataFrenzy(const JobPublisher& user) {
    if (!DataFrenzyCompanyCode()) return false;
    const ResultSet branch =
        db1.QueryWith("SELECT Phone, Facsimile, IsBranchInDataFrenzy FROM CFG_BranchProfile WHERE Branch_ID = ?", {user.branchID});
    if (branch.value(0, 2) != "1" && !SyncBranchToDataFrenzy(user.branchID)) return false;
    const ServiceFields contact{{"BranchCode", user.branchID},
                                {"ContactCode", user.userID},
                                {"ContactName", user.name},
                                {"ContactTitle", ""},
                                {"ContactPhone", branch.value(0, 0)},
                                {"ContactPhoneExt", ""},
                                {"ContactFax", branch.value(0, 1)},
                                {"ContactEmail", user.mail},
                                {"ContactType", "CPR"},
                                {"ContactUsername", user.userID + '_' + user.branchID},
                                {"ContactPassword", user.password}};
    QString error = AskJobPosting(user.isKnown ? "Contact_Update" : "Contact_Add", contact);
    if (error.compare("Contact Code Does Not Exist.", Qt::CaseInsensitive) == 0) error = AskJobPosting("Contact_Add", contact);
    return isTaken(error);
}

bool SyncUserToDataFrenzy(const QString& userID) {
    const QString id = userID.trimmed();
    const ResultSet user = db1.QueryWith("SELECT First_Name, Last_Name, Branch_ID, InternetSMTPEmail, "
                                         "DataFrenzy_Password, IsUserInDataFrenzy FROM CFG_UserProfile WHERE User_ID = ?",
                                         {id});
    if (user.isEmpty()) return false;
    const QString own = OpenedSetting(db1, user.value(0, 4).trimmed()),
                  password = own.isEmpty() ? db1.Config(Key::DefaultContactPassword) : own;
    if (!SyncUserToDataFrenzy({.userID = id,
                               .name = user.value(0, 0) + ' ' + user.value(0, 1),
                               .branchID = user.value(0, 2),
                               .mail = user.value(0, 3),
                               .password = password,
                               .isKnown = user.value(0, 5) == "1"}))
        return false;
    db1.ExecuteWith("UPDATE CFG_UserProfile SET IsUserInDataFrenzy = 1, DataFrenzy_Password = ? WHERE User_ID = ?",
                    {SealedSetting(db1, password), id});
    return true;
}

void RefreshDataFrenzyProgress() {
    if (!db1.Config(Key::JobPosting)) return inform("Data Frenzy is not activated in this database");
    if (!User.IsWebPublisher) return inform("User " + User.ID + " is not configured for web publishing");
    const auto encoded = [](const QString& text) { return QString::fromLatin1(QUrl::toPercentEncoding(text)); };
    OpenScreen({.screen = "WEB",
                .record = db1.Config(Key::SiteURL) + "Login.aspx?username=" + encoded(User.ID + '_' + User.branch_id) +
                          "&password=" + encoded(User.DataFrenzyPassword),
                .detail = "Data Frenzy"});
}

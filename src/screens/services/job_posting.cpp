#include "screens/services/job_posting.h"

#include "core/messages.h"
#include "database/configuration.h"
#include "screens/user.h"
#include "screens/wait_cursor.h"
#include "screens/web_browser.h"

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
    const ResultSet branch =
        db1.QueryWith("SELECT Branch_Name, Address1, Address2, City, StateCode, Country, PostalCode, "
                      "IsBranchInDataFrenzy FROM CFG_BranchProfile WHERE Branch_ID = ?",
                      {branchID});
    if (branch.isEmpty() || !DataFrenzyCompanyCode()) return false;
    const bool isTold = isTaken(AskJobPosting(branch.value(0, 7) == "0" ? "Branch_Add" : "Branch_Update",
                                              {{"BranchCode", branchID.trimmed()},
                                               {"BranchName", branch.value(0, 0)},
                                               {"BranchAddress1", branch.value(0, 1)},
                                               {"BranchAddress2", branch.value(0, 2)},
                                               {"BranchCity", branch.value(0, 3)},
                                               {"BranchState", branch.value(0, 4)},
                                               {"BranchCountry", branch.value(0, 5)},
                                               {"BranchZip", branch.value(0, 6)}}));
    if (isTold)
        db1.ExecuteWith("UPDATE CFG_BranchProfile SET IsBranchInDataFrenzy = 1 WHERE Branch_ID = ?", {branchID});
    return isTold;
}

bool SyncUserToDataFrenzy(const QString& userID) {
    const ResultSet user = db1.QueryWith(
        "SELECT UP.First_Name, UP.Last_Name, UP.Branch_ID, UP.InternetSMTPEmail, UP.DataFrenzy_Password, "
        "UP.IsUserInDataFrenzy, BP.Phone, BP.Facsimile, BP.IsBranchInDataFrenzy "
        "FROM CFG_UserProfile UP JOIN CFG_BranchProfile BP ON BP.Branch_ID = UP.Branch_ID WHERE UP.User_ID = ?",
        {userID});
    if (user.isEmpty() || !DataFrenzyCompanyCode()) return false;
    const QString id = userID.trimmed(), branchID = user.value(0, 2);
    if (user.value(0, 8) != "1" && !SyncBranchToDataFrenzy(branchID)) return false;
    const QString password =
        user.value(0, 4).trimmed().isEmpty() ? db1.Config(Key::DefaultContactPassword) : user.value(0, 4);
    const ServiceFields contact{{"BranchCode", branchID},
                                {"ContactCode", id},
                                {"ContactName", user.value(0, 0) + ' ' + user.value(0, 1)},
                                {"ContactTitle", ""},
                                {"ContactPhone", user.value(0, 6)},
                                {"ContactPhoneExt", ""},
                                {"ContactFax", user.value(0, 7)},
                                {"ContactEmail", user.value(0, 3)},
                                {"ContactType", "CPR"},
                                {"ContactUsername", id + '_' + branchID},
                                {"ContactPassword", password}};
    const bool isKnown = user.value(0, 5) == "1";
    QString error = AskJobPosting(isKnown ? "Contact_Update" : "Contact_Add", contact);
    if (isKnown && error.compare("Contact Code Does Not Exist.", Qt::CaseInsensitive) == 0)
        error = AskJobPosting("Contact_Add", contact);
    if (!isTaken(error)) return false;
    db1.ExecuteWith("UPDATE CFG_UserProfile SET IsUserInDataFrenzy = 1, DataFrenzy_Password = ? WHERE User_ID = ?",
                    {password, id});
    return true;
}

void RefreshDataFrenzyProgress() {
    if (!db1.Config(Key::JobPosting)) return inform("Data Frenzy is not activated in this database");
    if (!User.IsWebPublisher) return inform("User " + User.ID + " is not configured for web publishing");
    const auto encoded = [](const QString& text) { return QString::fromLatin1(QUrl::toPercentEncoding(text)); };
    ShowWebBrowserForm("Data Frenzy", db1.Config(Key::SiteURL) +
                                          "Login.aspx?username=" + encoded(User.ID + '_' + User.branch_id) +
                                          "&password=" + encoded(User.DataFrenzyPassword));
}

#pragma once

#include <QString>

class TQORCombo;
class TQORDatabase;

// Who is logged in, and what the profile allows him. Filled at login; the rights are off until then.
class TUser {
public:
    QString ID;       // the login name, the key of his profile
    QString Password; // for the second connection and the automatic login
    QString DataSourceName;
    QString DSN_Description, DatabaseName, DataBaseVersion, ServerName;

    QString Name, branch_id, InternetSMTPEmail;
    QString LabelGroup, DefaultRoleTab, DataFrenzyPassword;
    QString TwitterAccessToken, TwitterAccessSecret, TwitterAuthorizationPin;

    bool IsPayrollEdit = false, IsPayrollView = false;
    bool IsBillingEdit = false, IsBillingView = false;
    bool IsWebPublisher = false;
    bool IsInternetPasswordEdit = false;
    bool IsHistoryDelete = false;
    bool IsSSNEdit = false; // sees and edits whole social security numbers
    bool IsBackgroundCheckRequestAllowed = false, IsBackgroundCheckResultsAllowed = false;
    bool IsAdministrator = false;
    bool IsPrintDossier = false, IsPrintReporter = false;
    bool IsChangeRoles = false, IsPersonalRole = false;
    bool IsTwitterUser = false;
    bool IsACAFeeEdit = false;
    bool MSOutlookAccessOK = false, MSWordAccessOK = false;
    bool TwitterConfigurationEnabled = false; // the office shares no account of its own, or he is an administrator

    void ReadSettings(TQORDatabase& database);
    bool TwitterAuthorized() const;
    bool SaveTwitterConfigKeys(bool clear); // false: some key was not written, the user has been told

    void SelectBranch(TQORCombo& combo) const;
    void SelectUser(TQORCombo& combo) const;
};

extern TUser User;

// True when the chosen classification may not be saved for this employee; the user has been told why.
bool ClassificationRefused(const TQORCombo& classification, bool activeEmployee);

// The server's full-text index jobs, started after a save ("1") or before a search ("2"), as the office has
// configured.
void HistoryStartJob(const QString& mode);
void ResumeStartJob(const QString& mode);
void BiographyStartJob(const QString& mode);

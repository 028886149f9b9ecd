#include "screens/session/user.h"

#include "controls/fields/combo.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "screens/message_dialog.h"

#include <QSet>

TUser User;

static const QString twitterKeys = "Calvane\\Twitter\\";

void TUser::ReadSettings(TQORDatabase& database) {
    struct Flag {
        bool TUser::*right;
        const char* column;
    };
    struct Text {
        QString TUser::*text;
        const char* column;
    };
    static const Flag flags[] = {
        {&TUser::IsPayrollEdit, "IsPayrollEdit"},
        {&TUser::IsPayrollView, "IsPayrollView"},
        {&TUser::IsBillingEdit, "IsBillingEdit"},
        {&TUser::IsBillingView, "IsBillingView"},
        {&TUser::IsWebPublisher, "IsWebPublisher"},
        {&TUser::IsHistoryDelete, "IsHistoryEdit"},
        {&TUser::IsInternetPasswordEdit, "IsInternetPasswordEdit"},
        {&TUser::IsAdministrator, "IsAdministrator"},
        {&TUser::IsPrintDossier, "IsPrintDossier"},
        {&TUser::IsPrintReporter, "IsPrintReporter"},
        {&TUser::IsSSNEdit, "IsFullSSNVisible"},
        {&TUser::IsBackgroundCheckRequestAllowed, "IsBackgroundCheckRequestAllowed"},
        {&TUser::IsBackgroundCheckResultsAllowed, "IsBackgroundCheckResultsAllowed"},
        {&TUser::IsChangeRoles, "IsChangeRoles"},
        {&TUser::IsPersonalRole, "IsPersonalRoles"},
        {&TUser::IsTwitterUser, "IsTwitterUser"},
        {&TUser::IsACAFeeEdit, "IsACAFeeEdit"},
    };
    static const Text texts[] = {
        {&TUser::branch_id, "branch_id"},
        {&TUser::InternetSMTPEmail, "InternetSMTPEmail"},
        {&TUser::LabelGroup, "LabelGroup"},
        {&TUser::DataFrenzyPassword, "DataFrenzy_Password"},
        {&TUser::TwitterAccessToken, "twitter_access_token"},
        {&TUser::TwitterAccessSecret, "twitter_access_secret"},
        {&TUser::TwitterAuthorizationPin, "twitter_auth_pin"},
        {&TUser::DefaultRoleTab, "DefaultRoleTab"},
    };
    QStringList columns{"RTRIM(First_Name) + ' ' + RTRIM(Last_Name) AS FullName"};
    columns.append("ISNULL(IS_MEMBER('CALVANE_SSN'), 0) + ISNULL(IS_MEMBER('db_owner'), 0) AS Unmasked");
    for (const Flag& flag : flags) columns.append(QLatin1String(flag.column));
    for (const Text& text : texts) columns.append(QLatin1String(text.column));
    const ResultSet profile =
        database.Query(QString("SELECT %1 FROM CFG_UserProfile WHERE USER_ID = %2").arg(columns.join(", "), QuotedStr(ID)));
    const auto value = [&profile](const char* column) { return profile.value(0, QString::fromLatin1(column)); };
    Name = value("FullName");
    for (const Flag& flag : flags) this->*flag.right = value(flag.column) == "1";
    IsSSNEdit = IsSSNEdit && value("Unmasked").toInt() > 0; // else the server gives him four digits
    for (const Text& text : texts) this->*text.text = value(text.column);
    for (QString* secret : {&DataFrenzyPassword, &TwitterAccessToken, &TwitterAccessSecret, &TwitterAuthorizationPin})
        *secret = OpenedSetting(database, *secret);

    // An account that the whole office shares goes before the user's own.
    TwitterConfigurationEnabled = true;
    if (const QString shared = database.Config(Key::TwitterAccessToken); !shared.isEmpty()) {
        TwitterConfigurationEnabled = IsAdministrator;
        TwitterAccessToken = shared;
        TwitterAccessSecret = database.Config(Key::TwitterAccessSecret);
        TwitterAuthorizationPin = database.Config(Key::TwitterAuthPin);
    }
}

bool TUser::TwitterAuthorized() const {
    return !TwitterAccessToken.isEmpty() && !TwitterAccessSecret.isEmpty() && !TwitterAuthorizationPin.isEmpty();
}

bool TUser::SaveTwitterConfigKeys(bool clear) {
    if (clear) TwitterAccessToken = TwitterAccessSecret = TwitterAuthorizationPin = QString();
    if (!clear && !TwitterAuthorized()) {
        showError("This user is not authorized for Twitter access");
        return false;
    }
    const std::pair<const char*, QString> keys[] = {
        {"AccessToken", TwitterAccessToken}, {"AccessSecret", TwitterAccessSecret}, {"AuthPIN", TwitterAuthorizationPin}};
    try {
        Transaction transaction;
        for (const auto& [key, value] : keys) StoreSetting(twitterKeys + QLatin1String(key), value);
        transaction.commit();
    } catch (const ESQLError&) {
        return false;
    }
    if (!clear) inform("The Twitter config keys have been updated");
    return true;
}

void TUser::SelectBranch(TQORCombo& combo) const { combo.SelectCode(branch_id); }
void TUser::SelectUser(TQORCombo& combo) const { combo.SelectCode(ID); }

bool ClassificationRefused(const TQORCombo& classification, bool activeEmployee) {
    const QString code = classification.GetCDCode();
    const QString shown = classification.GetEditText();
    const QStringList inactive = db1.Config(Key::InactiveClassifications);
    if (!inactive.isEmpty() && inactive.contains(code, Qt::CaseInsensitive) == activeEmployee) {
        QString message = db1.Config(activeEmployee ? Key::ClassificationVsInactiveMsg : Key::ClassificationVsActiveMsg);
        showError(message.replace("%s", shown));
        return true;
    }
    if (db1.Config(Key::RestrictiveClassifications).contains(code, Qt::CaseInsensitive) &&
        !db1.Config(Key::RestrictiveClassificationUsers).contains(User.ID, Qt::CaseInsensitive)) {
        showError(QString("Your user ID does not have access to change this classification to %1.").arg(shown));
        return true;
    }
    return false;
}

// When it fails the record is stored all the same; only the search lags behind. One report for a session is enough.
static void startIndexJob(const QString& mode, const char* procedure) {
    QuietErrors quiet;
    try {
        if (db1.Config(Key::RebuildFullTextIndexes) == mode) db1.Execute(QString("EXECUTE ") + QLatin1String(procedure));
    } catch (const ESQLError& error) {
        static QSet<const char*> reported;
        if (reported.contains(procedure)) return;
        reported.insert(procedure);
        Request(ReportFailure{QLatin1String(procedure) + " Failure", error.text});
    }
}

void HistoryStartJob(const QString& mode) { startIndexJob(mode, "HISTORY_START_JOB"); }
void ResumeStartJob(const QString& mode) { startIndexJob(mode, "RESUME_START_JOB"); }
void BiographyStartJob(const QString& mode) { startIndexJob(mode, "BIOGRAPHY_START_JOB"); }

/*
 * Copies what the login and the configuration have yielded into the one session object that
 * fieldSession() returns. PrepareFields() reads User, db1, Settings and the local settings as they
 * stand at that moment, so a later change there needs another call. At the end it drops the
 * lookups kept so far and reads the colours.
 */
#include "screens/session/field_session.h"

#include "controls/colours.h"
#include "controls/fields/lookup_rules.h"
#include "controls/session.h"
#include "core/local_settings.h"
#include "core/messages.h"
#include "database/configuration.h"
#include "screens/session/security.h"
#include "screens/session/settings.h"
#include "screens/session/user.h"

static void refuseKey(const QString& context, const QString& key, const QString& answer) {
    showError(
        QString("Security Access Problem.\n\nAccess denied.\nThis record belongs to another branch.\n\nPlease contact your "
                "system administrator with the following information\nif you believe this is an error.\n\nContext: %1\nID: %2\nCode: %3")
            .arg(context, key, answer),
        "Security Access Problem");
}

void PrepareFields() {
    FieldSession& session = fieldSession();
    // Starts from the defaults, so nothing of an earlier login remains; the mail backgrounds below
    // are only appended and would otherwise pile up.
    session = {};
    session.userID = User.ID;
    session.setTimePresets(db1.Config(Key::TimeHelperList));
    session.urlsDisabled = db1.Config(Key::RestrictURLLinks);
    session.payrollByCompany = Settings.usingQUELS;
    session.requiredMayBeHidden = db1.Config(Key::AllowRequiredFieldsToBeHidden);
    session.checksSpelling = User.MSWordAccessOK;
    // Stored as functions, so the rights are asked when a list needs them.
    session.mayPrintLists = [] { return QORSecurityManager.MayPrintGrids(); };
    session.mayExportLists = [] { return QORSecurityManager.HasObjectSecurity("ExportGrid"); };
    session.securityViolation = refuseKey;
    session.mailTemplate = LocalConfig(Local::MailTemplate);
    session.mailSignature = LocalConfig(Local::MailSignature);
    for (const auto& image : {Local::MailImage1, Local::MailImage2})
        if (const QString picture = LocalConfig(image); !picture.isEmpty()) session.mailBackgrounds.append(picture);

    forgetLookups(); // another user may see other branches
    Visual.ReadColors();
}

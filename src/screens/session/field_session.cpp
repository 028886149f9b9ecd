#include "screens/session/field_session.h"

#include "controls/colours.h"
#include "controls/fields/lookup_rules.h"
#include "controls/fields/spelling.h"
#include "controls/grid/grid_dialogs.h"
#include "controls/session.h"
#include "core/ini_file.h"
#include "core/messages.h"
#include "core/paths.h"
#include "database/configuration.h"
#include "screens/session/security.h"
#include "screens/session/settings.h"
#include "screens/session/user.h"

// Files of the user's stationery, as the workstation names them.
static QString stationery(const TIniFile& work, const char* key) {
    const QString file = work.ReadString(QStringLiteral("WorkStation"), QLatin1String(key));
    return file.compare(QLatin1String("NONE"), Qt::CaseInsensitive) == 0 ? QString() : file;
}

static void refuseKey(const QString& context, const QString& key, const QString& answer) {
    showError(QStringLiteral("Security Access Problem.\n\nAccess denied.\n\nPlease contact your system administrator with the "
                             "following information\nif you believe this is an error.\n\nContext: %1\nID: %2\nCode: %3")
                  .arg(context, key, answer),
              QStringLiteral("Security Access Problem"));
}

void PrepareFields() {
    FieldSession& session = fieldSession();
    session = {};
    session.userID = User.ID;
    session.setTimePresets(db1.Config(Key::TimeHelperList));
    session.urlsDisabled = db1.Config(Key::RestrictURLLinks);
    session.payrollByCompany = Settings.usingQUELS;
    session.requiredMayBeHidden = db1.Config(Key::AllowRequiredFieldsToBeHidden);
    session.securityViolation = refuseKey;
    const TIniFile work(WorkIniFile());
    session.mailTemplate = stationery(work, "EmailHTMLTemplate");
    session.mailSignature = stationery(work, "EmailSignature");
    for (const char* key : {"EmailHTMLImage1", "EmailHTMLImage2"})
        if (const QString picture = stationery(work, key); !picture.isEmpty()) session.mailBackgrounds.append(picture);

    forgetLookups(); // another user may see other branches
    gridRights() = {.print = [] { return QORSecurityManager.MayPrintGrids(); },
                    .toFile = [] { return QORSecurityManager.HasObjectSecurity(QStringLiteral("ExportGrid")); }};
    allowSpelling(User.MSWordAccessOK);
    Visual.ReadColors();
}

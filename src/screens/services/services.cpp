#include "screens/services/services.h"

#include "database/database.h"
#include "screens/openers.h"
#include "screens/services/job_posting.h"
#include "screens/services/portal.h"
#include "screens/services/time_sheet_service.h"

// One record, or the ticked ones of a list.
static void openTimeSheetService(const Opening& opening) {
    SendToTimeSheetService(StringToQORContext(opening.context),
                           (opening.owner.isEmpty() ? opening.record : opening.owner).split(';', Qt::SkipEmptyParts));
}

// Of somebody who is new; the detail is his site of the portal.
static void openWelcomeLetter(const Opening& opening) {
    const TQORContext kind = StringToQORContext(opening.context);
    const QString mail =
        db1.QueryWith(QString("SELECT InternetSMTPEmail FROM %1Master WHERE %1_ID = ?").arg(ContextTitle(kind)), {opening.owner})
            .value(0, 0);
    SendWelcomeLetter(kind, opening.detail, mail, true, opening.owner);
}

void RegisterServices() {
    RegisterOpener("TEMPBUDDY", openTimeSheetService);
    RegisterOpener("WELCOMELETTER", openWelcomeLetter);
    RegisterOpener("DATAFRENZY", [](const Opening&) { RefreshDataFrenzyProgress(); });
}

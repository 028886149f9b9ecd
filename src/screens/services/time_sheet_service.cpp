#include "screens/services/time_sheet_service.h"

#include "core/messages.h"
#include "database/database.h"
#include "database/outside_services.h"
#include "platform/web_service.h"
#include "screens/wait_cursor.h"

#include <algorithm>

namespace {

struct Kind {
    TQORContext kind;
    const char *data, *created, *updated; // as the hub names them
    const char* name = nullptr;           // of one record, where messages tell it
};

constexpr Kind kinds[] = {
    {TQORContext::Employee, "Candidate", "CandidateCreated", "CandidateUpdated",
     "SELECT RTRIM(First_Name) + ' ' + RTRIM(Last_Name) FROM EmployeeMaster WHERE Employee_ID = ?"},
    {TQORContext::Contact, "Contact", "Created", "Updated",
     "SELECT RTRIM(First_Name) + ' ' + RTRIM(Last_Name) FROM ContactMaster WHERE Contact_ID = ?"},
    {TQORContext::Division, "Location", "Created", "Updated", "SELECT Division_Name FROM DivisionMaster WHERE Division_ID = ?"},
    {TQORContext::Customer, "Company", "Created", "Updated"},
    {TQORContext::Order, "Job", "Created", "Updated"},
    {TQORContext::Assignment, "Assignment", "Created", "Updated"},
};

const Kind& kindOf(TQORContext context) {
    return *std::find_if(std::begin(kinds), std::end(kinds) - 1, [context](const Kind& kind) { return kind.kind == context; });
}

QString nameOf(const Kind& kind, const QString& key) { return kind.name ? db1.QueryWith(kind.name, {key}).value(0, 0) : QString(); }

// "GOOD", or what is missing.
QString requirements(TQORContext kind, const QString& key, const QString& name) {
    return db1.QueryWith("EXECUTE VEXTRA_REQUIREMENTS_" + ContextTitle(kind).toUpper() + " ?, ?", {key, name}).value(0, 0);
}

} // namespace

bool TellTimeSheetService(TQORContext context, const QString& key, bool updated) {
    const Kind& kind = kindOf(context);
    const WaitCursor wait;
    try {
        askService({.address = TempBuddy.apiAddress,
                    .fields = {{"ProviderType", "Calvane"},
                               {"ProviderKey", TempBuddy.hubKey},
                               {"DataType", kind.data},
                               {"EventType", updated ? kind.updated : kind.created},
                               {"ParameterName", "id"},
                               {"ParameterValue", key}},
                    .user = TempBuddy.apiUser,
                    .password = TempBuddy.apiPassword});
        return true;
    } catch (const ServiceError&) {
        return false;
    }
}

void UpdateTimeSheetService(TQORContext context, const QString& key) {
    if (TellTimeSheetService(context, key, true)) return;
    const QString name = context == TQORContext::Division ? QString() : nameOf(kindOf(context), key);
    inform(ContextTitle(context) + (name.isEmpty() ? "" : " - " + name) + " could not be sent to TempBuddy");
}

void SendToTimeSheetService(TQORContext context, const QStringList& keys) {
    const QString title = ContextTitle(context), plural = title.toLower() + 's';
    if (keys.isEmpty())
        return inform(QString("Please select %1(s) to send to TempBuddy.").arg(context == TQORContext::Division ? title : title.toLower()));
    QStringList sent, refused;
    for (const QString& key : keys) {
        const QString name = nameOf(kindOf(context), key), missing = requirements(context, key, name);
        const bool isComplete = missing == "GOOD", isSent = isComplete && TellTimeSheetService(context, key, false);
        if (keys.size() == 1)
            return inform(isComplete ? title + " - " + name + (isSent ? " has been sent to TempBuddy" : " could not be sent to TempBuddy")
                                     : title + " could not be sent to TempBuddy. " + missing);
        (isSent ? sent : refused).append(isComplete ? name : missing);
    }
    QStringList told;
    if (!sent.isEmpty()) told.append("The following " + plural + " were sent to TempBuddy \n" + sent.join('\n'));
    if (!refused.isEmpty()) told.append("The following " + plural + " could not be sent to TempBuddy \n" + refused.join('\n'));
    inform(told.join("\n\n"));
}

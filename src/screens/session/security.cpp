/*
 * Keeps the user's rights in a table by upper-case id, which Initialize() fills from one query and
 * the lookups read with the same trimming and upper case, so spelling differences in case do not
 * matter.
 */
#include "screens/session/security.h"

#include "database/database.h"

TQORSecurityManager QORSecurityManager;
const QString TQORSecurityManager::question = "EXECUTE SECURITY_GET_OBJECTS";

void TQORSecurityManager::Initialize() {
    QHash<QString, TQORSecurityType> levels;
    // Each row is an id, a comma and one digit.
    for (const QString& entry : db1.Query(question).texts()) {
        // The shortest valid row is one character, a comma and a digit. "GRIDPRINT,2" gives
        // GRIDPRINT the level Read; a last character outside 0 to 4 gives NoAccess.
        if (entry.size() < 3) continue;
        const int level = entry.back().digitValue();
        levels.insert(entry.chopped(2).trimmed().toUpper(),
                      level >= 0 && level <= 4 ? TQORSecurityType(level) : TQORSecurityType::NoAccess);
    }
    // Replaced only when all rows are read, so an exception from the query leaves the former
    // state.
    levels_ = std::move(levels);
    initialized_ = true;
}

TQORSecurityType TQORSecurityManager::GetFormIDSecurity(const QString& screenID) const {
    if (!initialized_) return TQORSecurityType::ReadWriteChangeDelete;
    return levels_.value(screenID.trimmed().toUpper(), TQORSecurityType::Unknown);
}

TQORSecurityType TQORSecurityManager::GetObjSecurity(const QString& name) const {
    return levels_.value(name.trimmed().toUpper(), TQORSecurityType::NoAccess);
}

QString TQORSecurityManager::ErrorMessage(const QString& screenID) {
    const QString screen = screenID.trimmed().isEmpty() ? "this screen" : QString("screen ") + screenID;
    return QString("You do not have sufficient access rights to see %1.\r\n\r\n"
                   "Please contact your System Administrator.")
        .arg(screen);
}

#pragma once

#include <QHash>
#include <QString>

// What the logged-in user may do with a screen or a named object ("GRIDPRINT", "MSWORD", ...).
enum class TQORSecurityType { ReadWriteChangeDelete, ReadWriteChange, Read, NoAccess, Unknown };

class TQORSecurityManager {
public:
    // Reads the user's rights, once after login. Without them nobody works: a failure is raised to the login.
    void Initialize();
    static const QString question; // that it asks

    // A screen; before the login all are open, later an id that is not in the user's list is Unknown.
    TQORSecurityType GetFormIDSecurity(const QString& screenID) const;
    bool HasFormIDSecurity(const QString& screenID) const { return GetFormIDSecurity(screenID) < TQORSecurityType::NoAccess; }
    // A named object: no access before the login and for names that are not listed.
    TQORSecurityType GetObjSecurity(const QString& name) const;
    bool HasObjectSecurity(const QString& name) const { return GetObjSecurity(name) < TQORSecurityType::NoAccess; }
    bool HasFullObjectSecurity(const QString& name) const { return GetObjSecurity(name) == TQORSecurityType::ReadWriteChangeDelete; }
    bool MayPrintGrids() const { return GetObjSecurity("GRIDPRINT") < TQORSecurityType::Read; }

    static QString ErrorMessage(const QString& screenID);

private:
    QHash<QString, TQORSecurityType> levels_; // by upper-case id
    bool initialized_ = false;
};

extern TQORSecurityManager QORSecurityManager;

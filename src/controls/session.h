#pragma once

#include <QString>
#include <QStringList>
#include <functional>

// What the fields need to know of the login. The shell fills it.
struct FieldSession {
    QString userID;                   // whose branch security decides about keys
    QStringList timePresets;          // of the time menu
    QString defaultTime;              // the start time that new entries begin with
    bool urlsDisabled = false;        // web links are barred
    bool payrollByCompany = false;    // the deductions of one branch's company only
    bool requiredMayBeHidden = false; // by the customer's own captions
    bool checksSpelling = false;      // of all edits
    std::function<bool()> mayPrintLists = [] { return true; }, mayExportLists = mayPrintLists; // by his rights as they are now

    // Shows why the user may not use a record: the kind, its key and the server's answer.
    std::function<void(const QString& context, const QString& key, const QString& answer)> securityViolation;
    QString mailTemplate, mailSignature; // the user's stationery: files, or empty
    QStringList mailBackgrounds;

    // "8:00 AM,*8:30 AM,9:00 AM": the starred one is the default. Empty: the house's own four.
    void setTimePresets(const QString& configured);
};
FieldSession& fieldSession();

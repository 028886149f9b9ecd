#pragma once

#include <QString>

// What the office has configured, read once at login. Everything else asks the connection for its key when it needs
// it.
struct SessionSettings {
    QString productName = QStringLiteral("Calvane Quova 17");
    double rateBasisOT = 0, rateBasisDT = 0;
    bool markup = false; // rates are built by mark-up, else by margin
    QString payrollType = QStringLiteral("NONE");
    bool usingQUELS = false, usingPEO = false;
    bool usingTaxEngine = false; // an outside engine works out payroll taxes; nothing in this edition turns it on
    bool allowRequiredFieldsToBeHidden = false;
    bool showLibraryOrdersOnly = false;
    bool trackHistoryDuration = false;
    bool separateEINS = false;
    bool billingProfileShowAllBranches = true;
    bool pictureOn = true, biographyFirst = true;
    bool customEvaluations = true;
    bool restrictLinks = false;
    bool hideDOTs = false;
    bool includeSoftBooked = false;
    bool seesAllBranches = true;
    bool keepListOpen = false;
    bool showLastContact = false; // of an employee, instead of the times he was not wanted back
    bool historyOnStatusChange = false;
    bool defaultToTemporary = false;
    bool maximizeEmployees = false; // their master opens as large as the screen
    bool backOfficeCompatibility = false;
    int hotListDaysInRed = 15;
    bool warnBeforeAllRows = false;
    QString timeHelperList, mapAddress;

    void Read(); // after the login
};

extern SessionSettings Settings;

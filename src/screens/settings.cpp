#include "screens/settings.h"

#include "core/messages.h"
#include "core/text.h"
#include "database/database.h"

SessionSettings Settings;

void SessionSettings::Read() {
    struct YesNo {
        bool SessionSettings::*setting;
        const char* key;
    };
    static const YesNo yesNo[] = {
        {&SessionSettings::usingPEO, "Calvane\\Funding\\PEO\\Activate"},
        {&SessionSettings::allowRequiredFieldsToBeHidden, "Calvane\\CustomLabels\\AllowRequiredFieldsToBeHidden"},
        {&SessionSettings::showLibraryOrdersOnly, "Calvane\\JobLibrary\\ShowLibraryOrdersOnly"},
        {&SessionSettings::trackHistoryDuration, "Workflow\\History\\TrackDuration"},
        {&SessionSettings::separateEINS, "Calvane\\Lintor\\SeparateEINS"},
        {&SessionSettings::billingProfileShowAllBranches,
         "Security\\Lintor\\BillingProfile\\DisplayAllBranchesForTaxGroup"},
        {&SessionSettings::pictureOn, "Employee\\PictureOn"},
        {&SessionSettings::biographyFirst, "Employee\\BIOFirst"},
        {&SessionSettings::customEvaluations, "Calvane\\RavlsCustom"},
        {&SessionSettings::restrictLinks, "Security\\RestrictURLLinks"},
        {&SessionSettings::hideDOTs, "Calvane\\HideDOT"},
        {&SessionSettings::includeSoftBooked, "Calvane\\OM\\Lookup\\IncludeSoftBookIntoCounts"},
        {&SessionSettings::keepListOpen, "Calvane\\KeepListOpenBox"},
        {&SessionSettings::showLastContact, "Employee\\ShowLastContact"},
        {&SessionSettings::historyOnStatusChange, "Calvane\\Employee\\HistoryOnStatusChange"},
        {&SessionSettings::defaultToTemporary, "Employee\\DefaultToTemp"},
        {&SessionSettings::maximizeEmployees, "Employee\\MaximizeMasterScreen"},
        {&SessionSettings::backOfficeCompatibility, "Calvane\\BackOfficeCompatibility"},
        {&SessionSettings::warnBeforeAllRows, "Calvane\\LookUpsDisplayAllWarning"},
    };
    for (const YesNo& entry : yesNo) this->*entry.setting = db1.ConfigBool(QLatin1String(entry.key));

    if (const QString name = db1.ExecuteCommand(QStringLiteral("SELECT BuildMarketing FROM CFG_Configuration"));
        !name.isEmpty())
        productName = name;
    rateBasisOT = qMax(0.0, QORStrToFloat(db1.ConfigString(QStringLiteral("Calvane\\RateBasisOT"))));
    rateBasisDT = qMax(0.0, QORStrToFloat(db1.ConfigString(QStringLiteral("Calvane\\RateBasisDT"))));
    if ((rateBasisOT == 0) != (rateBasisDT == 0))
        showError(QStringLiteral("Your system administrator has misconfigured the rate basis \r"
                                 "settings for overtime and doubletime.\r\r"
                                 "See System Configuration key: Calvane\\RateBasisOT\r"
                                 "and System Configuration key: Calvane\\RateBasisDT\r\r"
                                 "Failure to correct these settings may cause problems \r"
                                 "calculating bill and pay rates for orders, assignments, \r"
                                 "and assignment offers."));
    markup = db1.ConfigString(QStringLiteral("Calvane\\RateBasis")).compare(u"markup", Qt::CaseInsensitive) == 0;
    payrollType = db1.ConfigString(QStringLiteral("Accounting\\PayrollType")).trimmed().toUpper();
    usingQUELS = payrollType == QLatin1String("DYN-QUEL");
    const int days = QORStrToInt(db1.ConfigString(QStringLiteral("Calvane\\Employee\\HotListDaysInRed")));
    hotListDaysInRed = days > 0 ? days : 15;
    timeHelperList = db1.ConfigString(QStringLiteral("Calvane\\Visual\\TimeHelperList"));
    mapAddress = db1.ConfigString(QStringLiteral("Internet\\MapURL"));
    seesAllBranches = db1.ExecuteCommand(QStringLiteral(
                          "SELECT COUNT(*) FROM CFG_BranchProfile WHERE IsVisible = 1 AND Branch_ID "
                          "NOT IN (SELECT BranchKey FROM SecurityFilterUserBranches)")) == QLatin1String("0");
}

/*
 * Declares the settings the program knows, each as a constant that carries its key, its kind, the
 * moment it is read and its default. A call of Config with such a constant picks the source of the
 * text by `seen`, and the type of `otherwise` picks the conversion, so the caller gets a bool, a
 * number, an amount, a text or a list without naming the type. Sealed secrets take a path of their
 * own through OpenedSetting. Reading by a plain string instead, with SettingNow or ReadSettings,
 * gives the stored text without a default. A new setting needs just one more line in the namespace
 * Key, as long as its kind exists already.
 */
#pragma once

#include "core/money.h"
#include "database/database.h"

// Where the files of this server and database lie on the workstation: grid layouts, labels, reports, pictures.
// Ends in "/" and exists.
QString GetReadWritePathConfigUserDSN(TQORDatabase& database);

// The answer is not kept here: each call asks the database again, so a loop should ask once before
// it starts.
bool HasPrivilege(TQORDatabase& database, const QString& processName); // "AIM-TIMESLIP-STATUS"
bool GetTrainingDatabase(TQORDatabase& database);

// What the office has configured:
//
//     if (db1.Config(Key::StopDuplicateSSNs)) ...
//     const int days = db1.Config(Key::HotListDaysInRed);
//
// Keys AtLogin are read together, by one statement after the login, and hold until the next one. The others are as they
// are now: read together, too, for all that one step of the work asks in the same moment.
enum Seen { AtUse, AtLogin };

// One key: its kind, when a change is seen, and what holds while it is empty.
template <class T>
struct Setting {
    // Only the pointer is kept, so it has to point to something that outlives the setting, as the
    // string literals below do.
    const char* key;
    // The members are filled by position. Whoever gives a default has to write AtUse out, although
    // it is what holds anyway.
    Seen seen = AtUse;
    // Its type does the work: it selects the SettingValue overload and with it what Config
    // returns. Left out, it is false for a bool, 0 for an int and a null pointer for a text, which
    // becomes an empty QString.
    T otherwise = {};
};

// This kind matters for reading only. Whether StoreSetting seals a value is decided by the column
// IsSecret of the key's row, so a new secret needs both: this kind here and the mark in the table.
// Declared as Text, a sealed value would reach the caller still sealed.
struct SealedText {}; // a password: stored sealed, and no file holds it
// An empty tag that stands for "a list of codes" in the overloads. It carries no default, so a key
// of this kind gives an empty list while it is empty.
struct ListedCodes {};

// Only an empty text brings the default. Where that is true, a stored "0" or "N" still means no.
bool SettingValue(const QString& text, bool otherwise);
// The default also decides what is accepted. Above 0, it replaces stored numbers of 0 or less; at
// 0 or below, those are returned as they are stored.
int SettingValue(const QString& text, int otherwise);
Currency SettingValue(const QString& text, Currency otherwise);
// Without this overload a text setting would still compile: its pointer would turn into a bool by
// itself, and the caller would get yes or no in place of the text.
QString SettingValue(const QString& text, const char* otherwise);
QStringList SettingValue(const QString& text, ListedCodes); // in capitals

// A secret as the database keeps it: only the office's clients can open it. One that was stored plain opens to itself.
QString SealedSetting(TQORDatabase& database, const QString& secret);
// Asks the database for the shared key only when the text bears the mark of a sealed one. An empty
// text stays empty.
QString OpenedSetting(TQORDatabase& database, const QString& text);

// A key missing from the result is either empty or secret; the result alone does not tell which.
QHash<QString, QString> ReadSettings(TQORDatabase& database); // all but the secret ones, by their keys in capitals
// The text as it is stored, trimmed and without any default. It is empty while there is no
// connection, so a caller can't tell that from a key that is not set. Capitals in the key make no
// difference.
QString SettingNow(TQORDatabase& database, const QString& key);
// Needed after a change to the table that did not go through StoreSetting. Otherwise the old value
// could be returned for up to three seconds more.
void ForgetRecentSettings(); // one may have been written

// The return type is deduced from the body, so the compiler has to see this definition before the
// first use: whoever calls Config includes this header. The result is a bool, int or Currency for
// those kinds, a QString for texts and secrets, and a QStringList for codes.
template <class T>
auto TQORDatabase::Config(const Setting<T>& setting) {
    const QLatin1String key(setting.key);
    const QString text = setting.seen == AtLogin ? ConfigAtLogin(key) : ConfigString(key);
    // The choice has to be made at compile time. No SettingValue takes a SealedText, so an
    // ordinary `if` would not compile for secrets. They have no default either: an empty secret
    // comes back empty.
    if constexpr (std::is_same_v<T, SealedText>)
        return OpenedSetting(*this, text);
    else
        return SettingValue(text, setting.otherwise);
}

// Changes a key, a secret one sealed. This session sees the change at once, others when they look next.
void StoreSetting(const QString& key, const QString& value, TQORDatabase& database = db1);

// All keys but those whose name is put together: colours, rates of cost centres, the healthcare events.
namespace Key {

using YesNo = Setting<bool>;
using Number = Setting<int>;
using Amount = Setting<Currency>;
using Text = Setting<const char*>;
using Codes = Setting<ListedCodes>;
using Secret = Setting<SealedText>;

// The backslashes are part of the key and doubled only for C++. The text has to match the
// ConfigKey in the table, so changing it here cuts the setting off from what offices have stored,
// and the default would quietly hold instead.
constexpr Text BillingType{"Accounting\\BillingType"};
// While nothing is stored, callers see "NONE" and not an empty text, so a test for "no payroll
// type" has to compare with that word.
constexpr Text PayrollType{"Accounting\\PayrollType", AtLogin, "NONE"};

constexpr Text CallLoginMessage{"CallEmAll\\LoginMessage"};

constexpr YesNo AddEmailToHistory{"Calvane\\AddEmailToHistory"};
constexpr YesNo AddHotlistToHistory{"Calvane\\AddHotlistToHistory"};
constexpr YesNo BackOfficeCompatibility{"Calvane\\BackOfficeCompatibility"};
constexpr Text BrandCaption{"Calvane\\BrandCaption", AtLogin};
constexpr Text BuildMax{"Calvane\\BuildMax"};
constexpr Text BuildMin{"Calvane\\BuildMin"};
constexpr Text CommandLine{"Calvane\\CommandLine", AtLogin};
constexpr YesNo DefaultEventOK{"Calvane\\DefaultEventOK"};
constexpr YesNo HideDOT{"Calvane\\HideDOT", AtLogin};
constexpr YesNo KeepListOpenBox{"Calvane\\KeepListOpenBox"};
constexpr Text LoginWarning{"Calvane\\LoginWarning", AtLogin};
constexpr YesNo LookUpsDisplayAllWarning{"Calvane\\LookUpsDisplayAllWarning"};
constexpr YesNo ManualLinkAllow{"Calvane\\ManualLinkAllow"};
constexpr Text RateBasis{"Calvane\\RateBasis", AtLogin, "MARGIN"};
// These two have no default of their own, so an empty key gives a value-initialised Currency. They
// are read at the login together with RateBasis, which keeps the three from the same moment.
constexpr Amount RateBasisDT{"Calvane\\RateBasisDT", AtLogin};
constexpr Amount RateBasisOT{"Calvane\\RateBasisOT", AtLogin};
constexpr YesNo RavlsCustom{"Calvane\\RavlsCustom", AtLogin};
constexpr Text RavlSubject{"Calvane\\RavlSubject"};
constexpr Text StatisticsUpdated{"Calvane\\StatisticsUpdated"};
constexpr YesNo UpdaterEnabled{"Calvane\\UpdaterEnabled", AtLogin};
constexpr YesNo UpdaterEnabledCitrix{"Calvane\\UpdaterEnabledCitrix", AtLogin};
// The default is below 0 so that a stored 0 survives: an empty key gives -1, "0" gives 0 and "5"
// gives 5. With a default above 0, a stored 0 could not be told from an empty key.
constexpr Number UpdaterWait{"Calvane\\UpdaterWait", AtUse, -1};
constexpr YesNo AutoExportPerCompanyCode{"Calvane\\ADP\\AutoExportPerCompanyCode"};
constexpr Text ADPCompanyCode{"Calvane\\ADP\\CompanyCode"};
constexpr Text ADPFormat{"Calvane\\ADP\\Format"};
constexpr YesNo HideADPTab{"Calvane\\ADP\\HideADPTab"};
constexpr YesNo StopDuplicateSSNs{"Calvane\\Backoffice\\StopDuplicateSSNs"};
constexpr YesNo StopNoCreditCheck{"Calvane\\Backoffice\\StopNoCreditCheck"};
constexpr YesNo StopNoPayrollAssignments{"Calvane\\Backoffice\\StopNoPayrollAssignments"};
constexpr YesNo StopNoStateTaxAssignments{"Calvane\\Backoffice\\StopNoStateTaxAssignments"};
constexpr YesNo StopNoStateTaxHardBookAssignments{"Calvane\\Backoffice\\StopNoStateTaxHardBookAssignments"};
constexpr YesNo StopWrongCareerBillCode{"Calvane\\Backoffice\\StopWrongCareerBillCode"};
constexpr Text BackofficeUpdated{"Calvane\\Backoffice\\Updated", AtUse, "Unknown"};
constexpr YesNo ShowCommissions{"Calvane\\CareerOrder\\ShowCommissions"};
constexpr YesNo ShowVendor{"Calvane\\CareerOrder\\ShowVendor"};
constexpr YesNo AllowRequiredFieldsToBeHidden{"Calvane\\CustomLabels\\AllowRequiredFieldsToBeHidden", AtLogin};
constexpr YesNo DefaultRatesToZero{"Calvane\\DuplicateOrder\\DefaultRatesToZero"};
constexpr YesNo DuplicateBillingProfile{"Calvane\\DuplicateOrder\\DuplicateBillingProfile"};
constexpr YesNo HistoryOnStatusChange{"Calvane\\Employee\\HistoryOnStatusChange"};
// "30" gives 30, but "0" and "-3" give 15 like an empty key, so 0 can't be used to switch this
// off.
constexpr Number HotListDaysInRed{"Calvane\\Employee\\HotListDaysInRed", AtUse, 15};
constexpr YesNo HotListFilterInactive{"Calvane\\Employee\\HotListFilterInactive"};
// The codes come in capitals and may be separated by commas, hyphens, slashes, bars or semicolons:
// "med-den" is two codes, "MED" and "DEN".
constexpr Codes MECDeductionCodes{"Calvane\\EssentialStaffCare\\MEC_DeductionCodes"};
constexpr Text RebuildFullTextIndexes{"Calvane\\FullTextSearch\\RebuildIndexes"};
constexpr YesNo UsesPEO{"Calvane\\Funding\\PEO\\Activate", AtLogin};
constexpr Text AdministratorManual{"Calvane\\Help\\Web\\Administrator Manual"};
constexpr Text UserManual{"Calvane\\Help\\Web\\User Manual"};
constexpr YesNo HistoryAddsCalendar{"Calvane\\History\\AddCalendar"};
constexpr Text TypeForOrderZentraMATCH{"Calvane\\History\\TypeForOrderZentraMATCH", AtUse, "EM"};
constexpr YesNo ShowLibraryOrdersOnly{"Calvane\\JobLibrary\\ShowLibraryOrdersOnly", AtLogin};
constexpr Text AccountName{"Calvane\\JobPosting\\DataFrenzy\\AccountName"};
// None of the secret keys in this list is marked AtLogin, so none belongs to what is read at the
// login and held until the next one. A new secret should follow that.
constexpr Secret AccountPassword{"Calvane\\JobPosting\\DataFrenzy\\AccountPassword"};
constexpr YesNo JobPosting{"Calvane\\JobPosting\\DataFrenzy\\Activate"};
// Without a default, an empty key and a stored 0 both arrive as 0, and a negative number is passed
// on. The caller has to decide what they mean. The same goes for the other numbers here that give
// no default.
constexpr Number JobPostingDays{"Calvane\\JobPosting\\DataFrenzy\\AutoExpirationDate\\DefaultDays"};
constexpr Number CompanyCode{"Calvane\\JobPosting\\DataFrenzy\\CompanyCode"};
constexpr Secret DefaultContactPassword{"Calvane\\JobPosting\\DataFrenzy\\DefaultContactPassword"};
constexpr Text JobEntryURL{"Calvane\\JobPosting\\DataFrenzy\\JobEntryURL"};
constexpr Text JobURL{"Calvane\\JobPosting\\DataFrenzy\\JobURL"};
// The default ends in a slash, which counts: XML compares namespaces character by character.
constexpr Text JobPostingNamespace{"Calvane\\JobPosting\\DataFrenzy\\Namespace", AtUse, "http://tempuri.org/"};
constexpr Text ServiceURL{"Calvane\\JobPosting\\DataFrenzy\\ServiceURL"};
constexpr Text SiteURL{"Calvane\\JobPosting\\DataFrenzy\\SiteURL"};
constexpr YesNo AssignmentCommissions{"Calvane\\Lintor\\AssignmentCommissions"};
constexpr YesNo AutoPostPR{"Calvane\\Lintor\\AutoPostGL\\PR"};
constexpr YesNo CheckStubEnabled{"Calvane\\Lintor\\CheckStubEnabled"};
constexpr YesNo RequireAddress{"Calvane\\Lintor\\Dorvex\\RequireAddress"};
constexpr YesNo RequireAssignmentKey{"Calvane\\Lintor\\Dorvex\\RequireAssignmentKey"};
constexpr YesNo BAIFileImportActive{"Calvane\\Lintor\\ElectronicBanking\\BAIFileImportActive"};
constexpr YesNo GLRestrictVoidDate{"Calvane\\Lintor\\GLRestrictVoidDate"};
constexpr Text InvoiceName{"Calvane\\Lintor\\InvoiceName"};
constexpr Text InvoicePhoneFax{"Calvane\\Lintor\\InvoicePhoneFax"};
constexpr YesNo InvoiceTrimZeros{"Calvane\\Lintor\\InvoiceTrimZeros"};
constexpr Text ReissueCheckDeductionCode{"Calvane\\Lintor\\ReissueCheckDeductionCode"};
constexpr YesNo SeparateEINS{"Calvane\\Lintor\\SeparateEINS", AtLogin};
constexpr YesNo ShowCommissionPlan{"Calvane\\OA\\Lookup\\ShowCommissionPlan"};
constexpr YesNo AlternateOrderView{"Calvane\\OM\\Lookup\\AlternateView\\Activated"};
constexpr YesNo IncludeSoftBookIntoCounts{"Calvane\\OM\\Lookup\\IncludeSoftBookIntoCounts", AtLogin};
constexpr YesNo StartDateFromOrder{"Calvane\\OM\\StartDateFromOrder"};
constexpr Text CalendarSalesClassification{"Calvane\\OutlookIntegration\\SalesClassification"};
constexpr YesNo ShowExtraNumbers{"Calvane\\Planner\\TaskGrid\\ShowExtraNumbers"};
constexpr Text QuickHistoryEvent{"Calvane\\QuickHistory\\DefaultEvent"};
constexpr Text QuickHistoryFilter{"Calvane\\QuickHistory\\FilterList"};
constexpr Number ResumeAgendaDelay{"Calvane\\Resume\\AgendaDelayOnSend"};
constexpr YesNo OptimisticSkillMapping{"Calvane\\Resume\\Daxtra\\OptimisticSkillMapping"};
// In bytes: the default is 50 times 1024. A stored "0" does not lift the limit but brings back
// these 51200.
constexpr Number ResumeMaximumSize{"Calvane\\Resume\\MaximumSize", AtUse, 51200};
constexpr Text WorkstationFilesUpdated{"Calvane\\ServerManager\\LastUpdate", AtLogin};
constexpr Text SMSReplyTo{"Calvane\\SMS\\CompanyReplyTo"};
constexpr Number SMSMaximumLength{"Calvane\\SMS\\MaximumMessageLength"};
constexpr YesNo DefaultEmailAddress{"Calvane\\System\\DefaultEmailAddress"};
constexpr Text LogCapacityMessage{"Calvane\\System\\LogCapacityMessage", AtUse, "Use Calvane Administration to clear the log."};
constexpr Text SupportEmailAddress{"Calvane\\System\\SupportEmailAddress"};
constexpr Secret VextraAPIPassword{"Calvane\\System\\Vextra\\APIPassword"};
// The address and the user names of this service are taken at the login, the passwords and the key
// at each use. After another workstation has changed them together, a running session sees the new
// secrets before it sees the new names.
constexpr Text VextraAPIURL{"Calvane\\System\\Vextra\\APIURL", AtLogin};
constexpr Text VextraAPIUsername{"Calvane\\System\\Vextra\\APIUsername", AtLogin};
constexpr Text TempBuddyURL{"Calvane\\System\\Vextra\\TempBuddy\\TempBuddyURL", AtLogin};
constexpr Secret VextraAPIKey{"Calvane\\System\\Vextra\\VextraAPIKey"};
constexpr Secret VextraPassword{"Calvane\\System\\Vextra\\VextraPassword"};
constexpr Text VextraURL{"Calvane\\System\\Vextra\\VextraURL", AtLogin};
constexpr Text VextraUsername{"Calvane\\System\\Vextra\\VextraUsername", AtLogin};
constexpr Secret TwitterAccessSecret{"Calvane\\Twitter\\AccessSecret"};
constexpr Secret TwitterAccessToken{"Calvane\\Twitter\\AccessToken"};
constexpr Secret TwitterAuthPin{"Calvane\\Twitter\\AuthPin"};
constexpr YesNo UseTwitter{"Calvane\\Twitter\\UseTwitter", AtLogin};
constexpr Text TimeHelperList{"Calvane\\Visual\\TimeHelperList", AtLogin};
constexpr YesNo OfferAddsCalendar{"Calvane\\ZentraMATCH\\AddCalendar"};
constexpr YesNo AllowHistoryInactiveEmployee{"Calvane\\ZentraMATCH\\AllowHistoryInactiveEmployee"};
constexpr YesNo IgnoreIndividualEmailTemplate{"Calvane\\ZentraMATCH\\IgnoreIndividualEmailTemplate"};
constexpr YesNo SendResumesIndividually{"Calvane\\ZentraMATCH\\SendResumesIndividually"};
constexpr YesNo StopDNSBToCustomer{"Calvane\\ZentraMATCH\\StopDNSBToCustomer"};
constexpr YesNo StopExpiredCredential{"Calvane\\ZentraMATCH\\StopExpiredCredential"};
constexpr YesNo StopMissingAssignmentRequirement{"Calvane\\ZentraMATCH\\StopMissingAssignmentRequirement"};

constexpr Text CandidateGetMoreInformation{"CareerPlacement\\CandidateGetMoreInformation"};
constexpr Text DefaultCareerPlacement{"CareerPlacement\\DefaultCareerPlacement"};
constexpr Text DefaultStateUC{"CareerPlacement\\DefaultStateUC"};
constexpr Text CareerInvoiceTemplate{"CareerPlacement\\InvoiceTemplate"};
constexpr Text PresentCandidateEvent{"CareerPlacement\\PresentCandidateEvent"};
// The only yes-or-no setting in this list that is on while its key is empty. Clearing the key
// therefore switches it on; to switch it off, a "0" or "N" has to be stored.
constexpr YesNo ShowServiceAreaFields{"CareerPlacement\\ShowServiceAreaFields", AtUse, true};

constexpr YesNo ForceContactInformationOnInsert{"Customer\\ForceContactInformationOnInsert"};

constexpr Text FinanceCharge{"Defaults\\System\\FinanceCharge"};
constexpr Number PlaceOfNewAddresses{"Defaults\\System\\GeoLocationKey"};

constexpr YesNo BIOFirst{"Employee\\BIOFirst", AtLogin};
constexpr Text BirthDateDefault{"Employee\\BirthDateDefault"};
constexpr YesNo ShowDeductionVendor{"Employee\\PayrollInquiry\\GRID\\Deduction\\ShowVendorName"};
constexpr Text ClassificationVsActiveMsg{"Employee\\ClassificationVsActiveMsg"};
constexpr Text ClassificationVsInactiveMsg{"Employee\\ClassificationVsInactiveMsg"};
constexpr YesNo DefaultToTemp{"Employee\\DefaultToTemp"};
// Compare with capitals, here and with the two restrictive lists below: the entries have been
// converted, while what they are compared with may not have been.
constexpr Codes InactiveClassifications{"Employee\\InactiveClassifications"};
constexpr YesNo IsManageCalendar{"Employee\\IsManageCalendar"};
constexpr YesNo IsManageSchedule{"Employee\\IsManageSchedule"};
constexpr YesNo MaximizeMasterScreen{"Employee\\MaximizeMasterScreen"};
constexpr YesNo PictureOn{"Employee\\PictureOn", AtLogin};
constexpr Codes RestrictiveClassifications{"Employee\\RestrictiveClassifications"};
constexpr Codes RestrictiveClassificationUsers{"Employee\\RestrictiveClassificationUsers"};
constexpr YesNo ShowLastContact{"Employee\\ShowLastContact"};
constexpr YesNo Under18BirthdayWarning{"Employee\\Under18BirthdayWarning"};
// StoreSetting recognises this very constant and passes its value on unsealed, as a parameter.
// Reading needs no exception, because OpenedSetting returns a text without the mark unchanged.
constexpr Secret BackgroundCheckAuthKey{"Employee\\BackgroundCheck\\AuthKey"};
constexpr Text BackgroundCheckClientID{"Employee\\BackgroundCheck\\ClientID"};
constexpr Text BackgroundCheckURL{"Employee\\BackgroundCheck\\MorvantTestOnly\\TalentWiseIntegrationURL"};
constexpr Text BackgroundCheckLoginType{"Employee\\BackgroundCheck\\SiteLoginType"};
constexpr Text BackgroundCheckSubClientID{"Employee\\BackgroundCheck\\SubClientID"};

constexpr YesNo IntakeSavesSSN{"Ferrow\\SaveSSN"};

constexpr Text HealthcareClassificationEvent{"Healthcare\\Events\\EmployeeACAClassificationUpdate"};

constexpr Text CompanySearchURL{"Internet\\CompanySearchURL"};
constexpr Text MapURL{"Internet\\MapURL", AtLogin};
constexpr Text AuthorizedName{"Internet\\Web\\AuthorizedName"};
constexpr YesNo PublishCareerOpen{"Internet\\Web\\OrderPublisher\\PublishCareerOpen"};
constexpr YesNo PublishTemporaryActive{"Internet\\Web\\OrderPublisher\\PublishTemporaryActive"};
constexpr YesNo PublishTemporaryInquiry{"Internet\\Web\\OrderPublisher\\PublishTemporaryInquiry"};
constexpr YesNo PublishTemporaryUnfilled{"Internet\\Web\\OrderPublisher\\PublishTemporaryUnfilled"};

constexpr YesNo SendContactWelcomeEmail{"Linqo\\SendContactWelcomeEmail"};
constexpr YesNo SendEmployeeWelcomeEmail{"Linqo\\SendEmployeeWelcomeEmail"};
constexpr Text LinqoSite{"Linqo\\site_id"};
constexpr Secret LinqoUtilityPassword{"Linqo\\UtilityPassword"};
constexpr Text LinqoUtilityURL{"Linqo\\UtilityURL"};

constexpr Text OnboardingProvider{"Onboarding\\Default Provider"};

constexpr Text PrognosServer{"Prognos\\Server"};

constexpr Text ProntaLoginMessage{"ProntaStaff\\LoginMessage"};

constexpr YesNo AskTotalHoursUpdate{"PSA\\AskTotalHoursUpdate"};

constexpr YesNo AdvancedUserFilter{"Security\\AdvancedUserFilter"};
constexpr Text BranchFilter{"Security\\BranchFilter", AtLogin};
constexpr Text LoginMode{"Security\\LoginMode", AtLogin};
constexpr Secret NewLoginPassword{"Security\\NewLoginPassword"};
constexpr YesNo RestrictURLLinks{"Security\\RestrictURLLinks", AtLogin};

// The default must not be empty: the connection takes the first character of the result without
// checking that there is one. Of a longer text, only that first character is used.
constexpr Text LoggingCharacter{"SQLServer\\LoggingCharacter", AtLogin, "<"};
// In milliseconds. The connection raises a smaller number to 100, so "50" works like "100". A slow
// command is marked with one logging character for each full threshold, up to 100 of them: 350 ms
// at a threshold of 100 gives three.
constexpr Number LoggingThreshold{"SQLServer\\LoggingThreshold", AtLogin, 100};

constexpr YesNo CopyPayUnitsContinuously{"TimecardManager\\CopyPayUnitsContinuously"};
// A stored "0" counts as not set and gives 1. Numbers above 0 are returned as they are, without an
// upper limit.
constexpr Number DayWeekending{"TimecardManager\\DayWeekending", AtUse, 1};
// The first part is spelled with a capital C here and without one in the keys above. SettingNow
// compares in capitals, so both spellings lead to the same group.
constexpr YesNo EnableCheckHandling{"TimeCardManager\\InputSettings\\EnableCheckHandling"};
constexpr YesNo IsDaysWorked{"TimeCardManager\\InputSettings\\IsDaysWorked"};
constexpr YesNo IsItemBillRate{"TimeCardManager\\InputSettings\\IsItemBillRate"};
constexpr YesNo IsItemPayRate{"TimeCardManager\\InputSettings\\IsItemPayRate"};
constexpr YesNo IsStartDate{"TimeCardManager\\InputSettings\\IsStartDate"};
constexpr YesNo IsTimecardNumber{"TimeCardManager\\InputSettings\\IsTimecardNumber"};
constexpr YesNo IsWeeksWorked{"TimeCardManager\\InputSettings\\IsWeeksWorked"};
constexpr YesNo UseZeroItemBillRate{"TimeCardManager\\InputSettings\\UseZeroItemBillRate"};
constexpr YesNo UseZeroItemPayRate{"TimeCardManager\\InputSettings\\UseZeroItemPayRate"};
constexpr Text CareerCode{"TimeCardManager\\PayCode\\Career"};
constexpr Text DoubletimeCode{"TimeCardManager\\PayCode\\DoubletimeCode"};
constexpr Text ExpenseCode{"TimeCardManager\\PayCode\\Expense"};
constexpr Text HolidayCode{"TimeCardManager\\PayCode\\HolidayCode"};
constexpr Text OvertimeCode{"TimeCardManager\\PayCode\\OvertimeCode"};
constexpr Text RegularCode{"TimeCardManager\\PayCode\\RegularCode"};
constexpr Text SickCode{"TimeCardManager\\PayCode\\SickCode"};
constexpr Text TrainingCode{"TimeCardManager\\PayCode\\TrainingCode"};
constexpr Text UnitDOUBLE{"TimeCardManager\\PayCode\\UnitDOUBLE"};
constexpr Text UnitHOUR{"TimeCardManager\\PayCode\\UnitHOUR"};
constexpr Text UnitOVER{"TimeCardManager\\PayCode\\UnitOVER"};
constexpr Text VacationCode{"TimeCardManager\\PayCode\\VacationCode"};
constexpr YesNo SuppressWarningReportIfNoError{"TimecardManager\\Proof\\SuppressWarningReportIfNoError"};
// This and the next one fall back to a report's file name, so the caller has a name to look for
// even where the office has configured nothing. Both are read at the login, so a template named
// later by someone else counts from the next login on.
constexpr Text ProofReport{"TimecardManager\\Proof\\TemplateForDetails", AtLogin, "PROOF.RPT"};
constexpr Text ProofErrorReport{"TimecardManager\\Proof\\TemplateForErrors", AtLogin, "AID002.RPT"};

constexpr YesNo RemoveHotOnAssign{"Workflow\\Automated Updates\\EMRemoveHotOnAssign"};
constexpr YesNo CareerOrderDuplicatesHistory{"Workflow\\CareerOrder\\DuplicateHistory"};
constexpr YesNo TrackHistoryDuration{"Workflow\\History\\TrackDuration", AtLogin};
constexpr YesNo TempOrderDuplicatesHistory{"Workflow\\TempOrder\\DuplicateHistory"};

} // namespace Key

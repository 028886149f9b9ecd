-- Configuration keys. Type Y yes or no, S text, I whole number, M amount.

INSERT INTO QORSysConfig (ConfigKey, DataType, ValueString, Description) VALUES
    ('Calvane\BuildMin', 'S', '27-S8', 'Oldest build of the client that may log in'),
    ('Calvane\BuildMax', 'S', '27-S8', 'Newest build of the client that may log in'),
    ('Calvane\CommandLine', 'S', NULL, 'Options that every client takes from the database'),
    ('Calvane\BrandCaption', 'S', 'Calvane Staffing', 'Name beside the title of the main window'),
    ('Calvane\LoginWarning', 'S', NULL, 'Text shown after each login'),
    ('Calvane\RateBasis', 'S', 'MARKUP', 'Rates are calculated from MARKUP or from MARGIN'),
    ('Calvane\RateBasisOT', 'M', '1.5', 'Overtime pay as a multiple of regular pay'),
    ('Calvane\RateBasisDT', 'M', '2', 'Doubletime pay as a multiple of regular pay'),
    ('Calvane\AddEmailToHistory', 'Y', 'Yes', 'Sent e-mail is written into the history'),
    ('Calvane\AddHotlistToHistory', 'Y', 'Yes', 'Changes of the hot list are written into the history'),
    ('Calvane\BackOfficeCompatibility', 'Y', 'No', 'Hide what the old back office does not know'),
    ('Calvane\DefaultEventOK', 'Y', 'Yes', 'New history entries start with the default event'),
    ('Calvane\HideDOT', 'Y', 'No', 'Hide occupational codes'),
    ('Calvane\KeepListOpenBox', 'Y', 'No', 'Lookup lists stay open after a choice'),
    ('Calvane\LookUpsDisplayAllWarning', 'Y', 'Yes', 'Ask before a lookup lists everything'),
    ('Calvane\ManualLinkAllow', 'Y', 'Yes', 'History entries may be linked by hand'),
    ('Calvane\Printfrm', 'Y', 'No', 'Evaluation forms are printed by an outside program'),
    ('Calvane\RavlsCustom', 'Y', 'Yes', 'Evaluations have ratings of the agency''s own'),
    ('Calvane\RavlSubject', 'S', 'How did we do?', 'Subject of e-mailed evaluation forms'),
    ('Calvane\StatisticsUpdated', 'S', NULL, 'When the statistics were last brought up to date'),
    ('Calvane\ADP\AutoExportPerCompanyCode', 'Y', 'No', 'One export file for each company code'),
    ('Calvane\ADP\CompanyCode', 'S', 'CAL', 'Company code at the payroll service'),
    ('Calvane\ADP\Format', 'S', NULL, 'Format of the payroll export'),
    ('Calvane\ADP\HideADPTab', 'Y', 'Yes', 'Hide the payroll-service page of employees'),
    ('Calvane\Backoffice\StopDuplicateSSNs', 'Y', 'Yes', 'Refuse a social security number that another employee has'),
    ('Calvane\Backoffice\StopNoCreditCheck', 'Y', 'No', 'No assignments at customers whose credit was not checked'),
    ('Calvane\Backoffice\StopNoPayrollAssignments', 'Y', 'No', 'No assignments without a payroll master'),
    ('Calvane\Backoffice\StopNoStateTaxAssignments', 'Y', 'No', 'No assignments without a state tax record'),
    ('Calvane\Backoffice\StopNoStateTaxHardBookAssignments', 'Y', 'No', 'No firm assignments without a state tax record'),
    ('Calvane\Backoffice\StopWrongCareerBillCode', 'Y', 'Yes', 'Career orders take only billing codes made for them'),
    ('Calvane\CareerOrder\ShowCommissions', 'Y', 'Yes', 'Show commissions on career orders'),
    ('Calvane\CareerOrder\ShowVendor', 'Y', 'Yes', 'Show the vendor on career orders'),
    ('Calvane\CustomLabels\AllowRequiredFieldsToBeHidden', 'Y', 'No', 'Label groups may hide required fields'),
    ('Calvane\DuplicateOrder\DefaultRatesToZero', 'Y', 'No', 'A duplicated order starts without rates'),
    ('Calvane\DuplicateOrder\DuplicateBillingProfile', 'Y', 'Yes', 'A duplicated order keeps its billing profile'),
    ('Calvane\Employee\HistoryOnStatusChange', 'Y', 'Yes', 'Write a history entry when an employee''s status changes'),
    ('Calvane\Employee\HotListDaysInRed', 'I', '15', 'Days after which a hot-list entry turns red'),
    ('Calvane\Employee\HotListFilterInactive', 'Y', 'Yes', 'Leave inactive employees out of the hot list'),
    ('Calvane\FullTextSearch\RebuildIndexes', 'S', '0', '0 never, 1 after saving, 2 before searching'),
    ('Calvane\Funding\PEO\Activate', 'Y', 'No', 'Customers are bound to a branch'),
    ('Calvane\Help\Web\User Manual', 'S', NULL, 'Address of the user manual'),
    ('Calvane\Help\Web\Administrator Manual', 'S', NULL, 'Address of the administrator manual'),
    ('Calvane\Help\Web\Accounting Manual', 'S', NULL, 'Address of the accounting manual'),
    ('Calvane\History\AddCalendar', 'Y', 'No', 'After a new history entry a calendar item is offered'),
    ('Calvane\History\TypeForOrderZentraMATCH', 'S', 'OM', 'Record kind of entries made from a match'),
    ('Calvane\JobLibrary\ShowLibraryOrdersOnly', 'Y', 'No', 'The job library lists only orders marked for it'),
    ('Calvane\JobPosting\DataFrenzy\Activate', 'Y', 'No', 'Use the job-posting service'),
    ('Calvane\JobPosting\DataFrenzy\AutoExpirationDate\DefaultDays', 'I', '30', 'Days until a posted job expires'),
    ('Calvane\JobPosting\DataFrenzy\CompanyCode', 'S', NULL, 'Company code at the job-posting service'),
    ('Calvane\JobPosting\DataFrenzy\JobURL', 'S', NULL, 'Address of posted jobs'),
    ('Calvane\Lintor\AssignmentCommissions', 'Y', 'Yes', 'Show commissions on assignments'),
    ('Calvane\Lintor\AutoPostGL\AP', 'Y', 'No', 'Post payables to the ledger'),
    ('Calvane\Lintor\AutoPostGL\AR', 'Y', 'No', 'Post receivables to the ledger'),
    ('Calvane\Lintor\AutoPostGL\CM', 'Y', 'No', 'Post credit memos to the ledger'),
    ('Calvane\Lintor\AutoPostGL\PR', 'Y', 'No', 'Post payroll to the ledger'),
    ('Calvane\Lintor\CheckStubEnabled', 'Y', 'Yes', 'Check stubs may be printed'),
    ('Calvane\Lintor\Dorvex\RequireAddress', 'Y', 'No', 'Divisions need a street address'),
    ('Calvane\Lintor\Dorvex\RequireAssignmentKey', 'Y', 'No', 'Manual earnings need an assignment'),
    ('Calvane\Lintor\ElectronicBanking\BAIFileImportActive', 'Y', 'No', 'Bank files are imported'),
    ('Calvane\Lintor\GLBatchApproved', 'Y', 'No', 'Ledger batches start approved'),
    ('Calvane\Lintor\GLRestrictVoidDate', 'S', NULL, 'Earliest void date'),
    ('Calvane\Lintor\InvoiceName', 'S', 'Calvane Staffing', 'Name printed on invoices'),
    ('Calvane\Lintor\InvoicePhoneFax', 'S', '(312) 555-0100', 'Phone printed on invoices'),
    ('Calvane\Lintor\InvoiceTrimZeros', 'Y', 'Yes', 'Print invoice numbers without leading zeros'),
    ('Calvane\Lintor\ReissueCheckDeductionCode', 'S', 'REISSUE', 'Deduction under which a reissue fee is taken'),
    ('Calvane\Lintor\SeparateEINS', 'Y', 'No', 'Each branch has its own tax number'),
    ('Calvane\Lintor\Symmetry\UseSymmetryEngine', 'Y', 'No', 'Taxes are found by an outside engine'),
    ('Calvane\OA\Lookup\ShowCommissionPlan', 'Y', 'No', 'Show the commission plan in assignment lists'),
    ('Calvane\OM\Lookup\AlternateView\Activated', 'Y', 'No', 'Use the second layout of the order lookup'),
    ('Calvane\OM\Lookup\IncludeSoftBookIntoCounts', 'Y', 'No', 'Count soft-booked assignments as filled'),
    ('Calvane\OM\StartDateFromOrder', 'Y', 'Yes', 'Assignments start with the order'),
    ('Calvane\OutlookIntegration\SalesClassification', 'S', 'SRV', 'Classification of calls that come from the calendar'),
    ('Calvane\Planner\TaskGrid\ShowExtraNumbers', 'Y', 'No', 'Show further phone numbers in the task list'),
    ('Calvane\QuickHistory\DefaultEvent', 'S', 'GC', 'Event of a quick note'),
    ('Calvane\QuickHistory\FilterList', 'S', NULL, 'Events offered for quick notes; empty for all'),
    ('Calvane\Resume\AgendaDelayOnSend', 'I', '3', 'Days until the follow-up of a sent resume'),
    ('Calvane\Resume\Daxtra\OptimisticSkillMapping', 'Y', 'No', 'Take suggested skills without asking'),
    ('Calvane\Resume\MaximumSize', 'I', '51200', 'Largest resume in bytes'),
    ('Calvane\ServerManager\LastUpdate', 'S', NULL, 'When the files of workstations last changed'),
    ('Calvane\SMS\CompanyReplyTo', 'S', 'texts@example.com', 'Answers to text messages go here'),
    ('Calvane\SMS\MaximumMessageLength', 'I', '160', 'Longest text message'),
    ('Calvane\System\DefaultEmailAddress', 'S', 'office@example.com', 'Sender when a user has no address'),
    ('Calvane\System\LogCapacityMessage', 'Y', 'No', 'Warn when the transaction log fills up'),
    ('Calvane\System\SupportEmailAddress', 'S', 'support@example.com', 'Error reports go here'),
    ('Calvane\System\Vextra\APIURL', 'S', NULL, 'Address of the integration hub'),
    ('Calvane\System\Vextra\APIUsername', 'S', NULL, 'User at the integration hub'),
    ('Calvane\System\Vextra\APIPassword', 'S', NULL, 'Password at the integration hub'),
    ('Calvane\System\Vextra\VextraAPIKey', 'S', NULL, 'Key at the integration hub'),
    ('Calvane\System\Vextra\VextraURL', 'S', NULL, 'Address of the hub''s web pages'),
    ('Calvane\System\Vextra\VextraUsername', 'S', NULL, 'User of the hub''s web pages'),
    ('Calvane\System\Vextra\VextraPassword', 'S', NULL, 'Password of the hub''s web pages'),
    ('Calvane\System\Vextra\TempBuddy\TempBuddyURL', 'S', NULL, 'Address of the time-sheet service'),
    ('Calvane\Twitter\UseTwitter', 'Y', 'No', 'Show the micro-blogging panel'),
    ('Calvane\Twitter\AccessToken', 'S', NULL, 'Micro-blogging access of the agency'),
    ('Calvane\Twitter\AccessSecret', 'S', NULL, 'Micro-blogging access of the agency'),
    ('Calvane\Twitter\AuthPin', 'S', NULL, 'Micro-blogging access of the agency'),
    ('Calvane\UpdaterEnabled', 'Y', 'No', 'Clients look for updates'),
    ('Calvane\UpdaterEnabledCitrix', 'Y', 'No', 'Clients on terminal servers look for updates'),
    ('Calvane\UpdaterWait', 'I', '1000', 'Pause between two pieces of a download in milliseconds'),
    ('Calvane\Visual\TimeHelperList', 'S', '7:00 AM;8:00 AM;9:00 AM;12:00 PM;3:00 PM;5:00 PM;11:00 PM', 'Times offered beside a time field'),
    ('Calvane\Visual\General\EvenRowColor', 'S', '0xffffff', 'Colour of even rows, as blue, green, red'),
    ('Calvane\Visual\General\OddRowColor', 'S', '0xeeeeee', 'Colour of odd rows'),
    ('Calvane\Visual\General\HoverLabelColor', 'S', '0xa8774a', 'Colour of labels that can be clicked'),
    ('Calvane\Visual\General\FormColor\Employee', 'S', '0xa8774a', 'Colour of employee screens'),
    ('Calvane\Visual\General\FormColor\Customer', 'S', '0x6b8e3f', 'Colour of customer screens'),
    ('Calvane\Visual\General\FormColor\Division', 'S', '0x7a9a4f', 'Colour of division screens'),
    ('Calvane\Visual\General\FormColor\Contact', 'S', '0x5a8a8a', 'Colour of contact screens'),
    ('Calvane\Visual\General\FormColor\Order', 'S', '0x4a6fb5', 'Colour of order screens'),
    ('Calvane\Visual\General\FormColor\Assignment', 'S', '0x5a7fc5', 'Colour of assignment screens'),
    ('Calvane\Visual\General\FormColor\Vendor', 'S', '0x808080', 'Colour of vendor screens'),
    ('Calvane\ZentraMATCH\AddCalendar', 'Y', 'Yes', 'Offers may become appointments'),
    ('Calvane\ZentraMATCH\AllowHistoryInactiveEmployee', 'Y', 'Yes', 'History entries for inactive candidates'),
    ('Calvane\ZentraMATCH\IgnoreIndividualEmailTemplate', 'Y', 'No', 'One text for all candidates'),
    ('Calvane\ZentraMATCH\SendResumesIndividually', 'Y', 'No', 'One e-mail for each resume'),
    ('Calvane\ZentraMATCH\StopDNSBToCustomer', 'Y', 'Yes', 'Do not offer a customer people it does not want back'),
    ('Calvane\ZentraMATCH\StopExpiredCredential', 'Y', 'Yes', 'No offers to people with expired credentials'),
    ('Calvane\ZentraMATCH\StopMissingAssignmentRequirement', 'Y', 'No', 'No offers to people who miss a requirement')

INSERT INTO QORSysConfig (ConfigKey, DataType, ValueString, Description) VALUES
    ('Accounting\BillingType', 'S', 'INVMAN', 'How invoices are built'),
    ('Accounting\PayrollType', 'S', 'NONE', 'NONE, ADP or DYN-QUEL')

INSERT INTO QORSysConfig (ConfigKey, DataType, ValueString, Description) VALUES
    ('CallEmAll\LoginMessage', 'S', NULL, 'Text of the call-service login')

INSERT INTO QORSysConfig (ConfigKey, DataType, ValueString, Description) VALUES
    ('CareerPlacement\CandidateGetMoreInformation', 'S', 'GI', 'Event for further questions to a candidate'),
    ('CareerPlacement\DefaultCareerPlacement', 'Y', 'Yes', 'New career orders are for placements'),
    ('CareerPlacement\DefaultStateUC', 'S', 'IL', 'Unemployment state of career orders'),
    ('CareerPlacement\InvoiceTemplate', 'S', NULL, 'Template of career invoices'),
    ('CareerPlacement\PresentCandidateEvent', 'S', 'PR', 'Event for presenting a candidate'),
    ('CareerPlacement\ShowServiceAreaFields', 'Y', 'Yes', 'Show service areas on career orders')

INSERT INTO QORSysConfig (ConfigKey, DataType, ValueString, Description) VALUES
    ('Customer\ForceContactInformationOnInsert', 'Y', 'No', 'A new customer needs a contact')

INSERT INTO QORSysConfig (ConfigKey, DataType, ValueString, Description) VALUES
    ('Defaults\System\FinanceCharge', 'M', '1.5', 'Finance charge of new billing profiles'),
    ('Defaults\System\GeoLocationKey', 'I', '0', 'Place of new addresses')

INSERT INTO QORSysConfig (ConfigKey, DataType, ValueString, Description) VALUES
    ('Employee\BIOFirst', 'Y', 'No', 'Open employees on their biography'),
    ('Employee\BirthDateDefault', 'S', NULL, 'Birth date of new payroll masters'),
    ('Employee\ClassificationVsActiveMsg', 'S', 'An inactive employee cannot be classified as %s.', 'Refusal of an active classification'),
    ('Employee\ClassificationVsInactiveMsg', 'S', 'An active employee cannot be classified as %s.', 'Refusal of an inactive classification'),
    ('Employee\DefaultToTemp', 'Y', 'Yes', 'New employees want temporary work'),
    ('Employee\InactiveClassifications', 'S', NULL, 'Classifications that only inactive employees have'),
    ('Employee\IsManageCalendar', 'Y', 'Yes', 'New employees keep a calendar in the portal'),
    ('Employee\IsManageSchedule', 'Y', 'No', 'New employees keep their schedule in the portal'),
    ('Employee\MaximizeMasterScreen', 'Y', 'No', 'Open the employee master in full size'),
    ('Employee\PictureOn', 'Y', 'Yes', 'Show pictures of employees'),
    ('Employee\RestrictiveClassifications', 'S', 'D', 'Classifications that only some users may give'),
    ('Employee\RestrictiveClassificationUsers', 'S', 'DEMO', 'Users who may give them'),
    ('Employee\ShowLastContact', 'Y', 'Yes', 'Show when an employee was last contacted'),
    ('Employee\Under18BirthdayWarning', 'Y', 'Yes', 'Warn about minors'),
    ('Employee\BackgroundCheck\SiteLoginType', 'S', NULL, 'Who logs in at the background-check service'),
    ('Employee\BackgroundCheck\ClientID', 'S', NULL, 'Client at the background-check service'),
    ('Employee\BackgroundCheck\SubClientID', 'S', NULL, 'Branch at the background-check service'),
    ('Employee\BackgroundCheck\AuthKey', 'S', NULL, 'Key at the background-check service'),
    ('Employee\PayrollInquiry\GRID\Deduction\ShowVendorName', 'Y', 'No', 'Show who receives a deduction')

INSERT INTO QORSysConfig (ConfigKey, DataType, ValueString, Description) VALUES
    ('Ferrow\SaveSSN', 'Y', 'Yes', 'Keep social security numbers from online intake')

INSERT INTO QORSysConfig (ConfigKey, DataType, ValueString, Description) VALUES
    ('Healthcare\Events\HCA', 'S', 'HCA', 'Event: coverage accepted'),
    ('Healthcare\Events\HCC', 'S', 'HCC', 'Event: coverage ended'),
    ('Healthcare\Events\HCD', 'S', 'HCD', 'Event: coverage declined'),
    ('Healthcare\Events\HCE', 'S', 'HCE', 'Event: eligible for coverage'),
    ('Healthcare\Events\HCN', 'S', 'HCN', 'Event: coverage not offered'),
    ('Healthcare\Events\HCO', 'S', 'HCO', 'Event: coverage offered'),
    ('Healthcare\Events\EmployeeACAClassificationUpdate', 'S', 'ACA', 'Event: health care class changed')

INSERT INTO QORSysConfig (ConfigKey, DataType, ValueString, Description) VALUES
    ('Internet\CompanySearchURL', 'S', 'https://www.linkedin.com', 'Professional network where companies and people are looked up'),
    ('Internet\MapURL', 'S', NULL, 'Address of the route map; empty for the built-in one'),
    ('Internet\Web\AuthorizedName', 'S', 'Calvane Staffing', 'Name on published orders'),
    ('Internet\Web\OrderPublisher\PublishCareerOpen', 'Y', 'Yes', 'Publish open career orders'),
    ('Internet\Web\OrderPublisher\PublishTemporaryActive', 'Y', 'No', 'Publish active temporary orders'),
    ('Internet\Web\OrderPublisher\PublishTemporaryInquiry', 'Y', 'No', 'Publish inquiries'),
    ('Internet\Web\OrderPublisher\PublishTemporaryUnfilled', 'Y', 'Yes', 'Publish unfilled temporary orders')

INSERT INTO QORSysConfig (ConfigKey, DataType, ValueString, Description) VALUES
    ('Linqo\site_id', 'S', NULL, 'Site of the agency at the portal'),
    ('Linqo\UtilityURL', 'S', NULL, 'Address of the portal''s services'),
    ('Linqo\UtilityPassword', 'S', NULL, 'Password of the portal''s services'),
    ('Linqo\SendContactWelcomeEmail', 'Y', 'No', 'Welcome new contacts by e-mail'),
    ('Linqo\SendEmployeeWelcomeEmail', 'Y', 'No', 'Welcome new employees by e-mail')

INSERT INTO QORSysConfig (ConfigKey, DataType, ValueString, Description) VALUES
    ('Onboarding\Default Provider', 'S', NULL, 'Provider of onboarding: EF or VNO')

INSERT INTO QORSysConfig (ConfigKey, DataType, ValueString, Description) VALUES
    ('ProntaStaff\LoginMessage', 'S', NULL, 'Text of the message-service login')

INSERT INTO QORSysConfig (ConfigKey, DataType, ValueString, Description) VALUES
    ('PSA\AskTotalHoursUpdate', 'Y', 'No', 'Ask before total hours change')

INSERT INTO QORSysConfig (ConfigKey, DataType, ValueString, Description) VALUES
    ('Reporter\System\RevertToOldFocusBehavior', 'Y', 'No', 'The reporter keeps the focus')

INSERT INTO QORSysConfig (ConfigKey, DataType, ValueString, Description) VALUES
    ('Security\AdvancedUserFilter', 'Y', 'No', 'User lists follow the users'' own branches'),
    ('Security\BranchFilter', 'S', 'NONE', 'NONE switches branch security off'),
    ('Security\LoginMode', 'S', 'SQL', 'SQL, TRUSTED, MIXED or ENCRYPTED'),
    ('Security\RestrictURLLinks', 'Y', 'No', 'Web addresses do not open'),
    ('Security\Lintor\BillingProfile\DisplayAllBranchesForTaxGroup', 'Y', 'Yes', 'Billing profiles list all branches of the tax group')

INSERT INTO QORSysConfig (ConfigKey, DataType, ValueString, Description) VALUES
    ('SQLServer\LoggingThreshold', 'I', '500', 'Statements that take longer are marked in the log, in milliseconds'),
    ('SQLServer\LoggingCharacter', 'S', '<', 'Character of that mark')

INSERT INTO QORSysConfig (ConfigKey, DataType, ValueString, Description) VALUES
    ('TimecardManager\CopyPayUnitsContinuously', 'Y', 'Yes', 'Bill units follow pay units while typing'),
    ('TimecardManager\DayWeekending', 'I', '1', 'Last day of the week; 1 is Sunday')

INSERT INTO QORSysConfig (ConfigKey, DataType, ValueString, Description) VALUES
    ('TimeCardManager\IIF\Format3\Customer_ID', 'S', NULL, 'Customer of time-card files in format 3'),
    ('TimeCardManager\InputSettings\EnableCheckHandling', 'Y', 'No', 'Check handling on time slips'),
    ('TimeCardManager\InputSettings\IsDaysWorked', 'Y', 'No', 'Days worked on time slips'),
    ('TimeCardManager\InputSettings\IsItemBillRate', 'Y', 'Yes', 'Bill rates on time-slip lines'),
    ('TimeCardManager\InputSettings\IsItemPayRate', 'Y', 'Yes', 'Pay rates on time-slip lines'),
    ('TimeCardManager\InputSettings\IsStartDate', 'Y', 'No', 'Start date on time slips'),
    ('TimeCardManager\InputSettings\IsTimecardNumber', 'Y', 'Yes', 'Document number on time slips'),
    ('TimeCardManager\InputSettings\IsWeeksWorked', 'Y', 'No', 'Weeks worked on time slips'),
    ('TimeCardManager\InputSettings\UseZeroItemBillRate', 'Y', 'No', 'A bill rate of zero counts'),
    ('TimeCardManager\InputSettings\UseZeroItemPayRate', 'Y', 'No', 'A pay rate of zero counts'),
    ('TimeCardManager\PayCode\RegularCode', 'S', 'REG', 'Pay code of regular hours'),
    ('TimeCardManager\PayCode\OvertimeCode', 'S', 'OT', 'Pay code of overtime'),
    ('TimeCardManager\PayCode\DoubletimeCode', 'S', 'DT', 'Pay code of doubletime'),
    ('TimeCardManager\PayCode\HolidayCode', 'S', 'HOL', 'Pay code of holidays'),
    ('TimeCardManager\PayCode\SickCode', 'S', 'SICK', 'Pay code of sick time'),
    ('TimeCardManager\PayCode\VacationCode', 'S', 'VAC', 'Pay code of vacation'),
    ('TimeCardManager\PayCode\TrainingCode', 'S', 'TRN', 'Pay code of training'),
    ('TimeCardManager\PayCode\Expense', 'S', 'EXP', 'Pay code of expenses'),
    ('TimeCardManager\PayCode\Career', 'S', 'CAREER', 'Pay code of placement fees'),
    ('TimeCardManager\PayCode\UnitHOUR', 'S', 'REG', 'Pay code of the unit HOUR in time-card files'),
    ('TimeCardManager\PayCode\UnitOVER', 'S', 'OT', 'Pay code of the unit OVER'),
    ('TimeCardManager\PayCode\UnitDOUBLE', 'S', 'DT', 'Pay code of the unit DOUBLE')

INSERT INTO QORSysConfig (ConfigKey, DataType, ValueString, Description) VALUES
    ('TimecardManager\Proof\TemplateForDetails', 'S', 'PROOF.RPT', 'Report of a batch'),
    ('TimecardManager\Proof\TemplateForErrors', 'S', 'AID002.RPT', 'Report of what is wrong in a batch'),
    ('TimecardManager\Proof\SuppressWarningReportIfNoError', 'Y', 'Yes', 'No report when nothing is wrong')

INSERT INTO QORSysConfig (ConfigKey, DataType, ValueString, Description) VALUES
    ('Workflow\Automated Updates\EMRemoveHotOnAssign', 'Y', 'Yes', 'An assignment takes an employee off the hot list'),
    ('Workflow\CareerOrder\DuplicateHistory', 'Y', 'No', 'History goes along with a duplicated career order'),
    ('Workflow\History\TrackDuration', 'Y', 'No', 'Keep how long a history entry was open'),
    ('Workflow\TempOrder\DuplicateHistory', 'Y', 'No', 'History goes along with a duplicated temporary order')
GO

INSERT INTO CFG_Configuration (DatabaseType, BuildMarketing, BuildVersionSQL) VALUES ('P', 'Calvane Quova 17', '27-S8')

-- Captions of the fields that each agency defines for itself.
INSERT INTO CFG_Domain (Domain_ID, Business_Type, Minimum_Wage, Version) VALUES ('DOMAIN', 'B', 15.00, '27-S8')
UPDATE CFG_Domain
SET Employee_UD_1 = 'Badge', Employee_UD_2 = 'Uniform Size', Employee_UD_3 = 'Parking', Employee_UD_Phone_1 = 'Evening', Employee_UD_Phone_2 = 'Other',
    Employee_UD_Email_Address_1 = 'School E-mail', Employee_UD_Email_Address_2 = 'Family E-mail',
    Availability_UD_1 = 'Next Vacation', Availability_UD_2 = 'Call Before', Application_UD_1 = 'Desk', Application_UD_2 = 'Language', Application_UD_3 = 'Shirt Size',
    Interview_UD_1 = 'Room', Interview_UD_2 = 'Present', Interview_UD_3 = 'Follow-up', Payroll_UD_1 = 'Payroll Note 1', Payroll_UD_2 = 'Payroll Note 2', Payroll_UD_3 = 'Payroll Note 3',
    Customer_UD_1 = 'Region', Customer_UD_2 = 'Safety Rating', Customer_UD_3 = 'Contract', Customer_UD_Email_Address_1 = 'Billing E-mail', Customer_UD_Email_Address_2 = 'Purchasing E-mail',
    Division_UD_1 = 'Dock', Division_UD_2 = 'Security Desk', Division_UD_3 = 'Parking', Division_UD_Email_Address_1 = 'Front Desk E-mail', Division_UD_Email_Address_2 = 'Shift E-mail',
    Contact_UD_1 = 'Assistant', Contact_UD_2 = 'Interests', Contact_UD_3 = 'Reports To', Contact_UD_Email_Address_1 = 'Assistant E-mail', Contact_UD_Email_Address_2 = 'Private E-mail',
    Vendor_UD_1 = 'Contract', Vendor_UD_2 = 'Insurance', Vendor_UD_3 = 'Rating', Vendor_UD_Email_Address_1 = 'Billing E-mail', Vendor_UD_Email_Address_2 = 'Other E-mail',
    Credit_UD_1 = 'Credit Note 1', Credit_UD_2 = 'Credit Note 2', Credit_UD_3 = 'Credit Note 3',
    BillingMaster_UD_1 = 'Cost Center', BillingMaster_UD_2 = 'Project', BillingMaster_UD_3 = 'Buyer', BillingMaster_UD_4 = 'Region', BillingMaster_UD_5 = 'Contract', BillingMaster_UD_6 = 'Note',
    BillingCode_UD_1 = 'Grade A', BillingCode_UD_2 = 'Grade B', BillingCode_UD_3 = 'Grade C',
    Order_UD_1 = 'Work Order', Order_UD_2 = 'Line', Order_UD_3 = 'Group Time Sheet', Assignment_UD_1 = 'Work Order', Assignment_UD_2 = 'Locker', Assignment_UD_3 = 'Mentor',
    Worksite_UD_1 = 'Entrance', Worksite_UD_2 = 'Elevator', Worksite_UD_3 = 'Wireless Access',
    Benefit_UD_1 = 'Gym', Benefit_UD_2 = 'Bicycle', Benefit_UD_3 = 'Transit Pass', Benefit_UD_4 = 'Company Car', Benefit_UD_5 = 'Phone', Benefit_UD_6 = 'Home Office', Benefit_UD_7 = 'Events', Benefit_UD_8 = 'Other',
    Test_UD_1 = 'Typing, words a minute', Test_UD_2 = 'Ten-key, strokes an hour', Test_UD_3 = 'Word processing', Test_UD_4 = 'Spreadsheets', Test_UD_5 = 'Filing', Test_UD_6 = 'Spelling', Test_UD_7 = 'Arithmetic', Test_UD_8 = 'Safety', Test_UD_9 = 'Blueprint reading', Test_UD_10 = 'Measuring'
GO

-- The numbers from which new keys go on.
INSERT INTO KeySequence (SequenceName, LastKey, LastNumber) VALUES
    ('EmployeeMaster', 0, 0), ('EmployeeEducation', 0, 0), ('EmployeePastEmployer', 0, 0), ('EmployeeDOT', 0, 0), ('CustomerMaster', 0, 0),
    ('DivisionMaster', 0, 0), ('ContactMaster', 0, 0), ('CustomerBillingProfile', 0, 0), ('VendorAffiliated', 0, 0), ('WorksiteSupplement', 0, 0),
    ('CustomerCompetitor', 0, 0), ('CustomerCreditDetail', 0, 0), ('DivisionTargetSkill', 0, 0), ('DivisionTargetDOT', 0, 0),
    ('DivisionProject', 0, 0), ('ContactEventMaster', 3, 0), ('OrderMaster', 0, 0), ('OrderAssignment', 0, 1000), ('OrderSearch', 0, 0),
    ('ZentraMATCH', 0, 0), ('ZentraSEARCH', 0, 0), ('History', 0, 0), ('Planner', 0, 0), ('RAVL_AssignmentMerit', 0, 0),
    ('RAVL_EmployeeSatisfaction', 0, 0), ('ADP', 0, 50), ('AIM_Batch', 0, 0), ('AIM_Timecard', 0, 0)

-- Figures of the performance snapshot.
INSERT INTO PERFORMANCE_SNAPSHOT_CONFIGURATION (Description512) VALUES
    ('People on assignment'), ('Unfilled orders'), ('Orders taken this week'), ('Placements this month'), ('Hours of last week'),
    ('Gross profit of last week')
GO

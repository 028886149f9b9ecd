-- The company of the demo: its branches, what its work costs, its banks and its insurance.

INSERT INTO PR_TAX_GROUP (PRTaxGroupKey, CompanyName1, Corporation) VALUES
    ('CALV', 'Calvane Staffing, Inc.', 1), ('CALVWI', 'Calvane Staffing of Wisconsin, LLC', 2)

INSERT INTO PR_TAX_STATE (PRTaxGroupKey, StateCode, IsActive) VALUES
    ('CALV', 'IL', 1), ('CALV', 'IN', 1), ('CALVWI', 'WI', 1)

INSERT INTO CFG_BranchProfile (Branch_ID, Branch_Name, BranchNumber, PRTaxGroupKey, Department, Gross_Profit_Estimator, Address1, Address2, PostalCode, GeoLocationKey, Phone, Facsimile, RAVL_Line_1, RAVL_Line_2, RAVL_Line_3) VALUES
    ('CHI', 'Chicago Loop', 100, 'CALV', 100, 0.1125, '90233 South Wacker Drive', 'Suite 1200', '60606', 60606, '3125550100', '3125550109', 'Calvane Staffing', '90233 South Wacker Drive, Suite 1200, Chicago, IL 60606', 'Telephone (312) 555-0100'),
    ('SCH', 'Schaumburg', 110, 'CALV', 110, 0.1125, '91701 Golf Road', NULL, '60173', 60173, '8475550110', '8475550119', 'Calvane Staffing', '91701 Golf Road, Schaumburg, IL 60173', 'Telephone (847) 555-0110'),
    ('NAP', 'Naperville', 120, 'CALV', 120, 0.1125, '90055 South Main Street', NULL, '60540', 60540, '6305550120', '6305550129', 'Calvane Staffing', '90055 South Main Street, Naperville, IL 60540', 'Telephone (630) 555-0120'),
    ('JOL', 'Joliet', 130, 'CALV', 130, 0.1125, '90081 North Chicago Street', NULL, '60432', 60432, '8155550130', '8155550139', 'Calvane Staffing', '90081 North Chicago Street, Joliet, IL 60432', 'Telephone (815) 555-0130'),
    ('HAM', 'Hammond', 140, 'CALV', 140, 0.1125, '95231 Hohman Avenue', NULL, '46320', 46320, '2195550140', '2195550149', 'Calvane Staffing', '95231 Hohman Avenue, Hammond, IN 46320', 'Telephone (219) 555-0140'),
    ('MKE', 'Milwaukee', 200, 'CALVWI', 200, 0.1125, '90111 East Kilbourn Avenue', 'Suite 500', '53202', 53202, '4145550150', '4145550159', 'Calvane Staffing', '90111 East Kilbourn Avenue, Suite 500, Milwaukee, WI 53202', 'Telephone (414) 555-0150')

UPDATE USERROLE SET BranchKey = 'CHI'
INSERT INTO USERROLEBRANCH (UserRoleKey, BranchKey) SELECT UserRoleKey, Branch_ID FROM USERROLE, CFG_BranchProfile
GO

INSERT INTO JobBillCode (Billing_Code, Billing_Description, Job_Description, Service_Area) VALUES
    ('GCLK', 'General clerk', 'Files, copies, answers the telephone, enters data', 'CL'),
    ('RCPT', 'Receptionist', 'Greets visitors and answers a multi-line telephone', 'CL'), ('DATA', 'Data entry operator', 'Enters orders and invoices by ten-key', 'CL'),
    ('ADMN', 'Administrative assistant', 'Correspondence, calendars, travel', 'CL'),
    ('EXEC', 'Executive assistant', 'Supports an officer; presentations and board papers', 'CL'),
    ('ACCT', 'Accounting clerk', 'Payables, receivables, reconciliations', 'CL'), ('BOOK', 'Bookkeeper', 'Keeps the books of a small company through month end', 'CL'),
    ('CSRP', 'Customer service agent', 'Takes calls and solves problems', 'CL'), ('COLL', 'Collector', 'Calls overdue accounts', 'CL'),
    ('WHSE', 'Warehouse worker', 'Picks, packs, loads and unloads', 'IN'),
    ('FORK', 'Forklift operator', 'Drives sit-down and stand-up trucks; certificate required', 'IN'),
    ('SHIP', 'Shipping clerk', 'Prepares shipments and their papers', 'IN'), ('ASSM', 'Assembler', 'Puts parts together by hand', 'IN'),
    ('MACH', 'Machine operator', 'Runs and watches a production machine', 'IN'), ('PACK', 'Packer', 'Packs finished goods', 'IN'),
    ('QUAL', 'Quality inspector', 'Measures and records', 'IN'), ('JANI', 'Janitor', 'Cleans offices and plants', 'IN'),
    ('WELD', 'Welder', 'MIG and TIG; test on site', 'TE'), ('CNCO', 'CNC machinist', 'Sets up and runs CNC mills and lathes', 'TE'),
    ('MAIN', 'Maintenance mechanic', 'Repairs production equipment', 'TE'), ('ELEC', 'Electrician', 'Licensed; installs and repairs', 'TE'),
    ('DRVA', 'Truck driver, class A', 'Local and regional loads', 'TE'), ('HELP', 'Help desk analyst', 'First-level support by telephone', 'TE'),
    ('PROG', 'Programmer', 'Writes and maintains programs', 'TE'), ('NETW', 'Network administrator', 'Keeps servers and networks running', 'TE'),
    ('MEDB', 'Medical biller', 'Claims and follow-up', 'ME'), ('CNAS', 'Certified nursing assistant', 'Care of residents', 'ME'),
    ('LPNU', 'Licensed practical nurse', 'Clinics and long-term care', 'ME'), ('MEDR', 'Medical receptionist', 'Front desk of a practice', 'ME'),
    ('COOK', 'Line cook', 'Hot and cold line', 'HO'), ('SERV', 'Banquet server', 'Serves at events', 'HO'), ('HSKP', 'Housekeeper', 'Cleans rooms', 'HO'),
    ('CTRL', 'Controller', 'Career placement', 'PR'), ('HRMG', 'Human resources manager', 'Career placement', 'PR'), ('PLMG', 'Plant manager', 'Career placement', 'EX'),
    ('SLSM', 'Sales manager', 'Career placement', 'PR'), ('ENGR', 'Manufacturing engineer', 'Career placement', 'PR')

INSERT INTO WCPolicy (WCPolicyKey, DescriptionShort, PolicyNumber, AgentName, Phone, PostalCode) VALUES
    ('IL', 'Prairie Mutual', 'WC-10482-IL', 'Larkin Insurance Agency', '3125550161', '60606'),
    ('IN', 'Prairie Mutual', 'WC-10482-IN', 'Larkin Insurance Agency', '3125550161', '60606'),
    ('WI', 'Badger Casualty', 'BC-77120', 'Lakeshore Brokers', '4145550162', '53202')

INSERT INTO WCRate (WCPolicyKey, WCCode, DescriptionShort, CalculationState, CalculationMethod, CalculationAmount, CalculationUnit, CalculationPercent, CalculationOvertime, CalculationWageLimit)
SELECT STATE.Code, RATE.WCCode, RATE.Description, STATE.Code, 1, 0, 0, RATE.Illinois * STATE.Share, 0, 0
FROM (VALUES ('IL', 1.0), ('IN', 0.72), ('WI', 0.88)) STATE (Code, Share), (VALUES
    ('8810', 'Clerical office', 0.24), ('8292', 'Warehouse', 4.85), ('3179', 'Electrical apparatus', 2.31), ('3632', 'Machine shop', 3.42),
    ('9014', 'Janitorial', 3.96), ('3365', 'Welding', 6.72), ('5190', 'Electrical wiring', 4.11), ('7219', 'Trucking', 8.68),
    ('8832', 'Medical office', 0.57), ('9082', 'Restaurant', 1.58), ('9052', 'Hotel', 3.29)) RATE (WCCode, Description, Illinois)

-- Every branch uses the same rates to begin with; grades B and C are one and two dollars above A. A placement has a fee and no rates.
INSERT INTO JobBillRate (Billing_Code, Branch_ID, Pay_Rate_A, Pay_Rate_B, Pay_Rate_C, Bill_Rate_A, Bill_Rate_B, Bill_Rate_C, WCPolicyKey, WCCode, IsCareer, MarkupRG, MarkupOT, MarkupDT, MarginRG, MarginOT, MarginDT, MarginWARN)
SELECT CODE.Billing_Code, BRANCH.Branch_ID, RATE.Pay, RATE.Pay + SIGN(RATE.Pay), RATE.Pay + 2 * SIGN(RATE.Pay), RATE.Bill, RATE.Bill + 1.50 * SIGN(RATE.Bill), RATE.Bill + 3 * SIGN(RATE.Bill),
       CASE BRANCH.Branch_ID WHEN 'MKE' THEN 'WI' WHEN 'HAM' THEN 'IN' ELSE 'IL' END, RATE.WCCode, CASE WHEN RATE.Pay = 0 THEN 1 ELSE 0 END, 1.45, 1.45, 1.45, 22, 22, 22, 18
FROM JobBillCode CODE, CFG_BranchProfile BRANCH, (VALUES
    ('GCLK', 15, 22, '8810'), ('RCPT', 16, 23.5, '8810'), ('DATA', 16.5, 24.3, '8810'), ('ADMN', 20, 29.5, '8810'), ('EXEC', 26, 39, '8810'),
    ('ACCT', 20.5, 30, '8810'), ('BOOK', 24, 35.5, '8810'), ('CSRP', 17.5, 26, '8810'), ('COLL', 19, 28, '8810'), ('WHSE', 16.5, 25, '8292'),
    ('FORK', 19, 29, '8292'), ('SHIP', 18, 27, '8292'), ('ASSM', 16, 24, '3179'), ('MACH', 18, 27.5, '3632'), ('PACK', 15, 22.5, '8292'),
    ('QUAL', 20, 30, '3179'), ('JANI', 15.5, 23, '9014'), ('WELD', 25, 38.5, '3365'), ('CNCO', 28, 43, '3632'), ('MAIN', 27, 41.5, '3632'),
    ('ELEC', 32, 49.5, '5190'), ('DRVA', 26, 41, '7219'), ('HELP', 22, 33.5, '8810'), ('PROG', 45, 68, '8810'), ('NETW', 38, 57.5, '8810'),
    ('MEDB', 21, 31.5, '8832'), ('CNAS', 18.5, 28.5, '8832'), ('LPNU', 29, 45, '8832'), ('MEDR', 17.5, 26, '8832'), ('COOK', 18, 27, '9082'),
    ('SERV', 15.5, 23.5, '9082'), ('HSKP', 15.5, 23.3, '9052'), ('CTRL', 0, 0, '8810'), ('HRMG', 0, 0, '8810'), ('PLMG', 0, 0, '8810'),
    ('SLSM', 0, 0, '8810'), ('ENGR', 0, 0, '8810')) RATE (Billing_Code, Pay, Bill, WCCode)
WHERE CODE.Billing_Code = RATE.Billing_Code
GO

INSERT INTO GL_CORPORATION (Corporation, Description) VALUES
    (1, 'Calvane Staffing, Inc.'), (2, 'Calvane Staffing of Wisconsin, LLC')

INSERT INTO GL_DEPARTMENT (Department, Description) VALUES
    (100, 'Chicago Loop'), (110, 'Schaumburg'), (120, 'Naperville'), (130, 'Joliet'), (140, 'Hammond'), (200, 'Milwaukee')

INSERT INTO GL_CHECKBOOK (CheckbookKey, Description50, BranchKey, ACH_ActivateDD) VALUES
    ('PAYROLL', 'Payroll account', 'CHI', 1), ('GENERAL', 'General account', 'CHI', 0), ('PAYROLLWI', 'Payroll account, Wisconsin', 'MKE', 1)

INSERT INTO DYNAMICS_COMPANIES (Code, Description, IsDefault) VALUES
    ('CALV', 'Calvane Staffing, Inc.', 1), ('CALVWI', 'Calvane Staffing of Wisconsin, LLC', 0)

INSERT INTO CodePRLocal (Code, Description, IsDefault) VALUES
    ('CHI', 'Chicago', 0), ('MKE', 'Milwaukee County', 0), ('LAKE', 'Lake County', 0)

INSERT INTO CodePRFilingStatus (TaxCode, FilingStatus, Description, IsDefault) VALUES
    ('CHI', 'S', 'Any status', 1), ('MKE', 'S', 'Any status', 1), ('LAKE', 'S', 'Any status', 1)

UPDATE PR_DEDUCTION SET VendorName = CASE DeductionKey WHEN 'GARNISH' THEN 'Clerk of the Circuit Court' WHEN 'CHILD' THEN 'State Disbursement Unit' END

INSERT INTO CodeRMSalesTax (Code, Description, IsDefault) VALUES
    ('IL', 'Illinois services', 0), ('WI', 'Wisconsin services', 0), ('IN', 'Indiana services', 0)

INSERT INTO PR_GREENSHADES_TAX_GROUP (PRTaxGroupKey, ElementTag, Value) VALUES
    ('CALV', 'IsSubmitter', '1'), ('CALV', 'cZip', '60606'), ('CALV', 'CompanyID', 'CALVANE'), ('CALVWI', 'IsSubmitter', '0')

-- No bank has these numbers: their check digits are wrong.
INSERT INTO BankMaster (Bank_RTN, Bank_Name, PostalCode, Phone) VALUES
    ('071000019', 'Lakeshore National Bank', '60603', '3125550171'), ('075000029', 'Badger State Bank', '53202', '4145550172'),
    ('071925449', 'Prairie Community Credit Union', '60540', '6305550173')
UPDATE BankMaster SET GeoLocationKey = (SELECT MIN(GeoLocationKey) FROM CodeGeoLocation PLACE WHERE PLACE.PostalCode = BankMaster.PostalCode)
UPDATE WCPolicy SET GeoLocationKey = (SELECT MIN(GeoLocationKey) FROM CodeGeoLocation PLACE WHERE PLACE.PostalCode = WCPolicy.PostalCode)
GO

INSERT INTO portal_site (Site_ID, Description) VALUES
    ('CALVANE', 'Calvane Staffing')

UPDATE CodeGeoState SET IsDefault = 1 WHERE StateCode = 'IL'
UPDATE CodePRState SET IsDefault = 1 WHERE Code = 'IL'
UPDATE CodePRStateUC SET IsDefault = 1 WHERE Code = 'IL'

UPDATE QORSysConfig
SET ValueString = OWN.Value
FROM QORSysConfig, (VALUES
    ('Calvane\BrandCaption', 'Calvane Staffing'), ('Calvane\Backoffice\StopNoPayrollAssignments', 'Yes'),
    ('Calvane\Lintor\InvoiceName', 'Calvane Staffing'), ('Calvane\Lintor\InvoicePhoneFax', '(312) 555-0100'),
    ('Internet\Web\AuthorizedName', 'Calvane Staffing'), ('CareerPlacement\DefaultStateUC', 'IL'), ('Calvane\ADP\CompanyCode', 'CAL'),
    ('Calvane\CommandLine', '--PROOFINGPREVIEW'), ('Calvane\SMS\CompanyReplyTo', 'texts@example.com'),
    ('Calvane\System\SupportEmailAddress', 'support@example.com'), ('TimecardManager\Proof\SuppressWarningReportIfNoError', 'Yes')) OWN (Name, Value)
WHERE ConfigKey = OWN.Name
GO

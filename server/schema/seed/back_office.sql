-- Workers' compensation, deductions and the ledger.

INSERT INTO WCCode (WCCode, Description50) VALUES
    ('8810', 'Clerical office'), ('8292', 'Warehouse'), ('3179', 'Electrical apparatus'), ('3632', 'Machine shop'), ('9014', 'Janitorial'),
    ('3365', 'Welding'), ('5190', 'Electrical wiring'), ('7219', 'Trucking'), ('8832', 'Medical office'), ('9082', 'Restaurant'), ('9052', 'Hotel')

INSERT INTO PR_DEDUCTION_CLASSIFICATION (Code, Description) VALUES
    ('O', 'Other deductions'), ('F', 'Federal taxes'), ('S', 'State taxes'), ('W', 'Workers'' compensation'), ('L', 'Local taxes')

INSERT INTO PR_DEDUCTION_CALCULATION (CalculationKey, Description50) VALUES
    ('AMT', 'Fixed amount'), ('PCT', 'Percent of gross'), ('NET', 'Percent of net'), ('TBL', 'Tax table')

INSERT INTO PR_DEDUCTION_CLASSIFICATION_CALCULATION (CalculationKey, Classification) VALUES
    ('AMT', 'O'), ('PCT', 'O'), ('NET', 'O'), ('TBL', 'F'), ('PCT', 'F'), ('TBL', 'S'), ('PCT', 'S'), ('PCT', 'W'), ('PCT', 'L')

INSERT INTO PR_DEDUCTION (DeductionKey, Description50, Classification, Is_Healthcare_Deduction) VALUES
    ('FIT', 'Federal income tax', 'F', 0), ('OASDI', 'Social security', 'F', 0), ('MEDICARE', 'Medicare', 'F', 0),
    ('FUTA', 'Federal unemployment', 'F', 0), ('SUI', 'State unemployment', 'S', 0), ('SDI', 'State disability', 'S', 0),
    ('WC', 'Workers'' compensation', 'W', 0),
    ('HEALTH', 'Health plan', 'O', 1), ('DENTAL', 'Dental plan', 'O', 1), ('401K', 'Retirement plan', 'O', 0), ('GARNISH', 'Garnishment', 'O', 0),
    ('CHILD', 'Child support', 'O', 0), ('UNIFORM', 'Uniforms', 'O', 0), ('ADVANCE', 'Advance', 'O', 0), ('REISSUE', 'Reissue fee', 'O', 0)

INSERT INTO GL_ACCOUNT_CATEGORY (Code, Description, GL_Closing_Type) VALUES
    ('A', 'Assets', 'Balance'), ('L', 'Liabilities', 'Balance'), ('Q', 'Equity', 'Balance'), ('R', 'Revenue', 'Income'), ('E', 'Expenses', 'Income')

INSERT INTO GL_ACCOUNT (Account, Subaccount, Description) VALUES
    (1010, 0, 'Cash, payroll'), (1020, 0, 'Cash, general'), (1200, 0, 'Accounts receivable'), (2010, 0, 'Accounts payable'),
    (2100, 0, 'Payroll taxes payable'), (2200, 0, 'Deductions payable'), (3000, 0, 'Owner''s equity'), (4010, 0, 'Temporary staffing revenue'),
    (4020, 0, 'Placement revenue'), (5010, 0, 'Wages of temporary employees'), (5020, 0, 'Payroll taxes'), (5030, 0, 'Workers'' compensation'),
    (6010, 0, 'Office expenses')

INSERT INTO GL_POSTING_DEFAULT (Posting_ID, Account, Category) VALUES
    ('PR_WAGES', 5010, 'Payroll'), ('PR_TAXES', 5020, 'Payroll'), ('PR_CASH', 1010, 'Payroll'),
    ('PR_TAXES_DUE', 2100, 'Payroll'), ('PR_DEDUCTIONS_DUE', 2200, 'Payroll'), ('AR_REVENUE', 4010, 'Receivables'),
    ('AR_PLACEMENT', 4020, 'Receivables'), ('AR_RECEIVABLE', 1200, 'Receivables'), ('AP_PAYABLE', 2010, 'Payables')

INSERT INTO BATCH_TYPE (Source, Description50, IsCreatable) VALUES
    ('PRM', 'Manual checks', 1), ('PRR', 'Payroll run', 0), ('ARI', 'Invoices', 1), ('ARP', 'Payments', 1), ('APD', 'Payables', 1)

INSERT INTO DYNCLONE_UPR40600_UPR_SETP_Pay_Type (PAYRCORD, DSCRIPTN, PAYTYPE) VALUES
    ('REG', 'Regular hours', 1), ('OT', 'Overtime', 6), ('DT', 'Doubletime', 7)

INSERT INTO DYNCLONE_UPR40900_UPR_SETP_Deduction (DEDUCTON, DSCRIPTN, VARDEDTN, CompanyID, DEDNMTHD, DEDCAMNT_1, DEDNPRCT_1) VALUES
    ('UNIFORM', 'Uniforms', 1, 999999, 3, 15, 0), ('ADVANCE', 'Advance', 1, 999999, 3, 50, 0), ('GARNISH', 'Garnishment', 1, 999999, 1, 0, 15)

INSERT INTO PR_GREENSHADES_OPTION (Code, Description, IsVisible, File_Name_Prefix, File_Name_Suffix, File_Extension) VALUES
    ('GREEN', 'Tax reporting', 1, 'TAX', '', '.xml'), ('TALXUC', 'Unemployment claims', 1, 'UC', '', '.txt'),
    ('TALXTCI', 'Tax credits', 1, 'TC', '', '.txt'), ('ESSENTSC', 'Essential StaffCARE', 1, 'ESC', '', '.txt'),
    ('ESSENTMEC', 'Minimum essential coverage', 0, 'MEC', '', '.txt') -- only names the second file of the one before

INSERT INTO ONBOARDING_STATUS_CODES (Onboarding_Status_ID, Name) VALUES
    ('100', 'Initial Request - Waiting to Send'), ('200', 'Request Sent'), ('300', 'Employee Has Started'), ('400', 'Waiting for Documents'),
    ('500', 'Data Imported'), ('900', 'Overdue')

INSERT INTO portal_timecard_notify_type (Code, Description, Screen_Text) VALUES
    ('APP', 'Hours to approve', 'Your people have entered their hours for this week. Please approve them.'),
    ('REM', 'Reminder to enter hours', 'Please enter your hours for this week.'),
    ('REJ', 'Time card returned', 'Your supervisor returned your time card. Please correct it and send it again.')
GO

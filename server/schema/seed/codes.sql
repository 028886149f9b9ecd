-- Codes of the simple code tables. The last value marks the default; judgements and what only the person himself knows have
-- none, or records would say what nobody said.

-- Employees

INSERT INTO CodeEmployeeAppliedStatus (Code, Description, IsDefault) VALUES
    ('NEW', 'New', 1), ('REV', 'Under review', 0), ('INT', 'Interview scheduled', 0), ('OFR', 'Offer made', 0), ('REJ', 'Not selected', 0),
    ('WTD', 'Withdrawn', 0)

INSERT INTO CodeEmployeeClassification (Code, Description, IsDefault) VALUES
    ('A', 'Applicant', 0), ('T', 'Temporary employee', 1), ('C', 'Career candidate', 0), ('I', 'Internal staff', 0), ('S', 'Subcontractor', 0),
    ('D', 'Do not use', 0)

INSERT INTO CodeEmployeeSpecialty (Code, Description, IsDefault) VALUES
    ('ACC', 'Accounting', 0), ('ADM', 'Administrative support', 0), ('CSR', 'Customer service', 0), ('DRV', 'Driving', 0), ('ELC', 'Electrical', 0),
    ('GEN', 'General', 1), ('HSP', 'Hospitality', 0), ('HVA', 'Heating and air', 0), ('IT', 'Information technology', 0), ('LEG', 'Legal support', 0),
    ('MAC', 'Machining', 0), ('MED', 'Medical office', 0), ('MFG', 'Manufacturing', 0), ('NUR', 'Nursing', 0), ('SAL', 'Sales', 0),
    ('WHS', 'Warehouse', 0), ('WLD', 'Welding', 0)

INSERT INTO CodeSourceEmployee (Code, Description, IsDefault) VALUES
    ('WLK', 'Walk-in', 1), ('WEB', 'Web site', 0), ('REF', 'Employee referral', 0), ('JOB', 'Job board', 0), ('AD', 'Newspaper', 0),
    ('FAIR', 'Job fair', 0), ('SCH', 'School', 0), ('RET', 'Returning employee', 0), ('SOC', 'Social media', 0)

INSERT INTO IO_DrugTestResult (Code, Description, IsDefault) VALUES
    ('N', 'Not tested', 1), ('P', 'Passed', 0), ('F', 'Failed', 0), ('D', 'Diluted, repeat', 0), ('R', 'Refused', 0)

INSERT INTO IO_EducationInstitution (Code, Description, IsDefault) VALUES
    ('HS', 'High school', 1), ('CC', 'Community college', 0), ('UNI', 'University', 0), ('TEC', 'Technical school', 0),
    ('MIL', 'Military training', 0), ('ONL', 'Online course', 0), ('OTH', 'Other', 0)

INSERT INTO IO_EmployeeStatus (Code, Description, IsDefault) VALUES
    ('1', 'Active', 1), ('2', 'Inactive', 0)

INSERT INTO IO_InterviewAttire (Code, Description, IsDefault) VALUES
    ('1', 'Unsuitable', 0), ('2', 'Casual', 0), ('3', 'Business casual', 0), ('4', 'Business', 0)

INSERT INTO IO_InterviewCategory (Code, Description, IsDefault) VALUES
    ('GEN', 'General', 1), ('EXP', 'Work experience', 0), ('SKL', 'Skills', 0), ('SAF', 'Safety', 0), ('AVL', 'Availability', 0),
    ('CAR', 'Career goals', 0)

INSERT INTO IO_InterviewCommunication (Code, Description, IsDefault) VALUES
    ('1', 'Poor', 0), ('2', 'Fair', 0), ('3', 'Good', 0), ('4', 'Excellent', 0)

INSERT INTO IO_InterviewComposure (Code, Description, IsDefault) VALUES
    ('1', 'Nervous', 0), ('2', 'Reserved', 0), ('3', 'At ease', 0), ('4', 'Confident', 0)

INSERT INTO IO_InterviewGrooming (Code, Description, IsDefault) VALUES
    ('1', 'Poor', 0), ('2', 'Fair', 0), ('3', 'Good', 0), ('4', 'Excellent', 0)

INSERT INTO IO_InterviewPenmanship (Code, Description, IsDefault) VALUES
    ('1', 'Illegible', 0), ('2', 'Fair', 0), ('3', 'Good', 0), ('4', 'Excellent', 0)

INSERT INTO IO_InterviewSpeech (Code, Description, IsDefault) VALUES
    ('1', 'Hard to follow', 0), ('2', 'Fair', 0), ('3', 'Clear', 0), ('4', 'Articulate', 0)

INSERT INTO IO_NoticeRequired (Code, Description, IsDefault) VALUES
    ('0', 'None', 1), ('1', 'One day', 0), ('2', 'Two days', 0), ('W', 'One week', 0), ('2W', 'Two weeks', 0), ('M', 'One month', 0)

-- Percentages. Without a default, so that what nobody judged doesn't count.
INSERT INTO IO_RAVLRating (Code, Description, IsDefault) VALUES
    (100, 'Excellent', 0), (85, 'Good', 0), (70, 'Fair', 0), (50, 'Poor', 0)

INSERT INTO IO_RecruitingSource (Code, Description, IsDefault) VALUES
    ('WLK', 'Walk-in', 1), ('WEB', 'Web site', 0), ('REF', 'Referral', 0), ('JOB', 'Job board', 0), ('AD', 'Advertisement', 0),
    ('FAIR', 'Job fair', 0), ('UNE', 'Unemployment office', 0)

INSERT INTO IO_ReferenceRating (Code, Description, IsDefault) VALUES
    ('1', 'Poor', 0), ('2', 'Fair', 0), ('3', 'Good', 0), ('4', 'Very good', 0), ('5', 'Excellent', 0), ('X', 'Would not say', 0)

INSERT INTO IO_ReferenceRehire (Code, Description, IsDefault) VALUES
    ('Y', 'Yes', 0), ('N', 'No', 0), ('C', 'With conditions', 0), ('X', 'Would not say', 0)

INSERT INTO IO_ShiftAvailability (Code, Description, IsDefault) VALUES
    ('#', 'Any shift', 1), ('1', 'First shift', 0), ('2', 'Second shift', 0), ('3', 'Third shift', 0), ('12', 'First or second', 0),
    ('N', 'Not available', 0)

INSERT INTO IO_SkillChart (Code, Description, IsDefault) VALUES
    ('CLER', 'Clerical', 0), ('INDU', 'Industrial', 0), ('TECH', 'Technical', 0), ('MEDI', 'Medical', 0), ('HOSP', 'Hospitality', 0)

INSERT INTO IO_SkillConfidence (Code, Description, IsDefault) VALUES
    ('1', 'Beginner', 0), ('2', 'Working knowledge', 1), ('3', 'Proficient', 0), ('4', 'Expert', 0)

INSERT INTO IO_Transportation (Code, Description, IsDefault) VALUES
    ('C', 'Own car', 1), ('B', 'Bus', 0), ('R', 'Shares a ride', 0), ('W', 'Walks or cycles', 0), ('N', 'None', 0)

INSERT INTO IO_USSecurityClearance (Code, Description, IsDefault) VALUES
    ('N', 'None', 1), ('C', 'Confidential', 0), ('S', 'Secret', 0), ('TS', 'Top secret', 0)

INSERT INTO IO_Weight (Code, Description, IsDefault) VALUES
    ('10', 'Up to 10 pounds', 0), ('25', 'Up to 25 pounds', 0), ('50', 'Up to 50 pounds', 0), ('75', 'Up to 75 pounds', 0),
    ('100', 'Over 75 pounds', 0)

INSERT INTO OFCCP_DISABILITY_CODES (Code, Description, IsDefault) VALUES
    ('Y', 'Yes, I have a disability', 0), ('N', 'No, I do not have a disability', 0), ('X', 'I do not wish to answer', 1)

INSERT INTO OFCCP_VETERAN_PRE_OFFER_CODES (Code, Description, IsDefault) VALUES
    ('Y', 'I identify as a protected veteran', 0), ('N', 'I am not a protected veteran', 0), ('X', 'I do not wish to answer', 1)

INSERT INTO IO_TerminationCode (Code, Description, IsDefault) VALUES
    ('AC', 'Assignment completed', 0), ('QT', 'Quit without notice', 0), ('QN', 'Quit with notice', 0), ('NS', 'No show', 0),
    ('PF', 'Performance', 0), ('AT', 'Attendance', 0), ('HR', 'Hired by customer', 0), ('LK', 'Lack of work', 0), ('OT', 'Other', 0)
GO

-- Customers, contacts and billing

INSERT INTO AR_DISCOUNT_TYPE (Code, Description, IsDefault) VALUES
    ('P', 'Percent', 0), ('A', 'Amount', 0)

INSERT INTO AR_DISTRIBUTION_TYPE (Code, Description, IsDefault) VALUES
    ('INV', 'Invoice', 0), ('CRM', 'Credit memo', 0), ('DBM', 'Debit memo', 0), ('PAY', 'Payment', 0)

INSERT INTO CodeABLEmployeeSize (Code, Description, IsDefault) VALUES
    ('A', '1 to 19', 0), ('B', '20 to 99', 0), ('C', '100 to 499', 0), ('D', '500 and more', 0)

INSERT INTO CodeABLSalesSize (Code, Description, IsDefault) VALUES
    ('A', 'Under 1 million', 0), ('B', '1 to 10 million', 0), ('C', '10 to 100 million', 0), ('D', 'Over 100 million', 0)

INSERT INTO CodeABLTitle (Code, Description, IsDefault) VALUES
    ('OWN', 'Owner', 0), ('PRE', 'President', 0), ('MGR', 'Manager', 0), ('HR', 'Human resources', 0)

INSERT INTO CodeQX4CollectionFormat (Code, Description, IsDefault) VALUES
    ('NONE', 'Paper time cards', 1), ('WEB', 'Web time cards', 0)

INSERT INTO CodeQX4TemplateID (Code, Description, IsDefault) VALUES
    ('0', 'None', 1), ('1', 'Hours by day', 0), ('2', 'Hours by week', 0)

INSERT INTO CodeRMCostMethod (Code, Description, IsDefault) VALUES
    ('N', 'None', 1), ('P', 'Percent', 0)

INSERT INTO CodeRMInvoiceHandling (Code, Description, IsDefault) VALUES
    ('MAIL', 'Mail', 1), ('HOLD', 'Hold for review', 0), ('40', 'Mail, overtime after 40 hours', 0), ('48', 'Mail, overtime after 48 hours', 0)

INSERT INTO CodeRMInvoiceSort (Code, Description, IsDefault) VALUES
    ('WE', 'Week ending', 1), ('LN', 'Last name', 0), ('JOB', 'Job', 0), ('PO', 'Purchase order', 0)

INSERT INTO CodeRMSalesTax (Code, Description, IsDefault) VALUES
    ('NONE', 'No sales tax', 1)

INSERT INTO CodeRMStatementCycle (Code, Description, IsDefault) VALUES
    ('M', 'Monthly', 1), ('W', 'Weekly', 0), ('N', 'None', 0)

INSERT INTO CodeSourceCustomer (Code, Description, IsDefault) VALUES
    ('CALL', 'Cold call', 1), ('REF', 'Referral', 0), ('WEB', 'Web site', 0), ('AD', 'Advertisement', 0), ('FAIR', 'Trade show', 0),
    ('EMP', 'Employee tip', 0)

INSERT INTO CodeVendorClassification (Code, Description, IsDefault) VALUES
    ('STF', 'Staffing partner', 1), ('BGC', 'Background checks', 0), ('TRN', 'Training', 0), ('OTH', 'Other', 0)

INSERT INTO IO_ActivityLevel (Code, Description, IsDefault) VALUES
    ('L', 'Light', 0), ('M', 'Moderate', 1), ('H', 'Heavy', 0)

INSERT INTO IO_BankAccountType (Code, Description, IsDefault) VALUES
    ('C', 'Checking', 1), ('S', 'Savings', 0), ('U', 'Unknown', 0)

INSERT INTO IO_BusinessEntity (Code, Description, IsDefault) VALUES
    ('C', 'Corporation', 1), ('L', 'Limited liability company', 0), ('P', 'Partnership', 0), ('S', 'Sole proprietor', 0), ('N', 'Non-profit', 0),
    ('G', 'Government', 0)

INSERT INTO IO_Competitor (Code, Description, IsDefault) VALUES
    ('NAT', 'National agency', 0), ('REG', 'Regional agency', 0), ('LOC', 'Local agency', 0), ('INH', 'In-house recruiting', 0)

INSERT INTO IO_CompetitorInformation (Code, Description, IsDefault) VALUES
    ('RATE', 'Rates', 1), ('SERV', 'Service', 0), ('CONT', 'Contract', 0), ('OTH', 'Other', 0)

-- A number is one of days.
INSERT INTO IO_ContactAutoPlan (Code, Description, IsDefault) VALUES
    ('N', 'No automatic planning', 1), ('L', 'As often as the sales level says', 0), ('7', 'Every week', 0), ('14', 'Every two weeks', 0),
    ('30', 'Every month', 0), ('90', 'Every quarter', 0)

INSERT INTO IO_ContactCallTime (Code, Description, IsDefault) VALUES
    ('ANY', 'Any time', 1), ('AM', 'Morning', 0), ('PM', 'Afternoon', 0), ('EVE', 'Late afternoon', 0)

INSERT INTO IO_CreditInformation (Code, Description, IsDefault) VALUES
    ('BNK', 'Bank reference', 1), ('TRD', 'Trade reference', 0), ('RPT', 'Credit report', 0), ('PAY', 'Payment history', 0)

INSERT INTO IO_CreditSource (Code, Description, IsDefault) VALUES
    ('BNK', 'Bank', 1), ('CRB', 'Credit bureau', 0), ('CUS', 'Customer', 0), ('TRD', 'Trade reference', 0)

INSERT INTO IO_CreditStatus (Code, Description, IsDefault) VALUES
    ('N', 'Not checked yet', 1), ('A', 'Approved', 0), ('L', 'Approved with limit', 0), ('H', 'On hold', 0), ('R', 'Refused', 0)

INSERT INTO IO_DBPaydex (Code, Description, IsDefault) VALUES
    ('0', 'Not rated', 1), ('50', '50, 30 days beyond terms', 0), ('70', '70, 15 days beyond terms', 0), ('80', '80, prompt', 0),
    ('100', '100, anticipates', 0)

INSERT INTO IO_DBRating (Code, Description, IsDefault) VALUES
    ('NR', 'Not rated', 1), ('1', 'High', 0), ('2', 'Good', 0), ('3', 'Fair', 0), ('4', 'Limited', 0)

-- What a job asks of the body, and who provides its helmets and gloves, has no default: somebody has to say it.
INSERT INTO IO_EquipmentProvider (Code, Description, IsDefault) VALUES
    ('N', 'Not needed', 0), ('C', 'Customer provides', 0), ('E', 'Employee provides', 0), ('A', 'Agency provides', 0)

INSERT INTO IO_EventFrequency (Code, Description, IsDefault) VALUES
    ('Y', 'Yearly', 1), ('Q', 'Quarterly', 0), ('M', 'Monthly', 0), ('O', 'Once', 0)

INSERT INTO IO_FinanceCharge (Code, Description, IsDefault) VALUES
    ('0', 'None', 1), ('15', 'One and a half percent a month', 0)

INSERT INTO IO_InvoiceCycle (Code, Description, IsDefault) VALUES
    ('W', 'Weekly', 1), ('B', 'Every two weeks', 0), ('M', 'Monthly', 0)

INSERT INTO IO_InvoiceCycleEnding (Code, Description, IsDefault) VALUES
    ('SUN', 'Sunday', 1), ('SAT', 'Saturday', 0), ('FRI', 'Friday', 0)

INSERT INTO IO_SmokingPolicy (Code, Description, IsDefault) VALUES
    ('N', 'No smoking', 1), ('D', 'Designated areas', 0), ('O', 'Outside only', 0)

INSERT INTO IO_TaskFrequency (Code, Description, IsDefault) VALUES
    ('N', 'Never', 0), ('O', 'Occasionally', 0), ('F', 'Frequently', 0), ('C', 'Constantly', 0)

INSERT INTO IO_WorkforceSize (Code, Description, IsDefault) VALUES
    ('A', '1 to 19', 1), ('B', '20 to 99', 0), ('C', '100 to 499', 0), ('D', '500 and more', 0)

INSERT INTO portal_contact_ar_access (Code, Description, IsDefault) VALUES
    ('N', 'No access', 1), ('V', 'View invoices', 0)

INSERT INTO portal_contact_order_access (Code, Description, IsDefault) VALUES
    ('N', 'No access', 1), ('O', 'Own orders', 0), ('D', 'Orders of the division', 0)

INSERT INTO WebTimecardEmployeeFormat (Code, Description, IsDefault) VALUES
    ('N', 'Name', 1), ('S', 'Name and last four digits', 0)
GO

-- Orders and assignments

INSERT INTO CodeCareerExtendOffer (Code, Description, IsDefault) VALUES
    ('A', 'Agency', 1), ('C', 'Customer', 0), ('B', 'Both', 0)

INSERT INTO CodeCareerFeeSchedule (Code, Description, IsDefault) VALUES
    ('20', '20 percent of first-year salary', 1), ('25', '25 percent of first-year salary', 0), ('30', '30 percent of first-year salary', 0),
    ('FLT', 'Flat fee', 0)

INSERT INTO CodeCareerOrderDecline (Code, Description, IsDefault) VALUES
    ('SAL', 'Salary too low', 0), ('LOC', 'Location', 0), ('OTH', 'Took another offer', 0), ('CUR', 'Stays with employer', 0), ('DUT', 'Duties', 0)

INSERT INTO CodeCommissionPlan (Code, Description, IsDefault) VALUES
    ('STD', 'Standard plan', 1), ('NEW', 'New business', 0), ('HSE', 'House account', 0)

INSERT INTO CodeDFJobCategory (Code, Description, IsDefault) VALUES
    ('AD', 'Administrative', 0), ('AC', 'Accounting', 0), ('IT', 'Information technology', 0), ('MF', 'Manufacturing', 0), ('HC', 'Health care', 0),
    ('SA', 'Sales', 0)

INSERT INTO CodeDFJobSubCategory (Code, Description, IsDefault) VALUES
    ('AD01', 'Receptionist', 0), ('AD02', 'Executive assistant', 0), ('AC01', 'Accounts payable', 0), ('AC02', 'Bookkeeping', 0),
    ('IT01', 'Help desk', 0), ('IT02', 'Development', 0), ('MF01', 'Assembly', 0), ('MF02', 'Machining', 0), ('HC01', 'Medical office', 0),
    ('HC02', 'Nursing', 0), ('SA01', 'Inside sales', 0)

INSERT INTO CodeDFJobEducation (Code, Description, IsDefault) VALUES
    ('0', 'None required', 1), ('1', 'High school', 0), ('2', 'Associate degree', 0), ('3', 'Bachelor''s degree', 0), ('4', 'Master''s degree', 0)

INSERT INTO CodeDFJobEmploymentType (Code, Description, IsDefault) VALUES
    ('1', 'Full-time', 1), ('2', 'Part-time', 0), ('3', 'Contract', 0), ('4', 'Temporary', 0), ('5', 'Intern', 0)

INSERT INTO CodeDFJobTravel (Code, Description, IsDefault) VALUES
    ('0', 'None', 1), ('1', 'Up to 25 percent', 0), ('2', 'Up to 50 percent', 0), ('3', 'Over 50 percent', 0)

INSERT INTO CodeDFJobYearsExperience (Code, Description, IsDefault) VALUES
    ('0', 'None', 1), ('1', '1 to 2 years', 0), ('3', '3 to 5 years', 0), ('6', 'More than 5 years', 0)

INSERT INTO CodeOrderType (Code, Description, IsDefault) VALUES
    ('T', 'Temporary', 1), ('C', 'Career', 0)

INSERT INTO CodeSourceOrder (Code, Description, IsDefault) VALUES
    ('CALL', 'Customer called', 1), ('VIS', 'Sales visit', 0), ('WEB', 'Web site', 0), ('REP', 'Repeat business', 0), ('REF', 'Referral', 0)

INSERT INTO IO_AssignDecline (Code, Description, IsDefault) VALUES
    ('PAY', 'Pay too low', 1), ('LOC', 'Location', 0), ('SHF', 'Shift', 0), ('DUT', 'Duties', 0), ('OTH', 'Has other work', 0), ('ILL', 'Illness', 0)

INSERT INTO IO_AssignmentDuration (Code, Description, IsDefault) VALUES
    ('A', 'Any length', 1), ('D', 'By the day', 0), ('S', 'Short-term, up to a month', 0), ('L', 'Long-term', 0), ('H', 'Temporary to hire', 0)

INSERT INTO IO_AssignOther (Code, Description, IsDefault) VALUES
    ('MSG', 'Left message', 1), ('NOA', 'No answer', 0), ('BUS', 'Busy', 0), ('CBK', 'Will call back', 0), ('WRG', 'Wrong number', 0)

INSERT INTO IO_AttachTimeslip (Code, Description, IsDefault) VALUES
    ('Y', 'Attach', 1), ('N', 'Do not attach', 0)

INSERT INTO IO_MethodPayment (Code, Description, IsDefault) VALUES
    ('CHK', 'Check', 1), ('ACH', 'Electronic payment', 0), ('CC', 'Credit card', 0)

INSERT INTO IO_OrderClose (Code, Description, IsDefault) VALUES
    ('FIL', 'Order filled and finished', 0), ('CAN', 'Customer cancelled', 0), ('LST', 'Lost to competitor', 0), ('INT', 'Filled by the customer', 0),
    ('UNF', 'Could not be filled', 0)

INSERT INTO IO_OrderReason (Code, Description, IsDefault) VALUES
    ('ADD', 'Additional work', 1), ('VAC', 'Vacation cover', 0), ('ILL', 'Illness or leave', 0), ('REP', 'Replacement', 0),
    ('PRO', 'Special project', 0), ('SEA', 'Seasonal', 0)

INSERT INTO IO_OrderStatus (Code, Description, IsDefault) VALUES
    ('1', 'Unfilled', 1), ('2', 'Active', 0), ('3', 'Inquiry', 0), ('4', 'Closed', 0)

INSERT INTO IO_PerformanceFrequency (Code, Description, IsDefault) VALUES
    ('N', 'None', 0), ('1', 'First day', 1), ('W', 'Weekly', 0), ('M', 'Monthly', 0)

INSERT INTO IO_SalesType (Code, Description, IsDefault) VALUES
    ('N', 'New business', 1), ('R', 'Repeat business', 0), ('C', 'Contract', 0)

INSERT INTO IO_SystemRequirementCodes (Code, Description, IsDefault) VALUES
    ('BGC', 'Background check', 0), ('DRG', 'Drug screen', 0), ('ORI', 'Orientation', 0)

INSERT INTO IO_SOCCode (Code, Description, IsDefault) VALUES
    ('11', 'Management', 0), ('111', 'Top executives', 0), ('1110', 'Operations managers', 0), ('113', 'Operations specialties', 0),
    ('1130', 'Administrative services managers', 0), ('13', 'Business and finance', 0), ('132', 'Financial specialists', 0),
    ('1320', 'Accountants and auditors', 0), ('15', 'Computer and mathematics', 0), ('151', 'Computer occupations', 0),
    ('1512', 'User support specialists', 0), ('1513', 'Software developers', 0), ('29', 'Health care practitioners', 0),
    ('291', 'Diagnosing and treating', 0), ('2911', 'Registered nurses', 0), ('292', 'Health technologists', 0),
    ('2920', 'Licensed practical nurses', 0), ('43', 'Office and administrative support', 0), ('433', 'Financial clerks', 0),
    ('4330', 'Bookkeeping clerks', 0), ('434', 'Information and record clerks', 0), ('4340', 'Customer service representatives', 0),
    ('4341', 'Receptionists', 0), ('436', 'Secretaries', 0), ('4360', 'Administrative assistants', 0), ('439', 'Other office workers', 0),
    ('4390', 'Office clerks', 0), ('49', 'Installation and repair', 0), ('499', 'Other repair workers', 0), ('4990', 'Maintenance workers', 0),
    ('51', 'Production', 0), ('512', 'Assemblers', 0), ('5120', 'Team assemblers', 0), ('514', 'Metal workers', 0), ('5140', 'Machinists', 0),
    ('5141', 'Welders', 0), ('53', 'Transportation and material moving', 0), ('533', 'Motor vehicle operators', 0), ('5330', 'Truck drivers', 0),
    ('537', 'Material movers', 0), ('5370', 'Forklift operators', 0), ('5371', 'Laborers', 0), ('5372', 'Packers', 0)
GO

-- Payroll, health care and ledger

INSERT INTO CodeAIMTransferStatus (Code, Description, IsDefault) VALUES
    ('0', 'Editing', 1), ('7', 'Proofing OK', 0), ('1', 'Approved', 0), ('351', 'Handed to ADP', 0), ('8', 'Errors found', 0), ('9', 'Posted', 0),
    ('N/A', 'Not applicable', 0)

INSERT INTO CodePayType (Code, Description, IsDefault) VALUES
    ('REG', 'Regular', 1), ('OT', 'Overtime', 0), ('DT', 'Doubletime', 0), ('SAL', 'Salary', 0)

INSERT INTO CodePRCostMethod (Code, Description, IsDefault) VALUES
    ('N', 'None', 1), ('P', 'Percent', 0)

INSERT INTO CodePRDeduction (Code, Description, IsDefault) VALUES
    ('UNI', 'Uniforms', 0), ('ADV', 'Advance', 0), ('GAR', 'Garnishment', 0), ('401K', 'Retirement plan', 0)

INSERT INTO CodePREthnicOrigin (Code, Description, IsDefault) VALUES
    ('X', 'Not disclosed', 1), ('A', 'Asian', 0), ('B', 'Black or African American', 0), ('H', 'Hispanic or Latino', 0),
    ('I', 'American Indian or Alaska Native', 0), ('P', 'Pacific Islander', 0), ('T', 'Two or more races', 0), ('W', 'White', 0)

INSERT INTO CodePRFilingEIC (Code, Description, IsDefault) VALUES
    ('NONE', 'Not eligible', 1), ('SNGL', 'Single', 0), ('MAR1', 'Married, one certificate', 0), ('MAR2', 'Married, both certificates', 0)

INSERT INTO CodePRGender (Code, Description, IsDefault) VALUES
    ('F', 'Female', 0), ('M', 'Male', 0), ('X', 'Not disclosed', 1)

INSERT INTO CodePRLocal (Code, Description, IsDefault) VALUES
    ('NONE', 'No local tax', 1)

INSERT INTO CodePRMaritalStatus (Code, Description, IsDefault) VALUES
    ('S', 'Single', 1), ('M', 'Married', 0), ('D', 'Divorced', 0), ('W', 'Widowed', 0)

INSERT INTO CodePRPAPSD (Code, Description, IsDefault) VALUES
    ('NONE', 'Not in Pennsylvania', 1)

INSERT INTO ESSENTIALSTAFFCARE_LOCATION_TYPES (Code, Description, IsDefault) VALUES
    ('B', 'Branch', 0), ('T', 'Tax group', 1)

INSERT INTO GL_BATCH_FREQUENCY (Code, Description, IsDefault) VALUES
    ('S', 'Single use', 1), ('W', 'Weekly', 0), ('M', 'Monthly', 0), ('Y', 'Yearly', 0)

INSERT INTO GL_BATCH_STATUS (Code, Description, IsDefault) VALUES
    ('O', 'Open', 1), ('A', 'Approved', 0), ('P', 'Posted', 0)

INSERT INTO GL_CHECKBOOK_CATEGORY (Code, Description, IsDefault) VALUES
    (0, 'None', 0), (1, 'Payroll', 0), (2, 'Payables', 0), (3, 'Deposits', 0)

INSERT INTO GL_JOURNAL_TYPE (Code, Description, IsDefault) VALUES
    ('GEN', 'General journal', 1), ('PR', 'Payroll', 0), ('AR', 'Receivables', 0), ('AP', 'Payables', 0)

INSERT INTO HEALTHCARE_ACA_ADMIN_STATUSES (Code, Description, IsDefault) VALUES
    ('N', 'Not started', 1), ('P', 'In administrative period', 0), ('C', 'Completed', 0)

INSERT INTO HEALTHCARE_ACA_CLASSIFICATIONS (Code, Description, IsDefault) VALUES
    ('V', 'Variable hours', 1), ('F', 'Full-time', 0), ('P', 'Part-time', 0), ('S', 'Seasonal', 0)

INSERT INTO HEALTHCARE_COVERAGE_STATUSES (Code, Description, IsDefault) VALUES
    ('N', 'Not covered', 1), ('C', 'Covered', 0), ('D', 'Declined', 0), ('T', 'Terminated', 0)

INSERT INTO HEALTHCARE_ELIGIBILITY_STATUSES (Code, Description, IsDefault) VALUES
    ('N', 'Not eligible', 1), ('E', 'Eligible', 0), ('M', 'Being measured', 0)

INSERT INTO HEALTHCARE_HCD_REASONS (Code, Description, IsDefault) VALUES
    ('DEC', 'Declined the offer', 1), ('OTH', 'Covered elsewhere', 0)

INSERT INTO HEALTHCARE_HCE_REASONS (Code, Description, IsDefault) VALUES
    ('HRS', 'Worked the hours', 1), ('NEW', 'Hired full-time', 0)

INSERT INTO IO_PayGrade (Code, Description, IsDefault) VALUES
    ('A', 'Grade A', 1), ('B', 'Grade B', 0), ('C', 'Grade C', 0)
GO

-- Everything else

INSERT INTO CodeGeoCountry (Code, Description, IsDefault) VALUES
    ('US', 'United States', 1), ('CA', 'Canada', 0), ('MX', 'Mexico', 0)

INSERT INTO CodeQueryFormat (Code, Description, IsDefault) VALUES
    (1, 'Spreadsheet', 0), (2, 'Text file', 1), (3, 'Text file without headers', 0)

INSERT INTO CodeResumeStatus (Code, Description, IsDefault) VALUES
    ('SNT', 'Sent', 1), ('REC', 'Received', 0), ('REV', 'Under review', 0), ('INT', 'Interview', 0), ('REJ', 'Not interested', 0)

INSERT INTO DAYOFWEEK (Code, Description, IsDefault) VALUES
    ('1', 'Sunday', 0), ('2', 'Monday', 0), ('3', 'Tuesday', 0), ('4', 'Wednesday', 0), ('5', 'Thursday', 0), ('6', 'Friday', 0), ('7', 'Saturday', 0)

INSERT INTO IO_ContactCallClass (Code, Description, IsDefault) VALUES
    ('PRO', 'Prospecting', 1), ('SRV', 'Service call', 0), ('VIS', 'Sales visit', 0), ('PRE', 'Presentation', 0), ('CLS', 'Closing', 0)

INSERT INTO IO_HistoryMethod (Code, Description, IsDefault) VALUES
    ('V', 'Verbal', 1), ('W', 'Written', 0), ('P', 'In person', 0), ('E', 'E-mail', 0), ('S', 'Text message', 0)

INSERT INTO IO_Month (Code, Description, IsDefault) VALUES
    ('01', 'January', 0), ('02', 'February', 0), ('03', 'March', 0), ('04', 'April', 0), ('05', 'May', 0), ('06', 'June', 0), ('07', 'July', 0),
    ('08', 'August', 0), ('09', 'September', 0), ('10', 'October', 0), ('11', 'November', 0), ('12', 'December', 0)
GO

INSERT INTO IO_IndustryCode (Code, Description, IsDefault) VALUES
    ('0', 'Agriculture', 0), ('01', 'Crops', 0), ('1', 'Mining and construction', 0), ('15', 'Building construction', 0),
    ('152', 'Residential building', 0), ('1521', 'Home builders', 0), ('17', 'Special trades', 0), ('173', 'Electrical work', 0),
    ('1731', 'Electrical contractors', 0), ('2', 'Manufacturing, consumables', 0), ('20', 'Food products', 0), ('205', 'Bakery products', 0),
    ('2051', 'Bread and cake', 0), ('27', 'Printing and publishing', 0), ('275', 'Commercial printing', 0), ('2752', 'Lithographic printing', 0),
    ('28', 'Chemicals', 0), ('283', 'Drugs', 0), ('2834', 'Pharmaceuticals', 0), ('3', 'Manufacturing, durables', 0),
    ('30', 'Rubber and plastics', 0), ('308', 'Plastics products', 0), ('3089', 'Plastics parts', 0), ('34', 'Metal products', 0),
    ('344', 'Structural metal', 0), ('3441', 'Fabricated structures', 0), ('35', 'Machinery', 0), ('359', 'Industrial machinery', 0),
    ('3599', 'Machine shops', 0), ('36', 'Electronics', 0), ('367', 'Components', 0), ('3672', 'Circuit boards', 0),
    ('37', 'Transportation equipment', 0), ('371', 'Motor vehicles', 0), ('3714', 'Motor vehicle parts', 0), ('4', 'Transportation and utilities', 0),
    ('42', 'Trucking and warehousing', 0), ('421', 'Trucking', 0), ('4213', 'Long-distance trucking', 0), ('422', 'Warehousing', 0),
    ('4225', 'General warehouses', 0), ('48', 'Communications', 0), ('481', 'Telephone', 0), ('4813', 'Telephone carriers', 0), ('5', 'Trade', 0),
    ('50', 'Wholesale, durable goods', 0), ('506', 'Electrical goods', 0), ('5063', 'Electrical supplies', 0), ('53', 'General merchandise', 0),
    ('531', 'Department stores', 0), ('5311', 'Department store chains', 0), ('58', 'Restaurants', 0), ('581', 'Eating places', 0),
    ('5812', 'Restaurants and caterers', 0), ('6', 'Finance and real estate', 0), ('60', 'Banks', 0), ('602', 'Commercial banks', 0),
    ('6021', 'National banks', 0), ('63', 'Insurance', 0), ('631', 'Life insurance', 0), ('6311', 'Life insurers', 0), ('7', 'Services', 0),
    ('70', 'Hotels', 0), ('701', 'Hotels and motels', 0), ('7011', 'Hotels', 0), ('73', 'Business services', 0), ('737', 'Computer services', 0),
    ('7371', 'Programming services', 0), ('8', 'Professional services', 0), ('80', 'Health services', 0), ('801', 'Physicians', 0),
    ('8011', 'Offices of physicians', 0), ('806', 'Hospitals', 0), ('8062', 'General hospitals', 0), ('81', 'Legal services', 0),
    ('811', 'Law offices', 0), ('8111', 'Law firms', 0), ('82', 'Education', 0), ('821', 'Schools', 0), ('8211', 'School districts', 0),
    ('87', 'Accounting and engineering', 0), ('872', 'Accounting', 0), ('8721', 'Accounting firms', 0), ('9', 'Government', 0),
    ('91', 'General government', 0), ('919', 'General government offices', 0), ('9199', 'Municipal offices', 0)

INSERT INTO IO_Skill (Code, Description, IsDefault) VALUES
    ('A', 'Office', 0), ('A01', 'Typing', 0), ('A0101', 'Typing 40 to 59 words a minute', 0), ('A0102', 'Typing 60 words a minute and more', 0),
    ('A02', 'Word processing', 0), ('A03', 'Spreadsheets', 0), ('A0301', 'Pivot tables', 0), ('A04', 'Presentations', 0),
    ('A05', 'Filing and records', 0), ('A06', 'Multi-line telephone', 0), ('A07', 'Data entry', 0), ('A0701', 'Ten-key by touch', 0),
    ('A08', 'Scheduling and travel', 0), ('B', 'Accounting', 0), ('B01', 'Accounts payable', 0), ('B02', 'Accounts receivable', 0),
    ('B03', 'Payroll', 0), ('B04', 'General ledger', 0), ('B05', 'Bank reconciliation', 0), ('B06', 'Collections', 0), ('B07', 'Tax preparation', 0),
    ('C', 'Customer service', 0), ('C01', 'Inbound calls', 0), ('C02', 'Outbound calls', 0), ('C03', 'Order entry', 0), ('C04', 'Retail cashier', 0),
    ('C05', 'Spanish, fluent', 0), ('C06', 'Complaint handling', 0), ('D', 'Warehouse', 0), ('D01', 'Forklift, sit-down', 0),
    ('D02', 'Forklift, stand-up', 0), ('D03', 'Order picking', 0), ('D04', 'Shipping and receiving', 0), ('D05', 'Inventory control', 0),
    ('D06', 'Packing', 0), ('D07', 'Loading and unloading', 0), ('E', 'Production', 0), ('E01', 'Assembly', 0), ('E0101', 'Soldering', 0),
    ('E02', 'Machine operation', 0), ('E03', 'Quality inspection', 0), ('E04', 'Blueprint reading', 0), ('E05', 'Injection molding', 0),
    ('E06', 'Food production', 0), ('F', 'Skilled trades', 0), ('F01', 'Welding', 0), ('F0101', 'MIG welding', 0), ('F0102', 'TIG welding', 0),
    ('F02', 'CNC machining', 0), ('F0201', 'CNC programming', 0), ('F03', 'Electrical', 0), ('F04', 'Plumbing', 0), ('F05', 'Heating and air', 0),
    ('F06', 'Industrial maintenance', 0), ('F07', 'Carpentry', 0), ('G', 'Driving', 0), ('G01', 'Class A license', 0), ('G02', 'Class B license', 0),
    ('G03', 'Local delivery', 0), ('G04', 'Hazardous materials endorsement', 0), ('H', 'Information technology', 0), ('H01', 'Help desk', 0),
    ('H02', 'Desktop support', 0), ('H03', 'Network administration', 0), ('H04', 'Database administration', 0), ('H05', 'Web development', 0),
    ('H0501', 'JavaScript', 0), ('H06', 'C++', 0), ('H07', 'SQL', 0), ('H08', 'Project management', 0), ('I', 'Health care', 0),
    ('I01', 'Medical billing', 0), ('I02', 'Medical coding', 0), ('I03', 'Certified nursing assistant', 0), ('I04', 'Licensed practical nurse', 0),
    ('I05', 'Registered nurse', 0), ('I06', 'Phlebotomy', 0), ('I07', 'Front desk, medical', 0), ('J', 'Hospitality', 0), ('J01', 'Housekeeping', 0),
    ('J02', 'Food service', 0), ('J03', 'Line cook', 0), ('J04', 'Banquets', 0), ('J05', 'Janitorial', 0), ('K', 'Sales', 0),
    ('K01', 'Inside sales', 0), ('K02', 'Outside sales', 0), ('K03', 'Account management', 0), ('L', 'Legal', 0), ('L01', 'Legal assistant', 0),
    ('L02', 'Paralegal', 0), ('L03', 'Court filing', 0)
GO

INSERT INTO CodeGeoState (StateCode, Description, FIPSState, IsDefault) VALUES
    ('AL', 'Alabama', '01', 0), ('AK', 'Alaska', '02', 0), ('AZ', 'Arizona', '04', 0), ('AR', 'Arkansas', '05', 0), ('CA', 'California', '06', 0),
    ('CO', 'Colorado', '08', 0), ('CT', 'Connecticut', '09', 0), ('DE', 'Delaware', '10', 0), ('DC', 'District of Columbia', '11', 0),
    ('FL', 'Florida', '12', 0), ('GA', 'Georgia', '13', 0), ('HI', 'Hawaii', '15', 0), ('ID', 'Idaho', '16', 0), ('IL', 'Illinois', '17', 0),
    ('IN', 'Indiana', '18', 0), ('IA', 'Iowa', '19', 0), ('KS', 'Kansas', '20', 0), ('KY', 'Kentucky', '21', 0), ('LA', 'Louisiana', '22', 0),
    ('ME', 'Maine', '23', 0), ('MD', 'Maryland', '24', 0), ('MA', 'Massachusetts', '25', 0), ('MI', 'Michigan', '26', 0),
    ('MN', 'Minnesota', '27', 0), ('MS', 'Mississippi', '28', 0), ('MO', 'Missouri', '29', 0), ('MT', 'Montana', '30', 0),
    ('NE', 'Nebraska', '31', 0), ('NV', 'Nevada', '32', 0), ('NH', 'New Hampshire', '33', 0), ('NJ', 'New Jersey', '34', 0),
    ('NM', 'New Mexico', '35', 0), ('NY', 'New York', '36', 0), ('NC', 'North Carolina', '37', 0), ('ND', 'North Dakota', '38', 0),
    ('OH', 'Ohio', '39', 0), ('OK', 'Oklahoma', '40', 0), ('OR', 'Oregon', '41', 0), ('PA', 'Pennsylvania', '42', 0), ('RI', 'Rhode Island', '44', 0),
    ('SC', 'South Carolina', '45', 0), ('SD', 'South Dakota', '46', 0), ('TN', 'Tennessee', '47', 0), ('TX', 'Texas', '48', 0),
    ('UT', 'Utah', '49', 0), ('VT', 'Vermont', '50', 0), ('VA', 'Virginia', '51', 0), ('WA', 'Washington', '53', 0), ('WV', 'West Virginia', '54', 0),
    ('WI', 'Wisconsin', '55', 0), ('WY', 'Wyoming', '56', 0)

-- What the built-in payroll withholds of each earning for the state, in percent. Without a row there: nothing.
INSERT INTO CodePRState (Code, Description, Withholding)
SELECT StateCode, Description, ISNULL(TAX.Withholding, 0)
FROM CodeGeoState LEFT JOIN (VALUES
    ('AL', 5.00), ('AZ', 2.50), ('AR', 3.90), ('CA', 6.00), ('CO', 4.40), ('CT', 5.00), ('DE', 5.55), ('DC', 6.50), ('GA', 5.39), ('HI', 7.60),
    ('ID', 5.70), ('IL', 4.95), ('IN', 3.05), ('IA', 3.80), ('KS', 5.58), ('KY', 4.00), ('LA', 3.00), ('ME', 6.75), ('MD', 4.75), ('MA', 5.00),
    ('MI', 4.25), ('MN', 6.80), ('MS', 4.40), ('MO', 4.70), ('MT', 5.90), ('NE', 5.20), ('NJ', 5.53), ('NM', 4.70), ('NY', 5.50), ('NC', 4.25),
    ('ND', 1.95), ('OH', 2.75), ('OK', 4.75), ('OR', 8.75), ('PA', 3.07), ('RI', 3.75), ('SC', 6.00), ('UT', 4.55), ('VT', 3.35), ('VA', 5.75),
    ('WV', 4.44), ('WI', 5.00)) TAX (State, Withholding) ON TAX.State = StateCode

INSERT INTO CodePRStateUC (Code, Description) SELECT StateCode, Description FROM CodeGeoState
GO

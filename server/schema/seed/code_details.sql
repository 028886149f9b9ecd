-- Codes that carry more than a description.

-- Class GEN: any record; CP: steps of a career order; EM: employees only; DND: written by the system, never offered.
INSERT INTO IO_HistoryEvent (Code, Description, CodeClass, IsDefault, IsQOROnly) VALUES
    ('GC', 'General comment', 'GEN', 1, 1), ('CR', 'Call report', 'GEN', 0, 1), ('FU', 'Follow-up', 'GEN', 0, 1),
    ('IN', 'Interview', 'GEN', 0, 0), ('AP', 'Appointment', 'GEN', 0, 0), ('PC', 'Performance call', 'GEN', 0, 0),
    ('CP', 'Complaint', 'GEN', 0, 0), ('CK', 'Check-in on first day', 'GEN', 0, 0), ('AO', 'Assignment offer', 'GEN', 0, 1),
    ('EA', 'End of assignment', 'GEN', 0, 1), ('RS', 'Resume sent', 'GEN', 0, 1), ('EC', 'E-mail campaign', 'GEN', 0, 0),
    ('HL', 'Hot list', 'GEN', 0, 1), ('WN', 'Warning', 'GEN', 0, 0), ('RC', 'Reference checked', 'GEN', 0, 0),
    ('HCA', 'Health coverage accepted', 'GEN', 0, 1), ('HCC', 'Health coverage ended', 'GEN', 0, 1),
    ('HCD', 'Health coverage declined', 'GEN', 0, 1), ('HCE', 'Health coverage eligible', 'GEN', 0, 1),
    ('HCN', 'Health coverage not offered', 'GEN', 0, 1), ('HCO', 'Health coverage offered', 'GEN', 0, 1),
    ('ACA', 'Health care class changed', 'EM', 0, 1), ('NQ', 'Not qualified', 'CP', 0, 1), ('PR', 'Present candidate', 'CP', 0, 1),
    ('CI', 'Customer interview', 'CP', 0, 1), ('SI', 'Second interview', 'CP', 0, 1), ('MO', 'Make offer', 'CP', 0, 1),
    ('FO', 'Fall off', 'CP', 0, 1), ('GI', 'Get more information', 'CP', 0, 1), ('PF', 'Planned contact', 'GEN', 0, 1),
    ('?', 'Saved by the system', 'DND', 0, 1)

INSERT INTO IO_ServiceArea (Code, Description, Type, IsDefault) VALUES
    ('CL', 'Clerical', 'T', 1), ('IN', 'Industrial', 'T', 0), ('TE', 'Technical', 'T', 0), ('ME', 'Medical', 'T', 0), ('HO', 'Hospitality', 'T', 0),
    ('PR', 'Professional', 'P', 0), ('EX', 'Executive', 'P', 0)

INSERT INTO IO_EducationDegree (Code, Description, Degree_Weight, IsDefault) VALUES
    ('N', 'No degree', 0, 0), ('HS', 'High school diploma', 1, 0), ('GED', 'General equivalency diploma', 1, 0), ('CER', 'Certificate', 2, 0),
    ('AA', 'Associate degree', 3, 0), ('BA', 'Bachelor of arts', 4, 0), ('BS', 'Bachelor of science', 4, 0), ('MA', 'Master''s degree', 5, 0),
    ('MBA', 'Master of business administration', 5, 0), ('PHD', 'Doctorate', 6, 0)

INSERT INTO IO_DivisionLevel (Code, Description, Upper_Bound, Auto_Planning_Count, IsDefault) VALUES
    ('P', 'Prospect', 0, 12, 1), ('C', 'Under 50,000 a year', 50000, 6, 0), ('B', '50,000 to 250,000 a year', 250000, 12, 0),
    ('A', 'Over 250,000 a year', 99999999, 24, 0)

INSERT INTO IO_DOTCode (DOT_Code, DOT_Title) VALUES
    ('201362030', 'Secretary'), ('209562010', 'Clerk, general'), ('210382014', 'Bookkeeper'), ('216482010', 'Accounting clerk'),
    ('237367038', 'Receptionist'), ('239362014', 'Customer service representative'), ('203582054', 'Data entry clerk'),
    ('222387050', 'Shipping and receiving clerk'), ('921683050', 'Forklift operator'), ('922687058', 'Laborer, stores'),
    ('706684022', 'Assembler, small products'), ('600280022', 'Machinist'), ('609362010', 'CNC machine operator'),
    ('819384010', 'Welder, combination'), ('824261010', 'Electrician'), ('637261014', 'Heating and air conditioning mechanic'),
    ('638281014', 'Maintenance mechanic'), ('904383010', 'Tractor-trailer truck driver'), ('906683022', 'Truck driver, light'),
    ('920587018', 'Packager, hand'), ('323687014', 'Housekeeper'), ('313361014', 'Cook'), ('311677018', 'Food service worker'),
    ('382664010', 'Janitor'), ('032262010', 'User support analyst'), ('030162010', 'Computer programmer'), ('079374014', 'Licensed practical nurse'),
    ('355674014', 'Nurse assistant'), ('079362014', 'Medical records clerk'), ('119267026', 'Paralegal'), ('201362010', 'Legal secretary'),
    ('290477014', 'Sales clerk'), ('259357010', 'Sales representative')

INSERT INTO IO_Credential (Code, Description, IsIssueDateRequired, IsExpirationDateRequired, DefaultRestrictAssignment, DefaultAlertUponExpiration, DefaultAlertDays) VALUES
    ('D', 'Driving', 0, 0, 0, 0, 0), ('D01', 'Driver''s license', 0, 1, 0, 1, 30), ('D02', 'Commercial driver''s license, class A', 1, 1, 1, 1, 60),
    ('D03', 'Commercial driver''s license, class B', 1, 1, 1, 1, 60), ('M', 'Medical', 0, 0, 0, 0, 0),
    ('M01', 'Certified nursing assistant', 1, 1, 1, 1, 60), ('M02', 'Licensed practical nurse', 1, 1, 1, 1, 60),
    ('M03', 'Registered nurse', 1, 1, 1, 1, 60), ('M04', 'CPR certificate', 1, 1, 0, 1, 30), ('S', 'Safety', 0, 0, 0, 0, 0),
    ('S01', 'Forklift certificate', 1, 1, 1, 1, 30), ('S02', 'Ten-hour safety course', 1, 0, 0, 0, 0), ('T', 'Trades', 0, 0, 0, 0, 0),
    ('T01', 'Welding certificate', 1, 1, 0, 1, 30), ('T02', 'Electrician''s license', 1, 1, 1, 1, 60)

INSERT INTO IO_AssignmentRequirements (Code, Description, SystemCode, IsTempBuddyRequirement, IsDefault) VALUES
    ('B', 'Background', NULL, 0, 0), ('B01', 'Criminal background check', 'BGC', 0, 0), ('B02', 'Motor vehicle record', NULL, 0, 0),
    ('D', 'Drug screen', NULL, 0, 0), ('D01', 'Five-panel drug screen', 'DRG', 0, 0), ('D02', 'Ten-panel drug screen', 'DRG', 0, 0),
    ('O', 'On site', NULL, 0, 0), ('O01', 'Safety orientation', 'ORI', 0, 1), ('O02', 'Steel-toed shoes', NULL, 0, 0),
    ('O03', 'Confidentiality agreement', NULL, 0, 0), ('O04', 'Own transportation', NULL, 0, 0)

INSERT INTO IO_Salutation (Literal, Code, Description, IsDefault) VALUES
    ('Mr.', 'MR', 'Mr.', 0), ('Ms.', 'MS', 'Ms.', 1), ('Mrs.', 'MRS', 'Mrs.', 0), ('Dr.', 'DR', 'Dr.', 0)

INSERT INTO IO_Title (Literal, Code, Description, IsDefault) VALUES
    ('Accounting Manager', 'Accounting Manager', 'Accounting Manager', 0), ('Controller', 'Controller', 'Controller', 0),
    ('Human Resources Manager', 'Human Resources Manager', 'Human Resources Manager', 0), ('Office Manager', 'Office Manager', 'Office Manager', 1),
    ('Operations Manager', 'Operations Manager', 'Operations Manager', 0), ('Owner', 'Owner', 'Owner', 0),
    ('Plant Manager', 'Plant Manager', 'Plant Manager', 0), ('President', 'President', 'President', 0),
    ('Production Supervisor', 'Production Supervisor', 'Production Supervisor', 0), ('Purchasing Agent', 'Purchasing Agent', 'Purchasing Agent', 0),
    ('Shift Supervisor', 'Shift Supervisor', 'Shift Supervisor', 0), ('Warehouse Manager', 'Warehouse Manager', 'Warehouse Manager', 0)

INSERT INTO CodeSMSCarrier (Code, Description, DomainName, IsDefault) VALUES
    ('A', 'Carrier A', 'sms-a.example.com', 0), ('B', 'Carrier B', 'sms-b.example.com', 0), ('C', 'Carrier C', 'sms-c.example.com', 0)

INSERT INTO CodeOrderPipelineStage (Code, Description, Probability_Min, Probability_Max, IsDefault, Is_Lost) VALUES
    ('LED', 'Lead', 0, 19, 1, 0), ('QUA', 'Qualified', 20, 49, 0, 0), ('PRO', 'Proposal', 50, 79, 0, 0), ('NEG', 'Negotiation', 80, 99, 0, 0),
    ('WON', 'Won', 100, 100, 0, 0), ('LST', 'Lost', 0, 0, 0, 1)

INSERT INTO CodeCareerGuarantee (Code, Description, NumOfDays, IsDefault) VALUES
    ('N', 'No guarantee', 0, 0), ('30', '30 days', 30, 0), ('60', '60 days', 60, 0), ('90', '90 days', 90, 1)

INSERT INTO CodeRMPaymentTerms (Code, Description, IsDefault, DueType, DueDays, DiscountType, DiscountDays, DiscountCalc, DiscountAmount, DiscountPercent) VALUES
    ('NET10', 'Net 10 days', 0, '1', 10, '4', 0, '1', 0, 0), ('NET30', 'Net 30 days', 1, '1', 30, '4', 0, '1', 0, 0),
    ('NET45', 'Net 45 days', 0, '1', 45, '4', 0, '1', 0, 0), ('2/10 NET30', '2 percent in 10 days, net 30', 0, '1', 30, '1', 10, '1', 0, 2),
    ('RECEIPT', 'Due on receipt', 0, '4', 0, '4', 0, '1', 0, 0)

INSERT INTO CodeRMInvoiceFormat (Code, Description, CrystalRPT, FormDescription, IsDefault) VALUES
    ('STD', 'Standard invoice', 'INVOICE', 'Plain paper', 1), ('DET', 'Invoice by time slip', 'INVDETL', 'Plain paper', 0),
    ('SUM', 'Summary invoice', 'INVSUMM', 'Plain paper', 0)

INSERT INTO CodePayBill (Code, Description, EarningsType, SortOrder, Occurrences, IsShowOnOMAndOA, IsAmountOnly, IsCopyPay, Is_ACA_Fee_Related, ACA_Fee_Copy_BillUnits_Code, IsDefault) VALUES
    ('REG', 'Regular hours', 'RG', 1, 1, 0, 0, 1, 0, NULL, 1), ('OT', 'Overtime', 'OT', 2, 1, 0, 0, 1, 0, NULL, 0),
    ('DT', 'Doubletime', 'DT', 3, 1, 0, 0, 1, 0, NULL, 0), ('HOL', 'Holiday', 'RG', 4, 1, 1, 0, 1, 0, NULL, 0),
    ('TRN', 'Training', 'RG', 5, 1, 1, 0, 0, 0, NULL, 0), ('VAC', 'Vacation', 'MSC', 6, 1, 0, 0, 0, 0, NULL, 0),
    ('SICK', 'Sick time', 'MSC', 7, 1, 0, 0, 0, 0, NULL, 0), ('BON', 'Bonus', 'MSC', 9, 1, 1, 1, 0, 0, NULL, 0),
    ('EXP', 'Expenses', 'EX', 10, 9, 1, 1, 1, 0, NULL, 0), ('MIL', 'Mileage', 'EX', 11, 9, 1, 0, 1, 0, NULL, 0),
    ('CAREER', 'Career placement fee', 'CF', 20, 1, 0, 1, 0, 0, NULL, 0), ('ACA', 'Health care fee', 'AC', 8, 1, 0, 0, 0, 1, 'REG', 0)

INSERT INTO CodePRCheckHandling (Code, Description, IsVisible, IsDefault) VALUES
    ('MAIL', 'Mail to the employee', 1, 0), ('BRANCH', 'Hold at the branch', 1, 0), ('DD', 'Direct deposit', 1, 1),
    ('CUST', 'Deliver to the customer', 0, 0)

INSERT INTO CodePRFilingFED (Code, Description, W42020_FederalTaxMethodOnly, IsDefault) VALUES
    ('S', 'Single', 0, 1), ('M', 'Married', 0, 0), ('MS', 'Married, withhold as single', 0, 0), ('HH', 'Head of household', 1, 0),
    ('EX', 'Exempt', 0, 0)

-- States without an income tax or with one rate for all don't ask.
INSERT INTO CodePRFilingStatus (TaxCode, FilingStatus, Description, IsDefault)
SELECT Code, FilingStatus, FILING.Description, FILING.IsDefault
FROM CodePRState INNER JOIN (VALUES (1, 'S', 'Any status', 1), (0, 'S', 'Single', 1), (0, 'M', 'Married', 0), (0, 'MS', 'Married, withhold as single', 0))
         FILING (IsForAll, FilingStatus, Description, IsDefault)
         ON IsForAll = CASE WHEN Withholding = 0 OR Code IN ('AZ', 'CO', 'GA', 'ID', 'IL', 'IN', 'IA', 'KY', 'LA', 'MA', 'MI', 'MS', 'NC', 'PA', 'UT') THEN 1 ELSE 0 END

INSERT INTO CodeSick (Code, Description50, Inactive, IsDefault) VALUES
    ('S40', '40 hours a year', 0, 1), ('S24', '24 hours a year', 0, 0)

INSERT INTO CodeVacation (Code, Description50, Inactive, IsDefault) VALUES
    ('V40', '40 hours after a year', 0, 1), ('V80', '80 hours after three years', 0, 0)

INSERT INTO CodeTBCategories (Description, Billing_Code, IsDefault) VALUES
    ('Clerical', 'GCLK', 1), ('Warehouse', 'WHSE', 0)

INSERT INTO CodeTBHourRules (Description, PayBillCode, IsDefault) VALUES
    ('Standard hours', 'REG', 1), ('Over 40 hours', 'OT', 0)

INSERT INTO HEALTHCARE_HCA_REASONS (Code, Description, IsMinimumEssentialCoverage, IsDefault) VALUES
    ('MEC', 'Minimum essential coverage', 1, 1), ('MVP', 'Minimum value plan', 0, 0)

INSERT INTO HEALTHCARE_HCC_REASONS (Code, Description, IsTerminated, IsDefault) VALUES
    ('END', 'Employment ended', 1, 1), ('REQ', 'At the employee''s request', 0, 0), ('NPY', 'Premium not paid', 0, 0)

INSERT INTO HEALTHCARE_HCN_REASONS (Code, Description, No_Offer_Code, IsDefault) VALUES
    ('WAI', 'In the waiting period', '2D', 1), ('PT', 'Part-time', '2B', 0)

INSERT INTO HEALTHCARE_HCO_REASONS (Code, Description, Offer_Code, Employee_Premium_Share, IsDefault) VALUES
    ('EMP', 'Employee only', '1B', 95.0, 1), ('FAM', 'Employee and family', '1E', 240.0, 0)

INSERT INTO AR_INVOICE_DELIVERY_METHODS (Delivery_Method, Delivery_Method_Description) VALUES
    ('PRT', 'Print'), ('EML', 'E-mail')

INSERT INTO AccountingSummaryAdjustmentReasons (Reason_ID, Reason) VALUES
    (1, 'Rate corrected'), (2, 'Hours corrected'), (3, 'Goodwill')
GO

INSERT INTO CFG_EmployeeInterview (Question_ID, Category, Sequence, Question_Short, Question_Long, Prompt) VALUES
    ('1', 'GEN', 1, 'Why this agency', 'What brought you to us today?', 'Listen for other agencies the person works with.'),
    ('2', 'GEN', 2, 'Kind of work', 'What kind of work would you like to do, and what would you rather not do?', 'Note the shifts and places that were named.'),
    ('3', 'EXP', 1, 'Last position', 'Tell me about your last job. What did a normal day look like?', 'Ask for machines, programs and numbers.'),
    ('4', 'EXP', 2, 'Reason for leaving', 'Why did you leave, and would they have you back?', 'Compare with the application.'),
    ('5', 'SKL', 1, 'Strongest skill', 'Which of your skills is the strongest, and where did you use it?', 'Add it to the skill list.'),
    ('6', 'SKL', 2, 'New things', 'What have you learned on your own in the last year?', NULL),
    ('7', 'SAF', 1, 'Accidents', 'Have you had an accident at work? What happened?', 'Do not ask about medical details.'),
    ('8', 'SAF', 2, 'Protective equipment', 'Which protective equipment have you worked with?', NULL),
    ('9', 'AVL', 1, 'Start', 'How soon could you start, and for how long?', 'Fill in the availability page.'),
    ('10', 'AVL', 2, 'Getting there', 'How would you get to work at six in the morning?', NULL),
    ('11', 'CAR', 1, 'In two years', 'What would you like to be doing in two years?', NULL),
    ('12', 'CAR', 2, 'Permanent work', 'Would you accept a permanent position? At what salary?', NULL)

INSERT INTO ContactEventMaster (Event_ID, Description, Frequency, Audience, Unit_Description, Unit_Cost, Unit_Postage) VALUES
    ('00000001', 'Holiday card', 'Y', 'All active contacts', 'Card', 1.2, 0.66),
    ('00000002', 'Salary guide', 'Y', 'Contacts of career orders', 'Booklet', 4.5, 2.1),
    ('00000003', 'Golf outing', 'Y', 'Contacts of our largest customers', 'Seat', 85.0, 0)

INSERT INTO ChartToServiceArea (ServiceArea, SkillChart, Sequence) VALUES
    ('CL', 'CLER', 1), ('IN', 'INDU', 1), ('TE', 'TECH', 1), ('ME', 'MEDI', 1), ('HO', 'HOSP', 1)

INSERT INTO SkillToChart (SkillChart, SkillCode, SkillName) VALUES
    ('CLER', 'A02', 'Word processing'), ('CLER', 'A03', 'Spreadsheets'), ('CLER', 'A06', 'Answering phones'), ('INDU', 'D01', 'Forklift'),
    ('INDU', 'D03', 'Picking orders'), ('INDU', 'E01', 'Assembly'), ('TECH', 'F01', 'Welding'), ('TECH', 'F02', 'CNC machining'),
    ('MEDI', 'I03', 'Nursing assistant'), ('MEDI', 'I07', 'Front desk'), ('HOSP', 'J02', 'Serving food'), ('HOSP', 'J03', 'Cooking')

-- Words of résumés that tell a skill; each belongs to one only.
INSERT INTO IO_CodeKeyword (SkillCode, Keyword) VALUES
    ('A01', 'typing'), ('A01', 'typist'), ('A0101', 'typing 40 wpm'), ('A0101', 'typing 45 wpm'), ('A0101', 'typing 50 wpm'),
    ('A0101', 'typing 55 wpm'), ('A0102', 'typing 60 wpm'), ('A0102', 'typing 65 wpm'), ('A0102', 'typing 70 wpm'), ('A0102', 'typing 75 wpm'),
    ('A0102', 'typing 80 wpm'), ('A02', 'word processing'), ('A02', 'Microsoft Word'), ('A02', 'MS Word'), ('A02', 'Word'), ('A02', 'WordPerfect'),
    ('A02', 'typed letters'), ('A03', 'spreadsheet'), ('A03', 'spreadsheets'), ('A03', 'Excel'), ('A03', 'Google Sheets'), ('A03', 'VLOOKUP'),
    ('A0301', 'pivot'), ('A0301', 'pivot table'), ('A0301', 'pivot tables'), ('A04', 'PowerPoint'), ('A04', 'presentations'),
    ('A04', 'Google Slides'), ('A05', 'filing'), ('A05', 'file clerk'), ('A05', 'records management'), ('A05', 'kept files'),
    ('A05', 'managed files'), ('A05', 'scanned files'), ('A05', 'document imaging'), ('A06', 'multi-line phone'), ('A06', 'multi-line phones'),
    ('A06', 'multi-line telephone'), ('A06', 'multi-line telephones'), ('A06', 'switchboard'), ('A06', 'phone system'), ('A07', 'data entry'),
    ('A07', 'keyed orders'), ('A07', 'keystrokes'), ('A0701', '10-key'), ('A0701', 'ten-key'), ('A0701', '10 key by touch'),
    ('A08', 'travel arrangements'), ('A08', 'calendar management'), ('A08', 'scheduled appointments'), ('A08', 'scheduled interviews'),
    ('A08', 'scheduling appointments'), ('A08', 'appointment scheduling'), ('A08', 'planned travel'), ('A08', 'manage calendars'),
    ('A08', 'managed calendars'), ('B01', 'accounts payable'), ('B01', 'A/P clerk'), ('B01', 'paid invoices'), ('B01', 'AP clerk'),
    ('B02', 'accounts receivable'), ('B02', 'accounts payable and receivable'), ('B02', 'A/R clerk'), ('B02', 'AR clerk'), ('B02', 'posted payments'),
    ('B03', 'payroll'), ('B04', 'general ledger'), ('B04', 'month-end close'), ('B04', 'trial balance'), ('B05', 'bank reconciliation'),
    ('B05', 'bank reconciliations'), ('B05', 'reconciled bank accounts'), ('B05', 'account reconciliation'), ('B06', 'collections'),
    ('B06', 'collector'), ('B06', 'overdue accounts'), ('B07', 'tax preparation'), ('B07', 'tax returns'), ('B07', 'tax preparer'),
    ('C01', 'inbound calls'), ('C01', 'inbound call center'), ('C01', 'incoming calls'), ('C02', 'outbound calls'), ('C02', 'telemarketing'),
    ('C02', 'cold calls'), ('C02', 'cold calling'), ('C03', 'order entry'), ('C03', 'took orders'), ('C03', 'order taking'),
    ('C03', 'entered orders'), ('C03', 'took catalog orders'), ('C04', 'cashier'), ('C04', 'cash register'), ('C04', 'point of sale'),
    ('C04', 'POS system'), ('C05', 'fluent in Spanish'), ('C05', 'Spanish fluent'), ('C05', 'bilingual Spanish'),
    ('C05', 'bilingual English Spanish'), ('C05', 'fluent Spanish'), ('C05', 'Spanish and English'), ('C05', 'English and Spanish'),
    ('C05', 'native Spanish'), ('C05', 'bilingual in Spanish'), ('C06', 'complaints'), ('C06', 'complaint handling'), ('C06', 'complaint resolution'),
    ('C06', 'dispute resolution'), ('D01', 'forklift'), ('D01', 'sit-down forklift'), ('D01', 'fork lift'), ('D01', 'forklift certified'),
    ('D01', 'counterbalance'), ('D02', 'stand-up forklift'), ('D02', 'stand-up forklifts'), ('D02', 'reach truck'), ('D02', 'reach trucks'),
    ('D02', 'order picker truck'), ('D02', 'stand-up reach'), ('D03', 'order picking'), ('D03', 'picked orders'), ('D03', 'order picker'),
    ('D03', 'pick and pack'), ('D03', 'order selector'), ('D04', 'shipping and receiving'), ('D04', 'shipping & receiving'),
    ('D04', 'receiving clerk'), ('D04', 'shipping clerk'), ('D05', 'inventory control'), ('D05', 'cycle counts'), ('D05', 'cycle counting'),
    ('D05', 'inventory management'), ('D05', 'stock counts'), ('D06', 'packing'), ('D06', 'packer'), ('D06', 'packed'), ('D06', 'packaging line'),
    ('D07', 'loading and unloading'), ('D07', 'loading trucks'), ('D07', 'unloading trucks'), ('D07', 'loaded trucks'), ('D07', 'unloaded trucks'),
    ('D07', 'unload trailers'), ('D07', 'loaded trailers'), ('D07', 'loaded and unloaded'), ('D07', 'package handler'), ('E01', 'assembly'),
    ('E01', 'assembler'), ('E01', 'assembled'), ('E0101', 'soldering'), ('E0101', 'solder'), ('E0101', 'IPC certified'), ('E02', 'machine operator'),
    ('E02', 'machine operation'), ('E02', 'press operator'), ('E02', 'ran machines'), ('E03', 'quality inspection'), ('E03', 'quality inspector'),
    ('E03', 'visual inspection'), ('E03', 'inspected parts'), ('E03', 'calipers'), ('E03', 'micrometers'), ('E03', 'quality control'),
    ('E03', 'checked quality'), ('E04', 'blueprint'), ('E04', 'blueprints'), ('E04', 'blueprint reading'), ('E04', 'technical drawings'),
    ('E05', 'injection molding'), ('E05', 'injection presses'), ('E05', 'molding operator'), ('E06', 'food production'), ('E06', 'food processing'),
    ('E06', 'GMP'), ('F01', 'welding'), ('F01', 'welder'), ('F01', 'welded'), ('F0101', 'MIG'), ('F0101', 'GMAW'), ('F0101', 'MIG welding'),
    ('F0101', 'MIG welder'), ('F0102', 'TIG'), ('F0102', 'GTAW'), ('F0102', 'TIG welding'), ('F0102', 'TIG welder'), ('F02', 'CNC'),
    ('F02', 'machinist'), ('F02', 'CNC machinist'), ('F02', 'vertical mill'), ('F02', 'CNC lathe'), ('F0201', 'CNC programming'), ('F0201', 'G-code'),
    ('F0201', 'Mastercam'), ('F0201', 'CNC programmer'), ('F03', 'electrician'), ('F03', 'electrical repair'), ('F03', 'electrical wiring'),
    ('F03', 'electrical troubleshooting'), ('F03', 'electrical'), ('F03', 'conduit'), ('F04', 'plumbing'), ('F04', 'plumber'), ('F04', 'pipefitter'),
    ('F05', 'HVAC'), ('F05', 'heating and air conditioning'), ('F05', 'refrigeration'), ('F05', 'air conditioning'),
    ('F06', 'industrial maintenance'), ('F06', 'maintenance mechanic'), ('F06', 'preventive maintenance'), ('F06', 'millwright'), ('F06', 'PLC'),
    ('F07', 'carpentry'), ('F07', 'carpenter'), ('F07', 'cabinetmaking'), ('F07', 'framing'), ('G01', 'CDL'), ('G01', 'CDL A'),
    ('G01', 'CDL Class A'), ('G01', 'Class A license'), ('G01', 'tractor trailer'), ('G01', '53-foot trailer'), ('G02', 'CDL B'),
    ('G02', 'CDL Class B'), ('G02', 'Class B license'), ('G02', 'straight truck'), ('G02', 'box truck'), ('G03', 'local deliveries'),
    ('G03', 'local delivery'), ('G03', 'delivery driver'), ('G03', 'taxi driver'), ('G03', 'courier'), ('G04', 'Hazmat'),
    ('G04', 'hazardous materials endorsement'), ('H01', 'help desk'), ('H01', 'service desk'), ('H01', 'technical support'),
    ('H02', 'desktop support'), ('H02', 'PC repair'), ('H02', 'computer repair'), ('H02', 'set up laptops'), ('H03', 'network administration'),
    ('H03', 'network administrator'), ('H03', 'Network+'), ('H03', 'Cisco'), ('H03', 'CCNA'), ('H04', 'database administrator'),
    ('H04', 'database administration'), ('H04', 'DBA'), ('H04', 'database tuning'), ('H05', 'web development'), ('H05', 'web developer'),
    ('H05', 'web design'), ('H05', 'web sites'), ('H05', 'CSS'), ('H05', 'HTML'), ('H0501', 'JavaScript'), ('H0501', 'TypeScript'),
    ('H0501', 'React'), ('H0501', 'Node.js'), ('H0501', 'jQuery'), ('H06', 'C++'), ('H07', 'SQL'), ('H07', 'MySQL'), ('H07', 'PostgreSQL'),
    ('H07', 'SQL Server'), ('H07', 'T-SQL'), ('H08', 'project management'), ('H08', 'project manager'), ('H08', 'PMP'), ('I01', 'medical billing'),
    ('I01', 'billing clerk'), ('I01', 'medical claims'), ('I01', 'medical biller'), ('I01', 'submitted claims'), ('I01', 'sent claims'),
    ('I01', 'claims and denials'), ('I02', 'medical coding'), ('I02', 'ICD-10'), ('I02', 'CPT codes'), ('I02', 'medical coder'),
    ('I02', 'ICD-10 coding'), ('I03', 'CNA'), ('I03', 'certified nursing assistant'), ('I03', 'certified nurse assistant'), ('I03', 'nurse aide'),
    ('I04', 'LPN'), ('I04', 'licensed practical nurse'), ('I05', 'registered nurse'), ('I05', 'RN'), ('I06', 'phlebotomy'), ('I06', 'phlebotomist'),
    ('I06', 'draw blood'), ('I06', 'drew blood'), ('I06', 'blood draws'), ('I07', 'medical receptionist'), ('I07', 'medical front desk'),
    ('I07', 'front desk coordinator'), ('I07', 'patient registration'), ('I07', 'checked in patients'), ('J01', 'housekeeping'),
    ('J01', 'housekeeper'), ('J01', 'room attendant'), ('J01', 'cleaned rooms'), ('J02', 'food service'), ('J02', 'food server'), ('J02', 'servers'),
    ('J02', 'waited tables'), ('J02', 'waitress'), ('J02', 'waiter'), ('J02', 'servsafe'), ('J02', 'served food'), ('J02', 'food handler'),
    ('J03', 'line cook'), ('J03', 'prep cook'), ('J03', 'grill cook'), ('J03', 'grill and saute'), ('J03', 'cook'), ('J04', 'banquet'),
    ('J04', 'banquets'), ('J04', 'banquet server'), ('J04', 'catering'), ('J05', 'janitorial'), ('J05', 'janitor'), ('J05', 'custodian'),
    ('J05', 'floor care'), ('K01', 'inside sales'), ('K01', 'telephone sales'), ('K02', 'outside sales'), ('K02', 'field sales'),
    ('K02', 'territory'), ('K03', 'account management'), ('K03', 'account manager'), ('K03', 'key accounts'), ('K03', 'key account management'),
    ('L01', 'legal assistant'), ('L01', 'legal secretary'), ('L02', 'paralegal'), ('L03', 'court filing'), ('L03', 'court filings'),
    ('L03', 'e-filing')
GO

-- The questions of both evaluation forms, merit (0) and satisfaction (1): a heading, what it means, and what each rating stands for.
CREATE TABLE #Question (RAVLType int, ComponentID varchar(15), Heading varchar(50), Meaning varchar(50), Excellent varchar(50), Good varchar(50), Fair varchar(50), Poor varchar(50))
INSERT INTO #Question VALUES
    (0, '1', 'Quality of work', 'Accuracy, care, results', 'No errors', 'Few errors', 'Needs checking', 'Has to be redone'),
    (0, '2', 'Dependability', 'Does what was agreed', 'Always', 'Nearly always', 'With reminders', 'Rarely'),
    (0, '3', 'Attendance', 'On time, every day', 'Never late', 'Late once', 'Late or absent', 'Often absent'),
    (0, '4', 'Cooperation', 'With you and others', 'Helps others', 'Works well', 'Keeps apart', 'Causes friction'),
    (0, '5', 'Productivity', 'Amount of work done', 'More than asked', 'As asked', 'Somewhat less', 'Far too little'),
    (0, '6', 'Initiative', 'Sees what is to be done', 'Acts unasked', 'Asks for more', 'Waits', 'Has to be pushed'),
    (0, '7', 'Personality', 'Manner toward people', 'Very pleasant', 'Pleasant', 'Reserved', 'Unfriendly'),
    (1, '1', 'Courtesy of our staff', 'On the phone and in person', 'Very friendly', 'Friendly', 'Hurried', 'Unfriendly'),
    (1, '2', 'Job description', 'Was the job as we said?', 'Exactly', 'Mostly', 'In part', 'Not at all'),
    (1, '3', 'Working conditions', 'Place, tools, safety', 'Very good', 'In order', 'Lacking', 'Unsafe'),
    (1, '4', 'Paycheck', 'Correct and on time', 'Always', 'One mistake', 'Several', 'Often wrong'),
    (1, '5', 'Follow-up', 'Did we ask how it went?', 'Every week', 'Now and then', 'Once', 'Never'),
    (1, '6', 'Use of your skills', 'Could you show them?', 'Fully', 'Mostly', 'Hardly', 'Not at all'),
    (1, '7', 'Overall satisfaction', 'With this assignment', 'Would return', 'Content', 'Undecided', 'Would not return')

INSERT INTO QORRAVLDefinitions (RAVLType, ComponentID, SequenceID, ColumnData)
SELECT RAVLType, ComponentID, 3 * BOX + PART,
       CASE PART WHEN 3 THEN '//EOC//'
                 WHEN 1 THEN CASE BOX WHEN 0 THEN Heading WHEN 1 THEN 'Excellent' WHEN 2 THEN 'Good' WHEN 3 THEN 'Fair' ELSE 'Poor' END
                 ELSE CASE BOX WHEN 0 THEN Meaning WHEN 1 THEN Excellent WHEN 2 THEN Good WHEN 3 THEN Fair ELSE Poor END END
FROM #Question, (SELECT 0 AS BOX UNION SELECT 1 UNION SELECT 2 UNION SELECT 3 UNION SELECT 4) BOXES, (SELECT 1 AS PART UNION SELECT 2 UNION SELECT 3) PARTS
GO

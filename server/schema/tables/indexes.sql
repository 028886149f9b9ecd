-- Roads to the rows of a record and to names typed into a lookup.
CREATE INDEX EmployeeMaster_Name ON EmployeeMaster (Last_Name, First_Name)
CREATE INDEX EmployeeMaster_Branch ON EmployeeMaster (Branch_ID)
CREATE INDEX EmployeeMaster_Phone ON EmployeeMaster (Phone)
CREATE INDEX EmployeeMaster_MobilePhone ON EmployeeMaster (MobilePhone)
CREATE INDEX EmployeeMaster_Email ON EmployeeMaster (InternetSMTPEmail)
CREATE INDEX EmployeeMaster_Waiting ON EmployeeMaster (ApprovalPending)
CREATE INDEX EmployeeSkill_Employee ON EmployeeSkill (Employee_ID, Skill_ID)
CREATE INDEX EmployeeSkill_Skill ON EmployeeSkill (Skill_ID, Employee_ID)
CREATE INDEX EmployeeEducation_Employee ON EmployeeEducation (Employee_ID)
CREATE INDEX EmployeePastEmployer_Employee ON EmployeePastEmployer (Employee_ID)
CREATE INDEX EmployeeDOT_Employee ON EmployeeDOT (Employee_ID)
CREATE INDEX EmployeePRMaster_Number ON EmployeePRMaster (SocialSecurityNumber)
GO

CREATE INDEX CustomerMaster_Name ON CustomerMaster (Customer_Name)
CREATE INDEX CustomerBillingProfile_Customer ON CustomerBillingProfile (CustomerKey)
CREATE INDEX DivisionMaster_Customer ON DivisionMaster (Customer_ID)
CREATE INDEX ContactMaster_Division ON ContactMaster (Division_ID)
CREATE INDEX ContactMaster_Name ON ContactMaster (Last_Name, First_Name)
CREATE INDEX ContactMaster_Waiting ON ContactMaster (ApprovalPending)
CREATE INDEX ContactMaster_Person ON ContactMaster (Person_ID)
GO

CREATE INDEX OrderMaster_Customer ON OrderMaster (Customer_ID)
CREATE INDEX OrderMaster_Division ON OrderMaster (Division_ID)
CREATE INDEX OrderMaster_BillingProfile ON OrderMaster (BillingProfileKey)
CREATE INDEX OrderMaster_Waiting ON OrderMaster (ApprovalPending)
CREATE INDEX OrderMaster_Taken ON OrderMaster (TakenContactKey)
CREATE INDEX OrderMaster_Start ON OrderMaster (StartContactKey)
CREATE INDEX OrderMaster_Supervisor ON OrderMaster (SupervisorContactKey)
CREATE INDEX OrderCareer_Employee ON OrderCareer (Employee_ID)
CREATE INDEX OrderAssignment_Order ON OrderAssignment (Order_ID)
CREATE INDEX OrderAssignment_Employee ON OrderAssignment (Employee_ID)
CREATE INDEX OrderAssignment_Customer ON OrderAssignment (Customer_ID)
CREATE INDEX OrderAssignment_Division ON OrderAssignment (Division_ID)
CREATE INDEX OrderAssignment_Offered ON OrderAssignment (IsOffered)
CREATE INDEX OrderAssignment_Number ON OrderAssignment (AssignmentNumber)
CREATE INDEX OrderAssignment_Field1 ON OrderAssignment (UserDefined1)
CREATE INDEX ORDER_SCHEDULE_Start ON ORDER_SCHEDULE (Order_ID, Start_DateTime)
CREATE INDEX ORDER_ASSIGNMENT_SCHEDULE_Assignment ON ORDER_ASSIGNMENT_SCHEDULE (Assignment_ID, Start_DateTime)
CREATE INDEX ZentraMATCHSearches_Order ON ZentraMATCHSearches (OrderKey)
CREATE INDEX ZMDetail_Employee ON ZMDetail (Employee_ID)
CREATE INDEX ZMResponse_Employee ON ZMResponse (Employee_ID)
CREATE INDEX EXPORT_LIST_MEMBERSHIP_Employee ON EXPORT_LIST_MEMBERSHIP (Export_ID, Employee_ID)
CREATE INDEX ResumeStatus_Employee ON ResumeStatus (EmployeeKey)
GO

CREATE INDEX History_Employee ON History (Employee_ID)
CREATE INDEX History_Customer ON History (Customer_ID)
CREATE INDEX History_Division ON History (Division_ID)
CREATE INDEX History_Contact ON History (Contact_ID)
CREATE INDEX History_Order ON History (Order_ID)
CREATE INDEX History_Assignment ON History (Assignment_ID)
CREATE INDEX History_Date ON History (Actual_DateTime)
CREATE INDEX Planner_User ON Planner (UserOwner, DatetimeActual)
CREATE INDEX Planner_Employee ON Planner (EmployeeKey)
CREATE INDEX Planner_Customer ON Planner (CustomerKey)
CREATE INDEX Planner_Division ON Planner (DivisionKey)
CREATE INDEX Planner_Contact ON Planner (ContactKey)
CREATE INDEX Planner_Order ON Planner (OrderKey)
CREATE INDEX Planner_Assignment ON Planner (AssignmentKey)
GO

-- Words. A full-text index names the unique one that finds its rows.
CREATE FULLTEXT CATALOG [CATALOG-RESUME] AS DEFAULT
GO
CREATE UNIQUE INDEX Resume_Words ON Resume (Employee_ID)
CREATE UNIQUE INDEX Biography_Words ON Biography (Employee_ID)
CREATE UNIQUE INDEX History_Words ON History (History_ID)
CREATE UNIQUE INDEX EMPLOYEESKILL_DAXTRA_Words ON EMPLOYEESKILL_DAXTRA (DaxtraKey)
GO
CREATE FULLTEXT INDEX ON Resume (Resume_Text) KEY INDEX Resume_Words
GO
CREATE FULLTEXT INDEX ON Biography (BIO_Text) KEY INDEX Biography_Words
GO
CREATE FULLTEXT INDEX ON History (Comment, InternetSMTPSubject) KEY INDEX History_Words
GO
CREATE FULLTEXT INDEX ON EMPLOYEESKILL_DAXTRA (Daxtra_Skill_Code) KEY INDEX EMPLOYEESKILL_DAXTRA_Words
GO

CREATE INDEX CodeGeoLocation_PostalCode ON CodeGeoLocation (PostalCode)
CREATE INDEX CodeGeoLocation_City ON CodeGeoLocation (City)
GO

CREATE INDEX AIM_Timecard_Batch ON AIM_Timecard (BatchKey)
CREATE INDEX AIM_Timecard_Assignment ON AIM_Timecard (AssignmentKey, WeekEnding)
CREATE INDEX AIM_Timecard_Employee ON AIM_Timecard (EmployeeKey, WeekEnding)
CREATE INDEX AIM_Timecard_Order ON AIM_Timecard (OrderKey)
CREATE INDEX AIM_Timecard_BillingProfile ON AIM_Timecard (BillingProfileKey, AssignmentKey)
CREATE INDEX AIM_TimecardLine_Timecard ON AIM_TimecardLine (TimecardKey)
CREATE INDEX WEB_TIMECARD_Assignment ON WEB_TIMECARD (AssignmentKey)
CREATE INDEX PRHist_Employee ON PRHist (EmployeeKey, CheckDate)
CREATE INDEX PRHist_Batch ON PRHist (BatchKey, EmployeeKey)
CREATE INDEX PRHist_Number ON PRHist (CheckbookKey, CheckNumber)
CREATE INDEX GL_CHECKBOOK_REGISTER_Check ON GL_CHECKBOOK_REGISTER (PRHistoryKey)
CREATE INDEX PRHistHealthcare_Check ON PRHistHealthcare (Payroll_ID)
CREATE INDEX PRHistEarn_TimecardLine ON PRHistEarn (TimecardLineKey)
CREATE INDEX PRHistEarn_Assignment ON PRHistEarn (AssignmentKey)
CREATE INDEX PRHistEarn_Order ON PRHistEarn (OrderKey)
CREATE INDEX PRHistEarn_Customer ON PRHistEarn (CustomerKey)
CREATE INDEX AR_DOCUMENT_BillingProfile ON AR_DOCUMENT (BillingProfileKey)
CREATE INDEX EINVLineCastDYN_Document ON EINVLineCastDYN (DYNInvcNmbr)
CREATE INDEX EINVLineCastDYN_Waiting ON EINVLineCastDYN (IsPrintNeeded, BPTemplateCode)
CREATE INDEX EINVLineCastDYN_TimecardLine ON EINVLineCastDYN (TimecardLineKey)
CREATE INDEX EINVLineCastDYN_PurchaseOrder ON EINVLineCastDYN (CustomerKey, PurchaseOrder)
CREATE INDEX PRVacSic_Employee ON PRVacSic (EmployeeKey)
CREATE INDEX UserProfileSettings_User ON UserProfileSettings (UserKey)
GO

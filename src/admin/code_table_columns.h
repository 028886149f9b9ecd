#pragma once

// The tables that one window maintains, and the columns that each of them has.

// What a code table has besides its code, its description and its default, and how long these may be.
struct CodeTable {
    const char* name;
    const char* columns = "";
    int code = 3;
    int description = 50;
    const char* always = ""; // what every row of it holds
};
inline constexpr CodeTable plainCodeTable{""}; // all that aren't named here

inline constexpr CodeTable codeTables[] = {
    {"CodeDFJobCategory", "", 2},
    {"CodeDFJobSubCategory", "", 4},
    {"CodeGeoState", "", 2},
    {"CodePayType", "", 6},
    {"CodePRFilingEIC", "", 6},
    {"CodePRFilingFED", "", 6},
    {"CodePRLocal", "", 6},
    {"CodePRState", "Withholding", 2},
    {"CodePRStateUC", "", 2},
    {"CodeRMInvoiceFormat", "", 8},
    {"CodeRMSalesTax", "", 15},
    {"IO_Salutation", "", 3, 15},
    {"IO_ServiceArea", "", 3, 50, "Type = 'T'"},
    {"IO_Skill", "", 9, 254},
    {"IO_TerminationCode", "", 3, 254},
    {"CodeCareerGuarantee", "NumOfDays"},
    {"CodeOrderPipelineStage", "Probability_Min Probability_Max Is_Lost"},
    {"CodePayBill",
     "SortOrder Occurrences IsAmountOnly IsCopyPay PayCostMethod PayCostPercent BillCostMethod BillCostPercent IsShowOnOMAndOA "
     "Is_ACA_Fee_Related ACA_Fee_Copy_BillUnits_Code",
     6, 60},
    {"CodePRCheckHandling", "IsVisible", 9, 254},
    {"CodeRMPaymentTerms",
     "DueType DueDays DiscountType DiscountDays DiscountCalc DiscountPercent IsPurchases IsDiscount IsFreight IsMisc IsTax", 20, 50,
     "DiscountAmount = 0"},
    {"CodeSMSCarrier", "DomainName"},
    {"CodeTBCategories", "Billing_Code", 0, 150},
    {"CodeTBHourRules", "PayBillCode", 0, 150},
    {"HEALTHCARE_HCA_REASONS", "IsMinimumEssentialCoverage"},
    {"HEALTHCARE_HCC_REASONS", "IsTerminated"},
    {"HEALTHCARE_HCN_REASONS", "No_Offer_Code"},
    {"HEALTHCARE_HCO_REASONS", "Offer_Code Employee_Premium_Share"},
    {"IO_AssignmentRequirements", "SystemCode IsTempBuddyRequirement", 9, 254},
    {"IO_Credential", "IsIssueDateRequired IsExpirationDateRequired DefaultRestrictAssignment DefaultAlertUponExpiration", 9, 254},
    {"IO_DivisionLevel", "Upper_Bound Auto_Planning_Count"},
    {"IO_EducationDegree", "Degree_Weight"},
    {"IO_HistoryEvent", "CodeClass"},
};

// Tables that aren't lists of codes. Their columns are all that they have.
struct OtherTable {
    CodeTable table;
    const char *title, *key, *procedure;
    bool grows = true; // else only what is there can be changed
};
inline constexpr OtherTable otherTables[] = {
    {{"ContactEventMaster", "Event_ID Description Frequency Frequency_Comment Audience Unit_Description Unit_Cost Unit_Postage"},
     "Contact Events",
     "Event_ID",
     "GRID_LIST_CEVT"},
    {{"CFG_Domain", "Screen Field OldLabel NewLabel"}, "User Defined Fields", "Field Name", "GRID_LIST_UDEF", false},
    {{"CFG_ScreenSequence", "ScreenID Description"}, "Window Title", "ScreenID", "GRID_LIST_WDEF", false},
    {{"CFG_EmployeeInterview", "Question_ID Question_Short Category Sequence Question_Long Prompt"},
     "",
     "Question_ID",
     "GRID_LIST_IOInterview"},
};

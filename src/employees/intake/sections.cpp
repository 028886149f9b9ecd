/*
 * Builds the parts of an intake form that are kept in tables of their own: application,
 * availability, schools and past employers. Each constructor names its table to Section, declares
 * its fields with name, caption and column, and ends with Bind(), because Section takes the fields
 * that have been declared by then. Loading, storing and noticing changes are left to Section.
 * LoadNew() is overridden only where a new record begins with more than the usual defaults.
 */
#include "employees/intake/sections.h"

#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/link_edit.h"
#include "controls/fields/memo.h"
#include "controls/fields/number_edit.h"
#include "controls/fields/phone_edit.h"
#include "controls/form/form_fields.h"
#include "core/dates.h"
#include "employees/yearly_pay.h"
#include "screens/records/named_fields.h"

// No key is given, so Records falls back on Employee_ID and an employee has one application. date_
// is a reference and must be set in the initialiser list, which also makes it the first field
// declared; LoadNew() needs it later.
ApplicationSection::ApplicationSection(FormFields& form, QWidget& area)
    : Section(form, area, "Application", {"EmployeeApplication"}),
      date_(field<TQORxDate>("pdmeAppDate", "Application Date", "Application_Date").required()) {
    // Required holds while the section is used: an employee whose application box is not ticked
    // can do without this field.
    field<TQORCombo>("pdcbRecruitingSource", "Recruiting Source", "Recruiting_Source").codes("io_recruitingSource").required();
    field<TQORxEdit>("pdeSourceID", "Recruiting Details", "Recruiting_Source_Detail");
    field<TQORCombo>("pdcbLifting", "Lifting Ability", "Lifting_Ability").codes("io_weight");
    field<TQORCheckbox>("pdckSmoking", "Smoking Acceptable", "Smoking_Acceptable");
    // These three are asked of the form itself with their number, not through field(), so the
    // section's suffix is not added to their names.
    for (int number = 1; number <= 3; ++number) {
        TQORxEdit& own = form.field<TQORxEdit>(number, "pdeAppUser", "", "User_Defined_");
        // The caption was left empty above; the field is handed over here under a key with its
        // number, so the second one goes by Application_UD_2. The joined key is a temporary that
        // lives until the call returns, so its pointer must not be kept in a variable.
        NameFields({{own, ("Application_UD_" + QByteArray::number(number)).constData()}});
    }

    form.group("Driver License");
    field<TQORxEdit>("pdeNumber", "Number", "Driver_License_Number");
    field<TQORCombo>("pdcbState", "State", "Driver_License_State").codes("CodeGeoState");

    form.group("Drug Test");
    field<TQORCheckbox>("pdckTake", "Willing to Take", "Drug_Test_Response");
    // A check box, although pdcb begins the name of a combo elsewhere in this section;
    // pdcbIsNoPriorConvictionRequirementMet below is one too.
    field<TQORCheckbox>("pdcbIsDrugTestRequirementMet", "Requirement Met", "IsDrugTestRequirementMet");
    field<TQORxDate>("pdmeDrugDate", "Date", "Drug_Test_Taken_Date");
    field<TQORCombo>("pdcbResult", "Result", "Drug_Test_Taken_Result").codes("io_drugtestresult");
    field<TQORxMemo>("pdmemoDrugDetails", "Details", "Drug_Test_Comment").lines(2);

    form.group("Conviction");
    field<TQORMaskEdit>("pdmeMonthYear", "Month / Year", "Conviction_Date").monthYear();
    field<TQORxEdit>("pdeConvictionCity", "City", "Conviction_City");
    field<TQORCombo>("pdcbConvictionState", "State", "Conviction_State").codes("CodeGeoState");
    field<TQORxMemo>("pdmemoDetailsCon", "Offense Details", "Conviction_Detail").lines(2);
    field<TQORCheckbox>("pdcbIsNoPriorConvictionRequirementMet", "No Prior Convictions Requirement Met",
                        "IsNoPriorConvictionRequirementMet")
        .wide();

    form.group("Bonding");
    field<TQORCheckbox>("pdckBonding", "Past Bonding", "Bond_Past_Bonding");
    field<TQORxDate>("pdmeSubDate", "Submission Date", "Bond_Date");
    field<TQORxMemo>("pdmemoDetailsBonding", "Details", "Bond_Comment").lines(2);

    form.group("FBI / Police Investigation");
    field<TQORxDate>("pdmeFBIDate", "Date", "FBI_Date");
    field<TQORCombo>("pdcbClearance", "U.S. Clearance", "US_Security_Clearance").codes("io_USSecurityClearance");
    field<TQORxMemo>("pdmemoDetailsFBI", "Details", "FBI_Comment").lines(2);

    form.group("Compliance");
    field<TQORCombo>("VeteranPreResponse", "Veteran Pre-Offer", "veteran_ofccp_pre")
        .codes("OFCCP_VETERAN_PRE_OFFER_CODES")
        .required()
        .wide();
    field<TQORCombo>("DisabilityOfccp", "Disability", "disability_ofccp").codes("OFCCP_DISABILITY_CODES").required().wide();
    field<TQORxMemo>("pdmemoAppComment", "Comment", "Comment").lines(3);
    Bind();
}

// Today's date goes in through Load(), as text made by DateText(), and only for a new application;
// one that is on file keeps its own date.
void ApplicationSection::LoadNew() { date_.Load(DateText(QDate::currentDate())); }

// One record for each employee, as with the application. hours_ starts empty and is filled by the
// loop over the days, so LoadNew() can only be of use once the constructor is through.
AvailabilitySection::AvailabilitySection(FormFields& form, QWidget& area) : Section(form, area, "Availability", {"EmployeeAvailability"}) {
    field<TQORxDate>("pdmeFirstDate", "First Date Available", "First_Date_Available").ahead().required();
    field<TQORNumEdit>("pdnumHour", "Hour Preference", "Weekly_Hour_Preference").decimals(2).required();
    // The four pay fields are kept as references because KeepPayEqual() needs them in pairs, a
    // wage with the yearly figure beside it. Of the four only the required wage must be entered.
    TQORNumEdit& wage = field<TQORNumEdit>("pdnumWage", "Wage/Salary Required", "Wage_Required").money().required().left();
    TQORNumEdit& salary = field<TQORNumEdit>("pdnumSalary", "Yearly", "Salary_Required").money().right();
    TQORNumEdit& wageDesired = field<TQORNumEdit>("pdneWageDesired", "Wage/Salary Desired", "WageDesired").money().left();
    TQORNumEdit& salaryDesired = field<TQORNumEdit>("pdneSalaryDesired", "Yearly", "SalaryDesired").money().right();
    // Both fields of a pair must exist before they are tied. What is required and what is desired
    // are tied separately, so neither pair is given to the other.
    KeepPayEqual(wage, salary);
    KeepPayEqual(wageDesired, salaryDesired);
    field<TQORNumEdit>("pdnumTravel", "Travel Distance", "Maximum_Travel_Mileage").whole().required();
    field<TQORCheckbox>("pdckOvertime", "Overtime OK", "Overtime");
    field<TQORCombo>("pdcbTransport", "Transportation", "Transportation").codes("io_transportation").required();
    field<TQORCombo>("pdcbNotice", "Notice Required", "Notice_Required").codes("io_noticerequired").required();
    field<TQORCombo>("pdcbDuration", "Assignment Duration", "Assignment_Duration").codes("io_assignmentduration").required();

    form.group("Shifts");
    // Names, captions and columns are all made from the day. Monday gives the combo pdcbMonday for
    // column Monday_Shift and the number pdneMonday for column MondayHours; mind that only the
    // shift has an underscore. Changing a word in this list changes the columns too.
    for (const QByteArray day : {"Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday", "Sunday"}) {
        field<TQORCombo>(("pdcb" + day).constData(), day.constData(), (day + "_Shift").constData())
            .codes("io_shiftavailability")
            .required();
        TQORNumEdit& hours = field<TQORNumEdit>(("pdne" + day).constData(), "", (day + "Hours").constData()).decimals(2);
        // The hours are not shown, but they remain fields with a column, declared before Bind()
        // like the others. The list keeps pointers to them so that LoadNew() can fill them.
        hours.hide();
        hours_.append(&hours);
    }

    form.group("Restrictions");
    field<TQORCheckbox>("pdckLayOff", "Layoff / Recall", "Layoff");
    field<TQORCheckbox>("pdckStudent", "Student", "Student");
    field<TQORxMemo>("pdmemoRestriction", "", "Comment").lines(4);
    Bind();
}

// A new record begins with 8 hours on each of the seven days, whichever shifts are chosen later.
// The weekly hour preference is a field of its own and is not worked out from these 56 hours.
void AvailabilitySection::LoadNew() {
    for (TQORNumEdit* hours : hours_) hours->Load("8");
}

// A key of its own lets an employee have several schools, the newest first, and number says which
// of them this section shows. The address is built on the form directly, without field(), and so
// needs a name for each section. Number has to be 1 or 2: whatever is not 1 takes the name
// Education2, so a third school would need another name here.
EducationSection::EducationSection(FormFields& form, QWidget& area, int number)
    : Section(form, area, "Education", {"EmployeeEducation", "Education_ID", true}, number),
      pdeInstiName(field<TQORxEdit>("pdeInstiName", "Institution Name", "institution_name").required().wide()),
      address_(form, {.names = number == 1 ? "Education1" : "Education2", .town = "City", .state = "StateCode"}) {
    field<TQORCombo>("pdcbInstiType", "Institution Type", "institution_type").codes("io_EducationInstitution").required();
    field<TQORCombo>("pdcbDegreeType", "Degree Type", "Degree").codes("io_EducationDegree");
    field<TQORxEdit>("pdeMajor", "Major", "Major_study");
    field<TQORMaskEdit>("pdmeEdStart", "Start Month/Year", "Start_Date").monthYear();
    field<TQORMaskEdit>("pdmeEdEnd", "End Month/Year", "End_Date").monthYear();
    Bind();
}

// Address names by place, read at number - 1: the second employer takes PastEmployer2. A section
// with a higher number needs an entry here first.
static constexpr const char* employers[] = {"PastEmployer1", "PastEmployer2", "PastEmployer3"};

// Number must be from 1 to 3, as it picks the address name from the array above. Unlike schools,
// employers do not ask for the newest first.
PastEmployerSection::PastEmployerSection(FormFields& form, QWidget& area, int number)
    : Section(form, area, "Past Employer", {"EmployeePastEmployer", "Past_Employer_ID"}, number),
      pdeCompName(field<TQORxEdit>("pdeCompName", "Company Name", "company_name").required().wide()),
      address_(form, {.names = employers[number - 1], .town = "City", .state = "StateCode"}) {
    address_.address1.hide(); // a town will do
    address_.address2.hide();
    field<TQORxPhone>("pdmePEPhone", "Phone", "Phone");
    field<TQORLinkEdit>("pdlePEEMail", "EMail", "InternetSMTPEmail").mail();
    field<TQORxEdit>("pdeJobTitle", "Job Title", "Job_Title");
    field<TQORxEdit>("pdeTypeOfBusiness", "Type of Business", "BusinessType");
    field<TQORMaskEdit>("pdmePEStart", "Start Month/Year", "Start_Date").monthYear();
    field<TQORMaskEdit>("pdmePEEnd", "End Month/Year", "End_Date").monthYear();
    // Both go to hourly columns and stand alone; no yearly field is tied to them as in
    // AvailabilitySection.
    field<TQORNumEdit>("pdnumStartPay", "Start Pay", "Hourly_Start_Pay").money();
    field<TQORNumEdit>("pdnumEndPay", "End Pay", "Hourly_End_Pay").money();
    field<TQORCheckbox>("pdckPartTime", "Part Time", "Part_Time");
    field<TQORxEdit>("pdeHowGotJob", "How did you get this job?", "HowGotJob");
    field<TQORxEdit>("pdeSupervisor", "Supervisor", "Supervisor_Name");
    field<TQORxEdit>("pdeSupervisorTitle", "Supervisor Title", "Supervisor_Title");
    field<TQORxEdit>("pdeHiringPerson", "Hiring Person", "HiringPerson");
    field<TQORxEdit>("pdeHiringPersonTitle", "Hiring Person Title", "HiringPersonTitle");
    field<TQORCombo>("pdcbTermination", "Termination Code", "Termination_Code").codes("io_TerminationCode");
    field<TQORxMemo>("pdmemoTermination", "Comments", "Termination_Comment").lines(2);
    field<TQORxMemo>("pdmemoDescription", "Job Description", "Job_Description").lines(3);
    // Hidden, yet declared before Bind(), so the section takes it along with the fields that can
    // be seen.
    TQORCheckbox& referenceAllowed = field<TQORCheckbox>("pdckAllowed", "", "Reference_allowed"); // told by the intake site
    referenceAllowed.hide();
    Bind();
}

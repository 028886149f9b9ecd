/*
 * Edits one former job of an employee: the employer, the address, the job itself and what the
 * reference said. The members both create the fields and tie them to their columns, and the base
 * form is given the table and its keys. The one thing calculated here is the yearly pay beside
 * each hourly pay, renewed after loading and whenever a pay field is left.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/label.h"
#include "controls/fields/link_edit.h"
#include "controls/fields/memo.h"
#include "controls/fields/number_edit.h"
#include "controls/fields/phone_edit.h"
#include "core/money.h"
#include "employees/yearly_pay.h"
#include "people/directed_add.h"
#include "screens/places/postal_address.h"

namespace {

class TfrmEmpPastEmployer : public TBaseFormDirectedAdd {
public:
    // The braces name the table, its own key and the column that ties the row to the employee.
    TfrmEmpPastEmployer(const EmployeeRef& employee, const QString& pastEmployerID)
        : TBaseFormDirectedAdd("EM04", {"EmployeePastEmployer", "Past_Employer_ID", "Employee_ID"}, employee, pastEmployerID) {
        FFormName = "frmEmployeePastEmployer";
    }

private:
    // Members are initialized in the order of their declaration, so this order is also the order
    // in which the form gets its fields. A field belongs to the group begun last before it; moving
    // a line past a group() call moves the field into another group.
    TQORxEdit& pdeCompName = field<TQORxEdit>("pdeCompName", "Company Name", "company_name").required();
    TQORxEdit& pdeTypeOfBusiness = field<TQORxEdit>("pdeTypeOfBusiness", "Type of Business", "BusinessType");
    TQORMaskEdit& pdmeStartMonth = field<TQORMaskEdit>("pdmeStartMonth", "Start Month/Year", "Start_Date").monthYear();
    TQORMaskEdit& pdmeEndMonth = field<TQORMaskEdit>("pdmeEndMonth", "End Month/Year", "End_Date").monthYear();
    // The handler uses labels and a pay field that are declared further down, so it must not run
    // before the whole form is constructed.
    TQORNumEdit& pdnumStartPay =
        field<TQORNumEdit>("pdnumStartPay", "Start Pay", "Hourly_Start_Pay").money().left().onLeave([this] { showYearlyPay(); });
    // Without a column name this label is not tied to the table; showYearlyPay() alone gives it
    // its text.
    TQORLabel& lblStart = field<TQORLabel>("lblStart", "Yearly").right();
    TQORNumEdit& pdnumEndPay =
        field<TQORNumEdit>("pdnumEndPay", "End Pay", "Hourly_End_Pay").money().left().onLeave([this] { showYearlyPay(); });
    TQORLabel& lblEnd = field<TQORLabel>("lblEnd", "Yearly").right();
    TQORCheckbox& pdckPartTime = field<TQORCheckbox>("pdckPartTime", "Part Time", "Part_Time");
    TQORCheckbox& pdchkIncludeInAutoResume =
        field<TQORCheckbox>("pdchkIncludeInAutoResume", "Include in Auto Resume", "IncludeInAutoResume");

    QGroupBox& addressGroup = group("Address");
    // Only the town and the state are given column names here; what else PostalAddress needs keeps
    // its defaults.
    PostalAddress address{*this, {.town = "City", .state = "StateCode"}};
    TQORxPhone& pdmePhone = field<TQORxPhone>("pdmePhone", "Phone", "Phone");
    TQORxFax& pdeFacsimile = field<TQORxFax>("pdeFacsimile", "Facsimile", "Facsimile");
    TQORLinkEdit& pdleEMail = field<TQORLinkEdit>("pdleEMail", "EMail", "InternetSMTPEmail").mail();
    TQORLinkEdit& pdleWWW = field<TQORLinkEdit>("pdleWWW", "WWW", "InternetHTTPWeb");

    QGroupBox& jobGroup = group("Job");
    TQORxEdit& pdeJobTitle = field<TQORxEdit>("pdeJobTitle", "Job Title", "Job_Title");
    TQORxEdit& pdeHowGotJob = field<TQORxEdit>("pdeHowGotJob", "How did you get this job?", "HowGotJob");
    TQORxEdit& pdeSupervisor = field<TQORxEdit>("pdeSupervisor", "Supervisor", "Supervisor_Name");
    TQORxEdit& pdeSupervisorTitle = field<TQORxEdit>("pdeSupervisorTitle", "Supervisor Title", "Supervisor_Title");
    TQORxEdit& pdeHiringPerson = field<TQORxEdit>("pdeHiringPerson", "Hiring Person", "HiringPerson");
    TQORxEdit& pdeHiringPersonTitle = field<TQORxEdit>("pdeHiringPersonTitle", "Hiring Person Title", "HiringPersonTitle");
    TQORxMemo& pdmemoDescription = field<TQORxMemo>("pdmemoDescription", "Job Description", "Job_Description");
    TQORCombo& pdcbTermination = field<TQORCombo>("pdcbTermination", "Termination Code", "Termination_Code").codes("io_TerminationCode");
    TQORxMemo& pdmemoComment = field<TQORxMemo>("pdmemoComment", "Comments", "Termination_Comment");

    QGroupBox& referenceGroup = group("Reference");
    TQORCheckbox& pdckAllowed = field<TQORCheckbox>("pdckAllowed", "Allowed", "Reference_allowed");
    TQORCheckbox& pdckCheck = field<TQORCheckbox>("pdckCheck", "Check", "Reference_Check");
    TQORCombo& pdcbUser = field<TQORCombo>("pdcbUser", "User", "reference_user").codes("cfg_UserProfile");
    TQORxDate& pddtReference = field<TQORxDate>("pddtReference", "Date", "Reference_Date");
    // The three ratings share one code table, while the question of rehiring has its own.
    TQORCombo& pdcbPerformance = field<TQORCombo>("pdcbPerformance", "Performance", "reference_performance").codes("io_ReferenceRating");
    TQORCombo& pdcbAttitude = field<TQORCombo>("pdcbAttitude", "Attitude", "reference_attitude").codes("io_ReferenceRating");
    TQORCombo& pdcbAttendance = field<TQORCombo>("pdcbAttendance", "Attendance", "reference_attendance").codes("io_ReferenceRating");
    TQORCombo& pdcbRehire = field<TQORCombo>("pdcbRehire", "Rehire", "reference_rehire").codes("io_ReferenceRehire");
    TQORxEdit& pdeContactName = field<TQORxEdit>("pdeContactName", "Contact Name", "reference_Contact_name");
    TQORxEdit& pdeContactTitle = field<TQORxEdit>("pdeContactTitle", "Contact Title", "reference_Contact_Title");
    TQORxMemo& pdmemoResults = field<TQORxMemo>("pdmemoResults", "Results", "reference_comment");

    // Loading fills the hourly pay but not the two labels, which have no column. Without this call
    // they would show no yearly pay until the user leaves a pay field. The base goes first, so
    // that its own work after loading is done by then.
    void AfterLoad() override {
        TBaseFormDirectedAdd::AfterLoad();
        showYearlyPay();
    }

    // Writes both labels whichever pay field was left, so one handler serves both. The hourly
    // value is multiplied by hoursOfAYear first and turned into Currency afterwards; an hourly 10
    // shows as "$" and ten times hoursOfAYear. An empty or changed pay needs no case of its own
    // here, as both values are taken from the fields anew each time.
    void showYearlyPay() {
        const auto yearly = [](const TQORNumEdit& pay) { return u'$' + QORFormatCurr(Currency::from(pay.GetValue() * hoursOfAYear)); };
        lblStart.SetEditText(yearly(pdnumStartPay));
        lblEnd.SetEditText(yearly(pdnumEndPay));
    }
};

} // namespace

// The code here must stay the same as the one the constructor hands to its base. The form is
// passed as a template argument, so the class itself can stay private to the unnamed namespace.
void RegisterPastEmployers() { RegisterEmployeeRecords<TfrmEmpPastEmployer>("EM04"); }

/*
 * Builds the record screen for one row of EmployeeEducation, which is found by Education_ID and
 * belongs to an employee through Employee_ID. The screen has hardly any logic of its own: the
 * member initialisers create the fields and groups in the order of declaration, and each names the
 * column that it stands for. Loading and saving are left to the base classes. RegisterEducation()
 * has to run before the screen can be opened by its ID.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/link_edit.h"
#include "controls/fields/phone_edit.h"
#include "people/directed_add.h"
#include "screens/places/postal_address.h"

namespace {

class TfrmEmpEducation : public TBaseFormDirectedAdd {
public:
    // The ID passed to the base has to be the one that RegisterEducation() registers.
    TfrmEmpEducation(const EmployeeRef& employee, const QString& educationID)
        : TBaseFormDirectedAdd("EM11", {"EmployeeEducation", "Education_ID", "Employee_ID"}, employee, educationID) {
        FFormName = "frmEmployeeEducation";
    }

private:
    // Only the name and the type of the institution are required; a record can do without the
    // rest.
    TQORxEdit& pdeInstiName = field<TQORxEdit>("pdeInstiName", "Institution Name", "institution_name").required();
    TQORCombo& pdcbInstType =
        field<TQORCombo>("pdcbInstType", "Institution Type", "institution_type").codes("io_EducationInstitution").required();
    TQORCombo& pdcbDegreeType = field<TQORCombo>("pdcbDegreeType", "Degree Type", "Degree").codes("io_EducationDegree");
    TQORxEdit& pdeMajor = field<TQORxEdit>("pdeMajor", "Major Study", "Major_study");
    TQORxEdit& pdeOther = field<TQORxEdit>("pdeOther", "Other Study", "other_study");
    TQORMaskEdit& pdmeStartDate = field<TQORMaskEdit>("pdmeStartDate", "Start Month / Year", "Start_Date").monthYear();
    TQORMaskEdit& pdmeEndDate = field<TQORMaskEdit>("pdmeEndDate", "End Month / Year", "End_Date").monthYear();
    TQORCheckbox& pdchkIncludeInAutoResume =
        field<TQORCheckbox>("pdchkIncludeInAutoResume", "Include in Auto Resume", "IncludeInAutoResume");

    QGroupBox& addressGroup = group("Address");
    // Only the town and state columns are named here; the other parts of the address keep the
    // defaults of PostalAddress.
    PostalAddress address{*this, {.town = "City", .state = "StateCode"}};
    TQORxPhone& pdePhone = field<TQORxPhone>("pdePhone", "Phone", "Phone");
    TQORxFax& pdeFacsimile = field<TQORxFax>("pdeFacsimile", "Facsimile", "Facsimile");
    TQORLinkEdit& pdleEMail = field<TQORLinkEdit>("pdleEMail", "EMail", "InternetSMTPEmail").mail();
    TQORLinkEdit& pdleWWW = field<TQORLinkEdit>("pdleWWW", "WWW", "InternetHTTPWeb");

    QGroupBox& referenceGroup = group("Reference");
    TQORCheckbox& pdckCheck = field<TQORCheckbox>("pdckCheck", "Check", "Reference_Check");
    TQORxDate& pdmeRefDate = field<TQORxDate>("pdmeRefDate", "Date", "Reference_Date");
};

} // namespace

void RegisterEducation() { RegisterEmployeeRecords<TfrmEmpEducation>("EM11"); }

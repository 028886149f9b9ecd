/*
 * Builds the blocks of fields that several employee forms share, and fills them for a new person.
 * Each constructor has the form create its fields and keeps references to them, so a block must
 * not be used after its form is gone. BeginPerson() sets the defaults of a new record, and
 * TakeContact() copies a contact into the same fields; both find fields outside the blocks by
 * their names on the form.
 */
#include "employees/person_fields.h"

#include "controls/dialogs/code_pickers.h"
#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/fields/phone_edit.h"
#include "controls/form/form_fields.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "screens/records/named_fields.h"
#include "screens/session/user.h"

// The fields are created in the order in which the struct declares its members, whatever the order
// of this list. To move a field on the form, change the declaration too.
PersonName::PersonName(FormFields& form)
    : pdeSalutation(form.field<TQORxEdit>("pdeSalutation", "Salutation", "Salutation")),
      pdeFName(form.field<TQORxEdit>("pdeFName", "First Name", "First_name").required()),
      pdeMName(form.field<TQORxEdit>("pdeMName", "Middle Name", "Middle_Name")),
      pdeLName(form.field<TQORxEdit>("pdeLName", "Last Name", "Last_name").required()),
      pdeNickName(form.field<TQORxEdit>("pdeNickName", "Nickname", "nickname")),
      pdcbClassification(
          form.field<TQORCombo>("pdcbClassification", "Classification", "Classification").codes("CodeEmployeeClassification").required()) {
    // The lambda holds the field itself and not this block, so the lookup does not depend on where
    // the PersonName lives.
    pdeSalutation.SetLookup([&edit = pdeSalutation] { LookupSalutation(edit); });
}

QString PersonName::OnPaper(const QString& employeeID) const {
    // Trimming removes the blank left by a missing name: no first name and "Lee" give "Lee". With
    // neither, only the blank is left, and the fixed text is returned without the ID.
    const QString both = (pdeFName.GetEditText() + u' ' + pdeLName.GetEditText()).trimmed();
    return both.isEmpty() ? "Unnamed New Employee" : QString("%1 (%2)").arg(both, employeeID);
}

PersonControl::PersonControl(FormFields& form)
    : pdcbStatus(form.field<TQORCombo>("pdcbStatus", "Status", "status").codes("io_employeestatus").required()),
      pdcbBranch(form.field<TQORCombo>("pdcbBranch", "Branch", "branch_id").codes("cfg_branchProfile").required()),
      pdcbUserOwner(form.field<TQORCombo>("pdcbUserOwner", "User Owner", "UserOwner").codes("cfg_UserProfile").required()) {}

// Phone 2 and Phone 3 each have a field for what the user calls them; NamePersonFields() ties
// number and name together.
PersonTelephones::PersonTelephones(FormFields& form)
    : pdmePhone(form.field<TQORxPhone>("pdmePhone", "Phone", "Phone")),
      pdeMobilePhone(form.field<TQORxPhone>("pdeMobilePhone", "Cell", "MobilePhone")),
      pdmePhone2(form.field<TQORxPhone>("pdmePhone2", "Phone 2", "Phone2")),
      pdePhone2Label(form.field<TQORxEdit>("pdePhone2Label", "is called", "Phone2Label").right()),
      pdcbSMSCarrier(form.field<TQORCombo>("pdcbSMSCarrier", "Carrier", "SMSCarrier").codes("CodeSMSCarrier")),
      pdmePhone3(form.field<TQORxPhone>("pdmePhone3", "Phone 3", "Phone3")),
      pdePhone3Label(form.field<TQORxEdit>("pdePhone3Label", "is called", "Phone3Label").right()),
      pdeFacsimile(form.field<TQORxFax>("pdeFacsimile", "Facsimile", "Facsimile")) {}

PersonSource::PersonSource(FormFields& form)
    : pdcbSource(form.field<TQORCombo>("pdcbSource", "Source", "Source").codes("CodeSourceEmployee")),
      pdeSourceComment(form.field<TQORxEdit>("pdeSourceComment", "Source Comment", "Sourcecomment")),
      pdmeSourceDate(form.field<TQORxDate>("pdmeSourceDate", "Source Date", "sourceDate")) {}

// Only the fourth and fifth field have a name of their own on the record; the first three do
// without.
PersonCustomFields::PersonCustomFields(FormFields& form)
    : pdeUser1(form.field<TQORxEdit>("pdeUser1", "UD 1", "userdefined1")),
      pdeUser2(form.field<TQORxEdit>("pdeUser2", "UD 2", "userdefined2")),
      pdeUser3(form.field<TQORxEdit>("pdeUser3", "UD 3", "userdefined3")),
      pdeUser4(form.field<TQORxEdit>("pdeUser4", "UD 4", "UserDefined4")),
      pdeUser4Label(form.field<TQORxEdit>("pdeUser4Label", "is called", "UserDefined4Label").right()),
      pdeUser5(form.field<TQORxEdit>("pdeUser5", "UD 5", "userdefined5")),
      pdeUser5Label(form.field<TQORxEdit>("pdeUser5Label", "is called", "UserDefined5Label").right()) {}

// Pairs each field with the name of its setting. Where a third value is given, it is the field
// that holds this person's own name for it. The fourth and fifth custom fields go by the settings
// for email addresses.
void NamePersonFields(const PersonTelephones& telephones, const PersonCustomFields& custom) {
    NameFields({{custom.pdeUser1, "Employee_UD_1"},
                {custom.pdeUser2, "Employee_UD_2"},
                {custom.pdeUser3, "Employee_UD_3"},
                {telephones.pdmePhone2, "Employee_UD_Phone_1", &telephones.pdePhone2Label},
                {telephones.pdmePhone3, "Employee_UD_Phone_2", &telephones.pdePhone3Label},
                {custom.pdeUser4, "Employee_UD_Email_Address_1", &custom.pdeUser4Label},
                {custom.pdeUser5, "Employee_UD_Email_Address_2", &custom.pdeUser5Label}});
}

void BeginPerson(const FormFields& form, const PersonControl& control) {
    User.SelectBranch(control.pdcbBranch);
    User.SelectUser(control.pdcbUserOwner);
    // The form must have a field of this name, and the one for the place as well if a place is
    // configured.
    form.fieldNamed(u"pdcbTemporary")->SetEditText(SQLBit(db1.Config(Key::DefaultToTemp)));
    // Zero means that no place is configured, and the field is left as it is.
    if (const int place = db1.Config(Key::PlaceOfNewAddresses)) form.fieldNamed(u"pdeMGeoLocationKey")->Load(QString::number(place));
}

void TakeContact(const QString& contactID, const FormFields& form, const PersonControl& control, TQORPanel& email) {
    // The order of the columns matters: the first eight follow the list of names below, 8 is the
    // mail address and 9 the status. An Inactive of 0 gives status 1; anything else, NULL
    // included, gives 2.
    const ResultSet contact = db1.Query("SELECT Salutation, First_Name, Middle_Name, Last_Name, NickName, MobilePhone, Contact_ID, "
                                        "ApprovalPending, InternetSMTPEmail, CASE WHEN Inactive = 0 THEN 1 ELSE 2 END "
                                        "FROM ContactMaster WHERE Contact_ID = " +
                                        QuotedStr(contactID));
    // An unknown contact leaves the form untouched.
    if (contact.isEmpty()) return;
    int column = 0;
    for (const char16_t* name : {u"pdeSalutation", u"pdeFName", u"pdeMName", u"pdeLName", u"pdeNickName", u"pdeMobilePhone",
                                 u"pdePERSON_ID", u"approvalPending"}) {
        // A form may lack some of these fields. The column is counted on even so, or each later
        // field would get its neighbour's value: without pdePERSON_ID, approvalPending must still
        // take column 7.
        if (TQORPanel* field = form.fieldNamed(name)) field->SetEditText(contact.value(0, column));
        ++column;
    }
    email.SetEditText(contact.value(0, 8));
    control.pdcbStatus.SelectCode(contact.value(0, 9));
}

// The number comes from the database's counter for OrderAssignment, not from the badges already
// given out.
QString NextBadgeNumber() { return db1.ExecuteCommand("EXEC NEXTKEYINTEGER OrderAssignment"); } // counted together

/*
 * Edits one vendor of the table VendorAffiliated on the screen AV01. The fields are bound to their
 * columns where they are declared, and the overrides below add what the base form leaves to each
 * screen: captions, menu, title and messages. The vendor's name is remembered at loading and used
 * again when the user is asked about a deletion.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/link_edit.h"
#include "controls/fields/phone_edit.h"
#include "controls/widgets/side_menu.h"
#include "core/messages.h"
#include "screens/forms/record_form.h"
#include "screens/forms/record_use.h"
#include "screens/forms/show_record.h"
#include "screens/openers.h"
#include "screens/places/postal_address.h"
#include "screens/records/named_fields.h"
#include "screens/records/record_actions.h"

#include <QAction>
#include <QGroupBox>
#include <QMenu>

namespace {

// A firm that supplies employees or services, which assignments may name.
class TfrmAffVendor : public TBaseForm {
public:
    explicit TfrmAffVendor(const QString& vendorID) : TBaseForm("AV01", {"VendorAffiliated", "Vendor_ID"}, vendorID) {}

private:
    // Members are initialised in the order of their declaration, so this order is also the one in
    // which groups and fields are made. Moving a line moves its field.
    QGroupBox& vendorGroup = group("Vendor");
    TQORMaskEdit& pdmeFederalID = field<TQORMaskEdit>("pdmeFederalID", "Federal ID", "Federal_ID").mask(TQORMaskEdit::FederalID);
    TQORxEdit& pdeVendorName = field<TQORxEdit>("pdeVendorName", "Vendor Name", "Vendor_Name").required();
    TQORxEdit& pdeContactName = field<TQORxEdit>("pdeContactName", "Contact Name", "Contact_Name");
    TQORCombo& pdcbClassification =
        field<TQORCombo>("pdcbClassification", "Classification", "Classification").codes("CodeVendorClassification");
    TQORxEdit& pdeAccountNumber = field<TQORxEdit>("pdeAccountNumber", "Account Number", "AccountNumber");
    TQORCheckbox& pdcbIsThirdParty = field<TQORCheckbox>("pdcbIsThirdParty", "Show on Affiliated Vendor Lookups", "IsThirdParty");

    QGroupBox& addressGroup = group("Address");
    PostalAddress address{*this};

    QGroupBox& telephoneGroup = group("Telephone and Internet");
    TQORxPhone& pdmePhone = field<TQORxPhone>("pdmePhone", "Phone", "Phone");
    TQORxFax& pdmeFax = field<TQORxFax>("pdmeFax", "Facsimile", "Facsimile");
    TQORLinkEdit& email = field<TQORLinkEdit>("email", "Email", "InternetSMTPEmail").mail();
    TQORLinkEdit& www = field<TQORLinkEdit>("www", "WWW", "InternetHTTPWeb");

    QGroupBox& customGroup = group("Custom");
    TQORxEdit& pdeEmail1 = field<TQORxEdit>("pdeEmail1", "UD Email 1", "Email_Address_1");
    TQORxEdit& pdeEmailLabel1 = field<TQORxEdit>("pdeEmailLabel1", "is called", "Email_Address_Label_1").right();
    TQORxEdit& pdeEmail2 = field<TQORxEdit>("pdeEmail2", "UD Email 2", "Email_Address_2");
    TQORxEdit& pdeEmailLabel2 = field<TQORxEdit>("pdeEmailLabel2", "is called", "Email_Address_Label_2").right();
    TQORxEdit& pdeUD1 = field<TQORxEdit>("pdeUD1", "UD 1", "UserDefined1");
    TQORxEdit& pdeUD2 = field<TQORxEdit>("pdeUD2", "UD 2", "UserDefined2");
    TQORxEdit& pdeUD3 = field<TQORxEdit>("pdeUD3", "UD 3", "UserDefined3");

    // Taken in AfterLoad and not read from the field later, so the question before a deletion
    // names the vendor as loaded, even if the user has typed over the name since.
    QString vendorName_; // the stored one

    void FormCreate() override;
    void MakeMenu() override;
    void SecurityChanged() override;
    void AfterLoad() override;
    void AfterSave(bool added) override;
    bool ConfirmDelete() override;
    bool DeleteRecord() override;
};

void TfrmAffVendor::FormCreate() {
    // The postal code is made inside PostalAddress, so it can't be marked as required in a
    // declaration here, as the vendor name is.
    address.postalCode.SetRequired(true);
    NameFields({{pdeUD1, "Vendor_UD_1"},
                {pdeUD2, "Vendor_UD_2"},
                {pdeUD3, "Vendor_UD_3"},
                {pdeEmail1, "Vendor_UD_Email_Address_1", &pdeEmailLabel1, ""},
                {pdeEmail2, "Vendor_UD_Email_Address_2", &pdeEmailLabel2, ""}});
}

void TfrmAffVendor::MakeMenu() {
    TBaseForm::MakeMenu();
    // The ID is handed over as a function, which lets it be read when it is needed and not while
    // the menu is being built.
    AddLetterActions(
        menu(), FScreenContext, [this] { return PrimaryID(); }, email);
}

void TfrmAffVendor::SecurityChanged() {
    TBaseForm::SecurityChanged();
    // Comes after the base call, so whatever the base has set for this entry is overruled. The
    // caption has to match the menu's own, as the result is used without a check.
    QAction* history = menu().MenuItemByCaption("History"); // no entry names a vendor
    history->setEnabled(false);
    // Disabling the parent entry leaves the enabled state of the actions in its submenu as it was,
    // so each one is switched off too.
    for (QAction* each : history->menu()->actions()) each->setEnabled(false);
}

void TfrmAffVendor::AfterLoad() {
    vendorName_ = pdeVendorName.GetEditText();
    // A new vendor has no stored name to show, so the title is then the caption alone.
    setWindowTitle(FWasNew ? FCaptionHeader : FCaptionHeader + " - " + vendorName_);
}

void TfrmAffVendor::AfterSave(bool added) {
    // Takes the text itself, in spite of its name. Saving an existing vendor leaves it untouched.
    if (added) FDisplayMessageID = pdeVendorName.GetEditText() + " has been successfully added";
}

bool TfrmAffVendor::ConfirmDelete() {
    // MayBeDeleted comes first: if it refuses, the user isn't asked at all.
    return MayBeDeleted("AV", PrimaryID()) && confirm(QString("Delete the information for vendor \"%1\" ?").arg(vendorName_));
}

bool TfrmAffVendor::DeleteRecord() {
    // An exception from here leaves the function before the message, so "Record deleted" isn't
    // shown for a deletion that threw.
    TBaseForm::DeleteRecord();
    inform("Record deleted");
    return true;
}

} // namespace

void RegisterVendorMaster() {
    RegisterOpener("AV01", [](const Opening& opening) { ShowRecord<TfrmAffVendor>(opening, opening.record); });
}

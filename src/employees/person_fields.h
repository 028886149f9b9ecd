#pragma once

#include <QString>

class FormFields;
class TQORCombo;
class TQORPanel;
class TQORxDate;
class TQORxEdit;
class TQORxFax;
class TQORxPhone;

// What an employee's master and his quick application ask alike, each a block of fields in the current group.

struct PersonName {
    explicit PersonName(FormFields& form);
    QString OnPaper(const QString& employeeID) const; // "Ann Lee (00000012)", as print jobs are called
    TQORxEdit &pdeSalutation, &pdeFName, &pdeMName, &pdeLName, &pdeNickName;
    TQORCombo& pdcbClassification;
};

struct PersonControl {
    explicit PersonControl(FormFields& form);
    TQORCombo &pdcbStatus, &pdcbBranch, &pdcbUserOwner;
};

struct PersonTelephones {
    explicit PersonTelephones(FormFields& form);
    TQORxPhone &pdmePhone, &pdeMobilePhone, &pdmePhone2;
    TQORxEdit& pdePhone2Label;
    TQORCombo& pdcbSMSCarrier;
    TQORxPhone& pdmePhone3;
    TQORxEdit& pdePhone3Label;
    TQORxFax& pdeFacsimile;
};

struct PersonSource {
    explicit PersonSource(FormFields& form);
    TQORCombo& pdcbSource;
    TQORxEdit& pdeSourceComment;
    TQORxDate& pdmeSourceDate;
};

struct PersonCustomFields { // that the office names
    explicit PersonCustomFields(FormFields& form);
    TQORxEdit &pdeUser1, &pdeUser2, &pdeUser3, &pdeUser4, &pdeUser4Label, &pdeUser5, &pdeUser5Label;
};

void NamePersonFields(const PersonTelephones& telephones, const PersonCustomFields& custom);
void BeginPerson(const FormFields& form, const PersonControl& control); // a new one belongs to the user, and works as most do here
// A contact who works now keeps his name, his cell phone, his mail address and whether he is active.
void TakeContact(const QString& contactID, const FormFields& form, const PersonControl& control, TQORPanel& email);
QString NextBadgeNumber();

#pragma once

#include "controls/fields/text_edit.h"
#include "platform/mail.h"

// A web or mail address. Its button opens the browser or writes a mail.
class TQORLinkEdit : public TQORxEdit {
    Q_OBJECT

public:
    enum TEditType { edNavigate, edMail };

    explicit TQORLinkEdit(QWidget* parent = nullptr);

    void SetEditType(TEditType type);
    bool ValidDataValue() const override;
    QString InvalidDataMessage() const override;
    void JustDoIt();

    MailMessage Mail; // what the button's mail says besides the address

protected:
    void accept() override; // completes a web address
    QString usualStatus() const override;

private:
    TEditType type_ = edNavigate;
};

bool validMailAddress(const QString& address);
MailMessage InStationery(MailMessage message); // in the user's own, if he has one
void openWebAddress(const QString& address);   // in the user's browser, unless links are barred

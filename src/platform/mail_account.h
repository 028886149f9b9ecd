#pragma once

#include "platform/mail.h"

class QWidget;

// The user's mail account, kept in this workstation's settings; the password is sealed.
MailAccount storedMailAccount(); // without a server name when none has been set up
void storeMailAccount(const MailAccount& account);

// Whose it is from now on: colleagues who share a workstation don't write in one another's name. Until he has set one up,
// his account has the address that the office knows.
void setMailUser(const QString& login, const QString& address);

// Lets the user type it. False when the user gave up; a stored account stays then.
bool editMailAccount(QWidget* parent = nullptr);

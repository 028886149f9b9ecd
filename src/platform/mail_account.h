#pragma once

#include "platform/mail.h"

class QWidget;

// The user's mail account, kept in this workstation's settings; the password is sealed.
MailAccount storedMailAccount(); // without a server name when none has been set up
void storeMailAccount(const MailAccount& account);

// Lets the user type it. False when the user gave up; a stored account stays then.
bool editMailAccount(QWidget* parent = nullptr);

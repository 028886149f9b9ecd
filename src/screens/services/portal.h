#pragma once

#include "controls/context.h"

// The web portal of the agency writes to an employee or a contact how he registers there. A new one gets the letter
// only where the office wants it. False when it wasn't sent; the user has been told why.
bool SendWelcomeLetter(TQORContext kind, const QString& site, const QString& mail, bool isNew, const QString& key);

// Answers to a letter come to the user who owns the record, so he must still be working here.
bool HasActiveOwner(TQORContext kind, const QString& key);

// The portal gives the hours that employees entered to their supervisors, and writes to them.
void SendSupervisorEmails();

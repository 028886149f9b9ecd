#pragma once

#include "controls/context.h"

void ManagePortalSettings(TQORContext kind, const QString& key); // of an employee's or a contact's account

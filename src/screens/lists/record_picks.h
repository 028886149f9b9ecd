#pragma once

#include "screens/lists/lookup_list.h"

class TQORPanel;

// What the lookup buttons of key fields do: they open the list of a kind, and the key that is picked goes into the
// field. Nothing when the user picks none.
std::optional<Picked> LookUpCustomer(TQORPanel& key);
std::optional<Picked> LookUpDivision(TQORPanel& key); // its name is the customer's
std::optional<Picked> LookUpVendor(TQORPanel& key, bool affiliatedOnly = false);
std::optional<Picked> LookUpWorksiteSupplement(const QString& customerID);
std::optional<Picked> LoadContactLookup();

// A contact of a division's customer. A key field gets the key, any other one the name, "Ann Smith".
std::optional<Picked> LookUpContactNamePerCustomer(TQORPanel& contact, const QString& divisionID);

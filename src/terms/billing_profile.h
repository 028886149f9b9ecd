#pragma once

class QString;
class TQORxEditKey;

// Whoever is billed by another customer's profile gets that customer's invoices. True: the user has been told, and is
// at the field.
bool IsProfileOfAnother(TQORxEditKey& profile, const QString& customer);

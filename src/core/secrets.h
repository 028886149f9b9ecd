#pragma once

#include <QString>

// Remembered secrets (passwords of services, the automatic login) are sealed with a random key that lies in the
// user's folder and that only the user can read.
QString SealSecret(const QString& secret); // text that can stand in an INI file; empty when there is no key
QString OpenSecret(const QString& sealed); // empty when this user's key does not open it

// The same with a key that the clients of an office share: 64 digits.
QString NewSharedKey();
QString SealSecret(const QString& secret, const QString& sharedKey);
QString OpenSecret(const QString& sealed, const QString& sharedKey);

// Passwords that only have to be checked are stored as salted hashes. An older plain one still matches; store its
// hash then.
QString HashPassword(const QString& password);
bool IsHashedPassword(const QString& stored);
bool PasswordMatches(const QString& stored, const QString& typed);

#pragma once

#include <QByteArray>
#include <QString>

// The programs of the onboarding provider. He brings them with his keys, and the workstation's WORK.ini says where they
// are; what they read and write goes through no file that others can see.

bool HasOnboardingCipher();

// Both raise a ServiceError when the program fails, or hasn't answered after so many milliseconds.
QByteArray Encipher(const QByteArray& text, int patience = 10000);
QByteArray Decipher(const QByteArray& text, int patience = 10000);

// A document, which another program makes readable. Empty when it couldn't.
QByteArray DecipherDocument(const QString& name, const QByteArray& content);

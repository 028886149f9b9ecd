#pragma once

#include <QByteArray>
#include <QString>

// The programs of the onboarding provider. He brings them with his keys, and the workstation's WORK.ini says where they
// are; what they read and write goes through no file that others can see.

bool HasOnboardingCipher();

// Both raise a ServiceError when the program fails, or says nothing for ten seconds.
QByteArray Encipher(const QByteArray& text);
QByteArray Decipher(const QByteArray& text);

// A document, which another program makes readable. Empty when it couldn't.
QByteArray DecipherDocument(const QString& name, const QByteArray& content);

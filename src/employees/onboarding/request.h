#pragma once

#include <QString>

// What an employee tells about himself is taken up by an outside provider: "EF", whose files are enciphered, or "VNO".

struct OnboardingStatus {
    QString code, name; // "100", "Initial Request - Waiting to Send"; none before the first request
    static OnboardingStatus Read(const QString& employee);
    bool canResubmit() const; // to EF, once the request was sent or answered
};

// Makes the file that the provider fetches. Either all of it is stored or nothing; false: the user has been told why.
// Raises a ServiceError when the file can't be enciphered.
bool SubmitOnboarding(const QString& employee);

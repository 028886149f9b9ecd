#pragma once

#include <QString>

// Services that telephone people or send them texts. An office brings the library that talks to them.
enum class CallVendor { None, ProntaStaff, CallEmAll };
CallVendor CallVendorNamed(const QString& name);
QString NameOf(CallVendor vendor);

struct CallTask {
    CallVendor vendor = CallVendor::None;
    QString broadcast{}; // whose results are fetched; or people are sent:
    QString match{}, exported{}, file{}, description{};
    bool Sends() const { return !file.isEmpty(); }
};
bool AskCallService(const CallTask& task); // the user signs in; false: nothing came of it, and he knows why

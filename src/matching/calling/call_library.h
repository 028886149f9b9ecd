#pragma once

#include <QByteArray>
#include <QLibrary>

#include <initializer_list>

// "prontastaffapi", as it lies beside the program. Each call leaves a file: when true, statements that store what the
// service has answered, else perhaps what went wrong.
class CallLibrary {
public:
    bool Load(); // false: there is none
    bool Knows(const char* call) { return library_.resolve(call); }
    bool Call(const char* call, const std::initializer_list<QByteArray>& texts); // waits as long as the service does

private:
    QLibrary library_;
};

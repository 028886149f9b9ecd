#pragma once

#include <QString>
#include <exception>

// What ends a handler early. All of them are caught where Qt calls our handlers (core/handler.h); none passes Qt.

// Ends quietly: the user has been told, or has asked for it himself.
struct EAbort : std::exception {
    EAbort() = default;
    explicit EAbort(QString text) : text(std::move(text)) {}
    const char* what() const noexcept override { return "aborted"; }
    QString text;
};

struct ESQLError : EAbort { // database errors, already shown unless the connection was told not to
    using EAbort::EAbort;
};

struct EUserAbort : EAbort { // a statement that the user cancelled
    using EAbort::EAbort;
};

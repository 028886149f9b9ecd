#pragma once

#include <QString>

#include <stdexcept>

// What a server said or didn't say. Nothing counts as done.
struct ServiceError : std::runtime_error {
    explicit ServiceError(const QString& text, QByteArray answer = {})
        : std::runtime_error(text.toStdString()), text(text), answer(std::move(answer)) {}
    QString text;      // for the user
    QByteArray answer; // of a service on the web that refused: its own words, for whoever understands them
};

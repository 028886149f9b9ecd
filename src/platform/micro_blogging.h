#pragma once

#include "platform/service_error.h"

#include <QMap>

// Posts short messages for a user who has allowed this program to do so. Each call waits for the service, while the
// windows stay alive; it throws a ServiceError with the service's own words.
class MicroBlogging {
public:
    struct Keys {
        QString key, secret;
    };
    MicroBlogging(QString service, Keys program) : service_(std::move(service)), program_(std::move(program)) {}

    QString RequestAuthorization();              // the page that gives the user his PIN
    Keys RequestAccessToken(const QString& pin); // after that, with the PIN
    void Tweet(const QString& text, const Keys& user);

private:
    QMap<QString, QString> call(const QString& path, QMap<QString, QString> fields, const Keys& user);
    QString service_; // "https://api.example.com"
    Keys program_, request_;
};

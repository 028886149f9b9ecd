#pragma once

#include "platform/mail.h"

#include <curl/curl.h>

#include <memory>

class QUrl;

// Transfers with one server. The library's handles free themselves; failures become a ServiceError. Between two
// transfers the connection stays open.
class Curl {
public:
    Curl(const char* scheme, const MailServer& server, const MailAccount& account);
    Curl() = default;                // for services on the web
    void begin(const QUrl& address); // a transfer to another one, with nothing set; open connections stay

    template <class Value>
    void set(CURLoption option, Value value) {
        curl_easy_setopt(handle.get(), option, value);
    }
    void setLogin(const QString& user, const QString& password);
    void setPath(const QByteArray& path); // percent-encoded, after the server
    void run();
    long status() const; // of a web server's answer

private:
    void begin();

    std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> handle{nullptr, curl_easy_cleanup};
    QByteArray server;
    QString name; // "The mail server mail.example.com"
    char reason[CURL_ERROR_SIZE] = "";
};

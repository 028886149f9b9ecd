#pragma once

#include "platform/mail.h"

#include <curl/curl.h>

#include <functional>
#include <memory>
#include <mutex>

class QUrl;

// Transfers with one server. The library's handles free themselves; failures become a ServiceError. Between two
// transfers the connection stays open.
class Curl {
public:
    Curl() = default;
    Curl(const char* scheme, const MailServer& server, const MailAccount& account) { begin(scheme, server, account); }

    // A transfer with nothing set yet. Connections that are open stay, for the next one to the same server.
    void begin(const char* scheme, const MailServer& server, const MailAccount& account);
    void begin(const QUrl& address); // of a service on the web

    template <class Value>
    void set(CURLoption option, Value value) {
        curl_easy_setopt(handle.get(), option, value);
    }
    void setLogin(const QString& user, const QString& password);
    void setPath(const QByteArray& path);        // percent-encoded, after the server
    void stopWhen(std::function<bool()> isOver); // asked all the time, in the thread of the transfer
    void run();
    long status() const;  // of a web server's answer
    bool wasOpen() const; // the last transfer went through a connection of an earlier one

private:
    void begin();

    std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> handle{nullptr, curl_easy_cleanup};
    QByteArray server;
    QString name; // "The mail server mail.example.com"
    char reason[CURL_ERROR_SIZE] = "";
    std::function<bool()> isOver_;
};

// For several transfers one after another, which share their connections. While one is at work, others get their own.
class KeptCurl {
public:
    Curl& operator*() { return lock_ ? kept() : own_; }

private:
    static Curl& kept();
    static std::mutex& inUse();
    std::unique_lock<std::mutex> lock_{inUse(), std::try_to_lock};
    Curl own_;
};

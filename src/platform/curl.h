#pragma once

#include "platform/mail.h"

#include <curl/curl.h>

#include <memory>

// One transfer with a mail server. The library's handles free themselves; failures become a MailError.
class Curl {
public:
    Curl(const char* scheme, const MailServer& server, const MailAccount& account);

    template <class Value>
    void set(CURLoption option, Value value) {
        curl_easy_setopt(handle.get(), option, value);
    }
    void setPath(const QByteArray& path); // percent-encoded, after the server
    void run();

private:
    std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> handle;
    QByteArray server;
    QString serverName;
    char reason[CURL_ERROR_SIZE] = "";
};

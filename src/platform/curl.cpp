#include "platform/curl.h"

#include <mutex>

Curl::Curl(const char* scheme, const MailServer& host, const MailAccount& account)
    : handle(nullptr, curl_easy_cleanup), serverName(host.name) {
    static std::once_flag once;
    std::call_once(once, [] { curl_global_init(CURL_GLOBAL_ALL); });
    handle.reset(curl_easy_init());
    if (!handle) throw MailError("The mail library can't be started.");
    server = QByteArray(scheme) + (host.security == MailSecurity::Tls ? "s://" : "://") + host.name.toUtf8();
    if (host.port > 0) server += ':' + QByteArray::number(host.port);
    set(CURLOPT_ERRORBUFFER, reason);
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_CONNECTTIMEOUT, 20L);
    set(CURLOPT_LOW_SPEED_LIMIT, 1L); // a silent server ends the wait
    set(CURLOPT_LOW_SPEED_TIME, 60L);
    set(CURLOPT_USE_SSL, long(host.security == MailSecurity::StartTls ? CURLUSESSL_ALL : CURLUSESSL_NONE));
    if (const QByteArray trusted = qgetenv("SSL_CERT_FILE"); !trusted.isEmpty()) // an office's own authority
        set(CURLOPT_CAINFO, trusted.constData());
    if (!account.user.isEmpty()) {
        set(CURLOPT_USERNAME, account.user.toUtf8().constData());
        set(CURLOPT_PASSWORD, account.password.toUtf8().constData());
    }
    setPath("/");
}

void Curl::setPath(const QByteArray& path) { set(CURLOPT_URL, (server + path).constData()); }

void Curl::run() {
    reason[0] = 0;
    const CURLcode code = curl_easy_perform(handle.get());
    if (code == CURLE_OK) return;
    if (code == CURLE_LOGIN_DENIED)
        throw MailError(QString("The mail server %1 doesn't accept the user name and password.").arg(serverName));
    throw MailError(QString("The mail server %1 can't be used: %2")
                        .arg(serverName, QString::fromUtf8(*reason ? reason : curl_easy_strerror(code))));
}

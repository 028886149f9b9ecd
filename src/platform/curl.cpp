/*
 * Runs network transfers one at a time on a libcurl handle that is used again and again, for mail
 * servers and web services. A public begin() drops the old options and stores the base address,
 * the setters add to it, and run() does the transfer and turns a failure into a ServiceError.
 * status() and wasOpen() then ask the same handle about it. Whatever a transfer needs must
 * therefore be set between begin() and run().
 */
#include "platform/curl.h"

#include <QUrl>

#include <mutex>
#include <sys/socket.h>

// libcurl keeps the address of the member reason from here on, so a Curl has to stay at its place
// in memory once it has begun.
void Curl::begin() {
    static std::once_flag once;
    // This sets up the library for the whole process, whichever object or thread comes first.
    std::call_once(once, [] { curl_global_init(CURL_GLOBAL_ALL); });
    if (handle)
        curl_easy_reset(handle.get());
    else
        handle.reset(curl_easy_init());
    if (!handle) throw ServiceError("The library for transfers can't be started.");
    set(CURLOPT_ERRORBUFFER, reason);
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_CONNECTTIMEOUT, 20L);
    if (const QByteArray trusted = qgetenv("SSL_CERT_FILE"); !trusted.isEmpty()) // an office's own authority
        set(CURLOPT_CAINFO, trusted.constData());
}

// To be used only by the KeptCurl that holds the lock from inUse(), because a handle can't serve
// two threads at once.
Curl& KeptCurl::kept() {
    static Curl curl;
    return curl;
}

std::mutex& KeptCurl::inUse() {
    static std::mutex mutex;
    return mutex;
}

void Curl::begin(const char* scheme, const MailServer& host, const MailAccount& account) {
    begin();
    name = QString("The mail server %1").arg(host.name);
    set(CURLOPT_LOW_SPEED_LIMIT, 1L); // a silent server ends the wait
    set(CURLOPT_LOW_SPEED_TIME, 60L);
    server = QByteArray(scheme) + (host.security == MailSecurity::Tls ? "s://" : "://") + host.name.toUtf8();
    // Port 0 leaves the choice to libcurl, which takes the usual one of the scheme.
    if (host.port > 0) server += ':' + QByteArray::number(host.port);
    set(CURLOPT_USE_SSL, long(host.security == MailSecurity::StartTls ? CURLUSESSL_ALL : CURLUSESSL_NONE));
    setLogin(account.user, account.password);
    setPath("/");
}

void Curl::begin(const QUrl& address) {
    begin();
    name = QString("The service %1").arg(address.host());
    server = address.toEncoded();
    set(CURLOPT_PROTOCOLS_STR, "http,https");
    set(CURLOPT_TIMEOUT, 300L);
    setPath({});
}

void Curl::setLogin(const QString& user, const QString& password) {
    if (user.isEmpty()) return;
    set(CURLOPT_USERNAME, user.toUtf8().constData());
    set(CURLOPT_PASSWORD, password.toUtf8().constData());
}

void Curl::setPath(const QByteArray& path) { set(CURLOPT_URL, (server + path).constData()); }

void Curl::run() {
    // libcurl doesn't write a text for each failure; an old one would be shown for the new error.
    reason[0] = 0;
    const CURLcode code = curl_easy_perform(handle.get());
    if (code == CURLE_OK) return;
    // Its late answer would be taken for that to the next request.
    if (curl_socket_t open = CURL_SOCKET_BAD;
        curl_easy_getinfo(handle.get(), CURLINFO_ACTIVESOCKET, &open) == CURLE_OK && open != CURL_SOCKET_BAD)
        shutdown(open, SHUT_RDWR);
    if (code == CURLE_LOGIN_DENIED) throw ServiceError(QString("%1 doesn't accept the user name and password.").arg(name));
    if (code == CURLE_REMOTE_FILE_NOT_FOUND)
        throw ServiceError(QString("%1 can't find this mail. It may have been moved or deleted.").arg(name));
    // This is the result when the function given to stopWhen() returned true.
    if (code == CURLE_ABORTED_BY_CALLBACK) throw ServiceError(QString("%1 doesn't answer.").arg(name));
    throw ServiceError(QString("%1 can't be used: %2").arg(name, QString::fromUtf8(*reason ? reason : curl_easy_strerror(code))));
}

void Curl::stopWhen(std::function<bool()> isOver) {
    // libcurl gets only a pointer to the function, so it must live in the object and not in the
    // parameter.
    isOver_ = std::move(isOver);
    set(CURLOPT_NOPROGRESS, 0L);
    set(CURLOPT_XFERINFODATA, &isOver_);
    set(
        CURLOPT_XFERINFOFUNCTION, +[](void* isOver, curl_off_t, curl_off_t, curl_off_t, curl_off_t) {
            return int((*static_cast<std::function<bool()>*>(isOver))());
        });
}

bool Curl::wasOpen() const {
    long opened = 0;
    curl_easy_getinfo(handle.get(), CURLINFO_NUM_CONNECTS, &opened);
    return opened == 0;
}

long Curl::status() const {
    long status = 0;
    curl_easy_getinfo(handle.get(), CURLINFO_RESPONSE_CODE, &status);
    return status;
}

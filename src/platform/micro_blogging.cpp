#include "platform/micro_blogging.h"

#include "platform/web_service.h"

#include <QDateTime>
#include <QMessageAuthenticationCode>
#include <QRandomGenerator>
#include <QUrlQuery>

static QByteArray encoded(const QString& text) { return QUrl::toPercentEncoding(text); }

// A signed request, as OAuth 1.0 describes it: the signature covers the address and all fields in their order.
QMap<QString, QString> MicroBlogging::call(const QString& path, QMap<QString, QString> fields, const Keys& user) {
    const QUrl address(service_ + path);
    QMap<QString, QString> all = fields;
    const QMap<QString, QString> oauth{
        {"oauth_consumer_key", program_.key},
        {"oauth_nonce", QString::number(QRandomGenerator::system()->generate64(), 36)},
        {"oauth_signature_method", "HMAC-SHA1"},
        {"oauth_timestamp", QString::number(QDateTime::currentSecsSinceEpoch())},
        {"oauth_token", user.key},
        {"oauth_version", "1.0"},
    };
    all.insert(oauth);
    if (user.key.isEmpty()) all.remove("oauth_token");
    QByteArrayList pairs;
    for (auto field = all.cbegin(); field != all.cend(); ++field) pairs.append(encoded(field.key()) + '=' + encoded(field.value()));
    const QByteArray signedText = "POST&" + encoded(address.toString()) + '&' + encoded(QString::fromLatin1(pairs.join('&')));
    all["oauth_signature"] = QString::fromLatin1(
        QMessageAuthenticationCode::hash(signedText, encoded(program_.secret) + '&' + encoded(user.secret), QCryptographicHash::Sha1)
            .toBase64());

    QByteArrayList header;
    ServiceFields body;
    for (auto field = all.cbegin(); field != all.cend(); ++field)
        if (field.key().startsWith("oauth_"))
            header.append(encoded(field.key()) + "=\"" + encoded(field.value()) + '"');
        else
            body.append({field.key(), field.value()});
    QString answer;
    try {
        answer = QString::fromUtf8(
            askService({.address = address.toString(), .fields = body, .headers = {"Authorization: OAuth " + header.join(", ")}}));
    } catch (const ServiceError& error) {
        if (error.answer.isEmpty()) throw;
        throw ServiceError(QString::fromUtf8(error.answer.left(300)));
    }
    QMap<QString, QString> values;
    for (const auto& [name, value] : QUrlQuery(answer).queryItems(QUrl::FullyDecoded)) values[name] = value;
    return values;
}

QString MicroBlogging::RequestAuthorization() {
    const auto answer = call("/oauth/request_token", {{"oauth_callback", "oob"}}, {});
    request_ = {answer["oauth_token"], answer["oauth_token_secret"]};
    if (request_.key.isEmpty()) throw ServiceError("The service gave no address for the authorization.");
    return service_ + "/oauth/authorize?oauth_token=" + QString::fromLatin1(encoded(request_.key));
}

MicroBlogging::Keys MicroBlogging::RequestAccessToken(const QString& pin) {
    const auto answer = call("/oauth/access_token", {{"oauth_verifier", pin}}, request_);
    if (answer["oauth_token"].isEmpty()) throw ServiceError("The service did not accept the PIN.");
    return {answer["oauth_token"], answer["oauth_token_secret"]};
}

void MicroBlogging::Tweet(const QString& text, const Keys& user) { call("/1.1/statuses/update.json", {{"status", text}}, user); }

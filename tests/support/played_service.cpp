/*
 * Answers HTTP requests from a list, over a plain or an encrypted server of which only the chosen
 * one listens. Each connection passes its bytes to read(), which waits for a whole request,
 * records it and sends the first fitting answer. All of this runs in the event loop of the thread
 * that built the object.
 */
#include "support/played_service.h"

#include "support/certificate.h"

#include <QSslConfiguration>
#include <QSslKey>
#include <QTcpSocket>
#include <QTimer>

PlayedService::PlayedService(QList<Answer> all, const Certificate* certificate)
    : answers(std::move(all)), server_(certificate ? secure_ : plain_) {
    if (certificate) {
        QSslConfiguration use = QSslConfiguration::defaultConfiguration();
        use.setLocalCertificateChain(QSslCertificate::fromPath(certificate->file));
        QFile key(certificate->key);
        if (!key.open(QIODevice::ReadOnly)) qFatal("no key");
        use.setPrivateKey(QSslKey(&key, QSsl::Ec));
        secure_.setSslConfiguration(use);
    }
    server_.listen(QHostAddress::LocalHost);
    QObject::connect(&server_, &QTcpServer::pendingConnectionAvailable, &server_, [this] {
        while (QTcpSocket* client = server_.nextPendingConnection()) {
            ++connections_;
            QObject::connect(client, &QTcpSocket::readyRead, client, [this, client] { read(*client); });
            QObject::connect(client, &QTcpSocket::disconnected, client, &QObject::deleteLater);
            // Bytes may have come before readyRead was connected, and no signal would tell of
            // them.
            read(*client);
        }
    });
}

QString PlayedService::address(const QString& path) const {
    return QString("%1://localhost:%2%3").arg(&server_ == &secure_ ? "https" : "http").arg(server_.serverPort()).arg(path);
}

// A request is whole when all that its header announces has come.
void PlayedService::read(QTcpSocket& client) {
    // Only looks: an unfinished request stays in the socket and is seen from its beginning next
    // time.
    const QByteArray so = client.peek(1 << 24);
    const qsizetype body = so.indexOf("\r\n\r\n") + 4;
    if (body < 4) return;
    const qsizetype length = so.toLower().indexOf("content-length:");
    // Skips the 15 characters of "content-length:" and reads up to the line's end, so "
    // 12\r\nHost" gives 12. Without the header the body counts as empty.
    const qsizetype size = length < 0 ? 0 : so.mid(length + 15, 12).split('\r').first().trimmed().toInt();
    if (so.size() < body + size) return;
    const QByteArray request = client.read(body + size);
    requests.append(request);
    Answer given{.answer = "nothing here", .status = 404};
    for (const Answer& answer : answers)
        if (request.contains(answer.asked)) {
            given = answer;
            break;
        }
    // The request has been recorded all the same, and the connection stays open.
    if (given.status == Silent) return;
    // With the client as context, the timer is dropped if the client is deleted before the delay
    // is over.
    QTimer::singleShot(given.delay, &client, [&client, given] {
        client.write("HTTP/1.1 " + QByteArray::number(given.status) + " So\r\nContent-Length: " + QByteArray::number(given.answer.size()) +
                     "\r\n\r\n" + given.answer);
    });
}

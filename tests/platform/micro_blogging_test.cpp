#include "platform/micro_blogging.h"
#include "support/print_text.h"

#include <QTcpServer>
#include <QTcpSocket>
#include <gtest/gtest.h>

namespace {

// Stands for the service: answers each request by its path, and keeps what was asked.
struct Service : QTcpServer {
    Service() {
        listen(QHostAddress::LocalHost);
        connect(this, &QTcpServer::newConnection, this, [this] {
            QTcpSocket* client = nextPendingConnection();
            connect(client, &QTcpSocket::readyRead, this, [this, client] {
                requests.append(client->readAll());
                const QByteArray path = requests.last().split(' ').value(1);
                const QByteArray answer = answers.value(path);
                client->write("HTTP/1.1 " + QByteArray(answer.isEmpty() ? "403 Forbidden" : "200 OK") +
                              "\r\nConnection: close\r\nContent-Length: " +
                              QByteArray::number(answer.isEmpty() ? 9 : answer.size()) + "\r\n\r\n" +
                              (answer.isEmpty() ? "duplicate" : answer));
                client->disconnectFromHost();
            });
        });
    }
    QString address() const { return "http://127.0.0.1:" + QString::number(serverPort()); }
    QMap<QByteArray, QByteArray> answers;
    QByteArrayList requests;
};

} // namespace

TEST(MicroBlogging, AuthorizesTheUserAndPostsForHim) {
    Service service;
    service.answers = {{"/oauth/request_token", "oauth_token=request&oauth_token_secret=r"},
                       {"/oauth/access_token", "oauth_token=access%2F1&oauth_token_secret=a"},
                       {"/1.1/statuses/update.json", "{}"}};
    MicroBlogging blog(service.address(), {"program", "p"});
    EXPECT_EQ(blog.RequestAuthorization(), service.address() + "/oauth/authorize?oauth_token=request");
    const MicroBlogging::Keys user = blog.RequestAccessToken("4711");
    EXPECT_EQ(user.key, "access/1");
    blog.Tweet("Jobs & more: 100%", user);
    const QByteArray& sent = service.requests.last();
    EXPECT_TRUE(sent.endsWith("status=Jobs%20%26%20more%3A%20100%25")) << sent.constData();
    EXPECT_TRUE(sent.contains("oauth_signature=\"")) << sent.constData();

    service.answers.clear();
    try {
        blog.Tweet("again", user);
        FAIL();
    } catch (const MicroBloggingError& error) {
        EXPECT_EQ(error.text, "duplicate");
    }
}

#include "platform/web_view.h"

#include <gmock/gmock.h>

#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>
#include <QSignalSpy>
#include <QTcpServer>
#include <QTcpSocket>

using testing::HasSubstr;

namespace {

// Answers each request with a page that tells what was asked.
struct Site : QTcpServer {
    QByteArray asked;
    Site() {
        listen(QHostAddress::LocalHost);
        connect(this, &QTcpServer::newConnection, this, [this] {
            QTcpSocket* socket = nextPendingConnection();
            connect(socket, &QTcpSocket::readyRead, this, [this, socket] {
                asked += socket->readAll();
                const qsizetype head = asked.indexOf("\r\n\r\n");
                if (head < 0 || (asked.startsWith("POST") && asked.size() < head + 4 + 10)) return;
                const QByteArray page = "<html><body><b>Welcome</b></body></html>";
                socket->write("HTTP/1.1 200 OK\r\nContent-Type: text/html\r\nConnection: close\r\nContent-Length: " +
                              QByteArray::number(page.size()) + "\r\n\r\n" + page);
                socket->disconnectFromHost();
            });
        });
    }
    QUrl address(const QString& path) const { return QUrl(QString("http://127.0.0.1:%1/%2").arg(serverPort()).arg(path)); }
};

} // namespace

TEST(WebView, StartsWithTheFirstVisiblePage) {
    Site site;
    WebView view;
    QSignalSpy arrived(&view, &WebView::arrived);
    view.post(site.address("jobs"), "sid=1&x=%26");
    EXPECT_TRUE(view.findChildren<QWidget*>().isEmpty());
    EXPECT_EQ(view.html(), "");
    view.show();
    ASSERT_TRUE(arrived.wait(30'000));
    EXPECT_EQ(arrived[0][0].toUrl(), site.address("jobs"));
    EXPECT_TRUE(arrived[0][1].toBool());
    EXPECT_TRUE(site.asked.startsWith("POST /jobs "));
    EXPECT_THAT(site.asked.toStdString(), HasSubstr("application/x-www-form-urlencoded"));
    EXPECT_TRUE(site.asked.endsWith("sid=1&x=%26"));

    view.copyToClipboard();
    EXPECT_THAT(QGuiApplication::clipboard()->mimeData()->html().toStdString(), HasSubstr("<b>Welcome</b>"));

    view.load(QUrl("http://127.0.0.1:1/"));
    ASSERT_TRUE(arrived.wait(30'000));
    EXPECT_FALSE(arrived[1][1].toBool());
}

#pragma once

#include <QByteArray>
#include <QSslServer>

class Certificate;

// Stands for a service on the web, inside the test. The first answer whose text stands in the request is given, else
// 404.
//
//     PlayedService service({{"option=timecard", "down for repair", 503}, {"ProviderType=Calvane", "taken"}});
//     Configure(Key::LinqoUtilityURL, qPrintable(service.address("/utility")));
class PlayedService {
public:
    static constexpr int Silent = 0; // it takes the request and says nothing

    struct Answer {
        QByteArray asked, answer;
        int status = 200;
        int delay = 0; // milliseconds
    };
    explicit PlayedService(QList<Answer> answers, const Certificate* certificate = nullptr); // with one: https

    QString address(const QString& path = {}) const;
    int connections() const { return connections_; }

    QList<Answer> answers;
    QByteArrayList requests; // header and body

private:
    void read(QTcpSocket& client);

    QSslServer secure_;
    QTcpServer plain_;
    QTcpServer& server_;
    int connections_ = 0;
};

/*
 * Sends a single one-byte question to the given address over UDP and gathers the answers that come
 * until the time is up. Each answer is split into server names, and the joined list is freed of
 * duplicates and sorted before it is returned.
 */
#include "platform/network_servers.h"

#include <QElapsedTimer>
#include <QNetworkDatagram>
#include <QUdpSocket>

// An answer lists its instances one after the other: "ServerName;HOST;InstanceName;MAIN;...;;ServerName;..."
static QStringList serversIn(const QByteArray& answer) {
    QStringList servers;
    for (const QString& instance : QString::fromLatin1(answer.mid(3)).split(";;", Qt::SkipEmptyParts)) {
        const QStringList parts = instance.split(';');
        // A value stands right behind its name: in "ServerName;HOST" the name is at 0 and the
        // value at 1. A missing name gives -1 and would read part 0, so contains() has to be asked
        // first.
        const auto value = [&](const char* name) { return parts.value(parts.indexOf(name) + 1); };
        if (!parts.contains("ServerName")) continue;
        const QString name = parts.contains("InstanceName") ? value("InstanceName") : QString();
        const bool usual = name.isEmpty() || name == "MSSQLSERVER";
        servers += usual ? value("ServerName") : value("ServerName") + '\\' + name;
    }
    return servers;
}

QStringList NetworkServers(int milliseconds, const QHostAddress& network, quint16 port) {
    QUdpSocket socket;
    if (!socket.bind(QHostAddress(QHostAddress::AnyIPv4), 0)) return {};
    socket.writeDatagram(QByteArray(1, '\x02'), network, port);
    QStringList servers;
    QElapsedTimer timer;
    timer.start();
    // Each wait gets only the rest of the time: after 300 of 800 ms, at most 500.
    while (timer.elapsed() < milliseconds && socket.waitForReadyRead(milliseconds - int(timer.elapsed())))
        while (socket.hasPendingDatagrams()) {
            const QByteArray answer = socket.receiveDatagram().data();
            if (answer.startsWith('\x05')) servers += serversIn(answer);
        }
    servers.removeDuplicates();
    servers.sort(Qt::CaseInsensitive);
    return servers;
}

#pragma once

#include "platform/mail.h"

#include <QDir>
#include <QProcess>
#include <QTemporaryDir>

// Real mail servers of this test alone, on ports of their own.

class OutgoingServer {
public:
    OutgoingServer();
    ~OutgoingServer();
    MailAccount account() const; // encrypted, with the server's certificate trusted
    QList<QByteArray> taken() const;

private:
    QTemporaryDir folder;
    QProcess process;
    int port;
};

class IncomingServer {
public:
    IncomingServer();
    ~IncomingServer();
    MailAccount account() const;
    void store(const QString& mailFolder, const QByteArray& message); // "" is the inbox, ".Work.2026" one below

private:
    QTemporaryDir folder;
    QProcess process;
    int port, number = 0;
};

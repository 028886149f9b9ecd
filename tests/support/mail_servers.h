#pragma once

#include "platform/mail.h"

#include <QDir>
#include <QProcess>
#include <QTemporaryDir>

#include <memory>

class Certificate;

// Real mail servers of this test alone, on ports of their own.

class OutgoingServer {
public:
    OutgoingServer();
    ~OutgoingServer();
    MailAccount account() const; // encrypted, with the server's certificate trusted
    QList<QByteArray> taken() const;

private:
    QTemporaryDir folder;
    std::unique_ptr<Certificate> certificate;
    QProcess process;
    int port;
};

class IncomingServer {
public:
    IncomingServer();
    ~IncomingServer();
    MailAccount account(MailSecurity security) const;
    void store(const QString& mailFolder, const QByteArray& message); // "" is the inbox, ".Work.2026" one below

private:
    QTemporaryDir folder;
    std::unique_ptr<Certificate> certificate;
    QProcess process;
    int port, tlsPort, number = 0;
};

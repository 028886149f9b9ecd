/*
 * Starts an SMTP script and a Dovecot as child processes, each in a temporary folder that holds
 * its certificate and its mail. The constructors choose ports, start the program and return only
 * once it accepts connections, so account() can be used at once. Sent mail is read back from the
 * folder by taken(), and store() puts messages where the IMAP server looks for them.
 */
#include "support/mail_servers.h"

#include "support/certificate.h"
#include "support/files.h"

#include <QElapsedTimer>
#include <QFile>
#include <QTcpServer>
#include <QTcpSocket>
#include <QThread>

#include <stdexcept>
#include <unistd.h>

namespace {

// Below the ports that the system gives to clients and to other tests' servers; each process has its own.
int freePort() {
    static int tried = 0;
    QTcpServer server;
    // Process 1234 begins at 10000 + 9872 = 19872 and goes on to 19873 when that is taken. The
    // counter also moves on after a success, so the next call doesn't return the same port, though
    // this probing server has let go of it by then.
    while (!server.listen(QHostAddress::LocalHost, quint16(10'000 + (getpid() * 8 + tried++) % 20'000))) {
    }
    return server.serverPort();
}

void waitFor(QProcess& process, int port) {
    QElapsedTimer time;
    for (time.start(); time.elapsed() < 60'000; QThread::msleep(20)) {
        QTcpSocket socket;
        socket.connectToHost(QHostAddress::LocalHost, quint16(port));
        if (socket.waitForConnected(1000)) return;
        // A program that has ended won't open its port any more, so its error output is told
        // without waiting out the minute.
        if (process.waitForFinished(0) || process.state() == QProcess::NotRunning) break;
    }
    throw std::runtime_error("the mail server doesn't start: " + process.readAllStandardError().toStdString());
}

} // namespace

OutgoingServer::OutgoingServer() : certificate(std::make_unique<Certificate>(folder)), port(freePort()) {
    const QString script = testFile("support/smtp_server.py");
    process.start("/usr/bin/python3", {"-W", "ignore", script, QString::number(port), folder.path(), certificate->file, certificate->key});
    waitFor(process, port);
}

OutgoingServer::~OutgoingServer() {
    // The process must be gone before the members are destroyed, since that removes the folder it
    // works in.
    process.kill();
    process.waitForFinished();
}

MailAccount OutgoingServer::account() const {
    return {"Ann Morgan <ann@example.com>", {"localhost", port, MailSecurity::StartTls}, {}, "ann", "secret"};
}

QList<QByteArray> OutgoingServer::taken() const {
    QList<QByteArray> all;
    // By name, and only files that end in .eml, since the certificate and key are at hand in the
    // same test.
    for (const QFileInfo& info : QDir(folder.path()).entryInfoList({"*.eml"}, QDir::Files, QDir::Name)) {
        QFile file(info.filePath());
        if (file.open(QIODevice::ReadOnly)) all << file.readAll();
    }
    return all;
}

IncomingServer::IncomingServer() : certificate(std::make_unique<Certificate>(folder)), port(freePort()), tlsPort(freePort()) {
    const bool root = geteuid() == 0; // the server gives up the administrator's rights
    const QString user = root ? "nobody" : qEnvironmentVariable("USER", "nobody");
    const int uid = root ? 65534 : int(getuid()), gid = root ? 65534 : int(getgid());
    QDir(folder.path()).mkpath("mail");
    // Each arg() fills the lowest number left: the first call takes %1 to %3, the others %4 to %7.
    // Their order must follow the numbers, not the places in the text, where %7 stands before %6.
    writeFile(folder.filePath("conf"), QString(R"(protocols = imap
listen = 127.0.0.1
base_dir = %1/run
state_dir = %1/run
log_path = %1/log
default_internal_user = %2
default_internal_group = %3
default_login_user = %2
first_valid_uid = %4
first_valid_gid = 0
ssl = yes
ssl_cert = <%1/certificate
ssl_key = <%1/key
disable_plaintext_auth = no
auth_failure_delay = 0
mail_location = maildir:%1/mail
service imap-login {
  chroot =
  inet_listener imap {
    port = %5
  }
  inet_listener imaps {
    port = %7
  }
}
service anvil {
  chroot =
}
service stats {
  chroot =
}
passdb {
  driver = static
  args = password=secret
}
userdb {
  driver = static
  args = uid=%4 gid=%6 home=%1
}
)")
                                           .arg(folder.path(), user, root ? "nogroup" : user)
                                           .arg(uid)
                                           .arg(port)
                                           .arg(gid)
                                           .arg(tlsPort)
                                           .toUtf8());
    // A temporary folder is open to its owner alone; the server, once it runs as another user,
    // must get in as well.
    QFile::setPermissions(folder.path(), QFile::Permissions(0x7755));
    if (chown(qPrintable(folder.filePath("mail")), uid_t(uid), gid_t(gid)) != 0)
        throw std::runtime_error("can't give the mail folder away");
    // -F keeps Dovecot in the foreground, so that `process` stays the server itself and can end
    // it.
    process.start("/usr/sbin/dovecot", {"-F", "-c", folder.filePath("conf")});
    waitFor(process, port);
}

IncomingServer::~IncomingServer() {
    // Asks it to end instead of killing it, so that Dovecot can stop its own child processes.
    process.terminate();
    process.waitForFinished();
}

MailAccount IncomingServer::account(MailSecurity security) const {
    const int used = security == MailSecurity::Tls ? tlsPort : port;
    return {"ann@example.com", {}, {"localhost", used, security}, "ann", "secret"};
}

void IncomingServer::store(const QString& mailFolder, const QByteArray& message) {
    const QString path = folder.filePath("mail/" + mailFolder);
    const int uid = geteuid() == 0 ? 65534 : int(getuid()), gid = geteuid() == 0 ? 65534 : int(getgid());
    // A maildir needs cur, new and tmp. Each is given to the server's user, because as root they
    // would belong to root.
    for (const QString& part : {path, path + "/cur", path + "/new", path + "/tmp"}) {
        QDir().mkpath(part);
        if (chown(qPrintable(part), uid_t(uid), gid_t(gid)) != 0) throw std::runtime_error("can't give a folder away");
    }
    // The counter makes every name new: the first message is 1750000001.test. The file keeps its
    // owner, so the next permissions let others read it.
    const QString file = path + QString("/new/%1.test").arg(1'750'000'000 + ++number);
    writeFile(file, message);
    QFile::setPermissions(file, QFile::Permissions(0x6644));
}

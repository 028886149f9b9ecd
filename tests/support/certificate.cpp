/*
 * Has openssl make a self-signed certificate for localhost and names it in SSL_CERT_FILE for as
 * long as the object lives.
 */
#include "support/certificate.h"

#include <QFile>
#include <QProcess>
#include <QTemporaryDir>

#include <stdexcept>

Certificate::Certificate(const QTemporaryDir& folder) : file(folder.filePath("certificate")), key(folder.filePath("key")) {
    QProcess maker;
    maker.start("openssl", {"req", "-x509", "-newkey", "ec", "-pkeyopt", "ec_paramgen_curve:prime256v1", "-nodes", "-days", "2", "-subj",
                            "/CN=localhost", "-addext", "subjectAltName=DNS:localhost", "-keyout", key, "-out", file, "-batch"});
    // Also false if openssl can't be started; a run that fails shows by the missing file.
    if (!maker.waitForFinished(60'000) || !QFile::exists(file)) throw std::runtime_error("no certificate was made");
    qputenv("SSL_CERT_FILE", file.toLocal8Bit());
}

Certificate::~Certificate() { qunsetenv("SSL_CERT_FILE"); }

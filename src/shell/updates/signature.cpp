/*
 * Checks a file's detached Ed25519 signature against the public key in UpdateServer.ini.
 */
#include "shell/updates/signature.h"

#include "core/ini_file.h"
#include "core/paths.h"

#include <QFile>

#include <sodium.h>

static QString publicKey() {
    return TIniFile(FindFile(GetReadOnlyPathApplication() + "UpdateServer.ini")).ReadString("Server", "PublicKey").trimmed();
}

bool SignaturesAreAsked() { return !publicKey().isEmpty(); }

bool IsSigned(const QString& fileName, const QByteArray& signature) {
    if (!SignaturesAreAsked()) return true;
    const QByteArray key = QByteArray::fromHex(publicKey().toLatin1());
    QFile file(fileName);
    // libsodium reads fixed lengths from bare pointers, so both sizes are checked first. A key of
    // the wrong length makes each check fail; it doesn't turn checking off.
    if (key.size() != crypto_sign_PUBLICKEYBYTES || signature.size() != crypto_sign_BYTES || !file.open(QIODevice::ReadOnly)) return false;
    const QByteArray content = file.readAll();
    const auto bytes = [](const QByteArray& text) { return reinterpret_cast<const unsigned char*>(text.constData()); };
    // sodium_init returns 1 when it has already run, which is no failure.
    return sodium_init() >= 0 && crypto_sign_verify_detached(bytes(signature), bytes(content), content.size(), bytes(key)) == 0;
}

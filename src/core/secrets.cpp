/*
 * Seals texts with libsodium's secretbox and hashes passwords with its pwhash. Both kinds of key,
 * the user's own from userKey and a shared one given as hex, end in the same seal and open. A
 * sealed text is the base64 of nonce and box together, so opening it takes nothing but the key.
 * Failures come back as an empty text or false. Each path runs sodium_init before it uses the
 * library; repeating that call does no harm.
 */
#include "core/secrets.h"

#include "core/paths.h"

#include <QDir>
#include <QFile>
#include <QTemporaryFile>

#include <sodium.h>

namespace {

QByteArray readKey(const QString& name) {
    QFile file(name);
    const QByteArray key = file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    // A file of any other length counts as no key, so a damaged one is not used for sealing.
    return key.size() == crypto_secretbox_KEYBYTES ? key : QByteArray();
}

// Makes the key when it is first needed. Of two programs that do so at once, the one that names its file first wins.
QByteArray userKey() {
    if (sodium_init() < 0) return {};
    const QString name = GetReadWritePathUser() + "secret.key";
    if (const QByteArray key = readKey(name); !key.isEmpty()) return key;
    QDir().mkpath(GetReadWritePathUser());
    QByteArray key(crypto_secretbox_KEYBYTES, Qt::Uninitialized);
    randombytes_buf(key.data(), key.size());
    // It lies in the same folder as the final name, so the rename stays within one file system.
    QTemporaryFile file(name + ".XXXXXX"); // made for its owner only
    // The key is flushed before the rename, so that no other program finds a short file under the
    // final name.
    if (!file.open() || file.write(key) != key.size() || !file.flush()) return {};
    // A file that is already there would make the rename fail, so one of the wrong length has to
    // go first.
    if (QFile damaged(name); damaged.open(QIODevice::ReadOnly) && damaged.size() != key.size()) damaged.remove(); // it opens nothing
    // After a successful rename the automatic removal would delete the new key itself. After a
    // failed one it clears away the spare file.
    if (file.rename(name)) file.setAutoRemove(false);
    // Read back instead of returning key: if another program was first, its key is the one that
    // counts, and both go on with the same.
    return readKey(name);
}

const unsigned char* bytes(const QByteArray& array) { return reinterpret_cast<const unsigned char*>(array.data()); }
unsigned char* bytes(QByteArray& array) { return reinterpret_cast<unsigned char*>(array.data()); }

QString seal(const QString& secret, const QByteArray& key) {
    if (key.size() != crypto_secretbox_KEYBYTES || secret.isEmpty() || sodium_init() < 0) return {};
    const QByteArray plain = secret.toUtf8();
    // A fresh nonce for each call, so the same secret sealed twice gives two different texts.
    QByteArray nonce(crypto_secretbox_NONCEBYTES, Qt::Uninitialized);
    randombytes_buf(nonce.data(), nonce.size());
    QByteArray box(plain.size() + crypto_secretbox_MACBYTES, Qt::Uninitialized);
    crypto_secretbox_easy(bytes(box), bytes(plain), plain.size(), bytes(nonce), bytes(key));
    return QString::fromLatin1((nonce + box).toBase64());
}

QString open(const QString& sealed, const QByteArray& key) {
    const QByteArray all = QByteArray::fromBase64(sealed.toLatin1());
    const QByteArray box = all.mid(crypto_secretbox_NONCEBYTES);
    // The nonce takes 24 bytes and the tag 16, so fewer than 40 are refused. This also keeps the
    // size below from going negative and the nonce from being read past the end.
    if (box.size() < qsizetype(crypto_secretbox_MACBYTES)) return {};
    QByteArray plain(box.size() - crypto_secretbox_MACBYTES, Qt::Uninitialized);
    if (key.size() != crypto_secretbox_KEYBYTES || sodium_init() < 0 ||
        crypto_secretbox_open_easy(bytes(plain), bytes(box), box.size(), bytes(all), bytes(key)))
        return {};
    return QString::fromUtf8(plain);
}

} // namespace

QString SealSecret(const QString& secret) { return seal(secret, userKey()); }
QString OpenSecret(const QString& sealed) { return open(sealed, userKey()); }

QString NewSharedKey() {
    if (sodium_init() < 0) return {};
    QByteArray key(crypto_secretbox_KEYBYTES, Qt::Uninitialized);
    randombytes_buf(key.data(), key.size());
    return QString::fromLatin1(key.toHex());
}
// 64 hex digits make the 32 bytes that seal asks for; another length gives an empty text.
QString SealSecret(const QString& secret, const QString& sharedKey) { return seal(secret, QByteArray::fromHex(sharedKey.toLatin1())); }
QString OpenSecret(const QString& sealed, const QString& sharedKey) { return open(sealed, QByteArray::fromHex(sharedKey.toLatin1())); }

QString HashPassword(const QString& password) {
    char hash[crypto_pwhash_STRBYTES];
    const QByteArray plain = password.toUtf8();
    // The resulting text carries its salt and limits, so the check later needs only that text.
    if (sodium_init() < 0 ||
        crypto_pwhash_str(hash, plain.data(), plain.size(), crypto_pwhash_OPSLIMIT_INTERACTIVE, crypto_pwhash_MEMLIMIT_INTERACTIVE))
        return {};
    return QString::fromLatin1(hash);
}

bool IsHashedPassword(const QString& stored) { return stored.startsWith(crypto_pwhash_STRPREFIX); }

bool PasswordMatches(const QString& stored, const QString& typed) {
    if (!IsHashedPassword(stored)) return stored == typed;
    const QByteArray plain = typed.toUtf8();
    return sodium_init() >= 0 && crypto_pwhash_str_verify(stored.toLatin1().constData(), plain.data(), plain.size()) == 0;
}

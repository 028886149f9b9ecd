/*
 * Enciphers and deciphers onboarding data by running external programs named in the local
 * settings. Short texts go through runCipher(), by standard input and output, and a failure there
 * is thrown as a ServiceError. DecipherDocument() instead hands over files in a temporary folder
 * and answers a failure with an empty result.
 */
#include "employees/onboarding/cipher.h"

#include "core/local_settings.h"
#include "core/paths.h"
#include "platform/background_work.h"
#include "platform/service_error.h"

#include <QDir>
#include <QFileInfo>
#include <QProcess>
#include <QTemporaryDir>

bool HasOnboardingCipher() { return QFileInfo(LocalConfig(Local::OnboardingCipher)).isExecutable(); }

static QByteArray runCipher(const char* way, const QByteArray& text, int patience) {
    const QString program = LocalConfig(Local::OnboardingCipher);
    return inBackground([&] {
        QProcess cipher;
        cipher.start(program, {QString::fromLatin1(way)});
        cipher.write(text);
        // Tells the program that its input is complete; one that reads to the end would otherwise
        // wait until patience runs out.
        cipher.closeWriteChannel();
        // Patience is in milliseconds, so 5000 allows five seconds. A program that could not be
        // started ends up here as well.
        if (!cipher.waitForFinished(patience)) {
            cipher.kill();
            // The killed process must have ended before its QProcess is destroyed.
            cipher.waitForFinished();
            throw ServiceError("The program that enciphers onboarding files does not answer.");
        }
        if (cipher.exitStatus() != QProcess::NormalExit || cipher.exitCode() != 0)
            throw ServiceError("The program that enciphers onboarding files has failed.");
        return cipher.readAllStandardOutput();
    });
}

QByteArray Encipher(const QByteArray& text, int patience) { return runCipher("encrypt", text, patience); }
QByteArray Decipher(const QByteArray& text, int patience) { return runCipher("decrypt", text, patience); }

QByteArray DecipherDocument(const QString& name, const QByteArray& content) {
    const QString program = LocalConfig(Local::OnboardingDecryptor);
    const QTemporaryDir folder; // goes with all that is in it
    const QString enciphered = folder.filePath("enciphered"), plain = folder.filePath("plain");
    const QString file = SafeFileName(name);
    QDir(folder.path()).mkdir(enciphered);
    QDir(folder.path()).mkdir(plain);
    QFile source(enciphered + u'/' + file);
    if (!QFileInfo(program).isExecutable() || !source.open(QIODevice::WriteOnly)) return {};
    source.write(content);
    // Closing writes out what is still buffered, so the program finds the whole document.
    source.close();
    runInBackground([&] {
        QProcess decryptor;
        decryptor.start(program, {enciphered, plain});
        if (!decryptor.waitForFinished(60000)) decryptor.kill(), decryptor.waitForFinished();
    });
    // The result is expected under the same file name in the second folder.
    QFile readable(plain + u'/' + file);
    return readable.open(QIODevice::ReadOnly) ? readable.readAll() : QByteArray();
}

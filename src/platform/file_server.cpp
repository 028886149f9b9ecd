/*
 * Fetches a file through curl into a QSaveFile, which replaces the target only at commit: an
 * earlier return leaves an old file as it was.
 */
#include "platform/file_server.h"

#include "platform/background_work.h"
#include "platform/curl.h"

#include <QSaveFile>
#include <QUrl>

// A failed write gives -1, which isn't the count that curl expects, so curl ends the transfer.
static std::size_t take(char* data, std::size_t size, std::size_t count, void* file) {
    return std::size_t(static_cast<QSaveFile*>(file)->write(data, qint64(size * count)));
}

bool fetchFile(const FileServer& server, const QString& path, const QString& toFile) {
    QSaveFile file(toFile);
    if (server.name.isEmpty() || !file.open(QIODevice::WriteOnly)) return false;
    try {
        runInBackground([&] {
            Curl curl("ftp", {server.name, server.port, MailSecurity::StartTls}, {.user = server.user, .password = server.password});
            // Slashes stay as they are: "a b/c" becomes "/a%20b/c".
            curl.setPath('/' + QUrl::toPercentEncoding(path, "/"));
            curl.set(CURLOPT_WRITEFUNCTION, take);
            curl.set(CURLOPT_WRITEDATA, static_cast<void*>(&file));
            curl.run();
        });
    } catch (const MailError&) {
        return false;
    }
    return file.flush() && file.commit();
}

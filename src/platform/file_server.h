#pragma once

#include <QString>

// A server that hands out files by FTP, encrypted.
struct FileServer {
    QString name;
    int port = 0; // 0: the usual one
    QString user, password;
};

bool fetchFile(const FileServer& server, const QString& path, const QString& toFile); // false: nothing was written

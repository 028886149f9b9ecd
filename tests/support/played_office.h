#pragma once

#include "support/files.h"

#include <QFile>
#include <QTemporaryDir>
#include <gtest/gtest.h>

#include <sys/stat.h>

// Stands in for the word processor. The document that it opens stays open until something is typed into it.
class PlayedOffice {
public:
    PlayedOffice() {
        EXPECT_EQ(mkfifo(qPrintable(typed_), 0600), 0);
        writeProgram(folder_.filePath("soffice"), "for file; do :; done\ntext=$(cat '" + typed_.toUtf8() +
                                                      "')\n[ -w \"$file\" ] && printf %s \"$text\" > \"$file\"\nexit 0\n");
        qputenv("PATH", folder_.path().toUtf8() + ':' + path_);
    }
    ~PlayedOffice() { qputenv("PATH", path_); }

    void TypeAndClose(const char* text) {
        QFile words(typed_);
        ASSERT_TRUE(words.open(QFile::WriteOnly));
        words.write(text);
    }

private:
    const QTemporaryDir folder_;
    const QString typed_ = folder_.filePath("typed");
    const QByteArray path_ = qgetenv("PATH");
};

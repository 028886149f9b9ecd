#pragma once

#include "support/own_programs.h"

#include <QFile>
#include <gtest/gtest.h>

#include <sys/stat.h>

// Stands in for the word processor. The document that it opens stays open until something is typed into it.
class PlayedOffice {
public:
    PlayedOffice() {
        EXPECT_EQ(mkfifo(qPrintable(typed_), 0600), 0);
        programs_.Add("soffice", "for file; do :; done\ntext=$(cat '" + typed_.toUtf8() +
                                     "')\n[ -w \"$file\" ] && printf %s \"$text\" > \"$file\"\nexit 0\n");
    }

    void TypeAndClose(const char* text) {
        QFile words(typed_);
        ASSERT_TRUE(words.open(QFile::WriteOnly));
        words.write(text);
    }

private:
    const OwnPrograms programs_;
    const QString typed_ = programs_.filePath("typed");
};

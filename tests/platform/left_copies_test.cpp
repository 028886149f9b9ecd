/*
 * Checks which temporary folders removeLeftCopies deletes: those named after the application whose
 * file is neither open in a program nor changed since it was written. The test makes one folder
 * for each case under its own TMPDIR and calls the function twice, first while a second client
 * runs and then after it has ended.
 */
#include "platform/left_copies.h"
#include "support/files.h"

#include <gtest/gtest.h>

#include <QCoreApplication>
#include <QDateTime>
#include <QDir>
#include <QFile>
#include <QProcess>
#include <QTemporaryDir>

TEST(LeftCopies, GoAtTheNextStartUnlessSomebodyNeedsThem) {
    const QTemporaryDir temporary;
    const QByteArray before = qgetenv("TMPDIR");
    qputenv("TMPDIR", QFile::encodeName(temporary.path()));
    const QString name = QCoreApplication::applicationName();
    const auto copy = [&](const QString& folder) { return temporary.filePath(folder) + "/Resume.rtf"; };
    const QString left = copy(name + "-aaaaaa"), shown = copy(name + "-bbbbbb"), saved = copy(name + "-cccccc"),
                  foreign = copy("other-dddddd");
    for (const QString& file : {left, shown, saved, foreign}) {
        QDir().mkpath(QFileInfo(file).path());
        writeFile(file, "Ann");
    }
    // A modification time 60 seconds ahead stands for a file that its user saved after the copy
    // was made.
    QFile written(saved);
    ASSERT_TRUE(written.open(QIODevice::ReadWrite) &&
                written.setFileTime(QDateTime::currentDateTime().addSecs(60), QFile::FileModificationTime));
    written.close();
    // Named like a copy but leading to the foreign folder, so that following it would delete files
    // of somebody else.
    const QString link = temporary.filePath(name + "-eeeeee");
    ASSERT_TRUE(QFile::link(QFileInfo(foreign).path(), link));

    const QString client = temporary.filePath("left-copies-client");
    ASSERT_TRUE(QFile::copy("/usr/bin/tail", client));
    QProcess reader, other;
    reader.start("tail", {"-f", shown});
    other.start(client, {"-f", "/dev/null"});
    ASSERT_TRUE(reader.waitForStarted() && other.waitForStarted());
    QFile::remove(client); // as an update does
    removeLeftCopies("left-copies-client");
    EXPECT_TRUE(QFile::exists(left)) << "another client is at work";

    other.kill();
    // Without this wait the second call could still find the killed client at work.
    other.waitForFinished();
    removeLeftCopies("left-copies-client");
    EXPECT_FALSE(QFileInfo::exists(QFileInfo(left).path()));
    for (const QString& file : {shown, saved, foreign, link}) EXPECT_TRUE(QFile::exists(file)) << file.toStdString();

    reader.kill();
    reader.waitForFinished();
    // Null means that the variable was not set at all, which is not the same as empty.
    before.isNull() ? qunsetenv("TMPDIR") : qputenv("TMPDIR", before);
}

/*
 * Drives a test from a plain text file and compares the outcome with that same file. The
 * constructor reads the steps, the test takes them from done() and reports them with Add(), and
 * the destructor hands the collected text to ExpectAsIn. Results pass through lasting() first, so
 * that they read alike from run to run.
 */
#pragma once

#include "core/constants.h"
#include "support/files.h"
#include "support/test_database.h"

#include <QDir>
#include <QRegularExpression>
#include <QStringList>
#include <QSysInfo>

// A plain file: what is done, each with the lines that come of it.
class Told {
public:
    explicit Told(const QString& name) : file_("shell/" + name + ".txt") {
        // Lines that begin with "--> " are results and those with # are notes, so neither becomes
        // a step.
        for (const QString& line : QString::fromUtf8(testFileContent(file_)).split(u'\n', Qt::SkipEmptyParts))
            if (!line.startsWith("--> ") && !line.startsWith(u'#')) done_ += line;
    }
    ~Told() { ExpectAsIn(file_, now_); }

    const QStringList& done() const { return done_; }
    void Add(const QString& done, const QStringList& heard, const QStringList& told) {
        now_ += done + '\n';
        for (const QString& line : Lines(heard, told)) now_ += line + '\n';
    }
    static QStringList Lines(const QStringList& heard, const QStringList& told) {
        QStringList lines;
        // Goes from the last text heard to the first; simplified() puts a text of several lines on
        // one.
        for (auto text = heard.rbegin(); text != heard.rend(); ++text) lines += "--> \"" + lasting(text->simplified()) + '"';
        for (const QString& text : told) lines += "--> " + lasting(text);
        return lines;
    }

private:
    // Without what this run or computer alone has.
    static QString lasting(QString text) {
        // With /tmp as temporary folder, "/tmp/ab12/x.txt" becomes "(folder)/x.txt".
        static const QRegularExpression folder(QRegularExpression::escape(QDir::tempPath()) + "/[^/, \"]*"),
            secret("(SecretKey |sealed:)[^ ,]+"), log(": command \\[.*");
        return text.replace(folder, "(folder)")
            .replace(secret, "\\1(secret)")
            .replace(log, ": command [...")
            .replace(QString::fromStdString(TestDatabase::build()), "(build)")
            .replace(QSysInfo::machineHostName() + '/', "(computer)/")
            .replace('/' + QSysInfo::machineHostName().toUpper() + '/', "/(COMPUTER)/")
            .replace("Server: " + QSysInfo::machineHostName(), "Server: (computer)")
            .replace("Build, " + gCalvaneBuild, "Build, (number)");
    }

    const QString file_;
    QStringList done_;
    QString now_;
};

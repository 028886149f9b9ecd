/*
 * Has a separate program read a file and turns its answer into bytes or an exception. askReader
 * starts it through runLimited; a bad end becomes the text of refusalOf, while a good end can
 * still bring the reader's own message instead of content. mayTakeSeconds belongs to the other
 * side: the reader calls it to limit its own CPU time.
 */
#include "platform/outside_files/outside_file.h"

#include <QCoreApplication>
#include <QFileInfo>

#include <stdexcept>

#include <sys/resource.h>

[[noreturn]] static void fail(const QString& text) { throw std::runtime_error(text.toStdString()); }

QString refusalOf(RunEnd end, const QString& file) {
    const QString name = QFileInfo(file).fileName();
    switch (end) {
    case RunEnd::TooLong: return QString("\"%1\" takes too long to read. The file may be damaged.").arg(name);
    case RunEnd::TooLarge: return QString("\"%1\" holds too much to be read. The file may be damaged.").arg(name);
    case RunEnd::Stopped: return QString("\"%1\" has not been read, since it was stopped.").arg(name);
    default: return QString("\"%1\" can't be read. The file may be damaged.").arg(name);
    }
}

QByteArray askReader(const QString& way, const QString& file, const QString& detail, const std::function<bool()>& goesOn) {
    const QString beside = QCoreApplication::applicationDirPath() + "/file_reader";
    const QString program = QFileInfo::exists(beside) ? beside : QString(FILE_READER);
    if (!QFileInfo::exists(program)) fail("Files can't be read, since the program \"" + beside + "\" is missing.");
    const RunResult run = runLimited({.program = program,
                                      .arguments = {way, QFileInfo(file).absoluteFilePath(), detail},
                                      .what = QFileInfo(file).fileName(),
                                      .goesOn = goesOn});
    if (run.end != RunEnd::Well) fail(refusalOf(run.end, file));
    // The reader also exits with 0 when it reports an error, so the leading "+" alone tells
    // content from a message.
    if (!run.output.startsWith('+')) fail(QString::fromUtf8(run.output));
    return run.output.mid(1);
}

void mayTakeSeconds(int more) {
    rusage used{};
    getrusage(RUSAGE_SELF, &used);
    // The limit counts from the start of the process, so the time already used is added: after 2 s
    // of user and 1 s of system time, 15 more give 2 + 1 + 1 + 15 = 19. At 19 comes SIGXCPU, which
    // endOf reports as TooLong, and at 20 the kernel kills.
    const rlim_t end = rlim_t(used.ru_utime.tv_sec + used.ru_stime.tv_sec + 1 + more);
    const rlimit limit{end, end + 1};
    setrlimit(RLIMIT_CPU, &limit);
}

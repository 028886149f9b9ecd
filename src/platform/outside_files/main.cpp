// Reads one file from outside for the client, which has set the limits, and says what it holds: "+" and the content, or
// why there is none.
#include "platform/calendar.h"
#include "platform/foreign_page.h"
#include "platform/office/text_reader.h"
#include "platform/outside_files/limited_run.h"
#include "platform/workbooks/workbook_reader.h"

#include <QDataStream>
#include <QFile>
#include <QGuiApplication>

#include <cstdio>
#include <new>
#include <thread>

#include <csignal>
#include <unistd.h>

// The client holds the other end of the standard input: without it nobody waits for the answer.
static void endWithClient() {
    std::thread([] {
        for (char c; read(STDIN_FILENO, &c, 1) > 0;) {
        }
        kill(0, SIGKILL);
    }).detach();
}

template <class T>
static QByteArray packed(const T& content) {
    QByteArray bytes("+");
    QDataStream stream(&bytes, QIODevice::WriteOnly | QIODevice::Append);
    stream << content;
    return bytes;
}

static QString pageText(const QString& name) {
    QFile file(name);
    return file.open(QIODevice::ReadOnly) ? ForeignPage(QString::fromUtf8(file.readAll())).Text() : QString();
}

static QByteArray answer(const QString& way, const QString& file, const QString& detail) {
    if (way == u"text") return packed(readText(file));
    if (way == u"page") return packed(pageText(file));
    if (way == u"worksheet" || way == u"calculated") {
        const std::optional<Sheet> sheet = readWorksheet(file, detail, way == u"calculated");
        return packed(std::pair(sheet.has_value(), sheet.value_or(Sheet())));
    }
    if (way == u"separated") return packed(readSeparated(file));
    if (way == u"lines") return packed(readLinesOf(file));
    if (way == u"calendar") return packed(tryCalendar(file));
    throw std::runtime_error("unknown: " + way.toStdString());
}

int main(int argc, char* argv[]) {
    std::set_terminate([] { _exit(tooLargeExit); });
    std::set_new_handler([] { _exit(tooLargeExit); });
    qputenv("QT_QPA_PLATFORM", "offscreen");
    const QGuiApplication application(argc, argv); // texts need fonts
    endWithClient();
    const QStringList given = application.arguments();
    QByteArray said;
    try {
        said = answer(given.value(1), given.value(2), given.value(3));
    } catch (const std::bad_alloc&) {
        _exit(tooLargeExit);
    } catch (const std::exception& error) {
        said = error.what();
    }
    const bool isSaid = std::fwrite(said.constData(), 1, std::size_t(said.size()), stdout) == std::size_t(said.size());
    std::fflush(stdout);
    _exit(isSaid ? 0 : 1);
}

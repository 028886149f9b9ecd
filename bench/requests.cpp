// How often a client asks an office's server, and waits for the answer: that is what a recruiter far away feels. Each
// work is done by a client that has just logged in, and once more by the same one. What a workstation asks together it has
// learned in its last session (questions.dat): the second run counts.
//
//     build/bench/bench_requests "Office Far"                 from the shell of a desk with an office's server
//     build/bench/bench_requests "Office Far" 'order|slip'
//     build/bench/bench_requests "Office Far" slip all        and what is asked
#include "terms/requests.h"
#include "bench/closes_modal.h"
#include "controls/grid/grid.h"
#include "controls/house_style.h"
#include "core/code_lists.h"
#include "core/dates.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/paths.h"
#include "database/configuration.h"
#include "database/database.h"
#include "database/logs.h"
#include "database/read_together.h"
#include "matching/fill_match.h"
#include "schema/demo/cast.h"
#include "screens/forms/list_form.h"
#include "screens/openers.h"
#include "screens/session/command_line.h"
#include "shell/login/session.h"
#include "shell/screens.h"
#include "support/person.h"
#include "timeslips/batches/batch_window.h"

#include <QApplication>
#include <QElapsedTimer>
#include <QProcess>
#include <QRegularExpression>
#include <QTest>
#include <QTimer>

#include <atomic>
#include <cstdio>
#include <dlfcn.h>
#include <iostream>
#include <sys/socket.h>

// Counts the messages that leave for the database server while a piece of work runs, and times it.
// The send() below stands in front of the C library's and raises this counter; count() reads it
// before and after the work and prints the difference. main starts the program again for each
// wanted entry of works, with the entry's number in the environment, so each work has a process
// and a login of its own. There the entry opens screens, types and saves, through record() or by
// itself, while Says answers the questions that come up.
static std::atomic<int> requests;

// The driver's messages go through here. One that is complete is a request.
extern "C" __attribute__((visibility("default"))) ssize_t send(int socket, const void* data, size_t size, int flags) {
    // RTLD_NEXT finds the next send in the search order of the loader, after this one. A call by
    // name would only come back here.
    static const auto real = reinterpret_cast<ssize_t (*)(int, const void*, size_t, int)>(dlsym(RTLD_NEXT, "send"));
    static std::atomic<size_t> rest; // of a packet that was sent in parts
    const auto* bytes = static_cast<const unsigned char*>(data);
    const ssize_t sent = real(socket, data, size, flags);
    if (sent <= 0) return sent;
    size_t at = rest;
    // A packet has its length in bytes 2 and 3 of its header, high byte first: 0x01 and 0x2C make
    // 300. The lowest bit of byte 1 marks the packet that completes a message, so a request spread
    // over several packets counts once.
    for (; at + 8 <= size_t(sent); at += size_t(bytes[at + 2]) << 8 | bytes[at + 3]) requests += bytes[at + 1] & 1;
    // If 200 bytes of a packet of 300 went out, at is 300 and rest becomes 100: the next call
    // skips 100 bytes before it looks for a header.
    rest = at - size_t(sent);
    return sent;
}

namespace {

struct Says : MessagePresenter {
    // The object registers itself, so it has to live as long as questions can come.
    Says() { setMessagePresenter(this); }
    Answer ask(const Question& question) override {
        std::cerr << "  (" << question.text.simplified().toStdString() << ")\n";
        // Comes before the general rule, which would take Yes wherever it is offered.
        if (question.text.contains("Changes have not been saved")) return Answer::No;
        return question.buttons.contains(Answer::Yes) ? Answer::Yes : Answer::OK;
    }
    void show(const TMessageList& messages) override {
        for (const TMessageRecord& message : messages) ask({.text = message.MessageString});
    }
};

// Runs the posted events itself, so what a screen asks while it is being painted still counts for
// the work that opened it. The reference is good only until the form is closed.
TBaseScrollForm& open(const Opening& opening) {
    if (!OpenScreen(opening)) throw std::runtime_error("Nobody opens " + opening.screen.toStdString());
    QApplication::processEvents();
    auto* form = OpenScreenWithID<TBaseScrollForm>(opening.screen);
    if (!form) throw std::runtime_error(opening.screen.toStdString() + " was not opened.");
    return *form;
}
void closeAll() {
    for (TBForm* form : g_wq.forms()) form->close();
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
}

QString all; // not empty: says what is asked

void count(const char* name, const char* what, const std::function<void()>& work) {
    // What the step before has left in the event queue is done first, so its requests are not
    // charged to this one.
    QApplication::processEvents();
    const QString mark = QString("%1, %2").arg(name, what);
    LogCmd(mark);
    const int before = requests;
    QElapsedTimer time;
    time.start();
    // After a failure the line with the numbers follows all the same, with what was sent until
    // then.
    if (!runHandler(work)) std::printf("%-28s%-14sfailed\n", name, what);
    std::printf("%-28s%-14s%6d%8lld ms\n", name, what, requests - before, (long long)time.elapsed());
    if (all.isEmpty()) return;
    const QStringList log = InternalLog();
    // Goes back from the end to the latest mark, because one can be there twice: the second and
    // the third slip are both "slip, next". Of each command 200 characters are printed, as "all"
    // is 0 as a number; with 500 as the last argument it is 500.
    qsizetype from = log.size() - 1;
    while (from > 0 && !log[from].endsWith(mark)) --from;
    for (const QString& line : log.mid(from + 1))
        if (line.contains(">  command"))
            std::printf("      %s\n", qPrintable(line.mid(31).simplified().left(all.toInt() ? all.toInt() : 200)));
}

void record(const char* name, const Opening& first, const Opening& next, const char* field, const char* text) {
    count(name, "first", [&] { open(first); });
    // Closed in between, so that "next" has to open its screen anew.
    closeAll();
    TBaseScrollForm* form = nullptr;
    count(name, "next", [&] { form = &open(next); });
    // form is still null if the second opening failed within count().
    if (!form || !*field) return;
    TQORPanel* typed = form->fieldNamed(QString(field));
    if (!typed) throw std::runtime_error(std::string("There is no field ") + field);
    // F9 needs a change to save. If an earlier run has left "Q" in the field, this one enters
    // "Qx", and the one after that "Q" again.
    typed->SetEditText(typed->GetEditText() == QLatin1String(text) ? QString(text) + 'x' : QString(text));
    count(name, "saved", [&] { QTest::keyClick(form, Qt::Key_F9); });
    closeAll();
}

struct Work {
    const char* name;
    std::function<void(const char* name)> run;
};
const Work works[] = {
    {"employee",
     [](const char* name) {
         record(name, {.screen = "EM01", .record = cast::fullRecord}, {.screen = "EM01", .record = cast::nights}, "pdeMName", "Q");
     }},
    {"customer",
     [](const char* name) {
         record(name, {.screen = "CM02", .record = cast::largeCustomer}, {.screen = "CM02", .record = "00000002"}, "pdeLegal_Name", "Ltd.");
     }},
    {"division",
     [](const char* name) {
         record(name, {.screen = "DV02", .record = cast::largeCustomer}, {.screen = "DV02", .record = "00000002"}, "pdeUser_Defined_1",
                "A");
     }},
    {"contact",
     [](const char* name) {
         record(name, {.screen = "CT03", .record = "00000001"}, {.screen = "CT03", .record = "00000002"}, "pdeMail_Stop", "A");
     }},
    {"order",
     [](const char* name) {
         record(name, {.screen = "OM01", .record = cast::yearOrder}, {.screen = "OM01", .record = cast::openOrder}, "pdeSchedule", "Days");
     }},
    {"assignment",
     [](const char* name) {
         record(name, {.screen = "OA02", .record = "00000001"}, {.screen = "OA02", .record = "00000002"}, "pdeUserDefined1", "A");
     }},
    {"match",
     [](const char* name) {
         // Fills the same match twice; no screen is opened for it.
         for (const char* what : {"first", "next"}) count(name, what, [] { FillMatch({.match = "00000005"}); });
     }},
    {"offer",
     [](const char* name) {
         TBaseScrollForm& match = open({.screen = "ZM01", .owner = cast::openOrder, .detail = "ASSIGN"});
         auto& list = *match.findChild<TQORGridSQL*>("viewGridSQL");
         for (int row = 1; row <= 2; ++row) {
             list.SetRow(row);
             list.setFocus();
             count(name, row == 1 ? "first" : "next", [&] { QTest::keyClick(&list, Qt::Key_F3); });
         }
         // Set only after the first two rows, so those offers are not accepted. Returning false
         // says that the window is not the offer. The count for "accepted" runs while the F3 below
         // is still being handled: its line is printed first, and its requests are contained in
         // those of "and read again", too.
         ClosesModal::answer = [&](QWidget& modal) {
             auto* offer = dynamic_cast<TBForm*>(&modal);
             if (!offer || !offer->fieldNamed(u"rbAccepted")) return false;
             ClosesModal::answer = {};
             offer->fieldNamed(u"rbAccepted")->SetEditText("1");
             count(name, "accepted", [&] { QTest::keyClick(offer, Qt::Key_F9); });
             return true;
         };
         count(name, "and read again", [&] { QTest::keyClick(&list, Qt::Key_F3); });
     }},
    {"slip",
     [](const char* name) {
         const QString batch = db1.ExecuteCommand("SELECT MAX(BatchKey) FROM AIM_Batch WHERE BatchType = 'T'");
         // Up to three people, each with exactly one assignment that has no end and no vendor.
         const QStringList people = db1.Query("SELECT TOP 3 MAX(Employee_ID) FROM OrderAssignment WHERE End_Actual_Date IS NULL AND "
                                              "VendorKey IS NULL GROUP BY Employee_ID HAVING COUNT(*) = 1")
                                        .texts();
         const bool hasNumber = db1.Config(Key::IsTimecardNumber);
         // In the window of the batch, then in that of a slip; both are modal.
         QTimer inBatch, inSlip;
         QWidget* first = nullptr;
         // ShowBatch() does not return while its window is open, so timers do the work from
         // within. This one looks every 50 ms until the window is there. It starts inSlip before
         // it presses Insert, because that key press lasts until the window of the slip is closed;
         // only then is the batch closed, and ShowBatch() returns.
         inBatch.callOnTimeout([&] {
             first = QApplication::activeModalWidget();
             if (!first) return;
             inBatch.stop();
             inSlip.start(50);
             QTest::keyClick(first, Qt::Key_Insert);
             first->close();
         });
         inSlip.callOnTimeout([&] {
             QWidget* const slip = QApplication::activeModalWidget();
             // Until the slip has its own window, the active one is still that of the batch.
             if (slip == first) return;
             inSlip.stop();
             for (const QString& person : people)
                 count(name, person == people.first() ? "first" : "next", [&] {
                     // Employee 00000123 becomes the keys 123, Return, Return, 40 and *, with one
                     // more Return ahead if slips have numbers. Each key goes to whatever has the
                     // focus by then, so the order of the fields matters.
                     for (const char key : (hasNumber ? "~" : "") + QByteArray::number(person.toInt()) + "~~40*")
                         key == '~' ? Press(Qt::Key_Return) : QTest::keyClick(QApplication::focusWidget(), key);
                 });
             slip->close();
         });
         inBatch.start(50);
         ShowBatch(batch.toInt(), QORStrToDate(db1.ExecuteCommand("SELECT LastWeekEnding FROM AIM_Batch WHERE BatchKey = " + batch)));
     }},
    {"career order",
     [](const char* name) {
         // Both openings are of the same career order, so "next" shows what reading it again
         // costs.
         record(name, {.screen = "OM08", .record = cast::careerOpen}, {.screen = "OM08", .record = cast::careerOpen}, "pdePersonality",
                "Calm");
     }},
};

} // namespace

int main(int argc, char** argv) {
    if (argc < 2) return std::puts("bench_requests SOURCE [WORK [all]]"), 1;
    qputenv("QT_QPA_PLATFORM", "offscreen");
    qInstallMessageHandler([](QtMsgType, const QMessageLogContext&, const QString&) {}); // what that can't do
    QApplication application(argc, argv);
    // Line by line even into a pipe, so the results stay in step with the questions that Says
    // writes to stderr.
    setvbuf(stdout, nullptr, _IOLBF, 0);
    const QRegularExpression wanted(argc > 2 ? argv[2] : "");
    const int one = qEnvironmentVariableIntValue("WORK");
    if (!one) { // a client for each
        for (size_t i = 0; i < std::size(works); ++i) {
            // The pattern may match anywhere in the name: "order" also runs "career order". An
            // empty one matches every work.
            if (!wanted.match(works[i].name).hasMatch()) continue;
            QProcess client;
            QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
            // Counted from 1, since 0 is what a missing WORK reads as, and that means the parent.
            environment.insert("WORK", QString::number(i + 1));
            client.setProcessEnvironment(environment);
            client.setProcessChannelMode(QProcess::ForwardedChannels);
            client.start("/proc/self/exe", QApplication::arguments().mid(1));
            // Without a time limit, and one client after the other, so they do not slow each other
            // down.
            client.waitForFinished(-1);
        }
        return 0;
    }
    all = argc > 3 ? argv[3] : "";
    applyHouseStyle(application);
    const Says says;
    RegisterAllScreens();
    CLOptions.username = "demo";
    CLOptions.password = "demo";
    CLOptions.dsn = argv[1];
    TDeskTop session;
    count("login", "", [&] { session.Login(); });
    std::optional<ClosesModal> closes;
    // The slip work drives its modal windows with its own timers.
    if (QLatin1String(works[one - 1].name) != "slip") closes.emplace(true);
    // An exception from a work, such as a missing field, ends here, so that the closing steps
    // below still run.
    runHandler([&] { works[one - 1].run(works[one - 1].name); });
    closeAll();
    UsualQuestions::Remember();
    db1.SetActive(false);
}

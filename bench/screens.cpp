// What an office does all day, in the demo agency and in one with 100,000 employees. For each: how long it takes
// until it is on the screen, how long the server needs for the same questions alone, and how many there are. Whatever
// grows faster than what it shows lacks an index, or asks for too much.
//
//     build/bench/bench_screens            everything
//     build/bench/bench_screens 'order|match'
#include "shell/screens.h"
#include "bench/closes_modal.h"
#include "controls/grid/grid.h"
#include "controls/house_style.h"
#include "controls/widgets/side_menu.h"
#include "database/logs.h"
#include "employees/intake/duplicates.h"
#include "matching/fill_match.h"
#include "matching/text_search/search.h"
#include "people/employee_form.h"
#include "printing/reports/parameters.h"
#include "printing/reports/run_report.h"
#include "schema/demo/cast.h"
#include "screens/forms/list_form.h"
#include "screens/openers.h"
#include "screens/requests.h"
#include "support/demo.h"
#include "terms/requests.h"
#include "timeslips/batch.h"
#include "timeslips/batches/batch_window.h"

#include <QAbstractButton>
#include <QAction>
#include <QApplication>
#include <QLineEdit>
#include <QRegularExpression>
#include <QTest>

#include <cstdio>
#include <ctime>
#include <map>

namespace {

// Until everything is painted, and closes it again.
void show(const std::function<void()>& opens, const std::function<void(TBForm&)>& work = {}) {
    // Stays in force until the forms are closed, so it also covers modal windows that come up
    // during work or on closing.
    const ClosesModal modal;
    opens();
    QApplication::processEvents();
    for (TBForm* form : g_wq.forms()) {
        // Runs once for each open form, after the first painting. An empty function counts as
        // false and is skipped.
        if (work) work(*form);
        form->close();
    }
    // processEvents() does not carry out deferred deletions, so they are asked for by type. The
    // next run then starts without the forms of this one.
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
}
void open(const Opening& opening, const std::function<void(TBForm&)>& work = {}) {
    show(
        [&] {
            // Nothing up to main catches this, so a screen that cannot be opened ends the run
            // instead of appearing in the table with a very short time.
            if (!OpenScreen(opening)) throw std::runtime_error("Nobody opens " + opening.screen.toStdString());
        },
        work);
}

// Opens the list, types the text and presses Return. The time holds the opening of the list as
// well as the search. The works named "everybody" and "list" pass an empty text.
void search(const char* screen, const char* text) {
    open({.screen = screen}, [text](TBForm& list) {
        auto& box = *list.findChild<QLineEdit*>("pdeCriteria");
        box.setText(text);
        QTest::keyClick(&box, Qt::Key_Return);
        // Without this the result of the search would be closed before it is painted, and the
        // painting would be missing from the time.
        QApplication::processEvents();
    });
}

void listEverybodys(const char* detail) { // orders, or assignments
    // The list is first opened as it comes, then filled again by the click, and both are timed.
    // "orders, my own" is the same screen without the click.
    open({.screen = "OM02", .detail = detail}, [](TBForm& list) {
        list.findChild<QAbstractButton*>("rbAll")->click();
        QApplication::processEvents();
    });
}

void searchTexts(const char* words) {
    // The search has to be stored and carried out before ZS02 can show it by its key. It is
    // deleted at the end, because best() repeats the work and each run stores a search.
    const QString key = AddUpdateRecentSearch({.words = words, .places = "/ACTRES/"});
    if (!ExecuteSearch(key)) throw std::runtime_error("The search has failed.");
    open({.screen = "ZS02", .record = key});
    DeleteSearchCriteria(key);
}

// Ten criteria: who can operate machines, lives on a fair wage and has driven a forklift.
void buildMatch() {
    // Deletes the old criteria in the same statement that writes the new ones. So the work can be
    // repeated, and measure() can send the logged text again, without the rows adding up. Eight
    // criteria are in group 0; the last two are in group 1 and ask the same column for CHI and for
    // JOL.
    db1.Execute("DELETE FROM ZMCriteriaQuick WHERE ZentraMATCHKey = '00000005' INSERT INTO ZMCriteriaQuick "
                "(ZentraMATCHKey, Sequence, Column_ID, Group_Number, Condition, DataValue) VALUES "
                "('00000005', 1, 87, 0, 'LIKE', 'E0'), ('00000005', 2, 129, 0, '=', '1'), "
                "('00000005', 3, 170, 0, 'CONTAINS', 'forklift'), ('00000005', 4, 59, 0, '=', '0'), "
                "('00000005', 5, 141, 0, '=', '1'), ('00000005', 6, 22, 0, '<', '25'), "
                "('00000005', 7, 24, 0, '>=', '10'), ('00000005', 8, 118, 0, '>=', 'HS'), "
                "('00000005', 9, 62, 1, '=', 'CHI'), ('00000005', 10, 62, 1, '=', 'JOL')");
    if (!FillMatch({.match = "00000005"})) throw std::runtime_error("The match has failed.");
}

// Everybody who is active, and how his time suits the days of an order.
void buildByDays() {
    // Takes the order off whatever search has it and gives it to match 00000005, so that one
    // search alone has this order. buildMatch() does not clear ZMCriteriaAdvance: if it ran after
    // this, the special criterion written here would still be in the match.
    db1.Execute(
        "DELETE FROM ZMCriteriaQuick WHERE ZentraMATCHKey = '00000005' DELETE FROM ZMCriteriaAdvance WHERE ZentraMATCHKey = '00000005' "
        "INSERT INTO ZMCriteriaQuick (ZentraMATCHKey, Sequence, Column_ID, Group_Number, Condition, DataValue) VALUES "
        "('00000005', 1, 129, 0, '=', '1') "
        "INSERT INTO ZMCriteriaAdvance (ZentraMATCHKey, Sequence, Column_ID, Group_Number, Condition, DataValue, IsSpecialCriteria) "
        "VALUES ('00000005', 1, 266, 0, '>=', '50', 1) "
        "UPDATE ZentraMATCHSearches SET OrderKey = NULL WHERE OrderKey = '" +
        QString(cast::dayOrder) + "' UPDATE ZentraMATCHSearches SET OrderKey = '" + cast::dayOrder + "' WHERE ZentraMATCHKey = '00000005'");
    if (!FillMatch({.match = "00000005", .order = cast::dayOrder})) throw std::runtime_error("The match has failed.");
}

// A match of nine in ten people, and all of them are taken off it.
void emptyMatch() {
    // Fills the match again in each run, since the run before has emptied it. Everybody whose
    // number does not end in 0 is put in, unless he is there already. This insert is part of the
    // time.
    db1.Execute(
        "INSERT INTO ZMDetail (ZentraMATCHKey, Employee_ID) SELECT '00000005', Employee_ID FROM EmployeeMaster "
        "WHERE Employee_ID NOT LIKE '%0' AND Employee_ID NOT IN (SELECT Employee_ID FROM ZMDetail WHERE ZentraMATCHKey = '00000005')");
    open({.screen = "ZM01", .record = "00000005"}, [](TBForm& match) {
        // The command takes off the candidates from the current row to the end, so from row 1 it
        // takes them all.
        match.findChild<TQORGridSQL*>("viewGridSQL")->SetRow(1);
        match.findChild<TQORSmoothMenu*>()->MenuItemByCaption("Remove Candidates to End of List")->trigger();
    });
}

// Asked within the work, so this query is in its time and among its questions.
int lastBatch() { return db1.ExecuteCommand("SELECT MAX(BatchKey) FROM AIM_Batch WHERE BatchType = 'T'").toInt(); }

// The number has to be in the catalogue, as the result of Find() is used unchecked. The catalogue
// is loaded anew each time and counts, and it has to outlive the report, which refers to it.
void runReport(int number) {
    ReportCatalogue catalogue;
    catalogue.Load();
    const TReportData& report = *catalogue.Find(number);
    show([&] { RunReport(report, {.values = ReportParameters(report, catalogue).values()}); });
}

struct Work {
    const char* name;
    std::function<void()> run;
};
// The works run in this order on one database, and some change it for those after them: match
// 00000005 is built, built by days and then emptied. Each has to stand being repeated, as best()
// runs it many times. "assignment, ended" therefore sets the date to the value it has: the server
// does the work of an update, but the data stay as they are.
const Work works[] = {
    {"employee search, surname", [] { search("EM02", "smi"); }},
    {"employee search, telephone", [] { search("EM02", "312555"); }},
    {"employee search, both names", [] { search("EM02", "anna smi"); }},
    {"employee search, nobody", [] { search("EM02", "qqq"); }},
    {"quick lookup, surname", [] { db1.Execute("EXECUTE GRID_LOOKUP_ALL '1', 'smi'"); }},
    {"quick lookup, nobody", [] { db1.Execute("EXECUTE GRID_LOOKUP_ALL '1', 'qqq'"); }},
    {"employee search, everybody", [] { search("EM02", ""); }},
    {"employee", [] { open({.screen = "EM01", .record = cast::fullRecord}); }},
    {"employee, known already?", [] { show([] { CheckForDuplicates(EmployeeRef::Read(cast::knownApplicant)); }); }},
    {"customer list", [] { search("CM01", ""); }},
    {"division list", [] { search("DV01", ""); }},
    {"contact list", [] { search("CT02", ""); }},
    {"customer", [] { open({.screen = "CM02", .record = cast::largeCustomer}); }},
    {"division", [] { open({.screen = "DV02", .record = cast::largeCustomer}); }},
    {"contact", [] { open({.screen = "CT03", .record = "00000001"}); }},
    {"customer's assignments", [] { open({.screen = "VW22", .owner = cast::largeCustomer}); }},
    {"customer's billing summary", [] { open({.screen = "CM08", .owner = cast::largeCustomer}); }},
    {"orders, my own", [] { open({.screen = "OM02"}); }},
    {"orders, all", [] { listEverybodys(""); }},
    {"assignments, all", [] { listEverybodys("ASSIGNMENT"); }},
    {"order", [] { open({.screen = "OM01", .record = cast::yearOrder}); }},
    {"order search", [] { open({.screen = "OS02", .record = "00000001"}); }},
    {"assignment", [] { open({.screen = "OA02", .record = "00000001"}); }},
    {"assignment, ended",
     [] { db1.Execute("UPDATE OrderAssignment SET End_Actual_Date = End_Actual_Date WHERE Assignment_ID = '00000001'"); }},
    {"career orders", [] { open({.screen = "OC01"}); }},
    {"career order", [] { open({.screen = "OM08", .record = cast::careerOpen}); }},
    {"match library", [] { search("ZM09", ""); }},
    {"match for an order", [] { open({.screen = "ZM01", .record = "00000001"}); }},
    {"match of thousands", [] { open({.screen = "ZM01", .record = "00000006"}); }},
    {"match, built", buildMatch},
    {"match, built by an order's days", buildByDays},
    {"match, emptied", emptyMatch},
    {"quick view", [] { open({.screen = "ZM05", .record = cast::fullRecord, .owner = cast::dayOrder}); }},
    {"text search, three words", [] { searchTexts("warehouse scanner pallet"); }},
    {"schedule of all orders", [] { open({.screen = "AS01"}); }},
    {"schedule of an order", [] { show([] { Request(ScheduleDays{.order = cast::dayOrder}); }); }},
    {"schedule of a match", [] { show([] { Request(ScheduleMatch{.order = cast::openOrder}); }); }},
    {"time slips, batches", [] { open({.screen = "TC02"}); }},
    {"time slips, a batch", [] { show([] { ShowBatch(lastBatch(), QDate::currentDate()); }); }},
    {"time slips, proofed", [] { ProcessBatch(lastBatch()); }},
    {"payroll inquiry", [] { open({.screen = "EM18", .owner = cast::overtime}); }},
    {"payroll set-up", [] { open({.screen = "EM03", .owner = cast::overtime}); }},
    {"invoicing", [] { open({.screen = "BO01"}); }},
    {"receivables of a customer", [] { open({.screen = "AR01", .owner = cast::overdue}); }},
    {"history of an employee", [] { open({.screen = "HT03", .owner = cast::fullRecord, .context = "EM"}); }},
    {"history of a customer", [] { open({.screen = "HT03", .owner = cast::largeCustomer, .context = "CM"}); }},
    {"calendar", [] { open({.screen = "AA01"}); }},
    {"task list", [] { open({.screen = "TASKLIST"}); }},
    {"report, people at work", [] { runReport(1); }},
    {"report, open places", [] { runReport(2); }},
};

double milliseconds(const std::function<void()>& run) {
    // clock() adds up the processor time of this process over all its threads; time spent waiting
    // is not in it.
    const std::clock_t start = std::clock(); // others use this machine, too: only the own time counts
    run();
    return double(std::clock() - start) * 1000 / CLOCKS_PER_SEC;
}
double best(const std::function<void()>& run) {
    double least = milliseconds(run);
    // Repeats until about 400 ms are used up and keeps the shortest time. exchange() returns the
    // least so far, and that is what each round adds, plus 1. With a steady 150 ms the sum goes
    // 150, 301, 452: three runs. A work of 500 ms runs once. The added 1 ends the loop even if the
    // clock shows 0, after 400 more rounds.
    for (double all = least; all < 400; all += 1) all += std::exchange(least, std::min(least, milliseconds(run)));
    return least;
}

// What it tells the server, but for statements with parameters, which are quick.
QStringList questionsOf(const Work& work) {
    static const QString begins = "The work begins";
    // Takes commands that begin with two capital letters and hold no question mark, the place of a
    // parameter, up to the bracket that ends the line.
    static const QRegularExpression question(">  command \\[( *[A-Z]{2}[^?]*)\\]$");
    LogCmd(begins);
    work.run();
    QStringList questions;
    for (const QString& line : InternalLog()) {
        // The log still holds earlier works. Each mark clears what was collected, so only the
        // commands after the last mark remain.
        if (line.endsWith(begins)) questions.clear();
        if (const auto match = question.match(line); match.hasMatch()) questions += match.captured(1);
    }
    return questions;
}

// Both times are the shortest ones, in milliseconds.
struct Measured {
    double shown = 0, asked = 0;
    qsizetype questions = 0;
};
Measured measure(const Work& work) {
    const QStringList questions = questionsOf(work); // the first time reads code tables and pictures, too
    // Sends the same texts again in their old order, without any screen. They do change data
    // again, so the works have to allow for that as well.
    const double asked = best([&] {
        const QuietErrors quiet;
        // The try is inside the loop, so one question that fails does not keep the others from
        // being asked.
        for (const QString& question : questions) try {
                db1.Execute(question);
            } catch (const EAbort&) { // it makes no sense without the one before
            }
    });
    return {best(work.run), asked, questions.size()};
}

} // namespace

int main(int argc, char** argv) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    qInstallMessageHandler([](QtMsgType, const QMessageLogContext&, const QString&) {}); // what that can't do
    QApplication application(argc, argv);
    applyHouseStyle(application);
    RegisterAllScreens();
    // Matches anywhere in the name, so "order" also picks "career orders" and "schedule of an
    // order". Without an argument everything is wanted.
    const QRegularExpression wanted(argc > 1 ? argv[1] : "");
    // The address of an entry is its key; works stays in place, so both rounds find the same one.
    std::map<const Work*, Measured> demo;
    std::printf("%-32s%10s%10s%10s%10s%10s%10s\n", "milliseconds", "demo", "asked", "100,000", "asked", "questions", "times");
    // The demo agency has to come first: its round only stores the numbers, and the large one
    // prints them beside its own.
    for (const auto size : {TestDatabase::Content::Demo, TestDatabase::Content::Large}) {
        // Made anew for each size and gone at the end of the round, which is why the setting below
        // is made twice.
        DemoSession session(size);
        Configure(Key::LookUpsDisplayAllWarning, "No");
        for (const Work& work : works) {
            if (!wanted.match(work.name).hasMatch()) continue;
            const Measured now = measure(work);
            if (size == TestDatabase::Content::Demo) {
                demo[&work] = now;
                continue;
            }
            const Measured& before = demo[&work];
            // The number of questions is that of the large agency. The last column is the growth:
            // 20 ms in the demo and 50 ms here give 2.5.
            std::printf("%-32s%10.1f%10.1f%10.1f%10.1f%10d%10.1f\n", work.name, before.shown, before.asked, now.shown, now.asked,
                        int(now.questions), now.shown / before.shown);
            // Shows each line as soon as it is measured, even if the output goes to a file.
            std::fflush(stdout);
        }
    }
}

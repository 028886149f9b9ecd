// A branch with 100,000 employees: from the last key of a search to its rows on the screen, and from the double click
// to the whole record.
#include "controls/house_style.h"
#include "core/sql.h"
#include "employees/intake/duplicates.h"
#include "employees/lookup.h"
#include "employees/master.h"
#include "employees/screens.h"
#include "screens/list_form.h"
#include "support/session.h"
#include "terms/employee/employee_form.h"

#include <QApplication>
#include <QLineEdit>
#include <QTest>
#include <benchmark/benchmark.h>

// The form is opened and the text set before the clock starts; each iteration only presses Return
// in the search box and lets the pending events, painting among them, run to the end.
static void Searched(benchmark::State& state, const char* text) {
    LoadEmployeeLookup();
    // Takes the first of the open forms, so the lookup has to stand there; the cast is not tested,
    // and another kind of form would crash.
    auto& lookup = *dynamic_cast<TBaseViewGridForm*>(g_wq.forms().first());
    auto& box = *lookup.findChild<QLineEdit*>(QStringLiteral("pdeCriteria"));
    box.setText(QLatin1String(text));
    for (auto _ : state) {
        QTest::keyClick(&box, Qt::Key_Return);
        QApplication::processEvents();
    }
    state.counters["rows"] = lookup.viewGridSQL().GetRowCount();
}
BENCHMARK_CAPTURE(Searched, surname, "smi")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Searched, both_names, "sm an")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Searched, one_letter, "s")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Searched, telephone, "312555")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Searched, nobody, "xyzzy")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Searched, everybody, "")->Unit(benchmark::kMillisecond);

// Opens the employee with the highest ID that has no alert, since nobody is there to close one.
// The ID is found before the loop, and closing is not timed.
static void MasterOpened(benchmark::State& state) {
    const QString id =
        db1.ExecuteCommand(QStringLiteral("SELECT MAX(Employee_ID) FROM EmployeeMaster WHERE Alert_Message IS NULL"));
    for (auto _ : state) {
        LoadEmployeeMasterForm(id);
        QApplication::processEvents();
        state.PauseTiming();
        g_wq.CurrentForm()->close();
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        state.ResumeTiming();
    }
}
BENCHMARK(MasterOpened)->Unit(benchmark::kMillisecond);

// Who else bears a name: the list, beside the question that fills it.
static EmployeeRef someSmith() {
    // Both benchmarks below ask for the same person, the Smith with the highest ID, so their times
    // can be compared.
    return EmployeeRef::Read(
        db1.ExecuteCommand(QStringLiteral("SELECT MAX(Employee_ID) FROM EmployeeMaster WHERE Last_Name = 'Smith'")));
}

static void DuplicatesListed(benchmark::State& state) {
    CheckForDuplicates(someSmith());
    auto& list = *dynamic_cast<TBaseViewGridForm*>(g_wq.CurrentForm());
    for (auto _ : state) {
        // The list stays open, and F5 fetches it again, so making the form is not part of the
        // time.
        QTest::keyClick(&list, Qt::Key_F5);
        QApplication::processEvents();
    }
    state.counters["rows"] = list.viewGridSQL().GetRowCount();
    list.close();
}
BENCHMARK(DuplicatesListed)->Unit(benchmark::kMillisecond);

static void DuplicatesQueried(benchmark::State& state) {
    const EmployeeRef who = someSmith();
    // The names go into the text of the statement, so they are quoted first: the apostrophe in
    // O'Brien would otherwise end the literal.
    const QString query = QStringLiteral("GRID_vwEmpDuplicates '1', %1, %2, %3, 0")
                              .arg(QuotedStr(who.lastName), QuotedStr(who.firstName), QuotedStr(who.id));
    for (auto _ : state) state.counters["rows"] = db1.Query(query).rowCount();
}
BENCHMARK(DuplicatesQueried)->Unit(benchmark::kMillisecond);

int main(int argc, char** argv) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QApplication application(argc, argv);
    applyHouseStyle(application);
    Session session;
    // A program of its own fills the session's database file, so the session must exist first to
    // give the file's name. If the program fails, nothing is measured.
    const std::string fill = (TestDatabase::build() / "server/schema/make_demo").string() + " '" +
                             session.database.file() + "' --employees 100000";
    if (std::system(fill.c_str()) != 0) return 1;
    Configure(Key::LookUpsDisplayAllWarning, "No");
    RegisterEmployeeScreens();
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}

// An agency with 100,000 employees: the lists of its orders and assignments, and one of each opened.
#include "controls/house_style.h"
#include "orders/lookup.h"
#include "orders/screens.h"
#include "screens/list_form.h"
#include "screens/openers.h"
#include "support/session.h"

#include <QAbstractButton>
#include <QApplication>
#include <benchmark/benchmark.h>

// Times two things in a database filled with 100,000 employees: filling the lookup of orders or
// assignments after a click on a radio button, and opening one order or assignment by its key. The
// lookup is loaded once, ahead of the timed loop, so only the click and the repaint count; the
// number of rows goes out as a counter beside the time. main fills the database and registers the
// screens before the benchmarks run.
static void Listed(benchmark::State& state, bool assignments, const char* whose) {
    LoadOrderAssignmentLookup(assignments);
    auto& lookup = *dynamic_cast<TBaseViewGridForm*>(g_wq.forms().first());
    for (auto _ : state) {
        lookup.findChild<QAbstractButton*>(QLatin1String(whose))->click();
        QApplication::processEvents();
    }
    state.counters["rows"] = lookup.viewGridSQL().GetRowCount();
}
BENCHMARK_CAPTURE(Listed, my_orders, false, "rbUser")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Listed, my_assignments, true, "rbUser")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Listed, all_orders, false, "rbAll")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Listed, all_assignments, true, "rbAll")->Unit(benchmark::kMillisecond);

static void Opened(benchmark::State& state, const char* screen, const char* last) {
    // Looked up once ahead of the loop, so the search for the highest key is not timed.
    const QString key = db1.ExecuteCommand(QLatin1String(last));
    for (auto _ : state) {
        OpenScreen({.screen = QLatin1String(screen), .record = key});
        QApplication::processEvents();
        // Closing is not timed. processEvents() leaves deferred deletions alone, so they are asked
        // for by their type; otherwise closed forms could pile up from round to round.
        state.PauseTiming();
        g_wq.CurrentForm()->close();
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        state.ResumeTiming();
    }
}
BENCHMARK_CAPTURE(Opened, order, "OM01", "SELECT MAX(Order_ID) FROM OrderMaster WHERE OrderType = 'T'")
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Opened, assignment, "OA02", "SELECT MAX(Assignment_ID) FROM OrderAssignment")
    ->Unit(benchmark::kMillisecond);

int main(int argc, char** argv) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QApplication application(argc, argv);
    applyHouseStyle(application);
    Session session;
    const std::string fill = (TestDatabase::build() / "server/schema/make_demo").string() + " '" +
                             session.database.file() + "' --employees 100000";
    // If the generator ends with an error, nothing is measured.
    if (std::system(fill.c_str()) != 0) return 1;
    db1.Execute(QStringLiteral("UPDATE DivisionMaster SET Alert_Message = NULL"));
    RegisterOrderScreens();
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}

// A batch of 5,000 slips: opened, proofed and approved, each beside its bare statements.
#include "controls/house_style.h"
#include "controls/side_menu.h"
#include "database/stored_procedure.h"
#include "support/demo.h"
#include "timeslips/batches/batch.h"
#include "timeslips/batches/batch_window.h"
#include "timeslips/screens.h"

#include <QAction>
#include <QApplication>
#include <QElapsedTimer>
#include <QTimer>
#include <benchmark/benchmark.h>

namespace {

// The statements below spell this key out, so they have to change with it. The 5000 after TOP is
// the number of slips, not the key.
constexpr int large = 5000; // the key of the batch

void makeBatch() {
    db1.Execute("INSERT INTO AIM_Batch (BatchKey, BatchType, PayrollStatus, BillingStatus, InvoiceDate, Comment, "
                "LastWeekEnding) VALUES (5000, 'T', '0', '0', '12/28/2026', 'Large', '12/27/2026')");
    // Pairs the existing slips with 50 others to get enough rows, so 100 slips with an assignment
    // suffice for 5,000. The keys run from 1000001 to 1005000, and each slip gets a day of its
    // own: 1000001 is 01/02/1990. #Slips keeps the keys, so that slips and lines agree.
    db1.Execute("SELECT TOP 5000 1000000 + ROW_NUMBER() OVER (ORDER BY SLIP.TimecardKey) AS TimecardKey, "
                "SLIP.AssignmentKey, SLIP.EmployeeKey INTO "
                "#Slips FROM AIM_Timecard SLIP, (SELECT TOP 50 TimecardKey FROM AIM_Timecard) TIMES WHERE "
                "SLIP.AssignmentKey IS NOT NULL "
                "INSERT INTO AIM_Timecard (TimecardKey, BatchKey, WeekEnding, AssignmentKey, EmployeeKey) SELECT "
                "TimecardKey, 5000, DATEADD(day, TimecardKey - 1000000, '01/01/1990'), AssignmentKey, EmployeeKey "
                "FROM #Slips "
                "INSERT INTO AIM_TimecardLine (TimecardKey, PayBillCode, PayUnits, PayRate, PayAmount, BillUnits, "
                "BillRate, BillAmount) SELECT TimecardKey, 'REG', 40, 10, 400, 40, 15, 600 FROM #Slips");
}

double secondsOf(const std::function<void()>& work) {
    QElapsedTimer timer;
    timer.start();
    work();
    return double(timer.nsecsElapsed()) / 1e9;
}

// Approving leaves another status behind, so without this a second round would not start from the
// same state.
void proofAgain() {
    db1.Execute("UPDATE AIM_Batch SET PayrollStatus = '7', BillingStatus = '7' WHERE BatchKey = 5000");
}

// From the double click until the window is painted.
double open() {
    double seconds = 0;
    QElapsedTimer timer;
    timer.start();
    // ShowBatch() returns only when its window is closed, so this is queued beforehand and runs in
    // the window's own event loop. Closing the window there lets ShowBatch() return.
    QTimer::singleShot(0, [&] {
        QApplication::processEvents();
        seconds = double(timer.nsecsElapsed()) / 1e9;
        QApplication::activeModalWidget()->close();
    });
    ShowBatch(large, QDate(2026, 12, 27));
    return seconds;
}

double proof() {
    return secondsOf([] { ProcessBatch(large); });
}

double approve() {
    double seconds = 0;
    proofAgain();
    QTimer::singleShot(0, [&] {
        QWidget& window = *QApplication::activeModalWidget();
        QAction* item =
            window.findChild<TQORSmoothMenu*>()->SubItemByCaption("Approve Batch", "Approve for Payroll and Billing");
        // Only the menu command is timed, not the opening of the window around it.
        seconds = secondsOf([&] { item->trigger(); });
        window.close();
    });
    ShowBatch(large, QDate(2026, 12, 27));
    // Read back from the database, so that a command that did nothing does not pass for a fast
    // one.
    if (BatchStatus::Read(large).payroll != "1") throw std::runtime_error("The batch was not approved.");
    return seconds;
}

void Batch(benchmark::State& state, double (*work)()) {
    // Each work returns seconds, as SetIterationTime() expects. With UseManualTime() these alone
    // count, so preparing and closing stay out.
    for (auto _ : state) state.SetIterationTime(work());
}
BENCHMARK_CAPTURE(Batch, opened, open)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Batch, proofed, proof)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Batch, approved, approve)->UseManualTime()->Unit(benchmark::kMillisecond);

// What the program asks and tells the server for it.
void showing() {
    TStoredProcedure batch("QORAIM_BatchGet");
    batch["BatchKey"].SetAsInteger(large);
    batch.Execute();
    for (const BatchSide side : {BatchSide::Payroll, BatchSide::Billing}) GetBatchStatus(large, side);
}

void opening() {
    showing();
    db1.Query("EXECUTE QORAIM_TimeCardList 5000");
}

void proofing() {
    db1.Execute("EXECUTE QORAIM_BatchProof 5000");
    BatchStatus::Read(large);
}

// Reads the status, changes it, and then reads the batch again, as a window has to after the
// change.
void approving() {
    BatchStatus::Read(large);
    TStoredProcedure change("QORAIM_BatchChangeStatus");
    change["BatchKey"].SetAsInteger(large);
    change["NewStatus"].SetAsString("1");
    change.Execute();
    showing();
}

void Statements(benchmark::State& state, void (*work)()) {
    for (auto _ : state) {
        // Outside the measured part, so that every round finds the batch in the same state.
        proofAgain();
        state.SetIterationTime(secondsOf(work));
    }
}
BENCHMARK_CAPTURE(Statements, opened, opening)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Statements, proofed, proofing)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Statements, approved, approving)->UseManualTime()->Unit(benchmark::kMillisecond);

} // namespace

int main(int argc, char** argv) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QApplication application(argc, argv);
    applyHouseStyle(application);
    DemoSession session;
    RegisterTimeslipScreens();
    // Needs the session's database, and has to come before the benchmarks, which all work on this
    // one batch.
    makeBatch();
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}

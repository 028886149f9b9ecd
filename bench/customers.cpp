// The masters of customers, divisions and contacts: in the demo agency, and with 30,000 customers, 100,000 contacts
// and their invoices. The second must not take twice as long.
#include "controls/house_style.h"
#include "customers/screens.h"
#include "screens/form.h"
#include "screens/openers.h"
#include "support/demo.h"

#include <QApplication>
#include <benchmark/benchmark.h>

// Enlarges the agency once per process; later calls return at once. The rows stay, so a benchmark
// that wants the small agency has to run before the first call.
static void grow() {
    static bool grown = false;
    if (std::exchange(grown, true)) return;
    // The temporary tables keep the original rows, so each round copies those and not earlier
    // copies. @N is raised before it is used and runs from 1001 to 1780, which makes 780 copies.
    // It replaces the front of a key: 00000001 becomes 10010001 in the first round. Keys and the
    // references to them change alike, so each copied contact still finds its copied division and
    // customer.
    db1.Execute(R"(
SELECT * INTO #Customers FROM CustomerMaster
SELECT * INTO #Profiles FROM CustomerBillingProfile
SELECT * INTO #Divisions FROM DivisionMaster
SELECT * INTO #Contacts FROM ContactMaster
SELECT * INTO #Documents FROM AR_DOCUMENT
DECLARE @N varchar(4) = '1000'
BEGIN TRANSACTION
WHILE @N < '1780'
BEGIN
    SET @N = CONVERT(varchar(4), CONVERT(int, @N) + 1)
    INSERT INTO CustomerMaster (Customer_ID, Customer_Name, Industry_Code)
    SELECT @N + RIGHT(Customer_ID, 4), Customer_Name, Industry_Code FROM #Customers
    INSERT INTO CustomerBillingProfile (BillingProfileKey, CustomerKey, ProfileDescription)
    SELECT @N + RIGHT(BillingProfileKey, 4), @N + RIGHT(CustomerKey, 4), ProfileDescription FROM #Profiles
    INSERT INTO DivisionMaster (Division_ID, Customer_ID, Division_Name, BillingProfileKey)
    SELECT @N + RIGHT(Division_ID, 4), @N + RIGHT(Customer_ID, 4), Division_Name, @N + RIGHT(BillingProfileKey, 4) FROM #Divisions
    INSERT INTO ContactMaster (Contact_ID, Division_ID, First_Name, Last_Name)
    SELECT @N + RIGHT(Contact_ID, 4), @N + RIGHT(Division_ID, 4), First_Name, Last_Name FROM #Contacts
    INSERT INTO AR_DOCUMENT (DocumentKey, BillingProfileKey, DocumentDate, DueDate, Amount)
    SELECT @N + DocumentKey, @N + RIGHT(BillingProfileKey, 4), DocumentDate, DueDate, Amount FROM #Documents
END
COMMIT TRANSACTION
)");
}

static void Opened(benchmark::State& state, const char* screen, bool large) {
    if (large) grow();
    for (auto _ : state) {
        OpenScreen({.screen = screen, .record = "00000001"});
        QApplication::processEvents();
        state.PauseTiming();
        g_wq.CurrentForm()->close();
        // processEvents() does not carry out deletions posted with deleteLater(), so they are
        // forced here. Otherwise closed forms could pile up from one iteration to the next, and
        // the clock stands still meanwhile.
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        state.ResumeTiming();
    }
    state.counters["contacts"] = db1.ExecuteCommand("SELECT COUNT(*) FROM ContactMaster").toDouble();
}
BENCHMARK_CAPTURE(Opened, customer, "CM02", false)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Opened, division, "DV02", false)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Opened, contact, "CT03", false)->Unit(benchmark::kMillisecond);
// The large cases are registered after the small ones and run in that order, because grow() cannot
// be undone.
BENCHMARK_CAPTURE(Opened, customer_of_many, "CM02", true)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Opened, division_of_many, "DV02", true)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Opened, contact_of_many, "CT03", true)->Unit(benchmark::kMillisecond);

static void Listed(benchmark::State& state, const char* lookup) {
    grow();
    int rows = 0;
    for (auto _ : state) rows = db1.Query(QString("EXECUTE %1 '1'").arg(lookup)).rowCount();
    state.counters["rows"] = rows;
}
BENCHMARK_CAPTURE(Listed, customers, "GRID_LOOKUP_CUSTOMER")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Listed, divisions, "GRID_LOOKUP_DIVISION")->Unit(benchmark::kMillisecond);

int main(int argc, char** argv) {
    // Qt reads the platform when QApplication is constructed, so this must come first; no display
    // is needed then.
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QApplication application(argc, argv);
    applyHouseStyle(application);
    DemoSession session;
    db1.Execute("UPDATE DivisionMaster SET Alert_Message = NULL"); // nobody is there to close it
    RegisterCustomerScreens();
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}

// A list of 100,000 rows and 12 columns: shown by the grid, and only fetched.
#include "controls/grid/grid.h"
#include "controls/grid/grid_model.h"
#include "controls/house_style.h"
#include "database/database.h"
#include "tests/support/test_database.h"

#include <QApplication>
#include <QScrollBar>
#include <QTableView>
#include <benchmark/benchmark.h>

static const char* const makeRows = R"(
CREATE TABLE Many (ID int, Name varchar(40), City varchar(40), State varchar(2), Phone varchar(10), Mail varchar(60),
                   Status varchar(20), Branch varchar(20), Rate money, Started datetime, Skill varchar(40), Note varchar(60))
INSERT INTO Many VALUES (1, 'Smithson, Jordan', 'Springfield', 'IL', '5550142000', 'jordan@example.com', 'On Assignment',
                         'SPR', 12.5, '12/31/2026', 'Assembly', 'Prefers mornings and short ways')
)";

// The database is static because db1 stays connected to it after this function has returned.
static void connect() {
    static TestDatabase database;
    db1.DSNConnect(QString::fromStdString(database.source()), "demo", "demo");
    db1.Execute(makeRows);
    // Sixteen passes double the one row to 65,536; the seventeenth is held to 50,000 by TOP and
    // brings the table to 115,536, enough for the 100,000 the procedure returns. ID + 1 does not
    // keep the numbers distinct.
    for (int i = 0; i < 17; ++i)
        db1.Execute("INSERT INTO Many SELECT TOP 50000 ID + 1, Name, City, State, Phone, Mail, Status, Branch, Rate, "
                    "Started, "
                    "Skill, Note FROM Many");
    db1.Execute("CREATE PROCEDURE GRID_MANY @SortOrder varchar(100) AS SELECT TOP 100000 * FROM Many");
}

static void Fetched(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(db1.Query("GRID_MANY '1'").rowCount());
    // A further query outside the loop supplies the counter, so it adds nothing to the time.
    state.counters["rows"] = db1.Query("GRID_MANY '1'").rowCount();
}
BENCHMARK(Fetched)->Unit(benchmark::kMillisecond);

// Each iteration makes a new grid, so its construction and destruction are timed along with
// fetching and painting.
static void Shown(benchmark::State& state) {
    for (auto _ : state) {
        TQORGridSQL grid("GRID_MANY");
        grid.resize(1300, 700);
        grid.show();
        grid.RefreshSQL();
        QApplication::processEvents();
    }
}
BENCHMARK(Shown)->Unit(benchmark::kMillisecond);

static void RefreshedAndSameRowFound(benchmark::State& state) {
    TQORGridSQL grid("GRID_MANY");
    grid.resize(1300, 700);
    grid.show();
    grid.RefreshSQL();
    // Row 90000 is chosen before the clock starts, so each refresh begins with a current row far
    // down the list.
    grid.SetRow(90000);
    for (auto _ : state) {
        grid.RefreshSQL();
        QApplication::processEvents();
    }
}
BENCHMARK(RefreshedAndSameRowFound)->Unit(benchmark::kMillisecond);

static void OnePageScrolled(benchmark::State& state) {
    TQORGridSQL grid("GRID_MANY");
    grid.resize(1300, 700);
    grid.show();
    grid.RefreshSQL();
    int row = 0;
    for (auto _ : state) {
        // Moves on by 27 and starts over before 99,000, short of the end of the list: after 98,982
        // comes 9.
        grid.view().verticalScrollBar()->setValue(row = (row + 27) % 99000);
        QApplication::processEvents();
    }
    // Estimates the characters in the whole list from every hundredth row, counting each text a
    // hundred times: 1000 rows of 12 columns are read instead of 100,000. The counter then gives
    // the model's memory for each character shown.
    qsizetype texts = 0;
    for (int r = 0; r < grid.GetRowCount(); r += 100)
        for (int c = 0; c < 12; ++c) texts += 100 * grid.model().text(r, c).size();
    state.counters["memory/texts"] = double(grid.model().memory()) / double(texts);
}
BENCHMARK(OnePageScrolled)->Unit(benchmark::kMillisecond);

int main(int argc, char** argv) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QApplication application(argc, argv);
    applyHouseStyle(application);
    connect();
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}

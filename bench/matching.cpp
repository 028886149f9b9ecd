// An agency with 100,000 employees: a match of ten criteria, beside the best single statement for the same people.
#include "controls/house_style.h"
#include "core/sql.h"
#include "matching/build.h"
#include "matching/screens.h"
#include "matching/text_search/search.h"
#include "screens/openers.h"
#include "support/session.h"

#include <QApplication>
#include <benchmark/benchmark.h>

namespace {

// One question in two forms. criteria holds the rows for ZMCriteriaQuick: sequence, column, group,
// condition and value. As the statements show, rows of group 0 must all be met, while those of
// group 1 are alternatives: CHI or JOL becomes Branch_ID IN ('CHI', 'JOL'). byHand is a SELECT of
// Employee_ID alone, because MatchByHand sets it in brackets as a derived table.
struct Search {
    const char *criteria, *byHand;
};

// Who can operate machines, lives on a fair wage and has driven a forklift.
const Search skillFirst{
    "(1, 87, 0, 'LIKE', 'E0'), (2, 129, 0, '=', '1'), (3, 170, 0, 'CONTAINS', 'forklift'), (4, 59, 0, '=', '0'), "
    "(5, 141, 0, '=', '1'), (6, 22, 0, '<', '25'), (7, 24, 0, '>=', '10'), (8, 118, 0, '>=', 'HS'), "
    "(9, 62, 1, '=', 'CHI'), (10, 62, 1, '=', 'JOL')",
    "SELECT Employee_ID FROM EmployeeMaster EM WHERE Status = '1' AND Assignment_Active_Count = 0 "
    "AND PlacementTemporary = 1 AND Branch_ID IN ('CHI', 'JOL') "
    "AND Employee_ID IN (SELECT Employee_ID FROM Resume WHERE CONTAINS(Resume_Text, 'forklift')) "
    "AND EXISTS (SELECT * FROM EmployeeSkill S WHERE S.Employee_ID = EM.Employee_ID AND Skill_ID LIKE 'E0%') "
    "AND EXISTS (SELECT * FROM EmployeeAvailability A WHERE A.Employee_ID = EM.Employee_ID AND Wage_Required < 25 "
    "            AND Maximum_Travel_Mileage >= 10) "
    "AND EXISTS (SELECT * FROM EmployeeEducation E, IO_EducationDegree D WHERE E.Employee_ID = EM.Employee_ID "
    "            AND D.Code = E.Degree AND Degree_Weight >= 1)"};

// Nearly everybody meets the first ones.
const Search statusFirst{
    "(1, 129, 0, '=', '1'), (2, 59, 0, '=', '0'), (3, 24, 0, '>=', '5'), (4, 22, 0, '<', '60'), (5, 118, 0, '>=', "
    "'HS'), "
    "(6, 21, 0, '>=', '20'), (7, 77, 0, '>=', '01/01/2000'), (8, 66, 0, 'LIKE', 'o'), (9, 87, 1, 'LIKE', 'E03'), "
    "(10, 87, 1, 'LIKE', 'A07')",
    "SELECT Employee_ID FROM EmployeeMaster EM WHERE Status = '1' AND Assignment_Active_Count = 0 "
    "AND CreateDatetime >= '01/01/2000' AND City LIKE '%o%' "
    "AND EXISTS (SELECT * FROM EmployeeAvailability A WHERE A.Employee_ID = EM.Employee_ID AND Wage_Required < 60 "
    "            AND Maximum_Travel_Mileage >= 5 AND Weekly_Hour_Preference >= 20) "
    "AND EXISTS (SELECT * FROM EmployeeEducation E, IO_EducationDegree D WHERE E.Employee_ID = EM.Employee_ID "
    "            AND D.Code = E.Degree AND Degree_Weight >= 1) "
    "AND EXISTS (SELECT * FROM EmployeeSkill S WHERE S.Employee_ID = EM.Employee_ID "
    "            AND (Skill_ID LIKE 'E03%' OR Skill_ID LIKE 'A07%'))"};

// The criteria are written before the clock starts; only the build is timed, and it is repeated
// for the same match.
void MatchBuilt(benchmark::State& state, const Search& search) {
    // Both searches use the key BENCH, so what the one before left must go, or its criteria would
    // be mixed with these.
    db1.Execute("DELETE FROM ZMCriteriaQuick WHERE ZentraMATCHKey = 'BENCH'");
    // The split takes the closing bracket from every row but the last, and the removals below take
    // what is left. "(1, 87, 0, 'LIKE', 'E0'" becomes "1, 87, 0, 'LIKE', 'E0'" and follows 'BENCH'
    // in the VALUES. A value must therefore contain no brackets.
    for (const QString& row : QString(search.criteria).split("), "))
        db1.Execute("INSERT INTO ZMCriteriaQuick (ZentraMATCHKey, Sequence, Column_ID, Group_Number, Condition, "
                    "DataValue) VALUES ('BENCH', " +
                    QString(row).remove('(').remove(')') + ')');
    for (auto _ : state)
        if (!BuildMatch({.match = "BENCH"})) state.SkipWithError("The build has failed.");
    state.counters["people"] =
        db1.ExecuteCommand("SELECT COUNT(*) FROM ZMDetail WHERE ZentraMATCHKey = 'BENCH'").toInt();
}
BENCHMARK_CAPTURE(MatchBuilt, skill_first, skillFirst)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(MatchBuilt, status_first, statusFirst)->Unit(benchmark::kMillisecond);

// The same people, into the same list.
void MatchByHand(benchmark::State& state, const Search& search) {
    // Deleting and inserting go to the server as one batch. Without the DELETE the second
    // iteration would add the same people again. The list and its key are those of MatchBuilt, so
    // the two counters can be set side by side.
    for (auto _ : state)
        db1.Execute(
            QString("DELETE FROM ZMDetail WHERE ZentraMATCHKey = 'BENCH' INSERT INTO ZMDetail (ZentraMATCHKey, "
                    "Employee_ID) SELECT 'BENCH', Employee_ID FROM (%1) FOUND")
                .arg(search.byHand));
    state.counters["people"] =
        db1.ExecuteCommand("SELECT COUNT(*) FROM ZMDetail WHERE ZentraMATCHKey = 'BENCH'").toInt();
}
BENCHMARK_CAPTURE(MatchByHand, skill_first, skillFirst)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(MatchByHand, status_first, statusFirst)->Unit(benchmark::kMillisecond);

// Three words in all résumés; beside it the bare question of the index.
void TextSearched(benchmark::State& state, const char* words) {
    for (auto _ : state) {
        // Storing the search is timed together with running it, since the search is started by the
        // key that this call returns.
        const QString key = AddUpdateRecentSearch({.words = words, .places = "/ACTRES/"});
        if (!ExecuteSearch(key)) state.SkipWithError("The search has failed.");
    }
    state.counters["people"] = db1.ExecuteCommand("SELECT COUNT(*) FROM WORK_ZentraSearchResults").toInt();
    // The count above takes in the whole table and asks for no key, so the results are cleared;
    // otherwise the next call would count them too.
    db1.Execute("DELETE FROM WORK_ZentraSearchResults");
}
BENCHMARK_CAPTURE(TextSearched, few, "warehouse scanner pallet")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(TextSearched, many, "warehouse worker orders")->Unit(benchmark::kMillisecond);

// Asks for the same three words as the search named many, but in the syntax of CONTAINS, with AND
// between them. They are set between apostrophes as they stand, so they must contain none.
void WordsAsked(benchmark::State& state, const char* words) {
    for (auto _ : state) {
        const ResultSet found =
            db1.Query(QString("SELECT Employee_ID FROM Resume WHERE CONTAINS(Resume_Text, '%1')").arg(words));
        state.counters["people"] = found.rowCount();
    }
}
BENCHMARK_CAPTURE(WordsAsked, many, "warehouse AND worker AND orders")->Unit(benchmark::kMillisecond);

// From the double click in the library to the list on the screen, beside the questions that fill it.
void WindowOpened(benchmark::State& state) {
    // Ends with the list painted; closing the window and deleting what it leaves behind happen
    // while the clock stands still.
    for (auto _ : state) {
        OpenScreen({.screen = "ZM01", .record = "LARGE"});
        QApplication::processEvents();
        state.PauseTiming();
        g_wq.CurrentForm()->close();
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        state.ResumeTiming();
    }
}
BENCHMARK(WindowOpened)->Unit(benchmark::kMillisecond);

// Sends two statements per iteration, the columns first and then the rows, for the same match
// LARGE that WindowOpened shows. The difference between the two times is what the window itself
// costs.
void ListFetched(benchmark::State& state) {
    for (auto _ : state) {
        db1.Execute("EXECUTE EW_ZM_ChangeColumn 'LARGE'"); // the columns that each match chooses
        state.counters["people"] = db1.Query("GRID_vwZentraMATCH '3', 'LARGE', NULL").rowCount();
    }
}
BENCHMARK(ListFetched)->Unit(benchmark::kMillisecond);

} // namespace

int main(int argc, char** argv) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QApplication application(argc, argv);
    Session session;
    const std::string fill = (TestDatabase::build() / "server/schema/make_demo").string() + " '" +
                             session.database.file() + "' --employees 100000";
    // Without the 100,000 employees the times would mean nothing, so a failed fill ends the
    // program before anything is measured.
    if (std::system(fill.c_str()) != 0) return 1;
    // Needs the employees just filled in, for LARGE receives the 5000 with the highest IDs and
    // three chosen columns. BENCH gets only its own row here, as the benchmarks write its people
    // themselves.
    db1.Execute("INSERT INTO ZentraMATCHSearches (ZentraMATCHKey) VALUES ('BENCH'), ('LARGE')"
                " INSERT INTO ZMColumnMaster (ZentraMATCHKey, Column_Number, ColumnKey) VALUES ('LARGE', 1, 22), "
                "('LARGE', 2, 66), ('LARGE', 3, 24)"
                " INSERT INTO ZMDetail (ZentraMATCHKey, Employee_ID) SELECT TOP 5000 'LARGE', Employee_ID FROM "
                "EmployeeMaster ORDER BY Employee_ID DESC");
    applyHouseStyle(application);
    // The screens must be registered before the benchmarks run, since WindowOpened opens one by
    // its name.
    RegisterMatchingScreens();
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}

#include "agency.h"

#include <cstdio>
#include <cstring>

// make_demo FILE [--employees N] [--hours FILE] fills an empty database with a living agency, and writes a file of
// hours that can be imported there.
int main(int argc, char** argv) {
    if (argc < 2) {
        std::fputs("make_demo FILE [--employees N] [--hours FILE]\n", stderr);
        return 2;
    }
    int employees = 0;
    const char* hours = nullptr;
    for (int i = 2; i + 1 < argc; ++i) {
        if (std::strcmp(argv[i], "--employees") == 0) employees = std::atoi(argv[i + 1]);
        if (std::strcmp(argv[i], "--hours") == 0) hours = argv[i + 1];
    }
    try {
        demo::Database database(argv[1], "demo", "demo");
        demo::Agency agency(database, std::max(employees, 300));
        database.run("BEGIN TRANSACTION");
        // Each builds on those before it.
        static constexpr void (*subjects[])(demo::Agency&) = {demo::addEmployees, demo::addResumes,   demo::addCustomers, demo::addOrders,
                                                              demo::addHours,     demo::addTimeslips, demo::addMoney,     demo::addMatches,
                                                              demo::addPortal,    demo::addHistory,   demo::addAgenda};
        for (const auto add : subjects) {
            add(agency);
            database.insertGathered();
        }
        database.insertGathered(true);
        database.run("COMMIT TRANSACTION");
        if (hours) demo::writeHoursFile(agency, hours);
    } catch (const engine::Error& error) {
        std::fprintf(stderr, "make_demo: %d: %s\n", error.message.number, error.message.text.c_str());
        return 1;
    }
}

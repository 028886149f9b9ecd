#include "agency.h"

#include <cstdio>
#include <cstring>

// make_demo FILE [--employees N] fills an empty database with a living agency.
int main(int argc, char** argv) {
    if (argc < 2) {
        std::fputs("make_demo FILE [--employees N]\n", stderr);
        return 2;
    }
    int employees = 300;
    for (int i = 2; i + 1 < argc; ++i)
        if (std::strcmp(argv[i], "--employees") == 0) employees = std::atoi(argv[i + 1]);
    try {
        demo::Database database(argv[1], "demo", "demo");
        demo::Agency agency(database);
        database.run("BEGIN TRANSACTION");
        demo::addEmployees(agency, employees);
        demo::addCustomers(agency);
        demo::addOrders(agency, 120);
        demo::addTimeslips(agency);
        demo::addShifts(agency);
        demo::addPlans(agency);
        database.saveKeys();
        database.run("COMMIT TRANSACTION");
    } catch (const engine::Error& error) {
        std::fprintf(stderr, "make_demo: %d: %s\n", error.message.number, error.message.text.c_str());
        return 1;
    }
}

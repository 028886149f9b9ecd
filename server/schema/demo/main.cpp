#include "agency.h"

#include <cstdio>
#include <cstring>

// make_demo FILE [--employees N] fills an empty database with a living agency.
int main(int argc, char** argv) {
    if (argc < 2) {
        std::fputs("make_demo FILE [--employees N]\n", stderr);
        return 2;
    }
    int employees = 0;
    for (int i = 2; i + 1 < argc; ++i)
        if (std::strcmp(argv[i], "--employees") == 0) employees = std::atoi(argv[i + 1]);
    try {
        demo::Database database(argv[1], "demo", "demo");
        demo::Agency agency(database, std::max(employees, 300));
        database.run("BEGIN TRANSACTION");
        // Each builds on those before it.
        static constexpr struct {
            void (*add)(demo::Agency&);
            bool grows; // with the people
        } subjects[] = {{demo::addEmployees, true}, {demo::addResumes, true},  {demo::addCustomers, true},
                        {demo::addOrders, true},    {demo::addHours, true},    {demo::addTimeslips, true},
                        {demo::addMoney, false},    {demo::addMatches, false}, {demo::addPortal, false},
                        {demo::addHistory, true},   {demo::addAgenda, false}};
        for (const auto& subject : subjects)
            if (subject.grows || !agency.isLarge()) {
                subject.add(agency);
                database.insertGathered();
            }
        database.insertGathered(true);
        database.run("COMMIT TRANSACTION");
    } catch (const engine::Error& error) {
        std::fprintf(stderr, "make_demo: %d: %s\n", error.message.number, error.message.text.c_str());
        return 1;
    }
}

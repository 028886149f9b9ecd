/*
 * Compares the captions in the grid layouts with the columns that the procedures really return.
 * GRID.INI tells which file holds a procedure's layout, readIni loads that file, and the test runs
 * the procedure against a copy of the seed to learn its columns.
 */
#include "client.h"

#include <gtest/gtest.h>

#include <fstream>
#include <map>

namespace {

using Section = std::map<std::string, std::string>;

// Splits at the first "=", and a repeated key keeps its last value. A file that can't be read
// gives no sections, which the test reports as a missing layout.
std::map<std::string, Section> readIni(const std::string& name) {
    std::map<std::string, Section> sections;
    std::ifstream file(std::string(LAYOUTS) + "/" + name);
    std::string line;
    std::string section;
    while (std::getline(file, line)) {
        const auto equals = line.find('=');
        if (line.starts_with('['))
            section = line.substr(1, line.find(']') - 1);
        else if (!line.starts_with(';') && equals != std::string::npos)
            sections[section][line.substr(0, equals)] = line.substr(equals + 1);
    }
    return sections;
}

} // namespace

// The client finds the columns of a grid by their captions: a procedure and its layout must name the same ones in the
// same order.
TEST(Layouts, MatchTheColumnsOfTheirProcedures) {
    const SeedCopy seed;
    Client client(seed.file());
    auto index = readIni("GRID.INI")["GRIDS"];
    std::map<std::string, std::map<std::string, Section>> files;
    const auto procedures = client.rows( // the others fill no grid
        "SELECT O.Name FROM SYSOBJECTS O, SYSCOLUMNS C WHERE O.Type = 'P' AND C.id = O.id AND C.colid = 1 AND "
        "C.name = '@SortOrder' ORDER BY O.Name");
    EXPECT_GE(procedures.size(), 79u);
    for (const auto& row : procedures) {
        const std::string& name = row[0];
        const std::string file = index[name];
        if (!files.contains(file)) files[file] = readIni(file);
        const Section& layout = files[file][name];
        if (!layout.contains("ColumnCount")) {
            ADD_FAILURE() << name << " has no layout; name it in GRID.INI and describe its columns";
            continue;
        }
        const int count = std::stoi(layout.at("ColumnCount"));
        std::vector<std::string> captions;
        // Stops at the first missing number, so a gap shows as a count that differs from
        // ColumnCount. The caption starts at character 29 of the value; a shorter value makes
        // substr throw.
        for (int i = 1; layout.contains(std::to_string(i)); ++i)
            captions.push_back(layout.at(std::to_string(i)).substr(29));
        EXPECT_EQ(int(captions.size()), count) << name;

        std::string call = "EXECUTE " + name + " '" + layout.at("SortOrder") + "'";
        // Error 201 lets the loop's last part append one more NULL and try again, until the call
        // succeeds or fails for another reason.
        for (bool isDone = false; !isDone; call += ", NULL") try {
                client.rows(call);
                EXPECT_EQ(client.columns, captions) << name;
                isDone = true;
            } catch (const engine::Error& error) {
                isDone = error.message.number != 201; // it expects one more argument
                EXPECT_FALSE(isDone) << call << ": " << error.what();
            }
    }
}

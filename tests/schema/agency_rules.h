/*
 * Sends a script of rules batch by batch, split at its GO lines, and turns each row of a
 * four-column answer into a readable fault.
 */
#pragma once

#include "client.h"

#include <gtest/gtest.h>

#include <fstream>

// What agency.sql says against the demo agency.
inline std::vector<std::string> brokenRules(Client& client) {
    std::ifstream rules(AGENCY_RULES);
    std::vector<std::string> faults;
    for (std::string text, line; std::getline(rules, line);) {
        if (line != "GO") {
            text += line + '\n';
            continue;
        }
        // The script has to end with GO, as text after the last one isn't sent.
        const auto rows = client.rows(text);
        text.clear();
        if (client.columns.size() != 4) continue; // only the last statement answers
        for (const auto& row : rows) faults.push_back(row[0] + ": " + row[1] + ", " + row[2] + " times, such as " + row[3]);
    }
    EXPECT_EQ(client.columns.size(), 4u);
    return faults;
}

/*
 * Gives tests a scratch database and turns everything a batch yields into one string that can be
 * compared. Server makes the file and opens sessions on it, answer drains a batch, and check runs
 * a table of cases through both. Declare a Server before its sessions, so that they close before
 * its destructor deletes the files.
 */
#pragma once

#include "engine/engine.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <memory>
#include <string>
#include <string_view>
#include <unistd.h>

// An empty database of its own for each test.
class Server {
public:
    Server() {
        static int number = 0;
        // The process id keeps test programs that run side by side apart, the counter the
        // databases within one: process 42 gets engine_42_1.db, then engine_42_2.db.
        m_file = std::filesystem::temp_directory_path() / ("engine_" + std::to_string(getpid()) + "_" + std::to_string(++number) + ".db");
        std::ofstream(m_file, std::ios::trunc);
    }
    ~Server() {
        // Side files that were never made do no harm: remove just returns false for them.
        for (const char* part : {"", "-wal", "-shm", "-sessions"}) std::filesystem::remove(m_file.string() + part);
    }
    std::string file() const { return m_file.string(); }
    std::unique_ptr<engine::Session> open() const {
        engine::Login login;
        login.file = file();
        login.trusted = true;
        return engine::Session::open(login);
    }

private:
    std::filesystem::path m_file;
};

// All that a text answers: rows as "a|b", results apart by " / ", counts as "(2)", errors as "error 208".
inline std::string answer(engine::Session& session, std::string_view text, bool words = false) {
    std::string all;
    const auto add = [&](const std::string& part) { all += (all.empty() ? "" : " / ") + part; };
    const auto batch = session.run(text);
    while (true) {
        // The try stands inside the loop because a batch may go on after an error: "SELECT 1/0
        // SELECT 'on'" gives "error 8134 / on". Only Done ends the loop.
        try {
            const engine::Batch::Result result = batch->next();
            if (result == engine::Batch::Result::Done) return all;
            if (result == engine::Batch::Result::Count) {
                add("(" + std::to_string(batch->count()) + ")");
                continue;
            }
            std::string rows;
            engine::Rows& found = batch->rows();
            bool first = true;
            while (found.next()) {
                rows += first ? "" : "; ";
                first = false;
                for (int i = 0; i < static_cast<int>(found.columns().size()); ++i)
                    rows += (i ? "|" : "") + (found.isNull(i) ? std::string("NULL") : std::string(found.text(i)));
            }
            // A result without rows adds an empty part. After others it shows as a trailing " / ",
            // but at the start it leaves no trace, since all is still empty.
            add(rows);
        } catch (const engine::Error& error) {
            add("error " + std::to_string(error.message.number) + (words ? ": " + error.message.text : std::string()));
        }
    }
}

struct Case {
    const char* text;
    const char* answer;
};

// Each table of cases runs in one session, in its order.
inline void check(const char* prepare, std::initializer_list<Case> cases) {
    const Server server;
    const auto session = server.open();
    if (*prepare) {
        // With counts switched off a good preparation answers nothing, so whatever comes back is
        // an error, shown with its words.
        EXPECT_EQ(answer(*session, std::string("SET NOCOUNT ON ") + prepare + " SET NOCOUNT OFF", true), "");
    }
    for (const Case& c : cases) EXPECT_EQ(answer(*session, c.text), c.answer) << c.text;
}

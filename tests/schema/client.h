#pragma once

#include "engine/engine.h"
#include "support/test_database.h"

#include <filesystem>
#include <string>
#include <unistd.h>
#include <vector>

// A copy of the seeded database, gone when the test ends.
class SeedCopy {
public:
    SeedCopy() {
        static int number = 0;
        m_file = std::filesystem::temp_directory_path() /
                 ("schema_" + std::to_string(getpid()) + "_" + std::to_string(++number) + ".db");
        std::filesystem::copy_file(TestDatabase::build() / "server/schema/seed.db", m_file,
                                   std::filesystem::copy_options::overwrite_existing);
    }
    ~SeedCopy() {
        for (const char* part : {"", "-wal", "-shm", "-journal"}) std::filesystem::remove(m_file.string() + part);
    }
    std::string file() const { return m_file.string(); }

private:
    std::filesystem::path m_file;
};

class Client {
public:
    explicit Client(const std::string& file, const std::string& user = "demo")
        : m_session(engine::Session::open({.file = file, .user = user, .password = "demo"})) {}

    // The rows of the last result that has any, and the names of its columns.
    std::vector<std::vector<std::string>> rows(const std::string& text) {
        std::vector<std::vector<std::string>> result;
        const auto batch = m_session->run(text);
        for (auto next = batch->next(); next != engine::Batch::Result::Done; next = batch->next()) {
            if (next != engine::Batch::Result::Rows) continue;
            result.clear();
            columns.clear();
            engine::Rows& rows = batch->rows();
            for (const engine::Column& column : rows.columns()) columns.push_back(column.name);
            while (rows.next()) {
                auto& row = result.emplace_back();
                for (std::size_t i = 0; i < columns.size(); ++i)
                    row.emplace_back(rows.isNull(int(i)) ? std::string("NULL") : std::string(rows.text(int(i))));
            }
        }
        return result;
    }

    std::string value(const std::string& text) {
        const auto all = rows(text);
        return all.empty() ? std::string() : all.front().front();
    }

    std::vector<std::string> columns;

private:
    std::unique_ptr<engine::Session> m_session;
};

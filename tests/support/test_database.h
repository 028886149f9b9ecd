#pragma once

#include <cstdlib>
#include <ctime>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <stdexcept>
#include <string>
#include <sys/file.h>
#include <unistd.h>

// A test's own copy of the seeded database, of the demo agency or of nothing, as a data source that only this process
// sees.
//
//     TestDatabase database;
//     db1.DSNConnect(QString::fromStdString(database.source()), "demo", "demo");
class TestDatabase {
public:
    enum class Content { Seeded, Demo, Large, Office, Empty }; // Large: the agency with 100,000 employees; Office: one that begins

    explicit TestDatabase(Content content = Content::Seeded) : number_(nextNumber()) {
        namespace fs = std::filesystem;
        file_ = folder() / (source() + ".db");
        if (content == Content::Empty)
            std::ofstream(file_, std::ios::trunc);
        else {
            fs::copy_file(content == Content::Seeded   ? seed()
                          : content == Content::Office ? build() / "server/schema/office.db"
                                                       : demo(content),
                          file_, fs::copy_options::overwrite_existing);
            fs::permissions(file_, fs::perms::owner_write, fs::perm_options::add);
        }
        std::ofstream(folder() / "odbc.ini", std::ios::app)
            << '[' << source() << "]\nDriver = SQL Server\nDatabase = " << file_.string() << "\nTrusted_Connection = No\n\n";
    }
    ~TestDatabase() {
        std::error_code ignored;
        for (const char* end : {"", "-wal", "-shm"}) std::filesystem::remove(file_.string() + end, ignored);
    }
    TestDatabase(const TestDatabase&) = delete;
    TestDatabase& operator=(const TestDatabase&) = delete;

    // A new name each time, since the driver manager remembers what it has read of a data source.
    std::string source() const { return "Calvane Test " + std::to_string(number_); }
    std::string connectText() const { return "DSN=" + source() + ";UID=demo;PWD=demo;"; }
    std::string trustedText() const { return "DSN=" + source() + ";Trusted_Connection=Yes;"; }
    std::string file() const { return file_; }

    // Where the test programs were built; they lie below it.
    static std::filesystem::path build() {
        for (auto at = std::filesystem::read_symlink("/proc/self/exe").parent_path(); at.has_relative_path(); at = at.parent_path())
            if (std::filesystem::exists(at / "build.ninja") || std::filesystem::exists(at / "CMakeCache.txt")) return at;
        throw std::runtime_error("The test program doesn't lie in a build folder.");
    }

private:
    static std::filesystem::path seed() { return build() / "server/schema/seed.db"; }

    // The agency lives around today, so the first test of a day makes it for all others.
    static std::filesystem::path demo(Content content) {
        namespace fs = std::filesystem;
        char day[16];
        const std::time_t now = std::time(nullptr);
        std::strftime(day, sizeof day, "%Y-%m-%d", std::localtime(&now));
        const std::string name = content == Content::Large ? "large" : std::getenv("CLOCK_FROM") ? "same_day" : "today";
        const std::string size = content == Content::Large ? " --employees 100000" : "";
        const fs::path folder = build() / "server/schema", made = folder / (name + ".db"), noted = folder / (name + ".txt");
        const int lock = ::open((folder / (name + ".lock")).c_str(), O_CREAT | O_RDWR, 0600);
        ::flock(lock, LOCK_EX);
        std::string of;
        std::getline(std::ifstream(noted), of);
        const auto time = [](const fs::path& file) { return fs::last_write_time(file); };
        if (of != day || time(noted) < time(seed()) || time(noted) < time(folder / "make_demo")) {
            fs::copy_file(seed(), made, fs::copy_options::overwrite_existing);
            fs::permissions(made, fs::perms::owner_write, fs::perm_options::add);
            if (std::system(("'" + (folder / "make_demo").string() + "' '" + made.string() + "'" + size).c_str()) != 0)
                throw std::runtime_error("make_demo failed.");
            std::ofstream(noted) << day;
        }
        ::close(lock);
        return made;
    }

    // The folder that holds this process's drivers, data sources and databases; it goes when the process ends.
    static const std::filesystem::path& folder() {
        static const struct Folder {
            Folder() : path(std::filesystem::temp_directory_path() / ("calvane-test-" + std::to_string(getpid()))) {
                std::filesystem::remove_all(path); // of a killed test that had the same number
                std::filesystem::create_directories(path);
                std::ofstream(path / "odbcinst.ini") << "[SQL Server]\nDescription = Embedded SQL Server of Calvane\nDriver = "
                                                     << (build() / "server/driver/libcalvanesql.so").string() << "\nThreading = 2\n";
                setenv("ODBCSYSINI", path.c_str(), 1);
                setenv("ODBCINI", (path / "odbc.ini").c_str(), 1);
            }
            ~Folder() {
                std::error_code ignored;
                std::filesystem::remove_all(path, ignored);
            }
            std::filesystem::path path;
        } folder;
        return folder.path;
    }
    static int nextNumber() {
        static int number = 0;
        return ++number;
    }

    int number_;
    std::filesystem::path file_;
};

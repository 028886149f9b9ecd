/*
 * Reads connection strings and finds the database file they mean. ConnectText splits the text into
 * key and value pairs, brings other spellings of a key to one form, and adds entries from
 * odbc.ini. Entries are only ever appended and the first match wins, so the order of adding sets
 * the priority. The free functions judge single values: yes or no, this computer or another, and
 * which path a database name stands for.
 */
#include "driver/connect_text.h"

#include "engine/values/text_order.h"

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <odbcinst.h>
#include <unistd.h>

namespace driver {

namespace {

// Brings the other names of a key to the one that open asks for; a key not in the list comes back
// unchanged.
std::string_view plainKey(std::string_view key) {
    static constexpr std::pair<std::string_view, std::string_view> others[] = {
        {"User", "UID"},       {"UserName", "UID"},         {"User ID", "UID"},        {"Password", "PWD"},
        {"Address", "SERVER"}, {"Application Name", "APP"}, {"Workstation ID", "WSID"}};
    for (const auto& [other, plain] : others)
        if (engine::equalText(key, other)) return plain;
    return key;
}

} // namespace

// Braces let a value hold semicolons: PWD={a;b}}c};UID=x gives a;b}c, as a doubled brace stands
// for one. A rest without '=' is ignored.
ConnectText::ConnectText(std::string text) : text_(std::move(text)) {
    const std::string_view all = text_;
    for (std::size_t at = 0; at < all.size();) {
        const std::size_t equals = all.find('=', at);
        if (equals == std::string_view::npos) break;
        // An empty entry, as in DSN=x;;UID=y, leaves a semicolon in front of the next key, which
        // is stripped here.
        std::string_view key = engine::trimmedText(all.substr(at, equals - at));
        while (!key.empty() && key.front() == ';') key = engine::trimmedText(key.substr(1));
        std::string value;
        std::size_t from = equals + 1;
        while (from < all.size() && all[from] == ' ') ++from;
        if (from < all.size() && all[from] == '{') {
            for (++from; from < all.size(); ++from) {
                // Steps past the brace and looks at the next character: a second brace is added to
                // the value, anything else ends it.
                if (all[from] == '}' && (++from >= all.size() || all[from] != '}')) break;
                value += all[from];
            }
            // Skips to the next semicolon. Without the limit, a missing one would give npos, and
            // adding 1 would wrap to 0 and start the text over.
            at = std::min(all.find(';', from), all.size() - 1) + 1;
        } else {
            const std::size_t end = std::min(all.find(';', from), all.size());
            value = engine::trimmedText(all.substr(from, end - from));
            at = end + 1;
        }
        values_.emplace_back(plainKey(key), std::move(value));
    }
}

// Gives the first entry for the key; a missing key and an empty value look the same.
std::string ConnectText::value(std::string_view key) const {
    const auto found = std::ranges::find_if(values_, [&](const auto& pair) { return engine::equalText(pair.first, key); });
    return found == values_.end() ? std::string() : found->second;
}

void ConnectText::set(std::string_view key, std::string value) { values_.emplace_back(key, std::move(value)); }

// Does nothing without a DSN. UID stands before User in the list, so it wins if odbc.ini has both.
void ConnectText::addSource() {
    const std::string source = value("DSN");
    if (source.empty()) return;
    for (const char* key : {"Server", "Database", "UID", "User", "UserName", "PWD", "Password", "Trusted_Connection", "APP", "WSID"}) {
        char found[1024] = "";
        if (SQLGetPrivateProfileString(source.c_str(), key, "", found, sizeof found, "odbc.ini") > 0) set(plainKey(key), found);
    }
}

bool isYes(std::string_view text) {
    return engine::equalText(text, "yes") || engine::equalText(text, "true") || engine::equalText(text, "1") ||
           engine::equalText(text, "SSPI");
}

// The last byte of the buffer is held back, so the name is terminated even if it was cut.
std::string hostName() {
    char name[256] = "";
    gethostname(name, sizeof name - 1);
    return name;
}

// No server at all means this computer. The host's short name counts too: box.lan also answers to
// box.
bool isThisComputer(const std::string& server) {
    const std::string own = hostName();
    const std::string names[] = {"", "(local)", ".", "localhost", "127.0.0.1", own, own.substr(0, own.find('.'))};
    return std::ranges::any_of(names, [&](const std::string& name) { return engine::equalText(server, name); });
}

// A name with a slash is a path and is used as it is. Other names lie in the data folder, and an
// empty XDG_DATA_HOME counts as unset.
std::string databaseFile(const std::string& name) {
    namespace fs = std::filesystem;
    if (name.find('/') != std::string::npos) return name;
    const char* const data = std::getenv("XDG_DATA_HOME");
    const char* const home = std::getenv("HOME");
    const fs::path folder = (data && *data ? fs::path(data) : fs::path(home ? home : ".") / ".local/share") / "calvane";
    if (!name.empty() && !engine::equalText(name, "master")) {
        std::error_code fault; // names count without regard to letter case
        for (const auto& entry : fs::directory_iterator(folder, fault))
            if (entry.path().extension() == ".db" && engine::equalText(entry.path().stem().string(), name)) return entry.path();
        // No such file yet: the path is returned all the same, with the name as the caller wrote
        // it.
        return folder / (name + ".db");
    }
    std::vector<fs::path> files;
    std::error_code fault;
    // With the error code a missing folder gives an empty loop instead of an exception, and
    // master.db is the answer.
    for (const auto& entry : fs::directory_iterator(folder, fault))
        if (entry.path().extension() == ".db") files.push_back(entry.path());
    // Logins lie in each database; the one that is in use knows them best.
    const auto newest = std::ranges::max_element(files, {}, [&](const fs::path& file) { return fs::last_write_time(file, fault); });
    return files.empty() ? folder / "master.db" : *newest;
}

} // namespace driver

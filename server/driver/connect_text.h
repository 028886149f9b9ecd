#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace driver {

// "DSN=Calvane Demo;UID=demo;PWD={a;b}": values may stand in braces, a "}" inside them doubled.
class ConnectText {
public:
    ConnectText() = default;
    explicit ConnectText(std::string text);

    std::string value(std::string_view key) const; // of any letter case; the first counts
    void set(std::string_view key, std::string value);
    void addSource(); // what odbc.ini says of the data source, behind what the text says
    const std::string& whole() const { return text_; }

private:
    std::string text_;
    std::vector<std::pair<std::string, std::string>> values_;
};

bool isYes(std::string_view text);
std::string hostName();
bool isThisComputer(const std::string& server); // also no name, and "(local)"
// A path stays; a name is a file in the user's data folder. "master" and no name mean the first database there.
std::string databaseFile(const std::string& name);

} // namespace driver

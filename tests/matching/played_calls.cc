// Plays the library of the call services. It tells in statements what it was given.

#include <algorithm>
#include <fstream>
#include <iterator>
#include <string>

// Any other value plays a refused login for the upload and the download.
static bool isKnown(const std::string& user, const std::string& password, const std::string& site) {
    return user == "dana" && password == "secret" && site == "calls.example";
}

extern "C" {

// The number of line ends in the people file comes back as Broadcast_ID: three finished lines give
// '3', and a file that cannot be opened gives '0'.
bool CallEmAllUpload(const char* answer, const char* user, const char* password, const char* site, const char* description,
                     const char* people, const char* exported, const char* match) {
    std::ofstream out(answer);
    // The comma writes the reason into the answer first and then makes false the result.
    if (!isKnown(user, password, site)) return out << "Unknown user", false;
    std::ifstream file(people);
    const std::string list{std::istreambuf_iterator<char>(file), {}};
    const auto lines = std::count(list.begin(), list.end(), '\n');
    return out << "UPDATE EXPORT_LIST SET Broadcast_ID = '" << lines << "', Description = '" << description << " of " << match
               << "' WHERE Export_ID = " << exported << "\nGO\n",
           true;
}

bool CallEmAllDownload(const char* answer, const char* user, const char* password, const char* site, const char* broadcast) {
    // Returns before the answer is opened, so a refused download leaves that file as it was, while
    // a refused upload has already overwritten it.
    if (!isKnown(user, password, site)) return false;
    std::ofstream(answer) << "UPDATE EXPORT_LIST_MEMBERSHIP SET Call_Result = 'Coming' WHERE Export_ID IN "
                             "(SELECT Export_ID FROM EXPORT_LIST WHERE Broadcast_ID = '"
                          << broadcast << "')\nGO\n";
    return true;
}

bool GetProntastaffSQLAll(const char* answer, const char* user, const char*, const char* organization, const char* site) {
    // Without a WHERE the description goes to all rows of the list table.
    std::ofstream(answer) << "UPDATE EXPORT_LIST SET Description = '" << user << " of " << organization << " at " << site << "'\nGO\n";
    return true;
}
}

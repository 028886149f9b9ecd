/*
 * Runs the files named on the command line against one database file, one after the other, in a
 * single session. That session is why the temporary table of papers is still there for later
 * scripts. main reads each file whole and chooses by its ending how it is turned into batches, and
 * runBatch runs them all. An error in a batch is printed and counted, and the work goes on; the
 * count decides the exit code.
 */
#include "engine/engine.h"

#include <cstdio>
#include <fstream>
#include <iterator>
#include <string>
#include <string_view>
#include <vector>

#include <sys/stat.h>

// make_database FILE script.sql Table.tsv REPORT.paper ...: makes a database, or adds to one, from scripts whose batches end
// at lines "GO", and from the rows of tables, with a tab between their columns. A script finds the papers before it in #Papers.

namespace {

struct Script {
    const char* name;
    std::string text;
};

// Blanks around the word are ignored, the \r of a Windows line end among them. The casts to
// unsigned char keep letters beyond ASCII from counting as blanks, and | 32 makes capitals small.
bool isGo(std::string_view line) {
    while (!line.empty() && static_cast<unsigned char>(line.back()) <= ' ') line.remove_suffix(1);
    while (!line.empty() && static_cast<unsigned char>(line.front()) <= ' ') line.remove_prefix(1);
    return line.size() == 2 && (line[0] | 32) == 'g' && (line[1] | 32) == 'o';
}

// Runs one batch to its end and returns the number of its errors. firstLine is where the batch
// begins in its file.
int runBatch(engine::Session& session, const char* script, int firstLine, std::string_view text) {
    int errors = 0;
    const auto batch = session.run(text);
    for (bool done = false; !done;) {
        // The try is inside the loop, so after an error next is asked again and the statements
        // behind it can still run.
        try {
            switch (batch->next()) {
            case engine::Batch::Result::Rows: // for a look at what a script finds
                while (batch->rows().next()) {
                    const int columns = static_cast<int>(batch->rows().columns().size());
                    for (int i = 0; i < columns; ++i)
                        std::printf("%s%s", i ? "\t" : "", batch->rows().isNull(i) ? "NULL" : std::string(batch->rows().text(i)).c_str());
                    std::printf("\n");
                }
                break;
            case engine::Batch::Result::Count: break;
            case engine::Batch::Result::Done: done = true; break;
            }
        } catch (const engine::Error& error) {
            const engine::Message& message = error.message;
            std::fprintf(stderr, "%s:%d: error %d: %s%s%s\n", script, firstLine + std::max(message.line, 1) - 1, message.number,
                         message.text.c_str(), message.procedure.empty() ? "" : ", in ", message.procedure.c_str());
            ++errors;
        }
    }
    // Messages with the number 0, such as the text of a PRINT, go to the standard output; the
    // others are taken and dropped.
    for (const engine::Message& message : session.takeMessages())
        if (message.number == 0) std::printf("%s\n", message.text.c_str());
    return errors;
}

// Cuts the text at its GO lines and runs each part that isn't blank. A failed batch doesn't keep
// the next ones from running.
int runScript(engine::Session& session, const Script& script) {
    int errors = 0, line = 1, firstLine = 1;
    std::size_t start = 0;
    const std::string& text = script.text;
    // The bound includes text.size(), so the end of the text closes the last batch even without a
    // GO or a line end.
    for (std::size_t at = 0; at <= text.size(); ++line) {
        const std::size_t end = std::min(text.find('\n', at), text.size());
        const bool last = end == text.size();
        const bool go = isGo(std::string_view(text).substr(at, end - at));
        if (go || last) {
            // A GO line itself is left out, while a last line without GO belongs to the batch.
            const std::string_view batch = std::string_view(text).substr(start, (go ? at : end) - start);
            if (batch.find_first_not_of(" \t\r\n") != std::string_view::npos) errors += runBatch(session, script.name, firstLine, batch);
            start = end + 1;
            firstLine = line + 1;
        }
        at = end + 1;
    }
    return errors;
}

// Without a slash rfind gives npos, and the unsigned sums wrap round: Table.tsv becomes substr(0,
// 5). The name must have a dot after its last slash, which holds for both callers.
std::string stemOf(const std::string& path) { return path.substr(path.rfind('/') + 1, path.rfind('.') - path.rfind('/') - 1); }

int loadPaper(engine::Session& session, const Script& file) {
    std::string text;
    // The text goes into a SQL literal, so its quotation marks are doubled.
    for (const char letter : file.text) text.append(letter == '\'' ? 2 : 1, letter);
    return runBatch(session, file.name, 1,
                    "IF OBJECT_ID('tempdb..#Papers') IS NULL CREATE TABLE #Papers (Name varchar(50), Text varchar(max))") +
           runBatch(session, file.name, 1, "INSERT INTO #Papers VALUES ('" + stemOf(file.name) + "', '" + text + "')");
}

// Makes one row of VALUES from each line, so the columns must stand in the order of the table. All
// values are given as text, and an empty field is an empty text, not NULL. A line of 1, a tab and
// O'Hara becomes ('1', 'O''Hara'). Lines must end in \n alone, since a \r would become part of the
// last value.
int loadTable(engine::Session& session, const Script& file) {
    const std::string table = stemOf(file.name);
    int errors = 0;
    std::string rows;
    for (std::size_t at = 0; at < file.text.size();) {
        const std::size_t end = std::min(file.text.find('\n', at), file.text.size());
        rows += rows.empty() ? "('" : ", ('";
        for (const char letter : std::string_view(file.text).substr(at, end - at)) {
            if (letter == '\t')
                rows += "', '";
            else
                rows.append(letter == '\'' ? 2 : 1, letter);
        }
        rows += "')";
        at = end + 1;
        // Rows are collected until they reach 8000 characters, which saves a batch for each row;
        // the end of the file sends what is left.
        if (rows.size() < 8000 && at < file.text.size()) continue;
        errors += runBatch(session, file.name, 1, "INSERT INTO " + table + " VALUES " + rows);
        rows.clear();
    }
    return errors;
}

} // namespace

int main(int count, char** arguments) {
    if (count < 2) {
        std::fprintf(stderr, "make_database FILE script.sql ...\n");
        return 2;
    }
    ::umask(077); // whoever else shall work with it gets the file from its owner
    try {
        engine::Login login;
        login.file = arguments[1];
        login.trusted = true;
        login.application = "make_database";
        // Append mode creates a missing file and leaves the contents of an existing one alone.
        std::ofstream(login.file, std::ios::app); // an empty file is an empty database
        const auto session = engine::Session::open(login);
        int errors = 0;
        for (int i = 2; i < count; ++i) {
            std::ifstream file(arguments[i], std::ios::binary);
            if (!file) {
                std::fprintf(stderr, "%s can't be read\n", arguments[i]);
                // What earlier files did stays in the database.
                return 2;
            }
            const Script script{arguments[i], {std::istreambuf_iterator<char>(file), {}}};
            const std::string_view name = script.name;
            errors += name.ends_with(".tsv")     ? loadTable(*session, script)
                      : name.ends_with(".paper") ? loadPaper(*session, script)
                                                 : runScript(*session, script);
        }
        return errors ? 1 : 0;
    } catch (const engine::Error& error) {
        std::fprintf(stderr, "error %d: %s\n", error.message.number, error.message.text.c_str());
        return 1;
    }
}

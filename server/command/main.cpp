/*
 * Turns the command line into a list of batches and sends them in order over one ODBC connection,
 * so session state such as USE lasts from one to the next. run walks the results of a batch; those
 * with columns go to printRows, which reads cells with valueOf and lays out lines with printRow.
 * What the driver reports passes through printMessages, whose answer tells run whether the batch
 * failed. The exit code is 0 for success, 1 when a batch failed, and 2 when nothing was sent
 * because of the arguments, a file or the connection.
 */
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <iostream>
#include <sql.h>
#include <sqlext.h>
#include <string>
#include <vector>

// Runs a T-SQL text against a data source and prints every result set and message.

namespace {

constexpr const char* help = R"(calvane-sql "<text>"      runs a T-SQL text against the demo database
calvane-sql -f <file>     runs a script, split at lines that hold GO
calvane-sql -c <connect text> ...   another data source ("DSN=Office;UID=me;PWD=...")
)";

using Row = std::vector<std::string>;

// Prints what the driver said; true when there was an error.
bool printMessages(SQLSMALLINT kind, SQLHANDLE handle, SQLRETURN code) {
    SQLCHAR state[6];
    SQLINTEGER native = 0;
    std::string text(8192, '\0');
    SQLSMALLINT length = 0;
    // Records count from 1, and the loop ends when there is none of that number. A message too
    // long for the buffer comes cut, with SQL_SUCCESS_WITH_INFO, and is still printed.
    for (SQLSMALLINT number = 1; SQL_SUCCEEDED(SQLGetDiagRec(kind, handle, number, state, &native, reinterpret_cast<SQLCHAR*>(text.data()),
                                                             static_cast<SQLSMALLINT>(text.size()), &length));
         ++number) {
        std::string message(text.c_str());
        // "[A][B]Bad name" becomes "Bad name". Without the test for a closing bracket, npos + 1
        // would be 0, nothing would be erased and the loop would not end.
        while (message.starts_with('[') && message.find(']') != std::string::npos) // the sources
            message.erase(0, message.find(']') + 1);
        const std::string_view name(reinterpret_cast<char*>(state), 5);
        if (name.starts_with("01"))
            std::cout << message << '\n';
        else
            std::cout << "Error " << native << " (" << name << "): " << message << '\n';
    }
    std::cout.flush();
    // The return code decides, not the records: a warning prints its text and still counts as
    // success.
    return code == SQL_ERROR || code == SQL_INVALID_HANDLE;
}

std::size_t widthOf(const std::string& text) { // in characters of UTF-8
    // Bytes of the form 10xxxxxx continue a character and are skipped, so a two-byte letter counts
    // as 1.
    return static_cast<std::size_t>(std::count_if(text.begin(), text.end(), [](char c) { return (c & 0xC0) != 0x80; }));
}

void printRow(const Row& row, const std::vector<std::size_t>& widths) {
    std::string line;
    for (std::size_t i = 0; i < row.size(); ++i) {
        line += row[i];
        // The min keeps the unsigned difference from wrapping. For width 5, a text of 2 gets 5
        // spaces and one of 9 still gets 2. The last column stays unpadded.
        if (i + 1 < row.size()) line.append(widths[i] - std::min(widths[i], widthOf(row[i])) + 2, ' ');
    }
    std::cout << line << '\n';
}

std::string valueOf(SQLHSTMT statement, SQLUSMALLINT column) {
    std::string value;
    char piece[4096];
    SQLLEN length = 0;
    // SQLGetData hands out a long value in pieces, and length is what was left before the call.
    // For 5000 bytes the first call gives 4095 and a zero byte, the second the remaining 905. A
    // negative length other than SQL_NULL_DATA means the total is unknown, so the piece is taken
    // as full.
    while (SQL_SUCCEEDED(SQLGetData(statement, column, SQL_C_CHAR, piece, sizeof piece, &length))) {
        if (length == SQL_NULL_DATA) return "NULL";
        const bool whole = length >= 0 && length < SQLLEN(sizeof piece);
        value.append(piece, whole ? static_cast<std::size_t>(length) : sizeof piece - 1);
        if (whole) break;
    }
    return value;
}

bool printRows(SQLHSTMT statement, SQLSMALLINT columns) {
    constexpr std::size_t measured = 500; // rows that decide how wide the columns are
    Row names;
    std::vector<std::size_t> widths;
    for (SQLUSMALLINT i = 1; i <= columns; ++i) {
        SQLCHAR name[256] = "";
        SQLDescribeCol(statement, i, name, sizeof name, nullptr, nullptr, nullptr, nullptr, nullptr);
        names.emplace_back(reinterpret_cast<char*>(name));
        widths.push_back(widthOf(names.back()));
    }
    std::vector<Row> first;
    std::size_t count = 0;
    const auto flush = [&] {
        // A name can make a column wider than 60, a value can't.
        for (const Row& row : first)
            for (std::size_t i = 0; i < row.size(); ++i) widths[i] = std::max(widths[i], std::min<std::size_t>(widthOf(row[i]), 60));
        printRow(names, widths);
        Row lines;
        for (const std::size_t width : widths) lines.emplace_back(std::max<std::size_t>(width, 1), '-');
        printRow(lines, widths);
        for (const Row& row : first) printRow(row, widths);
        first.clear();
    };
    SQLRETURN code;
    while (SQL_SUCCEEDED(code = SQLFetch(statement))) {
        Row row;
        for (SQLUSMALLINT i = 1; i <= columns; ++i) row.push_back(valueOf(statement, i));
        if (++count <= measured)
            first.push_back(std::move(row));
        else {
            // Row 501 fixes the widths: the header and the 500 kept rows must go out before it.
            if (count == measured + 1) flush();
            printRow(row, widths);
        }
    }
    // With 500 rows or fewer nothing is printed yet; an empty result still shows its header.
    if (count <= measured) flush();
    std::cout << '(' << count << (count == 1 ? " row)\n\n" : " rows)\n\n");
    return code == SQL_ERROR ? !printMessages(SQL_HANDLE_STMT, statement, code) : true;
}

bool run(SQLHDBC connection, const std::string& text) {
    SQLHSTMT statement = nullptr;
    SQLAllocHandle(SQL_HANDLE_STMT, connection, &statement);
    bool good = true;
    SQLRETURN code = SQLExecDirect(statement, reinterpret_cast<SQLCHAR*>(const_cast<char*>(text.c_str())), SQL_NTS);
    // The first pass runs even on SQL_NO_DATA, which SQLExecDirect returns for an UPDATE or DELETE
    // that met no rows; its count is printed too.
    for (bool isFirst = true; isFirst || code != SQL_NO_DATA; isFirst = false) {
        if (code != SQL_SUCCESS && printMessages(SQL_HANDLE_STMT, statement, code)) {
            good = false;
            // An error at the first result ends the batch; a later one only marks it as failed.
            if (isFirst) break;
        } else {
            SQLSMALLINT columns = 0;
            SQLLEN changed = -1;
            if (SQL_SUCCEEDED(SQLNumResultCols(statement, &columns)) && columns > 0)
                good &= printRows(statement, columns);
            else if (SQL_SUCCEEDED(SQLRowCount(statement, &changed)) && changed >= 0)
                std::cout << '(' << changed << (changed == 1 ? " row changed)\n" : " rows changed)\n");
        }
        code = SQLMoreResults(statement);
    }
    SQLFreeHandle(SQL_HANDLE_STMT, statement);
    return good;
}

std::vector<std::string> batchesOf(std::istream& script) {
    std::vector<std::string> batches(1);
    for (std::string line; std::getline(script, line);) {
        std::string word;
        // White space and case don't matter, so "  go " splits, while "GO 5" gives "GO5" and stays
        // in the batch.
        for (const char c : line)
            if (!std::isspace(static_cast<unsigned char>(c))) word += static_cast<char>(std::toupper(static_cast<unsigned char>(c)));
        if (word == "GO")
            batches.emplace_back();
        else
            batches.back() += line + '\n';
    }
    // Drops what a closing GO or two in a row leave behind, so no blank batch is sent.
    std::erase_if(batches, [](const std::string& text) { return text.find_first_not_of(" \t\r\n") == std::string::npos; });
    return batches;
}

} // namespace

int main(int count, char** words) {
    std::string connectText = "DSN=Calvane Demo;UID=demo;PWD=demo;APP=tools/sql";
    std::vector<std::string> batches;
    for (int i = 1; i < count; ++i) {
        const std::string word = words[i];
        if (word == "-c" && i + 1 < count)
            connectText = words[++i];
        else if (word == "-f" && i + 1 < count) {
            std::ifstream file(words[++i]);
            if (!file) {
                std::cerr << "The file " << words[i] << " can't be read.\n";
                return 2;
            }
            for (std::string& batch : batchesOf(file)) batches.push_back(std::move(batch));
        } else if (word == "-")
            for (std::string& batch : batchesOf(std::cin)) batches.push_back(std::move(batch));
        else
            batches.push_back(word);
    }
    if (batches.empty()) {
        std::cerr << help;
        return 2;
    }

    SQLHENV environment = nullptr;
    SQLHDBC connection = nullptr;
    SQLAllocHandle(SQL_HANDLE_ENV, SQL_NULL_HANDLE, &environment);
    // The version must be set before a connection handle is allocated, or the driver manager
    // refuses the handle.
    SQLSetEnvAttr(environment, SQL_ATTR_ODBC_VERSION, reinterpret_cast<SQLPOINTER>(SQL_OV_ODBC3), 0);
    SQLAllocHandle(SQL_HANDLE_DBC, environment, &connection);
    const SQLRETURN code = SQLDriverConnect(connection, nullptr, reinterpret_cast<SQLCHAR*>(connectText.data()), SQL_NTS, nullptr, 0,
                                            nullptr, SQL_DRIVER_NOPROMPT);
    if (!SQL_SUCCEEDED(code)) {
        printMessages(SQL_HANDLE_DBC, connection, code);
        SQLCHAR state[6] = {};
        SQLGetDiagRec(SQL_HANDLE_DBC, connection, 1, state, nullptr, nullptr, 0, nullptr);
        if (state[0] == 'I') // of the driver manager: it knows no such source
            std::cerr << "\"odbcinst -q -s\" lists the data sources; -c names one.\n";
        return 2;
    }
    bool good = true;
    // &= calls run whatever good holds, so later batches are sent after a failed one.
    for (const std::string& batch : batches) good &= run(connection, batch);
    SQLDisconnect(connection);
    SQLFreeHandle(SQL_HANDLE_DBC, connection);
    SQLFreeHandle(SQL_HANDLE_ENV, environment);
    return good ? 0 : 1;
}

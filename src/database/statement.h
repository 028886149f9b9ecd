#pragma once

#include "database/odbc.h"
#include "database/result_set.h"

#include <QByteArray>
#include <atomic>
#include <memory>

// Runs one text on a connection and reads everything that it answers. Used away from the window's thread; only
// cancel() may be called from another one meanwhile.
class TRow {
public:
    struct Parameter {
        QByteArray bytes;
        bool binary = false;
        bool null = false;
        int digits = 0, decimals = 0; // of a decimal number; SQL Server turns no text into money by itself
    };

    TRow(std::shared_ptr<odbc::Handle> connection, int timeoutSeconds);

    void execute(const std::string& sql, const std::vector<Parameter>& parameters = {});
    void call(const std::string& sql, const std::vector<Parameter>& parameters); // its first mark takes `returned`
    void describeProcedure(const std::string& name);                             // its parameters, as a result set of the catalogue
    void cancel();
    void stop();                       // what was not read to its end: the server may take its time over that too
    void free() { statement_.free(); } // what it has found stays. A connection that ends takes its statements along

    std::vector<ResultSet> sets;
    qint64 written = -1; // rows, by all statements of the text together; -1 when none counted
    odbc::Notices notices;
    SQLRETURN result = SQL_SUCCESS; // of the execution
    int returned = 0;
    bool failed = false;
    bool cancelled() const { return cancelled_; }

private:
    bool check(SQLRETURN code); // takes the notices; false for an error
    bool bind(const std::vector<Parameter>& parameters, int firstMark);
    void start(const std::string& sql);
    void readResults(SQLRETURN code);
    void readSet(int columns);
    struct Bound {
        int offset, width; // of a column in the buffer of one row
    };
    bool readBlocks(ResultSet& set);
    bool appendBlock(ResultSet& set, const std::vector<Bound>& bound, int fetched, int rows, const char* buffer, const SQLLEN* lengths);
    bool readPieces(ResultSet& set, int firstLong);
    bool readValue(ResultSet& set, int column);
    bool isShortened(SQLLEN length, int width); // a value that didn't fit is an error, never stored again cut off
    bool tooLarge();

    std::shared_ptr<odbc::Handle> connection_; // stays as long as its driver is at work
    odbc::Handle statement_;
    std::atomic<bool> cancelled_ = false;
    std::vector<SQLLEN> indicators_;
};

/*
 * Runs one text through ODBC and collects all its results, row counts and notices in memory.
 * execute() and call() bind their parameters and go through start(), describeProcedure() asks the
 * catalogue, and all three end in readResults(), which hands a result with columns to readSet().
 * That picks block fetching when each column has a known width, and otherwise piecewise reading
 * from the first long column on. Values lie end to end in the set's block_, row by row, with their
 * end offsets in ends_. An error sets `failed`, which stops the reading and makes later runs on
 * the same object return at once.
 */
#include "database/statement.h"

#include <algorithm>
#include <cstring>

static constexpr int LongValue = 8000;      // bytes; longer ones are read in pieces
static constexpr int PieceSize = 64 * 1024; // bytes
static constexpr int BlockSize = 128 * 1024;
static constexpr int MostRows = 500; // read by one call
static constexpr int ShortValue = 16;

TRow::TRow(std::shared_ptr<odbc::Handle> connection, int timeoutSeconds)
    : connection_(std::move(connection)), statement_(SQL_HANDLE_STMT, *connection_) {
    // With no handle there is nothing to ask for notices, so one is made up. Its state begins with
    // 08, which readNotices() takes for a lost connection.
    if (!statement_) {
        notices.push_back({"08003", 0, "[Client]Not connected to a database."});
        failed = true;
        return;
    }
    SQLSetStmtAttr(statement_, SQL_ATTR_QUERY_TIMEOUT, SQLPOINTER(std::intptr_t(timeoutSeconds)), 0);
}

bool TRow::check(SQLRETURN code) {
    // Success can carry notices too, such as PRINT texts. An invalid handle fails without any,
    // since there is nothing to read them from.
    if (code == SQL_SUCCESS_WITH_INFO || code == SQL_ERROR) statement_.takeNotices(notices);
    if (code != SQL_ERROR && code != SQL_INVALID_HANDLE) return true;
    failed = true;
    return false;
}

void TRow::cancel() {
    // The flag goes first: the reading loops look at it between calls, so they also stop when
    // SQLCancel() comes while the driver is not at work.
    cancelled_ = true;
    SQLCancel(statement_);
}

// How many, where a text must go as wide text: the driver refuses letters that the server's own character set lacks, and nothing goes
// any more on that connection. A wide text has room for 4,000; longer ones go as they are.
static qsizetype wideLetters(const QByteArray& text) {
    if (std::ranges::all_of(text, [](char byte) { return uchar(byte) < 0x80; })) return 0;
    // Counted in UTF-16 units, as the server counts nvarchar, not in bytes: 4,000 Chinese letters
    // are 12,000 bytes of UTF-8 and still fit.
    const qsizetype letters = QString::fromUtf8(text).size();
    return letters <= 4000 ? letters : 0;
}

bool TRow::bind(const std::vector<Parameter>& parameters, int firstMark) {
    // The driver keeps the addresses of these entries until execution, so the vector gets its full
    // size before the first is bound and must not grow afterwards. Entries start as null; a
    // parameter with a value puts its length there.
    indicators_.assign(parameters.size() + 1, SQL_NULL_DATA);
    for (std::size_t i = 0; i < parameters.size(); ++i) {
        const Parameter& parameter = parameters[i];
        const qsizetype size = parameter.bytes.size();
        const bool isLong = size > LongValue;
        const qsizetype wide = parameter.binary ? 0 : wideLetters(parameter.bytes);
        // The order of the cases matters. A decimal is sent as text but declared with its digits,
        // and wide text comes before the test for length, because 12,000 bytes may be just 4,000
        // letters.
        const SQLSMALLINT type = parameter.digits   ? SQL_DECIMAL
                                 : wide             ? SQL_WVARCHAR
                                 : parameter.binary ? (isLong ? SQL_LONGVARBINARY : SQL_VARBINARY)
                                                    : (isLong ? SQL_LONGVARCHAR : SQL_VARCHAR);
        if (!parameter.null) indicators_[i] = size;
        // Whole, however long: FreeTDS can't ask for the last value of a procedure during its execution.
        const SQLPOINTER value = SQLPOINTER(parameter.bytes.constData());
        if (!check(SQLBindParameter(statement_, SQLUSMALLINT(firstMark + i), SQL_PARAM_INPUT, parameter.binary ? SQL_C_BINARY : SQL_C_CHAR,
                                    type,
                                    SQLULEN(parameter.digits ? parameter.digits
                                            : wide           ? wide
                                                             : std::max<qsizetype>(size, 1)),
                                    SQLSMALLINT(parameter.decimals), value, size, &indicators_[i])))
            return false;
    }
    return true;
}

void TRow::start(const std::string& sql) {
    result = SQLExecDirect(statement_, reinterpret_cast<SQLCHAR*>(const_cast<char*>(sql.data())), SQLINTEGER(sql.size()));
    readResults(result);
}

void TRow::stop() {
    // After a run that was read to its end no result is left open, so nothing is closed here.
    if ((failed || cancelled_) && statement_) SQLFreeStmt(statement_, SQL_CLOSE);
}

void TRow::execute(const std::string& sql, const std::vector<Parameter>& parameters) {
    // A blank text is no failure: it isn't sent, and `sets` and `written` stay as they were.
    if (failed || sql.find_first_not_of(" \t\r\n") == std::string::npos || !bind(parameters, 1)) return;
    start(sql);
}

void TRow::call(const std::string& sql, const std::vector<Parameter>& parameters) {
    // The driver writes into these two locals while results are read. start() returns after the
    // reading has ended, so they live long enough.
    SQLINTEGER value = 0;
    SQLLEN length = 0;
    if (failed || !bind(parameters, 2) ||
        !check(SQLBindParameter(statement_, 1, SQL_PARAM_OUTPUT, SQL_C_SLONG, SQL_INTEGER, 0, 0, &value, sizeof value, &length)))
        return;
    start(sql);
    returned = length == SQL_NULL_DATA ? 0 : value; // there once every result has been read
}

void TRow::describeProcedure(const std::string& name) {
    if (failed) return;
    // The null in place of a column name asks for all parameters.
    result = SQLProcedureColumns(statement_, nullptr, 0, nullptr, 0, reinterpret_cast<SQLCHAR*>(const_cast<char*>(name.data())),
                                 SQLSMALLINT(name.size()), nullptr, 0);
    readResults(result);
}

// Every result is read, also those that nobody asked for: the errors of later statements arrive with them.
void TRow::readResults(SQLRETURN code) {
    if (code == SQL_NO_DATA) { // a first statement that changed no row
        written = 0;
        code = SQLMoreResults(statement_);
    }
    for (; code != SQL_NO_DATA; code = SQLMoreResults(statement_)) {
        if (!check(code)) return;
        SQLSMALLINT columns = 0;
        if (!check(SQLNumResultCols(statement_, &columns))) return;
        if (columns > 0) {
            readSet(columns);
        } else {
            SQLLEN rows = -1;
            // The maximum lifts the initial -1 to 0 before adding: counts of 3 and 5 give 3, then
            // 8. A statement without a count reports -1 and is passed over, so `written` stays -1
            // if none counted.
            if (SQL_SUCCEEDED(SQLRowCount(statement_, &rows)) && rows >= 0) written = std::max<qint64>(written, 0) + rows;
        }
        if (failed) return;
    }
}

// Whoever looks at a type knows the plain numbers; wide texts are texts to him.
static int plainType(SQLSMALLINT type) {
    switch (type) {
    case SQL_TYPE_DATE: return SQL_DATE;
    case SQL_TYPE_TIME: return SQL_TIME;
    case SQL_TYPE_TIMESTAMP: return SQL_TIMESTAMP;
    case SQL_WCHAR:
    case SQL_GUID: return SQL_CHAR;
    case SQL_WVARCHAR: return SQL_VARCHAR;
    case SQL_WLONGVARCHAR: return SQL_LONGVARCHAR;
    default: return type;
    }
}

static bool isBinary(int type) { return type == SQL_BINARY || type == SQL_VARBINARY || type == SQL_LONGVARBINARY; }

// Bytes that hold any value of the column; 0 when there is no such number.
static int widthOf(const ResultSet::Column& column) {
    switch (column.type) {
    case SQL_LONGVARCHAR:
    case SQL_LONGVARBINARY: return 0;
    case SQL_CHAR:
    case SQL_VARCHAR: return column.size > 0 && column.size <= LongValue ? column.size * 3 + 1 : 0; // UTF-8
    case SQL_BINARY:
    case SQL_VARBINARY: return column.size > 0 && column.size <= LongValue ? column.size : 0;
    // The 4 leaves room for a sign, a point and the closing zero; the minimum of 40 also takes
    // dates and floats with exponents.
    default: return std::max(column.size + 4, 40); // numbers and dates
    }
}

void TRow::readSet(int columns) {
    ResultSet& set = sets.emplace_back();
    // Equal to `columns` as long as no long column is found. For a number, a long text and a
    // number it becomes 1, and the last number is read in pieces as well: many drivers allow
    // SQLGetData() only behind the last bound column, in rising order.
    int firstLong = columns;
    for (int i = 0; i < columns; ++i) {
        SQLCHAR name[256] = "";
        SQLSMALLINT nameLength = 0, type = 0, decimals = 0, nullable = 0;
        SQLULEN size = 0;
        if (!check(SQLDescribeCol(statement_, SQLUSMALLINT(i + 1), name, sizeof name, &nameLength, &type, &size, &decimals, &nullable)))
            return;
        set.columns_.push_back({QString::fromUtf8(reinterpret_cast<char*>(name)), plainType(type), int(std::min<SQLULEN>(size, 0x7fffffff)),
                                decimals, nullable != SQL_NO_NULLS});
        if (widthOf(set.columns_.back()) == 0) firstLong = std::min(firstLong, i);
    }
    const bool complete = firstLong == columns ? readBlocks(set) : readPieces(set, firstLong);
    // The bound buffers belonged to the function that has just returned. Without this, and without
    // going back to one row per fetch, the next result would be written into freed memory.
    SQLFreeStmt(statement_, SQL_UNBIND);
    SQLSetStmtAttr(statement_, SQL_ATTR_ROW_ARRAY_SIZE, SQLPOINTER(1), 0);
    if (!complete) failed = true;
}

// The fetched rows go behind the others. Room is made once for all of them, then it is plain copying.
bool TRow::appendBlock(ResultSet& set, const std::vector<Bound>& bound, int fetched, int rows, const char* buffer, const SQLLEN* lengths) {
    const std::size_t columns = bound.size();
    const qsizetype values = set.ends_.size();
    // First pass: check and measure everything before the set is touched, so a shortened value
    // leaves it as it was. The extra ShortValue is room for the last fixed-length copy, which may
    // write past its value; the final resize cuts it off.
    qsizetype used = set.block_.size(), needed = used + ShortValue;
    for (std::size_t i = 0; i < columns; ++i)
        for (int row = 0; row < fetched; ++row) {
            const SQLLEN length = lengths[i * rows + row];
            if (isShortened(length, bound[i].width)) return false;
            needed += std::max<SQLLEN>(length, 0);
        }
    if (needed > ResultSet::Largest) return tooLarge();
    if (needed > set.block_.capacity()) set.block_.reserve(std::max(needed, set.block_.capacity() * 2));
    set.block_.resize(needed);
    set.ends_.resize(values + fetched * columns);
    char* const to = set.block_.data();
    quint32* end = set.ends_.data() + values;
    for (int row = 0; row < fetched; ++row)
        for (std::size_t i = 0; i < columns; ++i) {
            const SQLLEN length = lengths[i * rows + row];
            // Columns lie one after the other in the buffer, each with room for `rows` values.
            // With 384 rows, a column at offset 40 and 301 wide has its row 2 at 40 * 384 + 2 *
            // 301 = 15962.
            const char* from = buffer + std::size_t(bound[i].offset) * rows + std::size_t(row) * bound[i].width;
            if (length == SQL_NULL_DATA) {
                *end++ = quint32(used) | ResultSet::NullMark;
                continue;
            }
            if (length <= ShortValue)
                std::memcpy(to + used, from, ShortValue); // a fixed length costs one instruction; both have the room
            else
                std::memcpy(to + used, from, length);
            *end++ = quint32(used += length);
        }
    set.block_.resize(used);
    return true;
}

// Many rows by one call, into arrays that are bound once.
bool TRow::readBlocks(ResultSet& set) {
    const int columns = set.columnCount();
    std::vector<Bound> bound;
    int rowWidth = 0;
    for (const ResultSet::Column& column : set.columns_) {
        bound.push_back({rowWidth, widthOf(column)});
        rowWidth += bound.back().width;
    }
    // A number (40) and a varchar(100) (301) make 341 bytes a row, so 131072 / 341 = 384 rows are
    // fetched at once. Narrow rows stop at 500, and a row wider than the block still gets 1. The
    // width can't be 0, as readSet() sends such columns to readPieces().
    const int rows = std::clamp(BlockSize / rowWidth, 1, MostRows);
    // The addition at the end lets the copy of a short last value read its full 16 bytes inside
    // the buffer.
    std::unique_ptr<char[]> buffer(new char[std::size_t(rows) * rowWidth + ShortValue]);
    std::vector<SQLLEN> lengths(std::size_t(rows) * columns);
    std::vector<SQLUSMALLINT> states(rows);
    SQLULEN fetched = 0;
    SQLSetStmtAttr(statement_, SQL_ATTR_ROW_ARRAY_SIZE, SQLPOINTER(std::intptr_t(rows)), 0);
    SQLSetStmtAttr(statement_, SQL_ATTR_ROW_STATUS_PTR, states.data(), 0);
    SQLSetStmtAttr(statement_, SQL_ATTR_ROWS_FETCHED_PTR, &fetched, 0);
    for (int i = 0; i < columns; ++i)
        if (!check(SQLBindCol(statement_, SQLUSMALLINT(i + 1), isBinary(set.columns_[i].type) ? SQL_C_BINARY : SQL_C_CHAR,
                              buffer.get() + std::size_t(bound[i].offset) * rows, bound[i].width, lengths.data() + std::size_t(i) * rows)))
            return false;

    bool complete = true;
    while (complete) {
        const SQLRETURN code = SQLFetch(statement_);
        if (code == SQL_NO_DATA) break;
        if (!check(code) || cancelled_) {
            complete = false;
            break;
        }
        complete = appendBlock(set, bound, int(fetched), rows, buffer.get(), lengths.data());
        // When just some rows of a block fail, SQLFetch() reports success with info and check()
        // lets it pass. Their states are the one place where it shows.
        for (SQLULEN row = 0; row < fetched; ++row) complete = complete && states[row] != SQL_ROW_ERROR;
    }
    SQLSetStmtAttr(statement_, SQL_ATTR_ROW_STATUS_PTR, nullptr, 0);
    SQLSetStmtAttr(statement_, SQL_ATTR_ROWS_FETCHED_PTR, nullptr, 0);
    return complete;
}

// Row by row: from the first long column on, values are asked for one after the other.
bool TRow::readPieces(ResultSet& set, int firstLong) {
    std::vector<std::string> buffers(firstLong);
    std::vector<SQLLEN> lengths(firstLong + 1);
    for (int i = 0; i < firstLong; ++i) {
        buffers[i].resize(widthOf(set.columns_[i]));
        if (!check(SQLBindCol(statement_, SQLUSMALLINT(i + 1), isBinary(set.columns_[i].type) ? SQL_C_BINARY : SQL_C_CHAR,
                              buffers[i].data(), SQLLEN(buffers[i].size()), &lengths[i])))
            return false;
    }
    for (;;) {
        const SQLRETURN code = SQLFetch(statement_);
        if (code == SQL_NO_DATA) return true;
        if (!check(code) || cancelled_) return false;
        // Tested once a row, with a piece to spare for each column. A long value that needs more
        // than its first piece is tested again in readValue().
        if (set.block_.size() > ResultSet::Largest - PieceSize * (set.columnCount() + 1)) return tooLarge();
        for (int i = 0; i < set.columnCount(); ++i) {
            if (i >= firstLong) {
                if (!readValue(set, i)) return false;
            } else if (lengths[i] == SQL_NULL_DATA) {
                set.ends_.push_back(quint32(set.block_.size()) | ResultSet::NullMark);
            } else if (isShortened(lengths[i], int(buffers[i].size()))) {
                return false;
            } else {
                set.block_.append(buffers[i].data(), lengths[i]);
                set.ends_.push_back(quint32(set.block_.size()));
            }
        }
    }
}

bool TRow::isShortened(SQLLEN length, int width) {
    // A negative length other than SQL_NULL_DATA means that the driver doesn't know the full size,
    // so the value may be cut off as well.
    if (length <= width && (length >= 0 || length == SQL_NULL_DATA)) return false;
    notices.push_back({"22001", 0, "[Client]A value is longer than its column."});
    return true;
}

bool TRow::tooLarge() {
    notices.push_back({"HY001", 0, "[Client]The result is too large to be shown."});
    return false;
}

bool TRow::readValue(ResultSet& set, int column) {
    const bool binary = isBinary(set.columns_[column].type);
    const qsizetype start = set.block_.size();
    qsizetype room = PieceSize;
    for (;;) {
        const qsizetype used = set.block_.size();
        set.block_.resize(used + room);
        SQLLEN length = 0;
        const SQLRETURN code = SQLGetData(statement_, SQLUSMALLINT(column + 1), binary ? SQL_C_BINARY : SQL_C_CHAR,
                                          set.block_.data() + used, SQLLEN(room), &length);
        // SQL_NO_DATA after earlier pieces means that the value ended exactly there: it is kept.
        // Null counts only if nothing was read before.
        if (!SQL_SUCCEEDED(code) || length == SQL_NULL_DATA) {
            set.block_.resize(used);
            if (code != SQL_NO_DATA && !SQL_SUCCEEDED(code)) return check(code);
            set.ends_.push_back(quint32(used) | (length == SQL_NULL_DATA && used == start ? ResultSet::NullMark : 0));
            return true;
        }
        const qsizetype most = binary ? room : room - 1; // a text ends with a zero byte
        const bool more = length == SQL_NO_TOTAL || length > most;
        set.block_.resize(used + (more ? most : length));
        if (!more) {
            set.ends_.push_back(quint32(set.block_.size()));
            return true;
        }
        // The length tells what was left before this call, so the rest fits one more: of 100,000
        // bytes of text the first call brings 65,535, and the next gets room for 34,465 and the
        // zero byte. Without a total the room stays the same and the loop goes on.
        if (length != SQL_NO_TOTAL) room = length - most + 1;
        if (cancelled_) return false;
        if (set.block_.size() + room > ResultSet::Largest) return tooLarge();
    }
}

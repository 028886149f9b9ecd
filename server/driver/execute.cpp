/*
 * Runs statement texts with their parameters and presents what comes back one result at a time.
 * runWithParameters walks the parameter sets, runOnce reads the program's buffers into engine
 * parameters, and run starts the batch. runAhead then pulls from the batch into the events queue
 * up to rows or the end, and takeEvent turns one queued event into the visible count, rows and
 * diagnostics. For values sent in pieces runOnce stops with SQL_NEED_DATA, and SQLParamData and
 * SQLPutData gather them before run is called.
 */
#include "driver/handles.h"
#include "driver/markers.h"
#include "driver/sql_types.h"
#include "driver/texts.h"

#include <algorithm>
#include <utility>

// Running texts: their parameters, their results one after the other.

namespace driver {

using engine::Batch;
using engine::Parameter;

namespace {

// A buffer's address for one set of parameters or one row of an array.
template <class T>
T* placeOf(T* start, const Descriptor& descriptor, SQLULEN index, std::size_t step) {
    // Null stays null whatever the index or offset, so callers can test the result to see whether
    // a buffer was given.
    if (!start) return nullptr;
    // With a bindType of 24, index 2 lies 48 bytes on whatever the step; with bindType 0 and a
    // step of 4 it lies 8 bytes on. The offset is added once, not per index.
    auto* at = reinterpret_cast<char*>(start) + index * (descriptor.bindType ? descriptor.bindType : step);
    return reinterpret_cast<T*>(at + (descriptor.offset ? *descriptor.offset : 0));
}

// A program may announce the length ahead by subtracting it from the offset: with the offset at
// -100, a length of 20 arrives as -120.
bool isSentLater(SQLLEN length) { return length == SQL_DATA_AT_EXEC || length <= SQL_LEN_DATA_AT_EXEC_OFFSET; }

SQLSMALLINT cTypeOf(const Binding& binding) { return binding.cType == SQL_C_DEFAULT ? defaultCType(binding.sqlType) : binding.cType; }

// Distance between array elements when each buffer is bound by itself. A negative room counts as
// 0, so that the cast to an unsigned type cannot make it huge.
std::size_t stepOf(const Binding& binding) {
    const std::size_t fixed = sizeOfType(cTypeOf(binding));
    return fixed ? fixed : static_cast<std::size_t>(std::max<SQLLEN>(binding.room, 0));
}

// A return value is bound as an output like any other; isReturn, which runOnce can pass only for
// the first marker, tells the two apart. An input binding stays In even there.
Parameter::Direction directionOf(const Binding& binding, bool isReturn) {
    switch (binding.direction) {
    case SQL_PARAM_OUTPUT: return isReturn ? Parameter::Direction::Return : Parameter::Direction::Out;
    case SQL_PARAM_INPUT_OUTPUT: return isReturn ? Parameter::Direction::Return : Parameter::Direction::InOut;
    default: return Parameter::Direction::In;
    }
}

} // namespace

// Forgets the current result but leaves the batch and the queued events alone, so that moreResults
// can go on from there. rows and columns may point into kept, so they are cleared with it. A count
// of -1 means that none is known.
void Statement::drop() {
    rows = nullptr;
    columns = nullptr;
    kept.reset();
    onRow = false;
    rowNumber = fetched = rowsRead = 0;
    reading = 0;
    progress = {};
    count = -1;
}

// Ends the execution altogether: afterwards there is neither a batch nor a queued event, and
// results nobody fetched are gone.
void Statement::close() {
    drop();
    if (batch) { // a server runs a text to its end whether or not the program reads every result
        const Running mark(*this);
        while (batch) runAhead();
        clear();
    }
    events.clear();
    eventAt = 0;
}

// Presents rows the driver already holds as if a text had given them. close has to come first,
// because it resets kept. A text prepared earlier can no longer be executed without preparing it
// again.
void Statement::show(std::unique_ptr<KeptRows> answer) {
    close();
    kept = std::move(answer);
    rows = kept.get();
    columns = &kept->columns();
    prepared = false;
}

// Runs the text up to the next rows, or to its end. What it gives on the way waits in `events`.
void Statement::runAhead() {
    // Earlier diagnostics are set aside so that add collects only what belongs to the current
    // event; the swap at the end brings them back.
    std::vector<Diagnostic> before;
    before.swap(diagnostics);
    // Counts and errors that do not stop the text keep the loop going, rows end it. Two updates
    // and a select thus queue two counts and the rows in one pass.
    for (bool on = true; on;) {
        Event event;
        bool done = false;
        try {
            event.result = batch->next();
            // Noted before the outputs are written: if giveOutputs throws, the handler sees that
            // the batch is finished and does not ask it for more.
            done = event.result == Batch::Result::Done;
            on = event.result == Batch::Result::Count;
            if (on)
                event.count = batch->count();
            else if (done)
                event.failed = !giveOutputs();
        } catch (const engine::Error& error) {
            add(error.message);
            event.failed = true;
            on = !done && !error.message.isStop();
            if (!on) event.result = Batch::Result::Done;
        }
        for (const engine::Message& message : connection.session->takeMessages()) add(message);
        event.said.swap(diagnostics);
        const bool ended = !on && event.result == Batch::Result::Done;
        // Nobody reads thousands of counts and errors; a loop that makes them goes on without a trace.
        if (on && events.size() >= 1000) continue;
        // A plain end with nothing to say leaves no event; run takes the empty queue for success,
        // moreResults for the end of the results.
        if (event.failed || !ended || !event.said.empty()) events.push_back(std::move(event));
        // At rows the batch must stay, since takeEvent reads them from it. A null batch tells the
        // other methods that nothing more will come.
        if (ended) batch.reset();
    }
    diagnostics.swap(before);
}

// The next thing the text gave becomes what the program sees.
SQLRETURN Statement::takeEvent() {
    if (eventAt == events.size()) return SQL_NO_DATA;
    Event& event = events[eventAt++];
    const bool informed = !event.said.empty();
    // Messages are passed on before the result is judged, so a failed event gives its reasons too.
    for (Diagnostic& one : event.said) diagnostics.push_back(std::move(one));
    if (event.failed) return SQL_ERROR;
    count = event.count;
    if (event.result == Batch::Result::Rows) {
        rows = &batch->rows();
        // A cursor that can do more than move forward needs its rows at hand, so they are copied,
        // up to maxRows, where 0 sets no limit. columns is taken afterwards, from whichever set
        // rows then points at.
        if (cursorType != SQL_CURSOR_FORWARD_ONLY) {
            kept = std::make_unique<KeptRows>(rows->columns());
            kept->addAll(*rows, maxRows ? maxRows : SIZE_MAX);
            rows = kept.get();
        }
        columns = &rows->columns();
    }
    return informed ? SQL_SUCCESS_WITH_INFO : SQL_SUCCESS;
}

SQLRETURN Statement::run(std::string_view sql, std::vector<Parameter> values) {
    close();
    // A database that was moved away, or replaced by its backup, is a server that went down: what is done now would be
    // lost without a word.
    if (!connection.session->isOpen()) return fail("08S01", "Communication link failure");
    const Running mark(*this);
    // Worked out now because values is moved into the session below.
    const bool answers = std::ranges::any_of(values, [](const Parameter& p) { return p.direction != Parameter::Direction::In; });
    // The cap keeps the program's unsigned number within the range of int.
    connection.session->setTimeout(static_cast<int>(std::min<SQLULEN>(timeout, 1'000'000)));
    batch = connection.session->run(sql, std::move(values));
    runAhead();
    if (events.empty()) return SQL_SUCCESS;
    // A call whose output values are read right behind it must not hide its errors in later results.
    const bool failed = answers && !batch && std::ranges::any_of(events, [](const Event& e) { return e.failed; });
    const SQLRETURN result = takeEvent();
    // A first result that changed 0 rows, such as an UPDATE that matches nothing, becomes
    // SQL_NO_DATA, as ODBC 3 has it; with messages it stays SQL_SUCCESS_WITH_INFO.
    if (result != SQL_ERROR && !failed) return count == 0 && result == SQL_SUCCESS ? SQL_NO_DATA : result;
    // The driver manager lets nobody ask for the results behind an error, so their errors come with it.
    while (batch || eventAt < events.size()) {
        // Each round either empties one queued event or drives the batch on, until both are used
        // up. Only the messages survive; counts and rows are passed over.
        if (eventAt < events.size()) {
            for (Diagnostic& one : events[eventAt++].said) diagnostics.push_back(std::move(one));
        } else
            runAhead();
    }
    // Messages were appended event by event, so an error may stand behind a notice. The partition
    // brings errors to the front and keeps the order within both groups.
    std::stable_partition(diagnostics.begin(), diagnostics.end(), [](const Diagnostic& d) { return d.message.severity > 10; });
    // takeEvent may already have shown a count or rows, which a failed execution must not leave
    // behind.
    drop();
    return SQL_ERROR;
}

// drop comes first because rows may point into the batch, which is about to move on. The batch
// runs further only when the queue is used up; the queue and its index are then reset together.
SQLRETURN Statement::moreResults() {
    drop();
    if (eventAt == events.size() && batch) {
        events.clear();
        eventAt = 0;
        const Running mark(*this);
        runAhead();
    }
    return takeEvent();
}

// Writes output values into the program's buffers once the batch is done. Values stand in marker
// order from 0, so value i belongs to binding i + 1. A cut value only warns, while one that cannot
// be converted makes the final event fail.
bool Statement::giveOutputs() {
    const std::vector<Parameter>& values = batch->parameters();
    for (std::size_t i = 0; i < values.size() && i + 1 < parameters->bindings.size(); ++i) {
        const Binding& binding = parameters->bindings[i + 1];
        if (values[i].direction == Parameter::Direction::In || !binding.bound || !binding.data) continue;
        // writeColumn reads from rows, so the value is wrapped in a set of one row and one column,
        // and next moves onto that row.
        KeptRows one({engine::Column{"", values[i].type}});
        one.add({Cell(values[i].value, values[i].type)});
        one.next();
        // At index 0 the step has no effect, so 0 is passed for it; the bind offset still applies.
        const Buffer buffer{cTypeOf(binding), placeOf(static_cast<char*>(binding.data), *parameters, 0, 0), binding.room,
                            placeOf(binding.length, *parameters, 0, 0), placeOf(binding.indicator, *parameters, 0, 0)};
        switch (writeColumn(one, 0, values[i].type, buffer)) {
        case Outcome::Whole:
        case Outcome::NoIndicator: break;
        case Outcome::Cut:
        case Outcome::Rounded: add("01004", "String data, right truncated"); break;
        default: add("22018", "Invalid character value for cast specification"); return false;
        }
    }
    return true;
}

// Builds the values of one parameter set, counted from 0, and runs the text with them.
SQLRETURN Statement::runOnce(const std::string& sql, SQLULEN set) {
    const int markers = countMarkers(sql);
    const bool isReturn = markers && returnsValue(sql);
    std::vector<Parameter> values;
    waiting.clear();
    for (int i = 0; i < markers; ++i) {
        const auto number = static_cast<SQLUSMALLINT>(i + 1);
        if (parameters->bindings.size() <= number || !parameters->bindings[number].bound)
            return fail("07002", "COUNT field incorrect or syntax error");
        const Binding& binding = parameters->bindings[number];
        Parameter value;
        value.type = typeFromSql(binding.sqlType, binding.size, binding.digits);
        value.direction = directionOf(binding, isReturn && i == 0);
        const std::size_t step = stepOf(binding);
        const SQLLEN* const length = placeOf(binding.length, *parameters, set, sizeof(SQLLEN));
        const SQLLEN* const indicator = placeOf(binding.indicator, *parameters, set, sizeof(SQLLEN));
        // A null is told by the indicator, a length by the length pointer; without either, the
        // data counts as ending in a null character. After SQLBindParameter both pointers are the
        // same variable.
        const SQLLEN said = indicator && *indicator == SQL_NULL_DATA ? SQL_NULL_DATA : length ? *length : SQL_NTS;
        // The buffer of a pure output is not read. Such a parameter, like a null one, keeps the
        // default value.
        if (binding.direction != SQL_PARAM_OUTPUT) {
            if (isSentLater(said))
                waiting.push_back(number);
            else if (said != SQL_NULL_DATA && binding.data) {
                // Binary data may contain zero bytes, so it cannot be measured by its end; the
                // whole buffer is taken.
                const SQLLEN size = cTypeOf(binding) == SQL_C_BINARY && said == SQL_NTS ? binding.room : said;
                const void* const data = placeOf(static_cast<char*>(binding.data), *parameters, set, step);
                if (value.type.isText() || value.type.isBinary()) // the value says how long it is; nothing is cut here
                    value.type.length = engine::DataType::Max;
                value.value = readValue(cTypeOf(binding), data, size, value.type);
            }
        }
        values.push_back(std::move(value));
    }
    // The values already read are kept with the text until SQLParamData has filled the gaps and
    // calls run itself.
    if (!waiting.empty()) {
        sending = std::move(values);
        waitingText = sql;
        waitingAt = 0;
        waitingStarted = false;
        return SQL_NEED_DATA;
    }
    return run(sql, std::move(values));
}

namespace {

// The sets of one execution are stored together, or not at all when one of them fails and nobody asks which.
class Together {
public:
    // When not wanted, the session pointer stays null and the object does nothing.
    Together(engine::Session& session, bool wanted) : session_(wanted ? &session : nullptr) {
        if (wanted) session.setAutocommit(false);
    }
    // Leaving early, by a return or an exception, undoes the sets.
    ~Together() { end(false); }
    Together(const Together&) = delete;
    Together& operator=(const Together&) = delete;
    void end(bool keep) {
        if (!session_) return;
        // Emptying the pointer makes end work once, so the destructor cannot undo what end(true)
        // has kept.
        engine::Session& session = *std::exchange(session_, nullptr);
        session.setAutocommit(true);
        session.endTransaction(keep);
    }

private:
    engine::Session* session_;
};

} // namespace

SQLRETURN Statement::runWithParameters(const std::string& sql) {
    const SQLULEN sets = std::max<SQLULEN>(parameters->arraySize, 1);
    if (sets == 1) {
        const SQLRETURN result = runOnce(sql, 0);
        if (parameterFacts.processed) *parameterFacts.processed = 1;
        if (parameterFacts.status) parameterFacts.status[0] = result == SQL_ERROR ? SQL_PARAM_ERROR : SQL_PARAM_SUCCESS;
        return result;
    }
    close();
    // A transaction is made around the sets only if the program commits automatically and none is
    // open; otherwise the program's own transaction decides.
    Together together(*connection.session, connection.autocommit && !connection.session->inTransaction());
    SQLULEN good = 0;
    SQLLEN changed = 0;
    for (SQLULEN set = 0; set < sets; ++set) {
        // A set marked to be ignored is not run but counts as good below.
        const bool skip = parameters->operations && parameters->operations[set] == SQL_PARAM_IGNORE;
        const SQLRETURN result = skip ? SQLRETURN(SQL_SUCCESS) : runOnce(sql, set);
        // Sending values in pieces works for a single set only; this return also rolls back the
        // sets already run.
        if (result == SQL_NEED_DATA) return fail("HYC00", "Optional feature not implemented");
        const bool failed = result == SQL_ERROR;
        good += !failed;
        changed += std::max<SQLLEN>(count, 0);
        if (parameterFacts.status) parameterFacts.status[set] = failed ? SQL_PARAM_ERROR : skip ? SQL_PARAM_UNUSED : SQL_PARAM_SUCCESS;
        if (parameterFacts.processed) *parameterFacts.processed = set + 1;
        // Diagnostics gather over the sets, so those without a row come from the set just run and
        // get its number, counted from 1.
        for (Diagnostic& one : diagnostics)
            if (one.row == SQL_NO_ROW_NUMBER) one.row = static_cast<SQLLEN>(set + 1);
    }
    // Sets that report 2, -1 and 3 add up to 5. If the last one left rows to read, its own count
    // stays.
    if (!rows) count = changed;
    // Without a status array the program could not learn which set failed, so one failure in three
    // undoes the other two. With the array the good ones are kept, and the call still succeeds
    // with info if there was at least one.
    together.end(good == sets || parameterFacts.status);
    if (good == sets) return diagnostics.empty() ? SQL_SUCCESS : SQL_SUCCESS_WITH_INFO;
    return good && parameterFacts.status ? SQL_SUCCESS_WITH_INFO : SQL_ERROR;
}

namespace {

template <class Character>
SQLRETURN execute(SQLHANDLE handle, const Character* text, SQLINTEGER length) {
    return guarded<Statement>(handle, [&](Statement& s) {
        // A direct execution ends the prepared state, so SQLExecute then needs a new SQLPrepare.
        s.prepared = false;
        return s.runWithParameters(textFrom(text, length));
    });
}

// The text is only stored here, so mistakes in it show up when it is executed or described.
template <class Character>
SQLRETURN prepare(SQLHANDLE handle, const Character* text, SQLINTEGER length) {
    return guarded<Statement>(handle, [&](Statement& s) {
        s.close();
        s.text = textFrom(text, length);
        s.prepared = true;
        s.isDescribed = false;
        return SQLRETURN(SQL_SUCCESS);
    });
}

// What has been sent for the waiting parameter becomes its value.
void takeSent(Statement& s) {
    // Markers count from 1 but sending from 0: marker 3 fills sending[2].
    const SQLUSMALLINT number = s.waiting[s.waitingAt];
    const Binding& binding = s.parameters->bindings[number];
    Parameter& parameter = s.sending[number - 1u];
    // No SQLPutData call at all counts as null, while a call with length 0 gives an empty value
    // for types without a fixed size.
    if (s.sentNull || !s.sentAny) {
        parameter.value = {};
        return;
    }
    const SQLSMALLINT type = cTypeOf(binding);
    if (parameter.type.isText() || parameter.type.isBinary()) parameter.type.length = engine::DataType::Max;
    parameter.value = readValue(type, s.sent.data(), static_cast<SQLLEN>(s.sent.size()), parameter.type);
}

} // namespace

} // namespace driver

using driver::guarded;
using driver::Statement;

extern "C" {

SQLRETURN SQL_API SQLExecDirect(SQLHSTMT statement, SQLCHAR* text, SQLINTEGER length) { return driver::execute(statement, text, length); }
SQLRETURN SQL_API SQLExecDirectW(SQLHSTMT statement, SQLWCHAR* text, SQLINTEGER length) { return driver::execute(statement, text, length); }
SQLRETURN SQL_API SQLPrepare(SQLHSTMT statement, SQLCHAR* text, SQLINTEGER length) { return driver::prepare(statement, text, length); }
SQLRETURN SQL_API SQLPrepareW(SQLHSTMT statement, SQLWCHAR* text, SQLINTEGER length) { return driver::prepare(statement, text, length); }

SQLRETURN SQL_API SQLExecute(SQLHSTMT statement) {
    return guarded<Statement>(
        statement, [](Statement& s) { return s.prepared ? s.runWithParameters(s.text) : s.fail("HY010", "Function sequence error"); });
}

SQLRETURN SQL_API SQLMoreResults(SQLHSTMT statement) {
    return guarded<Statement>(statement, [](Statement& s) { return s.moreResults(); });
}

SQLRETURN SQL_API SQLNumParams(SQLHSTMT statement, SQLSMALLINT* count) {
    return guarded<Statement>(statement, [&](Statement& s) {
        if (count) *count = static_cast<SQLSMALLINT>(driver::countMarkers(s.text));
        return SQLRETURN(SQL_SUCCESS);
    });
}

SQLRETURN SQL_API SQLDescribeParam(SQLHSTMT statement, SQLUSMALLINT number, SQLSMALLINT* type, SQLULEN* size, SQLSMALLINT* digits,
                                   SQLSMALLINT* nullable) {
    return guarded<Statement>(statement, [&](Statement& s) {
        const std::vector<engine::DataType> markers = s.connection.session->describeMarkers(s.text);
        if (number < 1 || number > markers.size()) return s.fail("07009", "Invalid descriptor index");
        engine::DataType marker = markers[number - 1u];
        const bool isMax = marker.length == engine::DataType::Max && !marker.isLong();
        if (isMax) marker.length = 1; // a varchar still, since nothing can be compared with a text
        driver::TypeFacts facts = driver::factsOf(marker);
        // The length of 1 served only to choose the type; a size of 0 is how SQL Server drivers
        // describe a max type.
        if (isMax) facts.size = 0;
        if (type) *type = facts.sqlType;
        if (size) *size = facts.size;
        if (digits) *digits = facts.digits;
        if (nullable) *nullable = SQL_NULLABLE;
        return SQLRETURN(SQL_SUCCESS);
    });
}

SQLRETURN SQL_API SQLBindParameter(SQLHSTMT statement, SQLUSMALLINT number, SQLSMALLINT direction, SQLSMALLINT cType, SQLSMALLINT sqlType,
                                   SQLULEN size, SQLSMALLINT digits, SQLPOINTER data, SQLLEN room, SQLLEN* length) {
    return guarded<Statement>(statement, [&](Statement& s) {
        if (number < 1) return s.fail("07009", "Invalid descriptor index");
        // The one length pointer serves as indicator too, so runOnce finds both lengths and
        // SQL_NULL_DATA through it.
        s.parameters->at(number) = {cType, data, room, length, length, direction, sqlType, size, digits, true};
        return SQLRETURN(SQL_SUCCESS);
    });
}

// The first call opens the first waiting parameter, and each later one closes the current and
// opens the next. With 2 and 5 waiting, the first call hands out the token of 2, the second stores
// 2 and hands out that of 5, and the third stores 5 and runs the text.
SQLRETURN SQL_API SQLParamData(SQLHSTMT statement, SQLPOINTER* token) {
    return guarded<Statement>(statement, [&](Statement& s) {
        if (s.waitingAt >= s.waiting.size()) return s.fail("HY010", "Function sequence error");
        if (s.waitingStarted) {
            driver::takeSent(s);
            ++s.waitingAt;
        }
        s.waitingStarted = true;
        s.sentNull = s.sentAny = false;
        s.sent.clear();
        if (s.waitingAt < s.waiting.size()) {
            // The token is the bound data address. It is not read for a waiting input, so a
            // program may bind any value by which it recognises the parameter.
            if (token) *token = s.parameters->bindings[s.waiting[s.waitingAt]].data;
            return SQLRETURN(SQL_NEED_DATA);
        }
        // Emptied before the run, because SQLCancel takes a filled list to mean that nothing is
        // running yet.
        s.waiting.clear();
        s.waitingAt = 0;
        return s.run(s.waitingText, std::move(s.sending));
    });
}

SQLRETURN SQL_API SQLPutData(SQLHSTMT statement, SQLPOINTER data, SQLLEN length) {
    return guarded<Statement>(statement, [&](Statement& s) {
        if (!s.waitingStarted || s.waitingAt >= s.waiting.size()) return s.fail("HY010", "Function sequence error");
        s.sentAny = true;
        if (length == SQL_NULL_DATA) {
            s.sentNull = true;
            return SQLRETURN(SQL_SUCCESS);
        }
        const SQLSMALLINT type = driver::cTypeOf(s.parameters->bindings[s.waiting[s.waitingAt]]);
        auto size = static_cast<std::size_t>(length);
        // A fixed size overrides whatever length the program passed. Otherwise SQL_NTS is
        // measured, for wide text in units and then turned into bytes: 3 units of 2 bytes make 6.
        if (const std::size_t fixed = driver::sizeOfType(type))
            size = fixed;
        else if (length == SQL_NTS && type == SQL_C_WCHAR) {
            for (size = 0; static_cast<SQLWCHAR*>(data)[size];) ++size;
            size *= sizeof(SQLWCHAR);
        } else if (length == SQL_NTS)
            size = std::strlen(static_cast<const char*>(data));
        else if (length < 0)
            return s.fail("HY090", "Invalid string or buffer length");
        // Pieces are joined in the order of the calls until the next SQLParamData takes them.
        if (data) s.sent.append(static_cast<const char*>(data), size);
        return SQLRETURN(SQL_SUCCESS);
    });
}

// Comes from any thread while the statement runs, so it touches nothing but the session's own switch.
SQLRETURN SQL_API SQLCancel(SQLHSTMT statement) {
    auto& s = driver::as<Statement>(statement);
    // While values are awaited there is no run to interrupt; clearing the list makes the next
    // SQLParamData or SQLPutData fail with HY010.
    if (!s.waiting.empty()) {
        s.waiting.clear();
        s.waitingStarted = false;
        return SQL_SUCCESS;
    }
    if (s.running) s.connection.session->cancel();
    return SQL_SUCCESS;
}

} // extern "C"

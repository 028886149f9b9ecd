/*
 * Registers a full-text tokenizer named "words" on one database connection. It wraps SQLite's own
 * unicode61: breakUp lets that one split the text with tell as its callback, and tell passes each
 * token on to the real receiver, lengthened by the signs that signsBehind counts after it. A Call
 * on the stack carries the receiver and the text through the inner tokenizer.
 */
#include "engine/translator/full_text.h"

#include "engine/errors.h"

#include <cctype>
#include <memory>
#include <sqlite3.h>
#include <string>

// How full-text indexes find the words of a text: as SQLite does, but "C++" and "C#" are words too.

namespace engine {
namespace {

struct Breaker {
    fts5_tokenizer inner{};
    Fts5Tokenizer* words = nullptr;
    // words stays null until the inner xCreate succeeds, so a half-made Breaker can be dropped in
    // create.
    ~Breaker() {
        if (words) inner.xDelete(words);
    }
};

struct Call {
    void* context;
    int (*tell)(void*, int, const char*, int, int, int);
    const char* text;
    int size;
    std::string word;
};

int create(void* api, const char** arguments, int count, Fts5Tokenizer** made) {
    auto breaker = std::make_unique<Breaker>();
    void* context = nullptr;
    auto* const known = static_cast<fts5_api*>(api);
    int code = known->xFindTokenizer(known, "unicode61", &context, &breaker->inner);
    if (code == SQLITE_OK) code = breaker->inner.xCreate(context, arguments, count, &breaker->words);
    // Ownership passes to SQLite only on success; destroy takes it back.
    if (code == SQLITE_OK) *made = reinterpret_cast<Fts5Tokenizer*>(breaker.release());
    return code;
}

void destroy(Fts5Tokenizer* breaker) { delete reinterpret_cast<Breaker*>(breaker); }

int tell(void* context, int flags, const char* word, int size, int start, int end) {
    Call& call = *static_cast<Call*>(context);
    const int signs = signsBehind({call.text, static_cast<std::size_t>(call.size)}, static_cast<std::size_t>(end));
    if (signs == 0) return call.tell(call.context, flags, word, size, start, end);
    // The signs come from the text itself, as the inner tokenizer leaves them out, and the end
    // offset moves along with them.
    call.word.assign(word, static_cast<std::size_t>(size)).append(call.text + end, static_cast<std::size_t>(signs));
    return call.tell(call.context, flags, call.word.data(), size + signs, start, end + signs);
}

int breakUp(Fts5Tokenizer* breaker, void* context, int flags, const char* text, int size,
            int (*xToken)(void*, int, const char*, int, int, int)) {
    const Breaker& own = *reinterpret_cast<Breaker*>(breaker);
    Call call{context, xToken, text, size, {}};
    return own.inner.xTokenize(own.words, &call, flags, text, size, tell);
}

} // namespace

int signsBehind(std::string_view text, std::size_t end) {
    const auto isLetter = [&](std::size_t place) { return std::isalnum(static_cast<unsigned char>(text[place])) || (text[place] & 0x80); };
    // Only one-letter words take signs: "C++" gives 2, "abc++" gives 0.
    if (end == 0 || !isLetter(end - 1) || (end > 1 && isLetter(end - 2))) return 0; // they name languages: C++, F#
    std::size_t at = end;
    while (at < text.size() && (text[at] == '+' || text[at] == '#')) ++at;
    // A letter or digit right behind the signs cancels them, so "a+b" stays two words.
    return at < text.size() && isLetter(at) ? 0 : static_cast<int>(at - end);
}

void registerWordBreaker(sqlite3* database) {
    fts5_api* api = nullptr;
    sqlite3_stmt* asking = nullptr;
    if (sqlite3_prepare_v2(database, "SELECT fts5(?1)", -1, &asking, nullptr) == SQLITE_OK) {
        sqlite3_bind_pointer(asking, 1, &api, "fts5_api_ptr", nullptr);
        sqlite3_step(asking);
    }
    sqlite3_finalize(asking);
    if (!api) throw failure(7609, "Full-Text Search is not installed, or a full-text component cannot be loaded.");
    fts5_tokenizer words{create, destroy, breakUp};
    // api is also the context, through which create finds unicode61.
    api->xCreateTokenizer(api, "words", api, &words, nullptr);
}

} // namespace engine

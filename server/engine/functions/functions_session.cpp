/*
 * Tells a query about its session and supplies new identifiers, password hashes and SHA-256. The
 * session functions read SessionFacts at each call, so they follow changes made there.
 * hashedPassword and passwordMatches wrap libsodium and serve both the SQL functions here and
 * callers outside.
 */
#include "engine/errors.h"
#include "engine/functions/function_support.h"
#include "engine/functions/functions.h"
#include "engine/values/text_order.h"

#include <array>
#include <sodium.h>

namespace engine {

namespace {

// Taking the member as a template argument makes one callback per text fact without further code.
template <std::string SessionFacts::*fact>
void tell(sqlite3_context* c, int, sqlite3_value**) {
    give(c, std::string_view(factsOf(c).*fact));
}

// A database's number is its index plus 1, so master is 1 and msdb is 4. The empty fifth place
// belongs to number 5, the session's own database, and is not read.
constexpr std::array<const char*, 5> systemDatabases = {"master", "tempdb", "model", "msdb", nullptr};
constexpr int ownDatabase = 5;

void databaseName(sqlite3_context* c, int count, sqlite3_value** v) {
    // Without an argument the session's own database is meant. A number outside 1 to 5 sets no
    // result and gives NULL.
    const std::int64_t number = count ? integerOf(v[0]) : ownDatabase;
    if (number == ownDatabase)
        give(c, std::string_view(factsOf(c).database));
    else if (number > 0 && number < ownDatabase)
        give(c, std::string_view(systemDatabases[static_cast<std::size_t>(number - 1)]));
}
void databaseNumber(sqlite3_context* c, int count, sqlite3_value** v) {
    // The session's own name is compared first, so it wins over an equal system name. A name that
    // matches nothing gives NULL.
    if (!count || equalText(textOf(v[0]), factsOf(c).database)) return give(c, ownDatabase);
    for (int i = 0; i < 4; ++i)
        if (equalText(textOf(v[0]), systemDatabases[static_cast<std::size_t>(i)])) return give(c, i + 1);
}
void originalLogin(sqlite3_context* c, int, sqlite3_value**) { give(c, std::string_view(factsOf(c).login)); }
void loginName(sqlite3_context* c, int, sqlite3_value**) {
    give(c, factsOf(c).asOwner ? std::string_view("sa") : std::string_view(factsOf(c).login));
}
void userName(sqlite3_context* c, int, sqlite3_value**) { give(c, std::string_view(factsOf(c).user)); }
void identity(sqlite3_context* c, int, sqlite3_value**) {
    // Until an identity is known the result stays NULL, which a query can tell from 0.
    if (factsOf(c).identityKnown) give(c, factsOf(c).identity);
}
void newId(sqlite3_context* c, int, sqlite3_value**) {
    Blob bytes(16);
    randombytes_buf(bytes.data(), bytes.size());
    // These two lines mark the random bytes as a version 4 UUID: 0xAB becomes 0x4B, and in the
    // next byte 0xFF becomes 0xBF. The version sits in byte 7, not 6, because SQL Server stores
    // the third group with its low byte first.
    bytes[7] = static_cast<std::uint8_t>((bytes[7] & 0x0F) | 0x40);
    bytes[8] = static_cast<std::uint8_t>((bytes[8] & 0x3F) | 0x80);
    give(c, convert(std::move(bytes), {Type::Binary, 16}, {Type::UniqueIdentifier}));
}
void encrypt(sqlite3_context* c, int, sqlite3_value** v) {
    const std::string hash = hashedPassword(textOf(v[0]));
    sqlite3_result_blob64(c, hash.data(), hash.size(), SQLITE_TRANSIENT);
}
// An empty hash arrives as a null pointer and gives 0. A third argument, where present, is
// ignored.
void compare(sqlite3_context* c, int, sqlite3_value** v) {
    const auto* hash = static_cast<const char*>(sqlite3_value_blob(v[1]));
    give(c, static_cast<int>(hash && passwordMatches(textOf(v[0]), {hash, static_cast<std::size_t>(sqlite3_value_bytes(v[1]))})));
}

void hashBytes(sqlite3_context* c, int, sqlite3_value** v) {
    // The name is checked before hashing, so another algorithm raises an error and never yields a
    // SHA-256 value under its name.
    if (!equalText(textOf(v[0]), "SHA2_256")) throw failure(50000, "HASHBYTES is supported with SHA2_256 only.");
    unsigned char hash[crypto_hash_sha256_BYTES];
    crypto_hash_sha256(hash, static_cast<const unsigned char*>(sqlite3_value_blob(v[1])),
                       static_cast<std::size_t>(sqlite3_value_bytes(v[1])));
    sqlite3_result_blob(c, hash, sizeof hash, SQLITE_TRANSIENT);
}

} // namespace

// The returned text holds the salt and the cost settings beside the hash, so checking needs
// nothing else. The salt is random, so the same password gives a different text each time.
std::string hashedPassword(std::string_view password) {
    char hash[crypto_pwhash_STRBYTES] = {};
    // sodium_init may be called repeatedly and is negative only on failure. The costs are 2 passes
    // and 1 << 20 bytes, which is 1 MiB; changing them leaves existing hashes checkable, since
    // each carries its own.
    if (sodium_init() < 0 || crypto_pwhash_str(hash, password.data(), password.size(), 2, 1 << 20) != 0)
        throw failure(701, "There is insufficient system memory to run this query.");
    return hash;
}

bool passwordMatches(std::string_view password, std::string_view hash) {
    char text[crypto_pwhash_STRBYTES] = {};
    // A hash that fills the buffer is refused, because libsodium needs a closing zero; the zeroed
    // array supplies it after the copy.
    if (sodium_init() < 0 || hash.size() >= sizeof text) return false;
    hash.copy(text, hash.size());
    return crypto_pwhash_str_verify(text, password.data(), password.size()) == 0;
}

void addSessionFunctions(sqlite3* database, SessionFacts& facts) {
    // pwdencrypt and newid must keep their false, since each call has to give a new value.
    static constexpr Function functions[] = {
        {"system_user", 0, loginName},
        {"suser_sname", 0, loginName},
        {"suser_name", 0, loginName},
        {"original_login", 0, originalLogin},
        {"user_name", 0, userName},
        {"current_user", 0, userName},
        {"session_user", 0, userName},
        {"host_name", 0, tell<&SessionFacts::host>, false},
        {"app_name", 0, tell<&SessionFacts::application>, false},
        {"db_name", 0, lenient<databaseName>, false},
        {"db_name", 1, strict<databaseName>, false},
        {"db_id", 0, lenient<databaseNumber>, false},
        {"db_id", 1, strict<databaseNumber>, false},
        {"scope_identity", 0, identity, false},
        {"newid", 0, lenient<newId>, false},
        {"pwdencrypt", 1, strict<encrypt>, false},
        {"hashbytes", 2, strict<hashBytes>},
        {"pwdcompare", 2, strict<compare>},
        {"pwdcompare", 3, strict<compare>},
    };
    addFunctions(database, facts, functions, std::size(functions));
}

} // namespace engine

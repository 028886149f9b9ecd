/*
 * Answers the SQL functions that ask about objects, columns, identities, roles, files and
 * sessions. Each handler finds its session through the SQLite context and reads the catalogue, the
 * sys_ tables of the database or the system itself. A handler that returns without setting a
 * result yields NULL, which is how unknown names, ids and properties are answered throughout.
 * registerCatalogueFunctions ties the handlers to their SQL names and argument counts; where one
 * handler serves two counts, it looks at count before touching the optional argument.
 */
#include "engine/session/permissions.h"
#include "engine/session/session.h"
#include "engine/session/session_functions.h"
#include "engine/translator/full_text.h"
#include "engine/values/conversions.h"
#include "engine/values/type_rules.h"

#include <sqlite3.h>
#include <sys/stat.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <functional>
#include <sstream>

namespace engine {
namespace {

// Splits at the dots and shifts the parts to the left, with the end of the text taken as a last
// dot. For shop.dbo.[Order] the object is first shop, then dbo, then Order, while shop moves on to
// database and dbo to schema. Of four parts the first drops out.
Name nameOf(std::string_view text) {
    Name name;
    std::string part;
    for (std::size_t i = 0; i <= text.size(); ++i) {
        if (i < text.size() && text[i] != '.') {
            if (text[i] != '[' && text[i] != ']' && text[i] != '"') part += text[i];
            continue;
        }
        name.database = std::move(name.schema);
        name.schema = std::move(name.object);
        name.object = std::move(part);
        part.clear();
    }
    return name;
}

void objectId(sqlite3_context* context, int count, sqlite3_value** values) {
    ServerSession& session = sessionOf(context);
    const Name name = nameOf(textOf(values[0]));
    if (name.temporary()) {
        // Temporary tables get a number made from their name, between -1000 and -1000999. It stays
        // the same for as long as the process runs, but nothing here turns it back into a name.
        if (const auto table = session.catalogue->table(name); table && !table->system)
            sqlite3_result_int64(context, -1000 - static_cast<std::int64_t>(std::hash<std::string>()(table->sqlName) % 1000000));
        return;
    }
    Statement found(session.db, "SELECT id, kind FROM sys_object WHERE name = ?");
    if (!found.bind(1, name.object).step()) {
        // Keys have no row in sys_object, so their number is worked out: key 2 of object 5 gives 5
        // * 1000 + 2 + 1000000 = 1005002. A call that names a kind does not look for keys.
        Statement key(session.db, "SELECT object * 1000 + position + 1000000 FROM sys_key WHERE name = ? COLLATE NOCASE");
        if (count == 1 && key.bind(1, name.object).step()) sqlite3_result_int64(context, key.integer(0));
        return;
    }
    if (count > 1) {
        const std::string wanted = upper(textOf(values[1]));
        // A kind that does not match gives NULL, as if the object did not exist. IF also finds FN,
        // the one kind under which functions are looked up here.
        if (wanted != found.text(1) && !(wanted == "IF" && found.text(1) == "FN")) return;
    }
    sqlite3_result_int64(context, found.integer(0));
}

// A second argument is accepted but not read: the id is looked up in this database whatever it
// says.
void objectName(sqlite3_context* context, int, sqlite3_value** values) {
    Statement found(sessionOf(context).db, "SELECT name FROM sys_object WHERE id = ?");
    if (found.bind(1, sqlite3_value_int64(values[0])).step()) give(context, std::string_view(found.text(0)));
}

// How many triggers have called one another, or how often this one stands among them.
void triggerLevel(sqlite3_context* context, int count, sqlite3_value** values) {
    const ServerSession& session = sessionOf(context);
    auto level = static_cast<std::int64_t>(session.triggers.size());
    // The stack holds names, so the id is first turned into one. An id without an object counts as
    // 0 rather than NULL.
    if (count > 0) {
        Statement found(session.db, "SELECT name FROM sys_object WHERE id = ?");
        level = found.bind(1, sqlite3_value_int64(values[0])).step()
                    ? std::count(session.triggers.begin(), session.triggers.end(), std::string(found.text(0)))
                    : 0;
    }
    sqlite3_result_int64(context, level);
}

// Takes a table by name or by number. A number given as text counts as a name, and the id of a
// view or procedure gives null because of the kind in the query.
std::shared_ptr<const Table> tableOf(ServerSession& session, sqlite3_value* value) {
    if (sqlite3_value_type(value) == SQLITE_TEXT) return session.catalogue->table(nameOf(textOf(value)));
    Statement found(session.db, "SELECT name FROM sys_object WHERE id = ? AND kind = 'U'");
    if (!found.bind(1, sqlite3_value_int64(value)).step()) return nullptr;
    Name name;
    name.object = found.text(0);
    return session.catalogue->table(name);
}

// The size in bytes, where DataType counts characters: NVARCHAR(50) gives 100, VARCHAR(50) gives
// 50, and a MAX type gives -1.
int sizeOf(const DataType& type) {
    if (type.isText() || type.isBinary())
        return type.length == DataType::Max ? -1 : type.length * (type.type == Type::NChar || type.type == Type::NVarChar ? 2 : 1);
    switch (type.type) {
    case Type::Bit:
    case Type::TinyInt: return 1;
    case Type::SmallInt: return 2;
    case Type::Int:
    case Type::Real:
    case Type::SmallMoney:
    case Type::SmallDateTime: return 4;
    // The size grows in steps with the precision: DECIMAL(9,2) takes 5 bytes, DECIMAL(18,2) takes
    // 9 and DECIMAL(38,0) takes 17.
    case Type::Decimal: return type.precision <= 9 ? 5 : type.precision <= 19 ? 9 : type.precision <= 28 ? 13 : 17;
    case Type::Date: return 3;
    case Type::UniqueIdentifier: return 16;
    // What is not listed takes 8 bytes, such as BIGINT, FLOAT, MONEY and DATETIME.
    default: return 8;
    }
}

void columnLength(sqlite3_context* context, int, sqlite3_value** values) {
    const auto table = tableOf(sessionOf(context), values[0]);
    // A missing table and a missing column both end as -1, so one test below covers them.
    const int at = table ? table->find(textOf(values[1])) : -1;
    if (at >= 0) sqlite3_result_int(context, sizeOf(table->columns[at].type));
}

void columnName(sqlite3_context* context, int, sqlite3_value** values) {
    const auto table = tableOf(sessionOf(context), values[0]);
    // SQL counts columns from 1, the vector from 0. The check of both ends keeps 0, negative and
    // too large positions away from the vector.
    const int at = sqlite3_value_int(values[1]) - 1;
    if (table && at >= 0 && at < static_cast<int>(table->columns.size())) give(context, std::string_view(table->columns[at].name));
}

void columnProperty(sqlite3_context* context, int, sqlite3_value** values) {
    const auto table = tableOf(sessionOf(context), values[0]);
    const int at = table ? table->find(textOf(values[1])) : -1;
    if (at < 0) return;
    const TableColumn& column = table->columns[at];
    // Properties are compared in lower case, so the branches below must be spelled that way. One
    // that is not listed gives NULL.
    const std::string property = lower(textOf(values[2]));
    if (property == "isfulltextindexed")
        sqlite3_result_int(context,
                           std::ranges::any_of(table->fullText, [&](const std::string& name) { return equalsNoCase(name, column.name); }));
    else if (property == "isidentity")
        sqlite3_result_int(context, column.identity);
    else if (property == "allowsnull")
        sqlite3_result_int(context, column.nullable);
    else if (property == "iscomputed")
        sqlite3_result_int(context, column.computed != nullptr);
    else if (property == "columnid")
        sqlite3_result_int(context, at + 1);
    else if (property == "precision")
        sqlite3_result_int(context, column.type.type == Type::Decimal ? column.type.precision : column.type.length);
    else if (property == "scale")
        sqlite3_result_int(context, column.type.scale);
}

void objectProperty(sqlite3_context* context, int, sqlite3_value** values) {
    Statement found(sessionOf(context).db, "SELECT kind FROM sys_object WHERE id = ?");
    if (!found.bind(1, sqlite3_value_int64(values[0])).step()) return;
    const std::string kind = found.text(0), property = lower(textOf(values[1]));
    // Turns the property into the kind that the object must have. Scalar and inline functions
    // share FN, so both questions get the same answer for a function.
    const char* wanted = property == "istable" || property == "isusertable"                 ? "U"
                         : property == "isview"                                             ? "V"
                         : property == "isprocedure"                                        ? "P"
                         : property == "istrigger"                                          ? "TR"
                         : property == "isscalarfunction" || property == "isinlinefunction" ? "FN"
                                                                                            : nullptr;
    if (wanted)
        sqlite3_result_int(context, kind == wanted);
    else if (property == "ismsshipped")
        sqlite3_result_int(context, 0);
}

void currentIdentity(sqlite3_context* context, int, sqlite3_value** values) {
    ServerSession& session = sessionOf(context);
    const auto table = tableOf(session, values[0]);
    if (!table || table->identity < 0) return;
    // SQLite writes a row for the table only with its first insert; until then the seed is the
    // answer.
    Statement found(session.db, "SELECT seq FROM main.sqlite_sequence WHERE name = ?");
    sqlite3_result_int64(context, found.bind(1, table->name).step() ? found.integer(0) : table->columns[table->identity].seed);
}

// SQLite's own numbers go up by 1, and are kept when the statement ends.
void nextIdentity(sqlite3_context* context, int, sqlite3_value** values) {
    ServerSession& session = sessionOf(context);
    const std::string table(textOf(values[0]));
    // The stored number is read just once for a table, since SQLite updates it only when the
    // statement ends and the rows in between would all get the same. After that the session counts
    // on: from 40 with a step of 10 come 50, 60 and 70.
    const auto [last, isFirst] = session.identities.try_emplace(table);
    if (isFirst) {
        // The argument must be the full SQL name, schema and quoted table: the schema picks which
        // sqlite_sequence to read, and the table is stored there without its quotes.
        const std::size_t point = table.find('.');
        Statement found(session.db, "SELECT seq FROM " + table.substr(0, point) + ".sqlite_sequence WHERE name = ?");
        if (found.bind(1, unquote(table.substr(point + 1))).step()) last->second = found.integer(0);
    }
    sqlite3_result_int64(context, last->second += sqlite3_value_int64(values[1]));
}

void memberOfServerRole(sqlite3_context* context, int count, sqlite3_value** values) {
    ServerSession& session = sessionOf(context);
    const std::string role = lower(textOf(values[0]));
    const std::string login = count > 1 ? std::string(textOf(values[1])) : session.facts.login;
    // A role that is not known gives NULL, not 0, so that a caller can tell a misspelt role from a
    // missing membership.
    if (role != "sysadmin" && role != "securityadmin" && role != "serveradmin" && role != "dbcreator" && role != "public") return;
    Statement found(session.db, "SELECT administrator FROM sys_login WHERE name = ?");
    // This comes before the lookup because the session's own login may have no row in sys_login.
    // For other logins public is true as soon as they exist, the remaining roles depend on the
    // administrator column, and an unknown login gives NULL.
    if (session.trusted && equalsNoCase(login, session.facts.login))
        sqlite3_result_int(context, 1);
    else if (found.bind(1, login).step())
        sqlite3_result_int(context, role == "public" || found.integer(0));
}

void memberOfRole(sqlite3_context* context, int count, sqlite3_value** values) {
    ServerSession& session = sessionOf(context);
    const std::string role = lower(textOf(values[0]));
    const std::string user = count > 1 ? std::string(textOf(values[1])) : session.facts.user;
    // Ownership belongs to dbo alone and is settled by name; membership stored for other users is
    // not asked about here.
    if (role == "db_owner")
        sqlite3_result_int(context, equalsNoCase(user, "dbo"));
    else if (session.trusted && role.find('\\') != std::string::npos) // a domain's group, and there is no domain to ask
        sqlite3_result_int(context, 1);
    else
        sqlite3_result_int(context, role == "public" || Permissions(session).belongs(user, role));
}

void mayUnmask(sqlite3_context* context, int, sqlite3_value**) {
    sqlite3_result_int(context, Permissions(sessionOf(context)).has("UNMASK", {}));
}

void loginNumber(sqlite3_context* context, int count, sqlite3_value** values) {
    ServerSession& session = sessionOf(context);
    Statement found(session.db, "SELECT rowid FROM sys_login WHERE name = ?");
    // The session's own login always gets a number, 1 if it has no row. A login given by name and
    // not found gives NULL.
    if (found.bind(1, count ? std::string(textOf(values[0])) : session.facts.login).step())
        sqlite3_result_int64(context, found.integer(0));
    else if (!count)
        sqlite3_result_int(context, 1);
}

void userNumber(sqlite3_context* context, int count, sqlite3_value** values) {
    ServerSession& session = sessionOf(context);
    const std::string user = count ? std::string(textOf(values[0])) : session.facts.user;
    // Stored users are shifted by 4, so the user with id 1 becomes 5 and cannot be mistaken for
    // dbo, which is 1.
    Statement found(session.db, "SELECT id + 4 FROM sys_user WHERE name = ?");
    if (equalsNoCase(user, "dbo"))
        sqlite3_result_int(context, 1);
    else if (found.bind(1, user).step())
        sqlite3_result_int64(context, found.integer(0));
}

void serverProperty(sqlite3_context* context, int, sqlite3_value** values) {
    // Most answers are fixed; only the two names of the machine come from the session.
    const std::string property = lower(textOf(values[0]));
    if (property == "productversion")
        give(context, std::string_view("10.50.4000.0"));
    else if (property == "edition")
        give(context, std::string_view("Embedded Edition"));
    else if (property == "servername" || property == "machinename")
        give(context, std::string_view(sessionOf(context).facts.host));
    else if (property == "isfulltextinstalled")
        sqlite3_result_int(context, 1);
    else if (property == "collation")
        give(context, std::string_view("SQL_Latin1_General_CP1_CI_AS"));
}

void fileProperty(sqlite3_context* context, int, sqlite3_value** values) {
    const ServerSession& session = sessionOf(context);
    // Answers for the current database and for SpaceUsed alone; another database or property gives
    // NULL.
    if (!equalsNoCase(textOf(values[0]), session.facts.database) || !equalsNoCase(textOf(values[1]), "SpaceUsed")) return;
    // SQLite's pages are converted to pages of 8 KB, leaving out the free ones: 1000 pages of 4096
    // bytes with 200 free give 800 * 4096 / 8192 = 400.
    Statement used(session.db, "SELECT (page_count - freelist_count) * page_size / 8192 FROM pragma_page_count, "
                               "pragma_freelist_count, pragma_page_size");
    if (used.step()) sqlite3_result_int64(context, used.integer(0));
}

// How much further the database may grow, in pages of 8 KB.
void room(sqlite3_context* context, int, sqlite3_value**) {
    // A disk that cannot be asked counts as full. The upper bound of 1 << 30 pages, 8 TB, keeps
    // the result within a 32-bit integer.
    std::error_code fault;
    const auto disk = std::filesystem::space(sessionOf(context).path, fault);
    sqlite3_result_int64(context, fault ? 0 : std::min<std::uintmax_t>(disk.available / 8192, 1 << 30));
}

// Quotes and backslashes get a backslash before them and control characters are left out. The cast
// matters: where char is signed, the bytes of non-ASCII letters would be negative and fall out as
// well.
std::string quoted(const std::string& text) { // for JSON
    std::string result = "\"";
    for (const char c : text)
        if (static_cast<unsigned char>(c) >= ' ') (result += c == '"' || c == '\\' ? "\\" : "") += c;
    return result + "\"";
}

// The databases beside this one, as JSON, for sysdatabases: files of the same folder.
void otherDatabases(sqlite3_context* context, int, sqlite3_value**) {
    namespace fs = std::filesystem;
    // The entries are built from the parent of this same path, so comparing paths is enough to
    // leave the own database out. A folder that cannot be read gives an empty array, not an error.
    const fs::path own = sessionOf(context).path;
    std::string json = "[";
    std::error_code fault;
    for (const auto& entry : fs::directory_iterator(own.parent_path(), fault))
        if (entry.path().extension() == ".db" && entry.path() != own)
            json += (json.size() > 1 ? "," : "") + quoted(entry.path().stem().string());
    give(context, std::string_view(json += "]"));
}

// The process that is writing to the database now. Opening SQLite's own files to ask would free what this one has locked.
std::int64_t writingProcess(const std::string& database) {
    struct stat file {};
    // Without a -shm file there is nobody to find, and 0 stands for no writer.
    if (::stat((database + "-shm").c_str(), &file) != 0) return 0;
    // The colon and the blanks make whole numbers match: inode 5678 is not found in 15678, nor 120
    // in 1205.
    const std::string inode = ':' + std::to_string(file.st_ino) + " 120 ";
    std::ifstream locks("/proc/locks"); // "5: POSIX  ADVISORY  WRITE 1234 08:01:5678 120 120"
    for (std::string line; std::getline(locks, line);) {
        std::istringstream words(line);
        std::string number, kind, advisory, mode;
        std::int64_t process = 0;
        // The words are read by position. The line of a process that still waits has an extra
        // arrow after its number, which shifts the words so that it does not match.
        if (line.find(inode) != std::string::npos && words >> number >> kind >> advisory >> mode >> process && mode == "WRITE")
            return process;
    }
    return 0;
}

// The living sessions as JSON, for sysprocesses.
void sessions(sqlite3_context* context, int, sqlite3_value**) {
    // Asked once, so that all sessions are compared with the same writer. The comparison is by
    // process: if one process has several sessions, each of them shows writes as 1.
    const std::int64_t writing = writingProcess(sessionOf(context).path);
    std::string json = "[";
    for (const SessionFile::Other& other : sessionOf(context).file->living())
        json += std::string(json.size() > 1 ? "," : "") + "{\"spid\":" + std::to_string(other.number) +
                ",\"process\":" + std::to_string(other.process) + ",\"login\":" + quoted(other.login) + ",\"host\":" + quoted(other.host) +
                ",\"program\":" + quoted(other.application) + ",\"since\":" + quoted(other.since) +
                ",\"writes\":" + (other.process == writing ? "1" : "0") + "}";
    give(context, std::string_view(json += "]"));
}

void typeNameOf(sqlite3_context* context, int, sqlite3_value** values) {
    // Types travel through SQL packed into one integer, and the four type functions from here on
    // unpack it the same way.
    const DataType type = unpackType(sqlite3_value_int64(values[0]));
    give(context, std::string_view(typeName(type.type)));
}

void typeSize(sqlite3_context* context, int, sqlite3_value** values) {
    sqlite3_result_int(context, sizeOf(unpackType(sqlite3_value_int64(values[0]))));
}

void typePrecision(sqlite3_context* context, int, sqlite3_value** values) {
    const DataType type = unpackType(sqlite3_value_int64(values[0]));
    // Text answers with its length and types other than DECIMAL with 0, whereas columnproperty
    // gives the length for everything that is not DECIMAL.
    sqlite3_result_int(context, type.type == Type::Decimal ? type.precision : type.isText() ? type.length : 0);
}

void typeScale(sqlite3_context* context, int, sqlite3_value** values) {
    sqlite3_result_int(context, unpackType(sqlite3_value_int64(values[0])).scale);
}

void wordsCondition(sqlite3_context* context, int, sqlite3_value** values) {
    give(context, std::string_view(wordsQuery(textOf(values[0]), textOf(values[1]), sqlite3_value_int(values[2]))));
}

// Sets no result and so answers NULL: databasepropertyex can be called, but knows no property.
void nothing(sqlite3_context*, int, sqlite3_value**) {}

// Whoever may open the database may do everything with it.
void permitted(sqlite3_context* context, int, sqlite3_value**) { sqlite3_result_int(context, 1); }

} // namespace

// A name with two argument counts needs a line for each, as SQLite tells functions apart by both.
// The handlers that read the session or the database are entered with false as their last value;
// words_query and the type functions, which work from their arguments alone, leave it at its
// default.
void registerCatalogueFunctions(ServerSession& session) {
    static constexpr Function functions[] = {
        {"object_id", 1, strict<objectId>, false},
        {"object_id", 2, strict<objectId>, false},
        {"object_name", 1, strict<objectName>, false},
        {"object_name", 2, strict<objectName>, false},
        {"trigger_nestlevel", 0, triggerLevel, false},
        {"trigger_nestlevel", 1, triggerLevel, false},
        {"col_length", 2, strict<columnLength>, false},
        {"col_name", 2, strict<columnName>, false},
        {"columnproperty", 3, strict<columnProperty>, false},
        {"objectproperty", 2, strict<objectProperty>, false},
        {"ident_current", 1, strict<currentIdentity>, false},
        {"next_identity", 2, strict<nextIdentity>, false},
        {"is_srvrolemember", 1, strict<memberOfServerRole>, false},
        {"is_srvrolemember", 2, strict<memberOfServerRole>, false},
        {"is_member", 1, strict<memberOfRole>, false},
        {"may_unmask", 0, mayUnmask, false},
        {"is_rolemember", 1, strict<memberOfRole>, false},
        {"is_rolemember", 2, strict<memberOfRole>, false},
        {"has_perms_by_name", 3, lenient<permitted>, false},
        {"suser_id", 0, lenient<loginNumber>, false},
        {"suser_id", 1, strict<loginNumber>, false},
        {"user_id", 0, lenient<userNumber>, false},
        {"user_id", 1, strict<userNumber>, false},
        {"serverproperty", 1, strict<serverProperty>, false},
        {"databasepropertyex", 2, strict<nothing>, false},
        {"fileproperty", 2, strict<fileProperty>, false},
        {"room", 0, lenient<room>, false},
        {"words_query", 3, lenient<wordsCondition>},
        {"other_databases", 0, lenient<otherDatabases>, false},
        {"sessions", 0, lenient<sessions>, false},
        {"type_text", 1, strict<typeNameOf>},
        {"type_size", 1, strict<typeSize>},
        {"type_precision", 1, strict<typePrecision>},
        {"type_scale", 1, strict<typeScale>},
    };
    addSessionFunctions(session, functions, std::size(functions));
}

} // namespace engine

/*
 * Collects the rows a statement changes, old and new, through SQLite's preupdate hook, and offers
 * them to triggers as the tables inserted and deleted. cascadesOf picks the child tables that the
 * change also reaches by foreign keys, Capture watches them together with the statement's own
 * target, and end() hands over the filled row sets. Seeing then makes one such set visible while
 * it lives. All of them meet in the session, which holds the current capture, the current changes
 * and a cache of images by table name.
 */
#define SQLITE_ENABLE_PREUPDATE_HOOK

#include "engine/session/changes.h"

#include "engine/definitions/table_texts.h"
#include "engine/errors.h"
#include "engine/session/session.h"

#include <sqlite3.h>

#include <algorithm>
#include <new>
#include <utility>

namespace engine {
namespace {

// The copy keeps the table's columns, so a trigger finds them unchanged; only the source of the
// rows differs. For inserted, sqlName becomes rows_of('inserted').
std::shared_ptr<const Table> imageOf(const Table& table, const std::string& image) {
    auto rows = std::make_shared<Table>(table);
    rows->name = image;
    rows->sqlName = "rows_of('" + image + "')";
    rows->temporary = rows->system = rows->numbered = true;
    rows->identity = -1;
    rows->triggers.clear();
    rows->fullText.clear();
    return rows;
}

// The tables that a change of this one reaches, and those that theirs reach.
std::vector<Cascade> reached(ServerSession& session, const Table& table) {
    std::vector<Cascade> result;
    std::vector<std::string> deleted{table.name};
    // The list grows while it is walked, so the loop goes by index and the name is copied:
    // push_back may move the elements.
    for (std::size_t i = 0; i < deleted.size(); ++i) {
        const std::string parent = deleted[i];
        const std::shared_ptr<const Table> known = session.catalogue->table({{}, {}, parent});
        std::vector<std::string> children;
        Statement users(session.db, "SELECT DISTINCT o.name FROM sys_key k JOIN sys_object o ON o.id = k.object WHERE "
                                    "k.kind = ? AND k.target = ? COLLATE NOCASE");
        users.bind(1, static_cast<int>(Key::Kind::Foreign)).bind(2, parent);
        while (users.step()) children.push_back(users.text(0));
        for (const std::string& name : children) {
            const std::shared_ptr<const Table> child = session.catalogue->table({{}, {}, name});
            if (!child) continue; // in a damaged catalogue
            for (const Key& key : child->keys) {
                if (key.kind != Key::Kind::Foreign || key.disabled || !equalsNoCase(key.target, parent)) continue;
                const bool goes = key.onDelete == "CASCADE";
                // Only ON DELETE CASCADE carries a deletion further, and a table is listed once,
                // so keys that form a circle still end. If B cascades from A and C has SET NULL
                // towards B, the list becomes A, B, and C gets an Update entry.
                if (goes && std::ranges::find(deleted, name) == deleted.end()) deleted.push_back(name);
                // Checked only after the table was listed: without triggers it needs no entry, but
                // tables below it may.
                if (child->triggers.empty()) continue;
                if (!key.onDelete.empty()) result.push_back({child, goes ? Step::Kind::Delete : Step::Kind::Update, key.columns, {}});
                // Causes that aren't empty mark an entry as drawn by an UPDATE, empty ones by a
                // DELETE; cascadesOf tells them apart by this.
                if (!key.onUpdate.empty() && i == 0) result.push_back({child, Step::Kind::Update, key.columns, key.targetColumns});
            }
        }
    }
    return result;
}

} // namespace

void Capture::watch(const std::shared_ptr<const Table>& table, Step::Kind kind, std::vector<std::string> updated) {
    Watched& watched = m_watched.emplace_back();
    watched.table = table;
    watched.kind = kind;
    watched.name = physicalName(*table);
    for (const TableColumn& column : table->columns)
        if (!column.computed) watched.real.push_back(affinityOf(column.type) == "REAL");
    watched.changes = std::make_shared<Changes>();
    watched.changes->inserted = std::make_shared<RowSet>(watched.real.size());
    watched.changes->deleted = std::make_shared<RowSet>(watched.real.size());
    watched.changes->updated = std::move(updated);
}

// The hook gets the session, not this object, so that keep finds whichever capture is innermost
// when a row changes. Captures may nest, but must end in reverse order.
Capture::Capture(ServerSession& session, Step::Kind kind, const Compiled& change, const std::vector<Cascade>& cascades)
    : m_session(session), m_outer(std::exchange(session.capture, this)) {
    std::vector<std::string> updated;
    for (const int at : change.updated) updated.push_back(change.target->columns[at].name);
    // An INSERT counts as naming every column of its target.
    if (kind == Step::Kind::Insert)
        for (const TableColumn& column : change.target->columns) updated.push_back(column.name);
    watch(change.target, kind, std::move(updated));
    for (const Cascade& cascade : cascades)
        watch(cascade.table, cascade.kind, cascade.kind == Step::Kind::Update ? cascade.columns : std::vector<std::string>());
    sqlite3_preupdate_hook(session.db, keep, &session);
}

Capture::~Capture() {
    if (!m_ended) stop();
}

void Capture::stop() {
    m_session.capture = m_outer;
    m_ended = true;
    // An outer capture still needs the hook, so only the outermost one removes it.
    if (!m_outer) sqlite3_preupdate_hook(m_session.db, nullptr, nullptr);
}

std::vector<Capture::Watched> Capture::end() {
    // Comes before the throws, so the session is restored even when a row could not be kept. The
    // rows are moved out, so this can be called once.
    stop();
    if (m_failed == SQLITE_NOMEM) throw failure(701, "There is insufficient system memory to run this query.");
    if (m_failed) throw failure(824, "The database file is damaged.");
    return std::move(m_watched);
}

// SQLite calls this just before each row changes. No exception may pass through its C code, so a
// failure is noted in m_failed and end() throws it later.
void Capture::keep(void* session, sqlite3* database, int operation, const char*, const char* table, long long, long long) {
    Capture& self = *static_cast<ServerSession*>(session)->capture;
    const auto found = std::ranges::find_if(self.m_watched, [&](const Watched& watched) { return watched.name == table; });
    if (found == self.m_watched.end()) return;
    try {
        const auto keepRow = [&](RowSet& rows, auto* read) {
            sqlite3_value* value = nullptr;
            // After the first failure nothing more is read; a row left half filled is never handed
            // out, because end() throws.
            for (std::size_t i = 0; i < found->real.size() && !self.m_failed; ++i) {
                self.m_failed = read(database, static_cast<int>(i), &value);
                if (!self.m_failed) rows.add(value, found->real[i]);
            }
        };
        // An INSERT has no old row and a DELETE no new one. An UPDATE adds one row to each set in
        // the same call.
        if (operation != SQLITE_INSERT) keepRow(*found->changes->deleted, sqlite3_preupdate_old);
        if (operation != SQLITE_DELETE) keepRow(*found->changes->inserted, sqlite3_preupdate_new);
    } catch (const std::bad_alloc&) {
        self.m_failed = SQLITE_NOMEM;
    }
}

const Images& imagesOf(ServerSession& session, const std::shared_ptr<const Table>& table) {
    Images& images = session.images[lower(table->name)];
    // The table is compared by address. The entry shares ownership of it, so a newer table can't
    // turn up at the same address and be taken for the old one.
    if (images.of != table)
        images = {table, imageOf(*table, "inserted"), imageOf(*table, "deleted"),
                  table->temporary ? std::vector<Cascade>() : reached(session, *table)};
    return images;
}

Seeing::Seeing(ServerSession& session, const std::shared_ptr<const Table>& table, const std::shared_ptr<const Changes>& changes)
    : m_session(session), m_before(std::exchange(session.changes, changes)) {
    const Images& images = imagesOf(session, table);
    // Own copies of the pointers, so the destructor drops exactly what was added, even if the
    // cache entry is rebuilt meanwhile.
    m_images = {images.inserted, images.deleted};
    for (const std::shared_ptr<const Table>& image : m_images) session.catalogue->addTemporary(image);
}

Seeing::~Seeing() {
    m_session.changes = m_before;
    for (const std::shared_ptr<const Table>& image : m_images) m_session.catalogue->dropTemporary(image);
}

std::vector<Cascade> cascadesOf(ServerSession& session, Step::Kind kind, const Compiled& change) {
    std::vector<Cascade> result;
    if (kind == Step::Kind::Insert || change.target->temporary) return result;
    for (const Cascade& cascade : imagesOf(session, change.target).cascades) {
        // An UPDATE draws a cascade only if it names a column that the key refers to. With a key
        // on customers.id, setting id follows and setting only the city doesn't.
        const bool follows = kind == Step::Kind::Delete ? cascade.causes.empty() : std::ranges::any_of(change.updated, [&](int at) {
            return std::ranges::find(cascade.causes, change.target->columns[at].name) != cascade.causes.end();
        });
        const bool isKnown =
            std::ranges::any_of(result, [&](const Cascade& other) { return other.table == cascade.table && other.kind == cascade.kind; });
        // Two keys of one child give a single entry for each kind, and the target is left out
        // because Capture watches it anyway.
        if (follows && !isKnown && cascade.table != change.target) result.push_back(cascade);
    }
    return result;
}

} // namespace engine

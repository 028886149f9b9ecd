#pragma once

#include "engine/catalogue/catalogue.h"

#include <string>

struct sqlite3;

namespace engine {

// How a table and its keys look in SQLite.

std::string affinityOf(const DataType& type);                                                // "TEXT COLLATE SQLSERVER"
std::string tableText(const Table& table, const std::string& sqlName, Catalogue& catalogue); // CREATE TABLE ...

// Constraints and nullability lie in SQLite's text of the table alone, so they change without touching a row.
void rewriteTable(sqlite3* database, const Table& table, Catalogue& catalogue);

std::string physicalName(const Table& table);                            // as SQLite's own tables have it
void restartIdentity(sqlite3* database, const Table& table);             // at its seed
void createIndex(sqlite3* database, const Table& table, const Key& key); // for keys, indexes and references
void createReferenceIndexes(sqlite3* database, const Table& table);      // which an index just dropped may have served
void dropIndex(sqlite3* database, const Table& table, const Key& key);   // if it has one

} // namespace engine

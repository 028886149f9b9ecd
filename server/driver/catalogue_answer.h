#pragma once

#include "driver/handles.h"
#include "driver/sql_types.h"
#include "driver/texts.h"

#include <initializer_list>

// What the catalogue functions share: their answers' columns, names given as patterns, what a type says of itself.

namespace driver {

// The columns of an answer: a name alone is a text, "name:" a smallint, "name#" an int.
std::unique_ptr<KeptRows> answerWith(std::initializer_list<const char*> names);

// A name as programs give it: nothing, a pattern, or the exact name.
struct Wanted {
    std::string text;
    bool all = false;     // no name was given
    bool exactly = false; // % and _ stand for themselves

    bool has(const std::string& name) const;
    std::string plain() const; // without the escapes
};

template <class Character>
Wanted wantedFrom(const Statement& s, const Character* text, SQLSMALLINT length) {
    return {textFrom(text, length), text == nullptr, s.metadataId != SQL_FALSE};
}

struct Object {
    std::string name, kind;
};

std::vector<Object> objectsOf(Statement& s, const char* kinds, const Wanted& wanted);

Cell orNull(const std::string& text);

// The cells from DATA_TYPE to NUM_PREC_RADIX, and those from SQL_DATA_TYPE to CHAR_OCTET_LENGTH.
struct TypeCells {
    TypeCells(const engine::DataType& type, SQLINTEGER version);
    TypeFacts facts;
    SQLSMALLINT data;
    std::int64_t size = 0, bytes = 0;
    Cell digits, radix, part, octets;
    int verbose = 0;
};

} // namespace driver

#pragma once

#include "engine/values/types.h"

#include <cstdint>

namespace engine {

// A type as one number, for calls inside SQLite and for the catalogue. The user's name of it is not in it.
std::int64_t packType(const DataType& type);
DataType unpackType(std::int64_t packed);

void checkImplicit(const DataType& from, const DataType& to); // throws Error 206 or 257: only CAST and CONVERT may do this
void checkExplicit(const DataType& from, const DataType& to); // throws Error 529: not even they

int precedenceOf(Type type);                               // the higher one wins when two types meet
DataType commonType(const DataType& a, const DataType& b); // of CASE, UNION, COALESCE
DataType arithmeticType(char operation, const DataType& a, const DataType& b);

} // namespace engine

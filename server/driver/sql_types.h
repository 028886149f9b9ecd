#pragma once

#include "engine/values/types.h"

#include <sql.h>
#include <sqlext.h>
#include <string>

// What ODBC says of each type of the server.

namespace driver {

struct TypeFacts {
    SQLSMALLINT sqlType = SQL_VARCHAR; // in ODBC 3's numbers
    SQLULEN size = 0;                  // column size: characters, bytes or digits
    SQLSMALLINT digits = 0;
    SQLLEN displaySize = 0;
    SQLLEN bytes = 0; // octet length
    std::string name; // the user's name of the type if it has one
    const char* prefix = "";
    const char* suffix = "";
};

TypeFacts factsOf(const engine::DataType& type);
engine::DataType typeFromSql(SQLSMALLINT sqlType, SQLULEN size, SQLSMALLINT digits);
SQLSMALLINT verboseType(SQLSMALLINT sqlType);                            // SQL_DATETIME for the dates
SQLSMALLINT typeForVersion(SQLSMALLINT sqlType, SQLINTEGER odbcVersion); // ODBC 2 numbers dates 9 to 11
SQLSMALLINT defaultCType(SQLSMALLINT sqlType);
bool isUnsigned(const engine::DataType& type);

} // namespace driver

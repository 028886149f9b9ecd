#pragma once

#include <cstdint>
#include <string>

namespace engine {

struct SessionOptions { // what SET changes, in a procedure only for the rest of it
    bool ansiNulls = true;
    bool ansiPadding = true;
    bool ansiWarnings = true;
    bool concatNullYieldsNull = true;
    bool xactAbort = false;
    bool quotedIdentifier = true;
    bool noCount = false;
    bool asOwner = false; // WITH EXECUTE AS OWNER
    std::string user;
};

// What functions such as SYSTEM_USER and @@IDENTITY answer from.
struct SessionFacts : SessionOptions {
    int number = 0; // @@SPID
    std::string login, host, application, database;
    std::int64_t identity = 0;
    bool identityKnown = false;
    std::int64_t rowCount = 0;
    int transactionCount = 0;
    int error = 0;
    int dateFirst = 7;
};

} // namespace engine

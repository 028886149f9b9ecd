#include <clocale>
#include <cstdio>
#include <cstdlib>

// Part of every test program. Whoever reads or writes 12.75 by the user's language loses the cents in half of Europe, and no
// other test would notice.
static const bool speaksGerman = [] {
    ::setenv("LOCPATH", LANGUAGES, 1);
    ::setenv("LC_ALL", "de_DE.UTF-8", 1); // for programs that the tests start, too
    if (std::setlocale(LC_ALL, "")) return true;
    std::fputs("The language in " LANGUAGES " can't be used.\n", stderr);
    std::abort();
}();

/*
 * Loads the library of the call service and runs one of its functions by name with five or eight
 * texts, while inBackground waits for it.
 */
#include "matching/calling/call_library.h"

#include "core/paths.h"
#include "platform/background_work.h"

#include <algorithm>
#include <array>

bool CallLibrary::Load() {
    library_.setFileName(GetReadOnlyPathApplication() + "prontastaffapi");
    return library_.load();
}

// A call takes five texts, or eight.
bool CallLibrary::Call(const char* call, const std::initializer_list<QByteArray>& texts) {
    using Text = const char*;
    // The name must be one for which Knows was true, and there may be at most eight texts; places
    // without one stay null.
    std::array<Text, 8> all{};
    std::transform(texts.begin(), texts.end(), all.begin(), [](const QByteArray& text) { return text.constData(); });
    const QFunctionPointer found = library_.resolve(call);
    return inBackground([&] {
        if (texts.size() == 5)
            return reinterpret_cast<bool (*)(Text, Text, Text, Text, Text)>(found)(all[0], all[1], all[2], all[3], all[4]);
        return reinterpret_cast<bool (*)(Text, Text, Text, Text, Text, Text, Text, Text)>(found)(all[0], all[1], all[2], all[3], all[4],
                                                                                                 all[5], all[6], all[7]);
    });
}

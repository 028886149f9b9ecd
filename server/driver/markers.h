#pragma once

#include <string_view>

namespace driver {

// How many parameter markers (?) a text has outside its texts, names in brackets and comments.
int countMarkers(std::string_view sql);
// Whether the text is a call that gives back a value: {? = call ...}.
bool returnsValue(std::string_view sql);

} // namespace driver

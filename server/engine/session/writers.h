#pragma once

#include <string>

namespace engine {

// Which thread of this process has a transaction that writes, for each file. A second session of the same thread
// would wait for it forever, so it is told at once.
void writerBegins(const std::string& file);
void writerEnds(const std::string& file);
bool isOwnThreadWriting(const std::string& file);

} // namespace engine

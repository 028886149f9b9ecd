#pragma once

#include "engine/engine.h"

#include <string>
#include <vector>

namespace demo {

engine::Blob writePdf(const std::vector<std::string>& lines); // one page of plain text

} // namespace demo

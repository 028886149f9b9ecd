#pragma once

#include <string>

namespace engine {

// sp_helpuser and its kin, which are queries over the catalogue, as texts that create them; empty for another name.
std::string systemProcedureText(const std::string& name);

} // namespace engine

#pragma once

#include "engine/engine.h"

namespace engine {

// An error with SQL Server's number; severity and SQLSTATE follow from the number.
Error failure(int number, std::string text, int state = 1);
Error syntaxError(std::string_view near, int line); // 102 or 156
std::string sqlStateOf(int number);
int severityOf(int number);

} // namespace engine

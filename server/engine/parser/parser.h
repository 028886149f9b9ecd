#pragma once

#include "engine/parser/tree.h"

#include <memory>
#include <string_view>
#include <vector>

namespace engine {

struct ParserOptions {
    bool quotedIdentifier = true;
    bool ansiNulls = true;
};

// A batch. `parameters` are its variables from outside; markers take the nameless ones in their order.
std::shared_ptr<Program> parseBatch(std::string_view text, const ParserOptions& options, const std::vector<Parameter>& parameters);

// The text of a CREATE or ALTER of a procedure, function, view or trigger.
std::shared_ptr<Module> parseModule(std::string_view text, const ParserOptions& options);

// One expression, such as a default or a check.
std::shared_ptr<Expression> parseExpression(std::string_view text, const ParserOptions& options);

} // namespace engine

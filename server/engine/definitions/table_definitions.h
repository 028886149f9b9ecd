#pragma once

#include "engine/catalogue/catalogue.h"

namespace engine {

// What CREATE and ALTER TABLE say, checked and made a part of a table.
TableColumn columnOf(const ColumnDefinition& definition, Catalogue& catalogue);
void addKey(Table& table, const Constraint& constraint, Catalogue& catalogue);

} // namespace engine

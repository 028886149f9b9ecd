#pragma once

class TQORGridSQL;

// Rows that name a code and the years somebody has worked with it: the skills of an employee or of an order, an
// employee's occupations. These windows fill the grid's rows; its screen stores them.
enum class CodeRows { EmployeeSkills, OrderSkills, Occupations };

bool AddCodeRow(TQORGridSQL& grid, CodeRows kind);   // false: given up, no row was added
bool EditCodeRow(TQORGridSQL& grid, CodeRows kind);  // the selected one
bool AddManyCodes(TQORGridSQL& grid, CodeRows kind); // "A01=18M, B03=3Y": typed, or from the tree

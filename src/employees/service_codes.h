#pragma once

#include "controls/code_pickers.h"

// An employee's service areas and specialties: one text of codes, "CL/WH", in his master, and a row for each code.
// Both writers run within the transaction of the save and raise when a code is not valid; the user has been told then.
void WriteServiceAreas(const QString& employeeID, const QString& codes);
void WriteSpecialties(const QString& employeeID, const QString& codes, const SpecialtyYears& years);
SpecialtyYears ReadSpecialties(const QString& employeeID);

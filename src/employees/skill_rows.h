#pragma once

#include "screens/lists/owned_rows.h"

// How an employee's skills are stored, from whichever screen they come.
inline constexpr RowTable employeeSkillRows = {
    .name = "EmployeeSkill",
    .owner = "Employee_ID",
    .procedure = "GRID_vwEmployeeSkill",
    .columns = {{"Skill_ID", "Skill ID"},
                {"Years_Experience", "Years"},
                {"Actual_Job_Experience", "AJE", RowTable::Tick},
                {"Confidence", "Confidence", RowTable::Code},
                {"Comment", "Comment"}},
    .also = {"Status", "(SELECT NULLIF(Status, '') FROM EmployeeMaster WHERE EMPLOYEE_ID = %1)"}}; // searches ask for active employees

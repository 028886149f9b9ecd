#pragma once

void RegisterAssignmentChoice(); // ChooseAssignment, for all who need one

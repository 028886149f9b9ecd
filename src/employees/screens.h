#pragma once

void RegisterEmployeeScreens();

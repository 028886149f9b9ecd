#pragma once

#include <QString>

void ReadScreenIDs(); // fills ScreenInfo (core/screen_table.h) from the database

// Takes back an employee whose directed add was given up.
void DeleteALLDirectedADD(const QString& employeeID);

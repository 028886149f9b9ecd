#pragma once

#include <QString>

class TEncryptedIniFile;

// The screen on which most people get into the system: name and address, and as much else as they tell, stored at once.
void CreateEmployeeFrom(const TEncryptedIniFile& responses); // what somebody has answered on the intake site
void ReviewEmployee(const QString& employeeID);              // who waits for his approval: saving approves him

// Before somebody is merged, what an open review of him holds is stored; without one there is nothing to do.
bool SaveReview(const QString& employeeID); // false: it can't be saved as it is

#pragma once

#include <QString>

// Who may open what. Groups have a level for each screen and report, and users are members of groups.
void ManageSecurityGroups(const QString& first = {});
void ManageGroupsOfUsers();
void NewSecurityGroup(); // then its levels can be changed
void DeleteSecurityGroup();

QStringList SecurityGroups();

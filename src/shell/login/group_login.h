#pragma once

#include <QStringList>

// A login by the operating system's user: the administrator makes system groups whose names begin with "Calvane", and
// describes in LoginGroups.ini, beside the program, where each of them leads.
//     [Groups]
//     Calvane Sales=SALES01:Calvane:Recruiter
QStringList SystemGroups(); // that this user belongs to

// The connection (server:database:role) of the only group, or of the one that the user picks. Empty when there is none or he
// cancels.
QString ChooseLoginGroup(const QStringList& systemGroups);

#pragma once

#include <QList>
#include <QString>

class FormFields;
class TQORCheckbox;

// What users may do besides opening screens. A user's profile has a column for each right, and so has the role of a
// Windows login.
QList<TQORCheckbox*> AddPermissions(FormFields& form, const char* personalRole); // the column of "Have a Personal Role"

QStringList RoleTabNames(); // whose pages the main window shows

#pragma once

#include <QList>
#include <QString>
#include <optional>

class TQORPanel;

// Lists that fill one field with a text of theirs.
struct PickList {
    const char* procedure;
    QString parameters; // SQL literals
    QString caption = QStringLiteral("Lookup Selection");
    const char* screen = "IO02"; // IO02 and BC01 give the first column, others "code - description"
};

// The chosen text; empty when the user clears the field, nothing when he leaves it as it is.
std::optional<QString> PickValue(const PickList& list, const QString& current);

void LookupTitle(TQORPanel& title);
void LookupSalutation(TQORPanel& salutation);
void LoadEmailAddresses(TQORPanel& address, const QString& orderID);

// Several codes, joined by "/".
void LookUpServiceArea(TQORPanel& codes);

struct Specialty {
    QString code;
    QString years; // of experience
};
bool LookUpSpecialty(TQORPanel& codes, QList<Specialty>& specialties, const QString& employeeID); // true after Save

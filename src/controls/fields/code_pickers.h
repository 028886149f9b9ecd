#pragma once

#include <QMap>
#include <QStringList>
#include <optional>

class QWidget;
class TQORLinkEdit;
class TQORxEdit;

// Lookups that fill an edit from a list of codes. What is picked counts as typed.

// One row of a list: "CODE - Description", or its first column alone. Empty: cleared; none: cancelled.
struct RowLookup {
    QString caption = "Lookup Selection";
    QString procedure, parameters; // as the grid takes them
    QStringList items;             // in place of a procedure; the picked one comes back as it stands here
    QString current;
    bool firstColumnOnly = false;
    bool mayClear = true;
};
std::optional<QString> pickRow(QWidget* parent, const RowLookup& lookup);
QString pickItem(QWidget* parent, const QString& caption, const QStringList& items,
                 const QString& current = {}); // one has to be picked; empty: cancelled

bool LookupTitle(TQORxEdit& edit);
bool LookupSalutation(TQORxEdit& edit);
bool LookUpCreditSource(TQORxEdit& edit);
bool LoadEmailAddresses(TQORLinkEdit& edit, const QString& orderID);

// Several codes, "AB/CD"; specialties with the years of experience in each.
using SpecialtyYears = QMap<QString, QString>;
bool LookUpServiceArea(TQORxEdit& edit);
bool LookUpSpecialty(TQORxEdit& edit, SpecialtyYears& years, const QString& employeeID);

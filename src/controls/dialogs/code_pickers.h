#pragma once

#include "controls/fields/row_lookup.h"

#include <QMap>

class TQORLinkEdit;
class TQORxEdit;

// Lookups that fill an edit from a list of codes. What is picked counts as typed.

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

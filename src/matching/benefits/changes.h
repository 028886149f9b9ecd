#pragma once

#include <QStringList>

// What the payroll keeps of a match's people, changed for one or for many at once. The user is asked what to.
void UpdateACAClassification(const QStringList& employees);
void ResetEligibility(const QStringList& employees); // the hours of a sick or vacation plan go back to zero

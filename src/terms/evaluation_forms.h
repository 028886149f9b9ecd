#pragma once

#include <QStringList>

// On one form a customer judges how somebody works, on the other the employee judges his assignment. The assignment
// remembers when either was printed or sent.
void NoteEvaluationForms(const QStringList& assignments, bool ofEmployees);
bool HasOwnEvaluationForms(); // the office, as templates

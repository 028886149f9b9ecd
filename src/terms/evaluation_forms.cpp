/*
 * Stamps assignments with the day an evaluation form went out, and tells whether the office has
 * its own forms.
 */
#include "terms/evaluation_forms.h"

#include "core/sql.h"
#include "database/configuration.h"
#include "screens/requests.h"
#include "terms/requests.h"

void NoteEvaluationForms(const QStringList& assignments, bool ofEmployees) {
    const QString column = ofEmployees ? "RAVL_Satisfaction_Printed" : "RAVL_Merit_Printed";
    // A later printing replaces the earlier date; an empty list changes nothing.
    for (const QString& assignment : assignments)
        db1.Execute("UPDATE OrderAssignment SET " + column + " = CONVERT(varchar(10), GETDATE(), 101) WHERE " +
                    "Assignment_ID = " + QuotedStr(assignment.trimmed()));
}

bool HasOwnEvaluationForms() { return db1.Config(Key::RavlsCustom) && CanRequest<PrintEvaluations>(); }

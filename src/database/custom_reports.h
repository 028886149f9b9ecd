#pragma once

#include <QString>

// A proofing report that the customer's configuration names in place of the standard one. It is copied into the
// folder of reports; its name is given, or nothing when the standard report serves. Tells the user what is wrong.
QString ReadCustomProofingReportTemplates(const QString& configKey, const QString& standardReport);

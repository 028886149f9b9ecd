#pragma once

#include "core/messages.h"
#include "screens/requests.h"

#include <functional>

// The house dialog for messages and questions: one at a time, or a list that the user pages through. Installed once
// at the start; from then on everything that core/messages.h offers is shown here.
void InstallHouseMessages(const QString& productTitle);
void SetReportHandler(std::function<void(const QStringList& texts)> report); // "&Report": sends an error report

// Something failed that the user neither sees nor can mend: product support is told. Returns at once.
struct ReportFailure {
    QString title, reason;
    using Result = void;
};

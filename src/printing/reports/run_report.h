#pragma once

#include <QStringList>

struct TReportData;

struct ReportRequest {
    QStringList values; // of its parameters, in their order
    QString asked;      // the same in words, for the paper
    bool suppressesDetails = false;
    bool printsAtOnce = false; // after a question for the printer; else it is looked at first
};

// The database may have something against the run, or to say about it.
void RunReport(const TReportData& report, const ReportRequest& request);

#pragma once

#include "printing/reports/catalogue.h"

#include <functional>

struct FindReport {
    const ReportCatalogue& catalogue;
    std::function<bool(const TReportData&)> isFavorite;
    std::function<void(const TReportData&)> addToFavorites;
    QString& text; // that was looked for last
};

// The report that the user wants to go to, or none.
const TReportData* FindAReport(const FindReport& find);

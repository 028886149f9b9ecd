#pragma once

#include <QPoint>

struct TReportData;

// All that the catalogue says about a report, in a panel at that place of the screen. Any key or click closes it.
void ShowReportDetails(const TReportData& report, const QPoint& place);

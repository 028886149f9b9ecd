#pragma once

#include "printing/reports/report_tree.h"

// The reports that the user has put into folders of his own.
void LoadFavorites(ReportTree& tree, const ReportCatalogue& catalogue);
void SaveFavorites(ReportTree& tree);

// Lets the user choose a folder of the tree, or make one there. None when he cancels.
QTreeWidgetItem* AskForFavoriteFolder(ReportTree& favorites, const TReportData& report);

#pragma once

#include <QString>

class QWidget;
class TQORGridSQL;
struct GridLayout;

// Up to three columns, each ascending or descending, as "3 DESC,1". Null when cancelled.
QString askSortOrder(QWidget* parent, const GridLayout& layout, const QString& current);

// Shows the grid as it would be printed; prints it or exports it as CSV.
void showGridPreview(TQORGridSQL& grid);

#pragma once

#include <QString>
#include <functional>

class QWidget;
class TQORGridSQL;
struct GridLayout;

// Up to three columns, each ascending or descending, as "3 DESC,1". Null when cancelled.
QString askSortOrder(QWidget* parent, const GridLayout& layout, const QString& current);

// Shows the grid as it would be printed; prints it or exports it as CSV.
void showGridPreview(TQORGridSQL& grid);

// Ask the user's rights; without them everybody may.
struct GridRights {
    std::function<bool()> print, toFile;
};
GridRights& gridRights();

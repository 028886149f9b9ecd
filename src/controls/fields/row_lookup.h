#pragma once

#include <QString>
#include <QStringList>
#include <optional>

class QWidget;

// One row of a list: "CODE - Description", or its first column alone. Empty: cleared; none: cancelled.
struct RowLookup {
    QString caption = "Lookup Selection";
    QString procedure, parameters; // as the grid takes them
    QStringList items;             // in place of a procedure; the picked one comes back as it stands here
    QString current;
    bool firstColumnOnly = false;
    bool mayClear = true;
};
std::optional<QString> pickRow(QWidget* parent, const RowLookup& lookup);

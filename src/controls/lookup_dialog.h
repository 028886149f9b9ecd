#pragma once

#include <QString>
#include <QStringList>

class QWidget;

// Lets the user pick one of the items; the current one is selected. Null when cancelled, empty when cleared.
QString pickItem(QWidget* parent, const QString& caption, const QStringList& items, const QString& current,
                 bool allowClear);

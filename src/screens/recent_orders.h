#pragma once

#include <QString>

void NewOrd(const QString& orderId, const QString& orderName); // an order was opened: it leads the user's recent ones

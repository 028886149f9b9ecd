#pragma once

#include <QString>

bool TakesPeople(const QString& orderID); // false: it has ended, and the user has been told

// An order without any open assignment may be over: asks, and leads to where an order is ended.
void OfferToCloseOrder(const QString& orderID, const QString& question);

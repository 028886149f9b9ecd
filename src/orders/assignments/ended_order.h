#pragma once

#include <QString>

// An order without any open assignment may be over: asks, and leads to where an order is ended.
void OfferToCloseOrder(const QString& orderID, const QString& question);

// A closed one may have left people assigned, who seem busy then: asks for their end, too.
void OfferToEndAssignments(const QString& orderID);

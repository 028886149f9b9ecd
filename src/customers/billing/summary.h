#pragma once

#include <QString>
#include <functional>

class TQORSmoothMenu;

// The Options of a customer's or a division's master offer the summary to who may see it, once there is something to
// see. That is asked when they are opened, not with the record.
void OfferBillingSummary(TQORSmoothMenu& menu, std::function<QString()> customer);

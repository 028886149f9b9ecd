#pragma once

#include <QString>

// What the question before it names, and the deletion itself: the server takes all that hangs on the order along.
inline const QString OrderRelatedItems =
    "- Any related ZentraMATCH items. \r- Any related Calendar items. \r- Any related History items. \r";
void DeleteOrder(const QString& orderID);

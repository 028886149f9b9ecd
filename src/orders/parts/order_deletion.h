#pragma once

#include <QString>

// What the question before it names.
inline const QString OrderRelatedItems =
    "- Any related ZentraMATCH items. \r- Any related Calendar items. \r- Any related History items. \r";

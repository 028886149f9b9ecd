#pragma once

#include <QString>

// How many characters a text column takes. 0: it takes any number of them, or holds no text, or doesn't exist. A table
// is asked once in a session.
int TextLength(const QString& table, const QString& column);

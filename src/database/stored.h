#pragma once

#include <QString>
#include <functional>

// Hears each statement of db1 that may have written something, once it is committed.
extern std::function<void(const QString& sql)> heardOfStored;

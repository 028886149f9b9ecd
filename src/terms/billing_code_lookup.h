#pragma once

#include <QString>
#include <optional>

// Lets the user pick one of the billing codes that have rates in a branch, his own if none is given. None: he
// cancelled, or has been told that the branch has no codes. Career orders have codes of their own; no kind: all codes.
std::optional<QString> PickBillingCode(const QString& branch, std::optional<bool> career, const QString& current);

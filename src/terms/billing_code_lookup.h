#pragma once

#include <QString>
#include <optional>

class QWidget;

// Lets the user pick one of the billing codes that have rates in a branch. None: he cancelled, or has been told that
// the branch has no codes.
std::optional<QString> PickBillingCode(QWidget* parent, const QString& branch, bool career, const QString& current);

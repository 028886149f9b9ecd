#pragma once

#include <QDate>

#include <functional>
#include <optional>

struct SlipEntry;

// Whose slips are expected: of one customer, division, order, group of orders or branch, or of all who work in these
// days.
struct ExpectedGroup {
    QString kind, key, name; // "CM"; empty: all
    QString branch;          // of the batch
    QDate first, last;
};
std::optional<ExpectedGroup> ChooseExpectedGroup(const QString& branch);

// Shows them, and goes through those that are missing: each is entered as `enter` says.
void ShowExpectedSlips(const ExpectedGroup& group, const std::function<void(SlipEntry& entry)>& enter);

#pragma once

#include "criteria/criteria.h"

#include <optional>

// One criterion of a search that a person makes or changes: what of a record is meant, the condition and the value,
// and whether it is required or one of a group.
struct CriterionQuestion {
    const char* screen;
    QList<SearchColumn> columns;         // that are offered
    std::optional<Criterion> now = {};   // none: a new one
    int groups = 0;                      // that are in use; one more is offered
    QList<Criterion> proposals = {};     // what columns begin with
    std::function<bool()> planDays = {}; // for a schedule of the search's own; true: it has days
    std::function<void(const SearchColumn& column, const Criterion& criterion)> store;
};
bool AskCriterion(const CriterionQuestion& question); // false: he gave it up

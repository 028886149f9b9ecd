#pragma once

#include "terms/requests.h"

#include <QStringList>

// A window whose people can be taken over into the match of an order: the marked ones, or the current one.
class PeopleWindow {
public:
    virtual ~PeopleWindow() = default;
    virtual bool Shows(const SeedMatch& people) const = 0; // by the key of its search, or of its match
    virtual QStringList People(bool marked) const = 0;
};

void AddCandidates(const SeedMatch& people); // from the window that shows them; who is listed already stays as he is

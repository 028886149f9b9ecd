#pragma once

#include "controls/form/form_part.h"
#include "terms/requests.h"

// The people whom a new order is begun for: they were chosen in a search or another match. Once it is stored, its
// match gets them.
class ChosenPeople : public FormPart {
public:
    ChosenPeople(FormFields& form, const SeedMatch& people) : FormPart(form), people_(people) {}

    bool Any() const { return !people_.search.isEmpty() || !people_.match.isEmpty(); }
    const SeedMatch& operator*() const { return people_; }

    void Store(const QString& key) override { people_.order = key; }
    void Stored(bool added) override;

private:
    SeedMatch people_;
};

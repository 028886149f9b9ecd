/*
 * Hands the chosen people on after the order is stored, and only once, since they are forgotten in
 * the same step.
 */
#include "orders/parts/chosen_people.h"

#include "screens/requests.h"

#include <utility>

void ChosenPeople::Stored(bool) {
    // Asked before the exchange, which empties what Any() looks at.
    const bool any = Any();
    const SeedMatch people = std::exchange(people_, {});
    if (any) Request(people);
}

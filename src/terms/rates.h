#pragma once

#include "core/money.h"

#include <array>
#include <functional>

// What an hour of regular time, overtime and double time earns and costs. Orders, assignments, offers, mass changes
// and the calculator all reckon with these functions: the same input never gives two results.
enum RateBand { RG, OT, DT };

struct Rate {
    Currency pay, bill;
    auto operator<=>(const Rate&) const = default;
};
using Rates = std::array<Rate, 3>;       // rates[OT].pay
using Factors = std::array<Currency, 3>; // a markup of 1.45 on the pay, or a margin of 25 percent

// An office either has multiples of the regular bill rate for overtime and double time, or bills each pay rate with
// its own markup or margin. For the pay the law knows one answer: 1.5 and 2.
struct RateBasis {
    Currency overtime, doubleTime; // 1.5, 2; both 0: there are none
    bool IsSet() const { return overtime != Currency{} || doubleTime != Currency{}; }
};

enum class RateLeft { RegularPay, RegularBill, Other }; // the field that somebody has just left

// The rates that follow from a change. Without multiples they follow once, from the first regular pay; `bill` fills
// in the bill rates then. Overtime that is billed with the markup of regular time keeps doing so when that changes.
Rates FollowingRates(Rates now, const Rates& before, RateLeft left, const RateBasis& basis, const std::function<void(Rates&)>& bill);

void PayFromRegular(Rates& rates); // overtime and double time
void BillByMarkup(Rates& rates, const Factors& markups);
void BillByMargin(Rates& rates, const Factors& margins, const Factors& costs); // costs of an hour, not only its pay
void PayByMarkup(Rates& rates, const Factors& markups);                        // from the regular bill; then the other bills

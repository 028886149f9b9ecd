/*
 * Reckons pay and bill rates from one another without asking the database. FollowingRates decides
 * which rates follow when a field is left, comparing the rates before and after the change; the
 * other functions apply fixed multiples, markups or margins to all bands. Results are rounded to
 * the cent at each step, so overtime is reckoned from pay that is already rounded.
 */
#include "terms/rates.h"

// Currency counts ten-thousandths: 15000 is 1.5, and 1000000 is 100 percent.
static constexpr Currency oneAndAHalf{15000}, twice{20000}, hundred{1000000};

void PayFromRegular(Rates& rates) {
    rates[OT].pay = NearestCent(rates[RG].pay * oneAndAHalf);
    rates[DT].pay = NearestCent(rates[RG].pay * twice);
}

// What an hour of it is billed at with the markup of regular time; 0 without one.
static Currency billLikeRegular(const Rates& rates, RateBand band) { return NearestCent(rates[band].pay * rates[RG].bill / rates[RG].pay); }

// Overtime of 12.75 an hour is paid 19.13, not 19.125: a few cents of its bill make no other markup.
static bool isBilledLikeRegular(const Rates& rates, RateBand band) {
    // The difference may be up to 0.03 either way, both limits included.
    const Currency more = rates[band].bill - billLikeRegular(rates, band);
    return more <= Currency{300} && more >= Currency{-300};
}

Rates FollowingRates(Rates now, const Rates& before, RateLeft left, const RateBasis& basis, const std::function<void(Rates&)>& bill) {
    if (!basis.IsSet()) {
        // The first regular pay sets the other pay rates whichever field was left, and this is the
        // one place where `bill` is called.
        if (before[RG].pay == Currency{} && now[RG].pay != Currency{}) {
            PayFromRegular(now);
            bill(now);
        } else if (left == RateLeft::RegularPay && now[RG].pay != before[RG].pay) { // a raise is one for overtime, too
            // Overtime follows only if it matched the old regular pay. When 10 becomes 12,
            // overtime of 15 becomes 18, but an agreed 16 stays.
            Rates old = before, raised = now;
            PayFromRegular(old);
            PayFromRegular(raised);
            for (const RateBand band : {OT, DT})
                if (before[band].pay == old[band].pay) now[band].pay = raised[band].pay;
        } else if (left == RateLeft::RegularBill && now[RG].bill != before[RG].bill) {
            // The old rates tell whether the markup was shared, the new ones give the bill. With
            // pay of 10 and 15, a regular bill raised from 14.50 to 15 takes overtime from 21.75
            // to 22.50.
            for (const RateBand band : {OT, DT})
                if (isBilledLikeRegular(before, band)) now[band].bill = billLikeRegular(now, band);
        }
    } else if (left == RateLeft::RegularPay && now[RG].pay != before[RG].pay) {
        PayFromRegular(now);
    } else if (left == RateLeft::RegularBill && now[RG].bill != before[RG].bill) {
        now[OT].bill = NearestCent(now[RG].bill * basis.overtime);
        now[DT].bill = NearestCent(now[RG].bill * basis.doubleTime);
    }
    return now;
}

void BillByMarkup(Rates& rates, const Factors& markups) {
    for (const RateBand band : {RG, OT, DT}) rates[band].bill = NearestCent(rates[band].pay * markups[band]);
}

void BillByMargin(Rates& rates, const Factors& margins, const Factors& costs) {
    // The margin is a share of the bill, not of the cost: a cost of 15 with 25 percent gives 15 *
    // 100 / 75 = 20. From 100 percent on, the bill stays as it was.
    for (const RateBand band : {RG, OT, DT})
        if (margins[band] < hundred) // no rate earns more than itself
            rates[band].bill = NearestCent(costs[band] * hundred / (hundred - margins[band]));
}

void PayByMarkup(Rates& rates, const Factors& markups) {
    // A bill of 14.50 with a markup of 1.45 gives pay of 10, so overtime is paid 15 and billed at
    // 21.75. The regular bill stays as entered.
    rates[RG].pay = NearestCent(rates[RG].bill / markups[RG]);
    PayFromRegular(rates);
    for (const RateBand band : {OT, DT}) rates[band].bill = NearestCent(rates[band].pay * markups[band]);
}

#include "employees/yearly_pay.h"

#include "controls/fields/number_edit.h"

#include <cmath>

static double rounded(double amount) { return std::round(amount * 100) / 100; }

void KeepPayEqual(TQORNumEdit& hourly, TQORNumEdit& yearly) {
    // A yearly pay is seldom a whole number of cents an hour: only passing by must not round it.
    const auto differ = [&] { return rounded(yearly.GetValue() / hoursOfAYear) != rounded(hourly.GetValue()); };
    hourly.OnLeave([&, differ] {
        if (differ()) yearly.SetValue(rounded(hourly.GetValue() * hoursOfAYear));
    });
    yearly.OnLeave([&, differ] {
        if (differ()) hourly.SetValue(rounded(yearly.GetValue() / hoursOfAYear));
    });
}

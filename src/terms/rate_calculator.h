#pragma once

#include "terms/rate_terms.h"

#include <optional>

// The window that tries out rates, markups and margins. Nothing when it was closed without saving.
std::optional<Rates> CalculateRates(const RateTerms& terms, const Rates& rates);

#pragma once

#include "matching/fill_match.h"

// Asks whom a match looks for, and fills its list. At once: with what is proposed.
void AskQuickCriteria(const MatchFilling& match, bool atOnce = false);

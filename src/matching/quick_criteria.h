#pragma once

#include "matching/build.h"

// Asks whom a match looks for, and fills its list. At once: with what is proposed.
void AskQuickCriteria(const MatchBuild& match, bool atOnce = false);

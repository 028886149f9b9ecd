#pragma once

#include "matching/fill_match.h"

#include <QStringList>

// The criteria of a match that stand in no field of their own; above them those that do, in words.
void EditAdvancedCriteria(const MatchFilling& match, const QStringList& quickCriteria);

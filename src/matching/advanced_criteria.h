#pragma once

#include "matching/build.h"

#include <QStringList>

// The criteria of a match that stand in no field of their own; above them those that do, in words.
void EditAdvancedCriteria(const MatchBuild& match, const QStringList& quickCriteria);

#pragma once

class TQORNumEdit;

inline constexpr double hoursOfAYear = 2080; // 40 a week

// An hourly and a yearly pay that say the same: who changes one changes the other.
void KeepPayEqual(TQORNumEdit& hourly, TQORNumEdit& yearly);

#pragma once

#include <QString>

// Fills the list of a match with the employees who meet its saved criteria.
struct MatchFilling {
    QString match;
    QString order, division, customer; // none: a match of its own
    bool withNotWantedBack = false;    // also whom this customer doesn't want back
    bool withResponders = false;       // also who has answered already, whatever the criteria say
    bool keepsList = false;            // those who are listed stay
};
bool FillMatch(const MatchFilling& build); // false: the list is as it was, and the user knows why

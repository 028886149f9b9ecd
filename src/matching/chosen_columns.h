#pragma once

#include "matching/match_record.h"

class TQORGridSQL;

// The last three columns of a match: each match chooses what they tell of its candidates.
class ChosenColumns {
public:
    ChosenColumns(TQORGridSQL& grid, const Match& match) : grid_(grid), match_(match) {}

    void Show();             // works out their values, and names them; the list has to be filled again
    bool Choose(int number); // 1 to 3; false: nothing has changed

private:
    TQORGridSQL& grid_;
    const Match& match_;
};

#pragma once

#include "criteria/criteria.h"
#include "matching/match_record.h"

#include <functional>

class QMenu;
class TQORGridSQL;

// The last three columns of a match: each match chooses what they tell of its candidates.
class ChosenColumns {
public:
    ChosenColumns(TQORGridSQL& grid, const Match& match);

    void WorkOut();                                                                        // their values, before the list is filled
    void Name();                                                                           // after it has read its layout
    bool Choose(int number);                                                               // 1 to 3; false: nothing has changed
    void AddTo(QMenu& menu, const QString& caption, const std::function<void()>& changed); // of a column of theirs

private:
    TQORGridSQL& grid_;
    const Match& match_;
    const QList<SearchColumn> offered_; // with the names that the agency gives them today
    int keys_[3] = {};
};

#pragma once

#include <QString>
#include <functional>
#include <span>
#include <vector>

class TQORGridSQL;

// The people of a match as its window lists them: who comes, who goes, and what is marked. Rows count from 1.
class CandidateList {
public:
    // `refresh` fills the grid anew, with all that follows from who is in it.
    CandidateList(TQORGridSQL& grid, const QString& match, std::function<void()> refresh)
        : grid_(grid), match_(match), refresh_(std::move(refresh)) {}

    void Add();                       // whom the user looks up
    void Remove(int first, int last); // either may be the earlier one
    int Current() const;
    int Last() const;

    // A range is begun at one row and removed from another.
    void BeginRange() { begin_ = Current(); }
    void ForgetRange() { begin_ = 0; }
    bool HasRange() const { return begin_ > 0; }
    void RemoveRange();
    QString RangeCaption() const; // "Remove 6 candidates from  [Ford, Sharon]  to  [Rose, Jason]"

private:
    struct Candidate {
        QString employee;
        int row;
    };
    void removeTogether(std::span<const Candidate> candidates);
    void noteRemoved(std::vector<Candidate> gone);

    TQORGridSQL& grid_;
    const QString& match_;
    const std::function<void()> refresh_;
    int begin_ = 0;
};

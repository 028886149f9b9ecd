#pragma once

#include "matching/match_record.h"
#include "matching/outside_resume.h"

class TQORGridSQL;

// The résumés of a match's candidates: sent to the customer, and read or changed in the word processor.
class CandidateResumes {
public:
    CandidateResumes(TQORGridSQL& grid, const Match& match) : grid_(grid), match_(match) {}

    bool CanSend() const; // somebody is marked
    void AskAndSend();    // the user chooses how
    void Send(bool byFax);
    void ShowStatus();

    bool CanEdit() const;
    void Edit(); // the current candidate's
    OutsideResume outside;

private:
    TQORGridSQL& grid_;
    const Match& match_;
};

#pragma once

#include "matching/match_record.h"
#include "terms/assignment_gate.h"

class TQORGridSQL;

// What the office says about offering work to the people of a match.
struct OfferRules {
    OfferRules() = default;
    explicit OfferRules(const Match& match);
    QString order;
    bool doNotService = false, stopsNotWantedBack = false, mayBeInactive = false, creditUnchecked = false;
};

// What speaks against offering an assignment to the candidate of the current row.
struct CandidateCheck {
    CandidateCheck(const TQORGridSQL& grid, const OfferRules& rules);

    QString Notes() const; // as the recruiter reads them while he goes through the list
    bool IsGood() const;   // nothing forbids it
    bool MayBeOffered();   // says what has to be said, and asks where he works by now

    QString employee, name;
    AssignmentFindings findings;

private:
    QString order_;
    QString papers_; // those that are missing or have expired
};

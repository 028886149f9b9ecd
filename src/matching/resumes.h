#pragma once

#include "matching/match_record.h"

#include <functional>
#include <memory>

class DocumentSession;
class TQORGridSQL;

// The résumés of a match's candidates: sent to the customer, and read or changed in the word processor.
class CandidateResumes {
public:
    CandidateResumes(TQORGridSQL& grid, const Match& match);
    ~CandidateResumes();

    bool CanSend() const; // somebody is marked
    void AskAndSend();    // the user chooses how
    void Send(bool byFax);
    void ShowStatus();

    bool CanEdit() const;
    void Edit(); // the current candidate's
    bool IsOpenOutside() const { return bool(session_); }
    std::function<void()> OpenedOrClosed;

private:
    void store(const QString& employee, const DocumentSession& edited);

    TQORGridSQL& grid_;
    const Match& match_;
    std::unique_ptr<DocumentSession> session_;
};

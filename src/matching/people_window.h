#pragma once

#include "terms/requests.h"

#include <QStringList>

class TQORGridSQL;

// A window whose people can be taken over into the match of an order: the marked ones, or the current one.
class PeopleWindow {
public:
    virtual ~PeopleWindow() = default;
    virtual bool Shows(const SeedMatch& people) const = 0; // by the key of its search, or of its match
    virtual QStringList People(bool marked) const = 0;
};

// That of a match. The quick view of a candidate goes through its list, too.
class CandidateWindow : public PeopleWindow {
public:
    virtual TQORGridSQL& Candidates() const = 0;
    virtual bool MayBeOffered() const = 0; // the current one, as far as the office's rules go
    virtual QString Notes() const = 0;     // what speaks against him
    virtual void Offer() = 0;
};

void AddCandidates(const SeedMatch& people); // from the window that shows them; who is listed already stays as he is

bool MayAddToOrders();                                             // people, to the matches of orders
bool MayCreateOrders();                                            // of one kind at least
void AddToChosenOrder(SeedMatch people, ChooseOrder::For purpose); // the user looks it up, and goes on in its match

void NoteAboutPeople(const QStringList& employees, const char* mode); // one entry about all of them: "HISTORY", ...

#pragma once

#include "terms/assignment_gate.h"

#include <QDate>
#include <optional>

// What the subjects ask of one another about orders and assignments (screens/requests.h).

// Records a candidate's answer; an accepted offer becomes his assignment.
struct OfferAssignment {
    QString order, employee;
    std::optional<AssignmentFindings> findings{}; // none: the offer looks for itself
    bool isOneOfMany = false, fromQuickView = false;
    std::optional<int> openAssignments{}; // of his that the user has been told of; none: those that the findings name
    using Result = bool;                  // saved
};

// The calendar of an order's days; with an assignment, the days on which it works.
struct ScheduleDays {
    QString order, assignment, employee;
    QDate from;
    bool onMatchingDays = false; // he is put on those first that suit him and are open
    using Result = void;
};

// Lets the user change the hours of one day in which somebody is available.
struct EditAvailableHours {
    QString employee;
    QDate day;
    using Result = bool; // he has
};

// The days that an order's match looks for, whatever the order itself has.
struct ScheduleMatch {
    QString order;
    using Result = bool; // there are some
};

// Sends evaluation forms: to the customers, or those of the employees to them.
struct MailEvaluations {
    bool ofEmployees = false;
    struct Form {
        QString assignment, address;
    };
    QList<Form> forms;
    using Result = QStringList; // the assignments whose forms went out
};

// Prints them at once from the office's own templates.
struct PrintEvaluations {
    bool ofEmployees = false;
    QStringList assignments;
    using Result = QStringList; // those that were printed
};

// A candidate is offered the position of a career order: his answer is recorded, and a "yes" places him.
struct OfferPosition {
    QString order, employee;
    QString item{}; // of the calendar, that is done with it
    using Result = void;
};

// Somebody writes what came of another step towards a career order, or plans the next one. With a temporary order it is
// an entry about its candidate.
struct CareerStep {
    QString order, employee{}, contact{};
    QString event{}; // empty: he chooses
    bool isPlanned = false;
    using Result = void;
};

// Fills the match of a new order with people who were chosen elsewhere: marked in a search, or in another match.
struct SeedMatch {
    QString order, title;
    QString search, match; // the key of one of them
    bool all = false;      // not only the marked ones
    using Result = void;
};

// The match of a new order asks what that of an earlier one asked, and shows what else it can ask at once.
struct MatchLike {
    QString order, pattern, title; // the keys of both orders
    using Result = void;
};

// A new order for these people: it proposes whatever it needs, stores itself and fills its match with them.
struct OrderForThem {
    SeedMatch people; // their order isn't known yet
    QString division;
    using Result = void;
};
struct CareerOrderForThem {
    SeedMatch people;
    QString division;
    using Result = void;
};

// Lets the user choose an order, or an assignment. Nothing when he chooses none.
struct ChosenOrder {
    QString order, customer, description;
    QString assignment, name; // where one was asked for
};
struct ChooseOrder {
    enum For { History, Assignment, Offer, Timecards, SearchResults, Match } purpose = History;
    QString branch; // of the batch of time cards
    using Result = std::optional<ChosenOrder>;
};

// Lets the user find an employee and one of his assignments, for whatever is paid for it.
struct ChosenAssignment {
    QString employee, name, assignment, customer;
};
struct ChooseAssignment {
    QString search{};   // a name, or the employee's number
    QString branch{};   // of the assignments
    QString customer{}; // whose assignment is selected first
    using Result = std::optional<ChosenAssignment>;
};

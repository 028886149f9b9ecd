#pragma once

#include "cast.h"
#include "chance.h"
#include "database.h"
#include "words.h"

#include <algorithm>
#include <deque>
#include <set>
#include <string>
#include <vector>

namespace demo {

// A year of an agency at work. Each subject has a file and builds on what those before it have left here; a record
// that exists is used, never drawn again. Dates count from this week's Monday or from today, so the agency is always
// alive.

struct Place {
    int key;
    std::string postalCode, state, city;
    std::string branch; // the one that looks after it
};

struct Employee {
    std::string id, first, last, mail, mobile;
    std::string owner, branch, state;
    const Trade* trade;
    bool isWoman, isCareer, isActive, isHired;
    Moment born, applied, hired;                           // hired: when applied, for those who are not on the payroll
    Moment freeFrom;                                       // nobody has two jobs at a time
    bool isCase() const { return id <= cast::softBooked; } // his work is written down; chance gives him none

    std::string name() const { return first + " " + last; }
};

struct Contact {
    std::string id, name, phone;
};

struct Customer {
    std::string id, name, branch, sales, profile;
    const Company* company;
    Moment since;
    std::string purchaseOrder; // on its slips, where it keeps track of one
};

struct Division {
    std::string id, name, branch, state, service; // service: its recruiter
    const Customer* customer;
    std::string business; // an office of a plant is an office
    std::vector<Contact> contacts;
};

struct Order {
    std::string id;
    const Division* division;
    const Trade* trade;
    int needed;
    Moment taken{}, start{}, end{};
    long pay = 0, bill = 0; // cents an hour
    bool isCareer = false;
    const char* closed = nullptr; // the reason, once it is over
    bool isInquiry = false;
    // Single days: who works and when is kept for each of them. Empty: a weekly schedule.
    std::string days{}; // "12345", Sunday is 7
    int hour = 8;
    Employee* placed = nullptr; // on a career order

    const Customer& customer() const { return *division->customer; }
};

struct Assignment {
    std::string id;
    const Order* order;
    Employee* employee;
    Moment start, end;
    const char* ended = nullptr; // the reason, once it is over
    bool isSoft = false;
    int notAgain = 0;             // 2: the customer doesn't want him back
    std::string vendor{};         // who pays him
    std::vector<Moment> shifts{}; // where the order has days
};

class Agency {
public:
    Agency(Database& database, int people);

    Database& db;
    const int people; // employees
    Moment today;     // midnight
    std::vector<Place> places;
    std::deque<Employee> employees; // what points into these stays valid
    std::deque<Customer> customers;
    std::deque<Division> divisions;
    std::deque<Order> orders;
    std::deque<Assignment> assignments;

    // Of very many people, customers and orders only the first ones have everything, the others what searches and
    // lists read.
    bool isLarge() const { return people > 5000; }
    bool isWellKnown(const std::string& id) const { return !isLarge() || id <= "00000300"; }
    template <class Records>
    auto wellKnown(const Records& records) const {
        struct First {
            typename Records::const_iterator from, to;
            auto begin() const { return from; }
            auto end() const { return to; }
        };
        return First{records.begin(), std::ranges::find_if(records, [this](const auto& record) { return !isWellKnown(record.id); })};
    }

    // Each week has a batch of slips. Most have been paid and billed, the last four are on their way.
    static constexpr int firstOpenWeek = -4;
    int firstWeek() const { return isLarge() ? -8 : -56; }
    int batchOf(int week) const { return week - firstWeek() + 1; } // its key

    // Each record has a chance of its own, so a new row anywhere leaves all others as they are.
    Chance chanceFor(const std::string& record) const;

    Moment week(int weeks, int day = 0, int hour = 0, int minute = 0) const; // from this week's Monday
    Moment day(int offset, int hour = 0, int minute = 0) const { return today + days(offset) + hours(hour) + minutes(minute); }
    Moment workday(int offset, int hour, int minute = 0) const;             // that many workdays from today
    Moment inOffice(Chance& chance, Moment day) const;                      // that day or the workday before, while the office is open
    Moment known(Moment when) const { return std::min(when, day(-1, 16)); } // what is on record has happened

    Employee& person(const char* key) { return employees[std::size_t(std::stoi(key)) - 1]; }
    const Order& order(const char* key) const { return orders[std::size_t(std::stoi(key)) - 1]; }
    const Division& division(const std::string& customer, std::size_t number = 0) const;

    std::string recruiter(Chance& chance, const std::string& branch) const; // or the seller who also places people
    std::string phone(Chance& chance, const std::string& branch) const;
    std::string registrationCode(const std::string& id) const; // for the portal: "E00000002" or "C00000002"
    std::string mobile(const std::string& branch);             // each finds one person
    std::string street(Chance& chance) const;
    const Place& placeNear(Chance& chance, const std::string& branch) const;
    const Place& placeOf(Chance& chance, const std::string& name,
                         const std::string& branch) const; // "Joliet Warehouse"

private:
    Moment monday_;
    std::map<std::string, int> mobiles_;
};

void addEmployees(Agency& agency);
void addResumes(Agency& agency);
void addCustomers(Agency& agency);
void addOrders(Agency& agency);
void writeOrder(Agency& agency, const Order& order, const std::string& workClass);
void writeAssignment(Agency& agency, const Assignment& assignment);
void addHours(Agency& agency);
void addTimeslips(Agency& agency);
void writeHoursFile(Agency& agency, const std::string& file); // waits to be imported
void addMoney(Agency& agency);
void addMatches(Agency& agency);
void addPortal(Agency& agency);
void addHistory(Agency& agency);
void addAgenda(Agency& agency);

// A history entry. Its text may name {E} the employee, {N} his whole name, {C} the contact, {O} the customer, {T} the
// job, {D} a day to come. What it is about follows from the most exact record: an assignment brings its order and
// employee along.
struct Note {
    std::string_view text;
    const char* event = "GC";
    const char* method = "V";
    std::string user{};
    Moment when{};
    const Employee* employee = nullptr;
    const Division* division = nullptr;
    const Contact* contact = nullptr;
    const Order* order = nullptr;
    const Assignment* assignment = nullptr;
    const char* salesClass = nullptr; // a call report
    bool isLookedAfter = false;       // the next planned contact counts from here
    bool isPayroll = false;
    bool isMail = false; // to the employee, else to the contact
    std::string_view subject{};
    std::string file{}, content{};
    bool isResume = false;
    const char* healthReason = nullptr;
};
void addNote(Agency& agency, Note note);
std::string filled(Chance& chance, const Note& note); // its text with the names

std::string monthYear(Moment moment); // "032024", as people give the dates of a job

} // namespace demo

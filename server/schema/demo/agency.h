#pragma once

#include "chance.h"
#include "database.h"
#include "words.h"

#include <algorithm>
#include <string>
#include <vector>

namespace demo {

struct Place {
    int key;
    std::string postalCode;
    std::string state;
    std::string branch; // the branch that looks after it
    std::string city;
};

struct Employee {
    std::string id;
    std::string first;
    std::string last;
    std::string owner;
    std::string branch;
    std::string state;
    const Trade* trade;
    bool isCareer;
    bool isActive;
    bool isWoman;
    std::string mobile;
    Moment born;
    Moment applied;
    Moment hired; // the same for those who are not on the payroll yet
    bool isHired;
    Moment freeFrom;
};

struct Contact {
    std::string id;
    std::string name;
};

struct Division {
    std::string id;
    std::string customer;
    std::string customerName;
    std::string name;
    std::string business;
    std::string industry;
    std::string branch;
    std::string state;
    std::string profile;
    std::string service; // user
    std::string sales;   // user
    std::vector<Contact> contacts;
};

struct Agency {
    Database& db;
    Chance chance{20240917};
    Moment today; // midnight
    std::vector<Place> places{};
    std::vector<Employee> employees{};
    std::vector<Division> divisions{};

    Agency(Database& database);

    Moment day(int offset, int hour = 0, int minute = 0) const {
        return today + days(offset) + hours(hour) + minutes(minute);
    }
    Moment workday(int offset, int hour, int minute = 0) const;             // the same, moved off a weekend
    Moment known(Moment when) const { return std::min(when, day(-1, 16)); } // what is on record has happened
    std::string phone(const std::string& branch);
    std::string street();
    const Place& placeNear(const std::string& branch);
    const Place& placeOf(const std::string& name, const std::string& branch); // "Joliet Warehouse" lies in Joliet
};

void addEmployees(Agency& agency, int count);
void addCustomers(Agency& agency);
void addOrders(Agency& agency, int count);
void addTimeslips(Agency& agency);
void addShifts(Agency& agency);
void addPlans(Agency& agency);

// Writes a history entry; the texts may hold {E}, {C}, {O}, {T}, {D} and {S}.
struct Note {
    std::string_view text;
    const char* event = "GC";
    const char* method = "V";
    std::string user{};
    Moment when{};
    const Employee* employee = nullptr;
    const Division* division = nullptr;
    const Contact* contact = nullptr;
    std::string order{};
    std::string assignment{};
    std::string_view title{};
    const char* salesClass = nullptr;
};
void addNote(Agency& agency, const Note& note);
std::string fillText(Agency& agency, const Note& note);

} // namespace demo

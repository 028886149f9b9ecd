#pragma once

#include <QDateTime>
#include <QString>
#include <QStringList>

#include <memory>
#include <optional>
#include <stdexcept>
#include <vector>

// The user's own calendar and address book, as files that calendar and mail programs open too: one iCalendar file,
// and a folder with one vCard for each contact. What others have written there is kept.

struct CalendarError : std::runtime_error { // with a text for the user
    explicit CalendarError(const QString& text) : std::runtime_error(text.toStdString()) {}
};

struct Appointment {
    QString id; // empty for a new one
    QString subject;
    QString body;
    QString location;
    QStringList categories;
    QDateTime start;
    QDateTime end;
    std::optional<int> reminderMinutes; // before the start; none: no reminder
    bool outOfOffice = false;
    bool isSeries = false;   // this is only its first time
    QStringList people = {}; // who is linked to it: mail addresses or names

    bool has(const QString& category) const { return categories.contains(category, Qt::CaseInsensitive); }
};

struct Contact {
    QString customerId; // ties the card to a record
    QString salutation, firstName, lastName, nickName;
    QString jobTitle, company;
    QString street, city, state, postalCode;
    QString phone, fax, mobile;
    QString eMail, webPage;
};

class UserCalendar {
public:
    virtual ~UserCalendar() = default;

    // All of them throw CalendarError.
    virtual std::vector<Appointment> withCategory(const QString& category) = 0; // in the calendar's order
    virtual std::optional<Appointment> withLocation(const QString& location) = 0;
    virtual void save(Appointment& appointment) = 0; // adds or changes; a new one gets its id
    virtual void remove(const QString& id) = 0;
};

std::unique_ptr<UserCalendar> openCalendar(const QString& file = {}); // empty: the one from this workstation's settings

// Without a folder the user's own address book.
void saveContact(const Contact& contact, const QString& folder = {});    // changes the card with this customer id, or adds one
QString customerIdOf(const QString& person, const QString& folder = {}); // by mail address or name; empty when unknown

bool tryCalendar(const QString& file); // reads all of it, for the reader of outside files: others write into it

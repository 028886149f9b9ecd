#pragma once

#include <QString>

// A saved list of candidates: that of an order, or one of its own.
struct Match {
    QString key, title;
    QString order, customer, customerName, division, divisionName; // empty without an order
    bool isCareerOrder = false;
    bool hasDays = false; // the order names single days
};
Match ReadMatch(const QString& key); // without a key: it has been deleted
Match FindMatch(const QString& key); // the same, and the user is told so

QString InitializeZentraMATCH(const QString& order, const QString& description); // the order's own, made if need be

// A saved list becomes that of an order. The user who is working on it just now, if there is one: nothing is copied.
QString AssignZentraMATCHKeyToOrder(const QString& match, const QString& order);

QString NameNewMatch(); // asks for a name and makes a list of its own; empty: he gave it up

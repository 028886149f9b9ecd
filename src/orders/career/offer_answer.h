#pragma once

#include "core/money.h"

#include <QDateTime>

// What a candidate answered when he was offered the position of a career order. "Accepted" places him.
struct OfferAnswer {
    enum State { Accepted = 1, Considering, Declined, Other };

    QString order, employee, contact;
    QString item; // of the calendar; without one it is added as done
    State state = Accepted;
    QDateTime date;           // of his first day, or of the answer
    Currency salary, fee;     // where he has accepted
    QString reason, comment;  // why not
    bool isConverted = false; // he worked there already

    void Store() const; // the server refuses it where somebody else was placed meanwhile
};

QString ContactOfCareerOrder(const QString& orderID); // who speaks for the customer

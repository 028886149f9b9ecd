#pragma once

#include <QDate>
#include <functional>
#include <optional>

// Slips of one batch, typed one after another in one window, which stays: who types ahead loses no key.
struct SlipEntry {
    int batch = 0;
    bool isCareer = false;
    QString branch; // of the batch; only its people and orders may be chosen
    bool editPayroll = false, editBilling = false;
    QDate weekEnding, startDate; // of the last slip, or what the next one is for

    int slip = -1; // a stored one to edit

    struct Person {
        QString employee, assignment; // empty: will be chosen
    };
    Person person;
    // Whose is next, after each that is done; none ends the entry. An empty one is left out, not stored.
    std::function<std::optional<Person>(bool isStored)> next;
};
void EnterSlips(SlipEntry& entry);

#pragma once

#include <QString>
#include <QStringList>

#include <vector>

// What the onboarding provider sends back about new employees.

// One deciphered line: the names of its fields, then their values, for each employee.
struct InboundLine {
    bool isFrom2020 = false, hasCounty = false; // later layouts have more fields
    QStringList names;
    std::vector<QStringList> records;

    static InboundLine Read(const QString& text);
    QString EmployeeOf(const QStringList& record) const;
};

// Takes in all files that wait, and tells the user how many employees it has changed. A bad file is marked and doesn't
// hold up the others.
void ImportOnboardingFiles();

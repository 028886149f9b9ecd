#pragma once

#include <QStringList>

// People who are written to a file, or sent to a call service.
struct ExportedPeople {
    QString match, order; // the list that they come from; with an order, their answers choose among them
    struct Person {
        QString employee, response;
    };
    QList<Person> people;
};
void ExportPeople(const ExportedPeople& people);

void ShowBroadcast(const QString& exported); // what the call service has made of an earlier export

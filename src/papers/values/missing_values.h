#pragma once

#include <QList>
#include <QStringList>

struct MissingValues {
    QString person;
    QStringList names; // that stand for nothing in what he would get
};

// Before anything is sent. False: the user sees to it first.
bool MayBeSentWithout(const QList<MissingValues>& letters);

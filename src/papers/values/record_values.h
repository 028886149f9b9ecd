#pragma once

#include "controls/context.h"

#include <QHash>
#include <QString>
#include <QStringList>

// What letters, mails, history texts and web addresses put in: a name such as EmployeeFirstName stands for a value of
// the record that they are about. Only what a text names is read.

// The records by the kind of their names: "User", "Branch", "Customer", "Division", "Employee", "Contact", "Order",
// "CareerOrder", "Assignment", "Vendor"; "Merit Evaluation" or "Employee Satisfaction" for the form of an assignment.
using RecordKeys = QHash<QString, QString>;

// Those that belong to a record, with the current user and his branch. An employee may stand for the one it names.
RecordKeys KeysAround(TQORContext context, const QString& key, const QString& employee = {});

inline const QString MissingValue = "Error - reference source not found";

QHash<QString, QString> RecordValues(const QStringList& names, const RecordKeys& keys, const QString& otherwise = MissingValue);

// Puts values in place of $$$EmployeeFirstName$$$, whatever the letter case. `missing` gets the names that stand for
// nothing, and `otherwise` what is written instead, with %1 for the name. A name that nobody knows is missing, too, for who
// asks; else it stays.
//
// Texts that the office writes may name values, and so may an order's description. A person's name never does: one that
// looks like it gets a blank, so that it means nothing the next time either.
enum class ValuesFor { Text, WebAddress }; // there they are encoded
QString ReplaceRecordValues(const QString& text, const RecordKeys& keys, QStringList* missing = nullptr,
                            const QString& otherwise = MissingValue, ValuesFor use = ValuesFor::Text);
inline const QString StandingName = "$$$%1$$$"; // otherwise: as it was

// The same for a template that somebody wrote in his word processor, with fields such as "REF EmployeeFirstName". All
// else in it stays as it is.
QByteArray MergeRecordValues(const QByteArray& rtf, const RecordKeys& keys, const QString& otherwise = MissingValue);

// The names in a template that read like one of a record and mean nothing, such as EmployeeCity: they stay in the letter.
QStringList UnknownRecordValues(const QByteArray& rtf);

// The office's own, which lie beside the program, as RTF; empty when it has none of that name: "Fax Coversheet".
QString DocumentTemplates(); // their folder
QString OwnTemplates();      // that of the letters that the user has written himself
QByteArray DocumentTemplate(const QString& name);
QStringList TemplateKinds(); // "*.rtf" and what else word processors write
QByteArray MergedTemplate(const QString& name, const RecordKeys& keys, const QString& otherwise = MissingValue);

// What a user may put into a template: "Employee Master First Name" and its name.
struct RecordValueName {
    QString description, name;
};
QList<RecordValueName> RecordValueNames();

// The way from one place to another on the map that the office uses; empty without one.
struct MapPlace {
    QString street, city, state, postalCode, country;
};
QString MapAddress(const MapPlace& from, const MapPlace& to);

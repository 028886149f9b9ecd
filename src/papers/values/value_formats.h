#pragma once

#include <QHash>
#include <QString>

// How papers, letters and mails show the values of the database: "money", "phone", "yes", ... or a table of codes.
class ValueFormats {
public:
    QString Shown(const QString& value, const QString& format);

private:
    QString description(const QString& table, const QString& code);
    QHash<QString, QString> known_; // each code is asked for once
};

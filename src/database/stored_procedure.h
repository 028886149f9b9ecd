#pragma once

#include "database/database.h"

#include <QDateTime>

#include <vector>

// One parameter of a stored procedure. Its type comes from the server; texts are turned into what that type asks for.
// An empty text sets NULL.
class TParameter {
public:
    enum Type { Text, Integer, Boolean, Float, DateTime, Binary };

    const QString& Name() const { return name_; }

    void SetNull();
    void SetAsString(const QString& value);
    void SetAsInteger(qint64 value);
    void SetAsBoolean(bool value);
    void SetAsFloat(double value);
    void SetAsDateTime(const QDateTime& value); // kept to the minute
    void SetAsBytes(const QByteArray& value);

    QString GetAsString() const;
    int GetAsInteger() const;
    bool GetAsBoolean() const;
    double GetAsFloat() const;
    QDateTime GetAsDateTime() const;
    const QByteArray& GetAsBytes() const;

private:
    friend class TStoredProcedure;
    [[noreturn]] void typeError() const;
    void setNumber(double value);

    QString name_;
    Type type_ = Text;
    int digits_ = 0, decimals_ = 0; // of money and other decimal numbers
    bool null_ = true;
    QString text_;     // as people read it
    QByteArray bytes_; // of a binary parameter
};

// Calls one procedure of the database by name. Which parameters it has is read from the server, so the client
// declares none. A procedure that answers does so by one row: a column for each parameter, in their order.
class TStoredProcedure {
public:
    explicit TStoredProcedure(const QString& procedureName, TQORDatabase& database = db1);

    TParameter& ParamByName(const QString& name); // in any letter case; an unknown one is an error
    TParameter& operator[](const QString& name) { return ParamByName(name); }
    int ParamCount() const { return int(parameters_.size()); }

    int Execute(); // the return value; the parameters hold the answer

private:
    TQORDatabase& database_;
    QString name_;
    std::vector<TParameter> parameters_;
};

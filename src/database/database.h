#pragma once

#include "core/errors.h"
#include "core/messages.h"
#include "database/result_set.h"

#include <QString>
#include <QStringList>
#include <functional>
#include <memory>

template <class T>
struct Setting;

// The client's one road to the data: an ODBC connection to SQL Server. Errors are collected, logged, shown together
// and then raised as ESQLError, so callers only roll back and stop.
class TQORDatabase {
public:
    TQORDatabase();
    ~TQORDatabase();
    TQORDatabase(const TQORDatabase&) = delete;
    TQORDatabase& operator=(const TQORDatabase&) = delete;

    void DSNConnect(const QString& dataSource, const QString& userName, const QString& password);
    void ConnectTrusted(const QString& server, const QString& appName);
    void ConnectSADSN(const QString& dataSource, const QString& password);
    // For a connection text of one's own. Without messages a refusal is only told by Active().
    void DriverConnect(const QString& connectText, bool trustedAllowed, bool noMessage);
    static QString ConnectItem(const QString& name, const QString& value); // "UID={jdoe};", whatever the value holds
    void RememberPassword(const QString& password);                        // after the server has changed it: for the next connect
    void SetActive(bool active);                                           // true connects again with the stored login
    bool Active() const;
    bool Answers() const;         // false once the server has gone, until a statement finds it again
    static QStringList DSNList(); // the data sources that lead to a SQL Server

    // Statements. Each reads its results completely before any event is handled.
    ResultSet Query(const QString& sql); // the first result set
    std::vector<ResultSet> QueryAll(const QString& sql);
    QString ExecuteCommand(const QString& sql); // the first value, or empty
    qint64 Execute(const QString& sql);         // rows written, by all statements of the text together
    bool DoesTableRowExist(const QString& table, const QString& clause);
    QString GetIdentity();

    // Values that must not stand in a text that is logged (passwords, keys, social security numbers) go to the `?`
    // marks of the text. So do long and binary values.
    struct Value {
        Value(QString text) : bytes(text.toUtf8()), null(false) {}
        Value(QByteArray binary, bool isBinary) : bytes(std::move(binary)), binary(isBinary), null(false) {}
        Value(std::nullptr_t) {}
        QByteArray bytes;
        bool binary = false;
        bool null = true;
    };
    ResultSet QueryWith(const QString& sql, const std::vector<Value>& values);
    qint64 ExecuteWith(const QString& sql, const std::vector<Value>& values);

    // Nested as callers like; only the outermost pair reaches the server. An inner rollback ends the whole
    // transaction: later work and the outer commit then fail instead of storing half of it. See also Transaction.
    void BeginTransaction();
    void Commit(bool mayBeRepeated = false); // true: whoever saves again stores the same once, even if this was never answered
    void RollBack();
    bool InTransaction() const;

    // Configuration keys, users and the server.
    template <class T>
    auto Config(const Setting<T>& setting);    // Key::HideDOT, as configuration.h has it
    QString ConfigString(const QString& key);  // whose name is put together: "Healthcare\\Events\\HCA"
    QString ConfigAtLogin(const QString& key); // the same, as it was at the login
    void ForgetSettings();                     // reads them again, as after a login
    bool UsesBranchSecurity();
    QString GetHostID(); // this connection's number at the server, the owner of its row locks
    QString UserName() const;
    QString Password() const;
    QString DataSource() const;
    QString ServerName();
    QString DatabaseName();
    struct Versions {
        QString server, odbc, driver;
    };
    const Versions& ConnectedVersions() const;

    void Cancel(); // from the Cancel button while a statement runs

    bool FDisplayErrors = true;
    bool FNoTransactions = false;  // count, but send nothing
    int FQueryTimeout = 600;       // seconds
    int FLoginTimeout = 15;        // seconds
    bool FRunClientConnect = true; // tell the database about a new login
    QString FAppName;
    TMessageList lastErrors; // of the statement that failed last
    QStringList printed;     // what the last batch has said by PRINT

private:
    friend class TStoredProcedure;
    friend class ReadTogether;
    struct Connection;
    std::unique_ptr<Connection> connection_;
};

extern TQORDatabase& db1; // the connection of all screens

// Rolls back unless committed, whatever way the block is left.
class Transaction {
public:
    explicit Transaction(TQORDatabase& database = db1) : database_(database) { database_.BeginTransaction(); }
    ~Transaction();
    Transaction(const Transaction&) = delete;
    Transaction& operator=(const Transaction&) = delete;
    void commit(bool mayBeRepeated = false);

private:
    TQORDatabase& database_;
    bool open_ = true;
};

// Shows no errors while it lives: for statements whose failure the caller handles itself.
class QuietErrors {
public:
    explicit QuietErrors(TQORDatabase& database = db1) : database_(database), before_(database.FDisplayErrors) {
        database_.FDisplayErrors = false;
    }
    ~QuietErrors() { database_.FDisplayErrors = before_; }
    QuietErrors(const QuietErrors&) = delete;
    QuietErrors& operator=(const QuietErrors&) = delete;

private:
    TQORDatabase& database_;
    bool before_;
};

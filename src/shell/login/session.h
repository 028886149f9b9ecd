#pragma once

#include <QString>

#include <memory>

class Tfrmlogstatus;
class TQORDatabase;

// Who works with which database. Leads from the start of the program to a session that is ready, and through every
// later login.
class TDeskTop {
public:
    TDeskTop();
    ~TDeskTop();

    bool Login();          // as the command line says, or by the login dialog; false: the program ends
    bool LoginAsNewUser(); // back to the old login when the new one is given up; false: neither works any more
    bool ReadAgain();      // after the administration has changed what a session is made of; false: it may not go on

    // Runs what must not wait for, or disturb, what the screens ask of db1.
    TQORDatabase& UnLockDB();
    static const QString& ServerCommandLine() { return serverCommandLine_; } // without secrets

private:
    struct Who {
        QString user, password, dataSource;
        bool synchronize = false;
        bool typed = false; // a mistake may be corrected
    };
    bool relog(Who who);
    bool ask(Who& who, bool swappingDatabase);
    bool askGroup(Who& who);
    void connect(Who& who);
    void checkLoginMode(const Who& who) const;
    void checkProfile(const Who& who) const;
    bool setUp(const Who& who);
    bool administerOnly();
    bool tellsHalfUpdate();
    void progress(const QString& status, int percent);
    void applyOptions();
    void readServerCommandLine();
    void readLabels();
    void readDataSource();
    void restartDBs();
    void tell(const QString& status);

    std::unique_ptr<TQORDatabase> unlockDB_;
    std::unique_ptr<Tfrmlogstatus> status_;
    static inline QString serverCommandLine_;
    bool encryptedPasswords_ = false; // what the login dialog offers
    QString saPassword_;              // as the command line gives it
    bool firstLogin_ = true, connectedAnew_ = false;
};

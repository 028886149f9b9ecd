#pragma once

#include "controls/fields/lookup_rules.h"
#include "core/code_lists.h"
#include "core/paths.h"
#include "database/configuration.h"
#include "database/row_lock.h"
#include "database/screen_rows.h"
#include "screens/forms/form.h"
#include "screens/session/security.h"
#include "screens/session/settings.h"
#include "screens/session/user.h"
#include "support/answers.h"
#include "support/print_text.h"
#include "support/test_database.h"

#include <QRegularExpression>
#include <QTemporaryDir>
#include <gtest/gtest.h>

// Changes a key of the office, and lets the session see it at once.
template <class T>
void Configure(const Setting<T>& setting, const char* value) {
    StoreSetting(QString(setting.key), QString(value));
}

// What the program does at its start, up to the first window.
inline void LogIn(const QString& source, const QString& user) {
    db1.DSNConnect(source, user, "demo");
    forgetLookups(); // another user may see other branches
    User = {};
    User.ID = user;
    User.Password = "demo";
    User.DataSourceName = source;
    User.DatabaseName = db1.DatabaseName();
    User.ServerName = db1.ServerName();
    User.ReadSettings(db1);
    QORSecurityManager.Initialize();
    Settings.Read();
    ReadScreenIDs();
    ReadCodeLists(db1.Query("SELECT RTRIM(Code) + CASE Description WHEN '' THEN '' ELSE ' ' + "
                            "RTRIM(Description) END FROM QORSysFileIOIni ORDER BY LineNumber")
                      .texts());
}

// Somebody at another desk who has a record open.
struct OtherDesk {
    TQORDatabase desk;
    RowLock lock{desk};
    OtherDesk(const QString& table, const QString& record, const QString& user = "ANNA", const QString& belongsTo = {}) {
        desk.DSNConnect(db1.DataSource(), user, "demo");
        EXPECT_TRUE(lock.Take(table, record, belongsTo));
    }
};

// What only the database's owner may do: a test's own tables, triggers and procedures, which its user may use.
inline void Define(const QString& sql) {
    TQORDatabase owner;
    owner.FRunClientConnect = false;
    owner.DSNConnect(db1.DataSource(), "sa", "demo");
    owner.Execute(sql);
    static const QRegularExpression made("CREATE (TABLE|PROCEDURE) (\\w+)");
    for (const QRegularExpressionMatch& match : made.globalMatch(sql))
        owner.Execute(QString("GRANT %1 ON %2 TO CALVANE_USER")
                          .arg(match.captured(1) == u"TABLE" ? "INSERT, UPDATE, DELETE" : "EXECUTE", match.captured(2)));
}
inline void Define(const char* sql) { Define(QString::fromUtf8(sql)); }

// The first row of an answer: "Ann|3|".
inline QString rowOf(const QString& sql) { return db1.Query(sql).joined(0, "|"); }
inline QString rowOf(const char* sql) { return rowOf(QString::fromUtf8(sql)); }

// A user at work: logged in to a database of the test's own, with his rights, the code tables and a folder for his
// files.
//
//     TEST(Education, IsSaved) {
//         Session session;
//         session.answers.expect("Changes have not been saved", Answer::Yes);
class Session {
public:
    explicit Session(const QString& user = "demo", TestDatabase::Content content = TestDatabase::Content::Seeded) : database(content) {
        SetForcedPath(folder_.path());
        LogIn(source(), user);
    }
    ~Session() {
        for (int slot = 1; slot <= TWindowQueue::MaxWindows; ++slot) delete g_wq.form(slot);
        db1.SetActive(false);
        SetForcedPath({});
    }
    QString source() const { return QString::fromStdString(database.source()); }
    QString folder() const { return folder_.path(); }

    Answers answers;
    TestDatabase database;

private:
    QTemporaryDir folder_;
};

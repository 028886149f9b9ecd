#pragma once

#include "support/test_database.h"

#include <QMap>
#include <QSet>
#include <QStringList>

struct sqlite3;

// What a task leaves in the database: every row that is new, gone or different since then. Keys, locks, places and
// how tables are made are left out.
//
//     const Changes changes(session.database);
//     Type(master, "pdeNickName", "Bo");
//     Press(Qt::Key_F9);
//     EXPECT_EQ(changes.text(), unwrapped(R"(
//         EmployeeMaster 00000001: NickName Bo (was Robert),
//             ModifyDatetime now)"));
//
// A new row tells its columns that hold something. Times of the last minutes are "now", and today's date is "today".
class Changes {
public:
    explicit Changes(const TestDatabase& database);

    // What differs from run to run can get a name: {{"PRHistoryKey \\d+", "the check"}}.
    std::string text(const QList<std::pair<QString, QString>>& names = {}) const;

private:
    struct Table {
        QStringList columns;
        QMap<qint64, QByteArray> rows; // by their number
    };
    static Table read(sqlite3* database, const QString& name);
    QByteArray content() const;
    QSet<QString> touched() const;

    const std::string file_;
    QMap<QString, Table> before_;
    QStringList pages_; // whose table each is
    QByteArray content_;
};

// The rows of a text, of which a line that stands further in than the first one continues the line above.
std::string unwrapped(const std::string& text);

#pragma once

#include "support/session.h"

#include <QProcess>

// A session at an agency at work: employees, customers, orders, assignments.
class DemoSession : public Session {
public:
    explicit DemoSession(int employees = 60) {
        const auto program = QString::fromStdString(TestDatabase::build() / "server/schema/make_demo");
        const int code = QProcess::execute(
            program, {QString::fromStdString(database.file()), "--employees", QString::number(employees)});
        if (code != 0) throw std::runtime_error("make_demo failed.");
    }
};

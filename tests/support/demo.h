#pragma once

#include "support/session.h"

// A session at an agency at work: a year of employees, customers, orders, hours and money. schema/demo/cast.h names
// the people, customers and orders that show a case.
class DemoSession : public Session {
public:
    DemoSession() : Session(QStringLiteral("demo"), TestDatabase::Content::Demo) {}
};

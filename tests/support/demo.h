#pragma once

#include "core/files.h"
#include "database/custom_captions.h"
#include "database/stored_procedure.h"
#include "support/session.h"

// A session at an agency at work: a year of employees, customers, orders, hours and money. schema/demo/cast.h names
// the people, customers and orders that show a case.
class DemoSession : public Session {
public:
    explicit DemoSession(TestDatabase::Content size = TestDatabase::Content::Demo) : Session("demo", size) {
        TStoredProcedure captions("QORGetCFGFile"); // as the workstation fetches them
        captions["TheExtension"].SetAsString("INI");
        captions.Execute();
        EXPECT_EQ(ReplaceFile(CustomLabelINIFileName(), captions["TheBinary"].GetAsBytes()), QString());
    }
};

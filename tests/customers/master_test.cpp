#include "controls/side_menu.h"
#include "customers/master.h"
#include "customers/screens.h"
#include "screens/scroll_form.h"
#include "support/person.h"
#include "support/session.h"

class Customers : public testing::Test {
protected:
    Customers() { RegisterCustomerScreens(); }

    static QString rowOf(const char* sql) {
        return db1.Query(QString::fromLatin1(sql)).joined(0, QStringLiteral("|"));
    }

    TBaseScrollForm& add(const char* name) {
        LoadCustomerMasterForm({});
        auto& master = dynamic_cast<TBaseScrollForm&>(*g_wq.CurrentForm());
        Type(master, "pdeCustomer_Name", QString::fromLatin1(name));
        Type(master, "pdeIndustry_Code", QStringLiteral("205"));
        session.answers.expect(QStringLiteral("Informational message 5135"));
        Press(Qt::Key_F9);
        return master;
    }

    Session session;
};

TEST_F(Customers, StayOpenOnceTheyAreAddedAndCloseAfterTheNextSave) {
    TBaseScrollForm& master = add("Harbor Foods");
    const QString id = master.PrimaryID();
    EXPECT_EQ(id.size(), 8);
    EXPECT_EQ(master.windowTitle(), "Customer Master - Harbor Foods");
    Type(master, "pdeLegal_Name", QStringLiteral("Harbor Foods Inc."));
    Click(master, "Save");
    EXPECT_FALSE(OpenScreenWithID(QStringLiteral("CM02")));
    EXPECT_EQ(rowOf("SELECT Customer_Name, Legal_Name, DoNotService, TempBuddyId FROM CustomerMaster"),
              "Harbor Foods|Harbor Foods Inc.|0|0|");
}

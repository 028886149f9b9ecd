/*
 * Checks the work site of a division and the work site supplements of a customer, by typing into
 * their screens and reading the tables afterwards. A division has one work site, so siteOf() opens
 * it by its owner, whether it is stored yet or not. A supplement has its own ID, which the screen
 * reports through a callback when it is saved and by which it is opened again. Each test makes its
 * own DemoSession before it registers the screens or queries db1.
 */
#include "core/sql.h"
#include "customers/screens.h"
#include "screens/forms/scroll_form.h"
#include "support/demo.h"
#include "support/person.h"
#include "support/windows.h"

namespace {

const QString siteScreen = "WS02";

// Asking again for a division whose window is open gives back that same window, which the first
// test checks by comparing addresses. Windows already closed are deleted first and can't be found.
TBaseScrollForm& siteOf(const QString& division) {
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    if (!OpenScreen({.screen = siteScreen, .owner = division}) || !OpenScreenWithID(siteScreen))
        throw std::runtime_error("No work site opened.");
    return *OpenScreenWithID<TBaseScrollForm>(siteScreen);
}

QString stored(const QString& division, const char* columns) {
    return db1.Query(QString("SELECT %1 FROM WorkSite WHERE Division_ID = '%2'").arg(QLatin1String(columns), division)).joined(0, "|");
}

} // namespace

// A division without a work site starts one; from then on it is the same one.
TEST(WorkSites, AreOneForEachDivision) {
    DemoSession session;
    RegisterCustomerScreens();
    const QString division = db1.ExecuteCommand("SELECT MIN(Division_ID) FROM DivisionMaster");
    // Without a stored row the screen has to start a new work site.
    db1.Execute(QString("DELETE FROM WorkSite WHERE Division_ID = '%1'").arg(division));

    TBaseScrollForm& added = siteOf(division);
    EXPECT_EQ(&siteOf(division), &added);
    for (const char* page : {"Directions and Procedures", "Americans with Disabilities Act", "Inspection"}) {
        added.openPage(QLatin1String(page));
        shoot(added, page);
    }
    Type(added, "pdeContact", "Ann O'Neil");
    Type(added, "pdmeDate", "03012026");
    Click(added, "Save");
    // Only the contact and the date were typed. The inspecting user is filled in from whoever is
    // logged in, and Cafeteria starts as 0.
    EXPECT_EQ(stored(division, "Contact_Name, Inspection_User, Cafeteria"), "Ann O'Neil|" + User.ID + "|0|");
    EXPECT_FALSE(added.AnyChanges());

    // The first save left the window open, so the same one is used for a change. The second save
    // closes it.
    added.openPage("Directions and Procedures");
    Type(added, "pdmemoTravel", "By the gate");
    Click(added, "Save");
    EXPECT_FALSE(added.isVisible());
    EXPECT_EQ(stored(division, "Contact_Name, Travel_Directions"), "Ann O'Neil|By the gate|");

    TBaseScrollForm& gone = siteOf(division);
    shoot(gone, "WorkSite");
    EXPECT_EQ(gone.fieldNamed(u"pdmemoTravel")->GetEditText(), "By the gate");
    session.answers.expect("Continue with DELETE ?", Answer::Yes);
    Click(gone, "Delete");
    EXPECT_FALSE(gone.isVisible());
    EXPECT_EQ(stored(division, "Division_ID"), "");
}

TEST(WorkSiteSupplements, StayWhileAnOrderUsesThem) {
    DemoSession session;
    RegisterCustomerScreens();
    const QString screen = "WS01";
    const QString customer = db1.ExecuteCommand("SELECT MIN(Customer_ID) FROM CustomerMaster");
    QString id;
    // The callback writes the new key into the local id, which therefore has to outlive the
    // window.
    ASSERT_TRUE(OpenScreen({.screen = screen, .owner = customer, .added = [&id](const QString& key) { id = key; }}));
    auto& added = *OpenScreenWithID<TBaseScrollForm>(screen);
    Type(added, "pdeDescription", "Loading");
    Type(added, "pdmeDate", "03012026");
    Type(added, "pdmemoJobDescription", "Loads trucks");
    shoot(added, "AddedSupplement");
    Click(added, "Save"); // and it closes
    EXPECT_EQ(db1.Query(QString("SELECT Customer_ID, Description, Job_Description FROM WorksiteSupplement "
                                "WHERE Supplement_ID = '%1'")
                            .arg(id))
                  .joined(0, "|"),
              customer + "|Loading|Loads trucks|");
    // The closed window is really deleted here, so that the next lookup finds the one opened by
    // record. The reference added must not be used after this.
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);

    ASSERT_TRUE(OpenScreen({.screen = screen, .record = id})); // as an order does
    auto& used = *OpenScreenWithID<TBaseScrollForm>(screen);
    shoot(used, "Supplement");
    // Without a WHERE, each order in the table now uses the supplement.
    db1.Execute(QString("UPDATE OrderMaster SET Supplement_ID = '%1'").arg(id));
    // The question comes first and the refusal only after the Yes, so two messages are expected
    // for one click.
    session.answers.expect("Continue with DELETE ?", Answer::Yes);
    session.answers.expect("It is most likely being used in existing orders.");
    Click(used, "Delete");
    EXPECT_TRUE(used.isVisible());

    // Once no order names it any longer, the same open window can delete it.
    db1.Execute("UPDATE OrderMaster SET Supplement_ID = NULL");
    session.answers.expect("Continue with DELETE ?", Answer::Yes);
    session.answers.expect("Delete successful");
    Click(used, "Delete");
    EXPECT_FALSE(used.isVisible());
    EXPECT_EQ(db1.ExecuteCommand("SELECT COUNT(*) FROM WorksiteSupplement WHERE Supplement_ID = " + QuotedStr(id)), "0");
}

/*
 * Opens the match list for a division lookup, answers the dialog that F9 brings with each of its
 * buttons in turn, and checks which order request goes out. Handlers registered for the two
 * requests write a line each into a string list, which is compared at the end. Afterwards the
 * rights on one screen are lowered, and the same dialog must still offer the one kind of order but
 * not the other.
 */
#include "matching/screens.h"
#include "screens/lists/lookup_list.h"
#include "screens/requests.h"
#include "screens/session/security.h"
#include "support/demo.h"
#include "support/windows.h"
#include "terms/requests.h"

#include <QLineEdit>
#include <QPushButton>

// An order for the people of a match: its division is picked first, then which kind of order it shall be.
TEST(OrdersFromMatches, AreForTheDivisionAndOfTheKindThatIsChosen) {
    DemoSession session;
    RegisterMatchingScreens();
    RegisterLookups();
    QStringList made;
    RegisterRequest<OrderForThem>([&](const OrderForThem& order) { made += "Temp " + order.people.match + ' ' + order.division; });
    RegisterRequest<CareerOrderForThem>(
        [&](const CareerOrderForThem& order) { made += "Career " + order.people.match + ' ' + order.division; });
    const QString match = db1.ExecuteCommand("SELECT MIN(ZentraMATCHKey) FROM ZentraMATCHSearches");
    // Cancel comes first and must leave no trace: three rounds, but only two lines in made.
    for (const char* choice : {"&Cancel", "&Temp Order", "C&areer Order"}) {
        OpenScreen({.screen = "ZM10", .owner = match, .detail = "MATCH"});
        auto* list = g_wq.FindForm<TvwL>("ZM10" + match);
        ASSERT_TRUE(list);
        list->findChild<QLineEdit*>("pdeCriteria")->setText("00000002");
        QTest::keyClick(list, Qt::Key_F5);
        const InNextDialog choose([&](QDialog& dialog) { dialog.findChild<QPushButton*>(choice)->click(); });
        QTest::keyClick(list, Qt::Key_F9);
        EXPECT_TRUE(list->isVisible()) << "no order was opened";
        list->close();
        // The next round looks for a list under the same name, so the closed one must not be found
        // again.
        QTest::qWait(0); // it is gone then
    }
    EXPECT_EQ(made, QStringList({"Temp " + match + " 00000002", "Career " + match + " 00000002"}));
    // The statement goes past the security manager, so it has to be initialised again before the
    // dialog asks for the rights.
    db1.Execute("UPDATE SecurityGroupObject SET AccessLevel = 2 WHERE Object_ID = 'OM08'");
    QORSecurityManager.Initialize();
    const InNextDialog choose([](QDialog& dialog) {
        EXPECT_TRUE(dialog.findChild<QPushButton*>("&Temp Order")->isEnabled());
        EXPECT_FALSE(dialog.findChild<QPushButton*>("C&areer Order")->isEnabled()) << "he may only read them";
        dialog.close();
    });
    OpenScreen({.screen = "ZS06", .record = "00000002", .owner = match, .detail = "MATCH"});
    // The handlers hold a reference to made, which ends with this test, so empty ones take their
    // place.
    RegisterRequest<OrderForThem>({});
    RegisterRequest<CareerOrderForThem>({});
}

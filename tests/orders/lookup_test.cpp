/*
 * Drives the OM02 list through its own buttons, boxes and keys and compares what the grid shows
 * with counts read straight from the database. The fixture registers the screens and opens the
 * list, either for orders or for assignments, and one() fetches the expected number. Two tests
 * meet the list as a dialog that a caller waits for, so their steps sit in a callback that has to
 * be set up before the request. The list's choices outlive its window, so a test must set the ones
 * it depends on.
 */
#include "orders/lookup.h"

#include "controls/grid/grid.h"
#include "core/sql.h"
#include "orders/screens.h"
#include "screens/forms/list_form.h"
#include "screens/requests.h"
#include "screens/session/user.h"
#include "support/demo.h"
#include "support/person.h"
#include "support/windows.h"

#include <QAbstractButton>
#include <QMenu>
#include <QScopedValueRollback>

namespace {

class OrderLookup : public testing::Test {
protected:
    // The session member is constructed before this body runs, so the screens are registered
    // within a running demo session.
    OrderLookup() { RegisterOrderScreens(); }

    // Called while the list is already open, this switches the same form between orders and
    // assignments, so a reference from an earlier call stays good.
    TBaseViewGridForm& open(bool assignments = false) {
        LoadOrderAssignmentLookup(assignments);
        return *OpenScreenWithID<TBaseViewGridForm>("OM02");
    }
    static QAbstractButton& button(QWidget& list, const char* name) { return *list.findChild<QAbstractButton*>(QLatin1String(name)); }
    // Grid rows count from 1. Repeated values collapse in the set, so it tells which values occur,
    // not how often.
    static QSet<QString> column(const TBaseViewGridForm& list, const char* caption) {
        QSet<QString> values;
        for (int row = 1; row <= list.viewGridSQL().GetRowCount(); ++row)
            values.insert(list.viewGridSQL().CellText(QLatin1String(caption), row));
        return values;
    }
    static int one(const QString& sql) { return db1.ExecuteCommand(sql).toInt(); }

    // Emitting aboutToShow by hand lets the connected handlers fit the entries to the row without
    // popping up the menu. The result is null when no caption matches.
    static QAction* offer(TBaseViewGridForm& list, const char* caption) { // of the current row
        QMenu* offers = list.findChild<TQORSmoothMenu*>()->OptionsMenu()->menu();
        Q_EMIT offers->aboutToShow();
        for (QAction* action : offers->actions())
            if (QORConvertMenuCaption(action->text()) == QLatin1String(caption)) return action;
        return nullptr;
    }

    DemoSession session;
};

} // namespace

TEST_F(OrderLookup, NarrowsTheListAndRemembersHow) {
    auto& list = open();
    button(list, "rbUser").click(); // the choice at first, but for what an earlier test has left
    EXPECT_EQ(list.viewGridSQL().GetRowCount(),
              one("SELECT COUNT(*) FROM OrderMaster WHERE Status IN ('1', '2', '3') AND User_Owner = 'demo'"));
    button(list, "rbAll").click();
    // Kept as the yardstick for the second half: the reopened list must come back to this number
    // once both types are ticked.
    const int all = list.viewGridSQL().GetRowCount();
    EXPECT_EQ(all, one("SELECT COUNT(*) FROM OrderMaster WHERE Status IN ('1', '2', '3')"));
    EXPECT_EQ(column(list, "Type"), QSet<QString>({"Temp Order", "Career Order"}));

    // Both boxes start ticked, so this click takes the career orders out.
    button(list, "pdckCareer").click();
    EXPECT_EQ(column(list, "Type"), QSet<QString>({"Temp Order"}));
    button(list, "pdckTemp").click(); // neither: that would be an empty list
    EXPECT_TRUE(button(list, "pdckCareer").isChecked());
    EXPECT_EQ(column(list, "Type"), QSet<QString>({"Career Order"}));
    // Delivering the deferred deletes gets rid of the closed form at once, so the next one has to
    // take its choices from what was remembered.
    list.close();
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);

    auto& again = open();
    EXPECT_TRUE(button(again, "rbAll").isChecked());
    EXPECT_EQ(column(again, "Type"), QSet<QString>({"Career Order"}));
    button(again, "pdckTemp").click();
    EXPECT_EQ(again.viewGridSQL().GetRowCount(), all);

    // Makes the current order a posted one. Unticking pdckPosted must then drop exactly that row,
    // hence all - 1.
    db1.Execute(QString("UPDATE OrderMaster SET DF_JobPublishCreateDate = '2020-01-02' WHERE Order_ID = ") +
                QuotedStr(again.viewGridSQL().CellText("Order ID")));
    button(again, "pdckPosted").click();
    EXPECT_EQ(again.viewGridSQL().GetRowCount(), all - 1);
    // Ticked again because the choice would otherwise narrow the list for later tests.
    button(again, "pdckPosted").click();
}

// Each box alone.
TEST_F(OrderLookup, ListsWhatIsTicked) {
    const QString last = "(SELECT MAX(Order_ID) FROM OrderMaster WHERE Status = '1')";
    // Spreads the demo rows so that each box has something to find. Temporary orders all get a
    // publish date; those with status 3 are also inactivated, those with status 2 expired
    // yesterday, and status 1 stays posted. A CASE without ELSE yields NULL, so one career order
    // becomes submitted and the rest count as not posted.
    db1.Execute("UPDATE OrderMaster SET Status = '3' WHERE Order_ID = " + last +
                " UPDATE OrderMaster SET DF_JobPublishCreateDate = GETDATE() - 9, "
                "DF_JobPublishInactivateDate = CASE Status WHEN '3' THEN GETDATE() END, DF_JobAutoExpireDate = CASE Status WHEN '2' THEN "
                "GETDATE() - 1 END WHERE OrderType = 'T' UPDATE OrderMaster SET Linqo_Posting_Status = CASE Order_ID WHEN "
                "(SELECT MIN(Order_ID) FROM OrderMaster WHERE OrderType = 'C' AND Status IN ('1', '2', '3')) THEN 'S' END UPDATE "
                "OrderAssignment SET End_Estimate_Date = GETDATE() - 2 WHERE Assignment_ID = "
                "(SELECT MAX(Assignment_ID) FROM OrderAssignment WHERE End_Actual_Date IS NULL)");
    const QString orders = "SELECT COUNT(*) FROM OrderMaster WHERE Status IN ('1', '2', '3') AND ";
    const QString assignments = "SELECT COUNT(*) FROM OrderAssignment WHERE End_Actual_Date IS NULL AND ";
    // The two lists run in parallel: found[i] counts what must be listed when boxes[i] alone is
    // ticked.
    const struct {
        QStringList boxes; // that exclude one another
        QStringList found;
    } groups[] = {
        {{"pdckTemp", "pdckCareer"}, {orders + "OrderType = 'T'", orders + "OrderType = 'C'"}},
        {{"pdckUnfilled", "pdckActive", "pdckInquiry"}, {orders + "Status = '1'", orders + "Status = '2'", orders + "Status = '3'"}},
        {{"pdckNotPosted", "pdckSubmitted", "pdckPosted", "pdckRemoved", "pdckExpired"},
         {orders + "OrderType = 'C' AND Linqo_Posting_Status IS NULL", orders + "Linqo_Posting_Status = 'S'",
          orders + "OrderType = 'T' AND Status = '1'", orders + "OrderType = 'T' AND Status = '3'",
          orders + "OrderType = 'T' AND Status = '2'"}},
        {{"pdckHardBooked", "pdckSoftBooked"}, {assignments + "IsBookedSoft = 0", assignments + "IsBookedSoft = 1"}}};
    auto& list = open();
    button(list, "rbAll").click();
    // A click toggles, so it is made only when the box isn't yet in the wanted state.
    const auto tick = [&](const QString& box, bool on) {
        if (auto& found = *list.findChild<QAbstractButton*>(box); found.isChecked() != on) found.click();
    };
    for (const auto& [boxes, found] : groups) {
        open(found[0].startsWith(assignments));
        for (qsizetype i = 0; i < boxes.size(); ++i) {
            // The wanted box goes on before the others go off. Unticking the last one of a group
            // would make the list tick another by itself.
            tick(boxes[i], true);
            for (const QString& other : boxes) tick(other, other == boxes[i]);
            EXPECT_EQ(list.viewGridSQL().GetRowCount(), one(found[i])) << boxes[i].toStdString();
            // Without this, an empty list would match a count of 0 and prove nothing.
            EXPECT_GT(one(found[i]), 0) << boxes[i].toStdString();
        }
        for (const QString& box : boxes) tick(box, true);
    }
    // The last group has left the list on assignments, one of which was given an end two days ago.
    // The comparison is with the start of today, so an assignment ending today isn't listed.
    tick("pdckExpiredEnd", true);
    EXPECT_EQ(list.viewGridSQL().GetRowCount(), one(assignments + "End_Estimate_Date < CONVERT(date, GETDATE())"));
    tick("pdckExpiredEnd", false);
    Configure(Key::AlternateOrderView, "Yes");
    open();
    EXPECT_GE(list.viewGridSQL().Layout().indexOf("Schedule"), 0);
}

TEST_F(OrderLookup, ListsHisOwnOrdersForWhoeverLogsInNext) {
    auto& list = open();
    button(list, "rbUser").click();
    list.close();
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);

    // The remembered choice is "my orders", not a user's ID, so the new user must see his own. The
    // rollback restores User.ID when the test ends.
    const QScopedValueRollback next(User.ID, QString("ANNA"));
    EXPECT_EQ(column(open(), "Owner"), QSet<QString>({"ANNA"}));
}

TEST_F(OrderLookup, ChangesToAssignmentsAndOpensThem) {
    const Opened opened({"OA02", "OM01", "OM08"});
    // With nothing booked softly, unticking pdckHardBooked empties the list.
    db1.Execute("UPDATE OrderAssignment SET IsBookedSoft = 0");
    auto& list = open();
    button(list, "rbAll").click();
    ASSERT_EQ(&open(true), &list);
    EXPECT_EQ(list.viewGridSQL().GetRowCount(), one("SELECT COUNT(*) FROM OrderAssignment WHERE End_Actual_Date IS NULL"));
    const QString assignment = list.viewGridSQL().CellText("Assignment ID");
    Front(list);
    Press(Qt::Key_F3);
    button(list, "pdckHardBooked").click();
    EXPECT_EQ(list.viewGridSQL().GetRowCount(), 0);
    // On an empty list F3 must open nothing; the count of two openings further down would show it.
    Press(Qt::Key_F3);
    button(list, "pdckHardBooked").click();

    button(list, "btnOrderView").click();
    ASSERT_TRUE(list.viewGridSQL().SelectRow({"Type"}, {"Career Order"}));
    const QString order = list.viewGridSQL().CellText("Order ID");
    Click(list, "Select");
    ASSERT_EQ(opened.size(), 2);
    EXPECT_EQ(opened[0].screen + opened[0].record, "OA02" + assignment);
    EXPECT_EQ(opened[1].screen + opened[1].record, "OM08" + order);
}

TEST_F(OrderLookup, OffersWhatFitsTheRow) {
    const Opened opened({"CONVERT", "QUICKASSIGN", "VW62", "HT03"});
    auto& list = open();
    button(list, "rbAll").click();
    // Column and value pick the row, isTemporary narrows it to temporary orders, and conversion is
    // the caption the entry must bear there.
    struct {
        const char *column, *value;
        bool isTemporary;
        const char* conversion;
    } const rows[] = {{"Type", "Career Order", false, "convert to career order"},
                      {"Active Assignments", "YES", true, "convert active assignments to career orders"},
                      {"Active Assignments", "NO", true, "convert to career order"}};
    // One temporary order gets an active assignment and the others merely a soft booking, which
    // must still read as NO.
    db1.Execute("UPDATE OrderMaster SET Quantity_Active_Count = 0, Assignment_Active_SoftBooked_Count = 1 "
                "UPDATE OrderMaster SET Quantity_Active_Count = 1 WHERE OrderType = 'T' AND Order_ID IN "
                "(SELECT MAX(Order_ID) FROM OrderMaster WHERE OrderType = 'T' AND Status = '1')");
    button(list, "rbAll").click();
    for (const auto& row : rows) {
        SCOPED_TRACE(row.value);
        QStringList captions = {QLatin1String(row.column)}, values = {QLatin1String(row.value)};
        if (row.isTemporary) captions.append("Type"), values.append("Temp Order");
        ASSERT_TRUE(list.viewGridSQL().SelectRow(captions, values));
        EXPECT_EQ(offer(list, "assignments")->isVisible(), row.isTemporary);
        EXPECT_EQ(offer(list, "quick assign")->isEnabled(), row.isTemporary);
        QAction* convert = offer(list, row.conversion);
        ASSERT_TRUE(convert);
        EXPECT_EQ(convert->isVisible(), row.isTemporary);
        EXPECT_EQ(convert->isEnabled() && convert->isVisible(), QLatin1String(row.value) == "YES");
    }
    // The loop ends on a temporary order without active assignments, and F6 works on that row.
    const QString order = list.viewGridSQL().CellText("Order ID");
    Front(list);
    Press(Qt::Key_F6);
    open(true);
    const QString assignment = list.viewGridSQL().CellText("Assignment ID");
    Press(Qt::Key_F6);
    ASSERT_EQ(opened.size(), 2);
    EXPECT_EQ(opened[0].context + opened[0].owner, "OM" + order);
    EXPECT_EQ(opened[1].context + opened[1].owner, "OA" + assignment);
}

TEST_F(OrderLookup, LetsAnotherScreenPickAnOrder) {
    QString picked, chosen;
    const InNextDialog pick([&](QDialog& dialog) {
        auto& list = dynamic_cast<TBaseViewGridForm&>(dialog);
        button(list, "rbAll").click();
        EXPECT_FALSE(button(list, "btnAssignmentView").isEnabled());
        // Not the first row, so a list that just hands back its first order would fail.
        list.viewGridSQL().SetRow(2);
        chosen = list.viewGridSQL().CellText("Order ID");
        Press(Qt::Key_F3);
    });
    OpenScreen({.screen = "OM02", .added = [&](const QString& order) { picked = order; }});
    EXPECT_EQ(picked, chosen);
    // Two empty strings would be equal as well.
    EXPECT_FALSE(picked.isEmpty());
}

TEST_F(OrderLookup, ListsForTimecardsWhatTheirBranchMayBill) {
    const QString branch = db1.ExecuteCommand("SELECT MAX(Branch_ID) FROM OrderMaster WHERE Status = '2'");
    const InNextDialog pick([&](QDialog& dialog) {
        auto& list = dynamic_cast<TBaseViewGridForm&>(dialog);
        button(list, "rbAll").click();
        // Even with rbAll chosen, the branch given in the request limits the list.
        EXPECT_EQ(column(list, "Branch"), QSet<QString>({branch}));
        EXPECT_FALSE(button(list, "rbBranch").isVisible());
        button(list, "rbUser").click();
        list.close();
    });
    // Closing the list without a pick makes the request return false.
    EXPECT_FALSE(Request(ChooseOrder{ChooseOrder::Timecards, branch}));
}

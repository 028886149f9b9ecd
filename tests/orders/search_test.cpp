/*
 * Checks the saved order search. Criteria go into OrderSearchCriteria, either straight through
 * ask() or through the criteria and editor dialogs, RunOrderSearch fills OrderSearchResults from
 * them, and the tests compare what was found with counts by SQL of their own. The fixture creates
 * one search, key 90000000, and the last test makes another through the screens. Answers to
 * messages are queued in the session, and handlers for dialogs are set up, before the step that
 * brings them up.
 */
#include "controls/fields/combo.h"
#include "controls/grid/grid.h"
#include "core/dates.h"
#include "criteria/criteria.h"
#include "database/row_lock.h"
#include "orders/screens.h"
#include "orders/search/search.h"
#include "screens/forms/list_form.h"
#include "screens/openers.h"
#include "screens/records/record_changes.h"
#include "support/demo.h"
#include "support/person.h"
#include "support/windows.h"

#include <QHeaderView>
#include <QListWidget>
#include <QMenu>
#include <QStatusBar>

namespace {

class OrderSearch : public testing::Test {
protected:
    OrderSearch() {
        RegisterOrderScreens();
        db1.Execute("INSERT INTO OrderSearches (SearchKey, SearchDescription) VALUES ('90000000', 'Open work')");
    }

    static QString one(const QString& sql) { return db1.ExecuteCommand(sql); }
    static QString count(const QString& where) { return one("SELECT COUNT(*) FROM OrderMaster WHERE " + where); }
    static QString found() { return one("SELECT COUNT(*) FROM OrderSearchResults WHERE SearchKey = '90000000'"); }
    // Group 0 holds the required criteria; those that share another number are alternatives. The
    // static sequence runs on from 101 through the whole program, so no two criteria get the same
    // number, not even across tests. Quotes in the value are doubled for the SQL literal:
    // ('1','2') goes in as (''1'',''2''). Condition and value share one arg() call, so a place
    // marker inside one isn't filled by the other.
    static void ask(int column, const char* condition, const char* value, int group = 0, char kind = 'A') {
        static int sequence = 100;
        db1.Execute(QString("INSERT INTO OrderSearchCriteria (SearchKey, Sequence, Column_ID, Criteria_Type, "
                            "Group_Number, Condition, DataValue) VALUES ('90000000', %1, %2, '%3', %4, '%5', '%6')")
                        .arg(++sequence)
                        .arg(column)
                        .arg(QChar(kind))
                        .arg(group)
                        .arg(condition, QString(value).replace('\'', "''")));
    }

    DemoSession session;
};

} // namespace

TEST_F(OrderSearch, FindsWhatMeetsAllRequiredCriteriaAndOneOfEachGroup) {
    const QString open = "Status IN ('1', '2')";
    ask(2, "IN", "('1','2')", 0, 'Q');
    EXPECT_TRUE(RunOrderSearch("90000000"));
    EXPECT_EQ(found(), count(open));

    // The @ parts the two ends of a range. The Status criterion is still there, so an order now
    // needs an open status, a rate from 15 to 19.5 and one of the two words in its title, as both
    // LIKE rows stand in group 1.
    ask(30, "BETWEEN", "15@19.5");
    ask(10, "LIKE", "clerk", 1);
    ask(10, "LIKE", "cook", 1);
    EXPECT_TRUE(RunOrderSearch("90000000"));
    const QString narrowed = count(open + " AND RateRGPay BETWEEN 15 AND 19.5 AND (Position_Title LIKE '%clerk%' "
                                          "OR Position_Title LIKE '%cook%')");
    // A second run replaces the results of the first under the same key, it doesn't add to them.
    EXPECT_EQ(found(), narrowed);
    EXPECT_GT(narrowed.toInt(), 0);

    ask(30, "=", "0; DROP TABLE OrderSkill"); // what is no number reaches no statement
    session.answers.expect("A criterion asks for a number");
    EXPECT_FALSE(RunOrderSearch("90000000"));
    EXPECT_EQ(found(), narrowed);
}

// Orders end at five in the afternoon.
TEST_F(OrderSearch, FindsADayWhateverTheHour) {
    // The latest day in the data, without its hour. Being the latest, it makes >= find the same
    // orders as =, so one expected count serves all three conditions.
    const QString day = DateText(QORStrToDate(db1.ExecuteCommand("SELECT MAX(End_Estimate_Date) FROM OrderMaster")));
    const QString onDay = count("CAST(End_Estimate_Date AS date) = '" + day + "'");
    EXPECT_GT(onDay.toInt(), 0);
    // BETWEEN gets the same day twice and must still reach the orders that end in its afternoon,
    // which a comparison with midnight would miss.
    for (const auto& [condition, value] : {std::pair{"=", day}, {">=", day}, {"BETWEEN", day + '@' + day}}) {
        db1.Execute("DELETE FROM OrderSearchCriteria");
        ask(21, condition, qPrintable(value));
        EXPECT_TRUE(RunOrderSearch("90000000"));
        EXPECT_EQ(found(), onDay) << condition;
    }
}

// Each column of the catalogue with each of its conditions is a statement that the server takes.
TEST_F(OrderSearch, CanAskForEverythingThatItOffers) {
    for (const SearchColumn& column : OfferedColumns(searchedOrders, "SELECT * FROM OSColumn"))
        for (const SearchColumn::Part& part : column.parts)
            for (const QString& shown : part.kind->Conditions(part.ranges)) {
                const QString condition = shown.section(" - ", 0, 0);
                // Two values with @ between them give BETWEEN both its ends, and the other
                // conditions have to cope with the same text.
                const char* value = part.kind->box == ValueKind::Date ? "01/01/2026@12/31/2026" : "1@2";
                db1.Execute("DELETE FROM OrderSearchCriteria");
                ask(column.key, qPrintable(condition), value);
                EXPECT_TRUE(RunOrderSearch("90000000")) << column.label.toStdString() << ' ' << shown.toStdString();
            }
}

TEST_F(OrderSearch, SaysWhatItAsksForAndForgetsIt) {
    ask(10, "LIKE", "clerk");
    ask(5, "=", "00000001");
    ask(30, "BETWEEN", "15@19.5", 1);
    const auto asked = [] {
        return db1.Query("SELECT Group_Number FROM OrderSearchCriteria WHERE SearchKey = '90000000' AND Criteria_Type = 'A'")
            .texts()
            .join(' ');
    };
    const auto counted = [](const TBForm& list) { return list.findChild<QStatusBar*>()->currentMessage().section(' ', 0, 2); };
    // Opens the criteria dialog, lets the caller work in it and leaves by F9. The handler has to
    // exist before EditOrderSearch is called, since the dialog opens and closes within that call.
    const auto work = [](const std::function<void(TBaseViewGridForm&)>& inList) {
        const InNextDialog criteria([&](QDialog& dialog) {
            inList(dynamic_cast<TBaseViewGridForm&>(dialog));
            Press(Qt::Key_F9);
        });
        EXPECT_TRUE(EditOrderSearch("90000000"));
    };
    work([&](TBaseViewGridForm& list) {
        QStringList rows;
        for (int row = 1; row <= list.viewGridSQL().GetRowCount(); ++row)
            for (const char* column : {"Group", "Criterion", "Condition Text", "Value"}) rows += list.viewGridSQL().CellText(column, row);
        EXPECT_EQ(rows.join('|'), "Required|Position Title|Containing the text|clerk|Required|Customer|Equals|00000001 - Lakeshore "
                                  "Distribution|Group 1|Pay Rate|Values of|15 (AND) 19.5");
        session.answers.expect("Delete this criterion ?", Answer::Yes);
        Click(list, "Delete Criteria");
        EXPECT_EQ(counted(list), "2 advanced criteria");
        session.answers.expect("Delete all advanced criteria ?", Answer::No);
        Click(list, "Delete All Criteria");
        EXPECT_EQ(asked(), "0 1");
        // Comes up on leaving with F9, after the caller's part is over, so it is queued last. Yes
        // makes the lonely criterion a required one, which turns the groups from 0 1 into 0 0.
        session.answers.expect("Group 1 advanced search has only one criterion.", Answer::Yes);
    });
    EXPECT_EQ(asked(), "0 0");
    work([&](TBaseViewGridForm& list) {
        session.answers.expect("Delete all advanced criteria ?", Answer::Yes);
        Click(list, "Delete All Criteria");
        EXPECT_EQ(list.viewGridSQL().GetRowCount(), 0);
    });
    EXPECT_EQ(asked(), "");
}

TEST_F(OrderSearch, IsMadeRunAndPruned) {
    const Opened orders({"OM01"});
    {
        // A second connection under another name holds the lock. Both are gone at the end of the
        // block, so the lock lasts no longer than this check.
        TQORDatabase colleague;
        colleague.DSNConnect(session.source(), "ANNA", "demo");
        RowLock criteria(colleague);
        ASSERT_TRUE(criteria.Take("OrderSearches", "90000000"));
        session.answers.expect("ANNA is changing the criteria");
        EXPECT_FALSE(EditOrderSearch("90000000"));
    }
    {
        const InNextDialog description([](QDialog& dialog) {
            Type(dynamic_cast<TBForm&>(dialog), "pdeDescription", "Clerks at O'Hara's");
            Press(Qt::Key_F9);
        });
        OpenScreen({.screen = "OS02"});
    }
    auto& results = *OpenScreenWithID<TBaseViewGridForm>("OS02");
    const QString others = db1.ExecuteCommand("SELECT COUNT(*) FROM OrderSearchResults");
    EXPECT_EQ(results.windowTitle(), "0 orders match this search - Clerks at O'Hara's");
    {
        const InNextDialog criteria([&](QDialog& dialog) {
            auto& form = dynamic_cast<TBForm&>(dialog);
            // The editor opens from inside the criteria dialog, so its handler is set up within
            // the outer one, before the click that opens it.
            const InNextDialog editor([&](QDialog& asked) {
                auto& lists = *asked.findChildren<QListWidget*>()[1];
                // This choice comes first, since the second list offers the columns that belong to
                // it.
                asked.findChildren<QListWidget*>()[0]->setCurrentRow(2); // orders
                lists.setCurrentItem(lists.findItems("Position Title", Qt::MatchExactly).value(0));
                Type(dynamic_cast<TBForm&>(asked), "veValue", "clerk");
                shoot(asked, "criterion");
                Press(Qt::Key_F9);
            });
            Click(form, "Add Criteria");
            EXPECT_EQ(dynamic_cast<TBaseViewGridForm&>(dialog).viewGridSQL().CellText("Group"), "Required");
            shoot(form, "order_criteria");
            Click(form, "Save");
        });
        Click(results, "Set Criteria");
    }
    const int all = results.viewGridSQL().GetRowCount();
    // Besides the title that was typed, a new search is expected to hold two criteria of its own:
    // an open status and creation within the last 366 days.
    EXPECT_EQ(QString::number(all), count("Status IN ('1', '2') AND Position_Title LIKE '%clerk%' AND CreateDatetime "
                                          ">= DATEADD(day, -366, GETDATE())"));
    ASSERT_GT(all, 3);
    EXPECT_EQ(db1.ExecuteCommand("SELECT COUNT(*) FROM OrderSearchResults").toInt(), others.toInt() + all) << "other searches keep theirs";
    shoot(results, "order_results");

    Front(results);
    // F10 marks one end of a range and F12 removes everything from there to the current row, both
    // included, upwards too: rows 3 and 2 make two.
    results.viewGridSQL().SetRow(3);
    Press(Qt::Key_F10);
    results.viewGridSQL().SetRow(2);
    Press(Qt::Key_F12);
    EXPECT_EQ(results.viewGridSQL().GetRowCount(), all - 2);
    // The click on the header sorts the grid anew, so the marked order may land on another row. It
    // is looked up by its ID, and as both ends of the range are then the same order, just one
    // goes.
    results.viewGridSQL().SetRow(1);
    const QString unwanted = results.viewGridSQL().CellText("Order ID");
    Press(Qt::Key_F10);
    Q_EMIT results.viewGridSQL().view().horizontalHeader()->sectionClicked(0); // the range begins at the order, not the row
    results.viewGridSQL().SelectRow({"Order ID"}, {unwanted});
    Press(Qt::Key_F12);
    EXPECT_EQ(results.viewGridSQL().GetRowCount(), all - 3);
    Click(results, "Select");
    ASSERT_EQ(orders.size(), 1);
    // Changed behind the grid's back, then announced. The grid may catch up a little later, hence
    // the check that waits.
    db1.Execute("UPDATE OrderMaster SET User_Owner = 'GRACE' WHERE Order_ID = '" + orders[0].record + "'");
    recordChanges.Tell("OrderMaster", orders[0].record);
    EXPECT_EQ_SOON(results.viewGridSQL().CellText("Owner"), "GRACE");

    Define("CREATE TRIGGER Refuses ON OrderSearchResults AFTER INSERT, DELETE AS THROW 50000, 'Not today.', 1");
    session.answers.expect("Not today.");
    session.answers.expect("Order Search criteria execution failed.");
    EXPECT_FALSE(RunOrderSearch("90000000"));
}

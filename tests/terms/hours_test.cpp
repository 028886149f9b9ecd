/*
 * Checks how the hours an employee declares are stored, shown by day, used up by shifts and given
 * back. Times go in through DeclaredHours, or for one day through DayAvailability, and reach the
 * database only with Save. The helpers declare and left make their own DeclaredHours on each call,
 * so left shows what is stored and not what a test still holds in memory. Days are counted in
 * quarters of an hour, 96 to a day.
 */
#include "terms/hours.h"

#include "core/dates.h"
#include "support/session.h"

namespace {

const QString ann = "00000001", bob = "00000002", order = "00000001";
// Five days ahead, so the shifts and hours lie in the future whatever day the tests run.
const QDate day = QDate::currentDate().addDays(5);

// UTC has no change of clocks, so an hour is always 3600 seconds from midnight, and hour 26 is
// 2:00 on the next day.
QDateTime at(int hour, const QDate& date = day) { return date.startOfDay(Qt::UTC).addSecs(3600 * hour); }

// Ann and Bob, and an order with one place on a day from 8:00 to 16:00; each has an assignment there.
class Hours : public testing::Test {
protected:
    Hours() {
        db1.Execute(QString("INSERT INTO CustomerMaster (Customer_ID, Customer_Name) VALUES ('00000001', 'Dorsey') "
                            "INSERT INTO EmployeeMaster (Employee_ID, First_Name, Last_Name) "
                            "VALUES ('00000001', 'Ann', 'Lee'), ('00000002', 'Bob', 'Ray') "
                            "INSERT INTO OrderMaster (Order_ID, Customer_ID) VALUES ('00000001', '00000001') "
                            "INSERT INTO OrderAssignment (Assignment_ID, Order_ID, Employee_ID) "
                            "VALUES ('00000001', '00000001', '00000001'), ('00000002', '00000001', '00000002') "
                            "INSERT INTO ORDER_SCHEDULE (Order_ID, Start_Date, Start_DateTime, Duration_Minutes, "
                            "Quantity_Needed) VALUES ('00000001', '%1', '%1 8:00 AM', 480, 1)")
                        .arg(DateText(day)));
    }
    // The day is changed first, then kept, and the DeclaredHours it was made from is saved last.
    // Hours become quarters: 22 to 26 is put as 88 to 104.
    static void declare(int from, int to, bool available = true) { // hours of the day; later ones are the next day's
        DeclaredHours all(ann);
        DayAvailability hours(all, day);
        hours.Put({from * 4, to * 4}, available);
        hours.Keep();
        all.Save();
    }
    // Hours count from midnight of the given date, so a period that began the evening before has a
    // negative start: 22-26 reads as -2-2 a day later.
    static std::string left(const QDate& date = day) {
        QStringList texts;
        DeclaredHours all(ann);
        for (const auto& [from, to] : DayAvailability(all, date).periods())
            texts += QString::number(from / 4.) + '-' + QString::number(to / 4.);
        return texts.join(' ').toStdString();
    }

    Session session;
};

} // namespace

// A night belongs to the day on which it begins; what else there is on the next day stays.
TEST_F(Hours, RunOverMidnight) {
    DeclaredHours hours(ann);
    hours.Put(at(9, day.addDays(1)), at(12, day.addDays(1)), true);
    hours.Save();
    declare(22, 26);
    EXPECT_EQ(left(), "22-26");
    EXPECT_EQ(left(day.addDays(1)), "-2-2 9-12");
    declare(22, 26, false);
    EXPECT_EQ(left(), "");
    EXPECT_EQ(left(day.addDays(1)), "9-12");
}

// From 18:00 to 6:00 two days later makes three rows with 24, 96 and 24 marked quarters; '-' in
// the mask is a quarter that isn't declared.
TEST_F(Hours, OfADeclaredTimeFillTheDaysBetween) {
    DeclaredHours hours(ann);
    hours.Put(at(18), at(6, day.addDays(2)), true);
    hours.Save();
    EXPECT_EQ(
        db1.ExecuteCommand("SELECT STRING_AGG(CONVERT(varchar(5), LEN(REPLACE(Bitmask, '-', ''))), ' ') WITHIN GROUP (ORDER BY Start_Date) "
                           "FROM EMPLOYEE_MICRO_AVAILABILITY"),
        "24 96 24");
    // The first day shows the time up to the end of the next, 48. The middle day has it from the
    // evening before, -6, to 6:00 on the third, 30. The last day begins at its own midnight.
    EXPECT_EQ(left() + ", " + left(day.addDays(1)) + ", " + left(day.addDays(2)), "18-48, -6-30, 0-6");
}

TEST_F(Hours, MoveWithinADay) {
    declare(8, 12);
    DeclaredHours hours(ann);
    hours.Put(at(8), at(12), false);
    hours.Put(at(12), at(16), true);
    hours.Save();
    EXPECT_EQ(left(), "12-16");
    // Clearing and putting back the same hours leads to what is stored already, and Save must not
    // lose them on that way.
    hours.Clear(day);
    hours.Put(at(12), at(16), true); // after all
    hours.Save();
    EXPECT_EQ(left(), "12-16");
}

TEST_F(Hours, AreTakenByShiftsAndComeBack) {
    declare(6, 20);
    // The shift runs from 8:00 for 480 minutes, so 6-20 is cut into 6-8 and 16-20.
    PutOnDay("00000001", order, at(8));
    EXPECT_EQ(left(), "6-8 16-20");
    const auto hoursFor = [&](const QString& wanted) {
        return db1.ExecuteCommand(QString("SELECT dbo.hours_available('%1', '%2', '%2', '%3')").arg(wanted, DateText(day), ann)).toDouble();
    };
    // Free are 2 + 4 = 6 hours; asked for the shift's own order, its 8 are counted in as well,
    // which makes 14.
    EXPECT_EQ(hoursFor(order), 14) << "what he gives this order already isn't taken off";
    EXPECT_EQ(hoursFor(""), 6);
    // The first list is taken from the second: 6-16 leaves 6-8 and 8-20 leaves 16-20. Were empty
    // rests like 8-8 kept, there would be four.
    EXPECT_EQ(DeclaredHours::Without({{at(8), at(16)}}, {{at(6), at(16)}, {at(8), at(20)}}).size(), 2) << "nothing is left without an hour";
    declare(16, 20, false);
    declare(6, 8, false);
    EXPECT_EQ(left(), "");
    TakeOffDay("00000001", order, at(8));
    EXPECT_EQ(left(), "8-16") << "hours under a shift stay declared";
    DeclaredHours hours(ann);
    hours.Clear(day);
    EXPECT_TRUE(hours.Changed());
    EXPECT_EQ(left(), "8-16") << "it isn't saved yet";
    hours.Save();
    EXPECT_EQ(left(), "");
}

TEST_F(Hours, OfAnOrderHaveTheirPlaces) {
    declare(7, 17);
    PutOnMatchingDays("00000001", order, ann);
    ASSERT_EQ(OrderDays(order).size(), 1);
    // OrderDays returns a temporary list, so the day is copied out of it and not held by
    // reference.
    const OrderDay only = OrderDays(order).front();
    // Compared as day and hour in writing, so the time zone that either value carries doesn't
    // matter.
    EXPECT_EQ(only.start.toString("dHH"), at(8).toString("dHH"));
    EXPECT_EQ(only.minutes, 480);
    EXPECT_EQ(only.filled, 1);
    session.answers.expect("All places of this day are filled.");
    // The order needs one person and Ann has the place, so Bob is refused with a message and
    // EAbort ends the call.
    EXPECT_THROW(PutOnDay("00000002", order, at(8)), EAbort);
}

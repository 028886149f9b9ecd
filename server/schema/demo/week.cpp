/*
 * Fills a demo database with four weeks of time slips, the shifts and free hours around today, and
 * each user's appointments and tasks. The three functions share nothing but the agency: its day of
 * reference, its source of chance and its database. addTimeslips and addShifts find their work in
 * OrderAssignment and OrderMaster through SQL, so orders and assignments must be in the tables
 * before. addPlans picks from the agency's employees and divisions in memory instead.
 */
#include "agency.h"

namespace demo {

// The last four weeks of time slips: posted, approved, proofed and still open.
void addTimeslips(Agency& agency) {
    // Indexed by week, while the loop counts down: the oldest week, 3, gets 9 and 9, and the
    // newest, 0, gets 0 and 0.
    static constexpr struct {
        const char* payroll;
        const char* billing;
    } states[] = {{"0", "0"}, {"7", "7"}, {"1", "1"}, {"9", "9"}};
    int slip = 0;
    for (int week = 3; week >= 0; --week) {
        const unsigned weekday =
            std::chrono::weekday(std::chrono::floor<days>(agency.today)).c_encoding(); // 0 is Sunday
        // The end is the latest Sunday, or today if today is one. On a Wednesday, weekday 3, week
        // 0 ends 3 days ago and week 3 ends 24 days ago.
        const Moment ending = agency.today - days(int(weekday) + 7 * week);
        // Keys run from 1 for the oldest week to 4 for the newest. They are set by hand, so
        // AIM_Batch must not have these keys yet.
        const int batch = 4 - week;
        // Started by the Sunday, and not ended by the Monday of that week: an assignment whose
        // actual end is that Monday gets no slip any more.
        const std::string open = "Start_DateTime <= '" + dateText(ending) +
                                 "' AND (End_Actual_Date IS NULL OR End_Actual_Date > '" +
                                 dateText(ending - days(6)) + "')";
        agency.db.insert("AIM_Batch", {{"BatchKey", batch},
                                       {"BatchType", "T"},
                                       {"PayrollStatus", states[week].payroll},
                                       {"BillingStatus", states[week].billing},
                                       {"InvoiceDate", ending + days(3)},
                                       {"Comment", "Week ending " + dateText(ending)},
                                       {"ProfitCenterKey", "CHI"},
                                       {"CreateUser", "ERIN"},
                                       {"LastWeekEnding", ending}});
        for (const auto& row :
             agency.db.rows("SELECT Assignment_ID, Employee_ID, RateRGPay, RateRGBill FROM OrderAssignment WHERE " +
                            open + " ORDER BY Assignment_ID")) {
            if (week == 0 && agency.chance.percent(35)) continue; // not in yet
            // Short weeks come in steps of five hours, such as 20 or 30. Overtime is drawn only on
            // top of a full 40.
            const int regular = agency.chance.percent(85) ? 40 : agency.chance.between(3, 7) * 5;
            const int overtime = regular == 40 && agency.chance.percent(20) ? agency.chance.between(1, 8) : 0;
            // The rates come as text; std::stod throws if one is empty, so each assignment needs
            // both.
            const double pay = std::stod(row[2]);
            const double bill = std::stod(row[3]);
            // The entries of a braced list are evaluated from left to right, so the document
            // number already sees the raised slip: the first gets key 1 and number 20001. The
            // lines below use the same value.
            agency.db.insert("AIM_Timecard", {{"TimecardKey", ++slip},
                                              {"BatchKey", batch},
                                              {"DocumentNumber", std::to_string(20000 + slip)},
                                              {"WeekEnding", ending},
                                              {"DaysWorked", 5},
                                              {"WeeksWorked", 1},
                                              {"AssignmentKey", row[0]},
                                              {"EmployeeKey", row[1]}});
            // Pay and bill are raised by the same factor: 4 hours of overtime on a pay of 20.00
            // are booked at 30.00, which makes 120.00.
            const auto line = [&](const char* code, int units, double factor) {
                agency.db.insert("AIM_TimecardLine", {{"TimecardKey", slip},
                                                      {"PayBillCode", code},
                                                      {"PayUnits", units},
                                                      {"PayRate", pay * factor},
                                                      {"PayAmount", units * pay * factor},
                                                      {"BillUnits", units},
                                                      {"BillRate", bill * factor},
                                                      {"BillAmount", units * bill * factor}});
            };
            line("REG", regular, 1);
            if (overtime > 0) line("OT", overtime, 1.5);
        }
    }
    // Counted at the end, when the slips of all batches are in.
    agency.db.run("UPDATE AIM_Batch SET TransactionCount = (SELECT COUNT(*) FROM AIM_Timecard SLIP WHERE "
                  "SLIP.BatchKey = AIM_Batch.BatchKey)");
    // Batches and slips were numbered here without newKey, so both sequences are moved on to the
    // last number used. Otherwise a key drawn from them later could be one that is already taken.
    agency.db.run("UPDATE KeySequence SET LastKey = 4 WHERE SequenceName = 'AIM_Batch'");
    agency.db.run("UPDATE KeySequence SET LastKey = " + std::to_string(slip) +
                  " WHERE SequenceName = 'AIM_Timecard'");
}

// The shifts of the weeks around today, and the hours in which some of those without work are available.
void addShifts(Agency& agency) {
    // One mark for each quarter of an hour, 96 for a day: 32 before 8:00, 36 until 17:00 and 28
    // after. The 36 marks are the 540 minutes that go into Available_Minutes below, so the two
    // must be changed together.
    const std::string hours = std::string(32, '-') + std::string(36, 'A') + std::string(28, '-');
    for (int offset = -14; offset <= 28; ++offset) {
        const Moment day = agency.day(offset);
        // workday moves a day without work to another one; such days get no shifts.
        if (agency.workday(offset, 0) != day) continue;
        // Both texts carry their own quotation marks, ready to be put into SQL.
        const std::string date = "'" + dateText(day) + "'", start = "'" + dateText(day) + " 8:00 AM'";
        // Used on OrderMaster and on OrderAssignment alike, since both have these columns. It
        // begins with a space because it follows WHERE or AND directly.
        const std::string isOpen = " Start_DateTime <= " + start + " AND End_Estimate_Date >= " + date +
                                   " AND (End_Actual_Date IS NULL OR End_Actual_Date >= " + date + ")";
        // Each order open that day gets one shift of 480 minutes from 8:00. The next statement
        // uses the same start, so that an assignment's row matches the shift of its order.
        agency.db.run("INSERT INTO ORDER_SCHEDULE (Order_ID, Start_Date, Start_DateTime, Duration_Minutes, "
                      "Quantity_Needed) SELECT Order_ID, " +
                      date + ", " + start + ", 480, Quantity_Needed FROM OrderMaster WHERE OrderType = 'T' AND" +
                      isOpen);
        agency.db.run("INSERT INTO ORDER_ASSIGNMENT_SCHEDULE (Order_ID, Start_DateTime, Assignment_ID) "
                      "SELECT Order_ID, " +
                      start + ", Assignment_ID FROM OrderAssignment WHERE" + isOpen);
        // Only today and later days get free hours, for active employees whose id ends in 5 and
        // who have no assignment that is expected to last until that day or beyond. NOT IN finds
        // nobody once its list has a NULL, so each assignment must name an employee.
        if (offset >= 0)
            agency.db.run("INSERT INTO EMPLOYEE_MICRO_AVAILABILITY (Employee_ID, Start_Date, Available_Minutes, "
                          "Bitmask, CurrentBitmask) SELECT Employee_ID, " +
                          date + ", 540, '" + hours + "', '" + hours +
                          "' FROM EmployeeMaster WHERE Status = '1' AND Employee_ID LIKE '%5' AND Employee_ID NOT IN "
                          "(SELECT Employee_ID FROM OrderAssignment WHERE End_Estimate_Date >= " +
                          date + ")");
    }
}

// Appointments and tasks around today.
void addPlans(Agency& agency) {
    static constexpr const char* users[] = {"demo", "ANNA", "BOB", "CARLA", "DAVID", "FRANK"};
    Chance& chance = agency.chance;
    for (const std::string user : users) {
        for (int i = 0; i < 14; ++i) {
            const Employee& employee = chance.pick(agency.employees);
            // The first contact is used below without a test, so every division needs at least
            // one.
            const Division& division = chance.pick(agency.divisions);
            const bool isAppointment = i % 2 == 0;
            // Drawn for tasks, too, where it decides nothing but the duration.
            const bool isVisit = chance.percent(40);
            const std::string_view task = chance.pick(tasks);
            // An interview is always about an employee, a visit never; a task is only if its text
            // has the mark for one.
            const bool hasEmployee = isAppointment ? !isVisit : task.find("{E}") != task.npos;
            // The plans run from four workdays back, for i = 0, to nine ahead, for i = 13, on the
            // hour or half past.
            const Moment when = agency.workday(i - 4, chance.between(8, 16), chance.below(2) * 30);
            const std::string subject = !isAppointment ? fillText(agency, {.text = task,
                                                                           .when = when,
                                                                           .employee = &employee,
                                                                           .division = &division,
                                                                           .contact = &division.contacts.front()})
                                        : isVisit      ? "Visit " + division.customerName
                                                       : "Interview " + employee.first + " " + employee.last;
            // Only appointments have an actual time, only those still to come an alarm, and only
            // past entries can be completed. An interview names no customer, division or contact.
            // Both branches of a choice must have one type, hence Cell around the key and the null
            // alike.
            agency.db.insert(
                "Planner",
                {{"PlannerKey", agency.db.newKey("Planner")},
                 {"UserOwner", user},
                 {"Subject", subject},
                 {"EventCode", isAppointment ? (isVisit ? "AP" : "IN") : "FU"},
                 {"Comment",
                  isAppointment && isVisit ? "Meet " + division.contacts.front().name + " at the front desk." : ""},
                 {"DatetimeSuggested", when},
                 {"DatetimeActual", isAppointment ? Cell(when) : Cell(nullptr)},
                 {"DatetimeAlarm", isAppointment && when > agency.today ? Cell(when - minutes(15)) : Cell(nullptr)},
                 {"DurationMinutes", isVisit ? 60 : 30},
                 {"IsCompleted", when < agency.today && chance.percent(70)},
                 {"EmployeeKey", hasEmployee ? Cell(employee.id) : Cell(nullptr)},
                 {"CustomerKey", isAppointment && !isVisit ? Cell(nullptr) : Cell(division.customer)},
                 {"DivisionKey", isAppointment && !isVisit ? Cell(nullptr) : Cell(division.id)},
                 {"ContactKey", isAppointment && !isVisit ? Cell(nullptr) : Cell(division.contacts.front().id)}});
        }
    }
}

} // namespace demo

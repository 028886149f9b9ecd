#pragma once

// People, customers and orders that each show one case. Their keys stay the same, so that tests can name them.
namespace cast {

// Employees.
inline constexpr const char* fullRecord = "00000001";        // Rosa Quintero: every page and list of an employee shows something
inline constexpr const char* overtime = "00000002";          // Marcus O'Dell: overtime in most weeks, eligible for health care
inline constexpr const char* voidCheck = "00000003";         // Terrence Boyd: a void check, and a credit memo for its invoice
inline constexpr const char* reissuedCheck = "00000004";     // Keisha Palmer: a lost check, issued again less a fee
inline constexpr const char* noNetPay = "00000005";          // Dmitri Volkov: a garnishment took his last pay, so there is no check
inline constexpr const char* injured = "00000006";           // Beatriz Salgado: light work only, her assignment ended early
inline constexpr const char* noShow = "00000007";            // Tyrone Maddox: didn't come on his first day
inline constexpr const char* applicant = "00000008";         // Priya Raman: applied yesterday, waits for approval
inline constexpr const char* knownApplicant = "00000009";    // the same person, interviewed a year ago
inline constexpr const char* bouncedMail = "00000010";       // Walter Novak: his mail address has a typing error
inline constexpr const char* expiredCredential = "00000011"; // Aisha Coleman: may get no new assignment
inline constexpr const char* nights = "00000012";            // Omar Haddad: on nightOrder, declares hours over midnight
inline constexpr const char* hot = "00000013";               // Lucia Ferrante: free, on the hot list, first in openOrder's match
inline constexpr const char* startsNext = "00000014";        // Jasmine Ortega: begins on the next workday
inline constexpr const char* endsSoon = "00000015";          // Victor Lindahl: nothing follows his assignment yet
inline constexpr const char* placed = "00000016";            // Helen Brückner: plant manager, placed through careerBilled
inline constexpr const char* inactive = "00000017";          // Frank Deluca: two employers wouldn't hire him again
inline constexpr const char* softBooked = "00000018";        // Mei Tanaka: soft booked on openOrder

// Customers.
inline constexpr const char* largeCustomer = "00000001"; // Lakeshore Distribution: three divisions, a long invoice waits
inline constexpr const char* overdrawnPO = "00000002";   // Prairie Foods
inline constexpr const char* smallCustomer = "00000003"; // Harmon & Wells: one order in the year
inline constexpr const char* overdue = "00000009";       // Dorsey Auto Parts: owes money of every age, on hold
inline constexpr const char* secondCompany = "00000015"; // Badger Steel Fabricators: paid by the Wisconsin company
inline constexpr const char* prospect = "00000040";      // Whitfield Engineering: no order yet

// Orders.
inline constexpr const char* yearOrder = "00000001";  // warehouse workers for Lakeshore, more than a year
inline constexpr const char* openOrder = "00000002";  // machine operators: five places, two filled, one soft booked
inline constexpr const char* nightOrder = "00000003"; // nursing assistants, 22:00 to 6:00
inline constexpr const char* dayOrder = "00000004";   // banquet cooks, single days with changing places
inline constexpr const char* careerOpen = "00000005"; // two candidates with open steps
inline constexpr const char* careerApproved = "00000006";
inline constexpr const char* careerOnSlip = "00000007";
inline constexpr const char* careerBilled = "00000008";
inline constexpr const char* careerFellOff = "00000009";
inline constexpr const char* cancelled = "00000010";      // before anybody began
inline constexpr const char* beginsNext = "00000011";     // where startsNext begins
inline constexpr const char* endsNext = "00000012";       // where endsSoon works
inline constexpr const char* withoutProfile = "00000013"; // nobody can be billed: proofing finds it

} // namespace cast

/*
 * Holds the actions for each kind of record as constant tables and hands out the one that fits.
 * Menus are filled in the order of the entries, while callers find an action by its tag, so the
 * two are independent: an entry may move, but a new number changes what a caller's tag does.
 * Screen and detail together say what opens, and `of` says whose key goes with it.
 */
#include "screens/records/record_actions.h"

namespace {

// Link stands for the record itself: run() then keeps the record's own kind. Entries that need
// only a caption of their own must still spell out `itself`, because the values are filled in by
// position.
constexpr TQORContext itself = TQORContext::Link, customer = TQORContext::Customer, division = TQORContext::Division;

// The negative tag lets it pass offered() without a screen, and makes addAction() draw a
// separator. DoRecordAction() refuses negative tags, so it can't be run.
constexpr RecordAction line{-1, "-", ""};

// HT02 stands here twice, and the detail tells history from a task; the task is also checked
// against another screen's rights. Tag 13 has a caption but no screen, so no menu shows it, while
// tag 19 has a screen but no caption and opens by its tag alone. Tags 7 and 21 vanish where the
// office hides DOT.
constexpr RecordAction employeeActions[] = {
    {0, "Master", "EM01"},
    {1, "Appli&cation", "EM13"},
    {2, "&Assignments", "VW66"},
    {3, "Assignment Re&quirements Met", "VW79"},
    {4, "A&vailability", "EM12"},
    {5, "Ca&reer Orders", "VW67"},
    {6, "Crede&ntials", "VW77"},
    {7, "&DOT Codes", "EM15"},
    {8, "&Education", "VW68"},
    {9, "&Interview Worksheet", "EM09"},
    {10, "Intervie&w Summary", "EM10"},
    {11, "Past Emp&loyers", "VW69"},
    {12, "&Payroll Master", "EM03"},
    {13, "Benefits Inquiry", ""},
    {14, "Pa&yroll Inquiry", "EM18"},
    {15, "RAVLS - Employee Satis&faction", "VW70"},
    {16, "RAVLS - Assignment &Merit", "VW71"},
    {17, "Test &Scores", "EM08"},
    {18, "S&kills", "EM05"},
    {19, "", "EM39"},
    line,
    {20, "Tar&get Skill Match", "VW72"},
    {21, "&Target DOT Match", "VW73"},
    {22, "&ZentraMATCH", "VW74"},
    {23, "Quick Assign", "QUICKASSIGN"},
    line,
    {24, "Add History", "HT02", "HISTORY", "F7"},
    {25, "Add Quick History", "HT05", "", "Shift+F7"},
    {26, "View History", "HT03", "", "F6"},
    {27, "Add Calendar", "HT02", "TASK", "F8"},
    line,
    {28, "Add to &Hot List", "HOTLIST", "ADD"},
    {29, "Remove from Hot List", "HOTLIST", "REMOVE"},
    {30, "Send To TempBuddy", "TEMPBUDDY"},
};

// Tag 10 has neither caption nor screen: no menu shows it, yet DoRecordAction() still knows it and
// answers true. Tags 5, 13 and 14 read differently in the record's own Options, for example
// "Billing Summary" for "Billing Profile Summary".
constexpr RecordAction customerActions[] = {
    {0, "Master", "CM02"},
    {1, "&Assignments", "VW22"},
    {2, "Assignment Re&quirements", "VW82"},
    {3, "Be&nefits", "CM07"},
    {4, "Billing Pro&files", "VW23"},
    {5, "&Billing Profile Summary", "CM08", "", "", itself, "&Billing Summary"},
    {6, "Car&eer Orders", "VW32"},
    {7, "Com&petitors", "VW20"},
    {8, "Contact &Master", "VW24"},
    {9, "Contact Sales &Call Reports", "VW25"},
    {10, "", ""},
    {11, "C&redit Details", "VW26"},
    {12, "&Divisions", "VW27"},
    {13, "RAVLS - Assignment Meri&t", "VW30", "", "", itself, "RAVLS Assignment Meri&t"},
    {14, "RAVLS - Employee &Satisfaction", "VW31", "", "", itself, "RAVLS Employee &Satisfaction"},
    {15, "Temp &Orders", "VW28"},
    {16, "&Worksite Supplement", "VW29"},
    line,
    {17, "View History", "HT03", "", "F6"},
    {18, "Add History", "HT02", "HISTORY", "F7"},
    {19, "Add Quick History", "HT05", "", "Shift+F7"},
    {20, "Add Calendar Item", "HT02", "TASK", "F8"},
};

// Tags 3 and 16 belong to the customer: the screen gets the key of the division's customer and the
// customer's letters, not the division's. Tag 22 stands before 18 because place and number have
// nothing to do with each other.
constexpr RecordAction divisionActions[] = {
    {0, "Master", "DV02"},
    {1, "&Assignments", "VW48"},
    {2, "Assignment Re&quirements", "VW83"},
    {3, "Billing &Profiles", "VW23", "", "", customer},
    {4, "Billing Profile &Summary", "CM08", "", "", itself, "Billing &Summary"},
    {5, "Ca&reer Master", "DV07"},
    {6, "Car&eer Orders", "VW49"},
    {7, "Contacts &Master", "VW41", "", "", itself, "Contact &Master"},
    {8, "Contacts Sales &Call Reports", "VW42", "", "", itself, "Contact Sales &Call Reports"},
    {9, "RAVLS - Employee Satis&faction", "VW44", "", "", itself, "RAVLS Employee Satis&faction"},
    {10, "RAVLS - Assignment Meri&t", "VW43", "", "", itself, "RAVLS Assignment Meri&t"},
    {11, "Special Projects/Peak Seasons", "VW40"},
    {12, "Target &DOTs", "VW46"},
    {13, "Target S&kills", "VW47"},
    {14, "Temp &Orders", "VW50"},
    {15, "&Worksite Master", "WS02"},
    {16, "Worksite Supp&lements", "VW45", "", "", customer},
    {17, "Create Order from Job Library", "JOBLIBRARY"},
    {22, "", "TEMPBUDDY"},
    line,
    {18, "View History", "HT03", "", "F6"},
    {19, "Add History", "HT02", "HISTORY", "F7"},
    {20, "Add Quick History", "HT05", "", "Shift+F7"},
    {21, "Add Calendar Item", "HT02", "TASK", "F8"},
};

// View History is 4 here, but 26 for an employee and 17 for a customer. A tag means something only
// together with its kind.
constexpr RecordAction contactActions[] = {
    {0, "Master", "CT03"},
    {1, "Sales &Call Reports", "VW10"},
    {2, "&Event Details", "CT04"},
    {3, "&Recent Contact Dates", "CT05"},
    {5, "Create Order from Job Library", "JOBLIBRARY"},
    {9, "", "TEMPBUDDY"},
    line,
    {4, "View History", "HT03", "", "F6"},
    {6, "Add History", "HT02", "HISTORY", "F7"},
    {7, "Add Quick History", "HT05", "", "Shift+F7"},
    {8, "Add Calendar Item", "HT02", "TASK", "F8"},
};

// Tag 0 names OM01, but run() opens OM08 instead when the key is found among the career orders.
// Benefits and Worksite Supplement go by the order's customer; Billing Master, Career Master and
// Worksite Master go by its division.
constexpr RecordAction orderActions[] = {
    {0, "Master", "OM01"},
    {1, "&Assignments", "VW62"},
    {2, "Assignment Re&quirements", "VW84"},
    {3, "&Benefits", "CM07", "", "", customer},
    {4, "Billing Master", "CM08", "", "", division},
    {5, "Division Ca&reer Master", "DV07", "", "", division},
    {6, "Career Order Su&pplement", "OM07"},
    {7, "Past &Orders", "VW63"},
    {8, "RAVLS - Assignment &Merit", "VW64"},
    {9, "RAVLS - Employee Satis&faction", "VW65"},
    {10, "S&kills Required", "OM03"},
    {11, "&Worksite Master", "WS02", "", "", division},
    {12, "Worksite &Supplement", "VW45", "", "", customer},
    {13, "Print Order S&tatistic Report", "DOSSIER", "frmOrderConfirmation"},
    {16, "Con&vert to Career Order", "CONVERT"},
    {14, "ZentraMatch", "ZM01"},
    {15, "Quick Assign", "QUICKASSIGN"},
};

// Numbered apart from the orders: Past Orders is 5 here and 7 there, so a tag can't be carried
// over when an order turns out to be a career order.
constexpr RecordAction careerOrderActions[] = {
    {0, "Master", "OM08"},
    {1, "Benefits", "CM07", "", "", customer},
    {2, "Division Career Master", "DV07", "", "", division},
    {3, "Career Order Supplement", "OM07"},
    {4, "Order Requirements", "VW84"},
    {5, "Past Orders", "VW63"},
    {6, "Skills Required", "OM03"},
    {7, "Worksite Master", "WS02", "", "", division},
    {8, "Worksite Supplement", "VW45", "", "", customer},
    {9, "Print Order Statistic Report", "DOSSIER", "frmOrderConfirmation"},
    {10, "ZentraMatch", "ZM01"},
};

// The DOSSIER entries share one screen, and the detail names the form to print. In the record's
// own Options the four RAVLS entries lose that word. Tag 1 is accepted but has nothing to open.
constexpr RecordAction assignmentActions[] = {
    {0, "Master", "OA02"},
    {1, "", ""},
    {2, "RAVLS - Print &Assignment Merit", "DOSSIER", "frmPrepareMeritEvaluation", "", itself, "Print &Assignment Merit"},
    {3, "RAVLS - Enter Assignment &Merit", "VW60", "", "", itself, "Enter Assignment &Merit"},
    {4, "RAVLS - Print Employee &Satisfaction", "DOSSIER", "frmPrepareEmployeeSatisfaction", "", itself, "Print Employee &Satisfaction"},
    {5, "RAVLS - Enter Employee Satis&faction", "VW61", "", "", itself, "Enter Employee Satis&faction"},
    {6, "Print &Payroll Processing Information", "DOSSIER", "frmOAProcessID"},
    {15, "&Travel Directions", "ROUTEMAP"},
    line,
    {7, "Con&vert To Career Order", "CONVERT"},
    line,
    {8, "View History", "HT03", "", "F6"},
    {9, "Add History", "HT02", "HISTORY", "F7"},
    {10, "Add Quick History", "HT05", "", "Shift+F7"},
    {11, "Add Calendar Item", "HT02", "TASK", "F8"},
};

} // namespace

// The span points into the constant tables above, which last as long as the program. Menu items
// rely on that, since they keep a reference to their action.
std::span<const RecordAction> ActionsFor(TQORContext kind) {
    switch (kind) {
    case TQORContext::Employee: return employeeActions;
    case TQORContext::Customer: return customerActions;
    case TQORContext::Division: return divisionActions;
    case TQORContext::Contact: return contactActions;
    case TQORContext::Order: return orderActions;
    case TQORContext::CareerOrder: return careerOrderActions;
    case TQORContext::Assignment: return assignmentActions;
    // Link is no kind of record and gets an empty span, so loops over it do nothing, and both
    // OpenMaster() and DoRecordAction() answer false. With no default, a compiler can warn about a
    // kind that has no case.
    case TQORContext::Link: break;
    }
    return {};
}

/*
 * Fills a menu with the actions for the order selected in a grid, then fits them to that order.
 * AddRecordActions turns the table into menu actions first; after that the finished menu is gone
 * through by tag, with the grid's cells deciding what is shown, enabled or renamed. The named tags
 * tie the two halves together: a table row that no longer carries its enum value would escape its
 * rule.
 */
#include "orders/order_actions.h"

#include "controls/grid/grid.h"
#include "screens/records/record_actions.h"

#include <QAction>
#include <QMenu>

namespace {

constexpr TQORContext customer = TQORContext::Customer, division = TQORContext::Division;
enum OrderTag { Assignments = 1, Merit = 7, Satisfaction = 8, Convert = 13, QuickAssign = 15 };
constexpr RecordAction orderActions[] = {
    {0, "Master", "OM01"},
    {Assignments, "&Assignments", "OM01", "Assignments"}, // the page of its master
    {2, "&Benefits", "CM07", "", "", customer},
    {3, "Division Ca&reer Master", "DV07", "", "", division},
    {4, "Career Order Su&pplement", "OM07"},
    {5, "Past &Orders", "VW63"},
    {Merit, "RAVLS - Assignment &Merit", "VW64"},
    {Satisfaction, "RAVLS - Employee Satis&faction", "VW65"},
    {9, "S&kills Required", "OM03"},
    {10, "&Worksite Master", "WS02", "", "", division},
    {11, "Worksite &Supplement", "VW45", "", "", customer},
    {12, "Print Order S&tatistic Report", "DOSSIER", "frmOrderConfirmation"},
    {Convert, "Con&vert to Career Order", "CONVERT"},
    {14, "&ZentraMATCH", "ZM01"},
    {QuickAssign, "&Quick Assign", "QUICKASSIGN"},
    {-1, "-", ""},
    {16, "View History", "HT03", "", "F6"},
    {17, "Add History", "HT02", "HISTORY", "F7"},
    {18, "Add Quick History", "HT05", "", "Shift+F7"},
    {19, "Add Calendar Item", "HT02", "TASK", "F8"},
    {20, "View Resume Status", "RESUMESTATUS"},
};

} // namespace

void OfferOrderActions(QMenu& menu, const TQORGridSQL& orders) {
    // The lambda reads the ID from the grid when it is called and holds only a reference, so the
    // grid must outlive the use of these actions.
    AddRecordActions(menu, TQORContext::Order, orderActions, [&orders] { return orders.CellText("Order ID"); });
    const bool temporary = orders.CellText("Type").startsWith(u'T');
    const bool active = orders.CellText("Active Assignments").compare("YES", Qt::CaseInsensitive) == 0;
    // With active assignments the number in process does not matter; without them it must read
    // exactly "0". An order with "NO" and "2" therefore keeps Convert disabled.
    const bool convertible = active || orders.CellText("Total In Process") == "0";
    for (QAction* action : menu.actions()) {
        // An action without data reads as 0, which none of the rules below test.
        const int tag = action->data().toInt();
        if (tag == Assignments || tag == Merit || tag == Satisfaction || tag == Convert) action->setVisible(temporary);
        // Quick Assign stays in sight but disabled for other types, whereas the four tags above
        // vanish.
        if ((tag == QuickAssign && !temporary) || (tag == Convert && !convertible)) action->setEnabled(false);
        if (tag == Convert) action->setText(active ? "Convert Active Assignments to Career Orders" : "Convert to Career Order");
    }
}

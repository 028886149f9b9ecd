/*
 * Shows the shifts of one customer's or one division's orders in a planner by day, week or month.
 * Show() sets the owner and today's date; fill() then queries the span of the current page, turns
 * each row into a Shift and that into a planner item. A fill is set off by the planner's wish for
 * items and by the widget being shown, and does nothing while it is hidden. The choice between
 * customer and division is made once, in the constructor, and settles both the procedure called
 * and the wording.
 */
#include "customers/order_calendar.h"

#include "core/dates.h"
#include "core/handler.h"
#include "core/sql.h"
#include "core/text.h"
#include "database/database.h"
#include "screens/records/planner_links.h"

#include <QPushButton>

namespace {

// One result row in typed form. It exists just long enough for fill() to pass it to itemOf().
struct Shift {
    QDateTime start, end;
    QString order, position;
    QString other; // the customer's calendar tells the division, and the other way round
    int needed = 0, assigned = 0;
};

// The longer the view's boxes are, the more they say.
QString describe(const Shift& shift, PlannerPages::Page page, bool ofDivision) {
    using planner::plannerText;
    const QString link = QString("<a href=\"Order:%1\">%2</a>").arg(shift.order, page == PlannerPages::Monthly ? QString() : shift.order);
    const QString position = plannerText(shift.position), other = plannerText(shift.other);
    const QString assigned = QString::number(shift.assigned), needed = QString::number(shift.needed);
    // With 2 of 3 people assigned, the day says "Assigned/Needed: 2/3" and the week puts both
    // counts on lines of their own. The month leaves the switch and uses the return below it,
    // which also gives the function a result on every path.
    switch (page) {
    case PlannerPages::Daily:
        return other + " / Order " + link + "<br>" + position + "<br><br>Assigned/Needed: " + assigned + u'/' + needed;
    case PlannerPages::Weekly:
        return planner::hours(shift.start, shift.end) + "<br>Order " + link + (ofDivision ? "<br><br>Customer: " : "<br><br>Division: ") +
               other + "<br><br>" + position + "<br><br>Assigned: " + assigned + "<br>Needed: " + needed;
    case PlannerPages::Monthly: break;
    }
    return link + position + "   " + assigned + u'/' + needed + "  " + planner::hours(shift.start, shift.end);
}

PlannerItem itemOf(const Shift& shift, PlannerPages::Page page, bool ofDivision) {
    PlannerItem item;
    // The start is part of the key because one order can have many shifts; the order number alone
    // would not tell them apart.
    item.key = shift.order + shift.start.toString(Qt::ISODate);
    item.start = shift.start;
    item.end = shift.end;
    item.text = describe(shift, page, ofDivision);
    item.filled = shift.assigned == shift.needed;
    item.setMark(item.filled ? PlannerMark::Filled : PlannerMark::Short);
    item.context = ccCustomerDivision;
    return item;
}

} // namespace

// Any owner other than Division is treated as a customer.
OrderCalendar::OrderCalendar(TQORContext owner) : ofDivision_(owner == TQORContext::Division) {
    addLegend(PlannerMark::Filled, "Filled");
    addLegend(PlannerMark::Short, "Unfilled");
    auto* resize = new QPushButton("Resize"); // a busy month wants all the room there is
    resize->setAutoDefault(false);
    side().addWidget(resize, 0, Qt::AlignHCenter);
    // The exclusive or flips the maximized bit and leaves the other window states as they are, so
    // a second click undoes the first.
    connect(resize, &QPushButton::clicked, this, [this] { window()->setWindowState(window()->windowState() ^ Qt::WindowMaximized); });
    connect(this, &PlannerPages::itemsWanted, this, handler([this] { fill(); }));
    OfferPlannerLinks(*this);
}

void OrderCalendar::Show(const QString& ownerID) {
    // The owner is stored before the date changes, so that a fill() set off by the new date
    // already asks for the right one.
    ownerID_ = ownerID;
    setDate(QDate::currentDate());
}

void OrderCalendar::showEvent(QShowEvent* event) {
    PlannerPages::showEvent(event);
    // Makes up for the calls that fill() turned down while the widget was hidden. It reads anew
    // each time the widget is shown.
    runHandler([this] { fill(); });
}

void OrderCalendar::fill() {
    // Saves the query while nobody can see the result; showEvent() calls again later.
    if (!isVisible()) return;
    // These wide limits stay in force for the month page, which therefore loads all shifts of the
    // owner. The day narrows them to one date used twice, the week to its first and last day.
    QDate from = MIN_DATE, to = MAX_DATE; // in the month one may go from shift to shift
    if (page() == Daily) from = to = date();
    if (page() == Weekly) from = week().firstDay(), to = week().lastDay();
    std::vector<PlannerItem> items;
    const ResultSet rows = db1.Query(QString("EXECUTE %1 %2,%3,%4")
                                         .arg(ofDivision_ ? "GRID_DIVISION_PLANNER" : "GRID_CUSTOMER_PLANNER", QuotedStr(ownerID_),
                                              QuotedStr(DateText(from)), QuotedStr(DateText(to))));
    // Both procedures are read by the same column positions, so they have to deliver alike: start,
    // end, order, needed, assigned, then position and the other party in columns 6 and 7. Column 5
    // is not read. Without rows an empty list is handed over.
    for (int row = 0; row < rows.rowCount(); ++row)
        items.push_back(itemOf({.start = QORStrToDateTime(rows.value(row, 0)),
                                .end = QORStrToDateTime(rows.value(row, 1)),
                                .order = rows.value(row, 2),
                                .position = rows.value(row, 6),
                                .other = rows.value(row, 7),
                                .needed = QORStrToInt(rows.value(row, 3)),
                                .assigned = QORStrToInt(rows.value(row, 4))},
                               page(), ofDivision_));
    shown().setItems(std::move(items));
}

// One entry on a planner: what it says, where it lies and how it is coloured.
#pragma once

#include <QColor>
#include <QDateTime>
#include <QIcon>
#include <QString>
#include <QVariant>
#include <vector>

// What a colour means on every calendar. Its sign and its brightness say the same without colour.
enum class PlannerMark { Short, Filled, Works, Elsewhere, Available };

enum TEnumCalendarContext { ccEmployee, ccCustomerDivision, ccUser };

struct PlannerItem {
    QString key;
    QDateTime start;
    QDateTime end;
    QString caption;           // plain text, drawn bold
    QString text;              // HTML with <br> and links whose target is "Order:00000012"; use plannerText() for a user's words
    QString hint;              // the tool tip; empty: caption and text
    QColor color;              // of the body; white: words alone, without a box
    QColor accent;             // of the bar at the left; empty: the colour of the body
    QColor selectedColor, ink; // when it is chosen; of the words of a whole day
    QIcon icon;                // a small picture before the words in the month view
    bool scheduled = false, available = false, filled = false;
    // A month colours the whole day with it, where the day has no other, and shows how many of its places are filled.
    bool wholeDay = false;
    int needed = 0, assigned = 0;
    int atLeast = 15; // minutes that it takes up on a day's page, so that its text can be read
    TEnumCalendarContext context = ccUser;
    QVariant data; // the screen's own

    void setMark(PlannerMark mark); // its colours and sign
};

struct PlannerLink {
    QString type, id, label;
    QString target() const { return type + ':' + id; }
};

namespace planner {

struct MarkLook {
    QColor color, selected, ink;
    const char* sign;
};
const MarkLook& lookOf(PlannerMark mark);

QString hours(const QDateTime& from, const QDateTime& to); // 8:00 AM - 4:00 PM
QString plannerText(const QString& plain);                 // escaped, line ends as <br>
QStringList plainLines(const QString& html);               // what a reader sees, without empty lines
std::vector<PlannerLink> links(const PlannerItem& item);   // in the order of the text; an empty label becomes the id
QString hintOf(const PlannerItem& item);

} // namespace planner

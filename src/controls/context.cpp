/*
 * Maps each kind of record to its two letters and its title, and letters of either case back to
 * the kind.
 */
#include "controls/context.h"

#include <iterator>

// Indexed by the value of TQORContext, so the rows must keep the order of that enum: "OM" is row
// 5, as is Order.
static const struct {
    const char *letters, *title;
} kinds[] = {
    {"LK", "General Information"}, {"EM", "Employee"},    {"CM", "Customer"}, {"DV", "Division"}, {"CT", "Contact"}, {"OM", "Order"},
    {"OA", "Assignment"},          {"OC", "Career Order"}};

TQORContext StringToQORContext(const QString& letters) {
    for (int i = 0; i < int(std::size(kinds)); ++i)
        if (letters.compare(QLatin1String(kinds[i].letters), Qt::CaseInsensitive) == 0) return TQORContext(i);
    return TQORContext::Link;
}

QString ContextLetters(TQORContext kind) { return QLatin1String(kinds[int(kind)].letters); }

QString ContextTitle(TQORContext kind) { return QLatin1String(kinds[int(kind)].title); }

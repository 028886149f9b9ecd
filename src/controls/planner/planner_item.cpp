/*
 * Supplies the colours and signs of the marks, and converts between a user's plain words, the HTML
 * of an item and what a reader sees. plainLines() is the common step: links() uses it for labels
 * and hintOf() for tool tips.
 */
#include "controls/planner/planner_item.h"

#include "controls/house_style.h"
#include "core/house_locale.h"

#include <QRegularExpression>
#include <QStringList>

void PlannerItem::setMark(PlannerMark mark) {
    const planner::MarkLook& look = planner::lookOf(mark);
    color = look.color;
    selectedColor = look.selected;
    ink = look.ink;
    icon = houseIcon(look.sign);
}

namespace planner {

// The mark's number is the index, so the rows must keep the order of PlannerMark, and a new mark
// needs its row at the same place. The third and fourth rows differ by their sign alone.
const MarkLook& lookOf(PlannerMark mark) {
    static const MarkLook looks[] = {{{255, 182, 193}, {255, 128, 128}, {138, 19, 48}, "sign_open"},
                                     {{152, 251, 152}, {64, 208, 64}, {28, 91, 51}, "sign_filled"},
                                     {{88, 216, 216}, {56, 184, 184}, {13, 91, 94}, "sign_works"},
                                     {{88, 216, 216}, {56, 184, 184}, {13, 91, 94}, "sign_elsewhere"},
                                     {{230, 102, 230}, {198, 70, 198}, {125, 26, 125}, "sign_available"}};
    return looks[int(mark)];
}

QString hours(const QDateTime& from, const QDateTime& to) {
    const auto text = [](const QDateTime& time) { return houseLocale.toString(time.time(), "h:mm AP"); };
    return text(from) + " - " + text(to);
}

namespace {

// The ampersand comes last, so that an escaped "&amp;lt;" ends as the words "&lt;" and not as "<".
QString unescaped(QString text) {
    return text.replace("&lt;", "<").replace("&gt;", ">").replace("&quot;", "\"").replace("&nbsp;", " ").replace("&amp;", "&");
}

} // namespace

QString plannerText(const QString& plain) {
    QString text = plain.toHtmlEscaped();
    // The pair goes first; otherwise one Windows line end would give two breaks.
    return text.replace("\r\n", "<br>").replace('\r', "<br>").replace('\n', "<br>");
}

QStringList plainLines(const QString& html) {
    static const QRegularExpression lineEnd("<br\\s*/?>|[\r\n]+", QRegularExpression::CaseInsensitiveOption);
    static const QRegularExpression tag("<[^>]*>");
    QStringList lines;
    for (QString line : html.split(lineEnd)) {
        // Tags go before the entities are resolved, so a "<" that the user typed isn't taken for
        // the start of a tag.
        line = unescaped(line.remove(tag)).simplified();
        if (!line.isEmpty()) lines << line;
    }
    return lines;
}

std::vector<PlannerLink> links(const PlannerItem& item) {
    // The target is split at its first colon: "Order:00000012" gives type Order and id 00000012.
    // Links without a colon aren't found.
    static const QRegularExpression anchor("<a\\s+href=\"([^\":]*):([^\"]*)\"\\s*>(.*?)</a>", QRegularExpression::CaseInsensitiveOption);
    std::vector<PlannerLink> found;
    for (auto it = anchor.globalMatch(item.text); it.hasNext();) {
        const auto match = it.next();
        const QString id = unescaped(match.captured(2)), label = plainLines(match.captured(3)).join(' ');
        found.push_back({match.captured(1), id, label.isEmpty() ? id : label});
    }
    return found;
}

QString hintOf(const PlannerItem& item) {
    if (!item.hint.isEmpty()) return plainLines(item.hint).join('\n');
    QStringList lines = plainLines(item.text);
    if (!item.caption.isEmpty()) lines.prepend(item.caption);
    const QString when = hours(item.start, item.end);
    // The hours are added unless the words already name the start: of "8:00 AM - 4:00 PM" the
    // first two parts, "8:00 AM", are looked for. White items go without them.
    if (item.color != Qt::white && !lines.join(' ').contains(when.section(' ', 0, 1))) lines.prepend(when);
    return lines.join('\n');
}

} // namespace planner

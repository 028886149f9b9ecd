#include "controls/planner/planner_item.h"

#include <QRegularExpression>
#include <QStringList>

namespace planner {

namespace {

QString unescaped(QString text) {
    return text.replace("&lt;", "<")
        .replace("&gt;", ">")
        .replace("&quot;", "\"")
        .replace("&nbsp;", " ")
        .replace("&amp;", "&");
}

} // namespace

QString plannerText(const QString& plain) {
    QString text = plain.toHtmlEscaped();
    return text.replace("\r\n", "<br>").replace('\r', "<br>").replace('\n', "<br>");
}

QStringList plainLines(const QString& html) {
    static const QRegularExpression lineEnd("<br\\s*/?>|[\r\n]+", QRegularExpression::CaseInsensitiveOption);
    static const QRegularExpression tag("<[^>]*>");
    QStringList lines;
    for (QString line : html.split(lineEnd)) {
        line = unescaped(line.remove(tag)).simplified();
        if (!line.isEmpty()) lines << line;
    }
    return lines;
}

std::vector<PlannerLink> links(const PlannerItem& item) {
    static const QRegularExpression anchor("<a\\s+href=\"([^\":]*):([^\"]*)\"\\s*>(.*?)</a>",
                                           QRegularExpression::CaseInsensitiveOption);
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
    return lines.join('\n');
}

} // namespace planner

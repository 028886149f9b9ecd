/*
 * Turns templates into page text by replacing their $$ names, and splits an index template into
 * the parts before, inside and after its repeated row. Text without two row markers gives a
 * built-in table instead. Names that Fill is not given stay in place, so the row can be filled
 * again for each order.
 */
#include "orders/web_pages/page_text.h"

// An inserted value is itself searched for the names that come later in the list, so the order of
// the values matters.
QString Filled(QString text, const Placeholders& values) {
    for (const auto& [name, value] : values) text.replace("$$" + QLatin1String(name) + "$$", value, Qt::CaseInsensitive);
    return text;
}

static IndexPage builtIn(IndexPage::Kind kind) {
    const std::pair<QString, QString> title{"Job Title", "<a href=\"orders\\om$$OrderKey$$.htm\">$$BestJobTitle$$</a>"},
        state{"State", "$$StateCode$$"}, code{"Postal Code", "$$PostalCode$$"}, city{"City", "$$City$$"};
    IndexPage page{"<html>\r\n<body>\r\n<table border=\"0\" width=\"100%\">\r\n<tr>", "<tr>", "</table>\r\n</body>\r\n</html>"};
    for (const auto& [head, cell] :
         kind == IndexPage::ByPlace ? std::vector{state, code, city, title} : std::vector{title, state, code, city}) {
        page.header += "<td><b>" + head + "</b></td>";
        page.row += "<td>" + cell + "</td>";
    }
    for (QString* part : {&page.header, &page.row}) *part += "</tr>\r\n";
    return page;
}

// "A$$RepeatRow$$B$$RepeatRow$$C" gives header A, row B and trailer C. One marker alone counts as
// none, and a third stays in the trailer as text.
IndexPage IndexPage::From(const QString& text, Kind kind) {
    const QString marker = "$$RepeatRow$$";
    const qsizetype first = text.indexOf(marker, 0, Qt::CaseInsensitive);
    const qsizetype second = first < 0 ? -1 : text.indexOf(marker, first + marker.size(), Qt::CaseInsensitive);
    if (second < 0) return builtIn(kind);
    return {text.left(first), text.mid(first + marker.size(), second - first - marker.size()), text.mid(second + marker.size())};
}

void IndexPage::Fill(const Placeholders& values) {
    for (QString* part : {&header, &row, &trailer}) *part = Filled(*part, values);
}

/*
 * Turns a FOR XML query into a SELECT of one column that holds the text of all its rows. The query
 * itself becomes a subquery, its columns are concatenated into one text per row, and group_concat
 * joins those.
 */
#include "engine/errors.h"
#include "engine/translator/translator_core.h"
#include "engine/values/conversions.h"

namespace engine {

using Piece = Translator::Piece;

// FOR XML PATH: each row becomes a text, and all of them one.
std::string Translator::xml(const Query& query, Scope* outer, const Shape& shape, std::vector<Column>& columns) {
    const Query::Xml& wanted = *query.xml;
    std::vector<Column> given;
    Shape inner;
    inner.named = inner.elements = true;
    const std::string rows = this->query(query, outer, inner, given);
    std::string row;
    for (std::size_t i = 0; i < given.size(); ++i) {
        const std::string& name = given[i].name;
        const bool bare = name.empty() || equalsNoCase(name, "text()") || equalsNoCase(name, "node()") || name == "*" ||
                          (equalsNoCase(name, "data()") && given.size() == 1 && wanted.row.empty());
        // A data() beside other columns or within a row element isn't bare, so its parentheses
        // make it fail here.
        if (!bare && name.find_first_of("@/()") != std::string::npos)
            throw failure(50000, "FOR XML PATH doesn't support the column name '" + name + "'.");
        Piece piece{.sql = "c" + std::to_string(i + 1), .type = given[i].type};
        const int style = piece.type.isDate() ? 126 : piece.type.type == Type::Money ? 2 : -1;
        const std::string text = converted(std::move(piece), {Type::NVarChar, DataType::Max}, false, style).sql;
        // Without ifnull, one NULL column would make the whole row's text NULL, as || does.
        row += (row.empty() ? "" : " || ") +
               ("ifnull(" + (wanted.plain ? text : "xml_element(" + quotedText(bare ? "" : name) + ", " + text + ")") + ", '')");
    }
    const auto between = [](const std::string& name, const std::string& text) {
        return name.empty() ? text : quotedText("<" + name + ">") + " || " + text + " || " + quotedText("</" + name + ">");
    };
    // Rows 1 and 2 then give "1 2" instead of "12".
    const bool spaced = given.size() == 1 && equalsNoCase(given[0].name, "data()");
    Piece all;
    all.type = {Type::NVarChar, DataType::Max};
    // For a row element r and no root this is group_concat('<r>' || ... || '</r>', ''). Over no
    // rows group_concat gives NULL, and a root around it leaves it NULL.
    all.sql = between(wanted.root, "group_concat(" + between(wanted.row, row) + (spaced ? ", ' ')" : ", '')"));
    if (shape.types && !shape.types->empty()) all = converted(std::move(all), shape.types->front(), shape.stores);
    Column& column = columns.emplace_back();
    column.type = all.type;
    column.computed = true;
    return "SELECT " + all.sql + " AS c1 FROM (" + rows + ")";
}

} // namespace engine

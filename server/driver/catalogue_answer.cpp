/*
 * Starts empty answers for the catalogue functions and finds the objects and type cells that fill
 * them. objectsOf reads sysobjects through the statement's session, keeps the names that
 * Wanted::has accepts and narrows them by Wanted::plain. TypeCells works out in one place how a
 * type is described, for parameters and type lists alike.
 */
#include "driver/catalogue_answer.h"

#include "engine/values/text_order.h"

#include <algorithm>

namespace driver {

using engine::DataType;
using engine::Type;

std::unique_ptr<KeptRows> answerWith(std::initializer_list<const char*> names) {
    std::vector<engine::Column> columns;
    for (std::string name : names) {
        const char mark = name.back();
        DataType type{Type::NVarChar, 128};
        if (mark == ':')
            type = {Type::SmallInt};
        else if (mark == '#')
            type = {Type::Int};
        // The mark comes off only after it has chosen the type: "COLUMN_SIZE#" becomes an int
        // column COLUMN_SIZE. Names must not be empty, as back() needs a last character.
        if (mark == ':' || mark == '#') name.pop_back();
        columns.push_back({name, type});
    }
    return std::make_unique<KeptRows>(std::move(columns));
}

bool Wanted::has(const std::string& name) const {
    return all || (exactly ? engine::equalText(name, text) : engine::likeText(name, text, '\\'));
}

std::string Wanted::plain() const {
    std::string result;
    // A backslash at the very end escapes nothing and stays; "my\_proc" gives "my_proc".
    for (std::size_t i = 0; i < text.size(); ++i)
        if (text[i] != '\\' || i + 1 == text.size()) result += text[i];
    return result;
}

std::vector<Object> objectsOf(Statement& s, const char* kinds, const Wanted& wanted) {
    std::vector<Object> objects;
    const auto batch =
        s.connection.session->run(std::string("SELECT name, RTRIM(xtype) FROM sysobjects WHERE xtype IN (") + kinds + ") ORDER BY name");
    if (batch->next() != engine::Batch::Result::Rows) return objects;
    engine::Rows& rows = batch->rows();
    while (rows.next())
        if (wanted.has(std::string(rows.text(0)))) objects.push_back({std::string(rows.text(0)), std::string(rows.text(1))});
    // "_" stands in most names, and who names an existing object means that one.
    const std::string plain = wanted.plain();
    // With a_b and axb both matched by "a_b", only a_b is kept; without an equal name the whole
    // list stays.
    const auto exact = std::ranges::find_if(objects, [&](const Object& o) { return engine::equalText(o.name, plain); });
    if (exact != objects.end()) objects = {*exact};
    return objects;
}

Cell orNull(const std::string& text) { return text.empty() ? Cell() : Cell(text); }

TypeCells::TypeCells(const DataType& type, SQLINTEGER version) : facts(factsOf(type)), data(typeForVersion(facts.sqlType, version)) {
    const bool isDate = type.isDate();
    size = static_cast<std::int64_t>(facts.size);
    bytes = static_cast<std::int64_t>(facts.bytes);
    if (type.isNumber() || isDate) digits = Cell(facts.digits);
    if (type.isNumber()) radix = Cell(10);
    verbose = verboseType(facts.sqlType);
    // Uses facts.sqlType and not data, which may differ by version: SQL_TYPE_TIMESTAMP gives 93 -
    // 91 + 1 = 3.
    if (isDate) part = Cell(facts.sqlType - SQL_TYPE_DATE + SQL_CODE_DATE);
    if (type.isText() || type.isBinary()) octets = Cell(bytes);
}

} // namespace driver

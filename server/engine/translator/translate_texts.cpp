/*
 * Translates single expressions that belong to no statement, into SQLite text or just the type of
 * their result. Each function builds its own translator without a program and with constants
 * inline, and those given a table first make its columns the current scope.
 */
#include "engine/translator/translator_core.h"

namespace engine {
namespace {

// The scope only borrows the computed expressions, so the table must outlive it. With sqlAlias
// left empty, columns stand alone in the text.
Translator::Scope scopeOf(const Table& table) {
    Translator::Scope scope;
    Translator::SourceInfo& source = scope.sources.emplace_back();
    source.alias = source.name = table.name;
    for (const TableColumn& column : table.columns) {
        Translator::SourceColumn& c = source.columns.emplace_back();
        c.name = c.sqlName = column.name;
        c.type = column.type;
        c.nullable = column.nullable;
        c.computed = column.computed.get();
    }
    return scope;
}

} // namespace

std::string checkText(const Expression& check, const Table& table, Catalogue& catalogue) {
    const TranslatorOptions options;
    Translator translator(nullptr, catalogue, options, true);
    Translator::Scope scope = scopeOf(table);
    const InScope in(translator, scope);
    return translator.condition(check);
}

std::string storedText(const Expression& value, const DataType& type, Catalogue& catalogue) {
    const TranslatorOptions options;
    // No scope is set here, so the value has no table whose columns it could name.
    Translator translator(nullptr, catalogue, options, true);
    return translator.converted(translator.value(value), type, true).sql;
}

DataType typeOfExpression(const Expression& value, const Table& table, Catalogue& catalogue) {
    const TranslatorOptions options;
    Translator translator(nullptr, catalogue, options, true);
    Translator::Scope scope = scopeOf(table);
    const InScope in(translator, scope);
    return translator.value(value).type;
}

} // namespace engine

#include "engine/errors.h"
#include "engine/translator/translator_core.h"

#include <algorithm>
#include <utility>

// Where a security policy stands on a table, statements find only the rows that its predicates let through.

namespace engine {

// What the predicates say of a row of this source; empty where there are none. Their queries see the whole tables.
std::string Translator::filterOf(const SourceInfo& source) {
    if (!m_filters || !source.table || source.table->filters.empty()) return {};
    std::string result;
    Scope own;
    const InScope in(*this, own);
    const auto with = std::exchange(m_with, {});
    const auto changing = std::exchange(m_changing, {});
    Scope* const beside = std::exchange(m_beside, nullptr);
    m_filters = false;
    for (const RowFilter& filter : source.table->filters) {
        const std::shared_ptr<const Module> function = m_catalogue.module(filter.function);
        const auto isGone = [&](const std::string& column) { return source.table->find(column) < 0; };
        if (!function || !function->query || function->parameters.size() < filter.columns.size() ||
            std::ranges::any_of(filter.columns, isGone))
            throw failure(208, "Invalid object name '" + filter.function + "'.");
        Name name;
        name.object = filter.function;
        out->used.push_back({name, nullptr, function});
        std::vector<Piece> given;
        for (std::size_t i = 0; i < filter.columns.size(); ++i)
            given.push_back(
                converted(columnPiece(source, source.columns[source.table->find(filter.columns[i])]), function->parameters[i].type));
        const InModule inside(*this, &given);
        const Query& rows = *function->query;
        std::vector<Column> columns;
        // SELECT 1 WHERE ... is its condition, which costs less for each row than a query
        const bool plain = rows.set == Query::Set::None && rows.from.empty() && rows.where;
        result += (result.empty() ? "" : " AND ") + (plain ? condition(*rows.where) : "EXISTS (" + query(rows, nullptr, {}, columns) + ")");
    }
    m_filters = true;
    m_beside = beside;
    m_changing = changing;
    m_with = with;
    return "(" + result + ")";
}

// The condition of a query or join, with the filters of these sources.
std::string Translator::filtered(std::string condition, std::size_t first, std::size_t end) {
    for (std::size_t i = first; i < end; ++i) {
        const std::string filter = std::exchange(scope->sources[i].filter, {});
        if (!filter.empty()) condition += (condition.empty() ? "" : " AND ") + filter;
    }
    return condition;
}

} // namespace engine

/*
 * Creates, alters and drops row filter policies. A policy is an object of kind SP plus one
 * sys_filter row for each predicate, joined by the policy's name. Each predicate ties a stored
 * table to a table function and the columns passed to it, and the on or off state is written last,
 * over all rows of the policy.
 */
#include "engine/catalogue/catalogue.h"
#include "engine/errors.h"

namespace engine {

void Catalogue::securityPolicy(const Step& change) {
    const std::string& policy = change.name.object;
    const bool known = kindOf(policy) == "SP";
    // For a policy that does not exist, flag turns ALTER and DROP into a silent no-op.
    if (change.word != "CREATE" && !known) {
        if (change.flag) return;
        throw failure(15151, "Cannot find the security policy '" + policy + "', because it does not exist or you do not have permission.");
    }
    if (change.word == "DROP") {
        Statement(m_database, "DELETE FROM sys_filter WHERE policy = ?").bind(1, policy).step();
        Statement(m_database, "DELETE FROM sys_object WHERE name = ?").bind(1, policy).step();
        return forget();
    }
    if (change.word == "CREATE") newObject(policy, "SP", 0, {}, 0);
    for (const Constraint& predicate : change.constraints) {
        const std::shared_ptr<const Table> filtered = table(predicate.target);
        if (!filtered || filtered->system || filtered->temporary)
            throw failure(208, "Invalid object name '" + predicate.target.object + "'.");
        const std::shared_ptr<const Module> function = module(predicate.name);
        if (!function || function->kind != Module::Kind::TableFunction || !function->query)
            throw failure(208, "Invalid object name '" + predicate.name + "'.");
        for (const std::string& column : predicate.columns)
            if (filtered->find(column) < 0) throw failure(207, "Invalid column name '" + column + "'.");
        // Columns are the function's arguments, so too many fail just as too few do.
        if (predicate.columns.size() != function->parameters.size())
            throw failure(313, "An insufficient number of arguments were supplied for the procedure or function " + predicate.name + ".");
        Statement(m_database, "INSERT INTO sys_filter(object, policy, function, columns) VALUES(?, ?, ?, ?)")
            .bind(1, filtered->id)
            .bind(2, policy)
            .bind(3, predicate.name)
            .bind(4, joinedNames(predicate.columns))
            .step();
    }
    // This runs after the inserts so that it covers new and older predicates alike; a step without
    // predicates changes only the state. Any text but ON switches the policy off.
    Statement(m_database, "UPDATE sys_filter SET active = ? WHERE policy = ?").bind(1, change.text == "ON").bind(2, policy).step();
    forget();
}

} // namespace engine

/*
 * Builds and runs the queries that turn a code into its description or find a table's default
 * code. Tables name their columns differently, so tableOf supplies the names for the first two
 * functions.
 */
#include "database/code_texts.h"

#include "core/code_lists.h"
#include "core/sql.h"
#include "database/database.h"

#include <QHash>

namespace {

struct Table {
    QString description = "Description";
    QString code = "Code";
};

Table tableOf(const QString& name) {
    // The keys must be in capitals, because the name is capitalised before the search. A table not
    // listed gets the defaults, Description and Code.
    static const QHash<QString, Table> tables{
        {"CFG_BRANCHPROFILE", {"Branch_Name", "BRANCH_ID"}}, {"CFG_USERPROFILE", {"First_Name + ' ' + RTRIM(Last_Name)", "USER_ID"}},
        {"IO_DOTCODE", {"DOT_Title", "DOT_Code"}},           {"CODEGEOSTATE", {"Description", "StateCode"}},
        {"PR_TAX_GROUP", {"CompanyName1", "PRTaxGroupKey"}}, {"WORKSITESUPPLEMENT", {"Description", "Supplement_ID"}}};
    return tables.value(name.trimmed().toUpper());
}

} // namespace

QString GetCodeDescription(const QString& code, const QString& tableName) {
    if (code.trimmed().isEmpty()) return {};
    const Table table = tableOf(tableName);
    // The description may be an expression, as for CFG_UserProfile. TX in CodeGeoState asks for
    // Description where StateCode = 'TX'.
    return db1.ExecuteCommand("SELECT " + table.description + " FROM " + tableName + " (NOLOCK) WHERE " + table.code + " = " +
                              QuotedStr(code.trimmed()));
}

QString GetDefaultOrMin(const QString& tableName) {
    const QString code = IOS(tableName).defaultCode;
    if (!code.isEmpty()) return code;
    // Reached only when the code list names no default.
    return db1.ExecuteCommand("SELECT MIN(" + tableOf(tableName).code + ") FROM " + tableName);
}

QString WCCodeDescription(const QString& policy, const QString& code) {
    return db1.ExecuteCommand("SELECT DescriptionShort FROM WCRate WHERE WCPolicyKey = " + QuotedStr(policy.trimmed()) +
                              " AND WCCode = " + QuotedStr(code.trimmed()));
}

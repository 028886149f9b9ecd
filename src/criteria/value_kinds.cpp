/*
 * Describes the kinds of value that a search can ask for: the conditions each allows, the box it
 * is typed into, and the function that turns a question into SQL. KindOf finds a kind by name, and
 * the editor and the list of criteria take conditions, lookups and readable texts from it. The SQL
 * functions share one signature so that the table can hold them; each gets a column, a condition
 * and the stored value, and returns one comparison for a WHERE clause. Ranges are stored as one
 * string, which ParseDataValue splits.
 */
#include "criteria/value_kinds.h"

#include "controls/fields/lookup_rules.h"
#include "controls/fields/text_edit.h"
#include "core/full_text.h"
#include "core/shown_codes.h"
#include "core/sql.h"
#include "core/text.h"
#include "core/text_parts.h"
#include "database/database.h"
#include "screens/dialogs/code_trees.h"
#include "screens/lists/compensation_codes.h"
#include "screens/lists/record_picks.h"
#include "terms/billing_code_lookup.h"

#include <QLocale>
#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace {

// --- The SQL that finds a value

using Literal = QString (*)(const QString& text);

// With BETWEEN, "10@20" becomes "Pay BETWEEN 10 AND 20"; other conditions use just the part before
// the @. The literal function has to return finished SQL, because its result goes into the
// statement without further quoting.
QString compared(const Asked& asked, Literal literal) {
    const auto [first, second] = ParseDataValue(asked.value);
    const QString from = asked.column + ' ' + asked.condition + ' ' + literal(first);
    return asked.condition == "BETWEEN" ? from + " AND " + literal(second) : from;
}

// "$1,250.50" becomes 1250.5. The fallback is NAN rather than 0, because 0 is a number that can be
// asked for, and a text that isn't a number has to raise instead of finding the wrong records.
QString numberLiteral(const QString& text) {
    const double number = StrToFloatDef(QString(text).remove(',').remove('$'), NAN);
    if (std::isnan(number)) throw std::runtime_error("A criterion asks for a number, but holds: " + text.toStdString());
    return QString::number(number, 'f', QLocale::FloatingPointShortest);
}

// Degrees are compared by weight, since the order of their codes says nothing about which is
// higher. A degree without a weight becomes NULL, and a comparison with NULL is true for no row.
QString degreeWeight(const QString& degree) {
    const QString weight = db1.ExecuteCommand("EXECUTE QORSYS_GetDegreeWeight " + QuotedStr(degree) + ", ''");
    return weight.isEmpty() ? "NULL" : numberLiteral(weight);
}

QString number(const Asked& asked) { return compared(asked, numberLiteral); }
QString degree(const Asked& asked) { return compared(asked, degreeWeight); }
// A day means all of its hours.
QString moment(const Asked& asked) {
    // Without the cast, "=" would find midnight only, and "<=" would lose the rest of the last
    // day. A colon in either half of a range makes both halves exact times.
    const bool isDay = !asked.value.contains(':');
    return compared({isDay ? "CAST(" + asked.column + " AS date)" : asked.column, asked.condition, asked.value}, QuotedStr);
}

// Whatever was typed is looked for as it stands.
QString containing(QString text) { return '%' + text.replace('[', "[[]").replace('_', "[_]").replace('%', "[%]") + '%'; }

// NULL, an empty text and one of blanks all count as empty. For LIKE, containing() puts wildcards
// in brackets: "50%" is looked for as '%50[%]%'. It replaces "[" first, because it would otherwise
// alter the brackets that it has added itself.
QString text(const Asked& asked) {
    const QString shown = QString("ISNULL(LTRIM(RTRIM(CONVERT(varchar(50), %1))), '')").arg(asked.column);
    if (asked.condition == "IS NULL") return shown + " = ''";
    if (asked.condition == "IS NOT NULL") return shown + " <> ''";
    return asked.column + ' ' + asked.condition + ' ' + QuotedStr(asked.condition == "LIKE" ? containing(asked.value) : asked.value);
}

// Looks for digits alone, so "555-0100" is searched as 5550100. If nothing but other characters
// was typed, that text is used; an empty string would make LIKE match any number.
QString telephone(const Asked& asked) {
    const QString digits = DigitsOnly(asked.value);
    return text({asked.column, asked.condition, digits.isEmpty() ? asked.value : digits});
}

// For IN the value is a list such as "('A', 'B')". Brackets and quotes are dropped and the codes
// quoted anew, so a code can't itself contain a comma, a bracket or a quote.
QString code(const Asked& asked) {
    if (asked.condition != "IN") return asked.column + ' ' + asked.condition + ' ' + QuotedStr(asked.value);
    QStringList codes;
    for (QString each : QString(asked.value).remove('(').remove(')').split(',', Qt::SkipEmptyParts)) codes += each.remove('\'').trimmed();
    return asked.column + " IN (" + BuildSQLInList(codes) + ')';
}

// Shifts have numbers. "12" is one of the two, "#" any of them; other codes say that he takes none.
QString shift(const Asked& asked) {
    // all_of is true for an empty text, hence the separate check.
    const bool isShift = !asked.value.isEmpty() && std::ranges::all_of(asked.value, [](QChar letter) { return letter.isDigit(); });
    if (!isShift || (asked.condition != "=" && asked.condition != "<>")) return code(asked);
    // Shift 2 gives "(Shift = '#' OR Shift LIKE '%2%')", and "<>" puts NOT before the bracket so
    // that it applies to both halves. A NULL column is found by neither. The three arguments go in
    // with one call, which doesn't look for place markers in the inserted text.
    return QString("%1 (%2 = '#' OR %2 LIKE '%%3%')").arg(asked.condition == "=" ? "" : "NOT", asked.column, asked.value);
}

// A more detailed code begins with the code above it, so "12" finds 12 as well as 1201. The
// condition isn't used, as the kinds found this way offer LIKE alone.
QString codesBelow(const Asked& asked) { return asked.column + " LIKE " + QuotedStr(asked.value + '%'); }

// The more detailed codes of an industry form a range, whose end the server works out. "Equals"
// therefore also means the codes in between.
QString industry(const Asked& asked) {
    const QString end = db1.ExecuteCommand("EXECUTE QORSYS_GetIndustryCodeRangeEnd " + QuotedStr(asked.value));
    return asked.column + " BETWEEN " + QuotedStr(asked.value) + " AND " + QuotedStr(end);
}

// CONTAINS is a full-text search and needs a full-text index on the column. The words are adapted
// before they are quoted, so that the quoting covers the final text.
QString words(const Asked& asked) {
    return "CONTAINS(" + asked.column + ", " + QuotedStr(ReplaceCAndCPlusPlusInCriteria(asked.value)) + ')';
}

// --- The kinds

#define COMPARED "=|<|<=|>|>="

// The pick functions have one signature, so that the table can hold them as the lookup of a key.
// They put what was chosen into the box.
void pickCustomer(TQORPanel& key) { LookUpCustomer(key); }
void pickDivision(TQORPanel& key) { LookUpDivision(key); }
void pickContact(TQORPanel& key) {
    // When nothing was picked, the box keeps what it had.
    if (const auto contact = LoadContactLookup()) key.SetEditText(contact->id);
}
void pickBillingCode(TQORPanel& key) {
    // The code already in the box is passed along to the lookup.
    if (const auto picked = PickBillingCode({}, {}, key.GetEditText())) key.SetEditText(*picked);
}
// The cast isn't checked at run time, so the box must really be a TQORxEdit.
void pickCompensationCode(TQORPanel& key) { LookUpWCCode(static_cast<TQORxEdit&>(key)); }
// A template, because the table needs a plain function for each tree, with nothing captured.
template <CodeTree tree>
void pickFrom(TQORPanel& key) {
    LookUpCode(tree, key);
}

// Joins neighbouring literals while compiling, so both arguments have to be string literals.
#define NOT_VALID(what, name) "This " what " is not valid. Please enter a valid " name "."

// clang-format off
const ValueKind kinds[] = {
    // name             found by    conditions                             typed into          a key: what below it is found too, its table, its lookup
    {"STRING",          text,       "LIKE|IS NULL|IS NOT NULL|" COMPARED,  ValueKind::Text},
    {"POSTALCODE",      text,       "LIKE|IS NULL|IS NOT NULL|RADIUS|" COMPARED, ValueKind::Text},
    {"TELEPHONE",       telephone,  "LIKE|IS NULL|IS NOT NULL|" COMPARED,  ValueKind::Text},
    {"CITY",            text,       "LIKE|=",                              ValueKind::Text},
    {"TESTSCORE",       number,     COMPARED,                              ValueKind::Decimal},
    {"FULLTEXTSEARCH",  words,      "CONTAINS",                            ValueKind::Words},
    {"IOCODE",          code,       COMPARED "|<>",                        ValueKind::Codes},
    {"SHIFT",           shift,      COMPARED "|<>",                        ValueKind::Codes},
    {"SERVICEAREA",     code,       COMPARED "|<>",                        ValueKind::Codes},
    {"TAXGROUP",        code,       "=",                                   ValueKind::Codes},
    {"DEGREE",          degree,     COMPARED "|<>",                        ValueKind::Codes},
    {"NUMBER",          number,     COMPARED,                              ValueKind::Whole},
    {"FLOAT",           number,     COMPARED,                              ValueKind::Decimal},
    {"MONEY",           number,     COMPARED,                              ValueKind::Money},
    {"DATETIME",        moment,     COMPARED,                              ValueKind::Date},
    {"TIME",            moment,     COMPARED,                              ValueKind::Time},
    {"YESNO",           number,     "=",                                   ValueKind::YesNo},
    {"SKILLCODE",       codesBelow, "LIKE",                                ValueKind::Key, "skill",       "IO_Skill",                  pickFrom<CodeTree::Skill>,                 NOT_VALID("Skill Code", "Skill Code")},
    {"DOTCODE",         codesBelow, "LIKE",                                ValueKind::Key, "DOT",         "IO_DOTCode",                pickFrom<CodeTree::DOT>,                   NOT_VALID("DOT Code", "DOT Code")},
    {"CREDENTIALCODE",  codesBelow, "LIKE",                                ValueKind::Key, "credential",  "IO_Credential",             pickFrom<CodeTree::Credential>,            NOT_VALID("Credential Type", "Credential")},
    {"REQUIREMENTCODE", codesBelow, "LIKE",                                ValueKind::Key, "requirement", "IO_AssignmentRequirements", pickFrom<CodeTree::AssignmentRequirement>, NOT_VALID("Assignment Requirement", "Requirement")},
    {"INDUSTRYCODE",    industry,   "=",                                   ValueKind::Key, "industry",    "IO_IndustryCode",           pickFrom<CodeTree::Industry>,              NOT_VALID("Industry Code", "Industry Code")},
    {"CUSTOMERID",      code,       "=",                                   ValueKind::Key, "",            "CustomerMaster",            pickCustomer,                              NOT_VALID("Customer identifier", "Customer identifier")},
    {"DIVISIONID",      code,       "=",                                   ValueKind::Key, "",            "DivisionMaster",            pickDivision,                              NOT_VALID("Division identifier", "Division identifier")},
    {"CONTACTID",       code,       "=",                                   ValueKind::Key, "",            "ContactMaster",             pickContact,                               NOT_VALID("Contact identifier", "Contact identifier")},
    {"BILLINGCODE",     code,       "=",                                   ValueKind::Key, "",            "JobBillCode",               pickBillingCode,                           NOT_VALID("Billing Code", "Billing Code")},
    {"WCCODE",          code,       "=",                                   ValueKind::Key, "",            "",                          pickCompensationCode},
    {"PERCENTMATCH",    nullptr,    COMPARED,                              ValueKind::Percent},
    {"CUSTOMSCHEDULE",  nullptr,    "=",                                   ValueKind::Days},
};
// clang-format on

constexpr struct {
    // Serves two purposes: the text shown for a condition, and the list that IsCondition accepts.
    // BETWEEN is in no kind's own list, since Conditions adds it for columns that allow ranges.
    const char *condition, *text;
} conditionTexts[] = {{"=", "Equals"},
                      {"<>", "Does Not Equal"},
                      {"<", "Less Than"},
                      {"<=", "Less Than or Equal To"},
                      {">", "Greater Than"},
                      {">=", "Greater Than or Equal To"},
                      {"LIKE", "Containing the text"},
                      {"IS NULL", "Is Empty"},
                      {"IS NOT NULL", "Is Not Empty"},
                      {"CONTAINS", "Search Criteria"},
                      {"RADIUS", "Radius Of"},
                      {"IN", "One of"},
                      {"BETWEEN", "Values of"}};

} // namespace

// Kinds whose keys include more detailed ones say so: LIKE on a skill reads "This or more detailed
// skill code". The first character of codes is read without a check, so a kind must have at least
// an empty string there, not null. A condition without a text is shown as it is.
QString ValueKind::ConditionText(const QString& condition) const {
    if (*codes) return QString(condition == "=" ? "Equals this" : "This") + " or more detailed " + codes + " code";
    for (const auto& each : conditionTexts)
        if (condition == each.condition) return each.text;
    return condition;
}

// Each entry joins the code and its text, and the entries are sorted by that whole string. The
// order in the table above therefore has no effect on the screen, and a default has to be found by
// its code rather than its position.
QStringList ValueKind::Conditions(bool ranges) const {
    QStringList all = QString(conditions).split('|');
    if (ranges) all += "BETWEEN";
    for (QString& condition : all) condition = CodeDashDescription(condition, ConditionText(condition));
    all.sort();
    return all;
}

// Translates each half of a range by itself: "10@20" is shown as "10 (AND) 20". codeTable matters
// for kinds with codes; a key is described by the query of its own rule, and without a rule it is
// shown bare.
QString ValueKind::ValueText(const QString& value, const QString& codeTable) const {
    const auto shown = [&](const QString& one) -> QString {
        switch (box) {
        case Codes: return lookupText({.table = codeTable}, one);
        case Key:
            if (const KeyRule* rule = keyRule(keyOf))
                return CodeDashDescription(one, db1.ExecuteCommand(QString(rule->from).arg(QuotedStr(one))));
            return one;
        case YesNo: return one == "1" ? "TRUE" : "FALSE";
        default: return one;
        }
    };
    // In typed text an @ can belong to the value, as in an e-mail address, so it isn't taken for a
    // range.
    if (box == Text || box == Words || !value.contains('@')) return shown(value);
    const auto [first, second] = ParseDataValue(value);
    return shown(first) + " (AND) " + shown(second);
}

// Names must match exactly and are in capitals here, so a caller with other spelling has to
// convert first. The reference points into the static table and stays valid while the program
// runs. An unknown name raises, so a new kind in a catalogue needs a row in the table.
const ValueKind& KindOf(const QString& name) {
    for (const ValueKind& kind : kinds)
        if (name == kind.name) return kind;
    throw std::runtime_error("Searches don't know this kind of value: " + name.toStdString());
}

// Compares exactly: "LIKE" is a condition, "like" and " LIKE" are not.
bool IsCondition(const QString& text) {
    return std::ranges::any_of(conditionTexts, [&](const auto& each) { return text == each.condition; });
}

// Splits at the first @ only: "10@20" gives 10 and 20, "A@B@C" gives A and "B@C". Without an @ the
// second half is empty. Blanks around both halves are dropped.
ValueRange ParseDataValue(const QString& value) { return {value.section('@', 0, 0).trimmed(), value.section('@', 1).trimmed()}; }

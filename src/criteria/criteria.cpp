/*
 * Turns search criteria into SQL and leaves the keys of the matching records in a temporary table.
 * ReadSearchColumns loads the catalogue of columns, meets and conditionsOf write a condition for
 * each criterion, and FindRecords joins them: OR within a group, AND between groups. Groups that
 * touch the late column wait until the other conditions have narrowed the records and late.workOut
 * has run. All statements go through db1, whose connection the temporary table belongs to.
 */
#include "criteria/criteria.h"

#include "controls/long_work.h"
#include "core/text.h"
#include "database/database.h"

#include <algorithm>
#include <map>
#include <stdexcept>

namespace {

constexpr int CareerServiceArea = 128;

// Words that stand in a second place, too.
constexpr struct {
    int column;
    const char* place;
} furtherWords[] = {{170, "EMPLOYEESKILL_DAXTRA WHERE CONTAINS(Daxtra_Skill_Code, "},
                    {175, "History WHERE CONTAINS(InternetSMTPSubject, "}};

// Degrees compare by what they are worth, postal codes by their distance, too; telephones are found as lists show them,
// and who takes any shift for each of them.
const ValueKind& kindOf(const QString& name, const QString& column) {
    // These tests on the column's name outweigh the kind that the catalogue gives. Only a STRING
    // column can become POSTALCODE.
    if (column == "Degree_Weight") return KindOf("DEGREE");
    if (column == "Tax_Group") return KindOf("TAXGROUP");
    if (column.endsWith("_Shift")) return KindOf("SHIFT");
    if (column.endsWith("Phone")) return KindOf("TELEPHONE");
    return KindOf(name == "STRING" && column.endsWith("PostalCode") ? "POSTALCODE" : name);
}

// Which of a table's codes are meant, where it holds those of several subjects.
const char* codeTypeOf(const QString& kind, const QString& codes, int column) {
    if (kind == "SERVICEAREA") return column == CareerServiceArea ? "P" : "T";
    return codes == "IO_HistoryEvent" ? "EM" : "";
}

QString conditionsOf(const SearchColumn& column, const Criterion& criterion) {
    // A combined column holds its conditions and values joined by "*". PartsOf gives one entry for
    // each part, so the index below stays in range.
    const QStringList conditions = PartsOf(criterion.condition, column.parts.size()),
                      values = PartsOf(criterion.value, column.parts.size());
    QStringList all;
    if (!column.onlyWhere.isEmpty()) all += column.onlyWhere;
    for (qsizetype i = 0; i < column.parts.size(); ++i) {
        const SearchColumn::Part& part = column.parts[i];
        // One part without sql empties the whole text, and FindRecords then leaves the criterion
        // out.
        if (!part.kind->sql) return {};
        const QString condition = conditions[i].toUpper();
        // The condition becomes part of the statement, so words outside the known ones end the
        // search with an exception.
        if (!IsCondition(condition)) throw std::runtime_error("Searches don't know this condition: " + condition.toStdString());
        all += part.kind->sql({part.column, condition, values[i]});
    }
    return all.join(" AND ");
}

// Whether a record of the table `among` meets it; that is the master itself, or what was found in it so far.
QString meets(const SearchedRecords& records, const SearchColumn& column, const Criterion& criterion, const QString& among) {
    const QString conditions = conditionsOf(column, criterion);
    // A column of the table itself needs no subquery.
    if (conditions.isEmpty() || column.table == among) return conditions;
    // Where joinedBy names the found table, that name is exchanged for among, so one catalogue
    // text serves both passes. A single arg call fills all the places, so a "%1" inside a user's
    // value stays as it is.
    if (!conditions.startsWith("CONTAINS"))
        return QString("EXISTS (SELECT * FROM %1 WHERE %2 AND %3)")
            .arg(column.table, QString(column.joinedBy).replace(records.found, among), conditions);
    // The index is asked once, not for each record.
    QString words = QString("%1.%2 IN (SELECT %2 FROM %3 WHERE %4").arg(among, records.key, column.table, conditions);
    // From CONTAINS(Notes, 'x') section keeps 'x') with its closing bracket, and place brings the
    // new opening one. The bracket of IN stays open until the return.
    for (const auto& further : furtherWords)
        if (further.column == column.key)
            words += QString(" UNION SELECT %1 FROM ").arg(records.key) + further.place + conditions.section(", ", 1);
    return words + ')';
}

} // namespace

QStringList PartsOf(const QString& joined, qsizetype parts) {
    QStringList all;
    for (qsizetype i = 0; i + 1 < parts; ++i) all += joined.section('*', int(i), int(i)).trimmed();
    // The last part keeps any further stars: "a*b*c" in two parts is "a" and "b*c". Parts that are
    // missing come out empty.
    return all += (parts > 1 ? joined.section('*', int(parts) - 1) : joined).trimmed();
}

bool OnlyServerJudges(const SearchColumn& column, const Criterion& criterion) {
    return criterion.condition == "RADIUS" ||
           std::ranges::any_of(column.parts, [](const SearchColumn::Part& part) { return !part.kind->sql; });
}

QList<SearchColumn> ReadSearchColumns(const QString& command) {
    const ResultSet rows = db1.Query(command);
    // Catalogues name this column in one of two ways; the first name wins if it is there.
    const QStringView lookup = rows.indexOf(u"SearchIOTable") >= 0 ? u"SearchIOTable" : u"LookupTable";
    QList<SearchColumn> columns;
    for (int row = 0; row < rows.rowCount(); ++row) {
        const auto text = [&](QStringView name) { return rows.value(row, name); };
        QString kinds = text(u"SearchDataType").toUpper();
        const bool isCombined = kinds.startsWith("COMBO-");
        if (isCombined) kinds.remove(0, 6);
        // "COMBO-STRING*DATE" is now "STRING*DATE" and gives two parts. Without the prefix there
        // is one, whatever stars the text holds.
        const qsizetype count = isCombined ? kinds.count('*') + 1 : 1;
        const QStringList names = PartsOf(kinds, count), values = PartsOf(text(u"SearchColumn"), count),
                          codes = PartsOf(text(lookup), count);
        SearchColumn column{.key = QORStrToInt(text(u"ColumnKey")),
                            .category = text(u"Category"),
                            .label = text(u"Label"),
                            .table = text(u"SearchTable"),
                            .joinedBy = text(u"SearchClause"),
                            .onlyWhere = text(u"JoinClause")};
        // Each part keeps the address of its kind, so what KindOf returns must outlive the
        // columns. All parts after the first share the second "between" flag.
        for (qsizetype i = 0; i < count; ++i)
            column.parts += {&kindOf(names[i], values[i]), values[i], codes[i], codeTypeOf(names[i], codes[i], column.key),
                             text(i == 0 ? u"IsBetweenDriven" : u"SecondCriteriaBetweenDriven") == "1"};
        columns += column;
    }
    return columns;
}

bool FindRecords(const SearchedRecords& records, const QList<Criterion>& criteria, LongWork& work, const LateColumn& late) {
    QHash<int, SearchColumn> columns;
    for (const SearchColumn& column : ReadSearchColumns(QString("SELECT * FROM ") + records.catalogue)) columns.insert(column.key, column);

    struct Requirement {
        QList<Criterion> oneOf;
        bool isLate = false;
    };
    std::map<int, Requirement> requirements; // the required ones have numbers of their own, below the groups
    for (const Criterion& criterion : criteria) {
        // Column 0 stands for a criterion that isn't filled in.
        if (!criterion.column) continue;
        // This is thrown before the old table of results is touched.
        if (!columns.contains(criterion.column))
            throw std::runtime_error("A criterion asks for a column that searches don't know: " + std::to_string(criterion.column));
        // The map grows with each number given, so none comes twice: groups 0, 5, 0 become -1, 5,
        // -3.
        Requirement& one = requirements[criterion.group > 0 ? criterion.group : -1 - int(requirements.size())];
        one.oneOf += criterion;
        // One late criterion makes its whole group late, since an OR can't be decided by half of
        // its members.
        one.isLate |= criterion.column == late.column;
    }
    QStringList atOnce, afterwards;
    for (const auto& [group, one] : requirements) {
        QStringList any;
        for (const Criterion& criterion : one.oneOf)
            any += meets(records, columns[criterion.column], criterion, one.isLate ? records.found : records.master);
        // Criteria without SQL drop out, and a group left with none restricts nothing.
        any.removeAll(QString());
        if (!any.isEmpty()) (one.isLate ? afterwards : atOnce) += '(' + any.join(" OR ") + ')';
    }

    // The result of an earlier search is dropped first. Since this comes before the step below, a
    // search stopped there leaves an empty table and not an old result.
    db1.Execute(
        QString("IF OBJECT_ID('tempdb..%1') IS NOT NULL DROP TABLE %1 CREATE TABLE %1 (%2)").arg(records.found, records.foundColumns));
    if (!work.Step("Executing Criteria...")) return false;
    // Only the key is filled in here. Without conditions every record of the master gets in.
    db1.Execute(QString("INSERT INTO %1 (%2) SELECT %2 FROM %3").arg(records.found, records.key, records.master) +
                (atOnce.isEmpty() ? "" : " WHERE " + atOnce.join(" AND ")));
    if (afterwards.isEmpty()) return true;
    // If this gives false, the table still holds records that the late conditions haven't sifted,
    // so callers must heed the result.
    if (!late.workOut()) return false;
    db1.Execute(QString("DELETE FROM %1 WHERE NOT (%2)").arg(records.found, afterwards.join(" AND ")));
    return true;
}

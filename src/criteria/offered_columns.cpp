/*
 * Reads the columns of a search from the catalogue and gives them the captions that the agency
 * uses. A caption set for a screen goes before one set for a user-defined field, and without
 * either the catalogue's label stays.
 */
#include "controls/captions/screen_labels.h"
#include "core/text.h"
#include "criteria/criteria.h"
#include "database/custom_captions.h"

// "Employee_UD_2": the second of the fields that each agency uses as it likes; empty: none of them.
static QString ownField(const SearchColumn& column) {
    // "User Defined 2" in category Employee gives "Employee_UD_2", and "Test 3" in Test Scores
    // gives "Test_UD_3".
    const bool isTest = column.label.startsWith("Test ") && column.category == "Test Scores";
    if (!isTest && !column.label.startsWith("User Defined ")) return {};
    const int number = column.label.section(' ', -1).toInt();
    return (isTest ? QString("Test") : column.category) + "_UD_" + QString::number(number);
}

QList<SearchColumn> OfferedColumns(const SearchedRecords& records, const QString& command) {
    QList<SearchColumn> columns = ReadSearchColumns(command);
    const ResultSet captions = db1.Query(QString("SELECT ColumnKey, ScreenName, FieldName FROM ") + records.captions);
    QHash<int, QString> byScreen;
    // Keyed by column, so when several screens rename the same column, the last row read decides.
    for (int row = 0; row < captions.rowCount(); ++row)
        if (const LabelOverride* own = LabelList().InstanceLabel(captions.value(row, 1), captions.value(row, 2)))
            byScreen.insert(QORStrToInt(captions.value(row, 0)), own->caption);
    // Marks a test without a name: CustomLabel gets it as its fallback, it becomes the label, and
    // the column is removed by it below.
    static constexpr char unused[] = "-";
    for (SearchColumn& column : columns) {
        const QString field = ownField(column);
        const bool isTest = field.startsWith("Test_");
        const QString caption = byScreen.value(column.key, field.isEmpty() ? QString() : CustomLabel(field, isTest ? unused : ""));
        if (!caption.isEmpty()) column.label = caption;
    }
    columns.removeIf([](const SearchColumn& column) { return column.label == unused; });
    return columns;
}

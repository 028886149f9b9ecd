/*
 * Turns a customer's time sheet into an interchange file by matching its headers against the known
 * layouts. The file's suffix picks the path: workbook, separated text or older tab-separated text.
 * Each path reads the file into a Sheet, tidies its cells, finds the layout and hands one or more
 * grids to written(), which is the one place that writes. Problems leave as exceptions through
 * fail(), while an empty name travels back up when the user has stopped.
 */
#include "timeslips/imports/time_sheets.h"

#include "core/files.h"
#include "core/messages.h"
#include "database/configuration.h"
#include "screens/lists/lookup_list.h"
#include "screens/wait_cursor.h"
#include "timeslips/imports/mapped_file.h"
#include "timeslips/imports/time_sheet_rows.h"

#include <QFileInfo>
#include <QRegularExpression>

#include <stdexcept>

// Being noreturn, it may end a function that returns a value, as it does in convertSeparated.
[[noreturn]] static void fail(const QString& text) { throw std::runtime_error(text.toStdString()); }

// People wrap their headers and notes; a line of the interchange file is one line.
static Sheet unwrapped(Sheet sheet) {
    // simplified() trims a cell and makes one blank of every run of white space, so "Hours", a
    // line break and "Worked" become "Hours Worked". Headers are compared only after this.
    for (QStringList& row : sheet.rows)
        for (QString& cell : row) cell = cell.simplified();
    return sheet;
}

// Counted from A1, or from the first filled cell where somebody has put the table elsewhere.
static QList<SheetGrid> waysToCount(const Sheet& sheet) { return {{sheet, sheet.firstRow, sheet.firstColumn}, {sheet, 0, 0}}; }

// The first way of counting is tried with all layouts of the kind before the second one gets its
// turn, so the order in both lists decides. The grid is changed only when a layout is found.
static const TimeSheetLayout* recognise(const Sheet& sheet, const QString& kind, SheetGrid& grid) {
    for (const SheetGrid& counted : waysToCount(sheet))
        for (const TimeSheetLayout& layout : TimeSheetLayouts())
            if (layout.kind == kind && counted.Has(layout.headers)) {
                grid = counted;
                return &layout;
            }
    return nullptr;
}

// Mirabow's files have no header. Their first line is known by what stands in it.
static bool isMirabow(const Sheet& sheet) {
    // These look at the form alone: hours may be empty, and a person is eight digits or
    // consonants. "01/31/2020", "8.5", "BCD12345" and "reg" fit, since the text is put in capitals
    // first.
    static const QRegularExpression day("^[0-9/-]{10}$"), hours("^[0-9.]*$"), person("^[0-9BCDFGHJKLMNPQRSTVWXYZ]{8}$"), code("^(REG|OT)$");
    const auto fits = [&](int column, const QRegularExpression& rule) { return rule.match(sheet.text(column, 0).toUpper()).hasMatch(); };
    // The database comes last, so it is asked only about files of five columns whose first four
    // cells fit.
    return sheet.columnCount == 5 && fits(0, day) && fits(1, hours) && fits(2, person) && fits(3, code) &&
           db1.QueryWith("SELECT Billing_Code FROM JobBillCode WHERE Billing_Code = ?", {sheet.text(4, 0).toUpper()}).rowCount() == 1;
}

// Nor do they say whose they are: that is asked once.
static bool knowsMirabow() {
    // A stored Customer ID answers at once. False means that none was picked, and the caller then
    // gives back an empty name.
    const QString key = "TimeCardManager\\IIF\\Format3\\Customer_ID", caption = "Timecard Import from CSV File";
    if (!db1.ConfigString(key).trimmed().isEmpty()) return true;
    const auto customer = PickRecord({.screen = "CM01"});
    if (!customer) {
        inform("Unable to process file without Customer ID.", caption);
        return false;
    }
    inform("If you need to change the Customer ID, go to Manage System Keys and edit:\r" + key, caption);
    db1.ExecuteWith("EXECUTE IMPORT_CSV_CUSTOMER ?", {customer->id});
    ForgetRecentSettings(); // this file is his, too
    return true;
}

// The name has to be in the list, for what is found is used without a test for the end.
static const TimeSheetLayout& layoutNamed(const QString& name) {
    return *std::ranges::find(TimeSheetLayouts(), name, &TimeSheetLayout::name);
}

static QString written(const QString& file, const TimeSheetLayout& layout, const QList<SheetGrid>& grids) {
    TimeSheetRows rows(layout);
    bool hasRows = false;
    for (const SheetGrid& grid : grids) {
        // Unlike ||, this operator calls Read for each grid even when an earlier one had rows. All
        // grids go into the same rows and so into one file.
        hasRows |= rows.Read(grid);
        if (rows.IsStopped()) return {};
    }
    if (!hasRows) fail(file + " holds no time cards.");
    // The old suffix stays: "week.csv" becomes "week.csv.iif".
    const QString converted = file + ".iif";
    if (const QString problem = ReplaceFile(converted, rows.Text().toUtf8()); !problem.isEmpty()) fail(converted + ": " + problem);
    return converted;
}

static QString convertWorkbook(const QString& file) {
    const WaitCursor wait;
    SheetGrid grid;
    // The sheet that is read without a name decides on the layout. Where that layout names its
    // sheets, they are read again one by one.
    const TimeSheetLayout* layout = recognise(unwrapped(readSheet(file)), "Excel", grid);
    if (!layout) fail(file + " is not in a recognized Excel format.");
    if (layout->sheets.isEmpty()) return written(file, *layout, {grid});
    QList<SheetGrid> grids;
    for (const QString& name : layout->sheets) {
        const Sheet sheet = unwrapped(readSheet(file, name));
        const QList<SheetGrid> ways = waysToCount(sheet);
        // Each sheet is counted in its own way, so one may be shifted and the next not. The list
        // needs its name, as the iterator points into it.
        const auto counted = std::ranges::find_if(ways, [&](const SheetGrid& way) { return way.Has(layout->headers); });
        if (counted == ways.end()) fail(file + " worksheet " + name + " is not in valid Excel format.");
        grids.append(*counted);
    }
    return written(file, *layout, grids);
}

static QString convertSeparated(const QString& file) {
    const Sheet sheet = unwrapped(readSeparatedText(file));
    // Tested before the layouts with headers, and the grid starts at the first cell.
    if (isMirabow(sheet)) return knowsMirabow() ? written(file, layoutNamed("Mirabow"), {{sheet}}) : QString();
    SheetGrid grid;
    if (const TimeSheetLayout* layout = recognise(sheet, "CSV", grid)) return written(file, *layout, {grid});
    if (IsMappedFile(sheet)) fail("Please use the Import Timecards - CSV/Comma Delimted File to import this file.");
    fail(file + " is not in a recognized CSV format.");
}

// Quotes may stand around a field, and are letters elsewhere.
static Sheet olderInterchange(const QStringList& lines, qsizetype fields) {
    Sheet sheet;
    for (const QString& line : lines) {
        sheet.rows.append(InterchangeFields(line));
        // Only these lines must have all fields; others may be shorter. The line is in the sheet
        // already, so the count gives its number starting from 1.
        if (line.left(7).toUpper() == "TIMEACT" && sheet.rows.last().size() < fields)
            fail(QString("Line %1 has fewer than %2 fields").arg(sheet.rowCount()).arg(fields));
        sheet.columnCount = std::max(sheet.columnCount, int(sheet.rows.last().size()));
    }
    return sheet;
}

QString ConvertTimeSheet(const QString& file) {
    const QString kind = QFileInfo(file).suffix().toUpper();
    if (kind == "XLS" || kind == "XLSX") return convertWorkbook(file);
    if (kind == "CSV") return convertSeparated(file);
    const TimeSheetLayout& older = layoutNamed("Brelloc text");
    QStringList names;
    for (const auto& header : older.headers) names.append(header.text);
    const QStringList lines = readTextLines(file);
    // Anything that doesn't begin with the older headers, in their order and with tabs between,
    // goes back under its own name, whatever its suffix.
    if (!lines.first().startsWith(names.join('\t'), Qt::CaseInsensitive)) return file;
    return written(file, older, {{unwrapped(olderInterchange(lines, names.size()))}});
}

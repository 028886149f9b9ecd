/*
 * Reads the layouts of time sheets from a tab-separated resource, once, at the first call of
 * TimeSheetLayouts. Each line carries a layout's name, a kind of entry and up to four more cells,
 * which add puts into the layout begun last. Lines of the kind condition go into a shared table
 * instead, so AssignmentCondition gives an empty text until TimeSheetLayouts has been called.
 */
#include "timeslips/imports/time_sheet_layouts.h"

#include <QFile>
#include <QHash>

static QHash<QString, QString> conditions;

bool TimeSheetLayout::Header::Matches(const QString& cell) const {
    const QString there = cell.trimmed();
    return (isBeginning ? there.left(text.size()) : there).compare(text, Qt::CaseInsensitive) == 0;
}

static void add(TimeSheetLayout& layout, const QString& step, const QStringList& cells) {
    using Step = TimeSheetLayout::Step;
    static const QHash<QString, Step::Kind> kinds = {
        {"skip", Step::Skip},       {"set", Step::Set},   {"find one", Step::FindOne}, {"find first", Step::FindFirst},
        {"missing", Step::Missing}, {"line", Step::Line}, {"always", Step::Always},    {"split", Step::Split}};
    const QString &name = cells[2], &value = cells[3];
    if (step == "file") {
        layout.kind = name;
        layout.mode = value == "merge" ? TimeSheetLayout::Merge : value == "lines" ? TimeSheetLayout::Lines : TimeSheetLayout::Copy;
    } else if (step == "fields") {
        layout.headerFields = name.toInt();
        layout.lineFields = value.toInt();
    } else if (step == "header") {
        if (name.isEmpty()) return; // known by its values
        // A text such as "Week*" fits cells that begin with Week; the star itself is cut off. All
        // texts of one line share its row.
        for (const QString& text : value.split(" | "))
            layout.headers.append({text.endsWith('*') ? text.chopped(1) : text, name.toInt(), text.endsWith('*')});
    } else if (step == "sheets") {
        layout.sheets = value.split(" | ");
    } else if (step == "rows") {
        layout.firstRow = name.toInt();
        layout.lastRow = value;
    } else {
        layout.steps.append({kinds.value(step), name, value, cells[4], cells[5]});
    }
}

static QList<TimeSheetLayout> read() {
    QFile file(":/timeslips/layouts.tsv");
    if (!file.open(QIODevice::ReadOnly)) return {};
    QList<TimeSheetLayout> layouts;
    for (const QString& line : QString::fromUtf8(file.readAll()).split('\n').mid(1)) {
        QStringList cells = line.split('\t');
        if (cells.size() < 3) continue;
        // Short lines are filled up with empty cells, since add reads as far as cells[5].
        cells.resize(6);
        if (cells[1] == "condition") {
            conditions.insert(cells[2], cells[3]);
            continue;
        }
        // Lines of one layout must stand together: a name that comes back after another begins a
        // second layout.
        if (layouts.isEmpty() || layouts.last().name != cells[0]) {
            layouts.append(TimeSheetLayout{});
            layouts.last().name = cells[0];
        }
        add(layouts.last(), cells[1], cells);
    }
    return layouts;
}

const QList<TimeSheetLayout>& TimeSheetLayouts() {
    static const QList<TimeSheetLayout> layouts = read();
    return layouts;
}

QString AssignmentCondition(const QString& name) { return conditions.value(name); }

/*
 * Turns the lines of ini files into grid layouts and back, and decides whether the program's
 * layout or the user's is used. The sections of the masters are read once into a hash, and
 * masterGridLayout parses the one asked for anew at each call. readGridLayout holds the user's
 * stored section against that master and returns one or the other; writeGridLayout stores what
 * readGridLayout will later find. The user's file belongs to one build, so prepareGridLayouts has
 * to run before anything is written for a new build.
 */
#include "controls/grid/grid_layout.h"

#include "core/constants.h"
#include "core/errors.h"
#include "core/ini_file.h"
#include "core/messages.h"
#include "core/paths.h"
#include "core/text.h"

#include <QDir>
#include <QFile>
#include <QHash>

// --- One column

GridColumn GridColumn::fromLine(const QString& line) {
    // The places in the line are fixed: width at 0 to 3, alignment at 5, drawing at 7, domain at 9
    // to 28, caption from 29. "0120 R T MONEY" filled up with blanks to 29 and then "Pay Rate"
    // gives 120, Right, Text, MONEY and "Pay Rate".
    GridColumn column;
    column.width = QORStrToInt(line.left(4));
    // Past the end of a short line this yields the null character that closes an empty byte array.
    // It matches no letter, so the fallbacks below apply.
    const auto letter = [&line](int position) { return char(line.mid(position, 1).toUpper().toLatin1().data()[0]); };
    const char align = letter(5), draw = letter(7);
    // An unknown or missing letter means Centre, although a column made without a line starts as
    // Left.
    column.align = align == Left || align == Right ? Align(align) : Centre;
    column.draw = draw == Picture || draw == CheckBox || draw == CheckBoxIfFilled ? Draw(draw) : Text;
    column.domain = line.mid(9, 20).trimmed().toUpper();
    column.caption = line.mid(29).trimmed();
    return column;
}

QString GridColumn::toLine() const {
    // Each part must keep its place for fromLine: a width of 85 becomes 0085, 12345 is held at
    // 9999, and the domain is cut or filled up to 20 characters. The title isn't stored.
    return QString("%1 %2 %3 %4%5")
        .arg(std::clamp(width, 0, 9999), 4, 10, QLatin1Char('0'))
        .arg(QLatin1Char(align))
        .arg(QLatin1Char(draw))
        .arg(domain.left(20), -20)
        .arg(caption);
}

// Case doesn't count, and of two columns with the same caption the first is found.
int GridLayout::indexOf(const QString& wanted) const {
    for (int i = 0; i < columns.size(); ++i)
        if (columns[i].caption.compare(wanted, Qt::CaseInsensitive) == 0) return i;
    return -1;
}

// --- The masters

namespace {

// In the program's own files the numbers of the lines and their count may be left out.
GridLayout parseMaster(const QString& procedure, const QString& fileName, const QStringList& lines) {
    GridLayout layout{.procedure = procedure};
    int promised = -1;
    for (const QString& line : lines) {
        // Splits at the first '=', so a value may hold more of them. A key that is none of the
        // names below, such as the number of a column, is dropped: the order of the lines is the
        // order of the columns.
        const QString key = line.section(u'=', 0, 0).trimmed().toUpper(), value = line.section(u'=', 1);
        if (line.trimmed().isEmpty() || line.startsWith(u';')) continue;
        if (!line.contains(u'='))
            layout.columns.append(GridColumn::fromLine(line));
        else if (key == "CAPTION")
            layout.caption = value.trimmed();
        else if (key == "SORTORDER")
            layout.sortOrder = value.trimmed();
        else if (key == "STAYS")
            layout.stays = value.trimmed();
        else if (key == "KEY")
            layout.key = value.trimmed().split(u',');
        else if (key == "AUTOSIZE")
            layout.autoSize = TFYNtoBoolean(value);
        else if (key == "COLUMNCOUNT")
            promised = QORStrToInt(value);
        else
            layout.columns.append(GridColumn::fromLine(value));
    }
    // -1 means that the section gave no count, and then nothing is checked. A wrong count ends in
    // an exception, so callers get no half-read master.
    if (promised >= 0 && promised != layout.columns.size()) {
        const QString text = QString("Error:  Section %1 in the file\n\n%2\n\nsays there are %3 columns but %4 were found")
                                 .arg(procedure, fileName)
                                 .arg(promised)
                                 .arg(layout.columns.size());
        showError(text);
        throw EAbort(text);
    }
    return layout;
}

// The lines as they stand in the file, not yet parsed; the file name is kept for parseMaster's
// error message.
struct Section {
    QString fileName;
    QStringList lines;
};

void readSections(const QString& folder, QHash<QString, Section>& sections) {
    // A folder that doesn't exist has no entries and so adds nothing.
    for (const QString& name : QDir(folder).entryList({"*.ini"}, QDir::Files)) {
        QFile file(folder + name);
        if (!file.open(QIODevice::ReadOnly)) continue;
        QStringList lists; // that have the same columns
        for (const QString& line : QString::fromUtf8(file.readAll()).remove(u'\r').split(u'\n')) {
            const bool begins = line.startsWith(u'[');
            // "[ONE TWO]" gives the lists ONE and TWO, and the lines that follow are added to
            // both. Lines before the first heading belong to no list and are dropped. Names are
            // kept in capitals, as masterGridLayout looks them up.
            if (begins) lists = line.mid(1, line.indexOf(u']') - 1).toUpper().split(u' ');
            for (const QString& list : std::as_const(lists))
                if (begins)
                    sections[list] = {folder + name, {}};
                else
                    sections[list].lines.append(line);
        }
    }
}

const QHash<QString, Section>& masters() {
    // Filled at the first call and then kept, so layout files changed while the program runs are
    // not seen until the next start.
    static const QHash<QString, Section> sections = [] {
        QHash<QString, Section> all;
        readSections(":/layouts/", all);
        // Must come second: a heading met again starts its section afresh, so the later file
        // replaces the whole section rather than single lines of it.
        readSections(GetReadOnlyPathApplication() + "layouts/", all); // an office may ship its own
        return all;
    }();
    return sections;
}

QString userFile(int build) { return GetReadWritePathUser() + QString("GridLintorQuova-%1.INI").arg(build); }

int thisBuild() { return QString(BUILD_VERSION_MAJOR).toInt(); }

// The user's widths only mean something while the columns are the same.
bool sameColumns(const GridLayout& a, const GridLayout& b) {
    // With both ends given, lists of different length are unequal too. Width and alignment are
    // left out of the comparison.
    return std::equal(
        a.columns.begin(), a.columns.end(), b.columns.begin(), b.columns.end(), [](const GridColumn& one, const GridColumn& other) {
            return one.draw == other.draw && one.domain == other.domain && one.caption.compare(other.caption, Qt::CaseInsensitive) == 0;
        });
}

} // namespace

GridLayout masterGridLayout(const QString& procedure) {
    const auto found = masters().find(procedure.trimmed().toUpper());
    // The empty list of columns is how readGridLayout sees that there is no master.
    if (found == masters().end()) return {.procedure = procedure};
    return parseMaster(procedure, found->fileName, found->lines);
}

// --- The user's own

GridLayout readGridLayout(const QString& procedure, bool restoreDefaults) {
    const GridLayout master = masterGridLayout(procedure);
    TIniFile file(userFile(thisBuild()));
    if (restoreDefaults) file.EraseSection(procedure);
    // Caption, stays and key always come from the master; the user's file has no say in them.
    GridLayout user{.procedure = procedure, .caption = master.caption, .stays = master.stays, .key = master.key};
    const int count = file.ReadInteger(procedure, "ColumnCount");
    for (int i = 1; i <= count; ++i) user.columns.append(GridColumn::fromLine(file.ReadString(procedure, QString::number(i))));
    // If a column was added, renamed or moved in the master, the stored section is passed over
    // whole, its sort order included. Without a master there is nothing to compare, and the stored
    // columns are taken as they are.
    if (restoreDefaults || (!master.columns.isEmpty() && !sameColumns(user, master))) return master;
    // Who has only sorted a list hasn't said how wide its columns are.
    user.isUsers = !std::equal(user.columns.begin(), user.columns.end(), master.columns.begin(), master.columns.end(),
                               [](const GridColumn& one, const GridColumn& other) { return one.width == other.width; });
    user.sortOrder = file.ReadString(procedure, "SortOrder", master.sortOrder);
    user.autoSize = TFYNtoBoolean(file.ReadString(procedure, "AutoSize"));
    return user;
}

// Writes over the section key by key. Lines left from a longer layout may remain, but ColumnCount
// keeps readGridLayout from reading them. An empty sort order leaves the stored one in place.
void writeGridLayout(const GridLayout& layout) {
    TIniFile file(userFile(thisBuild()));
    file.WriteInteger(layout.procedure, "ColumnCount", int(layout.columns.size()));
    for (int i = 0; i < layout.columns.size(); ++i) file.WriteString(layout.procedure, QString::number(i + 1), layout.columns[i].toLine());
    if (!layout.sortOrder.isEmpty()) file.WriteString(layout.procedure, "SortOrder", layout.sortOrder);
    if (layout.autoSize)
        file.WriteString(layout.procedure, "AutoSize", "True");
    else
        file.DeleteKey(layout.procedure, "AutoSize");
}

void prepareGridLayouts() {
    // Build 41 takes over the file of build 39. Once the new file exists nothing is copied, so
    // this has to come before the first writeGridLayout.
    const QString file = userFile(thisBuild()), before = userFile(thisBuild() - 2); // odd numbers are this edition's
    if (!QFile::exists(file) && QFile::exists(before)) QFile::copy(before, file);
}

void resetGridLayouts() { QFile::remove(userFile(thisBuild())); }

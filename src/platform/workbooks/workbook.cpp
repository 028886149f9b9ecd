/*
 * Turns the bytes of an .xlsx archive into a Sheet of texts. Workbook::read first finds the
 * worksheet's path, which also settles the calendar, then loads the shared texts and the cells'
 * formats, and only then walks through the cells, because cellText needs all three. The cells
 * gather in a map sorted by row and column, from which the used rectangle is cut. A formula
 * without a stored result breaks off the first kind of reading with NotCalculated, which
 * readWorksheet turns into an empty answer.
 */
#include "platform/workbooks/workbook_reader.h"

#include "core/dates.h"
#include "platform/zip_reader.h"

#include <QFile>
#include <QXmlStreamReader>

#include <algorithm>
#include <cmath>
#include <map>
#include <stdexcept>

namespace {

// Time is a time of day, Span a length of time whose hours may pass 24.
enum class Kind { Number, Date, Time, Span };

struct Look {
    Kind kind = Kind::Number;
    int digits = 0; // that a number has at least, when its format is made of zeros: 00000000 or 000-00-0000
};

[[noreturn]] void fail(const QString& text) { throw std::runtime_error(text.toStdString()); }

// What a number format means: only letters outside quotes, brackets and escapes count.
Look lookOf(const QString& format) {
    bool date = false, time = false, minutesOrMonth = false, onlyZeros = true;
    int zeros = 0;
    for (qsizetype i = 0; i < format.size(); ++i) {
        const QChar c = format[i].toLower();
        // The character behind one of these is literal or only sets a width, so it is skipped: the
        // d in \d makes no date.
        if (c == u'\\' || c == u'_' || c == u'*') {
            ++i;
        } else if (c == u'"' || c == u'[') {
            const QChar close = c == u'"' ? u'"' : u']';
            const qsizetype end = format.indexOf(close, i + 1);
            // [h]:mm lets the hours run past 24 and is a span at once; [Red] is merely passed
            // over.
            if (c == u'[' && end > i && QString("hms").contains(format[i + 1].toLower())) return {Kind::Span};
            // Without a closing character the rest of the format is skipped, which ends the loop.
            i = end < 0 ? format.size() : end;
        } else if (c == u';') {
            // Only the first section counts; those behind it are for negative numbers, zero and
            // text.
            break;
        } else {
            date = date || c == u'y' || c == u'd';
            time = time || c == u'h' || c == u's';
            minutesOrMonth = minutesOrMonth || c == u'm';
            // One other character is enough to end it: 000-00-0000 asks for nine digits, 0.00 for
            // none.
            onlyZeros = onlyZeros && QString("0- ()").contains(c);
            zeros += c == u'0';
        }
    }
    // An m alone is a month, but beside hours or seconds it means minutes: mmm is a date, mm:ss a
    // time.
    if (minutesOrMonth && !time) date = true;
    // A format with both, such as m/d/yy h:mm, counts as a date; numberText adds the time when
    // there is one.
    if (date || time) return {date ? Kind::Date : Kind::Time};
    return {Kind::Number, onlyZeros ? zeros : 0};
}

// For formats known by their number alone, which styles.xml doesn't spell out. What isn't listed
// here is shown as a plain number.
Look builtInLook(int format) {
    if ((format >= 14 && format <= 17) || format == 22 || (format >= 27 && format <= 36) || (format >= 50 && format <= 58))
        return {Kind::Date};
    if (format == 46) return {Kind::Span};
    if ((format >= 18 && format <= 21) || format == 45 || format == 47) return {Kind::Time};
    return {};
}

// Formulas whose result the file doesn't hold: the program that made it can't calculate.
struct NotCalculated {};

// Serves a single read, as in readWorksheet: texts_ and looks_ are only ever added to.
class Workbook {
public:
    explicit Workbook(const QByteArray& content) : archive_(content) {}
    Sheet read(const QString& name, bool calculated); // if not, it may throw NotCalculated

private:
    void readTexts();
    void readLooks();
    // Returns the path within the archive, puts the sheet's name as the workbook spells it into
    // `found`, and sets since1904_ on the way.
    QString findSheet(const QString& name, QString& found);
    QString cellText(QStringView type, const QString& value, int style) const;
    QString numberText(const QString& value, Look look) const;

    ZipReader archive_;
    // The shared strings; a cell of type s holds an index into them.
    QStringList texts_;
    std::vector<Look> looks_; // by the cells' styles
    // Whether days are counted from 1 January 1904. numberText depends on it, so findSheet has to
    // run before any cell is read.
    bool since1904_ = false;
};

// All text of an element; spelling aids for Asian names are left out.
QString richText(QXmlStreamReader& xml) {
    QString text;
    // Starts on the element's own start tag, which is the first level; each r adds one. The other
    // elements are consumed together with their end tags and so don't touch the depth.
    for (int depth = 1; depth > 0 && !xml.atEnd();) {
        xml.readNext();
        if (xml.isEndElement())
            --depth;
        else if (!xml.isStartElement())
            continue;
        else if (xml.name() == u"t")
            text += xml.readElementText();
        else if (xml.name() == u"r")
            ++depth;
        else
            xml.skipCurrentElement();
    }
    return text;
}

void Workbook::readTexts() {
    QXmlStreamReader xml(archive_.file("xl/sharedStrings.xml"));
    // A workbook without shared strings gives empty content here, and texts_ stays empty.
    if (xml.readNextStartElement())
        while (xml.readNextStartElement()) texts_ << richText(xml);
}

void Workbook::readLooks() {
    // The formats that the file defines itself. In styles.xml numFmts stands before cellXfs, so
    // they are known when the styles ask for them.
    std::map<int, Look> own;
    QXmlStreamReader xml(archive_.file("xl/styles.xml"));
    if (!xml.readNextStartElement()) return;
    while (xml.readNextStartElement()) {
        const bool formats = xml.name() == u"numFmts", cells = xml.name() == u"cellXfs";
        if (!formats && !cells) {
            xml.skipCurrentElement();
            continue;
        }
        // An entry of numFmts explains a format number; an entry of cellXfs is a style, and its
        // position is the number that cells refer to.
        while (xml.readNextStartElement()) {
            const int id = xml.attributes().value("numFmtId").toInt();
            if (formats)
                own[id] = lookOf(xml.attributes().value("formatCode").toString());
            else
                looks_.push_back(own.contains(id) ? own[id] : builtInLook(id));
            // Passes over what the entry contains, so that the loop goes on with the next entry
            // and not with a child.
            xml.skipCurrentElement();
        }
    }
}

// The worksheet's file in the archive.
QString Workbook::findSheet(const QString& name, QString& found) {
    QList<std::pair<QString, QString>> sheets; // name, relation
    int active = 0;
    QXmlStreamReader xml(archive_.file("xl/workbook.xml"));
    while (!xml.atEnd()) {
        xml.readNext();
        if (!xml.isStartElement()) continue;
        const auto attributes = xml.attributes();
        if (xml.name() == u"workbookPr")
            since1904_ = attributes.value("date1904") == u"1" || attributes.value("date1904") == u"true";
        else if (xml.name() == u"workbookView")
            active = attributes.value("activeTab").toInt();
        else if (xml.name() == u"sheet")
            for (const auto& attribute : attributes)
                if (attribute.qualifiedName().endsWith(u":id"))
                    sheets.emplaceBack(attributes.value("name").toString(), attribute.value().toString());
    }
    const auto sheet =
        std::find_if(sheets.begin(), sheets.end(), [&](const auto& s) { return s.first.compare(name, Qt::CaseInsensitive) == 0; });
    if (!name.isEmpty() && sheet == sheets.end()) fail(QString("Excel worksheet %1 not found").arg(name));
    if (sheets.isEmpty()) return {};
    // An active tab beyond the list falls back to the first sheet.
    const auto chosen = name.isEmpty() ? sheets.value(active, sheets.first()) : *sheet;
    found = chosen.first;

    QXmlStreamReader relations(archive_.file("xl/_rels/workbook.xml.rels"));
    while (!relations.atEnd()) {
        relations.readNext();
        if (relations.isStartElement() && relations.attributes().value("Id") == chosen.second) {
            const QString target = relations.attributes().value("Target").toString();
            return target.startsWith(u'/') ? target.mid(1) : QString("xl/") + target;
        }
    }
    return {};
}

QString Workbook::numberText(const QString& value, Look look) const {
    bool valid = false;
    const double number = value.toDouble(&valid);
    if (!valid) return value;
    // A number that is negative or above the limit is no day and stays a number, even under a date
    // format.
    if (look.kind == Kind::Number || number < 0 || number > 2'958'465) {
        // Fifteen digits hide the noise of binary fractions: a stored 0.30000000000000004 comes
        // out as 0.3.
        const QString text = QString::number(number, 'g', 15);
        const bool whole = std::all_of(text.begin(), text.end(), [](QChar c) { return c.isDigit(); });
        // Only plain digits are filled up: 12345 with eight digits becomes 00012345, while -5 and
        // 1.5 stay as they are.
        return whole ? text.rightJustified(look.digits, u'0') : text;
    }
    // Hours may also be summed up under a time of day; no time sheet is of the calendar's first year.
    if (look.kind == Kind::Span || (look.kind == Kind::Time && number >= 1 && number < 366)) {
        // 1.5625 days are 135'000 seconds, which gives 37:30. Rounding to whole seconds first
        // keeps a tiny error from showing 37:29:59; seconds appear only when they aren't zero.
        const qint64 seconds = std::llround(number * 86'400);
        const QString minutes = QString("%1:%2").arg(seconds / 3600).arg(seconds / 60 % 60, 2, 10, QChar(u'0'));
        return seconds % 60 ? QString("%1:%2").arg(minutes).arg(seconds % 60, 2, 10, QChar(u'0')) : minutes;
    }
    // Day 60 is a 29 February 1900 that never was.
    const QDate first = since1904_ ? QDate(1904, 1, 1) : QDate(1899, 12, number < 60 ? 31 : 30);
    const qint64 milliseconds = std::llround((number - std::floor(number)) * 86'400'000);
    // Day 59 counts from 31 December and is 28 February 1900; day 61 counts from 30 December and
    // is 1 March. A fraction that rounds up to a full day moves the date on by one, and the
    // remainder below makes its time midnight.
    const QDate date = first.addDays(qint64(number) + (milliseconds == 86'400'000));
    const QTime time = QTime::fromMSecsSinceStartOfDay(int(milliseconds % 86'400'000));
    // Below 1 the 1900 calendar has no day, so even a date format yields just the time; in the
    // 1904 calendar day 0 is a real date.
    if (number < 1 && (look.kind == Kind::Time || !since1904_)) return TimeText(time);
    return milliseconds % 86'400'000 == 0 ? DateText(date) : DateTimeText(QDateTime(date, time));
}

// The cell's type decides how its value is read. Whatever isn't named here goes to numberText,
// which returns text that is no number unchanged; a style without an entry in looks_ counts as a
// plain number.
QString Workbook::cellText(QStringView type, const QString& value, int style) const {
    if (type == u"s") return texts_.value(value.toInt());
    if (type == u"e") return {};
    if (type == u"b") return value == u"1" ? "True" : "False";
    if (type == u"str" || value.isEmpty()) return value;
    return numberText(value, style >= 0 && size_t(style) < looks_.size() ? looks_[size_t(style)] : Look());
}

// "BC12" is column 54, row 11, both from 0.
std::pair<int, int> place(QStringView reference) {
    // Letters are digits to the base of 26 with A as 1: BC is 2 * 26 + 3 = 55, hence 54 from 0.
    // The bound in the loop keeps a long run of letters from overflowing. An empty reference gives
    // -1 twice, which read takes as not stated.
    int column = 0, at = 0;
    for (; at < reference.size() && reference[at].isLetter() && column < 20'000; ++at)
        column = column * 26 + (reference[at].toUpper().unicode() - 'A' + 1);
    return {column - 1, reference.mid(at).toInt() - 1};
}

Sheet Workbook::read(const QString& name, bool calculated) {
    Sheet sheet;
    const QByteArray content = archive_.file(findSheet(name, sheet.name));
    if (content.isEmpty()) fail("The file is damaged or is no Excel workbook.");
    readTexts();
    readLooks();

    std::map<int, std::map<int, QString>> cells; // by row and column
    int firstColumn = 16'384, lastColumn = -1, row = -1, column = -1;
    QXmlStreamReader xml(content);
    while (!xml.atEnd()) {
        xml.readNext();
        if (!xml.isStartElement()) continue;
        if (xml.name() == u"row") {
            const QStringView number = xml.attributes().value("r");
            // A row without a number follows the one before, and a cell without a reference stands
            // to the right of its predecessor.
            row = number.isEmpty() ? row + 1 : number.toInt() - 1;
            column = -1;
        }
        if (xml.name() != u"c") continue;
        const auto attributes = xml.attributes();
        const auto at = place(attributes.value(QString("r")));
        column = at.first >= 0 ? at.first : column + 1;
        if (at.second >= 0) row = at.second;
        const QString type = attributes.value("t").toString();
        const int style = attributes.value("s").toInt();
        bool filled = false, formula = false;
        QString text;
        while (xml.readNextStartElement())
            if (xml.name() == u"v") {
                text = cellText(type, xml.readElementText(), style);
                filled = true;
            } else if (xml.name() == u"is") {
                text = richText(xml);
                filled = true;
            } else {
                formula = formula || xml.name() == u"f";
                xml.skipCurrentElement();
            }
        // When `calculated` is set, such a formula is passed over like an empty cell.
        if (formula && !filled && !calculated) throw NotCalculated();
        // Dropping what lies outside a worksheet's bounds also limits how long the list of rows
        // can get below.
        if (!filled || row < 0 || row >= 1'048'576 || column >= 16'384) continue;
        cells[row][column] = text;
        firstColumn = std::min(firstColumn, column);
        lastColumn = std::max(lastColumn, column);
    }
    if (cells.empty()) return sheet;
    const int firstRow = cells.begin()->first;
    sheet.firstRow = firstRow;
    sheet.firstColumn = firstColumn;
    sheet.columnCount = lastColumn - firstColumn + 1;
    sheet.rows.resize(cells.rbegin()->first - firstRow + 1);
    // Empty rows in between count too, as each takes up a list: two cells in column A, in rows 1
    // and 900'001, make 900'003.
    std::size_t count = std::size_t(sheet.rows.size());
    for (const auto& [number, texts] : cells) {
        count += std::size_t(texts.rbegin()->first - firstColumn + 1);
        if (count > mostCells) fail(QString("The worksheet \"%1\" is too large: it has more than a million cells.").arg(sheet.name));
        QStringList& line = sheet.rows[number - firstRow];
        // Each row reaches only to its own last filled cell, so it may be shorter than
        // columnCount. The limit is checked before the space is taken.
        line.resize(texts.rbegin()->first - firstColumn + 1);
        for (const auto& [at, text] : texts) line[at - firstColumn] = text;
    }
    return sheet;
}

} // namespace

std::optional<Sheet> readWorksheet(const QString& name, const QString& sheet, bool isCalculated) {
    QFile file(name);
    if (!file.open(QIODevice::ReadOnly)) fail(QString("The file \"%1\" can't be read: %2").arg(name, file.errorString()));
    const QByteArray content = file.readAll();
    if (!content.startsWith("PK")) return {}; // the older kind, whatever its name
    try {
        return Workbook(content).read(sheet, isCalculated);
    } catch (const NotCalculated&) {
        return {};
    }
}

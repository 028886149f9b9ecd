/*
 * Turns RTF or plain text into a QTextDocument, or into a plain string. The bytes first become a
 * Content, by way of parse() or plainContent(), and a Builder then walks its paragraphs and writes
 * blocks, lists, pictures and tables through one cursor, calling itself for what stands in table
 * cells. Page size, headers and footers don't go into the text but into properties of the root
 * frame, a header as RTF made from a small document of its own. When a text is added to one that
 * already has content, its page settings are left out and its header and footer move into its
 * body.
 */
#include "platform/rich_text/rich_text.h"
#include "platform/rich_text/rtf_content.h"
#include "platform/rich_text/rtf_document.h"
#include "platform/text_file.h"

#include <QPageLayout>
#include <QTextBlock>
#include <QTextCursor>
#include <QTextDocument>
#include <QTextList>
#include <QTextTable>

#include <algorithm>
#include <map>
#include <set>

using namespace rtf;

namespace {

// Goes down into tables, and nested ones, by calling itself. The last paragraph of a cell gets no
// line break, because a tab or the end of the row follows: a row whose first cell holds the
// paragraphs a and b and whose second holds c gives a, break, b, tab, c, break.
void appendText(QString& text, const Flow& flow, bool inCell) {
    for (size_t i = 0; i < flow.size(); ++i) {
        if (flow[i].lines.list > 0 && !flow[i].runs.empty()) text += "\u2022 ";
        for (const Run& run : flow[i].runs) text += run.text;
        if (const Table* table = flow[i].table.get())
            for (const Row& row : table->rows) {
                for (size_t cell = 0; cell < row.cells.size(); ++cell) {
                    if (cell > 0) text += u'\t';
                    appendText(text, row.cells[cell].content, true);
                }
                text += u'\n';
            }
        else if (!inCell || i + 1 < flow.size())
            text += u'\n';
    }
}

// A number without a case of its own becomes a disc, so an unknown numbering still shows as a
// list.
QTextListFormat::Style listStyle(int numbering) {
    switch (numbering) {
    case 0:
    case 22: return QTextListFormat::ListDecimal;
    case 1: return QTextListFormat::ListUpperRoman;
    case 2: return QTextListFormat::ListLowerRoman;
    case 3: return QTextListFormat::ListUpperAlpha;
    case 4: return QTextListFormat::ListLowerAlpha;
    default: return QTextListFormat::ListDisc;
    }
}

struct Columns;

// Keeps a reference to the content, which must outlive it. The formats and lists it remembers
// belong to one content and one document, so each text that is added needs a new Builder; its
// numbering then starts afresh.
class Builder {
public:
    Builder(QTextDocument& document, const Content& content) : content_(content), cursor_(&document) {
        cursor_.movePosition(QTextCursor::End);
    }
    // `fresh`: the block at the cursor is still to be filled.
    void add(const Flow& flow, bool fresh);

private:
    void addTable(const Table& table);
    QTextTableFormat tableFormat(const Table& table, const Columns& columns) const;
    void addRuns(const Paragraph& paragraph);
    void addPicture(const Run& run);
    QTextBlockFormat blockFormat(const Lines& lines) const;
    const QTextCharFormat& charFormat(const Letters& letters);
    // Index 0 and below mean no colour of its own. The result is then invalid, and callers test
    // isValid() before they set anything.
    QColor color(int index) const { return index > 0 ? content_.colors.value(index) : QColor(); }

    const Content& content_;
    QTextCursor cursor_;
    std::vector<std::pair<Letters, QTextCharFormat>> formats_;
    // By list and level, so that paragraphs with other text between them go on counting in the
    // same list. The document owns the lists.
    std::map<std::pair<int, int>, QTextList*> lists_;
};

void Builder::add(const Flow& flow, bool fresh) {
    for (const Paragraph& paragraph : flow) {
        // The length of a block counts its separator, so 1 means empty. An empty paragraph just
        // written would vanish before the table; one more block is put in to be the hidden one
        // instead. A fresh block already serves as that.
        if (paragraph.table) {
            // The block before a table that holds nothing isn't shown.
            if (!fresh && cursor_.block().length() == 1) cursor_.insertBlock(QTextBlockFormat(), QTextCharFormat());
            addTable(*paragraph.table);
            // addTable() leaves the cursor in the empty block after the table, which the next
            // paragraph fills rather than adding another.
            fresh = true;
            continue;
        }
        const QTextBlockFormat format = blockFormat(paragraph.lines);
        // The letters of the first run also become those of the block itself. A copy is needed,
        // since charFormat() returns a reference that its next call may invalidate.
        const QTextCharFormat letters = paragraph.runs.empty() ? QTextCharFormat() : charFormat(paragraph.runs.front().letters);
        if (fresh) {
            cursor_.setBlockFormat(format);
            cursor_.mergeBlockCharFormat(letters); // at the start of a cell it also holds the cell's spans
        } else {
            cursor_.insertBlock(format, letters);
        }
        fresh = false;
        addRuns(paragraph);
        const int list = paragraph.lines.list, level = paragraph.lines.level;
        // Lists count from 1, and 0 means none. A number beyond the known lists leaves an ordinary
        // paragraph.
        if (list > 0 && size_t(list) <= content_.lists.size()) {
            const auto& levels = content_.lists[size_t(list) - 1];
            // A level deeper than the list describes looks like its deepest one: level 4 of a list
            // with three levels takes levels[2]. It still counts by itself, as the key below holds
            // the level that was asked for.
            const ListLevel numbering = levels.empty() ? ListLevel() : levels[std::min(size_t(level), levels.size() - 1)];
            // The paragraph stays out of any list and so gets no mark.
            if (numbering.numbering == 255) continue;
            // The first look-up puts in a null pointer; the list is made then, with this block as
            // its first item.
            QTextList*& known = lists_[{list, level}];
            if (known) {
                known->add(cursor_.block());
            } else {
                QTextListFormat look;
                look.setStyle(listStyle(numbering.numbering));
                look.setIndent(0); // the paragraph's own margin says where the text stands
                look.setNumberPrefix(numbering.before);
                look.setNumberSuffix(numbering.after);
                known = cursor_.createList(look);
            }
        }
    }
}

void Builder::addRuns(const Paragraph& paragraph) {
    for (const Run& run : paragraph.runs)
        if (run.picture >= 0)
            addPicture(run);
        else
            cursor_.insertText(run.text, charFormat(run.letters));
}

void Builder::addPicture(const Run& run) {
    // The run's index must lie within the pictures of the content. The scales are percentages: a
    // width of 1440 at 50 comes out half as wide.
    const Picture& picture = content_.pictures[size_t(run.picture)];
    const QSizeF size(toPixels(picture.width) * picture.scaleWidth / 100, toPixels(picture.height) * picture.scaleHeight / 100);
    insertPicture(cursor_, picture.data, picture.kind, size);
}

// What a row that was drawn higher than its text has to spare, such as a box to write in by hand. In twips.
int roomIn(const Cell& cell, int width, int height, int padding) {
    // The sign of the height doesn't matter here. A row without a height starts at zero or below
    // and ends with no room.
    int room = std::min(std::abs(height), 15840) - 2 * padding;
    for (const Paragraph& paragraph : cell.content) {
        // An empty paragraph still takes a line, reckoned at 10 points.
        int halfPoints = paragraph.runs.empty() ? 20 : 0, lines = 1;
        qsizetype characters = 0;
        for (const Run& run : paragraph.runs) {
            // The height of a picture or a nested table isn't estimated, so a cell with one gets
            // no extra room.
            if (run.picture >= 0) return 0;
            halfPoints = std::max(halfPoints, run.letters.halfPoints);
            characters += run.text.size();
            lines += int(run.text.count(QChar::LineSeparator));
        }
        // This also keeps the division below from a divisor of zero or less.
        if (paragraph.table || width <= 2 * padding) return 0;
        lines += int(characters * halfPoints * 5 / (width - 2 * padding)); // a letter is half as wide as it is high
        // A line is 1.2 times as high as its letters; a half point is 10 twips, hence 12. Take 40
        // letters of 10 points in a cell 2200 wide and 1500 high with padding 100: 4000 / 2000
        // gives two more lines, three lines take 720, and 1300 - 720 leaves 580.
        room -= lines * halfPoints * 12 + std::max(paragraph.lines.before, 0) + std::max(paragraph.lines.after, 0);
    }
    return std::max(room, 0);
}

// Rows of a text may divide the width each in its own way; a table here has columns, so cells span several.
struct Columns {
    std::vector<int> edges; // at the right of each; none, if the cells don't tell theirs
    int count = 1;

    // Gathers the right edges of all rows, where one within 60 twips of an edge already found
    // counts as the same. Rows ending at 3000, 6000 and at 3040, 4500, 6000 give the columns 3000,
    // 4500, 6000, and the second cell of the first row spans two of them.
    explicit Columns(const Table& table) {
        std::set<int> found;
        bool haveEdges = true;
        for (const Row& row : table.rows) {
            count = std::max(count, int(row.cells.size()));
            int last = row.leftEdge;
            for (const Cell& cell : row.cells) {
                // A single cell that doesn't end to the right of the one before it makes the edges
                // of the whole table useless.
                haveEdges = haveEdges && cell.rightEdge > last;
                last = cell.rightEdge;
                const auto at = found.lower_bound(last - near);
                if (at == found.end() || *at > last + near) found.insert(last);
            }
        }
        // Without usable edges, or with too many, the count stays that of the row with the most
        // cells.
        if (!haveEdges || found.empty() || found.size() > 64) return;
        edges.assign(found.begin(), found.end());
        count = int(edges.size());
    }

    // Needs at least one edge, since with none the result would be -1. An edge beyond the last
    // column counts as the last.
    int endingAt(int edge) const {
        const auto at = std::lower_bound(edges.begin(), edges.end(), edge - near);
        return int(std::min(at - edges.begin(), std::ptrdiff_t(edges.size()) - 1));
    }

private:
    static constexpr int near = 60;
};

// A table has one border and one padding here, so a single row with borders gives them to all,
// while colour, padding and left edge come from the first row. There must be at least one row. The
// cursor must still be in the block before the table, whose bottom margin is read below.
QTextTableFormat Builder::tableFormat(const Table& table, const Columns& columns) const {
    QTextTableFormat format;
    const bool borders = std::any_of(table.rows.begin(), table.rows.end(), [](const Row& row) { return row.borders; });
    format.setBorder(borders ? 1 : 0);
    format.setBorderStyle(borders ? QTextFrameFormat::BorderStyle_Solid : QTextFrameFormat::BorderStyle_None);
    const QColor line = color(table.rows.front().borderColor);
    format.setBorderBrush(line.isValid() ? line : usualBorder);
    format.setBorderCollapse(true);
    const int padding = table.rows.front().padding;
    format.setCellPadding(padding > 0 ? toPixels(padding) : 3);
    // The twips are kept beside the pixels, and only if the text gave a padding.
    if (padding > 0) format.setProperty(rowPadding, padding);
    QVariantList heights;
    for (const Row& row : table.rows) heights << row.height;
    // One entry for each row, zeros included, so that the position tells the row; left out if all
    // are zero.
    if (heights.count(0) < heights.size()) format.setProperty(rowHeights, heights);
    format.setCellSpacing(0);
    format.setTopMargin(cursor_.blockFormat().bottomMargin()); // which doesn't count before a table
    QList<QTextLength> widths;
    int last = table.rows.front().leftEdge;
    for (const int edge : columns.edges) {
        // Each width is the distance from the edge before. Without edges the list stays empty and
        // the layout shares out the width.
        widths << QTextLength(QTextLength::FixedLength, toPixels(std::clamp(edge - last, 60, 31680)));
        last = edge;
    }
    format.setColumnWidthConstraints(widths);
    return format;
}

void Builder::addTable(const Table& table) {
    const Columns columns(table);
    const QTextTableFormat format = tableFormat(table, columns);
    QTextTable* const made = cursor_.insertTable(int(table.rows.size()), columns.count, format);
    std::vector<int> above(size_t(columns.count), 0); // the row in which the cell that reaches down began
    for (int r = 0; r < int(table.rows.size()); ++r) {
        const Row& row = table.rows[size_t(r)];
        int column = 0;
        // Cells for which no column is left are dropped.
        for (size_t c = 0; c < row.cells.size() && column < columns.count; ++c) {
            const Cell& cell = row.cells[c];
            // With edges, a cell takes at least one column, even if its edge falls together with
            // that of its neighbour. Without them, the last cell takes what is left: of two cells
            // in three columns, the second covers columns 1 and 2.
            const int last = !columns.edges.empty()      ? std::max(columns.endingAt(cell.rightEdge), column)
                             : c + 1 == row.cells.size() ? columns.count - 1
                                                         : column;
            const bool text =
                std::any_of(cell.content.begin(), cell.content.end(), [](const Paragraph& p) { return p.table || !p.runs.empty(); });
            // A cell that should join the one above but has content of its own stays separate, so
            // that its content isn't lost.
            if (cell.joinsAbove && r > 0 && !text) {
                // A cell begun in row 1 and carried on to row 3 is merged over three rows from row
                // 1. The entry in `above` stays as it is, so a further row finds the same
                // beginning.
                const int first = above[size_t(column)];
                made->mergeCells(first, column, r - first + 1, last - column + 1);
            } else {
                if (last > column) made->mergeCells(r, column, 1, last - column + 1);
                QTextTableCell place = made->cellAt(r, column);
                // Starts from the cell's present format, which also holds its spans; a new one
                // would lose them.
                QTextCharFormat look = place.format();
                if (const QColor paper = color(cell.background); paper.isValid()) look.setBackground(paper);
                if (cell.centered) look.setVerticalAlignment(QTextCharFormat::AlignMiddle);
                const int width = cell.rightEdge - (c > 0 ? row.cells[c - 1].rightEdge : row.leftEdge);
                if (const double room = toPixels(roomIn(cell, width, row.height, toTwips(format.cellPadding()))); room > 0) {
                    // Room goes below the text, or half above and half below if it is centred: 40
                    // pixels become 20 and 20.
                    look.setProperty(QTextFormat::TableCellTopPadding, format.cellPadding() + (cell.centered ? room / 2 : 0));
                    look.setProperty(QTextFormat::TableCellBottomPadding, format.cellPadding() + (cell.centered ? room / 2 : room));
                }
                if (look != place.format()) place.setFormat(look);
                // A new cell has one empty block, hence `true`. A nested table moves the same
                // cursor, so each cell sets it again.
                cursor_ = place.firstCursorPosition();
                add(cell.content, true);
                for (int i = column; i <= last; ++i) above[size_t(i)] = r;
            }
            column = last + 1;
        }
    }
    // From the last cell, the next block is the one after the table, where add() goes on.
    cursor_ = made->lastCursorPosition();
    cursor_.movePosition(QTextCursor::NextBlock);
}

QTextBlockFormat Builder::blockFormat(const Lines& lines) const {
    const auto length = [](int twips) { return toPixels(std::clamp(twips, -31680, 31680)); };
    QTextBlockFormat format;
    if (lines.align != 'l')
        format.setAlignment(lines.align == 'r' ? Qt::AlignRight : lines.align == 'c' ? Qt::AlignHCenter : Qt::AlignJustify);
    if (lines.left) format.setLeftMargin(length(lines.left));
    if (lines.right) format.setRightMargin(length(lines.right));
    // In a list the mark hangs before the text by itself, so the first line isn't moved as well.
    if (lines.first && lines.list == 0) format.setTextIndent(length(lines.first));
    if (lines.before > 0) format.setTopMargin(length(lines.before));
    if (lines.after > 0) format.setBottomMargin(length(lines.after));
    // A multiple counts 240 as single: 360 gives 150 percent. Otherwise it is a height in twips,
    // where a positive one may grow with the letters and a negative one is fixed.
    if (lines.spacing && lines.multiple)
        format.setLineHeight(std::clamp(std::abs(lines.spacing) / 2.4, 20.0, 1000.0), QTextBlockFormat::ProportionalHeight);
    else if (lines.spacing)
        format.setLineHeight(std::max(length(std::abs(lines.spacing)), 1.0),
                             lines.spacing > 0 ? QTextBlockFormat::MinimumHeight : QTextBlockFormat::FixedHeight);
    if (lines.newPage) format.setPageBreakPolicy(QTextFormat::PageBreak_AlwaysBefore);
    if (const QColor paper = color(lines.background); paper.isValid()) format.setBackground(paper);
    // The rule holds a colour index, and 0 still draws a line, without a colour of its own.
    if (lines.rule >= 0) {
        format.setProperty(QTextFormat::BlockTrailingHorizontalRulerWidth, QTextLength(QTextLength::PercentageLength, 100));
        if (const QColor line = color(lines.rule); line.isValid()) format.setProperty(ruleColor, line);
    }
    // Here tabs are counted from where the first line starts. A line that hangs out has one where the others start.
    QList<Tab> stops = lines.tabs;
    if (format.textIndent() < 0 && std::none_of(stops.begin(), stops.end(), [&](const Tab& t) { return t.position <= lines.left; }))
        stops.prepend({lines.left, 'l'});
    if (!stops.isEmpty()) {
        // With a left margin of 720 and a first line at -360 the text starts at 360, so the added
        // stop at 720 is set 360 further on.
        const double start = format.leftMargin() + format.textIndent();
        QList<QTextOption::Tab> tabs;
        for (const Tab& tab : stops)
            tabs << QTextOption::Tab(toPixels(tab.position) - start,
                                     tab.kind == 'r'   ? QTextOption::RightTab
                                     : tab.kind == 'c' ? QTextOption::CenterTab
                                     : tab.kind == 'd' ? QTextOption::DelimiterTab
                                                       : QTextOption::LeftTab,
                                     tab.kind == 'd' ? QChar(u'.') : QChar());
        format.setTabPositions(tabs);
    }
    return format;
}

// The reference holds until the next call, which may clear the vector or move it. The search runs
// from the newest entry, as neighbouring runs often look alike.
const QTextCharFormat& Builder::charFormat(const Letters& letters) {
    const auto known = std::find_if(formats_.rbegin(), formats_.rend(), [&](const auto& f) { return f.first == letters; });
    if (known != formats_.rend()) return known->second;
    QTextCharFormat format;
    if (const QString font = content_.fonts.value(letters.font); !font.isEmpty()) format.setFontFamilies({font});
    format.setFontPointSize(letters.halfPoints / 2.0);
    if (letters.bold) format.setFontWeight(QFont::Bold);
    if (letters.italic) format.setFontItalic(true);
    if (letters.underline) format.setFontUnderline(true);
    if (letters.strike) format.setFontStrikeOut(true);
    if (letters.capitals || letters.smallCapitals) format.setFontCapitalization(letters.capitals ? QFont::AllUppercase : QFont::SmallCaps);
    if (letters.script)
        format.setVerticalAlignment(letters.script > 0 ? QTextCharFormat::AlignSuperScript : QTextCharFormat::AlignSubScript);
    if (const QColor ink = color(letters.color); ink.isValid()) format.setForeground(ink);
    if (const QColor paper = color(letters.background); paper.isValid()) format.setBackground(paper);
    if (letters.link >= 0) {
        format.setAnchor(true);
        format.setAnchorHref(content_.links.value(letters.link));
    }
    if (letters.field >= 0) {
        format.setProperty(FieldInstruction, content_.fields.value(letters.field));
        // Keeps two fields side by side apart even if their instructions are equal.
        format.setProperty(FieldNumber, letters.field);
    }
    // Keeps the search short; a format that is dropped is simply made again.
    if (formats_.size() > 200) formats_.clear();
    formats_.emplace_back(letters, format);
    return formats_.back().second;
}

QPageLayout pageLayout(Paper paper) {
    constexpr int smallest = 2880, largest = 31680;
    // Margins must leave over an inch between them: on a width of 12240 each side must be below
    // 5400. If one value fails, the whole paper falls back to its defaults, so that sizes and
    // margins fit each other.
    const bool sound = std::min(paper.width, paper.height) >= smallest && std::max(paper.width, paper.height) <= largest &&
                       std::min({paper.left, paper.right, paper.top, paper.bottom}) >= 0 &&
                       std::max(paper.left, paper.right) < paper.width / 2 - 720 &&
                       std::max(paper.top, paper.bottom) < paper.height / 2 - 720;
    if (!sound) paper = {};
    const QMarginsF margins(paper.left, paper.top, paper.right, paper.bottom);
    const bool wide = paper.width > paper.height;
    const QSizeF upright = QSizeF(paper.width, paper.height) / 20;
    // Qt wants the page size upright and the orientation apart: 16840 by 11900 twips become 595 by
    // 842 points in landscape.
    return {QPageSize(wide ? upright.transposed() : upright, QPageSize::Point, {}, QPageSize::FuzzyMatch),
            wide ? QPageLayout::Landscape : QPageLayout::Portrait, margins / 20, QPageLayout::Point};
}

// What a text document has no place for in its own settings lies with its root frame.
void setPages(QTextDocument& document, const Content& content) {
    QTextOption option = document.defaultTextOption();
    option.setTabStopDistance(toPixels(content.tabWidth));
    document.setDefaultTextOption(option);
    QTextFrameFormat frame = document.rootFrame()->frameFormat();
    frame.setProperty(paperProperty, QVariant::fromValue(pageLayout(content.paper)));
    for (const auto& [place, distance] :
         {std::pair(headerDistance, content.paper.header), std::pair(footerDistance, content.paper.footer)}) {
        // Cleared first, so that a distance from an earlier text doesn't remain when this one has
        // none to use.
        frame.clearProperty(place);
        if (distance > 0 && distance < content.paper.height / 4) frame.setProperty(place, toPixels(distance));
    }
    const auto keep = [&](MarginText place, const Flow& flow) {
        frame.clearProperty(place);
        if (flow.empty()) return;
        QTextDocument part;
        Builder(part, content).add(flow, true);
        frame.setProperty(place, toRtf(part));
    };
    keep(HeaderText, content.header);
    keep(FooterText, content.footer);
    // Without a first page of its own an empty flow is passed, which clears what was stored
    // before.
    keep(FirstHeaderText, content.firstIsOwn ? content.firstHeader : Flow());
    keep(FirstFooterText, content.firstIsOwn ? content.firstFooter : Flow());
    document.rootFrame()->setFrameFormat(frame);
}

Content plainContent(const QByteArray& bytes) {
    Content content;
    content.fonts[0] = "Arial";
    QString text = textOf(bytes).normalized(QString::NormalizationForm_C);
    // The pairs go first; otherwise each would become two breaks.
    text.replace("\r\n", "\n").replace(u'\r', u'\n');
    Letters letters;
    letters.font = 0;
    letters.halfPoints = 20;
    for (QString& line : text.split(u'\n')) {
        Paragraph& paragraph = content.body.emplace_back();
        // Tabs stay, other control characters go. U+FFFC is what Qt puts in the text for a
        // picture, so it mustn't come in as a letter.
        line.removeIf([](QChar c) { return (c < u' ' && c != u'\t') || c.unicode() >= 0xFFFC; });
        if (!line.isEmpty()) paragraph.runs.push_back({line, letters, -1});
    }
    // A break at the end closes the last line and doesn't begin another. Empty input keeps its one
    // empty paragraph.
    if (content.body.size() > 1 && content.body.back().runs.empty()) content.body.pop_back();
    return content;
}

Content contentOf(const QByteArray& bytes) { return isRtf(bytes) ? parse(bytes) : plainContent(bytes); }

} // namespace

// Blanks and up to three other bytes may come first, enough for a UTF-8 byte order mark.
bool isRtf(const QByteArray& content) {
    const qsizetype start = content.indexOf('{');
    return start >= 0 && start < 16 && content.mid(start, 5) == "{\\rtf" && content.left(start).trimmed().size() <= 3;
}

QByteArray rtfBytes(const QString& stored) {
    const auto isPlain = [](QChar c) { return c.unicode() < 0x80; };
    if (!stored.trimmed().startsWith(u"{\\rtf")) return stored.toUtf8();
    if (std::all_of(stored.begin(), stored.end(), isPlain)) return stored.toLatin1();
    QByteArray rtf;
    rtf.reserve(stored.size() + stored.size() / 8);
    for (QChar c : stored)
        if (isPlain(c))
            rtf += char(c.unicode());
        else
            rtf += "{\\uc0\\u" + QByteArray::number(qint16(c.unicode())) + "}";
    return rtf;
}

QString plainText(const QByteArray& content) {
    const Content read = contentOf(content);
    QString text;
    const auto append = [&](const Flow& flow) {
        if (saysSomething(flow)) appendText(text, flow, false);
    };
    if (read.firstIsOwn) append(read.firstHeader);
    append(read.header);
    appendText(text, read.body, false);
    append(read.footer);
    if (read.firstIsOwn) append(read.firstFooter);
    // Done before the end is trimmed, so that line separators there go too.
    text.replace(QChar::LineSeparator, u'\n');
    while (text.endsWith(u'\n')) text.chop(1);
    return text;
}

void loadRichText(QTextDocument& document, const QByteArray& bytes) {
    document.setUndoRedoEnabled(false);
    document.clear();
    const Content content = contentOf(bytes);
    // Must come after clear(), which makes the root frame anew.
    setPages(document, content);
    QTextCursor edit(&document);
    edit.beginEditBlock();
    Builder(document, content).add(content.body, true);
    edit.endEditBlock();
    document.setUndoRedoEnabled(true);
    // Comes last, since filling the document marks it as modified.
    document.setModified(false);
}

// The pages of a document have one header: that of a text which is added stands in the text.
static void standInText(Content& content) {
    const auto move = [&](Flow& from, Flow::iterator to) {
        if (saysSomething(from)) content.body.insert(to, from.begin(), from.end());
    };
    // If the first page is its own, its header is taken even when it says nothing. Each call gets
    // a new iterator, as inserting invalidates the old ones.
    move(content.firstIsOwn ? content.firstHeader : content.header, content.body.begin());
    move(content.firstIsOwn ? content.firstFooter : content.footer, content.body.end());
}

void appendRichText(QTextDocument& document, const QByteArray& bytes, bool onNewPage) {
    Content content = contentOf(bytes);
    if (content.body.empty()) return;
    const bool fresh = document.isEmpty();
    if (fresh)
        setPages(document, content);
    else
        standInText(content); // another letterhead than the first text's
    // Comes after standInText(), so that the break stands before a header that was moved into the
    // body.
    if (onNewPage && !fresh) {
        if (content.body.front().table) // a table can't begin a page by itself
            content.body.emplace(content.body.begin());
        content.body.front().lines.newPage = true;
    }
    QTextCursor edit(&document);
    edit.beginEditBlock();
    Builder(document, content).add(content.body, fresh);
    edit.endEditBlock();
}

// The pages are those of the first text that leaves something in the document; until then each one
// sets them again.
QByteArray joinRichTexts(const QList<QByteArray>& contents) {
    QTextDocument document;
    document.setUndoRedoEnabled(false);
    for (const QByteArray& content : contents) appendRichText(document, content, true);
    return toRtf(document);
}

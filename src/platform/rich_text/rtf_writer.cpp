/*
 * Turns a QTextDocument into RTF. The body is written before the head, because fonts, colors and
 * lists get their numbers on first use and the head needs the finished tables. writeFrame() walks
 * through blocks and tables. It hands paragraphs to writeBlock() and writeRuns(), and tables to
 * writeTable(), which calls it again for each cell's content. All of them append to one body, and
 * since nothing is cleared, a Writer is good for a single call of write().
 */
#include "platform/rich_text/rich_text.h"
#include "platform/rich_text/rich_text_output.h"
#include "platform/rich_text/rtf_document.h"
#include "platform/rich_text/rtf_escape.h"

#include <QPageLayout>
#include <QTextBlock>
#include <QTextDocument>
#include <QTextFrame>
#include <QTextList>
#include <QTextTable>

#include <algorithm>
#include <cmath>

using namespace rtf;

namespace {

class Writer {
public:
    explicit Writer(const QTextDocument& document) : document_(&document) {}
    QByteArray write();

private:
    void writeMargins();
    void writeFrame(const QTextFrame::iterator& begin, int tableDepth);
    void writeBlock(const QTextBlock& block, int tableDepth);
    void writeRuns(const QTextBlock& block);
    void writePicture(const QTextImageFormat& format);
    void writeTable(const QTextTable& table, int tableDepth);
    QByteArray rowLayout(const QTextTable& table, int row);
    QByteArray letters(const QTextCharFormat& format);
    QByteArray listHead(const QTextList& list);
    int color(const QBrush& brush);
    int font(const QString& name);
    // Adds no space after the number, so what follows must not begin with a digit. A further
    // control word, a brace or a space will do.
    void word(const char* name, int value) {
        body_ += name;
        body_ += QByteArray::number(value);
    }

    // The document being written at the moment, which is a header or footer while writeMargins()
    // works on one.
    const QTextDocument* document_;
    QByteArray body_;
    // A font's number is its position here, while colors and lists count from 1.
    QStringList fonts_;
    QList<QColor> colors_;
    QList<const QTextList*> lists_;
};

QByteArray Writer::write() {
    // The default font must be the first one asked for, as \deff0 in the head refers to number 0.
    font(document_->defaultFont().family());
    writeMargins();
    writeFrame(document_->rootFrame()->begin(), 0);

    QByteArray head = "{\\rtf1\\ansi\\ansicpg1252\\uc1\\deff0{\\fonttbl";
    for (qsizetype i = 0; i < fonts_.size(); ++i) head += "{\\f" + QByteArray::number(i) + "\\fnil\\fcharset0 " + escaped(fonts_[i]) + ";}";
    // The lone semicolon is entry 0, the automatic color, so the first of colors_ becomes number
    // 1.
    head += "}\n{\\colortbl;";
    for (const QColor& color : colors_)
        head += "\\red" + QByteArray::number(color.red()) + "\\green" + QByteArray::number(color.green()) + "\\blue" +
                QByteArray::number(color.blue()) + ";";
    head += "}\n";
    if (!lists_.isEmpty()) {
        head += "{\\*\\listtable";
        for (const QTextList* list : lists_) head += listHead(*list);
        head += "}\n{\\*\\listoverridetable";
        // Each list has one override with the same number, so \ls3 in the body leads to \listid3.
        for (qsizetype i = 1; i <= lists_.size(); ++i)
            head += "{\\listoverride\\listid" + QByteArray::number(i) + "\\listoverridecount0\\ls" + QByteArray::number(i) + "}";
        head += "}\n";
    }
    const QPageLayout pages = paperOf(*document_);
    const QSizeF paper = pages.fullRect(QPageLayout::Point).size();
    const QMarginsF margins = pages.margins(QPageLayout::Point);
    const std::pair<const char*, double> lengths[] = {{"\\paperw", paper.width()}, {"\\paperh", paper.height()},
                                                      {"\\margl", margins.left()}, {"\\margr", margins.right()},
                                                      {"\\margt", margins.top()},  {"\\margb", margins.bottom()}};
    // Twenty twips make a point: a page 612 points wide gives \paperw12240.
    for (const auto& [name, points] : lengths) head += name + QByteArray::number(std::lround(points * 20));
    for (const auto& [name, place] : {std::pair("\\headery", headerDistance), std::pair("\\footery", footerDistance)})
        if (const double distance = document_->rootFrame()->frameFormat().doubleProperty(place); distance > 0)
            head += name + QByteArray::number(toTwips(distance));
    head += "\\deftab" + QByteArray::number(toTwips(document_->defaultTextOption().tabStopDistance())) + "\n";
    return head + body_ + "}";
}

// Header and footer texts are kept as rich text in properties of the root frame. They are written
// before the body text, each in a group of its own.
void Writer::writeMargins() {
    const QTextFrameFormat format = document_->rootFrame()->frameFormat();
    // The property's presence counts and not its content, so an empty first header still keeps the
    // usual one off the first page.
    if (format.hasProperty(FirstHeaderText) || format.hasProperty(FirstFooterText)) body_ += "\\titlepg\n";
    for (const auto& [place, name] : {std::pair(HeaderText, "{\\header "), std::pair(FooterText, "{\\footer "),
                                      std::pair(FirstHeaderText, "{\\headerf "), std::pair(FirstFooterText, "{\\footerf ")}) {
        if (!format.hasProperty(place)) continue;
        QTextDocument part;
        loadRichText(part, format.property(place).toByteArray());
        // Default font, indent width and pictures must come from the part while it is written,
        // whereas body_, fonts_ and colors_ carry on. The pointer has to be put back before the
        // part is destroyed at the end of this round.
        const QTextDocument* const whole = std::exchange(document_, &part);
        body_ += name;
        writeFrame(part.rootFrame()->begin(), 0);
        body_ += "}\n";
        document_ = whole;
    }
}

// The reader's \pnlvlblt sets the same number.
constexpr int bullets = 23;
constexpr char bullet[] = "\\u8226 ?";

int numberingOf(const QTextListFormat& format) {
    switch (format.style()) {
    case QTextListFormat::ListDecimal: return 0;
    case QTextListFormat::ListUpperRoman: return 1;
    case QTextListFormat::ListLowerRoman: return 2;
    case QTextListFormat::ListUpperAlpha: return 3;
    case QTextListFormat::ListLowerAlpha: return 4;
    // Discs, circles and squares all become the same bullet.
    default: return bullets;
    }
}

// Describes a list with a single level. Its id is its position in lists_ plus one, which is also
// what the override table and \ls use, so the list must be in lists_ already.
QByteArray Writer::listHead(const QTextList& list) {
    const QTextListFormat format = list.format();
    const int numbering = numberingOf(format);
    QByteArray look;
    if (numbering == bullets) {
        // The text starts with its length, here one character. No number occurs in it, so
        // \levelnumbers is empty.
        look = QByteArray("{\\leveltext\\'01") + bullet + ";}{\\levelnumbers;}";
    } else {
        // The limit of 20 characters on either side keeps the length at 41 or less, which fits the
        // two hex digits.
        const QString before = format.numberPrefix().left(20);
        const QString after = format.hasProperty(QTextFormat::ListNumberSuffix) ? format.numberSuffix().left(20) : ".";
        const auto hex = [](qsizetype number) { return "\\'" + QByteArray::number(number, 16).rightJustified(2, '0'); };
        // The first byte is the length, \'00 is where the number goes, and \levelnumbers gives its
        // place counted from 1. With "(" and ")" around it, the length is 3 and the place 2.
        // Lengths are taken before escaping, since they count characters and not the bytes written
        // for them.
        look = "{\\leveltext" + hex(before.size() + 1 + after.size()) + escaped(before) + "\\'00" + escaped(after) + ";}{\\levelnumbers" +
               hex(before.size() + 1) + ";}";
    }
    return "{\\list\\listtemplateid" + QByteArray::number(lists_.indexOf(&list) + 1) + "\\listsimple{\\listlevel\\levelnfc" +
           QByteArray::number(numbering) + "\\leveljc0\\levelfollow0\\levelstartat1" + look + "\\fi-360\\li720}{\\listname ;}\\listid" +
           QByteArray::number(lists_.indexOf(&list) + 1) + "}";
}

// Adds the color if it is new. The tables only grow, so a number already written into the body
// stays right.
int Writer::color(const QBrush& brush) {
    const QColor color = brush.color();
    qsizetype at = colors_.indexOf(color);
    if (at < 0) {
        at = colors_.size();
        colors_ << color;
    }
    // Number 0 is the automatic color.
    return int(at) + 1;
}

int Writer::font(const QString& name) {
    qsizetype at = fonts_.indexOf(name);
    if (at < 0) {
        at = fonts_.size();
        fonts_ << name;
    }
    return int(at);
}

// Writes the blocks and tables of a frame or cell. Qt keeps a block before and after every table,
// and where these are empty they are left out at the outer level, so that no blank lines appear
// around the table. Frames that are not tables leave no trace but their content.
void Writer::writeFrame(const QTextFrame::iterator& begin, int tableDepth) {
    for (auto at = begin; !at.atEnd(); ++at) {
        if (QTextFrame* const frame = at.currentFrame()) {
            if (const auto* table = qobject_cast<const QTextTable*>(frame))
                writeTable(*table, tableDepth + 1);
            else
                writeFrame(frame->begin(), tableDepth);
            continue;
        }
        const QTextBlock block = at.currentBlock();
        auto next = at;
        ++next;
        // A block's length includes its separator, so 1 means no text. An empty list item still
        // shows its marker and is kept.
        const bool empty = block.length() <= 1 && !block.textList();
        if (empty && next.currentFrame()) continue; // holds the table's place only
        auto before = at;
        // At the first block there is nothing to step back to. before then stays on the block
        // itself, which is no frame, so the test below fails as it should.
        if (at != begin) --before;
        if (empty && next.atEnd() && before.currentFrame() && tableDepth == 0) continue;
        writeBlock(block, tableDepth);
        if (next.atEnd() && tableDepth > 0) continue; // the end of the cell ends it
        body_ += "\\par\n";
    }
}

// \pard sets everything back to the defaults, so only what differs has to follow. Lengths that
// come to zero twips are left out.
void Writer::writeBlock(const QTextBlock& block, int tableDepth) {
    const QTextBlockFormat format = block.blockFormat();
    const QTextList* const list = block.textList();
    body_ += "\\pard";
    if (tableDepth > 0) body_ += "\\intbl";
    if (tableDepth > 1) word("\\itap", tableDepth);
    const Qt::Alignment align = format.alignment();
    if (align & Qt::AlignRight)
        body_ += "\\qr";
    else if (align & Qt::AlignHCenter)
        body_ += "\\qc";
    else if (align & Qt::AlignJustify)
        body_ += "\\qj";
    // A list adds its own indent to that of the block, both counted in steps of the document's
    // indent width.
    const double indent = (format.indent() + (list ? list->format().indent() : 0)) * document_->indentWidth();
    if (const int left = toTwips(format.leftMargin() + indent)) word("\\li", left);
    if (const int right = toTwips(format.rightMargin())) word("\\ri", right);
    // In a list the first line hangs out by 360 twips to make room for the marker, as in
    // listHead(), and the block's own text indent is not used.
    if (const int first = list ? -360 : toTwips(format.textIndent())) word("\\fi", first);
    if (const int before = toTwips(format.topMargin())) word("\\sb", before);
    if (const int after = toTwips(format.bottomMargin())) word("\\sa", after);
    switch (format.lineHeightType()) {
    case QTextBlockFormat::ProportionalHeight:
        // With \slmult1 a single line is 240, so 100 percent gives 240 and 150 percent gives 360.
        word("\\sl", int(std::lround(format.lineHeight() * 2.4)));
        body_ += "\\slmult1";
        break;
    case QTextBlockFormat::MinimumHeight: word("\\sl", toTwips(format.lineHeight())); break;
    // In RTF a negative \sl is an exact height and a positive one a minimum.
    case QTextBlockFormat::FixedHeight: word("\\sl", -toTwips(format.lineHeight())); break;
    default: break;
    }
    if (format.pageBreakPolicy() & QTextFormat::PageBreak_AlwaysBefore) body_ += "\\pagebb";
    if (format.background().style() != Qt::NoBrush) word("\\cbpat", color(format.background()));
    // A horizontal rule becomes the paragraph's bottom border. Its color is written only if the
    // rule has one of its own.
    if (format.hasProperty(QTextFormat::BlockTrailingHorizontalRulerWidth)) {
        body_ += "\\brdrb\\brdrs\\brdrw10\\brsp40";
        if (format.hasProperty(ruleColor)) word("\\brdrcf", color(format.property(ruleColor).value<QColor>()));
    }
    // \tx counts from the margin, while Qt's position counts from start, so the two are added:
    // with start at 60, a stop at 100 is written as 160, before the change to twips.
    const double start = format.leftMargin() + indent + (list ? 0 : format.textIndent()); // see the reader
    for (const QTextOption::Tab& tab : format.tabPositions()) {
        // The kind has to precede its \tx. A left stop has no word.
        body_ += tab.type == QTextOption::RightTab       ? "\\tqr"
                 : tab.type == QTextOption::CenterTab    ? "\\tqc"
                 : tab.type == QTextOption::DelimiterTab ? "\\tqdec"
                                                         : "";
        word("\\tx", toTwips(tab.position + start));
    }
    if (list) {
        if (!lists_.contains(list)) lists_ << list;
        // For programs that know no lists; Qt has no text for a bullet.
        body_ += "{\\listtext " + (numberingOf(list->format()) == bullets ? bullet : escaped(list->itemText(block))) + "\\tab}";
        word("\\ls", int(lists_.indexOf(list)) + 1);
        // Each list is written with one level only, so the level is 0. Depth shows in \li instead.
        body_ += "\\ilvl0";
    }
    // The space ends the last control word and is not read as text.
    body_ += ' ';
    writeRuns(block);
}

void Writer::writeRuns(const QTextBlock& block) {
    // An empty paragraph has no fragments, so its letters are written in an empty group to keep
    // the font and size of the line.
    if (block.length() <= 1) body_ += "{" + letters(block.charFormat()) + "}";
    int field = -1; // that is open
    // Opens and closes fields between fragments. Neighbours with the same field number stay in one
    // field: for none, 3, 3, none it opens before the first 3 and closes after the second.
    const auto goTo = [&](const QTextCharFormat& format) {
        const int next = format.hasProperty(FieldNumber) ? format.intProperty(FieldNumber) : -1;
        if (next == field) return;
        // One brace closes the result, the other the field.
        if (field >= 0) body_ += "}}";
        if (next >= 0) body_ += "{\\field{\\*\\fldinst " + escaped(format.stringProperty(FieldInstruction)) + "}{\\fldrslt ";
        field = next;
    };
    for (auto at = block.begin(); !at.atEnd(); ++at) {
        const QTextFragment fragment = at.fragment();
        const QTextCharFormat format = fragment.charFormat();
        goTo(format);
        if (format.isImageFormat()) {
            // Equal pictures side by side share a fragment, with one character for each.
            for (int i = 0; i < fragment.length(); ++i) writePicture(format.toImageFormat());
            continue;
        }
        // The group keeps the letters from reaching the next run, so nothing has to be switched
        // off again.
        const QByteArray run = "{" + letters(format) + " " + escaped(fragment.text()) + "}";
        if (!format.anchorHref().isEmpty())
            body_ += "{\\field{\\*\\fldinst HYPERLINK \"" + escaped(format.anchorHref()) + "\"}{\\fldrslt " + run + "}}";
        else
            body_ += run;
    }
    // A format without a field number closes a field still open, which must not reach past the
    // paragraph. The next block opens it again if it goes on there.
    goTo({});
}

// Font and size are written for every run, falling back to the document's default font. Switches
// appear only when on, as each run has a group of its own.
QByteArray Writer::letters(const QTextCharFormat& format) {
    QByteArray words;
    const auto add = [&](const char* name, int value) { words += name + QByteArray::number(value); };
    const QFont standard = document_->defaultFont();
    const QString family = format.fontFamilies().toStringList().value(0);
    add("\\f", font(family.isEmpty() ? standard.family() : family));
    double points = format.fontPointSize();
    // At 96 pixels to the inch a pixel is 0.75 points.
    if (points <= 0) points = format.intProperty(QTextFormat::FontPixelSize) * 0.75;
    if (points <= 0) {
        static constexpr double sizes[] = {0.7, 0.8, 1, 1.2, 1.5, 2, 2.4}; // of a web page's headings, from -2 to 4
        points = standard.pointSizeF() > 0 ? standard.pointSizeF() : standard.pixelSize() * 0.75;
        // Adjustment 1 picks sizes[3], so 12 points become 14.4 and are written as \fs29, in half
        // points. A missing adjustment reads as 0 and leaves the size as it is.
        points *= sizes[std::clamp(format.intProperty(QTextFormat::FontSizeAdjustment), -2, 4) + 2];
    }
    add("\\fs", int(std::lround(points * 2)));
    if (format.fontWeight() > QFont::Medium) words += "\\b";
    if (format.fontItalic()) words += "\\i";
    if (format.fontUnderline()) words += "\\ul";
    if (format.fontStrikeOut()) words += "\\strike";
    if (format.fontCapitalization() == QFont::AllUppercase)
        words += "\\caps";
    else if (format.fontCapitalization() == QFont::SmallCaps)
        words += "\\scaps";
    if (format.verticalAlignment() == QTextCharFormat::AlignSuperScript)
        words += "\\super";
    else if (format.verticalAlignment() == QTextCharFormat::AlignSubScript)
        words += "\\sub";
    if (format.foreground().style() != Qt::NoBrush) add("\\cf", color(format.foreground()));
    if (format.background().style() != Qt::NoBrush) {
        // Both words carry the same number. The reader puts either into the same field.
        const int paper = color(format.background());
        add("\\chshdng0\\chcbpat", paper);
        add("\\cb", paper);
    }
    return words;
}

void Writer::writePicture(const QTextImageFormat& format) {
    const PictureData picture = pictureData(*document_, format);
    if (picture.bytes.isEmpty()) return;
    // Of the format words, these two are written with a number.
    body_ += "{\\pict\\" + picture.kind + (picture.kind == "wmetafile" ? "8" : picture.kind == "dibitmap" ? "0" : "");
    word("\\picwgoal", toTwips(picture.size.width()));
    word("\\pichgoal", toTwips(picture.size.height()));
    // The line break ends the last control word, so that hex digits do not run into its number.
    body_ += '\n' + picture.bytes.toHex() + "}";
}

// Builds the definition of one row, with a \cellx for each cell that writeTable() will write. The
// two must step through the columns alike, or cells and edges would no longer match.
QByteArray Writer::rowLayout(const QTextTable& table, int row) {
    constexpr int usualWidth = 9360;
    const QList<QTextLength> widths = table.format().columnWidthConstraints();
    QList<int> edges{0};
    for (int column = 0; column < table.columns(); ++column) {
        const QTextLength width = widths.value(column);
        // Each edge is the sum of the widths before it. Three columns without a set width give 0,
        // 3120, 6240 and 9360, while 25 percent is 2340.
        edges << edges.last() + (width.type() == QTextLength::FixedLength        ? std::max(toTwips(width.rawValue()), 100)
                                 : width.type() == QTextLength::PercentageLength ? int(width.rawValue() * usualWidth / 100)
                                                                                 : usualWidth / table.columns());
    }
    QByteArray layout = "\\trowd\\trgaph45\\trleft0", line = "\\brdrs\\brdrw10";
    if (const int height = table.format().property(rowHeights).toList().value(row).toInt()) layout += "\\trrh" + QByteArray::number(height);
    if (const QByteArray padding = QByteArray::number(table.format().intProperty(rowPadding)); padding != "0")
        for (const char* side : {"t", "l", "b", "r"}) layout += "\\trpadd" + (side + padding) + "\\trpaddf" + side + '3';
    // The usual color is left out. Any other is added to line, and so repeated for every side.
    if (const QBrush border = table.format().borderBrush(); border.color() != usualBorder)
        line += "\\brdrcf" + QByteArray::number(color(border));
    for (int column = 0; column < table.columns();) {
        const QTextTableCell cell = table.cellAt(row, column);
        // cellAt() gives a joined cell for every row it covers. The row where it starts opens the
        // join, those below continue it.
        if (cell.rowSpan() > 1) layout += cell.row() == row ? "\\clvmgf" : "\\clvmrg";
        if (table.format().border() > 0)
            for (const char* side : {"t", "l", "b", "r"}) layout += "\\clbrdr" + (side + line);
        if (cell.format().verticalAlignment() == QTextCharFormat::AlignMiddle) layout += "\\clvertalc";
        if (cell.format().background().style() != Qt::NoBrush)
            layout += "\\clcbpat" + QByteArray::number(color(cell.format().background()));
        // Passes over the columns that the cell spans, and by one at least. With three equal
        // columns, a cell over the first two moves on to column 2 and ends at 6240.
        column = std::max(column + 1, cell.column() + cell.columnSpan());
        layout += "\\cellx" + QByteArray::number(edges[std::min(column, table.columns())]);
    }
    return layout;
}

// An outer row is defined before its cells. RTF wants a nested row's definition after them, in a
// group that readers without nested tables can ignore.
void Writer::writeTable(const QTextTable& table, int depth) {
    for (int row = 0; row < table.rows(); ++row) {
        const QByteArray layout = rowLayout(table, row);
        if (depth == 1) body_ += layout + "\n";
        for (int column = 0; column < table.columns();) {
            const QTextTableCell cell = table.cellAt(row, column);
            // A joined cell's content goes into its first row only. The rows below get an empty
            // cell, since every \cellx needs its cell.
            if (cell.row() == row)
                writeFrame(cell.begin(), depth);
            else
                body_ += "\\pard\\intbl" + (depth > 1 ? "\\itap" + QByteArray::number(depth) : QByteArray());
            // This also ends the cell's last paragraph, for which writeFrame() has written no
            // \par.
            body_ += depth > 1 ? "\\nestcell\n" : "\\cell\n";
            column = std::max(column + 1, cell.column() + cell.columnSpan());
        }
        body_ += depth > 1 ? "{\\*\\nesttableprops" + layout + "\\nestrow}\n" : QByteArray("\\row\n");
    }
}

} // namespace

QByteArray toRtf(const QTextDocument& document) { return Writer(document).write(); }

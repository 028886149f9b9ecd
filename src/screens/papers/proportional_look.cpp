/*
 * Lays out a paper in proportional type, moving one height, y_, down the page as it draws. Rows of
 * text go through drawCells, which breaks and measures the cells, asks makeRoom for their height
 * and then draws them on a common base. Where the room is lacking, makeRoom turns the page and
 * repeats the running heading and the list titles. The footer has to be set before the body is
 * laid out, because its measured height decides where the body ends.
 */
#include "platform/pages/page_document.h"
#include "screens/papers/paper_look.h"

#include <QColor>

namespace {

const QColor ink(0x1f, 0x29, 0x33), house(0x4a, 0x77, 0xa8), grey(0x69, 0x69, 0x69), pale(0xd9, 0xde, 0xe3);

struct Type {
    double points;
    bool bold;
    QColor colour;
};

// Marks without a type of their own, WritingLine among them, get the ordinary 9.5 points.
Type typeOf(PaperCell::Mark mark) {
    switch (mark) {
    case PaperCell::Title: return {23, false, house};
    case PaperCell::Subtitle: return {14, false, house};
    case PaperCell::Bold: return {9.5, true, ink};
    case PaperCell::Quiet: return {7.5, false, grey};
    case PaperCell::Total: return {15, true, house};
    default: return {9.5, false, ink};
    }
}

// What an agency sends out: quiet type, colour for what counts, thin rules, and texts that run on where they must.
class Proportional : public PaperLook {
public:
    explicit Proportional(PageDocument& document) : document_(document) {}

    void begin(const QString&) override { y_ = Top; }
    void newPage(const QString&) override { turnPage(); }
    // Starts another paper in the same document. The old footer is printed before it is cleared,
    // and a page still unused is taken over instead of turned. If the new paper begins on the
    // document's page 4, firstPage_ is 4 and page() gives 4 - 4 + 1 = 1.
    void restart() override {
        if (y_ > Top) {
            printFooter();
            document_.newPage();
        }
        firstPage_ = document_.pageCount();
        header_ = footer_ = {};
        footerHeight_ = 0;
        y_ = Top;
    }
    void end() override { printFooter(); }

    void heading(const QString& text) override {
        // Comes before heading_ changes, or a turned page would show the new heading as a
        // continued one and then once more.
        makeRoom(180); // not alone at the foot of a page
        heading_ = text;
        y_ += 50;
        drawHeading();
    }

    void fields(const Columns& columns, const Cells& cells) override {
        Columns widths;
        Cells parts;
        // Runs to the longer of the two lists. Missing cells become empty ones, so that the others
        // keep their proportions; surplus cells reuse the last column. With cells to draw, there
        // must be at least one column.
        for (std::size_t i = 0; i < std::max(cells.size(), columns.size()); ++i) {
            const PaperColumn& column = columns[std::min(i, columns.size() - 1)];
            const Cell cell = i < cells.size() ? cells[i] : Cell{};
            if (!cell.isField) {
                widths.push_back({.width = column.label + column.width});
                parts.push_back({PaperCell::Bold, cell.text});
            } else {
                // A field becomes two cells, label and value. Label 20 and width 60 give 20 and
                // 60; label 0 and width 10 give 10 and 30. What is no field takes label and width
                // together, 80 in the first case.
                widths.push_back({.width = column.label ? column.label : column.width});
                widths.push_back({.width = column.label ? column.width : column.width * 3});
                parts.push_back({PaperCell::Quiet, cell.label});
                parts.push_back({cell.mark, cell.text});
            }
        }
        drawCells(widths, parts, 0);
    }

    void text(const Columns& columns, const Cells& cells) override {
        const bool isOne = cells.size() == 1;
        if (isOne && cells.front().mark == PaperCell::Rule) {
            y_ += 25;
            drawRule(Left, Width, pale);
            y_ += 25;
        } else if (isOne && cells.front().text.isEmpty() && cells.front().mark != PaperCell::WritingLine) {
            // A single empty cell is just a blank space of 35, but an empty writing line still has
            // to be drawn.
            y_ += 35;
        } else {
            drawCells(columns, cells, 0);
        }
    }

    void boxes(const Columns& columns, const std::vector<Cells>& lines) override {
        setType(PaperCell::None);
        // The whole box must fit on this page, because the uprights are drawn last and start from
        // top. Two text lines are reckoned for each row: 3 rows at a text height of 40 ask for 50
        // + 240 = 290. The type is set first, since textHeight depends on it.
        makeRoom(2 * Gap + 2 * document_.textHeight() * int(lines.size())); // some run on
        const int top = y_;
        std::size_t count = 0;
        y_ += Gap / 2;
        for (const Cells& cells : lines) {
            drawCells(columns, cells, 0);
            count = std::max(count, cells.size());
        }
        y_ += Gap / 2;
        // There are as many uprights as the longest row has cells, each half a gap to the left of
        // its column; the last one closes the box on the right.
        for (const Place& place : places(columns, count)) drawUpright(place.x - Gap / 2, top);
        drawUpright(Left + Width + Gap / 2, top);
        for (const int y : {top, y_}) drawRule(Left - Gap / 2, Width + Gap, grey, y);
    }

    void listTitles(const Columns& columns, const Cells& cells) override {
        Cells quiet = cells;
        for (Cell& cell : quiet) cell.mark = PaperCell::Quiet;
        // Keeps the titles from standing alone at the foot. It comes before titles_ is set, or a
        // turn here would draw them twice.
        makeRoom(150);
        // Columns and cells are copied, since makeRoom calls this again on later pages, after
        // listTitles has returned.
        titles_ = [this, columns, quiet] {
            drawCells(columns, quiet, 4);
            drawRule(Left, Width, grey);
        };
        titles_();
    }
    void listRow(const Columns& columns, const Cells& cells) override {
        drawCells(columns, cells, 7);
        drawRule(Left, Width, pale);
    }
    void listEnd() override {
        // Without this, the titles would be repeated on pages after the list.
        titles_ = {};
        y_ += 25;
    }

    void setHeader(Edge print) override { header_ = std::move(print); }
    void setFooter(Edge print) override {
        footer_ = std::move(print);
        // The footer is run once from height 0 with drawing switched off, so the y_ it ends at is
        // its height. Then the body's own height is put back. The function must be callable, as it
        // runs at once.
        const int y = std::exchange(y_, 0);
        isMeasuring_ = true;
        footer_();
        isMeasuring_ = false;
        footerHeight_ = std::exchange(y_, y);
    }
    int page() const override { return document_.pageCount() - firstPage_ + 1; }

private:
    static constexpr int Left = 200, Top = 170, Gap = 25;

    struct Place {
        int x, width;
    };
    // The widths are proportions. The last cell reaches the right edge.
    std::vector<Place> places(const Columns& columns, std::size_t count) const {
        int whole = 0;
        for (const PaperColumn& column : columns) whole += column.width;
        std::vector<Place> all;
        int from = 0;
        for (std::size_t i = 0; i < count; ++i) {
            const int width = i < columns.size() ? columns[i].width : 0;
            // Columns of 1, 1 and 2 on a width of 1600 start at 0, 400 and 800 and are 375, 375
            // and 800 wide: the gap is taken from each but the last. With fewer cells than
            // columns, the last cell also gets the space left over. Without widths, as for a
            // heading, a cell gets the full width.
            const int x = whole ? Width * from / whole : 0;
            from += width;
            const int end = i + 1 == count || !whole ? Width : Width * from / whole - Gap;
            all.push_back({Left + x, end - x});
        }
        return all;
    }

    void setType(PaperCell::Mark mark) {
        const Type type = typeOf(mark);
        QFont font = fontForPaper("Liberation Sans", type.points);
        font.setBold(type.bold);
        document_.setFont(font);
        document_.setColour(type.colour);
    }

    QStringList broken(const QString& text, int width) const {
        QStringList lines;
        // An empty paragraph stays as a blank line, and several blanks between words become one. A
        // word wider than the cell gets a line to itself and isn't cut. The widths are those of
        // the type set last, so setType has to come first.
        for (const QString& paragraph : text.split('\n')) {
            lines.append(QString());
            for (const QString& word : paragraph.split(' ', Qt::SkipEmptyParts)) {
                const QString longer = lines.last().isEmpty() ? word : lines.last() + ' ' + word;
                if (lines.last().isEmpty() || document_.textWidth(longer) <= width)
                    lines.last() = longer;
                else
                    lines.append(word);
            }
        }
        return lines;
    }

    struct Measured {
        QStringList lines;
        int ascent, height; // of each line
    };
    Measured measured(const Cell& cell, int width) {
        setType(cell.mark);
        return {broken(cell.text, width), document_.textAscent(), cell.mark == PaperCell::WritingLine ? 80 : document_.textHeight()};
    }

    void drawCell(const Cell& cell, const Measured& text, const Place& at, PaperColumn::Align align, int base) {
        // Set again, because measuring the other cells, or a heading after a turn of the page, has
        // left another type behind.
        setType(cell.mark);
        int y = base - text.ascent;
        for (const QString& line : text.lines) {
            const int free = align == PaperColumn::Left ? 0 : at.width - document_.textWidth(line);
            put(at.x + (align == PaperColumn::Centred ? free / 2 : free), y, line);
            y += text.height;
        }
    }

    // All texts of a line stand on one base; `space` is above and below.
    void drawCells(const Columns& columns, const Cells& cells, int space) {
        const std::vector<Place> at = places(columns, cells.size());
        std::vector<Measured> texts;
        int ascent = 0, height = 0;
        bool isTotal = false, isWritten = false;
        // All cells are measured before any is drawn: the common base and the height must be
        // known, and makeRoom may still move y_ to a new page.
        for (std::size_t i = 0; i < cells.size(); ++i) {
            const Measured& text = texts.emplace_back(measured(cells[i], at[i].width));
            const bool isLine = cells[i].mark == PaperCell::WritingLine;
            isWritten |= isLine;
            isTotal |= cells[i].mark == PaperCell::Total;
            // Empty cells add no height, so a row of nothing else takes up just its spacing. A
            // writing line counts with its 80.
            if (cells[i].text.isEmpty() && !isLine) continue;
            ascent = std::max(ascent, text.ascent);
            height = std::max(height, text.height * int(text.lines.size()));
        }
        const int above = isTotal ? 36 : space; // its rule stands apart from the line before
        makeRoom(above + height + space);
        if (isTotal) drawTotalRule(at, cells);
        y_ += above;
        // With a writing line alone, the height is 80: its rule lies at y_ + 80 and the texts
        // stand on y_ + 70, 10 above it.
        const int base = isWritten ? y_ + height - 10 : y_ + ascent; // a label stands on the line beside it
        for (std::size_t i = 0; i < cells.size(); ++i) {
            if (cells[i].mark == PaperCell::WritingLine) drawRule(at[i].x, at[i].width, grey, y_ + height);
            drawCell(cells[i], texts[i], at[i], i < columns.size() ? columns[i].align : PaperColumn::Left, base);
        }
        y_ += height + space;
    }

    // Runs from the first total to the right edge, 16 below the line before and 20 above the row.
    // It needs at least one Total cell, since the search has no other end.
    void drawTotalRule(const std::vector<Place>& at, const Cells& cells) {
        std::size_t first = 0;
        while (cells[first].mark != PaperCell::Total) ++first;
        drawRule(at[first].x, Left + Width - at[first].x, house, y_ + 16, 8);
    }

    void drawUpright(int x, int top) {
        if (isMeasuring_) return;
        document_.setColour(grey);
        document_.drawLine(x, top, x, y_, 2);
    }
    // A negative y stands for the current height. Drawing a rule doesn't move y_.
    void drawRule(int x, int width, const QColor& colour, int y = -1, int thick = 2) {
        if (isMeasuring_) return;
        document_.setColour(colour);
        document_.drawLine(x, y < 0 ? y_ : y, x + width, y < 0 ? y_ : y, thick);
    }
    void put(int x, int y, const QString& text) {
        if (!isMeasuring_) document_.drawText(x, y, text);
    }

    void drawHeading() {
        drawCells({}, {{PaperCell::Subtitle, heading_}}, 0);
        drawRule(Left, Width, house);
        y_ += 15;
    }

    void printFooter() {
        if (!footer_) return;
        const int y = std::exchange(y_, Bottom - footerHeight_);
        // Keeps makeRoom from turning the page within the footer, which would print the footer
        // again.
        isAtEdge_ = true;
        footer_();
        isAtEdge_ = false;
        y_ = y;
    }

    void turnPage() {
        // Before newPage, so that the footer lands on the page it closes and page() still gives
        // that page's number.
        printFooter();
        document_.newPage();
        y_ = Top;
        isAtEdge_ = true;
        if (header_) header_();
        if (header_) y_ += 25;
        isAtEdge_ = false;
    }

    void makeRoom(int height) {
        // The body ends 30 above the footer; with a footer of 60 that is Bottom - 90. At Top
        // nothing is gained by turning, so a row too tall for a page is drawn there as it is.
        if (isMeasuring_ || isAtEdge_ || y_ + height <= Bottom - footerHeight_ - 30 || y_ == Top) return;
        turnPage();
        if (!heading_.isEmpty()) {
            // "Skills" becomes "Skills (Continued)" on the second page and stays so on the third.
            // A heading that already ends in a bracket is left unchanged.
            if (!heading_.endsWith(')')) heading_ += " (Continued)";
            drawHeading();
        }
        if (titles_) titles_();
    }

    PageDocument& document_;
    // Both are worked out from document_, which therefore has to be declared above them.
    const int Width = document_.paper().width() - 2 * Left, Bottom = document_.paper().height() - 154;
    QString heading_;
    std::function<void()> titles_;
    Edge header_, footer_;
    int footerHeight_ = 0, firstPage_ = 1;
    bool isMeasuring_ = false, isAtEdge_ = false;
    int y_ = Top;
};

} // namespace

std::unique_ptr<PaperLook> ProportionalLook(PageDocument& document) { return std::make_unique<Proportional>(document); }

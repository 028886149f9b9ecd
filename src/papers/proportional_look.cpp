/*
 * Draws a paper in proportional type: cells are measured, broken into lines, queued, and drawn in
 * blocks that stay on one page where they can. Texts, fields and list rows go through the queue,
 * because what follows decides whether they belong together; headings, boxes and page turns asked
 * for by the paper flush it first. Drawing moves y_ down the page, and makeRoom turns the page
 * when a block or line doesn't fit, then says headings and titles again. Headers and footers pass
 * the queue by and are drawn at once. A footer is also run once without drawing, to learn its
 * height.
 */
#include "papers/paper_look.h"
#include "platform/pages/page_document.h"

#include <QColor>

#include <memory>

namespace {

const QColor ink(0x1f, 0x29, 0x33), house(0x4a, 0x77, 0xa8), grey(0x69, 0x69, 0x69), pale(0xd9, 0xde, 0xe3);

struct Type {
    double points;
    bool bold;
    QColor colour;
};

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
//
// What belongs together stays on one page: a group's title with its first rows, totals with the last one. So lines wait
// in a queue until it is known what comes after them. A page that begins within a group says its title again.
class Proportional : public PaperLook {
public:
    explicit Proportional(PageDocument& document) : document_(document) {}

    void begin(const QString&) override {}
    void newPage(const QString&) override {
        flush();
        // The running heading isn't repeated here, unlike on a page that makeRoom begins.
        turnPage();
    }
    void restart() override {
        flush();
        // On a page where nothing stands yet no new one is begun. The old footer is printed before
        // it is cleared below.
        if (y_ > Top) {
            printFooter();
            document_.newPage();
        }
        // With four pages in the document this becomes 4, and page() gives 4 - 4 + 1 = 1.
        firstPage_ = document_.pageCount();
        header_ = footer_ = {};
        footerHeight_ = 0;
        y_ = Top;
    }
    void end() override {
        flush();
        // This page isn't turned any more, so its footer has to be printed here.
        printFooter();
    }

    void beginGroup() override {
        // The lines the outer group has gathered so far are its title; what comes now belongs to
        // the inner one.
        closeTitle();
        groups_.emplace_back();
        // Otherwise the first line of this group would be tied to the rows before it, like a
        // total.
        isAfterRows_ = false;
    }
    void endGroup() override {
        // Without a list the title is still open and its last line tied to the next. Letting go
        // here keeps a run of such groups from becoming one block.
        if (groups_.back().isTitle && !waiting_.empty()) waiting_.back().staysWithNext = false; // it was a row of its own
        groups_.pop_back();
        isAfterRows_ = true;
    }

    void heading(const QString& text) override {
        flush();
        // Cleared first, or a page turned by makeRoom would begin with the old heading just above
        // the new one.
        heading_.clear();
        makeRoom(180, {}); // not alone at the foot of a page
        heading_ = text;
        y_ += 50;
        drawHeading();
    }

    void fields(const Columns& columns, const Cells& cells) override {
        Columns widths;
        Cells parts;
        // The last column serves for cells beyond the columns, and missing cells are filled with
        // empty ones, so the proportions stay the same from line to line. At least one column is
        // needed.
        for (std::size_t i = 0; i < std::max(cells.size(), columns.size()); ++i) {
            const PaperColumn& column = columns[std::min(i, columns.size() - 1)];
            const Cell cell = i < cells.size() ? cells[i] : Cell{};
            if (!cell.isField) {
                widths.push_back({.width = column.label + column.width});
                parts.push_back({PaperCell::Bold, cell.text});
            } else {
                // A field becomes a quiet label and its value. With no label width, a column of 20
                // gives 20 to the label and 60 to the value.
                widths.push_back({.width = column.label ? column.label : column.width});
                widths.push_back({.width = column.label ? column.width : column.width * 3});
                parts.push_back({PaperCell::Quiet, cell.label});
                parts.push_back({cell.mark, cell.text});
            }
        }
        addText(measured(widths, parts, 0));
    }

    void text(const Columns& columns, const Cells& cells) override {
        // A lone rule or empty cell becomes a line of its own kind with a fixed height. A writing
        // line is usually empty and still has to be drawn, so it isn't taken for a space.
        const bool isOne = cells.size() == 1;
        if (isOne && cells.front().mark == PaperCell::Rule)
            addText({.kind = Line::Rule, .height = 50});
        else if (isOne && cells.front().text.isEmpty() && cells.front().mark != PaperCell::WritingLine)
            addText({.kind = Line::Space, .height = 35});
        else
            addText(measured(columns, cells, 0));
    }

    void boxes(const Columns& columns, const std::vector<Cells>& lines) override {
        // Boxes are drawn directly, so what waits has to come out before them.
        flush();
        // textHeight below depends on the type that is set.
        setType(PaperCell::None);
        makeRoom(2 * Gap + 2 * document_.textHeight() * int(lines.size()), {}); // some run on
        const int top = y_;
        std::size_t count = 0;
        y_ += Gap / 2;
        for (const Cells& cells : lines) {
            draw(measured(columns, cells, 0));
            count = std::max(count, cells.size());
        }
        y_ += Gap / 2;
        // Drawn after the contents, because only then is y_ the lower edge of the frame. The
        // uprights stand half a gap to the left of each place.
        for (const Place& place : places(columns, count)) drawUpright(place.x - Gap / 2, top);
        drawUpright(Left + Width + Gap / 2, top);
        for (const int y : {top, y_}) drawRule(Left - Gap / 2, Width + Gap, grey, y);
    }

    void listTitles(const Columns& columns, const Cells& cells) override {
        Cells quiet = cells;
        for (Cell& cell : quiet) cell.mark = PaperCell::Quiet;
        // Has to come before titlesAbove, which leaves out groups whose title is still open.
        closeTitle();
        Line titles = measured(columns, quiet, 4);
        titles.kind = Line::ListTitles;
        titles.staysWithNext = true;
        Lines above = titlesAbove();
        // The titles line repeats only what stands above it, while the rows also repeat the titles
        // line. So the copy for the rows is extended after this call.
        add(titles, std::make_shared<const Lines>(above));
        above.push_back(titles);
        listTitles_.push_back(std::make_shared<const Lines>(std::move(above)));
        rows_ = 0;
    }
    void listRow(const Columns& columns, const Cells& cells) override {
        Line row = measured(columns, cells, 7);
        row.kind = Line::ListRow;
        // The titles are tied to the first row and this ties the line before the second row to it,
        // so a plain list begins with titles and two rows in one block.
        if (++rows_ == 2) stay(); // nor is the first one left alone
        add(std::move(row), listTitles_.back());
    }
    void listEnd() override {
        listTitles_.pop_back();
        // From here on addText ties each line to the one before, beginning with the space below,
        // until a new group begins. That keeps a total with the last row even across the space.
        isAfterRows_ = true;
        addText({.kind = Line::Space, .height = 25});
    }

    void setHeader(Edge print) override {
        // The waiting lines still belong under the old header.
        flush();
        if (!groups_.empty()) groups_.back() = {.isTitle = false}; // it says what the group is
        header_ = std::move(print);
    }
    void setFooter(Edge print) override {
        flush();
        footer_ = std::move(print);
        // The footer is run from y_ = 0 with drawing switched off, so y_ ends as its height. Then
        // the real position is put back.
        const int y = std::exchange(y_, 0);
        isMeasuring_ = true;
        footer_();
        isMeasuring_ = false;
        footerHeight_ = std::exchange(y_, y);
    }
    int page() const override { return document_.pageCount() - firstPage_ + 1; }
    bool isBody() const override { return !isAtEdge_ && !isMeasuring_; }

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
            // Widths 20 and 30 on a Width of 1000 give the first cell 0 to 375 and the second 400
            // to 1000, each moved right by Left. Positions come from the running sum, so rounding
            // doesn't add up.
            const int x = whole ? Width * from / whole : 0;
            from += width;
            // Without columns, as for a heading, a single cell gets the full width.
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

    // Measures with the type set in the document, so setType comes first. A word wider than the
    // place gets a line of its own and runs over; an empty text gives one empty line, and several
    // spaces count as one.
    QStringList broken(const QString& text, int width) const {
        QStringList lines;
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
    struct Line {
        enum Kind { Cells, ListTitles, ListRow, Space, Rule } kind = Cells;
        int height = 0; // with what is above and below it
        Columns columns = {};
        PaperLook::Cells cells = {};
        std::vector<Measured> texts = {};
        int above = 0, below = 0, ascent = 0;
        bool isTotal = false, isWritten = false;
        bool staysWithNext = false;
        // Rows of one list share the same titles instead of holding copies.
        std::shared_ptr<const std::vector<Line>> titles = {}; // said again by a page that begins with it
    };
    using Lines = std::vector<Line>;
    using Titles = std::shared_ptr<const Lines>;

    Measured measured(const Cell& cell, int width) {
        setType(cell.mark);
        return {broken(cell.text, width), document_.textAscent(), cell.mark == PaperCell::WritingLine ? 80 : document_.textHeight()};
    }

    void drawCell(const Cell& cell, const Measured& text, const Place& at, PaperColumn::Align align, int base) {
        // Set again, because other cells have been measured or drawn since this one was measured.
        setType(cell.mark);
        int y = base - text.ascent;
        for (const QString& line : text.lines) {
            const int free = align == PaperColumn::Left ? 0 : at.width - document_.textWidth(line);
            put(at.x + (align == PaperColumn::Centred ? free / 2 : free), y, line);
            y += text.height;
        }
    }

    // All texts of a line stand on one base; `space` is above and below.
    Line measured(const Columns& columns, const Cells& cells, int space) {
        Line line{.columns = columns, .cells = cells};
        const std::vector<Place> at = places(columns, cells.size());
        int height = 0;
        for (std::size_t i = 0; i < cells.size(); ++i) {
            const Measured& text = line.texts.emplace_back(measured(cells[i], at[i].width));
            const bool isLine = cells[i].mark == PaperCell::WritingLine;
            line.isWritten |= isLine;
            line.isTotal |= cells[i].mark == PaperCell::Total;
            // An empty cell keeps its entry in texts, which draw reads by the same index, but its
            // type doesn't make the line taller.
            if (cells[i].text.isEmpty() && !isLine) continue;
            line.ascent = std::max(line.ascent, text.ascent);
            height = std::max(height, text.height * int(text.lines.size()));
        }
        line.above = line.isTotal ? 36 : space; // its rule stands apart from the line before
        line.below = space;
        line.height = line.above + height + line.below;
        return line;
    }

    void draw(const Line& line) {
        // A space at the top of a page that was just begun would only push the text down.
        if (line.kind == Line::Space && isFresh_) return;
        isFresh_ = false;
        const int end = y_ + line.height;
        if (line.kind == Line::Rule) drawRule(Left, Width, pale, y_ + line.height / 2);
        const std::vector<Place> at = places(line.columns, line.cells.size());
        if (line.isTotal) drawTotalRule(at, line.cells);
        const int bottom = end - line.below;
        const int base = line.isWritten ? bottom - 10 : y_ + line.above + line.ascent; // a label stands on the line beside it
        for (std::size_t i = 0; i < line.cells.size(); ++i) {
            if (line.cells[i].mark == PaperCell::WritingLine) drawRule(at[i].x, at[i].width, grey, bottom);
            drawCell(line.cells[i], line.texts[i], at[i], i < line.columns.size() ? line.columns[i].align : PaperColumn::Left, base);
        }
        // Moved before the rules are drawn: without a y they lie at y_, now the lower edge of the
        // line.
        y_ = end;
        if (line.kind == Line::ListTitles) drawRule(Left, Width, grey);
        if (line.kind == Line::ListRow) drawRule(Left, Width, pale);
    }

    // --- What stays together

    struct Group {
        Lines titles;
        bool isTitle = true; // what it prints; until its first list, or a group within it
    };

    void closeTitle() {
        if (!groups_.empty()) groups_.back().isTitle = false;
    }
    Lines titlesAbove() const { // of the groups that are under way; a long text is no title
        Lines all;
        int height = 0;
        // An open title is still being printed, so its lines aren't yet something to say again.
        for (const Group& group : groups_)
            if (!group.isTitle)
                for (const Line& line : group.titles) {
                    all.push_back(line);
                    height += line.height;
                }
        return height > Bottom / 5 ? Lines() : all;
    }

    void stay() {
        // With an empty queue the line before is already drawn, and there is nothing left to tie.
        if (!waiting_.empty()) waiting_.back().staysWithNext = true;
    }

    void addText(Line line) {
        // Edges have a fixed place and measuring needs the height at once, so neither may wait or
        // turn a page.
        if (isMeasuring_ || isAtEdge_) return draw(line);
        if (isAfterRows_ || line.isTotal) stay();
        auto above = std::make_shared<const Lines>(titlesAbove());
        // While the title is open, each line stays with the next and is remembered for later
        // pages, apart from spaces.
        if (!groups_.empty() && groups_.back().isTitle) {
            line.staysWithNext = true;
            if (line.kind != Line::Space) groups_.back().titles.push_back(again(line));
        }
        add(std::move(line), std::move(above));
    }

    Line again(const Line& title) { // on the next page it is no headline
        Cells cells = title.cells;
        for (Cell& cell : cells)
            if (cell.mark == PaperCell::Title || cell.mark == PaperCell::Subtitle) cell.mark = PaperCell::Bold;
        // Measured anew, since the smaller bold type breaks at other words and has another height.
        return title.kind == Line::Cells ? measured(title.columns, cells, 0) : title;
    }

    void add(Line line, Titles titles) {
        line.titles = std::move(titles);
        waiting_.push_back(std::move(line));
        constexpr std::size_t undecided = 2; // a total may still come after a space
        // A block is drawn once two lines wait behind its end counted from its last line: if A
        // stays with B, then end is 2, and A, B, C still wait, but D makes four and A and B are
        // drawn.
        for (std::size_t end = blockEnd(); end + undecided <= waiting_.size(); end = blockEnd()) drawBlock(end);
    }
    std::size_t blockEnd() const {
        std::size_t end = 0;
        while (end < waiting_.size() && waiting_[end].staysWithNext) ++end;
        // If the last waiting line is tied to the next, this is one more than the queue holds: the
        // block is still open. The test in add then fails, and flush cuts the number down to the
        // size.
        return end + 1;
    }
    void drawBlock(std::size_t end) {
        int height = 0;
        for (std::size_t i = 0; i < end; ++i) height += waiting_[i].height;
        // A block lower than a third of the page moves as a whole. A taller one begins where it is
        // and is broken between its lines by the check below.
        if (height < Bottom / 3) makeRoom(height, waiting_.front().titles);
        for (std::size_t i = 0; i < end; ++i) {
            // A space alone doesn't turn the page; the line after it does that if needed.
            if (waiting_[i].kind != Line::Space) makeRoom(waiting_[i].height, waiting_[i].titles);
            draw(waiting_[i]);
        }
        waiting_.erase(waiting_.begin(), waiting_.begin() + std::ptrdiff_t(end));
    }
    void flush() {
        while (!waiting_.empty()) drawBlock(std::min(blockEnd(), waiting_.size()));
    }

    void drawTotalRule(const std::vector<Place>& at, const Cells& cells) {
        // Needs a total among the cells, which isTotal ensures. The rule runs from there to the
        // right edge and lies within the 36 kept free above a total.
        std::size_t first = 0;
        while (cells[first].mark != PaperCell::Total) ++first;
        drawRule(at[first].x, Left + Width - at[first].x, house, y_ + 16, 8);
    }

    void drawUpright(int x, int top) {
        if (isMeasuring_) return;
        document_.setColour(grey);
        document_.drawLine(x, top, x, y_, 2);
    }
    void drawRule(int x, int width, const QColor& colour, int y = -1, int thick = 2) {
        if (isMeasuring_) return;
        document_.setColour(colour);
        document_.drawLine(x, y < 0 ? y_ : y, x + width, y < 0 ? y_ : y, thick);
    }
    void put(int x, int y, const QString& text) {
        if (!isMeasuring_) document_.drawText(x, y, text);
    }

    void drawHeading() {
        draw(measured({}, {{PaperCell::Subtitle, heading_}}, 0));
        drawRule(Left, Width, house);
        y_ += 15;
    }

    void printFooter() {
        if (!footer_) return;
        // Starts so far up that the footer ends at Bottom. y_ isn't put back, so callers that go
        // on printing set it themselves.
        y_ = Bottom - footerHeight_;
        isAtEdge_ = true;
        footer_();
        isAtEdge_ = false;
    }

    void turnPage() {
        // The footer belongs to the page being left, so it is printed before the new one begins.
        printFooter();
        document_.newPage();
        y_ = Top;
        isAtEdge_ = true;
        if (header_) header_();
        if (header_) y_ += 25;
        isAtEdge_ = false;
    }

    void makeRoom(int height, const Titles& titles) {
        // With a footer of 100, a line has to end at Bottom - 130 or higher. At the top of a page,
        // or right after repeated titles, turning again would win no room and leave a page without
        // content, so even something too tall is drawn there.
        if (isMeasuring_ || isAtEdge_ || y_ + height <= Bottom - footerHeight_ - 30 || y_ == Top || isFresh_) return;
        turnPage();
        if (!heading_.isEmpty()) {
            // The closing bracket shows that the addition is already there, so it comes once
            // however many pages follow. A heading that ends in a bracket of its own stays as it
            // is.
            if (!heading_.endsWith(')')) heading_ += " (Continued)";
            drawHeading();
        }
        if (titles)
            for (const Line& line : *titles) draw(line);
        // Set after the titles, since drawing them clears it.
        isFresh_ = true;
    }

    PageDocument& document_;
    // Fixed when the look is made, so the document must have its paper by then. document_ is
    // declared above them because members are initialised in that order.
    const int Width = document_.paper().width() - 2 * Left, Bottom = document_.paper().height() - 154;
    QString heading_;
    std::vector<Group> groups_;
    Lines waiting_;
    std::vector<Titles> listTitles_; // a row may have a list of its own
    int rows_ = 0;                   // of the list
    bool isAfterRows_ = false;       // what comes now sums them up
    bool isFresh_ = false;           // nothing new stands on this page yet
    Edge header_, footer_;
    int footerHeight_ = 0, firstPage_ = 1;
    bool isMeasuring_ = false, isAtEdge_ = false;
    int y_ = Top;
};

} // namespace

std::unique_ptr<PaperLook> ProportionalLook(PageDocument& document) { return std::make_unique<Proportional>(document); }

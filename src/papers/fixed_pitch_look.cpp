/*
 * Lays a paper out as a line printer would, in columns of equally wide letters, and draws it into
 * a PageDocument. Most text goes through print, which asks makeRoom for a place and hands the line
 * to put; fields, listRow and wrap first gather what stands side by side in a Beside. They share
 * y_, which tells how far the page is filled. Title and footer are drawn only when a page is
 * finished, so end must follow the last line. The heading and the titles of open lists are kept,
 * because makeRoom repeats them after it turns the page.
 */
#include "core/dates.h"
#include "papers/paper_look.h"
#include "platform/pages/page_document.h"

#include <QRegularExpression>

namespace {

// A line printer: one line below the other, values in columns of characters, and a page that ends where the footer
// stands.
class FixedPitch : public PaperLook {
public:
    FixedPitch(PageDocument& document, int size)
        : document_(document), body_(fontForPaper("Liberation Mono", size)), small_(fontForPaper("Liberation Sans", 8)),
          large_(fontForPaper("Liberation Sans", 16)) {
        large_.setBold(true);
        document_.setFont(body_);
        // Ten letters are measured, not one, so that rounding to whole units weighs less. Were
        // they 170 units wide, 19590 / 170 would give 115 columns to the edge and 18620 / 170
        // would give 109 under a rule.
        const int tenColumns = document_.textWidth(QString(10, 'x'));
        edgeColumns_ = 10 * EdgeWidth / tenColumns;
        ruleColumns_ = 10 * RuleWidth / tenColumns;
    }

    void begin(const QString& title) override { title_ = title; }
    void newPage(const QString& title) override {
        heading_.clear();
        // An empty page isn't turned, so two calls in a row leave no blank one. The turn comes
        // before the new title is set, because finishPage still draws title_ on the old page.
        if (y_ > 0) turnPage();
        if (!title.isEmpty()) title_ = title;
    }
    void restart() override { newPage({}); }
    void end() override {
        if (y_ > 0 || page() > 1) finishPage(); // nothing at all is no page
    }

    void heading(const QString& text) override {
        // Cleared before makeRoom, which would otherwise repeat the previous heading as continued
        // if it turns the page here.
        heading_.clear();
        document_.setFont(body_);
        if (y_ > 0) makeRoom(8 * document_.textHeight()); // not alone at the foot of a page
        heading_ = text;
        printHeading();
    }

    void fields(const Columns& columns, const Cells& cells) override {
        Beside line;
        for (std::size_t i = 0; i < cells.size(); ++i) {
            const Cell& cell = cells[i];
            const PaperColumn& column = columns[std::min(i, columns.size() - 1)];
            int label = column.label ? column.label : column.width, width = column.label ? column.width : 0;
            // A label that is too long takes what it needs from its value: with 17+38 and a label
            // of 20 letters, label becomes 20 and width 35, so the next column stays where it was.
            if (const int more = int(cell.label.size()) - label; cell.isField && more > 0) label += more, width -= std::min(more, width);
            if (cell.isField) line.add(cell.label.leftJustified(label) + ": ", label + 2);
            if (i + 1 == cells.size() || cell.mark == PaperCell::Wrapped)
                return wrap(line, cell.text, cell.mark == PaperCell::Wrapped ? Columns : edgeColumns_);
            // Without a label the text gets the room of label, colon and value together, so the
            // next cell still lines up with those above.
            line.add(cell.text, cell.isField ? width : label + 2 + width, 1);
        }
    }

    void text(const Columns& columns, const Cells& cells) override {
        if (cells.size() == 1 && cells.front().mark == PaperCell::Title) return printLarge(cells.front().text);
        QString line;
        for (std::size_t i = 0; i < cells.size(); ++i) {
            if (cells[i].mark == PaperCell::Wrapped) return wrap(Beside(line), cells[i].text);
            const int width = i < columns.size() ? columns[i].width : 0;
            // A text longer than its column is cut to keep the next one in place; the last one
            // runs on until put cuts it at the edge of the paper.
            line += i + 1 == cells.size() ? cells[i].text : cells[i].text.leftJustified(width, ' ', true);
        }
        print(line);
    }

    void boxes(const Columns& columns, const std::vector<Cells>& lines) override {
        for (const Cells& cells : lines) text(columns, cells);
    }

    void listTitles(const Columns& columns, const Cells& cells) override {
        QString titles;
        for (std::size_t i = 0; i < cells.size(); ++i)
            titles += cells[i].text.leftJustified(columns[std::min(i, columns.size() - 1)].width, ' ', true) + ' ';
        titles.truncate(std::max<qsizetype>(ruleColumns_, titles.trimmed().size())); // its line is as long as a rule, or as the titles
        print(titles, true);
        // Added only once they are printed: a page turned by that print repeats the titles of the
        // list around this one, not these as well.
        titles_.append(titles);
        print({});
    }
    void listRow(const Columns& columns, const Cells& cells) override {
        const bool isNarrow = cells.back().mark == PaperCell::Wrapped;
        Beside line;
        // The gap of 1 matches the blank that listTitles puts after each title, so the values
        // stand under their titles.
        for (std::size_t i = 0; i + 1 < cells.size(); ++i) line.add(cells[i].text, columns[std::min(i, columns.size() - 1)].width, 1);
        wrap(line, cells.back().text, isNarrow ? Columns : edgeColumns_);
    }
    // Lists may stand within one another, so titles_ works as a stack and each listTitles needs
    // its own listEnd.
    void listEnd() override { titles_.removeLast(); }

    void setHeader(Edge) override {}
    void setFooter(Edge) override { hasFooter_ = false; } // only an empty one makes sense here
    int page() const override { return document_.pageCount(); }

private:
    // No printer reaches the edges of its paper; see page_output.cpp for those that reach less far than most.
    static constexpr int Left = 100, TitleTop = 97, Top = 157, Bottom = 2500, RuleWidth = 1862, EdgeWidth = 1959;
    static constexpr int Columns = 102; // where texts are wrapped

    // Texts beside one another. What is wider than its column goes on below, in the same one.
    struct Beside {
        QStringList lines{QString()};
        int width = 0;

        Beside() = default;
        explicit Beside(const QString& line) : lines(line), width(int(line.size())) {}
        void add(const QString& text, int room, int gap = 0) {
            static const QRegularExpression sign("[.@/,;-]");
            QString rest = text;
            // Each round fills one line of the column. With a room of 8, "Main Street 5" breaks at
            // its first blank and gives "Main", and below it "Street 5", which just fits.
            for (qsizetype n = 0; n == 0 || !rest.isEmpty(); ++n) {
                qsizetype at = rest.size() <= room ? rest.size() : rest.lastIndexOf(' ', room);
                if (at <= 0) at = rest.lastIndexOf(sign, room - 1) + 1; // of an address for mail
                // With neither blank nor sign it is cut where the room ends, and by at least one
                // letter, or the loop would not end.
                if (at <= 0) at = std::max(room, 1);
                if (n == lines.size()) lines.append(QString());
                lines[n] = lines[n].leftJustified(width) + rest.left(at);
                rest = rest.mid(at).trimmed();
            }
            width += room + gap;
        }
        // Past the last line value gives an empty text, so only blanks come back and a wrapped
        // text stays under its own beginning.
        QString line(qsizetype n) const { return lines.value(n).leftJustified(width); }
    };

    void finishPage() {
        document_.setFont(large_);
        document_.drawText(Left, TitleTop, title_);
        if (!hasFooter_) return;
        document_.setFont(small_);
        document_.drawLine(Left, Top + Bottom, Left + RuleWidth, Top + Bottom);
        // From page 10 on the number has one digit more, so each gap has one blank less: 17
        // instead of 18.
        const QString gap(12 + (page() < 10 ? 6 : 5), ' ');
        document_.drawText(Left, Top + Bottom + 3,
                           QString("Page %1").arg(page()) + gap + "(Confidential Information)" + gap + DateText(QDate::currentDate()));
    }

    void turnPage() {
        finishPage();
        // Only after finishPage, which still needs the old title; emptied so that it is taken over
        // once.
        if (!nextTitle_.isEmpty()) title_ = std::exchange(nextTitle_, {});
        document_.newPage();
        y_ = 0;
    }

    void makeRoom(int height) {
        if (y_ + height < Bottom) return;
        turnPage();
        if (heading_.isEmpty()) return repeatTitles();
        // The bracket also tells that the word was added on an earlier page, so it isn't added
        // again on a third.
        if (!heading_.contains('(')) heading_ += "       (Continued)";
        // This calls makeRoom again through print, but y_ is 0 after the turn, so there is room
        // and no second turn.
        printHeading();
        repeatTitles();
    }

    void repeatTitles() {
        if (titles_.isEmpty()) return;
        put(titles_.last(), true);
        put({});
    }

    void put(const QString& line, bool underlined = false) {
        QFont font = body_;
        font.setUnderline(underlined);
        document_.setFont(font);
        if (y_ == 0 && !isHeading_) y_ += document_.textHeight(); // the title is near
        document_.drawText(Left, Top + y_, QString(line).replace(QRegularExpression("\\s"), " ").left(edgeColumns_));
        y_ += document_.textHeight();
    }

    void print(const QString& line, bool underlined = false) {
        // Heights are those of the current font, so it is set before room is asked for; put sets
        // it again, since a turn leaves the font of the footer or title behind.
        document_.setFont(body_);
        makeRoom(document_.textHeight());
        put(line, underlined);
    }

    void printLarge(const QString& text) {
        QFont font = large_;
        font.setBold(false);
        document_.setFont(font);
        makeRoom(document_.textHeight());
        document_.setFont(font);
        document_.drawText(Left, Top + y_, text);
        y_ += document_.textHeight();
        // The page it stands on keeps its title; the next one takes this text.
        nextTitle_ = text;
    }

    void printHeading() {
        // Keeps put from leaving its own blank line at the top of a page, where the two printed
        // here are enough.
        isHeading_ = true;
        print({});
        print({});
        QFont font = small_;
        font.setBold(true);
        document_.setFont(font);
        const int height = document_.textHeight();
        document_.drawText(Left, Top + y_, heading_.toUpper());
        y_ += height;
        document_.drawLine(Left, Top + y_, Left + RuleWidth, Top + y_, 2);
        isHeading_ = false;
        print({});
    }

    // Breaks after a blank or a sign, at most 29 columns before the edge.
    void wrap(const Beside& before, const QString& text, int edge = Columns) {
        const int room = edge - before.width;
        qsizetype n = 0;
        for (QString line : text.split('\n')) {
            if (line.endsWith('\r')) line.chop(1); // as other programs store it
            while (line.size() >= room) {
                int at = room;
                // With 102 columns free the search goes back from 102 to 73. A line of 150 letters
                // without a blank or sign is cut at 73, and the other 77 follow below.
                const int least = std::max(0, room - 29);
                while (at > least && !QStringView(u".,;: ").contains(line[at - 1])) --at;
                // Reached only when 29 columns or fewer are free: the rest is then printed in one
                // piece, and put cuts it at the edge.
                if (at <= 0) break;
                print(before.line(n++) + line.left(at).trimmed());
                line.remove(0, at);
            }
            print(before.line(n++) + line);
        }
        while (n < before.lines.size()) print(before.line(n++));
    }

    PageDocument& document_;
    const QFont body_, small_;
    QFont large_;
    int edgeColumns_, ruleColumns_; // where the paper ends, and under a rule
    QString title_, heading_;
    QStringList titles_; // of the list, and of those in whose rows it stands
    QString nextTitle_;  // of the pages that begin after a title within the text
    bool isHeading_ = false, hasFooter_ = true;
    // Counted from Top and 0 on a page without text. Bottom is counted from there too, so the
    // footer's line stands at 157 + 2500 = 2657.
    int y_ = 0;
};

} // namespace

std::unique_ptr<PaperLook> FixedPitchLook(PageDocument& document, int size) { return std::make_unique<FixedPitch>(document, size); }

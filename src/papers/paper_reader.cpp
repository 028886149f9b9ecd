/*
 * Turns the text that describes papers into Paper objects. linesOf drops blank lines and remarks
 * and joins a SELECT into one line; Reader then walks through the lines with at_, and each method
 * that reads a line moves it on. Indentation makes the tree: part calls parts for what stands
 * deeper than itself, and parts calls part again. The static helpers take single lines apart into
 * columns, cells and pieces of text. Whatever can't be read goes to fail, whose exception ends the
 * whole reading, so no half-read Papers comes out.
 */
#include "papers/paper.h"

#include <QRegularExpression>

#include <stdexcept>

namespace {

// The text is put in last, so a "%1" within it is not taken for a place to fill.
[[noreturn]] void fail(int line, const QString& text) {
    throw std::runtime_error(QString("line %1: %2").arg(line).arg(text).toStdString());
}

// The number is that of the first line when several were joined. The indent counts characters, so
// a tab counts as one.
struct Line {
    int number, indent;
    QString text;
};

// A SELECT may run over several lines; it ends with its ";".
std::vector<Line> linesOf(const QString& text) {
    std::vector<Line> lines;
    int number = 0;
    bool isOpen = false;
    for (const QString& line : text.split('\n')) {
        ++number;
        const QString content = line.trimmed();
        // Within an open SELECT a line that begins with "//" is no remark but becomes part of the
        // statement.
        if (content.isEmpty() || (!isOpen && content.startsWith("//"))) continue;
        if (isOpen)
            lines.back().text += ' ' + content;
        else
            lines.push_back({number, int(line.indexOf(content)), line.mid(line.indexOf(content))});
        // "rows SELECT Name" opens a statement and "FROM City;" closes it, which makes one line
        // "rows SELECT Name FROM City;". Only a ";" at the end of a line closes it, so without one
        // the lines below are joined to it as well.
        isOpen = !content.endsWith(';') && (isOpen || content.startsWith("rows "));
    }
    if (isOpen) fail(lines.back().number, "the ; at the end of the rows is missing");
    return lines;
}

// Papers come from outside too: they read and never write.
QString readingStatement(const Line& line, QString sql) {
    static const QRegularExpression quoted("'[^']*'|\\[[^]]*\\]|\"[^\"]*\"");
    static const QRegularExpression writes(
        ";|--|/\\*|\\b(INSERT|UPDATE|DELETE|MERGE|TRUNCATE|CREATE|ALTER|DROP|GRANT|REVOKE|DENY|INTO|SET|DECLARE|EXEC|"
        "EXECUTE|USE|BACKUP|RESTORE|SHUTDOWN|KILL|WAITFOR|BULK|OPENROWSET|OPENQUERY|RECONFIGURE)\\b",
        QRegularExpression::CaseInsensitiveOption);
    // Quoted texts and names are blanked out for the check alone, so that [Update] or 'drop' is
    // not taken for a command; the caller gets the statement back as it was written.
    QString words = QString(sql).replace(quoted, "''");
    const QString first = words.section(' ', 0, 0).toUpper();
    if (first != "SELECT" && first != "EXECUTE") fail(line.number, "rows come from one SELECT or EXECUTE");
    // The search begins after the first word, or a leading EXECUTE would itself be found. Only
    // whole words count: a column SetDate passes, SET does not. A ";" is refused too, so the
    // caller must have taken off the one at the end.
    if (const auto found = writes.match(words, first.size()); found.hasMatch())
        fail(line.number, QString("\"%1\" has no place in a SELECT").arg(found.captured()));
    return sql;
}

class Reader {
public:
    explicit Reader(const QString& text) : lines_(linesOf(text)) {}

    std::vector<std::shared_ptr<const Paper>> papers() {
        // A text without any lines gives an empty list and no failure.
        std::vector<std::shared_ptr<const Paper>> all;
        while (at_ < lines_.size()) all.push_back(paper());
        return all;
    }

private:
    std::shared_ptr<const Paper> paper() {
        const Line& head = lines_[at_++];
        QString rest = head.text;
        // Also reached by a part that isn't indented: parts(0) stops there, and the line is then
        // read as the head of the next paper.
        if (word(rest) != "paper") fail(head.number, "here a paper should begin");
        auto made = std::make_shared<Paper>();
        made->name = word(rest);
        // "fixed 10 Order list" gives size 10 and the title "Order list"; "fixed Order list" gives
        // size 8 and the same title.
        if (const auto fixed = QRegularExpression("^fixed(?: (\\d+))?(?: |$)").match(rest); fixed.hasMatch()) {
            made->fixedPitch = fixed.captured(1).isEmpty() ? 8 : fixed.captured(1).toInt();
            rest = rest.mid(fixed.capturedLength());
        }
        made->title = rest;
        while (at_ < lines_.size() && readHead(*made, lines_[at_])) ++at_;
        // Lines of the head count only before the first part. Further down, "keys" or "option"
        // reaches part, which doesn't know them and fails.
        made->parts = parts(0);
        return made;
    }

    // What stands at the head of a paper; false when something else begins.
    static bool readHead(Paper& paper, const Line& line) {
        // Works on a copy, because a line that isn't of the head must reach part unchanged.
        QString rest = line.text;
        const QString first = word(rest);
        if (first == "keys") {
            paper.keys = rest.split(' ', Qt::SkipEmptyParts);
        } else if (first == "window") {
            paper.window = text(line, rest);
        } else if (first == "preview") {
            paper.preview = text(line, rest);
        } else if (first == "option") {
            const QString name = word(rest);
            // The caption ends at the first ": ". Without one, left(-1) keeps the whole rest as
            // the caption and the count stays empty. The SELECT here stands on the same line and
            // has no ";", unlike that of rows.
            const qsizetype colon = rest.indexOf(": ");
            paper.options.push_back(
                {name, rest.left(colon), colon < 0 ? QString() : readingStatement(line, rest.mid(colon + 2).trimmed())});
        } else {
            return false;
        }
        return true;
    }

    // All that is indented further than its owner.
    std::vector<PaperPart> parts(int owner) {
        // Only being deeper than the owner counts, so parts of one owner need not stand equally
        // deep. With "each" at 2, a "text" at 4 belongs to it, and a following one at 2 belongs to
        // the owner of "each".
        std::vector<PaperPart> all;
        while (at_ < lines_.size() && lines_[at_].indent > owner) all.push_back(part());
        return all;
    }

    PaperPart part() {
        static const QHash<QString, PaperPart::Kind> kinds{
            {"rows", PaperPart::Rows},     {"each", PaperPart::Each},       {"when", PaperPart::When}, {"unless", PaperPart::Unless},
            {"use", PaperPart::Use},       {"heading", PaperPart::Heading}, {"page", PaperPart::Page}, {"header", PaperPart::Header},
            {"footer", PaperPart::Footer}, {"fields", PaperPart::Fields},   {"list", PaperPart::List}, {"text", PaperPart::Text},
            {"boxes", PaperPart::Boxes}};
        const Line line = lines_[at_++];
        QString rest = line.text;
        const QString first = word(rest);
        if (!kinds.contains(first)) fail(line.number, QString("\"%1\" isn't known").arg(first));
        PaperPart made{.kind = kinds[first], .line = line.number};
        switch (made.kind) {
        case PaperPart::Rows:
            rest.chop(1);
            // A single word is the name of rows that the program gives; anything with a blank in
            // it must pass as a statement.
            made.isGiven = !rest.trimmed().contains(' ');
            made.name = made.isGiven ? rest.trimmed() : readingStatement(line, rest.trimmed());
            break;
        case PaperPart::Heading:
        case PaperPart::Page: made.text = text(line, rest); break;
        case PaperPart::Fields:
        case PaperPart::List:
        case PaperPart::Text:
        case PaperPart::Boxes:
            made.columns = columns(line, rest);
            while (at_ < lines_.size() && lines_[at_].indent > line.indent && lines_[at_].text.startsWith('|')) {
                // These lines must come directly below, before any nested part. Only in fields
                // does a colon divide label from value; elsewhere it stays in the text.
                made.lines.push_back(cells(lines_[at_], made.kind == PaperPart::Fields));
                ++at_;
            }
            if (made.lines.empty()) fail(line.number, "nothing stands in it");
            break;
        // "use Lines OrderNo" gives the owner "OrderNo" here and the name "Lines" in the default
        // branch, which must therefore come next.
        case PaperPart::Use: made.owner = rest.trimmed().section(' ', 1); [[fallthrough]];
        default: made.name = rest.trimmed().section(' ', 0, 0);
        }
        // Read after the lines with "|", as both stand deeper than this part.
        made.parts = parts(line.indent);
        return made;
    }

    // "17+38 15+43", "30 12>"
    static std::vector<PaperColumn> columns(const Line& line, const QString& text) {
        static const QRegularExpression column("^(?:(\\d+)\\+)?(\\d+)(<?>)?$");
        // "17+38" is a label of 17 and a value of 38, "12>" is 12 wide and to the right, "12<>" is
        // centred. Without a "+" the label is empty, which toInt turns into 0.
        std::vector<PaperColumn> all;
        for (const QString& word : text.split(' ', Qt::SkipEmptyParts)) {
            const auto found = column.match(word);
            if (!found.hasMatch()) fail(line.number, QString("\"%1\" is no width").arg(word));
            const QString align = found.captured(3);
            all.push_back({found.captured(1).toInt(), found.captured(2).toInt(),
                           align.isEmpty() ? PaperColumn::Left
                           : align == ">"  ? PaperColumn::Right
                                           : PaperColumn::Centred});
        }
        // There is at least one column, of width 0. FixedPitch counts on that when it takes
        // columns.size() - 1 for the cells beyond the last.
        if (all.empty()) all.push_back({});
        return all;
    }

    static std::vector<PaperCell> cells(const Line& line, bool labelled) {
        std::vector<PaperCell> all;
        // The first "|" only begins the line and is taken off. One at the end would add an empty
        // cell.
        for (const QString& content : split(line.text.mid(1), '|')) all.push_back(cell(line, content, labelled));
        return all;
    }

    static PaperCell cell(const Line& line, QString content, bool labelled) {
        static const std::pair<const char*, PaperCell::Mark> marks[] = {{"## ", PaperCell::Subtitle}, {"# ", PaperCell::Title},
                                                                        {"* ", PaperCell::Bold},      {"~ ", PaperCell::Quiet},
                                                                        {"= ", PaperCell::Total},     {"> ", PaperCell::Wrapped}};
        PaperCell made;
        // Just one blank goes at the front, so that further ones can indent a text; at the end all
        // of them go.
        if (content.startsWith(' ')) content.remove(0, 1);
        while (content.endsWith(' ')) content.chop(1);
        if (content == "---") return {.mark = PaperCell::Rule};
        if (content == "___") return {.mark = PaperCell::WritingLine};
        if (labelled)
            if (const QStringList parts = split(content, ':'); parts.size() > 1) {
                made.isField = true;
                made.label = text(line, parts.first().trimmed());
                content = content.mid(parts.first().size() + 1).trimmed();
            }
        // Looked for after the label is off, so in "City: * {City}" the value is bold. A cell
        // takes one mark; a second sign stays in its text.
        for (const auto& [sign, mark] : marks)
            if (content.startsWith(QLatin1String(sign))) {
                made.mark = mark;
                content.remove(0, qstrlen(sign));
                break;
            }
        made.text = text(line, content);
        return made;
    }

    // At the separators that stand outside of braces.
    static QStringList split(const QString& text, QChar separator) {
        // Starts with one empty part, so first() and last() work for an empty text too.
        QStringList parts(1);
        int depth = 0;
        for (const QChar c : text) {
            depth += (c == '{') - (c == '}');
            if (c == separator && depth == 0)
                parts.append(QString());
            else
                parts.last() += c;
        }
        return parts;
    }

    static PaperText text(const Line& line, const QString& source) {
        using Piece = PaperText::Piece;
        PaperText made;
        QString plain;
        int open = 0;
        // Puts down the plain text gathered so far before the new piece, which keeps the pieces in
        // the order of the source.
        const auto keep = [&](Piece piece) {
            if (!plain.isEmpty()) made.pieces.push_back({Piece::Plain, std::exchange(plain, {})});
            made.pieces.push_back(std::move(piece));
        };
        for (qsizetype i = 0; i < source.size(); ++i) {
            const QChar c = source[i];
            if (c == '{') {
                const qsizetype end = source.indexOf('}', i);
                if (end < 0) fail(line.number, "a } is missing");
                keep(value(source.mid(i + 1, end - i - 1)));
                // Goes on behind the brace, so a "[" or "]" within a value opens or closes
                // nothing.
                i = end;
            } else if (c == '[') {
                // "{City}[ / {State}]" becomes a value, Open, the plain " / ", a value and Close.
                // Brackets may be nested; a "]" with none open is plain text.
                keep({Piece::Open});
                ++open;
            } else if (c == ']' && open > 0) {
                keep({Piece::Close});
                --open;
            } else {
                plain += c;
            }
        }
        if (open > 0) fail(line.number, "a ] is missing");
        if (!plain.isEmpty()) made.pieces.push_back({Piece::Plain, plain});
        return made;
    }

    static PaperText::Piece value(const QString& source) {
        using Piece = PaperText::Piece;
        const qsizetype colon = source.indexOf(':');
        // "{sum Amount:0.00}" ends up as a Sum of "Amount" with the format "0.00". Without a
        // colon, left(-1) keeps the whole source as the name.
        Piece piece{Piece::Value, source.left(colon).trimmed(), colon < 0 ? QString() : source.mid(colon + 1).trimmed()};
        for (const auto& [word, kind] : {std::pair("sum ", Piece::Sum), std::pair("caption ", Piece::Caption)})
            if (piece.text.startsWith(QLatin1String(word))) {
                piece.kind = kind;
                piece.text.remove(0, qstrlen(word));
            }
        if (piece.text == "count") piece.kind = Piece::Count;
        if (piece.text == "page") piece.kind = Piece::Page;
        return piece;
    }

    static QString word(QString& text) {
        const QString first = text.section(' ', 0, 0);
        // Takes off the word and one blank, so any further blanks stay at the front of what is
        // left. At the end of the text mid gives an empty one.
        text = text.mid(first.size() + 1);
        return first;
    }

    std::vector<Line> lines_;
    // The next line to be read. It only moves forward, and lines_ never changes, so references
    // into it stay valid.
    std::size_t at_ = 0;
};

} // namespace

Papers Papers::Read(const QString& text) {
    Papers made;
    made.papers_ = Reader(text).papers();
    return made;
}

void Papers::Add(Papers more) {
    // The new papers go behind those already there, so with equal names Find keeps giving the
    // earlier one.
    for (auto& paper : more.papers_) papers_.push_back(std::move(paper));
}

const Paper* Papers::Find(const QString& name) const {
    // The pointer stays good while this object or a copy of it holds the paper: Add may move the
    // shared pointers, but not the papers themselves.
    for (const auto& paper : papers_)
        if (paper->name == name) return paper.get();
    return nullptr;
}

QStringList Papers::Names() const {
    QStringList names;
    // In the order of reading; a name that occurs twice is listed twice.
    for (const auto& paper : papers_) names.append(paper->name);
    return names;
}

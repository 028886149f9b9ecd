/*
 * Runs a parsed paper: walks the tree of its parts, fetches the rows they ask for and hands
 * finished texts to a PaperLook, which puts them on the document. Names are looked up in a stack
 * of row ranges, innermost first, and then among the given values, so nested parts see the rows
 * around them. The same lookup fills the parameters of the SQL, which lets an inner query depend
 * on the current outer row. Given values, rows and selections have to be there before a part that
 * needs them is run. Draw makes the look, starts the walk and turns a cancel into false.
 */
#include "papers/paper_run.h"

#include "core/errors.h"
#include "core/money.h"
#include "database/custom_captions.h"
#include "database/database.h"
#include "database/during_work.h"
#include "platform/pages/page_document.h"

// Upper case here and in find, so the case of a name doesn't matter. Giving a name again replaces
// its value.
void PaperRun::give(const QString& name, const QString& value) { given_[name.toUpper()] = value; }
// The function is called when a Rows part of this name is reached, so it can ask the run for
// values of the rows around that part. This name is matched with its case.
void PaperRun::giveRows(const QString& name, GivenRows rows) { givenRows_[name] = std::move(rows); }

void PaperRun::select(const QString& column, const QStringList& values) { selected_[column] = values; }

// A column of the inner rows hides one of the same name further out, and both hide a given value.
// The column decides, even if its value is empty. Values from rows are trimmed, given ones are
// returned as they are.
std::optional<QString> PaperRun::find(const QString& name) const {
    for (auto rows = rows_.rbegin(); rows != rows_.rend(); ++rows)
        if (const int column = rows->set->indexOf(name); column >= 0) return rows->set->value(rows->first, column).trimmed();
    if (const auto found = given_.constFind(name.toUpper()); found != given_.constEnd()) return *found;
    return {};
}

QString PaperRun::value(const QString& name) const {
    if (const std::optional<QString> found = find(name)) return *found;
    throw std::runtime_error(QString("there is no value %1").arg(name).toStdString());
}

// Each :Name becomes a bound value.
ResultSet PaperRun::read(const QString& sql) {
    QString text;
    std::vector<TQORDatabase::Value> values;
    bool isQuoted = false;
    for (qsizetype i = 0; i < sql.size(); ++i) {
        // A colon within a quoted literal, as in '12:30', stays text. A doubled quote switches off
        // and on again and so leaves the state as it was.
        isQuoted ^= sql[i] == '\'';
        if (isQuoted || sql[i] != ':') {
            text += sql[i];
            continue;
        }
        qsizetype end = i + 1;
        while (end < sql.size() && (sql[end].isLetterOrNumber() || sql[end] == '_')) ++end;
        const QString name = sql.mid(i + 1, end - i - 1);
        // The ++i of the loop then goes to the first character after the name.
        i = end - 1;
        if (name == "selection") {
            QStringList conditions;
            // Marks and values are added in the same pass, so the order of the bound values
            // matches that of the question marks.
            for (const auto& [column, selected] : selected_.asKeyValueRange()) {
                // Three values for a column City give City IN (?, ?, ?): one mark is written out,
                // the other two are repeated.
                conditions.append(
                    column + (selected.isEmpty() ? QString(" IS NULL") : " IN (?" + QString(", ?").repeated(selected.size() - 1) + ')'));
                for (const QString& one : selected) values.push_back(one);
            }
            // Keeps a condition in the statement where nothing is selected, so that a WHERE before
            // it stays valid.
            text += conditions.isEmpty() ? "1 = 1" : conditions.join(" AND ");
        } else {
            // With the owner Employee_ID, :owned becomes Employee_ID = ? and binds the value of
            // Employee_ID. So one paper can be used under different keys.
            if (name == "owned") text += owner_ + " = ";
            text += '?';
            values.push_back(value(name == "owned" ? owner_ : name));
        }
    }
    return values.empty() ? db1.Query(text) : db1.QueryWith(text, values);
}

// The counting queries take their parameters from the values given so far, so give them first. The
// count is the first column of the first row.
std::vector<PaperRun::Option> PaperRun::options(const Paper& paper) {
    std::vector<Option> all;
    for (const Paper::Option& option : paper.options)
        all.push_back({option.name, option.caption, option.count.isEmpty() ? -1 : read(option.count).value(0, 0).toInt()});
    return all;
}

bool PaperRun::draw(const QString& name) {
    const Paper* paper = papers_.Find(name);
    if (!paper) throw std::runtime_error(QString("there is no paper %1").arg(name).toStdString());
    // An option nobody gave counts as empty, so a condition on it is false instead of throwing for
    // a missing value.
    for (const Paper::Option& option : paper->options)
        if (!given_.contains(option.name.toUpper())) give(option.name, {});
    // This comes before the look is made: the proportional one takes its width and bottom from the
    // document's paper as it is constructed.
    document_.begin(isLandscape_ ? PageDocument::letterPaper.transposed() : PageDocument::letterPaper);
    look_ = paper->fixedPitch ? FixedPitchLook(document_, paper->fixedPitch) : ProportionalLook(document_);
    paper_ = name;
    // Each catch ends the document before it goes on. The line in the message is that of the part
    // entered last, which may lie in a paper that this one uses.
    try {
        look_->begin(paper->title);
        run(paper->parts);
        look_->end();
    } catch (const ESQLError&) {
        document_.end();
        throw; // it has been shown
    } catch (const EAbort&) {
        document_.end();
        return false;
    } catch (const std::exception& error) {
        document_.end();
        throw std::runtime_error(QString("%1, line %2: %3").arg(paper_).arg(line_).arg(error.what()).toStdString());
    }
    document_.end();
    return true;
}

void PaperRun::run(const std::vector<PaperPart>& parts) {
    for (const PaperPart& part : parts) run(part);
}

// While the inner parts run, these rows are the first that values, sums and counts look at;
// afterwards the outer ones count again.
void PaperRun::runInside(const PaperPart& part, Rows rows) {
    rows_.push_back(std::move(rows));
    run(part.parts);
    rows_.pop_back();
}

void PaperRun::run(const PaperPart& part) {
    line_ = part.line;
    // Empty and 0 are false, any other text is true. A name without a value throws.
    const auto isTrue = [this](const QString& name) { return !value(name).isEmpty() && value(name) != "0"; };
    switch (part.kind) {
    case PaperPart::Rows: {
        if (part.isGiven && !givenRows_.contains(part.name))
            throw std::runtime_error(QString("nobody gives the rows %1").arg(part.name).toStdString());
        // Shared, because headers and footers keep a copy of the row stack and print from it after
        // this part is done.
        const auto set = std::make_shared<const ResultSet>(part.isGiven ? givenRows_[part.name](*this) : read(part.name));
        // An empty result leaves the inner parts out. When everything is tried they run once over
        // an empty range, so that their names are still looked up.
        if (!set->isEmpty() || triesAll_) runInside(part, {set, 0, set->rowCount()});
        break;
    }
    case PaperPart::Each: {
        if (rows_.empty()) throw std::runtime_error("there are no rows");
        // A copy, since runInside pushes onto rows_, which may move its elements.
        const Rows all = rows_.back();
        if (all.count == 0) runInside(part, all);
        const int column = part.name.isEmpty() ? -1 : all.set->indexOf(part.name);
        if (column < 0 && !part.name.isEmpty()) throw std::runtime_error(QString("there is no column %1").arg(part.name).toStdString());
        // Values A, A, B in the column give the ranges (first 0, count 2) and (first 2, count 1);
        // without a column each row is a range of its own. Only neighbours are compared, so the
        // query has to sort by the column, or one value comes as several groups.
        for (int first = all.first, end = all.first + all.count; first < end;) {
            int next = first + 1;
            while (column >= 0 && next < end && all.set->value(next, column) == all.set->value(first, column)) ++next;
            if (column >= 0) look_->beginGroup();
            runInside(part, {all.set, first, next - first});
            if (column >= 0) look_->endGroup();
            first = next;
        }
        break;
    }
    case PaperPart::When:
        // The condition is read even when everything is tried, so an unknown name still throws.
        if (isTrue(part.name) || triesAll_) run(part.parts);
        break;
    case PaperPart::Unless:
        if (!isTrue(part.name) || triesAll_) run(part.parts);
        break;
    case PaperPart::Use: {
        const Paper* paper = papers_.Find(part.name);
        if (!paper) throw std::runtime_error(QString("there is no paper %1").arg(part.name).toStdString());
        // The owner holds for the used paper and for what that uses in turn, unless another is
        // named there. Both old values are put back below.
        const QString owner = std::exchange(owner_, QString(part.owner.isEmpty() ? owner_ : part.owner));
        const QString user = std::exchange(paper_, part.name);
        run(paper->parts);
        owner_ = owner;
        paper_ = user;
        break;
    }
    case PaperPart::Heading:
        printPreface();
        look_->heading(shown(part.text).text);
        break;
    case PaperPart::Page:
        if (const QString title = shown(part.text).text; title == "1")
            look_->restart();
        else
            look_->newPage(title);
        break;
    case PaperPart::Header:
    case PaperPart::Footer: {
        // Printed later, when other rows are current, so the rows of this moment are kept and
        // swapped in while it prints. The part is held by reference and belongs to the papers,
        // which must outlive the look.
        const auto print = [this, &part, rows = rows_] {
            const auto before = std::exchange(rows_, rows);
            run(part.parts);
            rows_ = before;
        };
        part.kind == PaperPart::Header ? look_->setHeader(print) : look_->setFooter(print);
        break;
    }
    case PaperPart::List:
        printPreface();
        printList(part);
        break;
    default:
        if (part.kind != PaperPart::Text) printPreface();
        printLines(part);
        // A text may be the headline itself, so the preface comes after it, while other parts have
        // it before them. Headers and footers don't use it up.
        if (look_->isBody()) printPreface();
    }
}

void PaperRun::printPreface() {
    // Emptied as it is printed, so it comes once, however many parts ask for it.
    if (!preface_.isEmpty()) look_->text({{}}, {{.mark = PaperCell::Quiet, .text = std::exchange(preface_, {})}});
}

void PaperRun::printLines(const PaperPart& part) {
    // Gathered first, since the look draws one frame around the lines of a part.
    std::vector<PaperLook::Cells> boxed;
    for (const std::vector<PaperCell>& line : part.lines) {
        repaintDuringWork();
        if (isCancelled_) throw EAbort();
        // A text line whose values are all empty is left out; fields and boxes are printed even
        // then.
        bool isBlank = false;
        const PaperLook::Cells shown = cells(line, &isBlank);
        if (part.kind == PaperPart::Fields)
            look_->fields(part.columns, shown);
        else if (part.kind == PaperPart::Boxes)
            boxed.push_back(shown);
        else if (!isBlank)
            look_->text(part.columns, shown);
    }
    if (!boxed.empty()) look_->boxes(part.columns, boxed);
}

// Titles, then every row; what stands below it belongs to each row.
void PaperRun::printList(const PaperPart& part) {
    if (rows_.empty()) throw std::runtime_error("there are no rows");
    const Rows all = rows_.back();
    // The first line holds the titles, so a list needs at least one line; the rest are printed for
    // each row.
    look_->listTitles(part.columns, cells(part.lines.front()));
    for (int row = all.first; row < all.first + std::max(all.count, int(triesAll_)); ++row) {
        repaintDuringWork();
        if (isCancelled_) throw EAbort();
        // A range of one row makes values come from this row. For an empty set that is only being
        // tried the count is 0, so sums read nothing.
        rows_.push_back({all.set, row, std::min(all.count, 1)});
        for (std::size_t i = 1; i < part.lines.size(); ++i) look_->listRow(part.columns, cells(part.lines[i]));
        run(part.parts);
        rows_.pop_back();
    }
    look_->listEnd();
}

PaperLook::Cells PaperRun::cells(const std::vector<PaperCell>& line, bool* isBlank) {
    PaperLook::Cells all;
    bool hasBlank = false, hasFilled = false;
    for (const PaperCell& cell : line) {
        const Shown text = shown(cell.text);
        hasBlank |= text.values == Shown::Blank;
        hasFilled |= text.values == Shown::Filled;
        const QString label = shown(cell.label).text;
        const bool isUnused = text.text.isEmpty() && label.isEmpty(); // the office has no name for it
        all.push_back({cell.mark, text.text, cell.isField && !isUnused, label});
    }
    // One filled value keeps the line, and a line of fixed text alone isn't blank either.
    if (isBlank) *isBlank = hasBlank && !hasFilled;
    return all;
}

// What stands in brackets goes when a value in it is empty.
PaperRun::Shown PaperRun::shown(const PaperText& text) {
    // Two stacks with an entry for each open bracket, above one for the text itself. The pieces
    // "Smith", open, ", ", an empty value, close give "Smith": the value marks the inner entry,
    // which is dropped at the close. An empty value affects just the innermost bracket around it.
    QStringList open(1);
    QList<bool> isWhole{true};
    Shown all;
    for (const PaperText::Piece& piece : text.pieces) {
        if (piece.kind == PaperText::Piece::Plain) {
            open.last() += piece.text;
        } else if (piece.kind == PaperText::Piece::Open) {
            open.append(QString());
            isWhole.append(true);
        } else if (piece.kind == PaperText::Piece::Close) {
            const QString inside = open.takeLast();
            if (isWhole.takeLast()) open.last() += inside;
        } else {
            const QString value = shown(piece);
            if (value.isEmpty()) isWhole.last() = false;
            // A filled value outweighs empty ones in either order. An empty value in brackets
            // doesn't count as blank, as its bracket already goes.
            if (!value.isEmpty())
                all.values = Shown::Filled;
            else if (open.size() == 1 && all.values == Shown::Fixed)
                all.values = Shown::Blank;
            open.last() += value;
        }
    }
    all.text = open.first();
    // Catches a text made of brackets alone that have all gone.
    if (all.text.isEmpty() && !text.pieces.empty()) all.values = Shown::Blank;
    return all;
}

QString PaperRun::shown(const PaperText::Piece& piece) {
    switch (piece.kind) {
    case PaperText::Piece::Page: return QString::number(look_->page());
    case PaperText::Piece::Count: return QString::number(rows_.empty() ? 0 : rows_.back().count);
    case PaperText::Piece::Caption: { // the office's own, else the record's
        const QString name = piece.text.section(' ', 0, 0);
        // Looked up once for each name and then kept. In a piece "A B", A names the caption and B
        // the value that stands in when the caption is empty.
        if (!captions_.contains(name)) captions_[name] = CustomLabel(name, "");
        const QString caption = captions_[name];
        return caption.isEmpty() && piece.text.contains(' ') ? value(piece.text.section(' ', 1)) : caption;
    }
    case PaperText::Piece::Sum: {
        if (rows_.empty()) throw std::runtime_error("there are no rows");
        const Rows& rows = rows_.back();
        const int column = rows.set->indexOf(piece.text);
        if (column < 0) throw std::runtime_error(QString("there is no column %1").arg(piece.text).toStdString());
        Currency sum;
        bool isKnown = false; // a placement has no hours, not 0.00
        for (int row = rows.first; row < rows.first + rows.count; ++row) {
            isKnown |= !rows.set->value(row, column).isEmpty();
            // What can't be read as money adds nothing to the sum.
            sum += PlainCurrency(rows.set->value(row, column)).value_or(Currency{});
        }
        if (!isKnown) return {};
        return formats_.Shown(QString::number(sum.toDouble(), 'f', 4), piece.format);
    }
    default: {
        static const QRegularExpression money("^-?\\d*\\.\\d{4}$"); // as the server gives it
        const QString text = value(piece.text);
        // Without a format of its own, 12.5000 is shown as a rate, while 12.50 and 3 don't match
        // and keep the empty format.
        return formats_.Shown(text, piece.format.isEmpty() && money.match(text).hasMatch() ? "rate" : piece.format);
    }
    }
}

/*
 * Reads RTF token by token and gathers what it says in a Content. Opening a group saves the state
 * of the formatting and closing brings it back, ending whatever the group was for: a field, a
 * picture, a header. Words are looked up in tables according to the place where they stand; text
 * goes through text() to that place, in the body to the runs of the current paragraph. Headers,
 * notes and text boxes are stories on a stack, so that each has its own paragraph and tables.
 * Bytes that wait for decoding are flushed before a word or a brace can change the code page.
 */
#include "platform/rich_text/rtf_parser.h"

#include <algorithm>

namespace rtf {

constexpr size_t deepestGroup = 2000;

// Characters by which a text document marks its own structure, and control characters, mean nothing here.
static QString readable(QString text) {
    return text.removeIf([](QChar c) {
        const char16_t code = c.unicode();
        return (code < 0x20 && code != '\t') || code == 0x7F || code == 0x2029 || (code >= 0xFDD0 && code <= 0xFDEF) ||
               (code >= 0xFFFC && code != QChar::ReplacementCharacter);
    });
}

static QString flowText(const Flow& flow) {
    QString text;
    for (const Paragraph& paragraph : flow) {
        for (const Run& run : paragraph.runs) text += run.text;
        if (paragraph.table)
            for (const Row& row : paragraph.table->rows)
                for (const Cell& cell : row.cells) text += flowText(cell.content) + u'\t';
        text += u'\n';
    }
    return text;
}

// More than "Page 1 of 3".
bool saysSomething(const Flow& flow) {
    // "Page 1 of 3" leaves only digits and spaces, hence no letter. A picture has no text and
    // doesn't count either.
    QString words = flowText(flow).simplified().toLower();
    words.remove("page").remove("of");
    return std::any_of(words.begin(), words.end(), [](QChar c) { return c.isLetter(); });
}

Content Parser::run() {
    for (Token token = tokens_.next(); token.kind != Token::End; token = tokens_.next()) {
        switch (token.kind) {
        case Token::Open: open(); break;
        case Token::Close: close(); break;
        case Token::Word: word(token); break;
        case Token::Text: characters(token.text); break;
        case Token::Byte:
            if (skip_ > 0)
                --skip_;
            else
                byte(static_cast<unsigned char>(token.value));
            break;
        case Token::Binary:
            if (state_.place == Place::Picture) picture().data.append(token.text.data(), qsizetype(token.text.size()));
            break;
        case Token::End: break;
        }
    }
    while (!groups_.empty()) // a text that was cut off
        close();
    // Closing the groups has ended their stories, so what is left is the main text. Waiting bytes
    // go first, then the paragraph, then the tables that hold it.
    flushBytes();
    if (!stories_.back().paragraph.runs.empty()) endParagraph(state_.tableDepth);
    stories_.back().closeTables(0);

    content_.body = std::move(headers_);
    std::move(stories_.back().body.begin(), stories_.back().body.end(), std::back_inserter(content_.body));
    for (Flow* const flow : {&notes_, &footers_}) std::move(flow->begin(), flow->end(), std::back_inserter(content_.body));
    for (List& list : lists_) content_.lists.push_back(std::move(list.levels));
    return std::move(content_);
}

void Parser::open() {
    flushBytes();
    skip_ = 0;
    // skipGroup() stops before the closing brace. It is taken here, since close() would bring back
    // one state too many for a group that wasn't saved.
    if (groups_.size() >= deepestGroup) {
        skipGroup();
        tokens_.next();
        return;
    }
    groups_.push_back(state_);
    // The saved state keeps the purpose of the outer group; a plain group inside must not end it.
    state_.ending = Ending::None;
}

void Parser::close() {
    flushBytes();
    skip_ = 0;
    if (groups_.empty()) return;
    const Ending ending = state_.ending;
    // A story ends while its own state is in force, for its last paragraph needs the lines and the
    // table depth. Fields, pictures and lists end after the outer state is back, because they act
    // on it.
    if (ending >= Ending::Header) endStory(ending);
    if (groups_.size() == 1 && !stories_.back().paragraph.runs.empty()) endParagraph(0); // simple editors leave out the last \par
    state_ = std::move(groups_.back());
    groups_.pop_back();
    switch (ending) {
    case Ending::Field: endField(); break;
    case Ending::Picture: endPicture(); break;
    case Ending::LevelText: endLevelText(); break;
    case Ending::OldList: endOldList(); break;
    default: break;
    }
}

void Parser::skipGroup() { // leaves its closing brace
    // Braces of inner groups are counted; the one at depth 0 belongs to the group itself and is
    // left for close().
    for (int depth = 0;;) {
        const qsizetype before = tokens_.position();
        const Token token = tokens_.next();
        if (token.kind == Token::End) return;
        if (token.kind == Token::Open)
            ++depth;
        else if (token.kind == Token::Close && depth-- == 0) {
            tokens_.moveTo(before);
            return;
        }
    }
}

void Parser::word(const Token& given) {
    flushBytes();
    Token token = given;
    const bool starred = token.text == "*";
    if (starred) {
        const qsizetype before = tokens_.position();
        token = tokens_.next();
        if (token.kind != Token::Word) {
            tokens_.moveTo(before);
            return;
        }
    }
    if (skip_ > 0) { // a character may stand as its word; anything else means that the replacement was left out
        const bool character = token.text != "u" && token.text != "uc" && characterWords().contains(token.text);
        skip_ = character ? skip_ - 1 : 0;
        if (character) return;
    }
    const auto run = [&](const Words& words) {
        const auto found = words.find(token.text);
        if (found == words.end()) return false;
        if (found->second)
            found->second(*this, token.value, token.hasValue);
        else
            picture().kind = QByteArray(token.text.data(), qsizetype(token.text.size()));
        return true;
    };
    // The order matters: a destination counts everywhere, an unknown word with a star is skipped
    // with its group, and words of the body or of tables count only in the body. Words of the
    // place itself come before those for characters.
    if (run(destinations())) return;
    if (starred) return skipGroup();
    if (state_.place == Place::Body && (run(bodyWords()) || run(tableWords()))) return;
    if (!run(setupWords(state_.place))) run(characterWords());
}

void Parser::byte(unsigned char byte) {
    if (state_.symbols && state_.place == Place::Body) return text(QString(QChar(0xF000 + byte)));
    if (state_.page->severalBytes())
        bytes_ += char(byte);
    else
        text(QString(state_.page->character(byte)));
}

void Parser::characters(std::string_view bytes) {
    if (skip_ > 0) {
        const size_t skipped = std::min(size_t(skip_), bytes.size());
        bytes.remove_prefix(skipped);
        skip_ -= qsizetype(skipped);
    }
    if (bytes.empty()) return;
    if (state_.place == Place::Picture) {
        QByteArray& data = picture().data;
        // Two digits make a byte: '4' and 'F' give 4 * 16 + 15 = 79. The first waits in a member,
        // because a pair may be split between tokens; line ends and other characters are passed
        // over.
        for (char c : bytes) {
            const int digit = c >= '0' && c <= '9' ? c - '0' : (c | 0x20) >= 'a' && (c | 0x20) <= 'f' ? (c | 0x20) - 'a' + 10 : -1;
            if (digit < 0) continue;
            if (hexDigit_ < 0) {
                hexDigit_ = digit;
            } else {
                data += char(hexDigit_ * 16 + digit);
                hexDigit_ = -1;
            }
        }
        return;
    }
    // Bytes from 0x80 on are negative here, so the short way is for ASCII only. It is closed too
    // while bytes wait: the next one may be the second half of a character.
    const bool plain = std::all_of(bytes.begin(), bytes.end(), [](char c) { return static_cast<signed char>(c) >= 0x20; });
    if (plain && !state_.symbols && bytes_.isEmpty()) return text(QString::fromLatin1(bytes.data(), qsizetype(bytes.size())));
    for (char c : bytes) byte(static_cast<unsigned char>(c));
}

void Parser::flushBytes() {
    if (bytes_.isEmpty()) return;
    const QByteArray bytes = std::exchange(bytes_, {});
    text(state_.page->text(bytes));
}

void Parser::text(const QString& text) {
    switch (state_.place) {
    case Place::Body: bodyText(text); break;
    case Place::Fonts: fontName(text); break;
    case Place::Colors:
        // A semicolon ends a colour. One without numbers becomes an invalid QColor but still takes
        // its index, on which Letters::color relies.
        for (QChar c : text)
            if (c == u';') {
                content_.colors << (red_ < 0 ? QColor() : QColor(red_, green_, blue_));
                red_ = -1;
                green_ = blue_ = 0;
            }
        break;
    case Place::LevelText: levelText_ += text; break;
    case Place::Instruction:
        if (!instructions_.isEmpty()) instructions_.last() += text;
        break;
    case Place::Marker: stories_.back().marker += text; break;
    case Place::Lists:
    case Place::OldList:
    case Place::Picture:
    case Place::Drop: break;
    }
}

void Parser::bodyText(const QString& given) {
    if (state_.letters.hidden) return;
    QString text = given;
    Letters letters = state_.letters;
    const bool symbols = std::any_of(text.begin(), text.end(), [](QChar c) { return c.unicode() >= 0xF020 && c.unicode() <= 0xF0FF; });
    if (symbols) {
        const QString font = content_.fonts.value(letters.font);
        for (QChar& c : text)
            if (c.unicode() >= 0xF000 && c.unicode() <= 0xF0FF) c = symbolCharacter(font, static_cast<unsigned char>(c.unicode() & 0xFF));
        // The character is now an ordinary one, which the symbol font would show as something
        // else.
        if (state_.symbols) letters.font = defaultFont_;
    }
    text = readable(text);
    if (text.isEmpty()) return;
    auto& runs = stories_.back().paragraph.runs;
    if (!runs.empty() && runs.back().picture < 0 && runs.back().letters == letters)
        runs.back().text += text;
    else
        runs.push_back({text, letters, -1});
}

void Parser::endParagraph(int depth) {
    Story& story = stories_.back();
    Paragraph paragraph = std::exchange(story.paragraph, {});
    // RTF settles a paragraph's looks at its end, so the state of this moment counts.
    paragraph.lines = state_.lines;
    // A page break waits in the story for the next paragraph that ends.
    paragraph.lines.newPage |= std::exchange(story.newPage, false);
    paragraph.lines.tabs.removeIf([](const Tab& tab) { return tab.position < 0; });
    for (Run& run : paragraph.runs) {
        if (!run.text.isValidUtf16()) run.text = QString::fromUtf8(run.text.toUtf8()); // half a character
        run.text = run.text.normalized(QString::NormalizationForm_C);                  // a letter and its accent are one
    }
    const QString marker = readable(std::exchange(story.marker, {}));
    if (!marker.isEmpty() && paragraph.lines.list == 0 && !paragraph.runs.empty()) // numbered in a way not known here
        paragraph.runs.insert(paragraph.runs.begin(), Run{marker, paragraph.runs.front().letters, -1});
    story.closeTables(depth);
    story.container(depth).push_back(std::move(paragraph));
}

// `depth` must be at least 1, as the table's index is one less. The paragraph is added even when
// it is empty, so an empty cell still holds one.
void Parser::endCell(int depth) {
    depth = std::min(depth, deepestTable);
    endParagraph(depth);
    OpenTable& table = stories_.back().tables[size_t(depth) - 1];
    if (table.row.cells.size() < 64) table.row.cells.emplace_back().content = std::exchange(table.cell, {});
}

void Parser::endRow(int depth) {
    Story& story = stories_.back();
    depth = std::min(depth, deepestTable);
    if (!story.paragraph.runs.empty()) endCell(depth);
    if (int(story.tables.size()) < depth) return;
    story.closeTables(depth);
    OpenTable& table = story.tables[size_t(depth) - 1];
    if (!table.cell.empty() && table.row.cells.size() < 64) table.row.cells.emplace_back().content = std::exchange(table.cell, {});
    if (table.row.cells.empty()) return;
    // A copy, because the next row may use the same layout; all nested tables share the second.
    // Only as many cells are kept as were ended: of three laid out and two filled, two remain,
    // while cells beyond the layout get the default looks.
    Row row = rowLayouts_[depth > 1 ? 1 : 0];
    row.cells.resize(table.row.cells.size());
    for (size_t i = 0; i < row.cells.size(); ++i) row.cells[i].content = std::move(table.row.cells[i].content);
    table.table.rows.push_back(std::move(row));
    table.row = {};
}

void Parser::newPage() {
    if (!stories_.back().paragraph.runs.empty()) endParagraph(state_.tableDepth);
    stories_.back().newPage = true;
}

void Parser::startStory(Ending ending) {
    // Skipped before `ending` is set, so that close() won't end a story that was never begun.
    if (stories_.size() > 20) return skipGroup();
    state_.ending = ending;
    state_.place = Place::Body;
    state_.lines = Lines();
    state_.tableDepth = 0;
    stories_.emplace_back();
}

// A document here has one section: the headers and footers of others stand in the text, with the notes before the
// footers.
void Parser::endStory(Ending ending) {
    if (!stories_.back().paragraph.runs.empty()) endParagraph(state_.tableDepth);
    stories_.back().closeTables(0);
    // The story leaves the stack before its text is handed on: a text box goes into the story
    // around it, into the innermost open cell if there is one.
    Flow flow = std::move(stories_.back().body);
    stories_.pop_back();
    const auto append = [&](Flow& to) { std::move(flow.begin(), flow.end(), std::back_inserter(to)); };
    if (ending == Ending::Footnote) return append(notes_);
    if (ending == Ending::TextBox)
        return append(stories_.back().container(std::min<int>(int(stories_.back().tables.size()), deepestTable)));
    const QString text = flowText(flow);
    Flow& place = ending == Ending::Header        ? content_.header
                  : ending == Ending::Footer      ? content_.footer
                  : ending == Ending::FirstHeader ? content_.firstHeader
                                                  : content_.firstFooter;
    // The first one gets the place. A later one with the same text, or with nothing but page
    // numbers, is dropped; one with other words goes into the body.
    if (place.empty()) {
        marginTexts_ << text;
        place = std::move(flow);
    } else if (saysSomething(flow) && !marginTexts_.contains(text)) {
        marginTexts_ << text;
        append(ending == Ending::Header || ending == Ending::FirstHeader ? headers_ : footers_);
    }
}

void Parser::endPicture() {
    Picture& picture = content_.pictures.back();
    if (picture.data.isEmpty() || state_.place == Place::Marker) return;
    stories_.back().paragraph.runs.push_back({QString(), state_.letters, int(content_.pictures.size()) - 1});
}

void Parser::endLevelText() {
    ListLevel& level = this->level();
    const QString text = levelText_.mid(1, levelText_.isEmpty() ? 0 : levelText_[0].unicode()); // its length comes first
    const auto isNumber = [](QChar c) { return c.unicode() < 9; };
    // Characters below 9 stand for the numbers of levels. In "\3(\0)" the 3 is the length, "("
    // comes before and ")" after. With several numbers, what lies between them is left out;
    // without one, the whole text comes before.
    const auto number = std::find_if(text.begin(), text.end(), isNumber);
    level.before = text.left(number - text.begin());
    const auto lastNumber = std::find_if(text.rbegin(), text.rend(), isNumber);
    level.after = lastNumber == text.rend() ? QString() : text.right(lastNumber - text.rbegin());
}

void Parser::endOldList() {
    if (oldList_.numbering == 255) return;
    oldList_.after = oldList_.numbering == 23 ? QString() : ".";
    // Some writers repeat the list's looks in each of its paragraphs.
    const Story& story = stories_.back();
    const Flow& flow = story.tables.empty() ? story.body : story.tables.back().cell;
    // The paragraph before is in this list and numbered the same way, so the list goes on;
    // otherwise a new one begins. Lists count from 1, as 0 means none.
    const bool goesOn = lastOldList_ > 0 && !flow.empty() && flow.back().lines.list == lastOldList_ &&
                        lists_[size_t(lastOldList_) - 1].levels.front().numbering == oldList_.numbering;
    if (!goesOn) {
        lists_.emplace_back().levels.push_back(oldList_);
        lastOldList_ = int(lists_.size());
    }
    state_.lines.list = lastOldList_;
}

void Parser::startResult() {
    // Taken away, so that endField() finds an empty instruction once a result has begun and adds
    // nothing to it.
    const QString instruction = instructions_.isEmpty() ? QString() : std::exchange(instructions_.last(), QString()).trimmed();
    const QStringList parts = instruction.simplified().split(u' ');
    const QString verb = parts.value(0).toUpper();
    state_.place = Place::Body;
    if (verb == u"HYPERLINK") {
        const qsizetype quote = instruction.indexOf(u'"');
        QString address = quote < 0 ? parts.value(1) : instruction.mid(quote + 1).section(u'"', 0, 0);
        // HYPERLINK \l "Top" leads to "#Top", a place in the text itself.
        if (parts.value(1) == u"\\l") address.prepend(u'#');
        content_.links << address;
        state_.letters.link = int(content_.links.size()) - 1;
    } else if (verb == u"SYMBOL") { // the character stands in the instruction only
        const QString font = instruction.section(u'"', 1, 1);
        bodyText(QString(symbolCharacter(font, static_cast<unsigned char>(parts.value(1).toInt()))));
        state_.place = Place::Drop;
    } else if (!verb.isEmpty()) {
        content_.fields << instruction;
        state_.letters.field = int(content_.fields.size()) - 1;
    }
}

// A field without a result shows what its instruction holds.
void Parser::endField() {
    const QString instruction = instructions_.last().simplified();
    if (state_.place == Place::Body) {
        // startResult() changes the letters and the place for the text below; both must be as
        // before for what follows the field.
        const State before = state_;
        startResult();
        // PAGE and NUMPAGES show 1 for now, "MERGEFIELD City" shows «City», and a link or a
        // placeholder shows its own words.
        const QStringList parts = instruction.split(u' ');
        const QString verb = parts.first().toUpper(), name = parts.value(1).remove(u'"');
        if (verb == u"HYPERLINK")
            bodyText(name);
        else if (verb == u"PAGE" || verb == u"NUMPAGES")
            bodyText("1");
        else if (verb == u"MACROBUTTON") // a placeholder, whose text comes after the macro's name
            bodyText(parts.mid(2).join(u' '));
        else if (state_.place == Place::Body && !name.isEmpty() && !name.startsWith(u'\\'))
            bodyText(u'\u00AB' + name + u'\u00BB');
        state_ = before;
    }
    instructions_.removeLast();
}

void Parser::pageNumber() {
    // Goes the way of a field without a result, so that the number carries its instruction.
    instructions_ << "PAGE";
    endField();
}

void Parser::useFont(int font) {
    state_.letters.font = font;
    // A font without an entry takes the code page of the document. Symbol fonts get 1252 for bytes
    // outside the body, where they aren't turned into symbols.
    const int page = fontPages_.value(font, documentPage_);
    state_.symbols = page == symbolPage;
    state_.page = &CodePage::number(page == symbolPage ? 1252 : page);
}

void Parser::fontName(const QString& text) {
    const qsizetype end = text.indexOf(u';');
    // The name may come in pieces; without a semicolon `end` is -1 and left() gives the whole
    // piece.
    fontName_ += text.left(end);
    if (end < 0) return;
    content_.fonts[definedFont_] = fontName_.trimmed();
    fontName_.clear();
}

Content parse(const QByteArray& rtf) { return Parser(rtf).run(); }

} // namespace rtf

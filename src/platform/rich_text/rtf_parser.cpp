#include "platform/rich_text/code_pages.h"
#include "platform/rich_text/rtf_content.h"
#include "platform/rich_text/rtf_tokens.h"

#include <algorithm>
#include <unordered_map>

namespace rtf {
namespace {

constexpr int deepestTable = 6;
constexpr size_t deepestGroup = 2000;

// Where the characters of a group go.
enum class Place { Body, Fonts, Colors, Lists, LevelText, OldList, Picture, Instruction, Marker, Drop };

// What there is to do when a group ends; from Header on, it is a story of its own.
enum class Ending { None, Field, Picture, LevelText, OldList, Header, Footer, Footnote, TextBox };

struct State {
    Place place = Place::Body;
    Ending ending = Ending::None;
    Letters letters;
    Lines lines;
    int tableDepth = 0;
    int charactersAfterUnicode = 1;
    const CodePage* page = nullptr;
    bool symbols = false;
    bool nestedRow = false;
};

struct OpenTable {
    Table table;
    Row row;
    Flow cell;
};

// A run of paragraphs with its tables: the body, a header, a footnote, a text box.
struct Story {
    Flow body;
    std::vector<OpenTable> tables;
    Paragraph paragraph;
    QString marker;
    bool newPage = false;

    Flow& container(int depth) {
        while (int(tables.size()) < depth) tables.emplace_back();
        return depth == 0 ? body : tables[size_t(depth) - 1].cell;
    }
    void closeTables(int depth) {
        while (int(tables.size()) > depth) {
            OpenTable open = std::move(tables.back());
            tables.pop_back();
            if (!open.cell.empty()) open.row.cells.emplace_back().content = std::move(open.cell);
            if (!open.row.cells.empty()) open.table.rows.push_back(std::move(open.row));
            if (open.table.rows.empty()) continue;
            container(int(tables.size())).emplace_back().table = std::make_shared<Table>(std::move(open.table));
        }
    }
};

class Parser {
public:
    explicit Parser(const QByteArray& rtf) : tokens_(rtf) {
        stories_.emplace_back();
        state_.page = &CodePage::number(1252);
    }
    Content run();

private:
    using Action = void (*)(Parser&, int value, bool hasValue);
    using Words = std::unordered_map<std::string_view, Action>;
    static const Words& destinations();
    static const Words& bodyWords();
    static const Words& characterWords();
    static const Words& tableWords();
    static const Words& setupWords(Place place);

    void open();
    void close();
    void word(const Token& token);
    void skipGroup();
    void byte(unsigned char byte);
    void characters(std::string_view bytes);
    void flushBytes();
    void text(const QString& text);
    void bodyText(const QString& text);

    void endParagraph(int depth);
    void endCell(int depth);
    void endRow(int depth);
    void startStory(Ending ending);
    void endStory(Ending ending);
    void newPage();
    void endPicture();
    void endLevelText();
    void endOldList();
    void startResult();
    void useFont(int font);
    void fontName(const QString& text);
    Row& rowLayout() { return rowLayouts_[state_.nestedRow ? 1 : 0]; }
    ListLevel& level() {
        if (lists_.empty()) lists_.emplace_back();
        if (lists_.back().levels.empty()) lists_.back().levels.emplace_back();
        return lists_.back().levels.back();
    }
    Picture& picture() {
        if (content_.pictures.empty()) content_.pictures.emplace_back();
        return content_.pictures.back();
    }

    struct List {
        int id = 0;
        std::vector<ListLevel> levels;
    };

    Tokens tokens_;
    Content content_;
    State state_;
    std::vector<State> groups_;
    std::vector<Story> stories_;
    QStringList instructions_; // of the fields that are open
    QByteArray bytes_;         // of characters that take several
    qsizetype skip_ = 0;

    std::vector<List> lists_;
    QHash<int, int> overrides_; // \ls to the list's own number
    int overridden_ = 0;
    bool inOverrides_ = false;
    QString levelText_;
    ListLevel oldList_; // made the way of the first word processors
    int lastOldList_ = 0;

    Row rowLayouts_[2];
    Cell cellLayout_;

    QHash<int, int> fontPages_;
    int definedFont_ = 0, defaultFont_ = -1, documentPage_ = 1252;
    QString fontName_;
    int red_ = -1, green_ = 0, blue_ = 0;
    int hexDigit_ = -1;
    Flow headers_, notes_, footers_;
    QStringList marginTexts_;
    int lastNote_ = 0;
};

// Characters by which a text document marks its own structure, and control characters, mean nothing here.
QString readable(QString text) {
    return text.removeIf([](QChar c) {
        const char16_t code = c.unicode();
        return (code < 0x20 && code != '\t') || code == 0x7F || code == 0x2029 ||
               (code >= 0xFDD0 && code <= 0xFDEF) || (code >= 0xFFFC && code != QChar::ReplacementCharacter);
    });
}

QString flowText(const Flow& flow) {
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

const Parser::Words& Parser::destinations() {
    static const Action skip = [](Parser& p, int, bool) { p.skipGroup(); };
    static const Action header = [](Parser& p, int, bool) { p.startStory(Ending::Header); };
    static const Action footer = [](Parser& p, int, bool) { p.startStory(Ending::Footer); };
    static const Action drop = [](Parser& p, int, bool) { p.state_.place = Place::Drop; };
    static const Action body = [](Parser&, int, bool) {};
    static const Action marker = [](Parser& p, int, bool) {
        p.state_.place = Place::Marker;
        p.stories_.back().marker.clear();
    };
    static const Action textBox = [](Parser& p, int, bool) { p.startStory(Ending::TextBox); };
    static const Words words{
        {"stylesheet", skip},
        {"info", skip},
        {"nonshppict", skip},
        {"nonesttables", skip},
        {"shprslt", skip},
        {"objdata", skip},
        {"datafield", skip},
        {"bkmkstart", skip},
        {"bkmkend", skip},
        {"levelnumbers", skip},
        {"listname", skip},
        {"xe", skip},
        {"tc", skip},
        {"ftnsep", skip},
        {"ftnsepc", skip},
        {"aftnsep", skip},
        {"aftnsepc", skip},
        {"filetbl", skip},
        {"revtbl", skip},
        {"sn", drop},
        {"sv", drop},
        {"shpinst", drop},
        {"do", drop},
        {"shptxt", textBox},
        {"dptxbxtext", textBox},
        {"shppict", body},
        {"ud", body},
        {"nesttableprops", [](Parser& p, int, bool) { p.state_.nestedRow = true; }},
        {"header", header},
        {"headerl", header},
        {"headerr", header},
        {"headerf", header},
        {"footer", footer},
        {"footerl", footer},
        {"footerr", footer},
        {"footerf", footer},
        {"footnote", [](Parser& p, int, bool) { p.startStory(Ending::Footnote); }},
        {"pntext", marker},
        {"listtext", marker},
        {"pntxta", skip},
        {"pntxtb", skip},
        {"pn",
         [](Parser& p, int, bool) {
             p.state_.place = Place::OldList;
             p.state_.ending = Ending::OldList;
             p.oldList_ = ListLevel{.numbering = 255};
         }},
        {"fonttbl", [](Parser& p, int, bool) { p.state_.place = Place::Fonts; }},
        {"colortbl", [](Parser& p, int, bool) { p.state_.place = Place::Colors; }},
        {"listtable",
         [](Parser& p, int, bool) {
             p.state_.place = Place::Lists;
             p.inOverrides_ = false;
         }},
        {"listoverridetable",
         [](Parser& p, int, bool) {
             p.state_.place = Place::Lists;
             p.inOverrides_ = true;
         }},
        {"leveltext",
         [](Parser& p, int, bool) {
             p.state_.place = Place::LevelText;
             p.state_.ending = Ending::LevelText;
             p.levelText_.clear();
         }},
        {"upr",
         [](Parser& p, int, bool) { // the first group repeats for old readers what the second says
             if (p.tokens_.next().kind == Token::Open) p.skipGroup(), p.tokens_.next();
         }},
        {"pict",
         [](Parser& p, int, bool) {
             p.state_.place = Place::Picture;
             p.state_.ending = Ending::Picture;
             p.content_.pictures.emplace_back();
             p.hexDigit_ = -1;
         }},
        {"field",
         [](Parser& p, int, bool) {
             p.state_.ending = Ending::Field;
             p.instructions_ << QString();
         }},
        {"fldinst", [](Parser& p, int, bool) { p.state_.place = Place::Instruction; }},
        {"fldrslt", [](Parser& p, int, bool) { p.startResult(); }},
    };
    return words;
}

// The words that stand for characters.
const Parser::Words& Parser::characterWords() {
    static const Words words{
        {"tab", [](Parser& p, int, bool) { p.text(QStringLiteral("\t")); }},
        {"line", [](Parser& p, int, bool) { p.text(QString(QChar::LineSeparator)); }},
        {"lquote", [](Parser& p, int, bool) { p.text(QStringLiteral("‘")); }},
        {"rquote", [](Parser& p, int, bool) { p.text(QStringLiteral("’")); }},
        {"ldblquote", [](Parser& p, int, bool) { p.text(QStringLiteral("“")); }},
        {"rdblquote", [](Parser& p, int, bool) { p.text(QStringLiteral("”")); }},
        {"bullet", [](Parser& p, int, bool) { p.text(QStringLiteral("•")); }},
        {"endash", [](Parser& p, int, bool) { p.text(QStringLiteral("–")); }},
        {"emdash", [](Parser& p, int, bool) { p.text(QStringLiteral("—")); }},
        {"emspace", [](Parser& p, int, bool) { p.text(QString(QChar(0x2003))); }},
        {"enspace", [](Parser& p, int, bool) { p.text(QString(QChar(0x2002))); }},
        {"~", [](Parser& p, int, bool) { p.text(QString(QChar::Nbsp)); }},
        {"_", [](Parser& p, int, bool) { p.text(QString(QChar(0x2011))); }},
        {"\\", [](Parser& p, int, bool) { p.text(QStringLiteral("\\")); }},
        {"{", [](Parser& p, int, bool) { p.text(QStringLiteral("{")); }},
        {"}", [](Parser& p, int, bool) { p.text(QStringLiteral("}")); }},
        {"uc", [](Parser& p, int value, bool) { p.state_.charactersAfterUnicode = std::clamp(value, 0, 100); }},
        {"u",
         [](Parser& p, int value, bool) {
             p.text(QString(QChar(char16_t(value))));
             p.skip_ = p.state_.charactersAfterUnicode;
         }},
        {"ansicpg",
         [](Parser& p, int value, bool) {
             p.documentPage_ = value > 0 ? value : 1252;
             p.state_.page = &CodePage::number(p.documentPage_);
         }},
        {"mac", [](Parser& p, int, bool) { p.state_.page = &CodePage::number(p.documentPage_ = 10000); }},
        {"pc", [](Parser& p, int, bool) { p.state_.page = &CodePage::number(p.documentPage_ = 437); }},
        {"pca", [](Parser& p, int, bool) { p.state_.page = &CodePage::number(p.documentPage_ = 850); }},
        {"deftab", [](Parser& p, int value, bool) { p.content_.tabWidth = std::clamp(value, 100, 14400); }},
        {"chftn", // the note repeats the number that the text has just given it
         [](Parser& p, int, bool) { p.text(QString::number(p.stories_.size() > 1 ? p.lastNote_ : ++p.lastNote_)); }},
        {"deff", [](Parser& p, int value, bool) { p.defaultFont_ = p.state_.letters.font = value; }},
    };
    return words;
}

const Parser::Words& Parser::setupWords(Place place) {
    static const Words fonts{
        {"f",
         [](Parser& p, int value, bool) {
             p.definedFont_ = value;
             p.fontName_.clear();
             p.state_.page = &CodePage::number(p.documentPage_);
         }},
        {"fcharset",
         [](Parser& p, int value, bool) {
             const int page = CodePage::ofCharset(value, p.documentPage_);
             p.fontPages_[p.definedFont_] = page;
             p.state_.page = &CodePage::number(page == symbolPage ? 1252 : page);
         }},
        {"cpg", [](Parser& p, int value, bool) { p.fontPages_[p.definedFont_] = value; }},
    };
    static const Words colors{
        {"red", [](Parser& p, int value, bool) { p.red_ = std::clamp(value, 0, 255); }},
        {"green", [](Parser& p, int value, bool) { p.green_ = std::clamp(value, 0, 255); }},
        {"blue", [](Parser& p, int value, bool) { p.blue_ = std::clamp(value, 0, 255); }},
    };
    static const Words lists{
        {"list",
         [](Parser& p, int, bool) {
             if (!p.inOverrides_) p.lists_.emplace_back();
         }},
        {"listlevel",
         [](Parser& p, int, bool) {
             if (!p.lists_.empty() && p.lists_.back().levels.size() < 9) p.lists_.back().levels.emplace_back();
         }},
        {"levelnfc", [](Parser& p, int value, bool) { p.level().numbering = value; }},
        {"levelstartat", [](Parser& p, int value, bool) { p.level().start = value; }},
        {"listid",
         [](Parser& p, int value, bool) {
             if (p.inOverrides_)
                 p.overridden_ = value;
             else if (!p.lists_.empty())
                 p.lists_.back().id = value;
         }},
        {"ls", [](Parser& p, int value, bool) { p.overrides_[value] = p.overridden_; }},
    };
    static const Words oldList{
        {"pnlvlblt", [](Parser& p, int, bool) { p.oldList_.numbering = 23; }},
        {"pndec", [](Parser& p, int, bool) { p.oldList_.numbering = 0; }},
        {"pnucrm", [](Parser& p, int, bool) { p.oldList_.numbering = 1; }},
        {"pnlcrm", [](Parser& p, int, bool) { p.oldList_.numbering = 2; }},
        {"pnucltr", [](Parser& p, int, bool) { p.oldList_.numbering = 3; }},
        {"pnlcltr", [](Parser& p, int, bool) { p.oldList_.numbering = 4; }},
        {"pnstart", [](Parser& p, int value, bool) { p.oldList_.start = value; }},
    };
    static const Action kind = nullptr;
    static const Words pictures{
        {"pngblip", kind},
        {"jpegblip", kind},
        {"emfblip", kind},
        {"wmetafile", kind},
        {"dibitmap", kind},
        {"wbitmap", kind},
        {"macpict", kind},
        {"picwgoal", [](Parser& p, int value, bool) { p.picture().width = value; }},
        {"pichgoal", [](Parser& p, int value, bool) { p.picture().height = value; }},
        {"picscalex", [](Parser& p, int value, bool) { p.picture().scaleWidth = value; }},
        {"picscaley", [](Parser& p, int value, bool) { p.picture().scaleHeight = value; }},
    };
    static const Words none;
    switch (place) {
    case Place::Fonts: return fonts;
    case Place::Colors: return colors;
    case Place::Lists: return lists;
    case Place::OldList: return oldList;
    case Place::Picture: return pictures;
    default: return none;
    }
}

bool on(int value, bool hasValue) { return !hasValue || value != 0; }

const Parser::Words& Parser::bodyWords() {
    static const Action underline = [](Parser& p, int value, bool has) {
        p.state_.letters.underline = on(value, has);
    };
    static const Action hidden = [](Parser& p, int value, bool has) { p.state_.letters.hidden = on(value, has); };
    static const Action paragraphEnd = [](Parser& p, int, bool) { p.endParagraph(p.state_.tableDepth); };
    static const Action background = [](Parser& p, int value, bool) { p.state_.letters.background = value; };
    static const Words words{
        // characters
        {"plain",
         [](Parser& p, int, bool) {
             const int link = p.state_.letters.link;
             p.state_.letters = Letters();
             p.state_.letters.link = link;
             p.useFont(p.defaultFont_);
         }},
        {"f", [](Parser& p, int value, bool) { p.useFont(value); }},
        {"fs", [](Parser& p, int value, bool) { p.state_.letters.halfPoints = std::clamp(value, 4, 1600); }},
        {"b", [](Parser& p, int value, bool has) { p.state_.letters.bold = on(value, has); }},
        {"i", [](Parser& p, int value, bool has) { p.state_.letters.italic = on(value, has); }},
        {"ul", underline},
        {"uld", underline},
        {"uldb", underline},
        {"ulw", underline},
        {"ulwave", underline},
        {"uldash", underline},
        {"ulth", underline},
        {"ulnone", [](Parser& p, int, bool) { p.state_.letters.underline = false; }},
        {"strike", [](Parser& p, int value, bool has) { p.state_.letters.strike = on(value, has); }},
        {"striked", [](Parser& p, int value, bool has) { p.state_.letters.strike = on(value, has); }},
        {"caps", [](Parser& p, int value, bool has) { p.state_.letters.capitals = on(value, has); }},
        {"scaps", [](Parser& p, int value, bool has) { p.state_.letters.smallCapitals = on(value, has); }},
        {"v", hidden},
        {"deleted", hidden}, // a change that is still to be accepted
        {"super", [](Parser& p, int value, bool has) { p.state_.letters.script = on(value, has) ? 1 : 0; }},
        {"sub", [](Parser& p, int value, bool has) { p.state_.letters.script = on(value, has) ? -1 : 0; }},
        {"nosupersub", [](Parser& p, int, bool) { p.state_.letters.script = 0; }},
        {"cf", [](Parser& p, int value, bool) { p.state_.letters.color = value; }},
        {"cb", background},
        {"chcbpat", background},
        {"highlight", background},
        // paragraphs
        {"pard",
         [](Parser& p, int, bool) {
             p.state_.lines = Lines();
             p.state_.tableDepth = 0;
         }},
        {"par", paragraphEnd},
        {"\n", paragraphEnd},
        {"\r", paragraphEnd},
        {"ql", [](Parser& p, int, bool) { p.state_.lines.align = 'l'; }},
        {"qr", [](Parser& p, int, bool) { p.state_.lines.align = 'r'; }},
        {"qc", [](Parser& p, int, bool) { p.state_.lines.align = 'c'; }},
        {"qj", [](Parser& p, int, bool) { p.state_.lines.align = 'j'; }},
        {"li", [](Parser& p, int value, bool) { p.state_.lines.left = value; }},
        {"ri", [](Parser& p, int value, bool) { p.state_.lines.right = value; }},
        {"fi", [](Parser& p, int value, bool) { p.state_.lines.first = value; }},
        {"sb", [](Parser& p, int value, bool) { p.state_.lines.before = value; }},
        {"sa", [](Parser& p, int value, bool) { p.state_.lines.after = value; }},
        {"sl", [](Parser& p, int value, bool) { p.state_.lines.spacing = value; }},
        {"slmult", [](Parser& p, int value, bool) { p.state_.lines.multiple = value == 1; }},
        {"cbpat", [](Parser& p, int value, bool) { p.state_.lines.background = value; }},
        {"pagebb", [](Parser& p, int value, bool has) { p.state_.lines.newPage = on(value, has); }},
        {"ls",
         [](Parser& p, int value, bool) {
             const int id = p.overrides_.value(value);
             const auto list =
                 std::find_if(p.lists_.begin(), p.lists_.end(), [&](const List& l) { return l.id == id && id; });
             p.state_.lines.list = list == p.lists_.end() ? 0 : int(list - p.lists_.begin()) + 1;
         }},
        {"ilvl", [](Parser& p, int value, bool) { p.state_.lines.level = std::clamp(value, 0, 8); }},
        {"tqr",
         [](Parser& p, int, bool) {
             p.state_.lines.tabs << Tab{-1, 'r'};
         }},
        {"tqc",
         [](Parser& p, int, bool) {
             p.state_.lines.tabs << Tab{-1, 'c'};
         }},
        {"tqdec",
         [](Parser& p, int, bool) {
             p.state_.lines.tabs << Tab{-1, 'd'};
         }},
        {"tx",
         [](Parser& p, int value, bool) {
             auto& tabs = p.state_.lines.tabs;
             if (tabs.isEmpty() || tabs.last().position >= 0) tabs << Tab{};
             tabs.last().position = std::clamp(value, 0, 31680);
         }},
        // pages
        {"paperw", [](Parser& p, int value, bool) { p.content_.paper.width = value; }},
        {"paperh", [](Parser& p, int value, bool) { p.content_.paper.height = value; }},
        {"margl", [](Parser& p, int value, bool) { p.content_.paper.left = value; }},
        {"margr", [](Parser& p, int value, bool) { p.content_.paper.right = value; }},
        {"margt", [](Parser& p, int value, bool) { p.content_.paper.top = value; }},
        {"margb", [](Parser& p, int value, bool) { p.content_.paper.bottom = value; }},
        {"page", [](Parser& p, int, bool) { p.newPage(); }},
        {"sect",
         [](Parser& p, int, bool) {
             p.endParagraph(p.state_.tableDepth);
             p.stories_.back().newPage = true;
         }},
        {"sbknone", [](Parser& p, int, bool) { p.stories_.back().newPage = false; }},
    };
    return words;
}

const Parser::Words& Parser::tableWords() {
    static const Action border = [](Parser& p, int, bool) { p.rowLayout().borders = true; };
    static const Words words{
        {"intbl", [](Parser& p, int, bool) { p.state_.tableDepth = std::max(p.state_.tableDepth, 1); }},
        {"itap", [](Parser& p, int value, bool) { p.state_.tableDepth = std::clamp(value, 0, deepestTable); }},
        {"trowd",
         [](Parser& p, int, bool) {
             p.rowLayout() = Row();
             p.cellLayout_ = Cell();
         }},
        {"trleft", [](Parser& p, int value, bool) { p.rowLayout().leftEdge = value; }},
        {"cellx",
         [](Parser& p, int value, bool) {
             p.cellLayout_.rightEdge = value;
             if (p.rowLayout().cells.size() < 64) p.rowLayout().cells.push_back(p.cellLayout_);
             p.cellLayout_ = Cell();
         }},
        {"clcbpat", [](Parser& p, int value, bool) { p.cellLayout_.background = value; }},
        {"clmrg", [](Parser& p, int, bool) { p.cellLayout_.joinsLeft = true; }},
        {"clvmrg", [](Parser& p, int, bool) { p.cellLayout_.joinsAbove = true; }},
        {"clvmgf", [](Parser& p, int, bool) { p.cellLayout_.startsColumn = true; }},
        {"clbrdrt", border},
        {"clbrdrl", border},
        {"clbrdrb", border},
        {"clbrdrr", border},
        {"cell", [](Parser& p, int, bool) { p.endCell(1); }},
        {"nestcell", [](Parser& p, int, bool) { p.endCell(std::max(p.state_.tableDepth, 2)); }},
        {"row", [](Parser& p, int, bool) { p.endRow(1); }},
        {"nestrow", [](Parser& p, int, bool) { p.endRow(std::max(p.state_.tableDepth, 2)); }},
    };
    return words;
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
            if (state_.place == Place::Picture)
                picture().data.append(token.text.data(), qsizetype(token.text.size()));
            break;
        case Token::End: break;
        }
    }
    while (!groups_.empty()) // a text that was cut off
        close();
    flushBytes();
    if (!stories_.back().paragraph.runs.empty()) endParagraph(state_.tableDepth);
    stories_.back().closeTables(0);

    content_.body = std::move(headers_);
    std::move(stories_.back().body.begin(), stories_.back().body.end(), std::back_inserter(content_.body));
    for (Flow* const flow : {&notes_, &footers_})
        std::move(flow->begin(), flow->end(), std::back_inserter(content_.body));
    for (List& list : lists_) content_.lists.push_back(std::move(list.levels));
    return std::move(content_);
}

void Parser::open() {
    flushBytes();
    skip_ = 0;
    if (groups_.size() >= deepestGroup) {
        skipGroup();
        tokens_.next();
        return;
    }
    groups_.push_back(state_);
    state_.ending = Ending::None;
}

void Parser::close() {
    flushBytes();
    skip_ = 0;
    if (groups_.empty()) return;
    const Ending ending = state_.ending;
    if (ending >= Ending::Header) endStory(ending);
    state_ = std::move(groups_.back());
    groups_.pop_back();
    switch (ending) {
    case Ending::Field: instructions_.removeLast(); break;
    case Ending::Picture: endPicture(); break;
    case Ending::LevelText: endLevelText(); break;
    case Ending::OldList: endOldList(); break;
    default: break;
    }
}

void Parser::skipGroup() { // leaves its closing brace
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
        for (char c : bytes) {
            const int digit = c >= '0' && c <= '9'                     ? c - '0'
                              : (c | 0x20) >= 'a' && (c | 0x20) <= 'f' ? (c | 0x20) - 'a' + 10
                                                                       : -1;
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
    const bool plain =
        std::all_of(bytes.begin(), bytes.end(), [](char c) { return static_cast<signed char>(c) >= 0x20; });
    if (plain && !state_.symbols && bytes_.isEmpty())
        return text(QString::fromLatin1(bytes.data(), qsizetype(bytes.size())));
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
    const bool symbols =
        std::any_of(text.begin(), text.end(), [](QChar c) { return c.unicode() >= 0xF020 && c.unicode() <= 0xF0FF; });
    if (symbols) {
        const QString font = content_.fonts.value(letters.font);
        for (QChar& c : text)
            if (c.unicode() >= 0xF000 && c.unicode() <= 0xF0FF)
                c = symbolCharacter(font, static_cast<unsigned char>(c.unicode() & 0xFF));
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
    paragraph.lines = state_.lines;
    paragraph.lines.newPage |= std::exchange(story.newPage, false);
    paragraph.lines.tabs.removeIf([](const Tab& tab) { return tab.position < 0; });
    for (Run& run : paragraph.runs)
        if (!run.text.isValidUtf16()) // half a character
            run.text = QString::fromUtf8(run.text.toUtf8());
    const QString marker = readable(std::exchange(story.marker, {}));
    if (!marker.isEmpty() && paragraph.lines.list == 0 && !paragraph.runs.empty()) // numbered in a way not known here
        paragraph.runs.insert(paragraph.runs.begin(), Run{marker, paragraph.runs.front().letters, -1});
    story.closeTables(depth);
    story.container(depth).push_back(std::move(paragraph));
}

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
    if (!table.cell.empty() && table.row.cells.size() < 64)
        table.row.cells.emplace_back().content = std::exchange(table.cell, {});
    if (table.row.cells.empty()) return;
    const Row& layout = rowLayouts_[depth > 1 ? 1 : 0];
    table.row.leftEdge = layout.leftEdge;
    table.row.borders = layout.borders;
    for (size_t i = 0; i < table.row.cells.size() && i < layout.cells.size(); ++i) {
        Flow content = std::move(table.row.cells[i].content);
        table.row.cells[i] = layout.cells[i];
        table.row.cells[i].content = std::move(content);
    }
    table.table.rows.push_back(std::exchange(table.row, {}));
}

void Parser::newPage() {
    if (!stories_.back().paragraph.runs.empty()) endParagraph(state_.tableDepth);
    stories_.back().newPage = true;
}

void Parser::startStory(Ending ending) {
    if (stories_.size() > 20) return skipGroup();
    state_.ending = ending;
    state_.place = Place::Body;
    state_.lines = Lines();
    state_.tableDepth = 0;
    stories_.emplace_back();
}

// A document here has no margins to write in: headers come first, notes and then footers last.
void Parser::endStory(Ending ending) {
    if (!stories_.back().paragraph.runs.empty()) endParagraph(state_.tableDepth);
    stories_.back().closeTables(0);
    Flow flow = std::move(stories_.back().body);
    stories_.pop_back();
    const QString text = flowText(flow);
    const auto append = [&](Flow& to) { std::move(flow.begin(), flow.end(), std::back_inserter(to)); };
    if (ending == Ending::Header || ending == Ending::Footer) {
        QString words = text.simplified().toLower();
        words.remove(QStringLiteral("page")).remove(QStringLiteral("of"));
        const bool says = std::any_of(words.begin(), words.end(), [](QChar c) { return c.isLetter(); });
        if (says && !marginTexts_.contains(text)) {
            marginTexts_ << text;
            append(ending == Ending::Header ? headers_ : footers_);
        }
    } else if (ending == Ending::Footnote) {
        append(notes_);
    } else {
        append(stories_.back().container(std::min<int>(int(stories_.back().tables.size()), deepestTable)));
    }
}

void Parser::endPicture() {
    Picture& picture = content_.pictures.back();
    if (picture.data.isEmpty() || state_.place == Place::Marker) return;
    stories_.back().paragraph.runs.push_back({QString(), state_.letters, int(content_.pictures.size()) - 1});
}

void Parser::endLevelText() {
    ListLevel& level = this->level();
    const QString text =
        levelText_.mid(1, levelText_.isEmpty() ? 0 : levelText_[0].unicode()); // its length comes first
    const auto isNumber = [](QChar c) { return c.unicode() < 9; };
    const auto number = std::find_if(text.begin(), text.end(), isNumber);
    level.before = text.left(number - text.begin());
    const auto lastNumber = std::find_if(text.rbegin(), text.rend(), isNumber);
    level.after = lastNumber == text.rend() ? QString() : text.right(lastNumber - text.rbegin());
}

void Parser::endOldList() {
    if (oldList_.numbering == 255) return;
    oldList_.after = oldList_.numbering == 23 ? QString() : QStringLiteral(".");
    // Some writers repeat the list's looks in each of its paragraphs.
    const Story& story = stories_.back();
    const Flow& flow = story.tables.empty() ? story.body : story.tables.back().cell;
    const bool goesOn = lastOldList_ > 0 && !flow.empty() && flow.back().lines.list == lastOldList_ &&
                        lists_[size_t(lastOldList_) - 1].levels.front().numbering == oldList_.numbering;
    if (!goesOn) {
        lists_.emplace_back().levels.push_back(oldList_);
        lastOldList_ = int(lists_.size());
    }
    state_.lines.list = lastOldList_;
}

void Parser::startResult() {
    const QString instruction = instructions_.isEmpty() ? QString() : instructions_.last().trimmed();
    const QStringList parts = instruction.simplified().split(u' ');
    const QString verb = parts.value(0).toUpper();
    state_.place = Place::Body;
    if (verb == u"HYPERLINK") {
        const qsizetype quote = instruction.indexOf(u'"');
        QString address = quote < 0 ? parts.value(1) : instruction.mid(quote + 1).section(u'"', 0, 0);
        if (parts.value(1) == u"\\l") address.prepend(u'#');
        content_.links << address;
        state_.letters.link = int(content_.links.size()) - 1;
    } else if (verb == u"SYMBOL") { // the character stands in the instruction only
        const QString font = instruction.section(u'"', 1, 1);
        bodyText(QString(symbolCharacter(font, static_cast<unsigned char>(parts.value(1).toInt()))));
        state_.place = Place::Drop;
    }
}

void Parser::useFont(int font) {
    state_.letters.font = font;
    const int page = fontPages_.value(font, documentPage_);
    state_.symbols = page == symbolPage;
    state_.page = &CodePage::number(page == symbolPage ? 1252 : page);
}

void Parser::fontName(const QString& text) {
    const qsizetype end = text.indexOf(u';');
    fontName_ += text.left(end);
    if (end < 0) return;
    content_.fonts[definedFont_] = fontName_.trimmed();
    fontName_.clear();
}

} // namespace

Content parse(const QByteArray& rtf) { return Parser(rtf).run(); }

} // namespace rtf

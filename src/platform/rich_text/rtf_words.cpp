/*
 * Maps control words to small functions that carry them out on a Parser. Each table is built on
 * first use and returned by reference. The parser's place decides which setup table applies, so a
 * word such as \f or \ls defines something in a table at the head and selects it in the body. A
 * function gets the parser, the number after the word and whether there was one. Through these it
 * changes state_, the document's settings or other fields, or calls the parser's own methods.
 */
#include "platform/rich_text/rtf_parser.h"

#include <algorithm>

namespace rtf {

// Words that give a group a role of its own. In state_, place tells where the content that follows
// belongs, and ending what is to be finished when the group closes.
const Parser::Words& Parser::destinations() {
    static const Action skip = [](Parser& p, int, bool) { p.skipGroup(); };
    static const Action header = [](Parser& p, int, bool) { p.startStory(Ending::Header); };
    static const Action footer = [](Parser& p, int, bool) { p.startStory(Ending::Footer); };
    static const Action firstHeader = [](Parser& p, int, bool) { p.startStory(Ending::FirstHeader); };
    static const Action firstFooter = [](Parser& p, int, bool) { p.startStory(Ending::FirstFooter); };
    // Unlike skip, this only changes the place, so inner groups are still read. A text box needs
    // that: \shptxt sits inside \shpinst and starts a story of its own.
    static const Action drop = [](Parser& p, int, bool) { p.state_.place = Place::Drop; };
    // The group is read like what surrounds it. \shppict holds the picture that \nonshppict
    // repeats in another format, so one is read and the other skipped.
    static const Action body = [](Parser&, int, bool) {};
    static const Action marker = [](Parser& p, int, bool) {
        p.state_.place = Place::Marker;
        // A second marker in the same story replaces the first instead of adding to it.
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
        {"headerf", firstHeader},
        {"footer", footer},
        {"footerl", footer},
        {"footerr", footer},
        {"footerf", firstFooter},
        {"footnote", [](Parser& p, int, bool) { p.startStory(Ending::Footnote); }},
        {"pntext", marker},
        {"listtext", marker},
        {"pntxta", skip},
        {"pntxtb", skip},
        {"pn",
         [](Parser& p, int, bool) {
             p.state_.place = Place::OldList;
             p.state_.ending = Ending::OldList;
             // 255 is none of the numbers that the words for old lists set, so it stays when the
             // group names no kind.
             p.oldList_ = ListLevel{.numbering = 255};
         }},
        {"fonttbl", [](Parser& p, int, bool) { p.state_.place = Place::Fonts; }},
        {"colortbl", [](Parser& p, int, bool) { p.state_.place = Place::Colors; }},
        {"listtable",
         [](Parser& p, int, bool) {
             p.state_.place = Place::Lists;
             // Both list tables use the same place. This flag decides whether \listid names a list
             // or points to one.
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
             // Every level brings its own text, so that of the level before must be gone first.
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
             // No half byte may be left over from an earlier picture, or it would pair with the
             // first digit of this one.
             p.hexDigit_ = -1;
         }},
        {"field",
         [](Parser& p, int, bool) {
             p.state_.ending = Ending::Field;
             // Fields can nest, so each gets a string of its own at the end of the list.
             p.instructions_ << QString();
         }},
        {"fldinst", [](Parser& p, int, bool) { p.state_.place = Place::Instruction; }},
        {"fldrslt", [](Parser& p, int, bool) { p.startResult(); }},
    };
    return words;
}

// The words that stand for characters.
const Parser::Words& Parser::characterWords() {
    // Symbols such as \~ and \{ are found here too, because the tokens give a symbol's single
    // character as the word's name. \deff keeps its number for \plain and also makes that font the
    // current one.
    static const Words words{
        {"tab", [](Parser& p, int, bool) { p.text("\t"); }},
        {"line", [](Parser& p, int, bool) { p.text(QString(QChar::LineSeparator)); }},
        {"lquote", [](Parser& p, int, bool) { p.text("‘"); }},
        {"rquote", [](Parser& p, int, bool) { p.text("’"); }},
        {"ldblquote", [](Parser& p, int, bool) { p.text("“"); }},
        {"rdblquote", [](Parser& p, int, bool) { p.text("”"); }},
        {"bullet", [](Parser& p, int, bool) { p.text("•"); }},
        {"endash", [](Parser& p, int, bool) { p.text("–"); }},
        {"emdash", [](Parser& p, int, bool) { p.text("—"); }},
        {"emspace", [](Parser& p, int, bool) { p.text(QString(QChar(0x2003))); }},
        {"enspace", [](Parser& p, int, bool) { p.text(QString(QChar(0x2002))); }},
        {"~", [](Parser& p, int, bool) { p.text(QString(QChar::Nbsp)); }},
        {"_", [](Parser& p, int, bool) { p.text(QString(QChar(0x2011))); }},
        {"\\", [](Parser& p, int, bool) { p.text("\\"); }},
        {"{", [](Parser& p, int, bool) { p.text("{"); }},
        {"}", [](Parser& p, int, bool) { p.text("}"); }},
        {"uc", [](Parser& p, int value, bool) { p.state_.charactersAfterUnicode = std::clamp(value, 0, 100); }},
        {"u",
         [](Parser& p, int value, bool) {
             p.text(QString(QChar(char16_t(value))));
             p.skip_ = p.state_.charactersAfterUnicode;
         }},
        {"ansicpg",
         [](Parser& p, int value, bool) {
             // A missing or zero page falls back to 1252. documentPage_ remains the default for
             // font entries, while state_.page is for the text that follows.
             p.documentPage_ = value > 0 ? value : 1252;
             p.state_.page = &CodePage::number(p.documentPage_);
         }},
        {"mac", [](Parser& p, int, bool) { p.state_.page = &CodePage::number(p.documentPage_ = 10000); }},
        {"pc", [](Parser& p, int, bool) { p.state_.page = &CodePage::number(p.documentPage_ = 437); }},
        {"pca", [](Parser& p, int, bool) { p.state_.page = &CodePage::number(p.documentPage_ = 850); }},
        {"deftab", [](Parser& p, int value, bool) { p.content_.tabWidth = std::clamp(value, 100, 14400); }},
        {"chftn", // the note repeats the number that the text has just given it
         [](Parser& p, int, bool) { p.text(QString::number(p.stories_.size() > 1 ? p.lastNote_ : ++p.lastNote_)); }},
        {"chpgn", [](Parser& p, int, bool) { p.pageNumber(); }},
        {"deff", [](Parser& p, int value, bool) { p.defaultFont_ = p.state_.letters.font = value; }},
    };
    return words;
}

// Gives the words of one place. Places without words of their own get the empty table, so the
// caller can search the result without a check.
const Parser::Words& Parser::setupWords(Place place) {
    static const Words fonts{
        {"f",
         [](Parser& p, int value, bool) {
             // Begins a font entry. The words up to the next \f belong to this number.
             p.definedFont_ = value;
             p.fontName_.clear();
             // The name is read with the document's page until \fcharset says otherwise, so the
             // page of the font before must not carry over.
             p.state_.page = &CodePage::number(p.documentPage_);
         }},
        {"fcharset",
         [](Parser& p, int value, bool) {
             const int page = CodePage::ofCharset(value, p.documentPage_);
             p.fontPages_[p.definedFont_] = page;
             // The font's text needs symbolPage, but its name is written in ordinary letters, so
             // the name is read as 1252.
             p.state_.page = &CodePage::number(page == symbolPage ? 1252 : page);
         }},
        {"cpg", [](Parser& p, int value, bool) { p.fontPages_[p.definedFont_] = value; }},
    };
    // Values that do not fit a byte are clamped: \red300 counts as 255 and \red-5 as 0.
    static const Words colors{
        {"red", [](Parser& p, int value, bool) { p.red_ = std::clamp(value, 0, 255); }},
        {"green", [](Parser& p, int value, bool) { p.green_ = std::clamp(value, 0, 255); }},
        {"blue", [](Parser& p, int value, bool) { p.blue_ = std::clamp(value, 0, 255); }},
    };
    static const Words lists{
        {"list",
         [](Parser& p, int, bool) {
             // Positions in lists_ become the list numbers of the body, so the override table must
             // not add to it.
             if (!p.inOverrides_) p.lists_.emplace_back();
         }},
        {"listlevel",
         [](Parser& p, int, bool) {
             // Nine levels match the range 0 to 8 that \ilvl is clamped to. Further ones are not
             // added.
             if (!p.lists_.empty() && p.lists_.back().levels.size() < 9) p.lists_.back().levels.emplace_back();
         }},
        {"levelnfc", [](Parser& p, int value, bool) { p.level().numbering = value; }},
        {"listid",
         [](Parser& p, int value, bool) {
             // In the list table the number becomes the id of the list being read. In the override
             // table it is kept for the \ls of the same entry, so there \listid has to come before
             // \ls.
             if (p.inOverrides_)
                 p.overridden_ = value;
             else if (!p.lists_.empty())
                 p.lists_.back().id = value;
         }},
        {"ls", [](Parser& p, int value, bool) { p.overrides_[value] = p.overridden_; }},
    };
    // These are the numbers that \levelnfc uses as well, so old and new lists can be treated
    // alike: 23 for bullets, 0 for decimal, 1 and 2 for Roman, 3 and 4 for letters, upper case
    // first.
    static const Words oldList{
        {"pnlvlblt", [](Parser& p, int, bool) { p.oldList_.numbering = 23; }},
        {"pndec", [](Parser& p, int, bool) { p.oldList_.numbering = 0; }},
        {"pnucrm", [](Parser& p, int, bool) { p.oldList_.numbering = 1; }},
        {"pnlcrm", [](Parser& p, int, bool) { p.oldList_.numbering = 2; }},
        {"pnucltr", [](Parser& p, int, bool) { p.oldList_.numbering = 3; }},
        {"pnlcltr", [](Parser& p, int, bool) { p.oldList_.numbering = 4; }},
    };
    // The words for a picture's format are listed without a function, so a lookup finds them, but
    // the result must be tested before it is called.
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

// A switch without a number turns on: \b and \b1 give true, \b0 gives false. hasValue is needed
// because a missing number also arrives as 0.
static bool on(int value, bool hasValue) { return !hasValue || value != 0; }

// Formatting words only change state_, so they hold for what comes after them and not for text
// already read. Colors are kept as numbers of the color table.
const Parser::Words& Parser::bodyWords() {
    static const Action underline = [](Parser& p, int value, bool has) { p.state_.letters.underline = on(value, has); };
    static const Action hidden = [](Parser& p, int value, bool has) { p.state_.letters.hidden = on(value, has); };
    // A backslash before a line break counts as \par too, and the token's name is then the break
    // itself. In a CR LF pair the next read skips the LF, so just one paragraph ends.
    static const Action paragraphEnd = [](Parser& p, int, bool) { p.endParagraph(p.state_.tableDepth); };
    // \cb, \chcbpat and \highlight share one field, so the last of them wins.
    static const Action background = [](Parser& p, int value, bool) { p.state_.letters.background = value; };
    // The document has one paper for all sections. Margins such as \marglsxn are therefore taken
    // in the first section only, or a later section would change the pages before it.
    static const Words words{
        // characters
        {"plain",
         [](Parser& p, int, bool) {
             // Link and field come from the field around the text and not from its formatting, so
             // they outlive the reset.
             const int link = p.state_.letters.link, field = p.state_.letters.field;
             p.state_.letters = Letters();
             p.state_.letters.link = link;
             p.state_.letters.field = field;
             // Fresh letters know nothing of \deff, so the default font has to be set after the
             // reset.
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
             // Alignment, indents, list, tabs and rule all live in Lines and go at once. The table
             // depth lives outside it and is cleared separately, so \intbl and \itap have to come
             // after \pard.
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
             // Follows the override to the list. With \listid7\ls1 in the override table and a
             // list of id 7 first in lists_, \ls1 finds id 7 at position 0 and stores 1. Zero is
             // left to mean no list, also when none matches.
             const int id = p.overrides_.value(value);
             const auto list = std::find_if(p.lists_.begin(), p.lists_.end(), [&](const List& l) { return l.id == id; });
             p.state_.lines.list = list == p.lists_.end() ? 0 : int(list - p.lists_.begin()) + 1;
         }},
        {"ilvl", [](Parser& p, int value, bool) { p.state_.lines.level = std::clamp(value, 0, 8); }},
        {"tqr",
         [](Parser& p, int, bool) {
             // RTF gives the kind before the position. The -1 marks a stop that still waits for
             // its \tx.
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
             // In \tqr\tx9000\tx10000 the first \tx fills the waiting right stop. The second finds
             // 9000 there and adds a stop of the default kind.
             if (tabs.isEmpty() || tabs.last().position >= 0) tabs << Tab{};
             // The lower bound matters, as a negative position would look like a stop that is
             // still waiting.
             tabs.last().position = std::clamp(value, 0, 31680);
         }},
        // pages
        {"paperw", [](Parser& p, int value, bool) { p.content_.paper.width = value; }},
        {"paperh", [](Parser& p, int value, bool) { p.content_.paper.height = value; }},
        {"margl", [](Parser& p, int value, bool) { p.content_.paper.left = value; }},
        {"margr", [](Parser& p, int value, bool) { p.content_.paper.right = value; }},
        {"margt", [](Parser& p, int value, bool) { p.content_.paper.top = value; }},
        {"margb", [](Parser& p, int value, bool) { p.content_.paper.bottom = value; }},
        {"headery", [](Parser& p, int value, bool) { p.content_.paper.header = value; }},
        {"footery", [](Parser& p, int value, bool) { p.content_.paper.footer = value; }},
        {"marglsxn", [](Parser& p, int value, bool) { p.isFirstSection() ? p.content_.paper.left = value : 0; }},
        {"margrsxn", [](Parser& p, int value, bool) { p.isFirstSection() ? p.content_.paper.right = value : 0; }},
        {"margtsxn", [](Parser& p, int value, bool) { p.isFirstSection() ? p.content_.paper.top = value : 0; }},
        {"margbsxn", [](Parser& p, int value, bool) { p.isFirstSection() ? p.content_.paper.bottom = value : 0; }},
        {"titlepg", [](Parser& p, int, bool) { p.content_.firstIsOwn = true; }},
        {"page", [](Parser& p, int, bool) { p.newPage(); }},
        {"sect",
         [](Parser& p, int, bool) {
             p.endParagraph(p.state_.tableDepth);
             // Set after the old paragraph has ended, so that the break is for what follows.
             // \sbknone comes among the new section's words and takes it back.
             p.stories_.back().newPage = true;
         }},
        {"sbknone", [](Parser& p, int, bool) { p.stories_.back().newPage = false; }},
    };
    return words;
}

// Words for borders come in sequence: one names the side, later ones such as \brdrcf or \brdrnone
// describe it, and border_ remembers in between whose side it was. \cell and \row act on depth 1.
// \nestcell and \nestrow act on depth 2 at least, even if state_ holds less.
const Parser::Words& Parser::tableWords() {
    // A border counts as soon as its side is named, and noLine takes it back. For
    // \clbrdrt\brdrs\clbrdrl\brdrnone the count goes 1, 2, 1, so the row has borders. With
    // \brdrnone on both sides it ends at 0 and the row has none.
    static const Action border = [](Parser& p, int, bool) {
        p.rowLayout().borders = ++p.cellBorders_ > 0;
        p.border_ = Border::OfCell;
    };
    static const Action noLine = [](Parser& p, int, bool) {
        if (p.border_ == Border::OfCell) p.rowLayout().borders = --p.cellBorders_ > 0;
        // For the rule, -1 means none, 0 one without a color of its own, and a higher number its
        // color.
        if (p.border_ == Border::Below) p.state_.lines.rule = -1;
        // Forgetting the side keeps a second such word from counting down twice for one border.
        p.border_ = Border::Other;
    };
    // These sides are not stored but still have to be noted, or their \brdrcf and \brdrnone would
    // change the cell border or rule named before them.
    static const Action otherBorder = [](Parser& p, int, bool) { p.border_ = Border::Other; };
    // A row has one padding for all its cells, and the largest wins: once it is 100, a later 40
    // leaves it at 100.
    static const Action padding = [](Parser& p, int value, bool) { p.rowLayout().padding = std::clamp(value, p.rowLayout().padding, 720); };
    // \intbl raises the depth to 1 but leaves a deeper one alone, so \intbl\itap2 and \itap2\intbl
    // both give 2.
    static const Words words{
        {"intbl", [](Parser& p, int, bool) { p.state_.tableDepth = std::max(p.state_.tableDepth, 1); }},
        {"itap", [](Parser& p, int value, bool) { p.state_.tableDepth = std::clamp(value, 0, deepestTable); }},
        {"trowd",
         [](Parser& p, int, bool) {
             // A new definition starts from nothing. The unfinished cell and the border count have
             // to go with the row, or they would leak into the new one.
             p.rowLayout() = Row();
             p.cellLayout_ = Cell();
             p.cellBorders_ = 0;
         }},
        {"trleft", [](Parser& p, int value, bool) { p.rowLayout().leftEdge = value; }},
        {"cellx",
         [](Parser& p, int value, bool) {
             // \cellx closes a cell's definition, so the cell words before it belong to this cell.
             // The next starts fresh, also when the row already has 64 cells and this one is not
             // added.
             p.cellLayout_.rightEdge = value;
             if (p.rowLayout().cells.size() < 64) p.rowLayout().cells.push_back(p.cellLayout_);
             p.cellLayout_ = Cell();
         }},
        {"clcbpat", [](Parser& p, int value, bool) { p.cellLayout_.background = value; }},
        {"clvmrg", [](Parser& p, int, bool) { p.cellLayout_.joinsAbove = true; }},
        {"clbrdrt", border},
        {"clbrdrl", border},
        {"clbrdrb", border},
        {"clbrdrr", border},
        {"clvertalc", [](Parser& p, int, bool) { p.cellLayout_.centered = true; }},
        {"clpadt", padding},
        {"clpadb", padding},
        {"trpaddt", padding},
        {"trpaddb", padding},
        {"trrh", [](Parser& p, int value, bool) { p.rowLayout().height = value; }},
        {"brdrb",
         [](Parser& p, int, bool) {
             // A bottom border is kept as a rule under the paragraph. It starts without a color,
             // which \brdrcf may add while border_ points to it.
             p.state_.lines.rule = 0;
             p.border_ = Border::Below;
         }},
        {"brdrcf",
         [](Parser& p, int value, bool) {
             // The cell borders of a row share one color, so the last side that names one decides.
             if (p.border_ == Border::OfCell) p.rowLayout().borderColor = value;
             if (p.border_ == Border::Below) p.state_.lines.rule = value;
         }},
        {"brdrt", otherBorder},
        {"brdrl", otherBorder},
        {"brdrr", otherBorder},
        {"brdrbtw", otherBorder},
        {"box", otherBorder},
        {"brdrnone", noLine},
        {"brdrnil", noLine},
        {"brdrtbl", noLine},
        {"trbrdrt", otherBorder},
        {"trbrdrl", otherBorder},
        {"trbrdrb", otherBorder},
        {"trbrdrr", otherBorder},
        {"trbrdrh", otherBorder},
        {"trbrdrv", otherBorder},
        {"cell", [](Parser& p, int, bool) { p.endCell(1); }},
        {"nestcell", [](Parser& p, int, bool) { p.endCell(std::max(p.state_.tableDepth, 2)); }},
        {"row", [](Parser& p, int, bool) { p.endRow(1); }},
        {"nestrow", [](Parser& p, int, bool) { p.endRow(std::max(p.state_.tableDepth, 2)); }},
    };
    return words;
}

} // namespace rtf
